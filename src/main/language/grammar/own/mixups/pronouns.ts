import { WITH_ACCUSATIVE } from '../actions'
import { standsForHim } from '../doubts'
import { hasKind, phrase } from '../phrases'
import { tagFits } from '../readings'
import {
  ADVERB, ARTICLE, BARE, DECLINED, INFINITIVE, MAYBE, NAME, NOMINAL, NOUN, NUMBER, PARTICIPLE, PARTICLE, POSSESSIVE, PREPOSITION, PRONOUN, SURE, among, ends, half, hasLemma, hasVerb, hasVerbOf, is, large, lemmasOf, oneOf, only, opens, small, someAre, textAt, wordAt, type Sentence,
} from '../sentence'
import { asks, verbBeside, type Tell, type Told } from './tell'

// Pronouns and what sounds like them: "ihm" and "im", "ihn" and "in", "den" and "denn", "wen" and "wenn".

const WHOM: Told = ['ihm', 'Das Pronomen schreibt man mit h: „ihm“.']
const HIM: Told = ['ihn', 'Das Pronomen heißt „ihn“.']
const ASKING: Told = ['denn', 'Das Fragewörtchen schreibt man mit zwei n: „denn“.']
const BECAUSE: Told = ['denn', 'Der Grund folgt mit „denn“, mit zwei n.']
const IF: Told = ['wenn', 'Eine Bedingung leitet „wenn“ ein, mit zwei n.']
const WHEN: Told = ['wann', 'Nach der Zeit fragt „wann“.']

const PLACE = among(`
  Garten Haus Wald Winter Sommer Herbst Frühling Frühjahr Januar Februar März April Mai Juni Juli August September Oktober
  November Dezember Zimmer Schrank Bett Auto Zug Bus Park Kino Büro Keller Hof Dorf Krankenhaus Urlaub Dunkeln Radio Fernsehen
  Internet Jahr Jahre Moment Augenblick Kopf Flur Bad Hotel Restaurant Café Supermarkt Laden Norden Süden Osten Westen
  Hintergrund Vordergrund Schatten Traum Schlaf Stall Kühlschrank Wohnzimmer Schlafzimmer Badezimmer Kinderzimmer Treppenhaus
  Theater Zoo Meer Fluss See Himmel Schloss Turm Hafen Gefängnis Spiegel Kamin Ofen Koffer Wagen Zelt Boot Nebel Gegenteil
  Grunde`)

/** Whether something that has an article or a capital stands in a stretch. */
const holdsThing = (s: Sentence, from: number, to: number): boolean =>
  someAre(s, from, to, ARTICLE | POSSESSIVE | NUMBER) || s.tokens.slice(from, to).some((_, no) => large(s, from + no))

export const PRONOUNS: Record<string, Tell> = {
  im(s, at) {
    const next = at + 1
    // "im zu bauenden Haus"
    if (next >= s.to[at] || !small(s, next) || wordAt(s, next) === 'zu' && is(s, next + 1, DECLINED)) return null
    // "Er half im in den Mantel."
    if (oneOf(s, next, 'in ins auf an aus um bei zu mit von') && verbBeside(s, at, MAYBE)) return WHOM
    // "im dem Haus"
    if (oneOf(s, next, 'dem der diesem dieser einem einer seinem ihrem meinem')) return ['in', 'In „im“ steckt schon ein Artikel.']
    // "mit im nach Hause"
    if (oneOf(s, at - 1, 'mit von zu bei für neben hinter') && is(s, next, PREPOSITION | ADVERB) && !is(s, next, DECLINED) && !is(s, next + 1, DECLINED)) return WHOM
    // "im noch laufenden Betrieb"
    if (is(s, next + 1, DECLINED) && !is(s, next + 1, ARTICLE | POSSESSIVE | PRONOUN)) return null
    // "Der Hund lief im hinterher."
    if (oneOf(s, next, 'hinterher entgegen gegenüber nach zu zuvor') && ends(s, next) && verbBeside(s, at)) return WHOM
    // "Ich habe im alles erzählt."
    if (is(s, next, DECLINED)) return null
    return is(s, next, ARTICLE | POSSESSIVE) || oneOf(s, next, GIVEN) ? WHOM : null
  },

  ihm(s, at) {
    const next = at + 1
    const noun = textAt(s, next)
    if (is(s, at - 1, PREPOSITION) || wordAt(s, at + 2) === 'und') return null
    // "Er gab ihm Wasser": what somebody is given needs no article.
    if (s.finite[at - 1] && hasLemma(s.tokens[at - 1], /^(?:geben|schenken|leisten|bringen|zeigen|machen|spenden|wünschen|nehmen)$/)) return null
    // "Sie ging ihm Garten spazieren.", "ihm Gehen"
    const place = PLACE.test(noun) || /^(?:Sitzen|Stehen|Liegen|Gehen|Laufen|Schlafen|Fallen|Vorbeigehen|Rudern|Schwimmen|Fahren)$/.test(noun)
    return place || liesThere(s, at) ? ['im', '„In dem“ wird zu „im“, ohne h.'] : null
  },

  in(s, at) {
    const next = at + 1
    const behindVerb = s.finite[at - 1] === SURE
    if (!verbBeside(s, at) || is(s, at - 1, PREPOSITION) && !s.finite[at - 1] || oneOf(s, at - 1, 'ist sind war total voll sehr gerade wieder')) return null
    if (behindVerb) {
      const verb = s.tokens[at - 1]
      // "Ich finde in nett."
      if (ends(s, next) && only(s, next, BARE) && hasLemma(verb, /^finden$/)) return HIM
      // "Ich liebe in."
      if (ends(s, at) && WITH_ACCUSATIVE.test(lemmasOf(verb)[0] ?? '') && oneOf(s, at - 2, 'ich du er sie wir')) return HIM
      // "Sie sah in lange an."
      if (oneOf(s, next, HOW) && oneOf(s, next + 1, 'an aus ab fort weg auf zurück hinaus herein hinein ein') && half(s, at)[1] === next + 2) return HIM
      // "Ich kenne in schon lange."
      const known = oneOf(s, next, 'schon noch nicht nie kaum auch immer gut sehr gestern heute oft lange') && oneOf(s, at - 2, 'ich du er sie wir man')
      if (known && !holdsThing(s, next, half(s, at)[1])) return HIM
    }
    // "Ich habe in gesehen.", "Hast du in nicht gesehen?"
    if (next >= s.to[at] || !small(s, next) || wordAt(s, next) === 'etwa') return null
    if (!behindVerb && !oneOf(s, at - 1, 'ich du er sie wir ihr man nicht')) return null
    const done = is(s, next, PARTICIPLE | INFINITIVE) && !is(s, next, DECLINED | ADVERB | ARTICLE | POSSESSIVE | NUMBER)
    const then = ends(s, next) || is(s, next + 1, PARTICIPLE | INFINITIVE) && small(s, next + 1) && !is(s, next + 1, DECLINED)
    return done || then && oneOf(s, next, 'nicht nie sehr gestern heute oft an zu') ? HIM : null
  },

  den(s, at) {
    const next = at + 1
    if (asks(s) && !opens(s, at)) {
      // "Hast du den nichts gehört?", "Was hast du den gemacht?"
      const short = wordAt(s, next) === 'nichts' || wordAt(s, s.from[at]) === 'was' && is(s, next, PARTICIPLE) && ends(s, next)
      if (short && hasVerb(s, s.from[at], at)) return ASKING
      // "Was ist den hier los?"
      const alone = !phrase(s, at) && !large(s, next) && !is(s, next, DECLINED | NUMBER | NAME | NOMINAL) && wordAt(s, next) !== 'auch'
      if (alone && !is(s, at - 1, PREPOSITION) && hasVerbOf(s, ...half(s, at), /^(?:sein|heißen|gehen|kommen|werden)$/)) return ASKING
    }
    const comma = textAt(s, at - 1) === ','
    // "Sie zog die Vorhänge zu, den die Sonne blendete."
    const cause = comma && oneOf(s, next, 'der die das mein meine sein seine ihr ihre') ? phrase(s, next) : null
    const closed = cause && (cause.noun + 2 < s.to[at] || is(s, at - 2, PARTICLE | PARTICIPLE | BARE))
    if (closed && s.finite[cause.noun + 1] === SURE && !large(s, at - 2) && !oneOf(s, at - 2, 'einen keinen jemanden niemanden jeden den dem ihn')) return BECAUSE
    // "Ich blieb, den ich war müde."
    const verb = next + 1
    if (!comma && at !== 1 || !oneOf(s, next, 'ich er sie es wir ihr du das') || s.finite[verb] !== SURE || ends(s, verb)) return null
    if (verbBeside(s, verb) || hasVerb(s, verb + 1, s.to[at])) return null
    const being = hasLemma(s.tokens[verb], /^sein$/) && is(s, s.to[at] - 1, BARE)
    return being || !standsForHim(s, at) ? BECAUSE : null
  },

  denn(s, at) {
    const next = at + 1
    const end = s.to[at]
    // "ein Brief, denn er noch nicht kannte"
    const masculine = textAt(s, at - 1) === ',' && is(s, at - 2, NOUN) && tagFits(s.tokens[at - 2], /^SUB:\w+:SIN:MAS/)
    const clause = end - at > 3 && oneOf(s, next, 'ich du er sie wir man') && s.finite[end - 1] === SURE && !hasVerb(s, next + 1, end - 1)
    if (masculine && clause) return ['den', 'Hier bezieht sich das Wort auf das Nomen davor: „den“ mit einem n.']
    // "Er sah denn Mann."
    const thing = next < end && !opens(s, at) && !asks(s) ? phrase(s, next) : null
    if (!thing?.kinds || thing.det || thing.noun !== next && !thing.adjs.length) return null
    if (!verbBeside(s, at) || hasVerb(s, thing.noun + 1, half(s, at)[1]) || is(s, at - 1, BARE)) return null
    if (!is(s, at - 1, PREPOSITION | NOUN | ADVERB) && s.finite[at - 1] !== SURE) return null
    const bent = thing.adjs.some(({ text }) => text.endsWith('en')) && tagFits(s.tokens[thing.noun], /^SUB:AKK:SIN:MAS/)
    return bent || [...thing.kinds].some(kind => /^(?:AKK|DAT)\/SIN\/MAS/.test(kind)) ? ['den', 'Der Artikel hat nur ein n: „den“.'] : null
  },

  wen(s, at) {
    const next = at + 1
    const comma = s.to[at]
    const verb = comma - 1
    if (!opens(s, at) || s.finite[verb] !== SURE) return null
    if (!oneOf(s, next, 'ich du er sie es wir ihr man') && !is(s, next, ARTICLE | POSSESSIVE)) return null
    const clause = textAt(s, comma) === ','
    // "Wen ihr Mann meinte, wusste sie nicht."
    if (clause && !oneOf(s, next, 'ich du er wir es das') && hasLemma(s.tokens[comma + 1] ?? s.tokens[0], /^(?:wissen|sagen|fragen|verraten|erfahren|gehen|bleiben|erzählen|sehen|ahnen)$/)) return null
    if (at === 1) {
      if (!clause || s.finite[comma + 1] !== SURE) return null
      // "Wen es dunkel wird, gehen wir."
      if (wordAt(s, next) === 'es' && hasLemma(s.tokens[verb], /^(?:werden|regnen|schneien|klingeln|geben|gehen|klappen|sein)$/)) return IF
      // "Wen du willst, komme ich mit."
      if (!oneOf(s, comma + 2, 'ich du er sie es wir ihr man das der die')) return null
      return hasLemma(s.tokens[verb], /^(?:wollen|kommen|gehen|bleiben|schlafen|sein|können|fahren|lachen|weinen|aufwachen|regnen|sterben)$/) || holdsObject(s, next + 1, verb) ? IF : null
    }
    // "Niemand wusste, wen die Fähre zurückkommen würde."
    const goes = /(?:kommen|gehen|abfahren|losfahren|anfangen|beginnen|enden|aufhören|bleiben|sterben|ankommen|eintreffen|schlafen)$/.test(wordAt(s, verb - 1)) && !/(?:um|hinter|über|durch)gehen$/.test(wordAt(s, verb - 1))
    if (goes && is(s, verb - 1, INFINITIVE) && hasLemma(s.tokens[verb], /^(?:werden|können|müssen|sollen|wollen|dürfen)$/)) {
      return /^(?:wissen|fragen|sagen|erfahren|verraten|ahnen)$/.test(lemmasOf(s.tokens[at - 2] ?? s.tokens[0])[0] ?? '') ? WHEN : IF
    }
    // "Ich freue mich, wen du kommst."
    if (!hasLemma(s.tokens[verb], /^(?:kommen|gehen|sein|regnen|schlafen|bleiben|haben|können)$/) || is(s, verb - 1, PARTICIPLE)) return null
    // "um zu sagen, wen sie vor sich hatten"
    return hasLemma(s.tokens[verb], /^(?:haben|können)$/) && (comma - next < 4 || !holdsObject(s, next + 1, verb)) ? null : IF
  },

  wenn(s, at) {
    const end = s.to[at]
    // "Ich weiß nicht, wenn sie zurückkommt."
    const doubted = textAt(s, at - 1) === ',' && oneOf(s, at - 2, 'nicht niemand keiner') && textAt(s, end) === '.'
    const goes = s.finite[end - 1] === SURE && /(?:komm|geh|fähr|fang|fäng|beginn|endet)/.test(wordAt(s, end - 1))
    if (doubted && goes && s.tokens.slice(s.from[at - 2], at - 1).some(word => hasLemma(word, /^(?:wissen|ahnen)$/))) return WHEN
    // "Wenn hast du gesehen?"
    if (at !== 1 || s.finite[2] !== SURE || !oneOf(s, 3, 'ich du er sie wir ihr') || !asks(s) || textAt(s, end) !== '?') return null
    const done = s.tokens.slice(2, end).some(word => hasLemma(word, /^(?:sehen|treffen|lieben|meinen|fragen|anrufen|besuchen|suchen|kennen|heiraten|mögen|einladen)$/))
    return done ? ['wen', 'Nach einer Person fragt „wen“, mit einem n.'] : null
  },
}

/** What stands behind whom something is told or done. */
const GIVEN = `alles nichts etwas nicht sehr gern gerne einfach immer nie schon noch sofort auch leid weh egal heute gestern helfen geholfen gegeben
  gesagt gezeigt gehört gefallen erzählt zugehört gedankt verziehen vertraut wieder doch endlich leider klar`
const HOW = 'lange kurz nur stumm fragend böse genau ernst schweigend erstaunt wütend traurig freundlich erschrocken wieder einfach sofort morgen'

/** "Das Buch liegt ihm Regal." */
function liesThere(s: Sentence, at: number): boolean {
  const next = at + 1
  if (!ends(s, next) || is(s, next, NAME | NOMINAL) || !tagFits(s.tokens[next], /^SUB:DAT:SIN:(?:MAS|NEU)$/)) return false
  return s.tokens.slice(...half(s, at)).some(word => hasLemma(word, /^(?:liegen|sitzen|wohnen|schlafen|hängen|arbeiten|leben|parken)$/))
}

/** Whether a stretch holds what can be done to. */
function holdsObject(s: Sentence, from: number, to: number): boolean {
  for (let at = from; at < to; at++) {
    const object = phrase(s, at)
    if (object && hasKind(object.kinds, /^AKK/)) return true
  }
  return false
}
