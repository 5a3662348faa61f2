import { api, capped, el, iconSpan } from '../../page'
import { MOST_TITLE } from '../rail'
import { viewBox } from '../rooms'
import { state } from '../state'
import './workspace.css'

// The place in which the workspace of an add-on stands: the program draws a head and a column of rows as the add-on
// describes them, and its surface lies over the hole between them.

/** What an add-on says of the frame around its workspace, in the author's language. */
export interface Spec { title?: string; sidebar?: Entry[]; buttons?: Entry[] }
interface Entry { id: string; label: string; icon?: string }

export const place = viewBox('addon')
const sideHead = el('header', 'addonhead')
const rows = el('nav', 'addonrows')
rows.dataset.tLabel = 'addon.side'
export const side = el('div', 'addonside')
side.hidden = true
side.append(sideHead, rows)

const title = el('h1', 'addonname')
const buttons = el('div', 'addonbuttons')
const deskHead = el('header', 'addonhead')
/** Where the surface hangs. Nothing is drawn here but the ground that shows through it. */
export const hole = el('div', 'addonhole')
const middle = el('div', 'addondesk')
middle.append(deskHead, hole)
place.append(side, middle)

/** The row the author looks at. The mark is the program's, and outlasts a new description that still has the row. */
let picked: string | null = null
export function forgetPicked(): void { picked = null }

/** Draws the frame anew; nothing of the description before stays. */
export function paintAddonFrame(name: string, spec: Spec | null): void {
  const { sidebar = [], buttons: deeds = [] } = spec ?? {}
  if (!sidebar.some(({ id }) => id === picked)) picked = null
  title.textContent = capped(spec?.title?.trim() || name, MOST_TITLE)
  side.hidden = !sidebar.length
  if (sidebar.length) {
    sideHead.replaceChildren(title)
    deskHead.replaceChildren(buttons)
  } else deskHead.replaceChildren(title, buttons)

  const list = [rows, buttons].find(list => list.contains(document.activeElement))
  const at = (document.activeElement as HTMLElement | null)?.dataset.pick
  // With a sign on one row the labels of all stand in line.
  const inLine = sidebar.some(({ icon }) => icon)
  rows.replaceChildren(...sidebar.map(entry => entryButton('addonentry', entry, inLine)))
  buttons.replaceChildren(...deeds.map(entry => entryButton('addonaction', entry, false)))
  markPicked()
  // Whoever is on a row by key stays there: the add-on may answer the press with another description.
  list?.querySelector<HTMLElement>(`[data-pick="${at}"]`)?.focus({ preventScroll: true })
}

function entryButton(kind: string, { id, label, icon }: Entry, inLine: boolean): HTMLElement {
  const button = el('button', kind)
  button.type = 'button'
  button.dataset.pick = id
  if (icon) button.append(iconSpan(icon))
  else if (inLine) button.append(el('span', 'addonvoid'))
  button.append(el('span', 'addonlabel', label))
  return button
}

function markPicked(): void {
  for (const row of rows.querySelectorAll<HTMLElement>('[data-pick]')) {
    if (row.dataset.pick === picked) row.setAttribute('aria-current', 'true')
    else row.removeAttribute('aria-current')
  }
}

place.addEventListener('click', ({ target }) => {
  const entry = (target as Element).closest<HTMLElement>('[data-pick]')
  if (!entry || !state.addon) return
  const id = entry.dataset.pick!
  // A row is a place in the workspace, a button a deed.
  if (rows.contains(entry)) {
    picked = id
    markPicked()
  }
  api.addon.pick(state.addon, id).catch(fault => console.error('the addon was not told about the press:', (fault as Error).message))
})
