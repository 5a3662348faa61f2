import type { Finding, LanguageSpan } from '../../../common/records'
import { LANGUAGE } from '../../../common/volume'
import { overlaps } from './passages'

// What the rules found, made into what the author sees.

const meet = (one: Finding, other: Finding): boolean => overlaps(one.at, one.length, other.at, other.at + other.length)

const PREPOSITION = /(?<![\p{L}\p{N}_])(?:an|auf|bis|durch|für|gegen|hinter|in|neben|ohne|über|um|unter|vor|wider|zwischen)\s+$/iu

/** Behind a preposition "wen" is the pronoun and never a mistyped "wenn". */
const whom = (text: string) => ({ at, length, rule }: Finding): boolean =>
  rule !== 'WENN_WEN' || text.slice(at, at + length).toLowerCase() !== 'wen' || !PREPOSITION.test(text.slice(0, at))

/** Of overlapping findings the longest of a rule stays, and between two rules the one with an offer. */
const alone = (found: Finding, no: number, all: Finding[]): boolean => !all.some((other, place) => {
  if (other === found || !meet(found, other)) return false
  if (other.rule !== found.rule) return other.replacements.length > 0 && !found.replacements.length
  return other.length > found.length || (other.length === found.length && place < no)
})

/** A finding whose offers all begin with punctuation takes the blank before it along, so that none is left there. */
const spaced = (text: string) => (found: Finding): Finding => {
  const blank = found.at > 0 ? text[found.at - 1] : ''
  if ((blank !== ' ' && blank !== '\u00A0') || !found.replacements.length) return found
  if (!found.replacements.every(offer => offer[0] === blank || /^[,;:.!?]/.test(offer))) return found
  return { ...found, at: found.at - 1, length: found.length + 1 }
}

export const shaped = (findings: Finding[], text: string): Finding[] => findings.filter(whom(text)).filter(alone).map(spaced(text))

/** Whether a finding of the German rules stands in German text alone. */
export const spoken = (lang: string, spans: readonly LanguageSpan[] = []) => ({ at, length }: Finding): boolean => {
  const touched = spans.filter(span => span && overlaps(at, length, span[0], span[1]))
  return touched.length ? touched.every(([, , tag]) => tag === LANGUAGE) : lang === LANGUAGE
}

/** The package rules' findings, then those of the program's own that meet none of them. */
export const beside = (found: Finding[], own: Finding[]): Finding[] => [...found, ...own.filter(one => !found.some(other => meet(one, other)))]
