/** One way of naming the words so far, and the logarithm of how likely it is: a product would run out of digits. */
export interface Lane { said: string[]; sum: number }

/** A lane that goes on with one more name. Only the best of them are written out. */
export interface Step { from: Lane; outcome: string; sum: number }

export const step = (from: Lane, outcome: string, chance: number): Step => ({ from, outcome, sum: from.sum + Math.log(chance) })

/** The likeliest lanes, those found first before their equals. */
export const best = (steps: Step[], count: number): Lane[] =>
  steps.sort((one, other) => other.sum - one.sum).slice(0, count).map(({ from, outcome, sum }) => ({ said: [...from.said, outcome], sum }))
