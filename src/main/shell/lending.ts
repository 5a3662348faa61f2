import { rmSync } from 'node:fs'
import { mkdir, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

/**
 * Hands bytes to Chromium as a file of the disk, which is many times faster than the pipe and leaves that to the author's keys.
 * The file goes once `read` is over. Answers whether they arrived.
 */
export type Lend = (bytes: Uint8Array, read: (file: string) => Promise<unknown>) => Promise<boolean>

export function lending(folder: string): Lend {
  let serial = 0
  // A program that was killed may have left some there.
  rmSync(folder, { recursive: true, force: true })
  return async (bytes, read) => {
    const file = join(folder, String(++serial))
    try {
      await mkdir(folder, { recursive: true })
      await writeFile(file, bytes, { mode: 0o600 })
      await read(file)
      return true
    } catch {
      return false
    } finally {
      await rm(file, { force: true }).catch(() => {})
    }
  }
}
