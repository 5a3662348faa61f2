import { parentPort } from 'node:worker_threads'
import { turns } from '../../../common/turns'
import { offers, type Language } from './corrections'
import { open as opened } from './engine'
import type { Answer, Ask, Question } from './hunspell'
import { reader, type Reader } from './reading'

// Hunspell, in a thread of its own: opening a language takes it a moment, a suggestion at times a second, and the
// author types on meanwhile. Questions are answered in the order they came.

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
    open.set(ask.tag, { made, joins: !ask.dic.includes(0x27), read: ask.readings ? reader(ask.tag, ask.readings) : UNREAD, often: ask.often })
    return []
  }
  if (ask.act === 'close') {
    close(ask.tag)
    return []
  }
  const asked = ask.tags.flatMap(tag => open.get(tag) ?? [])
  if (ask.act === 'suggest') return offers(asked, plain(ask.word), ask.near, knows)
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
  if (word.includes('-')) return word.split('-').every(part => PART.test(part) || knows(language, part))
  const [, front] = word.includes("'") && (joins ? JOINED : SHORTENED).exec(word) || []
  return front !== undefined && (made.spell(front) || read.reads(front) || read.makes(front) || !joins && isBuilt(language, front))
}

/** What is a part of a word though it is none: a single letter as in "T-Shirt", and what only stands in front. */
const PART = /^(?:\p{L}?|anti|co|eco|ex|inter|mis|multi|neo|non|pre|pro|quasi|re|semi|sino|socio|sub|tri|ultra|un)$/iu
/** What is joined by an apostrophe to any word of a language whose list holds none. */
const JOINED = /^(.+)'(?:s|n|ne[mnrs]?)$/
/** The owner and the shortened verbs of English, also one behind the other: "someone else's", "the wind'll", "who'd've". Only "your're" is none. */
const SHORTENED = /^(?!(?:my|her|our|your|their|its)')(.+)'(?:s|ll|d|ve|re)$/i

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
