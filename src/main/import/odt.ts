import { ANCHOR, SOFT, type Align, type Block, type Run } from '../../common/editor'
import type { OutlineEntry } from '../../common/importing'
import type { Failure } from '../../common/records'
import { unzip } from '../files/zip'
import { headingCounter } from './counted'
import { formula, shifted } from './formula'
import { headLook, joinLooks, type Look, type Seen } from './looks'
import { odtStyles, type Said } from './odtstyles'
import { finished, lay, noDrops, titleOf, type Imported } from './result'
import { attr, collapsed, markupText, walk } from './xml'

// OpenDocument texts. Notes, comments and text frames stand inside the paragraph that carries them, so each open paragraph
// is kept until it closes.

const MIME = 'application/vnd.oasis.opendocument.text'
/** What is no text of the document: deleted passages, comments, printed note numbers, what describes a picture. */
const SKIP = new Set([
  'text:tracked-changes', 'office:annotation', 'text:note-citation', 'text:ruby-text', 'svg:title', 'svg:desc', 'office:binary-data', 'office:forms', 'draw:object',
])
const ALIGN: Readonly<Record<string, Align>> = { start: 'left', left: 'left', center: 'center', end: 'right', right: 'right', justify: 'justify' }
const QUOTE = /quot(?:e|ation)|zitat|blocktext/i
const COUNTED = { 'draw:image': 'images', 'table:table': 'tables', 'office:annotation': 'comments' } as const
/** The longest row of blanks that is believed. */
const MOST_BLANKS = 1000

interface Para {
  runs: Run[]
  /** The last run ends in a blank that the markup may have made. */
  loose: boolean
  seen: Seen[]
  level: number
  base: Said
  block: Omit<Block, 'runs'>
  /** The paragraphs of frames that hang on it. They stand behind it. */
  after: Para[]
  /** What held outside it. */
  marks: Said
}

/** A formula, which lies in the package as a document of its own, behind these words; empty for any other object. */
function formulaOf(part: Uint8Array | undefined, before: string | undefined): string {
  const source = markupText(part)
  if (!/<(?:math:)?math[\s>]/.test(source.slice(0, 2000))) return ''
  const math = formula()
  walk(source, { open: (name, tag) => math.open(name.replace(/^math:/, ''), tag), close: () => void math.close(), text: text => math.text(text) })
  return math.said(before)
}

export function readOdt(bytes: Uint8Array): Imported | Failure {
  const archive = unzip(bytes)
  if ('error' in archive) return archive
  const { files } = archive
  const mime = markupText(files.get('mimetype')).trim()
  if (mime && mime !== MIME) return { error: { code: 'noOdt' } }
  // Each file is enciphered by itself, and only the list of them says so.
  if (markupText(files.get('META-INF/manifest.xml')).includes('manifest:encryption-data')) return { error: { code: 'encrypted' } }
  const source = markupText(files.get('content.xml'))
  const from = /<office:text[\s/>]/.exec(source)?.index
  if (from === undefined) return { error: { code: 'noOdt' } }

  const styles = odtStyles(markupText(files.get('styles.xml')), source)
  const drops = noDrops()
  const blocks: Block[] = []
  const looks: (Look | null)[] = []
  const outline: OutlineEntry[] = []
  const notes = new Map<string, Run[]>()

  const count = headingCounter()
  let stack: Para[] = []
  let note: { runs: Run[]; outside: Para[] } | null = null
  let marks: Said = {}
  const trail: Said[] = []
  let skipped = 0
  let inside = false
  /** How many lists are open, and whether the outermost holds a point that is no heading. */
  let depth = 0
  let lists = 0
  let counted = false
  /** The frame holds a formula, and its picture shows the same once more. */
  let formula = false

  const emit = (para: Para) => {
    if (note) {
      // A note is one paragraph here; a line break is left of the others.
      if (note.runs.length) note.runs.push({ t: SOFT })
      note.runs.push(...para.runs)
    } else {
      const form = para.level ? styles.numberOf(para.level) : ''
      const number = form && count(para.level, form)
      if (number && !titleOf(para.runs)) para.runs.push({ t: number })
      const title = para.level ? titleOf(para.runs) : ''
      const look = joinLooks(para.seen)
      if (title) outline.push({ at: blocks.length, level: para.level, title, look: headLook(look) })
      lay(blocks, { ...para.block, runs: para.runs.length ? para.runs : [{ t: '' }] })
      looks.push(look)
    }
    para.after.forEach(emit)
  }
  const add = (t: string, loose = false) => {
    const para = stack.at(-1)
    if (!para || !t) return
    const { b, i, u, d, c, m, shift } = marks
    para.runs.push({ t: shifted(t, shift), ...b && { b }, ...i && { i }, ...u && { u }, ...d && { d }, ...c && { c }, ...m && { m } })
    para.loose = loose
    if (!/\S/.test(t)) return
    const { base } = para
    para.seen.push({
      size: marks.size ?? base.size ?? null, face: marks.face ?? base.face ?? null,
      b: b ?? base.b ?? false, i: i ?? base.i ?? false, u: u ?? base.u ?? false,
    })
  }
  const open = (tag: string, level: number) => {
    const style = attr(tag, 'text:style-name')
    const base = styles.of('paragraph', style)
    const align = ALIGN[styles.alignOf(style) ?? '']
    stack.push({
      runs: [], loose: false, seen: [], level, base, after: [], marks,
      block: { ...align && { align }, ...!level && QUOTE.test(styles.labelOf(style)) && { form: 'quote' as const }, ...base.ruled && { rule: true as const } },
    })
    // A heading is told by its level.
    marks = level ? {} : styles.ownOf(style)
  }
  const close = () => {
    const para = stack.pop()
    if (!para) return
    marks = para.marks
    const last = para.runs.at(-1)
    if (para.loose && last) last.t = last.t.slice(0, -1)
    const outer = stack.at(-1)
    if (outer) outer.after.push(para)
    else emit(para)
  }

  walk(source, {
    open(name, tag) {
      if (name === 'draw:frame') formula = false
      if (Object.hasOwn(COUNTED, name) && !(formula && name === 'draw:image')) drops[COUNTED[name as keyof typeof COUNTED]]++
      if (name === 'draw:object' && !skipped && inside) {
        const signs = formulaOf(files.get(`${(attr(tag, 'xlink:href') ?? '').replace(/^\.\/|\/$/g, '')}/content.xml`), stack.at(-1)?.runs.at(-1)?.t)
        formula = signs !== ''
        add(signs)
      }
      // A note in a note leaves nothing.
      if (skipped || SKIP.has(name) || name === 'text:note' && note) { skipped++; return }
      if (name === 'office:text') inside = true
      if (!inside) return
      switch (name) {
        case 'text:list': if (!note && !depth++) counted = false; return
        case 'text:p': if (depth && !note && !counted) { lists++; counted = true } return open(tag, 0)
        case 'text:h': return open(tag, Math.trunc(Number(attr(tag, 'text:outline-level'))) || 1)
        case 'text:span': trail.push(marks); marks = { ...marks, ...styles.of('text', attr(tag, 'text:style-name')) }; return
        case 'text:s': return add(' '.repeat(Math.min(MOST_BLANKS, Math.max(1, Math.trunc(Number(attr(tag, 'text:c'))) || 1))))
        case 'text:tab': return add('\t')
        case 'text:line-break': return add(SOFT)
        case 'text:note': {
          const para = stack.at(-1)
          if (!para) return
          const key = String(notes.size + 1)
          para.runs.push({ t: ANCHOR, o: key })
          para.loose = false
          note = { runs: [], outside: stack }
          notes.set(key, note.runs)
          stack = []
        }
      }
    },
    close(name) {
      if (skipped) { skipped--; return }
      if (name === 'office:text') inside = false
      else if (name === 'text:list') { if (!note && depth) depth-- }
      else if (name === 'text:span') marks = trail.pop() ?? {}
      else if (name === 'text:p' || name === 'text:h') close()
      else if (name === 'text:note' && note) {
        while (stack.length) close()
        // The blank between a note's number and its text is the word processor's.
        const [first] = note.runs
        if (first) first.t = first.t.trimStart()
        stack = note.outside
        note = null
      }
    },
    text(text) {
      const para = stack.at(-1)
      if (!inside || skipped || !para) return
      const said = collapsed(text)
      const told = said[0] === ' ' && (!para.runs.length || para.loose) ? said.slice(1) : said
      add(told, told.endsWith(' '))
    },
  }, { from })
  // Torn markup loses no text that was read.
  while (stack.length) close()
  return finished({ blocks, outline, drops, lists, notes, looks })
}
