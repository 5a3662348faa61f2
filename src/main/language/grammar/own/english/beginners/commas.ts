import { FIRST } from '../reading/line'
import { mark, rules, type Rule } from '../reading/marks'
import { ends, has, is, isDeterminer, isEdge, isFiniteVerb, isNoun, PERSONS, set, SUBJECTS, tagged, type Word } from '../reading/words'

// Commas and sentences: "He is tall, he has blue eyes."

/** "After we went home." as a sentence of its own */
const afterAlone: Rule = ({ words }, at) => {
  if (words[at].low !== 'after' || !isEdge(words[at - 1]) || !is(words[at + 1], SUBJECTS)) return
  if (has(words, ', ; : ?') || words.filter(isFiniteVerb).length !== 1) return
  return mark(at, at, 'after that,', '“After” alone leads a clause and no sentence.')
}

/** "A policeman, that talked about bees", "so nervous, that I forgot it" */
const commaThat: Rule = ({ words }, at) => {
  const outer = words[at - 2], before = words[at - 1], comma = words[at], that = words[at + 1], next = words[at + 2]
  if (comma.low !== ',' || that.low !== 'that') return
  const says = 'No comma stands in front of “that”.'
  if (outer.low === 'so' && tagged(before, 'JJ RB')) return mark(at - 1, at + 1, `${before.text} that`, says)
  if (!isNoun(before) || !tagged(next, 'VBZ VBD') || is(next, "'s is")) return
  return mark(at - 1, at + 1, [`${before.text} that`, `${before.text}, which`], says)
}

const THEN = set(`
  if when because although though while since after before until where as whenever unless once whether however both either`)
/** Verbs of a clause that stands between commas. */
const PARENTHETIC = set('say said think thought know knew mean guess promise believe suppose tell mind used am could do can')
/** "He is tall, he has blue eyes." */
const spliced: Rule = ({ words }, at) => {
  const comma = words[at], who = words[at + 1], next = words[at + 2]
  if (comma.low !== ',' || has(words, '?')) return
  const noun = isDeterminer(who) && isNoun(next)
  if (noun ? is(who, 'every each no') : !is(who, PERSONS) && who.low !== 'there') return
  const first = noun ? at + 3 : at + 2
  const place = is(words[first], 'also always never often really still just only even usually') ? first + 1 : first
  const verb = words[place], after = words[place + 1]
  if (!isFiniteVerb(verb) || is(verb, 'do promise guess mean suppose') || ends(after)) return
  const left = words.slice(FIRST, at)
  if (!isClause(left)) return
  // "I don't want this, I want that."
  const main = left.findIndex(isFiniteVerb)
  if (left.some(({ low }) => low === who.low) && has(left, "n't not")) return
  if (left[main].low === verb.low && left[main - 1].low === who.low) return
  // "It was, he used to say, a pity."
  if (is(verb, PARENTHETIC) && has(words.slice(at + 2, at + 9), ',')) return
  // "It is small, the coffee is good, and we like it", "He came, he saw and he won."
  const joined = words.some((word, no) => no > at && (word.low === ',' && is(words[no + 1], 'and or')
    || word.low === 'and' && words[no + 1].low === who.low))
  return joined ? null : mark(at, at, [';', ', and'], 'Two sentences are not parted by a comma alone.')
}

/** Whether words are a clause of their own: with a subject and a verb, and nothing that hangs on the next one. */
function isClause(words: Word[]): boolean {
  const place = words.findIndex(isFiniteVerb)
  if (place < 1 || words.length < 3 || place === words.length - 1) return false
  const opening = words.slice(0, place), rest = words.slice(place + 1)
  if (has(words, '" “ ” : ; ?') || has(opening, THEN) || has(rest, ',')) return false
  // "I think that if he comes"
  if (rest.some((word, no) => is(word, 'if when although because since while')
    && is(words[place + no], 'that and but think believe know'))) return false
  if (!opening.some(word => word.tag === 'PRP' || isNoun(word) || is(word, 'there this that'))) return false
  // "The summer I was eleven, I left the gate open."
  if (has(words.slice(1, 3), 'summer winter spring autumn year day night morning week time moment') && words[place - 1].tag === 'PRP' && place < 4) return false
  // "The last time I saw him, he was ill."
  return !has(words.slice(0, 4), 'time moment day year night') || is(words[place], 'is was') || words[0].tag === 'PRP'
}

export const BEGINNERS_COMMAS = rules(
  ['ENGLISH_AFTER', afterAlone],
  ['ENGLISH_COMMA_THAT', commaThat],
  ['ENGLISH_COMMA_SPLICE', spliced],
)
