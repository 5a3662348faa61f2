import { clamp } from '../../../common/number'
import { el, iconSpan, t } from '../../page'
import { windowRoom } from '../frame'
import { all, lay, nameOf, onChange, reading, row } from './state'

// The side column in small. Its rail is the one part of the picture that is worked on.

export const rail = el('div', 'panelrail')
/** Where a panel that is carried would land. */
export const dropLine = el('div', 'panelmark')
dropLine.hidden = true
const surface = el('div', 'panelsurface')

export const icons = (): HTMLElement[] => [...rail.querySelectorAll<HTMLElement>('.railicon')]

function paint(): void {
  const held = icons().indexOf(document.activeElement as HTMLElement)
  rail.replaceChildren(...row.map((id, at) => {
    const icon = el('button', 'iconbtn railicon')
    icon.type = 'button'
    icon.tabIndex = at ? -1 : 0
    icon.setAttribute('aria-label', nameOf(id))
    icon.setAttribute('aria-pressed', String(id === reading))
    icon.append(iconSpan(all.get(id)!.icon))
    return icon
  }), dropLine)
  if (held >= 0) focusIcon(held)
  const preview = reading && all.get(reading)?.preview
  surface.style.backgroundImage = preview ? `url("/assets/panels/${preview}")` : ''
}

/** The icon at a place, or the last; on an empty rail the button that fills it again. */
function focusIcon(at: number): void {
  const to = icons()[Math.min(at, row.length - 1)] ?? document.querySelector<HTMLElement>('.panelreset')
  to?.focus({ preventScroll: true })
}

rail.addEventListener('keydown', event => {
  const at = icons().indexOf(event.target as HTMLElement)
  const by = { ArrowUp: -1, ArrowDown: 1 }[event.key] ?? 0
  if (at < 0 || event.ctrlKey || event.shiftKey) return
  if (event.key === 'Delete' && !event.altKey) lay(row.toSpliced(at, 1))
  else if (!by || !row[at + by]) return
  else if (event.altKey) lay(row.toSpliced(at, 1).toSpliced(at + by, 0, row[at]))
  event.preventDefault()
  focusIcon(at + by)
})

/** Room for the picture, which sets the dialog's height, and for all that stands around it, in pixels. */
const ROOM = { least: 260, most: 450, around: 182 }

export function layRail(): HTMLElement {
  rail.setAttribute('role', 'toolbar')
  rail.setAttribute('aria-orientation', 'vertical')
  rail.setAttribute('aria-label', t('dialog.panels.rail'))
  const card = el('div', 'panelpicture')
  card.style.height = `${clamp(windowRoom() - ROOM.around, ROOM.least, ROOM.most)}px`
  card.append(surface, rail)
  onChange(paint)
  return card
}
