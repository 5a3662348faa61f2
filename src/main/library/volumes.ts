import { existsSync, mkdirSync, readdirSync } from 'node:fs'
import { basename, dirname, join, resolve } from 'node:path'
import { IMAGE_HOME, IMAGE_NAME, sameData } from '../../common/editor'
import { checkName, LINE_MOST, MAX_NAME } from '../../common/names'
import { failed, type Or, type VolumeRecord } from '../../common/records'
import { TYPESET_VERSION, typesetForBuild, typesetLaid, typesetOk } from '../../common/typeset'
import {
  CHAPTER_HEADS, checkKey, checksOf, COUNT_STYLES, CUSTOM, formatOf, kindDefault, kindOf, LANGUAGE, languageFor, LANGUAGES, langsOf, ownSize,
  PAGE_FORMATS, PAGE_NUMBERS, PARAGRAPHS, TYPING_KEYS,
} from '../../common/volume'
import { isFile, writeJson } from '../files'
import { all, doing, steps, type Step } from '../settings'
import { coverAddress } from './covers'
import { isHalfMade, isLink, isRow, layFolder, readRow, refuse, unreadable, type Row } from './disk'
import { FIELD, stamp, text, timeIn, title, touch, writeFields, type Check, type FieldTable, type Written } from './fields'
import { ground } from './ground'
import { idOf, known, knownBook, pathKey, recordFile } from './list'

// A volume is a folder in its project's `books`, and all of it travels with the folder. Its name is the title the
// volume was made with and never changes; `book.json` holds what deviates from the defaults.

/** A volume folder as it lies on disk; its record is null where it does not read. */
export interface Volume { dir: string; folder: string; record: Row | null }

const booksIn = (dir: string): string => join(dir, 'books')

/** The volume folders of a project in their order; those without one come last, by name. */
export function volumesIn(dir: string): Volume[] {
  const { compare } = new Intl.Collator()
  return foldersIn(booksIn(dir))
    .map(folder => ({ dir: join(booksIn(dir), folder), folder, record: readRow(recordFile(join(booksIn(dir), folder))) }))
    .sort((one, other) => orderOf(one) - orderOf(other) || compare(one.folder, other.folder))
}

const orderOf = ({ record }: Volume): number => typeof record?.order === 'number' ? record.order : Number.MAX_VALUE

function foldersIn(dir: string): string[] {
  try {
    return isLink(dir) ? [] : readdirSync(dir, { withFileTypes: true }).filter(entry => entry.isDirectory() && !isHalfMade(entry.name)).map(entry => entry.name)
  } catch {
    return []
  }
}

/** The volumes of a project as every window receives them, with each default filled in. */
export function listBooks(dir: unknown): VolumeRecord[] {
  return known(dir) ? volumesIn(dir).map(volumeRecord) : []
}

function volumeRecord(volume: Volume): VolumeRecord {
  const record = volume.record ?? {}
  const kind = kindOf(record)
  const oneOf = (key: string, positions: readonly string[], fallback: string) =>
    positions.find(position => position === record[key]) ?? fallback
  // A page may load what lies below an address it was given: the pictures of chapters it finds from here on its own.
  if (!isLink(join(volume.dir, IMAGE_HOME))) ground.address(join(volume.dir, IMAGE_HOME))
  return {
    id: idOf(volume.dir),
    dir: volume.dir,
    kind,
    title: titleOf(volume),
    subtitle: typeof record.subtitle === 'string' ? record.subtitle.slice(0, LINE_MOST) : '',
    typing: storedTyping(record),
    typeset: typesetLaid(storedTypeset(record), kind, {}, '') as VolumeRecord['typeset'],
    toolset: isToolset(record.toolset) ? record.toolset : null,
    checks: checksOf(record) ?? {},
    pageFormat: formatOf(record),
    pageSize: ownSize(record.pageSize),
    paragraphs: oneOf('paragraphs', PARAGRAPHS, kindDefault(record, 'paragraphs')),
    chapterHead: oneOf('chapterHead', CHAPTER_HEADS, CHAPTER_HEADS[0]),
    countStyle: oneOf('countStyle', COUNT_STYLES, COUNT_STYLES[0]),
    pageNumbers: oneOf('pageNumbers', PAGE_NUMBERS[kind], kindDefault(record, 'pageNumbers')),
    languages: langsOf(record),
    cover: coverAddress(volume.dir, record.cover),
    texture: textureAddress(volume.dir, record.texture),
    modified: timeIn(record.modified),
  }
}

const titleOf = ({ folder, record }: Volume): string => typeof record?.title === 'string' && record.title ? record.title.slice(0, MAX_NAME) : folder

/** A volume's title, its folder's name where it has none. */
export const bookTitle = (dir: string): string => titleOf({ dir, folder: basename(dir), record: readRow(recordFile(dir)) })

/** The stored typesetting in today's units, whatever version wrote it. */
function storedTypeset(record: Row): VolumeRecord['typeset'] {
  const stored = isRow(record.typeset) ? record.typeset : {}
  return typesetForBuild(stored, record.typesetVersion, kindOf(record)) as VolumeRecord['typeset']
}

const storedTyping = (record: Row): Record<string, boolean> =>
  Object.fromEntries(Object.entries(rowsIn(record.typing)).filter((row): row is [string, boolean] => isTyping(row[0]) && typeof row[1] === 'boolean'))

/** No time goes with it, as with a cover: a picture's name is its content. */
function textureAddress(dir: string, texture: unknown): string | null {
  if (typeof texture !== 'string' || !IMAGE_NAME.test(texture)) return null
  const file = join(dir, IMAGE_HOME, texture)
  return isFile(file) ? ground.address(file) : null
}

const isTyping = (key: string): boolean => (TYPING_KEYS as readonly string[]).includes(key)
const isToolset = (value: unknown): value is string => typeof value === 'string' && value !== '' && value.length <= 64

const orNone = (fine: (value: unknown, record: Row) => boolean): Check => (value, record) => value === null || fine(value, record) ? null : FIELD
const among = (positions: readonly unknown[]): Check => orNone(value => positions.includes(value))
const bookOnly = (check: Check): Check => (value, record) => kindOf(record) === 'book' ? check(value, record) : FIELD
const switches = (fine: (key: string) => boolean): Check =>
  orNone(value => isRow(value) && Object.entries(value).every(([key, on]) => fine(key) && typeof on === 'boolean'))

/** What a window may write into `book.json`. */
const BOOK_FIELDS: FieldTable = {
  title,
  subtitle: bookOnly((value, record) => value === null ? null : text(LINE_MOST)(value, record)),
  typing: switches(isTyping),
  checks: switches(checkKey),
  typeset: orNone((value, record) => typesetOk(value, kindOf(record))),
  typesetVersion: value => value === TYPESET_VERSION ? null : FIELD,
  pageFormat: (value, record) => PAGE_FORMATS[kindOf(record)].includes(value as string) ? null : FIELD,
  pageSize: bookOnly(orNone(value => ownSize(value) !== null)),
  toolset: orNone(isToolset),
  paragraphs: among(PARAGRAPHS),
  chapterHead: bookOnly(among(CHAPTER_HEADS)),
  countStyle: bookOnly(among(COUNT_STYLES)),
  pageNumbers: orNone((value, record) => PAGE_NUMBERS[kindOf(record)].includes(value as string)),
  languages: orNone(value => Array.isArray(value) && value.length > 0 && value.length <= LANGUAGES.length && value.every(isLanguage)),
  texture: orNone(value => typeof value === 'string' && IMAGE_NAME.test(value)),
}

const isLanguage = (tag: unknown): boolean => (LANGUAGES as readonly unknown[]).includes(tag)

/**
 * Writes fields of a volume. A value that is the kind's default is stored as an absence. `since` are the fields as the author
 * found them: what is the same there stays as another device may have written it meanwhile.
 */
export function setBook(dir: unknown, fields: unknown, since?: unknown): Or<Written> {
  if (!knownBook(dir)) return refuse('unknown')
  if (!isRow(fields)) return FIELD
  const file = recordFile(dir)
  const record = readRow(file)
  if (!record) return unreadable(file)
  // The first write of typesetting also brings what stood there to today's units, so that the mark written with it
  // stays right when the write is taken back.
  const outdated = 'typeset' in fields && isRow(record.typeset) && record.typesetVersion !== TYPESET_VERSION
  return writeFields(file, outdated ? { ...record, typeset: storedTypeset(record) } : record, BOOK_FIELDS, settled(isRow(since) ? meant(fields, since, record) : fields, record))
}

/** The fields that differ from those the author found. Where a field has rows of its own, this holds for each of them. */
function meant(fields: Row, since: Row, record: Row): Row {
  const now: Record<string, Row> = {
    typeset: typesetLaid(storedTypeset(record), kindOf(record), {}, '') as Row, typing: storedTyping(record), checks: checksOf(record) ?? {},
  }
  const changed = Object.entries(fields).filter(([key, value]) => !sameData(value, since[key]))
  return Object.fromEntries(changed.map(([key, value]) =>
    [key, Object.hasOwn(now, key) ? laidOver(now[key]!, rowsIn(since[key]), rowsIn(value)) : value]))
}

const rowsIn = (value: unknown): Row => isRow(value) ? value : {}

function laidOver(now: Row, found: Row, mine: Row): Row {
  const rows = { ...now }
  for (const row of Object.keys({ ...found, ...mine })) {
    if (sameData(found[row], mine[row])) continue
    if (row in mine) rows[row] = mine[row]
    else delete rows[row]
  }
  return rows
}

/** The fields as they are to be stored: defaults as absences, sizes rounded, languages in the canon's order. */
function settled(sent: Row, record: Row): Row {
  const fields = { ...sent }
  const defaults: Row = {
    subtitle: '', chapterHead: CHAPTER_HEADS[0], countStyle: COUNT_STYLES[0],
    paragraphs: kindDefault(record, 'paragraphs'), pageNumbers: kindDefault(record, 'pageNumbers'),
  }
  for (const [key, value] of Object.entries(defaults)) if (fields[key] === value) fields[key] = null
  for (const key of ['typeset', 'typing', 'checks']) {
    const value = fields[key]
    if (isRow(value) && !Object.keys(value).length) fields[key] = null
  }
  if (kindOf(record) === 'book') {
    if ((fields.pageFormat ?? record.pageFormat) !== CUSTOM) fields.pageSize = null
    else if (fields.pageSize) fields.pageSize = ownSize(fields.pageSize) ?? fields.pageSize
  }
  const { languages } = fields
  if (Array.isArray(languages) && languages.length && languages.every(isLanguage)) {
    const langs = LANGUAGES.filter(language => languages.includes(language))
    fields.languages = langs.length === 1 && langs[0] === LANGUAGE ? null : langs
  }
  if ('typeset' in fields) fields.typesetVersion = TYPESET_VERSION
  return fields
}

/** Makes a volume in a project: a book, or a binder where the kind says so. Its title names the folder. */
export function createBook(dir: unknown, name: unknown, kind?: unknown): Or<{ dir: string }> {
  if (!known(dir)) return refuse('unknown')
  const books = booksIn(dir)
  const folder = String(name ?? '')
  const fault = checkName(folder, { parent: books })
  if (fault) return { error: fault }
  const binder = kind === 'binder'
  const order = 1 + Math.max(0, ...volumesIn(dir).map(({ record }) => typeof record?.order === 'number' ? record.order : 0))
  const made = join(books, folder)
  if (existsSync(made)) return refuse('exists')
  const now = stamp()
  const pageFormat = kindDefault({ kind }, 'pageFormat')
  // It begins in the language the author is spoken to. German is what a record without one means.
  const language = languageFor(all().lang)
  const languages = language === LANGUAGE ? {} : { languages: [language] }
  try {
    // Only `books` itself: where the project's own folder is away, nothing may stand in for it.
    if (!existsSync(books)) mkdirSync(books)
    layFolder(made, home => {
      writeJson(recordFile(home), binder
        ? { format: 1, kind: 'binder', title: folder, order, pageFormat, ...languages, created: now, modified: now }
        : { format: 1, title: folder, subtitle: '', order, pageFormat, ...languages, cover: null, created: now, modified: now })
      writeJson(join(home, 'manuscript', 'index.json'), { format: 1, tree: [] })
    })
  } catch (error) {
    return refuse('write', error)
  }
  return { dir: made }
}

interface OrderStep extends Step { kind: 'order'; dir: string; dirs: string[] }

/** Orders the volumes of a project; those not named keep their places behind the named ones. */
export function orderBooks(dir: unknown, wanted: unknown, step = true): Or<{ dirs: string[] }> {
  if (!known(dir)) return refuse('unknown')
  const before = volumesIn(dir)
  const places = new Map<string, number>()
  for (const named of Array.isArray(wanted) ? wanted : []) {
    if (typeof named === 'string' && !places.has(pathKey(named))) places.set(pathKey(named), places.size)
  }
  const placeOf = (volume: Volume) => places.get(pathKey(volume.dir)) ?? places.size
  const after = [...before].sort((one, other) => placeOf(one) - placeOf(other))
  try {
    after.forEach(({ dir, record }, index) => {
      if (record && record.order !== index + 1) writeJson(recordFile(dir), { ...record, order: index + 1 })
    })
  } catch (error) {
    return refuse('write', error)
  }
  const dirsOf = (volumes: Volume[]) => volumes.map(volume => volume.dir)
  if (step && after.some((volume, index) => volume !== before[index])) steps.push<OrderStep>({ kind: 'order', dir, dirs: dirsOf(before) })
  return { dirs: dirsOf(after) }
}

doing<OrderStep>('order', step => {
  // As with a step of fields whose folder is gone.
  if (!known(step.dir)) return { ...step, dir: '', idle: true }
  const dirs = volumesIn(step.dir).map(volume => volume.dir)
  return failed(orderBooks(step.dir, step.dirs, false)) ? false : { ...step, dirs, idle: String(dirs) === String(step.dirs) }
})

/** Sends a volume to the recycle bin, which is the only way back. */
export async function trashBook(dir: unknown): Promise<Or<{ dir: string; trashed: true }>> {
  if (!knownBook(dir)) return refuse('unknown')
  try {
    await ground.system.bin(resolve(dir))
  } catch (error) {
    return refuse('trash', error)
  }
  return { dir, trashed: true }
}

/** The author wrote in this volume: it and its project rise in their lists. */
export function touchBook(dir: unknown): void {
  if (!knownBook(dir)) return
  touch(recordFile(dir))
  touch(join(dirname(dirname(resolve(dir))), 'project.json'))
}
