/*
 * Prints a full book through the real PDF export and checks that printing it in parts gives the
 * same document as printing it in one go. The setup builds a library and a book on disk, then
 * wraps the print function of each window so that a test can alter or interrupt single prints
 * through one shared variable. The tests run in order and share the output file, the book and that
 * variable.
 */
import assert from 'node:assert/strict'
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { after, before, test } from 'node:test'
import { pageMm } from '../../../src/common/volume'
import { openPaper, toPdf } from '../../../src/main/export'
import { createBook, createProject, listBooks, openLibrary, saveSource, setBook, writeChapter, writeTree } from '../../../src/main/library'
import { load } from '../../../src/main/settings'
import { clearAway, newFolder } from '../../kit/folders'
import { openPress } from '../../kit/press'
import { fine } from '../library/room'
import { everything, JPEG, PNG } from './everything'
import { readerOf, type SeenPdf } from './pdf'

const root = newFolder('printed')
const out = join(root, 'out')
const file = join(out, 'Tides.pdf')
/**
 * Known only once the book has been created in the setup, as are the project's folders around it.
 */
let dir = ''
let press: Awaited<ReturnType<typeof openPress>>
/** What becomes of each print as it is read. */
let spoiled: ((pdf: Buffer, at: number) => Buffer) | null = null

before(async () => {
  mkdirSync(out)
  // The address callback reads press when it is called, so it must not be called before openPress
  // has returned further down.
  openLibrary({ data: join(root, 'data'), system: { bin: async () => {}, picture: async () => null }, address: path => press.shell.fileAddress(path) })
  load(join(root, 'data'))
  const project = fine(createProject({ name: 'Tides', author: 'Ada', parent: root })).dir
  dir = fine(createBook(project, 'Tides')).dir
  const { tree, docs, sources, book, pictures } = everything()
  mkdirSync(join(dir, 'images'), { recursive: true })
  for (const { name, data } of pictures) writeFileSync(join(dir, 'images', name), data)
  for (const source of sources) saveSource(project, source)
  // Papers, page figures that begin anew, and sides that differ.
  fine(await setBook(dir, { title: 'Tides (ü)', texture: PNG, languages: book.languages, typeset: { ...book.typeset, spread: true, chapterOpens: 'recto', runhead: 'both' } } as object))
  docs.lists.textures = [{ page: 0, image: JPEG }]
  fine(writeTree(dir, tree))
  for (const [id, doc] of Object.entries(docs)) fine(writeChapter(dir, id, doc, 0))

  press = await openPress(root)
  const { window } = press.shell
  // The original function is kept and called, and only the print of the page it returns is
  // replaced. The wrapper must be in place before a test exports anything.
  press.shell.window = options => {
    const made = window(options)
    const { print } = made.page
    // Each window counts its own prints from 0, and that count is what spoiled gets as its second
    // argument.
    let prints = 0
    made.page.print = async paper => {
      const at = prints++
      const printed = await print(paper)
      return async function* () {
        // The print is gathered whole before it is handed on, since spoiled works on a complete
        // file. It runs while the result is being read, so an error thrown there breaks the
        // reading and not the call to print.
        const pieces: Uint8Array[] = []
        for await (const piece of printed) pieces.push(piece)
        const pdf = spoiled?.(Buffer.concat(pieces), at) ?? Buffer.concat(pieces)
        // As it comes from a thick book: in pieces that end anywhere.
        for (let from = 0; from < pdf.length; from += 9973) yield pdf.subarray(from, from + 9973)
      }()
    }
    return made
  }
})
after(async () => {
  await press.end()
  await clearAway(root)
})

/**
 * Runs one export with at most so many sheets in a part, and notes the progress as fractions. The
 * total may still be 0 at first, hence the division by 1. push returns the new length, which is
 * never 0, so the second condition is checked at each report and aborts once stopAt is passed.
 */
async function made(most: number, control = new AbortController(), stopAt = Infinity) {
  const told: number[] = []
  const plan = { format: 'pdf' as const, chapters: null, titlePage: true, contents: true, figures: true, tables: true, bibliography: true }
  const answer = await toPdf(dir, plan, file, { signal: control.signal, tell: (page, all) => { if (told.push(page / (all || 1)) && told.at(-1)! > stopAt) control.abort() } }, openPaper(), most)
  return { answer, told }
}

/** The volume printed in parts of so many sheets says and shows what the whole one does. */
async function alike(most: number, whole: SeenPdf): Promise<void> {
  const { answer, told } = await made(most)
  // Sorting a copy and finding it unchanged shows that the progress never went back.
  assert.deepEqual([answer, told], [{ file, sheets: whole.pages.length, missing: 1 }, [...told].sort()])
  // There must be more reports than parts: 24 pages in parts of 2 need more than 12.
  assert.ok(told.length > whole.pages.length / most)
  const parts = readerOf(readFileSync(file))
  // Title data and outline are compared first with the pages emptied, so that a difference in a
  // page is reported by its number.
  assert.deepEqual({ ...parts, pages: [] }, { ...whole, pages: [] })
  for (const [at, page] of parts.pages.entries()) assert.deepEqual(page, whole.pages[at], `page ${at + 1}`)
}

test('a book that is printed in parts is the one that is printed whole', async () => {
  assert.ok('file' in (await made(1000)).answer)
  const whole = readerOf(readFileSync(file))
  const [left, foot, right, top] = /\/MediaBox \[(.*?)\]/.exec(readFileSync(file, 'latin1'))![1].split(' ').map(Number)
  // The library gives the size in millimetres and the file in points, 72 to an inch of 25.4 mm:
  // 595 points are about 209.9 mm.
  const [width, height] = pageMm(listBooks(dirname(dirname(dir)))[0])
  // Chromium rounds it up.
  assert.ok(Math.hypot((right - left) * 25.4 / 72 - width, (top - foot) * 25.4 / 72 - height) < 0.05, `${right - left} by ${top - foot} points`)
  // Guards the comparison itself: a book with few pages, headings or links would prove little
  // about joining them.
  assert.ok(whole.pages.length > 20 && whole.outline.length > 9 && whole.pages.flatMap(({ links }) => links).length > 20)
  assert.deepEqual([...new Set(whole.pages[0].drawn.filter(said => said.endsWith('rg')))], ['0 0 0 rg'], 'the title is black')
  await alike(2, whole)
  await alike(8, whole)

  // A Chromium to come may write its files otherwise.
  spoiled = (pdf, at) => at === 1 ? Buffer.from(pdf.toString('latin1').replace('startxref', 'startxtab'), 'latin1') : pdf
  await alike(8, whole)
})

test('a book that is given up or breaks off between two of its parts leaves the file that was there', async () => {
  writeFileSync(file, 'old')
  // Aborts at the first report beyond 60 percent.
  assert.deepEqual((await made(8, undefined, 0.6)).answer, { cancelled: true })
  // By then the first parts have been written.
  const control = new AbortController()
  // The print itself is passed on unchanged, so nothing but the abort can end this export.
  spoiled = (pdf, at) => { if (at === 1) control.abort(); return pdf }
  assert.deepEqual((await made(8, control)).answer, { cancelled: true })
  spoiled = (pdf, at) => { if (at === 2) throw new Error('gone'); return pdf }
  assert.deepEqual((await made(8)).answer, { error: { code: 'pour', message: 'gone' } })
  // One look covers all three attempts: the old content is untouched and no other file remains
  // beside it.
  assert.deepEqual([readdirSync(out), readFileSync(file, 'utf8')], [['Tides.pdf'], 'old'])
})
