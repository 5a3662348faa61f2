import { randomUUID } from 'node:crypto'
import { stat } from 'node:fs/promises'
import { elementKeyOf, type Block, type ElementEntry } from '../../common/editor'
import type { OutlineEntry } from '../../common/importing'
import type { Failure } from '../../common/records'
import { MOST_FILE } from '../addons/packages/files'
import { readLater } from '../files'
import { importEntries, importOf, learnImports, readImport, titleOf, type AddedDocument } from '../addons/points/formats'
import { PROGRAM } from '../addons/services/register'
import { bare, extOf } from './names'
import { answerOf, EXTENSIONS, type Answer, type Question } from './questions'
import { finished, noDrops, type Imported } from './result'

// Documents that an add-on reads. It answers them whole, each a chapter of the file's own, and what is asked about them is
// answered as for any other file.

/** Waits for the add-ons that may read one of these files; the program's own need nobody. */
export async function learnReaders(paths: readonly string[]): Promise<void> {
  if (!paths.every(path => (EXTENSIONS as readonly string[]).includes(extOf(path)))) await learnImports()
}

type Reader = NonNullable<ReturnType<typeof importOf>>

/** The add-on's format that reads a file, or null for the program. */
export function addedReader(path: string): Reader | null {
  const reader = importOf(extOf(path))
  return reader?.owner === PROGRAM ? null : reader
}

/** The format and its add-on as the author is told of them. */
export function fromAdded(path: string): { type: string; name: string } | null {
  const entry = importEntries().find(({ ext }) => ext === extOf(path))
  return entry && 'owner' in entry ? { type: entry.label, name: entry.title } : null
}

/**
 * The document read last. Its reader may take minutes, and the author looks at it before it comes in; a changed file is
 * read anew, and so is one whose add-on has laid another reader since.
 */
let last: { reader: Reader; stamp: string; found: Imported } | null = null
export const forgetAdded = (): void => { last = null }

async function read(reader: Reader, path: string, signal?: AbortSignal): Promise<Imported | Failure> {
  const refusal = { error: { code: 'addon', name: titleOf(reader.owner) } }
  let stamp: string
  let bytes: Uint8Array
  try {
    const { mtimeMs, size } = await stat(path)
    stamp = [path, mtimeMs, size].join('\n')
    if (last?.reader === reader && last.stamp === stamp) return last.found
    if (size > MOST_FILE) return { error: { code: 'tooBig' } }
    bytes = await readLater(path, MOST_FILE, true)
  } catch (fault) {
    return { error: { code: 'read', message: (fault as Error).message } }
  }
  last = null
  const documents = await readImport(reader.owner, reader.name, bytes, signal).catch(() => null)
  const found = documents && joined(documents, bare(path))
  if (!found || 'error' in found) return refusal
  last = { reader, stamp, found }
  return found
}

/** Asks something about a document that an add-on reads. What it fails at stands in its log. */
export async function askAdded<Q extends Question>(reader: Reader, question: Q, signal?: AbortSignal): Promise<Answer<Q> | Failure> {
  const { path } = question
  const found = await read(reader, path, signal)
  if ('error' in found) return found
  // Also among several documents it is cut at its own beginnings.
  const { whole, ...own } = question as Extract<Question, { want: 'chapters' }>
  return answerOf(found, whole === undefined ? question : { ...own, plan: { split: true, title: found.title ?? bare(path) } }) as Answer<Q>
}

/** An add-on's documents as one, each behind its title where there are several; `untitled` stands in for a blank one. */
export function joined(documents: readonly AddedDocument[], untitled: string): Imported | Failure {
  const blocks: Block[] = []
  const outline: OutlineEntry[] = []
  const elements: ElementEntry[] = []
  for (const { title, role, doc } of documents) {
    if (documents.length > 1) {
      outline.push({ at: blocks.length, level: 1, title: title || untitled, ...role && { role } })
      blocks.push({ runs: [{ t: title || untitled }] })
    }
    // Two documents may both call their first element the same.
    const ids = new Map(doc.elements?.map(({ id }) => [id, randomUUID() as string]))
    for (const element of doc.elements ?? []) elements.push({ ...element, id: ids.get(element.id)! })
    for (const block of doc.blocks) {
      blocks.push({ ...block, runs: block.runs.map(run => {
        const kind = elementKeyOf(run)
        return kind ? { ...run, [kind]: ids.get((run as unknown as Record<string, string>)[kind]) } : run
      }) })
    }
  }
  const found = finished({ blocks, outline, drops: noDrops(), elements })
  if ('error' in found || documents.length > 1) return found
  const [{ title, role }] = documents
  return { ...found, title: title || untitled, role }
}
