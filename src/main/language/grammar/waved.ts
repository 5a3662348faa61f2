import { join } from 'node:path'
import { waveable } from '../../../common/editor'
import type { WavedFinding } from '../../../common/records'
import { isRow, type Row } from '../../../common/row'
import { heldIn, writeJson } from '../../files'
import { known } from '../../library'

// What the author waved away, by its wording or as a whole rule, and how often an offer of a rule was taken. It belongs
// to the project and stands in its folder. The check never looks here: the windows hide what is waved.

const WAVED = 'grammar.json'
const FORMAT = 1
/** What is kept of the message the author read, in UTF-16 units. */
const PLAIN_MAX = 500

const german = new Intl.Collator('de')
const system = new Intl.Collator()

/** The list of the project last asked about. */
let held: { dir: string; list: WavedFinding[] } | null = null

/** A project's file as it stands; null where it stands and cannot be read. Then nothing is written over it. */
function listed(dir: string, toWrite = false): { list: unknown[]; counts: Row } | null {
  const held = heldIn(join(dir, WAVED), toWrite)
  if (held === null) return null
  const { waved, taken } = isRow(held) ? held : {}
  return { list: Array.isArray(waved) ? waved : [], counts: isRow(taken) ? taken : {} }
}

const isOne = (entry: unknown, rule: unknown, text: unknown): boolean => isRow(entry) && entry.rule === rule && entry.text === text

/** Null where there was nothing to do, false where it did not reach the disk. */
export function wave(dir: unknown, rule: unknown, text: unknown, message: unknown): boolean | null {
  if (!waveable(rule, text) || !known(dir)) return null
  const now = listed(dir, true)
  if (!now) return false
  if (now.list.some(entry => isOne(entry, rule, text))) return null
  return put(dir, [...now.list, finding(rule, text, message)], now.counts)
}

/** Hands a finding back, also one this build would not show. */
export function unwave(dir: unknown, rule: unknown, text: unknown): boolean | null {
  if (!known(dir)) return null
  const now = listed(dir, true)
  if (!now) return false
  const left = now.list.filter(entry => !isOne(entry, rule, text))
  return left.length === now.list.length ? null : put(dir, left, now.counts)
}

/** Counts an offer of a rule that the author took. */
export function take(dir: unknown, rule: unknown): boolean {
  if (!waveable(rule, null) || !known(dir)) return false
  const now = listed(dir, true)
  return now !== null && put(dir, now.list, { ...now.counts, [String(rule)]: (Number(now.counts[String(rule)]) || 0) + 1 })
}

/** What a window may hide and list. */
export function waved(dir: unknown): WavedFinding[] {
  if (typeof dir !== 'string' || !dir) return []
  if (held?.dir !== dir) held = { dir, list: drawable(listed(dir)?.list ?? []) }
  return held.list
}

function put(dir: string, list: unknown[], counts: Row): boolean {
  const file = join(dir, WAVED)
  const field = (entry: unknown, name: string): string => isRow(entry) && typeof entry[name] === 'string' ? entry[name] : ''
  const sorted = [...list].sort((a, b) => german.compare(field(a, 'text'), field(b, 'text')) || system.compare(field(a, 'rule'), field(b, 'rule')))
  try {
    writeJson(file, { format: FORMAT, waved: sorted, ...Object.keys(counts).length && { taken: counts } })
  } catch (error) {
    console.error(`${file} is not writable: ${(error as Error).message}`)
    return false
  }
  held = { dir, list: drawable(sorted) }
  return true
}

const drawable = (list: unknown[]): WavedFinding[] =>
  list.flatMap(entry => isRow(entry) && waveable(entry.rule, entry.text) ? [finding(entry.rule, entry.text, entry.message)] : [])

function finding(rule: unknown, text: unknown, message: unknown): WavedFinding {
  const said = typeof message === 'string' ? message.replace(/[\p{Cc}\u2028\u2029]/gu, ' ').trim().slice(0, PLAIN_MAX) : ''
  return { rule: rule as string, text: text as string | null, ...said && { message: said } }
}
