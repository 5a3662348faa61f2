/*
 * Checks that put either replaces a file completely or leaves the old one with nothing beside it,
 * and that its answer tells why it failed. The file system's writeFile is swapped for one that
 * fails halfway, then restored for the cases that use the real disk.
 */
import assert from 'node:assert/strict'
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import fs from 'node:fs/promises'
import { syncBuiltinESMExports } from 'node:module'
import { join } from 'node:path'
import { test } from 'node:test'
import { put } from '../../../src/main/export/put'
import { newFolder } from '../../kit/folders'

test('a file is replaced whole or not at all, and what was in the way is known', async t => {
  const folder = newFolder('put')
  const file = join(folder, 'Snow.pdf')
  const { writeFile } = fs
  // Registered before the swap, so the real function returns even when an assertion fails.
  t.after(() => { fs.writeFile = writeFile; syncBuiltinESMExports(); rmSync(folder, { recursive: true }) })
  writeFileSync(file, 'old')
  const left = () => [readdirSync(folder), readFileSync(file, 'utf8')]

  for (const [code, why] of [['ENOSPC', 'full'], ['EBUSY', 'held'], ['EIO', undefined]] as const) {
    // The disk takes half of it.
    fs.writeFile = async (path: any) => { writeFileSync(path, 'ne'); throw Object.assign(new Error('no'), { code }) }
    // Carries the swapped function over to modules that import writeFile by name; without it they
    // would go on calling the real one.
    syncBuiltinESMExports()
    const fault = await put(file, Buffer.from('new'))
    // An error code without a known reason leaves why undefined.
    assert.deepEqual([fault?.error.code, fault?.error.why, ...left()], ['write', why, ['Snow.pdf'], 'old'])
  }
  fs.writeFile = writeFile
  syncBuiltinESMExports()
  assert.deepEqual([await put(file, Buffer.from('new')), ...left()], [null, ['Snow.pdf'], 'new'])

  // Each ä takes two bytes in UTF-8, so this name has 254 and just fits a limit of 255. With 130
  // of them it has 264.
  const long = `${'ä'.repeat(125)}.txt`
  assert.equal(await put(join(folder, long), Buffer.from('new')), null)
  assert.deepEqual(readdirSync(folder).sort(), ['Snow.pdf', long])
  assert.equal((await put(join(folder, `${'ä'.repeat(130)}.txt`), Buffer.from('new')))?.error.why, 'named')
  assert.equal((await put(join(folder, 'away', 'Snow.txt'), Buffer.from('new')))?.error.why, 'gone')
})
