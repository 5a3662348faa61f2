import type { Laid, Pattern } from '../../types'
import { immunised } from '../matching'

/** Whether a rule must leave the word at a place alone. The exceptions run at the first question, and once a sentence. */
export function braked(tokens: Laid, anti: Pattern[]): (place: number) => boolean {
  let taken: Set<number> | undefined
  return place => tokens[place].immune === true || (taken ??= immunised(tokens, { anti })).has(place)
}
