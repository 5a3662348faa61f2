import { ANCHOR, SOFT, type Align, type Block, type Run } from '../../common/editor'
import type { Drops, OutlineEntry } from '../../common/importing'
import { rgbToHex } from '../../common/colours'
import type { Failure } from '../../common/records'
import { formula, shifted, type Formula, type Shift } from './formula'
import { windowsText } from './plaintext'
import { finished, noDrops, titleOf, unsign, type Imported } from './result'

// Rich Text Format: a stream of groups, and a group gives back the marks that stood before it. One scan, no tree.

interface Marks { b?: true; i?: true; u?: true; d?: true; c?: string; m?: string; shift?: Shift; /** Deleted, and only kept as a change. */ gone?: true }
const FLAGS: Readonly<Record<string, 'b' | 'i' | 'u' | 'd'>> = { b: 'b', i: 'i', ul: 'u', strike: 'd', striked: 'd', dstrike: 'd' }
// Left is no alignment: many programs write it everywhere, and no volume could be justified again.
const ALIGN: Readonly<Record<string, Align | undefined>> = { qc: 'center', qr: 'right', qj: 'justify', ql: undefined }
const SIGNS: Readonly<Record<string, string>> = {
  line: SOFT, tab: '\t', emspace: '\u2003', enspace: '\u2002', qmspace: '\u2005', emdash: '—', endash: '–', lquote: '‘', rquote: '’', ldblquote: '“', rdblquote: '”', bullet: '•',
  zwj: '\u200D', zwnj: '\u200C', zwbo: '\u200B', zwnbo: '\u2060', ltrmark: '\u200E', rtlmark: '\u200F',
}
/** Destinations that hold no text of the document. */
const SKIP = new Set(`fonttbl filetbl stylesheet listtable listoverridetable listtext info pict nonshppict shppict shpinst shprslt shptxt fldinst
  header headerl headerr headerf footer footerl footerr footerf footnote annotation pntext pntxta pntxtb xe tc tcn xmlnstbl themedata colorschememapping
  datastore objdata nonesttables bkmkstart bkmkend docvar mmathPict`.split(/\s+/))
/** Passed over, but heard: the number in front of a paragraph, and how a second reference finds its note. */
const HEARD = new Set(['listtext', 'pntext', 'bkmkstart', 'bkmkend', 'fldinst'])
/** A picture comes twice, the second time for readers that know no shapes. */
const COUNTED: Readonly<Record<string, keyof Drops>> = { pict: 'images', shppict: 'images', footnote: 'notes', annotation: 'comments' }

export function readRtf(bytes: Uint8Array): Imported | Failure {
  const source = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength).toString('latin1')
  if (!/^\s*\{\s*\\rtf/.test(source.slice(0, 64))) return { error: { code: 'noRtf' } }
  const drops = noDrops()
  const { torn, ...gathered } = rtfBlocks(source, drops)
  const found = finished({ ...gathered, drops })
  return 'error' in found ? found : { ...found, torn }
}

const HIGH_BYTES = Uint8Array.from({ length: 128 }, (_, at) => 128 + at)

/** What each byte from 0x80 on means in the code page that the file says it was written in. */
function highSigns(source: string): string {
  const page = /\\ansicpg(\d{3,5})/.exec(source.slice(0, 1000))?.[1]
  const name = /^\s*\{\s*\\rtf\d*\s*\\mac\b/.test(source.slice(0, 64)) ? 'macintosh' : page && /^125[0134578]$|^874$/.test(page) ? `windows-${page}` : null
  return name ? new TextDecoder(name).decode(HIGH_BYTES) : windowsText(HIGH_BYTES)
}

/** The code pages of the scripts that a typeface can be made for, by their numbers. */
const CHARSETS: Readonly<Record<string, number>> = { 161: 1253, 162: 1254, 163: 1258, 177: 1255, 178: 1256, 186: 1257, 204: 1251, 238: 1250 }
/** What those bytes mean in a typeface for another script: old programs write a Czech name so. */
function fontSigns(source: string): Map<number, string> {
  const from = source.indexOf('\\fonttbl')
  const table = from < 0 ? '' : source.slice(from, from + 100_000)
  return new Map([...table.matchAll(/\\f(\d{1,5})(?:\\[a-z]{1,20}\d{0,5} ?){0,4}?\\fcharset(\d{1,3})/g)].flatMap(([, font, charset]) =>
    CHARSETS[charset] ? [[Number(font), new TextDecoder(`windows-${CHARSETS[charset]}`).decode(HIGH_BYTES)]] : []))
}

const STYLE = /\s*\{(?:[^{}]|\{[^{}]*\}){0,4000}\}/y
/** The levels of the heading styles. Some programs name the style at a heading and nothing else. */
function headStyles(source: string): Map<number, number> {
  const levels = new Map<number, number>()
  const [sheet] = /\{\s*\\stylesheet/.exec(source) ?? []
  STYLE.lastIndex = sheet ? source.indexOf(sheet) + sheet.length : source.length
  for (let found = STYLE.exec(source); found; found = STYLE.exec(source)) {
    const [, id] = /^\s*\{\s*\\s(\d+)/.exec(found[0]) ?? []
    const [, stated, named] = /\\outlinelevel([0-8])(?!\d)|\bheading ([1-9]);?\}$/i.exec(found[0]) ?? []
    if (id && (stated || named)) levels.set(Number(id), stated ? Number(stated) + 1 : Number(named))
  }
  return levels
}

interface Skip { depth: number; name: string }
/** A text box in a shape that is passed over otherwise, or a note, with what goes on behind it. */
interface Inner { depth: number; outer: Para; skip: Skip | null; blocks: Block[]; note: string | null }
type Entry = Partial<Record<'red' | 'green' | 'blue', number>>
interface Para { runs: Run[]; align?: Align; level?: number; ruled?: boolean; /** A new page began behind its last word. */ torn?: boolean; /** The sign or the number of a list in front of it. */ listed?: string; /** It is only the large initial of the next one. */ initial?: boolean; /** Text boxes that stand behind it. */ after: Block[] }
const fresh = (): Para => ({ runs: [], after: [] })

function rtfBlocks(source: string, drops: Drops): { blocks: Block[]; outline: OutlineEntry[]; notes: Map<string, Run[]>; lists: number; torn: boolean } {
  const usual = highSigns(source)
  const fonts = fontSigns(source)
  let high = usual
  const styles = headStyles(source)
  const blocks: Block[] = []
  const outline: OutlineEntry[] = []
  const notes = new Map<string, Run[]>()
  const colours: (string | null)[] = []
  const groups: { marks: Marks; fallback: number; high: string }[] = []
  let marks: Marks = {}
  let para = fresh()
  let buffer = ''
  /** The depth at which a destination that is passed over began, and its name. */
  let skip = null as Skip | null
  let heard = ''
  const inners: Inner[] = []
  /** The notes by their bookmarks, and the bookmark that stands open. */
  const marked = new Map<string, string>()
  let bookmark = ''
  /** The field at hand stands for a note, and what it shows is the figure of that. */
  let isNote = false
  let opened = false
  let starred = false
  /** The formula at hand, and the depths at which its parts began. */
  let math = null as { formula: Formula; depths: number[] } | null
  let table = null as { depth: number; entry: Entry } | null
  /** How many characters stand in for one of Unicode, and how many of them are still to come. */
  let fallback = 1
  let due = 0
  let lists = 0
  let inList = false
  let inCell = false
  let inTable = false

  const flush = () => {
    const { shift, gone: _gone, ...own } = marks
    if (buffer) para.runs.push({ t: shifted(buffer, shift), ...own })
    buffer = ''
  }
  const add = (text: string) => {
    if (skip && HEARD.has(skip.name)) heard += text
    if (skip || marks.gone || !text) return
    const dropped = Math.min(due, text.length)
    due -= dropped
    const said = text.slice(dropped)
    if (math) return math.formula.text(said)
    if (said) buffer += (para.torn && said !== SOFT ? SOFT : '') + said
    if (said) para.torn = false
  }
  const end = () => {
    flush()
    const { runs, align, level, ruled, listed, after } = para
    // A heading may show nothing but the number that was counted for it.
    if (level && listed && /\d/.test(listed) && !titleOf(runs)) runs.push({ t: listed.trim() })
    const block: Block = { ...align && { align }, ...ruled && { rule: true as const }, runs: runs.length ? runs : [{ t: '' }] }
    // A heading is one paragraph, whatever else holds on.
    para = { ...fresh(), align, ruled }
    const inner = inners.at(-1)
    if (inner) return void inner.blocks.push(block, ...after)
    const isPoint = !level && listed !== undefined
    if (isPoint && !inList) lists++
    inList = isPoint
    const title = level ? titleOf(runs) : ''
    if (level && title) outline.push({ at: blocks.length, level, title })
    blocks.push(block, ...after)
    if (!inCell) inTable = false
  }
  const mark = (now: Marks) => { flush(); marks = now }
  const colour = (key: 'c' | 'm', at: number) => mark({ ...marks, [key]: colours[at] ?? undefined })

  const enter = (note: string | null) => {
    flush()
    inners.push({ depth: groups.length, outer: para, skip, blocks: [], note })
    para = fresh()
    skip = null
  }
  const leave = ({ outer, skip: passed, blocks: inside, note }: Inner) => {
    if (para.runs.length || para.after.length) end()
    inners.pop()
    if (note === null) outer.after.push(...inside)
    else {
      const runs = noteRuns(inside)
      notes.set(note, runs)
      // A note may have a sign of its own in place of a number, which stands in front of it here and there.
      const sign = outer.runs.at(-2)?.t.trim() ?? ''
      if (OWN_SIGN.test(sign) && outer.runs.at(-1)!.o === note && unsign(runs, sign)) outer.runs.splice(-2, 1)
    }
    para = outer
    skip = passed
  }

  const learn = (name: string, said: string) => {
    const within = inners.at(-1)?.note
    if (name === 'bkmkend') bookmark = ''
    else if (name === 'bkmkstart' && within) marked.set(said, within)
    else if (name === 'bkmkstart') bookmark = said
    else if (name === 'fldinst') {
      const o = /\\f\b/.test(said) ? marked.get(/^NOTEREF\s+"?([^\s"]+)/.exec(said)?.[1] ?? '') : undefined
      isNote = o !== undefined && !within
      if (isNote) para.runs.push({ t: ANCHOR, o })
    } else para.listed = said
  }

  const word = (name: string, value: number | undefined) => {
    const first = opened || starred
    const isStarred = starred
    opened = starred = false
    if (first && name === 'shptxt' && skip?.name === 'shpinst') return enter(null)
    // Some programs lay the words of a shape among its properties.
    if (first && name === 'sv' && skip?.name === 'shpinst' && source.slice(at - 20, at).includes('gtextUNICODE}{')) return enter(null)
    if (first && name === 'footnote' && !skip && inners.every(({ note }) => note === null)) {
      flush()
      const key = String(notes.size + 1)
      // A deleted one goes with the text it hangs on.
      if (!marks.gone) para.runs.push({ t: ANCHOR, o: key })
      if (bookmark) marked.set(bookmark, key)
      enter(key)
      marks = {}
      return
    }
    if (first && name === 'field') isNote = false
    if (first && name === 'moMath' && !skip) { flush(); math ??= { formula: formula(), depths: [] } }
    if (math && first && !skip && name.startsWith('m')) {
      math.depths.push(groups.length)
      return math.formula.open(name === 'mr' ? 't' : name.slice(1))
    }
    if (first && (isStarred && name !== 'fldrslt' || SKIP.has(name) || name === 'fldrslt' && isNote)) {
      // What hangs on a shape is met only within it.
      if (!skip || name === 'pict' && skip.name === 'shpinst') { const counted = COUNTED[name]; if (counted) drops[counted]++ }
      if (!skip) { flush(); skip = { depth: groups.length, name }; heard = '' }
      return
    }
    if (skip) return
    if (first && name === 'colortbl') { table = { depth: groups.length, entry: {} }; return }
    if (table) { if (name === 'red' || name === 'green' || name === 'blue') table.entry[name] = value ?? 0; return }
    if (FLAGS[name]) return mark({ ...marks, [FLAGS[name]]: value === 0 ? undefined : true })
    if (name in ALIGN) { para.align = ALIGN[name]; return }
    if (SIGNS[name]) return add(SIGNS[name])
    switch (name) {
      case 'f': high = fonts.get(value ?? 0) ?? usual; return
      case 'ulnone': return mark({ ...marks, u: undefined })
      case 'plain': high = usual; return mark({})
      case 'cf': return colour('c', value ?? 0)
      case 'highlight': case 'chcbpat': return colour('m', value ?? 0)
      case 'super': case 'sub': return mark({ ...marks, shift: value === 0 ? undefined : name === 'sub' ? 'sub' : 'sup' })
      case 'nosupersub': return mark({ ...marks, shift: undefined })
      case 'deleted': return mark({ ...marks, gone: true })
      case 's': para.level = styles.get(value ?? 0); return
      // The ninth is body text.
      case 'outlinelevel': para.level = (value ?? 0) < 9 ? (value ?? 0) + 1 : undefined; return
      // A deleted end parts no paragraphs.
      case 'par':
        if (para.initial) para.initial = false
        else if (!marks.gone) end()
        return
      case 'dropcapt': para.initial = true; return
      // The end of a section is that of its last paragraph too.
      case 'sect': if (!marks.gone && (buffer || para.runs.length)) end(); return
      case 'page': case 'column': para.torn = Boolean(buffer || para.runs.length); return
      case 'cell': case 'nestcell': inCell = true; end(); return
      case 'row': case 'nestrow': if (!inTable) drops.tables++; inTable = true; inCell = false; return
      case 'intbl': inCell = true; return
      case 'uc': fallback = Math.max(0, value ?? 1); return
      case 'u': add(String.fromCharCode((value ?? 0) & 0xFFFF)); due = fallback; return
      case 'pard': para.align = para.level = para.ruled = undefined; inCell = false; return
      case 'brdrb': para.ruled = true; return
    }
  }

  const endMath = () => {
    const said = math!.formula.said(para.runs.at(-1)?.t)
    math = null
    add(said)
  }
  const closeGroup = () => {
    flush()
    const depth = groups.length
    const saved = groups.pop()
    if (saved) ({ marks, fallback, high } = saved)
    if (skip && depth <= skip.depth) {
      const { name } = skip
      skip = null
      if (HEARD.has(name)) learn(name, heard.trim())
    }
    if (table && depth <= table.depth) table = null
    if (math && depth <= math.depths.at(-1)!) {
      math.depths.pop()
      if (math.formula.close()) endMath()
    }
    const inner = inners.at(-1)
    if (inner && depth <= inner.depth) leave(inner)
    opened = false
  }

  const WORD = /\\([a-zA-Z]{1,32})(-?\d{1,10})? ?/y
  const STRETCH = /[^\\{}]+/y
  let at = 0
  while (at < source.length) {
    const sign = source[at]
    if (sign === '{') {
      flush()
      groups.push({ marks, fallback, high })
      due = 0
      opened = true
      starred = false
      at++
    } else if (sign === '}') {
      due = 0
      closeGroup()
      at++
    } else if (sign !== '\\') {
      STRETCH.lastIndex = at
      const [stretch] = STRETCH.exec(source)!
      at += stretch.length
      const text = stretch.replace(/[\r\n]+/g, '')
      // A line end behind a brace hides no destination.
      if (text) opened = false
      if (table) for (let left = text.split(';').length - 1; left > 0; left--) { colours.push(colourOf(table.entry)); table.entry = {} }
      else if (!skip || HEARD.has(skip.name)) add(text.replace(/[\x80-\xFF]/g, one => high[one.charCodeAt(0) - 128]))
    } else {
      WORD.lastIndex = at
      const found = WORD.exec(source)
      if (found) {
        at = WORD.lastIndex
        const value = found[2] === undefined ? undefined : Number(found[2])
        // Raw bytes, among which a brace means nothing.
        if (found[1] === 'bin') at += Math.max(0, value ?? 0)
        else word(found[1], value)
        continue
      }
      const symbol = source[at + 1] ?? ''
      at += 2
      if (symbol === '*') { starred = true; continue }
      opened = false
      if (symbol === "'") {
        const code = parseInt(source.slice(at, at + 2), 16)
        at += 2
        if (!Number.isNaN(code)) add(code < 128 ? String.fromCharCode(code) : high[code - 128])
      } else if (symbol === '\n' || symbol === '\r') { if (!skip) end() }
      else if ('\\{}'.includes(symbol)) add(symbol)
      else if (symbol === '~') add('\u00A0')
      else if (symbol === '_') add('\u2011')
      else if (symbol === '-') add('\u00AD')
    }
  }
  const torn = groups.length > 0
  if (math) endMath()
  while (inners.length) closeGroup()
  flush()
  if (para.runs.length || para.after.length) end()
  return { blocks, outline, notes, lists, torn }
}

const OWN_SIGN = /^[*†‡§¶#+°]{1,4}$/

/** A note's paragraphs as its one, without the blank behind its number. */
function noteRuns(blocks: readonly Block[]): Run[] {
  const runs = blocks.flatMap((block, at) => [...at ? [{ t: SOFT }] : [], ...block.runs])
  while (runs.length > 1 && !runs[0].t.trim()) runs.shift()
  return runs.map((run, at) => at ? run : { ...run, t: run.t.trimStart() })
}

const colourOf = (entry: Entry): string | null =>
  Object.keys(entry).length ? rgbToHex([entry.red, entry.green, entry.blue].map(part => Math.min(255, Math.max(0, part ?? 0)))) : null
