/*
 * Packs small hand-made engines into a language package, loads it as a speaker and checks what
 * each engine answers. The tests share one temporary home and overwrite the same `de-DE.pack`
 * there, so each lays its own package before asking. `made` does that for them, while `prepare` is
 * tried against `load` to show that both end at one speaker.
 */
import assert from 'node:assert/strict'
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { after, test } from 'node:test'
import { pack } from '../../../src/main/language/packagefile'
import { forget, setHome } from '../../../src/main/language/packages'
import { sentences } from '../../../src/main/language/sentences'
import { load, prepare } from '../../../src/main/language/speakers'
import type { PackageHead, Speaker } from '../../../src/main/language/types'
import { dictionary, synthesiser } from './automata'
import { gis } from './models'

const data = mkdtempSync(join(tmpdir(), 'calvenor-speakers-'))
mkdirSync(join(data, 'lang'))
after(() => rmSync(data, { recursive: true, force: true }))
setHome(data)

const ROWS = ['Haus Haus SUB', 'Hund Hund SUB', 'bellt bellen VER']
/**
 * The `Z` ends up on the end of the tag: a lookup gives `SUBZ`, unless the package says `freq:
 * true`, which yields `SUB`.
 */
const tags = dictionary(ROWS, '_', 'Z')
const chunk = gis(['O', 'B-NP'], { 't0=SUB': { 'B-NP': 3 } })
const pos = gis(['SUB', 'X'], { 'w=Hund': { SUB: 3 } })
const tagdict = Buffer.from('<entry tags="X"><token>bellt</token></entry>')

/**
 * `load` hands out the speaker it already built, so `forget` must stand between writing the new
 * package and loading it.
 */
function made(head: Partial<PackageHead>, parts: Record<string, Uint8Array>): Speaker & { error?: string } {
  writeFileSync(join(data, 'lang/de-DE.pack'), pack({ tag: 'de-DE', rules: [], ...head }, parts))
  forget('de-DE')
  return load('de-DE') as Speaker & { error?: string }
}

test('a package becomes the engines it brings, once', () => {
  const rule = { id: 'HUND', message: 'Wau', pattern: { tokens: [{ text: 'Hund' }, { posRe: 'VER.*' }] } }
  const speaker = made({ freq: true, version: '7', rules: [rule] }, { tags, forms: synthesiser(ROWS), chunk, pos, tagdict })
  assert.equal(speaker.error, undefined)
  assert.equal(load('de-DE'), speaker)
  assert.deepEqual([speaker.tag, speaker.version, speaker.dict.lookup('Hund'), speaker.synth?.forms('Hund', 'SUB')], ['de-DE', '7', [{ lemma: 'Hund', tag: 'SUB' }], ['Hund']])
  assert.deepEqual(speaker.pos?.of(['Hund', 'bellt']), ['SUB', 'X'])
  assert.deepEqual(speaker.chunk?.of(['Hund'], ['SUB']), [['B-NP-singular', 'E-NP-singular']])
  // `Hund` starts at 4 and `Hund bellt` is 10 characters long, so the match spans both tokens and
  // leaves out the full stop.
  assert.deepEqual(speaker.check('Der Hund bellt.').map(({ at, length, rule }) => [at, length, rule]), [[4, 10, 'HUND']])

  // An empty chunker part counts as none, and a part-of-speech model without its `tagdict` is not
  // used either.
  const bare = made({}, { tags, chunk: new Uint8Array(), pos })
  assert.notEqual(bare, speaker)
  assert.deepEqual([bare.synth, bare.chunk, bare.pos, bare.dict.lookup('Hund')[0].tag], [null, null, null, 'SUBZ'])
})

test('a language built ahead lets others have their turn, and a question meanwhile waits for nothing', async () => {
  made({}, { tags, chunk, pos, tagdict })
  forget('de-DE')
  let turns = 0
  // Each turn books the next and keeps its handle in `timer`, so clearing the latest one ends the
  // chain. The count can pass 2 only if the build gives way to the event loop.
  const turn = () => { turns++; timer = setImmediate(turn) }
  let timer = setImmediate(turn)
  const ahead = Promise.all([prepare('de-DE'), prepare('de-DE')])
  // Asked while both preparations are still pending, `load` answers synchronously, and its speaker
  // is the one still held when they finish.
  const early = load('de-DE')
  assert.deepEqual(await ahead, [true, true])
  clearImmediate(timer)
  assert.ok(turns > 2, `${turns} turns`)
  assert.equal(load('de-DE'), early)
  assert.equal(await prepare('en-GB'), false)
})

test('the switches of a comparison run hold for the next build', () => {
  // The switches must be set before `made` builds. They win over the package: the tag keeps its
  // `Z` despite `freq: true`, and `pos` is null although model and `tagdict` are both there.
  process.env.CALVENOR_KEEP_FREQ = process.env.CALVENOR_NO_POSTAGS = 'on'
  const speaker = made({ freq: true }, { tags, pos, tagdict })
  assert.deepEqual([speaker.dict.lookup('Hund')[0].tag, speaker.pos], ['SUBZ', null])
  delete process.env.CALVENOR_KEEP_FREQ
  delete process.env.CALVENOR_NO_POSTAGS
})

test('cut rules come and go with the package', () => {
  const count = () => sentences('Am 3. Mai kam er.', 'de-DE').length
  // The rule cuts after the full stop and space of `3. `, giving two sentences. Without `srx` the
  // same text is one again, so the old rules must not linger.
  made({ srx: [{ cut: true, at: '(?<=\\. )' }] }, { tags })
  assert.equal(count(), 2)
  made({}, { tags })
  assert.equal(count(), 1)
})

test('what cannot be built is answered with the reason and tried again', () => {
  for (const [parts, why] of [
    [{}, 'not an FSA'], [{ tags: chunk }, 'not an FSA'],
    [{ tags, chunk: Buffer.from('\0\x03XYZ') }, 'the chunker model: not a GIS model but "XYZ"'],
    [{ tags, pos: Buffer.from('\0\x03XYZ'), tagdict }, 'the part-of-speech model: not a GIS model but "XYZ"'],
  ] as const) assert.equal(made({}, parts as unknown as Record<string, Uint8Array>).error, why)
  assert.equal(typeof made({}, { tags, chunk: chunk.subarray(0, 20) }).error, 'string')
  assert.equal(made({}, { tags }).error, undefined)
  assert.deepEqual(load('en-GB'), { error: 'no package for en-GB' })
})
