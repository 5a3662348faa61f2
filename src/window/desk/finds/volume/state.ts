import { FILTERS, filtersFresh, type FilterTable } from '../../../../common/findfilters'
import type { Finds, FoundAt } from '../../../../common/records'

// What the search over the whole volume knows. It lives as long as the window and is written nowhere: a filter of last week
// is nobody's preference.

export const NOTHING: Finds = { docs: [], count: 0, shown: 0 }

export const finds = {
  /** The filters there are, and those that are on. */
  table: FILTERS as FilterTable,
  on: filtersFresh(),
  /** The number of the latest question. */
  round: 0,
  /** What the list shows, and the word it was asked for. */
  needle: '',
  answer: NOTHING,
  /** The latest question got no answer, which is not the same as nothing found. */
  failed: false,
  /** The place that was gone to last. */
  here: null as { doc: string; at: number } | null,
  /** The documents that stand unfolded, and the lanes that stand folded. */
  openDocs: new Set<string>(),
  shutLanes: new Set<string>(),
}

export type Lane = FoundAt['where']
export const laneKey = (doc: string, lane: Lane): string => `${doc}\0${lane}`
