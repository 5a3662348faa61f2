// The works an author cites. Citations point at a source by its id; what stands on the page is made from the record
// whenever it is drawn. The form, the project's file and the export read the same tables and the same sieve.

export type SourceKind = 'book' | 'incollection' | 'article' | 'online' | 'thesis'
type Many = 'authors' | 'editors'
export type SourceField =
  | Many | 'year' | 'title' | 'subtitle' | 'collection' | 'journal' | 'volume' | 'issue' | 'pages' | 'edition' | 'publisher' | 'place' | 'doi' | 'url' | 'retrieved'

/** A person is written surname, comma, given names; whoever has no comma is all surname. No field is ever empty. */
export type Source = { id: string; kind: SourceKind; key?: string } & { [F in SourceField]?: F extends Many ? string[] : string }
/** A record while it is being filled in: any field may still be empty. */
export type SourceDraft = Partial<Source>

/** The styles in which sources are cited. */
export const CITE_STYLES = ['german', 'apa', 'harvard'] as const
export type CiteStyle = (typeof CITE_STYLES)[number]
export const CITE_STYLE_BASE: CiteStyle = 'german'

/** In the order in which they are offered. */
export const SOURCE_KINDS: readonly SourceKind[] = ['book', 'incollection', 'article', 'online', 'thesis']

export const SOURCE_FIELDS: Readonly<Record<SourceKind, { must: readonly SourceField[]; may: readonly SourceField[] }>> = {
  book: { must: ['authors', 'year', 'title'], may: ['subtitle', 'edition', 'publisher', 'place', 'doi', 'url', 'retrieved'] },
  incollection: {
    must: ['authors', 'year', 'title', 'editors', 'collection', 'pages'],
    may: ['subtitle', 'edition', 'publisher', 'place', 'doi', 'url', 'retrieved'],
  },
  article: { must: ['authors', 'year', 'title', 'journal', 'volume', 'pages'], may: ['subtitle', 'issue', 'doi', 'url', 'retrieved'] },
  online: { must: ['title', 'year', 'url', 'retrieved'], may: ['authors', 'subtitle', 'publisher', 'doi'] },
  thesis: { must: ['authors', 'year', 'title', 'publisher'], may: ['subtitle', 'edition', 'place', 'doi', 'url', 'retrieved'] },
}

/** Every field, as the form shows them. */
export const SOURCE_EVERY: readonly SourceField[] = [
  'authors', 'year', 'title', 'subtitle', 'editors', 'collection', 'journal', 'volume', 'issue', 'pages', 'edition', 'publisher', 'place', 'doi', 'url', 'retrieved',
]
export const SOURCE_MANY: ReadonlySet<string> = new Set<Many>(['authors', 'editors'])

export const SOURCE_LONG = 500
export const SOURCE_SHORT = 60
const ENTRIES = 40
const LONG: ReadonlySet<string> = new Set<SourceField>(['title', 'subtitle', 'collection', 'url', 'doi'])
/** The letter tells apart two works of one author from the same year. */
const SOURCE_YEAR = /^[12][0-9]{3}[a-z]?$/
const SOURCE_DATE = /^[0-9]{4}-[0-9]{2}-[0-9]{2}$/
const CONTROL = /\p{Cc}/u

const isLine = (value: unknown, most: number): value is string =>
  typeof value === 'string' && value.length > 0 && value.length <= most && !CONTROL.test(value)

export function sourceFieldOk(name: string, value: unknown): boolean {
  if (SOURCE_MANY.has(name)) return Array.isArray(value) && value.length > 0 && value.length <= ENTRIES && value.every(entry => isLine(entry, 2 * SOURCE_SHORT))
  if (name === 'year') return typeof value === 'string' && SOURCE_YEAR.test(value)
  if (name === 'retrieved') return typeof value === 'string' && SOURCE_DATE.test(value)
  return isLine(value, LONG.has(name) ? SOURCE_LONG : SOURCE_SHORT)
}

const isKind = (kind: unknown): kind is SourceKind => (SOURCE_KINDS as readonly unknown[]).includes(kind)

/** The record with the fields its kind carries, as far as they hold; null without an id or a kind. */
export function sourceSane(raw: unknown): Source | null {
  if (typeof raw !== 'object' || raw === null) return null
  const given = raw as Record<string, unknown>
  if (!isLine(given.id, 2 * SOURCE_SHORT) || !isKind(given.kind)) return null
  const { must, may } = SOURCE_FIELDS[given.kind]
  const source: Record<string, unknown> = { id: given.id, kind: given.kind }
  for (const name of SOURCE_EVERY) {
    const value = given[name]
    if ((must.includes(name) || may.includes(name)) && sourceFieldOk(name, value)) source[name] = Array.isArray(value) ? [...value] : value
  }
  const key = isLine(given.key, SOURCE_SHORT) ? given.key : sourceKey(source).slice(0, SOURCE_SHORT)
  if (key) source.key = key
  return source as Source
}

/** The fields the record's kind asks for and it does not carry. */
export function sourceLacking(source: SourceDraft | null | undefined): SourceField[] {
  return isKind(source?.kind) ? SOURCE_FIELDS[source.kind].must.filter(name => !sourceFieldOk(name, source[name])) : []
}

/** What a list calls a source: who made it, and when. */
export function sourceKey(source: SourceDraft): string {
  const head = source.authors?.[0] || source.editors?.[0] || source.publisher || ''
  const name = String(head).split(',')[0].trim()
  return (name || (source.title ?? '').slice(0, 30)) + (source.year ? ` ${source.year}` : '')
}

/** Whether a search leaves a source out: neither its handle nor its title nor any of its authors holds what was typed. */
export function sourceHides(source: SourceDraft, typed: string): boolean {
  const low = (text: string) => text.toLocaleLowerCase('de')
  const wanted = low(typed.trim())
  return wanted !== '' && ![sourceKey(source), source.title ?? '', ...source.authors ?? []].some(said => low(said).includes(wanted))
}

const { compare } = new Intl.Collator('de')
const yearOf = ({ year }: Source) => Number(year?.match(/[0-9]{4}/)?.[0] ?? Infinity)

/** The same records in another order. Sources come in the order they were cited in, which 'cited' keeps. */
export function citeSorted(list: readonly Source[], order?: string | null): Source[] {
  if (order === 'cited') return [...list]
  const keyed = list.map(source => ({ source, key: sourceKey(source), year: order === 'year' ? yearOf(source) : 0 }))
  keyed.sort((a, b) => (a.year === b.year ? 0 : a.year - b.year) || compare(a.key, b.key) || compare(a.source.title ?? '', b.source.title ?? ''))
  return keyed.map(({ source }) => source)
}

/** The sources by their id. */
export type Shelf = ReadonlyMap<string, Source>
export const citeShelf = (list?: readonly Source[] | null): Shelf => new Map((list ?? []).map(source => [source.id, source]))
