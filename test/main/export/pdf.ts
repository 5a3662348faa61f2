/*
 * Parses a finished PDF back into plain strings that tests can compare by deep equality. Control
 * runs from the cross-reference table to the objects, which are read on demand and cached, then
 * through the page tree, the structure tree and the outline. The page tree has to be walked first,
 * since links and outline entries are told by page position. Object numbers are replaced by what
 * they point at, so two files that number the same content differently read alike. Checks along
 * the way throw when the file contradicts itself.
 */
import assert from 'node:assert/strict'
import { createHash } from 'node:crypto'
import { inflateSync } from 'node:zlib'

// What a reader finds in a PDF, whatever numbers its objects bear. All that does not fit together in the file is a fault.

type Ref = { ref: number }
/**
 * Names keep their slash and strings their brackets, so a name and a string of the same letters
 * stay distinct.
 */
type Value = number | boolean | string | Ref | Value[] | Dict
interface Dict { [key: string]: Value }
/**
 * Dictionary keys come from the parsed source with their slash or brackets, so a plain "ref" key
 * can only be a parsed reference.
 */
const isRef = (value: Value): value is Ref => typeof value === 'object' && 'ref' in value

export interface SeenPage {
  /** Its size, and what is drawn on it: signs by their typeface and how far in their line begins, pictures and colours. */
  drawn: string[]
  /** Links as their place on the page and where they lead. */
  links: string[]
  /** What each of its marked pieces is, from the document down. */
  marks: string[]
}
export interface SeenPdf { about: string[]; pages: SeenPage[]; outline: string[] }

export function readerOf(pdf: Buffer): SeenPdf {
  // Latin-1 gives one character for each byte, so the byte offsets in the file serve directly as
  // indexes into this string.
  const text = pdf.toString('latin1')
  const [, begin] = /startxref\n(\d+)\n%%EOF\n?$/.exec(text)!
  // This takes a single table that begins at object 0. The s flag lets the dots run over the line
  // end inside each 20-character row.
  const [, count, rows, trailer] = /^xref\n0 (\d+)\n((?:.{20})*)trailer\n([^]*)startxref/s.exec(text.slice(Number(begin)))!
  assert.equal(rows.length, Number(count) * 20)
  // A row's first ten characters are the object's offset. Entry 0 heads the list of free numbers
  // and has no object, so the next check passes over it.
  const starts = rows.match(/.{20}/gs)!.map(row => Number(row.slice(0, 10)))
  starts.forEach((start, number) => assert.ok(!number || text.startsWith(`${number} 0 obj\n`, start), `object ${number} lies elsewhere`))

  /** The value at a place, and where it ends. */
  function valueAt(source: string, at: number): [Value, number] {
    // The order of the choices matters: << is tried before a <hex> string, and a reference before
    // a number. "12 0 R" becomes reference 12, while "12 0 5" yields the number 12 and leaves the
    // rest for the next call.
    const token = /\s*(?:(<<)|(\[)|(\d+) 0 R|([-\d.]+)|(true|false)|(\/[^\s/<>[\]()]*|\((?:[^\\()]|\\.)*\)|<[^>]*>))/sy
    token.lastIndex = at
    const found = token.exec(source)
    assert.ok(found, `no value: ${source.slice(at, at + 40)}`)
    const [, isDict, isList, ref, number, truth, name] = found
    at = token.lastIndex
    // Steps past the closing sign if it comes next, and otherwise leaves the position where it
    // was.
    const isOver = (end: string) => { const close = new RegExp(`\\s*${end}`, 'y'); close.lastIndex = at; if (close.test(source)) at = close.lastIndex; else return false; return true }
    if (isList) {
      const list: Value[] = []
      while (!isOver('\\]')) { const [value, end] = valueAt(source, at); list.push(value); at = end }
      return [list, at]
    }
    if (isDict) {
      const dict: Dict = {}
      while (!isOver('>>')) {
        const [key, from] = valueAt(source, at)
        const [value, end] = valueAt(source, from)
        assert.ok(!(key as string in dict), `${key} stands twice`)
        dict[key as string] = value
        at = end
      }
      return [dict, at]
    }
    // The groups are still strings here, so "0" counts as true and a zero comes back as a number.
    return [ref ? { ref: Number(ref) } : number ? Number(number) : truth ? truth === 'true' : name, at]
  }
  const held = new Map<number, { value: any; data?: Buffer }>()
  const objectAt = (number: number) => {
    if (held.has(number)) return held.get(number)!
    const from = starts[number] + `${number} 0 obj\n`.length
    const [value, end] = valueAt(text, from)
    const stream = /\s*stream\n/y
    stream.lastIndex = end
    // -1 stands for an object without a stream, which keeps it apart from an empty stream of
    // length 0. A successful test also moves lastIndex to the first byte of the data.
    const length = stream.test(text) ? (value as any)['/Length'] as number : -1
    const object = { value: value as any, ...length >= 0 && { data: pdf.subarray(stream.lastIndex, stream.lastIndex + length) } }
    // The closing words must follow exactly where /Length says the data ends, so a wrong length
    // fails here.
    assert.ok(text.startsWith(length < 0 ? '\nendobj' : '\nendstream\nendobj', length < 0 ? end : stream.lastIndex + length), `object ${number} does not end`)
    held.set(number, object)
    return object
  }
  const valueOf = (value: Value | undefined): any => value !== undefined && isRef(value) ? objectAt(value.ref).value : value

  const file = valueAt(trailer, 0)[0] as any
  const root = valueOf(file['/Root'])
  const sheets: { ref: number; page: any }[] = []
  // Collects the pages in reading order and returns how many lie beneath a node. Each node must
  // name the parent it was reached from, and each /Count must equal the sum over its children.
  const walk = (node: Ref, above?: number): number => {
    const value = valueOf(node)
    assert.equal(value['/Parent']?.ref, above)
    if (value['/Type'] === '/Page') return sheets.push({ ref: node.ref, page: value }), 1
    assert.equal(value['/Kids'].reduce((sum: number, kid: Ref) => sum + walk(kid, node.ref), 0), value['/Count'])
    return value['/Count']
  }
  walk(root['/Pages'])
  const places = valueOf(root['/Dests']) ?? {}
  // A string is looked up among the named destinations, anything else is taken as the destination
  // itself. Heights are rounded, so 699.8 and 700.3 both read as 700.
  const placeOf = (value: Value): string => {
    const place = typeof value === 'string' ? valueOf(places[value]) : valueOf(value)
    assert.ok(place, `${value} leads nowhere`)
    // The outline's places are off by the width of a hair, as each page is measured.
    return `page ${sheets.findIndex(({ ref }) => ref === place[0].ref) + 1} at ${Math.round(place[3])}`
  }

  // Unpacks a page's drawing commands and puts in place of each resource name, such as /F4, what
  // it stands for. The letter picks the kind of resource, the whole name the entry.
  const content = (data: Buffer, resources: any): string => inflateSync(data).toString('latin1').replace(/\/([A-Z])(\d+)(?= )/g, (name, kind) => {
    const { value, data: inner } = objectAt((valueOf(resources[{ F: '/Font', G: '/ExtGState', X: '/XObject', P: '/Pattern' }[kind as string]!])[name] as Ref).ref)
    // The six capitals and plus sign mark a font subset and may differ between files:
    // /ABCDEF+Tinos becomes /Tinos.
    if (kind === 'F') return value['/BaseFont'].replace(/[A-Z]{6}\+/, '')
    // A form is itself a stream of commands with its own resources, so it is unfolded in place.
    // Other streams become a hash of 32 characters, which the "Do" pattern for pictures counts on.
    if (value['/Subtype'] === '/Form') return `{${content(inner!, value['/Resources'])}}`
    return inner ? createHash('md5').update(inner).digest('hex') : JSON.stringify(value)
  })

  const structure = valueOf(root['/StructTreeRoot'])
  const parents = new Map<number, Value>()
  const nums: Value[] = valueOf(structure['/ParentTree'])['/Nums']
  // The list alternates keys and values: [0, a, 1, b] gives 0 to a and 1 to b.
  for (let at = 0; at < nums.length; at += 2) parents.set(nums[at] as number, nums[at + 1])
  // Climbs from an element to the root and joins the kinds on the way, as in /Document/P. At each
  // step the parent must list the element among its children, whether /K holds one child or an
  // array.
  const pathOf = (element: Ref): string => {
    const value = valueOf(element)
    if (value['/Type'] === '/StructTreeRoot') return ''
    const above = valueOf(value['/P'])
    assert.ok([above['/K']].flat().some((kid: any) => kid.ref === element.ref), 'a piece of the text is not where it belongs')
    return `${pathOf(value['/P'])}${value['/S']}`
  }

  // White is the ground of the whole page, which is not drawn alike on each.
  const DRAWN = /\S+ [\d.]+ Tf|(?<=1 0 0 -1 )\d+(?=\S* \S+ Tm)|<\w+> Tj|\w{32} Do|(?<=RG )(?!1 1 1)\S+ \S+ \S+ rg/g
  const pages = sheets.map(({ page }): SeenPage => ({
    drawn: [`${page['/MediaBox']}`, ...content(objectAt(page['/Contents'].ref).data!, page['/Resources']).match(DRAWN) ?? []],
    links: (valueOf(page['/Annots']) ?? []).map((link: Ref) => {
      // A link's key leads to one element, whereas a page's key, used for the marks, leads to a
      // list of them.
      const { '/Rect': rect, '/Dest': place, '/A': act, '/StructParent': key } = valueOf(link)
      return `${rect}: ${place ? placeOf(place) : valueOf(act)['/URI']}, ${pathOf(parents.get(key) as Ref)}`
    }),
    marks: (valueOf(parents.get(page['/StructParents'])) ?? []).map(pathOf),
  }))

  const outline: string[] = []
  // Follows the siblings by /Next and goes down into each before moving on, so entries are
  // gathered in reading order. The back links must agree, and the last one visited must be the
  // parent's /Last. Without children both are undefined.
  const below = (node: Ref, depth: number) => {
    let before: number | undefined
    for (let at: Ref | undefined = valueOf(node)['/First']; at; at = valueOf(at)['/Next']) {
      const title = valueOf(at)
      assert.deepEqual([title['/Parent'].ref, title['/Prev']?.ref], [node.ref, before])
      outline.push(`${'  '.repeat(depth)}${title['/Title']}: ${placeOf(title['/Dest'])}, ${pathOf(title['/SE'])}`)
      below(at, depth + 1)
      before = at.ref
    }
    assert.equal(valueOf(node)['/Last']?.ref, before)
  }
  below(root['/Outlines'], 0)
  // The count is held against entries of all depths, not just the topmost.
  assert.equal(valueOf(root['/Outlines'])['/Count'], outline.length)

  const { '/Title': title, '/Creator': creator } = valueOf(file['/Info'])
  return { about: [title, creator, root['/Lang'], JSON.stringify([root['/MarkInfo'], root['/ViewerPreferences']])], pages, outline }
}
