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
  /** The most sheets that are to stand on the page at once when it is printed; all where absent. */
  most?: number
}

/** A book that is laid, one part of which stands on the page. */
export interface Laid {
  sheets: number
  /** The size of a sheet, in millimetres. */
  width: number
  height: number
  parts: number
  /** Pictures that did not read, of all the parts that have stood. */
  missing: number
}

/** How a pour ended, or what stopped it. */
export type Poured =
  | Laid
  | { error: { code: string; message?: string; id?: string; title?: string } }
