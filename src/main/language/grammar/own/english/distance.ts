import { GATHERED, manyNouns, oneNoun } from './clause'
import { isNoun, mark, type Rule, type Word } from './line'

// A subject and its verb with so much between them that the nearest noun is taken for the subject: "The list of names he
// had found were longer".

const BE: Record<string, string> = { was: 'were', were: 'was', is: 'are', are: 'is', has: 'have', have: 'has' }
const FINITE = /^(?:VB[DZP]|MD)$/
const LINK = /^(?:of|in|on|with|from|for|at|near|behind|under|about|around|above|below|inside|by|to|between|beside|against|over|across|along|beyond|outside)$/

/** The last word of a noun phrase that begins at a place; 0 where none does. */
function phrase(words: Word[], from: number): number {
  let place = from
  while (/^(?:DT|PRP\$|JJ[RS]?|CD|VBN|POS)$/.test(words[place].tag) || isNoun(words[place]) && (isNoun(words[place + 1]) || words[place + 1].tag === 'POS')) place++
  return isNoun(words[place]) ? place : 0
}

/** The end of a noun phrase at a place and of all that hangs on it with prepositions. */
function laden(words: Word[], head: number, one: boolean): number {
  let end = head
  // "the neighbors next door"
  if (words[end + 1].low === 'next' && words[end + 2].low === 'door') end += 2
  else if (/^(?:upstairs|downstairs|outside|inside|nearby|opposite)$/.test(words[end + 1].low)) end++
  while (LINK.test(words[end + 1].low)) {
    const next = phrase(words, end + 2) || (/^(?:him|her|me|them|us|it)$/.test(words[end + 2].low) ? end + 2 : 0)
    if (!next) break
    end = next
    // "the smell of wet coats and old newspapers"
    const second = one && words[end + 1].low === 'and' && !/^(?:DT|PRP\$|NNP|PRP)$/.test(words[end + 2].tag) ? phrase(words, end + 2) : 0
    if (second) end = second
  }
  return end
}

/** Verbs behind which a whole sentence may follow: "the man who said the boys were here". */
const SAYING = /^(?:s[ae]y|said|says|th[io]|kn[eo]w|believ|felt|feel|hop|wish|claim|tell|told|swor|insist|mean|heard|saw|see|realiz|realis|notic|suppos|guess|bet|wonder|ask|show|prov|remember|forg|dream|fear|suggest|admit|decid)/

/** "Her voice, soft and low, were barely audible" */
const beyond: Rule = ({ words }, at) => {
  const verb = words[at]
  if (!/^(?:was|were)$/.test(verb.low) || words[at - 1].low !== ',') return
  const from = words.findIndex(({ low }) => low !== '')
  const head = /^(?:DT|PRP\$)$/.test(words[from].tag) ? phrase(words, from) : 0
  if (!head || words[head + 1].low !== ',' || !/^(?:JJ|VBN|VBG|RB|IN|WP)$/.test(words[head + 2].tag) || words.slice(head + 2, at - 1).some(({ low }) => /^[,;:—–]$/.test(low)) || words.slice(from, head).some(({ tag }) => /^NN/.test(tag))) return
  const one = oneNoun(words[head]) && !GATHERED.has(words[head].low)
  return one && verb.low === 'were' || manyNouns(words[head]) && verb.low === 'was' ? mark(at, at, BE[verb.low], 'The subject is one thing or many, and so must be the verb.') : null
}

const far: Rule = ({ words }, at) => {
  const verb = words[at]
  const right = BE[verb.low]
  if (!right || verb.text !== verb.low || !/^VB/.test(verb.tag) || /^(?:have|has)$/.test(verb.low) && words[at + 1].low === 'to' || words.some(({ low }) => low === '?')) return
  if (words.slice(at - 4, at).some(({ tag }) => tag === 'MD')) return
  let from = at - 1
  while (words[from].low && !/^[,;:.!?“”"()—–‘-]$|^--+$/.test(words[from].low) && at - from < 22) from--
  if (words[from].low && !/^[“"]$/.test(words[from].low)) return
  from++
  const first = words[from]
  const each = /^(?:one|each|neither|either|every)$/.test(first.low) && (words[from + 1].low === 'of' || first.low === 'every' && words[from + 2].low === 'of')
  if (!each && (!/^(?:DT|PRP\$)$/.test(first.tag) || /^(?:this|that|these|those|all|both|some|any|no|half|every|each|another)$/.test(first.low))) return
  const head = each ? words[from + 1].low === 'of' ? from : from + 1 : phrase(words, from)
  if (!head && !each) return
  const one = each || oneNoun(words[head]) && !GATHERED.has(words[head].low) && words[head].low !== 'chief'
  if (!one && !manyNouns(words[head]) || one !== /^(?:were|are|have)$/.test(verb.low) || words.slice(from, head).some(({ tag }) => tag === 'NNS' || tag === 'NNP')) return
  if (each && /^(?:neither|either)$/.test(first.low)) return
  let end = laden(words, head, one)
  if (end < at - 1) {
    // "that hung above the piano", "he had found in her desk"
    const led = /^(?:that|who|which)$/.test(words[end + 1].low)
    if (each) return
    const clause = words.slice(end + 1, at)
    const doing = clause[0].tag === 'VBG'
    if (!led && !doing && !/^(?:PRP|DT|PRP\$|NNP)$/.test(clause[0].tag) || clause.filter(({ tag }) => FINITE.test(tag)).length !== (doing ? 0 : 1) || clause.some(({ low, tag }, no) => /^(?:and|or|but|as|than|when|while|where|because|if|how|what|why)$/.test(low) || no > 0 && /^(?:that|who|which)$/.test(low) || /^VB|^MD/.test(tag) && SAYING.test(low))) return
    const last = words[at - 1]
    if (/^(?:PRP|WDT|WP|EX|TO)$/.test(last.tag) && !/^(?:him|her|me|them|us|it)$/.test(last.low)) return
    // Another verb behind it would be the sentence's own.
    if (words.slice(at + 1).some(({ tag, low }, no, rest) => FINITE.test(tag) && !rest.slice(0, no).some(word => /^(?:and|but|,|that|which|who|when|as|because|than|if|he|she|they|it|i|we|you|;|what|where|how|so|or|until|before|after)$/.test(word.low)) && low !== '')) return
    end = at - 1
  }
  return end === at - 1 || words[at - 1].tag === 'RB' && end === at - 2 ? mark(at, at, right, 'The subject is one thing or many, and so must be the verb.') : null
}

export const DISTANCE: [string, Rule][] = [['ENGLISH_AGREEMENT', far], ['ENGLISH_AGREEMENT', beyond]]
