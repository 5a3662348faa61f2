import { isItemName } from '../../../common/addons'
import type { Run } from '../../../common/editor'
import { FILTERS, type FilterTable, type FindFilter } from '../../../common/findfilters'
import type { Plain } from '../../../common/port'
import { isRow } from '../../../common/row'
import { follow, isLabel, note } from '../host'
import { manifestOf } from '../packages'
import { askWorking } from '../services/asking'
import { point, PROGRAM } from '../services/register'
import { tellsWindows } from './telling'

// An add-on may narrow the search over a volume. Its function stays in the script beside the text and is asked there; here
// stands what the panel shows of it.

const MOST_FILTERS = 20
const filters = point<Omit<FindFilter, 'from' | 'title'>>('filter')
for (const [id, { from, ...value }] of Object.entries(FILTERS)) filters.add(PROGRAM, id, value)

const refilter = tellsWindows('finds.onFilters')

/** Lays a filter, switched off. `match` says whether the script has the function that sieves. */
export function addFilter(owner: string, description: unknown): void {
  if (!isRow(description)) throw new TypeError('finds.filter() wants a filter: { id, label, match }')
  const { id, label, match, ...more } = description
  const [stray] = Object.keys(more)
  if (stray !== undefined) throw new TypeError(`finds.filter(): a field "${stray}" that is not id, label or match`)
  if (typeof id !== 'string' || !isItemName(id)) throw new TypeError('finds.filter(): the filter has no id — a-z, 0-9 and "-", 2 to 64 characters')
  if (!isLabel(label)) throw new TypeError('finds.filter(): the filter has no label of 1 to 40 harmless characters, in one language or as { de: …, en: … }')
  if (match !== true) throw new TypeError('finds.filter() wants match, the function that says whether a run is kept')
  if (filters.list().filter(filter => filter.owner === owner && filter.name !== id).length >= MOST_FILTERS) throw new RangeError(`finds.filter(): an add-on has at most ${MOST_FILTERS} filters`)
  filters.add(owner, id, { label: label as FindFilter['label'], on: false })
  refilter()
}

/** Takes a filter out whose function failed. It comes back when the add-on lays it anew. */
export function dropFilter(owner: string, name: unknown): void {
  if (typeof name === 'string' && filters.remove(owner, `${owner}/${name}`)) refilter()
}

/** What the search can be narrowed by: the program's filters, then the add-ons', each with its add-on's title. */
export const filterTable = (): FilterTable => Object.fromEntries(filters.list().map(({ id, owner, value }) =>
  [id, { ...value, from: owner, ...owner !== PROGRAM && { title: manifestOf(owner)?.title ?? owner } }]))

/** For each run of text whether every named filter keeps it; null where the window did not say so for each. */
export async function keptRuns(ids: string[], runs: Run[]): Promise<boolean[] | null> {
  const answer = await askWorking('sieve', { filters: ids, runs: runs as unknown as Plain })
  if (answer === null) {
    const owners = new Set(filters.list().filter(({ id, owner }) => owner !== PROGRAM && ids.includes(id)).map(({ owner }) => owner))
    for (const owner of owners) note(owner, 'warn', 'editor', 'the search asked its filters and the window did not answer in time, so it showed no list')
  }
  const kept = isRow(answer) ? answer.kept : null
  return Array.isArray(kept) && kept.length === runs.length ? kept.map(one => one === true) : null
}

follow({ dropped: refilter, begun: refilter, spoken: refilter })
