import { FIRST } from '../reading/line'
import { mark, rules, type Rule } from '../reading/marks'
import { ends, has, is, isDeterminer, isEdge, isFiniteVerb, isNoun, set, SUBJECTS, tagged } from '../reading/words'

// Commas and sentences: "He is tall, he has blue eyes."

/** "After we went home." as a sentence of its own */
const afterAlone: Rule = ({ words }, at) => {
  if (words[at].low !== 'after' || !isEdge(words[at - 1]) || !is(words[at + 1], SUBJECTS)) return
  if (has(words, ', ; : ?') || words.filter(isFiniteVerb).length !== 1) return
  return mark(at, at, 'after that,', '“After” alone leads a clause and no sentence.')
}

/** "A policeman, that talked about bees", "so nervous, that I forgot it" */
const commaThat: Rule = ({ words }, at) => {
  const [before, comma, that, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (comma.low !== ',' || that.low !== 'that') return
  const so = words[at - 2].low === 'so' && tagged(before, 'JJ RB')
  if (!so && !(isNoun(before) && tagged(next, 'VBZ VBD') && !is(next, "'s is"))) return
  return mark(at - 1, at + 1, so ? `${before.text} that` : [`${before.text} that`, `${before.text}, which`],
    'No comma stands in front of “that”.')
}

const THEN = set(`
  if when because although though while since after before until where as whenever unless once whether however both either`)
/** Verbs of a clause that stands between commas. */
const PARENTHETIC = set('say said think thought know knew mean guess promise believe suppose tell mind used am could do can')
/** "He is tall, he has blue eyes." */
const spliced: Rule = ({ words }, at) => {
  const comma = words[at]
  if (comma.low !== ',') return
  const start = FIRST
  const left = words.slice(start, at)
  const who = words[at + 1]
  const place = isDeterminer(who) && isNoun(words[at + 2]) ? at + 3 : at + 2
  const verb = words[is(words[place], 'also always never often really still just only even usually') ? place + 1 : place]
  const subject = is(who, SUBJECTS) || is(who, 'it there you') || place === at + 3 && !is(who, 'every each no')
  if (!subject || !isFiniteVerb(verb)) return
  // A clause must be over: it has its own subject and verb, and nothing that hangs on the next one.
  const led = left.findIndex(isFiniteVerb)
  if (led < 1 || left.length < 3) return
  if (left.some((word, no) =>
    no > led && is(word, 'if when although because since while') && is(left[no - 1], 'that and but think believe know'))) return
  if (left.some((word, no) => is(word, THEN) && no < led || word.low === ',' && no > led || is(word, '" “ ” : ; ?'))) return
  if (has(left, '"')) return
  if (!left.slice(0, led).some(word => word.tag === 'PRP' || isNoun(word) || is(word, 'there this that'))) return
  if (is(left[led], 'say says said think thinks thought know knows guess hope believe means') && left.length === led + 1) return
  // "The last time I saw him, he was ill."
  if (has(left.slice(0, 4), 'time moment day year night') && !is(left[led], 'is was') && left[0].tag !== 'PRP') return
  // "I don't want this, I want that."
  if (left.some(({ low }) => low === who.low) && has(left, "n't not")) return
  if (left[led].low === verb.low && left[led - 1].low === who.low) return
  if (ends(words[words.indexOf(verb) + 1])) return
  // "It was, he used to say, a pity."
  if (is(verb, PARENTHETIC) && has(words.slice(at + 2, at + 9), ',')) return
  if (is(verb, 'do promise guess mean suppose') || led === left.length - 1) return
  if (words.slice(at + 2).some(({ low }, no, all) => low === 'and' && all[no + 1]?.low === who.low)) return
  // "It is small, the coffee is good, and we like it."
  if (has(words, '?') || words.some(({ low }, no) => no > at && low === ',' && is(words[no + 1], 'and or'))) return
  return mark(at, at, [';', ', and'], 'Two sentences are not parted by a comma alone.')
}

export const BEGINNERS_COMMAS = rules(
  ['ENGLISH_AFTER', afterAlone],
  ['ENGLISH_COMMA_THAT', commaThat],
  ['ENGLISH_COMMA_SPLICE', spliced],
)
