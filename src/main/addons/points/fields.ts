import { isRow } from '../../../common/row'
import * as settings from '../../settings'
import { isLabel } from '../host'
import { pick } from '../packages'

/** The most a field at the caret takes, in UTF-16 units, and the most lines it shows. */
const MOST = 2000
const MOST_LINES = 8

export interface CaretField { value: string; lines: number; label: string | null; most: number }

/** Judges the field that a script beside the text opens at the caret, and answers it as the window draws it. */
export function askField(spec: unknown): CaretField {
  const wrong = (why: string) => new TypeError(`ask(): ${why}`)
  if (!isRow(spec)) throw new TypeError('ask() wants a field: { value?, lines?, label?, preview? }')
  const { value = '', lines = 1, label, preview, ...more } = spec
  const [stray] = Object.keys(more)
  if (stray !== undefined) throw wrong(`a field "${stray}" that is not value, lines, label or preview`)
  if (typeof value !== 'string' || value.length > MOST) throw wrong(`value has to be a string of at most ${MOST} characters`)
  if (!Number.isInteger(lines) || lines as number < 1 || lines as number > MOST_LINES) throw wrong(`lines has to be a whole number from 1 to ${MOST_LINES}`)
  if (label !== undefined && !isLabel(label)) throw wrong('label has to be 1 to 40 harmless characters on one line, in one language or as { de: …, en: … }')
  if (preview !== undefined && preview !== true) throw wrong('preview has to be a function (value, box) that draws into box')
  return { value, lines: lines as number, label: label === undefined ? null : pick(label, settings.all().lang), most: MOST }
}
