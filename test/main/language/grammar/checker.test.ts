/*
 * Runs small rules through a checker and compares the findings down to place, message and offers.
 * The tests build their rules inline and hand them to made, which sets them over a small fixed
 * vocabulary; said then cuts a finding down to the marked text and its offers. The cases go from
 * building messages and offers, through what keeps a finding back, to rules that are dropped, left
 * out or fail while they run.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { PackageRule, Part, Pattern } from '../../../../src/main/language/types'
import { made, synth } from './engine'

const WORDS = (...texts: string[]) => ({ tokens: texts.map(text => ({ text })) })
/** What rules say of a text: where, and with which offers. */
const said = (rules: PackageRule[], text: string, more = {}) => made(rules, more).check(text).map(({ at, length, replacements }) => [text.slice(at, at + length), ...replacements])

test('a rule marks its words, speaks of them and offers others', () => {
  // The mark ends after the first element because of to: 1, though the match runs on to the noun.
  // In “der kleine Frau” the reference \3 gives the third element, Frau. \9 names no element, so
  // that offer falls away and only “die” is left.
  const rule: PackageRule = {
    id: 'DER_DIE', pattern: { tokens: [{ text: 'der' }, { pos: 'ADJ', min: 0 }, { text: 'Frau' }], to: 1 },
    say: ['Vor „\\3“ steht ', { no: 1, find: 'd(e)r', put: '$1$&', caseTo: 'allupper' }, '.'], fix: [['die'], ['\\9']],
  }
  // Places count from the start of the whole text: “Ja. Ob ” takes 7 letters, so the mark in the
  // second sentence is at 7. In the message $1 gives the e, but $& is no reference and stays as
  // written, so allupper ends in E$&.
  assert.deepEqual(made([rule]).check('Ja. Ob der kleine Frau kam?'), [{ at: 7, length: 3, message: 'Vor „Frau“ steht E$&.', replacements: ['die'], rule: 'DER_DIE' }])
  // The offer takes over the capital of the marked word. Two sentences give two findings of the
  // same rule.
  assert.deepEqual(said([rule], 'Der Frau kam. Der Frau kam'), [['Der', 'Die'], ['Der', 'Die']])
  assert.deepEqual(made([{ ...rule, say: undefined, id: undefined, fix: undefined }]).check('der Frau')[0], { at: 0, length: 3, message: '', replacements: [], rule: '' })
})

test('an offer is built from the word it replaces', () => {
  // A group that the expression lacks gives nothing: $1$2o turns the h of hauses into “ho” and
  // keeps the rest. With pos the offer is another form of the word's lemma, and posReplace first
  // rewrites the tag: SUB:NOM:MAS becomes SUB:NOM:PLU, which gives Männer. Where no form or tag
  // fits, the word itself is offered.
  const cases: [word: string, part: Part, offer: string][] = [
    ['Hauses', { no: 1, find: '(.*)es', put: '$1' }, 'Haus'],
    ['hauses', { no: 1, find: '(h)x?', put: '$1$2o' }, 'hoauses'],
    ['haus', { no: 1, caseTo: 'startupper' }, 'Haus'], ['HAUS', { no: 1, caseTo: 'startlower' }, 'hAUS'], ['Haus', { no: 1, caseTo: 'alllower' }, 'haus'],
    ['HAUS', { no: 1, find: '.*', put: 'hof', caseTo: 'preserve' }, 'HOF'], ['Haus', { no: 1, find: '.*', put: 'hof', caseTo: 'preserve' }, 'Hof'],
    ['haus', { no: 1, find: '.*', put: 'hof', caseTo: 'preserve' }, 'hof'], ['4te', { no: 1, find: '.*', put: 'hof', caseTo: 'preserve' }, 'Hof'],
    ['sah', { no: 1, pos: 'VER:INF' }, 'sehen'], ['sah', { no: 1, pos: 'VER:I.*', posRe: true }, 'sehen'], ['sah', { no: 1, pos: 'VER:KJ' }, 'sah'],
    ['mann', { no: 1, pos: '(SUB:.*):.*', posReplace: '$1:PLU' }, 'Männer'], ['mann', { no: 1, pos: 'VER(.*)', posReplace: '$1' }, 'mann'],
    ['sah', { no: 1, find: 'sah', put: 'sieh', pos: 'VER:INF' }, 'sehen'],
  ]
  // The parts say no: 1, but here they are asked with no: 2, since “ja” goes first and {} takes
  // whatever word follows.
  for (const [word, part, offer] of cases) {
    // The second word's offer keeps the case it is built in: the mark begins with a small one.
    assert.deepEqual(made([{ pattern: { tokens: [{ text: 'ja' }, {}] }, fix: [[{ ...part as object, no: 2 } as Part]] }]).check(`ja ${word}`)[0].replacements, [offer], word)
  }
  // Without a synthesiser the form cannot be built, and the finding stands with the word itself as
  // its offer.
  assert.deepEqual(said([{ pattern: WORDS('sah'), fix: [[{ no: 1, pos: 'VER:INF' }]] }], 'sah', { synth: null }), [['sah', 'sah']])
})

test('what stands in the way of a finding at one place leaves it to the next', () => {
  const rule: PackageRule = { pattern: WORDS('der', 'Mann'), to: 1 } as PackageRule
  const text = 'ja der Mann, der Mann'
  // The rule fits at 3 and at 13, but speaks once in a sentence, at the first place that holds.
  assert.deepEqual(made([rule]).check(text).map(({ at }) => at), [3])
  // This exception overlaps the match at 3 and blocks it. The one below covers just “ja”, touches
  // no match and so changes nothing.
  assert.deepEqual(made([{ ...rule, anti: [{ tokens: [{ text: 'ja' }, { text: 'der' }] }] }]).check(text).map(({ at }) => at), [13])
  assert.deepEqual(made([{ ...rule, anti: [WORDS('ja')] }]).check(text).map(({ at }) => at), [3])
  // Index 2 is “der”, because index 0 is the sentence start and 1 is “ja”.
  const clean = { rules: [], apply: (all: any) => { all[2].immune = true; return all } }
  assert.deepEqual(made([rule], { clean }).check(text).map(({ at }) => at), [13])
  // The first match's offer is no word, the second one's is.
  const spelt: PackageRule = { pattern: { tokens: [{ re: 'fi|kam' }] }, fix: [['\\1'], [''], ['wi-\\1']], spell: [true, false, true] }
  // spell says offer by offer whether it must be a known word. At “fi” the spelt offers fail and
  // the place is passed over; at “kam” they hold, and wi-kam does too, though only its two halves
  // are in the vocabulary.
  assert.deepEqual(said([spelt], 'fi kam'), [['kam', 'kam', 'wi-kam']])
  assert.deepEqual(said([{ pattern: WORDS('fi'), fix: [[''], ['x'], ['xx']], spell: [true, false, true] }], 'fi'), [['fi', 'x']])
  // No offer could be built here, so there was none to refuse, and the finding stays.
  assert.deepEqual(said([{ pattern: WORDS('fi'), fix: [['\\2']], spell: [true] }], 'fi'), [['fi']])
})

test('a rule written as one expression marks the group itself, not its letters further up', () => {
  const rule: PackageRule = { regex: 'das (a)( x)? Haus', mark: 1, fix: [['ein\\2', { no: 1 }]], message: 'So nicht.' }
  // The first a of the match is in “das” at 9, but the mark has to be group 1 at 12. The optional
  // group took nothing, so \2 adds nothing to “ein”.
  assert.deepEqual(made([rule]).check('Ja. Nun das a Haus.'), [{ at: 12, length: 1, message: 'So nicht.', replacements: ['ein'], rule: '' }])
  // Group 2 took no part in the match, so the whole match is marked instead.
  assert.deepEqual(said([{ ...rule, mark: 2 }], 'das a Haus'), [['das a Haus', 'ein']])
})

test('a broken rule costs that rule alone', t => {
  const errors = t.mock.method(console, 'error', () => {})
  const good: PackageRule = { id: 'GOOD', pattern: WORDS('Mann') }
  const broken: Record<string, PackageRule> = {
    word: { pattern: { tokens: [{ re: '(' }] } },
    exception: { pattern: { tokens: [{ text: 'Mann', ex: [{ and: [{ posRe: '(' }] }] }] } },
    antipattern: { pattern: WORDS('Mann'), anti: [{ tokens: [{ chunkRe: '[' }] }] },
    message: { pattern: WORDS('Mann'), say: [{ no: 1, find: '(', put: '' }] },
    offer: { pattern: WORDS('Mann'), fix: [[{ no: 1, find: 'a' }]] },
    form: { pattern: WORDS('Mann'), fix: [[{ no: 1, pos: '(', posReplace: '$1' }]] },
    forms: { pattern: WORDS('Mann'), fix: [[{ no: 1, pos: '(', posRe: true }]] },
    text: { regex: 'Mann(' },
    filter: { pattern: WORDS('Mann'), filter: true, java: { class: 'EnglishSuppressMisspelledSuggestionsFilter', args: 'SuppressPostag:(' } },
  }
  // The good rule goes last, so it can speak only if none of the broken ones stops the run.
  const check = made([...Object.entries(broken).map(([id, rule]) => ({ ...rule, id })), good])
  assert.deepEqual(check.check('der Mann').map(({ rule }) => rule), ['GOOD'])
  assert.deepEqual(check.dropped.map(({ id }) => id), Object.keys(broken))

  // Thousands of rules are judged as they are needed.
  const many = made([...Array<PackageRule>(600).fill(good), null!, { ...broken.offer, id: 'late' }, { id: 'shapeless', pattern: {} as Pattern }, { ...good, id: 'LAST' }])
  // The null among the rules is passed over and is not listed in dropped, unlike the two broken
  // rules after it. check has to run before dropped is read, as rules are judged on the way.
  assert.deepEqual(many.check('der Mann').at(-1)!.rule, 'LAST')
  assert.deepEqual(many.dropped.map(({ id }) => id), ['late', 'shapeless'])

  // One that fails over a sentence is told of once.
  const failing = made([{ id: 'FAILS', pattern: WORDS('Mann'), fix: [[{ no: 1, pos: 'x' }]] }, good], { synth: { ...synth, forms: () => { throw new Error('no forms') } } })
  for (let twice = 0; twice < 2; twice++) assert.deepEqual(failing.check('der Mann').map(({ rule }) => rule), ['GOOD'])
  // The mock has counted since the start of the test, so a count of 1 also shows that the dropped
  // rules above wrote nothing to the console.
  assert.equal(errors.mock.callCount(), 1)
})

test('a rule is not there where it is off, picky, or lacks what it needs', () => {
  const rule: PackageRule = { pattern: WORDS('Mann') }
  // Among these are a date filter without a year, unify without a table of features, and chunk
  // without a chunker. They are left out of rules from the start.
  const left: PackageRule[] = [
    { off: true }, { picky: true }, { chunk: true }, { filter: true }, { filter: true, java: { class: 'FutureDateFilter' } },
    { filter: true, java: { class: 'DateCheckFilter', args: 'weekDay:1 day:2 month:3' } }, { pattern: { ...rule.pattern!, unify: ['case'] } }, { pattern: undefined },
  ]
  assert.deepEqual(made(left.map(more => ({ ...rule, ...more }))).rules, [])
  assert.equal(made([{ ...rule, chunk: true }], { chunk: { of: words => words.map(() => []) } }).rules.length, 1)
})

test('only a sentence too long for anyone to read is left to the rules over its text', () => {
  const rules: PackageRule[] = [{ id: 'words', pattern: WORDS('x', 'Mann') }, { id: 'text', regex: 'x Mann' }]
  // The sentence has words - 1 times “x” and then “Mann”, so both rules fit at its end. With 399
  // words both speak; with 400 the word pattern is silent and the expression still runs.
  const speaks = (words: number) => made(rules).check(`${'x '.repeat(words - 1)}Mann`).map(({ rule }) => rule)
  assert.deepEqual(speaks(399).sort(), ['text', 'words'])
  assert.deepEqual(speaks(400), ['text'])
})
