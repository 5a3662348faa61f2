import assert from 'node:assert/strict'
import { randomUUID } from 'node:crypto'
import { copyFileSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'node:test'
import * as zlib from 'node:zlib'
import type { Doc } from '../../../../src/common/editor'
import { HOME } from '../../../../src/main/place'
import { until } from '../../../kit/hands'
import { startProgram, type Program } from '../../../kit/program'
import { chapter, openBook } from '../volume'

const { crc32, deflateSync } = zlib as typeof zlib & { crc32(data: Buffer): number }

/** A PNG of one colour. */
function plainPng(width: number, height: number): Buffer {
  const size = Buffer.alloc(8)
  size.writeUInt32BE(width)
  size.writeUInt32BE(height, 4)
  const chunk = (type: string, data: Buffer) => {
    const body = Buffer.concat([Buffer.from(type), data])
    const [length, sum] = [Buffer.alloc(4), Buffer.alloc(4)]
    length.writeUInt32BE(data.length)
    sum.writeUInt32BE(crc32(body))
    return Buffer.concat([length, body, sum])
  }
  const rows = deflateSync(Buffer.alloc((width + 1) * height))
  return Buffer.concat([Buffer.from('\x89PNG\r\n\x1A\n', 'latin1'), chunk('IHDR', Buffer.concat([size, Buffer.from([8, 0, 0, 0, 0])])), chunk('IDAT', rows), chunk('IEND', Buffer.alloc(0))])
}

test('an author lays pictures, styles one, gives a sheet its paper and finds all of it after a restart', async t => {
  const data = mkdtempSync(join(tmpdir(), 'calvenor-pictures-'))
  const running: Program[] = []
  t.after(async () => {
    for (const program of running) await program.stop()
    rmSync(data, { recursive: true, force: true, maxRetries: 10, retryDelay: 50 })
  })
  const linked = chapter('One.', 'Two.', 'Three.')
  linked.blocks[2].runs[0].j = randomUUID()
  const { program, page, dir, ids: [id] } = await openBook(t, [linked], { data })
  running.push(program)
  const [lake, hill, text] = ['lake.png', 'hill.PNG', 'text.png'].map(name => join(data, name))
  writeFileSync(lake, plainPng(4000, 2500))
  copyFileSync(join(HOME, 'assets/icon.png'), hill)
  writeFileSync(text, 'no picture at all')
  const line = (block: number) => `.stack p[data-block="${block}"]`
  const drawn = () => page.run(() => [...document.querySelectorAll<HTMLElement>('.stack p[data-block]')].map(line => line.classList.contains('image') ? 'image' : line.textContent))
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
  assert.equal(readdirSync(join(dir, 'images')).length, 2)
  // A large one is drawn from a small copy, and its sheet is measured before that is made.
  assert.equal(await page.run(() => document.querySelector<HTMLElement>('.image')!.style.getPropertyValue('--proportion')), '1.6')
  assert.equal(await page.waitFor(() => document.querySelector<HTMLImageElement>('.pict')!.naturalWidth), 3000)

  // The picked picture is copied with all it wears, cut, and laid again beside itself.
  await page.click(`${line(2)} .pict`, { count: 2 })
  await page.press('Ctrl+Shift+ArrowLeft')
  await page.press('Ctrl+C')
  await page.waitFor(async dir => 'name' in await (window as any).api.books.clipImage(dir), dir)
  await page.click(line(6))
  await page.press('Ctrl+V')
  await become('One.', 'Two.', 'image', 'image', 'image', '', 'Three.', 'image', '')
  await page.press('Ctrl+Z')
  await page.click(`${line(4)} .pict`, { count: 2 })
  await page.press('Ctrl+X')
  await become('One.', 'Two.', 'image', 'image', '', '', 'Three.')
  await page.press('Ctrl+Z')
  await page.click(`${line(4)} .pict`, { count: 2 })
  await page.press('Ctrl+D')
  await become('One.', 'Two.', 'image', 'image', 'image', 'image', '', 'Three.')
  await page.press('Ctrl+Z')
  await page.press('Ctrl+Z')
  await become('One.', 'Two.', 'image', 'image', 'image', '', 'Three.')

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
  await page.click(`${line(3)} .pict`, { button: 'right' })
  await page.click('[data-row="drop"]')
  await become('One.', 'Two.', 'image', 'image', '', 'Three.')

  await page.click(line(0), { button: 'right' })
  await page.click('[data-row=":paper"]')
  await program.pick(hill)
  await page.waitFor(() => document.querySelector('.sheet.papered'))

  const doc = await until('the chapter on disk', async () => { const doc = await saved(); return doc.textures.length ? doc : null })
  const names = doc.blocks.map(({ image }) => image)
  assert.deepEqual(doc.blocks[2], { align: 'center', image: names[2], ratio: '4:3', source: 'A lake', runs: [{ t: '' }] })
  assert.deepEqual(doc.textures.map(({ page }) => page), [0])
  assert.equal(names[3], names[2])
  await program.quit()

  const again = await startProgram(t, { data })
  running.push(again)
  await again.shown('working')
  const now = again.page('working')
  await now.waitFor(() => {
    const pictures = [...document.querySelectorAll<HTMLImageElement>('.stack .pict')]
    return pictures.length === 2 && pictures.every(picture => picture.naturalWidth) && document.querySelector('.sheet.papered')
  })
  assert.equal(await now.read('.stack .source'), 'A lake')
})
