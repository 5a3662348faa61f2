/*
 * Builds the dialog in which the author sets an add-on's options and, where there is a panel,
 * whether it stands in the rail. A row becomes a control that reads its value through `now`, sends
 * a change through `take` and registers its repaint through `follow`. The change goes out as a
 * write, and once that has answered, the painters run again over `values` and `laid`, which the
 * whole dialog shares. Typed text and numbers go through one field, selects and number offers
 * through one floating list.
 */
import type { AddonSetupAsked } from '../../common/dialogs'
import { rowGroups, type AddonRow, type AddonValue } from '../../common/addons'
import { clamp } from '../../common/number'
import { panelsFrom, railNow } from '../../common/panels'
import { failed } from '../../common/records'
import { api, el, iconSpan, number, readable, t } from '../page'
import { closeFloating, floatingOn, openFloating } from '../page/floating'
import { authorLine } from './addon'
import { answer, askWidth, content, faultLine, fitHeight, focusLater, title } from './frame'
import { button, onlyButton, segment } from './form'
import { cardRow } from './setup'

// What the author sets for an add-on. Every change is written at once: there is nothing to cancel, and whoever changes
// nothing keeps the defaults.

const WIDTH = 520
/**
 * Keyed by a row's `type`. A row whose type has no key here is dropped before any control is
 * built, so a new type needs its entry in this table to show up at all.
 */
const NAMED = { switch: switchControl, segment: segmentControl, select: selectControl, number: numberControl, text: textControl }

/** A row's control reads the value in force and hands a new one on; `follow` is called whenever another may be in force. */
interface Held<V> { label: string; now(): V; take(value: V): void; follow(paint: () => void): void }
/**
 * The value and row types differ from control to control, so `any` lets one signature stand for
 * them all; that the row fits its control rests on the `type` it was looked up by.
 */
type Control = (held: Held<any>, row: any) => HTMLElement

export function renderAddonSetup(spec: AddonSetupAsked): void {
  // A copy, because answers are merged into it later and the spec that was handed in should keep
  // its own values.
  const values = { ...spec.values }
  const painters: (() => void)[] = []
  let laid = spec.laid
  askWidth(WIDTH)
  document.body.classList.add('addonsetup')

  // Paints once at registration, so a control has to have created everything its painter touches
  // before it calls this.
  const follow = (paint: () => void) => {
    painters.push(paint)
    paint()
  }
  /** A write is not waited for. What is drawn afterwards is what is stored, a refused value included. */
  const write = (writing: Promise<boolean>) => void writing.then(written => {
    faultLine.hidden = written
    faultLine.textContent = written ? '' : t('dialog.addonSetup.broke')
    for (const paint of painters) paint()
    fitHeight()
  }).catch(fault => console.error('The add-on setting was not written:', (fault as Error | null)?.stack ?? fault))

  // Takes over the values the answer carries and not the one that was sent, so whatever was stored
  // instead is what gets painted. On failure `values` stays as it was, and the repaint puts the
  // control back.
  const tune = async (id: string, value: AddonValue) => {
    const tuned = await api.addon.tune(spec.name, id, value)
    if (failed(tuned)) return false
    Object.assign(values, tuned.values)
    return true
  }
  const lay = async (on: boolean) => {
    const written = await layPanel(spec.name, on)
    // Moves only after the settings took the new rail; until then the switch still reads the old
    // state.
    if (written) laid = on
    return written
  }

  title.replaceChildren(headOf(spec))
  // `now` looks the value up at each call. A value captured here would go stale with the first
  // write.
  const control = (row: AddonRow) => (NAMED[row.type] as Control)({ label: row.label, now: () => values[row.id], take: value => write(tune(row.id, value)), follow }, row)
  const own = rowGroups(spec.rows.filter(({ type }) => Object.hasOwn(NAMED, type))).map(([name, rows]) => {
    const box = el('section')
    if (name) box.append(el('h2', 'cardtitle', name))
    const card = box.appendChild(el('div', 'card'))
    card.append(...rows.map(row => cardRow(row.label, row.hint ?? '', '', control(row))))
    return box
  })
  const general: HTMLElement[] = []
  if (spec.panel) {
    const label = t('dialog.addonSetup.panel')
    const card = el('div', 'card')
    card.append(cardRow(label, t('dialog.addonSetup.panelHint', { name: spec.panel.label }), '', switchControl({ label, now: () => laid, take: on => write(lay(on)), follow })))
    general.push(card)
  }
  // Tabs are worth their row only with something on both pages; otherwise the parts of the one
  // that has any stand in the dialog directly.
  if (general.length && own.length) content.append(...tabbed({ general, addon: own }))
  else content.append(...general, ...own)

  const done = button(t('dialog.addonSetup.done'), 'primary')
  done.addEventListener('click', () => answer(true))
  onlyButton(done)
  focusLater(done)
}

function headOf({ icon, title, author, version, verified }: AddonSetupAsked): HTMLElement {
  const head = el('div', 'addonhead')
  const sign = head.appendChild(el('span', 'addonsign'))
  sign.append(iconSpan(icon || 'extension'))
  const words = head.appendChild(el('div'))
  words.append(el('div', 'addonname', title || t('dialog.addon.unnamed')), authorLine(author, version, verified))
  return head
}

/** Two pages under a row of tabs; the first one shows. */
function tabbed(pages: Record<'general' | 'addon', HTMLElement[]>): HTMLElement[] {
  const list = el('div', 'seg addontabs')
  list.setAttribute('role', 'tablist')
  list.setAttribute('aria-label', t('dialog.addonSetup.tabs'))
  const made = Object.entries(pages).map(([id, parts]) => {
    const page = el('div', 'addonpage')
    page.id = `page-${id}`
    page.setAttribute('role', 'tabpanel')
    page.append(...parts)
    const tab = list.appendChild(el('button', '', t(`dialog.addonSetup.${id}`)))
    tab.type = 'button'
    tab.id = `tab-${id}`
    tab.setAttribute('role', 'tab')
    tab.setAttribute('aria-controls', page.id)
    page.setAttribute('aria-labelledby', tab.id)
    // `choose` is declared further down, which works because the listener first runs on a click,
    // long after this function has finished.
    tab.addEventListener('click', () => choose(tab))
    return { tab, page }
  })
  // Only the chosen tab stays in the Tab order, the others are reached by arrow keys. The pages
  // may differ in height, so the dialog is fitted again after each change.
  const choose = (chosen: HTMLElement) => {
    for (const { tab, page } of made) {
      tab.setAttribute('aria-selected', String(tab === chosen))
      tab.tabIndex = tab === chosen ? 0 : -1
      page.hidden = tab !== chosen
    }
    fitHeight()
  }
  list.addEventListener('keydown', event => {
    const by = { ArrowRight: 1, ArrowLeft: -1 }[event.key]
    if (!by) return
    event.preventDefault()
    // The shown page tells which tab is current. Adding the length keeps the index from going
    // negative: with two tabs, ArrowLeft on the first gives (0 - 1 + 2) % 2 = 1, the last one.
    const { tab } = made[(made.findIndex(({ page }) => !page.hidden) + by + made.length) % made.length]
    choose(tab)
    tab.focus()
  })
  choose(made[0].tab)
  return [list, ...made.map(({ page }) => page)]
}

/** Puts an add-on's panel at the end of the rail, or takes it out. Another window may have changed the rail meanwhile. */
async function layPanel(name: string, on: boolean): Promise<boolean> {
  const own = panelsFrom()
  // The rail is read afresh from the settings. Taking the name out first means that switching on
  // twice cannot list it double, and that it lands last.
  const rail = railNow((await api.settings.all()).panels, own).filter(id => id !== name)
  if (on) rail.push(name)
  // A rail equal to the one that holds with nothing stored is saved as null, not as a list.
  // Joining makes the comparison one of order too: "a b" and "b a" differ.
  return api.settings.set('panels', rail.join(' ') === railNow(null, own).join(' ') ? null : rail)
}

// ---- One control for each type of row ----

function switchControl({ label, now, take, follow }: Held<boolean>): HTMLElement {
  const made = el('button', 'swx')
  made.type = 'button'
  made.setAttribute('role', 'switch')
  made.setAttribute('aria-label', label)
  made.append(el('span', 'knob'))
  // A click does not flip the switch itself; `aria-checked` follows when the write has answered. A
  // value that is missing shows as off, and a click then asks for true.
  made.addEventListener('click', () => take(!now()))
  follow(() => made.setAttribute('aria-checked', String(now() === true)))
  return made
}

type Choices = { options: { value: string; label: string }[] }

function segmentControl({ label, now, take, follow }: Held<string>, { options }: Choices): HTMLElement {
  // No position is marked here, since the painter registered below does so at once. It pairs
  // buttons with options by index, so both must keep the same order.
  const made = segment(options.map(({ value, label }) => ({ label, on: false, pick: () => take(value) })))
  made.setAttribute('role', 'group')
  made.setAttribute('aria-label', label)
  for (const button of made.children) readable(button as HTMLElement)
  follow(() => options.forEach(({ value }, at) => made.children[at].setAttribute('aria-pressed', String(value === now()))))
  return made
}

/** Opens choices under a box, or shuts them where this button has them open. */
function openUnder(box: Element, anchor: HTMLElement, choices: { id: string; label: string; on: boolean }[], pick: (id: string) => void): void {
  if (floatingOn(anchor)) return void closeFloating()
  const { left, bottom, width } = box.getBoundingClientRect()
  anchor.setAttribute('aria-expanded', 'true')
  openFloating({
    x: left, y: bottom + 2, width, anchor,
    items: choices.map(({ id, label, on }) => ({ id, label, icon: on ? 'check' : '' })),
    onPick: pick,
    onClose: () => anchor.setAttribute('aria-expanded', 'false'),
  })
}

function selectControl({ label, now, take, follow }: Held<string>, { options }: Choices): HTMLElement {
  const made = el('button', 'select')
  made.type = 'button'
  const words = made.appendChild(el('span'))
  made.append(iconSpan('expand_more'))
  made.setAttribute('aria-haspopup', 'menu')
  made.setAttribute('aria-expanded', 'false')
  // The choices are made at each opening, so the tick stands at the value in force then.
  made.addEventListener('click', () => openUnder(made, made, options.map(({ value, label }) => ({ id: value, label, on: value === now() })), take))
  follow(() => {
    // A value that none of the options has leaves the button without words. The label names the
    // value as well, because `aria-label` replaces the button's own text for a screen reader.
    words.textContent = options.find(({ value }) => value === now())?.label ?? ''
    made.setAttribute('aria-label', `${label}: ${words.textContent}`)
  })
  return made
}

/** A field whose text is taken when it is left and on Enter. Escape first gives the edit up, and only then the dialog. */
function typedField({ label, now, follow }: Held<string | number>, taken: (text: string) => void): HTMLInputElement {
  const field = el('input')
  field.autocomplete = 'off'
  field.setAttribute('aria-label', label)
  const held = () => String(now())
  field.addEventListener('blur', () => taken(field.value))
  field.addEventListener('keydown', event => {
    // While an input method is composing, Enter and Escape belong to it and must neither take the
    // text nor undo it.
    if (event.isComposing) return
    if (event.key === 'Enter') {
      event.preventDefault()
      // Enter leaves the focus in the field, so leaving it later hands the same text over again.
      // That is why both callers compare with the value in force before they write.
      taken(field.value)
    }
    // A number field answers '' for what it cannot read, which is an edit too.
    if (event.key !== 'Escape' || (field.value === held() && !field.validity.badInput)) return
    event.stopPropagation()
    field.value = held()
  })
  // A write elsewhere in the dialog repaints every control; a field that is being typed in is left
  // out, or the unfinished text would be lost.
  follow(() => { if (document.activeElement !== field) field.value = held() })
  return field
}

function textControl(held: Held<string>): HTMLElement {
  const field = typedField(held as Held<string | number>, text => { if (text !== held.now()) held.take(text) })
  field.maxLength = 200
  return field
}

function numberControl(held: Held<number>, { min, max, offer }: { min: number; max: number; offer?: number[] }): HTMLElement {
  const { now, take } = held
  const field = typedField(held as Held<string | number>, text => {
    // Blank text is caught first because Number('') is 0 and would count as a whole number. With 1
    // to 10 allowed, '42' becomes 10, while '' and '2.5' fall back to the value in force.
    const value = text.trim() && Number.isInteger(Number(text)) ? clamp(Number(text), min, max) : now()
    // Written back here, as the painter passes over a field that still has the focus after Enter.
    field.value = String(value)
    if (value !== now()) take(value)
  })
  field.type = 'number'
  // These guide the browser's arrows and its validity check; typed text can still lie outside,
  // which is what the clamping above is for.
  Object.assign(field, { min: String(min), max: String(max), step: '1' })
  if (!offer) return field

  const box = el('div', 'numberbox')
  const more = el('button', 'iconbtn')
  more.type = 'button'
  more.append(iconSpan('expand_more'))
  more.setAttribute('aria-label', t('set.number.pick'))
  more.dataset.tip = t('set.number.pick')
  more.setAttribute('aria-haspopup', 'menu')
  more.setAttribute('aria-expanded', 'false')
  // The list takes its place and width from the whole box, but belongs to the small button, which
  // opens and shuts it. Its ids are strings, hence the way through String and back through Number.
  more.addEventListener('click', () => openUnder(box, more, offer.map(value => ({ id: String(value), label: number(value), on: value === now() })), id => take(Number(id))))
  box.append(field, more)
  return box
}
