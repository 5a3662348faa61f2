import type { Finding } from '../../../../common/records'
import type { Laid, LaidToken, Speaker } from '../../types'
import { common } from './kinds'
import { TRADES } from './callings'
import { adjectival, hasTag, participle, tagFits, tagFrom, typed, untagged, type Word } from './readings'
import { OPENING } from './texts'

// Mistakes of whole clauses that show in a row of words: the verb's number and place ("weil er ist krank"), and what a relative
// clause begins with. Each rule knows one shape in which the mistake is near certain.

const CLAUSE_END = new Set(',;:.!?…–—()[]„“”"»«‚‘')
const DOUBLE_QUOTES = /[„“”"»«]/g
const FINITE_SIN = /^VER:(?:AUX:|MOD:)?3:SIN:/
const FINITE_PLU = /^VER:(?:AUX:|MOD:)?[13]:PLU:/
const FINITE = /^VER:(?:AUX:|MOD:)?[123]:(?:SIN|PLU):/
const SUBORDINATE = /^(?:weil|obwohl)$/i
const COORDINATE = /^(?:und|oder|aber|sondern|denn)$/i
const SUBJECTS = new Set(['ich', 'du', 'er', 'wir'])
const COPULA = ['sein', 'werden', 'bleiben', 'heißen']

/** Whether every reading of the word is a verb's. */
const verbal = (word: LaidToken): boolean =>
  !untagged(word) && word.readings.every(({ tag }) => tag === null || tag === 'SENT_END' || tag.startsWith('VER'))

/** The first place from `from` on at which the clause ends, or the sentence's end. */
function clauseEnd(tokens: Laid, from: number, alsoAt?: RegExp): number {
  const end = tokens.findIndex((word, place) => place >= from && (CLAUSE_END.has(word.text) || alsoAt?.test(word.text)))
  return end < 0 ? tokens.length : end
}

/** The words from one place of the sentence up to a place in the paragraph, as they were written but for the width of blanks. */
export const textOf = (tokens: Laid, from: number, to: number): string =>
  tokens.slice(from).filter(word => word.at < to).map((word, no) => (no && word.space ? ' ' : '') + word.text).join('')

/** The sentence's first word behind its quotation marks. */
function head(tokens: Laid): number {
  let place = 1
  while (tokens[place] && OPENING.has(tokens[place].text)) place++
  return place
}

/** A plural subject at the head of the sentence with a verb in the singular. */
export function numbers(tokens: Laid, _text: string, { synth }: Speaker): Finding[] {
  const start = head(tokens)
  const det = tokens[start]
  if (!typed(det, 'ART') && !tagFrom(det, 'PRO:POS') && !tagFrom(det, 'PRO:DEM')) return []
  let place = start + 1
  while (place < start + 3 && (adjectival(tokens[place]) || participle(tokens[place])) && !typed(tokens[place], 'SUB')) place++
  const noun = tokens[place]
  const verb = tokens[place + 1]
  if (!noun || !verb || !typed(noun, 'SUB') || !verbal(verb) || verb.immune) return []

  if (place === start + 1 && det.text === 'Die' && TRADES.test(noun.text)) return []
  const nominative = [...common(det, tokens.slice(start + 1, place), noun)].filter(kind => kind.startsWith('NOM'))
  if (!nominative.length || !nominative.every(kind => kind.includes('PLU'))) return []
  const singular = verb.readings.filter(({ tag }) => tag && FINITE_SIN.test(tag))
  if (!singular.length || tagFits(verb, FINITE_PLU)) return []
  const end = clauseEnd(tokens, place + 2)
  for (let at = place + 2; at < end; at++) if (mayBeSubject(tokens, at)) return []

  const replacements = new Set(singular.flatMap(({ lemma, tag }) => synth?.forms(lemma ?? '', tag!.replace(':3:SIN:', ':3:PLU:')) ?? []))
  const subject = textOf(tokens, start, noun.at + noun.text.length)
  return [{
    at: verb.at, length: verb.text.length,
    message: `Möglicherweise fehlende grammatische Übereinstimmung zwischen Subjekt (${subject}) und Prädikat (${verb.text}) bezüglich Person oder Numerus (Einzahl, Mehrzahl).`,
    replacements: [...replacements], rule: 'CALVENOR_MEHRZAHL',
  }]
}

function mayBeSubject(tokens: Laid, at: number): boolean {
  const before = tokens[at - 1]
  const word = tokens[at]
  if (untagged(word) && /^\p{Lu}/u.test(word.text)) return true
  // "Die Kinder freut's."
  if (word.text === 's' && /^['’]$/.test(before.text)) return true
  if (tagFits(word, /^(?:PRO:[A-Z]+:NOM|EIG|ART:[A-Z]+:NOM:SIN)/)) return true
  return tagFrom(word, 'SUB:NOM:SIN') && !tagFrom(before, 'PRP') && !typed(before, 'ART') && !adjectival(before)
}

/** The verb in second place behind "weil" or "obwohl", where it belongs at the end. */
export function ordered(tokens: Laid, text: string): Finding[] {
  const found: Finding[] = []
  for (let i = 1; i + 3 < tokens.length; i++) {
    if (!SUBORDINATE.test(tokens[i].text) || !hasTag(tokens[i], 'KON:UNT')) continue
    const subject = tokens[i + 1]
    const verb = tokens[i + 2]
    if (!tagFrom(subject, 'PRO:PER:NOM') && subject.text.toLowerCase() !== 'man') continue
    if (!verbal(verb) || !tagFits(verb, FINITE) || /^(?:als|wie)$/i.test(tokens[i + 3].text)) continue
    // "Weil es regnete blieb er": that clause ends right there, and only its comma is missing.
    if (verbal(tokens[i + 3]) && tagFits(tokens[i + 3], FINITE)) continue
    const rest = tokens.slice(i + 3, clauseEnd(tokens, i + 3, COORDINATE))
    if (!rest.length || mayEndOnVerbs(verb, rest) || quoted(text.slice(0, tokens[i].at))) continue

    const last = rest.at(-1)!
    const end = last.at + last.text.length
    const particle = rest.length > 1 && hasTag(last, 'ZUS') && !typed(last, 'ADJ') && !typed(last, 'SUB') ? last.text : ''
    const upTo = particle ? rest.at(-2)! : last
    found.push({
      at: subject.at, length: end - subject.at, message: 'Standardsprachlich steht das Verb in einem Nebensatz an letzter Stelle (Verb-Letzt-Stellung).',
      replacements: [`${subject.text} ${text.slice(rest[0].at, upTo.at + upTo.text.length)} ${particle}${verb.text}`], rule: 'CALVENOR_VERBLETZT',
    })
  }
  return found
}

/** As in "weil wir spielen gehen". */
const mayEndOnVerbs = (verb: LaidToken, rest: LaidToken[]): boolean =>
  tagFits(verb, /^(?:VER:(?:AUX:|MOD:)?(?:INF|PA2)|PA2)/) && rest.some(word => tagFrom(word, 'VER') || participle(word))

/** Whether a place stands inside direct speech, by what stands in front of it. */
const quoted = (before: string): boolean => (before.match(DOUBLE_QUOTES)?.length ?? 0) % 2 === 1

/** "der" at the head of a relative clause that has a subject of its own. */
export function related(tokens: Laid): Finding[] {
  return tokens.flatMap((comma, i) => {
    if (comma.text !== ',' || i < 2) return []
    const noun = tokens[i - 1]
    const der = tokens[i + 1]
    const pronoun = tokens[i + 2]
    if (der?.text !== 'der' || !pronoun || !SUBJECTS.has(pronoun.text)) return []
    const nouns = noun.readings.filter(({ tag }) => tag?.startsWith('SUB:'))
    if (!nouns.length || !nouns.every(({ tag }) => tag!.includes(':SIN:MAS'))) return []
    if (tokens.slice(i + 3, clauseEnd(tokens, i + 3)).some(word => verbOf(word, COPULA))) return []
    return [{
      at: der.at, length: 3, message: `Meintest du „den“ oder „dem“? Der Nebensatz hat mit „${pronoun.text}“ schon ein Subjekt.`,
      replacements: ['den', 'dem'], rule: 'CALVENOR_RELATIV',
    }]
  })
}

/** "Er las das Buch, den sie ihm geschenkt hatte": nothing in front that "den" could stand for. */
export function referred(tokens: Laid): Finding[] {
  return tokens.flatMap((comma, i) => {
    if (comma.text !== ',' || i < 3) return []
    const noun = tokens[i - 1]
    const den = tokens[i + 1]
    const pronoun = tokens[i + 2]
    if (den?.text !== 'den' || !/^(?:ich|du|er|sie|wir|man)$/.test(pronoun?.text ?? '') || !typed(noun, 'SUB')) return []
    const genders = new Set(noun.readings.flatMap(({ tag }) => /^SUB:\w+:(SIN:(?:MAS|FEM|NEU)|PLU)/.exec(tag ?? '')?.[1] ?? []))
    const gender = [...genders].join()
    if (!/^SIN:(?:FEM|NEU)$/.test(gender)) return []
    // "Er gab dem Mann das Buch, den sie …": another noun or a name may be meant.
    const capital = ({ text }: LaidToken): boolean => /^\p{Lu}/u.test(text)
    if (tokens.slice(2, i - 1).some(capital) || capital(tokens[1]) && typed(tokens[1], 'SUB') || untagged(tokens[1])) return []
    const right = gender.endsWith('NEU') ? 'das' : 'die'
    return [{ at: den.at, length: 3, message: `Meintest du „${right}“? „Den“ passt nicht zu „${noun.text}“.`, replacements: [right], rule: 'CALVENOR_RELATIV' }]
  })
}

const verbOf = (word: Word, lemmas: string[]): boolean =>
  !!word?.readings.some(({ lemma, tag }) => lemma !== null && lemmas.includes(lemma) && tag?.startsWith('VER'))

/** "dass" where a noun in front of it is what the clause speaks of: "Das ist das Buch, dass ich suche." */
export function joined(tokens: Laid): Finding[] {
  return tokens.flatMap((comma, i) => {
    if (comma.text !== ',' || i < 3) return []
    const noun = tokens[i - 1]
    const dass = tokens[i + 1]
    if (dass?.text.toLowerCase() !== 'dass') return []
    if (noun.text === 'Mal' || typed(noun, 'ADJ') || !tagFits(noun, /^SUB:(?:NOM|AKK):SIN:NEU/)) return []

    let place = i - 2
    const article = (at: number): boolean => /^(?:das|dieses)$/i.test(tokens[at].text)
    while (place > 0 && !article(place) && (adjectival(tokens[place]) || participle(tokens[place]))) place--
    if (place < 3 || !article(place) || !verbOf(tokens[place - 1], ['sein'])) return []
    if (!/^(?:das|dies)$/i.test(tokens[place - 2].text) || head(tokens) !== place - 2) return []

    const clause = tokens.slice(i + 2, clauseEnd(tokens, i + 2))
    if (clause.some(word => verbOf(word, ['sein']) || tagFits(word, /^(?:PRO|ART|SUB|EIG)(?::|$).*:AKK/))) return []
    return [{
      at: dass.at, length: dass.text.length, message: 'Meintest du „das“? Die Konjunktion „dass“ scheint an dieser Stelle nicht zu passen.',
      replacements: [dass.text.startsWith('D') ? 'Das' : 'das'], rule: 'CALVENOR_DAS',
    }]
  })
}
