import type { Owed } from '../../common/bridge'
import { keysNow } from '../../common/keys'
import type { Plain } from '../../common/port'
import { failed } from '../../common/records'
import type { Settings } from '../../common/settings'
import { api, commandsHeld, keyText, setKeys, showStrip, t } from '../page'
import { labelOf, type Row } from './row'
import { refresh, run, state } from './state'

// What a row holds, what it falls back to, and how it is written: at once, straight into its file. A state of changed
// but not yet saved does not exist.

const held = (key: string) => (state.stored as unknown as Record<string, Plain>)[key]
const born = (key: string) => (state.born as unknown as Record<string, Plain>)[key]
const take = (key: string, value: Plain) => { state.stored = { ...state.stored, [key]: value } as Settings }

export function valueOf(row: Row): Plain {
  if (row.value) return row.value()
  if (row.scope === 'keys') return state.stored.keys[row.id]
  if (row.scope === 'check') return state.stored.checks[row.id]
  if (row.scope === 'app') return held(row.id)
  if (row.scope === 'project') return (state.ctx.project as Record<string, Plain> | null)?.[row.id] ?? ''
  if (row.scope === 'addon') return state.addonValues[row.owner!]?.[row.key!]
  return undefined
}

/** What a settings key stands at. Conditions ask for it, since they name a key and not a row. */
export const effectiveOf = (key: string): Plain => held(key) ?? born(key)

export function defaultOf(row: Row): Plain {
  if (row.scope === 'keys') return row.command!.key
  if (row.scope === 'addon') return row.default
  if (row.scope === 'check') return true
  return row.plain || row.scope !== 'app' ? undefined : born(row.id)
}

/** Whether a row can be set back on its own. */
export const canReset = ({ scope, plain }: Row): boolean =>
  scope === 'keys' || scope === 'addon' || scope === 'check' || (scope === 'app' && !plain)

/** What a row's control shows. */
export const effective = (row: Row): Plain =>
  row.scope === 'keys' ? keysNow(state.stored.keys, commandsHeld).get(row.id) ?? '' : valueOf(row) ?? defaultOf(row)

export function differs(row: Row): boolean {
  const [value, fallback] = [valueOf(row), defaultOf(row)]
  return value !== undefined && fallback !== undefined && String(value) !== String(fallback)
}

// ---- Writing ----

/** Says why nothing was written. */
function refuse({ code, char = '', message = '' }: { code: string; char?: string; message?: string }): false {
  showStrip(`name.${code}`, { char, message })
  return false
}

/**
 * Writes a settings key, or says why not by `code`. The record takes the value before the change is heard of, so the
 * next keystroke works on it.
 */
export async function put(key: string, value: Plain, code = 'field'): Promise<boolean> {
  if (!await api.settings.set(key, value)) {
    // Why a folder cannot hold the backups has been said by then, like every failed backup.
    return key === 'backupDir' ? false : refuse({ code })
  }
  take(key, value)
  return true
}

async function writeValue(row: Row, value: Plain): Promise<boolean> {
  if (row.scope === 'app') return put(row.id, value)
  if (row.scope === 'keys') return writeKey(row, String(value))
  if (row.scope === 'check') {
    const { [row.id]: _, ...others } = state.stored.checks
    return put('checks', value === true ? others : { ...others, [row.id]: value })
  }
  if (row.scope === 'addon') {
    const answer = await api.addon.tune(row.owner!, row.key!, value)
    if (failed(answer) || !answer.values) return refuse({ code: 'field' })
    state.addonValues[row.owner!] = answer.values
    return true
  }
  const { project } = state.ctx
  if (row.scope !== 'project' || !project) return false
  const answer = await api.project.set(project.dir, { [row.id]: value })
  if (failed(answer)) return refuse(answer.error)
  state.ctx.project = { ...project, [row.id]: value }
  return true
}

/** What the writing of a typed row comes to, should this window go before it. */
export function callOf(row: Row, value: Plain): Owed | null {
  if (row.scope === 'app') return ['settings', 'set', row.id, value]
  if (row.scope === 'addon') return ['addon', 'tune', row.owner, row.key, value]
  return row.scope === 'project' && state.ctx.project ? ['project', 'set', state.ctx.project.dir, { [row.id]: value }] : null
}

/** Writes a row; whatever came of it, everything on screen then shows what is held. */
export function commit(row: Row, value: Plain): void {
  if (value !== undefined) void run(writeValue(row, value).then(refresh))
}

const isAddons = (id: string) => id.includes('/')

/**
 * Only what may be stored: what deviates from its command's default, and what belongs to an add-on that is off and may
 * come back.
 */
const tidyKeys = (keys: Record<string, string>): Record<string, string> => Object.fromEntries(Object.entries(keys).filter(([id, combination]) => {
  const command = commandsHeld.find(one => one.id === id)
  return command ? command.key !== combination : isAddons(id)
}))

/** Gives a command its key, '' for none. Whichever command had it goes without, in the same write. */
async function writeKey(row: Row, combination: string): Promise<boolean> {
  const { keys } = state.stored
  const holders = new Map([...Object.entries(keys).filter(([id]) => isAddons(id)), ...keysNow(keys, commandsHeld)])
  const loser = combination ? [...holders].find(([id, key]) => id !== row.id && key === combination)?.[0] : undefined
  const next = tidyKeys({ ...keys, [row.id]: combination, ...(loser === undefined ? {} : { [loser]: '' }) })
  if (!await put('keys', next)) return false
  setKeys(next)

  const combo = keyText(combination)
  const robbed = commandsHeld.find(({ id }) => id === loser)
  if (robbed) showStrip('set.keys.moved', { combo, label: robbed.label ?? t(`set.key.${robbed.id}`) })
  else showStrip(combination ? 'set.keys.set' : 'set.keys.cleared', { combo, label: labelOf(row) })
  return true
}
