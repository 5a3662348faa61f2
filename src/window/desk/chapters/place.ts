import { failed, type TreeEntry } from '../../../common/records'
import { isChapter } from '../../../common/tree'
import { extent, type Place } from '../../../common/editor'
import { run } from '../../page'
import { state } from '../../working'
import { extentInto, extentMoved, isMissing, treeNode } from '../order'
import { rooms } from '../rooms'
import { rememberPages, sheetsOf, topOf } from '../sheets'
import { desk, type View } from '../state'
import { everyView, inView, onDesk, onStack } from '../views'

// Where the author stopped: how far the desk was rolled in a chapter, and where the caret stood. Both lie in the volume's
// order, so the program comes back to the page and the word, on any machine.

/** So long after the last scroll or step of the caret the place is written, in milliseconds. */
const PLACE_QUIET = 500
let placeTimer: ReturnType<typeof setTimeout> | undefined

/** Whether the desk shows the chapter's own sheets. An empty desk reports 0, and no such 0 is a place. */
function placeStands(): boolean {
  const { shownId, readTurn, pages, stack } = desk.view
  return Boolean(shownId) && state.view === 'manuscript' && !readTurn && pages.length > 0 && sheetsOf(stack).length === pages.length
}

/** A place was taken that is in no file yet. */
let unwritten = false

/** Takes the place into the chapter's entry and answers whether it moved since it was written. Writes no file. */
export function markPlace(): boolean {
  clearTimeout(placeTimer)
  const { view, half } = desk
  const node = treeNode(view.shownId)
  if (!placeStands() || !isChapter(node)) return unwritten
  const top = half.paperViews.length > 1 ? topOf(view) : 0
  const place = Math.max(0, Math.round(half.desk.scrollTop - top))
  // None where the author has clicked away from the text: that is not where they were writing.
  const caret = rooms.writing.cursorPlace()
  const rolled = place !== (node.place ?? 0)
  const stepped = caret !== null && String(caret) !== String(node.caret ?? [0, 0])
  if (rolled) node.place = place
  if (stepped) node.caret = [...caret]
  return unwritten ||= rolled || stepped
}

/** Takes the place now, in the caller's own turn, and writes it where it moved. */
const keepPlace = (): Promise<unknown> => markPlace() ? writeOrder() : Promise.resolve()

/** The desk is being left: the place is taken and the way to it remembered, and the order hears what was written last. */
export function leaveDesk(): Promise<unknown> {
  const left = state.view === 'manuscript' ? everyView() : []
  for (const view of left) inView(view, () => rememberPages(view))
  const counted = left.filter(countText).length > 0
  return markPlace() || counted ? writeOrder() : Promise.resolve()
}

/** Counts a chapter's text into its entry: by the time its last write answers, the volume may have gone. Answers whether it moved. */
function countText({ shownDocId, openDoc, chapterMtime }: View): boolean {
  const node = treeNode(shownDocId)
  const made = openDoc && extent(openDoc)
  if (!isChapter(node) || !made || !extentMoved(node, made) || isMissing(node, chapterMtime, made)) return false
  extentInto(node, made)
  return true
}

/** Writes the open volume's order without a word to the author. */
export async function writeOrder(): Promise<void> {
  if (!state.book) return
  unwritten = false
  const answer = await run('Writing the place', rooms.tree.queueOrder())
  if (failed(answer)) console.error('The place stays unwritten:', answer.error.code)
}

function bidePlace(): void {
  clearTimeout(placeTimer)
  placeTimer = setTimeout(keepPlace, PLACE_QUIET)
}
onDesk('scroll', bidePlace)
document.addEventListener('selectionchange', bidePlace)

/** The author may be leaving the text: half a second later no selection would tell any more where the caret stood. */
function placeBefore(): void {
  markPlace()
  bidePlace()
}
addEventListener('pointerdown', placeBefore, true)
onStack('focusout', placeBefore)

/** The author has been in another view, and the sheet is owed its caret. */
let caretOwed = false
export const oweCaret = () => { caretOwed = true }

/**
 * Whether the author writes or selects on the paper: in a paragraph or footnote, or over whole sheets, which a selection holds by
 * their boxes. A caret on a box is no place; a pour leaves it there.
 */
function holdsPaper(): boolean {
  const selection = getSelection()
  const node = selection?.focusNode ?? null
  if (!node || !desk.view.stack.contains(node)) return false
  const element = node instanceof Element ? node : node.parentElement
  return !selection!.isCollapsed || Boolean(element?.closest('p[data-block], .footline'))
}

/** Gives the sheet its caret back, unless somebody writes there or has gone on to something else. */
export function restoreCaret(node: TreeEntry | null = treeNode(desk.view.shownId)): void {
  const { stack, openDoc, pages } = desk.view
  if (!openDoc || !pages.length || !isChapter(node)) return
  const held = document.activeElement
  if (held && stack.contains(held)) {
    if (holdsPaper()) {
      caretOwed = false
      return
    }
  } else {
    if (!caretOwed) return
    if (held && held !== document.body) {
      caretOwed = false
      return
    }
  }
  caretOwed = false
  caretInto(node.caret)
}

// Whoever comes into the sheet by key finds the caret where it was. A press sets its own in the same turn.
onStack('focus', () => setTimeout(() => { if (document.activeElement === desk.view.stack) restoreCaret() }))

/** Puts the caret into the chapter in force and leaves the desk where it is. */
export function caretInto(place: Place = [0, 0]): void {
  rooms.writing.holdCaretStill()
  desk.view.stack.focus({ preventScroll: true })
  rooms.writing.setCursor(place)
}
