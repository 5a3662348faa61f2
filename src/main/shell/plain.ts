import type { Plain } from '../../common/port'

/**
 * Plain data as JSON text, for the road between a page and the main process. JSON alone would lose byte arrays,
 * `undefined` and the numbers that are none, so each of them travels as a record with this one key.
 */
const MARK = '\u0001'
const ODD: Record<string, number> = { NaN, Infinity, '-Infinity': -Infinity, '-0': -0 }

/** Byte arrays longer than this may go beside the text. */
const LONG = 32 * 1024

/**
 * The text of a value. Throws where it holds a function or anything else that cannot be copied. Where `apart` is given, long
 * byte arrays go into that list, and the text names their place in it.
 */
export function pack(value: unknown, apart?: Uint8Array[]): string {
  const packed = (bytes: Uint8Array) => ({ [MARK]: apart && bytes.length > LONG ? apart.push(bytes) - 1 : [toBase64(bytes)] })
  return JSON.stringify([value], function (this: any, key, part) {
    // A buffer of Node's would already have turned itself into a list of numbers in `part`.
    const raw = this[key]
    if (ArrayBuffer.isView(raw)) return packed(new Uint8Array(raw.buffer, raw.byteOffset, raw.byteLength))
    if (raw instanceof ArrayBuffer) return packed(new Uint8Array(raw))
    if (part === undefined) return { [MARK]: 'undefined' }
    if (typeof part === 'number') return Number.isFinite(part) && !Object.is(part, -0) ? part : { [MARK]: Object.is(part, -0) ? '-0' : String(part) }
    if (typeof part === 'function' || typeof part === 'symbol') throw new TypeError(`a ${typeof part} cannot be copied into another process`)
    return part
  })
}

/** The value of a text that `pack` wrote. */
export function unpack(text: string, apart: Uint8Array[] = []): Plain {
  const [value] = JSON.parse(text)
  return text.includes('"\\u0001"') ? revive(value, apart) : value
}

function revive(value: any, apart: Uint8Array[]): Plain {
  if (value === null || typeof value !== 'object') return value
  if (!Array.isArray(value) && MARK in value) {
    const odd = value[MARK]
    if (typeof odd === 'number') return apart[odd]
    return Array.isArray(odd) ? fromBase64(odd[0]) : odd === 'undefined' ? undefined : ODD[odd]
  }
  for (const key of Object.keys(value)) value[key] = revive(value[key], apart)
  return value
}

// Node's Buffer and a page's own conversion; each world has one of the two.
const world = globalThis as any

export function toBase64(bytes: Uint8Array): string {
  if (world.Buffer) return world.Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength).toString('base64')
  if ('toBase64' in bytes) return (bytes as any).toBase64()
  let text = ''
  for (let at = 0; at < bytes.length; at += 32768) text += String.fromCharCode(...bytes.subarray(at, at + 32768))
  return world.btoa(text)
}

export function fromBase64(text: string): Uint8Array {
  if (world.Buffer) return new Uint8Array(world.Buffer.from(text, 'base64'))
  if ('fromBase64' in Uint8Array) return (Uint8Array as any).fromBase64(text)
  return Uint8Array.from(world.atob(text) as string, (letter: string) => letter.charCodeAt(0))
}
