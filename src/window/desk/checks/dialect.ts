import { dialectOf, tracesOf, type Dialect, type Traces } from '../../../common/dialect'
import { blockText, type Block, type Doc } from '../../../common/editor'
import { germanSigns, speaksDialect } from '../../../common/germandialect'
import { desk } from '../state'
import { langsNow } from './switches'

// One paragraph alone seldom shows that its book is told in a dialect, so the grammar is told of the chapter's.

/** What `read` finds in a paragraph, read anew only where it was written in. */
function traced<T>(read: (text: string) => T): (block: Block) => T {
  const known = new WeakMap<Block, { text: string; traces: T }>()
  return block => {
    const text = blockText(block)
    let held = known.get(block)
    if (held?.text !== text) known.set(block, held = { text, traces: read(text) })
    return held!.traces
  }
}
const englishTraces = traced<Traces>(tracesOf)
const germanTraces = traced(text => ({ length: text.length, signs: germanSigns(text) }))

/** Who speaks a dialect in each chapter, as it was last read. */
const spoken = new WeakMap<Doc, Dialect | null>()
export const dialectNow = (): Dialect | null => desk.view.openDoc && spoken.get(desk.view.openDoc) || null

/** So long the reading may hold up a keystroke, in milliseconds. */
const HELD = 4

/** Reads who speaks a dialect in the chapter in force. A long one is read a few paragraphs at a time. */
export async function readDialect(): Promise<void> {
  const { openDoc: doc } = desk.view
  if (!doc) return
  const langs = langsNow()
  let since = performance.now()
  /** What is found in each paragraph. They may change while others are read. */
  const over = async <T>(read: (block: Block) => T): Promise<T[]> => {
    for (const block of [...doc.blocks]) {
      read(block)
      if (performance.now() - since < HELD) continue
      await new Promise(done => setTimeout(done))
      since = performance.now()
    }
    return doc.blocks.map(read)
  }
  const german = langs.includes('de-DE') && speaksDialect(await over(germanTraces))
  spoken.set(doc, german ? 'german' : langs.includes('en-US') ? dialectOf(await over(englishTraces)) : null)
}
