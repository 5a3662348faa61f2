import type { Finding } from '../../../../common/records'
import type { Speaker } from '../../types'
import { commaBefore, firstOf, inTurn, mark, type Rule } from './marks'
import { allKinds, hasKind, kindsLike, phrase, subjectIn } from './phrases'
import { tagFits } from './readings'
import {
  ADVERB, ARTICLE, BARE, DECLINED, FINITE, INFINITIVE, NAME, NOMINAL, NOUN, PARTICIPLE, PERSON, POSSESSIVE, PREPOSITION, PRONOUN, REQUEST, SURE, UNKNOWN, among, endsSentence, half, hasLemma, hasVerb, is, large, oneOf, only, opens, persons, someOf, textAt, written, type Sentence,
} from './sentence'
import { spelledLike } from './texts'

// "das" and "dass". The one stands for a thing and is part of its clause; the other only opens a clause that lacks nothing.

/** What a clause with "dass" explains: "das Gefühl, dass er lügt". The neuter ones, as no other can be meant by "das". */
const EXPLAINED = new RegExp(among(`
  .*gefühl .*problem .*zeichen Bewusstsein Glück Pech Ziel Versprechen Wissen Vertrauen Gerücht Argument Risiko Ergebnis
  Prinzip Recht Schicksal Verständnis Wunder Mal Zugeständnis Geständnis Geheimnis Urteil Gesetz Signal Indiz Interesse Vorurteil
  Verdienst Ereignis Erlebnis Resultat Wort Märchen Motto Anliegen Verlangen Bedürfnis Missverständnis Eingeständnis Bekenntnis
  Erstaunen Entsetzen Misstrauen Schlimmste Beste Schöne Gute Dumme Einzige Komische Seltsame Wichtigste Merkwürdige Ende Leben
  Beispiel Phänomen Dilemma Unglück Pochen Einverständnis Zeug Ja Kunststück Verhältnis Maß Omen Detail Faktum Einsehen Ding
  Opfer Gebot Angebot Verbot Gebet Staunen Merkmal`), 'iu')
/** What these are done to is missing where "dass" is meant to be it: "das Haus, dass er gekauft hat". */
const DONE_TO = among(`
  kaufen verkaufen bauen lesen schreiben schenken tragen suchen finden brauchen bekommen empfehlen lieben besitzen mieten malen
  zeigen erben verlieren öffnen benutzen kochen nehmen bestellen wählen kennen sehen haben hören mögen essen trinken machen
  bringen stehlen vergessen verstehen geben schicken versprechen leihen erzählen sagen tun wollen wünschen retten singen spielen
  hassen fürchten sparen verdienen mitbringen verstecken backen gewinnen mitnehmen bezahlen leihen ausleihen bemalen putzen`)
const KNOWS = among(`
  wissen freuen wundern glauben sagen denken hoffen finden meinen hören merken behaupten fürchten spüren ahnen erzählen schwören versprechen
  vermuten befürchten bemerken fühlen begreifen vergessen erfahren`)

/** "Das er lügt, weiß jeder." */
const atHead: Rule = (s, at) => {
  const comma = s.to[at]
  const verb = comma - 1
  if (at !== 1 || s.low[1] !== 'das' || !oneOf(s, 2, 'ich du er wir man') || verb < 3) return null
  const clause = s.finite[verb] === SURE && (verb === 3 || s.finite[3] !== SURE)
  return clause && textAt(s, comma) === ',' && s.finite[comma + 1] === SURE ? conjunction(s, at) : null
}

const conjunction = (s: Sentence, at: number) => mark(at, at, [spelledLike(textAt(s, at), 'dass')], 'Meintest du „dass“ (Konjunktion)?')

/** "Der Brief zeigt, das alle Leute lügen.": what shows without readings, "…, das er lügt", `texts` has found before. */
const behindComma: Rule = (s, at) => {
  if (s.low[at] !== 'das' || at < 3 || textAt(s, at - 1) !== ',') return null
  // "irgend so etwas, das keiner verstand", "Er kaufte ein Haus, das Haus am See."
  if (oneOf(s, at - 2, 'etwas nichts alles vieles manches eins eines') || phrase(s, at)?.kinds?.size) return null
  const verb = onlyVerbAtEnd(s, at)
  if (verb < 0 || doesItItself(s, at + 1, verb)) return null
  if (firstTime(s, at, verb) || lacksNothing(s, at, verb)) return conjunction(s, at)
  const subject = hasSubject(s, at + 1, verb)
  // "so laut, dass er es hörte"
  if (subject && s.low[at - 3] === 'so' && is(s, at - 2, BARE | ADVERB)) return conjunction(s, at)
  // "Das Schlimme ist, dass er lügt."
  const explained = at === 5 && s.low[1] === 'das' && hasLemma(s.tokens[3], /^sein$/)
  return (subject || feels(s, at + 1, verb)) && (explained || !refersBack(s, at - 2)) ? conjunction(s, at) : null
}

/** The verb at the end of a clause that has no other; -1 where there is none. */
function onlyVerbAtEnd(s: Sentence, head: number): number {
  const next = head + 1
  const clause = s.clauses.get(head)
  const end = clause && clause + 1 === s.to[head] ? clause + 1 : half(s, head)[1]
  const verb = end - 1
  if (verb < next || !s.finite[verb] || s.finite[next] === SURE || hasVerb(s, next, verb)) return -1
  // "das Gratin mit Folie abdecken"
  if (is(s, next, UNKNOWN) && large(s, next) && is(s, verb, INFINITIVE)) return -1
  // "dass alle lachen"
  const many = oneOf(s, next, 'alle viele beide einige manche die meine seine ihre unsere') && only(s, verb, FINITE | INFINITIVE)
  return s.finite[verb] === SURE || many ? verb : -1
}

/** "Ext4, das alte Grenzen überwindet": whether "das" is the subject, as what follows can be none. */
function doesItItself(s: Sentence, from: number, verb: number): boolean {
  const thing = phrase(s, from)
  if (!thing?.kinds) return false
  const numbers = persons(s.tokens[verb])
  const nominative = kindsLike(thing.kinds, /^NOM/)
  const fits = nominative.size > 0 && (numbers.has('3:PLU') || !allKinds(nominative, /PLU/))
  return !fits && !subjectIn(s, thing.noun + 1, verb, numbers.has('3:SIN') ? 'SIN' : 'PLU')
}

/** "das erste Mal, dass er sie weinen sah" */
const firstTime = (s: Sentence, at: number, verb: number): boolean =>
  s.low[at - 2] === 'mal' && /^(?:erste|zweite|dritte|letzte|einzige)s?$/.test(s.low[at - 3])
  && oneOf(s, at + 1, 'ich er sie wir man') && oneOf(s, at + 2, 'mich dich ihn sie mir ihm ihr uns') && at + 2 < verb

/** Whether who does it and what he does it to are both there: "das Gefühl, dass ihn jemand sieht", "dass er ihr etwas verschwieg" */
function lacksNothing(s: Sentence, at: number, verb: number): boolean {
  const next = at + 1
  const last = is(s, verb - 1, PARTICIPLE) ? verb - 2 : verb - 1
  if (EXPLAINED.test(textAt(s, at - 2)) && oneOf(s, last, 'etwas nichts alles') && oneOf(s, next, 'ich du er sie wir man')) return true
  return ungoverned(s, next, verb, 'ich du er wir man jemand niemand keiner jeder') && ungoverned(s, next, verb, 'mich dich ihn')
}

/** Whether one of these words stands there without a preposition. */
function ungoverned(s: Sentence, from: number, to: number, list: string): boolean {
  for (let at = from; at < to; at++) if (oneOf(s, at, list) && !is(s, at - 1, PREPOSITION)) return true
  return false
}

const SUBJECTS = `
  ich du er wir man sie es ihr das alles nichts niemand jemand keiner jeder etwas alle viele hier dort heute morgen gestern`
/** A subject can follow these: "dass mich keiner sieht" */
const IN_FRONT = `
  mich dich ihn sich uns euch mir dir ihm ihr ihnen es nur auch nicht noch immer hier dort heute gestern morgen bald jetzt damals
  dann im am in auf bei mit vor`

/** Whether a clause has a subject at its head, or right behind a small word. */
function hasSubject(s: Sentence, from: number, verb: number): boolean {
  if (oneOf(s, from, SUBJECTS) || is(s, from, ARTICLE | POSSESSIVE | NAME) || is(s, from, UNKNOWN) && large(s, from)) return true
  const thing = phrase(s, from)
  if (thing && (is(s, from, PRONOUN) || hasKind(thing.kinds, /^NOM/))) return true
  return oneOf(s, from, IN_FRONT) && (subjectIn(s, from + 1, verb, 'SIN') || subjectIn(s, from + 1, verb, 'PLU'))
}

/** "dass ihm kalt war" */
const feels = (s: Sentence, from: number, verb: number): boolean =>
  oneOf(s, from, 'mir dir ihm ihr uns euch ihnen') && oneOf(s, verb - 1, 'kalt warm heiß schlecht übel schwindlig langweilig angst unheimlich unwohl')

/** Pronouns and numbers that "das" can stand for. */
const HOLDER = `
  viel wenig mehr alles nichts etwas vieles weniges manches einiges dasselbe dasjenige jenes dies das erste letzte beste einzige
  andere anderes nächste eines eins keines welches dem dessen solches was`

/** Whether something from a place back to the sentence's start can be what "das" stands for. */
function refersBack(s: Sentence, from: number): boolean {
  // "Es war ein »So«, das ich kannte."
  if (/^[«»“”"‘‹›]$/.test(textAt(s, from))) return true
  for (let at = from; at > 0 && !/^[.!?;:]$/.test(s.tokens[at].text); at--) {
    // "gegen ein großes"
    if (s.low[at - 1] === 'ein' && /es$/.test(s.low[at]) && is(s, at, DECLINED)) return true
    // "Das glaube ich": it holds what was said before.
    const subject = s.low[at] === 'das' && at < 3 && at < from && (s.finite[at + 1] > 0 || s.finite[at - 1] > 0)
    if (oneOf(s, at, HOLDER) && !subject || neuter(s, at, from)) return true
  }
  return false
}

/** Whether a word is a noun that "das" can stand for, or may be one. */
function neuter(s: Sentence, at: number, last: number): boolean {
  if (!large(s, at) || opens(s, at) && !is(s, at, NOUN | NAME)) return false
  // "Aber ich …" has no "Aber" in it.
  if (at === 1 && at !== last && !only(s, at, NOUN | NOMINAL)) return false
  return is(s, at, UNKNOWN | NAME) && at > 1 || is(s, at, NOUN | NOMINAL) && tagFits(s.tokens[at], /^SUB.*:SIN:NEU/)
}

/** May stand between a verb and its clause: "Ich weiß nicht das er …" */
const BETWEEN = 'nicht ja doch auch schon genau mich dich sich so sehr mir dir ihm ihr ihnen uns immer ich er sie wir du'

/** "Sie wusste das er log.": its comma is missing as well. */
const withoutComma: Rule = (s, at) => {
  const subject = at + 1
  const end = half(s, at)[1] - 1
  if (s.low[at] !== 'das' || opens(s, at) || s.text[s.tokens[at].at - 1] !== ' ') return null
  if (!oneOf(s, subject, 'ich du er wir man sie es ihr alles niemand jemand')) return null
  if (end <= subject || s.finite[end] !== SURE || hasVerb(s, subject, end)) return null
  let verb = at - 1
  while (verb > s.from[at] && oneOf(s, verb, BETWEEN)) verb--
  const knows = hasLemma(s.tokens[verb], KNOWS) && (s.finite[verb] > 0 || is(s, verb, PARTICIPLE | INFINITIVE))
  // "so müde das er einschläft", "darüber das er …"
  const leadsOn = s.low[at - 2] === 'so' && is(s, at - 1, BARE | ADVERB) || oneOf(s, at - 1, 'darüber darauf daran damit dafür davon dazu')
  return knows || leadsOn ? commaBefore(s, at, 'Hier fängt mit „dass“ ein Nebensatz an, und vor ihm steht ein Komma.', 'dass') : null
}

/** "Das Kind, dass im Garten spielt" */
const pronoun: Rule = (s, at) =>
  oneOf(s, at, 'dass daß') && standsForThing(s, at) ? mark(at, at, [spelledLike(textAt(s, at), 'das')], 'Meintest du „das“? „Dass“ leitet nur einen Nebensatz ein.') : null

/** Whether "dass" stands where only the pronoun or the article can. */
function standsForThing(s: Sentence, at: number): boolean {
  const next = at + 1
  if (next >= s.to[at]) return false
  // "ob dass alles stimmt"
  if (oneOf(s, at - 1, 'ob weil wenn obwohl')) return true
  // "auf dass", "so dass", "dass grub startet"
  if (oneOf(s, at - 1, 'auf so') || is(s, next, UNKNOWN)) return false
  if (articleBehindAnd(s, at)) return true
  // "Dass ist gut.", but "…, dass kam", "ohne dass kam"
  if (s.finite[next] === SURE && !is(s, next, INFINITIVE | PARTICIPLE)) {
    return !oneOf(s, at - 1, 'als ohne statt anstatt außer') && (at === 1 || textAt(s, at - 1) !== ',' || next + 1 < s.to[at])
  }
  return opens(s, at) ? relative(s, at) : article(s, at)
}

/** "…, und dass Schiff legte ab." */
function articleBehindAnd(s: Sentence, at: number): boolean {
  const noun = at + 1
  const verb = at + 2
  if (!oneOf(s, at - 1, 'und aber') || !is(s, noun, NOUN) || s.finite[verb] !== SURE) return false
  if (verb + 1 >= half(s, at)[1] || oneOf(s, verb + 1, 'als wie')) return false
  // "Er sagte, dass es regnete und dass Schiffe …": another clause of the kind goes on.
  if ([...s.clauses.keys()].some(head => head !== at) || someOf(s, 1, at, 'dass daß')) return false
  const kinds = s.tokens[noun].readings.flatMap(({ tag }) => /^SUB:\w+:(\w+:\w+)$/.exec(tag ?? '')?.[1] ?? [])
  return kinds.length > 0 && kinds.every(kind => kind === 'SIN:NEU')
}

/** "Wir müssen dass Problem lösen.", "Ich habe dass Buch gelesen." */
function article(s: Sentence, at: number): boolean {
  const next = at + 1
  const end = s.to[at]
  const last = end - 1
  const thing = phrase(s, next)
  const governed = s.finite[at - 1] === SURE && hasLemma(s.tokens[at - 1], /^(?:müssen|können|sollen|wollen|dürfen|haben|mögen)$/)
  if (governed && is(s, last, INFINITIVE | PARTICIPLE) && !hasVerb(s, next, last)
    && thing?.kinds && hasKind(thing.kinds, /^AKK\/SIN\/NEU/) && thing.from + thing.adjs.length === thing.noun && thing.noun < last) return true
  if (!hasVerb(s, s.from[at], at) || !endsSentence(s, end)) return false
  if (oneOf(s, at - 1, 'als ohne statt anstatt außer nicht kaum und oder')) return false
  // Behind the conjunction there would be a verb, and somebody who does it.
  const nobody = !subjectIn(s, next, end, 'SIN') && !subjectIn(s, next, end, 'PLU')
  return !s.finite.some((finite, place) => finite && place > at && !is(s, place, POSSESSIVE | ARTICLE) && s.low[place] !== 'bitte'
    && !(nobody && finite !== SURE && only(s, place, FINITE | INFINITIVE | PARTICIPLE)))
}

/** "Das Kind, dass im Garten spielt" */
function relative(s: Sentence, at: number): boolean {
  const noun = at - 2
  if (textAt(s, at - 1) !== ',') return false
  // "etwas, dass ich suche", "Es war das Einzige, dass sie gerettet hatte."
  if (oneOf(s, noun, 'etwas nichts alles vieles manches') && oneOf(s, at + 1, 'ich du er wir sie man')) return lacksObject(s, at)
  if (s.low[noun - 1] === 'das' && written(s, noun, 'Einzige Beste Schönste Schlimmste Erste Letzte') && s.finite[noun - 2] === SURE) return lacksObject(s, at)
  if (noun < 1 || !is(s, noun, NOUN) || !large(s, noun) || EXPLAINED.test(s.tokens[noun].text) || !neuterHere(s, noun)) return false
  const verb = lastVerb(s, at)
  if (verb < 0) return false
  if (subjectIn(s, at + 1, verb, 'SIN') || subjectIn(s, at + 1, verb, 'PLU')) return lacksObject(s, at)
  // "das Gefühl, dass getanzt wird", "dass ihm kalt ist"
  const passive = hasLemma(s.tokens[verb], /^werden$/) && is(s, verb - 1, PARTICIPLE)
  return !passive && !oneOf(s, at + 1, 'mir dir ihm uns euch ihnen mich dich ihn')
}

/** Whether a noun is neuter. Of "das Messer", a word with two genders, the article tells. */
function neuterHere(s: Sentence, noun: number): boolean {
  if (tagFits(s.tokens[noun], /^SUB:(?:NOM|AKK|DAT):SIN:NEU/) && !tagFits(s.tokens[noun], /^SUB.*:(?:FEM|MAS)$/)) return true
  let from = noun - 1
  while (from > 0 && is(s, from, DECLINED)) from--
  return allKinds(phrase(s, from)?.kinds ?? null, /NEU/)
}

/** The verb that ends the clause; -1 where none does. */
function lastVerb(s: Sentence, at: number): number {
  const verb = half(s, at)[1] - 1
  return verb > at && s.finite[verb] && (only(s, verb, FINITE | INFINITIVE | PARTICIPLE | REQUEST) || s.low[verb] === 'stand') ? verb : -1
}

/** "Das Haus, dass er gekauft hat": what he bought is missing from the clause. */
function lacksObject(s: Sentence, at: number): boolean {
  const verb = lastVerb(s, at)
  if (verb < 0) return false
  const done = is(s, verb - 1, PARTICIPLE) && hasLemma(s.tokens[verb], /^(?:haben|werden)$/) ? verb - 1 : verb
  const who = subjectEnd(s, at + 1)
  if (!who || !hasLemma(s.tokens[done], DONE_TO)) return false
  for (let place = who + 1; place < done; place++) {
    if (is(s, place, PREPOSITION)) { place = phrase(s, place + 1)?.noun ?? place; continue }
    if (objectAt(s, place)) return false
    place = phrase(s, place)?.noun ?? place
  }
  return true
}

/** The last word of the subject that begins at a place: "er", "mein Großvater"; 0 for none. */
function subjectEnd(s: Sentence, at: number): number {
  if (oneOf(s, at, 'ich du er wir sie man niemand jemand jeder keiner')) return at
  const owner = phrase(s, at)
  return owner?.det && hasKind(owner.kinds, /^NOM/) ? owner.noun : 0
}

const OBJECTS = 'mich dich ihn es sich das dies etwas nichts alles viel was sie uns euch kein keine keinen ein eine einen'

function objectAt(s: Sentence, at: number): boolean {
  const thing = phrase(s, at)
  return oneOf(s, at, OBJECTS) || is(s, at, PERSON) && tagFits(s.tokens[at], /:AKK/) || thing !== null && hasKind(thing.kinds, /^AKK/)
}

export const dass = (s: Sentence, speaker: Speaker): Finding[] =>
  inTurn('CALVENOR_DASS', [firstOf(atHead, behindComma, withoutComma, pronoun)], s, speaker)
