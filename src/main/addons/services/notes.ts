import { statSync } from 'node:fs'
import { dirname, join } from 'node:path'
import type { Plain } from '../../../common/port'
import { isRow } from '../../../common/row'
import { messageOf } from '../../../common/records'
import { errorKind, rescue, standing, writeJson } from '../../files'
import { known, knownBook } from '../../library'
import { openPlace } from '../../settings'
import { serves, tell, type Act } from '../host'
import { bookSettingsOf, usable } from '../packages'
import { askWorking } from './asking'
import { askedInBook, openProject } from './place'

// What an add-on notes down about a project or a volume lies in that folder and goes wherever it goes. It is the add-on's
// value as JSON and nothing around it.

/** The most a note weighs as compact JSON, in bytes. */
const MOST = 1024 * 1024

type Where = (act: Act) => Promise<string>

const projectAt: Where = async act => {
  const project = await openProject(act)
  if (!known(project)) throw new Error(`addon:${act} cannot be answered: that project is not one this program knows`)
  return project
}
const bookAt: Where = async act => {
  const { book } = await askedInBook(act)
  if (!knownBook(book)) throw new Error(`addon:${act} cannot be answered: that book is not one this program knows`)
  return book
}

function fileOf(folder: string, id: string): string {
  if (!usable(id)) throw new Error('addon store: that name does not make a file in the addons folder')
  return join(folder, 'addons', `${id}.json`)
}

function read(act: Act, file: string): unknown {
  layDue(file)
  const { state, value: note } = standing(file)
  if (state !== 'sound' && state !== 'missing') throw new Error(`addon:${act} cannot be answered: that file is there and would not read`)
  return note ?? null
}

/** Refuses what JSON cannot hold, and too much of it. */
function weigh(act: Act, value: unknown): void {
  let text: string | undefined
  try {
    text = JSON.stringify(value)
  } catch {
    throw new TypeError(`addon:${act} wants something JSON can hold — no cycles, no functions`)
  }
  if (text === undefined) throw new TypeError(`addon:${act} wants something JSON can hold; \`undefined\` is not a value`)
  const bytes = Buffer.byteLength(text)
  if (bytes > MOST) throw new RangeError(`addon:${act}: ${bytes} bytes, and ${MOST} is the most`)
}

/** So long a note rests once it was written, in ms: a write waits for the disk, and the whole program with it. */
const REST = 100

interface Due { act: Act; value: unknown; settle: ((fault?: unknown) => void)[] }
/** The notes that rest, with what came for each meanwhile: only the last of that is written, and all who wrote hear of it. */
const due = new Map<string, Due | null>()

function write(act: Act, file: string, value: unknown): Promise<void> {
  return new Promise((done, failed) => {
    const rests = due.has(file)
    due.set(file, { act, value, settle: [...due.get(file)?.settle ?? [], fault => fault ? failed(fault) : done()] })
    if (!rests) layDue(file)
  })
}

function layDue(file: string): void {
  const note = due.get(file)
  if (!note) return
  due.set(file, null)
  setTimeout(() => due.get(file) ? layDue(file) : due.delete(file), REST).unref()
  let fault: unknown
  try {
    // Where the project or volume has gone, none of its folders comes back.
    statSync(dirname(dirname(file)))
    // What does not read stays beside the new note.
    if (!['sound', 'missing'].includes(standing(file).state)) rescue(file)
    writeJson(file, note.value)
  } catch (error) {
    fault = new Error(`addon:${note.act} could not write that file: ${errorKind(error) ?? 'unknown'}`)
  }
  for (const settle of note.settle) settle(fault)
}
process.once('exit', () => { for (const file of due.keys()) layDue(file) })

for (const [where, reads, writes] of [[projectAt, 'storeRead', 'storeWrite'], [bookAt, 'bookStoreRead', 'bookStoreWrite']] as const) {
  serves(reads, async id => read(reads, fileOf(await where(reads), id)))
  serves(writes, async (id, value) => {
    const file = fileOf(await where(writes), id)
    weigh(writes, value)
    await write(writes, file, value)
    return true
  })
}

// ---- What the author sets for a volume ----

serves('bookSettings', async id => {
  const book = await bookAt('bookSettings')
  try {
    return bookSettingsOf(id, book) ?? {}
  } catch (fault) {
    throw new Error(`addon:bookSettings cannot be answered: ${messageOf(fault)}`)
  }
})

/** Tells an add-on its values for a volume, where that is the open one. */
export async function tellBookTuned(dir: string, id: string, values: Plain): Promise<void> {
  if (openPlace().book === dir || await isOpen(dir)) tell(id, 'bookSettings', values)
}

/** Whether the working window has a volume open that the settings do not name. */
async function isOpen(dir: string): Promise<boolean> {
  const said = await askWorking('place')
  return isRow(said) && said.book === dir
}
