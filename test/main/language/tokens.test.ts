/*
 * Checks how text is cut into tokens and how tokens are grouped into sentences. Cutting rules set
 * through `segments` are kept in the module per language tag, so the last test ends by removing
 * those it set.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { segments, sentences } from '../../../src/main/language/sentences'
import { tokens } from '../../../src/main/language/tokens'

/**
 * The third column is the expected tokens joined by single spaces. Apostrophes depend on the
 * language: English splits `can't` into `ca` and `n't`, French keeps `l'` whole, and German makes
 * the sign a token of its own.
 */
const CASES: [lang: string, text: string, tokens: string][] = [
  ['de', 'Sprach-Paket E-Mail-Adresse Sprach--Paket -Paket', 'Sprach-Paket E-Mail-Adresse Sprach -- Paket - Paket'],
  ['de', 'geht\'s 3.5 … a\u2028b\u001fc\ufffc', 'geht \' s 3 . 5 … a b \u001f c \ufffc'],
  ['de', 'hab’ es', 'hab ’ es'],
  ['de', ' \u00a0\t', ''],
  ['en-US', 'don\'t can\'t It\'s o\'brien\'s \'twas', 'do n\'t ca n\'t It \'s o \' brien \'s \' t was'],
  ['en-US', 'rec\'d dogs\' I\'VE I\'Ve rock- \' x', 'rec \' d dogs \' I \'VE I \' Ve rock - \' x'],
  ['en-US', 'we’re ‘no’', 'we \'re ‘ no ’'],
  ['fr', 'l\'homme aujourd\'hui week-end rendez-vous qu\'est-ce', 'l\' homme aujourd\'hui week-end rendez-vous qu\' est -ce'],
  ['fr', 'donne-le-moi va-t\'en a-t-il dit-il 31-09-1969', 'donne -le -moi va -t \'en a -t-il dit -il 31-09-1969'],
  ['fr', 'd\'1% d\'« L’homme', 'd\' 1 % d\' « L\' homme'],
]

test('a paragraph is cut into words and signs by its language', () => {
  for (const [lang, text, wanted] of CASES) {
    const found = tokens(text, lang)
    assert.equal(found.map(token => token.text).join(' '), wanted, text)
    // A token may carry a straight apostrophe where the text has a curly one. Swapping one
    // character for one leaves `at` and the length valid.
    for (const token of found) assert.equal(text.slice(token.at, token.at + token.text.length).replaceAll('’', '\''), token.text.replaceAll('’', '\''))
  }
  // Positions count UTF-16 units, so the emoji falls into its two halves, each a token.
  assert.deepEqual(tokens('a 😀\u0301').map(token => token.text), ['a', '\ud83d', '\ude00', '\u0301'])
  assert.deepEqual(tokens('don\'t').length, 3)
})

const cut = (text: string, lang = 'de-DE') => sentences(text, lang).map(sentence => sentence.map(token => token.text).join(' '))

test('without cut rules a rule of thumb finds the sentences', () => {
  for (const [text, wanted] of [
    ['Er kam um 10. Dann ging er.', 1], ['Siehe S. 5. Vgl. z. B. das da', 1], ['»Was ist mit mir geschehen?« dachte er.', 1],
    ['Er kam. »Gut«, sagte sie.', 2], ['Was?! Nein.', 3], ['Er ging... und kam.', 3], ['ohne Ende', 1], [' \n', 0],
  ] as const) assert.equal(cut(text).length, wanted, text)
  assert.deepEqual(cut('Er kam. »Gut«, sagte sie.'), ['Er kam .', '» Gut « , sagte sie .'])
})

test('a language\'s own cut rules decide, the first that matches each place', () => {
  // The first rule keeps `Dr. No` together although the third would cut there. The lone `(` is no
  // valid expression and must be passed over without disturbing the rest.
  segments('de-DE', [{ cut: false, at: '(?<=Dr\\. )' }, { cut: true, at: '(' }, { cut: true, at: '(?<=[.!?] +)(?=\\p{Lu})' }, { cut: true, at: '(?<=,)' }])
  assert.deepEqual(cut('Dr. No kam, sah.  Er blieb.'), ['Dr . No kam , sah .', 'Er blieb .'])
  assert.equal(cut('Er kam um 10. Dann ging er.').length, 2)
  // The rules belong to the exact tag: `de` still follows the rule of thumb and does not cut after
  // `10.`.
  assert.equal(cut('Er kam um 10. Dann ging er.', 'de').length, 1)
  // A set whose only rule is invalid still counts as rules, so nothing is cut; `undefined` brings
  // the rule of thumb back.
  segments('de-DE', [{ cut: true, at: '(' }])
  assert.equal(cut('Er kam. Er blieb.').length, 1)
  segments('de-DE', undefined)
  assert.equal(cut('Er kam. Er blieb.').length, 2)
})
