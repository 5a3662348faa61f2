import type { Asked } from '../../common/dialogs'
import {
  CITE_STYLE_BASE, citeEntry, SOURCE_EVERY, SOURCE_FIELDS, SOURCE_KINDS, SOURCE_LONG, SOURCE_MANY, SOURCE_SHORT, sourceFieldOk, sourceKey, sourceSane,
  type SourceDraft, type SourceField, type SourceKind,
} from '../../common/cite'
import type { Plain } from '../../common/port'
import { el, iconSpan, sourceSaid, t } from '../page'
import { closeFloating, floatingOn, openFloating } from '../page/floating'
import { infoSign } from './book'
import { answer, content, fitHeight, focusLater, holdLow, title } from './frame'
import { button, buttons } from './form'
import './source.css'

// One source of the project's bibliography, with the reading of what has been entered so far.

type Control = HTMLInputElement | HTMLTextAreaElement
type Name = SourceField | 'key'
interface Row { control: Control; fault: HTMLElement }

/** Room for the fields, in pixels, and for all that stands around them. */
const ROOM = { least: 200, most: 460, around: 256 }
/** The fields the handle is made from. */
const KEYED: ReadonlySet<Name> = new Set<Name>(['authors', 'year', 'editors', 'publisher', 'title'])

export function renderSource({ source: given, fresh }: Asked<'source'>): void {
  let draft: SourceDraft = given ? structuredClone(given) : { id: crypto.randomUUID(), kind: 'book', authors: [''] }
  /** The author has a handle of their own, which follows the other fields no more. */
  let keyOwn = Boolean(fresh && given?.key && given.key !== sourceKey(given))
  /** From the first try on, what is missing says so. */
  let tried = false
  const rows = new Map<Name, Row>()
  const kind = () => draft.kind as SourceKind
  const needs = (name: Name) => (SOURCE_FIELDS[kind()].must as readonly Name[]).includes(name)

  // One that could not be saved comes back filled in, and is still new.
  title.textContent = t(given && !fresh ? 'set.sources.change' : 'set.sources.add')
  const column = content.appendChild(el('div', 'sourcefields'))
  holdLow(column, ROOM)
  const reading = el('p', 'reading')
  const read = content.appendChild(el('section'))
  read.append(el('h2', 'cardtitle', t('set.citeStyle.german')), reading)
  const ok = button(t('dialog.ok'), 'primary')
  ok.addEventListener('click', handIn)
  buttons(ok)

  function fill(): void {
    rows.clear()
    column.replaceChildren(kindRow(), fieldRow('key', t('set.sources.field.key'), t('set.sources.field.key.hint')))
    const { must, may } = SOURCE_FIELDS[kind()]
    for (const name of SOURCE_EVERY) {
      if (must.includes(name) || may.includes(name)) column.append(fieldRow(name, sourceSaid(name, kind()), sourceSaid(name, kind(), '.hint')))
    }
    paint()
    mark()
  }

  function kindRow(): HTMLElement {
    const select = el('button', 'select')
    select.type = 'button'
    select.append(el('span', '', t(`set.sources.kind.${kind()}`)), iconSpan('expand_more'))
    select.setAttribute('aria-haspopup', 'menu')
    select.addEventListener('click', () => {
      if (floatingOn(select)) return void closeFloating()
      const { left, bottom, width } = select.getBoundingClientRect()
      openFloating({
        x: left, y: bottom + 2, width, anchor: select,
        items: SOURCE_KINDS.map(id => ({ id, label: t(`set.sources.kind.${id}`), icon: id === kind() ? 'check' : '' })),
        onPick: picked => changeKind(picked as SourceKind),
      })
    })
    return labelled(select, 'kind', t('set.sources.kind'), t('set.sources.kind.hint'))
  }

  function changeKind(picked: SourceKind): void {
    draft = sourceSane({ ...draft, kind: picked })!
    fill()
    fitHeight()
    column.querySelector<HTMLElement>('.select')!.focus()
  }

  function fieldRow(name: Name, said: string, hint: string): HTMLElement {
    const many = SOURCE_MANY.has(name)
    const control = many ? el('textarea') : el('input')
    const value = name === 'key' ? draft.key ?? sourceKey(draft) : draft[name]
    if (control instanceof HTMLInputElement) control.type = name === 'retrieved' ? 'date' : 'text'
    else control.rows = Math.max(2, (value?.length ?? 0) + 1)
    control.autocomplete = 'off'
    control.value = Array.isArray(value) ? value.join('\n') : value ?? ''
    control.addEventListener('input', () => take(name, control.value))
    const row = labelled(control, name, said, hint, needs(name))
    const fault = row.appendChild(el('p', 'fault'))
    fault.id = `bad-${name}`
    fault.hidden = true
    rows.set(name, { control, fault })
    return row
  }

  function take(name: Name, typed: string): void {
    // A text copied from elsewhere may bring a tab along.
    const line = (text: string) => text.replace(/\p{Cc}+/gu, ' ').trim()
    if (SOURCE_MANY.has(name)) draft[name as 'authors'] = typed.split('\n').map(line).filter(Boolean)
    else draft[name as 'title'] = line(typed)
    if (name === 'key') keyOwn = true
    else if (!keyOwn && KEYED.has(name)) rows.get('key')!.control.value = draft.key = sourceKey(draft)
    mark()
    paint()
  }

  const isEmpty = (name: Name) => !(Array.isArray(draft[name]) ? draft[name].some(Boolean) : draft[name])
  /** Whether something stands in a field that the source could not keep. A date half typed answers nothing. */
  const isWrong = (name: Name) => rows.get(name)!.control.validity.badInput ||
    (name === 'key' ? keyOwn && draft.key !== '' && !sourceFieldOk(name, draft.key) : !isEmpty(name) && !sourceFieldOk(name, draft[name]))

  function faultOf(name: Name): string | null {
    if (!isWrong(name)) return needs(name) && isEmpty(name) ? t(`set.sources.field.bad.${name}`, null, null, true) ?? t('set.sources.field.bad') : null
    const own = t(`set.sources.field.bad.${name}`, null, null, true)
    if (own) return own
    if (SOURCE_MANY.has(name)) return t('set.sources.field.longMany', { most: 2 * SOURCE_SHORT })
    return t('set.sources.field.long', { most: sourceFieldOk(name, 'x'.repeat(SOURCE_LONG)) ? SOURCE_LONG : SOURCE_SHORT })
  }

  function mark(): void {
    if (!tried) return
    for (const [name, { control, fault }] of rows) {
      const said = faultOf(name)
      fault.hidden = said === null
      fault.textContent = said
      control.setAttribute('aria-invalid', String(said !== null))
    }
  }

  function paint(): void {
    const blank = SOURCE_EVERY.every(isEmpty)
    reading.textContent = blank ? t(`set.sources.blank.${kind()}`, { year: new Date().getFullYear() }) : citeEntry(draft, CITE_STYLE_BASE)
    fitHeight()
  }

  /** Whatever was typed is kept or asked about; fields left empty may stay so, but for the title. */
  function handIn(): void {
    tried = true
    mark()
    const held = [...rows.keys()].find(name => isWrong(name) || (name === 'title' && isEmpty(name)))
    if (!held) return answer(sourceSane(draft) as unknown as Plain)
    fitHeight()
    rows.get(held)!.control.focus()
  }

  fill()
  focusLater(column.querySelector<HTMLElement>('.select')!)
}

/** A control under its name. The sentence that explains it shows over the sign beside the name and is read out with the control. */
function labelled(control: HTMLElement, name: string, said: string, hint: string, needed = false): HTMLElement {
  const row = el('div', 'fieldrow')
  const head = row.appendChild(el('div', 'sourcename'))
  const label = head.appendChild(el('label', 'fieldname', said))
  control.id = label.htmlFor = `s-${name}`
  if (needed) {
    const star = head.appendChild(el('span', 'star', '*'))
    star.setAttribute('aria-hidden', 'true')
    control.setAttribute('aria-required', 'true')
  }
  head.append(infoSign(hint))
  const about = row.appendChild(el('span', 'unseen', hint))
  about.id = `about-${name}`
  control.setAttribute('aria-describedby', `${about.id} bad-${name}`)
  row.append(control)
  return row
}
