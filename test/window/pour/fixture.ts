// A page that pours chapters as the desk and the export do: a stack with a volume's typesetting on it, its faces
// loaded, its drawing reckoned, the head drawn, then sheet after sheet.
import { blockText, endOf, footOrderOf, type Doc, type Place } from '../../../src/common/editor'
import { typesetInto } from '../../../src/common/typeset'
import { kindDefault, kindOf, pageMm } from '../../../src/common/volume'
import { setTexts } from '../../../src/window/page/texts'
import { faceOf } from '../../../src/window/page/userfaces'
import * as pour from '../../../src/window/pour'

export interface Volume { kind?: string; pageFormat?: string; pageSize?: number[]; countStyle?: string; typeset?: Record<string, string | number | boolean>; chapterHead?: string; paragraphs?: string; pageNumbers?: string; title?: string }
export interface Chapter { title: string; number?: number }

async function lay(doc: Doc, volume: Volume, chapter: Chapter) {
  setTexts(await (await fetch('/texts/de.json')).json(), 'de')
  document.body.replaceChildren()
  document.body.style.margin = '0'
  const stack = document.createElement('div')
  stack.className = 'stack'
  stack.lang = 'de-DE'
  const [width, height] = pageMm(volume)
  stack.style.setProperty('--page-width', `${width}mm`)
  stack.style.setProperty('--page-height', `${height}mm`)
  stack.style.setProperty('counter-reset', 'sheet')
  const now = typesetInto(stack, volume.typeset, volume.kind, width, {
    own: { paragraphs: volume.paragraphs ?? kindDefault(volume, 'paragraphs'), chapterHead: volume.chapterHead ?? 'title', countStyle: volume.countStyle ?? 'plain', pageNumbers: volume.pageNumbers ?? kindDefault(volume, 'pageNumbers') },
    face: faceOf,
  })
  document.body.append(stack)
  const drawing = pour.drawingOf(doc, { dir: '/volume', now }, { number: chapter.number ?? 1 }, new Map())
  const body = pour.newSheetIn(stack, drawing)
  await pour.loadFaces([doc], body, drawing.imageHome)
  body.parentElement!.classList.add('opens')
  pour.headInto(body.parentElement!, chapter, { kind: kindOf(volume), chapterHead: volume.chapterHead, countStyle: volume.countStyle })
  tools.drawing = drawing
  return { stack, body, now, drawing }
}

/** Pours a chapter whole; answers what a reader of the sheets finds on them. */
async function pourWhole(doc: Doc, volume: Volume = {}, chapter: Chapter = { title: 'Der Morgen' }) {
  const { stack, body, now, drawing } = await lay(doc, volume, chapter)
  const began = performance.now()
  const places: [Place, Place][] = []
  pour.pourChapter(doc, body, () => pour.newSheetIn(stack, drawing), drawing, (filled, from, to) => {
    places.push([from, to])
    const sheet = filled.parentElement!
    const index = places.length
    if (index > 1) pour.runheadInto(sheet, now.runhead, chapter.title, volume.title ?? 'Das Buch', index % 2 === 0)
  })
  return { sheets: stack.childElementCount, places, ms: performance.now() - began, turns: { ...pour.footTurns } }
}

/** The drawn text of a node as the chapter counts it: holds are passed over, and what stands for a space or a soft break is read as one. */
function drawnText(node: Node): string {
  const walker = document.createTreeWalker(node, NodeFilter.SHOW_TEXT)
  let text = ''
  while (walker.nextNode()) if (!pour.isHollow(walker.currentNode)) text += walker.currentNode.nodeValue
  return text
}

const readable = (text: string) => text.replaceAll('\u00A0', ' ').replaceAll('\u2028', '\u200B')

/**
 * Reads a poured chapter back off its sheets and tells everything that is missing, doubled, out of order or not seen
 * whole.
 */
function faultsOn(doc: Doc): string[] {
  const faults: string[] = []
  const read = doc.blocks.map(() => '')
  const seen = new Set<number>()
  const notes = new Map<string, string>()
  let last = 0
  document.querySelectorAll<HTMLElement>('.stack > .sheet').forEach((sheet, number) => {
    const body = sheet.querySelector<HTMLElement>(':scope > .sheet-body')!
    const box = sheet.querySelector<HTMLElement>(':scope > .footbox')
    const foot = body.getBoundingClientRect().bottom
    const tell = (fault: string) => faults.push(`sheet ${number + 1}: ${fault}`)
    const head = sheet.querySelector('.chead')
    if (!body.firstChild && !box?.firstChild && !head) tell('is empty')
    const paper = sheet.getBoundingClientRect()
    const below = parseFloat(getComputedStyle(sheet).paddingBottom)
    for (const words of head?.children ?? []) if (words.getBoundingClientRect().bottom > paper.bottom - below + 1 || words.getBoundingClientRect().top < paper.top) tell('the head is cut off')
    for (const line of body.children as HTMLCollectionOf<HTMLElement>) {
      const index = Number(line.dataset.block)
      const at = Number(line.dataset.at)
      if (index < last) tell(`paragraph ${index} stands behind ${last}`)
      last = index
      seen.add(index)
      if (line.getBoundingClientRect().bottom > foot + 1) tell(`paragraph ${index} is cut off by ${line.getBoundingClientRect().bottom - foot}px`)
      const sides = body.getBoundingClientRect()
      const texts = line.classList.contains('form-table') ? line.querySelectorAll('.cell') : [line]
      const range = document.createRange()
      for (const text of texts) {
        range.selectNodeContents(text)
        if (Array.from(range.getClientRects()).some(box => box.width && (box.right > sides.right + 4 || box.left < sides.left - (index ? 4 : 20)))) tell(`paragraph ${index} is wider than the sheet`)
      }
      if (doc.blocks[index].form === 'table') {
        for (const cell of line.querySelectorAll<HTMLElement>('.cell:not(.filler)')) {
          // One that goes on with the text of a cell overleaf has no separator before it.
          if (Number(cell.dataset.at) > read[index].length) read[index] += '\u001F'
          if (Number(cell.dataset.at) !== read[index].length) tell(`a cell of ${index} begins at ${cell.dataset.at}, not at ${read[index].length}`)
          read[index] += drawnText(cell)
        }
      } else {
        if (at !== read[index].length) tell(`paragraph ${index} goes on at ${at}, not at ${read[index].length}`)
        read[index] += drawnText(line)
      }
    }
    if (!box?.firstChild) return
    const top = box.getBoundingClientRect()
    const lowest = Math.max(0, ...Array.from(body.children, line => line.getBoundingClientRect().bottom))
    if (lowest > top.top + 1) tell(`text runs into the notes by ${lowest - top.top}px`)
    for (const line of box.children as HTMLCollectionOf<HTMLElement>) {
      const id = line.dataset.foot!
      const before = notes.get(id) ?? ''
      if (Number(line.dataset.at) !== before.length) tell(`note ${id} goes on at ${line.dataset.at}, not at ${before.length}`)
      if (line.getBoundingClientRect().bottom > top.bottom + 1) tell(`note ${id} is cut off`)
      notes.set(id, before + drawnText(line))
    }
  })
  doc.blocks.forEach((block, index) => {
    if (!seen.has(index)) faults.push(`paragraph ${index} stands on no sheet`)
    else if (readable(read[index]) !== readable(blockText(block))) faults.push(`paragraph ${index} reads ${JSON.stringify(read[index].slice(0, 80))}`)
  })
  const anchored = footOrderOf(doc, true)
  for (const { id, runs } of doc.footnotes) {
    if (!anchored.has(id)) continue
    if (readable(notes.get(id) ?? '(none)') !== readable(blockText({ runs: runs ?? [] }))) faults.push(`note ${id} reads ${JSON.stringify((notes.get(id) ?? '(none)').slice(-80))}`)
  }
  return faults
}

/** Where the lines of a drawn piece stand, from its top. */
function lineTops(line: HTMLElement): number[] {
  const range = document.createRange()
  range.selectNodeContents(line)
  return [...new Set(Array.from(range.getClientRects()).filter(box => box.width).map(box => Math.round(box.top)))]
}

const tools = { pour, endOf, lay, pourWhole, faultsOn, lineTops, doc: null! as Doc, drawing: pour.PLAIN, laid: null! as Awaited<ReturnType<typeof lay>> }
declare global { interface Window { t: typeof tools } }
window.t = tools
