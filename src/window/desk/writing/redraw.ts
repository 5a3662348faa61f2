import { blockLength, blockText, clamp, compare, order, showsNothing, type Doc, type Place } from '../../../common/editor'
import { drawLine, layMarks, reckonEnds } from '../../pour'
import { rooms } from '../rooms'
import { beginOf, bodyOf, drawAnew, fitPaper, isBare, isWide, leadOf, pour, POUR_NOW, settle, sheetOf, watchSheets } from '../sheets'
import { desk } from '../state'
import { forgetPlace, sheetAt } from './cursor'
import { drawnInPlace, lookOf, measuredLately, pieceAt } from './inplace'
import { drewPiece, lineOf, numberAt, PIECE, placeDom } from './places'

// The sheets after a change of the text. Those the change stands on are poured at once; what lies below only moves along in
// the register and keeps its drawing, and is measured in idle time where its breaks may have travelled.

/** Where a place stands after a change that ended at `b` before it and ends at `end` now. For places outside what it took out. */
export function shifted(place: Place, b: Place, end: Place): Place {
  if (compare(place, b) <= 0) return place
  return place[0] === b[0] ? [end[0], end[1] + place[1] - b[1]] : [place[0] + end[0] - b[0], place[1]]
}

let still = false
/**
 * Does something that draws nothing but the very paragraphs it changes. While a character is begun the browser has counted the text
 * in front of the caret, and a note that comes or goes there would have it write elsewhere. The sheets are poured by the edit after.
 */
export function drawStill<T>(work: () => T): T {
  still = true
  try {
    return work()
  } finally {
    still = false
  }
}

/** The sheet itself, or the first of those before it that hold notes alone: what is written now may have room on them. */
function overNotes(index: number): number {
  while (index && isBare(index - 1) && bodyOf(index - 1)!.parentElement!.querySelector(':scope > .footbox')) index--
  return index
}

/** The drawn pieces from one place to another, and where the last of them ends. */
function piecesOver(a: Place, b: Place): { over: HTMLElement[]; end: Place } | null {
  const home = lineOf(placeDom(a)?.[0] ?? null)
  if (!home) return null
  const pieces = [...desk.view.stack.querySelectorAll<HTMLElement>(PIECE)]
  const startOf = (piece: HTMLElement): Place => [Number(piece.dataset.block), numberAt(piece)]
  const behind = pieces.slice(pieces.indexOf(home) + 1)
  const next = behind.findIndex(piece => compare(startOf(piece), b) >= 0)
  const over = [home, ...next < 0 ? behind : behind.slice(0, next)]
  return { over, end: next >= 0 && startOf(behind[next])[0] === b[0] ? startOf(behind[next]) : [b[0], Infinity] }
}

/** Draws the chapter from the first of these pieces on up to a place, in the place of all of them. */
function drawOver([home, ...gone]: readonly HTMLElement[], [last, end]: Place): void {
  const { openDoc, drawing } = desk.view
  const { blocks } = openDoc!
  const first = Number(home.dataset.block)
  for (const piece of gone) piece.remove()
  home.replaceWith(...blocks.slice(first, last + 1).map((block, at) =>
    drawLine(block, first + at, at ? 0 : numberAt(home), first + at === last ? Math.min(end, blockLength(block)) : blockLength(block), drawing, blocks)))
}

/**
 * Changes the text between two places and draws it. `change` answers where the caret belongs, and leaves the text behind
 * `b` together as the tail of a paragraph.
 */
export function redraw(a: Place, b: Place, change: () => Place): Place {
  const { view } = desk
  const { stack } = view
  const doc = view.openDoc!
  const here = sheetAt(a)
  const at = overNotes(Math.max(0, here - (a[0] > leadOf(doc, beginOf(here)) ? 0 : 1)))
  const sheetsWere = view.pages.length
  const blocksWere = doc.blocks.length
  const blank = showsNothing(doc)
  const tail = blockText(doc.blocks[b[0]]).slice(b[1])
  const notesIn = (last: number) => doc.blocks.slice(a[0], last + 1).reduce((sum, { runs }) => sum + runs.filter(run => run.o).length, 0)
  const notesWere = notesIn(b[0])
  const lookWas = lookOf(doc.blocks[b[0]])
  const piece = a[0] === b[0] ? pieceAt(here, a, b) : null
  const lengthsWere = isWide(sheetAt(b) - here) ? doc.blocks.map(block => blockText(block).length) : null

  const pieces = still ? piecesOver(a, b) : null

  const end = change()
  forgetPlace()
  const grown = doc.blocks.length - blocksWere
  let under = b[0] + grown
  while (tail && under > a[0] && !blockText(doc.blocks[under]).endsWith(tail)) under--
  const behind: Place = [under, blockText(doc.blocks[under]).length - tail.length]
  const moved = (place: Place): Place => {
    if (compare(place, a) <= 0) return place
    if (compare(place, b) <= 0) return order(end, behind)[0]
    return place[0] === b[0] ? shifted(place, b, behind) : [place[0] + grown, place[1]]
  }
  if (!pieces && (lengthsWere || isWide(reckonEnds(doc, a, behind).length))) {
    drawAnew(at, lengthsWere && !grown ? place => nearby(doc, place, lengthsWere) : moved)
    layMarks(stack, doc, view.drawing)
    measuredLately(-1)
    return end
  }
  if (a[0] === b[0] && !grown) moveWithin(at, moved, b[0], piece ? here : -1)
  else moveBelow(at, moved, b[0])
  if (pieces) {
    const { over, end: last } = pieces
    const until = moved(last)
    const [first, through] = [over[0], over.at(-1)!].map(piece => sheetOf(piece)!)
    drawOver(over, until)
    // What came from further down stands on the first of these sheets now, and the others have lost it.
    if (first < through) {
      const cut: Place = until[1] < Infinity || until[0] === doc.blocks.length - 1 ? clamp(doc, until) : [until[0] + 1, 0]
      for (let index = first; index < through; index++) {
        view.pages[index].to = view.pages[index + 1].from = cut
        if (index > first) view.pages[index].from = cut
      }
      view.stale = true
    }
    layMarks(stack, doc, view.drawing)
    view.known = Math.min(view.known, at)
    measuredLately(-1)
    return end
  }
  const drawn = piece && !grown ? drawnInPlace(piece, piece.rest ? moved([a[0], piece.end])[1] : Infinity) : null
  if (drawn) {
    drewPiece(drawn)
    // An empty document may keep the place of the list of sources.
    if (blank !== showsNothing(doc)) rooms.footnotes.bibliographyOn()
    return end
  }

  const from: Place = at ? view.pages[at - 1].to : [0, 0]
  // The sheet before, where it need not be asked, is one of those that are poured at once.
  const now = at === here && here ? POUR_NOW - 1 : POUR_NOW
  // What is left of a paragraph behind another one may be set otherwise, also overleaf, though it begins there at the same word.
  const rest: Place = [under, blockLength(doc.blocks[under])]
  const reset = lookOf(doc.blocks[under]) !== lookWas && !isWide(reckonEnds(doc, behind, rest).length)
  // A table that has lost a row is all new, and what stood behind the change no longer ends it.
  pour(at, from, reset ? rest : order(end, behind)[1], now)
  // Not only where the pour stopped early: a note or citation above may have moved what sheets further down say.
  settle()
  measuredLately(sheetAt(order(end, behind)[0]))
  // A paragraph or a note more or less moves the numbers below it, on sheets that were not poured too.
  const noted = notesIn(b[0] + grown) !== notesWere
  if (grown || noted) layMarks(stack, doc, view.drawing, noted)
  if (view.pages.length === sheetsWere) rooms.footnotes.bibliographyOn()
  else {
    fitPaper()
    watchSheets()
  }
  return end
}

/** About where a place stands in a paragraph whose words have changed: at the head of a word, and of a table. */
function nearby({ blocks }: Doc, [block, offset]: Place, lengthsWere: readonly number[]): Place {
  const said = blockText(blocks[block])
  if (!offset || said.length === lengthsWere[block]) return [block, offset]
  if (offset === lengthsWere[block]) return [block, said.length]
  return [block, blocks[block].form === 'table' ? 0 : said.indexOf(' ', offset - 1) + 1 || said.length]
}

/**
 * Measures the sheets again on which something between two places changed its size, though no text moved. What changes a
 * paragraph changes all of it, from the sheet on which it begins to the one on which it ends.
 */
export function remeasure([first]: Place, [last]: Place): void {
  const { openDoc, pages } = desk.view
  const [a, b]: Place[] = [[first, 0], [last, blockText(openDoc!.blocks[last]).length]]
  const sheetsWere = pages.length
  const at = overNotes(Math.max(0, sheetAt(a) - 1))
  if (isWide(sheetAt(b) - at)) return drawAnew(at, place => place)
  pour(at, at ? pages[at - 1].to : [0, 0], b, POUR_NOW)
  settle()
  if (pages.length === sheetsWere) return rooms.footnotes.bibliographyOn()
  fitPaper()
  watchSheets()
}

/** The browser takes whatever is written for a change, and styles all that stands below it anew. */
function tell(box: HTMLElement, name: 'block' | 'at', number: number): void {
  if (box.dataset[name] !== String(number)) box.dataset[name] = String(number)
}

/** Carries the register from sheet `at` on, and all drawn pieces, along with a change in paragraph `edited`. */
function moveBelow(at: number, moved: (place: Place) => Place, edited: number): void {
  const { pages, stack } = desk.view
  for (let index = at; index < pages.length; index++) {
    const { from, to } = pages[index]
    pages[index] = { from: index > at ? moved(from) : from, to: moved(to) }
  }
  movePieces(stack, PIECE, moved, edited)
}

/**
 * The same where no paragraph came or went: nothing moves but the places in `edited`, which stands on few sheets. On sheet `here` the
 * change is within its drawn piece, which begins where it did.
 */
function moveWithin(at: number, moved: (place: Place) => Place, edited: number, here: number): void {
  const { pages } = desk.view
  for (let index = at; index < pages.length; index++) {
    const { from, to } = pages[index]
    if (from[0] > edited || to[0] < edited) continue
    pages[index] = { from: index > at ? moved(from) : from, to: moved(to) }
    const body = index === here ? null : bodyOf(index)
    if (body) movePieces(body, `p[data-block="${edited}"]`, moved, edited)
  }
}

function movePieces(root: ParentNode, pieces: string, moved: (place: Place) => Place, edited: number): void {
  for (const piece of root.querySelectorAll<HTMLElement>(pieces)) {
    const block = Number(piece.dataset.block)
    // The cells of a table say by themselves where their text begins.
    const boxes = block === edited ? piece.querySelectorAll<HTMLElement>('[data-at]') : []
    for (const box of boxes) tell(box, 'at', moved([block, numberAt(box)])[1])
    const [now, offset] = moved([block, numberAt(piece)])
    tell(piece, 'block', now)
    tell(piece, 'at', offset)
  }
  forgetPlace()
}
