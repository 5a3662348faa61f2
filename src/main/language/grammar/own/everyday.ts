import type { Finding } from '../../../../common/records'
import type { Speaker } from '../../types'
import { common } from './agreement'
import { SURFACE } from './cases'
import { suggest } from './corrections'
import { allKinds, hasKind, phrase, subjectIn, type Phrase } from './phrases'
import { LIVING } from './predicates'
import {
  ARTICLE, COORDINATE, FINITE, INFINITIVE, NAME, NOMINAL, PARTICIPLE, PERSON, POSSESSIVE, REQUEST, SURE, UNKNOWN, WITH_ZU, half, hasLemma, is, lemmasOf, only, opens, persons, type Sentence,
} from './sentence'
import { inflected } from './subjects'

// Slips of everyday writing that a few words tell for sure. Each rule looks at one place, and finds one kind of mistake.

interface Mark { from: number; to: number; offers: string[]; says: string }
type Rule = (s: Sentence, at: number, speaker: Speaker) => Mark | null

const mark = (from: number, to: number, offers: string[], says: string): Mark => ({ from, to, offers, says })

const small = (s: Sentence, at: number): boolean => /^\p{Ll}/u.test(s.tokens[at]?.text ?? '')
const large = (s: Sentence, at: number): boolean => /^\p{Lu}/u.test(s.tokens[at]?.text ?? '')
const endsStretch = (s: Sentence, at: number): boolean => at + 1 >= s.to[at]
const endsClause = (s: Sentence, at: number): boolean => at + 1 >= half(s, at)[1]
const has = (s: Sentence, from: number, to: number, bits: number): boolean => s.tokens.slice(from, to).some((_, no) => is(s, from + no, bits))

/** Whether nobody but the subject can stand in front of the verb at a place: "ich", "der Junge", "meine Mutter". */
function subjectBefore(s: Sentence, verb: number): boolean {
  const [from] = half(s, verb)
  // "Er setzte sich und schlug …"
  if (from === verb && from > s.from[verb]) {
    const first = s.finite.indexOf(SURE, s.from[verb])
    return first < verb && !s.clauses.size && subjectBefore(s, first)
  }
  if (from === verb - 1) return /^(?:ich|du|er|sie|wir|man)$/.test(s.low[from])
  const first = phrase(s, from)
  return first?.det !== null && first?.noun === verb - 1 && hasKind(first.kinds, /^NOM/) && (allKinds(first.kinds, /^NOM/) || LIVING.test(s.tokens[first.noun].text))
}

/** A noun phrase in another case. */
const inCase = (s: Sentence, { det, adjs, noun }: Phrase, { synth }: Speaker, preposition: 'mit' | 'für'): string[] =>
  suggest(synth, { det: det!, adjs, noun: s.tokens[noun] }, { before: preposition })

/** "Wir blieben zu Hause, weil, der Wagen nicht ansprang." */
const commaBehindHead: Rule = (s, at) => {
  if (!/^(?:weil|dass|obwohl|wenn|ob|bevor|nachdem|falls|sobald)$/.test(s.low[at]) || s.tokens[at + 1]?.text !== ',') return null
  const [next, end] = [at + 2, s.to[at + 2]]
  const clause = is(s, next, ARTICLE | POSSESSIVE | PERSON) && end > next + 2 && s.finite[end - 1] === SURE && !s.finite.slice(next, end - 1).includes(SURE)
  // "weil, wie du weißt, …"
  const inserted = s.tokens[end]?.text === ','
  return clause && !inserted ? mark(at, at + 1, [s.tokens[at].text], 'Hinter dem Wort, das den Nebensatz einleitet, steht kein Komma.') : null
}

const WOMANLY: Record<string, string> = { zum: 'zur', vom: 'von der', beim: 'bei der', im: 'in der', am: 'an der' }

/** "Sie ging zum Tür." */
const articleInPreposition: Rule = (s, at, { dict }) => {
  const right = Object.hasOwn(WOMANLY, s.low[at]) ? WOMANLY[s.low[at]] : undefined
  const noun = s.tokens[at + 1]
  if (!right || !noun || at + 1 >= s.to[at] || !large(s, at + 1) || large(s, at + 2) || /^[-–/’']$/.test(s.tokens[at + 2]?.text ?? '') || is(s, at + 1, NAME | UNKNOWN | NOMINAL)) return null
  // "vom Wahrheit sagen"
  if (is(s, at + 2, INFINITIVE)) return null
  const tags = dict.lookup(noun.text).map(({ tag }) => tag ?? '')
  const feminine = tags.includes('SUB:DAT:SIN:FEM') && tags.every(tag => /^SUB:\w+:(?:SIN|PLU):FEM$/.test(tag))
  return feminine ? mark(at, at, [large(s, at) ? right.charAt(0).toUpperCase() + right.slice(1) : right], `„${noun.text}“ ist weiblich.`) : null
}

/** "Der Junge hatte kein Hunger." */
const objectOfHaving: Rule = (s, at, speaker) => {
  if (s.finite[at] !== SURE || !hasLemma(s.tokens[at], /^haben$/) || !subjectBefore(s, at)) return null
  const object = phrase(s, at + 1)
  if (!object?.det || !/^(?:ein|kein|mein|dein|sein|unser)$/.test(object.det.text) || !allKinds(object.kinds, /^NOM\/SIN\/MAS/) || !endsClause(s, object.noun)) return null
  return mark(at + 1, object.noun, inCase(s, object, speaker, 'für').filter(offer => /^\p{L}+en /u.test(offer)), 'Das Subjekt steht schon da: Hier gehört der Akkusativ hin.')
}

/** "mit ein paar Freunde" */
const someBehindPreposition: Rule = (s, at, { synth }) => {
  if (!/^(?:mit|von|bei|aus|nach|seit|zu)$/.test(s.low[at]) || s.low[at + 1] !== 'ein' || s.tokens[at + 2]?.text !== 'paar') return null
  const noun = s.tokens[at + 3]
  const tags = noun && at + 3 < s.to[at] && large(s, at + 3) && !is(s, at + 3, NAME | UNKNOWN | NOMINAL) ? noun.readings.filter(({ tag }) => tag?.startsWith('SUB')) : []
  if (!synth || !tags.length || !tags.every(({ tag }) => /^SUB:(?:(?:NOM|AKK|GEN):PLU|DAT:SIN:(?:MAS|NEU))/.test(tag!)) || !tags.some(({ tag }) => tag!.includes(':PLU:'))) return null
  return mark(at + 3, at + 3, [...new Set(tags.flatMap(({ lemma, tag }) => tag!.includes(':PLU:') ? synth.forms(lemma!, tag!.replace(/NOM|AKK|GEN/, 'DAT')) : []))], `Nach „${s.low[at]}“ steht der Dativ.`)
}

/** "Der Brief lag auf den Tisch." */
const whereItLies: Rule = (s, at, speaker) => {
  if (!/^(?:auf|in|an|unter|hinter|neben|vor)$/.test(s.low[at]) || s.low[at + 1] !== 'den' || s.low[at - 1] === 'bis') return null
  const place = phrase(s, at + 1)
  if (!place?.det || !allKinds(place.kinds, /^AKK\/SIN\/MAS/) || !SURFACE.test(s.tokens[place.noun].text) || !endsClause(s, place.noun)) return null
  const [from] = half(s, at)
  const verbs = s.tokens.slice(from, at).flatMap((_, no) => s.finite[from + no] ? [from + no] : [])
  const lies = verbs.length === 1 && hasLemma(s.tokens[verbs[0]], /^(?:liegen|sitzen|stehen)$/) && lemmasOf(s.tokens[verbs[0]]).every(lemma => /^(?:liegen|sitzen|stehen)$/.test(lemma))
  return lies && !has(s, verbs[0] + 1, at, PARTICIPLE | INFINITIVE) ? mark(at + 1, place.noun, inCase(s, place, speaker, 'mit').slice(0, 1), 'Wo etwas ist, sagt der Dativ.') : null
}

/** "Keiner der Gäste haben es bemerkt." */
const oneOfMany: Rule = (s, at, { synth }) => {
  if (!/^(?:keiner|keine|keines|einer|eine|eines|jeder|jede|jedes)$/.test(s.low[at]) || !opens(s, at) || !/^(?:der|dieser|meiner|seiner|ihrer|unserer)$/.test(s.low[at + 1])) return null
  const all = phrase(s, at + 1)
  const verb = all ? all.noun + 1 : 0
  if (!all?.det || !hasKind(all.kinds, /^GEN\/PLU/) || verb >= s.to[at] || !s.finite[verb] || !small(s, verb) || s.tokens.slice(verb + 1, s.to[at]).some((_, no) => s.finite[verb + 1 + no] === SURE && !is(s, verb + 1 + no, PARTICIPLE))) return null
  const numbers = persons(s.tokens[verb])
  return numbers.has('3:PLU') && !numbers.has('3:SIN') ? mark(verb, verb, inflected(s.tokens[verb], '3:SIN', synth), `Zu „${s.tokens[at].text}“ gehört die Einzahl.`) : null
}

/** "Er hatte den Brief gelesen und dann wegwerfen." */
const secondParticiple: Rule = (s, at, { synth }) => {
  if (!COORDINATE.test(s.low[at]) || !synth) return null
  const [from] = half(s, at - 1)
  const end = half(s, at + 1)[1] - 1
  const helper = s.tokens.findIndex((word, place) => place >= from && place < at && s.finite[place] === SURE && /^(?:habe|hast|hat|hatte|hattest)$/.test(word.text))
  if (helper < 0 || end <= at + 1 || end + 1 !== s.to[at] || !is(s, at - 1, PARTICIPLE) || is(s, at - 1, INFINITIVE)) return null
  const infinitive = is(s, end, INFINITIVE) && !is(s, end, PARTICIPLE) && small(s, end) && s.finite[end] !== SURE
  // "gelernt, zu schweigen und nichts zu fragen", "kommen sehen"
  const governed = has(s, from, end, INFINITIVE | WITH_ZU) || s.low.slice(from, end).includes('zu') || /^(?:können|müssen|dürfen|sollen|wollen|mögen|lassen|sehen|hören|helfen|fühlen|brauchen|haben|sein|werden)$/.test(s.low[end])
  // "Er hat gerufen und die Kinder kommen."
  const other = s.finite.slice(at, end).some(Boolean) || subjectIn(s, at + 1, end, 'PLU')
  return infinitive && !governed && !other ? mark(end, end, [...new Set(lemmasOf(s.tokens[end]).flatMap(lemma => synth.forms(lemma, 'VER:PA2:NON')))], 'Zu „haben“ gehört auch hier das Partizip.') : null
}

/** "was er ihr noch sage sollte" */
const formBeforeModal: Rule = (s, at) => {
  const modal = at + 1
  if (!/e$/.test(s.low[at]) || !only(s, at, FINITE | REQUEST) || !is(s, at, FINITE) || !endsStretch(s, modal) || !s.finite[modal] || !hasLemma(s.tokens[modal], /^(?:können|müssen|dürfen|sollen|wollen|mögen)$/) || !small(s, at)) return null
  const headed = /^(?:was|wie|wo|wen|wem|wer|dass|weil|ob|wenn|warum|wann|der|die|das|den|dem|obwohl|womit|wohin)$/.test(s.low[s.from[at]]) && at - s.from[at] > 1
  return headed && !COORDINATE.test(s.low[at - 1]) ? mark(at, at, [...new Set(lemmasOf(s.tokens[at]))], `Vor „${s.tokens[modal].text}“ steht der Infinitiv.`) : null
}

/** "Sie versuchte, das Fenster öffnen." */
const infinitiveWithoutZu: Rule = (s, at) => {
  if (s.tokens[at].text !== ',' || !s.finite[at - 1] || !hasLemma(s.tokens[at - 1], /^(?:versuchen|wagen|anfangen|beginnen|weigern)$/)) return null
  const thing = phrase(s, at + 1)
  const verb = thing ? thing.noun + 1 : 0
  if (!thing?.det || !hasKind(thing.kinds, /^AKK/) || hasKind(thing.kinds, /^NOM\/PLU/) || !endsStretch(s, verb) || !small(s, verb) || !only(s, verb, INFINITIVE | FINITE) || !is(s, verb, INFINITIVE)) return null
  return mark(verb, verb, [`zu ${s.low[verb]}`], 'Vor dem Infinitiv fehlt „zu“.')
}

const OPENED = /^(?:Tür|Haustür|Fenster|Zeitung|Buch|Mantel|Hut|Jacke|Koffer|Schublade|Schrank|Kühlschrank|Vorhang|Brief|Radio|Fernseher)$/
const ROOMS = /^(?:Küche|Schule|Stadt|Kirche|Wohnung|Bibliothek|Apotheke|Bäckerei|Hütte|Höhle|Tasche|Garage|Scheune)$/

/** "Er schlug Zeitung auf.", "Er ging in Küche." */
const missingArticle: Rule = (s, at) => {
  const noun = s.tokens[at]
  const says = 'Hier fehlt der Artikel.'
  const accusative = noun.readings.find(({ tag }) => /^SUB:AKK:SIN/.test(tag ?? ''))?.tag?.slice(-3)
  const article = accusative && { MAS: 'den', FEM: 'die', NEU: 'das' }[accusative]
  if (!article) return null
  if (OPENED.test(noun.text) && s.finite[at - 1] === SURE && subjectBefore(s, at - 1) && /^(?:auf|zu|an|aus)$/.test(s.low[at + 1] ?? '') && endsClause(s, at + 1)) return mark(at, at, [`${article} ${noun.text}`], says)
  const into = ROOMS.test(noun.text) && s.low[at - 1] === 'in' && endsStretch(s, at) && s.finite[at - 2] === SURE && subjectBefore(s, at - 2)
  return into ? mark(at, at, hasLemma(s.tokens[at - 2], /^(?:gehen|laufen|kommen|rennen|treten|fahren|eilen|schleichen)$/) ? [`die ${noun.text}`, `der ${noun.text}`] : [`der ${noun.text}`, `die ${noun.text}`], says) : null
}

/** "eine Französische Großmutter" */
const capitalOfOrigin: Rule = (s, at, { dict }) => {
  const { text } = s.tokens[at]
  const person = s.tokens[at + 1]?.text ?? ''
  if (s.old || !/^\p{Lu}\p{Ll}+ische[nmrs]?$/u.test(text) || (!LIVING.test(person) || person === 'Pferd') && !/^(?:Groß|Schwieger|Stief)?(?:mutter|vater|eltern|tochter|sohn)$|^(?:Familie|Akzent|Eltern)$/.test(person) || at + 1 >= s.to[at] || !is(s, at - 1, ARTICLE | POSSESSIVE)) return null
  const readings = dict.lookup(text.toLowerCase())
  const agrees = readings.some(({ tag }) => tag?.startsWith('ADJ')) && common(s.tokens[at - 1], [{ ...s.tokens[at], readings }], s.tokens[at + 1]).size > 0
  return agrees ? mark(at, at, [text.toLowerCase()], 'Dieses Adjektiv wird kleingeschrieben.') : null
}

/** "Der Polizei Beamte" */
const officials: Rule = (s, at) => {
  const next = s.tokens[at + 1]?.text ?? ''
  const joined = /^(?:Polizei|Kriminal|Justiz|Zoll|Bank)$/.test(s.tokens[at].text) && /^(?:Beamte[nrm]?|Beamtin(?:nen)?)$/.test(next) && is(s, at - 1, ARTICLE | POSSESSIVE)
  return joined ? mark(at, at + 1, [s.tokens[at].text + next.toLowerCase()], 'Das schreibt man in einem Wort.') : null
}

/** The rules under the ids by which an author waves them away. */
const RULES: [id: string, rule: Rule][] = [
  ['CALVENOR_KOMMA_ZUVIEL', commaBehindHead],
  ['CALVENOR_FALL', articleInPreposition],
  ['CALVENOR_FALL', objectOfHaving],
  ['CALVENOR_FALL', someBehindPreposition],
  ['CALVENOR_FALL', whereItLies],
  ['PERSON_VERB', oneOfMany],
  ['CALVENOR_HILFSVERB', secondParticiple],
  ['CALVENOR_HILFSVERB', formBeforeModal],
  ['CALVENOR_HILFSVERB', infinitiveWithoutZu],
  ['CALVENOR_ARTIKEL', missingArticle],
  ['CALVENOR_KLEINSCHREIBUNG', capitalOfOrigin],
  ['CALVENOR_ZUSAMMEN', officials],
]

export function everyday(s: Sentence, speaker: Speaker): Finding[] {
  const found: Finding[] = []
  for (let at = 1; at < s.tokens.length; at++) {
    for (const [rule, look] of RULES) {
      const told = look(s, at, speaker)
      if (!told?.offers.length) continue
      const [first, last] = [s.tokens[told.from], s.tokens[told.to]]
      if (!first.immune && !last.immune) found.push({ at: first.at, length: last.at + last.text.length - first.at, message: told.says, replacements: told.offers, rule })
    }
  }
  return found
}
