import type { Clash, Marks, TreeEntry, TreeChapter, Extent } from '../../common/records'
import { idsVisible, idsWithin, mayEnterInto, nodeOf, rowsOf, sectionOver, topmostOf, whereIn } from '../../common/tree'
import { t, type Values } from '../page'
import { state } from '../working'

// The open volume's order as the desk holds it, and the questions asked of it. There is one for the window; both halves
// share it. A tree operation changes it in place and repaints.

/** Second versions whose chapter is gone. */
export interface LoneSecond { id: string; count: number; words: number }

/**
 * A second version of chapter `of` that became the chapter `id`. All steps that take it back and redo it share the record:
 * `beside` is where its text lies beside the old chapter, null while it does not.
 */
export interface Kept { id: string; of: string; beside: Clash | null }

export interface Tree {
  /** Never emptied in place: a write of the volume left may still be waiting for its turn with this very list. */
  chapterTree: TreeEntry[]
  /** From the moment a volume is being opened until its order stands. Nothing writes an order meanwhile. */
  loading: boolean
  /** The sections shut in the column; forgotten with the volume. */
  readonly folded: Set<string>
  /** What the next tree action applies to. A chosen section brings everything inside it. */
  readonly chosen: Set<string>
  /** The chapter in force, the one the caret is in. Never a section. */
  openId: string | null
  /** The row with the column's one tab stop. */
  focusId: string | null
  /** Where a range of the choice reaches back to. */
  anchorId: string | null
  /** How many second versions lie beside each chapter. */
  secondCounts: ReadonlyMap<string, number>
  loneSeconds: readonly LoneSecond[]
  /** What the add-ons laid at rows, in the order they were switched on. */
  treeMarksHeld: readonly Marks[]
}

export const tree: Tree = {
  chapterTree: [], loading: false, folded: new Set(), chosen: new Set(), openId: null, focusId: null, anchorId: null,
  secondCounts: new Map(), loneSeconds: [], treeMarksHeld: [],
}

/** The order each volume had when it last stood on the desk, by folders: work on its files may still be on its way. */
export const orders = new Map<string, TreeEntry[]>()

/** A text in the wording of the open volume's kind. */
export const tk = (key: string, values?: Values | null): string => t(key, values, state.book?.kind)

/** What a chapter is called where it has to be called something. */
export const titleOf = (node: TreeEntry | null | undefined): string => node?.title || tk('tree.untitled')

export const treeRows = () => rowsOf(tree.chapterTree)
export const treeVisible = () => idsVisible(tree.chapterTree, tree.folded)
export const treeLocate = (id: string) => whereIn(tree.chapterTree, id)
export const treeNode = (id: string | null | undefined) => id ? nodeOf(tree.chapterTree, id) : null
export const chosenNodes = () => topmostOf(tree.chapterTree, tree.chosen)
export const mayEnter = (ids: readonly string[], into: Parameters<typeof mayEnterInto>[2]) => mayEnterInto(tree.chapterTree, ids, into)
export const sectionAbove = (id: string) => sectionOver(tree.chapterTree, id)
/** The ids, each followed by everything inside it. */
export const withInner = (ids: readonly string[]) => ids.flatMap(id => [id, ...idsWithin(tree.chapterTree, id)])

/** The counts of a text, named alike in an extent and in a tree entry. */
export const EXTENTS = ['words', 'chars', 'tight'] as const satisfies readonly (keyof Extent)[]

export const extentMoved = (node: TreeChapter, made: Partial<Extent>): boolean => EXTENTS.some(key => node[key] !== (made[key] ?? 0))

/** Whether a chapter with words has no file now. Another device may bring it yet, so the order keeps what it knows of it. */
export const isMissing = (node: TreeChapter, mtime: number, made: Partial<Extent>): boolean => !mtime && !made.words && Boolean(node.words)

export function extentInto(node: TreeChapter, made: Partial<Extent>): void {
  for (const key of EXTENTS) node[key] = made[key] ?? 0
}
