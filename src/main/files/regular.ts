import { closeSync, lstatSync, openSync, readFileSync, readSync, statSync, type Stats } from 'node:fs'
import { lstat, readFile, stat } from 'node:fs/promises'
import { mustAnswer } from './reach'

// A project may come from a stranger. What lies there under a file's name may be a pipe or a device, which never comes to an
// end when it is read, a link to something private of the author's, or of any size. So every road reads files here.

const MB = 1024 * 1024
/** What a record, a chapter and a picture weigh at most, in bytes. */
export const RECORD_MOST = 16 * MB
export const CHAPTER_MOST = 32 * MB
export const PICTURE_MOST = 256 * MB

/** Throws for everything but a file of that size at most. A folder fails by itself when it is read. */
function judged(file: string, found: Stats, most: number): Stats {
  const fault = found.isSymbolicLink() ? 'it is a link' : !found.isFile() && !found.isDirectory() ? 'it is no file' : found.size > most ? `it has ${found.size} bytes` : null
  if (fault) throw new Error(`${fault}, '${file}'`)
  return found
}

/**
 * What the system says of a file that may be read; throws for any other. A link is one only where `linked` says so: for the
 * program's own files, and for what the author chose.
 */
export function statFile(file: string, most: number, linked = false): Stats {
  mustAnswer(file)
  return judged(file, (linked ? statSync : lstatSync)(file), most)
}

export function readRegular(file: string, most: number, linked = false): Buffer {
  statFile(file, most, linked)
  return readFileSync(file)
}

/** The same without holding anybody up. */
export async function readLater(file: string, most: number, linked = false): Promise<Buffer> {
  judged(file, await (linked ? stat : lstat)(file), most)
  return readFile(file)
}

/** Whether a file lies there, and nothing that only has its name. */
export const isFile = (file: string): boolean => lstatSync(file, { throwIfNoEntry: false })?.isFile() ?? false

/** Hands over a way to read so many bytes of a file from any place in it; there are fewer at its end. */
export function lookInto<T>(file: string, look: (read: (at: number, length: number) => Buffer) => T, linked = false): T {
  statFile(file, Infinity, linked)
  const handle = openSync(file, 'r')
  try {
    return look((at, length) => {
      const bytes = Buffer.alloc(length)
      return bytes.subarray(0, readSync(handle, bytes, 0, length, at))
    })
  } finally {
    closeSync(handle)
  }
}
