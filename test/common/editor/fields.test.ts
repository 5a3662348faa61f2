/*
 * Pins down which field values count as sound, working up from single values to whole paragraphs.
 * Single readings answer null or false for what they refuse, cleanRun drops unsound marks but
 * keeps the text, and normalise settles which fields may stand together in one block. Most checks
 * are tables of input and answer that go through one small helper.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { ANCHOR, ELEMENT_KIND, IMAGE_NAME, elementKeyOf, inherits, leadOf, outRuns, ratioOf, ruleMarkOk, sourceOf, widthOf, type Block, type Run } from '../../../src/common/editor'
import { cleanRun, normalise } from '../../../src/common/editor/invariant'
import { lines, marked } from './notation'

/** Each row: what goes in, what comes out. */
function answers(fn: (value: any) => unknown, rows: [given: unknown, answer: unknown][]) {
  // The row's input is the failure message; NaN and Infinity both show up there as null, as JSON
  // has no form for them.
  for (const [given, answer] of rows) assert.deepEqual(fn(given), answer, JSON.stringify(given))
}

test('each field has one reading', () => {
  // Numbers are rounded to two places before the limits of 1 and 3 apply: 0.995 passes as 1 and
  // 3.004 as 3. Numeric strings are not converted.
  answers(leadOf, [['1.5', null], [true, null], [1.7000000000000002, 1.7], [0.995, 1], [3.004, 3], [3.005, null], [1, 1], [NaN, null], [Infinity, null]])
  // Widths are percentages from 8 to 100 and are answered as fractions. The comparison is exact,
  // so 33.3 / 100 is written as a division to meet the same floating-point result.
  answers(width => widthOf({ width }), [['60', null], [4000, null], [7.9, null], [8, 0.08], [100, 1], [33.3, 33.3 / 100], [undefined, null]])
  answers(ratio => ratioOf({ ratio, runs: [] }), [['2:3', 2 / 3], ['16:9', 16 / 9], ['02:3', null], ['0:3', null], ['12345:1', null], ['2:3 ', null], ['2/3', null]])
  // The limit is 300 characters by code point, so 300 emoji survive although they fill 600 units.
  // Trimming also happens after the cut: 299 letters and a space lose the space.
  answers(sourceOf, [
    [' \u0007\t ', null], ['two\nlines', 'two lines'], [12, null], ['a'.repeat(301), 'a'.repeat(300)],
    ['😀'.repeat(301), '😀'.repeat(300)], ['a'.repeat(299) + ' b', 'a'.repeat(299)],
  ])
  answers(([name, value]) => ruleMarkOk(name, value), [
    [['ruleWeight', 12.5], true], [['ruleWeight', '55'], false], [['ruleWeight', 301], false], [['ruleForm', 'blank'], false], [['ruleAlign', 'justify'], false], [['ruleWidth', 'fifth'], true],
  ])
  answers(outRuns, [[[{ t: 'a', x: true }], [{ t: '' }]], [null, [{ t: '' }]], [[{ t: 'a', x: true }, { t: 'b' }], [{ t: 'b' }]]])
  // These are the marks that typed text may take over from its neighbour. A link, an anchor or an
  // element must not spread that way.
  answers(inherits, [['b', true], ['l', true], ['n', true], ['j', false], ['o', false], ['x', false], ['t', false], ['formula', false]])
})

test('an element kind and a picture name have one exact shape', () => {
  // A plain kind needs at least two characters, which keeps it apart from the one-letter marks on
  // the same run. After a maker and addon prefix one letter is enough.
  answers(kind => ELEMENT_KIND.test(kind), [
    ['formula', true], ['x1', true], ['f', false], ['Formula', false], ['formula\n', false], ['1st', false], ['a'.repeat(140), true], ['a'.repeat(141), false],
    ['maker.addon/k', true], ['m.addon/kind', false], ['maker.ad.don/kind', false], ['maker/kind', false], ['maker.addon/', false],
  ])
  answers(name => IMAGE_NAME.test(name), [['0123456789abcdef.png', true], ['../0123456789abcdef.png', false], ['0123456789ABCDEF.png', false], ['0123456789abcdef.gif', false]])
  // An empty or non-string id does not make a run an element, and of two kinds on one run a single
  // one is answered.
  answers(elementKeyOf, [[{ t: ANCHOR, table: 'a', image: 'b' }, 'image'], [{ t: ANCHOR, formula: '', other: 3, b: 'x' }, null], [null, null]])
})

test('a run from outside keeps its text and the marks that are sound', () => {
  // Colours need six digits and come out in capitals, while a language must already be written in
  // the right case. An element mark holds on a run of exactly one anchor character; with two, the
  // mark goes and the text stays.
  answers(cleanRun, [
    [null, null], ['text', null], [{}, null], [{ t: 3 }, null], [{ t: '' }, { t: '' }],
    [{ t: 'a', b: 'true', i: true, x: 1, k: 1, strange: 'x' }, { t: 'a', i: true }],
    [{ t: 'a', s: '10', c: '#abc', m: '#a8342a', n: '', l: 'de-de', j: 'c1' }, { t: 'a', m: '#A8342A', j: 'c1' }],
    [{ t: 'a', s: 10.5, l: 'de-DE', f: 'lora' }, { t: 'a', s: 10.5, l: 'de-DE', f: 'lora' }],
    [{ t: 'a', s: -1, l: 'deu' }, { t: 'a' }], [{ t: 'a', s: Infinity }, { t: 'a' }],
    [{ t: ANCHOR, table: 'a', image: 'b' }, { t: ANCHOR, image: 'b' }], [{ t: ANCHOR + ANCHOR, image: 'b' }, { t: ANCHOR + ANCHOR }],
  ])
  // Key order is compared as a string because deepEqual ignores it.
  assert.equal(Object.keys(cleanRun({ formula: 'e', x: true, o: 'f', s: 9, c: '#000000', b: true, t: ANCHOR })!).join(' '), 't b s c o x formula')
})

test('a paragraph keeps only what belongs together', () => {
  const picture = 'image=0123456789abcdef.png'
  // Words beat a rule or a picture, and a picture beats a rule. Values equal to the default, such
  // as two columns or full width, are left out. Widths become shares of their sum, and nearly even
  // ones are dropped: 1, 1, 1.002 ends within 0.001 of a third, whereas 1, 1, 1.01 gives 0.3355
  // and is kept.
  const rows = [
    ['rule ruleForm=stars ruleWeight=20> a', 'a'],
    ['h2 rule ruleForm=stars>', 'rule ruleForm=stars>'],
    [`h2 rule ruleForm=stars ratio=2:3 width=99.5 source=Me ${picture}>`, `ratio=2:3 width=99.5 source=Me ${picture}>`],
    [`ratio=2:3 width=50 source=Me ${picture}> a`, 'a'],
    [`${picture} width=100>`, `${picture}>`],
    ['h1 source=Me depth=2 done> a', 'h1> a'],
    ['ul depth=0 done> a', 'ul> a'],
    ['table cols=2 source=Me> a|b', 'table source=Me> a|b'],
    ['quote cols=3 widths=1,2,3 aligns=left> a', 'quote> a'],
    ['table cols=3 widths=1,1,1> a', 'table cols=3> a'],
    ['table cols=3 widths=2,1,1> a', 'table cols=3 widths=0.5,0.25,0.25> a'],
    ['table cols=3 widths=1,1,1.01> a', 'table cols=3 widths=0.3322,0.3322,0.3355> a'],
    ['table cols=3 widths=1,1,1.002> a', 'table cols=3> a'],
    ['table cols=3 widths=1,2> a', 'table cols=3> a'],
    ['table widths=0,2> a', 'table> a'],
    ['table aligns=center,middle,,right,left> a|b|c|d', 'table aligns=center,,,right> a|b|c|d'],
    ['table aligns=,,> a|b|c|d', 'table> a|b|c|d'],
  ]
  for (const [before, after] of rows) {
    const { doc } = marked(before)
    normalise(doc.blocks[0])
    assert.deepEqual(lines(doc), [after], before)
  }
  const joined = (...runs: Run[]) => normalise({ runs } as Block).runs
  assert.deepEqual(joined({ t: 'a', b: true }, { t: '' }, { t: 'b', b: true }), [{ t: 'ab', b: true }])
  assert.deepEqual(joined({ t: '', b: true }), [{ t: '' }])
  // Two anchors of one entry side by side stay two, or neither would be an anchor.
  const twins = [{ t: ANCHOR, formula: 'e' }, { t: ANCHOR, formula: 'e' }]
  // The runs are cloned because normalise may write to what it gets, and twins must stay as the
  // expected value.
  assert.deepEqual(joined(...structuredClone(twins)), twins)
})
