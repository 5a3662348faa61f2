// A page that pours chapters as the desk and the export do: a stack with a volume's typesetting on it, its faces
// loaded, its drawing reckoned, the head drawn, then sheet after sheet.
import { endOf, type Doc, type Place } from '../../../src/common/editor'
import { typesetInto } from '../../../src/common/typeset'
import { kindDefault, kindOf, pageMm } from '../../../src/common/volume'
import { setTexts } from '../../../src/window/page/texts'
import { faceOf } from '../../../src/window/page/userfaces'
import * as pour from '../../../src/window/pour'
import { faultsOn } from './reading'

export interface Volume { kind?: string; pageFormat?: string; pageSize?: number[]; countStyle?: string; typeset?: Record<string, string | number | boolean>; chapterHead?: string; paragraphs?: string; pageNumbers?: string; title?: string }
export interface Chapter { title: string; number?: number }

/**
 * Sets up the first sheet and stops before any text is poured, so that a caller can fill it by
 * itself or change the stack first.
 */
async function lay(doc: Doc, volume: Volume, chapter: Chapter) {
  setTexts(await (await fetch('/texts/de.json')).json(), 'de')
  // Sheets of an earlier call go here, so a search through the document finds those of the latest
  // chapter only.
  document.body.replaceChildren()
  document.body.style.margin = '0'
  const stack = document.createElement('div')
  stack.className = 'stack'
  stack.lang = 'de-DE'
  const [width, height] = pageMm(volume)
  stack.style.setProperty('--page-width', `${width}mm`)
  stack.style.setProperty('--page-height', `${height}mm`)
  // What the volume leaves open is filled in here: paragraphs and page numbers from the default of
  // its kind, the head with 'title', the counting with 'plain'.
  const now = typesetInto(stack, volume.typeset, volume.kind, width, {
    own: { paragraphs: volume.paragraphs ?? kindDefault(volume, 'paragraphs'), chapterHead: volume.chapterHead ?? 'title', countStyle: volume.countStyle ?? 'plain', pageNumbers: volume.pageNumbers ?? kindDefault(volume, 'pageNumbers') },
    face: faceOf,
  })
  document.body.append(stack)
  const drawing = pour.drawingOf(doc, { dir: '/volume', now }, { number: chapter.number ?? 1 }, new Map())
  const body = pour.newSheetIn(stack, drawing)
  // Awaited before the head is drawn and text is measured: a face that arrives later changes
  // widths and heights, and with them the places where sheets end.
  await pour.loadFaces([doc], body, drawing.imageHome)
  body.parentElement!.classList.add('opens')
  pour.headInto(body.parentElement!, chapter, { kind: kindOf(volume), chapterHead: volume.chapterHead, countStyle: volume.countStyle })
  // Kept on the shared tools so that a later call from the test can draw with the same settings.
  tools.drawing = drawing
  return { stack, body, now, drawing }
}

/** Pours a chapter whole; answers what a reader of the sheets finds on them. */
async function pourWhole(doc: Doc, volume: Volume = {}, chapter: Chapter = { title: 'Der Morgen' }) {
  const { stack, body, now, drawing } = await lay(doc, volume, chapter)
  // The clock starts after lay, so ms leaves out the fetching of texts and the loading of faces.
  const began = performance.now()
  const places: [Place, Place][] = []
  pour.pourChapter(doc, body, () => pour.newSheetIn(stack, drawing), drawing, (filled, from, to) => {
    places.push([from, to])
    const sheet = filled.parentElement!
    // Counts from 1, as the place was pushed just above. The first sheet gets no running head;
    // sheet 2 passes true as the last argument, sheet 3 false.
    const index = places.length
    if (index > 1) pour.runheadInto(sheet, now.runhead, chapter.title, volume.title ?? 'Das Buch', index % 2 === 0)
  })
  return { sheets: stack.childElementCount, places, ms: performance.now() - began, turns: { ...pour.footTurns } }
}

/** Where the lines of a drawn piece stand, from its top. */
function lineTops(line: HTMLElement): number[] {
  const range = document.createRange()
  range.selectNodeContents(line)
  return [...new Set(Array.from(range.getClientRects()).filter(box => box.width).map(box => Math.round(box.top)))]
}

/**
 * doc and laid are null until the measuring page sets them, and drawing is the plain one until lay
 * has run.
 */
const tools = { pour, endOf, lay, pourWhole, faultsOn, lineTops, doc: null! as Doc, drawing: pour.PLAIN, laid: null! as Awaited<ReturnType<typeof lay>> }
declare global { interface Window { t: typeof tools } }
// Functions that a test sends into the page find the tools under this name.
window.t = tools
