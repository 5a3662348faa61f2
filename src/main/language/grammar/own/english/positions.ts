import { SUBJECTS } from './clause'
import { ends, isNoun, isVerb, mark, may, set, type Rule, type Word } from './line'
import { SOMEONE } from './usual'

// Words in an order that other languages have: "he eats always pizza", "a city very beautiful", "what time you start?"

const text = (words: Word[], from: number, to: number) => words.slice(from, to + 1).map(({ text }) => text).join(' ')

/** "We eat always pizza", "I like also reading" */
const adverb: Rule = ({ words }, at) => {
  const [who, verb, often, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (often.low === 'there' && SUBJECTS.has(who.low) && /^(?:met|bought|showed|ate|visited|learned|learnt)$/.test(verb.low) && /^(?:a|an|the|my|many|some)$|^\d+$/.test(next.low)) {
    return mark(at, at + 1, verb.text, '“There” stands behind what the verb is about.')
  }
  if (!/^(?:always|usually|often|never|sometimes|also|still|already|rarely|suddenly|immediately)$/.test(often.low) || verb.spoken || !isVerb(verb) || !SUBJECTS.has(who.low) && !isNoun(who)) return
  if (/^(?:am|is|are|was|were|'m|'re|'s|have|has|had|do|does|did|'ve|'d|be|been)$/.test(verb.low) && !(/^(?:have|has)$/.test(verb.low) && (/^(?:DT|PRP\$)$/.test(next.tag) || next.tag === 'NNS' && /^(?:also|always|still)$/.test(often.low))) || verb.tag === 'VBN' || verb.tag === 'VBG') return
  if (!/^(?:DT|PRP\$|NNS?|VBG)$/.test(next.tag) && !(next.tag === 'NNP' && /^(?:speak|speaks|learn|learns|study|studies)$/.test(verb.low)) || isNoun(who) && !/^(?:DT|PRP\$)$/.test(next.tag) || next.low === 'that' || next.tag === 'VBG' && !/^(?:like|likes|love|loves|enjoy|enjoys)$/.test(verb.low)) return
  return mark(at, at + 1, `${often.low} ${verb.text}`, `“${often.text}” stands in front of the verb.`)
}

/** "Gramado is a city very beautiful", "a lady very nice lent me" */
const behind: Rule = ({ words }, at) => {
  const [a, noun, very, adjective, next] = [words[at], words[at + 1], words[at + 2], words[at + 3], words[at + 4]]
  if (!/^an?$/.test(a.low) || noun.tag !== 'NN' || very.low !== 'very' || adjective.tag !== 'JJ' || a.spoken) return
  if (!ends(next) && !/^(?:VB[DZP]|IN|CC|MD)$/.test(next.tag)) return
  return mark(at, at + 3, `a ${very.low} ${adjective.low} ${noun.low}`, 'What something is like stands in front of the noun.')
}

/** "What time you start?", "Where you live?" */
const undone: Rule = ({ words }, at) => {
  const first = words.findIndex(({ low }) => low !== '')
  if (at !== first || !words.some(({ low }) => low === '?') || words.some(({ low }) => low === ',')) return
  const place = /^(?:what|which|how)$/.test(words[at].low) && /^(?:time|kind|color|colour|much|many|often|long|far|sport|music|film|book|language)$/.test(words[at + 1].low) ? at + 2 : at + 1
  if (!/^(?:what|which|how|where|why)$/.test(words[at].low)) return
  const [who, verb] = [words[place], words[place + 1]]
  if (!/^(?:you|we|they|i)$/.test(who.low) || !/^VBP?$/.test(verb.tag) || !may(verb, 'VB') || /^(?:are|'re|have|do|'ve|am|be)$/.test(verb.low)) return
  return mark(place, place, `do ${who.text}`, 'In a question “do” is missing.')
}

const LEXICAL = set('arrive arrives start starts begin begins open opens close closes cost costs mean means leave leaves live lives work works happen finish finishes end ends')
/** "What time arrives your plane?", "What means this word?" */
const turned: Rule = (line, at) => {
  const { words } = line
  const verb = words[at]
  if (!LEXICAL.has(verb.low) || !/^(?:DT|PRP\$)$/.test(words[at + 1].tag) || verb.spoken && verb.low === 'lives') return
  const first = words.findIndex(({ low }) => low !== '')
  if (!/^(?:what|when|where|how|why)$/.test(words[first].low) || at - first > 2 || at === first || !/^(?:time|much|what|when|where|how|why)$/.test(words[at - 1].low)) return
  if (/^(?:what)$/.test(words[at - 1].low) && !/^means?$/.test(verb.low)) return
  let end = at + 2
  while (/^(?:JJ|NNS?)$/.test(words[end].tag)) end++
  if (end === at + 2 || words[end].low !== '?') return
  const who = text(words, at + 1, end - 1)
  return mark(at, end - 1, `${verb.tag === 'VBP' || words[end - 1].tag === 'NNS' ? 'do' : 'does'} ${who} ${line.form(verb, 'VB')}`, 'In a question “do” is missing.')
}

/** "My father he works in a bank." */
const twice: Rule = ({ words }, at) => {
  const [mine, noun, who, verb] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (words[at - 1].low !== '' || mine.tag !== 'PRP$' || !SOMEONE.has(noun.low) && !/^(?:parents|friends|brothers|sisters|family)$/.test(noun.low) || !/^(?:he|she|they)$/.test(who.low) || mine.spoken) return
  return /^VB[ZP]$/.test(verb.tag) ? mark(at + 1, at + 2, noun.text, `“${who.text}” says again who is meant.`) : null
}

/** "The obstacles which we have to overcome them" */
const again: Rule = ({ words }, at) => {
  const [noun, which, who] = [words[at - 1], words[at], words[at + 1]]
  if (!/^(?:which|that|who)$/.test(which.low) || !isNoun(noun) || !/^(?:i|you|he|she|we|they)$/.test(who.low) || which.spoken) return
  if (which.low === 'that' && !/^(?:DT|PRP\$|JJ)$/.test(words[at - 2].tag)) return
  let place = at + 2
  while (/^(?:MD|RB|TO)$/.test(words[place].tag) || /^(?:have|has|had|want|need)$/.test(words[place].low) && /^(?:TO|VBN)$/.test(words[place + 1].tag)) place++
  const [verb, it, next] = [words[place], words[place + 1], words[place + 2]]
  if (!isVerb(verb) || !/^(?:it|them)$/.test(it.low) || !ends(next) && !/^(?:the|very|every|in|on)$/.test(next.low)) return
  return mark(place, place + 1, verb.text, `“${it.text}” says again what “${which.text}” says.`)
}

const SPLIT: Record<string, ReadonlySet<string>> = {
  up: set('look pick wake give turn take make put set bring call cheer clean fill use wash looked picked woke gave turned took made put brought called looking picking waking giving'),
  off: set('turn take switch put turned took switched taking turning cut'),
  on: set('try switch turn tried switched turned trying'),
  out: set('take throw find try point carry took threw found tried taking throwing figure work print'),
  away: set('throw give take put threw gave took throwing'),
  back: set('give bring take send gave brought took sent giving bringing'),
  down: set('write put turn wrote writing'),
}
/** "Look up it in the dictionary." */
const split: Rule = ({ words }, at) => {
  const [verb, up, it, next] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (!Object.hasOwn(SPLIT, up.low) || !SPLIT[up.low].has(verb.low) || !/^(?:it|them)$/.test(it.low) && !(up.low === 'up' && /^(?:him|me|her)$/.test(it.low)) || verb.spoken || !/^(?:to|MD|PRP|NNS?|NNP|CC|VBP|VBD|)$/.test(words[at - 1].tag === 'TO' ? 'to' : words[at - 1].tag)) return
  return ends(next) || /^(?:in|at|on|before|after|when|because|and|with|every|for|from|again|quickly|immediately|yesterday)$/.test(next.low)
    ? mark(at + 1, at + 2, `${it.text} ${up.text}`, `“${it.text}” stands directly behind the verb.`) : null
}

/** "I would like to know how many hours should I work." */
const inside: Rule = ({ words }, at) => {
  const [before, how] = [words[at - 1], words[at]]
  if (!/^(?:how|what|where|when|why|which)$/.test(how.low) || how.spoken || before.low === '' || !/^(?:VB[A-Z]?|IN|PRP|NN)$/.test(before.tag) || /^(?:is|was|be|'s)$/.test(before.low)) return
  let place = at + 1
  while (place < at + 6 && /^(?:JJ|NNS?|IN|RB)$/.test(words[place].tag)) place++
  const [can, who, verb, last] = [words[place], words[place + 1], words[place + 2], words.findLast(({ low }) => low !== '')!]
  if (!/^(?:can|could|should|must|will|would|do|did)$/.test(can.low) || !/^(?:i|you|we|they|he|she)$/.test(who.low) || verb.tag !== 'VB' || last.low !== '.') return
  if (/^(?:do|did)$/.test(can.low)) return can.low === 'do' ? mark(place, place + 1, who.low === 'i' ? 'I' : who.text, 'A question inside a sentence keeps the order of a statement.') : null
  return mark(place, place + 1, `${who.low === 'i' ? 'I' : who.text} ${can.text}`, 'A question inside a sentence keeps the order of a statement.')
}

/** "Although it was raining but we went out." */
const twofold: Rule = ({ words }, at) => {
  const [but, who] = [words[at], words[at + 1]]
  if (but.low !== 'but' || but.spoken || !SUBJECTS.has(who.low) || words[at - 1].low === ',') return
  const first = words.find(({ low }) => low !== '')!
  return /^(?:although|though)$/.test(first.low) && words.slice(0, at).every(({ low }) => !/^[,;:—–]$/.test(low)) ? mark(at - 1, at, `${words[at - 1].text},`, `Behind “${first.text}” no “but” is needed.`) : null
}

const ASKED = set('tell explain know understand see imagine remember ask asked told show wonder me us him her them idea')
/** "Tell me how is the life in Canada." */
const being: Rule = ({ words }, at) => {
  const [before, how, is, the] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!/^(?:how|where|why|when)$/.test(how.low) || !/^(?:is|are|was|were)$/.test(is.low) || !ASKED.has(before.low) || !/^(?:DT|PRP\$)$/.test(the.tag) || how.spoken) return
  if (/^(?:me|us|him|her|them)$/.test(before.low) && !/^(?:tell|told|ask|asked|show|showed|explain)$/.test(words[at - 2].low)) return
  let end = at + 3
  while (/^(?:JJ|NNS?)$/.test(words[end].tag)) end++
  if (end === at + 3 || !isNoun(words[end - 1]) || !ends(words[end]) && words[end].tag !== 'IN') return
  return mark(at + 1, end - 1, `${text(words, at + 2, end - 1)} ${is.text}`, 'A question inside a sentence keeps the order of a statement.')
}

/** "I and my friends", "ten minutes walk" */
const couple: Rule = ({ words }, at) => {
  const [one, and, mine, noun] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (one.low === 'i' && and.low === 'and' && mine.low === 'my' && isNoun(noun) && /^(?:|,|because|when|yesterday|and|so)$/.test(words[at - 1].low) && isVerb(words[at + 4]) && !one.spoken) return mark(at, at + 3, `my ${noun.text} and I`, 'Who speaks names himself last.')
  return null
}

const LONG = /^(?:delay|drive|flight|walk|trip|journey|course|break|holiday|ride)$/
/** "Our flight had five hours delay." */
const lasted: Rule = ({ words }, at) => {
  const [count, hours, delay] = [words[at], words[at + 1], words[at + 2]]
  if (count.tag !== 'CD' || !/^(?:minutes|hours|days|weeks|months|years)$/.test(hours.low) || !LONG.test(delay.low) || delay.tag !== 'NN' || !delay.space) return
  return mark(at + 1, at + 1, `${hours.low}'`, 'How long something lasts, an apostrophe says.')
}

const TAKING = set('buy bought eat ate drink drank meet met see saw visit visited find found cook cooked play played learn learned learnt read watch watched take took show showed write wrote')
/** "He bought last year a big house", "we drank together tea" */
const parted: Rule = ({ words }, at) => {
  const [before, verb, one, two] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!TAKING.has(verb.low) || verb.spoken || !/^VB[DPZ]?$/.test(verb.tag) || !/^(?:PRP|MD|NNS?|RB|TO)$/.test(before.tag)) return
  const to = one.low === 'last' && /^(?:week|month|year|summer|winter|weekend|monday|friday|saturday|sunday)$/.test(two.low) ? at + 2 : /^(?:there|yesterday|together)$/.test(one.low) ? at + 1 : 0
  let end = to + 1
  while (/^(?:DT|PRP\$|CD|JJ|NNS?)$/.test(words[end].tag)) end++
  if (!to || end === to + 1 || !isNoun(words[end - 1]) || !ends(words[end]) && !/^(?:IN|CC)$/.test(words[end].tag) || /^(?:that|this|these|those)$/.test(words[to + 1].low)) return
  return mark(at + 1, end - 1, `${text(words, to + 1, end - 1)} ${text(words, at + 1, to)}`, 'What the verb is about stands directly behind it.')
}

export const POSITIONS: [string, Rule][] = [
  ['ENGLISH_ORDER', parted],
  ['ENGLISH_ORDER', couple], ['ENGLISH_APOSTROPHE', lasted],
  ['ENGLISH_ORDER', being],
  ['ENGLISH_ORDER', split], ['ENGLISH_ORDER', inside], ['ENGLISH_TWOFOLD', twofold],
  ['ENGLISH_ORDER', adverb], ['ENGLISH_ORDER', behind], ['ENGLISH_QUESTION', undone], ['ENGLISH_QUESTION', turned], ['ENGLISH_TWICE', twice], ['ENGLISH_TWICE', again],
]
