// Chapters as tiny texts, one line a paragraph, so that a case reads as one row: before, edit, after.
//
//   one *bold* _italic_ {n=card:tied} {o=f1}   marks, the shorthands for `b` and `i`, an anchor where there is no text
//   h1> Title        todo depth=1 done> tidy        rule ruleForm=stars>        center> in the middle
//   table cols=3 aligns=left,,right> A|B|C     cells; a soft break is written /
//   on[e tw]o        the range a case works on; a lone [ is a cursor
import { ALIGNS, ANCHOR, CELL, FORMS, SOFT, markKeys, markOf, type Block, type Doc, type ElementEntry, type Footnote, type Note, type Place, type Run } from '../../../src/common/editor/doc'

export interface Case { doc: Doc, from: Place, to: Place }

const NUMBERS = new Set(['lineHeight', 'ruleWeight', 'width', 'depth', 'cols', 's'])
const SIGNS: [string, string][] = [['|', CELL], ['/', SOFT], ['@', ANCHOR]]
const PIECE = /\*([^*]*)\*|_([^_]*)_|\{([^:}]*)(?::([^}]*))?\}|([^*_{]+)/g

/** The document of these lines with an entry for each note, footnote and element its marks name. */
export function chapter(...lines: string[]): Doc {
  return marked(...lines).doc
}

/** The document with the range its lines mark; the brackets themselves are no text. */
export function marked(...lines: string[]): Case {
  const places: Place[] = []
  const blocks = lines.map((line, index) => {
    const [, fields = '', words] = /^(?:([^>]*)> ?)?([^]*)$/.exec(line)!
    const runs = runsOf(words)
    let seen = 0
    for (const run of runs) {
      for (let at = run.t.search(/[[\]]/); at >= 0; at = run.t.search(/[[\]]/)) {
        places.push([index, seen + at])
        run.t = run.t.slice(0, at) + run.t.slice(at + 1)
      }
      seen += run.t.length
    }
    const full = runs.filter(run => run.t)
    return { ...fieldsOf(fields), runs: full.length ? full : [{ t: '' }] } as Block
  })
  const [from = [0, 0] as Place, to = from] = places
  return { doc: { blocks, ...entriesOf(blocks) }, from, to }
}

function runsOf(words: string): Run[] {
  return [...words.matchAll(PIECE)].map(([, bold, italic, marks, text, plain]) => {
    if (bold !== undefined) return { t: signed(bold), b: true }
    if (italic !== undefined) return { t: signed(italic), i: true }
    return marks === undefined ? { t: signed(plain) } : { t: text === undefined ? ANCHOR : signed(text), ...pairsOf(marks) }
  })
}

const signed = (text: string) => SIGNS.reduce((all, [sign, char]) => all.replaceAll(sign, char), text)

function fieldsOf(words: string): Record<string, unknown> {
  const { widths, aligns, ...fields } = pairsOf(words)
  for (const name of Object.keys(fields)) {
    if ((FORMS as readonly string[]).includes(name)) { fields.form = name; delete fields[name] }
    if ((ALIGNS as readonly string[]).includes(name)) { fields.align = name; delete fields[name] }
  }
  if (widths) fields.widths = String(widths).split(',').map(Number)
  if (aligns) fields.aligns = String(aligns).split(',')
  return fields
}

function pairsOf(words: string): Record<string, unknown> {
  return Object.fromEntries(words.split(' ').filter(Boolean).map(word => {
    const [name, value] = word.split('=')
    return [name, value === undefined ? true : NUMBERS.has(name) ? Number(value) : value]
  }))
}

function entriesOf(blocks: Block[]) {
  const notes = new Map<string, Note>()
  const footnotes = new Map<string, Footnote>()
  const elements = new Map<string, ElementEntry>()
  for (const run of blocks.flatMap(block => block.runs)) {
    if (run.n) notes.set(run.n, { id: run.n, text: run.n, page: 0, x: 1, y: 0 })
    if (run.o) footnotes.set(run.o, { id: run.o, runs: [{ t: run.o }] })
    for (const kind of markKeys(run)) {
      const id = markOf(run, kind) as string
      if (kind.length > 1) elements.set(id, { id, kind, alt: id })
    }
  }
  return { notes: [...notes.values()], textures: [], footnotes: [...footnotes.values()], ...elements.size && { elements: [...elements.values()] } }
}

/** The document's paragraphs as such lines, with `[` at a place where one is handed in. */
export function lines(doc: Doc, place?: Place): string[] {
  return doc.blocks.map((block, index) => {
    const { runs, form, align, ...fields } = block
    const head = [form, align, ...Object.entries(fields).map(pair)].filter(Boolean).join(' ')
    let left = index === place?.[0] ? place[1] : Infinity
    const words = runs.map((run, at) => {
      const here = left <= run.t.length && (left > 0 || at === 0) ? left : null
      left = here === null ? left - run.t.length : Infinity
      return runLine(here === null ? run : { ...run, t: run.t.slice(0, here) + '[' + run.t.slice(here) })
    }).join('')
    return head ? `${head}>${words && ` ${words}`}` : words
  })
}

function runLine(run: Run): string {
  const text = SIGNS.reduce((all, [sign, char]) => all.replaceAll(char, sign), run.t)
  const marks = markKeys(run)
  if (!marks.length) return text
  if (marks.length === 1 && run.b) return `*${text}*`
  if (marks.length === 1 && run.i) return `_${text}_`
  const anchor = /^(\[?)@(\[?)$/.exec(text)
  const named = marks.map(name => pair([name, markOf(run, name)])).join(' ')
  return anchor ? `${anchor[1]}{${named}}${anchor[2]}` : `{${named}:${text}}`
}

const pair = ([name, value]: [string, unknown]) => value === true ? name : `${name}=${value}`
