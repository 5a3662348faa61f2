import { pastOf } from '../reading/line'
import { learned, mark, rules, type Rule } from '../reading/marks'
import { COUNTED } from '../reading/nouns'
import { pastAdverbs } from '../reading/phrases'
import { AUXILIARY, back, ends, has, is, isEdge, isSmall, isVerb, may, set, SUBJECTS, tagged, type Word } from '../reading/words'

// A time or a condition and the tense that does not go with it: "Yesterday I go", "I am living here since 2010".

/** "If I will have time, I will call you." */
const willBehindIf: Rule = (line, at) => {
  const { words } = line
  const [before, word, who, will] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (word.low === 'if' && isEdge(before) && will.low === 'were') {
    const place = words.findIndex(({ low }, no) => no > at && low === ',')
    if (place > 0
      && words[place + 1].tag === 'PRP'
      && words[place + 2].low === 'will') return mark(place + 2, place + 2, 'would', 'What is only imagined “would” be.')
  }
  if (word.low !== 'if' || !isEdge(before) || will.low !== 'will' || !is(who, 'i he she it we they')) return
  const verb = words[at + 3]
  if (verb.tag !== 'VB' || !has(words.slice(at + 4), "will 'll can")) return
  const form = is(who, 'he she it') ? line.form(verb, 'VBZ') : verb.low
  return mark(at + 2, at + 3, verb.low === 'be' ? who.low === 'i' ? 'am' : is(who, 'we they') ? 'are' : 'is' : verb.low === 'have' && form !== 'have' ? 'has' : form, 'Behind “if” stands the present.')
}

const STATES = set('knowing wanting liking needing owning belonging believing understanding preferring seeming containing')
const LASTING = set(`
  last yesterday childhood monday tuesday wednesday thursday friday saturday sunday january february march april june july
  august september october november december then birth my his her the`)
/** "She is knowing the answer", "I am living here since 2010" */
const stillLasting: Rule = (line, at) => {
  const { words } = line
  const [who, be, verb, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!is(be, "am is are 'm 're 's") || !is(who, SUBJECTS) && who.low !== 'it') return
  const many = is(who, 'i we they')
  if (verb.low === 'having' && is(next, 'a an two three many')) {
    const noun = words[at + 3].tag === 'JJ' ? words[at + 4] : words[at + 3]
    if (COUNTED.has(noun.low.replace(/s$/, ''))
      && !is(noun, 'baby babys party partys dream dreams headache headaches accident accidents problem problems idea ideas meeting meetings child childs wedding weddings question questions')) {
      return mark(at, at + 1, many ? 'have' : 'has', 'What someone owns stands in the simple form.')
    }
  }
  if (verb.tag === 'VBG') {
    if (is(verb, STATES) && !ends(next)) return mark(at, at + 1, line.form(verb, many ? 'VBP' : 'VBZ'), `“${verb.text}” is no doing and stands in the simple form.`)
    const since = words.slice(at + 2, at + 7).findIndex(({ low }) => low === 'since')
    const after = words[at + 3 + since]
    if (since >= 0
      && !words.slice(at + 2, at + 2 + since).some(word => ends(word) || isVerb(word))
      && (after.tag === 'CD'
        || is(after, LASTING)
          && !words.slice(at + 3 + since, at + 7 + since).some(isVerb))) {
      return mark(at, at, be.low.startsWith("'") ? many ? "'ve been" : "'s been" : many ? 'have been' : 'has been', 'What began in the past and goes on is told with “have been”.')
    }
  }
  return null
}

const SPANS = set(`
  second seconds minute minutes hour hours day days night nights week weeks month months year years decade decades century
  centuries moment moments while`)
/** Whether a time that is over stands at a place, and where it ends. */
function timeEnd(words: Word[], at: number): number {
  const [one, two] = [words[at], words[at + 1]]
  if (one.low === 'yesterday' && !/^['’]/.test(two.low)) return is(two, 'morning evening afternoon night') ? at + 1 : at
  if (one.low === 'last'
    && is(two, 'night week month year summer winter spring autumn fall monday tuesday wednesday thursday friday saturday sunday weekend')
    && !is(words[at - 1], "the at her his my our their 's")) return at + 1
  for (let place = at; place < at + 4; place++) if (is(words[place], SPANS)) return words[place + 1].low === 'ago' && tagged(one, 'CD DT JJ') ? place + 1 : 0
  return 0
}

/** "Yesterday I go", "I have seen him yesterday" */
const timeOver: Rule = (line, at) => {
  const { words } = line
  const end = timeEnd(words, at)
  if (!end || words[at].spoken) return
  const says = `What happened ${words.slice(at, end + 1).map(word => word.low).join(' ')} stands in the past tense.`
  const told = (place: number) => {
    const [who, verb] = [words[place], words[pastAdverbs(words, place + 1)]]
    if (!is(who, SUBJECTS) && who.low !== 'it') return
    if (!tagged(verb, 'VB VBP VBZ') || !may(verb, 'VBP VBZ') || may(verb, 'VBD')) return
    if (verb.low.startsWith("'") || !isSmall(verb)) return
    const where = pastAdverbs(words, place + 1)
    const form = pastOf(line, verb)
    if (is(verb, 'have has')
      && words[where + 1].tag === 'VBN'
      && may(words[where + 1], 'VBN')) {
      return mark(where, where + 1, words[where + 1].low === 'been' ? is(who, 'we they you') ? 'were' : 'was' : line.form(words[where + 1], 'VBD', 'VBN'), says)
    }
    if (is(verb, 'have has') && tagged(words[where + 1], 'VBN RB')) return
    if (form === verb.low) return
    if (/^(?:know|think|believe|remember|hear|guess|hope|say|understand|wonder|mean|see|suppose|feel)/.test(verb.low)) return
    return mark(where, where, form, says)
  }
  if (isEdge(words[at - 1])
    || is(words[at - 1], 'and but ,') && isEdge(words[at - 2])) return told(words[end + 1].low === ',' ? end + 2 : end + 1)
  // Behind the verb: nothing else may stand in the sentence that could hold the time.
  if (!ends(words[end + 1])) return
  const start = back(words, at - 1, '. ; : ! ? , “ ” " ( ) that who which because when if and but what where how since from until than of as')
  if (is(words[start], 'who which what where how since from until than of as that')) return
  for (let place = start + 1; place < at; place++) {
    if (is(words[place], "have has 've")
      && !is(words[place - 2], AUXILIARY)
      && (is(words[place - 1], SUBJECTS)
        || words[place - 1].low === 'it')) {
      const verb = pastAdverbs(words, place + 1)
      if (verb === place + 1
        && words[verb].tag === 'VBN'
        && may(words[verb], 'VBN')
        && words.slice(verb + 1, at).every(word => !isVerb(word))) {
        return mark(place, verb, words[verb].low === 'been' ? is(words[place - 1], 'we they you') ? 'were' : 'was' : words[verb].low === 'had' ? 'had' : line.form(words[verb], 'VBD', 'VBN'), says)
      }
      return null
    }
  }
  if (words.slice(start + 1, at).filter((word, no) => (isVerb(word) || word.tag === 'MD') && words[start + no].low !== 'to').length !== 1) return
  return told(start + 1)
}

export const TIMES = rules(
  ['ENGLISH_IF', willBehindIf],
  ['ENGLISH_LASTING', stillLasting],
  ['ENGLISH_PAST', learned(timeOver)],
)
