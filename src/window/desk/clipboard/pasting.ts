import {
  ANCHOR, blockText, CELL, compare, DEPTH_MOST, elementAdd, footOf, footOrder, insert, listOf, marksAt, setForm, shaped, SOFT, splitBlock, text, typeset, type Block, type Footnote,
  type Json, type Marks, type Place,
} from '../../../common/editor'
import { ELEMENT_DATA_MOST, elementKindOf, elementPlain, elementRead } from '../../../common/elements'
import { failed } from '../../../common/records'
import { langsOf } from '../../../common/volume'
import { api, imagePaths, run } from '../../page'
import { state } from '../../working'
import { imageAt, layImages } from '../blocks'
import { behindLink, linkAtom } from '../blocks/links/spans'
import { backHere, tellImage } from '../blocks/pictures'
import { desk } from '../state'
import { onStack } from '../views'
import { applyEdit, besideClosed, cursorPlace, cutPassage, emptied, following, IMAGE_MARKS, isClosed, oneStep, openBlank, pastePassage, ruleAt, selectionRange, aidsAt, tongueIn, type Change } from '../writing'
import { pastedBlocks, plainBlocks, type Pasted, type PastedRun } from './reading'
import { clipHtml, clipText } from './writing'

// Copying, cutting and pasting on the sheets. The browser never does it itself: what goes out is written from the chapter, and
// what comes in is put into the chapter as one step.

/** The selection as an edit has to take it: a link to a chapter whole or not at all. Null where there is nothing to write to. */
function writableRange(): [Place, Place] | null {
  const range = selectionRange()
  const atom = range && linkAtom(...range)
  return atom === false ? null : atom ?? range
}

/**
 * What was last copied here. Markup cannot tell a blank line the author wants from one that another program has strewn in, nor
 * a word's own space; of this one it is known.
 */
let copied = { text: '', html: '', own: '', notes: [] as readonly Footnote[] }
const letters = (text: string) => text.replace(/\s/g, '')

function copyRange(event: ClipboardEvent, range = selectionRange()): [Place, Place] | null {
  event.preventDefault()
  if (!range || !event.clipboardData || getSelection()!.isCollapsed) return null
  copied = { text: clipText(...range), html: clipHtml(...range), own: clipHtml(...range, true), notes: structuredClone(desk.view.openDoc!.footnotes) }
  event.clipboardData.setData('text/plain', copied.text)
  event.clipboardData.setData('text/html', copied.html)
  return range
}

/** The paragraphs on the clipboard. A system may put a frame of its own around the markup. */
function blocksOf(html: string, plain: string): Pasted[] {
  if (!html) return plainBlocks(plain)
  const isOwn = copied.html && html.includes(copied.html) && letters(plain) === letters(copied.text)
  return isOwn ? pastedBlocks(copied.own, true) : pastedBlocks(html)
}

onStack('copy', event => void copyRange(event))
onStack('cut', event => {
  // What goes is what was copied: of a link never a half.
  const range = copyRange(event, writableRange())
  if (range) cutPassage(() => oneStep(() => applyEdit(...range, emptied), range[0]))
})

// Out to another program goes what a copy would take. The browser knows only the sheets that stand drawn.
onStack('dragstart', ({ target, dataTransfer }) => {
  const range = target instanceof Text && !getSelection()!.isCollapsed ? selectionRange() : null
  if (!range) return
  dataTransfer!.setData('text/plain', clipText(...range))
  dataTransfer!.setData('text/html', clipHtml(...range))
})

onStack('paste', event => {
  if (event.defaultPrevented) return
  event.preventDefault()
  const range = writableRange()
  const held = event.clipboardData
  if (!range || !held) return
  // All of it is read now: once the event is over the clipboard is empty.
  const files = [...held.files]
  const html = held.getData('text/html')
  const blocks = blocksOf(html, held.getData('text/plain'))
  if (blocks.some(block => block.file || speaks(block))) return void run('Pasting', layPaste(range, blocks))
  const paths = imagePaths(files)
  if (paths.length) return void run('Pasting pictures', layImages(range[0], paths))
  // Spreadsheets and some word processors send a picture of the text along with it.
  if (!(html && blocks.length) && files.some(file => file.type.startsWith('image/'))) return void run('Pasting a picture', layImages(range[0], [null]))
  if (blocks.length) put(range, blocks)
})

function put([a, b]: [Place, Place], blocks: readonly Pasted[]): void {
  const { pickedAt, openDoc } = desk.view
  const paste: Change = at => putPaste(at, blocks)
  // What is pasted takes the place of a picture that is picked or selected alone, and of none that the caret is merely beside.
  const isTaken = pickedAt === a[0] || compare(a, b) !== 0 || (!getSelection()!.isCollapsed && String(selectionRange()) === String([a, a]))
  const change: Change = isTaken ? at => paste(isClosed(openDoc!.blocks[at[0]]) ? emptied(at) : at) : besideClosed(paste)
  pastePassage(() => oneStep(() => applyEdit(a, b, change), a))
}

/** Whether a paragraph has quotation marks to be set, and could be in one language or another. */
const speaks = ({ runs }: Pasted): boolean => langsOf(state.book).length > 1 && runs.some(({ t }) => /["']/.test(t))

/**
 * Copies the pictures among the paragraphs into the open volume first, and has the dictionaries say which language each speaks.
 * It pastes only when all that has come.
 */
async function layPaste(range: [Place, Place], blocks: readonly Pasted[]): Promise<void> {
  const dir = state.book?.dir
  if (!dir) return
  const lay = backHere()
  const selected = text(desk.view.openDoc!, ...range)
  const ends = range.map(following)
  const { lang } = aidsAt(range[0])
  for (const block of blocks) {
    if (speaks(block)) block.tongue = await tongueIn(block.runs.map(({ t }) => t).join(''), lang!)
    if (!block.file) continue
    const answer = await api.books.image(dir, block.file)
    if (failed(answer)) return tellImage(answer)
    block.image = answer.name
  }
  lay(doc => {
    const [from, to] = ends.map(placeIn => placeIn(doc))
    if (selected && text(doc, from, to) === selected) return put([from, to], blocks)
    // The author has written on over the passage: it stays, and the paste goes where the caret is now.
    const at = behindLink(selected && cursorPlace() || from)
    put([at, at], blocks)
  })
}

/** Puts paragraphs in at a place, as a change of an edit, and answers the place behind them. */
function putPaste(at: Place, pasted: readonly Pasted[]): Place {
  const doc = desk.view.openDoc!
  const aids = aidsAt(at)
  const { lang } = aids
  const isMarked = marksAt(doc, at).l !== undefined
  // All three are asked of where the author pastes, not of where the paste has come to stand.
  const isCell = doc.blocks[at[0]].form === 'table'
  const isBare = !blockText(doc.blocks[at[0]])
  const was = { ...doc.blocks[at[0]] }
  let isFresh = true
  // Whole lines in front of another stay what they are, and so does that one.
  const isLines = pasted.length > 1 && isBreak(pasted.at(-1)!)
  if (isLines && isCell) return putPaste(at, pasted.slice(0, -1))
  if (isLines && !isBare && !at[1]) return putLines(at[0], pasted.slice(0, -1))

  /** Whether the table just laid ends the chapter, and so got an empty paragraph under it. */
  let isEnded = false
  /** Goes on in a paragraph of its own; a table is never parted for it. */
  const onward = (): Place => {
    if (isCell) return insert(doc, at, SOFT)
    if (doc.blocks[at[0]].form !== 'table') return splitBlock(doc, at)
    return isEnded ? [at[0] + 1, 0] : openBlank(at[0], true)
  }
  // A note card is tied to one passage: it goes along where that was cut, and stays with it where it was copied.
  const tied = new Set(doc.blocks.flatMap(({ runs }) => runs.map(({ n }) => n)))
  const marksOf = ({ n, ...marks }: Marks): Marks => n && !tied.has(n) && doc.notes.some(({ id }) => id === n) ? { ...marks, n } : marks
  const write = (run: PastedRun, cells: boolean) => {
    if (run.element) return isCell ? at : layElement(at, run.element)
    if (run.foot) return layNote(at, run.foot)
    const bare = run.t.replaceAll(ANCHOR, '')
    const ahead = blockText(doc.blocks[at[0]]).slice(0, at[1])
    return insert(doc, at, typeset(cells ? bare : bare.replaceAll(CELL, ' '), ahead, aids), run.marks && marksOf(run.marks))
  }

  pasted.forEach((block, index) => {
    aids.lang = isMarked ? lang : block.tongue ?? lang
    const shapes = !isCell && (index > 0 || isBare)
    if (!isFresh) at = onward()
    isFresh = false
    if (isLines && index === pasted.length - 1) {
      // What stood behind the place goes on as the paragraph it was.
      const { runs } = doc.blocks[at[0]]
      if (blockText({ runs })) doc.blocks[at[0]] = shaped({ runs }, was)
      return
    }
    const isTable = shapes && block.form === 'table'
    // Text that stands behind the place keeps its own paragraph; it would end up in the last cell.
    if (isTable && at[1] < blockText(doc.blocks[at[0]]).length) splitBlock(doc, at)
    for (const run of block.runs) at = write(run, isTable)
    if (isCell) return
    if (block.image) {
      at = imageAt(at, block.image)
      wear(doc.blocks[at[0] - 1], block)
      isFresh = true
    } else if (block.rule) {
      at = ruleAt(at)
      isFresh = true
    } else if (shapes && block.form !== undefined) {
      const blocksWere = doc.blocks.length
      shapeAs(at, { ...block, depth: block.depth ?? was.depth }, index === 0)
      isEnded = doc.blocks.length > blocksWere
    }
  })
  return at
}

/** Whether nothing is left of a paragraph but the break in front of it, as where a selection ends at the head of a line. */
const isBreak = ({ runs }: Pasted) => !runs.length

/** Puts paragraphs in above another one and answers the head of that. */
function putLines(index: number, pasted: readonly Pasted[]): Place {
  const { blocks } = desk.view.openDoc!
  const [last] = putPaste(openBlank(index, false), pasted)
  const { image, rule } = pasted.at(-1)!
  if (!image && !rule) return [last + 1, 0]
  // The paragraph to write on in stands there already.
  blocks.splice(last, 1)
  return [last, 0]
}

/** Gives a paragraph the sort that a pasted one says. */
function shapeAs(at: Place, { form, cols, depth, done }: Pasted, isFirst: boolean): void {
  const doc = desk.view.openDoc!
  // An empty point the author made stays one when running text is pasted into it.
  if (isFirst && !form && doc.blocks[at[0]].form) return
  if (form === 'table') {
    if (cols) doc.blocks[at[0]].cols = cols
    else delete doc.blocks[at[0]].cols
  }
  setForm(doc, at, at, form)
  const block = doc.blocks[at[0]]
  // Said anew for each: the paragraph was parted from the pasted one before it.
  delete block.depth
  if (depth && listOf(block)) block.depth = Math.min(depth, DEPTH_MOST)
  if (done) block.done = true
}

/** Gives a picture's paragraph what the copied one wore, and takes off what it did not. */
function wear(block: Block, from: Pasted): void {
  for (const mark of IMAGE_MARKS) {
    if (mark === 'image') continue
    delete block[mark]
    if (from[mark] !== undefined) Object.assign(block, { [mark]: from[mark] })
  }
}

/** Lays a copied footnote: the very one where its figure was cut from this chapter, else one that says the same. */
function layNote(at: Place, id: string): Place {
  const doc = desk.view.openDoc!
  const note = copied.notes.find(entry => entry.id === id)
  if (!note) return at
  const isCut = footOf(doc, id) !== null && !footOrder(doc.blocks).has(id)
  const laid = isCut ? id : crypto.randomUUID()
  if (!isCut) doc.footnotes.push({ ...structuredClone(note), id: laid })
  return insert(doc, at, ANCHOR, { o: laid })
}

/** Lays an element under an id of its own. One whose data weighs too much stays out: every undo step would carry it. */
function layElement(at: Place, { kind, data, alt }: NonNullable<PastedRun['element']>): Place {
  const form = elementKindOf(kind)?.form
  const kept: Json | undefined = form ? elementRead(form, data) : data
  if ((JSON.stringify(kept)?.length ?? 0) > ELEMENT_DATA_MOST) return at
  return elementAdd(desk.view.openDoc!, at, kind, kept, elementPlain({ kind, data: kept, alt }))?.place ?? at
}
