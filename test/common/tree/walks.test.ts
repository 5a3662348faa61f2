/*
 * Checks how a tree of chapters and sections is walked, searched and rearranged, and which titles
 * make a prologue or an epilogue. One tree, written in a short notation whose brackets hold a
 * section's content, serves the first two tests. The role test builds a small tree of its own with
 * extra fields.
 */
import { test } from 'node:test'
import { deepEqual, equal } from 'node:assert/strict'
import {
  chapterIds, idsVisible, idsWithin, mayEnterInto, nodeOf, openOf, roleAlone, roleOf, rowsOf, sectionOver, topmostOf, uncounted, whereIn,
} from '../../../src/common/tree'
import type { TreeSection } from '../../../src/common/records'
import { tree } from './trees'

const book = tree('A P(B Q(C) D) R() E')
const section = (id: string) => nodeOf(book, id) as TreeSection

test('walks go in reading order', () => {
  deepEqual(rowsOf(book).map(node => node.id), ['A', 'P', 'B', 'Q', 'C', 'D', 'R', 'E'])
  deepEqual(idsVisible(book, new Set(['P'])), ['A', 'P', 'R', 'E'])
  deepEqual(idsWithin(book, 'P'), ['B', 'Q', 'C', 'D'])
  deepEqual([idsWithin(book, 'A'), idsWithin(book, 'R'), idsWithin(book, 'gone')], [[], [], []])
  // C drops out because Q already holds it, and the answer follows the tree, not the order in
  // which the set was filled.
  deepEqual(topmostOf(book, new Set(['E', 'C', 'Q', 'A'])).map(node => node.id), ['A', 'Q', 'E'])
  deepEqual(chapterIds(book), ['A', 'B', 'C', 'D', 'E'])
  deepEqual(chapterIds([{ ...book[0], type: 'leaf' } as never, section('R')]), ['A'])
})

test('where an entry stands and may go', () => {
  deepEqual(whereIn(book, 'E'), { parent: null, list: book, index: 3 })
  deepEqual([whereIn(book, 'C')!.parent!.id, whereIn(book, 'gone')], ['Q', null])
  // P may enter neither itself nor Q, which lies inside it, and A beside it doesn't save the move.
  const may: [string[], string | null, boolean][] = [[['P'], null, true], [['P'], 'P', false], [['A', 'P'], 'Q', false], [['Q'], 'P', true], [['P'], 'R', true]]
  for (const [ids, into, wanted] of may) equal(mayEnterInto(book, ids, into === null ? null : section(into)), wanted, `${ids} into ${into}`)
  // D answers Q, which stands right before it in the same list, while C answers nothing although
  // it lies inside Q.
  deepEqual(['A', 'P', 'R', 'D', 'C', 'gone'].map(id => sectionOver(book, id)?.id), [undefined, undefined, 'P', 'Q', undefined, undefined])
  deepEqual(['C', 'Q', 'gone', 3].map(id => openOf(id, book)), ['C', null, null, null])
})

test('roles', () => {
  for (const [title, role] of [
    ['Prolog – Der Anfang', 'prologue'], [' Epilogue:', 'epilogue'], ['PROLOG', 'prologue'], ['Prologomena', null], ['Der Prolog', null],
    ['Prologe', null], ['Prologues', null], ['Prolog2', null], ['Prolog²', null], [7, null],
  ] as const) equal(roleOf(title, 'book'), role, String(title))
  // A stored role beats the title, but an unknown one like hero falls back to it.
  deepEqual([roleOf('Prolog', 'binder'), roleOf('Kapitel 1', 'book', 'epilogue'), roleOf('Prologue', 'book', 'hero')], [null, 'epilogue', 'prologue'])
  deepEqual([roleAlone('Prolog.', 'prologue'), roleAlone('Prolog 2', 'prologue'), roleAlone('Prolog', 'epilogue')], [true, false, false])
  deepEqual(tree('A B C S()', { A: { role: 'epilogue' }, B: { unnumbered: true } }).map(uncounted), [true, true, false, false])
})
