// The aids while typing. Each reads the text and answers a proposal; the desk carries it out as a step of its own,
// so that one undo gives back what was typed.
import { CELL, NO_INHERIT, blockText, type Doc, type Form, type Place } from './doc'
import { sliceRuns } from './places'

/** Put `text` where the characters from `from` to `to` stand. What was typed behind them stays. */
export interface Replacement { from: Place, to: Place, text: string }
/** A word that the last keystroke ended. */
export interface TypedWord { from: Place, to: Place, word: string }
/** Take the characters away and give the paragraph the sort. */
export interface TypedList { form: Form, from: Place, to: Place }
/** The other end of a quotation, and the mark it must become. */
export interface Mate { at: number, text: string }
/** Which aids are on; an absent one is off. `lang` is the language written in, German where none is named. */
export interface Aids { quotes?: boolean, dash?: boolean, bullets?: boolean, numbers?: boolean, lang?: string }

interface Span { at: number, length: number }

interface Marks { opening: string, closing: string }
type Typed = '"' | "'"
/** The marks written for a typed one, by language. */
const GERMAN: Record<Typed, Marks> = { '"': { opening: '„', closing: '“' }, "'": { opening: '‚', closing: '‘' } }
const ENGLISH: Record<Typed, Marks> = { '"': { opening: '“', closing: '”' }, "'": { opening: '‘', closing: '’' } }
const marksIn = (lang: string | undefined) => lang?.startsWith('en') ? ENGLISH : GERMAN
const isTyped = (char: string): char is Typed => Object.hasOwn(GERMAN, char)
/** In every language. */
const APOSTROPHE = '’'

/**
 * Words that have lost their beginning, and years their century. A mark typed there opens no quotation: "'ne", "'tis",
 * "rock 'n' roll", "in '45". What ends the word tells so; where a mark does, it was a quotation.
 */
const cut = ({ opening }: Marks, words: string) => new RegExp(`(?:${opening}(?:${words})|(?<=\\p{L} )${opening}\\d\\d(?:s|er\\p{Ll}*)?)(?=[^\\p{L}\\p{M}\\p{N}'’‘“”"-])`, 'u')
const CUT = new Map([
  [GERMAN, cut(GERMAN["'"], "[Ss]|[Nn]e?(?=\\s)|[Nn]e[mnrs]|n['‘](?= \\p{Lu})")],
  [ENGLISH, cut(ENGLISH["'"], "[Tt](?:il|is|was|were|will|would)|[ei]m|cos|n['’]?(?= \\p{L})")],
])
/** So many letters of the text tell of such a word. */
const CUT_MOST = 12

/** A quotation mark opens at the head of a text or behind one of these: a blank, a cell's start, a bracket, a dash. */
const OPENS = new RegExp(`[\\s${CELL}([{—–]`)

/**
 * The double marks a quotation may stand in. Not the straight one, which also means inches or code, nor guillemets,
 * which stay as the author set them, nor single marks, one of which is the apostrophe.
 */
const PAIRED = /[„“”]/

/** What goes on a word: both forms of the apostrophe among them, also the one written in older texts. */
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

/** The quotation mark, apostrophe or dash that the keystroke in front of `at` makes. */
export function autotype(doc: Doc, at: Place, on: Aids | null | undefined): Replacement | null {
  // At the head of a paragraph that was Enter, which ends the word above.
  const entered = at[1] === 0 && at[0] > 0
  const from = entered ? at[0] - 1 : at[0]
  const text = entered ? `${textBefore(doc, [from, Infinity]) ?? ''}\n` : textBefore(doc, at)
  if (text === null || !on) return null
  const typed = text.slice(-1)
  if (on.quotes && isTyped(typed)) return { from: [at[0], at[1] - 1], to: at, text: quoted(typed, text.slice(0, -1), '', on.lang) }
  // The word goes on: what closed a quotation was its apostrophe.
  const went = on.quotes && marksIn(on.lang) === GERMAN ? /(?<=\p{L})‘(\p{L})$/u.exec(text) : null
  if (went) return { from: [at[0], went.index], to: at, text: APOSTROPHE + went[1] }
  const short = on.quotes ? cutTyped(text, on.lang) : null
  if (short) return { from: [from, short.at], to: [from, short.at + short.word.length], text: short.word.replace(/^.|‘$/g, APOSTROPHE) }
  if (on.dash && text.endsWith('--')) return { from: [at[0], at[1] - 2], to: at, text: '—' }
  return null
}

/** A piece that arrives at once, with its quotation marks set; `ahead` is the paragraph's text in front of it. */
export function typeset(piece: string, ahead: string, on: Aids | null | undefined): string {
  if (!on?.quotes) return piece
  let written = ahead
  let read = 0
  for (const part of piece.split(/(["'])/)) {
    read += part.length
    written += isTyped(part) ? quoted(part, written, piece.slice(read, read + CUT_MOST), on.lang) : part
  }
  return written.slice(ahead.length)
}

/** A text whose marks at these places are set as another language has them, each in the place of the one that stood there. */
export function setAnew(text: string, places: readonly number[], lang: string): string {
  const chars = text.split('')
  for (const at of places) chars[at] = /[„“”]/.test(chars[at]) ? '"' : "'"
  const set = typeset(chars.join(''), '', { quotes: true, lang })
  for (const at of places) chars[at] = set[at]
  return chars.join('')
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

/** What is longer is no word, and would have as many forms as letters, each as long. */
const WORD_MOST = 200

/**
 * What a word may have been meant as: without its second capital, or with two neighbours exchanged. In English a word with a
 * capital is as a rule a name, and keeps its letters.
 */
export function fixes(word: string, lang?: string): string[] {
  if (word.length > WORD_MOST) return []
  const chars = [...word]
  const forms = new Set<string>()
  if (/^\p{Lu}{2}\p{Ll}+$/u.test(word)) forms.add(chars[0] + chars.slice(1).join('').toLowerCase())
  if (marksIn(lang) === ENGLISH && /^\p{Lu}/u.test(word)) return [...forms]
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

/** What nouns stand behind, with adjectives between: "das alte Huas". */
const NOUN_SLOT = /(?<!\p{L})(?:d(?:er|ie|as|e[mns])|(?:[mdsk]?ein|ihr|unser|euer)(?:e[mnrs]?)?|(?:dies|jed|welch|manch|all|viel|einig|beid)e[mnrs]?|[ai]m|[ai]ns|aufs|beim|vom|zu[mr]|zwei|drei|vier)(?: \p{Ll}+e[mnrs]?){0,2} $/iu
/** What sentences begin with as a rule. */
const BEGINS = new Set(`aber alle alles als also am auch auf aus bei beim bis da dabei damit danach dann darauf darum das dass dein deine dem den denn der deshalb die diese dieser dieses
  doch dort du durch ein eine einen einer eines einige endlich er erst es etwas für gegen gestern gut haben hast hat hatte heute hier hinter ich ihm ihn ihnen ihr ihre im immer in ist ja jeder jetzt
  kann kein keine komm langsam man manchmal mein meine mit nach natürlich neben nein nicht nichts niemand noch nun nur ob oben oder ohne plötzlich schließlich schon sehr sein seine seit seitdem
  sie sind so sogar trotzdem über um und unser unten unter viele vielleicht vom von vor während wann war waren warum was weder weil weiter welche wenn wer wie wieder wir wo zu zuerst zum zur zwei zwischen`.split(/\s+/))

/** Whether a word with a capital may be a name, and keeps its letters: "Thorne" is no "Throne" unless an article says so. */
export function mayBeName(word: string, fix: string, ahead: string): boolean {
  if (!/^\p{Lu}/u.test(word) || word.toLowerCase() === fix.toLowerCase()) return false
  return !BEGINS.has(fix.toLowerCase()) && !NOUN_SLOT.test(ahead.slice(-60))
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
export function quoteMate(body: string, at: number, length: number, word: string, finds: readonly Span[], lang?: string): Mate | null {
  const marks = marksIn(lang)
  const { opening, closing } = marks['"']
  const set = [...word].filter(char => char === opening || char === closing)
  if (set.length !== 1) return null
  const spot = at + word.indexOf(set[0])
  const mate = otherEnd(body.slice(0, at) + word + body.slice(at + length), spot, marks)
  if (mate === null || mate >= at && mate < at + word.length) return null
  const own = mate < at ? mate : mate + length - word.length
  const text = mate > spot ? closing : opening
  if (body[own] === text || !finds.some(find => find.at <= own && own < find.at + find.length)) return null
  return { at: own, text }
}

/** Where the quotation that begins or ends at `spot` has its other end. None reaches from one cell into another. */
function otherEnd(text: string, spot: number, marks: Record<Typed, Marks>): number | null {
  const { opening } = marks['"']
  let open: number[] = []
  for (let at = 0; at < text.length; at++) {
    if (text[at] === CELL) open = []
    if (!PAIRED.test(text[at])) continue
    const front = text[at - 1] ?? ''
    // Behind the dash that breaks speech off it ends, as where it is typed; only the opening mark never ends any.
    const breaksOff = DASH.test(front) && open.length > 0 && text[at] !== opening
    if ((opens(front) || front === marks["'"].opening) && !breaksOff) { open.push(at); continue }
    const start = open.pop()
    if (start === undefined) continue
    if (start === spot) return at
    if (at === spot) return start
  }
  return null
}

/** The word without its beginning that the last letter of a text has shown to be one. */
function cutTyped(text: string, lang: string | undefined): { at: number, word: string } | null {
  const tail = text.slice(-CUT_MOST)
  const short = CUT.get(marksIn(lang))!
  const found = short.exec(tail)
  return found && !short.test(tail.slice(0, -1)) ? { at: text.length - tail.length + found.index, word: found[0] } : null
}

/** The mark written for a typed one behind all the text before it in its paragraph; `behind` is what comes with it. */
function quoted(typed: Typed, ahead: string, behind: string, lang: string | undefined): string {
  const marks = marksIn(lang)
  const { opening, closing } = marks[typed]
  const front = ahead.slice(-1)
  // A quotation in another opens right behind the outer mark; two equal marks in a row are opening and closing.
  const inner = front === marks[typed === '"' ? "'" : '"'].opening
  // Speech that is broken off ends with a dash.
  if ((opens(front) || inner) && !(DASH.test(front) && speaks(ahead, typed, marks[typed]))) {
    const near = ahead.slice(-2)
    return typed === "'" && CUT.get(marks)!.exec(near + opening + behind)?.index === near.length ? APOSTROPHE : opening
  }
  return typed === "'" && (/^\p{L}/u.test(behind) || !speaks(ahead, typed, marks[typed])) ? APOSTROPHE : closing
}

const DASH = /[—–]/
/** Whether the last quotation of this kind has not ended in its cell. An apostrophe within a word ends none. */
function speaks(text: string, typed: Typed, { opening, closing }: Marks): boolean {
  const said = text.slice(text.lastIndexOf(CELL) + 1)
  const from = said.lastIndexOf(opening)
  return from >= 0 && !(typed === '"' ? /[“”]/ : new RegExp(`${closing}(?!\\p{L})`, 'u')).test(said.slice(from + 1))
}

const opens = (front: string) => !front || OPENS.test(front)

/** The paragraph's text up to a place, or null where there is no such paragraph. */
function textBefore(doc: Doc, [index, offset]: Place): string | null {
  const block = doc.blocks[index]
  return block ? blockText(block).slice(0, offset) : null
}
