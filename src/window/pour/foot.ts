// The notes at the foot of a sheet. Those anchored in its text stand there, after what the sheet before had no room
// for; what does not fit goes on overleaf. The box itself says what that is, and the next sheet reads it off the box.
import { blockText, footOf, type Block, type Doc, type Footnote } from '../../common/editor'
import { el } from '../page/elements'
import type { Drawing } from './drawing'
import { fits, noLoneLine, overflows, partFits, show, shrink, type Piece } from './breaks'
import { drawPiece, endWith, layBelow } from './lines'

/** Lines of the text that the notes leave on a sheet, however long they are; where it has fewer than twice as many, half of it. */
const FOOT_LEAST = 3
/** Lines of a note that stand on the sheet where it begins, if it has as many. */
const NOTE_LEAST = 2
/** The height of a line where the page names none. */
const LINE_FALLBACK = 16
const GONE = '[?]'

/** A note a sheet had no room for, and the offset at which it goes on; at 0 it has not begun. */
export type Carried = [id: string, at: number]

export const footBoxOf = (sheet: Element | null | undefined) => sheet?.querySelector<HTMLElement>(':scope > .footbox') ?? null

/** What a filled sheet hands on to the next, '' for nothing. Two fills that answer the same place and the same carry are followed by the same sheet. */
export function carryOf(body: Element): string {
  return footBoxOf(body.parentElement)?.dataset.carry ?? ''
}

/** The notes the sheet before could not show, in their order. */
export function footCarryInto(sheet: Element): Carried[] {
  const carry = footBoxOf(sheet.previousElementSibling)?.dataset.carry
  const parts = carry ? carry.split(' ') : []
  return parts.flatMap((part, at) => at % 2 ? [] : [[decodeURIComponent(part), Number(parts[at + 1]) || 0] as Carried])
}

/** Ids may hold anything, a space too; those the program makes are written as they are. */
const writeCarry = (carry: readonly Carried[]) => carry.map(([id, at]) => `${encodeURIComponent(id)} ${at}`).join(' ')

/** The ids of the notes anchored in a body, each once, in the order of their anchors. */
function footsOn(body: Element): string[] {
  const marks = body.querySelectorAll<HTMLElement>('.footmark[data-foot]')
  return marks.length ? [...new Set(Array.from(marks, mark => mark.dataset.foot!))] : []
}

/** The paragraph that stands at the foot for a note: its own runs, or the text of its citation. */
function footPara(entry: Footnote, { citeTexts }: Drawing): Block {
  return { runs: entry.cite ? [{ t: citeTexts.get(entry.id) ?? '' }] : entry.runs }
}

function lineHeightOf(body: Element): number {
  return parseFloat(getComputedStyle(body).lineHeight) || LINE_FALLBACK
}

/** Keeps room for the notes below a sheet's text. On the body: a sheet whose own style changes has the whole stack laid out. */
export function footSpaceInto(body: HTMLElement, room: number): void {
  if (room > 0) body.style.setProperty('--foot-space', `${room}px`)
  else if (body.hasAttribute('style')) body.style.removeProperty('--foot-space')
}

/**
 * Draws the notes of a sheet as tall as they are and answers their height, 0 for none: those that go on from the sheet before, and
 * those anchored here. A box that stands is filled again: one that comes or goes has the whole stack laid out.
 */
export function footInto(sheet: Element, body: HTMLElement, doc: Doc, drawing: Drawing, anchored = footsOn(body)): number {
  const old = footBoxOf(sheet)
  const carried = footCarryInto(sheet)
  const begun = new Set(carried.map(([id]) => id))
  const notes = [...carried, ...anchored.filter(id => !begun.has(id)).map(id => [id, 0] as Carried)]
  const lines = notes.flatMap(([id, at]) => footLine(doc, id, at, drawing) ?? [])
  if (!lines.length) {
    old?.remove()
    return 0
  }
  const box = old ?? el('div', 'footbox')
  box.className = 'footbox'
  box.removeAttribute('style')
  delete box.dataset.carry
  box.contentEditable = 'false'
  endWith(box, lines.reduce<HTMLElement | undefined>((above, line) => layBelow(box, above, line), undefined)!)
  if (!old) body.before(box)
  return box.offsetHeight
}

/** The most room that notes may take in a text block of this height. */
const mostOf = (body: HTMLElement, height: number) => Math.max(0, Math.floor(height - Math.min(FOOT_LEAST * lineHeightOf(body), height / 2)))
/** The same on a sheet where `room` is kept for them now. */
export const footMost = (body: HTMLElement, room: number): number => mostOf(body, room + body.clientHeight)

/** The most that any sheet gives them: this one may bear the head of a chapter. */
function footMostEver(body: HTMLElement): number {
  const { height, paddingTop, paddingBottom } = getComputedStyle(body.parentElement!)
  return mostOf(body, parseFloat(height) - parseFloat(paddingTop) - parseFloat(paddingBottom))
}

/**
 * The room that the notes of a sheet should be kept, where they are taller than what they have. Text and notes fill the
 * sheet together: the text ends with the line whose note has no full room any more, and that note goes on overleaf.
 * Where too little of it would stand here, or nothing of the line's next one, the line goes over with them.
 */
export function footShare(box: HTMLElement, body: HTMLElement, room: number, { noLoneLines }: Drawing): number {
  const whole = room + body.clientHeight
  const most = footMost(body, room)
  const lines = Array.from(box.children) as HTMLElement[]
  let kept = 0
  for (const [index, line] of lines.entries()) {
    const behind = line.offsetTop + line.offsetHeight
    const [top, bottom] = anchorBounds(body, line.dataset.foot!)
    if (bottom + behind > whole) {
      const here = Math.floor(whole - bottom)
      // Another note of the same line would only begin overleaf, behind the rest of this one.
      const next = lines[index + 1] as HTMLElement | undefined
      const last = !next || anchorBounds(body, next.dataset.foot!)[0] > (top + bottom) / 2
      const height = lineHeightOf(line)
      // One of a single line more would leave that one alone.
      const begins = last && here - line.offsetTop >= NOTE_LEAST * height && !(noLoneLines && Math.round(line.offsetHeight / height) === NOTE_LEAST + 1)
      return begins || top < 1 ? Math.min(here, most) : Math.max(kept, Math.ceil(whole - (top + bottom) / 2))
    }
    kept = behind
  }
  return Math.min(kept, most)
}

/** Top and bottom of the line, or of the table row, that a note is anchored in; a note from the sheet before has none. */
function anchorBounds(body: HTMLElement, id: string): [top: number, bottom: number] {
  const mark = body.querySelector(`.footmark[data-foot="${CSS.escape(id)}"]`)
  if (!mark) return [0, 0]
  const frame = body.getBoundingClientRect()
  const scale = frame.height / body.offsetHeight || 1
  const cell = mark.closest('.cell')?.getBoundingClientRect()
  if (cell) return [(cell.top - frame.top) / scale, (cell.bottom - frame.top) / scale]
  const { top, height } = mark.getBoundingClientRect()
  const middle = (top + height / 2 - frame.top) / scale
  const half = lineHeightOf(mark.closest('p')!) / 2
  return [middle - half, middle + half]
}

function footLine(doc: Doc, id: string, at: number, drawing: Drawing): HTMLElement | null {
  const entry = footOf(doc, id)
  if (!entry) return null
  const line = el('p', 'footline')
  line.dataset.foot = id
  line.dataset.at = String(at)
  const number = drawing.footNumbers.get(id)
  // Further down it is the same note going on, which has its number already.
  if (number && !at) line.dataset.num = String(number)
  const block = footPara(entry, drawing)
  const text = blockText(block)
  if (entry.cite) {
    line.dataset.cite = '1'
    line.classList.toggle('citegone', text === GONE)
  }
  drawPiece(line, block, at, text.length, drawing)
  if (!line.firstChild) line.append(el('br'))
  return line
}

/**
 * Cuts a foot box to the height it may take and writes on it what has to go on overleaf: the note that was cut, then
 * every note that did not even begin.
 */
export function footBreakIn(box: HTMLElement, body: HTMLElement, doc: Doc, drawing: Drawing, limit: number): void {
  box.style.setProperty('--foot-most', `${limit}px`)
  box.classList.add('cut')
  // As tall as it may be while it is measured: at a tight leading the letters of a last line reach below the line.
  box.style.height = `${limit}px`
  const carry: Carried[] = []
  const put = (line: HTMLElement, at = Number(line.dataset.at)) => carry.unshift([line.dataset.foot!, at])
  const last = () => box.lastElementChild as HTMLElement
  while (box.childElementCount > 1 && last().offsetTop >= limit) {
    put(last())
    last().remove()
  }

  const line = last()
  const entry = footOf(doc, line.dataset.foot!)
  if (entry && overflows(box)) {
    const block = footPara(entry, drawing)
    const text = blockText(block)
    const start = Number(line.dataset.at)
    const piece: Piece = { line, drawing, block, text, start, end: text.length }
    let cut = fits(piece, box)
    if (drawing.noLoneLines && cut > start) {
      // What begins here does so whatever goes over.
      cut = noLoneLine(piece, cut, true)
      show(piece, cut)
    }
    // It has waited for this sheet. Where no other one has more room to give, it would wait for ever.
    const waited = () => footCarryInto(body.parentElement!).some(([id, at]) => id === line.dataset.foot && at === start)
    if (cut > start) put(line, cut)
    else if (box.childElementCount > 1 || (limit < footMostEver(body) && !waited())) {
      put(line)
      line.remove()
    } else {
      // Not a word has room on any sheet. Where not a letter has, it is set as small as it takes.
      let part = partFits(piece, box)
      if (part === start) {
        shrink(line, box)
        part = partFits(piece, box)
      }
      if (part < text.length) put(line, part)
    }
  }
  box.style.removeProperty('height')
  if (carry.length) box.dataset.carry = writeCarry(carry)
}
