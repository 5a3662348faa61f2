import { findRe } from '../../../../common/editor'
import { filterSource, filtersSet, filterTakes } from '../../../../common/findfilters'
import type { Finds, FoundAt } from '../../../../common/records'
import { chaptersIn, isChapter } from '../../../../common/tree'
import { el, iconSpan, number, t } from '../../../page'
import { titleOf, tree, treeNode } from '../../order'
import { field, foot, list, panel, tally } from './panel'
import { finds, laneKey, type Lane } from './state'

// The list of what was found: documents, under each its places, those on notes and in footnotes in lanes of their own. It is
// one tab stop, and every row a button.

const LANES: Readonly<Partial<Record<Lane, { icon: string; label: string }>>> = {
  note: { icon: 'sticky_note_2', label: 'finds.group.notes' },
  footnote: { icon: 'footnote_mark', label: 'finds.group.footnotes' },
}

type Doc = Finds['docs'][number]
/** A row by what it stands for; `at` is the first place it leads to. */
export interface RowOf { kind: 'doc' | 'lane' | 'spot'; doc: string; at: number; lane?: Lane }

const rowOf = new WeakMap<Element, RowOf>()
export const rows = (): HTMLElement[] => [...list.children] as HTMLElement[]
export const about = (row: Element): RowOf | undefined => rowOf.get(row)

function row(of: RowOf, level: number, ...inner: (Node | string)[]): HTMLElement {
  const made = el('button', `finds${of.kind}`)
  made.type = 'button'
  made.tabIndex = -1
  made.setAttribute('role', 'treeitem')
  made.setAttribute('aria-level', String(level))
  made.append(...inner)
  rowOf.set(made, of)
  return made
}

function folding(made: HTMLElement, open: boolean): HTMLElement {
  made.setAttribute('aria-expanded', String(open))
  const twisty = iconSpan('expand_more')
  twisty.classList.add('findsfold')
  made.prepend(twisty)
  return made
}

function docRow({ id, count }: Doc): HTMLElement {
  const node = treeNode(id)
  const unprinted = isChapter(node) && node.unprinted === true
  const made = row({ kind: 'doc', doc: id, at: 0 }, 1, iconSpan(unprinted ? 'print_disabled' : 'article'), el('span', 'findstitle', titleOf(node)), el('span', 'findscount', number(count)))
  if (finds.here?.doc === id) made.setAttribute('aria-current', 'true')
  return folding(made, finds.openDocs.has(id))
}

function laneRow(doc: Doc, lane: Lane, at: number): HTMLElement {
  const { icon, label } = LANES[lane]!
  const count = doc.spots.filter(spot => spot.where === lane).length
  const made = row({ kind: 'lane', doc: doc.id, at, lane }, 2, iconSpan(icon), el('span', 'findstitle', t(label)), el('span', 'findscount', number(count)))
  return folding(made, !finds.shutLanes.has(laneKey(doc.id, lane)))
}

function spotRow(doc: Doc, spot: FoundAt, at: number): HTMLElement {
  const line = el('span', 'findsline')
  say(line, spot)
  const made = row({ kind: 'spot', doc: doc.id, at }, LANES[spot.where] ? 3 : 2, line)
  if (finds.here?.doc === doc.id && finds.here.at === at) made.setAttribute('aria-current', 'true')
  return made
}

/** How many letters may stand in front of the word, ever fewer until it shows. */
const LEADS = [24, 12, 0]
/** What each line is about, and its mark on the word that was found. */
const said = new WeakMap<Element, { spot: FoundAt; word: HTMLElement | undefined }>()

/** Writes a place's line, with so many letters in front of the word, from the beginning of one on. */
function say(line: HTMLElement, spot: FoundAt, lead = Infinity): void {
  const before = spot.line.slice(0, spot.into)
  const near = before.length > lead ? `…${before.slice(before.length - lead).replace(/^\S*\s+(?=\S)/, '')}` : before
  const from = marked(spot.line.slice(spot.into), finds.needle)
  line.replaceChildren(...marked(near, finds.needle), ...from)
  said.set(line, { spot, word: from.find(part => part instanceof HTMLElement) })
}

/** Whether the word lies below the two rows of letters that show. */
function isCut(line: HTMLElement): boolean {
  const { word } = said.get(line)!
  return word !== undefined && (!word.offsetHeight || word.offsetTop + word.offsetHeight > line.offsetTop + line.offsetHeight + 1)
}

/** In a narrow column what stands in front of a word gives way, so that the word itself always shows. */
function fit(): void {
  let lines = [...list.querySelectorAll<HTMLElement>('.findsline')]
  // To measure has all the rows laid out at once.
  if (!lines.length || !list.offsetWidth) return
  for (const lead of LEADS) {
    lines = lines.filter(isCut)
    for (const line of lines) say(line, said.get(line)!.spot, lead)
  }
}
let wide = 0
new ResizeObserver(() => {
  if (list.offsetWidth === wide) return
  wide = list.offsetWidth
  for (const line of list.querySelectorAll<HTMLElement>('.findsline')) say(line, said.get(line)!.spot)
  fit()
}).observe(list)

/** The line with every occurrence of the word marked. It is the author's text and never read as markup. */
export function marked(line: string, needle: string): (Node | string)[] {
  const parts: (Node | string)[] = []
  let behind = 0
  for (const at of findRe(needle)?.(line) ?? []) {
    parts.push(line.slice(behind, at), el('mark', '', line.slice(at, behind = at + needle.length)))
  }
  return [...parts, line.slice(behind)]
}

function docRows(doc: Doc): HTMLElement[] {
  if (!finds.openDocs.has(doc.id)) return [docRow(doc)]
  return [docRow(doc), ...doc.spots.flatMap((spot, at) => {
    const lane = LANES[spot.where]
    const opens = lane && spot.where !== doc.spots[at - 1]?.where
    const shut = lane && finds.shutLanes.has(laneKey(doc.id, spot.where))
    return [...opens ? [laneRow(doc, spot.where, at)] : [], ...shut ? [] : [spotRow(doc, spot, at)]]
  })]
}

/** Which filter keeps the list empty, in words; null where none is set. */
function blocked(): string | null {
  if (!filtersSet(finds.on, finds.table)) return null
  if (!filterSource(finds.on)) return t('finds.blocked.source')
  const chapters = chaptersIn(tree.chapterTree)
  const out = chapters.filter(node => !filterTakes(finds.on, node)).length
  return out ? t('finds.blocked', { out: number(out), all: number(chapters.length) }) : t('finds.blocked.set')
}

function footSays(): HTMLElement[] {
  const { answer: { count, shown }, needle, failed } = finds
  if (shown < count) return [el('p', '', t('finds.capped', { shown: number(shown), all: number(count) }))]
  const cause = needle && !count && !failed ? blocked() : null
  if (!cause) return []
  const clear = el('button', 'btn', t('finds.unfilter'))
  clear.type = 'button'
  return [el('p', '', cause), clear]
}

/** Draws the answer as it stands. The keyboard stays on its row. */
export function draw(): void {
  const held = list.contains(document.activeElement) ? about(document.activeElement!) : undefined
  const { answer: { docs, count }, needle, failed } = finds
  panel.classList.toggle('blank', needle !== '' && !count)
  tally.textContent = !needle ? '' : count ? number(count) : t(failed ? 'finds.failed' : 'finds.none')
  list.replaceChildren(...docs.flatMap(docRows))
  fit()
  foot.replaceChildren(...footSays())
  rove()
  if (held && !focusRow(held)) (rows().find(one => one.tabIndex === 0) ?? field).focus({ preventScroll: true })
}

/** Gives the list's one tab stop to a row: the wished one, else the one gone to last, else the first. */
export function rove(wished?: HTMLElement): void {
  const all = rows()
  const stop = wished && all.includes(wished) ? wished : all.findLast(one => one.hasAttribute('aria-current')) ?? all[0]
  for (const one of all) if (one.tabIndex !== (one === stop ? 0 : -1)) one.tabIndex = one === stop ? 0 : -1
}

/** Gives the focus to the row that stands for this; false where there is none. */
export function focusRow(of: RowOf): boolean {
  const found = rows().find(one => {
    const now = about(one)!
    return now.kind === of.kind && now.doc === of.doc && (of.kind === 'doc' || now.at === of.at)
  })
  if (!found) return false
  rove(found)
  found.focus({ preventScroll: true })
  found.scrollIntoView({ block: 'nearest' })
  return true
}

/** Folds or unfolds a document or lane; the row keeps the focus. */
export function turn(of: RowOf): void {
  const [set, key] = of.kind === 'doc' ? [finds.openDocs, of.doc] as const : [finds.shutLanes, laneKey(of.doc, of.lane!)] as const
  if (!set.delete(key)) set.add(key)
  draw()
  focusRow(of)
}
