import { ANCHOR, blockText, CELL, insetAt, listOf, SOFT, type Block } from '../../../common/editor'
import type { Finding } from '../../../common/records'
import { WEB } from '../../pour'
import { linkSpans } from '../blocks'
import type { Stretch } from './drawing'

// What of a check's findings an author can accept: a correction writes into prose and into nothing else.

/** What is no text of the author's: the place of a note or picture, and the wall between two cells. */
const THINGS = new RegExp(`[${ANCHOR}${CELL}]`)

/** A point of a list or a cell is seldom a sentence, and begins as its author likes. */
const beginsSmall = (block: Block, text: string, { at, rule }: Finding): boolean =>
  rule === 'CALVENOR_GROSS' && (listOf(block) !== null || block.form === 'table') && !/\p{L}/u.test(text.slice(text.lastIndexOf(CELL, at - 1) + 1, at))

const STRAIGHT = /\p{L}'\p{L}/u

/** The findings whose correction would write into nothing but prose: none over an address, a link, a note's place or a cell's wall. */
export function overProse<Found extends Stretch>(block: Block, found: readonly Found[]): Found[] {
  const text = blockText(block)
  const spans = found.length ? [...[...text.matchAll(WEB)].map(({ 0: web, index }) => [index, index + web.length] as const), ...linkSpans(block).map(({ at, past }) => [at, past] as const)] : []
  return found.filter(({ at, length }) => !THINGS.test(text.slice(at, at + length)) && !insetAt(spans, at, length))
}
export function proseOnly(block: Block, found: readonly Finding[]): Finding[] {
  const text = blockText(block)
  // The rules write the straight apostrophe, a manuscript the curly one, unless its author does not.
  const written = (word: string) => STRAIGHT.test(text) ? word : word.replace(/(?<=\p{L})'(?=\p{L})/gu, '’')
  return overProse(block, found).filter(finding => !beginsSmall(block, text, finding)).map(finding => {
    const { at, length, message, replacements } = finding
    // Two lines of a verse are not to become one with the correction.
    const parted = text.slice(at, at + length).includes(SOFT)
    const offered = replacements.filter(word => !THINGS.test(word) && (!parted || word.includes(SOFT))).map(written)
    return { ...finding, message: written(message), replacements: [...new Set(offered)] }
  })
}
