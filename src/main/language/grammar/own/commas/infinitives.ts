import { commaBefore, type Rule } from '../marks'
import { phrase } from '../phrases'
import {
  ARTICLE, COORDINATE, DECLINED, INFINITIVE, MAYBE, NOUN, NUMBER, PARTICIPLE, POSSESSIVE, PREPOSITION, SURE, VERBAL, WITH_ZU, among, hasLemma, hasVerb, is, large, oneOf, opens, past, person, small, someOf, textAt, type Sentence,
} from '../sentence'
import { mainBefore, nounly } from '../subordinates'
import { BEFORE_INFINITIVE, BEHIND_INFINITIVE, SUBJECT, placeOf } from './tell'

// The commas around an infinitive with "zu" that has words of its own: "Er ging, um sie zu sehen."

/** Where an infinitive with "zu" ends, from a place on and before the next finite verb; -1 for none. */
function toDo(s: Sentence, from: number): number {
  for (let at = from; at < s.to[from]; at++) {
    if (is(s, at, WITH_ZU) && !is(s, at, NOUN)) return at
    if (s.low[at] === 'zu' && at + 1 < s.to[from] && is(s, at + 1, INFINITIVE) && !large(s, at + 1)) return at + 1
    // "um verliebt zu sein": no finite verb, though it looks like one
    if (s.finite[at] === SURE && !(s.low[at + 1] === 'zu' && oneOf(s, at + 2, 'haben sein werden'))) return -1
  }
  return -1
}

const HEADS = 'um ohne statt anstatt'

/** "Er ging um sie zu sehen.", "Um besser zu sehen stieg sie auf den Stuhl." */
export const headed: Rule = (s, head) => {
  if (!oneOf(s, head, HEADS) && s.low[head] !== 'außer') return null
  const end = toDo(s, head + 1)
  // "ohne Hut und ohne ein Wort zu sagen"
  if (end < 0 || someOf(s, head + 1, end, HEADS) || someOf(s, s.from[head], head, HEADS) || closed(s, head)) return null
  const place = placeOf(s, head)
  if (opens(s, head) || place < 0) return mainBehind(s, end) ? commaBefore(s, end + 1, BEHIND_INFINITIVE) : null
  return governed(s, head, end) || s.low[head] === 'um' && aboutIt(s, head, end) ? null : commaBefore(s, place, `Vor einer Infinitivgruppe mit „${s.low[head]}“ steht ein Komma.`)
}

const AT_ANY_PRICE = /^um (?:keinen preis|jeden preis|alles in|nichts in|kein geld|himmels willen|gottes willen)$/

/** "ohne weiteres", "um keinen Preis", "um diese Zeit", "außer Atem": expressions that head nothing. */
function closed(s: Sentence, head: number): boolean {
  if (s.low[head + 1] === 'weiteres' || s.low[head] === 'außer' && nounly(s, head + 1)) return true
  if (AT_ANY_PRICE.test(s.low.slice(head, head + 3).join(' '))) return true
  return s.low[head] === 'um' && oneOf(s, head + 1, 'diese jene die') && /^(?:Uhr|Tages|Jahres)?(?:[Zz]eit|Stunde)$/.test(textAt(s, head + 2))
}

function mainBehind(s: Sentence, end: number): boolean {
  const verb = end + 1
  const next = verb + 1
  if (s.finite[verb] !== SURE || next >= s.to[end]) return false
  // "Ohne Geld zu sein ist schlimm.": the infinitive is the subject.
  return !hasLemma(s.tokens[verb], /^sein$/) || SUBJECT.test(s.low[next]) || phrase(s, next) !== null
}

/** An infinitive with "zu" is part of what these say. */
const ASKS_ZU = among('haben scheinen brauchen pflegen drohen wissen vermögen beginnen anfangen fangen wagen versprechen belieben gedenken versuchen aufhören verstehen')

/** Whether "zu" is what the verb in front asks for, and the words between are no clause. */
function governed(s: Sentence, head: number, end: number): boolean {
  const verb = mainBefore(s, head, MAYBE)
  // "der um neun dort zu sein hatte", "Er brauchte um Hilfe nicht zu bitten."
  if (s.finite[end + 1] && hasLemma(s.tokens[end + 1], /^(?:haben|sein|brauchen)$/)) return true
  if (!verb) return !is(s, head - 1, VERBAL) || nounly(s, head - 1)
  // "Er pflegte um neun zu schlafen.", "Du brauchst ohne Geld nicht zu kommen."
  if (end > head + 2 && hasLemma(s.tokens[verb], ASKS_ZU) && !objectBetween(s, verb, head)) return true
  // "Das war ohne Hilfe nicht zu schaffen."
  if (!hasLemma(s.tokens[verb], /^(?:sein|haben|bleiben)$/)) return false
  return verb === head - 1 && ![...s.clauses.values()].includes(verb) || s.low[head] === 'ohne' && oneOf(s, end - 2, 'nicht kaum nie niemals schwer leicht')
}

function objectBetween(s: Sentence, from: number, to: number): boolean {
  for (let at = from + 1; at < to; at++) if (nounly(s, at) || is(s, at, PARTICIPLE)) return true
  return false
}

/** What "um" goes on from: "die Sorge um ihn", "rund um den See". */
const ROUND = among(`
  rund rings herum Sorgen? Angst Kampf Kämpfe Streit Bitten? Trauer Wissen Wettlauf Gerangel Wirbel Aufregung Debatten? Diskussion
  Mauern? Zaun Zäune Graben Gräben Ring Bogen Kreis Gürtel Schal Tuch Seil Arme? Hände Verband Belagerungsring Strick Schlinge Kette
  Band Decke Mantel Spaziergang Reise Wand Wände Leben Rennen Ringen Mühen? Bemühungen`)
/** Verbs with "um" and what they are about: "Er bat um Erlaubnis zu gehen." */
const ABOUT = among('bitten kämpfen kümmern bemühen sorgen beneiden betteln ringen wetten streiten ersuchen trauern fürchten flehen')
const ABOUT_IT = /^(?:gehen|handeln|drehen|stehen|wissen|bringen)$/

/** Whether "um" is a preposition, and "zu" belongs to something else. */
function aboutIt(s: Sentence, um: number, end: number): boolean {
  // "eine Mauer um die Stadt zu bauen", "um neun zu schlafen"
  if (ROUND.test(s.tokens[um - 1].text) || is(s, um + 1, NUMBER)) return true
  // "mit Steinen um sich zu werfen", "um die Welt zu reisen"
  const rest = `${s.low.slice(um + 1, end + 1).join(' ')} `
  if (/^(?:sich zu (?:werfen|schlagen|schauen|blicken|greifen|sehen|schießen|treten)|die (?:welt|erde|ecke) )/.test(rest)) return true
  if (end > um + 2 && hasLemma(s.tokens[end], ABOUT)) return true
  // "Es geht um mehr als Geld zu verdienen."
  const it = someOf(s, s.from[um], um, 'es sich das')
  if (it && hasLemma(s.tokens[end], /^stehen$/) || hasLemma(s.tokens[mainBefore(s, um, MAYBE)], /^scheinen$/)) return true
  return s.tokens.slice(s.from[um], end - 1).some(word => hasLemma(word, ABOUT) || it && hasLemma(word, ABOUT_IT))
}

/** "Statt, wie versprochen, zu helfen ging er." */
export const inserted: Rule = (s, at) => {
  const subject = at + 1
  if (!s.finite[at] || !is(s, at - 1, INFINITIVE) || s.low[at - 2] !== 'zu' || textAt(s, s.from[at] - 1) !== ',') return null
  if (subject >= s.to[at] || s.low[subject] === 'es' || !SUBJECT.test(s.low[subject])) return null
  if (s.finite[at] !== SURE && !person(s.tokens[at], s.low[subject]) || hasVerb(s, s.from[at], at)) return null
  // "aber die Kunst zu denken ist das schwerste": an infinitive without anything else needs none.
  return nounly(s, at - 3) ? null : commaBefore(s, at, BEHIND_INFINITIVE)
}

/** What one has to do something: an infinitive behind these is a clause. */
const PURPOSE = among(`
  Absicht Plan Versuch Wunsch Möglichkeit Idee Angst Lust Gelegenheit Entschluss Befehl Gefühl Recht Pflicht Mut Kraft Hoffnung Chance
  Fähigkeit Grund Versprechen Vorschlag Auftrag Aufgabe Erlaubnis Einladung Entscheidung Vorsatz Drang Traum Eindruck Ziel Bitte Rat
  Zwang Vergnügen Verlangen Bedürfnis Neigung Gewohnheit Anstalten Ehre Glück Pech Geduld Stolz Sehnsucht`)
const HAS_PURPOSE = among('haben bekommen verspüren spüren fassen geben fühlen erhalten kommen machen')
/** With these an infinitive with "zu" is no clause of its own: "Er hat damit nichts zu tun." */
const HAS_ZU = among(`
  haben sein scheinen brauchen pflegen drohen wissen vermögen versuchen beginnen anfangen bekommen stehen bleiben gehen geben
  verstehen versprechen wagen suchen glauben aufhören kommen heißen wünschen hoffen gedenken trachten belieben finden denken lassen`)

/** "Sie hatte Lust ins Kino zu gehen.", "Er freute sich darauf sie wieder zu sehen." */
export const announced: Rule = (s, at) => {
  const noun = PURPOSE.test(s.tokens[at].text)
  if (!noun && !oneOf(s, at, 'darauf daran davon dafür darum darüber davor dazu danach')) return null
  if (at < 2 || opens(s, at) || COORDINATE.test(s.low[at - 1]) || oneOf(s, at + 1, 'und oder noch') || at + 1 >= s.to[at]) return null
  const end = toDo(s, at + 1)
  // An infinitive without anything else needs no comma.
  if (end <= (is(s, end, WITH_ZU) ? at + 1 : at + 2)) return null
  // "Sie hatte Angst vor Leuten aufzutreten."
  if (noun && is(s, at + 1, PREPOSITION) && end - at < 4) return null
  const verb = mainBefore(s, at, MAYBE)
  if (!verb || (noun ? !hasLemma(s.tokens[verb], HAS_PURPOSE) : hasLemma(s.tokens[verb], HAS_ZU))) return null
  const place = behindAnnouncement(s, at, end)
  return end > place + 1 ? commaBefore(s, place, BEFORE_INFINITIVE) : null
}

/** The comma stands behind what belongs to the noun: "Er hatte keine Lust mehr, ins Kino zu gehen", "die Gelegenheit verpasst, sie zu sehen" */
function behindAnnouncement(s: Sentence, at: number, end: number): number {
  const place = past(s, at + 1, 'mehr dazu')
  const verb = place < end && small(s, place) && is(s, place, PARTICIPLE | INFINITIVE) && !is(s, place, DECLINED | PREPOSITION | ARTICLE | POSSESSIVE)
  return verb ? place + 1 : place
}

/** "Er hat versucht die Tür zu öffnen." */
export const tried: Rule = (s, at) => {
  if (at < 3 || !oneOf(s, at, 'versucht vergessen beschlossen versprochen angefangen aufgehört begonnen') || at + 3 >= s.to[at]) return null
  const verb = mainBefore(s, at)
  const object = is(s, at + 1, ARTICLE | POSSESSIVE) && nounly(s, at + 2)
  const last = s.to[at]
  if (!object || !verb || !hasLemma(s.tokens[verb], /^haben$/) || toDo(s, at + 1) !== last - 1) return null
  return /^[.!?]$/.test(textAt(s, last)) ? commaBefore(s, at + 1, BEFORE_INFINITIVE) : null
}

/** "Sie bat ihn das Fenster zu schließen." */
export const asked: Rule = (s, at) => {
  const last = s.to[at]
  if (s.finite[at - 2] !== SURE || !hasLemma(s.tokens[at - 2], /^(?:bitten|zwingen|auffordern)$/) || !oneOf(s, at - 1, 'mich dich ihn sie uns euch')) return null
  if (!is(s, at, ARTICLE | POSSESSIVE) || !nounly(s, at + 1) || toDo(s, at) !== last - 1) return null
  return /^[.!?]$/.test(textAt(s, last)) ? commaBefore(s, at, BEFORE_INFINITIVE) : null
}
