import { onKey, run, writes } from '../../page'
import { state } from '../../working'
import { writeIn } from '../chapters'
import { backToText } from '../finds'
import { tree } from '../order'
import { desk } from '../state'

// The ways by key back into the text, from wherever else in the workspace the keyboard stands.

/** Leads behind what is selected there, or was last. */
function writeOn(): void {
  backToText()
  const selection = getSelection()!
  if (selection.rangeCount) selection.collapseToEnd()
}

// From the chapters, the tools and the panels Escape leads back, once it has nothing else to do there.
onKey(event => {
  const held = document.activeElement
  if (event.key !== 'Escape' || event.defaultPrevented || state.view !== 'manuscript' || !state.book || held?.closest('.stack')) return
  event.preventDefault()
  // A note is written about a passage, which the next letter must not replace.
  if (held?.closest('.note')) writeOn()
  else backToText()
})

/** What takes letters itself, or none at all. */
const TAKES = 'input, textarea, select, .stack, .floating, .picker, .findslist'

// Tab leads out of the text, and a click on a chapter stays on its row. A letter typed there is meant for the text all the same.
onKey(event => {
  if (!writes(event) || event.key === ' ' || event.defaultPrevented || state.view !== 'manuscript' || !tree.openId || document.activeElement?.closest(TAKES)) return
  if (desk.view.shownDocId === tree.openId && !desk.view.readTurn) writeOn()
  else void run('Leading into the chapter', writeIn(tree.openId))
})
