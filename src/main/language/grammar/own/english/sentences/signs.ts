import { mark, rules, type Rule } from '../reading/marks'
import { table } from '../reading/tables'
import { ends, is, isEdge } from '../reading/words'

// Signs that are left over, the blanks around them, and capitals: "He came ,but", "on monday".

/** “Come here!,” */
const closed: Rule = ({ words }, at) => is(words[at], '! ?')
    && words[at + 1].low === ','
    && !words[at + 1].space
    && is(words[at + 2], '" ”')
  ? mark(at, at + 1, words[at].text, 'One of these signs is left over.')
  : null

/** “Where are you going,?” */
const doubled: Rule = ({ words }, at) => {
  const [one, two, next] = [words[at], words[at + 1], words[at + 2]]
  if (one.low !== ',') return
  if (!is(two, '. ? ! ; : ,')) return
  if (two.space || !/^\p{L}/u.test(words[at - 1].low)) return
  if (/^[.,?!]/.test(next.low)) return
  return mark(at, at + 1, two.text, 'One of these signs is left over.')
}

const smallI: Rule = ({ words }, at) => {
  const [before, word, next] = [words[at - 1], words[at], words[at + 1]]
  if (word.text !== 'i' || is(next, "' ’")) return
  if (is(next, '. ) ] : = / * -') && !(next.low === '.' && ends(words[at + 2]) && isEdge(words[at + 2]))) return
  if (is(before, '( [ = / * -')) return
  if (!word.space && /^\p{L}/u.test(before.low)) return
  return mark(at, at, 'I', '“I” is written with a capital.')
}

const capitals = table('This is written with a capital.', `
  [monday|tuesday|wednesday|thursday|friday|saturday|sunday] > Monday|Tuesday|Wednesday|Thursday|Friday|Saturday|Sunday
  [january|february|april|june|july|september|october|november|december|christmas] > January|February|April|June|July|September|October|November|December|Christmas
  [english|german|spanish|italian|japanese|russian|american|european|african|british|irish|london|paris|england|germany|france|spain|italy|europe|america|africa|asia] > English|German|Spanish|Italian|Japanese|Russian|American|European|African|British|Irish|London|Paris|England|Germany|France|Spain|Italy|Europe|America|Africa|Asia
`)

const languages = table('This is written with a capital.', `
  speak|speaks|spoke|speaking|learn|learning|learned|study|in|into [french|chinese|polish|turkish|greek|dutch|latin] > French|Chinese|Polish|Turkish|Greek|Dutch|Latin
`)

const capital: Rule = (line, at) => line.words[at].token!.text === line.words[at].low
  && (capitals(line, at) || languages(line, at))

/** "He came ,but" and "home.Then" */
const spacing: Rule = ({ words }, at) => {
  const [before, sign, next] = [words[at - 1], words[at], words[at + 1]]
  if (!is(sign, ', ; . ! ?') || sign.low === '.' && sign.space || !/^\p{L}+$/u.test(before.low)) return
  if (sign.space
    && (next.space || isEdge(next) || sign.low === ',')
    && !/^[.!?]/.test(next.low)
    && (sign.low !== '.' || isEdge(next) || next.space)) {
    return mark(at, at, sign.low === ',' && !next.space ? ', ' : sign.low, 'No blank stands in front of this sign.')
  }
  if (sign.space || next.space || !/^\p{L}+$/u.test(next.text)) return
  if (sign.low === ',') return mark(at, at + 1, `${sign.low} ${next.text}`, 'Behind this sign a blank is missing.')
  if (!/^\p{Ll}{2,}$/u.test(before.text) || !/^\p{Lu}\p{Ll}*$/u.test(next.text)) return
  if (!(words[at + 2].space || words[at + 2].low === ',')) return
  return mark(at, at + 1, `${sign.low} ${next.text}`, 'Behind this sign a blank is missing.')
}

export const SIGNS = rules(
  ['ENGLISH_SPACING', closed, doubled],
  ['ENGLISH_CAPITAL', smallI, capital],
  ['ENGLISH_SPACING', spacing],
)
