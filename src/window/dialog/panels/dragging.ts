import { el, iconSpan } from '../../page'
import { dropLine, icons, rail } from './rail'
import { all, carried, lay, read, row } from './state'

// A panel carried by the pointer: out of the list into the rail, within the rail, and out of it.

/** So far the pointer has to go before a press is more than a click, in pixels. */
const LIFT = 4
/** How far above and below the rail a panel still lands in it. */
const REACH = 10

/** The gap of the rail under the pointer; null beside the rail. */
function gapAt(x: number, y: number): number | null {
  const { left, right, top, bottom } = rail.getBoundingClientRect()
  if (x < left || x > right || y < top - REACH || y > bottom + REACH) return null
  const at = icons().findIndex(icon => {
    const { top, height } = icon.getBoundingClientRect()
    return top + height / 2 > y
  })
  return at < 0 ? row.length : at
}

function showLine(at: number): void {
  const { top, height } = rail.getBoundingClientRect()
  const icon = icons()[at] ?? icons().at(-1)
  const edge = !icon ? 6 : icon.getBoundingClientRect()[icons()[at] ? 'top' : 'bottom'] - top - 1
  // The line rolls with the icons.
  dropLine.style.top = `${rail.scrollTop + Math.max(5, Math.min(edge, height - 7))}px`
  dropLine.hidden = false
}

/** Takes a panel in hand at a press. It stays where it was if the press breaks off. */
export function carry(press: PointerEvent, id: string, from: number | null): void {
  if (press.button !== 0) return
  const watch = new AbortController()
  const { signal } = watch
  let ghost: HTMLElement | null = null
  let to: number | null = null

  function rise(): HTMLElement {
    const risen = el('div', 'panelghost')
    risen.append(iconSpan(all.get(id)!.icon))
    document.body.append(risen)
    document.documentElement.classList.add('carryingpanel')
    if (from !== null) icons()[from].classList.add('taken')
    return risen
  }

  function move({ clientX: x, clientY: y }: PointerEvent): void {
    if (!ghost && Math.abs(x - press.clientX) + Math.abs(y - press.clientY) <= LIFT) return
    ghost ??= rise()
    Object.assign(ghost.style, { left: `${x}px`, top: `${y}px` })
    to = gapAt(x, y)
    ghost.classList.toggle('lost', to === null)
    if (to === null) dropLine.hidden = true
    else showLine(to)
  }

  function end(): void {
    watch.abort()
    ghost?.remove()
    dropLine.hidden = true
    document.documentElement.classList.remove('carryingpanel')
    if (from !== null) icons()[from]?.classList.remove('taken')
  }

  addEventListener('pointermove', move, { signal })
  addEventListener('pointerup', () => {
    end()
    if (ghost) lay(carried(row, id, from, to))
  }, { signal })
  for (const type of ['pointercancel', 'blur']) addEventListener(type, end, { signal })
}

rail.addEventListener('pointerdown', event => {
  const at = icons().indexOf((event.target as Element).closest<HTMLElement>('.railicon')!)
  if (at < 0) return
  // This draws the rail anew, so the icon is taken in hand after it.
  read(row[at])
  carry(event, row[at], at)
})
