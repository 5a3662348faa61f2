import { existsSync, realpathSync } from 'node:fs'
import { join } from 'node:path'
import type { Plain } from '../../../common/port'
import { isItemName } from '../../../common/addons'
import { messageOf } from '../../../common/records'
import { isRow } from '../../../common/row'
import { inSlices } from '../../library'
import { HOME } from '../../place'
import type { Worker } from '../../shell/contract'
import { startWorker } from '../../shell/worker'
import { folderOf, LEVELS } from '../packages'
import { stopDownload } from '../services/net'
import { mustRun, note, perform, sources, type Act } from './acts'
import { LONG, surfaceDoor } from './doors'
import { tellPoints } from './following'
import { ASKING } from './identity'
import { inTurn } from './turns'

// The code of an add-on that needs no window runs in a process of its own: started by the first call, kept for the next
// ones, and gone with its add-on. Every message is read for the add-on whose process sent it.

/** How long a call may take, in ms. */
export const WORKER_PATIENCE = 5 * 60_000
/** The longest somebody waits for what a process lays while it loads. */
const WAIT_MS = 5000
/** The most a process may fill, in megabytes. */
const MEMORY = 2048
/** The most a process may say within a second. Its script keeps far below, unless the add-on's code has bent it. */
const MOST_SAID = 3000
const ENTRY = 'worker.js'

/** Which of the functions that `worker.js` laid is called; the other end is the worker script. */
export type CallKind = 'call' | 'check' | 'export' | 'format' | 'import' | 'provide'

interface Waiting { kind: CallKind; begun: boolean; late: NodeJS.Timeout; done(value: Plain): void; failed(fault: Error): void }
interface Running {
  child: Worker
  open: Map<number, Waiting>
  last: number
  /** How much it has said in which second. */
  said: { second: number; count: number }
  /** Where in the data folder its downloads arrive. */
  downloads: Set<{ path: unknown }>
  ready: Promise<void>
  started(): void
}
/** The one process of each add-on. What is taken out of here is never put back. */
const workers = new Map<string, Running>()

/** A check that never came to its turn: the process works on something else, and it can be asked again. */
export class Unreached extends Error {}

const says = (id: string, level: (typeof LEVELS)[number], text: unknown): void => note(id, level, 'worker', text)

/** A worker may read where its folder really lies, and not by a link that leads there. */
function realPath(folder: string): string {
  try { return realpathSync(folder) } catch { return folder }
}

/** An add-on's process, started where none stands. */
function workerOf(id: string): Running {
  const standing = workers.get(id)
  if (standing) return standing
  const root = folderOf(id)
  const child = startWorker({ label: `Calvenor Writing worker ${id}`, entry: join(HOME, 'workers/addon.cjs'), reads: [root], memory: MEMORY, foreign: true })
  let started = () => {}
  const ready = new Promise<void>(done => { started = done })
  const running: Running = { child, open: new Map(), last: 0, said: { second: 0, count: 0 }, downloads: new Set(), ready, started }
  workers.set(id, running)
  child.onMessage(message => heardFrom(id, running, message))
  child.onExit(code => {
    running.started()
    if (workers.get(id) !== running) return
    workers.delete(id)
    says(id, 'error', `${ENTRY} ended by itself (exit code ${code}); the next call starts it again`)
    settle(id, running, `crashed: ${ENTRY} ended before it answered`)
  })
  child.post({ kind: 'start', root: realPath(root), entry: ENTRY, origin: `calvenor-addon://${id}/` })
  says(id, 'info', `${ENTRY} started`)
  return running
}

/**
 * Calls a function that an add-on's `worker.js` laid, and answers what it answered. A long list in what it is handed may go over
 * item by item, named by its key: made ready to cross at once, a whole book would hold up the windows.
 */
export function workerCall(id: string, name: string, args: readonly unknown[] = [], patience = WORKER_PATIENCE, kind: CallKind = 'call', long?: { key: string; items: readonly unknown[] }): Promise<Plain> {
  const running = workerOf(id)
  const call = ++running.last
  return new Promise((done, failed) => {
    const late = setTimeout(() => ranLate(id, running, call, name, patience), patience)
    running.open.set(call, { kind, begun: false, late, done, failed })
    const broken = (fault: unknown) => {
      taken(running, call)
      failed(fault as Error)
    }
    const post = () => running.child.post({ kind, id: call, name, args: args as Plain[] })
    const postLong = async ({ key, items }: NonNullable<typeof long>) => {
      for await (const item of inSlices(items)) running.child.post({ kind: 'item', id: call, key, item: item as Plain })
      post()
    }
    try {
      if (long) postLong(long).catch(broken)
      else post()
    } catch (fault) {
      broken(fault)
    }
  })
}

/** Takes a call out of those that wait. */
function taken(running: Running, call: unknown): Waiting | undefined {
  const waiting = running.open.get(call as number)
  running.open.delete(call as number)
  clearTimeout(waiting?.late)
  return waiting
}

function ranLate(id: string, running: Running, call: number, name: string, patience: number): void {
  const { kind, begun, failed } = taken(running, call)!
  const seconds = patience / 1000
  // The process has one thread: a check behind a long call is no sign that anything hangs.
  if (kind === 'check' && !begun && [...running.open.values()].some(other => other.begun && other.kind !== 'check')) {
    return failed(new Unreached(`worker.call(): timeout: "${name}" waited ${seconds} s behind a call`))
  }
  failed(new Error(`worker.call(): timeout: "${name}" took longer than ${seconds} s`))
  says(id, 'warn', `"${name}" took longer than ${seconds} s, so ${ENTRY} was stopped`)
  stopWorker(id)
}

/** Starts an add-on's process and waits until it has laid what it lays while it loads. For one that takes too long nobody waits again. */
export async function workerReady(id: string): Promise<void> {
  const { ready, started } = workerOf(id)
  const late = setTimeout(started, WAIT_MS)
  await ready
  clearTimeout(late)
}

export const workerRuns = (id: string): boolean => workers.has(id)

/** Ends an add-on's process; what it has not answered fails. */
export function stopWorker(id: string): void {
  const running = workers.get(id)
  if (!running) return
  workers.delete(id)
  settle(id, running, `stopped: ${ENTRY} was stopped before it answered`)
  running.child.stop()
}

export function stopWorkers(): void {
  for (const id of [...workers.keys()]) stopWorker(id)
}

function settle(id: string, running: Running, why: string): void {
  for (const call of [...running.open.keys()]) taken(running, call)!.failed(new Error(`worker.call(): ${why}`))
  // No byte arrives any more for code that no longer runs, and the next process finds the path free.
  for (const { path } of running.downloads) stopDownload(id, String(path)).catch(() => {})
  running.downloads.clear()
  tellPoints('ended', id)
}

function floods({ said }: Running): boolean {
  const second = Math.floor(performance.now() / 1000)
  if (second !== said.second) Object.assign(said, { second, count: 0 })
  return ++said.count > MOST_SAID
}

function heardFrom(id: string, running: Running, message: Plain): void {
  if (floods(running)) {
    if (workers.get(id) !== running) return
    says(id, 'error', `${ENTRY} was stopped: it said more than the program can hear`)
    return stopWorker(id)
  }
  if (!isRow(message)) return
  if (message.kind === 'answer') {
    const waiting = taken(running, message.id)
    if ('error' in message) waiting?.failed(new Error(String(message.error)))
    else waiting?.done(message.value as Plain)
  } else if (message.kind === 'begun') {
    const waiting = running.open.get(message.id as number)
    if (waiting) waiting.begun = true
  } else if (message.kind === 'ask') void askedBy(id, running, message)
  else if (message.kind === 'started') running.started()
  else if (message.kind === 'log') {
    const level = LEVELS.find(one => one === message.level)
    if (level) says(id, level, message.text)
  }
}

/** The acts of a surface that a worker may ask for too. All others need a page or the author's hand. */
const SHARED: readonly Act[] = ['filesRead', 'filesWrite', 'filesList', 'filesRemove', 'netFetch', 'netDownload', 'netStop']
const own = new Map<string, (id: string, ...args: any[]) => unknown>()

/**
 * Says what an act answers that only a worker asks for. It is called in the turn in which the question is read, so what it
 * lays at once stands by the time the process counts as loaded.
 */
export const workerActs = (act: string, body: (id: string, ...args: any[]) => unknown): void => { own.set(act, body) }

async function askedBy(id: string, running: Running, { id: ask, act, args: given }: Record<string, unknown>): Promise<void> {
  const stands = () => workers.get(id) === running
  if (!stands()) return
  const args = Array.isArray(given) ? given : []
  const answer = async (work: () => unknown): Promise<void> => {
    let reply: { value: unknown } | { error: string }
    try {
      reply = { value: await work() }
    } catch (fault) {
      reply = { error: messageOf(fault) }
    }
    if (stands()) await new Promise<void>(taken => {
      try {
        running.child.post({ kind: 'reply', id: ask, ...reply } as Plain, taken)
      } catch (fault) {
        running.child.post({ kind: 'reply', id: ask, error: (fault as Error).message } as Plain, taken)
      }
    })
  }
  const body = own.get(act as string)
  if (body) return answer(() => body(id, ...args))
  const shared = SHARED.find(one => one === act)
  if (!shared) return answer(() => { throw new Error(`a worker has no "${act}"`) })
  const download = act === 'netDownload' ? { path: args[1] } : null
  if (download) running.downloads.add(download)
  // A file is held here until the process has taken it, and one that never rests takes none.
  const turns = `${LONG.includes(shared) ? 'network' : 'files'} of the worker of ${id}`
  await inTurn(turns, () => answer(() => perform(id, shared, args))).catch(fault => answer(() => { throw fault }))
  if (download) running.downloads.delete(download)
}

/** Passes on what an add-on's surfaces are told. */
export const tellWorker = (id: string, channel: string, payload: Plain): void =>
  workers.get(id)?.child.post({ kind: 'tell', channel, payload })

surfaceDoor('worker', ASKING, ({ id }, name, args) => {
  mustRun(id)
  if (!sources.hasWorker(id)) throw new Error(`worker.call(): addon "${id}" names no "worker" in its manifest`)
  if (!existsSync(join(folderOf(id), ENTRY))) throw new Error(`worker.call(): addon "${id}" has no ${ENTRY} at the root of its folder`)
  if (typeof name !== 'string' || !isItemName(name)) {
    throw new TypeError(`worker.call(): the first argument is a name ${ENTRY} serves, a-z, 0-9 and "-", 2 to 64 characters, not ${JSON.stringify(name)}`)
  }
  return workerCall(id, name, Array.isArray(args) ? args : [])
})
