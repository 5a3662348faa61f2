import { filterSource } from '../../../../common/findfilters'
import type { Finds } from '../../../../common/records'
import { api, run } from '../../../page'
import { state } from '../../../working'
import { saveChapter } from '../../chapters'
import { field } from './panel'
import { draw } from './rows'
import { finds, NOTHING } from './state'

// The questions to the search over the volume. Each has a number, and only the latest owns the list.

/** The quiet after the last letter before the volume is searched, in milliseconds. */
const QUIET = 250
let pending: ReturnType<typeof setTimeout> | undefined
/** The word of the latest question. The list keeps its own until there is an answer: its places are still gone to by that. */
let asked = ''

function show(answer: Finds | null): void {
  // The place gone to meanwhile was one of the list that goes.
  if (finds.needle !== asked) finds.here = null
  finds.needle = asked
  finds.failed = answer === null
  finds.answer = answer ?? NOTHING
  draw()
}

/** Takes a whole answer. What was folded stays so where its document is found again. */
function take(answer: Finds | null): void {
  const held = new Set(answer?.docs.map(({ id }) => id))
  for (const id of finds.openDocs) if (!held.has(id)) finds.openDocs.delete(id)
  for (const key of finds.shutLanes) if (!held.has(key.split('\0')[0])) finds.shutLanes.delete(key)
  show(answer)
}

async function askNow(): Promise<void> {
  const round = ++finds.round
  const needle = asked = field.value
  const dir = state.book?.dir
  finds.here = null
  if (!needle || !dir || !filterSource(finds.on)) return take(NOTHING)
  // The files are searched, and what was just typed is to be found too.
  await saveChapter()
  if (round !== finds.round) return
  const answer = await api.finds.search(dir, needle, [...finds.on], round)
  if (round === finds.round) take(answer)
}
api.finds.onFound((round, soFar) => { if (round === finds.round) show(soFar) })

/** Asks for what stands in the field, at once. */
export function ask(): void {
  clearTimeout(pending)
  void run('Searching the work', askNow())
}

/** Asks after a quiet: the text has changed under what the list shows, or under a word that it found nowhere. */
export function askAgain(): void {
  if (!finds.needle) return
  clearTimeout(pending)
  pending = setTimeout(ask, QUIET)
}

/** Asks after a quiet. What the author has just written is on its way to the disk by then. */
export function askSoon(): void {
  void saveChapter()
  clearTimeout(pending)
  pending = setTimeout(ask, QUIET)
}
