import { basename, join } from 'node:path'
import type { Manifest } from '../../../common/addons'
import { failed, messageOf, type Failure, type Fall, type Or } from '../../../common/records'
import { isRow, type Row } from '../../../common/row'
import { rescue, standing, writeJson } from '../../files'
import { refuse } from '../../library/disk'
import { ground } from './ground'

// What the author decided about each add-on. The file's order is the order in which they were switched on. Another
// program may write it while this one runs, so it is read at every question.

/** `from` is `catalog` or `file`; without it nobody installed the add-on. `at` is the version the author agreed to. */
export interface Entry { on: boolean; from: string | null; at: string | null }
interface Held extends Partial<Record<keyof Entry, unknown>> { settings?: Row | null; /** The permissions the author has agreed to. */ needs?: unknown; fell?: unknown; [more: string]: unknown }
export type Entries = Record<string, Held>

const file = () => join(ground.data, 'addons.json')

const isText = (value: unknown) => value == null || typeof value === 'string'
const isEntry = (entry: unknown): boolean => isRow(entry)
  && (entry.on == null || typeof entry.on === 'boolean') && isText(entry.from)
  && (entry.at == null || (typeof entry.at === 'string' && /^\d+\.\d+\.\d+$/.test(entry.at)))
  && (entry.settings == null || isRow(entry.settings))

interface Look { state: 'missing' | 'damaged' | 'sound'; entries: Entries }

/**
 * The file as it stands. One entry out of form damages the whole: mended field by field it would look like decisions of
 * the author's. A file that is there and would not be read is a refusal, and no empty file. For a write, what it last held
 * goes on while another program lays it anew.
 */
function look(toWrite = false): Or<Look> {
  const found = standing(file(), toWrite)
  if (found.state === 'refused') return refuse('disk', found.error)
  const entries = entriesIn(found.value)
  if (found.state === 'sound') return { state: entries ? 'sound' : 'damaged', entries: entries ?? {} }
  return { state: found.state === 'torn' ? 'damaged' : 'missing', entries: toWrite && entries || {} }
}

const entriesIn = (held: unknown): Entries | null =>
  isRow(held) && isRow(held.addons) && Object.values(held.addons).every(isEntry) ? held.addons as Entries : null

/** Every entry, for a question; none where the file does not read. What is written goes through `change`. */
export function entries(): Entries {
  const held = look()
  return failed(held) ? {} : held.entries
}

export function entryOf(all: Entries, id: string): Entry {
  const { on, from, at } = all[id] ?? {}
  return { on: on === true, from: typeof from === 'string' ? from : null, at: typeof at === 'string' ? at : null }
}

const FALLS = ['threw', 'looped', 'crashed', 'slow', 'keys', 'cover', 'shut'] as const
/** Why the program switched an add-on off, where that was the last to turn its switch. */
export function fallOf(all: Entries, id: string): Fall | null {
  const { fell } = all[id] ?? {}
  const why = isRow(fell) && FALLS.find(one => one === fell.why)
  return why ? { why, message: typeof fell.message === 'string' ? fell.message : '' } : null
}

/** The author's switch alone, whatever else keeps an add-on still just now. */
export const switchedOn = (id: string): boolean => entryOf(entries(), id).on

/**
 * Whether an add-on's manifest asks for more than the author has agreed to: its files were changed by hand, or by whoever
 * writes them. Entries of earlier versions do not say what that was.
 */
export function asksMore(all: Entries, id: string, needs: Manifest['needs']): boolean {
  const agreed = all[id]?.needs
  return Array.isArray(agreed) && needs.some(({ need }) => !agreed.includes(need))
}

/** The ids in the order in which the add-ons were switched on. */
export const switchOrder = (): string[] => Object.keys(entries())

/** Changes an entry and keeps what else it holds. One that goes on moves to the end. */
export function put(all: Entries, id: string, changes: Held): void {
  const entry = { ...all[id], ...entryOf(all, id), ...changes }
  if (entry.on && !entryOf(all, id).on) delete all[id]
  all[id] = entry
}

/** Reads the file, changes its entries and writes it, in one turn. Answers the fault where it did not come to that. */
export function change(alter: (all: Entries) => void): Failure | null {
  const held = look(true)
  if (failed(held)) return held
  try {
    if (held.state === 'damaged') console.warn(`addons.json was unusable and is now ${basename(rescue(file()))}.`)
  } catch (error) {
    console.error(`addons.json could not be moved aside: ${messageOf(error)}`)
    return refuse('disk', error)
  }
  const before = switchesIn(held.entries)
  alter(held.entries)
  try {
    writeJson(file(), { format: 1, addons: held.entries })
  } catch (error) {
    console.error(`addons.json could not be written: ${messageOf(error)}`)
    return refuse('disk', error)
  }
  for (const [id, on] of turned(before, switchesIn(held.entries))) known?.set(id, on)
  return null
}

type Switches = Map<string, boolean>
const switchesIn = (all: Entries): Switches => new Map(Object.keys(all).map(id => [id, entryOf(all, id).on]))
const turned = (before: Switches, after: Switches): [id: string, on: boolean][] =>
  [...new Set([...before.keys(), ...after.keys()])].map((id): [string, boolean] => [id, after.get(id) ?? false])
    .filter(([id, on]) => on !== (before.get(id) ?? false))

/** The switches as this program last knew them; none before the first look. */
let known: Switches | null = null

/** The switches that another program has turned since the last look, each told once. */
export function switchedOutside(): { name: string; on: boolean }[] {
  const held = look()
  if (failed(held) || held.state !== 'sound') {
    known ??= new Map()
    return []
  }
  const now = switchesIn(held.entries)
  const told = known ? turned(known, now) : []
  known = now
  return told.map(([name, on]) => ({ name, on }))
}
