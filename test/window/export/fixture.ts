// The hidden page that pours a book, over chapters and pictures that a test hands in.
import { answers, hear, told } from '../page/standin'
import type { Doc } from '../../../src/common/editor'
import type { Poured, PourSpec } from '../../../src/common/export'
import { shippedFaces } from '../../../src/common/faces'
import '../../../src/window/export/main'
import { faultsOn } from '../pour/reading'

document.body.className = 'exportpage'
answers['fonts.list'] = answers['editor.names'] = answers['editor.running'] = () => []
answers['fonts.entries'] = () => shippedFaces()

/** Pours a book; a chapter without a document does not read, and a picture without bytes is gone. */
async function pour(spec: PourSpec, docs: Record<string, Doc>, pictures: Record<string, string> = {}): Promise<Poured> {
  answers['manuscript.chapter'] = (_dir, id) => docs[id] ? { doc: docs[id] } : { error: { code: 'unreadable' } }
  answers['books.picture'] = (_dir, name) => pictures[name] ? { address: `data:image/png;base64,${pictures[name]}`, size: { width: 1, height: 1 } } : null
  document.querySelector('.stack')!.replaceChildren()
  told.length = 0
  hear('export.onPour', spec)
  for (;;) {
    const answer = told.find(([kind]) => kind === 'export.poured')
    if (answer) return answer[1] as Poured
    await new Promise(done => setTimeout(done, 10))
  }
}

/** A sheet as a reader finds it: the figure at its foot, and what the rows of a list on it say of pages. */
interface Seen { kind: string; folio: string; head: string; rows: [title: string, page: string][] }

function seen(): Seen[] {
  return [...document.querySelectorAll<HTMLElement>('.stack > .sheet')].map(sheet => ({
    kind: ['titlepage', 'contents', 'opens', 'vakat', 'bibliography'].find(kind => sheet.classList.contains(kind)) ?? '',
    folio: sheet.dataset.folio!,
    head: sheet.querySelector('.runhead')?.textContent ?? '',
    rows: [...sheet.querySelectorAll('.crow')].map(row => [row.querySelector('.cname')!.textContent!, row.querySelector('.cpage')!.textContent!]),
  }))
}

/** Whatever does not hold of any book: a row that names another page than its link leads to, a name that runs on under its number, a line that is cut off, two marks of one place. */
function faults(): string[] {
  const folios = seen().map(({ folio }) => folio)
  const sheets = [...document.querySelectorAll<HTMLElement>('.stack > .sheet')]
  const rows = [...document.querySelectorAll<HTMLAnchorElement>('.crow')].flatMap(row => {
    const target = document.getElementById(decodeURIComponent(row.hash.slice(1)))
    const shows = target ? folios[sheets.indexOf(target.closest<HTMLElement>('.sheet')!)] : 'nothing'
    const name = document.createRange()
    name.selectNodeContents(row.querySelector('.cname')!.lastChild!)
    if (new Set([...name.getClientRects()].map(({ left }) => Math.round(left))).size > 1) return [`the lines of ${row.textContent} begin at two places`]
    return shows === row.querySelector('.cpage')!.textContent ? [] : [`${row.textContent} leads to ${shows}`]
  })
  const cut = sheets.flatMap((sheet, at) => {
    const body = sheet.querySelector<HTMLElement>(':scope > .sheet-body')
    const last = body?.lastElementChild
    return last && last.getBoundingClientRect().bottom > body.getBoundingClientRect().bottom + 1 ? [`sheet ${at + 1} is cut off`] : []
  })
  const ids = [...document.querySelectorAll('.stack [id]')].map(({ id }) => id)
  return [...rows, ...cut, ...ids.filter((id, at) => ids.indexOf(id) < at)]
}

/** What is wrong with the text of a chapter, by its place in the book. */
function faultsIn(doc: Doc, place: number): string[] {
  const sheets = [...document.querySelectorAll<HTMLElement>('.stack > .sheet:not(.vakat)')]
  const [from, to] = sheets.flatMap((sheet, at) => sheet.classList.contains('opens') ? [at] : []).slice(place)
  return faultsOn(doc, sheets.slice(from, to))
}

const marks = () => [...document.querySelectorAll('.bookmark')].map(mark => mark.textContent)

Object.assign(window, { pour, seen, faults, faultsIn, marks })
