import { dialectOf, tracesOf, type Dialect, type Traces } from '../../../common/dialect'
import { blockText, type Block } from '../../../common/editor'
import { desk } from '../state'
import { langsNow } from './switches'

// One paragraph alone seldom shows that its book is told in a dialect, so the grammar is told of the chapter's.

const known = new WeakMap<Block, { text: string; traces: Traces }>()

function tracesIn(block: Block): Traces {
  const text = blockText(block)
  let held = known.get(block)
  if (held?.text !== text) known.set(block, held = { text, traces: tracesOf(text) })
  return held!.traces
}

/** Who speaks a dialect of English in the chapter in force. */
export function dialectNow(): Dialect | null {
  const { openDoc } = desk.view
  return openDoc && langsNow().includes('en-US') ? dialectOf(openDoc.blocks.map(tracesIn)) : null
}
