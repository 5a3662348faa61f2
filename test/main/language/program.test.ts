/*
 * Starts the whole program and questions its spelling from inside the chooser page, through the
 * `api` object on `window`. Each test gathers its answers in one plain object that `run` brings
 * back, and the assertions are made out here afterwards. The language data is laid into the
 * program's data folder in the first test and fetched from a small loopback server in the second.
 */
import assert from 'node:assert/strict'
import { readdirSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { test } from 'node:test'
import { pack } from '../../../src/main/language/packagefile'
import { startProgram } from '../../kit/program'
import { layLanguages } from './dictionaries'

test('the running program spells both languages without a network, and the project\'s words count at once', async t => {
  const program = await startProgram(t)
  layLanguages(program.data)
  await program.shown('chooser')
  const answers = await program.page('chooser').run(async root => {
    const { api } = window as any
    const { dir } = await api.library.create({ name: 'Roman', author: '', parent: `${root}/work` })
    const told: string[] = []
    // The listener has to be in place before `learn`. The returned object copies `told` before
    // `forget` runs, so the expected list covers the learning alone.
    api.spelling.onChanged((word: string) => told.push(word))
    const both = ['de-DE', 'en-US']
    // With both languages asked, `Haus` and `house` pass because one language that knows a word is
    // enough; German alone rejects `house`. `Tharek` leaves the list once learned, while `recieve`
    // stays wrong.
    const text = ['Haus', 'house', 'Tharek', 'geht’s', 'recieve']
    const before = await api.spelling.wrong(dir, both, text)
    const learned = await api.spelling.learn(dir, 'Tharek')
    const after = await api.spelling.wrong(dir, both, text)
    return {
      before, learned, after, told: [...told],
      german: await api.spelling.wrong(dir, ['de-DE'], text),
      first: (await api.spelling.suggest(dir, both, 'recieve'))[0],
      which: await api.spelling.which(dir, both, ['the', 'old', 'house', 'was', 'empty']),
      words: await api.spelling.words(dir), holds: await api.spelling.holds(dir, 'Tharek'), back: await api.spelling.forget(dir, 'Tharek'),
    }
  }, program.data)
  assert.deepEqual(answers, {
    before: ['Tharek', 'recieve'], learned: true, after: ['recieve'], told: ['Tharek'],
    german: ['house', 'recieve'], first: 'receive', which: 'en-US', words: ['Tharek'], holds: true, back: true,
  })
})

test('a package that the author fetches goes before the shipped one at once', async t => {
  const package_ = pack({ tag: 'de-DE', rules: [] }, { aff: Buffer.from('SET UTF-8\n'), dic: Buffer.from('1\nZwurbel\n') })
  const server = createServer((request, response) => {
    response.writeHead(request.url === '/de-DE.pack' ? 200 : 404)
    response.end(request.url === '/de-DE.pack' ? package_ : undefined)
  })
  // Port 0 lets the system pick a free port, which can be read once listening has begun, so the
  // server must be up before the program gets its address.
  await new Promise<void>(done => server.listen(0, '127.0.0.1', done))
  t.after(() => { server.close(); server.closeAllConnections() })
  const program = await startProgram(t, { env: { CALVENOR_LANG_URL: `http://127.0.0.1:${(server.address() as AddressInfo).port}` } })
  await program.shown('chooser')
  const answers = await program.page('chooser').run(async () => {
    const { api } = window as any
    const wrong = () => api.spelling.wrong(null, ['de-DE'], ['Haus', 'Zwurbel'])
    const before = await wrong()
    const told: boolean[] = []
    api.grammar.onLoaded((arrived: boolean) => told.push(arrived))
    await api.grammar.fetch(['de-DE'])
    const after = await wrong()
    // The server answers this one with 404: the listener hears `false`, and `lang` gains no file.
    await api.grammar.fetch(['en-US'])
    return { before: before.includes('Haus'), after, told: [...told] }
  })
  assert.deepEqual(answers, { before: false, after: ['Haus'], told: [true, false] })
  assert.deepEqual(readdirSync(join(program.data, 'lang')), ['de-DE.pack'])
})
