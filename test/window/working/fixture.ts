import { library } from './library'
import { goto, rooms, setRailFrom, settings, state } from '../../../src/window/working'
import '../../../src/window/working/main'

// The working window without the program. Its desk and its add-ons only note what they were asked.

const done: string[] = []
const note = (what: string) => () => { done.push(what) }
Object.assign(rooms.desk, {
  keepPlace: note('keep'), saveChapter: note('save'), repaginate: note('pour'), repourEditors: note('pour'), checksSwitched: note('checks'),
  zoomSheet: (scale: number) => { done.push(`sheet ${scale}`) },
  revealSpot: async () => ({ went: true }),
  writeChanges: () => { throw new Error('torn') },
})
Object.assign(rooms.addons, { openAddons: () => goto('addons') })
Object.assign(rooms.workspace, {
  async openAddon(name: string) {
    if (name === 'acme.gone') throw new Error('switched off')
    state.addon = name
    goto('addon')
  },
})
Object.assign(window, {
  state, done, library, settings, setRailFrom,
  /** Where the author stands, in one word. */
  at: () => [state.view, state.project?.name, state.book?.title].filter(Boolean).join(' '),
})
