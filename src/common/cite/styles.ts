import type { Doc } from '../editor/doc'
import { citeSorted, CITE_STYLE_BASE, type CiteStyle, type Shelf, type Source, type SourceDraft } from './sources'

// What stands on the page for a citation, and for a source in the bibliography. The words of all three styles are German
// in every language of the interface: they belong to the rules of the style.

/** Stands for a source that is gone. */
const CITE_GONE = '[?]'
const CITE_MONTHS = ['Januar', 'Februar', 'März', 'April', 'Mai', 'Juni', 'Juli', 'August', 'September', 'Oktober', 'November', 'Dezember']

type Piece = string | null | undefined
type Page = string | null | undefined

/** Joins the pieces that are there; what is missing takes its mark along. */
const citeJoin = (mark: string, ...pieces: Piece[]) => pieces.filter(Boolean).join(mark)
const comma = (...pieces: Piece[]) => citeJoin(', ', ...pieces)
const spaced = (...pieces: Piece[]) => citeJoin(' ', ...pieces)
/** A piece with what goes before and behind it, or nothing at all. */
const around = (before: string, piece: Piece, behind = '') => piece ? before + piece + behind : ''

const closed = (text: string) => /[.!?]$/.test(text) ? text : `${text}.`
const citeSentences = (...pieces: Piece[]) => pieces.filter((piece): piece is string => !!piece).map(closed).join(' ')

/** Takes the blanks off and ends the reference; an address at its end stays one that can be copied. */
function citeFinish(text: string, keepAddress = false): string {
  const line = text.trim().replace(/\s+/g, ' ')
  if (!line || (keepAddress && /(^| )https?:\/\/\S+$/.test(line))) return line
  return closed(line)
}

const surname = (name: string) => name.split(',')[0].trim()
const given = (name: string) => name.includes(',') ? name.slice(name.indexOf(',') + 1).trim() : ''
const spoken = (name: string) => spaced(given(name), surname(name))
const initials = (name: string) => comma(surname(name), given(name).split(/[\s.]+/).filter(Boolean).map(word => `${[...word][0].toUpperCase()}.`).join(' '))
const stored = (name: string) => name

/** How a style writes several names. */
interface Names { form(name: string): string; and: string; most?: number; tail?: string }

function citeNames(names: readonly string[] | undefined, { form, and, most = Infinity, tail }: Names): string {
  const list = (names ?? []).filter(Boolean).map(form)
  if (list.length > most) return `${list[0]} ${tail}`
  return list.length < 2 ? list[0] ?? '' : `${list.slice(0, -1).join(', ')} ${and} ${list.at(-1)}`
}

const GERMAN_FULL: Names = { form: spoken, and: 'und' }
const GERMAN_ENTRY: Names = { form: stored, and: 'und' }
const GERMAN_AGAIN: Names = { form: surname, and: 'und', most: 3, tail: 'u. a.' }
const APA_MARK: Names = { form: surname, and: '&', most: 2, tail: 'et al.' }
const HARVARD_MARK: Names = { form: surname, and: 'und', most: 2, tail: 'et al.' }
const APA_ENTRY: Names = { form: initials, and: '&' }
const HARVARD_ENTRY: Names = { form: initials, and: 'und' }

const yearOf = (source: SourceDraft) => source.year || 'o. J.'
const at = (page: Page) => around('S. ', page)
const extent = (source: SourceDraft) => around('S. ', source.pages)
const edition = (source: SourceDraft) => around('', source.edition, '. Aufl.')
const imprint = (source: SourceDraft) => citeJoin(': ', source.place, source.publisher)
const issued = (source: SourceDraft) => spaced(imprint(source), yearOf(source))
const editors = (source: SourceDraft, names: Names) => around('', citeNames(source.editors, names), ' (Hrsg.)')
const journal = (source: SourceDraft) => `${source.volume ?? ''}${around('(', source.issue, ')')}`

/** Who stands in front: the authors, or whoever puts an online page out and is then not named again. */
function citeByline(source: SourceDraft, names: Names): { by: string; hoisted: boolean } {
  const by = citeNames(source.authors, names)
  const hoisted = !by && source.kind === 'online' && !!source.publisher
  return { by: hoisted ? source.publisher! : by, hoisted }
}

/** The byline and the title; without a byline the title takes its place and is not set twice. */
function opening(source: SourceDraft, names: Names, mark: string): { head: string; what: string; hoisted: boolean } {
  const { by, hoisted } = citeByline(source, names)
  const line = citeJoin(mark, source.title, source.subtitle)
  return by ? { head: by, what: line, hoisted } : { head: line, what: '', hoisted }
}

const dated = (iso: string, write: (year: string, month: string, day: string) => string) => {
  const parts = iso.split('-')
  return parts.length === 3 ? write(...parts as [string, string, string]) : iso
}
const citeDate = (iso: string) => dated(iso, (year, month, day) => `${day}.${month}.${year}`)
const citeDateSpelt = (iso: string) => dated(iso, (year, month, day) => {
  const name = CITE_MONTHS[Number(month) - 1]
  return name ? `${Number(day)}. ${name} ${year}` : citeDate(iso)
})

/** The German reference, with the page it points at where it stands under a text. */
function germanReference(source: SourceDraft, names: Names, page?: Page): string {
  const { head, what, hoisted } = opening(source, names, '. ')
  const lead = citeJoin(': ', head, what)
  const here = page && source.pages ? `hier ${at(page)}` : at(page)
  switch (source.kind) {
    case 'incollection': {
      const band = citeJoin(': ', editors(source, GERMAN_FULL), source.collection)
      return citeFinish(comma(lead, (band ? 'in: ' : '') + comma(band, edition(source), issued(source)), extent(source), here))
    }
    case 'article': {
      const organ = spaced(source.journal, source.volume)
      const year = organ ? `${organ} (${yearOf(source)})` : yearOf(source)
      return citeFinish(comma(lead, (organ ? 'in: ' : '') + comma(year, around('H. ', source.issue), extent(source)), here))
    }
    case 'online': {
      const read = around(' (abgerufen am ', source.retrieved && citeDate(source.retrieved), ')')
      return citeFinish(comma(comma(lead, hoisted ? '' : source.publisher, yearOf(source), around('URL: ', source.url)) + read, here))
    }
    case 'thesis':
      return citeFinish(comma(lead, source.edition || 'Diss.', spaced(comma(source.publisher, source.place), yearOf(source)), here))
    default:
      return citeFinish(comma(lead, edition(source), issued(source), here))
  }
}

const germanAgain = (source: SourceDraft, page: Page) => citeFinish(comma(citeByline(source, GERMAN_AGAIN).by, source.title, at(page)))
const apaMark = (source: SourceDraft, page: Page) => `(${comma(citeByline(source, APA_MARK).by || source.title, yearOf(source), at(page))})`
const harvardMark = (source: SourceDraft, page: Page) => `(${comma(spaced(citeByline(source, HARVARD_MARK).by || source.title, yearOf(source)), at(page))})`

function apaEntry(source: SourceDraft): string {
  const { head: by, what, hoisted } = opening(source, APA_ENTRY, ': ')
  const head = spaced(by, `(${yearOf(source)})`)
  const entry = () => {
    switch (source.kind) {
      case 'incollection': {
        const band = comma(editors(source, HARVARD_ENTRY), source.collection)
        return citeSentences(head, what, spaced(around('In ', band), around('(S. ', source.pages, ')')), source.publisher)
      }
      case 'article': return citeSentences(head, what, comma(source.journal, journal(source), source.pages))
      case 'online': return spaced(citeSentences(head, what, hoisted ? '' : source.publisher), source.url)
      case 'thesis': return citeSentences(head, spaced(what, `[${comma(source.edition || 'Dissertation', source.publisher)}]`))
      default: return citeSentences(head, spaced(what, around('(', source.edition, '. Aufl.)')), source.publisher)
    }
  }
  return citeFinish(entry(), true)
}

function harvardEntry(source: SourceDraft): string {
  const { head: by, what } = opening(source, HARVARD_ENTRY, ': ')
  const head = spaced(by, `(${yearOf(source)})`)
  const cited = spaced(head, around('\'', what, '\''))
  const plain = spaced(head, what)
  const entry = () => {
    switch (source.kind) {
      case 'article': return comma(cited, source.journal, journal(source), extent(source))
      case 'incollection': return comma(cited, around('in ', spaced(editors(source, HARVARD_ENTRY), source.collection)), imprint(source), extent(source))
      case 'online': {
        const read = around('(Abgerufen: ', source.retrieved && citeDateSpelt(source.retrieved), ')')
        return spaced(citeSentences(plain), around('Verfügbar unter: ', source.url), read)
      }
      case 'thesis': return citeSentences(plain, comma(source.edition || 'Dissertation', source.publisher, source.place))
      default: return citeSentences(plain, edition(source), imprint(source))
    }
  }
  return citeFinish(entry(), true)
}

interface Style {
  full(source: SourceDraft, page: Page): string
  again(source: SourceDraft, page: Page): string
  entry(source: SourceDraft): string
  /** Its citations stand at the foot of the page, and wear numbers. */
  footnoted: boolean
  /** Stands in front of a citation by sense. */
  cf: string
}

const CITE_STYLE: Readonly<Record<CiteStyle, Style>> = {
  german: {
    full: (source, page) => germanReference(source, GERMAN_FULL, page), again: germanAgain,
    entry: source => germanReference(source, GERMAN_ENTRY), footnoted: true, cf: 'Vgl. ',
  },
  apa: { full: apaMark, again: apaMark, entry: apaEntry, footnoted: false, cf: '' },
  harvard: { full: harvardMark, again: harvardMark, entry: harvardEntry, footnoted: false, cf: '' },
}
const styleOf = (style: unknown): Style => Object.hasOwn(CITE_STYLE, String(style)) ? CITE_STYLE[style as CiteStyle] : CITE_STYLE[CITE_STYLE_BASE]

export const citeFootnoted = (style: unknown): boolean => styleOf(style).footnoted
export const citeCf = (style: unknown): string => styleOf(style).cf
export const citeEntry = (source: SourceDraft | null | undefined, style?: unknown): string => source ? styleOf(style).entry(source) : ''

export interface CiteSpot {
  /** The source cited right before this one. */
  before?: string | null
  seen?: ReadonlySet<string> | null
  paraphrase?: boolean
}

/** The text of one citation. */
export function citeText(source: SourceDraft | null | undefined, style?: unknown, page?: Page, { before, seen, paraphrase }: CiteSpot = {}): string {
  if (!source) return CITE_GONE
  const { full, again, footnoted, cf: word } = styleOf(style)
  const cf = paraphrase ? word : ''
  if (!footnoted) return cf + full(source, page)
  if (before && before === source.id) return cf + (page ? closed(`${cf ? 'ebd.' : 'Ebd.'}, ${at(page)}`) : cf ? 'ebd.' : 'Ebd.')
  return cf + (source.id && seen?.has(source.id) ? again : full)(source, page)
}

/** The texts of a chapter's citations by the id of their anchor; `order` holds every anchor as it is read. */
export function citeTextsOf(order: ReadonlyMap<string, unknown> | null | undefined, doc: Pick<Doc, 'footnotes'> | null | undefined, style: unknown, shelf: Shelf): Map<string, string> {
  const texts = new Map<string, string>()
  if (!(order instanceof Map)) return texts
  const entries = new Map([...doc?.footnotes ?? []].reverse().map(entry => [entry.id, entry]))
  const seen = new Set<string>()
  let before: string | null = null
  for (const id of order.keys()) {
    const cite = entries.get(id)?.cite
    // A typed footnote stands in between, and "the same place" would point at it.
    if (!cite) { before = null; continue }
    const source = shelf.get(cite.source)
    texts.set(id, citeText(source, style, cite.page, { before, seen, paraphrase: cite.paraphrase }))
    if (source) seen.add(source.id)
    before = source?.id ?? null
  }
  return texts
}

/** The sources that chapters cite, each once, as the bibliography lists them. */
export function citedSources(perChapter: readonly ReadonlyMap<string, unknown>[], shelf: Shelf, order?: string | null): Source[] {
  const ids = new Set(perChapter.flatMap(chapter => [...chapter.keys()]))
  return citeSorted([...ids].map(id => shelf.get(id)).filter(source => source !== undefined), order)
}
