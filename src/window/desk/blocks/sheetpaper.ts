import { failed } from '../../../common/records'
import { api, t } from '../../page'
import { imageHomeOf, loadPictures } from '../../pour'
import { state } from '../../working'
import { markDirty } from '../chapters'
import { paintPapers } from '../sheets'
import { desk } from '../state'
import { cursorPlace, oneStep } from '../writing'
import { backHere, tellImage } from './pictures'

// The picture a single sheet lies on. It belongs to the sheet's number and not to the text, which moves past it.

/** Whether a sheet of the chapter in force has a paper of its own. */
export const textureOn = (sheet: number): boolean => desk.view.openDoc?.textures.some(({ page }) => page === sheet) === true

/** Asks the author for a picture and lays it under a sheet. */
export async function askSheetPaper(sheet: number): Promise<void> {
  const { book } = state
  if (!book || !desk.view.openDoc) return
  const lay = backHere()
  const path = await api.pickImage(t('set.texture.filter'))
  if (!path) return
  const answer = await api.books.image(book.dir, path)
  if (failed(answer)) return tellImage(answer)
  await loadPictures([{ blocks: [], textures: [{ page: sheet, image: answer.name }] }], imageHomeOf(book.dir))
  lay(() => paperStep(sheet, answer.name))
}

/** Gives a sheet its own paper, or the volume's back. No line moves. */
export function paperStep(sheet: number, image: string | null): void {
  const { openDoc: doc } = desk.view
  if (!doc) return
  oneStep(() => {
    doc.textures = doc.textures.filter(({ page }) => page !== sheet)
    if (image) doc.textures.push({ page: sheet, image })
  }, cursorPlace())
  paintPapers()
  markDirty()
}
