/*
 * Tries out tiles in a real page: dropping files on them, renaming in place, add-on marks, colours
 * and tooltips. The fixture holds two tiles, project and volume, and scripted bridge answers; the
 * tests act through functions it leaves on window and read back what the bridge was told. One
 * sheet serves all tests in order, and the colour test relies on no theme having been applied
 * before it.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { openSheet, type Sheet } from '../../kit/sheet'

let sheet: Sheet
before(async () => { sheet = await openSheet('test/window/page/tilesfixture.ts'); await sheet.run(() => (window as any).ready) })
after(() => sheet.close())
/**
 * Only a visible strip counts; when it is hidden the answer is null, whatever text it still holds.
 */
const said = () => sheet.run(() => document.querySelector('#strip:not([hidden]) .stripsaid')?.textContent ?? null)

test('a tile says what a drop will do, and does it', async () => {
  const word: [string, string] = ['a.DOCX', 'application/vnd.openxmlformats-officedocument.wordprocessingml.document']
  const picture: [string, string] = ['c.png', 'image/png']
  const drag = async (where: string, ...files: [string, string][]) => {
    // The arrays are emptied in place because the fixture's own code keeps pushing to these same
    // objects.
    await sheet.run(() => { const page = window as any; page.told.length = page.imported.length = 0; document.getElementById('strip')!.hidden = true })
    const seen = await sheet.run((where, files) => (window as any).drag(where, files), where, files)
    // Holds for every drop here, even one that does nothing: the tile accepts the drag, and its
    // promise is gone afterwards.
    assert.deepEqual({ taken: seen.taken, left: seen.left }, { taken: true, left: 0 })
    const covers = await sheet.run(() => (window as any).told.filter(([kind]: [string]) => kind.endsWith('.cover')))
    // Four things in order: the promise shown while dragging, the cover calls made, the paths
    // imported and the words on the strip.
    return [seen.promised, covers.map(([kind, , path]: string[]) => `${kind} ${path}`).join(), (await sheet.run(() => (window as any).imported)).join(), await said()]
  }
  const onlyPictures = 'A cover can only be JPG, PNG or WebP.'
  // The volume takes both files, each its own way. The complaint about the picture comes from the
  // fixture, which refuses every cover.
  assert.deepEqual(await drag('volume', word, picture), ['Import and set as cover', 'books.cover /in/c.png', '/in/a.DOCX', onlyPictures])
  // The project tile was given no import function, so the document is neither promised nor
  // imported.
  assert.deepEqual(await drag('project', word, picture), ['Set as cover', 'project.cover /in/c.png', '', onlyPictures])
  // A Markdown file states no type; its name decides at the drop.
  assert.deepEqual(await drag('volume', ['n.md', '']), [null, '', '/in/n.md', null])
  assert.deepEqual(await drag('project', ['n.md', '']), [null, '', '', null])
  // A file whose name starts with web has no path in the fixture, so no cover call is made at all.
  assert.deepEqual(await drag('project', ['web.png', 'image/png']), ['Set as cover', '', '', 'This image is not a file. Drag it here from a folder.'])
  const [, , , refusal] = await drag('volume', ['old.doc', 'application/msword'])
  assert.match(refusal!, /and from add-ons Scriv \(\.scriv\)\.$/)
})

test('a name typed in place is written once, and never when it was dropped, blank or the same', async () => {
  const rename = async (text: string, ...keys: string[]) => {
    await sheet.run(text => { const page = window as any; page.written = null; page.rename('project'); document.querySelector<HTMLInputElement>('.pname-input')!.value = text }, text)
    for (const key of keys) await sheet.press(key)
    // With no keys given the field loses focus instead, the other way of finishing a name.
    if (!keys.length) await sheet.run(() => document.querySelector<HTMLElement>('.pname-input')!.blur())
    // Answers the name written, where the focus ended up and how many name fields are left. The
    // focus is expected back on the tile.
    return sheet.run(() => [(window as any).written, document.activeElement!.id, document.querySelectorAll('.pname-input').length])
  }
  // The name is trimmed before it is written. The fixture refuses it, and the refusal quotes the
  // characters $& literally.
  assert.deepEqual(await rename(' New ', 'Enter'), ['New', 'project', 0])
  assert.equal(await said(), '“$&” cannot be part of a name.')
  assert.deepEqual(await rename('New'), ['New', 'project', 0])
  // Escape, a blank name and the unchanged one each close the field without writing.
  for (const [text, key] of [['New', 'Escape'], ['  ', 'Enter'], ['Old', 'Enter']]) assert.deepEqual(await rename(text, key), [null, 'project', 0])
})

test('marks of add-ons stand behind a tile\'s second line, in the order they came', async () => {
  const foot = await sheet.run(async () => {
    const page = window as any
    page.answers['marks.entries'] = () => [{ owner: 'a', marks: { p: { badge: { en: 'New', de: 'Neu' } } } }, { owner: 'b', marks: { p: { dot: 'danger', tip: 'Late' } } }]
    // Awaited before tileFoot is called, which draws at once from the marks already held.
    await page.holdTileMarks(() => {})
    const drawn = page.tileFoot('today', 'p')
    return [drawn.textContent, drawn.querySelector('.pdot').getAttribute('aria-label'), page.tileFoot('today', 'q').className]
  })
  // The badge is read in English, the page's language, and the dot's tip becomes its label. For q
  // nobody left a mark, so the foot keeps its plain class.
  assert.deepEqual(foot, ['todayNew', 'Late', 'pmeta'])
})

test('the colours of the author\'s own keep their distance from a dark sheet, and the window hears its ground once', async () => {
  const colours = (hex: string) => sheet.run(hex => (window as any).colours(hex), hex)
  await sheet.run(() => { (window as any).told.length = 0 })
  // Before any theme is applied, both colours come back as given and the paper is white.
  assert.deepEqual(await colours('#33578C'), ['#33578C', '#33578C', '#FFFFFF'])
  for (const mode of ['light', 'light', 'dark']) await sheet.run(mode => (window as any).themed('papier', mode), mode)
  // In the dark mode the blue is lightened and the yellow is dimmed, while the paper stays light.
  assert.deepEqual([(await colours('#33578C'))[0], await colours('#FFF59D').then(([, mark, paper]) => [mark, paper])], ['#8BA9D5', ['#BCB475', '#FBF9F5']])
  // Three themings lead to two messages, because the second light one changes nothing.
  assert.deepEqual(await sheet.run(() => (window as any).told.filter(([kind]: [string]) => kind === 'window.ground')), [['window.ground', '#E9E5DC'], ['window.ground', '#191712']])
})

test('a tooltip comes after a rest on its element and goes at the first key', async () => {
  const tip = () => sheet.run(() => document.querySelector('.tip')?.textContent ?? null)
  const { x, y } = await sheet.run(() => { const { x, y } = document.getElementById('tipped')!.getBoundingClientRect(); return { x: x + 3, y: y + 3 } })
  // Sent through the browser's input, so the page sees the pointer move as it would for an author.
  const move = (x: number, y: number) => sheet.order('Input.dispatchMouseEvent', { type: 'mouseMoved', x, y })
  const wait = (ms: number) => sheet.run(ms => new Promise<void>(done => { setTimeout(done, ms) }), ms)
  await move(x, y)
  assert.equal(await tip(), null)
  // Long enough for the tooltip's delay, which had not run out right after the move.
  await wait(450)
  assert.equal(await tip(), 'Says so')
  await sheet.press('Shift')
  assert.equal(await tip(), null)

  // A tool says its name, and between the tools nothing does.
  await sheet.run(() => { document.body.insertAdjacentHTML('beforeend', '<div class="toolbar" style="position: fixed; inset: 0 auto auto 0; z-index: 9"><div role="toolbar" aria-label="Tools" style="width: 200px; height: 30px"><button aria-label="Bold" style="width: 40px; height: 30px"></button></div></div>') })
  const seen = []
  // The button covers 0 to 40 of a toolbar 200 wide, so 10 is on it and 150 is in the empty part.
  for (const at of [10, 150]) {
    await move(at, 15)
    await wait(450)
    seen.push(await tip())
    // Leaving the toolbar between the two makes the second rest start afresh.
    await move(400, 300)
  }
  assert.deepEqual(seen, ['Bold', null])
})
