import type { Dictionary, LaidToken } from '../../types'

// What the token rules ask of a word's readings. A word that is not there answers no.

export type Word = LaidToken | undefined

export type Kind = 'EIG' | 'PA' | 'SUB' | 'VER' | 'ADJ' | 'PRO' | 'ART'
export interface Parsed { type?: Kind; casus?: string; num?: string; gen?: string; det?: string }

const MAIN = new Set(['SUB', 'VER', 'ADJ', 'PRO', 'ART'])
const FIELD: Record<string, [field: 'casus' | 'num' | 'gen' | 'det', value: string]> = {
  NOM: ['casus', 'NOM'], AKK: ['casus', 'AKK'], DAT: ['casus', 'DAT'], GEN: ['casus', 'GEN'],
  SIN: ['num', 'SIN'], PLU: ['num', 'PLU'],
  // A noun that has only a plural is declined with the feminine ones.
  MAS: ['gen', 'MAS'], FEM: ['gen', 'FEM'], NEU: ['gen', 'NEU'], NOG: ['gen', 'FEM'], ALG: ['gen', 'ALG'],
  IND: ['det', 'IND'], DEF: ['det', 'DEF'],
}

/** A dictionary has some hundred tags, and every word is asked for its own again and again. */
const PARSED = new Map<string, Parsed | null>()

/** A tag's type, case, number, gender and determination; null where it is too short to carry any. */
export function parse(tag: string): Parsed | null {
  let parsed = PARSED.get(tag)
  if (parsed === undefined) PARSED.set(tag, parsed = parsedAfresh(tag))
  return parsed
}

function parsedAfresh(tag: string): Parsed | null {
  const parts = tag.split(':').filter(Boolean)
  if (parts.length < 3) return null
  const parsed: Parsed = {}
  for (const part of parts) {
    if (part === 'EIG') parsed.type = 'EIG'
    else if (part === 'PA1' || part === 'PA2') parsed.type = 'PA'
    else if (MAIN.has(part)) parsed.type ??= part as Kind
    else if (Object.hasOwn(FIELD, part)) parsed[FIELD[part][0]] = FIELD[part][1]
  }
  return parsed
}

export const hasTag = (word: Word, tag: string): boolean => !!word?.readings.some(reading => reading.tag === tag)
export const tagFrom = (word: Word, head: string): boolean => !!word?.readings.some(reading => reading.tag?.startsWith(head))
export const tagHolds = (word: Word, piece: string): boolean => !!word?.readings.some(reading => reading.tag?.includes(piece))
export const tagFits = (word: Word, shape: RegExp): boolean => !!word?.readings.some(({ tag }) => tag !== null && shape.test(tag))
export const lemmaOf = (word: Word, names: string[]): boolean => !!word?.readings.some(({ lemma }) => lemma !== null && names.includes(lemma))
export const untagged = (word: Word): boolean => !!word?.readings.every(reading => reading.tag === null)

/** Whether a reading of this type stands in front of the one that marks the sentence's end. */
export function typed(word: Word, type: Kind): boolean {
  for (const { tag } of word?.readings ?? []) {
    if (tag === 'SENT_END') return false
    if (tag && parse(tag)?.type === type) return true
  }
  return false
}

export const adjectival = (word: Word): boolean => !!word?.readings.some(({ tag }) => tag?.startsWith('ADJ') && !tag.includes('PRD'))
export const participle = (word: Word): boolean => tagHolds(word, 'PA1') || tagHolds(word, 'PA2')

/** Whether the dictionary has a word in one of these readings. */
export const knows = (dict: Dictionary, word: string, shape: RegExp): boolean => dict.lookup(word).some(({ tag }) => shape.test(tag ?? ''))
