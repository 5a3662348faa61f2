import { join } from 'node:path'
import type { Plain } from '../../common/port'
import { HOME } from '../place'
import { startWorker } from '../shell/worker'
import type { Built, Order } from './export.worker'

/** What a book may fill while it is written, in megabytes; its pictures do not count. */
const MEMORY = 2048
const PATIENCE = 300_000

/** Has files written in a process of their own, which may read the volume and nothing else and ends with them. */
export function build(order: Order, signal: AbortSignal): Promise<Built> {
  const worker = startWorker({ label: 'Calvenor Writing export', entry: join(HOME, 'workers/export.cjs'), reads: [order.bookDir], memory: MEMORY })
  const stop = () => worker.stop()
  const late = setTimeout(stop, PATIENCE)
  signal.addEventListener('abort', stop)
  return new Promise<Built>((done, failed) => {
    worker.onMessage(answer => done(answer as unknown as Built))
    worker.onExit(() => done({ error: { code: 'build' } }))
    try { worker.post(order as unknown as Plain) } catch (fault) { failed(fault) }
  }).finally(() => {
    clearTimeout(late)
    signal.removeEventListener('abort', stop)
    stop()
  })
}
