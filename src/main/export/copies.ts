import { failed } from '../../common/records'
import type { ChapterText } from '../library'
import { chapterDocs, chaptersOf } from './chapters'
import { fileName, markdown } from './formats/markdown'
import { plain } from './formats/plain'

const WRITERS = { md: markdown, txt: plain } as const

/** A volume's chapters as reading copies beside a backup, one file each; none where a chapter does not read. */
export async function* chapterTexts(bookDir: string, formats: ChapterText['format'][]): AsyncGenerator<ChapterText, void> {
  const entries = chaptersOf(bookDir)
  const chapters = failed(entries) ? entries : await chapterDocs(bookDir, entries)
  if (failed(chapters)) return
  for (const format of formats) {
    for (const [at, chapter] of chapters.entries()) {
      const text = WRITERS[format]({ chapters: [{ ...chapter, number: at + 1 }], book: null, plan: null, pictures: [] })
      yield { format, name: fileName(chapter.title, at, format), text }
    }
  }
}
