import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import type { AddonRow } from '../../../src/common/addons'
import { fits, readManifest, satisfies } from '../../../src/main/addons/packages'
import { BUILD } from '../../../src/main/place'
import { manifest, need } from './room'

const read = (fields: object, lang = 'en') => readManifest(JSON.stringify(manifest(fields)), '1.2.3', lang)
/** The code of the refusal and the field it names; '' where the manifest is accepted. */
const fault = (text: string) => {
  const reading = readManifest(text, '1.2.3')
  return reading.ok ? '' : [reading.error.code, reading.error.field].filter(Boolean).join(' ')
}
const row = (fields: object) => ({ id: 'a', type: 'switch', label: 'A', default: true, ...fields })
const number = { type: 'number', default: 5, min: 1, max: 9 }
const settings = (...rows: unknown[]) => ({ settings: { rows } })
const [paper] = JSON.parse(readFileSync(join(BUILD.root, 'src/assets/palettes.json'), 'utf8'))
const theme = { id: 'night', name: 'Night', light: paper.light, dark: paper.dark }
const font = (cuts: object) => ({ fonts: [{ id: 'serif', name: 'Serif', cuts }] })

test('a manifest is refused for one fault, the first', () => {
  const wholes = [['{', 'CX001'], ['[]', 'CX002'], ['null', 'CX002'], ['{}', 'CX003 id'], ['{"tittle":1}', 'CX004 tittle'], ['{"a b":1}', 'CX004'], [`\uFEFF${JSON.stringify(manifest())}`, '']]
  for (const [text, wanted] of wholes) assert.equal(fault(text), wanted, text)
  const cases: [fields: object, wanted: string][] = [
    [{ $schema: 7 }, ''],
    ...['a.bcd', 'ab.cd.ef', 'Ab.cd', 'ab.part', `ab.${'c'.repeat(62)}`].map((id): [object, string] => [{ id }, 'CX002 id']),
    [{ id: 'ab.party' }, ''],
    [{ title: '😀'.repeat(39) + 'a' }, ''],
    ...['a'.repeat(41), ' ', '😀', 'a\nb', 'a\u202eb', '\ud800a', {}, { 'de-DE': 'a' }].map((title): [object, string] => [{ title }, 'CX002 title']),
    [{ author: { en: 'A' } }, 'CX002 author'],
    [{ version: '1.2' }, 'CX002 version'],
    [{ version: '01.2.3' }, ''],
    [{ engines: { writing: '1.0.0' } }, 'CX002 engines'],
    [{ engines: { other: '>=1.0.0' } }, 'CX008 engines'],
    [{ engines: { other: '>=1.0.0' }, icon: 'A' }, 'CX002 icon'],
    [{ needs: ['net'] }, 'CX016 needs'],
    [{ needs: [{ need: 'net' }] }, 'CX016 needs'],
    [{ needs: [need('net'), need('net')] }, 'CX002 needs'],
    [{ needs: [need('disk')] }, 'CX002 needs'],
    [{ needs: [need('net', '!')] }, 'CX002 needs'],
    [{ platforms: ['desktop', 'desktop'] }, 'CX002 platforms'],
    [{ settings: [] }, 'CX017 settings'],
    [{ settings: {} }, 'CX002 settings'],
    [settings(), 'CX002 settings'],
    [settings(row({}), row({})), 'CX002 settings'],
    [settings(row({ first: true, group: 'G', hint: 'H' })), ''],
    [settings(row({ type: 'path' })), 'CX002 settings'],
    [settings(row({ options: [] })), 'CX002 settings'],
    [settings(row({ ...number, offer: [1, 9] })), ''],
    [settings(row({ ...number, offer: [10] })), 'CX002 settings'],
    [settings(row({ ...number, default: 10 })), 'CX002 settings'],
    [settings(row({ type: 'text', default: '' })), ''],
    [settings(row({ type: 'text', default: 'a\n' })), 'CX002 settings'],
    [settings(row({ type: 'segment', default: 'a', options: [{ value: 'a', label: 'A' }, { value: 'a', label: 'B' }] })), 'CX002 settings'],
    [{ book: { rows: [row({})] } }, 'CX002 book'],
    [{ book: { category: { title: 'B' }, rows: [row({ first: true })] } }, 'CX002 book'],
    [{ book: { category: { title: 'B' }, rows: [row({})] } }, ''],
    [{ worker: false }, 'CX002 worker'],
    [{ panel: { icon: 'map', label: 'A' } }, 'CX002 panel'],
    [{ themes: [theme] }, ''],
    [{ themes: [{ ...theme, light: { ...paper.light, extra: '#000000' } }] }, 'CX002 themes'],
    [font({ regular: 'fonts/a.woff2', bold: 'b.woff2' }), ''],
    [font({ bold: 'b.woff2' }), 'CX019 fonts'],
    ...[{ regular: 'F/A.woff2', bold: 'f/a.woff2' }, { regular: '../x.woff2' }, { regular: 'x.WOFF2' }, { regular: '.x.woff2' }, { regular: `${'a/'.repeat(8)}b.woff2` }, {}]
      .map((cuts): [object, string] => [font(cuts), 'CX002 fonts']),
    [{ provides: ['places'], needs: [need('writing:read')] }, 'CX020 provides'],
    [{ provides: ['places'], worker: true }, ''],
    [{ uses: { 'maps.atlas': '>=1.0.0' } }, 'CX002 uses'],
    [{ uses: { 'maps.globe': '1.0.0' } }, 'CX002 uses'],
  ]
  for (const [fields, wanted] of cases) assert.equal(fault(JSON.stringify(manifest(fields))), wanted, JSON.stringify(fields))
})

test('what misses a contrast is named as it was measured, never rounded up to what it missed', () => {
  const reading = read({ themes: [{ ...theme, dark: { ...paper.dark, dim: paper.dark.page } }] })
  assert.ok(!reading.ok)
  assert.deepEqual(reading.error, { code: 'CX018', field: 'themes', contrast: { theme: 'night', mode: 'dark', fg: 'dim', bg: 'page', ratio: 1, min: 4.5 } })
})

test('an accepted manifest speaks one language, and one for a later program still has its card', () => {
  const both = (text: string) => ({ de: `${text} (de)`, it: `${text} (it)` })
  const reading = read({ title: both('T'), needs: [need('net', both('W'))], settings: { category: { title: both('C') }, rows: [row({ label: both('L'), hint: both('H') })] }, panel: { icon: 'map', label: both('P'), about: 'a' } }, 'it')
  assert.ok(reading.ok)
  const { title, needs, settings, panel, platforms } = reading.manifest
  assert.deepEqual([title, needs[0].why, settings!.category!.title, settings!.rows[0].label, settings!.rows[0].hint, panel!.label], ['T', 'W', 'C', 'L', 'H', 'P'].map(text => `${text} (it)`))
  assert.deepEqual(platforms, ['desktop'])
  const english = read({ title: both('T') })
  assert.equal(english.manifest?.title, 'T (de)', 'without a text in the language or in English it is the first')

  const late = read({ engines: { writing: '>=1.10.0' } })
  assert.ok(!late.ok)
  assert.deepEqual([late.error, late.manifest?.title], [{ code: 'CX005', need: '1.10.0' }, 'Atlas'])
})

test('versions compare by number, and a value fits its row or does not', () => {
  assert.deepEqual([['1.10.0', '>=1.9.0'], ['1.2.3', '>=1.2.3'], ['1.2.2', '>=1.2.3'], ['1.2', '>=1.0.0'], ['1.2.3', '1.0.0']].map(([version, range]) => satisfies(version, range)), [true, true, false, false, false])
  const select = row({ type: 'select', default: 'a', options: [{ value: 'a', label: 'A' }] }) as AddonRow
  const whole = row(number) as AddonRow
  assert.deepEqual([fits(select, 'a'), fits(select, 'b'), fits(whole, 3), fits(whole, 2.5), fits(whole, 10)], [true, false, true, false, false])
})
