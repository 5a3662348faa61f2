import { verbAround } from './actions'
import { SPAN } from './meanings'
import { allKinds, hasKind, phrase, type Phrase } from './phrases'
import {
  ARTICLE, NOUN, PARTICLE, PERSON, POSSESSIVE, PREPOSITION, SURE, UNKNOWN, among, half, hasLemma, is, oneOf, range, textAt, toDoAt, written, type Sentence,
} from './sentence'

// Which case a preposition asks of the words behind it, and whether it governs them at all.

/** Cases as the kinds of a phrase begin; several are parted by a stroke: "DAT|AKK". */
export type Cases = string

const each = (words: string, casus: Cases): Record<string, Cases> => Object.fromEntries(words.split(' ').map(word => [word, casus]))

/** Prepositions that always ask for the same. Those that are other words as often, as "bis", are left out. */
const GOVERNED: Record<string, Cases> = {
  ...each('mit von zu bei aus nach seit samt außer gemäß gegenüber mitsamt nebst', 'DAT'),
  ...each('für durch gegen ohne um', 'AKK'),
  ...each('aufgrund angesichts anstelle oberhalb unterhalb jenseits diesseits hinsichtlich infolge', 'GEN'),
  ...each('während wegen trotz innerhalb außerhalb', 'GEN|DAT'),
  statt: 'GEN|DAT|AKK',
}
/** "in der Stadt", "in die Stadt": has the dative where something is, and the accusative where it gets to. */
export const EITHER = /^(?:in|an|auf|hinter|neben|über|unter|vor|zwischen)$/
export const BOTH: Cases = 'DAT|AKK'

const RELATIVE = 'der dem den die das deren dessen denen welcher welchen welchem welches'

/** What the preposition at a place asks for; null where none stands there or it governs nothing behind it. */
export function governedBy(s: Sentence, at: number): Cases | null {
  const word = s.low[at]
  const cases = Object.hasOwn(GOVERNED, word) ? GOVERNED[word] : EITHER.test(word) ? BOTH : null
  if (!cases || !is(s, at, PREPOSITION) || s.mistaken.has(at)) return null
  // "Er sah mich an", "bis auf"
  if (at + 1 >= s.to[at] || s.low[at - 1] === 'bis') return null
  // "die Frau, mit der Kinder spielten"
  if (textAt(s, at - 1) === ',' && oneOf(s, at + 1, RELATIVE) && !is(s, at + 2, NOUN)) return null
  if (Object.hasOwn(PARTED, word) && PARTED[word](s, at)) return null
  return cases.startsWith('GEN') && ownedInFront(s, at) ? null : cases
}

const BEHIND_NACH = 'Anschein Meinung Ansicht Reihe Name Namen Art Form Größe Gefühl Wissens Auffassung Sinn Natur Wesen Möglichkeit Länge Sage Recht'

/** Shows that a preposition belongs to what stands in front, or heads a clause. */
const PARTED: Record<string, (s: Sentence, at: number) => boolean> = {
  // "Was ist das für ein Hund?"
  für: (s, at) => s.low.slice(half(s, at)[0], at).includes('was'),
  // "von Kindheit an", "von klein auf"
  an: closesVon,
  auf: closesVon,
  // "vom Fenster aus", "darauf aus"
  aus: (s, at) => closesVon(s, at) || s.low.slice(half(s, at)[0], at).some(word => /^(?:vo[nm]|da?rauf)$/.test(word)),
  // "nach und nach", "der Reihe nach"
  nach: (s, at) => s.low[at - 1] === 'nach' || s.low[at - 2] === 'nach' || written(s, at - 1, BEHIND_NACH),
  // "dem Haus gegenüber"
  gegenüber: (s, at) => at > half(s, at)[0],
  außer: (s, at) => !oneOf(s, at + 1, 'mich dich ihn'),
  // "um des Friedens willen", "um ihm zu helfen"
  um: (s, at) => s.low.indexOf('willen', at) > 0 || toDoLater(s, at),
  zu(s, at) {
    // "ab und zu"
    if (s.low[at - 1] === 'und' && s.low[at - 2] === 'ab') return true
    // "zu gehen", "zu groß"
    return !is(s, at + 1, ARTICLE | POSSESSIVE) && !/^(?:mich|dich|ihn|dies|jen)/.test(s.low[at + 1])
  },
  // "seit die Kinder fort sind"
  seit(s, at) {
    const end = half(s, at)[1]
    for (let place = at + 1; place < end; place++) {
      if (s.finite[place] === SURE && !oneOf(s, place + 1, 'ich du er sie es wir ihr man')) return true
    }
    return false
  },
  // "während die Mutter schlief", but "Während die Fahrt schlief er."
  während(s, at) {
    const long = phrase(s, at + 1)
    if (!long?.det || at !== 1) return true
    return s.finite[long.noun + 1] !== SURE || !oneOf(s, long.noun + 2, 'ich er sie es wir man')
  },
}

/** Whether the words right in front of a place are governed by "von". */
function closesVon(s: Sentence, at: number): boolean {
  for (let place = at - 1; place >= s.from[at]; place--) {
    if (/^vo[nm]$/.test(s.low[place])) return (phrase(s, place + 1)?.noun ?? place + 1) === at - 1
  }
  return false
}

/** "des Krieges wegen", "von Amts wegen": what is governed stands in front. */
const ownedInFront = (s: Sentence, at: number): boolean =>
  is(s, at - 1, NOUN) && (s.low[at - 2] === 'von' || s.tokens[at - 1].readings.some(({ tag }) => tag?.startsWith('SUB:GEN:SIN')))

/** Whether an infinitive with "zu" comes anywhere behind. */
const toDoLater = (s: Sentence, at: number): boolean =>
  s.low.some((_, place) => place > at && toDoAt(s, place))

/** Whether an infinitive with "zu" ends the clause: the words behind "um", "ohne" or "statt" belong to it. */
export function toDo(s: Sentence, at: number): boolean {
  for (let place = at + 1; place < s.to[at]; place++) {
    if (toDoAt(s, place)) return true
    // "wegzuflitzen", which no dictionary has
    if (is(s, place, UNKNOWN) && /^\p{Ll}{2,}zu\p{Ll}+n$/u.test(s.tokens[place].text)) return true
    if (s.finite[place] === SURE) return false
  }
  return false
}

/** What a verb says with a preposition that can have either case. */
const WITH: [verbs: RegExp, preposition: RegExp, casus: Cases][] = [
  [/^(?:denken|glauben|erinnern|gewöhnen|appellieren|anpassen|wenden|schicken|verkaufen|vermieten)$/, /^an$/, 'AKK'],
  [/^(?:warten|achten|freuen|hoffen|antworten|verzichten|aufpassen|reagieren|konzentrieren|vorbereiten|verlassen|schimpfen|vertrauen|klettern|steigen|einigen|beschränken)$/, /^auf$/, 'AKK'],
  [/^(?:sprechen|reden|nachdenken|wundern|beschweren|diskutieren|lachen|ärgern|freuen|klagen|streiten|informieren|berichten|schreiben|staunen|weinen|aufregen|spotten|schimpfen|lästern|stolpern|beugen)$/, /^über$/, 'AKK'],
  [/^(?:verlieben|eintreten|einsteigen|verwandeln|einmischen|vertiefen|einteilen)$/, /^in$/, 'AKK'],
  [/^(?:lehnen|anlehnen|klammern|pressen|drücken|schmiegen)$/, /^an$/, 'AKK'],
  [/^(?:verstecken|verbergen|verschanzen)$/, /^(?:hinter|unter|in|vor)$/, 'DAT'],
  [/^(?:fürchten|warnen|schützen|fliehen|flüchten|verstecken|ekeln|erschrecken|zittern|weglaufen|retten|verneigen|verbeugen)$/, /^vor$/, 'DAT'],
  [/^(?:leiden|teilnehmen|arbeiten|zweifeln|sterben|erkranken|scheitern|mitwirken|verzweifeln)$/, /^an$/, 'DAT'],
]

/** Which of its two cases a preposition has here; undefined where nothing tells. */
export function meantCase(s: Sentence, at: number, behind: Phrase | null): Cases | undefined {
  if (!EITHER.test(s.low[at])) return undefined
  return askedByVerb(s, at) ?? (behind && timeAtHead(s, at, behind) ? 'DAT' : undefined)
}

/** The case that the verb of the clause, or "Angst", asks for. */
function askedByVerb(s: Sentence, at: number): Cases | undefined {
  const word = s.low[at]
  if (word === 'vor' && (ago(s, at) || written(s, at - 1, 'Angst Furcht Respekt Schutz Ekel Flucht Scheu'))) return 'DAT'
  const verb = verbAround(s, at, /./)
  if (!verb) return undefined
  // Of two such phrases nobody can say which one is meant.
  if (range(s, at).filter(one => one === word).length > 1) return undefined
  const own = WITH.find(([verbs, preposition]) => preposition.test(word) && verbs.test(verb))
  if (!own) return putThere(s, at, verb) ? 'AKK' : undefined
  if (verb === 'erinnern' && dayOfSomething(s, at)) return own[2]
  // "An dem Tag dachte er nicht."
  if (s.low[s.from[at]] === word) return undefined
  // "Er dachte an diesem Abend nicht mehr."
  if (verb !== 'erinnern' && word === 'an' && written(s, at + 2, 'Tag Abend Morgen Ende Anfang Nachmittag Vormittag')) return undefined
  return tellsWhere(s, at, verb) ? undefined : own[2]
}

const SPANS = 'Woche Weile Stunde Minute Monat Jahr Jahrzehnt Jahrhundert Tag Augenblick Moment Zeit Sekunde'

/** "vor einer Woche" */
function ago(s: Sentence, at: number): boolean {
  const time = phrase(s, at + 1)
  return !!time?.det && written(s, time.noun, SPANS) && written(s, at + 1, 'eine ein einen kurze kurzer lange langer')
}

/** "Sie erinnerte sich an dem Tag ihrer Hochzeit." */
function dayOfSomething(s: Sentence, at: number): boolean {
  const day = phrase(s, at + 1)
  if (!day?.det || !written(s, day.noun, 'Tag Abend Morgen Sommer Winter Moment Augenblick')) return false
  return day.noun + 1 < s.to[at] && allKinds(phrase(s, day.noun + 1)?.kinds ?? null, /^(?:GEN|DAT)/)
}

/** "sich setzen", "etwas legen": where to, not where. */
const PUTS = /^(?:setzen|legen|stellen|hinlegen|werfen|hineinlegen)$/
/** Where things are put. Of other places nobody can tell whether it is there that they are: "Sie setzt ein Passwort auf ihrer Seite." */
export const SURFACE = /(?:[Tt]isch|[Ss]tuhl|[Bb]ank|[Bb]ett|[Ss]ofa|[Ss]essel|[Hh]ocker|[Bb]oden|[Rr]egal|[Ss]chrank|[Hh]erd|[Tt]eller|[Ss]tufe|[Pp]latz|[Ss]choß|[Tt]asche|[Kk]offer|[Kk]orb|[Kk]iste|[Ss]chublade|[Ff]ensterbrett|[Tt]heke|[Tt]resen|[Kk]issen|[Dd]ecke|[Ss]chulter|[Rr]ücken|[Kk]opf|[Ww]and|[Oo]fen|[Vv]ase|[Rr]ucksack|[Tt]reppe|[Ss]tein|[Ll]ehne)$/

/** "Er setzte sich auf dem Stuhl." */
function putThere(s: Sentence, at: number, verb: string): boolean {
  const [from, to] = half(s, at)
  if (!PUTS.test(verb) || !oneOf(s, at, 'auf in an neben unter hinter')) return false
  // "Er stellte Fragen in der Schule."
  if (verb === 'stellen' && written(s, at - 1, 'Frage Fragen Anträge Antrag Sicht Forderungen Bedingungen Aufgaben')) return false
  if (!oneOf(s, at - 1, 'sich mich') && !is(s, at - 1, NOUN)) return false
  // "Er setzte sich in der Schule durch."
  if (at <= from + 1 || is(s, to - 1, PARTICLE)) return false
  return at + 2 >= to || SURFACE.test(s.tokens[phrase(s, at + 1)?.noun ?? 0].text)
}

/** What somebody waits for, thinks or speaks of, and no place or time of doing so. */
const AIMS = among(`
  Morgen Abend Frühling Sommer Winter Regen Urlaub Geburtstag Hochzeit Ferien Antwort Anruf Bescheid Ergebnis Nachricht Bus
  Taxi Arzt Ärztin Chef Chefin Lehrer Lehrerin Freund Freundin Mann Frau Kind Mutter Vater Eltern Bruder Schwester Großvater
  Großmutter Großeltern Enkel Enkelin Oma Opa Onkel Tante Sohn Tochter Junge Mädchen Nachbar Nachbarin Hund Katze Prinz
  Prinzessin Wetter Film Witz Problem Thema Frage Vorschlag Politik Vergangenheit Zukunft Kindheit Fehler Idee Plan Leben Tod
  Liebe Geschenk Überraschung Besuch Wahrheit`)
const LEANS = /^(?:lehnen|anlehnen|klammern|pressen|drücken|schmiegen|beugen)$/
const FLEES = /^(?:fliehen|flüchten|retten|weglaufen|arbeiten|warnen)$/
const SHELTER = /(?:[Tt]ür|[Tt]or|[Hh]aus|[Hh]ütte|[Ss]tadt|[Hh]öhle|[Ss]chwelle)$/
/** Whatever stands behind their preposition is what they are about. */
const ALWAYS_ABOUT = among(`
  fürchten schützen ekeln erschrecken zittern verneigen verbeugen verstecken verbergen verschanzen leiden teilnehmen zweifeln
  sterben erkranken scheitern mitwirken verzweifeln`)
const SELF = 'mich dich sich uns'

/** Whether the words behind a preposition may tell where or when instead: "Er wartete auf dem Bahnsteig." */
function tellsWhere(s: Sentence, at: number, verb: string): boolean {
  const aim = phrase(s, at + 1)
  if (!aim) return beside(s, at, verb)
  // "Sie arbeitete sich an die Spitze."
  if (verb === 'arbeiten' && s.low.slice(s.from[at], at).includes('sich')) return true
  // "Er floh vor die Tür."
  if (FLEES.test(verb)) return SHELTER.test(s.tokens[aim.noun].text)
  if (ALWAYS_ABOUT.test(verb)) return false
  // "Er erinnerte sich an dem Geruch.", but "Er erinnerte sich an dem Abend nicht mehr."
  if (verb === 'erinnern') return SPAN.test(s.tokens[aim.noun].text)
  if (LEANS.test(verb)) return !oneOf(s, at - 1, SELF) && !thingInFront(s, at) || aim.noun + 1 < half(s, at)[1]
  return !AIMS.test(s.tokens[aim.noun].text)
}

/** The same of a person: "Der Hund lehnte an mir", "weil über uns die Nachbarn stritten". */
function beside(s: Sentence, at: number, verb: string): boolean {
  const [from, to] = half(s, at)
  const next = at + 2
  if (at === from || /^(?:vorbei|vorüber|entlang|hoch|herum|empor|(?:hin|her)(?:auf|ab|unter))$/.test(s.low[next] ?? '')) return true
  // "Das Kind auf mir freute sich."
  if (s.finite[next] && next + 1 < to) return true
  if (LEANS.test(verb)) return !oneOf(s, at - 1, SELF) || next < to
  return s.low[at] === 'über' && !oneOf(s, from, 'ich du er sie wir ihr alle')
}

/** "Er lehnte das Rad an …": whether what is put there stands between its verb and a place. */
function thingInFront(s: Sentence, at: number): boolean {
  for (let from = at - 1; from > s.from[at]; from--) {
    const thing = phrase(s, from)
    if (thing?.det && thing.noun === at - 1) return s.finite[from - 1] === SURE && is(s, from - 2, PERSON | NOUN) && hasKind(thing.kinds, /^AKK/)
  }
  return false
}

const TIMES: Record<string, string> = {
  in: 'Moment Augenblick Monat Winter Sommer Herbst Frühling Jahr',
  an: 'Tag Abend Morgen Nachmittag Vormittag Montag Dienstag Mittwoch Donnerstag Freitag Samstag Sonntag',
}

/** "In diesen Moment klingelte es.": a time at the head of a sentence stands in the dative. */
function timeAtHead(s: Sentence, at: number, { det, noun, kinds }: Phrase): boolean {
  const times = TIMES[s.low[at]]
  if (at !== 1 || !times || !written(s, noun, times)) return false
  if (!det || !allKinds(kinds, /^AKK\/SIN/) || s.finite[noun + 1] !== SURE) return false
  // "An diesen Tag erinnert er sich."
  return !hasLemma(s.tokens[noun + 1], /^(?:erinnern|denken|glauben|gewöhnen|knüpfen|fallen|gehören|blicken|führen)$/)
}
