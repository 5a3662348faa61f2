import { SUBJECTS } from './clause'
import { COUNTED } from './usual'
import { ends, isNoun, isVerb, mark, set, type Rule, type Word } from './line'

// The order of words in a sentence, and words that are missing or left over in it.

const join = (...words: (Word | string)[]): string => words.map(word => typeof word === 'string' ? word : word.low === 'i' ? 'I' : word.text).join(' ')

const ASKING = set('know knows knew wonder wondered wondering remember understand tell me him her us them see idea sure explain ask asked forgot forget')
/** "I don't know what is it", "she asked me where do I live" */
const asked: Rule = (line, at) => {
  const { words } = line
  const [before, wh, be, who, next] = [words[at - 1], words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (!/^(?:what|where|why|when|how|who)$/.test(wh.low) || !ASKING.has(before.low)
    || /^(?:me|him|her|us|them)$/.test(before.low) && !/^(?:ask|asked|asks|tell|told|show|showed)$/.test(words[at - 2].low)) return
  const says = 'A question inside a sentence keeps the order of a statement.'
  if (/^(?:is|was|are|were)$/.test(be.low)) {
    if (/^(?:i|he|she|it|they|we|you)$/.test(who.low)) return ends(next) || /^(?:VBG|RB|IN)$/.test(next.tag) ? mark(at + 1, at + 2, join(who, be), says) : null
    if (!/^(?:my|his|her|your|their|our)$/.test(who.low) && !(who.low === 'the' && /^(?:where|why|when|how)$/.test(wh.low))) return
    return isNoun(next) && ends(words[at + 4]) ? mark(at + 1, at + 3, join(who, next, be), says) : null
  }
  if (!/^(?:do|does|did)$/.test(be.low) || !/^(?:i|he|she|it|they|we|you)$/.test(who.low) || next.tag !== 'VB' || wh.low === 'how' && before.low === 'know') return
  const verb = be.low === 'do' ? next.low : line.form(next, be.low === 'does' ? 'VBZ' : 'VBD')
  return mark(at + 1, at + 3, join(who, verb), says)
}

/** "Why you didn't tell me?" */
const unturned: Rule = ({ words }, at) => {
  const [wh, who, verb, not] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (!/^(?:why|where|when|how)$/.test(wh.low) || words[at - 1].low !== '' || !/^(?:i|he|she|it|we|you|they)$/.test(who.low)
    || !/^(?:do|does|did|is|are|was|were|can|could|will|would|should|have|has|ca|wo)$/.test(verb.low) || !words.some(({ low }) => low === '?')
    || words.some(({ low }) => low === ',')) return
  const denied = not.low === "n't"
  return mark(at + 1, denied ? at + 3 : at + 2, `${verb.text}${denied ? "n't" : ''} ${who.low === 'i' ? 'I' : who.text}`, 'In a question the verb stands in front of who does it.')
}

/** "Although he was tired, but he went", "Because it rained, so we stayed" */
const twofold: Rule = ({ words }, at) => {
  const [comma, word, next] = [words[at], words[at + 1], words[at + 2]]
  if (comma.low !== ',' || !/^(?:but|so)$/.test(word.low) || !/^(?:PRP|DT|PRP\$|NNP|EX)$/.test(next.tag)) return
  const first = words.find(({ low }) => low !== '')!
  const pair = word.low === 'but' ? /^(?:although|though)$/ : /^(?:because|since)$/
  return pair.test(first.low)
    && words.slice(0, at).every(({ low }) => low !== ',') ? mark(at + 1, at + 2, next.low === 'i' ? 'I' : next.text, `Behind “${first.text}” no “${word.text}” is needed.`) : null
}

/** "I want that you come", "he suggested me to go" */
const wanting: Rule = ({ words }, at) => {
  const [verb, that, who, next] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  const object: Record<string, string> = { i: 'me', he: 'him', she: 'her', we: 'us', they: 'them', you: 'you', it: 'it' }
  const subject: Record<string, string> = { me: 'I', him: 'he', her: 'she', us: 'we', them: 'they' }
  if (/^(?:want|wants|wanted)$/.test(verb.low) && that.low === 'that' && object[who.low] && /^VB/.test(next.tag)
    && (SUBJECTS.has(words[at - 1].low) || words[at - 1].low === "n't")) {
    const plain = next.token?.readings.find(({ tag }) => tag?.startsWith('VB'))?.lemma ?? next.low
    return mark(at + 1, at + 3, `${object[who.low]} to ${plain}`, `Behind “${verb.text}” stands who, and “to”.`)
  }
  if (/^(?:suggest|suggested|suggests)$/.test(verb.low) && subject[that.low] && who.low === 'to' && next.tag === 'VB') {
    return mark(at + 1, at + 3, `that ${subject[that.low]} ${next.low}`, `Behind “${verb.text}” stands “that”.`)
  }
  return null
}

/** "I like very much music" */
const much: Rule = ({ words }, at) => {
  const [verb, very, word] = [words[at], words[at + 1], words[at + 2]]
  if (!/^(?:like|likes|liked|love|loves|loved|enjoy|enjoys|enjoyed)$/.test(verb.low) || very.low !== 'very' || word.low !== 'much') return
  let end = at + 3
  while (/^(?:DT|PRP\$|JJ|NNS?|NNP)$/.test(words[end].tag)) end++
  return end > at + 3
    && isNoun(words[end - 1]) ? mark(at + 1, end - 1, join(...words.slice(at + 3, end), 'very much'), 'What is liked stands directly behind the verb.') : null
}

/** "Is very difficult to find a job." */
const it: Rule = ({ words }, at) => {
  const [before, is, next] = [words[at - 1], words[at], words[at + 1]]
  const after = before.low === ',' && is.low === 'is' && /^(?:better|important|necessary|difficult|easy|possible|good)$/.test(next.low)
    && /^(?:IN|RB)$/.test(words.find(({ low }) => low !== '')!.tag) && words.slice(0, at).every(word => !/^(?:VB[DZP]|MD)$/.test(word.tag))
  if (!/^(?:is|was)$/.test(is.low) || !after && !/^(?:|think|because|but|that)$/.test(before.low)
    || before.low === 'that' && !/^(?:think|believe|know|say)$/.test(words[at - 2].low) || is.spoken || words.some(({ low }) => low === '?')) return
  const place = /^(?:very|so|too|really|not)$/.test(next.low) ? at + 2 : at + 1
  if (!/^JJR?$/.test(words[place].tag) && words[place].low !== 'better' || /^(?:able|unable|ready|glad|supposed|due|about)$/.test(words[place].low)
    || !/^(?:to|that|for)$/.test(words[place + 1].low) || before.low === 'but') return
  return mark(at, at, `it ${is.low}`, 'Here “it” is missing.')
}

/** "If I will have time, I will call you." */
const condition: Rule = (line, at) => {
  const { words } = line
  const [before, word, who, will] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (word.low === 'if' && before.low === '' && will.low === 'were') {
    const place = words.findIndex(({ low }, no) => no > at && low === ',')
    if (place > 0 && words[place + 1].tag === 'PRP' && words[place + 2].low === 'will') return mark(place + 2, place + 2, 'would', 'What is only imagined “would” be.')
  }
  if (word.low !== 'if' || before.low !== '' || will.low !== 'will' || !/^(?:i|he|she|it|we|they)$/.test(who.low)) return
  const verb = words[at + 3]
  if (verb.tag !== 'VB' || !words.slice(at + 4).some(({ low }) => /^(?:will|'ll|can)$/.test(low))) return
  const form = /^(?:he|she|it)$/.test(who.low) ? line.form(verb, 'VBZ') : verb.low
  return mark(at + 2, at + 3, verb.low === 'be' ? who.low === 'i' ? 'am' : /^(?:we|they)$/.test(who.low) ? 'are' : 'is' : verb.low === 'have' && form !== 'have' ? 'has' : form, 'Behind “if” stands the present.')
}

const STATES = set('knowing wanting liking needing owning belonging believing understanding preferring seeming containing')
const LASTING = /^(?:last|yesterday|childhood|monday|tuesday|wednesday|thursday|friday|saturday|sunday|january|february|march|april|june|july|august|september|october|november|december|then|birth|my|his|her|the)$/
/** "She is knowing the answer", "I am living here since 2010" */
const lasting: Rule = (line, at) => {
  const { words } = line
  const [who, be, verb, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!/^(?:am|is|are|'m|'re|'s)$/.test(be.low) || !SUBJECTS.has(who.low) && who.low !== 'it') return
  const many = /^(?:i|we|they)$/.test(who.low)
  if (verb.low === 'having' && /^(?:a|an|two|three|many)$/.test(next.low)) {
    const noun = words[at + 3].tag === 'JJ' ? words[at + 4] : words[at + 3]
    if (COUNTED.has(noun.low.replace(/s$/, '')) && !/^(?:baby|party|dream|headache|accident|problem|idea|meeting|child|wedding|question)s?$/.test(noun.low)) {
      return mark(at, at + 1, many ? 'have' : 'has', 'What someone owns stands in the simple form.')
    }
  }
  if (verb.tag === 'VBG') {
    if (STATES.has(verb.low) && !ends(next)) return mark(at, at + 1, line.form(verb, many ? 'VBP' : 'VBZ'), `“${verb.text}” is no doing and stands in the simple form.`)
    const since = words.slice(at + 2, at + 7).findIndex(({ low }) => low === 'since')
    const after = words[at + 3 + since]
    if (since >= 0 && !words.slice(at + 2, at + 2 + since).some(word => ends(word) || isVerb(word))
      && (after.tag === 'CD' || LASTING.test(after.low) && !words.slice(at + 3 + since, at + 7 + since).some(isVerb))) {
      return mark(at, at, be.low.startsWith("'") ? many ? "'ve been" : "'s been" : many ? 'have been' : 'has been', 'What began in the past and goes on is told with “have been”.')
    }
  }
  return null
}

export const ORDER: [string, Rule][] = [
  ['ENGLISH_ORDER', asked], ['ENGLISH_ORDER', unturned], ['ENGLISH_ORDER', much], ['ENGLISH_TWOFOLD', twofold], ['ENGLISH_WANT', wanting], ['ENGLISH_IT', it], ['ENGLISH_IF', condition], ['ENGLISH_LASTING', lasting],
]
