import { FIRST } from '../reading/line'
import { mark, rules, type Rule } from '../reading/marks'
import { table } from '../reading/tables'
import { AUXILIARY, ends, is, isDeterminer, isEdge, isFiniteVerb, isNoun, isVerb, may, OBJECT_OF, set, SUBJECT_OF, tagged, textOf } from '../reading/words'

// "I" and "me": "between you and I", "Him went home", "My brother and me went".

/** "He did it hisself", "the man which called" */
const rows = table('Did you mean “%”?', `
  [her|their|your|our 's] .|and|is|was|to|from|in|but > hers|theirs|yours|ours
  [hisself|theirselves|theirself|ourself] > himself|themselves|themselves|ourselves
  START [him|her|them] is|was|are|were the one|ones who|that > he|she|they
  woman|boy|girl|child|friend|children|men|women|teacher|doctor|brother|sister|uncle|aunt|neighbor|someone|somebody|everyone|anyone [which] VB*|MD > who
  one|man|woman|boy|girl|person|people|men|women [whom] VBD|VBZ OBJECT|me > who
  START THE JJ? boy|girl|boys|girls|men|women|children|lady|people [what] VBD > who
  is|was the|a|this man|person [which] VB*|MD > who
  !in|of|at|on|from|inside|near|to DT|PRP$ thing|things|book|books|house|car|film|movie|song|table|computer|city|phone|letter|story|word|problem|idea|game|letter [who] is|was|are|were|has|had|VBD > that
`)

const WITH = set(`
  with to from of at by about between without against toward towards behind near beside under around into onto for`)
/** "with he", "some of they" */
const behind: Rule = ({ words }, at) => {
  const before = words[at - 1], preposition = words[at], who = words[at + 1], next = words[at + 2], after = words[at + 3]
  const right = OBJECT_OF[who.low]
  if (!right || !is(preposition, WITH) || preposition.tag === 'RP') return
  const found = mark(at + 1, at + 1, right, `Behind “${preposition.text}” stands “${right}”.`)
  const some = before.tag === 'CD' || is(before, 'some all none both one each many most few any')
  if (preposition.low === 'of' && who.low !== 'i' && some) return found
  if (!who.space) return
  // A letter: "chapter i", "from I to V"
  if (who.low === 'i' && (who.text === 'i' || next.low === ')' || next.low === '.' && !isEdge(after))) return
  if (is(next, '" “') || !ends(next) && !tagged(next, 'IN CC TO RB')) return
  if (preposition.low === 'for' && (isEdge(next) || !ends(next))) return
  if (isVerb(next) || isFiniteVerb(next) || next.tag.startsWith('RB') && isFiniteVerb(after)) return
  if (/^(?:who|or|'\w+)$/.test(next.low) || next.low === 'and' && preposition.low !== 'between') return
  return found
}

/** Who takes somebody along, or tells or gives him something. */
const TAKING = set(`
  invited told asked gave saw took met sent drove helped showed made called watched brought taught followed left let thanked
  invite tell ask give see take meet send drive help show make call bring teach follow leave thank`)
/** What goes on behind a person who stands behind a preposition or a verb. */
const GOING_ON = set('before after until because while since outside inside to for with at in on from about over during near by last yesterday again')
/** "between you and I", "for John and he", "They invited my wife and I to the party" */
const besides: Rule = ({ words }, at) => {
  const preposition = words[at], first = words[at + 1], second = words[at + 2]
  const taking = is(preposition, TAKING) && isVerb(preposition)
  if (!taking && (!is(preposition, WITH) || preposition.tag === 'RP') || OBJECT_OF[first.low] && first.space) return
  const place = tagged(first, 'PRP NNP') ? at + 2 : is(first, 'my his her the') && isNoun(second) ? at + 3 : 0
  const and = words[place], who = words[place + 1], next = words[place + 2]
  const right = OBJECT_OF[who.low]
  if (!place || and.low !== 'and' || !right) return
  // "He gave it to Paul and I before that had nothing": no verb may follow that "I" could go with.
  const over = ends(next) && !is(next, '" “ ,') || next.low === ',' && !taking
  const goesOn = is(next, GOING_ON) && who.low === 'i' && (isEdge(words[at - 1]) || !words.slice(at + 1, place).some(isVerb))
  if (!over && !goesOn) return
  return mark(place + 1, place + 1, right, `Behind “${preposition.text}” stands “${right}”.`)
}

/** "Them boys are late" */
const them: Rule = ({ words }, at) => {
  const who = words[at], noun = words[at + 1], verb = words[at + 2]
  if (at !== FIRST || who.low !== 'them' || who.spoken || noun.tag !== 'NNS' || !isFiniteVerb(verb)) return
  return { ...mark(at, at, 'those', 'In front of a noun stands “those”.'), meant: true }
}

/** "Him went home", "because them are late" */
const heading: Rule = ({ words }, at) => {
  const before = words[at - 1], who = words[at], next = words[at + 1], after = words[at + 2]
  const right = SUBJECT_OF[who.low]
  if (!right || who.text === 'US' || who.spoken || !is(before, 'EDGE and but because when if while although so')) return
  const found = () => mark(at, at, right, `Who does something is “${right}”.`)
  const noun = may(next, 'NN NNS')
  if (who.low === 'her') {
    // "Her left hand", "Her always sad eyes"
    if (!isEdge(before)) return
    if (isFiniteVerb(next)) return isNoun(after) || next.low === 'left' || noun ? null : found()
    return next.tag === 'RB' && isFiniteVerb(after) && !isNoun(words[at + 3]) ? found() : null
  }
  if (!isFiniteVerb(next)) return
  if (isEdge(before) && is(who, 'them him us')) return found()
  if (noun || next.low === 'being') return
  return is(before, 'and but so') && words.slice(0, at).some(isVerb) ? null : found()
}

/** "Me and Tom went" */
const meAnd: Rule = ({ words }, at) => {
  const who = words[at], and = words[at + 1]
  const right = SUBJECT_OF[who.low]
  if (at !== FIRST || !right || who.text === 'US' || who.spoken || and.low !== 'and') return
  // The other one: a name, "my brother", "him".
  let end = at + 2
  while (tagged(words[end], 'PRP$ DT JJ NN') && !isNoun(words[end])) end++
  while (isNoun(words[end + 1]) && isNoun(words[end])) end++
  const other = words[end], verb = words[end + 1], after = words[end + 2]
  if (!isNoun(other) && !SUBJECT_OF[other.low] && other.tag !== 'PRP') return
  if (!isFiniteVerb(verb) && !is(verb, 'used both') && !(verb.tag === 'RB' && isFiniteVerb(after))) return
  // "Her and her sister"
  const others = end > at + 2 ? textOf(words, at + 2, end) : SUBJECT_OF[other.low] ?? other.text
  return {
    ...mark(at, end, who.low === 'me' ? `${others} and I` : `${right} and ${others}`, `Who does something is “${right}”.`),
    meant: true,
  }
}

/** "My brother and me went" */
const second: Rule = ({ words }, at) => {
  const noun = words[at - 1], and = words[at], who = words[at + 1], verb = words[at + 2]
  const right = SUBJECT_OF[who.low]
  if (and.low !== 'and' || !right || who.spoken || who.low === 'her' || !tagged(noun, 'NN NNP PRP')) return
  if (!isFiniteVerb(verb) && !(is(verb, AUXILIARY) && isVerb(verb))) return
  const from = isDeterminer(words[at - 2]) ? at - 2 : at - 1
  return from === FIRST ? mark(at + 1, at + 1, right, `Who does something is “${right}”.`) : null
}

export const PRONOUNS = rules(['ENGLISH_PRONOUN', rows, behind, besides, them, heading, meAnd, second])
