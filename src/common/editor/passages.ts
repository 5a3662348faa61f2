// Readings of a paragraph that a window and the grammar engine must answer alike: where it speaks another language,
// and by which words a finding is named when the author waves it away.
import { CELL, SOFT, blockText, type Block } from './doc'

/** A stretch of a paragraph marked as another language, as offsets into its text. */
export type Inset = [from: number, to: number, tag: string]

/** The longest wording that is kept, so that it can be listed for the author. */
const WAVED_MAX = 200
/** The id of an add-on's check: two names of at most 64 and a slash. */
const RULE_MAX = 129

const BLANK = /\s/
const CONTROL = /[\p{Cc}\u2028\u2029]/u

/** The insets of a paragraph in order; neighbours of one language are one. */
export function insets(block: Partial<Block> | null | undefined): Inset[] {
  const spans: Inset[] = []
  let end = 0
  for (const run of block?.runs ?? []) {
    const start = end
    end += run.t.length
    if (!run.l) continue
    const last = spans.at(-1)
    if (last && last[1] === start && last[2] === run.l) last[1] = end
    else spans.push([start, end, run.l])
  }
  return spans
}

/** The paragraph's text without its insets. */
export function textOutside(block: Block): string {
  const text = blockText(block)
  let outside = ''
  let at = 0
  for (const [from, to] of insets(block)) {
    outside += text.slice(at, from)
    at = to
  }
  return outside + text.slice(at)
}

/** Whether a range touches an inset; one without length only strictly inside. */
export function insetAt(spans: readonly (readonly [from: number, to: number, ...more: unknown[]])[], at: number, length: number): boolean {
  return spans.some(([from, to]) => at < to && from < at + length)
}

/**
 * The words that name a finding: its span with the rest of the words at its edges or, where an edge lies between
 * words, with the next word too. It never reaches into another cell or over a soft break.
 */
export function phrased(whole: string, cut: number, length: number): string {
  const at = Math.max(0, Math.min(cut, whole.length))
  let head = at
  while (head > 0 && !isWall(whole[head - 1])) head--
  let tail = at
  while (tail < whole.length && !isWall(whole[tail])) tail++

  let from = at
  while (from > head && BLANK.test(whole[from - 1])) from--
  while (from > head && !BLANK.test(whole[from - 1])) from--
  let to = Math.max(from, Math.min(at + length, tail))
  while (to < tail && BLANK.test(whole[to])) to++
  while (to < tail && !BLANK.test(whole[to])) to++
  return whole.slice(from, to)
}

/** Whether a wave may be kept: of a wording, or (null) of the whole rule. */
export function waveable(rule: unknown, text: unknown): boolean {
  if (typeof rule !== 'string' || !rule || rule.length > RULE_MAX) return false
  if (text === null) return true
  return typeof text === 'string' && text.trim() !== '' && text.length <= WAVED_MAX && !CONTROL.test(text)
}

const isWall = (char: string) => char === CELL || char === SOFT
