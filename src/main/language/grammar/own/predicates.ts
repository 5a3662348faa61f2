/*
 * Finds verbs whose number clashes with a noun or pronoun subject and reports each through the
 * `put` callback, with the place of the verb, the wanted person and number as "3:PLU", and the
 * subject as written. `clausal` walks the clauses in `s.clauses` first, then tries several
 * main-clause patterns, and hands a verb behind an opening clause to `inverted`. Noun subjects are
 * judged by their nominative kinds alone, and a noun whose kinds nobody can tell leads to no
 * report. Before most reports `subjectIn` is asked whether another word could carry the number the
 * verb already shows.
 */
import { mayGoOn } from './doubts'
import { LIVING, MANY, PEOPLE } from './meanings'
import { allKinds, hasKind, phrase, subjectIn } from './phrases'
import {
  BARE, COORDINATE, DECLINED, FINITE, INFINITIVE, NOUN, PARTICIPLE, PARTICLE, PREPOSITION, REQUEST, SURE, VERBAL, hasLemma, is, only, opens, persons, type Sentence,
} from './sentence'

// Whether a verb agrees with a subject that is a noun and stands in another part of its sentence.

export type Put = (at: number, wanted: string, subject: string) => void

export const HEAD = /^(?:dass|daß|weil|wenn|ob|als|obwohl|falls|bevor|nachdem|ehe|sobald|solange|sodass|damit|während|bis|seit|seitdem|da|was|wo|wie|warum|wann|woher|wohin|wen|wem|den|dem|die|das|deren|dessen|denen|wofür|worauf|womit|wovon|woran|worüber)$/
/**
 * Narrower than `HEAD`: behind these words the next phrase is taken for the subject. Pronouns and
 * question words are left out, as are "seit", "während" and "bis", which can be prepositions too.
 */
export const CONJUNCTION = /^(?:dass|daß|weil|wenn|ob|als|obwohl|falls|bevor|nachdem|sobald|solange|sodass|damit)$/
/** Only somebody does these, and no thing to him. */
const ACTS = /^(?:bauen|lesen|schreiben|kaufen|feiern|spielen|essen|trinken|besuchen|machen|lernen|singen|kochen|backen|tragen|bekommen|brauchen|wissen|hören|sehen|verkaufen|verlieren|öffnen|schließen|putzen|suchen|finden|malen|möchten|mögen|wollen|kennen|fangen|jagen|fressen|waschen|packen|planen|gewinnen|benutzen|tanzen|vergessen|bestellen|bezahlen|erzählen|sagen|geben|nehmen|zeigen|holen|legen|stellen|bringen|zerstören|bewachen|überfallen)$/

/** Whether the word is a verb and nothing else, or one that a subject in front makes one. */
export const verbal = (s: Sentence, at: number): boolean => is(s, at, FINITE) && only(s, at, s.finite[at] === SURE ? VERBAL | DECLINED | PARTICLE : VERBAL) && !/^\p{Lu}/u.test(s.tokens[at].text)

export const told = (s: Sentence, one: NonNullable<ReturnType<typeof phrase>>): string => s.tokens.slice(one.from, one.noun + 1).map(word => word.text).join(' ')

/** "Die Kinder hat ein Spiel gespielt": what else could be the subject is what they do. */
export function doers(s: Sentence, noun: number, from: number, to: number): boolean {
  // The noun must name people, or it does not count as the one who acts.
  if (!PEOPLE.test(s.tokens[noun].text)) return false
  // A capital letter marks a verb form used as a noun, so only lower-case words count. The index
  // within the slice needs `from` added to become a place in the sentence.
  const verbs = s.tokens.slice(from, to).filter((word, no) => is(s, from + no, VERBAL) && /^\p{Ll}/u.test(word.text))
  // "haben" without a participle at the end is the full verb, as in "hat ein Spiel". With
  // "gespielt" at the end it only helps, and that verb must be found in `ACTS` instead.
  const owns = hasLemma(s.tokens[from], /^haben$/) && !is(s, to - 1, PARTICIPLE)
  // A living being or a pronoun such as "er" in the stretch could be the doer itself, and then the
  // noun in front proves nothing.
  return (owns || verbs.some(word => hasLemma(word, ACTS))) && !s.tokens.slice(from, to).some(word => LIVING.test(word.text)) && !/^(?:er|es|man|jemand|niemand|keiner|wer|der)$/.test(s.low.slice(from, to).find(word => /^(?:er|es|man|jemand|niemand|keiner|wer|der)$/.test(word)) ?? '')
}

/** "Meine Großmutter erzählten oft Märchen" */
export const doer = (s: Sentence, noun: number, from: number, to: number): boolean =>
  LIVING.test(s.tokens[noun].text) && s.tokens.slice(from, to).some((word, no) => no === 0 && hasLemma(word, /^haben$/) && !is(s, to - 1, PARTICIPLE) || is(s, from + no, VERBAL) && /^\p{Ll}/u.test(word.text) && hasLemma(word, ACTS)) && !s.tokens.slice(from, to).some(word => PEOPLE.test(word.text) || /^(?:sie|wir|die|alle|beide|viele|einige|manche)$/.test(word.text))

/** The phrase that ends with the noun at a place. */
function phraseEnding(s: Sentence, noun: number): ReturnType<typeof phrase> {
  let found: ReturnType<typeof phrase> = null
  // Goes back at most four words and never past the start of the part: for a noun at 6 in a part
  // from 1, the places 6 down to 2.
  for (let from = noun; from >= Math.max(s.from[noun], noun - 4); from--) {
    const one = phrase(s, from)
    // Later finds replace earlier ones, so the widest phrase wins. For "die alte Frau" the start
    // at "Frau" gives a phrase without its article, and the start at "die" the whole one.
    if (one?.noun === noun) found = one
  }
  return found
}

/**
 * A plural verb behind these is left as it is, even where the noun alone looks singular. Case is
 * ignored because the article is compared as written.
 */
const NO_ONE = /^(?:einige|manche|viele|alle|wenige|beide|mehrere)$/i

/** "weil meine Eltern kommt", "die Kinder, die im Hof spielt" */
export function clausal(s: Sentence, put: Put): void {
  // Each entry leads from the place of the word that opens a clause to the place of its verb.
  for (const [head, verb] of s.clauses) {
    // "wer die Hausaufgaben nicht gemacht haben"
    if (s.low[head] === 'wer' && verbal(s, verb) && verb + 1 >= s.to[verb] && verb > head + 1 && !persons(s.tokens[verb]).has('3:SIN') && persons(s.tokens[verb]).has('3:PLU') && hasLemma(s.tokens[verb], /^(?:haben|werden|wollen|können|müssen)$/) && !s.low.slice(head, verb).some(word => /^(?:wir|sie|alle)$/.test(word))) {
      put(verb, '3:SIN', s.tokens[head].text)
      continue
    }
    // "wie in der Küche jemand sangen"
    const somebody = s.low.findIndex((word, at) => at > head && at < verb && /^(?:jemand|niemand|man|er)$/.test(word) && !is(s, at - 1, PREPOSITION) && !COORDINATE.test(s.low[at + 1]) && !COORDINATE.test(s.low[at - 1]))
    // The first test also drops the -1 of a failed search. A form that can be an infinitive, such
    // as "singen", is left alone, while "sangen" is not.
    if (somebody > head + 1 && verbal(s, verb) && verb + 1 >= s.to[verb] && !persons(s.tokens[verb]).has('3:SIN') && persons(s.tokens[verb]).has('3:PLU') && !is(s, verb, INFINITIVE) && !s.finite.slice(head, verb).includes(SURE)) {
      put(verb, '3:SIN', s.tokens[somebody].text)
      continue
    }
    // The verb has to close its part, unless another sure finite verb comes right behind it.
    if (!verbal(s, verb) || verb + 1 < s.to[verb] && s.finite[verb + 1] !== SURE) continue
    const numbers = persons(s.tokens[verb])
    const [singular, plural] = [numbers.has('3:SIN'), numbers.has('3:PLU')]
    // Equal flags mean that the form fits both numbers or neither, so it tells nothing. "und" may
    // join two singulars into a plural subject, and "als" or "wie" blur it too, so a plural verb
    // is then left alone and only a singular one goes on.
    if (singular === plural || s.low.slice(head, verb).some(word => COORDINATE.test(word) || word === 'als' || word === 'wie') && singular !== true) continue
    const relative = /^(?:der|die|das)$/.test(s.low[head]) && (s.tokens[head - 1]?.text === ',' || !opens(s, head))
    if (relative) {
      // In "die Kinder, die im Hof spielt" the pronoun is at 4 and the comma at 3, so the noun is
      // at 2. Without a comma it is the word right in front.
      const noun = s.tokens[head - 1].text === ',' ? head - 2 : head - 1
      const before = noun > 0 ? phraseEnding(s, noun) : null
      // Behind a noun with a preposition, or behind "und", the pronoun may refer to the earlier
      // noun or to both, so nothing is decided.
      if (!before?.det || !before.kinds?.size || is(s, before.from - 1, PREPOSITION) && is(s, before.from - 2, NOUN) || COORDINATE.test(s.low[before.from - 1])) continue
      // "die Kinder, die er mag" passes: "er" is a singular subject inside the clause, and the
      // pronoun is the object.
      if (singular && s.low[head] === 'die' && allKinds(before.kinds, /PLU/) && !subjectIn(s, head + 1, verb, 'SIN')) put(verb, '3:PLU', told(s, before))
      const gender = { der: /SIN\/MAS/, die: /SIN\/FEM/, das: /SIN\/NEU/ }[s.low[head]]!
      // The pronoun must match the noun in gender as well as number, or it may refer to something
      // else.
      if (plural && !is(s, verb, INFINITIVE) && allKinds(before.kinds, gender) && !MANY.test(s.tokens[before.noun].text) && !subjectIn(s, head + 1, verb, 'PLU')) put(verb, '3:SIN', told(s, before))
      continue
    }
    if (!CONJUNCTION.test(s.low[head])) continue
    const subject = phrase(s, head + 1)
    if (!subject?.kinds || !subject.det && !subject.adjs.length) continue
    // A phrase that cannot be nominative, as in "weil dem Mann", leaves an empty set, and
    // `allKinds` is false for that, so neither check below reports.
    const nominative = new Set([...subject.kinds].filter(kind => kind.startsWith('NOM')))
    // A possible singular subject further on stops the report, unless `doers` shows that the
    // people in front are acting. The end is `verb + 1` so that the verb itself is among the words
    // it looks at.
    if (singular && allKinds(nominative, /PLU/) && (!subjectIn(s, subject.noun + 1, verb, 'SIN') || doers(s, subject.noun, subject.noun + 1, verb + 1))) put(verb, '3:PLU', told(s, subject))
    if (plural && subject.det && !NO_ONE.test(subject.det.text) && !is(s, verb, PARTICIPLE) && allKinds(nominative, /SIN/) && !MANY.test(s.tokens[subject.noun].text) && !subjectIn(s, subject.noun + 1, verb, 'PLU')
      && !(is(s, verb, INFINITIVE) && (verb + 1 < s.to[verb] || s.tokens[verb + 1]?.text !== ',' || COORDINATE.test(s.low[verb + 2] ?? '')))) put(verb, '3:SIN', told(s, subject))
  }
  // "Die Nachricht, dass der Krieg vorbei war, verbreiteten sich schnell."
  const first = phrase(s, 1)
  // The second lookup serves a pronoun behind a preposition, as in "Der Mann, mit dem …", where
  // the clause opens one place later.
  const inserted = first ? s.clauses.get(first.noun + 2) ?? (is(s, first.noun + 2, PREPOSITION) ? s.clauses.get(first.noun + 3) : undefined) : undefined
  // "Jedes Mal, wenn er ging, kamen zwei andere."
  const time = first && /^(?:Mal|Tag|Abend|Morgen|Mittag|Nacht|Woche|Monat|Jahr|Sommer|Winter|Herbst|Frühling|Moment|Augenblick|Stunde|Minute|Sonntag|Nachmittag|Vormittag)$/.test(s.tokens[first.noun].text)
  if (first?.det && !time && s.tokens[first.noun + 1]?.text === ',' && inserted && s.tokens[inserted + 1]?.text === ',' && s.finite[inserted + 2] === SURE && verbal(s, inserted + 2) && !is(s, inserted + 2, INFINITIVE)) {
    // In "Die Nachricht, dass der Krieg vorbei war, verbreiteten" the noun is at 2, the clause
    // runs from 4 to 8, its comma is at 9, and the main verb at 10.
    const at = inserted + 2
    const numbers = persons(s.tokens[at])
    const nominative = new Set([...first.kinds ?? []].filter(kind => kind.startsWith('NOM')))
    // Looks behind the main verb for a subject in the number the verb shows. If there is one, the
    // phrase in front may be the object.
    const other = (number: 'SIN' | 'PLU') => subjectIn(s, at + 1, s.to[at], number)
    if (numbers.has('3:PLU') && !numbers.has('3:SIN') && allKinds(nominative, /SIN/) && !MANY.test(s.tokens[first.noun].text) && !other('PLU')) put(at, '3:SIN', told(s, first))
    if (numbers.has('3:SIN') && !numbers.has('3:PLU') && allKinds(nominative, /PLU/) && !other('SIN')) put(at, '3:PLU', told(s, first))
  }
  // "Die Männer tranken Schnaps und erzählte sich Witze."
  const verb = first ? first.noun + 1 : 0
  if (first?.det && verb < s.to[1] && s.finite[verb] === SURE && verbal(s, verb) && s.clauses.size === 0) {
    const both = s.low.indexOf('und', verb)
    const at = both + 1
    // The fallback to the first token keeps `persons` from getting nothing when "und" ends the
    // sentence. Without any "und" the place is 0, and the test of `both` below rejects it.
    const [one, two] = [persons(s.tokens[verb]), persons(s.tokens[at] ?? s.tokens[0])]
    const nominative = new Set([...first.kinds ?? []].filter(kind => kind.startsWith('NOM')))
    if (both > 0 && at < s.to[1] && s.finite[at] === SURE && verbal(s, at) && !is(s, at, INFINITIVE | PARTICIPLE)) {
      // The first verb must agree with the subject beyond doubt before the second is measured
      // against it.
      if (allKinds(nominative, /PLU/) && one.has('3:PLU') && !one.has('3:SIN') && two.has('3:SIN') && !two.has('3:PLU') && !subjectIn(s, at + 1, s.to[at], 'SIN')) put(at, '3:PLU', told(s, first))
      if (allKinds(nominative, /SIN/) && one.has('3:SIN') && !one.has('3:PLU') && two.has('3:PLU') && !two.has('3:SIN') && !subjectIn(s, at + 1, s.to[at], 'PLU')) put(at, '3:SIN', told(s, first))
    }
  }
  // "Sie stand auf und gingen zum Fenster."
  for (let at = 4; at < s.tokens.length; at++) {
    const from = s.from[at]
    if (s.low[at - 1] !== 'und' || !/^(?:ich|er|sie|es|man)$/.test(s.low[from]) || s.finite[at] !== SURE || !verbal(s, at) || is(s, at, INFINITIVE | PARTICIPLE) || s.finite[from + 1] !== SURE) continue
    const [first, second] = [persons(s.tokens[from + 1]), persons(s.tokens[at])]
    const one = s.low[from] === 'ich' ? '1:SIN' : '3:SIN'
    // The first verb settles that "sie" is singular: in "Sie standen auf und gingen" it allows the
    // plural, and nothing is reported. An earlier "und" may have changed the subject, so that
    // stops it too.
    if (first.has(one) && !first.has('3:PLU') && (second.has('3:PLU') || second.size === 1 && second.has('2:PLU') && at + 1 < s.to[at]) && !second.has(one) && !subjectIn(s, at + 1, s.to[at], 'PLU') && !s.low.slice(from, at - 1).includes('und')) put(at, one, s.tokens[from].text)
  }
  // "Der Wind wehte und die Fenster klapperte."
  for (let at = 3; at < s.tokens.length; at++) {
    // Without a sure finite verb earlier in the part, "und" may only join two nouns of one
    // subject.
    if (s.low[at - 1] !== 'und' || mayGoOn(s, at) || !s.finite.slice(s.from[at], at).includes(SURE)) continue
    const subject = phrase(s, at)
    const verb = subject ? subject.noun + 1 : 0
    if (!subject?.det || !verb || verb >= s.to[at] || s.finite[verb] !== SURE || !verbal(s, verb) || is(s, verb, PARTICIPLE) || s.finite.slice(verb + 1, s.to[at]).includes(SURE)) continue
    const numbers = persons(s.tokens[verb])
    const nominative = new Set([...subject.kinds ?? []].filter(kind => kind.startsWith('NOM')))
    if (numbers.has('3:SIN') && !numbers.has('3:PLU') && allKinds(nominative, /PLU/) && !subjectIn(s, verb + 1, s.to[at], 'SIN') && verb - 1 > at && !/^(?:er|sie|es|ich|wer)$/.test(s.low[s.from[at]])) put(verb, '3:PLU', told(s, subject))
  }
  // "Als der Regen aufhörte, war die Straßen nass."
  const ends = new Set(s.clauses.values())
  for (let at = 3; at < s.tokens.length; at++) {
    // In "Als der Regen aufhörte, war" the clause verb is at 4, the comma at 5 and the main verb
    // at 6. The clause has to open the sentence.
    const behindClause = s.tokens[at - 1].text === ',' && ends.has(at - 2) && s.from[at - 2] === 1 && opens(s, 1)
    if (s.finite[at] && (behindClause && s.finite[at] === SURE && [...s.clauses].some(([head, verb]) => head === 1 && verb === at - 2 && CONJUNCTION.test(s.low[1])))) inverted(s, at, put)
  }
}

/** "Die Zwerge ist ein Volk": with "sein" the plural decides, on whichever side it stands. */
export const equates = (s: Sentence, subject: NonNullable<ReturnType<typeof phrase>>, verb: number): boolean =>
  subject.det !== null && hasLemma(s.tokens[verb], /^sein$/) && /^(?:ist|war)$/.test(s.low[verb]) && !/^(?:Jahre|Tage|Stunden|Wochen|Monate|Meter|Male|Minuten|Zeiten|Kilometer|Euro|Schritte)$/.test(s.tokens[subject.noun].text) && !is(s, s.to[verb] - 1, PARTICIPLE | BARE)
  && !/^(?:er|sie|es|man|das|alles|nichts|jemand|niemand|mir|ihm|ihr|uns|mein|sein)$/.test(s.low[verb + 1])

const TIMES = /^(?:Sekunden|Minuten|Stunden|Tage|Nächte|Wochen|Monate|Jahre|Schritte|Meter|Meilen)$/

/** A verb with its subject right behind it. */
export function inverted(s: Sentence, verb: number, put: Put): void {
  // With these verbs the phrase behind is often no subject: "Gestern überraschte die Kinder ein
  // Gewitter."
  if (!verbal(s, verb) || hasLemma(s.tokens[verb], /^(?:geben|heißen|brauchen|gelten|freuen|ärgern|wundern|überraschen|erschrecken|rühren)$/)) return
  const numbers = persons(s.tokens[verb])
  const [singular, plural] = [numbers.has('3:SIN'), numbers.has('3:PLU')]
  // "Danach ging alle nach Hause."
  if (singular && !plural && /^(?:alle|beide|viele|einige|manche)$/.test(s.low[verb + 1] ?? '') && !phrase(s, verb + 1) && verb + 2 <= s.to[verb] && !subjectIn(s, verb + 2, s.to[verb], 'SIN')) put(verb, '3:PLU', s.tokens[verb + 1].text)
  let next = verb + 1
  // Steps over adverbs between verb and subject, so "kam gestern die Kinder" is read from "die".
  while (/^(?:noch|schon|auch|nur|wieder|immer|jetzt|nun|gerade|plötzlich|bereits|dort|hier|heute|gestern|damals|manchmal|oft)$/.test(s.low[next] ?? '')) next++
  const subject = phrase(s, next)
  // A possible request that opens its part may have a bare noun as its object, as in "Nehmt Brot",
  // and so may a form in "-e", as in "Bringe die Bücher".
  if (singular === plural || !subject?.kinds?.size || !subject.det && is(s, verb, REQUEST) && opens(s, verb) || NO_ONE.test(subject.det?.text ?? '') && plural || is(s, verb, REQUEST) && s.tokens[verb].text.endsWith('e')) return
  const nominative = new Set([...subject.kinds].filter(kind => /^NOM/.test(kind)))
  // "Auf dem Tisch lag drei Briefe und ein Messer": what "und" adds is part of the subject.
  const more = COORDINATE.test(s.low[subject.noun + 1] ?? '') ? phrase(s, subject.noun + 2) : null
  // The added phrase must reach the end of the part. In the example "ein Messer" does, so it is
  // not taken for a singular subject of its own that would excuse "lag". Measures such as "Tage"
  // are excepted.
  const whole = more !== null && hasKind(more.kinds, /^NOM/) && more.noun + 1 >= s.to[verb] && !TIMES.test(s.tokens[subject.noun].text)
  const rest = (number: 'SIN' | 'PLU') => !whole && subjectIn(s, subject.noun + 1, s.to[verb], number)
  if (singular && allKinds(nominative, /PLU/) && !rest('SIN')) put(verb, '3:PLU', told(s, subject))
  // A singular noun may be the first of a list, so "und" behind the verb or a comma at the end of
  // the part keeps the plural.
  if (plural && subject.det && !is(s, verb, INFINITIVE) && allKinds(nominative, /SIN/) && !MANY.test(s.tokens[subject.noun].text) && !rest('PLU') && !s.low.slice(verb, s.to[verb]).some(word => COORDINATE.test(word)) && s.tokens[s.to[verb]]?.text !== ',') put(verb, '3:SIN', told(s, subject))
}
