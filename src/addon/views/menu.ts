import { isRow, type Row } from '../../common/row'
import { placeTip } from '../../common/tips'
import { pick } from '../../common/words'
import { button, glyph, make, room } from './elements'

// The one menu that stands in a page. The add-on names its rows.

let standing: { box: HTMLElement; from: HTMLElement } | null = null

/** Opens a menu with its corner at a point and gives it the keyboard; `from` gets that back. */
export function openMenu(rows: unknown, [x, y]: readonly [number, number], from: HTMLElement, lang: string): void {
  closeMenu()
  if (!Array.isArray(rows) || !rows.length) return
  const box = make('div', 'vmenu', rows.map(row => menuRow(isRow(row) ? row : {}, lang)))
  box.setAttribute('role', 'menu')
  box.addEventListener('keydown', event => onKey(event, box))
  document.body.append(box)
  const { width, height } = box.getBoundingClientRect()
  const { left, top } = placeTip({ left: x, width, top: y, bottom: y }, { width, height }, room(), 0)
  box.style.left = `${Math.round(left)}px`
  box.style.top = `${Math.round(top)}px`
  standing = { box, from }
  box.querySelector('button')?.focus({ preventScroll: true })
  // What was scrolled just before the menu opened is told in the next frame.
  requestAnimationFrame(() => { if (standing?.box === box) window.addEventListener('scroll', closeOutside, true) })
}

function menuRow({ part, label, icon, key, on }: Row, lang: string): HTMLElement {
  if (part === true) {
    const parting = make('div', 'vmenupart')
    parting.setAttribute('role', 'separator')
    return parting
  }
  const row = button('vmenurow',
    typeof icon === 'string' && glyph(icon),
    make('span', 'vmenulabel', pick(label, lang)),
    typeof key === 'string' && key && make('span', 'vmenukey', key))
  row.setAttribute('role', 'menuitem')
  row.addEventListener('click', () => {
    closeMenu()
    if (typeof on === 'function') on()
  })
  return row
}

function onKey(event: KeyboardEvent, box: HTMLElement): void {
  const rows = [...box.querySelectorAll('button')]
  const at = rows.indexOf(event.target as HTMLButtonElement)
  const to = { ArrowDown: at + 1, ArrowUp: at - 1, Home: 0, End: -1 }[event.key]
  if (to === undefined && event.key !== 'Escape') return
  event.preventDefault()
  if (to === undefined) closeMenu()
  else rows.at(to % rows.length)?.focus()
}

/** Closes the menu. The keyboard goes back to where the menu was opened, unless the page has lost it. */
function closeMenu(back = true): void {
  if (!standing) return
  const { box, from } = standing
  standing = null
  window.removeEventListener('scroll', closeOutside, true)
  box.remove()
  if (back) from.focus({ preventScroll: true })
}

function closeOutside({ target }: Event): void {
  if (!(target instanceof Node && standing?.box.contains(target))) closeMenu()
}
window.addEventListener('pointerdown', closeOutside, true)
window.addEventListener('resize', () => closeMenu())
window.addEventListener('blur', ({ target }) => { if (target === window) closeMenu(false) })
