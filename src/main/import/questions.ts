import type { Doc } from '../../common/editor'
import type { FilePreview, OutlineAnswer } from '../../common/importing'
import { chapters, type Cut } from './cut'
import { outlineBy } from './looks'
import type { Imported } from './result'

// What is asked about a document, and the answers. The document itself stays where it was read until it is taken in.

/** The extensions the program reads, in the order in which they are offered. */
export const EXTENSIONS = ['docx', 'odt', 'epub', 'txt', 'md', 'markdown', 'rtf'] as const

export type Question = { path: string } & (
  | { want: 'preview' }
  | { want: 'outline'; rule: unknown }
  /** `whole` is the title under which the document becomes one chapter just as it is; without it the plan cuts. */
  | { want: 'chapters'; plan?: unknown; whole?: string }
)

/** What the author is shown of a file before anything is written, beside its names; a title only where it has one of its own. */
export type Preview = Omit<FilePreview, 'path' | 'name' | 'title' | 'from'> & { title?: string }
/** Chapters on their way to the disk, each document packed by itself: unpacking a whole novel at once would be felt. */
export interface Packed { chapters: { title: string; role?: Cut['role']; doc: string }[] }
export type Answer<Q extends Question> = Q extends { want: 'preview' } ? Preview : Q extends { want: 'outline' } ? OutlineAnswer : Packed

export function answerOf(found: Imported, question: Question): Preview | OutlineAnswer | Packed {
  if (question.want === 'outline') return outlineBy(found, question.rule)
  if (question.want === 'chapters') {
    const cut: Cut[] = question.whole ? [{ title: question.whole, doc: found.doc }] : chapters(found, question.plan)
    return { chapters: cut.map(({ title, role = found.role, doc }) => ({ title, ...role && { role }, doc: JSON.stringify(doc satisfies Doc) })) }
  }
  const { title, words, blocks, outline, levels, drops, lists, torn, looks, sizes = [], settings } = found
  return { words, blocks, outline, levels, drops, lookable: looks !== undefined, sizes, ...lists && { lists }, ...torn && { torn }, ...settings && { settings }, ...title && { title } }
}
