import { createHash } from 'node:crypto'
import { closeSync, existsSync, openSync, readFileSync, readSync } from 'node:fs'
import { join } from 'node:path'
import { IMAGE_HOME, IMAGE_NAME } from '../../common/editor'
import type { Or } from '../../common/records'
import { writeFile } from '../files'
import { refuse } from './disk'
import { ground } from './ground'
import { knownBook } from './list'

// The pictures of a volume's chapters and sheets. A picture is named by its content, so each lies there once,
// however often it is shown, and a file under such a name is never written again.

const HEAD = 12

/** The extension a picture's first bytes call for, or null where they are no picture the program takes. */
export function pictureType(head: Uint8Array): '.jpg' | '.png' | '.webp' | null {
  if (head.length < HEAD) return null
  const starts = (text: string, at = 0) => Buffer.from(head.subarray(at, at + text.length)).toString('latin1') === text
  if (starts('\xFF\xD8\xFF')) return '.jpg'
  if (starts('\x89PNG\r\n\x1A\n')) return '.png'
  return starts('RIFF') && starts('WEBP', 8) ? '.webp' : null
}

/** The same of a file, whatever its name says; throws where it cannot be read. */
export function pictureTypeOf(file: string): ReturnType<typeof pictureType> {
  const handle = openSync(file, 'r')
  try {
    const head = Buffer.alloc(HEAD)
    return pictureType(head.subarray(0, readSync(handle, head, 0, HEAD, 0)))
  } finally {
    closeSync(handle)
  }
}

/** Copies a picture the author chose into a volume; answers its name there. */
export function addImage(bookDir: unknown, source: unknown): Or<{ name: string }> {
  if (!knownBook(bookDir)) return refuse('unknown')
  if (typeof source !== 'string' || !source) return refuse('noImage')
  try {
    return pictureTypeOf(source) ? putImage(bookDir, readFileSync(source)) : refuse('noImage')
  } catch (error) {
    return refuse('copy', error)
  }
}

/** Puts a picture's bytes into a volume; answers its name there. */
export function putImage(bookDir: unknown, bytes: unknown): Or<{ name: string }> {
  if (!knownBook(bookDir)) return refuse('unknown')
  const type = bytes instanceof Uint8Array && pictureType(bytes)
  if (!type) return refuse('noImage')
  const name = createHash('sha256').update(bytes).digest('hex').slice(0, 16) + type
  const file = join(bookDir, IMAGE_HOME, name)
  try {
    if (!existsSync(file)) writeFile(file, bytes)
  } catch (error) {
    return refuse('copy', error)
  }
  return { name }
}

/** The file of a picture of a volume, or null. */
export function imageFile(bookDir: unknown, name: unknown): string | null {
  const file = knownBook(bookDir) && typeof name === 'string' && IMAGE_NAME.test(name) ? join(bookDir, IMAGE_HOME, name) : null
  return file && existsSync(file) ? file : null
}

/** Puts the picture on the system clipboard into a volume; its bytes never reach a window. */
export async function clipImage(bookDir: unknown): Promise<Or<{ name: string }>> {
  const bytes = await ground.system.picture()
  return bytes ? putImage(bookDir, bytes) : refuse('noImage')
}
