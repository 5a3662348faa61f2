// All pages share one pipe, and a long message on it holds up those of every other page, the author's keys among them. So
// what an add-on's page says and hears goes in pieces, and the next one leaves only once the last has arrived.

/** The longest piece, in characters. */
const MOST = 64 * 1024
const MORE = '+'
const LAST = '='

/** A message as it travels; a short one stays as it is. Messages are JSON and never begin like a piece. */
export function piecesOf(text: string): string[] {
  if (text.length <= MOST) return [text]
  const pieces: string[] = []
  for (let at = 0; at < text.length;) {
    let to = Math.min(text.length, at + MOST)
    // Half a character would not survive the way.
    if (to < text.length && /[\uD800-\uDBFF]/.test(text[to - 1]!)) to--
    pieces.push((to < text.length ? MORE : LAST) + text.slice(at, to))
    at = to
  }
  return pieces
}

export const isPiece = (text: string): boolean => text[0] === MORE || text[0] === LAST

/** Puts messages together again: answers each once it is whole, and null before. */
export function joining(): (piece: string) => string | null {
  let held: string[] = []
  return piece => {
    if (!isPiece(piece)) return piece
    held.push(piece.slice(1))
    if (piece[0] === MORE) return null
    const whole = held.join('')
    held = []
    return whole
  }
}

/** Sends messages in their order. `send` is over once a piece has arrived; it never fails. */
export function inPieces(send: (piece: string) => Promise<unknown> | void): (text: string) => void {
  const waiting: string[] = []
  const go = async () => {
    for (; waiting.length; waiting.shift()) await send(waiting[0]!)
  }
  return text => {
    const pieces = piecesOf(text)
    if (!waiting.length && pieces.length === 1) return void send(text)
    waiting.push(...pieces)
    if (waiting.length === pieces.length) void go()
  }
}
