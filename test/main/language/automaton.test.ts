/*
 * Writes small dictionaries as bytes in memory and reads them back through tagger and synth, so
 * that writer and reader must agree on the format. The first tests look words up by form, the
 * later ones go from lemma to form, and the last feeds in damaged bytes. One set of rows serves
 * most of them.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { synth, tagger } from '../../../src/main/language/automaton'
import { automaton, dictionary, synthesiser } from './automata'

/**
 * Form, lemma and tag. The rows include two words that differ in their capital alone, a form with
 * two tags, and a form that begins another, ab and abc.
 */
const ROWS = ['Haus Haus SUB', 'haus hausen VER', 'Häuser Haus SUB:PLU', 'gehe gehen VER:1', 'gehe gehen VER:KJ1', 'ging gehen VER:PRT', 'iphone iphone X', 'ab ab PRP', 'abc abc X']
const tags = (readings: { tag: string | null }[]) => readings.map(({ tag }) => tag).join(' ')

test('a word is known in every reading, and only by its whole form', () => {
  const dict = tagger(dictionary(ROWS))
  assert.deepEqual(dict.lookup('Häuser'), [{ lemma: 'Haus', tag: 'SUB:PLU' }])
  assert.deepEqual(dict.lookup('ging'), [{ lemma: 'gehen', tag: 'VER:PRT' }])
  assert.equal(tags(dict.lookup('gehe')), 'VER:1 VER:KJ1')
  // Beginnings of a form, a form with its separator and a form with a letter too many must all
  // find nothing.
  for (const word of ['', 'geh', 'gehen', 'gehe_', 'abcd', 'ä']) assert.deepEqual(dict.lookup(word), [], word)
  // The tails are raw: after the separator comes a letter for how many bytes to cut from the form,
  // A for none, then what is added, then the tag.
  assert.deepEqual(dict.under('ab').map(tail => Buffer.from(tail).toString()), ['_A_PRP', 'c_A_X'])
})

test('a capital is owed to the beginning of the sentence, in German there alone', () => {
  // Word, whether it opens the sentence, then the tags expected in German and elsewhere. Inside a
  // German sentence "Haus" does not fall back to "haus", so VER is missing there; "iPhone" finds
  // nothing in either, as its capital is not the first letter.
  for (const [word, opens, german, other] of [
    ['Haus', false, 'SUB', 'SUB VER'], ['Haus', true, 'SUB VER', 'SUB VER'], ['haus', true, 'VER', 'VER'],
    ['HAUS', false, '', 'VER'], ['HAUS', true, 'VER', 'VER'], ['iPhone', true, '', ''], ['Iphone', true, 'X', 'X'],
  ] as const) {
    assert.equal(tags(tagger(dictionary(ROWS), undefined, false, 'de-DE').readings(word, opens)), german, `${word} ${opens}`)
    assert.equal(tags(tagger(dictionary(ROWS), undefined, false, 'en-US').readings(word, opens)), other, `${word} ${opens}`)
  }
})

test('separator and frequency byte are the package\'s own', () => {
  const plus = dictionary(['is be VBZ', 'a a -'], '+', 'Z')
  assert.deepEqual(tagger(plus, 0x2b, true).lookup('is'), [{ lemma: 'be', tag: 'VBZ' }])
  // Unless told of the frequency byte, the tagger leaves it on the tag: VBZ becomes VBZZ.
  assert.equal(tagger(plus, 0x2b).lookup('is')[0].tag, 'VBZZ')
  assert.deepEqual(tagger(plus).lookup('is'), [])
  // Lemmas at the edges: @, one below A, drops the whole form, and C cuts two bytes, which is all
  // of "ä" in UTF-8. A tag of one letter is used up by the frequency byte and comes out empty.
  const bare = tagger(automaton(['x_Ay', 'z_@all', 'q_', 'ä_Ca_T', 'w_A_F']), undefined, true)
  const readings = (word: string) => bare.lookup(word).map(({ lemma, tag }) => `${lemma} ${tag}`)
  assert.deepEqual(['x', 'z', 'ä', 'w'].map(readings), [['xy '], ['all '], ['a '], ['w ']])
})

test('numbered nodes are walked like plain ones', () => {
  // None of the bytes in these keys is in the mapping xyz, so each arc spells out its own label,
  // and each node starts with two bytes of numbering to be skipped.
  const dict = tagger(automaton(['ab_A_X', 'ac_A_Y', 'a_A_Z'], { numbers: true, mapped: 'xyz' }))
  assert.deepEqual(['ab', 'ac', 'a'].map(word => tags(dict.lookup(word))), ['X', 'Y', 'Z'])
})

test('a lemma gives its forms by tag or by an expression that takes the whole tag', () => {
  const forms = synth(synthesiser(ROWS))
  assert.deepEqual(forms.forms('Haus', 'SUB:PLU'), ['Häuser'])
  assert.deepEqual(forms.forms('Haus', 'VER'), [])
  assert.deepEqual(forms.all('gehen'), [{ tag: 'VER:1', form: 'gehe' }, { tag: 'VER:KJ1', form: 'gehe' }, { tag: 'VER:PRT', form: 'ging' }])
  assert.deepEqual(forms.like('gehen', 'VER:[1P].*'), ['gehe', 'ging'])
  // The whole tag must match, even with an alternative: if "SUB|X.*" were anchored without a
  // group, SUB:PLU would slip in and add "Häuser".
  assert.deepEqual([forms.like('Haus', 'SUB'), forms.like('Haus', 'PLU'), forms.like('Haus', 'SUB|X.*')], [['Haus'], [], ['Haus']])
})

test('what is no automaton is refused, and a damaged one ends its walk', () => {
  const good = dictionary(ROWS)
  for (const bytes of [new Uint8Array(8), good.subarray(0, 8), Uint8Array.from([1, ...good])]) assert.throws(() => tagger(bytes), /^Error: not an FSA$/)
  const old = good.slice()
  old[4] = 0xc5
  assert.throws(() => synth(old), /^Error: FSA version 0xc5, expected CFSA2 \(0xc6\)$/)
  // The one node behind the root leads to itself.
  const round = Uint8Array.of(0x5c, 0x66, 0x73, 0x61, 0xc6, 0, 0, 0, 0x40, 0x5e, 0x03, 0x60, 0x61, 0x03)
  assert.equal(tagger(round).under('aa').length, 1)
  // There is nothing to compare: the test fails if a cut dictionary makes the walk throw or run
  // on. The cuts start at 9 because the header alone takes eight bytes.
  for (let end = 9; end < good.length; end += 7) tagger(good.subarray(0, end)).under('')
})
