import { leadOf, leadOver, LEADS, setLead } from '../../../common/editor'
import { readNumber, readSize, SIZES } from '../../../common/sizes'
import { faceOf, fontIds, fontLabel, number, run, t } from '../../page'
import { closeFloating, floatingOn, openFloating, type FloatingItem } from '../../page/floating'
import { change, pickFonts, settings, state } from '../../working'
import { rooms } from '../rooms'
import { baseLead } from '../sheets'
import { desk } from '../state'
import { applyMarks } from '../writing'
import { fontTo, sizeTo } from './commands'
import { heldPassage, toolRange } from './range'
import { faceRead, reading } from './reading'

// The tools that are more than a button: the two number fields, and every list a tool opens.

const leadText = (lead: number) => number(lead, { minimumFractionDigits: 1, maximumFractionDigits: 2 })

/** Gives the paragraphs a leading; '' is the volume's, and so is the volume's own number. */
export function leadTo(value: number | ''): void {
  const range = toolRange()
  if (!range) return
  const lead = value === baseLead() ? '' : value
  if (leadOver(desk.view.openDoc!, ...range) !== lead) applyMarks(...range, doc => setLead(doc, ...range, lead))
}

interface Field {
  /** What the field says; nothing where the selection disagrees. */
  shown(): string
  /** The value of a typed text, or null for none. */
  read(text: string): number | null
  set(value: number): void
  items(): FloatingItem[]
}

const ticked = (on: boolean) => on ? 'check' : undefined

export const FIELDS: Readonly<Record<'size' | 'leading', Field>> = {
  size: {
    shown: () => reading.size === null ? '' : number(reading.size),
    read: readSize,
    set: sizeTo,
    items: () => SIZES.map(size => ({ id: String(size), label: number(size), icon: ticked(size === reading.size), act: () => sizeTo(size) })),
  },
  leading: {
    shown: () => reading.lead === null ? '' : leadText(reading.lead === '' ? baseLead() : reading.lead),
    read: text => leadOf(readNumber(text)),
    set: leadTo,
    items: () => [
      { label: t('lead.volume', { value: leadText(baseLead()) }, state.book?.kind), icon: ticked(reading.lead === ''), act: () => leadTo('') },
      { separator: true },
      ...LEADS.map(lead => ({ id: String(lead), label: leadText(lead), icon: ticked(lead === reading.lead), act: () => leadTo(lead) })),
    ],
  },
}
export const isField = (id: string): id is keyof typeof FIELDS => Object.hasOwn(FIELDS, id)

/** Opens a list under a tool; a second press on the control that opened it closes it. */
function openUnder(anchor: HTMLElement, items: readonly FloatingItem[], opener = anchor): void {
  if (floatingOn(opener)) return void closeFloating()
  const { left, top, bottom, width } = anchor.getBoundingClientRect()
  openFloating({ x: left, y: bottom + 4, over: top - 4, width, items, anchor: opener, onClose: () => opener.setAttribute('aria-expanded', 'false') })
  opener.setAttribute('aria-expanded', 'true')
}

/** The list of a number field hangs under the whole field, and its arrow opens it. */
export const openFieldList = (field: HTMLElement, id: keyof typeof FIELDS): void =>
  openUnder(field, FIELDS[id].items(), field.querySelector<HTMLElement>('.sizedrop')!)

function openFaces(anchor: HTMLElement): void {
  const now = faceRead()
  openUnder(anchor, [
    ...fontIds().map(id => ({ id, label: fontLabel(id), face: faceOf(id) ?? undefined, icon: ticked(id === now), act: () => fontTo(id) })),
    { separator: true },
    { label: t('font.menu'), icon: 'font_download', act: pickFonts },
  ])
}

const COLUMNS = [1, 2, 3, 4, 5]

/** The counts of sheets side by side. */
export const columnRows = () => COLUMNS.map(count => ({
  id: `columns${count}`, label: t(count === 1 ? 'tool.columns.one' : 'tool.columns.many', { count: number(count) }), icon: ticked(count === settings.sheetColumns),
  act: () => change('sheetColumns', count),
}))

function openNotes(anchor: HTMLElement): void {
  const makeNote = () => run('The notes', rooms.cards.newNoteAside())
  // The toolbox stands over a passage, and there is nothing to choose.
  if (anchor.closest('.toolbox')) return void makeNote()
  const off = settings.notesOff === true
  openUnder(anchor, [
    { id: 'newNote', label: t(heldPassage() ? 'menu.noteHere' : 'menu.newNote'), icon: 'sticky_note_2', act: makeNote },
    { separator: true },
    { id: 'hideNotes', label: t(off ? 'menu.showNotes' : 'menu.hideNotes'), icon: off ? 'visibility' : 'visibility_off', act: () => change('notesOff', !off) },
  ])
}

export const LISTS: Readonly<Record<string, (anchor: HTMLElement) => void>> = { font: openFaces, sheetColumns: anchor => openUnder(anchor, columnRows()), newNote: openNotes }
