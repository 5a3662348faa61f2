import type { Speaker } from '../../../types'
import { mark, type Rule } from '../marks'
import { tagFits } from '../readings'
import {
  ADVERB, ARTICLE, BARE, COORDINATE, DECLINED, NOUN, PERSON, POSSESSIVE, PRONOUN, SURE, ends, hasLemma, is, large, oneOf, opens, small, someOf, textAt, toDoAt, type Sentence,
} from '../sentence'
import { ONE_WORD } from './tell'

// The halves of small words, by what shows that one word is meant: "zu erst", "nach dem er gegessen hatte".

const SUBJECT = 'ich du er sie es wir ihr man'
const always = (): boolean => true

/** "nach dem er gegessen hatte" */
function clauseBehind(s: Sentence, at: number): boolean {
  const end = s.to[at]
  return oneOf(s, at + 2, SUBJECT) && end - at > 3 && s.finite[end - 1] === SURE && s.finite[at + 3] !== SURE && !ofHim(s, at)
}

/** "der Brief, nach dem er gefragt hatte", "der Tag, seit dem sie schweigt" */
const ofHim = (s: Sentence, at: number): boolean => opens(s, at) && textAt(s, at - 1) === ','
  && s.tokens.slice(s.from[at - 2], at - 1).some((word, no) => large(s, s.from[at - 2] + no) && tagFits(word, /^SUB:.*:SIN:(?:MAS|NEU)/))

/** "Er war all ein.", but "all ein Traum" */
const alone = (s: Sentence, at: number): boolean => !is(s, at + 2, ARTICLE | POSSESSIVE | DECLINED | NOUN) || ends(s, at + 1)

/** "Sie sprachen mit einander.", but "von einander fremden Leuten", "um einander zu helfen" */
const eachOther = (s: Sentence, at: number): boolean => !s.old && !qualifies(s, at + 2) && !(s.low[at] === 'um' && toDo(s, at + 2))

/** "von einander fremden Leuten", "von einander ins Wort fallenden Stimmen" */
function qualifies(s: Sentence, from: number): boolean {
  for (let at = from; at < s.to[from]; at++) {
    if (is(s, at, ARTICLE | POSSESSIVE) || s.finite[at] === SURE || COORDINATE.test(s.low[at])) return false
    if (is(s, at, DECLINED) && small(s, at) && large(s, at + 1)) return true
  }
  return false
}

/** Whether an infinitive with "zu" ends the stretch, so that "um" belongs to it. */
const toDo = (s: Sentence, from: number): boolean =>
  s.tokens.slice(from, s.to[from - 1]).some((_, no) => toDoAt(s, from + no))

/** "So lange er lebte, war Ruhe.", but "So lange er auch wartete", "so lange wie du willst" */
function headsClause(s: Sentence, at: number): boolean {
  const last = s.to[at] - 1
  return !s.old && opens(s, at) && oneOf(s, at + 2, SUBJECT) && last > at + 2 && s.finite[last] === SURE && (last === at + 3 || s.finite[at + 3] !== SURE) && !someOf(s, at, last, 'auch wie')
}
const today = (s: Sentence): boolean => !s.old
const beforeNoQuality = (s: Sentence, at: number): boolean => !is(s, at + 2, DECLINED | BARE)

const rows = (pairs: string, when: (s: Sentence, at: number) => boolean): Record<string, typeof when> => Object.fromEntries(pairs.trim().split(/\s*\/\s*/).map(pair => [pair, when]))

const SPLIT: Record<string, (s: Sentence, at: number) => boolean> = {
  ...rows(`
    zu erst / zu letzt / zu sammen / wo hin / vor bei / des halb / des wegen / im mer / hin ter / ge nau / zu nächst / zu mindest / zu meist /
    mittler weile / gleich zeitig / selbst verständlich / an sonsten / dem nächst / bis weilen / über haupt / vor her / nach her / neben an /
    neben bei / wo her / so eben / ins besondere / in zwischen / unter wegs / da heim`, always),
  ...rows(`
    irgend etwas / irgend jemand / irgend wann / irgend wie / irgend wo / irgend was / irgend wer / irgend ein / irgend eine / irgend einen / irgend einem /
    irgend einer / irgend welche / irgend welchen / irgend woher / irgend wohin`, today),
  ...rows('so lange / so bald / so fern', headsClause),
  // "So weit ich weiß, lebt er noch.", but "so weit ich kann"
  'so weit': (s, at) => headsClause(s, at) && oneOf(s, s.to[at] - 1, 'weiß wissen sehe weißt'),
  'jeder zeit': (s, at) => s.low[at - 1] !== 'zu',
  // "Gleich zu gleich gesellt sich gern"
  'zu gleich': (s, at) => beforeNoQuality(s, at) && s.low[at - 1] !== 'gleich',
  'bei nahe': beforeNoQuality,
  // "und so fort"
  'so fort': (s, at) => !oneOf(s, at - 1, 'und immer'),
  'hier her': (s, at) => s.low[at + 2] !== 'und' && s.low[at - 1] !== 'von',
  'hier hin': (s, at) => s.low[at + 2] !== 'und',
  'dort hin': (s, at) => s.low[at + 2] !== 'und',
  // "Er nahm statt dessen den Bus.", but "statt dessen Bruder", "der, statt dessen sie kam"
  'statt dessen': (s, at) => !s.old && !large(s, at + 2) && !is(s, at + 2, DECLINED) && (textAt(s, at - 1) !== ',' || s.finite[at + 2] === SURE),
  // "Er ist darauf hin gegangen.", but "Er wies darauf hin"
  'darauf hin': (s, at) => !ends(s, at + 1) && !s.tokens.slice(s.from[at], s.to[at]).some(word => hasLemma(word, /(?:weisen|deuten|arbeiten|wirken|prüfen|untersuchen|laufen)$/)),
  ...Object.fromEntries('an auf aus bei durch für gegen hinter in mit nach neben über unter von vor zu um'.split(' ').map(word => [`${word} einander`, eachOther])),
  'nach dem': clauseBehind,
  'seit dem': clauseBehind,
  'über all': alone,
  'all ein': alone,
  'ein ander': alone,
  // "Er kam trotz dem."
  'trotz dem': (s, at) => ends(s, at + 1) || opens(s, at) && s.finite[at + 2] === SURE,
  // "Viel leicht kommt er noch."
  'viel leicht': (s, at) => !ends(s, at + 1) && !s.low.includes('zu'),
  // "so gar nicht müde"
  'so gar': (s, at) => !/^(?:nicht|nichts|niemand\w*|kein\w*)$/.test(s.low[at + 2]),
  'gegen über': (s, at) => small(s, at),
  'ob wohl': (s, at) => opens(s, at) && oneOf(s, at + 2, SUBJECT),
  'eben so': (s, at) => !s.old && is(s, at + 2, BARE | ADVERB | PRONOUN) && someOf(s, at + 3, s.to[at], 'wie'),
  // "In dem sie schwieg, gab sie ihm recht."
  'in dem': (s, at) => at === 1 && is(s, 3, PERSON) && s.finite[s.to[1] - 1] === SURE && textAt(s, s.to[1]) === ',' && s.finite[s.to[1] + 1] === SURE,
  // "ein mal", but "ein mal blaues, mal graues Meer"
  'ein mal': (s, at) => small(s, at + 1) && !is(s, at + 2, DECLINED),
}

/** They only end words: "nie mals", "vor wärts", "glücklicher weise". */
const endsWord = (s: Sentence, at: number, { dict }: Speaker): boolean =>
  (oneOf(s, at + 1, 'mals wärts dings wegs seits') || s.low[at + 1] === 'weise' && /er$/.test(s.low[at]) && small(s, at)) && dict.lookup(s.low[at] + s.low[at + 1]).some(({ tag }) => tag?.startsWith('ADV'))

export const split: Rule = (s, at, speaker) =>
  small(s, at + 1) && (SPLIT[`${s.low[at]} ${s.low[at + 1]}`]?.(s, at) || endsWord(s, at, speaker)) ? mark(at, at + 1, [textAt(s, at) + s.low[at + 1]], ONE_WORD) : null
