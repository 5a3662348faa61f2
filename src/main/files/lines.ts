import { appendFileSync, truncateSync } from 'node:fs'
import { open } from 'node:fs/promises'
import { PICTURE_MOST, readRegular } from './regular'
import { errorKind, writeFile } from './whole'

// A file that grows by a line at a time, each a JSON value. A line that a kill, or a full disk, broke off is passed over.

export function readLines(file: string): unknown[] {
  let text: string
  try {
    text = readRegular(file, PICTURE_MOST, true).toString('utf8')
  } catch (error) {
    if (errorKind(error) !== 'ENOENT') console.warn(`${file} is not readable: ${(error as Error).message}`)
    return []
  }
  return text.split('\n').flatMap(line => {
    try {
      return line ? [JSON.parse(line)] : []
    } catch {
      return []
    }
  })
}

/** So many ms after a line it is sure to outlast a power cut, too: nobody waits for the disk. */
const FLUSH_AFTER = 400
const flushing = new Set<string>()

/** Adds a line, which outlasts this process from then on. */
export function addLine(file: string, value: unknown): void {
  // The break in front parts it from one that was broken off.
  appendFileSync(file, `\n${JSON.stringify(value)}`)
  if (flushing.has(file)) return
  flushing.add(file)
  setTimeout(() => void flush(file).catch(() => {}).then(() => flushing.delete(file)), FLUSH_AFTER).unref()
}

async function flush(file: string): Promise<void> {
  const handle = await open(file, 'a')
  await handle.datasync().finally(() => handle.close())
}

/** Lays these lines in place of all others. */
export function layLines(file: string, values: readonly unknown[]): void {
  if (values.length) return void writeFile(file, values.map(value => JSON.stringify(value)).join('\n'))
  try {
    truncateSync(file)
  } catch (error) {
    if (errorKind(error) !== 'ENOENT') throw error
  }
}
