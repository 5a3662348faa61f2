/*
 * Checks German sentences for verbs that disagree with their subject in person or number, and
 * turns each mismatch into a finding with corrected forms. One pass starts from pronouns, one from
 * noun phrases, and a last one is handed to the predicates module. They share a callback that
 * takes the verb's token index, the wanted persons such as "3:SIN" and the subject's text. That
 * callback filters out exceptions, asks the synthesiser for the right forms and records the
 * result. As a verb that already has a finding is skipped, the order of the passes decides whose
 * wording is kept.
 */
import type { Finding } from '../../../../common/records'
import type { LaidToken, Speaker, Synthesiser } from '../../types'
import { allKinds, hasKind, phrase, subjectIn } from './phrases'
import { TRADES } from './callings'
import { HANDS, TELLS, WITH_DATIVE as GIVES } from './actions'
import { LIVING, MANY, PEOPLE } from './meanings'
import { CONJUNCTION, HEAD, clausal, doer, doers, equates, inverted, told, verbal, type Put } from './predicates'
import {
  BARE, COORDINATE, FINITE, INFINITIVE, NAME, NUMBER, PARTICIPLE, PREPOSITION, REQUEST, SURE, VERBAL, half, hasLemma, is, isMark, only, opens, persons, type Sentence,
} from './sentence'

// Whether the verb stands in the person and number of its subject.

const RULE = 'PERSON_VERB'
/** Only ever subjects. "sie", "es" and "ihr" can be objects too. */
const SUBJECTS: Record<string, string> = { ich: '1:SIN', du: '2:SIN', er: '3:SIN', man: '3:SIN', wir: '1:PLU' }
/**
 * Words that can be something other than the subject, so they pass stricter tests than SUBJECTS. A
 * bar separates alternatives, and agreeing with one of them is enough: "sie" goes with "kommt" and
 * with "kommen".
 */
const OTHERS: Record<string, string> = {
  es: '3:SIN', sie: '3:SIN|3:PLU', ihr: '2:PLU', alle: '3:PLU', beide: '3:PLU', viele: '3:PLU', einige: '3:PLU', manche: '3:PLU',
  niemand: '3:SIN', jemand: '3:SIN', jeder: '3:SIN', keiner: '3:SIN', einer: '3:SIN', alles: '3:SIN', nichts: '3:SIN',
}
/**
 * Behind these a pronoun may begin a clause of its own although fresh() says no, as in "und er
 * gehen nach Hause".
 */
const FRONT = /^(?:und|oder|aber|doch|denn|sondern|jedoch)$/


export function subjects(s: Sentence, { synth, dict }: Speaker): Finding[] {
  const found: Finding[] = []
  // The single way into the list of findings. Callers pass the index of the verb, not of the
  // subject, and may call it freely: the exceptions below hold for all of them.
  const put = (at: number, wanted: string, subject: string): void => {
    const verb = s.tokens[at]
    // Clipped forms such as "hätt", "könnt" or "wär" pass for a singular subject, and so does a
    // verb followed by an apostrophe. "soll" is the exception for "du", where "sollst" is due. The
    // last test keeps a verb from getting a second finding when two passes reach it.
    if (verb.immune || /^['’‘´`]/.test(s.tokens[at + 1]?.text ?? '') || /^(?:soll|woll|könn|müss|müß|dürf|möch|hät|wär|wüss|brauch)t?$/.test(verb.text) && /SIN/.test(wanted) && !(verb.text === 'soll' && wanted === '2:SIN') || found.some(one => one.at === verb.at)) return
    // "Eure Majestät belieben zu scherzen."
    if (/(?:Majestät|Exzellenz|Hoheit|Gnaden|Durchlaucht|Eminenz|Heiligkeit|[Gg]nädige (?:Herr|Frau))$/.test(subject) && wanted === '3:SIN') return
    // The pattern allows just "die" and one word, so slice(4) cuts off "die " and leaves the bare
    // noun for TRADES.
    if (wanted === '3:PLU' && /^die \p{L}+$/iu.test(subject) && TRADES.test(subject.slice(4))) return
    // "Komm, seid keine Frösche!"
    if (s.low[at] === 'seid' && (opens(s, at) || COORDINATE.test(s.low[at - 1]))) return
    // "sagt ich": a poet's "sagte"
    if (wanted === '1:SIN' && /t$/.test(verb.text) && s.low[at + 1] === 'ich' && dict.lookup(`${verb.text}e`).some(({ tag }) => tag?.includes(':PRT'))) return
    // "du maßt": behind such a stem both persons end alike
    if (wanted === '2:SIN' && /[sxzß]t$/.test(verb.text) && verb.text !== 'ist') return
    // "Sein Besitz waren zwei Koffer."
    if (wanted === '3:SIN' && /^(?:sind|waren)$/.test(verb.text) && is(s, at + 1, NUMBER)) return
    // Without a synthesiser or a known form the list is empty and nothing is reported. If the
    // written form is itself among the results, the verb was right after all.
    const replacements = inflected(verb, wanted, synth)
    if (!replacements.length || replacements.includes(verb.text)) return
    found.push({ at: verb.at, length: verb.text.length, message: `Zu „${subject}“ gehört eine andere Form als „${verb.text}“.`, replacements, rule: RULE })
  }
  // Pronouns go first because they tell the person most plainly. Where nouns() or clausal() would
  // reach the same verb later, put() drops their attempt.
  pronouns(s, put)
  nouns(s, put)
  clausal(s, put)
  return found
}

/** The verb in another person, in the time it was written in. */
export function inflected(verb: LaidToken, wanted: string, synth: Synthesiser | null): string[] {
  // Callers take an empty list as "no correction to offer", so a missing synthesiser silences the
  // rule instead of failing.
  if (!synth) return []
  const knows = verb.readings.some(({ lemma }) => /^(?:wissen|fallen|scheinen)$/.test(lemma ?? ''))
  // Keeps the readings whose tag has the given shape and swaps the person and number inside that
  // tag. With "1:PLU" wanted, "VER:3:SIN:PRT:NON" becomes "VER:1:PLU:PRT:NON", so tense and the
  // rest stay as written. If the verb may come from "wissen", "fallen" or "scheinen", the
  // look-alike lemmas "weißen", "fällen" and "schienen" are left out, or their forms would be
  // offered too.
  const forms = (shape: RegExp) => verb.readings.filter(({ lemma }) => !knows || !/^(?:weißen|fällen|schienen)$/.test(lemma!)).flatMap(({ lemma, tag }) => {
    const found = tag?.match(shape)
    return found ? wanted.split('|').flatMap(one => synth.forms(lemma!, tag!.replace(/[123]:(?:SIN|PLU)/, one))) : []
  })
  // From here each step runs only if the ones before gave nothing: present, then past, then
  // subjunctive. A form that can be read as present and as past is therefore corrected in the
  // present alone.
  const present = forms(/^VER:(?:AUX:|MOD:)?[123]:(?:SIN|PLU):PRÄ/)
  const past = present.length ? [] : forms(/^VER:(?:AUX:|MOD:)?[123]:(?:SIN|PLU):PRT/)
  const rest = present.length || past.length ? [] : forms(/^VER:(?:AUX:|MOD:)?[123]:(?:SIN|PLU):KJ/)
  // An infinitive or participle has no person in its tag to swap, so the present is built from its
  // lemma. This is how "er gehen" can still lead to "geht".
  const asked = present.length || past.length || rest.length ? [] : verb.readings.flatMap(({ lemma, tag }) => tag?.startsWith('VER') ? synth.forms(lemma!, `VER:${wanted}:PRÄ:NON`) : [])
  // Several readings can yield the same form, hence the Set. "ward" is offered only when nothing
  // else is left. A capital at the verb's start is carried over, so "Bist er da?" gets "Ist" and
  // not "ist".
  return [...new Set([...present, ...past, ...rest, ...asked])].filter((form, _, all) => form !== 'ward' || all.length === 1).map(form => /^\p{Lu}/u.test(verb.text) ? form.charAt(0).toUpperCase() + form.slice(1) : form)
}

/**
 * One match among the alternatives is enough; a verb for which persons() gives nothing fits no
 * subject.
 */
const fits = (verb: LaidToken, wanted: string): boolean => wanted.split('|').some(one => persons(verb).has(one))

/** Whether a clause can begin here: not behind a closing quotation mark, an inserted dash or an apostrophe. */
function fresh(s: Sentence, at: number): boolean {
  // Reads the token in front, so "at" must be at least 1. The loops that call this start there.
  const before = s.tokens[at - 1].text
  if (!opens(s, at) || /^[.)\]*|/-]$/.test(before)) return false
  // Tells an apostrophe that ends something from a quotation mark that opens. With the mark at
  // offset 10 and the word at 12, 11 equals 11: a single character lies between them, so the mark
  // belongs to what came before. With the word at 11 it opens a quotation and the test goes on.
  if (/^['’‘]$/.test(before) && s.tokens[at - 1].at + 1 === s.tokens[at].at - 1) return false
  // Behind a quotation mark or dash a clause begins if that sign stands at the very front of the
  // sentence or follows another mark, as in a colon and then „. Behind an ordinary word the sign
  // closes or inserts something.
  return !/^[„“”"»«›‹‚‘’'–—]$/.test(before) || at - 2 <= 0 || isMark(s.tokens[at - 2])
}

/** "Sagst ihr Bescheid?", "Sogst ihr" in dialect: what "du" does for her, without its "du". */
const leavesOutYou = (s: Sentence, verb: number): boolean => opens(s, verb)
  && ([GIVES, TELLS, HANDS].some(verbs => hasLemma(s.tokens[verb], verbs)) || verb + 2 >= s.to[verb] && s.tokens[verb].readings.every(({ tag }) => !tag?.includes(':PRÄ')))

/** "er quälet sich", "man freuet sich": as it was written once. */
const ancient = (verb: LaidToken): boolean => /[^t]et$/.test(verb.text) && !persons(verb).has('3:SIN')

/**
 * Looks for the verb of each pronoun in a fixed order: right behind it, right in front of it, then
 * at the end of a subordinate clause. The branches end in "continue", so a pronoun is judged by
 * the first position that applies and not again by a later one.
 */
function pronouns(s: Sentence, put: Put): void {
  const asking = /^[?!]$/.test(s.tokens.at(-1)?.text ?? '')
  for (let at = 1; at < s.tokens.length; at++) {
    const word = s.low[at]
    const sure = Object.hasOwn(SUBJECTS, word)
    const wanted = SUBJECTS[word] ?? (Object.hasOwn(OTHERS, word) ? OTHERS[word] : undefined)
    // A pronoun before "und" or a comma may be just one part of a longer subject, as in "er und
    // ich gehen", and its own person then says nothing about the verb.
    if (!wanted || s.tokens[at].text === 'Sie' && !opens(s, at) || COORDINATE.test(s.low[at + 1] ?? '') || s.low[at + 1] === ',') continue
    // "Sie sagte Du zu ihm."
    if (/^(?:Du|Ich|Wir|Man|Er)$/.test(s.tokens[at].text) && !opens(s, at) && s.tokens.slice(s.from[at], s.to[at]).some(token => hasLemma(token, /^(?:sagen|denken|flüstern|schreiben|rufen)$/))) continue
    // The half runs from start up to but not including end, so end - 1 is its last word.
    const [start, end] = half(s, at)
    const shown = s.tokens[at].text

    // "Du ist", "und er gehen nach Hause"
    const beside = at + (/^(?:selbst|aber|jedoch|beide|alle|allein|also)$/.test(s.low[at + 1] ?? '') ? 2 : 1)
    // In "Mein Bruder und er gehen" the pronoun opens the second half, but no sure verb has come
    // before it. It is then part of a joint subject and a plural verb is right.
    const joined = at === start && at > s.from[at] + 1 && !s.finite.slice(half(s, at - 2)[0], at).includes(SURE)
    if ((fresh(s, at) || FRONT.test(s.low[at - 1])) && !joined && beside < end && verbal(s, beside)) {
      // "dass du den Brief gelesen hast und ihn behältst", "Ihr war kalt": no subjects
      if (!sure && COORDINATE.test(s.low[at - 1]) && Object.keys(SUBJECTS).some(who => s.low.slice(s.from[at], at).includes(who) && fits(s.tokens[beside], SUBJECTS[who]))) continue
      // "Ihr fiel auf, dass er hinkte", "Ihr schwindelte": to her, for what happens so has no other subject
      if (word === 'ihr' && persons(s.tokens[beside]).has('3:SIN') || word === 'ihr' && (/^(?:fällt|missfällt)$/.test(s.low[beside]) || HAPPENS.test(s.low[beside]) && !s.low.slice(beside + 1, end).some(one => /^(?:ins|nach|zu|im|aus)$/.test(one)))) continue
      if (word === 'ihr' && /^(?:war|ist|wurde|wird|ward|wäre|würde)$/.test(s.low[beside]) && (beside + 1 >= end || s.low.slice(beside + 1, end).some((one, no) => is(s, beside + 1 + no, BARE | PARTICIPLE) || /^(?:nach|zum|zumute|als|wohl|bang|bange|angst|elend|lieber|recht|klar|egal)$/.test(one)))) continue
      // "Es kommen Gäste" is correct, since the noun behind sets the number; that is why "es"
      // tolerates any plural form here.
      if (!fits(s.tokens[beside], wanted) && !(word === 'es' && [...persons(s.tokens[beside])].some(one => one.endsWith('PLU'))) && !ancient(s.tokens[beside])) {
        const other = s.finite.slice(beside + 1, end).some(one => one === SURE)
        const open = is(s, beside, INFINITIVE | PARTICIPLE)
        // "zwei Tassen, beide benutzt"
        if (!sure && is(s, beside, PARTICIPLE) && /^(?:alle|beide|viele|einige|manche)$/.test(word)) continue
        if (open && /^(?:keiner|niemand|jemand|jeder)$/.test(word) && beside + 1 < s.to[at]) continue
        // A form that may be an infinitive or participle is weak proof. The less certain pronouns
        // must then open the clause and be on this list, and a clause that ends at a comma needs a
        // form that can be finite at all.
        if (open && (!sure && (!opens(s, at) || !/^(?:sie|es|ihr|alle|beide|viele|keiner|niemand|jemand|jeder)$/.test(word)) || s.tokens[s.to[at]]?.text === ',' && !s.finite[beside])) continue
        // What the verb could agree with instead must be in its number.
        const numbers = [...persons(s.tokens[beside])]
        // "Alle kennt der Wirt": "alle" is the object, and the singular verb agrees with the noun
        // behind it. So for the uncertain pronouns, a subject further on in a number the verb does
        // have clears the verb.
        const alone = sure || !(numbers.some(one => /SIN/.test(one)) && subjectIn(s, beside + 1, end, 'SIN')) && !(numbers.some(one => /PLU/.test(one)) && subjectIn(s, beside + 1, end, 'PLU'))
        // "Du gehen?" may be a deliberate bare infinitive, so open forms are left alone in
        // questions and exclamations, and also where another word can be the finite verb.
        if (alone && !other && !(open && (asking || !s.finite[beside] && s.finite.some(Boolean)))) put(beside, wanted, shown)
      }
      continue
    }
    // "Draußen wurden es hell."
    if (word === 'es' && at - 1 > start && hasLemma(s.tokens[at - 1], /^(?:werden|regnen|schneien|dämmern)$/) && is(s, end - 1, BARE) && s.finite[at - 1] === SURE && only(s, at - 1, VERBAL) && !is(s, at - 1, INFINITIVE) && [...persons(s.tokens[at - 1])].every(one => /PLU/.test(one)) && !subjectIn(s, start, at - 1, 'PLU') && !subjectIn(s, at + 1, end, 'PLU')) {
      // No plural subject was found on either side within the half, so "es" is what the verb in
      // front must follow.
      put(at - 1, wanted, shown)
      continue
    }
    // "Warum lachst ihr?"
    if (word === 'ihr' && !leavesOutYou(s, at - 1) && s.finite[at - 1] === SURE && only(s, at - 1, VERBAL) && !phrase(s, at) && !fits(s.tokens[at - 1], wanted) && [...persons(s.tokens[at - 1])].every(one => one === '2:SIN') && !s.low.includes('du')) {
      // The verb can be nothing but the form for "du", and "du" occurs nowhere in the sentence, so
      // "ihr" is taken as the subject and "lachst" is changed to "lacht".
      put(at - 1, wanted, shown)
      continue
    }
    if (!sure) {
      // "ihr" is also "her", as owner or as receiver. It counts as the subject behind a
      // conjunction only if it forms no agreeing noun phrase and no other subject follows. The
      // test on three words lets "wenn ihr Zeit haben" through: "ihr" at 4, "haben" at 6, end at
      // 7.
      if (!opens(s, at) && CONJUNCTION.test(s.low[at - 1]) && word === 'ihr' && (!phrase(s, at) || phrase(s, at)!.kinds?.size === 0) && (s.low[end - 1] === 'haben' && end - at === 3 || !subjectIn(s, at + 1, end, 'SIN') && !subjectIn(s, at + 1, end, 'PLU'))) ending(s, at, end, wanted, shown, put)
      continue
    }

    // "Gestern hast er", "Bist er da?"
    if (at - 1 >= start && s.finite[at - 1] === SURE && only(s, at - 1, VERBAL)) {
      // If the verb behind the pronoun already fits, the one in front belongs to something else.
      // An earlier subject pronoun or sure verb in the same half, collected in "before", speaks
      // against it in the same way.
      const next = s.finite[at + 1] === SURE && fits(s.tokens[at + 1], wanted)
      let before = false
      for (let place = start; place < at - 1; place++) before ||= Object.hasOwn(SUBJECTS, s.low[place]) || s.finite[place] === SURE
      // "Geh du vor" is an order and not a wrong "gehst du", so a form that can be a singular
      // imperative is not held against the pronoun.
      const request = (/^(?:ich|du)$/.test(word) || at === 2) && s.tokens[at - 1].readings.some(({ tag }) => tag?.includes('IMP:SIN'))
      if (!fits(s.tokens[at - 1], wanted) && !request && !ancient(s.tokens[at - 1]) && !next && !before && !(/^(?:wie|wer)$/.test(s.low[at - 2]) || isMark(s.tokens[at - 2]) && at - 2 > 0 && s.tokens[at - 2].text !== ',')) put(at - 1, wanted, shown)
      continue
    }
    // Reached when no sure verb stands next to the pronoun; behind a subordinating word it is then
    // sought at the end of the clause.
    if (!opens(s, at) && HEAD.test(s.low[at - 1])) ending(s, at, end, wanted, shown, put)
  }
}

/** "dass du nicht mitkommen will": the verb stands at the end. */
function ending(s: Sentence, at: number, end: number, wanted: string, shown: string, put: Put): void {
  const head = at - 1
  // The word before the pronoun has to be a real clause opener: first in its clause, behind a
  // clause that already had a finite verb, or behind a preposition as in "mit dem er".
  if (!(head === s.from[at] || s.finite.slice(s.from[at], head).some(Boolean) || is(s, head - 1, PREPOSITION))) return
  const verbs: number[] = []
  for (let place = at + 1; place < end; place++) if (is(s, place, FINITE) && only(s, place, VERBAL) && s.finite[place]) verbs.push(place)
  // Exactly one candidate may remain, and it must be the last word of the half. The loop above
  // passes over words that are not purely verbal, so a sure verb among those is caught here by the
  // separate look at s.finite.
  if (verbs.length !== 1 || verbs[0] !== end - 1 || s.finite.slice(at + 1, verbs[0]).includes(SURE)) return
  // "wenn ich, so schnell es geht", "wenn ich nur wüsste was das ist"
  for (let place = at + 1; place < verbs[0]; place++) if (HEAD.test(s.low[place]) && /^(?:ich|du|er|es|das|wir)$/.test(s.low[place + 1]) || s.low[place] === 'so' && /^(?:ich|du|er|es|wir)$/.test(s.low[place + 2])) return
  const [verb] = verbs
  // "weil ihr schlecht wird": to her
  if (s.low[at] === 'ihr' && persons(s.tokens[verb]).has('3:SIN')) return
  if (fits(s.tokens[verb], wanted) || ancient(s.tokens[verb])) return
  // A possible infinitive may just be an unfinished verb group, and a possible participle is
  // always left alone. What remains must be followed by a closing sign. Behind a comma a sure verb
  // has to come next, as in "Wenn er kommen, gehe ich", which shows that the subordinate clause is
  // over.
  if (is(s, verb, INFINITIVE | PARTICIPLE) && (s.finite[verb] !== SURE && end !== s.to[at] || !/^[.!?,]$/.test(s.tokens[end]?.text ?? '.') || s.tokens[end]?.text === ',' && (!s.finite[verb] || /^(?:aber|nicht|sondern|statt|um|und|oder|ja|geschweige|sogar|auch)$/.test(s.low[end + 1] ?? '') || s.finite[end + 1] !== SURE) || is(s, verb, PARTICIPLE))) return
  put(verb, wanted, shown)
}

/** Subjects that are nouns, in front of their verb or right behind it. */
function nouns(s: Sentence, put: Put): void {
  // "Wo bist meine Tasche?": what only "du" or "ich" can do
  for (let at = 2; at < s.tokens.length; at++) {
    if (s.finite[at] !== SURE || !only(s, at, VERBAL) || is(s, at, REQUEST)) continue
    const [from] = half(s, at)
    const numbers = persons(s.tokens[at])
    const speaker = [...numbers].every(one => one === '2:SIN') ? 'du' : /^(?:bin|habe)$/.test(s.low[at]) ? 'ich' : null
    // The search for "du" or "ich" starts three tokens before the clause, but not before token 1,
    // because the pronoun may stand just across the border and be the true subject.
    const subject = speaker && !s.low.slice(s.from[at] - 3 > 0 ? s.from[at] - 3 : 1, s.to[at]).includes(speaker) ? phrase(s, at + 1) ?? null : null
    // The noun phrase must allow the nominative and nothing beyond nominative or accusative, and a
    // question word or adverb must open the half. That way the phrase behind the verb is likely
    // its subject.
    if (!subject?.det || speaker === 'ich' && s.low[at] === 'habe' || !allKinds(subject.kinds, /^(?:NOM|AKK)/) || !hasKind(subject.kinds, /^NOM/) || from === at || !/^(?:wo|wie|was|wann|warum|hier|da|dort|heute|gestern|jetzt|dann)$/.test(s.low[from])) continue
    put(at, hasKind(subject.kinds, /^NOM\/SIN/) ? '3:SIN' : '3:PLU', s.tokens.slice(subject.from, subject.noun + 1).map(word => word.text).join(' '))
  }
  // "Es waren einmal eine Prinzessin."
  for (let at = 1; at + 2 < s.tokens.length; at++) {
    if (s.low[at] !== 'es' || !opens(s, at) || s.finite[at + 1] !== SURE || !only(s, at + 1, VERBAL) || persons(s.tokens[at + 1]).has('3:SIN') || !persons(s.tokens[at + 1]).has('3:PLU')) continue
    let place = at + 2
    // Steps over fillers to the noun phrase. Past the last token the lookup gives an empty string,
    // which ends the loop.
    while (/^(?:einmal|mal|noch|auch|da|dort|hier|nur|dann)$/.test(s.low[place] ?? '')) place++
    const one = phrase(s, place)
    // A singular phrase is not enough: "Es waren eine Prinzessin und ein Prinz" is right. So a
    // coordination, a later plural subject, a noun in MANY or a comma that may continue the list
    // all prevent the finding.
    if (one?.det && /^(?:k?eine?|der|das)$/.test(one.det.text) && allKinds(one.kinds, /\/SIN\//) && hasKind(one.kinds, /^NOM/) && !MANY.test(s.tokens[one.noun].text) && !s.low.slice(place, s.to[at]).some(word => COORDINATE.test(word)) && !subjectIn(s, one.noun + 1, s.to[at], 'PLU') && s.tokens[s.to[at]]?.text !== ',') put(at + 1, '3:SIN', told(s, one))
  }
  // "Wo seid meine Schuhe?"
  for (let at = 2; at < s.tokens.length; at++) {
    // "seid" needs "ihr"; if that is missing from the whole sentence, the phrase behind the verb
    // is tried as the subject.
    const many = s.low[at] === 'seid' && !s.low.includes('ihr') ? phrase(s, at + 1) : null
    if (many?.det && hasKind(many.kinds, /^NOM/)) put(at, hasKind(many.kinds, /^NOM\/SIN/) ? '3:SIN' : '3:PLU', told(s, many))
  }
  // "Das sind nicht mein Problem."
  for (let at = 1; at + 2 < s.tokens.length; at++) {
    if (!/^(?:das|dies)$/.test(s.low[at]) || !fresh(s, at) || !/^(?:sind|waren)$/.test(s.low[at + 1])) continue
    let place = at + 2
    while (/^(?:nicht|doch|ja|auch|nur|wirklich|leider|immer|noch|wohl|aber)$/.test(s.low[place] ?? '')) place++
    // "Das sind alles Lügen."
    const one = s.low[place] === 'alles' ? null : phrase(s, place)
    // The phrase has to reach the end of the clause and a full stop, question or exclamation mark,
    // so a list that goes on and makes the plural right is not touched. The message names "Das",
    // not the phrase.
    if (one?.det && allKinds(one.kinds, /\/SIN\//) && one.noun + 1 >= s.to[at] && /^[.!?]$/.test(s.tokens[s.to[at]]?.text ?? '')) put(at + 1, '3:SIN', s.tokens[at].text)
  }
  for (let start = 1; start < s.tokens.length; start++) {
    // "…, doch von den Bäumen tropfte Wasser": a main clause behind its conjunction
    const led = start > 2 && /^(?:und|aber|doch|denn)$/.test(s.low[start - 1]) && s.tokens[start - 2].text === ',' && ![...s.clauses.values()].some(verb => verb >= start && verb + 1 >= s.to[start])
    // Clauses behind a comma are passed over because their verb order is uncertain, except when
    // "led" has recognised a main clause behind its conjunction.
    if (isMark(s.tokens[start]) || !led && (!fresh(s, start) || s.tokens[start - 1].text === ',' && start > 1)) continue
    const [, end] = half(s, start)
    // "wo er eine Seite liest, aber alle Bilder ansieht"
    const whole = led ? phrase(s, start) : null
    // Just one word, the verb, is left behind the phrase. The subject may then be shared with the
    // clause before, and the phrase its object.
    if (whole && whole.noun + 2 >= s.to[start] && hasKind(whole.kinds, /^AKK/)) continue
    // "Ein paar Vögel saß auf dem Draht."
    const few = s.low[start] === 'ein' && s.tokens[start + 1]?.text === 'paar' ? phrase(s, start + 2) : null
    // With "Ein" at 1, "paar" at 2 and "Vögel" at 3, the verb is expected at 4. Zero stands for
    // "no such phrase" and is not used as an index, since "few" is tested first.
    const sat = few ? few.noun + 1 : 0
    if (few && sat < end && verbal(s, sat) && persons(s.tokens[sat]).has('3:SIN') && !persons(s.tokens[sat]).has('3:PLU') && !subjectIn(s, sat + 1, end, 'SIN')) put(sat, '3:PLU', `ein paar ${s.tokens[few.noun].text}`)
    const subject = phrase(s, start)
    // "Er und seine Schwester wohnt", "Keiner der Gäste haben"
    const other = /^(?:er|sie|ich)$/.test(s.low[start]) && s.low[start + 1] === 'und' ? phrase(s, start + 2) : null
    if (other?.det && hasKind(other.kinds, /^NOM/)) {
      const verb = other.noun + 1
      // If the phrase ends the sentence there is no token behind it, and token 0 merely keeps
      // persons() supplied. The test of s.finite[verb] then fails, so nothing is reported.
      const numbers = persons(s.tokens[verb] ?? s.tokens[0])
      if (s.finite[verb] === SURE && only(s, verb, VERBAL) && numbers.has('3:SIN') && !numbers.has('3:PLU') && !subjectIn(s, verb + 1, s.to[verb], 'SIN')) put(verb, s.low[start] === 'ich' ? '1:PLU' : '3:PLU', `${s.tokens[start].text} und ${s.tokens.slice(other.from, other.noun + 1).map(word => word.text).join(' ')}`)
    }
    if (/^(?:keiner|keine|keines|einer|eine|eines|jeder|jede|jedes|niemand|wer)$/.test(s.low[start]) && !subject) {
      // "Keiner der Gäste" takes a genitive plural right behind, "Keiner von den Gästen" a dative
      // plural after "von". In "Keiner von uns haben" the words stand at 1, 2 and 3, so "of" is 3
      // and the verb is at 4.
      const of = s.low[start + 1] === 'von' ? start + 2 : start + 1
      const many = phrase(s, of)
      const verb = of > start + 1 && /^(?:uns|euch|ihnen|denen)$/.test(s.low[of]) ? of + 1 : many?.det && hasKind(many.kinds, of > start + 1 ? /^DAT\/PLU/ : /^GEN\/PLU/) ? many.noun + 1 : 0
      if (verb && verb < end && verbal(s, verb) && persons(s.tokens[verb]).has('3:PLU') && !persons(s.tokens[verb]).has('3:SIN') && !s.finite.slice(verb + 1, end).includes(SURE) && !subjectIn(s, verb + 1, end, 'PLU')) put(verb, '3:SIN', s.tokens[start].text)
    }
    // "Sie lachte beide."
    if (s.low[start] === 'sie' && s.finite[start + 1] === SURE && /^(?:beide|alle)$/.test(s.low[start + 2] ?? '') && start + 3 >= end && !persons(s.tokens[start + 1]).has('3:PLU')) put(start + 1, '3:PLU', s.tokens[start].text)
    if (subject) front(s, start, subject.noun + 1, subject, end, put)
    // Runs even when front() has looked at the same clause, since an opening like "heute" or "auf
    // dem Tisch" puts the subject behind the verb.
    behind(s, start, end, put)
  }
}

/** What may happen to her without a subject of its own. */
const HAPPENS = /^(?:(?:schwindel|grau|graus|schauder|träum|dämmer|ekel|bang|schwan|deuch|dünk)te?|fiel|schien|kam|ging|lag|tat|stand|blieb|gelang|gefiel|schmeckte|reichte|genügte|fehlte|half|entging)$/

/**
 * A pronoun directly behind the verb is probably its subject, which makes the phrase in front the
 * object: "Die Bücher liest sie."
 */
const SUBJECT_BEHIND = /^(?:ich|du|er|sie|es|wir|ihr|man|'?s)$/

/**
 * Checks a noun phrase in front of its verb. "from" is the token right behind the phrase; "verb"
 * starts there and is moved past attributes. Joint subjects are settled first and return, since
 * the number of their first noun says nothing about the verb.
 */
function front(s: Sentence, start: number, from: number, subject: NonNullable<ReturnType<typeof phrase>>, end: number, put: Put): void {
  let verb = from
  const shown = s.tokens.slice(subject.from, subject.noun + 1).map(word => word.text).join(' ')
  // "Peter und Anna kommt"
  if (start === 1 && !subject.det && s.low[verb] === 'und' && is(s, verb - 1, NAME) && is(s, verb + 1, NAME) && s.finite[verb + 2] === SURE && only(s, verb + 2, VERBAL)) {
    const numbers = persons(s.tokens[verb + 2])
    // With "Peter" at 1, "und" at 2 and "Anna" at 3, verb is 2 and the real verb is at 4. A
    // singular subject further on would make the two names objects.
    if (numbers.has('3:SIN') && !numbers.has('3:PLU') && !subjectIn(s, verb + 3, s.to[verb], 'SIN')) put(verb + 2, '3:PLU', `${shown} und ${s.tokens[verb + 1].text}`)
    return
  }
  // "Mein Bruder und ich geht"
  if (COORDINATE.test(s.low[verb] ?? '') && subject.det) {
    const self = /^(?:ich|wir)$/.test(s.low[verb + 1] ?? '') ? '1:PLU' : /^(?:er|sie)$/.test(s.low[verb + 1] ?? '') ? '3:PLU' : null
    // "Jeder Mann und jede Frau weiß" keeps the singular in spite of the "und".
    if (/^jede/.test(s.low[subject.from]) && /^jede/.test(s.low[verb + 1] ?? '')) return
    const other = self ? null : phrase(s, verb + 1)
    // Index of the last word of the joint subject, or 0 if the second part is not a phrase that
    // can be nominative.
    const last = self ? verb + 1 : other?.det && hasKind(other.kinds, /^NOM/) && subject.kinds && hasKind(subject.kinds, /^NOM/) ? other.noun : 0
    if (!last || !hasKind(subject.kinds, /^NOM/)) return
    const place = last + 1
    const [, stop] = half(s, place)
    // "geht" belongs to "er" and to "ihr", so a 2:PLU reading does not count as the plural that is
    // wanted. Two nouns need the start of the sentence and LIVING on both sides; "ich" or "er" as
    // the second part is proof enough.
    if (place < s.to[place] && s.finite[place] === SURE && only(s, place, VERBAL) && ![...persons(s.tokens[place])].some(one => one.endsWith('PLU') && one !== '2:PLU')
      && !subjectIn(s, place + 1, stop, 'SIN') && (self || start === 1 && LIVING.test(s.tokens[subject.noun].text) && LIVING.test(s.tokens[last].text))) put(place, self ?? '3:PLU', `${shown} und ${s.tokens[last].text}`)
    return
  }
  // "Die Farbe der Häuser", "Die Blumen im Garten"
  for (let more = 0; more < 2 && verb < end && !s.finite[verb]; more++) {
    if (s.low[verb] === 'von' && /^(?:gegenüber|nebenan|oben|unten|hier|dort|drüben|früher|heute|gestern)$/.test(s.low[verb + 1] ?? '')) { verb += 2; continue }
    const attribute = phrase(s, is(s, verb, PREPOSITION) ? verb + 1 : verb)
    // Without a preposition, only a phrase with a determiner that can be genitive is skipped, like
    // "der Häuser" in "Die Farbe der Häuser". Skipping anything else could pass over the object
    // and reach a wrong verb.
    if (!attribute || !is(s, verb, PREPOSITION) && !(attribute.det && allKinds(attribute.kinds, /^(?:GEN|DAT)/) && hasKind(attribute.kinds, /^GEN/))) break
    verb = attribute.noun + 1
  }
  if (verb >= end || !verbal(s, verb) || !subject.kinds || !subject.det && !/^\p{Lu}/u.test(s.tokens[subject.from].text)) return
  const nominative = new Set([...subject.kinds].filter(kind => kind.startsWith('NOM')))
  const numbers = persons(s.tokens[verb])
  // "Die Geheimnisse darf und kann man nicht verraten."
  if (COORDINATE.test(s.low[verb + 1] ?? '') && subjectIn(s, verb + 2, s.to[verb], 'SIN')) return
  if (ancient(s.tokens[verb]) || SUBJECT_BEHIND.test(s.low[verb + 1] ?? '') || s.low[subject.from] === 'ihr' && numbers.has('2:PLU')) return
  // "Die Zwiebel schälen und würfeln."
  if (is(s, verb, INFINITIVE | PARTICIPLE) && (s.tokens[s.to[verb]]?.text !== '.' || hasKind(subject.kinds, /^AKK/) && verb + 1 === end || is(s, verb + 1, INFINITIVE) || s.finite.slice(end).includes(SURE))) return
  // "Falken nickte.": alone, most plurals are somebody's name as well.
  if (!subject.det && !subject.adjs.length && !PEOPLE.test(s.tokens[subject.noun].text)) return
  const singular = numbers.has('3:SIN')
  const plural = numbers.has('3:PLU')
  // "Ein lauter Knall ließen alle auffahren": nothing else than the subject
  if (allKinds(subject.kinds, /^NOM\/SIN\/MAS/) && subject.det && subject.adjs.length && plural && !singular && !is(s, verb, INFINITIVE) && !MANY.test(s.tokens[subject.noun].text) && verb === subject.noun + 1) {
    put(verb, '3:SIN', shown)
    return
  }
  // With no nominative reading the phrase cannot be the subject, and a second sure verb in the
  // half leaves open which one it belongs to.
  if (!nominative.size || s.finite.slice(verb + 1, end).some(one => one === SURE)) return
  // A verb that is 2:PLU but not 3:SIN is left alone here. A singular subject behind the verb
  // normally makes the plural phrase an object, unless doers() or equates() decides otherwise.
  if (allKinds(nominative, /PLU/) && !plural && (singular || !numbers.has('2:PLU')) && (!subjectIn(s, verb + 1, end, 'SIN') || doers(s, subject.noun, verb, end) || equates(s, subject, verb))) put(verb, '3:PLU', shown)
  else if (allKinds(nominative, /SIN/) && !singular && !MANY.test(s.tokens[subject.noun].text) && subject.det && (!subjectIn(s, verb + 1, end, 'PLU') || doer(s, subject.noun, verb, end)) && !/^[?!]$/.test(s.tokens.at(-1)?.text ?? '')) {
    // "Mein Lieblingsessen sind Nudeln": with these verbs the plural may come from the noun
    // behind.
    const equal = hasLemma(s.tokens[verb], /^(?:sein|bleiben|werden)$/) ? phrase(s, verb + 1) : null
    if (equal && hasKind(equal.kinds, /PLU/)) return
    put(verb, '3:SIN', shown)
  }
}

/** "Auf dem Tisch liegt zwei Bücher." */
function behind(s: Sentence, start: number, end: number, put: Put): void {
  let verb = start
  // Stops at the first word that can be finite. In "Auf dem Tisch liegt zwei Bücher" that is token
  // 4; if it is the opening word itself, nothing stands in front and the next line leaves.
  while (verb < end && !s.finite[verb]) verb++
  if (verb === start || verb >= end || s.finite[verb] !== SURE || !verbal(s, verb) || !is(s, start, PREPOSITION) && !/^(?:mir|dir|ihm|ihr|ihnen|uns|euch|herein|heraus|hinaus|hinein|herunter|hinterher|gestern|heute|morgen|hier|dort|draußen|drinnen|drüben|oben|unten|hinten|vorn|vorne|früher|damals|manchmal|oft|nachts|abends|morgens|überall|plötzlich|bald|endlich|jetzt|nun|da|dann|langsam|leise|schnell|irgendwo|irgendwann|immer|daneben|dahinter|davor|darunter|darüber|dazwischen)$/.test(s.low[start]) || s.tokens[verb].text.endsWith('e') && is(s, verb, REQUEST)) return
  if (s.low[start] === 'ihr' && persons(s.tokens[verb]).has('2:PLU')) return
  // A subject in front in the verb's own number means that the verb already has its partner. An
  // opening "ihr" or "ihnen" is left out of the search, since here it is a dative. Otherwise
  // inverted() judges what stands behind the verb.
  if (!subjectIn(s, /^(?:ihr|ihnen)$/.test(s.low[start]) ? start + 1 : start, verb, persons(s.tokens[verb]).has('3:SIN') ? 'SIN' : 'PLU')) inverted(s, verb, put)
}
