/*
 * Takes the file formats of add-ons from their registration to the finished import or export. A
 * worker registers its formats as its script runs, and learnFormats or learnImports has to have
 * waited for that before the lists and lookups are complete. Imports turn bytes into checked
 * documents and then into chapters; exports hand the book to the worker and put the answered bytes
 * at the target. The tests share one host, one room and one book, so add-ons and chapters of
 * earlier tests are still there unless a test takes them away.
 */
import assert from 'node:assert/strict'
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { after, test } from 'node:test'
import { drop, stopWorkers, workerCall, workerReady, workerRuns } from '../../../../src/main/addons/host'
import { readLog } from '../../../../src/main/addons/packages'
import { addElement } from '../../../../src/main/addons/points/elements'
import { bytesOf, documentsOf, formatEntries, formatOf, importEntries, importOf, learnFormats, learnImports } from '../../../../src/main/addons/points/formats'
import { toFormat, type Job } from '../../../../src/main/export'
import { preview, run } from '../../../../src/main/import'
import { readChapter, setBook, writeChapter, writeTree } from '../../../../src/main/library'
import type { Shell } from '../../../../src/main/shell/contract'
import { useDesktop } from '../../../../src/main/windows/desktop'
import { until } from '../../../kit/hands'
import { docOf, fine, openRoom, volume } from '../../library/room'
import { openHost } from '../host/room'
import { need } from '../room'

useDesktop({ windows: () => [] as unknown } as Shell)
const host = await openHost()
after(stopWorkers)
const room = openRoom()
const { book } = volume(room.root)

const both = { worker: true, needs: [need('writing:read'), need('writing:write')] }
const file = (name: string, text: string) => { const path = join(room.root, name); writeFileSync(path, text); return path }
/**
 * Entries of add-ons carry an owner and the program's own do not, which is what tells them apart
 * here.
 */
const added = <E extends object>(entries: E[]) => entries.filter(entry => 'owner' in entry)

test('a format is held to its form, and one refused costs the others nothing', async () => {
  const tile = { id: 'play', label: 'Play', icon: 'theaters', ext: 'play', write: 1 }
  const type = { ext: 'play', label: 'Play', read: 1 }
  // In these rows a write or read of 1 only marks where the worker is to put a function, since
  // functions cannot pass through JSON. A null stays null and is refused as missing.
  const cases: [point: string, format: unknown, said: RegExp][] = [
    ['exports', null, /wants a format: \{ id/], ['exports', { ...tile, to: 1 }, /a field "to"/], ['exports', { ...tile, id: 'P' }, /no id/], ['exports', { ...tile, label: 'a\nb' }, /no label/],
    ['exports', { ...tile, icon: 'a b' }, /no icon/], ['exports', { ...tile, ext: 'Play' }, /without its dot/], ['exports', { ...tile, ext: 'exe' }, /"\.exe" is a file Windows runs/], ['exports', { ...tile, write: null }, /wants write/],
    ['imports', { ...type, id: 'a' }, /a field "id"/], ['imports', { ...type, ext: 'a'.repeat(17) }, /without its dot/], ['imports', { ...type, label: '' }, /no label/], ['imports', { ...type, read: null }, /wants read/],
  ]
  // Each registration is caught by itself and kept as an empty string or its message, in the order
  // of the calls. That lets said be compared with cases by index, and shows that a refusal does
  // not stop the calls after it.
  host.addon('maps.plays', both, { 'worker.js': `
    const named = one => one && ({ ...one, ...one.write && { write: () => 'x' }, ...one.read && { read: () => [] } })
    const said = []
    addon.serve('said', () => Promise.all(said))
    const lay = (point, one) => { said.push(addon.writing[point].format(named(one)).then(() => '', fault => fault.message)) }
    for (const [point, one] of ${JSON.stringify([...cases.map(([point, format]) => [point, format]), ['exports', { ...tile, ext: 'pdf' }], ['imports', type]])}) lay(point, one)
    for (let at = 0; at < 20; at++) lay('exports', { id: 'more-' + at, label: 'More', icon: 'add', ext: 'more', write: 1 })
  ` })
  await learnFormats()
  const said = await workerCall('maps.plays', 'said') as string[]
  for (const [at, [, format, expected]] of cases.entries()) assert.match(said[at], expected, JSON.stringify(format))
  // Behind the refused cases come a format with the extension pdf, an import and the first 19 of
  // the "more" formats, and all of them are accepted.
  assert.deepEqual(said.slice(cases.length, -1).filter(Boolean), [])
  // Refused formats do not count towards the limit, and neither does the import: one export and 19
  // more make 20, so "more-19" is the first too many.
  assert.match(said.at(-1)!, /at most 20 formats/)
  // The program's own formats stand ahead of those of add-ons.
  assert.deepEqual(formatEntries().slice(0, 2), [{ id: 'pdf', icon: 'picture_as_pdf' }, { id: 'docx', icon: 'description' }])
  assert.deepEqual(added(formatEntries())[0], { id: 'maps.plays/play', icon: 'theaters', owner: 'maps.plays', label: 'Play', title: 'Atlas' })
  assert.deepEqual(added(importEntries()), [{ ext: 'play', owner: 'maps.plays', label: 'Play', title: 'Atlas' }])
  drop('maps.plays')
  // Dropping the worker takes its formats out of both lists at once.
  assert.deepEqual([...added(formatEntries()), ...added(importEntries())], [])
  host.turn('maps.plays', false)
})

test('the program keeps its extensions, and of two add-ons the one switched on first reads', async () => {
  const reads = { 'worker.js': "for (const ext of ['docx', 'sea']) addon.writing.imports.format({ ext, label: 'Sea', read: () => [] })" }
  host.addon('maps.first', both, reads)
  host.addon('maps.later', both, reads)
  await workerReady('maps.later')
  // As long as maps.first has not registered anything, "sea" belongs to the one that has, although
  // it was added later.
  assert.equal(importOf('sea')?.owner, 'maps.later')
  await learnImports()
  // Once both have registered, the order of switching on decides, not the order in which the
  // workers got ready. "docx" stays with the program, and "sea" is listed once although two
  // add-ons offer it.
  assert.deepEqual([importOf('sea')?.owner, importOf('docx')?.owner, importEntries().filter(({ ext }) => ext === 'sea').length], ['maps.first', 'program', 1])
  assert.match(readLog('maps.later')!, /import "docx" is taken by docx, so maps\.later\/docx does not get it[^]*import "sea" goes to maps\.first, switched on before it/)
  // The other one steps in, and need not be started again for it.
  drop('maps.first')
  host.turn('maps.first', false)
  // The claim of maps.later was kept while the other one had precedence, so it holds again as soon
  // as that one is gone.
  assert.equal(importOf('sea')?.owner, 'maps.later')
})

test('what an add-on read is held to the form of chapters, whole or not at all', async () => {
  addElement('maps.sums', 'sum', { stand: 'inline', data: { tex: 'x' } })
  const blocks = [{ runs: [{ t: 'One.' }] }]
  // One block whose placeholder points to element "e", with that element beside it. The data field
  // is added only when data is given, so sum() tests the defaults and sum({ tex: 1 }) the wrong
  // type.
  const sum = (data?: object, kind = 'maps.sums/sum') => ({ blocks: [{ runs: [{ t: '\uFFFC', [kind]: 'e' }] }], elements: [{ id: 'e', kind, ...data && { data } }] })
  // The answers go straight to documentsOf, without a worker. In the third row the first document
  // is good and the second is not, and the whole answer is still refused, with the index of the
  // bad one in the message.
  const refused: [answer: unknown, said: RegExp][] = [
    [[], /no documents/], ['x', /no documents/], [[{ blocks }, 7], /document 1 is not a document/], [[{ blocks, notes: [] }], /a field "notes"/],
    [[{ blocks, title: 'a\u2028b' }], /not one line/], [[{ blocks, title: 'a'.repeat(201) }], /not one line/], [[{ blocks, role: 'epilog' }], /a role/],
    [[{}], /no chapter: no blocks/], [[{ blocks: [{ runs: [{}] }] }], /no chapter: bad run/], [[{ blocks: [{ image: '../a.png', runs: [{ t: '' }] }] }], /carries a picture/],
    [[{ blocks: [{ form: 'table', runs: [{ t: 'a' }] }] }], /a table/], [[sum({ tex: 1 })], /misses the form/], [[sum({}, 'maps.other/sum')], /not a kind of this add-on's/],
  ]
  for (const [answer, said] of refused) await assert.rejects(documentsOf('maps.sums', answer as any), said)
  const [{ title, role, doc }] = await documentsOf('maps.sums', [{ title: ' \t', ...sum() }] as any)
  // A title of white space becomes empty, a missing role becomes null, and the element without
  // data gets the default of its kind.
  assert.deepEqual([title, role, doc.elements], ['', null, [{ id: 'e', kind: 'maps.sums/sum', data: { tex: 'x' } }]])
})

test('documents of a kind that an add-on reads come in as its own chapters', async () => {
  // In this format "=" parts documents and "|" parts a title from its lines.
  // "Before|One.=|Two.|Three." gives "Before" with one line, then a document without a title with
  // two. Every document calls its element "e1" on purpose, so that they clash when they come into
  // one book.
  host.addon('maps.plays', both, { 'worker.js': `addon.writing.imports.format({ ext: 'play', label: { en: 'Stage play', de: 'Theaterstück' }, read: bytes => {
    const text = new TextDecoder().decode(bytes)
    if (text === 'bad') throw new Error('no such scene')
    return text.split('=').map(part => {
      const [title, ...lines] = part.split('|')
      return { title, role: title === 'Before' ? 'prologue' : undefined, elements: [{ id: 'e1', kind: 'maps.plays/cue' }], blocks: lines.map(t => ({ runs: [{ t }, { t: '\\uFFFC', 'maps.plays/cue': 'e1' }] })) }
    })
  } })` })
  addElement('maps.plays', 'cue', { stand: 'inline' })
  // The extension in capitals has to find the format registered as "play".
  const [many, one, bad] = [file('Many.PLAY', 'Before|One.=|Two.|Three.'), file('One.play', 'Alone|Four.'), file('Bad.play', 'bad')]

  const [shown] = fine(await preview([many])).files
  // The second document has no title, so it takes the name of its file, "Many". The type is shown
  // in German and the source by the title of the add-on.
  assert.deepEqual([shown.title, shown.from, shown.words, shown.lookable, shown.outline.map(({ title, role }) => [title, role])],
    ['Many', { type: 'Theaterstück', name: 'Atlas' }, 5, false, [['Before', 'prologue'], ['Many', undefined]]])
  // A single document with a title of its own is shown by that and not by the name of its file.
  assert.equal(fine(await preview([one])).files[0].title, 'Alone')

  const bring = async (paths: string[], plan: unknown) => (fine(await run(book, paths, plan)) as { made: { id: string; title: string; role?: string }[] }).made
  const made = await bring([many], { split: true })
  assert.deepEqual(made.map(({ title, role }) => [title, role]), [['Before', 'prologue'], ['Many', undefined]])
  const docs = made.map(({ id }) => fine(readChapter(book, id)).doc)
  assert.deepEqual(docs.map(({ blocks }) => blocks.map(({ runs }) => runs[0].t)), [['One.'], ['Two.', 'Three.']])
  assert.deepEqual(docs.map(({ elements }) => elements?.length), [1, 1])
  // Both documents brought an "e1", so the ids have to be given anew on the way in for the
  // chapters to differ.
  assert.notEqual(docs[0].elements![0].id, docs[1].elements![0].id)
  // Without a plan the file with two documents is still split into two chapters, and the files
  // keep the order in which they were handed over.
  assert.deepEqual((await bring([one, many], null)).map(({ title }) => title), ['Alone', 'Before', 'Many'])
  assert.deepEqual((await bring([one], { split: false, title: 'Mine' })).map(({ title }) => title), ['Mine'])

  // One unreadable file fails the whole call, even with a good one ahead of it, and the answer
  // names the file and the add-on.
  for (const answer of [await preview([one, bad]), await run(book, [one, bad], null)]) assert.deepEqual(answer, { error: { code: 'addon', name: 'Atlas' }, file: 'Bad.play' })
  assert.match(readLog('maps.plays')!, /ERROR worker import "\.play" read no document: no such scene/)
  // A file that is not there fails as "read", before the add-on has any part in it.
  assert.deepEqual((await preview([join(room.root, 'gone.play')]) as any).error.code, 'read')
})

test('a document comes in as it was shown, and one that takes too long can be given up', async () => {
  // The number in the title counts how often the worker has read. A file of more than four bytes
  // is logged once, in the head of the loop, and then holds the worker for ever.
  host.addon('maps.takes', both, { 'worker.js': `
    let takes = 0
    addon.writing.imports.format({ ext: 'take', label: 'Take', read: bytes => {
      if (bytes.byteLength > 4) for (addon.log.info('reads on and on');;);
      return [{ title: 'Take ' + ++takes, blocks: [] }]
    } })
  ` })
  const path = file('a.take', 'one')
  assert.equal(fine(await preview([path])).files[0].title, 'Take 1')
  const made = async () => (fine(await run(book, [path, path], null)) as { made: { title: string }[] }).made.map(({ title }) => title)
  // The first import uses what the preview read, so both chapters are "Take 1". That reading
  // serves one import only: the next reads anew, and once for both mentions of the path, hence
  // "Take 2" twice.
  assert.deepEqual([await made(), await made()], [['Take 1', 'Take 1'], ['Take 2', 'Take 2']])
  const control = new AbortController()
  const given = run(book, [path, file('b.take', 'for ever')], null, control.signal)
  // The abort has to come while the worker is inside the loop, and the line in the log is the sign
  // that it is.
  await until('the long one', () => readLog('maps.takes')!.includes('reads on and on'))
  control.abort()
  assert.deepEqual(await given, { error: { code: 'stopped' }, file: 'b.take' })
  // A loop that does not yield cannot be interrupted from within, so giving up the import has to
  // end the worker's process.
  assert.equal(workerRuns('maps.takes'), false)
})

test('an add-on writes the book it is handed, and a file that stands survives whatever goes wrong', async () => {
  // The four writers stand for a good text, bytes that are a view into a larger buffer, an answer
  // of the wrong type, and a writer that does not come back.
  host.addon('maps.stage', { worker: true, needs: [need('writing:read')] }, { 'worker.js': `
    const format = (id, write) => addon.writing.exports.format({ id, label: 'Stage', icon: 'theaters', ext: 'stage', write })
    format('model', book => JSON.stringify(book))
    format('bytes', () => new Uint8Array([0, 1, 2, 3]).subarray(1, 3))
    format('number', () => 7)
    format('hangs', () => { for (;;); })
  ` })
  fine(writeTree(book, [{ type: 'chapter', id: 'one', title: 'One' }]))
  // The run marked x and the note "secret" are there to be left out: neither may turn up in the
  // model handed to the add-on.
  fine(writeChapter(book, 'one', { ...docOf(), blocks: [{ runs: [{ t: 'Snow' }, { t: ' fell', x: true }, { t: '\uFFFC', o: 'n' }] }], footnotes: [{ id: 'n', runs: [{ t: 'Indeed.' }] }], notes: [{ id: 'k', text: 'secret', page: 0, x: 0, y: 0 }] } as any, 0))
  fine(await setBook(book, { languages: ['en-US'], typeset: { lineHeight: 1.5 } }))
  const target = file('Snow.stage', 'what stood there')
  const job = (signal = new AbortController().signal): Job => ({ signal, tell() {} })
  // Learns the formats before each export, because several steps here end the worker and its
  // formats go with it.
  const write = async (name: string, signal?: AbortSignal) => {
    await learnFormats('maps.stage')
    return toFormat(book, { format: `maps.stage/${name}` }, target, job(signal))
  }
  assert.deepEqual(await write('number'), { error: { code: 'addon', name: 'Atlas' } })
  assert.match(readLog('maps.stage')!, /format "number" wrote no file: write\(\) answered no bytes/)
  const control = new AbortController()
  const given = write('hangs', control.signal)
  setTimeout(() => control.abort(), 500)
  // An abort by the author comes back as cancelled, not as an error, and is logged as information.
  assert.deepEqual(await given, { cancelled: true })
  assert.match(readLog('maps.stage')!, /INFO {2}worker format "hangs" wrote no file: the author gave it up/)
  // Ending the worker also removed its other formats, so even "model" is unknown until they are
  // learned again.
  assert.deepEqual([workerRuns('maps.stage'), formatOf('maps.stage/model')], [false, null])
  // Once it runs: one that is started after its add-on went would hang until the host's own limit.
  await learnFormats('maps.stage')
  const gone = write('hangs')
  setTimeout(drop, 1000, 'maps.stage')
  // The worker went without an abort by the author, so this time the add-on is named as having
  // failed.
  assert.deepEqual(await gone, { error: { code: 'addon', name: 'Atlas' } })
  // A wrong answer, an abort and a lost worker lie behind, and the old content still stands.
  assert.equal(readFileSync(target, 'utf8'), 'what stood there')

  assert.deepEqual(await write('bytes'), { file: target, missing: 0 })
  // The view covers the second and third of four bytes. Writing its whole buffer would give 0, 1,
  // 2, 3 instead.
  assert.deepEqual([...readFileSync(target)], [1, 2])
  await write('model')
  // What is not picked out is gathered in said and one and compared whole below, so a field added
  // to the model makes those comparisons fail.
  const { documents: [{ head, blocks, footnotes, ...one }], typeset, ...said } = JSON.parse(readFileSync(target, 'utf8'))
  assert.deepEqual(said, { title: 'Band eins', subtitle: '', author: 'A. Thor', kind: 'book', languages: ['en-US'] })
  assert.deepEqual([typeset.page, typeset.lineHeight, head], [[170, 240], 1.5, [{ text: 'One', kind: 'title' }]])
  // The run marked x is gone, while the placeholder of the footnote keeps its place behind "Snow".
  assert.deepEqual(blocks, [{ runs: [{ t: 'Snow' }, { t: '\uFFFC', o: 'n' }] }])
  assert.deepEqual(footnotes, [{ id: 'n', number: 1, runs: [{ t: 'Indeed.' }] }])
  assert.deepEqual(one, { id: 'one', title: 'One', role: null, unnumbered: false, number: 1, elements: [] })
  // No temporary file may be left beside the target, neither from the exports that failed nor from
  // those that went through.
  assert.deepEqual(readdirSync(room.root).filter(name => name.endsWith('.tmp')), [])
  // An object with a length is not enough to pass as bytes.
  assert.throws(() => bytesOf({ length: 3 }), /answered no bytes/)
  assert.ok(existsSync(target))
})
