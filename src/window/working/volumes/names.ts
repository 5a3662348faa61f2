import { basename, checkName } from '../../../common/names'
import type { ProjectSummary, VolumeKind, VolumeRecord } from '../../../common/records'
import { number, relativeTime, t } from '../../page/texts'

// What a volume is called on its tile, and what a new one is called that grows out of dropped documents.

/** A project's only book, named like the project, is simply its manuscript; a binder beside it changes nothing. */
export function bookName(book: VolumeRecord, books: readonly VolumeRecord[], project: ProjectSummary | null): string {
  const alone = book.kind === 'book' && books.filter(({ kind }) => kind === 'book').length === 1
  return alone && book.title === project?.name ? t('books.manuscript') : book.title
}

/** The second line of a tile; `docs` is how many documents a binder holds. */
export function bookMeta({ kind, subtitle, modified }: VolumeRecord, docs = 0): string {
  const what = kind === 'book' ? subtitle
    : docs === 1 ? t('books.docOne')
      : docs ? t('books.docs', { count: number(docs) }) : ''
  return [what, modified && relativeTime(modified)].filter(Boolean).join(' · ')
}

const UNFIT = /[\\/:*?"<>|]/g
const MOST = 60

/** A name for the new volume that takes these documents in, which no folder of the shelf has yet. */
export function freeBookName(paths: readonly string[], kind: VolumeKind, books: readonly VolumeRecord[]): string {
  const [first] = paths
  const from = paths.length === 1 ? basename(first).replace(/\.[^.]*$/, '') : basename(first.replace(/[\\/][^\\/]*$/, ''))
  const name = [...from.replace(UNFIT, ' ').replace(/\s+/g, ' ').trim()].slice(0, MOST).join('').trim()
  const base = checkName(name) ? t('books.new', null, kind) : name
  // Two folders that differ in case alone are one folder on many disks.
  const taken = new Set(books.map(({ dir }) => basename(dir).toLowerCase()))
  let free = base
  for (let count = 2; taken.has(free.toLowerCase()); count++) free = `${base} ${count}`
  return free
}
