import { readFileSync, type Stats } from 'node:fs'
import { failed, type Or } from '../../../common/records'
import { refuse } from '../disk'
import { readSfnt, type FontReading } from './sfnt'
import { unpackWoff2 } from './woff2'

/** No book face is larger, and a font file is read whole into memory. */
export const MOST_BYTES = 64 * 1024 * 1024

/** What a German manuscript cannot do without. A face that lacks one has it drawn in another, which is hard to see. */
export const NEEDED = [...'äöüÄÖÜß„“‚‘–—…']

/** Reads a font file. Its ending says whether it is compressed, and the content must agree. */
export function readFont(name: string, bytes: Uint8Array): Or<FontReading> {
  const reading = /\.woff2$/i.test(name) ? readPacked(bytes) : readSfnt(bytes)
  return failed(reading) || reading.whole ? reading : refuse('broken')
}

function readPacked(bytes: Uint8Array): Or<FontReading> {
  const unpacked = unpackWoff2(bytes)
  if (!failed(unpacked)) return readSfnt(unpacked.sfnt)
  if (unpacked.error.code !== 'noFont') return unpacked
  const plain = readSfnt(bytes)
  return failed(plain) ? plain : refuse('uncompressed')
}

export const missingIn = ({ has }: FontReading): string[] => NEEDED.filter(character => !has(character))

/** What a list of families says of a file. */
export interface Judged { broken: string | null; variable: boolean; missing: string[] }

// Every window asks for the families when it opens, and unpacking each file again would hold all of them up.
const held = new Map<string, Judged & { stamp: string }>()

/** Judges a file on disk; one that has not changed since is not read again. Throws where it cannot be read. */
export function judgeFile(file: string, { size, mtimeMs, ctimeMs }: Stats): Judged {
  const stamp = `${size} ${mtimeMs} ${ctimeMs}`
  const before = held.get(file)
  if (before?.stamp === stamp) return before
  const judged = { ...judge(file, size), stamp }
  held.set(file, judged)
  return judged
}

function judge(file: string, size: number): Judged {
  const reading = size > MOST_BYTES ? refuse('huge') : readFont(file, readFileSync(file))
  if (failed(reading)) return { broken: reading.error.code, variable: false, missing: [] }
  return { broken: null, variable: reading.variable, missing: missingIn(reading) }
}
