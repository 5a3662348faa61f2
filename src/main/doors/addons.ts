import { failed, type Failure, type Fall } from '../../common/records'
import { isRow } from '../../common/row'
import {
  addedThemes, archives, bookTakes, bookTune, catalog, codePage, contribute, devOf, flushAll, inspect, install, layGround, leaving, list, mendInstalls, offeredBy, onMoved,
  readAgain, readLog, remove, settingsOf, switchedOutside, themesOf, toggle, tune, unseen, unwatch, usable, watchDev, type Values,
} from '../addons/packages'
import { downloadsDone } from '../addons/services/net'
import { writeFile } from '../files'
import { knownBook } from '../library'
import { refuse } from '../library/disk'
import { BUILD } from '../place'
import { addThemes, all } from '../settings'
import { broadcast, desktop, tellPage, windowOf } from '../windows/desktop'
import { workingWindow } from '../windows/pair'
import { pickSave } from '../windows/pickers'
import { behind } from './behind'
import type { Handlers } from './doors'
import { stoppable } from './jobs'

// The doors to the shelf of add-ons. The shelf judges and writes; what a door adds is what follows for code that runs.

/** Says where the add-ons lie. Of their themes only the author's choice is asked for yet: the first window stands on its colour. */
export function findAddons(data: string): void {
  layGround({ data, version: BUILD.version, speaking: () => all().lang, bin: path => desktop().system.bin(path), address: path => desktop().fileAddress(path), forget: id => desktop().forget(id) })
  addThemes(() => themesOf(all().theme.split('/')[0]))
}

/** Opens the shelf: once the desktop stands, and before any window asks what there is. */
export function openAddons(): void {
  addThemes(addedThemes)
  onMoved({
    themes() {
      broadcast('onPalettes')
      behind.addons.repaint()
    },
    faces: () => broadcast('fonts.onChanged'),
  })
  mendInstalls()
  readAgain()
  switchedOutside()
  followDev()
  process.once('exit', flushAll)
}

/** Follows the files of add-ons that are being written; the working window reloads as its own button does. */
const followDev = (): void => watchDev(() => tellPage(workingWindow()?.page, 'addon.onChanged'))

/** Ends whatever of an add-on runs or is served, so that its folder can be moved. */
async function takeDown(name: string): Promise<void> {
  unwatch(name)
  await behind.addons.drop(name)
  await downloadsDone(name)
}

/** A switch has turned: off, the permission is gone from the disk by now, and what stands of the add-on goes after it. */
async function switched(name: string, on: boolean): Promise<void> {
  if (on) behind.addons.wake(name)
  else await behind.addons.drop(name)
}

/** Switches an add-on off whose own code failed in the author's text. */
export async function switchOff(name: string, fell: Fall): Promise<void> {
  if (failed(toggle(name, false, false, fell))) return
  await switched(name, false)
  followDev()
  tellPage(workingWindow()?.page, 'addon.onSwitched', name, false)
}

/** Another program turned switches in the file of the add-ons. */
export function switchesFromOutside(): void {
  for (const { name, on } of switchedOutside()) {
    switched(name, on).catch(fault => console.error(`The switch of "${name}" could not be followed:`, fault))
    tellPage(workingWindow()?.page, 'addon.onSwitched', name, on)
  }
  followDev()
}

/** Sets what add-ons are told of a volume, or nothing at all where something names no add-on. */
export function tuneBook(dir: string, values: unknown): { ok: true } | Failure {
  if (!knownBook(dir)) return refuse('unknown')
  if (!isRow(values) || !Object.entries(values).every(([name, own]) => bookTakes(name, own))) return refuse('field')
  for (const [name, own] of Object.entries(values)) {
    const written = bookTune(name, dir, own)
    if (failed(written)) return written
    if (written.changed) void behind.addons.tellBookTuned(dir, name, written.values)
  }
  return { ok: true }
}

const fetches = stoppable()

export const addonDoors = {
  addon: {
    list() {
      const shelf = list()
      return failed(shelf) ? shelf : { ...shelf, ...contribute(shelf.addons) }
    },
    archives: () => archives(),
    catalog: () => catalog(),
    page: (_from, code) => codePage(code),
    inspect: (from, url, name) => fetches.run(from, signal => inspect(url, name ?? null, signal)),
    stop: from => fetches.stop(from),

    async install(_from, ticket) {
      // A removal that is not done yet would take the switch and the files of the new one along.
      if (leaving.has(offeredBy(ticket) ?? '')) return refuse('busy')
      let coming: string | null = null
      try {
        return await install(ticket, async name => {
          coming = name
          // A window that lays its surfaces anew must build none out of the folder that is moving.
          leaving.add(name)
          await takeDown(name)
        })
      } finally {
        if (coming !== null) {
          leaving.delete(coming)
          followDev()
          behind.addons.wake(coming)
        }
      }
    },

    async remove(_from, name) {
      // A folder that no add-on can have is only moved: nothing of it ever ran.
      if (!usable(name)) return remove(name)
      // An update on its way would bring it back, switched on.
      if (leaving.has(name)) return refuse('busy')
      leaving.add(name)
      try {
        behind.addons.forget(name)
        await takeDown(name)
        return await remove(name)
      } finally {
        leaving.delete(name)
        behind.addons.wake(name)
        followDev()
      }
    },

    async toggle(_from, name, on, consent = null) {
      const asks = on === true ? unseen(name, consent) : null
      if (asks) return { asks: { manifest: asks } }
      const answer = toggle(name, on, consent !== null)
      if (!failed(answer)) await switched(name, on)
      followDev()
      return answer
    },

    async reload() {
      followDev()
      await behind.addons.reload()
    },

    protocol: (_from, name) => usable(name) ? readLog(name) : null,
    async exportLog(from, name, label) {
      if (!usable(name)) return refuse('name')
      const text = readLog(name)
      if (text === null) return refuse('read')
      const owner = windowOf(from)
      const file = owner && await pickSave(owner, name, label, 'log')
      if (!file) return { canceled: true }
      try {
        writeFile(file, text)
        return { ok: true }
      } catch (error) {
        return refuse('disk', error)
      }
    },
    devtools: (_from, name) => devOf(name) && behind.addons.devtools(name),

    values: (_from, name) => settingsOf(name),
    tune(_from, name, id, value) {
      const answer = tune(name, id, value)
      if (!failed(answer)) behind.addons.tellTuned(name, answer.values as Values)
      return answer
    },
  },
} satisfies Handlers
