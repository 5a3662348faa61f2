import { dirname } from 'node:path'
import { citedSources, citeEntry, citeFootnoted, citeShelf, citeTextsOf, type Shelf } from '../../common/cite'
import { ANCHOR, citedIn, footOrder, type Doc, type Footnote, type Run } from '../../common/editor'
import { outgoing, placeOf, PLAINISH, planWord, type ExportChapter, type ExportPlan, type ExportVolume } from '../../common/export'
import { failed, type Failure, type Or } from '../../common/records'
import { chaptersIn, roleNamed, uncounted } from '../../common/tree'
import { inSlices, knownBook, listBooks, listSources, readChapter, readProject, readTree, same } from '../library'
import type { OutChapter } from './formats/shared'

// What goes out of a volume and in which shape, before any format writes a byte.

export const projectOf = (bookDir: string) => dirname(dirname(bookDir))

/** The volume as the formats read it, with its project's author. */
export function volumeOf(bookDir: string): ExportVolume {
  const project = readProject(projectOf(bookDir))
  const record = listBooks(projectOf(bookDir)).find(({ dir }) => same(dir, bookDir))
  return { ...record, author: project && !project.broken ? project.author : '' }
}

/** The chapters that go out, in the tree's order: the named ones, else all that are not kept off the paper. */
export function chaptersOf(bookDir: string, named?: unknown): Or<ExportChapter[]> {
  const read = readTree(bookDir)
  if (failed(read)) return read
  const wanted = Array.isArray(named) ? new Set(named) : null
  return chaptersIn(read.tree).filter(node => wanted ? wanted.has(node.id) : !node.unprinted).map(node => ({
    id: node.id, title: node.title ?? '', unnumbered: uncounted(node), role: roleNamed(node.role), titled: node.titled === true, arabic: node.arabic === true,
  }))
}

/** A chapter's own failure, by which the author finds it. */
export type ChapterFailure = { error: Failure['error'] & { id?: string; title?: string } }
/** A chapter as read: what it cites is counted before its citations become text. */
type ReadChapter = Omit<OutChapter, 'number'> & { cited: ReadonlyMap<string, number> }

/** The chapters with their documents. One that is there and does not read stops the export: no book goes out with a part missing. */
export async function chapterDocs(bookDir: string, entries: readonly ExportChapter[]): Promise<ReadChapter[] | ChapterFailure> {
  const style = volumeOf(bookDir).typeset?.citeStyle
  const shelf = citeShelf(listSources(projectOf(bookDir)))
  const chapters: ReadChapter[] = []
  for await (const entry of inSlices(entries)) {
    const read = readChapter(bookDir, entry.id)
    if (failed(read)) return { error: { ...read.error, id: entry.id, title: entry.title } }
    const doc = outgoing(read.doc)
    chapters.push({ ...entry, cited: citedIn(doc), doc: citedDoc(doc, style, shelf) })
  }
  return chapters
}

/** The document with every citation as the text it reads as: a note at the foot, or words in the line. */
export function citedDoc(doc: Doc, style: unknown, shelf: Shelf): Doc {
  const texts = citeTextsOf(footOrder(doc.blocks), doc, style, shelf)
  if (!texts.size) return doc
  const footnotes = doc.footnotes.map((entry): Footnote => entry.cite ? { id: entry.id, runs: [{ t: texts.get(entry.id) ?? '' }] } : entry)
  if (citeFootnoted(style)) return { ...doc, footnotes }
  const inLine = (run: Run): Run => {
    const text = run.o === undefined ? undefined : texts.get(run.o)
    if (text === undefined) return run
    const { o: _anchor, ...marks } = run
    // The sheet draws the gap in front of a reference; a file needs the blank.
    return { ...marks, t: run.t.replaceAll(ANCHOR, ` ${text}`) }
  }
  return { ...doc, footnotes, blocks: doc.blocks.map(block => block.runs.some(run => run.o) ? { ...block, runs: block.runs.map(inLine) } : block) }
}

/** The list of what the chapters cite, as one more chapter; null where they cite nothing. */
function bibliography(chapters: readonly ReadChapter[], plan: Partial<ExportPlan>, book: ExportVolume, shelf: Shelf): ReadChapter | null {
  const order = book.typeset?.sourcesOrder
  const sources = citedSources(chapters.map(({ cited }) => cited), shelf, typeof order === 'string' ? order : null)
  if (!sources.length) return null
  return {
    id: 'bibliography', title: planWord(plan.sourcesHead, 'Bibliography'), unnumbered: true, role: null, titled: false, arabic: false, cited: new Map(),
    doc: { blocks: sources.map(source => ({ runs: [{ t: citeEntry(source, book.typeset?.citeStyle) }] })), notes: [], textures: [], footnotes: [] },
  }
}

export interface Gated { chapters: OutChapter[]; book: ExportVolume }

/** All that a written format is made from, but for the pictures. */
export async function gate(bookDir: unknown, plan: Partial<ExportPlan>): Promise<Gated | ChapterFailure> {
  if (!knownBook(bookDir)) return { error: { code: 'unknown' } }
  const entries = chaptersOf(bookDir, plan.chapters)
  if (failed(entries)) return entries
  const read = await chapterDocs(bookDir, entries)
  if (failed(read)) return read
  if (!read.length) return { error: { code: 'empty' } }
  const book = volumeOf(bookDir)
  const list = plan.bibliography && !PLAINISH.includes(plan.format ?? '') ? bibliography(read, plan, book, citeShelf(listSources(projectOf(bookDir)))) : null
  const place = list && placeOf('sources', read)
  const all = place ? read.map(chapter => chapter === place ? { ...place, doc: { ...place.doc, blocks: list.doc.blocks } } : chapter) : [...read, ...list ? [list] : []]
  let number = 0
  const chapters = all.map(({ cited: _cited, ...chapter }) => ({ ...chapter, number: chapter.unnumbered ? number : ++number }))
  return { chapters, book }
}
