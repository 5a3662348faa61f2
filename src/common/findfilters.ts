// What the search over a whole volume is sieved by. The panel draws its chips out of this table and the main process
// decides with it which chapters it opens and what it searches in.

export interface FindFilter {
  /** A text key, or an add-on's own words. */
  label: string | Record<string, string>
  /** The heading of a program row; an add-on's stand under the add-on. */
  group?: string
  /** Whether it is on before anybody touches it. */
  on: boolean
  /** 'program', or the id of the add-on that laid it. */
  from: string
  /** The add-on's title, for its heading. */
  title?: string
}
/** Filters by id, the program's first. An add-on's id is `<add-on>/<name>`. */
export type FilterTable = Readonly<Record<string, FindFilter>>
export type FilterSet = ReadonlySet<string>

export const FILTERS: FilterTable = {
  text: { label: 'finds.filter.text', group: 'where', on: true, from: 'program' },
  notes: { label: 'finds.filter.notes', group: 'where', on: true, from: 'program' },
  footnotes: { label: 'finds.filter.footnotes', group: 'where', on: true, from: 'program' },
  printed: { label: 'finds.filter.printed', group: 'docs', on: true, from: 'program' },
  unprinted: { label: 'finds.filter.unprinted', group: 'docs', on: true, from: 'program' },
}

/** The groups in the order they are drawn; `finds.filter.<group>` heads each, `addon` once an add-on. */
const FILTER_GROUPS = ['where', 'docs', 'addon'] as const
export interface FilterGroup { group: (typeof FILTER_GROUPS)[number]; owner?: string; ids: string[] }

/** The filters that are on by default. */
export const filtersFresh = (table: FilterTable = FILTERS): Set<string> => new Set(Object.keys(table).filter(id => table[id].on))

/** The filters a window's list names; nothing of the list is believed. */
export function filtersOn(list: unknown, table: FilterTable = FILTERS): Set<string> {
  if (!Array.isArray(list)) return filtersFresh(table)
  return new Set(list.filter((id): id is string => typeof id === 'string' && Object.hasOwn(table, id)))
}

/** How many filters stand away from their default; each of them narrows the answer. */
export const filtersSet = (on: FilterSet, table: FilterTable = FILTERS): number =>
  Object.keys(table).filter(id => on.has(id) !== table[id].on).length

/** The filters as drawn, group by group; none is empty. */
export function filterGroups(table: FilterTable = FILTERS): FilterGroup[] {
  const idsOf = (keep: (filter: FindFilter) => boolean) => Object.keys(table).filter(id => keep(table[id]))
  const owners = new Set(Object.values(table).map(filter => filter.from).filter(from => from !== 'program'))
  const groups: FilterGroup[] = [
    ...FILTER_GROUPS.filter(group => group !== 'addon').map(group => ({ group, ids: idsOf(filter => filter.from === 'program' && filter.group === group) })),
    ...[...owners].map(owner => ({ group: 'addon' as const, owner, ids: idsOf(filter => filter.from === owner) })),
  ]
  return groups.filter(({ ids }) => ids.length)
}

/** Whether a chapter is searched at all. */
export const filterTakes = (on: FilterSet, chapter?: { unprinted?: unknown } | null): boolean => on.has(chapter?.unprinted ? 'unprinted' : 'printed')

/** What of a chapter is searched. */
export const filterScope = (on: FilterSet) => ({ text: on.has('text'), notes: on.has('notes'), footnotes: on.has('footnotes') })

/** Whether there is anything to search in. An add-on's filter only narrows. */
export const filterSource = (on: FilterSet): boolean => Object.keys(FILTERS).some(id => FILTERS[id].group === 'where' && on.has(id))
