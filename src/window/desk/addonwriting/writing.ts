import type { EditChange } from '../../../common/addonedits'
import { blockLength, compare, elementIdOf, elementOf, remove, type Block, type Doc } from '../../../common/editor'
import { isChapter } from '../../../common/tree'
import { notify, t } from '../../page'
import { floatingLeads, floatingStands } from '../../page/floating'
import { layMarks } from '../../pour'
import { state, viewBox } from '../../working'
import { titleById } from '../../working/addons/shelf'
import { markDirty, repaginate } from '../chapters'
import { treeNode } from '../order'
import { rooms } from '../rooms'
import { drawAnew, isWide, topOf, viewRead } from '../sheets'
import { desk } from '../state'
import { onStack } from '../views'
import { abandonStep, closeSigned, closeStep, cursorPlace, keepFollowed, openStep, pen, redraw, remeasure, selectionRange, setCaretAway, sheetAt, signStep, walking } from '../writing'
import { followHolds, holdSelection, movedBy, pointBy, type Laid, type Moved } from './holds'
import { drawSuggestions } from '../checks'
import { planOf, type Plan, type Rewrite } from './plan'

// An add-on writes into the chapter in force while its author goes on there. A call is one step of the author's undo or nothing
// at all, and whatever the author holds stays on its own words: caret and selection, a footnote being written, a passage that a
// tool is about to act on, a picked picture.

type Written = { written: true } | { written: false; why: string; at: number }

/** How often it is looked whether the author has let go of the text, in milliseconds. */
const LOOK = 20

/** Whether the author is pressing on a sheet: choosing a passage, or carrying or sizing what stands there. */
let pressing = false
onStack('pointerdown', () => { pressing = true }, true)
for (const type of ['pointermove', 'pointerup', 'pointercancel'] as const) {
  addEventListener(type, ({ buttons }) => { if (!buttons) pressing = false }, true)
}

/**
 * Whether the author is doing something that a change of the text would break: a character half built, a menu or the colours,
 * which act on the place they were opened at, a number typed for a passage, chapters being joined, steps taken back one by one.
 */
const inHand = (): boolean => pressing || walking() || rooms.writing.composing() || (floatingStands() && !floatingLeads())
  || Boolean(document.activeElement?.closest('[data-live], .picker')) || desk.view.stack.contentEditable === 'false'

/** So many new paragraphs take a while to lay out. */
const MANY = 200
/** Whether a call would have the author's keys wait: it brings much in front of them, and they are typing. */
function holdsUp(changes: readonly EditChange[]): boolean {
  if (!rooms.writing.typing()) return false
  const caret = cursorPlace()
  const ahead = changes.filter(change => change.act === 'insert' && caret && compare(change.spot.from, caret) <= 0) as { text: string }[]
  return ahead.reduce((sum, { text }) => sum + text.split('\n').length - 1, 0) > MANY
}

/** The calls that wait, in the order in which they came: of two that say something of one element the later holds. */
const waiting: (readonly EditChange[])[] = []

/** Writes the changes of a call, or none. It waits for the author's hands until a time, in milliseconds since 1970. */
export async function writeChanges(changes: readonly EditChange[], writer: string, until: number): Promise<Written> {
  waiting.push(changes)
  try {
    while (waiting[0] !== changes || inHand() || holdsUp(changes)) {
      await new Promise(done => setTimeout(done, LOOK))
      if (Date.now() > until) return { written: false, why: 'late', at: 0 }
    }
  } finally {
    waiting.splice(waiting.indexOf(changes), 1)
  }
  const { openDoc: doc, shownId, shownDocId: chapter, readTurn } = desk.view
  // While a chapter is being read its model is about to go, and what was written into it.
  if (!doc || !chapter || chapter !== shownId || readTurn) return { written: false, why: 'chapter', at: 0 }
  const plan = planOf(changes, { doc, chapter, writer, caret: selectionRange()?.[1] ?? null })
  if ('why' in plan) return { written: false, ...plan }
  if (plan.rewrites.length || plan.updates.length) {
    laidOut(() => rooms.footnotes.keepFoot(() => write(doc, plan, writer)))
    notify({ text: t('addon.wrote', { name: titleById(writer) }) }, writer, true)
    drawSuggestions()
  }
  return { written: true }
}

/**
 * Does something that measures the sheets. They have no size while the author is in another view, so for that long they are laid
 * out; nothing of it is seen.
 */
function laidOut<T>(work: () => T): T {
  const view = viewBox('manuscript')
  const { hidden } = view
  view.hidden = false
  try {
    return work()
  } finally {
    view.hidden = hidden
  }
}

function write(doc: Doc, { rewrites, updates }: Plan, writer: string): void {
  const { view, half } = desk
  const { scrollTop, scrollLeft } = half.desk
  // The author may be reading in a chapter below, which is placed by the height of this one.
  const read = viewRead() ?? view
  const away = scrollTop - topOf(read)
  const held = holdSelection()
  const { pickedAt } = view
  const followed = keepFollowed(doc)
  const armed = { ...pen }
  let moved: Moved = range => range
  closeStep()
  openStep('edit', held && cursorPlace())
  signStep(writer)
  setCaretAway(true)
  try {
    for (const { id, said } of updates) Object.assign(elementOf(doc, id)!, said)
    const now = rewrites.length ? rewrite(doc, rewrites) : moved
    if (updates.length) drawElements(doc, new Set(updates.map(({ id }) => id)))
    markDirty()
    closeSigned()
    moved = now
  } catch (fault) {
    // Half a call is none.
    view.pickedAt = pickedAt
    try {
      abandonStep()
    } finally {
      repaginate()
    }
    throw fault
  } finally {
    closeStep()
    setCaretAway(false)
    const point = pointBy(moved)
    const node = treeNode(view.shownDocId)
    if (state.view !== 'manuscript' && isChapter(node) && node.caret) node.caret = point(node.caret)
    held?.(moved)
    Object.assign(pen, armed, { armedAt: armed.armedAt && point(armed.armedAt) })
    followed(point)
    followHolds(moved)
    Object.assign(half.desk, { scrollTop: topOf(read) + away, scrollLeft })
  }
}

/** From so many places on that lie far apart, all of the chapter is drawn anew instead of the sheets around each. */
const PLACES = 3

/** Lays what is new into the chapter, from its end to its head, and draws it. */
function rewrite(doc: Doc, rewrites: readonly Rewrite[]): Moved {
  const { view } = desk
  const { pickedAt } = view
  const laid: Laid[] = []
  const moved = movedBy(laid)
  const point = pointBy(moved)
  const change = (group: readonly Rewrite[]) => () => {
    for (const { a, b, put } of group) laid.push([a, b, put(doc, remove(doc, a, b))])
    if (pickedAt !== null) [view.pickedAt] = point([pickedAt, 0])
    return point(group[0].b)
  }
  const groups = together(rewrites)
  const first = sheetAt(rewrites.at(-1)!.a)
  if (groups.length > PLACES && isWide(sheetAt(rewrites[0].b) - first)) {
    change(rewrites)()
    drawAnew(Math.max(0, first - 1), point)
    layMarks(view.stack, doc, view.drawing)
  } else for (const group of groups) redraw(group.at(-1)!.a, group[0].b, change(group))
  return moved
}

/** Parts rewrites into those that stand on the same sheets. */
function together(rewrites: readonly Rewrite[]): Rewrite[][] {
  const groups: Rewrite[][] = []
  let head = Infinity
  for (const rewrite of rewrites) {
    if (sheetAt(rewrite.b) < head - 1) groups.push([])
    groups.at(-1)!.push(rewrite)
    head = sheetAt(rewrite.a)
  }
  return groups
}

/** Draws elements anew that say something else. Their size may have changed. */
function drawElements({ blocks }: Doc, ids: ReadonlySet<string>): void {
  const holds = ({ runs }: Block) => runs.some(run => ids.has(elementIdOf(run) ?? ''))
  const last = blocks.findLastIndex(holds)
  if (last >= 0) remeasure([blocks.findIndex(holds), 0], [last, blockLength(blocks[last])])
}
