import { realpath, stat } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import type { Plain } from '../../common/port'
import type { Failure } from '../../common/records'
import { turns } from '../../common/turns'
import { HOME } from '../place'
import type { Worker } from '../shell/contract'
import { startWorker } from '../shell/worker'
import type { Answer, Question } from './questions'

// The one process that reads documents, as seen from the main process. It may read the folder of the document at hand
// and nothing else, and goes when nobody has asked for a while.

/** What a document may fill while it is read, in megabytes: the greatest novels need a tenth of it. */
const MEMORY = 2048
/** How long a single question may take. */
const PATIENCE = 120_000
const IDLE = 60_000
/** What the runtime ends with where a system knows no signals. */
const OUT_OF_MEMORY = 134

interface Standing { worker: Worker; folder: string; over: Promise<Failure>; rest?: NodeJS.Timeout }
let standing: Standing | null = null
/** Questions wait for one another: two at once would need twice the memory. */
const inTurn = turns()

/** Asks something about a document. Never fails: what goes wrong is a refusal. */
export function ask<Q extends Question>(question: Q, signal?: AbortSignal): Promise<Answer<Q> | Failure> {
  const answer = inTurn(() => put(question, signal)).catch((fault: Error) => ({ error: { code: 'read', message: fault.message } }))
  return answer as Promise<Answer<Q> | Failure>
}

async function put(question: Question, signal?: AbortSignal): Promise<unknown> {
  signal?.throwIfAborted()
  const path = await realpath(question.path)
  // Reading a folder fails, and reading a pipe might never end; neither is worth a process.
  if (!(await stat(path)).isFile()) throw new Error(`${path} is not a file`)
  const { worker, over } = readerFor(dirname(path))
  const stop = () => worker.stop()
  const late = setTimeout(stop, PATIENCE)
  signal?.addEventListener('abort', stop)
  let off = () => {}
  const answer = new Promise(done => { off = worker.onMessage(done) })
  worker.post({ ...question, path } as unknown as Plain)
  try {
    return await Promise.race([answer, over])
  } finally {
    off()
    clearTimeout(late)
    signal?.removeEventListener('abort', stop)
    if (standing?.worker === worker) standing.rest = setTimeout(end, IDLE).unref()
  }
}

function readerFor(folder: string): Standing {
  clearTimeout(standing?.rest)
  if (standing?.folder === folder) return standing
  end()
  const worker = startWorker({ label: 'Calvenor Writing import', entry: join(HOME, 'workers/import.cjs'), reads: [folder], memory: MEMORY })
  const made: Standing = { worker, folder, over: new Promise(done => worker.onExit(code => { if (standing === made) standing = null; done(endedBy(code)) })) }
  standing = made
  return made
}

/**
 * Why a process ended before it answered. One that ran out of memory or time was stopped, and had been given more than an
 * import takes at once; one that ended by itself never came to read.
 */
const endedBy = (code: number | null): Failure =>
  code === null || code === OUT_OF_MEMORY ? { error: { code: 'tooBig' } } : { error: { code: 'read', message: `the reader ended with code ${code}` } }

function end(): void {
  clearTimeout(standing?.rest)
  standing?.worker.stop()
  standing = null
}

/** Lets the process go, and with it the document it holds, once it has answered all it was asked. */
export const endReading = (): Promise<unknown> => inTurn(async () => end())
