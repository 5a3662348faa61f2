const BURST = 200
/** How many calls follow in each millisecond after that. */
const PER_MS = 1
const EVERY = 4
/** So many bytes count as a call of their own. */
const BYTES = 10_000

const now = performance.now.bind(performance)
const later = setTimeout

/**
 * Lets calls go out at once, and from a certain number on at an even pace; what is heavy counts for many. An add-on that
 * asks without end keeps its own process busy, and never the program.
 */
export function paced(): (go: () => void, size?: number) => void {
  // A list of links, since the add-on's code may have changed what lists do.
  interface Call { go(): void; cost: number; next: Call | null }
  let first: Call | null = null
  let last: Call | null = null
  let free = BURST
  let since = now()
  let flowing = false

  function flow(): void {
    const time = now()
    free += (time - since) * PER_MS
    if (free > BURST) free = BURST
    since = time
    const going = first
    while (free > 0 && first) {
      free -= first.cost
      first = first.next
    }
    flowing = first !== null
    if (flowing) later(flow, EVERY)
    const end = first
    for (let call = going; call && call !== end; call = call.next) call.go()
  }

  return (go, size = 0) => {
    const call = { go, cost: 1 + size / BYTES, next: null }
    if (first) last!.next = call
    else first = call
    last = call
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

/** From so many bytes on a call is heavy, and so many of heavy ones may be unanswered together. */
const HEAVY = 1024 * 1024
const MOST_HEAVY = 256 * 1024 * 1024

/** Lets heavy calls wait until they fit beside those that are still unanswered: the program holds each until then. */
export function fitting(): <T>(size: number, work: () => Promise<T>) => Promise<T> {
  // A list of links, as above.
  interface Call { size: number; go(): void; next: Call | null }
  let first: Call | null = null
  let last: Call | null = null
  let open = 0
  const next = () => {
    while (first && (!open || open + first.size <= MOST_HEAVY)) {
      const { size, go } = first
      first = first.next
      open += size
      go()
    }
  }
  return async (size, work) => {
    if (size < HEAVY) return work()
    await new Promise<void>(go => {
      const call = { size, go, next: null }
      if (first) last!.next = call
      else first = call
      last = call
      next()
    })
    try {
      return await work()
    } finally {
      open -= size
      next()
    }
  }
}
