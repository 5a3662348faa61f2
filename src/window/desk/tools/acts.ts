import { TOOLS, type ToolId } from '../../../common/toolbar'
import { rooms } from '../rooms'
import { placeOf, redoText, textRedone, textUndone, undoText, walkOn } from '../writing'
import { alignTo, formatTo, formTo, insertThing, type Flag } from './commands'

// What a tool that is a plain button does. A list, a field and a colour open something instead.

/** The step belongs to the place where the focus stands, as with the undo keys. */
function step(way: 'Undo' | 'Redo'): void {
  if (placeOf(document.activeElement) === 'tree') return rooms.tree[`do${way}`]()
  if (!(way === 'Undo' ? textUndone() : textRedone()).length) return rooms.tree.toldStep(`step.nothing${way}`)
  walkOn()
  if (way === 'Undo') undoText()
  else redoText()
}
const insert = (id: string) => () => insertThing(id)

const OWN: Partial<Record<ToolId, () => unknown>> = {
  undo: () => step('Undo'), redo: () => step('Redo'),
  rule: insert('rule'), image: insert('image'), chapterlink: insert('chapterlink'), footnote: insert('footnote'), source: insert('source'),
}

/** Carries a tool out. */
export function act(id: ToolId): unknown {
  const { mark, align, form } = TOOLS[id]
  if (mark) return formatTo(mark as Flag)
  if (align) return alignTo(align)
  if (form) return formTo(form)
  // Every other one stands for a row of a menu.
  return OWN[id] ? OWN[id]() : rooms.menus.act(id)
}
