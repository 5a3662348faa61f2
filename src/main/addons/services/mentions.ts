import { setImmediate } from 'node:timers/promises'
import type { Doc } from '../../../common/editor'
import type { Plain } from '../../../common/port'
import { failed, messageOf, type FoundAt } from '../../../common/records'
import { isRow } from '../../../common/row'
import { chapterIds } from '../../../common/tree'
import { turns } from '../../../common/turns'
import { chaptersRead, inChapter, RULES, type Rule } from '../../finds'
import { readTree } from '../../library'
import { allows, follow, serves, stopping, tell } from '../host'
import { harmless } from '../packages'
import { askedInBook } from './place'

// How often words stand in the open volume, and where: asked once, or watched and told again after each save. The count
// runs beside everything else in this process, so it takes a breath every few milliseconds.

/** The most words one question names, and the longest of them in code points. */
const MOST_WORDS = 50
const MOST_WORD = 200
/** The most places told of one word. Counts are never capped. */
const MOST_SPOTS = 500
/** So long the count keeps the thread to itself, in milliseconds. */
const SLICE = 8

interface Question { words: string[]; match: Rule; most: number }
interface Mention { count: number; spots: Omit<FoundAt, 'into'>[] }
type Mentions = Record<string, Mention>

/** What an add-on asks, held to its form. */
export function questionOf(act: 'mentions' | 'watch', asked: unknown): Question {
  const here = `addon:${act}`
  if (!isRow(asked)) throw new TypeError(`${here} wants { words, match?, spots? }`)
  const { words, spots = MOST_SPOTS } = asked
  if (!Array.isArray(words) || !words.length) throw new TypeError(`${here} wants at least one word in \`words\``)
  if (words.length > MOST_WORDS) throw new RangeError(`${here}: ${words.length} words, and ${MOST_WORDS} is the most`)
  if (!words.every(word => harmless(word, MOST_WORD))) throw new TypeError(`${here} wants words of at most ${MOST_WORD} harmless characters`)
  const match = RULES.find(rule => rule === (asked.match ?? 'loose'))
  if (!match) throw new TypeError(`${here}: "${asked.match}" is not one of ${RULES.join(', ')}`)
  if (!Number.isInteger(spots) || spots as number < 0 || spots as number > MOST_SPOTS) throw new RangeError(`${here}: \`spots\` is a whole number from 0 to ${MOST_SPOTS}`)
  return { words: [...new Set(words)], match, most: spots as number }
}

/** What was counted in a chapter as it was read. After a save only the chapter that was written is counted again. */
const counted = new WeakMap<Doc, Map<string, Mention>>()
/** How many words are remembered of a chapter before all are forgotten. */
const MOST_KNOWN = 1000

function mentionIn(doc: Doc, chapter: string, word: string, rule: Rule, most: number): Mention {
  const known = counted.get(doc) ?? new Map<string, Mention>()
  counted.set(doc, known)
  const key = `${rule} ${word}`
  let mention = known.get(key)
  if (!mention || mention.spots.length < Math.min(mention.count, most)) {
    if (known.size >= MOST_KNOWN) known.clear()
    const { count, spots } = inChapter(doc, chapter, word, rule, most)
    known.set(key, mention = { count, spots: spots.map(({ into: _into, ...spot }) => spot) })
  }
  return { count: mention.count, spots: mention.spots.slice(0, most) }
}

/** One count runs at a time: the breaths of many at once would be none. */
const inTurn = turns()

/** Every word's count and first places in a volume; null where it is none, or where `wanted` says that nobody waits any more. */
export const countMentions = (dir: string, question: Question, wanted = () => true): Promise<Mentions | null> =>
  inTurn(async () => wanted() ? count(dir, question, wanted) : null)

async function count(dir: string, { words, match, most }: Question, wanted: () => boolean): Promise<Mentions | null> {
  const read = readTree(dir)
  if (failed(read)) return null
  const found = new Map(words.map((word): [string, Mention] => [word, { count: 0, spots: [] }]))
  let since = performance.now()
  for (const { id, doc } of chaptersRead(dir, chapterIds(read.tree))) {
    for (const [word, held] of found) {
      const { count, spots } = mentionIn(doc, id, word, match, most - held.spots.length)
      held.count += count
      held.spots.push(...spots)
      if (performance.now() - since < SLICE) continue
      await setImmediate()
      if (!wanted()) return null
      since = performance.now()
    }
  }
  return Object.fromEntries(found)
}

serves('mentions', async (id, asked) => {
  const question = questionOf('mentions', asked)
  // Nobody waits for what an add-on asked that has gone since.
  const stopped = stopping(id)
  const { book } = await askedInBook('mentions')
  const found = await countMentions(book, question, () => !stopped.aborted)
  if (!found) throw new Error('addon:mentions cannot be answered: the open book is not one this program knows')
  return found
})

// ---- The watch ----

/** What each add-on watches. */
const watching = new Map<string, Question>()

serves('watch', (id, asked) => {
  if (asked === undefined || asked === null) watching.delete(id)
  else watching.set(id, questionOf('watch', asked))
  return watching.has(id)
})

export const watched = (): boolean => watching.size > 0

/** The volume whose words are to be told, and the telling under way. */
let due: string | null = null
let telling = false

/**
 * A save has changed paragraphs of this volume, which is the open one: every watch is counted and told. Saves that come while
 * it counts are told together, after it.
 */
export function tellMentions(dir: string): void {
  due = dir
  if (!telling) void tellDue()
}

async function tellDue(): Promise<void> {
  telling = true
  while (due !== null) {
    const dir = due
    due = null
    for (const [id, question] of [...watching]) await tellOne(dir, id, question).catch(fault => console.error(`The words "${id}" watches could not be counted: ${messageOf(fault)}`))
  }
  telling = false
}

let volumes = 0

async function tellOne(dir: string, id: string, question: Question): Promise<void> {
  const volume = volumes
  const stands = () => watching.get(id) === question
  if (!stands()) return
  if (!allows(id, 'writing:read')) return void watching.delete(id)
  const found = await countMentions(dir, question, () => stands() && volume === volumes)
  // Where no surface is left to hear it, nobody will ask for the end of the watch.
  if (found && stands() && volume === volumes && !tell(id, 'mentions', found as unknown as Plain)) watching.delete(id)
}

follow({ dropped: id => { watching.delete(id) }, entered() { volumes++; due = null } })
