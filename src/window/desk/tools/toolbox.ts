import { el, followOver, t } from '../../page'
import { FLOAT_MARGIN, FLOAT_TOP, floatingStands, placeFloating } from '../../page/floating'
import { annex, workspace } from '../frame'
import { onDesk, onStack } from '../views'
import { dropHold, inSizeField } from '../writing'
import { wireTools } from './gestures'
import { pickerStands } from './picker'
import { heldPassage } from './range'
import { addCarrier, layTools, paintTools } from './row'

// The tools a second time, at the place where the author holds a passage. The toolbox hangs on the selection and not on the
// pointer: it stands exactly as long as a passage is held, by whichever way it was.

const box = el('div', 'toolbox')
box.setAttribute('role', 'toolbar')
box.dataset.tLabel = 'tool.box'
box.hidden = true
workspace.append(box)
followOver(box)
wireTools(box)
addCarrier(box)

/** A pointer is still drawing a selection, and a box would cover the sentence under it. */
let drawing = false

/** Whether the box stands over the sheets. */
export const toolboxStands = (): boolean => !box.hidden

const passageHeld = () => !inSizeField() && heldPassage() !== null

/** Shows the box over a passage that has come to be held, and hides it when there is none. */
export function layToolbox(): void {
  // What the box itself opened has taken the selection along; the passage is held all the same.
  if (pickerStands() || floatingStands() || box.contains(document.activeElement)) return
  if (drawing || annex.contains(document.activeElement) || !passageHeld()) return hide()
  // Laid once it stays, and does not hop along while the selection grows.
  if (box.hidden) bring()
}

/** Has the hidden box come up with the tools of now: nothing paints it while it is away. */
function bring(): void {
  refit()
  place()
  if (!box.hidden) paintTools()
}

function hide(): void {
  if (box.hidden) return
  box.hidden = true
  if (!inSizeField()) dropHold()
}

/** Brings the tools in step with the set and answers whether they changed. None is in the tab order: each has a key or stands in the toolbar too. */
function refit(): boolean {
  const changed = layTools(box, 'box')
  if (!changed) return false
  for (const control of box.querySelectorAll<HTMLElement>('button, input')) control.tabIndex = -1
  const note = box.querySelector<HTMLElement>('[data-tool=newNote]')
  // Here it opens no list and takes the passage along.
  if (note) {
    for (const name of ['aria-haspopup', 'aria-expanded']) note.removeAttribute(name)
    note.dataset.tLabel = 'menu.noteHere'
    note.setAttribute('aria-label', t('menu.noteHere'))
  }
  return true
}

/** A box whose tools were changed under it goes; the next passage brings the new one. */
export function paintToolbox(): void {
  if (!box.hidden && refit()) hide()
}

/** Hangs the box above the passage, or under it where there is no room; a passage rolled out of the window has none. */
function place(): void {
  const selection = getSelection()
  if (!selection?.rangeCount) return
  const { left, top, bottom, width: wide } = selection.getRangeAt(0).getBoundingClientRect()
  box.hidden = bottom < 0 || top > innerHeight
  if (box.hidden) return
  const { width, height } = box.getBoundingClientRect()
  const above = top - height - FLOAT_MARGIN
  const spot = placeFloating({
    x: Math.min(left + (wide - width) / 2, innerWidth - FLOAT_MARGIN - width), y: above >= FLOAT_TOP ? above : bottom + FLOAT_MARGIN,
    width, height, viewport: { width: innerWidth, height: innerHeight },
  })
  Object.assign(box.style, { left: `${Math.round(spot.left)}px`, top: `${Math.round(spot.top)}px` })
}

onStack('pointerdown', () => { drawing = true })
for (const type of ['pointerup', 'pointercancel']) {
  window.addEventListener(type, () => {
    const drawn = drawing
    drawing = false
    layToolbox()
    // The third of three quick presses takes the whole paragraph, and the box came up over the word of the second.
    if (drawn && !box.hidden) place()
  })
}
onDesk('scroll', () => {
  if (drawing || annex.contains(document.activeElement) || box.dataset.laid === undefined || !passageHeld()) return
  if (box.hidden) bring()
  else place()
})
