import { zoomFactor } from '../../../common/zoom'
import { api } from '../../page'
import { settings, state } from '../../working'
import { sideLocked } from '../column'
import { hole, panelBoxes } from './parts'

// The panel of an add-on is a surface of its own, hung into the window by the main process. The page only keeps its place
// free and says where that is.

/** The add-on whose surface stands in the window. */
let placed: string | null = null

/** Lays the surface of the panel that is shown over its place, and takes off the one that is not. */
export function placePanel(): void {
  const wanted = !hole.hidden && state.view === 'manuscript' && !sideLocked() ? hole.dataset.panel! : null
  if (placed && placed !== wanted) {
    api.addon.unpanel(placed).catch(fault => console.error('the panel surface would not go:', fault))
  }
  placed = wanted
  if (!wanted) return
  const factor = zoomFactor(settings.uiScale)
  const { x, y, width, height } = hole.getBoundingClientRect()
  api.addon.panel(wanted, { x: x * factor, y: y * factor, width: width * factor, height: height * factor })
    .catch(fault => console.error('the panel surface could not be placed:', fault))
}

panelBoxes.addEventListener('transitionend', event => {
  if (event.target === panelBoxes && event.propertyName === 'width') placePanel()
})
window.addEventListener('resize', placePanel)
