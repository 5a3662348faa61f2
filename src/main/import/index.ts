import { statfs } from 'node:fs/promises'
import { basename, dirname } from 'node:path'
import type { Doc } from '../../common/editor'
import type { FilePreview, OutlineAnswer } from '../../common/importing'
import { learnOwn, PICKER, type Ink } from '../../common/inks'
import { failed, type Failure, type Made, type Or, type TreeEntry } from '../../common/records'
import { addChapters, trashChapter } from '../library'
import * as settings from '../settings'
import { addedReader, askAdded, forgetAdded, fromAdded, learnReaders } from './added'
import { ask as askReader, endReading } from './asking'
import { bare } from './names'
import type { Answer, Packed, Question } from './questions'

// Foreign documents on their way into a volume: first read and shown, then read again, cut and written. One that does not
// read stops them all before anything is written.

export { endReading }
export { EXTENSIONS } from './questions'

/** Names the file that stopped the import. */
const refusal = ({ error }: Failure, path: string): Failure & { file: string } => ({ error, file: basename(path) })
const isPaths = (paths: unknown): paths is string[] => Array.isArray(paths) && paths.length > 0 && paths.every(path => typeof path === 'string')
const FIELD: Failure = { error: { code: 'field' } }

/** Asks whoever reads the document, the program or an add-on, until the author gives it up. */
async function ask<Q extends Question>(question: Q, signal?: AbortSignal): Promise<Answer<Q> | Failure> {
  const added = addedReader(question.path)
  const answer = await (added ? askAdded(added, question, signal) : askReader(question, signal))
  return signal?.aborted ? { error: { code: 'stopped' } } : answer
}

/** What each document would bring, and the name of the folder they lie in. */
export async function preview(paths: unknown, signal?: AbortSignal): Promise<Or<{ files: FilePreview[]; folder: string }>> {
  if (!isPaths(paths)) return FIELD
  await learnReaders(paths)
  const files: FilePreview[] = []
  for (const path of paths) {
    const seen = await ask({ want: 'preview', path }, signal)
    if (failed(seen)) return refusal(seen, path)
    const from = fromAdded(path)
    files.push({ path, name: basename(path), title: bare(path), ...seen, ...from && { from } })
  }
  return { files, folder: basename(dirname(paths[0])) }
}

/** The beginnings of chapters that a rule finds: the very ones an import by that rule cuts at. */
export async function outline(path: unknown, rule: unknown): Promise<Or<OutlineAnswer>> {
  if (typeof path !== 'string') return FIELD
  const found = await ask({ want: 'outline', path, rule })
  return failed(found) ? refusal(found, path) : found
}

/** Reads the documents anew, cuts them as the plan says and writes the chapters. What was written before a failure is answered too. */
export async function run(bookDir: unknown, paths: unknown, plan: unknown, signal?: AbortSignal): Promise<Made | (Failure & Made) | Failure> {
  if (!isPaths(paths)) return FIELD
  await learnReaders(paths)
  const chapters: Packed['chapters'] = []
  for (const path of paths) {
    // A book holds its own chapters, also among several documents; any other of several is one.
    const cut = paths.length === 1 ? { plan } : /\.epub$/i.test(path) ? { plan: { split: true, title: bare(path) } } : { whole: bare(path) }
    const found = await ask({ want: 'chapters', path, ...cut }, signal)
    if (failed(found)) return refusal(found, path)
    chapters.push(...found.chapters)
  }
  void endReading()
  forgetAdded()
  if (!await hasRoom(bookDir, chapters)) return { error: { code: 'full' } }
  return write(bookDir, chapters, signal)
}

/** What stays free beside the documents, in bytes: the author's own text has to be written as well. */
const SPARE = 2 * 1024 * 1024
const CLUSTER = 4096

/** Whether the disk takes them all. Half a novel would fill it up, and nothing could be saved any more. */
async function hasRoom(bookDir: unknown, chapters: Packed['chapters']): Promise<boolean> {
  const disk = await statfs(String(bookDir)).catch(() => null)
  // Some drives in the network do not say what they hold.
  if (!disk?.blocks) return true
  const room = disk.bavail * disk.bsize - SPARE - chapters.length * CLUSTER
  const bytes = (laid: (doc: string) => string) => chapters.reduce((sum, { doc }) => sum + Buffer.byteLength(laid(doc)), 0)
  // A chapter's file has each value on a line of its own. How much more that takes is only asked where it matters.
  return bytes(doc => doc) * 8 < room || bytes(doc => JSON.stringify(JSON.parse(doc), null, 2)) < room
}

/** How much is written in one go, in characters of the file: what an author types meanwhile waits no longer than for one chapter. */
const AT_ONCE = 20_000

async function write(bookDir: unknown, chapters: Packed['chapters'], signal?: AbortSignal): Promise<Made | (Failure & Made)> {
  const made: TreeEntry[] = []
  const docs: Doc[] = []
  let at = 0
  do {
    const batch: unknown[] = []
    for (let size = 0; at < chapters.length && size < AT_ONCE; at++) {
      const { doc, ...named } = chapters[at]
      size += doc.length
      docs.push(JSON.parse(doc) as Doc)
      batch.push({ ...named, ...docs.at(-1) })
    }
    const answer = addChapters(bookDir, batch)
    if ('made' in answer) made.push(...answer.made)
    if (failed(answer)) return { error: answer.error, made }
    await new Promise(done => setImmediate(done))
    if (signal?.aborted) return { error: { code: 'stopped' }, made: await withdrawn(bookDir, made) }
  } while (at < chapters.length)
  learnPalette(docs)
  return { made }
}

/** Takes back what was written of an import that its author gave up; answers what would not go. */
async function withdrawn(bookDir: unknown, made: readonly TreeEntry[]): Promise<TreeEntry[]> {
  const left: TreeEntry[] = []
  for (const entry of made) if (failed(await trashChapter(bookDir, entry.id))) left.push(entry)
  return left
}

/** The colours of the text that came in join the author's own. */
function learnPalette(docs: readonly Doc[]): void {
  for (const which of Object.keys(PICKER) as Ink[]) {
    const key = PICKER[which].own
    settings.set(key, learnOwn(docs, which, settings.all()[key] ?? []))
  }
}
