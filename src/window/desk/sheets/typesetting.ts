import { compare, HEADS, type Block, type Doc, type Place } from '../../../common/editor'
import type { TreeChapter, TreeEntry } from '../../../common/records'
import { chaptersIn, isChapter, isSection, uncounted } from '../../../common/tree'
import { breakName, ownRows, TYPESET, typesetFace, typesetInto, type Styled, type TypesetValues } from '../../../common/typeset'
import { kindDefault, kindOf, languageOf, pageMm } from '../../../common/volume'
import { faceOf, t } from '../../page'
import { drawingOf, firstMoved, foliosOver, headInto, headLines, paperInto, runheadInto, textureInto, type Drawing } from '../../pour'
import { settings, state } from '../../working'
import { tree, treeNode } from '../order'
import { rooms } from '../rooms'
import { desk } from '../state'
import { allStacks, eachPane } from '../views'

// What stands on a sheet and is not the author's text: the volume's typesetting, the chapter's head, the running heads
// and the page numbers. Nothing of it is stored; it is reckoned from the volume and its order whenever it is drawn.

/** The typesetting in force, as it was last written onto the stack in force; null until the first time. */
export let typesetHeld: TypesetValues | null = null

/** The type size in points of a run that says none. */
export const baseSize = (): number => (typesetHeld?.bookSize as number | undefined) ?? kindDefault(state.book, 'fontSize')
export const baseAlign = () => (typesetHeld?.align as 'left' | 'justify' | undefined) ?? kindDefault(state.book, 'align')
export const baseLead = (): number => (typesetHeld?.lineHeight as number | undefined) ?? TYPESET.lineHeight.def as number

/** Writes the volume's typesetting onto any stack and answers it as it got there. */
export function typesetOn(stack: Styled): TypesetValues {
  const { book } = state
  // Words are broken by the rules of the volume's language, not the interface's.
  if (stack.getAttribute('lang') !== languageOf(book)) stack.setAttribute('lang', languageOf(book))
  return typesetInto(stack, book?.typeset, kindOf(book), pageMm(book)[0], {
    own: ownRows(book), face: faceOf,
  })
}

/** The face the open volume's text stands in. */
export const bookFace = (): string => typesetFace(state.book?.typeset, settings.bookFont)

/** Everything the volume puts onto the stack in force. Before any pour: margins and leading decide where sheets end. */
export function typesetHere(): TypesetValues {
  const { stack } = desk.view
  textureInto(stack, state.book?.texture)
  typesetHeld = typesetOn(stack)
  paintPapers()
  paintFolios()
  // The style sheet takes it as generated text.
  stack.style.setProperty('--folio-word', JSON.stringify(t('typeset.folioWord')))
  sheetsOf(stack).forEach(paintRunhead)
  return typesetHeld
}

/** The same on every stack of both halves. Nothing it changes in a margin moves any text. */
export function paintTypeset(): TypesetValues | null {
  eachPane(() => allStacks(typesetHere))
  return typesetHeld
}

/** What the sheets of a chapter show beside its paragraphs, as the volume stands now. */
export const pourPrelude = (doc: Doc, node: TreeEntry | null): Drawing => drawingOf(
  doc, { dir: state.book?.dir, now: typesetHeld },
  { number: isChapter(node) && !outOfCount(node) ? chapterNumber(node) : 0 }, rooms.footnotes.shelf(),
)

const isHead = (block: Block | undefined) => (HEADS as readonly unknown[]).includes(block?.form)

/** The paragraph that decides where the sheet before one that begins here ends: its first, or the one that its headings belong to. */
export function leadOf({ blocks }: Doc, [block]: Place): number {
  while (isHead(blocks[block])) block++
  return block
}

/**
 * Reckons anew what the sheets of the chapter in force show. The first that has to show something else is measured again, and
 * all below it, though its own text and its break are what they were. Answers whether any sheet has to follow.
 */
export function readDrawing(): boolean {
  const { view } = desk
  const { openDoc: doc, drawing: was, pages } = view
  if (!doc) return false
  view.drawing = pourPrelude(doc, treeNode(view.shownDocId))
  const moved = firstMoved(doc, was, view.drawing)
  const sheet = moved < 0 ? -1 : pages.findIndex(({ to }) => compare(to, [moved, 0]) > 0)
  // What leads a sheet may have room on the one before now.
  const first = sheet > 0 && moved <= leadOf(doc, pages[sheet].from) ? sheet - 1 : sheet
  if (first >= 0) Object.assign(view, { known: Math.min(view.known, first), stale: true })
  return view.stale
}

/** Lays the papers of single sheets in the chapter in force as it names them now. */
export function paintPapers(): void {
  readDrawing()
  const { stack, drawing } = desk.view
  for (const sheet of sheetsOf(stack)) paperInto(sheet, drawing)
}

/** The sheets of a chapter; the leaf of sources behind the last one is none. */
export const sheetsOf = (stack: Element): HTMLElement[] =>
  (Array.from(stack.children) as HTMLElement[]).filter(sheet => !sheet.classList.contains('bibliography'))

/** The head at the top of a sheet; a chapter's first sheet carries its title below instead. */
export function paintRunhead(sheet: HTMLElement | null, index: number): void {
  if (!sheet) return
  runheadInto(sheet, index ? typesetHeld?.runhead : null, treeNode(desk.view.shownDocId)?.title ?? '', state.book?.title ?? '', index % 2 === 1)
}

/** Whether a chapter takes no number. One that is not printed takes none with it either. */
export const outOfCount = (node: TreeEntry): boolean => uncounted(node) || Boolean(node.unprinted)

/** A chapter's place among those that count, from 1. */
export function chapterNumber(node: TreeEntry): number {
  let count = 0
  // Asked for every chapter on the paper at each painting, so no list is made of them.
  const passes = (entries: readonly TreeEntry[]): boolean => entries.some(entry => {
    if (isChapter(entry) && !outOfCount(entry)) count++
    return entry === node || (isSection(entry) && passes(entry.items ?? []))
  })
  return passes(tree.chapterTree) ? count : 0
}

/** What the heads over the sheets of each stack said when they were last drawn. */
const headsSaid = new WeakMap<Element, string>()
const headsSay = (node: TreeEntry | null) => JSON.stringify([isChapter(node) && headLines(headOf(node), state.book ?? {}), node?.title, state.book?.title, typesetHeld?.runhead])
/** Whether the heads of the chapter in force say something else now. Drawing one measures it. */
export const headsMoved = (): boolean => headsSaid.get(desk.view.stack.firstElementChild!) !== headsSay(treeNode(desk.view.shownDocId))

/** Draws the head of a chapter; without a sheet onto the stack in force, where the running heads follow it. */
export function paintHead(sheet?: HTMLElement | null, node: TreeEntry | null = treeNode(desk.view.shownDocId)): void {
  if (!sheet) {
    const sheets = sheetsOf(desk.view.stack)
    sheets.slice(1).forEach((other, at) => paintRunhead(other, at + 1))
    sheet = sheets[0]
    if (!sheet) return
  }
  headsSaid.set(sheet, headsSay(node))
  sheet.classList.add('opens')
  sheet.querySelector(':scope > .chead')?.remove()
  if (isChapter(node)) headInto(sheet, headOf(node), state.book ?? {})
}

/** What the head of a chapter says, as the pour takes it. */
export const headOf = (node: TreeChapter) => ({
  title: node.title ?? '', number: chapterNumber(node), unnumbered: outOfCount(node), role: node.role ?? null, titled: Boolean(node.titled),
})

/** What the figures of each stack were last written by, all of them. New sheets bring their own. */
const foliosBy = new WeakMap<Element, string>()

/** Where the page figures of the stack in force start, and their shape. They run on through the book, and turn from Roman to Arabic once. */
function paintFolios(chapters = chaptersIn(tree.chapterTree), most = Infinity): number {
  const { stack, shownDocId } = desk.view
  const at = chapters.findIndex(({ id }) => id === shownDocId)
  const turn = chapters.findIndex(({ arabic }) => arabic)
  const front = at >= 0 && at < turn
  const above = at < 0 ? [] : chapters.slice(front || turn < 0 ? 0 : turn, at)
  const before = above.reduce((sum, { unprinted, pages = 0 }) => sum + (!unprinted && pages > 0 ? pages : 0), 0)
  const by = `${before} ${front}`
  if (foliosBy.get(stack) === by) return 0
  const written = foliosOver(stack, { before, romanTo: front ? Infinity : 0 }, most)
  if (written < most) foliosBy.set(stack, by)
  else foliosBy.delete(stack)
  return written
}

/** So many page figures are written in one go: each has its sheet styled and laid out. */
const FOLIOS_MOST = 100
/** The latest they follow, in milliseconds. */
const FOLIOS_LATEST = 200
let foliosOwed = false

/** One chapter's sheets move the numbers of every chapter behind it. They follow when the window has time. */
export function paintAllFolios(): void {
  if (foliosOwed) return
  foliosOwed = true
  requestIdleCallback(() => {
    foliosOwed = false
    const chapters = chaptersIn(tree.chapterTree)
    let left = FOLIOS_MOST
    eachPane(() => allStacks(() => { left -= paintFolios(chapters, left) }))
    if (!left) paintAllFolios()
  }, { timeout: FOLIOS_LATEST })
}

/** Goes up when the program itself breaks the same text elsewhere: a volume would keep the counts of the old one for ever. */
const POURED = 2

/** Stands for all of the volume that decides how many sheets a chapter fills. A count taken under another key is stale. */
export const breakKey = (): string => fnv(POURED + breakName(state.book, settings.bookFont)).toString(36)

export const pagesFresh = (node: TreeEntry, key = breakKey()): boolean => Number(node.pages) > 0 && node.pagesKey === key

/** How often the count of each chapter was dropped. */
const drops = new Map<string, number>()
export const dropsOf = (id: string): number => drops.get(id) ?? 0

/** A chapter's count of sheets holds no more, nor does one that is being taken. */
export function dropCount(node: TreeChapter): void {
  delete node.pagesKey
  drops.set(node.id, dropsOf(node.id) + 1)
}

/** The 32-bit FNV-1a hash of a text, over its UTF-16 units. */
export function fnv(text: string): number {
  let hash = 0x811c9dc5
  for (let at = 0; at < text.length; at++) hash = Math.imul(hash ^ text.charCodeAt(at), 0x01000193)
  return hash >>> 0
}
