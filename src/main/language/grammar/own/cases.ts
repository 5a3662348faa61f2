import type { Finding } from '../../../../common/records'
import type { LaidToken, Speaker } from '../../types'
import { called } from './callings'
import { suggest } from './corrections'
import { allKinds, hasKind, phrase, type Phrase } from './phrases'
import { kinds, shared } from './agreement'
import { DATIVE, ACCUSATIVE, KIN, objects, verbAround, type Put } from './objects'
import {
  ADVERB, ARTICLE, BARE, DECLINED, FINITE, INFINITIVE, NAME, NOMINAL, NOUN, NUMBER, PARTICLE, PERSON, POSSESSIVE, PREPOSITION, PRONOUN, REQUEST, SURE, UNKNOWN, WITH_ZU, half, hasLemma, is, only, opens, type Sentence,
} from './sentence'

// The case a word asks for: a preposition of the words behind it, a verb of its object.

const RULE = 'CALVENOR_FALL'

/** Prepositions with one case. Those that are other words as often ("während", "bis") are left out. */
const GOVERNED: Record<string, string> = {
  ...Object.fromEntries('mit von zu bei aus nach seit samt außer gemäß gegenüber mitsamt nebst'.split(' ').map(word => [word, 'DAT'])),
  ...Object.fromEntries('für durch gegen ohne um'.split(' ').map(word => [word, 'AKK'])),
  während: 'GEN|DAT', wegen: 'GEN|DAT', trotz: 'GEN|DAT', statt: 'GEN|DAT|AKK', aufgrund: 'GEN', innerhalb: 'GEN|DAT', außerhalb: 'GEN|DAT', angesichts: 'GEN', anstelle: 'GEN', oberhalb: 'GEN', unterhalb: 'GEN', jenseits: 'GEN', diesseits: 'GEN', hinsichtlich: 'GEN', infolge: 'GEN',
}
const EITHER = /^(?:in|an|auf|hinter|neben|über|unter|vor|zwischen)$/
/** What a verb or an adjective says with a preposition that can have either case. */
const WITH: [verbs: RegExp, preposition: RegExp, casus: string][] = [
  [/^(?:denken|glauben|erinnern|gewöhnen|appellieren|anpassen|wenden|schicken|verkaufen|vermieten)$/, /^an$/, 'AKK'],
  [/^(?:warten|achten|freuen|hoffen|antworten|verzichten|aufpassen|reagieren|konzentrieren|vorbereiten|verlassen|schimpfen|vertrauen|klettern|steigen|einigen|beschränken)$/, /^auf$/, 'AKK'],
  [/^(?:sprechen|reden|nachdenken|wundern|beschweren|diskutieren|lachen|ärgern|freuen|klagen|streiten|informieren|berichten|schreiben|staunen|weinen|aufregen|spotten|schimpfen|lästern|stolpern|beugen)$/, /^über$/, 'AKK'],
  [/^(?:verlieben|eintreten|einsteigen|verwandeln|einmischen|vertiefen|einteilen)$/, /^in$/, 'AKK'],
  [/^(?:lehnen|anlehnen|klammern|pressen|drücken|schmiegen)$/, /^an$/, 'AKK'],
  [/^(?:verstecken|verbergen|verschanzen)$/, /^(?:hinter|unter|in|vor)$/, 'DAT'],
  [/^(?:fürchten|warnen|schützen|fliehen|flüchten|verstecken|ekeln|erschrecken|zittern|weglaufen|retten|verneigen|verbeugen)$/, /^vor$/, 'DAT'],
  [/^(?:leiden|teilnehmen|arbeiten|zweifeln|sterben|erkranken|scheitern|mitwirken|verzweifeln)$/, /^an$/, 'DAT'],
]
/** Signs that somebody speaks or tells in his own voice. */
const SPOKEN = /[„“”"»«‚‘’']|(?<!\p{L})(?:ich|mich|mir|mein\p{L}*|wir|uns|unser\p{L}*|du|dich|dir|halt|eh|nix)(?!\p{L})/iu
const GOES = /^(?:gehen|fahren|kommen|legen|stellen|setzen|springen|steigen|laufen|ziehen|werfen|bringen|stecken|klettern|fallen|fliegen|rennen|treten|führen|hängen|schauen|blicken|sehen)$/
/** "sich setzen", "etwas legen": where to, not where. */
const PUTS = /^(?:setzen|legen|stellen|hinlegen|werfen|hineinlegen)$/
/** Where things are put. Of other places nobody can tell whether it is there that they are: "Sie setzt ein Passwort auf ihrer Seite." */
export const SURFACE = /(?:[Tt]isch|[Ss]tuhl|[Bb]ank|[Bb]ett|[Ss]ofa|[Ss]essel|[Hh]ocker|[Bb]oden|[Rr]egal|[Ss]chrank|[Hh]erd|[Tt]eller|[Ss]tufe|[Pp]latz|[Ss]choß|[Tt]asche|[Kk]offer|[Kk]orb|[Kk]iste|[Ss]chublade|[Ff]ensterbrett|[Tt]heke|[Tt]resen|[Kk]issen|[Dd]ecke|[Ss]chulter|[Rr]ücken|[Kk]opf|[Ww]and|[Oo]fen|[Vv]ase|[Rr]ucksack|[Tt]reppe|[Ss]tein|[Ll]ehne)$/
const NAMES: Record<string, string> = { DAT: 'Dativ', AKK: 'Akkusativ', GEN: 'Genitiv' }

/** "bei Tage", "von Hause aus" */
const OLD_DATIVE = /^(?:Tag|Haus|Grund|Land|Jahr|Tod|Leib|Recht|Zug|Schritt|Pferd|Fuß|Weib|Tisch|Meer|Stand|Fall|Mal|Lieb|Fleisch|Blut|Amt|Hof|Bett|Wein)e$/

/** "Spätzle", "Flädle", "Mädle": small things of the south, whose plural takes no -n. */
const SWABIAN = /[bcdfgkmnpstzß]le$/

export function cases(s: Sentence, { synth, dict }: Speaker): Finding[] {
  const found: Finding[] = []
  const put = (from: LaidToken, to: LaidToken, replacements: string[], message: string): void => {
    const length = to.at + to.text.length - from.at
    const written = s.text.slice(from.at, to.at + to.text.length)
    const offers = replacements.filter(offer => offer !== written)
    // "der Fluss- und Furtwachen"
    if (s.text[to.at + to.text.length] === '-') return
    if (offers.length && !from.immune && !to.immune) found.push({ at: from.at, length, message, replacements: offers, rule: RULE })
  }
  for (let at = 1; at < s.tokens.length - 1; at++) {
    const word = s.low[at]
    const governed = Object.hasOwn(GOVERNED, word) ? GOVERNED[word] : EITHER.test(word) ? 'DAT|AKK' : undefined
    if (!governed || at + 1 >= s.to[at] || !is(s, at, PREPOSITION) || s.mistaken.has(at)) continue
    // "Er sah mich an", "bis auf", and the relative clause: "die Frau, mit der Kinder spielten"
    if (s.low[at - 1] === 'bis' || s.tokens[at - 1].text === ',' && /^(?:de[rmn]|die|das|deren|dessen|denen|welche\w)$/.test(s.low[at + 1]) && !is(s, at + 2, NOUN)) continue
    if (parted(s, at, governed)) continue
    // "Wegen dem Wetter": as people speak, and who tells a story in his own voice
    const why = word === 'wegen' && !s.old && /^(?:dem|diesem|einem|seinem|ihrem)$/.test(s.low[at + 1]) && !SPOKEN.test(s.text) ? phrase(s, at + 1) : null
    if (why?.det && allKinds(why.kinds, /^DAT\/SIN/) && !is(s, why.noun, NAME | UNKNOWN | NOMINAL)) {
      const owners = [...new Set(s.tokens[why.noun].readings.flatMap(({ lemma, tag }) => tag?.startsWith('SUB:DAT:SIN') ? synth?.forms(lemma!, tag.replace('DAT', 'GEN')) ?? [] : []))].sort((one, other) => other.length - one.length)
      put(why.det, s.tokens[why.noun], owners.map(owner => [why.det!.text.replace(/em$/, 'es'), ...why.adjs.map(({ text }) => text), owner].join(' ')), 'Nach „wegen“ steht in geschriebenem Deutsch der Genitiv.')
      continue
    }
    // "mit ihr Hund": where the pronoun can't be meant
    if (/^(?:DAT|AKK|DAT\|AKK)$/.test(governed) && s.tokens[at + 1].text === 'ihr' && KIN.test(s.tokens[at + 2]?.text ?? '')) {
      const noun = s.tokens[at + 2].readings.map(({ tag }) => tag ?? '')
      const [feminine, several, neuter] = [/^SUB.*:SIN:FEM/, /^SUB.*:PLU/, /^SUB.*:SIN:NEU/].map(shape => noun.some(tag => shape.test(tag)))
      const one = noun.some(tag => /^SUB.*:SIN/.test(tag))
      const dative = !one && several ? 'ihren' : feminine ? 'ihrer' : 'ihrem'
      const accusative = !one && several || feminine ? 'ihre' : neuter ? 'ihr' : 'ihren'
      if (governed === 'DAT' || accusative !== 'ihr') {
        put(s.tokens[at + 1], s.tokens[at + 1], governed === 'DAT' ? [dative] : governed === 'AKK' ? [accusative] : [accusative, dative], 'Hier fehlt die Endung: „ihr“ steht so nur vor dem Subjekt.')
        continue
      }
    }
    const message = `Nach „${word}“ steht der ${NAMES[governed.slice(0, 3)]}.`
    const behind = phrase(s, at + 1)
    const wanted = EITHER.test(word) ? asked(s, at) ?? (behind ? when(s, at, behind) : undefined) : undefined
    pronoun(s, at, wanted ?? governed, wanted ? `Hier steht „${word}“ mit dem ${NAMES[wanted]}.` : message, put)
    if (behind?.det && called(s.text, behind.det, behind.adjs, s.tokens[behind.noun], dict)) continue
    if (behind && wanted) nouns(s, at, behind, wanted, `Hier steht „${word}“ mit dem ${NAMES[wanted]}.`, put, synth)
    else if (behind) nouns(s, at, behind, governed, message, put, synth)
  }
  objects(s, put, synth)
  return found
}

/** Where the word governs nothing behind it: it belongs to what stands in front, or heads a clause. */
function parted(s: Sentence, at: number, governed: string): boolean {
  const word = s.low[at]
  const [from, to] = half(s, at)
  const before = s.low.slice(from, at)
  if (word === 'für' && (before.includes('was') || s.low[at - 1] === 'was')) return true
  // "vom Fenster aus", "von Kindheit an", "vom Vater her": what follows is governed by neither.
  if (/^(?:aus|an|auf|ab|her)$/.test(word) && began(s, at) || word === 'aus' && before.some(one => /^(?:vo[nm]|da?rauf)$/.test(one)) || word === 'nach' && (before.at(-1) === 'nach' || s.low[at - 2] === 'nach' || /^(?:Anschein|Meinung|Ansicht|Reihe|Namen?|Art|Form|Größe|Gefühl|Wissens|Auffassung|Sinn|Natur|Wesen|Möglichkeit|Länge|Sage|Recht)$/.test(s.tokens[at - 1].text))) return true
  if (word === 'gegenüber' && at > from || word === 'zu' && s.low[at - 1] === 'und' && s.low[at - 2] === 'ab') return true
  if (word === 'seit' && s.finite.slice(at + 1, to).some((one, no) => one === SURE && !/^(?:ich|du|er|sie|es|wir|ihr|man)$/.test(s.low[at + no + 2] ?? ''))) return true
  // "während der Fahrt", but "während die Mutter schlief"
  if (word === 'während') {
    const long = phrase(s, at + 1)
    return !long?.det || at !== 1 || s.finite[long.noun + 1] !== SURE || !/^(?:ich|er|sie|es|wir|man)$/.test(s.low[long.noun + 2] ?? '')
  }
  if (word === 'außer' && !/^(?:mich|dich|ihn)$/.test(s.low[at + 1])) return true
  if (word === 'um' && (s.low.indexOf('willen', at) > 0 || later(s, at))) return true
  if (word === 'zu' && !is(s, at + 1, ARTICLE | POSSESSIVE) && !/^(?:mich|dich|ihn|dies|jen)/.test(s.low[at + 1])) return true
  return governed.startsWith('GEN') && is(s, at - 1, NOUN) && (s.low[at - 2] === 'von' || s.tokens[at - 1].readings.some(({ tag }) => tag?.startsWith('SUB:GEN:SIN')))
}

/** Whether the words right in front of a place are governed by "von". */
function began(s: Sentence, at: number): boolean {
  for (let place = at - 1; place >= s.from[at]; place--) {
    if (/^vo[nm]$/.test(s.low[place])) return (phrase(s, place + 1)?.noun ?? place + 1) === at - 1
  }
  return false
}

/** Whether an infinitive with "zu" comes anywhere behind. */
const later = (s: Sentence, at: number): boolean => s.low.some((word, place) => place > at && (is(s, place, WITH_ZU) || word === 'zu' && is(s, place + 1, INFINITIVE)))

/** What somebody waits for, thinks or speaks of, and no place or time of doing so. */
const AIMS = /^(?:Morgen|Abend|Frühling|Sommer|Winter|Regen|Urlaub|Geburtstag|Hochzeit|Ferien|Antwort|Anruf|Bescheid|Ergebnis|Nachricht|Bus|Taxi|Arzt|Ärztin|Chef|Chefin|Lehrer|Lehrerin|Freund|Freundin|Mann|Frau|Kind|Mutter|Vater|Eltern|Bruder|Schwester|Großvater|Großmutter|Großeltern|Enkel|Enkelin|Oma|Opa|Onkel|Tante|Sohn|Tochter|Junge|Mädchen|Nachbar|Nachbarin|Hund|Katze|Prinz|Prinzessin|Wetter|Film|Witz|Problem|Thema|Frage|Vorschlag|Politik|Vergangenheit|Zukunft|Kindheit|Fehler|Idee|Plan|Leben|Tod|Liebe|Geschenk|Überraschung|Besuch|Wahrheit)$/
/** Whether a person behind a preposition may be where something is done: "Der Hund lehnte an mir", "weil über uns die Nachbarn stritten". */
function near(s: Sentence, at: number, verb: string): boolean {
  const [from, to] = half(s, at)
  const next = at + 2
  if (at === from || /^(?:vorbei|vorüber|entlang|hoch|herum|empor|(?:hin|her)(?:auf|ab|unter))$/.test(s.low[next] ?? '')) return true
  // "Das Kind auf mir freute sich."
  if (s.finite[next] && next + 1 < to) return true
  if (LEANS.test(verb)) return !/^(?:mich|dich|sich|uns)$/.test(s.low[at - 1]) || next < to
  return s.low[at] === 'über' && !/^(?:ich|du|er|sie|wir|ihr|alle)$/.test(s.low[from])
}

const LEANS = /^(?:lehnen|anlehnen|klammern|pressen|drücken|schmiegen|beugen)$/
/** Whether the phrase behind a preposition may tell where or when instead: "Er wartete auf dem Bahnsteig." */
function placed(s: Sentence, at: number, verb: string): boolean {
  const aim = phrase(s, at + 1)
  if (!aim) return near(s, at, verb)
  // "Er floh vor die Tür", "Sie arbeitete sich an die Spitze."
  if (/^(?:fliehen|flüchten|retten|weglaufen|arbeiten|warnen)$/.test(verb)) return verb === 'arbeiten' && s.low.slice(s.from[at], at).includes('sich') || /(?:[Tt]ür|[Tt]or|[Hh]aus|[Hh]ütte|[Ss]tadt|[Hh]öhle|[Ss]chwelle)$/.test(s.tokens[aim.noun].text)
  if (/^(?:fürchten|schützen|ekeln|erschrecken|zittern|verneigen|verbeugen|verstecken|verbergen|verschanzen|leiden|teilnehmen|zweifeln|sterben|erkranken|scheitern|mitwirken|verzweifeln)$/.test(verb)) return false
  if (LEANS.test(verb)) return !/^(?:mich|dich|sich|uns)$/.test(s.low[at - 1]) && !thingBefore(s, at) || aim.noun + 1 < half(s, at)[1]
  return !AIMS.test(s.tokens[aim.noun].text)
}

/** "Er lehnte das Rad an …": whether what is put there stands between its verb and a place. */
function thingBefore(s: Sentence, at: number): boolean {
  for (let from = at - 1; from > s.from[at]; from--) {
    const thing = phrase(s, from)
    if (thing?.det && thing.noun === at - 1) return s.finite[from - 1] === SURE && is(s, from - 2, PERSON | NOUN) && hasKind(thing.kinds, /^AKK/)
  }
  return false
}

/** The case that the verb of the clause, or "Angst", asks of a preposition that can have either. */
function asked(s: Sentence, at: number): string | undefined {
  const word = s.low[at]
  // "vor einer Woche"
  const time = word === 'vor' ? phrase(s, at + 1) : null
  if (time?.det && /^(?:Woche|Weile|Stunde|Minute|Monat|Jahr|Jahrzehnt|Jahrhundert|Tag|Augenblick|Moment|Zeit|Sekunde)$/.test(s.tokens[time.noun].text) && /^(?:eine|ein|einen|kurze|kurzer|lange|langer)$/.test(time.det.text)) return 'DAT'
  if (word === 'vor' && /^(?:Angst|Furcht|Respekt|Schutz|Ekel|Flucht|Scheu)$/.test(s.tokens[at - 1].text)) return 'DAT'
  const verb = verbAround(s, at, /./)
  if (!verb) return undefined
  // Of two such phrases nobody can say which one is meant.
  if (s.low.slice(...half(s, at)).filter(one => one === word).length > 1) return undefined
  const own = WITH.find(([verbs, preposition]) => preposition.test(word) && verbs.test(verb))
  // "Sie erinnerte sich an dem Tag ihrer Hochzeit."
  const day = verb === 'erinnern' ? phrase(s, at + 1) : null
  if (own && day?.det && /^(?:Tag|Abend|Morgen|Sommer|Winter|Moment|Augenblick)$/.test(s.tokens[day.noun].text) && day.noun + 1 < s.to[at] && allKinds(phrase(s, day.noun + 1)?.kinds ?? null, /^(?:GEN|DAT)/)) return own[2]
  if (own) return s.low[s.from[at]] === word || verb !== 'erinnern' && word === 'an' && /^(?:Tag|Abend|Morgen|Ende|Anfang|Nachmittag|Vormittag)$/.test(s.tokens[at + 2]?.text ?? '') || placed(s, at, verb) ? undefined : own[2]
  const [from, to] = half(s, at)
  // "Er setzte sich auf dem Stuhl."
  return PUTS.test(verb) && !(verb === 'stellen' && /^(?:Fragen?|Anträge|Antrag|Sicht|Forderungen|Bedingungen|Aufgaben)$/.test(s.tokens[at - 1].text)) && /^(?:auf|in|an|neben|unter|hinter)$/.test(word) && (s.low[at - 1] === 'sich' || s.low[at - 1] === 'mich' || is(s, at - 1, NOUN)) && at > from + 1 && !is(s, to - 1, PARTICLE) && (at + 2 >= to || SURFACE.test(s.tokens[phrase(s, at + 1)?.noun ?? 0].text)) ? 'AKK' : undefined
}

/** "In diesem Moment", "An diesem Abend": a time at the head of a sentence stands in the dative. */
function when(s: Sentence, at: number, { det, noun, kinds }: Phrase): string | undefined {
  const times = s.low[at] === 'in' ? /^(?:Moment|Augenblick|Monat|Winter|Sommer|Herbst|Frühling|Jahr)$/ : s.low[at] === 'an' ? /^(?:Tag|Abend|Morgen|Nachmittag|Vormittag|Montag|Dienstag|Mittwoch|Donnerstag|Freitag|Samstag|Sonntag)$/ : null
  if (at !== 1 || !times?.test(s.tokens[noun].text) || !det || !allKinds(kinds, /^AKK\/SIN/) || s.finite[noun + 1] !== SURE) return undefined
  return hasLemma(s.tokens[noun + 1], /^(?:erinnern|denken|glauben|gewöhnen|knüpfen|fallen|gehören|blicken|führen)$/) ? undefined : 'DAT'
}


/** Whether an infinitive with "zu" follows, to which the words behind "um" or "ohne" belong. */
const infinitive = (s: Sentence, at: number): boolean => {
  for (let place = at + 1; place < s.to[at]; place++) {
    if (is(s, place, WITH_ZU) || is(s, place, UNKNOWN) && /^\p{Ll}{2,}zu\p{Ll}+n$/u.test(s.tokens[place].text) || s.low[place] === 'zu' && is(s, place + 1, INFINITIVE)) return true
    if (s.finite[place] === SURE) return false
  }
  return false
}

function pronoun(s: Sentence, at: number, governed: string, message: string, put: Put): void {
  const word = s.tokens[at + 1]
  const table = governed === 'DAT' ? DATIVE : governed === 'AKK' ? ACCUSATIVE : null
  const right = table && Object.hasOwn(table, word.text) ? table[word.text] : governed === 'AKK' && EITHER.test(s.low[at]) && word.text === 'ihr' && !phrase(s, at + 1) ? ['sie'] : null
  if (!right || !only(s, at, PREPOSITION | PARTICLE | ADVERB | (governed === 'AKK' ? 1 << 14 : 0)) && !/^(?:mit|von|bei|für|ohne|gegen|durch|zu|nach|aus)$/.test(s.low[at]) && !EITHER.test(s.low[at])) return
  if (/^(?:um|ohne)$/.test(s.low[at]) && infinitive(s, at) || s.low[at + 1] === 'er' && s.finite[at + 2] || s.finite[at + 2] === SURE && /^(?:ich|du|er|wir)$/.test(word.text)) return
  // "Er lief aus mir unbekannten Gründen", "Hör mit mich zu ärgern auf"
  if (is(s, at + 2, DECLINED) && !is(s, at + 2, ADVERB | ARTICLE | PREPOSITION | PRONOUN)) return
  put(word, word, right, message)
}

/** Many, and not in the dative. The old dative of one, "dem Freunde", stands behind no number. */
const counted = (all: Set<string> | null): boolean => all !== null && [...all].some(kind => /PLU/.test(kind)) && ![...all].some(kind => /^DAT\/PLU|^NOM\/SIN/.test(kind))

function nouns(s: Sentence, at: number, behind: Phrase, governed: string, message: string, put: Put, synth: Speaker['synth']): void {
  const { det, adjs, noun, kinds: all } = behind
  const last = s.tokens[noun]
  const right = new RegExp(`^(?:${governed})`)
  if (/^(?:um|ohne|statt)$/.test(s.low[at]) && infinitive(s, at) || /^[-–]$/.test(s.tokens[noun + 1]?.text ?? '') && !s.tokens[noun + 1].space || is(s, noun + 1, UNKNOWN) && /^\p{Lu}/u.test(s.tokens[noun + 1].text)) return
  if (det) {
    // "auf Erden", "in der Mitten": old endings
    if (/^(?:Erden|Mitten|Höllen|Sonnen|Seiten|Gassen|Kirchen|Frauen)$/.test(last.text) && /^der$/i.test(det.text)) return
    // "über aller Köpfe"
    if (det.text === 'aller' && hasKind(all, /^GEN\/PLU/)) return
    if (!all?.size || hasKind(all, right) || governed === 'DAT|AKK' && (is(s, noun + 1, NOUN | DECLINED) && noun + 1 < s.to[at] || at === s.from[at] && s.tokens[at - 1].text === ',')) return
    if (EITHER.test(s.low[at]) && !allKinds(all, governed === 'DAT|AKK' ? /^(?:GEN\/PLU|NOM)/ : /^(?:DAT|AKK|NOM|GEN\/PLU|GEN\/SIN\/FEM)/)) return
    // "Sie stellt sich in der Ehe vieles vor": of a woman's or a thing's "der" only the end of the clause is sure.
    if (governed === 'AKK' && EITHER.test(s.low[at]) && hasKind(all, /^GEN\/SIN\/FEM/) && !(noun + 1 >= s.to[at] || s.low[noun + 1] === 'und') || /^(?:Stille|Nacht|Not|Ehe|Regel)$/.test(last.text)) return
    // "nach des Lebens Bächen"
    if (allKinds(all, /^GEN/) && noun + 1 < s.to[at]) return
    if (is(s, behind.from + 1, NUMBER) || is(s, behind.from + adjs.length + 1, NUMBER)) return
    const skipped = noun - behind.from - adjs.length > 1
    if (skipped || is(s, noun + 1, DECLINED) && !is(s, noun + 1, ADVERB | FINITE | PRONOUN | ARTICLE | POSSESSIVE | NUMBER) && is(s, noun + 2, NOUN)) return
    put(det, last, suggest(synth, { det, adjs, noun: last }, { before: EITHER.test(s.low[at]) ? governed !== 'AKK' && !(governed === 'DAT|AKK' && verbAround(s, at, GOES)) ? 'mit' : 'für' : s.low[at] }), message)
    return
  }
  if (!synth || EITHER.test(s.low[at]) && governed === 'AKK' || opens(s, at) && /^(?:statt|trotz|wegen)$/.test(s.low[at])) return
  const numbered = behind.from < noun && is(s, behind.from, NUMBER) && !adjs.length
  // "mit zwei Freunde", "vor drei Jahre", "aus Bretter"
  if (SWABIAN.test(last.text) && !adjs.length) return
  const time = /^(?:vor|in|seit)$/.test(s.low[at]) && numbered && /^(?:Tage|Jahre|Monate)$/.test(last.text)
  if ((governed === 'DAT' || time) && !adjs.length && !is(s, noun, NAME) && counted(all) && (numbered || /[er]$/.test(last.text) && !OLD_DATIVE.test(last.text)) && !(s.low[at] === 'nach' && !numbered) && !/^(?:zu|gegenüber|seit)$/.test(numbered ? '' : s.low[at]) || s.low[at] === 'seit' && /^(?:Tage|Jahre|Monate)$/.test(last.text) && !adjs.length && behind.from === noun) {
    const forms = [...new Set(last.readings.flatMap(({ lemma, tag }) => tag?.startsWith('SUB:') && tag.includes(':PLU:') ? synth.forms(lemma!, tag.replace(/NOM|AKK|GEN/, 'DAT')) : []))]
    put(last, last, forms, message)
    return
  }
  // "mit zitternden Hände"
  if (governed === 'DAT' && adjs.length && adjs.every(({ text }) => /^\p{Ll}+en$/u.test(text)) && !is(s, noun, NAME | UNKNOWN) && last.readings.some(({ tag }) => tag?.startsWith('SUB:NOM:PLU')) && last.readings.every(({ tag }) => !tag?.startsWith('SUB') || /^SUB:(?:NOM|GEN|AKK):PLU/.test(tag) || !s.old && last.text.endsWith('e') && tag.startsWith('SUB:DAT:SIN')) && /^(?:mit|von|zu|bei|aus|nach|seit)$/.test(s.low[at])) {
    put(last, last, [...new Set(last.readings.flatMap(({ lemma, tag }) => tag?.startsWith('SUB:NOM:PLU') ? synth.forms(lemma!, tag.replace('NOM', 'DAT')) : []))], message)
    return
  }
  // "mit kalten Wasser": without an article the adjective shows the case.
  if (adjs.length !== 1 || governed.includes('|') || !all || !/^(?:mit|von|zu|bei|aus|nach|seit|für|durch|gegen|ohne)$/.test(s.low[at])) return
  const [adj] = adjs
  if (/^(?:ander|viel|manch|einig|beid|wenig|solch|all|folgend|mehrer)/.test(adj.text)) return
  if (is(s, noun, NAME) || /^\p{Lu}/u.test(adj.text) || last.readings.some(({ tag }) => tag?.endsWith(':INF')) && !adj.text.endsWith('e') || /em$/.test(adj.text) || !only(s, behind.from, DECLINED | BARE | FINITE | REQUEST | INFINITIVE | (adj.text === 'lange' ? ADVERB : 0)) || hasKind(all, right)) return
  const wanted = [...shared([kinds(last, false)])].filter(kind => right.test(kind))
  wanted.sort((one, other) => Number(other.includes('/PLU')) - Number(one.includes('/PLU')))
  const forms = [...new Set(adj.readings.flatMap(({ lemma, tag }) => tag && /^(?:ADJ|PA[12]):[NGDA]/.test(tag) && tag.endsWith(':SOL') ? wanted.flatMap(kind => {
    const [casus, number, gender] = kind.split('/')
    return synth.forms(lemma!, tag.replace(/(?:NOM|GEN|DAT|AKK):(?:SIN|PLU):\w+/, `${casus}:${number}:${gender}`))
  }) : []))]
  put(adj, adj, forms, message)
}
