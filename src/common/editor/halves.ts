// A chapter cut in two at a place, and the halves joined again. Both work on copies.
import { blockText, markOf, type Block, type Doc, type ElementEntry, type Mark, type Place } from './doc'
import { endOf, remove, splitBlock } from './edits'
import { empty } from './file'
import { blockLength, clamp } from './places'
import { anchoredElements } from './sieves'

export interface Halves {
  kept: Doc
  moved: Doc
  /** A paragraph was cut through; false where the cut fell between two. */
  merge: boolean
}

/** The chapter up to a place and a new one from there on. A note or footnote goes where its text goes; a table goes whole. */
export function cutAt(doc: Doc, at: Place): Halves {
  const copy = structuredClone(doc)
  const [index, offset] = clamp(copy, at)
  const block = copy.blocks[index]
  const length = blockLength(block)
  const merge = offset > 0 && offset < length && block.form !== 'table'
  if (merge) splitBlock(copy, [index, offset])
  const cut = merge || (length > 0 && offset === length) ? index + 1 : index

  const blocks = copy.blocks.slice(cut)
  const notes = pointedAt(blocks, 'n')
  const footnotes = pointedAt(blocks, 'o')
  const moved: Doc = {
    blocks: blocks.length ? blocks : empty().blocks,
    notes: copy.notes.filter(note => notes.has(note.id)),
    textures: [],
    footnotes: copy.footnotes.filter(note => footnotes.has(note.id)),
  }
  // Both halves get all elements: the file keeps in each those that still stand in the text.
  if (copy.elements) moved.elements = [...copy.elements]
  const kept: Doc = {
    ...copy,
    blocks: cut > 0 ? copy.blocks.slice(0, cut) : empty().blocks,
    notes: copy.notes.filter(note => !notes.has(note.id)),
    footnotes: copy.footnotes.filter(note => !footnotes.has(note.id)),
  }
  return { kept, moved, merge }
}

/** The values the runs of these paragraphs carry under a mark. */
function pointedAt(blocks: readonly Block[], mark: Mark): Set<unknown> {
  return new Set(blocks.flatMap(block => block.runs.map(run => markOf(run, mark))).filter(Boolean))
}

/** Two chapters as one, and the place where `cutAt` would part them again. `merge` makes one paragraph of the two that meet. */
export function joinDocs(head: Doc, tail: Doc, merge: boolean): { doc: Doc, at: Place } {
  const doc = structuredClone(head)
  const added = structuredClone(tail)
  doc.notes = union(doc.notes, added.notes)
  doc.footnotes = union(doc.footnotes, added.footnotes)
  if (doc.elements || added.elements) doc.elements = joinElements(doc, added)
  if (bareDoc(added)) return { doc, at: endOf(doc) }
  if (bareDoc(doc)) return { doc: { ...doc, blocks: added.blocks }, at: [0, 0] }

  const last = doc.blocks[doc.blocks.length - 1]
  // Right behind a picture or a rule there is no place in its own paragraph: its end is its head too.
  const at: Place = last.image || last.rule ? [doc.blocks.length, 0] : endOf(doc)
  doc.blocks = doc.blocks.concat(added.blocks)
  // Only text runs on into text: a table would lose its cells at the seam, a picture or a rule itself.
  if (merge && isText(last) && isText(added.blocks[0])) remove(doc, at, [at[0] + 1, 0])
  return { doc, at }
}

const isText = (block: Block) => block.form !== 'table' && !block.image && !block.rule

/** Whether a document is nothing but one empty paragraph without a sort, rule or picture. */
function bareDoc(doc: Doc): boolean {
  const [block] = doc.blocks
  return doc.blocks.length === 1 && !blockText(block) && !block.form && !block.rule && !block.image
}

/** Both halves of a cut chapter hold every element, but only the one whose text an element stands in has it up to date. */
function joinElements(head: Doc, tail: Doc): ElementEntry[] {
  const own = head.elements ?? []
  const others = tail.elements ?? []
  const inHead = new Set(anchoredElements(own, head.blocks))
  const inTail = new Map(anchoredElements(others, tail.blocks).map(entry => [entry.id, entry]))
  return union(own.map(entry => inHead.has(entry) ? entry : inTail.get(entry.id) ?? entry), others)
}

/** The entries of both lists, the first one's where both hold an id. */
function union<T extends { id: string }>(own: readonly T[] = [], others: readonly T[] = []): T[] {
  const held = new Set(own.map(entry => entry.id))
  return [...own, ...others.filter(entry => !held.has(entry.id))]
}
