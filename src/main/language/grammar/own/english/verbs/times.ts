/*
 * Finds sentences whose tense clashes with a condition or a time named in them, and offers the
 * form that fits. Each rule is asked about one word position, tests the words around it, and gives
 * back either a mark with a replacement or nothing. The rule for times that are over first
 * measures the time expression, then looks for the clause's verb behind it or in front of it, and
 * leaves most rewriting to one shared helper. Doubtful sentences are let pass, so most conditions
 * here are reasons to keep silent.
 */
import { pastOf, presentOf, simpleOf } from '../reading/forms'
import { FIRST, type Line } from '../reading/line'
import { inForm, learned, mark, rules, type Mark, type Rule } from '../reading/marks'
import { COUNTED } from '../reading/nouns'
import { pastAdverbs } from '../reading/phrases'
import { ahead, AUXILIARY, back, ends, has, is, isEdge, isSmall, isVerb, may, set, SUBJECTS, tagged, type Word } from '../reading/words'

// A time or a condition and the tense that does not go with it: "Yesterday I go", "I am living here since 2010".

/** "If I will have time, I will call you." */
const willBehindIf: Rule = (line, at) => {
  const { words } = line
  const word = words[at], who = words[at + 1], will = words[at + 2], verb = words[at + 3]
  if (word.low !== 'if' || at !== FIRST || will.low !== 'will' || !is(who, 'i he she it we they')) return
  // A second “will”, “'ll” or “can” further on shows that the result is told there, so the first
  // “will” belongs to the condition. In the example “will have” becomes just “have”.
  if (verb.tag !== 'VB' || !has(words.slice(at + 4), "will 'll can")) return
  return mark(at + 2, at + 3, presentOf(line, verb, who), 'Behind “if” stands the present.')
}

/** "If I were rich, I will travel." */
const willBehindWere: Rule = ({ words }, at) => {
  if (words[at].low !== 'if' || at !== FIRST || words[at + 2].low !== 'were') return
  const comma = ahead(words, at + 1, ',')
  if (isEdge(words[comma]) || words[comma + 1].tag !== 'PRP' || words[comma + 2].low !== 'will') return
  return mark(comma + 2, comma + 2, 'would', 'What is only imagined “would” be.')
}

const STATES = set('knowing wanting liking needing owning belonging believing understanding preferring seeming containing')
const LASTING = set(`
  last yesterday childhood monday tuesday wednesday thursday friday saturday sunday january february march april june july
  august september october november december then birth my his her the`)
/** What one may be having: "having a party". */
const HAD = set(`
  baby babys party partys dream dreams headache headaches accident accidents problem problems idea ideas meeting meetings
  child childs wedding weddings question questions`)
/** "She is knowing the answer", "he is having a car" */
const owning: Rule = (line, at) => {
  const { words } = line
  const who = words[at - 1], be = words[at], verb = words[at + 1], next = words[at + 2]
  if (!is(be, BE) || !is(who, SUBJECTS) && who.low !== 'it') return
  const many = is(who, 'i we they')
  // At the end of a phrase the verb has no object, so “she is knowing.” is left alone.
  if (is(verb, STATES) && verb.tag === 'VBG' && !ends(next)) {
    return mark(at, at + 1, line.form(verb, many ? 'VBP' : 'VBZ'),
      `“${verb.text}” is no doing and stands in the simple form.`)
  }
  if (verb.low !== 'having' || !is(next, 'a an two three many')) return
  const noun = words[at + 3].tag === 'JJ' ? words[at + 4] : words[at + 3]
  // The plural s is taken off for COUNTED, so “cars” is looked up as “car”, but HAD gets the word
  // as it stands and therefore lists both numbers.
  if (!COUNTED.has(noun.low.replace(/s$/, '')) || is(noun, HAD)) return
  return mark(at, at + 1, many ? 'have' : 'has', 'What someone owns stands in the simple form.')
}
const BE = set("am is are 'm 're 's")

/** "I am living here since 2010" */
const stillLasting: Rule = ({ words }, at) => {
  const who = words[at - 1], be = words[at], verb = words[at + 1]
  if (!is(be, BE) || !is(who, SUBJECTS) && who.low !== 'it' || verb.tag !== 'VBG') return
  const since = ahead(words, at + 2, 'since')
  // At most four words may stand between the verb and “since”; a verb or an end among them would
  // tie “since” to something else.
  if (isEdge(words[since]) || since > at + 6) return
  if (words.slice(at + 2, since).some(word => ends(word) || isVerb(word))) return
  const time = words[since + 1]
  // A number settles it. Otherwise a verb within four words means “since” opens a clause: “since
  // my childhood” passes, “since the bus was late” does not.
  if (time.tag !== 'CD' && (!is(time, LASTING) || words.slice(since + 1, since + 5).some(isVerb))) return
  const have = is(who, 'i we they') ? 'have' : 'has'
  const short = have === 'have' ? "'ve" : "'s"
  // Only the form of “be” is replaced and the -ing verb stays: “am living” becomes “have been
  // living”, “'m living” becomes “'ve been living”.
  return mark(at, at, `${be.low.startsWith("'") ? short : have} been`,
    'What began in the past and goes on is told with “have been”.')
}

const SPANS = set(`
  second seconds minute minutes hour hours day days night nights week weeks month months year years decade decades century
  centuries moment moments while`)
/** Where a time that is over ends: "yesterday morning", "last week", "two years ago"; 0 where none begins. */
function timeEnd(words: Word[], at: number): number {
  const before = words[at - 1], one = words[at], two = words[at + 1]
  if (one.low === 'yesterday' && !/^['’]/.test(two.low)) return is(two, 'morning evening afternoon night') ? at + 1 : at
  // With an article or owner in front, as in “the last week”, the span may still be running, so it
  // does not count as over.
  if (one.low === 'last' && is(two, SEASONS) && !is(before, "the at her his my our their 's")) return at + 1
  if (!tagged(one, 'CD DT JJ')) return 0
  for (let place = at; place < at + 4; place++) {
    // The first span word decides. For “two years ago” it is found at `at + 1`, and the end is `at
    // + 2`; “two years” without “ago” gives 0.
    if (is(words[place], SPANS)) return words[place + 1].low === 'ago' ? place + 1 : 0
  }
  return 0
}
const SEASONS = set(`
  night week month year summer winter spring autumn fall monday tuesday wednesday thursday friday saturday sunday weekend`)

/** "Yesterday I go", "I have seen him yesterday" */
const timeOver: Rule = (line, at) => {
  const { words } = line
  const end = timeEnd(words, at)
  if (!end || words[at].spoken) return
  const says = `What happened ${words.slice(at, end + 1).map(({ low }) => low).join(' ')} stands in the past tense.`
  const outer = words[at - 2], before = words[at - 1], next = words[end + 1]
  if (isEdge(before) || is(before, 'and but ,') && isEdge(outer)) return told(line, next.low === ',' ? end + 2 : end + 1, says)
  // Behind the verb: nothing else may stand in the sentence that could hold the time.
  if (!ends(next) && !is(next, 'on at in with and but when because from near')) return
  const start = back(words, at - 1, CLAUSE_STARTS)
  if (is(words[start], 'who which what where how since from until than of as that')) return
  // “Have” counts only right behind its subject and with no helper verb before that, so “did he
  // have” is not taken for a perfect.
  const have = words.findIndex((word, place) => place > start && place < at
    && is(word, "have has 've")
    && !is(words[place - 2], AUXILIARY)
    && (is(words[place - 1], SUBJECTS) || words[place - 1].low === 'it'))
  if (have > 0) {
    const who = words[have - 1], verb = words[have + 1]
    const perfect = pastAdverbs(words, have + 1) === have + 1 && verb.tag === 'VBN' && may(verb, 'VBN')
    // Another verb before the time could be the one it belongs to, so the perfect is then left as
    // it is.
    if (!perfect || words.slice(have + 2, at).some(isVerb)) return
    return mark(have, have + 1, simpleOf(line, who, verb), says)
  }
  const verbs = words.slice(start + 1, at).filter((word, no) => (isVerb(word) || word.tag === 'MD') && words[start + no].low !== 'to')
  return verbs.length === 1 ? told(line, start + 1, says) : null
}
const CLAUSE_STARTS = set(`
  . ; : ! ? , “ ” " ( ) that who which because when if and but what where how since from until than of as`)

/** A subject at a place and its verb, which must stand in the past. */
function told(line: Line, at: number, says: string): Mark | null {
  const { words } = line
  const place = pastAdverbs(words, at + 1)
  const who = words[at], verb = words[place], next = words[place + 1]
  if (!is(who, SUBJECTS) && who.low !== 'it') return null
  // A form that may already be past, such as “put”, is not touched.
  if (!tagged(verb, 'VB VBP VBZ') || !may(verb, 'VBP VBZ') || may(verb, 'VBD')) return null
  if (verb.low.startsWith("'") || !isSmall(verb)) return null
  if (is(verb, 'have has')) {
    // A perfect is replaced as a whole, “has seen” by “saw”; changing “has” alone would give “had
    // seen”.
    if (next.tag === 'VBN' && may(next, 'VBN')) return mark(place, place + 1, simpleOf(line, who, next), says)
    if (tagged(next, 'VBN RB')) return null
  }
  // Such verbs often tell what the speaker thinks now about something past. The pattern is open at
  // its end, so “knows” and “thinks” are passed over too.
  if (/^(?:know|think|believe|remember|hear|guess|hope|say|understand|wonder|mean|see|suppose|feel)/.test(verb.low)) return null
  return inForm(line, place, pastOf(line, verb), says)
}

/**
 * The two “if” rules cannot both match, since one wants “were” and the other “will” at the same
 * place.
 */
export const TIMES = rules(
  ['ENGLISH_IF', willBehindWere, willBehindIf],
  ['ENGLISH_LASTING', owning, stillLasting],
  ['ENGLISH_PAST', learned(timeOver)],
)
