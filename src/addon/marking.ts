/*
 * Asks an add-on's function for a mark on each thing read from the program, and sends the answers
 * back in one call. Laying a function starts a pass over the things, and so does a later message
 * from the program; passes may overlap, so each checks before it lays whether a newer one has
 * begun. Tiles and rows share this and differ in what they read and in whether an answer may be a
 * promise.
 */
import type { Plain } from '../common/port'
import { messageOf } from '../common/records'
import type { Row } from '../common/row'

// An add-on's marks at the tiles of the shelf and the rows of the chapter tree. The function that says them stays in this page
// and is asked about each thing; what it answered is laid as one set.

type Ask = (door: string) => (...args: Plain[]) => Promise<Plain>
interface Road {
  ask: Ask
  hear(message: string, fn: () => void): void
  warn(text: string): void
}

interface Thing { id: string; title?: string }
interface Kind {
  call: string
  thing: string
  /** The message that asks again. */
  again: string
  read(): Promise<{ things: Thing[]; book?: string | null }>
  /** Whether an answer may come later. */
  waits: boolean
  lay(marks: Plain, book?: string | null): Promise<Plain>
}
type Fn = (thing: Thing) => unknown

const isPromise = (value: unknown): value is PromiseLike<unknown> => typeof (value as PromiseLike<unknown> | null)?.then === 'function'

function marking({ call, thing, again, read, waits, lay }: Kind, { hear, warn }: Road) {
  let held: Fn | null = null
  let newest: Promise<void> = Promise.resolve()

  async function answerOf(fn: Fn, about: Thing): Promise<unknown> {
    const answer = fn(about)
    if (waits || !isPromise(answer)) return answer
    // The promise is dropped here, so its own rejection is caught, or it would surface as an
    // unhandled one.
    Promise.resolve(answer).catch(() => {})
    throw new Error('it answered a promise — a mark is answered at once')
  }

  async function pass(fn: Fn, isNewest: () => boolean): Promise<void> {
    const { things, book } = await read()
    const marks: Row = {}
    const faults: string[] = []
    // One after another: a slow answer holds up those behind it.
    for (const about of things) {
      let mark: unknown
      try {
        mark = await answerOf(fn, about)
      } catch (fault) {
        faults.push(`"${about.title}": ${messageOf(fault)}`)
      }
      // A function that threw leaves `mark` undefined and ends up here too, so one failure costs
      // only its own thing the mark.
      if (mark === null || mark === undefined) continue
      // This throw stands outside the `try` above, so a node ends the whole pass and nothing is
      // laid.
      if (typeof (mark as Node).nodeType === 'number') throw new TypeError(`${call}: the mark for "${about.title}" is a node — answer { badge } or { dot, tip }, and the program draws it`)
      marks[about.id] = mark
    }
    // One that was overtaken lays nothing, and its caller hears what became of the newest.
    if (!isNewest()) return newest
    if (faults.length) warn(`${call}: the function threw for ${faults.length} ${thing}(s), which carry no mark — ${faults[0]}`)
    await lay(marks as Plain, book)
  }

  function start(fn: Fn): Promise<void> {
    const mine: Promise<void> = Promise.resolve().then(() => pass(fn, () => newest === mine))
    newest = mine
    return mine
  }
  // No caller waits for this pass, so its failure can only become a warning.
  hear(again, () => { if (held) start(held).catch(fault => warn(messageOf(fault))) })

  return async (fn: unknown): Promise<void> => {
    if (typeof fn !== 'function') throw new TypeError(`addon.writing.${call} wants a function of one ${thing} that answers a mark or null`)
    const before = held
    held = fn as Fn
    try {
      await start(held)
    } catch (fault) {
      // If A is held and laying B fails, A is held again; if C was laid meanwhile, C stays.
      if (held === fn) held = before
      throw fault
    }
  }
}

interface Project extends Thing { title: string; books: (Thing & { kind: string })[] }

export function markings(road: Road) {
  const { ask } = road
  const [list, rows, mark, treeMark] = ['libraryList', 'treeRows', 'mark', 'treeMark'].map(ask)
  return {
    badge: marking({
      call: 'library.badge()', thing: 'tile', again: 'tiles', waits: true, lay: marks => mark(marks),
      async read() {
        const projects = await list() as unknown as Project[]
        // A project with two books gives three things, the project first.
        return { things: projects.flatMap(({ id, title, books }) =>
          [{ id, kind: 'project', title }, ...books.map(book => ({ id: book.id, kind: book.kind, title: book.title, project: id }))]) }
      },
    }, road),
    treeBadge: marking({
      call: 'treeBadge()', thing: 'row', again: 'rows', waits: false, lay: (marks, book = null) => treeMark(marks, book),
      async read() {
        // The book goes back with the marks, so they are laid for the one whose rows were read.
        const { book, entries } = await rows() as unknown as { book: string | null; entries: Thing[] }
        return { things: entries, book }
      },
    }, road),
  }
}
