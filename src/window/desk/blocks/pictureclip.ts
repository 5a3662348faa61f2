import { IMAGE_HOME, splitBlock, type Place } from '../../../common/editor'
import { api, run } from '../../page'
import { state } from '../../working'
import { rooms } from '../rooms'
import { desk } from '../state'
import { onStack } from '../views'
import { applyEdit, emptied, IMAGE_MARKS, oneStep } from '../writing'

// The picked picture on its way to the clipboard. It is no selection the browser would copy, so it has keys of its own.

/** Puts the picture a paragraph is onto the clipboard; cut, it leaves the paragraph, and its file stays where it is. */
export function clipPicked(index: number, cut: boolean): void {
  const name = desk.view.openDoc?.blocks[index]?.image
  if (!name) return
  const at: Place = [index, 0]
  // All of it is read before the chapter changes.
  const sent = [rooms.clipboard.clipText(at, at), rooms.clipboard.clipHtml(at, at), state.book ? `${state.book.dir}/${IMAGE_HOME}/${name}` : ''] as const
  if (cut) oneStep(() => applyEdit(at, at, emptied), at)
  void run('Putting a picture on the clipboard', api.writeClipboard(...sent))
}

/** Lays the same picture once more under its paragraph. */
function twinImage(index: number): void {
  const doc = desk.view.openDoc!
  const at: Place = [index, 0]
  const worn = IMAGE_MARKS.filter(mark => mark in doc.blocks[index]).map(mark => [mark, doc.blocks[index][mark]])
  oneStep(() => applyEdit(at, at, here => {
    const lower = splitBlock(doc, here)
    Object.assign(doc.blocks[lower[0]], Object.fromEntries(worn))
    return lower
  }), at)
}

const PICKED_KEYS: Readonly<Record<string, (index: number) => void>> = {
  c: index => clipPicked(index, false), x: index => clipPicked(index, true), d: twinImage,
}

onStack('keydown', event => {
  const { pickedAt, openDoc } = desk.view
  const key = event.key.toLowerCase()
  if (pickedAt === null || !event.ctrlKey || event.shiftKey || event.altKey || !Object.hasOwn(PICKED_KEYS, key)) return
  // A selection that only begins at the picture is copied as any other.
  if (!getSelection()!.isCollapsed || !openDoc?.blocks[pickedAt]?.image) return
  event.preventDefault()
  PICKED_KEYS[key](pickedAt)
})
