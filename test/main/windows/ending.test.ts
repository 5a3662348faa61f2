/*
 * Ends the program in several ways while something is still unsaved: its browser process is
 * killed, the program gets SIGTERM, or its window is closed. The first two tests leave a value in
 * a field without confirming it and read project.json once the process has ended. The third blocks
 * the chapter's temporary file, so the close has to ask, and the answer has to be within reach
 * although the settings were open.
 */
import assert from 'node:assert/strict'
import { mkdirSync, readFileSync, readlinkSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { chapterFile } from '../../../src/main/library'
import type { Hands } from '../../kit/hands'
import type { Program } from '../../kit/program'
import { chapter, openBook } from '../../window/desk/volume'

async function openSettings(program: Program, page: Hands, dir: string): Promise<Hands> {
  void page.run((project, dir) => { void (window as any).api.settings.open(project, dir, 'project', 'project') }, join(dir, '../..'), dir)
  await program.shown('settings')
  const settings = program.page('settings')
  // Gives the second input of the pane an id so that the test can click it. The comparison holds
  // whether the input exists or not, since both cases yield undefined; the wait therefore ends
  // only when #author is found.
  await settings.waitFor(() => document.querySelectorAll('.pane input')[1]?.setAttribute('id', 'author') === undefined && document.querySelector('#author'))
  return settings
}
const projectOf = (dir: string) => JSON.parse(readFileSync(join(dir, '../../project.json'), 'utf8'))

test('what stands in a field of the settings is written though Chromium goes', async t => {
  const { program, page, dir } = await openBook(t, [chapter('One.')])
  const settings = await openSettings(program, page, dir)
  // Three clicks select what the field holds, so the typing replaces it.
  await settings.click('#author', { count: 3 })
  await settings.type('Jane Doe')
  await settings.run(() => new Promise(done => setTimeout(done, 100)))
  // Chromium's lock is a symbolic link whose target ends in a hyphen and the process id:
  // "host-1234" gives 1234. Taking the last part allows for hyphens in the host's name.
  process.kill(Number(readlinkSync(join(program.data, 'browser/SingletonLock')).split('-').at(-1)), 'SIGKILL')
  await program.ended
  assert.equal(projectOf(dir).author, 'Jane Doe')
})

test('the name that a project is being given is written as the author logs out', async t => {
  const { program, page, dir } = await openBook(t, [chapter('One.')])
  await page.run(() => (window as any).api.library.switch())
  await program.shown('chooser')
  const chooser = program.page('chooser')
  // As after a start in the library, where no project stands behind it.
  await chooser.run(() => (window as any).api.settings.set('lastPlace', { project: null, book: null }))
  await chooser.waitFor(() => { document.querySelector<HTMLElement>('[data-dir]')?.focus(); return document.activeElement?.matches('[data-dir]') })
  await chooser.press('F2')
  await chooser.waitFor(() => document.querySelector('.pname-input'))
  await chooser.type('Summer')
  process.kill(program.pid, 'SIGTERM')
  await program.ended
  assert.equal(projectOf(dir).name, 'Summer')
})

test('the question whether to close over unwritten text can be answered while the settings stand', async t => {
  const { program, page, dir, ids } = await openBook(t, [chapter('One.')])
  // In the way of the chapter's temporary file.
  mkdirSync(join(`${chapterFile(dir, ids[0]!)!}.${program.pid}.tmp`, 'x'), { recursive: true })
  await page.click('.stack p[data-block]')
  await page.type('Two. ')
  await openSettings(program, page, dir)
  void page.run(() => (window as any).api.window.control('close'))
  await page.waitFor(() => document.querySelector('#strip:not([hidden]) .stripbtn:not(.quiet)'))
  // The settings have to be gone before the button in the window beneath them is clicked.
  await program.gone('settings')
  await page.click('.stripbtn:not(.quiet)')
  await program.ended
})
