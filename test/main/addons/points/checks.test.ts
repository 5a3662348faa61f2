import assert from 'node:assert/strict'
import { after, test } from 'node:test'
import { drop, stopWorkers, workerReady } from '../../../../src/main/addons/host'
import { readLog } from '../../../../src/main/addons/packages'
import { checkEntries, findingsOf, learn, runChecks } from '../../../../src/main/addons/points/checks'
import type { Shell } from '../../../../src/main/shell/contract'
import { useDesktop } from '../../../../src/main/windows/desktop'
import { need } from '../room'
import { openHost } from '../host/room'

useDesktop({ windows: () => [] as unknown } as Shell)
const host = await openHost()
after(stopWorkers)

const reads = { needs: [need('writing:read')], worker: true }
const worker = (check: string) => `addon.writing.checks.add({ id: 'names', label: { de: 'Namen', en: 'Names' }, check: ${check} })`
const added = () => checkEntries().filter(({ owner }) => owner)

test('one fault refuses all that a check answered', () => {
  const message = 'Odd'
  const one = { from: 0, to: 2, message }
  const cases: [answer: unknown, said: unknown][] = [
    [[], []],
    [[{ from: 1, to: 3, message: { de: 'Seltsam', en: 'Odd' }, take: '' }], [{ from: 1, to: 3, message: 'Seltsam', take: '' }]],
    [{}, /no list of findings/],
    [Array(101).fill(one), /more than 100 findings/],
    [[one, null], /finding 2 is no \{/],
    [[{ ...one, run: 1 }], /a field "run"/],
    [[{ ...one, to: 0 }], /whole places/],
    [[{ ...one, to: 4 }], /whole places/],
    [[{ ...one, from: 0.5 }], /whole places/],
    [[{ ...one, message: 'a\nb' }], /message is 1 to 200/],
    [[{ ...one, take: 'a\uFFFC' }], /take is the text/],
    [[{ ...one, take: 'a'.repeat(2001) }], /take is the text/],
  ]
  for (const [answer, said] of cases) {
    if (said instanceof RegExp) assert.throws(() => findingsOf('a😀', answer), said)
    else assert.deepEqual(findingsOf('a😀', answer), said)
  }
})

test('a check is asked in its worker, and one that fails costs the others nothing', async () => {
  host.addon('maps.names', reads, { 'worker.js': worker("({ text, lang }) => text === 'fail' ? 7 : [{ from: 0, to: text.length, message: lang }]") })
  host.addon('maps.blind', { worker: true }, { 'worker.js': worker('() => []') })
  host.addon('maps.stuck', reads, { 'worker.js': worker("({ text }) => { while (text === 'fail') {} return [] }") })
  const ids = ['spelling', 'maps.names/names', 'maps.blind/names', 'maps.stuck/names', 'maps.gone/names']
  await learn(['maps.names', 'maps.stuck'])
  await workerReady('maps.blind')
  assert.deepEqual(added().map(({ id, label }) => [id, label]).sort(), [['maps.names/names', 'Namen'], ['maps.stuck/names', 'Namen']])

  assert.deepEqual(await runChecks(ids, { text: 'Snow', lang: 'de-DE' }), { 'maps.names/names': [{ from: 0, to: 4, message: 'de-DE' }], 'maps.stuck/names': [] })
  assert.deepEqual(await runChecks(ids, { text: 'fail', lang: 'en-GB' }, 300), { 'maps.names/names': [], 'maps.stuck/names': [] })
  assert.match(readLog('maps.names')!, /check "names" found nothing in a paragraph: check\(\) answered no list of findings/)
  // Its process was ended, and the next paragraph starts another.
  assert.deepEqual(Object.keys(await runChecks(['maps.stuck/names'], { text: 'Snow', lang: 'en-GB' })), ['maps.stuck/names'])
  await assert.rejects(runChecks(ids, { text: 'Snow' }), /wants the ids/)
})

test('what other code laid is another check', async () => {
  const laid = () => added().find(({ owner }) => owner === 'maps.names')?.laid as number
  const before = laid()
  drop('maps.names')
  assert.equal(laid(), undefined)
  await workerReady('maps.names')
  assert.ok(laid() > before)
  host.turn('maps.names', false)
  assert.deepEqual(await runChecks(['maps.names/names'], { text: 'Snow', lang: 'en-GB' }), {})
})
