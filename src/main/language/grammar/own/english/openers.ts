import { mark, set, type Rule } from './line'

// A comma behind the words that lead a sentence in.

const OPENERS = set('firstly secondly thirdly moreover furthermore however additionally')
const PHRASES = ['in addition', 'in conclusion', 'for example', 'to sum up']

/** "For example we could go by train." */
const comma: Rule = ({ words }, at) => {
  if (words[at - 1].low !== '' || words[at].spoken) return
  const phrase = PHRASES.find(phrase => phrase.split(' ').every((word, no) => words[at + no].low === word))
  const to = OPENERS.has(words[at].low) ? at : phrase ? at + phrase.split(' ').length - 1 : 0
  const next = words[to + 1]
  if (!to || !/^(?:i|we|they|it|he|she|you|the|there|this|my|people|many|some)$/.test(next.low)) return
  // "However he tried, he could not."
  if (words[at].low === 'however' && words.slice(at).some(({ low }) => low === ',')) return
  return mark(to, to, `${words[to].text},`, 'Behind these opening words stands a comma.')
}

export const LEADS: [string, Rule][] = [['ENGLISH_COMMA', comma]]
