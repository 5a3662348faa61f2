import type { Doc, Place } from '../../../common/editor'
import { floatingHolds } from '../../page/floating'
import { layMarks } from '../../pour'
import { markDirty } from '../chapters'
import { rooms } from '../rooms'
import { desk } from '../state'
import { followCaret, inSizeField } from './caret'
import { keepSelection, setRange } from './cursor'
import { remeasure } from './redraw'
import { oneStep } from './steps'

/**
 * The road of every change between two places that moves no text: marks, and what a paragraph is. It is one step, and
 * leaves the selection over those places, unless a surface that would lose its focus by that is at work.
 */
export function applyMarks(a: Place, b: Place, change: (doc: Doc) => unknown): void {
  const { openDoc: doc, stack } = desk.view
  oneStep(() => change(doc!), a)
  remeasure(a, b)
  layMarks(stack, doc!, desk.view.drawing)
  if (!rooms.tools.pickerBack() && !floatingHolds() && !inSizeField()) {
    setRange(a, b)
    followCaret()
  }
  markDirty()
  rooms.tools.readTools()
}

/** The same for what the pointer changes at its own place: the selection stays where the author writes, and the desk does not roll. */
export function applyAside(a: Place, b: Place, change: (doc: Doc) => unknown): void {
  const { openDoc: doc, stack } = desk.view
  oneStep(() => change(doc!), a)
  keepSelection(() => remeasure(a, b))
  layMarks(stack, doc!, desk.view.drawing)
  markDirty()
  rooms.tools.readTools()
}
