import { blockText, insets, type Block } from '../../../common/editor'
import type { Dialect } from '../../../common/dialect'
import type { Finding } from '../../../common/records'
import { desk } from '../state'
import { cursorPlace } from '../writing'
import { isShown, langsNow, projectNow } from './switches'
import { drawFindings, drawnPieces, wipe } from './drawing'
import { forgetOver, keep } from './memory'
import { isWaved, loadWaved } from './waved'

// How checks look at the paper. A paragraph is asked about once for what it says, wherever it stands: the answer is kept by its
// text and the places where it changes language. What is found is marked as it comes, and drawn again without a question.

type Found = Pick<Finding, 'rule' | 'at' | 'length'>

export interface Checking<F extends Found> {
  /** Where the marks lie, over the sheets of the half in force. */
  layer(): HTMLElement
  /** The checks that look at the chapter in force. Each goes over the paper by itself, so that a slow one delays only its own marks. */
  checks(): readonly string[]
  /**
   * What a check finds in a paragraph as it was `said` when the question began; `block` itself may be written on meanwhile.
   * Null where the check never came to look.
   */
  ask(check: string, said: Block, block: Block, dialect: Dialect | null): Promise<readonly F[] | null>
  /** Who speaks a dialect in the chapter in force, for a check whose answers rest on it, as far as it was read. */
  dialect?(): Dialect | null
  readDialect?(): Promise<void>
}

export interface Findings<F extends Found> {
  /** Asks about the paragraphs on the paper that are new, and draws what is found as it comes. */
  look(): Promise<void>
  /** What is known against a paragraph as it reads now, save what the author waved away. */
  of(index: number): F[]
  /** Draws what is known of the paragraphs on the paper. Nobody is asked. */
  draw(): void
  wipe(): void
  /** Answers on their way are still kept, but no longer drawn. */
  stale(): void
  /** Forgets all that was found, or what these checks found. */
  forget(gone?: (check: string) => boolean): void
  /** A word came into the project's dictionary or left it; what was found about a text may have rested on it. */
  forgetOver(word: string): void
}

/** What an answer is kept by. The length in front tells a paragraph's languages from a text that begins alike. */
function keyOf(check: string, block: Block, dialect: Dialect | null): string {
  const said = insets(block).map(span => span.join(':')).join(',')
  return `${check}\0${dialect ?? ''}${block.form ?? ''}${said.length}:${said}${blockText(block)}`
}

/**
 * The paragraphs that stand drawn, those before the author's eyes first: while a long chapter is being laid there are thousands.
 * The one the author is in comes last of these, as it is about to change again.
 */
function inOrder(): number[] {
  const pieces = drawnPieces()
  const { top, bottom } = desk.half.desk.getBoundingClientRect()
  /** The first piece that ends below a height. */
  const below = (height: number) => {
    let [from, to] = [0, pieces.length]
    while (from < to) {
      const middle = (from + to) >> 1
      if (pieces[middle].getBoundingClientRect().bottom > height) to = middle
      else from = middle + 1
    }
    return from
  }
  const here = cursorPlace()?.[0]
  const blocks = (some: HTMLElement[]) => {
    const found = new Set(some.map(piece => Number(piece.dataset.block)))
    return here !== undefined && found.delete(here) ? [...found, here] : [...found]
  }
  return [...new Set([...blocks(pieces.slice(below(top), below(bottom) + 1)), ...blocks(pieces)])]
}

export function findingsBy<F extends Found>({ layer, checks, ask, dialect = () => null, readDialect }: Checking<F>): Findings<F> {
  const seen = new Map<string, readonly F[]>()
  /** The project and the languages it is true of. */
  let seenFor = ''
  /** The questions in the air, and how often something was forgotten: an answer asked for before that is not kept. */
  const asking = new Map<string, Promise<void>>()
  let age = 0
  /** Only the latest pass draws. */
  let turn = 0

  const blockAt = (index: number) => desk.view.openDoc?.blocks[index]
  const drop = () => wipe(layer())

  function foundBy(looking: readonly string[], index: number): F[] {
    const block = seen.size ? blockAt(index) : undefined
    const spoken = dialect()
    const found = block ? looking.flatMap(check => seen.get(keyOf(check, block, spoken)) ?? []) : []
    return found.length ? found.filter(finding => !isWaved(blockText(block!), finding)) : found
  }

  function draw(): void {
    drop()
    const looking = isShown() ? checks() : []
    if (!looking.length) return
    drawFindings(layer(), drawnPieces(), index => foundBy(looking, index))
  }

  async function askAbout(check: string, block: Block, key: string, spoken: Dialect | null): Promise<void> {
    const asked = age
    const found = await ask(check, structuredClone(block), block, spoken)
    if (found && asked === age) keep(seen, key, found)
  }

  /** Asks about the paragraphs one after another. What is not known as this begins is drawn here, whoever asked for it. */
  async function goOver(check: string, mine: number): Promise<void> {
    const spoken = dialect()
    const open = inOrder().filter(index => {
      const block = blockAt(index)
      // Sheets still to be laid anew may show more paragraphs than the chapter has now.
      return block && blockText(block) && !seen.has(keyOf(check, block, spoken))
    })
    for (const index of open) {
      const block = blockAt(index)
      if (!block) continue
      const key = keyOf(check, block, spoken)
      if (!seen.has(key)) {
        let asked = asking.get(key)
        if (!asked) {
          asked = askAbout(check, block, key, spoken)
          asking.set(key, asked)
        }
        await asked.finally(() => { if (asking.get(key) === asked) asking.delete(key) })
        if (mine !== turn) return
      }
      if (seen.get(key)?.length) drawFindings(layer(), drawnPieces(index), index => foundBy([check], index))
    }
  }

  async function look(): Promise<void> {
    const mine = ++turn
    if (!isShown()) return
    const looking = checks()
    if (!looking.length) return drop()
    const asks = [projectNow(), ...langsNow()].join('\0')
    if (seenFor !== asks) {
      seenFor = asks
      forget()
      drop()
    }
    await Promise.all([loadWaved(), readDialect?.()])
    if (mine !== turn) return
    draw()
    await Promise.all(looking.map(check => goOver(check, mine)))
  }

  /** The questions in the air rest on what is forgotten, too. */
  function forget(gone = (_check: string) => true): void {
    for (const key of seen.keys()) if (gone(key.slice(0, key.indexOf('\0')))) seen.delete(key)
    asking.clear()
    age++
  }

  return {
    look, draw, forget, wipe: drop,
    of: index => foundBy(checks(), index),
    stale() { turn++ },
    forgetOver(word) {
      forgetOver(seen, word)
      forget(() => false)
    },
  }
}
