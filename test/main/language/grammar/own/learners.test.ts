import assert from 'node:assert/strict'
import { test } from 'node:test'
import { load } from '../../../../../src/main/language'
import { isFault } from '../../../../../src/main/language/packagefile'

const speaker = load('en-US')
assert.ok(!isFault(speaker))

/** What learners of English write, by kind, with what is wrong and what is offered first. */
const FAULTS: Record<string, string> = {
  'a counted noun without an article': `
    My sister is [dentist > a dentist] and works in a hospital.
    We have [small garden > a small garden] behind the house.
    I always use [dictionary > a dictionary] when I read.
    He was waiting for us at [airport > the airport].
    [Laptop > The laptop] is too expensive for me.`,
}

test('mistakes of learners are found, and the right words are offered first', () => {
  const wrong: string[] = []
  for (const [kind, rows] of Object.entries(FAULTS)) {
    for (const row of rows.trim().split('\n').map(line => line.trim())) {
      const text = row.replace(/\[(.+?) > .*?\]/g, '$1')
      let [said, end] = ['', 0]
      for (const { at, length, replacements } of speaker.check(text)) {
        said += `${text.slice(end, at)}[${text.slice(at, at + length)} > ${replacements[0]}]`
        end = at + length
      }
      if (said + text.slice(end) !== row) wrong.push(`${kind}: ${row}, found ${said}${text.slice(end)}`)
    }
  }
  assert.deepEqual(wrong, [])
})

/** What looks like such a mistake and is none. */
const GOOD = `
  He went to bed, and she stayed at home with pen in hand.
  They went from door to door and from house to house.
  She was captain of the ship, and he was king.
  For example, we go to town by car or on foot.
`
test('good sentences that look like them are left alone', () => {
  const found = GOOD.trim().split('\n').flatMap(line => speaker.check(line.trim()).map(({ rule, at, length }) => `${rule}: ${line.trim().slice(Math.max(0, at - 20), at)}[${line.trim().slice(at, at + length)}]`))
  assert.deepEqual(found, [])
})
