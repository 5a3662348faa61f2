/*
 * Marks German articles, pronouns and noun phrases whose case clashes with the verb or preposition
 * they belong to, and offers the forms that fit. Each rule looks at one token position and gives
 * null at the first test that fails. Most go from a cheap word test to the phrase found there,
 * then to the cases it can stand for, then to the verb of the clause. Ambiguous forms mostly count
 * as correct, so a mark needs readings that rule the right case out. The rules share no state and
 * need no order among themselves.
 */
import { verbAround } from '../actions'
import { inflected } from '../cases'
import { mark, type Rule } from '../marks'
import { LIVING, SPAN } from '../meanings'
import { onlyObject } from '../objects/tell'
import { allKinds, hasKind, inCase, phrase, subjectIn } from '../phrases'
import { ARTICLE, INFINITIVE, NAME, NOUN, PARTICIPLE, PARTICLE, PREPOSITION, SURE, UNKNOWN, among, ends, half, hasLemma, is, large, oneOf, someOf, textAt } from '../sentence'

// Words in the wrong case, where no preposition stands right in front or the place is told by what is done there.

const PUTS = among('legen stellen hinstellen hinlegen füttern hängen aufhängen schließen abschließen verstecken einpacken auspacken abstellen werfen')

/** "Ich habe dem Schlüssel unter die Matte gelegt." */
export const putSomething: Rule = (s, at, { synth }) => {
  const own = oneOf(s, at, 'seinem ihrem meinem deinem einem')
  // Behind a preposition the dative may be right, as in "mit dem Schlüssel", whatever the verb is.
  if (s.low[at] !== 'dem' && !own || is(s, at - 1, PREPOSITION)) return null
  const what = phrase(s, at)
  // "Er legte seinem Hund das Halsband um."
  if (own && (!what || LIVING.test(textAt(s, what.noun)) || !is(s, what.noun + 1, PREPOSITION))) return null
  // Every reading has to be a masculine dative singular; one other reading is enough to stay
  // silent.
  if (!what?.det || !allKinds(what.kinds, /^DAT\/SIN\/MAS/) || is(s, what.noun, NAME | UNKNOWN)) return null
  // "… und stellte dem Becher in die Spüle"
  const goesOn = s.low[at - 2] === 'und' && s.finite[at - 1] === SURE && is(s, what.noun + 1, PREPOSITION) && phrase(s, what.noun + 2)?.noun === s.to[at] - 1
  // In "und stellte dem Becher in die Spüle" the verb stands right in front, so the place takes
  // over the proof from `onlyObject`: its noun must be the last token before `s.to[at]`.
  return verbAround(s, at, PUTS) && (goesOn || onlyObject(s, at, what.noun)) ? mark(at, what.noun, inCase(s, what, 'AKK', synth), 'Was man legt, stellt oder füttert, steht im Akkusativ.') : null
}

const SMELLS = /^(?:riechen|duften|stinken|schmecken|suchen)$/

/** "Drinnen roch es nach Äpfel." */
export const smellsOf: Rule = (s, at, { synth }) => {
  const noun = at + 1
  // Plurals in -s take no further ending in the dative ("nach Autos"), so there is nothing to
  // mend.
  if (s.low[at] !== 'nach' || !large(s, noun) || !is(s, noun, NOUN) || is(s, noun, NAME | UNKNOWN) || /s$/.test(textAt(s, noun))) return null
  const tags = s.tokens[noun].readings.flatMap(({ tag }) => tag?.startsWith('SUB') ? [tag] : [])
  // A noun without noun readings would pass the `some` test, hence the check on length. A
  // nominative singular reading also stops the rule, since that form often serves as the dative
  // too: "nach Rauch".
  if (!tags.length || tags.some(tag => /^SUB:(?:DAT|NOM:SIN)/.test(tag)) || !s.tokens.slice(...half(s, at)).some(word => hasLemma(word, SMELLS))) return null
  // Only plural readings are turned into the dative: "Äpfel" becomes "Äpfeln".
  return mark(noun, noun, inflected(synth, s.tokens[noun], /^SUB:.*:PLU:/, /NOM|AKK|GEN/, 'DAT'), 'Nach „nach“ steht der Dativ.')
}

/** "zwischen uns und den Kloster", "ein Geschenk von mir und meine Frau" */
export const secondBehindPreposition: Rule = (s, at, { synth }) => {
  if (!oneOf(s, at, 'mit von zwischen bei zu') || !oneOf(s, at + 1, 'mir dir ihm uns euch ihnen') || s.low[at + 2] !== 'und') return null
  const second = phrase(s, at + 3)
  // One possible dative is enough to leave the second phrase alone, and so are readings that are
  // not known.
  if (!second?.det || is(s, second.noun, NAME | UNKNOWN) || !second.kinds || hasKind(second.kinds, /^DAT/)) return null
  // "Er sprach mit mir und meine Frau lachte."
  if (s.finite[second.noun + 1] && s.low[at] !== 'zwischen' && hasKind(second.kinds, /^NOM/)) return null
  return mark(second.from, second.noun, inCase(s, second, 'DAT', synth), `Auch hinter „und“ gilt „${s.low[at]}“: Hier steht der Dativ.`)
}

/** "an jenen Abend lachte keiner", "In jene Nacht schlief niemand." */
export const thatTime: Rule = (s, at, { synth }) => {
  if (!oneOf(s, at, 'an in') || at !== s.from[at] || !/^(?:jene|diese)n?$/.test(s.low[at + 1] ?? '')) return null
  const time = phrase(s, at + 1)
  // The 0 only stands in for a phrase that was not found; the next line returns before it is used.
  const verb = time ? time.noun + 1 : 0
  if (!time?.det || !time.kinds || !hasKind(time.kinds, /^AKK\/SIN/) || hasKind(time.kinds, /^DAT\/SIN/) || !/^(?:Tag|Abend|Morgen|Nachmittag|Vormittag|Nacht|Woche|Moment|Augenblick|Winter|Sommer|Herbst|Frühling|Jahr)$/.test(textAt(s, time.noun))) return null
  // With these verbs "an" and "in" can take the accusative even for a time: "An jenen Abend
  // erinnert er sich."
  return s.finite[verb] === SURE && !hasLemma(s.tokens[verb], /^(?:erinnern|denken|glauben|gewöhnen|knüpfen|fallen|gehören|blicken|führen|legen|setzen)$/) ? mark(time.from, time.noun, inCase(s, time, 'DAT', synth), 'Wann etwas ist, steht hier im Dativ.') : null
}

/** Nobody gets anywhere by doing these. */
const STAYS = among('riechen duften arbeiten wohnen machen lernen frühstücken übernachten wimmeln')

/** "Was macht es in unsere Garage?" */
export const doneThere: Rule = (s, at, { synth }) => {
  if (s.low[at] !== 'in' || !verbAround(s, at, STAYS)) return null
  const where = phrase(s, at + 1)
  if (!where?.det || !/^(?:mein|dein|sein|ihr|unser|eur|die|diese)/.test(s.low[at + 1]) || !allKinds(where.kinds, /^(?:AKK|NOM)/) || SPAN.test(textAt(s, where.noun))) return null
  // The pattern is tied to the end of the word only and ignores capitals, so "Tiefgarage" counts
  // as well. "bis", "hinein" and "sich" can turn the same verb into a movement.
  if (!/(?:Garage|Küche|Zimmer|Haus|Garten|Wohnung|Stadt|Dorf|Büro|Keller|Schule|Straße|Bett|Bad|Flur|Wald|Werkstatt|Firma|Laden|Fabrik)$/i.test(textAt(s, where.noun)) || someOf(s, ...half(s, at), 'bis hinein sich')) return null
  return mark(where.from, where.noun, inCase(s, where, 'DAT', synth), 'Wo etwas geschieht, sagt „in“ mit dem Dativ.')
}

const IS_THERE = /^(?:sein|liegen|stehen|sitzen|riechen|wohnen|hängen|leben|schlafen|arbeiten|brennen|geben)$/

/** "In meine Tasche ist ein Loch.", but "In die Stadt ist er gefahren." */
export const thereIs: Rule = (s, at, { synth }) => {
  if (at !== s.from[at] || !oneOf(s, at, 'in unter hinter neben vor')) return null
  const where = phrase(s, at + 1)
  const verb = where ? where.noun + 1 : 0
  if (!where?.det || !allKinds(where.kinds, /^(?:AKK|NOM)/) || s.finite[verb] !== SURE || !hasLemma(s.tokens[verb], IS_THERE) || SPAN.test(textAt(s, where.noun))) return null
  const last = s.to[at] - 1
  // A participle, infinitive or particle at the end may bring in a movement: "gefahren" makes "In
  // die Stadt ist er gefahren" correct. Something must also follow the verb, and the clause must
  // end where its half does.
  return last > verb && !is(s, last, PARTICIPLE | INFINITIVE | PARTICLE) && half(s, verb)[1] - 1 === last ? mark(where.from, where.noun, inCase(s, where, 'DAT', synth), `Wo etwas ist, sagt „${s.low[at]}“ mit dem Dativ.`) : null
}

/** "zwei Stiefel, einen roten und einem gelben" */
export const oneAndOther: Rule = (s, at) => {
  const [first, second] = [s.low[at], s.low[at + 3]]
  const mixed = first === 'einen' && second === 'einem' || first === 'einem' && second === 'einen'
  // The adjectives stand at `at + 1` and `at + 4`; a capital there suggests a noun, which would
  // make this another construction.
  if (!mixed || s.low[at + 2] !== 'und' || !ends(s, at + 4) || large(s, at + 1) || large(s, at + 4) || is(s, at + 1, ARTICLE)) return null
  const [one, other] = [s.tokens[at + 1].text, s.tokens[at + 4].text]
  // Nothing here tells which article is right, so both are offered: "einem roten und einem gelben"
  // and "einen roten und einen gelben". The adjectives keep their form, since -en fits either
  // case.
  return mark(at, at + 4, ['einem', 'einen'].map(article => `${article} ${one} und ${article} ${other}`), 'Beide stehen im selben Fall.')
}

const GIVES = among('geben schenken zeigen schicken bringen kaufen erzählen reichen')

/** "Er gab die Kellnerin ein Trinkgeld." */
export const givenHer: Rule = (s, at, { synth }) => {
  // A pronoun and the verb right in front fill the place of the subject, so the phrase from here
  // on can be read as an object.
  if (s.finite[at - 1] !== SURE || !oneOf(s, at, 'die seine ihre meine unsere') || !hasLemma(s.tokens[at - 1], GIVES) || !oneOf(s, at - 2, 'ich du er sie wir')) return null
  const whom = phrase(s, at)
  const what = whom ? phrase(s, whom.noun + 1) : null
  // The receiver must be a feminine singular in all readings, and a second phrase with its own
  // article must follow at once as the thing given.
  if (!whom?.det || !allKinds(whom.kinds, /SIN\/FEM/) || !LIVING.test(textAt(s, whom.noun)) || !what?.det || !/^(?:eine?n?|das|den)$/.test(what.det.text)) return null
  return hasKind(what.kinds, /^AKK/) && ends(s, what.noun) && !SPAN.test(textAt(s, what.noun)) ? mark(at, whom.noun, inCase(s, whom, 'DAT', synth), 'Wem man etwas gibt oder sagt, steht im Dativ.') : null
}

/**
 * "uns" and "euch" are missing because they look the same in both cases.
 */
const MOVED: Record<string, string> = { ihm: 'ihn', mir: 'mich', dir: 'dich' }

/** "Sie setzte sich neben ihm.", but "Sie setzte sich neben ihm auf die Bank." */
export const besideHim: Rule = (s, at) => {
  // `hasOwn` keeps words that match inherited object keys from being found.
  const right = Object.hasOwn(MOVED, s.low[at + 1] ?? '') ? MOVED[s.low[at + 1]] : undefined
  // Anything behind the pronoun may name the goal itself, as "auf die Bank" does, and then the
  // dative is right.
  if (!right || !oneOf(s, at, 'neben hinter vor') || at + 2 < half(s, at)[1] || !oneOf(s, at - 1, 'sich mich dich')) return null
  return verbAround(s, at, /^(?:setzen|stellen|legen)$/) ? mark(at + 1, at + 1, [right], 'Wohin man sich setzt oder stellt, sagt der Akkusativ.') : null
}

const RIGHT = { MAS: 'der', FEM: 'die', NEU: 'das' }

/** "Der Junge, den neben mir saß", "Die Frau, der gestern hier war" */
export const whoDoes: Rule = (s, at) => {
  if (textAt(s, at - 1) !== ',' || !oneOf(s, at, 'der die das den dem')) return null
  const who = phrase(s, s.from[at - 2])
  const verb = s.clauses.get(at)
  // The phrase must open the sentence and end right before the comma, so that the pronoun can
  // refer to nothing else. The verb must close its clause with at least one word between it and
  // the pronoun.
  if (!who?.det || who.noun !== at - 2 || who.from !== 1 || !verb || verb <= at + 1 || !ends(s, verb) || is(s, who.noun, NAME | UNKNOWN)) return null
  // "Das Mädchen, die", "Die Frau, der geholfen wurde", "die, der kalt war"
  if (/(?:Mädchen|Fräulein|lein|chen)$/.test(textAt(s, who.noun)) || hasLemma(s.tokens[verb], /^werden$/) || someOf(s, at, verb, 'kalt heiß schlecht übel warm es schwindlig')) return null
  const kinds = [...who.kinds ?? []].filter(kind => kind.startsWith('NOM/SIN'))
  const genders = new Set(kinds.map(kind => kind.split('/')[2]))
  // With two genders the pronoun could not be chosen, and with a plural reading "die" might be
  // right.
  if (genders.size !== 1 || [...who.kinds ?? []].some(kind => kind.includes('PLU'))) return null
  const right = RIGHT[[...genders][0] as keyof typeof RIGHT]
  // A subject of either number inside the clause makes the pronoun an object: "Der Junge, den ich
  // sah". In "Der Junge, den neben mir saß" none is found, so MAS gives "der" in place of "den".
  if (!right || right === s.low[at] || subjectIn(s, at + 1, verb, 'SIN') || subjectIn(s, at + 1, verb, 'PLU')) return null
  return mark(at, at, [right], `Hier fehlt dem Nebensatz das Subjekt: Zu „${textAt(s, who.noun)}“ gehört „${right}“.`)
}
