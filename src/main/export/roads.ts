import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { IMAGE_HOME, type Block } from '../../common/editor'
import type { ExportPlan } from '../../common/export'
import { failed, type Failure } from '../../common/records'
import { kindOf } from '../../common/volume'
import { titleOf, writeFormat } from '../addons/points/formats'
import { bookCover } from '../library'
import { build } from './building'
import { gate, type ChapterFailure, type Gated } from './chapters'
import { fileName } from './formats/markdown'
import { imagesIn } from './formats/shared'
import { bookModel } from './model'
import { printBook, type Paper } from './pouring'
import { put, type WriteFailure } from './put'
import { redraw } from './redrawing'
import { specOf } from './spec'

// The ways out of the program. Whatever goes wrong on one is answered, and leaves neither a file nor a part of one.

/** An export under way, which its author may give up. */
export interface Job {
  signal: AbortSignal
  /** Hears how many pages stand, of about how many; both 0 for a file that has none. */
  tell(page: number, all: number): void
}
export type Written = { file: string; sheets?: number; files?: number; missing: number } | { cancelled: true } | WriteFailure | ChapterFailure | AddonFailure
/** An add-on wrote nothing; its own log says why. */
export type AddonFailure = { error: { code: 'addon'; name: string } }

const CANCELLED = { cancelled: true } as const

export async function toPdf(bookDir: string, plan: Partial<ExportPlan>, file: string, { signal, tell }: Job, paper: Paper, most?: number): Promise<Written> {
  const spec = specOf(bookDir, plan)
  if (failed(spec)) return spec
  tell(0, 0)
  const printed = await printBook(paper, spec, signal, tell, pdf => put(file, pdf), most)
  return !failed(printed) ? { file, ...printed } : signal.aborted ? CANCELLED : printed
}

export async function toFile(bookDir: string, plan: Partial<ExportPlan>, file: string, job: Job): Promise<Written> {
  // A long volume is a while to read.
  job.tell(0, 0)
  const found = await gate(bookDir, plan)
  if (failed(found)) return found
  if (plan.format === 'epub' && kindOf(found.book) === 'binder') return { error: { code: 'field' } }
  const built = await buildFrom(bookDir, plan, found, false, job)
  if (!('files' in built)) return built
  return await put(file, built.files[0]) ?? { file, missing: built.missing }
}

/** An add-on writes the file, and the program lays it down. */
export async function toFormat(bookDir: string, plan: Partial<ExportPlan>, file: string, { signal, tell }: Job): Promise<Written> {
  tell(0, 0)
  const found = await gate(bookDir, plan)
  if (failed(found)) return found
  const [owner, name] = plan.format!.split('/')
  const title = titleOf(owner)
  const bytes = await writeFormat(owner, name, bookModel(found.chapters, found.book), signal).catch(() => null)
  if (signal.aborted) return CANCELLED
  if (!bytes) return { error: { code: 'addon', name: title } }
  return await put(file, bytes) ?? { file, missing: 0 }
}

export interface Folder {
  /** Asked once, for all files that stand already. */
  mayReplace(count: number): Promise<boolean>
  bin(file: string): Promise<void>
}

/** A file for each chapter. */
export async function toFolder(bookDir: string, plan: Partial<ExportPlan>, folder: string, job: Job, { mayReplace, bin }: Folder): Promise<Written> {
  const found = await gate(bookDir, plan)
  if (failed(found)) return found
  const paths = found.chapters.map(({ title }, at) => join(folder, fileName(title, at, plan.format!)))
  const standing = new Set(paths.filter(path => existsSync(path)))
  if (standing.size && !await mayReplace(standing.size)) return CANCELLED
  job.tell(0, 0)
  const built = await buildFrom(bookDir, plan, found, true, job)
  if (!('files' in built)) return built
  for (const [at, path] of paths.entries()) {
    const fault = await put(path, built.files[at])
    if (!fault) continue
    for (const made of paths.slice(0, at)) if (!standing.has(made)) await bin(made).catch(() => {})
    return fault
  }
  return { file: paths[0], files: paths.length, missing: built.missing }
}

/** The formats that take the pictures along. */
const PACKED = ['docx', 'rtf', 'epub']

async function buildFrom(bookDir: string, plan: Partial<ExportPlan>, { chapters, book }: Gated, each: boolean, { signal }: Job) {
  const cover = plan.format === 'epub' && plan.cover ? bookCover(bookDir) : null
  const fileOf = (name: string) => join(bookDir, IMAGE_HOME, name)
  const drawn = await redraw(PACKED.includes(plan.format!) ? [...imagesIn(chapters).map(fileOf), ...cover ? [cover] : []] : [], signal)
  if (signal.aborted) return CANCELLED
  const shown = (block: Block): Block => ({ ...block, image: drawn.get(fileOf(block.image!))?.name ?? block.image })
  const built = await build({
    // A chapter's own file does not open with the title of the book.
    format: plan.format!, each, bookDir, plan, book: each ? { ...book, title: '' } : book,
    chapters: chapters.map(chapter => ({ ...chapter, doc: { ...chapter.doc, blocks: chapter.doc.blocks.map(block => block.image ? shown(block) : block) } })),
    drawn: [...drawn.values()], cover: cover && (drawn.get(cover) ?? cover),
  }, signal).catch((fault: Error): Failure => ({ error: { code: 'build', message: fault.message } }))
  return signal.aborted ? CANCELLED : built
}
