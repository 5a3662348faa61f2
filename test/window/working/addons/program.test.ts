/*
 * Drives the place of the add-ons in the running program, once with folders and archives on disk
 * and once against a small HTTP server that plays the catalogue. `openPlace` opens a volume and
 * returns short deeds, and both tests mostly follow one pattern with them: press something, answer
 * the dialog, wait for the cards or the message strip. Each test is one long run over a single
 * data folder. A step builds on what earlier ones installed, switched or removed, so steps cannot
 * be moved or dropped on their own.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { test } from 'node:test'
import { newFolder } from '../../../kit/folders'
import { until } from '../../../kit/hands'
import { archive, manifest, need } from '../../../main/addons/room'
import { openTree } from '../../desk/tree/volume'
import { inaccessible } from '../../page/checkaxe'

/**
 * Pictures are taken only when this variable is set; without it `picture` does nothing and the
 * checks stay the same.
 */
const PICTURES = process.env.CALVENOR_PICTURES
/**
 * Makes the parent folders first, so `downloads/atlas.zip` works in an empty data folder. The full
 * path is returned for later drops, picks and checks.
 */
const lay = (data: string, path: string, text: string | Uint8Array) => {
  const file = join(data, path)
  mkdirSync(join(file, '..'), { recursive: true })
  writeFileSync(file, text)
  return file
}

/** The program with a volume open, the way into the place of the add-ons, and what an author reads and presses there. */
async function openPlace(t: Parameters<typeof openTree>[0], data: string, options: Parameters<typeof openTree>[2] = {}) {
  // The data folder comes from the caller, so add-ons can be laid into it before the program
  // starts.
  const { program, page } = await openTree(t, [['One', 'It snowed.']], { data, ...options })
  // A disabled `take` button means that a fetch is under way, and `press` waits here until there
  // is none. The second test therefore clicks the stop button directly: through `press` it would
  // wait for the very fetch it is meant to end.
  const settled = () => page.waitFor(() => !document.querySelector('.addoncard :disabled[data-deed=take]'))
  const place = {
    program, page,
    enter: () => page.click('[data-goto="addons"]'),
    /** Every card in its order: its words, and `on` or `off`. */
    cards: () => page.run(() => [...document.querySelectorAll<HTMLElement>('.addoncard')].map(card => {
      // A card without a switch counts as offered, which gives texts such as `Atlas on, Old off`
      // or `Inkwell offered`.
      const knob = card.querySelector('[role=switch]')
      return `${card.querySelector('.name')!.textContent} ${knob ? (knob.getAttribute('aria-checked') === 'true' ? 'on' : 'off') : 'offered'}`
    }).join(', ')),
    // The whole text has to match, order included. When the wait fails, the assertion compares the
    // last cards seen with those wanted, so the failure shows both.
    async shows(wanted: string) {
      let seen = ''
      await until(wanted, async () => (seen = await place.cards()) === wanted).catch(() => assert.equal(seen, wanted))
    },
    /** Waits for a sentence on the message strip. */
    async says(wanted: string) {
      // Here a part of the sentence is enough, and a hidden strip reads as empty text. A failed
      // wait adds the program's log to the message.
      let seen = ''
      await until(wanted, async () => (seen = await page.run(() => document.querySelector<HTMLElement>('#strip:not([hidden])')?.innerText ?? '')).includes(wanted))
        .catch(() => assert.equal(seen, wanted, program.log()))
    },
    press: async (id: string, deed: string) => { await settled(); await page.click(`.addoncard[data-addon="${id}"] [data-deed=${deed}]`) },
    async pick(id: string, row: string) {
      await place.press(id, 'more')
      await page.click(['[role=menu] [role^=menuitem]', row])
    },
    /** Reads the dialog that comes up and answers it. */
    async answers(yes: boolean, name = '') {
      await program.shown('dialog')
      const dialog = program.page('dialog')
      // The id is noted before anything is pressed, because another dialog can follow under the
      // same name. Waiting for the name to go would then hang; waiting for this id ends as soon as
      // the answered one is away.
      const { id } = (await program.pages()).findLast(({ name, shown }) => name === 'dialog' && shown)!
      const text = await dialog.read('.dlg-body')
      if (name) await place.picture(name)
      // Yes presses whichever of the two buttons the dialog has, no is the Escape key. The text
      // was read before, as it could not be read once the dialog is gone.
      if (yes) await dialog.click('.dlg-buttons .btn:is(.primary, .danger)')
      else await dialog.press('Escape')
      // The next dialog may be up already.
      await until('the end of the dialog', async () => !(await program.pages()).some(one => one.id === id && one.shown))
      return text
    },
    async picture(name: string) { if (PICTURES) await program.picture(join(PICTURES, `${name}.png`)) },
    // Key and value travel as arguments because the function runs in the page and cannot see the
    // test's variables. The cast to null is for the type checker alone; strings and arrays pass
    // through it unchanged.
    setting: (key: string, value: unknown) => page.run((key, value) => (window as any).api.settings.set(key, value), key, value as null),
  }
  return place
}

test('an author takes add-ons in from files, reads what they may do, sets them up, switches and removes them', async t => {
  const data = newFolder('place')
  const panel = { icon: 'map', label: 'Map', about: 'The map beside the text.' }
  const colours = (base: string, desk: string, page: string, ink: string, dim: string, line: string, accent: string) => ({ base, desk, page, ink, dim, line, accent })
  const themes = [{
    id: 'sea', name: 'Sea', light: colours('#E9E4F0', '#DED7E8', '#FAF7FC', '#2A2530', '#736B80', '#E0D9E9', '#6736BF'),
    dark: colours('#191521', '#131019', '#1E1A25', '#E8E2F1', '#8D8499', '#2D2637', '#B193E7'),
  }]
  const rows = [{ id: 'far', type: 'switch', label: 'Far places', default: true, first: true }]
  // Lays only a manifest, in a folder named after the id. Calling `lab` again overwrites the same
  // file, which is how Laboratory later comes to ask for more while it runs.
  const laid = (id: string, fields: object) => lay(data, `addons/${id}/addon.json`, JSON.stringify(manifest({ id, ...fields })))
  const lab = (...more: object[]) => laid('home.lab', {
    title: 'Laboratory', description: 'Counts how often your people meet.', needs: [need('writing:read', 'It looks for names.'), need('net'), ...more], themes, settings: { category: { title: 'Laboratory' }, rows },
  })
  lab()
  laid('maps.late', { title: 'Tomorrow', engines: { writing: '>=9.9.9' } })
  lay(data, 'addons/Old/calvenor.json', '')
  // Both archives turn up under the id `maps.atlas` and differ in version alone. So `two` is a
  // step forward from 1.0.0 to 2.0.0, and `one`, dropped after it, a step back.
  const one = lay(data, 'downloads/atlas.zip', archive({ needs: [need('workspace')], panel, settings: { rows } }))
  const two = lay(data, 'downloads/atlas-2.zip', archive({ needs: [need('workspace')], version: '2.0.0', panel, settings: { rows } }))

  // On Linux the recycle bin lies below XDG_DATA_HOME. Pointing that into the test's own folder
  // keeps the real bin out of it and lets a later step block the way to it.
  const share = join(data, 'share')
  const place = await openPlace(t, data, { env: { XDG_DATA_HOME: share } })
  const { program, page } = place
  await place.enter()
  // The cards stand in the order of their titles, whatever their switches say. `Old` has an empty
  // file for a manifest, so its card bears the folder's name.
  await place.shows('Laboratory off, Old off, Tomorrow off')
  assert.match(await page.read('.addoncard[data-addon="maps.late"]'), /Requires Calvenor Writing 9\.9\.9 or newer/)
  assert.match(await page.read('.addoncard[data-addon="Old"]'), /Built for an older version[\s\S]*Error CX009/)
  assert.deepEqual(await inaccessible(page), [])
  await place.picture('installed')

  // A folder laid by hand: nobody has read yet what it may do. Who presses twice is asked once.
  await page.run(() => { for (const _ of 'ab') document.querySelector<HTMLElement>('[data-addon="home.lab"] [data-deed=switch]')!.click() })
  assert.match(await place.answers(false, 'by-hand'), /Laboratory[\s\S]*Reads along[\s\S]*It looks for names[\s\S]*Goes online[\s\S]*at your own risk/)
  await place.shows('Laboratory off, Old off, Tomorrow off')
  await place.press('home.lab', 'switch')
  await place.answers(true)
  await place.says('“Laboratory” is switched on')
  // Once agreed to, the same needs are not asked about again: off and on pass with no dialog to
  // answer.
  await place.press('home.lab', 'switch')
  await place.shows('Laboratory off, Old off, Tomorrow off')
  await place.press('home.lab', 'switch')
  await place.shows('Laboratory on, Old off, Tomorrow off')
  // Its files come to ask for more while it runs: it stands still until the author has answered.
  lab(need('writing:write', 'It mends names.'))
  assert.match(await place.answers(false), /Laboratory[\s\S]*Writes along[\s\S]*It mends names/)
  await place.shows('Laboratory off, Old off, Tomorrow off')
  // The refusal left `writing:write` without consent, so switching on asks again, unlike the round
  // before, when nothing new was needed.
  await place.press('home.lab', 'switch')
  await place.answers(true)
  await place.shows('Laboratory on, Old off, Tomorrow off')

  await page.click('.view-actions .btn')
  await program.pick(one)
  // One picked file brings two dialogs in turn, first what the add-on may do, then its setup.
  assert.match(await place.answers(true, 'from-file'), /Atlas[\s\S]*Workspace[\s\S]*Panel/)
  assert.match(await place.answers(true, 'setup'), /General[\s\S]*Add-on/)
  await place.shows('Atlas on, Laboratory on, Old off, Tomorrow off')
  await page.waitFor(() => document.querySelector('#railtools [data-addon="maps.atlas"]'))
  // Atlas gets a place among the panels and the tools so that its removal has something to clear
  // from the settings at the end.
  await place.setting('panels', ['finds', 'maps.atlas'])
  await place.setting('toolsets', [{ id: 'standard', tools: ['undo', 'maps.atlas/pin'] }])

  // While it hovers the system states the type of a file and no name.
  const hover = (type: string) => page.run(type => {
    // The event bubbles from the body, and `dispatchEvent` runs the listeners before it returns,
    // so the drop area can be read straight away. Markdown goes first, while the area is still
    // hidden from the start.
    const dataTransfer = new DataTransfer()
    dataTransfer.items.add(new File(['x'], 'x', { type }))
    document.body.dispatchEvent(new DragEvent('dragover', { dataTransfer, bubbles: true, cancelable: true }))
    return !document.getElementById('addondrop')!.hidden
  }, type)
  assert.deepEqual([await hover('text/markdown'), await hover('application/zip')], [false, true])

  // A stranger's archive under a known id is asked about like any other.
  await page.drop('.view[data-view=addons] .view-body', [two])
  assert.match(await place.answers(true), /From version 1\.0\.0 to 2\.0\.0[\s\S]*at your own risk/)
  await place.says('“Atlas” is here')
  assert.match(await page.read('.addoncard[data-addon="maps.atlas"]'), /2\.0\.0/)
  await page.drop('.view[data-view=addons] .view-body', [one])
  assert.match(await place.answers(false), /older than what is installed: from version 2\.0\.0 back to 1\.0\.0/)
  // The name ends in `.zip` but the content is plain text, so the file is turned away on the strip
  // and no dialog comes up.
  await page.drop('.view[data-view=addons] .view-body', [lay(data, 'downloads/no.zip', 'no archive')])
  await place.says('The archive cannot be opened.')
  await place.picture('refused')

  // Laboratory declares a category for its settings, and `tune` leads to the settings window.
  // Atlas declares rows alone, and the same deed opens a dialog.
  await place.press('home.lab', 'tune')
  await program.shown('settings')
  const settings = program.page('settings')
  await settings.waitFor(() => document.body.innerText.includes('Far places'))
  await settings.press('Escape')
  await program.gone('settings')
  await place.press('maps.atlas', 'tune')
  assert.match(await place.answers(true), /Far places/)

  // An add-on's theme is chosen by the add-on's id, a slash and the theme's id. Seeing the light
  // `base` from `themes` on the page proves that the manifest's colours arrived; trimming and
  // capitals keep the spelling out of the comparison.
  await place.setting('theme', 'home.lab/sea')
  await page.waitFor(() => getComputedStyle(document.documentElement).getPropertyValue('--base').trim().toUpperCase() === '#E9E4F0')
  await place.press('home.lab', 'switch')
  await place.says('The theme “Sea” came from “Laboratory”')
  await place.press('home.lab', 'switch')
  await place.shows('Atlas on, Laboratory on, Old off, Tomorrow off')
  await place.setting('theme', 'papier')

  await place.pick('home.lab', 'Log')
  assert.match(await place.answers(true, 'log'), /Log of Laboratory/)
  await place.pick('home.lab', 'Open DevTools')
  await place.says('is not open right now')
  await place.pick('home.lab', 'Export log')
  await program.pick(join(data, 'lab.log'))
  await place.says('is saved')
  // The strip's message is awaited first, as the file need not be there before it.
  assert.equal(existsSync(join(data, 'lab.log')), true)

  // The disk refuses: what is installed stays in sight, and the place says that it does not know better.
  const addons = join(data, 'addons')
  renameSync(addons, `${addons}-away`)
  // A file where the folder belongs makes reading it fail, which is a different case from a folder
  // that is missing or empty.
  writeFileSync(addons, '')
  await page.click('.view-actions .iconbtn')
  await page.waitFor(() => document.querySelector<HTMLElement>('.addonsaid')?.innerText.includes('cannot be read right now'))
  await place.shows('Atlas on, Laboratory on, Old off, Tomorrow off')
  await place.picture('unread')
  await place.press('home.lab', 'switch')
  await place.says('could not be switched')
  // The blocking file has to move away first, since a folder cannot be renamed onto a file.
  renameSync(addons, join(data, 'nothing'))
  renameSync(`${addons}-away`, addons)
  await page.click('.view-actions .iconbtn')
  await page.waitFor(() => document.querySelector<HTMLElement>('.addonsaid')!.hidden)

  // An archive that lies among the add-ons is offered at every reload, until it is taken.
  const waits = lay(data, 'addons/late.zip', archive({ id: 'maps.globe', title: 'Globe' }))
  await page.click('.view-actions .iconbtn')
  assert.match(await place.answers(false), /Globe/)
  assert.equal(existsSync(waits), true)
  await page.click('.view-actions .iconbtn')
  await place.answers(true)
  await place.shows('Atlas on, Globe on, Laboratory on, Old off, Tomorrow off')
  // Looked at only after Globe has its card, when the taking is over.
  assert.equal(existsSync(waits), false)

  // In place of the recycle bin's folder lies a file.
  rmSync(share, { recursive: true })
  // No folder can be made below a file, so the bin cannot take anything. The failed removal must
  // leave Atlas whole: its card still says on and its button stays in the rail.
  writeFileSync(share, '')
  await place.pick('maps.atlas', 'Remove')
  await place.answers(true)
  await place.says('could not be put in the recycle bin')
  await place.shows('Atlas on, Globe on, Laboratory on, Old off, Tomorrow off')
  await page.waitFor(() => document.querySelector('#railtools [data-addon="maps.atlas"]'))
  // With the file gone the bin's folder can be made again, and the same removal goes through.
  rmSync(share)
  await place.pick('maps.atlas', 'Remove')
  assert.match(await place.answers(true), /goes to the recycle bin/)
  await place.says('“Atlas” is in the recycle bin.')
  await place.shows('Globe on, Laboratory on, Old off, Tomorrow off')
  const { panels, toolsets } = await page.run(() => (window as any).api.settings.all())
  // The list of panels held `finds` too, yet it is null as a whole afterwards; the toolset loses
  // only the tool of Atlas and keeps `undo`.
  assert.deepEqual([panels, toolsets], [null, [{ id: 'standard', tools: ['undo'] }]])
  // The button works both ways: pressed while the add-ons are in view, it leads back to the
  // manuscript.
  await place.enter()
  await page.waitFor(() => document.querySelector('.view[data-view=manuscript]:not([hidden])'))

  await place.setting('lang', 'de')
  await place.setting('mode', 'dark')
  await place.enter()
  await page.waitFor(() => document.querySelector('.addoncard[data-addon="home.lab"] .marks')?.textContent!.includes('Liest mit'))
  await place.picture('installed-de')
  assert.equal(JSON.parse(readFileSync(join(data, 'addons.json'), 'utf8')).addons['home.lab'].at, '1.0.0')
  // Checked last, so it covers the whole run, with its refused archive, unreadable folder and
  // failed removal.
  assert.doesNotMatch(program.log(), /Add-ons? failed/)
})

test('the catalogue offers add-ons, which are fetched, searched and brought up to date, also while one stands open', async t => {
  const files: Record<string, Uint8Array | string> = {}
  let holding = Promise.resolve()
  const server = createServer(async ({ url }, response) => {
    // The body is looked up before the wait, so a request held back is answered with what was on
    // offer when it came in. A path without an entry gets a 404.
    const body = files[url!]
    await holding
    response.writeHead(body ? 200 : 404).end(body)
  })
  // Port 0 lets the system choose a free one, which is known only once the server listens; `base`
  // is therefore built afterwards.
  await new Promise<void>(done => server.listen(0, '127.0.0.1', done))
  // `close` only stops new connections. Ending the open ones as well keeps a waiting request from
  // holding the server up.
  t.after(() => { server.close(); server.closeAllConnections() })
  const base = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  const needs = [need('workspace'), need('writing:read')]
  /** An add-on that shows its version in its workspace and beside the text. */
  const atlas = (version: string) => archive({ version, needs }, {
    'addon.js': `document.body.textContent = 'Atlas ${version}'; addon.workspace({ title: 'Atlas' })`, 'editor.js': `document.body.dataset.atlas = '${version}'`,
  })
  const offer = (version: string) => {
    // Catalogue and archive change together, so the version listed is the version served. Inkwell
    // is listed without an archive: fetching it meets a 404, and the strip says that it has no
    // release yet.
    files['/catalog.json'] = JSON.stringify({ addons: [manifest({ version, needs }), manifest({ id: 'ink.well', title: 'Inkwell', description: 'Füllt das Glas.', icon: 'ink_pen' })].map(calvenor => ({ calvenor })) })
    files['/maps.atlas'] = atlas(version)
  }
  offer('1.0.0')
  // The variables send the program to this server. `{tag}` becomes the add-on's id here, which is
  // why `offer` lays the archive under `/maps.atlas`.
  const place = await openPlace(t, newFolder('offers'), { env: { CALVENOR_ADDON_CATALOG: `${base}/catalog.json`, CALVENOR_ADDON_ASSET: `${base}/{tag}`, CALVENOR_ADDON_CODES: `${base}/help/{code}` } })
  const { program, page } = place
  await place.enter()
  await page.waitFor(() => document.querySelector<HTMLElement>('.addonsaid')?.innerText === 'No add-ons yet')
  await place.picture('empty')
  await page.press('Tab')
  await page.click('[role=radio]:last-child')
  await place.shows('Atlas offered, Inkwell offered')
  await place.picture('discover')
  assert.deepEqual(await inaccessible(page), [])
  await page.click('.view-actions input')
  // `fullt` finds `Füllt das Glas.`, so the search reads descriptions and minds neither umlaut nor
  // capital.
  await page.type('fullt')
  await place.shows('Inkwell offered')
  await page.type('x')
  await page.waitFor(() => document.querySelector<HTMLElement>('.addonsaid')?.innerText === 'Nothing found for “fulltx”')
  await page.press('Ctrl+A')
  await page.press('Backspace')
  await place.shows('Atlas offered, Inkwell offered')
  let letGo = () => {}
  // The function given to a promise runs at once, so `letGo` is set before the next line. From
  // here on the server holds back its answers until it is called.
  holding = new Promise(done => { letGo = done })
  await place.press('maps.atlas', 'take')
  await page.waitFor(() => document.querySelector('[data-addon="maps.atlas"] :disabled'))
  await page.drop('.view[data-view=addons] .view-body', [lay(program.data, 'meanwhile.zip', archive({ id: 'maps.globe' }))])
  await place.says('already being fetched')
  assert.equal(await page.run(() => document.querySelectorAll('.addoncard :disabled').length), 2, 'the one that is coming still is')
  await page.click('.view[data-view=addons] h1')
  await place.picture('fetching')
  // It is given up, without a word, and asked for again.
  await page.click('[data-addon="maps.atlas"] [data-deed=stop]')
  await page.waitFor(() => !document.querySelector('.addoncard :disabled') && document.querySelector<HTMLElement>('#strip')!.hidden)
  await place.press('maps.atlas', 'take')
  // Releases the request that was given up as well as the new one, since both wait for the same
  // promise. Once resolved it delays nothing more and can stay in place.
  letGo()
  await place.answers(false)
  // After a refusal the focus is back on the button, so Enter alone asks again.
  await page.waitFor(() => document.activeElement!.matches('[data-addon="maps.atlas"] [data-deed=take]'))
  await page.press('Enter')
  // What comes from the catalogue is asked about without the warning that files from the disk
  // carry.
  assert.doesNotMatch(await place.answers(true), /own risk/)
  await place.says('“Atlas” is here')
  // Atlas is installed now, so the catalogue no longer offers it.
  await place.shows('Inkwell offered')
  await place.press('ink.well', 'take')
  await place.says('Inkwell has no release yet')

  await page.click('#railtools [data-addon="maps.atlas"]')
  const surface = program.page('maps.atlas')
  await surface.waitFor(() => document.body.textContent === 'Atlas 1.0.0')
  // The add-on has two halves: `addon.js` writes into its own page, `editor.js` marks the body of
  // the working window. Both have to be running.
  await page.waitFor(() => document.body.dataset.atlas === '1.0.0' && document.querySelector('.view[data-view=addon]:not([hidden])'))
  // Nothing tells the program of the new version; entering the place again is enough for the card
  // to get its update button.
  offer('2.0.0')
  await place.enter()
  await place.shows('Atlas on')
  await page.waitFor(() => document.querySelector('[data-deed=update]'))
  await place.picture('update')
  // No dialog is answered here, as the needs are unchanged. The archive dropped further down does
  // ask, though its needs are the same.
  await place.press('maps.atlas', 'update')
  await place.says('“Atlas” is here')
  await page.click('#railtools [data-addon="maps.atlas"]')
  await surface.waitFor(() => document.body.textContent === 'Atlas 2.0.0')
  await page.waitFor(() => document.querySelector('.view[data-view=addon]:not([hidden])'))

  // The author looks at the workspace while another version comes in out of a file.
  const archived = lay(program.data, 'atlas.zip', atlas('3.0.0'))
  // The add-ons view is not in sight, so the title bar takes the drop. Nobody presses the rail
  // button afterwards: the open workspace has to change by itself.
  await page.drop('.titlebar', [archived])
  await place.answers(true)
  await surface.waitFor(() => document.body.textContent === 'Atlas 3.0.0')
  await page.waitFor(() => document.body.dataset.atlas === '3.0.0')
  // Switched off in another program, it is left before it goes, and the way back leads to the manuscript.
  const switches = join(program.data, 'addons.json')
  // `replace` changes the first match only, which is enough with Atlas as the one add-on
  // installed.
  writeFileSync(switches, readFileSync(switches, 'utf8').replace('"on": true', '"on": false'))
  await place.shows('Atlas off')
  await place.enter()
  await page.waitFor(() => document.querySelector('.view[data-view=manuscript]:not([hidden])'))

  delete files['/catalog.json']
  await place.enter()
  await page.click('[role=radio]:last-child')
  await page.waitFor(() => document.querySelector<HTMLElement>('.addonsaid')?.innerText === 'The catalogue cannot be loaded right now')
})
