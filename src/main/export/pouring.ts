import type { Poured, PourSpec } from '../../common/export'
import type { Plain } from '../../common/port'
import { failed, type Failure } from '../../common/records'
import type { Page, Window } from '../shell/contract'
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

export interface Paper { window: Window; loaded: Promise<void> }

/** The hidden window for one book. It takes a moment to come up, which passes while the author still chooses a place for the file. */
export function openPaper(): Paper {
  const window = desktop().window({ ...sealed('export', '#ffffff'), paper: true, size: { width: 900, height: 1200 } })
  window.page.on('line', (level, text, source) => { if (level === 'error' || level === 'warning') console.error('[export]', text, source) })
  const loaded = window.page.load('/export.html')
  loaded.catch(() => {})
  return { window, loaded }
}

export interface Printed { bytes: Uint8Array; sheets: number; missing: number }

/** Pours a book and prints it; `tell` hears how many sheets stand, of about how many. The window goes with it. */
export async function printBook({ window, loaded }: Paper, spec: PourSpec, signal: AbortSignal, tell: (sheets: number, all: number) => void): Promise<Printed | Failure> {
  const { page } = window
  const end = () => window.end()
  signal.addEventListener('abort', end)
  try {
    await loaded
    const answer = await answerOf(page, spec, tell)
    if (failed(answer)) return answer
    const { sheets, width, height, missing } = answer
    return { bytes: signed(await page.print({ width: width / MM_PER_INCH, height: height / MM_PER_INCH })), sheets, missing }
  } catch (fault) {
    return { error: { code: 'pour', message: (fault as Error).message } }
  } finally {
    signal.removeEventListener('abort', end)
    waiting.delete(page)
    end()
  }
}

/** Where the file names what it was made with, Chromium describes itself and the author's machine. Nothing in the file may move. */
function signed(pdf: Uint8Array): Uint8Array {
  const head = Buffer.from(pdf.buffer, pdf.byteOffset, Math.min(pdf.length, 4096))
  const creator = /\/Creator \((?:\\.|[^\\)])*\)/.exec(head.toString('latin1'))
  const own = '/Creator (Calvenor Writing)'
  if (creator && creator[0].length >= own.length) head.write(own.padEnd(creator[0].length), creator.index, 'latin1')
  return pdf
}

function answerOf(page: Page, spec: PourSpec, tell: Waiting['laid']): Promise<Poured> {
  return new Promise((settle, fail) => {
    let late: NodeJS.Timeout | undefined
    const works = () => {
      clearTimeout(late)
      late = setTimeout(() => settle({ error: { code: 'slow' } }), POUR_LIMIT)
    }
    const gone = (reason: string) => { clearTimeout(late); fail(new Error(reason)) }
    if (!page.live) return gone('the window is gone')
    page.on('gone', gone)
    page.frame.on('ended', () => gone('the window is gone'))
    waiting.set(page, { works, laid: tell, settle(answer) { clearTimeout(late); settle(answer) } })
    works()
    tellPage(page, 'export.onPour', spec as unknown as Plain)
  })
}
