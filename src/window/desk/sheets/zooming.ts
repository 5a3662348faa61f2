import { chaptersIn } from '../../../common/tree'
import { clampZoom, ZOOM_DEFAULT } from '../../../common/zoom'
import { run } from '../../page'
import { change, paintZoom, settings, state } from '../../working'
import { tree } from '../order'
import { rooms } from '../rooms'
import { desk } from '../state'
import { allStacks, eachPane } from '../views'
import { fitPaper, sheetFactor } from './fitting'
import { watchSheets } from './staging'

/** A turn of the wheel is many steps, and the news of an early one's write would take a later one back. In milliseconds. */
const WRITE_QUIET = 250
let writing: ReturnType<typeof setTimeout> | undefined

/** Scales the paper; the line at the middle of each desk stays there. */
export function zoomSheet(scale: number): void {
  const next = clampZoom(scale)
  if (next === (settings.sheetScale ?? ZOOM_DEFAULT)) return
  const before = sheetFactor()
  const middles = new Map<HTMLElement, number>()
  eachPane(() => {
    const surface = desk.half.desk
    middles.set(surface, surface.scrollTop + surface.clientHeight / 2 - paddingOf(surface))
  })
  settings.sheetScale = next
  eachPane(() => {
    const surface = desk.half.desk
    fitPaper()
    surface.scrollTop = Math.round(middles.get(surface)! * sheetFactor() / before + paddingOf(surface) - surface.clientHeight / 2)
    // Their reach is counted in heights of a sheet.
    allStacks(watchSheets)
  })
  // The other chapters are found where the author left them, too.
  for (const chapter of chaptersIn(tree.chapterTree)) if (chapter.place) chapter.place = Math.round(chapter.place * sheetFactor() / before)
  paintZoom()
  clearTimeout(writing)
  writing = setTimeout(() => {
    void change('sheetScale', next)
    if (state.book) void run('Writing the places', rooms.tree.queueOrder())
  }, WRITE_QUIET)
}

/** The padding does not grow with the sheet. */
const paddingOf = (surface: HTMLElement) => parseFloat(getComputedStyle(surface).paddingTop) || 0
