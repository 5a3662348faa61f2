import type { Dictionary, LaidToken, Speaker } from '../../types'
import { common as inCommon } from './kinds'
import { knows } from './readings'
import { among } from './sentence'

// What people are called and what things sound like: "der dicke Manne", "die alte Winter", "ein lautes Rums". Such words take
// the gender of whoever bears them, or that of a sound, whatever the dictionary knows them as.

/** Short forms of men's names, and what men are called among each other, that are nouns as well. */
const MEN = among(`
  Manne Männe Henne Matze Hotte Kutte Wolle Locke Mücke Motte Ratte Keule Latte Rübe Zecke Kralle Kante Backe Pelle
  Halle Molle Bolle Pulle Ritze Glatze Sense Flocke Fiete Stulle Lunte Speiche Wanze Harke Faust`)
/** Surnames that are nouns for men, animals and seasons: a woman bears them too. */
const SURNAMES = among(`
  Winter Sommer Herbst Sonntag Freitag Frost Kaiser König Herzog Graf Ritter Vogt Vogel Fuchs Wolf Hahn Hase Bär Igel
  Specht Fink Falk Falke Adler Sperling Krebs Hecht Marder Dachs Engel Teufel Koch Bäcker Schneider Fischer Müller
  Weber Schmied Jäger Richter Schäfer Bauer Zimmermann Wagner Krüger Pfeifer Schuster Schreiber Schlosser Gärtner
  Förster Maurer Metzger Böttcher Schröder Kellermann Hoffmann Bergmann Kaufmann Neumann Hauptmann Kramer Krämer
  Drescher Drechsler Sattler Töpfer Kessler Maler Glaser Seiler Köhler Schwarz Weiß Braun Busch Zander Kranich Papst
  Bischof Mönch Abt Pfarrer Pastor Lehrer Kuckuck Sturm Donner Hagel Reif Mai März Schnabel Stein Baum Berg Hammer
  Stern Brandt? Busch Strauß Nagel Keller Kern Korn Berger Zeisig Storch Rabe Dorn Horn Pfeil Krug Kranz Stock Kopf
  Bach Wald Blum Baumann Reuter Holzapfel Luchs Kohl Salz Lachs Zorn Funk Hirsch Kirsch Ochs Pfau Speck Speer Stahl
  Trost Beil Geiger Schlegel`)
/** "Die Fischer hat angerufen": a woman called after a trade that few still have. */
export const TRADES = among(`
  Fischer Richter Engel Schuster Maurer Metzger Töpfer Schlosser Gärtner Förster Adler Kaiser Glaser Maler Pfeifer
  Zeisig Schneider Weber Schäfer Wagner Müller Krämer Kramer Köhler Krüger Schröder Böttcher Drechsler Drescher
  Sattler Seiler Kessler Schreiber`)
/** How families are called after a place or a thing, where the dictionary has no such word. */
const FAMILIES = /\p{Ll}(?:burg|berg|stein|bach|feld|dorf|heim|stadt|wald|hof|tal|thal|haus|brück|wiese|apfel|bein|baum|busch|horn|holz|haupt|hut|fuß|kopf|stern|korn|brot|bier|wein|schläger|macher|mann)$/u
/** Rivers and regions that are called like something else: "in der Tauber", "an der Sieg". */
const WATERS = among(`
  Schlei Hunte Hase Stör Tauber Sieg Hallertau Senne Wupper Wiese Schwalm Rems Fils Bode Ilm Ruhr Aller Innerste
  Wörnitz Nagold Brenz Sulm Zschopau Pleiße Parthe Unstrut Ahr Nette Niers Rur Erft Wied Dill Nidda Fulda Eder Diemel
  Lippe Pader Trave Wakenitz Alster Bille Este Oste Wümme Schunter Oker Mulde Elster Neiße Uecker Recknitz Warnow
  Elde Schwinge Seeve Luhe Wetterau Baar Alb`)
/** Ships, stamps and machines have the gender of what they are. */
const LANDS = among(`
  Deutschland England Holland Schottland Irland Finnland Russland Frankreich Österreich Sachsen Preußen Bayern Hessen
  Schlesien Schwaben Pommern Thüringen Westfalen Baden Amerika Europa Afrika Asien Australien Indien Spanien Italien
  Norwegen Schweden Dänemark Mauritius Berlin Hamburg Bremen München Olympia Adler Triumph Remington`)
/** Things in -er and -el, whose plural nobody should take for a family. */
const TOOLS = /(?:fehler|computer|koffer|keller|teller|hammer|finger|schalter|drucker|fernseher|becher|wecker|acker|körper|ärger|hunger|zucker|donner|himmel|mantel|apfel|löffel|schlüssel|vogel|stiefel|nagel|sessel|spiegel|zettel|deckel|ärmel|titel|artikel|hügel|winkel|wechsel|zweifel|onkel|esel|igel)s$/i
const BODILY = /^(?:alt|jung|klein|groß|dick|dünn|lang|kurz|schön|arm|selig|gut|lieb|blond|rot|schwarz|stumm|taub|blind|fromm|toll|flott|verrückt|streng|reich)e$/
const SOUNDS = among(`
  Muh Mäh Wau Miau Iah Rums Rumms Bums Bumms Wumms Plumps Plopp Platsch Klatsch Patsch Ratsch Ritsch Knacks Knack
  Klack Klick Klacks Knirsch Tack Tacken Tock Tick Pling Ping Pieps Piep Bumm Bum Peng Päng Puff Paff Uff Hui Pfui
  Schwupp Schwapp Zack Zisch Krach Krächz Brumm Summ Surr Schnurr Grunz Schnief Hatschi Quak Kikeriki Tschilp Gong
  Kling Klirr Rassel Ach Oh Ah Ja Nein Hm Ticktack Flatsch Plitsch Blubb Gluck Glucks Hicks Rülps Schmatz Hü Hott
  Halt Tatütata Tut Töff Ratter Knatter Wusch Husch Klapp Schnapp Schnipp Tapp Trapp Boing Dong Ding`)
/** Borrowed words that the dictionary declines like "der Student": "dem Investor", "dem Concierge". */
const BORROWED = among(`
  \\p{L}*[Ii]nvestor Concierge [KC]ommodore Caddie Brie Hype Dixie Beagle George Barbar Sake Live Snake Vize
  Striptease Vicomte Page Mose Delaware Großmut Want Cidre Kapaun Sellerie`)
const FEMALE = /(?:frau|mutter|tante|katze|maus|oma|dame|tochter|schwester|hexe|\p{L}{3}in)$/iu
const SPEAKS = 'sagte|sagt|fragte|fragt|rief|ruft|lachte|lacht|nickte|nickt|schwieg|schweigt|grinste|grinst|meinte|meint|antwortete|seufzte|flüsterte|murmelte|brummte|knurrte'
/** What a person alone does. */
const DOES = `${SPEAKS}|wollte|will|wusste|weiß|dachte|denkt|zuckte|stand|saß|sah|hob|nahm|ging|kam|hatte|hat`

/** A noun with its article and adjectives, and the text around it. */
interface Bearer { text: string; name: string; det: string; adjs: string[]; dict: Dictionary }
/** A way of being called: the article is that of the bearer, not of the noun. */
type Calling = (bearer: Bearer) => boolean

/** Whether a noun is what somebody is called or what something sounds like, so that its article may be another one. */
export function called(text: string, det: LaidToken, adjs: readonly LaidToken[], noun: LaidToken, dict: Dictionary): boolean {
  const bearer = { text, name: noun.text, det: det.text, adjs: adjs.map(adj => adj.text), dict }
  return CALLINGS.some(calling => calling(bearer))
}

/** Whether the text says something; "%" stands where a word ends. */
const says = (text: string, words: string, flags = 'u'): boolean => new RegExp(words.replaceAll('%', '(?!\\p{L})'), flags).test(text)
const withHer = ({ text, name }: Bearer): boolean => says(text, `(?<!\\p{L})(?:von|mit|bei|zu) der ${name}%`, 'iu')
const bodily = (adj: string): boolean => BODILY.test(adj.replace(/[nmrs]$/, ''))

/** "ein lautes Rums" */
const sound: Calling = ({ name, det }) => SOUNDS.test(name) && /^(?:k?ein|das|dem|k?einem|dieses|jenes|ins|im|beim|zum|vom|mein|dein|sein|ihr)$/i.test(det)

/** "der dicke Manne" */
const shortName: Calling = ({ name, det }) => MEN.test(name) && /^(?:der|den|dem|unser(?:e[nm])?|mein(?:e[nm])?|dies(?:er|en|em))$/i.test(det)

/** "die alte Winter", "Die Vogt, die als Elisabeth dort stand", "Hast du was von der Vogel gehört?" */
const surname: Calling = bearer => {
  const { name, det, adjs } = bearer
  if (!SURNAMES.test(name)) return false
  if (adjs.length) return adjs.length === 1 && /^(?:die|der)$/i.test(det) && BODILY.test(adjs[0].replace(/n$/, ''))
  return /^die$/i.test(det) || det === 'der' && withHer(bearer)
}

/** "Ich bin ein Wernburg", "Der alte Rehbein" */
const family: Calling = ({ name, adjs, dict }) => FAMILIES.test(name) && !dict.lookup(name).length && adjs.every(bodily)

/** "Bei sieben fiel das Null zu zehn." */
const score: Calling = ({ text, name }) => says(text, `(?<!\\p{L})${name} zu (?:null|eins|zwei|drei|vier|fünf|sechs|sieben|acht|neun|zehn|elf|zwölf)%`)

/** "in der Tauber" */
const river: Calling = ({ name, det }) => WATERS.test(name) && /^(?:die|der)$/i.test(det)

/** "Haben Sie den Krimi von der Dings?" */
const whatsHerName: Calling = ({ name }) => name.startsWith('Dings')

/** "ein Vogtländer" */
const fromThere: Calling = ({ name, det }) =>
  /^Märker$|\p{Ll}(?:länder|wälder|städter|täler|märker|hessen|schwaben)$/u.test(name) && /^(?:der|den|dem|k?ein(?:en|em)?)$/i.test(det)

/** "auf der alten Deutschland" */
const ship: Calling = ({ name, det }) => LANDS.test(name) && /^(?:die|der|eine[rs]?)$/i.test(det)

/** "»Das weiß ich von der Trommler.«" */
const spokenOf: Calling = bearer => {
  const { text, name, det, adjs } = bearer
  return det === 'der' && !adjs.length && /\p{Ll}{3}er$/u.test(name) && !TOOLS.test(`${name}s`) && /[„“”"»«]/.test(text) && withHer(bearer)
}

/** "die Müllers", "bei den Dörflers" */
const wholeFamily: Calling = ({ name, det, adjs, dict }) => {
  if (adjs.length || !/..s$/.test(name)) return false
  if (/^(?:die|der|den|beide|alle)$/i.test(det) && [SURNAMES, TRADES].some(names => names.test(name.slice(0, -1)))) return true
  return /\p{L}{3}(?:er|el|mann)s$/u.test(name) && /^(?:die|der|den)$/i.test(det) && !TOOLS.test(name)
    && dict.lookup(name).every(({ tag }) => /^(?:SUB:GEN:SIN:MAS|EIG)/.test(tag ?? ''))
}

/** "dem Investor" */
const borrowed: Calling = ({ name, det }) => BORROWED.test(name) && /^(?:de[rnm]|(?:k?ein|mein|dein|sein|ihr|unser)(?:e[nm])?|dies(?:er|en|em))$/i.test(det)

/** "die beiden Mannes" */
const bothOfThem: Calling = ({ name, det, adjs, dict }) =>
  name.endsWith('s') && [det, ...adjs].some(word => /^(?:beiden|zwei|drei)$/.test(word)) && dict.lookup(name).every(({ tag }) => /^(?:SUB:GEN:SIN|EIG)/.test(tag ?? ''))

/** "Der lange Brille nickte", and who writes "der dicke Rakete" again means him. */
const nickname: Calling = ({ text, name, det, adjs }) => {
  if (!/^(?:der|den|dem)$/i.test(det) || !adjs.length || FEMALE.test(name)) return false
  const whole = [det, ...adjs, name].join(' ')
  return says(text, `${whole} (?:${SPEAKS})%|(?:${SPEAKS}) ${whole}%`) || text.toLowerCase().split(whole.toLowerCase()).length > 2
}

const TITLES = 'Herrn?|Frau|Fräulein|Kommissar(?:in)?|Inspektor(?:in)?|Doktor|Dr\\.|Professor(?:in)?|Onkel|Tante|Opa|Oma|Schwester|Bruder'
/** "Mücke lachte", "Herr Mücke": nobody says so of a gnat. */
const doesThings: Calling = ({ text, name }) =>
  says(text, `(?:^|[.!?:;,…„“”"»«–] ?|und )${name} (?:${DOES})%|(?:${TITLES}) ${name}%|[“”"»«], (?:${DOES}) ${name}%`)

const CALLINGS: readonly Calling[] = [
  sound, shortName, surname, family, river, whatsHerName, fromThere, ship, wholeFamily, borrowed, bothOfThem, spokenOf, nickname, score, doesThings,
]

/** Whether a noun, or the last word in it, is one that everybody writes. */
function everyday({ text, readings }: LaidToken, { dict, common }: Pick<Speaker, 'dict' | 'common'>): boolean {
  if (!common || [text, ...readings.map(({ lemma }) => lemma ?? '')].some(common)) return true
  for (let at = 3; at <= text.length - 3; at++) if (common(text.slice(at)) && knows(dict, text.charAt(at).toUpperCase() + text.slice(at + 1), /^SUB/)) return true
  return false
}

/** What ends so has the gender of its ending, however rare it is. */
const SHAPED = /\p{Ll}{2}(?:ung|heit|keit|schaft|tion|tät|ismus|nis)(?:en|se|s)?$/u

/**
 * "die Vogt", "der alte Luchs", "eine klapprige Olympia": where the words in front agree with each other and the noun is a rare one,
 * it is more likely a name, or has a gender that the dictionary lacks, than wrong.
 */
export const named = (det: LaidToken, adjs: readonly LaidToken[], noun: LaidToken, speaker: Pick<Speaker, 'dict' | 'common'>): boolean =>
  !SHAPED.test(noun.text) && !/^(?:des|\p{Ll}+es)$/iu.test(det.text) && !everyday(noun, speaker) && inCommon(det, adjs).size > 0
