/*
 * Finds a stated time and checks whether the tense of a nearby verb goes with it, then offers the
 * form that does. Most of the work starts from a time that is over, located by a shared helper
 * that tells where it ends; other rules start from “since”, from a verb of saying, or from a
 * conjunction that opens the sentence. As soon as another verb or clause could own the time, a
 * rule gives up. Rules depend only on the line and place they are given.
 */
import { beforeAdverbs, SUBJECTS } from './clause'
import { ends, isNoun, isVerb, mark, may, type Line, type Rule, type Word } from './line'

// A time that is said, and the tense that does not go with it: "he has bought it two years ago", "I live here since March".

const SPANS = /^(?:seconds?|minutes?|hours?|days?|nights?|weeks?|months?|years?|decades?|centuries)$/
const DAYS = /^(?:night|week|month|year|summer|winter|spring|autumn|monday|tuesday|wednesday|thursday|friday|saturday|sunday|weekend|january|february|march|april|may|june|july|august|september|october|november|december)$/

/** Where a time that is over ends: "two years ago", "yesterday", "last week", "in 2010"; 0 where none begins. */
function past(words: Word[], at: number): number {
  // The result is the index of the last word of the time, not the one behind it, so callers add
  // one to go on. Places are greater than 0 in real use, which leaves 0 free for “none”.
  const [before, one, two, three] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  // “Yesterday's” only describes a noun, as in “yesterday's paper”, and so sets no time for the
  // verb.
  if (one.low === 'yesterday') return /^(?:morning|evening|afternoon|night)$/.test(two.low) ? at + 1 : /^['’]/.test(two.low) ? 0 : at
  if (one.low === 'last' && DAYS.test(two.low) && !/^(?:the|at|her|his|my|our|their|'s|since|for|until|till|from|of|by|than)$/.test(before.low)) return at + 1
  if (/^(?:CD|DT)$/.test(one.tag) && SPANS.test(two.low) && three.low === 'ago') return at + 2
  // Takes the years 1500 to 2019. A dash, comma or “and” behind the year means that a range or
  // list goes on, and then nothing is found.
  if (one.low === 'in' && /^(?:1[5-9]\d\d|200\d|201\d)$/.test(two.low) && !/^(?:-|–|and|,)$/.test(three.low)) return at + 1
  return 0
}

/**
 * The participle “been” does not tell the person, so the subject chooses: “we have been” gives
 * “were”, “he has been” gives “was”.
 */
const simple = (line: Line, who: Word, verb: Word): string => verb.low === 'been' ? /^(?:we|they|you)$/.test(who.low) || who.tag === 'NNS' ? 'were' : 'was' : verb.low === 'had' ? 'had' : line.form(verb, 'VBD', 'VBN')

/** "My brother has bought it two years ago." */
const done: Rule = (line, at) => {
  const { words } = line
  const have = words[at]
  if (!/^(?:have|has|'ve)$/.test(have.low) || have.spoken || words[at - 2].tag === 'MD') return
  let place = at + 1
  // Words like “never” and “already” are not stepped over. The walk stops on them, the check for a
  // participle then fails, and “has never bought” is left alone.
  while (words[place].tag === 'RB' && !/^(?:not|n't|never|ever|long|since|already)$/.test(words[place].low)) place++
  const verb = words[place]
  if (verb.tag !== 'VBN' || !may(verb, 'VBN') || verb.text !== verb.low) return
  const who = words[beforeAdverbs(words, at)]
  if (!SUBJECTS.has(who.low) && who.low !== 'it' && !isNoun(who) && who.low !== 'who') return
  const says = 'What happened at a time that is over stands in the simple past.'
  // Builds the new text for everything from “have” to the participle, keeping the adverbs in
  // between: “has quickly bought” becomes “quickly bought”.
  const right = () => {
    const adverbs = words.slice(at + 1, place).map(({ text }) => text)
    return mark(at, place, [...adverbs, simple(line, who, verb)].join(' '), says)
  }
  // Looks at most 11 words past the participle. In “has bought it two years ago” the step reaches
  // “two”, where the time begins. A verb or a linking word met earlier means the time may belong
  // to another clause.
  for (let step = place + 1; step < place + 12 && !ends(words[step]) && words[step].low !== ','; step++) {
    if (isVerb(words[step]) || /^(?:that|who|which|because|when|if|and|but|what|where|how|since|from|until|than|of|as|or|by)$/.test(words[step].low)) return
    const end = past(words, step)
    // A year must close the sentence to count, as “in 2010” followed by more words may belong to
    // those words.
    if (end) return words[step].low === 'in' && !ends(words[end + 1]) ? null : right()
  }
  // "I was waiting when I have seen an accident"
  if (words[at - 2].low === 'when' && words.slice(Math.max(0, at - 12), at).some(({ low }) => /^(?:was|were)$/.test(low))) return right()
  // "Last Sunday we have sold"
  const first = words.findIndex(({ low }) => low !== '')
  // Here the time opens the sentence. Between it and “have” only the words of a subject may stand,
  // and a comma only directly behind the time: “Last Sunday, we have sold”.
  const end = words[first].low === 'one' && words[first + 1].low === 'day' ? first + 1 : past(words, first)
  if (end && words.slice(end + 1, at).every((word, no) => /^(?:PRP\$?|DT|NNS?|JJ|RB)$/.test(word.tag) || word.low === ',' && no === 0)) return right()
  return null
}

/**
 * Words that date a beginning by themselves behind “since”, with no number or “last” needed.
 */
const STARTS = /^(?:childhood|birth|yesterday|then|monday|tuesday|wednesday|thursday|friday|saturday|sunday|january|february|march|april|may|june|july|august|september|october|november|december|primary|kindergarten)$/
/** "I live here since 2010", "we are friends since two years" */
const lasting: Rule = (line, at) => {
  const { words } = line
  const [since, next] = [words[at], words[at + 1]]
  if (since.low !== 'since' || since.spoken) return
  const time = next.tag === 'CD' && (SPANS.test(words[at + 2].low) || /^(?:19|20)\d\d$/.test(next.low)) || /^(?:last|many|several)$/.test(next.low) && (DAYS.test(words[at + 2].low) || SPANS.test(words[at + 2].low))
    || STARTS.test(next.low) || /^(?:i|he|she|we)$/.test(next.low) && words[at + 2].low === 'was'
  if (!time) return
  let place = at - 1
  // The nearest verb before “since” is taken as the main one, at most eight words back and not
  // across punctuation.
  while (place > at - 9 && words[place].low && !/^(?:VB[ZPDN]|MD)$/.test(words[place].tag) && !/^[,;:.!?]$/.test(words[place].low)) place--
  const main = words[place]
  // “Have” or “do” with another verb or an adverb behind it is an auxiliary, so the tense may be
  // right already. The short “'s” can be “is” or “has” and is left alone.
  if (!/^VB[ZP]$/.test(main.tag) || main.text !== main.low || /^(?:have|has|'ve|'s|do|does)$/.test(main.low) && /^(?:VBN|VB|RB)$/.test(words[place + 1].tag) || main.low === "'s") return
  const who = words[beforeAdverbs(words, place)]
  if (!/^(?:i|he|she|we|they|you)$/.test(who.low) && !isNoun(who) && !(who.low === 'there' && /^(?:19|20)\d\d$/.test(next.low)) || /^(?:years?|months?|time|days?|weeks?|hours?)$/.test(who.low)) return
  if (isNoun(who) && SPANS.test(words[place + 2].low)) return
  const have = main.tag === 'VBZ' ? 'has' : 'have'
  const be = /^(?:am|is|are|'m|'re)$/.test(main.low)
  return mark(place, place, be ? `${have} been` : [`${have} ${line.form(main, 'VBN')}`], 'What began in the past and goes on is told with “have”.')
}

/** "He said that he can repair it." */
const reported: Rule = ({ words }, at) => {
  const [said, that] = [words[at], words[at + 1]]
  // A form of “be” or “have” in front makes this a passive or a perfect, which does not fix the
  // report in the past.
  if (!/^(?:said|told|thought|promised|knew|hoped|assured|believed|answered|replied|explained)$/.test(said.low) || said.spoken || !isVerb(said) || /^(?:be|is|are|am|rest|has|have|'ve)$/.test(words[at - 1].low)) return
  // Steps over an optional listener and an optional “that”. For “said that he can” the subject is
  // two places on; for “told me that he can” it is three.
  const to = /^(?:me|us|him|her|them|you)$/.test(that.low) ? at + 2 : at + 1
  const place = words[to].low === 'that' ? to + 1 : to
  const [who, can] = [words[place], words[place + 1]]
  if (!/^(?:i|he|she|we|they|it|somebody|someone)$/.test(who.low) || !/^(?:can|will|ca|wo)$/.test(can.low) || can.tag !== 'MD') return
  if (words[place + 2].low === 'always' || who.low === 'i' && can.low === 'can') return
  // “Can't” and “won't” are split into two words, so the mark covers both and joins the new stem
  // to the old ending: “ca” and “n't” become “couldn't”.
  if (/^(?:ca|wo)$/.test(can.low)) return mark(place + 1, place + 2, can.low === 'ca' ? `could${words[place + 2].text}` : `would${words[place + 2].text}`, 'What was said in the past stands in the past as well.')
  return mark(place + 1, place + 1, can.low === 'can' ? 'could' : 'would', 'What was said in the past stands in the past as well.')
}

/**
 * Matches beginnings, not whole words: “thinks” is covered by “think”, and “seem” is held back as
 * well because of “see”.
 */
const PLAIN = /^(?:know|think|believe|remember|hear|guess|hope|say|understand|wonder|mean|see|suppose|feel)/
/** "Last year my aunt come to visit us." */
const began: Rule = (line, at) => {
  const { words } = line
  if (words[at - 1].low !== '' || words[at].spoken) return
  const end = past(words, at)
  if (!end) return
  let place = words[end + 1].low === ',' ? end + 2 : end + 1
  const first = place
  // Steps over the subject, at most eight words. In “Last year my aunt come” it passes “my aunt”
  // and stops at “come”.
  while (/^(?:PRP\$?|DT|NNP?S?|JJ|CC|RB)$/.test(words[place].tag) && place < first + 8) place++
  const [who, verb] = [words[place - 1], words[place]]
  // A word that could be a past form, noun or adjective proves nothing. “Have” and “do” are left
  // alone when they serve another verb.
  if (place === first || !/^VB[PZ]?$/.test(verb.tag) || !may(verb, 'VB VBZ') || may(verb, 'VBD NN JJ') || verb.text !== verb.low || PLAIN.test(verb.low) || /^(?:have|has|do|does)$/.test(verb.low) && /^(?:VBN|RB|VB)$/.test(words[place + 1].tag)
    || !isNoun(who) && who.tag !== 'PRP' && who.tag !== 'RB') return
  const form = verb.low === 'are' ? 'were' : /^(?:is|am)$/.test(verb.low) ? 'was' : line.form(verb, 'VBD')
  return form === verb.low ? null : mark(place, place, form, 'What happened at a time that is over stands in the simple past.')
}

/** "When I will finish my studies, I will look for a job", "if I would be rich, I would travel" */
const future: Rule = (line, at) => {
  const { words } = line
  const [when, who, will, verb] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (words[at - 1].low !== '' || when.spoken || !/^(?:i|you|he|she|we|they|it)$/.test(who.low) || verb.tag !== 'VB') return
  // The comma has to come after the first verb, and a pronoun with its own “will” or “would” must
  // follow it. Without that second half the sentence may be a question or a request.
  const comma = words.findIndex(({ low }, no) => no > at + 3 && low === ',')
  if (comma < 0 || !/^(?:i|you|he|she|we|they|it)$/.test(words[comma + 1].low)) return
  const one = /^(?:he|she|it)$/.test(who.low)
  if (will.low === 'will' && /^(?:when|after|before|until)$/.test(when.low) && /^(?:will|'ll|can)$/.test(words[comma + 2].low)) {
    const form = verb.low === 'be' ? who.low === 'i' ? 'am' : one ? 'is' : 'are' : verb.low === 'have' ? one ? 'has' : 'have' : one ? line.form(verb, 'VBZ') : verb.low
    return mark(at + 2, at + 3, form, `Behind “${when.text}” stands the present.`)
  }
  // Polite wishes such as “if you would like” or “if you would be so kind” are right as they are.
  if (will.low !== 'would' || when.low !== 'if' || !/^(?:would|'d|could)$/.test(words[comma + 2].low) || /^(?:like|prefer|care|rather|mind|just)$/.test(verb.low) || words[at + 4].low === 'so') return
  return verb.low === 'have' && words[at + 4].tag === 'VBN' ? mark(at + 2, at + 3, 'had', 'Behind “if” stands the past.') : mark(at + 2, at + 3, verb.low === 'be' ? 'were' : line.form(verb, 'VBD'), 'Behind “if” stands the past.')
}

/** "If I had more money, I will buy a house." */
const dreamt: Rule = ({ words }, at) => {
  const [who, had, more] = [words[at + 1], words[at + 2], words[at + 3]]
  // “Had” counts only with an amount or article behind it, so it is a possession and not the
  // auxiliary of “had gone”.
  if (words[at].low !== 'if' || words[at - 1].low !== '' || words[at].spoken || !SUBJECTS.has(who.low) || !(had.low === 'were' || had.low === 'had' && /^(?:a|an|more|enough|many|much|the)$/.test(more.low))) return
  const comma = words.findIndex(({ low }, no) => no > at + 3 && low === ',')
  return comma > 0 && SUBJECTS.has(words[comma + 1].low) && words[comma + 2].low === 'will' ? mark(comma + 2, comma + 2, 'would', 'What is only imagined “would” be.') : null
}

export const TIMES: [string, Rule][] = [['ENGLISH_IF', future], ['ENGLISH_IF', dreamt], ['ENGLISH_PAST', reported], ['ENGLISH_PAST', began], ['ENGLISH_PAST', done], ['ENGLISH_LASTING', lasting]]
