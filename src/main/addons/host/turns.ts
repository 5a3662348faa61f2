// The program answers add-ons between its work for the author. One that asks without end is answered as fast as that allows,
// and no faster.

/** How many acts of one add-on run at once. */
const AT_ONCE = 4
/** From so many waiting acts on they run one by one, and the program has as long for itself after each. */
const MANY = 20
const MOST_REST = 200
/** No more than this wait. */
const MOST = 2000

interface Turns { running: number; waiting: (() => void)[] }
const turns = new Map<string, Turns>()

/** Runs an act of an add-on once it is its turn. */
export async function inTurn<T>(id: string, act: () => T | Promise<T>): Promise<T> {
  const held = turns.get(id) ?? { running: 0, waiting: [] }
  turns.set(id, held)
  const { waiting } = held
  if (waiting.length >= MOST) throw new Error(`addon "${id}" has ${MOST} calls waiting already`)
  if (held.running < AT_ONCE && !waiting.length) held.running++
  else await new Promise<void>(go => waiting.push(go))
  const began = performance.now()
  try {
    return await act()
  } finally {
    const flooded = waiting.length > MANY
    // The place goes to who waits longest; of several places in a flood only one is kept.
    if (!waiting.length || flooded && held.running > 1) held.running--
    else if (flooded) setTimeout(waiting.shift()!, Math.min(MOST_REST, performance.now() - began))
    else waiting.shift()!()
  }
}

/** How soon after another the same thing is told again, in ms. */
const APART_MS = 200
const told = new Map<string, { next: (() => void) | null }>()

/** Tells a window something of an add-on's. What follows soon waits, and of that only the last is told. */
export function tellLast(what: string, tell: () => void): void {
  const waits = told.get(what)
  if (waits) {
    waits.next = tell
    return
  }
  tell()
  const one: { next: (() => void) | null } = { next: null }
  told.set(what, one)
  setTimeout(() => {
    told.delete(what)
    if (one.next) tellLast(what, one.next)
  }, APART_MS).unref()
}
