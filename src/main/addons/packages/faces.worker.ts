// The thread that judges the typefaces of add-ons.
import { statSync } from 'node:fs'
import { parentPort } from 'node:worker_threads'
import { judgeFile, type Judged } from '../../library/fonts/judge'

parentPort!.on('message', ({ path, stamp }: { path: string; stamp: string }) => {
  let judged: Judged = { broken: 'read', variable: false, missing: [] }
  try { judged = judgeFile(path, statSync(path)) } catch { /* It has gone again. */ }
  parentPort!.postMessage({ path, stamp, judged })
})
