import { commaBefore, mark, type Rule } from '../marks'
import { BARE, NAME, NOUN, PERSON, SURE, UNKNOWN, hasLemma, is, large, oneOf, opens, persons, small, textAt, written } from '../sentence'

// Signs that are missing or too many: a comma in front of whom one speaks to, a question mark, an apostrophe.

const CALLED = `Kinder Mama Papa Mutti Vati Oma Opa Leute Jungs Mädels Schatz Liebling Liebes Frau Herr Onkel Tante Doktor Mutter Vater Freunde Chef Jungen Mädchen
  Bruder Schwester Kleiner Kleine Großer Süße Kumpel Alter Herrschaften`
const GREETS = /^(?:Guten (?:Morgen|Abend|Tag)|Gute Nacht|Auf Wiedersehen|Bis (?:morgen|später|bald|gleich)|Danke|Tschüss|Entschuldigung) $/

/** "Guten Abend Kinder", "Danke Papa" */
export const greeted: Rule = (s, at) => {
  if (at < 2 || at > 4 || !written(s, at, CALLED)) return null
  const first = /^[„“"»«›‹‚‘]$/.test(textAt(s, 1)) ? 2 : 1
  const before = `${s.tokens.slice(first, at).map(({ text }) => text).join(' ')} `
  if (!GREETS.test(before)) return null
  const last = written(s, at, 'Frau Herr Onkel Tante Doktor') && large(s, at + 1) ? at + 2 : at + 1
  // "Danke Papa dafür": only where the address is over.
  return /^(?:[.!?,…«»“”"‹›‘’])?$/.test(textAt(s, last)) || s.finite[last] && textAt(s, last + 1) === 'Sie' ? commaBefore(s, at, 'Wer angeredet wird, steht hinter einem Komma.') : null
}

/** "Was willst du von mir.", "Hast du den Brief gelesen." */
export const question: Rule = (s, at) => {
  const open = oneOf(s, at - 1, 'wie wo warum wann wieso woher wohin') || s.low[at - 2] === 'wie'
  if (s.finite[at] !== SURE || textAt(s, at + 1) !== 'du' && !(open && oneOf(s, at + 1, 'es er sie ihr'))) return null
  // "Wie spät ist es."
  const how = s.low[at - 2] === 'wie' && is(s, at - 1, BARE)
  const asked = how ? at - 2 : oneOf(s, at - 1, 'was wie wo warum wann wieso woher wohin wer wen wem') ? at - 1 : at
  const first = s.tokens[asked - 1]
  // Only a sentence that is all of its speech: "Kommst du heute nicht, kommst du morgen."
  if (!first || !(asked === 1 || asked === 2 && /^[„“"»«›‹‚‘]$/.test(first.text)) || asked === at && !persons(s.tokens[at]).has('2:SIN')) return null
  const end = s.to[at]
  const next = s.tokens[end + 1]
  if (textAt(s, end) !== '.' || next && !/^[„“”"»«›‹‘’]$/.test(next.text) || end - asked < 4) return null
  // "Bist du gescheit." is no question, nor "Wie spät ist es geworden."
  if (hasLemma(s.tokens[at], /^(?:werden|sollen|müssen)$/) && asked === at) return null
  return mark(end, end, ['?'], 'Wer fragt, setzt ein Fragezeichen.')
}

const TIMES = /^(?:Montag|Dienstag|Mittwoch|Donnerstag|Freitag|Samstag|Sonnabend|Sonntag|Abend|Morgen|Mittag|Vormittag|Nachmittag|Nacht)$/i

/** "Er kommt nur Sonntag's.", "Peter's Hund" */
export const apostrophe: Rule = (s, at) => {
  const mine = /^['’]$/.test(textAt(s, at + 1)) && textAt(s, at + 2) === 's' && s.tokens[at + 2].at === s.tokens[at].at + s.tokens[at].text.length + 1
  if (!mine) return null
  const { text } = s.tokens[at]
  if (TIMES.test(text)) {
    const low = `${text.toLowerCase()}s`
    return mark(at, at + 2, [opens(s, at) ? low.charAt(0).toUpperCase() + low.slice(1) : low], 'Das schreibt man klein und ohne Apostroph.')
  }
  const owner = is(s, at, NAME) && s.tokens[at].readings.every(({ tag }) => !tag || /^EIG.*VOR$/.test(tag)) && large(s, at + 3) && is(s, at + 3, NOUN) && !is(s, at + 3, UNKNOWN | NAME)
  return owner ? mark(at, at + 2, [`${text}s`], 'Vor dem s des Genitivs steht kein Apostroph.') : null
}

/** "Er fragte sie ,ob sie komme." */
export const commaAstray: Rule = (s, at) => {
  if (textAt(s, at) !== ',' || at < 2 || at + 1 >= s.tokens.length) return null
  const { at: place } = s.tokens[at]
  const before = at - 1
  const next = at + 1
  // "eine ,entschärfte' Fassung": a comma for a quotation mark
  if (/^,\p{L}[^,.]{0,60}['‘’]/u.test(s.text.slice(place))) return null
  const astray = s.text[place - 1] === ' ' && /\p{L}/u.test(s.text[place - 2] ?? '') && /^ ?\p{L}/u.test(s.text.slice(place + 1, place + 3))
  return astray ? { ...mark(before, next, [`${textAt(s, before)}, ${textAt(s, next)}`], 'Das Komma steht direkt hinter dem Wort, und dahinter kommt ein Leerzeichen.'), comma: 'needless' } : null
}

/** "Sie drehte sich um und, ging hinaus." */
export const commaBehindAnd: Rule = (s, at) => {
  const verb = at + 2
  if (!oneOf(s, at, 'und oder') || textAt(s, at + 1) !== ',' || s.finite[verb] !== SURE || !small(s, verb) || opens(s, at)) return null
  // "und, glaubte er, für immer"
  return /^[.!?]$/.test(textAt(s, s.to[verb])) && !is(s, verb + 1, PERSON) ? { ...mark(at, at + 1, [textAt(s, at)], `Hinter „${textAt(s, at)}“ steht hier kein Komma.`), comma: 'needless' } : null
}

const WHO_AND_WHAT = 'ich du er sie es wir ihr wie was wo wann warum wer hast habt bist seid kannst könnt kommst vielen danke herzlichen'

/** "Hallo Jürgen wie war euer Urlaub?" */
export const letterBegins: Rule = (s, at) => {
  if (at < 3 || at > 5 || !/^(?:Hallo|Hi|Hey|Moin|Servus|Huhu|Liebe|Lieber)$/.test(textAt(s, 1)) || s.from[at] !== 1 || !small(s, at) || !oneOf(s, at, WHO_AND_WHAT)) return null
  // "Liebe Anna vielen Dank"
  const named = s.tokens.slice(2, at).every((_, no) => large(s, no + 2) || oneOf(s, no + 2, 'und ihr liebe lieber')) && large(s, at - 1)
  return named ? commaBefore(s, at, 'Wer angeredet wird, steht vor einem Komma.') : null
}

/** "Wehe du kommst zu spät." */
export const woe: Rule = (s, at) =>
  s.low[at - 1] === 'wehe' && oneOf(s, at, 'du er sie ihr es einer jemand') && s.finite[at + 1] === SURE && s.low[at - 2] !== 'ich'
    ? commaBefore(s, at, 'Hinter „wehe“ steht vor einem Satz ein Komma.') : null
