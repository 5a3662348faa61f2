import type { Finding } from '../../../../common/records'
import type { LaidToken, Speaker, Synthesiser } from '../../types'
import { verbAround } from './actions'
import { called, named } from './callings'
import { kinds, shared } from './kinds'
import { suggest } from './corrections'
import { inTurn, mark, type Mark, type Rule } from './marks'
import { OWNED } from './meanings'
import { ACCUSATIVE, DATIVE, OBJECTS } from './objects'
import { allKinds, hasKind, phrase, type Phrase } from './phrases'
import { BOTH, EITHER, governedBy, meantCase, toDo, type Cases } from './prepositions'
import { tagFits, tagFrom } from './readings'
import {
  ADVERB, ARTICLE, BARE, DECLINED, FINITE, INFINITIVE, NAME, NOMINAL, NOUN, NUMBER, PARTICLE, POSSESSIVE, PREPOSITION, PRONOUN, REQUEST, SUBORDINATOR, SURE, UNKNOWN, among, is, large, oneOf, only, opens, textAt, written, type Sentence,
} from './sentence'

// Words in the wrong case: behind a preposition ("mit die Frau", "für mir"), and as objects of a verb ("Er hilft mich"),
// which `objects` looks for. Which case a preposition asks for is told by `prepositions`.

const RULE = 'CALVENOR_FALL'
const NAMES: Record<string, string> = { DAT: 'Dativ', AKK: 'Akkusativ', GEN: 'Genitiv' }

/** A preposition and what stands behind it. */
interface Behind {
  s: Sentence
  /** The place of the preposition. */
  at: number
  /** The cases it asks for here. */
  cases: Cases
  /** What is wrong where they are not kept. */
  says: string
  phrase: Phrase | null
  synth: Synthesiser | null
  dict: Speaker['dict']
  common: Speaker['common']
}
type Asked = (behind: Behind) => Mark | null

/** "mit die Frau" */
const governed: Rule = (s, at, speaker) => {
  const asked = governedBy(s, at)
  return asked ? behindPreposition(s, at, asked, speaker) : null
}

export const cases = (s: Sentence, speaker: Speaker): Finding[] =>
  inTurn(RULE, [governed, ...OBJECTS], s, speaker).flatMap(found => {
    const end = found.at + found.length
    const replacements = found.replacements.filter(offer => offer !== s.text.slice(found.at, end))
    // "der Fluss- und Furtwachen"
    return replacements.length && s.text[end] !== '-' ? [{ ...found, replacements }] : []
  })

function behindPreposition(s: Sentence, at: number, governed: Cases, { synth, dict, common }: Speaker): Mark | null {
  const found = phrase(s, at + 1)
  const general: Behind = { s, at, cases: governed, says: `Nach „${s.low[at]}“ steht der ${NAMES[governed.slice(0, 3)]}.`, phrase: found, synth, dict, common }
  const sure = becauseOf(general) ?? hers(general)
  if (sure) return sure
  const meant = meantCase(s, at, found)
  const here = meant ? { ...general, cases: meant, says: `Hier steht „${s.low[at]}“ mit dem ${NAMES[meant]}.` } : general
  return pronoun(here) ?? (found && !elsewhere(here, found.noun) ? (found.det ? withArticle : withoutArticle)(here) : null)
}

/** Signs that somebody speaks or tells in his own voice. */
const SPOKEN = /[„“”"»«‚‘’']|(?<!\p{L})(?:ich|mich|mir|mein\p{L}*|wir|uns|unser\p{L}*|du|dich|dir|halt|eh|nix)(?!\p{L})/iu

/** "Wegen dem Wetter": as people speak, and who tells a story in his own voice. */
const becauseOf: Asked = ({ s, at, phrase: found, synth }) => {
  if (s.low[at] !== 'wegen' || s.old || !oneOf(s, at + 1, 'dem diesem einem seinem ihrem') || SPOKEN.test(s.text)) return null
  if (!found?.det || !allKinds(found.kinds, /^DAT\/SIN/) || is(s, found.noun, NAME | UNKNOWN | NOMINAL)) return null
  const owners = inflected(synth, s.tokens[found.noun], /^SUB:DAT:SIN/, 'DAT', 'GEN').sort((one, other) => other.length - one.length)
  const front = [found.det.text.replace(/em$/, 'es'), ...found.adjs.map(({ text }) => text)]
  return mark(at + 1, found.noun, owners.map(owner => [...front, owner].join(' ')), 'Nach „wegen“ steht in geschriebenem Deutsch der Genitiv.')
}

/** "mit ihr Hund": where the pronoun can't be meant */
const hers: Asked = ({ s, at, cases }) => {
  if (cases !== 'DAT' && cases !== 'AKK' && cases !== BOTH) return null
  if (textAt(s, at + 1) !== 'ihr' || !OWNED.test(textAt(s, at + 2))) return null
  const noun = s.tokens[at + 2]
  const several = tagFits(noun, /^SUB.*:PLU/) && !tagFits(noun, /^SUB.*:SIN/)
  const feminine = tagFits(noun, /^SUB.*:SIN:FEM/)
  const neuter = tagFits(noun, /^SUB.*:SIN:NEU/)
  const dative = several ? 'ihren' : feminine ? 'ihrer' : 'ihrem'
  const accusative = several || feminine ? 'ihre' : neuter ? 'ihr' : 'ihren'
  if (cases !== 'DAT' && accusative === 'ihr') return null
  const offers = cases === 'DAT' ? [dative] : cases === 'AKK' ? [accusative] : [accusative, dative]
  return mark(at + 1, at + 1, offers, 'Hier fehlt die Endung: „ihr“ steht so nur vor dem Subjekt.')
}

/** "mit mich", "für dir" */
const pronoun: Asked = ({ s, at, cases, says, phrase: found }) => {
  const word = s.tokens[at + 1].text
  const forms = cases === 'DAT' ? DATIVE : cases === 'AKK' ? ACCUSATIVE : {}
  const her = cases === 'AKK' && EITHER.test(s.low[at]) && word === 'ihr' && !found
  const right = Object.hasOwn(forms, word) ? forms[word] : her ? ['sie'] : null
  if (!right) return null
  const preposition = oneOf(s, at, 'mit von bei für ohne gegen durch zu nach aus') || EITHER.test(s.low[at])
  if (!preposition && !only(s, at, PREPOSITION | PARTICLE | ADVERB | (cases === 'AKK' ? SUBORDINATOR : 0))) return null
  // "ohne ihm zu helfen"
  if (oneOf(s, at, 'um ohne') && toDo(s, at)) return null
  // The next clause begins, and only its comma is missing: "Die Tür fiel zu er lachte."
  if (s.low[at + 1] === 'er' && s.finite[at + 2]) return null
  if (s.finite[at + 2] === SURE && /^(?:ich|du|er|wir)$/.test(word)) return null
  // "Er lief aus mir unbekannten Gründen", "Hör mit mich zu ärgern auf"
  if (is(s, at + 2, DECLINED) && !is(s, at + 2, ADVERB | ARTICLE | PREPOSITION | PRONOUN)) return null
  return mark(at + 1, at + 1, right, says)
}

/** Whether the noun belongs to other words than the preposition. */
function elsewhere({ s, at }: Behind, noun: number): boolean {
  if (oneOf(s, at, 'um ohne statt') && toDo(s, at)) return true
  const next = s.tokens[noun + 1]
  // "mit Vor- und Nachteilen", "von Frau Okonkwo"
  return /^[-–]$/.test(next?.text ?? '') && !next.space || is(s, noun + 1, UNKNOWN) && large(s, noun + 1)
}

const OLD_ENDINGS = 'Erden Mitten Höllen Sonnen Seiten Gassen Kirchen Frauen'
const GOES = among(`
  gehen fahren kommen legen stellen setzen springen steigen laufen ziehen werfen bringen stecken klettern fallen fliegen
  rennen treten führen hängen schauen blicken sehen`)

/** "mit die Frau", "durch dem Wald" */
const withArticle: Asked = ({ s, at, cases, says, phrase: found, synth, dict, common }) => {
  const { from, det, adjs, noun, kinds: all } = found!
  const either = EITHER.test(s.low[at])
  const next = noun + 1
  const last = next >= s.to[at]
  if (!all?.size || hasKind(all, new RegExp(`^(?:${cases})`))) return null
  // "auf Erden", "in der Mitten"
  if (written(s, noun, OLD_ENDINGS) && s.low[from] === 'der') return null
  // "über aller Köpfe"
  if (det!.text === 'aller' && hasKind(all, /^GEN\/PLU/)) return null
  if (cases === BOTH) {
    // "auf der Kinder Wunsch"
    if (!last && is(s, next, NOUN | DECLINED)) return null
    // "die Bank, auf der Kinder saßen"
    if (at === s.from[at] && textAt(s, at - 1) === ',') return null
  }
  if (either && !allKinds(all, cases === BOTH ? /^(?:GEN\/PLU|NOM)/ : /^(?:DAT|AKK|NOM|GEN\/PLU|GEN\/SIN\/FEM)/)) return null
  // "Sie stellt sich in der Ehe vieles vor": of a woman's or a thing's "der" only the end of the clause is sure.
  if (cases === 'AKK' && either && hasKind(all, /^GEN\/SIN\/FEM/) && !last && s.low[next] !== 'und') return null
  if (written(s, noun, 'Stille Nacht Not Ehe Regel')) return null
  // "nach des Lebens Bächen"
  if (allKinds(all, /^GEN/) && !last) return null
  if (is(s, from + 1, NUMBER) || is(s, from + adjs.length + 1, NUMBER)) return null
  // "mit die sehr alte Frau": what stands between would be lost.
  if (noun - from - adjs.length > 1) return null
  // "für dem Kind unbekannte Leute"
  if (is(s, next, DECLINED) && !is(s, next, ADVERB | FINITE | PRONOUN | ARTICLE | POSSESSIVE | NUMBER) && is(s, next + 1, NOUN)) return null
  // "mit der Vogel": that is what he is called.
  if (s.low[from].endsWith('er') && named(det!, adjs, s.tokens[noun], { dict, common }) || called(s.text, det!, adjs, s.tokens[noun], dict)) return null
  const goes = cases === 'AKK' || cases === BOTH && verbAround(s, at, GOES)
  return mark(from, noun, suggest(synth, { det: det!, adjs, noun: s.tokens[noun] }, { before: either ? goes ? 'für' : 'mit' : s.low[at] }), says)
}

const withoutArticle: Asked = behind => {
  const { s, at, cases, phrase: found, synth } = behind
  if (!synth || EITHER.test(s.low[at]) && cases === 'AKK') return null
  // "Trotz Regen"
  if (opens(s, at) && oneOf(s, at, 'statt trotz wegen')) return null
  return found!.adjs.length ? severalBehindAdjective(behind) ?? adjective(behind) : several(behind)
}

/** "bei Tage", "von Hause aus" */
const OLD_DATIVE = /^(?:Tag|Haus|Grund|Land|Jahr|Tod|Leib|Recht|Zug|Schritt|Pferd|Fuß|Weib|Tisch|Meer|Stand|Fall|Mal|Lieb|Fleisch|Blut|Amt|Hof|Bett|Wein)e$/
/** "Spätzle", "Flädle", "Mädle": small things of the south, whose plural takes no -n. */
const SWABIAN = /[bcdfgkmnpstzß]le$/

/** "mit zwei Freunde", "vor drei Jahre", "aus Bretter" */
const several: Asked = ({ s, at, cases, says, phrase: found, synth }) => {
  const { from, noun, kinds: all } = found!
  const word = s.tokens[noun]
  if (SWABIAN.test(word.text)) return null
  const counted = from < noun && is(s, from, NUMBER)
  const time = written(s, noun, 'Tage Jahre Monate')
  const right = (): Mark => mark(noun, noun, inflected(synth, word, /^SUB:.*:PLU:/, /NOM|AKK|GEN/, 'DAT'), says)
  // "seit Jahre"
  if (s.low[at] === 'seit' && time && from === noun) return right()
  if (cases !== 'DAT' && !(time && counted && oneOf(s, at, 'vor in seit'))) return null
  if (is(s, noun, NAME) || !severalButNotDative(all)) return null
  if (counted) return right()
  return /[er]$/.test(word.text) && !OLD_DATIVE.test(word.text) && !oneOf(s, at, 'nach zu gegenüber seit') ? right() : null
}

/** Many, and not in the dative. The old dative of one, "dem Freunde", stands behind no number. */
const severalButNotDative = (all: Set<string> | null): boolean =>
  all !== null && [...all].some(kind => /PLU/.test(kind)) && ![...all].some(kind => /^DAT\/PLU|^NOM\/SIN/.test(kind))

/** "mit zitternden Hände" */
const severalBehindAdjective: Asked = ({ s, at, cases, says, phrase: found, synth }) => {
  const { adjs, noun } = found!
  const word = s.tokens[noun]
  if (cases !== 'DAT' || !oneOf(s, at, 'mit von zu bei aus nach seit')) return null
  if (is(s, noun, NAME | UNKNOWN) || !adjs.every(({ text }) => /^\p{Ll}+en$/u.test(text))) return null
  // "dem Freunde"
  const oldDative = (tag: string): boolean => !s.old && word.text.endsWith('e') && tag.startsWith('SUB:DAT:SIN')
  const others = word.readings.some(({ tag }) => tag?.startsWith('SUB') && !/^SUB:(?:NOM|GEN|AKK):PLU/.test(tag) && !oldDative(tag))
  if (!tagFrom(word, 'SUB:NOM:PLU') || others) return null
  return mark(noun, noun, inflected(synth, word, /^SUB:NOM:PLU/, 'NOM', 'DAT'), says)
}

/** "mit kalten Wasser": without an article the adjective shows the case. */
const adjective: Asked = ({ s, at, cases, says, phrase: found, synth }) => {
  const { from, adjs, noun, kinds: all } = found!
  const adj = adjs[0]
  const right = new RegExp(`^(?:${cases})`)
  if (adjs.length !== 1 || !all || hasKind(all, right)) return null
  if (cases.includes('|') || !oneOf(s, at, 'mit von zu bei aus nach seit für durch gegen ohne')) return null
  if (/^(?:ander|viel|manch|einig|beid|wenig|solch|all|folgend|mehrer)/.test(adj.text)) return null
  if (/^\p{Lu}/u.test(adj.text) || /em$/.test(adj.text) || is(s, noun, NAME)) return null
  // "mit lauten Lachen", "von langen Warten"
  if (tagFits(s.tokens[noun], /:INF$/) && !adj.text.endsWith('e')) return null
  if (!only(s, from, DECLINED | BARE | FINITE | REQUEST | INFINITIVE | (adj.text === 'lange' ? ADVERB : 0))) return null
  const wanted = [...shared([kinds(s.tokens[noun], false)])].filter(kind => right.test(kind))
  wanted.sort((one, other) => Number(other.includes('/PLU')) - Number(one.includes('/PLU')))
  const forms = adj.readings.filter(({ tag }) => tag && /^(?:ADJ|PA[12]):[NGDA]/.test(tag) && tag.endsWith(':SOL')).flatMap(({ lemma, tag }) =>
    wanted.flatMap(kind => synth!.forms(lemma!, tag!.replace(/(?:NOM|GEN|DAT|AKK):(?:SIN|PLU):\w+/, kind.split('/').slice(0, 3).join(':')))))
  return mark(from, from, [...new Set(forms)], says)
}

/** A word in another case, by those of its readings that have a shape. */
export const inflected = (synth: Synthesiser | null, word: LaidToken, shape: RegExp, from: string | RegExp, to: string): string[] =>
  [...new Set(word.readings.flatMap(({ lemma, tag }) => tag && shape.test(tag) ? synth?.forms(lemma!, tag.replace(from, to)) ?? [] : []))]
