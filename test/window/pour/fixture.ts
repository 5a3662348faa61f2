// A page that pours chapters as the desk and the export do: a stack with a volume's typesetting on it, its faces
// loaded, the registers set, the head drawn, then sheet after sheet.
import { blockText, footOrderOf, type Doc, type Place } from '../../../src/common/editor'
import { typesetInto } from '../../../src/common/typeset'
import { kindDefault, kindOf, pageMm } from '../../../src/common/volume'
import * as pour from '../../../src/window/pour'

export interface Volume { kind?: string; pageFormat?: string; typeset?: Record<string, string | number | boolean>; chapterHead?: string; paragraphs?: string; pageNumbers?: string; title?: string }
export interface Chapter { title: string; number?: number }

const FACES: Record<string, string> = { merriweather: "'Merriweather', serif", ebgaramond: "'EB Garamond', serif", literata: "'Literata', serif", lato: "'Lato', sans-serif", tinos: "'Tinos', serif", courierprime: "'Courier Prime', monospace" }

async function lay(doc: Doc, volume: Volume, chapter: Chapter) {
  document.body.replaceChildren()
  document.body.style.margin = '0'
  pour.fillSlots({ faceOf: id => FACES[id] ?? null })
  const stack = document.createElement('div')
  stack.className = 'stack'
  const [width, height] = pageMm(volume)
  stack.style.setProperty('--page-width', `${width}mm`)
  stack.style.setProperty('--page-height', `${height}mm`)
  stack.style.setProperty('counter-reset', 'sheet')
  const now = typesetInto(stack, volume.typeset, volume.kind, width, {
    own: { paragraphs: volume.paragraphs ?? kindDefault(volume, 'paragraphs'), chapterHead: volume.chapterHead ?? 'title', countStyle: 'plain', pageNumbers: volume.pageNumbers ?? kindDefault(volume, 'pageNumbers') },
    face: id => FACES[id] ?? null,
  })
  document.body.append(stack)
  pour.imagesFrom('/pictures')
  pour.footsFrom(footOrderOf(doc, true))
  pour.citesFrom(new Map())
  pour.elementsFrom(doc)
  pour.outlineFrom(chapter.number ?? 1, doc.blocks, now.outlineFigures === true)
  const body = pour.newSheetIn(stack)
  body.parentElement!.classList.add('opens')
  pour.headInto(body.parentElement!, chapter, { kind: kindOf(volume), chapterHead: volume.chapterHead, countStyle: 'plain' })
  await pour.loadFaces([doc], body)
  return { stack, body, now }
}

/** Pours a chapter whole; answers what a reader of the sheets finds on them. */
async function pourWhole(doc: Doc, volume: Volume = {}, chapter: Chapter = { title: 'Der Morgen' }) {
  const { stack, body, now } = await lay(doc, volume, chapter)
  const places: [Place, Place][] = []
  pour.pourChapter(doc, body, () => pour.newSheetIn(stack), now.orphans === true, (filled, from, to) => {
    places.push([from, to])
    const sheet = filled.parentElement!
    const index = places.length
    if (index > 1) pour.runheadInto(sheet, now.runhead, chapter.title, volume.title ?? 'Das Buch', index % 2 === 0)
  })
  return { sheets: stack.childElementCount, places, turns: { ...pour.footTurns } }
}

const tools = { pour, lay, pourWhole, blockText }
declare global { interface Window { t: typeof tools } }
window.t = tools
