import { failed, type AddonEntry, type Fall } from '../../../common/records'
import { askDialog, addonMarks, api, capped, el, iconSpan, markTag, notify, run, showStrip, t, verifiedSign } from '../../page'
import { closeFloating, floatingOn, openFloating, type FloatingItem } from '../../page/floating'
import { openSettings } from '../settingswindow'
import { held, manifestOf, MOST, titleOf, type Offered } from './shelf'
import { removeAddon, toggleAddon } from './switching'
import { bringAddon, openPage, openSetup, rowsOf } from './taking'

// An add-on as a card: what it touches stands on it without a click. One on offer and one that is installed differ only
// in what can be done with them, and what cannot be done is not there.

/** The refusals with a sentence of their own, `addon.error.<code>`. */
const CODES = new Set([
  'CX001', 'CX002', 'CX003', 'CX004', 'CX005', 'CX006', 'CX008', 'CX009', 'CX010', 'CX012', 'CX013', 'CX014', 'CX015', 'CX016', 'CX017', 'CX018', 'CX019', 'CX020',
  'CX021', 'CX022', 'CX023', 'CX028',
])
const TOO_NEW = 'CX005'
/** Those that can stand beside a whole manifest. */
const SEALS = new Set(['CX021', 'CX022', 'CX023', 'CX028'])

/** The buttons of a card, by which the keyboard finds back to the same one after a painting. */
const BUTTONS = ['switch', 'tune', 'update', 'take', 'stop', 'more'] as const
type ButtonKind = (typeof BUTTONS)[number]

/** What was pressed and is still being done. */
const underway = new Map<string, { button: HTMLElement; done: Promise<unknown> }>()

/** Who clicks twice asks once. A press on a card that was painted anew meanwhile is a new wish, and waits for its turn. */
async function once(deed: string, button: HTMLElement, press: () => unknown): Promise<void> {
  const before = underway.get(deed)
  if (before?.button === button) return
  const doing = async () => {
    if (before) await before.done.catch(() => {})
    await press()
  }
  const own = { button, done: doing() }
  underway.set(deed, own)
  try {
    await own.done
  } finally {
    if (underway.get(deed) === own) underway.delete(deed)
  }
}

function cardButton(kind: ButtonKind, look: string, press: () => unknown): HTMLButtonElement {
  const button = el('button', look)
  button.type = 'button'
  button.dataset.deed = kind
  button.addEventListener('click', () => void run('Add-on', once(`${kind} ${button.closest<HTMLElement>('.addoncard')!.dataset.addon}`, button, press)))
  return button
}

/** Names a button that is a sign, or one whose word does not say which add-on it means. */
function named<B extends HTMLElement>(button: B, label: string, tip = false): B {
  button.setAttribute('aria-label', label)
  if (tip) button.dataset.tip = label
  return button
}

/** What both kinds of card have, down to the marks. */
function bodyOf(row: AddonEntry | Offered): HTMLElement {
  const manifest = manifestOf(row)
  const card = el('article', 'addoncard')
  card.dataset.addon = capped(row.name, MOST.name)
  const top = card.appendChild(el('div', 'top'))
  const sign = top.appendChild(el('span', 'sign'))
  sign.append(iconSpan(manifest ? capped(manifest.icon, MOST.icon) : 'extension_off'))
  const words = top.appendChild(el('div', 'words'))
  words.append(el('h2', 'name', titleOf(row)))
  if (!manifest) return card
  const by = words.appendChild(el('p', 'by'))
  if (row.verified) by.append(verifiedSign())
  else if ('dev' in row && row.dev) by.append(devSign())
  by.append(el('span', '', t('addon.meta', { author: capped(manifest.author, MOST.author), version: capped(manifest.version, MOST.version) })))
  card.append(el('p', 'about', capped(manifest.description, MOST.line)))
  return card
}

function marksOf(row: { manifest?: unknown }): HTMLElement[] {
  const manifest = manifestOf(row)
  if (!manifest) return []
  const marks = el('div', 'marks')
  marks.append(...addonMarks(manifest.needs, Boolean(manifest.panel)).map(({ mark, tip, why }) => markTag(mark, tip, why)))
  return [marks]
}

function devSign(): HTMLElement {
  const sign = named(el('span', 'dev'), t('addon.dev'), true)
  sign.setAttribute('role', 'img')
  sign.append(iconSpan('code'))
  return sign
}

/** Gives up an add-on that is being fetched. Beside the button that asked for it, where a second click lands. */
function stopButton(name: string): HTMLElement[] {
  if (held.coming !== name || !held.fetching) return []
  const stop = cardButton('stop', 'btn', () => api.addon.stop())
  stop.textContent = t('dialog.cancel')
  return [stop]
}

export function offerCard(offer: Offered): HTMLElement {
  const card = bodyOf(offer)
  const take = named(cardButton('take', 'btn primary', () => bringAddon(offer.url, offer.name)), t('addon.take.one', { name: titleOf(offer) }))
  take.textContent = t(held.coming === offer.name ? 'addon.coming' : 'addon.take')
  take.disabled = held.coming !== null
  const foot = el('div', 'foot')
  foot.append(...stopButton(offer.name), take)
  card.append(...marksOf(offer), foot)
  return card
}

export function installedCard(row: AddonEntry): HTMLElement {
  const { name, on, from, dev, error } = row
  const title = titleOf(row)
  const manifest = manifestOf(row)
  const code = error && CODES.has(error.code) ? error.code : null
  const unsealed = manifest !== null && SEALS.has(code ?? '')
  const stopped = !manifest || code === TOO_NEW || unsealed
  const card = bodyOf(row)
  card.classList.toggle('stopped', stopped)

  const top = card.firstElementChild!
  if (rowsOf(row).length) {
    const tune = named(cardButton('tune', 'iconbtn', () => openValues(row)), t('addon.tune', { name: title }), true)
    tune.append(iconSpan('tune'))
    top.append(tune)
  }
  const more: HTMLButtonElement = named(cardButton('more', 'iconbtn', () => openMenu(row, more)), t('addon.more', { name: title }))
  more.setAttribute('aria-haspopup', 'menu')
  more.setAttribute('aria-expanded', 'false')
  more.append(iconSpan('more_vert'))
  top.append(more)

  if (!manifest || unsealed) card.append(refusal(code, error?.field))
  else if (row.fell) card.append(fallen(row.fell))
  card.append(...marksOf(row))

  const foot = card.appendChild(el('div', 'foot'))
  const need = manifest && code === TOO_NEW ? capped(error?.need ?? '', MOST.version).trim() : ''
  if (need) foot.append(el('span', 'hint', t(`addon.error.${TOO_NEW}`, { need })))
  const update = held.updates[name]
  // What was laid by hand or came out of a file has no later version in the catalogue, whatever stands there under its id.
  if (update && !dev && from !== 'file') {
    const version = capped(update.version, MOST.version)
    const button = named(cardButton('update', 'btn', () => bringAddon(update.url, name)), t('addon.update.one', { name: title, version }))
    button.textContent = held.coming === name ? t('addon.coming') : t('addon.update', { version })
    button.disabled = held.coming !== null
    foot.append(...stopButton(name), button)
  }
  const runs = on && !stopped
  const knob = named(cardButton('switch', 'swx', () => toggleAddon(row, !runs)), t('addon.use', { name: title }))
  knob.setAttribute('role', 'switch')
  knob.setAttribute('aria-checked', String(runs))
  knob.disabled = stopped
  knob.append(el('span', 'knob'))
  foot.append(knob)
  return card
}

/** Why an add-on does not run, and where that is explained. */
function refusal(code: string | null, field?: string): HTMLElement {
  const box = el('div', 'refused')
  box.append(el('p', 'fault', t(code && code !== TOO_NEW ? `addon.error.${code}` : 'addon.error.rejected')))
  if (field) box.append(el('p', 'hint', t('addon.error.field', { field: capped(field, MOST.title) })))
  if (!code) return box
  const line = box.appendChild(el('p', 'hint', t('addon.error.code', { code })))
  const page = held.pages.get(code)
  if (page) {
    const link = named(el('button', 'link', t('addon.error.more')), `${line.textContent}, ${t('addon.error.more')}`)
    link.type = 'button'
    link.addEventListener('click', () => openPage(page))
    line.append(' ', link)
  }
  return box
}

/** Why the program switched an add-on off. */
function fallen({ why, message }: Fall): HTMLElement {
  const box = el('div', 'refused')
  box.append(el('p', 'fault', t(`addon.fell.${why}`)))
  if (message) box.append(el('p', 'hint', capped(message, MOST.line)))
  return box
}

/** An add-on that runs may have a category of its own among the settings. */
function openValues(row: AddonEntry): Promise<void> {
  const category = (held.shelf.categories as { id: string; owner: string }[]).find(({ owner }) => owner === row.name)
  return category ? openSettings('general', category.id) : openSetup(row, rowsOf(row))
}

function openMenu(row: AddonEntry, more: HTMLElement): void {
  if (floatingOn(more)) return void closeFloating()
  const { left, bottom } = more.getBoundingClientRect()
  const own: FloatingItem[] = row.dev ? [
    { id: 'log', icon: 'receipt_long', label: t('menu.addonLog'), act: () => askDialog('addonLog', { name: row.name, title: titleOf(row) }) },
    { id: 'devtools', icon: 'code', label: t('menu.devtools'), act: () => openDevtools(row) },
  ] : []
  more.setAttribute('aria-expanded', 'true')
  openFloating({
    x: left, y: bottom + 2, anchor: more,
    items: [
      ...own,
      { id: 'exportLog', icon: 'download', label: t('menu.exportLog'), act: () => exportLog(row) },
      { id: 'remove', icon: 'delete', label: t('menu.remove'), danger: true, act: () => removeAddon(row) },
    ],
    onClose: () => more.setAttribute('aria-expanded', 'false'),
  })
}

async function openDevtools(row: AddonEntry): Promise<void> {
  if (!await api.addon.devtools(row.name)) showStrip('addon.devtools.none', { name: titleOf(row) })
}

async function exportLog(row: AddonEntry): Promise<void> {
  const answer = await api.addon.exportLog(row.name, t('addon.log.file'))
  if (failed(answer)) showStrip('addon.log.broke', { name: titleOf(row) })
  else if ('ok' in answer) notify({ text: t('addon.log.saved', { name: titleOf(row) }) })
}
