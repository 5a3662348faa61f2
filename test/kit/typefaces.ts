import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { brotliCompressSync, inflateSync } from 'node:zlib'
import { BUILD } from '../../src/main/place'

// Small font files made out of the shipped ones: taken apart, renamed or cut, and put together again.

/** A font's tables by tag, in the order they are written. */
export type Tables = Record<string, Buffer>

const TRUETYPE = 0x00010000

/** The tables of a shipped face, such as `lato` `700` `italic`. */
export function shipped(face: string, weight = 400, style = 'normal'): Tables {
  const woff = readFileSync(join(BUILD.root, 'node_modules/@fontsource', face, 'files', `${face}-latin-${weight}-${style}.woff`))
  return Object.fromEntries(Array.from({ length: woff.readUInt16BE(12) }, (_, index) => {
    const at = 44 + 20 * index
    const [from, packed, length] = [4, 8, 12].map(field => woff.readUInt32BE(at + field))
    const data = woff.subarray(from, from + packed)
    return [woff.toString('latin1', at, at + 4), packed < length ? inflateSync(data) : Buffer.from(data)]
  }))
}

export function sfnt(tables: Tables, mark = TRUETYPE): Buffer {
  const entries = Object.entries(tables)
  let from = 12 + 16 * entries.length
  const directory = [numbers('L S S S S', mark, entries.length, 0, 0, 0)]
  const body: Buffer[] = []
  for (const [tag, data] of entries) {
    directory.push(Buffer.from(tag, 'latin1'), numbers('L L L', 0, from, data.length))
    body.push(data, Buffer.alloc(-data.length & 3))
    from += data.length + (-data.length & 3)
  }
  return Buffer.concat([...directory, ...body])
}

/** The same font as WOFF2, its outlines as they are. With `turned`, the tables named there are marked as stored in another shape. */
export function woff2(tables: Tables, { mark = TRUETYPE, turned = [] as string[] } = {}): Buffer {
  const entries = Object.entries(tables)
  const directory = entries.flatMap(([tag, { length }]) => {
    const version = (tag === 'glyf' || tag === 'loca') !== turned.includes(tag) ? 3 : 0
    return [Buffer.from([version << 6 | 63]), Buffer.from(tag, 'latin1'), base128(length), ...(turned.includes(tag) ? [base128(length)] : [])]
  })
  const stream = brotliCompressSync(Buffer.concat(Object.values(tables)))
  const head = Buffer.alloc(48)
  numbers('L L L S S L L', 0x774f4632, mark, 48 + Buffer.concat(directory).length + stream.length, entries.length, 0, sfnt(tables).length, stream.length).copy(head)
  return Buffer.concat([head, ...directory, stream])
}

export type NameRecord = [platform: number, language: number, text: string, id?: number]

/** A name table; platform 3 writes UTF-16, every other one byte a letter. */
export function nameTable(records: NameRecord[]): Buffer {
  const texts = records.map(([platform, , text]) => platform === 3 ? Buffer.from(text, 'utf16le').swap16() : Buffer.from(text, 'latin1'))
  let at = 0
  const rows = records.map(([platform, language, , id = 1], index) => {
    const row = numbers('S S S S S S', platform, platform === 3 ? 1 : 0, language, id, texts[index].length, at)
    at += texts[index].length
    return row
  })
  return Buffer.concat([numbers('S S S', 0, records.length, 6 + 12 * records.length), ...rows, ...texts])
}

/** The same font under another family's name. */
export const renamed = (tables: Tables, family: string): Tables => ({ ...tables, name: nameTable([[3, 0x409, family]]) })

/** Big-endian fields: `S` takes two bytes, `L` four. */
export function numbers(shape: string, ...values: number[]): Buffer {
  return Buffer.concat(shape.split(' ').map((kind, index) => {
    const field = Buffer.alloc(kind === 'L' ? 4 : 2)
    if (kind === 'L') field.writeUInt32BE(values[index] >>> 0)
    else field.writeUInt16BE(values[index] & 0xffff)
    return field
  }))
}

function base128(value: number): Buffer {
  const digits = [value & 0x7f]
  for (let rest = value >>> 7; rest; rest >>>= 7) digits.unshift(rest & 0x7f | 0x80)
  return Buffer.from(digits)
}
