import { crc32, deflateRawSync, inflateRawSync } from 'node:zlib'
import { errorKind } from './whole'

// The container of every DOCX, EPUB and ODT and of every add-on archive: entries stored or deflated. No ZIP64,
// no encryption, no archive over several disks. Runs in worker processes too.

/** The most bytes one archive may unpack to, and the most entries it may name. */
export const MOST_BYTES = 256 * 1024 * 1024
export const MOST_FILES = 10_000

export interface ZipFailure {
  error: {
    code: 'ole' | 'noZip' | 'zip64' | 'tooMany' | 'tooBig' | 'broken' | 'encrypted' | 'method' | 'crc'
    /** The entry it is about, and its method where that is what cannot be read. */
    name?: string
    method?: number
  }
}
export interface ZipEntry { name: string; data: Uint8Array | string; /** Written unpacked. */ store?: boolean }

const LOCAL = 0x04034b50
const CENTRAL = 0x02014b50
const EOCD = 0x06054b50
/** Opens an OLE compound file: an old .doc, or a DOCX that its word processor wrapped whole for a password. */
const OLE = Buffer.from('d0cf11e0a1b11ae1', 'hex')

const LOCAL_SIZE = 30
const CENTRAL_SIZE = 46
const EOCD_SIZE = 22
const MOST_COMMENT = 0xffff

const ENCRYPTED = 1
const UTF8_NAME = 0x0800
const STORED = 0
const DEFLATED = 8

/** A file's kind among the attributes of an entry that a Unix system packed, and the one that says it is a link. */
const KIND = 0o170000
const LINK = 0o120000

/**
 * The entries of an archive by name, in its own order, without its folders; or why it is refused, whole. Never
 * throws, whatever the bytes are. Names come as they stand in the archive: whoever lays them on a disk guards them.
 * `links` names those that were links where they were packed; their bytes say where they led.
 */
export function unzip(data: Uint8Array): { files: Map<string, Uint8Array>; links: Set<string> } | ZipFailure {
  const bytes = Buffer.from(data.buffer, data.byteOffset, data.byteLength)
  if (bytes.subarray(0, OLE.length).equals(OLE)) return refused('ole')
  const end = findEnd(bytes)
  if (end < 0) return refused('noZip')
  const count = bytes.readUInt16LE(end + 10)
  const size = bytes.readUInt32LE(end + 12)
  const start = bytes.readUInt32LE(end + 16)
  if (count === 0xffff || size === 0xffffffff || start === 0xffffffff) return refused('zip64')
  if (count > MOST_FILES) return refused('tooMany')
  if (start + size > bytes.length) return refused('broken')

  const files = new Map<string, Uint8Array>()
  const links = new Set<string>()
  let at = start
  let total = 0
  let packed = 0
  for (let left = count; left > 0; left--) {
    if (!stands(bytes, at, CENTRAL, CENTRAL_SIZE)) return refused('broken')
    const flags = bytes.readUInt16LE(at + 8)
    const method = bytes.readUInt16LE(at + 10)
    const crc = bytes.readUInt32LE(at + 16)
    const packedSize = bytes.readUInt32LE(at + 20)
    const declared = bytes.readUInt32LE(at + 24)
    const nameSize = bytes.readUInt16LE(at + 28)
    const mode = bytes.readUInt16LE(at + 40)
    const local = bytes.readUInt32LE(at + 42)
    const nameAt = at + CENTRAL_SIZE
    if (nameAt + nameSize > bytes.length) return refused('broken')
    const name = bytes.toString(flags & UTF8_NAME ? 'utf8' : 'latin1', nameAt, nameAt + nameSize)
    at = nameAt + nameSize + bytes.readUInt16LE(at + 30) + bytes.readUInt16LE(at + 32)
    if (flags & ENCRYPTED) return refused('encrypted')
    if (name.endsWith('/')) continue

    if (total + declared > MOST_BYTES) return refused('tooBig')
    if (!stands(bytes, local, LOCAL, LOCAL_SIZE)) return refused('broken')
    // The local header has lengths of its own, so the data is never counted forward from the entry before.
    const dataAt = local + LOCAL_SIZE + bytes.readUInt16LE(local + 26) + bytes.readUInt16LE(local + 28)
    packed += packedSize
    // Entries that share their bytes would have one long body of nothing unpacked ten thousand times.
    if (dataAt + packedSize > bytes.length || packed > bytes.length) return refused('broken')
    const unpacked = unpack(bytes.subarray(dataAt, dataAt + packedSize), method, MOST_BYTES - total, name)
    if ('error' in unpacked) return unpacked
    // What arrived counts, not what the directory declared.
    total += unpacked.length
    if (total > MOST_BYTES) return refused('tooBig')
    if (crc32(unpacked) !== crc) return refused('crc', { name })
    files.set(name, unpacked)
    if ((mode & KIND) === LINK) links.add(name)
  }
  return { files, links }
}

/** The bytes of an archive with these entries, in the order given. */
export function zip(entries: ZipEntry[]): Uint8Array {
  const [time, date] = dosStamp(new Date())
  const parts: Buffer[] = []
  const directory: Buffer[] = []
  let at = 0
  for (const { name, data, store } of entries) {
    const nameBytes = Buffer.from(name)
    const bytes = typeof data === 'string' ? Buffer.from(data) : data
    const packed = store ? bytes : deflateRawSync(bytes, { level: 9 })

    const local = Buffer.alloc(LOCAL_SIZE)
    local.writeUInt32LE(LOCAL, 0)
    local.writeUInt16LE(20, 4)
    local.writeUInt16LE(UTF8_NAME, 6)
    local.writeUInt16LE(store ? STORED : DEFLATED, 8)
    local.writeUInt16LE(time, 10)
    local.writeUInt16LE(date, 12)
    local.writeUInt32LE(crc32(bytes), 14)
    local.writeUInt32LE(packed.length, 18)
    local.writeUInt32LE(bytes.length, 22)
    local.writeUInt16LE(nameBytes.length, 26)

    const central = Buffer.alloc(CENTRAL_SIZE)
    central.writeUInt32LE(CENTRAL, 0)
    central.writeUInt16LE(20, 4)
    local.copy(central, 6, 4)
    central.writeUInt32LE(at, 42)

    parts.push(local, nameBytes, Buffer.from(packed.buffer, packed.byteOffset, packed.byteLength))
    directory.push(central, nameBytes)
    at += LOCAL_SIZE + nameBytes.length + packed.length
  }
  const end = Buffer.alloc(EOCD_SIZE)
  end.writeUInt32LE(EOCD, 0)
  end.writeUInt16LE(entries.length, 8)
  end.writeUInt16LE(entries.length, 10)
  end.writeUInt32LE(directory.reduce((sum, part) => sum + part.length, 0), 12)
  end.writeUInt32LE(at, 16)
  return Buffer.concat([...parts, ...directory, end])
}

function refused(code: ZipFailure['error']['code'], about: { name?: string; method?: number } = {}): ZipFailure {
  return { error: { code, ...about } }
}

/** Where the end record lies: the last one there is, with room for the longest comment behind it; else -1. */
function findEnd(bytes: Buffer): number {
  const first = Math.max(0, bytes.length - EOCD_SIZE - MOST_COMMENT)
  for (let at = bytes.length - EOCD_SIZE; at >= first; at--) if (bytes.readUInt32LE(at) === EOCD) return at
  return -1
}

function stands(bytes: Buffer, at: number, signature: number, size: number): boolean {
  return at + size <= bytes.length && bytes.readUInt32LE(at) === signature
}

function unpack(packed: Buffer, method: number, room: number, name: string): Uint8Array | ZipFailure {
  if (method === STORED) return Uint8Array.from(packed)
  if (method !== DEFLATED) return refused('method', { name, method })
  if (room < 1) return refused('tooBig')
  try {
    return inflateRawSync(packed, { maxOutputLength: room })
  } catch (error) {
    return errorKind(error) === 'ERR_BUFFER_TOO_LARGE' ? refused('tooBig') : refused('broken', { name })
  }
}

/** Time and date as the format keeps them: seconds in twos, years from 1980. */
function dosStamp(date: Date): [time: number, date: number] {
  return [
    date.getHours() * 2048 + date.getMinutes() * 32 + Math.floor(date.getSeconds() / 2),
    Math.max(0, date.getFullYear() - 1980) * 512 + (date.getMonth() + 1) * 32 + date.getDate(),
  ]
}
