import type { Dictionary, LaidToken } from '../../../types'
import { agree } from '../kinds'
import { ABSTRACT } from '../meanings'
import { knows, tagFits, tagFrom, typed, type Word } from '../readings'
import { among } from '../sentence'
import { capital, type Seen } from './reading'

// Why a phrase that seems not to agree is right nevertheless, or is none.

/** A reason to keep silent. */
type Excuse = (seen: Seen) => boolean

export const excused = (seen: Seen): boolean => EXCUSES.some(excuse => excuse(seen))

const textOf = (word: Word): string => word?.text ?? ''
const before = ({ laid, at }: Seen): string => textOf(laid[at - 1])

/** The words in front of a noun with all their readings: what the cleaning took from them it took for the noun's sake. */
const anew = (words: readonly LaidToken[], dict: Dictionary): LaidToken[] => words.map(word => ({ ...word, readings: dict.lookup(word.text.toLowerCase()) }))
const agreeAnew = (det: LaidToken, adjs: readonly LaidToken[], noun: LaidToken, dict: Dictionary): boolean => {
  const [first, ...others] = anew([det, ...adjs], dict)
  return agree(first, others, noun)
}
const plural = (noun: LaidToken, dict: Dictionary): boolean => knows(dict, noun.text, /^SUB:(?:ADJ:)?NOM:PLU/)

// The noun is another one than the dictionary reads in it.

/** "die Straßen-ecke", "Wunder-stern", "Mit-reisende": a compound that agrees by another last word */
const otherCompound: Excuse = ({ det, adjs, noun: { text }, speaker: { dict } }) => {
  if (/\p{Ll}{3}bauer$/u.test(text) && /^(?:die|der|alle|diese|viele)$/i.test(det.text)) return true
  const [first, ...others] = anew([det, ...adjs], dict)
  const fits = (tail: string, readings: LaidToken['readings']): boolean => agree(first, others, { text: tail, readings } as LaidToken)
  // "das Haus des Reichen", beside "das Reichen"
  if (text.endsWith('en') && fits(text, dict.lookup(text).filter(({ tag }) => tag?.startsWith('SUB:ADJ')))) return true
  // Of "Gegenteil", which it lists, the dictionary knows more than "Teil" tells.
  const listed = knows(dict, text, /^SUB:(?!ADJ)/)
  for (let at = 3; at <= text.length - 4; at++) {
    const tail = text.charAt(at).toUpperCase() + text.slice(at + 1)
    const readings = dict.lookup(tail).filter(({ tag }) => tag?.startsWith(listed ? 'SUB:ADJ' : 'SUB'))
    if (readings.length && (!listed || isWord(text.slice(0, at), dict)) && fits(tail, readings)) return true
  }
  return false
}

/** Whether the front of a compound is a word, with what joins it to the next or without. */
const isWord = (front: string, dict: Dictionary): boolean =>
  [front, front.replace(/(?:en|n|s)$/, '')].some(one => dict.lookup(one).length > 0 || dict.lookup(one.toLowerCase()).length > 0)

/** "die Farbe des PKW" */
const abbreviation: Excuse = ({ noun }) => /^\p{Lu}{2,}$/u.test(noun.text)

const MEASURES = among('Schritt Fuß Mann Schuss Schuß Stück Pfund Zoll Glas Grad Zentner')
/** "einige Schritt weiter", "einigen Dutzend" */
const measured: Excuse = ({ det, noun }) =>
  MEASURES.test(noun.text) && /^(?:einige|etliche|viele|wenige|mehrere|manche|zwei|drei)$/i.test(det.text)
  || /^(?:Dutzend|Hundert|Tausend)$/.test(noun.text) && /^(?:einige|mehrere|viele)[nr]?$/i.test(det.text)

/** "das Zeugs", "der Andere": said so, whatever the dictionary declines */
const sayso: Excuse = ({ det, noun }) =>
  /^(?:Zeugs|Dings|Dingsbums|Alles|Einen|Andere[nrs]?|Andern|\p{L}*(?:herren|finken))$/u.test(noun.text) && !/^(?:eine|die|keine)$/i.test(det.text)

/** "dein Rechts" */
const smallWord: Excuse = ({ adjs, noun, speaker }) => !adjs.length && noun.text.endsWith('s') && knows(speaker.dict, noun.text.toLowerCase(), /^(?:ADV|PRP)/)

const LESSONS = among('Mathe Mathematik Bio Biologie Physik Chemie Musik Kunst Geschichte Erdkunde Geo Reli Religion Ethik Info Informatik Franz Politik Gemeinschaftskunde')
/** "Wir haben heute kein Mathe." */
const lesson: Excuse = ({ det, adjs, noun }) => !adjs.length && det.text === 'kein' && LESSONS.test(noun.text)

/** "die Kopie eines blassen Rot" */
const colour: Excuse = ({ det, noun }) =>
  /^(?:des|\p{L}+es)$/u.test(det.text) && /(?:^|\p{Ll})(?:[Rr]ot|[Bb]lau|[Gg]rün|[Gg]elb|[Ss]chwarz|[Ww]eiß|[Gg]rau|[Bb]raun|[Rr]osa|[Ll]ila)$/u.test(noun.text)

/** "den Schlenkern", of which the dictionary knows the doing alone */
const doing: Excuse = ({ det, noun }) => det.text.toLowerCase() === 'den' && /e[rl]n$/.test(noun.text) && tagFits(noun, /:INF$/)

const PLURAL = /^(?:d(?:ie|en|er)|(?:dies|jen|all|viel|kein|mein|dein|sein|ihr|unser|eur)(?:e|er|en))$/i
const DEEDS = /(?:vergehen|verbrechen|vermögen|schreiben|treffen|vorhaben|versprechen|unternehmen|anliegen|verfahren|rennen|andenken|vorkommen|abkommen)$/i
/** "die letzten Leckerbissen": a plural like its singular, which the dictionary has not */
const pluralLikeSingular: Excuse = ({ det, adjs, noun, speaker: { synth } }) => {
  if (!PLURAL.test(det.text) || !/(?:en|er|el)$/.test(noun.text)) return false
  const several = adjs.length ? adjs.every(({ text }) => text.endsWith('en')) : !/er$/i.test(det.text) || noun.text.endsWith('en')
  // "ihre Vergehen", but nobody has several "Wissen"
  if (!several || tagFits(noun, /:INF$/) && !DEEDS.test(noun.text)) return false
  return noun.readings.every(({ lemma, tag }) => !tag?.startsWith('SUB')
    || tag.includes(':SIN:') && !synth?.forms(lemma!, tag.replace(/\w+:SIN/, 'NOM:PLU').replace(/:INF$/, '')).length)
}

// A name begins or goes on here.

/** "Max von der Grün" */
const nobleman: Excuse = seen => before(seen) === 'von' && seen.det.text === 'der' && !seen.adjs.length && capital(seen.laid[seen.at - 2])
/** "eine geborene Fuchs" */
const maidenName: Excuse = ({ adjs }) => adjs.length === 1 && /^(?:geborene|verwitwete|geschiedene|verheiratete)$/.test(adjs[0].text)
/** "bei der Nordwest Verbund Holding" */
const company: Excuse = ({ laid, end }) => capital(laid[end + 1]) && (capital(laid[end + 2]) || /^\p{Lu}{2}/u.test(laid[end + 1].text))

// The determiner stands alone, and the noun belongs to the verb.

/** Heads of a clause, behind which "einem" may be anybody. */
const HEADS = /^(?:denen|wenn|dass|daß|weil|was|wo|als|ob|bis|wie|die|das|der)$/i
/** "was einem Fremde erzählen", "wenn einem gute Gedanken kommen" */
const toOne: Excuse = seen => {
  const { det, adjs, noun, speaker } = seen
  if (!/^eine[mn]$/.test(det.text) || !plural(noun, speaker.dict)) return false
  const headed = HEADS.test(before(seen))
  return adjs.length ? headed && adjs.every(({ text }) => /[^e]e$/.test(text)) : headed || /^(?:dem|den|,)$/.test(before(seen))
}

/** What people play, have or blow without an article. */
const BARE_OBJECTS = /(?:^|\p{Ll})(?:[Bb]all|Schach|Karten|Skat|Tennis|Angst|Glück|Pech|Recht|Trübsal|Musik|Bier|Wein|Kaffee|Tee|Wasser|Brot|Suppe|Geld|Holz|Zeit|Mühe|Platz|Wache|Alarm|Spalier|Schlange|Hunger|Durst|Lärm|Krieg|Klavier|Geige|Gitarre|Wurst|Käse|Kuchen|Feuer|Rast|Beifall|Schnaps|Milch|Obst|Fleisch|Fisch|Mut|Lust|Theater|Abschied|Feierabend|Urlaub)$/u
const OTHERS = among('anderen andern einen meisten beiden übrigen ersten letzten jungen alten großen kleinen')
/** "während die anderen Fußball spielten" */
const othersPlay: Excuse = ({ adjs, noun }) => adjs.length === 1 && OTHERS.test(adjs[0].text) && BARE_OBJECTS.test(noun.text)

const CLAUSE = /^(?:dass|daß|weil|wenn|während|als|ob|obwohl|bis|wo|wie|da|damit|nachdem|bevor)$/i
/** "dass die anderen Miete zahlten": the others do it, and the noun is what they do it to. */
const othersDo: Excuse = ({ laid, at, end, det, adjs, speaker }) => {
  if (det.text !== 'die' || adjs.length !== 1 || !/^(?:anderen|andern|meisten|übrigen|beiden)$/.test(adjs[0].text)) return false
  const verb = laid[end + 1]
  const last = !/^\p{L}/u.test(textOf(laid[end + 2]))
  return !!verb && last && laid.slice(Math.max(1, at - 3), at).some(({ text }) => CLAUSE.test(text)) && knows(speaker.dict, verb.text, /^VER:3:PLU/)
}

/** "Das verlangte Übung": no other verb is there. */
const thatDid: Excuse = seen => {
  const { at, first, det, adjs, speaker } = seen
  return /^(?:das|dies)$/i.test(det.text) && adjs.length === 1 && first === at + 1 && knows(speaker.dict, adjs[0].text, /^VER:[13]:SIN:PRT/) && !hasVerbAround(seen)
}

/** Whether the stretch between two marks around a phrase has a verb that can be nothing else. */
function hasVerbAround({ laid, at, end, speaker: { dict } }: Seen): boolean {
  const mark = ({ text }: LaidToken): boolean => /^[,;:.!?…–„“”"»«]?$/.test(text)
  const verb = ({ text }: LaidToken): boolean => {
    const tags = /^\p{Ll}/u.test(text) ? dict.lookup(text).map(({ tag }) => tag ?? '') : []
    return tags.some(tag => /^VER:(?:AUX:|MOD:)?3/.test(tag)) && tags.every(tag => /^(?:VER|ZUS)/.test(tag))
  }
  for (let place = at - 1; place > 0 && !mark(laid[place]); place--) if (verb(laid[place])) return true
  for (let place = end + 1; place < laid.length && !mark(laid[place]); place++) if (verb(laid[place])) return true
  return false
}

/** "ob mir das Spaß macht" */
const thatIsFun: Excuse = ({ laid, at, end, det, adjs, noun }) =>
  !adjs.length && /^(?:das|dies)$/.test(det.text) && ABSTRACT.test(noun.text) && [laid[at - 1], laid[end + 1]].some(word => tagFrom(word, 'VER'))

const FEELINGS = among('Freude Furcht Ahnung Schuld Anteil Kenntnis Gefahr Ordnung Hilfe Kartoffeln Nudeln Zucker Sahne Soße Butter')
/** "Er hatte vor fast allem Angst." */
const ofEverything: Excuse = ({ det, adjs, noun }) =>
  !adjs.length && /^(?:allem|vielem|manchem|wenigem)$/.test(det.text) && (BARE_OBJECTS.test(noun.text) || FEELINGS.test(noun.text))
/** "Sie sah in allem Gutes." */
const goodInAll: Excuse = ({ det, adjs, noun }) => !adjs.length && det.text === 'allem' && noun.text.endsWith('es') && tagFrom(noun, 'SUB:ADJ')

/** "der Mann, den er mitbrachte und der Brot aß", "ein Haus, in dem es Strom gibt und in dem Mäuse wohnen" */
const secondRelative: Excuse = ({ laid, at, det, adjs }) => {
  const front = tagFrom(laid[at - 1], 'PRP') ? at - 2 : at - 1
  if (adjs.length || !/^(?:der|die|das|den|dem)$/.test(det.text) || !/^(?:und|oder|aber|,)$/.test(textOf(laid[front]))) return false
  return laid.slice(1, front).some(({ text }, no) => text === ',' && [no + 2, no + 3].some(place => /^(?:der|die|das|den|dem|denen)$/.test(textOf(laid[place]))))
}

/** "die zu Fuß kamen" */
const onFoot: Excuse = ({ laid, at, first, adjs }) => first === at + 2 && laid[at + 1].text === 'zu' && !adjs.length
/** "Die beiden Richtung Norden" */
const direction: Excuse = ({ laid, end, noun }) => noun.text === 'Richtung' && capital(laid[end + 1])

// The words in front belong to others than the noun.

/** "dessen eines Auge" */
const oneOfHis: Excuse = seen => /^(?:dessen|deren)$/i.test(before(seen)) && /^eine?[rs]?$/.test(seen.det.text)
/** "jedweder Mensch": the dictionary lacks its forms. */
const anyone: Excuse = ({ det }) => /^jedwed/.test(det.text)
/** "Des einen Leid ist des anderen Freude." */
const oneMansMeat: Excuse = ({ det, adjs }) => /^des$/i.test(det.text) && adjs.length === 1 && /^(?:einen|ander?en|andern)$/.test(adjs[0].text)
/** "über die Maßen" */
const beyondMeasure: Excuse = seen => seen.noun.text === 'Maßen' && before(seen) === 'über'

/** "ab und zu ein Lachen", "von Anfang an ein fataler Mangel": no preposition governs them. */
const closedExpression: Excuse = seen => {
  const { laid, at, det, adjs, noun, speaker: { dict } } = seen
  return /^(?:zu|an|aus|auf|ab|her)$/.test(before(seen)) && laid.slice(Math.max(1, at - 4), at - 1).some(({ text }) => /^(?:und|vo[nm])$/i.test(text))
    && agreeAnew(det, adjs, { ...noun, readings: dict.lookup(noun.text) }, dict)
}

/** "in allen Dingen außer den wichtigen ein guter Mann" */
const exceptSome: Excuse = seen => before(seen) === 'außer' && seen.adjs.length === 2
/** "ein keinem verpflichteter Mensch", "das beiden gemeinsame Zimmer" */
const toSome: Excuse = ({ laid, at, det, adjs }) =>
  adjs.length > 0 && typed(laid[at - 1], 'ART') && /^(?:keinem|allen|vielen|anderen|beiden|wenigen)$/.test(det.text)

const MORE = among(`
  weiter später früher leichter schwerer besser schlechter näher ferner länger kürzer höher tiefer schneller langsamer stärker
  schwächer enger öfter seltener lauter leiser minder dichter einfacher härter teurer billiger`)
/** "das beiden gemeinsame Zimmer", "die leichter handhabbaren Waffen": the first adjective goes with the second. */
const withSecond: Excuse = ({ det, adjs, noun, speaker }) =>
  adjs.length === 2 && (/^(?:beiden|vielen|allen|anderen|wenigen|keinem)$/.test(adjs[0].text) || MORE.test(adjs[0].text)) && agreeAnew(det, [adjs[1]], noun, speaker.dict)

const ARTICLE = /^(?:d(?:er|ie|as|e[mns])|k?ein(?:e[mnrs]?)?|(?:mein|dein|sein|ihr|unser)(?:e[mnrs]?)?|diese[mnrs]?|zwei|drei)$/i
/** "ein um vieles älterer Mann", "ein von vielen geliebter Ort": what stands between an article and its noun */
const insideAnother: Excuse = ({ laid, at, det }) =>
  at > 2 && tagFrom(laid[at - 1], 'PRP') && ARTICLE.test(laid[at - 2].text) && /^(?:all|viel|einig|manch|wenig|jed|nicht)/.test(det.text)

const EXCUSES: readonly Excuse[] = [
  abbreviation, measured, sayso, smallWord, lesson, colour, doing,
  nobleman, maidenName, company,
  toOne, othersPlay, othersDo, thatDid, thatIsFun, ofEverything, goodInAll, secondRelative, onFoot, direction,
  oneOfHis, anyone, oneMansMeat, beyondMeasure, closedExpression, exceptSome, toSome, withSecond, insideAnother,
  pluralLikeSingular, otherCompound,
]
