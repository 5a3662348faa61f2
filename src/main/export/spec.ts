import type { ExportPlan, ExportVolume, PourSpec } from '../../common/export'
import { failed, type Or } from '../../common/records'
import { baseOf, kindOf, languageOf } from '../../common/volume'
import { listSources } from '../library'
import { all, VALID } from '../settings'
import { chaptersOf, projectOf, volumeOf } from './chapters'

/** What the hidden page is told to pour. */
export function specOf(bookDir: string, plan: Partial<ExportPlan>): Or<PourSpec> {
  const chapters = chaptersOf(bookDir, plan.chapters)
  if (failed(chapters)) return chapters
  if (!chapters.length) return { error: { code: 'empty' } }
  const book = volumeOf(bookDir)
  // A volume that numbers no figure has nothing a list of them could name.
  const counted = book.typeset?.outlineFigures === true
  return {
    bookDir, book, chapters, lang: printLang(book), sources: listSources(projectOf(bookDir)),
    titlePage: plan.titlePage === true && kindOf(book) === 'book', contents: plan.contents === true,
    figures: plan.figures === true && counted, tables: plan.tables === true && counted, bibliography: plan.bibliography === true,
  }
}

/** The language a volume is printed in, as far as the program speaks it. */
export function printLang(book: ExportVolume): string {
  const lang = baseOf(languageOf(book))
  return VALID.lang(lang) ? lang : all().lang
}
