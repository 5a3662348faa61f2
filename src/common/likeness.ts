// How far two words are from each other in what a hand does wrong: a letter left out, put in, mistaken or swapped with
// its neighbour. A capital in place of a small letter is half a mistake, and "ss" for "ß" a keyboard's.

export function distance(one: string, other: string): number {
  const [a, b] = [one, other].map(word => [...word.replaceAll('ß', 'ss')])
  let before: number[] = []
  let above = b.map((_, at) => at + 1)
  above.unshift(0)
  for (let row = 1; row <= a.length; row++) {
    const now = [row]
    for (let at = 1; at <= b.length; at++) {
      const swapped = row > 1 && at > 1 && a[row - 1] === b[at - 2] && a[row - 2] === b[at - 1]
      now.push(Math.min(above[at] + 1, now[at - 1] + 1, above[at - 1] + mistaken(a[row - 1], b[at - 1]), swapped ? before[at - 2] + 1 : Infinity))
    }
    [before, above] = [above, now]
  }
  return above[b.length]
}

const mistaken = (one: string, other: string): number => one === other ? 0 : one.toLowerCase() === other.toLowerCase() ? 0.5 : 1

/** Whether one word may be the other with a slip of the hand or two. */
export const isNear = (word: string, other: string): boolean =>
  Math.abs(other.length - word.length) < 3 && distance(word, other) <= Math.min(2, word.length / 3)
