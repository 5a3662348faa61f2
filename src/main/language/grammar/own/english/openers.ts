import { mark, type Rule } from './marks'
import { has, is, isEdge, set } from './words'

// A comma behind the words that lead a sentence in.

const OPENERS = set('firstly secondly thirdly moreover furthermore however additionally')
const PHRASES = ['in addition', 'in conclusion', 'for example', 'to sum up']

/** "For example we could go by train." */
const comma: Rule = ({ words }, at) => {
  if (!isEdge(words[at - 1]) || words[at].spoken) return
  const phrase = PHRASES.find(phrase => phrase.split(' ').every((word, no) => words[at + no].low === word))
  const to = is(words[at], OPENERS) ? at : phrase ? at + phrase.split(' ').length - 1 : 0
  const next = words[to + 1]
  if (!to || !is(next, 'i we they it he she you the there this my people many some')) return
  // "However he tried, he could not."
  if (words[at].low === 'however' && has(words.slice(at), ',')) return
  return mark(to, to, `${words[to].text},`, 'Behind these opening words stands a comma.')
}

export const LEADS: [string, Rule][] = [['ENGLISH_COMMA', comma]]
