import { onSelection } from '../../page'
import { tree, treeNode } from '../order'
import { rooms } from '../rooms'
import { renewOwed } from '../sheets'
import { desk, type View } from '../state'
import { everyView, halfOf } from '../views'
import { caretInto, markPlace, writeOrder } from './place'
import { saveTyped } from './saving'

// The way from one chapter on the paper into another, in the same half or the other one. It follows the caret.

/** Puts a chapter in force, in whichever half it stands. What was open in the one before ends, and all changes are written. */
export function enterView(view: View): void {
  if (view === desk.view) return
  rooms.footnotes.footDone()
  // A paragraph's number means another one in the next chapter.
  rooms.blocks.dropPicked()
  rooms.writing.closeStep()
  rooms.writing.forgetStepPlace()
  markPlace()
  void saveTyped()

  const half = halfOf(view)
  if (half !== desk.half) {
    const { caret, emptySel, holdSel } = desk.half
    caret.hidden = true
    emptySel.replaceChildren()
    holdSel.replaceChildren()
    desk.half = half
  }
  desk.view = view
  tree.openId = view.shownId
  // No key meets sheets that show another text than the chapter has.
  renewOwed()

  rooms.checks.staleChecks()
  rooms.checks.clearWaves()
  rooms.checks.dropSuggestions()
  rooms.cards.forgetChosenNotes()
  rooms.cards.paintNotes()
  rooms.finds.refindChapter()
  rooms.writing.layCaret()
  void writeOrder()
}

/** When the focus moves on, the old stack hears of it after the new one was entered. */
const LEAVES = new Set(['blur', 'focusout'])

export function enterStack(stack: HTMLElement, type: string): void {
  if (stack === desk.view.stack || LEAVES.has(type)) return
  const view = everyView().find(one => one.stack === stack)
  if (!view) return
  enterView(view)
  rooms.tree.markChosen()
}

/** What brings the other half in force. A scroll or a pointer that passes over it does not. */
const ENTERS = new Set(['pointerdown', 'mousedown', 'contextmenu', 'keydown'])

export function enterHalf(element: HTMLElement, type: string): boolean {
  const owns = ({ desk: surface, noteLayer }: typeof desk.half) => surface === element || noteLayer === element
  if (owns(desk.half)) return true
  const half = desk.halves.find(owns)
  if (!half || !ENTERS.has(type)) return false
  enterView(half.viewNow)
  rooms.tree.markChosen()
  // The focus goes along, and with it the next key.
  if (half.desk === element && type === 'pointerdown') caretBack()
  return true
}

/** Puts the caret back to where it stood in the chapter in force. */
export function caretBack(): void {
  const node = treeNode(desk.view.shownId)
  if (desk.view.openDoc && desk.view.pages.length && node?.type === 'chapter') caretInto(node.caret)
}

const stackOf = (node: Node | null) => (node instanceof Element ? node : node?.parentElement)?.closest<HTMLElement>('.stack') ?? null

/** A selection never spans two chapters: it ends at the edge of the one it began in, the only one a tool could write. */
function keepInside(): void {
  const selection = getSelection()
  if (!selection || selection.isCollapsed) return
  const from = stackOf(selection.anchorNode)
  const to = stackOf(selection.focusNode)
  if (!from || !to || from === to) return
  const below = from.compareDocumentPosition(to) & Node.DOCUMENT_POSITION_FOLLOWING
  selection.extend(from, below ? from.childNodes.length : 0)
}
onSelection(keepInside)
