import type { VolumeRecord } from '../records'
import type { Role } from '../tree'

// What an export is told: the answer of its dialog, and the chapters that go out.

export type ExportFormat = 'pdf' | 'docx' | 'rtf' | 'epub' | 'md' | 'html' | 'txt'

/** What the author chose. The words are in the interface language, for nothing looks a text up while a file is written. */
export interface ExportPlan {
  /** One of the program's formats, or an add-on's `<add-on>/<format>`. */
  format: string
  /** Null leaves it to the marks in the tree. */
  chapters: string[] | null
  /** The name the file is offered under. */
  name?: string
  /** What the save dialog calls the kind of file. */
  label?: string
  split?: 'one' | 'each'
  titlePage?: boolean
  contents?: boolean
  figures?: boolean
  tables?: boolean
  bibliography?: boolean
  cover?: boolean
  form?: 'edit' | 'book'
  sourcesHead?: string
  figureWord?: string
  tableWord?: string
  contentsHead?: string
  contentsWait?: string
}

/** A chapter that goes out. */
export interface ExportChapter {
  id: string
  title: string
  /** It stands out of the counting. */
  unnumbered: boolean
  role: Role | null
  /** A binder's document that shows its title. */
  titled: boolean
  /** The pages are counted in arabic figures from here on. */
  arabic: boolean
}

/** The volume as it is written out; where the library lists it no more, only its author is known. */
export type ExportVolume = Partial<VolumeRecord> & { author: string }

/** A word out of the plan, or the English one where it does not hold. */
export function planWord(said: unknown, fallback: string): string {
  return typeof said === 'string' && said !== '' && said.length <= 120 && !/\p{Cc}/u.test(said) ? said : fallback
}
