/*
 * Tells hurried slips apart from correct German by looking at the few words around one place. A
 * rule gets the sentence and a position, tries cheap word tests first, then phrases and verb
 * forms, and gives null as soon as a guard fails; otherwise it returns a mark with the
 * replacement, or a comma to insert. The rules call none of each other and keep no state, so their
 * order of running is set by the list that names them. Where an accusative must be built, `synth`
 * is handed through to `inCase`.
 */
import { commaBefore, mark, type Rule } from '../marks'
import { LIVING } from '../meanings'
import { allKinds, hasKind, inCase, phrase } from '../phrases'
import { governedBy } from '../prepositions'
import {
  ADVERB, ARTICLE, BARE, DECLINED, FINITE, INFINITIVE, NAME, NOUN, NUMBER, PARTICIPLE, POSSESSIVE, PREPOSITION, SURE, UNKNOWN, ends, half, hasLemma, hasVerb, is, large, oneOf, only, opens, person, persons, small, someAre, someOf, textAt, written,
} from '../sentence'

// What is written in a hurry: an ending, a small word or a comma too few.

/** "Er saß in Wartezimmer.", "die Frau an Schalter" */
export const inWithoutArticle: Rule = (s, at) => {
  // The capitalised word must stand directly behind: an article or adjective in between ends the
  // rule here.
  if (!oneOf(s, at, 'in an von') || !large(s, at + 1)) return null
  const noun = textAt(s, at + 1)
  // Matched by its ending, so that compounds count too: "Wartezimmer" passes through "zimmer". The
  // words for "an" below are matched whole instead.
  const room = /(?:zimmer|garten|laden|büro|keller|wald|hof|flur|bett|zug|bus|schrank|haus|dorf|park)$/i.test(noun) && s.low[at] === 'in'
  const desk = /^(?:Schalter|Fenster|Tisch|Strand|Bahnhof|Ufer|Telefon|Himmel|Abend|Nachmittag|Montag|Dienstag|Mittwoch|Donnerstag|Freitag|Samstag|Sonntag|Wochenende)$/.test(noun) && s.low[at] === 'an'
  // "Der Wind riss ihm den Hut von Kopf.", but "von Kopf bis Fuß"
  if (s.low[at] === 'von' && written(s, at + 1, 'Kopf Tisch Stuhl Baum Dach Himmel Pferd Haken Boden') && ends(s, at + 1) && hasVerb(s, s.from[at], at)) return mark(at, at, ['vom'], 'Ist „vom“ gemeint?')
  // A name may stand without an article, and a number, a capital, a dash or a quotation mark
  // behind the noun may make it part of a longer expression.
  if (!room && !desk || !is(s, at + 1, NOUN) || is(s, at + 1, NAME | UNKNOWN) || oneOf(s, at + 2, 'und oder') || is(s, at + 2, NUMBER) || /^\d/.test(textAt(s, at + 2)) || large(s, at + 2) || /^[-–/„“»«"]$/.test(textAt(s, at + 2))) return null
  // The two groups are asked opposite questions. With "an" a verb such as "denken" rules the hint
  // out, since its "an" takes the accusative or belongs to the verb. With "in" a verb of staying
  // must be found, because "im" is dative: "Er saß in Wartezimmer." has "sitzen" and gets "im",
  // while "Er ging in Garten." has none and is left alone.
  const there = desk ? !s.tokens.slice(...half(s, at)).some(word => hasLemma(word, /^(?:denken|glauben|mangeln|fehlen|gewöhnen)$/)) : s.tokens.slice(...half(s, at)).some(word => hasLemma(word, /^(?:sitzen|stehen|liegen|warten|wohnen|schlafen|arbeiten|spielen)$/))
  return there ? mark(at, at, [s.low[at] === 'in' ? 'im' : 'am'], `Ist „${s.low[at] === 'in' ? 'im' : 'am'}“ gemeint?`) : null
}

/** "Es war zum spät." */
export const tooLate: Rule = (s, at) =>
  s.low[at] === 'zum' && only(s, at + 1, BARE | ADVERB) && is(s, at + 1, BARE) && small(s, at + 1) && (/^[.!?]$/.test(textAt(s, at + 2)) || oneOf(s, at + 3, 'um als')) && !opens(s, at) ? mark(at, at, ['zu'], 'Ist „zu“ gemeint?') : null

/** "Sie harte keine Lust." */
export const hadHard: Rule = (s, at) =>
  oneOf(s, at, 'harte harten') && at === s.from[at] + 1 && oneOf(s, at - 1, 'ich er sie es wir') && !large(s, at + 1) && !hasVerb(s, at + 1, half(s, at)[1])
    ? mark(at, at, [s.low[at] === 'harte' ? 'hatte' : 'hatten'], 'Ist „hatte“ gemeint?') : null

/** "Mama kommst du mal?", "Peter hast du den Schlüssel?" */
export const calledFirst: Rule = (s, at) => {
  // `at` is the verb, the name stands right before it and begins the clause. In "Mama kommst du
  // mal?" that is place 2 with "du" at 3. The verb must fit "du", or the name could be its
  // subject.
  if (at < 2 || s.finite[at] !== SURE || s.low[at + 1] !== 'du' || !persons(s.tokens[at]).has('2:SIN') || s.from[at] !== at - 1 || at > 3) return null
  const called = only(s, at - 1, NAME) || written(s, at - 1, 'Mama Papa Oma Opa Mutti Vati Schatz Liebling')
  return called && large(s, at - 1) ? commaBefore(s, at, 'Wer angeredet wird, steht vor einem Komma.') : null
}

/** "Der Mann lachte die Frau schwieg." */
export const twoDo: Rule = (s, at) => {
  // Place 4 is the earliest possible: article, noun and verb fill 1 to 3. A clause that still
  // starts at 1 shows that nothing has parted the two sentences yet.
  if (s.from[at] !== 1 || at < 4 || s.finite[at - 1] !== SURE || !is(s, at, ARTICLE | POSSESSIVE)) return null
  const second = phrase(s, at)
  const first = phrase(s, 1)
  // Exactly one word, the verb, may stand between the first noun and `at`. In "Der Mann lachte die
  // Frau schwieg." the nouns are at 2 and 5, so 2 + 2 = 4 is `at`, and "schwieg" at 6 must end the
  // clause.
  if (!first?.det || !second?.det || first.noun + 2 !== at || s.finite[second.noun + 1] !== SURE || !ends(s, second.noun + 1)) return null
  // A possible nominative is enough here: "die Frau" could be accusative as well, and only the
  // second verb behind it tells.
  const nominative = hasKind(first.kinds, /^NOM/) && hasKind(second.kinds, /^NOM/)
  // A last word that can be an infinitive or a participle may belong to the first verb, as in "Der
  // Mann hat die Frau besucht."
  return nominative && s.low[at - 1] !== s.low[second.noun + 1] && !s.clauses.size && !is(s, second.noun + 1, INFINITIVE | PARTICIPLE) && textAt(s, s.to[at]) === '.'
    ? commaBefore(s, at, 'Zwischen zwei Sätzen steht ein Komma.') : null
}

/** "Mein Onkel, ein alter Seemann konnte nicht schwimmen." */
export const saidOfHim: Rule = (s, at) => {
  if (textAt(s, at - 1) !== ',' || !oneOf(s, at, 'ein eine') || s.from[at - 2] !== 1) return null
  const who = phrase(s, 1)
  const what = phrase(s, at)
  // The 0 is only a filler: the next guard returns before it is used as a place.
  const verb = what ? what.noun + 1 : 0
  // The opening phrase has to end right before the comma. In "Mein Onkel, ein alter Seemann konnte
  // …" its noun is at 2 and `at` is 4; the insertion ends at 6, which makes 7 the verb.
  if (!who?.det || who.noun !== at - 2 || !what?.det || !LIVING.test(textAt(s, who.noun)) && !is(s, who.noun, NAME) && !/(?:mann|frau|onkel|tante)$/i.test(textAt(s, who.noun))) return null
  // Something must follow the verb within its clause, so "Mein Onkel, ein alter Seemann lachte."
  // gets no mark.
  return s.finite[verb] === SURE && !is(s, verb, PARTICIPLE) && persons(s.tokens[verb]).has('3:SIN') && textAt(s, s.to[verb]) === '.' && !ends(s, verb) ? commaBefore(s, verb, 'Was zwischen Subjekt und Verb eingeschoben ist, endet mit einem Komma.') : null
}

/** "Das war das schönste, was ich je gesehen habe." */
export const finestThing: Rule = (s, at) =>
  /ste$/.test(s.low[at]) && small(s, at) && is(s, at, DECLINED) && s.low[at - 1] === 'das' && textAt(s, at + 1) === ',' && s.low[at + 2] === 'was' && !s.old && s.low[at] !== 'meiste'
    ? mark(at, at, [s.low[at].charAt(0).toUpperCase() + s.low[at].slice(1)], 'Hier ist das Adjektiv ein Nomen und wird großgeschrieben.') : null

/** "Der Mann habe ich noch nie gesehen.", but "Der Mann bin ich" */
export const sawHim: Rule = (s, at, { synth }) => {
  const whom = at === 1 ? phrase(s, 1) : null
  const verb = whom ? whom.noun + 1 : 0
  // Each reading must be one that "der" allows, with the masculine nominative among them; a phrase
  // that could already be accusative is thus left alone. "ich", "du" and "wir" can only be
  // nominative, so the subject's seat is taken.
  if (!whom?.det || !allKinds(whom.kinds, /^(?:NOM\/SIN\/MAS|GEN\/PLU|[DG]..\/SIN\/FEM)/) || !hasKind(whom.kinds, /^NOM\/SIN\/MAS/) || s.finite[verb] !== SURE || !oneOf(s, verb + 1, 'ich du wir')) return null
  // Verbs like "sein" have a nominative on both sides. A later "den" or "ihn" may already be the
  // object, which would leave the phrase in front another role.
  if (!person(s.tokens[verb], s.low[verb + 1]) || hasLemma(s.tokens[verb], /^(?:sein|werden|bleiben|heißen)$/) || someOf(s, verb + 2, s.to[verb], 'es das ihn sie den einen')) return null
  return mark(1, whom.noun, inCase(s, whom, 'AKK', synth), 'Das Subjekt steht schon da: Hier gehört der Akkusativ hin.')
}

/** "Er wohnt zwei Jahren in Köln." */
export const sinceYears: Rule = (s, at) => {
  // The ending "-n" is dative plural. An earlier preposition or article in the clause may account
  // for it, as in "vor zwei Jahren".
  if (!is(s, at, NUMBER) || !written(s, at + 1, 'Jahren Tagen Monaten Jahrzehnten') || opens(s, at) || someAre(s, s.from[at], at, PREPOSITION | ARTICLE) || !hasVerb(s, s.from[at], at)) return null
  // The verb must touch the number. The mark replaces the number itself, so it is repeated behind
  // "seit": "zwei" becomes "seit zwei".
  return s.finite[at - 1] === SURE && hasLemma(s.tokens[at - 1], /^(?:wohnen|leben|arbeiten|warten|sein|lernen|kennen)$/) ? mark(at, at, [`seit ${textAt(s, at)}`], 'Hier fehlt „seit“.') : null
}

/** "Er ging Straße entlang." */
export const alongStreet: Rule = (s, at) => {
  // "entlang" behind its noun takes the accusative, so masculine nouns are listed with "den":
  // "Weg" gives "den Weg".
  const way = { Straße: 'die', Weg: 'den', Fluss: 'den', Ufer: 'das', Strand: 'den', Küste: 'die', Bach: 'den', Flur: 'den', Gang: 'den', Mauer: 'die' }[textAt(s, at)]
  return way && s.low[at + 1] === 'entlang' && (s.finite[at - 1] === SURE || only(s, at - 1, ADVERB)) ? mark(at, at, [`${way} ${textAt(s, at)}`], 'Hier fehlt der Artikel.') : null
}

/** "Sie hat den Brief gestern den Brief geschrieben." */
export const thingAgain: Rule = (s, at) => {
  const noun = at + 1
  // "die Meinung über die Meinung"
  if (!oneOf(s, at, 'den einen') || is(s, at - 1, PREPOSITION) || !small(s, at) || !large(s, noun) || !is(s, noun, NOUN)) return null
  const [from] = half(s, at)
  // The slice stops before `at - 1`, so an earlier pair can't overlap the later one. `no` counts
  // from `from`: in "Sie hat den Brief gestern den Brief …", with `from` 1 and `at` 6, the find is
  // 2, meaning place 3.
  const first = s.low.slice(from, at - 1).findIndex((word, no) => word === s.low[at] && textAt(s, from + no + 1) === textAt(s, noun))
  // `at - from - first` is the distance between the two articles, 3 in that example; beyond 5 the
  // repeat is let pass. Prepositions and comparing words can give the second mention a role of its
  // own.
  if (first < 0 || at - from - first > 5 || someOf(s, from, at, 'als wie um für auf an nach vor') || s.tokens.slice(from, s.to[at]).some(word => hasLemma(word, /^(?:sein|bleiben|werden)$/))) return null
  // The later pair is marked, the earlier one stays.
  return mark(at, noun, [''], `„${textAt(s, at)} ${textAt(s, noun)}“ steht in diesem Satz schon einmal.`)
}

/** "Ich habe keine Lust, gehen." */
export const noWish: Rule = (s, at) =>
  textAt(s, at - 1) === ',' && (written(s, at - 2, 'Lust Zeit Angst Mut Kraft') || s.low[at - 2] === 'vor' && hasLemma(s.tokens[at - 3], /^haben$/)) && ends(s, at) && small(s, at) && is(s, at, INFINITIVE) && only(s, at, INFINITIVE | FINITE) && textAt(s, at + 1) === '.'
    ? mark(at, at, [`zu ${s.low[at]}`], 'Dem Infinitiv fehlt „zu“.') : null

/** "Komm Kind wir gehen nach Hause." */
export const calledAmid: Rule = (s, at) =>
  at === 2 && oneOf(s, 1, 'komm kommt hör hört los geh schau warte bitte') && s.tokens.length > 5 && (written(s, at, 'Kind Kinder Junge Leute Mama Papa Oma Opa Schatz Jungs') || only(s, at, NAME) && large(s, at)) && oneOf(s, 3, 'ich wir du das es') && s.finite[4] > 0
    ? commaBefore(s, at, 'Wer angeredet wird, steht zwischen Kommas.') : null

/** "Sie stand Fenster und wartete." */
export const stoodThere: Rule = (s, at) =>
  written(s, at, 'Fenster Tisch Herd Ufer Strand Steuer Tor Schalter') && s.finite[at - 1] === SURE && hasLemma(s.tokens[at - 1], /^(?:stehen|sitzen|warten)$/) && oneOf(s, at - 2, 'ich er sie wir du') && (ends(s, at) || s.low[at + 1] === 'und')
    ? mark(at, at, [`am ${textAt(s, at)}`], 'Hier fehlt „am“.') : null

/**
 * Verbs that take a direct object, so that the phrase behind subject and verb can be expected in
 * the accusative.
 */
const TAKEN = /^(?:nehmen|kaufen|holen|suchen|stecken|finden|öffnen|essen|lesen|tragen|werfen|verlieren|vergessen|packen)$/

/** "Sie nahm der Schlüssel vom Haken." */
export const tookIt: Rule = (s, at, { synth }) => {
  if (s.low[at] !== 'der' || s.finite[at - 1] !== SURE || !oneOf(s, at - 2, 'ich er sie wir du') || !opens(s, at - 2) || !hasLemma(s.tokens[at - 1], TAKEN)) return null
  const what = phrase(s, at)
  // Stricter than `sawHim`: a feminine dative reading ends the rule, since "Sie kaufte der Frau …"
  // is right as it stands. The genitive plural is let through because "der Schlüssel" can be read
  // that way too. Living beings are left out.
  if (!what?.det || !allKinds(what.kinds, /^(?:NOM\/SIN\/MAS|GEN\/PLU)/) || !hasKind(what.kinds, /^NOM/) || LIVING.test(textAt(s, what.noun)) || is(s, what.noun, NAME | UNKNOWN)) return null
  return mark(at, what.noun, inCase(s, what, 'AKK', synth), 'Das Subjekt steht schon da: Hier gehört der Akkusativ hin.')
}

/** "Mit ein Seufzer schloss sie das Buch." */
export const withOne: Rule = (s, at) =>
  s.low[at] === 'ein' && oneOf(s, at - 1, 'mit von bei aus') && governedBy(s, at - 1) !== null && large(s, at + 1) && is(s, at + 1, NOUN) && !written(s, at + 1, 'Paar') && !is(s, at + 1, NAME) && textAt(s, at + 2) !== '-'
    && s.tokens[at + 1].readings.some(({ tag }) => /^SUB:DAT:SIN:(?:MAS|NEU)/.test(tag ?? '')) ? mark(at, at + 1, [`einem ${textAt(s, at + 1)}`], `Nach „${s.low[at - 1]}“ steht der Dativ.`) : null

/** "… und jemanden hustete." */
export const somebodyDid: Rule = (s, at) =>
  oneOf(s, at, 'jemanden niemanden') && at === half(s, at)[0] && s.finite[at + 1] === SURE && ends(s, at + 1) && textAt(s, at + 2) === '.' && (s.low[at - 1] === 'und' || at === 1)
    ? mark(at, at, [textAt(s, at).replace(/en$/, '')], 'Wer etwas tut, steht im Nominativ.') : null

/** "Er konnte das weinen des Kindes nicht ertragen." */
export const doingOf: Rule = (s, at) =>
  s.low[at - 1] === 'das' && small(s, at) && only(s, at, INFINITIVE | FINITE) && is(s, at, INFINITIVE) && (oneOf(s, at + 1, 'des meines seines ihres eines unseres') || at === 2 && s.low[3] === 'der' && s.finite[5] === SURE) && large(s, at + 2)
    ? mark(at, at, [s.low[at].charAt(0).toUpperCase() + s.low[at].slice(1)], 'Hier ist das Verb ein Nomen und wird großgeschrieben.') : null

/** "Mein Onkel war Früher Kapitän." */
export const wasOnce: Rule = (s, at) =>
  written(s, at, 'Früher Später Damals Oft Manchmal Vielleicht Natürlich Plötzlich Trotzdem Wieder Schon Immer') && s.finite[at - 1] === SURE && hasLemma(s.tokens[at - 1], /^(?:sein|haben|werden)$/) && at - 1 > s.from[at] && (large(s, at + 1) || is(s, at + 1, ARTICLE))
    ? mark(at, at, [s.low[at]], 'Mitten im Satz wird dieses Wort kleingeschrieben.') : null

/** "Er sah ich an." */
export const sawI: Rule = (s, at) =>
  oneOf(s, at, 'ich du') && small(s, at) && s.finite[at - 1] === SURE && oneOf(s, at - 2, 'er sie wir man') && opens(s, at - 2) && !person(s.tokens[at - 1], s.low[at]) && !(s.finite[at + 1] > 0)
    ? mark(at, at, s.low[at] === 'ich' ? ['mich', 'mir'] : ['dich', 'dir'], 'Das Subjekt steht schon da.') : null
