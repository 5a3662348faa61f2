import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openSheet } from '../../kit/sheet'
import { motley } from './chapters'
import type { Volume } from './fixture'

const VOLUMES: Volume[] = [
  { pageFormat: 'paperback' },
  { pageFormat: 'paperback', typeset: { orphans: true, bookFont: 'ebgaramond' } },
  { pageFormat: 'large', chapterHead: 'both', typeset: { lineHeight: 1, bookSize: 8.5 } },
  { kind: 'binder', pageFormat: 'a4', typeset: { outlineHeads: true, outlineFigures: true, orphans: true } },
  { kind: 'binder', pageFormat: 'a5', typeset: { lineHeight: 2.5, footLead: 1.5 } },
  { pageFormat: 'digest', paragraphs: 'space', typeset: { bookSize: 15, bookFont: 'literata' } },
]

test('a chapter stands on its sheets with nothing missing, doubled or cut off', async t => {
  const sheet = await openSheet('test/window/pour/fixture.ts')
  t.after(() => sheet.close())
  for (let seed = 1; seed <= 24; seed++) {
    const volume = VOLUMES[seed % VOLUMES.length]
    const doc = motley(seed, 30)
    await sheet.run((doc, volume) => window.t.pourWhole(doc, volume), doc, volume)
    const faults = await sheet.run(doc => window.t.faultsOn(doc), doc)
    assert.deepEqual(faults, [], `chapter ${seed} on ${JSON.stringify(volume)}`)
  }
  assert.deepEqual(sheet.lines.filter(line => !line.includes('404')), [])
})
