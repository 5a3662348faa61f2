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
import { nouns } from './german/nouns.mjs'
import { fronts, lastPart, moreNouns } from './german/rest.mjs'
import { verbs } from './german/verbs.mjs'
import { lexicon } from './lexicon.mjs'

const capital = word => word[0].toUpperCase() + word.slice(1)
const isCapital = word => word[0] !== word[0].toLowerCase()

const NAME = Object.fromEntries(['NOM', 'GEN', 'DAT', 'AKK'].map(casus => [casus, ['MAS', 'FEM', 'NEU'].map(gender => `EIG:${casus}:SIN:${gender}:NOA:VOR`)]))
/** All readings of German out of the spelling's words (`stems`, `forms`) and the lists of the dictionary `lists`. */
export function german({ stems, forms }, lists) {
  const words = lexicon('_')
  const known = form => forms.has(form)

  closed(words.add, stem => adjective(words, stem, known, false, false), stem => behindArticle(words, stem))

  for (const stem of ['beamt', 'illustr', 'invalid']) asNoun(words, stem)
  const counted = new Set(words.all())

  const infinitives = new Set(lists.verbs)
  for (const [word, flags] of stems) if (/^\p{Ll}.*n$/u.test(word) && /[DIXY]/.test(flags) && (/[IXY]/.test(flags) || !word.includes('zu'))) infinitives.add(word)
  const participles = verbs(words, infinitives, known)

  const adjectives = new Set([...lists.adjectives, ...[...stems].filter(([word, flags]) => !isCapital(word) && flags.includes('A')).map(([word]) => word)])
  for (const word of [...adjectives].sort()) {
    if (word.includes('-') || word.length < 2 || counted.has(`${declining(word, known)}en`)) continue
    if (isCapital(word)) { if (word.endsWith('er')) unchanging(words, word); continue }
    if (OF_OTHERS.has(word) || participles.has(word) && !known(`${word}ere`) || /(.)(erer|ster|stes|sten)$/.test(word)) continue
    const stem = declining(word, known)
    if (!known(`${stem}es`) && (stems.has(word) || /[aiouy]$/.test(word) && !/(ei|[aeo]u)$/.test(word))) unchanging(words, word)
    else adjective(words, word, known, compares(word) || known(`${stem}ere`) || known(`${word}ere`))
  }
  for (const word of lists.adverbs) if (!isCapital(word) && !words.has(word)) words.add(word, word, 'ADV:MOD')

  // "unakademisch", "absprengbar": whatever the spelling declines like an adjective is one.
  for (const word of [...forms].sort()) {
    if (isCapital(word) || words.has(word) || !known(`${word}em`) || !known(`${word}es`)) continue
    adjective(words, word, known, known(`${word}ere`))
  }

  moreNouns(lists, { stems, forms })
  nouns(words, lists, known)

  const isFront = fronts(word => known(word) || stems.has(word) || words.has(word))
  for (const word of [...forms].sort()) {
    if (words.has(word) || /\p{Lu}/u.test(word.slice(1)) || !isCapital(word)) continue
    const front = /s$/.test(word) && stems.get(word.slice(0, -1)) === 'S' ? null : lastPart(word, head => words.noun(head), isFront)
    if (front !== null) { words.compound(word, front, capital(word.slice(front.length))); continue }
    if (!stems.has(word)) continue
    words.add(word, word, [...NAME.NOM, ...NAME.AKK, ...NAME.DAT, ...(/[sxzß]$/.test(word) ? NAME.GEN : [])], true)
    if (!/[sxzß]$/.test(word)) words.add(`${word}s`, word, NAME.GEN, true)
  }
  return words
}
