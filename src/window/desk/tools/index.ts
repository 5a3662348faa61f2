// Formatting on the desk: the commands that change what text looks like, the keys that never change, and the toolbar.
import { state } from '../../working'
import { fill } from '../rooms'
import { disarm } from '../writing'
import { paintFocus } from './focus'
import { wireTools } from './hands'
import './keys'
import { pickerBack } from './picker'
import { forgetRange } from './range'
import { readHere, readVolume } from './reading'
import { paintTools, paintToolbar, repaintTools, toolrow } from './row'
import { layToolbox, paintToolbox } from './toolbox'

export { alignTo, arm, colourTo, fontTo, formatTo, formTo, insertThing, missingCut, sizeTo } from './commands'
export { closePicker, openPicker, pickerOn, pickerStands, type PickerOptions } from './picker'
export { toolRange } from './range'
export { isTongue, tongueItems, tookTongue } from './tongue'

wireTools(toolrow)

function readTools(): void {
  readHere()
  repaintTools()
}
document.addEventListener('selectionchange', () => {
  readTools()
  layToolbox()
})

fill('tools', {
  readTools, pickerBack,
  paintToolbar() {
    paintFocus()
    if (state.view !== 'manuscript') return
    paintToolbar()
    paintToolbox()
  },
  resetTools() {
    disarm()
    forgetRange()
    readVolume()
    paintTools()
  },
})
