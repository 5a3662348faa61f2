import { blockLength, extent, type Doc } from '../../../common/editor'
import { failed, type Clash, type Or } from '../../../common/records'
import { api } from '../../page'
import { rooms } from '../rooms'
import type { View } from '../state'
import { everyView } from '../views'

// Which text of a chapter is the latest. As a rule that is its file's. But it may also stand on the paper, in a write that
// no file took, in a second version beside a file that somebody else has changed, or in hand here while the chapter's files
// lie in the bin. All that is known of it beyond the file is one record, and `latest` says which text wins.

export interface WriteJob {
  dir: string
  id: string
  /** The model itself: the write sends it as it is when its turn comes. */
  doc: Doc
  mtime: number
  /** By the time a sentence is said about it, another volume may be open. */
  title: string
  /** The sentence that says why no file took it. */
  broke?: string
}

/** What a chapter and its second versions held when their files went to the bin. */
export interface Binned {
  /** Whether they lie there now. */
  away: boolean
  text: Doc
  /** Whether that is the text on the paper. Else somebody else wrote it, and the paper's own is a second version. */
  onPaper: boolean
  /** Newest first; `own` is the place of the one the paper shows, -1 for none. */
  seconds: Doc[]
  own: number
}

interface Known {
  /** Texts handed over to be written whose turn has not come, the youngest last. */
  waiting: WriteJob[]
  /** The text that stands in no file. Only the chapter's own write takes it out. */
  lost: WriteJob | null
  /** Whether the author agreed to lose it rather than keep the window open. Further writing takes that back. */
  agreed: boolean
  /** How often the text was handed over, or changed without a view. A read that began before the last time is out of date. */
  handed: number
  /** The second version that writes go into while the file is another than the one read at that time. */
  clash: { read: number; clash: Clash } | null
  binned: Binned | null
  /** The text out of which a passage was taken that stands nowhere else yet, and the shortest it has been since. See passages.ts. */
  left: { doc: Doc; length: number } | null
  /** Whether the text with that passage is on its way to the file. Until it is there, nobody is told of the one without. */
  leaving: boolean
}

const chapters = new Map<string, Known>()
const keyOf = (dir: string, id: string) => `${dir}\n${id}`

/** The record of a chapter. */
export function known(dir: string, id: string): Known {
  const key = keyOf(dir, id)
  const found = chapters.get(key) ?? { waiting: [], lost: null, agreed: false, handed: 0, clash: null, binned: null, left: null, leaving: false }
  chapters.set(key, found)
  return found
}

/** Every text that stands in no file, and is not to be lost with the author's consent. */
export const lostJobs = (but: 'agreed' | 'none' = 'none'): WriteJob[] =>
  [...chapters.values()].flatMap(({ lost, agreed }) => lost && !(agreed && but === 'agreed') ? lost : [])

/** How much the author has written in a chapter: its text, footnotes and note cards. */
export const lengthOf = ({ blocks, footnotes, notes }: Doc): number =>
  [...blocks, ...footnotes].reduce((sum, { runs = [] }) => sum + blockLength({ runs }), 0) + notes.reduce((sum, { text, title = '' }) => sum + text.length + title.length, 0)

/** Whether a text has lost a passage to nowhere yet, and gained nothing since: its file, which holds the passage, can wait. */
export function canWait(dir: string, id: string, doc: Doc): boolean {
  const { left } = known(dir, id)
  if (left?.doc !== doc) return false
  const length = lengthOf(doc)
  if (length > left.length) return false
  left.length = length
  return true
}

/** The chapters whose files still hold a passage that was taken out of their text. */
export const leftBehind = (): Known[] => [...chapters.values()].filter(({ left }) => left !== null)

/** No turn comes any more: what waits for one counts as text that no file took. */
export function giveUpWaiting(): void {
  for (const found of chapters.values()) found.lost = found.waiting.splice(0).at(-1) ?? found.lost
}

/** A project was found again in another folder. What is known of its chapters goes on there. */
export function chaptersMoved(there: (dir: string) => string): void {
  for (const [key, found] of [...chapters]) {
    const [dir, id] = key.split('\n')
    if (there(dir) === dir) continue
    chapters.delete(key)
    if (found.lost) found.lost = { ...found.lost, dir: there(dir) }
    const { lost, clash, binned, left } = found
    const now = known(there(dir), id)
    // What was written there meanwhile is younger.
    Object.assign(now, { lost: now.lost ?? lost, clash: now.clash ?? clash, binned: now.binned ?? binned, left: now.left ?? left })
  }
}

/** The time this window's last write left on a model's file. Later jobs of the model are compared with it. */
const ownWrites = new WeakMap<Doc, { id: string; mtime: number }>()
export const tookTime = ({ id, doc }: Pick<WriteJob, 'id' | 'doc'>, mtime: number): void => void ownWrites.set(doc, { id, mtime })

/** The time a write is compared with. Asked at its turn: an earlier job of the same model has moved it by then. */
export function timeKnown({ id, doc, mtime }: Pick<WriteJob, 'id' | 'doc' | 'mtime'>): number {
  const own = ownWrites.get(doc)
  return own?.id === id ? own.mtime : mtime
}

/** The view that holds a chapter's model, also while the next chapter is on its way into it. */
export const modelOf = (dir: string, id: string): View | null => everyView().find(view => view.shownDocId === id && view.dir === dir && view.openDoc) ?? null

/** The second version that holds what the author last saw of a chapter, null where its file does. */
export const besideOf = (dir: string, id: string): string | null => known(dir, id).clash?.clash.name ?? null

/** The text of a chapter that stands in no file. */
export const unwritten = (dir: string, id: string): Doc | null => known(dir, id).lost?.doc ?? null

export interface Latest {
  text: Doc
  /** Whether the author's own model is that text. */
  onPaper: boolean
  /** The author's own text, where it goes beside one that somebody else has written. */
  own: Doc | null
  /** The time of the file that was read; none where the text is no file's. */
  mtime: number
}

/** The text a chapter has now. The paper's counts only as long as the file carries the time the desk knows of it. */
export async function latest(dir: string, id: string): Promise<Or<Latest>> {
  const { binned, clash, lost, waiting } = known(dir, id)
  const read = binned?.away ? null : await api.manuscript.chapter(dir, id)
  const view = modelOf(dir, id)
  const job = waiting.at(-1) ?? lost
  const doc = view?.openDoc ?? job?.doc ?? null
  if (!read) {
    const { text, onPaper, seconds, own } = binned!
    return { text: onPaper && doc || text, onPaper, own: seconds[own] ?? null, mtime: NaN }
  }
  if (!doc) {
    if (failed(read)) return read
    // Where there is no file the chapter reads as empty, and what was held of it may be all there is.
    return { text: !read.mtime && binned?.text || read.doc, onPaper: false, own: null, mtime: read.mtime }
  }
  const time = timeKnown({ id, doc, mtime: view ? view.chapterMtime : job!.mtime })
  if (failed(read) || !read.mtime || (!clash && read.mtime === time)) return { text: doc, onPaper: true, own: null, mtime: NaN }
  // Without a time that any file had, another one lay over it as soon as it was written.
  const typed = clash || job || view?.dirty || (!time && extent(doc).chars)
  return { text: read.doc, onPaper: false, own: typed ? doc : null, mtime: read.mtime }
}

// ---- While the files lie in the bin ----

/** The chapter's own text then, or null where its file is not there. */
export function binnedText(dir: string, id: string): Doc | null {
  const { binned } = known(dir, id)
  return binned?.away ? binned.text : null
}

/** Gives the chapter another text there; answers whether it lies there. */
export function layBinned(dir: string, id: string, doc: Doc): boolean {
  const { binned } = known(dir, id)
  if (!binned?.away) return false
  binned.text = structuredClone(doc)
  return true
}

/** Takes in hand what was still typed on its sheets, which may stand for a while; answers whether the chapter lies there. */
export function holdsTyped(dir: string, id: string, doc: Doc): boolean {
  const { binned } = known(dir, id)
  if (!binned?.away) return false
  if (binned.onPaper) return layBinned(dir, id, doc)
  if (binned.own < 0) binned.own = binned.seconds.unshift(doc) && 0
  binned.seconds[binned.own] = structuredClone(doc)
  return true
}

/** The chapter's files have gone to the bin. `names` are those of the second versions, whose texts are `docs`. */
export function tookBinned(dir: string, id: string, { text, onPaper, own, mtime }: Latest, docs: Doc[], names: readonly string[]): void {
  const found = known(dir, id)
  const seconds = [...docs, ...found.binned?.seconds ?? []]
  // The paper may have read that very text since, and the author gone on in it.
  const view = modelOf(dir, id)
  if (!own && view?.chapterMtime === mtime) [text, onPaper] = [view.openDoc!, true]
  found.binned = { away: true, text: structuredClone(text), onPaper, seconds, own: names.indexOf(found.clash?.clash.name ?? '') }
  // It is in hand with the rest, and would take the place of what is laid there later.
  found.lost = null
  if (own) holdsTyped(dir, id, own)
  // Steps fit the text they were taken from and no other.
  const steps = rooms.writing.textStackOf(id)
  if (!onPaper && steps.mtime !== mtime) steps.steps.clear()
}
