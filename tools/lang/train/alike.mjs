// Teaches which of several words that are taken for one another fits a place. Every good text is an example: what stands
// in it is right, and what is known of the place is learnt from it as written and with another word of the group there.
import { fromProgram } from '../../program.mjs'
import { examples, learnt, written } from './learning.mjs'

const { context, membersOf, stands } = await fromProgram('main/language/alike.ts')
const { model, score } = await fromProgram('main/language/maxent.ts')

const GROUPS = `its, it 's; your, you 're; your, you; their, there, they 're; whose, who 's; then, than; then, them; that, than; to, too, two; lose, loose; have, of; of, off; of, if; past, passed; affect, effect; affects, effects
  advice, advise; quite, quiet; accept, except; where, were, we 're; weather, whether; threw, through, though, thorough, thought; know, no; know, now; new, knew; here, hear; by, buy; breath, breathe; choose, chose
  lead, led; lets, let 's; form, from; an, and; is, his; as, has; the, they; or, are; are, our; which, witch; with, which; week, weak; piece, peace; hole, whole; right, write; brake, break; wander, wonder; fell, feel
  live, life; loss, lost; some, same; thing, think; tired, tried; very, vary; wait, weight; waist, waste; way, weigh; want, wont; him, his; been, being; made, mad; this, these
  much, many; me, my; sent, scent; one, won; aloud, allowed; board, bored; coarse, course; heard, herd; hire, higher; meet, meat; scene, seen; vain, vein; wood, would; good, well; real, really; on, one; not, note
  sit, set; it, is; he, the; make, do; dose, does; hoping, hopping; later, letter; might, mite; own, on; any, many`
  .split(/[;\n]/).map(row => ({ words: row.split(',').map(word => word.trim()) }))

/** How many places of a word are learnt, and how many with another word written there. */
const MOST = 8000
const SWAPPED = 2500
/** A word is learnt at so many places more than the rarest of its group at most, lest that one be doubted everywhere. */
const TIMES = 10
const HOW = { least: 4, rounds: 6, thrift: 12, ease: 0.5 }
/** How many words around a changed one are tagged anew. */
const AROUND = 6

const laid = (words, tagger) => ({ words, low: words.map(word => word.toLowerCase()), tags: tagger.of(words) })

/** How often each word of the groups stands in the sentences. */
function countsOf(sentences) {
  const members = membersOf(GROUPS)
  const counts = GROUPS.map(({ words }) => words.map(() => 0))
  for (const words of sentences) {
    const low = words.map(word => word.toLowerCase())
    low.forEach((word, at) => { for (const { group, no, parts } of members.get(word) ?? []) if (stands(low, at, parts)) counts[group][no]++ })
  }
  return counts
}

/** Every place of a group's word: what it is and what is known of it; `swaps` says how often with another word there, too. */
function* places(sentences, tagger, mosts, swaps) {
  const members = membersOf(GROUPS)
  const counts = new Map()
  let turn = 0
  for (const sentence of sentences) {
    const { words, low, tags } = laid(sentence, tagger)
    for (let from = 0; from < low.length; from++) for (const { group, no, parts } of members.get(low[from]) ?? []) {
      const key = `${group} ${no}`
      const count = counts.get(key) ?? 0
      if (count >= (mosts?.[group] ?? Infinity) || !stands(low, from, parts)) continue
      counts.set(key, count + 1)
      const to = from + parts.length
      yield { group, no, written: no, features: context(group, low, tags, from, to) }
      if (count >= swaps) continue
      const others = GROUPS[group].words.filter((_, other) => other !== no)
      const other = others[turn++ % others.length]
      const swap = other.split(' ')
      if (/^\p{Lu}/u.test(words[from]) && words[from] !== 'I') swap[0] = swap[0][0].toUpperCase() + swap[0].slice(1)
      const near = laid([...words.slice(Math.max(0, from - AROUND), from), ...swap, ...words.slice(to, to + AROUND)], tagger)
      const at = Math.min(from, AROUND)
      yield { group, no, written: GROUPS[group].words.indexOf(other), features: context(group, near.low, near.tags, at, at + swap.length) }
    }
  }
}

/** The model, and the groups with limits under which hardly a word of the `judging` sentences falls. All are rows of words. */
export function alike(sentences, judging, tagger) {
  const outcomes = [...new Set(GROUPS.flatMap(({ words }) => words))]
  const mosts = countsOf(sentences).map(counts => Math.min(MOST, 200 + TIMES * Math.min(...counts)))
  const rows = [...places(sentences, tagger, mosts, SWAPPED)]
  const seen = examples(rows.length, no => ({ features: rows[no].features, outcome: outcomes.indexOf(GROUPS[rows[no].group].words[rows[no].no]) }), HOW.least)
  const made = written(seen, learnt(seen, outcomes.length, HOW), outcomes)
  return { ...made, groups: limited(judging, tagger, model(made.bytes), outcomes) }
}

const HIGHEST = 0.002
/** So many good places may fall below a limit. */
const SPARED = 1
/** A word must stand at so many good places for the highest limit. */
const PROVED = 50

function limited(sentences, tagger, made, outcomes) {
  const shares = GROUPS.map(({ words }) => words.map(() => []))
  for (const place of places(sentences, tagger, null, 0)) shares[place.group][place.no].push(share(made, outcomes, place))
  return GROUPS.map(({ words }, group) => ({
    words,
    least: shares[group].map(row => {
      const lowest = row.sort((a, b) => a - b)[SPARED] ?? HIGHEST
      return Number((Math.min(HIGHEST, lowest * 0.7) * Math.min(1, (row.length + 1) / PROVED)).toPrecision(2))
    }),
  }))
}

/** How likely what is written at a place is among its group. */
function share(made, outcomes, { group, written, features }) {
  const chances = score(made, features)
  const shares = GROUPS[group].words.map(word => chances[outcomes.indexOf(word)])
  return shares[written] / shares.reduce((sum, one) => sum + one, 0)
}
