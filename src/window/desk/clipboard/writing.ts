import {
  ANCHOR, blockText, CELL, clamp, COLOUR, elementIdOf, elementKeyOf, elementOf, IMAGE_HOME, listShape, order, SOFT, sliceRuns, sourceOf, tableGrid,
  TAG, text, widthOf, type Block, type Doc, type Place, type Run,
} from '../../../common/editor'
import { elementPlain } from '../../../common/elements'
import { readSize } from '../../../common/sizes'
import { faceOf } from '../../page'
import { state } from '../../working'
import { desk } from '../state'

// What copying writes: a range of the chapter in force as markup, which other programs read as formatting and this one
// reads back, and as plain text for everything else. Nothing else of the program's own goes onto the clipboard.

/** The marks that travel as elements, from the innermost to the outermost. */
const TAGS = { b: 'strong', i: 'em', u: 'u', d: 's' } as const
/** The colours a run carries: how other programs are told, and the attribute they come back from. */
export const PAINT = { c: ['color', 'data-ink'], m: ['background-color', 'data-mark'] } as const
const LIST_TAGS = { ul: 'ul', todo: 'ul', ol: 'ol' } as const

const ENTITIES: Readonly<Record<string, string>> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }
const plain = (value: string) => value.replace(/[&<>]/g, sign => ENTITIES[sign])
const attribute = (name: string, value: unknown) => ` ${name}="${String(value).replace(/[&<>"]/g, sign => ENTITIES[sign])}"`

/** The path of a picture of the open volume as the system names it; '' without a volume. */
const pictureFile = (name: string): string => state.book ? `${state.book.dir}/${IMAGE_HOME}/${name}` : ''

/** The address by which other programs find a file. */
function fileAddress(path: string): string {
  const parts = path.replaceAll('\\', '/').split('/').map(part => /^[A-Za-z]:$/.test(part) ? part : encodeURIComponent(part)).join('/')
  return path && `file://${parts.startsWith('/') ? '' : '/'}${parts}`
}

/**
 * The markup of the range between two places, the first not behind the second. `noted` is for this window's own memory, where
 * footnotes and note cards are found again by their ids.
 */
export function clipHtml(a: Place, b: Place, noted = false): string {
  const doc = desk.view.openDoc!
  const blocks = doc.blocks.slice(a[0], b[0] + 1)
  const { steps, tail } = listShape(blocks)
  const lines: string[] = []
  const open: string[] = []
  const shut = (count: number) => { while (count--) lines.push(`</${open.pop()}>`) }
  blocks.forEach((block, index) => {
    const length = blockText(block).length
    const from = index ? 0 : a[1]
    const to = index === blocks.length - 1 ? b[1] : length
    shut(steps[index].shut)
    for (const list of steps[index].open) {
      open.push(LIST_TAGS[list])
      lines.push(`<${LIST_TAGS[list]}>`)
    }
    lines.push(paragraph(doc, block, sliceRuns(block.runs, from, to), from === 0 && to === length, noted))
  })
  shut(tail)
  return lines.join('\n')
}

function paragraph(doc: Doc, block: Block, runs: readonly Run[], whole: boolean, noted: boolean): string {
  const body = () => runs.map(run => runMarkup(doc, run, noted)).join('')
  const { form } = block
  if (block.image) return picture(block)
  if (block.rule) return '<hr>'
  if (form === 'table') return whole ? table(doc, block, noted) : `<p>${body().replaceAll(CELL, ' ')}</p>`
  if (form === 'todo') return `<li data-todo="${block.done ? 'done' : 'open'}">${body()}</li>`
  if (form === 'ul' || form === 'ol') return `<li>${body()}</li>`
  if (form === 'quote') return `<blockquote><p>${body()}</p></blockquote>`
  return `<${form ?? 'p'}>${body()}</${form ?? 'p'}>`
}

function table(doc: Doc, block: Block, noted: boolean): string {
  const rows = tableGrid(block).map((row, index) => {
    const tag = index ? 'td' : 'th'
    return `<tr>${row.map(cell => `<${tag}>${cell.map(run => runMarkup(doc, run, noted)).join('')}</${tag}>`).join('')}</tr>`
  })
  return `<table>${rows.join('')}</table>`
}

function picture(block: Block): string {
  const file = pictureFile(block.image!)
  return `<img${[
    attribute('src', fileAddress(file)), attribute('alt', ''), file && attribute('data-file', file),
    block.ratio ? attribute('data-ratio', block.ratio) : '',
    widthOf(block) === null ? '' : attribute('data-width', block.width),
    sourceOf(block.source) ? attribute('data-source', sourceOf(block.source)) : '',
  ].join('')}>`
}

function runMarkup(doc: Doc, run: Run, noted: boolean): string {
  if (noted && run.o) return `<span${attribute('data-foot', run.o)}></span>`
  if (elementKeyOf(run)) {
    const entry = elementOf(doc, elementIdOf(run)!)
    if (!entry) return ''
    const data = entry.data === undefined ? '' : attribute('data-data', JSON.stringify(entry.data))
    return `<span${attribute('data-element', entry.kind)}${data}${entry.alt ? attribute('data-alt', entry.alt) : ''}>${plain(elementPlain(entry))}</span>`
  }
  // Other programs get no footnote, and so not the character that anchors it either.
  let body = plain(run.t.replaceAll(ANCHOR, '')).replaceAll(SOFT, '<br>')
  if (!body) return ''
  for (const [mark, tag] of Object.entries(TAGS)) if (run[mark as keyof typeof TAGS]) body = `<${tag}>${body}</${tag}>`
  const looks = looksOf(run) + (noted && run.n ? attribute('data-tie', run.n) : '')
  if (run.j) return `<a${attribute('data-chapter', run.j)}${looks}>${body}</a>`
  return looks ? `<span${looks}>${body}</span>` : body
}

function looksOf(run: Run): string {
  const paints = (Object.keys(PAINT) as (keyof typeof PAINT)[]).filter(mark => COLOUR.test(run[mark] ?? ''))
  const size = readSize(run.s)
  return [
    TAG.test(run.l ?? '') ? attribute('lang', run.l) : '',
    ...paints.map(mark => attribute(PAINT[mark][1], run[mark])),
    paints.length ? attribute('style', paints.map(mark => `${PAINT[mark][0]}:${run[mark]}`).join(';')) : '',
    run.f && faceOf(run.f) ? attribute('data-face', run.f) : '',
    size === null ? '' : attribute('data-size', size),
  ].join('')
}

/** What the anchors between two places are called, in reading order; a footnote's is ''. */
function clipAnchors(a: Place, b: Place): string[] {
  const doc = desk.view.openDoc!
  const [from, to] = order(clamp(doc, a), clamp(doc, b))
  return doc.blocks.slice(from[0], to[0] + 1).flatMap((block, index) => {
    const runs = sliceRuns(block.runs, index ? 0 : from[1], from[0] + index === to[0] ? to[1] : Infinity)
    return runs.filter(({ t }) => t.includes(ANCHOR)).flatMap(run => {
      const id = elementIdOf(run)
      return [...run.t].filter(sign => sign === ANCHOR).map(() => id ? elementPlain(elementOf(doc, id)) : '')
    })
  })
}

/** The range as plain text: a picture gives its credit line, an element the words it is called by. */
export function clipText(a: Place, b: Place): string {
  const doc = desk.view.openDoc!
  const names = clipAnchors(a, b)
  let next = 0
  return text(doc, a, b).split('\n')
    .map((line, index) => line || (sourceOf(doc.blocks[a[0] + index].source) ?? ''))
    .join('\n')
    .replaceAll(SOFT, '\n').replaceAll(CELL, ' ').replaceAll(ANCHOR, () => names[next++] ?? '')
}
