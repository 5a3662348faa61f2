import type { Plain } from '../common/port'
import { isRow } from '../common/row'

/** The line in the window's corner. What its button does stays in this page, and a press comes back to it. */
export function notifying(ask: (notice: Plain) => Promise<Plain>, hear: (message: string, fn: () => void) => void, press: (fn: () => unknown) => void) {
  let run = (): unknown => null
  hear('noticePressed', () => press(run))
  return async (notice: Plain): Promise<void> => {
    let next = (): unknown => null
    let said = notice
    if (isRow(notice) && notice.action !== undefined) {
      const { run: pressed, ...action } = (notice.action ?? {}) as { run?: unknown }
      if (typeof pressed !== 'function') throw new TypeError('addon.notify() wants action.run, the function its button calls')
      next = () => pressed()
      said = { ...notice, action } as Plain
    }
    await ask(said)
    run = next
  }
}
