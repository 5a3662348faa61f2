// What add-ons hand over is copied and weighed before it leaves them: the program would read it whole before it does anything
// else. An add-on's code may share the runtime in which that happens, so nothing is called here that it could have changed since.

const { isArray } = Array
const { getPrototypeOf, keys } = Object
const { isView } = ArrayBuffer
const PLAIN = Object.prototype
const kindOf = Function.prototype.call.bind(PLAIN.toString) as (value: unknown) => string
const getter = (holder: object, name: string) => Function.prototype.call.bind(Object.getOwnPropertyDescriptor(holder, name)!.get!) as (value: unknown) => number
const viewLength = getter(getPrototypeOf(Uint8Array.prototype), 'byteLength')
const dataLength = getter(DataView.prototype, 'byteLength')
const bufferLength = getter(ArrayBuffer.prototype, 'byteLength')
const Time = Date
const timeOf = Function.prototype.call.bind(Date.prototype.getTime) as (value: unknown) => number

/** The most one message may carry, about as many characters as its JSON has. Bytes are only passed on, and weigh an eighth. */
const MOST = 17 * 1024 * 1024
/** The most single values in it, and how deep they may stand in one another. */
const MOST_PARTS = 4_000_000
const MOST_DEPTH = 200

export interface Carried<T> {
  copy: T
  /** How many characters and bytes it takes on its way. */
  size: number
}

/** A copy of what an add-on hands over, as plain data and bytes. Throws where it is too much, or holds what cannot be copied. */
export function carried<T>(value: T, most = MOST): Carried<T> {
  let weight = 0
  let bytes = 0
  let parts = 0

  const weigh = (more: number): void => {
    weight += more
    if (weight + bytes / 8 > most || ++parts > MOST_PARTS) throw new RangeError('it is larger than 16 MB, its bytes larger than 128 MB, or made of millions of parts')
  }
  const copied = (part: unknown, depth: number): unknown => {
    if (typeof part === 'string') return weigh(part.length + 3), part
    if (typeof part === 'function' || typeof part === 'symbol' || typeof part === 'bigint') throw new TypeError(`a ${typeof part} cannot be copied`)
    weigh(2)
    if (typeof part !== 'object' || part === null) return part
    if (depth > MOST_DEPTH) throw new RangeError(`it holds itself, or more than ${MOST_DEPTH} values in one another`)
    if (isArray(part)) {
      const copy: unknown[] = []
      const { length } = part
      for (let at = 0; at < length; at++) copy[at] = copied(part[at], depth + 1)
      return copy
    }
    const form = getPrototypeOf(part)
    if (form !== PLAIN && form !== null) {
      const kind = kindOf(part)
      if (isView(part)) return bytes += kind === '[object DataView]' ? dataLength(part) : viewLength(part), weigh(0), part
      if (kind === '[object ArrayBuffer]') return bytes += bufferLength(part), weigh(0), part
      if (kind === '[object Date]') return new Time(timeOf(part))
      if (kind === '[object Promise]') throw new TypeError('a Promise cannot be copied')
    }
    const copy: Record<string, unknown> = {}
    const names = keys(part)
    for (let at = 0; at < names.length; at++) {
      const name = names[at]!
      weigh(name.length + 3)
      copy[name] = copied((part as Record<string, unknown>)[name], depth + 1)
    }
    return copy
  }

  const copy = copied(value, 0) as T
  return { copy, size: weight + bytes }
}

/** The first place in a value that is no data as JSON holds it, in words: `.when is a Date`. Null where there is none. The value holds no circle. */
export function plainFault(value: unknown): string | null {
  const fault = faultIn(value)
  return fault && `${fault.path || 'it'} is ${fault.what}`
}

/** Its path is put together on the way back: most values have none, and a long list would make millions of them. */
function faultIn(value: unknown): { path: string; what: string } | null {
  if (value === null || typeof value === 'boolean' || typeof value === 'string') return null
  if (typeof value === 'number') return Number.isFinite(value) ? null : { path: '', what: String(value) }
  if (value === undefined) return { path: '', what: 'undefined' }
  if (typeof value !== 'object') return { path: '', what: `a ${typeof value}` }
  const form: unknown = getPrototypeOf(value)
  if (!isArray(value) && form !== null && form !== PLAIN) {
    const { name } = value.constructor
    return { path: '', what: `${/^[AEIOU]/.test(name) ? 'an' : 'a'} ${name}` }
  }
  for (const key of isArray(value) ? value.keys() : keys(value)) {
    const fault = faultIn((value as Record<string | number, unknown>)[key])
    if (fault) return { ...fault, path: `${typeof key === 'number' ? `[${key}]` : `.${key}`}${fault.path}` }
  }
  return null
}
