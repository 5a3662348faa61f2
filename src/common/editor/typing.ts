// The aids while typing. Each reads the text and answers a proposal; the desk carries it out as a step of its own,
// so that one undo gives back what was typed.
import { CELL, NO_INHERIT, blockText, type Doc, type Form, type Place } from './doc'
import { sliceRuns } from './places'

/** Put `text` where the characters from `from` to `to` stand. */
export interface Replacement { from: Place, to: Place, text: string }
/** A word that the last keystroke ended. */
export interface TypedWord { from: Place, to: Place, word: string }
/** Take the characters away and give the paragraph the sort. */
export interface TypedList { form: Form, from: Place, to: Place }
/** The other end of a quotation, and the mark it must become. */
export interface Mate { at: number, text: string }
/** Which aids are on; an absent one is off. */
export interface Aids { quotes?: boolean, dash?: boolean, bullets?: boolean, numbers?: boolean }

interface Span { at: number, length: number }

/** The mark written for a typed one, whatever the volume's language. A closing single mark is the apostrophe too. */
const QUOTES: Record<string, { opening: string, closing: string }> = {
  '"': { opening: '„', closing: '“' },
  "'": { opening: '‚', closing: '‘' },
}

/** A quotation mark opens at the head of a text or behind one of these: a blank, a cell's start, a bracket, a dash. */
const OPENS = new RegExp(`[\\s${CELL}([{—–]`)
/** A quotation in another opens right behind the outer mark; two equal marks in a row are opening and closing. */
const INNER: Record<string, string> = { '„': '‚', '‚': '„' }

/**
 * The double marks a quotation may stand in. Not the straight one, which also means inches or code, nor guillemets,
 * which stay as the author set them, nor single marks, one of which is the apostrophe.
 */
const PAIRED = /[„“”]/

/** What goes on a word: both forms of the apostrophe among them, or the letters around one would count as words. */
const WORD_GOES_ON = "[\\p{L}\\p{M}\\p{N}'’‘-]"
const GOES_ON = new RegExp(WORD_GOES_ON, 'u')
const LAST_WORD = new RegExp(`(?<!${WORD_GOES_ON})[\\p{L}\\p{M}]+$`, 'u')

const TYPED_LISTS = [
  { lead: '- ', form: 'ul', aid: 'bullets' },
  { lead: '1. ', form: 'ol', aid: 'numbers' },
] as const

const DASHES = /^[-—]+$/
/** The weight that makes a scene rule; an em dash weighs two, as it may stand for two typed hyphens. */
const RULE_DASHES = 3

/** The quotation mark or dash that the keystroke in front of `at` makes. */
export function autotype(doc: Doc, at: Place, on: Aids | null | undefined): Replacement | null {
  const text = textBefore(doc, at)
  if (text === null || !on) return null
  const typed = text.slice(-1)
  if (on.quotes && typed in QUOTES) return { from: [at[0], at[1] - 1], to: at, text: quoted(typed, text.slice(-2, -1), text.slice(0, -1)) }
  if (on.dash && text.endsWith('--')) return { from: [at[0], at[1] - 2], to: at, text: '—' }
  return null
}

/** A piece that arrives at once, with its quotation marks set; `ahead` is the paragraph's text in front of it. */
export function typeset(piece: string, ahead: string, on: Aids | null | undefined): string {
  if (!on?.quotes) return piece
  let written = ahead
  let front = ahead.slice(-1)
  for (const part of piece.split(/(["'])/)) {
    const set = Object.hasOwn(QUOTES, part) ? quoted(part, front, written) : part
    written += set
    front = set.slice(-1) || front
  }
  return written.slice(ahead.length)
}

/** The list that a lead typed at the head of an ordinary paragraph begins. */
export function listTyped(doc: Doc, at: Place, on: Aids | null | undefined): TypedList | null {
  const block = doc.blocks[at[0]]
  if (!block || !on || block.form || block.rule) return null
  const text = textBefore(doc, at)
  const list = TYPED_LISTS.find(({ lead, aid }) => on[aid] && lead === text)
  return list ? { form: list.form, from: [at[0], 0], to: at } : null
}

/** Whether the paragraph typed in has become a scene rule: dashes and nothing else. */
export function ruleTyped(doc: Doc, at: Place): boolean {
  const block = doc.blocks[at[0]]
  if (!block || block.form) return false
  const text = blockText(block)
  return DASHES.test(text) && text.replaceAll('—', '--').length >= RULE_DASHES
}

/**
 * The word that the last keystroke ended; at the head of a paragraph that was Enter, and the word ends the paragraph
 * above. None where the letters are the tail of something longer, or stand in a chapter link, an anchor or a passage
 * left out of the export.
 */
export function wordTyped(doc: Doc, at: Place): TypedWord | null {
  const entered = at[1] === 0
  const index = entered ? at[0] - 1 : at[0]
  const text = textBefore(doc, [index, entered ? Infinity : at[1]])
  if (text === null) return null
  const typed = entered ? '' : [...text.slice(-2)].at(-1) ?? ''
  const found = GOES_ON.test(typed) ? null : LAST_WORD.exec(text.slice(0, text.length - typed.length))
  if (!found) return null
  const [word] = found
  const [start, end] = [found.index, found.index + word.length]
  const runs = sliceRuns(doc.blocks[index].runs, start, end)
  if (runs.some(run => NO_INHERIT.some(mark => run[mark]))) return null
  return { from: [index, start], to: [index, end], word }
}

/** What a word may have been meant as: without its second capital, or with two neighbours exchanged. */
export function fixes(word: string): string[] {
  const chars = [...word]
  const forms = new Set<string>()
  if (/^\p{Lu}{2}\p{Ll}+$/u.test(word)) forms.add(chars[0] + chars.slice(1).join('').toLowerCase())
  for (let at = 0; at + 1 < chars.length; at++) {
    forms.add([...chars.slice(0, at), chars[at + 1], chars[at], ...chars.slice(at + 2)].join(''))
  }
  forms.delete(word)
  return [...forms]
}

/** The one right form of a word the dictionary does not know, or null; `wrong` holds what it does not know. */
export function pickFix(word: string, forms: readonly string[], wrong: ReadonlySet<string>): string | null {
  const known = forms.filter(form => !wrong.has(form))
  return wrong.has(word) && known.length === 1 ? known[0] : null
}

/** The change that makes a typed word its fix, over the characters that differ and no others. */
export function fixOf({ from: [block, start], word }: TypedWord, fix: string): Replacement {
  const was = [...word]
  const now = [...fix]
  const first = now.findIndex((char, at) => char !== was[at])
  const last = now.findLastIndex((char, at) => char !== was[at])
  const from = start + was.slice(0, first).join('').length
  const to = from + was.slice(first, last + 1).join('').length
  return { from: [block, from], to: [block, to], text: now.slice(first, last + 1).join('') }
}

/**
 * The other end of the quotation whose one mark the suggestion `word` sets in place of the finding at `at`. Only where
 * another finding covers that end, too: what the grammar does not flag stays as the author wrote it.
 */
export function quoteMate(body: string, at: number, length: number, word: string, finds: readonly Span[]): Mate | null {
  if (word.match(/[„“]/g)?.length !== 1) return null
  const spot = at + word.search(/[„“]/)
  const mate = otherEnd(body.slice(0, at) + word + body.slice(at + length), spot)
  if (mate === null || mate >= at && mate < at + word.length) return null
  const own = mate < at ? mate : mate + length - word.length
  const text = mate > spot ? '“' : '„'
  if (body[own] === text || !finds.some(find => find.at <= own && own < find.at + find.length)) return null
  return { at: own, text }
}

/** Where the quotation that begins or ends at `spot` has its other end. None reaches from one cell into another. */
function otherEnd(text: string, spot: number): number | null {
  let open: number[] = []
  for (let at = 0; at < text.length; at++) {
    if (text[at] === CELL) open = []
    if (!PAIRED.test(text[at])) continue
    const front = text[at - 1] ?? ''
    // Behind the dash that breaks speech off it ends, as where it is typed; only the low mark never ends any.
    const breaksOff = DASH.test(front) && open.length > 0 && text[at] !== '„'
    if (opens('„', front) && !breaksOff) { open.push(at); continue }
    const start = open.pop()
    if (start === undefined) continue
    if (start === spot) return at
    if (at === spot) return start
  }
  return null
}

/** The mark written for a typed one behind the character `front`, '' where none stands there, and all the text before it. */
function quoted(typed: string, front: string, ahead: string): string {
  const { opening, closing } = QUOTES[typed]
  // Speech that is broken off ends with a dash.
  return opens(opening, front) && !(DASH.test(front) && GOES_ON_SPEAKING[typed].test(ahead)) ? opening : closing
}

const DASH = /[—–]/
/** A text whose last quotation has not ended in its cell. An apostrophe within a word ends none. */
const GOES_ON_SPEAKING: Record<string, RegExp> = {
  '"': new RegExp(`„[^“”${CELL}]*$`),
  "'": new RegExp(`‚(?:[^‘${CELL}]|‘(?=\\p{L}))*$`, 'u'),
}

const opens = (opening: string, front: string) => !front || OPENS.test(front) || INNER[opening] === front

/** The paragraph's text up to a place, or null where there is no such paragraph. */
function textBefore(doc: Doc, [index, offset]: Place): string | null {
  const block = doc.blocks[index]
  return block ? blockText(block).slice(0, offset) : null
}
