import { join } from 'node:path'
import { literal } from '../../../common/editor'
import { CHAPTER_MOST, readLater } from '../../files'
import { manuscriptOf } from '../chapterfile'
import { namesIn } from '../disk'
import { paths } from '../list'
import { listBooks } from '../volumes'

/** The titles of the library's volumes that name a typeface, in their typesetting or on some of their text. */
export async function titlesIn(family: unknown): Promise<string[]> {
  if (typeof family !== 'string' || !family) return []
  const titles: string[] = []
  for (const { dir, title, typeset } of paths().flatMap(listBooks)) {
    if (Object.values(typeset).includes(family) || await isOnText(dir, family)) titles.push(title)
  }
  return titles
}

async function isOnText(bookDir: string, family: string): Promise<boolean> {
  // The author's own quotation marks are escaped in the file, so no text reads like the mark of a run.
  const mark = new RegExp(`"f"\\s*:\\s*${literal(JSON.stringify(family))}`)
  const folder = manuscriptOf(bookDir)
  for (const name of namesIn(folder)) {
    if (name.endsWith('.json') && mark.test(String(await readLater(join(folder, name), CHAPTER_MOST).catch(() => '')))) return true
  }
  return false
}
