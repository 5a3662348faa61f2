/*
 * Finds objects that stand in a case their verb does not take, and hands each to `put` with its
 * first and last token, the replacements and a message. `objects` runs a row of passes over one
 * sentence and then calls the helpers for double nominatives, relative pronouns and places. What
 * they share is `phrase`, which gives determiner, adjectives, noun and possible kinds, and
 * `verbAround`, which names the full verb of the half clause. A phrase whose form allows several
 * cases counts against the writer only if no reading would fit or other words settle who the
 * subject is. Verb lemmas are worked out once for each half clause and kept with the sentence.
 */
import type { LaidToken, Speaker } from '../../types'
import { suggest } from './corrections'
import { ABSTRACT, SPAN } from './doubts'
import { allKinds, hasKind, phrase } from './phrases'
import { LIVING } from './predicates'
import {
  ARTICLE, BARE, DECLINED, FINITE, INFINITIVE, NAME, NOUN, PARTICIPLE, PARTICLE, POSSESSIVE, PREPOSITION, REQUEST, SURE, UNKNOWN, WITH_ZU, half, hasLemma, is, isMark, lemmasOf, only, opens, type Sentence,
} from './sentence'

// The case that a verb asks of its objects.

export type Put = (from: LaidToken, to: LaidToken, replacements: string[], message: string) => void

/**
 * Keys are small-written accusative and nominative forms. "sie" is left out because it may become
 * "ihr" or "ihnen"; the callers that meet it write both out themselves.
 */
export const DATIVE: Record<string, string[]> = { mich: ['mir'], dich: ['dir'], ihn: ['ihm'], ich: ['mir'], du: ['dir'], er: ['ihm'], wir: ['uns'] }
/**
 * "ihr" has no entry, since it can also be a possessive or the plural "you"; the one place that
 * corrects it to "sie" checks this first. The pass for "ich freue mir" reads its replacement here
 * too.
 */
export const ACCUSATIVE: Record<string, string[]> = { mir: ['mich'], dir: ['dich'], ihm: ['ihn'], ihnen: ['sie'], ich: ['mich'], du: ['dich'], er: ['ihn'], wir: ['uns'] }

/** Verbs whose person stands in the dative. */
export const GIVES = /^(?:folgen|helfen|danken|gratulieren|vertrauen|begegnen|zuhören|verzeihen|gehorchen|widersprechen|gefallen|gehören|zustimmen|misstrauen|nachlaufen|zusehen|zuschauen|zuwinken|zunicken|schaden|imponieren|ähneln|mithelfen|aushelfen|weiterhelfen)$/
/** Verbs whose person stands in the accusative, and that have no other object beside it. */
export const TAKES = /^(?:lieben|treffen|besuchen|heiraten|umarmen|vermissen|begleiten|bewundern|hassen|küssen|kennen|überraschen|retten|verlassen|wecken|verachten|beneiden|grüßen|begrüßen|verfolgen|belügen|betrügen|enttäuschen|ansehen|anschauen|anrufen|anstarren|beobachten|fragen|sehen|beruhigen|trösten|suchen|ärgern|stören|erschrecken|lieben|unterstützen|einladen|mögen|wiedersehen|überzeugen|abholen|hören|verstehen|brauchen|erkennen|bemerken|verletzen|auslachen)$/
/** What stands beside a subject in the nominative. */
const EQUALS = /^(?:sein|werden|bleiben|verbleiben|heißen|scheinen|nennen|dünken|gelten|wirken|sterben)$/
/** What is told or given stands in the accusative, and whom in the dative. */
export const TELLS = /^(?:sagen|erzählen|erklären|versprechen|antworten|befehlen|erlauben|verbieten|zuflüstern|raten|vorschlagen|berichten|mitteilen)$/
/**
 * Works beside `TELLS` in `gave`, but under stricter terms: with these verbs a wrong pronoun is
 * reported only when a giver and an accusative thing are found as well.
 */
export const HANDS = /^(?:geben|schenken|zeigen|schicken|bringen|leihen|kaufen|reichen|überreichen|zurückgeben|mitbringen|verkaufen|stehlen|wünschen|anbieten|abnehmen|wegnehmen|kochen|vorlesen|backen|basteln|schreiben|nähen|stricken|besorgen|holen|spendieren|servieren|zuwerfen|hinhalten|entgegenhalten)$/
/**
 * With these verbs a masculine nominative behind the verb is taken for a wrong object even when
 * the subject's own form does not settle the matter, as with "sie" or "das Kind".
 */
const PLAIN_OBJECT = /^(?:haben|kaufen|besitzen|brauchen|bekommen|trinken|schreiben|lesen|bauen|machen|tragen|kochen|backen|kriegen|benutzen|verkaufen|öffnen|schließen|anziehen|essen|möchten|mögen|verlieren|erzählen|planen|lernen|wünschen|bestellen|putzen|reparieren|malen|zeichnen)$/

/**
 * Nouns that are read as somebody's own: "ihr Hund" is her dog, while "ihr Platz" may be room made
 * for her. It is matched against the text as written and not the lemma, so inflected forms such as
 * "Händen" need their own entry.
 */
export const KIN = /^(?:Hund|Mann|Vater|Bruder|Sohn|Freund|Kind|Auto|Fahrrad|Pferd|Mutter|Schwester|Tochter|Freundin|Frau|Chef|Nachbar|Lehrer|Onkel|Tante|Opa|Oma|Enkel|Handy|Koffer|Kater|Katze|Baby|Verlobten|Zimmer|Haus|Garten|Leben|Buch|Arzt|Schirm|Augen|Hand|Hände|Händen|Haare|Arme|Beine|Füße|Schuhe|Kinder|Kindern|Eltern|Freunde|Freunden|Mantel|Wohnung|Tasche|Stimme)$/
/**
 * Pronouns that can only be a subject. "sie", "es" and "ihr" are missing because they have other
 * readings, and `second` asks for more evidence before it trusts the first two.
 */
const UNIQUE = /^(?:ich|du|er|wir|man)$/
const UNIQUE_OR_SHE = /^(?:ich|du|er|sie|wir|man)$/

/**
 * In the first loop the branches exclude one another, so a pronoun gets at most one report there,
 * and the narrower tests must stay ahead of the wider ones. The later loops start at 2 or 3 where
 * they look back that many words.
 */
export function objects(s: Sentence, put: Put, synth: Speaker['synth']): void {
  for (let at = 1; at < s.tokens.length; at++) {
    const word = s.tokens[at].text
    if (opens(s, at) && /^(?:mich|dich|ihn)$/i.test(word)) continue
    // "Er hat sie nicht geholfen."
    if (word === 'sie' && !opens(s, at) && !is(s, at - 1, PREPOSITION) && /^(?:ich|du|er|wir)$/.test(s.low[half(s, at)[0]]) && s.finite[at - 1] === SURE && at - 2 === half(s, at)[0] && /^(?:helfen|danken|gratulieren|vertrauen|zuhören|verzeihen|widersprechen|gehorchen)$/.test(verbAround(s, at, GIVES) ?? '')) {
      // "sie" may be one woman or several people, so both datives are offered. As "sie" could also
      // be the subject, the half clause must begin with another subject pronoun and its finite
      // verb: "Er hat sie nicht geholfen."
      put(s.tokens[at], s.tokens[at], ['ihr', 'ihnen'], `Bei „${verbAround(s, at, GIVES)}“ steht die Person im Dativ.`)
    } else if (word === 'Sie' && !opens(s, at) && /^(?:ich|wir)$/.test(s.low[at - 2] ?? '') && s.finite[at - 1] === SURE && verbAround(s, at, GIVES)) {
      // A capital "Sie" inside a clause is the polite address, which has one dative only. The
      // "ich" or "wir" two words back shows that it is not the subject.
      put(s.tokens[at], s.tokens[at], ['Ihnen'], `Bei „${verbAround(s, at, GIVES)}“ steht die Person im Dativ.`)
    } else if (/^(?:mich|dich|ihn)$/.test(word) && !is(s, at - 1, PREPOSITION) && verbAround(s, at, GIVES)) {
      // These three forms are never a subject, so the verb alone decides: in "Ich helfe dich" the
      // lemma "helfen" is enough to offer "dir".
      put(s.tokens[at], s.tokens[at], DATIVE[word], `Bei „${verbAround(s, at, GIVES)}“ steht die Person im Dativ.`)
    } else if (/^(?:mich|dich|ihn|sie)$/.test(word) && !is(s, at - 1, PREPOSITION) && !opens(s, at) && !(word === 'sie' && s.finite[at + 1] === SURE) && (gave(s, at) || /^(?:in die Augen|ins Gesicht)/.test(s.text.slice(s.tokens[at].at + word.length + 1)) && verbAround(s, at, /^(?:sehen|schauen|blicken)$/))) {
      // Two ways lead here: `gave` finds something told or given, or the words right behind are
      // "in die Augen" or "ins Gesicht" with a verb of looking, as in "Er sah ihn in die Augen". A
      // "sie" directly before a sure finite verb is passed over, since it is probably that verb's
      // subject.
      put(s.tokens[at], s.tokens[at], word === 'sie' ? ['ihr', 'ihnen'] : DATIVE[word], 'Wem man etwas gibt oder sagt, steht im Dativ.')
    } else if (/^(?:mir|dir|ihm)$/.test(word) && /^in Ruhe/.test(s.text.slice(s.tokens[at].at + word.length + 1)) && s.tokens.some(token => hasLemma(token, /^lassen$/))) {
      // "lassen" is looked for in the whole sentence and not through `verbAround`, because the
      // fixed words "in Ruhe" already say what is meant.
      put(s.tokens[at], s.tokens[at], ACCUSATIVE[word], 'Wen man in Ruhe lässt, steht im Akkusativ.')
    } else if (/^(?:mir|dir|ihm)$/.test(word) && !is(s, at - 1, PREPOSITION) && !/^(?:in|ins|auf|an|ans|aus|vom|über|beim|zu|zum|unter)$/.test(s.low[at + 1]) && verbAround(s, at, TAKES) && alone(s, at)) {
      // A preposition behind the pronoun keeps this silent, because the dative is then often
      // right: "Er sah mir in die Augen." `alone` makes sure that no other accusative is there
      // which would leave the dative its place.
      put(s.tokens[at], s.tokens[at], ACCUSATIVE[word], `Bei „${verbAround(s, at, TAKES)}“ steht die Person im Akkusativ.`)
    } else if (s.tokens[at].text === 'ihr' && /^(?:fragen|lieben|küssen|umarmen|heiraten|vermissen|besuchen|treffen|begrüßen|retten)$/.test(verbAround(s, at, TAKES) ?? '') && !phrase(s, at) && s.finite[at - 1] && alone(s, at)) {
      // "ihr" before a noun would be a possessive, hence no phrase may begin here. The word before
      // must be able to be finite, which keeps the pronoun in the usual place of an object.
      put(s.tokens[at], s.tokens[at], ['sie'], `Bei „${verbAround(s, at, TAKES)}“ steht die Person im Akkusativ.`)
    }
  }
  // "Ich freue mir auf den Urlaub.", "Jetzt freust du dir."
  for (let at = 3; at < s.tokens.length; at++) {
    const who = ({ mir: 'ich', dir: 'du' } as Record<string, string>)[s.low[at]]
    // Covers both word orders. In "Jetzt freust du dir" the pronoun is word 4, "du" word 3 and the
    // verb word 2; in "Ich freue mir" the verb stands directly before the pronoun. 0 means that
    // neither fits.
    const verb = s.low[at - 1] === who ? at - 2 : s.low[at - 2] === who ? at - 1 : 0
    // A phrase with a determiner right behind could be the accusative object, and then "mir" might
    // be correct. The loose comparison with null lets through both a missing phrase and one
    // without a determiner.
    if (who && verb > 0 && s.finite[verb] === SURE && hasLemma(s.tokens[verb], /^(?:freuen|schämen|beeilen|irren|wundern|bemühen|fürchten|verlieben|langweilen)$/) && phrase(s, at + 1)?.det == null) put(s.tokens[at], s.tokens[at], ACCUSATIVE[s.low[at]], `„${s.tokens[verb].text}“ steht hier mit „${ACCUSATIVE[s.low[at]][0]}“.`)
  }
  // "Das Auto gehört meinen Vater."
  for (let at = 1; at < s.tokens.length; at++) {
    const object = is(s, at, ARTICLE | POSSESSIVE) && !is(s, at - 1, PREPOSITION) ? phrase(s, at) : null
    const near = s.low.slice(half(s, at)[0], at)
    const head = phrase(s, half(s, at)[0])
    // "das Kind" looks the same as subject and object, so such a form counts only when another
    // subject is certain: a pronoun earlier in the half clause, or an opening phrase followed by
    // verb and object. In "Das Mädchen hilft das Kind" the first noun is word 2, the verb 3 and
    // the object 4, which is 2 + 2. A masculine accusative such as "meinen Vater" needs no such
    // proof.
    const other = (near.some(one => /^(?:ich|du|er|wir|man)$/.test(one)) || head?.det && hasKind(head.kinds, /^NOM/) && s.finite[head.noun + 1] === SURE && head.noun + 2 === at) && allKinds(object?.kinds ?? null, /^(?:NOM|AKK)/)
    if (!object?.det || /^(?:und|oder|als|wie)$/.test(s.low[at - 1]) || !allKinds(object.kinds, /^AKK\/SIN\/MAS/) && !other || SPAN.test(s.tokens[object.noun].text)) continue
    const verb = verbAround(s, at, GIVES)
    // These verbs are left out although they are in `GIVES`, because a thing can stand beside them
    // in the accusative: one can "den Fehler verzeihen".
    if (!verb || /^(?:verzeihen|danken|zustimmen)$/.test(verb)) continue
    // The preposition stands for the case that is wanted, here and in the calls below: "mit" asks
    // for the dative, "für" for the accusative and "wegen" for the genitive.
    const offers = suggest(synth, { det: object.det, adjs: object.adjs, noun: s.tokens[object.noun] }, { before: 'mit' })
    put(object.det, s.tokens[object.noun], offers, `Bei „${verb}“ steht die Person im Dativ.`)
  }
  // "Er küsste seinem Bruder."
  for (let at = 2; at < s.tokens.length; at++) {
    const object = is(s, at, ARTICLE | POSSESSIVE) && !is(s, at - 1, PREPOSITION) && !opens(s, at) ? phrase(s, at) : null
    // Only determiners in -em are plain enough. "der" before a feminine noun could just as well be
    // a genitive that belongs to the noun before it.
    if (!object?.det || !allKinds(object.kinds, /^DAT\/SIN\/(?:MAS|NEU)/) || !/em$/.test(s.low[at])) continue
    const verb = verbAround(s, at, /^(?:lieben|treffen|besuchen|heiraten|umarmen|vermissen|begleiten|bewundern|hassen|küssen|kennen|wecken|begrüßen|retten|verfolgen|wiedersehen|überraschen|kennenlernen|finden|hören|bemerken|erkennen|verlieren|vergessen|suchen|holen|lesen|öffnen|essen|trinken|tragen|putzen|waschen|reparieren|benutzen|nehmen)$/)
    // The end of the phrase is passed along so that `alone` steps over the object itself and
    // weighs only the other words.
    if (!verb || !alone(s, at, object.noun)) continue
    put(object.det, s.tokens[object.noun], suggest(synth, { det: object.det, adjs: object.adjs, noun: s.tokens[object.noun] }, { before: 'für' }), `Bei „${verb}“ steht hier der Akkusativ.`)
  }
  // "Er gab seine Tochter einen Kuss."
  for (let at = 3; at < s.tokens.length; at++) {
    // The shape is fixed: subject pronoun at the opening, finite verb, possessive. In "Er gab
    // seine Tochter einen Kuss" these are words 1, 2 and 3, and the thing given must follow the
    // person at once.
    const whom = is(s, at, POSSESSIVE) && s.finite[at - 1] === SURE && UNIQUE_OR_SHE.test(s.low[at - 2]) && opens(s, at - 2) ? phrase(s, at) : null
    const what = whom && /e$/.test(s.low[at]) && KIN.test(s.tokens[whom.noun].text) ? phrase(s, whom.noun + 1) : null
    if (!whom?.det || !what?.det || !allKinds(whom.kinds, /SIN\/FEM/) || !/^(?:einen|keinen|eine|ein)$/.test(what.det.text) || !/^(?:geben|schenken|zeigen|erzählen|kaufen)$/.test(verbAround(s, at, HANDS) ?? verbAround(s, at, TELLS) ?? '')) continue
    if (SPAN.test(s.tokens[what.noun].text) || is(s, half(s, at)[1] - 1, PARTICLE)) continue
    put(whom.det, s.tokens[whom.noun], suggest(synth, { det: whom.det, adjs: whom.adjs, noun: s.tokens[whom.noun] }, { before: 'mit' }), 'Wem man etwas gibt oder sagt, steht im Dativ.')
  }
  // "Am Ende die Straße stand ein Haus."
  const place = s.low[1] && is(s, 1, PREPOSITION) ? phrase(s, 2) : null
  const whose = place ? phrase(s, place.noun + 1) : null
  // A German main clause has its finite verb in second place, so a second phrase between "Am Ende"
  // and "stand" can only belong to the first one. The phrase with a determiner behind the verb
  // supplies the subject, and it must lie in the clause that starts with word 1.
  if (place && !is(s, place.noun, NAME | UNKNOWN) && whose?.det && /^(?:die|das|den|dem|meine|seine|ihre|unsere)$/.test(whose.det.text) && whose.kinds?.size && !hasKind(whose.kinds, /^GEN/) && s.finite[whose.noun + 1] === SURE && only(s, whose.noun + 1, FINITE | PARTICLE) && phrase(s, whose.noun + 2)?.det && s.from[whose.noun + 2] === 1 && !s.old) {
    put(whose.det, s.tokens[whose.noun], suggest(synth, { det: whose.det, adjs: whose.adjs, noun: s.tokens[whose.noun] }, { before: 'wegen', meant: 'GEN' }), 'Wem etwas gehört oder wovon es ein Teil ist, steht im Genitiv.')
  }
  // "Das Mädchen gab der Hund einen Knochen."
  for (let at = 2; at < s.tokens.length; at++) {
    const whom = s.finite[at - 1] === SURE && at - 1 > s.from[at] ? phrase(s, at) : null
    // "der Lehrer" can be read as nominative singular and as genitive plural, so the second kind
    // is allowed beside the first. Only a thing directly behind it makes the person a misplaced
    // receiver.
    const what = whom?.det && allKinds(whom.kinds, /^(?:NOM\/SIN\/MAS|GEN\/PLU)/) ? phrase(s, whom.noun + 1) : null
    // "Der Kapitän gab den Steuermann ein Zeichen."
    const told = s.finite[at - 1] === SURE && at - 1 > s.from[at] ? phrase(s, at) : null
    const gift = told?.det && allKinds(told.kinds, /^AKK\/SIN\/MAS/) ? phrase(s, told.noun + 1) : null
    const giver = gift?.det ? phrase(s, s.from[at]) : null
    // Two accusatives in a row, "den Steuermann ein Zeichen", leave nobody in the dative. The
    // second must not be readable as genitive or dative, since it could then belong to the first
    // or be the receiver itself. The word or phrase before the verb has to be the giver.
    if (told?.det && gift?.det && hasKind(gift.kinds, /^AKK/) && !hasKind(gift.kinds, /^(?:GEN|DAT)/) && (giver?.noun === at - 2 && hasKind(giver.kinds, /^NOM/) || /^(?:ich|er|wir|du|sie)$/.test(s.low[at - 2])) && (verbAround(s, at, HANDS) || verbAround(s, at, TELLS))
      && !SPAN.test(s.tokens[told.noun].text)) {
      put(told.det, s.tokens[told.noun], suggest(synth, { det: told.det, adjs: told.adjs, noun: s.tokens[told.noun] }, { before: 'mit' }), 'Wem man etwas gibt oder sagt, steht im Dativ.')
      // Leaves the place once it is reported, so that the tests further down do not report it
      // again.
      continue
    }
    // "Er gab es den Lehrer."
    const it = s.low[at - 1] === 'es' && s.finite[at - 2] === SURE && /^(?:ich|du|er|sie|wir)$/.test(s.low[at - 3] ?? '') ? phrase(s, at) : null
    // "es" is the thing given, so the accusative behind it must be the person. For "Er gab es den
    // Lehrer" the pass stands at word 4 and finds "es" at 3, the verb at 2 and the giver at 1.
    if (it?.det && !SPAN.test(s.tokens[it.noun].text) && allKinds(it.kinds, /^AKK\/SIN\/MAS/) && verbAround(s, at, /^(?:geben|schenken|zeigen|schicken|bringen|leihen|erzählen|sagen|verraten)$/)) {
      put(it.det, s.tokens[it.noun], suggest(synth, { det: it.det, adjs: it.adjs, noun: s.tokens[it.noun] }, { before: 'mit' }), 'Wem man etwas gibt oder sagt, steht im Dativ.')
      continue
    }
    if (!whom?.det || !what?.det || !allKinds(what.kinds, /^AKK\/SIN\/MAS/) || !verbAround(s, at, HANDS)) continue
    const first = phrase(s, s.from[at])
    // "sie" is not accepted as giver here, unlike above: it can be an accusative, and then the
    // nominative behind the verb would be the real subject.
    if (!(first?.noun === at - 2 && hasKind(first.kinds, /^NOM/) || /^(?:ich|er|wir|du)$/.test(s.low[at - 2]))) continue
    put(whom.det, s.tokens[whom.noun], suggest(synth, { det: whom.det, adjs: whom.adjs, noun: s.tokens[whom.noun] }, { before: 'mit' }), 'Wem man etwas gibt oder sagt, steht im Dativ.')
  }
  // "… und habe mir ein Apfel geholt"
  for (let at = 3; at < s.tokens.length; at++) {
    // An earlier finite verb in the same clause is required, because its subject carries over the
    // "und". Without it the nominative that follows could be the subject of "haben".
    if (s.low[at - 1] !== 'und' || s.finite[at] !== SURE || !hasLemma(s.tokens[at], /^haben$/) || !s.finite.slice(s.from[at], at - 1).includes(SURE)) continue
    // A dative pronoun may stand between verb and object, so the phrase is looked for one word
    // later in "habe mir ein Apfel".
    const thing = phrase(s, /^(?:mir|dir|sich|ihm|ihr|uns)$/.test(s.low[at + 1]) ? at + 2 : at + 1)
    if (thing?.det && /^(?:ein|kein|mein|dein|sein|unser|der)$/.test(thing.det.text) && allKinds(thing.kinds, /^NOM\/SIN\/MAS/) && is(s, s.to[at] - 1, PARTICIPLE)) put(thing.det, s.tokens[thing.noun], suggest(synth, { det: thing.det, adjs: thing.adjs, noun: s.tokens[thing.noun] }, { before: 'für' }), 'Das Subjekt steht schon da: Hier gehört der Akkusativ hin.')
  }
  twice(s, put, synth)
  // "Er nahm ihr Hand."
  for (let at = 3; at < s.tokens.length; at++) {
    // The noun must close the clause or be followed by "und". If more came after it, "ihr" could
    // be the dative "to her" and the noun the start of something else.
    if (s.tokens[at].text !== 'ihr' || s.finite[at - 1] !== SURE || hasLemma(s.tokens[at - 1], EQUALS) || !/^(?:ich|du|er|wir)$/.test(s.low[at - 2]) || !KIN.test(s.tokens[at + 1]?.text ?? '') || !(at + 2 >= s.to[at] || s.low[at + 2] === 'und')) continue
    const tags = s.tokens[at + 1].readings.map(({ tag }) => tag ?? '')
    // "ihr Kind" is already the right accusative for a neuter noun. Of the rest, a masculine noun
    // gets "ihren" and the others "ihre", so "Hand" leads to "ihre".
    if (tags.some(tag => /^SUB.*:SIN:NEU/.test(tag))) continue
    put(s.tokens[at], s.tokens[at], [tags.some(tag => /^SUB.*:SIN:MAS/.test(tag)) ? 'ihren' : 'ihre'], 'Hier fehlt die Endung: „ihr“ steht so nur vor dem Subjekt.')
  }
  relatives(s, put)
  standing(s, put, synth)
  second(s, put, synth)
}

/** "Er machte ihr Platz", "Das gab ihr Mut": nothing of hers, but something for her. */
const toHer = (s: Sentence, { det, adjs, noun }: NonNullable<ReturnType<typeof phrase>>): boolean => det?.text === 'ihr' && !adjs.length && !KIN.test(s.tokens[noun].text)

/** "Der Wirt schüttelte der Kopf": two nominatives, and no verb that equates them. */
function twice(s: Sentence, put: Put, synth: Speaker['synth']): void {
  const first = phrase(s, 1)
  const verb = first ? first.noun + 1 : 0
  if (!first?.det || s.finite[verb] !== SURE || verb >= s.to[1] || !only(s, verb, FINITE | PARTICLE | REQUEST | DECLINED | PARTICIPLE | INFINITIVE)) return
  const [, to] = half(s, verb)
  // "sein" is both a possessive and an infinitive. Where it can be a possessive it counts as the
  // verb only at the end of the half clause; otherwise "sein" before a noun would silence the
  // rule.
  if (s.tokens.slice(verb, s.to[1]).some((word, no) => hasLemma(word, EQUALS) && (!is(s, verb + no, POSSESSIVE) || verb + no === to - 1))) return
  let at = verb + 1
  // Steps over adverbs and dative pronouns that may stand between the verb and its object, so that
  // "schüttelte langsam der Kopf" is still seen.
  while (/^(?:heute|gestern|dann|nur|noch|auch|sich|mir|dir|ihm|ihr|uns|schon|wieder|langsam|leise|jetzt)$/.test(s.low[at] ?? '')) at++
  const object = at < to ? phrase(s, at) : null
  if (object && toHer(s, object)) return
  // "Die Bäume verlieren ihrer Blätter."
  if (object?.det && /er$/.test(object.det.text) && allKinds(object.kinds, /^GEN\/PLU/) && hasLemma(s.tokens[verb], PLAIN_OBJECT) && object.noun + 1 >= to) {
    put(object.det, s.tokens[object.noun], suggest(synth, { det: object.det, adjs: object.adjs, noun: s.tokens[object.noun] }, { before: 'für' }), 'Was getan wird, steht hier im Akkusativ.')
    return
  }
  // A following noun or "und" makes the phrase part of something larger whose case cannot be
  // judged from this piece. For "der" the genitive plural reading is tolerated, as many masculine
  // nouns have both.
  if (!object?.det || !allKinds(object.kinds, /^NOM\/SIN\/MAS/) && !(allKinds(object.kinds, /^(?:NOM\/SIN\/MAS|GEN\/PLU)/) && s.low[at] === 'der') || object.noun + 1 < to && is(s, object.noun + 1, NOUN) || s.low[object.noun + 1] === 'und') return
  // The opening phrase must be a certain subject. "Der Wirt" passes because its singular readings
  // are all masculine nominative; "Der Frau half der Arzt" does not, as "Der Frau" is a dative and
  // the later nominative is right.
  const sure = allKinds(first.kinds, /^(?:NOM\/SIN\/MAS|GEN\/PLU)/) && first.det.text.toLowerCase() !== 'der' || first.det.text === 'Der' && allKinds(new Set([...first.kinds ?? []].filter(kind => /SIN/.test(kind))), /^NOM\/SIN\/MAS/) && hasKind(first.kinds, /^NOM/)
  // "Das Buch liest der Mann" is correct, so an opening with "das" or "die" proves little. It
  // counts only with a verb from `PLAIN_OBJECT`, a first noun that `LIVING` matches and a second
  // that it does not.
  const likely = hasKind(first.kinds, /^NOM\/SIN/) && hasLemma(s.tokens[verb], PLAIN_OBJECT) && !LIVING.test(s.tokens[object.noun].text) && !is(s, to - 1, PARTICIPLE) && LIVING.test(s.tokens[first.noun].text)
  if (sure || likely) put(object.det, s.tokens[object.noun], suggest(synth, { det: object.det, adjs: object.adjs, noun: s.tokens[object.noun] }, { before: 'für' }), 'Das Subjekt steht schon da: Hier gehört der Akkusativ hin.')
}

/** "die Frau, die er geholfen hatte", "der Junge, dem ich gesehen habe" */
function relatives(s: Sentence, put: Put): void {
  for (const [head, verb] of s.clauses) {
    const word = s.low[head]
    // "der Junge, den das Fahrrad gehörte"
    const owned = word === 'den' && s.tokens[head - 1]?.text === ',' && s.tokens[head - 2]?.readings.some(({ tag }) => /^SUB:\w+:SIN:MAS/.test(tag ?? '')) && /^(?:gehör(?:t|te|ten)|gefiel(?:en)?|gefällt|schmeckten?)$/.test(s.low[verb]) ? phrase(s, head + 1) : null
    // The phrase must fill the space between "den" and the verb exactly and be able to be its
    // subject. The pronoun test below would miss this, since it wants a subject such as "ich"
    // right behind the relative pronoun.
    if (owned?.det && owned.noun + 1 === verb && hasKind(owned.kinds, /^NOM/)) { put(s.tokens[head], s.tokens[head], ['dem'], `Bei „${s.tokens[verb].text}“ steht die Person im Dativ.`); continue }
    if (!/^(?:der|die|das|den|dem)$/.test(word) || s.tokens[head - 1]?.text !== ',' || !/^(?:ich|du|er|wir|man)$/.test(s.low[head + 1])) continue
    const tags = s.tokens[head - 2]?.readings.map(({ tag }) => /^SUB:\w+:(\w+):(\w+)/.exec(tag ?? '')).filter(found => found !== null) ?? []
    const several = tags.length > 0 && tags.every(([, number]) => number === 'PLU')
    const gender = tags.find(([, number]) => number === 'SIN')?.[2]
    // The noun before the comma has to settle the pronoun. It does so when its readings are all
    // plural, or when the singular ones agree on one gender; a mixed noun is skipped because the
    // right form could not be named.
    if (!tags.length || !several && (!gender || tags.some(([, number, other]) => number === 'SIN' && other !== gender))) continue
    const dative = several ? 'denen' : gender === 'FEM' ? 'der' : 'dem'
    const accusative = several || gender === 'FEM' ? 'die' : gender === 'NEU' ? 'das' : 'den'
    const [from, to] = [s.tokens[head], s.tokens[head]]
    // For "die Frau, die er geholfen hatte" the gender is FEM, so the accusative is "die" and the
    // dative "der"; "helfen" wants the latter. The other direction is stricter: the verb may be at
    // most five words away, and nothing between may serve as its object.
    if (word === accusative && verbAround(s, verb, GIVES)) put(from, to, [dative], `Bei „${verbAround(s, verb, GIVES)}“ steht die Person im Dativ.`)
    else if (word === dative && verbAround(s, verb, /^(?:sehen|lieben|treffen|besuchen|kennen|suchen|fragen|heiraten|küssen|vermissen|finden|hassen|retten|einladen|anrufen|lesen|kaufen)$/) && verb - head <= 5 && !s.low.slice(head + 2, verb).some((one, no) => is(s, head + 2 + no, ARTICLE | POSSESSIVE) || /^(?:es|ihn|sie|mich|dich|uns|was|nichts|etwas|alles|viel)$/.test(one) || /^\p{Lu}/u.test(s.tokens[head + 2 + no].text))) put(from, to, [accusative], 'Wen oder was man sieht oder sucht, steht im Akkusativ.')
  }
}

/** Where somebody is, and not where he goes: "Er stand vor das Haus." */
function standing(s: Sentence, put: Put, synth: Speaker['synth']): void {
  for (let at = 1; at < s.tokens.length; at++) {
    if (!/^(?:in|an|auf|hinter|neben|unter|vor|zwischen)$/.test(s.low[at])) continue
    const verb = verbAround(s, at, /^(?:stehen|sitzen|liegen|wohnen|leben|schlafen|hängen|warten|parken|übernachten|bleiben)$/)
    const [from, to] = half(s, at)
    // Leaves out what can rightly take the accusative: "warten auf", words of movement such as
    // "hinein", and a parted particle, which changes the verb. "hängen" can also mean putting
    // something up, so it counts only when the phrase that opens the half clause ends two words
    // before the preposition, as in "Das Bild hängt an die Wand".
    if (!verb || is(s, to - 1, PARTICLE) && to - 1 > at || /^(?:stehen|warten)$/.test(verb) && s.low[at] === 'auf' || verb === 'hängen' && (!is(s, at - 2, NOUN) || phrase(s, from)?.noun !== at - 2) || s.low.slice(from, to).some(word => /^(?:bis|sich|hinein|hinaus)$/.test(word))) continue
    // "das Haus" reads as nominative and accusative but not as dative, which is enough to find "Er
    // stand vor das Haus". A phrase with any dative reading is left alone.
    const where = phrase(s, at + 1)
    // "Der Weg an die Küste blieb lang", "auf jeden Fall"
    if (!where?.det || is(s, at - 1, NOUN | NAME) && /^\p{Lu}/u.test(s.tokens[at - 1].text) || s.tokens[where.noun].text === 'Fall' || !allKinds(where.kinds, /^(?:AKK|NOM)/) || !hasKind(where.kinds, /^AKK/) || /^(?:Mund|Tag|Nacht|Art|Weise|Hand|Leben|Zeit|Stunde|Minute|Sekunde)/.test(s.tokens[where.noun].text)) continue
    put(where.det, s.tokens[where.noun], suggest(synth, { det: where.det, adjs: where.adjs, noun: s.tokens[where.noun] }, { before: 'mit' }), `Wo etwas ist, sagt „${s.low[at]}“ mit dem Dativ.`)
  }
}

/** The verb of the clause around a place where it is one of these; else nothing. */
export function verbAround(s: Sentence, at: number, verbs: RegExp): string | undefined {
  const [from, to] = half(s, at)
  let held = around.get(s)
  if (!held) around.set(s, held = new Map())
  // Kept under the first place of the half clause, so the many questions about one clause read its
  // verbs once. The tokens must not change after the first question, or the answer would be stale.
  let lemmas = held.get(from)
  if (!lemmas) held.set(from, lemmas = verbOf(s, from, to))
  // Every possible lemma must be in the list, so an ambiguous form gives a result only if all its
  // verbs ask for the same case. The length is tested first because `every` is true for an empty
  // list.
  return lemmas.length && lemmas.every(lemma => verbs.test(lemma)) ? lemmas[0] : undefined
}

/**
 * Held weakly, so the remembered lemmas go when the sentence does.
 */
const around = new WeakMap<Sentence, Map<number, string[]>>()

/** What the one full verb of a stretch can be; nothing where there are several. */
function verbOf(s: Sentence, from: number, to: number): string[] {
  const all: number[] = []
  for (let place = from; place < to; place++) {
    // Determiners can share their form with verbs and are passed over, except "sein". "bitte"
    // counts as a verb only next to "ich"; elsewhere it is the polite word and would be a second
    // verb that blocks the answer.
    if (is(s, place, ARTICLE | POSSESSIVE) && s.low[place] !== 'sein' || s.low[place] === 'bitte' && s.low[place - 1] !== 'ich' && s.low[place + 1] !== 'ich') continue
    if (s.finite[place] || is(s, place, PARTICIPLE | INFINITIVE | WITH_ZU) && !/^\p{Lu}/u.test(s.tokens[place].text)) all.push(place)
  }
  // Auxiliaries and modals are set aside: "hat geholfen" leaves "geholfen". A clause that has
  // nothing but "haben" or a modal therefore has no full verb, and `verbAround` answers with
  // undefined for it.
  const full = all.filter(place => !hasLemma(s.tokens[place], /^(?:haben|sein|werden|können|müssen|dürfen|sollen|wollen|mögen)$/))
  if (full.length !== 1 || s.finite[full[0]] !== SURE && !only(s, full[0], FINITE | INFINITIVE | PARTICIPLE | WITH_ZU | 1 << 4 | BARE | DECLINED)) return []
  const [verb] = full
  // "die den Mut hatte zu widersprechen": what one has belongs to the other verb.
  if (all.length > 1 && (is(s, verb, WITH_ZU) || s.low[verb - 1] === 'zu') && all.some(place => s.finite[place] && hasLemma(s.tokens[place], /^haben$/))) return []
  // What is parted from the verb makes another one of it: "Er sah mir zu."
  const front = to - 1 > verb && is(s, to - 1, PARTICLE) && s.finite[verb] ? s.low[to - 1] : ''
  // "gehört haben ihn alle": heard, and no belonging
  const helped = is(s, verb, PARTICIPLE) && all.some(place => place !== verb && s.finite[place] === SURE)
  // A form that does the work of the finite verb is read by its personal tags, with the imperative
  // allowed only at the start of the half clause. A participle beside another finite verb may use
  // its other verb readings.
  const meant = lemmasOf(s.tokens[verb], s.finite[verb] && !helped ? verb === from ? /^VER:(?:AUX:|MOD:)?(?:[123]|IMP)/ : /^VER:(?:AUX:|MOD:)?[123]/ : /^VER/)
  // Puts the parted particle back: "sah" with "zu" at the end becomes "zusehen", which is in
  // `GIVES`. A lemma that already begins with the particle is not given it twice.
  return [...new Set(meant)].map(lemma => front && !lemma.startsWith(front) ? front + lemma : lemma)
}

/** Whether a person is told or given something that stands in the accusative already. */
function gave(s: Sentence, at: number): boolean {
  const [from, to] = half(s, at)
  const tells = verbAround(s, at, TELLS)
  const word = s.tokens[at].text
  // "mich" and "dich" cannot be the thing told, so the verb suffices. "ihn" may be, as in telling
  // a joke, and is accepted only with the four verbs where a person is far likelier.
  if (tells && (/^(?:mich|dich)$/.test(word) || word === 'ihn' && /^(?:raten|verbieten|erlauben|befehlen)$/.test(tells))) return true
  if (!tells && !verbAround(s, at, HANDS)) return false
  // "Er schenkte sie eine Rose": there must be somebody else who does it.
  const asked = at === from + 1 && is(s, from, REQUEST) && /^(?:mich|dich)$/.test(word)
  // "Der Graf reichte sie die Hand."
  const giver = phrase(s, from)
  const man = giver?.det && giver.noun === at - 2 && s.finite[at - 1] === SURE && allKinds(new Set([...giver.kinds ?? []].filter(kind => /SIN/.test(kind))), /^NOM\/SIN\/MAS/)
  // Somebody else has to do the giving; otherwise "sie" could be the giver herself. Accepted are a
  // request, a masculine phrase before the verb, another subject pronoun, or a "sie" when that is
  // not the word in question.
  if (!asked && !man && !s.low.slice(from, to).some((one, no) => from + no !== at && /^(?:ich|du|er|wir|man)$/.test(one)) && !(word !== 'sie' && s.low.slice(from, to).includes('sie'))) return false
  for (let place = at + 1; place < to; place++) {
    // "Du kannst sie nicht verkaufen wie ein Sofa."
    if (is(s, place, PREPOSITION) && !s.finite[place] || /^(?:als|wie)$/.test(s.low[place])) return false
    const thing = phrase(s, place)
    // The first phrase behind the pronoun decides. In "Er schenkte sie eine Rose" it is "eine
    // Rose", accusative and not dative, so the thing is found and "sie" must be the receiver.
    if (thing) return thing.det !== null && hasKind(thing.kinds, /^AKK/) && !hasKind(thing.kinds, /^DAT/) && !SPAN.test(s.tokens[thing.noun].text)
  }
  return false
}

/** Whether nothing else in the clause can be what the verb is done to. */
function alone(s: Sentence, at: number, end = at): boolean {
  const [from, to] = half(s, at)
  let subjects = 0
  // "Das sieht mir ähnlich" rightly has the dative. A half clause that begins with "der" or "die"
  // may open with a relative pronoun, which could itself be the object.
  if (/^(?:ähnlich|gleich)$/.test(s.low[at + 1]) || s.low[from] === 'der' || s.low[from] === 'die') return false
  for (let place = from; place < to; place++) {
    if (place >= at && place <= end) continue
    if (/^(?:als|wie)$/.test(s.low[place]) || s.low[place] === 'mehr' && s.low[place + 1] === 'als') break
    // What a preposition governs is not the verb's object, so the whole phrase is jumped over, or
    // the single word behind it when no phrase begins there.
    if (is(s, place, PREPOSITION) && !s.finite[place]) { const governed = phrase(s, place + 1); if (governed) place = governed.noun; else place++; continue }
    if (/^(?:mich|dich|ihn|uns|euch|sich|etwas|nichts|alles|viel|das|dies|was|den|es|einen|keinen|eins|keins|ein|eine|keine|wenig|mehr)$/.test(s.low[place])) return false
    if (/^(?:ich|du|er|wir|man|sie|ihr)$/.test(s.low[place])) { subjects++; continue }
    const found = phrase(s, place)
    if (!found) continue
    // An opening phrase directly before a finite verb counts as the subject if it can be a
    // nominative. Any other phrase that can be an accusative may be the object, and the answer is
    // no.
    if (place === from && s.finite[found.noun + 1] && hasKind(found.kinds, /^NOM/)) subjects++
    else if (hasKind(found.kinds, /^AKK/)) return false
    place = found.noun
  }
  // A clause behind the comma, or what follows a colon, can be the thing asked or heard and takes
  // the accusative's place: "…, ob er kommt".
  const clause = s.tokens[s.to[at]]?.text === ',' && /^(?:dass|ob|was|wie|wo|wer|warum|wann)$/.test(s.low[s.to[at] + 1] ?? '') || s.tokens[s.to[at]]?.text === ':'
  return subjects === 1 && !clause
}

/** "Ich habe ein Hund": a second nominative where the object should be. */
function second(s: Sentence, put: Put, synth: Speaker['synth']): void {
  for (let at = 1; at < s.tokens.length; at++) {
    const sure = UNIQUE.test(s.low[at])
    const gives = /^(?:es|das)$/.test(s.low[at])
    if (!sure && !gives && s.low[at] !== 'sie') continue
    const [from, to] = half(s, at)
    // "es" and "das" are often objects, so they need a verb with which they are typical subjects:
    // "es gibt", "das macht".
    if (gives && !s.tokens.slice(from, to).some((token, no) => s.finite[from + no] === SURE && hasLemma(token, s.low[at] === 'es' ? /^geben$/ : /^(?:machen|ergeben|haben)$/))) continue
    let verb = -1
    const makes = s.low[at] === 'das'
    if (makes && (!opens(s, at) || s.finite[at + 1] !== SURE)) continue
    // The end of the half clause serves as a mark for more than one sure finite verb. The test
    // below then gives up, since it would be unclear which verb belongs to the subject.
    for (let place = from; place < to; place++) if (s.finite[place] === SURE) verb = verb < 0 ? place : to
    // The verb must stand next to the subject or close the half clause, as in a subordinate
    // clause. Verbs that equate two nominatives are let through only with the participle of
    // another verb.
    if (verb < 0 || verb >= to || Math.abs(verb - at) !== 1 && verb < to - 1 || hasLemma(s.tokens[verb], EQUALS) && !s.tokens.slice(from, to).some((word, no) => is(s, from + no, PARTICIPLE) && !hasLemma(word, EQUALS))) continue
    const rest = s.tokens.slice(from, s.to[at])
    const ends = (place: number): boolean => place === to - 1 || s.finite[place + 1] > 0 || place < verb
    if (rest.some((word, no) => from + no !== verb && hasLemma(word, EQUALS) && (!is(s, from + no, POSSESSIVE) || ends(from + no)))) continue
    // "Sie warf ihm ein Blick zu."
    const given = s.low[at] === 'sie' && opens(s, at) && verb === at + 1 && /^(?:mir|dir|ihm|uns|euch|ihnen)$/.test(s.low[verb + 1] ?? '') && !/^(?:gefallen|gehören|fehlen|begegnen|helfen)$/.test(lemmasOf(s.tokens[verb])[0] ?? '')
    const things = s.low[at] === 'sie' && opens(s, at) && verb === at + 1 && hasLemma(s.tokens[verb], /^(?:nehmen|holen|legen|stellen|werfen|heben|packen|waschen|decken|schneiden|betrachten|falten|zerreißen|finden|suchen)$/)
    // "ich", "du", "er", "wir" and "man" need no further proof. A "sie" that no special case
    // covers must open the clause before a verb from `PLAIN_OBJECT`, without a participle later
    // on.
    if (!sure && !given && !things && !(gives && s.low[at] === 'es') && (!hasLemma(s.tokens[verb], gives ? /^(?:machen|ergeben|haben)$/ : PLAIN_OBJECT) || !(at < verb && opens(s, at)) || rest.some((_, no) => from + no > verb && is(s, from + no, PARTICIPLE)))) continue
    // Where the verb comes last, the object lies between subject and verb, as in "weil ich ein
    // Hund habe", so the search starts behind the subject. Otherwise it starts behind whichever of
    // the two comes later: word 3 in "Ich habe ein Hund".
    for (let place = Math.max(verb, at) === verb && verb === to - 1 ? at + 1 : Math.max(verb, at) + 1; place < to; place++) {
      if (is(s, place, PREPOSITION) && !s.finite[place]) { const governed = phrase(s, place + 1); if (governed) place = governed.noun; continue }
      if (/^(?:als|wie|selbst|denn|außer|statt|so)$/.test(s.low[place])) break
      const object = phrase(s, place)
      // "Er hatte sein Lebtag kein Pferd bestiegen."
      // "Das macht bei uns kein Mensch."
      if (!object || makes && !ABSTRACT.test(s.tokens[object.noun].text) || s.tokens[object.noun].text === 'Lebtag' || toHer(s, object)) continue
      // Only a phrase whose readings are all masculine nominative singular is proof. "der"
      // followed by something other than its noun or a known adjective is not trusted, and after
      // "was" a nominative may be right, as in "was ein Kerl".
      if (object.det && !/^(?:hundert|tausend)$/.test(s.low[place + 1]) && !isMark(s.tokens[place - 1]) && allKinds(object.kinds, /^NOM\/SIN\/MAS/) && s.low[place - 1] !== 'was' && !(things && LIVING.test(s.tokens[object.noun].text)) && !(s.low[place] === 'der' && s.tokens[object.noun].text !== s.tokens[place + 1]?.text && !object.adjs.length)) {
        const offers = suggest(synth, { det: object.det, adjs: object.adjs, noun: s.tokens[object.noun] }, { before: 'für' })
        put(object.det, s.tokens[object.noun], offers, 'Das Subjekt steht schon da: Hier gehört der Akkusativ hin.')
        // Ends the whole pass, so a sentence gets at most one report from here.
        return
      }
      // Goes on behind the noun, so that the inside of a phrase already judged is not read as a
      // new one.
      place = object.noun
    }
  }
}
