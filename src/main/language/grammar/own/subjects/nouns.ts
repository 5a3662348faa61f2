import { LIVING, PEOPLE } from '../meanings'
import { allKinds, hasKind, phrase, said, subjectIn, type Phrase } from '../phrases'
import {
  BARE, COORDINATE, INFINITIVE, NAME, PARTICIPLE, PREPOSITION, REQUEST, SURE, VERBAL, among, half, hasLemma, hasVerb, is, isMark, large, oneOf, only, opens, past, persons, someOf, textAt, type Sentence,
} from '../sentence'
import { inverted } from './inverted'
import { ancient, claim, countsMany, firstClaim, fresh, numberAsSubject, numberOf, oneDoes, theyDo, verbal, type Claims } from './tell'

// Subjects that are nouns, in front of the verb of their main clause or right behind it.

/** The person for a phrase behind its verb. */
const asSubject = ({ kinds }: Phrase): string => hasKind(kinds, /^NOM\/SIN/) ? '3:SIN' : '3:PLU'

/** "Wo bist meine Tasche?": what only "du" or "ich" can do */
export const doneByYou: Claims = (s, at) => {
  if (at < 2 || s.finite[at] !== SURE || !only(s, at, VERBAL) || is(s, at, REQUEST)) return null
  const speaker = [...persons(s.tokens[at])].every(one => one === '2:SIN') ? 'du' : s.low[at] === 'bin' ? 'ich' : null
  const [from] = half(s, at)
  if (!speaker || from === at || !oneOf(s, from, 'wo wie was wann warum hier da dort heute gestern jetzt dann')) return null
  // "Du, wo bist die ganze Zeit?"
  if (someOf(s, Math.max(1, s.from[at] - 3), s.to[at], speaker)) return null
  const subject = phrase(s, at + 1)
  return subject?.det && allKinds(subject.kinds, /^(?:NOM|AKK)/) && hasKind(subject.kinds, /^NOM/) ? claim(at, asSubject(subject), said(s, subject)) : null
}

/** "Es waren einmal eine Prinzessin." */
export const onceUpon: Claims = (s, at) => {
  const verb = at + 1
  const end = s.to[at]
  if (s.low[at] !== 'es' || !opens(s, at) || s.finite[verb] !== SURE || !only(s, verb, VERBAL) || numberOf(s.tokens[verb]) !== 'PLU') return null
  const subject = phrase(s, past(s, verb + 1, 'einmal mal noch auch da dort hier nur dann'))
  if (!subject?.det || !/^(?:k?eine?|der|das)$/.test(subject.det.text) || !allKinds(subject.kinds, /\/SIN\//) || !hasKind(subject.kinds, /^NOM/)) return null
  // "Es waren eine Menge Leute da", "Es waren ein König und eine Königin", "Es waren der König, die Königin …"
  if (countsMany(s, subject) || s.low.slice(subject.from, end).some(word => COORDINATE.test(word)) || textAt(s, end) === ',') return null
  return subjectIn(s, subject.noun + 1, end, 'PLU') ? null : claim(verb, '3:SIN', said(s, subject))
}

/** "Wo seid meine Schuhe?" */
export const areYou: Claims = (s, at) => {
  const subject = at > 1 && s.low[at] === 'seid' && !s.low.includes('ihr') ? phrase(s, at + 1) : null
  return subject?.det && hasKind(subject.kinds, /^NOM/) ? claim(at, asSubject(subject), said(s, subject)) : null
}

/** "Das sind nicht mein Problem." */
export const thatIs: Claims = (s, at) => {
  if (!oneOf(s, at, 'das dies') || !oneOf(s, at + 1, 'sind waren') || !fresh(s, at)) return null
  const place = past(s, at + 2, 'nicht doch ja auch nur wirklich leider immer noch wohl aber')
  // "Das sind alles Lügen."
  const thing = s.low[place] === 'alles' ? null : phrase(s, place)
  if (!thing?.det || !allKinds(thing.kinds, /\/SIN\//) || thing.noun + 1 < s.to[at]) return null
  return /^[.!?]$/.test(textAt(s, s.to[at])) ? claim(at + 1, '3:SIN', s.tokens[at].text) : null
}

/** Whether a main clause begins at a place. */
function begins(s: Sentence, at: number): boolean {
  if (isMark(s.tokens[at])) return false
  if (!led(s, at)) return fresh(s, at) && (s.tokens[at - 1].text !== ',' || at === 1)
  // "wo er eine Seite liest, aber alle Bilder ansieht"
  const object = phrase(s, at)
  return !object || object.noun + 2 < s.to[at] || !hasKind(object.kinds, /^AKK/)
}

/** "…, doch von den Bäumen tropfte Wasser": a main clause behind its conjunction */
const led = (s: Sentence, at: number): boolean =>
  at > 2 && oneOf(s, at - 1, 'und aber doch denn') && textAt(s, at - 2) === ',' && ![...s.clauses.values()].some(verb => verb >= at && verb + 1 >= s.to[at])

/** "Ein paar Vögel saß auf dem Draht." */
const fewBirds: Claims = (s, at) => {
  const few = s.low[at] === 'ein' && textAt(s, at + 1) === 'paar' ? phrase(s, at + 2) : null
  const verb = few ? few.noun + 1 : 0
  const end = half(s, at)[1]
  if (!few || verb >= end || !verbal(s, verb) || numberOf(s.tokens[verb]) !== 'SIN' || subjectIn(s, verb + 1, end, 'SIN')) return null
  return claim(verb, '3:PLU', `ein paar ${s.tokens[few.noun].text}`)
}

/** "Er und seine Schwester wohnt hier." */
const heAndShe: Claims = (s, at) => {
  const other = oneOf(s, at, 'er sie ich') && s.low[at + 1] === 'und' ? phrase(s, at + 2) : null
  const verb = other ? other.noun + 1 : 0
  if (!other?.det || !hasKind(other.kinds, /^NOM/) || s.finite[verb] !== SURE || !only(s, verb, VERBAL)) return null
  if (numberOf(s.tokens[verb]) !== 'SIN' || subjectIn(s, verb + 1, s.to[verb], 'SIN')) return null
  return claim(verb, s.low[at] === 'ich' ? '1:PLU' : '3:PLU', `${s.tokens[at].text} und ${said(s, other)}`)
}

/** "Keiner der Gäste haben es gesehen.", "Jeder von uns haben …" */
const oneOfThem: Claims = (s, at) => {
  if (!oneOf(s, at, 'keiner keine keines einer eine eines jeder jede jedes niemand wer') || phrase(s, at)) return null
  const from = s.low[at + 1] === 'von'
  const all = from ? at + 2 : at + 1
  const many = phrase(s, all)
  const verb = from && oneOf(s, all, 'uns euch ihnen denen') ? all + 1 : many?.det && hasKind(many.kinds, from ? /^DAT\/PLU/ : /^GEN\/PLU/) ? many.noun + 1 : 0
  const end = half(s, at)[1]
  if (!verb || verb >= end || !verbal(s, verb) || numberOf(s.tokens[verb]) !== 'PLU') return null
  return hasVerb(s, verb + 1, end) || subjectIn(s, verb + 1, end, 'PLU') ? null : claim(verb, '3:SIN', s.tokens[at].text)
}

/** "Sie lachte beide." */
const bothOfThem: Claims = (s, at) => {
  const verb = at + 1
  const both = s.low[at] === 'sie' && s.finite[verb] === SURE && oneOf(s, at + 2, 'beide alle') && at + 3 >= half(s, at)[1]
  return both && !persons(s.tokens[verb]).has('3:PLU') ? claim(verb, '3:PLU', s.tokens[at].text) : null
}

/** "Peter und Anna kommt." */
const twoNames: Claims = (s, at) => {
  const first = at === 1 ? phrase(s, 1) : null
  const and = first ? first.noun + 1 : 0
  const verb = and + 2
  if (!first || first.det || s.low[and] !== 'und' || !is(s, and - 1, NAME) || !is(s, and + 1, NAME)) return null
  if (s.finite[verb] !== SURE || !only(s, verb, VERBAL) || numberOf(s.tokens[verb]) !== 'SIN' || subjectIn(s, verb + 1, s.to[and], 'SIN')) return null
  return claim(verb, '3:PLU', `${said(s, first)} und ${s.tokens[and + 1].text}`)
}

/** "Mein Bruder und ich geht.", "Der Hund und die Katze schläft." */
const twoTogether: Claims = (s, at) => {
  const first = phrase(s, at)
  const second = first ? first.noun + 2 : 0
  if (!first?.det || !COORDINATE.test(s.low[second - 1] ?? '') || !hasKind(first.kinds, /^NOM/)) return null
  // "Jeder Mann und jede Frau weiß das."
  if (s.low[at].startsWith('jede') && s.low[second]?.startsWith('jede')) return null
  const self = oneOf(s, second, 'ich wir') ? '1:PLU' : oneOf(s, second, 'er sie') ? '3:PLU' : null
  const other = self ? null : phrase(s, second)
  if (!self && !(other?.det && first.kinds && hasKind(other.kinds, /^NOM/))) return null
  const last = other?.noun ?? second
  // Of things, two together may take a verb in the singular.
  if (!self && !(at === 1 && LIVING.test(s.tokens[first.noun].text) && LIVING.test(s.tokens[last].text))) return null
  const verb = last + 1
  if (verb >= s.to[verb] || s.finite[verb] !== SURE || !only(s, verb, VERBAL)) return null
  const plural = [...persons(s.tokens[verb])].some(one => one === '1:PLU' || one === '3:PLU')
  return plural || subjectIn(s, verb + 1, half(s, verb)[1], 'SIN') ? null : claim(verb, self ?? '3:PLU', `${said(s, first)} und ${s.tokens[last].text}`)
}

/** The verb behind a subject and what belongs to it: "Die Farbe der Häuser", "Die Blumen im Garten" */
function verbBehind(s: Sentence, subject: Phrase, end: number): number {
  let at = subject.noun + 1
  for (let more = 0; more < 2 && at < end && !s.finite[at]; more++) {
    // "Die Frau von gegenüber"
    if (s.low[at] === 'von' && oneOf(s, at + 1, 'gegenüber nebenan oben unten hier dort drüben früher heute gestern')) { at += 2; continue }
    const governed = is(s, at, PREPOSITION)
    const attribute = phrase(s, governed ? at + 1 : at)
    const owner = attribute?.det && allKinds(attribute.kinds, /^(?:GEN|DAT)/) && hasKind(attribute.kinds, /^GEN/)
    if (!attribute || !governed && !owner) break
    at = attribute.noun + 1
  }
  return at
}

/** "Die Farbe der Häuser sind schön." */
const inFront: Claims = (s, at) => {
  const subject = phrase(s, at)
  const end = half(s, at)[1]
  const verb = subject ? verbBehind(s, subject, end) : end
  if (!subject?.kinds || verb >= end || !verbal(s, verb) || otherSubject(s, subject, verb) || maybeNoClause(s, subject, verb, end)) return null
  const numbers = persons(s.tokens[verb])
  const one = numbers.has('3:SIN')
  const many = numbers.has('3:PLU')
  // "Ein lauter Knall ließen alle auffahren": nothing else than the subject
  const only = allKinds(subject.kinds, /^NOM\/SIN\/MAS/) && subject.adjs.length > 0 && verb === subject.noun + 1
  if (only && subject.det && many && !one && !is(s, verb, INFINITIVE) && !countsMany(s, subject)) return claim(verb, '3:SIN', said(s, subject))
  const number = hasVerb(s, verb + 1, end) ? null : numberAsSubject(subject)
  if (number === 'PLU' && !many && (one || !numbers.has('2:PLU'))) {
    const plural = !subjectIn(s, verb + 1, end, 'SIN') || theyDo(s, subject, verb, end) || equates(s, subject, verb)
    return plural ? claim(verb, '3:PLU', said(s, subject)) : null
  }
  if (number !== 'SIN' || one || !subject.det || countsMany(s, subject) || /^[?!]$/.test(s.tokens.at(-1)!.text)) return null
  if (subjectIn(s, verb + 1, end, 'PLU') && !oneDoes(s, subject, verb, end)) return null
  // "Sein Besitz waren die Bücher."
  const equal = hasLemma(s.tokens[verb], /^(?:sein|bleiben|werden)$/) ? phrase(s, verb + 1) : null
  return equal && hasKind(equal.kinds, /PLU/) ? null : claim(verb, '3:SIN', said(s, subject))
}

/** Whether the verb goes with another subject than the phrase in front of it. */
function otherSubject(s: Sentence, { from, noun, det, adjs }: Phrase, verb: number): boolean {
  // "Den Mann kennt er", "Das freut's"
  if (/^(?:ich|du|er|sie|es|wir|ihr|man|'?s)$/.test(s.low[verb + 1] ?? '')) return true
  // "Die Geheimnisse darf und kann man nicht verraten."
  if (COORDINATE.test(s.low[verb + 1] ?? '') && subjectIn(s, verb + 2, s.to[verb], 'SIN')) return true
  // "Ihr Kinder seid laut."
  if (s.low[from] === 'ihr' && persons(s.tokens[verb]).has('2:PLU')) return true
  // "Falken nickte.": alone, most plurals are somebody's name as well.
  return !det && (!large(s, from) || !adjs.length && !PEOPLE.test(s.tokens[noun].text))
}

/** "Die Zwiebel schälen und würfeln.": whether the verb needs no subject, or is of an old form. */
function maybeNoClause(s: Sentence, { kinds }: Phrase, verb: number, end: number): boolean {
  if (ancient(s.tokens[verb])) return true
  if (!is(s, verb, INFINITIVE | PARTICIPLE)) return false
  return textAt(s, s.to[verb]) !== '.' || hasKind(kinds, /^AKK/) && verb + 1 === end || is(s, verb + 1, INFINITIVE) || hasVerb(s, end, s.tokens.length)
}

const MEASURES = among('Jahre Tage Stunden Wochen Monate Meter Male Minuten Zeiten Kilometer Euro Schritte')
/** "Die Zwerge ist ein Volk": with "sein" the plural decides, on whichever side it stands. */
const equates = (s: Sentence, { det, noun }: Phrase, verb: number): boolean =>
  det !== null && oneOf(s, verb, 'ist war') && hasLemma(s.tokens[verb], /^sein$/) && !MEASURES.test(s.tokens[noun].text)
  && !is(s, s.to[verb] - 1, PARTICIPLE | BARE) && !oneOf(s, verb + 1, 'er sie es man das alles nichts jemand niemand mir ihm ihr uns mein sein')

/** A subject can stand behind a verb that these are in front of. */
const IN_FRONT = `
  mir dir ihm ihr ihnen uns euch herein heraus hinaus hinein herunter hinterher gestern heute morgen hier dort draußen drinnen drüben
  oben unten hinten vorn vorne früher damals manchmal oft nachts abends morgens überall plötzlich bald endlich jetzt nun da dann
  langsam leise schnell irgendwo irgendwann immer daneben dahinter davor darunter darüber dazwischen`

/** "Auf dem Tisch liegt zwei Bücher." */
const behindVerb: Claims = (s, at) => {
  if (!is(s, at, PREPOSITION) && !oneOf(s, at, IN_FRONT) || s.finite[at]) return null
  const end = half(s, at)[1]
  let verb = at + 1
  while (verb < end && !s.finite[verb]) verb++
  if (verb >= end || s.finite[verb] !== SURE || !verbal(s, verb) || is(s, verb, REQUEST) && s.tokens[verb].text.endsWith('e')) return null
  const numbers = persons(s.tokens[verb])
  if (s.low[at] === 'ihr' && numbers.has('2:PLU')) return null
  const inFront = subjectIn(s, oneOf(s, at, 'ihr ihnen') ? at + 1 : at, verb, numbers.has('3:SIN') ? 'SIN' : 'PLU')
  return inFront ? null : inverted(s, verb)
}

const clause = firstClaim(fewBirds, heAndShe, oneOfThem, bothOfThem, twoNames, twoTogether, inFront, behindVerb)
export const mainClause: Claims = (s, at) => begins(s, at) ? clause(s, at) : null
