// The process in which files are written: a long book must not hold up the windows.
import type { ExportPlan, ExportVolume } from '../../common/export'
import type { Plain } from '../../common/port'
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
  chapters: OutChapter[]
  book: ExportVolume
  plan: Partial<ExportPlan>
  /** The pictures that go along otherwise than they lie in the volume. */
  drawn: ExportPicture[]
  /** The volume's cover or its path, where it goes along. */
  cover: Cover | string | null
  pieces?: Pieces
}
/** The bytes of each file, and how many pictures did not read. */
export type Built = { files: Uint8Array[]; missing: number } | Failure

const { post, onMessage } = closeFence()

function build({ format, each, bookDir, chapters, book, plan, drawn, cover, pieces }: Order): Built {
  const missing = new Set<string>()
  const pictures = format === 'txt' ? [] : picturesOf(bookDir, chapters, missing, drawn)
  const write = (some: OutChapter[], written = pieces) => BUILT[format]({ chapters: some, book, plan, pictures, pieces: written, cover: typeof cover === 'string' ? coverOf(cover) : cover })
  return { files: each ? chapters.map((chapter, at) => write([chapter], [pieces?.[at]])) : [write(chapters)], missing: missing.size }
}

onMessage(order => {
  try {
    post(build(order as unknown as Order) as unknown as Plain)
  } catch (fault) {
    post({ error: { code: 'build', message: (fault as Error).message } })
  }
})
