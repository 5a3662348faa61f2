/** One way of naming the words so far, and the logarithm of how likely it is: a product would run out of digits. */
export interface Lane { said: string[]; sum: number }

/** The likeliest lanes, those found first before their equals. */
export const best = (lanes: Lane[], count: number): Lane[] => lanes.sort((one, other) => other.sum - one.sum).slice(0, count)

export const longer = ({ said, sum }: Lane, outcome: string, chance: number): Lane => ({ said: [...said, outcome], sum: sum + Math.log(chance) })
