import type { Place } from '../../../common/editor'
import { rooms } from '../rooms'
import { desk } from '../state'
import { inView, standing } from '../views'
import { drawSeen, drawSheets, seenSheets } from './chunks'
import { caretSeen, fitPaper, viewAtDeskMiddle } from './fitting'
import { bodyOf } from './pages'
import { reckon, sheetWith } from './reckoning'

// What the author reads stays before their eyes, also where the sheets above it become more or fewer.

/** A paragraph, or the rest of one, that begins on the desk, and how high it stands there. */
interface Line { place: Place; top: number }

const linesOn = (sheet: number) => [...bodyOf(sheet)!.querySelectorAll<HTMLElement>('p[data-block]')]
const lineOf = (piece: HTMLElement): Line => ({ place: [Number(piece.dataset.block), Number(piece.dataset.at)], top: piece.getBoundingClientRect().top })
const inSight = (top: number) => {
  const box = desk.half.desk.getBoundingClientRect()
  return top >= box.top && top < box.bottom
}

/** The first in sight of the chapter in force. */
const lineRead = (): Line | undefined => seenSheets().flatMap(linesOn).map(lineOf).find(({ top }) => inSight(top))

/** Sheets that were laid anew stand empty until somebody watches them. */
let watchAnew = (): void => {}
export function onLaid(watch: () => void): void { watchAnew = watch }

/** How high the text of a place stands now. Its sheet is drawn; where none has it, those from the measured ones on are reckoned anew. */
function topNow(place: Place): number | undefined {
  if (sheetWith(place) < 0) {
    if (rooms.writing.keepSelection(() => reckon(desk.view.known))) fitPaper()
    watchAnew()
    drawSeen()
  }
  const sheet = sheetWith(place)
  drawSheets([sheet])
  return linesOn(sheet).map(lineOf).findLast(line => line.place[0] < place[0] || (line.place[0] === place[0] && line.place[1] <= place[1]))?.top
}

/**
 * To be asked before sheets change. What it answers rolls the desk along where the text that the author reads has gone out of sight
 * with them: the line they write in, else the first that begins on the desk.
 */
export function keepReading(): () => void {
  const { desk: surface, caret } = desk.half
  const written = rooms.writing.byKey() ? caretSeen() : null
  if (written) return () => { if (!caret.hidden && !caretSeen()) surface.scrollTop += caret.getBoundingClientRect().top - written.top }
  const home = viewAtDeskMiddle()
  const read = home?.openDoc && inView(home, lineRead)
  return () => {
    if (!read || !standing(home)) return
    inView(home, () => {
      const top = topNow(read.place)
      if (top === undefined || inSight(top)) return
      surface.scrollTop += top - read.top
      drawSeen()
    })
  }
}
