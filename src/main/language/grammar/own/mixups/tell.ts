import { SURE, half, type Sentence } from '../sentence'

/** What is meant instead, and how to tell the two words apart. */
export type Told = readonly [right: string, says: string]
/** Looks at one place at which the word stands; null where it may be right. */
export type Tell = (s: Sentence, at: number) => Told | null

/** Whether another word of the clause is its finite verb, surely or perhaps. */
export function verbBeside(s: Sentence, at: number, least = SURE): boolean {
  const [from, to] = half(s, at)
  for (let place = from; place < to; place++) if (place !== at && s.finite[place] >= least) return true
  return false
}

/** The place of the last word of a clause. */
export const lastOf = (s: Sentence, at: number): number => half(s, at)[1] - 1
/** Whether the whole sentence is a question. */
export const asks = (s: Sentence): boolean => s.tokens.at(-1)?.text === '?'
