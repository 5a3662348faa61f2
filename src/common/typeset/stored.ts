import { tenth } from '../number'
import { isRow, type Row } from '../row'
import { groupKnows, isTypesetKey, MM_PER_PT, rowKnown, rowOk, TYPESET, TYPESET_GROUPS, TYPESET_KEYS } from './canon'
import type { GroupId, Kind, TypesetGroup, TypesetKey, TypesetValue, TypesetValues } from './canon'
import { typesetDefault } from './force'

/** Marks what the numbers of a stored typesetting mean; it stands beside them in the volume record. */
export const TYPESET_VERSION = 3

/** Whether the value may be stored as a volume's deviations. One entry that does not fit refuses the whole. */
export function typesetOk(value: unknown, kind?: Kind): boolean {
  return isRow(value) && Object.entries(value).every(([key, entry]) =>
    isTypesetKey(key) && rowKnown(TYPESET[key], kind) && rowOk(TYPESET[key], entry))
}

/** The groups the kind knows, in the dialog's order. */
export const typesetGroups = (kind?: Kind): (TypesetGroup & { id: GroupId })[] => TYPESET_GROUPS.filter(group => groupKnows(group, kind))

/** The rows of a group that a volume of the kind is offered. */
export function typesetOf(group: string, kind?: Kind): TypesetKey[] {
  return TYPESET_KEYS.filter(key => {
    const row = TYPESET[key]
    return row.group === group && rowKnown(row, kind) && !(row.own && kind === 'binder')
  })
}

/** What a volume stores: the rows that differ from their defaults. */
export type Deviations = Partial<Record<TypesetKey, TypesetValue>>
type Now = Partial<TypesetValues> | null | undefined

/** The positions a row offers now: what differs between left and right pages needs a two-sided setting. */
export function typesetItems(key: TypesetKey, now?: Now): readonly string[] | undefined {
  const { items } = TYPESET[key]
  return key === 'runhead' && now?.spread !== true ? items!.filter(item => item !== 'both') : items
}

/** The text key of a position. Set two-sided, the page number stands inside or outside, not left or right. */
export function itemKey(key: string, item: string, spread?: boolean): string {
  const turned = spread && key === 'pageNumbers' && (item === 'left' || item === 'right')
  return `set.${key}.${item}${turned ? '.spread' : ''}`
}

/** The text key of the heading over the list of sources. */
export const sourcesTitleKey = (now?: Now) => `set.sourcesTitle.${now?.sourcesTitle ?? 'bibliography'}`

/** How a heading looked in the document it was imported from; `size` in points, `face` a family name. */
export interface HeadingLook { size?: number | null; face?: string | null; b?: boolean; i?: boolean; u?: boolean }

/** A heading's look as rows of the chapter heading or of the number over it; null where it says nothing. */
export function lookRows(look: HeadingLook | null | undefined, faceOf: (family: string) => string | null, part: 'head' | 'count'): Deviations | null {
  if (!look || ((look.size === undefined || look.size === null) && !look.b && !look.i && !look.u)) return null
  const rows: Deviations = {}
  if (look.size !== undefined && look.size !== null) {
    const { min, max } = TYPESET[`${part}Size`]
    rows[`${part}Size`] = Math.min(max!, Math.max(min!, Math.round(look.size * 2) / 2))
  }
  const face = look.face ? faceOf(look.face) : null
  if (face) rows[`${part}Font`] = face
  rows[`${part}Weight`] = look.b ? 'bold' : look.i ? 'italic' : 'regular'
  rows[`${part}Underline`] = Boolean(look.u)
  return rows
}

/**
 * The stored deviations with the rows laid over them. What no longer fits is dropped, and so is what a row sets
 * to its default; `face` is the typeface the volume stands in. No row may be one reckoned from the sheet's width.
 */
export function typesetLaid(stored: unknown, kind: Kind, rows: Deviations, face: string): Deviations {
  const laid = Object.fromEntries(Object.entries(isRow(stored) ? stored : {}).filter(([key, value]) => typesetOk({ [key]: value }, kind))) as Deviations
  for (const [key, value] of Object.entries(rows)) {
    if (!isTypesetKey(key)) continue
    if (value === (TYPESET[key].faces ? face : typesetDefault(key, kind))) delete laid[key]
    else laid[key] = value
  }
  return laid
}

// Before there was a mark, these rows were multiples: of the type size, of the line, or of a note's line.
const OF_SIZE: readonly TypesetKey[] = [
  'footSize', 'h1Size', 'h2Size', 'h3Size', 'quoteSize', 'quoteRule',
  'indent', 'listIndent', 'quoteIndentLeft', 'quoteIndentRight', 'tablePad', 'dropGap',
]
const OF_LINE: readonly TypesetKey[] = [
  'headBelow', 'countGap', 'footRoom', 'paraGap', 'h1Above', 'h2Above', 'h3Above', 'h1Below', 'h2Below', 'h3Below',
  'listGap', 'tableAbove', 'tableBelow', 'ruleAbove', 'ruleBelow',
]
/** Under mark 2 the leadings stood in points; each belongs to a size. */
const LEAD_OF = [['footLead', 'footSize'], ['quoteLead', 'quoteSize'], ['sourcesLead', 'sourcesSize']] as const

const finite = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value)

/** A stored typesetting from before there was a mark, in today's measures. */
function typesetUpgrade<Stored>(stored: Stored, kind?: Kind): Stored {
  if (!isRow(stored)) return stored
  const old: Row = stored
  const held = (key: string, otherwise: number) => finite(old[key]) ? old[key] : otherwise
  const size = held('bookSize', typesetDefault('bookSize', kind) as number)
  const lead = held('lineHeight', TYPESET.lineHeight.def as number)
  const footFactor = held('footSize', 0.85)
  const footLead = held('footLead', 1.15)
  const points = (key: TypesetKey, value: number) => {
    if (OF_SIZE.includes(key)) return value * size
    if (OF_LINE.includes(key)) return value * size * lead
    return key === 'footBelow' ? value * footFactor * footLead * size : null
  }
  return Object.fromEntries(Object.entries(old).map(([key, value]) => {
    const now = isTypesetKey(key) && finite(value) ? points(key, value) : null
    return [key, now === null ? value : tenth(TYPESET[key as TypesetKey].unit === 'mm' ? now * MM_PER_PT : now)]
  })) as Stored
}

/** A stored typesetting of mark 2 with its leadings as multiples of the size each belongs to. */
function typesetFromTwo<Stored>(stored: Stored, kind?: Kind): Stored {
  if (!isRow(stored)) return stored
  const old: Row = stored
  const now: Row = { ...old }
  for (const [lead, sizeKey] of LEAD_OF) {
    const points = old[lead]
    if (!finite(points)) continue
    const size = finite(old[sizeKey]) ? old[sizeKey] : typesetDefault(sizeKey, kind) as number
    if (size > 0) now[lead] = Math.round(points / size * 100) / 100
    else delete now[lead]
  }
  return now as Stored
}

/**
 * A stored typesetting in today's meaning; `mark` is the version that stands beside it. The mark alone decides,
 * never the numbers, and what a later program stored is left as it lies.
 */
export function typesetForBuild<Stored>(stored: Stored, mark: unknown, kind?: Kind): Stored {
  if (typeof mark === 'number' && mark >= TYPESET_VERSION) return stored
  return mark === 2 ? typesetFromTwo(stored, kind) : typesetUpgrade(stored, kind)
}
