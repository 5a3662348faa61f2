/*
 * Tests the spelling calls against real dictionary packages and a project's own `dictionary.json`.
 * Words are checked against the languages asked for and then against the project's list, which may
 * change through `learn` and `forget` or from outside through the file. All tests share one data
 * folder, but each gets a fresh project. The last test replaces the English package, so tests that
 * need the full English dictionary must run before it.
 */
import assert from 'node:assert/strict'
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, mock, test } from 'node:test'
import { brotliCompressSync } from 'node:zlib'
import { pack } from '../../../src/main/language/packagefile'
import { forget as forgetPackage, setHome } from '../../../src/main/language/packages'
import { entry, spelling } from '../../../src/main/language/spelling'
import { onWords } from '../../../src/main/language/spelling/ownwords'
import { fromOutside, json, openRoom, volume } from '../library/room'
import { layLanguages } from './dictionaries'

const { root } = openRoom()
const data = join(root, 'data')
layLanguages(data)
setHome(data)

const { wrong, suggest, which, learn, forget, holds, words, forgetPack } = spelling
const DE = ['de-DE']
const BOTH = ['de-DE', 'en-US']

let count = 0
let project = ''
/**
 * A function, because `project` changes before each test and a path worked out once would point at
 * an old one.
 */
const file = () => join(project, 'dictionary.json')
beforeEach(() => { project = volume(root, `Projekt ${++count}`).project })

test('a word is wrong where none of its languages knows it', async () => {
  // The third column lists the words expected to be wrong, in the order asked. `hand` fails in
  // German, where the noun needs its capital, but passes once English is asked too.
  for (const [langs, asked, wanted] of [
    [DE, 'Haus Hauss hand Donaudampfschifffahrt Vater-Sohn-Gespräch Strasse', 'Hauss hand Strasse'],
    [DE, 'geht’s geht\'s hat\'n gehtt’s geht’sss l’homme', 'gehtt’s geht’sss l’homme'],
    [['en-US'], 'don’t Haus colour I’ve recieve', 'Haus colour recieve'],
    [BOTH, 'house Haus hand housee', 'housee'],
    // A language no volume can be written in counts as the default one, and so does none.
    [['../../etc'], 'house Haus', 'house'], ['en-US', 'house Haus', 'house'], [[], 'Haus', ''],
  ] as const) assert.deepEqual((await wrong(null, langs, asked.split(' '))).join(' '), wanted, asked)
  assert.deepEqual(await wrong(null, DE, []), [])
})

test('corrections come likeliest first, each once', async () => {
  // `place` is the last index at which the wanted word may stand: 0 demands the first suggestion,
  // 1 also allows the second.
  for (const [langs, word, wanted, place] of [
    [DE, 'nähmlich', 'nämlich', 0], [BOTH, 'recieve', 'receive', 0], [BOTH, 'Rytmus', 'Rhythmus', 1], [DE, 'strasse', 'Straße', 0], [DE, 'Packet', 'Paket', 0], [['en-US'], 'dont’t', 'don’t', 0], [DE, 'Vater-Son-Gespräch', 'Vater-Sohn-Gespräch', 0],
  ] as const) {
    const found = await suggest(null, langs, word)
    const at = found.indexOf(wanted)
    assert.ok(at >= 0 && at <= place, `${word}: ${found}`)
    assert.equal(new Set(found).size, found.length)
  }
  learn(project, 'Tharekian')
  assert.equal((await suggest(project, DE, 'Tharekain'))[0], 'Tharekian')
  assert.deepEqual(await suggest(null, DE, null), [])
})

test('a paragraph is in the language that knows most of its words', async () => {
  assert.equal(await which(null, BOTH, 'the old man was in the house'.split(' ')), 'en-US')
  assert.equal(await which(null, BOTH, 'der alte Mann war in dem Haus mit Steve'.split(' ')), 'de-DE')
  // With no words to count, the first language named wins; with no languages named, the answer is
  // `de-DE`.
  assert.equal(await which(null, ['en-US', 'de-DE'], []), 'en-US')
  assert.equal(await which(null, null, ['house']), 'de-DE')
})

test('a word taken into the project is known at once, in every language, until it is handed back', async () => {
  const asked = ['Tharek', 'THAREK', 'tharek', 'schlumpft', 'Schlumpft', 'SCHLUMPFT']
  assert.deepEqual(await wrong(project, DE, asked), asked)
  // `null` means nothing had to change, here because `Tharek` is already in the list; `true` means
  // the word was stored.
  assert.deepEqual([learn(project, 'Tharek'), learn(project, 'schlumpft'), learn(project, 'Älrik'), learn(project, 'Tharek')], [true, true, true, null])
  // A learned word also passes in capitals, and one learned in small letters with a capital first
  // letter too. `Tharek` was learned with its capital, so `tharek` stays wrong.
  for (const langs of [DE, ['en-US'], BOTH]) assert.deepEqual(await wrong(project, langs, asked), ['tharek'])
  assert.deepEqual(await wrong(project, DE, ['Thareks', 'Tharek’s', 'THAREKS', 'Tharekn', 'thareks']), ['Tharekn', 'thareks'])
  // The order is alphabetical for a reader, not by character code, which would put `Älrik` last.
  assert.deepEqual(words(project), ['Älrik', 'schlumpft', 'Tharek'])
  assert.deepEqual(json(file()), { format: 1, words: ['Älrik', 'schlumpft', 'Tharek'] })
  // `holds` asks for the exact entry: `THAREK` passes the check above but is not itself in the
  // list.
  assert.deepEqual([holds(project, 'Tharek'), holds(project, 'THAREK'), holds(null, 'Tharek')], [true, false, false])

  assert.deepEqual([forget(project, 'Tharek'), forget(project, 'Tharek')], [true, null])
  assert.deepEqual(await wrong(project, DE, ['Tharek']), ['Tharek'])
  // Refused as words: empty text, text with a space, 101 characters, a control character and
  // values that are not strings. They give `null`, as does a folder that is no project.
  for (const word of ['', 'zwei Wörter', 'x'.repeat(101), 'a\u0007', null, 7]) assert.equal(learn(project, word), null)
  assert.equal(learn(join(root, 'elsewhere'), 'Wort'), null)
})

test('the project\'s words follow the file, and one that does not read is never written over', async () => {
  const warn = mock.method(console, 'warn', () => {}).mock
  mock.method(console, 'error', () => {})
  const heard: string[] = []
  onWords(word => heard.push(word))
  learn(project, 'Tharek')
  learn(project, 'Orrin')
  // The outside version adds `Mirwen` and drops `Orrin`, and the listener hears of those two and
  // not of `Aldor`, learned here. The unknown field `later` must survive the next write.
  fromOutside(file(), { format: 1, words: ['Tharek', 'Mirwen'], later: 'kept' })
  assert.equal(holds(project, 'Mirwen'), true)
  assert.equal(learn(project, 'Aldor'), true)
  // The listener is told after the current turn, so the list is compared one turn later.
  await new Promise(setImmediate)
  assert.deepEqual(heard, ['Mirwen', 'Orrin'], 'only what another device did')
  assert.deepEqual(json(file()), { format: 1, words: ['Aldor', 'Mirwen', 'Tharek'], later: 'kept' })

  // Cut-off JSON, an array and a foreign format number all count as unreadable. Changes then
  // return `false`, the file stays byte for byte, and the words last read remain in force.
  for (const broken of ['{"words": ["Aldor"', '[]', '{"format":2,"words":[]}']) {
    fromOutside(file(), broken)
    assert.deepEqual([learn(project, 'Neu'), forget(project, 'Aldor')], [false, false])
    assert.equal(readFileSync(file(), 'utf8'), broken)
    assert.deepEqual([holds(project, 'Aldor'), holds(project, 'Neu')], [true, false])
  }
  assert.ok(warn.callCount())
  fromOutside(file(), { format: 1, words: ['Aldor', 'Mirwen'] })
  assert.equal(holds(project, 'Mirwen'), true)
  rmSync(file())
  // A missing file, unlike an unreadable one, does not block writing: the words still in memory
  // are written out together with the new one.
  assert.deepEqual([learn(project, 'Neu'), json(file()).words, forget(project, 'Neu')], [true, ['Aldor', 'Mirwen', 'Neu'], true], 'deleted by a sync client, which lays it anew')
  rmSync(file())
  // A folder under the temporary file's name makes the write fail. The word must then not be held
  // in memory either, or it would seem stored.
  mkdirSync(`${file()}.${process.pid}.tmp`)
  assert.equal(learn(project, 'Neu'), false)
  assert.equal(holds(project, 'Neu'), false)
})

test('an entry of the dictionary is told from a form built of one', () => {
  // `Tisches` is an inflected form and `Hausboothafen` a compound; both may be spelled correctly
  // without being entries themselves.
  for (const [word, wanted] of [['Hand', true], ['Tisches', false], ['Haus', true], ['Hausboothafen', false], ['Han', false], ['', false]] as const) assert.equal(entry('de-DE', word), wanted, word)
  assert.equal(entry('xx-XX', 'Hand'), false)
})

test('a newer package and its word list are taken up, and a language without one is not checked', async () => {
  // The suffix rule `S` appends an `s`, so `house/S` admits `house` and `houses`. The first line
  // of the word list must give the number of entries.
  const lay = (...lines: string[]) => writeFileSync(join(data, 'lang/en-US.pack'), pack({ rules: [] }, { aff: Buffer.from('SET UTF-8\nSFX S Y 1\nSFX S 0 s .\n'), dic: Buffer.from(`${lines.length}\n${lines.join('\n')}\n`) }))
  const asked = ['house', 'houses', 'glorps', 'zorps', 'nib']
  lay('house/S')
  forgetPackage('en-US')
  assert.deepEqual(await wrong(null, ['en-US'], asked), ['glorps', 'zorps', 'nib'])
  // `glorp/house` lets `glorp` inflect like `house`, so `glorps` passes; plain `zorp` does not
  // admit `zorps`. The blank line is harmless, and nothing changes until `forgetPack` drops the
  // speller in use.
  writeFileSync(join(data, 'lang/en-US.lexicon'), brotliCompressSync('glorp/house\nzorp\n\nnib'))
  assert.deepEqual(await wrong(null, ['en-US'], asked), ['glorps', 'zorps', 'nib'])
  forgetPack('en-US')
  assert.deepEqual(await wrong(null, ['en-US'], asked), ['zorps'])

  // A package without `aff` and `dic` has nothing to check with, so no word is reported. Asked
  // together with German, it must not excuse `Hauss`.
  writeFileSync(join(data, 'lang/en-US.pack'), pack({ rules: [] }, {}))
  forgetPackage('en-US')
  forgetPack('en-US')
  assert.deepEqual(await wrong(null, ['en-US'], asked), [])
  assert.deepEqual(await wrong(null, BOTH, ['Haus', 'Hauss']), ['Hauss'])
  assert.deepEqual(await suggest(null, ['en-US'], 'hause'), [])
  writeFileSync(join(data, 'lang/en-US.pack'), 'broken')
  assert.deepEqual(await wrong(null, ['en-US'], asked), [])
})
