import { cutAt, extent, type Place } from '../../../common/editor'
import { failed, type TreeEntry } from '../../../common/records'
import { isChapter } from '../../../common/tree'
import { api, run, say, t } from '../../page'
import { state } from '../../working'
import { besideOf, lostWrite, modelOf } from '../chapters'
import { titleOf, tk, treeLocate, treeNode } from '../order'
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
  const { kept, moved, merge } = cutAt(doc, place)
  if (await lostWrite()) return
  const made = await api.manuscript.create(dir, moved)
  if (failed(made)) return void await tellUnwritten(made.error.message)
  // The file stays in its volume, which lists it when it is read again.
  if (state.book?.dir !== dir) return
  const at = treeLocate(id)
  const view = modelOf(dir, id)
  // The author has gone on writing, in the text or in a note, and the cut no longer fits: the chapter stays whole.
  if (!at || !view || JSON.stringify(view.openDoc) !== said) return void run('Taking the split back', api.manuscript.trash(dir, made.id))
  const entry: TreeEntry = { type: 'chapter', id: made.id, title: tk('tree.newChapter'), ...extent(moved) }
  const split: Split = { id, other: made.id, merge, at: null, beside: null }
  pushUndo('tree.split', split)
  at.list.splice(at.index + 1, 0, entry)
  const written = changeChapter(dir, id, () => kept, view !== desk.view).then(() => { split.beside = besideOf(dir, id) })
  say(t('tree.saySplit', { name: titleOf(treeNode(id)) }))
  await Promise.all([written, standNew(entry, true)])
}
