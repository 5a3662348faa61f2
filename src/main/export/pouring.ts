import type { Poured, PourSpec } from '../../common/export'
import type { Plain } from '../../common/port'
import { failed, type Failure } from '../../common/records'
import type { Page } from '../shell/contract'
import { desktop, sealed, tellPage } from '../windows/desktop'
import { onWork } from '../windows/work'

// A book is poured in a window nobody sees, by the desk's own engine, and its page is printed.

/** How long the page may be silent. */
const POUR_LIMIT = 120_000
const MM_PER_INCH = 25.4

interface Waiting {
  works(): void
  laid(sheets: number, all: number): void
  settle(answer: Poured): void
}
/** The pours under way, by their page. */
const waiting = new Map<Page, Waiting>()

onWork(page => waiting.get(page)?.works())
/** The hidden page has laid sheets, of about so many. */
export const laid = (from: Page, sheets: unknown, all: unknown): void => waiting.get(from)?.laid(Number(sheets), Number(all))
/** The hidden page is done. */
export const poured = (from: Page, answer: unknown): void => waiting.get(from)?.settle(answer as Poured)

export interface Printed { bytes: Uint8Array; sheets: number; missing: number }

/** Pours a book and prints it; `tell` hears how many sheets stand, of about how many. */
export async function printBook(spec: PourSpec, signal: AbortSignal, tell: (sheets: number, all: number) => void): Promise<Printed | Failure> {
  const window = desktop().window({ ...sealed('export', '#ffffff'), paper: true, size: { width: 900, height: 1200 } })
  const { page } = window
  const end = () => window.end()
  signal.addEventListener('abort', end)
  try {
    const answer = await answerOf(page, spec, tell)
    if (failed(answer)) return answer
    const { sheets, width, height, missing } = answer
    return { bytes: await page.print({ width: width / MM_PER_INCH, height: height / MM_PER_INCH }), sheets, missing }
  } catch (fault) {
    return { error: { code: 'pour', message: (fault as Error).message } }
  } finally {
    signal.removeEventListener('abort', end)
    waiting.delete(page)
    end()
  }
}

function answerOf(page: Page, spec: PourSpec, tell: Waiting['laid']): Promise<Poured> {
  return new Promise((settle, fail) => {
    let late: NodeJS.Timeout | undefined
    const works = () => {
      clearTimeout(late)
      late = setTimeout(() => settle({ error: { code: 'slow' } }), POUR_LIMIT)
    }
    works()
    waiting.set(page, { works, laid: tell, settle(answer) { clearTimeout(late); settle(answer) } })
    page.on('line', (level, text, source) => { if (level === 'error' || level === 'warning') console.error('[export]', text, source) })
    const gone = (reason: string) => { clearTimeout(late); fail(new Error(reason)) }
    page.on('gone', gone)
    page.frame.on('ended', () => gone('the window is gone'))
    page.load('/export.html').then(() => tellPage(page, 'export.onPour', spec as unknown as Plain), (fault: Error) => gone(fault.message))
  })
}
