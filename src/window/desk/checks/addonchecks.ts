import { blockText, type Block } from '../../../common/editor'
import { api } from '../../page'
import { desk } from '../state'
import { checkTable, onCheckTable } from '../tree'
import { checkOn, isShown, langsNow, projectNow } from './asked'
import { wipe } from './drawing'
import { drawFindings, drawnPieces, inOrder, keep, keyOfBlock, overProse, tongueOf } from './grammar'
import { isWaved, loadWaved } from './waved'

// What the checks of add-ons find in the chapter. They run in processes of their own and are asked as the grammar is: each
// about a paragraph once for what it says.

/** What a check found. Its id is the rule the finding goes by, so that it can be waved away like one of the grammar's. */
export interface AddedFinding {
  rule: string
  at: number
  length: number
  message: string
  /** What a click puts in its place; '' takes it out. */
  take?: string
}

/** By the check and the paragraph; see `keyOf`. */
const seen = new Map<string, readonly AddedFinding[]>()
const memoryOf = (check: string, paragraph: string) => `${check}\0${paragraph}`
/** The languages it is true of. */
let seenFor = ''
const asking = new Map<string, Promise<boolean>>()
let age = 0
/** Only the latest pass draws. */
let turn = 0

export const staleAdded = (): void => { turn++ }
export const dropChecks = (): void => wipe(desk.half.checkLayer)

/** The checks of add-ons that look at the chapter in force. */
const addedChecks = (): string[] => checkTable().filter(({ id, owner }) => owner && checkOn(id)).map(({ id }) => id)

/** Asks about a paragraph as it reads now, and answers whether there is something new to draw. */
async function askAbout(check: string, block: Block, key: string): Promise<boolean> {
  const asked = age
  const lang = await tongueOf(block, projectNow(), langsNow())
  const { [check]: found } = await api.checks.run([check], { text: blockText(block), lang })
  // One that is missing never came to look.
  if (!found || asked !== age) return false
  keep(seen, key, overProse(block, found.map(({ from, to, message, take }) => ({ rule: check, at: from, length: to - from, message, take }))))
  return seen.get(key)!.length > 0
}

/** Each check goes over the paper by itself, so that a slow one delays only its own marks. */
async function goOver(check: string, mine: number): Promise<void> {
  for (const index of inOrder()) {
    const block = desk.view.openDoc?.blocks[index]
    if (!block || !blockText(block)) continue
    const key = memoryOf(check, keyOfBlock(block))
    if (seen.has(key)) continue
    let asked = asking.get(key)
    if (!asked) {
      asked = askAbout(check, structuredClone(block), key)
      asking.set(key, asked)
    }
    const more = await asked.finally(() => { if (asking.get(key) === asked) asking.delete(key) })
    if (mine !== turn) return
    if (more) drawChecks()
  }
}

export async function markChecks(): Promise<void> {
  const mine = ++turn
  if (!isShown()) return
  const checks = addedChecks()
  if (!checks.length) return dropChecks()
  const langs = langsNow().join(' ')
  if (seenFor !== langs) {
    seenFor = langs
    forget(() => true)
  }
  await loadWaved()
  if (mine !== turn) return
  drawChecks()
  await Promise.all(checks.map(check => goOver(check, mine)))
}

function forget(of: (check: string) => boolean): void {
  for (const key of seen.keys()) if (of(key.slice(0, key.indexOf('\0')))) seen.delete(key)
  asking.clear()
  age++
}

/** What is known against a paragraph as it reads now, save what the author waved away. */
export function addedFindingsIn(index: number, checks = addedChecks()): AddedFinding[] {
  const block = desk.view.openDoc?.blocks[index]
  if (!block || !checks.length || !seen.size) return []
  const key = keyOfBlock(block)
  return checks.flatMap(check => seen.get(memoryOf(check, key)) ?? []).filter(finding => !isWaved(blockText(block), finding))
}

/** Draws what is known of the paragraphs on the paper. Nobody is asked. */
export function drawChecks(): void {
  dropChecks()
  const checks = isShown() && seen.size ? addedChecks() : []
  if (checks.length) drawFindings(desk.half.checkLayer, drawnPieces(), index => addedFindingsIn(index, checks))
}

/** Follows which checks there are; `look` has the text looked at again. */
export function watchAdded(look: () => void): void {
  onCheckTable(before => {
    // One that reads otherwise is another: its code, its words or their language have changed.
    const old = new Set(before.map(row => JSON.stringify(row)))
    const same = new Set(checkTable().filter(row => old.has(JSON.stringify(row))).map(({ id }) => id))
    forget(check => !same.has(check))
    drawChecks()
    look()
  })
}
