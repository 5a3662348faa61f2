/*
 * Drives the running program through its chooser, desk and dialog windows and compares what they
 * show with what lies on disk. The first test makes and edits volumes by mouse and by keyboard.
 * The second reads the lines of the dialog's stage before applying and then expects the same lines
 * on the desk. Windows repaint in their own time, so steps wait for a visible state, and gestures
 * that a repaint can swallow are repeated whole.
 */
import { deepEqual, match, notDeepEqual } from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import type { Doc } from '../../../../src/common/editor'
import { BUILD } from '../../../../src/main/place'
import { until } from '../../../kit/hands'
import { startProgram } from '../../../kit/program'
import { openBook } from '../../desk/volume'

test('an author makes a book by mouse in German, a binder by keyboard in English, and changes both', async t => {
  const program = await startProgram(t)
  const [chooser, working, dialog] = ['chooser', 'working', 'dialog'].map(program.page)
  await program.shown('chooser')
  const project = await chooser.run(async parent => {
    const { api } = window as any
    const { dir } = await api.library.create({ name: 'Winter', author: 'A', parent })
    api.library.pick(dir)
    return dir as string
  }, join(program.data, 'projects'))
  await program.shown('working')
  // Reads the record from disk, not from the window, and returns the values in the order the keys
  // were asked for.
  const stored = (folder: string, ...keys: string[]) => {
    const record = JSON.parse(readFileSync(join(project, 'books', folder, 'book.json'), 'utf8'))
    return keys.map(key => record[key])
  }
  // The names are joined in the order of the page, so the order of the tiles counts as well as
  // their presence.
  const tiles = (...names: string[]) => working.waitFor(wanted => {
    const names = [...document.querySelectorAll<HTMLElement>('[data-book] .pname')].map(name => name.innerText)
    return names.join() === wanted
  }, names.join())
  const opened = async (title: string) => {
    await program.shown('dialog')
    deepEqual(await dialog.read('.dlg-title'), title)
  }
  /** A shelf painted anew between press and release is not clicked, and a menu over it goes. */
  const quiet = () => working.waitFor(async () => {
    // The same tile must still be in the document after 300 ms. A repaint in between disconnects
    // it, and the wait begins again with the new one; with no tile at all it goes on waiting.
    const tile = document.querySelector('.pcard')
    await new Promise(done => setTimeout(done, 300))
    return tile?.isConnected
  })
  // Focus, selection and typing are repeated until the field reads back the whole text. Selecting
  // first makes a second try replace the first instead of adding to it.
  const title = (text: string) => until(`the title ${text}`, async () => {
    await dialog.run(() => { const field = document.querySelector<HTMLInputElement>('#f-name')!; field.focus(); field.select() })
    await dialog.type(text)
    return await dialog.read('#f-name') === text
  })
  // Clicks again until the veil is up. The second pause gives a late repaint time to take the
  // question away before the veil is looked at.
  const newBook = () => until('a question over the shelf', async () => {
    await quiet()
    await working.click('[data-cat="books"] .pcard')
    await quiet()
    return working.run(() => !document.getElementById('veil')!.hidden)
  })

  await newBook()
  await opened('Neues Buch')
  await title('Die Uhr')
  await dialog.click('#ts-pageFormat')
  await dialog.click('.fl-entry[data-row="trade"]')
  await dialog.click('#ts-chapterHead-both')
  // The window grows with the row that came.
  await dialog.waitFor(() => document.querySelector('#ts-countStyle-word') && document.documentElement.scrollHeight <= innerHeight)
  await dialog.click('#ts-countStyle-word')
  await dialog.click('.btn.primary')
  await program.gone('dialog')
  await tiles('Die Uhr')
  deepEqual(stored('Die Uhr', 'title', 'pageFormat', 'chapterHead', 'countStyle'), ['Die Uhr', 'trade', 'both', 'word'])

  // The next one starts where the last stood, and its name must be free.
  await newBook()
  await opened('Neues Buch')
  await title('Die Uhr')
  // The folder `Die Uhr` exists by now, so Enter must end in the fault and leave the dialog open.
  // The format already reads Trade, taken over from the first book.
  await dialog.press('Enter')
  await dialog.waitFor(() => document.querySelector('.brow > .fault')!.textContent === 'Hier liegt schon ein Ordner mit diesem Namen.')
  deepEqual(await dialog.read('#ts-pageFormat'), 'Trade')
  await dialog.press('Escape')
  await program.gone('dialog')

  await working.run(() => (window as any).api.settings.set('lang', 'en'))
  await working.waitFor(() => document.documentElement.lang === 'en')
  await quiet()
  await working.run(() => document.querySelector<HTMLElement>('[data-cat="binders"] .pcard')!.focus())
  await working.press('Enter')
  await opened('New binder')
  await title('Notes')
  // Past the language to the template: the academic paper is the second.
  for (const key of ['Tab', 'Tab', 'Enter', 'ArrowDown', 'Enter']) await dialog.press(key)
  await dialog.waitFor(() => document.getElementById('ts-citeStyle-apa'))
  // Two steps back answer the two Tabs that led to the template, and Enter there applies the
  // dialog.
  await dialog.press('Shift+Tab')
  await dialog.press('Shift+Tab')
  await dialog.press('Enter')
  await program.gone('dialog')
  await tiles('Die Uhr', 'Notes')
  // The keyboard stands on what was made, ready to open it.
  await working.waitFor(() => document.activeElement!.querySelector('.pname')?.textContent === 'Notes')
  // A binder without a template starts with page numbers `none`, so `right` shows that the
  // template's choice reached the disk.
  deepEqual(stored('Notes', 'kind', 'pageNumbers'), ['binder', 'right'])
  const { tree } = JSON.parse(readFileSync(join(project, 'books/Notes/manuscript/index.json'), 'utf8'))
  deepEqual(tree.map(({ title }: { title: string }) => title).slice(0, 3), ['Cover sheet', 'Contents', 'Introduction'])

  // A repaint may close the menu or move the focus, so the menu is opened afresh on each try until
  // the focus rests on the edit entry.
  await until('the entry', async () => {
    await quiet()
    await working.run(() => document.querySelector<HTMLElement>('[data-cat="binders"] [data-book]')!.focus())
    for (const key of ['Shift+F10', 'ArrowDown', 'ArrowDown']) await working.press(key)
    await quiet()
    return working.run(() => (document.activeElement as HTMLElement).dataset.row === 'edit')
  })
  await working.press('Enter')
  await opened('Edit binder')
  await title('What now?')
  await dialog.press('Enter')
  await program.gone('dialog')
  await tiles('Die Uhr', 'What now?')
  deepEqual(program.log().split('\n').filter(line => line.includes('[dialog]')), [])
})

/** The story on the dialog's pages, as an author would have written it. */
function story(): Doc {
  const texts = JSON.parse(readFileSync(join(BUILD.root, 'src/texts/dialog.json'), 'utf8'))
  const lines = (key: string): string[] => texts[`dialog.book.${key}`].en.split('\n')
  const para = (t: string, more = {}) => ({ runs: [{ t }], ...more })
  const told = lines('sheetText').map(text => para(text))
  const [heading, ...points] = lines('sheetSorts')
  // The first four paragraphs are set between a rule, a heading and a list whose third point is
  // indented. The others follow, then the whole text twice more, which makes it long enough to run
  // over a page.
  const [one, two, three, four, ...rest] = told
  return {
    blocks: [
      one, two, para('', { rule: true }), three, para(heading, { form: 'h1' }), four,
      ...points.map((point, at) => para(point, { form: 'ul', ...at === 2 && { depth: 1 } })), ...rest, ...told, ...told,
    ],
    notes: [], textures: [], footnotes: [],
  }
}

test('what the stage shows is what the desk pours once it is applied', async t => {
  const { program, page, dir } = await openBook(t, [story()])
  // The language is set before `before` is read, so the later difference comes from the dialog's
  // changes and not from this one.
  await page.run(async dir => { await (window as any).api.books.set(dir, { languages: ['en-US'] }) }, dir)
  // Runs inside both windows, so it may use nothing from around it. One function for both keeps
  // the two readings comparable.
  const lines = () => [...document.querySelectorAll<HTMLElement>('.sheet.opens > .sheet-body > p')].map(line => line.textContent!)
  const before = await page.run(lines)
  const dialog = program.page('dialog')
  await page.click('.bookedit')
  await program.shown('dialog')
  await dialog.click('.advlink')
  await dialog.waitFor(() => document.querySelector('.stagestack .sheet'))
  await dialog.click('[data-part=chapter]')
  await dialog.click('.brow:has(#ts-dropCap) .swx')
  await dialog.click('[data-part=text]')
  const retype = async (id: string, text: string) => {
    await dialog.click(id)
    await dialog.press('Ctrl+a')
    await dialog.type(text)
  }
  await retype('#ts-bookSize', '10.5')
  await retype('#ts-h1Above', '14')
  await dialog.click('[data-part=page]')
  await retype('#ts-marginOuter', '31')
  await dialog.press('Tab')
  await dialog.click('[data-view=opening]')
  // The outer margin was the last value entered. Once the stage carries it, the lines read next
  // belong to the finished settings.
  await dialog.waitFor(() => document.querySelector<HTMLElement>('.stagestack')!.style.getPropertyValue('--margin-outer') === '31mm')
  const shown = await dialog.run(lines)
  await dialog.click('.btn.primary')
  await program.gone('dialog')
  await page.waitFor(wanted => [...document.querySelectorAll('.stack .sheet.opens > .sheet-body > p')].at(-1)?.textContent === wanted, shown.at(-1)!)
  // The page parts a paragraph, at the very word.
  match(shown.at(-1)!, /[a-z,]$/)
  deepEqual(await page.run(lines), shown)
  // Without this, the test would also pass if the changes had no effect on either side.
  notDeepEqual(shown, before)
  deepEqual(program.log().split('\n').filter(line => line.includes('[dialog]')), [])
})
