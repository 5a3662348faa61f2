import { MM_PER_PT, TYPESET, type TypesetKey, type TypesetValues } from '../../../../common/typeset'
import { el, number, t } from '../../../page'
import { infoSign } from '../rows'
import { of, paperMm, rowDeviates, rowValue, typesetHeld } from '../state'

// What a figure comes to on paper.

/** A leading is a multiple of the size of the text it belongs to. */
const SIZE_OF: Partial<Record<TypesetKey, keyof TypesetValues>> = { footLead: 'footSize', quoteLead: 'quoteSize', sourcesLead: 'sourcesSize' }

const tenths = (value: number, unit: string) => `${number(value, { maximumFractionDigits: 1 })} ${t(`unit.${unit}`)}`

/** The words beside a number, '' for none. */
export function numHint(key: TypesetKey): string {
  const { share, ofSize, ofLine, unit } = TYPESET[key]
  if (!rowDeviates(key)) {
    if (share !== undefined) return `${number(share * 100, { maximumFractionDigits: 2 })} ${t('unit.percent')}`
    if (ofSize !== undefined || ofLine !== undefined) return t('set.fromText')
  }
  const now = typesetHeld()
  const value = rowValue(key) as number
  if (unit === 'line') return tenths(value * now.bookSize * now.lineHeight * MM_PER_PT, 'mm')
  const size = SIZE_OF[key]
  if (size) return tenths((now[size] as number) * value * MM_PER_PT, 'mm')
  if (unit === 'factor') return tenths(now.bookSize * value, 'pt')
  if (key === 'gutter') return t('set.gutter.why')
  // A number alone stands right at the top; prefaces and lists keep their headings.
  return key === 'headRoom' && of === 'book' && (now.chapterHead === 'count' || now.chapterHead === 'none') ? t('set.headRoom.why') : ''
}

/** How wide a letter of running text is on average, as a share of the type size. */
const LETTER = 0.622

/** What the margins leave for the text, and whether its lines read easily. */
export function readout(): HTMLElement {
  const [wide, high] = paperMm()
  const now = typesetHeld()
  const width = wide - now.marginInner - now.marginOuter - now.gutter
  const height = high - now.marginTop - now.marginBottom
  const size = now.bookSize * MM_PER_PT
  const lines = Math.floor(height / (size * now.lineHeight))
  const count = Math.round(width / (size * LETTER))
  const said = (value: number) => number(value, { maximumFractionDigits: 1 })
  const band = count > 75 ? 'over' : count < 45 ? 'under' : 'in'

  const line = el('div', 'readout')
  const perLine = el('span', band === 'in' ? '' : 'outofband', t('set.perLine', { count: number(count) }) + t(`set.perLine.${band}`))
  line.append(el('span', '', t('set.block', { width: said(width), height: said(height), lines: number(lines) })), perLine)
  const hint = t('set.perLine.hint')
  perLine.append(infoSign(hint), el('span', 'unseen', hint))
  return line
}
