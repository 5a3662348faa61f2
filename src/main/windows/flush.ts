import type { Page } from '../shell/contract'
import { desktop, tellPage } from './desktop'
import { workingWindow } from './pair'
import { onWork } from './work'

// Before the working window closes, and before an update installs, its page writes what is unwritten. It answers yes,
// or no where a write failed and the author is being asked about it.

/** How long the page may be silent. A page at work sends requests, and each one starts the wait anew. */
export const FLUSH_LIMIT = 3000

/** `asked`: an end is under way, and another waits for it. `through`: nothing is unwritten, and no close is held any more. */
let state: 'idle' | 'asked' | 'through' = 'idle'
let answer: ((go: boolean | null) => void) | null = null
let silence: NodeJS.Timeout | undefined

/** Brings up the working window, in whose strip the author is asked; laid down by the room that shows windows. */
let showQuestion = () => {}
export const layQuestion = (show: () => void): void => { showQuestion = show }

export const closing = (): typeof state => state

/** Something that had to follow a yes failed after all: the next close asks again. */
export function reopen(): void {
  state = 'idle'
}

/** Has the page write. Answers false where it could not and the author is being asked, null where it no longer answers. */
async function flush(why: 'close' | 'update'): Promise<boolean | null> {
  const page = workingWindow()?.page
  state = 'asked'
  const go = !page?.live ? null : await new Promise<boolean | null>(done => {
    const off = page.on('gone', () => answer?.(null))
    answer = said => { off(); done(said) }
    waitAnew()
    tellPage(page, 'window.onFlush', why)
  })
  clearTimeout(silence)
  answer = null
  if (go === false) {
    state = 'idle'
    // The page has put its question into its own strip, which the author must be able to see and to answer.
    showQuestion()
  }
  return go
}

/** Before an update installs: whether all text is written, null where no page could say. Only a no keeps the windows from being closed. */
export async function readyToInstall(): Promise<boolean | null> {
  const written = await flush('update')
  if (written !== false) state = 'through'
  return written
}

function waitAnew(): void {
  clearTimeout(silence)
  silence = setTimeout(() => answer?.(null), FLUSH_LIMIT)
}

onWork(page => { if (answer && page === workingWindow()?.page) waitAnew() })

/** The page's answer; none in it counts as yes. Heard only while the question is out. */
export function flushed(from: Page, go: unknown): void {
  if (from === workingWindow()?.page) answer?.(go !== false)
}

let backup: () => void | Promise<void> = () => {}
/** What is done once the text is on disk and the window still stands. */
export const beforeEnd = (fn: () => void | Promise<void>): void => { backup = fn }

/** The working window's close: held until its page has written, if there can be anything in it, then the end of the program. */
export function closeWorking(keep: () => void, written: () => boolean): void {
  if (state === 'through') return
  keep()
  if (state === 'idle') void close(written)
}

async function close(written: () => boolean): Promise<void> {
  state = 'asked'
  const answers = !written() || await flush('close')
  if (answers === false) return
  try { await backup() } catch (reason) { console.error('The closing backup stumbled:', reason) }
  // The copy may have taken a while, and the author may have gone on writing.
  if (answers && written() && await flush('close') === false) return
  state = 'through'
  workingWindow()?.end()
  desktop().quit()
}
