import { join } from 'node:path'
import type { Plain } from '../../common/port'
import { HOME } from '../place'
import { exportPieces } from '../addons/points/elements'
import { startWorker } from '../shell/worker'
import type { Built, Order } from './export.worker'

/** What a book may fill while it is written, in megabytes; its pictures do not count. */
const MEMORY = 2048
const PATIENCE = 300_000

/** Has files written in a process of their own, which may read the volume and nothing else and ends with them. */
export async function build(order: Order, signal: AbortSignal): Promise<Built> {
  // An add-on may take its time over its elements, and the author need not wait for it.
  const pieces = await Promise.race([exportPieces(order.format, order.chapters), aborted(signal)])
  if (!pieces) return { error: { code: 'build' } }
  const worker = startWorker({ label: 'Calvenor Writing export', entry: join(HOME, 'workers/export.cjs'), reads: [order.bookDir], memory: MEMORY })
  let code = 'build'
  const stop = () => worker.stop()
  const late = setTimeout(() => { code = 'slow'; stop() }, PATIENCE)
  signal.addEventListener('abort', stop)
  return new Promise<Built>((done, failed) => {
    worker.onMessage(answer => done(answer as unknown as Built))
    worker.onExit(() => done({ error: { code } }))
    try { worker.post({ ...order, pieces } as unknown as Plain) } catch (fault) { failed(fault) }
  }).finally(() => {
    clearTimeout(late)
    signal.removeEventListener('abort', stop)
    stop()
  })
}

const aborted = (signal: AbortSignal): Promise<null> => new Promise(done => {
  if (signal.aborted) done(null)
  else signal.addEventListener('abort', () => done(null), { once: true })
})
