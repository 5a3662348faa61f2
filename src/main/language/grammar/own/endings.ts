import type { Finding } from '../../../../common/records'
import type { Laid, Speaker } from '../../types'
import { kinds, shared } from './agreement'
import { DISAGREES } from './texts'
import { strong } from './phrases'
import {
  ADVERB, ARTICLE, BARE, DECLINED, FINITE, INFINITIVE, NAME, NOMINAL, NOUN, PARTICIPLE, PERSON, POSSESSIVE, PREPOSITION, PRONOUN, SURE, UNKNOWN, half, is, hasLemma, isMark, only, opens, type Sentence,
} from './sentence'

// Adjectives that no article in front tells how to end: "schönes Wetter", "im tiefen Wald".

const RULE = 'CALVENOR_ENDUNG'
/** Each has the dative of an article inside. */
const WITH_ARTICLE = /^(?:im|am|beim|vom|zum|zur)$/
/** What a noun follows unchanged, and measures in front of it. */
const UNCHANGED = /^(?:voller|lauter|halber|aller|alle|allen|solcher|solche|solchen|mancher|manche|manchen|welcher|welche|welchen|beide[rn]?|einige[rn]?|mehrere[rn]?|viele[rn]?|wenige[rn]?|andere[rn]?|anderen|folgende[rn]?|unser|euer|letzter|eigene[rnms]?|eigener|halbe|ganze|ganz|lieber|liebe|guter|guten|armer|arme|erste|erster|zweite|zweiter|dritte|dritter|nächste|nächster)$/

const TOLD_OF_OLD = /^(?:bös|edel|fein|fröhlich|gut|halb|hübsch|jung|kühl|lieb|lustig|rein|schön|selig|traurig|unnütz|wacker|züchtig)$/

export function endings(s: Sentence, { dict, synth }: Speaker): Finding[] {
  if (!synth) return []
  const found: Finding[] = []
  /** An adjective in the case, number and gender a noun allows. */
  const forms = (at: number, noun: number, casus: RegExp, way: string): string[] => {
    const wanted = [...kinds(s.tokens[noun], false)].filter(kind => casus.test(kind))
    return [...new Set(wanted.flatMap(one => s.tokens[at].readings.flatMap(({ lemma, tag }) => {
      const [, kind, degree] = /^(ADJ|PA[12]):(?:NOM|GEN|DAT|AKK):\w+:\w+:(\w+)/.exec(tag ?? '') ?? []
      const [place, number, gender] = one.split('/')
      return degree ? synth.forms(lemma!, `${kind}:${place}:${number}:${gender}:${degree}:${kind === 'ADJ' ? way : way === 'SOL' ? 'VER:SOL' : `${way}:VER`}`) : []
    })))].filter(form => form !== s.tokens[at].text)
  }
  const put = (at: number, replacements: string[]): void => {
    const { at: place, text, immune } = s.tokens[at]
    if (!immune && replacements.length) found.push({ at: place, length: text.length, message: DISAGREES, replacements, rule: RULE })
  }
  // "Sie ist sehr nette."
  for (let at = 3; at < s.tokens.length; at++) {
    const plain = s.tokens[at].text.slice(0, -1)
    if (at + 1 !== s.to[at] || !/^[.!?]$/.test(s.tokens[at + 1]?.text ?? '') || !/^\p{Ll}{3,}e$/u.test(s.tokens[at].text) || !only(s, at, DECLINED) || !/^(?:sehr|zu|so|ziemlich|wirklich|total|echt)$/.test(s.low[at - 1])) continue
    let verb = at - 2
    while (verb > s.from[at] && /^(?:mir|dir|ihm|ihr|uns|heute|immer|auch|viel|aber|doch|nicht|noch|schon|leider|oft)$/.test(s.low[verb])) verb--
    if (s.finite[verb] === SURE && hasLemma(s.tokens[verb], /^(?:sein|werden)$/) && dict.lookup(plain).some(({ tag }) => /^ADJ:PRD:GRU/.test(tag ?? ''))) put(at, [plain])
  }
  // "eine dunkel Nacht", "alle kleine Kinder"
  for (let at = 2; at < s.tokens.length - 1 && !s.old; at++) {
    const noun = s.tokens[at + 1]
    if (at + 1 >= s.to[at] || !/^\p{Ll}+$/u.test(s.tokens[at].text) || !/^\p{Lu}\p{Ll}+$/u.test(noun.text) || !is(s, at + 1, NOUN) || is(s, at + 1, NAME | UNKNOWN | PERSON) || is(s, at + 1, NOMINAL) && !/^Jungen?$/.test(noun.text)) continue
    // "am anderem Morgen", "nächste Sommer"
    if (WITH_ARTICLE.test(s.low[at - 1]) && /em$/.test(s.low[at]) && is(s, at, DECLINED | PRONOUN) && !is(s, at, ARTICLE | POSSESSIVE)) { put(at, [s.tokens[at].text.replace(/m$/, 'n')]); continue }
    if (/^(?:nächste|letzte|vorige|vergangene|kommende)$/.test(s.low[at]) && /^(?:Sommer|Winter|Herbst|Frühling|Monat|Montag|Dienstag|Mittwoch|Donnerstag|Freitag|Samstag|Sonntag|Januar|Februar|März|April|Mai|Juni|Juli|August|September|Oktober|November|Dezember)$/.test(noun.text) && !is(s, at - 1, ARTICLE | POSSESSIVE | PREPOSITION | DECLINED) && (is(s, at - 1, FINITE | PERSON | ADVERB))) { put(at, [`${s.tokens[at].text}n`]); continue }
    // "Wir sind alle arme Sünder."
    const floats = !opens(s, at - 1) && s.tokens.slice(...half(s, at)).some(token => hasLemma(token, /^(?:sein|werden|bleiben)$/))
    if (s.low[at - 1] === 'alle' && !floats && /[^e]e$/.test(s.low[at]) && only(s, at, DECLINED) && !/^(?:solche|folgende|diese|meine|andere|jene)$/.test(s.low[at]) && [...kinds(noun, false)].some(kind => /^NOM\/PLU/.test(kind))) put(at, [`${s.tokens[at].text}n`])
    const article = /^(?:eine?[nmrs]?|keine?[nmrs]?|meine?[nmrs]?|seine?[nmrs]?|der|die|das|den|dem)$/.test(s.low[at - 1])
    if (!article || !only(s, at, BARE) && !(is(s, at, PARTICIPLE) && only(s, at, PARTICIPLE | FINITE | BARE) && !s.finite.slice(s.from[at], at).some((one, no) => one && /^(?:haben|werden|sein)$/.test(s.tokens[s.from[at] + no].readings.find(({ tag }) => tag?.startsWith('VER'))?.lemma ?? ''))) || s.tokens[at + 2]?.text === '-' || is(s, at + 2, NOUN | NAME) && /^\p{Lu}/u.test(s.tokens[at + 2].text) || opens(s, at - 1) && s.tokens[at - 2]?.text === ',') continue
    const agreed = [...shared([kinds(s.tokens[at - 1], false), kinds(noun, false)])].map(kind => kind.split('/'))
    // "dem das sichtlich Vergnügen machte"
    if (s.low[at - 1] === 'das' && s.tokens.slice(...half(s, at)).some(token => hasLemma(token, /^(?:machen|bereiten|bringen|kosten|haben|geben|verschaffen|verursachen)$/))) continue
    // "ein schön Fräulein", as people spoke once
    if (TOLD_OF_OLD.test(s.low[at]) && /^(?:ein|kein|mein|dein|sein|ihr|das)$/.test(s.low[at - 1]) && agreed.every(([, , gender]) => gender === 'NEU')) continue
    const way = /^(?:d|ein(?:e[nmrs]?)$)/.test(s.low[at - 1]) && s.low[at - 1].startsWith('d') ? 'DEF' : 'IND'
    put(at, [...new Set(agreed.flatMap(([casus, number, gender]) => s.tokens[at].readings.flatMap(({ lemma, tag }) => tag === 'ADJ:PRD:GRU' ? synth.forms(lemma!, `ADJ:${casus}:${number}:${gender}:GRU:${way}`)
      : tag?.startsWith('VER:PA2') ? synth.forms(lemma!, `PA2:${casus}:${number}:${gender}:GRU:${way}:VER`) : [])))])
  }
  for (let at = 2; at < s.tokens.length - 1; at++) {
    const noun = at + 1
    if (noun >= s.to[at] || !adjective(s, at) || !/^\p{Lu}\p{Ll}+$/u.test(s.tokens[noun].text) || !is(s, noun, NOUN) || is(s, noun, NAME | UNKNOWN | PERSON)) continue
    if (s.tokens[noun].readings.some(({ tag }) => tag?.endsWith(':INF')) || /^(?:Mal|Uhr|Seite|Ostern|Pfingsten|Weihnachten|Pflicht)$/.test(s.tokens[noun].text) || /^\p{Lu}/u.test(s.tokens[noun + 1]?.text ?? '') || s.tokens[noun + 1]?.text === '-') continue
    if (WITH_ARTICLE.test(s.low[at - 1])) {
      const weak = kinds({ ...s.tokens[at], readings: s.tokens[at].readings.filter(({ tag }) => tag?.includes(':DEF')) }, false)
      if (![...shared([weak, kinds(s.tokens[noun], false)])].some(kind => kind.startsWith('DAT/SIN')) && [...kinds(s.tokens[noun], false)].some(kind => kind.startsWith('DAT/SIN'))) put(at, forms(at, noun, /^DAT\/SIN/, 'DEF'))
      continue
    }
    if (is(s, at, FINITE) && !is(s, at - 1, PREPOSITION) && !s.finite.some((sure, place) => sure === SURE && place !== at && s.from[place] === s.from[at]) || !free(s.tokens, s, at) || UNCHANGED.test(s.low[at])) continue
    const all = kinds(s.tokens[noun], false)
    const fitting = shared([strong(s.tokens[at]), all])
    // "Sie hat blauen Augen", "Ich trinke gern schwarzer Kaffee"
    const start = s.from[at]
    const object = /^(?:ich|du|er|sie|wir|man)$/.test(s.low[start]) && s.finite[start + 1] === SURE && hasLemma(s.tokens[start + 1], /^(?:haben|trinken|essen|kaufen|tragen|lesen|mögen|brauchen|suchen|kochen|bekommen|lieben|hassen|verkaufen|hören|schreiben|sammeln)$/)
      && (at === start + 2 || at === start + 3 && is(s, at - 1, ADVERB)) && !s.low.slice(at, s.to[at]).some(word => /^(?:und|oder|als)$/.test(word))
    if (object && fitting.size && ![...fitting].some(kind => /^(?:AKK|GEN)/.test(kind))) {
      const several = ![...all].some(kind => kind.startsWith('AKK/SIN'))
      put(at, forms(at, noun, several ? /^AKK\/PLU/ : /^AKK\/SIN/, 'SOL'))
      continue
    }
    // "mit müden Schritte": there the noun lacks its n.
    if (!all.size || fitting.size || /en$/.test(s.low[at]) && /e$/.test(s.tokens[noun].text) && [...all].some(kind => kind.startsWith('NOM/PLU')) && /^(?:mit|von|zu|bei|aus|nach|seit)$/.test(s.low[at - 1])) continue
    const preposition = is(s, at - 1, PREPOSITION)
    put(at, forms(at, noun, preposition && !/^(?:für|durch|gegen|ohne|um)$/.test(s.low[at - 1]) ? /^DAT\/SIN/ : /^AKK\/SIN/, 'SOL'))
  }
  return found
}

const adjective = (s: Sentence, at: number): boolean =>
  /^\p{Ll}+$/u.test(s.tokens[at].text) && only(s, at, DECLINED | NOMINAL | BARE | FINITE | INFINITIVE) && is(s, at, DECLINED) && s.tokens[at].readings.some(({ tag }) => /^(?:ADJ|PA[12]):[NGDA]/.test(tag ?? ''))

/** Whether what stands in front is no word that an adjective ends by. */
function free(tokens: Laid, s: Sentence, at: number): boolean {
  if (isMark(tokens[at - 1])) return false
  if (is(s, at - 1, ARTICLE | POSSESSIVE | DECLINED | NOUN | NAME | NOMINAL | UNKNOWN | PARTICIPLE) || is(s, at - 1, PRONOUN) && !/^(?:man|etwas|nichts)$/.test(s.low[at - 1])) return false
  // "die alten und neuen Häuser"
  if (/^(?:und|oder|sowie|wie|als|aber|oberhalb|unterhalb|gegenüber|innerhalb|außerhalb|so|sehr|zu|ganz|noch|fast|mehr|weniger|jeden|jeder|jedes|dessen|deren|je)$/.test(s.low[at - 1])) return false
  if (/^(?:ins|ans|aufs|fürs|durchs|ums|übers|unters|hinters|vors)$/.test(s.low[at - 1])) return false
  // "einer glücklichen, doch nur kurzen Ehe"
  const start = s.from[at]
  if (is(s, start - 2, DECLINED) && /^[,–—(]$/.test(tokens[start - 1]?.text ?? '') && !s.finite.slice(start, at).includes(SURE)) return false
  // "mit einer recht großen Freude", "in der uns bekannten Form"
  for (let place = at - 1; place >= s.from[at] && s.finite[place] !== SURE; place--) if ((is(s, place, ARTICLE | POSSESSIVE | PRONOUN) || WITH_ARTICLE.test(s.low[place])) && !is(s, at - 1, PREPOSITION)) return false
  return s.finite[at - 1] === SURE || is(s, at - 1, PREPOSITION | PERSON | ADVERB)
}
