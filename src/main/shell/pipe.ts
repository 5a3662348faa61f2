import type { ChildProcess } from 'node:child_process'
import type { Readable, Writable } from 'node:stream'

/** One end of Chromium's debugging pipe: a JSON message per zero byte, down file descriptor 3, up 4. */
export interface Pipe {
  /** Sends one order; rejects with Chromium's message, or when its session or the pipe has ended. */
  send(method: string, params?: object, session?: string): Promise<any>
  /** Hears every event, with the session it came from ('' for the browser's own). */
  onEvent(fn: (method: string, params: any, session: string) => void): void
  onEnd(fn: () => void): void
}

/** The pipe of a Chromium started with `--remote-debugging-pipe` and `stdio` open on descriptors 3 and 4. */
export function pipeOf(chromium: ChildProcess): Pipe {
  const down = chromium.stdio[3] as Writable
  const up = chromium.stdio[4] as Readable
  const waiting = new Map<number, { session?: string; done(value: unknown): void; failed(reason: Error): void }>()
  const events: ((method: string, params: any, session: string) => void)[] = []
  const ends: (() => void)[] = []
  let serial = 0
  let ended = false
  let held: Buffer[] = []

  const take = (text: string) => {
    const message = JSON.parse(text)
    if (message.id === undefined) {
      if (message.method === 'Target.detachedFromTarget') giveUp(message.params.sessionId)
      for (const fn of events) fn(message.method, message.params, message.sessionId ?? '')
      return
    }
    const call = waiting.get(message.id)
    waiting.delete(message.id)
    if (message.error) call?.failed(new Error(message.error.message))
    else call?.done(message.result)
  }
  /** Chromium leaves the orders of a session that ended unanswered, and each would keep its page in memory. */
  const giveUp = (session: string) => {
    for (const [id, call] of waiting) {
      if (call.session !== session) continue
      waiting.delete(id)
      call.failed(new Error('the page is gone'))
    }
  }
  const end = () => {
    if (ended) return
    ended = true
    for (const call of waiting.values()) call.failed(new Error('Chromium is gone'))
    waiting.clear()
    for (const fn of ends) fn()
  }

  up.on('data', (chunk: Buffer) => {
    let from = 0
    for (let at = chunk.indexOf(0); at >= 0; at = chunk.indexOf(0, from)) {
      const last = chunk.subarray(from, at)
      const text = held.length ? Buffer.concat([...held, last]).toString() : last.toString()
      held = []
      from = at + 1
      take(text)
    }
    if (from < chunk.length) held.push(chunk.subarray(from))
  })
  up.on('end', end)
  up.on('error', end)
  down.on('error', end)
  chromium.on('exit', end)
  chromium.on('error', end)

  return {
    send: (method, params = {}, session) => new Promise((done, failed) => {
      if (ended) return failed(new Error('Chromium is gone'))
      const id = ++serial
      waiting.set(id, { session, done, failed })
      down.write(JSON.stringify({ id, method, params, ...(session ? { sessionId: session } : {}) }) + '\0')
    }),
    onEvent: fn => { events.push(fn) },
    // A Chromium that died at once may be gone before anybody listens.
    onEnd: fn => { if (ended) queueMicrotask(fn); else ends.push(fn) },
  }
}
