import { statSync } from 'node:fs'
import { join } from 'node:path'
import { isRow, type Row } from '../../../common/row'
import { heldIn, writeJson } from '../../files'
import { known } from '../../library'

// The words of a project that no dictionary knows: its names above all. They hold in every volume and every language.

const FORMAT = 1
const { compare } = new Intl.Collator('de')

interface Words {
  /** Which writing of the file they were read from; a sync client may bring another at any time. */
  stamp: string
  /** The file as it stands; null where it stands and does not read. Then nothing is written over it. */
  row: Row | null
  all: Set<string>
  /** The lower-case form of each, for the words that a beginning sentence or a heading writes larger. */
  small: Map<string, string[]>
}

const held = new Map<string, Words>()

/** Hears each word that came or went by somebody else's hand: another device's, mostly. */
let told = (_word: string): void => {}
export function onWords(fn: (word: string) => void): void { told = fn }

const fileOf = (dir: string): string => join(dir, 'dictionary.json')

function stampOf(file: string): string {
  try {
    const { mtimeMs, size, ino } = statSync(file)
    return `${mtimeMs} ${size} ${ino}`
  } catch {
    return ''
  }
}

function wordsOf(dir: string, fresh = false, ours = false): Words {
  const file = fileOf(dir)
  const stamp = stampOf(file)
  const before = held.get(file)
  if (before?.stamp === stamp && !fresh) return before
  const row = readWords(file, fresh)
  // While the file does not read, the words last known hold: a name must not turn red over a client's half-written file.
  const all = row ? new Set(row.words) : before?.all ?? new Set<string>()
  const small = new Map<string, string[]>()
  for (const word of all) small.set(word.toLowerCase(), [...small.get(word.toLowerCase()) ?? [], word])
  const now = { stamp, row, all, small }
  held.set(file, now)
  // On a later turn: whoever asks here has not had its answer yet.
  const changed = before && !ours ? [...all].filter(word => !before.all.has(word)).concat([...before.all].filter(word => !all.has(word))) : []
  if (changed.length) setImmediate(() => changed.forEach(word => told(word)))
  return now
}

function readWords(file: string, toWrite: boolean): { words: string[] } & Row | null {
  const row = heldIn(file, toWrite)
  if (row === undefined) return { words: [] }
  if (!isRow(row) || Number(row.format) > FORMAT || !Array.isArray(row.words)) return null
  return { ...row, words: row.words.filter(word => typeof word === 'string') }
}

/** What can be a word of a dictionary at all. */
export const sayable = (word: unknown): word is string => typeof word === 'string' && /^[^\s\p{Cc}]+$/u.test(word) && word.length <= 100

export const holds = (dir: unknown, word: unknown): boolean => known(dir) && typeof word === 'string' && wordsOf(dir).all.has(word)

/** In the order in which they are read. */
export const words = (dir: unknown): string[] => known(dir) ? [...wordsOf(dir).all].sort(compare) : []

/** What makes a name's genitive: "Tharekians Schwert", "Tharek’s sword", "Felix’ Hut". */
const OWNED = /(?:['’]?s|['’])$/i

/** Whether the project knows a word as it stands in a text: as taken in, with a capital in front or in capitals, a name also as an owner. */
export function knower(dir: unknown): (word: string) => boolean {
  if (!known(dir)) return () => false
  const { all, small } = wordsOf(dir)
  const stands = (word: string): boolean =>
    all.has(word) || (small.get(word.toLowerCase()) ?? []).some(own => word === own.toUpperCase() || word === own[0].toUpperCase() + own.slice(1))
  const owner = (word: string): boolean => /^\p{Lu}/u.test(word) && OWNED.test(word) && small.get(word.replace(OWNED, '').toLowerCase())?.some(own => /^\p{Lu}/u.test(own)) === true
  return word => stands(word) || owner(word)
}

/** Takes a word in. Null where there is nothing to do, false where it did not reach the disk. */
export function learn(dir: unknown, word: unknown): boolean | null {
  if (!known(dir) || !sayable(word)) return null
  const { row, all } = wordsOf(dir, true)
  if (row && all.has(word)) return null
  return write(dir, row, [...all, word])
}

/** Hands a word back; what it answers is what `learn` answers. */
export function forget(dir: unknown, word: unknown): boolean | null {
  if (!known(dir)) return null
  const { row, all } = wordsOf(dir, true)
  if (row && !all.has(word as string)) return null
  return write(dir, row, [...all].filter(own => own !== word))
}

function write(dir: string, row: Row | null, all: string[]): boolean {
  const file = fileOf(dir)
  if (!row) {
    console.error(`${file} does not read and is not written over.`)
    return false
  }
  try {
    writeJson(file, { ...row, format: FORMAT, words: all.sort(compare) })
    wordsOf(dir, true, true)
    return true
  } catch (error) {
    console.error(`${file} is not writable: ${(error as Error).message}`)
    return false
  }
}
