import type { Chunker, Laid, LaidToken, Own, PosTagger, Reading, Sentence } from '../types'

export const START = 'SENT_START'
export const END = 'SENT_END'

/** The tags under which a language reads a name, by the head of its tag. */
const NAMED: Record<string, string[]> = {
  de: ['NOM', 'AKK', 'DAT', 'GEN'].flatMap(casus => ['MAS', 'FEM', 'NEU'].map(gender => `EIG:${casus}:SIN:${gender}:NOA:VOR`)),
  en: ['NNP'],
  fr: ['Z e sp', 'Z m sp', 'Z f sp'],
}

export type Naming = (word: string) => Reading[]

/** How a language reads a word that the author took in as a name; null where it has no way to. */
export function naming(lang?: string): Naming | null {
  const tags = NAMED[(lang ?? '').slice(0, 2)]
  return tags ? word => tags.map(tag => ({ lemma: word, tag })) : null
}

/**
 * The sentence as the rules read it: a token for its start, then its words with their readings. The last word also
 * carries the reading of a sentence's end.
 */
export function laid(
  sentence: Sentence, tag: (word: string, opens: boolean) => Reading[],
  chunk: Chunker | null = null, pos: PosTagger | null = null, own?: Own, name?: Naming | null,
): Laid {
  const words = sentence.map(({ text, at }, no): LaidToken => {
    const before = sentence[no - 1]
    let readings = tag(text, no === 0)
    if (!readings.length) readings = own && name && own(text) ? name(text) : [{ lemma: null, tag: null }]
    // A copy, since the dictionary may keep the list it answered and the rules change this one.
    return { text, at, space: !before || at > before.at + before.text.length, readings: [...readings] }
  })
  words.at(-1)?.readings.push({ lemma: words.at(-1)!.text, tag: END })
  if (chunk && words.length) {
    const texts = words.map(({ text }) => text)
    const tags = pos?.of(texts)
    const marks = chunk.of(texts, tags ?? words.map(({ readings }) => readings[0].tag ?? ''))
    words.forEach((word, no) => {
      word.chunk = marks[no]
      if (tags) word.pos = tags[no]
    })
  }
  return [{ text: '', at: words[0]?.at ?? 0, space: false, readings: [{ lemma: '', tag: START }] }, ...words]
}
