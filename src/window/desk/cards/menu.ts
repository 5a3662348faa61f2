/*
 * Answers a contextmenu event on a card with a floating menu. The handler first settles the shared
 * choice, then has the rows built for a single card or for two or more chosen ones. Rows are built
 * at each opening and hold on to the ids given then, so a later change of the choice does not
 * alter what they act on.
 */
import { keyHint, number, t } from '../../page'
import { contextMenu } from '../../page/addedrows'
import { openFloating, type FloatingItem } from '../../page/floating'
import { desk } from '../state'
import { heldPassage } from '../tools'
import { onNotes } from '../views'
import { dropNotes, shutNotes, showNotes, tiedOf } from './changing'
import { cardAt, chooseNotes, chosen, isWriting } from './layer'
import { tieNote } from './making'
import { writeNote, writeTitle } from './writing'

// The menus of the cards: that of one card, and that of a choice.

const LINE: FloatingItem = { separator: true }

const dropRow = (ids: readonly string[]): FloatingItem => ({
  id: 'drop', icon: 'delete', danger: true, shortcut: keyHint('remove'), act: () => dropNotes(ids),
  label: ids.length > 1 ? t('menu.deleteNotes', { count: number(ids.length) }) : t('menu.deleteNote'),
})

function cardRows(id: string): FloatingItem[] {
  // Read now: the press on a row takes the selection off the sheet.
  const passage = heldPassage()
  return [
    { id: 'edit', icon: 'edit', label: t('menu.editNote'), act: () => writeNote(id) },
    { id: 'title', icon: 'title', label: t('menu.noteTitle'), shortcut: keyHint('rename'), act: () => writeTitle(id) },
    ...passage ? [{ id: 'tie', icon: 'link', label: t('menu.tieNote'), act: () => tieNote(id, passage) }] : [],
    LINE,
    { id: 'hideNotes', icon: 'visibility_off', label: t('menu.hideNotes'), act: () => showNotes(false) },
    LINE,
    dropRow([id]),
  ]
}

function choiceRows(ids: readonly string[]): FloatingItem[] {
  const tied = tiedOf(ids)
  // One tie still showing is enough to offer hiding: with three tied notes of which two are shut,
  // the row reads as hide.
  const show = tied.some(note => !note.shut)
  return [
    ...tied.length ? [{
      id: 'eye', icon: show ? 'visibility_off' : 'visibility', label: t(show ? 'menu.hideTies' : 'menu.showTies'), act: () => shutNotes(ids),
    }, LINE] : [],
    dropRow(ids),
  ]
}

onNotes('contextmenu', event => {
  const card = cardAt(event.target)
  if (!card || isWriting(card)) return
  event.preventDefault()
  event.stopPropagation()
  const id = card.dataset.note!
  // A card outside the choice ends it, so the sizes read below are 0 and the menu is for this card
  // alone.
  if (!chosen.has(id)) chooseNotes([])
  const notes = chosen.size > 1 ? [...chosen] : [id]
  const rows = chosen.size > 1 ? choiceRows(notes) : cardRows(id)
  // The menu key of some systems names no point.
  const { left, top } = card.getBoundingClientRect()
  // Only 0 and 0 together count as no point; 0 and 40 is still taken as the pointer's place.
  const [x, y] = event.clientX || event.clientY ? [event.clientX, event.clientY] : [left, top]
  openFloating({ x, y, items: contextMenu('note', { notes, chapter: desk.view.shownDocId }, rows) })
})
