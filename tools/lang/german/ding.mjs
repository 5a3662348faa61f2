// Reads the German half of the ding dictionary: which nouns, verbs, adjectives and adverbs there are, the nouns with
// gender and plural. A line is groups of meanings parted by "|", and a group is words parted by ";".

const ASIDE = /\([^()]*\)|\[[^\]]*\]|<[^>]*>/g
const NOUN = /(?<=^|; ?)(\p{Lu}[\p{L}-]*\p{L}) \{([mfn](?:,[mfn])*|pl)\}/gu

const UMLAUT = { a: 'ä', o: 'ö', u: 'ü' }
/** The word with its last a, o, u or au turned, as many plurals and comparatives have it. */
export const turned = word => word.replace(/(a)(u?)(?=[^aouäöü]*$)|([ou])(?=[^aouäöü]*$)/u, (_, a, u, other) => a ? `ä${u}` : UMLAUT[other])
  .replace(/^./, first => word[0] === word[0].toUpperCase() ? first.toUpperCase() : first)

const ENDS = ['', 'e', 'n', 'en', 'er', 's', 'se', 'nen']
const SWAPS = [['um', 'en'], ['um', 'a'], ['us', 'en'], ['us', 'i'], ['is', 'en'], ['a', 'en'], ['on', 'en'], ['on', 'a'], ['o', 'i'], ['o', 'en'], ['ma', 'mata'], ['ment', 'menten'], ['y', 'ies'], ['ex', 'izes'], ['ix', 'izes']]

/** Whether a word can be the plural of another by its letters. */
export function isPlural(many, one) {
  for (const stem of [one, turned(one)]) if (many.startsWith(stem) && ENDS.includes(many.slice(stem.length))) return true
  if (one.endsWith('mann') && many === `${one.slice(0, -4)}leute`) return true
  return SWAPS.some(([from, to]) => one.endsWith(from) && many === one.slice(0, -from.length) + to)
}

/**
 * The nouns as word → genders with the plurals named, the plurals that stand without a singular, and the words of the
 * other classes.
 */
export function ding(text) {
  const nouns = new Map()
  const plurals = new Set()
  const verbs = new Set()
  const adjectives = new Set()
  const adverbs = new Set()
  const places = new Set()
  const names = new Set()
  const noun = (word, gender) => {
    if (!nouns.has(word)) nouns.set(word, new Map())
    const genders = nouns.get(word)
    if (!genders.has(gender)) genders.set(gender, new Set())
    return genders.get(gender)
  }

  for (const line of text.split('\n')) {
    if (line.startsWith('#') || !line.includes(' :: ')) continue
    const german = line.slice(0, line.indexOf(' :: '))
    const groups = german.replace(ASIDE, ' ').replace(/\s+/g, ' ').split(' | ').map(group => group.trim())
    const found = groups.map(group => [...group.matchAll(NOUN)].map(([, word, gender]) => ({ word, gender })))
    found.forEach((group, at) => {
      const many = [...group, ...found[at + 1] ?? []].filter(({ gender }) => gender === 'pl').map(({ word }) => word)
      for (const { word, gender } of group) {
        if (gender === 'pl') { plurals.add(word); continue }
        if (german.includes('[geogr.]')) places.add(word)
        for (const one of gender.split(',')) {
          const known = noun(word, one)
          for (const plural of many) if (isPlural(plural, word)) known.add(plural)
        }
      }
    })
    for (const group of groups) {
      const [, kind] = group.match(/\{(adj|adv|vt|vi|vr|v)[ ;,}]/) ?? []
      if (!kind) continue
      const words = group.replace(/\{.*/, '').split(/[;,]/).map(word => word.trim().replace(/^sich (?:etw\.? |jdm\.? )?/, '').replace(/^(?:(?:etw|jdn|jdm|jds)\.[/ ]?)+/, ''))
      for (const word of words) {
        if (!/^[\p{L}-]{2,}$/u.test(word)) continue
        if (kind[0] === 'v') { if (/^\p{Ll}.*n$/u.test(word)) verbs.add(word) }
        else if (kind === 'adj') adjectives.add(word)
        else adverbs.add(word)
      }
    }
  }
  return { nouns, plurals, verbs, adjectives, adverbs, places, names }
}
