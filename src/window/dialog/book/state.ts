import type { VolumeKind } from '../../../common/records'
import { breakName, isTypesetKey, typesetDefault, TYPESET, type TypesetValue, type TypesetValues, type TypesetVolume } from '../../../common/typeset'
import { CHAPTER_HEADS, COUNT_STYLES, kindDefault, pageMm, type Millimetres } from '../../../common/volume'
import { dialog } from '../frame'
import { inheritedOf, kindAsked, valuesOf, type Question, type Values } from './values'

// The one volume this dialog makes or edits. Both of its views read and change `values`; nothing is written before the
// confirming button.

export let question: Question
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
}

export function ask(asked: Question): void {
  question = asked
  of = kindAsked(asked)
  editing = Boolean(asked.book)
  values = valuesOf(asked)
  inherited = inheritedOf(values)
}

/** The paper the volume is set on, in millimetres. */
export const paperMm = (): Millimetres => pageMm(values)

/** Whether left and right pages mirror each other. */
export const spreadNow = (): boolean => Boolean(values.typeset.spread ?? typesetDefault('spread', of))

/** The rows that keep fields of their own in the volume record. */
type OwnKey = 'pageFormat' | 'paragraphs' | 'pageNumbers' | 'chapterHead' | 'countStyle'

export function ownDefault(key: string): string {
  if (key === 'chapterHead') return CHAPTER_HEADS[0]
  if (key === 'countStyle') return COUNT_STYLES[0]
  return kindDefault({ kind: of }, key as 'pageFormat')
}

/** Whether a row is kept among the deviations of the typesetting. */
export const inTypeset = (key: string): key is keyof TypesetValues => isTypesetKey(key) && !TYPESET[key].own

export const frontDefault = (key: string): TypesetValue => inTypeset(key) ? typesetDefault(key, of, paperMm()[0])! : ownDefault(key)
export const frontValue = (key: string): TypesetValue => inTypeset(key) ? values.typeset[key] ?? frontDefault(key) : values[key as OwnKey]
export const frontDeviates = (key: string): boolean => frontValue(key) !== frontDefault(key)

/** Sets a row. Back on its default it leaves the record, and follows from then on what the default is reckoned from. */
export function putFront(key: string, value: TypesetValue): void {
  if (!inTypeset(key)) values[key as OwnKey] = String(value)
  else if (value === frontDefault(key)) delete values.typeset[key]
  else values.typeset[key] = value
}

/** Whether the text of a volume breaks elsewhere once it is set like the other. */
export const breaksMove = (was: TypesetVolume, now: TypesetVolume): boolean =>
  breakName(was, dialog.settings.bookFont) !== breakName(now, dialog.settings.bookFont)
