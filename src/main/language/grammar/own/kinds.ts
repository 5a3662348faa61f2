import type { LaidToken } from '../../types'
import { parse, tagFrom } from './readings'

// Which case, number and gender a word can stand in, and what several words have in common.

const GENDERS = ['MAS', 'FEM', 'NEU']

const told = [new WeakMap<object, Set<string>>(), new WeakMap<object, Set<string>>()]

/** Every case, number, gender and determination a word can stand in, each as one text: "NOM/SIN/FEM/DEF". */
export function kinds(word: LaidToken, skipStrong: boolean): ReadonlySet<string> {
  const held = told[Number(skipStrong)]
  let found = held.get(word.readings)
  if (!found) held.set(word.readings, found = kindsOf(word, skipStrong))
  return found
}

function kindsOf(word: LaidToken, skipStrong: boolean): Set<string> {
  const found = new Set<string>()
  for (const { lemma, tag } of word.readings) {
    const parsed = tag && !(skipStrong && tag.endsWith(':SOL')) ? parse(tag) : null
    if (!parsed || !(parsed.casus || parsed.num || parsed.gen)) continue
    const { casus, num, gen, det } = parsed
    const possessive = (lemma === 'ich' || lemma === 'sich') && tagFrom(word, 'PRO:POS')
    const any = gen === 'ALG' && !tag!.endsWith(':STV') && !possessive
    // Behind "mein" an adjective ends as behind "ein", behind "dieser" as behind "der".
    const way = det ?? (/^PRO:POS/.test(tag!) ? 'IND' : /^PRO:DEM/.test(tag!) && /^(?:dies|jen|derselbe|derjenige)$/.test(lemma ?? '') ? 'DEF' : undefined)
    const both = !way || (!any && /^(?:jed|jeglich|manch)$/.test(lemma ?? ''))
    for (const gender of any ? GENDERS : [gen]) for (const kind of both ? ['DEF', 'IND'] : [way]) {
      found.add([casus, num, gender, kind].filter(Boolean).join('/'))
    }
  }
  return found
}

export const shared = (sets: ReadonlySet<string>[]): Set<string> =>
  sets.slice(1).reduce<Set<string>>((all, set) => new Set([...all].filter(kind => set.has(kind))), new Set(sets[0]))

/** Behind these an adjective is declined as where no determiner stands. */
const MANY = new Set(`
  manche jegliche jeglicher andere anderer anderen sämtliche sämtlicher etliche etlicher viele vieler wenige weniger einige einiger
  mehrerer mehrere`.trim().split(/\s+/))

/** What a determiner and its adjectives have in common, and their noun where one is given. */
export function common(det: LaidToken, adjs: readonly LaidToken[], noun?: LaidToken): Set<string> {
  const skipStrong = !MANY.has(det.text.toLowerCase())
  return shared([det, ...adjs, ...noun ? [noun] : []].map(word => kinds(word, skipStrong)))
}

export const agree = (det: LaidToken, adjs: readonly LaidToken[], noun: LaidToken): boolean => common(det, adjs, noun).size > 0
