// Teaches which form of a verb a place wants. Every good text is an example: at half of its verbs another form is put in, so
// that the model knows a place also by what the tagger makes of it then.
import { fromProgram } from '../../program.mjs'
import { examples, learnt, written } from './learning.mjs'

const { BE, kindOf, wants } = await fromProgram('main/language/forms.ts')

/** How many words around a changed one are tagged anew. */
const AROUND = 5
const HOW = { least: 5, rounds: 5, thrift: 8, ease: 0.5 }
const OTHERS = ['VB', 'VBZ', 'VBD', 'VBN', 'VBG']

/** A number below 1, the same ones each time. */
function dice(seed) {
  let state = seed
  return () => ((state = Math.imul(state, 1664525) + 1013904223 | 0) >>> 0) / 2 ** 32
}

/** The model, from sentences with their `words`, in small letters too (`low`), and `tags`; `lookup` knows readings, `synth` forms. */
export function formed(texts, tagger, lookup, synth) {
  const roll = dice(7)
  const one = list => list[Math.floor(roll() * list.length)]
  const lemmas = new Map()
  const lemmaOf = word => {
    if (BE.has(word)) return 'be'
    if (!lemmas.has(word)) lemmas.set(word, lookup(word).find(({ tag }) => tag?.startsWith('VB'))?.lemma ?? '')
    return lemmas.get(word)
  }
  const places = texts.flatMap(text => text.low.flatMap((word, at) => {
    const kind = kindOf(word, text.tags[at])
    const lemma = kind && /^[a-z]/.test(word) && lemmaOf(word)
    return lemma ? [{ text, at, kind, lemma }] : []
  }))
  const kinds = [...new Set(places.map(({ kind }) => kind))].sort()
  const rows = places.map(({ text: { words, low, tags }, at, kind, lemma }) => {
    const other = roll() < 0.5 && (lemma === 'be' ? one([...BE]) : synth.forms(lemma, one(OTHERS))[0])
    const outcome = kinds.indexOf(kind)
    if (!other || other === low[at]) return { outcome, features: wants(low, tags, at, lemma) }
    const first = Math.max(0, at - AROUND)
    const told = tagger.of([...words.slice(first, at), other, ...words.slice(at + 1, at + 1 + AROUND)])
    return { outcome, features: wants(low.with(at, other), [...tags.slice(0, first), ...told, ...tags.slice(at + 1 + AROUND)], at, lemma) }
  })
  const seen = examples(rows.length, no => rows[no], HOW.least)
  return written(seen, learnt(seen, kinds.length, HOW), kinds)
}
