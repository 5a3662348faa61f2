import type { VolumeRecord } from '../../../common/records'

// Books and binders stand in one order, and each kind shows its own part of it. A volume moves among its kind alone.

/** The volume of the same kind so many places away, or none. */
export function neighbourIn(books: readonly VolumeRecord[], book: VolumeRecord, step: 1 | -1): VolumeRecord | null {
  if (!books.includes(book)) return null
  const kin = books.filter(({ kind }) => kind === book.kind)
  return kin[kin.indexOf(book) + step] ?? null
}

/**
 * The order with one volume put before the entry that now stands at `to`, which may be one past the last. Null where
 * that is no place, or the place it has.
 */
export function placedAt(books: readonly VolumeRecord[], book: VolumeRecord, to: number): VolumeRecord[] | null {
  const from = books.indexOf(book)
  if (from < 0 || to < 0 || to > books.length || to === from || to === from + 1) return null
  const rest = books.filter(one => one !== book)
  rest.splice(to > from ? to - 1 : to, 0, book)
  return rest
}
