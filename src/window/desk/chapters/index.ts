// The chapters of the open volume on the desk: read, shown where the author left them, and saved.
import { run } from '../../page'
import { hang, state } from '../../working'
import { useDesk } from '../../working/volumes'
import { fill, rooms } from '../rooms'
import { columnsMoved, fitColumns, fitPaper, paintShift, paintTypeset, placesToColumns, settle, watchSheets, zoomSheet } from '../sheets'
import { allStacks, eachPane } from '../views'
import { enterHalf, enterStack } from './entering'
import { leaveDesk, oweCaret, restoreCaret } from './place'
import { saveChapter, textsMoved } from './saving'
import { deskBack, payPour, repaginate } from './showing'
import { loadManuscript } from './volume'

export { chooseAlso, chooseInside, chooseOnly, chooseRange, paperToOne, wantChosen } from './choosing'
export { caretBack, enterView } from './entering'
export { dropView, followOpen, showing } from './paper'
export { caretInto, markPlace, oweCaret, restoreCaret, writeOrder } from './place'
export { besideOf, binnedText, holdsTyped, known, latest, layBinned, modelOf, timeKnown, tookBinned, tookTime, unwritten, type Binned } from './latest'
export { forgetClash, inTurn, lostWrite, markDirty, outdate, readChapter, saveChapter, secondView, takeWaiting, write, written } from './saving'
export { canLay, repaginate, shut } from './showing'
export { ensureChapter, takeHalvesAsked } from './volume'

/** Whether the desk was hidden since the paper was last fitted. */
let hidden = true

function paint(): void {
  deskBack()
  rooms.tools.paintToolbar()
  if (state.view !== 'manuscript') {
    hidden = true
    return oweCaret()
  }
  rooms.tree.paintSide()
  rooms.annex.paintAnnex()
  rooms.finds.paintPanel()
  const columns = columnsMoved()
  const refit = hidden || columns
  hidden = false
  if (columns) placesToColumns()
  eachPane(() => {
    if (!refit) return paintShift()
    if (columns) fitColumns()
    else fitPaper()
    allStacks(() => {
      watchSheets()
      settle()
    })
  })
  payPour()
  rooms.notes.paintNoteState()
  rooms.tree.paintTree()
  restoreCaret()
}

fill('chapters', { enterStack, enterHalf })

function folderMoved(there: (dir: string) => string): void {
  textsMoved(there)
  void run('Writing the orders', rooms.tree.ordersMoved(there))
}

hang('desk', { paint, keepPlace: leaveDesk, saveChapter, folderMoved, paintTypeset, repaginate, zoomSheet })
useDesk({ loadManuscript })
