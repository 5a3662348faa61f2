import { readFileSync, statSync } from 'node:fs'
import { dirname } from 'node:path'
import { awaitUntil, errorKind, writeFile } from './whole'

/** A JSON file as it stands: `torn` holds no JSON, be it broken or still being written; `refused` is not given out by the system. */
export type Look =
  | { state: 'sound'; value: unknown; text: string }
  | { state: 'missing' | 'torn' | 'refused'; value?: unknown; error: Error }

function lookAt(file: string): Look {
  let text: string
  try {
    text = readFileSync(file, 'utf8')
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
 * The value a JSON file holds, unchecked, or the fallback where it is missing or would not read. Never fails and
 * never touches the file: what cannot be read stays for a later rescue.
 */
export function readJson(file: string, fallback: unknown): unknown {
  const look = lookAt(file)
  if (look.state === 'sound') return look.value
  warnOf(file, look)
  return fallback
}

function warnOf(file: string, look: Look): void {
  if (look.state === 'refused') console.warn(`${file} is not readable: ${look.error.message}`)
  if (look.state === 'torn') console.warn(`${file} is not valid JSON, the defaults apply: ${look.error.message}`)
}

/** Writes a value as JSON; what it answers, promises and throws is `writeFile`'s. */
export function writeJson(file: string, value: unknown, fresh = false): boolean {
  const text = `${JSON.stringify(value, null, 2)}\n`
  const written = writeFile(file, text, fresh)
  if (written && seen.has(file)) remember(file, text)
  return written
}

// ---- Lists and records that other programs write too ----

// Such a file may be missing or half written just now: a synchronising client deletes one before it lays the newer, or
// fills it bit by bit. Nobody may take that for an empty list, and write one over it.

/** So long a client may take to lay a file anew, in ms. One that is gone for longer was deleted. */
const LAYS = 60_000

/** What the files last held, in which folder, and since when they are no longer sound. */
const seen = new Map<string, { text: string; folder: string; since: number | null }>()
const remember = (file: string, text: string) => void seen.set(file, { text, folder: folderOf(file), since: null })
function folderOf(file: string): string {
  const found = statSync(dirname(file), { throwIfNoEntry: false })
  return found ? `${found.ino} ${found.birthtimeMs}` : ''
}

/**
 * A JSON file as it stands. Where it is not sound, its value is the one it last held in this run, as long as another
 * program may be laying it anew. Whoever is going to write it gives that program some 620 ms to come to an end.
 */
export function standing(file: string, toWrite = false): Look {
  let look = lookAt(file)
  const held = look.state === 'sound' ? undefined : heldOf(file)
  if (toWrite && (look.state === 'torn' || (look.state === 'missing' && held !== undefined))) {
    awaitUntil(() => (look = lookAt(file)).state === 'sound')
  }
  if (look.state === 'sound') remember(file, look.text)
  else {
    warnOf(file, look)
    look.value = held
  }
  return look
}

function heldOf(file: string): unknown {
  const held = seen.get(file)
  if (!held) return undefined
  held.since ??= Date.now()
  // Another project may have come to lie under the same name.
  if (Date.now() - held.since <= LAYS && held.folder === folderOf(file)) return parse(held.text)
  seen.delete(file)
  return undefined
}
