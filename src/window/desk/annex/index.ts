// The side column right of the desk: its width, its panels, and the rail by which they are chosen. One of the program's own
// panels takes its box from `ownPanel` when its module loads, and draws into it.
import { hang } from '../../working'
import { fill } from '../rooms'
import './fitting'
import { column, openPanel, paintPanels } from './panels'
import { placePanel } from './surface'

export { fitPanels } from './fitting'
export { openPanel, ownPanel } from './panels'

/** Shows or hides the column. */
export const switchAnnex = (): void => column.setOpen(!column.isOpen())

fill('annex', { openPanel, paintAnnex: column.paint })
hang('desk', { paintPanels, placePanel })
