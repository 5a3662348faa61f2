import type { Poured, PourSpec } from '../../common/export'
import type { Plain } from '../../common/port'
import { failed, type Failure } from '../../common/records'
import type { Off, Page, Window } from '../shell/contract'
import { desktop, sealed, tellPage } from '../windows/desktop'
import { onWork } from '../windows/work'
import { joinPdfs, sized, Unjoinable } from './pdf'

// A book is poured in a window nobody sees, by the desk's own engine, and its page is printed.

/** How long the page may be silent. */
const POUR_LIMIT = 120_000
const MM_PER_INCH = 25.4

/** The most sheets of a part in which a book is printed: with some hundreds, Chromium takes as long over each as in a short book. */
const MOST = 250

type Told = (sheets: number, all: number) => void
interface Waiting {
  works(): void
  laid: Told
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

/** What of a book went onto paper. */
export interface Printed { sheets: number; missing: number }
type Bytes = AsyncIterable<Uint8Array>
/** Puts a file down as it comes, and answers why it could not. */
type Lay<Fault> = (pdf: Bytes) => Promise<Fault | null>

/** Pours a book and prints it, in parts of at most so many sheets; `tell` hears how many are done, of about how many. The window goes with it. */
export async function printBook<Fault extends Failure>({ window, loaded }: Paper, spec: PourSpec, signal: AbortSignal, tell: Told, lay: Lay<Fault>, most = MOST): Promise<Printed | Failure | Fault> {
  const { page } = window
  const end = () => window.end()
  signal.addEventListener('abort', end)
  try {
    await loaded
    // Printing takes as long as pouring.
    const poured = await answerOf(page, (sheets, all) => tell(Math.round(sheets / 2), all), 'export.onPour', { ...spec, most } as unknown as Plain)
    if (failed(poured)) return poured
    const { sheets, parts, width, height } = poured
    let { missing } = poured
    const show = async (part: number | null) => {
      const shown = await answerOf(page, () => {}, 'export.onPart', part)
      if (failed(shown)) throw new Error(shown.error.message ?? shown.error.code)
      missing = shown.missing
    }
    const paper = { width: width / MM_PER_INCH, height: height / MM_PER_INCH }
    const print = async () => sized(signed(await page.print(paper)), paper)

    // What is printed waits with Chromium until it is read.
    const prints = [await print()]
    for (let part = 1; part < parts; part++) {
      tell(Math.round(sheets * (1 + part / parts) / 2), sheets)
      await show(part)
      prints.push(await print())
    }
    const fault = await layDown(parts > 1 ? joinPdfs(prints) : prints[0], lay).catch(async broken => {
      if (!(broken instanceof Unjoinable)) throw broken
      console.warn('[export] This Chromium writes PDFs that cannot be joined. A long book takes its time.')
      await show(null)
      return layDown(await print(), lay)
    })
    return fault ?? { sheets, missing }
  } catch (fault) {
    return { error: { code: 'pour', message: (fault as Error).message } }
  } finally {
    signal.removeEventListener('abort', end)
    waiting.delete(page)
    end()
  }
}

/** Puts a file down. What its bytes themselves break off by is no fault of the disk, and thrown. */
async function layDown<Fault>(pdf: Bytes, lay: Lay<Fault>): Promise<Fault | null> {
  const broken: unknown[] = []
  const fault = await lay(async function* () {
    try {
      yield* pdf
    } catch (why) {
      broken.push(why)
      throw why
    }
  }())
  if (broken.length) throw broken[0]
  return fault
}

/** Where the file names what it was made with, Chromium describes itself and the author's machine. Nothing in the file may move. */
async function* signed(pdf: Bytes): AsyncGenerator<Uint8Array, void> {
  let begun = false
  for await (const piece of pdf) {
    if (!begun) {
      const head = Buffer.from(piece.buffer, piece.byteOffset, Math.min(piece.length, 4096))
      const creator = /\/Creator \((?:\\.|[^\\)])*\)/.exec(head.toString('latin1'))
      const own = '/Creator (Calvenor Writing)'
      if (creator && creator[0].length >= own.length) head.write(own.padEnd(creator[0].length), creator.index, 'latin1')
    }
    begun = true
    yield piece
  }
}

/** Gives the page an order and waits for what it answers. */
function answerOf(page: Page, tell: Told, order: 'export.onPour' | 'export.onPart', what: Plain): Promise<Poured> {
  let late: NodeJS.Timeout | undefined
  const offs: Off[] = []
  return new Promise<Poured>((settle, fail) => {
    const works = () => {
      clearTimeout(late)
      late = setTimeout(() => settle({ error: { code: 'slow' } }), POUR_LIMIT)
    }
    const gone = (reason: string) => fail(new Error(reason))
    if (!page.live) return gone('the window is gone')
    offs.push(page.on('gone', gone), page.frame.on('ended', () => gone('the window is gone')))
    waiting.set(page, { works, laid: tell, settle })
    works()
    tellPage(page, order, what)
  }).finally(() => {
    clearTimeout(late)
    for (const off of offs) off()
  })
}
