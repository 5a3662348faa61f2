import { verbAround } from '../actions'
import { mark, type Rule } from '../marks'
import { LIVING, SPAN } from '../meanings'
import { allKinds, hasKind, inCase, phrase, subjectIn } from '../phrases'
import { tagFits } from '../readings'
import { onlyObject } from '../objects/tell'
import {
  NAME, NOMINAL, NOUN, PARTICIPLE, PREPOSITION, SURE, among, ends, half, hasLemma, hasVerb, is, large, oneOf, opens, small, someOf, textAt, written,
} from '../sentence'

// Forms that their clause rules out: "Wenn ich das gewusst hatte, wäre ich geblieben."

const WOULD: Record<string, string> = { hatte: 'hätte', hatten: 'hätten', hattest: 'hättest', war: 'wäre', waren: 'wären', warst: 'wärst' }
const UNREAL = 'wäre wären wärst hätte hätten hättest'

/** "Wenn ich das gewusst hatte, wäre ich geblieben." */
export const hadIKnown: Rule = (s, at) => {
  const right = Object.hasOwn(WOULD, s.low[at]) ? WOULD[s.low[at]] : undefined
  if (!right || !ends(s, at) || !is(s, at - 1, PARTICIPLE) || s.low[s.from[at]] !== 'wenn' || s.from[at] > 2) return null
  return textAt(s, at + 1) === ',' && oneOf(s, at + 2, UNREAL) && !oneOf(s, s.from[at] + 1, 'auch') ? mark(at, at, [right], 'Was nicht so war, steht hier im Konjunktiv.') : null
}

/** "Dabei hab ich mehr gelernt wie in zehn Jahren Schule." */
export const moreThan: Rule = (s, at) => {
  if (s.low[at] !== 'wie' || s.old || !is(s, at - 1, PARTICIPLE) || !oneOf(s, at - 2, 'mehr weniger besser schneller') || oneOf(s, at - 3, 'nicht immer')) return null
  return hasVerb(s, at, s.to[at]) || ends(s, at) ? null : mark(at, at, ['als'], 'Nach einer Steigerung steht „als“.')
}

/** "mit beide Händen" */
export const withBoth: Rule = (s, at) => {
  const noun = at + 1
  if (!oneOf(s, at, 'alle beide viele einige mehrere wenige') || !oneOf(s, at - 1, 'mit von bei aus') || !large(s, noun) || !is(s, noun, NOUN)) return null
  return tagFits(s.tokens[noun], /^SUB:\w+:PLU/) ? mark(at, at, [`${textAt(s, at)}n`], `Nach „${s.low[at - 1]}“ steht der Dativ.`) : null
}

/** "Am Sonntag, als ich kam, war alle Stühle besetzt.", but "Sie war alle Sorgen los." */
export const allWere: Rule = (s, at) => {
  const right = s.low[at] === 'war' ? 'waren' : s.low[at] === 'ist' ? 'sind' : undefined
  const all = right && s.low[at + 1] === 'alle' ? phrase(s, at + 1) : null
  if (!right || !all?.det || !hasKind(all.kinds, /PLU/) || SPAN.test(textAt(s, all.noun).replace(/e[nr]?$/, '')) || !is(s, all.noun + 1, PARTICIPLE) || subjectIn(s, s.from[at], at, 'SIN')) return null
  return ends(s, all.noun + 1) ? mark(at, at, [right], 'Es sind mehrere: Hier steht die Mehrzahl.') : null
}

const MET = among('anrufen treffen besuchen fragen abholen einladen heiraten umarmen küssen grüßen begrüßen begleiten wecken vermissen kennen kennenlernen sehen wiedersehen verlassen betrügen belügen beobachten verfolgen')

/** "Ich habe meiner Schwester angerufen.", "Er fragte dem Lehrer." */
export const metSomebody: Rule = (s, at, { synth }) => {
  if (!/^(?:(?:mein|dein|sein|ihr|unser|ein)e[rm]|dem)$/.test(s.low[at]) || is(s, at - 1, PREPOSITION | NOUN) || !small(s, at)) return null
  const whom = phrase(s, at)
  const verb = whom?.det ? verbAround(s, at, MET) : undefined
  if (!whom?.det || !verb || !allKinds(whom.kinds, /^(?:DAT|GEN)/) || !LIVING.test(textAt(s, whom.noun).replace(/(?<=r)n$/, '')) || someOf(s, ...half(s, at), 'ähnlich gleich') || !onlyObject(s, at, whom.noun)) return null
  // "Er sah seiner Mutter ins Gesicht.", "Er sah der Frau nach."
  const face = oneOf(s, whom.noun + 1, 'in ins auf an ans aus vom über beim zum unter') && /sehen$|küssen/.test(verb)
  return face ? null : mark(at, whom.noun, inCase(s, whom, 'AKK', synth), `Bei „${verb}“ steht die Person im Akkusativ.`)
}

const LETTERS = /(?:[Bb]rief|[Kk]arte|[Mm]ail|[Nn]achricht|Zeilen|Zettel)$/

/** "Er schrieb an seinem Onkel einen Brief.", but "Er schrieb an seinem Roman." */
export const wroteTo: Rule = (s, at, { synth }) => {
  if (s.low[at] !== 'an' || !verbAround(s, at, /^(?:schreiben|schicken|senden|richten)$/)) return null
  const whom = phrase(s, at + 1)
  if (!whom?.det || !allKinds(whom.kinds, /^(?:DAT|GEN)/) || !LIVING.test(textAt(s, whom.noun)) && !is(s, whom.noun, NOMINAL)) return null
  const [from, to] = half(s, at)
  return s.tokens.slice(from, to).some(({ text }) => LETTERS.test(text)) ? mark(at + 1, whom.noun, inCase(s, whom, 'AKK', synth), 'An wen etwas geht, steht im Akkusativ.') : null
}

/** "der Fischer Jansen, den nach seinen Reusen sehen wollte": nobody else does it. */
export const whoWanted: Rule = (s, at) => {
  const verb = s.clauses.get(at)
  if (s.low[at] !== 'den' || textAt(s, at - 1) !== ',' || !verb || verb <= at + 2 || !ends(s, verb) || s.finite[verb] !== SURE) return null
  const who = at - 2
  if (!large(s, who) || !is(s, who, NOUN | NAME) || !is(s, who, NAME) && !tagFits(s.tokens[who], /^SUB:\w+:SIN:MAS/) || !tagFits(s.tokens[verb], /^VER:(?:AUX:|MOD:)?3:SIN/)) return null
  if (someOf(s, at, verb, 'es zu ich du er sie wir man') || hasLemma(s.tokens[verb], /^(?:werden|geben|frieren|gelten)$/)) return null
  return subjectIn(s, at + 1, verb, 'SIN') || subjectIn(s, at + 1, verb, 'PLU') ? null : mark(at, at, ['der'], 'Hier fehlt dem Nebensatz das Subjekt: „der“.')
}

/** "Was ich wusste, war, das es staubt.", "So das am Ende keiner lachte." */
export const wasThat: Rule = (s, at) => {
  if (s.low[at] !== 'das') return null
  const copula = textAt(s, at - 1) === ',' && s.from[at - 2] === at - 2 && oneOf(s, at - 2, 'war ist') && textAt(s, at - 3) === ','
  const so = s.low[at - 1] === 'so' && opens(s, at - 1)
  const last = s.to[at] - 1
  // "so das Verhältnis der beiden"
  if (so && phrase(s, at)) return null
  if (!copula && !so || last <= at + 1 || s.finite[last] !== SURE || s.finite[at + 1] === SURE || hasVerb(s, at, last)) return null
  return mark(at, at, ['dass'], 'Meintest du „dass“ (Konjunktion)?')
}

/** "Das Einzige, dass zählt, ist die Zeit." */
export const onlyThing: Rule = (s, at) =>
  oneOf(s, at, 'dass daß') && textAt(s, at - 1) === ',' && written(s, at - 2, 'Einzige Erste Letzte Beste Schlimmste') && s.low[at - 3] === 'das' && s.finite[at + 1] === SURE && ends(s, at + 1)
    ? mark(at, at, ['das'], 'Meintest du „das“? „Dass“ leitet nur einen Nebensatz ein.') : null

