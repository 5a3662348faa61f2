import { tenth } from '../number'
import { isRow } from '../row'
import { isTypesetKey, MM_PER_PT, rowKnown, rowOk, TYPESET, TYPESET_KEYS } from './canon'
import type { Kind, TypesetKey, TypesetRow, TypesetValue, TypesetValues, Unit } from './canon'

/** The type size in points and the leading that the reckoned defaults follow. */
export interface Base { bookSize?: number; lineHeight?: number }

const fixed = (row: TypesetRow, kind: Kind) => kind === 'binder' && row.binder !== undefined ? row.binder : row.def

/**
 * The default of a row, or undefined for what is no row and for the volume's own fields. `wide` is the sheet's
 * width in millimetres; only the margins and the distances reckoned from them need it, and throw without it.
 */
export function typesetDefault(key: string, kind?: Kind, wide?: number | null, base?: Base | null): TypesetValue | undefined {
  if (!isTypesetKey(key)) return undefined
  const row = TYPESET[key]
  if (row.ofSize !== undefined || row.ofLine !== undefined) {
    const size = base?.bookSize ?? fixed(TYPESET.bookSize, kind) as number
    const lead = base?.lineHeight ?? fixed(TYPESET.lineHeight, kind) as number
    const points = row.ofLine !== undefined
      ? size * lead * row.ofLine
      : size * (kind === 'binder' && row.binderOfSize !== undefined ? row.binderOfSize : row.ofSize!)
    return tenth(row.unit === 'mm' ? points * MM_PER_PT : points)
  }
  if (row.share === undefined) return fixed(row, kind)
  if (typeof wide !== 'number' || !Number.isFinite(wide) || wide <= 0) throw new TypeError(`typesetDefault(${key}) needs the sheet's width in mm`)
  return tenth(wide * row.share)
}

/** The value in force of every row the kind knows, the volume's own fields excepted. `stored` may have any shape. */
export function typesetNow(stored: unknown, kind: Kind, wide: number): TypesetValues {
  const own = isRow(stored) ? stored : null
  const inForce = (key: 'bookSize' | 'lineHeight') => {
    const value = own?.[key]
    return (rowOk(TYPESET[key], value) ? value : fixed(TYPESET[key], kind)) as number
  }
  const base = { bookSize: inForce('bookSize'), lineHeight: inForce('lineHeight') }
  const now: Partial<Record<TypesetKey, TypesetValue>> = {}
  for (const key of TYPESET_KEYS) {
    const row = TYPESET[key]
    if (row.own || !rowKnown(row, kind)) continue
    const def = typesetDefault(key, kind, wide, base)
    const value = own?.[key]
    now[key] = rowOk(row, value) ? value : def
  }
  return now as TypesetValues
}

/** The typeface a volume's text stands in: its own, else the program's, else the one every volume starts with. */
export function typesetFace(stored: unknown, program?: unknown): string {
  const fits = (face: unknown): face is string => rowOk(TYPESET.bookFont, face)
  const own = isRow(stored) && stored.bookFont
  return fits(own) ? own : fits(program) ? program : TYPESET.bookFont.def as string
}

/** The style property of a row: `marginTop` is `--margin-top`. */
const cssName = (key: string) => `--${key.replace(/[A-Z]/g, capital => `-${capital.toLowerCase()}`)}`

const CSS_UNIT: Record<Unit, (value: number) => string> = {
  mm: value => `${value}mm`,
  pt: value => `${value}pt`,
  percent: value => `${value}%`,
  permille: value => `${value / 1000}em`,
  line: String,
  factor: String,
}

/** Lists the classes the last call put on, so that the next one takes off these and no other. */
const CLASS_MARK = 'data-typeset'

/** What of a page element the typesetting is written onto. */
export interface Styled {
  style: { setProperty(name: string, value: string): void; removeProperty(name: string): unknown }
  classList: { add(...names: string[]): void; remove(...names: string[]): void }
  getAttribute(name: string): string | null
  setAttribute(name: string, value: string): void
}

export interface IntoOptions {
  /** The rows kept in fields of the volume record. */
  own?: Partial<Pick<TypesetValues, 'chapterHead' | 'countStyle' | 'pageNumbers' | 'paragraphs'>>
  /** The font family of a typeface, null for one not at hand. Without it the id is the family. */
  face?: (id: string) => string | null
}

/**
 * Writes a volume's typesetting onto an element: a style property a row, and a class `<key>-<value>` for every row
 * that is no number. A typeface nobody chose leaves its property off, so that the style sheet's own stands.
 * Answers the typesetting in force, the volume's own fields included.
 */
export function typesetInto(element: Styled, stored: unknown, kind: Kind, wide: number, options: IntoOptions = {}): TypesetValues {
  const now = { ...typesetNow(stored, kind, wide), ...options.own }
  const before = (element.getAttribute(CLASS_MARK) ?? '').split(' ').filter(Boolean)
  const classes: string[] = []
  for (const [key, value] of Object.entries(now)) {
    if (value === undefined || value === null || !isTypesetKey(key)) continue
    const row = TYPESET[key]
    const name = cssName(key)
    if (row.kind === 'num') {
      element.style.setProperty(name, CSS_UNIT[row.unit!](value as number))
    } else if (row.faces) {
      const chosen = isRow(stored) && stored[key]
      const id = rowOk(row, chosen) ? chosen as string : null
      const family = id === null ? null : options.face ? options.face(id) : id
      if (family) element.style.setProperty(name, family)
      else element.style.removeProperty(name)
    } else {
      element.style.setProperty(name, String(value))
      classes.push(`${key}-${value}`)
    }
  }
  // A class that goes and comes again has all that stands in the element styled anew.
  const [gone, come] = [before.filter(name => !classes.includes(name)), classes.filter(name => !before.includes(name))]
  if (gone.length) element.classList.remove(...gone)
  if (come.length) element.classList.add(...come)
  if (gone.length || come.length) element.setAttribute(CLASS_MARK, classes.join(' '))
  return now
}
