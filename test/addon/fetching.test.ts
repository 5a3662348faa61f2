/*
 * Holds six reads open by hand and settles them one by one, to see when the next one is let out.
 */
import { deepEqual } from 'node:assert/strict'
import { test } from 'node:test'
import { setImmediate as turn } from 'node:timers/promises'
import { fetching } from '../../src/addon/fetching'

test('of many files an add-on wants at once, the program holds a few at a time', async () => {
  const out: { path: string; done(bytes: Uint8Array): void; failed(fault: Error): void }[] = []
  const { read } = fetching((_act, path) => new Promise((done, failed) => out.push({ path, done, failed })), () => '')
  const read6 = Promise.allSettled(['a', 'b', 'c', 'd', 'e', 'f'].map(path => read(path)))
  const asked = async () => { await turn(); return out.map(({ path }) => path).join('') }
  deepEqual(await asked(), 'abcd')
  // A failure frees its place as a success does: with b gone, e starts.
  out[1].failed(new Error('gone'))
  deepEqual(await asked(), 'abcde')
  out[0].done(Uint8Array.of(7))
  deepEqual(await asked(), 'abcdef')
  // Settling a and b again changes nothing, so b stays rejected.
  for (const { done } of out) done(Uint8Array.of(7))
  deepEqual((await read6).map(({ status }) => status), ['fulfilled', 'rejected', 'fulfilled', 'fulfilled', 'fulfilled', 'fulfilled'])
})
