import { fork } from 'node:child_process'
import { realpathSync } from 'node:fs'
import { dirname } from 'node:path'
import type { Plain, Worker, WorkerOptions } from './contract'
import { listeners } from './events'

/**
 * A process of its own for work that needs no window. It may read its script's folder and the ones it is told, and
 * write, start and load nothing; the script itself closes the network (see `fence.ts`). It ends with this process.
 */
export function startWorker({ label, entry, reads, memory }: WorkerOptions): Worker {
  const events = listeners<{ message: [Plain]; exit: [number | null] }>()
  const real = (folder: string) => { try { return realpathSync(folder) } catch { return folder } }
  const script = real(entry)
  const child = fork(script, [], {
    serialization: 'advanced',
    env: process.platform === 'win32' ? { SystemRoot: process.env.SystemRoot } : {},
    execArgv: [...memory ? [`--max-old-space-size=${memory}`] : [], '--experimental-permission', ...[dirname(script), ...reads.map(real)].map(folder => `--allow-fs-read=${folder}/*`), '--no-warnings', `--title=${label}`],
    stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
  })
  let over = false
  const exited = (code: number | null) => {
    if (over) return
    over = true
    events.emit('exit', code)
  }
  child.on('message', message => events.emit('message', message as Plain))
  child.on('exit', exited)
  child.on('error', fault => {
    console.error(`The process "${label}" failed:`, fault.message)
    if (child.pid === undefined) exited(null)
  })

  return {
    // What cannot be copied is refused here and now; a process that has gone hears nothing.
    post(message) { if (child.connected) child.send(message as object) },
    onMessage: fn => events.on('message', fn),
    onExit: fn => events.on('exit', fn),
    stop() {
      if (over) return
      child.kill()
      setTimeout(() => { if (!over) child.kill('SIGKILL') }, 2000).unref()
    },
  }
}
