/*
 * Checks how pages, windows and the whole program come to an end, and that news of it arrives. The
 * first tests open a bench and make pages crash, hang, log or fail while watching the events in
 * the main process. The close test counts how often the program is asked and who may hold the
 * window. The last two start the real program, end it in different ways and look through the
 * process list for anything that still names its data folder.
 */
import assert from 'node:assert/strict'
import { execFileSync } from 'node:child_process'
import { existsSync, readdirSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { test } from 'node:test'
import { drivingOf } from '../../../src/main/shell/driving'
import { until } from '../../kit/hands'
import { startProgram } from '../../kit/program'
import { openBench, PAGE } from '../../kit/shell'

const WINDOW = { script: '', size: { width: 800, height: 600 } }

/** Every process whose command line names this folder. */
const running = (folder: string) => execFileSync('ps', ['-eo', 'pid,args'], { encoding: 'utf8' }).split('\n').filter(line => line.includes(folder))

test('a page that dies or stops answering is noticed, and the others go on', async t => {
  const { shell, hands } = await openBench(t, { '/': PAGE('') })
  const [main, dying, still] = ['working', 'dialog', 'settings'].map(name => shell.window({ ...WINDOW, name }))
  const told: string[] = []
  dying!.page.on('gone', reason => { told.push(reason) })
  still!.page.on('stuck', () => { told.push('stuck') })
  await Promise.all([main, dying, still].map(window => window!.page.load('/')))
  // A promise that never settles keeps this call open. The rejection is awaited from before the
  // crash, because the death of the page is what must end the call.
  const waiting = assert.rejects(hands(dying!.page).run(() => new Promise(() => {})))
  // The crash takes away the page that would answer, so a failure of the order itself is ignored.
  hands(dying!.page).order('Page.crash').catch(() => {})
  hands(still!.page).run(() => { for (;;); }).catch(() => {})
  await until('the news of the death', () => told.length === 1)
  await waiting
  // Only the page is dead. Its window lives on, and so does the page of the main window.
  assert.deepEqual([told, dying!.page.live, dying!.live, main!.page.live], [['crashed'], false, true, true])
  await assert.rejects(dying!.page.load('/'), /gone/)
  // Sending to a dead page must not throw, whereas the load above has to reject.
  dying!.page.send('into the void')
  await until('the news of the silence', () => told.length === 2)
  assert.equal(told[1], 'stuck')
  assert.equal(await hands(main!.page).run(() => 1 + 1), 2)
  // Ending a window whose page is stuck in a loop must not hold up the others, which the next call
  // shows.
  still!.end()
  await hands(main!.page).run(() => 1)
})

test('what a page writes down and what fails in it reaches the main process', async t => {
  const { shell } = await openBench(t, {
    '/': PAGE('<script src="/a.js"></script><img src="/none.png">'),
    '/a.js': 'console.log("one", 2, { a: 1 }, [1, 2]);\nconsole.warn("careful");\nPromise.reject(new Error("late"));\nthrow new RangeError("now")',
  })
  const { page } = shell.view(shell.window({ ...WINDOW, name: 'working' }), { name: 'acme.map', script: '' })
  const lines: unknown[][] = []
  page.on('line', (...line) => { lines.push(line) })
  await page.load('/')
  await until('all lines', () => lines.length >= 5)
  // Lines are found by a word in their text, so the test does not depend on the order in which
  // they arrive.
  const named = (word: string) => lines.find(([, text]) => String(text).includes(word))!
  assert.deepEqual(named('one'), ['log', 'one 2 { a: 1 } [1, 2]', 'calvenor-addon://acme.map/a.js', 1])
  assert.deepEqual(named('careful'), ['warning', 'careful', 'calvenor-addon://acme.map/a.js', 2])
  assert.match(String(named('late')[1]), /Error: late\n +at calvenor-addon:\/\/acme\.map\/a\.js:3/)
  assert.deepEqual([named('now')[0], ...named('now').slice(2)], ['error', 'calvenor-addon://acme.map/a.js', 4])
  assert.deepEqual([named('404')[0], named('404')[2]], ['error', 'calvenor-addon://acme.map/none.png'])
})

test('the close of the system window is asked of the program, and a kept window stays', async t => {
  const { shell } = await openBench(t, { '/': PAGE('') }, {})
  const main = shell.window({ ...WINDOW, name: 'working' })
  await main.page.load('/')
  main.show()
  let asked = 0
  // Calling keep is what holds the window. The returned function takes the handler off again.
  const off = main.onClose(keep => { asked++; keep() })
  const press = () => drivingOf(shell).order(0, 'Page.close')
  await press()
  await until('the question', () => asked === 1)
  // The question comes within the call itself, so the count is 2 straight away, without waiting.
  shell.quit()
  assert.equal(asked, 2)
  assert.equal(main.live, true)
  // With the close handler gone, this hold alone keeps the window through the next quit, until it
  // is released.
  const release = shell.onQuit(hold => hold())
  off()
  shell.quit()
  assert.equal(main.live, true)
  release()
  // A close that comes while Chromium still ends the last one is not heard.
  await until('the end of the window', async () => { await press().catch(() => {}); return !main.live })
})

test('a program whose driver dies while it is still starting does not stay behind', async t => {
  const program = await startProgram(t)
  // Leaves without waiting for any window, so the driver goes while the start is still under way.
  program.leave()
  assert.equal(await program.ended, 0)
  assert.deepEqual(running(program.data), [])
})

test('the program ends whole: when asked, when Chromium goes, when it is killed', async t => {
  // A process ended by a signal has no exit code, hence null for the killed one.
  for (const [way, code] of [['quit', 0], ['chromium', 1], ['killed', null]] as const) {
    const program = await startProgram(t)
    await program.shown('chooser')
    // The helper processes of Chromium carry a --type= switch and the browser process does not.
    // Filtering them out leaves the one whose death takes Chromium down.
    const chromium = running(program.data).filter(line => line.includes('--remote-debugging-pipe') && !line.includes('--type='))
    assert.equal(chromium.length, 1)
    if (way === 'quit') await program.quit()
    else process.kill(way === 'chromium' ? parseInt(chromium[0]!) : program.pid, 'SIGKILL')
    assert.equal(await program.ended, code, way)
    await until(`the end of all processes after ${way}`, () => running(program.data).length === 0)
    // The tmp folder lies beside the data folder and must be empty after each of the three ways.
    assert.deepEqual(readdirSync(join(dirname(program.data), 'tmp')), [], `temporary files after ${way}`)
    if (way === 'chromium') assert.match(program.log(), /Chromium is gone/)
    await program.stop()
    assert.equal(existsSync(program.data), false)
  }
})
