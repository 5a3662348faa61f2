import { takeChanges, type Doc } from '../../common/editor'
import { failed, type ChapterWritten, type Clash, type Or, type Typed } from '../../common/records'
import { isRow } from './disk'
import { saveChapter } from './saves'

// What the author has typed since a chapter was last written, as the working window's page tells of it. Where that page is
// gone before it could save, Chromium with it or not, the last sentences are written from here.

interface Held { bookDir: string; id: string; doc: Partial<Doc>; whole: boolean; unwritten: boolean; mtime: number; clash: Clash | null }

/** The chapter told of last stands at the end. */
const held = new Map<string, Held>()
const keyOf = (bookDir: string, id: string) => `${bookDir}\n${id}`
/** So many chapters are held though nothing of them is unwritten: the author may go on in them. */
const KEPT = 4

/** Takes over what has changed in a chapter. Answers true where it must be told anew from the beginning. */
export function chapterTyped(bookDir: string, id: string, typed: Typed): boolean {
  const key = keyOf(bookDir, id)
  const { changes, whole, unwritten, since } = isRow(typed) ? typed : {} as Typed
  const chapter = since ? { bookDir, id, doc: {}, ...since } : held.get(key)
  held.delete(key)
  try {
    if (!chapter) return true
    takeChanges(chapter.doc, changes)
  } catch {
    return true
  }
  held.set(key, { ...chapter, whole, unwritten })
  const written = [...held].filter(([, { unwritten }]) => !unwritten)
  for (const [other] of written.slice(0, -KEPT)) held.delete(other)
  return false
}

/** The page itself has written the chapter, with all that it had told of. */
export function typedWritten(bookDir: string, id: string, answer: Or<ChapterWritten>): void {
  const chapter = held.get(keyOf(bookDir, id))
  if (!chapter || failed(answer)) return
  chapter.unwritten = false
  if ('mtime' in answer) Object.assign(chapter, { mtime: answer.mtime, clash: null })
  else chapter.clash = answer.clash
}

/** The chapter has gone to the bin, and what the page still tells of it with it: it holds that text itself. */
export const typedBinned = (bookDir: string, id: string): void => void held.delete(keyOf(bookDir, id))

/** The page is gone: writes what it could not. */
export function writeTyped(): void {
  const chapters = [...held.values()].filter(({ whole, unwritten }) => whole && unwritten)
  held.clear()
  for (const { bookDir, id, doc, mtime, clash } of chapters) {
    const answer = saveChapter(bookDir, id, doc, mtime, clash)
    if (failed(answer)) console.error('What was typed last stays unwritten:', answer.error.code, answer.error.message ?? '')
  }
}
