/*
 * Drives the running program through an export from the menu to the finished file, then reads the
 * files back from disk. The first test exports a small book in every format, then as one text file
 * for each chapter, twice into the same folder. Each round keeps one order: answer the dialog,
 * pick a place, dismiss a notice where one is due, wait for the strip to name the result. The
 * second test stops an export while it runs and looks for leftovers.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { FORMATS } from '../../../src/common/export'
import { unzip } from '../../../src/main/files'
import { until } from '../../kit/hands'
import { everything, WEBP } from '../../main/export/everything'
import { chapter, openBook } from '../desk/volume'

const pictures = process.env.PICTURES

test('a book leaves through the dialog in every format, and what is missing from it is said', async t => {
  const pictured = chapter('In the morning it was still.')
  // No file of this name is written below, so the PDF of the whole book has one unreadable picture
  // to report.
  pictured.blocks.push({ image: 'dddddddddddddddd.png', runs: [{ t: '' }] })
  const snowed = chapter('It snowed all night.', 'Nobody came.')
  snowed.blocks.push({ image: WEBP, width: 20, runs: [{ t: '' }] })
  const { program, page, dir } = await openBook(t, [snowed, pictured])
  mkdirSync(join(dir, 'images'), { recursive: true })
  writeFileSync(join(dir, 'images', WEBP), everything().pictures.find(({ name }) => name === WEBP)!.data)
  const out = join(program.data, 'out')
  mkdirSync(out)
  // The text of the strip includes the label of its button, so the two are compared as one string.
  const strip = (said: string) => page.waitFor(said => document.querySelector('#strip:not([hidden])')?.textContent === said, `${said}Show in folder`)
  const picture = async (name: string) => { if (pictures) { mkdirSync(pictures, { recursive: true }); await program.picture(`${pictures}/${name}.png`) } }
  /** Opens the dialog from the menu and answers it with these presses. */
  const ask = async (...presses: string[]) => {
    await until('the menu', async () => {
      await page.click('#menubar button:nth-child(2)')
      return page.run(() => new Promise(done => setTimeout(() => {
        const entry = [...document.querySelectorAll<HTMLElement>('.fl-entry')].find(entry => entry.querySelector('.fl-label')!.textContent === 'Export')
        entry?.click()
        done(entry !== undefined)
      }, 60)))
    })
    await program.shown('dialog')
    const dialog = program.page('dialog')
    for (const press of presses) await dialog.click(press)
    // slice(4) cuts off '#ex-', so a first press of '#ex-pdf' gives dialogpdf.png.
    await picture(`dialog${presses[0]?.slice(4) ?? ''}`)
    await dialog.click('.btn.primary')
  }
  // The pattern goes to the page as its source and is rebuilt there, so flags would be lost on the
  // way.
  const dismissNotice = async (said: RegExp) => {
    const notice = program.page('dialog')
    await notice.waitFor(said => new RegExp(said).test(document.querySelector('.dlg-text')?.textContent ?? ''), said.source)
    await picture('notice')
    await notice.click('.dlg-buttons > :first-child')
    await program.gone('dialog')
  }

  for (const { id } of FORMATS) {
    const isWhole = id === 'pdf'
    // The other formats take the first chapter alone, whose picture is on disk, so there is no
    // notice to dismiss.
    await ask(`#ex-${id}`, ...isWhole ? [] : ['#name-export\\.scope-2'])
    await program.pick(join(out, `Snow.${id}`))
    if (isWhole) await dismissNotice(/^One picture could not be read/)
    await strip(isWhole ? 'Snow.pdf: 3 pages' : `Snow.${id} exported`)
  }
  assert.deepEqual(readdirSync(out).sort(), FORMATS.map(({ id }) => `Snow.${id}`).sort())
  const pdf = readFileSync(join(out, 'Snow.pdf'), 'latin1')
  // The word boundary keeps '/Type /Pages' out of the count of pages.
  assert.deepEqual([pdf.match(/\/Type \/Page\b/g)?.length, /\/Outlines /.test(pdf), /\/Lang \(de-DE\)/.test(pdf), /\/Creator \(([^)]*)/.exec(pdf)![1]], [3, true, true, 'Calvenor Writing'])
  assert.equal(pdf.match(/\/Type \/FontDescriptor/g)?.length, pdf.match(/\/FontFile2 /g)?.length)
  // Not every program that opens these knows WebP.
  for (const id of ['docx', 'epub']) {
    const packed = unzip(readFileSync(join(out, `Snow.${id}`)))
    assert.ok('files' in packed && [...packed.files.keys()].some(name => name.endsWith(WEBP.replace('.webp', '.jpg'))), id)
  }
  assert.match(readFileSync(join(out, 'Snow.txt'), 'utf8'), /It snowed all night\.\s+Nobody came\.\s*$/)
  // The strip still tells of the last export, so the check below holds only while txt comes last
  // in FORMATS.
  await page.click('.stripbtn')
  await until('the file in its folder', async () => (await program.asked()).some(({ act, target }) => act === 'reveal' && target === join(out, 'Snow.txt')))

  // A file for each chapter; those that stand are named before they are written over.
  const folder = join(out, 'each')
  // Made only now, since it lies in out and would have shown up in the listing above.
  mkdirSync(folder)
  // The first round finds the folder empty; the second meets both files and has to get past the
  // notice.
  for (const again of [false, true]) {
    await ask('#ex-txt', '#name-export\\.split-1')
    await program.pick(folder)
    if (again) await dismissNotice(/already 2 files of the same name in “each”/)
    await strip('01 Chapter 1.txt: 2 files')
  }
  assert.deepEqual(readdirSync(folder), ['01 Chapter 1.txt', '02 Chapter 2.txt'])
})

test('an export that is given up leaves nothing', async t => {
  const { program, page, dir } = await openBook(t, [chapter('It snowed all night.')])
  for (const format of ['pdf', 'docx']) {
    const file = join(program.data, `Snow.${format}`)
    await page.run((dir, format) => {
      const { api } = window as any
      ;(window as any).end = null
      api.export.onPage(() => api.export.stop())
      // Not awaited, so that page.run returns and the file can be picked. The outcome is left in
      // window.end, which is null until then.
      void api.export.run(dir, { format, chapters: null }).then((end: object) => { (window as any).end = end })
    }, dir, format)
    await program.pick(file)
    assert.deepEqual(await page.waitFor(() => (window as any).end), { cancelled: true })
    assert.ok(!existsSync(file) && !readdirSync(program.data).some(name => name.endsWith('.tmp')))
  }
})
