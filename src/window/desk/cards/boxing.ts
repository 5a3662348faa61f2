import { clamp } from '../../../common/number'
import { number, say, t } from '../../page'
import { desk } from '../state'
import { onDesk } from '../views'
import { putDown } from './field'
import { cardAt, cardOf, chooseNotes, chosen, drawnNow } from './layer'
import { layLight } from './light'
import { boxIn } from './painting'
import { boxOf, layerCorner, picture } from './places'

// Choosing several cards by a box drawn from the bare desk. It takes what it touches.

/** The box being drawn: where it began, in the window, and what was chosen before it, which stays with Shift. */
let mark: { x: number; y: number; pointer: number; drawn: boolean; base: ReadonlySet<string> } | null = null

/** Whether a press may begin a box: on the bare desk, and not on its scroll bars. */
function boxBegins({ button, target, clientX, clientY }: PointerEvent): boolean {
  const { desk: surface } = desk.half
  if (button !== 0 || !desk.view.openDoc || !(target instanceof Element) || !surface.contains(target) || target.closest('.stack, .note')) return false
  const { left, top } = layerCorner()
  const seen = picture()
  const [x, y] = [clientX - left - seen.left, clientY - top - seen.top]
  return x >= 0 && y >= 0 && x < seen.width && y < seen.height
}

/** Reads out how many notes are chosen, once there are several. */
export function sayChosen(): void {
  if (chosen.size > 1) say(t('note.chosen', { count: number(chosen.size) }))
}

// Before any other listener of the press: whoever presses elsewhere has turned away from the cards.
window.addEventListener('pointerdown', event => {
  if (cardAt(event.target)) return
  if (chosen.size && !(event.shiftKey && boxBegins(event))) chooseNotes([])
  const focused = document.activeElement
  if (!desk.half?.noteLayer.contains(focused)) return
  putDown()
  ;(document.activeElement as HTMLElement).blur()
  layLight()
}, true)

onDesk('pointerdown', event => {
  if (!boxBegins(event)) return
  try {
    desk.half.desk.setPointerCapture(event.pointerId)
  } catch {
    return
  }
  mark = { x: event.clientX, y: event.clientY, pointer: event.pointerId, drawn: false, base: event.shiftKey ? chosen : new Set() }
})

onDesk('pointermove', ({ clientX, clientY }) => {
  if (!mark) return
  mark.drawn = true
  const layer = layerCorner()
  const seen = picture()
  const across = (x: number) => clamp(x - layer.left, seen.left, seen.left + seen.width)
  const down = (y: number) => clamp(y - layer.top, seen.top, seen.top + seen.height)
  const [left, right] = [across(mark.x), across(clientX)].sort((a, b) => a - b)
  const [top, bottom] = [down(mark.y), down(clientY)].sort((a, b) => a - b)
  const touched = [...drawnNow()?.cards ?? []].filter(([id, card]) => {
    const box = boxOf(card)
    return mark!.base.has(id) || (box.left + box.width > left && box.left < right && box.top + box.height > top && box.top < bottom)
  })
  chooseNotes(touched.map(([id]) => id))
  const box = boxIn(desk.half.noteLayer)
  const px = (length: number) => `${Math.round(length)}px`
  Object.assign(box.style, { left: px(left), top: px(top), width: px(right - left), height: px(bottom - top) })
  box.hidden = false
})

function endBox(): void {
  if (!mark) return
  const { drawn, pointer } = mark
  mark = null
  const { desk: surface, noteLayer } = desk.half
  if (surface.hasPointerCapture(pointer)) surface.releasePointerCapture(pointer)
  boxIn(noteLayer).hidden = true
  if (!drawn || !chosen.size) return
  // So that Delete reaches the choice.
  const [first] = chosen
  cardOf(first)?.focus({ preventScroll: true })
  sayChosen()
}
for (const type of ['pointerup', 'pointercancel'] as const) window.addEventListener(type, endBox)
