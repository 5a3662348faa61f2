import { verbAround, WITH_ACCUSATIVE, WITH_DATIVE } from '../actions'
import { mark, type Rule } from '../marks'
import { LIVING } from '../meanings'
import { allKinds, hasKind, inCase, phrase, subjectIn } from '../phrases'
import { inflected } from '../subjects'
import {
  ARTICLE, INFINITIVE, NAME, NOUN, PARTICIPLE, PERSON, PREPOSITION, SUBORDINATOR, SURE, UNKNOWN, ends, half, hasLemma, hasVerb, is, large, oneOf, opens, persons, someOf, textAt, written, type Sentence,
} from '../sentence'

// More words that a letter turned into others, and small forms that one verb asks for.

const says = (offer: string): string => `Ist „${offer}“ gemeint?`

/** By the word that is written, the one that is meant; null where it may be right. */
const MEANT: Record<string, (s: Sentence, at: number) => string | null> = {
  // "Er wartete, bist es dunkel war."
  bist(s, at) {
    const last = s.to[at] - 1
    return last > at + 1 && s.finite[last] === SURE && !/(?<!\p{L})du(?!\p{L})/iu.test(s.text) && oneOf(s, at + 1, 'es er sie wir ich der die das alle zum') && at > 1 ? 'bis' : null
  },
  // "Wie gehen morgen an den See."
  wie(s, at) {
    const verb = s.tokens[at + 1]
    const end = s.to[at]
    if (at !== 1 || s.finite[2] !== SURE || textAt(s, end) !== '.' || end !== s.tokens.length - 1 || !persons(verb).has('1:PLU')) return null
    return subjectIn(s, 3, end, 'PLU') || subjectIn(s, 3, end, 'SIN') ? null : 'wir'
  },
  // "Das kam der Bus um die Ecke."
  das(s, at) {
    const who = (at === 1 || textAt(s, at - 1) === ',' && !large(s, at - 2)) && s.finite[at + 1] === SURE && hasLemma(s.tokens[at + 1], /^(?:kommen|gehen|stehen|liegen|fahren|klingeln|klopfen|sitzen)$/) ? phrase(s, at + 2) : null
    return who?.det && allKinds(who.kinds, /^NOM\/SIN\/MAS/) ? 'da' : null
  },
  // "Wir haben lange auch dich gewartet."
  auch: (s, at) => oneOf(s, at + 1, 'mich dich ihn den einen uns euch') && !someOf(s, ...half(s, at), 'auf darauf') && verbAround(s, at, /^warten$/) ? 'auf' : null,
  // "Er lief die Tasse fallen."
  lief: (s, at) => s.finite[at] === SURE && oneOf(s, half(s, at)[1] - 1, 'fallen liegen stehen warten') && !!phrase(s, at + 1)?.det && !someOf(s, ...half(s, at), 'zu') ? 'ließ' : null,
}

export const otherLetter: Rule = (s, at) => {
  const word = s.low[at]
  const meant = !s.old && Object.hasOwn(MEANT, word) ? MEANT[word](s, at) : null
  const offer = meant && large(s, at) ? meant.charAt(0).toUpperCase() + meant.slice(1) : meant
  return offer ? mark(at, at, [offer], says(offer)) : null
}

/** "Er vertraute niemanden.", "Ich habe jemandem getroffen." */
export const nobody: Rule = (s, at) => {
  const [, stem, ending] = /^((?:je|nie)mande)([nm])$/.exec(s.low[at]) ?? []
  if (!stem || is(s, at - 1, PREPOSITION) || opens(s, at)) return null
  const wrong = ending === 'n' ? WITH_DATIVE : WITH_ACCUSATIVE
  const verb = verbAround(s, at, wrong)
  if (!verb || ending === 'm' && (!/^(?:treffen|besuchen|lieben|kennen|fragen|anrufen|suchen|umarmen)$/.test(verb) || phrase(s, at + 1)?.det)) return null
  return mark(at, at, [stem + (ending === 'n' ? 'm' : 'n')], ending === 'n' ? `Bei „${verb}“ steht der Dativ.` : `Bei „${verb}“ steht der Akkusativ.`)
}

/** "Er stellte der Tasse auf den Tisch." */
export const putHer: Rule = (s, at, { synth }) => {
  if (s.low[at] !== 'der' || s.finite[at - 1] !== SURE || !oneOf(s, at - 2, 'ich er sie wir') || !hasLemma(s.tokens[at - 1], /^(?:stellen|legen|hängen|werfen|schieben)$/)) return null
  const what = phrase(s, at)
  if (!what?.det || !allKinds(what.kinds, /^(?:DAT|GEN)/) || is(s, what.noun, NAME | UNKNOWN) || LIVING.test(textAt(s, what.noun)) || !oneOf(s, what.noun + 1, 'auf in an unter neben hinter')) return null
  return phrase(s, what.noun + 2)?.noun === s.to[at] - 1 ? mark(at, what.noun, inCase(s, what, 'AKK', synth), 'Was man legt, stellt oder hängt, steht im Akkusativ.') : null
}

/** "An die Wand hing ein Bild." */
export const hungThere: Rule = (s, at, { synth }) => {
  if (at !== s.from[at] || !oneOf(s, at, 'an auf')) return null
  const where = phrase(s, at + 1)
  const verb = where ? where.noun + 1 : 0
  if (!where?.det || !allKinds(where.kinds, /^(?:AKK|NOM)/) || s.finite[verb] !== SURE || !hasLemma(s.tokens[verb], /^(?:hängen|stehen|liegen|sitzen)$/)) return null
  const what = phrase(s, verb + 1)
  return what && hasKind(what.kinds, /^NOM/) && ends(s, what.noun) ? mark(where.from, where.noun, inCase(s, where, 'DAT', synth), `Wo etwas ist, sagt „${s.low[at]}“ mit dem Dativ.`) : null
}

/** "Jeder von uns haben seine Fehler." */
export const eachOfUs: Rule = (s, at, { synth }) => {
  const verb = at + 3
  if (!oneOf(s, at, 'jeder jede keiner keine einer eine') || at !== s.from[at] || s.low[at + 1] !== 'von' || !oneOf(s, at + 2, 'uns euch ihnen')) return null
  const numbers = s.finite[verb] ? persons(s.tokens[verb]) : new Set<string>()
  return numbers.has('3:PLU') && !numbers.has('3:SIN') ? mark(verb, verb, inflected(s.tokens[verb], '3:SIN', synth), 'Es ist einer allein: Hier steht die Einzahl.') : null
}

/** "auf der auf der Straße" */
export const pairAgain: Rule = (s, at) => {
  const second = at + 2
  if (!is(s, at, PREPOSITION | ARTICLE | PERSON | SUBORDINATOR) || second + 1 >= s.to[at] || s.low[at] !== s.low[second] || s.low[at + 1] !== s.low[second + 1] || s.low[at] === s.low[at + 1]) return null
  // "Der Zwölf-Elf Der Zwölf-Elf hebt die Hand": a title and its first line
  if (large(s, second)) return null
  // "von Haus zu Haus zu Haus", "nach und nach und"
  return is(s, at + 1, NOUN) && large(s, at + 1) || oneOf(s, at + 1, 'und oder') || s.finite[at + 1] ? null : mark(at, second + 1, [`${textAt(s, at)} ${textAt(s, at + 1)}`], 'Diese Wörter stehen zweimal da.')
}

const COUNTED = 'Brief Tasse Hund Katze Haus Buch Stuhl Tisch Wohnung Apfel Mantel Geschichte Idee Freund Freundin Bruder Schwester Hut Schlüssel Koffer Garten Zimmer Lampe Flasche'

/** "Ich habe Brief geschrieben.", but "Habe Brief bekommen", "Er hat Haus und Hof verloren." */
export const articleMissing: Rule = (s, at, { dict }) => {
  const verb = at - 1
  if (!written(s, at, COUNTED) || s.finite[verb] !== SURE || !oneOf(s, verb - 1, 'ich du er sie wir') || !opens(s, verb - 1)) return null
  if (!hasLemma(s.tokens[verb], /^(?:haben|kaufen|schreiben|sehen|mögen|brauchen|nehmen|bekommen|suchen|wollen)$/) || oneOf(s, at + 1, 'und oder an für um') && large(s, at + 2)) return null
  const done = ends(s, at) || is(s, s.to[at] - 1, PARTICIPLE | INFINITIVE) || s.low[at + 1] === 'und' || written(s, at, 'Tasse Flasche')
  const gender = dict.lookup(textAt(s, at)).map(({ tag }) => /^SUB:AKK:SIN:(\w+)$/.exec(tag ?? '')?.[1]).find(Boolean)
  const article = { MAS: 'einen', FEM: 'eine', NEU: 'ein' }[gender ?? '']
  return done && article ? mark(at, at, [`${article} ${textAt(s, at)}`], 'Hier fehlt der Artikel.') : null
}

/** "Sie fing an weinen." */
export const beganWithout: Rule = (s, at) => {
  const part = s.low[at] === 'an' && hasLemma(s.tokens[at - 1], /^(?:an)?fangen$/) || s.low[at] === 'auf' && hasLemma(s.tokens[at - 1], /^(?:auf)?hören$/)
  const verb = at + 1
  return part && s.finite[at - 1] === SURE && ends(s, verb) && is(s, verb, INFINITIVE) && !large(s, verb) ? mark(verb, verb, [`zu ${s.low[verb]}`], 'Dem Infinitiv fehlt „zu“.') : null
}

/** "Wir fahren nach Schweiz." */
export const toSwitzerland: Rule = (s, at) =>
  s.low[at] === 'nach' && written(s, at + 1, 'Schweiz Türkei Niederlande Slowakei Ukraine USA Mongolei Bretagne Toskana Normandie Provence') && !hasVerb(s, at + 1, at + 2)
    ? mark(at, at, ['in die'], `Hier steht „in die ${textAt(s, at + 1)}“.`) : null
