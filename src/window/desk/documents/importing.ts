import type { Plain } from '../../../common/port'
import { failed, type Failure, type TreeChapter, type TreeEntry, type TreeSection } from '../../../common/records'
import { isSection, roleOf } from '../../../common/tree'
import { typesetLaid, type Deviations } from '../../../common/typeset'
import { kindOf } from '../../../common/volume'
import { api, notice, number, pickWords, say, showStrip, t } from '../../page'
import { state } from '../../working'
import { chooseOnly } from '../chapters'
import { chosenNodes, titleOf, tree, treeLocate, treeNode } from '../order'
import { rooms } from '../rooms'
import { bookFace } from '../sheets'
import { allSections } from '../tree'

// Foreign documents become chapters of the open volume. The main process reads them and writes the files; here the author
// is asked where they go, and there they are put. An import into a new volume asks first and makes the volume only then.

/** What the author answered. The fields not named here are the reader's business. */
export interface ImportPlan {
  /** `end`, `behind` the chosen entry, or `in:` and the id of a section. */
  where: string
  /** The title of a new section for all that comes in. */
  section: string | null
  settings: TakenSettings | null
  [field: string]: unknown
}
/** What the documents say about the volume as a whole. */
interface TakenSettings {
  title?: string
  language?: string
  paragraphs?: string
  chapterHead?: string
  lineHeight?: number
  head?: Deviations
  count?: Deviations
}
type Refusal = Failure & { file?: string }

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
  const seen = await api.import.read(paths)
  if (failed(seen)) {
    void importRefused(seen)
    return null
  }
  return await api.dialog.open({
    kind: 'import', files: seen.files as unknown as Plain, folder: seen.folder,
    binder: !fresh && kindOf(state.book) === 'binder',
    sections: fresh ? [] : allSections().map(({ id, name }) => ({ id, title: name })),
    behind: fresh ? null : behindable(),
  }) as unknown as ImportPlan | null
}

/** The one entry that is chosen, if it is one. */
function behindable(): { id: string; title: string } | null {
  const [node, ...more] = chosenNodes()
  return node && !more.length ? { id: node.id, title: titleOf(node) } : null
}

/** Carries a plan out in the volume that is open now. */
export async function applyImport(paths: string[], plan: ImportPlan): Promise<void> {
  const dir = state.book?.dir
  if (!dir) return
  const answer = await api.import.run(dir, paths, plan as unknown as Plain)
  // A reader can take minutes. The files lie in the volume they were read for, which lists them when it is opened again.
  const made = 'made' in answer && state.book?.dir === dir && !tree.loading ? answer.made as TreeChapter[] : []
  if (made.length) {
    placeImported(made, plan)
    if (plan.settings) await takeSettings(dir, plan.settings)
  }
  if (failed(answer)) await importRefused(answer)
}

/** Puts the new chapters into the tree in one step and shows the first of them. */
function placeImported(made: readonly TreeChapter[], { where, section }: ImportPlan): void {
  const kind = kindOf(state.book)
  const chapters = made.map(({ id, title, words, role }) => {
    const worn = roleOf(title, kind, role)
    return { type: 'chapter', id, title: title || t('tree.untitled'), words: words ?? 0, ...worn && { role: worn } } satisfies TreeChapter
  })
  const entries: TreeEntry[] = section ? [{ type: 'section', id: crypto.randomUUID(), title: section, items: chapters }] : chapters
  void rooms.tree.placeMade(entries, placeOf(where), 'tree.imported')
  // The first and not the last: there one sees whether the beginning came over right.
  chooseOnly(chapters[0].id)
  tree.focusId = chapters[0].id
  rooms.tree.paintTree()
  const [key, values] = made.length === 1 ? ['import.doneOne', null] as const : ['import.done', { count: number(made.length) }] as const
  showStrip(key, values)
  say(t(key, values))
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

const REFUSALS: Readonly<Record<string, string>> = { encrypted: 'locked', ole: 'old', tooBig: 'big', addon: 'addon' }

/** Says why a document did not come in. Without a file it was read, and could not be written into the volume. */
async function importRefused({ error, file }: Refusal): Promise<void> {
  const { code, message = '' } = error
  if (!file) {
    await notice('notice.import.unwritten.title', 'notice.import.unwritten.body', { message }, true)
    return
  }
  await notice('notice.import.title', `notice.import.${REFUSALS[code] ?? 'broken'}`, { name: file, addon: (error as { name?: string }).name ?? '' }, true)
}
