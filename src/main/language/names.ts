/** The numbers of names. */
export interface Names { get(name: string): number | undefined }

/**
 * Names that lie in a file, each behind the two bytes of its length. They stay there and are compared where they lie: as
 * texts of their own, the hundred thousand of a package would take ten times the room and the time.
 */
export function namesIn(bytes: Uint8Array, count: number): Names & { add(number: number, from: number): void } {
  const places = new Uint32Array(count)
  /** By what is reckoned of a name, its number and one; where that is taken, it stands in the next free place. */
  const slots = new Uint32Array(2 ** Math.ceil(Math.log2(2 * count + 2)))
  /** Those with letters beyond ASCII, which are not as long in the file as in a text. */
  const others = new Map<string, number>()
  const last = slots.length - 1
  const lengthAt = (from: number) => bytes[from - 2] << 8 | bytes[from - 1]

  return {
    add(number, from) {
      const length = lengthAt(from)
      let sum = SEED
      for (let at = from; at < from + length; at++) {
        if (bytes[at] >= 0x80) return void others.set(Buffer.from(bytes.buffer, bytes.byteOffset + from, length).toString('utf8'), number)
        sum = Math.imul(sum ^ bytes[at], PRIME)
      }
      let slot = mixed(sum) & last
      while (slots[slot] && !same(places[slots[slot] - 1], from, length)) slot = slot + 1 & last
      places[number] = from
      slots[slot] = number + 1
    },
    get(name) {
      let sum = SEED
      for (let at = 0; at < name.length; at++) {
        const code = name.charCodeAt(at)
        if (code >= 0x80) return others.get(name)
        sum = Math.imul(sum ^ code, PRIME)
      }
      for (let slot = mixed(sum) & last; slots[slot]; slot = slot + 1 & last) {
        const from = places[slots[slot] - 1]
        if (lengthAt(from) !== name.length) continue
        let at = 0
        while (at < name.length && bytes[from + at] === name.charCodeAt(at)) at++
        if (at === name.length) return slots[slot] - 1
      }
      return undefined
    },
  }

  function same(one: number, other: number, length: number): boolean {
    if (lengthAt(one) !== length) return false
    let at = 0
    while (at < length && bytes[one + at] === bytes[other + at]) at++
    return at === length
  }
}

const SEED = 0x811c9dc5
const PRIME = 0x01000193
const mixed = (sum: number): number => sum ^ sum >>> 15
