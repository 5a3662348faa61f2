import { el } from '../../page'
import './dropmark.css'

const bar = el('div', 'dropmark')

/** Shows where what hangs at the pointer would come to lie, in pixels of the window; nothing hides the mark. */
export function markDrop(box?: { left: number; top: number; width: number; height: number } | null): void {
  if (!box) return bar.remove()
  for (const side of ['left', 'top', 'width', 'height'] as const) bar.style[side] = `${box[side]}px`
  if (!bar.isConnected) document.body.append(bar)
}
