import type { Plain } from '../../common/port'
import {
  devtools, drop, grants, hide, hole, isAddonPage, over, pickFrame, press, rebook, register, reload, repaint, rescale, respeak, serveSurface, show, shown,
  showPanel, stopWorkers, tell, tellPoints, unlay,
} from '../addons/host'
import { devOf, hasWorker, manifestOf, needsOf, panelOf } from '../addons/packages'
import { filterTable, keptRuns } from '../addons/points'
import { openWorlds } from '../addons/points/worlds'
import '../addons/services'
import { tellBookTuned } from '../addons/services/notes'
import type { Answer, Page, Shell } from '../shell/contract'
import { windowOf } from '../windows/desktop'
import { servePage } from '../windows/pages'
import { switchOff } from './addons'
import type { Addons } from './behind'
import type { Handlers } from './doors'

// The doors through which windows show what add-ons draw.

/** Every byte a page asks for: an add-on's page gets none of the program's own. */
export const serve = (from: Page, path: string): Promise<Answer | null> =>
  isAddonPage(from) ? serveSurface(from, path) : servePage(from, path)

/** The room where their code runs, as the other doors call it. */
export const addons: Addons = {
  drop: name => { drop(name) },
  wake: name => tellPoints('woken', name),
  forget: name => tellPoints('forgotten', name),
  reload, repaint, rescale, respeak, unlay, devtools,
  tellTuned: (name, values) => { tell(name, 'settings', values) },
  tellBookTuned,
  enteredVolume: rebook,
  filterTable, keptRuns,
}

/** Opens the room: once the shelf is there to be asked, and before any window can want to see a surface. */
export function openAddonHost(shell: Shell): void {
  register()
  shell.system.onDark(repaint)
  process.once('exit', stopWorkers)
  openWorlds(switchOff)
  grants({ needsOf, panelOf, devOf, hasWorker, manifestOf })
}

export const addonHostDoors = {
  addon: {
    async show(from, name, bounds) {
      await show(windowOf(from), name, bounds)
      return shown(name) as Record<string, Plain> | null
    },
    hide: (from, name) => hide('workspace', name, windowOf(from)),
    async panel(from, name, bounds) { await showPanel(windowOf(from), name, bounds) },
    unpanel: (from, name) => hide('panel', name, windowOf(from)),
    pick: pickFrame,
    over,
  },
  dialog: { hole, press },
} satisfies Handlers
