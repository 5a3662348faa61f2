import { blockText, clamp, compare, formOver, listOf, setForm, type Place } from '../../../common/editor'
import type { Contribution } from '../../../common/records'
import { TOOLS, type ToolId } from '../../../common/toolbar'
import { api, contextSaid, onSelection, run, t } from '../../page'
import { closeFloating, fillFloating, floatingLeads, markedFloating, openFloating, stepFloating, takeFloating, type FloatingItem } from '../../page/floating'
import { rooms } from '../rooms'
import { desk } from '../state'
import { applyEdit, byCaret, cursorPlace, oneStep, ruleAt, selectionRange } from '../writing'
import { askChapterLink } from './links/laying'
import { askImage } from './pictures'

// The list of what can be inserted, opened by a slash at the head of a word. Whether it stands is read off the text after every
// keystroke and holds no state of its own, so typing on narrows it, and a slash that is meant as one stays where it is.

/** The program's entries, as the toolbar has them. */
const INSERTS = (Object.keys(TOOLS) as ToolId[]).filter(id => TOOLS[id].group === 'form')

/** The program's entries that can stand in the cell of a table. Any other would part the table or make text of it. */
const CELLED: ReadonlySet<string> = new Set(['chapterlink', 'footnote', 'source'] satisfies ToolId[])

/** What the add-ons and the program offer, the program's first. */
let held: readonly Contribution[] = INSERTS.map(id => ({ id }))

/** The slash the list stands for, and what was typed behind it. */
let open: { at: Place; query: string } | null = null
/** How far down the window the line lay that the list came up at. */
let line = 0
/** The slash the author refused the list at. Forgotten as soon as none stands there. */
let refused: { chapter: string | null; at: Place } | null = null
/** The row that a real key is taking; the click it gives counts as the author's. */
let keyed: HTMLElement | null = null

const isTool = (id: string): id is ToolId => Object.hasOwn(TOOLS, id)

interface Offer { row: FloatingItem; words: readonly string[] }

function offerOf({ id, label, icon, words }: Contribution, form: string | null): Offer | null {
  const act = (click: MouseEvent) => takeInsert(id, click)
  if (!isTool(id)) return { row: { id, icon, label: contextSaid(label), act }, words: Array.isArray(words) ? words.map(String) : [] }
  const tool = TOOLS[id]
  const said = t(tool.label)
  return { row: { id, icon: tool.form === form ? 'check' : tool.icon, label: said, act }, words: [said, t(`insert.also.${id}`)] }
}

/** The rows that a filter leaves. */
function insertItems(query: string): FloatingItem[] {
  const range = selectionRange()
  const form = range && formOver(desk.view.openDoc!, ...range)
  const wanted = query.toLowerCase()
  const inTable = range !== null && desk.view.openDoc!.blocks[range[0][0]].form === 'table'
  return held.filter(({ id }) => !(inTable && isTool(id) && !CELLED.has(id))).flatMap(entry => {
    const offer = offerOf(entry, form === '' ? 'text' : form)
    // An add-on's entry whose every word was taken is found by none, and still stands in the whole list.
    return offer && (!wanted || offer.words.some(word => word.toLowerCase().includes(wanted))) ? offer.row : []
  })
}

/** The slash that opens the list at the caret, with what is typed behind it; null where it has none to open. */
function slashHere(): typeof open {
  const place = cursorPlace()
  const block = place && desk.view.openDoc?.blocks[place[0]]
  if (!block || listOf(block)) return null
  const ahead = blockText(block).slice(0, place[1])
  const slash = ahead.lastIndexOf('/')
  const query = ahead.slice(slash + 1)
  if (slash < 0 || (slash > 0 && !/\s/.test(ahead[slash - 1])) || /\s/.test(query)) return null
  return { at: [place[0], slash], query }
}

/** Whether the author refused the list at this very slash. */
function refusedAt([index, offset]: Place): boolean {
  if (!refused) return false
  const { chapter, at } = refused
  if (chapter !== desk.view.shownDocId) return false
  const text = desk.view.openDoc!.blocks[at[0]]
  if (!text || blockText(text)[at[1]] !== '/') refused = null
  return refused !== null && at[0] === index && at[1] === offset
}

function shut(): void {
  open = null
  if (floatingLeads()) closeFloating()
}

/** Asks the text whether the list stands, and with which rows. */
export function insertsAsk(): void {
  const slash = slashHere()
  // The browser tells of a keystroke's caret later, when the author may have gone on in the list.
  if (slash && open && floatingLeads() && slash.query === open.query && compare(slash.at, open.at) === 0) return
  const no = refusedAt(slash?.at ?? [-1, -1])
  const items = slash && !no ? insertItems(slash.query) : []
  if (!items.length) return shut()
  open = slash
  const spot = byCaret()
  // What is typed may have taken its word into the next line.
  if (floatingLeads() && spot.y === line) return void fillFloating(items)
  line = spot.y
  openFloating({ ...spot, items, lead: desk.view.stack })
}

onSelection(() => { if (floatingLeads()) insertsAsk() })

/** A key while the list stands; answers whether it was the list's. */
export function insertKey({ key, shiftKey, ctrlKey, altKey }: KeyboardEvent): boolean {
  if (ctrlKey || altKey) return false
  if (key === 'ArrowDown') stepFloating(1)
  else if (key === 'ArrowUp') stepFloating(-1)
  else if (key === 'Escape') {
    refused = open && { chapter: desk.view.shownDocId, at: open.at }
    shut()
  } else if (key === 'Enter' || (key === 'Tab' && !shiftKey)) {
    keyed = markedFloating()
    try {
      return takeFloating()
    } finally {
      keyed = null
    }
  } else return false
  return true
}

/** What an entry that asks or lays something of its own does, once the slash is gone. */
const ASKS: Partial<Record<ToolId, (place: Place) => unknown>> = {
  image: place => run('Inserting a picture', askImage(place)),
  chapterlink: place => askChapterLink(place),
  footnote: place => rooms.footnotes.layFootnote(place, true),
  source: place => rooms.footnotes.askSource(place, undefined, true),
}

function takeInsert(id: string, click: MouseEvent): void {
  const doc = desk.view.openDoc
  if (!open || !doc) return
  const { at, query } = open
  open = null
  const behind = clamp(doc, [at[0], at[1] + 1 + query.length])
  const drop = () => oneStep(() => applyEdit(at, behind, here => here))
  if (!isTool(id)) return takeAdded(id, click, drop, at)
  const ask = ASKS[id]
  if (ask) {
    drop()
    return void ask(clamp(doc, at))
  }
  // In a sentence a blank more was typed, for the list to open.
  const text = blockText(doc.blocks[at[0]])
  const doubled = text[at[1] - 1] === ' ' && text[behind[1]] === ' '
  oneStep(() => applyEdit(doubled ? [at[0], at[1] - 1] : at, behind, here => {
    if (id === 'rule') return ruleAt(here)
    const form = TOOLS[id].form
    setForm(doc, here, here, form === 'text' ? '' : form)
    return here
  }))
}

/** An add-on's entry runs for the author's own hand alone, never for a script that shares the page. */
function takeAdded(id: string, click: MouseEvent, drop: () => void, at: Place): void {
  const entry = held.find(one => one.id === id)
  if (!entry || !(click.isTrusted || (keyed && keyed === click.currentTarget))) return
  drop()
  const place = clamp(desk.view.openDoc!, at)
  const where = { chapter: desk.view.shownDocId, from: place, to: place }
  if (entry.editor) api.editor.call(entry.owner!, `insert:${entry.name}:run`, where)
  else void run('An entry of the insert list', api.inserts.run(id, where))
}

async function readInserts(): Promise<void> {
  const entries = await api.inserts.entries()
  if (Array.isArray(entries) && entries.length) held = entries
}
const read = () => void run('Reading the insert list', readInserts())
read()
api.inserts.onChanged(read)
