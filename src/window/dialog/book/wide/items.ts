import { itemKey, TYPESET, typesetItems, type TypesetKey } from '../../../../common/typeset'
import { CHAPTER_HEADS, COUNT_STYLES, PAGE_NUMBERS, PARAGRAPHS } from '../../../../common/volume'
import { faceOf, fontIds, fontLabel, t } from '../../../page'
import { of, rowDefault, rowValue, spreadNow, typesetHeld } from '../state'

export interface Item { id: string; label: string; face?: string }

/** The positions of the rows that keep fields of their own. */
const OWN_ITEMS: Partial<Record<TypesetKey, () => readonly string[]>> = {
  chapterHead: () => CHAPTER_HEADS,
  countStyle: () => COUNT_STYLES,
  paragraphs: () => PARAGRAPHS,
  pageNumbers: () => PAGE_NUMBERS[of],
}

const label = (key: TypesetKey, item: string) => t(itemKey(key, item, spreadNow()), null, of)

/** A position that is offered no longer stays in sight for as long as it holds. */
function offered(key: TypesetKey): string[] {
  const items = typesetItems(key, typesetHeld())
  return (TYPESET[key].items ?? []).filter(item => items?.includes(item) || item === rowValue(key))
}

/** What a row lets the author choose among. */
export function itemsOf(key: TypesetKey): Item[] {
  if (!TYPESET[key].faces) return (OWN_ITEMS[key]?.() ?? offered(key)).map(item => ({ id: item, label: label(key, item) }))
  const book = key === 'bookFont' ? [] : [{ id: 'book', label: t('set.face.book', null, of) }]
  return [...book, ...fontIds().map(id => ({ id, label: fontLabel(id), face: faceOf(id) ?? undefined }))]
}

/** The position that a row shows: the one in force, or the default where that is no longer there. */
export const itemNow = (key: TypesetKey, items: readonly Item[]): Item =>
  items.find(({ id }) => id === rowValue(key)) ?? items.find(({ id }) => id === rowDefault(key)) ?? items[0]
