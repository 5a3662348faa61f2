/*
 * Runs the edits that change a chapter's text and compares the result, cursor included, with
 * chapters written in the same notation. The edits work on the document in place and hand back a
 * place or a range, which is why a row's outcome can be printed from the same doc afterwards.
 * Cutting differs: it yields two documents and a merge flag, and joining takes these three back
 * and must restore the chapter.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { cutAt, insert, joinDocs, remove, setMark, splitBlock } from '../../../src/common/editor'
import { chapter, lines, marked } from './notation'

type Row = [before: string[], after: string[]]

test('removing text keeps the right shape and every cell', () => {
  const rows: Row[] = [
    [['a[bc]d'], ['a[d']],
    [['*a[b*', 'cd', '_e]f_'], ['*a[*_f_']],
    // A paragraph that gives up its last character gives up its shape.
    [['[', 'h1> ]Title'], ['h1> [Title']],
    [['h1> Title[', ']'], ['h1> Title[']],
    [['h1> Ti[tle', 'quote> Wo]rds'], ['h1> Ti[rds']],
    // Rules and pictures give way to text and stay over nothing.
    [['rule ruleForm=stars> [', 'h2> ]Text'], ['h2> [Text']],
    [['rule> [', ']'], ['rule> [']],
    [['[', 'rule> ]'], ['[']],
    // In a table the words go and the cells stay.
    [['table> A1[A2|B|C1]C2'], ['table> A1[||C2']],
    [['table> [A|B|C]'], ['table> [']],
    [['table aligns=left,right> [A|B]|C'], ['table aligns=left,right> [||C']],
    // A table that runs into prose becomes prose, its cells' words apart.
    [['prose[', 'table> ]A|B|C'], ['prose[A B C']],
    [['table> A|B|C[', ' pro]se'], ['table> A|B|C[se']],
    // From the head of prose into a table: what follows keeps its column.
    [['[prose', 'table aligns=,right> A|B1]B2|C|D'], ['table aligns=,right> [|B2|C|D']],
    [['[prose', 'table> A]|B'], ['table> [|B']],
  ]
  for (const [before, after] of rows) {
    const { doc, from, to } = marked(...before)
    // The inner call runs first and changes doc, so lines prints the edited paragraphs with the
    // returned cursor. The range is passed backwards to show that its order does not matter.
    assert.deepEqual(lines(doc, remove(doc, to, from)), after, before.join(' ¶ '))
  }
  const { doc, from, to } = marked('table> A1[A2|B|C1]C2')
  // With true as the last argument the cells inside the range go too, where the rows above leave
  // their separators standing.
  assert.deepEqual(lines(doc, remove(doc, from, to, true)), ['table> A1[C2'])
})

test('typed text is written like the text to its left and never continues an anchor, a link or an omission', () => {
  // With null for marks, new text copies the run to its left, or the one to its right at the head
  // of a paragraph. That is why y comes out bold in the row with three breaks: by then it stands
  // right before the bold b. An object, even an empty one, replaces this copying, and its unsound
  // entries drop out: the size is a string and strange is no mark.
  const rows: [before: string, text: string, marks: object | null, after: string[]][] = [
    ['*a[*b', 'x', null, ['*ax[*b']],
    ['*a[*b', 'x', {}, ['*a*x[b']],
    ['[_ab_', 'x', null, ['_x[ab_']],
    ['{j=c2:Title[}', 'x', null, ['{j=c2:Title}x[']],
    ['{b o=f1}[', 'x', null, ['{b o=f1}*x[*']],
    ['a{formula=e1}[b', 'x', null, ['a{formula=e1}x[b']],
    ['a[', 'xy', { c: '#a8342a', s: '12', l: 'de', strange: 1 }, ['a{c=#A8342A l=de:xy[}']],
    ['h1> ab[cd', 'x\ny', null, ['h1> abx', 'h1> y[cd']],
    ['h1> ab[', 'x\ny', null, ['h1> abx', 'y[']],
    ['a[*b*', 'x\n\ny\n', null, ['ax', '', '*y*', '*[b*']],
    ['rule ruleWeight=20> [', 'x', null, ['x[']],
    ['ab[', '', null, ['ab[']],
  ]
  for (const [before, text, marks, after] of rows) {
    const { doc, from } = marked(before)
    assert.deepEqual(lines(doc, insert(doc, from, text, marks)), after, `${before} + ${JSON.stringify(text)}`)
  }
})

test('a break opens the paragraph an author expects', () => {
  // A new paragraph takes over alignment, quote and depth, but not done, and nothing of a rule or
  // picture. A heading broken at its end is followed by plain text. At the head of a paragraph the
  // words move down and an empty one of the same form stays above.
  const rows: [before: string, after: string[]][] = [
    ['center> a[b', ['center> a', 'center> [b']],
    ['h2> Title[', ['h2> Title', '[']],
    ['quote> [Words', ['quote>', 'quote> [Words']],
    ['todo depth=1 done=true> a[', ['todo depth=1 done=true> a', 'todo depth=1> [']],
    ['todo done> [a', ['todo done>', 'todo> [a']],
    ['rule ruleForm=stars> [', ['rule ruleForm=stars>', '[']],
    ['image=0123456789abcdef.png ratio=2:3 width=50 source=Me> [', ['image=0123456789abcdef.png ratio=2:3 width=50 source=Me>', '[']],
  ]
  for (const [before, after] of rows) {
    const { doc, from } = marked(before)
    assert.deepEqual(lines(doc, splitBlock(doc, from)), after, before)
  }
})

test('a mark is set by a value a file could carry and cleared by any other', () => {
  // A size given as the string '12' is no sound value, so it clears the 9 instead of setting 12.
  // The names t and formula are refused and leave the text alone.
  const rows: [before: string[], name: string, value: unknown, after: string[]][] = [
    [['a[b*c*d]e'], 'b', true, ['a*bcd*e']],
    [['*a[b*', '*c]d*'], 'b', false, ['*a*b', 'c*d*']],
    [['{s=9:a[b]}'], 's', '12', ['{s=9:a}b']],
    [['a[b{formula=e1}c]'], 'i', true, ['a_b_{formula=e1 i}_c_']],
    [['a[b]'], 't', 'x', ['ab']],
    [['a[b]'], 'formula', 'x', ['ab']],
  ]
  for (const [before, name, value, after] of rows) {
    const { doc, from, to } = marked(...before)
    assert.deepEqual(setMark(doc, to, from, name, value), [from, to])
    assert.deepEqual(lines(doc), after, `${before} ${name}=${value}`)
  }
})

test('a chapter is cut where the author stands and joined again', () => {
  const picture = 'image=0123456789abcdef.png>'
  // The merge flag is true where the cut went through a paragraph, so that joining knows to close
  // it again. A cut inside a table moves the whole table. If one side would be left without
  // paragraphs it gets an empty one, which joining drops again.
  const rows: [whole: string[], kept: string[], moved: string[], merge: boolean][] = [
    [['a', 'h1> b[c', 'd'], ['a', 'h1> b'], ['h1> c', 'd'], true],
    [['a', 'b[', 'c'], ['a', 'b'], ['c'], false],
    [['[a', 'b'], [''], ['a', 'b'], false],
    [['a', 'b['], ['a', 'b'], [''], false],
    [['a', 'table> A|B[B|C', 'd'], ['a'], ['table> A|BB|C', 'd'], false],
    [['a', picture, '[b'], ['a', picture], ['b'], false],
  ]
  for (const [whole, kept, moved, merge] of rows) {
    const { doc, from } = marked(...whole)
    const halves = cutAt(doc, from)
    assert.deepEqual([lines(halves.kept), lines(halves.moved), halves.merge], [kept, moved, merge])
    const joined = joinDocs(halves.kept, halves.moved, merge)
    assert.deepEqual(joined.doc, doc)
    // Cutting the joined chapter at the returned place must give the same halves, so a split can
    // be undone and repeated without drift.
    assert.deepEqual(cutAt(joined.doc, joined.at), halves, whole.join(' ¶ '))
  }
})

test('notes and footnotes go where their text goes, and none is lost on the way back', () => {
  const { doc, from } = marked('{n=one:a}{o=f1}', '[{n=two:b}{o=f2}{o=f1}{formula=e1}')
  doc.notes.push({ id: 'loose', text: 'tied to nothing', page: 0, x: 0, y: 0 })
  doc.textures.push({ page: 0, image: '0123456789abcdef.png' })
  const { kept, moved } = cutAt(doc, from)
  const ids = (list: { id: string }[] = []) => list.map(entry => entry.id).join(' ')
  // A note tied to no text and the page texture stay with the kept half. The entry f1, anchored on
  // both sides of the cut, goes with the moved half.
  assert.deepEqual([ids(kept.notes), ids(kept.footnotes), kept.textures.length], ['one loose', '', 1])
  assert.deepEqual([ids(moved.notes), ids(moved.footnotes), moved.textures.length, ids(moved.elements)], ['two', 'f1 f2', 0, 'e1'])

  const bare = chapter('')
  bare.notes.push({ id: 'card', text: 'beside an empty chapter', page: 0, x: 0, y: 0 })
  const { doc: joined, at } = joinDocs(doc, bare, false)
  // The empty paragraph of the second chapter is not added, but its note is. The seam lies at the
  // end of the first chapter: one letter and three anchors make offset 4.
  assert.deepEqual([ids(joined.notes), at, joined.blocks], ['one two loose card', [1, 4], doc.blocks])
})

test('an element changed after the cut keeps its change when the halves are joined', () => {
  const { doc, from } = marked('{formula=e1}', '[{formula=e2}')
  const { kept, moved } = cutAt(doc, from)
  kept.elements![0].alt = 'first'
  // The entry is copied before its text changes, so the kept half cannot pick up the change
  // through a shared object.
  moved.elements = [{ ...moved.elements![1], alt: 'second' }]
  assert.deepEqual(joinDocs(kept, moved, false).doc.elements!.map(entry => entry.alt), ['first', 'second'])
})

test('a table, a picture or a rule at the seam survives the undoing of a split', () => {
  const picture = 'image=0123456789abcdef.png ratio=2:3>'
  // Merging is asked for in each row, yet a table, picture or rule on either side keeps the
  // paragraphs apart, and the returned place still cuts between them.
  for (const [kept, moved] of [[['a'], ['table> A|B|C|D', 'b']], [['a'], [picture, 'b']], [['a', picture], ['b']], [['a', 'rule>'], ['b']], [['table> A|B'], ['b']]]) {
    const { doc, at } = joinDocs(chapter(...kept), chapter(...moved), true)
    assert.deepEqual(lines(doc), [...kept, ...moved])
    assert.deepEqual(lines(cutAt(doc, at).moved), moved)
  }
})
