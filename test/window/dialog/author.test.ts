/*
 * Runs the whole program twice as a first-time author would meet it: the setup question, a new
 * project, a first book and a first sentence on its page. One run is in German by keyboard with a
 * local server handing out the language packages, the other in English by mouse with no server to
 * reach. The windows are driven through handles named chooser, dialog and working, and the dialog
 * handle serves one dialog after another. Hence each step waits until a window is shown or gone
 * before it sends input, and the results are read from the project's files on disk.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { dirname, join } from 'node:path'
import { test, type TestContext } from 'node:test'
import { newFolder } from '../../kit/folders'
import { BUILD } from '../../../src/main/place'
import { until, type Hands } from '../../kit/hands'
import { startProgram, type Program } from '../../kit/program'
import { spellingPack } from '../../main/language/dictionaries'

// An author on a new machine, from the first start's question to the first words on the first page.

/** A machine without a language package, and what answers there under the address of their server. */
function newMachine(t: TestContext, lang: string, server: string): Promise<Program> {
  // The package folder lies inside the new data folder, so that packages already on the machine
  // that runs the test play no part.
  const data = newFolder('author')
  return startProgram(t, { data, env: { CALVENOR_SETUP: 'on', CALVENOR_SYSTEM_LANG: lang, CALVENOR_LANG_URL: server, CALVENOR_LANG_HOME: join(data, 'lang') } })
}

async function openServer(t: TestContext): Promise<string> {
  // The package's name is cut out of the address: "/de.pack" without its slash and its ending
  // gives "de".
  const server = createServer((request, response) => response.end(spellingPack(request.url!.slice(1, -'.pack'.length))))
  // Port 0 lets the system choose a free port; the address can be read only once the server
  // listens, hence the wait.
  await new Promise<void>(done => server.listen(0, '127.0.0.1', done))
  // Closing alone only refuses new connections. Those kept open are ended too, or they could hold
  // the test process back.
  t.after(() => { server.close(); server.closeAllConnections() })
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`
}

/**
 * The function runs inside the page and sees nothing of this scope, so the text is handed over as
 * an argument.
 */
const said = (page: Hands, text: string) => page.waitFor(wanted => document.getElementById('strip')?.textContent === wanted, text)
const firstPage = (page: Hands, text: string) => page.waitFor(wanted => document.querySelector('.stack p[data-block]')?.textContent === wanted, text)

/** Presses a key until the focused control is the one meant, as an author does who looks where the ring stands. */
async function pressTo(page: Hands, key: string, selector: string): Promise<void> {
  // The focus is looked at before each press, so a control that already has it costs none, and
  // after twelve presses without success the test fails instead of circling for ever.
  for (let count = 0; !await page.run(wanted => document.activeElement!.matches(wanted), selector); count++) {
    assert.ok(count < 12, `${key} never leads to ${selector}`)
    await page.press(key)
  }
}
/**
 * The expected sentences come from the program's own text file, so a change of wording there needs
 * no change here.
 */
const texts = (key: string): Record<'de' | 'en', string> => JSON.parse(readFileSync(join(BUILD.root, 'src/texts/strip.json'), 'utf8'))[key]
const record = (dir: string) => JSON.parse(readFileSync(join(dir, 'project.json'), 'utf8'))

test('in German, by keyboard alone, with the language packages fetched meanwhile', async t => {
  const program = await newMachine(t, 'de-DE', await openServer(t))
  const [dialog, chooser, working] = ['dialog', 'chooser', 'working'].map(program.page)
  await program.shown('chooser')
  await program.shown('dialog')
  assert.equal(await dialog.read('h1'), 'Bevor es losgeht')
  // The field proposes a folder named Calvenor; its parent is kept, because the project is looked
  // for under that path once it is made.
  const home = dirname(await dialog.read('input'))
  // Past its last control a dialog begins again: Tab never reaches the window under it.
  await pressTo(dialog, 'Tab', '.wc-close')
  await pressTo(dialog, 'Shift+Tab', '.btn.primary')
  assert.match(await dialog.read('.packs'), /^Deutsch\s+4,5 MB\s+Englisch \(USA\)\s+1,2 MB$/)
  // Switched off and on again.
  await pressTo(dialog, 'Shift+Tab', '[role=switch]')
  // Here the key is a space and the selector a state: the switch keeps the focus and is pressed
  // until it shows that state.
  await pressTo(dialog, ' ', '[aria-checked=false]')
  await pressTo(dialog, ' ', '[aria-checked=true]')
  await pressTo(dialog, 'Tab', '.btn.primary')
  await dialog.press('Enter')
  await program.gone('dialog')
  await said(chooser, texts('strip.grammarReady').de)

  await chooser.waitFor(() => document.querySelector('.empty:not([hidden])'))
  await pressTo(chooser, 'Tab', '[data-do=new]')
  await chooser.press('Enter')
  await program.shown('dialog')
  assert.equal(await dialog.read('h1'), 'Neues Projekt')
  await dialog.type('Die Uhr: Anfang')
  await dialog.press('Enter')
  await until('the refusal', async () => await dialog.read('.fieldrow > .fault') === '„:“ darf nicht im Namen stehen.')
  // The refused name is still in the field, so it is selected whole and typed over.
  await dialog.press('Ctrl+A')
  await dialog.type('Die Uhr')
  await dialog.press('Tab')
  await dialog.type('Greta Sommer')
  await dialog.press('Enter')
  await program.gone('dialog')
  const { name, author } = record(join(home, 'Calvenor', 'Die Uhr'))
  assert.deepEqual([name, author], ['Die Uhr', 'Greta Sommer'])

  await program.shown('working')
  await working.waitFor(() => document.querySelector('.pcard'))
  await pressTo(working, 'Tab', '.pcard')
  await working.press('Enter')
  await program.shown('dialog')
  // A window can be shown before its field has the focus, and letters typed too early would be
  // lost.
  await dialog.waitFor(() => document.activeElement!.matches('input'))
  await dialog.type('Anfang')
  await dialog.press('Enter')
  await program.gone('dialog')
  await working.waitFor(() => document.querySelector('[data-book]'))
  await pressTo(working, 'Tab', '[data-book], [data-book] *')
  await working.press('Enter')
  // Both are needed before typing: a paragraph to write in, and the focus somewhere within the
  // page.
  await working.waitFor(() => document.querySelector('.stack p[data-block]') && document.activeElement!.closest('.stack, .desk, .paper'))
  await working.type('Es war spät.')
  await firstPage(working, 'Es war spät.')
})

test('in English, by mouse, without a network, in a folder of the author\'s choice that already holds one of that name', async t => {
  // Nothing is expected to listen on port 1 of the own machine, so the fetch fails at once and
  // needs no real network.
  const program = await newMachine(t, 'en-GB', 'http://127.0.0.1:1')
  const [dialog, chooser, working] = ['dialog', 'chooser', 'working'].map(program.page)
  await program.shown('chooser')
  await program.shown('dialog')
  const place = join(dirname(await dialog.read('input')), 'Writing')
  // The folder of that name is empty, with no project in it, and must be refused all the same.
  mkdirSync(join(place, 'The Clock'), { recursive: true })
  await dialog.click('.iconbtn')
  await program.pick(place)
  await dialog.waitFor(wanted => document.querySelector('input')!.value === wanted, place)
  await dialog.click('.btn.primary')
  await program.gone('dialog')
  await said(chooser, texts('strip.grammarBroke').en)

  await chooser.click('.empty [data-do=new]')
  await program.shown('dialog')
  assert.equal(await dialog.read('#f-parent'), place)
  await dialog.click('#f-name')
  await dialog.type('The Clock')
  await dialog.click('.btn.primary')
  await until('the refusal', async () => await dialog.read('.fieldrow > .fault') === 'A folder of that name is already here.')
  // The caret still stands behind the refused name, so typing on makes it "The Clock Tower".
  await dialog.type(' Tower')
  await dialog.click('.btn.primary')
  await program.gone('dialog')
  assert.equal(record(join(place, 'The Clock Tower')).name, 'The Clock Tower')
  // The refused attempt must leave nothing behind in the folder that was there before.
  assert.equal(existsSync(join(place, 'The Clock', 'project.json')), false)

  await program.shown('working')
  await working.click('.pcard')
  await program.shown('dialog')
  await dialog.waitFor(() => document.activeElement!.matches('input'))
  await dialog.type('Dawn')
  await dialog.click('.btn.primary')
  await program.gone('dialog')
  await working.click('[data-book]')
  await working.click('.stack p[data-block]')
  await working.type('It was late.')
  await firstPage(working, 'It was late.')
})
