// Formatting on the desk: the commands that change what text looks like, the keys that never change, and the toolbar.
import { fill } from '../rooms'
import { disarm } from '../writing'
import { wireTools } from './hands'
import './keys'
import { pickerBack } from './picker'
import { forgetRange } from './range'
import { readHere, readVolume } from './reading'
import { paintTools, paintToolbar, repaintTools, toolrow } from './row'

export { alignTo, arm, colourTo, fontTo, formatTo, formTo, insertThing, missingCut, sizeTo } from './commands'
export { closePicker, openPicker, pickerOn, pickerStands, type PickerOptions } from './picker'
export { toolRange } from './range'

wireTools(toolrow)

function readTools(): void {
  readHere()
  repaintTools()
}
document.addEventListener('selectionchange', readTools)

fill('tools', {
  paintToolbar, readTools, pickerBack,
  resetTools() {
    disarm()
    forgetRange()
    readVolume()
    paintTools()
  },
})
