import { isRow, type Row } from '../../common/row'
import { isGiven, make, type Part } from './elements'
import { badge, count, cover, gap, gauge, icon, line, name, note, stack } from './parts'

// A row, a card or a tile: a surface that can be picked, whatever stands on it.

export const HULLS = ['row', 'card', 'tile'] as const
export type HullKind = (typeof HULLS)[number]

/**
 * Builds a hull of a kind. With one argument its fields say what stands on it and in which order; with two the second is
 * what stands on it.
 */
export const hull = (kind: HullKind) => (given?: unknown, parts?: Part): HTMLElement => {
  const fields = isRow(given) ? given : {}
  const made = make('div', `v${kind}`, parts === undefined ? arranged(kind, fields) : parts)
  behave(made, fields)
  return made
}

function arranged(kind: HullKind, fields: Row): Part {
  const shown = (field: string, build: (value: unknown) => HTMLElement) => isGiven(fields[field]) ? build(fields[field]) : null
  const lead = shown('cover', source => cover(source, kind !== 'tile')) ?? shown('icon', symbol => icon(symbol, kind !== 'card'))
  const words = stack(shown('name', name), shown('note', note), shown('gauge', value => gauge(value, fields.gaugeOf)))
  const [band, total] = [shown('badge', badge), shown('count', count)]
  if (kind === 'tile') return [lead, words, (band ?? total) && line(band, gap(), total)]
  const all = [lead, words, gap(), band, total]
  return kind === 'card' ? line(all) : all
}

/** Makes an element one that can be picked: by a press anywhere on it, and by Enter or Space. */
export function behave(item: HTMLElement, { id, current, onPick }: Row): void {
  if (isGiven(id)) item.dataset.vid = String(id)
  if (current === true) item.setAttribute('aria-current', 'true')
  // A share has to be one of something, also for who cannot see what it stands beside.
  const called = item.querySelector('.vname')?.textContent
  for (const bar of called ? item.querySelectorAll('.vgauge:not([aria-label])') : []) bar.setAttribute('aria-label', called!)
  if (typeof onPick !== 'function') return
  item.setAttribute('role', 'button')
  item.tabIndex = 0
  // A press beside a name being typed ends the typing and picks nothing.
  let naming = false
  item.addEventListener('pointerdown', () => { naming = item.querySelector('.vrename') !== null })
  item.addEventListener('click', event => { if (!naming && !isInner(event, item, FIELDS)) onPick(id) })
  item.addEventListener('keydown', event => {
    if ((event.key !== 'Enter' && event.key !== ' ') || isChord(event) || isInner(event, item)) return
    event.preventDefault()
    onPick(id)
  })
}

/** What a press works in. One on a button does what the button does, and picks its item as well. */
const FIELDS = 'input, textarea, select, label'
/** What answers keys by itself. */
const OPERABLE = `${FIELDS}, button, a[href], summary, [role=button]`
/** Whether an event belongs to something operable on an item, and not to the item. */
export function isInner(event: Event, item: Element, operable = OPERABLE): boolean {
  const path = event.composedPath()
  return path.slice(0, path.indexOf(item)).some(part => part instanceof HTMLElement && (part.isContentEditable || part.matches(operable)))
}

/** Whether a key is a shortcut's, and so nobody's on an item. */
export const isChord = ({ ctrlKey, altKey, metaKey }: KeyboardEvent): boolean => ctrlKey || altKey || metaKey
