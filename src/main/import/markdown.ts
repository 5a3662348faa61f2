import { ANCHOR, DEPTH_MOST, SOFT, listOf, type Block, type Form, type Run } from '../../common/editor'
import type { Drops, OutlineEntry } from '../../common/importing'
import type { Failure } from '../../common/records'
import { withPipes } from './dashtable'
import { labelOf, markRuns } from './marktext'
import { decodeText } from './plaintext'
import { finished, noDrops, titleOf, type Imported } from './result'

// Markdown, line by line. Nothing nests: a list in a quotation is what its line says first.

/** Behind it a language may stand. With the same signs there, it is words that are marked. */
const FENCE = /^ {0,3}(`{3,}(?=[^`]*$)|~{3,}(?=[^~]*$))/
const QUOTED = /^ {0,3}(?:>[ \t]?)+/
const HEADING = /^ {0,3}(#{1,6})(?:[ \t]+(.*))?$/
/** The name that some converters give a heading for links to it. */
const NAMED = /[ \t]+\{#[^{}]*\}$/
const RULE = /^ {0,3}(?:(?:-[ \t]*){3,}|(?:\*[ \t]*){3,}|(?:_[ \t]*){3,})$/
const ITEM = /^([ \t]*)(?:[-+*]|(\d{1,9})[.)])[ \t]+(.*)$/
const BOX = /^\[([ xX])\][ \t]+/
const ALIGNMENT = /^(?=.*-)[ \t|:-]+$/
const NOTE = /^ {0,3}\[\^([^\]]{1,200})\]:[ \t]*(.*)$/
/** What a text says of itself between two lines at its head, each line a name and its value; a speech in a play has capitals only. */
const ABOUT = /^---\n(?=[a-z][\w-]*:|(?:.*\n){0,9}(?:Title|Titel|Author|Autor(?:in)?|Date|Datum|Tags|Lang|Language|Sprache):)(?:\w[\w -]{0,40}:.*\n|[ \t-].*\n)+?(?:---|\.\.\.)[ \t]*(?:\n|$)/
/** A picture that lies in the text itself, as a row of letters longer than any chapter. */
const INLAID = /data:image\/[\w.+-]{1,60}(?:;[\w=.-]{1,60}){0,5},[\w+/=%.~-]*/g
/** An address that the text points at by its name. */
const ADDRESS = /^ {0,3}\[([^\]^\n][^\]\n]{0,200})\]:[ \t]*<?([^\s<>]{1,4000})>?(?:[ \t]+(?:"[^"\n]*"|'[^'\n]*'|\([^()\n]*\)))?[ \t]*$/

interface Line { text: string; breaks: boolean }
/** A note, and how many paragraphs stand in front of it. */
interface Note { name: string; runs: Run[]; at: number }
/** A point of a list, how far in its text begins, and its lines. */
interface Item { block: Block; column: number; lines: Line[] }

export function readMarkdown(bytes: Uint8Array): Imported | Failure {
  const text = decodeText(bytes)
  if (text === null) return { error: { code: 'noText' } }
  const drops = noDrops()
  const { blocks, outline, notes } = markdownBlocks(withPipes(text.replace(ABOUT, '').replace(INLAID, 'data:')), drops)
  return finished({ blocks, outline, drops, notes: settledNotes(blocks, notes, drops) })
}

/** The addresses that stand on lines of their own and are pointed at, or say nothing: a line such as `[Ann]: Hello` is text. */
function addressesIn(lines: readonly string[]): Map<string, string> {
  const found = lines.flatMap(line => { const [, name, address] = ADDRESS.exec(line) ?? []; return name ? [[labelOf(name), address] as const] : [] })
  if (!found.length) return new Map()
  const meant = new Set([...lines.join('\n').matchAll(/\[([^[\]]{1,200})\](?!:)/g)].map(([, name]) => labelOf(name)))
  return new Map(found.filter(([name, address]) => /^(?:#|data:)/.test(address) || meant.has(name) && /[/.:#]./.test(address)).reverse())
}

function markdownBlocks(text: string, drops: Drops): { blocks: Block[]; outline: OutlineEntry[]; notes: Note[] } {
  const blocks: Block[] = []
  const outline: OutlineEntry[] = []
  const notes: Note[] = []
  let open: Line[] = []
  /** The number that the open paragraph begins with where it is a point that could not keep it. */
  let numbered = NaN
  let quoted = false
  let fence: { sign: string; lines: string[] } | null = null
  let inTable = false
  /** The note or the item that an indented line goes on. */
  let note: { name: string; parts: Line[][] } | null = null
  let item: Item | null = null
  const items: Item[] = []
  /** The points that the next one may stand under, the outermost first. */
  const above: Item[] = []

  const lines = text.split('\n')
  const addresses = addressesIn(lines)
  const lastEnd = lines.findLastIndex(line => line.includes('-->'))
  let commented = false

  const runsOf = (said: string) => markRuns(said, drops, { notes: true, addresses })
  const paragraph = (runs: Run[], fields: Partial<Block> = {}) => { if (runs.some(({ t }) => t.trim())) blocks.push({ ...fields, runs }) }
  const close = () => {
    if (open.length) paragraph(runsOf(joined(open)), quoted ? { form: 'quote' } : {})
    open = []
  }
  const endNote = () => {
    if (note) {
      const runs = note.parts.filter(part => part.length).flatMap((part, at) => [...at ? [{ t: SOFT }] : [], ...markRuns(joined(part), drops, { addresses })])
      notes.push({ name: note.name, runs, at: blocks.length })
    }
    note = null
  }
  const endFence = () => {
    const listing = fence?.lines.join(SOFT).trim()
    if (listing) blocks.push({ runs: [{ t: listing }] })
    fence = null
  }
  const heading = (said: string, level: number) => {
    const runs = runsOf(said)
    const title = titleOf(runs)
    if (!title) return
    outline.push({ at: blocks.length, level, title })
    blocks.push({ runs })
  }

  for (const [place, whole] of lines.entries()) {
    let raw = whole
    if (fence) {
      const [, sign = ''] = /^ {0,3}(`+|~+)\s*$/.exec(raw) ?? []
      if (sign[0] === fence.sign[0] && sign.length >= fence.sign.length) endFence()
      else fence.lines.push(raw)
      continue
    }
    if (commented) {
      const end = raw.indexOf('-->')
      commented = end < 0
      raw = raw.slice(end + 3)
      if (commented || !raw.trim()) continue
    }
    // A comment may hold blank lines, and goes on over them.
    const begin = place < lastEnd ? raw.lastIndexOf('<!--') : -1
    if (begin >= 0 && !raw.includes('-->', begin) && !/`|\\$/.test(raw.slice(0, begin))) {
      commented = true
      raw = raw.slice(0, begin)
      if (!raw.trim()) continue
    }
    if (note) {
      const blank = !raw.trim()
      const last = note.parts.at(-1)!
      // Lines go on until a blank one; behind it only indented ones do.
      if (blank) { if (last.length) note.parts.push([]); continue }
      if (last.length ? !NOTE.test(raw) : /^(?: {4}|\t)/.test(raw)) { last.push(lineOf(raw)); continue }
      endNote()
    }
    const going: Item | null = item
    item = null

    const [, sign] = FENCE.exec(raw) ?? []
    if (sign) { close(); fence = { sign, lines: [] }; inTable = false; continue }
    if (/^[ \t]*\|/.test(raw)) {
      close()
      if (!inTable) drops.tables++
      inTable = true
      if (!ALIGNMENT.test(raw)) for (const cell of cellsOf(raw)) paragraph(runsOf(cell))
      continue
    }
    inTable = false
    const [begins, name, said] = NOTE.exec(raw) ?? []
    if (begins !== undefined) { close(); note = { name, parts: [said.trim() ? [lineOf(said)] : []] }; continue }

    const [, address] = open.length ? [] : ADDRESS.exec(raw) ?? []
    if (address && addresses.has(labelOf(address))) continue

    const line = raw.replace(QUOTED, '')
    const isQuoted = line !== raw
    if (isQuoted !== quoted) { close(); quoted = isQuoted }
    if (!line.trim()) { close(); continue }
    if (open.length && /^ {0,3}(?:=+|-+)[ \t]*$/.test(line)) {
      const above = joined(open)
      open = []
      heading(above, line.includes('=') ? 1 : 2)
      continue
    }
    const titled = HEADING.exec(line)
    if (titled) { close(); heading((titled[2] ?? '').trimEnd().replace(NAMED, '').replace(/(?:^|[ \t]+)#+$/, ''), titled[1].length); continue }
    if (RULE.test(line)) { close(); blocks.push({ rule: true, runs: [{ t: '' }] }); continue }

    const listed = ITEM.exec(line)
    // A year or a date at the head of a line is no list: that begins with 1 and goes on behind a point. Behind any other
    // paragraph the book would count from 1 again.
    if (listed && (!listed[2] || Number(listed[2]) === 1 || !open.length && blocks.at(-1)?.form === 'ol')) {
      close()
      const [, indent, number, words] = listed
      const box = BOX.exec(words)
      const form: Form = box ? 'todo' : number ? 'ol' : 'ul'
      const wide = widthOf(indent)
      if (!listOf(blocks.at(-1))) above.length = 0
      while (above.length && above.at(-1)!.column > wide) above.pop()
      const depth = Math.min(DEPTH_MOST, above.length ? (above.at(-1)!.block.depth ?? 0) + 1 : wide >> 1)
      const block: Block = { form, ...depth && { depth }, ...box && box[1] !== ' ' && { done: true as const }, runs: [] }
      blocks.push(block)
      item = { block, column: wide + line.length - indent.length - words.length, lines: [lineOf(box ? words.slice(box[0].length) : words)] }
      items.push(item)
      above.push(item)
      continue
    }
    // A long point goes on under its own text.
    if (going && widthOf(/^[ \t]*/.exec(line)![0]) >= going.column) {
      going.lines.push(lineOf(line))
      item = going
      continue
    }
    // A numbered point that could not keep its number stays text, and a paragraph of its own.
    const number = Number(listed?.[2] ?? NaN)
    if (number === numbered + 1) close()
    if (!open.length) numbered = number
    open.push(lineOf(line))
  }
  endFence()
  endNote()
  close()
  // A passage may be bold from one line of a point to the next.
  for (const { block, lines } of items) block.runs = runsOf(joined(lines))
  return { blocks, outline, notes }
}

const widthOf = (indent: string): number => indent.replaceAll('\t', '    ').length

/** A line and whether its author broke it there. */
function lineOf(line: string): Line {
  const breaks = /(?: {2,}|\\)$/.test(line)
  return { text: line.replace(/(?:[ \t]+|\\)$/, '').trim(), breaks }
}

const joined = (lines: readonly Line[]): string =>
  lines.map(({ text, breaks }, at) => text + (at === lines.length - 1 ? '' : breaks ? SOFT : ' ')).join('')

const cellsOf = (row: string): string[] =>
  row.trim().replace(/^\|/, '').replace(/(?<!\\)\|$/, '').split(/(?<!\\)\|/).map(cell => cell.replaceAll('\\|', '|').trim())

/**
 * The notes by the names that their anchors bear from now on. Chapters laid one behind the other each count theirs from 1,
 * so a reference means the next note of its name. One without a note does not come along; a note nobody refers to stays as text.
 */
function settledNotes(blocks: Block[], notes: readonly Note[], drops: Drops): Map<string, Run[]> {
  /** The places of the notes of a name, the next one last. */
  const ahead = new Map<string, number[]>()
  for (let place = notes.length - 1; place >= 0; place--) {
    const { name } = notes[place]
    const places = ahead.get(name)
    if (places) places.push(place)
    else ahead.set(name, [place])
  }
  const used = new Map<string, Run[]>()
  blocks.forEach((block, at) => {
    block.runs = block.runs.filter(run => {
      if (run.t !== ANCHOR || run.o === undefined) return true
      const places = ahead.get(run.o)
      if (!places) { drops.notes++; return false }
      while (places.length > 1 && notes[places.at(-1)!].at <= at) places.pop()
      run.o = String(places.at(-1))
      used.set(run.o, notes[places.at(-1)!].runs)
      return true
    })
    if (!block.runs.length) block.runs.push({ t: '' })
  })
  notes.forEach(({ runs }, place) => { if (!used.has(String(place)) && runs.some(({ t }) => t.trim())) blocks.push({ runs }) })
  return used
}
