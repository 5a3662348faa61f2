/*
 * Starts the real program over folders whose drive has stopped answering, and checks that it
 * neither hangs nor loses text. silence mounts such a drive over an existing folder and hands back
 * the function that lifts it. Where it gives null the test is skipped, so the checks need Linux,
 * root and /dev/fuse. Until the drive is lifted, whatever touches the folder may wait on it, the
 * test included.
 */
import assert from 'node:assert/strict'
import { spawnSync } from 'node:child_process'
import { closeSync, mkdirSync, openSync, readlinkSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { setTimeout as pause } from 'node:timers/promises'
import { clearAway, newFolder } from '../../kit/folders'
import { startProgram, type Program } from '../../kit/program'
import { chapter, openBook } from '../../window/desk/volume'

/** Lays a drive over a folder that answers nobody, as one in the network does that has gone. Answers what takes it away, null where this machine does not let us. */
function silence(folder: string): (() => void) | null {
  if (process.platform !== 'linux' || process.getuid?.() !== 0) return null
  try {
    const device = openSync('/dev/fuse', 'r+')
    // The device is the fourth entry of stdio and so file 3 in the child, as fd=3 says. Nobody
    // reads from it, so the mount succeeds and requests to it stay without an answer.
    const laid = spawnSync('mount', ['-i', '-t', 'fuse', '-o', 'fd=3,rootmode=40000,user_id=0,group_id=0', 'silent', folder], { stdio: ['ignore', 'ignore', 'ignore', device] })
    const end = () => {
      // Detached first with -l, which works though the folder is in use; closing the device then
      // ends the requests still waiting.
      spawnSync('umount', ['-l', folder], { stdio: 'ignore' })
      closeSync(device)
    }
    if (laid.status === 0) return end
    // A mount that failed still leaves the device open, so it is closed here.
    end()
  } catch {}
  return null
}

test('a drive that no longer answers holds up neither the author nor the end nor the next start', { timeout: 120_000 }, async t => {
  const data = newFolder('away')
  const share = join(data, 'share')
  mkdirSync(share)
  let program: Program | null = null
  let back: (() => void) | null = null
  t.after(async () => {
    // Lifted before the program stops and the folder is cleared, since both could wait on the
    // drive.
    back?.()
    await program?.stop()
    await clearAway(data)
  })
  const opened = await openBook(null, [chapter('It snowed.')], { data })
  program = opened.program
  const { page, dir, ids } = opened
  const there = await page.run(async parent => (await (window as any).api.library.create({ name: 'Spring', author: '', parent })).dir, share)
  back = silence(share)
  if (!back) return t.skip('no right to mount')
  // It answered a moment ago, and is believed for as long.
  await pause(500)

  const answers = await page.run(async (share, dir, id, there) => {
    const { api } = window as any
    await api.settings.set('backupDir', share)
    // Not awaited: its failure is looked for in the strip below.
    void api.backup.now()
    return [
      (await api.library.list()).map((project: any) => project.broken), (await api.library.create({ name: 'Summer', author: '', parent: share })).error?.code,
      // One that is not connected answers that no folder can be made there, and so does this place.
      (await api.library.create({ name: 'Summer', author: '', parent: '/proc/share/Books' })).error?.code,
      await api.books.list(there), (await api.manuscript.chapter(dir, id)).doc.blocks[0].runs[0].t,
    ]
  }, share, dir, ids[0]!, there)
  assert.deepEqual(answers, [[null, 'missing'], 'noParent', 'noParent', [], 'It snowed.'])
  await page.waitFor(() => /could not be written/.test(document.querySelector('#strip:not([hidden])')?.textContent ?? ''))

  // The last project, too, may lie there.
  await page.run(there => (window as any).api.settings.set('lastPlace', { project: there, book: null }), there)
  await program.quit()
  program = await startProgram(null, { data })
  await program.shown('chooser')
  await program.quit()
})

test('what is typed while its drive does not answer is written once it does, though the program was killed meanwhile', { timeout: 120_000 }, async t => {
  const data = newFolder('away')
  let back: (() => void) | null = null
  t.after(() => back?.())
  const { program, page } = await openBook(null, [chapter('It snowed.')], { data })
  t.after(() => program.stop())
  await page.click('.stack p[data-block]')
  await page.press('Ctrl+End')
  back = silence(join(data, 'books'))
  if (!back) return t.skip('no right to mount')
  await pause(500)
  await page.type(' Und es taut.')
  await page.run(() => void window.dispatchEvent(new Event('blur')))
  await pause(500)
  // Chromium's lock is a link to host name and process id: my-host-4321 gives 4321. SIGKILL leaves
  // no time to write at the end, so the text must already lie outside the silent books folder.
  process.kill(Number(readlinkSync(join(data, 'browser/SingletonLock')).split('-').at(-1)), 'SIGKILL')
  await program.ended
  back()
  // Keeps the cleanup from closing the same device twice.
  back = null
  const again = await startProgram(t, { data })
  await again.shown('working')
  assert.equal(await again.page('working').waitFor(() => document.querySelector('.stack p[data-block]')?.textContent), 'It snowed. Und es taut.')
})
