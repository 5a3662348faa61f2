import type { Finding } from '../../../../common/records'
import type { Dictionary, Laid, LaidToken, Synthesiser } from '../../types'
import { braked } from './braked'
import { called } from './callings'
import { ABSTRACT } from './doubts'
import { suggest, type Phrase } from './corrections'
import { adjectival, hasTag, lemmaOf, parse, participle, tagFrom, tagHolds, typed, untagged, type Word } from './readings'
import { shipped } from './shipped'
import { DISAGREES } from './texts'

// A determiner, its adjectives and its noun that share no case, number and gender.

const words = (list: string): Set<string> => new Set(list.split(' '))

/** One of these may stand between determiner and adjective. */
const MODIFIERS = words('zu überraschend ungeahnt absolut ausgesprochen außergewöhnlich außerordentlich äußerst besonders dringend echt einigermaßen enorm extrem fast ganz entschieden geradezu zeitweise halbwegs höchst komplett laufend recht relativ sehr total überaus ungewöhnlich unglaublich völlig weit wirklich gerade vereint überwiegend gewollt angestrengt ziemlich')
/** Behind these an adjective is declined as where no determiner stands. */
const MANY = words('manche jegliche jeglicher andere anderer anderen sämtliche sämtlicher etliche etlicher viele vieler wenige weniger einige einiger mehrerer mehrere')
/** Pronouns that stand alone and open no phrase. */
const NO_DETERMINER = words('nichts beides alles dies ebendies ich dir dich du d er sie es wir mich mir uns ihnen euch ihm ihr ihn dessen deren denen sich aller allen man beide beiden beider wessen a alle etwas irgendetwas irgendwas irgendwer was wer wem jenen diejenigen irgendjemand irgendjemandes jemand jemandes niemand niemandes')
const NO_NOUN = words('A Prozent Wollen Gramm Kilogramm Flippers Standart Stellungsname Kündigungsscheiben Piepen Badlands Visual Special Multiple Chief Carina Wüstenrot Rückgrad Rückgrads Anteilname Aalen Meter Boots Taxameter Bild Emirates Uhr cm km Nr KSC ANC DJK RP')
const PERSONS = new Set(['mit mir', 'mit dir', 'mit ihm', 'mit ihr', 'mit ihnen', 'mit uns', 'mit euch', 'ohne mich', 'ohne dich', 'ohne ihn', 'ohne sie', 'ohne uns', 'ohne euch'])
const CONTRACTED = words('ins ans aufs vors durchs hinters unters übers fürs ums')
const GIVEN = words('zugeschriebene zugeschriebenen genannte genannten')
const GENDERS = ['MAS', 'FEM', 'NEU']

export interface Engines { dict: Dictionary; synth: Synthesiser | null; common?: (word: string) => boolean }
type Read = LaidToken & { contraction?: string }

const lower = (word: Word): string => word?.text.toLowerCase() ?? ''
const capital = (word: Word): boolean => /^\p{Lu}/u.test(word?.text ?? '')
const digits = (word: Word): boolean => /^\p{Nd}+$/u.test(word?.text ?? '')

/** A contracted preposition as the article inside it; every other word as it is. */
function inner(word: LaidToken): Read {
  const zur = word.text === 'zur'
  if (!zur && !CONTRACTED.has(word.text)) return word
  const [text, tag] = zur ? ['der', 'ART:DEF:DAT:SIN:FEM'] : ['das', 'ART:DEF:AKK:SIN:NEU']
  return { ...word, text, readings: [{ lemma: 'der', tag }], contraction: word.text }
}

const told = [new WeakMap<object, Set<string>>(), new WeakMap<object, Set<string>>()]

/** Every case, number, gender and determination a word can stand in, each as one text. */
export function kinds(word: LaidToken, skipStrong: boolean): ReadonlySet<string> {
  const held = told[Number(skipStrong)]
  let found = held.get(word.readings)
  if (!found) held.set(word.readings, found = kindsOf(word, skipStrong))
  return found
}

function kindsOf(word: LaidToken, skipStrong: boolean): Set<string> {
  const found = new Set<string>()
  for (const { lemma, tag } of word.readings) {
    const parsed = tag && !(skipStrong && tag.endsWith(':SOL')) ? parse(tag) : null
    if (!parsed || !(parsed.casus || parsed.num || parsed.gen)) continue
    const { casus, num, gen, det } = parsed
    const possessive = (lemma === 'ich' || lemma === 'sich') && tagFrom(word, 'PRO:POS')
    const any = gen === 'ALG' && !tag!.endsWith(':STV') && !possessive
    // Behind "mein" an adjective ends as behind "ein", behind "dieser" as behind "der".
    const way = det ?? (/^PRO:POS/.test(tag!) ? 'IND' : /^PRO:DEM/.test(tag!) && /^(?:dies|jen|derselbe|derjenige)$/.test(lemma ?? '') ? 'DEF' : undefined)
    const both = !way || (!any && /^(?:jed|jeglich|manch)$/.test(lemma ?? ''))
    for (const gender of any ? GENDERS : [gen]) for (const kind of both ? ['DEF', 'IND'] : [way]) {
      found.add([casus, num, gender, kind].filter(Boolean).join('/'))
    }
  }
  return found
}

export const shared = (sets: ReadonlySet<string>[]): Set<string> =>
  sets.slice(1).reduce<Set<string>>((all, set) => new Set([...all].filter(kind => set.has(kind))), new Set(sets[0]))

/** What a determiner, its adjectives and a noun have in common. */
export function common(det: LaidToken, adjs: LaidToken[], noun: LaidToken): Set<string> {
  const skipStrong = !MANY.has(lower(det))
  return shared([...[det, ...adjs].map(word => kinds(word, skipStrong)), kinds(noun, skipStrong)])
}

/** Whether a noun, or the last word in it, is one that everybody writes. */
function everyday({ text, readings }: LaidToken, { dict, common }: Engines): boolean {
  if (!common || [text, ...readings.map(({ lemma }) => lemma ?? '')].some(common)) return true
  for (let at = 3; at <= text.length - 3; at++) if (common(text.slice(at)) && dict.lookup(text.charAt(at).toUpperCase() + text.slice(at + 1)).some(({ tag }) => tag?.startsWith('SUB'))) return true
  return false
}

/** What ends so has the gender of its ending, however rare it is. */
const SHAPED = /\p{Ll}{2}(?:ung|heit|keit|schaft|tion|tät|ismus|nis)(?:en|se|s)?$/u

/**
 * "die Vogt", "der alte Luchs", "eine klapprige Olympia": where the words in front agree with each other and the noun is a rare one,
 * it is more likely a name, or has a gender that the dictionary lacks, than wrong.
 */
export const named = (det: LaidToken, adjs: LaidToken[], noun: LaidToken, engines: Engines): boolean =>
  !SHAPED.test(noun.text) && !/^(?:des|\p{Ll}+es)$/iu.test(det.text) && !everyday(noun, engines) && shared([det, ...adjs].map(word => kinds(word, !MANY.has(lower(det))))).size > 0

const agree = (det: LaidToken, adjs: LaidToken[], noun: LaidToken): boolean => common(det, adjs, noun).size > 0

/** The place behind what may stand between a determiner and the words it governs. */
export function beyond(at: number, tokens: Laid): number {
  const text = (place: number): string | undefined => tokens[place]?.text
  if (text(at) === 'relativ' && text(at + 1) === 'gesehen') at += 2
  if (/^(?:viel|weit)$/.test(text(at) ?? '') && /^(?:weniger|eher)$/.test(text(at + 1) ?? '')) at += 2
  else if (MODIFIERS.has(text(at) ?? '') && tokens[at + 1]) at++
  if (tokens[at + 2] && PERSONS.has(`${text(at)} ${text(at + 1)}`.toLowerCase())) at += 2
  if (tokens[at + 1] && (digits(tokens[at]) || hasTag(tokens[at], 'ZAL'))) {
    const unit = text(at + 1) === ',' && digits(tokens[at + 2]) ? at + 3 : at + 1
    if (/(?:[Gg]ramm|[Mm]eter)$/.test(text(unit) ?? '')) return unit + 1
  }
  return at
}

/** Whether the determiner is the relative pronoun of a clause, or stands alone at its head. */
function opensClause(tokens: Laid, i: number): boolean {
  const relative = lemmaOf(tokens[i], ['der', 'welch'])
  if (tokens[i - 1]?.text === ',') return relative && i + 3 < tokens.length
  if (tokens[i - 2]?.text !== ',') return false
  return (relative && tagFrom(tokens[i - 1], 'PRP:')) || (hasTag(tokens[i - 1], 'KON:UNT') && lemmaOf(tokens[i], ['jen', 'dies', 'ebendies']))
}

/** Whether the noun and the capitalised word behind it may be one word written apart: then nothing is sure. */
export function compounds([det, ...adjs]: LaidToken[], noun: LaidToken, next: Word, { dict }: Engines): boolean {
  if (!next || !capital(next) || next.at === noun.at) return false
  if (!tagFrom(next, 'SUB') || agree(det, adjs, next)) return true
  const readings = dict.readings(noun.text + next.text.charAt(0).toLowerCase() + next.text.slice(1), false)
  return readings.length > 0 && agree(det, adjs, { ...next, readings })
}

/** Whether the word is a pronoun that can stand in front of a noun. */
const pronominal = (tokens: Laid, i: number): boolean =>
  typed(tokens[i], 'PRO') && !NO_DETERMINER.has(lower(tokens[i])) && !(lower(tokens[i]) === 'allem' && lower(tokens[i - 1]) === 'vor')

export function agreement(laid: Laid, text: string, engines: Engines): Finding[] {
  const tokens: Read[] = laid.map(inner)
  const stopped = braked(laid, shipped().agreement)
  const found: Finding[] = []
  for (let i = 1; i < tokens.length; i++) {
    if (!determines(tokens, i)) continue
    const first = beyond(i + 1, tokens)
    const reached = phraseAt(tokens, laid, i, first, stopped, engines)
    if (reached === 'end') {
      if (stopped(i)) continue
      break
    }
    if (!reached || stopped(i)) continue

    const { phrase, end } = reached
    if (named(phrase.det, phrase.adjs, phrase.noun, engines) || excused(phrase, laid, i, end, first, engines) || called(text, phrase.det, phrase.adjs, phrase.noun, engines.dict)) continue
    const behind = laid[end + 1]
    if (behind && !behind.space && /^[:*/_-]$/.test(behind.text)) continue
    const skipped = first > i + 1 ? text.slice(laid[i + 1].at, laid[first - 1].at + laid[first - 1].text.length) : undefined
    const contraction = tokens[i].contraction
    if (contraction && skipped && phrase.adjs.length === 1) continue
    const before = lower(tokens[i - 2]) === 'was' ? undefined : tokens[i - 1].text
    const replacements = suggest(engines.synth, phrase, { contraction, before, skipped, meant: meant(tokens, i) })
    if (replacements.length) {
      found.push({ at: laid[i].at, length: laid[end].at + laid[end].text.length - laid[i].at, message: DISAGREES, replacements, rule: 'DE_AGREEMENT' })
    }
  }
  return found
}

const MOVES = /^(?:gehen|fahren|kommen|legen|stellen|setzen|springen|steigen|laufen|ziehen|werfen|bringen|stecken|klettern|fallen|fliegen|rennen|treten|reisen|führen|hängen|schauen|blicken|sehen|freuen|warten|hoffen|denken|erinnern|gewöhnen|achten)$/

/** The case a phrase is likely meant in: behind "vor" and its like where something is, behind subject and verb the object. */
function meant(tokens: Read[], i: number): string | undefined {
  const before = lower(tokens[i - 1])
  if (/^(?:vor|hinter|neben|zwischen|unter)$/.test(before)) return 'DAT'
  // "Sie erzählte dem Kind eine Geschichte."
  const gives = tokens[i - 1]?.readings.some(({ lemma, tag }) => tag?.startsWith('VER') && /^(?:erzählen|geben|schenken|zeigen|bringen|schreiben|sagen|erklären|schicken|kaufen|leihen|versprechen)$/.test(lemma ?? ''))
  if (gives && tokens.slice(i + 2, i + 4).some(word => /^(?:einen?|ein|das|den|die|seinen?|ihren?|meinen?|keinen?)$/.test(word.text))) return 'DAT'
  const subject = (at: number): boolean => /^(?:ich|du|er|sie|wir|man)$/.test(lower(tokens[at]))
  const verb = (at: number): boolean => !!tokens[at]?.readings.some(({ lemma, tag }) => /^VER:(?:AUX:|MOD:)?[123]/.test(tag ?? '') && !/^(?:sein|werden|bleiben|heißen|helfen|danken|gehören|gefallen)$/.test(lemma ?? ''))
  // "Sie hat sich ein neuen Rock gekauft."
  if (/^(?:sich|mir|dir|ihm|ihr|uns)$/.test(before) && verb(i - 2)) return 'AKK'
  if (subject(i - 2) && verb(i - 1) || subject(i - 1) && verb(i - 2)) return 'AKK'
  if (/^(?:in|an|auf|über)$/.test(before)) return tokens.some(word => word.readings.some(({ lemma, tag }) => tag?.startsWith('VER') && MOVES.test(lemma ?? ''))) ? 'AKK' : 'DAT'
  // "das Auto meines Vaters", "Da kam ein kleiner Hund"
  if (typed(tokens[i - 1], 'SUB') && tokens[i + 1]?.readings.every(({ tag }) => tag?.startsWith('SUB:GEN:SIN'))) return 'GEN'
  if (tokens[i - 1]?.readings.some(({ lemma, tag }) => /^VER:3/.test(tag ?? '') && /^(?:kommen|stehen|liegen|sitzen|erscheinen|wohnen)$/.test(lemma ?? '')) && !subject(i - 2)) return 'NOM'
  // "Im Schatten der Bäume saßen drei Frauen."
  const after = tokens[i + 2]
  if (capital(tokens[i - 1]) && typed(tokens[i - 1], 'SUB') && /^de[nm]$/.test(lower(tokens[i])) && after?.readings.some(({ tag }) => /^VER:(?:AUX:|MOD:)?3/.test(tag ?? ''))) return 'GEN'
  // "Mein Onkel hat ein großen Hund", "die Eltern der Kindern"
  if (capital(tokens[i - 2]) && typed(tokens[i - 2], 'SUB') && verb(i - 1)) return 'AKK'
  return capital(tokens[i - 1]) && typed(tokens[i - 1], 'SUB') && /^(?:de[rs]|\w+e[rs])$/.test(lower(tokens[i])) ? 'GEN' : undefined
}

/** Whether the word at i opens a noun phrase that can be judged. */
function determines(tokens: Read[], i: number): boolean {
  const [det, one, two, three] = tokens.slice(i, i + 4) as Word[]
  if (tokens[i].readings[0]?.tag === 'SENT_START' || opensClause(tokens, i)) return false
  if (/^einen?$/.test(det!.text) && /^(?:der|die|das|des|dieses)$/.test(lower(tokens[i - 1]))) return false
  // An abbreviated "Art.", and phrases with another one inside: "die dem Autor zugeschriebenen Werke".
  if ((one?.text === 'Art' && two?.text === '.') || (two?.text === 'Art' && three?.text === '.')) return false
  if (three && (tagHolds(two, 'PA1') || GIVEN.has(two!.text))) return false
  return typed(det, 'ART') || pronominal(tokens, i)
}

type Reached = { phrase: Phrase; end: number } | 'end' | null

/** The phrase that begins at i and does not agree; null for none, 'end' where the sentence ends too early. */
function phraseAt(tokens: Read[], laid: Laid, i: number, at: number, stopped: (i: number) => boolean, engines: Engines): Reached {
  const det = tokens[i]
  const first = tokens[at]
  if (!first) return 'end'
  if (!adjectival(first) && !participle(first)) return pair(tokens, laid, i, at, stopped, engines)

  const [second, third] = [tokens[at + 1], tokens[at + 2]]
  if (!second) return 'end'
  if (typed(second, 'SUB')) {
    if (typed(tokens[i - 2], 'ADJ') && tokens[i - 1].text === 'als' && det.text === 'das') return null
    if (second.text.length < 2 || agree(det, [first], second) || tagFrom(second, 'ABK')) return null
    const beside = laid[i + 3]
    if (/^(?:Herr|Frau)$/.test(second.text) && beside && (untagged(beside) || tagFrom(beside, 'EIG:'))) return null
    if (capital(beside) && laid[i + 4] && compounds([det, tokens[i + 1], tokens[i + 2]], beside, laid[i + 4], engines)) return null
    if (compounds([det, first], second, beside, engines)) return null
    return { phrase: { det, adjs: [first], noun: second }, end: at + 1 }
  }
  if (!third || !typed(second, 'ADJ') || !typed(third, 'SUB')) return null
  if (agree(det, [first, second], third) || tagFrom(third, 'ABK')) return null
  if (capital(third) && compounds([det, first, second], third, laid[i + (at > i + 1 ? 5 : 4)], engines)) return null
  return { phrase: { det, adjs: [first, second], noun: third }, end: at + 2 }
}

/** Whether a compound ends in an infinitive. */
function verbNoun({ text, readings }: LaidToken, { dict }: Engines): boolean {
  if (!text.endsWith('en') || readings.some(({ tag }) => tag?.includes(':SIN:'))) return false
  for (let at = 3; at < text.length - 4; at++) if (dict.lookup(text.slice(at)).some(({ tag }) => tag?.startsWith('VER:INF')) && dict.lookup(text.slice(0, at)).length) return true
  return false
}

const PLURAL = /^(?:d(?:ie|en|er)|(?:dies|jen|all|viel|kein|mein|dein|sein|ihr|unser|eur)(?:e|er|en))$/i
const MEASURES = /^(?:Schritt|Fuß|Mann|Schuss|Schuß|Stück|Pfund|Zoll|Glas|Grad|Zentner)$/
const SEVERAL = /^(?:einige|etliche|viele|wenige|mehrere|manche|zwei|drei)$/i
/** What is said so, whatever the dictionary declines. */
const SAID = /^(?:Zeugs|Dings|Dingsbums|Alles|Einen|Andere[nrs]?|Andern|\p{L}*(?:herren|finken))$/u
const DEEDS = /(?:vergehen|verbrechen|vermögen|schreiben|treffen|vorhaben|versprechen|unternehmen|anliegen|verfahren|rennen|andenken|vorkommen|abkommen)$/i
/** What is taught, and stands without an article. */
const LESSONS = /^(?:Mathe|Mathematik|Bio|Biologie|Physik|Chemie|Musik|Kunst|Geschichte|Erdkunde|Geo|Reli|Religion|Ethik|Info|Informatik|Franz|Politik|Gemeinschaftskunde)$/
const HEADS = /^(?:denen|wenn|dass|daß|weil|was|wo|als|ob|bis|wie|die|das|der)$/i

/** Whether a phrase that seems not to agree is right nevertheless, or is none. */
function excused({ det, adjs, noun }: Phrase, laid: Laid, i: number, end: number, first: number, engines: Engines): boolean {
  const { dict, synth } = engines
  if (halved(noun, det, adjs, engines)) return true
  // "die Farbe des PKW", "einige Schritt weiter", "Max von der Grün"
  if (/^\p{Lu}{2,}$/u.test(noun.text) || MEASURES.test(noun.text) && SEVERAL.test(det.text) || SAID.test(noun.text) && !/^(?:eine|die|keine)$/i.test(det.text)) return true
  if (laid[i - 1].text === 'von' && det.text === 'der' && !adjs.length && capital(laid[i - 2])) return true
  // "dessen eines Auge", "dein Rechts", "Wir haben heute kein Mathe."
  if (/^(?:dessen|deren)$/i.test(laid[i - 1].text) && /^eine?[rs]?$/.test(det.text)) return true
  if (!adjs.length && (/s$/.test(noun.text) && dict.lookup(noun.text.toLowerCase()).some(({ tag }) => /^(?:ADV|PRP)/.test(tag ?? '')) || det.text === 'kein' && LESSONS.test(noun.text))) return true
  // "was einem Fremde erzählen"
  if (!adjs.length && /^eine[mn]$/.test(det.text) && (HEADS.test(laid[i - 1].text) || /^(?:dem|den|,)$/.test(laid[i - 1].text)) && dict.lookup(noun.text).some(({ tag }) => /^SUB:(?:ADJ:)?NOM:PLU/.test(tag ?? ''))) return true
  // "Die beiden Richtung Norden", "die zu Fuß kamen", "die anderen Fußball spielten": words that only stand beside each other
  if (noun.text === 'Richtung' && capital(laid[end + 1]) || first === i + 2 && laid[i + 1].text === 'zu' && !adjs.length) return true
  if (adjs.length === 1 && OTHERS.test(adjs[0].text) && BARE_OBJECTS.test(noun.text)) return true
  if (apartFrom(det, adjs, laid, i, end, dict)) return true
  if (/^jedwed/.test(det.text)) return true
  // "ab und zu ein Lachen", "von Anfang an ein fataler Mangel": no preposition governs them.
  if (/^(?:zu|an|aus|auf|ab|her)$/.test(laid[i - 1].text) && laid.slice(Math.max(1, i - 4), i - 1).some(({ text }) => /^(?:und|vo[nm])$/i.test(text))) {
    const [whole, others] = anew(det, adjs, engines)
    if (agree(whole, others, { ...noun, readings: dict.lookup(noun.text) })) return true
  }
  // "in allen Dingen außer den wichtigen ein guter Mann"
  if (laid[i - 1].text === 'außer' && adjs.length === 2) return true
  // "ein keinem verpflichteter Mensch", "das beiden gemeinsame Zimmer", "über die Maßen"
  if (adjs.length && typed(laid[i - 1], 'ART') && /^(?:keinem|allen|vielen|anderen|beiden|wenigen)$/.test(det.text) || noun.text === 'Maßen' && laid[i - 1].text === 'über') return true
  if (adjs.length === 2 && /^(?:beiden|vielen|allen|anderen|wenigen|keinem)$/.test(adjs[0].text) && agree(...anew(det, [adjs[1]], engines), noun)) return true
  // "eine geborene Fuchs"
  if (adjs.length === 1 && /^(?:geborene|verwitwete|geschiedene|verheiratete)$/.test(adjs[0].text)) return true
  // "einigen Dutzend", "die Kopie eines blassen Rot"
  if (/^(?:Dutzend|Hundert|Tausend)$/.test(noun.text) && /^(?:einige|mehrere|viele)[nr]?$/i.test(det.text) || /^(?:des|\p{L}+es)$/u.test(det.text) && /(?:^|\p{Ll})(?:[Rr]ot|[Bb]lau|[Gg]rün|[Gg]elb|[Ss]chwarz|[Ww]eiß|[Gg]rau|[Bb]raun|[Rr]osa|[Ll]ila)$/u.test(noun.text)) return true
  // "den Schlenkern", of which the dictionary knows the doing alone
  if (det.text.toLowerCase() === 'den' && /e[rl]n$/.test(noun.text) && noun.readings.some(({ tag }) => tag?.endsWith(':INF'))) return true
  // "Das verlangte Übung": no other verb is there.
  if (/^(?:das|dies)$/i.test(det.text) && adjs.length === 1 && first === i + 1 && tells(adjs[0], dict) && !acts(laid, i, end, dict)) return true
  // "den er mitbrachte und der Brot aß", "in dem es Strom gibt und in dem Mäuse wohnen"
  const front = tagFrom(laid[i - 1], 'PRP') ? i - 2 : i - 1
  if (!adjs.length && /^(?:der|die|das|den|dem)$/.test(det.text) && /^(?:und|oder|aber|,)$/.test(laid[front]?.text ?? '') && laid.slice(1, front).some(({ text }, at) => text === ',' && [at + 2, at + 3].some(place => /^(?:der|die|das|den|dem|denen)$/.test(laid[place]?.text ?? '')))) return true
  // "ein um vieles älterer Mann", "ein von vielen geliebter Ort": what stands between an article and its noun
  if (i > 2 && tagFrom(laid[i - 1], 'PRP') && /^(?:d(?:er|ie|as|e[mns])|k?ein(?:e[mnrs]?)?|(?:mein|dein|sein|ihr|unser)(?:e[mnrs]?)?|diese[mnrs]?|zwei|drei)$/i.test(laid[i - 2].text) && /^(?:all|viel|einig|manch|wenig|jed|nicht)/.test(det.text)) return true
  // "bei der Nordwest Verbund Holding"
  if (capital(laid[end + 1]) && (capital(laid[end + 2]) || /^\p{Lu}{2}/u.test(laid[end + 1].text))) return true
  // "Des einen Leid ist des anderen Freude."
  if (/^des$/i.test(det.text) && adjs.length === 1 && /^(?:einen|ander?en|andern)$/.test(adjs[0].text)) return true
  // "ob mir das Spaß macht"
  if (!adjs.length && /^(?:das|dies)$/.test(det.text) && ABSTRACT.test(noun.text) && [laid[i - 1], laid[end + 1]].some(word => tagFrom(word, 'VER'))) return true
  // "Er hatte vor fast allem Angst"
  if (!adjs.length && /^(?:allem|vielem|manchem|wenigem)$/.test(det.text) && (BARE_OBJECTS.test(noun.text) || FEELINGS.test(noun.text))) return true
  // "Sie sah in allem Gutes."
  if (!adjs.length && det.text === 'allem' && /es$/.test(noun.text) && noun.readings.some(({ tag }) => tag?.startsWith('SUB:ADJ'))) return true
  // "wenn einem gute Gedanken kommen"
  if (/^eine[mn]$/.test(det.text) && HEADS.test(laid[i - 1].text) && adjs.length && adjs.every(({ text }) => /[^e]e$/.test(text)) && dict.lookup(noun.text).some(({ tag }) => /^SUB:(?:ADJ:)?NOM:PLU/.test(tag ?? ''))) return true
  // "die leichter handhabbaren Waffen", "der später berühmte Maler"
  if (adjs.length === 2 && MORE.test(adjs[0].text) && agree(...anew(det, [adjs[1]], engines), noun)) return true
  // "die letzten Leckerbissen": a plural like its singular, which the dictionary has not
  if (!PLURAL.test(det.text) || !/(?:en|er|el)$/.test(noun.text) || !(adjs.length ? adjs.every(({ text }) => text.endsWith('en')) : !/er$/i.test(det.text) || noun.text.endsWith('en'))) return false
  // "ihre Vergehen", but nobody has several "Wissen"
  if (noun.readings.some(({ tag }) => tag?.endsWith(':INF')) && !DEEDS.test(noun.text)) return false
  return noun.readings.every(({ lemma, tag }) => !tag?.startsWith('SUB') || tag.includes(':SIN:') && !synth?.forms(lemma!, tag.replace(/\w+:SIN/, 'NOM:PLU').replace(/:INF$/, '')).length)
}

/** "dass die anderen Miete zahlten": the others do it, and the noun is what they do it to. */
function apartFrom(det: LaidToken, adjs: LaidToken[], laid: Laid, from: number, to: number, dict: Dictionary): boolean {
  const others = det.text === 'die' && adjs.length === 1 && /^(?:anderen|andern|meisten|übrigen|beiden)$/.test(adjs[0].text)
  const clause = laid.slice(Math.max(1, from - 3), from).some(({ text }) => /^(?:dass|daß|weil|wenn|während|als|ob|obwohl|bis|wo|wie|da|damit|nachdem|bevor)$/i.test(text))
  const verb = laid[to + 1]
  const last = !/^\p{L}/u.test(laid[to + 2]?.text ?? '')
  return others && clause && last && !!verb && dict.lookup(verb.text).some(({ tag }) => /^VER:3:PLU/.test(tag ?? ''))
}

/** Whether the word can be what somebody did: "verlangte". */
const tells = ({ text }: LaidToken, dict: Dictionary): boolean => dict.lookup(text).some(({ tag }) => /^VER:[13]:SIN:PRT/.test(tag ?? ''))

/** Whether the stretch between two marks around a phrase has a verb that can be nothing else. */
function acts(laid: Laid, from: number, to: number, dict: Dictionary): boolean {
  const mark = ({ text }: LaidToken): boolean => /^[,;:.!?…–„“”"»«]?$/.test(text)
  const verb = (word: LaidToken): boolean => {
    const tags = /^\p{Ll}/u.test(word.text) ? dict.lookup(word.text).map(({ tag }) => tag ?? '') : []
    return tags.some(tag => /^VER:(?:AUX:|MOD:)?3/.test(tag)) && tags.every(tag => /^(?:VER|ZUS)/.test(tag))
  }
  for (let at = from - 1; at > 0 && !mark(laid[at]); at--) if (verb(laid[at])) return true
  for (let at = to + 1; at < laid.length && !mark(laid[at]); at++) if (verb(laid[at])) return true
  return false
}

/** What stands more often with an adjective than to its noun: "ein besser gelaunter Vater". */
const MORE = /^(?:weiter|später|früher|leichter|schwerer|besser|schlechter|näher|ferner|länger|kürzer|höher|tiefer|schneller|langsamer|stärker|schwächer|enger|öfter|seltener|lauter|leiser|minder|dichter|einfacher|härter|teurer|billiger)$/

/** The words in front of a noun with all their readings. */
function anew(det: LaidToken, adjs: LaidToken[], { dict }: Pick<Engines, 'dict'>): [LaidToken, LaidToken[]] {
  const read = (word: LaidToken): LaidToken => ({ ...word, readings: dict.lookup(word.text.toLowerCase()) })
  return [read(det), adjs.map(read)]
}

/** Whether a compound agrees by another last word than the dictionary reads in it: "Straßen-ecke", "Wunder-stern", "Mit-reisende". */
function halved({ text }: LaidToken, det: LaidToken, adjs: LaidToken[], { dict }: Pick<Engines, 'dict'>): boolean {
  if (/\p{Ll}{3}bauer$/u.test(text) && /^(?:die|der|alle|diese|viele)$/i.test(det.text)) return true
  // What the cleaning took from the words in front it took for the noun's sake.
  const [first, others] = anew(det, adjs, { dict })
  // "das Haus des Reichen", beside "das Reichen"
  if (text.endsWith('en') && agree(first, others, { text, readings: dict.lookup(text).filter(({ tag }) => tag?.startsWith('SUB:ADJ')) } as LaidToken)) return true
  const listed = dict.lookup(text).some(({ tag }) => /^SUB:(?!ADJ)/.test(tag ?? ''))
  for (let at = 3; at <= text.length - 4; at++) {
    const tail = text.charAt(at).toUpperCase() + text.slice(at + 1)
    // Of "Gegenteil", which it lists, the dictionary knows more than "Teil" tells.
    const readings = dict.lookup(tail).filter(({ tag }) => tag?.startsWith(listed ? 'SUB:ADJ' : 'SUB'))
    const front = text.slice(0, at)
    if (readings.length && (!listed || [front, front.replace(/(?:en|n|s)$/, '')].some(one => dict.lookup(one).length > 0 || dict.lookup(one.toLowerCase()).length > 0)) && agree(first, others, { text: tail, readings } as LaidToken)) return true
  }
  return false
}

/** What people play, have or blow without an article: "während die anderen Fußball spielten". */
const BARE_OBJECTS = /(?:^|\p{Ll})(?:[Bb]all|Schach|Karten|Skat|Tennis|Angst|Glück|Pech|Recht|Trübsal|Musik|Bier|Wein|Kaffee|Tee|Wasser|Brot|Suppe|Geld|Holz|Zeit|Mühe|Platz|Wache|Alarm|Spalier|Schlange|Hunger|Durst|Lärm|Krieg|Klavier|Geige|Gitarre|Wurst|Käse|Kuchen|Feuer|Rast|Beifall|Schnaps|Milch|Obst|Fleisch|Fisch|Mut|Lust|Theater|Abschied|Feierabend|Urlaub)$/u
/** What one has of, in or beside everything. */
const FEELINGS = /^(?:Freude|Furcht|Ahnung|Schuld|Anteil|Kenntnis|Gefahr|Ordnung|Hilfe|Kartoffeln|Nudeln|Zucker|Sahne|Soße|Butter)$/
const OTHERS = /^(?:anderen|andern|einen|meisten|beiden|übrigen|ersten|letzten|jungen|alten|großen|kleinen)$/

/** A determiner with its noun right behind it. */
function pair(tokens: Read[], laid: Laid, i: number, at: number, stopped: (i: number) => boolean, engines: Engines): Reached {
  const [det, noun] = [tokens[i], tokens[at]]
  if (!typed(noun, 'SUB') || noun.text === 'Herr' || NO_NOUN.has(noun.text) || noun.text === '-' || stopped(at)) return null
  const alone = det.readings.length === 1 && det.readings[0].tag?.endsWith(':STV')
  if (!alone && shared([kinds(det, false), kinds(noun, false)]).size) return null
  // "Dort verkauft jetzt einer Handyhüllen."
  if (/^k?einer$/.test(det.text) && noun.readings.every(({ tag }) => !tag?.startsWith('SUB') || /:PLU:/.test(tag))) return null
  // "das Schwertkämpfen", which the dictionary knows as "den Schwertkämpfen" alone
  if (/^(?:das|dem|beim|zum|ein)$/.test(lower(det)) && verbNoun(noun, engines)) return null
  // "Sie nahmen ihn in die Mangel."
  if ((det.text === 'allen' && noun.text === 'Grund') || (det.text === 'die' && noun.text === 'Mangel') || compounds([det], noun, laid[i + 2], engines)) return null
  return { phrase: { det, adjs: [], noun }, end: at }
}
