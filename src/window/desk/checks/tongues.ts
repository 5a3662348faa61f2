import { textOutside, type Block, type Doc } from '../../../common/editor'
import { api } from '../../page'
import { desk } from '../state'
import { langsNow, projectNow } from './switches'
import { forgetOver, keep } from './memory'
import { WORD } from './words'

// Which language a paragraph is written in, in a volume of several. The dictionaries are asked which of them knows its words.

/** By the text, and the project and the languages it is true of. */
const tongues = new Map<string, string>()
let knownFor = ''

/** The language a paragraph is written in as it was `said`, its passages in others aside. */
export async function tongueOf(said: Block, block: Block): Promise<string> {
  const [dir, langs] = [projectNow(), langsNow()]
  if (langs.length < 2) return langs[0]
  const asks = [dir, ...langs].join('\0')
  if (knownFor !== asks) {
    knownFor = asks
    tongues.clear()
  }
  const text = textOutside(said)
  const tongue = tongues.get(text) ?? await api.spelling.which(dir, langs, text.match(WORD) ?? [])
  if (knownFor === asks) keep(tongues, text, tongue)
  last.set(block, tongue)
  return tongue
}

export const forgetTongues = (): void => tongues.clear()
export const forgetTonguesOver = (word: string): void => forgetOver(tongues, word)

/** What each paragraph was last found to be written in. */
const last = new WeakMap<Block, string>()
/** Where the author last wrote, and in which language: Enter and Backspace make another record of a paragraph. */
let wrote: { doc: Doc; index: number; tongue: string } | null = null

/** The language of a paragraph of the chapter in force, as far as it was asked about; a new one goes on in that of the one above. */
export function tongueNow(index: number): string | null {
  const { openDoc: doc } = desk.view
  const langs = langsNow()
  // Asked at every keystroke: a long chapter in one language is not gone through for it.
  if (langs.length < 2 || !doc) return null
  const found = (at: number) => last.get(doc.blocks[at]) ?? tongues.get(textOutside(doc.blocks[at]) || NO_TEXT)
  let tongue = found(index)
  if (!tongue && wrote?.doc === doc && (wrote.index === index || wrote.index === index - 1)) tongue = wrote.tongue
  for (let at = index - 1; !tongue && at >= Math.max(0, index - ABOVE); at--) tongue = found(at)
  if (!tongue || !langs.some(lang => lang === tongue)) return null
  wrote = { doc, index, tongue }
  return tongue
}
/** So many paragraphs above a new one are looked at. */
const ABOVE = 50
/** An empty paragraph speaks no language, whatever was answered for one without words of its own. */
const NO_TEXT = ' '

/** By so many words at the most a paragraph shows its language while it is begun, and by no fewer. */
const [FEW, MANY] = [2, 12]
/** Who is quoted may speak another language than the one who tells of it. */
const QUOTED = /[„“”][^„“”]*[“”]/g
/** The language that the first words of a paragraph show, and `guess` where they are as much of that or already many. */
export async function tongueShown(index: number, guess: string): Promise<string> {
  const doc = desk.view.openDoc!
  const block = doc.blocks[index]
  const text = textOutside(block)
  const all = text.match(WORD) ?? []
  if (all.length < FEW || all.length > MANY) return guess
  const told = text.replace(QUOTED, ' ').match(WORD) ?? []
  const words = told.length < FEW ? all : told
  // Of two that know as many words the first one named is answered.
  const tongue = await api.spelling.which(projectNow(), [guess, ...langsNow().filter(lang => lang !== guess)], words)
  if (tongue !== guess) {
    last.set(block, tongue)
    wrote = { doc, index, tongue }
  }
  return tongue
}
