import type { TreeChapter } from '../../common/records'

/** A chapter as a text file: a reading copy for the author, beside the files that can be restored. */
export interface ChapterText { format: 'md' | 'txt'; name: string; text: string }

/** What the library asks of rooms that stand on it. Each lays its part in at the start. */
export interface Hooks {
  /** The printed chapters of a volume in each of the formats; none where one of them does not read. */
  chapterTexts(bookDir: string, formats: ChapterText['format'][]): AsyncIterable<ChapterText> | Iterable<ChapterText>
  /** The tiles are being drawn anew: add-ons are asked for their marks again. */
  tilesAsked(): void
  /** The tree has another shape, or is another volume's. */
  treeShaped(): void
  /** The author went into a chapter; its entry is read only where somebody listens. */
  chapterOpened(entry: () => TreeChapter | null): void
  /** A chapter is about to be written: the last chance to see its text as it was. The write waits for it. */
  chapterWriting(bookDir: unknown, id: unknown): void
  /** Its own file was written. */
  chapterChanged(bookDir: string, id: string): void
  /** A window has read it, from a file of this time. */
  chapterRead(bookDir: string, id: string, mtime: number): void
}

export const hooks: Hooks = {
  chapterTexts: () => [],
  tilesAsked() {},
  treeShaped() {},
  chapterOpened() {},
  chapterWriting() {},
  chapterChanged() {},
  chapterRead() {},
}

export function layHooks(given: Partial<Hooks>): void {
  Object.assign(hooks, given)
}
