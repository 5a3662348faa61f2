import { extent } from '../../../common/editor'
import { failed, type TreeChapter } from '../../../common/records'
import { isChapter } from '../../../common/tree'
import { api, run, showStrip } from '../../page'
import { steadyFloating } from '../../page/floating'
import { state } from '../../working'
import { extentInto, extentMoved, isMissing, titleOf, treeNode } from '../order'
import { rooms } from '../rooms'
import { atHome, dropSettling, facesCome, keepReading, layAnew, paginate, rememberPages, stopView } from '../sheets'
import { desk, type View } from '../state'
import { everyView, inView } from '../views'
import { restoreCaret } from './place'
import { forgetClash, partWith, readChapter, stillUnwritten, type Read } from './saving'

/** A chapter as it came from the disk, with the sources that the volume's others cite. */
export interface Arrived { read: Read; cited: readonly string[] }

/** A desk that lies hidden measures nothing, and would take a whole chapter for one sheet. One without a volume lays none. */
const measures = () => state.view === 'manuscript' || !state.book
const waiting = new Set<() => void>()
/** The author may be back at the desk: whoever waits to lay a chapter goes on. */
export function deskBack(): void {
  if (!measures()) return
  for (const goOn of waiting) goOn()
  waiting.clear()
}

/** Until sheets can be laid: none is replaced under a character half built, and none laid where nobody sees it. */
export async function canLay(): Promise<void> {
  for (;;) {
    if (rooms.writing.composing()) await new Promise(done => document.addEventListener('compositionend', done, { once: true }))
    else if (!measures()) await new Promise<void>(done => waiting.add(done))
    else return
  }
}

/**
 * Reads chapters as they are now, with all that their pour needs. Until they can be laid nothing on the paper changes,
 * and the author goes on in what stands there. Null for one that cannot be read, which the author is told.
 */
export async function fetchChapters(dir: string, nodes: readonly TreeChapter[]): Promise<(Arrived | null)[]> {
  for (;;) {
    const arrivals = await Promise.all(nodes.map(node => fetchChapter(dir, node)))
    await canLay()
    if (!arrivals.some(arrived => arrived?.read.stale())) return arrivals
  }
}

async function fetchChapter(dir: string, node: TreeChapter): Promise<Arrived | null> {
  const [read, cited] = await Promise.all([
    run('Reading a chapter', readChapter(dir, node.id)),
    run('Reading the citations', api.sources.cited(dir, node.id)),
    run('Reading the sources', rooms.footnotes.loadSources(state.project?.dir ?? null)),
  ])
  if (read && !failed(read)) {
    // A chapter never written in has no file either, and no words.
    if (isMissing(node, read.mtime, read) && state.book?.dir === dir) showStrip('strip.openMissing', { title: titleOf(node) })
    await facesCome([read.doc])
    return { read, cited: cited ?? [] }
  }
  console.error('The chapter stays shut:', read?.error.code ?? 'no answer')
  if (state.book?.dir === dir) showStrip(read?.error.code === 'unknown' ? 'strip.openGone' : 'strip.openBroke', { title: titleOf(node) })
  return null
}

/**
 * Puts a chapter that has arrived into a view: text, steps and time in one go, so that no key finds two chapters mixed.
 * Answers whether its counts moved.
 */
export function seat(view: View, dir: string, node: TreeChapter, arrived: Arrived): boolean {
  const { cited } = arrived
  const read = takeOver(view, dir, node.id) ?? arrived.read
  forgetClash(dir, node.id)
  Object.assign(view, {
    openDoc: read.doc, shownId: node.id, shownDocId: node.id, dir, readTurn: 0, chapterMtime: read.mtime, dirty: false, pickedAt: null, citedElsewhere: cited,
  } satisfies Partial<View>)
  const steps = rooms.writing.textStackOf(node.id)
  // They would splice text into a file that somebody else wrote since.
  if (!read.unwritten && steps.mtime !== read.mtime) steps.steps.clear()
  steps.mtime = read.mtime
  if (read.unwritten) stillUnwritten(view)
  const moved = extentMoved(node, read) && !isMissing(node, read.mtime, read)
  if (moved) extentInto(node, read)
  return moved
}

/**
 * The chapter as it still stands in another view that waits for its next one: the author may have typed in it since it
 * was read for this view. It is taken out there.
 */
function takeOver(view: View, dir: string, id: string): Omit<Read, 'stale'> | null {
  const held = everyView().find(other => other !== view && other.openDoc && other.shownDocId === id && other.dir === dir)
  if (!held) return null
  const { openDoc, chapterMtime, dirty } = held
  held.dirty = false
  inView(held, shut)
  return { doc: openDoc!, mtime: chapterMtime, ...extent(openDoc!), ...dirty && { unwritten: true as const } }
}

/** Ends what was open in the chapter a view is about to part with. What was typed until now goes to its own file. */
function part(view: View): void {
  rooms.writing.closeStep()
  rooms.writing.forgetStepPlace()
  rooms.blocks.dropPicked()
  rooms.tools.resetTools()
  rooms.checks.dropSuggestions()
  partWith(view)
  rememberPages(view)
}

/**
 * Reads a chapter into a view and shows it where the author left it. `turn` is the read the view waits for: one that
 * was overtaken lands nowhere. No chapter empties the paper.
 */
export async function showChapter(home: View, id: string | null, turn: number): Promise<void> {
  const node = treeNode(id)
  const dir = state.book?.dir
  const [arrived] = isChapter(node) && dir ? await fetchChapters(dir, [node]) : [null]
  if (home.shownId !== id || home.readTurn !== turn || state.book?.dir !== dir) return
  if (!arrived || !isChapter(node) || !dir) {
    home.readTurn = 0
    return void atHome(home, shut)
  }
  const moved = atHome(home, () => {
    part(home)
    const moved = seat(home, dir, node, arrived)
    paginate(home.openDoc!, node.place)
    return moved
  })
  if (moved === undefined) return
  if (moved) {
    rooms.tree.paintTree()
    rooms.tree.saveCounts()
  }
  if (desk.view !== home) return
  // Only now is there something to put a caret on.
  restoreCaret(node)
  rooms.finds.refindChapter()
  void run('Telling of a second version', rooms.halves.tellSeconds(id!))
}

/** Empties the paper of the chapter in force. No key reaches any text from here on. */
export function shut(): void {
  const { view, half } = desk
  if (view.openDoc) part(view)
  stopView(view)
  dropSettling()
  Object.assign(view, { openDoc: null, shownDocId: null, dir: null, pages: [], dirty: false, chapterMtime: 0, pickedAt: null } satisfies Partial<View>)
  view.stack.replaceChildren()
  if (half.paperViews.length === 1) half.paper.style.width = half.paper.style.height = ''
  rooms.writing.layCaret()
  rooms.cards.paintNotes()
}

/** The desk was hidden, or a character half built, when the sheets should have been poured again. */
let pourOwed = false

/** Pours again what could not be poured then. */
export function payPour(): void {
  if (pourOwed) repaginate()
}
document.addEventListener('compositionend', payPour)

/** Pours every chapter on the paper again: its format, a face or a break has changed. Desk and caret stay at their places. */
export function repaginate(): void {
  // At once, with the faces that are there: the text may have changed, and no key may meet the sheets of the one before.
  if (pourAll()) void run('Pouring the sheet', pourInFaces())
}

async function pourInFaces(): Promise<void> {
  if (await facesCome(everyView().flatMap(view => view.openDoc ?? []))) pourAll()
}

function pourAll(): boolean {
  pourOwed = state.view !== 'manuscript' || rooms.writing.composing()
  if (pourOwed) return false
  steadyFloating()
  const follow = keepReading()
  rooms.writing.keepSelection(layAnew)
  follow()
  rooms.cards.paintNotes()
  return true
}
