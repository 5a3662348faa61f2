import type { BookAsked } from '../../../common/dialogs'
import type { VolumeKind } from '../../../common/records'
import {
  breakName, isTypesetKey, ownRows, typesetDefault, typesetFace, typesetNow, TYPESET, type Base, type SheetView, type TypesetValue, type TypesetValues, type TypesetVolume,
} from '../../../common/typeset'
import { clamp } from '../../../common/number'
import { CHAPTER_HEADS, COUNT_STYLES, kindDefault, pageMm, type Millimetres, type TYPING_KEYS } from '../../../common/volume'
import { ROWS_MAX, ROWS_MIN } from '../../../common/zoom'
import { dialog } from '../frame'
import { inheritedOf, kindAsked, valuesOf, type Values } from './values'

// The one volume this dialog makes or edits. Both of its views read and change `values`; nothing is written before the
// confirming button.

export let question: BookAsked
/** The kind of the volume, in whose words the dialog speaks. */
export let of: VolumeKind = 'book'
/** Whether the volume stands already. */
export let editing = false
export let values: Values
export let inherited: ReturnType<typeof inheritedOf>

/** What the views hold beside the values; it goes with the window. */
export const view = {
  /** The wide view stands, with every row of the typesetting. */
  advanced: false,
  /** What the author types an own page size in. The volume knows millimetres only. */
  sizeUnit: 'mm' as 'mm' | 'inch',
  /** The category that is open in the wide view, and what is searched for over all of them. */
  openPart: '',
  findNeedle: '',
  /** The heading whose measures the rows set. */
  headLevel: 'h1' as 'h1' | 'h2' | 'h3',
  /** The page the stage shows, what is written onto it for a row, and the stretch it marks. */
  sheetView: 'opening' as SheetView,
  subject: null as Subject | null,
  /** Two facing pages stand inside the chapter, not at its beginning. */
  within: false,
  showing: null as string | null,
  /** The width of the column of rows, in pixels. */
  rowsWidth: 0,
}

/** What a page does not carry by itself, or not near its top. */
export type Subject = 'foot' | 'cite' | 'table' | 'outline' | 'form' | 'quote' | 'rule' | 'lone' | 'contents'

export function ask(asked: BookAsked): void {
  question = asked
  of = kindAsked(asked)
  editing = Boolean(asked.book)
  values = valuesOf(asked, dialog.settings.lang)
  inherited = inheritedOf(values)
  view.rowsWidth = clamp(dialog.settings.dialogRows, ROWS_MIN, ROWS_MAX)
}

/** The paper the volume is set on, in millimetres. */
export const paperMm = (): Millimetres => pageMm(values)

/** Whether left and right pages mirror each other. */
export const spreadNow = (): boolean => Boolean(values.typeset.spread ?? typesetDefault('spread', of))

/** The rows that keep fields of their own in the volume record. */
type OwnKey = 'pageFormat' | 'paragraphs' | 'pageNumbers' | 'chapterHead' | 'countStyle'

function ownDefault(key: string): string {
  if (key === 'chapterHead') return CHAPTER_HEADS[0]
  if (key === 'countStyle') return COUNT_STYLES[0]
  return kindDefault({ kind: of }, key as 'pageFormat')
}

/** Whether a row is kept among the deviations of the typesetting. */
const inTypeset = (key: string): key is keyof TypesetValues => isTypesetKey(key) && !TYPESET[key].own

/** Every row of the typesetting at the value in force. */
export const typesetHeld = (): TypesetValues => ({ ...typesetNow(values.typeset, of, paperMm()[0]), ...ownRows(values) })

/** What a row stands on untouched; the volume's own size and line are what many defaults are reckoned from. */
export function rowDefault(key: string): TypesetValue {
  if (!inTypeset(key)) return ownDefault(key)
  if (key === 'bookFont') return typesetFace(null, dialog.settings.bookFont)
  const { bookSize, lineHeight } = values.typeset
  return typesetDefault(key, of, paperMm()[0], { bookSize, lineHeight } as Base)!
}
export const rowValue = (key: string): TypesetValue => inTypeset(key) ? values.typeset[key] ?? rowDefault(key) : values[key as OwnKey]
export const rowDeviates = (key: string): boolean => rowValue(key) !== rowDefault(key)

/** Sets a row. Back on its default it leaves the record, and follows from then on what the default is reckoned from. */
export function putRow(key: string, value: TypesetValue): void {
  if (!inTypeset(key)) values[key as OwnKey] = String(value)
  else if (value === rowDefault(key)) delete values.typeset[key]
  else values.typeset[key] = value
}

/** Whether the text of a volume breaks elsewhere once it is set like the other. */
export const breaksMove = (was: TypesetVolume, now: TypesetVolume): boolean =>
  breakName(was, dialog.settings.bookFont) !== breakName(now, dialog.settings.bookFont)

/** Whether an automation runs while typing: the volume's exception, else the author's habit. */
export const typingHabit = (key: (typeof TYPING_KEYS)[number]): boolean => dialog.settings[key] !== false
export const typingNow = (key: (typeof TYPING_KEYS)[number]): boolean => values.typing[key] ?? typingHabit(key)
