import type { VolumeRecord } from '../../../common/records'

// Books and binders stand in one order, and each kind shows its own part of it. A volume moves among its kind alone.

/** Where a volume stands, or -1. Its record may be one of an earlier reading. */
export const placeOf = (books: readonly VolumeRecord[], { dir }: VolumeRecord): number => books.findIndex(book => book.dir === dir)

/** The volume of the same kind so many places away, or none. */
export function neighbourIn(books: readonly VolumeRecord[], book: VolumeRecord, step: 1 | -1): VolumeRecord | null {
  const kin = books.filter(({ kind }) => kind === book.kind)
  const at = placeOf(kin, book)
  return at < 0 ? null : kin[at + step] ?? null
}

/**
 * The order with one volume put before the entry that now stands at `to`, which may be one past the last. Null where
 * that is no place, or the place it has.
 */
export function placedAt(books: readonly VolumeRecord[], book: VolumeRecord, to: number): VolumeRecord[] | null {
  const from = placeOf(books, book)
  if (from < 0 || to < 0 || to > books.length || to === from || to === from + 1) return null
  const rest = [...books]
  rest.splice(to > from ? to - 1 : to, 0, ...rest.splice(from, 1))
  return rest
}
