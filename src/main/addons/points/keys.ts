import { isItemName } from '../../../common/addons'
import { comboOk, COMMANDS, keysNow, takenBy, type Command } from '../../../common/keys'
import { isRow } from '../../../common/row'
import * as settings from '../../settings'
import { tellPage } from '../../windows/desktop'
import { onVeil, veiled } from '../../windows/dialogs'
import { follow, isLabel, note, sendPress, standing, surfaces, type Surface } from '../host'
import { manifestOf, pick } from '../packages'
import { point, PROGRAM, type Entry } from '../services/register'
import { keptIn, LAID_BY, type LaidBy } from './kept'
import { keptBy, laidByPages, layDoor, mayStand, waitingPresses, type Laid, type Where } from './presses'
import { tellsWindows } from './telling'

// The shortcuts of add-ons stand in one table with the program's commands. The key an add-on names is a wish: one that is
// taken it does not get, and the author may give its command any other.

type Words = string | Record<string, string>
interface Shortcut extends Laid { key: string; label: Words }
type Value = Omit<Command, 'id' | 'label'> | Shortcut

const MOST_KEYS = 20
const keys = point<Value>('keys', { handle: ({ key }) => key })
// The program's stand first, so none of its keys can go to an add-on.
for (const { id, ...value } of COMMANDS) keys.add(PROGRAM, id, value)

const kept = keptIn('addonkeys.json')
const presses = waitingPresses<null>('the shortcut')

const added = (): Entry<Shortcut>[] => keys.list().filter(({ owner }) => owner !== PROGRAM) as Entry<Shortcut>[]

/** On these, AltGr types a character on keyboards that have it. */
const ALTGR_KEY = /^Ctrl\+Alt\+(Shift\+)?.$/
/** The sheet leaves these to the browser: a word skipped or deleted, a line selected. */
const TEXT_KEY = /\+(Backspace|Delete|ArrowUp|ArrowDown|ArrowLeft|ArrowRight)$/

/** Why no add-on gets a key by asking for it; null where it may. */
function heldBy(key: string): string | null {
  const taken = takenBy(key)
  if (taken) return `is fixed for ${taken.id}`
  if (ALTGR_KEY.test(key)) return 'is AltGr on keyboards that have it (the German among them), types a character there and never arrives as a shortcut'
  return TEXT_KEY.test(key) ? 'moves or deletes in the text' : null
}

interface Described { id: string; key: string; label: Words }

function judge(description: unknown, call: string): Described {
  const wrong = (why: string) => new TypeError(`${call}: ${why}`)
  if (!isRow(description)) throw new TypeError(`${call} wants a shortcut: { id, key, label, run }`)
  const { id, key, label, ...more } = description
  const [stray] = Object.keys(more)
  if (stray !== undefined) throw wrong(`a field "${stray}" that is not id, key, label or run`)
  if (typeof id !== 'string' || !isItemName(id)) throw wrong('id has to be a-z, 0-9 and "-", 2 to 64 characters')
  if (key !== '' && (typeof key !== 'string' || !comboOk(key))) {
    throw wrong(`"${key}" is no shortcut — Ctrl or Alt and one key, or an F-key, written like "Ctrl+Shift+M", or "" for none`)
  }
  if (!isLabel(label)) throw wrong('label has to be 1 to 40 harmless characters, in one language or as { de: …, en: … }')
  return { id, key, label: label as Words }
}

/** Lays a shortcut. `call` is what a refusal names. */
export function addKey(owner: string, description: unknown, where: Where, kind: LaidBy | null = null, call = 'keys.add()'): void {
  const { id: name, key: wanted, label } = judge(description, call)
  const id = `${owner}/${name}`
  if (added().filter(one => one.owner === owner && one.id !== id).length >= MOST_KEYS) throw new RangeError(`${call}: an add-on has at most ${MOST_KEYS} shortcuts`)
  const barredBy = heldBy(wanted)
  if (barredBy) note(owner, 'warn', 'register', `keys "${wanted}" ${barredBy}, so ${id} does not get it`)
  const shortcut = (key: string): Shortcut => ({ key, label, where, kind })
  const got = !barredBy && keys.add(owner, name, shortcut(wanted)) !== null
  if (!got) keys.add(owner, name, shortcut(''))
  if (kind) kept.put(owner, kind, [...kept.of(owner, kind).filter(one => !isRow(one) || one.id !== name), { id: name, key: got ? wanted : '', label }])
  if (where && where !== 'editor' && presses.take(id)) sendPress(where, 'shortcut', name)
  rekey()
}

/** Lays what surfaces kept, wherever nothing of that name stands. */
function relay(): void {
  const known = new Set(keys.list().map(({ id }) => id))
  for (const { owner, kind, entries } of kept.all()) {
    const missing = entries.filter(one => !isRow(one) || !known.has(`${owner}/${one.id}`))
    if (!missing.length || !mayStand(owner, kind)) continue
    const lost = new Set<unknown>()
    for (const one of missing) {
      const shortcut = sound(one)
      if (!shortcut) continue
      const { id: name, key, label } = shortcut
      // The other surface of this add-on may have laid it, too.
      known.add(`${owner}/${name}`)
      const free = key !== '' && !heldBy(key) && !keys.list().some(({ value }) => value.key === key)
      keys.add(owner, name, { key: free ? key : '', label, where: keptBy(owner, kind), kind })
      if (key && !free) lost.add(one)
    }
    // What took the key stands behind this one in the file, and would lose it at the next start.
    if (lost.size) kept.put(owner, kind, entries.map(one => lost.has(one) ? { ...one as Described, key: '' } : one))
  }
}

function sound(kept: unknown): Described | null {
  try {
    return judge(kept, 'keys.add()')
  } catch {
    return null
  }
}

const tell = tellsWindows('keys.onChanged', () => holdAll())
/** Lays what was kept, and tells the windows that the table changed. */
function rekey(): void {
  relay()
  tell()
}

/** The table as a window takes it, in the author's language. */
export function commands(): Command[] {
  const { lang } = settings.all()
  const titles = new Map<string, string>()
  const titleOf = (owner: string) => titles.get(owner) ?? titles.set(owner, manifestOf(owner)?.title ?? owner).get(owner)!
  return keys.list().map(({ id, owner, value }) => 'where' in value
    ? { id, owner, key: value.key, label: pick(value.label, lang), title: titleOf(owner) }
    : { id, ...value })
}

/** The author pressed an add-on's shortcut; answers `editor` where its function stands in the page that asks. */
export function runKey(id: unknown): 'editor' | null {
  const entry = added().find(one => one.id === id)
  if (!entry) return null
  const { name, value: { where } } = entry
  if (where === 'editor') return where
  if (where) sendPress(where, 'shortcut', name)
  else void presses.wait(entry, null)
  return null
}

// A key that the author presses inside a surface is the surface's, but for what leads out of it.

/** The keys that reach the program from a surface, each with its command. */
function heldKeys(): Map<string, string> {
  const table = keys.list().map(({ id, value: { key } }) => ({ id, key }))
  const first = new Map<string, string>()
  for (const [id, key] of keysNow(settings.all().keys, table)) if (key && !first.has(key)) first.set(key, id)
  const leadsOut = (id: string) => id.includes('/') || id === 'settings' || COMMANDS.some(command => command.id === id && command.group === 'go')
  return new Map([...first].filter(([, id]) => leadsOut(id)))
}

const hold = ({ view, parent }: Surface, held: Map<string, string>): void => view.page.holdKeys(veiled(parent) ? [] : [...held.keys()])

function holdAll(): void {
  const surfaces = standing(LAID_BY)
  if (!surfaces.length) return
  const held = heldKeys()
  for (const surface of surfaces) hold(surface, held)
}
onVeil(holdAll)

layDoor('keyAdd', addKey)

follow({
  ...laidByPages(keys, kept, rekey),
  built(id, kind) {
    if (kind !== 'workspace' && kind !== 'panel') return
    const surface = surfaces[kind].get(id)!
    surface.view.page.on('key', combination => {
      const command = heldKeys().get(combination)
      if (command && surface.parent.live) tellPage(surface.parent.page, 'keys.onCommand', command)
    })
    const old = added().filter(({ owner, value }) => owner === id && value.where === null && value.kind === kind)
    for (const entry of old) keys.remove(id, entry.id)
    if (kept.of(id, kind).length) kept.put(id, kind, [])
    if (old.length) rekey()
    hold(surface, heldKeys())
  },
  spoken: rekey, set: holdAll,
})
