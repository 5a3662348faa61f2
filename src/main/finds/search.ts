import { setImmediate } from 'node:timers/promises'
import type { Run } from '../../common/editor'
import { filtersOn, filterScope, filterSource, filterTakes, type FilterTable } from '../../common/findfilters'
import { failed, type Finds } from '../../common/records'
import { chaptersIn } from '../../common/tree'
import { readTree } from '../library'
import { chaptersRead } from './chapters'
import { inBook, type Rule, type Scope } from './mentions'

// The search over a whole volume. The thread it runs on serves the windows, so it takes a breath every few chapters, and the
// author sees what the first ones hold while the rest is still being read.

/** Part of a word counts, upper and lower case do not. */
const FINDS_RULE: Rule = 'nocase'
/** The most places one answer carries; counts are never capped. */
const FINDS_SPOTS = 500
/** The longest word that can be asked for, in code points. */
const MOST_WORD = 200
/** So long the search keeps the thread to itself, in milliseconds. */
const SLICE = 8
/** The author sees what there is as soon as there is anything, and then again after so long, in milliseconds. */
const PATIENCE = 200

/** What the add-ons add to the search. */
export interface Sieve {
  table: FilterTable
  /** For each run whether every named filter keeps it, or null where they could not be asked. */
  keep(filters: string[], runs: Run[]): Promise<boolean[] | null>
}
/** Who waits for the answer. */
export interface Asker {
  /** Hears what was found so far, where the answer takes its time. */
  found?(soFar: Finds): void
  /** Whether the answer is still wanted. */
  waits?(): boolean
}

/** Some text with nothing in it that is no writing: no control, format or private character, no half of a pair. */
const isWord = (word: unknown): word is string =>
  typeof word === 'string' && word.trim() !== '' && !/[\p{Cc}\p{Cf}\p{Cs}\p{Co}]/u.test(word) && [...word].length <= MOST_WORD

/** Where a word stands in a volume; null where there is no answer, which is not the same as nothing found. */
export async function findsInBook(dir: string, word: unknown, list: unknown, { table, keep }: Sieve, asker: Asker = {}): Promise<Finds | null> {
  if (!isWord(word)) return null
  const on = filtersOn(list, table)
  const read = readTree(dir)
  if (failed(read)) return null
  if (!filterSource(on)) return { docs: [], count: 0, shown: 0 }
  const ids = chaptersIn(read.tree).filter(node => filterTakes(on, node)).map(node => node.id)
  const scope: Scope = { ...filterScope(on), alt: true }
  const filters = [...on].filter(id => table[id].from !== 'program')
  const next = breathing(asker)
  if (!filters.length) return inBook(chaptersRead(dir, ids), word, FINDS_RULE, FINDS_SPOTS, scope, next(true))

  // The filters are asked once about every run that a find touches. Runs that read alike are one question.
  const chapters = [...chaptersRead(dir, ids)]
  const runs = new Map<string, Run>()
  const note = (run: Run) => Boolean(runs.set(keyOf(run), run))
  if (!await inBook(chapters, word, FINDS_RULE, 0, { ...scope, keep: note }, next(false))) return null
  const answer = runs.size ? await keep(filters, [...runs.values()]) : []
  if (!Array.isArray(answer)) return null
  const passed = new Set([...runs.keys()].filter((_key, at) => answer[at] === true))
  return inBook(chapters, word, FINDS_RULE, FINDS_SPOTS, { ...scope, keep: run => passed.has(keyOf(run)) }, next(false))
}

const keyOf = (run: Run): string => JSON.stringify(run)

/** What a walk does after each chapter. */
const breathing = ({ found, waits }: Asker) => (tell: boolean) => {
  let since = performance.now()
  let told = -Infinity
  return async (soFar: Finds) => {
    const now = performance.now()
    if (now - since < SLICE) return true
    if (tell && soFar.count && now - told > PATIENCE) {
      found?.(soFar)
      told = now
    }
    await setImmediate()
    since = performance.now()
    return waits?.() !== false
  }
}
