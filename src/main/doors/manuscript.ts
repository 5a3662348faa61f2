/*
 * Hands a page's requests about a volume's tree, its chapters and the shelf to the library, mostly
 * without the calling page. A few doors add an order of their own: something is settled before a
 * read, or told onward once a write has succeeded.
 */
import { failed } from '../../common/records'
import {
  chapterTyped, copyEntries, createChapter, duplicateEntries, keepSecond, openChapter, passageCut, pasteEntries, putSeconds, readSecond, readTree, saveChapter,
  saveTree, seconds, secondsOf, shelfHolds, textParting, titleTyped, trashChapter, trashSecond, trashSeconds, typedBinned, typedWritten, writeLeft,
} from '../library'
import { broadcast } from '../windows/desktop'
import type { Handlers } from './doors'

/** The doors to a volume's tree and chapters, and to the shelf that carries them elsewhere. */
export const manuscriptDoors = {
  manuscript: {
    read(_from, bookDir) {
      // Must come before readTree, so that the answer shows the volume as it stands after this
      // call.
      writeLeft(bookDir)
      return readTree(bookDir)
    },
    write: (_from, ...tree) => saveTree(...tree),
    chapter: (_from, bookDir, id) => openChapter(bookDir, id),
    writeChapter(_from, ...chapter) {
      const answer = saveChapter(...chapter)
      // Told of every outcome, failures included, since the answer itself is passed along; trash
      // below reports only a success.
      typedWritten(chapter[0], chapter[1], answer)
      return answer
    },
    typed: (_from, bookDir, id, typed) => chapterTyped(bookDir, id, typed),
    cut: (_from, bookDir, id, passage) => passageCut(bookDir, id, passage),
    title: (_from, bookDir, id, title, was) => titleTyped(bookDir, id, title, was),
    // The new chapter's id is known only inside createChapter, hence the callback; without a from,
    // no parting is noted.
    create: (_from, bookDir, doc, from) => createChapter(bookDir, doc, id => { if (from) textParting(bookDir, id, from) }),
    halves: (_from, bookDir, id, other) => textParting(bookDir, id, other),
    async trash(_from, bookDir, id) {
      const answer = await trashChapter(bookDir, id)
      // A chapter that could not be binned is still there, so typedBinned must not hear of it.
      if (!failed(answer)) typedBinned(bookDir, id)
      return answer
    },
    seconds: (_from, bookDir) => seconds(bookDir),
    secondsOf: (_from, bookDir, id) => secondsOf(bookDir, id),
    readSecond: (_from, bookDir, id, name) => readSecond(bookDir, id, name),
    keepSecond: (_from, bookDir, id, name) => keepSecond(bookDir, id, name),
    trashSecond: (_from, bookDir, id, name, mtime) => trashSecond(bookDir, id, name, mtime),
    trashSeconds: (_from, bookDir, id) => trashSeconds(bookDir, id),
    putSeconds: (_from, bookDir, id, docs) => putSeconds(bookDir, id, docs),
  },
  clip: {
    copy(_from, bookDir, nodes, seen?, whole?) {
      const answer = copyEntries(bookDir, nodes, seen, whole)
      // Sent before the asking page has its answer, and not at all when the copy failed, as the
      // shelf's news would then be untrue.
      if (!failed(answer)) broadcast('clip.onChanged', true)
      return answer
    },
    has: () => shelfHolds(),
    paste: (_from, bookDir, depth) => pasteEntries(bookDir, depth),
    duplicate: (_from, bookDir, nodes, depth, seen?) => duplicateEntries(bookDir, nodes, depth, seen),
  },
} satisfies Handlers
