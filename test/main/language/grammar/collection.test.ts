/*
 * Holds the real language packages against a table of example sentences loaded at run time, with
 * one test for each language tag in it. A package has to load without dropped rules, find its
 * marked mistakes and stay silent on the good sentences. A last test looks at the German readings
 * after cleaning, before the rules use them.
 */
import assert from 'node:assert/strict'
import { join } from 'node:path'
import { test } from 'node:test'
import { pathToFileURL } from 'node:url'
import { load } from '../../../../src/main/language/speakers'
import { laid } from '../../../../src/main/language/grammar'
import { isFault } from '../../../../src/main/language/packagefile'
import { sentences } from '../../../../src/main/language/sentences'
import { BUILD } from '../../../../src/main/place'

/**
 * finds holds the sentence with square brackets round the expected mark, and offers holds the
 * replacements joined by “|”.
 */
type Row = [id: string, finds: string, offers: string, spares: string, sparesToo: string]
const { cases }: { cases: Record<string, Row[]> } = await import(pathToFileURL(join(BUILD.root, 'tools/lang/rules/cases.mjs')).href)

for (const [tag, rows] of Object.entries(cases)) {
  test(`every rule of the ${tag} package finds its mistake and leaves good sentences alone`, () => {
    const speaker = load(tag)
    assert.ok(!isFault(speaker), isFault(speaker) ? speaker.error : '')
    assert.deepEqual(speaker.dropped, [])
    // Rows and rules must agree in number and order, so a new rule needs its row at the same
    // position.
    assert.deepEqual(speaker.rules.map(rule => rule.id), rows.map(([id]) => id))
    const wrong: string[] = []
    rows.forEach(([id, marked, offers, ...spared]) => {
      // The brackets are cut out before checking and put back from the finding: “a [b] c” is
      // checked as “a b c”, and a finding at 2 with length 1 restores it. A second finding of the
      // same rule makes the joined text differ and fails the row.
      const text = marked.replace(/[[\]]/g, '')
      const found = speaker.check(text).filter(({ rule }) => rule === id)
        .map(({ at, length, replacements }) => `${text.slice(0, at)}[${text.slice(at, at + length)}]${text.slice(at + length)} > ${replacements.join('|')}`)
      if (found.join() !== `${marked} > ${offers}`) wrong.push(`${id}: ${marked} > ${offers}, found ${found.join() || 'nothing'}`)
      // Here a finding of whichever rule counts as wrong, not just one of the row's own.
      for (const good of spared) for (const { rule } of speaker.check(good)) wrong.push(`${rule} speaks in: ${good}`)
    })
    assert.deepEqual(wrong, [])
  })
}

test('what cannot be meant is struck out of the readings before a rule sees them', () => {
  const speaker = load('de-DE')
  assert.ok(!isFault(speaker))
  /** The tags a word keeps where it stands, as "case number gender". */
  const kept = (text: string, word: string) => speaker.clean.apply(laid(sentences(text, 'de-DE')[0], speaker.dict.readings))
    .find(token => token.text === word)!.readings.map(({ tag }) => tag!.split(':').slice(2, 5).join(' '))
  // Sets are compared, since several readings can share case, number and gender.
  assert.deepEqual(new Set(kept('Ich sehe die kleinen Kinder.', 'die')), new Set(['NOM PLU NEU', 'AKK PLU NEU']))
  assert.deepEqual(new Set(kept('Sie half dem kleinen Kinde.', 'dem')), new Set(['DAT SIN NEU']))
  assert.ok(!kept('Er stand in der Sonne.', 'der').some(place => place.startsWith('NOM')))
})
