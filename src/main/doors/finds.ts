import type { Doors } from '../../common/bridge'
import { findsInBook } from '../finds'
import type { Page } from '../shell/contract'
import { tellPage } from '../windows/desktop'
import { behind } from './behind'

/** The latest question of each page: its answer is the only one still waited for. */
const latest = new WeakMap<Page, object>()

export const findDoors: Doors<Page>['finds'] = {
  search(from, bookDir, word, filters, round) {
    const question = {}
    latest.set(from, question)
    const { filterTable, keptRuns } = behind.addons
    return findsInBook(bookDir, word, filters, { table: filterTable(), keep: keptRuns }, {
      found: soFar => tellPage(from, 'finds.onFound', round, soFar),
      waits: () => from.live && latest.get(from) === question,
    })
  },
  filters: () => behind.addons.filterTable(),
}
