// Declines adjectives, participles and the nouns made of them, and compares them.
import { turned } from './ding.mjs'
import { capital } from './letters.mjs'

const CASES = ['NOM', 'GEN', 'DAT', 'AKK']
const GENDERS = ['MAS', 'FEM', 'NEU']
/** The endings by gender in the order of the cases, then the plural's: behind "ein", behind "der", and alone. */
const ENDINGS = {
  IND: [['er', 'en', 'en', 'en'], ['e', 'en', 'en', 'e'], ['es', 'en', 'en', 'es'], ['en', 'en', 'en', 'en']],
  DEF: [['e', 'en', 'en', 'en'], ['e', 'en', 'en', 'e'], ['e', 'en', 'en', 'e'], ['en', 'en', 'en', 'en']],
  SOL: [['er', 'en', 'em', 'en'], ['e', 'er', 'er', 'e'], ['es', 'en', 'em', 'es'], ['e', 'er', 'en', 'e']],
}
const ADJECTIVE_ENDS = ['e', 'er', 'en', 'em', 'es']

/** By ending, the tags a declined form carries; `tagOf` writes one out of case, number, gender and way of declining. */
function paradigm(tagOf) {
  const tags = Object.fromEntries(ADJECTIVE_ENDS.map(end => [end, []]))
  for (const [way, rows] of Object.entries(ENDINGS)) {
    CASES.forEach((casus, at) => {
      GENDERS.forEach((gender, row) => {
        tags[rows[row][at]].push(tagOf(`${casus}:SIN:${gender}`, way))
        tags[rows[3][at]].push(tagOf(`${casus}:PLU:${gender}`, way))
      })
    })
  }
  return tags
}

const DECLINED = Object.fromEntries(['GRU', 'KOM', 'SUP'].map(degree => [degree, paradigm((place, way) => `ADJ:${place}:${degree}:${way}`)]))
/** A strong participle ends in its way of declining too, so that it is told from the others by its tag's end. */
const PARTICIPLE = Object.fromEntries(['PA1', 'PA2'].map(kind => [kind, paradigm((place, way) => way === 'SOL' ? `${kind}:${place}:GRU:VER:SOL` : `${kind}:${place}:GRU:${way}:VER`)]))
/** "der Alte", "ein Fremder", "etwas Schönes". */
const AS_NOUN = paradigm((place, way) => `SUB:ADJ:${place}:${way}`)
const UNCHANGING = [...new Set(ADJECTIVE_ENDS.flatMap(end => DECLINED.GRU[end]))]

/** What the endings are put on: "dunkel" makes "dunkle", "teuer" "teure", "leise" "leiser". */
export function declining(word) {
  if (word === 'hoch' || word.endsWith('hoch')) return `${word.slice(0, -2)}h`
  if (word.endsWith('e')) return word.slice(0, -1)
  if (/[^eil]el$/.test(word) || /[ea]uer$/.test(word)) return word.slice(0, -2) + word.slice(-1)
  return word
}

function add(words, stem, lemma, tags, read) {
  for (const end of ADJECTIVE_ENDS) words.add(stem + end, lemma, tags[end], read)
}

export function asNoun(words, stem) {
  const big = capital(stem)
  for (const end of ADJECTIVE_ENDS) words.add(big + end, `${big}e`, AS_NOUN[end], true)
}

/** A declined participle is a form of itself and not of its verb, as no ending leads from one to the other. */
export function participle(words, kind, stem) {
  add(words, stem, stem, PARTICIPLE[kind])
  asNoun(words, stem)
}

/** Comparative and superlative that no rule gives. */
const COMPARED = {
  gut: ['besser', 'best'], hoch: ['höher', 'höchst'], nah: ['näher', 'nächst'], groß: ['größer', 'größt'],
}
const TURNING = new Set('alt arm hart jung kalt klug krank kurz lang scharf schwach schwarz stark warm grob dumm gesund rot nass schmal blass karg krumm bang bange'.split(' '))
/** Stems that are themselves a comparative or superlative, and so no adjective of their own. */
export const OF_OTHERS = new Set(['erster', ...Object.values(COMPARED).flat(), ...[...TURNING].flatMap(word => [turned(word) + 'er', turned(word) + 'st', turned(word) + 'est'])])

/** Whether an adjective is compared in a way of its own. */
export const compares = word => TURNING.has(word) || word in COMPARED

function compared(word, known) {
  const short = word.replace(/e$/, '')
  if (COMPARED[word]) return [COMPARED[word]]
  const soft = /(d|t|s|ß|sch|x|z|eu|au)$/.test(short) && !/(isch|end|ernd|elnd)$/.test(short)
  const stems = TURNING.has(word) ? [turned(short)] : []
  if (!TURNING.has(word) || known(`${short}er`) && ['nass', 'schmal', 'blass', 'karg', 'krumm', 'bang', 'gesund', 'rot'].includes(short)) stems.push(short)
  return stems.map(stem => {
    const more = /[^eil]el$/.test(stem) || /[ea]uer$/.test(stem) ? stem.slice(0, -2) + stem.slice(-1) : stem
    const most = [`${stem}est`, `${stem}st`].filter(form => known(`${form}e`))
    return [`${more}er`, ...most.length ? most : [soft ? `${stem}est` : `${stem}st`]]
  })
}

/** "die vielen", "der wenigen": declined behind an article, while in front they are pronouns. */
export const behindArticle = (words, stem) => words.add(`${stem}en`, stem, DECLINED.GRU.en.filter(tag => tag.includes(':PLU:') && !tag.endsWith('SOL')))

/** Files an adjective with all its forms. `compares` says whether it has a comparative and a superlative, `bare` whether it stands alone. */
export function adjective(words, word, known, compares, bare = true) {
  if (bare) words.add(word, word, 'ADJ:PRD:GRU')
  const stem = declining(word)
  add(words, stem, word, DECLINED.GRU)
  asNoun(words, stem)
  // "andre" beside "andere", "trockne" beside "trockene"
  const short = word.slice(0, -2) + word.slice(-1)
  if (/e[rn]$/.test(word) && known(`${short}e`)) add(words, short, word, DECLINED.GRU, true)
  if (!compares) return
  for (const [more, ...most] of compared(word, known)) {
    words.add(more, word, 'ADJ:PRD:KOM')
    add(words, more, word, DECLINED.KOM)
    asNoun(words, more)
    for (const stem of most) {
      words.add(`${stem}en`, word, 'ADJ:PRD:SUP')
      add(words, stem, word, DECLINED.SUP)
      asNoun(words, stem)
    }
  }
}

/** "Berliner", "rosa": one form for every place. */
export function unchanging(words, word) {
  words.add(word, word, word === word.toLowerCase() ? ['ADJ:PRD:GRU', ...UNCHANGING] : UNCHANGING)
}
