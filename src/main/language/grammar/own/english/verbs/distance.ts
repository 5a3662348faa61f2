import { FIRST } from '../reading/line'
import { mark, rules, type Rule } from '../reading/marks'
import { manyNouns, oneNoun } from '../reading/phrases'
import { ahead, has, is, isDeterminer, isFiniteVerb, isNoun, isSmall, isVerb, set, tagged, type Word } from '../reading/words'

// A subject and its verb with so much between them that the nearest noun is taken for the subject: "The list of names he
// had found were longer".

const BE: Record<string, string> = { was: 'were', were: 'was', is: 'are', are: 'is', has: 'have', have: 'has' }
/** The last word of a noun phrase that begins at a place; 0 where none does. */
function phrase(words: Word[], from: number): number {
  let place = from
  for (; ; place++) {
    const word = words[place], next = words[place + 1]
    if (tagged(word, 'DT PRP$ JJ JJR JJS CD VBN POS')) continue
    if (!isNoun(word)) return 0
    if (!isNoun(next) && next.tag !== 'POS') return place
  }
}

const LINK = set(`
  of in on with from for at near behind under about around above below inside by to between beside against over across along
  beyond outside`)
/** The end of a noun phrase at a place and of all that hangs on it with prepositions. */
function laden(words: Word[], head: number, one: boolean): number {
  let end = head
  // "the neighbors next door"
  if (words[end + 1].low === 'next' && words[end + 2].low === 'door') end += 2
  else if (is(words[end + 1], 'upstairs downstairs outside inside nearby opposite')) end++
  while (is(words[end + 1], LINK)) {
    const next = phrase(words, end + 2) || (is(words[end + 2], 'him her me them us it') ? end + 2 : 0)
    if (!next) break
    end = next
    // "the smell of wet coats and old newspapers"
    const second = one && words[end + 1].low === 'and' && !tagged(words[end + 2], 'DT PRP$ NNP PRP') ? phrase(words, end + 2) : 0
    if (second) end = second
  }
  return end
}

/** Verbs behind which a whole sentence may follow: "the man who said the boys were here". */
const SAYING = /^(?:s[ae]y|said|says|th[io]|kn[eo]w|believ|felt|feel|hop|wish|claim|tell|told|swor|insist|mean|heard|saw|see|realiz|realis|notic|suppos|guess|bet|wonder|ask|show|prov|remember|forg|dream|fear|suggest|admit|decid)/
/** "The list of names he had found were longer" */
const far: Rule = ({ words }, at) => {
  const verb = words[at], next = words[at + 1]
  const right = BE[verb.low]
  if (!right || !isSmall(verb) || !isVerb(verb) || is(verb, 'have has') && next.low === 'to' || has(words, '?')) return
  if (words.slice(at - 4, at).some(({ tag }) => tag === 'MD')) return
  let from = at - 1
  while (words[from].low && !/^[,;:.!?“”"()—–‘-]$|^--+$/.test(words[from].low) && at - from < 22) from--
  if (!is(words[from], 'EDGE “ "')) return
  const who = headed(words, ++from)
  if (!who) return
  const { head, each } = who
  const one = each || oneNoun(words[head]) && words[head].low !== 'chief'
  if (!one && !manyNouns(words[head]) || one !== is(verb, 'were are have')) return
  if (words.slice(from, head).some(word => tagged(word, 'NNS NNP'))) return
  const end = laden(words, head, one)
  if (end !== at - 1 && (end >= at || each || !relative(words, end + 1, at))) return
  return mark(at, at, right, 'The subject is one thing or many, and so must be the verb.')
}

/** The noun or "each" that gives a subject its number, where one begins at a place. */
function headed(words: Word[], from: number): { head: number; each: boolean } | null {
  const first = words[from], second = words[from + 1], third = words[from + 2]
  if (is(first, 'one each every') && second.low === 'of') return { head: from, each: true }
  if (first.low === 'every' && third.low === 'of') return { head: from + 1, each: true }
  if (!isDeterminer(first) || is(first, 'this that these those all both some any no half every each another')) return null
  const head = phrase(words, from)
  return head ? { head, each: false } : null
}

/** Whether from one place to the other stands a clause that hangs on the subject: "that hung above the piano", "he had found". */
function relative(words: Word[], from: number, at: number): boolean {
  const clause = words.slice(from, at)
  const first = clause[0], last = words[at - 1]
  const doing = first.tag === 'VBG'
  if (!doing && !is(first, 'that who which') && !tagged(first, 'PRP DT PRP$ NNP')) return false
  if (clause.filter(isFiniteVerb).length !== (doing ? 0 : 1)) return false
  if (has(clause, 'and or but as than when while where because if how what why') || has(clause.slice(1), 'that who which')) return false
  if (clause.some(word => (isVerb(word) || word.tag === 'MD') && SAYING.test(word.low))) return false
  if (tagged(last, 'PRP WDT WP EX TO') && !is(last, 'him her me them us it')) return false
  // Another verb behind it would be the sentence's own.
  return !words.slice(at + 1, ahead(words, at + 1, CLAUSE)).some(isFiniteVerb)
}
const CLAUSE = set(`
  and but , that which who when as because than if he she they it i we you ; what where how so or until before after`)

/** "Her voice, soft and low, were barely audible" */
const beyond: Rule = ({ words }, at) => {
  const before = words[at - 1], verb = words[at]
  if (!is(verb, 'was were') || before.low !== ',' || !isDeterminer(words[FIRST])) return
  const head = phrase(words, FIRST)
  if (!head || words[head + 1].low !== ',' || !tagged(words[head + 2], 'JJ VBN VBG RB IN WP')) return
  if (has(words.slice(head + 2, at - 1), ', ; : — –') || words.slice(FIRST, head).some(isNoun)) return
  const wrong = verb.low === 'were' ? oneNoun(words[head]) : manyNouns(words[head])
  return wrong ? mark(at, at, BE[verb.low], 'The subject is one thing or many, and so must be the verb.') : null
}

export const DISTANCE = rules(['ENGLISH_AGREEMENT', far, beyond])
