/*
 * Plays one long session in the running program: three add-ons are zipped from their folders,
 * dropped in, set up and then used on a volume of two short chapters. A local HTTPS server answers
 * for the site that the word watcher asks. The steps share one volume and build on each other, so
 * the counts and texts awaited late in the test depend on what was typed and moved before, and a
 * step cannot simply be dropped or moved. At the end the add-ons' protocols and the program's log
 * must be free of trouble.
 */
import assert from 'node:assert/strict'
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:https'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { test, type TestContext } from 'node:test'
import { zip } from '../../src/main/files'
import { BUILD } from '../../src/main/place'
import { until, type Hands } from '../kit/hands'
import { openTree } from '../window/desk/tree/volume'

// An author works with the three add-ons that lie beside this file, each written as somebody outside would write it.

const HOME = join(BUILD.root, 'test/addons')
/**
 * One PEM file serves as key and certificate of the server and, through NODE_EXTRA_CA_CERTS, as an
 * authority the program accepts.
 */
const SEALED = join(BUILD.root, 'test/main/addons/services/localhost.pem')
const [SCENES, WORDS, GLOSSARY] = ['pen.scenes', 'pen.words', 'pen.glossary'] as const

/** The site that the word watcher asks. */
async function serve(t: TestContext): Promise<string> {
  const pem = readFileSync(SEALED)
  // The steps below rest on these answers: the five letters of "quite" give "5 bytes fetched", and
  // "deeply" is offered because it comes first. Other paths get a 404.
  const pages: Record<string, string> = { '/words.txt': 'quite', '/very': 'deeply, truly', '/version': '1' }
  const server = createServer({ key: pem, cert: pem }, ({ url }, answer) => { answer.writeHead(pages[url!] ? 200 : 404).end(pages[url!]) }).listen(0)
  // Connections kept alive would hold the server open, so they are cut as well.
  t.after(() => { server.closeAllConnections(); server.close() })
  // Port 0 lets the system choose, and the number is known only once the server listens.
  await new Promise(done => server.once('listening', done))
  return `https://localhost:${(server.address() as AddressInfo).port}`
}

const press = (page: Hands, selector: string, words: string, button?: 'right') => page.click([selector, words], { button })
const reads = (page: Hands, words: string) => page.waitFor(words => document.body.innerText.includes(words), words)

test('an author plans scenes, watches words and keeps a glossary with three add-ons from archives', { timeout: 300_000 }, async t => {
  const site = await serve(t)
  // Chapter One has "very" three times, the one word longer than three letters that comes more
  // than twice, so the worker finds just that. "Brume" stands in both chapters, which the search
  // near the end needs.
  const { program, page, dir } = await openTree(t, [['One', 'It was very cold, very dark and very quiet. Brume lay over the harbour.'], ['Two', 'The brume lifted.']], { env: { NODE_EXTRA_CA_CERTS: SEALED } })
  const call = (family: string, member: string, ...args: unknown[]) => page.run((family, member, args) => (window as any).api[family][member](...args), family, member, args) as Promise<any>
  const [scenes, words, glossary, dialog] = [SCENES, WORDS, GLOSSARY, 'dialog'].map(program.page)
  // A form or an overlay counts as a further page of the same add-on, so 2 means that one lies
  // over the board.
  const shown = (id: string, count: number) => until(`${count} pages of ${id}`, async () => (await program.pages()).filter(one => one.name === id && one.shown && one.painted).length === count)
  /** What stands on the screen, in both modes. */
  const picture = async (name: string) => {
    // Pictures are taken only when the variable names a folder. Each one switches the mode and
    // waits a second, and leaves the program in light mode.
    if (!process.env.CALVENOR_PICTURES) return
    for (const mode of ['dark', 'light']) {
      await call('settings', 'set', 'mode', mode)
      await new Promise(done => setTimeout(done, 1000))
      await program.picture(join(process.env.CALVENOR_PICTURES, `${name}-${mode}.png`))
    }
  }
  await call('books', 'set', dir, { languages: ['en-US'] })

  // From archives, each with its question; what asks for settings is set up at once.
  await page.click('[data-goto="addons"]')
  for (const id of [SCENES, GLOSSARY, WORDS]) {
    const file = join(program.data, `${id}.zip`)
    writeFileSync(file, zip(readdirSync(join(HOME, id)).map(name => ({ name, data: readFileSync(join(HOME, id, name)) }))))
    await page.drop('.view[data-view=addons] .view-body', [file])
    await program.shown('dialog')
    await dialog.click('.dlg-buttons .btn.primary')
    // The scenes add-on is done after the first press; the other two go on to a switch that puts
    // their panel in the side column.
    if (id === SCENES) {
      await program.gone('dialog')
      continue
    }
    await dialog.click('.swx')
    await until('its panel in the side column', async () => (await call('settings', 'all')).panels?.includes(id))
    if (id === WORDS) {
      await press(dialog, '.seg button', 'Add-on')
      await dialog.click('.row input:not([type=checkbox])')
      await dialog.type(site)
      await dialog.press('Enter')
      await until('the site', async () => (await call('addon', 'values', WORDS)).site === site)
    }
    await dialog.click('.dlg-buttons .btn.primary')
    await program.gone('dialog')
  }

  // The board: a card by pointer, its form, its menu by key, and the feast once all is done.
  await page.click(`#railtools [data-addon="${SCENES}"]`)
  await reads(scenes, 'What happens here')
  await press(scenes, '.vcard', 'Two')
  await shown(SCENES, 2)
  await scenes.waitFor(() => document.activeElement?.localName === 'textarea' && document.hasFocus())
  await scenes.type('The ship is gone.')
  await picture('form')
  await dialog.click('.btn.primary')
  await program.gone('dialog')
  await reads(scenes, 'The ship is gone.')
  const columns = (wanted: string) => scenes.waitFor(wanted => [...document.querySelectorAll('.vseccount')].map(one => one.textContent).join() === wanted, wanted)
  // Moves the first card to the last column by keyboard. The menu lists the other columns in board
  // order, so End lands on "Done". Chapter One goes first and makes 1,0,1, then Two makes 0,0,2,
  // which calls the feast.
  const finish = async () => {
    await scenes.run(() => document.querySelector<HTMLElement>('.vcard')!.focus())
    await scenes.press('Shift+F10')
    await scenes.press('End')
    await scenes.press('Enter')
  }
  await finish()
  await columns('1,0,1')
  await finish()
  // The feast lies over the board for three seconds, and hears in its place what is asked.
  await shown(SCENES, 2)
  await picture('feast')
  await shown(SCENES, 1)
  await columns('0,0,2')
  // Undo in the notice brings Two back to the first column, so one of two stays done; the 1/2
  // awaited at the volume's tile rests on that.
  await page.click('.stripbtn')
  await columns('1,0,1')
  await page.click('[data-pick="keep"]')
  await scenes.waitFor(() => document.querySelector('.vrow'))
  await page.click('[data-pick="shelf"]')
  await scenes.waitFor(() => document.querySelector('.vtile[aria-current]'))
  await picture('shelf')
  await page.click('[data-goto="books"]')
  await page.waitFor(() => [...document.querySelectorAll('[data-book]')].some(tile => (tile.parentElement as HTMLElement).innerText.includes('1/2')))
  await page.click('[data-book]')
  await page.waitFor(() => document.querySelector('.tnode.open') && document.querySelector('.stack p[data-block]'))

  // The words: found by the worker, counted in the volume, shown in the text, and another one from the site.
  const panel = async (id: string) => {
    await page.click(`.annexzone [data-panel="${id}"]`)
    // Its surface lies in its place once the column has slid open.
    await page.run(async () => { await Promise.all(document.querySelector('.annexcol')!.getAnimations().map(({ finished }) => finished)) })
  }
  await panel(WORDS)
  await press(words, 'button', 'Find frequent words')
  await words.waitFor(() => document.querySelector('.vrow')?.textContent === 'very3')
  await press(words, 'button', 'Fetch the word list')
  await page.waitFor(() => document.querySelector('#strip')?.textContent?.includes('5 bytes fetched'))
  await words.click('.vrow')
  // The third place is the "very" before "quiet". The menu has a single entry, so Enter takes it
  // and the site is asked for another word.
  await words.click('.vlist > :nth-child(3)', { button: 'right' })
  await words.press('Enter')
  await words.waitFor(() => document.querySelector('footer')?.innerText.includes('very'))
  await picture('words')
  // Finds the first text node in a paragraph that has the word, and gives the middle of its last
  // occurrence there as a point to click. Null makes waitFor try again until the word is there.
  const spot = (word: string) => page.waitFor(word => {
    const texts = document.createTreeWalker(document.querySelector('.stack')!, NodeFilter.SHOW_TEXT)
    for (let text; (text = texts.nextNode() as Text | null);) {
      const at = text.data.lastIndexOf(word)
      if (at < 0 || !text.parentElement!.closest('p[data-block]')) continue
      const range = document.createRange()
      range.setStart(text, at)
      range.setEnd(text, at + word.length)
      const { x, y, width, height } = range.getBoundingClientRect()
      return [x + width / 2, y + height / 2] as [number, number]
    }
    return null
  }, word)
  // The suggestion arrives some time after the key press, so the menu is closed and opened anew
  // until its entry shows.
  await until('the other word', async () => {
    await page.press('Escape')
    await page.click(await spot('very'), { button: 'right' })
    return page.run(() => document.querySelector('.fl-entry')?.textContent === 'deeply')
  })
  await press(page, '.fl-entry', 'deeply')
  await reads(page, 'deeply quiet')
  // One "very" was replaced, so two places are left, without a press in the panel.
  await words.waitFor(() => document.querySelectorAll('.vlist > *').length === 2)
  await press(words, 'button', 'All words')
  // A word set in the volume's settings must reach the panel through its settings listener; the
  // single "harbour" in the text gives "harbour1".
  await call('books', 'tune', dir, { [WORDS]: { words: 'harbour' } })
  await words.waitFor(() => document.querySelector('.vrow')?.textContent === 'harbour1')

  // The glossary. What stands over a passage can be pressed over a panel too.
  await panel(GLOSSARY)
  await reads(glossary, 'Into the glossary')
  await page.click(await spot('harbour'), { count: 2 })
  const strike = '.toolbox [data-tool=strike]'
  await page.waitFor(strike => document.querySelector(strike)!.getBoundingClientRect().left > document.querySelector('.annexhole')!.getBoundingClientRect().left, strike)
  await page.click(strike)
  await page.waitFor(strike => document.querySelector(strike)!.getAttribute('aria-pressed') === 'true', strike)
  await page.click(await spot('Brume'), { count: 2 })
  await page.click(await spot('Brume'), { button: 'right' })
  await press(page, '.fl-entry', 'Into the glossary')
  await reads(glossary, 'Brume')
  // The new term is still selected, and a press on it asks all the same.
  const answer = async (text: string, label: string) => {
    await page.waitFor(label => document.querySelector('.fl-ask > .fl-field')?.getAttribute('aria-label') === label, label)
    await page.type(text)
    await page.press('Enter')
  }
  await page.waitFor(() => document.querySelector('[data-element].picked'))
  assert.equal(await page.run(() => document.querySelector('.emptysel')!.childElementCount), 0)
  await page.click('[data-element]')
  await answer('A thick fog', 'What it means')
  await reads(glossary, 'A thick fog')
  await page.press('End')
  await page.type(' /term')
  await picture('term')
  await press(page, '.fl-entry', 'Term')
  // A term made from the slash menu has no selected word to take, so it asks for the term first
  // and then for its meaning.
  await answer('Skerry', 'Term')
  await answer('A bare rock', 'What it means')
  await reads(glossary, 'A bare rock')
  await picture('glossary')

  await panel('finds')
  await page.waitFor(() => document.activeElement?.matches('.finds input'))
  await page.type('brume')
  await page.waitFor(() => document.querySelector<HTMLElement>('.findslist')!.innerText.includes('Two'))
  await page.click('.findsfunnel')
  // The plain search finds "brume" in both chapters; the filter keeps One, since only there was it
  // made a term.
  await page.click(`[data-filter="${GLOSSARY}/terms"]`)
  await page.waitFor(() => document.querySelector<HTMLElement>('.findslist')!.innerText.match(/One/) && !document.querySelector<HTMLElement>('.findslist')!.innerText.includes('Two'))

  // Out in the add-on's own format and in one of the program's, and in again.
  const out = async (format: string, name: string) => {
    const file = join(program.data, name)
    // The export needs a file to be picked before it can end, so it is awaited only after the
    // pick.
    const written = call('export', 'run', dir, { format, name: 'Snow', label: format })
    await program.pick(file)
    await written
    return readFileSync(file, 'utf8')
  }
  assert.equal(await out(`${GLOSSARY}/list`, 'Snow.terms'), 'Brume: A thick fog (One)\nSkerry: A bare rock (One)')
  assert.match(await out('md', 'Snow.md'), /\*Brume\* lay over the ~~harbour~~\. \*Skerry\*/)
  const isles = join(program.data, 'Isles.terms')
  writeFileSync(isles, 'Holm: An islet')
  await page.drop('.workspace', [isles])
  await program.shown('dialog')
  await dialog.click('.btn.primary')
  await panel(GLOSSARY)
  await reads(glossary, 'An islet')

  // Warnings count as well, so a failed download of the word list, which the panel only logs,
  // comes to light here.
  for (const id of [SCENES, WORDS, GLOSSARY]) assert.doesNotMatch(await call('addon', 'protocol', id), / (WARN|ERROR) /)
  assert.doesNotMatch(program.log(), /failed|Error/)
})
