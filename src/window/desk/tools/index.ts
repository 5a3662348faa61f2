// Formatting on the desk: the commands that change what text looks like, the keys that never change, and the toolbar.
import { api, clockOf, onSelection } from '../../page'
import { state } from '../../working'
import { fill, rooms } from '../rooms'
import { disarm } from '../writing'
import { paintFocus } from './focus'
import { wireTools } from './gestures'
import './keys'
import { pickerBack } from './picker'
import { forgetRange } from './range'
import { readHere, readVolume } from './reading'
import { readTable } from './register'
import { paintTools, paintToolbar, repaintTools, toolbar, toolrow } from './row'
import { openSets } from './sets'
import { layToolbox, paintToolbox, toolboxStands } from './toolbox'

export { alignTo, arm, colourTo, fontTo, formatTo, formTo, insertThing, missingCut, sizeTo } from './commands'
export { columnRows } from './fields'
export { closePicker, openPicker, pickerOn, pickerStands, type PickerOptions } from './picker'
export { heldPassage, moveRange, toolRange } from './range'
export { fitTools } from './sets'
export { foldToolbar } from './row'
export { askTongue, tongueRows } from './tongue'

wireTools(toolrow)
toolbar.addEventListener('contextmenu', openSets)

function readTools(): void {
  readHere()
  repaintTools()
}
const follow = () => {
  readTools()
  layToolbox()
}
/** While one types, the row follows the caret in between, so many milliseconds after a key. The box goes at once, for it covers text. */
const BETWEEN = 60
const between = clockOf(follow)
onSelection(() => {
  if (rooms.writing.typing() && getSelection()!.isCollapsed && !toolboxStands()) between.set(BETWEEN)
  else follow()
})

function paint(): void {
  paintFocus()
  if (state.view !== 'manuscript') return
  paintToolbar()
  paintToolbox()
}

/** The tools of add-ons come, change and go while the program runs. */
const followTable = async () => {
  await readTable()
  // Until the window is painted for the first time there is no row.
  if (toolrow.dataset.laid !== undefined) paint()
}
api.tools.onChanged(() => void followTable())
void followTable()

fill('tools', {
  readTools, pickerBack,
  paintToolbar: paint,
  resetTools() {
    disarm()
    forgetRange()
    readVolume()
    paintTools()
  },
})
