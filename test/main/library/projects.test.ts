/*
 * Checks how the library makes, lists, renames, moves and removes projects, and how these calls
 * behave when the list or a folder is broken, missing or spelled differently. Most checks work on
 * real folders and compare the answers with what lies on disk. The library, the settings and the
 * undo steps are shared by the whole process, so each test begins with a new room, freshly loaded
 * settings and no steps.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, readdirSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, test } from 'node:test'
import {
  addProject, createProject, folderTaken, idOf, known, listProjects, relocateProject, removeProject, renameProject, setProject,
} from '../../../src/main/library'
import { steps, load, put, walkSteps } from '../../../src/main/settings'
import { codeOf, fine, json, openRoom } from './room'

let room: ReturnType<typeof openRoom>
const make = (name: string) => fine(createProject({ name, author: 'A. Thor', parent: join(room.root, 'work') })).dir
/**
 * A project that cannot be read has no name and shows up by its error code instead, so 'missing'
 * in a result stands for a listed project whose folder is gone.
 */
const names = () => listProjects().map(project => project.name ?? project.broken)

beforeEach(() => {
  room = openRoom()
  load(join(room.root, 'data'))
  steps.clear()
})

test('a project is made, named anew, found again, and each step taken back', async () => {
  const dir = make('Roman')
  assert.deepEqual(readdirSync(dir).sort(), ['books', 'project.json'])
  // deepEqual on the keys compares their order too, so this also fixes the order in which the
  // fields are written.
  assert.deepEqual(Object.keys(json(dir, 'project.json')), ['format', 'name', 'author', 'created', 'modified'])
  // The new name holds characters that not every system allows in a folder's name. Only the name
  // in the project changes, and the folder stays where it was.
  fine(renameProject(dir, 'Was: nun?'))
  const [listed] = listProjects()
  assert.deepEqual([listed.dir, listed.name, listed.author, listed.broken, listed.books, listed.cover], [dir, 'Was: nun?', 'A. Thor', null, 0, null])

  // Two steps lie on the stack, the making and above it the renaming. The first undo gives the old
  // name back, and the second takes the project off the list.
  assert.notEqual(await steps.undo(), false)
  assert.deepEqual(names(), ['Roman'])
  assert.notEqual(await steps.undo(), false)
  assert.deepEqual(names(), [])
  assert.ok(existsSync(dir), 'taking back the making leaves the folder')
  await steps.redo()
  assert.deepEqual(names(), ['Roman'])
})

test('the project the author is writing in stays in the library when its making is taken back', async () => {
  const dir = make('Roman')
  put({ lastPlace: { project: dir, book: null } })
  // Nothing was taken back, and so nothing is said to be.
  assert.equal(await walkSteps('undo'), false)
  assert.ok(known(dir))
})

test('a folder made again where a missing project was listed stands there once', () => {
  const dir = make('Roman')
  // With the folder moved away its entry stays in the list as missing. Making the project again at
  // the same path has to take over that entry and not add another beside it.
  renameSync(dir, `${dir} alt`)
  assert.deepEqual(names(), ['missing'])
  assert.equal(make('Roman'), dir)
  assert.deepEqual(names(), ['Roman'])
})

test('a list that does not read is moved aside and never written over', () => {
  const list = join(room.root, 'data/library.json')
  mkdirSync(join(room.root, 'data'), { recursive: true })
  // The text breaks off within the JSON. It reads as an empty library, but the file must survive
  // under another name once a new list is written.
  writeFileSync(list, '{"projects": ["/a/b", ')
  assert.deepEqual(names(), [])
  make('Roman')
  assert.deepEqual(names(), ['Roman'])
  assert.ok(existsSync(`${list}.bak`))
})

test('a list that breaks or goes missing while the program runs costs no project', () => {
  const dir = make('Roman')
  const list = join(room.root, 'data/library.json')
  writeFileSync(list, '')
  // The list on disk is empty by now, so the answer comes from what the process still knows. The
  // next project made has to write that knowledge back, old entries included.
  assert.ok(known(dir))
  make('Neu')
  rmSync(list)
  assert.ok(known(dir))
  make('Dritter')
  assert.deepEqual(names().sort(), ['Dritter', 'Neu', 'Roman'])
})

test('what cannot be made answers why, and leaves nothing behind', () => {
  make('Roman')
  const parent = join(room.root, 'work')
  const cases: [object, string][] = [
    [{ name: 'Roman', parent }, 'exists'],
    [{ name: ' ', parent }, 'empty'],
    [{ name: 'a/b', parent }, 'char'],
    [{ name: 'Neu' }, 'noParent'],
    [{ name: 'Neu', parent: join(parent, 'Roman/project.json') }, 'noParent'],
  ]
  for (const [fields, code] of cases) assert.equal(codeOf(createProject(fields)), code)

  // The list cannot be written: its folder is a file.
  const data = join(room.root, 'data')
  renameSync(data, `${data} alt`)
  writeFileSync(data, '')
  assert.equal(codeOf(createProject({ name: 'Neu', author: '', parent })), 'write')
  // The folder for the new project must be gone again when the list could not take it up.
  // Otherwise its name would be taken by a project that nobody sees.
  assert.deepEqual(readdirSync(parent), ['Roman'])
  assert.equal(folderTaken(parent, 'Roman'), true)
  assert.equal(folderTaken(parent, 'Neu'), false)
})

test('a folder is one project however it is spelled', () => {
  const dir = make('Roman')
  // Where the system keeps capitals apart, no folder stands at this spelling, and still it counts
  // as the same project with the same id.
  const other = `${dir.toUpperCase()}/`
  assert.ok(known(other))
  assert.equal(idOf(other), idOf(dir))
  assert.deepEqual(addProject(`${dir}/`), { dir, duplicate: true })
  assert.equal(codeOf(addProject(join(room.root, 'bin'))), 'noProject')

  const moved = `${dir} neu`
  renameSync(dir, moved)
  assert.deepEqual(relocateProject(dir, moved), { dir: moved })
  assert.deepEqual(listProjects().map(project => project.dir), [moved])
  // After the move the old path is no longer in the list, so there is nothing left to move.
  assert.equal(codeOf(relocateProject(dir, moved)), 'unknown')
})

test('projects whose names differ in their capitals alone are two where the system keeps them apart', async t => {
  const dir = make('Herbst')
  // If the lower-case path already exists, the system treats both spellings as one folder, and two
  // such projects cannot be made.
  if (existsSync(join(dir, '../herbst'))) return t.skip('the system does not')
  const other = make('herbst')
  assert.deepEqual(names().sort(), ['Herbst', 'herbst'])
  // Finding a project in spite of its capitals must not go so far that the twin is removed with
  // it, or in its place.
  assert.deepEqual(await removeProject(dir, true), { dir, trashed: true })
  assert.deepEqual([names(), known(other)], [['herbst'], true])
})

test('a project leaves the library alone, or with its folder', async () => {
  const kept = make('Bleibt')
  const gone = make('Geht')
  // Forgets the two makings, so that the undo below can only concern the removal.
  steps.clear()
  assert.deepEqual(await removeProject(kept, false), { dir: kept, trashed: false })
  assert.deepEqual(names(), ['Geht'])
  await steps.undo()
  assert.deepEqual(names().sort(), ['Bleibt', 'Geht'])

  room.refuseBin(true)
  // A refused bin must leave the project listed, since the same call has to find it again below.
  assert.equal(codeOf(await removeProject(gone, true)), 'trash')
  room.refuseBin(false)
  assert.deepEqual(await removeProject(gone, true), { dir: gone, trashed: true })
  assert.deepEqual(room.binned(), ['Geht'])
  assert.equal(steps.back.length, 0, 'nothing comes back out of the bin')
})

test('fields are written whole or not at all', () => {
  const dir = make('Roman')
  steps.clear()
  // The name alone would be valid, but the author is not a text, and one bad field refuses the
  // whole call.
  assert.equal(codeOf(setProject(dir, { name: 'Neu', author: null })), 'field')
  // Every plain object inherits something called constructor, so a careless look into a table of
  // fields would take it for a known one.
  assert.equal(codeOf(setProject(dir, { constructor: 'x' })), 'field')
  assert.equal(codeOf(setProject(dir, { name: ' ' })), 'empty')
  // A value that is the same as before changes nothing, has nothing to give back and leaves no
  // step to undo.
  assert.deepEqual(fine(setProject(dir, { name: 'Roman' })).back, {})
  assert.deepEqual([json(dir, 'project.json').name, steps.back.length], ['Roman', 0])
  mkdirSync(join(room.root, 'fremd'))
  assert.equal(codeOf(setProject(join(room.root, 'fremd'), { name: 'Neu' })), 'unknown')
})
