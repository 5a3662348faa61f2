import { cutAt, extent, type Place } from '../../../common/editor'
import { failed, type TreeEntry } from '../../../common/records'
import { isChapter } from '../../../common/tree'
import { api, say, t } from '../../page'
import { state } from '../../working'
import { cutOf, notesAlong } from '../cards'
import { besideOf, inTurn, lostWrite, modelOf } from '../chapters'
import { titleOf, tk, tree, treeLocate, treeNode } from '../order'
import { rooms } from '../rooms'
import { desk } from '../state'
import { changeChapter, type Split } from './joining'
import { standNew, tellUnwritten } from './making'
import { pushUndo } from './steps'

/** The caret's place, none where a passage is held. */
const caretPlace = () => getSelection()?.isCollapsed ? rooms.writing.cursorPlace() : null

/** Cuts the chapter in force in two: what stands behind the place becomes a chapter of its own below it. */
export async function splitHere(place: Place | null = caretPlace()): Promise<void> {
  const { shownId: id, shownDocId, openDoc: doc } = desk.view
  const dir = state.book?.dir
  if (!place || !id || id !== shownDocId || !dir || !doc || !isChapter(treeNode(id))) return
  rooms.writing.closeStep()
  const said = JSON.stringify(doc)
  const order = tree.chapterTree
  const cut = cutOf(place)
  const { kept, moved: tail, merge } = cutAt(doc, place)
  const moved = notesAlong(tail, cut, 1)
  if (await lostWrite()) return
  // The author has gone on, to another volume, back through their steps, or writing in the text or a note: the cut no longer fits.
  const fits = () => state.book?.dir === dir && tree.chapterTree === order && treeNode(id) !== null && JSON.stringify(modelOf(dir, id)?.openDoc) === said
  const made = await inTurn(async () => {
    const made = await api.manuscript.create(dir, moved, id)
    if (failed(made) || fits()) return made
    // The chapter stays whole. Within the turn, so that no order is read that lists the file.
    await api.manuscript.trash(dir, made.id)
    return null
  })
  if (!made) return
  if (failed(made)) return void await tellUnwritten(made.error.message)
  const at = treeLocate(id)!
  const view = modelOf(dir, id)!
  const entry: TreeEntry = { type: 'chapter', id: made.id, title: tk('tree.newChapter'), ...extent(moved) }
  const split: Split = { id, other: made.id, merge, cut, at: null, owed: null, beside: null, walks: 0 }
  pushUndo('tree.split', { split })
  at.list.splice(at.index + 1, 0, entry)
  const written = changeChapter(dir, id, () => kept, view !== desk.view).then(() => {
    split.beside = besideOf(dir, id)
    api.manuscript.halves(dir, made.id, null)
  })
  say(t('tree.saySplit', { name: titleOf(treeNode(id)) }))
  await Promise.all([written, standNew(entry, true)])
}
