/*
 * Tests the three-way merge of chapter trees: base is the last common state, mine and theirs are
 * what became of it on two sides. Trees are written as short texts, read by tree and written back
 * by shape, so a case shows structure only. Fixed cases pin order, fields and files that were
 * merely found; random trees then check that entries survive and inputs stay untouched.
 */
import { test } from 'node:test'
import { deepEqual, equal } from 'node:assert/strict'
import { chaptersIn, mergeTrees, nodeOf, rowsOf } from '../../../src/common/tree'
import type { TreeEntry, TreeSection } from '../../../src/common/records'
import { shape, tree } from './trees'

test('where entries stand after a merge', () => {
  // Where only one side moved an entry, its move counts; where both did, mine does. My removals
  // hold, but entries missing on their side stay. In 'A S(B)', 'A', 'A S(B T)' my side removed S,
  // so the new T moves up to where S stood.
  const cases = [
    // base, mine, theirs, merged
    ['A S(B)', 'A S(B)', 'A S(B)', 'A S(B)'],
    ['A B', 'A B', 'B A', 'B A'],
    ['A B C', 'B A C', 'A C B', 'A C B'],
    ['A B C D', 'A B C D M', 'B C D A', 'B C D A M'],
    ['A', 'M A', 'T A', 'T M A'],
    ['S(A B)', 'S(A B M)', 'S(A B T)', 'S(A B T M)'],
    ['A S(B)', 'A', 'A S(B T)', 'A T'],
    ['A B C', 'A B C', 'A S(C T) B', 'A S(C T) B'],
    ['A C S(B)', 'A C', 'C S(B A)', 'C A'],
    ['A P() Q()', 'P(A) Q()', 'P() Q(A)', 'P(A) Q()'],
    ['P() Q()', 'P(Q())', 'Q(P())', 'P(Q())'],
    ['A B S(C)', 'A B S(C)', 'B', 'A B S(C)'],
    ['A B', 'B', 'A B', 'B'],
    ['A B', 'A B', 'A B(T)', 'A B T'],
  ]
  for (const [base, mine, theirs, merged] of cases) equal(shape(mergeTrees(tree(base), tree(mine), tree(theirs))), merged, `${base} | ${mine} | ${theirs}`)
})

test('an order of ten thousand chapters that another device turned round is merged at once', () => {
  const mine = Array.from({ length: 10_000 }, (_, at): TreeEntry => ({ type: 'chapter', id: `c${at}`, title: 'C', words: 1, place: 0, chars: 1, tight: 1 }))
  // Measures processor time in microseconds, so waiting for other processes does not count; the
  // limit below is 2.5 seconds.
  const before = process.cpuUsage()
  const merged = mergeTrees(mine, mine, mine.toReversed())
  const { user, system } = process.cpuUsage(before)
  deepEqual([merged[0]!.id, merged.length], ['c9999', 10_000])
  equal(user + system < 2.5e6, true, `${(user + system) / 1e6} s`)
})

test('each field comes from the side that changed it, mine where both did', () => {
  const merged = (base: object, mine: object, theirs: object) => nodeOf(mergeTrees(tree('A', { A: base }), tree('A', { A: mine }), tree('A', { A: theirs })), 'A')
  // Columns are base, mine, theirs and the expected fields. The caret is a fresh but equal array
  // on my side, so comparing by identity would wrongly see a change there and lose [2, 3]. A field
  // that one side left out counts as removed, and checks is replaced as a whole.
  const cases: [object, object, object, object][] = [
    [{}, {}, { title: 'new' }, { title: 'new' }],
    [{}, { title: 'mine' }, { title: 'theirs' }, { title: 'mine' }],
    [{ caret: [0, 0] }, { caret: [0, 0], place: 9 }, { caret: [2, 3], titled: true }, { place: 9, caret: [2, 3], titled: true }],
    [{ unnumbered: true }, { unnumbered: true }, {}, {}],
    [{ unnumbered: true }, {}, { unnumbered: true }, {}],
    [{ checks: { grammar: true } }, { checks: { grammar: true } }, { checks: { spelling: false } }, { checks: { spelling: false } }],
  ]
  for (const [base, mine, theirs, fields] of cases) deepEqual(merged(base, mine, theirs), tree('A', { A: fields })[0], JSON.stringify([base, mine, theirs]))
})

test('a chapter the other side only found as a file takes nothing away', () => {
  // An empty title is what marks a chapter found only as a file. Its position and title are no
  // news, so A stays in S and keeps its name, yet an unknown N is still added.
  const bare = { title: '' }
  equal(shape(mergeTrees(tree('S(A) B'), tree('S(A) B'), tree('B A', { A: bare }))), 'S(A) B')
  equal(nodeOf(mergeTrees(tree('A'), tree('A', { A: { titled: true } }), tree('A', { A: bare })), 'A')!.title, 'A')
  equal(shape(mergeTrees(tree('B'), tree('B'), tree('B N', { N: bare }))), 'B N')
  // Found before as well: a move of it is news.
  equal(shape(mergeTrees(tree('A B', { A: bare }), tree('A B', { A: bare }), tree('B A', { A: bare }))), 'B A')
})

/** Random trees out of one another: moves, new titles, additions and removals. */
function shuffler(seed: number) {
  // A multiplicative generator: the same seed gives the same trees, so a failing seed can be
  // repeated. The products stay below 2^53 and are exact. A seed of 0 would stay 0 for good.
  const random = (below: number) => (seed = (seed * 48271) % 2147483647) % below
  // Counts on across calls, so with a different side letter for each tree no new id appears twice.
  let made = 0
  return (from: TreeEntry[], side: string, removing: boolean): TreeEntry[] => {
    const to = structuredClone(from)
    // Collected anew on each call, since every turn may add, move or remove sections.
    const lists = () => [to, ...rowsOf(to).filter((node): node is TreeSection => node.type === 'section').map(node => node.items)]
    for (let turn = random(6); turn >= 0; turn--) {
      const list = lists()[random(lists().length)]
      // 0 adds, 1 renames, 2 moves and 3 removes; without `removing` the 3 cannot come up.
      const what = random(removing ? 4 : 3)
      if (what === 0) list.splice(random(list.length + 1), 0, ...tree(random(3) ? `${side}${made++}` : `${side}${made++}()`))
      else if (list.length) {
        // Renaming only looks the node up, while the splice takes it out. A removal is then
        // complete, and a move puts the node back below.
        const [node] = what === 1 ? list.slice(random(list.length)) : list.splice(random(list.length), 1)
        if (what === 1) node.title = `${side}${made++}`
        if (what === 2) {
          // The node is already out of the tree here, so its own lists are not offered and a
          // section cannot land inside itself.
          const into = lists()[random(lists().length)]
          into.splice(random(into.length + 1), 0, node)
        }
      }
    }
    return to
  }
}

test('no merge of random changes loses an entry or changes what it was given', () => {
  const ids = (nodes: TreeEntry[]) => rowsOf(nodes).map(node => node.id)
  for (let seed = 1; seed <= 400; seed++) {
    const change = shuffler(seed)
    const base = change(tree('A P(B Q(C D) E) F G R(H) I'), 'b', false)
    const mine = change(base, 'm', true)
    const theirs = change(base, 't', true)
    const before = JSON.stringify([base, mine, theirs])
    const merged = ids(mergeTrees(base, mine, theirs))
    const wanted = new Set([...ids(mine), ...ids(theirs).filter(id => !ids(base).includes(id))])
    // The length is compared as well, because a set alone would hide an entry that was merged in
    // twice.
    deepEqual([merged.length, new Set(merged)], [wanted.size, wanted], `seed ${seed}`)
    equal(JSON.stringify([base, mine, theirs]), before)

    deepEqual(mergeTrees(base, mine, base), mine, `nothing new, seed ${seed}`)
    // Grows without removals, since an entry missing only on their side would be kept and the
    // result would differ from theirs.
    const grown = change(base, 'g', false)
    deepEqual(mergeTrees(base, base, grown), grown, `only theirs changed, seed ${seed}`)
  }
  equal(chaptersIn(mergeTrees([], [], tree('A S(B)'))).length, 2)
})
