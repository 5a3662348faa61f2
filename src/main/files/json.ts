import { statSync } from 'node:fs'
import { dirname } from 'node:path'
import { mustAnswer } from './reach'
import { CHAPTER_MOST, readRegular, RECORD_MOST } from './regular'
import { awaitUntil, errorKind, replaceFile, writeFile } from './whole'

/** A JSON file as it stands: `torn` holds no JSON, be it broken or still being written; `refused` is not given out by the system. */
export type Look =
  | { state: 'sound'; value: unknown; text: string }
  | { state: 'missing' | 'torn' | 'refused'; value?: unknown; error: Error }

function lookAt(file: string, linked: boolean, most = RECORD_MOST): Look {
  let text: string
  try {
    text = readRegular(file, most, linked).toString('utf8')
  } catch (error) {
    return { state: errorKind(error) === 'ENOENT' ? 'missing' : 'refused', error: error as Error }
  }
  try {
    return { state: 'sound', value: parse(text), text }
  } catch (error) {
    return { state: 'torn', error: error as Error }
  }
}

/** Text editors of other systems put a byte-order mark in front. */
const parse = (text: string): unknown => JSON.parse(text.startsWith('\uFEFF') ? text.slice(1) : text)

/**
 * The value a JSON file of the program's own holds, unchecked, or the fallback where it is missing or would not read. Never
 * fails and never touches the file: what cannot be read stays for a later rescue.
 */
export const readJson = (file: string, fallback: unknown): unknown => valueIn(file, fallback, lookAt(file, true))

/** The same of a file in a project, which may come from a stranger. */
export const readGiven = (file: string, most?: number): unknown => valueIn(file, null, lookAt(file, false, most))

function valueIn(file: string, fallback: unknown, look: Look): unknown {
  if (look.state === 'sound') return look.value
  warnOf(file, look)
  return fallback
}

function warnOf(file: string, look: Look): void {
  // A file that a kill broke off before it took its place was never whole.
  if (file.endsWith('.tmp')) return
  if (look.state === 'refused') console.warn(`${file} is not readable: ${look.error.message}`)
  if (look.state === 'torn') console.warn(`${file} is not valid JSON, the defaults apply: ${look.error.message}`)
}

/** Writes a value as JSON; what it answers, promises and throws is `writeFile`'s. */
export function writeJson(file: string, value: unknown, fresh = false): boolean {
  const text = textOf(value)
  const written = writeFile(file, text, fresh)
  if (written && seen.has(file)) remember(file, text)
  return written
}

/** Writes a value as JSON over the file that the caller knows, as `replaceFile` does. Answers the text written, null where it is another file by then. */
export function replaceJson(file: string, value: unknown, still: (temporary: string) => boolean): string | null {
  const text = textOf(value)
  if (!replaceFile(file, text, still)) return null
  if (seen.has(file)) remember(file, text)
  return text
}

function textOf(value: unknown): string {
  const text = `${JSON.stringify(value, null, 2)}\n`
  if (Buffer.byteLength(text) > CHAPTER_MOST) throw new Error('More than any program would read again.')
  return text
}

// ---- Lists and records that other programs write too ----

// Such a file may be missing or half written just now: a synchronising client deletes one before it lays the newer, or
// fills it bit by bit. Nobody may take that for an empty list, and write one over it.

/** So long a client may take to lay a file anew, in ms. One that is gone for longer was deleted. */
const LAYS = 60_000
/** One that was not sound for longer than this is not waited for. */
const SOON = 1000

/** What a file last held, null for one that was never sound, in which folder, and since when it is not sound. */
interface Seen { text: string | null; folder: string; since: number | null }
const seen = new Map<string, Seen>()
const remember = (file: string, text: string) => void seen.set(file, { text, folder: folderOf(file), since: null })

/** What tells a file's folder from another one under its name; `known` where the system does not say, as of a drive that went. */
function folderOf(file: string, known = ''): string {
  try {
    mustAnswer(file)
    const found = statSync(dirname(file), { throwIfNoEntry: false })
    return found ? `${found.ino} ${found.birthtimeMs}` : ''
  } catch {
    return known
  }
}

/**
 * A JSON file as it stands. Where it is not sound, its value is the one it last held in this run, as long as another
 * program may be laying it anew. The `patient` give that program some 620 ms to come to an end, as does whoever will write.
 * A link is read only as one of the program's `own` files.
 */
export function standing(file: string, patient = false, own = false): Look {
  let look = lookAt(file, own)
  const held = look.state === 'sound' ? null : heldOf(file, look.state)
  if (patient && held && look.state !== 'refused' && performance.now() - held.since! < SOON) {
    awaitUntil(() => (look = lookAt(file, own)).state === 'sound')
  }
  if (look.state === 'sound') {
    remember(file, look.text)
    return look
  }
  warnOf(file, look)
  return { ...look, value: held?.text ? parse(held.text) : undefined }
}

/**
 * What such a file holds that is changed and written whole: undefined where none stands, null where one stands and does not
 * read. While another program lays it anew, readers go on with what it last held, and whoever is `toWrite` gets null: nobody
 * writes over what could not be read.
 */
export function heldIn(file: string, toWrite = false): unknown {
  const { state, value } = standing(file, toWrite)
  if (state === 'sound' || state === 'missing') return value
  return toWrite ? null : value ?? null
}

function heldOf(file: string, state: Look['state']): Seen | null {
  let held = seen.get(file) ?? null
  const folder = folderOf(file, held?.folder)
  // Another project may have come to lie under the same name.
  if (held && (held.folder !== folder || performance.now() - (held.since ?? Infinity) > LAYS)) held.text = null
  if (!held && state === 'torn') seen.set(file, held = { text: null, folder, since: null })
  if (held) held.since ??= performance.now()
  return held
}
