import { mark, rules, type Rule } from '../reading/marks'
import { table } from '../reading/tables'
import { is, isEdge } from '../reading/words'

// Signs that are left over, the blanks around them, and capitals: "He came ,but", "on monday".

/** “Come here!,” */
const LEFT_OVER = 'One of these signs is left over.'
/** “Come here!,” */
const closed: Rule = ({ words }, at) => {
  const stop = words[at], comma = words[at + 1], quote = words[at + 2]
  if (!is(stop, '! ?') || comma.low !== ',' || comma.space || !is(quote, '" ”')) return
  return mark(at, at + 1, stop.text, LEFT_OVER)
}

/** “Where are you going,?” */
const doubled: Rule = ({ words }, at) => {
  const before = words[at - 1], comma = words[at], sign = words[at + 1], next = words[at + 2]
  if (comma.low !== ',' || !is(sign, '. ? ! ; : ,') || sign.space) return
  if (!/^\p{L}/u.test(before.low) || /^[.,?!]/.test(next.low)) return
  return mark(at, at + 1, sign.text, LEFT_OVER)
}

/** "and i went" */
const smallI: Rule = ({ words }, at) => {
  const before = words[at - 1], word = words[at], next = words[at + 1], after = words[at + 2]
  if (word.text !== 'i' || is(next, "' ’") || is(before, '( [ = / * -')) return
  // The number of a list, a variable; but not where the sentence ends on it
  if (is(next, '. ) ] : = / * -') && !(next.low === '.' && isEdge(after))) return
  return word.space || !/^\p{L}/u.test(before.low) ? mark(at, at, 'I', '“I” is written with a capital.') : null
}

/** "on monday" */
const capitals = table('This is written with a capital.', `
  [monday|tuesday|wednesday|thursday|friday|saturday|sunday] > Monday|Tuesday|Wednesday|Thursday|Friday|Saturday|Sunday
  [january|february|april|june|july|september|october|november|december|christmas] > January|February|April|June|July|September|October|November|December|Christmas
  [english|german|spanish|italian|japanese|russian|american|european|african|british|irish|london|paris|england|germany|france|spain|italy|europe|america|africa|asia] > English|German|Spanish|Italian|Japanese|Russian|American|European|African|British|Irish|London|Paris|England|Germany|France|Spain|Italy|Europe|America|Africa|Asia
`)

const languages = table('This is written with a capital.', `
  speak|speaks|spoke|speaking|learn|learning|learned|study|in|into [french|chinese|polish|turkish|greek|dutch|latin] > French|Chinese|Polish|Turkish|Greek|Dutch|Latin
`)

/** What stands in the tables above, and was written small. */
const capital: Rule = (line, at) => {
  const { token, low } = line.words[at]
  return token!.text === low && (capitals(line, at) || languages(line, at))
}

/** "He came ,but" and "home.Then" */
const spacing: Rule = ({ words }, at) => {
  const before = words[at - 1], sign = words[at], next = words[at + 1], after = words[at + 2]
  if (!is(sign, ', ; . ! ?') || sign.low === '.' && sign.space && !isEdge(next) || !/^\p{L}+$/u.test(before.low)) return
  if (sign.space) {
    // French has a blank there, and who comes from it hardly sees one.
    if (is(sign, '! ?')) return
    if (/^[.!?]/.test(next.low) || !next.space && !isEdge(next) && sign.low !== ',') return
    return mark(at - 1, at, `${before.text}${sign.low}${next.space || isEdge(next) ? '' : ' '}`, 'No blank stands in front of this sign.')
  }
  if (next.space || !/^\p{L}+$/u.test(next.text)) return
  // "home.Then", but neither "e.g" nor "example.com"
  const sentence = /^\p{Ll}{2,}$/u.test(before.text) && /^\p{Lu}\p{Ll}*$/u.test(next.text) && (after.space || after.low === ',')
  if (!is(sign, ', ;') && !sentence) return
  return mark(at, at + 1, `${sign.low} ${next.text}`, 'Behind this sign a blank is missing.')
}

export const SIGNS = rules(
  ['ENGLISH_SPACING', closed, doubled],
  ['ENGLISH_CAPITAL', smallI, capital],
  ['ENGLISH_SPACING', spacing],
)
