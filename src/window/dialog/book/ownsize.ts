/*
 * Turns the stored page size into two number fields and a unit switch. Both fields share one local
 * pair in millimetres; the unit only divides what is shown and multiplies what is typed. Each
 * accepted number stores the whole pair and asks for a redraw.
 */
import { tenth } from '../../../common/number'
import { FORMAT_MM, ownSize, SIZE_MM, type Millimetres } from '../../../common/volume'
import { el, t } from '../../page'
import { segment } from '../form'
import { keyed } from './choices'
import { changed } from './draw'
import { MM_INCH } from './format'
import { advNumber } from './rows'
import { values, view } from './state'

// The two sides of an own page size, in millimetres or inches. The volume holds millimetres to a tenth, whatever is typed.

const UNITS = {
  mm: { factor: 1, step: 1, digits: 2 },
  inch: { factor: MM_INCH, step: 0.05, digits: 3 },
} as const

export function ownSizeRow(): HTMLElement {
  // The fallback is spread into a new array, because the fields write into it and the shared
  // format table must keep its numbers.
  const size: Millimetres = ownSize(values.pageSize) ?? [...FORMAT_MM.large]
  const unit = view.sizeUnit
  const { factor, step, digits } = UNITS[unit]
  const row = el('div', 'sizerow')
  const bounds = { min: SIZE_MM.min / factor, max: SIZE_MM.max / factor, step, unit }

  const side = (at: 0 | 1, key: string) => {
    const { box, input } = advNumber(key, bounds, size[at] / factor, true, value => {
      // 8.27 typed in inches gives 210.058 and is kept as 210 mm.
      size[at] = tenth(value * factor)
      values.pageSize = [...size]
      changed()
    }, digits)
    input.setAttribute('aria-label', t(`dialog.book.${key}`))
    return box
  }
  const times = el('span', '', '×')
  times.setAttribute('aria-hidden', 'true')
  const units = Object.keys(UNITS) as (keyof typeof UNITS)[]
  // The unit belongs to the view, not to the values, so switching it redraws without adding an
  // undo step.
  const choice = segment(units.map(each => ({ label: t(`unit.${each}`), on: each === unit, pick() { view.sizeUnit = each; changed() } })))
  row.append(side(0, 'ownWidth'), times, side(1, 'ownHeight'), keyed(choice, 'sizeUnit', units))
  return row
}
