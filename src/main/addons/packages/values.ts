import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { AddonRow, AddonValue, Manifest } from '../../../common/addons'
import { failed, type Failure, type Or } from '../../../common/records'
import { isRow, type Row } from '../../../common/row'
import { errorKind, rescue, standing, writeJson } from '../../files'
import { refuse } from '../../library/disk'
import { doing, steps, type Step } from '../../settings'
import { CODES } from './manifest'
import { fits } from './rows'
import { readOne, usable } from './shelf'
import { change, entries, put } from './switches'

// What the author sets for an add-on: for the program in the file of the switches, for a volume in a file beside it. The
// add-on only reads it. The manifest's rows decide at every reading what a value may be.

export type Values = Record<string, AddonValue>

/** A value for each row: the one that is held where it fits, else the row's own. */
export const valuesOf = (rows: readonly AddonRow[], held: Row): Values =>
  Object.fromEntries(rows.map(row => [row.id, Object.hasOwn(held, row.id) && fits(row, held[row.id]) ? held[row.id] as AddonValue : row.default]))

const manifestAt = (name: string): Manifest | undefined => readOne(name).manifest
const rowsOf = (name: string): AddonRow[] => manifestAt(name)?.settings?.rows ?? []

// ---- For the program ----

interface Tuned extends Step { kind: 'addonSettings'; owner: string; id: string; value: AddonValue; name: string }

/** Null for a name that no add-on can have. */
export const settingsOf = (name: unknown): Values | null =>
  usable(name) ? valuesOf(rowsOf(name), entries()[name]?.settings ?? {}) : null

function writeValue(name: unknown, id: unknown, value: unknown): Or<{ row: AddonRow }> {
  if (!usable(name)) return refuse(CODES.name)
  const row = rowsOf(name).find(row => row.id === id)
  if (!row || !fits(row, value)) return refuse('field')
  return change(all => put(all, name, { settings: { ...all[name]?.settings, [row.id]: value } })) ?? { row }
}

/** Sets one value, as one step of the desk. */
export function tune(name: unknown, id: unknown, value: unknown): Or<{ name: string; values: Values }> {
  const before = settingsOf(name)
  const written = writeValue(name, id, value)
  if (failed(written)) return written
  const { row } = written
  const owner = name as string
  const stood = before![row.id]
  if (stood !== value) steps.push<Tuned>({ kind: 'addonSettings', owner, id: row.id, value: stood, name: row.label })
  return { name: owner, values: settingsOf(owner)! }
}

// A step whose add-on or row is gone passes over and holds nothing up; only the disk keeps one where it is.
doing<Tuned>('addonSettings', step => {
  const value = settingsOf(step.owner)?.[step.id] ?? step.value
  const written = writeValue(step.owner, step.id, step.value)
  return failed(written) && written.error.code === 'disk' ? false : { ...step, value, idle: failed(written) }
})

// ---- For a volume ----

interface BookTuned extends Step { kind: 'addonBook'; owner: string; dir: string; held: Row; name: string }

const bookFile = (name: string, dir: string) => join(dir, 'addons', `${name}.settings.json`)

/** What a volume's file holds. Throws where it is there and does not read: the defaults would show its values as gone. */
function bookHeld(name: string, dir: string, toWrite = false): Row {
  const { state, value: held } = standing(bookFile(name, dir), toWrite)
  if (state === 'missing' && held === undefined) return {}
  if (!isRow(held)) throw new Error('that file is there and would not read')
  return held
}

function heldOrNull(name: string, dir: string): Row | null {
  try {
    return bookHeld(name, dir, true)
  } catch {
    return null
  }
}

export const bookSettingsOf = (name: unknown, dir: string): Values | null => {
  if (!usable(name)) return null
  const rows = manifestAt(name)?.book?.rows
  return rows ? valuesOf(rows, bookHeld(name, dir)) : {}
}

/** Whether these can be an add-on's values at all. */
export const bookTakes = (name: unknown, values: unknown): boolean => usable(name) && isRow(values)

/** Writes what a volume's file is to hold; one that did not read moves aside first. */
function writeBook(name: string, dir: string, next: Row): Failure | null {
  const file = bookFile(name, dir)
  try {
    const { state, value } = standing(file)
    if (state !== 'missing' && (state !== 'sound' || !isRow(value))) rescue(file)
    writeJson(file, next)
    return null
  } catch (error) {
    return refuse('write', errorKind(error) ?? 'unknown')
  }
}

/**
 * Sets values for a volume, as one step of the desk; the file holds only those that differ from their row's own. A value
 * whose row is gone is passed over: the dialog may have been drawn before an update.
 */
export function bookTune(name: unknown, dir: string, values: unknown): Or<{ name: string; values: Values; changed: boolean }> {
  if (!usable(name) || !isRow(values)) return refuse('field')
  const book = manifestAt(name)?.book
  const rows = book?.rows ?? []
  const taken = rows.filter(row => Object.hasOwn(values, row.id) && fits(row, values[row.id]))
  const held = heldOrNull(name, dir)
  const next = { ...held }
  for (const { id, default: own } of taken) {
    if (values[id] === own) delete next[id]
    else next[id] = values[id]
  }
  const answer = { name, values: valuesOf(rows, next) }
  if (!taken.length || (held && JSON.stringify(next) === JSON.stringify(held))) return { ...answer, changed: false }
  const fault = writeBook(name, dir, next)
  if (fault) return fault
  steps.push<BookTuned>({ kind: 'addonBook', owner: name, dir, held: held ?? {}, name: book!.category.title })
  return { ...answer, changed: true }
}

doing<BookTuned>('addonBook', step => {
  const { owner, dir } = step
  // No folder is made where a volume is gone.
  if (!existsSync(join(dir, 'book.json'))) return { ...step, idle: true }
  const held = heldOrNull(owner, dir)
  return writeBook(owner, dir, step.held) ? false : { ...step, held: held ?? {}, idle: false }
})
