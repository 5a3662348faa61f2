import { join } from 'node:path'
import { Worker } from 'node:worker_threads'
import { HOME } from '../../place'
import type { Readings } from './reading'

// The near end of the thread that spells. It is started by the first question and goes with the program.

export type Ask =
  /** Opens a language, in the place of what stood open for it. `words` are the program's own, a line each. */
  | { act: 'open'; tag: string; aff: Uint8Array; dic: Uint8Array; words: string[]; readings?: Readings; /** The commonest words, a line each, the commonest first. */ often: Uint8Array }
  | { act: 'close'; tag: string }
  /** Those of the words that none of the languages knows; none where none of them stands open. */
  | { act: 'wrong'; tags: string[]; words: string[] }
  /** What a word may have been meant for, the likeliest first; `near` are the author's own words that may be it. */
  | { act: 'suggest'; tags: string[]; word: string; near: string[] }
export interface Question { id: number; ask: Ask }
export interface Answer { id: number; words?: string[]; fault?: string }

interface Waiting { done(words: string[]): void; failed(error: Error): void }
interface Thread { worker: Worker; waiting: Map<number, Waiting> }

let thread: Thread | null = null
let asked = 0

/** Whoever holds what the thread had open hears here that it is gone. */
let over = (): void => {}
export function onOver(fn: () => void): void { over = fn }

function start(): Thread {
  const worker = new Worker(join(HOME, 'workers/hunspell.cjs'))
  const made: Thread = { worker, waiting: new Map() }
  const gone = (error: Error) => {
    if (thread === made) {
      thread = null
      over()
    }
    for (const { failed } of made.waiting.values()) failed(error)
    made.waiting.clear()
  }
  worker.on('message', ({ id, words = [], fault }: Answer) => {
    const waiting = made.waiting.get(id)
    made.waiting.delete(id)
    if (!made.waiting.size) worker.unref()
    if (fault === undefined) waiting?.done(words)
    else waiting?.failed(new Error(fault))
  })
  worker.on('error', gone)
  worker.on('exit', code => gone(new Error(`the spelling ended with ${code}`)))
  return made
}

/** Puts a question to the thread, which takes over the buffers named. Rejects where it fails or the thread ends first. */
export function ask(question: Ask, buffers: ArrayBuffer[] = []): Promise<string[]> {
  const { worker, waiting } = thread ??= start()
  return new Promise((done, failed) => {
    const id = ++asked
    waiting.set(id, { done, failed })
    worker.ref()
    worker.postMessage({ id, ask: question } satisfies Question, buffers)
  })
}
