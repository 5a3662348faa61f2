import {
  ANCHOR, CELL, cleanElement, COLOUR, COLS_BASE, COLS_MOST, DEPTH_MOST, IMAGE_HOME, IMAGE_NAME, RATIO, SOFT, sourceOf, TAG, widthOf,
  type Block, type Form, type Json, type Marks,
} from '../../../common/editor'
import { readSize } from '../../../common/sizes'
import { faceOf } from '../../page'
import { state } from '../../working'
import { PAINT } from './writing'

// What pasting reads: markup of any program, or plain text, cut down to what a chapter holds. The looks of a foreign
// document stay outside; colours, typefaces and sizes come back only out of this program's own attributes.

export interface PastedRun {
  t: string
  /** All it carries; absent on plain text, which is written as its surroundings are. */
  marks?: Marks
  element?: { kind: string; data?: Json; alt?: string }
  /** The footnote it anchors, copied in this window. */
  foot?: string
}

/** A paragraph to be. Plain text says no `form`, since it cannot know; markup always does, with '' for running text. */
export interface Pasted extends Pick<Block, 'depth' | 'done' | 'cols' | 'rule' | 'ratio' | 'width' | 'source' | 'image'> {
  form?: Form | ''
  /** The file of a picture of the open project. */
  file?: string
  /** The language its quotation marks are set in, where that is known to be another than the one around. */
  tongue?: string
  runs: PastedRun[]
}

/** Elements that hold no text, with all that is in them. */
const SKIPPED = new Set(['head', 'style', 'script', 'noscript', 'title', 'meta', 'link', 'svg', 'template', 'input', 'xml'])
/** Word processors add some of their own, named with a colon. Most hold a blank that is none, a few a word of the sentence. */
const isFiller = (element: Element) => element.localName.includes(':') && !element.textContent?.trim()
const ENDS_PARAGRAPH = new Set([
  'p', 'div', 'li', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'blockquote', 'pre', 'table', 'tr', 'td', 'th', 'dt', 'dd', 'dl', 'ul', 'ol', 'figcaption', 'address',
  'section', 'article', 'main', 'aside', 'header', 'footer', 'hr', 'caption',
])
const HEADINGS: Readonly<Record<string, Form>> = { h1: 'h1', h2: 'h2', h3: 'h3', h4: 'h3', h5: 'h3', h6: 'h3' }

const BY_NAME: Readonly<Record<string, 'b' | 'i' | 'u' | 'd'>> = {
  b: 'b', strong: 'b', i: 'i', em: 'i', cite: 'i', u: 'u', ins: 'u', s: 'd', strike: 'd', del: 'd',
}
/**
 * A style is read as the text it is: a document that was never shown has no computed one. Word processors have properties of
 * their own that end in the same names and say something else.
 */
const BY_STYLE = {
  b: /(?<![\w-])font-weight:\s*(?:bold|bolder|[6-9]\d\d)/i,
  i: /(?<![\w-])font-style:\s*(?:italic|oblique)/i,
  u: /(?<![\w-])text-decoration[\w-]*:[^;]*underline/i,
  d: /(?<![\w-])text-decoration[\w-]*:[^;]*line-through/i,
} as const
/** The same taken back by the element that gives it: some programs wrap all they copy in a bold that is none. */
const NOT_BY_STYLE = {
  b: /(?<![\w-])font-weight:\s*(?:normal|[1-5]\d\d)/i,
  i: /(?<![\w-])font-style:\s*normal/i,
  u: /(?<![\w-])text-decoration[\w-]*:\s*none/i,
  d: /(?<![\w-])text-decoration[\w-]*:\s*none/i,
} as const

/** How a word processor says that a paragraph is a list's point, and how deep; the sign in front of it is text that it marks so. */
const OUTSIDE_LIST = /(?<![\w-])mso-list:\s*l\d+\s+level(\d+)/i
const OUTSIDE_SIGN = /(?<![\w-])mso-list:\s*ignore/i
/** A sign that counts, as in "1." or "b)". */
const COUNTS = /\d|[.)]$/
/** No program writes a longer style. One without end would be searched without end. */
const STYLE_MOST = 4000
const styleOf = (element: Element) => element.getAttribute('style')?.slice(0, STYLE_MOST) ?? ''

interface Policy { createHTML(markup: string): string }
declare const trustedTypes: { createPolicy(name: string, rules: Policy): Policy } | undefined
const asIs: Policy = { createHTML: markup => markup }
/** The one way text becomes markup in this program: into a document of its own in which nothing runs or loads. */
const READ = typeof trustedTypes === 'undefined' ? asIs : trustedTypes.createPolicy('clipdoc', asIs)

/** The marks in force inside an element: those around it and its own. Nothing ever takes one away. */
function marksIn(element: Element, around: Marks, own: boolean): Marks {
  const marks: Marks = { ...around }
  const named = BY_NAME[element.localName]
  const style = styleOf(element)
  if (named && !NOT_BY_STYLE[named].test(style)) marks[named] = true
  for (const mark of ['b', 'i', 'u', 'd'] as const) if (BY_STYLE[mark].test(style)) marks[mark] = true
  for (const mark of ['c', 'm'] as const) {
    const colour = element.getAttribute(PAINT[mark][1])
    if (colour && COLOUR.test(colour)) marks[mark] = colour
  }
  const face = element.getAttribute('data-face')
  if (face && faceOf(face)) marks.f = face
  const size = readSize(element.getAttribute('data-size') ?? '')
  if (size !== null) marks.s = size
  const chapter = element.getAttribute('data-chapter')
  if (chapter) marks.j = chapter
  const language = own && element.getAttribute('lang')
  if (language && TAG.test(language)) marks.l = language
  const note = own && element.getAttribute('data-tie')
  if (note) marks.n = note
  return marks
}

const isTask = (item: Element) =>
  item.hasAttribute('data-todo') || item.classList.contains('task-list-item') || item.querySelector('input[type="checkbox"]') !== null
const isDone = (item: Element) =>
  item.getAttribute('data-todo') === 'done' || item.querySelector('input[type="checkbox"][checked]') !== null

/** The end of a text behind which a blank says nothing. */
const LINE_HEAD = new RegExp(`(?:^|[ ${SOFT}${CELL}])$`)

/** The lines of this program's own markup. What stands between them only parts them. */
const OWN_LINES = new Set(['p', 'li', 'h1', 'h2', 'h3'])
const OWN_FRAMES = new Set(['body', 'ul', 'ol'])

/** The point that a paragraph outside of every list is all the same. */
function outsideList(element: Element): Partial<Pasted> | null {
  const [, level] = OUTSIDE_LIST.exec(styleOf(element)) ?? []
  if (!level) return null
  const sign = [...element.querySelectorAll('span')].find(span => OUTSIDE_SIGN.test(styleOf(span)))?.textContent?.trim() ?? ''
  const depth = Math.min(Number(level) - 1, DEPTH_MOST)
  return { form: COUNTS.test(sign) ? 'ol' : 'ul', ...(depth > 0 ? { depth } : {}) }
}

/** The paragraphs that markup holds. What this program copied itself (`own`) is read to the letter, with its blanks and blank lines. */
export function pastedBlocks(markup: string, own = false): Pasted[] {
  const { body } = new DOMParser().parseFromString(READ.createHTML(markup), 'text/html')
  const blocks: Pasted[] = []
  let runs: PastedRun[] = []
  let shape: Partial<Pasted> = {}
  const lists: ('ul' | 'ol')[] = []
  let quotes = 0
  let inCell = false

  function finish(isLine = false): void {
    if (inCell) {
      const last = runs.at(-1)
      if (last && last.t !== CELL && !last.t.endsWith(SOFT)) runs.push({ t: SOFT, marks: {} })
      return
    }
    if (isLine || /[^\s]/.test(runs.map(run => run.t).join(''))) {
      trimEnd()
      blocks.push({ form: quotes ? 'quote' : '', ...shape, runs: runs.filter(run => run.t) })
    }
    runs = []
    shape = {}
  }

  /** A line's last blank and its last break are not shown where they come from. */
  function trimEnd(): void {
    if (own) return
    while (runs.at(-1)?.t === SOFT) runs.pop()
    const last = runs.at(-1)
    if (last) last.t = last.t.replace(/[ \t]+$/, '')
  }

  /** A paragraph that is something other than text. Out of a cell it stands in front of the table. */
  function alone(block: Omit<Pasted, 'runs' | 'form'>): void {
    finish()
    blocks.push({ form: '', ...block, runs: [{ t: '', marks: {} }] })
  }

  function walk(parent: Element, marks: Marks): void {
    for (const node of parent.childNodes) {
      if (node.nodeType === Node.ELEMENT_NODE) enter(node as Element, marks)
      else if (node.nodeType !== Node.TEXT_NODE) continue
      else if (!own) write(node.nodeValue!, marks)
      else if (!OWN_FRAMES.has(parent.localName)) runs.push({ t: node.nodeValue!, marks })
    }
  }

  function write(raw: string, marks: Marks): void {
    let t = raw.replace(/[ \t\r\n\f]+/g, ' ')
    // Blanks that meet across two elements are one, and a line begins with none.
    if (LINE_HEAD.test(runs.at(-1)?.t ?? '')) t = t.replace(/^ /, '')
    if (t) runs.push({ t, marks })
  }

  function enter(element: Element, marks: Marks): void {
    const name = element.localName
    if (SKIPPED.has(name) || isFiller(element) || OUTSIDE_SIGN.test(styleOf(element))) return
    if (name === 'br') return void runs.push({ t: SOFT, marks })
    if (element.hasAttribute('data-element')) {
      const read = elementIn(element)
      if (read) runs.push({ t: ANCHOR, marks, element: read })
      return
    }
    const foot = own && element.getAttribute('data-foot')
    if (foot) return void runs.push({ t: ANCHOR, marks, foot })
    if (name === 'hr') return alone({ rule: true })
    if (name === 'img') {
      const picture = pictureIn(element)
      if (picture) alone(picture)
      return
    }
    if (name === 'table' && !inCell) return readTable(element, marks)
    if (!ENDS_PARAGRAPH.has(name)) return walk(element, marksIn(element, marks, own))

    finish()
    const isList = name === 'ul' || name === 'ol'
    if (isList) lists.push(name)
    else if (name === 'blockquote') quotes++
    else if (!inCell) shape = shapeOf(element) ?? shape
    walk(element, marks)
    if (isList) lists.pop()
    else if (name === 'blockquote') quotes--
    finish(own && OWN_LINES.has(name))
  }

  /** What the next paragraph is, where an element says so. */
  function shapeOf(element: Element): Partial<Pasted> | null {
    const heading = HEADINGS[element.localName]
    if (heading) return { form: heading }
    const item = element.localName === 'li' ? element : element.parentElement?.closest('li')
    // The paragraphs of an item are points as it is one; a browser writes every list so.
    if (!item || !lists.length || !body.contains(item)) return outsideList(element)
    const depth = Math.min(lists.length - 1, DEPTH_MOST)
    const task = isTask(item)
    return { form: task ? 'todo' : lists.at(-1), ...(depth ? { depth } : {}), ...(task && isDone(item) ? { done: true } : {}) }
  }

  function readTable(element: Element, marks: Marks): void {
    finish()
    const inside = <E extends Element>(selector: string, of: Element) => [...of.querySelectorAll<E>(selector)].filter(one => one.closest('table') === element)
    const rows = inside<HTMLTableRowElement>('tr', element).map(row => inside('td, th', row).filter(cell => cell.closest('tr') === row))
    const cols = Math.min(COLS_MOST, Math.max(1, ...rows.map(row => row.length)))
    shape = { form: 'table', ...(cols === COLS_BASE ? {} : { cols }) }
    inCell = true
    rows.forEach((row, index) => {
      for (let col = 0; col < cols; col++) {
        if (index || col) runs.push({ t: CELL, marks: {} })
        if (row[col]) walk(row[col], marks)
        trimEnd()
      }
    })
    inCell = false
    finish()
  }

  walk(body, {})
  finish()
  return blocks
}

function elementIn(element: Element): PastedRun['element'] | null {
  const said = element.getAttribute('data-data')
  let data: Json | undefined
  try {
    if (said !== null) data = JSON.parse(said) as Json
  } catch {
    return null
  }
  const entry = cleanElement({ id: 'clip', kind: element.getAttribute('data-element'), data, alt: element.getAttribute('data-alt') ?? '' }, new Set())
  return entry && { kind: entry.kind, data: entry.data, alt: entry.alt }
}

/** A picture of the open project. Any page may have written the markup, so its path must lead there and nowhere else. */
function pictureIn(image: Element): Omit<Pasted, 'runs' | 'form'> | null {
  const file = image.getAttribute('data-file') ?? ''
  const parts = file.split(/[/\\]/)
  const dir = state.project?.dir
  if (!dir || !file.startsWith(dir) || !/[/\\]/.test(file[dir.length] ?? '') || parts.includes('..')) return null
  if (parts.at(-2) !== IMAGE_HOME || !IMAGE_NAME.test(parts.at(-1)!)) return null
  const ratio = image.getAttribute('data-ratio') ?? ''
  const width = Number(image.getAttribute('data-width'))
  const source = sourceOf(image.getAttribute('data-source'))
  return { file, ...(RATIO.test(ratio) ? { ratio } : {}), ...(widthOf({ width }) === null ? {} : { width }), ...(source ? { source } : {}) }
}

/** The paragraphs of plain text: its lines, without the blank ones. */
export const plainBlocks = (text: string): Pasted[] =>
  text.split(/\r\n|\r|\n/).filter(line => line.trim()).map(t => ({ runs: [{ t }] }))
