import { quoted } from '../../../../../common/germandialect'
import type { Finding } from '../../../../../common/records'
import type { Speaker } from '../../../types'
import { common } from '../kinds'
import { lookedFor, mark, type Rule } from '../marks'
import { phrase } from '../phrases'
import {
  ARTICLE, BARE, DECLINED, FINITE, NAME, NOMINAL, NOUN, NUMBER, PARTICIPLE, PERSON, POSSESSIVE, PREPOSITION, PRONOUN, SUBORDINATOR, SURE, UNKNOWN, among, ends, half, hasLemma, hasVerb, hasVerbOf, is, large, oneOf, opens, textAt, written, type Sentence,
} from '../sentence'
import { allSmall } from './letters'

// Words with a capital that is not theirs: "Ich bin Müde", "Er Ging nach Hause", "die Deutsche Sprache".

const SMALL = 'CALVENOR_KLEINSCHREIBUNG'
const VERB = 'Das Verb wird kleingeschrieben.'
const ADJECTIVE = 'Dieses Adjektiv wird kleingeschrieben.'
const INSIDE = 'Mitten im Satz wird dieses Wort kleingeschrieben.'
const TOMORROW = 'Der Tag nach heute wird kleingeschrieben.'

/** Words that never have a capital inside a sentence, but for what letters and old titles do. */
const NEVER = among(`
  Er Wir Es Man Und Oder Aber Nicht Ist War Hat Hatte Sind Wird Wurde Mit Von Der Die Das Den Dem Ein Auf Für Zu Im Am Dass
  Weil Wenn Als Wie Auch Noch Nur Schon Sehr Dann Doch Immer Mich Mir Ihm Ihn Sich Uns Hier Dort Jetzt Heute Gestern Bald Mein
  Meine Kein Keine Ich`)
const DEGREE = among(`
  sehr so zu ganz nicht schon noch immer auch wirklich ziemlich völlig total richtig etwas recht nur heute wieder sofort
  einfach gar plötzlich viel doch ja aber mir ihm ihr dir ihnen uns er sie es ich du wir`)
const HOW = among(`
  früher später schnell langsam leise laut plötzlich ruhig schlecht vorsichtig ganz sofort lange spät früh allein genau gern ewig täglich
  völlig wirklich wahrscheinlich natürlich endlich ziemlich`)
const COLOURS = /^(?:Alt|Reif|Blau|Rot|Grün|Gelb|Schwarz|Weiß|Braun|Grau|Rosa|Gut|Dunkel|Hell|Still|Tot|Schade|Fremd|Nackt|Laut|Hoch|Tief)$/

/** What has a name of its own next to never: "eine Schwarze Jacke". */
const THINGS = among(`
  Auto Bett Bluse Buch Decke Fahrrad Hemd Hose Jacke Kaffee Kleid Koffer Mantel Mütze Pullover Rock Schal Schuhe Socken Sofa
  Anzug Schirm Vorhang Teppich Stift Pulli Kostüm Krawatte Handschuhe Haare Schleife Stiefel Stuhl Tasche Tasse Teller Tisch T-Shirt Tür`)
const LANGUAGES = /^(?:Deutsch|Englisch|Französisch|Italienisch|Spanisch|Russisch|Türkisch|Polnisch|Griechisch|Lateinisch)e[nr]?$/

/** "Die Deutsche Sprache" */
export function adjectives(s: Sentence, { dict }: Speaker): Finding[] {
  return s.tokens.flatMap(({ text, at: place, immune }, at): Finding[] => {
    const noun = s.tokens[at + 1]?.text ?? ''
    const meant = at > 1 && at + 1 < s.to[at] && !immune && is(s, at - 1, ARTICLE | POSSESSIVE) && !is(s, at - 1, PERSON) && /^\p{Lu}\p{Ll}+e[nmrs]?$/u.test(text) && (THINGS.test(noun) || LANGUAGES.test(text) && /^(?:Sprache|Grammatik)$/.test(noun))
    // "Sie kaufte dem Jungen Schuhe."
    if (meant && (s.low[at - 1] === 'dem' && /^(?:Schuhe|Stiefel|Socken)$/.test(noun) || !common(s.tokens[at - 1], [{ ...s.tokens[at], readings: dict.lookup(text.toLowerCase()) }], s.tokens[at + 1]).size)) return []
    if (!meant || !dict.lookup(text.toLowerCase()).some(({ tag }) => /^(?:ADJ|PA[12]):(?!PRD)/.test(tag ?? ''))) return []
    return [{ at: place, length: text.length, message: 'Dieses Adjektiv wird kleingeschrieben.', replacements: [text.toLowerCase()], rule: SMALL }]
  })
}

/** What is wrong with a word's capital; null where it may be right. */
type Doubt = (s: Sentence, at: number, dict: Speaker['dict']) => string | null

/** "Die Sonne Schien warm." */
const verbBehindSubject: Rule = (s, at, { dict }) => {
  const subject = at === 1 ? phrase(s, 1) : null
  const verb = subject?.det ? subject.noun + 1 : 0
  const end = s.to[1]
  if (!verb || verb >= end || s.finite.slice(1, end).some(Boolean) || !/^[.!?,]$/.test(textAt(s, end))) return null
  const { text } = s.tokens[verb]
  if (!/^\p{Lu}\p{Ll}+$/u.test(text) || !allSmall(s, verb + 1) || is(s, verb, NOUN)) return null
  const readings = dict.lookup(text.toLowerCase())
  const fits = readings.every(({ tag }) => tag?.startsWith('VER')) && readings.some(({ tag }) => /:3:(?:SIN|PLU)/.test(tag ?? ''))
  return fits ? mark(verb, verb, [text.toLowerCase()], VERB) : null
}

/** A line of verse begins with a capital, too. */
const newLine = (s: Sentence, at: number): boolean => /[\n\u2028]| {2}/.test(s.text.slice(s.tokens[at - 1].at, s.tokens[at].at))

/** "Sie sagte, Dass sie kommt." */
const headOfClause = (s: Sentence, at: number): boolean =>
  !s.old && written(s, at, 'Dass Sondern Obwohl Bevor Nachdem') && textAt(s, at - 1) === ',' && !newLine(s, at)

/** Whether the words around tell that a capital belongs to none but a noun here. */
function amidSmall(s: Sentence, at: number): boolean {
  if (opens(s, at) || !/^\p{Lu}\p{Ll}+$/u.test(s.tokens[at].text) || large(s, at + 1)) return false
  // "Sie nannte ihn Neu.", "Das Schiff hieß Dennoch."
  if (s.tokens.slice(1, at).some(word => hasLemma(word, /^(?:heißen|nennen|rufen|taufen)$/))) return false
  // "Der Hund Und die Katze", but "der Fluss Immer"
  const behindNoun = NEVER.test(s.tokens[at].text) && !written(s, at, 'Immer Nie Bald Noch Schon Doch Hier Dort Jetzt Heute Gestern') && at > 3 && allSmall(s, at + 1) && allSmall(s, at - 2) && /^[.!?]$/.test(s.tokens.at(-1)?.text ?? '')
    && is(s, at - 1, NOUN) && !is(s, at - 1, NAME | UNKNOWN)
  const second = at === 2 && large(s, 1) && !is(s, 1, NOUN | NAME | UNKNOWN)
  if (!allSmall(s, at - 1) && !behindNoun && !second) return false
  // "Sinn und Form"
  if (s.low[at - 1] === 'und' && large(s, at - 2) || s.low[at + 1] === 'und' && large(s, at + 2)) return false
  return !newLine(s, at) && s.tokens[at].text !== 'Seit'
}

const never: Doubt = (s, at) => {
  const { text, at: place } = s.tokens[at]
  if (/^[-–/(]$/.test(textAt(s, at + 1))) return null
  // "Stört es Ihn?", as masters spoke to their men once
  if (/^Ih[mn]$/.test(text) && (s.old || /[a-zäöüß,] Er |Gott|Herr|Christ|Jesus/.test(s.text) || quoted(s.text)(place))) return null
  if (text === 'Er' && (s.old || s.finite[at - 1])) return null
  // "das Hier und Jetzt", "mein Ich"
  const noun = is(s, at - 1, POSSESSIVE) || is(s, at - 1, ARTICLE | DECLINED | PREPOSITION | PRONOUN) && !is(s, at - 1, SUBORDINATOR | PERSON)
  return noun || oneOf(s, at - 1, 'zum vom beim im am') ? null : INSIDE
}

/** "Ich gehe Morgen zum Arzt.", "Er besucht uns Morgen." */
const tomorrow: Doubt = (s, at) => {
  if (s.tokens[at].text !== 'Morgen' || !hasVerb(s, s.from[at], at)) return null
  if (ends(s, at)) return oneOf(s, at - 1, 'uns mich dich euch ihn sie') ? TOMORROW : null
  if (s.finite[at - 1] !== SURE && !is(s, at - 1, PERSON) || oneOf(s, at - 1, 'es zu guten')) return null
  // "Es wurde Morgen und hell."
  const comes = s.tokens.slice(s.from[at], at).some(word => hasLemma(word, /^(?:werden|sein|kommen|grauen|dämmern|sagen|wünschen|rufen)$/))
  return comes ? null : TOMORROW
}

/** "Es tut mir Leid." */
const sorry: Doubt = (s, at) => {
  if (s.tokens[at].text !== 'Leid' || s.old || !oneOf(s, at - 1, 'mir dir ihm ihr uns euch ihnen sehr so wirklich furchtbar aufrichtig schrecklich unendlich')) return null
  return s.tokens.slice(...half(s, at)).some(word => hasLemma(word, /^tun$/)) ? 'In „es tut mir leid“ wird „leid“ kleingeschrieben.' : null
}

/** Whether the clause is over behind a word, or goes on with what can't belong to a noun. */
function closes(s: Sentence, at: number): boolean {
  const next = at + 1
  if (ends(s, at) || oneOf(s, next, 'und oder aber genug wie als für von vor nach seit geworden gewesen draußen drinnen hier dort im in heute gestern')) return true
  return allSmall(s, next) && is(s, next, PARTICIPLE | BARE) && (ends(s, next) || !is(s, next, FINITE))
}

/** "Sie war sehr Müde": whether a verb that says how somebody is stands in front. */
function behindCopula(s: Sentence, at: number): boolean {
  let verb = at - 1
  while (verb > s.from[at] && (DEGREE.test(s.low[verb]) || s.low[verb] === 'und' && is(s, verb - 1, BARE) || s.low[verb + 1] === 'und' && is(s, verb, BARE))) verb--
  return s.finite[verb] > 0 && hasLemma(s.tokens[verb], /^(?:sein|werden|bleiben|wirken|aussehen|scheinen)$/)
}

const WANTS = /^(?:können|müssen|wollen|sollen|dürfen)$/
const REAL_NOUNS = 'Essen Leben Vermögen Vergnügen Wissen Vertrauen Schweigen Hause Versprechen Verbrechen'

/** "Er wollte Schlafen", "ohne zu Zögern" */
function infinitive(s: Sentence, at: number): boolean {
  if (!ends(s, at) || written(s, at, REAL_NOUNS)) return false
  if (!s.tokens[at].readings.every(({ tag }) => /:INF$|^SUB:(?:AKK|DAT|NOM):SIN:NEU$/.test(tag ?? ''))) return false
  if (s.low[at - 1] === 'zu') return true
  if (s.finite[at - 1] === SURE && hasLemma(s.tokens[at - 1], WANTS) && is(s, at - 2, PERSON)) return true
  return oneOf(s, at - 1, 'gut nicht jetzt schon besser nie sehr allein alleine endlich heute selbst weiter') && hasVerbOf(s, s.from[at], at, WANTS, SURE)
}

const PERSONS: Record<string, string> = { ich: ':1:SIN', wir: ':1:PLU', du: ':2:SIN', er: ':3:SIN' }

/** "Er Ging nach Hause": the clause has no other verb. */
const behindFirstWord = (s: Sentence, at: number, tags: string[]): boolean =>
  at === 2 && Object.hasOwn(PERSONS, s.low[1]) && !is(s, at, NAME) && tags.every(tag => tag.startsWith('VER')) && tags.some(tag => tag.includes(PERSONS[s.low[1]]))
    && !hasVerb(s, 1, at) && !hasVerb(s, at + 1, s.to[1])

/** Verbs, adjectives and small words that the dictionary has without a capital. */
const known: Doubt = (s, at, dict) => {
  const { text } = s.tokens[at]
  const low = s.low[at]
  const tags = dict.lookup(low).map(({ tag }) => tag ?? '')
  if (!tags.length) return null
  const some = (shape: RegExp): boolean => tags.some(tag => shape.test(tag))
  const all = (shape: RegExp): boolean => tags.every(tag => shape.test(tag))
  const noun = is(s, at, NAME) || is(s, at, NOUN) && dict.lookup(text).length > 0
  const closed = closes(s, at)

  // "Ich bin Müde", "Das Auto ist Rot", but "Seine Farbe war Rot."
  const colour = COLOURS.test(text) && !/farbe|name|heiß/.test(s.low.join(' '))
  if (some(s.low[at + 1] === 'als' ? /^(?:ADJ:PRD:(?:GRU|KOM)|PA2:PRD)/ : /^(?:ADJ:PRD:GRU|PA2:PRD)/) && (!noun || colour) && closed && behindCopula(s, at)) return ADJECTIVE
  if (noun) {
    // "Es hat mir sehr Gefallen."
    const pleased = text === 'Gefallen' && at + 1 === s.to[at] && oneOf(s, at - 1, 'sehr gut besser super toll nicht mir dir ihm ihr uns')
    if (pleased && s.tokens.slice(...half(s, at)).some(word => hasLemma(word, /^haben$/))) return VERB
    if (some(/^VER:INF/) && infinitive(s, at)) return VERB
  }
  if (behindFirstWord(s, at, tags)) return VERB
  if (is(s, at, NOUN | NAME | NOMINAL | PERSON | POSSESSIVE | NUMBER)) return null

  const behindPerson = is(s, at - 1, PERSON) && !is(s, at - 1, POSSESSIVE)
  const last = at + 1 === s.to[at]
  // "weil er Ging"
  if (behindPerson && all(/^(?:VER:(?:AUX:|MOD:)?[123]|VER:IMP)/)) return VERB
  // "Wir haben lange Gewartet."
  const free = s.low[at - 1] === 'lange' || !is(s, at - 1, ARTICLE | POSSESSIVE | DECLINED | PREPOSITION)
  if (last && free && some(/^VER:PA2/) && hasVerbOf(s, ...half(s, at), /^(?:haben|sein|werden)$/)) return VERB
  // "Er stand auf und Ging."
  if (s.low[at - 1] === 'und' && all(/^VER:(?:AUX:|MOD:)?[13]:SIN:PR|^VER.*KJ2/) && hasVerb(s, s.from[at], at)) return VERB
  // "Sie lief Schnell weg."
  const small = all(/^(?:ADV|ZUS|NEG|KON|PRP)/) || HOW.test(low)
  if (small && !is(s, at - 1, ARTICLE | POSSESSIVE | PREPOSITION | PRONOUN | DECLINED) && !/^[-–/(]$/.test(textAt(s, at + 1))) return INSIDE
  // "Das macht mich Traurig."
  return last && behindPerson && some(/^ADJ:PRD:GRU/) && s.finite.slice(...half(s, at)).some(Boolean) ? ADJECTIVE : null
}

const capital: Rule = (s, at, { dict }) => {
  if (at < 2) return null
  const { text } = s.tokens[at]
  // "Raus jüngste Tochter": whose she is
  if (/s$/.test(text) && is(s, at + 1, DECLINED) && !large(s, at + 1) && large(s, at + 2)) return null
  const says = headOfClause(s, at) ? INSIDE
    : !amidSmall(s, at) ? null
    : NEVER.test(text) ? never(s, at, dict)
    : tomorrow(s, at, dict) ?? sorry(s, at, dict) ?? known(s, at, dict)
  return says ? mark(at, at, [text.toLowerCase()], says) : null
}

export function smalls(s: Sentence, speaker: Speaker): Finding[] {
  // A poem written on without its lines, or a title: several such words in one sentence.
  const verse = s.tokens.filter(({ text }, at) => at > 1 && !opens(s, at) && NEVER.test(text)).length > 1
  return [...lookedFor([[SMALL, verbBehindSubject]], s, speaker), ...verse ? [] : lookedFor([[SMALL, capital]], s, speaker)]
}
