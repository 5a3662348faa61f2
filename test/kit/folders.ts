import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/** A new folder of a test's own, below the system's temporary one. */
export const newFolder = (name: string): string => mkdtempSync(join(tmpdir(), `calvenor-${name}-`))

/** Removes a folder in which a process that is just ending may still be writing. */
export async function clearAway(folder: string): Promise<void> {
  for (let times = 0; existsSync(folder); times++) {
    try { rmSync(folder, { recursive: true, force: true }) }
    catch (fault) {
      if (times > 200) throw fault
      await new Promise(done => setTimeout(done, 50))
    }
  }
}
