// The side column right of the desk: its width, its panels, and the rail by which they are chosen. One of the program's own
// panels takes its box from `ownPanel` when its module loads, and draws into it.
import { fill } from '../rooms'
import './fitting'
import { column } from './panels'

export { fitPanels } from './fitting'
export { openPanel, ownPanel, paintPanels } from './panels'
export { placePanel } from './surface'

/** Shows or hides the column. */
export const switchAnnex = (): void => column.setOpen(!column.isOpen())

fill('annex', { paintAnnex: column.paint })
