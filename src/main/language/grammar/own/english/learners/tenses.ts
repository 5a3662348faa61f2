/*
 * Finds verbs whose tense clashes with a condition, a reporting verb or a time named in the same
 * sentence, and proposes the fitting form. A rule is handed a line and a position, tests the word
 * there first, then its neighbours, and gives back a mark over a span of words with replacement
 * and reason, or nothing. `past` is shared by the rules for finished times and tells them where
 * such a time ends. Neighbours are read at fixed distances without bounds checks, so the line must
 * hold word objects beyond its last real word. The rules keep no state between calls.
 */
import { pastOf, presentOf, simpleOf } from '../reading/forms'
import { FIRST } from '../reading/line'
import { inForm, mark, REPORTED_PAST, rules, SIMPLE_PAST, type Rule } from '../reading/marks'
import { beforeAdverbs } from '../reading/phrases'
import { ahead, ends, has, is, isEdge, isNoun, isPresent, isSmall, isVerb, may, PERSONS, set, skip, SUBJECTS, tagged, type Word } from '../reading/words'

// A time that is said, and the tense that does not go with it: "he has bought it two years ago", "I live here since March".

/** "When I will finish my studies, I will look for a job" */
const future: Rule = (line, at) => {
  const { words } = line
  const when = words[at], who = words[at + 1], will = words[at + 2], verb = words[at + 3]
  if (at !== FIRST || when.spoken || !is(when, 'when after before until')) return
  if (!is(who, PERSONS) || will.low !== 'will' || verb.tag !== 'VB') return
  const comma = ahead(words, at + 4, ',')
  if (isEdge(words[comma]) || !is(words[comma + 1], PERSONS) || !is(words[comma + 2], "will 'll can")) return
  return mark(at + 2, at + 3, presentOf(line, verb, who), `Behind “${when.text}” stands the present.`)
}

/** "If I would be rich, I would travel" */
const wouldBehindIf: Rule = (line, at) => {
  // Verbs such as “like”, “prefer” and “mind” are left out because “if you would like” is good
  // English. Three outcomes: “would be” becomes “were”; “would have known” becomes “had known”,
  // since the mark covers “would have” and leaves the participle standing; any other verb takes
  // its past, so “would buy” turns into “bought”. The main clause behind the comma must itself
  // hold “would”, “'d” or “could”.
  const { words } = line
  const first = words[at], who = words[at + 1], would = words[at + 2], verb = words[at + 3], next = words[at + 4]
  if (at !== FIRST || first.spoken || first.low !== 'if' || !is(who, PERSONS) || would.low !== 'would') return
  if (verb.tag !== 'VB' || is(verb, 'like prefer care rather mind just') || next.low === 'so') return
  const comma = ahead(words, at + 4, ',')
  if (isEdge(words[comma]) || !is(words[comma + 1], PERSONS) || !is(words[comma + 2], "would 'd could")) return
  const perfect = verb.low === 'have' && next.tag === 'VBN'
  return mark(at + 2, at + 3, perfect ? 'had' : verb.low === 'be' ? 'were' : line.form(verb, 'VBD'),
    'Behind “if” stands the past.')
}

/** "If I had more money, I will buy a house." */
const dreamt: Rule = ({ words }, at) => {
  const first = words[at], who = words[at + 1], had = words[at + 2], more = words[at + 3]
  if (at !== FIRST || first.low !== 'if' || first.spoken || !is(who, SUBJECTS)) return
  if (had.low !== 'were' && !(had.low === 'had' && is(more, 'a an more enough many much the'))) return
  const comma = ahead(words, at + 4, ',')
  if (isEdge(words[comma]) || !is(words[comma + 1], SUBJECTS) || words[comma + 2].low !== 'will') return
  return mark(comma + 2, comma + 2, 'would', 'What is only imagined “would” be.')
}

/** "He said that he can repair it." */
const reported: Rule = ({ words }, at) => {
  const before = words[at - 1], said = words[at], whom = words[at + 1]
  if (!is(said, 'said told thought promised knew hoped assured believed answered replied explained')) return
  if (said.spoken || !isVerb(said) || is(before, "be is are am rest has have 've")) return
  const that = is(whom, 'me us him her them you') ? at + 2 : at + 1
  const place = words[that].low === 'that' ? that + 2 : that + 1
  const who = words[place - 1], can = words[place], next = words[place + 1]
  if (!is(who, 'i he she we they it somebody someone') || can.tag !== 'MD') return
  if (next.low === 'always' || who.low === 'i' && can.low === 'can') return
  if (is(can, 'can will')) return mark(place, place, can.low === 'can' ? 'could' : 'would', REPORTED_PAST)
  if (!is(can, 'ca wo')) return
  return mark(place, place + 1, `${can.low === 'ca' ? 'could' : 'would'}${next.text}`, REPORTED_PAST)
}

/**
 * Names that make a finished time behind “last”, as in “last Monday”. `lasting` uses them too,
 * behind “since last”. Units that are counted stand in `SPANS`; “week”, “month” and “year” are in
 * both sets because “last week” and “two weeks ago” take different paths.
 */
const DAYS = set(`
  night week month year summer winter spring autumn monday tuesday wednesday thursday friday saturday sunday weekend january
  february march april may june july august september october november december`)
/**
 * Units that can follow a number, with singulars for “a year ago” and plurals for “two years ago”.
 */
const SPANS = set(`
  second seconds minute minutes hour hours day days night nights week weeks month months year years decade decades centuries`)
/** Where a time that is over ends: "two years ago", "yesterday", "last week", "in 2010"; 0 where none begins. */
function past(words: Word[], at: number): number {
  // The result is the index of the last word of the time: for “two years ago” it is `at + 2`, for
  // “last week” `at + 1`. Callers test it as true or false, so a real end must not lie at index 0.
  // “Yesterday's” gives 0, as it belongs to the noun behind it, and so does “since last week”,
  // where the word before changes the meaning. A year counts from 1500 to 2019 and not when a
  // dash, “and” or a comma follows, so “in 2010” passes and “in 2010 and” does not.
  const before = words[at - 1], one = words[at], two = words[at + 1], three = words[at + 2]
  if (one.low === 'yesterday') return is(two, 'morning evening afternoon night') ? at + 1 : /^['’]/.test(two.low) ? 0 : at
  const certain = is(before, "the at her his my our their 's since for until till from of by than")
  if (one.low === 'last' && is(two, DAYS) && !certain) return at + 1
  if (tagged(one, 'CD DT') && is(two, SPANS) && three.low === 'ago') return at + 2
  return one.low === 'in' && /^(?:1[5-9]\d\d|200\d|201\d)$/.test(two.low) && !is(three, '- – and ,') ? at + 1 : 0
}

/** What one may think now of a time that is over: "Last year, I think, …" */
const PLAIN = /^(?:know|think|believe|remember|hear|guess|hope|say|understand|wonder|mean|see|suppose|feel)/
/** "Last year my aunt come to visit us." */
const began: Rule = (line, at) => {
  // The time has to open the sentence. From behind it, and behind a comma if there is one, `skip`
  // runs over the words of the subject, within a limit of eight: in “Last year my aunt come” it
  // passes “my aunt” and stops at “come”. If it passes nothing there is no subject and no mark.
  // Words that can also be a past form, noun or adjective are left alone because the reading would
  // be doubtful. “Has bought” is passed over here, since `done` handles the perfect.
  const { words } = line
  const end = at === FIRST && !words[at].spoken ? past(words, at) : 0
  if (!end) return
  const from = words[end + 1].low === ',' ? end + 2 : end + 1
  const place = skip(words, from, 'PRP PRP$ DT NN NNS NNP NNPS JJ CC RB', from + 8)
  const who = words[place - 1], verb = words[place], next = words[place + 1]
  if (place === from || !isNoun(who) && !tagged(who, 'PRP RB')) return
  if (!tagged(verb, 'VB VBP VBZ') || !may(verb, 'VB VBZ') || may(verb, 'VBD NN JJ') || !isSmall(verb)) return
  if (PLAIN.test(verb.low) || is(verb, 'have has do does') && tagged(next, 'VBN RB VB')) return
  return inForm(line, place, pastOf(line, verb), SIMPLE_PAST)
}

/** "My brother has bought it two years ago." */
const done: Rule = (line, at) => {
  // A modal two words back means a question such as “could he have bought”, where “have” is right.
  // The loop steps over adverbs but halts at “never”, “already” and the like; the next test then
  // finds no participle and gives up, which keeps sentences where the perfect may be meant.
  // `right` marks from “have” to the participle and puts the adverbs back in front: “has quickly
  // bought” becomes “quickly bought”.
  const { words } = line
  const before = words[at - 2], have = words[at]
  if (!is(have, "have has 've") || have.spoken || before.tag === 'MD') return
  let place = at + 1
  while (words[place].tag === 'RB' && !is(words[place], "not n't never ever long since already")) place++
  const verb = words[place]
  if (verb.tag !== 'VBN' || !may(verb, 'VBN') || !isSmall(verb)) return
  const who = words[beforeAdverbs(words, at)]
  if (!is(who, SUBJECTS) && !is(who, 'it who') && !isNoun(who)) return
  const right = () => {
    const adverbs = words.slice(at + 1, place).map(({ text }) => text)
    return mark(at, place, [...adverbs, simpleOf(line, who, verb)].join(' '), SIMPLE_PAST)
  }
  // Looks for the time in up to eleven words behind the participle. In “has bought it two years
  // ago” it passes “it”, and at “two” `past` finds the end at “ago”. Another verb or a clause word
  // leaves the whole rule, since a time beyond it may belong to something else; this test must
  // come before `past`. A year with “in” counts only if the sentence ends right behind it.
  for (let step = place + 1; step < place + 12 && !ends(words[step]); step++) {
    if (isVerb(words[step]) || is(words[step], CLAUSE_STARTS)) return
    const end = past(words, step)
    if (end) return words[step].low === 'in' && !ends(words[end + 1]) ? null : right()
  }
  // "I was waiting when I have seen an accident"
  if (before.low === 'when' && has(words.slice(Math.max(0, at - 12), at), 'was were')) return right()
  // "Last Sunday we have sold", "One day I have lost it"
  const day = words[FIRST].low === 'one' && words[FIRST + 1].low === 'day'
  // “One day” is handled apart because `past` does not know it. Between the opening and “have”
  // only words that can form a subject may stand, so that both belong to one clause: in “Last
  // Sunday we have sold” just “we” is left between them, and “have sold” becomes “sold”.
  const end = day ? FIRST + 1 : past(words, FIRST)
  if (!end) return
  const from = words[end + 1].low === ',' ? end + 2 : end + 1
  return words.slice(from, at).every(word => tagged(word, 'PRP PRP$ DT NN NNS JJ RB')) ? right() : null
}
/**
 * Besides words that open a clause, this holds “since”, “until” and “by”, which can go with the
 * perfect: “has worked here since last year” must stop the search before “last year” is seen.
 * `done` stands above this constant, which works because the rule runs after the module has
 * loaded.
 */
const CLAUSE_STARTS = set(`
  that who which because when if and but what where how since from until than of as or by`)

/**
 * Words that name a starting point by themselves behind “since”. A number needs more: a year such
 * as 2010, or a unit behind it.
 */
const STARTS = set(`
  childhood birth yesterday then monday tuesday wednesday thursday friday saturday sunday january february march april may
  june july august september october november december primary kindergarten`)
/** "I live here since 2010", "we are friends since two years" */
const lasting: Rule = (line, at) => {
  const { words } = line
  const since = words[at], next = words[at + 1], after = words[at + 2]
  if (since.low !== 'since' || since.spoken) return
  const year = /^(?:19|20)\d\d$/.test(next.low)
  const time = next.tag === 'CD' && (year || is(after, SPANS))
    || is(next, 'last many several') && (is(after, DAYS) || is(after, SPANS))
    || is(next, STARTS)
    || is(next, 'i he she we') && after.low === 'was'
  if (!time) return
  let place = at - 1
  while (place > at - 9 && !tagged(words[place], 'EDGE VBZ VBP VBD VBN MD') && !is(words[place], ', ; : . ! ?')) place--
  const verb = words[place], behind = words[place + 1]
  if (!isPresent(verb) || !isSmall(verb) || verb.low === "'s") return
  if (is(verb, "have has 've do does") && tagged(behind, 'VBN VB RB')) return
  // "It is two years since he left."
  const who = words[beforeAdverbs(words, place)]
  if (!is(who, 'i he she we they you') && !isNoun(who) && !(who.low === 'there' && year)) return
  if (is(who, 'year years month months time day days week weeks hour hours')) return
  if (isNoun(who) && is(words[place + 2], SPANS)) return
  const have = verb.tag === 'VBZ' ? 'has' : 'have'
  const done = is(verb, "am is are 'm 're") ? 'been' : line.form(verb, 'VBN')
  return mark(place, place, `${have} ${done}`, 'What began in the past and goes on is told with “have”.')
}

/**
 * Rules under one key do not compete for the same words: `wouldBehindIf` wants “would” as the
 * third word and `dreamt` wants “had” or “were”, while `began` leaves “has” with a participle to
 * `done`. A new rule should keep such a border to its neighbours.
 */
export const LEARNERS_TENSES = rules(
  ['ENGLISH_IF', future, wouldBehindIf, dreamt],
  ['ENGLISH_PAST', reported, began, done],
  ['ENGLISH_LASTING', lasting],
)
