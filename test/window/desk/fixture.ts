/*
 * Fills `answers` with handlers that keep whole volumes in memory, so the window can read, write
 * and clash without a disk. The handlers share the `volumes` map, keyed by directory, which `lay`
 * fills. Each write takes the next tick of `clock` as its time, so equal times mean that nothing
 * was written in between. Documents and trees are copied on their way through the handlers, which
 * keeps later edits in the window out of the stored text. The last line hangs the tools on
 * `window`, where a test can reach them.
 */
import { answers } from '../page/standin'
import { countWords, empty, extent, type Doc } from '../../../src/common/editor'
import type { ChapterWritten, Clash, Or, TreeEntry, VolumeRecord } from '../../../src/common/records'
import { DEFAULTS } from '../../../src/common/settings'
import { chapterIds, mergeTrees } from '../../../src/common/tree'

// The working window with the real desk in it, over volumes that lie in this page. A file is a text with a time, and a
// write that finds another time than it was told goes beside it, as with the main process. Writes can be slow or fail.

const project = { id: 'p', dir: '/Winter', name: 'Winter', broken: null, books: 2, modified: 0 }
const record = (title: string) => ({
  id: title, dir: `/Winter/${title}`, kind: 'book', title, subtitle: '', typing: {}, typeset: {}, checks: {}, pageFormat: 'large', pageSize: null, paragraphs: 'indent',
  chapterHead: 'title', countStyle: 'plain', pageNumbers: 'center', languages: ['de-DE'], cover: null, texture: null, modified: 0,
}) as unknown as VolumeRecord

interface File { doc: Doc; mtime: number }
/**
 * `files` holds the chapters by id, `seconds` the texts set aside after a clash by name. The
 * volume's own `mtime` belongs to its tree, and each chapter has one for itself.
 */
interface Volume { record: VolumeRecord; files: Map<string, File>; seconds: Map<string, File>; tree: TreeEntry[]; open: string | null; halves: unknown; mtime: number }
export const volumes = new Map<string, Volume>()
/**
 * Starts at 1, since a chapter that does not exist is given the time 0.
 */
let clock = 1
let made = 0

export const chapterOf = (...paragraphs: string[]): Doc => ({ blocks: paragraphs.map(t => ({ runs: [{ t }] })), notes: [], textures: [], footnotes: [] })

/** Lays a volume down, a chapter for each document, and answers their ids. */
function lay(title: string, docs: readonly Doc[]): string[] {
  const volume: Volume = { record: record(title), files: new Map(), seconds: new Map(), tree: [], open: null, halves: undefined, mtime: clock++ }
  // The directory comes from the title, so laying the same title again replaces the earlier
  // volume.
  volumes.set(volume.record.dir, volume)
  return docs.map((doc, at) => {
    const id = `${title}-${at}`
    volume.files.set(id, { doc, mtime: clock++ })
    volume.tree.push({ type: 'chapter', id, title: `${title} ${at + 1}`, ...extent(doc) })
    return id
  })
}

/** How the disk behaves: the wait before an answer in milliseconds, and whether a write is refused. */
export const disk = { wait: () => 0, refuses: (_file: string): boolean => false }
const rest = async () => {
  // Asked anew for each answer, so a test can make single answers slow and let a later one
  // overtake them.
  const wait = disk.wait()
  if (wait) await new Promise(done => setTimeout(done, wait))
}
/** What happened to chapters, in order, for a test that finds a word missing. */
export const journal: string[] = []
const textOf = ({ blocks }: Doc) => JSON.stringify(blocks.map(({ runs }) => runs.map(run => run.t).join('')).join('/').slice(0, 60))
const copy = <T>(value: T): T => structuredClone(value)
const broke = { error: { code: 'write', message: 'held' } }

answers['settings.all'] = () => ({ ...DEFAULTS, lang: 'en', setupDone: true, lastPlace: { project: project.dir, book: null } })
answers['library.list'] = () => [project]
answers['books.list'] = () => [...volumes.values()].map(volume => copy(volume.record))
answers['grammar.state'] = () => ({ has: false })
for (const kind of ['menu.entries', 'context.entries', 'checks.entries', 'fonts.list', 'fonts.entries', 'marks.entries', 'treeMarks.entries', 'sources.list', 'sources.cited']) answers[kind] = () => []
answers['addon.list'] = () => ({ addons: [], panels: [], rail: [] })
answers['editor.running'] = answers['editor.names'] = () => []
answers['manuscript.secondsOf'] = () => []
answers['manuscript.seconds'] = () => ({ counts: {}, lone: [] })
answers['manuscript.read'] = async (dir: string) => {
  await rest()
  const { tree, open, halves, mtime, files } = volumes.get(dir)!
  const named = chapterIds(tree)
  // Files that the tree does not name are added at its end without a title, so a chapter that was
  // created but never entered in the tree still turns up.
  const found = [...files].filter(([id]) => !named.includes(id)).map(([id, { doc }]) => ({ type: 'chapter', id, title: '', ...extent(doc) }))
  return copy({ tree: [...tree, ...found], open, halves, mtime, problems: [] })
}
answers['manuscript.write'] = async (dir: string, sent: TreeEntry[], open: string | null, halves: unknown[], since: { tree: TreeEntry[]; mtime: number }) => {
  // Copied before the wait, so that changes the caller makes meanwhile do not slip into this
  // write.
  const mine = copy(sent)
  await rest()
  if (disk.refuses(`${dir}/index`)) return broke
  const volume = volumes.get(dir)!
  const merged = since.mtime !== volume.mtime
  // Where the tree was written since the caller read it, the caller's changes and the stored ones
  // are merged from the tree both started from. Otherwise the sent tree stands as it is.
  const tree = merged ? mergeTrees(since.tree, mine, volume.tree) : mine
  // The open chapter is kept only if the tree still has it after a merge.
  Object.assign(volume, { tree, open: chapterIds(tree).includes(open!) ? open : null, halves: halves?.length ? copy(halves) : undefined, mtime: clock++ })
  // Spreading false adds nothing, so `merged` is in the answer only when there was a merge.
  return copy({ tree, open, mtime: volume.mtime, ...merged && { merged } })
}
answers['manuscript.chapter'] = async (dir: string, id: string) => {
  await rest()
  const file = volumes.get(dir)!.files.get(id)
  journal.push(`${id} read ${file && textOf(file.doc)} of ${file?.mtime}`)
  // A missing chapter reads as an empty document with the time 0, and a first write that sends
  // this 0 back is accepted.
  return copy({ doc: file?.doc ?? empty(), mtime: file?.mtime ?? 0, ...extent(file?.doc ?? empty()) })
}
answers['manuscript.create'] = async (dir: string, doc: Doc | null) => {
  await rest()
  const id = `made-${made++}`
  // Only the file is made. It gets into the tree with a later write of the tree.
  volumes.get(dir)!.files.set(id, { doc: copy(doc ?? empty()), mtime: clock++ })
  return { id }
}
answers['manuscript.writeChapter'] = async (dir: string, id: string, sent: Doc, mtime: number, clash?: Clash | null): Promise<Or<ChapterWritten>> => {
  const doc = copy(sent)
  await rest()
  // Decided after the wait, so a test can let the disk fail while a write is on its way.
  const refused = disk.refuses(`${dir}/${id}`)
  journal.push(`${id} ${refused ? 'refused' : 'written'} ${textOf(doc)} over ${mtime}`)
  if (refused) return broke
  const volume = volumes.get(dir)!
  if ((volume.files.get(id)?.mtime ?? 0) === mtime) {
    volume.files.set(id, { doc, mtime: clock++ })
    return { ...extent(doc), mtime: volume.files.get(id)!.mtime }
  }
  // A caller that already has a text set aside, and knows its latest time, writes over that one
  // again. Otherwise a new name is made: the first clash of a volume in chapter "A-0" gives
  // "A-0~0", the next new one ends in "~1".
  const name = clash && volume.seconds.get(clash.name)?.mtime === clash.mtime ? clash.name : `${id}~${volume.seconds.size}`
  volume.seconds.set(name, { doc, mtime: clock++ })
  // The new time goes back with the name, so the next write can go on in the same second text.
  return { ...extent(doc), conflict: name, clash: { name, mtime: volume.seconds.get(name)!.mtime } }
}
answers['manuscript.readSecond'] = async (dir: string, _id: string, name: string) => {
  await rest()
  return copy(volumes.get(dir)!.seconds.get(name) ?? { error: { code: 'unreadable' } })
}

const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '
/** A chapter of so many words, in paragraphs of 80. */
function longChapter(words: number): Doc {
  const paragraph = SENTENCE.repeat(5)
  // The sentence has 16 words, so five of them make 80. For 1,000 words that is 12.5, rounded up
  // to 13 paragraphs, and the number in front keeps them apart.
  return chapterOf(...Array.from({ length: Math.ceil(words / countWords(paragraph)) }, (_, at) => `${at} ${paragraph}`))
}

Object.assign(window, { lay, longChapter, chapterOf, disk, volumes, journal })
