import type { Finding } from '../../../../../common/records'
import type { Speaker } from '../../../types'
import { lookedFor, mark, type Rule } from '../marks'
import { tagFits } from '../readings'
import {
  ARTICLE, DECLINED, NAME, NOMINAL, NOUN, SURE, UNKNOWN, among, is, large, oneOf, opens, persons, small, textAt, written, type Sentence,
} from '../sentence'

// "drei Kind": one where several are counted.

/** What is counted without a plural: "drei Meter", "zwei Bier". */
export const MEASURE = among(`
  Uhr Mann Euro Mark Meter Zentimeter Millimeter Kilometer Grad Prozent Stück Pfund Kilo Kilogramm Gramm Liter Glas Bier
  Kaffee Tee Kakao Wein Sekt Korn Schnaps Cognac Kognak Whisky Rum Wodka Likör Grog Punsch Pils Weizen Helle Espresso Wasser
  Cola Limo Saft Eis Bratwurst Pommes Mal Fuß Zoll Dollar Cent Dutzend Paar Schritt Schuss Schuß Blatt Sack Fass Stock Schluck
  Satz Tonnen? Zentner Karat Franken Gulden Taler Pfennig Promille Volt Watt Hektar Morgen Finger Faden Strich Punkt Komma
  Personen? Pack Bund Tropfen Hundert Tausend Million Gros Schock Ellen? Spann Klafter Quadratmeter Kubikmeter Hand Spur Zug`)
const MEASURED = /(?:meter|gramm|liter|prozent|mal|mann|mark|pfund|euro|dollar|jahr|stück)$/
const SOME = /^(?:zwei|drei|vier|fünf|sechs|sieben|acht|neun|zehn|elf|zwölf|zwanzig|dreißig|hundert|tausend|viele|mehrere|zahlreiche)$/
const HOURS = 'eins zwei drei vier fünf sechs sieben acht neun zehn elf zwölf'

/** Whether a number tells the time or a place in a row, and counts nothing. */
function tellsTime(s: Sentence, at: number): boolean {
  // "um sieben Uhr zwölf Ortszeit"
  if (s.low[at - 1] === 'uhr') return true
  // "Sie hatte seit neun Dienst."
  const since = oneOf(s, at - 1, 'seit um ab bis gegen nach vor von') && oneOf(s, at, HOURS)
  if (since && !written(s, at + 1, 'Tag Monat Woche Stunde Minute Sekunde Nacht Jahrzehnt Jahrhundert Sommer Winter')) return true
  // "Kapitel drei", "kurz nach sieben Uhr"
  return at > 1 && (textAt(s, at - 1) === '-' || written(s, at - 1, 'um gegen Kapitel Nummer nach vor kurz Teil Band Seite Zimmer') && /^(?:Uhr)?$/.test(textAt(s, at + 1)))
}

/** "drei Pflegetage", which the dictionary takes apart elsewhere */
function endsInSeveral(text: string, dict: Speaker['dict']): boolean {
  for (let from = 3; from <= text.length - 4; from++) {
    const tail = text.charAt(from).toUpperCase() + text.slice(from + 1)
    if (dict.lookup(tail).some(({ tag }) => /^SUB:(?:ADJ:)?NOM:PLU/.test(tag ?? ''))) return true
  }
  return false
}

const one: Rule = (s, at, { synth, dict }) => {
  const every = s.low[at] === 'alle'
  if (!every && !SOME.test(s.low[at]) || tellsTime(s, at)) return null
  // "das viele Geld"
  if (s.low[at] === 'viele' && is(s, at - 1, ARTICLE)) return null
  let noun = at + 1
  while (noun < s.to[at] && is(s, noun, DECLINED) && small(s, noun)) noun++
  if (noun >= s.to[at] || !large(s, noun) || !is(s, noun, NOUN) || is(s, noun, NAME | UNKNOWN | NOMINAL)) return null
  const word = s.tokens[noun]
  // "zwölf Schuh in der Länge"
  if (word.text === 'Schuh' && oneOf(s, noun + 1, 'in lang hoch tief breit weit')) return null
  if (MEASURE.test(word.text) || MEASURED.test(word.text) || /s$|^(?:Jahr|Platz|Eigelb)$/.test(word.text)) return null
  if (tagFits(word, /^SUB.*(?::PLU:|INF$)/) || large(s, noun + 1) || textAt(s, noun + 1) === '-') return null
  // "alle Welt", "alle Hoffnung": one of them as a whole
  if (every && !(opens(s, at) && s.finite[noun + 1] === SURE && persons(s.tokens[noun + 1]).has('3:PLU'))) return null
  if (endsInSeveral(word.text, dict)) return null
  const casus = oneOf(s, at - 1, 'mit von zu bei aus nach seit') ? 'DAT' : 'NOM'
  const forms = word.readings.flatMap(({ lemma, tag }) => tag?.startsWith('SUB') ? synth!.forms(lemma!, tag.replace(/(?:NOM|AKK|DAT|GEN):SIN/, `${casus}:PLU`)) : [])
  return mark(noun, noun, [...new Set(forms)], 'Mehrere davon: Hier steht die Mehrzahl.')
}

export const several = (s: Sentence, speaker: Speaker): Finding[] => speaker.synth ? lookedFor([['CALVENOR_MEHRERE', one]], s, speaker) : []
