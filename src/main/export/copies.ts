import { failed } from '../../common/records'
import type { ChapterText } from '../library'
import { chapterDocs, chaptersOf } from './chapters'
import { fileName, markdown } from './formats/markdown'
import { plain } from './formats/plain'

const WRITERS = { md: markdown, txt: plain } as const

/** A volume's chapters as reading copies beside a backup, one file each; none where a chapter does not read. */
export function chapterTexts(bookDir: string, formats: ChapterText['format'][]): ChapterText[] {
  const entries = chaptersOf(bookDir)
  const chapters = failed(entries) ? entries : chapterDocs(bookDir, entries)
  if (failed(chapters)) return []
  return formats.flatMap(format => chapters.map((chapter, at) => ({
    format, name: fileName(chapter.title, at, format),
    text: WRITERS[format]({ chapters: [{ ...chapter, number: at + 1 }], book: null, plan: null, pictures: [] }),
  })))
}
