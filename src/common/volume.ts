import { isAddedId } from './addons'
import { tenth } from './number'
import type { VolumeKind } from './records'
import type { Deviations } from './typeset/stored'

// The positions a volume's settings can take, and what a volume record means by what it says. The main process
// sieves what a window may store against the very tables the windows draw their choices from.

/** A volume record as stored or as a window holds it. Any field may be missing or of any shape. */
export interface VolumeFields { kind?: unknown; pageFormat?: unknown; pageSize?: unknown; languages?: unknown; checks?: unknown }
type Volume = VolumeFields | null | undefined

export type Millimetres = [width: number, height: number]

const KIND_DEFAULTS = {
  book: { pageFormat: 'large', paragraphs: 'indent', pageNumbers: 'center', align: 'justify', fontSize: 10 },
  binder: { pageFormat: 'a4', paragraphs: 'space', pageNumbers: 'none', align: 'left', fontSize: 12 },
} as const
type KindDefaults = (typeof KIND_DEFAULTS)[VolumeKind]

/** The one format without a size of its own: the volume holds it as `pageSize`. */
export const CUSTOM = 'custom'
export const PAGE_FORMATS: Record<VolumeKind, readonly string[]> = {
  book: ['paperback', 'digest', 'hardcover', 'trade', 'large', CUSTOM],
  binder: ['a4', 'a5'],
}
export const FORMAT_MM = {
  paperback: [118, 187],
  digest: [127, 203.2],
  hardcover: [140, 215],
  trade: [152.4, 228.6],
  large: [170, 240],
  a4: [210, 297],
  a5: [148, 210],
} as const satisfies Record<string, readonly [number, number]>
/** Bounds of a size a volume sets for itself, for width and height alike. */
export const SIZE_MM = { min: 100, max: 420, step: 0.1 } as const

export const PARAGRAPHS = ['indent', 'space'] as const
export const CHAPTER_HEADS = ['title', 'count', 'both', 'none'] as const
export const COUNT_STYLES = ['plain', 'word', 'roman'] as const
export const PAGE_NUMBERS: Record<VolumeKind, readonly string[]> = {
  book: ['left', 'center', 'right'],
  binder: ['none', 'left', 'center', 'right'],
}

/** Every language a volume may be written in. A tag becomes part of file names, so nothing else may pass. */
export const LANGUAGES = ['de-DE', 'en-US'] as const
export type Language = (typeof LANGUAGES)[number]
export const LANGUAGE: Language = 'de-DE'
/** Fetched at every first start beside the author's own. */
const ENGLISH: Language = 'en-US'

/** What a template lays into a new binder: fields of its record, its typesetting, and empty chapters. */
export interface Template {
  fields: Record<string, string>
  typeset: Deviations
  docs: { id: string; unnumbered?: true; titled?: true; arabic?: true }[]
}
export const TEMPLATES: Record<'standard' | 'paper', Template | null> = {
  standard: null,
  paper: {
    // The first two are a binder's defaults, but a new volume inherits the last binder's answers.
    fields: { pageFormat: 'a4', paragraphs: 'space', pageNumbers: 'right' },
    typeset: {
      bookFont: 'tinos',
      align: 'justify',
      marginOuter: 35,
      lineHeight: 1.75,
      quoteLead: 1.15,
      folioSize: 12,
      h1Size: 14,
      h2Size: 13,
      h3Size: 12,
      outlineHeads: true,
      outlineFigures: true,
    },
    docs: [
      { id: 'cover', unnumbered: true },
      { id: 'contents', unnumbered: true, titled: true },
      { id: 'intro', titled: true, arabic: true },
      { id: 'body', titled: true },
      { id: 'conclusion', titled: true },
      { id: 'sources', unnumbered: true, titled: true },
      { id: 'affidavit', unnumbered: true, titled: true },
    ],
  },
}
export const TEMPLATES_IN = Object.keys(TEMPLATES) as (keyof typeof TEMPLATES)[]
/** The record fields any template sets; the volume dialog keeps their inherited values for the way back. */
export const TEMPLATE_FIELDS = [...new Set(Object.values(TEMPLATES).flatMap(template => Object.keys(template?.fields ?? {})))]

/** The program's own categories of the volume dialog, in the order of its rail. */
export const BOOK_CATEGORIES = ['page', 'chapter', 'text', 'sources', 'outside', 'typing'] as const

/** The automations while typing in which a volume may differ from the author's habit. */
export const TYPING_KEYS = ['quotes', 'dash', 'bullets', 'numbers', 'rule', 'correct'] as const

/** The checks the program itself runs over a text. */
export const CHECK_KEYS = ['spelling', 'grammar'] as const
/** The answers of a check row below the program; 'up' is the missing field, which follows the storey above. */
export const CHECK_PICKS: readonly { id: 'on' | 'off' | 'up'; value?: boolean }[] = [{ id: 'on', value: true }, { id: 'off', value: false }, { id: 'up' }]

export const kindOf = (volume: Volume): VolumeKind => volume?.kind === 'binder' ? 'binder' : 'book'

export function kindDefault<Key extends keyof KindDefaults>(volume: Volume, key: Key): KindDefaults[Key] {
  return KIND_DEFAULTS[kindOf(volume)][key]
}

/** A size a volume sets for itself, rounded to a tenth of a millimetre; null where no sheet can have it. */
export function ownSize(value: unknown): Millimetres | null {
  if (!Array.isArray(value) || value.length !== 2) return null
  const [width, height] = value.map(side => tenth(Number(side)))
  const fits = (side: number) => side >= SIZE_MM.min && side <= SIZE_MM.max
  return fits(width) && fits(height) ? [width, height] : null
}

const isFixed = (format: unknown): format is keyof typeof FORMAT_MM => typeof format === 'string' && Object.hasOwn(FORMAT_MM, format)

/** The paper a volume is set on. Whatever the record says, there is one. */
export function pageMm(volume: Volume): Millimetres {
  const format = volume?.pageFormat
  const size = format === CUSTOM ? ownSize(volume?.pageSize) : isFixed(format) ? FORMAT_MM[format] : null
  const [width, height] = size ?? FORMAT_MM.large
  return [width, height]
}

/** The format a volume really stands in. */
export function formatOf(volume: Volume): string {
  const format = volume?.pageFormat
  const stands = typeof format === 'string' && PAGE_FORMATS[kindOf(volume)].includes(format) && (format !== CUSTOM || ownSize(volume?.pageSize))
  return stands ? format : kindDefault(volume, 'pageFormat')
}

/** A language without its region. */
export const baseOf = (tag: unknown) => String(tag ?? '').slice(0, 2).toLowerCase()

/** The languages a first start fetches, in the author's own order: the region is not asked, and English always comes along. */
export function firstLanguages(preferred: unknown): Language[] {
  const own = [preferred].flat().map(tag => LANGUAGES.find(language => baseOf(language) === baseOf(tag)))
  return [...new Set([...own.filter(language => language !== undefined), ENGLISH])]
}

/** What an author writes in whose interface speaks this language. */
export const languageFor = (spoken: unknown): Language => LANGUAGES.find(language => baseOf(language) === baseOf(spoken)) ?? LANGUAGE

/** The languages a volume is written in; there is always one. */
export function langsOf(volume: Volume): Language[] {
  const said: unknown[] = Array.isArray(volume?.languages) ? volume.languages : []
  const langs = LANGUAGES.filter(language => said.includes(language))
  return langs.length ? langs : [LANGUAGE]
}

/** The language of a paragraph that says none. */
export const languageOf = (volume: Volume): Language => langsOf(volume)[0]

export const templateOf = (said: unknown): Template | null => TEMPLATES[TEMPLATES_IN.find(id => id === said) ?? 'standard']

/** The volume's typing exceptions with one key set. A value that is the habit again is no exception. */
export function exception(typing: Record<string, boolean> | null | undefined, key: string, value: boolean, habit: boolean): Record<string, boolean> {
  const { [key]: _, ...others } = typing ?? {}
  return value === habit ? others : { ...typing, [key]: value }
}

export const checkKey = (key: unknown): key is string =>
  typeof key === 'string' && ((CHECK_KEYS as readonly string[]).includes(key) || isAddedId(key))

/** What carries check switches of its own: a chapter's entry in the tree, or a volume. */
type Carrier = { checks?: unknown } | null | undefined
/** The settings record as far as checks go. */
type Habits = { spelling?: unknown; grammar?: unknown; checks?: unknown } | null | undefined

const switchOf = (carrier: Carrier, key: string): unknown => (carrier?.checks as Record<string, unknown> | null | undefined)?.[key]
const habitOf = (settings: Habits, key: string) => key === 'spelling' || key === 'grammar' ? settings?.[key] : switchOf(settings, key)

/** Whether a check runs: the chapter decides, else the volume, else the program; where nobody says, it does. */
export function checkNow(key: string, chapter?: Carrier, volume?: Carrier, settings?: Habits): boolean {
  const said = [switchOf(chapter, key), switchOf(volume, key), habitOf(settings, key)]
  return said.find(value => typeof value === 'boolean') ?? true
}

/** The checks that have a row below the program; grammar has none while it is off or `here`, its model, is missing. */
export function checkRows(settings: Habits, here: boolean, keys: readonly string[] = CHECK_KEYS): string[] {
  return keys.filter(key => key !== 'grammar' || (settings?.grammar !== false && here))
}

/** The check switches of a chapter or a volume as they may be stored, the program's first; null for none. */
export function checksOf(carrier: Carrier): Record<string, boolean> | null {
  const stored = (carrier?.checks ?? {}) as Record<string, boolean>
  const keys = [...CHECK_KEYS, ...Object.keys(stored).filter(key => isAddedId(key))].filter(key => typeof stored[key] === 'boolean')
  return keys.length ? Object.fromEntries(keys.map(key => [key, stored[key]])) : null
}
