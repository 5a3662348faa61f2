/*
 * Follows text that was typed but not yet saved, from the page's reports through a journal on disk
 * to the chapter files. A page tells its changes with chapterTyped, a finished save is reported
 * with typedWritten, and what then remains is written by writeTyped when the page is gone, or by
 * recallTyped and writeLeft after a kill. Cut passages, new titles and split chapters are held in
 * the same way. Two dangers are tried throughout: losing words, and writing them twice or over
 * newer ones.
 */
import assert from 'node:assert/strict'
import { copyFileSync, readFileSync, renameSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { inOrder } from '../../../src/main/files'
import {
  chapterFile, chapterTyped, createChapter, passageCut, readChapter, readSecond, readTree, recallTyped, relocateProject, saveChapter, secondsOf, textParting, titleTyped, typedMoved, typedWritten, writeLeft, writeTree, writeTyped,
} from '../../../src/main/library'
import { docOf, fine, openRoom, volume } from './room'

test('what a page could not save is written when it is gone, and nothing else', () => {
  const { root } = openRoom()
  const { book } = volume(root)
  const make = (text: string) => {
    const { id } = fine(createChapter(book, docOf(text)))
    const { mtime } = fine(readChapter(book, id))
    // The time of the file as the page read it goes with each report. It later decides whether the
    // text may replace the file or has to be laid beside it.
    return { id, since: { mtime, clash: null }, text: () => fine(readChapter(book, id)).doc.blocks.map(({ runs }) => runs[0]!.t).join('|') }
  }
  const [typed, saved, half] = [make('a'), make('b'), make('c')]
  // The changes build up the page's text from nothing and not from the file, which is why the 'a'
  // of the first chapter is absent from the result.
  const lay = (...texts: string[]) => [{ list: 'blocks' as const, at: 0, removed: 0, laid: docOf(...texts).blocks }]
  const tell = (chapter: typeof typed, ...texts: string[]) => chapterTyped(book, chapter.id, { changes: lay(...texts), whole: true, unwritten: true, since: chapter.since })

  tell(typed, 'typed', 'on')
  // Continues the report before it: the second block, 'on', gives way to 'last'. With since null
  // it leans on what is already held, and false says that this worked.
  assert.equal(chapterTyped(book, typed.id, { changes: [{ list: 'blocks', at: 1, removed: 1, laid: docOf('last').blocks }], whole: true, unwritten: true, since: null }), false)
  tell(saved, 'older')
  // The page's own save got through, so the older text still held for this chapter must not be
  // written over it.
  typedWritten(book, saved.id, saveChapter(book, saved.id, docOf('younger'), saved.since.mtime))
  // Only a part of the text was told. Writing it would cut the chapter short, so the file keeps
  // its 'c'.
  chapterTyped(book, half.id, { changes: lay('part of it'), whole: false, unwritten: true, since: half.since })
  writeTyped()
  assert.deepEqual([typed.text(), saved.text(), half.text()], ['typed|last', 'younger', 'c'])
  assert.deepEqual(fine(secondsOf(book, saved.id)), [])

  // A page that goes on is told to begin anew where nothing is held any more.
  assert.equal(chapterTyped(book, typed.id, { changes: [], whole: true, unwritten: true, since: null }), true)
  const before = readFileSync(chapterFile(book, typed.id)!, 'utf8')
  writeTyped()
  // With nothing held for the chapter, the report above must not lead to a write, so the file
  // stays the same to the letter.
  assert.equal(readFileSync(chapterFile(book, typed.id)!, 'utf8'), before)

  // What is unwritten stays held, however many chapters come after it.
  tell(typed, 'still here')
  // Five more chapters are told and saved, so that holding only the latest few would push out the
  // first one.
  for (const other of ['d', 'e', 'f', 'g', 'h'].map(make)) {
    tell(other, 'x')
    typedWritten(book, other.id, saveChapter(book, other.id, docOf('x'), other.since.mtime))
  }
  // The first chapter's file was rewritten above, so its time no longer matches the one told. The
  // held text therefore becomes a second version and does not replace the file.
  writeTyped()
  assert.deepEqual(fine(secondsOf(book, typed.id)).length, 1, 'told since a file that is no longer the one that was read')
})

/** A volume with one chapter, and ways to tell of it and to read it. */
function typing(text: string) {
  const { root } = openRoom()
  const { book, project } = volume(root)
  const { id } = fine(createChapter(book, docOf(text)))
  const { mtime } = fine(readChapter(book, id))
  const told = (...texts: string[]) => ({ changes: [{ list: 'blocks' as const, at: 0, removed: 0, laid: docOf(...texts).blocks }], whole: true, unwritten: true, since: { mtime, clash: null } })
  const said = (at = book) => fine(readChapter(at, id)).doc.blocks.map(({ runs }) => runs[0]!.t).join('|')
  const file = join(root, 'data/typed.jsonl')
  /** The next start behind a kill at this moment. */
  const killed = (...others: string[]) => {
    // Sets aside the journal as a kill would leave it, because the calls that follow empty it.
    copyFileSync(file, `${file}.then`)
    // What this process still knows goes nowhere.
    for (const one of [id, ...others]) typedWritten(book, one, { mtime, words: 0, chars: 0, tight: 0 })
    passageCut(book, id, null)
    for (const one of others) textParting(book, one, null)
    titleTyped(book, id, null, '')
    // An empty journal proves that nothing is held any more. Whatever turns up after the recall
    // can then only come from the copy put back.
    assert.equal(readFileSync(file, 'utf8'), '')
    renameSync(`${file}.then`, file)
    recallTyped()
  }
  return { book, project, id, mtime, told, said, file, killed }
}

test('a start behind a kill writes what was typed, cut out and named, as the volume is opened, and once', () => {
  const { book, id, mtime, told, said, file, killed } = typing('One.')
  writeTree(book, [{ type: 'chapter', id, title: 'Snow' }])
  chapterTyped(book, id, told('One.', 'Two'))
  chapterTyped(book, id, { changes: [{ list: 'blocks', at: 1, removed: 1, laid: docOf('Two.').blocks }], whole: true, unwritten: true, since: null })
  passageCut(book, id, { doc: docOf('It was cut.'), said: 'was cut' })
  titleTyped(book, id, 'Thaw', 'Snow')
  killed()
  // Recalling alone writes nothing into the volume. That waits until the volume is opened, which
  // writeLeft stands for.
  assert.equal(said(), 'One.')
  writeLeft(book)
  assert.equal(said(), 'One.|Two.')
  assert.equal(fine(readTree(book)).tree[0]!.title, 'Thaw')
  const beside = () => fine(secondsOf(book, id)).map(({ name }) => fine(readSecond(book, id, name)).doc.blocks[0]!.runs[0]!.t)
  // The cut passage had been pasted nowhere, so it is kept as a second version beside its chapter.
  assert.deepEqual(beside(), ['It was cut.'])
  // The journal is empty once all is written, so the next start does not do it a second time.
  assert.equal(readFileSync(file, 'utf8'), '')

  // Where the kill came right behind the write, or the passage was pasted, nothing is left to do.
  chapterTyped(book, id, told('It was cut.'))
  // The save reaches the disk, but typedWritten is not called, just as if the kill had come
  // between the two.
  saveChapter(book, id, docOf('It was cut.'), fine(readChapter(book, id)).mtime)
  passageCut(book, id, { doc: docOf('Now it was cut.'), said: 'was cut' })
  killed()
  writeLeft(book)
  // The words 'was cut' stand in the chapter again, so the passage counts as pasted. The one
  // version beside it is still that from the first kill.
  assert.deepEqual([said(), beside()], ['It was cut.', ['It was cut.']])
  assert.notEqual(mtime, fine(readChapter(book, id)).mtime)
})

test('a passage that was pasted before a kill stands where it has come to, and there alone', () => {
  const { book, id, told, said, killed } = typing('It snowed.')
  const other = fine(createChapter(book, docOf('Two.'))).id
  const { mtime } = fine(readChapter(book, other))
  // The chapter that lost the passage is reported as waiting and not as unwritten, yet its empty
  // text has to be written in the end.
  chapterTyped(book, id, { ...told(''), unwritten: false, waits: true })
  passageCut(book, id, { doc: docOf('It snowed.'), said: 'It snowed.' })
  chapterTyped(book, other, { ...told('Two.', 'It snowed.'), since: { mtime, clash: null } })
  passageCut(book, other, null)
  killed(other)
  writeLeft(book)
  // The passage stands in the second chapter as its second block. Laid beside the first one too,
  // it would be there twice.
  assert.deepEqual([said(), fine(readChapter(book, other)).doc.blocks.length, fine(secondsOf(book, id))], ['', 2, []])
})

test('a kill while a chapter is cut in two or joined again leaves each word in one of the halves', () => {
  const { book, id, killed } = typing('One. Two.')
  // Plays a kill with the given texts on disk: the first half in the old chapter, the second in a
  // newly made one. Returns the text of each chapter still in the tree.
  const after = (first: string, second: string) => {
    const made = fine(createChapter(book, docOf(second))).id
    writeTree(book, [{ type: 'chapter', id, title: 'Snow' }, { type: 'chapter', id: made, title: 'Thaw' }])
    saveChapter(book, id, docOf(first), fine(readChapter(book, id)).mtime)
    textParting(book, made, id)
    killed(made)
    writeLeft(book)
    return fine(readTree(book)).tree.map(({ id }) => fine(readChapter(book, id)).doc.blocks[0]!.runs[0]!.t)
  }
  // The old chapter still holds all the words, so the new half is a mere repetition and leaves the
  // tree again.
  assert.deepEqual(after('One. Two.', 'Two.'), ['One. Two.'])
  // Here the old chapter was already shortened. The new half is the only place for 'Two.' and has
  // to stay.
  assert.deepEqual(after('One.', 'Two.'), ['One.', 'Two.'])
})

test('what a volume cannot take stays until it can, also where its project was moved', () => {
  const { book, project, id, told, said, killed } = typing('One.')
  chapterTyped(book, id, told('Two.'))
  const away = `${project}-away`
  renameSync(project, away)
  killed()
  // Nothing stands at the old path any more, so the text cannot be written and has to remain held.
  writeLeft(book)
  // It outlasts the next start, too.
  recallTyped()
  fine(relocateProject(project, away))
  // The held text is filed under the old path. Without this call, opening the volume at its new
  // place would find nothing to write.
  typedMoved(project, away)
  const moved = book.replace(project, away)
  writeLeft(moved)
  assert.equal(said(moved), 'Two.')
})

test('what a page still asked for comes before what is written for it', async () => {
  const { book, id, mtime, told, said } = typing('One.')
  // 'Two' is the held text and 'Two.' the one that the page is about to save, so the result tells
  // which of them was written.
  chapterTyped(book, id, told('Two'))
  const asked = inOrder(book)
  assert.ok(asked)
  // The save is lined up before writeTyped is called. If writeTyped did not wait for it, 'Two'
  // would be written first, and the save would meet a file changed since it was read.
  const write = asked.then(() => typedWritten(book, id, saveChapter(book, id, docOf('Two.'), mtime)))
  writeTyped()
  await write
  // writeTyped is not awaited itself, so this waits for the work lined up before the outcome is
  // looked at.
  await inOrder(null)
  assert.deepEqual([said(), fine(secondsOf(book, id))], ['Two.', []])
})
