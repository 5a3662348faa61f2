import { clamp } from '../../../common/number'
import { sheetsOf } from '../sheets'
import { desk } from '../state'
import { drawnNow, hanging, noteOf, cardOf } from './layer'

// Where the cards lie. A note keeps a sheet and two fractions of it, so it stays with its sheet at every zoom and window
// size; its card is laid in the pixels of the layer, which rolls with the desk.

export interface Anchor { page: number; x: number; y: number }
export interface Corner { left: number; top: number }
/** A card's box in the pixels of its layer. */
export interface CardBox extends Corner { width: number; height: number }

export const boxOf = ({ offsetLeft: left, offsetTop: top, offsetWidth: width, offsetHeight: height }: HTMLElement): CardBox => ({ left, top, width, height })

/** What can be seen of the desk, in the pixels of the layer. */
export function picture(): CardBox {
  const { scrollLeft: left, scrollTop: top, clientWidth: width, clientHeight: height } = desk.half.desk
  return { left, top, width, height }
}

/** Where the layer's own corner stands in the window. */
export const layerCorner = (): Corner => desk.half.noteLayer.getBoundingClientRect()

/** The sheets as they are drawn in the window. */
const sheetBoxes = () => sheetsOf(desk.view.stack).map(sheet => sheet.getBoundingClientRect())

/** The anchors that points of the window name: each hangs on the sheet nearest to it. None without a sheet. */
export function anchorsAt(points: readonly Corner[]): Anchor[] {
  const boxes = sheetBoxes()
  if (!boxes.length) return []
  const beside = (at: number, from: number, to: number) => at - clamp(at, from, to)
  return points.map(({ left: x, top: y }) => {
    let page = 0
    let least = Infinity
    boxes.forEach(({ left, right, top, bottom }, index) => {
      const away = beside(x, left, right) ** 2 + beside(y, top, bottom) ** 2
      if (away < least) [page, least] = [index, away]
    })
    const { left, top, width, height } = boxes[page]
    return { page, x: (x - left) / width, y: (y - top) / height }
  })
}

/** The corner nearest to the one wanted at which a card is whole in the picture; its near edges where it is larger. */
export function heldIn({ left, top, width, height }: CardBox): Corner {
  const seen = picture()
  return {
    left: Math.max(seen.left, Math.min(left, seen.left + seen.width - width)),
    top: Math.max(seen.top, Math.min(top, seen.top + seen.height - height)),
  }
}

/**
 * How far cards can travel together without one of them leaving the picture. What is out of sight already goes no further
 * out, and is never drawn in: the distances between the cards stay.
 */
export function heldTravel(cards: readonly CardBox[], across: number, down: number): [across: number, down: number] {
  const seen = picture()
  const held = (way: number, at: 'left' | 'top', size: 'width' | 'height') => cards.reduce((now, card) => {
    const least = Math.min(0, seen[at] - card[at])
    const most = Math.max(0, seen[at] + seen[size] - card[size] - card[at])
    return clamp(now, least, most)
  }, way)
  return [held(across, 'left', 'width'), held(down, 'top', 'height')]
}

/** Lays the drawn cards where their anchors are now. Called wherever sheets may have moved, so it measures all before it moves any. */
export function layNotes(): void {
  const shown = drawnNow()
  if (!shown?.cards.size) return
  const sheets = sheetsOf(shown.view.stack)
  const layer = layerCorner()
  const boxes = new Map<number, DOMRect>()
  const boxAt = (page: number) => {
    const index = clamp(Math.round(page) || 0, 0, sheets.length - 1)
    if (!boxes.has(index)) boxes.set(index, sheets[index].getBoundingClientRect())
    return boxes.get(index)!
  }
  // A hidden desk has no places; it is fitted when it comes back.
  if (!sheets.length || !boxAt(0).width) return
  // The left of two halves rolls to the left.
  const edge = desk.half.desk.matches('.mirrored') ? -Infinity : 0
  const places = (shown.view.openDoc?.notes ?? []).flatMap(({ id, page, x, y }) => {
    const card = shown.cards.get(id)
    if (!card || hanging.has(card)) return []
    const { left, top, width, height } = boxAt(page)
    return { card, left: Math.max(edge, left - layer.left + x * width), top: Math.max(0, top - layer.top + y * height) }
  })
  for (const { card, ...corner } of places) putAt(card, corner)
}

export function putAt({ style }: HTMLElement, { left, top }: Corner): void {
  const [across, down] = [`${Math.round(left)}px`, `${Math.round(top)}px`]
  if (style.left !== across) style.left = across
  if (style.top !== down) style.top = down
}

/** Between a card and the sheet or the lines it makes way for, in pixels. */
const CLEAR = 12

/** Where a card leaves the lines of its own passage to be read: as it lies, else beside the text, else under or over them. */
function besidePassage(card: CardBox, id: string): Corner {
  const pieces = [...desk.view.stack.querySelectorAll(`[data-tie="${id}"]`)]
  const body = pieces[0]?.closest('.sheet-body')?.getBoundingClientRect()
  if (!body) return card
  const layer = layerCorner()
  const boxes = pieces.map(piece => piece.getBoundingClientRect())
  const [top, bottom] = [Math.min(...boxes.map(box => box.top)), Math.max(...boxes.map(box => box.bottom))].map(y => y - layer.top)
  const [left, right] = [body.left, body.right].map(x => x - layer.left)
  const { width, height } = card
  if (card.top >= bottom || card.top + height <= top || card.left >= right || card.left + width <= left) return card
  const seen = picture()
  const sheet = pieces[0].closest('.sheet')!.getBoundingClientRect()
  const behind = Math.min(sheet.right - layer.left, seen.left + seen.width - width - 2 * CLEAR) + CLEAR
  if (behind >= right) return { left: behind, top: card.top }
  const before = Math.max(sheet.left - layer.left - width, seen.left + 2 * CLEAR) - CLEAR
  if (before + width <= left) return { left: before, top: card.top }
  const over = top - CLEAR - height
  return { left: card.left, top: bottom + CLEAR + height <= seen.top + seen.height || over < seen.top ? bottom + CLEAR : over }
}

/** Moves the anchor of a card just made by as much as it hangs out of the picture, and off the lines it is tied to. */
export function fitNote(id: string): void {
  const note = noteOf(id)
  const card = cardOf(id)
  if (!note || !card) return
  const box = boxOf(card)
  const { left, top } = heldIn({ ...box, ...besidePassage({ ...box, ...heldIn(box) }, id) })
  const sheets = sheetsOf(desk.view.stack)
  const { width, height } = sheets[clamp(note.page, 0, sheets.length - 1)].getBoundingClientRect()
  note.x += (left - box.left) / width
  note.y += (top - box.top) / height
  layNotes()
}
