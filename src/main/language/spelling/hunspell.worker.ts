import { parentPort } from 'node:worker_threads'
import { loadModule, type Hunspell } from 'hunspell-asm'
import { turns } from '../../../common/turns'
import type { Answer, Ask, Question } from './hunspell'
import { reader } from './reading'

// Hunspell, in a thread of its own: opening a language takes it a moment, a suggestion at times a second, and the
// author types on meanwhile. Questions are answered in the order they came.

interface Language {
  made: Hunspell
  /** Its words hold no apostrophe, so one joins a word and a shortened "es" or "ein": "geht's", "so'ne". */
  joins: boolean
  /** Whether the package reads a word that its list does not hold. */
  reads(word: string): boolean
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
const loading = loadModule()
const open = new Map<string, Language>()

async function answer(ask: Ask): Promise<string[]> {
  if (ask.act === 'open') {
    close(ask.tag)
    const { mountBuffer, unmount, create } = await loading
    const files = [ask.aff, ask.dic].map(file => mountBuffer(file))
    const made = create(files[0], files[1])
    files.forEach(unmount)
    for (const line of ask.words) add(made, line)
    open.set(ask.tag, { made, joins: !Buffer.from(ask.dic).includes("'"), reads: ask.readings ? reader(ask.tag, ask.readings) : () => false, rank: ranker(ask.often) })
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
  return asked.length ? ask.words.filter(word => !asked.some(language => knows(language, plain(word)))) : []
}

/** A manuscript's apostrophe is curly, the dictionaries' is not. */
const plain = (word: string): string => word.includes('’') ? word.replaceAll('’', "'") : word

function knows(language: Language, word: string): boolean {
  const { made, joins, reads } = language
  if (made.spell(word)) return true
  // The lists still read "Bewußtsein".
  if (reads(word) && !(word.includes('ß') && made.spell(word.replaceAll('ß', 'ss')))) return true
  // A single letter is one as well: "T-Shirt".
  if (word.includes('-')) return word.split('-').every(part => /^\p{L}?$/u.test(part) || knows(language, part))
  const [, front, short] = word.includes("'") && /^(.+)'(s|n|ne[mnrs]?)$/.exec(word) || []
  // Where the words hold apostrophes of their own, only an owner is made with one: "someone else's".
  if (!short || !joins && (short !== 's' || /^(?:her|our|your|their)$/i.test(front))) return false
  return made.spell(front) || reads(front)
}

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

/** Takes in a word of the program's own; behind a slash stands one of the dictionary that inflects as it does. */
function add(made: Hunspell, line: string): void {
  const [word, pattern] = line.split('/')
  made.addWord(word)
  if (pattern) made.addWordWithAffix(word, pattern)
}

function close(tag: string): void {
  open.get(tag)?.made.dispose()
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
