import { chaptersIn } from '../../../common/tree'
import { clampZoom, ZOOM_DEFAULT } from '../../../common/zoom'
import { run } from '../../page'
import { change, paintZoom, settings, state } from '../../working'
import { tree } from '../order'
import { rooms } from '../rooms'
import { desk } from '../state'
import { allStacks, eachPane } from '../views'
import { fitPaper, sheetFactor, viewAtDeskMiddle } from './fitting'
import { watchSheets } from './staging'

/** A turn of the wheel is many steps, and the news of an early one's write would take a later one back. In milliseconds. */
const WRITE_QUIET = 250
let writing: ReturnType<typeof setTimeout> | undefined

/** Scales the paper; the line at the middle of each desk stays there. */
export function zoomSheet(scale: number): void {
  const next = clampZoom(scale)
  if (next === (settings.sheetScale ?? ZOOM_DEFAULT)) return
  const before = sheetFactor()
  // Between chapters lies a gap that does not grow with them, so the line is found in its own.
  const middles = new Map<HTMLElement, () => number>()
  eachPane(() => {
    const surface = desk.half.desk
    const { stack } = viewAtDeskMiddle()!
    const away = () => {
      const box = surface.getBoundingClientRect()
      return box.top + box.height / 2 - stack.getBoundingClientRect().top
    }
    const share = away() / (stack.getBoundingClientRect().height || 1)
    middles.set(surface, () => share * stack.getBoundingClientRect().height - away())
  })
  settings.sheetScale = next
  eachPane(() => {
    const surface = desk.half.desk
    fitPaper()
    surface.scrollTop += Math.round(middles.get(surface)!())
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
