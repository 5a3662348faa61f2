// The readings of German. What tags there are:
//   SUB:NOM:SIN:MAS            noun: case, number, gender; NOG where it has only a plural; :INF behind a verb used as noun
//   SUB:ADJ:NOM:SIN:MAS:DEF    adjective used as noun: as behind "der" (DEF), behind "ein" (IND), alone (SOL)
//   EIG:NOM:SIN:MAS:NOA:VOR    name
//   ADJ:NOM:SIN:MAS:GRU:DEF    adjective, declined; GRU, KOM, SUP are its degrees. ADJ:PRD:GRU as it stands alone
//   PA1:…:GRU:DEF:VER, PA2:…   participles, declined; the strong ones end in :VER:SOL. PA1:PRD:GRU:VER alone
//   VER:3:SIN:PRÄ:NON          verb: person, number, PRÄ PRT KJ1 KJ2; :NEB behind it where its particle is joined ("ankommt")
//   VER:INF:NON VER:EIZ:NON VER:PA2:NON VER:IMP:SIN:NON, with AUX or MOD behind VER for auxiliaries and modals
//   ART:DEF:… ART:IND:… PRO:PER PRO:POS PRO:DEM PRO:IND PRO:RIN PRO:REL, at their end BEG in front of a noun, STV in place of one, B/S both
//   PRP:DAT KON:UNT KON:NEB ADV:TMP|LOK|CAU|MOD NEG ZUS (particle of a verb) ZAL INJ ABK
import { OF_OTHERS, adjective, asNoun, behindArticle, compares, declining, unchanging } from './german/adjectives.mjs'
import { closed } from './german/closed.mjs'
import { ADJECTIVES, ADVERBS, FIRST_NAMES, KNOWN, LAST_NAMES, SAID, SHORTER, VERBS } from './german/everyday.mjs'
import { capital, isCapital } from './german/letters.mjs'
import { nouns, stray } from './german/nouns.mjs'
import { fronts, isName, lastPart, moreNouns } from './german/rest.mjs'
import { PARTICLES, verbs } from './german/verbs.mjs'
import { FAMOUS } from './german/wellknown.mjs'
import { lexicon } from './lexicon.mjs'

const NAME = Object.fromEntries(['NOM', 'GEN', 'DAT', 'AKK'].map(casus => [casus, ['MAS', 'FEM', 'NEU'].map(gender => `EIG:${casus}:SIN:${gender}:NOA:VOR`)]))

/** The verbs of the dictionary and of the spelling, there also those that only a prefix or "zu" inside makes. */
function infinitivesOf(stems, named) {
  const all = new Set(named)
  const small = [...stems].filter(([word]) => /^\p{Ll}.*n$/u.test(word))
  for (const [word, flags] of small) {
    // Without a present participle, "brächten" is only a form of another verb.
    if (!/[IX]/.test(flags) || !/[DY]/.test(flags)) continue
    all.add(word)
    if (flags.includes('V')) all.add(`ver${word}`)
  }
  for (const [word] of small) {
    if (stems.get(word).includes('A') || all.has(word)) continue
    const inside = PARTICLES.find(front => word.startsWith(`${front}zu`) && all.has(word.slice(front.length + 2)))
    const front = PARTICLES.find(front => word.startsWith(front) && all.has(word.slice(front.length)))
    if (inside) all.add(inside + word.slice(inside.length + 2))
    else if (front && !/[IX]/.test(stems.get(word))) all.add(word)
  }
  // As verbs they are so rare that the reading only disturbs.
  for (const word of ['sondern', 'währen', 'möchten', 'gegessen']) all.delete(word)
  return all
}

/** "größte", "kleiner", "anderes": what the lists name as an adjective and is only a form of one. */
function isForm(word, adjectives, stems, counted) {
  const bare = word.replace(/e[rsnm]?$/, '')
  if (OF_OTHERS.has(word) || OF_OTHERS.has(bare) || bare === 'hoh') return true
  if (/..st$/.test(bare) && adjectives.has(bare.replace(/e?st$/, '')) && !/(ernst|erst|bewusst|selbst|fest|dreist|gestreift)$/.test(bare)) return true
  if (/er?$/.test(word) && word !== 'lauter' && adjectives.has(bare) && !stems.has(word)) return true
  return /e[rs]$/.test(word) && counted.has(word) && counted.has(`${bare}en`)
}

function allAdjectives(words, { stems, forms }, lists, counted, participles) {
  const known = form => forms.has(form)
  const named = new Set([...lists.adjectives, ...ADJECTIVES, ...[...stems].filter(([word, flags]) => !isCapital(word) && flags.includes('A')).map(([word]) => word)])
  for (const word of [...named].sort()) {
    if (word.includes('-') || word.length < 2 || counted.has(`${declining(word)}en`)) continue
    if (isCapital(word)) { if (word.endsWith('er')) unchanging(words, word); continue }
    if (isForm(word, named, stems, counted) || participles.has(word) && !known(`${word}ere`)) continue
    const stem = declining(word)
    const declines = known(`${stem}es`) || !stems.has(word) && (!/[aiouy]$/.test(word) || /(ei|[aeo]u)$/.test(word))
    if (declines) adjective(words, word, known, compares(word) || lists.compared.has(word) || known(`${stem}ere`) || known(`${word}ere`))
    else if (!counted.has(word)) unchanging(words, word)
  }
  // "unakademisch", "absprengbar": whatever the spelling declines like an adjective is one.
  for (const word of [...forms].sort()) {
    if (isCapital(word) || words.has(word) || words.has(`${word}em`) || !known(`${word}em`) || !known(`${word}es`)) continue
    adjective(words, word, known, known(`${word}ere`))
  }
}

/** What the spelling writes with a capital and nothing named so far: compounds, names and abbreviations. */
function capitals(words, { stems, forms }) {
  const isFront = fronts(word => forms.has(word) || stems.has(word) || words.has(word))
  /** "Hans" was filed as a form of another word, but is a name as well. */
  const isHidden = word => !words.isLemma(word) && /^S?M?m?$/.test(stems.get(word) ?? '-') && /[^e][sn]$/.test(word)
  for (const word of [...forms].sort()) {
    if (!isCapital(word) || words.has(word) && !isHidden(word)) continue
    if (/^[\p{Lu}.-]+$/u.test(word)) { words.add(word, word, 'ABK', true); continue }
    if (/\p{Lu}/u.test(word.slice(1))) continue
    const named = words.has(word) || isName(stems.get(word) ?? (word.endsWith('s') ? stems.get(word.slice(0, -1)) : undefined))
    const front = named ? null : lastPart(word, head => words.noun(head), isFront)
    if (front !== null) { words.compound(word, front, capital(word.slice(front.length))); continue }
    if (!stems.has(word)) continue
    asName(words, word)
  }
}

const asName = (words, name) => {
  const hisses = /[sxzß]$/.test(name)
  words.add(name, name, [...NAME.NOM, ...NAME.AKK, ...NAME.DAT, ...hisses ? NAME.GEN : []], true)
  if (!hisses) words.add(`${name}s`, name, NAME.GEN, true)
}

/** All readings of German out of the words of the `spelling` and the `lists` of the dictionary. */
export function german(spelling, lists) {
  const { stems, forms, origins } = spelling
  const words = lexicon('_')
  const known = form => forms.has(form)

  closed(words.add, stem => adjective(words, stem, known, false, false), stem => behindArticle(words, stem), word => words.copy(capital(word), word))
  words.copy('andern', 'anderen')
  for (const stem of ['beamt', 'illustr', 'invalid']) asNoun(words, stem)
  const counted = new Set(words.all())

  const participles = verbs(words, infinitivesOf(stems, [...lists.verbs, ...VERBS]), known, lists.adjectives)
  allAdjectives(words, spelling, lists, counted, participles)
  for (const word of [...lists.adverbs, ...ADVERBS]) if (!isCapital(word) && !words.has(word)) words.add(word, word, 'ADV:MOD')

  moreNouns(lists, spelling, words.has)
  nouns(words, lists, known, word => stems.get(word))

  // "ich werd", "klingel doch": the same without its e.
  for (const word of forms) if (!isCapital(word) && !words.has(word)) words.copy(word, `${word}e`, tag => /^VER:.*(1:SIN|3:SIN:KJ|IMP)/.test(tag))
  // A colon or a quotation begins with a capital, too: there the words that can be counted keep their readings.
  for (const word of counted) {
    if (isCapital(word) || !/^\p{L}+$/u.test(word) || /^(sie|ihr.*|ihnen)$/.test(word)) continue
    words.copy(capital(word), word, words.has(capital(word)) ? tag => /^(ART|PRO:PER|PRO:IND|KON)/.test(tag) : tag => !tag.startsWith('ABK'))
  }
  for (const [form, stem] of origins) if (isCapital(form) && !words.has(form)) stray(words, form, stem, known)
  capitals(words, spelling)
  for (const name of FIRST_NAMES) asName(words, name)
  for (const name of [...LAST_NAMES, ...KNOWN, ...FAMOUS]) if (!words.has(name)) asName(words, name)
  for (const word of SAID) if (!words.has(word)) words.add(word, word, 'INJ')
  for (const [word, whole] of SHORTER) words.copy(word, whole)
  return words
}
