import { join } from 'node:path'
import { messageOf, type Marks } from '../../../common/records'
import type { Plain } from '../../../common/port'
import { isRow, type Row } from '../../../common/row'
import { readJson, writeJson } from '../../files'
import { layHooks } from '../../library'
import { ID } from '../../library/chapterfile'
import type { Page } from '../../shell/contract'
import { broadcast } from '../../windows/desktop'
import { allows, follow, fromElsewhere, mustHave, surfaceDoor } from '../host'
import { isLine } from '../host/described'
import { ground, switchedOn, switchOrder } from '../packages'
import '../services/listing'
import { point } from '../services/register'
import { LAID_BY, type LaidBy } from './kept'
import { isNotice } from './notices'
import { mayStand } from './presses'

// An add-on marks the tiles of projects and volumes, or the rows of the chapter tree, with a word or a dot. The function that
// says which stays in its surface; here stands what it last answered, from one start of the program to the next.

type Mark = Record<string, Plain>
interface Answered { marks: Record<string, Mark>; kind: LaidBy; /** The volume whose rows they are. */ book?: string | null }
/** `where` is the surface that is asked again; null for what an earlier start left. */
interface Laid extends Answered { where: Page | null }

interface Kind {
  point: string
  /** What a refusal names. */
  call: string
  at: [one: string, many: string]
  isId(id: string): boolean
  source: string
  file: string
  changed: 'marks.onChanged' | 'treeMarks.onChanged'
  /** The message that asks a surface again. */
  again: string
  door: string
  ofBook: boolean
}

const HEX_ID = /^[0-9a-f]{16}$/
const MOST_MARKS = 1000
const TONES = ['accent', 'ink', 'dim', 'danger']
const isBadge = isLine(16)
/** Several windows read their tiles anew at the same change, in ms. */
const GATHER = 200
const NAME = 'badge'

function markPoint({ point: name, call, at: [one, many], isId, source, file, changed, again, door, ofBook }: Kind) {
  const table = point<Laid>(name)
  const entryOf = (owner: string) => table.list().find(entry => entry.owner === owner)

  function markOf(id: string, mark: unknown): Mark {
    const wrong = (why: string) => new TypeError(`${call}: the mark for ${one} ${id}${why}`)
    if (!isRow(mark)) throw wrong(' is { badge, tip? } or { dot, tip }, or null for none')
    const { badge, dot, tip, ...more } = mark
    const [stray] = Object.keys(more)
    if (stray !== undefined) throw wrong(` carries a field "${stray}" that is not badge, dot or tip`)
    if ((badge === undefined) === (dot === undefined)) throw wrong(' is a badge or a dot, one of the two')
    if (badge !== undefined && !isBadge(badge)) throw wrong(': badge has to be 1 to 16 harmless characters, in one language or as { de: …, en: … }')
    if (dot !== undefined && !TONES.includes(dot as string)) throw wrong(`: dot is ${TONES.join(', ')} — a colour of the theme, not ${JSON.stringify(dot)}`)
    if (dot !== undefined && tip === undefined) throw wrong(': a dot needs tip, the words it cannot say itself')
    if (tip !== undefined && !isNotice(tip)) throw wrong(': tip has to be 1 to 80 harmless characters on one line, in one language or as { de: …, en: … }')
    return { ...badge === undefined ? { dot } : { badge }, ...tip === undefined ? {} : { tip } } as Mark
  }

  function marksOf(answer: unknown): Record<string, Mark> {
    if (!isRow(answer)) throw new TypeError(`${call}: the marks are { <${one} id>: mark }`)
    const ids = Object.keys(answer)
    if (ids.length > MOST_MARKS) throw new RangeError(`${call}: at most ${MOST_MARKS} ${many} carry a mark of one add-on`)
    const stray = ids.find(id => !isId(id))
    if (stray !== undefined) throw new TypeError(`${call}: "${stray}" is no ${one} — the ids come out of ${source}`)
    return Object.fromEntries(ids.map(id => [id, markOf(id, answer[id])]))
  }

  function bookOf(volume: unknown): { book?: string } {
    if (!ofBook) return {}
    if (typeof volume !== 'string' || !HEX_ID.test(volume)) throw new TypeError(`${call}: the round names no volume`)
    return { book: volume }
  }

  let held: { path: string; addons: Row } | null = null
  function kept(): { path: string; addons: Row } {
    const path = join(ground.data, file)
    if (held?.path === path) return held
    const read = readJson(path, null)
    return held = { path, addons: isRow(read) && isRow(read.addons) ? { ...read.addons } : {} }
  }
  /** Keeps what an add-on answered, or with null forgets it. */
  function keep(owner: string, answered: Answered | null): void {
    const { path, addons } = kept()
    if (JSON.stringify(addons[owner] ?? null) === JSON.stringify(answered)) return
    if (answered) addons[owner] = answered
    else delete addons[owner]
    try {
      writeJson(path, { format: 1, addons })
    } catch (fault) {
      // Lost is only that the marks stand before their surface runs.
      console.error(`${file} could not be written:`, messageOf(fault))
    }
  }

  const tell = (): void => broadcast(changed)

  function lay(owner: string, answer: unknown, where: Page, kind: LaidBy, volume: unknown): void {
    const marks = marksOf(answer)
    const before = entryOf(owner)?.value
    if (ofBook && volume === null) {
      if (Object.keys(marks).length) throw new TypeError(`${call}: a round with no volume open marks no entry`)
      // Only who is asked changes: once the author is in a volume, this surface answers for it.
      table.add(owner, NAME, { marks: before?.marks ?? {}, book: before?.book ?? null, where, kind })
      return
    }
    const answered: Answered = { kind, ...bookOf(volume), marks }
    table.add(owner, NAME, { ...answered, where })
    keep(owner, answered)
    if (before?.book !== answered.book || JSON.stringify(before?.marks) !== JSON.stringify(marks)) tell()
  }

  /** What was kept stands again, for the add-ons that may still answer it. */
  function relay(): void {
    for (const [owner, record] of Object.entries(kept().addons)) {
      if (!isRow(record) || entryOf(owner)) continue
      const kind = LAID_BY.find(one => one === record.kind)
      if (!kind || !allows(owner, 'writing:read') || !mayStand(owner, kind)) continue
      try {
        table.add(owner, NAME, { marks: marksOf(record.marks), ...bookOf(record.book), kind, where: null })
      } catch {
        // Written by another hand. Its surface answers anew when it runs.
      }
    }
    tell()
  }

  let late: NodeJS.Timeout | undefined
  /** What the marks stand at has changed, and the surfaces are asked again. */
  function ask(): void {
    clearTimeout(late)
    late = setTimeout(() => {
      for (const { value: { where } } of table.list()) if (where?.live) where.send(again)
    }, GATHER).unref()
  }

  surfaceDoor(door, LAID_BY, ({ id, kind, view }, answer, volume = null) => {
    mustHave(id, 'writing:read')
    lay(id, answer, view.page, kind as LaidBy, volume)
  }, fromElsewhere)

  follow({
    built(id, kind) {
      const entry = entryOf(id)
      if (entry?.value.kind === kind) {
        table.remove(id, entry.id)
        tell()
      }
      const record = kept().addons[id]
      if (isRow(record) && record.kind === kind) keep(id, null)
    },
    // The register holds nothing of it any more, and no later start shall. Only an update brings back what it took down.
    dropped(id) {
      if (!switchedOn(id)) keep(id, null)
      tell()
    },
    forgotten: id => keep(id, null),
    woken: relay, begun: relay,
    ...ofBook ? { entered: ask } : {},
  })

  return {
    ask,
    /** What a window draws, in the order in which the add-ons were switched on; of rows only those of its volume. */
    entries(book: string | null = null): Marks[] {
      const order = switchOrder()
      return table.list().filter(({ value }) => !ofBook || (book !== null && value.book === book))
        .map(({ owner, value: { marks } }) => ({ owner, marks }))
        .sort((a, b) => order.indexOf(a.owner) - order.indexOf(b.owner))
    },
  }
}

export const tileMarks = markPoint({
  point: 'mark', call: 'library.badge()', at: ['tile', 'tiles'], isId: id => HEX_ID.test(id), source: 'library.list()', file: 'addonmarks.json',
  changed: 'marks.onChanged', again: 'tiles', door: 'mark', ofBook: false,
})
export const treeMarks = markPoint({
  point: 'treemark', call: 'treeBadge()', at: ['entry', 'entries'], isId: id => ID.test(id), source: 'tree()', file: 'addontreemarks.json',
  changed: 'treeMarks.onChanged', again: 'rows', door: 'treeMark', ofBook: true,
})

layHooks({ tilesAsked: tileMarks.ask, treeShaped: treeMarks.ask })
