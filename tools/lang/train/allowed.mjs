// The dictionary that keeps the tagger to the tags a word can have. It names the words that the sentences show often
// enough, and of all others the common ones that the model would take for something they cannot be.
import { fromProgram } from '../../program.mjs'

const { score } = await fromProgram('main/language/maxent.ts')
const { context } = await fromProgram('main/language/postagger.ts')

/** How often a word must come to be held to what it was seen as. */
const SURE = 8

export function allowed(sentences, common, readings, made) {
  const seen = new Map()
  for (const { words, tags } of sentences) words.forEach((word, at) => {
    const row = seen.get(word) ?? seen.set(word, { count: 0, tags: new Set() }).get(word)
    row.count++
    row.tags.add(tags[at])
  })
  const entries = new Map([...seen].filter(([, { count }]) => count >= SURE).map(([word, { tags }]) => [word, tags]))
  for (const word of common) {
    if (entries.has(word) || !/^[a-z-]+$/.test(word)) continue
    const tags = new Set([...readings(word), ...seen.get(word)?.tags ?? []])
    if (!tags.size) continue
    // A participle can describe and a gerund be a thing, whatever the word list says.
    if (tags.has('VBN') || tags.has('VBG')) tags.add('JJ')
    if (tags.has('VBG')) tags.add('NN')
    if (chance(made, word, tags) < 0.5) entries.set(word, tags)
  }
  const rows = [...entries].sort(([a], [b]) => a < b ? -1 : 1)
  return Buffer.from(`<dictionary>\n${rows.map(([word, tags]) => `<entry tags="${[...tags].sort().join(' ')}"><token>${word.replaceAll('&', '&amp;')}</token></entry>`).join('\n')}\n</dictionary>\n`)
}

/** How likely the model alone gives a word one of these tags, wherever it stands. */
function chance(made, word, tags) {
  const chances = score(made, context([word], [], 0).filter(name => !/^(?:p|n)=/.test(name)))
  return made.outcomes.reduce((sum, tag, number) => tags.has(tag) ? sum + chances[number] : sum, 0)
}
