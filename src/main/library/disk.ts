import { lstatSync, mkdirSync, readdirSync, rmSync, statSync } from 'node:fs'
import { basename } from 'node:path'
import { crc32 } from 'node:zlib'
import type { Plain } from '../../common/port'
import { messageOf, type Failure } from '../../common/records'
import { CHAPTER_MOST, readGiven, readRegular, renameSync, replaceJson } from '../files'

export type Row = Record<string, Plain>

export const isRow = (value: unknown): value is Row => typeof value === 'object' && value !== null && !Array.isArray(value)

/** A refusal by its code, with the system's message where an error stands behind it. */
export function refuse(code: string, error?: unknown): Failure {
  return { error: error === undefined ? { code } : { code, message: messageOf(error) } }
}

/** The refusal of a record that does not read; its message names the file. */
export const unreadable = (file: string): Failure => refuse('unreadable', basename(file))

/** The object a JSON file of a project holds, or null where there is none or it does not read. */
export function readRow(file: string, most?: number): Row | null {
  const value = readGiven(file, most)
  return isRow(value) ? value : null
}

export const isLink = (path: string): boolean => lstatSync(path, { throwIfNoEntry: false })?.isSymbolicLink() ?? false

/** The names in a folder, none where it cannot be listed. */
export function namesIn(folder: string): string[] {
  try {
    return readdirSync(folder)
  } catch {
    return []
  }
}

/** Makes a folder whole or not at all: it gets its name once `fill` has laid everything into it. Throws where it cannot. */
export function layFolder(folder: string, fill: (folder: string) => void): void {
  const temporary = `${folder}.${process.pid}.tmp`
  try {
    mkdirSync(temporary)
    fill(temporary)
    renameSync(temporary, folder)
  } catch (error) {
    rmSync(temporary, { recursive: true, force: true })
    throw error
  }
}

/** What `layFolder` leaves behind where the program is killed in the middle of it. */
export const isHalfMade = (name: string): boolean => /\.\d+\.tmp$/.test(name)

/**
 * When a file was last written: 0 only where none stands, and NaN, which equals no time, where that cannot be told. Some
 * disks count in whole seconds, a memory stick two at a time, and a sync client lays files with such times: two writings
 * within one would have the same. There the content settles the time within its second.
 */
export function mtimeOf(file: string): number {
  try {
    const found = statSync(file, { throwIfNoEntry: false })
    if (!found) return 0
    return found.mtimeMs % 1000 ? found.mtimeMs : found.mtimeMs + withinSecond(readRegular(file, CHAPTER_MOST))
  } catch {
    return NaN
  }
}

/** A time in milliseconds between 0 and 1000, in the smallest steps that a time of this century can take. */
const withinSecond = (bytes: Uint8Array): number => (1 + crc32(bytes) % 4_000_000) / 4096

/**
 * Writes a value as JSON over a file that was last written at the time `since`, and answers its new time, by which the
 * next write tells a foreign change from this one. Null where the file has another time when all is ready to be moved
 * into place: it is another device's then, and stays. Where one lies over it right after, the answer is 0: a time no file
 * has.
 */
export function writeTimed(file: string, value: unknown, since: number): number | null {
  let laid = NaN
  const text = replaceJson(file, value, temporary => {
    laid = mtimeOf(temporary)
    return Object.is(mtimeOf(file), since)
  })
  if (text === null) return null
  const time = mtimeOf(file)
  // A disk may give the file another time as it is moved.
  return time === laid || textOf(file, text) === text ? time : 0
}

function textOf(file: string, fallback: string): string {
  try {
    return readRegular(file, CHAPTER_MOST).toString('utf8')
  } catch {
    return fallback
  }
}
