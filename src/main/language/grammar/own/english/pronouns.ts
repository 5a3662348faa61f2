/*
 * Finds pronouns that stand in the wrong case or are the wrong word, and offers the right one. A
 * rule gets a line of tagged words and one place in it, and returns a mark there or nothing where
 * the words around leave doubt. One rule starts at a preposition, one at the pronoun itself and
 * one at an "and", while a table holds the cases that follow from fixed neighbours. They keep no
 * state and share two case maps and one test for verbs. They look up to three places back and five
 * or more ahead without checking bounds, so the line needs empty words around both ends.
 */
import { AUXILIARY } from './clause'
import { ends, isNoun, isVerb, mark, may, set, type Rule } from './line'
import { table } from './rows'

/**
 * Subject form to object form, keyed by the word in small letters. "You" and "it" are absent
 * because both forms look the same, so a lookup that finds nothing also means there is nothing to
 * correct.
 */
const OBJECT: Record<string, string> = { i: 'me', he: 'him', she: 'her', we: 'us', they: 'them' }
/**
 * The way back, for a pronoun that should be the subject. "I" is already a capital here, so it can
 * be offered in the middle of a sentence as it is.
 */
const SUBJECT: Record<string, string> = { me: 'I', him: 'he', her: 'she', us: 'we', them: 'they' }
/**
 * Prepositions after which a pronoun takes the object form. "For" is among them although it can
 * also mean "because" and open a clause, which is why the rule below asks more of it than of the
 * others.
 */
const WITH = set('with to from of at by about between without against toward towards behind near beside under around into onto for')

/**
 * True for a past form, a present form or a modal, the tags that can carry a sentence with a
 * subject before them. The plain form (VB), the "ing" form (VBG) and the participle (VBN) do not
 * count.
 */
const finite = ({ tag }: { tag: string }) => /^(?:VB[DZP]|MD)$/.test(tag)

/** "with he", "between you and I" */
const behind: Rule = ({ words }, at) => {
  // The pronoun is looked for right behind the preposition first. The longer patterns further
  // down, with a second person after "and", read on from the same three words.
  const [preposition, who, next] = [words[at], words[at + 1], words[at + 2]]
  // The tag RP means a particle that belongs to its verb, as "up" does in "give up". A pronoun
  // after it need not be its object.
  if (!WITH.has(preposition.low) || preposition.tag === 'RP') return
  // "Two of they", "some of they were late". Behind a number or a word of quantity the phrase is
  // clear by itself, so this case comes before the general one, which would give up at the verb
  // "were". "Of I" is not taken here and goes on to the general case.
  if (preposition.low === 'of' && /^(?:he|she|we|they)$/.test(who.low)
    && (words[at - 1].tag === 'CD' || /^(?:some|all|none|both|one|each|many|most|few|any)$/.test(words[at - 1].low))) {
    return mark(at + 1, at + 1, OBJECT[who.low], `Behind “of” stands “${OBJECT[who.low]}”.`)
  }
  // Once inside this block the rule ends, with a mark or without one. The patterns with "and"
  // below are therefore reached only when the first word is no subject pronoun, or has no space
  // noted.
  if (OBJECT[who.low] && who.space) {
    // Each condition here is a reason to stay silent. A small "i", or one before a bracket or a
    // full stop with more text behind it, need not be the pronoun. A verb next, or an adverb and
    // then a verb, means that a whole clause follows, as in "about he never went". "For" needs an
    // end right after the pronoun. "And" stops the rule except after "between": "between he and
    // Tom" gives "him", while "with he and Tom" is left alone.
    if (who.low === 'i' && (who.text === 'i' || next.low === ')' || next.low === '.' && words[at + 3].low !== '') || /^["“]$/.test(next.low)
      || !(ends(next) || /^(?:IN|CC|TO|RB)$/.test(next.tag)) || preposition.low === 'for' && !ends(next) || finite(next)
      || next.tag.startsWith('RB') && finite(words[at + 3]) || /^(?:who|and|'\w+|or)$/.test(next.low) && (next.low !== 'and' || preposition.low !== 'between')
      || isVerb(next) || next.low === '' && preposition.low === 'for') return
    return mark(at + 1, at + 1, OBJECT[who.low], `Behind “${preposition.text}” stands “${OBJECT[who.low]}”.`)
  }
  // "between you and I", "for John and I"
  const place = /^(?:PRP|NNP)$/.test(who.tag) ? at + 2 : /^(?:my|his|her|the)$/.test(who.low) && isNoun(next) ? at + 3 : 0
  // The place is where "and" must stand, and 0 means that no pattern fits. In "between you and I"
  // it is two words after the preposition, in "for my brother and I" three. A verb, an adverb or a
  // short form such as "'m" after the pronoun shows that it is the subject of a new clause, so it
  // must keep its form.
  if (!place || words[place].low !== 'and' || !OBJECT[words[place + 1].low] || finite(words[place + 2]) || isVerb(words[place + 2])
    || words[place + 2].tag.startsWith('RB') || words[place + 2].low.startsWith("'")) return
  // Only a pronoun that closes its phrase is taken. An opening quotation mark is ruled out by
  // name, because what it opens may still belong to the sentence.
  if (!ends(words[place + 2]) || /^["“]$/.test(words[place + 2].low)) return
  // Only the pronoun is marked, not the whole phrase: in "between you and I" the fourth word is
  // replaced by "me" and "you and" stays.
  return mark(place + 1, place + 1, OBJECT[words[place + 1].low], `Behind “${preposition.text}” stands “${OBJECT[words[place + 1].low]}”.`)
}

/** "Him went home", "because them are late", "Me and Tom went" */
const heading: Rule = ({ words }, at) => {
  // Here the place is that of the pronoun. The word before tells whether a clause begins, and the
  // word after whether the pronoun does something.
  const [before, who, next] = [words[at - 1], words[at], words[at + 1]]
  // "US" in capitals is the country, and words marked as spoken are left as they are. Before the
  // pronoun there must be an empty word, as at the edge of the line, or a word that can open a
  // clause. After anything else the object form may well be right.
  if (!SUBJECT[who.low] || who.text === 'US' || who.spoken || !/^(?:|and|but|because|when|if|while|although|so)$/.test(before.low)) return
  // "Them boys went home" needs "those", not "they", so it is settled before the general answer is
  // chosen. The spread keeps the mark as it is and only adds the flag.
  if (who.low === 'them' && before.low === '' && next.tag === 'NNS' && finite(words[at + 2])) return { ...mark(at, at, 'those', 'In front of a noun stands “those”.'), meant: true }
  const right = SUBJECT[who.low]
  const says = `Who does something is “${right}”.`
  // At the very start "them", "him" and "us" need only a verb next, even one that could be a noun
  // too. "Her" may also say whose something is, so it needs more: the next word can be no noun, is
  // not "left", and no noun follows. "Her went there" is marked, but "Her newly painted house" is
  // not, since "house" comes after what may look like a verb.
  if (before.low === '' && /^(?:them|him|us)$/.test(who.low) && finite(next) || before.low === '' && who.low === 'her'
    && (finite(next) && !isNoun(words[at + 2]) && next.low !== 'left' && !may(next, 'NN NNS') || next.tag === 'RB' && finite(words[at + 2]) && !isNoun(words[at + 3]))) return mark(at, at, right, says)
  // "Because them are late" gives "they". "Me" at the start is handled here as well, not above.
  // After "and", "but" or "so" an earlier verb silences the rule, since the pronoun may be the
  // object of that verb. A next word that could be a noun does the same. "Her" is left out, as the
  // stricter test above is the only one that takes it without "and".
  if (finite(next) && !may(next, 'NN NNS') && next.low !== 'being' && !(before.low !== '' && /^(?:and|but|so)$/.test(before.low) && words.slice(0, at).some(isVerb))
    && who.low !== 'her') return mark(at, at, right, says)
  // From here on only "Me and …" at the start of the line is left, with any of the object pronouns
  // in front.
  if (next.low !== 'and' || before.low !== '') return
  // The other one: a name, "my brother", "him".
  let end = at + 2
  // Steps over the words in front of the noun: in "my little brother" it passes "my" and "little"
  // and stops at "brother". A word with another tag ends the walk, so it cannot run on into the
  // verb.
  while (/^(?:PRP\$|DT|JJ|NN)$/.test(words[end].tag) && !isNoun(words[end])) end++
  // A noun of several words is taken whole, so "Tom Smith" ends at "Smith". Otherwise the next
  // word would be "Smith" where the verb is expected.
  while (isNoun(words[end + 1]) && isNoun(words[end])) end++
  // The walk may have stopped at something that is nobody at all. Only a noun or a pronoun can be
  // the second person.
  if (!isNoun(words[end]) && !SUBJECT[words[end].low] && words[end].tag !== 'PRP') return
  const verb = words[end + 1]
  // The phrase must do something. Without a verb, an adverb with a verb behind it, "used" or
  // "both", "Me and Tom" may be a heading or a caption and stays. "Me and Tom often went" passes
  // through the test for the adverb.
  if (!finite(verb) && verb.low !== 'used' && !(words[end + 1].tag === 'RB' && finite(words[end + 2])) && words[end + 1].low !== 'both') return
  // Names keep the letters as written, since the text is used and not the small form.
  const other = words.slice(at + 2, end + 1).map(({ low, text }) => SUBJECT[low] ?? text).join(' ')
  // The whole phrase is replaced because the order changes too: "Me and Tom went" gives "Tom and
  // I". The other pronouns keep their place, so "Him and Tom went" gives "he and Tom".
  return { ...mark(at, end, who.low === 'me' ? `${other} and I` : `${right} and ${other}`, says), meant: true }
}

/** "My brother and me went" */
const second: Rule = ({ words }, at) => {
  // Here the place is that of "and", and the pronoun is the second of the two. This also reaches
  // "My brother and me work", where the rule above holds back if the verb could be a noun.
  const [and, who, verb] = [words[at], words[at + 1], words[at + 2]]
  // "Her" is left out because it may belong to a noun that follows. An auxiliary is accepted even
  // when its tag is not one of the finite ones, as long as it is read as a verb.
  if (and.low !== 'and' || !SUBJECT[who.low] || who.spoken || who.low === 'her' || !finite(verb) && !(AUXILIARY.has(verb.low) && isVerb(verb))) return
  const place = at - 1
  if (!/^(?:NN|NNP|PRP)$/.test(words[place].tag)) return
  // The start of the phrase, one word further back if "my" or "the" stands before the noun.
  // Nothing else is stepped over: in "The old man and me went" the phrase counts from "man", "old"
  // stands before it, and the rule stays silent.
  const from = /^(?:PRP\$|DT)$/.test(words[place - 1].tag) ? place - 1 : place
  // The phrase must open the line. In "She saw my brother and me" the word before "my" is "saw",
  // so "me" is an object and rightly stays.
  return words[from - 1].low === '' ? mark(at + 1, at + 1, SUBJECT[who.low], `Who does something is “${SUBJECT[who.low]}”.`) : null
}

/**
 * Where a row lists several words on both sides, they answer each other by position: "hisself" is
 * first and gets "himself", "ourself" is fourth and gets "ourselves". That is why "themselves"
 * stands there twice. A word added on one side needs its partner at the same position on the
 * other. Rows with a single word behind the arrow offer it for whatever the brackets hold.
 */
const rows = table('Did you mean “%”?', `
  [her|their|your|our 's] .|and|is|was|to|from|in|but > hers|theirs|yours|ours
  [hisself|theirselves|theirself|ourself] > himself|themselves|themselves|ourselves
  woman|boy|girl|child|friend|children|men|women|teacher|doctor|brother|sister|uncle|aunt|neighbor|someone|somebody|everyone|anyone [which] VB*|MD > who
  is|was the|a|this man|person [which] VB*|MD > who
  !in|of|at|on|from|inside|near|to DT|PRP$ thing|things|book|books|house|car|film|movie|song|table|computer|city|phone|letter|story|word|problem|idea|game|letter [who] is|was|are|were|has|had|VBD > that
`)

/**
 * All four carry the same id, so whoever goes by the id alone treats them as one rule. The table
 * comes first.
 */
export const PRONOUNS: [string, Rule][] = [['ENGLISH_PRONOUN', rows], ['ENGLISH_PRONOUN', behind], ['ENGLISH_PRONOUN', heading], ['ENGLISH_PRONOUN', second]]
