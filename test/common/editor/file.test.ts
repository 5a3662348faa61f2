/*
 * Checks what happens between a stored object and a chapter in memory. Reading answers with either
 * a doc or an error: faults in the records that hold words refuse the whole file, while faults in
 * layout fields, dangling marks and page furniture are repaired or dropped. Writing goes the other
 * way and puts out known fields in a fixed key order. Small helpers wrap a fragment into a
 * complete file, so a test names just the part it is about.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { ANCHOR, FORMAT, empty, read, write, type Doc } from '../../../src/common/editor'
import { chapter, lines } from './notation'

/**
 * The fragment is spread last and can override the current format and the empty block list. The
 * assertion also narrows the answer to the branch with a doc, and prints the error if there is
 * one.
 */
const docOf = (stored: object): Doc => {
  const answer = read({ format: FORMAT, blocks: [], ...stored })
  assert.ok('doc' in answer, JSON.stringify(answer))
  return answer.doc
}
const blocks = (...entries: unknown[]) => docOf({ blocks: entries }).blocks
const runs = [{ t: 'a' }]

test('every format from 2 to 17 is read, and nothing else', () => {
  for (let format = 2; format <= 17; format++) assert.deepEqual(docOf({ format, blocks: [{ runs }] }).blocks, [{ runs }])
  for (const format of [1, 18, '17', null, undefined, [17], { toString: 1 }]) {
    const answer = read({ format, blocks: [] })
    // Besides wrong numbers, look-alikes are refused: '17' and [17] would pass a loose comparison.
    // The object whose toString is no function throws when it is turned into text, so the message
    // must be built without relying on that.
    assert.ok('error' in answer && answer.error.code === 'unreadable' && /^format .*, expected 17$/.test(answer.error.detail))
  }
})

test('a damaged record of words refuses the file and names the first fault', () => {
  const note = { id: 'n', text: '' }
  const foot = { id: 'f', runs }
  const element = { id: 'e', kind: 'formula' }
  const loop: unknown[] = []
  // The array contains itself, so it cannot be written as JSON; read has to answer with an error
  // for it rather than throw.
  loop.push(loop)
  // Records are checked before blocks: the row with a note lacking text and a null block reports
  // the note. Repeated ids count as damage, since a mark could no longer tell which entry it
  // means. An empty note text is sound, so in the row with two equal notes the id alone is at
  // fault.
  const rows: [stored: unknown, detail: string][] = [
    [null, 'not an object'], ['{}', 'not an object'],
    [{ blocks: {} }, 'no blocks'],
    [{ notes: null }, 'no notes'], [{ notes: [note, note] }, 'bad note'], [{ notes: [{ id: 'n' }], blocks: [null] }, 'bad note'],
    [{ footnotes: {} }, 'no footnotes'], [{ footnotes: [foot, foot] }, 'bad footnote'], [{ footnotes: [{ id: 'f', runs: [{}] }] }, 'bad footnote'],
    [{ footnotes: [{ id: 'f', cite: { source: 's'.repeat(121) } }] }, 'bad footnote'],
    [{ elements: 1 }, 'no elements'], [{ elements: [{ id: '', kind: 'formula' }] }, 'bad element'], [{ elements: [element, element] }, 'bad element'],
    [{ elements: [{ id: 'e', kind: 'F' }] }, 'bad element'], [{ elements: [{ ...element, data: loop }] }, 'bad element'],
    [{ blocks: [{}] }, 'bad block'], [{ blocks: [{ runs: [{ t: 1 }] }] }, 'bad run'],
  ]
  for (const [stored, detail] of rows) {
    // Objects are filled up to an otherwise sound file, which leaves the listed fault as the one
    // to be found. null and the string go in untouched.
    const whole = stored && typeof stored === 'object' ? { format: 17, blocks: [], ...stored } : stored
    assert.deepEqual(read(whole), { error: { code: 'unreadable', detail } })
  }
})

test('what only sets the text is mended or left off', () => {
  const given = (fields: object, text = 'a') => blocks({ ...fields, runs: [{ t: text }] })[0]
  // Each row gives the stored fields, what is left of them, and the text if it is not 'a'; rules
  // and pictures need an empty one to survive. Depth and cols accept numeric strings and are
  // capped at 4 and 12, but line height must be a number. Widths are converted first: 1, '1', true
  // and 4 add up to 7, giving 0.1429 three times and 0.5714.
  const rows: [fields: object, kept: object, text?: string][] = [
    [{ align: 'middle', lineHeight: '1.5', form: 'h4', strange: 1 }, {}],
    [{ align: 'justify', lineHeight: 1.234, form: 'quote' }, { align: 'justify', lineHeight: 1.23, form: 'quote' }],
    [{ form: 'ul', depth: '2' }, { form: 'ul', depth: 2 }], [{ form: 'ol', depth: 9.9 }, { form: 'ol', depth: 4 }], [{ form: 'todo', depth: -1, done: 1 }, { form: 'todo' }],
    [{ form: 'table', cols: 40 }, { form: 'table', cols: 12 }], [{ form: 'table', cols: '0x3' }, { form: 'table', cols: 3 }],
    [{ form: 'table', cols: 12, widths: Array(13).fill(1) }, { form: 'table', cols: 12 }],
    [{ form: 'table', cols: 4, widths: [1, '1', true, 4] }, { form: 'table', cols: 4, widths: [0.1429, 0.1429, 0.1429, 0.5714] }],
    [{ rule: true, ruleForm: 'stars', ruleWeight: 5 }, { rule: true, ruleForm: 'stars' }, ''], [{ rule: 1, ruleForm: 'stars' }, {}, ''],
    [{ image: '../a.png', width: 50 }, {}, ''],
    [{ image: '0123456789abcdef.png', width: 101, ratio: '1:0', source: ' by\nme ' }, { image: '0123456789abcdef.png', source: 'by me' }, ''],
  ]
  for (const [fields, kept, text = 'a'] of rows) assert.deepEqual(given(fields, text), { ...kept, runs: [{ t: text }] })
})

test('a mark that points at nothing goes, its words stay', () => {
  const doc = docOf({
    notes: [{ id: 'n', text: '' }],
    elements: [{ id: 'e', kind: 'formula' }, { id: 'lost', kind: 'formula' }],
    blocks: [
      { runs: [{ t: 'a', n: 'n' }, { t: 'b', n: 'gone' }, { t: `c${ANCHOR}d` }] },
      { runs: [{ t: ANCHOR, o: 'gone' }] },
      { runs: [{ t: ANCHOR, formula: 'e' }, { t: ANCHOR, image: 'lost' }, { t: 'x', j: 'any chapter' }] },
    ],
    textures: 'none',
    formulas: [1],
  })
  // A stray anchor character is taken out of the text, and b and cd then join since neither
  // carries a mark. The paragraph whose one anchor fell away stays, empty. Links are not looked
  // up, so any target passes.
  assert.deepEqual(lines(doc), ['{n=n:a}bcd', '', '{formula=e}{j=any chapter:x}'])
  // The entry lost goes too: its one anchor named it as an image while the entry is a formula, and
  // the two have to agree.
  assert.deepEqual(doc.elements, [{ id: 'e', kind: 'formula' }])
})

test('words that a file ties to a footnote stay words, and its anchor stands once', () => {
  const anchor = { t: ANCHOR, o: 'f' }
  // Words beside an anchor are split off into unmarked runs, so the footnote mark ends up on the
  // anchor character alone; a doubled anchor shrinks to one.
  for (const [t, kept] of [
    ['words', [{ t: 'words' }]], [`a ${ANCHOR}b`, [{ t: 'a ' }, anchor, { t: 'b' }]], [`${ANCHOR}${ANCHOR}`, [anchor]], [ANCHOR, [anchor]],
  ] as const) assert.deepEqual(docOf({ blocks: [{ runs: [{ t, o: 'f' }] }], footnotes: [{ id: 'f', runs }] }).blocks[0].runs, kept)
})

test('notes, textures and footnotes are mended where they can be', () => {
  const image = '0123456789abcdef.png'
  const doc = docOf({
    notes: [
      { id: 'a', text: '', page: '3', x: 1.7, y: 'low', w: 100, title: ' T ', colour: '#a8342a', shut: true, fold: 'true' },
      { id: 'b', text: 'b', page: -1, x: -0, w: null, title: ' ', colour: 'a8342a' },
      { id: 'c', text: 'c', page: 2.5, w: 300.4 },
    ],
    textures: [{ page: -5, image }, { page: 2, image }, { page: 2, image: image.replace('0', '1') }, null, { page: 3, image: 'x.png' }],
    footnotes: [
      { id: 'a', cite: { source: 's', page: '7 f.', paraphrase: true }, runs },
      { id: 'b', cite: { source: 's', page: 'a\tb', paraphrase: 1 } },
      { id: 'c', cite: {}, runs: [{ t: 'a', o: 'a' }, { t: 'b' }] },
      { id: 'd', runs: [] },
    ],
  })
  // Strict comparison tells -0 from 0, so the second note also shows that the sign is removed.
  // Widths are rounded and raised to at least 160, and a null width becomes 160 as well.
  assert.deepEqual(doc.notes, [
    { id: 'a', text: '', page: 3, x: 1.7, y: 0, w: 160, title: 'T', colour: '#A8342A', shut: true },
    { id: 'b', text: 'b', page: 0, x: 0, y: 0, w: 160 },
    { id: 'c', text: 'c', page: 3, x: 0, y: 0, w: 300 },
  ])
  // A negative page becomes 0, and of two textures for page 2 the first one stands.
  assert.deepEqual(doc.textures, [{ page: 0, image }, { page: 2, image }])
  // A citation with a source wins over runs stored beside it. An empty one gives way to the runs,
  // which lose their own footnote mark and join up.
  assert.deepEqual(doc.footnotes, [
    { id: 'a', cite: { source: 's', page: '7 f.', paraphrase: true } }, { id: 'b', cite: { source: 's' } }, { id: 'c', runs: [{ t: 'ab' }] }, { id: 'd', runs: [{ t: '' }] },
  ])
})

test('a file holds what the chapter says and nothing more, in a steady order', () => {
  assert.deepEqual(write(empty()), { format: 17, notes: [], blocks: [{ runs: [{ t: '' }] }] })
  const doc = chapter('ul depth=1 left> {formula=e1}{i b:both}{o=f1}')
  doc.elements!.push({ id: 'cut out', kind: 'formula' })
  Object.assign(doc.blocks[0], { height: 12 })
  doc.textures.push({ page: 0, image: '0123456789abcdef.png' })
  // Comparing JSON texts checks the key order as well, so unchanged chapters give unchanged files.
  // The element without an anchor and the unknown height must be missing, and b comes before i
  // although the chapter names them the other way round.
  assert.equal(JSON.stringify(write(doc)), JSON.stringify({
    format: 17, notes: [], textures: doc.textures, elements: [{ id: 'e1', kind: 'formula', alt: 'e1' }], footnotes: doc.footnotes,
    blocks: [{ align: 'left', form: 'ul', depth: 1, runs: [{ t: ANCHOR, formula: 'e1' }, { t: 'both', b: true, i: true }, { t: ANCHOR, o: 'f1' }] }],
  }))
})
