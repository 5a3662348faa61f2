import { chapterIds, isChapter } from '../../../common/tree'
import { run } from '../../page'
import { state } from '../../working'
import { tree, treeNode } from '../order'
import { rooms } from '../rooms'
import { drawSeen, fitAround, pourBeside, rememberPages, rollTo, stopView, topOf, withView } from '../sheets'
import { desk, freshView, type View } from '../state'
import { inOtherHalf, inView, layStackHandlers, viewAnywhere, viewOfId } from '../views'
import { enterView } from './entering'
import { markPlace, restoreCaret, writeOrder } from './place'
import { handOver, saveChapter, written } from './saving'
import { fetchChapters, seat, showChapter } from './showing'

// Which chapters stand on the paper. It follows the open chapter and the choice in the column.

/** The latest showing. It stays when it has settled, so that whoever needs the chapter to stand can always wait for it. */
export let showing: Promise<unknown> = Promise.resolve()
/** The one chapter still on its way from the disk. */
let loadingOne: Promise<unknown> = Promise.resolve()
/** Counts the showings of several chapters; only the latest goes on. */
let showTurn = 0
/** The chapters that one is loading. */
let wanting: readonly string[] | null = null
let readsAsked = 0

const same = (one: readonly string[] | null, other: readonly string[]) => one?.length === other.length && one.every((id, at) => id === other[at])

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
  if (open === desk.view.shownId && same(desk.half.paperViews.flatMap(view => view.shownId ?? []), wanted)) return showing
  if (wanted.length > 1) {
    if (!same(wanting, wanted)) {
      wanting = wanted
      showing = run('Showing the chapters', showMany(wanted))
    }
    return showing
  }
  dropShowing()
  const standing = viewOfId(open)
  if (standing) {
    // It keeps its caret and its steps, and does not move although the chapters above it go.
    fitAround(standing, () => {
      enterView(standing)
      dropViewsBut(standing)
    })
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
  const saved = saveChapter()
  const turn = ++readsAsked
  home.shownId = open
  home.readTurn = turn
  void writeOrder()
  return showing = loadingOne = run('Showing the chapter', saved.then(() => showChapter(home, open, turn)))
}

/** Takes a chapter off the paper; what was typed in it goes to its file. */
export function dropView(view: View): void {
  handOver(view)
  inView(view, () => rememberPages(view))
  stopView(view)
  view.stack.remove()
}

export function dropViewsBut(keep: View): void {
  const { half } = desk
  for (const view of half.paperViews) {
    if (view !== keep) dropView(view)
  }
  half.paperViews = [keep]
}

async function showMany(ids: readonly string[]): Promise<void> {
  const turn = ++showTurn
  try {
    await showManyNow(ids, turn)
  } finally {
    if (turn === showTurn) wanting = null
  }
}

/** Everything is read before anything on the paper changes: the author may be typing meanwhile. */
async function showManyNow(ids: readonly string[], turn: number): Promise<void> {
  const { half } = desk
  const dir = state.book?.dir
  const current = () => turn === showTurn && half === desk.half && dir === state.book?.dir
  await loadingOne
  await written()
  if (!dir || !current()) return
  const missing = ids.filter(id => !viewOfId(id)).map(treeNode).filter(isChapter)
  const arrivals = await fetchChapters(dir, missing)
  if (!current()) return
  // One that cannot be read is not tried again until the author chooses it again.
  const unread = missing.flatMap(({ id }, at) => arrivals[at] ? [] : id)
  half.shownWant = half.shownWant.filter(id => !unread.includes(id))

  let moved = false
  const made = missing.flatMap(({ id }, at) => {
    const node = treeNode(id)
    const arrived = arrivals[at]
    if (!arrived || !isChapter(node) || viewAnywhere(id)) return []
    const view = addStack()
    if (seat(view, dir, node, arrived)) moved = true
    return view
  })
  const order = ids.flatMap(id => viewOfId(id) ?? made.find(view => view.shownId === id) ?? [])
  const before = desk.view
  if (!order.length) {
    // What stands stays, and the strip has said why.
    tree.openId = before.shownId
    half.shownWant = half.paperViews.flatMap(view => view.shownId ?? [])
    return rooms.tree.markChosen()
  }
  const leaving = half.paperViews.filter(view => !order.includes(view))
  const target = order.find(view => view.shownId === tree.openId) ?? order[0]
  tree.openId = target.shownId
  fitAround(target === before ? target : null, () => {
    half.paperViews = order
    enterView(target)
    leaving.forEach(dropView)
    stackUp(order, target)
    for (const view of made) {
      view.stack.hidden = false
      withView(view, () => pourBeside(view.openDoc!))
    }
  })
  // Where another chapter comes in force, it opens where it was left.
  if (target !== before) rollTo(topOf(target) + Number(treeNode(target.shownId)?.place ?? 0))
  for (const view of order) withView(view, drawSeen)
  if (made.includes(target)) restoreCaret()
  if (!moved) return rooms.tree.markChosen()
  rooms.tree.paintTree()
  void rooms.tree.saveTree()
}

/** Puts the stacks into the order of the volume. The one in force is not moved, or it would lose the caret. */
function stackUp(order: readonly View[], target: View): void {
  const at = order.indexOf(target)
  order.slice(0, at).forEach(view => target.stack.before(view.stack))
  order.slice(at + 1).forEach(view => desk.half.caretLayer.before(view.stack))
}

/** A view for one more chapter, hidden until it is poured. */
function addStack(): View {
  const stack = desk.view.stack.cloneNode() as HTMLElement
  stack.removeAttribute('style')
  stack.hidden = true
  layStackHandlers(stack)
  desk.half.caretLayer.before(stack)
  return freshView(stack)
}
