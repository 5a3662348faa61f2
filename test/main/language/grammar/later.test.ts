/*
 * Drives a lazily read grammar through one failed read and one good one. Calls that arrive while
 * the rules are still being read are kept and played to them afterwards. Emptying `said` with
 * `splice(0)` lets each assertion see just the calls made since the one before.
 */
import assert from 'node:assert/strict'
import { mock, test } from 'node:test'
import type { Grammar } from '../../../../src/main/doors/behind'
import { readLater } from '../../../../src/main/language/grammar/later'

test('a check whose rules are still being read does what it was told last, and one that does not read is tried again', async () => {
  const said: string[] = []
  let on = false
  const rules = { start: (lang: string) => { on = true; said.push(lang) }, stop: () => { on = false; said.push('stop') }, check: async () => on ? [] : null } as unknown as Grammar
  const reads = [async () => { throw new Error('gone') }, async () => rules]
  const grammar = readLater(() => reads.shift()!())
  const hooks = { ready: () => {}, failed: () => said.push('failed') }
  const moan = mock.method(console, 'error', () => {})
  const check = () => grammar.check('en-US', 'A word.', undefined, null, undefined, null)

  assert.equal(await check(), null)
  grammar.start('en-US', hooks)
  assert.deepEqual([await check(), said.splice(0), moan.mock.callCount()], [null, ['failed'], 1])
  moan.mock.restore()
  // A start after a failure asks for the rules again. The last start needs no third read, since
  // `reads` is empty by then.
  grammar.start('en-US', hooks)
  grammar.stop()
  assert.deepEqual([await check(), said.splice(0)], [null, ['en-US', 'stop']])
  grammar.start('de-DE', hooks)
  assert.deepEqual([await check(), said, reads], [[], ['de-DE'], []])
})
