import { failed, type TreeChapter, type TreeEntry } from '../../../common/records'
import { isChapter } from '../../../common/tree'
import { extent, type Place } from '../../../common/editor'
import { clockOf, onSelection, run } from '../../page'
import { state } from '../../working'
import { extentInto, extentMoved, isMissing, treeNode } from '../order'
import { rooms } from '../rooms'
import { rememberPages, sheetsOf, topOf, viewAtDeskMiddle } from '../sheets'
import { desk, type View } from '../state'
import { everyView, inView, onDesk, onStack } from '../views'

// Where the author stopped: how far the desk was rolled in a chapter, and where the caret stood. Both lie in the volume's
// order, so the program comes back to the page and the word, on any machine.

/** So long after the last scroll or step of the caret the place is written, in milliseconds. */
const PLACE_QUIET = 500
const quiet = clockOf(() => void keepPlace())

/** The chapter's entry, where the desk shows its own sheets. An empty desk reports 0, and no such 0 is a place. */
function entryShown({ shownId, readTurn, pages, stack }: View): TreeChapter | null {
  const node = treeNode(shownId)
  const shown = state.view === 'manuscript' && !readTurn && pages.length > 0 && sheetsOf(stack).length === pages.length
  return shown && isChapter(node) ? node : null
}

/** A place was taken that is in no file yet. */
let unwritten = false

/**
 * Takes the places into the chapters' entries and answers whether one moved since they were written. Writes no file. Of
 * several chapters on the paper the one at the middle of the desk is being read, whichever the caret stands in.
 */
export function markPlace(): boolean {
  quiet.stop()
  const { view, half } = desk
  const several = half.paperViews.length > 1
  const read = several && state.view === 'manuscript' ? viewAtDeskMiddle()! : view
  const reading = entryShown(read)
  const place = Math.max(0, Math.round(half.desk.scrollTop - (several ? topOf(read) : 0)))
  const rolled = reading !== null && place !== (reading.place ?? 0)
  if (rolled) reading.place = place
  const writing = entryShown(view)
  // None where the author has clicked away from the text: that is not where they were writing.
  const caret = writing && rooms.writing.cursorPlace()
  const stepped = caret !== null && String(caret) !== String(writing!.caret ?? [0, 0])
  if (stepped) writing!.caret = [...caret]
  return unwritten ||= rolled || stepped
}

/** Takes the place now, in the caller's own turn, and writes it where it moved. */
const keepPlace = (): Promise<unknown> => markPlace() ? writeOrder() : Promise.resolve()

/** The desk is being left: the place is taken and the way to it remembered, and the order hears what was written last. */
export function leaveDesk(): Promise<unknown> {
  const left = state.view === 'manuscript' ? everyView() : []
  for (const view of left) inView(view, () => rememberPages(view))
  const counted = left.filter(countText).length > 0
  return markPlace() || counted || rooms.tree.countsUnstored() ? writeOrder() : Promise.resolve()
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

const bidePlace = () => quiet.set(PLACE_QUIET)
onDesk('scroll', bidePlace)
onSelection(bidePlace)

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
