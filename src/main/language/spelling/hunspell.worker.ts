import { parentPort } from 'node:worker_threads'
import { turns } from '../../../common/turns'
import { open as opened, type Hunspell } from './engine'
import type { Answer, Ask, Question } from './hunspell'
import { reader, type Reader } from './reading'

// Hunspell, in a thread of its own: opening a language takes it a moment, a suggestion at times a second, and the
// author types on meanwhile. Questions are answered in the order they came.

interface Language {
  made: Hunspell
  /** Its words hold no apostrophe, so one joins a word and a shortened "es" or "ein": "geht's", "so'ne". */
  joins: boolean
  /** The package's own readings, which know words that its list does not hold. */
  read: Reader
  /** How common a word is, 0 the commonest; endless for one that is rarely written. */
  rank(word: string): number
}

/** Asked only for corrections, so the list stays the bytes it came as. */
function ranker(list: Uint8Array): (word: string) => number {
  const bytes = Buffer.from(`\n${Buffer.from(list).toString('utf8')}`)
  return word => {
    const at = bytes.indexOf(`\n${word.toLowerCase()}\n`)
    return at < 0 ? Infinity : at
  }
}

const port = parentPort!
const UNREAD: Reader = { reads: () => false, makes: () => false }
const open = new Map<string, Language>()

async function answer(ask: Ask): Promise<string[]> {
  if (ask.act === 'open') {
    close(ask.tag)
    const made = await opened(ask.aff, ask.dic)
    for (const line of ask.words) {
      // Behind a slash stands a word of the dictionary that inflects as this one does.
      const [word, like] = line.split('/')
      made.add(word, like)
    }
    open.set(ask.tag, { made, joins: !ask.dic.includes(0x27), read: ask.readings ? reader(ask.tag, ask.readings) : UNREAD, rank: ranker(ask.often) })
    return []
  }
  if (ask.act === 'close') {
    close(ask.tag)
    return []
  }
  const asked = ask.tags.flatMap(tag => open.get(tag) ?? [])
  if (ask.act === 'suggest') {
    const found = asked.flatMap(language => corrections(language, plain(ask.word)).map(word => ({ word, rank: language.rank(word) })))
    return found.sort((one, other) => one.rank === other.rank ? 0 : one.rank - other.rank).map(({ word }) => word)
  }
  return asked.length ? unknown(asked, ask.words) : []
}

/** A manuscript's apostrophe is curly, the dictionaries' is not. */
const plain = (word: string): string => word.includes('’') ? word.replaceAll('’', "'") : word

/** What makes a word known. What tells soonest stands first: a list takes its time over a word that it does not hold. */
const WAYS: ((language: Language, word: string) => boolean)[] = [
  ({ read }, word) => !word.includes('ß') && read.reads(word),
  ({ made }, word) => made.spell(word),
  isBuilt,
]

const knows = (language: Language, word: string): boolean => WAYS.some(way => way(language, word))

/** All words are asked the one way before the next: each looks into megabytes of its own. */
function unknown(languages: Language[], words: string[]): string[] {
  let left = words
  for (const way of WAYS) for (const language of languages) left = left.filter(word => !way(language, plain(word)))
  return left
}

function isBuilt(language: Language, word: string): boolean {
  const { made, joins, read } = language
  // The lists still read "Bewußtsein".
  const old = word.includes('ß')
  if ((old && read.reads(word) || read.makes(word)) && !(old && made.spell(word.replaceAll('ß', 'ss')))) return true
  // A single letter is one as well: "T-Shirt".
  if (word.includes('-')) return word.split('-').every(part => /^\p{L}?$/u.test(part) || knows(language, part))
  const [, front] = word.includes("'") && (joins ? JOINED : SHORTENED).exec(word) || []
  return front !== undefined && (made.spell(front) || read.reads(front) || read.makes(front) || !joins && isBuilt(language, front))
}

/** What is joined by an apostrophe to any word of a language whose list holds none. */
const JOINED = /^(.+)'(?:s|n|ne[mnrs]?)$/
/** The owner and the shortened verbs of English, also one behind the other: "someone else's", "the wind'll", "who'd've". Only "your're" is none. */
const SHORTENED = /^(?!(?:my|her|our|your|their|its)')(.+)'(?:s|ll|d|ve|re)$/i

/** A longer word is a slip of the hand that no dictionary mends, and would keep it busy for seconds. */
const LONGEST = 50

function corrections(language: Language, word: string): string[] {
  const { made } = language
  const parts = word.split('-')
  const wrong = parts.length > 1 ? parts.findIndex(part => part && !knows(language, part)) : -1
  if (wrong >= 0) return corrections(language, parts[wrong]).map(found => parts.with(wrong, found).join('-'))
  if (!word || word.length > LONGEST) return []
  const large = word[0].toUpperCase() + word.slice(1)
  // A noun may have lost its capital as well as a letter. A word that is also written small was offered so already.
  const nouns = large === word ? [] : made.suggest(large).filter(noun => !made.spell(noun[0].toLowerCase() + noun.slice(1)))
  return [...made.suggest(word), ...nouns].filter(found => !/^-|-$/.test(found))
}

function close(tag: string): void {
  open.get(tag)?.made.close()
  open.delete(tag)
}

const inTurn = turns()
port.on('message', ({ id, ask }: Question) => {
  void inTurn(async () => {
    try {
      port.postMessage({ id, words: await answer(ask) } satisfies Answer)
    } catch (error) {
      port.postMessage({ id, fault: String((error as Error | null)?.message ?? error) } satisfies Answer)
    }
  })
})
