// `node tools/lang/german-lookalikes.mjs` teaches the German package which of two words that are written for one another fits
// a place. Good prose comes out of Debian packages, and out of `prose/german.txt.gz`, written for it, a paragraph a line, which
// counts the most. What is learnt lies in `de-DE.models` beside this file, out of which `npm run packs` takes it. Each text is
// judged by what the others taught.
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { isMainThread, parentPort, Worker, workerData } from 'node:worker_threads'
import { gunzipSync } from 'node:zlib'
import { ready, ROOT } from '../ready.mjs'

await ready()
const { fromProgram } = await import('../program.mjs')
const { pack, read } = await fromProgram('main/language/packagefile.ts')
const { tagger: dictionaryOf } = await fromProgram('main/language/automaton.ts')
const { places, written, weighing, STEPS } = await fromProgram('main/language/lookalikes.ts')
const { sentences, segments } = await fromProgram('main/language/sentences.ts')
const { between } = await import('./train/learning.mjs')
const { pairsOf } = await import('./train/germanpairs.mjs')
const { germanExamples, germanProse } = await import('./train/germanprose.mjs')

const OUT = join(import.meta.dirname, 'de-DE.models')
const PARTS = 3
const BLOCK = 40
/** One place in so many stands for all the others. */
const ANY = 80
/** A word with fewer places is told from all others, not from its mate. */
const RARE = 40
/** So many good words may be doubted in all the good prose, by pair: of what is mixed up every day, and of others. */
const SPARED = { everyday: 0.8, other: 0.06 }
/** What is seldom mixed up must be told so much more surely. */
const MARGIN = 0.6
/** How much rather the other word must fit at least, and how many of the wrong ones must be found. */
const [LEAST, WORTH] = [2.2, 0.08]
const WORKERS = 6
const MOST = 12000
const HOW = { least: 4, rounds: 7, thrift: 4, ease: 0.5 }
/** A word that is far more frequent than its mate teaches at so many times its places only. */
const TIMES = 8

const some = (list, most) => list.length <= most ? list : Array.from({ length: most }, (_, no) => list[Math.floor(no * list.length / most)])

let held
function dictionary() {
  if (held) return held
  const lexicon = read(join(ROOT, 'src/lang/de-DE.pack'))
  segments('de-DE', lexicon.head.srx)
  return held = dictionaryOf(lexicon.parts.tags, lexicon.head.sep, false, 'de-DE')
}

if (isMainThread) {
  const own = gunzipSync(readFileSync(join(import.meta.dirname, 'prose/german.txt.gz'))).toString('utf8').split('\n')
  const near = [...own, ...germanExamples()]
  const far = process.env.PROSE ? readFileSync(process.env.PROSE, 'utf8').split('\n') : germanProse()
  const often = new Map()
  for (const text of [...near, ...far]) for (const [word] of text.matchAll(/\p{L}+/gu)) often.set(word, (often.get(word) ?? 0) + 1)
  const pairs = pairsOf(often, word => dictionary().lookup(word).length > 0)
  console.log(`${pairs.length} pairs`)
  const parts = await Promise.all(Array.from({ length: WORKERS }, (_, worker) => new Promise((done, failed) => {
    new Worker(new URL(import.meta.url), { workerData: { worker, near, far, pairs: pairs.map((pair, no) => ({ ...pair, no })).filter(({ no }) => no % WORKERS === worker) } }).once('message', done).once('error', failed)
  })))
  const told = parts.flat().filter(({ limits }) => limits.some(Boolean)).sort((one, other) => one.no - other.no)
  const rows = new Map()
  told.forEach(({ weights }, pair) => { for (const [feature, weight] of weights) rows.set(weighing(pair, feature), Math.max(-127, Math.min(127, Math.round(weight * STEPS)))) })
  const sorted = [...rows].filter(([, weight]) => Math.abs(weight) > 3).sort(([one], [other]) => one - other)
  const head = Buffer.from(`${JSON.stringify({ pairs: told.map(({ words, limits }) => ({ words, limits })), size: sorted.length })}\n`)
  const bytes = Buffer.concat([head, Buffer.from(Int32Array.from(sorted, ([name]) => name).buffer), Buffer.from(Int8Array.from(sorted, ([, weight]) => weight).buffer)])
  writeFileSync(OUT, pack({ tag: 'de-DE', rules: [] }, { lookalikes: bytes }))
  if (process.env.REPORT) writeFileSync(process.env.REPORT, parts.flat().map(({ words, limits, found, counts, doubted }) => `${words.join('/')}\t${limits.map(limit => limit.toFixed(1)).join(' ')}\t${found.map(one => Math.round(100 * one)).join(' ')}\t${counts.join(' ')}\n${doubted.map(line => `    ${line}\n`).join('')}`).join(''))
  console.log(`${told.length} pairs, ${sorted.length} weights, ${readFileSync(OUT).length} bytes`)
} else {
  const { near, far, pairs } = workerData
  const look = places(dictionary())
  const names = pairs.map(({ words }) => words.map(word => word.split(' ')))
  const seen = new Map(names.flat(2).map(word => [word, []]))
  const any = []
  let count = 0
  for (const [texts, isNear] of [[near, true], [far, false]]) for (const text of texts) for (const sentence of sentences(text, 'de-DE')) {
    const words = sentence.map(({ text }) => text)
    if (words.length < 3 || words.length > 80) continue
    const part = Math.floor(count++ / BLOCK) % PARTS
    let place
    words.forEach((word, at) => {
      const held = seen.get(written(words, at, word => seen.has(word)))
      const chosen = (at * 7 + count * 13) % ANY === 0 && /^\p{L}/u.test(word)
      if (!held && !chosen) return
      const row = { features: (place ??= look(words))(at), part, near: isNear, words, at }
      held?.push(row)
      if (chosen) any.push(row)
    })
  }
  parentPort.postMessage(pairs.map((pair, no) => {
    const both = names[no].map(all => all.flatMap(word => seen.get(word)))
    const meant = pair.words[1].toLowerCase()
    return { ...pairOf(pair, both, !pair.ways[1] && (pair.words[0].includes(' ') || both[0].length < RARE) ? any.filter(({ words, at }) => words[at].toLowerCase() !== meant) : null), no: pair.no }
  }))
}

/**
 * Where to doubt a word: above what a good one reaches once in so many texts as were read. The highest `sums` of good places
 * tell how fast they grow fewer.
 */
function limitOf(sums, most) {
  if (sums.length < 12) return Infinity
  const [edge, tail] = [sums[10], sums.slice(0, 10)]
  const slope = Math.max(0.25, tail.reduce((sum, one) => sum + one - edge, 0) / 10)
  return Math.max(edge + slope * Math.log(10 / most), sums[0] - 1)
}

/** `any` are places of whatever words, where one of the pair is hardly ever written. */
function pairOf({ words, ways, often }, both, any) {
  const counts = both.map(({ length }) => length)
  const none = { words, counts, limits: [0, 0], found: [0, 0], weights: [], doubted: [] }
  if (any ? counts[1] < 100 : Math.min(...counts) < 40) return none
  const most = any ? MOST : Math.min(MOST, 200 + TIMES * Math.min(...counts))
  const taught = any ? [[...both[0], ...any], both[1]] : both
  const rows = taught.flatMap((all, outcome) => some(all, most * (any && !outcome ? 2 : 1)).map(({ features, part }) => ({ features: [...features], part, outcome, leaning: 0 })))
  const models = Array.from({ length: PARTS }, (_, part) => between(rows.filter(row => row.part !== part), HOW))
  const rather = ({ features, part }) => { let sum = 0; for (const name of features) sum += models[part].get(name) ?? 0; return sum }
  const doubted = []
  const told = ways.map((way, no) => {
    if (!way) return { limit: 0, found: 0 }
    const sign = no ? -1 : 1
    const judged = (all, near) => all.filter(place => place.near === near).map(place => [sign * rather(place), place]).sort(([one], [other]) => other - one)
    const [best, far] = [true, false].map(near => judged(both[no], near))
    for (const [sum, { words, at, near }] of [...best.slice(0, 3), ...far.slice(0, 2)]) doubted.push(`${sum.toFixed(1)} ${near ? '+' : ''} ${words.slice(Math.max(0, at - 5), at).join(' ')} [${words[at]}] ${words.slice(at + 1, at + 6).join(' ')}`)
    const wrong = some(both[1 - no], 1500).map(place => sign * rather(place))
    // Far texts hold mistakes of their own: one in some hundred places is passed over.
    let limit
    if (any) {
      // The rarer a word, the less harm it does that it is doubted at some places.
      const others = judged(any, true)
      limit = Math.max(others[Math.ceil(others.length * 0.2 / (best.length + 4))][0], (best[0]?.[0] ?? -1) + 1, (far[Math.floor(far.length / 40)]?.[0] ?? -1) + 0.5)
    }
    else limit = Math.max(best.length < 60 ? 4 : 0, limitOf((best.length < 60 ? [...best, ...far].sort(([one], [other]) => other - one) : best).map(([sum]) => sum), SPARED[often[no] ? 'everyday' : 'other']), (far[Math.floor(far.length / (often[no] ? 200 : 400)) + 1]?.[0] ?? 0) + 0.2)
    limit = Math.max(any ? 1 : LEAST, limit) + (often[no] ? 0 : MARGIN)
    const found = wrong.filter(one => one > limit).length / wrong.length
    return { limit: found > WORTH && limit < 20 ? Number(limit.toFixed(2)) : 0, found }
  })
  const limits = told.map(({ limit }) => limit)
  return { words, counts, limits, found: told.map(({ found }) => found), doubted, weights: limits.some(Boolean) ? [...between(rows, HOW)] : [] }
}
