// The numbers of headings, figures and footnotes. None is stored: each follows from the order of the paragraphs,
// so a figure put in front of others numbers all that follow anew. A damaged chapter counts as one without paragraphs.
import { HEADS, type Block } from './doc'

type Blocks = readonly Block[] | null | undefined

/**
 * The outline number of the heading at `index`, or '' where no heading stands there. `lead` is the chapter's own
 * number; an entry that the volume does not count (0) has no numbered headings.
 */
export function headSign(blocks: Blocks, index: number, lead = 0): string {
  const list = listed(blocks)
  const level = gradeOf(list[index])
  if (level < 0 || !(lead > 0)) return ''
  const counts = HEADS.map(() => 0)
  for (let at = 0; at <= index; at++) {
    const found = gradeOf(list[at])
    if (found < 0) continue
    counts[found]++
    counts.fill(0, found + 1)
  }
  return [lead, ...counts.slice(0, level + 1)].join('.')
}

/** The number of every picture and every table by its paragraph's index. The two are counted apart. */
export function figureOrder(blocks: Blocks, lead = 0): Map<number, string> {
  const order = new Map<number, string>()
  const counts = { image: 0, table: 0 }
  listed(blocks).forEach((block, index) => {
    const kind = block?.image ? 'image' : block?.form === 'table' ? 'table' : null
    if (!kind) return
    const count = ++counts[kind]
    order.set(index, lead > 0 ? `${lead}.${count}` : `${count}`)
  })
  return order
}

/**
 * The number of every footnote by its id, in reading order. Two anchors on one id are one note. The ids in `skip`
 * take no number, and the others count straight on.
 */
export function footOrder(blocks: Blocks, skip: ReadonlySet<string> | null = null): Map<string, number> {
  const order = new Map<string, number>()
  for (const block of listed(blocks)) {
    if (!Array.isArray(block?.runs)) continue
    for (const run of block.runs) {
      const id = run?.o
      if (id && !order.has(id) && !skip?.has(id)) order.set(id, order.size + 1)
    }
  }
  return order
}

const listed = (blocks: Blocks): readonly Block[] => Array.isArray(blocks) ? blocks : []

const gradeOf = (block: Block | undefined) => (HEADS as readonly (string | undefined)[]).indexOf(block?.form)
