import { onServed } from '../doors/doors'
import type { Page } from '../shell/contract'
import { desktop, tellPage } from './desktop'
import { toWork, workingWindow } from './mainwindows'
import { saveFirst } from './save'

// Before the working window closes, and before an update installs, its page writes what is unwritten. It answers yes,
// or no where a write failed and the author is being asked about it.

/** How long the page may be silent. A page at work sends requests, and each one starts the wait anew. */
export const FLUSH_LIMIT = 3000

/** `asked`: the question is out. `through`: it was answered yes, and what follows may not be asked again. */
let state: 'idle' | 'asked' | 'through' = 'idle'
let answer: ((go: boolean | null) => void) | null = null
let silence: NodeJS.Timeout | undefined

export const closing = (): typeof state => state

/** Something that had to follow a yes failed after all: the next close asks again. */
export function reopen(): void {
  state = 'idle'
}

/** Asks the page to write, then runs `then`, which hears whether the page still answers. Answers whether it came to that. */
export async function flushThen(why: 'close' | 'update', then: (answers: boolean) => void | Promise<void>): Promise<boolean> {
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
    // The page has put its question into its own strip, which the author must be able to see.
    if (!workingWindow()?.visible()) toWork()
    return false
  }
  state = 'through'
  await then(go !== null)
  return true
}

function waitAnew(): void {
  clearTimeout(silence)
  silence = setTimeout(() => answer?.(null), FLUSH_LIMIT)
}

onServed(page => { if (answer && page === workingWindow()?.page) waitAnew() })

/** The page's answer; none in it counts as yes. Heard only while the question is out. */
export function flushed(from: Page, go: unknown): void {
  if (from === workingWindow()?.page) answer?.(go !== false)
}

let backup: () => void | Promise<void> = () => {}
/** What is done once the text is on disk and the window still stands. */
export const beforeEnd = (fn: () => void | Promise<void>): void => { backup = fn }

/** The working window's close: held until its page has written, then the end of the program. */
export function closeWorking(keep: () => void): void {
  if (state === 'through') return
  keep()
  if (state === 'asked') return
  void flushThen('close', async answers => {
    try { await backup() } catch (reason) { console.error('The closing backup stumbled:', reason) }
    // The copy may have taken a while, and the author may have gone on writing.
    if (answers) await saveFirst()
    workingWindow()?.end()
    desktop().quit()
  })
}
