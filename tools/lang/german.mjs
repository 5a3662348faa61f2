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
import { nouns, stray } from './german/nouns.mjs'
import { fronts, isName, lastPart, moreNouns } from './german/rest.mjs'
import { PARTICLES, verbs } from './german/verbs.mjs'
import { lexicon } from './lexicon.mjs'

const capital = word => word[0].toUpperCase() + word.slice(1)
const isCapital = word => word[0] !== word[0].toLowerCase()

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
  for (const word of ['sondern', 'währen', 'möchten']) all.delete(word)
  return all
}

/** All readings of German out of the spelling's words (`stems`, `forms`) and the lists of the dictionary `lists`. */
export function german({ stems, forms, origins }, lists) {
  const words = lexicon('_')
  const known = form => forms.has(form)

  closed(words.add, stem => adjective(words, stem, known, false, false), stem => behindArticle(words, stem), word => words.copy(capital(word), word))

  for (const stem of ['beamt', 'illustr', 'invalid']) asNoun(words, stem)
  const counted = new Set(words.all())

  const participles = verbs(words, infinitivesOf(stems, lists.verbs), known, lists.adjectives)

  const adjectives = new Set([...lists.adjectives, ...[...stems].filter(([word, flags]) => !isCapital(word) && flags.includes('A')).map(([word]) => word)])
  for (const word of [...adjectives].sort()) {
    if (word.includes('-') || word.length < 2 || counted.has(`${declining(word)}en`)) continue
    if (isCapital(word)) { if (word.endsWith('er')) unchanging(words, word); continue }
    // "größte", "jüngste": declined already.
    const bare = word.replace(/e[rsnm]?$/, '')
    if (OF_OTHERS.has(bare) || bare === 'hoh' || /..st$/.test(bare) && adjectives.has(bare.replace(/e?st$/, '')) && !/(ernst|erst|bewusst|selbst|fest|dreist|gestreift)$/.test(bare) || word !== 'lauter' && /er?$/.test(word) && adjectives.has(bare) && !stems.has(word) || /e[rs]$/.test(word) && counted.has(word) && counted.has(`${bare}en`)) continue
    if (OF_OTHERS.has(word) || participles.has(word) && !known(`${word}ere`)) continue
    const stem = declining(word)
    if (!known(`${stem}es`) && (stems.has(word) || /[aiouy]$/.test(word) && !/(ei|[aeo]u)$/.test(word))) { if (!counted.has(word)) unchanging(words, word) }
    else adjective(words, word, known, compares(word) || lists.compared.has(word) || known(`${stem}ere`) || known(`${word}ere`))
  }
  for (const word of lists.adverbs) if (!isCapital(word) && !words.has(word)) words.add(word, word, 'ADV:MOD')

  // "unakademisch", "absprengbar": whatever the spelling declines like an adjective is one.
  for (const word of [...forms].sort()) {
    if (isCapital(word) || words.has(word) || words.has(`${word}em`) || !known(`${word}em`) || !known(`${word}es`)) continue
    adjective(words, word, known, known(`${word}ere`))
  }

  moreNouns(lists, { stems, forms }, word => words.has(word))
  nouns(words, lists, known, word => stems.get(word))

  // "ich werd", "klingel doch": the same without its e.
  for (const word of forms) if (!isCapital(word) && !words.has(word)) words.copy(word, `${word}e`, tag => /^VER:.*(1:SIN|3:SIN:KJ|IMP)/.test(tag))
  // A colon or a quotation begins with a capital, too: there the words that can be counted keep their readings.
  for (const word of counted) {
    if (isCapital(word) || !/^\p{L}+$/u.test(word) || /^(sie|ihr.*|ihnen)$/.test(word)) continue
    words.copy(capital(word), word, words.has(capital(word)) ? tag => /^(ART|PRO:PER|PRO:IND|KON)/.test(tag) : tag => !tag.startsWith('ABK'))
  }

  for (const [form, stem] of origins) if (isCapital(form) && !words.has(form)) stray(words, form, stem, known)

  const isFront = fronts(word => known(word) || stems.has(word) || words.has(word))
  for (const word of [...forms].sort()) {
    if (!isCapital(word) || words.has(word) && (words.isLemma(word) || !/^S?M?m?$/.test(stems.get(word) ?? '-') || !/[^e][sn]$/.test(word))) continue
    if (/^[\p{Lu}.-]+$/u.test(word)) { words.add(word, word, 'ABK', true); continue }
    if (/\p{Lu}/u.test(word.slice(1))) continue
    const front = words.has(word) || isName(stems.get(word) ?? (/s$/.test(word) ? stems.get(word.slice(0, -1)) : undefined)) ? null : lastPart(word, head => words.noun(head), isFront)
    if (front !== null) { words.compound(word, front, capital(word.slice(front.length))); continue }
    if (!stems.has(word)) continue
    words.add(word, word, [...NAME.NOM, ...NAME.AKK, ...NAME.DAT, ...(/[sxzß]$/.test(word) ? NAME.GEN : [])], true)
    if (!/[sxzß]$/.test(word)) words.add(`${word}s`, word, NAME.GEN, true)
  }
  return words
}
