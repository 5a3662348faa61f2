/*
 * Takes real picture files through the running program: dropped, copied, cut, doubled, styled,
 * dropped again from the chapter, and used as the paper of a sheet. The lines drawn on the page
 * show when each action has arrived, and the next one waits for them. At the end the chapter is
 * read through the program's own api, the program quits, and a second one starts on the same data
 * folder and must show the same pictures. The steps build on one another, so block numbers in
 * later steps depend on the undos before them.
 */
import assert from 'node:assert/strict'
import { randomUUID } from 'node:crypto'
import { copyFileSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'node:test'
import type { Doc } from '../../../../src/common/editor'
import { HOME } from '../../../../src/main/place'
import { until } from '../../../kit/hands'
import { startProgram, type Program } from '../../../kit/program'
import { chapter, openBook } from '../volume'

/** A photograph as a camera held upright writes it: its pixels lie on their side, the sky to the left. */
async function photograph(): Promise<string> {
  const canvas = new OffscreenCanvas(2500, 4000)
  const paint = canvas.getContext('2d')!
  paint.fillStyle = 'white'
  paint.fillRect(0, 0, 2500, 4000)
  paint.fillStyle = 'blue'
  // The blue strip is 800 of 2500 pixels wide; after the turn it is the upper 32 percent of the
  // picture.
  paint.fillRect(0, 0, 800, 4000)
  const bytes = new Uint8Array(await (await canvas.convertToBlob({ type: 'image/jpeg' })).arrayBuffer())
  const turned = [0xFF, 0xE1, 0, 34, ...new TextEncoder().encode('Exif\0\0MM'), 0, 0x2A, 0, 0, 0, 8, 0, 1, 1, 0x12, 0, 3, 0, 0, 0, 1, 0, 6, 0, 0, 0, 0, 0, 0]
  // The Exif bytes go in behind the first two, which open every JPEG file, and the rest follows
  // unchanged. `btoa` takes one character for each byte, and the text can be handed out of the
  // page.
  return btoa([...bytes.slice(0, 2), ...turned, ...bytes.slice(2)].map(byte => String.fromCharCode(byte)).join(''))
}

test('an author lays pictures, styles one, gives a sheet its paper and finds all of it after a restart', async t => {
  const data = mkdtempSync(join(tmpdir(), 'calvenor-pictures-'))
  const running: Program[] = []
  // The programs stop before their folder is removed, since they may still hold files in it; the
  // retries allow for a file let go a little late.
  t.after(async () => {
    for (const program of running) await program.stop()
    rmSync(data, { recursive: true, force: true, maxRetries: 10, retryDelay: 50 })
  })
  const linked = chapter('One.', 'Two.', 'Three.')
  // The id in `j` makes the third paragraph the link that the drop on `.chapterlink` needs.
  linked.blocks[2].runs[0].j = randomUUID()
  const { program, page, dir, ids: [id] } = await openBook(t, [linked], { data })
  running.push(program)
  const [lake, hill, text] = ['lake.jpg', 'hill.PNG', 'text.png'].map(name => join(data, name))
  writeFileSync(lake, await page.run(photograph), 'base64')
  // The ending in capitals has to be taken for a picture as well.
  copyFileSync(join(HOME, 'assets/icon.png'), hill)
  // Only the name says PNG here, so the content must be what turns the file away.
  writeFileSync(text, 'no picture at all')
  const line = (block: number) => `.stack p[data-block="${block}"]`
  const drawn = () => page.run(() => [...document.querySelectorAll<HTMLElement>('.stack p[data-block]')].map(line => line.classList.contains('image') ? 'image' : line.textContent))
  // Both lists are compared as strings joined by commas, so an empty line shows as nothing between
  // two commas.
  const become = (...lines: string[]) => until(`the lines ${lines}`, async () => String(await drawn()) === String(lines))
  const saved = (): Promise<Doc> => page.run((dir, id) => (window as any).api.manuscript.chapter(dir, id).then(({ doc }: any) => doc), dir, id)

  // One bad file among them, and none is laid.
  await page.drop(line(1), [lake, text])
  await page.waitFor(() => document.body.innerText.includes('JPG, PNG'))
  assert.deepEqual(await drawn(), ['One.', 'Two.', 'Three.'])

  // On a link, which no picture parts.
  await page.drop('.chapterlink', [hill])
  await become('One.', 'Two.', 'Three.', 'image', '')
  await page.press('Ctrl+Z')
  await become('One.', 'Two.', 'Three.')

  await page.drop(line(1), [lake, hill, lake])
  await become('One.', 'Two.', 'image', 'image', 'image', '', 'Three.')
  await page.press('Ctrl+Z')
  await become('One.', 'Two.', 'Three.')
  await page.press('Ctrl+Y')
  await become('One.', 'Two.', 'image', 'image', 'image', '', 'Three.')
  // Three pictures were laid from two files: the lake was dropped twice and is kept once.
  assert.equal(readdirSync(join(dir, 'images')).length, 2)
  // A large one is drawn from a small copy, and its sheet is measured before that is made.
  assert.equal(await page.run(() => document.querySelector<HTMLElement>('.image')!.style.getPropertyValue('--proportion')), '1.6')
  assert.equal(await page.waitFor(() => document.querySelector<HTMLImageElement>('.pict')!.naturalWidth), 3000)
  assert.deepEqual(await page.run(() => {
    // The small copy is 3000 wide, so its height is 3000 / 1.6 = 1875.
    const paint = new OffscreenCanvas(3000, 1875).getContext('2d')!
    paint.drawImage(document.querySelector<HTMLImageElement>('.pict')!, 0, 0)
    // Blue has no red in it and white has it full, so less than 128 means sky. The point near the
    // left edge must be white, or the picture would still lie on its side.
    return [[1500, 100], [1500, 1800], [100, 900]].map(([x, y]) => paint.getImageData(x, y, 1, 1).data[0] < 128)
  }), [true, false, false], 'the sky is above')

  // The picked picture is copied with all it wears, cut, and laid again beside itself.
  await page.click(`${line(2)} .pict`, { count: 2 })
  await page.press('Ctrl+Shift+ArrowLeft')
  await page.press('Ctrl+C')
  // The copy arrives in the clipboard some time after the keys, and pasting before that would find
  // nothing to lay.
  await page.waitFor(async dir => 'name' in await (window as any).api.books.clipImage(dir), dir)
  await page.click(line(6))
  await page.press('Ctrl+V')
  await become('One.', 'Two.', 'image', 'image', 'image', '', 'Three.', 'image', '')
  await page.press('Ctrl+Z')
  await page.click(`${line(4)} .pict`, { count: 2 })
  await page.press('Ctrl+X')
  // A cut leaves an empty line where the picture stood, next to the one that was there already.
  await become('One.', 'Two.', 'image', 'image', '', '', 'Three.')
  await page.press('Ctrl+Z')
  await page.click(`${line(4)} .pict`, { count: 2 })
  await page.press('Ctrl+D')
  await become('One.', 'Two.', 'image', 'image', 'image', 'image', '', 'Three.')
  // The first undo takes back the doubled picture, the second the narrower width given before the
  // copy. That is why the saved block below has no width.
  await page.press('Ctrl+Z')
  await page.press('Ctrl+Z')
  await become('One.', 'Two.', 'image', 'image', 'image', '', 'Three.')

  // With `typed` the row is a box to write in, closed by Enter; without it the click alone makes
  // the choice.
  const menu = async (row: string, typed = '') => {
    await page.click(`${line(2)} .pict`, { button: 'right' })
    await page.click(row)
    if (!typed) return
    await page.type(typed)
    await page.press('Enter')
  }
  await menu('[data-row="source"] input', 'A lake')
  await menu('[data-row="align"] [role=menuitemradio]:nth-of-type(2)')
  await page.press('Escape')
  await page.click(`${line(2)} .pict`, { button: 'right' })
  await page.click('[data-row="ratio?"]')
  await page.click('[data-row="ratio:4:3"]')
  // Block 3 is the hill, so the two pictures left are both the lake.
  await page.click(`${line(3)} .pict`, { button: 'right' })
  await page.click('[data-row="drop"]')
  await become('One.', 'Two.', 'image', 'image', '', 'Three.')

  await page.click(line(0), { button: 'right' })
  await page.click('[data-row=":paper"]')
  await program.pick(hill)
  await page.waitFor(() => document.querySelector('.sheet.papered'))

  // The chapter is written some time after the last change, so this asks again until the paper has
  // arrived.
  const doc = await until('the chapter on disk', async () => { const doc = await saved(); return doc.textures.length ? doc : null })
  const names = doc.blocks.map(({ image }) => image)
  assert.deepEqual(doc.blocks[2], { align: 'center', image: names[2], ratio: '4:3', source: 'A lake', runs: [{ t: '' }] })
  assert.deepEqual(doc.textures.map(({ page }) => page), [0])
  // Both blocks name the same file, as the lake is stored once.
  assert.equal(names[3], names[2])
  await program.quit()

  const again = await startProgram(t, { data })
  running.push(again)
  await again.shown('working')
  const now = again.page('working')
  await now.waitFor(() => {
    const pictures = [...document.querySelectorAll<HTMLImageElement>('.stack .pict')]
    // A width above zero proves that the files themselves were found and read, not only that the
    // blocks came back.
    return pictures.length === 2 && pictures.every(picture => picture.naturalWidth) && document.querySelector('.sheet.papered')
  })
  assert.equal(await now.read('.stack .source'), 'A lake')
})
