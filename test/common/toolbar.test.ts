/*
 * Covers the toolbar from its built-in rows to what is stored. barOk and setsOk judge stored data,
 * barMend and setsMend drop tools that no longer exist, setsNow fills in defaults and setsToStore
 * takes them out again. Tools of add-ons are known only through a table passed in, so the
 * functions must also cope when that table is null.
 */
import { test } from 'node:test'
import { deepEqual, equal } from 'node:assert/strict'
import {
  barMend, barOfSet, barOk, BARS, BOX, GROUPS, setsMend, setsNow, setsOk, setsToStore, setsWithout, toolKeep, toolOf, TOOLS, toolShown, toolsOffered,
} from '../../src/common/toolbar'
import type { AddedTool } from '../../src/common/toolbar'

const echo = 'ab.words/echo'
const seps = (count: number) => Array(count).fill('sep')

test('the canon', () => {
  equal(Object.keys(TOOLS).length, 39)
  deepEqual([BARS.standard.tools.length, BARS.science.tools.length, BOX.length], [20, 24, 12])
  deepEqual(BARS.science.tools.slice(-6), ['sep', 'footnote', 'quote', 'source', 'sep', 'newNote'])
  // The group sizes add up to the 39 tools, so no tool has a group outside GROUPS.
  deepEqual(GROUPS.map(group => Object.values(TOOLS).filter(tool => tool.group === group).length), [4, 4, 4, 1, 14, 4, 5, 2, 1])
  for (const set of Object.values(BARS)) for (const row of Object.values(set)) equal(barOk(row), true)
})

test('which stored row can stand', () => {
  // The limit of 78 leaves out tools of add-ons: 78 separators and two such tools pass, 79
  // separators do not. 'toString' guards against a lookup that finds inherited properties.
  for (const [row, fine] of [
    [[], true], [null, false], [{}, false], ['bold', false], [seps(78), true], [seps(79), false], [[...seps(78), echo, 'ab.words/more'], true],
    [['bold', 'bold'], false], [['toString'], false], [[['bold']], false], [[echo], true], [[echo, echo], false], [['words/echo'], false], [['ab.words/e'], false],
  ] as const) equal(barOk(row), fine, JSON.stringify(row))
  // Only the unknown tool is dropped. The second 'bold' stays, so a mended row can still be
  // refused by barOk.
  deepEqual(barMend(['bold', 'gone', echo, 'bold']), ['bold', echo, 'bold'])
})

test('which stored sets can stand', () => {
  const own = { id: 'a', name: 'Mine' }
  // A set under a built-in id needs no name and may not carry null as one; any other set needs a
  // name of 1 to 60 characters.
  const cases: [unknown, boolean][] = [
    [[], true], [[own], true], [Array.from({ length: 40 }, (_, id) => ({ ...own, id: `${id}` })), false], [[{ id: 'standard', name: null }], false],
    [[{ id: 'standard', box: ['bold'] }], true], [[{ id: 'a' }], false], [[{ id: 'a', name: '' }], false], [[{ id: 'a', name: 'x'.repeat(60) }], true],
    [[{ id: 'a', name: 'x'.repeat(61) }], false], [[own, own], false], [[{ ...own, tools: null }], false], [[own, null], false], [[null, own], false], [[{ id: '', name: 'x' }], false],
  ]
  for (const [sets, fine] of cases) equal(setsOk(sets), fine, JSON.stringify(sets)?.slice(0, 80))
  deepEqual(setsMend([{ ...own, tools: ['gone', 'bold'] }, 3]), [{ ...own, tools: ['bold'] }, 3])
})

test('sets are read with their defaults and stored without them', () => {
  const fresh = setsNow([])
  deepEqual(fresh.map(set => [set.id, set.named, set.tools.length, set.box.length]), [['standard', false, 20, 12], ['science', false, 24, 12]])
  deepEqual(setsToStore(fresh), [])
  const stored = [{ id: 'standard', tools: ['bold'] }, { id: 'a', name: 'Mine' }, { id: 'b', name: 'Other', box: [] }]
  // Reading and storing must cancel out: science, which setsNow adds, and rows equal to the
  // defaults vanish again.
  deepEqual(setsToStore(setsNow(stored)), stored)
  // Index 2, because the built-in science set is placed before the author's own.
  deepEqual(setsNow(stored)[2], { id: 'a', named: true, name: 'Mine', tools: [...BARS.standard.tools], box: [...BOX] })
  // An unknown set falls back to standard with its stored row. The empty box of 'b' is a choice
  // and is not filled up.
  deepEqual([barOfSet(stored, 'gone'), barOfSet(stored, 'b', 'box'), barOfSet(null, null, 'box')], [['bold'], [], [...BOX]])
})

test('tools of add-ons come, rest and go', () => {
  const tool: AddedTool = { id: echo, owner: 'ab.words', name: 'echo', label: 'Echo', icon: 'star', group: 'form', hold: false, active: null, editor: false }
  const table = [{ id: 'bold' }, tool]
  deepEqual([toolOf(echo, table)?.kind, toolOf(echo, null), toolOf('toString', table)], ['button', null, null])
  deepEqual([toolsOffered(table), toolsOffered(null).length], [['bold', echo], 39])
  deepEqual([toolShown([echo, 'bold'], null), toolShown([echo, 'bold'], table)], [['bold'], [echo, 'bold']])
  // Without a table the add-on's tool is invisible to whoever reorders the row, so its old place
  // at the front is restored.
  deepEqual(toolKeep(['italic', 'bold'], [echo, 'bold', 'italic'], null), [echo, 'italic', 'bold'])
  deepEqual(toolKeep(['bold'], [...seps(5), echo], null), ['bold', echo])
  const sets = setsNow([{ id: 'a', name: 'Mine', tools: [echo, 'bold', 'ab.words2/echo'] }])
  // 'ab.word' is only the beginning of the owner's id and must match nothing; null says that no
  // set changed. For the same reason 'ab.words2/echo' survives below.
  equal(setsWithout(sets, 'ab.word'), null)
  deepEqual(setsWithout(sets, 'ab.words')!.at(-1)!.tools, ['bold', 'ab.words2/echo'])
})
