import { best, step, type Lane } from './lanes'
import { score, type Model } from './maxent'
import type { Chunker } from './types'

// Marks where phrases begin and go on, and of noun phrases also where they end and whether they are plural. Features and
// their order are those the model was trained on.

const BOS = 'bos'
const EOS = 'eos'
const BEAM = 10
/** The one tag that makes a noun phrase plural. */
const PLURAL = 'NNS'

const WORDS = ['w_2', 'w_1', 'w0', 'w1', 'w2', 'w_1 w0', 'w0 w1']
const TAGS = ['t_2', 't_1', 't0', 't1', 't2', 't_2 t_1', 't_1 t0', 't0 t1', 't1 t2', 't_2 t_1 t0', 't_1 t0 t1', 't0 t1 t2']
/** The rows of values that each make one feature: words, tags, both behind the mark before, and the marks alone. */
const SHAPES = [...WORDS, ...TAGS, ...[...WORDS, ...TAGS].map(shape => `p_1 ${shape}`), 'p_1', 'p_2', 'p_2 p_1'].map(shape => shape.split(' '))

export interface Chunking extends Chunker {
  /** The model's own mark of each word. */
  raw(words: string[], tags: string[]): string[]
  outcomes: string[]
}

export function chunker(made: Model): Chunking {
  const raw = (words: string[], tags: string[]) => marked(made, words, tags)
  return { of: (words, tags) => marks(raw(words, tags), tags), raw, outcomes: made.outcomes }
}

function marked(made: Model, words: string[], tags: string[]): string[] {
  const { outcomes } = made
  const chances = new Float64Array(outcomes.length)
  const features: string[] = []
  const numbers = outcomes.map((_, number) => number)
  let lanes: Lane[] = [{ said: [], sum: 0 }]
  for (let at = 0; at < words.length; at++) {
    // Lanes that end in the same two marks have the same features.
    const ways = new Map<string, { outcome: string; chance: number }[]>()
    const waysOf = ({ said }: Lane) => {
      const end = `${said[at - 2]} ${said[at - 1]}`
      let found = ways.get(end)
      if (!found) {
        score(made, context(words, tags, at, said, features), chances)
        found = numbers.filter(number => allowed(outcomes[number], said[at - 1]))
          .sort((one, other) => chances[other] - chances[one]).slice(0, BEAM)
          .map(number => ({ outcome: outcomes[number], chance: chances[number] }))
        ways.set(end, found)
      }
      return found
    }
    lanes = best(lanes.flatMap(lane => waysOf(lane).map(({ outcome, chance }) => step(lane, outcome, chance))), BEAM)
    if (!lanes.length) return words.map(() => 'O')
  }
  return lanes[0].said
}

/** The features of the word at `at`, the words in front of it carrying these marks. */
export function context(words: string[], tags: string[], at: number, priors: string[], into: string[] = []): string[] {
  const values: Record<string, string> = {
    p_1: `p_1=${priors[at - 1] ?? BOS}`,
    // Without its equals sign from the third word on: so the model learnt it.
    p_2: at > 1 ? `p_2${priors[at - 2]}` : `p_2=${BOS}`,
  }
  for (const [key, step] of [['_2', -2], ['_1', -1], ['0', 0], ['1', 1], ['2', 2]] as const) {
    const outside = at + step < 0 ? BOS : EOS
    values[`w${key}`] = `w${key}=${words[at + step] ?? outside}`
    values[`t${key}`] = `t${key}=${tags[at + step] ?? outside}`
  }
  into.length = 0
  for (const shape of SHAPES) {
    let name = ''
    for (const key of shape) name += values[key]
    into.push(name)
  }
  return into
}

/** Whether a mark may follow the one before: a phrase goes on only where one of its kind stands. */
export const allowed = (said: string, before?: string): boolean => !said.startsWith('I') || before !== undefined && before.slice(1) === said.slice(1)

/** The marks that rules ask for, out of the model's own. */
export function marks(said: string[], tags: string[]): string[][] {
  return said.map((mark, at) => {
    if (mark === 'O' || mark.slice(2) !== 'NP') return [mark]
    let from = at
    while (from > 0 && said[from].startsWith('I')) from--
    let to = at
    while (said[to + 1] === 'I-NP') to++
    const number = tags.slice(from, to + 1).includes(PLURAL) ? 'plural' : 'singular'
    const places = [...from === at ? ['B'] : [], ...to === at ? ['E'] : []]
    return (places.length ? places : ['I']).map(place => `${place}-NP-${number}`)
  })
}
