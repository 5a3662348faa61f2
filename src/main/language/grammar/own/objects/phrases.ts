import { HANDS, TELLS, WITH_DATIVE, verbAround } from '../actions'
import { firstOf, mark, type Rule } from '../marks'
import { OWNED, SPAN } from '../meanings'
import { allKinds, hasKind, inCase, phrase, type Phrase } from '../phrases'
import { governedBy } from '../prepositions'
import {
  ARTICLE, FINITE, NAME, NOUN, PARTICLE, POSSESSIVE, PREPOSITION, SURE, UNKNOWN, among, half, is, large, oneOf, only, opens, someOf, type Sentence,
} from '../sentence'
import { GIVEN, inDative, onlyObject } from './tell'

// Nouns in the wrong case, their article with them: "Das Auto gehört meinen Vater."

/** A phrase with an article that no preposition governs. */
const objectAt = (s: Sentence, at: number): Phrase | null =>
  is(s, at, ARTICLE | POSSESSIVE) && !is(s, at - 1, PREPOSITION) ? phrase(s, at) : null
const nounOf = (s: Sentence, { noun }: Phrase): string => s.tokens[noun].text

/** "Das Auto gehört meinen Vater." */
export const helpedSomebody: Rule = (s, at, { synth }) => {
  const whom = objectAt(s, at)
  if (!whom?.det || oneOf(s, at - 1, 'und oder als wie') || SPAN.test(nounOf(s, whom))) return null
  // "Er half die Frau.": what may be a subject is none where another stands in front.
  if (!allKinds(whom.kinds, /^AKK\/SIN\/MAS/) && !(allKinds(whom.kinds, /^(?:NOM|AKK)/) && subjectInFront(s, at))) return null
  const verb = verbAround(s, at, WITH_DATIVE)
  if (!verb || /^(?:verzeihen|danken|zustimmen)$/.test(verb)) return null
  return mark(at, whom.noun, inCase(s, whom, 'DAT', synth), inDative(verb))
}

function subjectInFront(s: Sentence, at: number): boolean {
  const [from] = half(s, at)
  if (someOf(s, from, at, 'ich du er wir man')) return true
  const first = phrase(s, from)
  return !!first?.det && hasKind(first.kinds, /^NOM/) && first.noun + 2 === at && s.finite[at - 1] === SURE
}

const DONE_TO = among(`
  lieben treffen besuchen heiraten umarmen vermissen begleiten bewundern hassen küssen kennen wecken begrüßen retten verfolgen
  wiedersehen überraschen kennenlernen finden hören bemerken erkennen verlieren vergessen suchen holen lesen öffnen essen
  trinken tragen putzen waschen reparieren benutzen nehmen`)

/** "Er küsste seinem Bruder." */
export const lovedSomebody: Rule = (s, at, { synth }) => {
  const whom = opens(s, at) ? null : objectAt(s, at)
  if (!whom?.det || !/em$/.test(s.low[at]) || !allKinds(whom.kinds, /^DAT\/SIN\/(?:MAS|NEU)/)) return null
  const verb = verbAround(s, at, DONE_TO)
  if (!verb || !onlyObject(s, at, whom.noun)) return null
  return mark(at, whom.noun, inCase(s, whom, 'AKK', synth), `Bei „${verb}“ steht hier der Akkusativ.`)
}

/** "Er gab seine Tochter einen Kuss." */
export const givenToHer: Rule = (s, at, { synth }) => {
  if (!is(s, at, POSSESSIVE) || !/e$/.test(s.low[at]) || s.finite[at - 1] !== SURE) return null
  if (!oneOf(s, at - 2, 'ich du er sie wir man') || !opens(s, at - 2)) return null
  const whom = phrase(s, at)
  const what = whom && OWNED.test(nounOf(s, whom)) ? phrase(s, whom.noun + 1) : null
  if (!whom?.det || !allKinds(whom.kinds, /SIN\/FEM/) || !what?.det || !/^(?:einen|keinen|eine|ein)$/.test(what.det.text)) return null
  if (!verbAround(s, at, /^(?:geben|schenken|zeigen|erzählen|kaufen)$/)) return null
  // "Er zeigte seine Tochter einen Tag lang vor."
  if (SPAN.test(nounOf(s, what)) || is(s, half(s, at)[1] - 1, PARTICLE)) return null
  return mark(at, whom.noun, inCase(s, whom, 'DAT', synth), GIVEN)
}

/** "Am Ende die Straße stand ein Haus." */
export const partOfWhat: Rule = (s, at, { synth }) => {
  if (at !== 1 || s.old || !is(s, 1, PREPOSITION)) return null
  const place = phrase(s, 2)
  const whole = place && !is(s, place.noun, NAME | UNKNOWN) ? phrase(s, place.noun + 1) : null
  if (!whole?.det || !/^(?:die|das|den|dem|meine|seine|ihre|unsere)$/.test(whole.det.text)) return null
  if (!whole.kinds?.size || hasKind(whole.kinds, /^GEN/)) return null
  const verb = whole.noun + 1
  const subject = verb + 1
  if (s.finite[verb] !== SURE || !only(s, verb, FINITE | PARTICLE) || !phrase(s, subject)?.det || s.from[subject] !== 1) return null
  return mark(whole.from, whole.noun, inCase(s, whole, 'GEN', synth), 'Wem etwas gehört oder wovon es ein Teil ist, steht im Genitiv.')
}

/** "Der Kapitän gab den Steuermann ein Zeichen.", "Das Mädchen gab der Hund einen Knochen." */
const givenSomething: Rule = (s, at, { synth }) => {
  if (s.finite[at - 1] !== SURE || at - 1 <= s.from[at]) return null
  const whom = phrase(s, at)
  const what = whom?.det ? phrase(s, whom.noun + 1) : null
  if (!whom?.det || !what?.det) return null
  const accusative = allKinds(whom.kinds, /^AKK\/SIN\/MAS/) && hasKind(what.kinds, /^AKK/) && !hasKind(what.kinds, /^(?:GEN|DAT)/) && !SPAN.test(nounOf(s, whom))
  const nominative = allKinds(whom.kinds, /^(?:NOM\/SIN\/MAS|GEN\/PLU)/) && allKinds(what.kinds, /^AKK\/SIN\/MAS/)
  if (!accusative && !nominative) return null
  const giver = phrase(s, s.from[at])
  // "Sie gab der Vater nicht her.": there she may be what is given.
  const given = giver?.noun === at - 2 && hasKind(giver.kinds, /^NOM/) || oneOf(s, at - 2, 'ich er wir du') || accusative && s.low[at - 2] === 'sie'
  if (!given || !verbAround(s, at, HANDS) && !(accusative && verbAround(s, at, TELLS))) return null
  return mark(at, whom.noun, inCase(s, whom, 'DAT', synth), GIVEN)
}

/** "Er gab es den Lehrer." */
const givenIt: Rule = (s, at, { synth }) => {
  if (s.low[at - 1] !== 'es' || s.finite[at - 2] !== SURE || !oneOf(s, at - 3, 'ich du er sie wir')) return null
  const whom = phrase(s, at)
  if (!whom?.det || SPAN.test(nounOf(s, whom)) || !allKinds(whom.kinds, /^AKK\/SIN\/MAS/)) return null
  if (!verbAround(s, at, /^(?:geben|schenken|zeigen|schicken|bringen|leihen|erzählen|sagen|verraten)$/)) return null
  return mark(at, whom.noun, inCase(s, whom, 'DAT', synth), GIVEN)
}

export const givenTo = firstOf(givenSomething, givenIt)

const IS_THERE = among('stehen sitzen liegen wohnen leben schlafen hängen warten parken übernachten bleiben')
/** What is no place: "bis in die Nacht", "auf die Art", "in den Mund" */
const NO_PLACE = /^(?:Mund|Tag|Nacht|Art|Weise|Hand|Leben|Zeit|Stunde|Minute|Sekunde)/

/** "Er stand vor das Haus.": where somebody is, and not where he goes. */
export const standing: Rule = (s, at, { synth }) => {
  // "von da an jeden Morgen"
  if (!oneOf(s, at, 'in an auf hinter neben unter vor zwischen') || !governedBy(s, at)) return null
  const verb = verbAround(s, at, IS_THERE)
  const [from, to] = half(s, at)
  if (!verb || someOf(s, from, to, 'bis sich hinein hinaus')) return null
  // "Die Fahne hing in den Hof herab."
  if (is(s, to - 1, PARTICLE) && to - 1 > at) return null
  // "Sie wartet auf den Bus."
  if (s.low[at] === 'auf' && /^(?:stehen|warten)$/.test(verb)) return null
  // "Das Bild hing an die Wand.", but "Er hängte es an die Wand."
  if (verb === 'hängen' && (!is(s, at - 2, NOUN) || phrase(s, from)?.noun !== at - 2)) return null
  // "Der Weg an die Küste blieb lang."
  if (is(s, at - 1, NOUN | NAME) && large(s, at - 1)) return null
  const where = phrase(s, at + 1)
  if (!where?.det || !allKinds(where.kinds, /^(?:AKK|NOM)/) || !hasKind(where.kinds, /^AKK/)) return null
  // "auf jeden Fall"
  if (nounOf(s, where) === 'Fall' || NO_PLACE.test(nounOf(s, where))) return null
  return mark(at + 1, where.noun, inCase(s, where, 'DAT', synth), `Wo etwas ist, sagt „${s.low[at]}“ mit dem Dativ.`)
}
