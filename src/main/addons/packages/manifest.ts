import { isAddonId, isIcon, isItemName, NEEDS, type Manifest, type Need } from '../../../common/addons'
import { derive, KEYS, measure, measureMarks } from '../../../common/colours'
import { isRow, type Row } from '../../../common/row'
import { isFieldName, line, listOf, record, soundRows, spokenRow } from './rows'
import { harmless, meaningful, meaningfulTitle, pick, said, type Rule } from './words'

// The one judgement of `addon.json`, whether it lies in an add-on's folder, in an archive or in the catalogue.

/** Why an add-on is refused; the interface has a sentence for each code. Some are for tools that check an add-on alone. */
export const CODES = {
  noJson: 'CX001', form: 'CX002', missing: 'CX003', unknown: 'CX004', engine: 'CX005', name: 'CX006', mismatch: 'CX007', product: 'CX008',
  old: 'CX009', noManifest: 'CX010', noEntry: 'CX011', entry: 'CX012', tooMany: 'CX013', tooBig: 'CX014', tooLarge: 'CX015', why: 'CX016',
  rows: 'CX017', contrast: 'CX018', regular: 'CX019', provider: 'CX020', noSeal: 'CX021', seal: 'CX022', files: 'CX023', platform: 'CX028',
} as const

/** `need` is the program's version it asks for. */
export type Refusal = { code: string; message?: string; field?: string; need?: string; contrast?: Contrast; font?: string }
type Contrast = { theme: string; mode: string; fg: string; bg: string; ratio: number; min: number }
/** A manifest that only asks for a later program comes along with its refusal: there is a card to draw. */
export type Reading = { ok: true; manifest: Manifest } | { ok: false; error: Refusal; manifest?: Manifest }

/** This program's name among the engines. */
const PRODUCT = 'writing'
const VERSION = /^\d+\.\d+\.\d+$/
const RANGE = /^>=(\d+\.\d+\.\d+)$/

const text = (test: (value: string) => boolean): Rule => value => typeof value === 'string' && test(value)
const isId = text(isAddonId)
const isName = text(isItemName)
const isRange = text(value => RANGE.test(value))
const title = said(meaningfulTitle)

const need = record({ need: value => NEEDS.includes(value as never), why: said(value => meaningful(value, 200)) })
const engines: Rule = value => isRow(value) && Object.keys(value).length > 0
  && Object.entries(value).every(([product, range]) => /^[a-z][a-z0-9-]{1,19}$/.test(product) && isRange(range))

const FIELDS: Record<string, Rule> = {
  id: isId,
  title,
  description: line(200),
  version: text(value => VERSION.test(value)),
  author: value => harmless(value, 60),
  engines,
  icon: text(isIcon),
  needs: listOf(need, 0, NEEDS.length, entry => entry.need),
}

const category = record({ title })
const colours = record(Object.fromEntries(KEYS.map(key => [key, text(value => /^#[0-9a-f]{6}$/i.test(value))])))
/** Up to eight parts below the add-on's folder; none begins or ends such that it could lead elsewhere. */
const FONT_FILE = /^(?=.{1,120}$)(?:[\w-](?:[\w.-]*[\w-])?\/){0,7}[\w-][\w.-]*\.woff2$/
const fontFile = text(value => FONT_FILE.test(value))
const CUTS = ['regular', 'bold', 'italic', 'bolditalic']
const cuts: Rule = value => isRow(value) && record(Object.fromEntries(CUTS.map(cut => [cut, fontFile])), CUTS)(value)
  && listOf(() => true, 1, 4, file => file.toLowerCase())(Object.values(value))

const EXTRA: Record<string, Rule> = {
  platforms: listOf(value => value === 'desktop' || value === 'android', 1, 2),
  settings: record({ category, rows: soundRows }, ['category']),
  // There is no first time for each volume, and no room for a list beside a number.
  book: value => record({ category, rows: soundRows })(value) && (value as unknown as { rows: Row[] }).rows.every(row => !('first' in row || 'offer' in row)),
  panel: record({ icon: text(isIcon), label: line(40), about: line(200) }),
  worker: value => value === true,
  themes: listOf(record({ id: isName, name: title, light: colours, dark: colours }), 1, 20, ({ id }) => id),
  fonts: listOf(record({ id: isName, name: title, cuts, draw: value => value === true }, ['draw']), 1, 20, ({ id }) => id),
  provides: listOf(isName, 1, 20),
  uses: value => isRow(value) && Object.keys(value).length > 0 && Object.keys(value).length <= 20
    && Object.entries(value).every(([id, range]) => isId(id) && isRange(range)),
}

/** What a manifest asks for, by name alone. */
export const needsIn = ({ needs }: Manifest): Need[] => needs.map(({ need }) => need)

const refused = (code: string, about: Omit<Refusal, 'code'> = {}): Reading => ({ ok: false, error: { code, ...about } })

/**
 * Reads a manifest for a program of this version, with its texts in one language, or says the one first thing that is
 * wrong with it. `strict` also wants the platforms named; the tools that check an add-on before it is packed ask so.
 */
export function readManifest(json: string, program: string, lang?: string, { strict = false } = {}): Reading {
  if (!VERSION.test(program)) throw new TypeError(`"${program}" is no version of the program`)
  let value: unknown
  try {
    value = JSON.parse(json.replace(/^\uFEFF/, ''))
  } catch {
    return refused(CODES.noJson)
  }
  if (!isRow(value)) return refused(CODES.form)
  const { $schema: _schema, ...fields } = value
  const fault = faultIn(fields, strict)
  if (fault) return fault

  const manifest = spoken(fields as unknown as Manifest, lang)
  const wanted = RANGE.exec(manifest.engines[PRODUCT])![1]
  if (compare(program, wanted) < 0) return { ok: false, manifest, error: { code: CODES.engine, need: wanted } }
  return { ok: true, manifest }
}

function faultIn(fields: Row, strict: boolean): Reading | null {
  const stray = Object.keys(fields).find(name => !Object.hasOwn(FIELDS, name) && !Object.hasOwn(EXTRA, name))
  // A stranger's name of any length has no place in a sentence on the screen.
  if (stray !== undefined) return refused(CODES.unknown, isFieldName(stray) ? { field: stray } : {})
  for (const [field, rule] of Object.entries(FIELDS)) {
    if (!Object.hasOwn(fields, field)) return refused(CODES.missing, { field })
    if (!rule(fields[field])) return refused(field === 'needs' && lacksWhy(fields.needs) ? CODES.why : CODES.form, { field })
  }
  if (strict && !Object.hasOwn(fields, 'platforms')) return refused(CODES.missing, { field: 'platforms' })
  for (const [field, rule] of Object.entries(EXTRA)) {
    if (!Object.hasOwn(fields, field) || rule(fields[field])) continue
    return refused(field === 'settings' && Array.isArray(fields.settings) ? CODES.rows : CODES.form, { field })
  }
  return faultBetween(fields as unknown as Manifest)
}

const lacksWhy = (needs: unknown): boolean =>
  Array.isArray(needs) && needs.some(entry => typeof entry === 'string' || (isRow(entry) && !Object.hasOwn(entry, 'why')))

/** What only shows once each field has its form. */
function faultBetween({ id, needs, engines, panel, worker, themes, fonts, provides, uses }: Manifest): Reading | null {
  if (uses && Object.hasOwn(uses, id)) return refused(CODES.form, { field: 'uses' })
  const answers = needs.some(({ need }) => need === 'workspace') || panel || worker
  if (provides && !answers) return refused(CODES.provider, { field: 'provides' })
  const contrast = weakTheme(themes ?? [])
  if (contrast) return refused(CODES.contrast, { field: 'themes', contrast })
  // What is neither bold nor italic would be set in another face.
  const bare = fonts?.find(({ cuts }) => !cuts.regular)
  if (bare) return refused(CODES.regular, { field: 'fonts', font: bare.id })
  return Object.hasOwn(engines, PRODUCT) ? null : refused(CODES.product, { field: 'engines' })
}

/** The first contrast that a theme misses. Its ratio is cut and not rounded: 4.497 must not read as the 4.5 it missed. */
function weakTheme(themes: NonNullable<Manifest['themes']>): Contrast | null {
  for (const theme of themes) {
    for (const mode of ['light', 'dark'] as const) {
      const tokens = derive(theme, mode)
      const missed = [...measure(tokens), ...measureMarks(tokens)].find(({ ratio, min }) => ratio < min)
      if (missed) return { theme: theme.id, mode, fg: missed.fg, bg: missed.bg, ratio: Math.floor(missed.ratio * 100) / 100, min: missed.min }
    }
  }
  return null
}

/** The manifest with every text in one language: nobody after this meets a text in several. */
function spoken(manifest: Manifest, lang?: string): Manifest {
  const named = <T extends { name: string }>(things: T[]) => things.map(thing => ({ ...thing, name: pick(thing.name, lang) }))
  const { settings, book, panel, themes, fonts } = manifest
  return {
    ...manifest,
    title: pick(manifest.title, lang),
    description: pick(manifest.description, lang),
    needs: manifest.needs.map(({ need, why }) => ({ need, why: pick(why, lang) })),
    platforms: manifest.platforms ?? ['desktop'],
    ...settings && { settings: { ...settings.category && { category: { title: pick(settings.category.title, lang) } }, rows: settings.rows.map(row => spokenRow(row, lang)) } },
    ...book && { book: { category: { title: pick(book.category.title, lang) }, rows: book.rows.map(row => spokenRow(row, lang)) } },
    ...panel && { panel: { ...panel, label: pick(panel.label, lang), about: pick(panel.about, lang) } },
    ...themes && { themes: named(themes) },
    ...fonts && { fonts: named(fonts) },
  }
}

/** Whether the first of two versions is later (above 0), the same (0) or earlier. */
function compare(one: string, other: string): number {
  const others = other.split('.').map(Number)
  return one.split('.').map((part, at) => Number(part) - others[at]).find(difference => difference !== 0) ?? 0
}

/** Whether a version is later than another; false where either is none. */
export const newer = (one: string, other: string): boolean => VERSION.test(one) && VERSION.test(other) && compare(one, other) > 0

/** Whether a version lies in a range such as `>=1.2.0`; false where either is none. */
export const satisfies = (version: unknown, range: unknown): boolean =>
  typeof version === 'string' && VERSION.test(version) && typeof range === 'string' && RANGE.test(range) && compare(version, RANGE.exec(range)![1]) >= 0
