import { colsOf, elementAt, blockLength, RULE_MARKS, tableCells, blockText, type Block } from '../../../common/editor'
import { elementKindAdd, elementKindOf, elementKindOfBlock, type ElementKind } from '../../../common/elements'
import { rooms } from '../rooms'
import { desk } from '../state'
import { dropBlank, IMAGE_MARKS, TABLE_MARKS } from '../writing'
import { imageGrips } from './picturegrips'
import { growTable, tableStep } from './tables/edits'

// The program's own kinds of element. Keys and pointer read from here where each stands and whether it can be entered, and
// ask for no kind by its name.

export type Kind = ElementKind<HTMLElement, HTMLElement>

elementKindAdd<HTMLElement, HTMLElement>('image', {
  stand: 'apart',
  block: { has: block => Boolean(block.image), marks: IMAGE_MARKS, pick: imageGrips },
})
elementKindAdd('rule', {
  stand: 'apart',
  block: { has: block => Boolean(block.rule), marks: ['rule', ...RULE_MARKS] },
})
elementKindAdd('footnote', { stand: 'inline', pour: true, click: ({ id }) => rooms.footnotes.footJump(id) })
elementKindAdd('table', {
  stand: 'apart',
  open: true,
  block: {
    has: block => block.form === 'table',
    marks: TABLE_MARKS,
    cells: block => tableCells(blockText(block)),
    cols: colsOf,
    grow: growTable,
    dropRow: (index, row) => tableStep(index, 'dropRow', row),
    drop: index => dropBlank(index),
  },
})

export const blockAt = (index: number): Block | undefined => desk.view.openDoc?.blocks[index]

function kindAt(index: number, open: boolean): { kind: string; spec: Kind } | null {
  const found = elementKindOfBlock(blockAt(index))
  return found?.spec.open === open ? found : null
}
/** The kind of the picture or rule that a paragraph is, and that of a table. */
export const closedKind = (index: number) => kindAt(index, false)
export const openKind = (index: number) => kindAt(index, true)

/** The length of a paragraph for the keys: a closed element counts as one character, which the chapter does not have. */
export function lengthOf(index: number): number {
  const block = blockAt(index)
  return !block ? 0 : closedKind(index) ? 1 : blockLength(block)
}

/** An element in the chapter. One that its paragraph is has no id. */
export interface Found { id: string | null; index: number; offset: number; spec: Kind | null }

/** The element that is the character at an offset. Of a kind this window does not know it stands in the sentence. */
export function elementHere(index: number, offset: number): Found | null {
  const closed = closedKind(index)
  if (closed) return offset === 0 ? { id: null, index, offset, spec: closed.spec } : null
  const found = elementAt(desk.view.openDoc, index, offset)
  return found && { id: found.id, index, offset, spec: elementKindOf(found.kind) }
}
