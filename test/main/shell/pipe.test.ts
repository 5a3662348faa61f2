/*
 * Feeds a pipe from two hand-made streams and checks that, of two waiting orders, the one whose
 * session detaches fails while the other still gets its result.
 */
import assert from 'node:assert/strict'
import type { ChildProcess } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { PassThrough } from 'node:stream'
import { test } from 'node:test'
import { pipeOf } from '../../../src/main/shell/pipe'

test('what was ordered of a page that went is given up, and nothing else', async () => {
  const [down, up] = [new PassThrough(), new PassThrough()]
  const pipe = pipeOf(Object.assign(new EventEmitter(), { stdio: [null, null, null, down, up] }) as unknown as ChildProcess)
  const [gone, other] = ['one', 'two'].map(session => pipe.send('Runtime.evaluate', {}, session))
  // Messages end with a zero character. Orders count from 1, so id 2 belongs to session two.
  for (const message of [{ method: 'Target.detachedFromTarget', params: { sessionId: 'one' } }, { id: 2, result: 'here' }]) up.write(`${JSON.stringify(message)}\0`)
  await assert.rejects(gone!, /the page is gone/)
  assert.equal(await other, 'here')
})
