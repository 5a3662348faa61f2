import { showsNothing, type Doc } from '../editor'

// The program makes two lists of a volume: its contents and the sources it cites. An author may keep a place for either: an
// empty document that is called like the list. The list is laid there, and not a second time at an end of the book.

export type ListKind = 'contents' | 'sources'

// The German and the English names, whichever of them the volume is written or printed in.
const NAMES: Readonly<Record<ListKind, readonly string[]>> = {
  contents: ['inhaltsverzeichnis', 'inhalt', 'contents', 'table of contents'],
  sources: [
    'literaturverzeichnis', 'quellenverzeichnis', 'literatur', 'quellen', 'zitierte werke', 'bibliografie', 'bibliographie',
    'bibliography', 'list of sources', 'literature', 'works cited', 'references', 'sources',
  ],
}

/** The list that a title names and nothing more. */
export function listNamed(title: string | undefined): ListKind | null {
  const said = title?.trim().toLowerCase() ?? ''
  return (Object.keys(NAMES) as ListKind[]).find(kind => NAMES[kind].includes(said)) ?? null
}

/** The first chapter that keeps the place of a list. */
export const placeOf = <Chapter extends { title: string; doc: Doc }>(kind: ListKind, chapters: readonly Chapter[]): Chapter | null =>
  chapters.find(({ title, doc }) => listNamed(title) === kind && showsNothing(doc)) ?? null
