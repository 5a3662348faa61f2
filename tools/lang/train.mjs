// `node tools/lang/train.mjs <folder>` teaches the English package to tag words, to find phrases, to tell words apart that are
// taken for one another, and which form of a verb a place wants; with `verbs` behind the folder only this last is taught anew.
// The folder holds `english-treebank.tsv.gz`, a word a line with its lemma, Penn tag, head and relation, and
// `en-frequencies.txt.gz`, the commonest words first. Doubts are tried on `prose/english.txt.gz`, good prose written for it, a
// paragraph a line. More prose comes out of Debian packages. What is learnt lies in `en-US.models` beside this file, out of
// which `npm run packs` takes it. A tenth of the sentences is kept back and judges.
import { readFileSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { gunzipSync } from 'node:zlib'
import { ready, ROOT } from '../ready.mjs'

await ready()
const { fromProgram } = await import('../program.mjs')
const { pack, read } = await fromProgram('main/language/packagefile.ts')
const { tokens } = await fromProgram('main/language/tokens.ts')
const { synth, tagger: dictionaryOf } = await fromProgram('main/language/automaton.ts')
const { model } = await fromProgram('main/language/maxent.ts')
const tagging = await fromProgram('main/language/postagger.ts')
const chunking = await fromProgram('main/language/chunker.ts')
const { rowsOf, sentenceOf } = await import('./train/treebank.mjs')
const { mistaken } = await import('./train/mistakes.mjs')
const { examples, learnt, written } = await import('./train/learning.mjs')
const { allowed } = await import('./train/allowed.mjs')
const { judge } = await import('./train/judging.mjs')
const { alike, PARTS } = await import('./train/alike.mjs')
const { formed } = await import('./train/forms.mjs')
const { hasty, judges, prose } = await import('./train/prose.mjs')
const { sentences, segments } = await fromProgram('main/language/sentences.ts')

const OUT = join(import.meta.dirname, 'en-US.models')
/** Sentences in a row that are kept back together, since neighbours say the same words. */
const BLOCK = 50
const TAGS = { least: 4, rounds: 12, thrift: 3, ease: 0.3 }
const PHRASES = { least: 6, rounds: 8, thrift: 12, ease: 0.5 }

const folder = process.argv[2] ?? process.env.CALVENOR_LANGUAGE_DATA
if (!folder) { console.error('Say where the treebank lies: node tools/lang/train.mjs <folder>'); process.exit(1) }
const data = name => gunzipSync(readFileSync(join(resolve(folder), name))).toString('utf8')
const all = rowsOf(data('english-treebank.tsv.gz')).map(rows => sentenceOf(rows, tokens))
const lexicon = read(join(ROOT, 'src/lang/en-US.pack'))
const readings = dictionaryOf(lexicon.parts.tags, lexicon.head.sep)

/** What tags words and finds phrases, as parts of the package. */
function tagsAndPhrases() {
  const isKept = (_, at) => Math.floor(at / BLOCK) % 10 === 9
  const kept = all.filter(isKept)
  const clean = all.filter((_, at) => !isKept(_, at))
  const taught = [...clean, ...mistaken(clean)]
  console.log(`${clean.length} sentences teach, ${taught.length - clean.length} copies of them with mistakes, and ${kept.length} judge`)

  /** A model of what each word is by `field`, out of the features that `context` finds. */
  function teach(sentences, field, context, how) {
    const outcomes = [...new Set(sentences.flatMap(sentence => sentence[field]))].sort()
    const numbers = new Map(outcomes.map((outcome, number) => [outcome, number]))
    const places = sentences.flatMap(sentence => sentence.words.map((_, at) => [sentence, at]))
    const seen = examples(places.length, no => {
      const [sentence, at] = places[no]
      return { features: context(sentence, at), outcome: numbers.get(sentence[field][at]) }
    }, how.least)
    return written(seen, learnt(seen, outcomes.length, how), outcomes)
  }
  const teachTags = sentences => teach(sentences, 'tags', ({ words, tags }, at) => tagging.context(words, tags, at), TAGS)

  const pos = teachTags(taught)
  const common = data('en-frequencies.txt.gz').split('\n').map(line => line.split(' ')[0])
  const tagdict = allowed(taught, common, word => readings.lookup(word).map(({ tag }) => tag), model(pos.bytes))
  const tagger = tagging.postagger(model(pos.bytes), tagging.tagdict(tagdict))

  // Phrases are learnt from tags as they will be told, errors and all: each half of the sentences is tagged by what the other taught.
  const halves = [1, 0].map(other => tagging.postagger(model(teachTags(taught.filter((_, at) => at % 2 === other)).bytes), tagger.dict))
  const tagged = taught.map((sentence, at) => ({ ...sentence, tags: halves[at % 2].of(sentence.words) }))
  const features = []
  const chunk = teach(tagged, 'marks', ({ words, tags, marks }, at) => chunking.context(words, tags, at, marks, features), PHRASES)
  const chunker = chunking.chunker(model(chunk.bytes))

  for (const [name, { features, weights, bytes }] of [['tags', pos], ['phrases', chunk]]) console.log(`${name}: ${features} features, ${weights} weights, ${bytes.length} bytes`)
  console.log(`what was kept back:\n${judge(kept, tagger, chunker)}`)
  console.log(`the same with mistakes:\n${judge(mistaken(kept), tagger, chunker)}`)
  return { pos: pos.bytes, tagdict, chunk: chunk.bytes }
}
/** All that was learnt before, where only the verbs are asked for. */
const held = process.argv[3] === 'verbs' ? read(OUT).parts : null
const { pos, tagdict, chunk } = held ?? tagsAndPhrases()
const tagger = tagging.postagger(model(pos), tagging.tagdict(tagdict))

segments('en-US', lexicon.head.srx)
const cut = paragraphs => paragraphs.flatMap(text => sentences(text, 'en-US').map(sentence => sentence.map(({ text }) => text)))
const laid = rows => rows.filter(({ length }) => length > 3 && length < 80).map(words => ({ words, low: words.map(word => word.toLowerCase()), tags: tagger.of(words) }))
// What people write on the web and in haste holds mistakes of its own: it teaches, but judges nothing.
const web = laid([...all.map(({ words }) => words), ...cut(hasty())])
const parted = (sentences, how) => laid(sentences).map((sentence, at) => ({ ...sentence, ...how, part: Math.floor(at / BLOCK) % PARTS }))
const good = parted(cut(prose()))

/** What tells words apart that are taken for one another, as parts of the package. */
async function mixups() {
  const near = gunzipSync(readFileSync(join(import.meta.dirname, 'prose/english.txt.gz'))).toString('utf8').split('\n').filter(Boolean)
  const told = await alike([...web, ...good, ...parted(cut(judges()), { judges: true }), ...parted(cut(near), { judges: true, near: true })], pos, tagdict)
  for (const name of ['wanted', 'rather']) console.log(`words taken for one another, ${name}: ${told[name].features} features, ${told[name].weights} weights, ${told[name].bytes.length} bytes`)
  return { alike: Buffer.from(JSON.stringify(told.words)), wanted: told.wanted.bytes, rather: told.rather.bytes }
}
const others = held ? { alike: held.alike, wanted: held.wanted, rather: held.rather } : await mixups()
const verbs = formed([...web, ...good], tagger, word => readings.lookup(word), synth(lexicon.parts.forms, lexicon.head.sep))
console.log(`forms of verbs: ${verbs.features} features, ${verbs.weights} weights, ${verbs.bytes.length} bytes`)

writeFileSync(OUT, pack({ tag: 'en-US', rules: [] }, { pos, tagdict, chunk, ...others, verbs: verbs.bytes }))
console.log(`${OUT}: ${readFileSync(OUT).length} bytes`)
