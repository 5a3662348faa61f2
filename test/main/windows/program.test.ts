import assert from 'node:assert/strict'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { until } from '../../kit/hands'
import { startProgram } from '../../kit/program'
import { chapter, openBook } from '../../window/desk/volume'

test('a first start asks its question until it is answered', async t => {
  const env = { CALVENOR_SETUP: '', CALVENOR_SYSTEM_LANG: 'en-US,de-DE' }
  const first = await startProgram(t, { env })
  const { data } = first
  const record = () => existsSync(join(data, 'settings.json')) ? JSON.parse(readFileSync(join(data, 'settings.json'), 'utf8')) : {}
  await first.shown('dialog')
  const offered = await first.page('dialog').run(() => (window as any).api.dialog.spec())
  assert.deepEqual([offered.kind, offered.packs.map((pack: { tag: string }) => pack.tag)], ['setup', ['en-US', 'de-DE']])
  // Beside the dialog lies the chooser's veil.
  await first.page('chooser').click([20, 300])
  await first.gone('dialog')
  assert.deepEqual([record().setupDone ?? false, record().newProjectDir ?? null], [false, null])
  await first.quit()

  const second = await startProgram(t, { data, env })
  await second.shown('dialog')
  const dialog = second.page('dialog')
  await dialog.waitFor(() => document.documentElement.scrollHeight <= innerHeight)
  await dialog.click('[role=switch]')
  await dialog.click('.btn.primary')
  await second.gone('dialog')
  await until('the answer on disk', () => record().setupDone)
  assert.deepEqual([record().grammar, record().newProjectDir.endsWith('Calvenor')], [false, true])
})

test('the two main windows take turns, and a question goes with the one that asked it', async t => {
  const { program, page } = await openBook(t, [chapter('One.')])
  const chooser = program.page('chooser')
  void page.run(() => { (window as any).answer = 'none'; void (window as any).api.dialog.open({ kind: 'confirm', title: 'set.title', body: 'set.title' }).then((answer: unknown) => { (window as any).answer = answer }) })
  await program.shown('dialog')
  await page.run(() => (window as any).api.library.switch())
  await program.shown('chooser')
  await program.gone('working')
  await program.gone('dialog')
  assert.equal(await page.run(() => (window as any).answer), null)
  // Whoever comes has the keyboard at once.
  await chooser.waitFor(() => document.hasFocus())
  await chooser.run(() => (window as any).api.library.back())
  await program.shown('working')
  await program.gone('chooser')
  await page.waitFor(() => document.hasFocus())
  await chooser.run(() => (window as any).api.library.switch())
  await program.shown('chooser')

  // A logout while the author is in the library.
  process.kill(program.pid, 'SIGTERM')
  assert.equal(await program.ended, 0)
  assert.doesNotMatch(program.log(), /stumbled|failed/)
})
