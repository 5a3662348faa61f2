import type { EditChange, SeenStretch } from '../../../common/addonedits'
import { isItemName } from '../../../common/addons'
import { ANCHOR, isPlace, type Json } from '../../../common/editor'
import { elementFits, type DataForm } from '../../../common/elements'
import type { Plain } from '../../../common/port'
import { isRow } from '../../../common/row'
import { serves } from '../host'
import { elementShape } from '../points/elements'
import { ASK_LIMIT } from './asking'
import { askedInBook } from './place'

// An add-on writes into the open chapter: a list of changes that is written whole as one step, or not at all. Here each is
// held to its form and built anew from its own fields; whether the chapter takes it, the working window says.

/** The most changes of one call, and the most characters that it writes and has read in all. */
const MOST_EDITS = 200
const MOST_EDIT_TEXT = 2 * 1024 * 1024
/** How long an edit that the window took in time is waited for, in ms. */
const EDIT_LIMIT = 30_000

/** What no line of an inserted text may hold: it would be no letter there, but half a character or the sign of something else. */
const REFUSED = new RegExp(`[\\p{Cc}\\p{Cs}${ANCHOR}]`, 'u')

/** Why the window refused a change, in words for whoever wrote the add-on. */
const REFUSALS: Readonly<Record<string, string>> = {
  chapter: 'that chapter is not the one open',
  place: 'that place is not in the open chapter, or it takes no such change there',
  seen: 'its paragraphs no longer read as `seen`, the text the add-on wrote against',
  foreign: 'the stretch holds an element of the program or of another add-on, which an add-on never removes',
  caret: 'there is no caret in the open chapter',
  kind: 'its editor.js has defined no such kind in the window of the open chapter',
  data: 'the data does not fit the form of its kind',
  element: 'there is no such element of the add-on in the open chapter',
  overlap: 'its stretch overlaps the stretch of another change of the same call',
  late: 'the window was busy for longer than three seconds and took none of it',
}

function spotOf(spot: unknown, what: string): SeenStretch {
  if (!isRow(spot) || typeof spot.chapter !== 'string' || !spot.chapter) throw new TypeError(`${what} wants a spot: { chapter, from, to, seen }, as selection() answers one`)
  const { chapter, from, to, seen } = spot
  if (!isPlace(from) || !isPlace(to)) throw new TypeError(`${what} wants from and to as [block, offset], both whole and not negative`)
  if (typeof seen !== 'string') throw new TypeError(`${what}: the spot carries no seen, the text of its paragraphs as the add-on read them, joined by a line break`)
  return { chapter, from, to, seen }
}

/** The form of one of the add-on's own kinds, whose script may still be on its way. */
async function formOf(addon: string, kind: unknown, what: string): Promise<DataForm> {
  if (typeof kind !== 'string' || !isItemName(kind)) throw new TypeError(`${what} wants the name of one of the add-on's own kinds: a-z, 0-9 and "-", 2 to 64 characters`)
  try {
    return (await elementShape(addon, kind)).data
  } catch {
    throw new Error(`${what}: this add-on has defined no kind "${kind}" — its editor.js defines one with host.elements.define()`)
  }
}

/** The fields that were named, and no others: what a change leaves out keeps its value. */
function dataOf(form: DataForm, data: unknown, kind: unknown, what: string): Record<string, Json> {
  const given = data ?? {}
  const fits = elementFits(form, given)
  if (!fits) throw new TypeError(`${what}: the data does not fit the form of "${kind}", { ${Object.keys(form).join(', ')} }`)
  return Object.fromEntries(Object.keys(given).map(field => [field, fits[field]]))
}

async function changeOf(addon: string, change: unknown, nth: number): Promise<EditChange> {
  const act = isRow(change) ? change.act : null
  const what = `edit(): change ${nth}, ${act}()`
  if (isRow(change) && act === 'insert') {
    const spot = spotOf(change.spot, what)
    const { text } = change
    if (typeof text !== 'string' || text.split('\n').some(line => REFUSED.test(line))) {
      throw new TypeError(`${what} wants text as a string: no control character but the line break, no half of a surrogate pair and no U+FFFC, the mark of an element`)
    }
    return { act, spot, text }
  }
  if (isRow(change) && act === 'element') {
    const spot = change.spot === undefined || change.spot === null ? null : spotOf(change.spot, what)
    const form = await formOf(addon, change.kind, what)
    return { act, kind: change.kind as string, data: dataOf(form, change.data, change.kind, what), spot }
  }
  if (isRow(change) && act === 'update') {
    const { chapter, id, kind } = isRow(change.element) ? change.element : {}
    if (typeof chapter !== 'string' || typeof id !== 'string' || typeof kind !== 'string') {
      throw new TypeError(`${what} wants an element as elements.list() or click() hands it over: { chapter, id, kind }`)
    }
    if (!kind.startsWith(`${addon}/`)) throw new TypeError(`${what} changes only the add-on's own elements, and "${kind}" is not one of its kinds`)
    const own = kind.slice(addon.length + 1)
    return { act, element: { chapter, id, kind }, data: dataOf(await formOf(addon, own, what), change.data, own, what) }
  }
  throw new TypeError(`edit(): change ${nth} is none of insert(), element() and update()`)
}

const weightOf = (change: EditChange): number => change.act === 'update' ? 0 : (change.spot?.seen.length ?? 0) + (change.act === 'insert' ? change.text.length : 0)

/** Holds the changes of a call to their form. The first that misses it refuses them all. */
export async function editsOf(addon: string, changes: unknown): Promise<EditChange[]> {
  if (!Array.isArray(changes)) throw new TypeError('edit() wants a function that writes, as edit((e) => e.insert(spot, text))')
  if (changes.length > MOST_EDITS) throw new RangeError(`edit(): at most ${MOST_EDITS} changes in one call`)
  const built: EditChange[] = []
  let weight = 0
  for (const [at, change] of changes.entries()) {
    built.push(await changeOf(addon, change, at + 1))
    weight += weightOf(built[at])
    if (weight > MOST_EDIT_TEXT) throw new RangeError(`edit(): the text and seen of one call weigh more than ${MOST_EDIT_TEXT} characters`)
  }
  return built
}

/** Has the working window write the changes of a call. Fails where it did not, and then nothing was written. */
export async function writeEdits(addon: string, given: unknown): Promise<void> {
  const changes = await editsOf(addon, given)
  if (!changes.length) return
  const { written, why, at } = await askedInBook('edit', 'edit', { addon, changes: changes as unknown as Plain, until: Date.now() + ASK_LIMIT }, EDIT_LIMIT)
  if (written === true) return
  const sentence = Object.hasOwn(REFUSALS, String(why)) ? REFUSALS[String(why)] : 'the window could not write it'
  throw new Error(`edit(): change ${Number.isInteger(at) ? Number(at) + 1 : 1} was refused, and nothing was written: ${sentence}`)
}

serves('edit', writeEdits)
