import { failed, type TreeEntry, type TreeSection } from '../../../common/records'
import { isSection } from '../../../common/tree'
import { api, notice, number, say, t } from '../../page'
import { state } from '../../working'
import { chooseOnly } from '../chapters'
import { chosenNodes, titleOf, tk, tree, treeLocate, treeNode, treeVisible } from '../order'
import { startTreeRename } from './naming'
import { focusRow, paintTree } from './rows'
import { pushUndo } from './steps'
import { saveTree } from './writes'

// New chapters and sections, and sections that go while what stood in them stays.

export const newSection = (items: TreeEntry[] = []): TreeSection => ({ type: 'section', id: crypto.randomUUID(), title: t('tree.newSection'), items })

/** Makes an entry at the end of a section, or of the tree, and lets the author name it. */
export async function newEntry(kind: 'chapter' | 'section', into: string | null = null): Promise<void> {
  const dir = state.book?.dir
  if (!dir || tree.loading) return
  const entry = kind === 'section' ? newSection() : await newChapter(dir)
  // A file made for a volume left meanwhile stays there, and is listed when that is read again.
  if (!entry || state.book?.dir !== dir || tree.loading) return
  takeOut([entry])
  pushUndo('tree.made')
  const section = treeNode(into)
  if (isSection(section)) {
    section.items.push(entry)
    tree.folded.delete(section.id)
  } else tree.chapterTree.push(entry)
  await standNew(entry, true)
}

/** An entry without a file could not be written into, so the file comes first. */
async function newChapter(dir: string): Promise<TreeEntry | null> {
  const made = await api.manuscript.create(dir, null)
  if (!failed(made)) return { type: 'chapter', id: made.id, title: tk('tree.newChapter'), words: 0 }
  await tellUnwritten(made.error.message)
  return null
}

export const tellUnwritten = (message = ''): Promise<unknown> =>
  notice('notice.tree.write.title', 'notice.tree.write.body', { message }, true, state.book?.kind)

/** Chooses an entry that has just come into the tree, shows it and asks for its name. */
export async function standNew(entry: TreeEntry, fresh = false): Promise<void> {
  chooseOnly(entry.id)
  tree.focusId = entry.id
  paintTree()
  const saved = saveTree()
  startTreeRename(entry.id, fresh)
  await saved
}

/** Puts the chosen entries into a new section where the first of them stands. */
export async function wrapInSection(): Promise<void> {
  const nodes = chosenNodes()
  const first = nodes[0] && treeLocate(nodes[0].id)
  if (!first) return
  pushUndo('tree.made')
  const { list, index } = first
  const section = newSection(takeOut(nodes))
  list.splice(index, 0, section)
  await standNew(section)
}

/** Takes entries out of the lists they stand in, and answers them. */
export function takeOut(nodes: readonly TreeEntry[]): TreeEntry[] {
  for (const { id } of nodes) {
    const at = treeLocate(id)
    at?.list.splice(at.index, 1)
  }
  return [...nodes]
}

/** Puts what stands in a section in its place. */
export function handUp({ id }: TreeSection): void {
  const at = treeLocate(id)
  const section = at?.list[at.index]
  if (at && isSection(section)) at.list.splice(at.index, 1, ...section.items)
}

/** Dissolves sections: what stands in them moves up into their places. */
export async function dissolve(sections: readonly TreeSection[]): Promise<void> {
  if (!sections.length) return
  pushUndo('tree.dissolved')
  const [{ items, title }] = sections
  const first = items[0]?.id
  const count = items.length
  sections.forEach(handUp)
  tree.chosen.clear()
  tree.focusId = first ?? treeVisible()[0] ?? null
  paintTree()
  if (tree.focusId) focusRow(tree.focusId)
  const name = title || tk('tree.untitled')
  say(count ? t('tree.sayDissolved', { name, count: number(count) }) : t('tree.sayDeletedSection', { name }))
  await saveTree()
}

/** The names of entries in a sentence: one by its title, several by their number. */
export const saidOf = (nodes: readonly TreeEntry[]): { name: string; count: string } => ({ name: titleOf(nodes[0]), count: number(nodes.length) })
