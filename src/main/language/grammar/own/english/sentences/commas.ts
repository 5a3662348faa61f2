import { mark, rules, type Rule } from '../reading/marks'
import { has, is, isDeterminer, isEdge, isFiniteVerb, isNoun, isSmall, isVerb, set, SUBJECTS, tagged, type Word } from '../reading/words'

// Commas that part what belongs together, and one that is missing: "The man in the gray coat, was still standing."

/** Whether this is the sentence's only comma so far, and where the sentence begins; -1 where it is not. */
function start(words: Word[], at: number): number {
  let place = at - 1
  while (words[place].low && !/^[,;:“”"()—–‘’-]$|^--+$/.test(words[place].low)) place--
  return is(words[place], 'EDGE “ "') ? place + 1 : -1
}

const NO_COMMA = 'No comma parts these words.'
const without = (words: Word[], at: number) => mark(at - 1, at, words[at - 1].text, NO_COMMA)

/** "He ran, to the station" and "the tallest, man" */
const torn: Rule = ({ words }, at) => {
  const [before, comma, next] = [words[at - 1], words[at], words[at + 1]]
  if (comma.low !== ',' || has(words.slice(at + 1), ',')) return
  const goes = is(before, 'ran went walked drove came hurried rushed climbed crawled returned')
    && (is(words[at - 2], SUBJECTS) || words[at - 2].tag === 'NNP')
    && !tagged(words[at - 3], 'NN* WP* WDT*')
    && is(next, 'to into toward towards onto')
    && isDeterminer(words[at + 2])
  const most = before.tag === 'JJS' && words[at - 2].low === 'the' && next.tag === 'NN' && !tagged(words[at + 2], 'JJ* NN*')
  let from = at - 1
  while (words[from].tag === 'JJ') from--
  const kind = from < at - 1
    && start(words, at) >= 0
    && isSmall(before)
    && words[from].tag === 'DT'
    && next.tag === 'NN'
    && is(words[at + 2], '. ! with in who at on from')
    && !next.spoken
  return goes || most || kind ? without(words, at) : null
}

const VERBS = set('was were had is are went came looked took did could would knew saw felt sat stood ran turned walked')
/** "She, was asleep", "apples, pears, and, plums" */
const lone: Rule = ({ words }, at) => {
  const [before, word, comma, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (comma.low !== ',' || has(words.slice(at + 2), ', ? — –')) return
  const subject = is(word, SUBJECTS)
    && is(next, VERBS)
    && !is(before, 'and or than as nor ,')
  const joined = is(word, 'and or')
    && (before.low === ',' || isNoun(before))
    && (isNoun(next) && is(words[at + 3], '. ! ;') || next.tag === 'VBD')
  return subject || joined ? mark(at, at + 1, word.text, NO_COMMA) : null
}

/** The end of a noun phrase with what hangs on it, "the man in the gray coat"; 0 where none begins here. */
function phrase(words: Word[], from: number): number {
  let place = from
  if (!isDeterminer(words[place]) || is(words[place], 'this that these those all both some any no every each')) return 0
  place++
  while (tagged(words[place], 'JJ JJR JJS CD VBN NN POS') && tagged(words[place + 1], 'JJ JJR JJS CD VBN NN NNS POS')) place++
  return tagged(words[place], 'NN NNS') ? place : 0
}

const TIMES = set(`
  day days morning mornings evening evenings night nights afternoon week weeks month months year years time times moment
  moments minute minutes hour hours second seconds summer winter spring autumn instant way truth fact weekend sunday monday
  while`)
const INTRANSITIVE = set('belonged seemed appeared lived remained stayed smiled laughed arrived walked looked began went came')
/** "The man in the gray coat, was still standing": the subject stands alone before its verb. */
const parted: Rule = ({ words }, at) => {
  if (words[at].low !== ',') return
  const from = start(words, at)
  if (from < 0) return
  const verb = words[at + 1]
  // "What she wanted, was a quiet life."
  if (words[from].low === 'what'
    && is(words[from + 1], SUBJECTS)
    && isVerb(words[from + 2])
    && from + 3 === at
    && is(verb, 'is was')
    && words.every(({ low }) => low !== '?')) {
    return without(words, at)
  }
  const first = phrase(words, from)
  const several = words[first + 1].low === 'and' && verb.tag === 'VB'
    || is(verb, INTRANSITIVE)
  if (!first || is(words[first], TIMES)) return
  if (!tagged(verb, 'VBD VBZ VBP') && !several) return
  if (!isSmall(verb) || isNoun(words[at + 2])) return
  if (is(verb, 'said says asked replied thought answered cried let come see think say looking wrote')) return
  if (has(words.slice(at + 2), ', ?')) return
  let end = first
  while (is(words[end + 1], 'of in on with at from by near behind under and to for')) {
    const next = phrase(words, end + 2)
      || (isNoun(words[end + 2]) ? end + 2 : words[end + 2].tag === 'JJ' && isNoun(words[end + 3]) ? end + 3 : 0)
    if (!next) break
    end = next
  }
  if (end === at - 1) return without(words, at)
  // "The dog that bit me, was black."
  if (is(words[first + 1], 'that who')
    && isVerb(words[first + 2])
    && is(verb, 'is was are were had has')
    && words.slice(first + 2, at).filter(isFiniteVerb).length === 1) {
    return without(words, at)
  }
  // "The reason she left, was that"
  if (!is(words[first + 1], SUBJECTS) || !isVerb(words[first + 2]) || !(at - first < 9)) return
  if (!is(verb, 'is was are were')) return
  if (words.slice(first + 2, at).filter(isFiniteVerb).length !== 1) return
  return without(words, at)
}

const KNOWING = set(`
  knew know knows said says thought think thinks believed believe believes felt feel feels saw see hoped hope hopes realized
  realised noticed understood remembered heard wished decided told forgot feared admitted insisted explained agreed`)
/** "She knew, that he was lying." */
const knew: Rule = ({ words }, at) => {
  const [who, verb, comma, that, next] = [words[at - 2], words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (comma.low !== ',') return
  if (!(that.low === 'that' && is(verb, KNOWING)
    || is(that, 'if whether') && is(verb, 'asked wondered asks wonders') && !has(words.slice(at + 1), ','))) return
  if (!isVerb(verb) || start(words, at) < 0) return
  if (!is(who, SUBJECTS) && who.low !== 'you' && who.tag !== 'NNP' && who.low !== 'had') return
  if (!(is(next, SUBJECTS) || is(next, 'it you there') || tagged(next, 'DT PRP$ NNP'))) return
  return without(words, at)
}

const PUTTING = set('put puts putting laid placed set threw dropped hung pushed shoved stuffed hid tucked slid')
/** "He put the gun, on the table": what is put is put somewhere. */
const put: Rule = ({ words }, at) => {
  if (words[at].low !== ',') return
  if (!is(words[at + 1], 'on in into onto under behind beside inside over against through between')) return
  if (!isDeterminer(words[at + 2])) return
  let from = at - 1
  while (tagged(words[from], 'NN NNS JJ VBN')) from--
  if (from === at - 1 || !isDeterminer(words[from]) || !is(words[from - 1], PUTTING)) return
  if (!(is(words[from - 2], SUBJECTS) || words[from - 2].tag === 'NNP' || words[from - 2].low === 'and')) return
  return without(words, at)
}

const PHRASES = ['in addition', 'in conclusion', 'for example', 'to sum up']
const OPENERS = set('firstly secondly thirdly moreover furthermore however additionally')
/** "For example we could go by train." */
const leading: Rule = ({ words }, at) => {
  if (!isEdge(words[at - 1]) || words[at].spoken) return
  const phrase = PHRASES.find(phrase => phrase.split(' ').every((word, no) => words[at + no].low === word))
  const to = is(words[at], OPENERS) ? at : phrase ? at + phrase.split(' ').length - 1 : 0
  const next = words[to + 1]
  if (!to || !is(next, 'i we they it he she you the there this my people many some')) return
  // "However he tried, he could not."
  if (words[at].low === 'however' && has(words.slice(at), ',')) return
  return mark(to, to, `${words[to].text},`, 'Behind these opening words stands a comma.')
}

export const COMMAS = rules(
  ['ENGLISH_PAUSE', torn, lone, parted, knew, put],
  ['ENGLISH_COMMA', leading],
)
