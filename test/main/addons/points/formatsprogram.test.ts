/*
 * Drives one add-on's import and export through the program's real windows, as an author would. A
 * dropped file becomes chapters in a book that already has one, and the export then writes old and
 * new chapters together, so the later steps rest on the earlier ones. A reader and a writer that
 * throw show what the author is told, and that the cause goes to the add-on's own log.
 */
import assert from 'node:assert/strict'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { until } from '../../../kit/hands'
import { openDesk } from '../host/add'

const ID = 'my.stage'
/**
 * The writer joins documents with "=" and their heads and lines with "|", and the reader takes the
 * same signs apart. The book's title is written first, as a part of its own. An act without "|"
 * has no lines and is refused, which is what "Broken.play" relies on.
 */
const STAGE = {
  'addon.json': { title: 'Stage', worker: true, needs: ['writing:read', 'writing:write'] },
  'worker.js': `
    const { exports: out, imports } = addon.writing
    const play = { icon: 'theaters', ext: 'play' }
    out.format({ ...play, id: 'play', label: { de: 'Theaterstück', en: 'Stage play' }, write: ({ title, documents }) =>
      [title, ...documents.map(({ head, blocks }) => [...head, ...blocks.map(({ runs }) => ({ text: runs.map(({ t }) => t).join('') }))].map(({ text }) => text).join('|'))].join('=') })
    out.format({ ...play, id: 'lost', label: 'Lost play', write: () => { throw new Error('no such scene') } })
    imports.format({ ext: 'play', label: { de: 'Theaterstück', en: 'Stage play' }, read: bytes => new TextDecoder().decode(bytes).split('=').map(act => {
      const [title, ...lines] = act.split('|')
      if (!lines.length) throw new Error('an act without lines')
      return { title, role: title === 'Prologue' ? 'prologue' : null, blocks: lines.map(t => ({ runs: [{ t }] })) }
    }) })`,
}

test('a file of an add-on comes in as chapters, and the book leaves in its format', async t => {
  const { program, working, picture } = await openDesk(t, { [ID]: STAGE })
  const dialog = program.page('dialog')
  const strip = (said: string) => working.waitFor(said => document.querySelector('#strip:not([hidden])')?.textContent?.startsWith(said), said)
  // The pattern crosses to the page as its source text and is built again there. The notice is
  // closed afterwards, and the wait until it is gone keeps it from being taken for the next
  // dialog.
  const notice = async (said: RegExp) => {
    await dialog.waitFor(said => new RegExp(said).test(document.querySelector('.dlg-text')?.textContent ?? ''), said.source)
    await picture(`notice ${said.source.slice(0, 12)}`)
    await dialog.click('.dlg-buttons > :first-child')
    await program.gone('dialog')
  }
  // Entries are looked for 60 ms after the click, to give the menu time to open. If the label is
  // not there, the answer is false and until tries the whole click again.
  const menu = (label: string) => until('the menu', async () => {
    await working.click('#menubar button:nth-child(2)')
    return working.run(label => new Promise(done => setTimeout(() => {
      const entry = [...document.querySelectorAll<HTMLElement>('.fl-entry')].find(entry => entry.querySelector('.fl-label')!.textContent === label)
      entry?.click()
      done(entry !== undefined)
    }, 60)), label)
  })
  const file = (name: string, text: string) => { const path = join(program.data, name); writeFileSync(path, text); return path }

  await working.drop('.workspace', [file('Snow.play', 'Prologue|Hark.=Act one|It snows.|Exeunt.')])
  await program.shown('dialog')
  // Only the documents of the file are listed, under their own titles.
  assert.deepEqual(await dialog.run(() => [...document.querySelectorAll('.coming .named')].map(row => row.textContent)), ['Prologue', 'Act one'])
  assert.match(await dialog.read('.dlg-content'), /Stage play is a format from the add-on Stage\./)
  await picture('import')
  await dialog.click('.btn.primary')
  await strip('2 documents imported')
  await working.waitFor(() => document.querySelector('.stack')?.textContent?.includes('Hark.'))

  await menu('Import')
  await program.pick(file('Broken.play', 'Act one'))
  await notice(/“Broken.play” could not be read with the add-on Stage. Nothing was created/)

  const ask = async (tile: string, target: string) => {
    await menu('Export')
    await program.shown('dialog')
    // The id of the tile holds the dot and the slash of "my.stage/play", and both have to be
    // escaped in a selector.
    await dialog.click(`#ex-my\\.stage\\/${tile}`)
    await picture(`export ${tile}`)
    await dialog.click('.btn.primary')
    await program.pick(target)
  }
  const out = join(program.data, 'Out.play')
  await ask('play', out)
  await strip('Out.play exported')
  // The book "Snow" and its chapter "One" were there before; the two imported acts follow in the
  // order of their file.
  assert.equal(readFileSync(out, 'utf8'), 'Snow=One|It snowed.=Prologue|Hark.=Act one|It snows.|Exeunt.')
  await ask('lost', join(program.data, 'Lost.play'))
  await notice(/The add-on Stage could not write the file/)
  // A failed export leaves no empty or half-written file at the target.
  assert.equal(existsSync(join(program.data, 'Lost.play')), false)
  const log = () => readFileSync(join(program.data, `logs/addons/${ID}.log`), 'utf8')
  await until('the log', () => /import "\.play" read no document: an act without lines[^]*format "lost" wrote no file: no such scene/.test(log()))
  // The failures of an add-on may not show up in the program's log.
  assert.doesNotMatch(program.log(), /failed|Error:/)
})
