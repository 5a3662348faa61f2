// The chapter tree of the open volume: its column, every gesture and command on it, its writes and its undo.
import { fill } from '../rooms'
import { countOwed, countsUnstored } from './counting'
import { paintExtent } from './ends'
import './gestures'
import './marking'
import { startTreeRename } from './naming'
import { focusRow, markChosen, paintTree, paintTreeMarks } from './rows'
import { placeMade } from './shelf'
import { doRedo, doUndo, partOwed, redone, toldStep, undone, useSteps } from './steps'
import { paintSide } from './width'
import { beginOrders, letOrdersGo, lostOrder, ordersMoved, saveCounts, saveTree, tookRead, treeWritten, queueOrder } from './writes'

export { chapterChecks, checkTable, onCheckTable } from './checks'
export { allSections } from './menu'
export { changeChapter } from './joining'
export { newEntry } from './making'
/**
 * Imported above and not passed on in one line, because the room filled below needs it as well.
 */
export { placeMade }
export { splitHere } from './splitting'
export { switchSide } from './width'

// Other code reaches these through `rooms.tree` without importing this module, as joining.ts does
// for `countOwed` and `paintTree`. A name changed here has to change at those calls too.
fill('tree', {
  paintTree, markChosen, focusRow, paintTreeMarks, paintExtent, countOwed, countsUnstored, paintSide,
  queueOrder, saveCounts, saveTree, treeWritten, tookRead, useSteps, partOwed, toldStep, doUndo, doRedo, undone, redone, placeMade, lostOrder, letOrdersGo, beginOrders, ordersMoved,
  // Takes a node but hands on its id alone, without the `fresh` argument that `standNew` passes.
  startRename: node => startTreeRename(node.id),
})
