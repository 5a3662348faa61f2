import { score, type Model } from './maxent'

// Words that are taken for one another, "its" and "it's" or "from" and "form": a model tells which of them fits a place, by
// the words and tags around it. What is written is doubted only where it is very unlikely and another one fits.

/** One group of such words, some of them of two tokens; `least` says how likely each must be to stand undoubted. */
export interface Alike { words: string[]; least: number[] }

/** From one place to another stands what should be one of the group's other words. */
export interface Doubt { from: number; to: number; meant: string }

export interface Doubting { of(words: string[], tags: string[]): Doubt[] }

/** How likely the word must be that is offered in place of the written one. */
const SURE = 0.9

interface Member { group: number; no: number; parts: string[] }

/** `bolder` says for a word and the one that is meant, "its>it 's", how likely the written one may be at most where that is more than `least`. */
export function doubting(made: Model, groups: Alike[], bolder: ReadonlyMap<string, number> = new Map()): Doubting {
  const members = membersOf(groups)
  const outcomes = new Map(made.outcomes.map((outcome, number) => [outcome, number]))
  const chances = new Float64Array(made.outcomes.length)
  return {
    of(words, tags) {
      const low = words.map(word => word.toLowerCase())
      const found: Doubt[] = []
      low.forEach((word, from) => {
        for (const { group, no, parts } of members.get(word) ?? []) {
          if (!stands(low, from, parts)) continue
          const to = from + parts.length
          score(made, context(group, low, tags, from, to), chances)
          const shares = groups[group].words.map(word => chances[outcomes.get(word) ?? -1] ?? 0)
          const total = shares.reduce((sum, share) => sum + share, 0)
          const best = shares.indexOf(Math.max(...shares))
          const { words, least } = groups[group]
          if (shares[no] < Math.max(least[no], bolder.get(`${words[no]}>${words[best]}`) ?? 0) * total && best !== no && shares[best] > SURE * total) found.push({ from, to, meant: groups[group].words[best] })
        }
      })
      return found
    },
  }
}

/** By its first token, every word of the groups; of a group's words, the longest that stands at a place is the one written. */
export function membersOf(groups: Pick<Alike, 'words'>[]): Map<string, Member[]> {
  const members = new Map<string, Member[]>()
  groups.forEach(({ words }, group) => words.forEach((word, no) => {
    const parts = word.split(' ')
    members.set(parts[0], [...members.get(parts[0]) ?? [], { group, no, parts }])
  }))
  return members
}

export const stands = (words: string[], from: number, parts: string[]): boolean => parts.every((part, no) => words[from + no] === part)

/** What is known of a place from the words in front of `from` and from `to` on, all in small letters. */
export function context(group: number, words: string[], tags: string[], from: number, to: number): string[] {
  const word = (at: number) => words[at] ?? EDGE
  const tag = (at: number) => tags[at] ?? EDGE
  const [w1, w2, v1, v2] = [word(from - 1), word(from - 2), word(to), word(to + 1)]
  const [t1, t2, u1, u2, u3] = [tag(from - 1), tag(from - 2), tag(to), tag(to + 1), tag(to + 2)]
  return [
    'any', `a=${w1}`, `b=${w2}`, `ba=${w2} ${w1}`, `c=${v1}`, `d=${v2}`, `cd=${v1} ${v2}`, `ac=${w1} ${v1}`, `e=${v1.slice(-3)}`,
    `A=${t1}`, `BA=${t2} ${t1}`, `C=${u1}`, `CD=${u1} ${u2}`, `CDE=${u1} ${u2} ${u3}`, `AC=${t1} ${u1}`, `ACD=${t1} ${u1} ${u2}`, `BAC=${t2} ${t1} ${u1}`,
    `aC=${w1} ${u1}`, `Ac=${t1} ${v1}`, `cD=${v1} ${u2}`, `aCD=${w1} ${u1} ${u2}`, `Ba=${t2} ${w1}`,
  ].map(name => `${group} ${name}`)
}

const EDGE = '*'
