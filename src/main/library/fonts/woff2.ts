import { brotliDecompressSync } from 'node:zlib'
import type { Or } from '../../../common/records'
import { refuse } from '../disk'
import { bufferOf, COLLECTION, MOST_TABLES, WOFF2 } from './sfnt'

/** What a font may unpack to: a small file can claim to hold gigabytes. */
const MOST_UNPACKED = 64 * 1024 * 1024
/** No typeface becomes so many times smaller. A folder of such files would keep its reader waiting for minutes. */
const MOST_SWELLING = 100

/** The tags that a WOFF2 file writes as a number, at their places in the standard; the last number says that the tag follows. */
const KNOWN_TAGS = [
  'cmap', 'head', 'hhea', 'hmtx', 'maxp', 'name', 'OS/2', 'post', 'cvt ', 'fpgm', 'glyf', 'loca', 'prep', 'CFF ', 'VORG', 'EBDT',
  'EBLC', 'gasp', 'hdmx', 'kern', 'LTSH', 'PCLT', 'VDMX', 'vhea', 'vmtx', 'BASE', 'GDEF', 'GPOS', 'GSUB', 'EBSC', 'JSTF', 'MATH',
  'CBDT', 'CBLC', 'COLR', 'CPAL', 'SVG ', 'sbix', 'acnt', 'avar', 'bdat', 'bloc', 'bsln', 'cvar', 'fdsc', 'feat', 'fmtx', 'fvar',
  'gvar', 'hsty', 'just', 'lcar', 'mort', 'morx', 'opbd', 'prop', 'trak', 'Zapf', 'Silf', 'Glat', 'Gloc', 'Feat', 'Sill',
]
const TAG_FOLLOWS = 63

interface Entry { tag: Buffer; length: number; transformed: boolean }

/**
 * Unpacks a WOFF2 file into a font that can be read, never drawn: the tables that WOFF2 stores in another shape,
 * the outlines above all, are left out.
 */
export function unpackWoff2(given: Uint8Array): Or<{ sfnt: Buffer }> {
  const bytes = bufferOf(given)
  if (bytes.length < 48 || bytes.readUInt32BE(0) !== WOFF2) return refuse('noFont')
  const flavor = bytes.readUInt32BE(4)
  if (flavor === COLLECTION) return refuse('collection')
  const directory = directoryOf(bytes)
  if (!directory) return refuse('broken')
  const size = directory.entries.reduce((sum, { length }) => sum + length, 0)
  if (size > Math.min(MOST_UNPACKED, bytes.length * MOST_SWELLING)) return refuse('broken')
  let stream: Buffer
  try {
    stream = brotliDecompressSync(bytes.subarray(directory.end, directory.end + bytes.readUInt32BE(20)), { maxOutputLength: Math.max(size, 1) })
  } catch {
    return refuse('broken')
  }

  const tables: { tag: Buffer; data: Buffer }[] = []
  let at = 0
  for (const { tag, length, transformed } of directory.entries) {
    if (at + length > stream.length) return refuse('broken')
    if (!transformed) tables.push({ tag, data: stream.subarray(at, at + length) })
    at += length
  }
  return { sfnt: sfntOf(flavor, tables) }
}

/** The table directory and where it ends, or null for one that does not hold up. */
function directoryOf(bytes: Buffer): { entries: Entry[]; end: number } | null {
  const count = bytes.readUInt16BE(12)
  if (!count || count > MOST_TABLES) return null
  const entries: Entry[] = []
  let at = 48
  for (let index = 0; index < count; index++) {
    if (at >= bytes.length) return null
    const flags = bytes[at++]
    const known = flags & 0x3f
    const tag = known === TAG_FOLLOWS ? bytes.subarray(at, at += 4) : Buffer.from(KNOWN_TAGS[known], 'latin1')
    if (at > bytes.length) return null
    const length = numberAt(bytes, at)
    if (!length) return null
    at = length.end
    // The outlines and their index are the only tables whose version 0 stands for the other shape, and 3 for their own.
    const name = tag.toString('latin1')
    const transformed = flags >> 6 !== (name === 'glyf' || name === 'loca' ? 3 : 0)
    const stored = transformed ? numberAt(bytes, at) : length
    if (!stored) return null
    if (transformed) at = stored.end
    entries.push({ tag, length: stored.value, transformed })
  }
  return { entries, end: at }
}

/** A number of one to five bytes, seven bits each, the highest first; null for one that the standard forbids. */
function numberAt(bytes: Buffer, at: number): { value: number; end: number } | null {
  if (bytes[at] === 0x80) return null
  let value = 0
  for (let end = at; end < Math.min(at + 5, bytes.length); end++) {
    if (value >= 2 ** 25) return null
    value = value * 128 + (bytes[end] & 0x7f)
    if (bytes[end] < 0x80) return { value, end: end + 1 }
  }
  return null
}

const padded = (length: number) => Math.ceil(length / 4) * 4

function sfntOf(flavor: number, tables: { tag: Buffer; data: Buffer }[]): Buffer {
  const head = 12 + 16 * tables.length
  const sfnt = Buffer.alloc(tables.reduce((sum, { data }) => sum + padded(data.length), head))
  sfnt.writeUInt32BE(flavor, 0)
  sfnt.writeUInt16BE(tables.length, 4)
  let from = head
  tables.forEach(({ tag, data }, index) => {
    const record = 12 + 16 * index
    tag.copy(sfnt, record)
    sfnt.writeUInt32BE(from, record + 8)
    sfnt.writeUInt32BE(data.length, record + 12)
    data.copy(sfnt, from)
    from += padded(data.length)
  })
  return sfnt
}
