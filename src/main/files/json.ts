import { readFileSync } from 'node:fs'
import { errorKind, writeFile } from './whole'

/**
 * The value a JSON file holds, unchecked, or the fallback where it is missing or would not read. Never fails and
 * never touches the file: what cannot be read stays for a later rescue.
 */
export function readJson(file: string, fallback: unknown): unknown {
  let text: string
  try {
    text = readFileSync(file, 'utf8')
  } catch (error) {
    if (errorKind(error) !== 'ENOENT') console.warn(`${file} is not readable: ${(error as Error).message}`)
    return fallback
  }
  try {
    // Text editors of other systems put a byte-order mark in front.
    return JSON.parse(text.startsWith('\uFEFF') ? text.slice(1) : text)
  } catch (error) {
    console.warn(`${file} is not valid JSON, the defaults apply: ${(error as Error).message}`)
    return fallback
  }
}

/** Writes a value as JSON; what it answers, promises and throws is `writeFile`'s. */
export function writeJson(file: string, value: unknown, fresh = false): boolean {
  return writeFile(file, `${JSON.stringify(value, null, 2)}\n`, fresh)
}
