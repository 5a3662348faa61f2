import { spawn, spawnSync } from 'node:child_process'
import { realpathSync } from 'node:fs'
import { setPriority } from 'node:os'
import { dirname } from 'node:path'
import type { Plain, Worker, WorkerOptions } from './contract'
import { listeners } from './events'

/** Where the machine is short of time, a stranger's process waits, and not the author's window. */
const BEHIND = 5

/**
 * On Linux a process can stand in a network and among processes of its own, where it finds no others, and what it holds
 * beside its heap can be bounded, too. Some systems forbid that; then only the fence remains. It is killed with this
 * process, since one that never rests would not hear that it has gone.
 */
const wall = ['nice', '-n', `${BEHIND}`, 'setpriv', '--pdeathsig', 'KILL', '--', 'unshare', '--user', '--map-root-user', '--net', '--pid', '--fork', '--kill-child', '--', 'prlimit']
let wallStands: boolean | null = null
function canWall(): boolean {
  if (wallStands !== null) return wallStands
  wallStands = process.platform === 'linux' && spawnSync(wall[0]!, [...wall.slice(1), '--data=1000000000', 'true'], { stdio: 'ignore' }).status === 0
  if (!wallStands && process.platform === 'linux') console.warn('This system gives processes no network of their own. Those of add-ons are only kept from it by their script.')
  return wallStands
}

/**
 * A process of its own for work that needs no window. It may read its script's folder and the ones it is told, and
 * write, start and load nothing; the script itself closes the network (see `fence.ts`). It ends with this process.
 */
export function startWorker({ label, entry, reads, memory, foreign = false }: WorkerOptions): Worker {
  const events = listeners<{ message: [Plain]; exit: [number | null] }>()
  const real = (folder: string) => { try { return realpathSync(folder) } catch { return folder } }
  const script = real(entry)
  const walled = foreign && canWall()
  const command = [
    ...walled ? [...wall, `--data=${(memory ?? 1024) * 1_500_000}`] : [],
    process.execPath, ...memory ? [`--max-old-space-size=${memory}`] : [], '--experimental-permission',
    ...[dirname(script), ...reads.map(real)].map(folder => `--allow-fs-read=${folder}/*`), '--no-warnings', `--title=${label}`, script,
  ]
  const child = spawn(command[0]!, command.slice(1), {
    serialization: 'advanced',
    env: process.platform === 'win32' ? { SystemRoot: process.env.SystemRoot } : {},
    stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
    detached: walled,
  })
  if (foreign && !walled && child.pid) try { setPriority(child.pid, BEHIND) } catch { /* It has ended already. */ }
  let over = false
  /** Who waits for a message to be taken. A process that never rests takes none. */
  const waiting = new Set<() => void>()
  const exited = (code: number | null) => {
    if (over) return
    over = true
    for (const taken of waiting) taken()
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
    post(message, taken) {
      if (!child.connected) return taken?.()
      if (!taken) return void child.send(message as object)
      waiting.add(taken)
      child.send(message as object, () => { if (waiting.delete(taken)) taken() })
    },
    onMessage: fn => events.on('message', fn),
    onExit: fn => events.on('exit', fn),
    stop() {
      if (over) return
      // What stands around a walled process passes on no request to end, and where it is only just coming up, not even its own
      // end. So all of them are a group, and end as one.
      if (walled && child.pid) try { process.kill(-child.pid, 'SIGKILL') } catch { /* It has just ended. */ }
      else child.kill('SIGTERM')
      setTimeout(() => { if (!over) child.kill('SIGKILL') }, 2000).unref()
    },
  }
}
