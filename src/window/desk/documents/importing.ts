import type { ImportPlan, TakenSettings } from '../../../common/dialogs'
import type { Plain } from '../../../common/port'
import { failed, type Failure, type Or, type TreeChapter, type TreeEntry, type TreeSection, type TreeWritten } from '../../../common/records'
import { isSection, nodeOf, roleOf, whereIn } from '../../../common/tree'
import { typesetLaid, type Deviations } from '../../../common/typeset'
import { kindOf } from '../../../common/volume'
import { api, askDialog, hideStrip, notice, number, pickWords, say, showStrip, t, thisStripStands } from '../../page'
import { state } from '../../working'
import { chooseOnly } from '../chapters'
import { chosenNodes, titleOf, tree, treeLocate, treeNode } from '../order'
import { rooms } from '../rooms'
import { bookFace } from '../sheets'
import { allSections } from '../tree'

// Foreign documents become chapters of the open volume. The main process reads them and writes the files; here the author
// is asked where they go, and there they are put. An import into a new volume asks first and makes the volume only then.

type Refusal = Failure & { file?: string }

/** Until then nobody wonders whether anything happens, in ms. */
const SOON = 1000

export async function pickAndImport(): Promise<void> {
  const paths = await pickWords()
  if (paths.length) await importFiles(paths)
}

export async function importFiles(paths: string[]): Promise<void> {
  const plan = await planImport(paths)
  if (plan) await applyImport(paths, plan)
}

/** Reads the documents and asks how they are to come in. `fresh` says that their volume is still to be made, and has no tree to place them in. */
export async function planImport(paths: string[], fresh = false): Promise<ImportPlan | null> {
  const seen = await read(api.import.read(paths))
  if (failed(seen)) {
    void importRefused(seen)
    return null
  }
  return await askDialog('import', {
    files: seen.files, folder: seen.folder,
    binder: !fresh && kindOf(state.book) === 'binder',
    sections: fresh ? [] : allSections().map(({ id, name }) => ({ id, title: name })),
    behind: fresh ? null : behindable(),
  })
}

/** Waits for documents. A reader that takes its time is told of, and can be given up. */
async function read<T>(pending: Promise<T>): Promise<T> {
  let stands = () => false
  const late = setTimeout(() => {
    showStrip('import.begun', null, { label: t('dialog.cancel'), quiet: true, act: () => api.import.stop() }, { stay: true, yields: true })
    stands = thisStripStands()
  }, SOON)
  return pending.finally(() => {
    clearTimeout(late)
    if (stands()) hideStrip()
  })
}

/** The one entry that is chosen, if it is one. */
function behindable(): { id: string; title: string } | null {
  const [node, ...more] = chosenNodes()
  return node && !more.length ? { id: node.id, title: titleOf(node) } : null
}

/** The imports that are being written. */
const underWay = new Set<Promise<void>>()
/** The end of all that come in now, or null. A window that went before it would leave half a document, and that without titles. */
export const importsOver = (): Promise<unknown> | null => underWay.size ? Promise.allSettled(underWay) : null

/** Carries a plan out in the volume that is open now. */
export function applyImport(paths: string[], plan: ImportPlan): Promise<void> {
  const work = bringIn(paths, plan).finally(() => underWay.delete(work))
  underWay.add(work)
  return work
}

async function bringIn(paths: string[], plan: ImportPlan): Promise<void> {
  const { book } = state
  if (!book) return
  const { dir } = book
  // Who writes on meanwhile keeps their paper: letters would go into the chapter that came in, or nowhere.
  let writing = false
  const wrote = () => { writing = true }
  document.addEventListener('beforeinput', wrote, true)
  const answer = await read(api.import.run(dir, paths, plan as unknown as Plain)).finally(() => document.removeEventListener('beforeinput', wrote, true))
  const made = 'made' in answer ? answer.made as TreeChapter[] : []
  if (made.length) {
    const chapters = chaptersOf(made, kindOf(book))
    // A reader can take minutes, and the author may have gone elsewhere.
    if (state.book?.dir === dir && !tree.loading) placeImported(chapters, plan, writing)
    else {
      const placed = await placeAway(dir, chapters, plan)
      if (failed(placed)) return importRefused(placed)
    }
    const [key, values] = made.length === 1 ? ['import.doneOne', null] as const : ['import.done', { count: number(made.length) }] as const
    showStrip(key, values)
    say(t(key, values))
    if (plan.settings && state.book?.dir === dir) await takeSettings(dir, plan.settings)
  }
  if (failed(answer)) await importRefused(answer)
}

const chaptersOf = (made: readonly TreeChapter[], kind: string): TreeChapter[] => made.map(({ id, title, words, role }) => {
  const worn = roleOf(title, kind, role)
  return { type: 'chapter', id, title: title || t('tree.untitled'), words: words ?? 0, ...worn && { role: worn } }
})

const entriesOf = (chapters: TreeChapter[], section: string | null): TreeEntry[] =>
  section ? [{ type: 'section', id: crypto.randomUUID(), title: section, items: chapters }] : chapters

/** Puts the new chapters into the order of a volume that is not on the desk: their titles stand nowhere else. */
async function placeAway(dir: string, chapters: TreeChapter[], { where, section }: ImportPlan): Promise<Or<TreeWritten>> {
  const read = await api.manuscript.read(dir)
  if (failed(read)) return read
  // It lists the files just written already, untitled at its foot.
  for (const { id } of chapters) {
    const at = whereIn(read.tree, id)
    at?.list.splice(at.index, 1)
  }
  const since = { tree: structuredClone(read.tree), mtime: read.mtime }
  const into = nodeOf(read.tree, where.replace('in:', ''))
  const list = isSection(into) ? into.items : read.tree
  list.push(...entriesOf(chapters, section))
  return api.manuscript.write(dir, read.tree, read.open, read.halves ?? [], since)
}

/** Puts the new chapters into the tree in one step and shows the first of them, unless the author is writing. */
function placeImported(chapters: TreeChapter[], { where, section }: ImportPlan, writing: boolean): void {
  const focused = document.activeElement as HTMLElement | null
  void rooms.tree.placeMade(entriesOf(chapters, section), placeOf(where), 'tree.imported')
  if (writing) return focused?.focus({ preventScroll: true })
  // The first and not the last: there one sees whether the beginning came over right.
  chooseOnly(chapters[0].id)
  tree.focusId = chapters[0].id
  rooms.tree.paintTree()
  rooms.tree.focusRow(chapters[0].id)
}

function placeOf(where: string): { parent: TreeSection | null; index: number } {
  const section = where.startsWith('in:') ? treeNode(where.slice(3)) : null
  if (isSection(section)) return { parent: section, index: section.items.length }
  const behind = where === 'behind' ? behindable() : null
  const at = behind && treeLocate(behind.id)
  return at ? { parent: at.parent, index: at.index + 1 } : { parent: null, index: tree.chapterTree.length }
}

/** Writes what the documents say about the whole into the volume's record, in one go. */
async function takeSettings(dir: string, { title, language, paragraphs, chapterHead, lineHeight, head, count }: TakenSettings): Promise<void> {
  const { book } = state
  const kind = kindOf(book)
  const rows: Deviations = { ...lineHeight !== undefined && { lineHeight }, ...head, ...count }
  const fields = {
    ...title && { title },
    ...language && { languages: [language] },
    ...paragraphs && { paragraphs },
    // A field that a binder does not have would have the others refused with it.
    ...chapterHead && kind !== 'binder' && { chapterHead },
    // Whole: the write takes the place of what was stored.
    ...Object.keys(rows).length && { typeset: typesetLaid(book?.typeset, kind, rows, bookFace()) as Plain },
  }
  if (Object.keys(fields).length) await api.books.set(dir, fields as Record<string, Plain>)
}

const REFUSALS: Readonly<Record<string, string>> = { read: 'unread', encrypted: 'locked', ole: 'old', tooBig: 'big', addon: 'addon' }

/** Says why a document did not come in. Without a file it was read, and could not be written into the volume. */
async function importRefused({ error, file }: Refusal): Promise<void> {
  const { code, message = '' } = error
  if (code === 'stopped') return
  if (code === 'full') return void await notice('notice.import.full.title', 'notice.import.full.body', {}, true)
  if (!file) {
    await notice('notice.import.unwritten.title', 'notice.import.unwritten.body', { message }, true)
    return
  }
  await notice('notice.import.title', `notice.import.${REFUSALS[code] ?? 'broken'}`, { name: file, addon: (error as { name?: string }).name ?? '' }, true)
}
