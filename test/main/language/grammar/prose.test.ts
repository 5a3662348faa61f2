/*
 * Runs correct prose, line by line, through the package's rules, the sentence opener and the
 * tagged rules, for German also through `own`, and expects silence. A finding here is a false
 * alarm.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { load } from '../../../../src/main/language/speakers'
import { opener, own, tagged } from '../../../../src/main/language/grammar/own'
import { isFault } from '../../../../src/main/language/packagefile'
import { BUILD } from '../../../../src/main/place'

// Prose without a mistake in it: openings of old novels, then newer pages, then single sentences that are easily misread.
for (const tag of ['de-DE', 'en-US']) {
  test(`nothing is found in good prose (${tag})`, () => {
    const speaker = load(tag)
    assert.ok(!isFault(speaker))
    // Each alarm is printed with up to 30 characters in front of it. `Math.max` matters near the
    // start of a line, where a negative index would make `slice` count from the end.
    const found = readFileSync(join(BUILD.root, `test/main/language/grammar/prose/${tag.slice(0, 2)}.txt`), 'utf8').split('\n').flatMap(text =>
      [...speaker.check(text), ...tag === 'de-DE' ? own(text) : [], ...opener(text, tag), ...tagged(text, tag, speaker)]
        .map(({ rule, at, length }) => `${rule}: ${text.slice(Math.max(0, at - 30), at)}[${text.slice(at, at + length)}]`))
    assert.deepEqual(found, [])
  })
}
