import { failed, type Or, type TreeChapter, type TreeEntry, type TreeWritten } from '../../common/records'
import { nodeOf } from '../../common/tree'
import { readChapter, writeChapter } from './chapters'
import { hooks } from './hooks'
import { readTree, writeTree } from './tree'

// The reads and writes of a window at work. Add-ons hear of them once the window has its answer.

/** Reads a chapter as `readChapter` does, and tells of it. */
export function openChapter(...[bookDir, id]: Parameters<typeof readChapter>): ReturnType<typeof readChapter> {
  const answer = readChapter(bookDir, id)
  if (!failed(answer)) later(() => hooks.chapterRead(bookDir as string, id as string, answer.mtime))
  return answer
}

/** Writes a chapter as `writeChapter` does, and tells of it where its own file was written. */
export function saveChapter(...[bookDir, id, doc, mtime, clash]: Parameters<typeof writeChapter>): ReturnType<typeof writeChapter> {
  hooks.chapterWriting(bookDir, id)
  const answer = writeChapter(bookDir, id, doc, mtime, clash)
  // A second version changed nothing that add-ons read.
  if ('mtime' in answer) later(() => hooks.chapterChanged(bookDir as string, id as string))
  return answer
}

/** Writes a tree as `writeTree` does, and tells of a new shape and of a chapter gone into. */
export function saveTree(...[bookDir, tree, open, halves, since]: Parameters<typeof writeTree>): Or<TreeWritten> {
  const answer = writeTree(bookDir, tree, open, halves, since)
  if (!failed(answer)) later(() => tell(bookDir as string, answer.tree, open))
  return answer
}

function later(tell: () => void): void {
  setImmediate(() => {
    try {
      tell()
    } catch (error) {
      console.error('The add-ons could not be told:', error)
    }
  })
}

/** What changes with every scroll, cursor move and count of sheets, and makes no other tree. */
const UNTOLD = ['place', 'caret', 'pages', 'pagesKey']

let told: { book: string; open: unknown; shape: string } = { book: '', open: null, shape: '' }

function tell(book: string, tree: TreeEntry[], open: unknown): void {
  const shape = JSON.stringify(tree, (key, value) => UNTOLD.includes(key) ? undefined : value)
  const before = told
  told = { book, open, shape }
  if (book !== before.book || shape !== before.shape) hooks.treeShaped()
  if (typeof open === 'string' && (book !== before.book || open !== before.open)) hooks.chapterOpened(() => openEntry(book))
}

function openEntry(book: string): TreeChapter | null {
  const read = readTree(book)
  return failed(read) || read.open === null ? null : nodeOf(read.tree, read.open) as TreeChapter | null
}
