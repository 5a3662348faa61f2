/*
 * Tests the way from a paragraph to the findings an author sees: choosing the language of a
 * sentence, shaping and merging findings, and starting, asking and stopping the whole check. The
 * simple speakers report the word “x” under the rule DE or EN, so a rule's id tells which language
 * was used. machine puts such speakers behind grammarCheck and records what was prepared and which
 * callback came. start has to run before rules, or the answer is null.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { Finding, LanguageSpan } from '../../../../src/common/records'
import { grammarCheck } from '../../../../src/main/language/grammar/entry'
import { mixed, tongue } from '../../../../src/main/language/grammar/passages'
import { beside, shaped, spoken } from '../../../../src/main/language/grammar/shaping'
import type { PackageRule, Speaker } from '../../../../src/main/language/types'
import { made, readings, synth } from './engine'

const finding = (at: number, length: number, rule = 'R', ...replacements: string[]): Finding => ({ at, length, message: '', replacements, rule })

const speaker = (tag: string, rules: PackageRule[]): Speaker => ({
  ...made(rules, { lang: tag }), tag, synth, chunk: null, pos: null, clean: { rules: [], apply: all => all },
  dict: { readings, lookup: readings, holds: text => readings(text).length > 0, under: () => [] },
})
const word = (id: string, text: string): PackageRule => ({ id, pattern: { tokens: [{ text }] } })
const SPEAKERS = { 'de-DE': speaker('de-DE', [word('DE', 'x')]), 'en-US': speaker('en-US', [word('EN', 'x')]) }

/** A check over a machine with these packages; a text in place of a package is why it does not load. */
function machine(packages: Record<string, Speaker | string>) {
  // Collects the tags that prepare was asked for, so a test can show that nothing was touched.
  const read: string[] = []
  const grammar = grammarCheck({
    here: tag => tag in packages,
    prepare: async tag => { read.push(tag); return typeof packages[tag] === 'object' },
    load: tag => typeof packages[tag] === 'string' ? { error: packages[tag] } : packages[tag],
    spelling: { wrong: () => [], entry: () => false },
    knower: dir => name => dir === '/project' && name === 'Kallea',
  })
  const heard: string[] = []
  const start = async (lang = 'de-DE') => {
    // start returns before the packages are ready, hence the short wait before a test goes on.
    grammar.start(lang, { ready: () => heard.push('ready'), failed: () => heard.push('failed') })
    await new Promise(done => setTimeout(done, 20))
  }
  const rules = async (lang: string, text: string, spans?: LanguageSpan[], dir: string | null = null) =>
    (await grammar.check(lang, text, undefined, dir, spans))?.map(({ rule }) => rule) ?? null
  return { grammar, heard, start, rules, read }
}

test('a sentence is read in the language that holds most of it, and foreign stretches are left alone', async () => {
  const one = (tag: string) => SPEAKERS[tag as 'de-DE']
  const all = new Map([['de-DE', one('de-DE')], ['en-US', one('en-US')]])
  // In “x ja” two English letters of four are only a tie, so the sentence stays German and the x
  // in the foreign stretch is skipped. With three of four it is read as English. Then “ja x”
  // reports its x at 3, which no span covers, while an x under a German span is silent. French has
  // no speaker here, so nothing is found.
  const cases: [text: string, spans: LanguageSpan[], found: string][] = [
    ['x ja. Nun x.', [], 'DE0 DE10'],
    ['x ja', [[0, 2, 'en-US']], ''],
    ['x ja', [[0, 3, 'en-US']], 'EN0'],
    ['ja x', [[0, 3, 'en-US']], 'EN3'],
    ['ja xx x', [[0, 6, 'en-US'], [6, 7, 'de-DE']], ''],
    ['x ja', [[0, 4, 'fr-FR']], ''],
    ['ja. Now x.', [[4, 10, 'en-US']], 'EN8'],
  ]
  for (const [text, spans, found] of cases) assert.equal((await mixed(all, 'de-DE', text, spans)).map(({ rule, at }) => rule + at).join(' '), found, text)
  // English and French cover 4 letters each and the remaining 2 count as German; the tie goes to
  // the language that comes first.
  assert.equal(tongue([[0, 4, 'en-US'], [4, 8, 'fr-FR']], 0, 10, 'de-DE'), 'en-US')
  // Now all three have 4 letters, and the paragraph's own language wins the tie.
  assert.equal(tongue([[0, 4, 'en-US'], [4, 8, 'fr-FR']], 0, 12, 'de-DE'), 'de-DE')
})

test('what the rules found is shaped for the author', () => {
  const kept = (text: string, ...found: Finding[]) => shaped(found, text).map(({ at, length, rule }) => `${rule}${at}+${length}`)
  // WENN_WEN is dropped straight after “für” or “über”. The cases below show that the word must
  // stand alone, so “dafür” does not count, and that a full stop in between keeps the finding.
  assert.deepEqual(kept('für wen', finding(4, 3, 'WENN_WEN')), [])
  assert.deepEqual(kept('dafür\u2028über wen', finding(11, 3, 'WENN_WEN')), [])
  assert.deepEqual(kept('dafür wen', finding(6, 3, 'WENN_WEN')), ['WENN_WEN6+3'])
  assert.deepEqual(kept('für. Wen', finding(5, 3, 'WENN_WEN')), ['WENN_WEN5+3'])
  // Of overlapping findings without offers the longer stays; the one at 14 begins just where it
  // ends and is no overlap. At equal length the first stays.
  assert.deepEqual(kept('', finding(0, 4), finding(2, 12), finding(14, 1)), ['R2+12', 'R14+1'])
  assert.deepEqual(kept('', finding(0, 4), finding(2, 4)), ['R0+4'])
  // A finding with offers beats an overlapping one without; where both have offers, both stay.
  assert.deepEqual(kept('', finding(0, 4, 'A'), finding(2, 4, 'B', 'x')), ['B2+4'])
  assert.deepEqual(kept('', finding(0, 4, 'A', 'y'), finding(2, 4, 'B', 'x')), ['A0+4', 'B2+4'])
  // An offer that begins with a comma needs the space before the word gone, so the mark moves from
  // 2 to 1. It stays at 2 when another offer begins with the word itself, or when a line break
  // stands before it.
  for (const [text, at, offers] of [['a das', 1, [', dass']], ['a\u00A0das', 1, [', dass', '\u00A0x']], ['a das', 2, [', dass', 'dass']], ['a\u2028das', 2, [', dass']]] as const) {
    assert.equal(shaped([finding(2, 3, 'R', ...offers)], text)[0].at, at, text)
  }
  // The second list fills in where the first is silent: B ends at 4, where A begins, but C reaches
  // one letter into A.
  assert.deepEqual(beside([finding(4, 4, 'A')], [finding(0, 4, 'B'), finding(0, 5, 'C')]).map(({ rule }) => rule), ['A', 'B'])
  const heard = (lang: string, ...tags: string[]) => spoken(lang, tags.map((tag, no): LanguageSpan => [no, no + 1, tag]))(finding(0, 2))
  // One letter under an English span is enough to silence a German finding, while a German span
  // makes one heard in an English paragraph.
  assert.deepEqual([heard('de-DE'), heard('en-US'), heard('de-DE', 'en-US'), heard('en-US', 'de-DE'), heard('de-DE', 'de-DE', 'en-US')], [true, false, false, true, false])
})

test('a paragraph is answered where its language can be checked', async () => {
  const { grammar, start, rules } = machine({ 'de-DE': SPEAKERS['de-DE'] })
  // null means that no check could be made, an empty list that one was made and found nothing.
  assert.equal(await rules('de-DE', ''), null)
  await start()
  assert.deepEqual(await rules('de-DE', ''), [])
  assert.deepEqual(await rules('de-DE', 'Ja x, x.'), ['DE'])
  // No English package is here, so the foreign stretch goes unchecked, but the German part still
  // gets its answer.
  assert.deepEqual(await rules('de-DE', 'Ja x, yes.', [[5, 9, 'en-US']]), ['DE'])
  assert.deepEqual(await rules('en-US', 'Yes x.'), null)
  grammar.stop()
  assert.equal(await rules('de-DE', 'Ja x.'), null)
})

test('the start says whether anything can be checked, and nothing where there is nothing to check with', async t => {
  const errors = t.mock.method(console, 'error', () => {})
  // With no package at all neither callback comes. One package that loads is enough for ready,
  // even if it is not in the language asked for; failed comes when none of those present loads.
  const cases: [packages: Record<string, Speaker | string>, heard: string[]][] = [
    [{}, []], [{ 'de-DE': SPEAKERS['de-DE'] }, ['ready']], [{ 'en-US': SPEAKERS['en-US'] }, ['ready']],
    [{ 'de-DE': 'broken', 'en-US': SPEAKERS['en-US'] }, ['ready']], [{ 'de-DE': 'broken', 'en-US': 'broken' }, ['failed']],
  ]
  for (const [packages, heard] of cases) {
    const standing = machine(packages)
    await standing.start()
    assert.deepEqual(standing.heard, heard, Object.keys(packages).join())
  }
  const broken = machine({ 'de-DE': 'no header line' })
  // The cases above have already logged their broken packages, so the count starts afresh here.
  errors.mock.resetCalls()
  await broken.start()
  assert.equal(await broken.rules('de-DE', 'Ja x.'), null)
  assert.deepEqual(errors.mock.calls.map(call => call.arguments), [['[grammar] de-DE: no header line']])

  const stopped = machine({ 'de-DE': SPEAKERS['de-DE'] })
  stopped.grammar.start('de-DE', { ready: () => stopped.heard.push('ready'), failed: () => {} })
  // Stopped in the same turn as the start, the check must not prepare a package or call back
  // later.
  stopped.grammar.stop()
  await new Promise(done => setTimeout(done, 20))
  assert.deepEqual([stopped.heard, stopped.read], [[], []])
})

test('a failure answers nothing, is told once, and leaves the next question alone', async t => {
  const errors = t.mock.method(console, 'error', () => {})
  let fails = true
  // look throws while fails is set and otherwise hands over to the real speaker, so one machine
  // shows both the failure and the recovery.
  const { start, rules } = machine({ 'de-DE': { ...SPEAKERS['de-DE'], look: (...given) => { if (fails) throw new Error('no'); return SPEAKERS['de-DE'].look(...given) } } })
  await start()
  for (let twice = 0; twice < 2; twice++) assert.equal(await rules('de-DE', 'Ja x.'), null)
  assert.equal(errors.mock.callCount(), 1)
  fails = false
  assert.deepEqual(await rules('de-DE', 'Ja x.'), ['DE'])
})
