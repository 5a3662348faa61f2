import { createHash } from 'node:crypto'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { IMAGE_HOME, IMAGE_NAME } from '../../common/editor'
import type { Or } from '../../common/records'
import { isFile, PICTURE_MOST, readRegular, writeFile } from '../files'
import { refuse } from './disk'
import { ground } from './ground'
import { knownBook } from './list'
import { pictureType, pictureTypeOf } from './picturesize'

// The pictures of a volume's chapters and sheets. A picture is named by its content, so each lies there once,
// however often it is shown, and a file under such a name is never written again.

/** Copies a picture the author chose into a volume; answers its name there. */
export function addImage(bookDir: unknown, source: unknown): Or<{ name: string }> {
  if (!knownBook(bookDir)) return refuse('unknown')
  if (typeof source !== 'string' || !source) return refuse('noImage')
  try {
    return pictureTypeOf(source) ? putImage(bookDir, readRegular(source, PICTURE_MOST, true)) : refuse('noImage')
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
  return file && isFile(file) ? file : null
}

/** Puts the picture on the system clipboard into a volume; its bytes never reach a window. */
export async function clipImage(bookDir: unknown): Promise<Or<{ name: string }>> {
  const bytes = await ground.system.picture()
  return bytes ? putImage(bookDir, bytes) : refuse('noImage')
}
