// What the sheets of a chapter show and no paragraph says by itself: numbers and texts reckoned over the whole chapter, its
// place in the volume, the links that lead somewhere, and where the pictures lie. It is one value, handed to all that draws:
// the same chapter with the same drawing stands on the same sheets, on the desk, in a count and in the printed book.
import { citeFootnoted, citeTextsOf, type Shelf } from '../../common/cite'
import { figureOrder, footOrder, footOrderOf, HEADS, IMAGE_HOME, type Doc, type ElementEntry } from '../../common/editor'
import type { TypesetValues } from '../../common/typeset'

export interface Drawing {
  /** Footnote id to number. */
  readonly footNumbers: ReadonlyMap<string, number>
  /** Footnote id to the text of its citation. */
  readonly citeTexts: ReadonlyMap<string, string>
  /** The number the chapter wears, 0 for none. It leads those of its headings, pictures and tables. */
  readonly headLead: number
  /** Index of a picture or table to its figure number; null where the volume numbers none. */
  readonly figNumbers: ReadonlyMap<number, string> | null
  readonly elementEntries: ReadonlyMap<string, ElementEntry>
  /** The chapters a link may jump to; null draws every link as text. */
  readonly linked: ReadonlySet<string> | null
  /** The folder of the volume's pictures, '' without a volume. */
  readonly imageHome: string
  /** The pictures that single sheets lie on, by their number in the stack. */
  readonly paperOf: ReadonlyMap<number, string>
  /** No line of a paragraph stands alone at the foot or the head of a sheet. */
  readonly noLoneLines: boolean
}

/** The volume as far as it decides what its sheets show. */
export interface DrawnVolume {
  dir: string | null | undefined
  /** Its typesetting in force. */
  now: Partial<Pick<TypesetValues, 'citeStyle' | 'outlineFigures' | 'orphans'>> | null
  /** The chapters that a printed book holds. */
  links?: Iterable<string>
}

/** The chapter's place in the volume. */
export interface DrawnEntry {
  /** 0 where it takes none. */
  number: number
}

export function drawingOf(doc: Doc, { dir, now, links }: DrawnVolume, { number }: DrawnEntry, sources: Shelf): Drawing {
  return {
    footNumbers: footOrderOf(doc, citeFootnoted(now?.citeStyle)),
    citeTexts: citeTextsOf(footOrder(doc.blocks), doc, now?.citeStyle, sources),
    headLead: number,
    figNumbers: now?.outlineFigures ? figureOrder(doc.blocks, number) : null,
    elementEntries: new Map((doc.elements ?? []).map(entry => [entry.id, entry])),
    linked: links ? new Set(links) : null,
    imageHome: imageHomeOf(dir),
    paperOf: new Map(doc.textures.map(({ page, image }) => [page, image])),
    noLoneLines: now?.orphans === true,
  }
}

export const imageHomeOf = (dir: string | null | undefined): string => dir ? `${dir}/${IMAGE_HOME}` : ''

/** For what stands on the paper and belongs to no chapter. */
export const PLAIN: Drawing = drawingOf({ blocks: [], notes: [], textures: [], footnotes: [] }, { dir: null, now: null }, { number: 0 }, new Map())

/** Whether a footnote's anchor is a citation set in the running text: it has a text and no number, and never reaches the foot. */
export const citeInline = (id: string, { citeTexts, footNumbers }: Drawing): boolean => citeTexts.has(id) && !footNumbers.get(id)

/**
 * The first paragraph that stands otherwise in one drawing than in another, though its own text is what it was; -1 for none. A
 * note more or less moves every number below it, a citation may say less or more because of one above, and the number of the
 * chapter leads those in it.
 */
export function firstMoved({ blocks }: Doc, was: Drawing, now: Drawing): number {
  const differs = <Value>(old: ReadonlyMap<string, Value>, said: ReadonlyMap<string, Value>) =>
    [...said].flatMap(([id, value]) => old.has(id) && old.get(id) !== value ? id : [])
  const moved = new Set([...differs(was.footNumbers, now.footNumbers), ...differs(was.citeTexts, now.citeTexts)])
  const led = was.headLead !== now.headLead
  if (!led && !moved.size) return -1
  return blocks.findIndex(({ form, image, runs }) =>
    (led && (image || form === 'table' || (HEADS as readonly unknown[]).includes(form))) || runs.some(run => run.o !== undefined && moved.has(run.o)))
}
