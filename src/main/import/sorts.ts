import { ANCHOR, HEADS, type Block } from '../../common/editor'
import type { OutlineEntry } from '../../common/importing'

/** Gives headings their sorts: the file's own topmost level is the first, whatever its number is. */
export function sortHeadings(blocks: Block[], outline: readonly OutlineEntry[]): void {
  const top = outline.reduce((least, { level }) => Math.min(least, level), Infinity)
  for (const { at, level } of outline) blocks[at].form = HEADS[Math.min(level - top, HEADS.length - 1)]
}

/** Whether a paragraph holds more than blanks. */
export const speaks = ({ rule, image, form, runs }: Block): boolean => Boolean(rule || image || form === 'table' || runs.some(({ t }) => t.trim() || t === ANCHOR))

/** Tells each heading what belongs to it above: higher ones that stand over nothing else, and the empty lines at the head of the document. */
export function reachUp(blocks: readonly Block[], outline: readonly OutlineEntry[]): void {
  const heads = new Map(outline.map(entry => [entry.at, entry]))
  for (const entry of outline) {
    let from = entry.at
    let at = from - 1
    while (at >= 0) {
      const above = heads.get(at)
      if (above && above.level < entry.level) at = from = above.from ?? at
      else if (speaks(blocks[at])) break
      at--
    }
    if (at < 0) from = 0
    if (from < entry.at) entry.from = from
  }
}
