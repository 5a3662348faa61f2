import { MAX_NAME } from '../../../common/names'
import type { Or } from '../../../common/records'
import { refuse } from '../disk'

// What a font file says of itself, read out of its own tables and never out of its file name. The bytes come from
// outside: every field is checked against the file's end before it is read, and what would reach past it counts as
// not there.

export interface FontReading {
  family: string
  bold: boolean
  italic: boolean
  /** One file for every weight: it has a weight axis whose ends differ. */
  variable: boolean
  /** The embedding permission as the file states it; null where it states none. */
  fsType: number | null
  /** No table passes the file's end. A file that was cut off still has a name, but nothing can be drawn with it. */
  whole: boolean
  /** Whether the file draws a character, given as text or as its code point. Holds the file's bytes. */
  has(character: unknown): boolean
}

/** Where a table lies in the file. */
interface Table { from: number; length: number }

export const COLLECTION = 0x74746366 // "ttcf"
export const WOFF2 = 0x774f4632 // "wOF2"
const WOFF = 0x774f4646 // "wOFF"
/** TrueType outlines, PostScript outlines ("OTTO") and Apple's own mark of TrueType ("true"). */
const READABLE = [0x00010000, 0x4f54544f, 0x74727565]

/** More tables than any font has; a higher count is a lie. */
export const MOST_TABLES = 512
/** A font has a handful of character maps; a file may name thousands that overlap, and each costs a search. */
const MOST_MAPS = 32

/** Reads an uncompressed font file. */
export function readSfnt(given: Uint8Array): Or<FontReading> {
  const bytes = bufferOf(given)
  if (bytes.length < 4) return refuse('noFont')
  const mark = bytes.readUInt32BE(0)
  if (mark === COLLECTION) return refuse('collection')
  if (mark === WOFF || mark === WOFF2) return refuse('compressed')
  if (!READABLE.includes(mark)) return refuse('noFont')
  const directory = tablesOf(bytes)
  if (!directory) return refuse('broken')
  const { tables, whole } = directory
  const family = familyOf(bytes, tables.get('name'))
  if (!family) return refuse('noName')
  const maps = mapsOf(bytes, tables.get('cmap'))
  return {
    family,
    ...cutOf(bytes, tables.get('OS/2'), tables.get('head')),
    variable: hasWeights(bytes, tables.get('fvar')),
    fsType: permissionOf(bytes, tables.get('OS/2')),
    whole,
    has(character) {
      const code = typeof character === 'string' ? character.codePointAt(0) : character
      return Number.isInteger(code) && maps.some(({ at, find }) => find(bytes, at, code as number))
    },
  }
}

export const bufferOf = (bytes: Uint8Array): Buffer => Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength)

const reaches = (bytes: Buffer, table: Table | undefined, length: number): table is Table =>
  table !== undefined && table.from + length <= bytes.length

/** The table directory by tag, or null where it is none. A table that passes the file's end is not in it. */
function tablesOf(bytes: Buffer): { tables: Map<string, Table>; whole: boolean } | null {
  if (bytes.length < 12) return null
  const count = bytes.readUInt16BE(4)
  if (count > MOST_TABLES || 12 + 16 * count > bytes.length) return null
  const tables = new Map<string, Table>()
  let whole = true
  for (let at = 12; at < 12 + 16 * count; at += 16) {
    const table = { from: bytes.readUInt32BE(at + 8), length: bytes.readUInt32BE(at + 12) }
    if (table.from + table.length <= bytes.length) tables.set(bytes.toString('latin1', at, at + 4), table)
    else whole = false
  }
  return { tables, whole }
}

const WINDOWS = 3
const MACINTOSH = 1
const ENGLISH = 0x409
const FAMILY_NAME = 1

/** The family's name in English where the file has it, else as its first Windows record, else its first Macintosh one. */
function familyOf(bytes: Buffer, table: Table | undefined): string {
  if (!reaches(bytes, table, 6)) return ''
  const { from } = table
  const count = bytes.readUInt16BE(from + 2)
  const storage = from + bytes.readUInt16BE(from + 4)
  if (!reaches(bytes, table, 6 + 12 * count)) return ''

  let english: Buffer | undefined
  let windows: Buffer | undefined
  let mac: Buffer | undefined
  for (let at = from + 6; at < from + 6 + 12 * count; at += 12) {
    if (bytes.readUInt16BE(at + 6) !== FAMILY_NAME) continue
    const platform = bytes.readUInt16BE(at)
    const length = bytes.readUInt16BE(at + 8)
    const start = storage + bytes.readUInt16BE(at + 10)
    if (start + length > bytes.length) continue
    const text = bytes.subarray(start, start + length)
    if (platform === MACINTOSH) mac ??= text
    if (platform !== WINDOWS || length % 2) continue
    windows ??= text
    if (bytes.readUInt16BE(at + 4) === ENGLISH) english ??= text
  }
  const wide = english ?? windows
  const name = wide ? new TextDecoder('utf-16be').decode(wide) : mac?.toString('latin1') ?? ''
  return name.replaceAll('\0', '').trim().slice(0, MAX_NAME)
}

function cutOf(bytes: Buffer, os2: Table | undefined, head: Table | undefined): { bold: boolean; italic: boolean } {
  if (reaches(bytes, os2, 64)) {
    const selection = bytes.readUInt16BE(os2.from + 62)
    return { bold: Boolean(selection & 0x20), italic: Boolean(selection & 0x01) }
  }
  const style = reaches(bytes, head, 46) ? bytes.readUInt16BE(head.from + 44) : 0
  return { bold: Boolean(style & 0x01), italic: Boolean(style & 0x02) }
}

function permissionOf(bytes: Buffer, os2: Table | undefined): number | null {
  return reaches(bytes, os2, 10) ? bytes.readUInt16BE(os2.from + 8) : null
}

function hasWeights(bytes: Buffer, fvar: Table | undefined): boolean {
  if (!reaches(bytes, fvar, 12)) return false
  const axes = fvar.from + bytes.readUInt16BE(fvar.from + 4)
  const count = bytes.readUInt16BE(fvar.from + 8)
  const size = bytes.readUInt16BE(fvar.from + 10)
  if (size < 20 || axes + count * size > bytes.length) return false
  for (let at = axes; at < axes + count * size; at += size) {
    if (bytes.toString('latin1', at, at + 4) === 'wght') return bytes.readInt32BE(at + 4) < bytes.readInt32BE(at + 12)
  }
  return false
}

/** A character map in the file, and how its format is searched. */
interface CharacterMap { at: number; find: (bytes: Buffer, at: number, code: number) => boolean }

/** The maps from Unicode to glyphs, those that reach past the first 65536 characters first. */
function mapsOf(bytes: Buffer, cmap: Table | undefined): CharacterMap[] {
  if (!reaches(bytes, cmap, 4)) return []
  const full = new Set<number>()
  const basic = new Set<number>()
  const end = Math.min(cmap.from + 4 + 8 * bytes.readUInt16BE(cmap.from + 2), bytes.length - 7)
  for (let record = cmap.from + 4; record < end && full.size + basic.size < MOST_MAPS; record += 8) {
    const platform = bytes.readUInt16BE(record)
    // The first Windows encoding is the one of symbol fonts, whose codes are their own.
    if (platform !== 0 && !(platform === WINDOWS && bytes.readUInt16BE(record + 2) > 0)) continue
    const at = cmap.from + bytes.readUInt32BE(record + 4)
    if (at + 4 > bytes.length) continue
    const format = bytes.readUInt16BE(at)
    if (format === 12) full.add(at)
    if (format === 4) basic.add(at)
  }
  return [...Array.from(full, at => ({ at, find: inGroups })), ...Array.from(basic, at => ({ at, find: inSegments }))]
}

/** Format 12: sorted groups of characters whose glyphs follow one another. */
function inGroups(bytes: Buffer, at: number, code: number): boolean {
  if (at + 16 > bytes.length) return false
  let low = 0
  let high = bytes.readUInt32BE(at + 12) - 1
  if (at + 16 + 12 * (high + 1) > bytes.length) return false
  while (low <= high) {
    const middle = Math.floor((low + high) / 2)
    const group = at + 16 + 12 * middle
    const start = bytes.readUInt32BE(group)
    if (code < start) high = middle - 1
    else if (code > bytes.readUInt32BE(group + 4)) low = middle + 1
    else return bytes.readUInt32BE(group + 8) + code - start !== 0
  }
  return false
}

/** Format 4: four arrays side by side hold each segment's end, start, shift and way into the list of glyphs. */
function inSegments(bytes: Buffer, at: number, code: number): boolean {
  if (code > 0xffff || at + 8 > bytes.length) return false
  const size = bytes.readUInt16BE(at + 6) & ~1
  const ends = at + 14
  const starts = ends + size + 2
  if (starts + 3 * size > bytes.length) return false
  for (let segment = 0; segment < size; segment += 2) {
    if (bytes.readUInt16BE(ends + segment) < code) continue
    const start = bytes.readUInt16BE(starts + segment)
    if (start > code) return false
    const shift = bytes.readInt16BE(starts + size + segment)
    const way = starts + 2 * size + segment
    const offset = bytes.readUInt16BE(way)
    if (!offset) return ((code + shift) & 0xffff) !== 0
    const place = way + offset + 2 * (code - start)
    const glyph = place + 2 <= bytes.length ? bytes.readUInt16BE(place) : 0
    return glyph !== 0 && ((glyph + shift) & 0xffff) !== 0
  }
  return false
}
