// The process in which files are written: a long book must not hold up the windows.
import type { ExportPlan, ExportVolume } from '../../common/export'
import type { Failure } from '../../common/records'
import { closeFence } from '../../worker/fence'
import { BUILT } from './formats'
import type { Cover, ExportPicture, OutChapter, Pieces } from './formats/shared'
import { coverOf, picturesOf } from './pictures'

export interface Order {
  format: string
  /** A file for each chapter in place of one for all. */
  each: boolean
  bookDir: string
  book: ExportVolume
  plan: Partial<ExportPlan>
  /** The volume's cover or its path, where it goes along. */
  cover: Cover | string | null
}
/** What comes before the order, each item by itself. */
export interface Lists {
  chapters: OutChapter[]
  /** The pictures that go along otherwise than they lie in the volume. */
  drawn: ExportPicture[]
  /** What add-ons wrote, for each chapter. */
  pieces: NonNullable<Pieces>[number][]
}
/** What is answered: the files in pieces, and when all have gone, how many pictures did not read. */
export type Said = { file: number; piece: Uint8Array } | { missing: number } | Failure

/** The most bytes that go back at once. */
const PIECE = 1 << 20

const { post, onMessage } = closeFence()

function build({ format, each, bookDir, book, plan, cover }: Order, { chapters, drawn, pieces }: Lists): void {
  const missing = new Set<string>()
  const pictures = format === 'txt' ? [] : picturesOf(bookDir, chapters, missing, drawn)
  const write = (some: OutChapter[], written: Pieces = pieces) => BUILT[format]({ chapters: some, book, plan, pictures, pieces: written, cover: typeof cover === 'string' ? coverOf(cover) : cover })
  const files = each ? chapters.map((chapter, at) => write([chapter], [pieces[at]])) : [write(chapters)]
  for (const [file, bytes] of files.entries()) {
    // An empty file is one, too.
    for (let from = 0; !from || from < bytes.length; from += PIECE) post({ file, piece: bytes.subarray(from, from + PIECE) })
  }
  post({ missing: missing.size })
}

const lists: Lists = { chapters: [], drawn: [], pieces: [] }
onMessage(message => {
  const said = message as unknown as Order | { list: keyof Lists; item: never }
  if ('list' in said) return void lists[said.list].push(said.item)
  try {
    build(said, lists)
  } catch (fault) {
    post({ error: { code: 'build', message: (fault as Error).message } })
  }
})
