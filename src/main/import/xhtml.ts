import { ANCHOR, COLOUR, SOFT, TAG, footOrder, listOf, type Align, type Block, type Form, type Run } from '../../common/editor'
import type { Drops } from '../../common/importing'
import { formula, shifted, type Formula, type Shift } from './formula'
import { lay } from './result'
import { marksIn, type Marked } from './stylesheet'
import { attr as read, collapsed, walk, XML_ENTITIES, type Entities } from './xml'

// One chapter file of an e-book. Every converter writes another markup, so only what ends a paragraph, what marks a word
// and what points to a note is known here; everything else lets its text through.

/** The names of the signs from the no-break space on, in their order. */
const LATIN = `nbsp iexcl cent pound curren yen brvbar sect uml copy ordf laquo not shy reg macr deg plusmn sup2 sup3 acute micro para middot cedil sup1
  ordm raquo frac14 frac12 frac34 iquest Agrave Aacute Acirc Atilde Auml Aring AElig Ccedil Egrave Eacute Ecirc Euml Igrave Iacute Icirc Iuml
  ETH Ntilde Ograve Oacute Ocirc Otilde Ouml times Oslash Ugrave Uacute Ucirc Uuml Yacute THORN szlig agrave aacute acirc atilde auml aring
  aelig ccedil egrave eacute ecirc euml igrave iacute icirc iuml eth ntilde ograve oacute ocirc otilde ouml divide oslash ugrave uacute ucirc
  uuml yacute thorn yuml`.split(/\s+/)
export const ENTITIES: Entities = {
  ...XML_ENTITIES, ...Object.fromEntries(LATIN.map((name, at) => [name, String.fromCharCode(0xA0 + at)])),
  thinsp: '\u2009', ensp: '\u2002', emsp: '\u2003', ndash: '–', mdash: '—', hellip: '…', bull: '•',
  lsaquo: '‹', rsaquo: '›', bdquo: '„', ldquo: '“', rdquo: '”', sbquo: '‚', lsquo: '‘', rsquo: '’',
  trade: '™', euro: '€', minus: '−', prime: '′', Prime: '″', OElig: 'Œ', oelig: 'œ', Scaron: 'Š', scaron: 'š',
}
export const attr = (tag: string, name: string): string => read(tag, name, ENTITIES) ?? ''

const words = (list: string) => new Set(list.split(' '))
const BLOCKS = words('p div li h1 h2 h3 h4 h5 h6 blockquote pre tr td th dt dd dl ul ol table thead tbody tfoot caption figure figcaption address section article main aside header footer nav body hr')
/** What is no text: the small one over a word, and all that is never shown. */
const SKIP = words('head style script noscript title svg template rt rp')
/** Written without an end, whether or not their tag says so. */
const VOID = words('br hr img image input')
const MARKS: Readonly<Record<string, 'b' | 'i' | 'd' | 'u'>> = { strong: 'b', b: 'b', em: 'i', i: 'i', cite: 'i', dfn: 'i', s: 'd', strike: 'd', del: 'd', u: 'u', ins: 'u' }
/** The first level belongs to the chapter's title, so the others move up. */
const HEADS: Readonly<Record<string, Form>> = { h1: 'h1', h2: 'h1', h3: 'h2', h4: 'h3', h5: 'h3', h6: 'h3' }
const ALIGN: Readonly<Record<string, Align>> = { left: 'left', center: 'center', right: 'right', justify: 'justify', start: 'left', end: 'right' }
const NOTE_CLASS = /\b(?:footnote|noteref|fnref)\b/i
/** The sign that leads from a note back into the text. */
const NOTE_BACK = /[↩↰⤴]\uFE0E?\uFE0F?\s*$/

const nameOf = (written: string): string => written.toLowerCase().split(':')[0]
/** The value a style attribute gives a property. */
const styled = (tag: string) => {
  const lines = attr(tag, 'style').split(';').map(line => line.split(':'))
  return (name: string): string | null => lines.find(([own]) => own.trim().toLowerCase() === name)?.slice(1).join(':').trim() ?? null
}

function colourOf(value: string | null): string | null {
  if (value === null) return null
  if (COLOUR.test(value)) return value.toUpperCase()
  return /^#[0-9a-f]{3}$/i.test(value) ? value.replace(/[0-9a-f]/gi, '$&$&').toUpperCase() : null
}

/** Whether a reference names the very file it stands in. */
type IsOwn = (file: string) => boolean

/** Where a link within its own file leads, or null. Many programs write the file's name all the same. */
function aimOf(tag: string, isOwn: IsOwn): string | null {
  const href = attr(tag, 'href')
  const at = href.indexOf('#')
  if (at < 0 || at > 0 && !isOwn(href.slice(0, at))) return null
  try { return decodeURIComponent(href.slice(at + 1)) } catch { return href.slice(at + 1) }
}
const isNoteLink = (tag: string) => /\bnoteref\b/.test(`${attr(tag, 'epub:type')} ${attr(tag, 'role')}`) || NOTE_CLASS.test(attr(tag, 'class'))
const saysBack = (tag: string) => /\bfootnote-back\b/.test(attr(tag, 'class')) || /\bbacklink\b/.test(`${attr(tag, 'epub:type')} ${attr(tag, 'role')}`)

/** What a note is where only a word at its head is named. */
const HOLDS = words('p li dd')

interface Links {
  notes: Set<string>
  backs: Set<string>
  /** The notes named at the head of a paragraph, by the paragraph's place among all tags. */
  heads: Map<number, string>
}

/** The places that references point at, and those that a note's way back points at: a reference, or what is laid around it. */
function linksOf(source: string, from: number, isOwn: IsOwn): Links {
  const ids = new Set<string>()
  const aims: string[] = []
  const backs = new Set<string>()
  if (!/noteref|footnote|fnref/i.test(source)) return { notes: ids, backs, heads: new Map() }
  const holders: [id: string, place: number][] = []
  let place = 0
  /** The open paragraph while nothing is said in it. */
  let holder = 0
  /** The names given since the last word. */
  let recent: string[] = []
  const around: { name: string; id: string }[] = []
  walk(source, {
    open(written, tag) {
      const name = nameOf(written)
      const id = attr(tag, 'id')
      place++
      if (BLOCKS.has(name)) { holder = HOLDS.has(name) ? place : 0; recent = [] }
      else if (id) { recent.push(id); if (holder) holders.push([id, holder]) }
      if (id) ids.add(id)
      if (name === 'a') {
        const aim = aimOf(tag, isOwn)
        if (isNoteLink(tag) && !saysBack(tag) && !(aim !== null && backs.has(aim))) {
          if (aim) aims.push(aim)
          for (const back of [...recent, ...around.map(one => one.id)]) if (back) backs.add(back)
        }
      }
      if (BLOCKS.has(name)) around.length = 0
      else if (!VOID.has(name)) around.push({ name, id })
    },
    close(written) {
      const name = nameOf(written)
      if (BLOCKS.has(name)) holder = 0
      const at = around.findLastIndex(one => one.name === name)
      if (at >= 0) around.length = at
    },
    text(text) { if (text.trim()) { holder = 0; recent = [] } },
  }, { from, entities: ENTITIES })
  const notes = new Set(aims.filter(aim => ids.has(aim)))
  return { notes, backs, heads: new Map(holders.filter(([id]) => notes.has(id)).map(([id, at]) => [at, id])) }
}

/** What holds inside a passage. */
type Passage = Marked & { c?: string | null; m?: string | null; l?: string }

export interface Content {
  blocks: Block[]
  /** The index of the paragraph made of the file's first top heading, or -1. */
  head: number
  /** By prefix and id, as their anchors name them. */
  notes: Map<string, Run[]>
}

export function contentOf(source: string, drops: Drops, prefix: string, classes: ReadonlyMap<string, Marked>, isOwn: IsOwn): Content {
  const from = /<body[\s>]/i.exec(source)?.index ?? 0
  const links = linksOf(source, from, isOwn)
  const blocks: Block[] = []
  const notes = new Map<string, Run[]>()
  /** Where the notes stood. One that nothing in the text points at stays there. */
  const asides = new Map<Block, string>()
  let headed: Block | null = null

  let runs: Run[] = []
  let shape: Omit<Block, 'runs'> = {}
  let titled = false
  const lists: ('ul' | 'ol' | 'todo')[] = []
  let quoted = 0
  const on = { b: 0, i: 0, d: 0, u: 0 }
  const passages: Passage[] = []
  const shifts: Shift[] = []
  let skip: { name: string; depth: number } | null = null
  let note: { id: string; name: string; depth: number; runs: Run[]; /** Its number stood in front. */ numbered?: true } | null = null
  /** How many paragraphs stand outside of the part that has only the notes. */
  let before = 0
  /** A rule right in front of the notes is the line over them. */
  let overNotes: Block | null = null
  let place = 0
  let math: Formula | null = null

  const said = (list: readonly Run[]) => list.some(({ t }) => t.trim())
  const marks = (): Omit<Run, 't'> => {
    const { b, i, d, u, c, m, l } = passages.at(-1) ?? {}
    return {
      ...(on.b > 0 || b) && { b: true as const }, ...(on.i > 0 || i) && { i: true as const }, ...(on.u > 0 || u) && { u: true as const }, ...(on.d > 0 || d) && { d: true as const },
      ...c && { c }, ...m && { m }, ...l && { l },
    }
  }
  const endMath = () => {
    const t = math!.said(runs.at(-1)?.t)
    math = null
    if (t) runs.push({ t, ...marks() })
  }
  const trimEnd = (list: Run[]) => { const last = list.at(-1); if (last) last.t = last.t.replace(/[ \t]+$/, '') }
  const finish = () => {
    if (said(runs)) {
      trimEnd(runs)
      if (note) note.runs.push(...note.runs.length ? [{ t: SOFT }] : [], ...runs)
      else {
        const block: Block = { ...quoted > 0 && { form: 'quote' as const }, ...shape, runs }
        if (titled) headed ??= block
        lay(blocks, block)
      }
    }
    runs = []
    shape = {}
    titled = false
  }
  const endNote = () => {
    finish()
    const kept = withoutBack(note!.runs, note!.numbered)
    const key = prefix + note!.id
    note = null
    if (!said(kept)) return
    const block: Block = { runs: kept }
    lay(blocks, block)
    if (notes.has(key)) return
    notes.set(key, kept)
    asides.set(block, key)
  }

  const openBlock = (name: string, tag: string) => {
    // The first paragraph of a point is the point.
    const point = (name === 'p' || name === 'div') && listOf({ ...shape, runs }) && !said(runs) ? shape : {}
    finish()
    if (name === 'blockquote') quoted++
    else if (name === 'ul') lists.push(/(?:^|\s|-)task/.test(attr(tag, 'class')) ? 'todo' : 'ul')
    else if (name === 'ol') lists.push('ol')
    else if (name === 'li') {
      const form = lists.at(-1) ?? 'ul'
      const depth = Math.max(0, lists.length - 1)
      shape = { form, ...depth && { depth }, ...form === 'todo' && /(?:^|\s)done(?:\s|$)/.test(attr(tag, 'class')) && { done: true as const } }
    } else if (HEADS[name]) {
      shape = { form: HEADS[name] }
      titled = name === 'h1'
    } else {
      const align = ALIGN[(styled(tag)('text-align') ?? attr(tag, 'align')).toLowerCase()]
      shape = { ...point, ...align && { align } }
    }
  }

  walk(source, {
    open(written, tag) {
      const name = nameOf(written)
      place++
      if (/(?:^|:)math$/i.test(written) && !skip) math ??= formula()
      if (math) return math.open(written.toLowerCase().replace(/^.*:/, ''), tag)
      if (skip) { if (name === skip.name) skip.depth++; return }
      if (SKIP.has(name)) { skip = { name, depth: 1 }; return }
      const id = links.heads.get(place) ?? attr(tag, 'id')
      if (note) { if (name === note.name) note.depth++ }
      else if (id && links.notes.has(id)) {
        finish()
        if (blocks.length > before && blocks.at(-1)!.rule) overNotes = blocks.at(-1)!
        note = { id, name, depth: 1, runs: [] }
        return
      }
      switch (name) {
        case 'input': return
        case 'br': runs.push({ t: SOFT, ...marks() }); return
        case 'hr': finish(); if (!note) blocks.push({ rule: true, runs: [{ t: '' }] }); return
        case 'img': case 'image': drops.images++; return
        case 'table': drops.tables++; break
        // The sign in front of a task; elsewhere a box holds text.
        case 'span': if (lists.at(-1) === 'todo' && /(?:^|\s)box(?:\s|$)/.test(attr(tag, 'class'))) { skip = { name, depth: 1 }; return } break
        case 'a': {
          const aim = aimOf(tag, isOwn)
          if (saysBack(tag) || aim !== null && links.backs.has(aim)) {
            if (note && !said(note.runs) && !said(runs)) note.numbered = true
            skip = { name, depth: 1 }
            return
          }
          if (!isNoteLink(tag)) break
          if (aim !== null && links.notes.has(aim) && !note) runs.push({ t: ANCHOR, o: prefix + aim })
          else drops.notes++
          // The figure in it is reckoned from the order of the notes.
          skip = { name, depth: 1 }
          return
        }
      }
      if (name === 'section' && /\bfootnotes\b/.test(`${attr(tag, 'epub:type')} ${attr(tag, 'class')}`)) { finish(); before = blocks.length }
      if (name === 'sup' || name === 'sub') shifts.push(name)
      else if (MARKS[name]) on[MARKS[name]]++
      else if (name === 'span' || name === 'a' || name === 'font') passages.push(passageOf(tag, passages.at(-1), classes))
      else if (BLOCKS.has(name)) openBlock(name, tag)
    },
    close(written) {
      const name = nameOf(written)
      if (math) {
        if (math.close()) endMath()
        return
      }
      if (skip) { if (name === skip.name && --skip.depth === 0) skip = null; return }
      if (note && name === note.name && --note.depth === 0) return endNote()
      if (name === 'sup' || name === 'sub') shifts.pop()
      else if (MARKS[name]) on[MARKS[name]] = Math.max(0, on[MARKS[name]] - 1)
      else if (name === 'span' || name === 'a' || name === 'font') passages.pop()
      else if (BLOCKS.has(name) && name !== 'hr') {
        // A paragraph without text may part two scenes.
        const empty = name === 'p' && !said(runs) && !note && !lists.length && blocks.length > 0
        finish()
        if (empty) lay(blocks, { runs: [{ t: '' }] })
        if (name === 'ul' || name === 'ol') lists.pop()
        if (name === 'blockquote') quoted = Math.max(0, quoted - 1)
      }
    },
    text(text) {
      if (math) return math.text(text)
      if (skip) return
      const one = collapsed(text)
      const last = runs.at(-1)
      // The indentation of the source is no place in the text, nor is it behind a line break or another blank.
      const t = !last || last.t === SOFT || last.t.endsWith(' ') ? one.replace(/^ /, '') : one
      if (t) runs.push({ t: shifted(t, shifts.at(-1)), ...marks() })
    },
  }, { from, entities: ENTITIES })
  if (math) endMath()
  if (note) endNote()
  finish()
  const anchored = footOrder(blocks)
  const text = blocks.filter(block => !anchored.has(asides.get(block) ?? ''))
  if (overNotes && text.at(-1) === overNotes) text.pop()
  return { blocks: text, head: headed ? text.indexOf(headed) : -1, notes }
}

function passageOf(tag: string, below: Passage = {}, classes: ReadonlyMap<string, Marked>): Passage {
  const value = styled(tag)
  const own: Passage = Object.assign({}, ...attr(tag, 'class').toLowerCase().split(/\s+/).map(name => classes.get(name)), marksIn(value))
  const l = attr(tag, 'lang') || attr(tag, 'xml:lang')
  const c = colourOf(value('color'))
  const m = colourOf(value('background-color')) ?? colourOf(value('background'))
  return { ...below, ...own, ...c && { c }, ...m && { m }, ...TAG.test(l) && { l } }
}

/** A note without the sign at its end that leads back, the blank in front of that, and what stands behind its number. */
function withoutBack(runs: Run[], numbered = false): Run[] {
  for (let at = runs.length - 1; at >= 0; at--) {
    const t = runs[at].t.replace(NOTE_BACK, '')
    runs[at] = { ...runs[at], t: t.trim() ? t.replace(/[ \t]+$/, '') : '' }
    if (t.trim()) break
  }
  if (runs.length) runs[0] = { ...runs[0], t: numbered ? runs[0].t.trimStart().replace(/^[.):]\s+/, '') : runs[0].t.trimStart() }
  return runs.filter(({ t }) => t)
}
