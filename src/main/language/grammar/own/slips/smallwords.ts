import { HANDS, TELLS, WITH_DATIVE, verbAround } from '../actions'
import { mark, type Rule } from '../marks'
import { allKinds, hasKind, phrase, subjectIn } from '../phrases'
import { tagFits } from '../readings'
import {
  ARTICLE, DECLINED, INFINITIVE, NAME, NOUN, PARTICIPLE, PERSON, POSSESSIVE, PREPOSITION, SURE, UNKNOWN, ends, half, hasLemma, is, large, oneOf, small, textAt, type Sentence,
} from '../sentence'

// The smallest words, one letter apart: "uns" and "und", "mir" and "mit", "den" and "denn". Each is told by what can't stand beside it.

const STAYS = /^(?:kommen|gehen|schlafen|warten|wohnen|weinen|aufstehen|einschlafen|ankommen)$/
const IS_THERE = /^(?:treffen|gehen|sitzen|liegen|stehen|wohnen|warten|bleiben|schlafen|arbeiten|laufen|spielen|parken)$/

/** Whether a phrase behind a place can stand in the dative or genitive alone. */
function dativeBehind(s: Sentence, at: number): boolean {
  const next = phrase(s, at + 1)
  return !!next?.det && !is(s, next.noun, NAME | UNKNOWN) && allKinds(next.kinds, /^(?:DAT|GEN)/) && hasKind(next.kinds, /^DAT/)
}

const finiteAt = (s: Sentence, at: number): boolean => s.finite[at] === SURE && small(s, at) && !is(s, at, PARTICIPLE | INFINITIVE)

/** "Ist mein Vater den nicht da?", "Was machst du den hier?" */
function asksThen(s: Sentence, at: number): string | null {
  const last = s.to[at]
  if (textAt(s, last) !== '?' || s.from[at] > 2 || at - s.from[at] < 2 || is(s, at - 1, PREPOSITION) || phrase(s, at) || large(s, at + 1)) return null
  const [from] = half(s, at)
  const verb = s.finite.indexOf(SURE, from)
  if (verb < from || verb >= at) return null
  const object = s.low[from] === 'was' && oneOf(s, at - 1, 'ich du er wir ihr sie es')
  return hasLemma(s.tokens[verb], /^sein$/) && !is(s, last - 1, PARTICIPLE) || object ? 'denn' : null
}

/** By the word that is written, the one that is meant; null where it may be right. */
const MEANT: Record<string, (s: Sentence, at: number) => string | null> = {
  // "Er stand in falschen Moment auf.", "Ich habe in Moment keine Zeit."
  in(s, at) {
    const noun = is(s, at + 1, DECLINED) && /en$/.test(s.low[at + 1]) && small(s, at + 1) ? at + 2 : at + 1
    return /^(?:Moment|Augenblick|Winter|Sommer|Herbst|Frühling|Monat|Januar|Februar|März|April|Mai|Juni|Juli|August|September|Oktober|November|Dezember)$/.test(textAt(s, noun)) && !oneOf(s, noun + 1, 'und oder bis') ? 'im' : null
  },
  // "Er setzte sich uns schwieg.", "Brot, Käse uns Milch"
  uns(s, at) {
    const listed = textAt(s, at - 2) === ',' && large(s, at - 1) && is(s, at - 1, NOUN) && large(s, at + 1) && is(s, at + 1, NOUN)
    return listed || finiteAt(s, at + 1) && s.finite.slice(s.from[at], at).includes(SURE) && !s.clauses.size && !s.low.slice(s.from[at], at).includes('und') ? 'und' : null
  },
  // "Er hat und gestern besucht.", "Der Bäcker gab und zwei Brötchen."
  und(s, at) {
    const rest = s.finite.slice(at + 1, s.to[at])
    if (s.finite[at - 1] !== SURE || !rest.length || rest.includes(SURE) || at - 1 === s.from[at]) return null
    const last = s.to[at] - 1
    const helped = hasLemma(s.tokens[at - 1], /^haben$/) && is(s, last, PARTICIPLE) && small(s, last)
    const given = hasLemma(s.tokens[at - 1], /^(?:geben|schenken|zeigen|bringen|erzählen|kaufen|kochen|holen|leihen|backen|machen)$/) && phrase(s, at + 1)?.noun === last && !rest.some(Boolean)
    return helped || given ? 'uns' : null
  },
  // "Er kam mir dem Zug.", but "Ich bin mir meiner Schuld bewusst."
  mir: (s, at) => dativeBehind(s, at) && !oneOf(s, at + 1, 'der') && !/bewusst|sicher|gewiss/.test(s.low.join(' ')) ? 'mit' : null,
  // "Sie hat mit ein Buch geschenkt.", "Das gefällt mit sehr."
  mit(s, at) {
    const next = phrase(s, at + 1)
    if (next ? !next.det || next.kinds === null || hasKind(next.kinds, /^DAT/) : ends(s, at) || is(s, at + 1, PERSON | ARTICLE | POSSESSIVE) || large(s, at + 1)) return null
    if (!next && !oneOf(s, at + 1, 'sehr kurz nicht bitte nie immer gut gar mal schnell gestern heute oft')) return null
    return [...next ? [HANDS, TELLS] : oneOf(s, at + 1, 'gestern heute oft') ? [HANDS, TELLS, WITH_DATIVE] : [WITH_DATIVE]].some(verbs => verbAround(s, at, verbs)) ? 'mir' : null
  },
  // "Er kommt heute nichts.", "Ich verstehe das nichts.", "Das war nichts meine Schuld."
  nichts(s, at) {
    if (oneOf(s, at + 1, 'als mehr anderes zu wie') || is(s, at - 1, PREPOSITION)) return null
    const whole = ends(s, at) && oneOf(s, at - 1, 'das es ihn mich dich') && s.finite[at - 2] === SURE && oneOf(s, at - 3, 'ich er sie wir') && !hasLemma(s.tokens[at - 2], /^(?:angehen|kosten|lehren|machen|nützen|bringen|helfen|tun)$/)
    const own = s.finite[at - 1] === SURE && hasLemma(s.tokens[at - 1], /^sein$/) && is(s, at + 1, POSSESSIVE) && !!phrase(s, at + 1)
    // "Ich kann nichts schlafen."
    const rests = ends(s, at + 1) && oneOf(s, at + 1, 'schlafen einschlafen warten aufstehen mitkommen') && s.low.slice(s.from[at], at).some(word => /^(?:ich|du|er|wir|sie)$/.test(word))
    return whole || own || rests || verbAround(s, at, STAYS) && is(s, s.from[at], PERSON) && s.finite[s.from[at] + 1] === SURE ? 'nicht' : null
  },
  // "Nimm einen Schirm, den es soll regnen.", but "der Hund, den er kannte", "den er hatte kommen sehen"
  den(s, at) {
    const verb = at + 2
    const asked = asksThen(s, at)
    if (asked) return asked
    // "Bleib hier, den draußen regnet es.", "Den ohne dich wäre ich verloren."
    if (at === 1 && s.low[2] === 'ohne' && is(s, 3, PERSON) && s.finite[4]) return 'denn'
    if (textAt(s, at - 1) === ',' && oneOf(s, at + 1, 'draußen drinnen hier dort heute morgen gestern dann jetzt sonst da') && s.finite[verb] === SURE && oneOf(s, verb + 1, 'ich er es sie wir du')) return 'denn'
    const last = half(s, verb)[1] - 1
    if (textAt(s, at - 1) !== ',' || !oneOf(s, at + 1, 'ich er es sie wir du') || s.finite[verb] !== SURE || verb >= last || s.finite[last] === SURE) return null
    return is(s, last, INFINITIVE) && is(s, last - 1, INFINITIVE) ? null : 'denn'
  },
  // "Wir trafen uns ihn der Halle.", but "Sie gab ihn dem Jungen."
  ihn: (s, at) => dativeBehind(s, at) && verbAround(s, at, IS_THERE) ? 'in' : null,
  // "Ihr habe dich gesucht.", but "Ihr habe man geglaubt."
  ihr: (s, at) => at === s.from[at] && s.finite[at + 1] === SURE && oneOf(s, at + 1, 'habe bin gehe komme weiß glaube kann will muss war hatte') && !subjectIn(s, at + 2, s.to[at], 'SIN') && is(s, at + 2, PERSON) ? 'ich' : null,
  // "Er Hund lag vor der Tür."
  er: (s, at) => at === s.from[at] && large(s, at + 1) && is(s, at + 1, NOUN) && !is(s, at + 1, NAME | UNKNOWN) && tagFits(s.tokens[at + 1], /^SUB:NOM:SIN:MAS/) && s.finite[at + 2] === SURE ? 'der' : null,
}

export const smallWord: Rule = (s, at) => {
  const word = s.low[at]
  const meant = !s.old && Object.hasOwn(MEANT, word) ? MEANT[word](s, at) : null
  const offer = meant && /^\p{Lu}/u.test(textAt(s, at)) ? meant.charAt(0).toUpperCase() + meant.slice(1) : meant
  return offer ? mark(at, at, [offer], `Ist „${offer}“ gemeint?`) : null
}
