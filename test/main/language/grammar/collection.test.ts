import assert from 'node:assert/strict'
import { join } from 'node:path'
import { test } from 'node:test'
import { pathToFileURL } from 'node:url'
import { load } from '../../../../src/main/language'
import { isFault } from '../../../../src/main/language/packagefile'
import { BUILD } from '../../../../src/main/place'

type Row = [id: string, finds: string, offers: string, spares: string, sparesToo: string]
const { cases }: { cases: Record<string, Row[]> } = await import(pathToFileURL(join(BUILD.root, 'tools/lang/rules/cases.mjs')).href)

for (const [tag, rows] of Object.entries(cases)) {
  test(`every rule of the ${tag} package finds its mistake and leaves good sentences alone`, () => {
    const speaker = load(tag)
    assert.ok(!isFault(speaker), isFault(speaker) ? speaker.error : '')
    assert.deepEqual(speaker.dropped, [])
    assert.deepEqual(speaker.rules.map(rule => rule.id), rows.map(([id]) => id))
    const wrong: string[] = []
    rows.forEach(([id, marked, offers, ...spared]) => {
      const text = marked.replace(/[[\]]/g, '')
      const found = speaker.check(text).filter(({ rule }) => rule === id)
        .map(({ at, length, replacements }) => `${text.slice(0, at)}[${text.slice(at, at + length)}]${text.slice(at + length)} > ${replacements.join('|')}`)
      if (found.join() !== `${marked} > ${offers}`) wrong.push(`${id}: ${marked} > ${offers}, found ${found.join() || 'nothing'}`)
      for (const good of spared) for (const { rule } of speaker.check(good)) wrong.push(`${rule} speaks in: ${good}`)
    })
    assert.deepEqual(wrong, [])
  })
}
