import { chmodSync, mkdirSync, rmSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

const SOCKET_MOST = 100     // what a socket's path may be long on every system

/** Where the instance that holds a data folder listens: a pipe or a socket file, never a network port. */
async function addressOf(data: string): Promise<string> {
  const own = join(data, 'instance.sock')
  if (process.platform !== 'win32' && own.length <= SOCKET_MOST) return own
  // Only the rare long path needs it, and it takes its time to load.
  const { createHash } = await import('node:crypto')
  const mark = createHash('sha256').update(data).digest('hex').slice(0, 16)
  return process.platform === 'win32' ? `\\\\.\\pipe\\calvenor-${mark}` : join(tmpdir(), `calvenor-${mark}.sock`)
}

/** The data folder belongs to another instance, which is on the screen or on its way there. */
export class Running extends Error {}

/**
 * Takes the data folder for this process; answers how it is given back. Two Chromiums cannot share one profile, so
 * where another instance has it, that one is asked to come forward and this one is refused.
 */
export async function holdFolder(data: string, forward: () => void): Promise<() => void> {
  mkdirSync(data, { recursive: true })
  const address = await addressOf(data)
  const server = createServer(socket => {
    socket.on('error', () => {})
    socket.once('data', forward)
  })
  const listen = () => new Promise<boolean>((done, failed) => {
    server.once('error', (fault: NodeJS.ErrnoException) => fault.code === 'EADDRINUSE' ? done(false) : failed(fault))
    server.listen(address, () => done(true))
  })
  const answered = () => new Promise<boolean>(done => {
    const socket = connect(address, () => socket.end('forward', () => done(true)))
    socket.once('error', () => done(false))
  })

  if (!await listen()) {
    if (await answered()) throw new Running('The program is running already on this data folder.')
    // A socket file whose process is gone stays behind and answers nobody.
    rmSync(address, { force: true })
    if (!await listen()) throw new Running('The program is being started on this data folder already.')
  }
  if (process.platform !== 'win32') chmodSync(address, 0o600)
  server.unref()
  return () => server.close()
}
