import { readdirSync, rmSync } from 'node:fs'
import { open } from 'node:fs/promises'
import { join } from 'node:path'
import { renameSync } from '../files'

// A file that comes from a server is laid beside its target, judged there and moved into place in one step, so that what
// stood at the target stands until a whole new one does.

const PART = /\.(\d+)-\d+\.part$/
let parts = 0

/**
 * Lays a file into a folder whole: `fill` writes the part whose path it gets and refuses it by throwing.
 * The part goes whatever happens, and so do those that programs left behind which run no longer.
 */
export async function land<T>(folder: string, name: string, fill: (part: string) => Promise<T>): Promise<T> {
  for (const left of readdirSync(folder)) {
    if (PART.test(left) && !runs(Number(PART.exec(left)![1]))) rmSync(join(folder, left), { force: true })
  }
  const part = join(folder, `${name}.${process.pid}-${++parts}.part`)
  try {
    const answer = await fill(part)
    renameSync(part, join(folder, name))
    return answer
  } finally {
    rmSync(part, { force: true })
  }
}

function runs(pid: number): boolean {
  try {
    return process.kill(pid, 0)
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'EPERM'
  }
}

/** At most this often a listener hears how far a file is. */
const TELL_EVERY = 400

/** Writes a body as it arrives and flushes it; past `most` bytes it throws. Answers how many came. */
export async function pour(body: AsyncIterable<Uint8Array> | Iterable<Uint8Array>, part: string, most: number, tell: (size: number) => void = () => {}): Promise<number> {
  const file = await open(part, 'wx')
  try {
    let size = 0
    let told = -Infinity
    for await (const piece of body) {
      size += piece.length
      if (size > most) throw new RangeError(`more than ${most} bytes arrived`)
      await file.writeFile(piece)
      if (performance.now() - told < TELL_EVERY) continue
      told = performance.now()
      tell(size)
    }
    tell(size)
    await file.sync()
    return size
  } finally {
    await file.close()
  }
}
