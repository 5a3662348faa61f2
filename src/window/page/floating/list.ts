import { el, iconSpan } from '../elements'
import { run } from '../run'
import type { Entry, FloatingItem, OnPick } from './items'
import { dragFloating, placeFloating } from './edges'
import { floatingChoice, floatingField, floatingRange } from './rows'
import { closeChild, closeFloating, onFocusLeft, inList, stand, standing, stopWaiting, waitFor, type Standing } from './standing'
import { focusFloating, focusStop, isTyped, layStop, stopsOf, walk } from './stops'
import './floating.css'

// The one surface on which the program's pages show menus and pick lists. It opens at a point, under a control, or at
// the writing place, where the focus stays in the text and its caller leads the keys.

/** How long after the pointer first moves over the head of a submenu the submenu opens. */
const CHILD_WAIT = 250
const MARK_ID = 'floating-entry-'

export interface FloatingOptions {
  /** The wished top left corner, in pixels of the page. */
  x: number
  y: number
  /** Where the list ends when it has no room below and stands above the line it was opened at; else `y`. */
  over?: number
  items: readonly FloatingItem[]
  /** Hears the entries that have no act of their own. */
  onPick?: OnPick
  /** Carries out what a row does, for a caller with something to do before or after. */
  around?(act: () => unknown): unknown
  /** Hears the end of the list whatever ended it, after the focus was given back. */
  onClose?(): void
  /** The least width: that of the control a select list hangs under. */
  width?: number
  /** The control the list hangs under. A press on it is one inside the list, so that the control can close it. */
  anchor?: Element | null
  /** What keeps the focus and leads the list. */
  lead?: HTMLElement | null
  /** The list stays under clicks and shows the ticks that `onPick` answers, one item an entry. */
  many?: boolean
  /** A menu that hangs under its button without being anchored to it. */
  fixed?: boolean
  /** The box the list speaks of. What rolls beside it by itself, as a chapter does that lands, leaves the list standing. */
  within?: Element
}

const viewport = () => ({ width: window.innerWidth, height: window.innerHeight })

/** Opens a list and closes the one before it. Items that are separators alone open nothing. */
export function openFloating(options: FloatingOptions): void {
  const { x, y, over, items, onPick, around, onClose, width, anchor, lead, many = false, fixed, within } = options
  closeFloating()
  if (items.every(item => item.separator)) return onClose?.()

  const box = surface(lead ? 'listbox' : 'menu')
  if (width) box.style.minWidth = `${Math.round(width)}px`
  const list: Standing = { box, branches: [], watch: new AbortController(), back: document.activeElement, x, y, over, onPick, around, onClose, lead, anchor, many, at: 0 }
  if (!lead && !anchor && !width && !fixed) box.append(gripOf(list))
  stand(list)
  // A multiple choice may open without a tick and still has to show the first.
  fill(box, items, list, many)
  document.body.append(box)
  placeAgain(list)
  watchOutside(list, within)
  if (lead) {
    const said = lead.getAttribute('aria-label')
    if (said) box.setAttribute('aria-label', said)
    // The focus stays where the author writes, whatever is pressed here.
    box.addEventListener('mousedown', event => event.preventDefault())
    return mark(0)
  }
  box.addEventListener('keydown', event => onKey(event, list))
  focusFloating(box, 0)
}

/** A box of a list: the main one, a child or a child's own. */
function surface(role: string): HTMLElement {
  const box = el('div', 'floating')
  box.setAttribute('role', role)
  // A press on what takes no focus leaves the focus where it is, and so the list open.
  box.addEventListener('mousedown', event => {
    if (!(event.target as Element).closest('button, input, textarea')) event.preventDefault()
  })
  box.addEventListener('focusout', onFocusLeft)
  return box
}

function place(box: HTMLElement, { left, top }: { left: number; top: number }): void {
  box.style.left = `${Math.round(left)}px`
  box.style.top = `${Math.round(top)}px`
}

function placeAt(box: HTMLElement, at: { x: number; y: number; flipX?: number; over?: number }): void {
  const { width, height } = box.getBoundingClientRect()
  const spot = placeFloating({ ...at, width, height, viewport: viewport() })
  box.style.maxHeight = `${spot.maxHeight}px`
  place(box, spot)
}

const placeAgain = ({ box, x, y, over }: Standing) => placeAt(box, { x, y, over })

/** How far a box is rolled. */
const rolled = ({ scrollLeft, scrollTop }: Element) => [scrollLeft, scrollTop] as const

function watchOutside(list: Standing, within?: Element): void {
  const { watch, lead, back } = list
  const heard = { capture: true, passive: true, signal: watch.signal }
  const outside = (event: Event) => { if (!inList(event.target)) closeFloating() }
  window.addEventListener('pointerdown', outside, heard)
  window.addEventListener('resize', closeFloating, heard)
  // The author's own hand ends it wherever it rolls.
  if (within) window.addEventListener('wheel', outside, heard)
  // The writing itself scrolls the sheet under a led list.
  if (lead) return
  const before = new Map<Element, readonly [left: number, top: number]>()
  for (let box = back; box; box = box.parentElement) before.set(box, rolled(box))
  // What is around the author may still be on its way to where they went just before. Such a roll takes the list along.
  let coming = true
  const follow = () => {
    if (watch.signal.aborted) return
    coming = false
    for (const [box, [left, top]] of before) {
      const now = rolled(box)
      if (now[0] === left && now[1] === top) continue
      list.x += left - now[0]
      list.y += top - now[1]
      before.set(box, now)
      coming = true
    }
    if (!coming) return
    placeAgain(list)
    requestAnimationFrame(follow)
  }
  /** Frames until a roll is the author's again. Their own text may stay where it is while the paper above it becomes shorter. */
  let steady = 0
  const rest = () => {
    for (const box of before.keys()) before.set(box, rolled(box))
    if (--steady > 0) requestAnimationFrame(rest)
  }
  list.steady = () => {
    if (!steady) requestAnimationFrame(rest)
    steady = 2
  }
  // The author's own hand ends the list meanwhile, too.
  window.addEventListener('wheel', event => { if (steady) outside(event) }, heard)
  requestAnimationFrame(() => {
    requestAnimationFrame(follow)
    // What rolled just before the list opened is told only now, and of what is around the author even later.
    window.addEventListener('scroll', event => {
      const box = event.target as Element
      if (steady || (coming && before.has(box))) return
      if ((!within || box.contains(within)) && String(before.get(box)) !== String(rolled(box))) outside(event)
    }, heard)
  })
}

// ---- Rows ----

/** The column of icons stands in every entry of a box, or in none, so that the labels stay in line. */
function fill(box: HTMLElement, items: readonly FloatingItem[], list: Standing, column: boolean): void {
  const icons = column || items.some(item => 'icon' in item && item.icon)
  box.append(...items.map(item => floatingNode(item, list, icons)))
}

function floatingNode(item: FloatingItem, list: Standing, icons: boolean): HTMLElement {
  if (item.separator) return lineNode(item, 'fl-separator')
  if (item.range) return floatingRange(item, value => carryOut(list, () => item.act(value)))
  if (item.field) return floatingField(item, value => carryOut(list, () => item.act(value)))
  if (item.choice) return floatingChoice(item, value => carryOut(list, () => item.act(value)))
  if (item.note !== undefined) return lineNode(item, 'fl-note', item.note)
  return entryNode(item, list, icons)
}

function lineNode({ id, off }: FloatingItem, kind: string, text?: string): HTMLElement {
  const line = el('div', kind, text)
  if (text === undefined) line.setAttribute('role', 'separator')
  if (id) line.dataset.row = id
  line.hidden = Boolean(off)
  return line
}

function hidden(node: HTMLElement): HTMLElement {
  node.setAttribute('aria-hidden', 'true')
  return node
}

/** Overlapping discs in the given colours. */
export function chipsNode(colours: readonly string[]): HTMLElement {
  const chips = hidden(el('span', 'chips'))
  for (const colour of colours) chips.appendChild(el('span', 'chip')).style.backgroundColor = colour
  return chips
}

function entryNode(item: Entry, list: Standing, icons: boolean): HTMLElement {
  const { id, label, icon, on, danger, tip, said, chips, face, shortcut, items, off } = item
  const entry = el('button', 'fl-entry')
  entry.type = 'button'
  entry.tabIndex = -1
  entry.hidden = Boolean(off)
  entry.classList.toggle('danger', Boolean(danger))
  entry.setAttribute('role', list.lead ? 'option' : on === undefined ? 'menuitem' : 'menuitemcheckbox')
  if (id) entry.dataset.row = id
  if (tip) entry.dataset.tip = tip
  if (said) entry.setAttribute('aria-label', said)

  if (icons) entry.append(iconSpan(icon ?? ''))
  if (chips?.length) entry.append(chipsNode(chips))
  const words = entry.appendChild(el('span', 'fl-label', label))
  if (face) words.style.fontFamily = face
  if (shortcut) entry.append(el('span', 'fl-shortcut', shortcut))
  if (on !== undefined) {
    entry.setAttribute('aria-checked', String(on))
    entry.appendChild(hidden(el('span', 'swx'))).append(el('span', 'knob'))
  }
  // A movement and not the pointer's entering: that is told, late, of a list built under a resting pointer, too.
  entry.addEventListener('pointermove', () => {
    const level = levelOf(entry)
    if (list.branches[level] && list.branches[level].head !== entry) closeChild(level)
  })
  if (items) makeHead(entry, items, list)
  else entry.addEventListener('click', event => pick(entry, item, event))
  return entry
}

function carryOut({ around }: Standing, act: () => unknown): void {
  void run('Menu action', around ? around(act) : act())
}

/** Closes first and acts then, so that the action finds the focus where the list was opened. */
function pick(entry: HTMLElement, { id = '', act }: Entry, click: MouseEvent): void {
  if (!standing) return
  const list = standing
  if (list.many) return againFloating(entry.closest('.floating')!, list.onPick?.(id))
  closeFloating()
  carryOut(list, () => act ? act(click) : list.onPick?.(id))
}

/** Shows new ticks in a multiple choice: one item an entry, of which only the icon counts. */
function againFloating(box: Element, items: unknown): void {
  const icons = [...box.querySelectorAll<HTMLElement>('.fl-entry > .icon:first-child')]
  if (!Array.isArray(items) || items.length !== icons.length) return
  icons.forEach((icon, at) => { icon.dataset.icon = (items[at] as Partial<Entry> | null)?.icon ?? '' })
}

/** Hides the rows with these ids and shows every other that has one. Nothing is rebuilt, so the focus stays. */
export function trimFloating(ids: readonly string[]): void {
  if (!standing) return
  const { box } = standing
  for (const row of box.querySelectorAll<HTMLElement>('[data-row]')) row.hidden = ids.includes(row.dataset.row!)
  const stops = stopsOf(box)
  layStop(box, stops.find(stop => stop === document.activeElement) ?? stops[0])
}

// ---- Submenus ----

/** 0 in the main list, 1 in its child, 2 in the child's own. */
const levelOf = (place: Element): number => standing ? standing.branches.findIndex(branch => branch.box.contains(place)) + 1 : 0

function makeHead(head: HTMLElement, items: readonly FloatingItem[], list: Standing): void {
  head.setAttribute('aria-haspopup', 'menu')
  head.setAttribute('aria-expanded', 'false')
  head.append(iconSpan('chevron_right'))
  head.addEventListener('pointermove', () => {
    if (!list.branches.some(branch => branch.head === head)) waitFor(() => openChild(head, items, list), CHILD_WAIT)
  })
  head.addEventListener('pointerleave', stopWaiting)
  head.addEventListener('click', () => openChild(head, items, list))
  head.addEventListener('keydown', event => {
    if (!['ArrowRight', 'Enter', ' '].includes(event.key)) return
    event.preventDefault()
    event.stopPropagation()
    const box = openChild(head, items, list)
    if (box) focusFloating(box, 0)
  })
}

function openChild(head: HTMLElement, items: readonly FloatingItem[], list: Standing): HTMLElement | null {
  if (standing !== list) return null
  closeChild(levelOf(head))
  const box = surface('menu')
  fill(box, items, list, false)
  document.body.append(box)
  list.branches.push({ box, head })
  head.setAttribute('aria-expanded', 'true')
  // It overlaps its head by 4 px on whichever side it stands.
  const at = head.getBoundingClientRect()
  placeAt(box, { x: at.right - 4, y: at.top - 5, flipX: at.left + 4 - box.getBoundingClientRect().width })
  box.addEventListener('keydown', event => onKey(event, list))
  return box
}

// ---- Keys and the grip ----

function onKey(event: KeyboardEvent, list: Standing): void {
  const box = event.currentTarget as HTMLElement
  const typed = isTyped(event.target)
  const own = typed ? (event.target instanceof HTMLTextAreaElement ? ['Escape'] : ['Escape', 'ArrowUp', 'ArrowDown']) : null
  if (event.isComposing || (own && !own.includes(event.key))) return
  const branch = list.branches.find(one => one.box === box)
  const act = branch ? childKey(event.key, branch, list) : mainKey(event.key, list)
  if (!act) return
  event.preventDefault()
  event.stopPropagation()
  act()
}

const walks = (key: string, box: HTMLElement) =>
  key === 'ArrowDown' ? () => walk(box, 1) : key === 'ArrowUp' ? () => walk(box, -1) : null

function mainKey(key: string, { box, branches }: Standing): (() => void) | null {
  if (key === 'Escape') return closeFloating
  if (key === 'Home') return () => focusFloating(box, 0)
  if (key === 'End') return () => focusFloating(box, stopsOf(box).length - 1)
  // Without a child list the key goes on: in the menu bar it walks to the neighbouring menu.
  if (key === 'ArrowLeft' && branches.length) return closeChild
  return walks(key, box)
}

function childKey(key: string, { box, head }: { box: HTMLElement; head: HTMLElement }, list: Standing): (() => void) | null {
  if (key !== 'Escape' && key !== 'ArrowLeft') return walks(key, box)
  return () => {
    focusStop(head)
    closeChild(list.branches.findIndex(branch => branch.box === box))
  }
}

/** The strip by which the author draws a menu aside. */
function gripOf({ box }: Standing): HTMLElement {
  const grip = hidden(el('div', 'fl-grip'))
  let hold: { x: number; y: number } | null = null
  grip.addEventListener('pointerdown', event => {
    if (event.button !== 0) return
    closeChild()
    const { left, top } = box.getBoundingClientRect()
    hold = { x: event.clientX - left, y: event.clientY - top }
    grip.setPointerCapture(event.pointerId)
  })
  grip.addEventListener('pointermove', event => {
    if (!hold) return
    const { width, height } = box.getBoundingClientRect()
    place(box, dragFloating({ left: event.clientX - hold.x, top: event.clientY - hold.y, width, height, viewport: viewport() }))
  })
  grip.addEventListener('lostpointercapture', () => { hold = null })
  return grip
}

// ---- The led list ----

const entriesOf = (box: Element) => [...box.querySelectorAll<HTMLElement>('.fl-entry')]

/** Marks an entry, around both ends, and names it at the element that keeps the focus. */
function mark(index: number): void {
  if (!standing?.lead) return
  const entries = entriesOf(standing.box)
  const at = entries.length ? (index % entries.length + entries.length) % entries.length : 0
  entries.forEach((entry, place) => {
    entry.id = MARK_ID + place
    entry.classList.toggle('marked', place === at)
    entry.setAttribute('aria-selected', String(place === at))
  })
  standing.at = at
  if (!entries[at]) return standing.lead.removeAttribute('aria-activedescendant')
  standing.lead.setAttribute('aria-activedescendant', entries[at].id)
  entries[at].scrollIntoView({ block: 'nearest' })
}

/** The marked entry of a led list. */
export const markedFloating = (): HTMLElement | null => standing?.lead ? entriesOf(standing.box)[standing.at] ?? null : null

/** Moves the mark of a led list by so many entries. */
export const stepFloating = (by: number): void => mark((standing?.at ?? 0) + by)

/** Picks the marked entry of a led list and answers whether there was one. */
export function takeFloating(): boolean {
  const marked = markedFloating()
  marked?.click()
  return Boolean(marked)
}

/** Gives a led list new rows and answers whether it still stands: without any it closes. */
export function fillFloating(items: readonly FloatingItem[]): boolean {
  if (!standing?.lead) return false
  if (!items.length) {
    closeFloating()
    return false
  }
  standing.box.replaceChildren()
  fill(standing.box, items, standing, true)
  placeAgain(standing)
  mark(0)
  return true
}
