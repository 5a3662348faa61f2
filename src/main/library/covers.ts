import { existsSync, unlinkSync, utimesSync } from 'node:fs'
import { dirname, extname, join, resolve } from 'node:path'
import { messageOf, type Failure, type Or } from '../../common/records'
import { turns } from '../../common/turns'
import { copyBeside, isFile, PICTURE_MOST, readRegular, renameSync, writeFile, writeJson } from '../files'
import { doing, steps, type Step } from '../settings'
import { mtimeOf, readRow, refuse, unreadable, type Row } from './disk'
import { nameOf, stamp } from './fields'
import { ground } from './ground'
import { known, knownBook, recordFile } from './list'
import { pictureTypeOf } from './picturesize'

// A cover is a copy beside its record, which names it. The author's own file is never touched. What a new cover
// displaces goes to the recycle bin, and the step back holds its bytes, because nothing comes out of the bin again.

/** What a cover's file may end in. */
const COVER_TYPES = ['.jpg', '.jpeg', '.png', '.webp']
/** The names of the program's own copies; only these are held for a way back or binned. */
const isOurs = (name: unknown): name is string => COVER_TYPES.some(type => name === `cover${type}`)

/** The cover's file of a project or volume folder, or null where its record names none that stands there. */
function coverFile(dir: string, cover: unknown): string | null {
  if (typeof cover !== 'string' || !cover || !COVER_TYPES.includes(extname(cover).toLowerCase())) return null
  const file = resolve(dir, cover)
  return dirname(file) === resolve(dir) && isFile(file) ? file : null
}

/** The files behind the addresses that went out. */
const addressed = new Map<string, string>()

/** Where a window loads the cover from. The file's time goes with it: a new picture under the old name is a new address. */
export function coverAddress(dir: string, cover: unknown): string | null {
  const file = coverFile(dir, cover)
  if (!file) return null
  const address = `${ground.address(file)}?${Math.round(mtimeOf(file))}`
  addressed.set(address, file)
  return address
}

/** The file of a cover by the address a window was given, or null. */
export function coverAt(address: unknown): string | null {
  const file = typeof address === 'string' && addressed.get(address)
  return file && isFile(file) ? file : null
}

interface CoverStep extends Step { kind: 'cover'; dir: string; cover: string | null; bytes: Uint8Array | null }

interface Place { dir: string; file: string; volume: boolean }

/** The record beside which a folder's cover lies, or null for a folder that is neither volume nor project. */
function recordIn(dir: unknown): Place | null {
  if (knownBook(dir)) return { dir, file: recordFile(dir), volume: true }
  return known(dir) ? { dir, file: join(dir, 'project.json'), volume: false } : null
}

const namedIn = (record: Row): string | null => typeof record.cover === 'string' && record.cover ? record.cover : null

/** The step back to the cover a record names now, its picture held whole. */
function wayBack(dir: string, record: Row): CoverStep {
  const cover = namedIn(record)
  return { kind: 'cover', dir, cover, bytes: isOurs(cover) ? bytesOf(join(dir, cover)) : null, name: nameOf(record) }
}

function bytesOf(file: string): Uint8Array | null {
  try {
    return readRegular(file, PICTURE_MOST)
  } catch {
    return null
  }
}

// Covers wait for the recycle bin. They change one after another, so that two never share a name on their way.
const inTurn = turns()

const binIfThere = async (file: string) => { if (existsSync(file)) await ground.system.bin(file) }
/** Bins the copy a record no longer names, in a turn of its own: nobody waits for it or hears of a refusal. */
function binAfter({ dir, file }: Place, cover: string | null): void {
  if (!isOurs(cover)) return
  void inTurn(async () => {
    if (readRow(file)?.cover !== cover) await binIfThere(join(dir, cover))
  }).catch(() => {})
}

const temporaryOf = (file: string) => `${file}.${process.pid}.tmp`

function dropQuietly(file: string): void {
  try {
    unlinkSync(file)
  } catch {}
}

/** Where a volume's cover lies, or null where it has none. */
export const bookCover = (bookDir: string): string | null => coverFile(bookDir, readRow(recordFile(bookDir))?.cover)

/** Makes a picture the cover of a project or volume. */
export const setCover = (dir: unknown, source: unknown) => inTurn(() => layCover(dir, source))

async function layCover(dir: unknown, source: unknown): Promise<Or<{ dir: string; cover: string }>> {
  const place = recordIn(dir)
  if (!place) return refuse('unknown')
  if (typeof source !== 'string' || !source) return refuse('noImage')
  let type
  try {
    type = pictureTypeOf(source)
  } catch (error) {
    return refuse('copy', error)
  }
  if (!type) return refuse('noImage')
  const before = readRow(place.file)
  if (!before) return unreadable(place.file)

  const cover = `cover${type}`
  const target = join(place.dir, cover)
  const temporary = temporaryOf(target)
  const giveUp = (code: string, error?: unknown): Failure => {
    dropQuietly(temporary)
    return refuse(code, error)
  }
  try {
    copyBeside(source, temporary)
  } catch (error) {
    return giveUp('copy', error)
  }
  const back = wayBack(place.dir, before)
  // The author may choose the very picture that lies under the name already.
  const isTarget = resolve(source) === resolve(target)
  const restore = () => { if (!isTarget) putBack(target, back) }
  try {
    if (!isTarget) await binIfThere(target)
  } catch (error) {
    return giveUp('trash', error)
  }
  // From here on the picture that stood there is only held in memory: what cannot be finished puts it back.
  try {
    renameSync(temporary, target)
  } catch (error) {
    restore()
    return giveUp('copy', error)
  }
  try {
    // The copy may have kept the time of its source, and the cover's address lives by it.
    utimesSync(target, new Date(), new Date())
  } catch {}
  // The record may have been written while the bin was at work.
  const record = readRow(place.file)
  try {
    if (record) writeJson(place.file, { ...record, cover, ...(place.volume ? { modified: stamp() } : {}) })
  } catch (error) {
    restore()
    return refuse('write', error)
  }
  if (!record) {
    restore()
    return unreadable(place.file)
  }
  steps.push(back)
  binAfter(place, back.cover)
  return { dir: place.dir, cover }
}

/** Lays the picture a record names under its name again, or takes away one that it does not name. */
function putBack(target: string, { dir, cover, bytes }: CoverStep): void {
  try {
    if (cover !== null && bytes && join(dir, cover) === target) writeFile(target, bytes)
    else dropQuietly(target)
  } catch (error) {
    console.warn(`A cover could not be put back: ${messageOf(error)}`)
  }
}

/** Takes the cover off a project or volume. */
export const clearCover = (dir: unknown) => inTurn(() => takeCover(dir))

async function takeCover(dir: unknown): Promise<Or<{ dir: string }>> {
  const place = recordIn(dir)
  if (!place) return refuse('unknown')
  const record = readRow(place.file)
  if (!record) return unreadable(place.file)
  const back = wayBack(place.dir, record)
  try {
    writeJson(place.file, { ...record, cover: null })
  } catch (error) {
    return refuse('write', error)
  }
  if (back.cover !== null) steps.push(back)
  binAfter(place, back.cover)
  return { dir: place.dir }
}

doing<CoverStep>('cover', step => inTurn(async () => {
  const place = recordIn(step.dir)
  // As with a step of fields whose folder is gone.
  if (!place) return { ...step, dir: '', bytes: null, idle: true }
  const before = readRow(place.file)
  if (!before) return false
  const ahead = wayBack(place.dir, before)
  const target = step.cover !== null && step.bytes ? join(place.dir, step.cover) : null
  if (target && !await layBack(target, step.bytes!)) return false
  const record = readRow(place.file)
  try {
    if (!record) throw new Error('its record does not read')
    writeJson(place.file, { ...record, cover: step.cover })
  } catch (error) {
    console.warn(`A cover could not be taken back: ${messageOf(error)}`)
    if (target) putBack(target, ahead)
    return false
  }
  // The copy that is no longer named stays: the way forward needs it under its name.
  return ahead
}))

/** Puts a held picture under its name again; what stands there goes to the bin. */
async function layBack(target: string, bytes: Uint8Array): Promise<boolean> {
  const temporary = temporaryOf(target)
  try {
    writeFile(temporary, bytes)
    await binIfThere(target)
    renameSync(temporary, target)
    return true
  } catch (error) {
    console.warn(`A cover could not be moved out of the way: ${messageOf(error)}`)
    dropQuietly(temporary)
    return false
  }
}
