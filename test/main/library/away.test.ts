/*
 * Moves a project or volume folder away in the middle of a write and checks that the write does
 * not create it anew. `movedAt` counts the calls to patched `fs` functions and moves the folder
 * just before the chosen one. The test repeats each writer with a rising call number until the
 * write ends before that number is reached. After each round the folder is moved back for the next
 * one.
 */
import assert from 'node:assert/strict'
import fs, { existsSync, renameSync, rmSync } from 'node:fs'
import { syncBuiltinESMExports } from 'node:module'
import { join } from 'node:path'
import { mock, test } from 'node:test'
import { createBook, createChapter, orderBooks, putImage, putSeconds, readChapter, readTree, saveSource, setBook, setProject, writeChapter, writeTree } from '../../../src/main/library'
import { wave } from '../../../src/main/language/grammar/waved'
import { learn } from '../../../src/main/language/spelling/ownwords'
import { load } from '../../../src/main/settings'
import { codeOf, docOf, fine, openRoom, volume } from './room'

/**
 * Only these calls are counted, so a move can fall only directly before one of them.
 */
const CALLS = ['statSync', 'lstatSync', 'existsSync', 'openSync', 'readFileSync', 'writeFileSync', 'mkdirSync', 'renameSync'] as const

/** Runs something while a folder is moved right before the file system's call of this number; answers whether there were so many. */
function movedAt(call: number, from: string, to: string, run: () => unknown): boolean {
  // Taken before patching: the named import follows the mock once the exports are synced, and the
  // move itself would then be counted.
  const move = renameSync
  let count = 0
  for (const name of CALLS) {
    const real = fs[name] as (...args: unknown[]) => unknown
    mock.method(fs, name, (...args: unknown[]) => {
      // Equality makes the move happen once. With `call` at 3, two calls still find the folder,
      // while the third and all later ones do not.
      if (++count === call) move(from, to)
      return real(...args)
    })
  }
  // Thousands of writes need not outlast a power cut.
  mock.method(fs, 'fsyncSync', () => {})
  mock.method(console, 'error', () => {})
  // Named imports of a built-in module see the mocks only after this sync, and the real functions
  // only after the second one below.
  syncBuiltinESMExports()
  try {
    run()
  } finally {
    mock.restoreAll()
    syncBuiltinESMExports()
  }
  return count >= call
}

test('a project or volume that is taken away in the middle of a write gets no stand-in', () => {
  const room = openRoom()
  load(join(room.root, 'data'))
  const { project, book } = volume(room.root)
  const { id } = fine(createChapter(book, docOf('Eins')))
  // The serial changes the bytes from one call number to the next, so a round does not offer the
  // same picture as the one before it.
  const png = (serial: number) => Buffer.concat([Buffer.from('89504e470d0a1a0a0000000d49484452000000010000000108060000001f15c489', 'hex'), Buffer.from(String(serial))])
  const writers: Record<string, (serial: number) => unknown> = {
    chapter: serial => writeChapter(book, id, docOf(String(serial)), fine(readChapter(book, id)).mtime),
    'new chapter': () => createChapter(book, docOf('Neu')),
    'second version': serial => putSeconds(book, `neu${serial}`, [docOf('Zwei')]),
    order: serial => writeTree(book, [{ type: 'chapter', id, title: String(serial) }]),
    picture: serial => fine(putImage(book, png(serial))),
    volume() {
      rmSync(join(project, 'books/Zwei'), { recursive: true, force: true })
      createBook(project, 'Zwei')
    },
    'order of volumes': () => orderBooks(project, [book]),
    'field of a volume': serial => setBook(book, { title: String(serial) }),
    'field of the project': serial => setProject(project, { author: String(serial) }),
    source: serial => saveSource(project, { id: `a${serial}`, kind: 'book', title: 'Schnee' }),
    word: serial => learn(project, `Wort${serial}`),
    'waved finding': serial => wave(project, 'REGEL', `Satz ${serial}`, ''),
  }
  for (const [what, write] of Object.entries(writers)) {
    // A new volume is written into the project, so there only the project can be taken away under
    // it.
    for (const home of what === 'volume' ? [project] : [project, book]) {
      for (let call = 1; ; call++) {
        // The loop has no end of its own; this stops a writer whose number of calls never settles.
        assert.ok(call < 500, what)
        const away = join(room.root, 'away')
        const moved = movedAt(call, home, away, () => { try { write(call) } catch { /* Nothing to read any more. */ } })
        if (!moved) {
          // At least three calls must have been counted. Otherwise the mocks missed the writer and
          // the rounds proved nothing.
          assert.ok(call > 3, what)
          break
        }
        assert.equal(existsSync(home), false, `${what}, gone at call ${call}`)
        renameSync(away, home)
      }
    }
  }
  assert.equal(codeOf(readTree(book)), undefined)
})
