// The bridge of a dialog's page without a main process behind it. What the dialog tells is kept in `told`; the spec
// and the settings lie in the tab's own store, so that a reload opens the next dialog.
import type { Api } from '../../../src/common/bridge'
import { DEFAULTS } from '../../../src/common/settings'

const { spec, settings, taken = [], refusal = null } = JSON.parse(sessionStorage.dialog ?? '{}')
const told: unknown[][] = []
const heard: Record<string, (...args: any[]) => void> = {}
const tell = (kind: string) => (...args: unknown[]) => { told.push([kind, ...args]) }
const hear = (kind: string) => (fn: () => void) => { heard[kind] = fn }
const rest = (milliseconds: number) => new Promise(done => setTimeout(done, milliseconds))
const fetched = async (path: string) => (await fetch(path)).json()

const api = {
  dialog: { spec: async () => spec ?? null, ready: tell('ready'), done: tell('done'), hole: async () => {}, open: (asked: object) => { tell('open')(asked); return (globalThis as any).replied } },
  window: { ground() {}, control: tell('control'), onState: hear('state'), onVeilClick: hear('veil') },
  settings: { all: async () => ({ ...DEFAULTS, mode: 'light', ...settings }), set: async (...args: unknown[]) => { tell('set')(...args); return true }, onChanged: hear('settings') },
  palettes: () => fetched('/assets/palettes.json'),
  texts: (lang: string) => fetched(`/texts/${lang}.json`),
  pickFolder: async (start: string) => { tell('pickFolder')(start); return '/home/greta/Texte' },
  openWeb: tell('openWeb'),
  addon: {
    over() {}, protocol: async () => spec.log,
    tune: async (name: string, id: string, value: unknown) => {
      tell('tune')(name, id, value)
      if (String(value).includes('\u200b')) return { error: { code: 'field' } }
      spec.values[id] = value
      return { name, values: { ...spec.values } }
    },
  },
  strip: { onElsewhere() {} },
  update: {
    // Answered when the test says so.
    run: () => { tell('run')(); return new Promise(done => { heard.run = done }) },
    onProgress: hear('progress'), onWritten: hear('written'), onBroke: hear('broke'),
  },
  terms: async () => 'First line\nof one paragraph.\n\n \nSecond.\n',
  library: {
    // The shorter the name, the longer the disk thinks: answers come in the wrong order.
    exists: async (parent: string, name: string) => { await rest(60 / name.length); return taken.includes(`${parent}/${name}`) },
    create: async (fields: { name: string; parent: string }) => {
      tell('create')(fields)
      await rest(40)
      return refusal ? { error: refusal } : { dir: `${fields.parent}/${fields.name}` }
    },
  },
} as unknown as Api

Object.assign(globalThis, { api, told, heard })
document.title = 'Calvenor Writing'
document.body.className = 'dialog'
