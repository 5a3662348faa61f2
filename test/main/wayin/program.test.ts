/*
 * Runs the whole program against small HTTP servers on this machine and reads its pages as the
 * author would see them. One server hands out a spelling package in two halves, so the states
 * between can be looked at; the other names a newer version. Environment variables lead the
 * program to these servers, and both tests start from a fresh data folder.
 */
import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import { createServer, type RequestListener } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { test, type TestContext } from 'node:test'
import { newFolder } from '../../kit/folders'
import { until } from '../../kit/hands'
import { startProgram } from '../../kit/program'
import { spellingPack } from '../language/dictionaries'

/**
 * Port 0 lets the system pick a free one, which is why the address is known only after listening.
 * At the end close takes no more connections, and closeAllConnections cuts those still open, which
 * would otherwise keep the server alive.
 */
async function serve(t: TestContext, answer: RequestListener): Promise<string> {
  const server = createServer(answer)
  await new Promise<void>(done => server.listen(0, '127.0.0.1', done))
  t.after(() => { server.close(); server.closeAllConnections() })
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`
}

test('the languages page shows what lies here, what is on its way and what can be fetched', async t => {
  const bytes = spellingPack('de-DE')
  let goOn = () => {}
  const server = await serve(t, (request, response) => {
    if (!request.url!.startsWith('/de-DE')) return void response.writeHead(404).end()
    // Half the package goes out and the response stays open, so the row stands at a part of 4.5 MB
    // until goOn sends the rest.
    response.write(bytes.subarray(0, bytes.length / 2))
    goOn = () => response.end(bytes.subarray(bytes.length / 2))
  })
  const data = newFolder('languages')
  const program = await startProgram(t, { data, env: { CALVENOR_LANG_URL: server, CALVENOR_LANG_HOME: join(data, 'lang'), CALVENOR_SYSTEM_LANG: 'en-US' } })
  await program.shown('chooser')
  void program.page('chooser').run(() => { void (window as any).api.settings.open(null, null, 'general', 'langs') })
  await program.shown('settings')
  const settings = program.page('settings')
  const rows = () => settings.run(() => [...document.querySelectorAll<HTMLElement>('.pack')].map(row => row.innerText.replace(/\s*\n\s*/g, ' | ')))
  // A row not there yet reads as empty text, which matches none of the patterns used here.
  const shows = (wanted: RegExp, row = 0) => until(`${wanted}`, async () => wanted.test((await rows())[row] ?? ''))

  await shows(/^German \| Not downloaded · 4.5 MB \| Download$/)
  await settings.click('[aria-label="Download German"]')
  await shows(/\| 0\.[1-9] of 4\.5 MB$/)
  // It is still on its way for whoever comes back to the page.
  await settings.click('[data-cat="ui"]')
  await settings.click('[data-cat="langs"]')
  await shows(/of 4\.5 MB$/)
  assert.match((await rows())[1], /Download$/)
  goOn()
  // Rounds to a tenth of a megabyte: 1,260,000 bytes give 12.6, then 13, then 1.3.
  const weight = Math.round(bytes.length / 1e5) / 10
  await shows(new RegExp(`^German \\| On this machine · ${weight} MB$`))
  await settings.click('[aria-label="Discard German"]')
  await shows(/Download$/)

  // What does not arrive leaves everything as it was, and says so.
  await settings.click('[aria-label="Download English (US)"]')
  // The server answers 404 to any path but the German one, so this download fails.
  await settings.waitFor(() => document.getElementById('strip')!.textContent === 'The grammar check could not be downloaded. Everything else carries on.')
  await shows(/Download$/, 1)
})

test('a newer version is told of at the start, and its page opens in the browser', async t => {
  const page = 'https://example.org/releases/latest'
  const feed = await serve(t, (_request, response) => response.end(JSON.stringify({ version: '99.1', page })))
  const data = newFolder('update')
  writeFileSync(join(data, 'settings.json'), JSON.stringify({ setupDone: true, lang: 'en' }))
  const program = await startProgram(t, { data, env: { CALVENOR_SETUP: '', CALVENOR_UPDATE_URL: feed } })
  await program.shown('dialog')
  assert.equal(await program.page('dialog').read('h1'), 'Version 99.1 is here')
  await program.page('dialog').click('button.primary')
  await program.gone('dialog')
  await until('the page', async () => (await program.asked()).some(({ target }) => target === page))
})
