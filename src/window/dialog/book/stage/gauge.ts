import type { TypesetValues } from '../../../../common/typeset'
import { el, number, t } from '../../../page'
import { paperMm, view } from '../state'

// The stretch of the paper that a row measures, laid over the page while the row is pointed at or has the focus.

const PX_PER_MM = 96 / 25.4
const FOLD = 3

const millimetres = (value: number) => `${number(value, { maximumFractionDigits: 1 })} ${t('unit.mm')}`

/** The bands over a page drawn at a scale; `pair` lays them over two facing ones. Only the one at hand is seen. */
export function gaugeLayer(now: TypesetValues, scale: number, pair: boolean): HTMLElement {
  const [wide, high] = paperMm()
  const mm = (value: number) => value * PX_PER_MM * scale
  const page = mm(wide)
  const fold = pair ? FOLD * scale : 0
  const { marginTop, marginBottom, marginOuter, headRoom } = now
  const inner = now.marginInner + now.gutter
  const layer = el('div', 'gauges')
  layer.dataset.show = view.showing ?? ''

  const band = (name: string, label: string, place: Partial<Record<'left' | 'right' | 'top' | 'bottom' | 'width' | 'height', number>>) => {
    const made = layer.appendChild(el('div', 'gauge'))
    made.dataset.gauge = name
    for (const [side, value] of Object.entries(place)) made.style.setProperty(side, `${value}px`)
    if (label) made.append(el('span', 'gaugesaid', label))
  }
  band('top', millimetres(marginTop), { left: 0, right: 0, top: 0, height: mm(marginTop) })
  band('bottom', millimetres(marginBottom), { left: 0, right: 0, bottom: 0, height: mm(marginBottom) })
  band('inner', millimetres(inner), { top: 0, bottom: 0, left: pair ? page - mm(inner) : 0, width: pair ? 2 * mm(inner) + fold : mm(inner) })
  if (pair) band('outer', millimetres(marginOuter), { top: 0, bottom: 0, left: 0, width: mm(marginOuter) })
  band('outer', pair ? '' : millimetres(marginOuter), { top: 0, bottom: 0, right: 0, width: mm(marginOuter) })
  band('headroom', `${number(headRoom)} ${t('unit.percent')}`, {
    top: mm(marginTop), left: (pair ? page + fold : 0) + mm(inner), right: mm(marginOuter), height: mm(headRoom / 100 * (high - marginTop - marginBottom)),
  })
  return layer
}

/** Marks another stretch on the page that stands. */
export function showGauge(stage: HTMLElement, name: string | null): void {
  view.showing = name
  const layer = stage.querySelector<HTMLElement>('.gauges')
  if (layer) layer.dataset.show = name ?? ''
}
