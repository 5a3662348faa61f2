import { blockLength, type Place } from '../../../common/editor'
import { bodyOf, fillSheet, reach, sheetsOf } from '../sheets'
import { desk } from '../state'
import { applyEdit, cursorPlace, holdCaretStill, oneStep, PIECE, sheetAt, shifted } from '../writing'

// Blank sheets. They are nothing but empty paragraphs, as many as an author would make with Enter until a fresh sheet stands
// empty, and they move with the text like all others. How many that takes is measured on the paper.

/** The paragraph in front of which a blank sheet above or below another one goes. No paragraph is parted for it. */
export function breakPlace(sheet: number, below: boolean): number | null {
  const { openDoc, pages: { [sheet]: page } } = desk.view
  if (!openDoc || !page) return null
  // A long chapter opened a moment ago may go on below the last sheet that stands, and has more of them then.
  if (below) reach(page.to)
  if (below && sheet === desk.view.pages.length - 1) return openDoc.blocks.length
  const [block, offset] = below ? page.to : page.from
  return offset ? block + 1 : block
}

interface Rows { step: number; room: number; rows: number }

const emptyLine = () => {
  const line = document.createElement('p')
  line.append(document.createElement('br'))
  return line
}

/** How far empty lines stand apart on a sheet, how high its text stands, in pixels of the window, and how many lines that holds. */
function sheetRows(body: HTMLElement): Rows | null {
  const lines = [emptyLine(), emptyLine()]
  body.append(...lines)
  const [first, second] = lines.map(line => line.getBoundingClientRect())
  const room = body.getBoundingClientRect().height
  for (const line of lines) line.remove()
  const step = second.top - first.top
  return step > 0 ? { step, room, rows: Math.max(1, 1 + Math.floor((room - first.height) / step)) } : null
}

/** A sheet's text without the chapter's head above it, where there is such a sheet. */
const plainBody = (fallback: HTMLElement): HTMLElement => {
  const sheet = sheetsOf(desk.view.stack).find(one => !one.querySelector(':scope > .chead'))
  return sheet?.querySelector<HTMLElement>(':scope > .sheet-body') ?? fallback
}

/** How many empty paragraphs make a blank sheet in front of a paragraph; 0 where the sheets cannot be measured. */
function blankLines(index: number): number {
  const { openDoc, stack } = desk.view
  const last = index === openDoc!.blocks.length
  const mark = last ? [...stack.querySelectorAll(PIECE)].at(-1) : stack.querySelector(`p[data-block="${index}"]`)
  const body = mark?.closest<HTMLElement>('.sheet-body')
  const plain = body && sheetRows(plainBody(body))
  const here = body && sheetRows(body)
  if (!plain || !here) return 0
  const { top, bottom } = mark!.getBoundingClientRect()
  const down = (last ? bottom : top) - body.getBoundingClientRect().top
  // At the head of a sheet there is nothing to fill up first.
  return down < here.step / 2 ? plain.rows : Math.max(0, Math.floor((here.room - down) / here.step)) + plain.rows
}

/** Lays a blank sheet in front of a paragraph. The caret keeps its letter and the desk stays where it is. */
export function layBlankSheet(index: number): void {
  const { view: { openDoc }, half } = desk
  const { blocks } = openDoc!
  // Far below what the author sees it may not be drawn yet.
  if (blocks[index]) fillSheet(sheetAt([index, 0]))
  const count = blankLines(index)
  if (!count) return
  const caret = cursorPlace()
  const at: Place = [index, 0]
  const behind: Place = [index + count, 0]
  const to = caret ? shifted(caret, at, behind) : behind
  const { scrollTop, scrollLeft } = half.desk
  holdCaretStill()
  oneStep(() => {
    const from: Place = blocks[index] ? at : [index - 1, blockLength(blocks[index - 1])]
    applyEdit(from, from, () => {
      blocks.splice(index, 0, ...Array.from({ length: count }, () => ({ runs: [{ t: '' }] })))
      return to
    })
    Object.assign(half.desk, { scrollTop, scrollLeft })
  }, caret ?? to)
}

/** The first and last paragraph of a sheet on which nothing stands; null for any other, and for a chapter's only text. */
export function blankSheet(sheet: number): [first: number, last: number] | null {
  const lines = [...bodyOf(sheet)?.querySelectorAll<HTMLElement>(PIECE) ?? []]
  if (!lines.length || lines.some(line => line.textContent || line.querySelector('.elementmark'))) return null
  const [first, last] = [lines[0], lines.at(-1)!].map(line => Number(line.dataset.block))
  return last - first + 1 === desk.view.openDoc!.blocks.length ? null : [first, last]
}
