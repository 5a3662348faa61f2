import type { Finding } from '../../../../common/records'
import type { LaidToken, Speaker } from '../../types'
import { suggest } from './corrections'
import { allKinds, hasKind, phrase, type Phrase } from './phrases'
import { kinds, shared } from './agreement'
import { LIVING } from './subjects'
import {
  ADVERB, ARTICLE, BARE, DECLINED, FINITE, INFINITIVE, NAME, NOUN, NUMBER, PARTICIPLE, PARTICLE, POSSESSIVE, PREPOSITION, PRONOUN, REQUEST, SURE, UNKNOWN, WITH_ZU, half, hasLemma, is, isMark, lemmasOf, only, opens, type Sentence,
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
  [/^(?:verstecken|verbergen|ducken|verschanzen)$/, /^(?:hinter|unter|in|vor)$/, 'DAT'],
  [/^(?:fürchten|warnen|schützen|fliehen|flüchten|verstecken|ekeln|erschrecken|zittern|weglaufen|retten|verneigen|verbeugen)$/, /^vor$/, 'DAT'],
  [/^(?:leiden|teilnehmen|arbeiten|zweifeln|sterben|erkranken|scheitern|mitwirken|verzweifeln)$/, /^an$/, 'DAT'],
]
const GOES = /^(?:gehen|fahren|kommen|legen|stellen|setzen|springen|steigen|laufen|ziehen|werfen|bringen|stecken|klettern|fallen|fliegen|rennen|treten|führen|hängen|schauen|blicken|sehen)$/
/** "sich setzen", "etwas legen": where to, not where. */
const PUTS = /^(?:setzen|legen|stellen|hinlegen|werfen|hineinlegen)$/
const NAMES: Record<string, string> = { DAT: 'Dativ', AKK: 'Akkusativ', GEN: 'Genitiv' }

const DATIVE: Record<string, string[]> = { mich: ['mir'], dich: ['dir'], ihn: ['ihm'], ich: ['mir'], du: ['dir'], er: ['ihm'], wir: ['uns'] }
const ACCUSATIVE: Record<string, string[]> = { mir: ['mich'], dir: ['dich'], ihm: ['ihn'], ihnen: ['sie'], ich: ['mich'], du: ['dich'], er: ['ihn'], wir: ['uns'] }

/** Verbs whose person stands in the dative. */
const GIVES = /^(?:folgen|helfen|danken|gratulieren|vertrauen|begegnen|zuhören|verzeihen|gehorchen|widersprechen|gefallen|gehören|zustimmen|misstrauen|nachlaufen|zusehen|zuschauen|zuwinken|zunicken|schaden|imponieren|ähneln|mithelfen|aushelfen|weiterhelfen)$/
/** Verbs whose person stands in the accusative, and that have no other object beside it. */
const TAKES = /^(?:lieben|treffen|besuchen|heiraten|umarmen|vermissen|begleiten|bewundern|hassen|küssen|kennen|überraschen|retten|verlassen|wecken|verachten|beneiden|grüßen|begrüßen|verfolgen|belügen|betrügen|enttäuschen|ansehen|anschauen|anrufen|anstarren|beobachten|fragen|sehen|beruhigen|trösten|suchen|ärgern|stören|erschrecken|lieben|unterstützen|einladen|mögen|wiedersehen|überzeugen|abholen|hören|verstehen|brauchen|erkennen|bemerken|verletzen|auslachen)$/
/** What stands beside a subject in the nominative. */
const EQUALS = /^(?:sein|werden|bleiben|heißen|scheinen|nennen|dünken|gelten|wirken|sterben)$/
/** "bei Tage", "von Hause aus" */
const OLD_DATIVE = /^(?:Tag|Haus|Grund|Land|Jahr|Tod|Leib|Recht|Zug|Schritt|Pferd|Fuß|Weib|Tisch|Meer|Stand|Fall|Mal|Lieb|Fleisch|Blut|Amt|Hof|Bett|Wein)e$/
/** What is told or given stands in the accusative, and whom in the dative. */
const TELLS = /^(?:sagen|erzählen|erklären|versprechen|antworten|befehlen|erlauben|verbieten|zuflüstern|raten|vorschlagen|berichten|mitteilen)$/
const HANDS = /^(?:geben|schenken|zeigen|schicken|bringen|leihen|kaufen|reichen|überreichen|zurückgeben|mitbringen|verkaufen|stehlen|wünschen|anbieten|abnehmen|wegnehmen|kochen|vorlesen|backen|basteln|schreiben|nähen|stricken|besorgen|holen|spendieren|servieren|zuwerfen|hinhalten|entgegenhalten)$/
const PLAIN_OBJECT = /^(?:haben|kaufen|besitzen|brauchen|bekommen|trinken|schreiben|lesen|bauen|machen|tragen|kochen|backen|kriegen|benutzen|verkaufen|öffnen|schließen|anziehen|essen|möchten|mögen|verlieren|erzählen|planen|lernen|wünschen|bestellen|putzen|reparieren|malen|zeichnen)$/

export function cases(s: Sentence, { synth }: Speaker): Finding[] {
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
    if (!governed || at + 1 >= s.to[at] || !is(s, at, PREPOSITION)) continue
    // "Er sah mich an", "bis auf", and the relative clause: "die Frau, mit der Kinder spielten"
    if (s.low[at - 1] === 'bis' || s.tokens[at - 1].text === ',' && /^(?:de[rmn]|die|das|deren|dessen|denen|welche\w)$/.test(s.low[at + 1]) && !is(s, at + 2, NOUN)) continue
    if (parted(s, at, governed)) continue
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
  if (word === 'aus' && before.includes('von') || word === 'nach' && (before.at(-1) === 'nach' || s.low[at - 2] === 'nach' || /^(?:Anschein|Meinung|Ansicht|Reihe|Namen?|Art|Form|Größe|Gefühl|Wissens|Auffassung|Sinn|Natur|Wesen|Möglichkeit|Länge|Sage|Recht)$/.test(s.tokens[at - 1].text))) return true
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

/** Whether an infinitive with "zu" comes anywhere behind. */
const later = (s: Sentence, at: number): boolean => s.low.some((word, place) => place > at && (is(s, place, WITH_ZU) || word === 'zu' && is(s, place + 1, INFINITIVE)))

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
  if (own) return s.low[s.from[at]] === word || verb !== 'erinnern' && /^(?:Tag|Abend|Morgen|Ende|Anfang|Nachmittag|Vormittag)$/.test(s.tokens[at + 2]?.text ?? '') ? undefined : own[2]
  const [from, to] = half(s, at)
  // "Er setzte sich auf dem Stuhl."
  return PUTS.test(verb) && !(verb === 'stellen' && /^(?:Fragen?|Anträge|Antrag|Sicht|Forderungen|Bedingungen|Aufgaben)$/.test(s.tokens[at - 1].text)) && /^(?:auf|in|an|neben|unter|hinter)$/.test(word) && (s.low[at - 1] === 'sich' || s.low[at - 1] === 'mich' || is(s, at - 1, NOUN)) && at > from + 1 && !is(s, to - 1, PARTICLE) ? 'AKK' : undefined
}

/** "In diesem Moment", "An diesem Abend": a time at the head of a sentence stands in the dative. */
function when(s: Sentence, at: number, { det, noun, kinds }: Phrase): string | undefined {
  const times = s.low[at] === 'in' ? /^(?:Moment|Augenblick|Monat|Winter|Sommer|Herbst|Frühling|Jahr)$/ : s.low[at] === 'an' ? /^(?:Tag|Abend|Morgen|Nachmittag|Vormittag|Montag|Dienstag|Mittwoch|Donnerstag|Freitag|Samstag|Sonntag)$/ : null
  if (at !== 1 || !times?.test(s.tokens[noun].text) || !det || !allKinds(kinds, /^AKK\/SIN/) || s.finite[noun + 1] !== SURE) return undefined
  return hasLemma(s.tokens[noun + 1], /^(?:erinnern|denken|glauben|gewöhnen|knüpfen|fallen|gehören|blicken|führen)$/) ? undefined : 'DAT'
}

type Put = (from: LaidToken, to: LaidToken, replacements: string[], message: string) => void

/** Whether an infinitive with "zu" follows, to which the words behind "um" or "ohne" belong. */
const infinitive = (s: Sentence, at: number): boolean => {
  for (let place = at + 1; place < s.to[at]; place++) {
    if (is(s, place, WITH_ZU) || s.low[place] === 'zu' && is(s, place + 1, INFINITIVE)) return true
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
  const time = /^(?:vor|in|seit)$/.test(s.low[at]) && numbered && /^(?:Tage|Jahre|Monate)$/.test(last.text)
  if ((governed === 'DAT' || time) && !adjs.length && !is(s, noun, NAME) && counted(all) && (numbered || /[er]$/.test(last.text) && !OLD_DATIVE.test(last.text)) && !(s.low[at] === 'nach' && !numbered) && !/^(?:zu|gegenüber|seit)$/.test(numbered ? '' : s.low[at]) || s.low[at] === 'seit' && /^(?:Tage|Jahre|Monate)$/.test(last.text) && !adjs.length && behind.from === noun) {
    const forms = [...new Set(last.readings.flatMap(({ lemma, tag }) => tag?.startsWith('SUB:') && tag.includes(':PLU:') ? synth.forms(lemma!, tag.replace(/NOM|AKK|GEN/, 'DAT')) : []))]
    put(last, last, forms, message)
    return
  }
  // "mit kalten Wasser": without an article the adjective shows the case.
  if (adjs.length !== 1 || governed.includes('|') || !all || !/^(?:mit|von|zu|bei|aus|nach|seit|für|durch|gegen|ohne)$/.test(s.low[at])) return
  const [adj] = adjs
  if (/^(?:ander|viel|manch|einig|beid|wenig|solch|all|folgend|mehrer)/.test(adj.text)) return
  if (is(s, noun, NAME) || last.readings.some(({ tag }) => tag?.endsWith(':INF')) && !adj.text.endsWith('e') || /em$/.test(adj.text) || !only(s, behind.from, DECLINED | BARE | FINITE | REQUEST | INFINITIVE | (adj.text === 'lange' ? ADVERB : 0)) || hasKind(all, right)) return
  const wanted = [...shared([kinds(last, false)])].filter(kind => right.test(kind))
  wanted.sort((one, other) => Number(other.includes('/PLU')) - Number(one.includes('/PLU')))
  const forms = [...new Set(adj.readings.flatMap(({ lemma, tag }) => tag && /^(?:ADJ|PA[12]):[NGDA]/.test(tag) && tag.endsWith(':SOL') ? wanted.flatMap(kind => {
    const [casus, number, gender] = kind.split('/')
    return synth.forms(lemma!, tag.replace(/(?:NOM|GEN|DAT|AKK):(?:SIN|PLU):\w+/, `${casus}:${number}:${gender}`))
  }) : []))]
  put(adj, adj, forms, message)
}

const KIN = /^(?:Hund|Mann|Vater|Bruder|Sohn|Freund|Kind|Auto|Fahrrad|Pferd|Mutter|Schwester|Tochter|Freundin|Frau|Chef|Nachbar|Lehrer|Onkel|Tante|Opa|Oma|Enkel|Handy|Koffer|Kater|Katze|Baby|Verlobten|Zimmer|Haus|Garten|Leben|Buch|Arzt|Schirm|Augen|Hand|Hände|Händen|Haare|Arme|Beine|Füße|Schuhe|Kinder|Kindern|Eltern|Freunde|Freunden|Mantel|Wohnung|Tasche|Stimme)$/
const UNIQUE = /^(?:ich|du|er|wir|man)$/

function objects(s: Sentence, put: Put, synth: Speaker['synth']): void {
  for (let at = 1; at < s.tokens.length; at++) {
    const word = s.tokens[at].text
    if (opens(s, at) && /^(?:mich|dich|ihn)$/i.test(word)) continue
    // "Er hat sie nicht geholfen."
    if (word === 'sie' && !opens(s, at) && !is(s, at - 1, PREPOSITION) && /^(?:ich|du|er|wir)$/.test(s.low[half(s, at)[0]]) && s.finite[at - 1] === SURE && at - 2 === half(s, at)[0] && /^(?:helfen|danken|gratulieren|vertrauen|zuhören|verzeihen|widersprechen|gehorchen)$/.test(verbAround(s, at, GIVES) ?? '')) {
      put(s.tokens[at], s.tokens[at], ['ihr', 'ihnen'], `Bei „${verbAround(s, at, GIVES)}“ steht die Person im Dativ.`)
    } else if (word === 'Sie' && !opens(s, at) && /^(?:ich|wir)$/.test(s.low[at - 2] ?? '') && s.finite[at - 1] === SURE && verbAround(s, at, GIVES)) {
      put(s.tokens[at], s.tokens[at], ['Ihnen'], `Bei „${verbAround(s, at, GIVES)}“ steht die Person im Dativ.`)
    } else if (/^(?:mich|dich|ihn)$/.test(word) && !is(s, at - 1, PREPOSITION) && verbAround(s, at, GIVES)) {
      put(s.tokens[at], s.tokens[at], DATIVE[word], `Bei „${verbAround(s, at, GIVES)}“ steht die Person im Dativ.`)
    } else if (/^(?:mich|dich|ihn|sie)$/.test(word) && !is(s, at - 1, PREPOSITION) && !opens(s, at) && (gave(s, at) || /^(?:in die Augen|ins Gesicht)/.test(s.text.slice(s.tokens[at].at + word.length + 1)) && verbAround(s, at, /^(?:sehen|schauen|blicken)$/))) {
      put(s.tokens[at], s.tokens[at], word === 'sie' ? ['ihr', 'ihnen'] : DATIVE[word], 'Wem man etwas gibt oder sagt, steht im Dativ.')
    } else if (/^(?:mir|dir|ihm)$/.test(word) && /^in Ruhe/.test(s.text.slice(s.tokens[at].at + word.length + 1)) && s.tokens.some(token => hasLemma(token, /^lassen$/))) {
      put(s.tokens[at], s.tokens[at], ACCUSATIVE[word], 'Wen man in Ruhe lässt, steht im Akkusativ.')
    } else if (/^(?:mir|dir|ihm)$/.test(word) && !is(s, at - 1, PREPOSITION) && !/^(?:in|ins|auf|an|ans|aus|vom|über|beim|zu|zum|unter)$/.test(s.low[at + 1]) && verbAround(s, at, TAKES) && alone(s, at)) {
      put(s.tokens[at], s.tokens[at], ACCUSATIVE[word], `Bei „${verbAround(s, at, TAKES)}“ steht die Person im Akkusativ.`)
    } else if (s.tokens[at].text === 'ihr' && /^(?:fragen|lieben|küssen|umarmen|heiraten|vermissen|besuchen|treffen|begrüßen|retten)$/.test(verbAround(s, at, TAKES) ?? '') && !phrase(s, at) && s.finite[at - 1] && alone(s, at)) {
      put(s.tokens[at], s.tokens[at], ['sie'], `Bei „${verbAround(s, at, TAKES)}“ steht die Person im Akkusativ.`)
    }
  }
  // "Das Auto gehört meinen Vater."
  for (let at = 1; at < s.tokens.length; at++) {
    const object = is(s, at, ARTICLE | POSSESSIVE) && !is(s, at - 1, PREPOSITION) ? phrase(s, at) : null
    const near = s.low.slice(half(s, at)[0], at)
    const head = phrase(s, half(s, at)[0])
    const other = (near.some(one => /^(?:ich|du|er|wir|man)$/.test(one)) || head?.det && hasKind(head.kinds, /^NOM/) && s.finite[head.noun + 1] === SURE && head.noun + 2 === at) && allKinds(object?.kinds ?? null, /^(?:NOM|AKK)/)
    if (!object?.det || /^(?:und|oder)$/.test(s.low[at - 1]) || !allKinds(object.kinds, /^AKK\/SIN\/MAS/) && !other || /^(?:Tag|Abend|Morgen|Augenblick|Moment|Monat|Weg|Winter|Sommer|Nachmittag|Vormittag)$/.test(s.tokens[object.noun].text)) continue
    const verb = verbAround(s, at, GIVES)
    if (!verb || /^(?:verzeihen|danken|zustimmen)$/.test(verb)) continue
    const offers = suggest(synth, { det: object.det, adjs: object.adjs, noun: s.tokens[object.noun] }, { before: 'mit' })
    put(object.det, s.tokens[object.noun], offers, `Bei „${verb}“ steht die Person im Dativ.`)
  }
  // "Er küsste seinem Bruder."
  for (let at = 2; at < s.tokens.length; at++) {
    const object = is(s, at, ARTICLE | POSSESSIVE) && !is(s, at - 1, PREPOSITION) && !opens(s, at) ? phrase(s, at) : null
    if (!object?.det || !allKinds(object.kinds, /^DAT\/SIN\/(?:MAS|NEU)/) || !/em$/.test(s.low[at])) continue
    const verb = verbAround(s, at, /^(?:lieben|treffen|besuchen|heiraten|umarmen|vermissen|begleiten|bewundern|hassen|küssen|kennen|wecken|begrüßen|retten|verfolgen|wiedersehen|überraschen|kennenlernen|finden|hören|bemerken|erkennen|verlieren|vergessen|suchen|holen|lesen|öffnen|essen|trinken|tragen|putzen|waschen|reparieren|benutzen|nehmen)$/)
    if (!verb || !alone(s, at, object.noun)) continue
    put(object.det, s.tokens[object.noun], suggest(synth, { det: object.det, adjs: object.adjs, noun: s.tokens[object.noun] }, { before: 'für' }), `Bei „${verb}“ steht hier der Akkusativ.`)
  }
  // "Am Ende die Straße stand ein Haus."
  const place = s.low[1] && is(s, 1, PREPOSITION) ? phrase(s, 2) : null
  const whose = place ? phrase(s, place.noun + 1) : null
  if (place && whose?.det && /^(?:die|das|den|dem|meine|seine|ihre|unsere)$/.test(whose.det.text) && whose.kinds?.size && !hasKind(whose.kinds, /^GEN/) && s.finite[whose.noun + 1] === SURE && only(s, whose.noun + 1, FINITE | PARTICLE) && phrase(s, whose.noun + 2)?.det && s.from[whose.noun + 2] === 1 && !s.old) {
    put(whose.det, s.tokens[whose.noun], suggest(synth, { det: whose.det, adjs: whose.adjs, noun: s.tokens[whose.noun] }, { before: 'wegen', meant: 'GEN' }), 'Wem etwas gehört oder wovon es ein Teil ist, steht im Genitiv.')
  }
  // "Das Mädchen gab der Hund einen Knochen."
  for (let at = 2; at < s.tokens.length; at++) {
    const whom = s.finite[at - 1] === SURE && at - 1 > s.from[at] ? phrase(s, at) : null
    const what = whom?.det && allKinds(whom.kinds, /^(?:NOM\/SIN\/MAS|GEN\/PLU)/) ? phrase(s, whom.noun + 1) : null
    // "Der Kapitän gab den Steuermann ein Zeichen."
    const told = s.finite[at - 1] === SURE && at - 1 > s.from[at] ? phrase(s, at) : null
    const gift = told?.det && allKinds(told.kinds, /^AKK\/SIN\/MAS/) ? phrase(s, told.noun + 1) : null
    const giver = gift?.det ? phrase(s, s.from[at]) : null
    if (told?.det && gift?.det && hasKind(gift.kinds, /^AKK/) && !hasKind(gift.kinds, /^(?:GEN|DAT)/) && (giver?.noun === at - 2 && hasKind(giver.kinds, /^NOM/) || /^(?:ich|er|wir|du|sie)$/.test(s.low[at - 2])) && (verbAround(s, at, HANDS) || verbAround(s, at, TELLS))
      && !/^(?:Tag|Abend|Morgen|Weg|Moment|Augenblick)$/.test(s.tokens[told.noun].text)) {
      put(told.det, s.tokens[told.noun], suggest(synth, { det: told.det, adjs: told.adjs, noun: s.tokens[told.noun] }, { before: 'mit' }), 'Wem man etwas gibt oder sagt, steht im Dativ.')
      continue
    }
    // "Er gab es den Lehrer."
    const it = s.low[at - 1] === 'es' && s.finite[at - 2] === SURE && /^(?:ich|du|er|sie|wir)$/.test(s.low[at - 3] ?? '') ? phrase(s, at) : null
    if (it?.det && allKinds(it.kinds, /^AKK\/SIN\/MAS/) && verbAround(s, at, /^(?:geben|schenken|zeigen|schicken|bringen|leihen|erzählen|sagen|verraten)$/)) {
      put(it.det, s.tokens[it.noun], suggest(synth, { det: it.det, adjs: it.adjs, noun: s.tokens[it.noun] }, { before: 'mit' }), 'Wem man etwas gibt oder sagt, steht im Dativ.')
      continue
    }
    if (!whom?.det || !what?.det || !allKinds(what.kinds, /^AKK\/SIN\/MAS/) || !verbAround(s, at, HANDS)) continue
    const first = phrase(s, s.from[at])
    if (!(first?.noun === at - 2 && hasKind(first.kinds, /^NOM/) || /^(?:ich|er|wir|du)$/.test(s.low[at - 2]))) continue
    put(whom.det, s.tokens[whom.noun], suggest(synth, { det: whom.det, adjs: whom.adjs, noun: s.tokens[whom.noun] }, { before: 'mit' }), 'Wem man etwas gibt oder sagt, steht im Dativ.')
  }
  // "… und habe mir ein Apfel geholt"
  for (let at = 3; at < s.tokens.length; at++) {
    if (s.low[at - 1] !== 'und' || s.finite[at] !== SURE || !hasLemma(s.tokens[at], /^haben$/) || !s.finite.slice(s.from[at], at - 1).includes(SURE)) continue
    const thing = phrase(s, /^(?:mir|dir|sich|ihm|ihr|uns)$/.test(s.low[at + 1]) ? at + 2 : at + 1)
    if (thing?.det && /^(?:ein|kein|mein|dein|sein|unser|der)$/.test(thing.det.text) && allKinds(thing.kinds, /^NOM\/SIN\/MAS/) && is(s, s.to[at] - 1, PARTICIPLE)) put(thing.det, s.tokens[thing.noun], suggest(synth, { det: thing.det, adjs: thing.adjs, noun: s.tokens[thing.noun] }, { before: 'für' }), 'Das Subjekt steht schon da: Hier gehört der Akkusativ hin.')
  }
  twice(s, put, synth)
  // "Er nahm ihr Hand."
  for (let at = 3; at < s.tokens.length; at++) {
    if (s.tokens[at].text !== 'ihr' || s.finite[at - 1] !== SURE || !/^(?:ich|du|er|wir)$/.test(s.low[at - 2]) || !KIN.test(s.tokens[at + 1]?.text ?? '') || !(at + 2 >= s.to[at] || s.low[at + 2] === 'und')) continue
    const tags = s.tokens[at + 1].readings.map(({ tag }) => tag ?? '')
    if (tags.some(tag => /^SUB.*:SIN:NEU/.test(tag))) continue
    put(s.tokens[at], s.tokens[at], [tags.some(tag => /^SUB.*:SIN:MAS/.test(tag)) ? 'ihren' : 'ihre'], 'Hier fehlt die Endung: „ihr“ steht so nur vor dem Subjekt.')
  }
  relatives(s, put)
  standing(s, put, synth)
  second(s, put, synth)
}

/** "Der Wirt schüttelte der Kopf": two nominatives, and no verb that equates them. */
function twice(s: Sentence, put: Put, synth: Speaker['synth']): void {
  const first = phrase(s, 1)
  const verb = first ? first.noun + 1 : 0
  if (!first?.det || s.finite[verb] !== SURE || verb >= s.to[1] || !only(s, verb, FINITE | PARTICLE | REQUEST | DECLINED | PARTICIPLE | INFINITIVE)) return
  const [, to] = half(s, verb)
  if (s.tokens.slice(verb, s.to[1]).some((word, no) => hasLemma(word, EQUALS) && (!is(s, verb + no, POSSESSIVE) || verb + no === to - 1))) return
  let at = verb + 1
  while (/^(?:heute|gestern|dann|nur|noch|auch|sich|mir|dir|ihm|ihr|uns|schon|wieder|langsam|leise|jetzt)$/.test(s.low[at] ?? '')) at++
  const object = at < to ? phrase(s, at) : null
  // "Die Bäume verlieren ihrer Blätter."
  if (object?.det && /er$/.test(object.det.text) && allKinds(object.kinds, /^GEN\/PLU/) && hasLemma(s.tokens[verb], PLAIN_OBJECT) && object.noun + 1 >= to) {
    put(object.det, s.tokens[object.noun], suggest(synth, { det: object.det, adjs: object.adjs, noun: s.tokens[object.noun] }, { before: 'für' }), 'Was getan wird, steht hier im Akkusativ.')
    return
  }
  if (!object?.det || !allKinds(object.kinds, /^NOM\/SIN\/MAS/) && !(allKinds(object.kinds, /^(?:NOM\/SIN\/MAS|GEN\/PLU)/) && s.low[at] === 'der') || object.noun + 1 < to && is(s, object.noun + 1, NOUN) || s.low[object.noun + 1] === 'und') return
  const sure = allKinds(first.kinds, /^(?:NOM\/SIN\/MAS|GEN\/PLU)/) && first.det.text.toLowerCase() !== 'der' || first.det.text === 'Der' && allKinds(new Set([...first.kinds ?? []].filter(kind => /SIN/.test(kind))), /^NOM\/SIN\/MAS/) && hasKind(first.kinds, /^NOM/)
  const likely = hasKind(first.kinds, /^NOM\/SIN/) && hasLemma(s.tokens[verb], PLAIN_OBJECT) && !LIVING.test(s.tokens[object.noun].text) && !is(s, to - 1, PARTICIPLE) && LIVING.test(s.tokens[first.noun].text)
  if (sure || likely) put(object.det, s.tokens[object.noun], suggest(synth, { det: object.det, adjs: object.adjs, noun: s.tokens[object.noun] }, { before: 'für' }), 'Das Subjekt steht schon da: Hier gehört der Akkusativ hin.')
}

/** "die Frau, die er geholfen hatte", "der Junge, dem ich gesehen habe" */
function relatives(s: Sentence, put: Put): void {
  for (const [head, verb] of s.clauses) {
    const word = s.low[head]
    if (!/^(?:der|die|das|den|dem)$/.test(word) || s.tokens[head - 1]?.text !== ',' || !/^(?:ich|du|er|wir|man)$/.test(s.low[head + 1])) continue
    const tags = s.tokens[head - 2]?.readings.map(({ tag }) => /^SUB:\w+:(\w+):(\w+)/.exec(tag ?? '')).filter(found => found !== null) ?? []
    const several = tags.length > 0 && tags.every(([, number]) => number === 'PLU')
    const gender = tags.find(([, number]) => number === 'SIN')?.[2]
    if (!tags.length || !several && (!gender || tags.some(([, number, other]) => number === 'SIN' && other !== gender))) continue
    const dative = several ? 'denen' : gender === 'FEM' ? 'der' : 'dem'
    const accusative = several || gender === 'FEM' ? 'die' : gender === 'NEU' ? 'das' : 'den'
    const [from, to] = [s.tokens[head], s.tokens[head]]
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
    if (!verb || is(s, to - 1, PARTICLE) && to - 1 > at || /^(?:stehen|warten)$/.test(verb) && s.low[at] === 'auf' || verb === 'hängen' && (!is(s, at - 2, NOUN) || phrase(s, from)?.noun !== at - 2) || s.low.slice(from, to).some(word => /^(?:bis|sich|hinein|hinaus)$/.test(word))) continue
    const where = phrase(s, at + 1)
    if (!where?.det || !allKinds(where.kinds, /^(?:AKK|NOM)/) || !hasKind(where.kinds, /^AKK/) || /^(?:Mund|Tag|Nacht|Art|Weise|Hand|Leben|Zeit|Stunde|Minute|Sekunde)/.test(s.tokens[where.noun].text)) continue
    put(where.det, s.tokens[where.noun], suggest(synth, { det: where.det, adjs: where.adjs, noun: s.tokens[where.noun] }, { before: 'mit' }), `Wo etwas ist, sagt „${s.low[at]}“ mit dem Dativ.`)
  }
}

/** The verb of the clause around a place where it is one of these; else nothing. */
function verbAround(s: Sentence, at: number, verbs: RegExp): string | undefined {
  const [from, to] = half(s, at)
  let held = around.get(s)
  if (!held) around.set(s, held = new Map())
  let lemmas = held.get(from)
  if (!lemmas) held.set(from, lemmas = verbOf(s, from, to))
  return lemmas.length && lemmas.every(lemma => verbs.test(lemma)) ? lemmas[0] : undefined
}

const around = new WeakMap<Sentence, Map<number, string[]>>()

/** What the one full verb of a stretch can be; nothing where there are several. */
function verbOf(s: Sentence, from: number, to: number): string[] {
  const all: number[] = []
  for (let place = from; place < to; place++) {
    if (is(s, place, ARTICLE | POSSESSIVE) && s.low[place] !== 'sein' || s.low[place] === 'bitte' && s.low[place - 1] !== 'ich' && s.low[place + 1] !== 'ich') continue
    if (s.finite[place] || is(s, place, PARTICIPLE | INFINITIVE | WITH_ZU) && !/^\p{Lu}/u.test(s.tokens[place].text)) all.push(place)
  }
  const full = all.filter(place => !hasLemma(s.tokens[place], /^(?:haben|sein|werden|können|müssen|dürfen|sollen|wollen|mögen)$/))
  if (full.length !== 1 || s.finite[full[0]] !== SURE && !only(s, full[0], FINITE | INFINITIVE | PARTICIPLE | WITH_ZU | 1 << 4 | BARE | DECLINED)) return []
  const [verb] = full
  // What is parted from the verb makes another one of it: "Er sah mir zu."
  const front = to - 1 > verb && is(s, to - 1, PARTICLE) && s.finite[verb] ? s.low[to - 1] : ''
  const meant = lemmasOf(s.tokens[verb], s.finite[verb] ? verb === from ? /^VER:(?:AUX:|MOD:)?(?:[123]|IMP)/ : /^VER:(?:AUX:|MOD:)?[123]/ : /^VER/)
  return [...new Set(meant)].map(lemma => front && !lemma.startsWith(front) ? front + lemma : lemma)
}

/** Whether a person is told or given something that stands in the accusative already. */
function gave(s: Sentence, at: number): boolean {
  const [from, to] = half(s, at)
  const tells = verbAround(s, at, TELLS)
  const word = s.tokens[at].text
  if (tells && (/^(?:mich|dich)$/.test(word) || word === 'ihn' && /^(?:raten|verbieten|erlauben|befehlen)$/.test(tells))) return true
  if (!tells && !verbAround(s, at, HANDS)) return false
  // "Er schenkte sie eine Rose": there must be somebody else who does it.
  const asked = at === from + 1 && is(s, from, REQUEST) && /^(?:mich|dich)$/.test(word)
  // "Der Graf reichte sie die Hand."
  const giver = phrase(s, from)
  const man = giver?.det && giver.noun === at - 2 && s.finite[at - 1] === SURE && allKinds(new Set([...giver.kinds ?? []].filter(kind => /SIN/.test(kind))), /^NOM\/SIN\/MAS/)
  if (!asked && !man && !s.low.slice(from, to).some((one, no) => from + no !== at && /^(?:ich|du|er|wir|man)$/.test(one)) && !(word !== 'sie' && s.low.slice(from, to).includes('sie'))) return false
  for (let place = at + 1; place < to; place++) {
    if (is(s, place, PREPOSITION) && !s.finite[place]) return false
    const thing = phrase(s, place)
    if (thing) return thing.det !== null && hasKind(thing.kinds, /^AKK/) && !hasKind(thing.kinds, /^DAT/) && !/^(?:Tag|Abend|Morgen|Weg|Woche|Monat|Jahr|Mal|Stunde|Moment|Augenblick|Nacht)$/.test(s.tokens[thing.noun].text)
  }
  return false
}

/** Whether nothing else in the clause can be what the verb is done to. */
function alone(s: Sentence, at: number, end = at): boolean {
  const [from, to] = half(s, at)
  let subjects = 0
  if (/^(?:ähnlich|gleich)$/.test(s.low[at + 1]) || s.low[from] === 'der' || s.low[from] === 'die') return false
  for (let place = from; place < to; place++) {
    if (place >= at && place <= end) continue
    if (/^(?:als|wie)$/.test(s.low[place]) || s.low[place] === 'mehr' && s.low[place + 1] === 'als') break
    if (is(s, place, PREPOSITION) && !s.finite[place]) { const governed = phrase(s, place + 1); if (governed) place = governed.noun; else place++; continue }
    if (/^(?:mich|dich|ihn|uns|euch|sich|etwas|nichts|alles|viel|das|dies|was|den|es|einen|keinen|eins|keins|ein|eine|keine|wenig|mehr)$/.test(s.low[place])) return false
    if (/^(?:ich|du|er|wir|man|sie|ihr)$/.test(s.low[place])) { subjects++; continue }
    const found = phrase(s, place)
    if (!found) continue
    if (place === from && s.finite[found.noun + 1] && hasKind(found.kinds, /^NOM/)) subjects++
    else if (hasKind(found.kinds, /^AKK/)) return false
    place = found.noun
  }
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
    if (gives && !s.tokens.slice(from, to).some((token, no) => s.finite[from + no] === SURE && hasLemma(token, s.low[at] === 'es' ? /^geben$/ : /^(?:machen|ergeben|haben)$/))) continue
    let verb = -1
    if (gives && s.low[at] === 'das' && (!opens(s, at) || s.finite[at + 1] !== SURE)) continue
    for (let place = from; place < to; place++) if (s.finite[place] === SURE) verb = verb < 0 ? place : to
    if (verb < 0 || verb >= to || Math.abs(verb - at) !== 1 && verb < to - 1 || hasLemma(s.tokens[verb], EQUALS) && !s.tokens.slice(from, to).some((word, no) => is(s, from + no, PARTICIPLE) && !hasLemma(word, EQUALS))) continue
    const rest = s.tokens.slice(from, s.to[at])
    const ends = (place: number): boolean => place === to - 1 || s.finite[place + 1] > 0 || place < verb
    if (rest.some((word, no) => from + no !== verb && hasLemma(word, EQUALS) && (!is(s, from + no, POSSESSIVE) || ends(from + no)))) continue
    // "Sie warf ihm ein Blick zu."
    const given = s.low[at] === 'sie' && opens(s, at) && verb === at + 1 && /^(?:mir|dir|ihm|uns|euch|ihnen)$/.test(s.low[verb + 1] ?? '') && !/^(?:gefallen|gehören|fehlen|begegnen|helfen)$/.test(lemmasOf(s.tokens[verb])[0] ?? '')
    const things = s.low[at] === 'sie' && opens(s, at) && verb === at + 1 && hasLemma(s.tokens[verb], /^(?:nehmen|holen|legen|stellen|werfen|heben|packen|waschen|decken|schneiden|betrachten|falten|zerreißen|finden|suchen)$/)
    if (!sure && !given && !things && !(gives && s.low[at] === 'es') && (!hasLemma(s.tokens[verb], gives ? /^(?:machen|ergeben|haben)$/ : PLAIN_OBJECT) || !(at < verb && opens(s, at)) || rest.some((_, no) => from + no > verb && is(s, from + no, PARTICIPLE)))) continue
    for (let place = Math.max(verb, at) === verb && verb === to - 1 ? at + 1 : Math.max(verb, at) + 1; place < to; place++) {
      if (is(s, place, PREPOSITION) && !s.finite[place]) { const governed = phrase(s, place + 1); if (governed) place = governed.noun; continue }
      if (/^(?:als|wie|selbst|denn|außer|statt|so)$/.test(s.low[place])) break
      const object = phrase(s, place)
      if (!object) continue
      if (object.det && !isMark(s.tokens[place - 1]) && allKinds(object.kinds, /^NOM\/SIN\/MAS/) && s.low[place - 1] !== 'was' && !(things && LIVING.test(s.tokens[object.noun].text)) && !(s.low[place] === 'der' && s.tokens[object.noun].text !== s.tokens[place + 1]?.text && !object.adjs.length)) {
        const offers = suggest(synth, { det: object.det, adjs: object.adjs, noun: s.tokens[object.noun] }, { before: 'für' })
        put(object.det, s.tokens[object.noun], offers, 'Das Subjekt steht schon da: Hier gehört der Akkusativ hin.')
        return
      }
      place = object.noun
    }
  }
}
