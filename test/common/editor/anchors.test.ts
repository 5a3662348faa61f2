/*
 * Exercises footnotes, citations and elements, which consist of an anchor in the text and an entry
 * in a list of the document. Chapters are built from a short notation, changed or searched through
 * the editor functions, and compared as notation or as entries. The two halves are tied by id
 * alone, so several cases have an anchor without an entry, or an entry without an anchor.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { citeAdd, citeSet, citedIn, elementAdd, elementAt, elementOf, elementsAt, footAdd, footOf, footOrderOf, insert, type Doc } from '../../../src/common/editor'
import { chapter, lines, marked } from './notation'

test('an entry and its anchor come into being together', () => {
  const { doc, from } = marked('*a[b*')
  // With the list gone altogether, the first footnote has to create it.
  Reflect.deleteProperty(doc, 'footnotes')
  const { id, place } = footAdd(doc, from)
  assert.match(id, /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/)
  assert.deepEqual([place, footOf(doc, id)], [[0, 2], { id, runs: [{ t: '' }] }])
  const cited = citeAdd(doc, insert(doc, place, 'x'), 'source')
  assert.deepEqual(footOf(doc, cited.id), { id: cited.id, cite: { source: 'source' } })
  // An anchor takes up one character: set at offset 1, it answers place [0, 2], where the x goes
  // in before the citation follows it.
  assert.deepEqual(lines(doc), [`*a*{o=${id}}x{o=${cited.id}}*b*`])

  const element = elementAdd(doc, [0, 0], 'formula', { tex: 'x' }, 'an\nx', 'e1')!
  assert.deepEqual([element, elementOf(doc, 'e1')], [{ id: 'e1', place: [0, 1] }, { id: 'e1', kind: 'formula', data: { tex: 'x' }, alt: 'an x' }])
  const before = structuredClone(doc)
  // An id already in use and the kind F are both refused with null, and a refusal must leave no
  // half-made entry or anchor behind.
  assert.deepEqual([elementAdd(doc, [0, 0], 'formula', 1, '', 'e1'), elementAdd(doc, [0, 0], 'F'), doc], [null, null, before])
})

test('a citation changes only where it says something new', () => {
  const long = 'x'.repeat(121)
  // A null source keeps the old one, but a page left out is taken away, and so is one of 41
  // characters. A source of 121 characters refuses the whole change, page included.
  const rows: [args: [source?: string | null, page?: string, paraphrase?: boolean], changed: boolean, cite: object][] = [
    [[null, '7'], false, { source: 's', page: '7', paraphrase: true }],
    [['s', '7', false], true, { source: 's', page: '7' }],
    [['other', '8'], true, { source: 'other', page: '8', paraphrase: true }],
    [[null], true, { source: 's', paraphrase: true }],
    [[null, 'x'.repeat(41)], true, { source: 's', paraphrase: true }],
    [[long, '7'], false, { source: 's', page: '7', paraphrase: true }],
  ]
  for (const [args, changed, cite] of rows) {
    const doc = chapter('{o=f1}')
    doc.footnotes = [{ id: 'f1', cite: { source: 's', page: '7', paraphrase: true } }]
    assert.deepEqual([citeSet(doc, 'f1', ...args), doc.footnotes[0].cite], [changed, cite])
  }
  // The anchor f1 stands in the text, but there is no entry to change.
  assert.equal(citeSet(chapter('{o=f1}'), 'f1', 's'), false)
})

test('anchors are found by their place and by their kind', () => {
  const doc = chapter('a{formula=e1}@{o=f1}{formula=e1}', '{image=e2}{formula=e3}')
  const found = [-1, 0, 1, 2, 3, 4, 5].map(offset => elementAt(doc, 0, offset))
  const formula = { id: 'e1', kind: 'formula' }
  assert.deepEqual(found, [null, null, formula, null, { id: 'f1', kind: 'footnote' }, formula, null])
  assert.equal(elementAt(doc, 9, 0), null)
  assert.deepEqual(elementsAt(doc, 'formula'), [{ id: 'e1', at: [0, 1] }, { id: 'e1', at: [0, 4] }, { id: 'e3', at: [1, 1] }])
})

test('sources count by their anchors, and notes are numbered with or without citations', () => {
  const doc: Doc = chapter('{o=a}{o=b}', '{o=c}{o=b}')
  doc.footnotes = ['a', 'b', 'c', 'cut'].map(id => id === 'b' || id === 'cut' ? { id, cite: { source: 's' } } : { id, runs: [{ t: '' }] })
  // The source counts once: b is anchored twice but is one citation, and cut has no anchor.
  assert.deepEqual([...citedIn(doc)], [['s', 1]])
  assert.deepEqual([...footOrderOf(doc, true)], [['a', 1], ['b', 2], ['c', 3]])
  // With citations left out, b takes no number and c moves up from 3 to 2.
  assert.deepEqual([...footOrderOf(doc, false)], [['a', 1], ['c', 2]])
  // Laid later, but further up in the text.
  doc.footnotes.push({ id: 'a', cite: { source: 'first' } })
  // The entry of a is now last in the list and cites another source, yet that source comes first
  // because its anchor does.
  doc.footnotes.shift()
  assert.deepEqual([...citedIn(doc)], [['first', 1], ['s', 1]])
})
