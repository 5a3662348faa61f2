import type { Source } from '../cite'
import type { ExportChapter, ExportVolume } from './plan'

/** What the hidden page pours a book from. It reads each chapter by itself. */
export interface PourSpec {
  bookDir: string
  book: ExportVolume
  chapters: ExportChapter[]
  titlePage: boolean
  contents: boolean
  figures: boolean
  tables: boolean
  bibliography: boolean
  sources: Source[]
  /** The language of the words that stand on the paper and are not the author's. */
  lang: string
}

/** How a pour ended: the number of its sheets and their size in millimetres, or what stopped it. */
export type Poured =
  | { sheets: number; width: number; height: number; /** Pictures that did not read. */ missing: number }
  | { error: { code: string; message?: string; id?: string; title?: string } }
