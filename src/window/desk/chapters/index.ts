// The chapters of the open volume on the desk: read, shown where the author left them, and saved.
import { run } from '../../page'
import { state } from '../../working'
import { fill, rooms } from '../rooms'
import { columnsMoved, fitColumns, fitPaper, paintShift, placesToColumns, settle, watchSheets } from '../sheets'
import { allStacks, eachPane } from '../views'
import './barred'
import { enterHalf, enterStack } from './entering'
import { oweCaret, restoreCaret } from './place'
import { textsMoved } from './saving'
import { deskBack, payPour } from './showing'

export { writeIn } from './ahead'
export { chooseAlso, chooseInside, chooseOnly, chooseRange, paperToOne, wantChosen } from './choosing'
export { caretBack, enterView } from './entering'
export { followAside, dropView, followOpen, nextOnPaper, showing } from './paper'
export { movePassage, passageCame } from './passages'
export { caretInto, leaveDesk, markPlace, oweCaret, restoreCaret, writeOrder } from './place'
export { besideOf, binnedText, holdsTyped, known, latest, layBinned, modelOf, timeKnown, tookBinned, tookTime, unwritten, type Binned } from './latest'
export { forgetClash, inTurn, lostWrite, markDirty, outdate, readChapter, saveChapter, saveTyped, secondView, takeWaiting, write, written } from './saving'
export { canLay, repaginate, shut } from './showing'
export { ensureChapter, loadManuscript, takeHalvesAsked } from './volume'

/** Whether the desk was hidden since the paper was last fitted. */
let hidden = true

/**
 * Safe to call in any view: the toolbar is painted each time, but the sheets are touched only
 * while the manuscript is in view.
 */
export function paint(): void {
  deskBack()
  rooms.tools.paintToolbar()
  if (state.view !== 'manuscript') {
    // Stays set through further paints in other views, so the next one in the manuscript fits the
    // paper again.
    hidden = true
    return oweCaret()
  }
  rooms.tree.paintSide()
  rooms.annex.paintAnnex()
  rooms.finds.paintPanel()
  const columns = columnsMoved()
  // The first paint in the manuscript refits, since `hidden` starts out true; a second one with
  // the same columns gets false and only paints the shift.
  const refit = hidden || columns
  hidden = false
  if (columns) placesToColumns()
  eachPane(() => {
    // Leaves this pane only; the next one still has its turn.
    if (!refit) return paintShift()
    if (columns) fitColumns()
    else fitPaper()
    allStacks(() => {
      watchSheets()
      settle()
    })
  })
  payPour()
  rooms.cards.paintNoteState()
  rooms.tree.paintTree()
  restoreCaret()
}

// Runs on import, so that `rooms.chapters` offers these two without an import of this module.
fill('chapters', { enterStack, enterHalf })

/**
 * `there` maps an old folder to its new one, and answers the same folder where nothing has moved.
 */
export function folderMoved(there: (dir: string) => string): void {
  textsMoved(there)
  // Not awaited: the caller goes on at once.
  void run('Writing the orders', rooms.tree.ordersMoved(there))
}
