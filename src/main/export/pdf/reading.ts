import { inSlices } from '../../library'

// A PDF as Chromium writes it, as far as it must be understood to be joined to others: objects that refer to each other by
// their numbers, a table of where each begins, and no object within another.

/** One object: its text, and where it is a stream, what follows it. */
export interface Entry { text: string; data?: Uint8Array[] }

export interface Pdf {
  objects: ReadonlyMap<number, Entry>
  /** The numbers of its objects that there is one of, or 0. */
  info: number
  catalog: number
  pages: number
  places: number
  outline: number
  /** What the text is made of: the root, the one element that holds all others, and which of them the numbers on a page mean. */
  structure: number
  document: number
  parents: number
  ids: number
}

const END = '\nendobj\n'
const STREAM = ' stream\n'
const STREAM_END = `\nendstream${END}`

/** A text's reference to another object by its key, or 0. */
export const refOf = (text: string | undefined, key: string): number => Number(new RegExp(`/${key} (\\d+) 0 R`).exec(text ?? '')?.[1] ?? 0)
/** What stands in the list of a key, or the one thing that stands there in place of a list. */
export const listOf = (text: string, key: string): string | undefined => {
  const found = new RegExp(`/${key} (?:\\[([^\\]]*)\\]|(\\d+ 0 R))`).exec(text)
  return found?.[1] ?? found?.[2]
}

/** Reads a PDF; answers null for one that is written in any other way. */
export async function readPdf(bytes: AsyncIterable<Uint8Array>): Promise<Pdf | null> {
  const { size, pieces } = await gather(bytes)
  const textAt = (from: number, to: number) => Buffer.concat(pieces(Math.max(0, from), to)).toString('latin1')

  const table = Number(/startxref\n(\d+)\n%%EOF\s*$/.exec(textAt(size - 64, size))?.[1] ?? size)
  const [, entries = '', trailer = ''] = /^xref\n0 \d+\n((?:\d{10} \d{5} [fn] \n)+)trailer\n([^]*)/.exec(textAt(table, size)) ?? []
  const starts: [number: number, start: number][] = []
  for (let at = 0; at < entries.length; at += 20) if (entries[at + 17] === 'n') starts.push([at / 20, Number(entries.slice(at, at + 10))])
  starts.sort(([, one], [, other]) => one - other)

  const objects = new Map<number, Entry>()
  for await (const [at, [number, start]] of inSlices(starts.entries())) {
    const head = `${number} 0 obj\n`
    const from = start + head.length
    const to = starts[at + 1]?.[1] ?? table
    const ending = textAt(to - STREAM_END.length, to)
    if (textAt(start, from) !== head || !ending.endsWith(END)) return null
    if (ending !== STREAM_END) {
      objects.set(number, { text: textAt(from, to - END.length) })
      continue
    }
    // What a stream holds is much longer than what is said of it.
    let text = ''
    for (let end = from; end < to && !text.includes(STREAM);) text = textAt(from, end = Math.min(to, end + 1024))
    const length = text.indexOf(STREAM) + STREAM.length
    objects.set(number, { text: text.slice(0, length), data: pieces(from + length, to - STREAM_END.length) })
  }

  const text = (number: number) => objects.get(number)?.text
  const catalog = refOf(trailer, 'Root')
  const structure = refOf(text(catalog), 'StructTreeRoot')
  const pdf: Pdf = {
    objects, info: refOf(trailer, 'Info'), catalog, pages: refOf(text(catalog), 'Pages'), places: refOf(text(catalog), 'Dests'), outline: refOf(text(catalog), 'Outlines'),
    structure, document: refOf(text(structure), 'K'), parents: refOf(text(structure), 'ParentTree'), ids: refOf(text(structure), 'IDTree'),
  }
  const isKnown = pdf.info && pdf.pages && text(pdf.document)?.includes('/S /Document') && listOf(text(pdf.document)!, 'K') && listOf(text(pdf.parents) ?? '', 'Nums')
  return isKnown ? pdf : null
}

/** Holds bytes as they came, and answers any stretch of them without copying it. */
async function gather(bytes: AsyncIterable<Uint8Array>): Promise<{ size: number; pieces(from: number, to: number): Uint8Array[] }> {
  const all: { start: number; piece: Uint8Array }[] = []
  let size = 0
  for await (const piece of bytes) {
    all.push({ start: size, piece })
    size += piece.length
  }
  return {
    size,
    pieces(from, to) {
      const cuts: Uint8Array[] = []
      for (let at = all.findLastIndex(({ start }) => start <= from); at < all.length && all[at].start < to; at++) {
        const { start, piece } = all[at]
        cuts.push(piece.subarray(Math.max(0, from - start), to - start))
      }
      return cuts
    },
  }
}
