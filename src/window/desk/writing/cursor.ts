import { blockLength, clamp, compare, order, type Doc, type Place } from '../../../common/editor'
import { rooms } from '../rooms'
import { fillSheet, isBare, reach, sheetOf } from '../sheets'
import { desk } from '../state'
import { holdCaretStill, layCaret } from './caret'
import { domPlace, elementOf, footLineOf, lineOf, PIECE, placeDom, positionBeside, type Position } from './places'
import { chapterSelected, selectChapter } from './whole'

// The caret and the selection as places of the chapter in force. Whoever reads them pours nothing; whoever puts them
// somewhere gets that place poured and drawn.

/** While an add-on writes and the author's own selection is elsewhere, its edits leave the focus where it is. */
let caretAway = false
export const setCaretAway = (away: boolean): void => { caretAway = away }

/**
 * The sheet a place stands on. Between two sheets it is the lower one, which holds the text behind it. Behind the last word that is
 * the sheet with the word, however many hold the rest of its notes.
 */
export function sheetAt(place: Place): number {
  const { pages } = desk.view
  const found = pages.findIndex(({ to }) => compare(to, place) > 0)
  if (found >= 0) return found
  let last = pages.length - 1
  while (last > 0 && isBare(last)) last--
  return last
}

/** So many sheets are drawn at most until a place or a selection stands. */
const DRAWN_MOST = 10

/** Where a place is drawn, having poured and drawn its sheet if need be. */
export function drawnAt(place: Place): Position | null {
  const position = placeDom(place)
  // A pour may have filled a sheet that the browser still passes over. There it would write elsewhere.
  const far = position && elementOf(position[0])!.closest('.far')
  if (far) fillSheet(sheetOf(far)!)
  if (position) return position
  const at = clamp(desk.view.openDoc!, place)
  // A sheet that was reckoned may hold less than that, and hand the place on to the next one, or to one that is still to be laid.
  let drawn: Position | null = null
  for (let tries = 0; !drawn && tries < DRAWN_MOST; tries++) {
    reach(at)
    fillSheet(sheetAt(at))
    drawn = placeDom(at)
  }
  return drawn
}

/** Puts the caret at a place; false where it cannot stand there. It neither takes the focus nor rolls the desk. */
export function setCursor(place: Place): boolean {
  const { openDoc, pages } = desk.view
  if (!openDoc || !pages.length || caretAway) return false
  const position = drawnAt(place)
  if (!position) return false
  getSelection()!.collapse(...position)
  // The browser tells of it a task later, and whoever asked may measure the caret at once.
  layCaret()
  return true
}

/** Selects from one place to another; the second is the end that moves. */
export function setRange(from: Place, to: Place): boolean {
  const { openDoc, pages } = desk.view
  if (!openDoc || !pages.length) return false
  if (compare(from, to) === 0) return setCursor(from)
  const stands = (end: Position | null): end is Position => end?.[0].isConnected === true
  let [anchor, focus] = [drawnAt(from), drawnAt(to)]
  // Drawing either may draw the other anew, or leave its sheet empty.
  for (let tries = 1; tries < DRAWN_MOST && !(stands(anchor) && stands(focus)); tries++) [anchor, focus] = [drawnAt(from), drawnAt(to)]
  if (!stands(anchor) || !stands(focus)) return false
  getSelection()!.setBaseAndExtent(...anchor, ...focus)
  layCaret()
  return true
}

/** Does something that may draw the sheet of the caret anew, and has caret and selection where they were in the text. */
export function keepSelection<T>(work: () => T): T {
  const selection = getSelection()
  if (footLineOf(selection?.anchorNode ?? null)) return rooms.footnotes.keepFoot(work)
  const { anchorNode, anchorOffset, focusNode, focusOffset } = selection ?? {}
  // The box of a sheet stays where its text is drawn anew, and the selection in it does not.
  const sheet = selection?.isCollapsed === false && isWhole(anchorNode!) && isWhole(focusNode!) ? selectionRange() : null
  const anchor = sheet ? sheet[0] : anchorNode && domPlace(anchorNode, anchorOffset!)
  const focus = sheet ? sheet[1] : focusNode && domPlace(focusNode, focusOffset!)
  const edge = selection?.isCollapsed ? tableEdge() : null
  const sides = selection?.rangeCount ? [sideOf(anchorNode!, anchorOffset!), sideOf(focusNode!, focusOffset!)] : []
  const whole = chapterSelected()
  const stands = () => whole ? chapterSelected() : sheet ? String(selectionRange()) === String(sheet) : !anchor || !focus || (anchorNode!.isConnected && focusNode!.isConnected)
  const done = work()
  if (stands()) return done
  // The author may be reading elsewhere.
  holdCaretStill()
  keepFocus(() => {
    if (whole) return selectChapter()
    if (edge && onEdge(focus![0], edge)) return
    if (setRange(anchor!, focus!) && sides.includes('behind')) toSides(sides)
  })
  return done
}

/** Puts each end of the selection on its side of the picture or scene rule that it stands at. The place of both sides is one. */
function toSides(sides: readonly (Side | null)[]): void {
  const { anchorNode, anchorOffset, focusNode, focusOffset } = getSelection()!
  const ends: Position[] = [[anchorNode!, anchorOffset], [focusNode!, focusOffset]]
  const [anchor, focus] = ends.map((end, at) => {
    const host = sides[at] && closedHost(end[0])
    return host ? positionBeside(host, sides[at] === 'behind') : end
  })
  getSelection()!.setBaseAndExtent(...anchor, ...focus)
  layCaret()
}

/**
 * Puts a selection somewhere, which takes the focus along. Whoever is at a row or in a list stays there, and nobody hears that the focus
 * was away: a list would close, and the next letter would go into the text.
 */
function keepFocus(select: () => void): void {
  const held = document.activeElement
  if (!(held instanceof HTMLElement) || held === document.body || held === desk.view.stack) return select()
  const unheard = new AbortController()
  for (const type of ['blur', 'focusout', 'focus', 'focusin']) addEventListener(type, event => event.stopImmediatePropagation(), { capture: true, signal: unheard.signal })
  try {
    select()
    if (held !== document.activeElement) held.focus({ preventScroll: true })
  } finally {
    unheard.abort()
  }
  layCaret()
}

/** The place last found for the moving end of a selection. A keystroke asks for it several times. */
let known: { node: Node; offset: number; doc: Doc | null; place: Place } | null = null
/** The text is about to be another one, or was drawn anew. */
export const forgetPlace = (): void => { known = null }

/** Where the selection's moving end stands, or null outside the drawn text of the chapter in force. */
export function cursorPlace(): Place | null {
  const selection = getSelection()
  if (!selection?.rangeCount) return null
  const { focusNode: node, focusOffset: offset } = selection
  const doc = desk.view.openDoc
  if (!known || known.node !== node || known.offset !== offset || known.doc !== doc || !node.isConnected) {
    const place = domPlace(node, offset)
    known = node instanceof Text && place ? { node, offset, doc, place } : null
    return place
  }
  return [...known.place]
}

/** The selection in the chapter in force, the earlier place first; two equal ones for a caret. */
export function selectionRange(): [from: Place, to: Place] | null {
  const { openDoc, pages } = desk.view
  const selection = getSelection()
  if (!openDoc || !pages.length || !selection?.rangeCount) return null
  return rangePlaces(selection.getRangeAt(0))
}

/**
 * The places a range of the drawn sheets reaches over. A table, picture or scene rule that it only touches is left out: the
 * text beside it is meant.
 */
export function rangePlaces({ startContainer, startOffset, endContainer, endOffset, collapsed }: AbstractRange): [from: Place, to: Place] | null {
  if (collapsed && isWhole(startContainer)) return null
  const doc = desk.view.openDoc!
  const first = domPlace(startContainer, startOffset) ?? insideFrom(startContainer)
  const last = domPlace(endContainer, endOffset) ?? insideTo(endContainer)
  if (!first || !last) return null
  const [from, to] = order(clamp(doc, first), clamp(doc, last))
  if (from[0] === to[0]) return [from, to]
  const isTable = ([block]: Place) => doc.blocks[block].form === 'table'
  const isBehind = isTable(from) ? from[1] > 0 && from[1] === blockLength(doc.blocks[from[0]]) : sideOf(startContainer, startOffset) === 'behind'
  const start: Place = isBehind ? [from[0] + 1, 0] : from
  const isInFront = isTable(to) ? !to[1] : sideOf(endContainer, endOffset) === 'front'
  return [start, isInFront && start[0] < to[0] ? clamp(doc, [to[0] - 1, Infinity]) : to]
}

// A selection of a whole sheet or chapter ends on the box itself, where footnotes or the list of sources may stand first or
// last. It means the text between them. A caret there was left by a pour and has no place.
const isWhole = (node: Node) => node === desk.view.stack || elementOf(node)?.matches('.sheet-body') === true

function insideFrom(node: Node): Place | null {
  const piece = isWhole(node) ? (node as Element).querySelector<HTMLElement>(PIECE) : null
  return piece && domPlace(piece, 0)
}

function insideTo(node: Node): Place | null {
  const piece = isWhole(node) ? [...(node as Element).querySelectorAll<HTMLElement>(PIECE)].at(-1) : null
  return piece ? domPlace(piece, piece.childNodes.length) : null
}

/** The hold beside a table that the caret stands on; null in a cell and everywhere else. No place of the chapter can tell. */
export function tableEdge(): 'head' | 'tail' | null {
  const hold = elementOf(getSelection()?.focusNode ?? null)?.closest<HTMLElement>('[data-hold]')
  return hold ? hold.dataset.hold as 'head' | 'tail' : null
}

/** Puts the caret onto a hold of the table at `block`; false where it is not drawn. */
export function onEdge(block: number, which: 'head' | 'tail'): boolean {
  const text = desk.view.stack.querySelector(`p[data-block="${block}"] [data-hold="${which}"]`)?.firstChild
  if (!text) return false
  // In front of a character without width the browser paints no caret.
  getSelection()!.collapse(text, text.nodeValue!.length)
  return true
}

type Side = 'front' | 'behind'

/** The drawn picture or scene rule that carries the paragraph of a node; null in any other paragraph. */
function closedHost(node: Node | null): Element | null {
  const piece = lineOf(node)
  return piece?.matches('.image, .rule') ? piece.querySelector(':scope > .elementmark') : null
}

/** On which side of the picture or scene rule that carries its paragraph a position is; null in any other paragraph. */
function sideOf(node: Node | null, offset: number): Side | null {
  const piece = lineOf(node)
  const host = closedHost(node)
  if (!piece || !host) return null
  // In front of the character that a rule's hair hangs on, nothing of it is taken yet: there the browser begins a selection of it.
  const behind = node === piece ? offset > [...piece.childNodes].indexOf(host as HTMLElement) : piece.matches('.image') || (offset > 0 && host.contains(node))
  return behind ? 'behind' : 'front'
}

/** Whether the caret stands behind the picture or scene rule whose paragraph it is in, and not in front of it. */
export function behindElement(): boolean {
  const { focusNode, focusOffset } = getSelection()!
  return sideOf(focusNode, focusOffset) === 'behind'
}
