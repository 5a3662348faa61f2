/*
 * Tests the checks that need no tagged words: `own` and `opener` read the text alone, `cased` also
 * asks a speller. `said` writes findings as rule, word, offset and offers, and cuts nine
 * characters, the length of "CALVENOR_", off the rule name. It runs `own` unless the findings of
 * another check are handed in. Rows with a text alone expect no finding.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { cased, opener, own, type Speller } from '../../../../../src/main/language/grammar/own'

/** The findings as "rule word > offers". */
const said = (text: string, found = own(text)) =>
  found.map(({ rule, at, length, replacements }) => `${rule.slice(9)} ${text.slice(at, at + length)}@${at} > ${replacements.join('|')}`)

test('"eins" as an article is found, a number is not', () => {
  // A tab between the two words still counts as a gap, the line separator U+2028 does not. Both
  // genders are offered because the noun's gender is not looked up: "keins" gives "kein" and
  // "keine".
  for (const [text, ...expected] of [
    ['Wir nehmen eins Zimmer.', 'EINS eins@11 > ein|eine'],
    ['Es gab keins\tZimmer.', 'EINS keins@7 > kein|keine'],
    ['Es ist eins Komma fünf, um eins Uhr.'], ['Teil eins Schluss'], ['Das ist meins Freund.'], ['Keins Haus'], ['Wir nehmen eins\u2028Zimmer.'],
    ['Es waren eins Ärger', 'EINS eins@9 > ein|eine'],
  ]) assert.deepEqual(said(text), expected, text)
})

test('"das" in front of a clause with a subject is the conjunction, unless something in front can be meant', () => {
  // "das" stays when a neuter word in the same sentence can be meant, as in "ein Haus, das er
  // baute". The last row shows that a "Haus" in the sentence before does not count. "erübrigt" and
  // "eröffnet" begin with the letters of "er" and must not pass for the pronoun.
  for (const [text, ...expected] of [
    ['Sie war froh, das wir kamen.', 'DASS das@14 > dass'],
    ['Sie sagte, Das wir kommen.', 'DASS Das@11 > dass'],
    ['Der Plan war, das keiner kam.'], ['Es war alles, das er wollte.'], ['Ich sah ein Haus, das er baute.'],
    ['Ich finde, das erübrigt sich.'], ['Sie glaubt, das eröffnet Wege.'],
    ['Es war das äußerste, das er gab.'],
    ['Er ging bis zum 3. Mai, das ihr kennt.'],
    ['Ein Haus. Er sah, das sie kam.', 'DASS das@18 > dass'],
  ]) assert.deepEqual(said(text), expected, text)
})

test('a sentence that begins small is found, in the words of its language', () => {
  const of = (text: string, lang?: string) => said(text, opener(text, lang))
  assert.deepEqual(of('Wir gingen heim! Es war »kalt«. eBook. 3 Tage. – so.'), [])
  assert.deepEqual(of('der Regen hörte auf.'), ['GROSS der@0 > Der'])
  // The offset points at the letter behind the quotation mark, so that replacing the word leaves
  // the mark in place.
  assert.deepEqual(of('»wir gehen.'), ['GROSS wir@1 > Wir'])
  assert.match(opener('it rains.', 'en-US')[0].message, /^This sentence/)
  assert.deepEqual(of('It paid four per cent. which was good. Henry VIII. had six wives. Oh! ’tis late.', 'en-US'), [])
  // Lines of verse go on with the one above.
  for (const line of ['a cove, the corner of a cove,', 'of someone else’s bad idea.', 'and yes the window open and the rain coming in']) assert.deepEqual(of(line, 'en-US'), [], line)
  // The region makes no difference to the language of the message, de-AT is answered in German.
  assert.match(opener('es regnet.', 'de-AT')[0].message, /^Dieser Satz/)
})

test('a small noun behind an article is found where another language hides it from the spelling', async () => {
  // "Kleinen" and "Schönen" are known beside "Hand", so a correct capitalised form does not prove
  // a noun by itself. `entry` below is true for "Hand" alone and settles it.
  const german = new Set(['mit', 'der', 'einen', 'kleinen', 'seine', 'schönen', 'Hand', 'Kleinen', 'Schönen', 'warmen', 'Warmen'])
  const english = new Set(['hand'])
  let asked = 0
  const speller: Speller = {
    wrong(_dir, langs, words) {
      asked++
      // A word passes as soon as one of the languages knows it. With both asked, "hand" passes as
      // English, and this is how the mistake escapes the spelling.
      return words.filter(word => !langs.some(lang => (lang === 'de-DE' ? german : english).has(word)))
    },
    entry: (_tag, word) => word === 'Hand',
  }
  const both = ['de-DE', 'en-US']
  const of = async (text: string, langs = both, lang = 'de-DE') => said(text, await cased(text, lang, langs, null, speller))
  assert.deepEqual(await of('mit der einen kleinen hand'), ['KLEIN hand@22 > Hand'])
  // One check may ask the speller three times. The count has to be read here, since the calls
  // below raise it further.
  assert.equal(asked, 3)
  for (const text of ['seine hand', 'der kleinen, hand', 'der kleinen  hand', 'die Hand']) assert.deepEqual(await of(text), [], text)
  // With German alone the spelling reports "hand" itself, so a finding here would be a second one
  // for the same word.
  assert.deepEqual(await of('mit der einen kleinen hand', ['de-DE']), [])
  assert.deepEqual(await of('mit der einen kleinen hand', both, 'en-US'), [])
})
