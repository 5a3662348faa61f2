/*
 * Suggests the possessive with an apostrophe in two situations. One rule starts at “the” and turns
 * “the house of my uncle” round; the other starts at the owner and adds the missing ending in “my
 * grandfather garden”. Both are kept to listed owners, and their exceptions return before a mark
 * is made.
 */
import { mark, rules, type Rule } from '../reading/marks'
import { ROLES, SOMEONE } from '../reading/nouns'
import { is, isNoun, isSmall, set, tagged, textOf } from '../reading/words'

// Whose something is: "the house of my uncle", "my grandfather garden".

const PEOPLE = set(`
  mother father brother sister uncle aunt grandmother grandfather grandma grandpa parents grandparents wife husband son
  daughter friend friends cousin cousins boss teacher neighbour neighbor neighbours neighbors girlfriend boyfriend family boy
  girl man woman children`)
/** "the house of my uncle" */
const owned: Rule = ({ words }, at) => {
  const before = words[at - 1], the = words[at], noun = words[at + 1], of = words[at + 2], mine = words[at + 3]
  if (the.low !== 'the' || !isNoun(noun) || of.low !== 'of' || mine.tag !== 'PRP$' || before.low === 'to') return
  if (is(noun, 'voice rest help death end support most side influence name middle love opinion permission')) return
  const end = tagged(words[at + 4], 'JJ JJS') ? at + 5 : at + 4
  const next = words[end + 1]
  // A noun or a possessive ending behind the person means that the owner is not complete yet, as
  // in “the house of my uncle's friend”.
  if (!is(words[end], PEOPLE) || isNoun(next) || next.tag === 'POS') return
  const person = textOf(words, at + 3, end)
  // The mark runs from “the” to the person, so the first article disappears: “the house of my
  // parents” becomes “my parents' house”, with a bare apostrophe after the s.
  return mark(at, end, `${person}${person.endsWith('s') ? "'" : "'s"} ${noun.text}`, 'Whose something is stands in front of it.')
}

const THINGS = set(`
  name names house car garden room birthday job family brother sister mother father wife husband son daughter parents phone
  face voice hand hands eyes hair life opinion money clothes shoes bag dream village shop advice flat apartment bike birthday
  wedding`)
/** "my grandfather garden", "the trainer name" */
const possessed: Rule = ({ words }, at) => {
  const outer = words[at - 2], before = words[at - 1], who = words[at], thing = words[at + 1]
  if (who.tag !== 'NN' || !isSmall(who) || !is(who, SOMEONE) && !is(who, ROLES)) return
  if (!is(thing, THINGS) || !isNoun(thing)) return
  // One word such as “old” may stand between the determiner and the owner, so in “my old teacher
  // house” the search goes one word further back to “my”.
  const mine = is(before, 'best old little new older younger') ? outer : before
  if (!is(mine, 'my your his her our their the')) return
  // "the dog house"
  if (mine.low === 'the' && is(who, 'dog cat horse baby computer')) return
  return mark(at, at, `${who.text}'s`, 'Whose something is, an apostrophe says.')
}

export const BEGINNERS_BELONGING = rules(['ENGLISH_POSSESSION', owned, possessed])
