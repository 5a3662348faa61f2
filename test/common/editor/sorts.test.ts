/*
 * Covers the changes a toolbar makes to whole paragraphs (sort, line height, list level, ticks,
 * alignment) and the list signs and nesting worked out from them. The setters change the document
 * in place, so most tests mark a range, call the setter and write the document back to shorthand
 * for comparison. The readers are checked on the same kind of documents, including ranges whose
 * paragraphs disagree.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { BULLETS, counting, formOver, leadOver, listShape, listSign, roman, setAlign, setDepth, setDone, setForm, setLead, sortDone } from '../../../src/common/editor'
import { chapter, lines, marked } from './notation'

const picture = 'image=0123456789abcdef.png ratio=2:3 width=50 source=Me>'

test('a paragraph takes a sort with all that belongs to it and gives up what does not', () => {
  const rows: [before: string[], form: unknown, after: string[]][] = [
    [['h1> [a', 'ol depth=2> b', 'c]'], 'ul', ['ul> a', 'ul depth=2> b', 'ul> c']],
    [['todo depth=1 done lineHeight=1.5> [a'], 'h2', ['h2 lineHeight=1.5> a']],
    [['quote center> [a'], 'h4', ['center> a']],
    [['rule ruleForm=stars> ['], 'h1', ['h1>']],
    [['rule ruleForm=stars> ['], '', ['rule ruleForm=stars>']],
    [[`${picture}[`], 'quote', ['quote>']],
    // Among other paragraphs neither goes.
    [['[a', picture, 'rule>', 'b]'], 'ul', ['ul> a', picture, 'rule>', 'ul> b']],
    // A table gets two full rows, and a place under it where it ends the chapter.
    [[`${picture}[`], 'table', ['table source=Me> |||', '']],
    [['center> [word', ''], 'table', ['table center> word|||', '']],
    [['*[word*'], 'table', ['table> *word*|||', '']],
    [['{formula=e1}['], 'table', ['table> {formula=e1}|||', '']],
    [['table> [A|B|C|D|E|F'], 'table', ['table> A|B|C|D|E|F', '']],
    // And gives them up again without losing a word.
    [['table cols=3 source=Me aligns=,right> [A|B|'], '', ['A B']],
    [['table> [A||*B|*|'], 'ul', ['ul> A  *B*']],
    [['table> [|||'], '', ['']],
  ]
  for (const [before, form, after] of rows) {
    const { doc, from, to } = marked(...before)
    // The range is passed end first, and the answer must come back in document order with its
    // offsets unchanged.
    assert.deepEqual(setForm(doc, to, from, form), [from, to])
    assert.deepEqual(lines(doc), after, `${before.join(' ¶ ')} → ${form}`)
  }
})

test('the toolbar reads what a range shares', () => {
  const { doc } = marked('h1 lineHeight=2> a', 'h1> b', 'c', 'rule>')
  // A scene rule has no say in the sort of a range, so c together with the rule still answers '',
  // the value for ordinary text. null is kept for real disagreement.
  assert.deepEqual([formOver(doc, [1, 0], [0, 0]), formOver(doc, [1, 0], [2, 0]), formOver(doc, [2, 0], [3, 0])], ['h1', null, ''])
  const passage = marked('ul> a', picture, 'ul> b').doc
  assert.equal(formOver(passage, [0, 0], [2, 1]), 'ul', 'a picture is of no other sort')
  assert.deepEqual([leadOver(doc, [0, 0], [0, 1]), leadOver(doc, [0, 0], [1, 0]), leadOver(doc, [1, 0], [3, 0])], [2, null, ''])
  // A line height is rounded to two decimals, and the rule in a range gets none.
  setLead(doc, [0, 0], [2, 0], 1.234)
  assert.deepEqual(lines(doc), ['h1 lineHeight=1.23> a', 'h1 lineHeight=1.23> b', 'lineHeight=1.23> c', 'rule>'])
  // The string '2' is no number, so it clears the line height instead of setting 2.
  setLead(doc, [0, 0], [2, 0], '2')
  assert.deepEqual(lines(doc), ['h1> a', 'h1> b', 'c', 'rule>'])
})

test('list points go in and out between the outermost and the deepest level', () => {
  // The levels run from 0 to 4. Outdenting a point at level 0 makes it ordinary text, which also
  // costs it its tick. null means that nothing could move: the call answers false and the document
  // stays as it was.
  const rows: [before: string[], by: 1 | -1, after: string[] | null][] = [
    [['ul> [a', 'b', 'todo depth=4> c]'], 1, ['ul depth=1> a', 'b', 'todo depth=4> c']],
    [['ol depth=1> [a', 'todo done> b]'], -1, ['ol> a', 'b']],
    [['ul depth=4> [a'], 1, null],
    [['h1> [a'], -1, null],
  ]
  for (const [before, by, after] of rows) {
    const { doc, from, to } = marked(...before)
    const was = lines(doc)
    assert.equal(setDepth(doc, from, to, by), after !== null)
    assert.deepEqual(lines(doc), after ?? was)
  }
})

// Whether ticked or reopened, a task lands behind the last open one among its siblings. Ticking t
// in 't a B' gives 'a T B', ahead of the older B, and reopening C in 'a B C' gives 'a c B'. The
// stretch names the first and last index of the list concerned, both included. It is null where
// the task already stands right.
test('a ticked task goes behind the open ones of its own list, its sub-tasks with it', () => {
  // A task is its name; a capital is ticked, a sign in front its level.
  const rows: [before: string, task: string, after: string | null, stretch?: [number, number]][] = [
    ['a b t', 't', null],
    ['t a B', 't', 'a T B', [0, 2]],
    ['a B C', 'C', 'a c B', [0, 2]],
    ['a B c', 'a', 'B c A', [0, 2]],
    ['A B c', 'B', 'A c b', [0, 2]],
    ['a B', 'a', null],
    ['t -x -Y a | b', 't', 'a T -x -Y | b', [0, 3]],
    ['a -x -y b', 'x', 'a -y -X b', [1, 2]],
    ['a b -x', 'x', null],
  ]
  const name = (word: string) => word.replace('-', '')
  for (const [before, task, after, stretch] of rows) {
    const words = before.split(' ')
    // A bar becomes an ordinary paragraph, which ends the list, so b behind it is not counted as a
    // sibling.
    const doc = chapter(...words.map(word => word === '|' ? '-' : `todo${word[0] === '-' ? ' depth=1' : ''}${/[A-Z]/.test(word) ? ' done' : ''}> ${name(word)}`))
    const index = words.findIndex(word => name(word) === task)
    // The tick is set first, because sortDone picks the new position from the state the task
    // already has.
    assert.ok(setDone(doc, index, !doc.blocks[index].done))
    assert.deepEqual(sortDone(doc, index), stretch ?? null, before)
    // The case is taken from the done flag and not from the stored text, so a tick that failed to
    // travel with its task would show.
    const now = doc.blocks.map(({ depth, done, form, runs: [{ t }] }) => form ? (depth ? '-' : '') + (done ? t.toUpperCase() : t.toLowerCase()) : '|').join(' ')
    if (after) assert.equal(now, after)
  }
  const { doc } = marked('a', 'todo> b', 'c')
  assert.deepEqual([setDone(doc, 99, true), setDone(doc, 1, true), sortDone(doc, 0), sortDone(doc, 99)], [false, true, null, null])
})

test('an alignment is written only where it says something else than what surrounds it', () => {
  // In a paragraph justify is what needs no writing here, in a cell it is the table's alignment,
  // or left without one. So justify vanishes from a paragraph but is written into a cell. Entries
  // at the end of aligns that say nothing are cut: right,right,right with the last two set to left
  // leaves just right. The unknown align middle changes nothing.
  const rows: [before: string[], align: string, after: string[]][] = [
    [['right> [a', 'b]'], 'justify', ['a', 'b']],
    [['[a', 'h1> b]'], 'left', ['left> a', 'h1 left> b']],
    [['right> [a'], 'middle', ['right> a']],
    [['[a', 'table> A|B]|C', 'd'], 'center', ['center> a', 'table aligns=center,center> A|B|C', 'd']],
    [['table aligns=right,right,right> A|[B|C]'], 'left', ['table aligns=right> A|B|C']],
    [['table center> A[|B'], 'center', ['table center> A|B']],
    [['table center> A|[B'], 'left', ['table center aligns=,left> A|B']],
    [['table> A|[B'], 'justify', ['table aligns=,justify> A|B']],
  ]
  for (const [before, align, after] of rows) {
    const { doc, from, to } = marked(...before)
    setAlign(doc, to, from, align, 'none')
    assert.deepEqual(lines(doc), after, `${before.join(' ¶ ')} ${align}`)
  }
})

test('list points wear the sign of their level and number', () => {
  // Numbers, letters and roman numerals take turns by level, so level 3 starts with 1. again, and
  // the bullets repeat after three levels too. A deeper point does not break the count above it,
  // but an ordinary paragraph or a task does.
  const rows: [points: string[], signs: string[]][] = [
    [['ol>', 'ol depth=1>', 'ol depth=1>', 'ol>', 'ol depth=1>'], ['1.', 'a)', 'b)', '2.', 'a)']],
    [['ol>', '', 'ol>', 'todo>', 'ol>'], ['1.', '', '1.', '', '1.']],
    [['ol depth=2>', 'ol depth=2>', 'ol depth=3>', 'ol depth=2>', 'ol depth=2>'], ['i.', 'ii.', '1.', 'iii.', 'iv.']],
    [['ul>', 'ul depth=1>', 'ul depth=2>', 'ul depth=3>', 'ul depth=4>'], [...BULLETS, BULLETS[0], BULLETS[1]]],
  ]
  for (const [points, signs] of rows) {
    const { blocks } = chapter(...points)
    assert.deepEqual(blocks.map((_, index) => listSign(blocks, index)), signs)
  }
  const { blocks } = chapter(...Array(27).fill('ol depth=1>'))
  // Letters start over after z: the 27th point shows a) although counting still answers 27. An
  // index past the end gives '' and 0.
  assert.deepEqual([listSign(blocks, 25), listSign(blocks, 26), counting(blocks, 26), listSign(blocks, 27), counting(blocks, 27)], ['z)', 'a)', 27, '', 0])
  // 1994 is M, CM, XC and IV in turn. Numbers below 1 have no sign.
  assert.deepEqual([1994, 4000, 0, -1].map(roman), ['MCMXCIV', 'MMMM', '', ''])
})

test('nested lists open and close around their points', () => {
  // Each step reads as lists shut, then lists opened, before that paragraph. All lists opened
  // minus all shut must equal the tail, the number still open at the end. In the second row a ul
  // point at level 1 cannot sit in the open ol, so one list is shut and two are opened, leaving 3
  // - 1 = 2.
  const rows: [points: string[], steps: string, tail: number][] = [
    [['ul>', 'ul depth=1>', 'ul>', 'a'], '0+ul 0+ul 1+ 1+', 0],
    [['ol>', 'ul depth=1>'], '0+ol 1+ul,ul', 2],
    [['a', 'todo depth=2>', 'todo depth=2>', 'h1>', 'todo>'], '0+ 0+todo,todo,todo 0+ 3+ 0+todo', 1],
  ]
  for (const [points, steps, tail] of rows) {
    const shape = listShape(chapter(...points).blocks)
    assert.deepEqual([shape.steps.map(({ shut, open }) => `${shut}+${open}`).join(' '), shape.tail], [steps, tail])
  }
  assert.deepEqual(listShape(chapter('ul>', 'h1>').blocks).steps.map(step => step.form), ['ul', null])
})
