import { FIRST } from '../reading/line'
import { mark, rules, type Rule } from '../reading/marks'
import { GATHERED } from '../reading/nouns'
import { manyNouns, oneNoun } from '../reading/phrases'
import { has, is, isDeterminer, isNoun, isSmall, isVerb, set, tagged, type Word } from '../reading/words'

// A subject and its verb with so much between them that the nearest noun is taken for the subject: "The list of names he
// had found were longer".

const BE: Record<string, string> = { was: 'were', were: 'was', is: 'are', are: 'is', has: 'have', have: 'has' }
/** The last word of a noun phrase that begins at a place; 0 where none does. */
function phrase(words: Word[], from: number): number {
  let place = from
  while (tagged(words[place], 'DT PRP$ JJ JJR JJS CD VBN POS') || isNoun(words[place]) && (isNoun(words[place + 1]) || words[place + 1].tag === 'POS')) place++
  return isNoun(words[place]) ? place : 0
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

const FINITE = set('VBD VBZ VBP MD')
/** Verbs behind which a whole sentence may follow: "the man who said the boys were here". */
const SAYING = /^(?:s[ae]y|said|says|th[io]|kn[eo]w|believ|felt|feel|hop|wish|claim|tell|told|swor|insist|mean|heard|saw|see|realiz|realis|notic|suppos|guess|bet|wonder|ask|show|prov|remember|forg|dream|fear|suggest|admit|decid)/
const far: Rule = ({ words }, at) => {
  const verb = words[at]
  const right = BE[verb.low]
  if (!right || !isSmall(verb) || !isVerb(verb) || is(verb, 'have has') && words[at + 1].low === 'to' || has(words, '?')) return
  if (words.slice(at - 4, at).some(({ tag }) => tag === 'MD')) return
  let from = at - 1
  while (words[from].low && !/^[,;:.!?“”"()—–‘-]$|^--+$/.test(words[from].low) && at - from < 22) from--
  if (words[from].low && !is(words[from], '“ "')) return
  from++
  const first = words[from]
  const each = is(first, 'one each neither either every')
    && (words[from + 1].low === 'of' || first.low === 'every' && words[from + 2].low === 'of')
  if (!each && (!isDeterminer(first) || is(first, 'this that these those all both some any no half every each another'))) return
  const head = each ? words[from + 1].low === 'of' ? from : from + 1 : phrase(words, from)
  if (!head && !each) return
  const one = each || oneNoun(words[head]) && !is(words[head], GATHERED) && words[head].low !== 'chief'
  if (!one && !manyNouns(words[head])) return
  if (one !== is(verb, 'were are have')) return
  if (words.slice(from, head).some(word => tagged(word, 'NNS NNP'))) return
  if (each && is(first, 'neither either')) return
  let end = laden(words, head, one)
  if (end < at - 1) {
    // "that hung above the piano", "he had found in her desk"
    const led = is(words[end + 1], 'that who which')
    if (each) return
    const clause = words.slice(end + 1, at)
    const doing = clause[0].tag === 'VBG'
    if (!led && !doing && !tagged(clause[0], 'PRP DT PRP$ NNP')) return
    if (clause.filter(({ tag }) => FINITE.has(tag)).length !== (doing ? 0 : 1)) return
    if (clause.some((word, no) => is(word, 'and or but as than when while where because if how what why') || no > 0 && is(word, 'that who which') || /^VB|^MD/.test(word.tag) && SAYING.test(word.low))) return
    const last = words[at - 1]
    if (tagged(last, 'PRP WDT WP EX TO') && !is(last, 'him her me them us it')) return
    // Another verb behind it would be the sentence's own.
    if (words.slice(at + 1).some(({ tag, low }, no, rest) => FINITE.has(tag) && !has(rest.slice(0, no), 'and but , that which who when as because than if he she they it i we you ; what where how so or until before after') && low !== '')) return
    end = at - 1
  }
  return end === at - 1 || words[at - 1].tag === 'RB' && end === at - 2
    ? mark(at, at, right, 'The subject is one thing or many, and so must be the verb.')
    : null
}

/** "Her voice, soft and low, were barely audible" */
const beyond: Rule = ({ words }, at) => {
  const verb = words[at]
  if (!is(verb, 'was were') || words[at - 1].low !== ',') return
  const from = FIRST
  const head = isDeterminer(words[from]) ? phrase(words, from) : 0
  if (!head || words[head + 1].low !== ',' || !tagged(words[head + 2], 'JJ VBN VBG RB IN WP')) return
  if (has(words.slice(head + 2, at - 1), ', ; : — –')) return
  if (words.slice(from, head).some(({ tag }) => /^NN/.test(tag))) return
  const one = oneNoun(words[head]) && !is(words[head], GATHERED)
  return one && verb.low === 'were' || manyNouns(words[head]) && verb.low === 'was'
    ? mark(at, at, BE[verb.low], 'The subject is one thing or many, and so must be the verb.')
    : null
}

export const DISTANCE = rules(['ENGLISH_AGREEMENT', far, beyond])
