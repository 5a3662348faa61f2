import { failed, type VolumeRecord } from '../../../common/records'
import { api, notice, run, say, t } from '../../page'
import { rooms, state } from '..'
import { neighbourIn, placedAt, placeOf } from './order'
import { books, kindsOf, takeOrder } from './shelf'

export const neighbour = (book: VolumeRecord, step: 1 | -1): VolumeRecord | null => neighbourIn(books, book, step)

/** One place forward or back among its kind. */
export async function moveBook(book: VolumeRecord, step: 1 | -1): Promise<void> {
  const beside = neighbour(book, step)
  if (beside) await placeBook(book, placeOf(books, beside) + (step > 0 ? 1 : 0))
}

/** Puts a volume before the one that now stands at `to`, and writes the order. */
export async function placeBook(book: VolumeRecord, to: number): Promise<void> {
  const order = placedAt(books, book, to)
  if (!order) return
  takeOrder(order)
  rooms.shelf.paint()
  focusBook(book.dir)
  const kin = kindsOf(book.kind)
  say(t('books.moved', { name: book.title, index: placeOf(kin, book) + 1, total: kin.length }))
  await run('Ordering the books', saveOrder())
}

async function saveOrder(): Promise<void> {
  const answer = await api.books.order(state.project!.dir, books.map(({ dir }) => dir))
  if (failed(answer)) await notice('notice.books.order.title', 'notice.books.order.body', { message: answer.error.message ?? '' }, true)
}

/** The tile on which a volume stands now. */
export const tileOf = (dir: string): HTMLElement | undefined =>
  [...document.querySelectorAll<HTMLElement>('.cats [data-book]')].find(({ dataset }) => dataset.book === dir)

/** Puts the keyboard on a volume's tile, and answers whether there is one. */
export function focusBook(dir: string, options?: FocusOptions): boolean {
  const tile = tileOf(dir)
  tile?.focus(options)
  return Boolean(tile)
}
