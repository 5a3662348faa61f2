// The drawing of text. A paragraph's drawn text has exactly the characters of its text in the chapter, in the same
// order: places on the sheet are found by counting them. Whatever is reckoned (numbers, signs, citations) stands in
// attributes, and the style sheet shows it.
import { FOOT_KIND, SOFT, elementIdOf, elementKeyOf, type Run } from '../../common/editor'
import { WEB, hrefOf } from '../../common/pour'
import { el } from '../page/elements'
import { t } from '../page/texts'
import { inkShown, markShown } from '../page/theme'
import { faceOf } from '../page/userfaces'
import { citeInline, type Drawing } from './drawing'
import { drawElement, elementHostMark } from './elements'
import { slots } from './slots'

/** Stands for a space that must not collapse or vanish. */
export const HOLD = '\u00A0'
/** Stands for a soft line break, behind the `br` that draws it. */
export const SOFT_HOLD = '\u200B'
const MARK_CLASS = [['b', 'mark-b'], ['i', 'mark-i'], ['u', 'mark-u'], ['d', 'mark-d']] as const

/** Replaces what stands in a node by runs; `cont` says that they go on with a paragraph of the sheet before. */
export function drawRuns(line: HTMLElement, runs: readonly Run[], drawing: Drawing, cont = false): void {
  if (line.firstChild) line.replaceChildren()
  if (!runs.length) return
  const held = holdSpaces(runs.length === 1 ? runs[0].t : runs.map(run => run.t).join(''), cont)
  if (runs.length === 1 && isPlain(runs[0])) putText(line, held)
  else {
    let from = 0
    for (const run of runs) line.append(runNode(run, held.slice(from, from += run.t.length), drawing))
  }
  // The page parted at this soft break, which has done its work.
  if (cont && held.startsWith(SOFT)) line.querySelector('br')!.remove()
}

/** The one text that a line of these runs shows, or null where it shows more than that. */
export function plainText(runs: readonly Run[], cont: boolean): string | null {
  const text = runs.length === 1 && isPlain(runs[0]) ? runs[0].t : ''
  return !text || text.includes(SOFT) || MAYBE_WEB.test(text) || text.search(ENDLESS) >= 0 ? null : holdSpaces(text, cont)
}

export function isPlain(run: Run): boolean {
  for (const key in run) if (key !== 't') return false
  return true
}

// Only runs of spaces that could collapse or vanish: at either end of the text or of a line, and two or more.
const SPACES = new RegExp(`^ +| {2,}|(?<=${SOFT}) +| +(?=${SOFT}|$)`, 'g')

/**
 * The text with some of its spaces held, so that each one typed keeps its place on the paper. Those left between the
 * held ones stay places where a line may break. The first space of a continuation is the one the page broke at, and
 * vanishes.
 */
function holdSpaces(text: string, cont: boolean): string {
  return text.replace(SPACES, (run, at: number) => {
    const end = at + run.length
    const head = at === 0 ? !cont : text[at - 1] === SOFT
    const tail = end === text.length || text[end] === SOFT
    let held = ''
    for (let p = 0; p < run.length; p++) held += (tail && p === run.length - 1) || (head ? p % 2 === 0 : p % 2 === 1) ? HOLD : ' '
    return held
  })
}

/** Appends a text with its soft line breaks and its addresses. */
function putText(node: HTMLElement, text: string): void {
  if (!text.includes(SOFT)) return putWeb(node, text)
  text.split(SOFT).forEach((part, at) => {
    if (at) node.append(el('br'))
    putWeb(node, at ? SOFT_HOLD + part : part)
  })
}

/** What runs on like this is no word, and is drawn more simply. Scripts further on in the table write without spaces, and break all the same. */
const ENDLESS = /[!-\u0dff]{300,}/g

function putWords(node: HTMLElement, text: string): void {
  let from = 0
  for (const { 0: found, index } of text.length < 300 ? [] : text.matchAll(ENDLESS)) {
    if (index > from) node.append(text.slice(from, index))
    const part = el('span', 'endless')
    part.append(found)
    node.append(part)
    from = index + found.length
  }
  if (from < text.length) node.append(from ? text.slice(from) : text)
}

/** What every address holds: most texts have none, and are searched far sooner for this. */
const MAYBE_WEB = /@|:\/\/|www\./i

function putWeb(node: HTMLElement, text: string): void {
  if (!text) return
  if (!MAYBE_WEB.test(text)) return putWords(node, text)
  let from = 0
  for (const { 0: found, index } of text.matchAll(WEB)) {
    if (index > from) putWords(node, text.slice(from, index))
    const link = el('span', 'weblink')
    const url = hrefOf(found)
    link.dataset.href = url
    link.dataset.tip = t('desk.weblink', { url })
    putWords(link, found)
    node.append(link)
    from = index + found.length
  }
  if (from < text.length) putWords(node, from ? text.slice(from) : text)
}

/** One run with its marks. `text` is the run's own with its spaces held. */
export function runNode(run: Run, text: string, drawing: Drawing): HTMLElement {
  const node = run.j && drawing.linked?.has(run.j) ? el('a') : el('span')
  if (node instanceof HTMLAnchorElement) node.setAttribute('href', `#${encodeURIComponent(run.j!)}`)
  putText(node, text)
  for (const [mark, name] of MARK_CLASS) if (run[mark]) node.classList.add(name)
  const family = run.f ? faceOf(run.f) : null
  if (family) node.style.fontFamily = family
  if (run.s) node.style.fontSize = `${run.s}pt`
  if (run.l) node.lang = run.l
  if (run.m) {
    node.classList.add('mark-m')
    node.dataset.m = run.m
  }
  if (run.c) node.dataset.c = run.c
  if (run.n) node.dataset.tie = run.n
  if (run.m || run.c || run.n) colour(node)
  if (run.j) {
    node.classList.add('chapterlink')
    node.dataset.chapter = run.j
    if (run.x) node.classList.add('aside')
    node.dataset.tip = t(run.x ? 'desk.chapterlink.aside' : 'desk.chapterlink')
  }
  if (run.o) anchor(node, run.o, drawing)
  const kind = elementKeyOf(run)
  if (kind) drawElement(node, kind, elementIdOf(run)!, drawing)
  return node
}

function anchor(node: HTMLElement, id: string, drawing: Drawing): void {
  node.dataset.foot = id
  node.dataset.element = id
  elementHostMark(node, FOOT_KIND)
  if (citeInline(id, drawing)) {
    node.classList.add('citemark')
    node.dataset.cite = drawing.citeTexts.get(id)
    return
  }
  node.classList.add('footmark')
  const number = drawing.footNumbers.get(id)
  if (number) node.dataset.num = String(number)
}

/** Lays a node's colours as the mode shows them. On a highlighter, which stays light, the ink stays as chosen. */
function colour(node: HTMLElement): void {
  const { m, c, tie } = node.dataset
  if (m) node.style.background = markShown(m)
  if (c) node.style.color = m ? c : inkShown(c)
  const ink = tie ? slots.noteInk?.(tie) : null
  if (!ink) return
  node.classList.add('tie')
  node.style.setProperty('--tie', markShown(ink))
}

/** Colours everything drawn below a node again after a change of light and dark mode; no line moves. */
export function inkAgain(root: ParentNode): void {
  for (const node of root.querySelectorAll<HTMLElement>('[data-c], [data-m], .tie')) {
    // The notes may have laid a ground of their own on a tie.
    const ground = node.classList.contains('tie') && !node.dataset.m && node.style.backgroundColor
    colour(node)
    if (ground) node.style.backgroundColor = node.style.getPropertyValue('--tie')
  }
}
