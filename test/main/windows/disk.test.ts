/*
 * Runs the program on a book in a temporary folder, keeps it from writing, and compares the files
 * on disk with what was typed. Words and window calls go through the page, while the obstacles
 * come from outside it, as mounts, renames, a directory in the way, or signals. The order matters:
 * an obstacle stands before the words are typed, the strip or a dialog has to tell of it, and only
 * after a way to write is open again is the file compared. The last test kills the process amid
 * running writes and starts it again on the same folder.
 */
import assert from 'node:assert/strict'
import { spawnSync } from 'node:child_process'
import { mkdirSync, readdirSync, readFileSync, renameSync, rmSync, statfsSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { blockText } from '../../../src/common/editor'
import { chapterFile } from '../../../src/main/library'
import { clearAway, newFolder } from '../../kit/folders'
import { until } from '../../kit/hands'
import { startProgram, type Program } from '../../kit/program'
import { chapter, openBook } from '../../window/desk/volume'

/**
 * Newest first, because the clean-up walks it from the front: the bind mount on the chapter lies
 * inside the tmpfs and has to go before it.
 */
const mounted: string[] = []
/** Mounts something at the last path named; false where this machine does not let us. */
function mount(...args: string[]): boolean {
  // Mounting needs Linux and root, so the command is not even tried elsewhere. A status other than
  // 0 also counts as no.
  const done = process.platform === 'linux' && process.getuid?.() === 0 && spawnSync('mount', args).status === 0
  if (done) mounted.unshift(args.at(-1)!)
  return done
}
/**
 * A failing umount does not throw here, so the clean-up may free a path a second time, as it does
 * with the chapter that the "held" round has freed already. The -l detaches the mount at once even
 * if something still uses it.
 */
const free = (at: string) => spawnSync('umount', ['-l', at], { stdio: 'ignore' })

/**
 * Only the text of the blocks counts here, joined by newlines; the file's other fields are
 * ignored. A missing or half-written file throws.
 */
const textOf = (file: string): string => JSON.parse(readFileSync(file, 'utf8')).blocks.map(blockText).join('\n')

test('a full disk, a vanished folder and a held file are told, and the text is written once it can be', async t => {
  const data = newFolder('disk')
  // Stays null when the test is skipped for want of a mount, which is why the clean-up below asks
  // before it stops anything.
  let program: Program | null = null
  t.after(async () => {
    await program?.stop()
    for (const one of mounted) free(one)
    await clearAway(data)
  })
  const disk = join(data, 'books')
  mkdirSync(disk)
  // The tmpfs has to be in place before the book is made, so that the book lies on the small disk
  // and 2 MB are enough to fill it.
  if (!mount('-t', 'tmpfs', '-o', 'size=2m', 'tmpfs', disk)) return t.skip('no right to mount')
  const opened = await openBook(null, [chapter('Once')], { data })
  program = opened.program
  const { page, dir, ids } = opened
  const file = chapterFile(dir, ids[0])!
  const project = join(dir, '../..')
  const [filler, held] = [join(disk, 'filler'), join(data, 'held')]

  // Each row is one round: a word to type, how to hinder the saving, how to clear the way, and the
  // reason the strip must give. "full" writes a file as large as the space still available. "gone"
  // renames the project's folder. "held" binds a copy over the chapter, since Linux refuses to
  // rename a file onto a mount point; unmounting brings the chapter's own file back into view.
  const hindrances: [what: string, hinder: () => void, clear: () => void, why: string][] = [
    ['full', () => { const { bavail, bsize } = statfsSync(disk); writeFileSync(filler, Buffer.alloc(bavail * bsize)) }, () => rmSync(filler), 'The disk is full'],
    ['gone', () => renameSync(project, `${project}-away`), () => renameSync(`${project}-away`, project), 'Its folder has been moved'],
    ['held', () => { spawnSync('cp', ['-p', file, held]); assert.ok(mount('--bind', held, file)) }, () => free(file), 'another program is holding it'],
  ]
  await page.click('.stack p[data-block]')
  await page.press('End')
  let text = 'Once'
  for (const [what, hinder, clear, why] of hindrances) {
    hinder()
    await page.type(` ${what}`)
    // Grows by one word a round, so the file has to hold "Once full", then "Once full gone", then
    // "Once full gone held". A round that lost the words of an earlier one would fail here.
    text += ` ${what}`
    await page.waitFor(() => document.querySelector('#strip:not([hidden]) .stripsaid')?.textContent?.startsWith('“Chapter 1” could not be saved.'))
    assert.ok((await page.read('#strip .stripsaid')).includes(why))
    clear()
    // Nothing is typed after the way is clear, so the program has to try again by itself.
    await until(`the text after "${what}"`, () => textOf(file) === text)
    // The strip is clicked before the next round, which waits for a message with the same opening
    // words.
    await page.run(() => document.getElementById('strip')!.click())
    // The failed attempts may not leave temporary files beside the chapter.
    assert.deepEqual(readdirSync(join(file, '..')).filter(name => name.endsWith('.tmp')), [])
  }

  // The author leaves while nothing can be written: the window stays and asks.
  hindrances[0][1]()
  await page.type(' End')
  void page.run(() => (window as any).api.window.control('close'))
  await page.waitFor(() => document.querySelector('#strip:not([hidden]) .stripsaid')?.textContent?.includes('Close it anyway?'))
  hindrances[0][2]()
  await program.quit()
  // The words typed on the full disk must be there after the quit: "Once full gone held End".
  assert.equal(textOf(file), `${text} End`)
})

test('words written while the project was away go where the author finds it again', async t => {
  const { program, page, dir, ids } = await openBook(t, [chapter('Once.')])
  const project = join(dir, '../..')
  const found = join(program.data, 'found')
  renameSync(project, found)
  await page.click('.stack p[data-block]')
  await page.type('Twice. ')
  await page.waitFor(() => document.querySelector('#strip:not([hidden]) .stripsaid')?.textContent?.includes('could not be saved'))
  await page.run(() => (window as any).api.library.switch())
  // Runs in the chooser's page, so both paths are handed over as arguments. The move is made known
  // before the project is picked, because the pick names the new path.
  await program.page('chooser').run(async (from, to) => {
    const { api } = window as any
    await api.library.relocate(from, to)
    api.library.pick(to)
  }, project, found)
  // Looks for the words rather than comparing the whole text, as the click decides where in the
  // paragraph they land.
  await until('the text', () => textOf(chapterFile(join(found, 'books/Snow'), ids[0])!).includes('Twice.'))
  // The author goes on where they were.
  await page.waitFor(() => document.hasFocus() && document.activeElement!.matches('.stack') && document.querySelector('.stack p[data-block]')?.textContent?.includes('Twice.'))
  await page.type('Thrice. ')
  await until('the next words', () => textOf(chapterFile(join(found, 'books/Snow'), ids[0])!).includes('Thrice.'))
})

test('a changed order is written or asked about before the end, and so is a name that is being typed', async t => {
  const { program, page, dir } = await openBook(t, [chapter('One.')])
  const order = join(dir, 'manuscript/index.json')
  // In the way of its temporary file, once none stands there.
  const inTheWay = `${order}.${program.pid}.tmp`
  // A directory with something in it can be neither opened for writing nor replaced by a file.
  // While a temporary file has this name, mkdirSync throws, the catch gives null and the attempt
  // is repeated; once it succeeds it returns the path it made, which ends the waiting.
  await until('the way', () => { try { return mkdirSync(join(inTheWay, 'x'), { recursive: true }) } catch { return null } })
  // Leaves the name in its input without pressing Enter, so whatever follows meets an unfinished
  // edit. The row is clicked until it has the focus, because F2 goes to whatever has it.
  const name = async (title: string) => {
    await until('the row', async () => {
      await page.click('.tlabel')
      return page.run(() => document.activeElement!.matches('.tnode'))
    })
    await page.press('F2')
    await page.waitFor(() => document.querySelector('.tname-input'))
    await page.type(title)
  }
  await name('Autumn')
  void page.run(() => (window as any).api.window.control('close'))
  await program.shown('dialog')
  await program.page('dialog').press('Enter')
  await page.waitFor(() => document.querySelector('#strip:not([hidden]) .stripsaid')?.textContent?.startsWith('“Snow” could not be saved'))
  rmSync(inTheWay, { recursive: true })
  await name('Winter comes')
  // "Winter comes" is still in its input now, so the signal itself has to bring it to disk.
  process.kill(program.pid, 'SIGTERM')
  await program.ended
  assert.match(readFileSync(order, 'utf8'), /Winter comes/)
})

test('killed at any moment while an author writes, the program finds every file whole', async t => {
  const data = newFolder('killed')
  let { program, page, dir, ids } = await openBook(null, [chapter('')], { data })
  // Reads the variable when the test ends, so it stops the program of the last round and not the
  // first one.
  t.after(async () => {
    await program.stop()
    await clearAway(data)
  })
  const file = chapterFile(dir, ids[0])!
  const files = (folder: string): string[] => readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter(entry => entry.isFile() && entry.name.endsWith('.json')).map(entry => join(entry.parentPath, entry.name))

  // Three rounds unless ROUNDS says otherwise; more rounds hit more moments, as the kill comes at
  // random.
  for (let round = 1; round <= Number(process.env.ROUNDS ?? 3); round++) {
    // Besides the text a page writes the tree, the volume's record and the settings all the time.
    await page.click('.stack p[data-block]')
    await page.press('Ctrl+End')
    await page.type(`w${round}.`)
    await page.run(() => window.dispatchEvent(new Event('blur')))
    // This word has to be on disk before the storm begins, for it is what the round demands back
    // after the kill.
    await until('the word on disk', () => textOf(file).includes(`w${round}.`))
    // The loop has no end and its promise can only fail when the page dies, hence no await and an
    // empty catch. Each turn starts two settings writes and a new chapter of at least 40,000
    // characters without waiting for them, so that writes overlap and take long enough to be cut
    // short.
    void page.run(async (dir, round) => {
      const { api } = window as any
      for (let turn = 0; ; turn++) {
        void api.settings.set('lastView', { ...(await api.settings.all()).lastView, turn })
        void api.settings.set('quotes', turn % 2 === 0)
        void api.manuscript.create(dir, { blocks: [{ runs: [{ t: `${round} `.repeat(20_000) }] }], notes: [], textures: [], footnotes: [] })
        window.dispatchEvent(new Event('blur'))
        await new Promise(done => setTimeout(done, 5))
      }
    }, dir, round).catch(() => {})
    const typing = page.type('x'.repeat(400)).catch(() => {})
    // Between 200 and 1200 ms, so that the kill falls on a different point of the writing each
    // time.
    await new Promise(done => setTimeout(done, 200 + Math.random() * 1000))
    process.kill(program.pid, 'SIGKILL')
    await Promise.all([program.ended, typing])

    // A write may be missing after the kill, but no file may be cut off: each one has to parse,
    // including the chapters made in the loop.
    for (const one of [join(data, 'settings.json'), join(data, 'library.json'), ...files(join(data, 'books'))]) assert.doesNotThrow(() => JSON.parse(readFileSync(one, 'utf8')), one)
    await program.stop()
    program = await startProgram(null, { data })
    await program.shown('working')
    page = program.page('working')
    const words = await page.waitFor(() => document.querySelector('.stack p[data-block]')?.textContent)
    // The third round asks for w1., w2. and w3. in the first paragraph. The row of x may be lost
    // in part, as nobody waited for it to be saved.
    for (let before = 1; before <= round; before++) assert.ok(words.includes(`w${before}.`), words)
    assert.doesNotMatch(program.log(), /not valid JSON|not readable|stumbled/)
  }
})
