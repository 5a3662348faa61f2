import { elementIdOf, type Block, type Doc, type ElementEntry } from '../../../common/editor'

// What a save did to a chapter, as one stretch of paragraphs in the place of another.

/**
 * Taking `removed` paragraphs out at `at` and putting `blocks` there makes the chapter as it read before into the chapter as it
 * reads now. `elements` are the entries those paragraphs name.
 */
export interface Difference { at: number; removed: number; blocks: Block[]; elements: ElementEntry[] }

/** The entries of a document's elements that these paragraphs name, in the document's order. */
export function elementsNamed({ elements = [] }: Doc, blocks: readonly Block[]): ElementEntry[] {
  if (!elements.length) return []
  const named = new Set(blocks.flatMap(({ runs }) => runs.map(elementIdOf)))
  return elements.filter(({ id }) => named.has(id))
}

/** For each paragraph the text it is compared by. An element that changes its data changes the paragraph it stands in. */
export function saidBlocks(doc: Doc): string[] {
  const entries = new Map((doc.elements ?? []).map(entry => [entry.id, entry]))
  const named = ({ runs }: Block) => entries.size ? runs.flatMap(run => entries.get(elementIdOf(run) ?? '') ?? []) : []
  return doc.blocks.map(block => JSON.stringify([block, named(block)]))
}

/** What turned the paragraphs that read `before` into those of a document, which read `now`. Null where none differs. */
export function differenceOf(before: readonly string[], now: readonly string[], doc: Doc): Difference | null {
  const shorter = Math.min(before.length, now.length)
  let at = 0
  while (at < shorter && before[at] === now[at]) at++
  if (at === before.length && at === now.length) return null
  let tail = 0
  while (tail < shorter - at && before.at(-1 - tail) === now.at(-1 - tail)) tail++
  const blocks = doc.blocks.slice(at, now.length - tail)
  return { at, removed: before.length - tail - at, blocks, elements: elementsNamed(doc, blocks) }
}
