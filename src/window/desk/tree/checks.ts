import { CHECK_KEYS, checkNow, checkRows } from '../../../common/volume'
import type { Contribution, TreeChapter } from '../../../common/records'
import { api, contextSaid, run, t } from '../../page'
import { settings, state } from '../../working'
import { rooms } from '../rooms'

// The checks a chapter can have switched for itself: the program's, then those of add-ons. The table is held here, since a
// menu is built without waiting.

let table: readonly Contribution[] = CHECK_KEYS.map(id => ({ id }))
export const checkTable = (): readonly Contribution[] => table
let changed = (_before: readonly Contribution[]): void => {}
/** Who hears that the table reads otherwise than before. */
export const onCheckTable = (hear: typeof changed): void => { changed = hear }

const fetchTable = () => run('Asking the checks', api.checks.entries().then(entries => {
  const before = table
  if (JSON.stringify(before) === JSON.stringify(entries)) return
  table = entries
  changed(before)
}))
void fetchTable()
api.checks.onChanged(() => void fetchTable())

export interface ChapterCheck {
  id: string
  label: string
  on: boolean
  /** What the chapter says once it is switched over; null where it then follows the volume again. */
  over: boolean | null
}

export function chapterChecks(node: TreeChapter): ChapterCheck[] {
  const rows = new Set(checkRows(settings, rooms.checks.grammarHere(), table.map(({ id }) => id)))
  return table.filter(({ id }) => rows.has(id)).map(({ id, owner, label }) => {
    const on = checkNow(id, node, state.book, settings)
    return { id, label: owner ? contextSaid(label) : t(`set.${id}`), on, over: checkNow(id, null, state.book, settings) === !on ? null : !on }
  })
}
