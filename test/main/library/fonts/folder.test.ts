/*
 * Tests typefaces through the doors a window uses: `look` sorts picked files, `add` copies a plan
 * of cuts into a folder per family, `list` reads those folders, `remove` bins one and `usage`
 * finds the volumes that name it. The fonts are made by renaming a shipped one and packing it as
 * sfnt or woff2. Each test has its own room and font folder, while the stage is shared and
 * therefore emptied before each test.
 */
import assert from 'node:assert/strict'
import { execFileSync } from 'node:child_process'
import { existsSync, mkdirSync, readdirSync, readFileSync, truncateSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, test } from 'node:test'
import { fontDoors } from '../../../../src/main/doors/fonts'
import { createChapter, setBook } from '../../../../src/main/library'
import { ground } from '../../../../src/main/library/ground'
import { renamed, sfnt, shipped, woff2 } from '../../../kit/typefaces'
import { openStage } from '../../doors/stage'
import { codeOf, docOf, fine, openRoom, volume } from '../room'

const { list, look, add, remove, usage } = fontDoors.fonts
const stage = openStage()
let room: ReturnType<typeof openRoom>
let folder: string

/**
 * Gives real font data under another family name; weight and style pick the shipped cut it is made
 * from.
 */
const cut = (family: string, weight = 400, style = 'normal') => renamed(shipped('lato', weight, style), family)
/** Lays a font file where an author would pick it up. */
function file(name: string, bytes: Uint8Array): string {
  const path = join(room.root, name)
  writeFileSync(path, bytes)
  return path
}
/**
 * Null means there is no folder, as opposed to an empty list for a folder with nothing in it.
 */
const laid = (family: string) => existsSync(join(folder, family)) ? readdirSync(join(folder, family)).sort() : null

beforeEach(() => {
  room = openRoom()
  folder = join(room.root, 'data', 'fonts')
  stage.heard()
})

test('picked files are sorted into families, and what cannot come in says why', () => {
  const upright = file('eins.TTF', sfnt(cut('Birke')))
  const other = file('zwei.otf', sfnt(cut('Ähre', 700, 'italic')))
  const bold = file('drei.woff2', woff2(cut('Birke', 700)))
  const twin = file('vier.ttf', sfnt(cut('Birke', 700)))
  const huge = file('riesig.ttf', Buffer.alloc(0))
  // Extends the empty file to one byte over 64 MiB without having to write that much data.
  truncateSync(huge, 64 * 1024 * 1024 + 1)
  // Mixes what may be picked together: a font cut short by 200 bytes, a second bold, the same file
  // twice, a woff2 named `.ttf`, a missing path and a value that is no path.
  const found = look(stage.page, [
    upright, other, file('halb.ttf', sfnt(cut('Birke')).subarray(0, -200)), bold, file('a.ttc', Buffer.from('ttcf')), twin, upright,
    file('falsch.ttf', woff2(cut('Birke'))), huge, join(room.root, 'weg.ttf'), 7 as never,
  ])
  // `places` gives for each cut the index of the file proposed for it. The first one wins:
  // `drei.woff2` at 1 before its twin at 2, and the upright at 0 before its repeat at 3.
  assert.deepEqual(found.families.map(({ family, files, places }) => [family, files.map(({ name, cut }) => `${name} ${cut}`), places]), [
    ['Birke', ['eins.TTF regular', 'drei.woff2 bold', 'vier.ttf bold', 'eins.TTF regular'], { regular: 0, bold: 1 }],
    ['Ähre', ['zwei.otf bolditalic'], { bolditalic: 0 }],
  ])
  assert.deepEqual(found.refused.map(({ name, code }) => `${name} ${code}`),
    ['halb.ttf broken', 'a.ttc kind', 'falsch.ttf compressed', 'riesig.ttf huge', 'weg.ttf read', '7 kind'])
  // A bare string instead of a list is taken as nothing picked.
  assert.deepEqual(look(stage.page, 'eins.ttf' as never), { families: [], refused: [] })
  assert.equal(existsSync(folder), false, 'looking copies nothing')
})

test('a pipe that calls itself a font is not waited for', { skip: process.platform === 'win32' }, () => {
  // Opening a pipe for reading blocks until somebody writes to it, so a plain open would hang
  // here. `mkfifo` does not exist on Windows, hence the skip.
  const pipe = join(room.root, 'rohr.ttf')
  execFileSync('mkfifo', [pipe])
  assert.deepEqual(look(stage.page, [pipe]).refused.map(({ code }) => code), ['read'])
})

test('a family is copied in, listed by what its files hold, and goes to the recycle bin', async () => {
  assert.deepEqual(list(), [])
  const regular = file('a.TTF', sfnt(cut('Ähre')))
  const bold = file('b.woff2', woff2(cut('Ähre', 700)))
  const added = fine(await add(stage.page, 'Ähre', { regular, bold }))
  assert.deepEqual(stage.kinds(), ['fonts.onChanged'])
  // Files are stored under the name of their cut with the ending in lower case, so `a.TTF` becomes
  // `regular.ttf`.
  assert.deepEqual(laid('Ähre'), ['bold.woff2', 'regular.ttf'])
  assert.deepEqual(readFileSync(join(folder, 'Ähre', 'bold.woff2')), readFileSync(bold))
  // The address is split off because it ends in a query that the test does not fix; only its
  // beginning is checked.
  const { url, ...rest } = added.family.files.bold!
  assert.deepEqual(rest, { name: 'bold.woff2', bytes: readFileSync(bold).length, broken: null, variable: false, missing: [] })
  assert.ok(url.startsWith(`/~file/${encodeURIComponent(join(folder, 'Ähre', 'bold.woff2'))}?`))

  // The font inside still calls itself "Ähre". The folder, and with it the family in the list,
  // goes by the name given to `add`.
  for (const family of ['Birke', 'Alpen']) fine(await add(stage.page, family, { regular }))
  mkdirSync(join(folder, 'Leer'))
  mkdirSync(join(folder, '.new'))
  writeFileSync(join(folder, 'notiz.txt'), '')
  // A second upright beside the `.ttf`. The size expected for "Alpen" is that of the `.ttf` alone.
  writeFileSync(join(folder, 'Alpen', 'regular.otf'), 'never looked at')
  truncateSync(join(folder, 'Birke', 'regular.ttf'), 5000)
  // The order is that of the language, with "Ähre" before "Alpen"; by character codes it would
  // come last. The `.new` folder and the loose text file are left out, an empty family is listed
  // without cuts, and a damaged one stays listed with its reason.
  assert.deepEqual(list().map(({ family, cuts, bytes, files }) => [family, cuts.join(), bytes, files.regular?.broken]), [
    ['Ähre', 'regular,bold', readFileSync(regular).length + rest.bytes, null],
    ['Alpen', 'regular', readFileSync(regular).length, null],
    ['Birke', 'regular', 5000, 'noName'],
    ['Leer', '', 0, undefined],
  ])

  stage.heard()
  assert.deepEqual(await remove(stage.page, 'Birke'), { family: 'Birke' })
  assert.deepEqual([stage.kinds(), room.binned(), laid('Birke')], [['fonts.onChanged'], ['Birke'], null])
  // A name that has already gone is unknown. One that would lead out of the font folder is refused
  // before it is looked up, just like a value that is no string.
  assert.deepEqual([codeOf(await remove(stage.page, 'Birke')), codeOf(await remove(stage.page, '../fonts')), codeOf(await remove(stage.page, null as never))], ['unknown', 'field', 'field'])
  room.refuseBin(true)
  assert.equal(codeOf(await remove(stage.page, 'Alpen')), 'trash')
  assert.deepEqual([stage.kinds(), laid('Alpen')], [[], ['regular.otf', 'regular.ttf']])
})

test('a family takes the place of its older self only when it lies there whole', async () => {
  const first = file('a.ttf', sfnt(cut('Birke')))
  const bold = file('b.ttf', sfnt(cut('Birke', 700)))
  // The plan decides which cut a file serves as: here a bold font is accepted as the italic.
  fine(await add(stage.page, 'Birke', { regular: first, italic: bold }))
  stage.heard()

  const standing = join(folder, 'Birke', 'regular.ttf')
  // Each of these must fail before the standing family is touched. The first has a usable upright
  // and only its second file is missing, so one bad file stops the whole family. The reserved name
  // is refused in capitals too.
  const refusals: [family: unknown, plan: unknown, code: string][] = [
    ['Birke', { regular: standing, bold: join(room.root, 'weg.ttf') }, 'copy'],
    ['Birke', { bold }, 'noRegular'],
    ['Birke', null, 'noRegular'],
    ['Birke', { regular: first, bold: 5 }, 'field'],
    ['Birke', { regular: file('a.pdf', Buffer.alloc(4)) }, 'field'],
    [5, { regular: first }, 'field'],
    ['Bir:ke', { regular: first }, 'char'],
    ['..', { regular: first }, 'trailingDot'],
    ['.NEW', { regular: first }, 'reserved'],
  ]
  for (const [family, plan, code] of refusals) assert.equal(codeOf(await add(stage.page, family as never, plan as never)), code, JSON.stringify([family, plan]))
  room.refuseBin(true)
  assert.equal(codeOf(await add(stage.page, 'Birke', { regular: first })), 'trash')
  room.refuseBin(false)
  // After all refusals there is no event, nothing in the bin and no half-copied folder beside the
  // family.
  assert.deepEqual([stage.kinds(), room.binned(), readdirSync(folder), laid('Birke')], [[], [], ['Birke'], ['italic.ttf', 'regular.ttf']])

  // The upright cut is picked from where it lies: in the folder that is about to be replaced. Two at once share nothing.
  const answers = await Promise.all([add(stage.page, 'Birke', { regular: standing, bold }), add(stage.page, 'Linde', { regular: bold })])
  answers.map(fine)
  // The new family replaces the old one as a whole: the italic is not in the plan, so it is gone.
  assert.deepEqual([room.binned(), readdirSync(folder).sort(), laid('Birke')], [['Birke'], ['Birke', 'Linde'], ['bold.ttf', 'regular.ttf']])
  assert.deepEqual(readFileSync(standing), readFileSync(first))
})

test('a family that went and was not replaced is no longer offered', async () => {
  const regular = file('a.ttf', sfnt(cut('Birke')))
  fine(await add(stage.page, 'Birke', { regular }))
  stage.heard()
  const { bin } = ground.system
  // After the real bin has taken the folder, a filled one appears in the same spot, so the new
  // family cannot move in.
  ground.system = { ...ground.system, async bin(path) {
    await bin(path)
    mkdirSync(join(path, 'in the way'), { recursive: true })
  } }
  assert.equal(codeOf(await add(stage.page, 'Birke', { regular })), 'copy')
  // Although adding failed, the windows must be told, because the old family has gone and the list
  // now shows no cuts for it.
  assert.deepEqual([stage.kinds(), readdirSync(folder), list()[0].cuts], [['fonts.onChanged'], ['Birke'], []])
})

test('a family is used where typesetting or text names it, and nowhere else', async () => {
  const books = ['Satz', 'Text', 'Keins'].map(name => volume(room.root, name).book)
  const titles = ['Im Satz', 'Im Text', 'Nirgends']
  books.forEach((book, at) => fine(setBook(book, { title: titles[at] })))
  // The quote marks in the name matter: in JSON they are escaped, so searching the stored text for
  // the plain name would not find it.
  fine(setBook(books[0], { typeset: { headFont: 'Birke "7"' } }))
  fine(createChapter(books[1], { ...docOf(), blocks: [{ runs: [{ t: 'Er las ' }, { t: 'laut', f: 'Birke "7"' }] }] }))
  // Here the text itself reads like a font entry. It is only something a character might have
  // typed, so it must not count as use.
  fine(createChapter(books[2], docOf('"f": "Birke \\"7\\""')))
  // "Birke" alone is just the beginning of the name in use and must find nothing. The answers are
  // the titles of the volumes, not their folders.
  assert.deepEqual([await usage(stage.page, 'Birke "7"'), await usage(stage.page, 'Birke'), await usage(stage.page, 7 as never)], [['Im Satz', 'Im Text'], [], []])
})
