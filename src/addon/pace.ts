const BURST = 200
/** How many calls follow in each millisecond after that. */
const PER_MS = 1
const EVERY = 4
/** So many bytes count as a call of their own. */
const BYTES = 10_000

/** The most one message may carry, in bytes: the program reads it whole before it does anything else. */
export const MOST = 130 * 1024 * 1024

/** About how many bytes a value takes on its way into another process. */
export function weigh(value: unknown, seen = new Set<unknown>()): number {
  if (typeof value === 'string') return value.length
  if (typeof value !== 'object' || value === null || seen.has(value)) return 8
  if (ArrayBuffer.isView(value) || value instanceof ArrayBuffer) return value.byteLength
  seen.add(value)
  let sum = 8
  for (const part of value instanceof Map || value instanceof Set ? value : Object.values(value)) sum += weigh(part, seen)
  return sum
}

/**
 * Lets calls go out at once, and from a certain number on at an even pace; what is heavy counts for many. An add-on that
 * asks without end keeps its own process busy, and never the program.
 */
export function paced(): (go: () => void, bytes?: number) => void {
  let waiting: { go(): void; cost: number }[] = []
  let free = BURST
  let since = performance.now()
  let flowing = false

  function flow(): void {
    const now = performance.now()
    free = Math.min(BURST, free + (now - since) * PER_MS)
    since = now
    let count = 0
    while (free > 0 && count < waiting.length) free -= waiting[count++]!.cost
    const going = waiting.slice(0, count)
    waiting = waiting.slice(count)
    flowing = waiting.length > 0
    if (flowing) setTimeout(flow, EVERY)
    for (const { go } of going) go()
  }

  return (go, bytes = 0) => {
    waiting.push({ go, cost: 1 + bytes / BYTES })
    if (!flowing) flow()
  }
}

/** How many answers that may be long are asked for at once. */
const FEW = 4

/** Asks for a few answers at once, and for the others in their order: the program holds each until it has arrived. */
export function fewAtOnce(): <T>(work: () => Promise<T>) => Promise<T> {
  const waiting: (() => void)[] = []
  let running = 0
  return async work => {
    if (running < FEW) running++
    else await new Promise<void>(go => waiting.push(go))
    try {
      return await work()
    } finally {
      const next = waiting.shift()
      // The place is handed on, and not given back and taken again.
      if (next) next()
      else running--
    }
  }
}
