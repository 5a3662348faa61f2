/*
 * Saves, lists and drops the sources of a project and compares the answers with its sources.json.
 * Two kinds of refusal are told apart: null where the request itself does not fit, and false where
 * the file on disk may not be touched. Entries of a kind this program does not know are carried
 * along on each write, though they are not listed.
 */
import assert from 'node:assert/strict'
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { dropSource, listSources, saveSource } from '../../../src/main/library'
import { json, openRoom, volume } from './room'

const source = (id: string, author: string, year = '2020') => ({ id, kind: 'book', authors: [author], year })

test('a project keeps its sources in the order one looks through them', () => {
  const { root } = openRoom()
  const { project } = volume(root)
  const file = join(project, 'sources.json')
  assert.deepEqual([listSources(project), existsSync(file)], [[], false])
  // The id 'o' comes twice, and the later source replaces the earlier one, so Ohm is gone and Obst
  // remains.
  for (const one of [source('z', 'Zeh'), source('o', 'Ohm'), source('ö', 'Öhler'), source('o', 'Obst')]) assert.equal(saveSource(project, one), true)
  // Öhler stands right behind Obst, as a reader expects. Sorted by plain character codes it would
  // come after Zeh.
  assert.deepEqual(json(file).sources.map(({ key }: { key: string }) => key), ['Obst 2020', 'Öhler 2020', 'Zeh 2020'])
  // The three refusals are a source without its fields, a folder that is no project, and an id
  // that is not in the list.
  assert.deepEqual([saveSource(project, { id: 'x' }), saveSource(root, source('x', 'X')), dropSource(project, 'x')], [null, null, null])
  const spot = { book: 'b', chapter: 'c', source: 'z' }
  // A source still cited is kept, and the answer names the places that cite it. Places citing
  // other sources are left out and do not hold it back.
  assert.deepEqual(dropSource(project, 'z', [spot, { ...spot, source: 'o' }]), { used: [spot] })
  assert.equal(dropSource(project, 'z', [{ ...spot, source: 'o' }]), true)
  assert.deepEqual(listSources(project).map(({ id }) => id), ['o', 'ö'])
})

test('what another build or a broken disk left is never written over', () => {
  const { root } = openRoom()
  const { project } = volume(root)
  const file = join(project, 'sources.json')
  const kept = source('k', 'Kunze')
  // One text is no JSON, three are JSON of the wrong shape, and the last has a higher format
  // number although its sources look usual.
  for (const text of ['torn', 'null', '[]', '{"sources":{}}', JSON.stringify({ format: 2, sources: [kept] })]) {
    writeFileSync(file, text)
    assert.deepEqual([listSources(project), saveSource(project, kept), dropSource(project, 'k')], [[], false, false], text)
    assert.equal(readFileSync(file, 'utf8'), text)
  }
  const strange = { id: 's', kind: 'podcast', title: 'Of a later day' }
  writeFileSync(file, JSON.stringify({ format: 1, sources: [strange, kept] }))
  assert.equal(saveSource(project, source('a', 'Aal')), true)
  assert.deepEqual(json(file).sources.map(({ id }: { id: string }) => id), ['a', 'k', 's'])
  // The entry has to come back with each of its fields, those without meaning here included.
  assert.deepEqual(json(file).sources[2], strange)

  // A synchronising client has deleted the file, and takes its time to lay the newer one.
  rmSync(file)
  // Two and not three, as the podcast is kept but not listed. It is back in the file after the
  // next save.
  assert.equal(listSources(project).length, 2)
  assert.equal(saveSource(project, source('b', 'Bär')), true)
  assert.deepEqual(json(file).sources.map(({ id }: { id: string }) => id), ['a', 'b', 'k', 's'])
})
