/*
 * Checks that reading the typefaces of add-ons stays cheap while their files are still to be
 * unpacked. Twelve fonts are laid on a shelf and switched on, the first reading comes back before
 * all are judged, and later readings find the rest. The verdicts end up in addonfaces.json, and a
 * shelf opened again on the same data folder has to take them from there.
 */
import assert from 'node:assert/strict'
import { randomBytes } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { test } from 'node:test'
import { facesNow, onMoved, toggle } from '../../../src/main/addons/packages'
import { until } from '../../kit/hands'
import { shipped, woff2 } from '../../kit/typefaces'
import { manifest, openShelf } from './room'

/** What one reading of the shelf costs all threads of the program, in seconds. */
function cost(): number {
  // CPU time of the whole process is measured, not time on the clock, so work moved to another
  // thread would count too.
  const before = process.cpuUsage()
  facesNow()
  const { user, system } = process.cpuUsage(before)
  return (user + system) / 1e6
}

test('typefaces that unpack to many times their size hold nobody up, and each is judged once', async () => {
  const shelf = openShelf()
  // One that swells still more is none.
  const swollen = woff2({ ...shipped('lato'), zero: Buffer.concat([randomBytes(7e5), Buffer.alloc(60 * 2 ** 20)]) })
  // Zeros pack to almost nothing, so less than a million bytes unpack to over sixty times as much.
  assert.ok(swollen.length < 1e6)
  const lay = (where: typeof shelf, fonts: { cuts: { regular: string } }[]) => {
    for (const { cuts } of fonts) where.lay(`addons/maps.atlas/${cuts.regular}`, swollen)
    where.lay('addons/maps.atlas/addon.json', manifest({ fonts }))
    toggle('maps.atlas', true, true)
  }
  const fonts = Array.from({ length: 12 }, (_, at) => ({ id: `f${at}`, name: `Face ${at}`, cuts: { regular: `${at}.woff2` } }))
  lay(shelf, fonts)
  let told = 0
  onMoved({ themes() {}, faces() { told++ } })
  const added = () => facesNow().filter(face => 'owner' in face)
  assert.ok(cost() < 1)
  // Fewer than twelve here shows that the first reading did not wait for every verdict.
  assert.ok(added().length < 12)
  await until('all of them', () => added().length === 12)
  assert.ok(told >= 2)
  const kept = shelf.at('addonfaces.json')
  await until('what is kept', () => existsSync(kept) && Object.keys(JSON.parse(readFileSync(kept, 'utf8')).faces).length === 12)
  // The next start believes it.
  shelf.lay('addonfaces.json', readFileSync(kept, 'utf8').replaceAll('"variable":false', '"variable":true').replaceAll('"variable": false', '"variable": true'))
  // This shelf has a single font, so the twelve found below can only belong to the first data
  // folder.
  lay(openShelf(), fonts.slice(0, 1))
  facesNow()
  openShelf({ data: shelf.data })
  assert.deepEqual(added().map(face => (face as { variable?: boolean }).variable), Array(12).fill(true))
})
