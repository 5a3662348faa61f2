/*
 * Checks what add-ons offer to each other, what the program offers them, and the filters they add
 * to the search. callOffer takes a query to the page that laid an offer, to a worker or to the
 * program itself. What is named but not there at the moment answers null, while a name that was
 * never declared, a missing need or data that is not plain is a fault. Queries to a page stay open
 * until the page ends or their time is up, and the open ones together may take only limited room.
 * Filter questions go to the working window, whose answers are matched to them by ticket.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { messageOf } from '../../../../src/common/records'
import { stopWorkers } from '../../../../src/main/addons/host'
import { addFilter, callOffer, dropFilter, filterTable, keptRuns, provide, useOf } from '../../../../src/main/addons/points'
import { layOffer, withdraw } from '../../../../src/main/addons/points/offers'
import { told } from '../../../../src/main/addons/services/asking'
import { takeWorking } from '../../../../src/main/windows/pair'
import { openPoints } from './room'

const PANEL = { panel: { icon: 'map', label: 'Map', about: 'A map.' } }
/**
 * 'unlaid' is declared here but no page lays it, so asking for it gives null. 'leagues' is not
 * declared, so both laying it and asking for it are faults.
 */
const ATLAS = { ...PANEL, provides: ['miles', 'unlaid'], version: '1.2.0' }

test('an add-on reaches what it names and what is there, and the rest answers null or says why', async () => {
  const host = await openPoints()
  host.addon('my.map', ATLAS)
  host.addon('my.plain', {})
  host.addon('my.book', { uses: { 'my.map': '>=1.1.0', 'my.plain': '>=1.0.0', 'my.gone': '>=1.0.0' } })
  const atlas = host.surface('my.map', 'panel')
  layOffer('my.map', 'miles', atlas.page)
  // Only my.map fits its range, with 1.2.0 against '>=1.1.0'. my.plain gives null although it is
  // there, and my.gone was never added. 'program' can be asked for without an entry in uses, since
  // my.plain has none.
  assert.deepEqual([useOf('my.book', 'my.map'), useOf('my.book', 'my.plain'), useOf('my.book', 'my.gone'), useOf('my.plain', 'program')], [{ version: '1.2.0' }, null, null, { version: '0.1.0' }])
  assert.throws(() => useOf('my.plain', 'my.map'), /"my\.map" is not in "uses" of addon\.json/)
  assert.throws(() => layOffer('my.map', 'leagues', atlas.page), /"leagues" is not in "provides"/)

  // The third argument is the need an asker has to hold; my.book declares no needs and is turned
  // away.
  provide('rows', query => [query], 'writing:read')
  await assert.rejects(callOffer('my.book', 'program', 'rows'), /addon "my\.book" has no "writing:read" in needs/)
  await assert.rejects(callOffer('my.book', 'program', 'none'), /the program has no "none" to offer/)
  await assert.rejects(callOffer('my.book', 'my.map', 'leagues'), /"my\.map" has no "leagues" in "provides"/)
  assert.equal(await callOffer('my.book', 'my.map', 'unlaid'), null)
  const circle: { self?: unknown } = {}
  circle.self = circle
  // None of these queries may reach the page, which the empty heard below confirms. The limit of
  // 16 MB is 16777216 and counts the quotes that JSON adds: 16777215 letters make 16777217 and are
  // refused, while the 16777214 sent further down fit exactly.
  const unplain: [unknown, RegExp][] = [
    [{ size: Infinity }, /the query is not plain data: \.size is Infinity/], [[1, { when: new Date() }], /: \[1\]\.when is a Date/], [new ArrayBuffer(1), /: it is an ArrayBuffer/],
    [{ no: undefined }, /: \.no is undefined/], [circle, /cannot be written as JSON/], ['x'.repeat(16777215), /larger than 16 MB/],
  ]
  for (const [query, why] of unplain) await assert.rejects(callOffer('my.book', 'my.map', 'miles', query), why)
  assert.deepEqual(atlas.heard, [])

  // A page that goes lets nobody wait for it.
  const open = callOffer('my.book', 'my.map', 'miles', 'x'.repeat(16777214))
  assert.equal(atlas.heard.length, 1)
  atlas.end()
  assert.equal(await open, null)
  assert.equal(await callOffer('my.book', 'my.map', 'miles'), null)
  host.turn('my.map', false)
  assert.equal(await callOffer('my.book', 'my.map', 'miles'), null)
})

test('the last place that laid an offer answers, and an earlier one takes back only its own', async () => {
  const host = await openPoints()
  host.addon('my.map', { ...ATLAS, needs: [{ need: 'workspace', why: 'To draw.' }] })
  host.addon('my.book', { uses: { 'my.map': '>=1.0.0' } })
  const [workspace, panel] = [host.surface('my.map', 'workspace'), host.surface('my.map', 'panel')]
  layOffer('my.map', 'miles', workspace.page)
  layOffer('my.map', 'miles', panel.page)
  // The panel laid the offer last, so this changes nothing for askers: the next query still
  // arrives at the panel, which does not answer within the 5 ms given.
  withdraw('my.map', 'miles', workspace.page)
  await assert.rejects(callOffer('my.book', 'my.map', 'miles', null, 5), /timeout: "miles" of my\.map took longer than 0\.005 s/)
  assert.equal(panel.heard[0]![0], 'offer')
  withdraw('my.map', 'miles', panel.page)
  assert.equal(await callOffer('my.book', 'my.map', 'miles'), null)
})

test('queries that nobody answers fill the program no further than they may, and make room once they are over', async () => {
  const host = await openPoints()
  host.addon('my.map', { ...ATLAS, needs: [{ need: 'workspace', why: 'To draw.' }] })
  host.addon('my.book', { uses: { 'my.map': '>=1.0.0' } })
  const { page, end } = host.surface('my.map', 'workspace')
  layOffer('my.map', 'miles', page)
  // Twelve queries of 15 MB are asked. The first eight, 120 MB together, are let in and wait; a
  // ninth would make 135 MB, so the last four are refused.
  const heavy = 'x'.repeat(15 * 1024 * 1024)
  const asked = Array.from({ length: 12 }, () => callOffer('my.book', 'my.map', 'miles', heavy).then(() => 'over', messageOf))
  // The eight accepted queries stay open until end(), so the first to settle has to be a refusal.
  assert.equal(await Promise.race(asked), 'use(): too many queries wait for an answer already')
  end()
  assert.deepEqual((await Promise.all(asked)).map(said => said === 'over'), [...Array(8).fill(true), ...Array(4).fill(false)])
  const again = host.surface('my.map', 'workspace')
  layOffer('my.map', 'miles', again.page)
  // The ended queries have given their room back: this one is let in and ends with null instead of
  // the refusal.
  const open = callOffer('my.book', 'my.map', 'miles', heavy)
  again.end()
  assert.equal(await open, null)
})

test('a worker answers other add-ons as soon as it has loaded, and what is no data is said to both sides', async () => {
  const host = await openPoints()
  // Three offers for three outcomes: plain data, an answer holding a Date, and a function that
  // throws.
  host.addon('my.map', { provides: ['miles', 'odd', 'fails'], worker: true }, { 'worker.js': `
    addon.provide('miles', ({ far }) => far * 7)
    addon.provide('odd', () => ({ when: new Date(0) }))
    addon.provide('fails', () => { throw new Error('no map') })
  ` })
  host.addon('my.book', { uses: { 'my.map': '>=1.0.0' } })
  try {
    // Nothing waits for the worker to load before this query, so callOffer has to hold it until
    // the offer is there. The answer is 3 * 7 = 21.
    assert.equal(await callOffer('my.book', 'my.map', 'miles', { far: 3 }), 21)
    await assert.rejects(callOffer('my.book', 'my.map', 'fails'), { message: 'no map' })
    await assert.rejects(callOffer('my.book', 'my.map', 'odd'), { message: 'use(): the answer of "odd" is not plain data: .when is a Date' })
    // The asker gets the fault as a rejection, while the log of the add-on that answered also
    // names who had asked.
    assert.match(host.log('my.map').at(-1)!, /^WARN {2}worker provide\("odd"\) answered my\.book: use\(\): the answer of "odd" is not plain data: \.when is a Date$/)
  } finally {
    // Runs after a failed assertion too, so that the worker does not outlive the test.
    stopWorkers()
  }
})

test('a filter of an add-on stands behind the program’s, switched off, until its function fails', async () => {
  const host = await openPoints()
  host.addon('my.map', { title: 'Atlas' })
  const filter = (more: object = {}) => ({ id: 'long', label: 'Long', match: true, ...more })
  const refused: [unknown, RegExp][] = [[[], /wants a filter/], [filter({ group: 'where' }), /a field "group" that is not/], [filter({ id: 'a' }), /has no id/], [filter({ label: 1 }), /has no label/], [filter({ match: false }), /wants match/]]
  for (const [description, why] of refused) assert.throws(() => addFilter('my.map', description), why)
  // Lays 'long' and then 'more-1' to 'more-19', exactly the 20 allowed. The 21st id is refused,
  // but 'long' can still be laid again with a new label.
  for (let count = 0; count < 20; count++) addFilter('my.map', filter({ id: count ? `more-${count}` : 'long' }))
  assert.throws(() => addFilter('my.map', filter({ id: 'one-more' })), RangeError)
  addFilter('my.map', filter({ label: 'Longer' }))
  // Entry 4 is the program's last filter and entry 5 the add-on's first. 'my.map/long' keeps that
  // place although it was laid again after nineteen others.
  assert.deepEqual(Object.entries(filterTable()).slice(4, 6), [
    ['unprinted', { label: 'finds.filter.unprinted', group: 'docs', on: true, from: 'program' }], ['my.map/long', { label: 'Longer', on: false, from: 'my.map', title: 'Atlas' }],
  ])
  // A filter belongs to its owner, so another add-on naming the same short id removes nothing.
  dropFilter('my.other', 'long')
  assert.ok('my.map/long' in filterTable())
  dropFilter('my.map', 'long')
  assert.ok(!('my.map/long' in filterTable()))
})

test('the window is asked once for all runs, and a search it does not answer for shows no list', async t => {
  const host = await openPoints()
  host.addon('my.map', {})
  addFilter('my.map', { id: 'long', label: 'Long', match: true })
  const runs = [{ t: 'It' }, { t: 'snowed' }]
  const sent: any[][] = []
  const page = { live: true, send: (...what: unknown[]) => { sent.push(what) } } as any
  const window = takeWorking({ live: true, page } as any)
  t.after(() => { (window as any).live = false })
  const [first, second, third] = [keptRuns(['my.map/long'], runs), keptRuns(['my.map/long'], runs), keptRuns(['my.map/long'], runs)]
  // The first two values sent are cut off; the second of them is the ticket that an answer has to
  // bring back.
  assert.deepEqual(sent[0]!.slice(2), ['sieve', { filters: ['my.map/long'], runs }])
  const tickets = sent.map(([, ticket]) => ticket)
  // The second question is answered first, so the ticket and not the order decides which search
  // gets the result. The next answer carries the right ticket but comes from another page and has
  // to be ignored, or the first search would end with [true, true].
  told(page, tickets[1], { kept: [true, false] })
  told({ live: true } as any, tickets[0], { kept: [true, true] })
  told(page, tickets[0], { kept: [false, true] })
  told(page, tickets[2], { kept: null })
  assert.deepEqual(await Promise.all([first, second, third]), [[false, true], [true, false], null])

  // The timers are mocked before keptRuns starts its own, so a tick of 3000 ms ends the wait
  // without any real delay.
  t.mock.timers.enable({ apis: ['setTimeout'] })
  const late = keptRuns(['my.map/long'], runs)
  t.mock.timers.tick(3000)
  assert.equal(await late, null)
  t.mock.timers.reset()
  assert.match(host.log('my.map').at(-1)!, /^WARN {2}editor the search asked its filters and the window did not answer in time/)
})
