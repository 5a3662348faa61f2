import { fromBase64, toBase64 } from './plain'

// All pages share one pipe, and a long message on it holds up those of every other page, the author's keys among them. So
// what an add-on's page says and hears goes in pieces, and the next one leaves only once the last has arrived.

/** A message as `pack` makes it: its text, and the long byte arrays that the text names by their place. */
export interface Message { text: string; apart: Uint8Array[] }

/** The longest piece, in characters, and the bytes that make one. */
const MOST = 64 * 1024
const MOST_BYTES = MOST / 4 * 3

// What a piece is, by its first character; more of the same follows, or this was the last. A message that is no piece is JSON
// and begins with none of them.
const TEXT = ['+', '=']
const BYTES = ['~', '!']

export const isPiece = (text: string): boolean => TEXT.includes(text[0]!) || BYTES.includes(text[0]!)

function* bytePieces(bytes: Uint8Array): Generator<string> {
  for (let at = 0; at < bytes.length; at += MOST_BYTES) yield BYTES[Number(at + MOST_BYTES >= bytes.length)] + toBase64(bytes.subarray(at, at + MOST_BYTES))
}

function* textPieces(text: string): Generator<string> {
  for (let at = 0; at < text.length;) {
    let to = Math.min(text.length, at + MOST)
    // Half a character would not survive the way.
    if (to < text.length && /[\uD800-\uDBFF]/.test(text[to - 1]!)) to--
    yield TEXT[Number(to === text.length)] + text.slice(at, to)
    at = to
  }
}

/** Puts messages together again: answers each once it is whole, and null before. Bytes that came by another road stand in their turn. */
export function joining(): (piece: string | Uint8Array) => Message | null {
  let texts: string[] = []
  let parts: Uint8Array[] = []
  let apart: Uint8Array[] = []
  return piece => {
    if (typeof piece !== 'string') {
      apart.push(piece)
      return null
    }
    if (!isPiece(piece)) return { text: piece, apart: [] }
    const [sign, rest] = [piece[0]!, piece.slice(1)]
    if (BYTES.includes(sign)) {
      parts.push(fromBase64(rest))
      if (sign === BYTES[0]) return null
      apart.push(joined(parts))
      parts = []
      return null
    }
    texts.push(rest)
    if (sign === TEXT[0]) return null
    const message = { text: texts.join(''), apart }
    texts = []
    apart = []
    return message
  }
}

function joined(parts: Uint8Array[]): Uint8Array {
  const whole = new Uint8Array(parts.reduce((sum, { length }) => sum + length, 0))
  let at = 0
  for (const part of parts) {
    whole.set(part, at)
    at += part.length
  }
  return whole
}

/** From so many bytes on they are worth another road. */
const LONG_BYTES = 256 * 1024

/**
 * Sends messages in their order, each piece made when its turn comes. `send` is over once a piece has arrived; it never fails.
 * Where there is another road for long bytes, `lend` answers whether they arrived by it. Each call answers how much waits.
 */
export function inPieces(send: (piece: string) => Promise<unknown> | void, lend?: (bytes: Uint8Array) => Promise<boolean>): (message: Message) => number {
  const waiting: Message[] = []
  let weight = 0
  const goOne = async ({ text, apart }: Message) => {
    for (const bytes of apart) {
      if (lend && bytes.length >= LONG_BYTES && await lend(bytes)) continue
      for (const piece of bytePieces(bytes)) await send(piece)
    }
    for (const piece of textPieces(text)) await send(piece)
  }
  const go = async () => {
    for (; waiting.length; weight -= weightOf(waiting.shift()!)) {
      const message = waiting[0]!
      // A short one stays as it is, and nobody says that it arrived.
      if (!message.apart.length && message.text.length <= MOST) void send(message.text)
      else await goOne(message)
    }
  }
  return message => {
    weight += weightOf(message)
    if (waiting.push(message) === 1) void go()
    return weight
  }
}

const weightOf = ({ text, apart }: Message): number => apart.reduce((sum, { length }) => sum + length, text.length)
