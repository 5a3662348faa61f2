import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { isAddedId } from '../../common/addons'
import { COMMANDS, comboOk, takenBy } from '../../common/keys'
import { railMend, railOk } from '../../common/panels'
import { isRow, type Row } from '../../common/row'
import { DEFAULTS, OWN_MOST, SHEET_COLUMNS_MAX, SHEET_COLUMNS_MIN, type Settings, type ToolSet } from '../../common/settings'
import { BAR_FALLBACK, BARS, barMend, barOk, setsMend, setsOk } from '../../common/toolbar'
import { CHECK_KEYS, checkKey } from '../../common/volume'
import {
  DIALOG_MIN_HEIGHT, DIALOG_MIN_WIDTH, MIN_HEIGHT, MIN_WIDTH, ROWS_MAX, ROWS_MIN, SIDE_MAX, SIDE_MIN, ZOOM_MAX, ZOOM_MIN, ZOOM_STEP,
} from '../../common/zoom'
import { HOME } from '../place'
import { shippedPalettes } from './palettes'

// What may stand in `settings.json`. One table of checks guards reading and writing, so a file edited by hand passes
// through the same sieve as a click.

/** Every key that can be set; `format` only says how the file is read. */
export type Key = Exclude<keyof Settings, 'format'>
type Check = (value: unknown) => boolean

/** Minutes, or only when the working window closes. */
export const BACKUP_EVERY = [5, 15, 30, 60, 'close'] as const
/** The counts the settings window offers; any count between the two bounds is taken. */
export const BACKUP_KEEP = [10, 20, 50, 100] as const
export const BACKUP_KEEP_MIN = 1
export const BACKUP_KEEP_MAX = 999
/** Days. */
export const BACKUP_AGE = [7, 30, 90, 365] as const

/** The program's own categories of the settings window, in the order of its bar. */
export const CATEGORIES: readonly { id: string; zone: 'general' | 'project'; foot?: true }[] = [
  { id: 'ui', zone: 'general' },
  { id: 'writing', zone: 'general' },
  { id: 'langs', zone: 'general' },
  { id: 'fonts', zone: 'general' },
  { id: 'keys', zone: 'general' },
  { id: 'paths', zone: 'general' },
  { id: 'backup', zone: 'general' },
  { id: 'about', zone: 'general', foot: true },
  { id: 'project', zone: 'project' },
  { id: 'dict', zone: 'project' },
  { id: 'waved', zone: 'project' },
  { id: 'sources', zone: 'project' },
]

/** The interface languages: those that have a text catalogue. */
export function langs(): string[] {
  try {
    return readdirSync(join(HOME, 'texts')).filter(name => /^[a-z]{2}\.json$/.test(name)).map(name => name.slice(0, 2))
  } catch (error) {
    console.warn(`The interface texts are not readable: ${(error as Error).message}`)
    return []
  }
}

const boolean: Check = value => typeof value === 'boolean'
const among = (list: readonly unknown[]): Check => value => list.includes(value)
const whole = (least: number, most = Infinity): Check => value => Number.isInteger(value) && (value as number) >= least && (value as number) <= most
const text = (form: RegExp): Check => value => typeof value === 'string' && form.test(value)
const short = (most: number): Check => value => typeof value === 'string' && value.length <= most
const none: Check = value => value === null || value === undefined
const either = (...checks: Check[]): Check => value => checks.some(check => check(value))
/** An object with these members; others are not looked at. */
const having = (members: Record<string, Check>): Check => value =>
  isRow(value) && Object.entries(members).every(([name, check]) => check(value[name]))
/** An object with no members but these, any of which may be absent. */
const only = (members: Record<string, Check>): Check => value =>
  isRow(value) && Object.entries(value).every(([name, member]) => Object.hasOwn(members, name) && members[name](member))

const scale: Check = value => whole(ZOOM_MIN, ZOOM_MAX)(value) && (value as number) % ZOOM_STEP === 0
const folder = either(value => value === null, short(4096))
const column = either(among([0]), whole(SIDE_MIN, SIDE_MAX))
const size = (width: number, height: number) => having({ width: whole(width), height: whole(height), maximized: boolean })
const word = text(/^[a-z]{1,24}$/)
const colours: Check = value => Array.isArray(value) && value.length <= OWN_MOST && value.every(text(/^#[0-9A-F]{6}$/))
const shift = only({ sheetShift: value => Number.isFinite(value) && Math.abs(value as number) <= 1 })

function theme(value: unknown): boolean {
  if (typeof value !== 'string') return false
  if (isAddedId(value)) return true
  const palettes = shippedPalettes()
  return palettes.length ? palettes.some(palette => palette.id === value) : /^[a-z][a-z-]{0,39}$/.test(value)
}

function lang(value: unknown): boolean {
  const known = langs()
  return known.length ? known.includes(value as string) : text(/^[a-z]{2}$/)(value)
}

/** Whether a shortcut may be stored: a command's or an add-on's, on no key or on one that can be given away. */
function keyRow(id: string, combination: unknown): boolean {
  if (!COMMANDS.some(command => command.id === id) && !isAddedId(id)) return false
  return combination === '' || (typeof combination === 'string' && comboOk(combination) && !takenBy(combination))
}

/** The check of every key that can be set, in the order of the file. */
export const VALID: Record<Key, Check> = {
  theme,
  mode: among(['auto', 'light', 'dark']),
  uiScale: scale,
  sheetScale: scale,
  sheetColumns: whole(SHEET_COLUMNS_MIN, SHEET_COLUMNS_MAX),
  lang,
  bookFont: short(129),
  quotes: boolean,
  dash: boolean,
  bullets: boolean,
  numbers: boolean,
  rule: boolean,
  correct: boolean,
  spelling: boolean,
  grammar: boolean,
  checks: value => isRow(value) && Object.entries(value).every(([id, on]) => checkKey(id) && !among(CHECK_KEYS)(id) && boolean(on)),
  setupDone: boolean,
  newProjectDir: folder,
  backup: boolean,
  backupEvery: among(BACKUP_EVERY),
  backupDir: folder,
  backupMarkdown: boolean,
  backupText: boolean,
  backupSay: boolean,
  backupTidy: boolean,
  backupSweep: among(['count', 'age']),
  backupKeep: whole(BACKUP_KEEP_MIN, BACKUP_KEEP_MAX),
  backupAge: among(BACKUP_AGE),
  windowSize: size(MIN_WIDTH, MIN_HEIGHT),
  dialogSize: size(DIALOG_MIN_WIDTH, DIALOG_MIN_HEIGHT),
  dialogRows: whole(ROWS_MIN, ROWS_MAX),
  sidebarWidth: column,
  annexWidth: column,
  toolbarShut: boolean,
  notesOff: boolean,
  focusMode: boolean,
  shelfShut: having({ books: boolean, binders: boolean }),
  // Whether zone and category still exist is the settings window's to see; an add-on's category ends in its name.
  settingsPlace: having({ zone: word, cat: either(word, text(/^[a-z0-9.-]{5,64}\/category$/)), scroll: whole(0, 1_000_000) }),
  lastPlace: only({ project: either(none, short(4096)), book: either(none, short(4096)) }),
  lastView: only({ view: either(none, word), addon: either(none, short(4096)) }),
  inkColours: colours,
  markColours: colours,
  keys: value => isRow(value) && Object.entries(value).every(([id, combination]) => keyRow(id, combination)),
  layout: only({ manuscript: only({ book: shift, binder: shift }) }),
  toolsets: setsOk,
  panels: either(value => value === null, railOk),
}

/** What is taken out of a stored value before its check, so that one bad entry does not cost the rest. */
const MEND: Partial<Record<Key, (value: unknown) => unknown>> = {
  keys(value) {
    if (!isRow(value)) return value
    return Object.fromEntries(Object.entries(value).filter(([id, combination]) => {
      const fine = keyRow(id, combination)
      if (!fine) console.warn(`settings.json: the shortcut for ${id} is unusable, the default applies.`, combination)
      return fine
    }))
  },
  toolsets: value => mended(setsMend(value), value, 'settings.json: a toolbar set named a tool this program no longer has; it was dropped.'),
  panels: value => mended(railMend(value), value, 'settings.json: the annex rail named something that is no panel; it was dropped.'),
}

function mended(now: unknown, before: unknown, line: string): unknown {
  if (JSON.stringify(now) !== JSON.stringify(before)) console.warn(line)
  return now
}

/** The record a stored object means: what fails its check takes the default, what is unknown is passed over. */
export function settingsFrom(stored: Row): Settings {
  const lifted = liftToolbars(stored)
  const read: Row = { ...DEFAULTS }
  for (const [key, check] of Object.entries(VALID) as [Key, Check][]) {
    if (!Object.hasOwn(lifted, key)) continue
    const value = MEND[key] ? MEND[key](lifted[key]) : lifted[key]
    if (check(value)) read[key] = value
    else console.warn(`settings.json: ${key} is unusable, the default applies.`, lifted[key])
  }
  return read as unknown as Settings
}

/**
 * Older files kept a toolbar row for books and one for binders inside `layout`. The first that differs from the
 * default becomes the standard set, unless the file has sets already. Without this the whole layout would be refused.
 */
function liftToolbars(stored: Row): Row {
  if (!isRow(stored.layout) || !isRow(stored.layout.manuscript)) return stored
  const sorts: Row = { ...stored.layout.manuscript }
  const rows: string[][] = []
  for (const sort of ['book', 'binder']) {
    const entry = sorts[sort]
    if (!isRow(entry) || !Object.hasOwn(entry, 'toolbar')) continue
    const { toolbar, ...rest } = entry
    if (Object.keys(rest).length) sorts[sort] = rest
    else delete sorts[sort]
    const row = barMend(toolbar)
    if (barOk(row) && JSON.stringify(row) !== JSON.stringify(BARS[BAR_FALLBACK].tools)) rows.push(row as string[])
  }
  if (rows.length > 1) console.warn('settings.json: the binder had a toolbar of its own; the book\'s became the standard set.')
  const { manuscript, ...others } = stored.layout
  const layout = Object.keys(sorts).length ? { ...others, manuscript: sorts } : others
  const set: ToolSet | null = rows.length ? { id: BAR_FALLBACK, tools: rows[0] } : null
  return { ...stored, layout, ...(set && !Array.isArray(stored.toolsets) ? { toolsets: [set] } : {}) }
}
