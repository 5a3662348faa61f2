import { stat } from 'node:fs/promises'
import { isAbsolute, relative, resolve } from 'node:path'

// A drive in the network that has gone keeps whoever wants a file of it waiting, often for good, and with this process all
// windows. So a place is asked for a sign of life first, by a call that may wait alone, and left alone until it gives one.

/** How long a place may be silent, and how long its answer holds, in ms. */
const PATIENCE = 3000
const HOLDS = 200

interface Question { settled: Promise<unknown>; away: boolean }
const open = new Map<string, Question>()
const answered = new Map<string, number>()

const lies = (path: string, place: string): boolean => {
  const way = relative(place, path)
  return !way.startsWith('..') && !isAbsolute(way)
}
/** The open question that says of this place as well whether it answers: each one keeps a thread of Node's few. */
const about = (place: string): Question | undefined => [...open].find(([one]) => lies(place, one) || lies(one, place))?.[1]

/** Asks a place whether it is there. Settles once it has answered or been silent for too long; null where it has just answered. */
export function reach(path: string): Promise<unknown> | null {
  const place = resolve(path)
  const asked = about(place)
  if (asked) return asked.settled
  if (performance.now() - (answered.get(place) ?? -Infinity) < HOLDS) return null
  const question: Question = { away: false, settled: Promise.resolve() }
  open.set(place, question)
  question.settled = new Promise<void>(done => {
    const late = setTimeout(() => {
      question.away = true
      console.warn(`${place} does not answer.`)
      done()
    }, PATIENCE)
    // That nothing is there is an answer too.
    void stat(place).catch(() => {}).then(() => {
      clearTimeout(late)
      open.delete(place)
      if (answered.size > 100) answered.clear()
      answered.set(place, performance.now())
      done()
    })
  })
  return question.settled
}

let turn: Promise<unknown> | null = null
/**
 * What somebody has to wait for who wants files of a place, or of none, if anything. All who wait keep their order, and who comes
 * meanwhile is behind them.
 */
export function inOrder(place: string | null): Promise<unknown> | null {
  const asked = place === null ? null : reach(place)
  if (!asked && !turn) return null
  const mine: Promise<unknown> = Promise.all([turn, asked]).then(() => { if (turn === mine) turn = null })
  return turn = mine
}

/** Whether a place was asked and is silent. Whoever would wait for its files passes it over. */
export const isAway = (path: string): boolean => open.size > 0 && (about(resolve(path))?.away ?? false)

const silence = (path: string) => new Error(`ETIMEDOUT: no answer, '${path}'`)
/** Throws for a path at a silent place, before anybody waits for it. */
export function mustAnswer(path: string): void {
  if (isAway(path)) throw silence(path)
}

/** Whether this process still waits for a silent place, and could not come to its end by itself. */
export const waits = (): boolean => open.size > 0

/** A drive that is being written on may be slow to say anything else. */
const BUSY = 30_000

/** Does something that wants files of a place, for as long as the place answers; else it throws, whatever becomes of the work. */
export async function whileThere<T>(place: string, work: () => Promise<T>): Promise<T> {
  await reach(place)
  mustAnswer(place)
  let heard = performance.now()
  let watch: NodeJS.Timeout | undefined
  const gone = new Promise<never>((_, failed) => {
    watch = setInterval(() => void reach(place)?.then(() => {
      if (!isAway(place)) heard = performance.now()
      else if (performance.now() - heard > BUSY) failed(silence(place))
    }), PATIENCE)
  })
  try {
    return await Promise.race([work(), gone])
  } finally {
    clearInterval(watch)
  }
}
