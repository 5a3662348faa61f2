/*
 * Drives whole runs of the program: first start, changes between the two main windows, sizes,
 * second starts, ends and crashed pages. Tests that need a memory of an earlier run start the
 * program again with the same data folder. As windows and files change some time after a call, the
 * tests wait for a window to be shown or gone, or for a value to appear, before they go on.
 */
import assert from 'node:assert/strict'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { chapterFile } from '../../../src/main/library'
import { newFolder } from '../../kit/folders'
import { until } from '../../kit/hands'
import { startProgram, type Program } from '../../kit/program'
import { within } from '../../kit/within'
import { chapter, known, openBook } from '../../window/desk/volume'

test('a first start asks its question until it is answered', async t => {
  const env = { CALVENOR_SETUP: '', CALVENOR_SYSTEM_LANG: 'en-US,de-DE' }
  const first = await startProgram(t, { env })
  const { data } = first
  // Gives an empty record while no settings file exists, so the fields can be asked for at any
  // time.
  const record = () => existsSync(join(data, 'settings.json')) ? JSON.parse(readFileSync(join(data, 'settings.json'), 'utf8')) : {}
  await first.shown('dialog')
  const offered = await first.page('dialog').run(() => (window as any).api.dialog.spec())
  // No server is named, so there is nothing to fetch.
  assert.deepEqual([offered.kind, offered.packs], ['setup', []])
  // Beside the dialog lies the chooser's veil.
  await first.page('chooser').click([20, 300])
  await first.gone('dialog')
  // The dialog was dismissed, not answered, so nothing may be recorded; otherwise the second start
  // would have no reason to ask again.
  assert.deepEqual([record().setupDone ?? false, record().newProjectDir ?? null], [false, null])
  await first.quit()

  const second = await startProgram(t, { data, env })
  await second.shown('dialog')
  const dialog = second.page('dialog')
  await dialog.waitFor(() => document.documentElement.scrollHeight <= innerHeight)
  assert.match(await dialog.read('.dlg-text'), /^Two small things/)
  // One click turns the switch off, which is why grammar is false below.
  await dialog.click('[role=switch]')
  await dialog.click('.btn.primary')
  await second.gone('dialog')
  await until('the answer on disk', () => record().setupDone)
  assert.deepEqual([record().grammar, record().newProjectDir.endsWith('Calvenor')], [false, true])
})

test('the two main windows take turns, and a question goes with the one that asked it', async t => {
  const { program, page } = await openBook(t, [chapter('One.')])
  const chooser = program.page('chooser')
  // Starts at "none" so that the null checked later proves the dialog answered, and did not just
  // stay open. The promise is not awaited, since the test itself has to make the dialog go.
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
  // The working window is in front again, but the call comes from the hidden chooser's page.
  await chooser.run(() => (window as any).api.library.switch())
  await program.shown('chooser')

  // A logout while the author is in the library.
  process.kill(program.pid, 'SIGTERM')
  // An exit code of 0 shows that the program ended by itself on SIGTERM instead of being killed by
  // it.
  assert.equal(await program.ended, 0)
  assert.doesNotMatch(program.log(), /stumbled|failed/)
})

test('the window is never smaller than its scale needs nor larger than the screen, and comes back as it was left', async t => {
  const first = await startProgram(t)
  await first.shown('chooser')
  const chooser = first.page('chooser')
  // Holds only when both dimensions fit for each open window except the settings, whose bounds are
  // checked separately.
  const lies = (program: Program, width: number, height: number) => until(`${width} × ${height}`, async () =>
    (await program.pages()).every(({ name, bounds }) => name === 'settings' || bounds.width === width && bounds.height === height))
  // The first start fills the screen.
  await lies(first, 1440, 900)
  await chooser.run(() => (window as any).api.window.control('toggle'))
  await lies(first, 1076, 624)
  // The settings are larger than that, and stay whole.
  void chooser.run(() => { void (window as any).api.settings.open(null, null, 'general', null) })
  await first.shown('settings')
  const settings = () => first.pages().then(pages => pages.find(({ name }) => name === 'settings')!.bounds)
  // The window is smaller than the settings would like, so they start at its corner and take its
  // whole size.
  assert.deepEqual(await settings(), { x: 0, y: 0, width: 1076, height: 624 })
  await chooser.run(() => (window as any).api.settings.set('uiScale', 200))
  await lies(first, 1440, 900)
  // The window has settled once what stands over it has followed; until then a smaller scale takes it back.
  await until('the settings over the whole screen', async () => (await settings()).width === 1440)
  await chooser.run(() => (window as any).api.settings.set('uiScale', 100))
  // In the middle of 1440 × 900: (1440 − 1118) / 2 = 161 and (900 − 754) / 2 = 73. The window
  // itself keeps its large size when the scale goes back.
  await until('the settings in the middle', async () => JSON.stringify(await settings()) === JSON.stringify({ x: 161, y: 73, width: 1118, height: 754 }))
  await first.page('settings').press('Escape')
  await first.gone('settings')
  await first.quit()

  const second = await startProgram(t, { data: first.data })
  await second.shown('chooser')
  await lies(second, 1440, 900)
  // The window fills the screen because the scale made it grow, and that must not be recorded as
  // maximised.
  assert.equal(await second.page('chooser').run(async () => (await (window as any).api.settings.all()).windowSize.maximized), false)
})

test('a start past the first complains of nothing, ends at once, and keeps a window maximised that is minimised then', async t => {
  const data = newFolder('past')
  // An answered setup keeps the first question from appearing, so the chooser is the window to
  // wait for.
  writeFileSync(join(data, 'settings.json'), JSON.stringify({ setupDone: true, lang: 'en' }))
  const start = async () => {
    const program = await startProgram(t, { data, env: { CALVENOR_SETUP: '', CALVENOR_GRAMMAR: '', CALVENOR_SYSTEM_LANG: 'en-US' } })
    await program.shown('chooser')
    const chooser = program.page('chooser')
    assert.equal(await chooser.run(() => document.querySelector('#strip:not([hidden])')?.textContent ?? ''), '')
    await chooser.run(() => (window as any).api.window.control('minimize'))
    return program
  }
  let program = await start()
  // Nobody waits for a page in which nothing was written.
  await within(2900, async () => {
    process.kill(program.pid, 'SIGTERM')
    await program.ended
  }, async () => { program = await start() })
  // Minimising came after the start, so the record has to keep the state from before it.
  assert.equal(JSON.parse(readFileSync(join(data, 'settings.json'), 'utf8')).windowSize.maximized, true)
})

test('the order of the last volume does not read, and the start says so where it is seen', async t => {
  const { program, dir } = await openBook(t, [chapter('One.')])
  await program.quit()
  // Cut off in the middle of the list, so that it cannot be parsed, while the chapter's own file
  // stays intact and its text must still appear.
  writeFileSync(join(dir, 'manuscript/index.json'), '{"tree": [')
  const again = await startProgram(t, { data: program.data })
  await again.shown('dialog')
  await again.shown('working')
  await again.page('dialog').press('Enter')
  await again.page('working').waitFor(() => document.querySelector('.stack p[data-block]')?.textContent === 'One.')
})

test('a second start calls the first one forward and ends', async t => {
  const { data, shown } = await startProgram(t)
  await shown('chooser')
  const second = await startProgram(t, { data })
  // The second process ends with code 0 and an empty log, so meeting a running program is not
  // treated as a failure.
  assert.deepEqual([await second.ended, second.log()], [0, ''])
})

test('a window whose page dies is there again, with all that was typed', async t => {
  const { program, page, dir, ids } = await openBook(t, [chapter('One.')])
  // The order is answered, with a refusal, when the page is gone.
  const crash = (name: string) => assert.rejects(program.page(name).order('Page.crash'), /is gone/)
  await page.click('.stack p[data-block]')
  await page.press('End')
  await page.type(' Two.')
  await page.run(() => (window as any).api.library.switch())
  await program.shown('chooser')
  // The words have to be on disk before the crash, for the page that held them is about to vanish.
  await until('the text on disk', () => readFileSync(chapterFile(dir, ids[0])!, 'utf8').includes('Two.'))

  // Out of sight, it comes when it is wanted.
  await crash('working')
  await program.page('chooser').run(() => (window as any).api.library.back())
  await program.shown('working')
  // The same page handle serves after each crash, and waiting for a text that is not empty gives
  // the new page time to load.
  const text = () => page.waitFor(() => document.querySelector('.stack p[data-block]')?.textContent)
  assert.equal(await text(), 'One. Two.')
  // Before the author's eyes, at once, with what was typed a moment ago.
  await page.click('.stack p[data-block]')
  await page.press('End')
  await page.type(' Three.')
  // Without this the crash could come before the words have left the page that holds them.
  await known(program, dir, ' Three.')
  await crash('working')
  assert.equal(await text(), 'One. Two. Three.')
  // What brings it down again and again is left closed.
  await crash('working')
  await program.shown('chooser')
  await program.gone('working')
  const chooser = program.page('chooser')
  // With no last project recorded, nothing leads straight back into the page that keeps dying; the
  // author has to pick the project, as the next step does.
  assert.equal(await chooser.run(async () => (await (window as any).api.settings.all()).lastPlace.project), null)
  await chooser.run(project => (window as any).api.library.pick(project), join(dir, '../..'))
  await program.shown('working')
  await page.waitFor(() => document.querySelector('[data-book]'))
  await program.quit()
})
