import { zoomFactor } from '../../../common/zoom'
import { api, say } from '../../page'
import { titleById } from '../addons/shelf'
import { fill } from '../rooms'
import { settings, state } from '../state'
import { goto } from '../views'
import { forgetPicked, hole, paintAddonFrame, place, side, type Spec } from './frame'

// The way into the workspace of an add-on, and the surface that hangs over its hole. The main process keeps the surface and
// what it said of its frame; the page says where it is to lie, and takes it off when the author goes elsewhere.

/** The add-on whose surface is drawn in the window; `state.addon` says where the author wants to be. */
let placed: string | null = null

/** Where the hole is, in points of the page. Before the place is shown it is reckoned from the box that holds every view. */
function holeBox(): { x: number; y: number; width: number; height: number } {
  if (!place.hidden) return hole.getBoundingClientRect()
  const { x, y, width, height } = place.parentElement!.getBoundingClientRect()
  const measures = getComputedStyle(place)
  const [head, column] = ['--head', '--side'].map(name => parseFloat(measures.getPropertyValue(name))) as [number, number]
  const aside = side.hidden ? 0 : column
  return { x: x + aside, y: y + head, width: width - aside, height: height - head }
}

/** The same in pixels of the window. */
function addonBounds(): { x: number; y: number; width: number; height: number } {
  const factor = zoomFactor(settings.uiScale)
  const { x, y, width, height } = holeBox()
  return { x: x * factor, y: y * factor, width: width * factor, height: height * factor }
}

const here = () => state.view === 'addon' ? state.addon : null
const failed = (what: string) => (fault: unknown) => console.error(what, (fault as Error).message)

/** Lays the surface over the hole where that is now. */
function placeSurface(): void {
  const name = here()
  if (placed && name) api.addon.show(name, addonBounds()).catch(failed('the addon surface could not be placed:'))
}

function paintWorkspace(): void {
  const name = here()
  // It hangs in the window and not in the page, and would lie over whatever view comes.
  if (placed && placed !== name) api.addon.hide(placed).catch(failed('the addon surface would not go:'))
  placed = name
  placeSurface()
}

/** Counts the ways in, so that of several pressed one after the other the last counts. */
let ways = 0

/** Goes into an add-on's workspace. Where it has none the author stays, and the caller hears why. */
async function openAddon(name: string): Promise<void> {
  const way = ++ways
  const from = state.view
  const spec = await api.addon.show(name, addonBounds()) as Spec | null
  // Its page may take seconds to come, and the author has gone on meanwhile.
  if (way !== ways || state.view !== from) {
    if (here() !== name) await api.addon.hide(name)
    return
  }
  if (name !== state.addon) forgetPicked()
  state.addon = name
  paintAddonFrame(titleById(name), spec)
  goto('addon')
}

api.addon.onFrame((name, spec) => {
  if (here() !== name) return
  paintAddonFrame(titleById(name), spec as Spec)
  // The column may have come or gone.
  placeSurface()
})
api.addon.onSaid(say)
window.addEventListener('resize', placeSurface)

fill('workspace', { openAddon, paintWorkspace })
