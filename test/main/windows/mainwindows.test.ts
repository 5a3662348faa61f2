import assert from 'node:assert/strict'
import { renameSync } from 'node:fs'
import { join, sep } from 'node:path'
import { mock, test } from 'node:test'
import { openDoors } from '../../../src/main/doors/doors'
import { createProject } from '../../../src/main/library'
import { all, load, put } from '../../../src/main/settings'
import { beforeEnd, flushed } from '../../../src/main/windows/flush'
import { buildMainWindows, leaveWork, openProject, reportPlace, toLibrary } from '../../../src/main/windows/mainwindows'
import { behindChooser } from '../../../src/main/windows/opening'
import { fine, openRoom } from '../library/room'
import { openDesktop } from './desktop'

const { root } = openRoom()
load(join(root, 'data'))
const project = fine(createProject({ name: 'Winter', author: '', parent: root })).dir
const open = (dir: string | null) => put({ lastPlace: { project: dir, book: null } })
const turn = () => new Promise(done => setImmediate(done))

test('a project stands behind the chooser only where the library names its folder letter by letter', () => {
  for (const [dir, stands] of [[null, false], [project, true], [project.toUpperCase(), false], [project + sep, false], [root, false]] as const) {
    open(dir)
    assert.equal(behindChooser(), stands, String(dir))
  }
  open(project)
  renameSync(project, `${project}-moved`)
  assert.equal(behindChooser(), false)
  renameSync(`${project}-moved`, project)
})

test('one main window stands at a time, and none closes over unwritten text', async () => {
  mock.timers.enable({ apis: ['setTimeout'] })
  const { shell, windows, ask } = openDesktop()
  openDoors({ textsList: () => [] })
  let followed = 0
  open(project)
  buildMainWindows(true, () => followed++)
  const [working, chooser] = windows
  const seen = () => [working.visible(), chooser.visible(), followed]

  // The working window is meant, and its page never says that it got anywhere.
  working.emit('loaded')
  chooser.emit('painted')
  reportPlace(chooser.page, true)
  mock.timers.tick(7000)
  await ask('textsList', working.page)
  await ask('textsList', chooser.page)
  mock.timers.tick(7999)
  assert.deepEqual(seen(), [false, false, 0])
  mock.timers.tick(1)
  assert.deepEqual(seen(), [false, true, 1])
  // A project chosen before that page could hear of it waits for it.
  const opened = () => working.heard.splice(0).filter(([kind]) => kind === 'library.onOpen').map(([, dir]) => dir)
  openProject(project)
  assert.deepEqual([opened(), ...seen()], [[], false, true, 1])
  reportPlace(working.page, false)
  // The folder may have come back since: nobody has opened it yet.
  assert.equal(behindChooser(), false)
  leaveWork()
  assert.deepEqual([opened(), ...seen(), behindChooser()], [[project], true, false, 1, true])
  leaveWork()
  assert.deepEqual([opened(), ...seen()], [[], false, true, 1])

  // With a project behind it the chooser steps aside; its size is that of both.
  chooser.place({ width: 1200, height: 800 })
  chooser.close()
  assert.deepEqual([...seen(), all().windowSize.width], [true, false, 1, 1200])
  const asked = () => working.heard.splice(0).filter(([kind]) => kind === 'window.onFlush').length
  // A small interface scale lets it be smaller than the settings take.
  working.allow({ resize: true, minimise: true, maximise: true }, { width: 538, height: 312 })
  working.place({ width: 700, height: 500 })
  working.close()
  working.close()
  assert.equal(asked(), 1)
  assert.deepEqual(all().windowSize, { width: 828, height: 500, maximized: false })
  flushed(working.page, false)
  await turn()
  assert.deepEqual([working.live, asked()], [true, 0])

  // What the author writes while the closing backup is made is asked for as well.
  let copied = () => {}
  beforeEnd(() => new Promise<void>(done => { copied = done }))
  working.close()
  flushed(working.page, true)
  await turn()
  working.close()
  assert.deepEqual([working.live, asked()], [true, 1])
  copied()
  await turn()
  flushed(working.page, false)
  await turn()
  assert.deepEqual([working.live, asked(), shell.over], [true, 1, false])
  beforeEnd(() => {})

  // The project is pulled out while the chooser stands: the question needs a window to stand in.
  toLibrary()
  open(null)
  chooser.close()
  chooser.close()
  assert.deepEqual([asked(), ...seen()], [1, false, true, 1])
  flushed(chooser.page, true)
  flushed(working.page, false)
  await turn()
  assert.deepEqual(seen(), [true, false, 1])

  // A quit from outside asks as well, wherever the author is.
  open(project)
  toLibrary()
  shell.quit()
  assert.deepEqual([asked(), shell.over, ...seen()], [1, false, true, false, 1])
  // A page at work is given time; only silence counts.
  for (let saves = 0; saves < 5; saves++) {
    mock.timers.tick(2900)
    await ask('textsList', working.page)
  }
  await ask('textsList', chooser.page)
  mock.timers.tick(2999)
  await turn()
  assert.deepEqual([working.live, shell.over], [true, false])
  mock.timers.tick(1)
  await turn()
  assert.deepEqual([working.live, shell.over], [false, true])
})
