/*
 * Seven rules look at the words around one position and return either nothing or a mark: a span of
 * words, the text to put there and the reason. They share no state and stand in no need of one
 * another; what they share is the way they work. Fixed places around the position are tested
 * first, then skip runs over a noun phrase of unknown length, and the words behind it decide
 * whether the phrase is really over. The new text is put together from the words found, so a mark
 * mostly swaps two neighbouring groups.
 */
import { mark, rules, type Rule } from '../reading/marks'
import { ends, is, isDeterminer, isNoun, isVerb, set, skip, SUBJECTS, tagged, textOf } from '../reading/words'

// Words in an order that other languages have: "he eats always pizza", "a city very beautiful", "I like very much music".

/** "I like very much music" */
const liked: Rule = ({ words }, at) => {
  const verb = words[at], very = words[at + 1], much = words[at + 2]
  if (!is(verb, 'like likes liked love loves loved enjoy enjoys enjoyed') || very.low !== 'very' || much.low !== 'much') return
  const end = skip(words, at + 3, 'DT PRP$ JJ NN NNS NNP')
  if (end === at + 3 || !isNoun(words[end - 1])) return
  return mark(at + 1, end - 1, `${textOf(words, at + 3, end - 1)} very much`, 'What is liked stands directly behind the verb.')
}

const TAKING = set(`
  buy bought eat ate drink drank meet met see saw visit visited find found cook cooked play played learn learned learnt read
  watch watched take took show showed write wrote`)
/** "He bought last year a big house", "we drank together tea" */
const timeBetween: Rule = ({ words }, at) => {
  const before = words[at - 1], verb = words[at], one = words[at + 1], two = words[at + 2]
  if (!is(verb, TAKING) || verb.spoken || !tagged(verb, 'VB VBD VBP VBZ') || !tagged(before, 'PRP MD NN NNS RB TO')) return
  const last = one.low === 'last' && is(two, 'week month year summer winter weekend monday friday saturday sunday')
  if (!last && !is(one, 'there yesterday together')) return
  // “last year” takes up two words and “yesterday” one, so the object starts three or two places
  // behind the verb.
  const from = last ? at + 3 : at + 2
  const end = skip(words, from, 'DT PRP$ CD JJ NN NNS')
  if (end === from || !isNoun(words[end - 1]) || is(words[from], 'that this these those')) return
  // The object has to be over here. In “when we eat together children laugh” a verb follows, so
  // “children” is its subject and must stay where it is.
  if (!ends(words[end]) && !tagged(words[end], 'IN CC')) return
  return mark(at + 1, end - 1, `${textOf(words, from, end - 1)} ${textOf(words, at + 1, from - 1)}`,
    'What the verb is about stands directly behind it.')
}

/** "I and my friends went" */
const meFirst: Rule = ({ words }, at) => {
  const before = words[at - 1], one = words[at], and = words[at + 1], mine = words[at + 2], noun = words[at + 3]
  const verb = words[at + 4]
  if (one.low !== 'i' || and.low !== 'and' || mine.low !== 'my' || one.spoken) return
  // The noun needs a verb behind it and the start of a clause, or one of these few words, before
  // it. That keeps the rule to subjects.
  if (!isNoun(noun) || !isVerb(verb) || !is(before, 'EDGE , because when yesterday and so')) return
  return mark(at, at + 3, `my ${noun.text} and I`, 'Who speaks names himself last.')
}

const SPLIT: Record<string, ReadonlySet<string>> = {
  up: set(`
    look pick wake give turn take make put set bring call cheer clean fill use wash looked picked woke gave turned took made
    put brought called looking picking waking giving`),
  off: set('turn take switch put turned took switched taking turning cut'),
  on: set('try switch turn tried switched turned trying'),
  out: set('take throw find try point carry took threw found tried taking throwing figure work print'),
  away: set('throw give take put threw gave took throwing'),
  back: set('give bring take send gave brought took sent giving bringing'),
  down: set('write put turn wrote writing'),
}
/** "Look up it in the dictionary." */
const phrasal: Rule = ({ words }, at) => {
  const before = words[at - 1], verb = words[at], up = words[at + 1], it = words[at + 2], next = words[at + 3]
  // The own-key test comes first because a word such as “constructor” would otherwise reach a
  // member every object inherits, which has no has method, and the rule would throw.
  if (!Object.hasOwn(SPLIT, up.low) || !SPLIT[up.low].has(verb.low)) return
  // “her” can also belong to a noun, as in “look up her number”. The test of the next word below
  // keeps that apart, since “number” neither ends the sentence nor stands in CONTINUING.
  if (!is(it, 'it them') && !(up.low === 'up' && is(it, 'him me her'))) return
  if (!tagged(before, 'EDGE TO MD PRP NN NNS NNP CC VBP VBD')) return
  if (!ends(next) && !is(next, CONTINUING)) return
  return mark(at + 1, at + 2, `${it.text} ${up.text}`, `“${it.text}” stands directly behind the verb.`)
}
const CONTINUING = set(`
  in at on before after when because and with every for from again quickly immediately yesterday`)

/** "I met there many people" */
const there: Rule = ({ words }, at) => {
  const who = words[at - 1], verb = words[at], there = words[at + 1], next = words[at + 2]
  if (there.low !== 'there' || !is(who, SUBJECTS)) return
  if (!is(verb, 'met bought showed ate visited learned learnt')) return
  // The end of the object is not searched for, so “there” is dropped and not set behind it: “met
  // there many” becomes “met many”.
  if (!is(next, 'a an the my many some') && !/^\d+$/.test(next.low)) return
  return mark(at, at + 1, verb.text, '“There” stands behind what the verb is about.')
}

/** "We eat always pizza", "I like also reading" */
const often: Rule = ({ words }, at) => {
  const who = words[at - 1], verb = words[at], often = words[at + 1], next = words[at + 2]
  if (!is(often, 'always usually often never sometimes also still already rarely suddenly immediately')) return
  if (verb.spoken || !isVerb(verb) || tagged(verb, 'VBN VBG')) return
  // Behind a noun the rule asks for more than behind a pronoun: “we eat always pizza” goes on, “my
  // brother eats always pizza” stops here, and “my brother eats always a pizza” goes on.
  if (!is(who, SUBJECTS) && !isNoun(who) || isNoun(who) && !isDeterminer(next)) return
  if (is(verb, "am is are was were 'm 're 's had do does did 've 'd be been")) return
  // "He has always a problem", but "he has always been"
  const having = isDeterminer(next) || next.tag === 'NNS' && is(often, 'also always still')
  // “have” counts only as a main verb, which the determiner or plural noun behind the adverb
  // shows. “that” may open a clause instead of an object.
  if (is(verb, 'have has') && !having || next.low === 'that') return
  const language = next.tag === 'NNP' && is(verb, 'speak speaks learn learns study studies')
  if (!tagged(next, 'DT PRP$ NN NNS VBG') && !language) return
  if (next.tag === 'VBG' && !is(verb, 'like likes love loves enjoy enjoys')) return
  return mark(at, at + 1, `${often.low} ${verb.text}`, `“${often.text}” stands in front of the verb.`)
}

/** "Gramado is a city very beautiful", "a lady very nice lent me" */
const trailing: Rule = ({ words }, at) => {
  const a = words[at], noun = words[at + 1], very = words[at + 2], adjective = words[at + 3], next = words[at + 4]
  if (!is(a, 'a an') || noun.tag !== 'NN' || very.low !== 'very' || adjective.tag !== 'JJ' || a.spoken) return
  if (!ends(next) && !tagged(next, 'VBD VBZ VBP IN CC MD')) return
  // The article is written anew because “very” now follows it: “an island very beautiful” becomes
  // “a very beautiful island”.
  return mark(at, at + 3, `a ${very.low} ${adjective.low} ${noun.low}`, 'What something is like stands in front of the noun.')
}

export const ORDER = rules(['ENGLISH_ORDER', liked, timeBetween, meFirst, phrasal, there, often, trailing])
