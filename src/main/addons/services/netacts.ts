import { messageOf } from '../../../common/records'
import { append, dataOf, files } from '../packages'
import { serves, stopping, tell } from '../host'
import { asAsked, bytesOf } from '../host/data'
import { download, downloadForm, form, inTurn, reach, sayable, sayableFault, stopDownload } from './net'

// An add-on on the network road. Every request stands in its log, also where the log keeps nothing else, and never with what
// an address says to the far side alone.

const log = (id: string, level: 'info' | 'warn', text: string) => append(id, level, 'net', text, true)
const requests = (id: string) => (request: string) => log(id, 'info', request)

/** Runs a call that ends with its add-on. One that was stopped leaves no line: the log may be gone by then. */
async function logged<T>(id: string, address: unknown, call: (stopped: AbortSignal) => Promise<T>): Promise<T> {
  const stopped = stopping(id)
  try {
    return await call(stopped)
  } catch (fault) {
    if (!stopped.aborted) log(id, 'warn', `${sayable(address)} — ${sayableFault(messageOf(fault))}`)
    throw fault
  }
}

serves('netFetch', (id, address, options) => logged(id, address, async stopped => {
  const { method, headers, body, as } = form(options)
  const bytes = body === undefined || body === null ? null : bytesOf(body, 'net.fetch()')
  const answer = await inTurn(id, () => reach(address, { method, headers, body: bytes, stopped }, requests(id)))
  return { ...answer, body: asAsked(answer.body, as) }
}))

serves('netDownload', (id, address, path, options, call) => logged(id, address, async stopped => download(address, {
  folder: files(dataOf(id)), path, who: id, stopped, ...downloadForm(options),
  tell: (loaded, total) => { tell(id, 'progress', { call, loaded, total }) },
}, requests(id))))

serves('netStop', (id, path) => stopDownload(id, path))
