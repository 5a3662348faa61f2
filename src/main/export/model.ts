import { join } from 'node:path'
import type { ExportVolume } from '../../common/export'
import { headLines, type HeadLine, type Words } from '../../common/pour'
import type { Block, ElementEntry, Run } from '../../common/editor'
import type { Role } from '../../common/tree'
import { kindOf, langsOf, pageMm, type Millimetres } from '../../common/volume'
import { readJson } from '../files'
import { HOME } from '../place'
import { footNotes, type OutChapter } from './formats/shared'
import { printLang } from './spec'

/** A book as the format of an add-on is handed it: what is written and how it is set, and nothing of where it lies. */
export interface BookModel {
  title: string
  subtitle: string
  author: string
  kind: 'book' | 'binder'
  languages: string[]
  typeset: { page: Millimetres; [row: string]: unknown }
  documents: DocumentModel[]
}

interface DocumentModel {
  id: string
  title: string
  role: Role | null
  unnumbered: boolean
  /** Null for one that does not count. */
  number: number | null
  /** What stands over its first line in the book. */
  head: HeadLine[]
  blocks: Block[]
  footnotes: { id: string; number: number; runs: readonly Run[] }[]
  elements: ElementEntry[]
}

export function bookModel(chapters: readonly OutChapter[], book: ExportVolume): BookModel {
  const { title = '', subtitle = '', author, pageFormat, paragraphs, chapterHead, countStyle, pageNumbers, typeset } = book
  const t = wordsIn(printLang(book))
  return {
    title, subtitle, author, kind: kindOf(book), languages: langsOf(book),
    typeset: { pageFormat, page: pageMm(book), paragraphs, chapterHead, countStyle, pageNumbers, ...typeset },
    documents: chapters.map(chapter => {
      const { id, title, role, unnumbered, number, doc } = chapter
      return {
        id, title, role, unnumbered, number: unnumbered ? null : number, head: headLines(chapter, book, t),
        blocks: doc.blocks, footnotes: footNotes(chapter).map(({ id, num, runs }) => ({ id, number: num, runs })), elements: doc.elements ?? [],
      }
    }),
  }
}

/** The program's own words in a language, where no window is there to say them. */
function wordsIn(lang: string): Words {
  const texts = readJson(join(HOME, 'texts', `${lang}.json`), {}) as Record<string, string>
  return (key, values = {}) => Object.entries(values).reduce((said, [name, value]) => said.replaceAll(`{${name}}`, () => String(value)), texts[key] ?? key)
}
