// Books by chance, and how each stands on the desk, in the count of its sheets and in print.
import type { Source } from '../../../src/common/cite'
import type { Doc } from '../../../src/common/editor'
import { shippedFaces } from '../../../src/common/faces'
import type { TreeChapter } from '../../../src/common/records'
import { uncounted } from '../../../src/common/tree'
import { everything } from '../../main/export/everything'
import { openSheet, type Sheet } from '../../kit/sheet'
import { openWindow } from '../desk/page'
import { dice, motley, words, type Dice } from '../pour/chapters'
import { anyVolume } from '../pour/volumes'
import { linesOnSheets } from './lines'

/**
 * The cast skips the check against Source. A chapter may also cite the id 'gone', which has no
 * entry in this list, so some citations lead to no source.
 */
const SOURCES = [
  { id: 'kranich', kind: 'book', authors: ['Kranich, Lotte'], year: '2019', title: 'Das Eis', publisher: 'Beck', place: 'München' },
  { id: 'holm', kind: 'article', authors: ['Holm, Pia', 'Öhler, Jan'], year: '2021', title: 'Zählung der Vögel am winterlichen See', journal: 'Poetica', volume: '12', pages: '3–19' },
] as unknown as Source[]
const FILES = Object.fromEntries(everything().pictures.map(({ name, data }) => [name, Buffer.from(data).toString('base64')]))
/**
 * The last name has no bytes in FILES, so both pages answer null for it and some books hold a
 * picture that is gone.
 */
const PICTURES = [...Object.keys(FILES), 'eeeeeeeeeeeeeeee.png']

/** A chapter of everything; here also citations, links, passages tied to a note of the author's, and pictures in their own proportion. */
function chapter(roll: Dice, length: number): Doc {
  const doc = motley(roll(1e9), 1 + roll(length))
  for (const block of doc.blocks) {
    if (block.image) {
      block.image = PICTURES[roll(PICTURES.length)]
      if (roll(2)) delete block.ratio
    } else if (!block.rule && !roll(8)) {
      // The length grows with each push, so the ids made here stay apart: with two footnotes there
      // already this is 'cite 2', the next one 'cite 3'. The run below carries the same id in o,
      // which ties its mark to the citation.
      const id = `cite ${doc.footnotes.length}`
      doc.footnotes.push({ id, cite: { source: ['kranich', 'holm', 'gone'][roll(3)], ...roll(2) && { page: '12' } } })
      block.runs.push({ t: '\uFFFC', o: id })
    } else if (!block.rule && !roll(5)) {
      block.runs.push({ t: ' siehe ' }, { t: words(roll, 1 + roll(5)), ...roll(2) ? { j: 'elsewhere' } : { n: 'tied' } }, { t: ` ${words(roll, roll(20))}` })
    }
  }
  // Stands in the chapter whether or not a passage above was tied to it, so n: 'tied' finds its
  // note.
  doc.notes.push({ id: 'tied', text: 'Stimmt das?', page: 0, x: 1.1, y: 0.1, colour: '#FFE08A' })
  return doc
}

export interface Book { record: object; docs: Doc[]; entries: Partial<TreeChapter>[] }

/** A volume of any format and typesetting with two chapters of any kind. The same seed makes the same book. */
export function chanceBook(seed: number, length: number): Book {
  // One row of rolls feeds the record, both chapters and the entries, in this order. A roll added
  // or moved shifts those that follow it, and a seed noted earlier then makes another book.
  const roll = dice(seed)
  const record = { ...anyVolume(roll), languages: [['de-DE', 'en-US'][roll(2)]] }
  const docs = [1, 2].map(() => chapter(roll, length))
  // One title in five is empty. The others have 1 to 6 words, or in a third of cases 1 to 40. A
  // roll that fails spreads false and leaves its key out, so the defaults in strayed can fill the
  // gap.
  const entries = docs.map((): Partial<TreeChapter> => ({
    title: roll(5) ? words(roll, 1 + roll(roll(3) ? 6 : 40)) : '', ...!roll(4) && { unnumbered: true }, ...!roll(4) && { role: 'prologue' }, ...roll(2) && { titled: true },
  }))
  return { record, docs, entries }
}

export interface Both { desk: Sheet; print: Sheet; close(): Promise<void> }

/** The desk, and the hidden page that a book is printed from. */
export async function openBoth(): Promise<Both> {
  // The hidden page needs the .stack element from the start, because pour empties it before it
  // lays anything.
  const [desk, print] = await Promise.all([openWindow(), openSheet('test/window/export/fixture.ts', undefined, '<div class="stack"></div>')])
  await desk.run((faces, sources, files) => {
    const { answers, hear } = window as any
    answers['fonts.entries'] = () => faces
    answers['sources.list'] = () => sources
    answers['books.picture'] = (_dir: string, name: string) => files[name] ? { address: `data:image/png;base64,${files[name]}`, size: { width: 60, height: 40 } } : null
    // Comes after the answers, since the desk was opened before they were set.
    hear('fonts.onChanged')
  }, shippedFaces(), SOURCES, FILES)
  return { desk, print, close: async () => { await Promise.all([desk.close(), print.close()]) } }
}

/** Lays a book on the desk and prints it; answers where the two differ, and what is wrong with the printed one. */
export async function strayed({ desk, print }: Both, title: string, { record, docs, entries }: Book): Promise<string[]> {
  const { ids, whole, counts } = await desk.run(async (title, record, docs, entries) => {
    const { lay, working, open, chapters, volumes, tree, sheets } = window as any
    const ids: string[] = lay(title, docs)
    const volume = volumes.get(`/Winter/${title}`)
    Object.assign(volume.record, record)
    // The record and the nodes are changed in place before the shelf reloads and the book opens.
    // Node and entry pair up by position.
    volume.tree.forEach((node: object, at: number) => Object.assign(node, entries[at]))
    await working.rooms.shelf.reloadBooks()
    await open(title)
    await chapters.showing
    // The first chapter is open, the other one is counted unseen.
    while (tree.chapterTree.some((node: any) => node.pagesKey !== sheets.breakKey())) await new Promise(done => setTimeout(done, 5))
    return { ids, whole: volume.record, counts: tree.chapterTree.map((node: any) => node.pages) as number[] }
  }, title, record, docs, entries)
  // The defaults of a chapter come before its entry and give way to it; id, unnumbered and arabic
  // come after and win.
  await print.run((spec, docs, files) => (window as any).pour(spec, docs, files), {
    titlePage: false, contents: false, figures: false, tables: false, bibliography: false, sources: SOURCES, lang: 'en', bookDir: '/book', book: { ...whole, author: '' },
    chapters: entries.map((entry, at) => ({ role: null, titled: false, ...entry, id: ids[at], unnumbered: uncounted(entry as TreeChapter), arabic: false })),
  }, Object.fromEntries(ids.map((id, at) => [id, docs[at]])), FILES)
  const printed = await print.run(linesOnSheets)
  // These positions index printed, so up to the end of the last chapter this selection must keep
  // the same sheets as linesOnSheets.
  const opens = await print.run(() => [...document.querySelectorAll('.stack > .sheet:not(.vakat)')].flatMap((sheet, at) => sheet.classList.contains('opens') ? at : []))

  const faults: string[] = []
  for (const [at, id] of ids.entries()) {
    await desk.run(async id => {
      const { click, chapters, sheets, desk } = window as any
      await click(id)
      await chapters.showing
      while (desk.view.shownId !== id || !sheets.settled()) await new Promise(done => setTimeout(done, 5))
    }, id)
    const seen = await desk.run(linesOnSheets)
    // With openings at 0 and 4 and seven sheets in print, the first chapter gets sheets 0 to 3.
    // The second has no next opening, so its end is undefined and it gets the rest, 4 to 6.
    const due = printed.slice(opens[at], opens[at + 1])
    if (due.length !== seen.length || due.length !== counts[at]) faults.push(`counted ${counts[at]} sheets, ${seen.length} on the desk and ${due.length} in print`)
    // Finds the first printed sheet that differs; sheets that only the desk has are caught by the
    // count above. If none differs this is -1, due[-1] is undefined, and the check below adds
    // nothing.
    const sheet = due.findIndex((lines, sheet) => lines.join('\n') !== seen[sheet]?.join('\n'))
    const line = due[sheet]?.findIndex((words, line) => words !== seen[sheet]?.[line])
    if (sheet >= 0) faults.push(`sheet ${sheet}, line ${line}: ${JSON.stringify(due[sheet][line])} in print, ${JSON.stringify(seen[sheet]?.[line])} on the desk`)
    faults.push(...await print.run((doc, at) => (window as any).faultsIn(doc, at) as string[], docs[at], at))
    // The first chapter with faults ends the comparison.
    if (faults.length) return faults.map(fault => `chapter ${at}, ${fault}`)
  }
  return []
}
