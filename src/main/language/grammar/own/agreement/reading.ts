import type { Dictionary, Laid, LaidToken, Speaker } from '../../../types'
import { agree, kinds, shared } from '../kinds'
import { adjectival, hasTag, knows, lemmaOf, participle, tagFrom, tagHolds, typed, untagged, type Word } from '../readings'

// Finds a determiner with its adjectives and its noun, by the readings of the words alone.

const words = (list: string): Set<string> => new Set(list.trim().split(/\s+/))

/** One of these may stand between determiner and adjective. */
const MODIFIERS = words(`
  zu überraschend ungeahnt absolut ausgesprochen außergewöhnlich außerordentlich äußerst besonders dringend echt einigermaßen enorm
  extrem fast ganz entschieden geradezu zeitweise halbwegs höchst komplett laufend recht relativ sehr total überaus ungewöhnlich
  unglaublich völlig weit wirklich gerade vereint überwiegend gewollt angestrengt ziemlich`)
/** Pronouns that stand alone and open no phrase. */
const ALONE = words(`
  nichts beides alles dies ebendies ich dir dich du d er sie es wir mich mir uns ihnen euch ihm ihr ihn dessen deren denen sich aller
  allen man beide beiden beider wessen a alle etwas irgendetwas irgendwas irgendwer was wer wem jenen diejenigen irgendjemand
  irgendjemandes jemand jemandes niemand niemandes`)
/** Units, names and misspellings whose gender the dictionary gets wrong. */
const NO_NOUN = words(`
  A Prozent Wollen Gramm Kilogramm Flippers Standart Stellungsname Kündigungsscheiben Piepen Badlands Visual Special Multiple Chief
  Carina Wüstenrot Rückgrad Rückgrads Anteilname Aalen Meter Boots Taxameter Bild Emirates Uhr cm km Nr KSC ANC DJK RP`)
const PERSONS = new Set([
  'mit mir', 'mit dir', 'mit ihm', 'mit ihr', 'mit ihnen', 'mit uns', 'mit euch', 'ohne mich', 'ohne dich', 'ohne ihn', 'ohne sie', 'ohne uns', 'ohne euch',
])
const CONTRACTED = words('ins ans aufs vors durchs hinters unters übers fürs ums')
const GIVEN = words('zugeschriebene zugeschriebenen genannte genannten')

/** A word of the phrase; of a contracted preposition the article inside it. */
export type Read = LaidToken & { contraction?: string }

/** A phrase that seems not to agree. */
export interface Seen {
  laid: Laid
  /** The places of its determiner, of the first word behind what may stand in between, and of its noun. */
  at: number
  first: number
  end: number
  det: LaidToken
  adjs: LaidToken[]
  noun: LaidToken
  speaker: Speaker
}

const lower = (word: Word): string => word?.text.toLowerCase() ?? ''
export const capital = (word: Word): boolean => /^\p{Lu}/u.test(word?.text ?? '')
const digits = (word: Word): boolean => /^\p{Nd}+$/u.test(word?.text ?? '')

/** A contracted preposition as the article inside it; every other word as it is. */
export function inner(word: LaidToken): Read {
  const zur = word.text === 'zur'
  if (!zur && !CONTRACTED.has(word.text)) return word
  const [text, tag] = zur ? ['der', 'ART:DEF:DAT:SIN:FEM'] : ['das', 'ART:DEF:AKK:SIN:NEU']
  return { ...word, text, readings: [{ lemma: 'der', tag }], contraction: word.text }
}

/** The phrase that begins at a place, where one does and its words do not agree. */
export function disagreeing(tokens: Read[], laid: Laid, at: number, stopped: (at: number) => boolean, speaker: Speaker): Seen | null {
  if (!determines(tokens, at)) return null
  const { dict } = speaker
  const det = tokens[at]
  const first = beyond(at + 1, tokens)
  const one = tokens[first]
  const two = tokens[first + 1]
  const three = tokens[first + 2]
  const seen = (...adjs: LaidToken[]): Seen => ({ laid, at, first, end: first + adjs.length, det, adjs, noun: tokens[first + adjs.length], speaker })
  if (!one) return null
  if (!adjectival(one) && !participle(one)) return barePair(tokens, laid, at, first, stopped, dict) ? seen() : null
  if (typed(two, 'SUB')) return agreesWithOne(tokens, laid, at, first, dict) ? null : seen(one)
  if (!three || !typed(two, 'ADJ') || !typed(three, 'SUB') || agree(det, [one, two], three) || tagFrom(three, 'ABK')) return null
  return halfOfCompound([det, one, two], three, laid[at + (first > at + 1 ? 5 : 4)], dict) ? null : seen(one, two)
}

/** Whether the word at a place opens a noun phrase that can be judged. */
function determines(tokens: Read[], at: number): boolean {
  const det = tokens[at]
  const one = tokens[at + 1]
  const two = tokens[at + 2]
  const three = tokens[at + 3]
  if (!typed(det, 'ART') && !pronominal(tokens, at)) return false
  if (det.readings[0]?.tag === 'SENT_START' || opensClause(tokens, at)) return false
  // "der eine", "des einen Freud"
  if (/^einen?$/.test(det.text) && /^(?:der|die|das|des|dieses)$/.test(lower(tokens[at - 1]))) return false
  // "gemäß Art. 5"
  if (one?.text === 'Art' && two?.text === '.' || two?.text === 'Art' && three?.text === '.') return false
  // "die dem Autor zugeschriebenen Werke": a phrase with another one inside
  return !(three && (tagHolds(two, 'PA1') || GIVEN.has(two.text)))
}

/** Whether the word is a pronoun that can stand in front of a noun. */
const pronominal = (tokens: Laid, at: number): boolean =>
  typed(tokens[at], 'PRO') && !ALONE.has(lower(tokens[at])) && !(lower(tokens[at]) === 'allem' && lower(tokens[at - 1]) === 'vor')

/** Whether the determiner is the relative pronoun of a clause, or stands alone at its head. */
function opensClause(tokens: Laid, at: number): boolean {
  const relative = lemmaOf(tokens[at], ['der', 'welch'])
  if (tokens[at - 1]?.text === ',') return relative && at + 3 < tokens.length
  if (tokens[at - 2]?.text !== ',') return false
  return relative && tagFrom(tokens[at - 1], 'PRP:') || hasTag(tokens[at - 1], 'KON:UNT') && lemmaOf(tokens[at], ['jen', 'dies', 'ebendies'])
}

/** The place behind what may stand between a determiner and the words it governs: "ein sehr altes Haus", "eine drei Meter hohe Wand". */
function beyond(at: number, tokens: Laid): number {
  const text = (place: number): string | undefined => tokens[place]?.text
  if (text(at) === 'relativ' && text(at + 1) === 'gesehen') at += 2
  if (/^(?:viel|weit)$/.test(text(at) ?? '') && /^(?:weniger|eher)$/.test(text(at + 1) ?? '')) at += 2
  else if (MODIFIERS.has(text(at) ?? '') && tokens[at + 1]) at++
  if (tokens[at + 2] && PERSONS.has(`${text(at)} ${text(at + 1)}`.toLowerCase())) at += 2
  if (tokens[at + 1] && (digits(tokens[at]) || hasTag(tokens[at], 'ZAL'))) {
    const unit = text(at + 1) === ',' && digits(tokens[at + 2]) ? at + 3 : at + 1
    if (/(?:[Gg]ramm|[Mm]eter)$/.test(text(unit) ?? '')) return unit + 1
  }
  return at
}

/** "ein großes Haus", or what nobody can judge. */
function agreesWithOne(tokens: Read[], laid: Laid, at: number, first: number, dict: Dictionary): boolean {
  const det = tokens[at]
  const adj = tokens[first]
  const noun = tokens[first + 1]
  // "schöner als das gesagte Wort"
  if (typed(tokens[at - 2], 'ADJ') && tokens[at - 1].text === 'als' && det.text === 'das') return true
  if (noun.text.length < 2 || agree(det, [adj], noun) || tagFrom(noun, 'ABK')) return true
  const next = laid[at + 3]
  // "die junge Frau Okonkwo"
  if (/^(?:Herr|Frau)$/.test(noun.text) && next && (untagged(next) || tagFrom(next, 'EIG:'))) return true
  if (capital(next) && laid[at + 4] && halfOfCompound([det, tokens[at + 1], tokens[at + 2]], next, laid[at + 4], dict)) return true
  return halfOfCompound([det, adj], noun, next, dict)
}

/** Whether a determiner has a noun right behind it that it does not agree with. */
function barePair(tokens: Read[], laid: Laid, at: number, first: number, stopped: (at: number) => boolean, dict: Dictionary): boolean {
  const det = tokens[at]
  const noun = tokens[first]
  if (!typed(noun, 'SUB') || noun.text === 'Herr' || NO_NOUN.has(noun.text) || noun.text === '-' || stopped(first)) return false
  const standsAlone = det.readings.length === 1 && det.readings[0].tag?.endsWith(':STV')
  if (!standsAlone && shared([kinds(det, false), kinds(noun, false)]).size) return false
  // "Dort verkauft jetzt einer Handyhüllen."
  if (/^k?einer$/.test(det.text) && noun.readings.every(({ tag }) => !tag?.startsWith('SUB') || /:PLU:/.test(tag))) return false
  // "das Schwertkämpfen", which the dictionary knows as "den Schwertkämpfen" alone
  if (/^(?:das|dem|beim|zum|ein)$/.test(lower(det)) && endsInInfinitive(noun, dict)) return false
  // "Sie hatte allen Grund dazu.", "Sie nahmen ihn in die Mangel."
  if (det.text === 'allen' && noun.text === 'Grund' || det.text === 'die' && noun.text === 'Mangel') return false
  return !halfOfCompound([det], noun, laid[at + 2], dict)
}

/** Whether a compound ends in an infinitive. */
function endsInInfinitive({ text, readings }: LaidToken, dict: Dictionary): boolean {
  if (!text.endsWith('en') || readings.some(({ tag }) => tag?.includes(':SIN:'))) return false
  for (let at = 3; at < text.length - 4; at++) if (knows(dict, text.slice(at), /^VER:INF/) && dict.lookup(text.slice(0, at)).length) return true
  return false
}

/** Whether the noun and the capitalised word behind it may be one word written apart: then nothing is sure. */
function halfOfCompound([det, ...adjs]: LaidToken[], noun: LaidToken, next: Word, dict: Dictionary): boolean {
  if (!next || !capital(next) || next.at === noun.at) return false
  if (!tagFrom(next, 'SUB') || agree(det, adjs, next)) return true
  const readings = dict.readings(noun.text + next.text.charAt(0).toLowerCase() + next.text.slice(1), false)
  return readings.length > 0 && agree(det, adjs, { ...next, readings })
}
