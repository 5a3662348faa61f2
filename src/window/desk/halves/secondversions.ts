import { failed, type Failure } from '../../../common/records'
import { api, askDialog, el, iconSpan, number, run, showStrip, t } from '../../page'
import { state } from '../../working'
import { chooseOnly, followOpen, forgetClash, inTurn, lostWrite, secondView, shut } from '../chapters'
import { titleOf, tree, treeLocate, treeNode, type Kept } from '../order'
import { rooms } from '../rooms'
import { desk } from '../state'
import { viewAnywhere } from '../views'
import { closeHalf } from './halves'
import { closeSecond, openSecond, secondShown, whenSaid, type Answers } from './reading'

// Texts that lie beside a chapter because its file was changed by somebody else. The author hears of them, reads them
// beside the chapter, and keeps or bins each.

/** The chapter whose second versions are being opened; showing the chapter itself says nothing of them then. */
let secondOpening: string | null = null

const open = (dir: string) => state.book?.dir === dir

/** Asks the disk how many second versions lie beside each chapter, and which have lost theirs. */
export async function fetchSeconds(): Promise<void> {
  const dir = state.book?.dir
  if (!dir) return
  const answer = await api.manuscript.seconds(dir)
  if (!open(dir) || failed(answer)) return
  const { counts, lone } = answer
  const before = JSON.stringify([Object.fromEntries(tree.secondCounts), tree.loneSeconds])
  tree.secondCounts = new Map(Object.entries(counts))
  tree.loneSeconds = lone
  if (JSON.stringify([counts, lone]) !== before) rooms.tree.paintTree()
  const shown = secondShown?.id
  if (shown && !counts[shown] && !lone.some(({ id }) => id === shown)) closeSecond()
}

/** Rows at the foot of the tree for what has no chapter any more. */
export function loneRows(): HTMLElement[] {
  return tree.loneSeconds.map(({ id, words }) => {
    const row = el('button', secondShown?.id === id ? 'tlone shown' : 'tlone')
    row.type = 'button'
    row.dataset.lone = id
    row.append(iconSpan('call_split'), el('span', 'tlabel', t('second.lone')), el('span', 'twords', number(words)))
    row.addEventListener('click', () => void show(id))
    return row
  })
}

const show = (id: string) => run('Showing a second version', showSeconds(id))

/** Says once that second versions lie beside a chapter that was just shown. */
export async function tellSeconds(id: string): Promise<void> {
  const dir = state.book?.dir
  const known = () => secondShown?.id === id || secondOpening === id
  if (!dir || known()) return
  const list = await api.manuscript.secondsOf(dir, id)
  if (failed(list) || !open(dir) || desk.view.shownId !== id) return
  if ((tree.secondCounts.get(id) ?? 0) !== list.length) void run('Counting second versions', fetchSeconds())
  if (!list.length || known()) return
  const values = { title: titleOf(treeNode(id)), when: whenSaid(list[0].mtime), count: number(list.length) }
  showStrip(list.length > 1 ? 'strip.secondsHere' : 'strip.secondHere', values, secondView(dir, id), { corner: true })
}

/** Shows a chapter's second versions, the newest first, beside the chapter as the project holds it. */
export async function showSeconds(id: string): Promise<void> {
  const dir = state.book?.dir
  if (!dir) return
  closeSecond()
  secondOpening = id
  try {
    // In a clash the write itself becomes a second version.
    if (await lostWrite()) return
    const list = await api.manuscript.secondsOf(dir, id)
    if (!open(dir) || failed(list)) return
    if (!list.length) return fetchSeconds()
    if (treeNode(id)) await documentLeft(dir, id)
    if (open(dir)) await openSecond(dir, id, list, 0, ANSWERS)
  } finally {
    secondOpening = null
  }
}

/** Puts the document alone on the left. */
async function documentLeft(dir: string, id: string): Promise<void> {
  if (desk.halves.length > 1) {
    const stands = viewAnywhere(id)
    closeHalf(desk.halves.find(half => stands && !half.paperViews.includes(stands)) ?? desk.halves[1])
  }
  // Its sheets still show the author's own text, which is the second version now.
  if (forgetClash(dir, id) && desk.view.shownId === id) {
    shut()
    desk.view.shownId = null
  }
  chooseOnly(id)
  rooms.tree.markChosen()
  await followOpen()
}

const ANSWERS: Answers = {
  page(at) {
    const { dir, id, list } = secondShown!
    void run('Showing a second version', openSecond(dir, id, list, at, ANSWERS))
  },
  keep: () => void run('Keeping a second version', keepShown()),
  drop: () => void run('Deleting a second version', dropShown()),
}

/** A second version stands as a chapter of its own now, and no longer beside its old one. Answers what hindered that. */
export async function leaveBeside(dir: string, kept: Kept): Promise<Failure | null> {
  if (!kept.beside) return null
  const gone = await api.manuscript.trashSecond(dir, kept.of, kept.beside.name, kept.beside.mtime)
  if (failed(gone)) return gone
  kept.beside = null
  return null
}

/** Takes the version shown into the tree as a chapter of its own. Only then does it leave its old place. */
async function keepShown(): Promise<void> {
  if (!secondShown || !open(secondShown.dir)) return
  const { dir, id, list, at } = secondShown
  const { name: file, mtime } = list[at]
  const node = treeNode(id)
  const answer = await api.manuscript.keepSecond(dir, id, file)
  if (!open(dir)) return
  if (failed(answer)) return showStrip('strip.secondBroke')
  const { made } = answer
  const name = made.title = t('second.keptTitle', { title: titleOf(node) })
  const kept: Kept = { id: made.id, of: id, beside: { name: file, mtime } }
  const beside = node && treeLocate(id)
  await rooms.tree.placeMade([made], beside ? { parent: beside.parent, index: beside.index + 1 } : { parent: null, index: tree.chapterTree.length }, 'tree.kept', kept)
  const takenBack = () => open(dir) && !treeNode(made.id)
  if (takenBack()) return
  closeSecond()
  chooseOnly(made.id)
  rooms.tree.markChosen()
  const stays = await inTurn(async () => takenBack() ? null : leaveBeside(dir, kept))
  void run('Counting second versions', fetchSeconds())
  if (!open(dir) || takenBack()) return
  if (stays) showStrip('strip.secondStayed', { name })
  else showStrip(node ? 'strip.secondKept' : 'strip.secondKeptEnd', { name, title: titleOf(node) }, null, {}, state.book!.kind)
}

/** Moves the version shown to the recycle bin, after a question. */
async function dropShown(): Promise<void> {
  const shown = secondShown
  if (!shown || !open(shown.dir)) return
  const { dir, id, list, at } = shown
  const { name: file, mtime, words } = list[at]
  const node = treeNode(id)
  const title = titleOf(node)
  const sure = await askDialog('confirm', {
    of: state.book!.kind, severe: true, title: 'dialog.second.title', body: node ? 'dialog.second.body' : 'dialog.second.bodyLone',
    confirm: 'dialog.second.confirm', values: { name: title, words: number(words) },
  })
  if (!sure || secondShown !== shown) return
  const answer = await api.manuscript.trashSecond(dir, id, file, mtime)
  if (!open(dir)) return
  if (failed(answer)) {
    const { code, message = '' } = answer.error
    return code === 'changed' ? showStrip('strip.secondChanged') : showStrip('strip.secondTrashBroke', { message })
  }
  void run('Counting second versions', fetchSeconds())
  const left = await api.manuscript.secondsOf(dir, id)
  if (secondShown === shown) {
    if (!failed(left) && left.length) await openSecond(dir, id, left, Math.min(at, left.length - 1), ANSWERS)
    else closeSecond()
  }
  showStrip(node ? 'strip.secondTrashed' : 'strip.secondTrashedLone', { title })
}
