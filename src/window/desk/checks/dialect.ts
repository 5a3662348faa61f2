import { dialectOf, tracesOf, type Dialect, type Traces } from '../../../common/dialect'
import { blockText, type Block } from '../../../common/editor'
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
const english = traced<Traces>(tracesOf)
const german = traced(text => ({ length: text.length, signs: germanSigns(text) }))

/** Who speaks a dialect in the chapter in force. */
export function dialectNow(): Dialect | null {
  const { openDoc } = desk.view
  if (!openDoc) return null
  const langs = langsNow()
  if (langs.includes('de-DE') && speaksDialect(openDoc.blocks.map(german))) return 'german'
  return langs.includes('en-US') ? dialectOf(openDoc.blocks.map(english)) : null
}
