import type { Row } from '../../../common/row'
import { api } from '../../page'
import { closeFloating, floatingStands, openFloating, type FieldRow, type FloatingItem } from '../../page/floating'
import { state } from '../../working'
import { titleById } from '../../working/addons/shelf'
import { rooms } from '../rooms'
import { desk } from '../state'
import { byCaret, selectionRange, setRange } from '../writing'

// A field at the caret, for a short question about what stands there. There is one at a time; add-ons may ask too.

/** Opens a list at the caret. A field in it takes the browser's selection, which is back before anything picked is done. */
export function openAtCaret(items: readonly FloatingItem[], onClose?: () => void): void {
  closeFloating()
  const { openDoc } = desk.view
  const range = selectionRange()
  openFloating({
    ...byCaret(), items, within: desk.half.desk,
    onClose() {
      if (range && desk.view.openDoc === openDoc) setRange(...range)
      onClose?.()
    },
  })
}

/** Asks for a line of text; null where the author gives none. */
export const askAtCaret = (asked: Partial<Omit<FieldRow, 'field' | 'act'>>): Promise<string | null> => new Promise(done => openAtCaret(
  [{ ...asked, field: true, act: done } as FieldRow],
  // Enter closes first and answers then.
  () => setTimeout(done, 0, null),
))

/** The add-on whose field stands. */
let asker: { name: string } | null = null

api.editor.onAsk(async (name: string, field: Row, draw: ((text: string, box: object) => void) | null) => {
  if (!desk.view.openDoc || !desk.view.pages.length || state.view !== 'manuscript') throw new Error('ask(): the author stands in no open chapter, so there is no caret to ask at')
  if ((floatingStands() && !asker) || rooms.tools.pickerBack()) throw new Error('ask(): the author is in a list of the program, and a field would close it')
  const mine = asker = { name }
  const label = String(field.label || titleById(name))
  try {
    return await askAtCaret({ ...field as Partial<FieldRow>, label, placeholder: String(field.placeholder ?? ''), ...draw && { preview: draw } })
  } finally {
    if (asker === mine) asker = null
  }
})
// Its code went, and nobody is left who waits for an answer.
api.editor.onGone(name => { if (asker?.name === name) closeFloating() })
