/*
 * Exercises the folder in which an add-on keeps its files: what may be written there, how much,
 * and what becomes of a write when the folder vanishes under it. The hook opens a new shelf before
 * each test and makes `own` for its folder, so the tests share two variables and have to fill them
 * with their own files. Most tests go through `own`, while the last one calls pour() directly,
 * which takes a body piece by piece into a file.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, readdirSync, rmSync, truncateSync, writeFileSync } from 'node:fs'
import { beforeEach, test } from 'node:test'
import { files, type Files } from '../../../src/main/addons/packages'
import { MOST_FOLDER, MOST_FOLDER_FILES, pour, takeAway, weigh } from '../../../src/main/addons/packages/files'
import { openShelf } from './room'

let shelf: ReturnType<typeof openShelf>
let own: Files
beforeEach(() => {
  shelf = openShelf()
  own = files(shelf.at('own'))
})
const bytes = (text: string) => Buffer.from(text)
/** A file that weighs this much and takes no room on the disk. */
const heavy = (path: string, size: number) => truncateSync(shelf.lay(path, ''), size)

test('files are written whole, read, listed and thrown away below their folder alone', async () => {
  // Nothing has been written yet: the folder itself lists as empty, while a path below it gives
  // null, null and false.
  assert.deepEqual([await own.list(''), await own.list('a'), await own.read('a'), await own.remove('a')], [[], null, null, false])
  await own.write('a/b.txt', bytes('one'))
  await own.write('a/b.txt', bytes('two'))
  await own.write('c', bytes(''))
  assert.deepEqual([String(await own.read('a/b.txt')), await own.list('')], ['two', [{ name: 'a', kind: 'folder' }, { name: 'c', kind: 'file', size: 0 }]])
  // These climb out, are empty, are absolute, use a backslash, name a Windows device, or end like
  // a part of an unfinished write, in capitals too.
  for (const path of ['../x', '', '/x', 'a\\b', 'nul', 'x.12-3.PART', 'a/x.1-2.part']) await assert.rejects(own.write(path, bytes('')), TypeError, path)
  await assert.rejects(own.remove(''), TypeError)
  await assert.rejects(own.read('a'), { message: 'files.read(): that is a folder, not a file' })
  await assert.rejects(own.list('c'), { message: 'files.list(): that is a file, not a folder' })
  await assert.rejects(own.write('a', bytes('')), { message: 'files.write(): a folder stands there' })
  await assert.rejects(own.write('c/d', bytes('')), { message: /^files\.write\(\): the disk refused: E[A-Z]+$/ }, 'no path of the author\'s machine')
  assert.deepEqual([await own.remove('a'), shelf.binned()], [true, ['a']])
  // The callback throws with half a file written. Its own error comes through, and neither the
  // part nor the folder `d` is left behind.
  await assert.rejects(own.put('d/e', async part => { writeFileSync(part, 'half'); throw new Error('no') }), { message: 'no' })
  assert.deepEqual(readdirSync(shelf.at('own')), ['c'])
})

test('a folder takes no more than it may, however much arrives at once', async () => {
  // Ten bytes are left, so eleven are refused. Writing one byte over `old` shrinks it, which is
  // why it is made heavy again afterwards.
  heavy('own/old', MOST_FOLDER - 10)
  await assert.rejects(own.write('new', bytes('x'.repeat(11))), RangeError)
  await own.write('old', bytes('x'))
  heavy('own/old', MOST_FOLDER - 10)
  // Eight writes of three bytes want 24 where 10 are left, so three can fit at most. All have to
  // settle before the folder is weighed.
  const many = await Promise.allSettled(Array.from({ length: 8 }, (_, at) => own.write(`${at}`, bytes('xxx'))))
  assert.ok(many.some(({ status }) => status === 'rejected'))
  assert.ok((await weigh(shelf.at('own'))).size <= MOST_FOLDER)

  const full = files(shelf.at('full'))
  mkdirSync(shelf.at('full'))
  // Empty files reach the limit by number without nearing the one by size. Writing `7` again adds
  // no file and passes, `new` would be one too many.
  for (let at = 0; at < MOST_FOLDER_FILES; at++) writeFileSync(shelf.at('full', `${at}`), '')
  await full.write('7', bytes('x'))
  await assert.rejects(full.write('new', bytes('')), RangeError)
})

test('what is written only to be thrown away fills no bin', async () => {
  for (let times = 0; times < 5; times++) {
    heavy('own/x', MOST_FOLDER / 8)
    assert.equal(await own.remove('x'), true)
  }
  // Five files of an eighth of the limit were removed and two are in the bin, yet `x` is gone from
  // the folder every time.
  assert.deepEqual([shelf.binned(), existsSync(shelf.at('own/x'))], [['x', 'x'], false])
})

test('a folder that was taken away does not come back with what was still on its way', async () => {
  await own.write('a', bytes(''))
  // The part is on the disk before the callback waits, so this write hangs halfway until go() is
  // called.
  const arrives = (wait: Promise<void>) => own.put('b', async part => { writeFileSync(part, ''); await wait })
  let go = () => {}
  const late = arrives(new Promise(done => { go = done }))
  const ends = Promise.allSettled([late, own.write('c', bytes(''))])
  // go() comes only after this line, so takeAway() has to finish while the late write is still
  // held.
  await takeAway(shelf.at('own'), async () => rmSync(shelf.at('own'), { recursive: true }))
  go()
  for (const end of await ends) assert.match(String((end as PromiseRejectedResult).reason), /the folder has been removed/)
  assert.equal(existsSync(shelf.at('own')), false)
  await own.write('a', bytes(''))
})

test('a part goes once its program is gone, and no sooner', async () => {
  // The number in the name is a process id: one that no running program is expected to have, and
  // that of the parent, which is alive. The living one's part stays on the disk but is not listed.
  for (const pid of [999999999, process.ppid]) shelf.lay(`own/x.${pid}-1.part`, 'half')
  await own.write('a', bytes(''))
  assert.deepEqual([readdirSync(shelf.at('own')).sort(), await own.list('')], [['a', `x.${process.ppid}-1.part`], [{ name: 'a', kind: 'file', size: 0 }]])
})

test('a body is summed as it arrives and cut off at its limit', async () => {
  const told: number[] = []
  // Two and one make three, exactly the limit, which still passes. `tell` hears the running sum,
  // and the hash covers both pieces as one body.
  assert.deepEqual(await pour(['ab', 'c'].map(bytes), shelf.at('x'), { most: 3, tell: size => told.push(size) }), { size: 3, sha256: 'ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad' })
  assert.deepEqual(told, [2, 3])
  await assert.rejects(pour([bytes('abcd')], shelf.at('y'), { most: 3, call: 'net.download()' }), { message: 'net.download(): more than 3 bytes arrived' })
  assert.ok(existsSync(shelf.at('x')))
})
