/*
 * Checks the register of element kinds and the handling of their data. A kind is added with a
 * specification, which supplies the form its data is read against and the words shown in its
 * place. The register is shared by the tests: the first one drops its kind again, while those
 * added in the last stay.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import {
  ELEMENT_DATA_MOST, elementFits, elementForm, elementKept, elementKindAdd, elementKindDrop, elementKindOf, elementKindOfBlock, elementPlain, elementRead, type ElementSpec,
} from '../../src/common/elements'

const drawn: ElementSpec = { stand: 'inline', draw() {}, text: () => 'words' }

test('a kind is laid once, and only where it says what it must', () => {
  const has = () => true
  // Each row breaks one rule, and the message has to name it. None of these attempts may leave
  // image registered, since the valid call after the loop would then fail.
  const faults: [kind: unknown, spec: unknown, says: RegExp][] = [
    ['Image', drawn, /^"Image" is not the name/],
    ['image', { ...drawn, stand: 'above' }, /image: stand is inline or apart/],
    ['image', undefined, /stand is inline or apart/],
    ['image', { ...drawn, open: 1 }, /open is true or false/],
    ['image', { stand: 'inline', block: { has, marks: [] } }, /set apart/],
    ['image', { stand: 'apart', block: { has } }, /has, marks/],
    ['image', { stand: 'apart', open: true, block: { has, marks: [] } }, /says its cells/],
    ['image', { stand: 'apart', block: { has, marks: [], cells: () => [] } }, /says its cells/],
    ['image', { stand: 'apart', block: { has, marks: [], drop: 1 } }, /block\.drop is a function/],
    ['image', { stand: 'apart', pour: true }, /pour is for a kind in the sentence/],
    ['image', { stand: 'inline', draw() {} }, /draw and text are functions/],
    ['image', { ...drawn, click: 1 }, /click is a function/],
    ['image', { ...drawn, data: { size: null } }, /the default of "size"/],
    ['image', { ...drawn, data: { tex: 'x'.repeat(ELEMENT_DATA_MOST) } }, /weigh more than 16384/],
  ]
  for (const [kind, spec, says] of faults) assert.throws(() => elementKindAdd(kind as string, spec as ElementSpec), { message: says })
  elementKindAdd('image', drawn)
  assert.throws(() => elementKindAdd('image', drawn), /registered already/)
  assert.deepEqual([elementKindDrop('image'), elementKindDrop('image'), elementKindOf('image')], [true, false, null])
})

test('data is read in its form, and written only where it fits', () => {
  // The defaults double as the form: the type of each one decides which values its field accepts.
  const form = elementForm({ tex: '', size: 1, flags: [], wide: false })
  // Reading repairs and fitting refuses. A size of '2' is read as 1 but does not fit, and an
  // unknown key is dropped on reading but refused on writing. Missing fields are filled in, and
  // the entries of a list are not checked.
  const cases: [data: unknown, read: unknown, fits: boolean][] = [
    [null, { tex: '', size: 1, flags: [], wide: false }, false],
    [{}, { tex: '', size: 1, flags: [], wide: false }, true],
    [{ tex: 'x', flags: [null, 1] }, { tex: 'x', size: 1, flags: [null, 1], wide: false }, true],
    [{ size: '2', wide: null }, { tex: '', size: 1, flags: [], wide: false }, false],
    [{ size: NaN }, { tex: '', size: 1, flags: [], wide: false }, false],
    [{ other: 1 }, { tex: '', size: 1, flags: [], wide: false }, false],
  ]
  for (const [data, read, fits] of cases) {
    assert.deepEqual(elementRead(form, data), read)
    assert.deepEqual(elementFits(form, data), fits ? read : null)
  }
  // The form with its empty tex plus this many letters comes to exactly the limit. One more is
  // refused although data holds only tex, so the weight is taken after the defaults are filled in.
  const full = (more: number) => ({ tex: 'x'.repeat(ELEMENT_DATA_MOST - JSON.stringify(form).length + more) })
  assert.ok(elementFits(form, full(0)))
  assert.equal(elementFits(form, full(1)), null)
})

test('an element has words whether its kind is here, throws or is gone', () => {
  elementKindAdd('one.maker/sum', { ...drawn, data: { tex: 'a' }, text: data => (data as { tex: string }).tex })
  elementKindAdd('one.maker/bad', { ...drawn, text() { throw new Error('no') } })
  const entry = { id: 'e', data: { tex: 5 }, alt: 'stored' }
  // The number 5 is no valid tex, so sum speaks with its default a. A kind that throws or is not
  // registered falls back to the stored alt.
  assert.deepEqual(['sum', 'bad', 'gone'].map(kind => elementPlain({ ...entry, kind: `one.maker/${kind}` })), ['a', 'stored', 'stored'])
  // A kind that declares no data has nothing to check against and keeps what it is given.
  assert.deepEqual([elementKept('one.maker/sum', {}), elementKept('one.maker/bad', { any: 1 }), elementKept('one.maker/gone', {})], [{ tex: 'a' }, { any: 1 }, null])
  elementKindAdd('table', { stand: 'apart', open: true, block: { has: block => block.form === 'table', marks: ['form'], cells: () => [] } })
  assert.deepEqual([{ runs: [] }, { form: 'table' as const, runs: [] }, null].map(block => elementKindOfBlock(block)?.kind), [undefined, 'table', undefined])
})
