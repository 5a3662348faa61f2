import { closeSync, existsSync, fsyncSync, linkSync, mkdirSync, openSync, renameSync as rename, statSync, unlinkSync, writeFileSync } from 'node:fs'
import { mkdir, stat } from 'node:fs/promises'
import { dirname } from 'node:path'
import { mustAnswer } from './reach'
import { PICTURE_MOST, readRegular } from './regular'

// Every file the program owns is written here: beside its target, flushed, then moved into place. A power cut,
// a full disk or a refused rename leaves the old file whole. All of it is synchronous, because the last writes
// happen while a window closes and have no later turn to go on in.

/** What a synchronising client or a virus scanner answers while it holds a file: tried again, it passes. */
const HELD = ['EPERM', 'EBUSY', 'EACCES']
const WAITS = [20, 40, 80, 160, 320]

/** The system's error kind ("ENOSPC", "ENOENT"), or undefined for anything that is no error of the system. */
export function errorKind(error: unknown): string | undefined {
  return error instanceof Error ? (error as NodeJS.ErrnoException).code : undefined
}

/**
 * Moves a file or folder; a file at the destination is replaced. Where another program holds it, tries again
 * for about 620 ms. Throws the last attempt's error.
 */
export const renameSync = (from: string, to: string): void => void renameWhile(() => true, from, to)

/** The same while `may` says so. It is asked before every attempt: whoever held the file may have written it. */
function renameWhile(may: () => boolean, from: string, to: string): boolean {
  for (let attempt = 0; ; attempt++) {
    if (!may()) return false
    try {
      rename(from, to)
      return true
    } catch (error) {
      if (!HELD.includes(errorKind(error) ?? '') || attempt === WAITS.length) throw error
      block(WAITS[attempt])
    }
  }
}

/**
 * Writes text (as UTF-8) or bytes so that the target is the old file or the whole new one, never part of one.
 * Throws the system's error, the target then stays as it was. With `fresh` a file that stands is never
 * replaced: the answer is false where the name was taken, else true.
 */
export function writeFile(file: string, data: string | Uint8Array, fresh = false): boolean {
  if (!fresh) return replaceFile(file, data, () => true)
  const temporary = `${file}.${process.pid}.tmp`
  layFlushed(temporary, () => data)
  try {
    return layFresh(temporary, file)
  } catch (error) {
    removeQuietly(temporary)
    throw error
  }
}

/**
 * Writes a file as `writeFile` does, but only over the one the caller knows: `still` is asked when nothing is left to do
 * but to move the new file, which lies beside it, into place. Answers false where it is another one by then, which stays.
 */
export function replaceFile(file: string, data: string | Uint8Array, still: (temporary: string) => boolean): boolean {
  const temporary = `${file}.${process.pid}.tmp`
  layFlushed(temporary, () => data)
  try {
    const replaced = renameWhile(() => still(temporary), temporary, file)
    if (!replaced) removeQuietly(temporary)
    return replaced
  } catch (error) {
    removeQuietly(temporary)
    throw error
  }
}

/** Copies a file that the author chose to a temporary path and flushes it there; moving it into place is the caller's next step. */
export function copyBeside(source: string, temporary: string): void {
  layFlushed(temporary, () => readRegular(source, PICTURE_MOST, true))
}

/** Waits until it is so, for about 620 ms at most, and answers whether it is: another program may hold a file or be laying it. */
export function awaitUntil(so: () => boolean): boolean {
  for (const wait of WAITS) {
    if (so()) return true
    block(wait)
  }
  return so()
}

let isHome = (_folder: string): boolean => false
/**
 * Says which folders only their maker makes. A write that comes after one of them was taken away fails: a half-empty one in its
 * place would meet the real one when that comes back.
 */
export const neverOnTheWay = (home: typeof isHome): void => { isHome = home }

/**
 * Makes a folder with all that are missing above it; throws before one that `not` names. Node's own way of doing so never comes
 * to an end where a place answers that nothing is there and lets nothing be made, as a share in the network does that is not
 * connected.
 */
export function makeFolder(folder: string, not = (_folder: string): boolean => false): void {
  const stands = () => statSync(folder, { throwIfNoEntry: false })?.isDirectory()
  if (stands()) return
  if (not(folder)) throw Object.assign(new Error(`ENOENT: the folder has gone, '${folder}'`), { code: 'ENOENT' })
  if (dirname(folder) !== folder) makeFolder(dirname(folder), not)
  try {
    mkdirSync(folder)
  } catch (error) {
    if (!stands()) throw error
  }
}

/** The same without holding anybody up. */
export async function makeFolderLater(folder: string): Promise<void> {
  const stands = () => stat(folder).then(found => found.isDirectory(), () => false)
  if (await stands()) return
  if (dirname(folder) !== folder) await makeFolderLater(dirname(folder))
  await mkdir(folder).catch(async error => { if (!await stands()) throw error })
}

/** Moves a broken file aside to the first free name of `.bak`, `.bak1`, `.bak2` … and answers where it lies now. */
export function rescue(file: string): string {
  let aside = `${file}.bak`
  for (let count = 1; existsSync(aside); count++) aside = `${file}.bak${count}`
  renameSync(file, aside)
  return aside
}

/**
 * Lays a new file with these bytes and flushes it to the disk. One that stands there is taken away first and
 * never written into: it may be a second name of a file laid down earlier.
 */
function layFlushed(temporary: string, bytes: () => string | Uint8Array): void {
  mustAnswer(temporary)
  makeFolder(dirname(temporary), isHome)
  removeQuietly(temporary)
  try {
    const data = bytes()
    const handle = openSync(temporary, 'wx')
    try {
      writeFileSync(handle, data)
      fsyncSync(handle)
    } finally {
      closeSync(handle)
    }
  } catch (error) {
    removeQuietly(temporary)
    throw error
  }
}

/** Gives a finished temporary its name, unless a file has it: another device may have written that one. */
function layFresh(temporary: string, file: string): boolean {
  try {
    linkSync(temporary, file)
    return true
  } catch (error) {
    if (errorKind(error) === 'EEXIST') return false
    return layWithoutLink(temporary, file)
  } finally {
    removeQuietly(temporary)
  }
}

/** For volumes that keep no hard links: an empty file takes the name, then the finished one replaces it. */
function layWithoutLink(temporary: string, file: string): boolean {
  if (!takeName(file)) return false
  try {
    renameSync(temporary, file)
    return true
  } catch (error) {
    removeQuietly(file)
    throw error
  }
}

function takeName(file: string): boolean {
  try {
    closeSync(openSync(file, 'wx'))
    return true
  } catch (error) {
    if (errorKind(error) === 'EEXIST') return false
    throw error
  }
}

function removeQuietly(file: string): void {
  try {
    unlinkSync(file)
  } catch {}
}

function block(ms: number): void {
  Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, ms)
}
