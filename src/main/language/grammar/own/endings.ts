import type { Finding } from '../../../../common/records'
import type { Speaker, Synthesiser } from '../../types'
import { kinds, shared } from './kinds'
import { inTurn, mark, type Mark, type Rule } from './marks'
import { strong } from './phrases'
import { tagFits } from './readings'
import {
  ADVERB, ARTICLE, BARE, DECLINED, FINITE, INFINITIVE, NAME, NOMINAL, NOUN, PARTICIPLE, PERSON, POSSESSIVE, PREPOSITION, PRONOUN, SURE, UNKNOWN, among, half, hasLemma, hasVerb, is, isMark, large, oneOf, only, opens, someOf, textAt, written, type Sentence,
} from './sentence'
import { DISAGREES } from './texts'

// Adjectives that no article in front tells how to end: "schönes Wetter", "im tiefen Wald".

/** Each has the dative of an article inside. */
const WITH_ARTICLE = /^(?:im|am|beim|vom|zum|zur)$/
/** What a noun follows unchanged, and measures in front of it. */
const UNCHANGED = among(`
  voller lauter halber aller alle allen solcher solche solchen mancher manche manchen welcher welche welchen beide[rn]?
  einige[rn]? mehrere[rn]? viele[rn]? wenige[rn]? andere[rn]? anderen folgende[rn]? unser euer letzter eigene[rnms]? eigener
  halbe ganze ganz lieber liebe guter guten armer arme erste erster zweite zweiter dritte dritter nächste nächster`)

const ending = (at: number, offers: string[]): Mark => mark(at, at, offers, DISAGREES)

const allSmall = (s: Sentence, at: number): boolean => /^\p{Ll}+$/u.test(textAt(s, at))
/** Whether a noun follows a place, and nothing that may be a name or a person. */
const nounBehind = (s: Sentence, at: number): boolean =>
  at + 1 < s.to[at] && /^\p{Lu}\p{Ll}+$/u.test(textAt(s, at + 1)) && is(s, at + 1, NOUN) && !is(s, at + 1, NAME | UNKNOWN | PERSON)
const canBe = (s: Sentence, noun: number, shape: RegExp): boolean => [...kinds(s.tokens[noun], false)].some(kind => shape.test(kind))

/** "Sie ist sehr nette." */
const behindSein: Rule = (s, at, { dict }) => {
  if (at < 3 || at + 1 !== s.to[at] || !/^[.!?]$/.test(textAt(s, at + 1)) || !/^\p{Ll}{3,}e$/u.test(s.tokens[at].text)) return null
  if (!only(s, at, DECLINED) || !oneOf(s, at - 1, 'sehr zu so ziemlich wirklich total echt')) return null
  let verb = at - 2
  while (verb > s.from[at] && oneOf(s, verb, 'mir dir ihm ihr uns heute immer auch viel aber doch nicht noch schon leider oft')) verb--
  if (s.finite[verb] !== SURE || !hasLemma(s.tokens[verb], /^(?:sein|werden)$/)) return null
  const plain = s.tokens[at].text.slice(0, -1)
  return dict.lookup(plain).some(({ tag }) => /^ADJ:PRD:GRU/.test(tag ?? '')) ? ending(at, [plain]) : null
}

const TIMES = 'Sommer Winter Herbst Frühling Monat Montag Dienstag Mittwoch Donnerstag Freitag Samstag Sonntag Januar Februar März April Mai Juni Juli August September Oktober November Dezember'

/** "am anderem Morgen", "nächste Sommer" */
const oneLetter: Rule = (s, at) => {
  const { text } = s.tokens[at]
  if (WITH_ARTICLE.test(s.low[at - 1]) && /em$/.test(text) && is(s, at, DECLINED | PRONOUN) && !is(s, at, ARTICLE | POSSESSIVE)) return ending(at, [text.replace(/m$/, 'n')])
  if (!oneOf(s, at, 'nächste letzte vorige vergangene kommende') || !written(s, at + 1, TIMES)) return null
  return is(s, at - 1, FINITE | PERSON | ADVERB) && !is(s, at - 1, ARTICLE | POSSESSIVE | PREPOSITION | DECLINED) ? ending(at, [`${text}n`]) : null
}

/** "alle kleine Kinder", but "Wir sind alle arme Sünder." */
const behindAll: Rule = (s, at) => {
  if (s.low[at - 1] !== 'alle' || !/[^e]e$/.test(s.low[at]) || !only(s, at, DECLINED) || oneOf(s, at, 'solche folgende diese meine andere jene')) return null
  const floats = !opens(s, at - 1) && s.tokens.slice(...half(s, at)).some(word => hasLemma(word, /^(?:sein|werden|bleiben)$/))
  return !floats && canBe(s, at + 1, /^NOM\/PLU/) ? ending(at, [`${s.tokens[at].text}n`]) : null
}

const TOLD_OF_OLD = /^(?:bös|edel|fein|fröhlich|gut|halb|hübsch|jung|kühl|lieb|lustig|rein|schön|selig|traurig|unnütz|wacker|züchtig)$/

/** Whether a participle belongs to "haben" or its like in front: "Er hat das gekocht …" */
const partOfVerb = (s: Sentence, at: number): boolean => s.finite.slice(s.from[at], at).some((one, no) =>
  one && /^(?:haben|werden|sein)$/.test(s.tokens[s.from[at] + no].readings.find(({ tag }) => tag?.startsWith('VER'))?.lemma ?? ''))

/** "eine dunkel Nacht" */
const withoutEnding: Rule = (s, at, { synth }) => {
  const article = s.low[at - 1]
  if (!/^(?:eine?[nmrs]?|keine?[nmrs]?|meine?[nmrs]?|seine?[nmrs]?|der|die|das|den|dem)$/.test(article)) return null
  const done = is(s, at, PARTICIPLE) && only(s, at, PARTICIPLE | FINITE | BARE) && !partOfVerb(s, at)
  if (!done && !only(s, at, BARE)) return null
  if (textAt(s, at + 2) === '-' || is(s, at + 2, NOUN | NAME) && large(s, at + 2)) return null
  // "der Mann, den müde Kinder …"
  if (opens(s, at - 1) && textAt(s, at - 2) === ',') return null
  // "dem das sichtlich Vergnügen machte"
  if (article === 'das' && s.tokens.slice(...half(s, at)).some(word => hasLemma(word, /^(?:machen|bereiten|bringen|kosten|haben|geben|verschaffen|verursachen)$/))) return null
  const agreed = [...shared([kinds(s.tokens[at - 1], false), kinds(s.tokens[at + 1], false)])].map(kind => kind.split('/'))
  // "ein schön Fräulein", as people spoke once
  if (TOLD_OF_OLD.test(s.low[at]) && oneOf(s, at - 1, 'ein kein mein dein sein ihr das') && agreed.every(kind => kind[2] === 'NEU')) return null
  const way = article.startsWith('d') ? 'DEF' : 'IND'
  return ending(at, [...new Set(agreed.flatMap(([casus, number, gender]) => s.tokens[at].readings.flatMap(({ lemma, tag }) =>
    tag === 'ADJ:PRD:GRU' ? synth!.forms(lemma!, `ADJ:${casus}:${number}:${gender}:GRU:${way}`)
    : tag?.startsWith('VER:PA2') ? synth!.forms(lemma!, `PA2:${casus}:${number}:${gender}:GRU:${way}:VER`)
    : [])))])
}

const inFrontOfNoun: Rule = (s, at, speaker) => {
  if (at < 2 || s.old || !allSmall(s, at) || !nounBehind(s, at)) return null
  // "der Alte", "die Kleine": what they are tells no gender.
  if (is(s, at + 1, NOMINAL) && !written(s, at + 1, 'Junge Jungen')) return null
  return oneLetter(s, at, speaker) ?? behindAll(s, at, speaker) ?? withoutEnding(s, at, speaker)
}

/** An adjective in the case, number and gender a noun allows. */
function fitted(s: Sentence, at: number, casus: RegExp, way: 'DEF' | 'SOL', synth: Synthesiser): Mark {
  const wanted = [...kinds(s.tokens[at + 1], false)].filter(kind => casus.test(kind)).map(kind => kind.split('/').slice(0, 3).join(':'))
  const forms = wanted.flatMap(one => s.tokens[at].readings.flatMap(({ lemma, tag }) => {
    const read = /^(ADJ|PA[12]):(?:NOM|GEN|DAT|AKK):\w+:\w+:(\w+)/.exec(tag ?? '')
    if (!read) return []
    return synth.forms(lemma!, `${read[1]}:${one}:${read[2]}:${read[1] === 'ADJ' ? way : way === 'SOL' ? 'VER:SOL' : `${way}:VER`}`)
  }))
  return ending(at, [...new Set(forms)].filter(form => form !== s.tokens[at].text))
}

/** Verbs whose object needs no article: "Sie hat blaue Augen." */
const TAKES = /^(?:haben|trinken|essen|kaufen|tragen|lesen|mögen|brauchen|suchen|kochen|bekommen|lieben|hassen|verkaufen|hören|schreiben|sammeln)$/

/** Whether an adjective begins the object of a short sentence: "Sie hat blauen Augen", "Ich trinke gern schwarzer Kaffee" */
function beginsObject(s: Sentence, at: number): boolean {
  const start = s.from[at]
  if (!oneOf(s, start, 'ich du er sie wir man') || s.finite[start + 1] !== SURE || !hasLemma(s.tokens[start + 1], TAKES)) return false
  return (at === start + 2 || at === start + 3 && is(s, at - 1, ADVERB)) && !someOf(s, at, s.to[at], 'und oder als')
}

/** "im tiefem Wald", "Wir hatten schönen Wetter." */
const withoutArticle: Rule = (s, at, { synth }) => {
  const noun = at + 1
  if (at < 2 || !nounBehind(s, at) || !adjective(s, at)) return null
  if (tagFits(s.tokens[noun], /:INF$/) || written(s, noun, 'Mal Uhr Seite Ostern Pfingsten Weihnachten Pflicht')) return null
  if (large(s, noun + 1) || textAt(s, noun + 1) === '-') return null
  const all = kinds(s.tokens[noun], false)
  if (WITH_ARTICLE.test(s.low[at - 1])) {
    const weak = kinds({ ...s.tokens[at], readings: s.tokens[at].readings.filter(({ tag }) => tag?.includes(':DEF')) }, false)
    const fits = [...shared([weak, all])].some(kind => kind.startsWith('DAT/SIN'))
    return !fits && canBe(s, noun, /^DAT\/SIN/) ? fitted(s, at, /^DAT\/SIN/, 'DEF', synth!) : null
  }
  // "Er trocknete Wäsche": the clause has no other verb.
  if (is(s, at, FINITE) && !is(s, at - 1, PREPOSITION) && !hasVerb(s, s.from[at], at) && !hasVerb(s, at + 1, s.to[at])) return null
  if (!free(s, at) || UNCHANGED.test(s.low[at])) return null
  const fitting = [...shared([strong(s.tokens[at]), all])]
  if (fitting.length) {
    if (!beginsObject(s, at) || fitting.some(kind => /^(?:AKK|GEN)/.test(kind))) return null
    return fitted(s, at, canBe(s, noun, /^AKK\/SIN/) ? /^AKK\/SIN/ : /^AKK\/PLU/, 'SOL', synth!)
  }
  // "mit müden Schritte": there the noun lacks its n.
  const lacksN = /en$/.test(s.low[at]) && /e$/.test(s.tokens[noun].text) && canBe(s, noun, /^NOM\/PLU/) && oneOf(s, at - 1, 'mit von zu bei aus nach seit')
  if (!all.size || lacksN) return null
  const dative = is(s, at - 1, PREPOSITION) && !oneOf(s, at - 1, 'für durch gegen ohne um')
  return fitted(s, at, dative ? /^DAT\/SIN/ : /^AKK\/SIN/, 'SOL', synth!)
}

const adjective = (s: Sentence, at: number): boolean =>
  allSmall(s, at) && is(s, at, DECLINED) && only(s, at, DECLINED | NOMINAL | BARE | FINITE | INFINITIVE) && tagFits(s.tokens[at], /^(?:ADJ|PA[12]):[NGDA]/)

/** Words behind which an adjective ends by another one, or by none. */
const BOUND = `und oder sowie wie als aber oberhalb unterhalb gegenüber innerhalb außerhalb so sehr zu ganz noch fast mehr weniger jeden jeder jedes
  dessen deren je ins ans aufs fürs durchs ums übers unters hinters vors`

/** Whether what stands in front is no word that an adjective ends by. */
function free(s: Sentence, at: number): boolean {
  const before = at - 1
  // "die alten und neuen Häuser"
  if (isMark(s.tokens[before]) || oneOf(s, before, BOUND)) return false
  if (is(s, before, ARTICLE | POSSESSIVE | DECLINED | NOUN | NAME | NOMINAL | UNKNOWN | PARTICIPLE)) return false
  if (is(s, before, PRONOUN) && !oneOf(s, before, 'man etwas nichts')) return false
  // "einer glücklichen, doch nur kurzen Ehe"
  const start = s.from[at]
  if (is(s, start - 2, DECLINED) && /^[,–—(]$/.test(textAt(s, start - 1)) && !hasVerb(s, start, at)) return false
  if (is(s, before, PREPOSITION)) return true
  // "mit einer recht großen Freude", "in der uns bekannten Form"
  for (let place = before; place >= start && s.finite[place] !== SURE; place--) {
    if (is(s, place, ARTICLE | POSSESSIVE | PRONOUN) || WITH_ARTICLE.test(s.low[place])) return false
  }
  return s.finite[before] === SURE || is(s, before, PERSON | ADVERB)
}

export const endings = (s: Sentence, speaker: Speaker): Finding[] =>
  speaker.synth ? inTurn('CALVENOR_ENDUNG', [behindSein, inFrontOfNoun, withoutArticle], s, speaker) : []
