/*
 * Tests the package file and the layer that finds packages by language tag and keeps them once
 * read. A package is a line of JSON followed by its parts end to end, the whole packed with
 * Brotli. The tests share one temporary home that `setHome` switches on and, called without an
 * argument, off again. What has been read stays in memory across calls, so the order of `write`,
 * `forget` and `prepare` is the point of several tests.
 */
import assert from 'node:assert/strict'
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { after, mock, test } from 'node:test'
import { brotliCompressSync, constants } from 'node:zlib'
import { pack, read, readSoon } from '../../../src/main/language/packagefile'
import { forget, here, lexicon, parts, prepare, setHome, spelling, where } from '../../../src/main/language/packages'
import type { Package } from '../../../src/main/language/types'

const data = mkdtempSync(join(tmpdir(), 'calvenor-packages-'))
// Packages are looked for in the folder "lang" below the home, not in the home itself.
mkdirSync(join(data, 'lang'))
after(() => rmSync(data, { recursive: true, force: true }))
const file = (name: string) => join(data, 'lang', name)
const bytes = (text: string) => new TextEncoder().encode(text)
/**
 * Gives the reason of a refused package or its parts as text, so both outcomes compare as plain
 * values.
 */
const texts = (made: Package | { error: string }) => 'error' in made ? made.error : Object.entries(made.parts).map(([name, part]) => `${name}=${Buffer.from(part)}`)

test('a package gives back the parts it was written with, and its header', async () => {
  // A part that is null or empty is left out of the file. The line break inside "tags" is
  // harmless, since the header ends at the first one and the parts are cut by length.
  writeFileSync(file('de-DE.pack'), pack({ tag: 'de-DE', rules: [], sep: 43 }, { tags: bytes('a\nb'), forms: null, aff: new Uint8Array(), dic: bytes('ä') }))
  const made = read(file('de-DE.pack'))
  assert.deepEqual(texts(made), ['tags=a\nb', 'dic=ä'])
  // Lengths are counted in bytes, so the single letter "ä" has 2.
  assert.deepEqual((made as Package).head, { tag: 'de-DE', rules: [], sep: 43, parts: { tags: 3, dic: 2 } })
  assert.deepEqual(await readSoon(file('de-DE.pack')), made)
})

test('a file that is no whole package is refused with the reason', () => {
  // The row with an empty reason is the smallest package that passes. For the separator 0 and 128
  // are both refused, as are fractions and null.
  for (const [text, wanted] of [
    ['{}', 'no header line'], ['{\n', /^the header is no JSON: /], ['null\n', 'the package names no parts'], ['[]\n', 'the package names no parts'],
    ['{"parts":{}}\n', 'no rules in the package'], ['{"parts":{},"rules":[]}\n', ''],
    ...['0', '128', '95.5', 'null'].map(sep => [`{"parts":{},"rules":[],"sep":${sep}}\n`, `the separator is no byte: ${sep}`] as const),
    ['{"parts":{"a":-1},"rules":[]}\n', 'a part has no length'], ['{"parts":{"a":1},"rules":[]}\n', 'the parts do not fill the file'],
    ['{"parts":{"a":1},"rules":[]}\nab', 'the parts do not fill the file'],
  ] as const) {
    // The text is packed properly, so the refusal comes from its contents and not from Brotli.
    writeFileSync(file('x.pack'), brotliCompressSync(text))
    const { error = '' } = read(file('x.pack')) as { error?: string }
    if (typeof wanted === 'string') assert.equal(error, wanted, text)
    else assert.match(error, wanted)
  }
  const whole = pack({ rules: [] }, { dic: bytes('Wort '.repeat(99)) })
  // Four bytes off the end leave a stream that breaks off, which has to be reported as an error
  // and not thrown.
  writeFileSync(file('x.pack'), whole.subarray(0, -4))
  assert.ok('error' in read(file('x.pack')))
  // Zeros pack so well that the file is tiny while its contents are one byte more than 64 MiB.
  // Quality 1 keeps the packing quick.
  writeFileSync(file('x.pack'), brotliCompressSync(Buffer.alloc(64 * 1024 * 1024 + 1), { params: { [constants.BROTLI_PARAM_QUALITY]: 1 } }))
  assert.ok('error' in read(file('x.pack')))
  assert.ok('error' in read(file('missing.pack')))
})

test('a downloaded package is found by its tag alone, read once, and anew once forgotten', async () => {
  assert.equal(here('xx-XX'), false)
  setHome(data)
  const write = (word: string) => writeFileSync(file('xx-XX.pack'), pack({ rules: [] }, { aff: bytes('SET'), dic: bytes(word) }))
  assert.deepEqual(parts('xx-XX'), { error: 'no package for xx-XX' })
  write('eins')
  assert.equal(where('xx-XX'), file('xx-XX.pack'))
  // The tag has to match letter by letter. "../lang/xx-XX" would lead to the very file that exists
  // and still gives null, so a tag cannot carry a path.
  for (const tag of ['xx_XX', 'XX-xx', '../lang/xx-XX', null, undefined]) assert.equal(where(tag), null)
  const said = () => Buffer.from((spelling('xx-XX') as { dic: Uint8Array }).dic).toString()
  assert.equal(said(), 'eins')
  write('zwei')
  // The package was read once and is kept, so the new file goes unnoticed until `forget`.
  assert.equal(said(), 'eins')
  forget('xx-XX')
  const ahead = prepare('xx-XX')
  await Promise.all([ahead, prepare('xx-XX')])
  write('drei')
  // `prepare` has already read "zwei", and the two calls at the same time do not disturb each
  // other.
  assert.equal(said(), 'zwei')
  forget()
  const late = prepare('xx-XX')
  write('vier')
  // `forget` comes while the reading is still under way. The late result must not be kept,
  // otherwise the last line would get an old word in place of "fünf".
  forget('xx-XX')
  await late
  write('fünf')
  assert.equal(said(), 'fünf')
  writeFileSync(file('xx-XX.pack'), pack({ rules: [] }, { tags: bytes('x') }))
  forget('xx-XX')
  assert.deepEqual(spelling('xx-XX'), { error: 'the package for xx-XX carries no dictionary' })
  setHome()
  assert.equal(where('xx-XX'), null)
})

test('a download that was damaged since does not hide the package that was shipped', async () => {
  setHome(data)
  writeFileSync(file('en-US.pack'), 'torn')
  // The damaged download is passed over for the shipped package. After `forget`, `spelling` has to
  // find the same way without `prepare`.
  assert.equal(await prepare('en-US'), true)
  forget('en-US')
  assert.ok('dic' in spelling('en-US'))
  setHome()
})

test('a word list that does not open costs a line in the log and nothing else', () => {
  const log = mock.method(console, 'error', () => {}).mock
  setHome(data)
  // A missing list is normal and stays out of the log, so the count below is 1 and not 2.
  assert.equal(lexicon('xx-XX'), null)
  writeFileSync(file('xx-XX.lexicon'), 'no Brotli')
  assert.equal(lexicon('xx-XX'), null)
  assert.equal(log.callCount(), 1)
  assert.match(String(log.calls[0].arguments[0]), /^\[lexicon\] the list for xx-XX will not open: ./)
  // The failure is not remembered: a good file in the same place is read at the next call.
  writeFileSync(file('xx-XX.lexicon'), brotliCompressSync('Käthe\n'))
  assert.equal(lexicon('xx-XX'), 'Käthe\n')
})
