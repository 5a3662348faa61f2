import type { Doc } from '../../../common/editor'
import type { Plain } from '../../../common/port'
import { failed, messageOf } from '../../../common/records'
import { chaptersRead } from '../../finds'
import { layHooks, readChapter } from '../../library'
import { openPlace } from '../../settings'
import { follow, heard, listened } from '../host'
import { differenceOf, saidBlocks } from './difference'
import { tellMentions, watched } from './mentions'

// What saves change in the open volume's text, for add-ons that follow it. Each keeps a copy of what it read and brings it up
// to date by what it is told, so every change is told from the text that add-ons last had, wherever the next one came from.

/** The open volume's chapters as add-ons last had them, paragraph by paragraph, with the time of the file; empty while nobody follows. */
const known = new Map<string, { mtime: number; blocks: string[] }>()
follow({ entered: () => known.clear() })

function isHeard(): boolean {
  if (listened('change') || watched()) return true
  known.clear()
  return false
}

/** A chapter as it lies there now; null where it does not read. */
function chapterNow(bookDir: string, id: string): Lying | null {
  const [read] = chaptersRead(bookDir, [id])
  if (read) return read
  const answer = readChapter(bookDir, id)
  return failed(answer) ? null : answer
}
interface Lying { doc: Doc; mtime: number }

/**
 * Tells what differs in a chapter from what add-ons last had of it. Also called before one is handed a chapter: another device
 * may have written it, and what that add-on hears next starts from what it is handed now.
 */
export function tellChange(bookDir: string, id: string, { doc, mtime }: Lying): void {
  if (!isHeard() || bookDir !== openPlace().book) return
  const before = known.get(id)
  const blocks = saidBlocks(doc)
  known.set(id, { mtime, blocks })
  const difference = before && differenceOf(before.blocks, blocks, doc)
  if (!difference) return
  heard('change', { chapter: id, ...difference } as unknown as Plain)
  tellMentions(bookDir)
}

function tellNow(bookDir: string, id: string): void {
  const now = isHeard() && bookDir === openPlace().book ? chapterNow(bookDir, id) : null
  if (now) tellChange(bookDir, id, now)
}

layHooks({
  chapterWriting(bookDir, id) {
    if (typeof bookDir !== 'string' || typeof id !== 'string' || !isHeard() || bookDir !== openPlace().book || known.has(id)) return
    try {
      const now = chapterNow(bookDir, id)
      if (now) known.set(id, { mtime: now.mtime, blocks: saidBlocks(now.doc) })
    } catch (fault) {
      // The author's text goes to the disk whatever add-ons can be told.
      console.error('A chapter could not be read for the add-ons:', messageOf(fault))
    }
  },
  chapterChanged: tellNow,
  // Another device may have written what the author sees from now on.
  chapterRead(bookDir, id, mtime) { if (known.has(id) && known.get(id)!.mtime !== mtime) tellNow(bookDir, id) },
})
