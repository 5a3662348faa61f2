import type { Finding } from '../../../../../common/records'
import type { Speaker } from '../../../types'
import { doneHere, standsAlone } from '../doubts'
import { lookedFor, mark, type Mark, type Rule } from '../marks'
import { phrase } from '../phrases'
import { tagFits } from '../readings'
import {
  ADVERB, ARTICLE, BARE, DECLINED, FINITE, INFINITIVE, PARTICIPLE, PARTICLE, POSSESSIVE, PREPOSITION, PRONOUN, REQUEST, SURE, half, hasLemma, hasVerb, hasVerbOf, is, oneOf, only, opens, someOf, textAt, type Sentence,
} from '../sentence'
import { capitalised } from '../texts'
import { MODAL, allSmall, leadsToNoun } from './letters'

// Nouns that are written small because the same word is a verb or an adjective elsewhere: "beim lesen", "etwas schönes".

const VERB = 'Hier ist das Verb ein Nomen und wird großgeschrieben.'
const ADJECTIVE = 'Hier ist das Adjektiv ein Nomen und wird großgeschrieben.'
const FIXED = 'In dieser festen Wendung wird das Wort großgeschrieben.'

const large = (s: Sentence, at: number, says: string): Mark => mark(at, at, [capitalised(s.tokens[at].text)], says)

/** Whether a word can be an infinitive and none of what else it might be. */
const infinitive = (s: Sentence, at: number, not = DECLINED | ADVERB | PARTICIPLE): boolean => is(s, at, INFINITIVE) && !is(s, at, not)
/** Whether a word in small letters stands behind a place, in the same stretch. */
const smallBehind = (s: Sentence, at: number): boolean => at + 1 < s.to[at] && allSmall(s, at + 1) && textAt(s, at + 2) !== '-'
/** They are no nouns without an article of their own. */
const HELPERS = 'können müssen dürfen sollen wollen werden lassen haben sein'

/** "im großen und ganzen": the word so many places behind "im" */
const byAndLarge = (behind: number): Rule => (s, at) =>
  s.low[at] === 'im' && !s.old && allSmall(s, at + 1) && s.low.slice(at, at + 4).join(' ') === 'im großen und ganzen' ? large(s, at + behind, FIXED) : null

const DAYS = /^(?:am|gegen|eines|diesem|jenem|jeden|guten|ganzen)$/
const NEXT_DAYS = /^(?:nächsten|anderen|andern|folgenden|selben|gleichen|frühen|späten)$/

/** "Am nächsten morgen", "eines morgens" */
const morning: Rule = (s, at) => {
  const day = at + 1
  if (s.low[day] !== (s.low[at] === 'eines' ? 'morgens' : 'morgen') || day >= s.to[at] || !allSmall(s, day)) return null
  const told = DAYS.test(s.low[at]) || NEXT_DAYS.test(s.low[at]) && DAYS.test(s.low[at - 1]) && allSmall(s, at)
  return told && !leadsToNoun(s, day + 1) ? large(s, day, 'Hier ist „Morgen“ ein Nomen und wird großgeschrieben.') : null
}

const CONTRACTED = /^(?:beim|zum|vom|im|am|ans|ins|aufs|fürs|durchs|übers)$/
/** "am besten", "zum anderen": nothing of the verb behind them. */
const OWN_PHRASE = /sten$|^(?:anderen|einen|ersten|zweiten|dritten|letzten|einzelnen)$/

/** "Beim lesen schlief er ein.", "vom langen warten" */
const verbBehindContraction: Rule = (s, at) => {
  if (!CONTRACTED.test(s.low[at])) return null
  const end = s.to[at]
  let noun = at + 1
  if (oneOf(s, at, 'beim vom zum')) {
    while (noun < end && is(s, noun, DECLINED) && allSmall(s, noun) && is(s, noun + 1, INFINITIVE) && !OWN_PHRASE.test(s.low[noun])) noun++
  }
  if (noun >= end || !allSmall(s, noun) || !infinitive(s, noun, DECLINED | ADVERB | POSSESSIVE) || leadsToNoun(s, noun + 1)) return null
  // "wie er zum anderen sagen konnte"
  if (noun > at + 1 && s.finite[noun + 1] && hasLemma(s.tokens[noun + 1], MODAL)) return null
  // "am verschieden großen …"
  if (s.low[at] === 'am' && noun + 1 < end && is(s, noun, BARE)) return null
  return large(s, noun, `Nach „${s.tokens[at].text}“ wird das Verb zum Nomen und großgeschrieben.`)
}

const PHRASES: Record<string, RegExp> = {
  im: /^(?:dunkeln|freien|grünen|nachhinein|voraus|vorhinein|trockenen|ungewissen|unklaren|stillen|geheimen)$/,
  ins: /^(?:reine|freie|schwarze|blaue|leere|lächerliche|unendliche|endlose)$/,
}

/** "im dunkeln", "ins schwarze" */
const fixedPhrase: Rule = (s, at) => {
  const word = s.low[at]
  if (s.old || !Object.hasOwn(PHRASES, word) || !PHRASES[word].test(s.low[at + 1]) || !allSmall(s, at + 1)) return null
  return leadsToNoun(s, at + 2) || oneOf(s, at + 2, 'und oder ,') ? null : large(s, at + 1, FIXED)
}

/** "Am abend saßen sie am Feuer." */
const dayBehindContraction: Rule = (s, at) =>
  CONTRACTED.test(s.low[at]) && allSmall(s, at + 1) && oneOf(s, at + 1, 'abend mittag vormittag nachmittag montag dienstag mittwoch donnerstag freitag samstag sonntag')
    ? large(s, at + 1, 'Tageszeiten und Wochentage sind Nomen.') : null

/** "Nach langem suchen", "Angst vor dem fliegen" */
const verbBehindPreposition: Rule = (s, at) => {
  const next = at + 1
  const end = s.to[at]
  const dem = s.low[at] === 'dem'
  if (!/em$/.test(s.low[at]) || next >= end || !allSmall(s, next) || !infinitive(s, next)) return null
  if (!is(s, at - 1, PREPOSITION) || opens(s, at) || !dem && (!is(s, at, DECLINED) || is(s, at, ARTICLE | PRONOUN))) return null
  if (leadsToNoun(s, next + 1) || oneOf(s, next, HELPERS)) return null
  // "Was sollen wir mit dem machen?"
  if (dem && next + 1 >= end && hasVerbOf(s, s.from[at], at, MODAL)) return null
  // "der Mann, mit dem reisen …"
  if (textAt(s, at - 2) === ',' || textAt(s, end) === ',') return null
  const told = next + 1 >= end && hasVerb(s, s.from[at], at) || s.finite[next + 1] === SURE && at - 1 === s.from[at]
  return told ? large(s, next, VERB) : null
}

/** "Der junge lief weg." */
const boy: Rule = (s, at) => {
  const next = at + 1
  if (s.low[next] !== 'junge' || !allSmall(s, next) || !oneOf(s, at, 'der ein dieser kein jeder mein sein')) return null
  if (s.finite[next + 1] !== SURE || next + 1 >= s.to[at]) return null
  // "Zwei Männer kamen herein. Der junge setzte sich."
  return s.tokens.slice(1, at).some(({ text }) => /^(?:Mann|Hund|Herr|Wolf)/.test(text)) ? null : large(s, next, 'Hier ist „Junge“ ein Nomen und wird großgeschrieben.')
}

/** "heute abend" */
const timeOfDay: Rule = (s, at) =>
  !s.old && oneOf(s, at, 'heute gestern morgen vorgestern übermorgen') && smallBehind(s, at) && oneOf(s, at + 1, 'morgen abend mittag nacht vormittag nachmittag')
    ? large(s, at + 1, 'Tageszeiten hinter „heute“ oder „gestern“ sind Nomen.') : null

const OWNER = /^(?:mein|dein|sein|unser|euer|kein|(?:mein|dein|sein|ihr|unser|eur)em|(?:mein|dein|sein|ihr|unser|eur)es)$/

/** "Sie hörte sein lachen im Flur." */
const verbBehindOwner: Rule = (s, at) => {
  const next = at + 1
  if (!OWNER.test(s.low[at]) || !smallBehind(s, at) || !infinitive(s, next, DECLINED | ADVERB | POSSESSIVE | PARTICIPLE)) return null
  if (leadsToNoun(s, next + 1) || oneOf(s, next, HELPERS) || s.low[at - 1] === 'zu') return null
  // "Er will seins und ich will mein haben", "Es muss sein lassen"
  const verb = next + 1 === s.to[at] || oneOf(s, at, 'sein kein')
  if (verb && !is(s, at - 1, PREPOSITION) && hasVerbOf(s, ...half(s, at), MODAL)) return null
  return large(s, next, VERB)
}

/** "Er hat das schwimmen nie gelernt.", "Er konnte das warten nicht mehr ertragen." */
const verbAsObject: Rule = (s, at) => {
  const next = at + 1
  const last = s.to[at] - 1
  if (s.low[at] !== 'das' || at < 2 || opens(s, at) || !smallBehind(s, at) || !infinitive(s, next) || !hasVerb(s, s.from[at], at)) return null
  const learnt = is(s, last, PARTICIPLE) && !is(s, last, FINITE | INFINITIVE) && next < last
  const borne = next + 1 < last && oneOf(s, next + 1, 'nicht nie kaum gar gut endlich') && is(s, last, INFINITIVE) && allSmall(s, last)
  return learnt || borne ? large(s, next, VERB) : null
}

/** "Nach dem aufstehen trank er Kaffee." */
const verbAtHead: Rule = (s, at) => {
  const next = at + 1
  if (at !== 2 || s.low[at] !== 'dem' || !is(s, 1, PREPOSITION) || !smallBehind(s, at)) return null
  return infinitive(s, next, DECLINED | ADVERB) && s.finite[next + 1] === SURE ? large(s, next, VERB) : null
}

/** "ein ständiges kommen" */
const verbBehindAdjective: Rule = (s, at) => {
  const verb = at + 2
  if (!oneOf(s, at, 'ein mein dein sein ihr unser kein') || !smallBehind(s, at) || !/es$/.test(s.low[at + 1]) || !is(s, at + 1, DECLINED)) return null
  if (verb >= s.to[at] || !allSmall(s, verb) || !infinitive(s, verb, DECLINED | ADVERB | PARTICIPLE | POSSESSIVE)) return null
  return leadsToNoun(s, verb + 1) || doneHere(s, verb) ? null : large(s, verb, VERB)
}

/** "Ihr lachen steckte alle an." */
const herDoing: Rule = (s, at) => {
  const next = at + 1
  if (at !== 1 || s.low[at] !== 'ihr' || !smallBehind(s, at) || !infinitive(s, next, DECLINED) || s.finite[next + 1] !== SURE) return null
  return oneOf(s, next, 'können müssen wollen sollen dürfen haben werden sein') ? null : large(s, next, VERB)
}

/** "Er gab sein bestes." */
const best: Rule = (s, at) =>
  s.low[at + 1] === 'bestes' && oneOf(s, at, 'mein dein sein ihr unser euer') && smallBehind(s, at) && !leadsToNoun(s, at + 2) ? large(s, at + 1, ADJECTIVE) : null

/** "Ich habe angst", but "Mir ist angst und bange." */
const fear: Rule = (s, at) => {
  if (s.low[at + 1] !== 'angst' || !smallBehind(s, at) || CONTRACTED.test(s.low[at])) return null
  const [from, to] = half(s, at)
  return hasVerbOf(s, from, to, /^(?:haben|machen|bekommen|kriegen)$/) && !someOf(s, from, to, 'bange') ? large(s, at + 1, 'Das Nomen wird großgeschrieben.') : null
}

/** "Das schwimmen im See ist verboten.", "Das warten machte sie müde." */
const verbAsSubject: Rule = (s, at) => {
  const next = at + 1
  if (at !== 1 || s.low[at] !== 'das' || !smallBehind(s, at) || !is(s, next, INFINITIVE)) return null
  const place = only(s, next, INFINITIVE | FINITE) && is(s, next + 1, PREPOSITION) ? phrase(s, next + 2) : null
  const verb = place ? place.noun + 1 : 0
  if (verb && s.finite[verb] === SURE && tagFits(s.tokens[verb], /^VER:(?:AUX:|MOD:)?3:SIN/) && verb + 1 < s.to[at]) return large(s, next, VERB)
  if (s.finite[next + 1] !== SURE || is(s, next, DECLINED | ADVERB) || oneOf(s, next, 'haben werden müssen können sollen wollen dürfen mögen sein')) return null
  // "Das lesen kann er nicht."
  return oneOf(s, next + 1, 'kann will muss soll darf möchte wollte konnte musste sollte durfte würde') ? null : large(s, next, VERB)
}

const SOME = /^(?:etwas|nichts|allerlei|viel|wenig|irgendetwas|irgendwas|was|genug|mancherlei|vielerlei)$/
/** Adjectives with an ending that are no nouns behind "etwas". */
const NO_NOUN = /^(?:ander|weiter|solch|einzig|beid|eigen|dies|jen|manch|viel|wenig|all|kein|ein|mein|dein|sein|welch|jed|unser|ihr|derartig)(?:es|e)$/

/** "etwas schönes" */
const something: Rule = (s, at) => {
  const next = at + 1
  if (!SOME.test(s.low[at]) || !smallBehind(s, at) || !/es$/.test(s.low[next]) || NO_NOUN.test(s.low[next])) return null
  if (!is(s, next, DECLINED) || is(s, next, ARTICLE | POSSESSIVE | PRONOUN) || leadsToNoun(s, next + 1)) return null
  // "etwas schönes" in the middle of a name: "nichts altes »Lied«", but "»So was schönes«, sagte sie"
  const sign = s.tokens[next + 1]
  if (sign && /^[„“”"»«‚‘'’]$/.test(sign.text) && sign.space) return null
  // "viel schönes, altes Holz"
  if (oneOf(s, next + 1, ', und oder') && leadsToNoun(s, next + 2)) return null
  // "was schönes ist"
  if (s.low[at] === 'was' && s.finite[next + 1]) return null
  return large(s, next, `Nach „${s.tokens[at].text}“ wird das Adjektiv zum Nomen und großgeschrieben.`)
}

/** "alles gute" */
const everything: Rule = (s, at) =>
  s.low[at] === 'alles' && !s.old && smallBehind(s, at) && oneOf(s, at + 1, 'gute liebe schöne böse neue weitere mögliche wichtige') && !leadsToNoun(s, at + 2)
    ? large(s, at + 1, 'Nach „alles“ wird das Adjektiv zum Nomen und großgeschrieben.') : null

/** "Er will nur das beste für uns." */
const theBest: Rule = (s, at) => {
  const next = at + 1
  if (s.low[at] !== 'das' || at < 3 || s.old || !smallBehind(s, at) || !oneOf(s, next, 'beste schlimmste schönste wichtigste gute böse')) return null
  if (next + 1 < s.to[at] && !oneOf(s, next + 1, 'für an aus in im von daraus was')) return null
  if (!hasVerb(s, s.from[at], at) || hasVerbOf(s, s.from[at], at, /^sein$/)) return null
  // "Von allen Kleidern nahm sie das schönste": what it is the best of stands in front.
  return s.tokens.slice(1, at).some(word => tagFits(word, /^SUB:\w+:SIN:NEU$/)) ? null : large(s, next, ADJECTIVE)
}

/** "Das schlimmste war die Stille.", "Das schlimmste daran war die Stille." */
const theWorst: Rule = (s, at, { dict }) => {
  const next = at + 1
  if (at !== 1 || s.low[at] !== 'das' || s.old || !smallBehind(s, at)) return null
  const sure = oneOf(s, next, 'beste schlimmste schönste wichtigste dümmste einzige')
  if (!sure && !oneOf(s, next, 'seltsame komische merkwürdige lustige traurige ganze')) return null
  const verb = oneOf(s, next + 1, 'daran dabei davon darin') ? next + 2 : next + 1
  if (s.finite[verb] !== SURE || !sure && !hasLemma(s.tokens[verb], /^sein$/)) return null
  return chosenFrom(s, dict) ? null : large(s, next, ADJECTIVE)
}

/** "Drei Kleider probierte sie an. Das schönste war zu teuer." */
const chosenFrom = ({ text, tokens }: Sentence, dict: Speaker['dict']): boolean =>
  (text.slice(Math.max(0, tokens[1].at - 150), tokens[1].at).match(/(?<!\p{L})\p{Lu}\p{Ll}+/gu) ?? []).some(word => dict.lookup(word).some(({ tag }) => /^SUB:\w+:PLU:NEU$/.test(tag ?? '')))

const NO_NOUNS = 'sein haben werden einen weinen so zu sehr hier da dort nur noch nicht ganz auch morgen heute fort'

/** "auf die frage", "mein leben": a noun that as a small word is a verb */
const nounBehindArticle: Rule = (s, at, { dict }) => {
  const next = at + 1
  if (!is(s, at, ARTICLE | POSSESSIVE) || is(s, at, PREPOSITION) || s.low[at] === 'ihr' || !smallBehind(s, at)) return null
  if (!only(s, next, FINITE | REQUEST | ADVERB | PARTICLE) || oneOf(s, next, NO_NOUNS) || leadsToNoun(s, next + 1)) return null
  if (is(s, at - 1, ARTICLE) && !is(s, at - 1, PREPOSITION) || standsAlone(s, at)) return null
  const governed = is(s, at - 1, PREPOSITION) && textAt(s, at - 2) !== ','
  if (!governed && !oneOf(s, at, 'eine keine meine deine seine unsere diese einen keinen meinen seinen diesen mein dein')) return null
  // The clause would lose its only verb.
  if (s.finite[next] && s.finite.slice(...half(s, at)).filter(Boolean).length === 1) return null
  const readings = dict.lookup(capitalised(s.tokens[next].text)).filter(({ tag }) => tag?.startsWith('SUB:') && !tag.startsWith('SUB:ADJ') && !tag.endsWith('INF'))
  const agrees = s.tokens[at].readings.some(({ tag }) => readings.some(reading => sameKind(tag, reading.tag)))
  return agrees ? large(s, next, 'Das Nomen wird großgeschrieben.') : null
}

const sameKind = (one: string | null, other: string | null): boolean => {
  const kind = /(NOM|AKK|DAT|GEN):(SIN|PLU):(MAS|FEM|NEU)/
  const first = kind.exec(one ?? '')
  const second = kind.exec(other ?? '')
  return first !== null && second !== null && first[0] === second[0]
}

const RULES: readonly [id: string, rule: Rule][] = [
  byAndLarge(1), byAndLarge(3), morning,
  verbBehindContraction, fixedPhrase, dayBehindContraction,
  verbBehindPreposition, boy, timeOfDay, verbBehindOwner, verbAsObject, verbAtHead, verbBehindAdjective, herDoing,
  best, fear, verbAsSubject, something, everything, theBest, theWorst, nounBehindArticle,
].map(rule => ['CALVENOR_NOMEN', rule])

// "Sie wollte im helfen": "ihm" was meant, and what is marked already tells nothing of the word behind it.
const GUARDED = RULES.map(([id, rule]): [string, Rule] => [id, (s, at, speaker) => {
  const told = rule(s, at, speaker)
  return told && s.mistaken.has(told.from - 1) ? null : told
}])

export const nouns = (s: Sentence, speaker: Speaker): Finding[] => lookedFor(GUARDED, s, speaker)
