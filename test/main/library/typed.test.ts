import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { test } from 'node:test'
import { chapterFile, chapterTyped, createChapter, readChapter, saveChapter, secondsOf, typedWritten, writeTyped } from '../../../src/main/library'
import { docOf, fine, openRoom, volume } from './room'

test('what a page could not save is written when it is gone, and nothing else', () => {
  const { root } = openRoom()
  const { book } = volume(root)
  const make = (text: string) => {
    const { id } = fine(createChapter(book, docOf(text)))
    const { mtime } = fine(readChapter(book, id))
    return { id, since: { mtime, clash: null }, text: () => fine(readChapter(book, id)).doc.blocks.map(({ runs }) => runs[0]!.t).join('|') }
  }
  const [typed, saved, half] = [make('a'), make('b'), make('c')]
  const lay = (...texts: string[]) => [{ list: 'blocks' as const, at: 0, removed: 0, laid: docOf(...texts).blocks }]
  const tell = (chapter: typeof typed, ...texts: string[]) => chapterTyped(book, chapter.id, { changes: lay(...texts), whole: true, unwritten: true, since: chapter.since })

  tell(typed, 'typed', 'on')
  assert.equal(chapterTyped(book, typed.id, { changes: [{ list: 'blocks', at: 1, removed: 1, laid: docOf('last').blocks }], whole: true, unwritten: true, since: null }), false)
  tell(saved, 'older')
  typedWritten(book, saved.id, saveChapter(book, saved.id, docOf('younger'), saved.since.mtime))
  chapterTyped(book, half.id, { changes: lay('part of it'), whole: false, unwritten: true, since: half.since })
  writeTyped()
  assert.deepEqual([typed.text(), saved.text(), half.text()], ['typed|last', 'younger', 'c'])
  assert.deepEqual(fine(secondsOf(book, saved.id)), [])

  // A page that goes on is told to begin anew where nothing is held any more.
  assert.equal(chapterTyped(book, typed.id, { changes: [], whole: true, unwritten: true, since: null }), true)
  const before = readFileSync(chapterFile(book, typed.id)!, 'utf8')
  writeTyped()
  assert.equal(readFileSync(chapterFile(book, typed.id)!, 'utf8'), before)

  // What is unwritten stays held, however many chapters come after it.
  tell(typed, 'still here')
  for (const other of ['d', 'e', 'f', 'g', 'h'].map(make)) {
    tell(other, 'x')
    typedWritten(book, other.id, saveChapter(book, other.id, docOf('x'), other.since.mtime))
  }
  writeTyped()
  assert.deepEqual(fine(secondsOf(book, typed.id)).length, 1, 'told since a file that is no longer the one that was read')
})
