// The chapter tree of the open volume: its column, every gesture and command on it, its writes and its undo.
import { hotkey, run } from '../../page'
import { state } from '../../working'
import { fill } from '../rooms'
import { countOwed } from './counting'
import { paintExtent } from './ends'
import './gestures'
import { newEntry } from './making'
import './marking'
import { startTreeRename } from './naming'
import { focusRow, markChosen, paintTree, paintTreeMarks } from './rows'
import { placeMade } from './shelf'
import { splitHere } from './splitting'
import { doRedo, doUndo, redone, toldStep, undone, useSteps } from './steps'
import { paintSide, switchSide } from './width'
import { letOrdersGo, lostOrder, ordersMoved, saveTree, tookRead, treeWritten, queueOrder } from './writes'

export { chapterChecks, checkTable, onCheckTable } from './checks'
export { allSections } from './menu'
export { changeChapter } from './joining'
export { newEntry } from './making'
export { placeMade }
export { splitHere } from './splitting'
export { switchSide } from './width'

fill('tree', {
  paintTree, markChosen, focusRow, paintTreeMarks, paintExtent, countOwed, paintSide,
  queueOrder, saveTree, treeWritten, tookRead, useSteps, toldStep, doUndo, doRedo, undone, redone, placeMade, lostOrder, letOrdersGo, ordersMoved,
  startRename: node => startTreeRename(node.id),
  command: id => TREE_COMMANDS[id](),
})

/** What an author does with the tree from anywhere in the workspace, by the command that a key or a menu names. */
export const TREE_COMMANDS: Readonly<Record<string, () => unknown>> = {
  tree: switchSide,
  newChapter: () => newEntry('chapter'),
  newSection: () => newEntry('section'),
  splitChapter: () => splitHere(),
}

window.addEventListener('keydown', event => {
  const act = state.view === 'manuscript' && !event.defaultPrevented && TREE_COMMANDS[hotkey(event) ?? '']
  if (!act) return
  event.preventDefault()
  void run('Shortcut', act())
})
