import { CITE_STYLE_BASE, CITE_STYLES } from '../cite/sources'

// Every setting in which a volume's typesetting may deviate from the program's own. The volume dialog, the page,
// the checks and the re-break decision all derive from this table: a row added here appears in each of them.

/** Share of the sheet's width that each of the four margins takes by default. */
const MARGIN_SHARE = 0.119
/** The same for the distance of the page number and of the running head from the text. */
const HALF_MARGIN = MARGIN_SHARE / 2
export const MM_PER_PT = 25.4 / 72

/** A volume's kind. 'binder' is a binder; everything else, absence included, is a book. */
export type Kind = string | null | undefined

export type TypesetValue = number | string | boolean
/** What the sample sheet of the volume dialog can show: facing pages, a chapter's first page, a page after it, the list of sources. */
export type SheetView = 'spread' | 'opening' | 'following' | 'sources'
/** The stretch the sample sheet marks while a row is held. */
export type Gauge =
  | 'top' | 'bottom' | 'inner' | 'outer' | 'headroom' | 'headbelow' | 'countgap' | 'foliogap' | 'rungap'
  | 'indent' | 'paragap' | 'leading' | 'ruleabove' | 'rulebelow'
/** `permille` is thousandths of the type size, `factor` a multiple of it, `line` a count of lines. */
export type Unit = 'mm' | 'pt' | 'percent' | 'permille' | 'factor' | 'line'

export interface TypesetGroup {
  id: string
  /** Holds for every row of the group that names no view of its own. */
  view?: SheetView
  /** Books and binders know the group. Without `both` and `binderOnly` it is a book's alone. */
  both?: true
  binderOnly?: true
  /** The dialog offers the group only while this holds over the values in force, the volume's chapter head among them. */
  needs?: (now: { chapterHead?: unknown }) => boolean
}

const GROUPS = [
  { id: 'page', both: true },
  { id: 'head', both: true, view: 'opening' },
  { id: 'title', both: true, view: 'opening', needs: now => now.chapterHead === 'title' || now.chapterHead === 'both' },
  { id: 'count', view: 'opening', needs: now => now.chapterHead === 'count' || now.chapterHead === 'both' },
  { id: 'drop', view: 'opening' },
  { id: 'folio', both: true },
  { id: 'run', both: true, view: 'following' },
  { id: 'foot', both: true },
  { id: 'cite', both: true },
  { id: 'outline', both: true },
  { id: 'sources', binderOnly: true, view: 'sources' },
  { id: 'para', both: true },
  { id: 'form', both: true },
  { id: 'table', both: true },
  { id: 'line', both: true },
  { id: 'rule', both: true },
  { id: 'face', both: true },
] as const satisfies readonly TypesetGroup[]

export type GroupId = (typeof GROUPS)[number]['id']
/** The groups in the dialog's order. */
export const TYPESET_GROUPS: readonly (TypesetGroup & { id: GroupId })[] = GROUPS

/**
 * One setting. A number has exactly one of `def`, `share`, `ofSize` and `ofLine`: its default is fixed, a share of
 * the sheet's width, or a multiple of the volume's type size or of its line.
 */
export interface TypesetRow {
  group: GroupId
  /** `seg` and `pick` behave alike; the dialog draws the one side by side and the other as a list. */
  kind: 'num' | 'seg' | 'pick' | 'switch'
  unit?: Unit
  min?: number
  max?: number
  /** What the dialog moves by. A stored value need not lie on it. */
  step?: number
  def?: TypesetValue
  /** The default of a binder where it differs. */
  binder?: TypesetValue
  share?: number
  ofSize?: number
  binderOfSize?: number
  ofLine?: number
  items?: readonly string[]
  /** The positions are the typefaces at hand; 'book' stands for the volume's own. */
  faces?: true
  /** A change moves a line, or where a sheet ends. */
  pours?: true
  view?: SheetView
  /** `view` holds only under this condition. */
  viewIf?: (now: { spread?: unknown }) => boolean
  gauge?: Gauge
  /** Kept in a field of its own in the volume record, never among the stored deviations. */
  own?: true
}

const num = <const U extends Unit>(unit: U) => (min: number, max: number, step: number) => ({ kind: 'num', unit, min, max, step }) as const
const mm = num('mm')
const pt = num('pt')
const percent = num('percent')
const permille = num('permille')
const factor = num('factor')
const seg = <const I extends string>(...items: I[]) => ({ kind: 'seg', items }) as const
const pick = <const I extends string>(...items: I[]) => ({ kind: 'pick', items }) as const
const flag = { kind: 'switch' } as const
const face = { kind: 'pick', faces: true } as const
const own = { kind: 'seg', own: true } as const
const pours = { pours: true } as const

// The order is binding: the dialog draws in it, and the key of a measured break strings the values in it.
const ROWS = {
  spread: { group: 'page', ...flag, def: true, binder: false, ...pours, view: 'spread' },
  marginTop: { group: 'page', ...mm(5, 60, 0.5), share: MARGIN_SHARE, ...pours, gauge: 'top' },
  marginBottom: { group: 'page', ...mm(5, 60, 0.5), share: MARGIN_SHARE, ...pours, gauge: 'bottom' },
  marginInner: { group: 'page', ...mm(5, 60, 0.5), share: MARGIN_SHARE, ...pours, view: 'spread', gauge: 'inner' },
  marginOuter: { group: 'page', ...mm(5, 60, 0.5), share: MARGIN_SHARE, ...pours, view: 'spread', gauge: 'outer' },
  gutter: { group: 'page', ...mm(0, 25, 0.5), def: 0, ...pours, view: 'spread', gauge: 'inner' },

  chapterHead: { group: 'head', ...own, ...pours },
  headRoom: { group: 'head', ...percent(0, 60, 1), def: 25, binder: 0, ...pours, gauge: 'headroom' },
  headSit: { group: 'head', ...seg('top', 'middle', 'bottom'), def: 'bottom', binder: 'top', ...pours, gauge: 'headroom' },
  headBelow: { group: 'head', ...mm(0, 80, 0.1), ofLine: 1.6, ...pours, gauge: 'headbelow' },
  chapterOpens: { group: 'head', ...seg('flow', 'recto'), def: 'flow', ...pours, view: 'spread' },

  headAlign: { group: 'title', ...seg('left', 'center', 'right'), def: 'center' },
  headFont: { group: 'title', ...face, def: 'book', ...pours },
  headSize: { group: 'title', ...pt(8, 48, 0.5), def: 19, ...pours },
  headWeight: { group: 'title', ...seg('regular', 'bold', 'italic'), def: 'regular', ...pours },
  headCaps: { group: 'title', ...flag, def: false, ...pours },
  headUnderline: { group: 'title', ...flag, def: false, ...pours },
  headTrack: { group: 'title', ...permille(-50, 400, 10), def: 0, ...pours },

  countStyle: { group: 'count', ...own, ...pours },
  countAlign: { group: 'count', ...pick('head', 'left', 'center', 'right'), def: 'head' },
  countFont: { group: 'count', ...face, def: 'book', ...pours },
  countSize: { group: 'count', ...pt(6, 24, 0.5), def: 9.5, ...pours },
  countWeight: { group: 'count', ...seg('regular', 'bold', 'italic'), def: 'regular', ...pours },
  countCaps: { group: 'count', ...flag, def: true, ...pours },
  countUnderline: { group: 'count', ...flag, def: false, ...pours },
  countTrack: { group: 'count', ...permille(-50, 400, 10), def: 140, ...pours },
  countGap: { group: 'count', ...mm(0, 60, 0.1), ofLine: 0.5, ...pours, gauge: 'countgap' },

  dropCap: { group: 'drop', ...flag, def: false, ...pours },
  dropLines: { group: 'drop', ...num('line')(2, 5, 1), def: 3, ...pours },
  dropFont: { group: 'drop', ...face, def: 'book', ...pours },
  dropWeight: { group: 'drop', ...seg('regular', 'bold', 'italic'), def: 'regular', ...pours },
  dropGap: { group: 'drop', ...mm(0, 12, 0.1), ofSize: 0.1, ...pours },

  pageNumbers: { group: 'folio', ...own, view: 'spread', viewIf: now => now.spread === true },
  folioForm: { group: 'folio', ...seg('bare', 'dashes', 'word'), def: 'bare' },
  folioFont: { group: 'folio', ...face, def: 'book' },
  folioSize: { group: 'folio', ...pt(5, 18, 0.1), def: 8.2 },
  folioGap: { group: 'folio', ...mm(1, 40, 0.5), share: HALF_MARGIN, gauge: 'foliogap' },
  folioOpening: { group: 'folio', ...flag, def: true, view: 'opening' },

  runhead: { group: 'run', ...seg('none', 'chapter', 'book', 'both'), def: 'chapter', binder: 'none' },
  runSize: { group: 'run', ...pt(5, 18, 0.1), def: 8.2 },
  runTrack: { group: 'run', ...permille(-50, 400, 10), def: 40 },
  runGap: { group: 'run', ...mm(1, 40, 0.5), share: HALF_MARGIN, gauge: 'rungap' },

  footSize: { group: 'foot', ...pt(4, 24, 0.5), ofSize: 0.85, binderOfSize: 0.75, ...pours },
  footLead: { group: 'foot', ...factor(1, 2.5, 0.05), def: 1.15, ...pours },
  footRoom: { group: 'foot', ...mm(0, 60, 0.1), ofLine: 1, ...pours },
  footRule: { group: 'foot', ...percent(0, 100, 1), def: 33, ...pours },
  footRuleWeight: { group: 'foot', ...pt(0.1, 3, 0.1), def: 0.5, ...pours },
  // Half a line of the note itself.
  footBelow: { group: 'foot', ...mm(0, 40, 0.1), ofSize: 0.5 * 0.85 * 1.15, binderOfSize: 0.5 * 0.75 * 1.15, ...pours },

  citeStyle: { group: 'cite', ...seg(...CITE_STYLES), def: CITE_STYLE_BASE, ...pours },

  outlineHeads: { group: 'outline', ...flag, def: false, ...pours },
  outlineFigures: { group: 'outline', ...flag, def: false, ...pours },
  outlineDepth: { group: 'outline', ...seg('1', '2', '3'), def: '3' },

  sourcesTitle: { group: 'sources', ...pick('bibliography', 'sources', 'literature', 'works'), def: 'bibliography' },
  sourcesHeadRoom: { group: 'sources', ...percent(0, 60, 1), def: 25 },
  sourcesSize: { group: 'sources', ...pt(5, 24, 0.5), ofSize: 1 },
  sourcesLead: { group: 'sources', ...factor(1, 2.5, 0.05), def: 1.15 },
  sourcesHang: { group: 'sources', ...mm(0, 30, 0.5), ofSize: 2 },
  sourcesGap: { group: 'sources', ...mm(0, 20, 0.5), ofSize: 0.6 },
  sourcesAlign: { group: 'sources', ...seg('left', 'justify'), def: 'left' },
  sourcesOwnPage: { group: 'sources', ...flag, def: true },
  sourcesOrder: { group: 'sources', ...seg('name', 'year', 'cited'), def: 'name' },

  paragraphs: { group: 'para', ...own, ...pours },
  indent: { group: 'para', ...mm(0, 60, 0.1), ofSize: 1.4, ...pours, gauge: 'indent' },
  paraGap: { group: 'para', ...mm(0, 40, 0.1), ofLine: 0.5, ...pours, gauge: 'paragap' },

  h1Size: { group: 'form', ...pt(4, 60, 0.5), ofSize: 1.5, ...pours },
  h2Size: { group: 'form', ...pt(4, 60, 0.5), ofSize: 1.25, ...pours },
  h3Size: { group: 'form', ...pt(4, 60, 0.5), ofSize: 1.08, ...pours },
  h1Above: { group: 'form', ...mm(0, 80, 0.1), ofLine: 1.8, ...pours },
  h2Above: { group: 'form', ...mm(0, 80, 0.1), ofLine: 1.4, ...pours },
  h3Above: { group: 'form', ...mm(0, 80, 0.1), ofLine: 1, ...pours },
  h1Below: { group: 'form', ...mm(0, 80, 0.1), ofLine: 0.3, ...pours },
  h2Below: { group: 'form', ...mm(0, 80, 0.1), ofLine: 0.3, ...pours },
  h3Below: { group: 'form', ...mm(0, 80, 0.1), ofLine: 0.3, ...pours },
  listIndent: { group: 'form', ...mm(0.5, 60, 0.1), ofSize: 1.5, ...pours },
  listGap: { group: 'form', ...mm(0, 40, 0.1), ofLine: 0.2, ...pours },
  quoteIndentLeft: { group: 'form', ...mm(0, 80, 0.1), ofSize: 2, ...pours },
  quoteIndentRight: { group: 'form', ...mm(0, 80, 0.1), ofSize: 2, ...pours },
  quoteLead: { group: 'form', ...factor(1, 2.5, 0.05), def: 1.45, ...pours },
  quoteSize: { group: 'form', ...pt(4, 24, 0.5), ofSize: 0.92, ...pours },
  quoteRule: { group: 'form', ...pt(0, 12, 0.1), ofSize: 0.2, ...pours },

  tableBorder: { group: 'table', ...permille(0, 300, 5), def: 45, ...pours },
  tablePad: { group: 'table', ...mm(0, 30, 0.1), ofSize: 0.4, ...pours },
  tableAbove: { group: 'table', ...mm(0, 60, 0.1), ofLine: 0.6, ...pours },
  tableBelow: { group: 'table', ...mm(0, 60, 0.1), ofLine: 0.6, ...pours },

  lineHeight: { group: 'line', ...factor(1, 3, 0.05), def: 1.7, ...pours, gauge: 'leading' },
  align: { group: 'line', ...seg('justify', 'left', 'center', 'right'), def: 'justify', binder: 'left', ...pours },
  hyphens: { group: 'line', ...seg('auto', 'always', 'never'), def: 'auto', ...pours },
  orphans: { group: 'line', ...flag, def: false, ...pours, view: 'following' },

  ruleForm: { group: 'rule', ...seg('line', 'stars'), def: 'line' },
  ruleWidth: { group: 'rule', ...seg('full', 'third', 'fifth'), def: 'full' },
  ruleAlign: { group: 'rule', ...seg('left', 'center', 'right'), def: 'center' },
  ruleWeight: { group: 'rule', ...permille(10, 300, 5), def: 55 },
  ruleAbove: { group: 'rule', ...mm(0, 60, 0.1), ofLine: 0.5, ...pours, gauge: 'ruleabove' },
  ruleBelow: { group: 'rule', ...mm(0, 60, 0.1), ofLine: 0.5, ...pours, gauge: 'rulebelow' },

  bookFont: { group: 'face', ...face, def: 'merriweather', ...pours },
  bookSize: { group: 'face', ...pt(6, 24, 0.5), def: 10, binder: 12, ...pours, gauge: 'leading' },
} as const satisfies Record<string, TypesetRow>

type Rows = typeof ROWS
export type TypesetKey = keyof Rows
type KeysOf<Shape> = { [K in TypesetKey]: Rows[K] extends Shape ? K : never }[TypesetKey]
type ValueOf<Row> =
  Row extends { kind: 'num' } ? number
    : Row extends { kind: 'switch' } ? boolean
      : Row extends { items: readonly (infer Item)[] } ? Item : string

type NotAlways = KeysOf<{ own: true } | { group: 'count' | 'drop' | 'sources' }>
/** A volume's typesetting in force. The rows only one kind knows, and those of the volume's own fields, may be absent. */
export type TypesetValues =
  { [K in Exclude<TypesetKey, NotAlways>]: ValueOf<Rows[K]> } & { [K in NotAlways]?: ValueOf<Rows[K]> }

export const TYPESET: Readonly<Record<TypesetKey, TypesetRow>> = ROWS
export const TYPESET_KEYS = Object.keys(ROWS) as TypesetKey[]

export const isTypesetKey = (key: string): key is TypesetKey => Object.hasOwn(TYPESET, key)

/** Whether a volume of the kind knows the group, and with it the group's rows. */
export function groupKnows(group: TypesetGroup, kind: Kind): boolean {
  return kind === 'binder' ? Boolean(group.both || group.binderOnly) : !group.binderOnly
}

/** Whether the kind knows the row, an own row included. */
export function rowKnown(row: TypesetRow, kind: Kind): boolean {
  return groupKnows(TYPESET_GROUPS.find(group => group.id === row.group)!, kind)
}

/** Whether the value may stand for the row. Nothing fits an own row; whether a typeface is at hand is not asked. */
export function rowOk(row: TypesetRow, value: unknown): value is TypesetValue {
  if (row.own) return false
  if (row.kind === 'num') return typeof value === 'number' && Number.isFinite(value) && value >= row.min! && value <= row.max!
  if (row.kind === 'switch') return typeof value === 'boolean'
  if (typeof value !== 'string') return false
  if (row.faces) return value.length >= 1 && value.length <= 129 && (value !== 'book' || row.def === 'book')
  return row.items!.includes(value)
}
