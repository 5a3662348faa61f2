import { FIRST } from '../reading/line'
import { mark, rules, type Mark, type Rule } from '../reading/marks'
import { has, is, isDeterminer, isFiniteVerb, isNoun, isSmall, isVerb, PERSONS, set, SUBJECTS, tagged, type Word } from '../reading/words'

// Commas that part what belongs together, and one that is missing: "The man in the gray coat, was still standing."

/** Whether this is the sentence's only comma so far, and where the sentence begins; -1 where it is not. */
function start(words: Word[], at: number): number {
  let place = at - 1
  while (words[place].low && !/^[,;:“”"()—–‘’-]$|^--+$/.test(words[place].low)) place--
  return is(words[place], 'EDGE “ "') ? place + 1 : -1
}

const NO_COMMA = 'No comma parts these words.'
/** The word in front of a comma without it. */
const without = (words: Word[], at: number): Mark => mark(at - 1, at, words[at - 1].text, NO_COMMA)

/** "He ran, to the station" and "the tallest, man" */
const torn: Rule = ({ words }, at) => {
  const outer = words[at - 2], before = words[at - 1], comma = words[at], next = words[at + 1], after = words[at + 2]
  if (comma.low !== ',' || has(words.slice(at + 1), ',')) return
  const goes = is(before, 'ran went walked drove came hurried rushed climbed crawled returned')
    && (is(outer, SUBJECTS) || outer.tag === 'NNP')
    && !tagged(words[at - 3], 'NN* WP* WDT')
    && is(next, 'to into toward towards onto')
    && isDeterminer(after)
  const highest = before.tag === 'JJS' && outer.low === 'the' && next.tag === 'NN' && !tagged(after, 'JJ* NN*')
  if (goes || highest) return without(words, at)
  // "a tall, man with a hat"
  let from = at - 1
  while (words[from].tag === 'JJ') from--
  if (from === at - 1 || words[from].tag !== 'DT' || next.tag !== 'NN' || next.spoken || !isSmall(before)) return
  return start(words, at) >= 0 && is(after, '. ! with in who at on from') ? without(words, at) : null
}

const VERBS = set('was were had is are went came looked took did could would knew saw felt sat stood ran turned walked')
/** "She, was asleep", "apples, pears, and, plums" */
const lone: Rule = ({ words }, at) => {
  const before = words[at - 1], word = words[at], comma = words[at + 1], next = words[at + 2], after = words[at + 3]
  if (comma.low !== ',' || has(words.slice(at + 2), ', ? — –')) return
  const subject = is(word, SUBJECTS) && is(next, VERBS) && !is(before, 'and or than as nor ,')
  const last = isNoun(next) && is(after, '. ! ;') || next.tag === 'VBD'
  const joined = is(word, 'and or') && (before.low === ',' || isNoun(before)) && last
  // "apples, pears and, a loaf of bread"
  const row = word.low === 'and'
    && isNoun(before)
    && isDeterminer(next)
    && has(words.slice(FIRST, at), ',')
    && !words.slice(at + 2).some(isVerb)
  return subject || joined || row ? mark(at, at + 1, word.text, NO_COMMA) : null
}

/** The noun of a phrase that begins at a place, "the old man"; 0 where none does. */
function phrase(words: Word[], from: number): number {
  if (!isDeterminer(words[from]) || is(words[from], 'this that these those all both some any no every each')) return 0
  let place = from + 1
  while (tagged(words[place], 'JJ* CD VBN NN POS') && tagged(words[place + 1], 'JJ* CD VBN NN NNS POS')) place++
  return tagged(words[place], 'NN NNS') ? place : 0
}

const TIMES = set(`
  day days morning mornings evening evenings night nights afternoon week weeks month months year years time times moment
  moments minute minutes hour hours second seconds summer winter spring autumn instant way truth fact weekend sunday monday
  while`)
const INTRANSITIVE = set('belonged seemed appeared lived remained stayed smiled laughed arrived walked looked began went came')
/** "The man in the gray coat, was still standing": the subject stands alone before its verb. */
const parted: Rule = ({ words }, at) => {
  const from = words[at].low === ',' ? start(words, at) : -1
  if (from < 0) return
  const verb = words[at + 1], after = words[at + 2]
  // "What she wanted, was a quiet life."
  if (from + 3 === at
    && words[from].low === 'what'
    && is(words[from + 1], SUBJECTS)
    && isVerb(words[from + 2])
    && is(verb, 'is was')
    && !has(words, '?')) return without(words, at)
  const head = phrase(words, from)
  if (!head || is(words[head], TIMES) || has(words.slice(at + 2), ', ?')) return
  const next = words[head + 1], second = words[head + 2]
  const plain = next.low === 'and' && verb.tag === 'VB' || is(verb, INTRANSITIVE)
  if (!tagged(verb, 'VBD VBZ VBP') && !plain || !isSmall(verb) || isNoun(after)) return
  if (is(verb, 'said says asked replied thought answered cried let come see think say looking wrote')) return
  if (laden(words, head) === at - 1) return without(words, at)
  if (!isVerb(second) || words.slice(head + 2, at).filter(isFiniteVerb).length !== 1) return
  // "The dog that bit me, was black", "The reason she left, was that"
  const relative = is(next, 'that who') && is(verb, 'is was are were had has')
  const bare = is(next, SUBJECTS) && at - head < 9 && is(verb, 'is was are were')
  return relative || bare ? without(words, at) : null
}

/** The end of a noun with all that hangs on it: "the man in the gray coat". */
function laden(words: Word[], head: number): number {
  let end = head
  while (is(words[end + 1], 'of in on with at from by near behind under and to for')) {
    const first = words[end + 2], second = words[end + 3]
    const next = phrase(words, end + 2) || (isNoun(first) ? end + 2 : first.tag === 'JJ' && isNoun(second) ? end + 3 : 0)
    if (!next) break
    end = next
  }
  return end
}

const KNOWING = set(`
  knew know knows said says thought think thinks believed believe believes felt feel feels saw see hoped hope hopes realized
  realised noticed understood remembered heard wished decided told forgot feared admitted insisted explained agreed`)
/** "She knew, that he was lying." */
const knew: Rule = ({ words }, at) => {
  const who = words[at - 2], verb = words[at - 1], comma = words[at], that = words[at + 1], next = words[at + 2]
  if (comma.low !== ',' || !isVerb(verb) || start(words, at) < 0) return
  const knowing = that.low === 'that' && is(verb, KNOWING)
  const asking = is(that, 'if whether') && is(verb, 'asked wondered asks wonders') && !has(words.slice(at + 1), ',')
  if (!knowing && !asking) return
  if (!is(who, SUBJECTS) && !is(who, 'you had') && who.tag !== 'NNP') return
  return is(next, PERSONS) || next.low === 'there' || tagged(next, 'DT PRP$ NNP') ? without(words, at) : null
}

/** "He told her that, the train had already left." */
const that: Rule = ({ words }, at) => {
  const told = words[at - 2], whom = words[at - 1], word = words[at], comma = words[at + 1], next = words[at + 2]
  if (word.low !== 'that' || comma.low !== ',' || told.low !== 'told' || !is(whom, 'him her me them us')) return
  // "When he told her that, the room went quiet"
  if (!is(words[FIRST], SUBJECTS) && !tagged(words[FIRST], 'NNP DT PRP$')) return
  if (has(words.slice(at + 2), ', — –') || words.slice(FIRST, at - 2).some(isFiniteVerb)) return
  const who = is(next, SUBJECTS) ? at + 2 : phrase(words, at + 2)
  return who && is(words[who + 1], 'was were had would could') ? mark(at, at + 1, word.text, NO_COMMA) : null
}

const PUTTING = set('put puts putting laid placed set threw dropped hung pushed shoved stuffed hid tucked slid')
/** "He put the gun, on the table": what is put is put somewhere. */
const put: Rule = ({ words }, at) => {
  const comma = words[at], next = words[at + 1], the = words[at + 2]
  if (comma.low !== ',' || !isDeterminer(the)) return
  if (!is(next, 'on in into onto under behind beside inside over against through between')) return
  let from = at - 1
  while (tagged(words[from], 'NN NNS JJ VBN')) from--
  const who = words[from - 2], verb = words[from - 1]
  if (from === at - 1 || !isDeterminer(words[from]) || !is(verb, PUTTING)) return
  return is(who, SUBJECTS) || who.tag === 'NNP' || who.low === 'and' ? without(words, at) : null
}

const DWELLING = set('lived lives stood stands worked works sat sits lay lies')
/** "The man, who lived next door was a retired pilot": what is put in between ends with a comma as it began. */
const between: Rule = ({ words }, at) => {
  const who = words[at + 1], verb = words[at + 2]
  if (words[at].low !== ',' || !is(who, 'who which') || !is(verb, DWELLING)) return
  const from = start(words, at)
  if (from < 0 || phrase(words, from) !== at - 1 || has(words.slice(at + 1), ', ; : ? — –')) return
  let end = at + 3
  while (tagged(words[end], 'IN RB JJ DT PRP$ NN NNS NNP CD') && !is(words[end], 'that because if as while where when than so')) end++
  const last = words[end - 1], next = words[end]
  if (end === at + 3 || !is(next, 'was is were are had has') || words[end + 1].low === next.low) return
  // "the house the king had built", "the year Rome was founded"
  for (let place = at + 4; place < end; place++) {
    if (isNoun(words[place - 1]) && tagged(words[place], 'DT PRP$ NN NNS NNP')) return
  }
  return mark(end - 1, end - 1, `${last.text},`, 'What is put in between ends with a comma.')
}

/** "However he never mentioned it again." */
const however: Rule = ({ words }, at) => {
  const first = words[at], who = words[at + 1], next = words[at + 2]
  if (at !== FIRST || first.low !== 'however' || !is(who, PERSONS) || !is(next, 'never also still soon later')) return
  return has(words, ',') ? null : mark(at, at, `${first.text},`, 'Behind these opening words stands a comma.')
}

const PHRASES = ['in addition', 'in conclusion', 'for example', 'to sum up'].map(phrase => phrase.split(' '))
const OPENERS = set('firstly secondly thirdly moreover furthermore however additionally')
/** "For example we could go by train." */
const leading: Rule = ({ words }, at) => {
  const first = words[at]
  if (at !== FIRST || first.spoken) return
  const phrase = is(first, OPENERS)
    ? [first.low]
    : PHRASES.find(phrase => phrase.every((word, no) => words[at + no].low === word))
  if (!phrase) return
  const to = at + phrase.length - 1
  if (!is(words[to + 1], 'i we they it he she you the there this my people many some')) return
  // "However he tried, he could not."
  if (first.low === 'however' && has(words, ',')) return
  return mark(to, to, `${words[to].text},`, 'Behind these opening words stands a comma.')
}

export const COMMAS = rules(
  ['ENGLISH_PAUSE', torn, lone, parted, knew, that, put, between, however],
  ['ENGLISH_COMMA', leading],
)
