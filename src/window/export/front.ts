import { roman } from '../../common/editor'
import { el } from '../page/elements'
import { listLeaves, rowNode, type Row } from './leaves'

// The lists in front of a book name pages that they move themselves, by their own length.

/** Most rounds in which the lists settle how long they are. */
const FRONT_ROUNDS = 4

export interface List {
  word: string
  rows: Row[]
  /** The sheet of the document that keeps the list's place. */
  opening?: HTMLElement | null
}
/** The sheets of the chapters and what stands behind them, and how the book counts them. */
export interface Paged {
  sheets: readonly HTMLElement[]
  /** Chapters open on a right-hand page. */
  recto: boolean
  /** Where the figures turn from Roman to Arabic. */
  turn: HTMLElement | null
}

/** Where each sheet stands in the finished book, from 1, behind so many leaves. A chapter may leave the page before it blank. */
export function placed({ sheets, recto }: Pick<Paged, 'sheets' | 'recto'>, before: number): Map<HTMLElement, number> {
  let last = before
  return new Map(sheets.map(sheet => [sheet, last += recto && sheet.classList.contains('opens') && last % 2 ? 2 : 1]))
}

/** The figure that the sheet at a place shows, where the sheet at `turn` counts from 1 again. */
export const folio = (place: number, turn: number): string => place < turn ? roman(place).toLowerCase() : String(place - turn + 1)

/**
 * Lays the lists behind what stands on the stack, or where a document keeps the place of the first, then all the other sheets, and a
 * blank page wherever one is left.
 */
export function layFront(stack: HTMLElement, lists: readonly List[], { sheets, recto, turn }: Paged): void {
  const before = stack.childElementCount
  const opening = lists[0]?.opening ?? null
  const at = opening ? sheets.indexOf(opening) : 0
  let leaves = lists.map(list => list.opening ?? el('div'))
  const places = () => placed({ sheets: [...sheets.slice(0, at), ...leaves, ...sheets.slice(opening ? at + 1 : at)], recto }, before)
  for (let round = 1, settled = !lists.length; !settled && round <= FRONT_ROUNDS; round++) {
    const now = places()
    const first = now.get(turn!) ?? 1
    const count = leaves.length
    for (const leaf of leaves) leaf.remove()
    leaves = lists.flatMap(({ word, rows, opening }) => listLeaves(stack, word, rows.map(row => rowNode(row, folio(now.get(row.sheet)!, first))), opening))
    settled = leaves.length === count
  }

  let last = before
  for (const [sheet, place] of places()) {
    if (place > last + 1) stack.append(el('div', 'sheet vakat'))
    stack.append(sheet)
    last = place
  }
}
