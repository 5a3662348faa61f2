import { answers } from '../page/standin'
import type { ProjectSummary, VolumeRecord } from '../../../src/common/records'
import { setKeys } from '../../../src/window/page'
import { goto, hang, state } from '../../../src/window/working'
import '../../../src/window/working/main'

// The working window without the program and without its rooms: a project of two volumes, and a desk that only counts.

const project = (name: string, broken: ProjectSummary['broken'] = null) => ({ dir: `/${name}`, name, broken }) as ProjectSummary
const volume = (name: string) => ({ dir: `/Winter/books/${name}`, title: name, kind: 'book', checks: {}, pageFormat: 'a5' }) as unknown as VolumeRecord
const books = [volume('Eins'), volume('Zwei')]
const shelf = { projects: [project('Winter'), project('Sommer'), project('Weg', 'missing')] }

answers['library.list'] = () => shelf.projects
answers['addon.list'] = () => ({ addons: [], panels: [], rail: [
  { owner: 'acme.karte', value: { icon: 'map', title: 'Karte' } }, { owner: 'acme.zeit', value: { icon: 'timeline', title: ' ' } },
] })

export const done: string[] = []
const count = (what: string) => () => { done.push(what) }
hang('shelf', {
  reloadBooks: async () => {},
  books: () => state.project?.name === 'Winter' ? books : [],
  async openBook(book) { state.book = book; goto('manuscript') },
})
hang('desk', {
  keepPlace: count('keep'), saveChapter: count('save'), repaginate: count('pour'), checksSwitched: count('checks'),
  zoomSheet: scale => { done.push(`sheet ${scale}`) },
})
hang('addons', {
  openAddons: () => goto('addons'),
  async openAddon(name) {
    if (name === 'acme.gone') throw new Error('switched off')
    state.addon = name
    goto('addon')
  },
})
Object.assign(window, { state, done, goto, shelf, setKeys })
