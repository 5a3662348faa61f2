/*
 * Takes a page's export request through to a written file or folder. The request is checked first,
 * then the author picks a target, and only then does the writing start as a job the page can stop.
 * Progress goes back to the page tagged with its round, and the outcome is an object holding an
 * error, a cancellation or what was written.
 */
import { basename } from 'node:path'
import { dialogSpec } from '../../common/dialogs'
import { PLAINISH, type ExportPlan } from '../../common/export'
import type { Plain } from '../../common/port'
import { formatEntries, formatOf, learnFormats } from '../addons/points/formats'
import { laid, openPaper, poured, redrawn, toFile, toFolder, toFormat, toPdf, type Job, type Paper, type Written } from '../export'
import { PROGRAM } from '../addons/services/register'
import { knownBook } from '../library'
import * as settings from '../settings'
import type { Page, Window } from '../shell/contract'
import { desktop, tellPage, windowOf } from '../windows/desktop'
import { openDialog } from '../windows/dialogs'
import { backdrop } from '../windows/backdrop'
import { pickFolder, pickSave } from '../windows/pickers'
import type { Handlers } from './doors'
import { stoppable } from './jobs'
import { exported } from './window'

/**
 * One instance serves both run and stop: stop can only abort works that stand in this same map.
 */
const jobs = stoppable()

/** The files that stand already are named to the author once, before the first is written over. */
async function mayReplace(over: Window, folder: string, count: number): Promise<boolean> {
  const body = count === 1 ? 'dialog.replace.body' : 'dialog.replace.bodyMany'
  const spec = dialogSpec('confirm', { title: 'dialog.replace.title', body, values: { count, folder: basename(folder) }, confirm: 'dialog.replace.confirm', severe: true })
  // Only a strict true lets files be replaced; whatever else the dialog answers counts as a
  // refusal.
  return await openDialog(over, spec, settings.all().uiScale, backdrop()) === true
}

async function run(from: Page, bookDir: unknown, given: unknown, round: number): Promise<Written> {
  const over = windowOf(from)
  if (!over || !knownBook(bookDir)) return { error: { code: 'unknown' } }
  const plan = (given ?? {}) as Partial<ExportPlan>
  // A format such as 'a/b' gives owner 'a' and added 'b', so the formats of 'a' are learned before
  // the lookup. Plain 'pdf' leaves added undefined and skips that wait.
  const [owner, added] = String(plan.format).split('/')
  // Its process may have gone since the author saw the tile.
  if (added !== undefined) await learnFormats(owner)
  const format = formatOf(plan.format)
  if (!format) return { error: { code: 'field' } }
  // Only an empty list is refused here; a plan that names no chapters at all goes on.
  if (Array.isArray(plan.chapters) && !plan.chapters.length) return { error: { code: 'empty' } }
  const paper = format.id === 'pdf' ? openPaper() : null
  try {
    // The await matters: without it the finally block would end the paper's window while the PDF
    // is still being made.
    return await write(from, over, bookDir, plan, format, paper, round)
  } finally {
    paper?.window.end()
  }
}

type Format = NonNullable<ReturnType<typeof formatOf>>

/** Asks where to, and writes. */
async function write(from: Page, over: Window, bookDir: string, plan: Partial<ExportPlan>, { id, owner, value: { ext } }: Format, paper: Paper | null, round: number): Promise<Written> {
  // Both conditions must hold for a folder of files; a split asked of any other format still gives
  // one file.
  const each = plan.split === 'each' && PLAINISH.includes(id)
  const target = each ? await pickFolder(from) : await pickSave(over, plan.name, plan.label, ext)
  if (!target) return { cancelled: true }

  const written = await jobs.run(from, signal => {
    const job: Job = { signal, tell: (page, all) => tellPage(from, 'export.onPage', page, all, round) }
    return each ? toFolder(bookDir, plan, target, job, { mayReplace: count => mayReplace(over, target, count), bin: desktop().system.bin })
      : paper ? toPdf(bookDir, plan, target, job, paper)
      : (owner === PROGRAM ? toFile : toFormat)(bookDir, plan, target, job)
  }, round)
  // A cancelled or failed export has no file and is not recorded.
  if ('file' in written) exported.add(written.file)
  return written
}

/** The doors through which a volume leaves the program. */
export const exportDoors = {
  export: {
    async formats() {
      await learnFormats()
      return formatEntries()
    },
    run: async (from, bookDir, plan, round = 0) => await run(from, bookDir, plan, round) as unknown as Record<string, Plain>,
    stop: jobs.stop,
    laid, poured, redrawn,
  },
} satisfies Handlers
