import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { messageOf } from '../../../common/records'
import { errorKind, writeFile } from '../../files'
import { ground } from './ground'

// Each add-on's own log, one line an entry, for its author and nobody else. Whose line it is and which surface it came
// from is the callers' knowledge, never the add-on's word.

export const LEVELS = ['debug', 'info', 'warn', 'error'] as const
export type Level = (typeof LEVELS)[number]

const MOST_TEXT = 2000
const MOST_BYTES = 256 * 1024
/** How long a line waits for others, in ms. Lines that follow never put the write off. */
const QUIET = 500

const waiting = new Map<string, { lines: string[]; timer: NodeJS.Timeout }>()
const fileOf = (id: string) => join(ground.data, 'logs', 'addons', `${id}.log`)

/** Writes a line into an add-on's log. Only where `everything` is kept do `debug` and `info` go in. */
export function append(id: string, level: Level, surface: string, text: unknown, everything: boolean): void {
  if (!LEVELS.includes(level) || (!everything && (level === 'debug' || level === 'info'))) return
  const said = String(text ?? '').replace(/\r?\n/g, '\\n')
  const cut = [...said.slice(0, 2 * MOST_TEXT + 2)].slice(0, MOST_TEXT).join('')
  const line = `${new Date().toISOString()} ${level.toUpperCase().padEnd(5)} ${surface} ${cut.length < said.length ? `${cut} [cut]` : said}\n`
  const queue = waiting.get(id) ?? { lines: [], timer: setTimeout(flush, QUIET, id).unref() }
  queue.lines.push(line)
  waiting.set(id, queue)
}

function flush(id: string): void {
  const queue = waiting.get(id)
  if (!queue) return
  waiting.delete(id)
  clearTimeout(queue.timer)
  try {
    const bytes = Buffer.concat([standing(id), Buffer.from(queue.lines.join(''))])
    // The oldest lines fall out, and only whole ones.
    const from = bytes.length > MOST_BYTES ? bytes.indexOf('\n', bytes.length - MOST_BYTES) + 1 : 0
    writeFile(fileOf(id), bytes.subarray(from))
  } catch (error) {
    console.error(`the protocol of addon "${id}" could not be written: ${messageOf(error)}`)
  }
}

function standing(id: string): Buffer {
  try {
    return readFileSync(fileOf(id))
  } catch {
    return Buffer.alloc(0)
  }
}

/** At the program's end: what still waits is kept. */
export function flushAll(): void {
  for (const id of [...waiting.keys()]) flush(id)
}

/** An add-on's whole log; '' where nothing was ever written, null where it does not read. */
export function readLog(id: string): string | null {
  flush(id)
  try {
    return readFileSync(fileOf(id), 'utf8')
  } catch (error) {
    return errorKind(error) === 'ENOENT' ? '' : null
  }
}
