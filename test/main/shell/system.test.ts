/*
 * Exercises what the shell does with the desktop: file dialogs, clipboard, recycle bin, dropped
 * files and languages. Most tests start from desk, which lays a temporary folder and a shown main
 * window, then call shell.system and operate the page or the picker as an author would. A dialog's
 * promise stays open while the test works the picker and is awaited after the choice. Where the
 * real desktop would be touched, the tests change PATH or XDG_DATA_HOME for the process and put
 * them back afterwards.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, mkdtempSync, readFileSync, readdirSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'node:test'
import { pathToFileURL } from 'node:url'
import { drivingOf } from '../../../src/main/shell/driving'
import { desktopDialog, kdialogArguments, zenityArguments } from '../../../src/main/shell/system/dialogs'
import { systemLanguages } from '../../../src/main/shell/system/machine'
import { handsOn, until } from '../../kit/hands'
import { openBench, PAGE, type Bench } from '../../kit/shell'

/**
 * The script hands port.filePath to the page under the name pathOf, which the page in the drop
 * test calls.
 */
const WINDOW = { name: 'working', script: 'port.offer("pathOf", file => port.filePath(file))', size: { width: 1000, height: 700 } }
const PNG = Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==', 'base64')

/** A folder with a few files in it, and a main window over it. */
async function desk(t: Parameters<typeof openBench>[0], page = '') {
  // Each file below holds its own name as its content, so a test can tell later which file was
  // moved. The names bring in a capital ending, a hidden file and brackets.
  const folder = mkdtempSync(join(tmpdir(), 'calvenor-desk-'))
  t.after(() => rmSync(folder, { recursive: true, force: true }))
  mkdirSync(join(folder, 'Alte Texte'))
  // The type junction counts on Windows only, where such a link to a folder needs no special
  // right.
  symlinkSync(join(folder, 'Alte Texte'), join(folder, 'Entwürfe'), 'junction')
  for (const name of ['b.docx', 'a.docx', 'cover [1].png', 'Alte Texte/old.DOCX', '.hidden.docx']) writeFileSync(join(folder, name), name)
  const bench = await openBench(t, { '/': PAGE(page) })
  const main = bench.shell.window(WINDOW)
  await main.page.load('/')
  main.show()
  main.forward()
  return { folder, main, ...bench }
}
/**
 * Looked up anew at each use, because one test opens several pickers in turn. findLast takes the
 * newest that is shown.
 */
const picker = ({ shell }: Bench) => handsOn(drivingOf(shell), 'the picker', pages => pages.findLast(page => page.name === 'picker' && page.shown))

test('the picker finds files and folders, makes new ones and asks before it writes over one', async t => {
  const all = await desk(t)
  const { folder, main, shell } = all
  const { system } = shell
  const rows = () => picker(all).run(() => [...document.querySelectorAll('li')].map(row => row.textContent))

  // Not awaited here: the promise settles only when the steps below have made a choice in the
  // picker.
  const files = system.pickFiles(main, { label: 'Documents', extensions: ['docx'], many: true })
  // Typing goes to whatever has the focus, so the field must have it before the first letter is
  // sent.
  await picker(all).waitFor(() => document.querySelector('#name') && document.activeElement?.id === 'name')
  await picker(all).type(folder)
  await picker(all).press('Enter')
  // Four rows are left of the folder's content: two folders, one of them a link, and the two
  // visible docx files. The picture and the hidden file are filtered out.
  await until('the folder', async () => (await rows()).length === 4)
  assert.deepEqual(await rows(), ['Alte Texte', 'Entwürfe', 'a.docx', 'b.docx'])
  // Folders come first, so the third and fourth rows are a.docx and b.docx. Ctrl adds the second
  // to the choice instead of replacing the first.
  await picker(all).click('li:nth-child(3)')
  await picker(all).click('li:nth-child(4)', { keys: 'Ctrl' })
  await picker(all).click('#choose')
  assert.deepEqual(await files, [join(folder, 'a.docx'), join(folder, 'b.docx')])
  // When the picker closes, the keyboard has to return to the window that opened it.
  await until('the keyboard', () => main.page.hasKeys())

  const start = system.pickFolder(main, folder)
  await picker(all).click('#folder')
  await picker(all).waitFor(() => document.activeElement?.id === 'new')
  // Where a file has the name, and where the author may not write, no folder comes.
  await picker(all).type('b.docx')
  await picker(all).press('Enter')
  await picker(all).waitFor(() => document.querySelector('p')!.textContent!.includes('b.docx'))
  // The refused name is still in the field; selecting it lets the next typing replace it rather
  // than add to it.
  await picker(all).run(() => (document.activeElement as HTMLInputElement).select())
  await picker(all).type('Neu')
  await picker(all).press('Enter')
  await picker(all).waitFor(() => document.querySelector('bdi')!.textContent!.endsWith('Neu'))
  await picker(all).click('#choose')
  assert.equal(await start, join(folder, 'Neu'))

  const save = system.pickSave(main, { name: 'b.docx', label: 'Word', extension: 'docx' })
  await picker(all).waitFor(() => document.querySelector<HTMLInputElement>('#name')?.value === 'b.docx')
  // The path is given without an ending. It becomes b.docx, which exists, so the first Enter only
  // brings up the question and the second one confirms it.
  await picker(all).run(path => { document.querySelector<HTMLInputElement>('#name')!.value = path }, join(folder, 'b'))
  await picker(all).press('Enter')
  await picker(all).waitFor(() => document.querySelector('p')!.textContent)
  await picker(all).press('Enter')
  assert.equal(await save, join(folder, 'b.docx'))

  const none = system.pickFolder(main)
  await picker(all).waitFor(() => document.activeElement?.id === 'name')
  // Starting from the name field, Tab must reach these three in this order.
  for (const next of ['choose', 'cancel', 'up']) {
    await picker(all).press('Tab')
    await picker(all).waitFor(next => document.hasFocus() && document.activeElement!.id === next, next)
  }
  await picker(all).press('Escape')
  assert.equal(await none, null)
  const orphan = system.pickFiles(main, { label: 'x', extensions: ['png'], many: false })
  await picker(all).waitFor(() => document.querySelector('#name'))
  // Ending the owner while its picker is open must settle the promise with an empty list, or the
  // caller would wait for good.
  main.end()
  assert.deepEqual(await orphan, [])
})

test('over a page drawn large the picker still fits the program’s window', async t => {
  const all = await desk(t)
  all.main.page.setZoom(3)
  const picked = all.shell.system.pickFolder(all.main)
  await picker(all).waitFor(() => document.activeElement?.id === 'name')
  // A DOMRect keeps its values in getters that a spread does not copy, hence toJSON. The width and
  // height after it replace the button's own with those of the picker's page.
  const { bottom, right, width, height } = await picker(all).run(() => ({ ...document.querySelector('#cancel')!.getBoundingClientRect().toJSON(), width: innerWidth, height: innerHeight }))
  const { bounds } = (await drivingOf(all.shell).pages()).find(page => page.name === 'picker')!
  const room = all.main.bounds()
  // The picker's bounds are measured against the program's window. The check after it looks inside
  // the picker, where a zoom taken over from the page could push the buttons out of sight.
  assert.ok(bounds.x + bounds.width <= room.width && bounds.y + bounds.height <= room.height, JSON.stringify({ bounds, room }))
  assert.ok(right <= width && bottom <= height, 'its buttons are in sight')
  await picker(all).press('Escape')
  assert.equal(await picked, null)
})

test('the desktop’s own dialogs are asked with arguments that hold the author’s words untouched', () => {
  // Holds characters that a shell would act on. They must come out unchanged inside a single
  // argument.
  const label = 'Bilder; $(rm) "x"'
  // The ending is listed in small and in capital letters, so files named either way are offered.
  assert.deepEqual(zenityArguments({ kind: 'files', label, extensions: ['png'], many: true }), ['--file-selection', '--multiple', '--separator=\n', `--file-filter=${label} | *.png *.PNG`])
  assert.deepEqual(zenityArguments({ kind: 'folder', start: '/home/a b' }), ['--file-selection', '--directory', '--filename=/home/a b/'])
  assert.deepEqual(kdialogArguments({ kind: 'save', name: 'Mein Buch.pdf', label, extension: 'pdf' }), ['--getsavefilename', 'Mein Buch.pdf', `${label} (*.pdf *.PDF)`])
})

test('what is saved through the desktop’s dialog has its ending, and no file is replaced unasked', { skip: process.platform !== 'linux' }, async t => {
  const folder = mkdtempSync(join(tmpdir(), 'calvenor-zenity-'))
  const before = process.env.PATH
  t.after(() => { process.env.PATH = before; rmSync(folder, { recursive: true }) })
  // It answers with what the author types, one line of the file a time, and writes down what it was asked.
  writeFileSync(join(folder, 'zenity'), `#!/bin/sh\necho "$@" >> '${folder}/asked'\nhead -n 1 '${folder}/typed'\nsed -i 1d '${folder}/typed'\n`, { mode: 0o755 })
  // The folder goes first in PATH, so this zenity is found before an installed one.
  process.env.PATH = `${folder}:${before}`
  writeFileSync(join(folder, 'old.pdf'), '')
  // Typing new gives new.pdf, and new.PDF keeps its capitals. Typing old leads to old.pdf, which
  // exists, so the dialog is asked a second time; an empty second answer saves nothing.
  const cases: [typed: string[], saved: string[], asked: number][] = [
    [['new'], ['new.pdf'], 1], [['new.PDF'], ['new.PDF'], 1], [['old', 'old.pdf'], ['old.pdf'], 2], [['old', ''], [], 2],
  ]
  for (const [typed, saved, times] of cases) {
    // An empty name stays an empty line, which the script hands back as a dialog without an
    // answer.
    writeFileSync(join(folder, 'typed'), typed.map(name => name && join(folder, name)).join('\n') + '\n')
    writeFileSync(join(folder, 'asked'), '')
    assert.deepEqual(await desktopDialog()!({ kind: 'save', name: 'Buch.pdf', label: 'PDF', extension: 'pdf' }), saved.map(name => join(folder, name)))
    const asked = readFileSync(join(folder, 'asked'), 'utf8').trim().split('\n')
    // The script writes one line for each call, so the lines count the questions. A second
    // question must start from old.pdf, a single one from the name that was offered.
    assert.deepEqual([asked.length, asked.at(-1)!.includes(times > 1 ? `--filename=${join(folder, 'old.pdf')}` : '--filename=Buch.pdf')], [times, true])
  }
})

test('text, markup and a picture go to the clipboard in one write', async t => {
  const { shell, main, folder, hands } = await desk(t, '<div id="paste" contenteditable>x</div><script>addEventListener("paste", e => { got = [e.clipboardData.getData("text/plain"), e.clipboardData.getData("text/html"), e.clipboardData.files.length] })</script>')
  const { system } = shell
  const there = hands(main.page)
  const paste = async () => {
    await there.click('#paste')
    // Without this, waitFor would accept the result of an earlier paste.
    await there.run(() => { delete (globalThis as any).got })
    // Modifier 2 is Ctrl in the protocol, and commands names the editing action that goes with the
    // key.
    await there.order('Input.dispatchKeyEvent', { type: 'keyDown', key: 'v', code: 'KeyV', modifiers: 2, commands: ['paste'] })
    return there.waitFor(() => (globalThis as any).got as [string, string, number])
  }
  const address = shell.fileAddress(join(folder, 'cover [1].png'))
  // The same file appears once by its bare address and once with the page's host before it. Both
  // must leave as a file address, since other programs cannot resolve the shell's own.
  const html = `<!--calvenor--><p data-x="1">Käse <img src="${address}"><img src="http://working.localhost${address}"></p>`
  assert.deepEqual(await system.write({ text: 'Käse', html }), { image: false })
  const [text, markup, files] = await paste()
  const file = pathToFileURL(join(folder, 'cover [1].png')).href
  assert.deepEqual([text, files], ['Käse', 0])
  for (const part of ['<!--calvenor-->', `<p data-x="1">Käse <img src="${file}"><img src="${file}"></p>`]) assert.ok(markup.includes(part), markup)
  assert.equal(await system.picture(), null)

  // The page draws a JPEG of 3 × 2 and sends it across as base64 text, as run hands back plain
  // values.
  const jpeg = Buffer.from(await there.run(async () => {
    const canvas = new OffscreenCanvas(3, 2)
    canvas.getContext('2d')!.fillRect(0, 0, 3, 2)
    return btoa(String.fromCharCode(...new Uint8Array(await (await canvas.convertToBlob({ type: 'image/jpeg' })).arrayBuffer())))
  }), 'base64')
  for (const [picture, size] of [[PNG, '1×1'], [jpeg, '3×2']] as const) {
    assert.deepEqual(await system.write({ text: 'a', html: '', picture }), { image: true })
    const found = Buffer.from((await system.picture())!)
    // A PNG holds its width at byte 16 and its height at byte 20, so reading 3×2 there also shows
    // that the JPEG came back as a PNG.
    assert.equal(`${found.readUInt32BE(16)}×${found.readUInt32BE(20)}`, size)
  }
  // This picture is not taken, which the answer tells, but the text of the same call must still
  // arrive.
  assert.deepEqual(await system.write({ text: 'b', html: '', picture: Buffer.from('RIFF....WEBP') }), { image: false })
  assert.equal((await paste())[0], 'b')
})

test('the recycle bin takes what a run made and nothing else; opening is only written down', async t => {
  const { shell, folder } = await desk(t)
  const share = mkdtempSync(join(tmpdir(), 'calvenor-bin-'))
  const before = process.env.XDG_DATA_HOME
  // The bin is looked for below this folder, so the test fills one of its own and not the
  // author's.
  process.env.XDG_DATA_HOME = share
  t.after(() => { if (before === undefined) delete process.env.XDG_DATA_HOME; else process.env.XDG_DATA_HOME = before; rmSync(share, { recursive: true }) })
  const { system } = shell
  // Read as a pattern, cover [1].png would match this very name. The file has to stay, which shows
  // that the path is taken literally.
  writeFileSync(join(folder, 'cover 1.png'), 'another')
  await system.bin(join(folder, 'cover [1].png'))
  assert.deepEqual(readdirSync(folder).filter(name => name.startsWith('cover')), ['cover 1.png'])
  // Keeps only entries inside the bin's files folder and leaves out the notes stored beside it.
  // The content then proves which file was moved.
  const kept = readdirSync(share, { recursive: true, encoding: 'utf8' }).filter(name => /files\/./.test(name))
  assert.equal(readFileSync(join(share, kept[0]!), 'utf8'), 'cover [1].png')
  await assert.rejects(system.bin(join(folder, 'gone.png')), /ENOENT/)
  await system.bin('/etc/hostname')
  await system.open('https://example.org/')
  await system.reveal(folder)
  assert.equal(existsSync('/etc/hostname'), true)
  // The act forward is left out because desk already caused one by bringing the window to the
  // front.
  assert.deepEqual(system.asked.filter(({ act }) => act !== 'forward'), [{ act: 'bin', target: '/etc/hostname' }, { act: 'open', target: 'https://example.org/' }, { act: 'reveal', target: folder }])
})

test('a page knows the path of a dropped file in the drop’s own turn', async t => {
  const { folder, main, hands } = await desk(t, `<div id="here" style="height:300px"></div><script>
    here.addEventListener('dragover', event => event.preventDefault())
    here.addEventListener('drop', event => { event.preventDefault(); got = [...event.dataTransfer.files].map(file => [file.name, pathOf(file)]).concat([[event.clientX > 0, pathOf(new File([], 'a.docx'))]]) })</script>`)
  // One is a file and the other a folder; both must give their full path. The File that the page
  // makes itself has none and gives an empty text.
  const files = [join(folder, 'a.docx'), join(folder, 'Alte Texte')]
  await hands(main.page).drop('#here', files)
  assert.deepEqual(await hands(main.page).waitFor(() => (globalThis as any).got), [['a.docx', files[0]], ['Alte Texte', files[1]], [true, '']])
  // Where nobody takes the drop, nothing happens.
  await hands(main.page).drop([100, 600], files)
  // Nothing happening cannot be awaited, so a fixed pause gives the page time to go wrong. Left to
  // itself, Chromium would open the dropped file and the pathname would change.
  await new Promise(done => setTimeout(done, 200))
  assert.equal(await hands(main.page).run(() => location.pathname), '/')
})

test('the system’s languages come in the author’s own order', { skip: process.platform !== 'linux' }, () => {
  // LANGUAGE comes before LANG, and each name loses what follows a dot or an @. LC_ALL goes before
  // LANG, so its C leaves an empty list even though LANG names German.
  const cases: [Record<string, string>, string[]][] = [
    [{ LANGUAGE: 'de_AT:en', LANG: 'fr_FR.UTF-8' }, ['de-AT', 'en', 'fr-FR']], [{ LC_ALL: 'C', LANG: 'de_DE.UTF-8' }, []],
    [{ LC_MESSAGES: 'it_IT@euro', LANG: 'de_DE' }, ['it-IT']], [{ LANG: 'POSIX' }, []], [{}, []],
  ]
  for (const [env, wanted] of cases) assert.deepEqual(systemLanguages(env), wanted)
})

