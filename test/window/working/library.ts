/*
 * Registers canned answers by name when it is imported, so a test page needs to load it before the
 * window asks anything. Settings live in one variable that settings.set replaces and announces,
 * while the shelf is read from the exported library object at each question. A test can therefore
 * change that object and have the window see it at its next books.list.
 */
import { answers, hear } from '../page/standin'
import { DEFAULTS } from '../../../src/common/settings'
import type { ProjectSummary, VolumeRecord } from '../../../src/common/records'

// What a main process answers the working window: a library of projects, one with two volumes, and two add-ons. The
// page's storage says how the last run ended.

const ended = JSON.parse(sessionStorage.getItem('ended') ?? '{}')
const project = (name: string, broken: ProjectSummary['broken'] = null) => ({ id: name, dir: `/${name}`, name, broken, books: 1, modified: 0 }) as ProjectSummary
const volume = (title: string) => ({ id: title, dir: `/Winter/books/${title}`, title, subtitle: '', kind: 'book', checks: {}, pageFormat: 'large', cover: null, modified: 0 }) as unknown as VolumeRecord
export const library = { projects: [project('Winter'), project('Sommer'), project('Weg', 'missing')], books: [volume('Eins'), volume('Zwei')] }

/**
 * The order matters: what the last run left wins over the English set here, which wins over the
 * defaults.
 */
let settings = { ...DEFAULTS, lang: 'en', ...ended }
answers['settings.all'] = () => settings
answers['settings.set'] = (key: string, value: unknown) => {
  settings = { ...settings, [key]: value }
  // Sent in a later task, so the answer returns before the change is heard. Two sets in one go are
  // both announced with the state after the second.
  setTimeout(() => hear('settings.onChanged', settings))
  return true
}
answers['library.list'] = () => library.projects
// A copy, so a later change to library reaches the page by asking again and not through a record
// it already holds. Folders other than /Winter, such as /Sommer, have an empty shelf.
answers['books.list'] = (dir: string) => dir === '/Winter' ? structuredClone(library.books) : []
// A volume opens empty, and stays so.
answers['manuscript.read'] = () => ({ tree: [], open: null, problems: [], mtime: 0 })
answers['manuscript.create'] = () => ({ error: { code: 'write' } })
answers['manuscript.seconds'] = () => ({ counts: {}, lone: [] })
answers['treeMarks.entries'] = () => []
answers['grammar.state'] = () => ({ has: false, busy: false, weight: 0 })
answers['editor.names'] = () => ['acme.map']
answers['fonts.list'] = () => []
answers['fonts.entries'] = () => []
answers['marks.entries'] = () => []
// The blank title of acme.time is deliberate input: its button on the rail must then be labelled
// with the owner's name.
answers['addon.list'] = () => ({ addons: [], panels: [], rail: [
  { owner: 'acme.map', value: { icon: 'map', title: 'Map' } }, { owner: 'acme.time', value: { icon: 'timeline', title: ' ' } },
] })
answers['editor.running'] = () => ['acme.map']
