import type { Plain } from '../../../common/port'
import type { Page } from '../../shell/contract'
import { tellPage } from '../../windows/desktop'
import { workingWindow } from '../../windows/pair'

// Where the author stands is known to the working window alone. It is asked anew for every act of an add-on, and what it does
// not say in time it has not said.

/** How long a question waits, in ms. */
export const ASK_LIMIT = 3000

const waiting = new Map<unknown, (answer: Plain) => void>()
let asked = 0

/** Asks the working window; null where none stands or it does not answer in time. Never fails. */
export function askWorking(want: string, offer?: Plain, limit = ASK_LIMIT): Promise<Plain> {
  const page = workingWindow()?.page
  if (!page?.live) return Promise.resolve(null)
  return new Promise(done => {
    const ticket = ++asked
    const settle = (answer: Plain) => {
      clearTimeout(late)
      waiting.delete(ticket)
      done(answer)
    }
    const late = setTimeout(settle, limit, null)
    waiting.set(ticket, settle)
    tellPage(page, 'addon.onAsk', ticket, want, offer)
  })
}

/** Hears an answer. Every window of the program could send one, and only the working window is believed. */
export function told(from: Page, ticket: unknown, answer: Plain): void {
  if (workingWindow()?.page === from) waiting.get(ticket)?.(answer)
}
