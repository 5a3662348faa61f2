import { createHash } from 'node:crypto'
import { inSlices } from '../../library'
import { listOf, readPdf, refOf, type Pdf } from './reading'
import { writePdf, type PdfWriter } from './writing'

// A long book is printed in parts, and here they become one file. Most objects only change their numbers. What pages use in
// common is written once, and what a file has one of is gathered until the last part is in.

/** The numbers of the objects that there is one of. */
const INFO = 1, CATALOG = 2, PAGES = 3, PLACES = 4, OUTLINE = 5, STRUCTURE = 6, DOCUMENT = 7, PARENTS = 8, IDS = 9

interface Whole {
  /** The highest number of an object, and of what pages hold of the text's structure. */
  last: number
  keys: number
  sheets: number
  /** What pages use, by what it holds. */
  known: Map<string, number>
  /** The lists of each of the objects that there is one of, as far as they are known. */
  pages: string[]
  places: string[]
  elements: string[]
  parents: string[]
  ids: string[]
  /** The titles of the outline, which know their neighbours only when all are there. */
  titles: { number: number; text: string }[]
  /** How many there are, with those below them. */
  titled: number
}

/** A PDF is written in a way that is not known here. */
export class Unjoinable extends Error {}

/** Joins PDFs into one. Each is read when the one before has been handed on. */
export async function* joinPdfs(parts: readonly AsyncIterable<Uint8Array>[]): AsyncGenerator<Uint8Array, void> {
  const writer = writePdf()
  const whole: Whole = { last: IDS, keys: 0, sheets: 0, known: new Map(), pages: [], places: [], elements: [], parents: [], ids: [], titles: [], titled: 0 }
  let first: Pdf | null = null
  for (const [part, bytes] of parts.entries()) {
    const pdf = await readPdf(bytes)
    if (!pdf) throw new Unjoinable(`part ${part + 1} of the book is none that can be joined`)
    first ??= pdf
    await add(writer, whole, pdf, part)
    yield* writer.taken()
  }
  finish(writer, whole, first!)
  yield* writer.taken()
}

/** References to objects, and the numbers by which a page's own parts are found. Strings match too, so that nothing in them is taken for either. */
const MARKS = /\((?:[^\\()]|\\[^])*\)|<<|<[^>]*>|(\d+) 0 R|(\/StructParents?) (\d+)/g
const refsIn = (text: string) => [...text.matchAll(MARKS)].flatMap(([, number]) => number ? Number(number) : [])

async function add(writer: PdfWriter, whole: Whole, pdf: Pdf, part: number): Promise<void> {
  const { objects } = pdf
  const textOf = (number: number) => objects.get(number)?.text ?? ''
  const numbers = new Map([[pdf.outline, OUTLINE], [pdf.structure, STRUCTURE], [pdf.document, DOCUMENT]])
  const moved = (text: string) => text.replace(MARKS, (all, number, key, value) =>
    number ? `${numbers.get(Number(number))} 0 R` : key ? `${key} ${Number(value) + whole.keys}` : all)

  const share = async (number: number): Promise<void> => {
    if (numbers.has(number)) return
    const { text, data } = objects.get(number)!
    for (const used of refsIn(text)) await share(used)
    // Each part holds the signs of a typeface that it needs, and no two selections may go by one name.
    const own = moved(text).replace(/(\/(?:BaseFont|FontName) \/[A-Z]{3})[A-Z]{3}\+/, `$1${lettersOf(part)}+`)
    const hash = createHash('sha256').update(own, 'latin1')
    for await (const piece of inSlices(data ?? [])) hash.update(piece)
    const sum = hash.digest('base64')
    const known = whole.known.get(sum)
    numbers.set(number, known ?? ++whole.last)
    if (known) return
    whole.known.set(sum, whole.last)
    writer.write(whole.last, { text: own, data })
  }
  for await (const { text } of inSlices(objects.values())) {
    if (!text.startsWith('<</Type /Page\n')) continue
    for (const used of refsIn(text.replace(/\/(?:Parent|Contents) \d+ 0 R|\/Annots \[[^\]]*\]/g, ''))) await share(used)
  }

  const titles: number[] = []
  for (let title = refOf(textOf(pdf.outline), 'First'); title; title = refOf(textOf(title), 'Next')) titles.push(title)
  const gathered = new Set([...numbers.keys(), pdf.info, pdf.catalog, pdf.places, pdf.parents, ...titles])
  const rest = [...objects].filter(([number]) => !gathered.has(number))
  for (const number of [...titles, ...rest.map(([number]) => number)]) numbers.set(number, ++whole.last)
  for await (const [number, { text, data }] of inSlices(rest)) {
    writer.write(numbers.get(number)!, { text: number === pdf.pages ? plus(moved(text), `/Parent ${PAGES} 0 R`) : moved(text), data })
  }

  whole.pages.push(`${numbers.get(pdf.pages)} 0 R`)
  whole.sheets += numberOf(textOf(pdf.pages), 'Count')
  whole.places.push(moved(textOf(pdf.places)).slice(2, -2))
  whole.elements.push(moved(listOf(textOf(pdf.document), 'K')!))
  whole.parents.push(listOf(textOf(pdf.parents), 'Nums')!.replace(/(\d+) (\d+) 0 R/g, (_all, key, number) => `${Number(key) + whole.keys} ${numbers.get(Number(number))} 0 R`))
  whole.ids.push(...namesBelow(objects, pdf.ids).map(moved))
  whole.titles.push(...titles.map(title => ({ number: numbers.get(title)!, text: moved(textOf(title).replace(/\n\/(?:Prev|Next) \d+ 0 R/g, '')) })))
  whole.titled += numberOf(textOf(pdf.outline), 'Count')
  whole.keys += numberOf(textOf(pdf.structure), 'ParentTreeNextKey')
}

const numberOf = (text: string, key: string): number => Number(new RegExp(`/${key} (\\d+)`).exec(text)?.[1] ?? 0)
/** A dictionary with more in it. */
const plus = (text: string, more: string) => `${text.slice(0, -2)}\n${more}>>`
const lettersOf = (part: number): string => [676, 26, 1].map(place => String.fromCharCode(65 + Math.floor(part / place) % 26)).join('')

/** Every name of a tree of names, with what it stands for. */
function namesBelow(objects: Pdf['objects'], number: number): string[] {
  const text = objects.get(number)?.text ?? ''
  const own = [...(listOf(text, 'Names') ?? '').matchAll(/\((?:[^\\()]|\\[^])*\) \d+ 0 R/g)].map(([name]) => name)
  return [...own, ...refsIn(listOf(text, 'Kids') ?? '').flatMap(below => namesBelow(objects, below))]
}

function finish(writer: PdfWriter, whole: Whole, { objects, info, catalog, document }: Pdf): void {
  const write = (number: number, text: string) => writer.write(number, { text })
  const textOf = (number: number) => objects.get(number)!.text
  const { titles } = whole
  const refTo = (key: string, title?: { number: number }) => title ? `\n/${key} ${title.number} 0 R` : ''
  titles.forEach(({ number, text }, at) => write(number, plus(text, refTo('Prev', titles[at - 1]) + refTo('Next', titles[at + 1]))))
  write(OUTLINE, `<</Type /Outlines${refTo('First', titles[0])}${refTo('Last', titles.at(-1))}\n/Count ${whole.titled}>>`)
  write(PAGES, `<</Type /Pages\n/Count ${whole.sheets}\n/Kids [${whole.pages.join(' ')}]>>`)
  write(PLACES, `<<${whole.places.filter(Boolean).join('\n')}>>`)
  write(DOCUMENT, textOf(document).replace(/\/P \d+ 0 R/, `/P ${STRUCTURE} 0 R`).replace(/\/K (?:\[[^\]]*\]|\d+ 0 R)/, () => `/K [${whole.elements.join(' ')}]`))
  write(PARENTS, `<</Type /ParentTree\n/Nums [${whole.parents.join(' ')}]>>`)
  write(IDS, `<</Names [${whole.ids.sort().join(' ')}]>>`)
  write(STRUCTURE, `<</Type /StructTreeRoot\n/K ${DOCUMENT} 0 R\n/ParentTreeNextKey ${whole.keys}\n/ParentTree ${PARENTS} 0 R\n/IDTree ${IDS} 0 R>>`)
  write(INFO, textOf(info))
  const own = `/Pages ${PAGES} 0 R\n/Dests ${PLACES} 0 R\n/StructTreeRoot ${STRUCTURE} 0 R\n/Outlines ${OUTLINE} 0 R`
  write(CATALOG, plus(textOf(catalog).replace(/\n\/(?:Pages|Dests|StructTreeRoot|Outlines) \d+ 0 R/g, ''), own))
  writer.end(CATALOG, INFO)
}
