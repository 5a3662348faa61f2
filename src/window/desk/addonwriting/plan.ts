import { spotSeen, type EditChange, type SeenStretch } from '../../../common/addonedits'
import {
  ANCHOR, blockText, CELL, cleanElement, compare, elementAdd, elementAt, elementOf, elementsAt, insert,
  type Block, type Doc, type ElementEntry, type Json, type Place,
} from '../../../common/editor'
import { elementKept, elementKindOf, elementKindOfBlock, elementPlain, elementRead } from '../../../common/elements'

// Whether the open chapter takes what an add-on wants to write. Every change is judged before the first is written, against the
// chapter as it stood before the call, and what an add-on never saw it does not write over.

/** New text or a new element in the place of a stretch. `put` lays it once the stretch is out, and answers the place behind. */
export interface Rewrite { a: Place; b: Place; order: number; put(doc: Doc, at: Place): Place }
/** What one of the add-on's elements says from now on. */
export interface Update { id: string; said: Pick<ElementEntry, 'data' | 'alt'> }
/** The rewrites from the chapter's end to its head, so that the places of those still to come stay true. */
export interface Plan { rewrites: Rewrite[]; updates: Update[] }
/** Why a call is refused, and by which of its changes. */
export interface Refusal { why: string; at: number }

/** The chapter an add-on writes into, and where the author stands there. */
export interface Ground { doc: Doc; chapter: string; writer: string; caret: Place | null }

class Refused extends Error {}
const refuse = (why: string): never => { throw new Refused(why) }

/** Whether a place falls between the two halves of a character. */
function splitsPair(text: string, at: number): boolean {
  const unit = (index: number) => text.charCodeAt(index) & 0xFC00
  return unit(at - 1) === 0xD800 && unit(at) === 0xDC00
}

/** Whether something stands in a stretch of a paragraph that is no text: a cell's wall, or an anchor that `own` does not allow. */
function holdsSolid(doc: Doc, block: number, from: number, to: number, own: (kind: string) => boolean): boolean {
  const text = blockText(doc.blocks[block])
  for (let at = from; at < to; at++) {
    if (text[at] === CELL) return true
    const found = text[at] === ANCHOR ? elementAt(doc, block, at) : null
    if (found && !own(found.kind)) return true
  }
  return false
}

const isElement = (block: Block) => elementKindOfBlock(block) !== null
const hasCells = (block: Block) => Boolean(elementKindOfBlock(block)?.spec.block?.cells)

/** Whether a stretch of one paragraph is words alone: no picture, no footnote, no element, and no more than one cell of a table. */
export function isWords(paragraph: Block, from: number, to: number): boolean {
  const text = blockText(paragraph)
  return from <= to && to <= text.length && !splitsPair(text, from) && !splitsPair(text, to)
    && (!isElement(paragraph) || hasCells(paragraph)) && ![ANCHOR, CELL].some(solid => text.slice(from, to).includes(solid))
}

/** Whether a stretch holds what this add-on may not take away. */
function takesForeign(doc: Doc, a: Place, b: Place, own: (kind: string) => boolean): boolean {
  for (let block = a[0]; block <= b[0]; block++) {
    const paragraph = doc.blocks[block]
    if (isElement(paragraph) && !(hasCells(paragraph) && a[0] === b[0])) return true
    const to = block === b[0] ? b[1] : blockText(paragraph).length
    if (holdsSolid(doc, block, block === a[0] ? a[1] : 0, to, own)) return true
  }
  return false
}

/** The stretch that a spot names, if it still reads as the add-on saw it. */
function stretchOf({ chapter, from, to, seen }: SeenStretch, { doc, chapter: here, writer }: Ground): [a: Place, b: Place] {
  if (chapter !== here) refuse('chapter')
  const stands = ([block, offset]: Place) => {
    const text = doc.blocks[block] && blockText(doc.blocks[block])
    return text !== undefined && offset <= text.length && !splitsPair(text, offset)
  }
  if (!stands(from) || !stands(to) || compare(from, to) > 0) refuse('place')
  if (spotSeen(doc, from, to) !== seen) refuse('seen')
  if (takesForeign(doc, from, to, kind => kind.startsWith(`${writer}/`))) refuse('foreign')
  return [from, to]
}

/** An element's data as it is kept, with the words it is called by. */
function saidOf(kind: string, data: Json): Pick<ElementEntry, 'data' | 'alt'> {
  const kept = elementKept(kind, data)
  const entry = kept === null ? null : cleanElement({ id: 'new', kind, data: kept, alt: elementPlain({ kind, data: kept }) }, new Set())
  return entry ? { data: entry.data, alt: entry.alt } : refuse('data')
}

function rewriteOf(change: Exclude<EditChange, { act: 'update' }>, ground: Ground, order: number): Rewrite | null {
  const { doc, writer, caret } = ground
  // An element goes behind a passage that is held, which stays.
  const [a, b] = change.spot ? stretchOf(change.spot, ground) : caret ? [caret, caret] : refuse('caret')
  const inElement = isElement(doc.blocks[a[0]])
  if (change.act === 'insert') {
    const { text } = change
    if (!text && compare(a, b) === 0) return null
    // It would part a table in two.
    if (inElement && text.includes('\n')) refuse('place')
    return { a, b, order, put: (doc, at) => insert(doc, at, text) }
  }
  const kind = `${writer}/${change.kind}`
  if (!elementKindOf(kind)) refuse('kind')
  const { data, alt } = saidOf(kind, change.data)
  if (inElement) refuse('place')
  return { a, b, order, put: (doc, at) => elementAdd(doc, at, kind, data, alt)!.place }
}

function updateOf({ element: { chapter, id, kind }, data }: Extract<EditChange, { act: 'update' }>, ground: Ground, earlier: readonly Update[]): Update | null {
  const { doc, writer } = ground
  if (chapter !== ground.chapter) refuse('chapter')
  const entry = elementOf(doc, id)
  if (!entry || entry.kind !== kind || !kind.startsWith(`${writer}/`) || !elementsAt(doc, kind).some(found => found.id === id)) return refuse('element')
  const spec = elementKindOf(kind)
  if (!spec) return refuse('kind')
  const standing = earlier.findLast(update => update.id === id)?.said ?? entry
  const read = spec.form ? elementRead(spec.form, standing.data) : standing.data
  const said = saidOf(kind, { ...read as object, ...data })
  return JSON.stringify([said.data, said.alt]) === JSON.stringify([read, standing.alt]) ? null : { id, said }
}

/** The change whose stretch begins within another's. Those that only touch do not overlap. */
function overlapIn(rewrites: readonly Rewrite[]): Rewrite | undefined {
  let reach: Place = [0, 0]
  return rewrites.find(({ a, b }) => {
    const within = compare(a, reach) < 0
    if (compare(b, reach) > 0) reach = b
    return within
  })
}

/** What is to be written for a call, or why nothing is. */
export function planOf(changes: readonly EditChange[], ground: Ground): Plan | Refusal {
  const plan: Plan = { rewrites: [], updates: [] }
  for (const [at, change] of changes.entries()) {
    try {
      if (change.act === 'update') {
        const update = updateOf(change, ground, plan.updates)
        if (update) plan.updates.push(update)
      } else {
        const rewrite = rewriteOf(change, ground, at)
        if (rewrite) plan.rewrites.push(rewrite)
      }
    } catch (refused) {
      if (refused instanceof Refused) return { why: refused.message, at }
      throw refused
    }
  }
  // An insertion at the head of a stretch stands in front of it, and two at one place stand as they were said.
  plan.rewrites.sort((one, other) => compare(one.a, other.a) || compare(one.b, other.b) || one.order - other.order)
  const overlap = overlapIn(plan.rewrites)
  if (overlap) return { why: 'overlap', at: overlap.order }
  plan.rewrites.reverse()
  return plan
}
