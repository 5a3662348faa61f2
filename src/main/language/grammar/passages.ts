import type { Finding, LanguageSpan } from '../../../common/records'
import { sentences } from '../sentences'
import type { Checker, Own, Sentence } from '../types'

// A paragraph can hold stretches in other languages. It is never cut for them: each sentence is read by the rules of the
// language that holds most of it, and no language's rules speak of a stretch in another one.

export const overlaps = (at: number, length: number, from: number, to: number): boolean => at < to && from < at + length

/** After so many milliseconds the windows, which this thread serves too, go before the next sentence. */
const TURN = 8

/** What is found in each of the sentences, one after another. */
export async function unhurried(all: readonly Sentence[], look: (sentence: Sentence) => Finding[]): Promise<Finding[]> {
  const found: Finding[] = []
  let since = performance.now()
  for (const sentence of all) {
    found.push(...look(sentence))
    if (performance.now() - since < TURN) continue
    await new Promise(done => setImmediate(done))
    since = performance.now()
  }
  return found
}

/** The findings of a paragraph by place. `main` is its language; a sentence in one without a checker is read by `main`'s. */
export async function mixed(
  byTag: ReadonlyMap<string, Pick<Checker, 'look'>>, main: string, text: string, spans: readonly LanguageSpan[] = [], own?: Own, learner = false,
): Promise<Finding[]> {
  const found = await unhurried(sentences(text, main), sentence => {
    const last = sentence.at(-1)!
    const held = tongue(spans, sentence[0].at, last.at + last.text.length, main)
    const reader = byTag.has(held) ? held : main
    const foreign = spans.filter(([, , tag]) => tag && tag !== reader)
    return byTag.get(reader)!.look(sentence, text, own, learner).filter(({ at, length }) => !foreign.some(([from, to]) => overlaps(at, length, from, to)))
  })
  return found.sort((a, b) => a.at - b.at)
}

/** The language that holds most of a stretch. The paragraph's own has what is not marked, and wins a draw. */
export function tongue(spans: readonly LanguageSpan[], from: number, to: number, main: string): string {
  const counts = new Map<string, number>()
  let marked = 0
  for (const [start, end, tag] of spans) {
    const shared = Math.min(end, to) - Math.max(start, from)
    if (!tag || shared <= 0) continue
    counts.set(tag, (counts.get(tag) ?? 0) + shared)
    marked += shared
  }
  let most = (counts.get(main) ?? 0) + Math.max(0, to - from - marked)
  let holder = main
  for (const [tag, count] of counts) {
    if (tag === main || count <= most) continue
    most = count
    holder = tag
  }
  return holder
}
