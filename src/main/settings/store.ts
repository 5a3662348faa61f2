import { existsSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { isRow } from '../../common/row'
import { DEFAULTS, type Settings } from '../../common/settings'
import { readJson, standing, writeJson } from '../files/json'
import { awaitUntil, rescue } from '../files/whole'
import { doing, steps, type Step } from './steps'
import { settingsFrom, VALID, type Key } from './record'

// The one owner of `settings.json`. Every change is on the disk before the call that made it returns. It tells no
// window: whoever changes what windows show says so.

export const KIND = 'settings'
/** A step of the settings: each key it changed, with the value from before. */
export interface SettingsStep extends Step { kind: typeof KIND; values: Partial<Settings> }

/** Turned notch by notch: a run of writes of one of these is one step. */
const TURNED = ['uiScale', 'sheetScale']
/** After this pause a turn has ended, in ms. */
const STEP_QUIET = 1500
/** Sizes one drags and places one stood at: no step could bring the author back there. */
const NO_STEP: readonly string[] = [
  'setupDone', 'newProjectDir', 'windowSize', 'dialogSize', 'dialogRows', 'sidebarWidth', 'annexWidth', 'settingsPlace', 'lastPlace', 'lastView',
] satisfies Key[]
/** Folders have no default to go back to: a reset would forget where the backups lie. */
const KEPT: readonly string[] = ['newProjectDir', 'backupDir'] satisfies Key[]

let file = ''
let values = DEFAULTS
/** An unusable file stands in the way and could not be moved aside: it is never written over. */
let sealed = false
let found = false
let place: { project: string | null; book: string | null } = { project: null, book: null }
/** The disk refused the last place: the next write brings it along. */
let placeOwed = false
let openKeys = ''
let openAt = -Infinity

/** Reads the record out of the user-data folder and writes nothing. An unusable file is moved aside first. */
export function load(folder: string): Settings {
  file = join(folder, 'settings.json')
  sealed = placeOwed = false
  closeStep()
  // Where a library lies the author has been here before: a sync client may be laying the record anew.
  if (existsSync(join(folder, 'library.json'))) awaitUntil(() => existsSync(file))
  const stored = standing(file, true, true).value
  found = isRow(stored)
  values = isRow(stored) ? settingsFrom(stored) : DEFAULTS
  takePlace(values.lastPlace)
  if (!found && existsSync(file)) setAside()
  return all()
}

/** The record that was missing at the start has come since: what changes now is a change of that one. */
function comeLate(): void {
  if (!isRow(readJson(file, null))) return
  const now = place
  load(folder())
  place = now
}

function setAside(): void {
  try {
    console.warn(`settings.json was unusable and is now ${basename(rescue(file))}.`)
  } catch (error) {
    sealed = true
    console.warn(`settings.json could not be moved aside: ${(error as Error).message}`)
  }
}

/** Whether there is a record; without one the author has chosen nothing yet. */
export const stood = (): boolean => found

/** The user-data folder, where the record lies. */
export const folder = (): string => dirname(file)

/** A copy of the whole record. */
export const all = (): Settings => structuredClone(values)

/**
 * The project and the volume that are open, null for none. A fact of this run, whatever became of its write: whoever wants
 * to know where the author stands asks here. The setting `lastPlace` only says where the next start leads.
 */
export const openPlace = (): Readonly<typeof place> => place

/** The author stands in a project, or in none, before a window has said so by that setting. */
export function standIn(project: string | null): void {
  place = { project, book: null }
}

function takePlace({ project = null, book = null }: Settings['lastPlace']): void {
  place = { project, book }
}

/** Writes one key, with a step. False where the value is refused or did not reach the disk. */
export function set(key: string, value: unknown): boolean {
  if (!isValid(key, value)) {
    console.warn(`settings.json: ${key} rejected.`, value)
    return false
  }
  return put({ [key]: value })
}

/**
 * Writes several keys at once and, where `remember` is set, lays one step for them. What is unknown or refused by its
 * check is dropped. True where all of it is on the disk or there was nothing to write.
 */
export function put(wanted: Record<string, unknown>, remember = true): boolean {
  if (!found && !sealed) comeLate()
  if (isValid('lastPlace', wanted.lastPlace)) takePlace(wanted.lastPlace as Settings['lastPlace'])
  const changes = Object.entries(wanted).filter(([key, value]) => isValid(key, value) && !equal(value, values[key]))
  if (!changes.length && !placeOwed) return true
  const before = values
  values = { ...values, ...Object.fromEntries(changes) }
  const refused = (why: string) => {
    placeOwed ||= !equal(values.lastPlace, before.lastPlace)
    values = { ...before, lastPlace: values.lastPlace }
    console.warn(why)
    return false
  }
  if (sealed) return refused('settings.json is sealed: the unusable file could not be moved aside.')
  try {
    const theme = values.theme === before.theme ? themeOnDisk() ?? values.theme : values.theme
    writeJson(file, { ...values, theme })
    placeOwed = false
    found = true
  } catch (error) {
    return refused(`settings.json is not writable: ${(error as Error).message}`)
  }
  if (remember) pushStep(before, changes.map(([key]) => key as Key).filter(key => !NO_STEP.includes(key)))
  return true
}

/** Puts these keys back to their defaults, in one write and one step. */
export function reset(keys: unknown): boolean {
  const kept = (Array.isArray(keys) ? keys : []).filter(key => Object.hasOwn(DEFAULTS, key) && !KEPT.includes(key)) as Key[]
  return put(Object.fromEntries(kept.map(key => [key, DEFAULTS[key]])))
}

/** Takes over a theme that a companion program wrote into the file. True where it is another one than before. */
export function takeTheme(): boolean {
  const theme = themeOnDisk()
  if (theme === null || theme === values.theme) return false
  values = { ...values, theme }
  return true
}

/** Ends the turn that is under way: the next write of the same key is a step of its own. */
export function closeStep(): void {
  openKeys = ''
  openAt = -Infinity
}

function pushStep(before: Settings, keys: Key[]): void {
  if (!keys.length) return
  const joined = keys.join(',')
  const turns = TURNED.includes(joined) && joined === openKeys && Date.now() - openAt < STEP_QUIET
  if (!turns) steps.push<SettingsStep>({ kind: KIND, values: pick(before, keys) })
  openKeys = joined
  openAt = Date.now()
}

doing<SettingsStep>(KIND, step => {
  const keys = Object.keys(step.values) as Key[]
  const back = pick(values, keys)
  closeStep()
  return put(step.values, false) && { kind: KIND, values: back, idle: equal(back, pick(values, keys)) }
})

/** The file's theme where it could be chosen. One that differs from the held one came from outside. */
function themeOnDisk(): string | null {
  const stored = readJson(file, null)
  return isRow(stored) && VALID.theme(stored.theme) ? stored.theme as string : null
}

const isValid = (key: string, value: unknown): key is Key => Object.hasOwn(VALID, key) && VALID[key as Key](value)
const equal = (one: unknown, other: unknown): boolean => JSON.stringify(one) === JSON.stringify(other)
const pick = (from: Settings, keys: Key[]): Partial<Settings> => Object.fromEntries(keys.map(key => [key, from[key]]))
