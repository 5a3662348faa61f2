import type { Doc } from '../../common/editor'
import { failed } from '../../common/records'
import { chapterFile, docIn, mtimeOf } from '../library'

// The chapters of the volume searched last, as they were read. An author asks about one word after another, and only what
// was written since is read again.

/** So long after the last question the chapters are let go, in milliseconds. */
const IDLE = 5 * 60_000

interface Held { mtime: number; doc: Doc | null }
let held: { dir: string; chapters: Map<string, Held> } = { dir: '', chapters: new Map() }
let rest: NodeJS.Timeout | undefined

/** The chapters of these ids one by one, each read when its turn comes. One that does not read is left out. */
export function* chaptersRead(dir: string, ids: readonly string[]): Generator<{ id: string; doc: Doc; mtime: number }> {
  if (held.dir !== dir) held = { dir, chapters: new Map() }
  const { chapters } = held
  clearTimeout(rest)
  rest = setTimeout(() => { held = { dir: '', chapters: new Map() } }, IDLE).unref()
  for (const id of ids) {
    const { doc, mtime } = heldOf(dir, id, chapters)
    if (doc) yield { id, doc, mtime }
  }
}

function heldOf(dir: string, id: string, chapters: Map<string, Held>): Held {
  const file = chapterFile(dir, id)
  // The time first: a change that lands in between must not lend its time to the old text.
  const mtime = file ? mtimeOf(file) : 0
  const known = chapters.get(id)
  if (known?.mtime === mtime) return known
  const read = file && mtime !== 0 ? docIn(file) : null
  const now = { mtime, doc: read && !failed(read) ? read.doc : null }
  chapters.set(id, now)
  return now
}
