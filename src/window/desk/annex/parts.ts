import { el, iconSpan } from '../../page'
import { annex } from '../frame'
import './annex.css'

// The boxes of the side column: one for each of the program's own panels, one for the panels of add-ons, and the rail.

/** Holds the panels, of which one is shown. */
export const panelBoxes = el('div', 'annexcol')
/** Kept free for the panel of an add-on, which hangs over it. */
export const hole = el('section', 'annexhole')
hole.hidden = true
panelBoxes.append(hole)

/** One button a panel, as the author laid them. */
export const zone = el('div', 'annexzone')
export const tune = el('button', 'railbtn')
tune.type = 'button'
tune.dataset.tLabel = 'annex.tune'
tune.append(iconSpan('tune'))
const foot = el('div', 'annexfoot')
foot.append(tune)
export const rail = el('div', 'annexrail')
rail.setAttribute('role', 'group')
rail.dataset.tLabel = 'annex.label'
rail.append(zone, foot)

/** How far the paper is zoomed, in the desk's corner beside the column. */
const zoomed = document.getElementById('zoomtag')!
annex.append(panelBoxes, rail, zoomed)
