import { ANCHOR, SOFT, type Align, type Block, type Run } from '../../common/editor'
import type { Drops, OutlineEntry } from '../../common/importing'
import type { Failure } from '../../common/records'
import { unzip } from '../files/zip'
import { headingCounter } from './counted'
import { levelOf, listForms, stylesOf, takeProp, wordText, type Props, type Styles } from './docxstyles'
import { formula, shifted, type Formula, type Shift } from './formula'
import { headLook, joinLooks, type Look, type Seen } from './looks'
import { finished, lay, noDrops, titleOf, unsign, type Imported } from './result'
import { symbolOf } from './symbols'
import { attr, markupText, walk } from './xml'

// Word documents. What comes in is what a chapter can hold. Sizes and typefaces only tell what a paragraph looks like: on
// the text they would stand for ever, and the volume's own would pass it by.

const ALIGN: Readonly<Record<string, Align>> = { left: 'left', start: 'left', center: 'center', right: 'right', end: 'right', both: 'justify', distribute: 'justify' }
/** The style ids of a quotation, as word processors in both languages name them. */
const QUOTE = /quot(?:e|ation)|zitat|blocktext/i

/**
 * What is passed over whole: deleted text, the place a moved passage came from, properties as they were before a change,
 * the second drawing of a shape for old readers, the small text over a word, how a page is set.
 */
const SKIP = new Set(['w:del', 'w:moveFrom', 'w:rPrChange', 'w:pPrChange', 'mc:Fallback', 'w:rt', 'w:sectPr'])
/** The elements of a run that are a sign. */
const SIGNS: Readonly<Record<string, string>> = { 'w:tab': '\t', 'w:ptab': '\t', 'w:cr': SOFT, 'w:noBreakHyphen': '\u2011', 'w:softHyphen': '\u00AD' }

interface Para {
  runs: Run[]
  seen: Seen[]
  style?: string
  /** What the paragraph says itself: a level, or null for body text whatever its style says. */
  level?: number | null
  align?: Align
  /** It states that it runs from left to right. Who says so says "left" everywhere, whether or not the author did. */
  stated?: boolean
  ruled?: boolean
  list?: string | null
  /** It goes on in the next one: its end was deleted, or it is only the large initial of that. */
  joins?: boolean
  /** A new page or column began behind its last run. */
  torn?: boolean
  /** The paragraphs of text boxes that hang on it. They stand behind it. */
  after: Para[]
  own: Props
}

export function readDocx(bytes: Uint8Array): Imported | Failure {
  const archive = unzip(bytes)
  if ('error' in archive) return archive
  const { files } = archive
  const part = files.get('word/document.xml') ?? files.get(mainPart(markupText(files.get('[Content_Types].xml'))))
  if (!part) return { error: { code: 'noWord' } }
  const styles = stylesOf(files.get('word/styles.xml'))
  const drops = noDrops()
  const notes = new Map([...notesOf(files.get('word/footnotes.xml'), 'f'), ...notesOf(files.get('word/endnotes.xml'), 'e')])

  const blocks: Block[] = []
  const looks: (Look | null)[] = []
  const outline: OutlineEntry[] = []
  const formOf = listForms(files.get('word/numbering.xml'))
  const count = headingCounter()
  let lists = 0
  let inList = false
  const emit = (para: Para) => {
    const level = para.level === undefined ? styles.level(para.style) : para.level ?? undefined
    const list = para.list ?? styles.of(para.style).list ?? '0'
    const form = level && list !== '0' ? formOf(list, level) : ''
    const number = form && count(level!, form)
    if (number && !titleOf(para.runs)) para.runs.push({ t: number })
    const title = level ? titleOf(para.runs) : ''
    const look = joinLooks(para.seen)
    const isPoint = !level && list !== '0'
    if (isPoint && !inList) lists++
    inList = isPoint
    if (level && title) outline.push({ at: blocks.length, level, title, look: headLook(look) })
    lay(blocks, {
      ...para.align && !(para.stated && para.align === 'left') && { align: para.align }, ...!level && para.style && QUOTE.test(para.style) && { form: 'quote' as const },
      ...para.ruled && { rule: true as const }, runs: para.runs.length ? para.runs : [{ t: '' }],
    })
    looks.push(look)
    para.after.forEach(emit)
  }
  const body = wordText(part)
  const from = /<w:body[\s>]/.exec(body)?.index
  if (from !== undefined) paragraphs(body, from, { styles, drops, notes, emit, marked: body.includes('NOTEREF') ? markedNotes(body) : new Map() })
  return finished({ blocks, outline, drops, lists, notes, looks })
}

/** Some programs give the document another name, and only the list of types tells which part it is. */
const mainPart = (types: string): string => /PartName="\/([^"]+)"\s+ContentType="[^"]*wordprocessingml\.document\.main\+xml"/.exec(types)?.[1] ?? ''

const MARKED = /<w:bookmarkStart\b([^>]*)>(?:(?!<w:bookmark|<\/w:p>)[^]){0,800}?<w:(foot|end)noteReference\b([^>]*)>/g
/** The notes that have a bookmark, by its name: a second reference to a note names that. */
const markedNotes = (body: string): Map<string, string> =>
  new Map([...body.matchAll(MARKED)].map(([, mark, kind, note]) => [attr(mark, 'w:name') ?? '', kind[0] + attr(note, 'w:id')]))

interface Reading {
  /** Null inside notes, whose text is marked by itself alone. */
  styles: Styles | null
  drops: Drops
  notes: ReadonlyMap<string, Run[]> | null
  marked?: ReadonlyMap<string, string>
  emit(para: Para): void
  /** Hears every other element of a note part. */
  open?(name: string, tag: string): void
  close?(name: string): void
}

/** Reads paragraph after paragraph. One that stands inside another, in a text box, leaves that one whole. */
function paragraphs(source: string, from: number, { styles, drops, notes, marked, emit, open, close }: Reading): void {
  const stack: Para[] = []
  /** For each open drawing whether it has turned out to hold text, which comes along. */
  const drawings: boolean[] = []
  let held: Para | null = null
  let skipped = 0
  let where: 'run' | 'paragraph' | 'mark' | null = null
  let spoken = false
  let instructs = false
  let math: Formula | null = null
  /** The note whose own sign, such as a star, follows its reference in the run. The notes are counted here. */
  let signed: string | null = null
  /** What the open fields are to do, the innermost last; one that stands for a note shows a figure, which is no text. */
  const fields: { does: string; isNote: boolean }[] = []
  const anchorOf = (does: string): string | undefined => /\\f\b/.test(does) ? marked?.get(/^\s*NOTEREF\s+"?([^\s"]+)/.exec(does)?.[1] ?? '') : undefined
  /** Lays the anchor that a field stands for, if it does. */
  const refer = (para: Para | undefined, does: string): boolean => {
    const o = anchorOf(does)
    if (!para || !o || !notes?.has(o)) return false
    para.runs.push({ t: ANCHOR, o })
    return true
  }

  const add = (para: Para, t: string) => {
    if (fields.at(-1)?.isNote) return
    const note = signed === null ? undefined : notes!.get(signed)
    signed = null
    // A sign is one word at most; whatever else stands in its run is the author's.
    if (note && /^\s*\S{1,10}\s*$/.test(t)) return void unsign(note, t.trim())
    const { marks, seen, shift } = drawn(para, styles)
    // A new page parts two words; without it a line break has to.
    if (para.torn && t !== SOFT) para.runs.push({ t: SOFT, ...marks })
    para.torn = false
    para.runs.push({ t: shifted(t, shift), ...marks })
    if (seen && para.seen.at(-1) !== seen && /\S/.test(t)) para.seen.push(seen)
  }
  const endMath = () => {
    const para = stack.at(-1)
    const said = math!.said(para?.runs.at(-1)?.t)
    math = null
    if (!para || !said) return
    para.own = {}
    add(para, said)
  }
  const end = (para: Para) => {
    const outer = stack.at(-1)
    if (outer) return void outer.after.push(para)
    if (held) {
      para.runs.unshift(...held.runs)
      para.seen.unshift(...held.seen)
      para.after.unshift(...held.after)
    }
    held = para.joins ? para : null
    if (!held) emit(para)
  }
  /** No paragraph goes on in a table's cell or behind it. */
  const part = () => {
    if (held && !stack.length) emit(held)
    if (!stack.length) held = null
  }

  walk(source, {
    open(name, tag) {
      const para = stack.at(-1)
      if (where === 'mark' && para && (name === 'w:del' || name === 'w:moveFrom')) para.joins = true
      if (skipped || SKIP.has(name)) { skipped++; return }
      if (name === 'm:oMath') math ??= formula()
      if (math) return math.open(name.slice(2), tag)
      switch (name) {
        case 'w:p': stack.push({ runs: [], seen: [], after: [], own: {} }); where = null; return
        case 'w:r': if (para) para.own = {}; return
        case 'w:pPr': where = 'paragraph'; return
        case 'w:rPr': where = where === 'paragraph' ? 'mark' : 'run'; return
        case 'w:t': spoken = true; return
        case 'w:instrText': instructs = fields.length > 0; return
        case 'w:fldSimple': { const does = attr(tag, 'w:instr') ?? ''; fields.push({ does, isNote: refer(para, does) }); return }
        case 'w:fldChar': {
          const type = attr(tag, 'w:fldCharType')
          const field = fields.at(-1)
          if (type === 'begin') fields.push({ does: '', isNote: false })
          else if (type === 'end') fields.pop()
          else if (field) field.isNote = refer(para, field.does)
          return
        }
        case 'w:tbl': drops.tables++; part(); return
        case 'w:commentReference': drops.comments++; return
        case 'w:drawing': case 'w:pict': case 'w:object': drops.images++; drawings.push(false); return
        case 'w:txbxContent':
          if (drawings.at(-1) === false) { drops.images--; drawings[drawings.length - 1] = true }
          return
      }
      if (!para) return open?.(name, tag)
      if (where === 'run') return takeProp(para.own, name, tag)
      if (where === 'paragraph') return takeShape(para, name, tag)
      if (where === 'mark') return
      if (name === 'w:br') {
        if (['page', 'column'].includes(attr(tag, 'w:type') ?? '')) para.torn = para.runs.length > 0
        else add(para, SOFT)
      }
      else if (SIGNS[name]) add(para, SIGNS[name])
      else if (name === 'w:sym') add(para, symbolOf(tag))
      else if (name === 'w:footnoteReference' || name === 'w:endnoteReference') {
        const o = (name === 'w:footnoteReference' ? 'f' : 'e') + attr(tag, 'w:id')
        // A reference inside a bold word is no bold reference.
        if (!notes?.has(o)) return
        para.runs.push({ t: ANCHOR, o })
        if (['1', 'true', 'on'].includes(attr(tag, 'w:customMarkFollows') ?? '')) signed = o
      } else if (name === 'v:rect' && attr(tag, 'o:hr') === 't' && drawings.at(-1) === false) {
        // A line across the page is drawn as a shape.
        para.ruled = true
        drops.images--
        drawings[drawings.length - 1] = true
      }
    },
    close(name) {
      if (skipped) { skipped--; return }
      if (math) {
        if (math.close()) endMath()
        return
      }
      switch (name) {
        case 'w:r': signed = null; return
        case 'w:p': {
          const para = stack.pop()
          // A field that nobody ended takes no text along.
          for (const field of fields) field.isNote = false
          if (para) end(para)
          where = null
          return
        }
        case 'w:pPr': where = null; return
        case 'w:rPr': where = where === 'mark' ? 'paragraph' : null; return
        case 'w:t': spoken = false; return
        case 'w:instrText': instructs = false; return
        case 'w:fldSimple': fields.pop(); return
        case 'w:tc': part(); return
        case 'w:drawing': case 'w:pict': case 'w:object': drawings.pop(); return
      }
      if (!stack.length) close?.(name)
    },
    text(text) {
      if (math) { if (!skipped) math.text(text); return }
      const para = stack.at(-1)
      if (instructs && !skipped) fields.at(-1)!.does += text
      if (spoken && !skipped && para && text) add(para, text)
    },
  }, { from })
  // Torn markup loses no text that was read.
  if (math) endMath()
  while (stack.length) end(stack.pop()!)
  if (held) emit(held)
}

function takeShape(para: Para, name: string, tag: string): void {
  if (name === 'w:pStyle') para.style ??= attr(tag, 'w:val') ?? undefined
  else if (name === 'w:numId') para.list = attr(tag, 'w:val')
  else if (name === 'w:jc') para.align ??= ALIGN[attr(tag, 'w:val') ?? '']
  else if (name === 'w:framePr') para.joins = ['drop', 'margin'].includes(attr(tag, 'w:dropCap') ?? '')
  else if (name === 'w:bidi') para.stated = attr(tag, 'w:val') === '0'
  else if (name === 'w:outlineLvl') { if (para.level === undefined) para.level = levelOf(tag) }
  // Only an empty paragraph is a rule by its lower border; under a sentence it is dropped.
  else if (name === 'w:bottom' && !['none', 'nil', null].includes(attr(tag, 'w:val'))) para.ruled = true
}

interface Drawn { marks: Omit<Run, 't'>; seen: Seen | null; shift?: Shift | null }
const PLAIN: Drawn = { marks: {}, seen: null }
/** What runs without properties of their own look like, by the style of their paragraph: most of any text. */
const usual = new WeakMap<Styles, Map<string, Drawn>>()

/** The marks a run carries, by itself and its character style, and what it looks like, by its paragraph's style too. */
function drawn({ own, style }: Para, styles: Styles | null): Drawn {
  const bare = Object.keys(own).length === 0
  if (!styles) return bare ? PLAIN : { marks: marksOf(own), seen: null, shift: own.shift }
  if (!usual.has(styles)) usual.set(styles, new Map())
  const known = usual.get(styles)!
  const key = style ?? ''
  const kept = bare ? known.get(key) : null
  if (kept) return kept
  const props = { ...styles.of(own.style), ...own }
  const { size = null, face = null, b = false, i = false, u = false } = { ...styles.defaults, ...styles.of(style), ...props }
  const made = { marks: marksOf(props), seen: { size, face, b, i, u }, shift: props.shift }
  if (bare) known.set(key, made)
  return made
}

function marksOf({ b, i, u, strike, dstrike, c, m }: Props): Omit<Run, 't'> {
  return {
    ...b && { b: true as const }, ...i && { i: true as const }, ...u && { u: true as const }, ...(strike || dstrike) && { d: true as const },
    ...c && { c }, ...m && { m },
  }
}

/** The notes of one part by the letter and number that references name. A note of several paragraphs is one here. */
function notesOf(part: Uint8Array | undefined, letter: 'f' | 'e'): Map<string, Run[]> {
  const notes = new Map<string, Run[]>()
  const element = letter === 'f' ? 'w:footnote' : 'w:endnote'
  let note: Run[] | null = null
  const emit = (para: Para) => {
    if (note?.length) note.push({ t: SOFT })
    note?.push(...para.runs)
    para.after.forEach(emit)
  }
  paragraphs(wordText(part), 0, {
    styles: null, drops: noDrops(), notes: null, emit,
    open(name, tag) {
      if (name !== element) return
      const id = attr(tag, 'w:id')
      // The lines over the notes are kept among them.
      note = id === null || /separator$/i.test(attr(tag, 'w:type') ?? '') ? null : []
      if (note) notes.set(letter + id, note)
    },
    close(name) {
      if (name !== element) return
      // The space between a note's number and its text is the word processor's.
      if (note?.length) note[0] = { ...note[0], t: note[0].t.trimStart() }
      note = null
    },
  })
  return notes
}
