import {
  ARTICLE, BARE, DECLINED, INFINITIVE, PARTICIPLE, PARTICLE, POSSESSIVE, SURE, VERBAL, WITH_ZU, among, half, hasLemma, is, large, lemmasOf, oneOf, only, type Sentence,
} from './sentence'

// What is done in a clause, and what such a verb asks of the words beside it.

/** Their person stands in the dative: "Er hilft mir." */
export const WITH_DATIVE = among(`
  folgen helfen danken gratulieren vertrauen begegnen zuhören verzeihen gehorchen widersprechen gefallen gehören
  zustimmen misstrauen nachlaufen zusehen zuschauen zuwinken zunicken schaden imponieren ähneln mithelfen aushelfen
  weiterhelfen`)

/** Their person stands in the accusative, and no other object beside it: "Er liebt mich." */
export const WITH_ACCUSATIVE = among(`
  lieben treffen besuchen heiraten umarmen vermissen begleiten bewundern hassen küssen kennen überraschen retten
  verlassen wecken verachten beneiden grüßen begrüßen verfolgen belügen betrügen enttäuschen ansehen anschauen
  anrufen anstarren beobachten fragen sehen beruhigen trösten suchen ärgern stören erschrecken lieben unterstützen
  einladen mögen wiedersehen überzeugen abholen hören verstehen brauchen erkennen bemerken verletzen auslachen`)

/** What is told stands in the accusative, and whom in the dative: "Er erzählt mir einen Witz." */
export const TELLS = among(`
  sagen erzählen erklären versprechen antworten befehlen erlauben verbieten zuflüstern raten vorschlagen berichten
  mitteilen`)

/** The same of what is given: "Er schenkt mir einen Ring." */
export const HANDS = among(`
  geben schenken zeigen schicken bringen leihen kaufen reichen überreichen zurückgeben mitbringen verkaufen stehlen
  wünschen anbieten abnehmen wegnehmen kochen vorlesen backen basteln schreiben nähen stricken besorgen holen
  spendieren servieren zuwerfen hinhalten entgegenhalten`)

/** The verb of the clause around a place where it is one of these; else nothing. */
export function verbAround(s: Sentence, at: number, verbs: RegExp): string | undefined {
  const [from, to] = half(s, at)
  let held = known.get(s)
  if (!held) known.set(s, held = new Map())
  let lemmas = held.get(from)
  if (!lemmas) held.set(from, lemmas = fullVerb(s, from, to))
  return lemmas.length && lemmas.every(lemma => verbs.test(lemma)) ? lemmas[0] : undefined
}

const known = new WeakMap<Sentence, Map<number, string[]>>()

const AUXILIARY = /^(?:haben|sein|werden|können|müssen|dürfen|sollen|wollen|mögen)$/
const TOLD = /^VER:(?:AUX:|MOD:)?[123]/
const TOLD_OR_ASKED = /^VER:(?:AUX:|MOD:)?(?:[123]|IMP)/

/** What the one full verb of a stretch can be; nothing where there are several. */
function fullVerb(s: Sentence, from: number, to: number): string[] {
  const verbs: number[] = []
  for (let at = from; at < to; at++) if (actsAt(s, at)) verbs.push(at)
  const full = verbs.filter(at => !hasLemma(s.tokens[at], AUXILIARY))
  const verb = full[0]
  if (full.length !== 1 || s.finite[verb] !== SURE && !only(s, verb, VERBAL | BARE | DECLINED)) return []
  // "die den Mut hatte zu widersprechen": what one has belongs to the other verb.
  const withZu = is(s, verb, WITH_ZU) || s.low[verb - 1] === 'zu'
  if (withZu && verbs.some(at => s.finite[at] && hasLemma(s.tokens[at], /^haben$/))) return []
  // "gehört haben ihn alle": heard, and no belonging
  const helped = is(s, verb, PARTICIPLE) && verbs.some(at => at !== verb && s.finite[at] === SURE)
  const told = verb === from ? TOLD_OR_ASKED : TOLD
  const lemmas = lemmasOf(s.tokens[verb], s.finite[verb] && !helped ? told : /^VER/)
  // "Er sah mir zu.": what is parted from the verb makes another one of it.
  const front = to - 1 > verb && is(s, to - 1, PARTICLE) && s.finite[verb] ? s.low[to - 1] : ''
  return [...new Set(lemmas)].map(lemma => front && !lemma.startsWith(front) ? front + lemma : lemma)
}

/** Whether a word is a verb of its clause, or a part of one. */
function actsAt(s: Sentence, at: number): boolean {
  if (is(s, at, ARTICLE | POSSESSIVE) && s.low[at] !== 'sein') return false
  // "Komm bitte her", but "Ich bitte dich"; "Er wartet lange", but "Ich lange hin"
  if (oneOf(s, at, 'bitte lange') && !oneOf(s, at - 1, 'ich') && !oneOf(s, at + 1, 'ich')) return false
  return s.finite[at] > 0 || is(s, at, PARTICIPLE | INFINITIVE | WITH_ZU) && !large(s, at)
}
