// The main process as the settings window sees it: a record that keeps what is written and tells of it. `sessionStorage.world`
// says what else there is, so that a reload opens the next window.
import { answers, hear } from '../page/standin'
import { DEFAULTS } from '../../../src/common/settings'
import { shippedFaces } from '../../../src/common/faces'
import { COMMANDS } from '../../../src/common/keys'

const world = JSON.parse(sessionStorage.world ?? '{}')
/**
 * Later spreads win: `world.settings` can override the light mode, which in turn overrides the
 * defaults.
 */
let settings = { ...DEFAULTS, mode: 'light', ...world.settings }
const general = ['ui', 'writing', 'langs', 'fonts', 'keys', 'paths', 'backup'].map(id => ({ id, zone: 'general' }))
/**
 * Without a project in `world` these categories are missing from the context altogether.
 */
const project = world.project ? ['project', 'dict', 'waved', 'sources'].map(id => ({ id, zone: 'project' })) : []

let words: string[] = world.words ?? []
let waved: { rule: string; text: string | null; message: string }[] = world.waved ?? []
let packs = [{ tag: 'de-DE', there: true, weight: 3.4 }, { tag: 'en-US', there: false, weight: 10.3 }]
/** A package has come or gone. */
const have = (tag: string, there: boolean) => {
  // Builds a new list in which only the pack with this tag changes. After `have('en-US', true)`
  // both packs are there, so `grammar.state` answers `has: true`. An unknown tag changes nothing,
  // yet the event is still sent.
  packs = packs.map(pack => pack.tag === tag ? { ...pack, there, fetched: there } : pack)
  hear('grammar.onLoaded', true)
}
// As a global, `have` can be called from outside this module to let a package come or go while the
// window is open.
Object.assign(window, { have })

// Entries already in `answers` under the same name are replaced. Settings, words, waved findings
// and packs live in the variables above and last until a reload. `project.set` and `addon.tune`
// only answer with the changed values and store nothing, so a later `addon.values` still gives
// what `world` held.
Object.assign(answers, {
  'settings.all': () => settings,
  'settings.defaults': () => DEFAULTS,
  'settings.set': (key: string, value: unknown) => {
    // A refused key returns before the record changes and before anyone is told, so listeners
    // never hear of a value that was not kept.
    if (world.refuses?.includes(key)) return false
    settings = { ...settings, [key]: value }
    // Sent after the record is replaced, so listeners receive the new settings.
    hear('settings.onChanged', settings)
    return true
  },
  'settings.context': () => ({
    version: '1.0.0', updates: true, appDir: '/home/greta/.config/calvenor', project: world.project ?? null, books: world.books ?? [], bookDir: null, zone: null, cat: null,
    backup: { every: [5, 15, 30, 60, 'close'], keep: [10, 20, 50, 100], keepMin: 1, keepMax: 999, age: [7, 30, 90, 365] },
    categories: [...general, { id: 'about', zone: 'general', foot: true }, ...project, ...world.categories ?? []],
    ...world.context,
  }),
  'settings.reset': () => !world.full,
  'dialog.open': () => world.sure ?? null,
  'project.set': (_dir: string, fields: object) => ({ written: fields, back: {} }),
  'checks.entries': () => world.checks ?? [],
  'keys.commands': () => [...COMMANDS, ...world.commands ?? []],
  'grammar.state': () => ({ has: packs.every(({ there }) => there), busy: false, weight: 13.7 }),
  'grammar.packs': () => packs,
  'grammar.drop': (tag: string) => { have(tag, false); return { done: true } },
  'grammar.waved': () => waved,
  'grammar.unwave': (_dir: string, rule: string, text: string | null) => {
    // An entry goes only if rule and text both match. A null text matches only an entry whose text
    // is null, so other entries of the same rule stay.
    waved = waved.filter(one => one.rule !== rule || one.text !== text)
    hear('grammar.onChanged')
    return true
  },
  'spelling.words': () => words,
  'spelling.learn': (_dir: string, word: string) => {
    if (world.full) return false
    // German collation puts `Öl` between `Ofen` and `Orden`, where a plain sort would place it
    // after `Z`. Sorting a fresh array leaves the former list untouched.
    words = [...words, word].sort(new Intl.Collator('de').compare)
    return true
  },
  'spelling.forget': (_dir: string, word: string) => { words = words.filter(one => one !== word); return true },
  'fonts.list': () => world.fonts ?? [],
  'fonts.usage': () => world.uses ?? [],
  'fonts.entries': () => [...shippedFaces(), ...world.faces ?? []],
  'addon.values': (name: string) => world.values?.[name] ?? null,
  'addon.tune': (name: string, id: string, value: unknown) => ({ name, values: { ...world.values[name], [id]: value } }),
  textsList: () => ['de', 'en'],
  'steps.undo': () => false,
  'steps.redo': () => false,
  pickFolder: () => '/home/greta/Texte',
})
document.title = 'Calvenor Writing'
document.body.className = 'settings'
