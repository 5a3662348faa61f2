import { mark, rules, type Rule } from '../reading/marks'
import { table } from '../reading/tables'
import { AUXILIARY, ends, is, isDeterminer, isEdge, isFiniteVerb, isNoun, isVerb, may, OBJECT_OF, set, SUBJECT_OF, tagged } from '../reading/words'

// "I" and "me": "between you and I", "Him went home", "My brother and me went".

const rows = table('Did you mean “%”?', `
  [her|their|your|our 's] .|and|is|was|to|from|in|but > hers|theirs|yours|ours
  [hisself|theirselves|theirself|ourself] > himself|themselves|themselves|ourselves
  woman|boy|girl|child|friend|children|men|women|teacher|doctor|brother|sister|uncle|aunt|neighbor|someone|somebody|everyone|anyone [which] VB*|MD > who
  is|was the|a|this man|person [which] VB*|MD > who
  !in|of|at|on|from|inside|near|to DT|PRP$ thing|things|book|books|house|car|film|movie|song|table|computer|city|phone|letter|story|word|problem|idea|game|letter [who] is|was|are|were|has|had|VBD > that
`)

const WITH = set(`
  with to from of at by about between without against toward towards behind near beside under around into onto for`)
/** "with he", "between you and I" */
const behind: Rule = ({ words }, at) => {
  const [preposition, who, next] = [words[at], words[at + 1], words[at + 2]]
  if (!is(preposition, WITH) || preposition.tag === 'RP') return
  if (preposition.low === 'of'
    && is(who, 'he she we they')
    && (words[at - 1].tag === 'CD'
      || is(words[at - 1], 'some all none both one each many most few any'))) {
    return mark(at + 1, at + 1, OBJECT_OF[who.low], `Behind “of” stands “${OBJECT_OF[who.low]}”.`)
  }
  if (OBJECT_OF[who.low] && who.space) {
    if (who.low === 'i' && (who.text === 'i' || next.low === ')' || next.low === '.' && !isEdge(words[at + 3]))) return
    if (is(next, '" “') || !(ends(next) || tagged(next, 'IN CC TO RB'))) return
    if (preposition.low === 'for' && !ends(next)) return
    if (isFiniteVerb(next)) return
    if (next.tag.startsWith('RB') && isFiniteVerb(words[at + 3])) return
    if (/^(?:who|and|'\w+|or)$/.test(next.low) && (next.low !== 'and' || preposition.low !== 'between')) return
    if (isVerb(next)) return
    if (isEdge(next) && preposition.low === 'for') return
    return mark(at + 1, at + 1, OBJECT_OF[who.low], `Behind “${preposition.text}” stands “${OBJECT_OF[who.low]}”.`)
  }
  // "between you and I", "for John and I"
  const place = tagged(who, 'PRP NNP') ? at + 2 : is(who, 'my his her the') && isNoun(next) ? at + 3 : 0
  if (!place || words[place].low !== 'and' || !OBJECT_OF[words[place + 1].low]) return
  if (isFiniteVerb(words[place + 2]) || isVerb(words[place + 2])) return
  if (words[place + 2].tag.startsWith('RB') || words[place + 2].low.startsWith("'")) return
  if (!ends(words[place + 2]) || is(words[place + 2], '" “')) return
  return mark(place + 1, place + 1, OBJECT_OF[words[place + 1].low],
    `Behind “${preposition.text}” stands “${OBJECT_OF[words[place + 1].low]}”.`)
}

/** "Him went home", "because them are late", "Me and Tom went" */
const heading: Rule = ({ words }, at) => {
  const [before, who, next] = [words[at - 1], words[at], words[at + 1]]
  if (!SUBJECT_OF[who.low] || who.text === 'US' || who.spoken) return
  if (!is(before, 'EDGE and but because when if while although so')) return
  if (who.low === 'them' && isEdge(before) && next.tag === 'NNS' && isFiniteVerb(words[at + 2])) {
    return { ...mark(at, at, 'those', 'In front of a noun stands “those”.'), meant: true }
  }
  const right = SUBJECT_OF[who.low]
  const says = `Who does something is “${right}”.`
  if (isEdge(before) && is(who, 'them him us') && isFiniteVerb(next)
    || isEdge(before)
      && who.low === 'her'
      && (isFiniteVerb(next) && !isNoun(words[at + 2]) && next.low !== 'left' && !may(next, 'NN NNS')
        || next.tag === 'RB' && isFiniteVerb(words[at + 2]) && !isNoun(words[at + 3]))) {
    return mark(at, at, right, says)
  }
  if (isFiniteVerb(next)
    && !may(next, 'NN NNS')
    && next.low !== 'being'
    && !(!isEdge(before) && is(before, 'and but so') && words.slice(0, at).some(isVerb))
    && who.low !== 'her') {
    return mark(at, at, right, says)
  }
  if (next.low !== 'and' || !isEdge(before)) return
  // The other one: a name, "my brother", "him".
  let end = at + 2
  while (tagged(words[end], 'PRP$ DT JJ NN') && !isNoun(words[end])) end++
  while (isNoun(words[end + 1]) && isNoun(words[end])) end++
  if (!isNoun(words[end]) && !SUBJECT_OF[words[end].low] && words[end].tag !== 'PRP') return
  const verb = words[end + 1]
  if (!isFiniteVerb(verb)
    && verb.low !== 'used'
    && !(words[end + 1].tag === 'RB' && isFiniteVerb(words[end + 2]))
    && words[end + 1].low !== 'both') return
  const other = words.slice(at + 2, end + 1).map(({ low, text }) => SUBJECT_OF[low] ?? text).join(' ')
  return { ...mark(at, end, who.low === 'me' ? `${other} and I` : `${right} and ${other}`, says), meant: true }
}

/** "My brother and me went" */
const second: Rule = ({ words }, at) => {
  const [and, who, verb] = [words[at], words[at + 1], words[at + 2]]
  if (and.low !== 'and' || !SUBJECT_OF[who.low] || who.spoken || who.low === 'her') return
  if (!isFiniteVerb(verb) && !(is(verb, AUXILIARY) && isVerb(verb))) return
  const place = at - 1
  if (!tagged(words[place], 'NN NNP PRP')) return
  const from = isDeterminer(words[place - 1]) ? place - 1 : place
  return isEdge(words[from - 1]) ? mark(at + 1, at + 1, SUBJECT_OF[who.low],
    `Who does something is “${SUBJECT_OF[who.low]}”.`) : null
}

export const PRONOUNS = rules(['ENGLISH_PRONOUN', rows, behind, heading, second])
