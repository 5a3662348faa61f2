/*
 * Starts the whole program twice on the same data folder and drives its grammar interface from the
 * chooser page. The first run begins without a package, receives an English one while it is
 * running, finds a mistake and waves it away. The second run reads back what was waved. The first
 * has to quit before the second starts, as both work on the same data.
 */
import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { pack } from '../../../../src/main/language/packagefile'
import { newFolder } from '../../../kit/folders'
import { startProgram } from '../../../kit/program'
import { dictionary } from '../automata'
import { hunspell } from '../dictionaries'

test('a machine with English alone checks English, and what is waved away holds after a restart', async t => {
  const packages = newFolder('packages')
  const env = { CALVENOR_GRAMMAR: '', CALVENOR_LANG_HOME: packages }
  const first = await startProgram(t, { env })
  const { data } = first
  // The pattern wants a word tagged MD followed by "of", and `from: 1` leaves the first token out
  // of the marking. In "You could of gone." the finding therefore starts at 10 and is 2 long. The
  // tag for "could" comes from the small dictionary below.
  const package_ = pack(
    { tag: 'en-US', rules: [{ id: 'COULD_OF', pattern: { tokens: [{ pos: 'MD' }, { text: 'of' }], from: 1 }, message: 'It is “have”.', fix: [['have']] }] },
    { ...hunspell('en'), tags: dictionary(['could can MD', 'of of IN']) },
  )
  await first.shown('chooser')
  const without = await first.page('chooser').run(async () => {
    const { api } = window as any
    return [await api.grammar.check('en-US', 'You could of gone.', ['en-US'], null), (await api.grammar.state()).has]
  })
  // Without a package the answer is null and not an empty list, so "not checked" can be told from
  // "nothing found".
  assert.deepEqual(without, [null, false])

  writeFileSync(join(packages, 'en-US.pack'), package_)
  const answers = await first.page('chooser').run(async root => {
    const { api } = window as any
    const heard: string[] = []
    // The listeners have to stand before the setting is switched, or an early event would be
    // missed and the wait below would not end.
    api.grammar.onReady(() => heard.push('ready'))
    api.grammar.onFailed(() => heard.push('failed'))
    api.grammar.onChanged(() => heard.push('changed'))
    const { dir } = await api.library.create({ name: 'Roman', author: '', parent: `${root}/work` })
    // The package was written after the start. Switching the setting off and on makes the program
    // look for it again.
    await api.settings.set('grammar', false)
    await api.settings.set('grammar', true)
    // A failure ends the wait as well, and then shows as "failed" in the comparison below.
    while (!heard.length) await new Promise(done => setTimeout(done, 20))
    const found = await api.grammar.check('en-US', 'You could of gone.', ['en-US'], dir)
    // The message is handed over with the finding because it is stored too: the second run expects
    // it back word for word.
    const waved = await api.grammar.wave(dir, 'COULD_OF', 'could of', found[0].message)
    return { dir, heard, found, waved, taken: await api.grammar.take(dir, 'COULD_OF'), has: (await api.grammar.state()).has, german: await api.grammar.check('de-DE', 'Ja.', ['de-DE'], dir) }
  }, data)
  const { dir, ...rest } = answers
  assert.deepEqual(rest, {
    heard: ['ready', 'changed'], waved: true, taken: true, has: true, german: null,
    found: [{ at: 10, length: 2, message: 'It is “have”.', replacements: ['have'], rule: 'COULD_OF' }],
  })
  await first.quit()
  assert.doesNotMatch(first.log(), /\[grammar\]/)

  const second = await startProgram(t, { data, env })
  await second.shown('chooser')
  assert.deepEqual(await second.page('chooser').run(dir => (window as any).api.grammar.waved(dir), dir), [{ rule: 'COULD_OF', text: 'could of', message: 'It is “have”.' }])
})
