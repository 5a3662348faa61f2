import { readFileSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { setTimeout as pause } from 'node:timers/promises'
import { promisify } from 'node:util'
import { brotliCompressSync, brotliDecompress, brotliDecompressSync, constants } from 'node:zlib'
import { isRow } from '../../common/row'
import type { Package, PackageHead } from './types'

// A language package is one Brotli stream: a header of JSON on a single line, then the parts its `parts` names, back
// to back and in that order. Nothing in a part is unpacked again: each is the very file its engine reads.

/** What the package rooms answer in place of throwing. */
export interface Fault { error: string }
export const isFault = (answer: object): answer is Fault => 'error' in answer

/** The most a package or a word list may hold unpacked. */
export const MOST = 64 * 1024 * 1024
const QUALITY = 5
const LINE_END = 0x0a
/** How much is unpacked between two looks at the main process; by itself it would be asked for every 16 KB. */
const CHUNK = 1024 * 1024

/** Reads a package file; what is no whole package is answered with the reason. */
export function read(file: string): Package | Fault {
  try {
    return cut(brotliDecompressSync(readFileSync(file), { maxOutputLength: MOST }))
  } catch (error) {
    return { error: (error as Error).message }
  }
}

/** The same without holding anything up meanwhile. */
export async function readSoon(file: string): Promise<Package | Fault> {
  try {
    const bytes = await promisify(brotliDecompress)(await readFile(file), { maxOutputLength: MOST, chunkSize: CHUNK })
    // Its pieces were put together in one go. Others have their turn before it is cut and, by whoever waits, opened.
    await pause(0)
    return cut(bytes)
  } catch (error) {
    return { error: (error as Error).message }
  }
}

function cut(bytes: Buffer): Package | Fault {
  const end = bytes.indexOf(LINE_END)
  if (end < 0) return { error: 'no header line' }
  let head: unknown
  try {
    head = JSON.parse(bytes.toString('utf8', 0, end))
  } catch (error) {
    return { error: `the header is no JSON: ${(error as Error).message}` }
  }
  if (!isRow(head) || !isRow(head.parts)) return { error: 'the package names no parts' }
  if (!Array.isArray(head.rules)) return { error: 'no rules in the package' }
  const { sep } = head
  if (sep !== undefined && !(Number.isInteger(sep) && Number(sep) > 0 && Number(sep) < 128)) return { error: `the separator is no byte: ${sep}` }
  const lengths = Object.entries(head.parts) as [string, number][]
  if (!lengths.every(([, length]) => Number.isInteger(length) && length >= 0)) return { error: 'a part has no length' }
  if (lengths.reduce((sum, [, length]) => sum + length, end + 1) !== bytes.length) return { error: 'the parts do not fill the file' }

  let at = end + 1
  const parts = Object.fromEntries(lengths.map(([name, length]) => [name, bytes.subarray(at, at += length)]))
  return { head: head as unknown as PackageHead, parts }
}

/** Writes a package. Parts that are missing or empty are left out. */
export function pack(head: Omit<PackageHead, 'parts'>, parts: Record<string, Uint8Array | null | undefined>): Uint8Array {
  const kept = Object.entries(parts).filter((part): part is [string, Uint8Array] => Boolean(part[1]?.length))
  const header = JSON.stringify({ ...head, parts: Object.fromEntries(kept.map(([name, bytes]) => [name, bytes.length])) })
  return brotliCompressSync(Buffer.concat([Buffer.from(`${header}\n`), ...kept.map(([, bytes]) => bytes)]), {
    params: { [constants.BROTLI_PARAM_QUALITY]: QUALITY },
  })
}
