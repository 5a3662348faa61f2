import { pastOf } from '../reading/forms'
import { FIRST, type Line } from '../reading/line'
import { mark, rules, type Rule } from '../reading/marks'
import { beforeAdverbs } from '../reading/phrases'
import { ends, has, is, isEdge, isNoun, isPresent, isSmall, isVerb, may, PERSONS, set, SUBJECTS, tagged, type Word } from '../reading/words'

// A time that is said, and the tense that does not go with it: "he has bought it two years ago", "I live here since March".

/** "When I will finish my studies, I will look for a job", "if I would be rich, I would travel" */
const future: Rule = (line, at) => {
  const { words } = line
  const [when, who, will, verb] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (!isEdge(words[at - 1]) || when.spoken || !is(who, PERSONS) || verb.tag !== 'VB') return
  const comma = words.findIndex(({ low }, no) => no > at + 3 && low === ',')
  if (comma < 0 || !is(words[comma + 1], PERSONS)) return
  const one = is(who, 'he she it')
  if (will.low === 'will'
    && is(when, 'when after before until')
    && is(words[comma + 2], "will 'll can")) {
    const form = verb.low === 'be'
      ? who.low === 'i' ? 'am' : one ? 'is' : 'are'
      : verb.low === 'have' ? one ? 'has' : 'have' : one ? line.form(verb, 'VBZ') : verb.low
    return mark(at + 2, at + 3, form, `Behind “${when.text}” stands the present.`)
  }
  if (will.low !== 'would' || when.low !== 'if' || !is(words[comma + 2], "would 'd could")) return
  if (is(verb, 'like prefer care rather mind just') || words[at + 4].low === 'so') return
  return verb.low === 'have' && words[at + 4].tag === 'VBN'
    ? mark(at + 2, at + 3, 'had', 'Behind “if” stands the past.')
    : mark(at + 2, at + 3, verb.low === 'be' ? 'were' : line.form(verb, 'VBD'), 'Behind “if” stands the past.')
}

/** "If I had more money, I will buy a house." */
const dreamt: Rule = ({ words }, at) => {
  const [who, had, more] = [words[at + 1], words[at + 2], words[at + 3]]
  if (words[at].low !== 'if' || !isEdge(words[at - 1]) || words[at].spoken) return
  if (!is(who, SUBJECTS)) return
  if (!(had.low === 'were' || had.low === 'had' && is(more, 'a an more enough many much the'))) return
  const comma = words.findIndex(({ low }, no) => no > at + 3 && low === ',')
  if (!(comma > 0) || !is(words[comma + 1], SUBJECTS) || words[comma + 2].low !== 'will') return
  return mark(comma + 2, comma + 2, 'would', 'What is only imagined “would” be.')
}

/** "He said that he can repair it." */
const reported: Rule = ({ words }, at) => {
  const [said, that] = [words[at], words[at + 1]]
  if (!is(said, 'said told thought promised knew hoped assured believed answered replied explained')) return
  if (said.spoken || !isVerb(said) || is(words[at - 1], "be is are am rest has have 've")) return
  const to = is(that, 'me us him her them you') ? at + 2 : at + 1
  const place = words[to].low === 'that' ? to + 1 : to
  const [who, can] = [words[place], words[place + 1]]
  if (!is(who, 'i he she we they it somebody someone') || !is(can, 'can will ca wo') || can.tag !== 'MD') return
  if (words[place + 2].low === 'always' || who.low === 'i' && can.low === 'can') return
  if (is(can, 'ca wo')) {
    return mark(place + 1, place + 2, can.low === 'ca' ? `could${words[place + 2].text}` : `would${words[place + 2].text}`,
      'What was said in the past stands in the past as well.')
  }
  return mark(place + 1, place + 1, can.low === 'can' ? 'could' : 'would',
    'What was said in the past stands in the past as well.')
}

const DAYS = set(`
  night week month year summer winter spring autumn monday tuesday wednesday thursday friday saturday sunday weekend january
  february march april may june july august september october november december`)
const SPANS = set(`
  second seconds minute minutes hour hours day days night nights week weeks month months year years decade decades centuries`)
/** Where a time that is over ends: "two years ago", "yesterday", "last week", "in 2010"; 0 where none begins. */
function past(words: Word[], at: number): number {
  const [before, one, two, three] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (one.low === 'yesterday') return is(two, 'morning evening afternoon night') ? at + 1 : /^['’]/.test(two.low) ? 0 : at
  if (one.low === 'last' && is(two, DAYS) && !is(before, "the at her his my our their 's since for until till from of by than")) {
    return at + 1
  }
  if (tagged(one, 'CD DT') && is(two, SPANS) && three.low === 'ago') return at + 2
  if (one.low === 'in' && /^(?:1[5-9]\d\d|200\d|201\d)$/.test(two.low) && !is(three, '- – and ,')) return at + 1
  return 0
}

const PLAIN = /^(?:know|think|believe|remember|hear|guess|hope|say|understand|wonder|mean|see|suppose|feel)/
/** "Last year my aunt come to visit us." */
const began: Rule = (line, at) => {
  const { words } = line
  if (!isEdge(words[at - 1]) || words[at].spoken) return
  const end = past(words, at)
  if (!end) return
  let place = words[end + 1].low === ',' ? end + 2 : end + 1
  const first = place
  while (tagged(words[place], 'PRP PRP$ DT NN NNS NNP NNPS JJ CC RB') && place < first + 8) place++
  const [who, verb] = [words[place - 1], words[place]]
  if (place === first || !tagged(verb, 'VB VBP VBZ') || !may(verb, 'VB VBZ')) return
  if (may(verb, 'VBD NN JJ') || !isSmall(verb) || PLAIN.test(verb.low)) return
  if (is(verb, 'have has do does') && tagged(words[place + 1], 'VBN RB VB')) return
  if (!isNoun(who) && !tagged(who, 'PRP RB')) return
  const form = pastOf(line, verb)
  return form === verb.low ? null : mark(place, place, form, 'What happened at a time that is over stands in the simple past.')
}

const simple = (line: Line, who: Word, verb: Word): string => verb.low === 'been'
  ? is(who, 'we they you') || who.tag === 'NNS' ? 'were' : 'was'
  : verb.low === 'had' ? 'had' : line.form(verb, 'VBD', 'VBN')

/** "My brother has bought it two years ago." */
const done: Rule = (line, at) => {
  const { words } = line
  const have = words[at]
  if (!is(have, "have has 've") || have.spoken || words[at - 2].tag === 'MD') return
  let place = at + 1
  while (words[place].tag === 'RB' && !is(words[place], "not n't never ever long since already")) place++
  const verb = words[place]
  if (verb.tag !== 'VBN' || !may(verb, 'VBN') || !isSmall(verb)) return
  const who = words[beforeAdverbs(words, at)]
  if (!is(who, SUBJECTS) && who.low !== 'it' && !isNoun(who) && who.low !== 'who') return
  const says = 'What happened at a time that is over stands in the simple past.'
  const right = () => {
    const adverbs = words.slice(at + 1, place).map(({ text }) => text)
    return mark(at, place, [...adverbs, simple(line, who, verb)].join(' '), says)
  }
  for (let step = place + 1; step < place + 12 && !ends(words[step]) && words[step].low !== ','; step++) {
    if (isVerb(words[step])) return
    if (is(words[step], 'that who which because when if and but what where how since from until than of as or by')) return
    const end = past(words, step)
    if (end) return words[step].low === 'in' && !ends(words[end + 1]) ? null : right()
  }
  // "I was waiting when I have seen an accident"
  if (words[at - 2].low === 'when' && has(words.slice(Math.max(0, at - 12), at), 'was were')) return right()
  // "Last Sunday we have sold"
  const first = FIRST
  const end = words[first].low === 'one' && words[first + 1].low === 'day' ? first + 1 : past(words, first)
  if (end
    && words.slice(end + 1, at).every((word, no) =>
      tagged(word, 'PRP PRP$ DT NN NNS JJ RB') || word.low === ',' && no === 0)) {
    return right()
  }
  return null
}

const STARTS = set(`
  childhood birth yesterday then monday tuesday wednesday thursday friday saturday sunday january february march april may
  june july august september october november december primary kindergarten`)
/** "I live here since 2010", "we are friends since two years" */
const lasting: Rule = (line, at) => {
  const { words } = line
  const [since, next] = [words[at], words[at + 1]]
  if (since.low !== 'since' || since.spoken) return
  const time = next.tag === 'CD' && (is(words[at + 2], SPANS) || /^(?:19|20)\d\d$/.test(next.low))
    || is(next, 'last many several') && (is(words[at + 2], DAYS) || is(words[at + 2], SPANS))
    || is(next, STARTS)
    || is(next, 'i he she we') && words[at + 2].low === 'was'
  if (!time) return
  let place = at - 1
  while (place > at - 9
    && words[place].low
    && !tagged(words[place], 'VBZ VBP VBD VBN MD')
    && !is(words[place], ', ; : . ! ?')) place--
  const main = words[place]
  if (!isPresent(main) || !isSmall(main)) return
  if (is(main, "have has 've 's do does") && tagged(words[place + 1], 'VBN VB RB')) return
  if (main.low === "'s") return
  const who = words[beforeAdverbs(words, place)]
  if (!is(who, 'i he she we they you') && !isNoun(who) && !(who.low === 'there' && /^(?:19|20)\d\d$/.test(next.low))) return
  if (is(who, 'year years month months time day days week weeks hour hours')) return
  if (isNoun(who) && is(words[place + 2], SPANS)) return
  const have = main.tag === 'VBZ' ? 'has' : 'have'
  const be = is(main, "am is are 'm 're")
  return mark(place, place, be ? `${have} been` : [`${have} ${line.form(main, 'VBN')}`],
    'What began in the past and goes on is told with “have”.')
}

export const LEARNERS_TENSES = rules(
  ['ENGLISH_IF', future, dreamt],
  ['ENGLISH_PAST', reported, began, done],
  ['ENGLISH_LASTING', lasting],
)
