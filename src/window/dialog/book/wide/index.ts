/*
 * Keeps one frame for the life of the module and fits it to `view`, which holds the open category
 * and the search text. Typing in the search field or picking a category changes `view` and asks
 * for a new draw. `drawWide` then gathers the cards, of every category during a search and
 * otherwise of the open one, and lets `renew` swap only those that differ.
 */
import { el, findBox, markHits, needleOf, readable, t } from '../../../page'
import { buttonRow, content, faultLine } from '../../frame'
import { draw } from '../draw'
import { drawStage, stage } from '../stage'
import { typesetHeld, view } from '../state'
import { partDeviates, partName, partsNow, partView, type Part } from './parts'
import type { Find } from './search'
import { renew } from './renew'
import { rowsHandle } from './split'
import './wide.css'

// The dialog's wide view: categories, the rows of the open one, and the stage that shows what they do.

const frame = el('div', 'widebook')
const rail = el('nav', 'widerail')
const count = el('p', 'partcount')
count.setAttribute('role', 'status')
const list = el('div', 'partlist')
const column = el('div', 'widerows')

/** What the column last showed; something else begins at its top. */
let shown = ''

/**
 * Runs once, while the frame is still empty. The foot has to come last, since `drawWide` finds it
 * as the frame's last child.
 */
function lay(): void {
  rail.setAttribute('aria-label', t('set.parts'))
  const find = findBox('set.parts.find', view.findNeedle, text => { view.findNeedle = text; draw() })
  const field = find.querySelector('input')!
  field.id = 'ts-find'
  // Only Escape and the keys of its own history mean anything else here.
  field.addEventListener('keydown', event => { if (event.key === 'Enter') event.preventDefault() })
  rail.append(find, count, list)
  const sides = frame.appendChild(el('div', 'widesides'))
  sides.append(rail, column, rowsHandle(column), stage)
  frame.append(el('div', 'widefoot'))
}

export function drawWide(): void {
  if (!frame.firstChild) lay()
  const parts = partsNow()
  // A category that no longer stands gives way to the first, and `view` is told, so that the rail
  // marks the one shown.
  const open = parts.find(({ id }) => id === view.openPart) ?? parts[0]
  view.openPart = open.id
  const needle = needleOf(view.findNeedle)
  const find: Find | null = needle ? { needle, from: '', shown: 0, all: 0 } : null

  const cards = (find ? parts : [open]).flatMap(part => {
    // One `find` serves all categories, so its name must be set before the cards are built:
    // `cardShell` reads it at once.
    if (find) find.from = partName(part)
    return part.cards.flatMap(card => card(find) ?? [])
  })
  renew(column, cards.length ? cards : [el('p', 'nothingfound', t('set.parts.none'))])
  markHits(cards, needle)
  count.textContent = find?.shown ? t('set.parts.found', { count: find.shown, all: find.all }) : ''
  list.replaceChildren(...parts.map(part => partButton(part, !find && part === open)))

  // Appending moves the shared fault line and buttons here from wherever they stood.
  if (!frame.isConnected) {
    frame.lastElementChild!.append(faultLine, buttonRow)
    content.replaceChildren(frame)
  }
  // A changed setting keeps the scroll position; another needle or category starts at the top.
  const showing = needle || open.id
  if (showing !== shown) column.scrollTop = 0
  shown = showing
  drawStage()
}

function partButton(part: Part, current: boolean): HTMLElement {
  const button = el('button', 'choice part')
  button.type = 'button'
  button.id = `ts-part-${part.id}`
  button.dataset.part = part.id
  if (current) button.setAttribute('aria-current', 'true')
  const name = el('span', 'partname', partName(part))
  readable(name)
  button.append(name, el('span', partDeviates(part) ? 'partdot' : 'partdot unset'))
  button.addEventListener('click', () => openPart(part))
  return button
}

/** Opens a category, and turns the stage to the page that it is all about. */
function openPart(part: Part): void {
  const wanted = partView(part)
  Object.assign(view, { openPart: part.id, findNeedle: '', subject: null, within: false })
  // No draw writes into the search field, so it is emptied by hand.
  rail.querySelector('input')!.value = ''
  if (wanted && (wanted !== 'spread' || typesetHeld().spread)) view.sheetView = wanted
  // Even a click on the category already open scrolls back to its top.
  shown = ''
  draw()
}
