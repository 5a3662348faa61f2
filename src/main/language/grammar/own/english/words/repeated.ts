import { mark, rules, type Rule } from '../reading/marks'
import { ends, has, is, isDeterminer, isNoun, isSmall, isVerb, may, set, SUBJECTS, tagged, type Word } from '../reading/words'

// A word that was written twice: "She opened the the door."

const SMALL = set(`
  could would not did think if so the a an of in on at to for with from by into was were is are had has he she it they his her
  my their that this be as we i you`)
/** "She had left a light on in the in the kitchen." */
const twoWords: Rule = ({ words }, at) => {
  const one = words[at], two = words[at + 1], three = words[at + 2], four = words[at + 3]
  if (one.low !== three.low || two.low !== four.low || one.low === two.low || !is(one, SMALL) || !is(two, SMALL)) return
  // "What he was he was by luck", "as he is he is"
  if (is(one, 'he she it they we i you that this')
    && is(two, 'was were is are had has')
    && is(words[at - 1], 'what as that all where who ,')) return
  return mark(at, at + 3, `${one.text} ${two.text}`, 'These words stand here twice.')
}

/** "She turned the light on on the landing." */
const SWITCHED = set(`
  turn turns turned turning switch switched put had have has kept left leave light lights coat lamp came went was let`)
/** Words that English itself says twice. */
const TWICE = set(`
  etc duh had that very so no yes oh ah ha ho he hee bye night knock blah bla yada yeah hey now there well come please many
  much more long far really too over on in out up down round la da na boo tut chop tick tock ding dong beep honk drip wait go
  run look listen never ever all help holy click clack clap hear dear why what who ho hum ho wow ow poor big little old tiny
  quick hush shh hush deep woof meow quack tap bang boom crunch thump step pretty`)
const WORDS = set(`
  the a an of and to for with at from by as or but if than my your their our its this these those i he she we they me him us
  them am are were be been has have can could will would shall should may might must not into onto upon about because which
  when where how some any every each`)
/** Those that may stand twice only where a clause ends between them: "what it is is", "gave her her book". */
const BETWEEN = set('is was her his it you do did does one')
/** "She opened the the door." */
const repeated: Rule = ({ words }, at) => {
  const before = words[at - 1], first = words[at], second = words[at + 1], next = words[at + 2]
  if (first.low !== second.low || !/^\p{L}/u.test(first.low) || !second.space) return
  if (first.low.length === 1 && !is(first, 'a i')) return
  // "The man she loved loved his mother", "He told him him and his brother were finished", "My my, what have we here?"
  if (may(second, 'VBD VBZ') && is(before, SUBJECTS) && isNoun(words[at - 2])) return
  if (first.low === 'him' && next.low === 'and') return
  // "not dead dead": the real thing is meant.
  if (ends(next) && has(words.slice(Math.max(0, at - 2), at), "not n't") && tagged(first, 'JJ NN VBN')) return
  const surely = mayStand(words, at)
  if (is(first, TWICE) && !surely) return
  if (next.low === first.low || before.low === first.low || next.low === '-' || before.low === '-') return
  if (first.low === 'my' && is(next, ', ! . ?')) return
  const right = mark(at, at + 1, first.text, `“${first.text}” stands here twice.`)
  if (surely || is(first, WORDS) || is(first, 'it you his')) return right
  if (is(first, 'is was')) return is(before, 'that this it there what all') || has(words.slice(0, at), 'what all') ? null : right
  if (is(first, BETWEEN)) return
  // A name or an exclamation can be said twice; a plain word of a narrator hardly.
  if (first.text !== second.text || !isSmall(first) || first.spoken || first.low.length < 3) return
  return may(first, 'NN NNS VB VBD VBZ VBN VBG IN JJ RB DT') ? right : null
}

/** Whether a word that English says twice at times stands here where it cannot. */
function mayStand(words: Word[], at: number): boolean {
  const before = words[at - 1], word = words[at], next = words[at + 2]
  if (word.low === 'he') return !is(next, 'EDGE . , ! ?') && !is(before, 'EDGE . , ! ? “ "')
  if (word.low === 'in' && before.tag !== 'NNP') {
    if (!isVerb(before)) return true
    if (before.tag === 'VBN' && !is(before, 'come gone moved brought let taken settled dropped called turned')) return true
  }
  return is(word, 'on in over up out')
    && (isNoun(before) && before.tag !== 'NNP' || is(before, 'is was are were be it him them'))
    && isDeterminer(next)
    && !has(words.slice(at - 5, at), SWITCHED)
}

/** Two articles in a row, of which one is left over: "the a house". */
const twoArticles: Rule = ({ words }, at) => {
  const first = words[at], second = words[at + 1]
  const pair = `${first.text.toLowerCase()} ${second.text}`
  if (!/^(?:the|an?|my|your|his|our|their|its) (?:the|an?|my|your|our|their|its)$/.test(pair)) return
  if (first.low === second.low || is(words[at + 2], 'EDGE . , ; ) -')) return
  // "His the better face, hers the first house"
  if (first.low === 'his' && tagged(words[at + 2], 'JJR JJS VBN')) return
  if (first.low === 'his' && is(words[at + 2], 'first last only fault greater way day minute moment')) return
  if (second.low === 'a' && !words[at + 2].space || is(first, 'your its')) return
  if (first.low === 'an' && second.low === 'a' && isNoun(words[at - 1])) return
  return mark(at, at + 1, is(first, 'a an') && is(second, 'a an') ? [second.text] : [second.text, first.text],
    'One of these two words is left over.')
}

export const REPEATED = rules(['ENGLISH_REPEATED', twoWords, repeated, twoArticles])
