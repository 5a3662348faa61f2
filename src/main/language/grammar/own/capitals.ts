/*
 * Finds words whose first letter doesn't fit their part in the sentence and proposes the same word
 * with the other kind of letter. Three passes read one sentence without changing it: the first
 * raises verbs, adjectives and times of day that stand where a noun belongs, the other two lower
 * capitals inside the sentence. They work from the readings of the tokens, from how surely a word
 * is the finite verb, and from the bounds of clause and half, and ask the dictionary where the
 * changed spelling would be another word. Words marked immune are left alone, and the many guards
 * let doubtful cases pass.
 */
import { quoted } from '../../../../common/germandialect'
import type { Finding } from '../../../../common/records'
import type { Speaker } from '../../types'
import { common } from './agreement'
import { doneHere, standsAlone } from './doubts'
import { phrase } from './phrases'
import { capitalised } from './texts'
import {
  ADVERB, ARTICLE, BARE, DECLINED, FINITE, INFINITIVE, NAME, NOMINAL, NOUN, NUMBER, PARTICIPLE, PERSON, POSSESSIVE, PREPOSITION, PRONOUN, SURE, UNKNOWN, half, hasLemma, is, isMark, only, opens, type Sentence,
} from './sentence'

// Capital letters that a word has by what it does in its sentence: "beim Lesen", "etwas Schönes", and none in "sie war müde".

const LARGE = 'CALVENOR_NOMEN'
const SMALL = 'CALVENOR_KLEINSCHREIBUNG'

/**
 * Findings come pass by pass, not in the order of the text. The two lowering passes can't report
 * the same word: adjectives needs a capital noun behind the word, while smalls needs a small word
 * there or at least passes over one followed by a capital.
 */
export function capitals(s: Sentence, speaker: Speaker): Finding[] {
  return [...nouns(s, speaker), ...adjectives(s, speaker), ...smalls(s, speaker)]
}

/**
 * The whole word must be small letters here, while large looks at the first letter alone.
 * Punctuation, figures and places beyond the end are neither, so "not small" doesn't mean "large".
 */
const small = (s: Sentence, at: number): boolean => /^\p{Ll}+$/u.test(s.tokens[at]?.text ?? '')
const large = (s: Sentence, at: number): boolean => /^\p{Lu}/u.test(s.tokens[at]?.text ?? '')

/**
 * Prepositions with an article inside them. "zur" is absent because a verb used as a noun is
 * neuter.
 */
const CONTRACTED = /^(?:beim|zum|vom|im|am|ans|ins|aufs|fürs|durchs|übers)$/
/**
 * Possessives in the forms that can stand before a neuter noun. Plain "ihr" is left out because it
 * may be a pronoun as well; further down it has rules of its own with stricter conditions.
 */
const OWNER = /^(?:mein|dein|sein|unser|euer|kein|(?:mein|dein|sein|ihr|unser|eur)em|(?:mein|dein|sein|ihr|unser|eur)es)$/
/** "am besten", "zum anderen": nothing of the verb behind them. */
const OWN_PHRASE = /sten$|^(?:anderen|einen|ersten|zweiten|dritten|letzten|einzelnen)$/
/**
 * Behind these an adjective in -es stands for a noun. "alles" is missing because it takes the
 * ending -e and is handled separately.
 */
const SOME = /^(?:etwas|nichts|allerlei|viel|wenig|irgendetwas|irgendwas|was|genug|mancherlei|vielerlei)$/
/** Adjectives with an ending that are no nouns behind "etwas". */
const NO_NOUN = /^(?:ander|weiter|solch|einzig|beid|eigen|dies|jen|manch|viel|wenig|all|kein|ein|mein|dein|sein|welch|jed|unser|ihr|derartig)(?:es|e)$/
/**
 * Keyed by the contraction in front. The second word gets its capital only if it stands for
 * itself: "im freien" is raised, "im freien Fall" is not.
 */
const PHRASES: Record<string, RegExp> = {
  im: /^(?:dunkeln|freien|grünen|nachhinein|voraus|vorhinein|trockenen|ungewissen|unklaren|stillen|geheimen)$/,
  ins: /^(?:reine|freie|schwarze|blaue|leere|lächerliche|unendliche|endlose)$/,
}

/**
 * A day may be named directly behind one of these, or with one word of NEXT_DAYS between. In "am
 * nächsten morgen" the loop has to reach "nächsten", see "am" in front of it, and then look one
 * place on.
 */
const DAYS = /^(?:am|gegen|eines|diesem|jenem|jeden|guten|ganzen)$/
const NEXT_DAYS = /^(?:nächsten|anderen|andern|folgenden|selben|gleichen|frühen|späten)$/

/**
 * Here `at` is mostly the word that calls for a noun, and the word reported stands behind it. What
 * follows decides: "sein bestes" is raised, but in "sein bestes Hemd" the helper leads sees a noun
 * and holds the capital back.
 */
function nouns(s: Sentence, { dict }: Speaker): Finding[] {
  const found: Finding[] = []
  const put = (at: number, message: string): void => {
    const { at: place, text, immune } = s.tokens[at]
    // "Sie wollte im helfen": "ihm" was meant.
    if (!immune && !s.mistaken.has(at - 1)) found.push({ at: place, length: text.length, message, replacements: [capitalised(text)], rule: LARGE })
  }
  /** Whether a noun or an adjective to one follows: then the word belongs to it. */
  const leads = (at: number): boolean => at < s.tokens.length && !isMark(s.tokens[at]) && (large(s, at) && is(s, at, NOUN | NOMINAL | NAME | UNKNOWN) && !is(s, at, PERSON)
    || is(s, at, DECLINED | NUMBER) && !is(s, at, ADVERB | PREPOSITION | FINITE | PRONOUN | ARTICLE | POSSESSIVE) && small(s, at))
  // Starting at 1 and stopping before the last token keeps both neighbours, at - 1 and at + 1,
  // inside the sentence. Looks further ahead need a check against `end` or a fallback of their
  // own.
  for (let at = 1; at < s.tokens.length - 1; at++) {
    const word = s.low[at]
    const end = s.to[at]
    // "im Großen und Ganzen"
    if (s.low.slice(at, at + 4).join(' ') === 'im großen und ganzen' && !s.old && small(s, at + 1)) { put(at + 1, 'In dieser festen Wendung wird das Wort großgeschrieben.'); put(at + 3, 'In dieser festen Wendung wird das Wort großgeschrieben.') }
    // "Am nächsten morgen", "eines morgens"
    const day = DAYS.test(word) || NEXT_DAYS.test(word) && DAYS.test(s.low[at - 1]) && small(s, at) ? at + 1 : end
    // When no day word stands in front, `day` equals `end` and the first test fails. "eines" asks
    // for "morgens", the others for "morgen". The look at the next word spares the adverb: in "am
    // morgen beginnenden Kurs" the declined "beginnenden" follows, so "morgen" stays small.
    if (day < end && s.low[day] === (word === 'eines' ? 'morgens' : 'morgen') && small(s, day) && !leads(day + 1)) { put(day, 'Hier ist „Morgen“ ein Nomen und wird großgeschrieben.'); continue }
    if (CONTRACTED.test(word)) {
      let noun = at + 1
      // Steps over adjectives between contraction and verb. In "beim langen warten" it moves from
      // "langen" to "warten" because an infinitive follows. Phrases such as "zum ersten" stay
      // where they are, since what comes behind them is a verb of its own.
      while (/^(?:beim|vom|zum)$/.test(word) && noun < end && is(s, noun, DECLINED) && small(s, noun) && is(s, noun + 1, INFINITIVE) && !OWN_PHRASE.test(s.low[noun])) noun++
      // The infinitive must have no reading as a declined adjective, adverb or possessive, and
      // nothing behind it that it could belong to. Where an adjective was stepped over and a
      // finite modal follows, the infinitive may depend on that modal, so it is left small.
      if (noun < end && small(s, noun) && is(s, noun, INFINITIVE) && !is(s, noun, DECLINED | ADVERB | POSSESSIVE) && !leads(noun + 1) && !(noun > at + 1 && s.finite[noun + 1] && hasLemma(s.tokens[noun + 1], MODAL)) && !(word === 'am' && noun + 1 < end && is(s, noun, BARE))) {
        put(noun, `Nach „${s.tokens[at].text}“ wird das Verb zum Nomen und großgeschrieben.`)
      } else if (!s.old && PHRASES[word]?.test(s.low[at + 1]) && small(s, at + 1) && !leads(at + 2) && !/^(?:und|oder|,)$/.test(s.low[at + 2] ?? '')) put(at + 1, 'In dieser festen Wendung wird das Wort großgeschrieben.')
      // "Am abend saßen sie am Feuer."
      else if (/^(?:abend|mittag|vormittag|nachmittag|montag|dienstag|mittwoch|donnerstag|freitag|samstag|sonntag)$/.test(s.low[at + 1]) && small(s, at + 1)) put(at + 1, 'Tageszeiten und Wochentage sind Nomen.')
      // Contractions end here whether something was found or not. The rules below are written for
      // separate articles, possessives and other words, and don't expect a preposition with the
      // article inside.
      continue
    }
    const next = at + 1
    // "Nach langem Suchen", "Angst vor dem Fliegen"
    const named = is(s, at - 1, PREPOSITION) && !opens(s, at) && (word === 'dem' || /em$/.test(word) && is(s, at, DECLINED) && !is(s, at, ARTICLE | PRONOUN))
    // "Was sollen wir mit dem machen?"
    const him = word === 'dem' && next + 1 >= end && s.tokens.slice(s.from[at], at).some((token, no) => s.finite[s.from[at] + no] > 0 && hasLemma(token, MODAL))
    // Two shapes are accepted. Either the infinitive closes the clause and a sure finite verb came
    // earlier, or the preposition opens the clause and the finite verb follows at once: in "Nach
    // langem suchen fand er ihn" the preposition is at 1, "suchen" at 3 and "fand" at 4. A comma
    // in front of the preposition points to a relative clause, "der Mann, mit dem", and stops the
    // rule.
    if (named && !him && next < end && small(s, next) && is(s, next, INFINITIVE) && !is(s, next, DECLINED | ADVERB | PARTICIPLE) && !leads(next + 1) && s.tokens[at - 2]?.text !== ','
      && !/^(?:können|müssen|dürfen|sollen|wollen|werden|lassen|haben|sein)$/.test(s.low[next]) && s.tokens[end]?.text !== ',' && (next + 1 >= end && s.finite.slice(s.from[at], at).includes(SURE) || s.finite[next + 1] === SURE && at - 1 === s.from[at])) put(next, 'Hier ist das Verb ein Nomen und wird großgeschrieben.')
    // "Der junge lief weg."
    if (/^(?:der|ein|dieser|kein|jeder|mein|sein)$/.test(word) && s.low[next] === 'junge' && small(s, next) && s.finite[next + 1] === SURE && next + 1 < end && !s.tokens.slice(1, at).some(({ text }) => /^(?:Mann|Hund|Herr|Wolf)/.test(text))) put(next, 'Hier ist „Junge“ ein Nomen und wird großgeschrieben.')
    // From here on the next word is known to be small and inside the clause, and the rules below
    // rely on that without asking again. A hyphen behind it means that it may be just the first
    // part of a longer word.
    if (next >= end || !small(s, next) || s.tokens[next + 1]?.text === '-') continue
    // Sentences marked old are passed over, because the spelling before the reform wrote "heute
    // abend" with a small letter.
    if (!s.old && /^(?:heute|gestern|morgen|vorgestern|übermorgen)$/.test(word) && /^(?:morgen|abend|mittag|nacht|vormittag|nachmittag)$/.test(s.low[next])) put(next, 'Tageszeiten hinter „heute“ oder „gestern“ sind Nomen.')
    if (OWNER.test(word) && is(s, next, INFINITIVE) && !is(s, next, DECLINED | ADVERB | POSSESSIVE | PARTICIPLE) && !leads(next + 1)) {
      // `no` counts from the start of the slice, so the start of the half has to be added again
      // before a token is read. Without it the modal would be looked for at the wrong place.
      const modal = s.finite.slice(...half(s, at)).some((sure, no) => sure && hasLemma(s.tokens[half(s, at)[0] + no], MODAL))
      // With a modal in the half, an infinitive at the end of the clause may be the modal's own
      // verb, and behind "sein" or "kein" it is doubtful anywhere. A preposition in front settles
      // it for the noun: "Er konnte mit seinem lachen" can't have "lachen" as its verb.
      if (!(modal && (next + 1 === end || /^(?:sein|kein)$/.test(word)) && !is(s, at - 1, PREPOSITION)) && s.low[at - 1] !== 'zu' && !/^(?:sein|können|müssen|dürfen|sollen|wollen|werden|lassen|haben)$/.test(s.low[next])) put(next, 'Hier ist das Verb ein Nomen und wird großgeschrieben.')
    }
    // "Er hat das Schwimmen nie gelernt."
    if (word === 'das' && at > 1 && !opens(s, at) && is(s, next, INFINITIVE) && !is(s, next, DECLINED | ADVERB | PARTICIPLE) && is(s, end - 1, PARTICIPLE) && !is(s, end - 1, FINITE | INFINITIVE) && s.finite.slice(s.from[at], at).includes(SURE) && next < end - 1) put(next, 'Hier ist das Verb ein Nomen und wird großgeschrieben.')
    // "Er konnte das Warten nicht mehr ertragen."
    if (word === 'das' && at > 1 && !opens(s, at) && is(s, next, INFINITIVE) && !is(s, next, DECLINED | ADVERB | PARTICIPLE) && next + 2 < end && /^(?:nicht|nie|kaum|gar|gut|endlich)$/.test(s.low[next + 1]) && is(s, end - 1, INFINITIVE) && small(s, end - 1) && s.finite.slice(s.from[at], at).includes(SURE)) put(next, 'Hier ist das Verb ein Nomen und wird großgeschrieben.')
    // "Nach dem Aufstehen trank er Kaffee."
    if (word === 'dem' && at === 2 && is(s, 1, PREPOSITION) && is(s, next, INFINITIVE) && !is(s, next, DECLINED | ADVERB) && s.finite[next + 1] === SURE) put(next, 'Hier ist das Verb ein Nomen und wird großgeschrieben.')
    // "ein ständiges Kommen", "Ihr Lachen steckte alle an."
    if (/^(?:ein|mein|dein|sein|ihr|unser|kein)$/.test(word) && /es$/.test(s.low[next]) && is(s, next, DECLINED) && small(s, next + 1) && next + 1 < end && is(s, next + 1, INFINITIVE) && !is(s, next + 1, DECLINED | ADVERB | PARTICIPLE | POSSESSIVE) && !leads(next + 2) && !doneHere(s, next + 1)) put(next + 1, 'Hier ist das Verb ein Nomen und wird großgeschrieben.')
    // The finite verb straight behind shows that both words are the subject: in "Ihr lachen
    // steckte alle an" it stands at 3. "ihr" as "you" would need its own verb at 2, which the
    // infinitive is not.
    if (word === 'ihr' && at === 1 && is(s, next, INFINITIVE) && !is(s, next, DECLINED) && s.finite[next + 1] === SURE && !/^(?:können|müssen|wollen|sollen|dürfen|haben|werden|sein)$/.test(s.low[next])) put(next, 'Hier ist das Verb ein Nomen und wird großgeschrieben.')
    if (/^(?:mein|dein|sein|ihr|unser|euer)$/.test(word) && s.low[next] === 'bestes' && !leads(next + 1)) put(next, 'Hier ist das Adjektiv ein Nomen und wird großgeschrieben.')
    // The verb separates the noun from the old adjective: "Sie hat angst" is raised, "Mir ist
    // angst" is not, as "sein" is not in the list. "bange" in the same half stops the rule because
    // of "jemandem angst und bange machen".
    if (s.low[next] === 'angst' && s.tokens.slice(...half(s, at)).some((token, no) => s.finite[half(s, at)[0] + no] > 0 && hasLemma(token, /^(?:haben|machen|bekommen|kriegen)$/)) && !s.low.slice(...half(s, at)).includes('bange')) put(next, 'Das Nomen wird großgeschrieben.')
    // "Das Schwimmen im See ist verboten."
    const place = word === 'das' && at === 1 && only(s, next, INFINITIVE | FINITE) && is(s, next, INFINITIVE) && is(s, next + 1, PREPOSITION) ? phrase(s, next + 2) : null
    // Skips from the preposition to the noun of its phrase and wants the verb right behind: "Das
    // schwimmen im See ist verboten" has "See" at 4 and "ist" at 5. The verb must be third person
    // singular, since a verb used as a noun is a singular subject, and more must follow in the
    // clause.
    if (place && s.finite[place.noun + 1] === SURE && s.tokens[place.noun + 1].readings.some(({ tag }) => /^VER:(?:AUX:|MOD:)?3:SIN/.test(tag ?? '')) && place.noun + 2 < end) put(next, 'Hier ist das Verb ein Nomen und wird großgeschrieben.')
    // "Das Warten machte sie müde."
    if (word === 'das' && at === 1 && is(s, next, INFINITIVE) && !is(s, next, DECLINED | ADVERB) && s.finite[next + 1] === SURE && !/^(?:haben|werden|müssen|können|sollen|wollen|dürfen|mögen|sein)$/.test(s.low[next])
      && !/^(?:kann|will|muss|soll|darf|möchte|wollte|konnte|musste|sollte|durfte|würde)$/.test(s.low[next + 1])) put(next, 'Hier ist das Verb ein Nomen und wird großgeschrieben.')
    // A quotation mark behind the word stops the rule, and so do adjectives like "anderes" in
    // NO_NOUN, which stay small behind "etwas".
    if (SOME.test(word) && !/^[„“”"»«‚‘'’]$/.test(s.tokens[next + 1]?.text ?? '') && /es$/.test(s.low[next]) && is(s, next, DECLINED) && !NO_NOUN.test(s.low[next]) && !leads(next + 1) && !is(s, next, ARTICLE | POSSESSIVE | PRONOUN)) {
      const more = s.low[next + 1] === ',' || s.low[next + 1] === 'und' || s.low[next + 1] === 'oder'
      // A comma or conjunction doesn't end the phrase if an adjective or noun follows it: in "viel
      // schönes, altes Holz" the look past the comma finds "altes", so "schönes" stays small.
      // "was" with a finite verb behind the adjective may open a clause of its own and is skipped.
      if (!(more && leads(next + 2)) && !(word === 'was' && s.finite[next + 1]) && !(word === 'viel' && !is(s, next, DECLINED))) put(next, `Nach „${s.tokens[at].text}“ wird das Adjektiv zum Nomen und großgeschrieben.`)
    }
    if (word === 'alles' && /e$/.test(s.low[next]) && /^(?:gute|liebe|schöne|böse|neue|weitere|mögliche|wichtige|andere)$/.test(s.low[next]) && s.low[next] !== 'andere' && !leads(next + 1) && !s.old) put(next, 'Nach „alles“ wird das Adjektiv zum Nomen und großgeschrieben.')
    // "Er will nur das Beste für uns."
    if (word === 'das' && at > 2 && !s.old && /^(?:beste|schlimmste|schönste|wichtigste|gute|böse)$/.test(s.low[next]) && /^(?:für|an|aus|in|im|von|daraus|was)?$/.test(next + 1 >= end ? '' : s.low[next + 1]) && s.finite.slice(s.from[at], at).includes(SURE) && !s.tokens.slice(s.from[at], at).some((token, no) => s.finite[s.from[at] + no] > 0 && hasLemma(token, /^sein$/)) && !s.tokens.slice(1, at).some(({ readings }) => readings.some(({ tag }) => /^SUB:\w+:SIN:NEU$/.test(tag ?? '')))) put(next, 'Hier ist das Adjektiv ein Nomen und wird großgeschrieben.')
    // "Das Schlimmste war die Stille.", "Das Schlimmste daran war die Stille."
    const verb = /^(?:daran|dabei|davon|darin)$/.test(s.low[next + 1]) ? next + 2 : next + 1
    // Superlatives and "einzige" may have any sure verb behind them, while words such as
    // "seltsame" and "ganze" need a form of "sein". With "daran" in between, the verb is looked
    // for one place later: "Das schlimmste daran war" has it at 4. A neuter plural shortly before
    // means that the word may pick one of those things, and then it stays small.
    if (word === 'das' && at === 1 && !s.old && /^(?:beste|schlimmste|schönste|wichtigste|einzige|dümmste|seltsame|komische|merkwürdige|lustige|traurige|ganze)$/.test(s.low[next]) && s.finite[verb] === SURE && (hasLemma(s.tokens[verb], /^sein$/) || /^(?:beste|schlimmste|schönste|wichtigste|dümmste|einzige)$/.test(s.low[next])) && !chosenFrom(s, dict)) {
      put(next, 'Hier ist das Adjektiv ein Nomen und wird großgeschrieben.')
    }
    // "auf die frage", "mein leben": a noun that as a small word is a verb
    const noun = capitalised(s.tokens[next].text)
    // The word must have no readings beyond the classes named here, and the place must call for a
    // noun: either a preposition stands before the article, or the article is a form from the
    // list. A comma before that preposition suggests a relative pronoun, as in "die Stadt, in
    // die", and rules the first way out.
    if ((is(s, at, PREPOSITION) ? false : is(s, at, ARTICLE | POSSESSIVE)) && !(is(s, at - 1, ARTICLE) && !is(s, at - 1, PREPOSITION)) && only(s, next, FINITE | 1 << 4 | ADVERB | 1 << 15) && word !== 'ihr' && (is(s, at - 1, PREPOSITION) && s.tokens[at - 2]?.text !== ',' || /^(?:eine|keine|meine|deine|seine|unsere|diese|einen|keinen|meinen|seinen|diesen|mein|dein)$/.test(word))
      && !standsAlone(s, at) && !leads(next + 1) && !is(s, next, DECLINED) && !/^(?:sein|haben|werden|einen|weinen|so|zu|sehr|hier|da|dort|nur|noch|nicht|ganz|auch|morgen|heute|fort)$/.test(s.low[next])) {
      // Declined adjectives and infinitives used as nouns don't count as evidence, since nearly
      // any verb or adjective could be raised on their account. What is left are nouns in their
      // own right.
      const readings = dict.lookup(noun).filter(({ tag }) => tag?.startsWith('SUB:') && !tag.startsWith('SUB:ADJ') && !tag.endsWith('INF'))
      const agrees = s.tokens[at].readings.some(({ tag }) => readings.some(reading => sameKind(tag, reading.tag)))
      // If the word could be the finite verb and the half has no other, it is needed as the verb:
      // "Für die suche ich Platz" would lose its only one.
      if (agrees && !(s.finite[next] && s.finite.slice(...half(s, at)).filter(Boolean).length === 1)) put(next, 'Das Nomen wird großgeschrieben.')
    }
  }
  return found
}
/** "Drei Kleider probierte sie an. Das schönste war zu teuer." */
const chosenFrom = ({ text, tokens }: Sentence, dict: Speaker['dict']): boolean =>
  (text.slice(Math.max(0, tokens[1].at - 150), tokens[1].at).match(/(?<!\p{L})\p{Lu}\p{Ll}+/gu) ?? []).some(word => dict.lookup(word).some(({ tag }) => /^SUB:\w+:PLU:NEU$/.test(tag ?? '')))

/**
 * "werden" belongs here because it takes a bare infinitive too: "Er wird schwimmen."
 */
const MODAL = /^(?:können|müssen|dürfen|sollen|wollen|mögen|werden)$/

/**
 * Compares case, number and gender as one piece, so NOM:SIN:FEM matches NOM:SIN:FEM but not
 * AKK:SIN:FEM. A missing tag, or one without all three parts, matches nothing, not even another of
 * its sort.
 */
const sameKind = (one: string | null, other: string | null): boolean => {
  const kind = /(NOM|AKK|DAT|GEN):(SIN|PLU):(MAS|FEM|NEU)/
  const [first, second] = [kind.exec(one ?? ''), kind.exec(other ?? '')]
  return first !== null && second !== null && first[0] === second[0]
}

/** Words that never have a capital inside a sentence, but for what letters and old titles do. */
const NEVER = /^(?:Er|Wir|Es|Man|Und|Oder|Aber|Nicht|Ist|War|Hat|Hatte|Sind|Wird|Wurde|Mit|Von|Der|Die|Das|Den|Dem|Ein|Auf|Für|Zu|Im|Am|Dass|Weil|Wenn|Als|Wie|Auch|Noch|Nur|Schon|Sehr|Dann|Doch|Immer|Mich|Mir|Ihm|Ihn|Sich|Uns|Hier|Dort|Jetzt|Heute|Gestern|Bald|Mein|Meine|Kein|Keine|Ich)$/
/**
 * What may stand between the verb and its adjective. Pronouns are among them for the order
 * "Gestern war er sehr müde".
 */
const DEGREE = /^(?:sehr|so|zu|ganz|nicht|schon|noch|immer|auch|wirklich|ziemlich|völlig|total|richtig|etwas|recht|nur|heute|wieder|sofort|einfach|gar|plötzlich|viel|doch|ja|aber|mir|ihm|ihr|dir|ihnen|uns|er|sie|es|ich|du|wir)$/
/**
 * Adjectives that serve as adverbs without an ending. Their readings are not all adverbs, so the
 * check on readings alone would miss them.
 */
const HOW = /^(?:schnell|langsam|leise|laut|plötzlich|ruhig|schlecht|vorsichtig|ganz|sofort|lange|spät|früh|allein|genau|gern|ewig|täglich|völlig|wirklich|wahrscheinlich|natürlich|endlich|ziemlich)$/
/**
 * Words that are good nouns too, yet may be lowered behind a verb like "sein".
 */
const COLOURS = /^(?:Blau|Rot|Grün|Gelb|Schwarz|Weiß|Braun|Grau|Rosa|Gut|Dunkel|Hell|Still|Tot|Schade|Fremd|Nackt|Laut|Hoch|Tief)$/

/** What has a name of its own next to never: "eine Schwarze Jacke". */
const THINGS = /^(?:Auto|Bett|Bluse|Buch|Decke|Fahrrad|Hemd|Hose|Jacke|Kaffee|Kleid|Koffer|Mantel|Mütze|Pullover|Rock|Schal|Schuhe|Socken|Sofa|Stiefel|Stuhl|Tasche|Tasse|Teller|Tisch|T-Shirt|Tür)$/
const LANGUAGES = /^(?:Deutsch|Englisch|Französisch|Italienisch|Spanisch|Russisch|Türkisch|Polnisch|Griechisch|Lateinisch)e[nr]?$/

/** "Die Deutsche Sprache" */
function adjectives(s: Sentence, { dict }: Speaker): Finding[] {
  return s.tokens.flatMap(({ text, at: place, immune }, at): Finding[] => {
    const noun = s.tokens[at + 1]?.text ?? ''
    const meant = at > 1 && at + 1 < s.to[at] && !immune && is(s, at - 1, ARTICLE | POSSESSIVE) && !is(s, at - 1, PERSON) && /^\p{Lu}\p{Ll}+e[nmrs]?$/u.test(text) && (THINGS.test(noun) || LANGUAGES.test(text) && /^(?:Sprache|Grammatik)$/.test(noun))
    // "Sie kaufte dem Jungen Schuhe."
    if (meant && (s.low[at - 1] === 'dem' && /^(?:Schuhe|Stiefel|Socken)$/.test(noun) || !common(s.tokens[at - 1], [{ ...s.tokens[at], readings: dict.lookup(text.toLowerCase()) }], s.tokens[at + 1]).size)) return []
    // The small spelling must have a declined reading as adjective or participle; one that is
    // merely predicative can't stand before a noun.
    if (!meant || !dict.lookup(text.toLowerCase()).some(({ tag }) => /^(?:ADJ|PA[12]):(?!PRD)/.test(tag ?? ''))) return []
    return [{ at: place, length: text.length, message: 'Dieses Adjektiv wird kleingeschrieben.', replacements: [text.toLowerCase()], rule: SMALL }]
  })
}

/**
 * First comes a narrow look at the verb behind the opening phrase, then a walk over the words. In
 * the walk fixed words are settled first and leave by continue, and the general checks form one
 * chain, so a word gets at most one finding there.
 */
function smalls(s: Sentence, { dict }: Speaker): Finding[] {
  const found: Finding[] = []
  // "Die Sonne Schien warm."
  const subject = phrase(s, 1)
  // Place 0 stands for "no such verb", as the first condition below treats it as false. A phrase
  // without an article or the like is not enough to go by.
  const verb = subject?.det ? subject.noun + 1 : 0
  if (verb && verb < s.to[1] && !s.finite.slice(1, s.to[1]).some(Boolean) && /^\p{Lu}\p{Ll}+$/u.test(s.tokens[verb].text) && small(s, verb + 1) && /^[.!?,]$/.test(s.tokens[s.to[1]]?.text ?? '')) {
    const { text, at, immune } = s.tokens[verb]
    const readings = dict.lookup(text.toLowerCase())
    // Every reading of the small spelling must be a verb and at least one in the third person, as
    // the subject is a noun. "Schien" passes so, and the clause gets the finite verb it lacked.
    if (!immune && readings.length && !is(s, verb, NOUN) && readings.every(({ tag }) => tag?.startsWith('VER')) && readings.some(({ tag }) => tag?.includes(':3:SIN') || tag?.includes(':3:PLU'))) found.push({ at, length: text.length, message: 'Das Verb wird kleingeschrieben.', replacements: [text.toLowerCase()], rule: SMALL })
  }
  // A poem written on without its lines, or a title: several such words in one sentence.
  const verse = s.tokens.filter(({ text }, at) => at > 1 && !opens(s, at) && NEVER.test(text)).length > 1
  for (let at = 2; at < s.tokens.length; at++) {
    const { text, at: place, immune } = s.tokens[at]
    // "Sie sagte, Dass sie kommt."
    if (!immune && !verse && s.tokens[at - 1].text === ',' && /^(?:Dass|Sondern|Obwohl|Bevor|Nachdem)$/.test(text) && !s.old && !/[\n\u2028]| {2}/.test(s.text.slice(s.tokens[at - 1].at, place))) {
      found.push({ at: place, length: text.length, message: 'Mitten im Satz wird dieses Wort kleingeschrieben.', replacements: [text.toLowerCase()], rule: SMALL })
      continue
    }
    // Normally the word before must be small, so words behind punctuation are passed over. Two
    // exceptions: a word from NEVER behind a plain noun in a finished sentence, "Er sah das Haus
    // Und ging.", and the second word behind an opening word that is no noun or name. A capital
    // behind the word suggests a title or name and ends the matter.
    if (immune || opens(s, at) || !/^\p{Lu}\p{Ll}+$/u.test(text) || !small(s, at - 1) && !(NEVER.test(text) && at > 3 && small(s, at + 1) && (small(s, at - 2) || at === 3) && /^[.!?]$/.test(s.tokens.at(-1)?.text ?? '') && is(s, at - 1, NOUN) && !is(s, at - 1, NAME | UNKNOWN)) && !(at === 2 && large(s, 1) && !is(s, 1, NOUN | NAME | UNKNOWN)) || large(s, at + 1)) continue
    // A line of verse begins with a capital, too.
    if (verse || /^Seit$/.test(text) || s.low[at - 1] === 'und' && large(s, at - 2) || s.low[at + 1] === 'und' && large(s, at + 2) || /[\n\u2028]| {2}/.test(s.text.slice(s.tokens[at - 1].at, place))) continue
    const low = text.toLowerCase()
    const put = (message: string) => found.push({ at: place, length: text.length, message, replacements: [low], rule: SMALL })
    if (NEVER.test(text)) {
      if (/^[-–/(]$/.test(s.tokens[at + 1]?.text ?? '')) continue
      // An article, possessive or the like in front can make even these words nouns: "sein Ich",
      // "ein Aber".
      const named = is(s, at - 1, POSSESSIVE) || is(s, at - 1, ARTICLE | DECLINED | PREPOSITION | PRONOUN) && !is(s, at - 1, 1 << 14 | PERSON) || /^(?:zum|vom|beim|im|am)$/.test(s.low[at - 1])
      // "Stört es Ihn?", as masters spoke to their men once
      if (/^Ih[mn]$/.test(text) && (s.old || /[a-zäöüß,] Er |Gott|Herr|Christ|Jesus/.test(s.text) || quoted(s.text)(place))) continue
      // "Er" behind a finite verb may be the old form of address, "Hat Er das getan?", and keeps
      // its capital.
      if (!named && !(text === 'Er' && (s.old || s.finite[at - 1]))) put('Mitten im Satz wird dieses Wort kleingeschrieben.')
      continue
    }
    // "Ich gehe Morgen zum Arzt.", "Es tut mir Leid."
    if (text === 'Morgen' && at + 1 === s.to[at] && /^(?:uns|mich|dich|euch|ihn|sie)$/.test(s.low[at - 1]) && s.finite.slice(s.from[at], at).includes(SURE)) {
      put('Der Tag nach heute wird kleingeschrieben.')
      continue
    }
    // The verbs in the list go with the noun: "es wird Morgen", "jemandem guten Morgen wünschen".
    // At the end of the clause the word is doubtful as well, so that place is left to the check
    // above, which wants a pronoun in front.
    if (text === 'Morgen' && (s.finite[at - 1] === SURE || is(s, at - 1, PERSON)) && !/^(?:es|zu|guten)$/.test(s.low[at - 1]) && s.finite.slice(s.from[at], at).includes(SURE) && !s.tokens.slice(s.from[at], at).some(token => hasLemma(token, /^(?:werden|sein|kommen|grauen|dämmern|sagen|wünschen|rufen)$/)) && at + 1 < s.to[at]) {
      put('Der Tag nach heute wird kleingeschrieben.')
      continue
    }
    // "tun" must be in the same half, so "Er fügte ihr Leid zu" keeps its noun.
    if (text === 'Leid' && !s.old && /^(?:mir|dir|ihm|ihr|uns|euch|ihnen|sehr|so|wirklich|furchtbar|aufrichtig|schrecklich|unendlich)$/.test(s.low[at - 1]) && s.tokens.slice(...half(s, at)).some(token => hasLemma(token, /^tun$/))) {
      put('In „es tut mir leid“ wird „leid“ kleingeschrieben.')
      continue
    }
    const readings = dict.lookup(low).map(({ tag }) => tag ?? '')
    // Without a reading for the small spelling there is nothing to propose, and `every` in the
    // checks below would be true for an empty list.
    if (!readings.length) continue
    // `known` means that the capital spelling is a real noun or name, which takes strong evidence
    // to overrule. `strange` means that no reading accounts for the capital, so weaker signs will
    // do.
    const known = is(s, at, NAME) || is(s, at, NOUN) && dict.lookup(text).length > 0
    const strange = !is(s, at, NOUN | NAME | NOMINAL | PERSON | POSSESSIVE | NUMBER)
    const behind = is(s, at - 1, PERSON) && !is(s, at - 1, POSSESSIVE)
    // Walks back to the verb that the adjective belongs to, no further than the start of the
    // clause. In "Sie war klein und sehr Müde" it passes "sehr", then "und" because "klein" stands
    // before it, then "klein" because "und" follows, and stops at "war". It is a function so that
    // the walk is made only after the cheaper tests.
    const copula = (): boolean => {
      let verb = at - 1
      while (verb > s.from[at] && (DEGREE.test(s.low[verb]) || s.low[verb] === 'und' && is(s, verb - 1, BARE) || s.low[verb + 1] === 'und' && is(s, verb, BARE))) verb--
      return s.finite[verb] > 0 && hasLemma(s.tokens[verb], /^(?:sein|werden|bleiben|wirken|aussehen|scheinen)$/)
    }
    // True where nothing follows that the word could describe: the clause is over, or a word comes
    // that starts something new, or a participle or undeclined adjective.
    const end = at + 1 >= s.to[at] || /^(?:und|oder|aber|genug|wie|als|für|von|vor|nach|seit|geworden|gewesen|draußen|drinnen|hier|dort|im|in|heute|gestern)$/.test(s.low[at + 1]) || small(s, at + 1) && is(s, at + 1, PARTICIPLE | BARE) && (at + 2 >= s.to[at] || !is(s, at + 1, FINITE))
    // Known nouns are lowered here only if they are in COLOURS, and not if the sentence has
    // "farbe", "name" or "heiß" anywhere, even inside a longer word: "Die Wand war Blau" is
    // changed, "Ihre Lieblingsfarbe war Blau" is not.
    if (readings.some(tag => /^(?:ADJ:PRD:GRU|PA2:PRD)/.test(tag)) && (!known || COLOURS.test(text) && !/farbe|name|heiß/.test(s.low.join(' '))) && end && copula()) put('Dieses Adjektiv wird kleingeschrieben.')
    // "Es hat mir sehr Gefallen."
    else if (known && text === 'Gefallen' && at + 1 === s.to[at] && /^(?:sehr|gut|besser|super|toll|nicht|mir|dir|ihm|ihr|uns)$/.test(s.low[at - 1]) && s.tokens.slice(...half(s, at)).some(token => hasLemma(token, /^haben$/))) put('Das Verb wird kleingeschrieben.')
    // "Er wollte Schlafen", "ohne zu Zögern"
    else if (known && end && at + 1 >= s.to[at] && readings.some(tag => /^VER:INF/.test(tag)) && s.tokens[at].readings.every(({ tag }) => /:INF$|^SUB:(?:AKK|DAT|NOM):SIN:NEU$/.test(tag ?? '')) && !/^(?:Essen|Leben|Vermögen|Vergnügen|Wissen|Vertrauen|Schweigen|Hause|Versprechen|Verbrechen)$/.test(text)
      && (s.low[at - 1] === 'zu' || /^(?:gut|nicht|jetzt|schon|besser|nie|sehr|allein|alleine|endlich|heute|selbst|weiter)$/.test(s.low[at - 1]) && s.tokens.slice(s.from[at], at).some((token, no) => s.finite[s.from[at] + no] === SURE && hasLemma(token, /^(?:können|müssen|wollen|sollen|dürfen)$/)) || s.finite[at - 1] === SURE && hasLemma(s.tokens[at - 1], /^(?:können|müssen|wollen|sollen|dürfen)$/) && is(s, at - 2, PERSON))) put('Das Verb wird kleingeschrieben.')
    else if (at === 2 && /^(?:ich|wir|du|er)$/.test(s.low[1]) && !is(s, at, NAME) && readings.some(tag => /^VER/.test(tag)) && readings.every(tag => /^VER/.test(tag)) && !s.finite.slice(1, s.to[1]).some((one, no) => one === SURE && no + 1 !== at) && dict.lookup(low).some(({ tag }) => tag?.includes({ ich: ':1:SIN', wir: ':1:PLU', du: ':2:SIN', er: ':3:SIN' }[s.low[1]]!))) put('Das Verb wird kleingeschrieben.')
    else if (strange && readings.every(tag => /^(?:VER:(?:AUX:|MOD:)?[123]|VER:IMP)/.test(tag)) && behind) put('Das Verb wird kleingeschrieben.')
    else if (strange && readings.some(tag => /^VER:PA2/.test(tag)) && end && at + 1 === s.to[at] && s.tokens.slice(...half(s, at)).some((token, no) => s.finite[half(s, at)[0] + no] > 0 && hasLemma(token, /^(?:haben|sein|werden)$/)) && (s.low[at - 1] === 'lange' || !is(s, at - 1, ARTICLE | POSSESSIVE | DECLINED | PREPOSITION))) put('Das Verb wird kleingeschrieben.')
    else if (strange && readings.every(tag => /^VER:(?:AUX:|MOD:)?3:SIN:PR|^VER:(?:AUX:|MOD:)?1:SIN:PR|^VER.*KJ2/.test(tag)) && s.low[at - 1] === 'und' && s.finite.slice(s.from[at], at).includes(SURE)) put('Das Verb wird kleingeschrieben.')
    else if (strange && (readings.every(tag => /^(?:ADV|ZUS|NEG|KON|PRP)/.test(tag)) || HOW.test(low)) && !is(s, at - 1, ARTICLE | POSSESSIVE | PREPOSITION | PRONOUN | DECLINED) && !/^[-–/(]$/.test(s.tokens[at + 1]?.text ?? '')) put('Mitten im Satz wird dieses Wort kleingeschrieben.')
    else if (strange && end && readings.some(tag => /^ADJ:PRD:GRU/.test(tag)) && behind && s.finite.slice(...half(s, at)).some(Boolean) && at + 1 === s.to[at]) put('Dieses Adjektiv wird kleingeschrieben.')
  }
  return found
}
