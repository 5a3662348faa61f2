import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

const made: string[] = []
process.on('exit', () => { for (const folder of made) try { rmSync(folder, { recursive: true, force: true }) } catch {} })

/** A new folder of a test's own, below the system's temporary one. It goes with this process, when nothing that a test started lives in it any more. */
export function newFolder(name: string): string {
  const folder = mkdtempSync(join(tmpdir(), `calvenor-${name}-`))
  made.push(folder)
  return folder
}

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
