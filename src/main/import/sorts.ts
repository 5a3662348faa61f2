import { HEADS, type Block } from '../../common/editor'
import type { OutlineEntry } from '../../common/importing'

/** Gives headings their sorts: the file's own topmost level is the first, whatever its number is. */
export function sortHeadings(blocks: Block[], outline: readonly OutlineEntry[]): void {
  const top = Math.min(...outline.map(({ level }) => level))
  for (const { at, level } of outline) blocks[at].form = HEADS[Math.min(level - top, HEADS.length - 1)]
}
