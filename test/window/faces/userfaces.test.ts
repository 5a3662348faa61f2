/*
 * Bundles a fixture page, opens it in a real program window and checks that typefaces added by the
 * author or by an add-on are laid on the page, replaced and dropped again. openWindow sets up a
 * scratch library, a page server and the font doors, and hands back the page, a file writer and
 * the list of added entries. The single test then goes through one long sequence whose steps build
 * on each other: add, replace, remove, withdraw. Which faces are laid is read from document.fonts,
 * and which file really draws them is told by measured text widths.
 */
import assert from 'node:assert/strict'
import { build } from 'esbuild'
import { readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import type { Api } from '../../../src/common/bridge'
import { shippedFaces } from '../../../src/common/faces'
import type { FaceEntry, FontPlan } from '../../../src/common/records'
import { openDoors } from '../../../src/main/doors/doors'
import { fontDoors } from '../../../src/main/doors/fonts'
import { openLibrary } from '../../../src/main/library'
import { listFamilies } from '../../../src/main/library/fonts'
import { BUILD } from '../../../src/main/place'
import { sealed, useDesktop } from '../../../src/main/windows/desktop'
import { servePage } from '../../../src/main/windows/pages'
import { openRoom } from '../../main/library/room'
import { openBench, PAGE } from '../../kit/shell'
import { renamed, sfnt, shipped } from '../../kit/typefaces'

type Faces = typeof import('../../../src/window/page/userfaces')
/**
 * These names exist in the page, not in this process, so just the callbacks given to page.run may
 * use them. Values from the test reach such a callback as arguments.
 */
declare const api: Api
declare const faces: Faces
declare const widthIn: (family: string, cut?: string) => Promise<number>

/** A program window with the faces of a page in it, on the program's own policy and doors. */
async function openWindow(t: Parameters<typeof openBench>[0]) {
  const room = openRoom()
  // Nothing is written to disk. The font and asset addresses stay unresolved in the bundle, so the
  // page asks the window's own server for them when it runs.
  const { outputFiles } = await build({
    entryPoints: [join(BUILD.root, 'test/window/faces/fixture.ts')], bundle: true, write: false, outdir: '/', format: 'iife', external: ['/fonts/*', '/assets/*'],
  })
  const script = outputFiles.find(({ path }) => path.endsWith('.js'))!.text
  const html = PAGE('<script src="/page.js"></script>').replace('<title>', '<link rel="stylesheet" href="/fonts/faces.css"><title>')
  const { shell, hands } = await openBench(t, {}, {
    async serve(from, path) {
      if (path === '/page.js') return { type: 'text/javascript', body: script }
      // The test's markup is served under the policy of /working.html, so a face which that policy
      // forbids would fail here too.
      return path === '/page.html' ? { type: 'text/html', body: html, policy: (await servePage(from, '/working.html'))?.policy } : servePage(from, path)
    },
  })
  useDesktop(shell)
  // What the library throws away lands under a random name in the room's own bin folder, so two
  // files of one name cannot collide there.
  const bin = async (path: string) => renameSync(path, join(room.root, 'bin', String(Math.random())))
  openLibrary({ data: join(room.root, 'data'), system: { bin, picture: async () => null }, address: shell.fileAddress })
  const added: FaceEntry[] = []
  // The entries are put together anew at each call, so a push to or pop from added shows at the
  // page's next load without opening the doors again.
  openDoors({ fonts: { ...fontDoors.fonts, entries: () => [...shippedFaces(), ...added] } })
  const window = shell.window({ ...sealed('working', '#ffffff'), size: { width: 900, height: 600 } })
  await window.page.load('/page.html')
  const file = (name: string, bytes: Uint8Array) => {
    writeFileSync(join(room.root, name), bytes)
    return join(room.root, name)
  }
  return { page: hands(window.page), file, added }
}

test('a page sets text in the author\'s own faces, and lets go of what is gone', async t => {
  const { page, file, added } = await openWindow(t)
  const add = (family: string, plan: FontPlan) => page.run(async (family, plan) => { await api.fonts.add(family, plan); await faces.loadUserFonts() }, family, plan)
  // Shipped faces are filtered out. The sort goes by character code, which puts Birke before addon
  // and addon before Ähre.
  const laid = () => page.run(() => [...document.fonts].map(({ family, weight, style }) => `${family.replaceAll('"', '')} ${weight} ${style}`).filter(name => /^(Ähre|Birke|addon)/.test(name)).sort())

  // faceOf wants the exact id, while knownFace trims and ignores case: ' MERRIWEATHER ' gives
  // 'merriweather', but 'Merriweather' has no face.
  assert.deepEqual(await page.run(() => [faces.fontIds().length, faces.faceOf('merriweather'), faces.faceOf('Merriweather'), faces.knownFace(' MERRIWEATHER '), faces.knownFace('ebgaramond')]),
    [9, "'Merriweather', serif", null, 'merriweather', null])

  // Lato under another name, whose own picture no fallback has.
  const lato = file('a.ttf', sfnt(renamed(shipped('lato'), 'x')))
  const bold = file('b.ttf', sfnt(renamed(shipped('lato', 700), 'x')))
  const variable = file('c.woff2', readFileSync(join(BUILD.root, 'node_modules/@fontsource-variable/roboto/files/roboto-latin-wght-normal.woff2')))
  // The bold file lacks its last 200 bytes. The family must still come through with its regular
  // cut, which is why no 700 face is expected below.
  await add("Ähre's Schrift", { regular: lato, bold: file('halb.ttf', readFileSync(bold).subarray(0, -200)) })
  await add('Birke', { regular: variable })
  assert.deepEqual(await laid(), ['Birke 1 1000 normal', "Ähre's Schrift 400 normal"])
  const widths = () => page.run(async () => {
    // Relies on the order of userFonts, with Ähre's Schrift before Birke.
    const [own, birke] = faces.userFonts.map(({ family }) => faces.faceOf(family)!)
    return { own: await widthIn(own), lato: await widthIn("'Lato', serif"), latoBold: await widthIn("'Lato', serif", '700'), serif: await widthIn('serif'), light: await widthIn(birke, '400'), heavy: await widthIn(birke, '700') }
  })
  const first = await widths()
  assert.equal(first.own, first.lato)
  assert.notEqual(first.own, first.serif)
  assert.ok(first.heavy > first.light, 'one variable file draws a really heavier bold')

  // Another file under the same names.
  await add("Ähre's Schrift", { regular: bold })
  // The list reads as before, since the bold file now stands in as the regular cut at 400. The
  // width below is what proves that the new file draws.
  assert.deepEqual(await laid(), ['Birke 1 1000 normal', "Ähre's Schrift 400 normal"])
  assert.equal((await widths()).own, first.latoBold)

  const [{ family, ...files }] = listFamilies()
  added.push({ ...files, id: 'addon/runes', owner: 'addon', name: 'Runes', addon: 'The add-on', draw: true })
  // Loading twice in a row must not lay a face twice; the list below would show the double.
  await page.run(async () => { await api.fonts.remove('Birke'); await faces.loadUserFonts(); await faces.loadUserFonts(); await faces.loadAddedFaces() })
  assert.deepEqual(await page.run(() => [...document.fonts].filter(({ family }) => family.includes('addon')).map(({ status }) => status)), ['loaded'])
  assert.deepEqual(await laid(), ['addon/runes 400 normal', "Ähre's Schrift 400 normal"])
  assert.deepEqual(await page.run(() => [faces.faceOf('addon/runes'), faces.fontLabel('addon/runes'), faces.faceOf('Birke'), faces.fontIds().at(-1), faces.knownFace("ähre's schrift")]),
    ["'addon/runes', serif", 'Runes', null, "Ähre's Schrift", "Ähre's Schrift"])
  // With the entry gone, loadUserFonts alone has to drop the add-on's face as well.
  added.pop()
  await page.run(() => faces.loadUserFonts())
  assert.deepEqual([await laid(), await page.run(() => faces.faceOf('addon/runes'))], [["Ähre's Schrift 400 normal"], null])
})
