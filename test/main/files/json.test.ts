/*
 * Tests how lists and settings are read and written as JSON, with real files in one temporary
 * folder. readJson has to answer with the fallback and a single warning where content is torn,
 * while standing also tells the state of a list and may answer with the value it last read
 * soundly. Console, clock and file system are mocked where a case needs it, and mocks have to be
 * restored before the next steps rely on the real ones.
 */
import assert from 'node:assert/strict'
import fs, { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { syncBuiltinESMExports } from 'node:module'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { after, mock, test } from 'node:test'
import { readJson, standing, writeJson } from '../../../src/main/files'

const dir = mkdtempSync(join(tmpdir(), 'calvenor-json-'))
after(() => rmSync(dir, { recursive: true, force: true }))
const file = join(dir, 'a.json')

test('reading answers any value, else the fallback and one line', () => {
  const warn = mock.method(console, 'warn', () => {}).mock
  const cases: [content: string | null, answer: unknown, line?: string][] = [
    [null, 'fallback'],
    ['\uFEFF{"a":1}', { a: 1 }],
    ['null', null],
    ['12', 12],
    ['{"a":1,"a":2}', { a: 2 }],
    ['', 'fallback', 'is not valid JSON, the defaults apply:'],
    ['{"a":', 'fallback', 'is not valid JSON, the defaults apply:'],
  ]
  // The case without content has to stay first: it writes nothing and counts on the file not
  // existing yet.
  for (const [content, answer, line] of cases) {
    warn.resetCalls()
    if (content !== null) writeFileSync(file, content)
    assert.deepEqual(readJson(file, 'fallback'), answer)
    assert.equal(warn.callCount(), line ? 1 : 0)
    if (line) assert.ok(String(warn.calls[0].arguments[0]).startsWith(`${file} ${line} `))
    // Reading must not touch the disk: a missing file stays missing, and a torn one keeps its
    // content for the author to mend.
    if (content === null) assert.ok(!existsSync(file))
    else assert.equal(readFileSync(file, 'utf8'), content)
  }
  mkdirSync(join(dir, 'folder'))
  warn.resetCalls()
  assert.equal(readJson(join(dir, 'folder'), 'fallback'), 'fallback')
  assert.match(String(warn.calls[0].arguments[0]), /is not readable: EISDIR/)
  mock.restoreAll()
})

test('what is written reads like a file an author may open', () => {
  writeJson(file, { list: [], record: { text: 'ä', gone: undefined }, empty: {} })
  assert.equal(readFileSync(file, 'utf8'), '{\n  "list": [],\n  "record": {\n    "text": "ä"\n  },\n  "empty": {}\n}\n')
})

test('a list that another program is laying anew is never taken for an empty one', () => {
  mock.method(console, 'warn', () => {})
  const home = join(dir, 'project')
  const list = join(home, 'list.json')
  const seen = (toWrite = false) => {
    const { state, value } = standing(list, toWrite)
    return [state, value]
  }
  mkdirSync(home)
  assert.deepEqual(seen(true), ['missing', undefined], 'there never was one')
  writeFileSync(list, '["a"]')
  assert.deepEqual(seen(), ['sound', ['a']])
  writeJson(list, ['a', 'b'])
  // The list is removed, then emptied, then half written. Each time the state tells what is on the
  // disk, while the value stays the last sound one, ['a', 'b'].
  for (const [lay, state] of [[() => rmSync(list), 'missing'], [() => writeFileSync(list, ''), 'torn'], [() => writeFileSync(list, '["a", '), 'torn']] as const) {
    lay()
    assert.deepEqual([seen(), seen(true)], [[state, ['a', 'b']], [state, ['a', 'b']]])
  }
  // 61 seconds on, the remembered list no longer stands in for the torn one, and the value is
  // undefined.
  const later = performance.now() + 61_000
  mock.method(performance, 'now', () => later)
  assert.deepEqual(seen(), ['torn', undefined], 'nobody takes that long')
  mock.restoreAll()

  // The clock is real again here, so it is the folder made anew, not the time gone by, that must
  // make the remembered ['c'] invalid.
  writeFileSync(list, '["c"]')
  seen()
  rmSync(home, { recursive: true })
  mkdirSync(home)
  assert.deepEqual(seen(), ['missing', undefined], 'another project under the same name')
})

test('a drive that no longer answers refuses its lists, and breaks nothing else', () => {
  mock.method(console, 'warn', () => {})
  const list = join(dir, 'far.json')
  writeFileSync(list, '["a"]')
  standing(list)
  for (const name of ['readFileSync', 'statSync'] as const) mock.method(fs, name, () => { throw Object.assign(new Error('gone'), { code: 'EIO' }) })
  // Named imports from node:fs see the mocked functions only after this call, and the real ones
  // again only after the second.
  syncBuiltinESMExports()
  const { state, value } = standing(list)
  mock.restoreAll()
  syncBuiltinESMExports()
  assert.deepEqual([state, value], ['refused', ['a']])
})
