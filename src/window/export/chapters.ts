import type { Shelf } from '../../common/cite'
import { altsOf, ANCHOR, HEADS, SOFT, spokenOf, type Block, type Doc } from '../../common/editor'
import type { ExportChapter, ExportVolume } from '../../common/export'
import { drawingOf, headInto, headLines, newSheetIn, pourChapter, type DrawnVolume } from '../pour'
import { markInto, type Row } from './leaves'

export interface PouredChapter extends ExportChapter {
  doc: Doc
  /** Its place among the chapters of this export that count; one that does not carries that of the one before. */
  number: number
  /** What the contents and the outline call it. */
  name: string
}

/** A heading as a list names it. */
const said = (doc: Doc, block: Block) => spokenOf(block, altsOf(doc)).whole.replaceAll(ANCHOR, '').replaceAll(SOFT, ' ').trim()
const isHead = ({ form }: Block) => (HEADS as readonly unknown[]).includes(form)

/** A chapter without a title goes by what stands over its text, else by its first heading, else by its place. */
export const nameOf = (chapter: Omit<PouredChapter, 'name'>, book: ExportVolume, place: number): string =>
  chapter.title || headLines(chapter, book).map(({ text }) => text).find(Boolean)
    || chapter.doc.blocks.filter(isHead).map(block => said(chapter.doc, block)).find(Boolean) || String(place)

/** What every chapter of the book is poured with. */
export interface Ground {
  stack: HTMLElement
  book: ExportVolume
  volume: DrawnVolume
  shelf: Shelf
}

/** Pours a chapter onto the empty stack. `filled` hears how many paragraphs are through. */
export function layChapter(chapter: PouredChapter, { stack, book, volume, shelf }: Ground, filled: (blocks: number) => void): void {
  const { doc, title, name, id } = chapter
  const drawing = drawingOf(doc, volume, { number: chapter.unnumbered ? 0 : chapter.number }, shelf)
  const first = newSheetIn(stack, drawing)
  const opening = first.parentElement!
  opening.classList.add('opens')
  headInto(opening, chapter, book)
  pourChapter(doc, first, () => newSheetIn(stack, drawing), drawing, (_body, _from, [block]) => filled(block))
  markInto(opening, name, id)
  // Only the marks are to stand in the outline, and no heading that an add-on has drawn.
  for (const { shadowRoot } of stack.querySelectorAll('.elementmark')) {
    for (const heading of shadowRoot?.querySelectorAll('h1, h2, h3, h4, h5, h6, [role=heading]') ?? []) heading.role = 'paragraph'
  }
  // The running heads are hung when every sheet has its place.
  for (const sheet of stack.children) (sheet as HTMLElement).dataset.chapter = title
}

export interface Places { heads: Row[]; figures: Row[]; tables: Row[] }

/** What of a chapter the lists in front name, read off its sheets; headings down to a depth, and by their numbers where these are printed. */
export function placesOn(sheets: readonly HTMLElement[], { id, doc }: PouredChapter, depth: number, numbered: boolean): Places {
  const places: Places = { heads: [], figures: [], tables: [] }
  for (const sheet of sheets) {
    // What began on a sheet before is named there.
    for (const line of sheet.querySelectorAll<HTMLElement>("p[data-block][data-at='0']")) {
      const level = HEADS.findIndex(form => line.classList.contains(`form-${form}`))
      const caption = line.querySelector<HTMLElement>(':scope > .source')
      const row = { id: `${id}/${line.dataset.block}`, sheet }
      const title = level < 0 ? caption?.textContent : said(doc, doc.blocks[Number(line.dataset.block)])
      if (level >= 0 && level < depth && title) places.heads.push({ ...row, title, mark: numbered ? line.dataset.mark : '', step: level + 1 })
      else if (level < 0 && caption) places[line.classList.contains('image') ? 'figures' : 'tables'].push({ ...row, title: title!, mark: caption.dataset.mark })
      else continue
      line.id = row.id
    }
  }
  return places
}
