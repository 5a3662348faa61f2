import { messageOf } from '../../../common/records'
import type { Page } from '../../shell/contract'
import { workingWindow } from '../../windows/pair'
import { barred, fromElsewhere, hang, mustRun, note, surfaceDoor, surfaces } from '../host'
import type { Entry, Point } from '../services/register'
import { LAID_BY, type Kept, type LaidBy } from './kept'

// What an add-on lays is pressed in the program's windows, and the function that answers stands in the page that laid it. So
// each entry knows its page, and a press goes there.

/** Where the function of an entry stands: in a page, in the script beside the text, or nowhere yet in this run. */
export type Where = Page | 'editor' | null
/** What the register holds of an entry beside what it shows. A script beside the text is of no kind. */
export interface Laid { where: Where; kind: LaidBy | null }

/** Opens the door by which a surface lays an entry. */
export const layDoor = (door: string, lay: (id: string, description: unknown, where: Page, kind: LaidBy) => void): void =>
  surfaceDoor(door, LAID_BY, ({ id, kind, view }, description) => {
    mustRun(id)
    lay(id, description, view.page, kind as LaidBy)
  }, fromElsewhere)

/** How entries go with the page that laid them, and come back as those that were kept. `again` lays these and tells the windows. */
export const laidByPages = (table: Point<any>, kept: Kept, again: () => void) => ({
  gone(page: Page) {
    const old = table.list().filter(({ value }) => value.where === page)
    for (const { owner, id } of old) table.remove(owner, id)
    if (old.length) again()
  },
  forgotten(id: string) {
    kept.forget(id)
    table.drop(id)
    again()
  },
  dropped: again, woken: again, begun: again,
})

/** Whether an add-on may still have the surface that laid what was kept. */
export const mayStand = (id: string, kind: LaidBy): boolean => barred(kind, id) === null

/** The page in which what is kept of a kind of surface was laid, where that still stands: what came before it went as it was built. */
export function keptBy(id: string, kind: LaidBy): Page | null {
  const page = surfaces[kind].get(id)?.view.page
  return page?.live ? page : null
}

/** How long a press waits for the page that is to hear it. As long it counts there as the author's hand. */
export const WAIT_MS = 5000
const NOWHERE = { x: 0, y: 0, width: 0, height: 0 }

/** The presses that wait until a page has laid again what was pressed; at most one an entry, and the last one counts. */
export function waitingPresses<What>(named: string) {
  const waiting = new Map<string, { what: What; late: NodeJS.Timeout }>()

  function take(id: string): { what: What } | undefined {
    const press = waiting.get(id)
    clearTimeout(press?.late)
    waiting.delete(id)
    return press
  }

  /** Holds a press, and builds the surface it is for where none stands. */
  async function wait({ id, owner, value: { kind } }: Entry<Laid>, what: What): Promise<void> {
    take(id)
    waiting.set(id, { what, late: setTimeout(() => waiting.delete(id), WAIT_MS) })
    const parent = workingWindow()
    if (!kind || !parent || surfaces[kind].get(owner)?.view.page.live) return
    try {
      await hang(kind, parent, owner, NOWHERE, { away: true })
    } catch (fault) {
      note(owner, 'error', kind, `could not be built for ${named} ${id}: ${messageOf(fault)}`)
    }
  }

  return { take, wait }
}
