import type { Block, Doc, Place, Run } from '../../../../common/editor'
import { failed } from '../../../../common/records'
import { chaptersIn } from '../../../../common/tree'
import { api } from '../../../page'
import { state } from '../../../working'
import { inTurn, markDirty, outdate, repaginate, unwritten, write } from '../../chapters'
import { titleOf, tree } from '../../order'
import { rooms } from '../../rooms'
import { desk, type View } from '../../state'
import { everyView, inView } from '../../views'
import { holdCaretStill, selectionRange, setRange, textStackOf } from '../../writing'

// A link that says a chapter's title goes on saying it when the chapter gets another one: on the paper, and in the files of
// the volume's other chapters, one after the other.

export interface Retitled { id: string; from: string; to: string }

const pairOf = (run: Run, pairs: readonly Retitled[]) => run.j ? pairs.find(({ id, from }) => id === run.j && from === run.t) : undefined

/** Where a place stands once the links in front of it have their new words. Left as it is it could lie in one, where nothing can be typed. */
function carried([index, offset]: Place, block: Block | undefined, pairs: readonly Retitled[]): Place {
  let now = offset
  let end = 0
  for (const run of block?.runs ?? []) {
    end += run.t.length
    if (end <= offset) now += (pairOf(run, pairs)?.to ?? run.t).length - run.t.length
  }
  return [index, now]
}

/** Gives the links of a chapter their new words; answers whether any had the old ones. Words of the author's own stay. */
function retitleDoc({ blocks }: Pick<Doc, 'blocks'>, pairs: readonly Retitled[]): boolean {
  let changed = false
  for (const run of blocks.flatMap(block => block.runs)) {
    const pair = pairOf(run, pairs)
    if (!pair) continue
    run.t = pair.to
    changed = true
  }
  return changed
}

/** A step holds paragraphs as they were. Put back, a link in them would say a title that no later renaming finds. */
function retitleSteps(id: string, pairs: readonly Retitled[]): void {
  const { back, ahead } = textStackOf(id).steps
  for (const step of [...back, ...ahead]) {
    if (step.place) step.place = carried(step.place, step.blocks[step.place[0] - step.at], pairs)
    retitleDoc(step, pairs)
  }
}

/** A view's own save writes its chapter. */
function retitleViews(views: readonly View[], pairs: readonly Retitled[]): void {
  const { blocks = [] } = desk.view.openDoc ?? {}
  const caret = selectionRange()?.map(place => carried(place, blocks[place[0]], pairs))
  const changed = views.filter(view => inView(view, () => {
    if (!retitleDoc(view.openDoc!, pairs)) return false
    markDirty()
    return true
  }))
  // A title is text and may move a break.
  if (!changed.length) return
  repaginate()
  if (!caret || !changed.includes(desk.view)) return
  holdCaretStill()
  setRange(caret[0], caret[1])
}

export async function retitleLinks(given: readonly Retitled[]): Promise<void> {
  const pairs = given.filter(({ from, to }) => from && to && from !== to)
  const dir = state.book?.dir
  if (!pairs.length || !dir) return
  const holding = (id?: string) => everyView().filter(view => view.openDoc && view.dir === dir && (id === undefined || view.shownDocId === id))
  rooms.writing.closeStep()
  for (const { id } of chaptersIn(tree.chapterTree)) retitleSteps(id, pairs)
  retitleViews(holding(), pairs)
  for (const node of chaptersIn(tree.chapterTree)) {
    if (state.book?.dir !== dir) return
    await inTurn(async () => {
      try {
        // It may have come onto the paper since.
        const views = holding(node.id)
        const lost = unwritten(dir, node.id)
        if (views.length) return retitleViews(views, pairs)
        if (lost) return void retitleDoc(lost, pairs)
        await retitleFile(dir, node.id, titleOf(node), pairs, () => holding(node.id))
      } catch (fault) {
        console.error('A chapter keeps the old title of its links:', fault)
      }
    })
  }
}

async function retitleFile(dir: string, id: string, title: string, pairs: readonly Retitled[], holding: () => readonly View[]): Promise<void> {
  const read = await api.manuscript.chapter(dir, id)
  if (failed(read) || !read.mtime || state.book?.dir !== dir) return
  const views = holding()
  if (views.length) return retitleViews(views, pairs)
  if (!retitleDoc(read.doc, pairs)) return
  // Whoever has begun to read it for the paper reads it again, once this turn is through.
  outdate(dir, id)
  const steps = textStackOf(id)
  if (steps.mtime !== read.mtime) steps.steps.clear()
  await write({ dir, id, doc: read.doc, mtime: read.mtime, title })
}
