/*
 * Tests that writing, copying and renaming leave either the old file or the new one whole,
 * whatever interrupts them. The file has two roles: started with CALVENOR_TEST_WRITES_INTO set, it
 * becomes an endless writer and never reaches the tests; otherwise it runs them and starts such
 * writers to kill them. Faults come from mocked functions of node:fs or, on Linux as root, from
 * real mounts. Tests work in numbered folders under one temporary home, and afterEach takes the
 * mocks back.
 */
import assert from 'node:assert/strict'
import { spawn, spawnSync } from 'node:child_process'
import fs, { chmodSync, existsSync, linkSync, mkdirSync, mkdtempSync, readFileSync, readdirSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { syncBuiltinESMExports } from 'node:module'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { after, afterEach, mock, test } from 'node:test'
import { fileURLToPath } from 'node:url'
import { copyBeside, readJson, renameSync, rescue, writeFile, writeJson } from '../../../src/main/files'
import { within } from '../../kit/within'

// Started by the test below as a process of its own: writes without end, telling each number that is on the disk.
const writesInto = process.env.CALVENOR_TEST_WRITES_INTO
if (writesInto) {
  for (let turn = 1; ; turn++) {
    // The length of the text follows from the turn, and the turn stands at both ends, so a reader
    // can tell a torn or mixed file from a whole one.
    writeJson(join(writesInto, 'record.json'), { turn, text: 'ä'.repeat(200_000 + turn), end: turn })
    writeJson(join(writesInto, `fresh-${turn % 50}.json`), { turn, text: 'ö'.repeat(50_000 + turn), end: turn }, true)
    copyBeside(join(writesInto, 'record.json'), join(writesInto, 'copy.new'))
    renameSync(join(writesInto, 'copy.new'), join(writesInto, 'copy.json'))
    // Written synchronously and last, so a number that arrives means that turn's record and copy
    // are already in place.
    fs.writeSync(1, `${turn}\n`)
  }
}

const home = mkdtempSync(join(tmpdir(), 'calvenor-files-'))
after(() => rmSync(home, { recursive: true, force: true }))
let count = 0
const folder = () => {
  const made = join(home, String(++count))
  mkdirSync(made)
  return made
}

/** Lets a function of the file system fail with this kind, for the first `times` calls. */
function refuse(name: 'renameSync' | 'fsyncSync' | 'linkSync', kind: string, times = Infinity) {
  // The real function is taken before mocking, or the calls let through after `times` refusals
  // would run into the mock itself.
  const real = fs[name] as (...args: unknown[]) => unknown
  const refusal = mock.method(fs, name, (...args: unknown[]) => {
    if (refusal.mock.callCount() >= times) return real(...args)
    throw Object.assign(new Error(`${kind}: refused`), { code: kind })
  })
  // Modules that import these functions by name keep the real ones until the exports are
  // synchronised, here and again after restoring.
  syncBuiltinESMExports()
  return refusal.mock
}
afterEach(() => {
  mock.restoreAll()
  syncBuiltinESMExports()
})

/** Mounts for this test alone; false where this machine does not let us. */
function mounted(t: { after(fn: () => void): void; skip(why: string): void }, at: string, ...args: string[]) {
  // The conditions short-circuit, so mount is tried on Linux as root alone; getuid does not exist
  // on Windows, hence the optional call.
  const done = process.platform === 'linux' && process.getuid?.() === 0 && spawnSync('mount', [...args, at]).status === 0
  if (done) t.after(() => void spawnSync('umount', ['-l', at], { stdio: 'ignore' }))
  else t.skip('no right to mount')
  return done
}

test('a process killed at any moment leaves every file whole', async () => {
  const dir = folder()
  const kill = async (ms: number) => {
    const writer = spawn(process.execPath, [fileURLToPath(import.meta.url)], { env: { ...process.env, CALVENOR_TEST_WRITES_INTO: dir }, stdio: ['ignore', 'pipe', 'inherit'] })
    let told = ''
    writer.stdout.on('data', data => {
      // The clock starts with the first number told, so the kill hits a process that is writing
      // and not one still loading.
      if (!told) setTimeout(() => writer.kill('SIGKILL'), ms)
      told += data
    })
    await new Promise(done => writer.on('close', done))
    assert.equal(writer.signalCode, 'SIGKILL')
    return Number(told.trimEnd().split('\n').at(-1))
  }
  for (let round = 0; round < 40; round++) {
    const last = await kill(Math.random() * 25)
    // Temporaries and copy.new may be torn by the kill and are left out; just the names a reader
    // would open have to be whole.
    const names = readdirSync(dir).filter(name => name.endsWith('.json'))
    // One finished turn already leaves record.json, copy.json and fresh-1.json, so fewer than
    // three files would mean that something was lost.
    assert.ok(names.length > 2)
    for (const name of names) {
      const { turn, text, end } = JSON.parse(readFileSync(join(dir, name), 'utf8'))
      assert.equal(end, turn, name)
      assert.equal(text.length, (name.startsWith('fresh') ? 50_000 : 200_000) + turn, name)
      // The kill may fall between a write and its telling, so a file can be ahead of the last
      // number told but never behind it.
      if (!name.startsWith('fresh')) assert.ok(turn >= last, `${name} holds ${turn}, though ${last} was written`)
    }
    // Emptied for the next round, whose writer counts from 1 again and would otherwise meet files
    // with higher turns.
    for (const name of readdirSync(dir)) rmSync(join(dir, name))
  }
})

test('a full disk fails the write and keeps the old file', t => {
  const dir = folder()
  if (!mounted(t, dir, '-t', 'tmpfs', '-o', 'size=64k', 'tmpfs')) return
  const file = join(dir, 'settings.json')
  writeFile(file, 'old'.repeat(5000))
  const big = join(home, 'big')
  writeFileSync(big, 'x'.repeat(100_000))
  // The disk holds 64 KiB: the 15,000 bytes of the old file fit, but neither 150,000 bytes of new
  // text nor the 100,000 bytes of the copy do. Replacing, writing fresh and copying each have to
  // clear away what they began.
  for (const write of [() => writeFile(file, 'new'.repeat(50_000)), () => writeFile(join(dir, 'b'), 'new'.repeat(50_000), true), () => copyBeside(big, join(dir, 'cover.new'))]) {
    assert.throws(write, { code: 'ENOSPC' })
    assert.deepEqual(readdirSync(dir), ['settings.json'])
    assert.equal(readFileSync(file, 'utf8'), 'old'.repeat(5000))
  }
})

test('a write refused by the disk leaves the target and no temporary', () => {
  const file = join(folder(), 'a.json')
  writeJson(file, 1)
  // The first refusal comes while the new content is being secured, the second when it is to take
  // the target's name; the old value must survive both.
  for (const [name, kind] of [['fsyncSync', 'ENOSPC'], ['renameSync', 'EIO']] as const) {
    refuse(name, kind)
    assert.throws(() => writeJson(file, 2), { code: kind })
    assert.equal(readJson(file, null), 1)
    assert.deepEqual(readdirSync(join(file, '..')), ['a.json'])
    // Without restoring here, fsyncSync would still refuse in the second round and the write would
    // fail with ENOSPC instead of EIO.
    mock.restoreAll()
    syncBuiltinESMExports()
  }
})

test('a file another program holds for a moment is written after all', t => {
  const dir = folder()
  const file = join(dir, 'a.json')
  writeJson(file, 'old')
  const held = join(home, 'held')
  writeFileSync(held, '"held"')
  // Linux refuses to rename over a mount point with EBUSY, which stands in for a file held by
  // another program.
  if (!mounted(t, file, '--bind', held)) return
  // A process of its own has to free the file, since writeJson is synchronous and no timer of this
  // process could run while it waits.
  const freeing = spawn('sh', ['-c', 'sleep 0.1; umount "$0"', file])
  writeJson(file, 'new')
  assert.equal(readJson(file, null), 'new')
  return new Promise<void>(done => freeing.on('close', () => done()))
})

test('a refused rename is tried six times where waiting can help', async () => {
  const dir = folder()
  const [from, to] = [join(dir, 'from'), join(dir, 'to')]
  // Six tries have five waits between them, which must add up to at least 620 ms. ENOENT is thrown
  // after a single call, as waiting would not bring a missing file.
  for (const [kind, calls, least] of [['EBUSY', 6, 620], ['EACCES', 6, 620], ['ENOENT', 1, 0]] as const) {
    await within(least + 400, () => {
      const refusal = refuse('renameSync', kind)
      const start = performance.now()
      assert.throws(() => renameSync(from, to), { code: kind })
      assert.ok(performance.now() - start >= least, kind)
      assert.equal(refusal.callCount(), calls)
      mock.restoreAll()
    })
  }
})

test('a folder that vanished is made again, and one that cannot be made fails the write', () => {
  const dir = folder()
  const file = join(dir, 'project', 'books', 'a.json')
  writeJson(file, 1)
  rmSync(join(dir, 'project'), { recursive: true })
  writeJson(file, 2)
  assert.equal(readJson(file, null), 2)
  rmSync(join(dir, 'project'), { recursive: true })
  // A plain file now has the name of the folder, so the folder cannot be made and the write has to
  // throw.
  writeFileSync(join(dir, 'project'), 'in the way')
  assert.throws(() => writeJson(file, 3))
})

test('a fresh write never replaces a file', () => {
  const dir = folder()
  // The second round refuses hard links, as some file systems do, so that the way without them
  // keeps the same promise: true when written, false when the name is taken.
  for (const links of [true, false]) {
    const file = join(dir, `links ${links}.json`)
    if (!links) refuse('linkSync', 'EPERM')
    assert.equal(writeJson(file, { text: 'mine' }, true), true)
    assert.equal(writeJson(file, { text: 'other' }, true), false)
    assert.deepEqual(readJson(file, null), { text: 'mine' })
  }
  // The refusal of linkSync from the last round still stands, so this write needs the rename and
  // fails with it, leaving neither the file nor a temporary.
  refuse('renameSync', 'EIO')
  assert.throws(() => writeJson(join(dir, 'third.json'), 1, true), { code: 'EIO' })
  assert.deepEqual(readdirSync(dir), ['links false.json', 'links true.json'])
})

test('a temporary left standing is never written through', () => {
  const dir = folder()
  const [file, other] = [join(dir, 'a.json'), join(dir, 'other.json')]
  // This has to be the very name the write uses for its temporary, or the test would pass without
  // testing anything.
  const temporary = `${file}.${process.pid}.tmp`
  writeJson(other, 'other')
  // A hard link shares its content with other.json: opening the temporary and writing into it
  // would overwrite that file too.
  linkSync(other, temporary)
  writeJson(file, 'a')
  assert.equal(readJson(other, null), 'other')
  // A folder under that name cannot be replaced like a leftover file, so the write must fail and
  // keep "a".
  mkdirSync(temporary)
  assert.throws(() => writeJson(file, 'b'))
  assert.equal(readJson(file, null), 'a')
})

test('the copy of a write-protected file can be written', () => {
  const dir = folder()
  const source = join(dir, 'photo.jpg')
  writeFileSync(source, Buffer.from([1, 2, 255]))
  chmodSync(source, 0o444)
  // The folder "new" does not exist yet, so the copy also has to make it.
  const copy = join(dir, 'new', 'cover.jpg.tmp')
  copyBeside(source, copy)
  assert.deepEqual(readFileSync(copy), readFileSync(source))
  assert.ok(statSync(copy).mode & 0o200)
  assert.throws(() => copyBeside(join(dir, 'gone'), copy), { code: 'ENOENT' })
  // The copy from before is gone as well: a failed copy leaves no older content that could pass
  // for the new one.
  assert.ok(!existsSync(copy))
})

test('a broken file moves to the first free rescue name', () => {
  const file = join(folder(), 'library.json')
  // Each round moves the file away and writes it anew, so the rescue names fill up one after
  // another and none is overwritten.
  for (const ending of ['.bak', '.bak1', '.bak2']) {
    writeFile(file, ending)
    assert.equal(rescue(file), file + ending)
    assert.equal(readFileSync(file + ending, 'utf8'), ending)
  }
})
