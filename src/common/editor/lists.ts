// The signs, numbers and nesting of lists: the one reading for the sheet, the clipboard and every export.
// A list is a row of paragraphs that carry a list's sort, never a container around them.
import { DEPTH_MOST, LISTS, type Block } from './doc'

export type List = typeof LISTS[number]

/** The bullets by level; like the three ways of writing a number they begin again at the fourth. */
export const BULLETS = ['•', '◦', '▪'] as const

/** What stands between two paragraphs of nested lists: so many closed, then these opened, the outermost first. */
export interface ListStep {
  shut: number
  open: List[]
  /** The list the paragraph is a point of. */
  form: List | null
}

const ROMAN = [
  [1000, 'M'], [900, 'CM'], [500, 'D'], [400, 'CD'], [100, 'C'], [90, 'XC'],
  [50, 'L'], [40, 'XL'], [10, 'X'], [9, 'IX'], [5, 'V'], [4, 'IV'], [1, 'I'],
] as const

/** The list a paragraph is a point of, or null. */
export function listOf(block: Block | undefined): List | null {
  return LISTS.find(list => list === block?.form) ?? null
}

/** A list point's level, 0 the outermost. */
export function levelOf(block: Block): number {
  return Math.min(block.depth ?? 0, DEPTH_MOST)
}

/** The sign in front of a paragraph, '' where it has none; a task's box is drawn. */
export function listSign(blocks: readonly Block[], index: number): string {
  const block = blocks[index]
  if (block?.form === 'ul') return BULLETS[levelOf(block) % BULLETS.length]
  const number = counting(blocks, index)
  if (!number) return ''
  switch (levelOf(block) % 3) {
    case 0: return `${number}.`
    case 1: return `${String.fromCharCode(97 + (number - 1) % 26)})`
    default: return `${roman(number).toLowerCase()}.`
  }
}

/** The number of a numbered point, from 1; 0 for every other paragraph. Anything but a numbered point ends the count. */
export function counting(blocks: readonly Block[], index: number): number {
  if (blocks[index]?.form !== 'ol') return 0
  const level = levelOf(blocks[index])
  let number = 1
  for (let at = index - 1; blocks[at]?.form === 'ol' && levelOf(blocks[at]) >= level; at--) {
    if (levelOf(blocks[at]) === level) number++
  }
  return number
}

/**
 * Where nested lists open and close: a step for each paragraph, and how many lists are still open behind the last.
 * All lists open at once are of one sort, so a change of sort closes them all, as it restarts the numbers.
 */
export function listShape(blocks: readonly Block[]): { steps: ListStep[], tail: number } {
  let level = 0
  let sort: List | null = null
  const steps = blocks.map((block): ListStep => {
    const form = listOf(block)
    const wanted = form ? levelOf(block) + 1 : 0
    const kept = form === sort ? Math.min(level, wanted) : 0
    const step: ListStep = { shut: level - kept, open: form ? Array(wanted - kept).fill(form) : [], form }
    level = wanted
    sort = form
    return step
  })
  return { steps, tail: level }
}

/** A Roman numeral in capitals; there is none for 0 and below. */
export function roman(number: number): string {
  let text = ''
  let left = number
  for (const [value, sign] of ROMAN) {
    for (; left >= value; left -= value) text += sign
  }
  return text
}
