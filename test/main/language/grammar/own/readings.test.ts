/*
 * Gives the helpers of the German grammar fixed tags, words and phrases without loading a language
 * package, so a failure points to the helper and not to the dictionary.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { cross, distance, fill, rejoin } from '../../../../../src/main/language/grammar/own/corrections'
import { parse, typed } from '../../../../../src/main/language/grammar/own/readings'

test('a tag says what a word agrees in', () => {
  assert.deepEqual(parse('SUB:NOM:SIN:MAS'), { type: 'SUB', casus: 'NOM', num: 'SIN', gen: 'MAS' })
  // The digit of PA2 is dropped, and GRU and VER leave no field. A field without a value must be
  // absent, since the strict comparison tells it from undefined.
  assert.deepEqual(parse('PA2:DAT:PLU:NEU:GRU:DEF:VER'), { type: 'PA', casus: 'DAT', num: 'PLU', gen: 'NEU', det: 'DEF' })
  // NOG names no gender and is read as FEM.
  assert.deepEqual(parse('SUB:NOM:PLU:NOG'), { type: 'SUB', casus: 'NOM', num: 'PLU', gen: 'FEM' })
  assert.equal(parse('KON:UNT'), null)
})

test('what stands behind the mark of a sentence end is not asked for its type', () => {
  const word = { text: 'Haus', at: 0, space: true, readings: [{ lemma: null, tag: 'SENT_END' }, { lemma: 'Haus', tag: 'SUB:NOM:SIN:NEU' }] }
  assert.equal(typed(word, 'SUB'), false)
  // reverse works in place, so it is given a copy.
  assert.equal(typed({ ...word, readings: [...word.readings].reverse() }, 'SUB'), true)
})

test('an article goes back into the preposition it came from', () => {
  // The contraction lends only its preposition; the new article decides the form, and null means
  // that the two do not go together.
  for (const [contraction, text, expected] of [
    ['zur', 'dem Haus', 'zum Haus'], ['zur', 'den Häusern', 'zu Häusern'], ['zur', 'die Haus', null],
    ['ins', 'den Wald', 'in den Wald'], ['ins', 'der Häuser', null], ['ans', 'dem Meer', 'am Meer'],
    ['aufs', 'den Berg', 'auf den Berg'], ['übers', 'das Meer', 'übers Meer'],
  ]) assert.equal(rejoin(text!, contraction!), expected)
  assert.equal(rejoin('dem Haus'), 'dem Haus')
})

test('templates are filled and lists crossed', () => {
  assert.equal(fill('ADJ:NOM/AKK/DAT/GEN:SIN/PLU:MAS/FEM/NEU:GRU:IND', 'PLU', 'FEM', 'DAT'), 'ADJ:DAT:PLU:FEM:GRU:IND')
  assert.deepEqual(cross([['a', 'b'], ['c', 'd']]), [['a', 'c'], ['a', 'd'], ['b', 'c'], ['b', 'd']])
  assert.deepEqual(cross([['a'], []]), [])
  // One letter differs in each word: "den" and "dem", "Auto" and "Autos".
  assert.equal(distance('den Auto', 'dem Autos'), 2)
})
