import { rm, writeFile } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import type { Failure } from '../../common/records'
import { errorKind, renameSync } from '../files'
import { nameWith } from '../files/names'

type Why = 'full' | 'held' | 'gone' | 'named'
/** `why` where the program can say it in its own words. */
export type WriteFailure = { error: Failure['error'] & { why?: Why } }

const WHY: Record<string, Why> = {
  ENOSPC: 'full', EDQUOT: 'full', EBUSY: 'held', EPERM: 'held', EACCES: 'held', EROFS: 'held', ENOENT: 'gone', ENOTDIR: 'gone',
  ENAMETOOLONG: 'named', EINVAL: 'named', EILSEQ: 'named',
}

let serial = 0

/** Lays a file whole in its place, or leaves what stands there as it is. Answers why it could not. The bytes may come in pieces. */
export async function put(file: string, bytes: Uint8Array | Iterable<Uint8Array> | AsyncIterable<Uint8Array>): Promise<WriteFailure | null> {
  // The name may be as long as the system takes one, and this one no longer.
  const temporary = join(dirname(file), nameWith(basename(file), `.${process.pid}-${++serial}.tmp`))
  try {
    // Not flushed to the disk: that takes its time with a thick book, which can be written again.
    await writeFile(temporary, bytes)
    renameSync(temporary, file)
    return null
  } catch (fault) {
    await rm(temporary, { force: true }).catch(() => {})
    const why = WHY[errorKind(fault) ?? '']
    return { error: { code: 'write', message: (fault as Error).message, ...why && { why } } }
  }
}
