import { compare, findAll, type Doc, type FindHow, type Hit, type Place } from '../../../../common/editor'
import { isChapter } from '../../../../common/tree'
import { number, t } from '../../../page'
import { treeNode } from '../../order'
import { desk } from '../../state'
import { cursorPlace } from '../../writing'
import { all, back, bar, clear, into, on, one, switches, tally, what } from './bar'
import { dropMarks, markNow, paintMarks } from './highlights'
import { select } from '../selecting'

// The matches of the open chapter, and the one the bar stands on. They are counted in the chapter and not on its sheets, of
// which only some are drawn. Counting leaves the paper where it is; only a step goes to a match.

/** The quiet after a change of the needle or the text before the chapter is counted again, in milliseconds. */
const QUIET = 150

export let hits: readonly Hit[] = []
/** The chapter they were counted in. */
let counted: Doc | null = null
/** Which of them the bar stands on; -1 for none. */
export let at = -1
/** Whether the bar has gone there since the last count. */
let landed = false
/** Where counting starts while the author types, so that the bar does not walk on with every letter. */
let start: Place | null = null
let pending: ReturnType<typeof setTimeout> | undefined

export const isOpen = (): boolean => !bar.hidden
export const startFrom = (place: Place | null): void => { start = place }

const isOn = (name: keyof typeof switches) => switches[name].getAttribute('aria-checked') === 'true'
const how = (): FindHow => ({ case: isOn('case'), word: isOn('word') })

/** Where the caret stands or stood last: while the author writes in a field there is none on the sheet. */
function caretHere(): Place | null {
  const node = treeNode(desk.view.shownId)
  return cursorPlace() ?? (isChapter(node) ? node.caret ?? null : null)
}

function endWait(): void {
  clearTimeout(pending)
  pending = undefined
}

/** Counts the matches in the chapter as it stands now. */
export function count(from: Place | null = start ?? caretHere()): void {
  endWait()
  const doc = isOpen() ? desk.view.openDoc : null
  hits = doc ? findAll(doc, what.value, how()) : []
  counted = doc
  const next = from ? hits.findIndex(hit => compare([hit.block, hit.at], from) >= 0) : 0
  at = hits.length ? Math.max(0, next) : -1
  landed = false
  paintFinds()
  tell()
}

/** Counts after a quiet. The marks go at once: they stand under other words by now. */
export function countSoon(): void {
  if (!isOpen()) return
  endWait()
  dropMarks()
  pending = setTimeout(count, QUIET)
}

/** Goes to the match the bar stands on. */
export function show(): void {
  const hit = hits[at]
  if (hit) {
    select([hit.block, hit.at], [hit.block, hit.at + hit.length])
    landed = true
  }
  markNow(at)
  tell()
}

/** Goes on by a match, around the ends. The first step after a count goes to the counted one, whichever way. */
export function step(by: 1 | -1): void {
  if (pending) count()
  if (!hits.length) return
  if (landed) at = (at + by + hits.length) % hits.length
  show()
}

export function forget(): void {
  endWait()
  hits = []
  at = -1
  start = null
  dropMarks()
}

/** Marks the matches on the sheets that are drawn. Those of another chapter on the paper may be drawn meanwhile. */
export function paintFinds(): void {
  if (isOpen() && !pending && desk.view.openDoc === counted) paintMarks(hits, at)
}

/** Says how many matches there are, and switches off what has nothing to do. `said` stands in place of the count. */
export function tell(said?: string): void {
  const none = what.value !== '' && !hits.length
  bar.classList.toggle('blank', none && said === undefined)
  tally.textContent = said ?? (none ? t('find.none') : hits.length ? t('find.count', { at: number(at + 1), all: number(hits.length) }) : '')
  back.disabled = on.disabled = hits.length < 2
  one.disabled = at < 0
  all.disabled = !hits.length
  clear.hidden = !into.value
}
