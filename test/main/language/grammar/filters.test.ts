/*
 * Runs rules with a match filter over single sentences and looks at whether the finding is kept,
 * dropped or given new offers. A case names the filter, its arguments, the text and the expected
 * offers. The pattern is made to fit the whole sentence, so what comes out depends on the filter.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { PackageRule } from '../../../../src/main/language/types'
import { made } from './engine'

test('a match filter keeps, drops or corrects a finding', () => {
  // The numbers are token positions, punctuation included: “Montag, 5. Mai 2025” has Montag at 1,
  // the day at 3, the month at 5 and the year at 6. That day was a Monday, so the finding is
  // dropped; with Dienstag, or a day that does not exist, it stays.
  const DATE = 'weekDay:1 day:\\3 month:5 year:6'
  const cases: [filter: string, args: string, text: string, offers: string[] | null, fix?: string][] = [
    ['DateCheckFilter', DATE, 'Montag, 5. Mai 2025', null],
    ['DateCheckFilter', DATE, 'Dienstag, 5. Mai 2025', []],
    ['DateCheckFilter', DATE, 'Montag, 5. 05 2025', null],
    ['DateCheckFilter', DATE, 'Sonnabend, 4. Jänner 2025', null],
    ['DateCheckFilter', DATE, 'Montag, 31. Februar 2025', []],
    ['DateCheckFilter', DATE, 'Montag, 5. 13 2025', []],
    ['DateCheckFilter', DATE, 'Samstag, 5. Januar 24', null],
    ['DateCheckFilter', 'weekDay:1 date:2', 'Montag 2025-05-05', null],
    ['DateCheckFilter', 'weekDay:1 date:2', 'Freitag 2025-05-05', []],
    ['RemoveUnknownCompoundsFilter', 'part1:1 part2:2', 'Wi Fi', []],
    ['RemoveUnknownCompoundsFilter', 'part1:1 part2:2', 'Haus Gehen', null],
    ['org.rules.PotentialCompoundFilter', 'part1:1 part2:2', 'wi FI', ['WiFI']],
    ['PotentialCompoundFilter', 'part1:1 part2:2', 'wi Fi', ['Wifi']],
    ['PotentialCompoundFilter', 'part1:1 part2:2', 'Haus Mann', ['Haus-mann']],
    ['PotentialCompoundFilter', 'part1:1 part2:2', 'Haus Gehen', null],
    ['ValidWordFilter', 'word1:1 word2:2', 'wi Fi', null],
    ['ValidWordFilter', 'word1:1 word2:2', 'wi x', []],
    ['GermanNumberInWordFilter', 'word:1', '0b', ['ob']],
    ['GermanNumberInWordFilter', 'word:1', 'k4am', ['kam']],
    ['GermanNumberInWordFilter', 'word:1', 'k4xm', null],
    ['EnglishSuppressMisspelledSuggestionsFilter', '', 'ja', ['kam'], 'kam'],
    ['EnglishSuppressMisspelledSuggestionsFilter', '', 'ja', null, 'kxm'],
    ['EnglishSuppressMisspelledSuggestionsFilter', 'suppressMatch:FALSE', 'ja', [], 'kxm'],
    ['EnglishSuppressMisspelledSuggestionsFilter', 'SuppressPostag:VER:.*', 'ja', ['kam'], 'kam'],
    ['EnglishSuppressMisspelledSuggestionsFilter', 'SuppressPostag:VER', 'ja', null, 'kam'],
    ['OrdinalSuffixFilter', '', 'ja', []],
  ]
  for (const [name, args, text, offers, fix] of cases) {
    // Hyphens belong to a word, so 2025-05-05 is one token, while full stops and commas are tokens
    // of their own.
    const sentence = [...text.matchAll(/[\p{L}\d-]+|[.,]/gu)].map(({ 0: word, index }) => ({ text: word, at: index }))
    // The first word must not be the sentence's start, which has no text of its own.
    const elements = sentence.map((_, no) => no ? {} : { pos: 'SENT_START', negatePos: true })
    // The fix goes in only where a case has one.
    const rule: PackageRule = { pattern: { tokens: elements }, filter: true, java: { class: name, args }, ...fix && { fix: [[fix]] } }
    const found = made([rule]).look(sentence, text)
    // null stands for no finding, an empty list for a finding without offers, so the two must not
    // be merged.
    assert.deepEqual(found[0]?.replacements ?? null, offers, `${name} ${args}: ${text}`)
  }
})
