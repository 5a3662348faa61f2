import type { AddonRow } from '../../../common/addons'
import { isRow } from '../../../common/row'
import { HIDDEN, harmless, pick, said, type Rule } from './words'

// The values that the author sets for an add-on stand in its manifest as rows, and not in its code: they are asked and
// drawn before any of that has run.

export const isFieldName = (name: unknown): name is string => typeof name === 'string' && /^[A-Za-z0-9_-]{1,40}$/.test(name)

/** An object with exactly these fields, each after its rule; only the `optional` ones may be absent. */
export const record = (fields: Record<string, Rule>, optional: readonly string[] = []): Rule => value =>
  isRow(value) && Object.keys(value).every(name => Object.hasOwn(fields, name))
  && Object.entries(fields).every(([name, rule]) => Object.hasOwn(value, name) ? rule(value[name]) : optional.includes(name))

/** A list of `least` to `most` things after one rule; no two have the same `key`. */
export const listOf = (rule: Rule, least: number, most: number, key: (item: any) => unknown = item => item): Rule => value =>
  Array.isArray(value) && value.length >= least && value.length <= most && value.every(rule) && new Set(value.map(key)).size === value.length

export const line = (most: number): Rule => said(text => harmless(text, most))

const choice = record({ value: isFieldName, label: line(40) })
const choices = (most: number): Rule => listOf(choice, 2, most, ({ value }) => value)
const offer: Rule = value => Array.isArray(value) && value.length >= 1 && value.length <= 10 && value.every(Number.isInteger)

/** What the rows of each type carry beside the fields that all have. */
const TYPES: Record<AddonRow['type'], Record<string, Rule>> = {
  switch: {},
  segment: { options: choices(4) },
  select: { options: choices(50) },
  number: { min: Number.isInteger, max: Number.isInteger, offer },
  text: {},
}
const COMMON: Record<string, Rule> = {
  id: isFieldName, type: () => true, label: line(60), group: line(40), hint: line(200), default: () => true, first: value => typeof value === 'boolean',
}
const OPTIONAL = ['group', 'hint', 'first', 'offer']
const MOST_TEXT = 200

/** Whether a value belongs in a row. What is stored and does not is read as the row's default. */
export function fits(row: AddonRow, value: unknown): boolean {
  switch (row.type) {
    case 'switch': return typeof value === 'boolean'
    case 'segment': case 'select': return row.options.some(option => option.value === value)
    case 'number': return Number.isInteger(value) && (value as number) >= row.min && (value as number) <= row.max
    case 'text': return typeof value === 'string' && !HIDDEN.test(value) && [...value].length <= MOST_TEXT
    default: return false
  }
}

function soundRow(value: unknown): boolean {
  if (!isRow(value) || typeof value.type !== 'string' || !Object.hasOwn(TYPES, value.type)) return false
  const row = value as AddonRow
  if (!record({ ...COMMON, ...TYPES[row.type] }, OPTIONAL)(row)) return false
  return fits(row, row.default) && (row.type !== 'number' || (row.offer ?? []).every(number => fits(row, number)))
}

export const soundRows = listOf(soundRow, 1, 40, ({ id }) => id)

/** A row with its texts in one language. */
export function spokenRow(row: AddonRow, lang?: string): AddonRow {
  const spoken = { ...row, label: pick(row.label, lang) }
  for (const text of ['group', 'hint'] as const) if (row[text] !== undefined) spoken[text] = pick(row[text], lang)
  if ('options' in spoken) spoken.options = spoken.options.map(({ value, label }) => ({ value, label: pick(label, lang) }))
  return spoken
}
