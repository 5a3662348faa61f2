/*
 * Finds a word that repeats what another word already said, and proposes the sentence without it.
 * A rule gets the words and one position, tests the words around that position in a row of early
 * returns, and gives back a mark only if every test passes. Since a mark swaps a stretch of words
 * for new text, a surplus word is dropped by marking it together with a neighbour and writing back
 * the neighbour alone. The rules share no state, and the rest of the program reaches them through
 * the exported groups at the end.
 */
import { FIRST } from '../reading/line'
import { mark, rules, type Rule } from '../reading/marks'
import { SOMEONE } from '../reading/nouns'
import { ends, has, is, isEdge, isNoun, isPresent, isVerb, set, SUBJECTS, tagged, written } from '../reading/words'

// A word too many, since another one says it already: "Although he was tired, but he went", "My father he works".

/** "Although he was tired, but he went", "Because it rained, so we stayed" */
const although: Rule = ({ words }, at) => {
  // The rule is anchored on the comma, so the word it may drop is one place further on and the
  // start of the main clause two places on.
  const comma = words[at], word = words[at + 1], next = words[at + 2]
  // What follows “but” or “so” has to look like the start of a clause: a pronoun, determiner,
  // possessive, name or “there”. “Although tired, but happy” stops here, because “happy” is none
  // of these.
  if (comma.low !== ',' || !is(word, 'but so') || !tagged(next, 'PRP DT PRP$ NNP EX')) return
  // The opening word decides whether the later one is surplus, so it is read from the start of the
  // words and not from beside the comma.
  const first = words[FIRST]
  // The pairs are fixed: “but” answers “although” or “though”, and “so” answers “because” or
  // “since”. An earlier comma ends the search, as it may already have closed the first clause: in
  // “Although he was tired, he went, but she stayed” the “but” joins a third clause and has to
  // stay.
  if (!is(first, word.low === 'but' ? 'although though' : 'because since') || has(words.slice(0, at), ',')) return
  // The mark spans “but he” and puts “he” in its place, which takes the “but” out.
  return mark(at + 1, at + 2, written(next), `Behind “${first.text}” no “${word.text}” is needed.`)
}

/** "Although it was raining but we went out." */
const althoughBut: Rule = ({ words }, at) => {
  // Here the anchor is “but” itself, since this form has no comma to start from.
  const before = words[at - 1], but = words[at], who = words[at + 1]
  // A comma before “but” is left to the rule above, so that one sentence is not marked by both.
  // The word behind must be a subject: “strange but true” joins two adjectives and does not count.
  if (but.low !== 'but' || but.spoken || !is(who, SUBJECTS) || before.low === ',') return
  const first = words[FIRST]
  // Any earlier comma, semicolon, colon or dash may have ended the “although” clause, and “but”
  // could then be right.
  if (!is(first, 'although though') || has(words.slice(0, at), ', ; : — –')) return
  // The word before is marked too, so that the missing comma can be attached to it: “raining but”
  // becomes “raining,”.
  return mark(at - 1, at, `${before.text},`, `Behind “${first.text}” no “but” is needed.`)
}

/** "My father he works in a bank." */
const sameSubject: Rule = ({ words }, at) => {
  // Four words in a row are needed, as in “My father he works”: possessive, person, pronoun, verb.
  const mine = words[at], noun = words[at + 1], who = words[at + 2], verb = words[at + 3]
  if (!isEdge(words[at - 1]) || mine.tag !== 'PRP$') return
  // A few plurals and “family” are accepted beside the shared list of persons, which is what lets
  // “they” be found as the surplus word.
  if (!is(noun, SOMEONE) && !is(noun, 'parents friends brothers sisters family')) return
  if (!is(who, 'he she they') || mine.spoken) return
  // The verb test comes last and decides between a mark and nothing. “father he” is replaced by
  // “father”, so the possessive and the verb stay untouched.
  return isPresent(verb) ? mark(at + 1, at + 2, noun.text, `“${who.text}” says again who is meant.`) : null
}

/** "The obstacles which we have to overcome them" */
const sameObject: Rule = ({ words }, at) => {
  // The anchor is the relative word, with its noun before it and the subject of the relative
  // clause behind it.
  const noun = words[at - 1], which = words[at], who = words[at + 1]
  if (!is(which, 'which that who') || !isNoun(noun) || !is(who, 'i you he she we they') || which.spoken) return
  // “That” may also open a reported clause. In “He told people that they saw it” the word before
  // “people” is a verb, so the rule stops; “the car that we bought it” has a determiner there and
  // goes on.
  if (which.low === 'that' && !tagged(words[at - 2], 'DT PRP$ JJ')) return
  let place = at + 2
  // Walks from behind the subject to the main verb, over modals, adverbs and “to”. “Have”, “want”
  // and “need” are stepped over just where “to” or a participle follows, otherwise they are the
  // main verb. In “The obstacles which we have to overcome them”, counted from 0, it starts at 4
  // (“have”), passes 5 (“to”) and stops at 6 (“overcome”).
  while (tagged(words[place], 'MD RB TO')
    || is(words[place], 'have has had want need') && tagged(words[place + 1], 'TO VBN')) place++
  const verb = words[place], it = words[place + 1], next = words[place + 2]
  // The pronoun counts as left over if the clause ends behind it or one of a few words follows.
  // “The shop which we told them about” is passed over, because “about” still needs “which” and
  // “them” is a real object.
  if (!isVerb(verb) || !is(it, 'it them') || !ends(next) && !is(next, 'the very every in on')) return
  // The verb and its pronoun are marked and the verb alone is written back: “overcome them”
  // becomes “overcome”.
  return mark(place, place + 1, verb.text, `“${it.text}” says again what “${which.text}” says.`)
}

/**
 * The list begins at ten, so “he turned to one and said” cannot be taken for an age.
 */
const AGES = set('ten eleven twelve thirteen fourteen fifteen sixteen seventeen eighteen nineteen twenty thirty forty fifty sixty seventy eighty ninety')
/** "until I turned to fourteen" */
const turned: Rule = ({ words }, at) => {
  // Verb, “to”, age and the word after it are read together, because that last word shows whether
  // the number stands alone.
  const turned = words[at], to = words[at + 1], age = words[at + 2], next = words[at + 3]
  if (!is(turned, 'turn turns turned turning') || !is(to, 'to into') || !is(age, AGES)) return
  // A number that counts something is no age: “turned to twenty men” has “men” behind it and gets
  // no mark. Where the number stands alone, “turned to” shrinks to “turned”.
  return ends(next) || is(next, 'last this in on and') ? mark(at, at + 1, turned.text, 'Who is a year older “turns” his age, without a “to”.') : null
}

/**
 * Serves as test and answer in one: a word without an entry gives undefined, which ends the rule,
 * and a word with one gives its replacement.
 */
const ANY: Record<string, string> = { nothing: 'anything', nobody: 'anybody', nowhere: 'anywhere', none: 'any', 'no': 'any' }
/** "He didn't say nothing" */
const twoDenials: Rule = ({ words }, at) => {
  // The anchor is the first denial, which stays as it is; the marks below all fall on the second
  // one.
  const not = words[at], verb = words[at + 1]
  // “n't” is a word of its own here, so “didn't say” is read as “did”, “n't”, “say”.
  if (!is(not, "n't never not") || not.spoken) return
  const says = 'One “no” is enough.'
  // These shapes are tried for the short form alone, and before the general search, which wants a
  // verb directly behind the denial and would miss the first two.
  if (not.low === "n't") {
    // “Doesn't never” keeps its “n't”, and just “never” turns into “ever”.
    if (verb.low === 'never') return mark(at + 1, at + 1, 'ever', says)
    // “No” must have a noun behind it, as in “hasn't no money”, which becomes “hasn't any money”.
    if (verb.low === 'no' && isNoun(words[at + 2])) return mark(at + 1, at + 1, 'any', says)
    // "I don't smoke no more."
    for (let place = at + 2; place < at + 8 && !isEdge(words[place]); place++) {
      const more = words[place].low === 'no' && words[place + 1].low === 'more'
      // Something has to end behind “more”. In “don't want no more bread” it belongs to “bread”,
      // and “anymore” would be wrong.
      if (more && ends(words[place + 2])) return mark(place, place + 1, 'anymore', says)
    }
  }
  // Without a verb behind the denial there is no second one to look for: “It's not nothing” means
  // what it says and stops here.
  if (!isVerb(verb) || is(verb, 'be been for do')) return
  // One short word may stand between the verb and the second denial. “Didn't say nothing” looks
  // two places on, “didn't talk to nobody” and “didn't give me nothing” look three places on.
  const place = is(words[at + 2], 'to at with about of in him her me them us') ? at + 3 : at + 2
  const before = words[place - 1], no = words[place], next = words[place + 1]
  // “No one” is two words and has to be tried before the lookup, which knows “no” alone and could
  // at best answer “any”.
  if (no.low === 'no' && next.low === 'one') return mark(place, place + 1, 'anyone', says)
  const any = ANY[no.low]
  if (!any || before.low === ',') return
  // “No” is changed in front of a noun, but not in set phrases: “no longer”, “no doubt” and “no
  // matter” have no form with “any”.
  if (no.low === 'no' && (!isNoun(next) || is(next, 'longer doubt matter'))) return
  // “Nothing but”, “nothing less” and the like are phrases of their own, so “didn't want nothing
  // but peace” is left alone.
  if (no.low === 'nothing' && is(next, 'but less more of')) return
  // One word is swapped for one word: in “didn't say nothing” the mark covers “nothing” and puts
  // “anything” there.
  return mark(place, place, any, says)
}

/**
 * The rules above are not exported, so one that is missing from these rows has no effect. The
 * string at the head of a row is the name its rules share.
 */
export const NEEDLESS = rules(
  ['ENGLISH_TWOFOLD', although, althoughBut],
  ['ENGLISH_TWICE', sameSubject, sameObject, turned],
  ['ENGLISH_NO_NO', twoDenials],
)
