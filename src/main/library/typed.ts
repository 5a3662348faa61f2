import { isAbsolute, join, relative } from 'node:path'
import { changesIn, takeChanges } from '../../common/editor'
import { failed, messageOf, type ChapterWritten, type Or, type Passage, type Typed } from '../../common/records'
import { addLine, inOrder, layLines, readLines } from '../files'
import { isRow } from './disk'
import { ground } from './ground'
import { layLeft, type Cut, type Half, type Left, type Place, type Text, type Title } from './left'

// What the working window's page tells of and no file of a volume holds yet: what the author has typed since a chapter was last
// written, a passage that was cut out and stands nowhere else, and a title that is being typed. Where that page is gone before
// it could save, Chromium with it or not, all that is written from here. It also stands in a file of the program's own, out of
// which the next start takes what a kill of the whole program has left.

/** The chapter told of last stands at the end. */
const texts = new Map<string, Text>()
let cut: Cut | null = null
let title: Title | null = null
let half: Half | null = null
/** What a page that is gone has left, until its volume takes it. */
let left: Left[] = []

const keyOf = (bookDir: string, id: string) => `${bookDir}\n${id}`
const isOwed = ({ unwritten, waits }: Text): boolean => unwritten || waits === true
/** So many chapters are held though nothing of them is unwritten: the author may go on in them. */
const KEPT = 4

/** What is told, and done again when the file is read: each line of it is one call with what it was handed. */
const CALLS = {
  /** Answers true where the chapter must be told anew from the beginning. */
  typed(bookDir: string, id: string, typed: Typed): boolean {
    const key = keyOf(bookDir, id)
    const { changes, whole, unwritten, waits, since } = isRow(typed) ? typed : {} as Typed
    const text = since ? { bookDir, id, doc: {}, ...since } : texts.get(key)
    texts.delete(key)
    try {
      if (!text) return true
      takeChanges(text.doc, changes)
    } catch {
      return true
    }
    texts.set(key, { ...text, whole, unwritten, waits })
    const written = [...texts].filter(([, text]) => !isOwed(text))
    for (const [other] of written.slice(0, -KEPT)) texts.delete(other)
    return false
  },
  written(bookDir: string, id: string, file: Pick<Text, 'mtime'> | Pick<Text, 'clash'>): void {
    const text = texts.get(keyOf(bookDir, id))
    if (text) Object.assign(text, { unwritten: false, waits: false, ...file })
  },
  binned: (bookDir: string, id: string): void => void texts.delete(keyOf(bookDir, id)),
  cut(given: Cut | null): void {
    cut = given
    // It stands in a text that is known: those it has left are as good as any other.
    if (!given) for (const text of texts.values()) if (text.waits) Object.assign(text, { unwritten: true, waits: false })
  },
  title: (given: Title | null): void => { title = given },
  half: (given: Half | null): void => { half = given },
  left: (one: Left): void => void left.push(one),
}

// ---- The file ----

const file = () => join(ground.data, 'typed.jsonl')
/** The chapters whose text the file holds as it is told. The others are written into it whole when something is typed. */
const filed = new Set<string>()
let size = 0
/** From so many lines on the file is laid anew, though it still holds something. */
const LINES_MOST = 5000

type Line = [call: keyof typeof CALLS, ...given: unknown[]]

const lineOf = ({ bookDir, id, doc, whole, unwritten, waits, mtime, clash }: Text): Line =>
  ['typed', bookDir, id, { changes: changesIn({}, doc, Infinity).changes, whole, unwritten, waits, since: { mtime, clash } } satisfies Typed]

/** Where the file takes nothing it is left alone for so many ms, and then laid anew with all that it has missed. */
const RESTS = 5000
let restsTill = 0
let missed = false

function inFile(work: () => void): void {
  if (performance.now() < restsTill) return
  try {
    missed ? layAnew() : work()
    missed = false
  } catch (error) {
    missed = true
    restsTill = performance.now() + RESTS
    console.warn(`What is being typed could not be noted: ${messageOf(error)}`)
  }
}

const note = (...line: Line): void => inFile(() => {
  addLine(file(), line)
  if (++size > LINES_MOST) layAnew()
})

/** Lays the file with what stands in no volume, and nothing else. */
function layAnew(): void {
  const owed = [...texts].filter(([, text]) => isOwed(text))
  const lines: Line[] = [
    ...left.map((one): Line => ['left', one]), ...owed.map(([, text]) => lineOf(text)),
    ...cut ? [['cut', cut] satisfies Line] : [], ...title ? [['title', title] satisfies Line] : [],
    ...half ? [['half', half] satisfies Line] : [],
  ]
  filed.clear()
  layLines(file(), lines)
  for (const [key] of owed) filed.add(key)
  size = lines.length
}

/** Something has found its place: the file goes as soon as it holds nothing else. */
function noteDone(...line: Line): void {
  if (!size && !missed) return
  if (left.length || cut || title || half || [...texts.values()].some(isOwed)) note(...line)
  else inFile(layAnew)
}

// ---- What the page tells ----

/** Takes over what has changed in a chapter. Answers true where it must be told anew from the beginning. */
export function chapterTyped(bookDir: string, id: string, typed: Typed): boolean {
  const key = keyOf(bookDir, id)
  if (CALLS.typed(bookDir, id, typed)) {
    filed.delete(key)
    return true
  }
  if (filed.has(key)) note('typed', bookDir, id, typed)
  else if (isOwed(texts.get(key)!)) {
    filed.add(key)
    note(...lineOf(texts.get(key)!))
  }
  return false
}

/** The page itself has written the chapter, with all that it had told of. */
export function typedWritten(bookDir: string, id: string, answer: Or<ChapterWritten>): void {
  if (failed(answer) || !texts.has(keyOf(bookDir, id))) return
  const written = 'mtime' in answer ? { mtime: answer.mtime, clash: null } : { clash: answer.clash }
  CALLS.written(bookDir, id, written)
  if (filed.has(keyOf(bookDir, id))) noteDone('written', bookDir, id, written)
}

/** The chapter has gone to the bin, and what the page still tells of it with it: it holds that text itself. */
export function typedBinned(bookDir: string, id: string): void {
  CALLS.binned(bookDir, id)
  if (filed.delete(keyOf(bookDir, id))) noteDone('binned', bookDir, id)
  textParting(bookDir, id, null)
}

/** A passage was cut out of a chapter; null where it has come into one, whose text was told before. */
export function passageCut(bookDir: string, id: string, passage: Passage | null): void {
  if (!passage && (!cut || !texts.get(keyOf(bookDir, id))?.whole)) return
  CALLS.cut(passage && { bookDir, id, ...passage })
  passage ? note('cut', cut) : noteDone('cut', null)
}

/** The title an entry is being given; null once the order has it, or the author has given it up. */
export function titleTyped(bookDir: string, id: string, typed: string | null, was: string): void {
  if (typed === null && title?.id !== id) return
  CALLS.title(typed === null ? null : { bookDir, id, title: typed, was })
  typed === null ? noteDone('title', null) : note('title', title)
}

/** Text goes from one chapter into another, where it stands first; null once it has gone from the old one. */
export function textParting(bookDir: string, id: string, other: string | null): void {
  if (other === null && half?.id !== id) return
  CALLS.half(other === null ? null : { bookDir, id, other })
  other === null ? noteDone('half', null) : note('half', half)
}

// ---- What is left ----

/**
 * The page is gone: writes what it could not, behind all that it still asked for. A passage that was cut out may stand on no
 * clipboard any more; who has `closed` the program has given it up.
 */
export function writeTyped(closed = false): void {
  const write = () => {
    leave(closed)
    writeLeft()
    if (size || missed) inFile(layAnew)
  }
  const asked = inOrder(null)
  asked ? void asked.then(write) : write()
}

function leave(closed: boolean): void {
  left.push(
    ...[...texts.values()].filter(({ whole, unwritten }) => whole && unwritten).map(text => ({ kind: 'text' as const, ...text })),
    ...title ? [{ kind: 'title' as const, ...title }] : [],
    ...cut && !closed ? [{ kind: 'cut' as const, ...cut }] : [],
    ...half ? [{ kind: 'half' as const, ...half }] : [],
  )
  texts.clear()
  cut = title = half = null
}

/** Takes over what a kill of the whole program has left. It is written as its volume is opened. */
export function recallTyped(): void {
  const lines = readLines(file())
  if (!lines.length) return
  for (const line of lines) {
    try {
      const [call, ...given] = line as Line
      ;(CALLS[call] as (...given: unknown[]) => unknown)(...given)
    } catch (error) {
      console.warn(`A line of what was typed does not read: ${messageOf(error)}`)
    }
  }
  leave(false)
  inFile(layAnew)
}

/** Writes what was left of a volume, or of all. What the disk does not take stays for the next time. */
export function writeLeft(bookDir?: string): void {
  if (!left.length) return
  left = left.filter(one => {
    if (bookDir !== undefined && one.bookDir !== bookDir) return true
    const answer = layLeft(one)
    if (failed(answer)) console.error('What was typed last stays unwritten:', answer.error.code, answer.error.message ?? '')
    return failed(answer)
  })
  inFile(layAnew)
}

/** A project was found again in another folder: all that is held of its volumes goes there. */
export function typedMoved(from: string, to: string): void {
  const there = <T extends Place>(one: T): T => {
    const way = relative(from, one.bookDir)
    return way.startsWith('..') || isAbsolute(way) ? one : { ...one, bookDir: join(to, way) }
  }
  const held = [...texts.values()].map(there)
  texts.clear()
  for (const text of held) texts.set(keyOf(text.bookDir, text.id), text)
  cut &&= there(cut)
  title &&= there(title)
  half &&= there(half)
  left = left.map(there)
  if (size || missed) inFile(layAnew)
}
