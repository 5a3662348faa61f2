import { join } from 'node:path'
import type { Plain } from '../../common/port'
import type { Failure } from '../../common/records'
import { HOME } from '../place'
import { exportPieces } from '../addons/points/elements'
import { inSlices } from '../library'
import type { Worker } from '../shell/contract'
import { startWorker } from '../shell/worker'
import type { Lists, Order, Said } from './export.worker'

/** The bytes of each file, in pieces, and how many pictures did not read. */
export type Built = { files: Uint8Array[][]; missing: number } | Failure

/** What a book may fill while it is written, in megabytes; its pictures do not count. */
const MEMORY = 2048
const PATIENCE = 300_000

/** Has files written in a process of their own, which may read the volume and nothing else and ends with them. */
export async function build(order: Order & Omit<Lists, 'pieces'>, signal: AbortSignal): Promise<Built> {
  // An add-on may take its time over its elements, and the author need not wait for it.
  const pieces = await Promise.race([exportPieces(order.format, order.chapters), aborted(signal)])
  if (!pieces) return { error: { code: 'build' } }
  const worker = startWorker({ label: 'Calvenor Writing export', entry: join(HOME, 'workers/export.cjs'), reads: [order.bookDir], memory: MEMORY })
  let code = 'build'
  const stop = () => worker.stop()
  const late = setTimeout(() => { code = 'slow'; stop() }, PATIENCE)
  signal.addEventListener('abort', stop)
  return new Promise<Built>((done, failed) => {
    const files: Uint8Array[][] = []
    worker.onMessage(message => {
      const said = message as unknown as Said
      if ('piece' in said) (files[said.file] ??= []).push(said.piece)
      else done('error' in said ? said : { files, missing: said.missing })
    })
    worker.onExit(() => done({ error: { code } }))
    handOver(worker, { ...order, pieces }).catch(failed)
  }).finally(() => {
    clearTimeout(late)
    signal.removeEventListener('abort', stop)
    stop()
  })
}

/** A long book goes over bit by bit: made ready for it at once, it would hold up the windows. */
async function handOver(worker: Worker, { chapters, drawn, pieces, ...rest }: Order & Lists): Promise<void> {
  const lists: Lists = { chapters, drawn, pieces }
  for (const [list, items] of Object.entries(lists)) {
    for await (const item of inSlices<unknown>(items)) worker.post({ list, item } as Plain)
  }
  worker.post(rest as unknown as Plain)
}

const aborted = (signal: AbortSignal): Promise<null> => new Promise(done => {
  if (signal.aborted) done(null)
  else signal.addEventListener('abort', () => done(null), { once: true })
})
