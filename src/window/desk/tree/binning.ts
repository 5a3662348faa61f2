import { type Failure, type TreeEntry } from '../../../common/records'
import { chapterIds, chaptersIn, isChapter, isSection } from '../../../common/tree'
import { askDialog, number, run, showStrip } from '../../page'
import { state } from '../../working'
import { ensureChapter, inTurn, lostWrite } from '../chapters'
import { chosenNodes, titleOf, tree, treeNode, treeVisible } from '../order'
import { rooms } from '../rooms'
import { bringStanding, going, sendOff, stands, tellStayed } from './files'
import { treeWords } from './figures'
import { handUp, saidOf, takeOut } from './making'
import { leavePapers } from './papers'
import { focusLater, paintTree } from './rows'
import { beginStep } from './steps'
import { saveTree } from './writes'

// Chapters and sections go to the system's recycle bin, and one undo brings them back. A question is asked only where
// words are at stake.

/** A question is on its way to the author or stands: a second tap of the key asks nothing more. */
let asking = false

export function doDelete(): void {
  const nodes = chosenNodes()
  if (nodes.length && !asking) void run('Deleting', trashMarked(nodes))
}

async function trashMarked(marked: readonly TreeEntry[]): Promise<void> {
  const focus = focusLater()
  asking = true
  const sure = await decided(marked).finally(() => { asking = false })
  if (sure) await carryOff(sure.push, marked, sure.all ? chaptersIn(marked) : marked.filter(isChapter), { focus, letting: !sure.all })
}

/** The step begun before the author was asked, and whether all inside the sections goes too; null where nothing is to go. */
async function decided(marked: readonly TreeEntry[]): Promise<{ push: () => void; all: boolean } | null> {
  const dir = state.book?.dir
  // Words that are not written yet count too, and none of them may be lost.
  if (!dir || await lostWrite()) return null
  await rooms.halves.fetchSeconds()
  if (state.book?.dir !== dir) return null
  const push = beginStep('tree.trashed')
  const all = await asked(marked)
  return all === null ? null : { push, all }
}

/** Asks before words go. Answers whether everything inside the sections goes too, null where nothing is to go. */
async function asked(marked: readonly TreeEntry[]): Promise<boolean | null> {
  const chapters = marked.filter(isChapter)
  const sections = marked.filter(isSection)
  const every = chaptersIn(marked)
  const whole = treeWordsOf(marked)
  const now = treeWordsOf(chapters)
  const carried = every.some(({ id }) => tree.secondCounts.get(id))
  if (!whole && !carried) return true
  const many = marked.length > 1 ? 'Many' : ''
  const values = { ...saidOf(marked), words: number(now), whole: number(whole) }
  const armed = `dialog.trashSection.body${many}Armed`
  const question = !sections.length
    ? { title: 'dialog.trash.title', body: `dialog.trash.body${many}${carried ? 'Seconds' : ''}`, confirm: 'dialog.trash.confirm', severe: true }
    : {
        title: `dialog.trashSection.title${many}`, confirm: 'dialog.trashSection.confirm',
        ...(every.length > chapters.length
          ? { body: `dialog.trashSection.body${many}${many && now ? 'Words' : ''}`, bodyArmed: armed, check: 'dialog.trashSection.check' }
          : { body: armed, severe: true }),
      }
  const answer = await askDialog('confirm', { of: state.book!.kind, values, ...question })
  if (!answer) return null
  return answer === true || answer.toTrash
}

const treeWordsOf = (nodes: readonly TreeEntry[]) => nodes.reduce((sum, node) => sum + treeWords(node), 0)

interface Carrying {
  /** Where the keyboard goes at the end. */
  focus: ReturnType<typeof focusLater>
  /** What is left in a marked section moves up in its place. */
  letting?: boolean
  /** Said for one entry and for several, in place of the deletion's own sentences. */
  strip?: readonly [one: string, many: string]
}

/**
 * Sends chapters to the bin and takes them and the marked sections out of the tree, as one step, begun before the author
 * was asked. Answers the marked entries that left.
 */
export async function carryOff(push: () => void, nodes: readonly TreeEntry[], chapters: readonly TreeEntry[], { focus, letting = false, strip }: Carrying): Promise<TreeEntry[]> {
  const dir = state.book?.dir
  const { focusId } = tree
  if (!dir || await lostWrite()) return []
  const gone = new Set<string>()
  let failure: Failure | null = null
  try {
    for (const { id } of chapters) {
      if (state.book?.dir !== dir) break
      going.add(id)
      const sent = await inTurn(async () => stands(dir, id) ? { failure: await sendOff(dir, id) } : null)
      failure = sent?.failure ?? null
      if (failure) break
      if (sent) gone.add(id)
    }
  } finally {
    for (const { id } of chapters) going.delete(id)
  }
  if (state.book?.dir !== dir || tree.loading) {
    // Nothing stays half done in a volume that was left.
    for (const node of chapters) if (gone.has(node.id)) await bringStanding(dir, node.id, titleOf(node))
    return []
  }
  // As they stand now: the author may have taken a step back meanwhile.
  const leaving = nodes.map(({ id }) => treeNode(id)).filter(isSection).filter(section => letting || chapterIds([section]).every(id => gone.has(id)))
  if (gone.size || leaving.length) {
    push()
    // The heads last, so that they hand up exactly what is left.
    takeOut(chapters.filter(({ id }) => gone.has(id)))
    if (letting) leaving.forEach(handUp)
    else takeOut(leaving)
    tree.chosen.clear()
    // Before any wait: the volume may be left in it.
    void saveTree()
    if (!chapterIds(tree.chapterTree).length) await ensureChapter()
    leavePapers()
    if (tree.focusId === focusId || !treeNode(tree.focusId)) tree.focusId = treeVisible()[0] ?? null
    paintTree()
    if (tree.focusId) focus(tree.focusId)
    void run('Counting second versions', rooms.halves.fetchSeconds())
  }
  const left = nodes.filter(({ id }) => !treeNode(id))
  if (left.length) {
    const [one, many] = strip ?? ['strip.trashed', left.some(isSection) ? 'strip.trashedEntries' : 'strip.trashedMany']
    showStrip(left.length === 1 ? one : many, saidOf(left), null, {}, state.book?.kind)
  }
  if (failure) await tellStayed(failure)
  return left
}
