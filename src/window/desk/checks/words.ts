import { isHollow } from '../../pour'
import { desk } from '../state'
import { boxesOf, charsBefore, elementOf, PIECE, textsIn, type Position } from '../writing'
import { langsNow } from './switches'

// The words of the drawn text. They are read off the drawing, where an address is known for one and a passage says its
// language.

/**
 * A run of letters, with the apostrophes and hyphens that join it to others, also those that only show at a line's end. What is
 * left of a word is none: the "ve" of an "I‘ve", a "’ne", the "ig" of "100%ig". But ‘ also opens what is said in English.
 */
export const WORD = /(?<!(?:['’%\p{N}]|[\p{L}\p{M}]‘)[\p{L}\p{M}]*)[\p{L}\p{M}]+(?:(?:['’\u2011-]|\u00AD+)[\p{L}\p{M}]+)*/gu
/** A word as the dictionaries have it. */
const plain = (word: string): string => /[\u00AD\u2011]/.test(word) ? word.replaceAll('\u00AD', '').replaceAll('\u2011', '-') : word

export interface Word {
  /** The table cell or drawn piece it stands in, and where in its text. */
  box: HTMLElement
  at: number
  /** How it stands there, soft hyphens and all, and the word itself. */
  written: string
  word: string
  /** The language its passage is marked as; '' for the volume's own. */
  tongue: string
}

const NO_PROSE = '.weblink, .chapterlink'

/** The language a text of a box is marked as, or null in an address or link. The page around the box speaks its own. */
function tongueOf(text: Text, box: HTMLElement): string | null {
  const parent = text.parentElement!
  if (parent === box) return ''
  const inside = (selector: string) => {
    const found = parent.closest<HTMLElement>(selector)
    return found && found !== box && box.contains(found) ? found : null
  }
  return inside(NO_PROSE) ? null : inside('[lang]')?.lang ?? ''
}

/** The words of a box in their order; those that begin in an address or a link are left out. */
export function wordsIn(box: HTMLElement): Word[] {
  let whole = ''
  const pieces: { behind: number; tongue: string | null }[] = []
  for (const text of textsIn(box)) {
    if (isHollow(text)) continue
    whole += text.data
    pieces.push({ behind: whole.length, tongue: tongueOf(text, box) })
  }
  const words: Word[] = []
  let piece = 0
  for (const { 0: written, index: at } of whole.matchAll(WORD)) {
    const end = at + written.length
    // "Vorder- und Rückseite": half a word that another one completes. "MP3" is none.
    if (/^(?:-(?![\p{L}-])|\p{N})/u.test(whole.slice(end, end + 3))) continue
    while (pieces[piece].behind <= at) piece++
    const { tongue } = pieces[piece]
    if (tongue === null) continue
    // "nich’", "is’": in German this mark closes nothing, so the author has left the end out.
    if (whole[end] === '’' && /^\p{Ll}/u.test(written) && (tongue || langsNow().join()) === 'de-DE') continue
    words.push({ box, at, written, word: plain(written), tongue })
  }
  return words
}

/** What is read: the text, the notes at the foot of its sheets and the list of sources. A picture's text is its source. */
const LINES = `${PIECE}:not(.image), .footline, .bibrow`
/** The drawn line that a node stands in, if its words are read. */
export const readLineOf = (node: Node | null): HTMLElement | null => elementOf(node)?.closest<HTMLElement>(LINES) ?? null

/** The boxes of the drawn text of the chapter in force. */
export const boxesHere = (): HTMLElement[] => [...desk.view.stack.querySelectorAll<HTMLElement>(LINES)].flatMap(boxesOf)

/** The word at a position of the drawn text, its end included. */
export function wordAt(position: Position | null): Word | null {
  const node = position?.[0] ?? null
  const line = readLineOf(node)
  if (!position || !line) return null
  const box = elementOf(node)!.closest<HTMLElement>('.cell') ?? line
  const offset = charsBefore(box, ...position)
  return wordsIn(box).find(({ at, written }) => at <= offset && offset <= at + written.length) ?? null
}
