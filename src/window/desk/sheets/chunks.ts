import { blockText, compare } from '../../../common/editor'
import { drawLine, fillFrom, layMarks } from '../../pour'
import { rooms } from '../rooms'
import { desk } from '../state'
import { fitAround, viewRead } from './fitting'
import { beginOf, bodyOf, isBare, pour, POUR_NOW, undrawn } from './pages'
import { sheetsOf } from './typesetting'

// In a long chapter only the sheets near the visible desk hold their text. The others are empty boxes of the same size,
// so nothing on the desk moves when one is emptied or drawn again.

/** Chapters of fewer sheets always stand drawn whole. */
export const CHUNK_FROM = 40
/** How far from the visible desk sheets stay drawn, in their own height. */
const LOAD_REACH = 2

/** Empties a sheet that is to be drawn as by a pour when it is next seen. */
export function markUndrawn(sheet: Element): void {
  undrawn.add(sheet)
  // What it will hold may be text where it held the rest of the notes.
  sheet.removeAttribute('data-bare')
  passOver(sheet)
}

/** Whether any sheet of a stack still waits to be drawn. */
export const waits = (stack: Element): boolean => sheetsOf(stack).some(sheet => undrawn.has(sheet))

/** Sheets emptied a moment ago that have not been painted empty yet. */
const emptied = new Set<Element>()

/**
 * Empties a sheet and has the browser pass it over. Of a sheet that it passes over it keeps what it laid out last, so one that
 * held text is painted empty first: the text of a whole novel would stay in memory.
 */
function passOver(sheet: Element): void {
  const body = sheet.querySelector(':scope > .sheet-body')!
  if (!body.firstChild && !emptied.has(sheet)) return sheet.classList.add('far')
  body.replaceChildren()
  // The pour measures on sheets that are passed over, too.
  sheet.classList.remove('far')
  if (!emptied.size) requestAnimationFrame(() => requestAnimationFrame(passEmptied))
  emptied.add(sheet)
}

/**
 * Whether the caret or an end of the selection stands on a sheet. In text that is passed over the browser writes elsewhere, or not at
 * all. What lies between the ends is read off the chapter.
 */
function isHeld(sheet: Element): boolean {
  const selection = getSelection()
  return Boolean(selection && [selection.anchorNode, selection.focusNode].some(node => sheet.contains(node)))
}

/** So many in one frame: each has all its style reckoned anew. */
const PASSED = 10
function passEmptied(): void {
  // The browser has counted the text in front of a character half built, that of notes too.
  if (rooms.writing.composing()) return document.addEventListener('compositionend', passEmptied, { once: true })
  const passed = [...emptied].slice(0, PASSED)
  for (const one of passed) emptied.delete(one)
  // A pour may have filled it again meanwhile, and the author may see it or be about to write there.
  const far = passed.filter(one => !one.querySelector(':scope > .sheet-body')!.firstChild || !(isNear(one) || isHeld(one)))
  // A box that held something is looked through at every keystroke. One made while its sheet is passed over never holds anything.
  for (const one of far) one.classList.add('far', 'boxed')
  void document.body.offsetHeight
  for (const one of far) one.classList.remove('boxed')
  if (emptied.size) requestAnimationFrame(passEmptied)
}

/** Draws the text of a sheet that stands empty; answers whether it did. */
function drawSheet(index: number): boolean {
  const { openDoc: doc, pages, drawing } = desk.view
  const body = bodyOf(index)
  const page = pages[index]
  if (body) {
    body.parentElement!.classList.remove('far')
    emptied.delete(body.parentElement!)
  }
  if (!body || !page || !doc || body.firstChild || isBare(index)) return false
  if (undrawn.has(body.parentElement!)) {
    drawFirst(index, body)
    return true
  }
  const [first, start] = page.from
  const [last, end] = page.to
  // A sheet that ends at the head of a paragraph holds nothing of it, unless no text follows. Notes alone may stand on the next one.
  const goesOn = last + 1 < doc.blocks.length || blockText(doc.blocks[last]) !== '' || (index + 1 < pages.length && !isBare(index + 1))
  const through = end === 0 && last > first && goesOn ? last - 1 : last
  for (let block = first; block <= through; block++) {
    const text = doc.blocks[block]
    body.append(drawLine(text, block, block === first ? start : 0, block === last ? end : blockText(text).length, drawing, doc.blocks))
  }
  layMarks(body, doc, drawing)
  return true
}

/** Drawn as by a pour, notes at the foot and all. Should the sheet end elsewhere than remembered, the pour goes on from it. */
function drawFirst(index: number, body: HTMLElement): void {
  const { view } = desk
  const { from: begins, to } = view.pages[index]
  const from = beginOf(index)
  undrawn.delete(body.parentElement!)
  const ends = fillFrom(body, view.openDoc!, from, view.drawing)
  if (compare(from, begins) === 0 && compare(ends, to) === 0) return
  view.known = Math.min(view.known, index)
  // The next sheet goes on from there when it is drawn itself.
  const next = view.pages[index + 1]
  if (next && compare(ends, next.to) < 0 && undrawn.has(bodyOf(index + 1)!.parentElement!)) {
    view.pages[index] = { from, to: ends }
    next.from = ends
    // Nothing else tells that the one below it was not measured.
    view.stale = true
    return
  }
  const [read, before] = [viewRead(), view.pages.length]
  rooms.writing.keepSelection(() => pour(index, from, null, POUR_NOW))
  if (view.pages.length === before) rooms.footnotes.bibliographyOn()
  else fitAround(read)
}

/** Empties a sheet of its text. Head, notes and number stay, and so does the sheet that the list of sources follows on. */
function emptySheet(index: number): boolean {
  const body = bodyOf(index)
  if (!body?.firstChild || body.querySelector(':scope > .bibflow')) return false
  // What was set smaller to fit is measured again when it is drawn.
  if (body.querySelector(':scope > [style*="zoom"]')) undrawn.add(body.parentElement!)
  passOver(body.parentElement!)
  return true
}

/** Empties those of some sheets that were only measured, and neither stand near the desk nor are written on. */
export function emptyFar(from: number, behind: number): void {
  if (desk.view.pages.length < CHUNK_FROM) return
  const kept = [...nearSheets(), ...heldSheets() ?? []]
  for (let index = from; index < behind; index++) if (!kept.includes(index)) emptySheet(index)
}

/** Whatever was drawn over the text lies over other text now, or over none. */
function redrawn(moved: readonly boolean[]): void {
  if (!moved.includes(true)) return
  rooms.writing.layCaret()
  rooms.finds.paintFinds()
  if (getSelection()?.isCollapsed === false) rooms.blocks.markTaken()
}

/** Draws sheets, by default all of them. */
export function drawSheets(indexes: readonly number[] = desk.view.pages.map((_, index) => index)): void {
  redrawn(indexes.map(drawSheet))
}

/** The sheets that the desk shows now, or those of them that stand empty; `reach` takes in what stands so many pixels away from it. */
export function seenSheets(empty = false, reach = 0): number[] {
  const { stack, pages } = desk.view
  const seen = desk.half.desk.getBoundingClientRect()
  const [top, bottom] = [seen.top - reach, seen.bottom + reach]
  const boxOf = (index: number) => stack.children[index].getBoundingClientRect()
  let first = 0
  for (let last = Math.min(pages.length, stack.childElementCount), end = last; first < last;) {
    const middle = (first + last) >> 1
    if (boxOf(middle).bottom > top) last = middle
    else first = middle + 1
    if (first === end) return []
  }
  const found: number[] = []
  for (let index = first; index < pages.length && boxOf(index).top < bottom; index++) {
    if (!empty || stack.children[index].matches('.far') || !bodyOf(index)!.firstChild) found.push(index)
  }
  return found
}

/** The sheets that are to stand drawn where the desk is now. */
const nearSheets = (): number[] => seenSheets(false, LOAD_REACH * (desk.view.stack.firstElementChild?.getBoundingClientRect().height ?? 0))

/** What of a range stands on sheets near the visible desk; null where nothing of it does. As they come near, `layCaret` is called. */
export function rangeNear(range: Range): Range | null {
  const { stack, loader } = desk.view
  if (!loader) return range
  const near = nearSheets()
  if (!near.length) return null
  const [first, behind] = [near[0], near.at(-1)! + 1]
  if (range.comparePoint(stack, first) > 0 || range.comparePoint(stack, behind) < 0) return null
  const part = range.cloneRange()
  if (range.comparePoint(stack, first) === 0) part.setStart(stack, first)
  if (range.comparePoint(stack, behind) === 0) part.setEnd(stack, behind)
  return part
}

/** Draws the sheets that the desk shows now. The watch reports a frame later. */
export const drawSeen = (): void => drawSheets(seenSheets(true))

/** The sheet of the chapter in force that a node stands on. */
export function sheetOf(node: Node | null): number | null {
  const sheet = (node instanceof Element ? node : node?.parentElement)?.closest<HTMLElement>('.sheet')
  return sheet?.parentElement === desk.view.stack && sheet.dataset.page ? Number(sheet.dataset.page) : null
}

/** Draws the sheets around the one that a node stands on. */
export function drawAround(node: Node | null): void {
  const at = desk.view.loader ? sheetOf(node) : null
  if (at !== null) drawSheets(Array.from({ length: 2 * LOAD_REACH + 1 }, (_, away) => at - LOAD_REACH + away))
}

/** The innermost node and offset that a position names. */
export function intoLine(node: Node, offset: number): [node: Node, offset: number] {
  while (node.firstChild) {
    const child: Node | undefined = node.childNodes[offset]
    if (child) [node, offset] = [child, 0]
    else [node, offset] = [node.lastChild!, endOf(node.lastChild!)]
  }
  return [node, offset]
}
const endOf = (node: Node) => node instanceof CharacterData ? node.length : node.childNodes.length

/** The sheets on which the selection begins and ends. They are never emptied. */
function heldSheets(): [first: number, last: number] | null {
  const selection = getSelection()
  if (!selection?.rangeCount) return null
  const range = selection.getRangeAt(0)
  const first = sheetOf(intoLine(range.startContainer, range.startOffset)[0])
  const last = sheetOf(intoLine(range.endContainer, range.endOffset)[0])
  return first === null || last === null ? null : [first, last]
}

/**
 * Sheets came near the visible desk or went out of its reach. What the author sees is drawn at once; answers the sheets that are only
 * near and still to be drawn.
 */
export function onReach(reports: readonly IntersectionObserverEntry[]): number[] {
  const held = heldSheets()
  const near: number[] = []
  const seen = seenSheets()
  redrawn(reports.map(({ target, isIntersecting }) => {
    const index = Number((target as HTMLElement).dataset.page)
    if (isIntersecting && !seen.includes(index) && undrawn.has(target)) return near.push(index) < 0
    if (isIntersecting) return drawSheet(index)
    return desk.view.pages.length >= CHUNK_FROM && !rooms.writing.composing() && !held?.includes(index) && emptySheet(index)
  }))
  // Of a selection over many sheets only what is near was laid.
  if (held && held[0] < held[1]) rooms.writing.layCaret()
  return near
}

/** Whether a sheet stands so near the visible desk that it is to be drawn. */
export function isNear(sheet: Element): boolean {
  const { top, bottom, height } = sheet.getBoundingClientRect()
  const seen = sheet.closest('.desk')?.getBoundingClientRect()
  return seen !== undefined && bottom > seen.top - LOAD_REACH * height && top < seen.bottom + LOAD_REACH * height
}

/** So many sheets on either side of those in reach are watched. With a whole novel's, each frame would look at hundreds. */
const WATCHED = 10

/** Watches the sheets of the chapter in force; `heard` gets the reports, at first of every sheet. */
export function watchedBy(heard: (reports: IntersectionObserverEntry[]) => void): IntersectionObserver {
  const { stack } = desk.view
  const sheets = sheetsOf(stack)
  const height = sheets[0]?.getBoundingClientRect().height ?? 0
  const near = new Set<Element>()
  let watched = new Set<Element>()
  let first = true
  const watch = (wanted: readonly Element[]) => {
    const before = watched
    watched = new Set(wanted)
    for (const sheet of before) if (!watched.has(sheet)) loader.unobserve(sheet)
    for (const sheet of watched) if (!before.has(sheet)) loader.observe(sheet)
  }
  const loader = new IntersectionObserver(reports => {
    const moved = reports.filter(({ target, isIntersecting }) => first || isIntersecting !== near.has(target))
    first = false
    for (const { target, isIntersecting } of reports) isIntersecting ? near.add(target) : near.delete(target)
    // The desk was rolled so far that none of those watched may be where it is now.
    watch(near.size ? sheets.slice(Math.max(0, sheets.findIndex(sheet => near.has(sheet)) - WATCHED), sheets.findLastIndex(sheet => near.has(sheet)) + 1 + WATCHED) : sheets)
    if (moved.length) heard(moved)
  }, { root: desk.half.desk, rootMargin: `${Math.round(height * LOAD_REACH)}px 0px` })
  watch(sheets)
  return loader
}
