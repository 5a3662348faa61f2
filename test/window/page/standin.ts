import { BRIDGE } from '../../../src/common/bridge'
import { FORMATS } from '../../../src/common/export'
import { FILTERS } from '../../../src/common/findfilters'
import { COMMANDS } from '../../../src/common/keys'
import { DEFAULTS } from '../../../src/common/settings'
import palettes from '../../../src/assets/palettes.json'

// A stand-in for the bridge, for pages that are drawn without the program behind them. It answers what `answers` holds,
// writes down every call in `told`, and lets a test speak for the main process with `hear`.

type Fn = (...args: any[]) => unknown
export const told: [kind: string, ...args: unknown[]][] = []
export const answers: Record<string, Fn> = {
  palettes: () => palettes,
  'settings.all': () => ({ ...DEFAULTS, setupDone: true }),
  'settings.set': () => true,
  'keys.commands': () => COMMANDS,
  'finds.filters': () => FILTERS,
  'export.formats': () => FORMATS,
  texts: (lang: string) => fetch(`/texts/${lang}.json`).then(answer => answer.json()),
}
const listeners: Record<string, Fn[]> = {}
export const hear = (kind: string, ...args: unknown[]): void => { for (const fn of listeners[kind] ?? []) fn(...args) }

const member = (kind: string, shape: string): Fn => {
  if (shape === 'hear') return (fn: Fn) => { (listeners[kind] ??= []).push(fn) }
  return (...args) => {
    told.push([kind, ...args])
    const answer = answers[kind]?.(...args)
    return shape === 'ask' ? Promise.resolve(answer) : answer
  }
}

const api: Record<string, unknown> = {}
for (const [name, family] of Object.entries(BRIDGE) as [string, any][]) {
  api[name] = typeof family.shape === 'string' ? member(name, family.shape)
    : Object.fromEntries(Object.entries(family).map(([key, row]: [string, any]) => [key, member(`${name}.${key}`, row.shape)]))
}
Object.assign(window, { api, told, answers, hear })
