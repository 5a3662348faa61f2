/*
 * Builds a small German speaker in memory. Helpers unfold compact tables into a flat list of form,
 * lemma and tag while the module loads, and the dictionary and the synthesiser both search that
 * one list, in opposite directions. A word added to the list is thus known to both at once. Rules,
 * chunker and checks are left empty.
 */
import { disambiguator } from '../../../../../src/main/language/grammar'
import type { Dictionary, Reading, Speaker, Synthesiser } from '../../../../../src/main/language/types'

// A German of a few words, declined by the book, for what the rules must do whatever a package's dictionary holds.

const entries: [form: string, lemma: string, tag: string][] = []
const add = (lemma: string, tag: string, ...forms: string[]) => entries.push(...forms.map(form => [form, lemma, tag] as [string, string, string]))

const CASES = ['NOM', 'AKK', 'DAT', 'GEN']
/**
 * The order matters: the first three columns take the first three forms of a row, the plural
 * columns share the fourth.
 */
const COLUMNS = ['SIN:MAS', 'SIN:FEM', 'SIN:NEU', 'PLU:MAS', 'PLU:FEM', 'PLU:NEU']
/** Forms case by case, each with masculine, feminine, neuter and plural. */
function declined(lemma: string, tag: (slot: string) => string, table: string) {
  // Rows follow the order of `CASES`. In the first row of "der", column 5 is cut down to index 3,
  // so the neuter plural is "die". A "-" leaves a gap, which is why "ein" has no plural.
  table.split('/').forEach((row, no) => {
    const forms = row.trim().split(' ')
    COLUMNS.forEach((column, at) => { if (forms[Math.min(at, 3)] !== '-') add(lemma, tag(`${CASES[no]}:${column}`), forms[Math.min(at, 3)]) })
  })
}
/**
 * Puts the stem before each ending, and a "-" becomes the bare stem: "- e - e" with "mein" gives
 * "mein meine mein meine". No gap is left for `declined` to skip, so "mein" has its plural.
 */
const endings = (stem: string, table: string) => table.replace(/[a-z]+|-/g, ending => stem + (ending === '-' ? '' : ending))

declined('der', slot => `ART:DEF:${slot}`, 'der die das die/den die das die/dem der dem den/des der des der')
declined('ein', slot => `ART:IND:${slot}`, 'ein eine ein -/einen eine ein -/einem einer einem -/eines einer eines -')
declined('dies', slot => `PRO:DEM:${slot}:BEG`, 'dieser diese dieses diese/diesen diese dieses diese/diesem dieser diesem diesen/dieses dieser dieses dieser')
declined('mein', slot => `PRO:POS:${slot}:BEG`, endings('mein', '- e - e/en e - e/em er em en/es er es er'))
// Three sets of endings for each adjective: after a definite article, after an indefinite one, and
// without any. The bare stem is added for use after a verb.
for (const stem of ['neu', 'schön', 'alt', 'klein']) {
  declined(stem, slot => `ADJ:${slot}:GRU:DEF`, endings(stem, 'e e e en/en e e en/en en en en/en en en en'))
  declined(stem, slot => `ADJ:${slot}:GRU:IND`, endings(stem, 'er e es en/en e es en/en en en en/en en en en'))
  declined(stem, slot => `ADJ:${slot}:GRU:SOL`, endings(stem, 'er e es e/en e es e/em er em en/en er en er'))
  add(stem, 'ADJ:PRD:GRU', stem)
}
/**
 * Four singular forms, then four plural ones, each in the order of `CASES`; the first is also the
 * lemma. "Häusern" is at 6, so 6 % 4 makes it a dative and 6 ≥ 4 a plural. An empty string would
 * skip its slot.
 */
const noun = (gender: string, ...forms: string[]) => forms.forEach((form, at) => {
  if (form) add(forms[0], `SUB:${CASES[at % 4]}:${at < 4 ? 'SIN' : 'PLU'}:${gender}`, form)
})
noun('NEU', 'Auto', 'Auto', 'Auto', 'Autos', 'Autos', 'Autos', 'Autos', 'Autos')
noun('NEU', 'Haus', 'Haus', 'Haus', 'Hauses', 'Häuser', 'Häuser', 'Häusern', 'Häuser')
noun('NEU', 'Kind', 'Kind', 'Kind', 'Kindes', 'Kinder', 'Kinder', 'Kindern', 'Kinder')
noun('NEU', 'Buch', 'Buch', 'Buch', 'Buches', 'Bücher', 'Bücher', 'Büchern', 'Bücher')
noun('NEU', 'Mal', 'Mal', 'Mal', 'Males', 'Male', 'Male', 'Malen', 'Male')
noun('MAS', 'Mann', 'Mann', 'Mann', 'Mannes', 'Männer', 'Männer', 'Männern', 'Männer')
noun('MAS', 'Garten', 'Garten', 'Garten', 'Gartens', 'Gärten', 'Gärten', 'Gärten', 'Gärten')
noun('FEM', 'Frau', 'Frau', 'Frau', 'Frau', 'Frauen', 'Frauen', 'Frauen', 'Frauen')
noun('MAS', 'Schuh', 'Schuh', 'Schuh', 'Schuhs', 'Schuhe', 'Schuhe', 'Schuhen', 'Schuhe')
noun('FEM', 'Fliege', 'Fliege', 'Fliege', 'Fliege', 'Fliegen', 'Fliegen', 'Fliegen', 'Fliegen')

// The forms here run nominative, dative, accusative, unlike `CASES`. `slice(2)` drops the person,
// so "ich" and "du" share their tags and differ by lemma.
for (const [person, ...forms] of ['1:SIN ich mir mich', '2:SIN du dir dich', '1:PLU wir uns uns'].map(row => row.split(' '))) {
  ;['NOM', 'DAT', 'AKK'].forEach((casus, at) => add(forms[0], `PRO:PER:${casus}:${person.slice(2)}:ALG`, forms[at]))
}
add('er', 'PRO:PER:NOM:SIN:MAS', 'er')
add('es', 'PRO:PER:NOM:SIN:NEU', 'es')
add('es', 'PRO:PER:AKK:SIN:NEU', 'es')
for (const tag of ['NOM:SIN:FEM', 'AKK:SIN:FEM', 'NOM:PLU:ALG', 'AKK:PLU:ALG']) add('sie', `PRO:PER:${tag}`, 'sie')

/**
 * Each row is a form followed by its tags, and each tag makes an entry: "spielt" is entered as
 * third person singular and as second person plural.
 */
const verb = (lemma: string, rows: string) => rows.split(',').forEach(row => {
  const [form, ...tags] = row.trim().split(' ')
  for (const tag of tags) add(lemma, `VER:${tag}`, form)
})
verb('spielen', 'spielt 3:SIN:PRÄ:SFT 2:PLU:PRÄ:SFT, spielen 1:PLU:PRÄ:SFT 3:PLU:PRÄ:SFT INF:SFT')
verb('gehen', 'gehen 1:PLU:PRÄ:NON 3:PLU:PRÄ:NON INF:NON, ging 3:SIN:PRT:NON 1:SIN:PRT:NON')
verb('sehen', 'sieht 3:SIN:PRÄ:NON, sehe 1:SIN:PRÄ:NON')
verb('kommen', 'kam 1:SIN:PRT:NON 3:SIN:PRT:NON, kommt 3:SIN:PRÄ:NON')
verb('laufen', 'lief 1:SIN:PRT:NON 3:SIN:PRT:NON')
verb('brauchen', 'brauchten 1:PLU:PRT:SFT 3:PLU:PRT:SFT')
verb('sein', 'ist AUX:3:SIN:PRÄ:NON, war AUX:1:SIN:PRT:NON AUX:3:SIN:PRT:NON, bin AUX:1:SIN:PRÄ:NON')
verb('haben', 'habe AUX:1:SIN:PRÄ:SFT')
for (const word of ['weil', 'obwohl', 'dass', 'damit', 'wenn']) add(word, 'KON:UNT', word)
for (const word of ['an', 'auf', 'in', 'im', 'mit', 'hinter']) add(word, word === 'an' || word === 'auf' ? 'ZUS' : 'PRP:DAT', word)
for (const word of ['heute', 'sehr', 'nicht', 'nur']) add(word, 'ADV', word)

/**
 * Case counts, and each matching entry gives a reading, so "die" has eight: nominative and
 * accusative, each with the feminine singular and three plurals.
 */
const lookup = (word: string): Reading[] => entries.filter(([form]) => form === word).map(([, lemma, tag]) => ({ lemma, tag }))
const dict: Dictionary = {
  lookup,
  // At the start of a sentence a capital says nothing about the word, so "Die" is also looked up
  // as "die". A word already in small letters is looked up once, or its readings would be doubled.
  readings: (word, opens) => opens && word !== word.toLowerCase() ? [...lookup(word), ...lookup(word.toLowerCase())] : lookup(word),
  holds: word => lookup(word).length > 0,
  under: () => [],
}
const synth: Synthesiser = {
  // The tag must be equal in full, not just begin alike: "Haus" with `SUB:DAT:PLU:NEU` gives
  // "Häusern". An unknown pair gives an empty list.
  forms: (lemma, tag) => entries.filter(entry => entry[1] === lemma && entry[2] === tag).map(([form]) => form),
  all: () => [],
  like: () => [],
}
export const speaker: Speaker = {
  dict, synth, clean: disambiguator({ rules: [] }), chunk: null, pos: null, rules: [], dropped: [], check: () => [], look: () => [],
}
