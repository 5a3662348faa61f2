import { chapterIds, isChapter } from '../../../common/tree'
import { run } from '../../page'
import { state } from '../../working'
import { tree, treeNode } from '../order'
import { rooms } from '../rooms'
import { drawSeen, fitAround, layBeside, rememberPages, rollTo, stopView, topOf, viewAtDeskMiddle, viewRead, withView } from '../sheets'
import { desk, freshView, type Half, type View } from '../state'
import { inOtherHalf, inPane, inView, layStackHandlers, viewAnywhere, viewOfId } from '../views'
import { enterView } from './entering'
import { markPlace, restoreCaret, writeOrder } from './place'
import { partWith, saveTyped, written } from './saving'
import { fetchChapters, seat, showChapter } from './showing'

// Which chapters stand on the paper. It follows the open chapter and the choice in the column.

/** The latest showing. It stays when it has settled, so that whoever needs the chapter to stand can always wait for it. */
export let showing: Promise<unknown> = Promise.resolve()
/** The one chapter still on its way from the disk. */
let loadingOne: Promise<unknown> = Promise.resolve()
/** Counts the showings of several chapters; only the latest goes on. */
let showTurn = 0
/** The chapters that one is loading, and the half they come to. */
let wanting: { half: Half; ids: readonly string[] } | null = null
let readsAsked = 0

const same = (one: readonly string[], other: readonly string[]) => one.length === other.length && one.every((id, at) => id === other[at])

/** Nothing that is still being shown lands any more: another volume is opened. */
export function dropShowing(): void {
  showTurn++
  wanting = null
}

const openChapter = (): string | null => isChapter(treeNode(tree.openId)) ? tree.openId : null

/** What the paper of the half in force is to show, in the order of the volume. */
function wantedOnPaper(): string[] {
  const open = openChapter()
  const wanted = chapterIds(tree.chapterTree).filter(id => desk.half.shownWant.includes(id) && !inOtherHalf(id))
  return !open || wanted.includes(open) ? wanted : [open]
}

/** Lets the paper follow the open chapter and the choice. Answers the showing that will have them stand. */
export function followOpen(): Promise<unknown> {
  const aside = tree.openId && inOtherHalf(tree.openId) ? viewAnywhere(tree.openId) : null
  if (aside) {
    enterView(aside)
    rooms.tree.markChosen()
    return showing
  }
  const wanted = wantedOnPaper()
  if (wanted.length && !wanted.includes(tree.openId ?? '')) tree.openId = wanted[0]
  const open = openChapter()
  const others = wanting?.half === desk.half && !same(wanting.ids, wanted)
  if (open === desk.view.shownId && same(desk.half.paperViews.flatMap(view => view.shownId ?? []), wanted)) {
    // The author has come back to what stands before the others arrived.
    if (others) dropShowing()
    return showing
  }
  if (wanted.length > 1) {
    if (!wanting || others || wanting.half !== desk.half) {
      wanting = { half: desk.half, ids: wanted }
      showing = run('Showing the chapters', showMany(wanted))
    }
    return showing
  }
  dropShowing()
  const standing = viewOfId(open)
  if (standing) {
    // It keeps its caret and its steps, and does not move although the chapters above it go.
    const seen = inSight(standing)
    fitAround(seen ? standing : null, () => {
      enterView(standing)
      dropViewsBut(standing)
    })
    if (!seen) rollTo(placeIn(standing))
    drawSeen()
    return showing
  }
  const home = desk.view
  markPlace()
  dropViewsBut(home)
  if (open && home.openDoc && home.shownDocId === open) {
    // The next chapter has not come yet, so this one still stands, with whatever was typed since.
    Object.assign(home, { shownId: open, readTurn: 0 } satisfies Partial<View>)
    void writeOrder()
    return showing
  }
  const saved = saveTyped()
  const turn = ++readsAsked
  home.shownId = open
  home.readTurn = turn
  void writeOrder()
  return showing = loadingOne = run('Showing the chapter', saved.then(() => showChapter(home, open, turn)))
}

/** Whether the author sees any of a chapter on the paper of the half in force. */
function inSight({ stack }: View): boolean {
  const [seen, own] = [desk.half.desk, stack].map(element => element.getBoundingClientRect())
  return own.height > 0 && own.bottom > seen.top && own.top < seen.bottom
}

/** How far from its top a chapter was left. */
const placeIn = ({ shownId }: View): number => Number(treeNode(shownId)?.place ?? 0)

/** Takes a chapter off the paper; what was typed in it goes to its file. */
export function dropView(view: View): void {
  endView(view)
  view.stack.remove()
}

function endView(view: View): void {
  partWith(view)
  inView(view, () => rememberPages(view))
  stopView(view)
}

export function dropViewsBut(keep: View): void {
  const { half } = desk
  const leaving = half.paperViews.filter(view => view !== keep)
  leaving.forEach(endView)
  half.paperViews = [keep]
  const far = leaving.length > AT_ONCE ? farBelow(leaving, keep) : []
  for (const { stack } of leaving) if (!far.includes(stack)) stack.remove()
  if (far.length) clearAway(half, far)
}

/** So many chapters go from the paper in one go. A whole novel's sheets take longer than a letter may wait. */
const AT_ONCE = 12

/** Of chapters that leave, the stacks that lie below all that the desk can show once another one stands alone. */
function farBelow(leaving: readonly View[], keep: View): HTMLElement[] {
  const { desk: surface } = desk.half
  const reach = keep.stack.getBoundingClientRect().height + 4 * surface.clientHeight
  const held = [document.activeElement, getSelection()?.anchorNode ?? null]
  return leaving.filter(view => topOf(view) > reach && !held.some(node => view.stack.contains(node))).map(({ stack }) => stack)
}

let clearing: { paper: HTMLElement; stacks: HTMLElement[] } | null = null

/** Removes stacks when the window has time. Until then the paper ends above them, or where another chapter makes it longer, nobody sees or presses them. */
function clearAway({ paper }: Half, stacks: HTMLElement[]): void {
  clearNow()
  clearing = { paper, stacks }
  paper.style.overflowY = 'clip'
  for (const { style } of stacks) style.clipPath = 'inset(100%)'
  const some = () => requestIdleCallback(() => {
    if (clearing?.stacks !== stacks) return
    for (const stack of stacks.splice(-AT_ONCE)) stack.remove()
    stacks.length ? some() : clearNow()
  }, { timeout: NEXT_LATEST })
  some()
}

/** Removes what is left of them: other chapters come in their place. */
function clearNow(): void {
  clearing?.stacks.forEach(stack => stack.remove())
  clearing?.paper.style.removeProperty('overflow-y')
  clearing = null
}

/** Of the chapters on a paper that still stand in the order, the one in force there, else the next below it, else the last above. */
export function nextOnPaper({ paperViews, viewNow }: Half): View | null {
  const at = paperViews.indexOf(viewNow)
  return [...paperViews.slice(at), ...paperViews.slice(0, at).reverse()].find(view => isChapter(treeNode(view.shownId))) ?? null
}

/**
 * Lets the paper of the half not in force follow an order that has changed: what has left it goes, and what an undo brought
 * back comes again. Answers whether a chapter is left on it; the last one stays.
 */
export function followAside(half: Half): boolean {
  const next = nextOnPaper(half)
  if (!next) return false
  const gone = half.paperViews.filter(view => !isChapter(treeNode(view.shownId)))
  if (gone.length) inPane(half, () => {
    const read = viewAtDeskMiddle()
    const stays = read && !gone.includes(read) ? read : inSight(next) ? next : null
    fitAround(stays, () => {
      gone.forEach(dropView)
      half.paperViews = half.paperViews.filter(view => !gone.includes(view))
      if (half.viewNow === next) return
      half.viewNow = next
      rooms.checks.clearWaves()
      rooms.cards.paintNotes()
    })
    if (!stays) rollTo(topOf(next) + placeIn(next))
  })
  const wanted = chapterIds(tree.chapterTree).filter(id => half.shownWant.includes(id) && !viewOfId(id))
  const standing = half.paperViews.map(view => view.shownId ?? '')
  if (standing.length < wanted.length && standing.every(id => wanted.includes(id))) {
    wanting = { half, ids: wanted }
    showing = run('Showing the chapters', showMany(wanted, half))
  }
  return true
}

async function showMany(ids: readonly string[], half = desk.half): Promise<void> {
  const turn = ++showTurn
  try {
    await showManyNow(ids, turn, half)
  } finally {
    if (turn === showTurn) wanting = null
  }
}

/** The latest the next of several chapters follows, however busy the window is, in milliseconds. */
const NEXT_LATEST = 100

/**
 * The open chapter stands first, then the others one by one, the nearest before those further away, and no key waits for
 * more than one of them. A chapter is read before anything on the paper changes: the author may be typing meanwhile.
 */
async function showManyNow(ids: readonly string[], turn: number, half: Half): Promise<void> {
  const aside = half !== desk.half
  const dir = state.book?.dir
  const current = () => turn === showTurn && dir === state.book?.dir && desk.halves.includes(half)
  await loadingOne
  await written()
  if (!dir || !current() || (!aside && half !== desk.half)) return
  const open = ids.indexOf((aside ? half.viewNow.shownId : tree.openId) ?? '')
  const away = (id: string) => Math.abs(ids.indexOf(id) - open)
  const missing = ids.filter(id => !viewAnywhere(id)).sort((one, other) => away(one) - away(other))
  const unread: string[] = []
  let moved = false
  const order = (made: View | null = null) => ids.flatMap(id => made?.shownId === id ? made : viewOfId(id) ?? [])
  let laid = aside || viewOfId(tree.openId) !== null
  if (laid && !aside) layFirst(order(), null)
  for (const id of missing) {
    if (laid) await new Promise(done => requestIdleCallback(done, { timeout: NEXT_LATEST }))
    const asked = treeNode(id)
    if (!current()) return
    if (!isChapter(asked)) continue
    const [arrived] = await fetchChapters(dir, [asked])
    if (!current() || (!laid && half !== desk.half)) return
    if (!arrived) unread.push(id)
    const node = treeNode(id)
    if (!arrived || !isChapter(node) || viewAnywhere(id)) continue
    // The author may have gone on into the other half.
    withView(half.viewNow, () => {
      const made = addStack()
      if (seat(made, dir, node, arrived)) moved = true
      if (laid) layFurther(order(made), made)
      else layFirst(order(made), made)
    })
    laid = true
  }
  // One that cannot be read is not tried again until the author chooses it again.
  half.shownWant = half.shownWant.filter(id => !unread.includes(id))
  if (!laid && order().length) layFirst(order(), null)
  else if (!laid) {
    // What stands stays, and the strip has said why.
    tree.openId = desk.view.shownId
    half.shownWant = half.paperViews.flatMap(view => view.shownId ?? [])
  }
  if (!moved) return rooms.tree.markChosen()
  rooms.tree.paintTree()
  rooms.tree.saveCounts()
}

/** The open chapter comes in force, or the first that stands, and what is no longer chosen goes. */
function layFirst(order: View[], made: View | null): void {
  const { half } = desk
  const leaving = half.paperViews.filter(view => !order.includes(view))
  const before = desk.view
  const target = order.find(view => view.shownId === tree.openId) ?? order[0]
  tree.openId = target.shownId
  const stays = target === before || inSight(target)
  const read = viewRead()
  fitAround(!stays ? null : read && order.includes(read) ? read : target, () => {
    half.paperViews = order
    enterView(target)
    leaving.forEach(dropView)
    stackUp(order, target)
    if (made) layNew(made)
  })
  // One that has come, or was out of sight, opens where it was left.
  if (!stays) rollTo(topOf(target) + placeIn(target))
  for (const view of order) withView(view, drawSeen)
  if (target === made) restoreCaret()
}

/** What the author sees and where they write stays as it is. */
function layFurther(order: View[], made: View): void {
  fitAround(viewAtDeskMiddle(), () => {
    desk.half.paperViews = order
    stackUp(order, desk.view)
    layNew(made)
  })
  withView(made, drawSeen)
}

function layNew(view: View): void {
  view.stack.hidden = false
  withView(view, () => layBeside(view.openDoc!))
}

/** Puts the stacks into the order of the volume. The one in force is not moved, or it would lose the caret. */
function stackUp(order: readonly View[], target: View): void {
  const at = order.indexOf(target)
  const before = (views: readonly View[], end: Element) => views.reduceRight((next, { stack }) => {
    if (stack.nextElementSibling !== next) next.before(stack)
    return stack
  }, end)
  before(order.slice(0, at), target.stack)
  before(order.slice(at + 1), desk.half.caretLayer)
}

/** A view for one more chapter, hidden until it is poured. */
function addStack(): View {
  clearNow()
  const stack = desk.view.stack.cloneNode() as HTMLElement
  stack.removeAttribute('style')
  stack.hidden = true
  layStackHandlers(stack)
  desk.half.caretLayer.before(stack)
  return freshView(stack)
}
