import type { Doc, Place } from '../../../common/editor'
import { clamp } from '../../../common/number'
import { sheetsOf } from '../sheets'
import { desk } from '../state'
import { lineOf, placeDom, sheetAt } from '../writing'

// A card keeps a sheet and a height on it. Where its passage goes into a chapter of its own, or back, both are others: the card
// goes as far as the text does.

/** Where a chapter was cut: how much text stands above, and where text begins and ends on a sheet, all in heights of a sheet. */
export interface Cut { above: number; opening: number; top: number; foot: number }

/** What a cut of the chapter in force at this place would mean for its cards. */
export function cutOf(place: Place): Cut {
  const sheets = sheetsOf(desk.view.stack)
  const [opening, other = opening] = sheets.slice(0, 2).map(sheet => {
    const { top, height } = sheet.getBoundingClientRect()
    const body = sheet.querySelector('.sheet-body')!.getBoundingClientRect()
    return { top: (body.top - top) / height, foot: (body.bottom - top) / height }
  })
  const cut: Cut = { above: 0, opening: opening.top, top: sheets.length > 1 ? other.top : 1 - opening.foot, foot: opening.foot }
  const at = placeDom(place)
  const page = sheetAt(place)
  if (!at) return cut
  const range = new Range()
  range.setStart(...at)
  const line = range.getClientRects()[0] ?? lineOf(at[0])?.getBoundingClientRect()
  const { top, height } = sheets[page].getBoundingClientRect()
  return { ...cut, above: line ? along(cut, page, (line.top - top) / height) : 0 }
}

/** How much text stands above a height on a sheet. */
const along = ({ opening, top, foot }: Cut, page: number, y: number): number =>
  page ? foot - opening + (page - 1) * (foot - top) + y - top : y - opening

/** A chapter's notes, gone along with text that was cut off (`way` 1) or joined again (-1). */
export function notesAlong(doc: Doc, cut: Cut, way: 1 | -1): Doc {
  const { opening, top, foot } = cut
  return {
    ...doc,
    notes: doc.notes.map(note => {
      // What lies over or under the text of its sheet stays so far from it.
      const y = clamp(note.y, note.page ? top : opening, foot)
      const text = Math.max(0, along(cut, note.page, y) - way * cut.above)
      const over = text - (foot - opening)
      const page = over < 0 ? 0 : 1 + Math.floor(over / (foot - top))
      return { ...note, page, y: (page ? top + over % (foot - top) : opening + text) + note.y - y }
    }),
  }
}
