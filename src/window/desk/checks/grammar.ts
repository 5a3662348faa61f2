import { ANCHOR, blockText, CELL, insets, SOFT, textOutside, type Block, type Inset } from '../../../common/editor'
import type { Finding } from '../../../common/records'
import { api } from '../../page'
import { WEB } from '../../pour'
import { linkSpans } from '../blocks'
import { desk } from '../state'
import { boxesOf, boxLength, cursorPlace, numberAt, PIECE } from '../writing'
import { grammarOn, isShown, langsNow, projectNow } from './asked'
import { drawMarks, line, marksOf, rowsOf, wipe, type Row } from './drawing'
import { isWaved, loadWaved } from './waved'
import { WORD } from './words'

// The dotted lines under what the grammar finds. A paragraph is asked about once for what it says, wherever it stands: its
// answer is kept by its text and the places where it changes language.

/** The most paragraphs whose answers are kept. */
const MOST = 2000

const seen = new Map<string, readonly Finding[]>()
/** The language that a text was found to be in, in a volume of several. */
const tongues = new Map<string, string>()
/** The project and the languages both are true of. */
let seenFor = ''
/** The questions in the air, and how often something was forgotten: an answer asked for before that is not kept. */
const asking = new Map<string, Promise<readonly Finding[] | null>>()
let age = 0
/** Only the latest pass draws. */
let turn = 0

/** What a paragraph's answer is kept by. The length in front tells its languages from a text that begins alike. */
export function keyOf(text: string, spans: readonly Inset[]): string {
  const said = spans.map(span => span.join(':')).join(',')
  return `${said.length}:${said}${text}`
}
export const keyOfBlock = (block: Block) => keyOf(blockText(block), insets(block))

/** Answers on their way are still kept, but no longer drawn. */
export const staleGrammar = (): void => { turn++ }
export const dropHints = (): void => wipe(desk.half.hints)

export function forgetFindings(): void {
  seen.clear()
  tongues.clear()
  asking.clear()
  age++
}

/** A word came into the project's dictionary or left it; what was found about a text may have rested on it. */
export function forgetFindingsOver(word: string): void {
  const small = word.toLowerCase()
  for (const memory of [seen, tongues]) for (const key of memory.keys()) if (key.toLowerCase().includes(small)) memory.delete(key)
  asking.clear()
  age++
}

export function keep<Value>(memory: Map<string, Value>, key: string, value: Value): void {
  memory.set(key, value)
  for (const oldest of memory.keys()) {
    if (memory.size <= MOST) return
    memory.delete(oldest)
  }
}

export const drawnPieces = (): HTMLElement[] => [...desk.view.stack.querySelectorAll<HTMLElement>(PIECE)]
/** The paragraphs that stand drawn, top to bottom. */
const drawnBlocks = (): number[] => [...new Set(drawnPieces().map(piece => Number(piece.dataset.block)))]

/** The paragraph the author is in comes last: it is the one about to change again. */
export function inOrder(): number[] {
  const here = cursorPlace()?.[0]
  const blocks = drawnBlocks()
  return here !== undefined && blocks.includes(here) ? [...blocks.filter(block => block !== here), here] : blocks
}

/** The language a paragraph is written in, its passages in others aside. */
export async function tongueOf(block: Block, dir: string, langs: readonly string[]): Promise<string> {
  if (langs.length < 2) return langs[0]
  const text = textOutside(block)
  const tongue = tongues.get(text) ?? await api.spelling.which(dir, [...langs], text.match(WORD) ?? [])
  keep(tongues, text, tongue)
  last.set(block, tongue)
  return tongue
}

/** What each paragraph was last found to be written in. */
const last = new WeakMap<Block, string>()
/** The language of a paragraph of the chapter in force, as far as it was asked about; a new one goes on in that of the one above. */
export function tongueNow(index: number): string | null {
  const { openDoc } = desk.view
  for (let at = index; at >= 0 && openDoc; at--) {
    const tongue = last.get(openDoc.blocks[at])
    if (tongue) return langsNow().some(lang => lang === tongue) ? tongue : null
  }
  return null
}

/** Where in a paragraph something was found. */
export type Stretch = Pick<Finding, 'at' | 'length'>

/** What is no text of the author's: the place of a note or picture, and the wall between two cells. */
const THINGS = new RegExp(`[${ANCHOR}${CELL}]`)

/** The findings whose correction would write into nothing but prose: none over an address, a link, a note's place or a cell's wall. */
export function overProse<Found extends Stretch>(block: Block, found: readonly Found[]): Found[] {
  const text = blockText(block)
  const spans = found.length ? [...[...text.matchAll(WEB)].map(({ 0: web, index }) => [index, index + web.length]), ...linkSpans(block).map(({ at, past }) => [at, past])] : []
  return found.filter(({ at, length }) => !THINGS.test(text.slice(at, at + length)) && !spans.some(([from, to]) => at < to && from < at + length))
}
export const proseOnly = (block: Block, found: readonly Finding[]): Finding[] => overProse(block, found).map(finding => {
  const { at, length, replacements } = finding
  // Two lines of a verse are not to become one with the correction.
  const parted = blockText(block).slice(at, at + length).includes(SOFT)
  return { ...finding, replacements: replacements.filter(word => !THINGS.test(word) && (!parted || word.includes(SOFT))) }
})

async function askAbout(block: Block, key: string): Promise<readonly Finding[] | null> {
  const [dir, langs, asked] = [projectNow(), langsNow(), age]
  const found = await api.grammar.check(await tongueOf(block, dir, langs), blockText(block), langs, dir, insets(block))
  // Null is a paragraph that nobody looked at.
  const kept = found && proseOnly(block, found)
  if (kept && asked === age) keep(seen, key, kept)
  return kept
}

/** Asks about the paragraphs on the paper that are new, one after another, and draws what is found as it comes. */
export async function markGrammar(): Promise<void> {
  const mine = ++turn
  if (!isShown()) return
  if (!grammarOn()) return dropHints()
  const asks = [projectNow(), ...langsNow()].join('\0')
  if (seenFor !== asks) {
    seenFor = asks
    forgetFindings()
    dropHints()
  }
  await loadWaved()
  if (mine !== turn) return
  drawGrammar()
  // What an earlier pass asked may be answered before this one gets there, and is then known but not drawn.
  const late = asking.size > 0
  for (const index of inOrder()) {
    const block = desk.view.openDoc?.blocks[index]
    if (!block || !blockText(block)) continue
    const key = keyOfBlock(block)
    if (seen.has(key)) continue
    let asked = asking.get(key)
    if (!asked) {
      // As it reads now: the author may write on before the answer comes.
      asked = askAbout(structuredClone(block), key)
      asking.set(key, asked)
    }
    const found = await asked.finally(() => { if (asking.get(key) === asked) asking.delete(key) })
    if (mine !== turn) return
    if (found?.length) drawFindings(desk.half.hints, [...desk.view.stack.querySelectorAll<HTMLElement>(`p[data-block="${index}"]`)], findingsIn)
  }
  if (late) drawGrammar()
}

/** What is known against a paragraph as it reads now, save what the author waved away. For a chapter that is checked. */
export function findingsIn(index: number): Finding[] {
  const block = desk.view.openDoc?.blocks[index]
  const found = block && seen.get(keyOfBlock(block))
  return found?.length ? found.filter(finding => !isWaved(blockText(block!), finding)) : []
}

/** Draws what is known of the paragraphs on the paper. Nobody is asked. */
export function drawGrammar(): void {
  const pieces = isShown() && grammarOn() ? drawnPieces() : []
  dropHints()
  drawFindings(desk.half.hints, pieces, findingsIn)
}

/** Draws into a layer what `foundIn` knows of the paragraphs that these pieces belong to. */
export function drawFindings(layer: HTMLElement, pieces: readonly HTMLElement[], foundIn: (index: number) => readonly Stretch[]): void {
  const known = new Map<string, readonly Stretch[]>()
  const rows = pieces.flatMap(piece => {
    const { block = '' } = piece.dataset
    const found = known.get(block) ?? foundIn(Number(block))
    known.set(block, found)
    return found.length ? boxesOf(piece).flatMap(box => rowsIn(box, found)) : []
  })
  drawMarks(layer, marksOf(rows, line))
}

/** A finding may go on in the next piece of its paragraph, on another sheet. */
function rowsIn(box: HTMLElement, found: readonly Stretch[]): Row[] {
  const start = numberAt(box)
  const length = boxLength(box)
  return found.flatMap(({ at, length: long }) => at < start + length && start < at + long ? rowsOf(box, Math.max(at - start, 0), Math.min(at + long - start, length)) : [])
}
