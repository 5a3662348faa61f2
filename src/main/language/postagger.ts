import { best, step, type Lane, type Step } from './lanes'
import { score, type Model } from './maxent'
import type { PosTagger } from './types'

// Gives every word of a sentence the tag that the noun-phrase chunker's model was trained on. Features, their order and
// their repetitions are those of the model: a change here makes it guess.

const SB = '*SB*'
const SE = '*SE*'
const BEAM = 3

export interface Tagging extends PosTagger { dict: Map<string, string[]>; outcomes: string[] }

/** The tags each word may take, as the package's XML lists them. */
export function tagdict(bytes: Uint8Array): Map<string, string[]> {
  const text = new TextDecoder().decode(bytes)
  return new Map([...text.matchAll(/<entry tags="([^"]*)">\s*<token>(.*?)<\/token>/gs)].map(([, tags, word]) => [word.replaceAll('&amp;', '&'), tags.split(' ')]))
}

export function postagger(made: Model, dict: Map<string, string[]>): Tagging {
  return { of: words => tagged(made, dict, words), dict, outcomes: made.outcomes }
}

function tagged(made: Model, dict: Map<string, string[]>, words: string[]): string[] {
  const { outcomes } = made
  const chances = new Float64Array(outcomes.length)
  let lanes: Lane[] = [{ said: [], sum: 0 }]
  for (const [at, word] of words.entries()) {
    const may = dict.get(word)
    const allowed = outcomes.map(outcome => !may || may.includes(outcome))
    const next: Step[] = []
    for (const lane of lanes) {
      score(made, context(words, lane.said, at), chances)
      // Taken before the dictionary is asked: a tag it forbids holds its place among the three all the same.
      const floor = chances.toSorted().at(-BEAM) ?? Math.min(...chances)
      const add = (least: number) => outcomes.forEach((outcome, number) => {
        if (allowed[number] && chances[number] >= least) next.push(step(lane, outcome, chances[number]))
      })
      add(floor)
      if (!next.length) add(0)
    }
    lanes = best(next, BEAM)
    if (!lanes.length) return words.map(() => 'NN')
  }
  return lanes[0].said
}

/** The features of the word at `at`, the words in front of it carrying these tags. */
export function context(words: string[], tags: string[], at: number): string[] {
  const word = words[at]
  const lengths = [1, 2, 3, 4]
  const found = ['default', `w=${word}`, ...lengths.map(length => `suf=${word.slice(-length)}`), ...lengths.map(length => `pre=${word.slice(0, length)}`)]
  if (word.includes('-')) found.push('h')
  if (/[A-Z]/.test(word)) found.push('c')
  if (/[0-9]/.test(word)) found.push('d')
  found.push(`p=${words[at - 1] ?? SB}`)
  if (at > 0) found.push(`t=${tags[at - 1]}`, `pp=${words[at - 2] ?? SB}`)
  if (at > 1) found.push(`t2=${tags[at - 2]},${tags[at - 1]}`)
  found.push(`n=${words[at + 1] ?? SE}`)
  if (at < words.length - 1) found.push(`nn=${words[at + 2] ?? SE}`)
  return found
}
