import type { TreeEntry, TreeSection } from '../../../common/records'
import { isChapter, isSection } from '../../../common/tree'
import { el, iconSpan, lang, number, t, tileMark, type TileMark } from '../../page'
import { followOpen, repaginate } from '../chapters'
import { titleOf, tree, treeNode } from '../order'
import { rooms } from '../rooms'
import { bodyOf, headsMoved, paintAllFolios, paintHead, pourFigures, readDrawing, seenSheets, settle } from '../sheets'
import { desk } from '../state'
import { allStacks, eachPane, everyView, inOtherHalf, onPaperNow } from '../views'
import { dropLine, hand, listEnd, markLong, marquee, side } from './column'
import { paintBookname, paintExtent } from './ends'
import { treeWords } from './figures'

// The rows of the chapter tree. A row stays the same element for as long as its entry stands: a repaint between the two
// clicks of a double click, or under a drag, must not swap it out.

interface Drawn {
  row: HTMLElement
  /** The box of a section, holding its row and what stands in it. */
  group: HTMLElement | null
  /** Everything its content says, to see whether it has to be drawn anew. */
  says: string
}
const drawn = new Map<string, Drawn>()

/** The row of an entry, and the box of a section; null where it is not drawn. */
export const rowOf = (id: string | null | undefined): HTMLElement | null => drawn.get(id ?? '')?.row ?? null
export const groupOf = (id: string | null | undefined): HTMLElement | null => drawn.get(id ?? '')?.group ?? null
export const drawnRows = (): HTMLElement[] => [...side.querySelectorAll<HTMLElement>('.tnode')]
/** How deep an entry stands, as its row is drawn. */
export const levelOf = (id: string): number => Number(rowOf(id)?.dataset.level ?? 0)

function kindMark(node: TreeEntry): HTMLElement {
  if (isSection(node)) {
    const fold = el('button', 'tfold')
    fold.type = 'button'
    fold.tabIndex = -1
    fold.setAttribute('aria-label', t('tree.fold'))
    fold.append(iconSpan('expand_more'))
    return fold
  }
  const seconds = tree.secondCounts.get(node.id)
  if (seconds) {
    const says = t('tree.seconds', { count: number(seconds + 1) })
    const sign = namedSign('call_split', says)
    sign.classList.add('tsecond')
    sign.dataset.tip = says
    return sign
  }
  return node.unprinted ? namedSign('print_disabled', t('tree.notPrinted')) : iconSpan('article')
}

function namedSign(icon: string, name: string): HTMLElement {
  const sign = iconSpan(icon)
  sign.removeAttribute('aria-hidden')
  sign.setAttribute('role', 'img')
  sign.setAttribute('aria-label', name)
  return sign
}

const marksAt = (id: string): TileMark[] => tree.treeMarksHeld.flatMap(({ marks }) => marks[id] ? [marks[id] as unknown as TileMark] : [])

/** The marks that add-ons laid at an entry, or null where there are none. */
function treeRowMarks(id: string): HTMLElement | null {
  const marks = marksAt(id)
  if (!marks.length) return null
  const box = el('span', 'tmarks')
  box.append(...marks.map(tileMark))
  return box
}

/** Draws the row of an entry, and the marks in it, as far as they say something else than before. */
function treeRow(node: TreeEntry, level: number, position: number, size: number): Drawn {
  const section = isSection(node)
  const one = drawn.get(node.id) ?? { row: el('div'), group: section ? el('div', 'tgroup') : null, says: '' }
  const { row } = one
  const words = number(treeWords(node))
  const says = JSON.stringify([lang, titleOf(node), words, section, node.unprinted, tree.secondCounts.get(node.id), marksAt(node.id)])
  if (says !== one.says) {
    row.replaceChildren(kindMark(node), el('span', 'tlabel', titleOf(node)), ...[treeRowMarks(node.id) ?? []].flat(), el('span', 'twords', words))
    one.says = says
  }
  const chosen = tree.chosen.has(node.id)
  const classes = { section, unprinted: node.unprinted, chosen, aside: inOtherHalf(node.id), onpaper: onPaperNow(node.id), open: node.id === tree.openId, lifted: hand.carried.has(node.id) }
  put(row, {
    class: ['tnode', ...Object.entries(classes).flatMap(([name, on]) => on ? name : [])].join(' '),
    'data-id': node.id, 'data-level': level, 'data-words': words, role: 'treeitem', tabindex: node.id === tree.focusId ? 0 : -1,
    'aria-level': level + 1, 'aria-posinset': position, 'aria-setsize': size, 'aria-selected': chosen,
    ...(section && { 'aria-expanded': !tree.folded.has(node.id) }),
  })
  row.style.setProperty('--level', String(level))
  return one
}

/** Writes what differs alone: a long tree is painted whenever something was counted. */
function put(row: HTMLElement, attributes: Readonly<Record<string, unknown>>): void {
  for (const [name, value] of Object.entries(attributes)) if (row.getAttribute(name) !== String(value)) row.setAttribute(name, String(value))
}

/** The rows of a list of entries, each section in a box with what it holds. */
function built(nodes: readonly TreeEntry[], level: number, standing: Map<string, Drawn>): HTMLElement[] {
  return nodes.map((node, at) => {
    const one = treeRow(node, level, at + 1, nodes.length)
    standing.set(node.id, one)
    if (!one.group) return one.row
    one.group.dataset.section = node.id
    const inner = tree.folded.has(node.id) ? [] : built((node as TreeSection).items ?? [], level + 1, standing)
    lay(one.group, [one.row, ...inner])
    const rows = String(1 + inner.reduce((sum, { style }) => sum + (Number(style.getPropertyValue('--rows')) || 1), 0))
    if (one.group.style.getPropertyValue('--rows') !== rows) one.group.style.setProperty('--rows', rows)
    return one.group
  })
}

/** Makes these the children of a box, touching only those that stand elsewhere. */
function lay(box: HTMLElement, children: readonly HTMLElement[]): void {
  let next = box.firstElementChild
  for (const child of children) {
    if (child === next) next = next.nextElementSibling
    else box.insertBefore(child, next)
  }
  while (box.childElementCount > children.length) box.lastElementChild!.remove()
}

/** Draws the column after a change of the order, of titles or of figures; the paper and its heads follow. */
export function paintTree(): void {
  // A name being typed keeps its field.
  if (!hand.naming) drawRows()
  void followOpen()
  markPaper(drawnRows())
  paintBookname()
  paintHeads()
  paintExtent()
}

function drawRows(): void {
  const focused = side.contains(document.activeElement)
  const standing = new Map<string, Drawn>()
  const rows = built(tree.chapterTree, 0, standing)
  const another = ![...standing.keys()].some(id => drawn.has(id))
  drawn.clear()
  for (const [id, one] of standing) drawn.set(id, one)
  lay(side, [...rows, ...rooms.halves.loneRows(), listEnd, dropLine, marquee])
  if (!rowOf(tree.focusId)) {
    const first = drawnRows()[0]
    tree.focusId = first?.dataset.id ?? null
    if (first) first.tabIndex = 0
  }
  if (another) rollToChosen()
  // A focus in a field elsewhere is never pulled in here.
  if (focused && tree.focusId && !side.contains(document.activeElement)) focusRow(tree.focusId)
}

/** A volume just opened shows its list from the top, or from where the author left off in a longer one. */
function rollToChosen(): void {
  side.scrollTop = 0
  markLong()
  const row = rowOf([...tree.chosen][0])?.getBoundingClientRect()
  const column = side.getBoundingClientRect()
  if (row && row.bottom > column.bottom) side.scrollTop = row.top - column.top - column.height / 2
}

/** Draws titles and numbers on every chapter's sheets anew. Where a head has grown or shrunk, its text breaks elsewhere. */
function paintHeads(): void {
  let moved = false
  eachPane(() => allStacks(() => {
    const { readTurn, pages } = desk.view
    // The sheets still show the chapter before.
    if (readTurn) return
    if (pages.length && headsMoved()) {
      const before = bodyOf(0)?.offsetTop
      paintHead()
      if (bodyOf(0)?.offsetTop !== before) moved = true
    }
    // The chapter's number leads those of its headings and figures.
    if (!rooms.writing.composing() && readDrawing()) seenSheets().length ? pourFigures() : settle()
  }))
  paintAllFolios()
  if (moved) repaginate()
}

/** Brings the drawn rows in step with the choice, the open chapter, the halves and the tab stop; then the paper follows. */
export function markChosen(): void {
  const rows = drawnRows()
  for (const row of rows) {
    const id = row.dataset.id!
    const chosen = tree.chosen.has(id)
    if (row.classList.contains('chosen') !== chosen) {
      row.classList.toggle('chosen', chosen)
      row.setAttribute('aria-selected', String(chosen))
    }
    become(row, 'aside', inOtherHalf(id))
    const stop = id === tree.focusId ? 0 : -1
    if (row.tabIndex !== stop) row.tabIndex = stop
  }
  void followOpen()
  markPaper(rows)
}

/** Lights the rows whose chapters stand on the paper, once it has followed. */
function markPaper(rows: readonly HTMLElement[]): void {
  for (const row of rows) {
    const id = row.dataset.id!
    become(row, 'open', id === tree.openId)
    become(row, 'onpaper', onPaperNow(id))
  }
}

/** A class written only where it differs, so that a held arrow key keeps pace over a long tree. */
function become(row: HTMLElement, name: string, on: boolean): void {
  if (row.classList.contains(name) !== on) row.classList.toggle(name, on)
}

/** Gives the keyboard to a row. */
export const focusRow = (id: string): void => rowOf(id)?.focus()

/**
 * Called before a wait, answers what gives the keyboard to a row after it, unless the author has gone on elsewhere meanwhile.
 * Given null, it takes nobody away who writes in a text or a field.
 */
export function focusLater(before: Element | null = document.activeElement): (id: string) => void {
  return id => {
    const now = document.activeElement
    const sheet = everyView().find(view => view.stack.contains(now))
    // A chapter that has left the order is no place to write in.
    const goesOn = now !== null && now !== before && now !== document.body && !side.contains(now) && (!sheet || isChapter(treeNode(sheet.shownDocId)))
    if (!goesOn) focusRow(id)
  }
}

/** Lays the add-ons' marks onto the rows as they stand, one of them perhaps under a drag or a field. */
export function paintTreeMarks(): void {
  for (const row of drawnRows()) {
    row.querySelector(':scope > .tmarks')?.remove()
    const marks = treeRowMarks(row.dataset.id!)
    if (marks) row.querySelector(':scope > .twords')?.before(marks)
  }
}
