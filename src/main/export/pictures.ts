import { extname, join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { IMAGE_HOME, type Doc } from '../../common/editor'
import { PICTURE_MOST, readRegular } from '../files/regular'
// A worker reads them, which must not take the whole library along.
import { pictureSize, pictureType } from '../library/picturesize'
import { imagesIn, type Cover, type ExportPicture } from './formats/shared'

/** What a picture's file holds; throws where it is none. A project may come from a stranger, and a book goes out into the world. */
function bytesOf(file: string): Buffer {
  const bytes = readRegular(file, PICTURE_MOST)
  if (!pictureType(bytes)) throw new Error(`${file} is no picture`)
  return bytes
}

/** Reads the pictures that the chapters show, but for those that are drawn already. One that does not read is noted and left out. */
export function picturesOf(bookDir: string, chapters: readonly { doc: Doc }[], missing: Set<string>, drawn: readonly ExportPicture[] = []): ExportPicture[] {
  return imagesIn(chapters).flatMap(name => {
    const made = drawn.find(picture => picture.name === name)
    if (made) return made
    const file = join(bookDir, IMAGE_HOME, name)
    try {
      const data = bytesOf(file)
      const size = pictureSize(file)
      return { name, extension: extname(name).toLowerCase(), data, href: pathToFileURL(file).href, wide: size?.width ?? 0, high: size?.height ?? 0 }
    } catch {
      missing.add(name)
      return []
    }
  })
}

/** The volume's own cover, or null where there is none that reads. */
export function coverOf(file: string | null): Cover | null {
  if (!file) return null
  try {
    return { extension: extname(file).toLowerCase(), data: bytesOf(file) }
  } catch {
    return null
  }
}
