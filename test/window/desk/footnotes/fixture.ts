import '../writing/fixture'
import type { Source } from '../../../../src/common/cite'
import { desk } from '../../../../src/window/desk/state'
import * as notes from '../../../../src/window/desk/footnotes'

const paged = window as any

export const SOURCES: Source[] = [
  { id: 'kranich', kind: 'book', authors: ['Kranich, Lotte'], year: '2019', title: 'Das Eis', publisher: 'Beck', place: 'München' },
  { id: 'holm', kind: 'article', authors: ['Holm, Pia', 'Öhler, Jan'], year: '2021', title: 'Zählung der Vögel am winterlichen See', journal: 'Poetica', volume: '12', pages: '3–19' },
  { id: 'amt', kind: 'online', publisher: 'Landesamt für Zählung', year: '2024', title: 'Der Bestand', url: 'https://www.example.org/bestand', retrieved: '2024-03-01' },
]
paged.sourcesNow = SOURCES
paged.answers['sources.list'] = () => structuredClone(paged.sourcesNow)
paged.answers['sources.usage'] = () => []

/** Each sheet of the chapter in force as an author reads it: its text with figures and citations, and what stands at its foot. */
function sheetsSaid(): string[] {
  const { stack, pages } = desk.view
  paged.sheets.drawSheets()
  return pages.map((_, index) => {
    const sheet = stack.children[index]
    const lines = [...sheet.querySelectorAll<HTMLElement>('.sheet-body > p[data-block]')].map(line => {
      const marks = [...line.querySelectorAll<HTMLElement>('.footmark, .citemark')].map(mark => mark.dataset.cite ?? mark.dataset.num ?? '·')
      return `${line.dataset.block}:${line.dataset.at} ${line.textContent!.slice(0, 12)}…${line.textContent!.length} ${marks.join(' ')}`
    })
    const feet = [...sheet.querySelectorAll<HTMLElement>('.footbox > .footline')].map(line => `${line.dataset.num ?? ''}@${line.dataset.at} ${line.textContent}`)
    return [...lines, '--', ...feet].join('\n')
  })
}

/** Waits until every sheet is measured; answers where the sheets differ from those of the same chapter poured afresh, '' for nowhere. */
async function strayed(): Promise<string> {
  const rest = async () => { while (!paged.sheets.settled()) await new Promise(done => setTimeout(done, 20)) }
  await rest()
  const said = sheetsSaid()
  paged.chapters.repaginate()
  await rest()
  const due = sheetsSaid()
  const at = due.findIndex((sheet, index) => sheet !== said[index])
  return at < 0 && due.length === said.length ? '' : `sheet ${at}\n${said[at]}\n======== instead of\n${due[at]}`
}

const caret = () => paged.caret() ?? [0, 0]
const sourceAt = (number: number) => SOURCES[number % SOURCES.length].id
/** What an author does to notes and citations, with two numbers for what is chosen. */
const acts: Record<string, (one: number, other: number) => void> = {
  foot: () => paged.rooms.footnotes.layFootnote(caret()),
  cite: one => notes.layCitation(caret(), sourceAt(one)),
  /** A few paragraphs go elsewhere by the clipboard. */
  move(one, other) {
    const { blocks } = desk.view.openDoc!
    const first = one % blocks.length
    const clip = (type: string, clipboardData: DataTransfer) => desk.view.stack.dispatchEvent(new ClipboardEvent(type, { clipboardData, bubbles: true, cancelable: true }))
    const held = new DataTransfer()
    desk.view.stack.focus({ preventScroll: true })
    paged.writing.setRange([first, 0], [Math.min(first + other % 3, blocks.length - 1), Infinity])
    clip('cut', held)
    paged.writing.setCursor([other % desk.view.openDoc!.blocks.length, 0])
    clip('paste', held)
  },
  swap(one, other) {
    const cites = desk.view.openDoc!.footnotes.filter(({ cite }) => cite)
    if (cites.length) notes.swapCite(cites[one % cites.length].id, sourceAt(other))
  },
}

Object.assign(window, {
  notes, acts, sheetsSaid, strayed,
  /** The notes at the feet of all sheets, each with its number. */
  feet: () => [...desk.view.stack.querySelectorAll<HTMLElement>('.footline')].map(line => `${line.dataset.num ?? ''} ${line.textContent}`.trim()),
})
