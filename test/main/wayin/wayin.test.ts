/*
 * Tests the first start, the language packages and the updates in one process, with doubles laid
 * behind the doors by layBehind. Before each test there is a new settings folder, the steps are
 * cleared, the doors go back to nothing and the stage is emptied; a test then lays what it needs
 * over that. The stage collects what windows are told, and heard takes it out, which marks off one
 * phase from the next. Much of the work runs through promises, so tests let a turn pass before
 * they look.
 */
import assert from 'node:assert/strict'
import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { after, afterEach, beforeEach, mock, test } from 'node:test'
import { layBehind, type Fetched, type Updater } from '../../../src/main/doors/behind'
import { grammarDoors } from '../../../src/main/doors/grammar'
import { settingsDoors } from '../../../src/main/doors/settings'
import { all, steps, load, put } from '../../../src/main/settings'
import { check, dropPack, fetchGrammar, firstLangs, freshen, go, run, speakSystemLanguage, why } from '../../../src/main/wayin'
import { begin } from '../../../src/main/wayin/firststart'
import { catchUp } from '../../../src/main/wayin/packages'
import { releasesAt } from '../../../src/main/wayin/releases'
import { askUpdate } from '../../../src/main/wayin/update'
import { nothing } from '../doors/nothing'
import { openStage } from '../doors/stage'

const home = mkdtempSync(join(tmpdir(), 'calvenor-wayin-'))
after(() => rmSync(home, { recursive: true, force: true }))
/**
 * The languages function reads this at each call, so a test changes the system's languages by
 * assigning here. The value carries over to the next test, so those that depend on it set it
 * first.
 */
let preferred = ['de-AT', 'fr-FR']
const binned: string[] = []
const stage = openStage({
  languages: () => preferred,
  bin: async file => { if (file.includes('held')) throw new Error('in use'); binned.push(file) },
})
const error = mock.method(console, 'error', () => {}).mock
let count = 0
let dir = ''

beforeEach(() => {
  // The number makes a folder name that no earlier test used. load does not create the folder,
  // which the ENOENT checks below rely on.
  dir = join(home, String(++count))
  load(dir)
  steps.clear()
  layBehind(nothing)
  stage.heard()
  error.resetCalls()
})
afterEach(() => { for (const name of ['CALVENOR_SYSTEM_LANG', 'CALVENOR_SETUP']) delete process.env[name] })

const turn = () => new Promise(done => setImmediate(done))

/** A package server whose downloads end when the test says so. */
function server(stale: string[] = []) {
  const asked: string[][] = []
  // The resolver of the running download, or null. busy, load and end share it: while it is set, a
  // second load answers busy.
  let end: ((fetched: Fetched) => void) | null = null
  layBehind({
    packages: {
      ...nothing.packages,
      busy: () => end !== null,
      offers: () => true,
      stale: async () => stale,
      // A package counts as lying here from the moment it is asked for, whether its download ended
      // well or not.
      where: tag => asked.flat().includes(tag) ? `/lang/${tag}.pack` : null,
      load: async (_folder, tags, tell) => {
        if (end) return { error: 'busy' }
        asked.push(tags)
        tell?.({ phase: 'load', tag: tags[0], transferred: 1, total: 2 })
        return new Promise(done => { end = done })
      },
    },
  })
  // Cleared before the promise resolves, so that a waiting download finds the server free when it
  // goes on.
  return { asked, async end(fetched: Fetched = { done: true }) { const done = end; end = null; done?.(fetched); await turn() } }
}

test('the first languages are the author\'s own, then English', () => {
  const cases: [named: string | undefined, setup: string | undefined, system: string[], langs: string[]][] = [
    [undefined, undefined, ['en-US', 'de-DE'], ['en-US', 'de-DE']],
    [undefined, undefined, ['it-IT'], ['en-US']],
    ['de-AT,fr-FR', 'off', [], ['de-DE', 'en-US']],
    ['it-IT', undefined, ['de-DE'], ['en-US']],
    ['', 'off', ['en-GB'], ['de-DE', 'en-US']],
  ]
  for (const [named, setup, system, langs] of cases) {
    // Assigning undefined would leave the text "undefined" in the environment, hence the check. A
    // named list goes before the system's: it-IT over de-DE gives en-US alone, and de-AT,fr-FR
    // gives de-DE and en-US.
    if (named !== undefined) process.env.CALVENOR_SYSTEM_LANG = named
    if (setup) process.env.CALVENOR_SETUP = setup
    preferred = system
    assert.deepEqual(firstLangs(), langs)
    for (const name of ['CALVENOR_SYSTEM_LANG', 'CALVENOR_SETUP']) delete process.env[name]
  }
})

test('the interface speaks the system\'s language only until the author has a record', () => {
  preferred = ['de-DE']
  speakSystemLanguage()
  assert.throws(() => readdirSync(dir), { code: 'ENOENT' })
  preferred = ['fr-FR']
  speakSystemLanguage()
  assert.deepEqual([all().lang, steps.back], ['en', []])
  // put leaves a record that load reads back. The system still names fr-FR, which gave en before,
  // yet de stays.
  put({ lang: 'de' })
  load(dir)
  speakSystemLanguage()
  assert.equal(all().lang, 'de')
})

test('the first start writes its answer, and nothing where it was closed', async () => {
  preferred = ['de-DE']
  const { asked, end } = server()
  const started: string[] = []
  layBehind({ grammar: { ...nothing.grammar, start: lang => started.push(lang), stop: () => started.push('stop') } })
  await begin(null)
  assert.throws(() => readdirSync(dir), { code: 'ENOENT' })

  await begin({ dir: '/home/books', grammar: false, shortcut: true })
  assert.deepEqual([all().newProjectDir, all().grammar, all().setupDone, asked, started], ['/home/books', false, true, [], ['stop']])
  // Kept as a promise, because begin may wait for the download that the next line ends.
  const answered = begin({ dir: '', grammar: true, shortcut: true })
  await end()
  await answered
  // Without a dir the folder stays /home/books. Both packages are there by now, so nothing more is
  // asked for, but the grammar is started a second time.
  await begin({ grammar: true, shortcut: true })
  assert.deepEqual([all().newProjectDir, all().grammar, asked, started], ['/home/books', true, [['de-DE', 'en-US']], ['stop', 'de-DE', 'de-DE']])
})

test('packages the author asks for switch the check on, unless it was switched off meanwhile', async () => {
  preferred = ['de-DE']
  const { asked, end } = server()
  put({ grammar: false })
  const fetched = fetchGrammar(undefined, true)
  // One failed package of two does not stop the check from being switched on.
  await end({ done: true, failed: ['en-US'] })
  await fetched
  assert.deepEqual(asked, [['de-DE', 'en-US']])
  assert.deepEqual(stage.kinds(), ['grammar.onLoading', 'settings.onChanged', 'grammar.onLoaded'])
  assert.equal(all().grammar, true)

  void fetchGrammar(['en-US'], true)
  // Switched off before the fetch has ended: this later word of the author outlasts the earlier
  // request.
  settingsDoors.set(stage.page, 'grammar', false)
  await end()
  assert.equal(all().grammar, false)
  stage.heard()
  void fetchGrammar(['en-US'], true)
  await end({ error: 'none arrived' })
  assert.deepEqual([all().grammar, stage.heard().at(-1)], [false, ['grammar.onLoaded', false]])
})

test('the catch-up of a start never switches the check on', async () => {
  const { asked, end } = server()
  put({ setupDone: true, grammar: true })
  catchUp()
  settingsDoors.set(stage.page, 'grammar', false)
  await end()
  assert.deepEqual([asked.length, all().grammar], [1, false])
  catchUp()
  await turn()
  assert.equal(asked.length, 1)
})

test('what the author asks for during another download is fetched after it, and said once', async () => {
  const { asked, end } = server(['de-DE'])
  // freshen fetches the stale package without telling any window, and keeps the server busy for
  // the requests below.
  freshen()
  await turn()
  assert.deepEqual([asked, stage.kinds()], [[['de-DE']], []])
  // No window is told when a silent one ends, so none may wait for it.
  const busy = async () => (await grammarDoors.state(stage.page)).busy
  assert.equal(await busy(), false)
  const first = fetchGrammar(['en-US'], true)
  const second = fetchGrammar(['en-US'], true)
  // Without the second argument the call does not wait for the running download. If it did, this
  // await would never return, as end comes after it.
  await fetchGrammar(['en-US'])
  await end()
  // The end of the silent download lets the author's begin. Two waiting requests for en-US make
  // one download.
  assert.deepEqual([asked, await busy()], [[['de-DE'], ['en-US']], true])
  await end()
  await Promise.all([first, second])
  assert.deepEqual(stage.kinds(), ['grammar.onLoading', 'grammar.onLoaded'])
  assert.equal(asked.length, 2)
})

test('a package goes to the bin and every window looks again', async () => {
  const gone: string[] = []
  const where = (tag: string) => ({ 'de-DE': '/lang/de-DE.pack', 'en-US': '/held/en-US.pack' })[tag] ?? null
  layBehind({ packages: { ...nothing.packages, where, forget: tag => gone.push(tag) }, spelling: { ...nothing.spelling, forgetPack: tag => gone.push(tag) } })
  // A tag with no package and a value that is no tag both count as done, with nothing binned or
  // forgotten.
  for (const tag of ['fr-FR', 7]) assert.deepEqual(await dropPack(tag), { done: true })
  assert.deepEqual([await dropPack('en-US'), stage.heard(), gone], [{ error: 'in use' }, [], []])
  assert.deepEqual(await dropPack('de-DE'), { done: true })
  // Both packages and spelling forget the tag, hence de-DE twice.
  assert.deepEqual([binned, gone, stage.heard()], [['/lang/de-DE.pack'], ['de-DE', 'de-DE'], [['grammar.onLoaded', true]]])
})

test('a new version is said once, and a failed install gives its reason', async () => {
  assert.deepEqual(await check(), { failed: true, why: 'no updater in an unpackaged Calvenor' })
  let news!: Parameters<Updater['hear']>[0]
  const updater: Updater = {
    canInstall: true,
    page: 'https://example.org/releases/latest',
    // Reports the version through found and in its answer as well, yet the windows get one
    // message.
    look: async () => { news.found('2.0.0'); return { has: true, version: '2.0.0' } },
    patchSize: async () => 42,
    download: async () => { throw new Error('HTTP 500\r\n<html>') },
    install: async () => { throw new Error('no room') },
    hear: given => { news = given },
  }
  layBehind({ updater: () => updater })
  await askUpdate()
  await turn()
  assert.deepEqual(await check(), { has: true, version: '2.0.0' })
  await turn()
  const said = stage.heard()
  assert.equal(said.length, 1)
  assert.deepEqual([said[0][0], (said[0][1] as { size: number }).size], ['update.onReady', 42])
  // The reason is the error's first line, so what follows HTTP 500 is dropped.
  assert.deepEqual(await run(), { ok: false, why: 'HTTP 500' })
  news.downloaded()
  await turn()
  assert.deepEqual(stage.heard(), [['update.onBroke', 'no room']])
  await go({} as never)
  // The text is trimmed and cut at 200 characters; with nothing to say the reason is unknown.
  for (const [error, reason] of [[new Error(''), 'unknown'], [null, 'unknown'], [' x \ny', 'x'], [new Error('y'.repeat(300)), 'y'.repeat(200)]]) assert.equal(why(error), reason)
})

test('a newer version is read out of the file that lists it, and any other answer is a failure', async t => {
  // 1.10.0 counts as newer than 1.9.0, so the parts are compared as numbers; as text 1.10.0 would
  // come first.
  const cases: [answer: string, has: boolean | RegExp][] = [
    ['{"version":"1.10.0","page":"https://example.org/new"}', true], ['{"version":"1.9.0","page":"https://example.org/new"}', false],
    ['{"version":"1.10.0","page":"file:///etc"}', /names no version/], ['{"version":"<b>","page":"https://example.org"}', /names no version/], ['null', /names no version/], ['', /HTTP 404/],
  ]
  let answer = ''
  const server = createServer((_request, response) => response.writeHead(answer ? 200 : 404).end(answer))
  await new Promise<void>(done => server.listen(0, '127.0.0.1', done))
  t.after(() => server.close())
  for (const [given, has] of cases) {
    answer = given
    const found: string[] = []
    const updater = releasesAt(`http://127.0.0.1:${(server.address() as AddressInfo).port}`, '1.9.0')
    updater.hear({ failed() {}, progress() {}, downloaded() {}, found: version => found.push(version) })
    if (has instanceof RegExp) await assert.rejects(updater.look(), has)
    else assert.deepEqual([(await updater.look())!.has, found, updater.page], [has, has ? ['1.10.0'] : [], 'https://example.org/new'])
  }
})
