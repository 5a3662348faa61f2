/*
 * Hands changes to `planOf` without a window and checks which one is refused and why, and what
 * rewrites and updates come out otherwise; `isWords` is tried on the same chapter. `docOf` builds
 * that chapter anew each time, because carrying out a plan alters it. `spot` reads its `seen` from
 * such a fresh chapter, so a change fits unless the case spoils it. The element kinds are
 * registered once and shared by the tests, so a test that drops one has to add it again.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { EditChange } from '../../../../src/common/addonedits'
import { blockText, remove, type Block, type Doc, type Json, type Place } from '../../../../src/common/editor'
import { elementKindAdd, elementKindDrop } from '../../../../src/common/elements'
import { isWords, planOf, type Plan, type Refusal } from '../../../../src/window/desk/addonwriting/plan'

const MINE = 'maps.tex/formula'
const FOOT = { t: '\uFFFC', o: 'n' }
elementKindAdd('rule', { stand: 'apart', block: { has: block => Boolean(block.rule), marks: ['rule'] } })
elementKindAdd('table', { stand: 'apart', open: true, block: { has: block => block.form === 'table', marks: ['form'], cells: () => [] } })
elementKindAdd(MINE, { stand: 'inline', data: { tex: '', size: 1 }, draw() {}, text: data => (data as { tex: string }).tex })
// An element of another add-on, which the writer `maps.tex` may neither replace nor update.
elementKindAdd('maps.other/pin', { stand: 'inline', data: {}, draw() {}, text: () => 'pin' })

/**
 * The offsets used below: in paragraph 0 the footnote is at 4 and the end at 9; in paragraph 1 the
 * own formula is at 1 and the foreign pin at 3; in the table the cells part at 3; in the last, the
 * emoji takes 1 to 3. The entry `gone` has no anchor in the text.
 */
const docOf = (): Doc => ({
  blocks: [
    { runs: [{ t: 'Haus' }, FOOT, { t: ' alt' }] },
    { runs: [{ t: 'a' }, { t: '\uFFFC', [MINE]: 'e' }, { t: 'b' }, { t: '\uFFFC', 'maps.other/pin': 'p' }] },
    { rule: true, runs: [{ t: '' }] },
    { form: 'table', cols: 2, runs: [{ t: 'one\u001Ftwo' }] },
    { runs: [{ t: 'x😀y' }] },
  ] as Block[],
  notes: [], textures: [], footnotes: [{ id: 'n', runs: [{ t: 'w' }] }],
  elements: [{ id: 'e', kind: MINE, data: { tex: 'old', size: 2 }, alt: 'old' }, { id: 'p', kind: 'maps.other/pin', data: {}, alt: 'pin' }, { id: 'gone', kind: MINE, data: { tex: '', size: 1 } }],
})
const spot = (from: Place, to = from, chapter = 'one') => ({ chapter, from, to, seen: docOf().blocks.slice(from[0], to[0] + 1).map(blockText).join('\n') })
const text = (text: string, ...where: Parameters<typeof spot>): EditChange => ({ act: 'insert', text, spot: spot(...where) })
/**
 * Without a place the spot is null, and the element is meant for the caret.
 */
const element = (data: Record<string, Json>, ...where: [] | Parameters<typeof spot>): EditChange => ({ act: 'element', kind: 'formula', data, spot: where.length ? spot(...where) : null })
const update = (id: string, data: Record<string, Json>, kind = MINE, chapter = 'one'): EditChange => ({ act: 'update', element: { chapter, id, kind }, data })
const plan = (changes: EditChange[], caret: Place | null = [4, 1], doc = docOf()) => planOf(changes, { doc, chapter: 'one', writer: 'maps.tex', caret })

test('what an add-on may not write is refused by its change, and nothing of the call is planned', () => {
  // Among the places, [0, 10] lies one past the end, [0, 2] to [0, 1] runs backwards, and [4, 2]
  // falls between the two halves of the emoji. `Haus` fails as `seen` because the whole paragraph
  // has to be given.
  const refused: [why: string, change: EditChange, caret?: Place | null][] = [
    ['chapter', text('a', [0, 0], [0, 0], 'two')], ['chapter', update('e', {}, MINE, 'two')],
    ['place', text('a', [0, 10])], ['place', text('a', [9, 0])], ['place', text('a', [0, 2], [0, 1])], ['place', text('a', [4, 2])],
    ['seen', { act: 'insert', text: 'a', spot: { ...spot([0, 0]), seen: 'Haus' } }],
    ['foreign', text('Haus, alt', [0, 0], [0, 9])], ['foreign', text('', [1, 0], [1, 4])], ['foreign', text('a', [2, 0])],
    ['foreign', text('', [1, 4], [3, 0])], ['foreign', text('', [3, 1], [3, 5])],
    ['place', text('a\nb', [3, 1])], ['place', element({}, [3, 1])], ['place', element({}), [2, 0]], ['caret', element({}), null],
    ['kind', { ...element({}, [0, 0]), kind: 'never' } as EditChange], ['data', element({ tex: 1 }, [0, 0])], ['data', element({ tex: 'x'.repeat(16 * 1024) }, [0, 0])],
    ['element', update('gone', {})], ['element', update('p', {}, 'maps.other/pin')], ['element', update('e', {}, 'maps.tex/line')], ['data', update('e', { size: '1' })],
  ]
  // A good change goes first each time, so `at: 1` shows that the answer names the faulty one, and
  // that the good one is not planned without it.
  for (const [why, change, caret] of refused) assert.deepEqual(plan([text('a', [4, 0]), change], caret), { why, at: 1 }, JSON.stringify(change))
  assert.deepEqual(plan([text('a', [0, 1], [0, 4]), text('b', [0, 0], [0, 2])]), { why: 'overlap', at: 0 })
  // An element may still stand in the text when its kind is gone. The kind is added again below,
  // since the following tests need it.
  elementKindDrop(MINE)
  assert.deepEqual(plan([update('e', {})]), { why: 'kind', at: 0 })
  elementKindAdd(MINE, { stand: 'inline', data: { tex: '', size: 1 }, draw() {}, text: data => (data as { tex: string }).tex })
})

test('the changes of a call are laid from the end to the head, and read in the order they were said', () => {
  const done = (changes: EditChange[]) => {
    const doc = docOf()
    const { rewrites } = plan(changes, [4, 1], doc) as Plan
    // `remove` answers the place where the gap closed, and `put` starts from there. The rewrites
    // have to be carried out in the order given, or the later places would no longer fit.
    for (const { a, b, put } of rewrites) put(doc, remove(doc, a, b))
    return doc.blocks.map(blockText)
  }
  // `Hut` replaces 0 to 4 while `1` and `2` stand at its start and `3` at its end. Changes that
  // merely touch do not overlap.
  assert.equal(done([text('1', [0, 0]), text('2', [0, 0]), text('Hut', [0, 0], [0, 4]), text('3', [0, 4])])[0], '12Hut3\uFFFC alt')
  assert.deepEqual(done([text('c\nd', [4, 4]), text('', [1, 1], [1, 2])]).slice(1), ['ab\uFFFC', '', 'one\u001Ftwo', 'x😀yc', 'd'])
  // The element has no spot and goes to the caret in paragraph 4, so the table shows just the
  // replaced cell.
  assert.equal(done([text('three', [3, 4], [3, 7]), element({ tex: 'z' })])[3], 'one\u001Fthree')
  // An empty text at an empty spot and data that are already there leave nothing to do, so the
  // plan is empty and not a refusal.
  assert.deepEqual(plan([text('', [0, 0]), update('e', { tex: 'old' })]), { rewrites: [], updates: [] })
  // The second sees what the first has set.
  const { updates } = plan([update('e', { tex: 'new' }), update('e', { size: 3 })]) as Plan
  assert.deepEqual(updates.at(-1), { id: 'e', said: { data: { tex: 'new', size: 3 }, alt: 'new' } })
  assert.equal(((plan([element({})], null) as Refusal).why), 'caret')
})

test('a suggestion is for words alone', () => {
  const { blocks } = docOf()
  // In paragraph 0, 0 to 9 takes in the footnote and 0 to 10 goes past the end. In the table, 4 to
  // 7 stays in one cell and 0 to 7 crosses two. In the last, 0 to 2 would cut the emoji in half
  // and 1 to 3 holds it whole.
  const cases: [block: number, from: number, to: number, words: boolean][] = [
    [0, 0, 4, true], [0, 0, 9, false], [0, 5, 9, true], [0, 0, 10, false], [1, 1, 2, false], [2, 0, 0, false], [3, 4, 7, true], [3, 0, 7, false], [4, 0, 2, false], [4, 1, 3, true],
  ]
  for (const [block, from, to, words] of cases) assert.equal(isWords(blocks[block], from, to), words, `${block} ${from} ${to}`)
})
