/*
 * Tests the rules that work on tagged words, through `tagged` and its asynchronous partner
 * `taggedSoon`, with one German speaker for the whole file. Most tests hand a rule name and a
 * table of sentences to `finds`, which runs the check, keeps the findings of that rule and
 * compares them as text. A row that holds a sentence alone demands silence from the rule. The
 * later tests cover the language tag, an absent speaker and the sharing of the event loop.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { tagged, taggedSoon } from '../../../../../src/main/language/grammar/own'
import { speaker } from './german'

/** Each sentence with its findings as "marked words > offers". */
function finds(rule: string, cases: [text: string, ...expected: string[]][]) {
  // The rest element turns a row without findings into an empty array, so a correct sentence needs
  // no marking of its own.
  for (const [text, ...expected] of cases) {
    // Findings of other rules are dropped here, so a silent row says nothing about them.
    const found = tagged(text, 'de-DE', speaker).filter(finding => finding.rule === rule)
    // The marked words are cut out of the sentence by offset and length, so a wrong offset shows
    // up as wrong words. The order of findings and of offers counts too.
    assert.deepEqual(found.map(({ at, length, replacements }) => `${text.slice(at, at + length)} > ${replacements.join('|')}`), expected, text)
  }
}

// Findings do not overlap: in "fliegen Fliegen Fliegen" the first two words are reported and the
// third does not make a second pair. Case is ignored in the comparison, and the offer keeps the
// first word as written, so "Sie sie" gives "Sie".
test('a word written twice is found, a pair that German makes is not', () => finds('GERMAN_WORD_REPEAT_RULE', [
  ['Das ist ist gut.', 'ist ist > ist'],
  ['Er kam kam nicht.', 'kam kam > kam'],
  ['Wenn hinter Fliegen Fliegen fliegen, fliegen Fliegen Fliegen nach.', 'Fliegen Fliegen > Fliegen', 'fliegen Fliegen > fliegen'],
  ['Sie sie kam.', 'Sie sie > Sie'],
  ['Und und und.'], ['Gestern sah Sie sie.'], ['Er kam, damit sie sie nicht sieht.'], ['Es sind a b b c.'], ['Es sind 1 1 und 🙂 🙂.'],
  ['Schüler/-in in der Klasse'], ['Das Kind, das das Buch sieht.'], ['Er kam nach Wagga Wagga.'],
]))

// A contraction holds an article of its own, so "ins Häuser" can be mended in two ways: open it
// for the plural, "in die Häuser", or keep it and change the noun, "ins Haus".
test('a noun phrase that agrees in no reading is found with its nearest corrections', () => finds('DE_AGREEMENT', [
  ['Ich sehe den neuen Auto.', 'den neuen Auto > dem neuen Auto|den neuen Autos'],
  ['Den neuen Auto sehe ich.', 'Den neuen Auto > Dem neuen Auto|Den neuen Autos'],
  ['Er kam mit die Auto.', 'die Auto > dem Auto'],
  ['Er kam ins Häuser.', 'ins Häuser > in die Häuser|ins Haus'],
  ['Er kam zur Häusern.', 'zur Häusern > zu Häusern'],
  ['Es ist ein sehr schöner Haus.', 'ein sehr schöner Haus > ein sehr schönes Haus'],
  ['Ich sehe dieser schöne Haus.', 'dieser schöne Haus > dieses schöne Haus'],
  ['Ich sehe ein sehr schönes Haus.'], ['Das ist der Mann, der mich sieht.'], ['Er ging ins Haus.'], ['Er sieht die Mann*innen.'],
  ['Er sah des alten Herr Zwirbelmann.'], ['Ich gebe es dem'], ['Ich gebe es dem.'], ['Es ist ein grammatikalisch schöner Haus.'],
]))

test('without a synthesiser there is nothing to offer and no finding', () => {
  // The table above finds this sentence with two offers. The spread takes nothing but the
  // synthesiser away, and the whole result is compared, not one rule.
  assert.deepEqual(tagged('Ich sehe den neuen Auto.', 'de-DE', { ...speaker, synth: null }), [])
})

test('a plural subject with a singular verb is found', () => {
  // "Die Kinder" has the same form as subject and as object, and German lets the object stand
  // first. The rule therefore has to keep silent as soon as a singular subject may follow, as in
  // "Die Kinder sieht er nicht".
  finds('CALVENOR_MEHRZAHL', [
    ['Die Kinder spielt im Garten.', 'spielt > spielen'],
    ['Die Kinder spielt, bis es dunkel wird.', 'spielt > spielen'],
    ['»Meine kleinen Kinder spielt.', 'spielt > spielen'],
    ['Die Kinder sieht er nicht.'], ['Die Kinder spielen im Garten.'], ['Die Kinder sieht Anna nicht.'], ['Die Kinder sieht die Frau.'],
  ])
  assert.match(tagged('Die Kinder spielt im Garten.', 'de-DE', speaker)[0].message, /Subjekt \(Die Kinder\) und Prädikat \(spielt\)/)
})

// The marked stretch runs from the subject to the end of the clause, since the verb moves across
// all of it. A split particle is joined again on the way: "kam heute an" becomes "heute ankam".
test('a verb in second place behind "weil" goes to the end', () => finds('CALVENOR_VERBLETZT', [
  ['Er kam, weil wir brauchten neue Schuhe.', 'wir brauchten neue Schuhe > wir neue Schuhe brauchten'],
  ['Sie ging, weil er kam heute an.', 'er kam heute an > er heute ankam'],
  ['Sie ging, obwohl es war nur klein.', 'es war nur klein > es nur klein war'],
  ['Er blieb, weil er kam und sie ging.'], ['Er kam, weil wir spielen gehen.'], ['Er kam, weil sie lief wie ein Reh.'],
  ['Er sagte: „Ich kam, weil wir brauchten neue Schuhe.“'],
]))

// "der" is right as the feminine dative in "die Frau, der ich helfe" and beside "war", so a
// following "ich" is no proof of a mistake.
test('a relative clause with a subject of its own does not begin with "der"', () => finds('CALVENOR_RELATIV', [
  ['Das ist der Mann, der ich gesehen habe.', 'der > den|dem'],
  ['Das ist der Mann, der sie sieht.'], ['Das ist die Frau, der ich helfe.'], ['Das ist der Mann, der ich einmal war.'],
]))

test('"dass" behind a noun that the clause speaks of is the pronoun', () => finds('CALVENOR_DAS', [
  ['Das ist das Buch, dass ich dir empfohlen habe.', 'dass > das'],
  ['„Das ist das schöne Buch, dass ich dir empfohlen habe.', 'dass > das'],
  ['Es ist das Mal, dass ich kam.'], ['Das ist das Mal, dass ich kam.'], ['Das ist das Buch, dass ich das Haus sehe.'],
]))

test('other languages and an absent package give nothing', () => {
  // The tag has to fit as a whole: de-AT is German as well and still gets nothing, even with the
  // German speaker handed in.
  for (const lang of ['de-AT', 'en-US']) assert.deepEqual(tagged('Das ist ist gut.', lang, speaker), [])
  assert.deepEqual(tagged('Das ist ist gut.', 'de-DE', null), [])
})

test('a long paragraph leaves others their turn, and one without a full stop is read as well', async () => {
  let turns = 0
  // Each turn orders the next one, so the count tells how often the event loop came round while
  // the text was read. Work done in one go would leave it at zero.
  const turn = () => { turns++; timer = setImmediate(turn) }
  let timer = setImmediate(turn)
  // The first half has 200 sentences with a full stop, the second is a single run of 200 repeats
  // without one. Each repeat holds one mistake, which makes the 400 below.
  const text = `${'Die Kinder spielt im Garten. '.repeat(200)}${'Das ist ist gut und '.repeat(200)}`
  const found = await taggedSoon(text, 'de-DE', speaker)
  // The chain of turns renews itself and would keep the process alive if it were not cut here.
  clearImmediate(timer)
  assert.ok(turns > 2, `${turns} turns`)
  assert.equal(found.length, 400)
  assert.deepEqual(found, tagged(text, 'de-DE', speaker))
})
