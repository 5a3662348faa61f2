import { blockText, clamp, compare, inheritedAt, insert, marksOver, setMark, type Marks, type Place, type Range } from '../../../../common/editor'
import type { TreeEntry } from '../../../../common/records'
import { chaptersIn, isChapter } from '../../../../common/tree'
import { showStrip, t } from '../../../page'
import { trimFloating } from '../../../page/floating'
import { chooseOnly } from '../../chapters'
import { titleOf, tree, treeNode } from '../../order'
import { rooms } from '../../rooms'
import { desk } from '../../state'
import { applyAside, applyEdit, applyMarks, besideClosed, byCaret, oneStep, selectionRange } from '../../writing'
import { openOver } from '../menu'
import { behindLink, type LinkHere } from './spans'

/** Shows the chapter a link leads to. */
export function goChapter(id: string): void {
  if (!isChapter(treeNode(id))) return showStrip('strip.linkGone')
  if (id === desk.view.shownId) return
  chooseOnly(id)
  rooms.tree.markChosen()
}

/**
 * Offers the chapters of the volume, and makes the one taken a link: over the passage that is selected, else as its title at
 * the place. With a link that stands, that one is led elsewhere.
 */
export function askChapterLink(place: Place, again?: LinkHere): void {
  if (!desk.view.openDoc) return
  const chapters = chaptersIn(tree.chapterTree)
  // Before the list opens: a field in it ends the selection on the sheet.
  const range = again ? null : selectionRange()
  const passage = range && compare(...range) !== 0 ? range : null
  const others = (text: string) => chapters.filter(node => !titleOf(node).toLowerCase().includes(text.trim().toLowerCase()))
  const take = (id?: string) => {
    const node = treeNode(id)
    if (!node) return
    if (again) leadTo(again, node)
    else layChapterLink(place, node, passage)
  }
  openOver(byCaret(), [
    {
      field: true, label: t('link.search'), placeholder: t('link.search'), onType: text => trimFloating(others(text).map(({ id }) => id)),
      act(typed) {
        const hidden = new Set(others(typed))
        take(chapters.find(one => !hidden.has(one))?.id)
      },
    },
    { separator: true },
    ...chapters.map(node => ({ id: node.id, icon: 'article', label: titleOf(node), act: () => take(node.id) })),
  ])
}

export function layChapterLink(place: Place, node: TreeEntry, passage: Range | null = null): void {
  const doc = desk.view.openDoc
  if (!doc) return
  if (passage) return applyMarks(...passage, () => setMark(doc, ...passage, 'j', node.id))
  const at = behindLink(clamp(doc, place))
  oneStep(() => applyEdit(at, at, besideClosed(here => insert(doc, here, titleOf(node), { ...inheritedAt(doc, here), j: node.id }))))
}

/** Leads a link to another chapter. Words of the author's own stay, with all that is among them. */
function leadTo({ id, from, to }: LinkHere, node: TreeEntry): void {
  const doc = desk.view.openDoc!
  const said = blockText(doc.blocks[from[0]]).slice(from[1], to[1])
  if (said !== titleOf(treeNode(id))) return applyAside(from, to, () => { for (const [mark, value] of [['j', node.id], ['x', null]] as const) setMark(doc, from, to, mark, value) })
  const common = Object.entries(marksOver(doc, from, to)).filter(([name, value]) => value !== null && name !== 'x')
  const marks = { ...Object.fromEntries(common), j: node.id } as Marks
  oneStep(() => applyEdit(from, to, at => insert(doc, at, titleOf(node), marks)))
}
