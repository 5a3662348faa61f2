// `node tools/lang/train.mjs <folder>` teaches the English package to tag words and to find phrases. The folder holds
// `english-treebank.tsv.gz`: a word a line with its lemma, Penn tag, head and relation. What is learnt lies in
// `en-US.models` beside this file, out of which `npm run packs` takes it. A tenth of the sentences is kept back and judges.
import { readFileSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { gunzipSync } from 'node:zlib'
import { ready } from '../ready.mjs'

await ready()
const { fromProgram } = await import('./program.mjs')
const { pack } = await fromProgram('main/language/packagefile.ts')
const { tokens } = await fromProgram('main/language/tokens.ts')
const { model } = await fromProgram('main/language/maxent.ts')
const tagging = await fromProgram('main/language/postagger.ts')
const chunking = await fromProgram('main/language/chunker.ts')
const { rowsOf, sentenceOf } = await import('./train/treebank.mjs')
const { examples, learnt, written } = await import('./train/learning.mjs')

const OUT = join(import.meta.dirname, 'en-US.models')
/** Sentences in a row that are kept back together, since neighbours say the same words. */
const BLOCK = 50
/** How often a word must come to be held to the tags it was seen with. */
const SURE = 8

const folder = process.argv[2] ?? process.env.CALVENOR_LANGUAGE_DATA
if (!folder) { console.error('Say where the treebank lies: node tools/lang/train.mjs <folder>'); process.exit(1) }
const all = rowsOf(gunzipSync(readFileSync(join(resolve(folder), 'english-treebank.tsv.gz'))).toString('utf8')).map(rows => sentenceOf(rows, tokens))
const kept = all.filter((_, at) => Math.floor(at / BLOCK) % 10 === 9)
const taught = all.filter((_, at) => Math.floor(at / BLOCK) % 10 !== 9)
console.log(`${taught.length} sentences teach, ${kept.length} judge`)

/** Every word of the sentences as an example: the features that `context` finds, and what it is. */
function teach(name, sentences, field, context, { least, step, ...how }) {
  const outcomes = [...new Set(sentences.flatMap(sentence => sentence[field]))].sort()
  const numbers = new Map(outcomes.map((outcome, number) => [outcome, number]))
  const places = sentences.flatMap(sentence => sentence.words.map((_, at) => [sentence, at]))
  const data = examples(places.length, no => { const [sentence, at] = places[no]; return { features: context(sentence, at), outcome: numbers.get(sentence[field][at]) } }, least)
  console.log(`${name}: ${data.names.size} features`)
  const found = learnt(data, outcomes.length, { ...how, told: (round, loss) => console.log(`  round ${round}: ${loss.toFixed(4)}`) })
  const made = written(data, found, outcomes, step)
  console.log(`${name}: ${made.features} features and ${made.weights} weights stay, ${made.bytes.length} bytes`)
  return made.bytes
}

function dictionary(sentences) {
  const seen = new Map()
  for (const { words, tags } of sentences) words.forEach((word, at) => {
    const row = seen.get(word) ?? seen.set(word, new Map()).get(word)
    row.set(tags[at], (row.get(tags[at]) ?? 0) + 1)
  })
  const entries = [...seen].filter(([, row]) => [...row.values()].reduce((a, b) => a + b) >= SURE).sort(([a], [b]) => a < b ? -1 : 1)
  return Buffer.from(`<dictionary>\n${entries.map(([word, row]) => `<entry tags="${[...row.keys()].sort().join(' ')}"><token>${word.replaceAll('&', '&amp;')}</token></entry>`).join('\n')}\n</dictionary>\n`)
}

const tagdict = dictionary(taught)
const pos = teach('tags', taught, 'tags', ({ words, tags }, at) => tagging.context(words, tags, at), { least: 3, rounds: 8, pace: 0.1, thrift: 0.5, ease: 1, step: 1 / 16 })
const tagger = tagging.postagger(model(pos), tagging.tagdict(tagdict))
const features = []
const chunk = teach('phrases', taught, 'marks', ({ words, tags, marks }, at) => chunking.context(words, tags, at, marks, features), { least: 4, rounds: 6, pace: 0.1, thrift: 0.5, ease: 1, step: 1 / 16 })
const chunker = chunking.chunker(model(chunk))

judge(kept)
writeFileSync(OUT, pack({ tag: 'en-US', rules: [] }, { pos, tagdict, chunk }))
console.log(`${OUT}: ${readFileSync(OUT).length} bytes`)

/** How much of what was kept back is told rightly. A phrase counts where it begins and ends at the right words. */
function judge(sentences) {
  let words = 0
  let right = 0
  const counts = new Map()
  const begun = performance.now()
  for (const sentence of sentences) {
    const tags = tagger.of(sentence.words)
    const said = spans(chunker.raw(sentence.words, tags))
    const true_ = spans(sentence.marks)
    words += tags.length
    right += tags.filter((tag, at) => tag === sentence.tags[at]).length
    for (const [list, other, field] of [[said, true_, 'said'], [true_, said, 'there']]) {
      for (const span of list) {
        const kind = span.split(' ')[0]
        const count = counts.get(kind) ?? counts.set(kind, { said: 0, there: 0, hit: 0 }).get(kind)
        count[field]++
        if (field === 'said' && other.has(span)) count.hit++
      }
    }
  }
  console.log(`tags: ${(100 * right / words).toFixed(2)} % of ${words} right`)
  for (const [kind, { said, there, hit }] of counts) console.log(`${kind}: ${(200 * hit / (said + there)).toFixed(2)} % (${there} there, ${said} said)`)
  console.log(`${(1000 * (performance.now() - begun) / words).toFixed(0)} ms for 1,000 words`)
}

/** The phrases of a row of marks, as texts of kind, first and last word. */
function spans(marks) {
  const found = new Set()
  marks.forEach((mark, from) => {
    if (!mark.startsWith('B')) return
    let to = from
    while (marks[to + 1] === `I${mark.slice(1)}`) to++
    found.add(`${mark.slice(2)} ${from} ${to}`)
  })
  return found
}
