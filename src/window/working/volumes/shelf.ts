import type { VolumeKind, VolumeRecord } from '../../../common/records'
import { api } from '../../page'
import { state } from '..'

/** The volumes of the open project in its one order, books and binders mixed. */
export let books: readonly VolumeRecord[] = []
/** Takes the order of a move; the broadcast after its write brings what is on disk. */
export function takeOrder(order: readonly VolumeRecord[]): void {
  books = order
}

export const kindsOf = (kind: VolumeKind): VolumeRecord[] => books.filter(book => book.kind === kind)

/** The opening lines of a binder's first document, and how many documents it holds. */
export interface Preview { lines: string[]; count: number }
/** By the folders of the binders; a book shows its cover and is not opened for its tile. */
export let previews: ReadonlyMap<string, Preview> = new Map()

let reading: Promise<void> = Promise.resolve()

/** Reads the volumes of the open project again, none without one. Of several readings the last one counts for all. */
export function reloadBooks(): Promise<void> {
  const mine: Promise<void> = read().then(take => mine === reading ? take() : reading)
  return reading = mine
}

async function read(): Promise<() => void> {
  const list = state.project ? await api.books.list(state.project.dir) : []
  const binders = list.filter(({ kind }) => kind === 'binder')
  const seen = new Map(await Promise.all(binders.map(async ({ dir }) => [dir, await api.books.preview(dir)] as const)))
  return () => { books = list; previews = seen }
}
