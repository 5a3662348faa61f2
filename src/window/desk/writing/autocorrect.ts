import {
  autotype, blockText, compare, fixes, fixOf, insert, listTyped, marksAt, mayBeName, pickFix, setAnew, setForm, wordTyped,
  type Aids, type Doc, type Place, type Replacement, type TypedWord,
} from '../../../common/editor'
import { langsOf, languageOf, type TYPING_KEYS } from '../../../common/volume'
import { api } from '../../page'
import { settings, state } from '../../working'
import { rooms } from '../rooms'
import { desk } from '../state'
import { behindElement, cursorPlace, selectionRange, setCursor } from './cursor'
import { applyEdit, isClosed, layBetween, openBlank } from './edits'
import { keepStepPlace, oneStep, textUndone, type TextStep } from './steps'

// What the program writes for the author: quotation marks and dashes, lists, scene rules, the right letters of a mistyped
// word. Only the keystroke just made is looked at, and every exchange is a step of its own, so that one undo gives back
// exactly what was typed.

type TypingKey = typeof TYPING_KEYS[number]

/** Whether an aid is on: as the volume says, else as the author likes it. Read at every keystroke, for both can change meanwhile. */
export const typingOn = (key: TypingKey): boolean => (state.book?.typing as Aids & Record<string, boolean> | undefined)?.[key] ?? settings[key] ?? true

/** The language written at a place of the chapter: the passage's own, else its paragraph's. */
const tongueAt = (doc: Doc, at: Place): string => String(marksAt(doc, at).l ?? rooms.checks.tongueOf(at[0]) ?? languageOf(state.book))

/** The aids for what is written at a place, in the language written there. Of a footnote the place is its figure's. */
export function aidsAt(at: Place): Aids {
  const { openDoc } = desk.view
  return { quotes: typingOn('quotes'), dash: typingOn('dash'), lang: openDoc ? tongueAt(openDoc, at) : languageOf(state.book) }
}

/** The aids for a field beside the text: it speaks the language of the text at the caret. */
export const aidsHere = (): Aids => aidsAt(cursorPlace() ?? [0, 0])

/** Exchanges the quotation mark or dash that the keystroke made. Answers where the caret stands then. */
export function autotyped(at: Place): Place {
  const aids = aidsAt(at)
  const found = autotype(desk.view.openDoc!, at, aids)
  if (!found) return at
  const end: Place = [at[0], at[1] + found.text.length - (found.to[1] - found.from[1])]
  oneStep(() => { exchange(found.from, found.to, found.text, end) }, at)
  // A passage that is marked as one language needs no guess.
  if (MARK.test(found.text) && langsOf(state.book).length > 1 && !marksAt(desk.view.openDoc!, end).l) guess(found.from)
  return end
}

const MARK = /^[„“”‚‘’]$/
/**
 * In a volume of several languages a paragraph only shows its own as it is written, and a quotation opens it. These marks were
 * set meanwhile: where they stand, and the text up to the last of them.
 */
let guessed: { doc: Doc; block: number; places: number[]; head: string } | null = null

const textOf = (block: number) => blockText(desk.view.openDoc!.blocks[block] ?? { runs: [] })
const isGuessed = (block: number) => guessed?.doc === desk.view.openDoc && guessed.block === block && textOf(block).startsWith(guessed.head)

function guess([block, at]: Place): void {
  guessed = { doc: desk.view.openDoc!, block, places: [...isGuessed(block) ? guessed!.places : [], at], head: textOf(block).slice(0, at + 1) }
}

/** Sets the marks of a paragraph just begun as its language has them, once it shows. */
export async function marksShown([block, at]: Place): Promise<void> {
  const held = guessed
  if (!held || !isGuessed(block) || /\p{L}$/u.test(textOf(block).slice(0, at)) || marksAt(held.doc, [block, at]).l) return
  const taken = aidsAt([block, at]).lang!
  const set = setAnew(held.head, held.places, await rooms.checks.tongueShown(block, taken).catch(() => taken))
  const wrong = held.places.filter(at => set[at] !== held.head[at])
  const caret = cursorPlace()
  const range = selectionRange()
  // Another mark has been typed there meanwhile, and asks again. The author may have gone on to the next paragraph.
  const later = guessed !== held && guessed?.block === block
  if (!wrong.length || later || held.doc !== desk.view.openDoc || !textOf(block).startsWith(held.head) || rooms.writing.composing()) return
  if (!caret || !range || compare(...range) !== 0 || caret[0] === block && caret[1] < held.head.length) return
  oneStep(() => {
    for (const at of wrong) exchange([block, at], [block, at + 1], set[at], caret[0] === block ? caret : undefined)
    if (caret[0] === block) return
    setCursor(caret)
    keepStepPlace(caret)
  }, caret)
  if (guessed === held) guessed = { ...held, head: set }
}

/** Puts text in the place of another, written as that was. The caret goes behind it, or where it is to. */
function exchange(from: Place, to: Place, text: string, caret?: Place): Place {
  const marks = marksAt(desk.view.openDoc!, [from[0], from[1] + 1])
  return applyEdit(from, to, at => {
    const end = insert(desk.view.openDoc!, at, text, marks)
    return caret ?? end
  })
}

/** Makes the paragraph a list where its lead was just typed. */
export function listTypedNow(at: Place): void {
  const doc = desk.view.openDoc!
  const found = listTyped(doc, at, { bullets: typingOn('bullets'), numbers: typingOn('numbers') })
  if (found) oneStep(() => applyEdit(found.from, found.to, place => setForm(doc, place, place, found.form)[0]), found.from)
}

/** Makes a paragraph of dashes a scene rule. */
export function layRule(block: number): void {
  oneStep(() => applyEdit([block, 0], [block, blockText(desk.view.openDoc!.blocks[block]).length], ruleAt))
}

/**
 * Lays a scene rule at a place, as a change of an edit: in an empty paragraph itself, else between the text before the place
 * and behind it. Answers the head of the paragraph below, where the writing goes on. A table or picture has no such place, so
 * there it gets a paragraph beside them.
 */
export function ruleAt(at: Place): Place {
  const doc = desk.view.openDoc!
  const here = doc.blocks[at[0]]
  if (here.form === 'table' || isClosed(here)) at = openBlank(at[0], here.form === 'table' || behindElement())
  return layBetween(at, { rule: true })
}

/** What each step corrected by itself. */
const corrected = new WeakMap<TextStep, string>()
/** The last step corrected this word. */
export function noteCorrected(word: string): void {
  const step = textUndone().at(-1)
  if (step) corrected.set(step, word)
}
/** An author who takes a correction back means the word as it was, here and wherever it is typed again. */
export function tookBack(step: TextStep | undefined): void {
  const word = step && corrected.get(step)
  if (word) rooms.checks.keepWord(word)
}

/** A word that the keystroke ended and what it is to become; null where the dictionary does not know exactly one other reading of it. */
export async function fixTyped(doc: Doc, at: Place, lang: string): Promise<TypedWord & { fix: Replacement } | null> {
  const typed = typingOn('correct') ? wordTyped(doc, at) : null
  const forms = typed ? fixes(typed.word, lang) : []
  if (!typed || !forms.length) return null
  const fix = pickFix(typed.word, forms, new Set(await askWrong([typed.word, ...forms])))
  if (!fix || mayBeName(typed.word, fix, blockText(doc.blocks[typed.from[0]]).slice(0, typed.from[1])) || isName(typed.word) || await rooms.checks.keepsWord(typed.word)) return null
  // "Packte" is a word, but whoever types "Packet" means another one, and "falsh" is no "flash" between German words.
  if ((await likeliest(typed.word, await tongueTyped(doc, typed, lang)) ?? fix) !== fix) return null
  return { ...typed, fix: fixOf(typed, fix) }
}

/** Whether a word with a capital stands elsewhere in the chapter, too: no slip is made twice the same way, and a name is. */
function isName(word: string): boolean {
  if (!/^\p{Lu}\p{Ll}/u.test(word)) return false
  const whole = new RegExp(`(?<!\\p{L})${word}(?!\\p{L})`, 'gu')
  let count = 0
  for (const block of desk.view.openDoc?.blocks ?? []) if ((count += blockText(block).match(whole)?.length ?? 0) > 1) return true
  return false
}

/**
 * Corrects the word that the keystroke ended. The answer comes after further keystrokes, perhaps, and is dropped if anything it
 * was asked about has moved.
 */
export async function correctTyped(at: Place): Promise<void> {
  const { openDoc: doc } = desk.view
  const typed = doc && await fixTyped(doc, at, tongueAt(doc, at))
  const { view } = desk
  if (!typed || view.openDoc !== doc || view.readTurn || rooms.writing.composing() || !stands(typed)) return
  const range = selectionRange()
  const caret = cursorPlace()
  if (!caret || !range || compare(...range) !== 0) return
  const { from, to, text } = typed.fix
  const behind = caret[0] === to[0] && caret[1] >= to[1]
  oneStep(() => {
    exchange(from, to, text, behind ? caret : undefined)
    if (behind) return
    setCursor(caret)
    keepStepPlace(caret)
  }, caret)
  noteCorrected(typed.word)
}

async function askWrong(words: string[]): Promise<readonly string[]> {
  try {
    return await api.spelling.wrong(state.project?.dir ?? '', langsOf(state.book), words) ?? []
  } catch {
    return []
  }
}

/** The language of what was typed: of a new paragraph the checks only know it once the author rests. */
const tongueTyped = async (doc: Doc, { from, to }: TypedWord, lang: string): Promise<string> =>
  marksAt(doc, to).l ? lang : tongueIn(blockText(doc.blocks[from[0]]), lang)

/** Which of the volume's languages a text is written in; `lang` where its words tell nothing else. */
export async function tongueIn(text: string, lang: string): Promise<string> {
  const langs = langsOf(state.book)
  const words = text.match(/[\p{L}\p{M}’']+/gu) ?? []
  if (langs.length < 2 || words.length < 2) return lang
  return await api.spelling.which(state.project?.dir ?? '', [lang, ...langs.filter(other => other !== lang)], words).catch(() => lang) ?? lang
}

/** What a wrong word is taken for first in the language it is written in. */
async function likeliest(word: string, lang: string): Promise<string | undefined> {
  try {
    return (await api.spelling.suggest(state.project?.dir ?? '', [lang], word))?.[0]
  } catch {
    return undefined
  }
}

function stands({ from: [block, start], to, word }: TypedWord): boolean {
  const text = desk.view.openDoc!.blocks[block]
  return Boolean(text) && blockText(text).slice(start, to[1]) === word
}
