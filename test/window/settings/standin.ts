// The main process as the settings window sees it: a record that keeps what is written and tells of it. `sessionStorage.world`
// says what else there is, so that a reload opens the next window.
import { answers, hear } from '../page/standin'
import { DEFAULTS } from '../../../src/common/settings'
import { shippedFaces } from '../../../src/common/faces'

const world = JSON.parse(sessionStorage.world ?? '{}')
let settings = { ...DEFAULTS, mode: 'light', ...world.settings }
const general = ['ui', 'writing', 'langs', 'fonts', 'keys', 'paths', 'backup'].map(id => ({ id, zone: 'general' }))
const project = world.project ? ['project', 'dict', 'waved', 'sources'].map(id => ({ id, zone: 'project' })) : []

Object.assign(answers, {
  'settings.all': () => settings,
  'settings.defaults': () => DEFAULTS,
  'settings.set': (key: string, value: unknown) => {
    if (world.refuses?.includes(key)) return false
    settings = { ...settings, [key]: value }
    hear('settings.onChanged', settings)
    return true
  },
  'settings.context': () => ({
    version: '1.0.0', appDir: '/home/greta/.config/calvenor', project: world.project ?? null, books: [], bookDir: null, zone: null, cat: null,
    backup: { every: [5, 15, 30, 60, 'close'], keep: [10, 20, 50, 100], keepMin: 1, keepMax: 999, age: [7, 30, 90, 365] },
    categories: [...general, { id: 'about', zone: 'general', foot: true }, ...project, ...world.categories ?? []],
    ...world.context,
  }),
  'project.set': (_dir: string, fields: object) => ({ written: fields, back: {} }),
  'checks.entries': () => world.checks ?? [],
  'grammar.state': () => ({ has: false, busy: false, weight: 13.7 }),
  'grammar.packs': () => [],
  'grammar.waved': () => [],
  'spelling.words': () => [],
  'fonts.list': () => world.fonts ?? [],
  'fonts.entries': () => [...shippedFaces(), ...world.faces ?? []],
  'addon.values': (name: string) => world.values?.[name] ?? null,
  'addon.tune': (name: string, id: string, value: unknown) => ({ name, values: { ...world.values[name], [id]: value } }),
  textsList: () => ['de', 'en'],
  'steps.undo': () => false,
  'steps.redo': () => false,
  pickFolder: () => '/home/greta/Texte',
})
document.body.className = 'settings'
