import { IMAGE_LEAST, ratioOf, widthOf, type Block, type Place } from '../../../common/editor'
import { clamp } from '../../../common/number'
import { pageMm } from '../../../common/volume'
import { el, number, say, t } from '../../page'
import { fillSlots, shapeTo } from '../../pour'
import { state } from '../../working'
import { baseAlign, typesetHeld } from '../sheets'
import { desk } from '../state'
import { onStack } from '../views'
import { applyMarks, cursorPlace, layCaret, remeasure } from '../writing'
import { GRIP_WAYS, gripTo, type GripWay, type Pressed, type Size } from './sizing'
import './picturegrips.css'

// The picked picture in the author's hand. While a grip is dragged the picture is only drawn in its new size: a pour at every
// movement would have the page breaks run about. Let go, the size is written as one step.

/** The movement in pixels of the window from which a press is a drag. */
export const MARK_START = 4
/** How much of the text block's width a press of the sizing keys gives or takes, in percent. */
const KEY_STEP = 5

const pictureIn = (line: Element) => line.querySelector<HTMLImageElement>(':scope > .pict')
const blockAt = (index: number): Block | undefined => desk.view.openDoc?.blocks[index]
const linesOf = (index: number) => desk.view.stack.querySelectorAll<HTMLElement>(`p[data-block="${index}"]`)

/** Lays the grips onto a drawn picture where it is the picked one, and takes them off any other. Grips that stand stay. */
export function imageGrips(line: HTMLElement, block: Block): void {
  const { stack, pickedAt } = desk.view
  const wanted = Boolean(block.image) && pickedAt === Number(line.dataset.block) && stack.contains(line)
  line.classList.toggle('picked', wanted)
  if (!wanted) {
    for (const grip of line.querySelectorAll(':scope > .grip')) grip.remove()
    delete line.dataset.size
    return
  }
  for (const way of GRIP_WAYS) {
    if (line.querySelector(`:scope > .grip-${way}`)) continue
    const grip = el('span', `grip grip-${way}`)
    grip.dataset.grip = way
    grip.contentEditable = 'false'
    grip.setAttribute('aria-hidden', 'true')
    // Behind the picture, which everyone finds as the first thing in its paragraph.
    line.append(grip)
  }
  layGrips(line)
}

/** Tells the grips where the picture lies on its sheet. */
function layGrips(line: HTMLElement): void {
  const picture = pictureIn(line)
  if (!picture) return
  if (!picture.complete) picture.addEventListener('load', () => layGrips(line), { once: true })
  const { offsetLeft, offsetTop, offsetWidth, offsetHeight } = picture
  for (const [name, value] of [['--ix', offsetLeft], ['--iy', offsetTop], ['--iw', offsetWidth], ['--ih', offsetHeight]] as const) line.style.setProperty(name, `${value}px`)
}

/** A picture's width over its height, as its sheet was measured. The sheet may have squeezed the drawn one. */
const imageShape = (block: Block, line: HTMLElement): number => ratioOf(block) ?? (Number(line.style.getPropertyValue('--proportion')) || 1)

/** The text block's width on the printed page, in millimetres. */
function measureMm(): number | null {
  if (!state.book || !typesetHeld) return null
  const { marginInner, gutter, marginOuter } = typesetHeld as unknown as Record<string, number>
  const width = pageMm(state.book)[0] - marginInner - gutter - marginOuter
  return width > 0 ? width : null
}

const inMm = (length: number) => number(Math.round(length * 10) / 10)

/** A size as the author reads it: in percent, and in millimetres of the printed book. */
function gripSaid({ share, shape }: Size): string {
  const percent = `${number(Math.round(share * 100))} ${t('unit.percent')}`
  const measure = measureMm()
  return measure ? `${percent} · ${inMm(share * measure)} × ${inMm(share * measure / shape)} ${t('unit.mm')}` : percent
}

/** Writes a size into the chapter, where it is another. */
function imageStep(index: number, { share, ratio }: Size): void {
  const now = blockAt(index)
  if (!now?.image) return
  const at: Place = [index, 0]
  const width = clamp(Math.round(share * 100), IMAGE_LEAST, 100)
  // The drag drew what it then came back from.
  if (width === (now.width ?? 100) && (!ratio || ratio === now.ratio)) return remeasure(at, at)
  applyMarks(at, at, ({ blocks }) => {
    const block = blocks[index]
    if (width === 100) delete block.width
    else block.width = width
    if (ratio) block.ratio = ratio
  })
}

/** The drag under way; without a size until it has left the place of the press. */
let gripping: Pressed & { index: number; grip: HTMLElement; stack: HTMLElement; size: Size | null } | null = null

const gripOf = (event: Event) => (event.target as Element).closest<HTMLElement>('.grip')

onStack('pointerdown', event => {
  const grip = gripOf(event)
  const line = grip?.closest<HTMLElement>('p[data-block]')
  if (event.button !== 0 || !grip || !line) return
  const index = Number(line.dataset.block)
  const block = blockAt(index)
  const picture = pictureIn(line)
  const wide = picture?.getBoundingClientRect().width
  if (!block?.image || !picture || !wide) return
  const share = widthOf(block) ?? 1
  gripping = {
    index, grip, stack: desk.view.stack, size: null,
    way: grip.dataset.grip as GripWay, x: event.clientX, y: event.clientY,
    share, shape: imageShape(block, line), block: wide / share, factor: (block.align ?? baseAlign()) === 'center' ? 2 : 1,
  }
  grip.setPointerCapture(event.pointerId)
  grip.classList.add('gripping')
  desk.view.stack.dataset.grip = grip.dataset.grip
})
// A press on a grip leaves the caret where it stands.
onStack('mousedown', event => { if (gripOf(event)) event.preventDefault() })

document.addEventListener('pointermove', event => {
  if (!gripping) return
  const { clientX: x, clientY: y } = event
  if (!gripping.size && Math.max(Math.abs(x - gripping.x), Math.abs(y - gripping.y)) < MARK_START) return
  gripping.size = gripTo(gripping, x, y)
  showGrip(gripping.index, gripping.size)
})

function showGrip(index: number, size: Size): void {
  for (const line of linesOf(index)) {
    line.style.setProperty('--image-share', String(size.share))
    if (size.ratio) {
      line.style.setProperty('--proportion', String(size.shape))
      shapeTo(pictureIn(line)!, String(size.shape))
    }
    line.dataset.size = gripSaid(size)
    layGrips(line)
  }
  // It stands at the picture's edge.
  layCaret()
}

function dropGrip(): void {
  if (!gripping) return
  const { index, grip, stack, size } = gripping
  // The pour that follows meets no drag half done.
  gripping = null
  grip.classList.remove('gripping')
  delete stack.dataset.grip
  for (const line of linesOf(index)) delete line.dataset.size
  if (size && stack === desk.view.stack) imageStep(index, size)
}
document.addEventListener('pointerup', dropGrip)
document.addEventListener('pointercancel', dropGrip)

// The same from the keyboard, for the picture the caret stands at: it grows and shrinks in proportion.
onStack('keydown', event => {
  const way = event.key === 'ArrowRight' ? 1 : event.key === 'ArrowLeft' ? -1 : 0
  if (!way || !event.ctrlKey || !event.shiftKey || event.altKey || !getSelection()!.isCollapsed) return
  const index = cursorPlace()?.[0]
  const block = index === undefined ? undefined : blockAt(index)
  const line = block?.image && linesOf(index!)[0]
  if (!line) return
  event.preventDefault()
  event.stopPropagation()
  const size = { share: clamp((widthOf(block) ?? 1) + way * KEY_STEP / 100, IMAGE_LEAST / 100, 1), shape: imageShape(block, line), ratio: null }
  // The pour lays its grips, so that the author sees what is being sized.
  desk.view.pickedAt = index!
  imageStep(index!, size)
  say(gripSaid(size))
}, true)

fillSlots({ imageGrips })
