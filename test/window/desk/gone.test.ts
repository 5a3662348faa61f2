/*
 * Ends Chromium, or the whole program, with SIGKILL while text is not yet in its file, then reads
 * the folder to see where the words went. `openBook` starts a program with the given chapters, and
 * `known` is awaited before each kill. Text belongs in its chapter file, or in a file beside it
 * with `konflikt` in its name where the chapter's own file must not take it.
 */
import assert from 'node:assert/strict'
import { readFileSync, readdirSync, readlinkSync, renameSync, utimesSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { test } from 'node:test'
import { blockText } from '../../../src/common/editor'
import { chapterFile } from '../../../src/main/library'
import { newFolder } from '../../kit/folders'
import { startProgram, type Program } from '../../kit/program'
import { chapter, known, openBook } from './volume'

const textOf = (file: string): string => JSON.parse(readFileSync(file, 'utf8')).blocks.map(blockText).join('\n')
/**
 * The lock is a symbolic link to host name and process id, joined by a hyphen. The host name may
 * hold hyphens too, so the last part is taken: `my-host-4711` gives 4711.
 */
const killChromium = ({ data }: Program) => process.kill(Number(readlinkSync(join(data, 'browser/SingletonLock')).split('-').at(-1)), 'SIGKILL')

test('what was typed last stands in its chapter though Chromium was killed, and never over what somebody else wrote', async t => {
  const long = Array.from({ length: 400 }, (_, at) => `Paragraph ${at}.`)
  const { program, page, dir, ids } = await openBook(t, [chapter(...long), chapter('One.')], { halves: [0, 1] })
  const files = ids.map(id => chapterFile(dir, id)!)
  const typed = async (half: number, text: string) => {
    // `setAttribute` answers undefined, as does the chain when the paragraph is missing, so the
    // comparison holds either way and the wait ends on the second half, once an element with that
    // id exists.
    await page.waitFor(half => document.querySelectorAll('.stack')[half]?.querySelector('p[data-block]')?.setAttribute('id', `half${half}`) === undefined && document.querySelector(`#half${half}`), half)
    await page.click(`#half${half}`)
    await page.press('End')
    await page.type(text)
  }
  await typed(0, ' First.')
  await typed(1, ' Second.')
  const device = { format: 17, notes: [], blocks: [{ runs: [{ t: 'Written elsewhere.' }] }] }
  writeFileSync(files[1]!, JSON.stringify(device))
  // Five seconds ahead, so the file's time surely differs from the one the program had read,
  // however quickly this write followed.
  const later = new Date(Date.now() + 5000)
  utimesSync(files[1]!, later, later)
  // Must come before the kill, or the words could die with the page that holds them.
  await known(program, dir, ' First.', ' Second.')
  killChromium(program)
  assert.equal(await program.ended, 1)
  // `replace` with a string changes the first match alone, so `Paragraph 0.` gets the word and
  // `Paragraph 10.` does not.
  assert.equal(textOf(files[0]!), long.join('\n').replace('0.', '0. First.'))
  assert.equal(textOf(files[1]!), 'Written elsewhere.')
  const home = dirname(files[1]!)
  const beside = readdirSync(home).filter(name => name.includes('konflikt'))
  // Exactly one file may lie beside, holding the chapter's old text together with what was typed.
  assert.deepEqual(beside.map(name => textOf(join(home, name))), ['One. Second.'])
})

test('what a write was refused is written when Chromium is killed, once the disk takes it again', async t => {
  const { program, page, dir, ids } = await openBook(t, [chapter('One.')])
  const project = join(dir, '../..')
  await page.click('.stack p[data-block]')
  await page.press('End')
  // With the project folder gone from its path, writing the chapter fails until it is renamed
  // back.
  renameSync(project, `${project}-away`)
  await page.type(' Two.')
  // Before anything was told of it.
  await page.run(() => void window.dispatchEvent(new Event('blur')))
  await page.waitFor(() => document.querySelector('#strip:not([hidden]) .stripsaid')?.textContent?.includes('could not be saved'))
  await known(program, dir, ' Two.')
  // The folder has to be back before the kill, since the write that is checked comes at the
  // program's end.
  renameSync(`${project}-away`, project)
  killChromium(program)
  await program.ended
  assert.equal(textOf(chapterFile(dir, ids[0])!), 'One. Two.')
})

test('a kill of the whole program loses neither what was typed a moment before, nor a title half typed, nor a passage cut out', async t => {
  const data = newFolder('killed')
  // The data folder is named here because the second start has to find what the first left in it.
  const { program, page, dir, ids } = await openBook(null, [chapter('One.', 'A passage that goes.'), chapter('Two.')], { data })
  t.after(() => program.stop())
  await page.click('.stack p[data-block]')
  await page.press('Ctrl+End')
  await page.press('Shift+Home')
  await page.press('Ctrl+X')
  await page.press('Ctrl+Home')
  // More than went: the file no longer waits for the passage.
  await page.type('100 200 300 400 500 600 ')
  // 24 characters were typed against the 20 of the passage cut out. `Ende. ` follows after the
  // blur, so it is newer than whatever the blur sent off.
  await page.run(() => void window.dispatchEvent(new Event('blur')))
  await page.type('Ende. ')
  await page.run(() => (document.querySelectorAll('.tnode')[1] as HTMLElement).focus())
  await page.press('F2')
  await page.waitFor(() => document.querySelector('.tname-input'))
  await page.type('Autumn')
  await known(program, dir, 'Ende. One.', 'Autumn')
  const chromium = Number(readlinkSync(join(data, 'browser/SingletonLock')).split('-').at(-1))
  // The program goes first: with Chromium killed before it, it could still write at its end, as in
  // the tests above.
  process.kill(program.pid, 'SIGKILL')
  process.kill(chromium, 'SIGKILL')
  await program.stop()

  const again = await startProgram(t, { data })
  await again.shown('working')
  const seen = again.page('working')
  assert.equal(await seen.waitFor(() => document.querySelector('.stack p[data-block]')?.textContent), '100 200 300 400 500 600 Ende. One.')
  assert.deepEqual(await seen.run(() => [...document.querySelectorAll('.tlabel')].map(one => one.textContent)), ['Chapter 1', 'Autumn'])
  const home = dirname(chapterFile(dir, ids[0])!)
  assert.deepEqual(readdirSync(home).filter(name => name.includes('konflikt')).map(name => textOf(join(home, name))), ['A passage that goes.'])
})

test('what was told of a chapter that lies in the bin lays nothing beside it at the end', async t => {
  const { program, page, dir, ids } = await openBook(t, [chapter('One.'), chapter('Two.')])
  await page.run(async (dir, id) => {
    const { manuscript } = (window as any).api
    const { doc, mtime } = await manuscript.chapter(dir, id)
    // Reports the whole chapter as unwritten text, so the program holds something to write when
    // the chapter goes to the bin.
    await manuscript.typed(dir, id, { changes: [{ list: 'blocks', at: 0, removed: 0, laid: doc.blocks }], whole: true, unwritten: true, since: { mtime, clash: null } })
    await manuscript.trash(dir, id)
  }, dir, ids[1]!)
  await program.quit()
  assert.deepEqual(readdirSync(join(dir, 'manuscript')).filter(name => name.includes(ids[1]!)), [])
})
