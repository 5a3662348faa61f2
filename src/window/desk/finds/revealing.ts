import { blockLength, isPlace, type Place } from '../../../common/editor'
import { isChapter } from '../../../common/tree'
import { settings, state } from '../../working'
import { cardOf, chooseNotes, noteOf, noteStep, setNote, showNotes } from '../cards'
import { chooseOnly, enterView, followOpen } from '../chapters'
import { anchorPlace, footCaretTo } from '../footnotes'
import { treeNode } from '../order'
import { rooms } from '../rooms'
import { fillSheet, reach } from '../sheets'
import { desk } from '../state'
import { onStack, viewAnywhere } from '../views'
import { footLineOf, sheetAt } from '../writing'
import { rollToMiddle, select } from './selecting'

// The ways to a place in the open volume: into the text, onto a note, into a footnote. Each brings the chapter onto the paper
// first and the place to the middle of the desk.

export type Went = { went: true } | { went: false; why: 'chapter' | 'place' }
const WENT: Went = { went: true }
export const NO_CHAPTER: Went = { went: false, why: 'chapter' }
export const NO_PLACE: Went = { went: false, why: 'place' }

/** Brings a chapter onto the paper and in force. False where the open volume has none of this id, or it does not read. */
export async function openChapter(id: string): Promise<boolean> {
  if (!state.book || !isChapter(treeNode(id))) return false
  const stands = () => desk.view.openDoc !== null && desk.view.shownId === id && desk.view.shownDocId === id
  const view = viewAnywhere(id)
  // Others that stand beside it stay.
  if (view?.openDoc && view.shownDocId === id) enterView(view)
  else chooseOnly(id)
  rooms.tree.markChosen()
  if (!stands()) await followOpen()
  return stands()
}

/** Selects a stretch of one paragraph. */
export async function revealSpot({ chapter, from, to }: { chapter?: unknown; from?: unknown; to?: unknown }): Promise<Went> {
  if (typeof chapter !== 'string' || !await openChapter(chapter)) return NO_CHAPTER
  const block = isPlace(from) && isPlace(to) && from[0] === to[0] && from[1] <= to[1] ? desk.view.openDoc!.blocks[from[0]] : undefined
  if (!block || (to as Place)[1] > blockLength(block)) return NO_PLACE
  return select(from as Place, to as Place, true) ? WENT : NO_PLACE
}

/** Chooses a note's card, shown and unfolded, with its marker on the passage. */
export async function revealNote(chapter: string, id: string): Promise<Went> {
  if (!await openChapter(chapter)) return NO_CHAPTER
  if (!noteOf(id)) return NO_PLACE
  if (settings.notesOff) await showNotes(true)
  if (noteOf(id)?.fold || noteOf(id)?.shut) {
    noteStep(() => { for (const key of ['fold', 'shut'] as const) setNote(noteOf(id)!, key, false) })
  }
  const card = cardOf(id)
  if (!card) return NO_PLACE
  chooseNotes([id])
  rollToMiddle(card.getBoundingClientRect())
  return WENT
}

/** The footnote that was gone to. What is selected there goes on showing when the keyboard is back in the list. */
let found: HTMLElement | null = null
const letGo = () => found?.classList.remove('found')
// A press beside it must lead into the text.
onStack('mousedown', letGo, true)

/** Selects a stretch of a footnote's words at the foot of its sheet, in the chapter in force. */
export function revealFoot(id: string, at: number, length: number): Went {
  const figure = anchorPlace(id)
  if (!figure) return NO_PLACE
  reach(figure)
  fillSheet(sheetAt(figure))
  rooms.writing.holdCaretStill()
  if (!footCaretTo(id, at, at + length)) return NO_PLACE
  letGo()
  found = footLineOf(getSelection()!.anchorNode)
  found?.classList.add('found')
  rollToMiddle(getSelection()!.getRangeAt(0).getBoundingClientRect())
  return WENT
}
