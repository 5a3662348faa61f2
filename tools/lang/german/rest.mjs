// What the spelling knows and no list names: read by its ending, its last part, its capital letter.

import { capital, isCapital, small } from './letters.mjs'

const BY_END = [
  ['f', /(ung|heit|keit|schaft|ion|tät|enz|anz|erei|elei|thek|sis|itis|ose|euse|ade|age|ette)$/],
  ['n', /(chen|lein|ment|tum|skop|gramm|eau)$/],
  ['m', /(ismus|ling|ist|ant|[^m]ent|eur|ateur|ator|itor|iker|loge|graf|soph|nom|krat)$/],
]
/** Short nouns that end compounds. */
const SHORT = /^(?:Art|Weg|Tag|Rad|Hof|Amt|Ort|Tür|Tor|Hut|Uhr|Eis|Tee)$/
/** Names of places that end as a common noun does. */
const PLACE = /(burg|berg|heim|dorf|hausen|stadt|bach|feld|furt|brück|brücken|stein|tal|hofen|kirchen|mann|land|hafen|born|wald|see|au|münde|hagen|rode|werder|baum|haus|hof|horst|ecker|becker|müller|meier|meyer|schmidt|huber|lingen)$/
/** Whether a word has the flags that names have: no plural, and no place in a compound. */
export const isName = flags => flags !== undefined && /^S?M?F?$/.test(flags)
const WITH_PLURAL = /[PENRpFMq]/

/** The longest known word that ends this one, where what stands before it is a word as well; else null. */
export function lastPart(word, isHead, isFront) {
  for (let at = 2; at <= word.length - 3; at++) {
    const front = word.slice(0, at)
    if (isHead(capital(word.slice(at))) && isFront(front)) return front
  }
  return null
}

/** Whether something can stand in front of another word in a compound: a word, with or without a letter that joins it. */
export const fronts = known => front => ['', 's', 'es', 'n', 'en', 'er', 'e', '-'].some(link => {
  const bare = front.endsWith(link) ? front.slice(0, front.length - link.length) : ''
  return bare.length > 1 && (known(bare) || known(capital(bare)) || known(small(bare))) || bare.length > 2 && known(`${capital(bare)}e`)
})

/** Puts the spelling's own nouns to those of the dictionary. `isAdjective` says whether a word is an adjective used as one. */
export function moreNouns({ nouns, plurals, rare }, { stems, forms }, isAdjective) {
  const file = (word, gender) => nouns.set(word, new Map([[gender, new Set()]]))
  const genderByEnd = word => {
    const [gender] = BY_END.find(([, end]) => end.test(word)) ?? []
    if (gender) return gender
    if (word.endsWith('in') && forms.has(`${word}nen`)) return 'f'
    return word.endsWith('er') && forms.has(`${word}in`) && !isAdjective(word.slice(0, -1)) ? 'm' : null
  }
  const words = [...forms].filter(word => isCapital(word) && !nouns.has(word) && !plurals.has(word) && !/[\p{Lu}-]/u.test(word.slice(1))).sort()
  for (const word of words) {
    const gender = genderByEnd(word)
    if (gender && (stems.has(word) || gender === 'f')) file(word, gender)
  }

  // Some words are named as a plural that are none: "Eichhörnchen", "Rasterlinie".
  const owned = new Set([...nouns.values()].flatMap(genders => [...genders.values()]).flatMap(many => [...many]))
  const alone = [...plurals].filter(word => !nouns.has(word) && !owned.has(word))
  for (const word of alone) if (/(chen|lein)$/.test(word)) file(word, 'n')
  const isFront = fronts(word => forms.has(word) || stems.has(word) || nouns.has(word))
  /** The genders of all nouns that can end a word: "Präsentierteller" may be taken apart as "Präsentiert-eller". */
  const endings = word => {
    const [whole, ends] = [new Set(), new Set()]
    for (let at = 3; at <= word.length - 3; at++) {
      const tail = capital(word.slice(at))
      if (!nouns.has(tail) || tail.length < 4 && !SHORT.test(tail)) continue
      for (const gender of nouns.get(tail).keys()) (isFront(word.slice(0, at)) ? whole : ends).add(gender)
    }
    return whole.size ? whole : word.length > 8 ? ends : whole
  }
  // A compound has the gender of its last part. Where the dictionary says otherwise, both are taken.
  for (const [word, genders] of [...nouns]) {
    // "Landratsamt": an office and no cloth
    if (/...samt$/.test(word)) genders.set('n', genders.get('n') ?? new Set())
    if (word.length <= 6 || !rare(word) && word.length <= 10 || word.endsWith('schaft')) continue
    const ofHead = endings(word)
    if (rare(word) || ![...ofHead].some(gender => genders.has(gender))) for (const gender of ofHead) if (!genders.has(gender)) genders.set(gender, new Set())
  }
  // "Präsentierteller", "Bergbewohner": named in the plural alone, which is like their singular
  for (const word of alone) {
    if (!/(?:er|el)$/.test(word) || nouns.has(word)) continue
    const front = lastPart(word, head => nouns.get(head)?.get('m')?.has(head), isFront)
    if (front !== null || forms.has(`${word}in`)) file(word, 'm')
    else if (forms.has(`${word}s`)) nouns.set(word, new Map([['m', new Set()], ['n', new Set()]]))
  }
  for (const word of alone) if (/e$/.test(word) && lastPart(word, head => nouns.get(head)?.get('f')?.has(`${head}n`), isFront) !== null) file(word, 'f')

  for (const word of words) {
    if (nouns.has(word) || !stems.has(word) || isName(stems.get(word)) || PLACE.test(word) && !WITH_PLURAL.test(stems.get(word))) continue
    const front = lastPart(word, head => nouns.has(head), isFront)
    if (front !== null) nouns.set(word, new Map([...nouns.get(capital(word.slice(front.length))).keys()].map(gender => [gender, new Set()])))
  }
}
