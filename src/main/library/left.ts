import { blockText, sameData, type Doc } from '../../common/editor'
import { failed, type Clash, type Or, type Passage } from '../../common/records'
import { readChapter } from './chapters'
import { chapterFile, sieveDoc } from './chapterfile'
import { setAside } from './copies'
import { saveChapter } from './saves'
import { putSeconds } from './secondversions'
import { chapterIdsOf, dropEntry, nameEntry } from './tree'

// What a page that is gone, or a killed program, has left of the author's work, and how each part of it comes into its volume.

export interface Place { bookDir: string; id: string }
/** A chapter as it was told of. `waits`: to be written once a passage that was cut out of it has come to stand elsewhere. */
export interface Text extends Place { doc: Partial<Doc>; whole: boolean; unwritten: boolean; waits?: boolean; mtime: number; clash: Clash | null }
export interface Cut extends Place, Passage {}
export interface Title extends Place { title: string; was: string }
/** A chapter whose text was on its way into another one, or out of it. */
export interface Half extends Place { other: string }

export type Left = (Text & { kind: 'text' }) | (Cut & { kind: 'cut' }) | (Title & { kind: 'title' }) | (Half & { kind: 'half' })

/** Lays one part where it belongs; a failure leaves it for another time. */
export function layLeft(left: Left): Or<object> {
  const { bookDir, id } = left
  switch (left.kind) {
    case 'text': return layText(left)
    case 'title': return nameEntry(bookDir, id, left.title, left.was)
    case 'cut': return stands(bookDir, left.said) ? {} : putSeconds(bookDir, id, [left.doc])
    case 'half': return joinHalf(left)
  }
}

function layText({ bookDir, id, doc, mtime, clash }: Text): Or<object> {
  const [now, given] = [readChapter(bookDir, id), sieveDoc(doc)]
  // The kill may have come right behind the write.
  return !failed(now) && !failed(given) && sameData(now.doc, given.doc) ? {} : saveChapter(bookDir, id, doc, mtime, clash)
}

const letters = (text: string) => text.replace(/\s/g, '')

/** The words of a chapter; none where it does not read. */
function wordsOf(bookDir: string, id: string): string {
  const read = readChapter(bookDir, id)
  return failed(read) ? '' : letters(read.doc.blocks.map(blockText).join(''))
}

/** Whether the words stand in some chapter of the volume. */
const stands = (bookDir: string, said: string): boolean => chapterIdsOf(bookDir).map(id => wordsOf(bookDir, id)).join('').includes(letters(said))

/**
 * The kill came between the two writes: a half whose words still, or already, end the other chapter is none of its own. It stays
 * as it lies, under another name.
 */
function joinHalf({ bookDir, id, other }: Half): Or<object> {
  const words = wordsOf(bookDir, id)
  if (!words || !wordsOf(bookDir, other).endsWith(words)) return {}
  const answer = dropEntry(bookDir, id)
  if (!failed(answer)) setAside(chapterFile(bookDir, id)!)
  return answer
}
