import { text } from '../../../common/editor'
import { PICKER, type Ink } from '../../../common/inks'
import { change, settings } from '../../working'
import { desk } from '../state'
import { pen, setRange } from '../writing'
import { colourTo } from './commands'
import { closePicker, openPicker, pickerOn } from './picker'
import { isCaret, toolRange } from './range'
import { reading } from './reading'
import { paintTools } from './row'

/** Opens the colour picker under a tool; a second press on the tool closes it. */
export function openColours(tool: HTMLElement, which: Ink): void {
  if (pickerOn(tool)) return void closePicker()
  // The words marked now are the ones coloured, whatever becomes of the selection while the picker has the focus.
  const held = toolRange()
  const { view } = desk
  const said = held && text(view.openDoc!, ...held)
  /** The undo keys reach the chapter from the picker too, and may put other words there. */
  const stillHeld = () => held && desk.view === view && view.openDoc && text(view.openDoc, ...held) === said ? held : null
  const { own } = PICKER[which]
  tool.setAttribute('aria-expanded', 'true')
  openPicker({
    anchor: () => tool, which, current: reading.marks[which], own: settings[own] ?? [], stay: held !== null && !isCaret(held),
    onPick(colour) {
      // First the text: its step remembers the colour that the tool wore before.
      const range = stillHeld()
      if (range) colourTo(which, colour, range)
      pen.lastColour = { ...pen.lastColour, [which]: colour }
      paintTools()
    },
    onKeep: list => void change(own, list),
    onClose() {
      tool.setAttribute('aria-expanded', 'false')
      const range = stillHeld()
      if (range) setRange(...range)
    },
  })
}
