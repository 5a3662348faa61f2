// The process in which documents are read: a big one must not hold up the windows, and one made to swell ends alone.
import type { Plain } from '../../common/port'
import type { Failure } from '../../common/records'
import { readRegular, statFile } from '../files/regular'
import { MOST_BYTES } from '../files/zip'
import { closeFence } from '../../worker/fence'
import { answerOf, type Question } from './questions'
import { readerOf } from './reader'
import { TooBig, type Imported } from './result'

const { post, onMessage } = closeFence()

/** The document read last. The author looks at it, changes a rule and takes it in; a changed file is read anew. */
let last: { stamp: string; found: Imported } | null = null

function read(path: string): Imported | Failure {
  const { mtimeMs, size } = statFile(path, Infinity, true)
  const stamp = [path, mtimeMs, size].join('\n')
  if (last?.stamp === stamp) return last.found
  last = null
  if (size > MOST_BYTES) throw new TooBig('larger than an import takes at once')
  const found = readerOf(path)(readRegular(path, MOST_BYTES, true))
  if (!('error' in found)) last = { stamp, found }
  return found
}

onMessage(message => {
  const question = message as unknown as Question
  try {
    const found = read(question.path)
    post(('error' in found ? found : answerOf(found, question)) as unknown as Plain)
  } catch (fault) {
    post({ error: { code: fault instanceof TooBig ? 'tooBig' : 'read', message: (fault as Error).message } })
  }
})
