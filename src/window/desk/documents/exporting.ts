import type { Asked } from '../../../common/dialogs'
import { basename } from '../../../common/names'
import type { Plain } from '../../../common/port'
import { failed, type VolumeRecord } from '../../../common/records'
import { chaptersIn } from '../../../common/tree'
import { api, askDialog, hideStrip, notice, number, run, showStrip, t, thisStripStands } from '../../page'
import { state } from '../../working'
import { lostWrite, saveChapter } from '../chapters'
import { chosenNodes, tk, tree } from '../order'
import { typesetHeld } from '../sheets'
import { fill } from '../rooms'
import { desk } from '../state'
import { importsOver } from './importing'

// The open volume is written out. The dialog asks what has two right answers; which chapters go is decided here, by what
// stands in the tree.

interface Extent { chapters: number; words: number }
const extentOf = (chapters: readonly { words?: number }[]): Extent => ({ chapters: chapters.length, words: chapters.reduce((sum, { words }) => sum + (words ?? 0), 0) })

export interface ExportScopes { hasSelection: boolean; hasOpen: boolean; chapters: string[]; openId: string | null }
/** How an export ended. */
interface Written { cancelled?: true; file?: string; files?: number; sheets?: number; missing?: number }

export async function exportBook(): Promise<void> {
  const { book } = state
  if (!book) return
  const chapters = chaptersIn(chosenNodes()).map(chapter => chapter.id)
  const openId = desk.view.shownId
  await runExport(book, { hasSelection: chapters.length > 0, hasOpen: openId !== null, chapters, openId })
}

/** Every chapter with the mark that keeps it out of print; null where none carries it, and the dialog has nothing to ask. */
function exportList(): Asked<'export'>['list'] {
  const chapters = chaptersIn(tree.chapterTree)
  if (!chapters.some(chapter => chapter.unprinted)) return null
  return chapters.map(({ id, title, words, unprinted }) => ({ id, title: title ?? '', words: words ?? 0, unprinted: Boolean(unprinted) }))
}

export async function runExport(book: VolumeRecord, where: ExportScopes): Promise<void> {
  // A chapter is counted as it is saved, and the dialog says how many words go out.
  const [formats] = await Promise.all([api.export.formats(), saveChapter()])
  const all = chaptersIn(tree.chapterTree)
  const plan = await askDialog('export', {
    of: book.kind, title: book.title, pageFormat: book.pageFormat, pageSize: book.pageSize, hasCover: Boolean(book.cover),
    ...extentOf(all), selection: extentOf(all.filter(({ id }) => where.chapters?.includes(id))), open: extentOf(all.filter(({ id }) => id === where.openId)),
    outlineFigures: typesetHeld?.outlineFigures === true, ...typesetHeld?.sourcesTitle !== undefined && { sourcesTitle: typesetHeld.sourcesTitle },
    hasSelection: where.hasSelection, hasOpen: where.hasOpen, list: exportList(), formats,
  })
  if (!plan) return
  // Null lets the marks in the tree decide; an empty list is an answer, and nothing goes out.
  const chapters = plan.scope === 'selection' ? where.chapters : plan.scope === 'chapter' && where.openId ? [where.openId] : plan.picked ?? null
  // The files are what goes out, and they must hold what was typed.
  if (await lostWrite()) return
  const round = ++rounds
  let told = false
  const answer = await api.export.run(book.dir, { ...plan, chapters, name: book.title } as unknown as Plain, round).finally(() => { told = over(round) })
  // The author gave this one up. Another is still being written, and may be given up, too.
  if (told && 'cancelled' in answer) sayHowFar()
  if (failed(answer)) return exportBroke(answer.error, chapters?.length === 0, book)
  const written = answer as Written
  if (!written.cancelled) await sayWritten(written)
}

let rounds = 0
/** How far each export is that is being written, in the order in which they began. Of several the strip tells of the newest. */
const writing = new Map<number, readonly [page: number, all: number]>()
const newest = () => [...writing.keys()].at(-1)
/** Whether the strip that says so still stands. */
let stands = () => false

function sayHowFar(): void {
  const round = newest()
  if (round === undefined) return
  const [page, all] = writing.get(round)!
  const stop = { label: t('dialog.cancel'), quiet: true, act: () => api.export.stop(round) }
  if (all) showStrip('export.running', { page: number(page), all: number(all) }, stop, { yields: true, bar: page / all })
  else showStrip('export.begun', null, stop, { yields: true })
  stands = thisStripStands()
}

/** An export has ended; answers whether the strip told of it. Whatever else stands there by now has nothing to do with it. */
function over(round: number): boolean {
  const told = round === newest()
  writing.delete(round)
  if (told && stands() || !writing.size && asks()) hideStrip()
  return told
}

/** The exports that their author lets go with the window. */
const letGo = new Set<number>()
/** Whether the question about them still stands. */
let asks = () => false
/** Whether the window goes by itself as soon as all documents are in. */
let goesThen = false

fill('documents', {
  holdEnd(why, goOn) {
    const coming = importsOver()
    if (coming) {
      if (!goesThen) void coming.then(() => { goesThen = false; goOn() })
      return goesThen = true
    }
    if ([...writing.keys()].every(round => letGo.has(round))) return false
    showStrip(why === 'close' ? 'strip.closeExport' : 'strip.updateExport', null, [
      { label: t('strip.closeStay'), quiet: true, act: sayHowFar },
      {
        label: t(why === 'close' ? 'strip.closeGo' : 'strip.updateGo'),
        act() {
          for (const round of writing.keys()) {
            letGo.add(round)
            api.export.stop(round)
          }
          goOn()
        },
      },
    ], { corner: true, stay: true })
    asks = thisStripStands()
    return true
  },
})

// Where to is asked first, so it speaks up only when the work begins. Once the author has put it away it stays away until the
// next export begins.
api.export.onPage((page, all, round) => {
  const begins = !writing.has(round)
  writing.set(round, [page, all])
  if (round === newest() && (begins || stands())) sayHowFar()
})

async function sayWritten({ file = '', files = 0, sheets, missing = 0 }: Written): Promise<void> {
  const name = basename(file)
  const show = { label: t('export.show'), act: () => void run('Showing the file', api.showInFolder(file)) }
  if (files > 1) showStrip('export.doneFiles', { name, count: number(files) }, show)
  else if (sheets === undefined) showStrip('export.doneFile', { name }, show)
  else if (sheets === 1) showStrip('export.doneOne', { name }, show)
  else showStrip('export.done', { name, count: number(sheets) }, show)
  if (missing) await notice('notice.export.gapsTitle', missing === 1 ? 'notice.export.gaps' : 'notice.export.gapsMany', { count: number(missing) }, true)
}

interface Broke { code: string; message?: string; title?: string; name?: string; /** The disk's own reason, as far as the program has words for it. */ why?: string }
/** What is said of a failure that is not the disk's. */
const SAID: Readonly<Record<string, string>> = { unknown: 'lost', field: 'format', slow: 'slow', build: 'ended', pour: 'ended' }

async function exportBroke({ code, message = '', title, name = '', why }: Broke, noneTicked: boolean, { kind }: VolumeRecord): Promise<void> {
  if (code === 'empty') return noneTicked ? showStrip('strip.exportNone') : showStrip('strip.exportEmpty', null, null, {}, kind)
  const [body, values] = code === 'unreadable' ? ['unread', { name: title || tk('tree.untitled') }] as const
    : code === 'addon' ? ['addon', { name }] as const : [why ?? SAID[code] ?? 'body', { message }] as const
  await notice('notice.export.title', `notice.export.${body}`, values, true, kind)
}
