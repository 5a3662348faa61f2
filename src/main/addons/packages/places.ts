import { join, sep } from 'node:path'

// The gate between a name that an archive or an add-on hands over and the disk: what passes can be laid down on every
// system the program runs on, below the folder it is meant for.

const MOST_PATH = 120
const MOST_DEPTH = 8
const UNSAFE = /[\\/<>:"|?*\p{Cc}\p{Cf}]/u

/** Names that are devices on Windows, whatever ending follows them, and blanks before it. */
export const isDevice = (name: string): boolean => /^(con|prn|aux|nul|(com|lpt)[0-9¹²³]) *$/i.test(name.split('.')[0])

const safeSegment = (segment: string): boolean =>
  segment !== '' && !UNSAFE.test(segment) && !/[. ]$/.test(segment) && !isDevice(segment)

/** Whether a path, with `/` between its parts, can be laid down below some folder. */
export const isSafePath = (path: unknown): path is string =>
  typeof path === 'string' && path.length <= MOST_PATH && path.split('/').length <= MOST_DEPTH && path.split('/').every(safeSegment)

/** Where a path lies below a folder, or null where it may not be laid down. */
export function placeOf(folder: string, path: unknown): string | null {
  if (!isSafePath(path)) return null
  const place = join(folder, ...path.split('/'))
  return place.startsWith(folder + sep) ? place : null
}

/** A refused name as it can be shown: without anything that hides or turns what stands beside it. */
export const shown = (name: string): string => [...name].slice(0, 80).join('').replace(new RegExp(UNSAFE, 'gu'), character =>
  Array.from({ length: character.length }, (_, at) => `\\u${character.charCodeAt(at).toString(16).padStart(4, '0')}`).join(''))
