import { TYPESET, type TypesetKey } from '../../../../common/typeset'
import { fold, t } from '../../../page'
import { of } from '../state'
import { itemNow, itemsOf } from './items'
import { rowKey } from './rows'

/** What is looked for over every category, and how many rows have been found and searched. */
export interface Find {
  needle: string
  /** The category whose cards are being built. */
  from: string
  shown: number
  all: number
}

/** Whether a text holds what is looked for, inside words too. */
export const hits = (text: string, needle: string): boolean => fold(text).includes(needle)

/** What an author may know a row by: its words, its positions, and what the trade calls it. */
export function rowWords(key: TypesetKey): string {
  const { kind } = TYPESET[key]
  const items = kind === 'seg' || kind === 'pick' ? itemsOf(key) : []
  const shown = kind === 'pick' ? [itemNow(key, items)] : items
  const word = rowKey(key)
  return [t(word, null, of), t(`${word}.hint`, null, of), ...shown.map(({ label }) => label), t(`set.${key}.alias`, null, of, true) ?? ''].join(' ')
}

export const ownWords = (key: string): string => `${t(`set.${key}`)} ${t(`set.${key}.hint`)}`

/** The rows of one of the program's cards that a search keeps. */
export const sieve = <Key extends string>(card: string, find: Find | null, rows: readonly Key[], words: (row: Key) => string): Key[] =>
  sieved(find, rows, words, () => `${t(`set.group.${card}.head`, null, of)} ${t(`set.group.${card}.hint`, null, of)}`)

/** The rows of a card that a search keeps. A card whose own words match keeps them all. */
export function sieved<Row>(find: Find | null, rows: readonly Row[], words: (row: Row) => string, ofCard: () => string): Row[] {
  if (!find) return [...rows]
  const { needle } = find
  const whole = hits(ofCard(), needle)
  const kept = rows.filter(row => whole || hits(words(row), needle))
  find.all += rows.length
  find.shown += kept.length
  return kept
}
