/*
 * Number is made to agree between a noun and its counting word, and between a subject and its
 * verb. The rules first find a sure sign of one or many, such as “five”, “people” or “everyone”,
 * then rule out readings in which the form is right, and only then ask line.form for the other
 * form. Word lists matter as much as tags, because a verb without its “s” is easily tagged as a
 * noun or adjective. The words are bounded by entries with an empty low, which end the walks along
 * the line and match the empty choice in several patterns. The list at the end hands each rule out
 * with its code.
 */
import { COUNTABLE, ROLES } from './countable'
import { ends, isNoun, isVerb, mark, may, set, type Rule } from './line'
import { SUBJECTS } from './clause'
import { SOMEONE } from './usual'

// More than one, and the noun or the verb that stands as if it were one: "more and more student", "people is".

const UNITS = set('word story place thing week year hour minute month bottle cup glass piece kilo kilometer kilometre euro dollar day advantage disadvantage reason problem job language subject question generation task type kind project result exercise answer difference event date habit idea experience')
/**
 * “one” is missing on purpose of the rules that read this list: each word here asks for a plural
 * behind it, though “few” and “different” count only after further tests.
 */
const MANY = set('many several various these those two three four five six seven eight nine ten twenty thirty different few')
/** "more and more student", "five woman", "three bottle of water" */
const plural: Rule = (line, at) => {
  const { words } = line
  const [noun, next] = [words[at], words[at + 1]]
  // The noun must be small, singular and in one of three lists. A noun that can be its own plural
  // is dropped by the NNS test, and one without a blank before it may be part of a compound.
  if (noun.tag !== 'NN' || noun.text !== noun.low || !(COUNTABLE.has(noun.low) || SOMEONE.has(noun.low) || UNITS.has(noun.low)) || may(noun, 'NNS') || !noun.space || noun.spoken && UNITS.has(noun.low) || next.low === 'of' && /^(?:kind|type)$/.test(noun.low) || noun.low === 'reason' && words[at - 1].low === 'of' || /^(?:sky|couple)$/.test(noun.low) || noun.low === 'subject') return
  // If another noun or an adjective follows, this one may only describe it, as in “three bottle
  // openers”. “and” is let through when a new phrase or a verb comes behind it: “five student and
  // a teacher”.
  if (isNoun(next) || /^(?:JJ|VBG|POS|CD|FW|VBN)$/.test(next.tag) || /^[-/'’]|^(?:and|or|old)$/.test(next.low) && !/^(?:DT|CD|PRP\$?|VB[DZP])$/.test(words[at + 2].tag)) return
  let from = at - 1
  // At most two adjectives are stepped over. Words in MANY can be tagged as adjectives too and
  // must stop the walk, or “many young student” would lose its counting word.
  while (words[from].tag === 'JJ' && !MANY.has(words[from].low) && from > at - 3) from--
  const [count, before] = [words[from], words[from - 1]]
  // “a number of” means many, but “the number of” is itself one thing, so the article before it is
  // looked at.
  const more = count.low === 'more' && before.low === 'and' && words[from - 2].low === 'more' || count.low === 'of' && /^(?:lot|lots|plenty|couple|kinds|types|number)$/.test(before.low) && (before.low !== 'number' || words[from - 2].low === 'a') && before.low !== 'plenty'
  // Digits count from 2 to 99; 1 asks for no plural.
  const digits = /^(?:[2-9]|[1-9]\d)$/.test(count.low)
  if (!more && !MANY.has(count.low) && !digits) return
  // A bare “few” is passed over and needs “a” or “the” before it; “different” needs a word such as
  // “many” or “some”.
  if (count.low === 'few' && before.low !== 'a' && before.low !== 'the' || count.low === 'different' && !/^(?:many|some|with|in|from)$/.test(before.low)) return
  // A number behind such words is often a label and no count: “chapter 3 exercise” must not become
  // “exercises”. The same goes for a number behind a name or another number. “and” and the comma
  // are exempt.
  if ((count.tag === 'CD' || digits) && (/^(?:a|an|the|one|of|at|and|or|to|this|that|by|no|number|page|chapter|part|room|category|his|her|my|our|-|–|:|#|\$|\.|,)$/.test(before.low) && !(before.low === 'and' || before.low === ',') || before.tag === 'CD' || /^NNP/.test(before.tag))) return
  const right = line.form(noun, 'NNS', 'NN')
  return right === noun.low ? null : mark(at, at, right, 'More than one: the noun stands in the plural.')
}

/** "A lot of people lives in cities." */
const people: Rule = (line, at) => {
  const { words } = line
  const [before, who] = [words[at - 1], words[at]]
  if (!/^(?:people|children|women|men)$/.test(who.low) || who.spoken) return
  // One adverb may stand between subject and verb, as in “people often lives”; the mark then falls
  // on the word behind it.
  const place = /^(?:always|often|usually|never|also|really|sometimes|still)$/.test(words[at + 1].low) ? at + 2 : at + 1
  const verb = words[place]
  if (verb.tag !== 'VBZ' || verb.low.startsWith("'") || !/^(?:|many|most|some|of|these|because|that|and|but|,|when|if|young|old|other|the)$/.test(before.low) || before.low === 'of' && !/^(?:lots?|most|some|many|plenty)$/.test(words[at - 2].low) || verb.low === 'goes') return
  // In “one of the people is” the verb belongs to “one”. So “the people” counts only at the start
  // of a clause or with a word such as “friendly” behind the verb.
  if (before.low === 'the' && !/^(?:always|very|so|not|too|friendly|nice|happy|angry)$/.test(words[place + 1].low) && !/^(?:|because|and|,|but)$/.test(words[at - 2].low)) return
  const right = verb.low === 'is' ? 'are' : verb.low === 'has' ? 'have' : line.form(verb, 'VBP')
  return right === verb.low ? null : mark(place, place, right, `“${who.text}” are many.`)
}

const KIN = set('mother father brother sister uncle aunt cousin grandmother grandfather husband wife son daughter friend teacher boss dad mum mom neighbour neighbor boyfriend girlfriend coach school class dog cat roommate colleague nephew niece grandma grandpa')
/**
 * These are plain forms, and a match means that the “s” is missing. Other rules below read the
 * list as well, so a word added here widens them too.
 */
const DOES = set(`help support work live play like love want need know think say tell make take give go come get see speak talk teach study learn read write drive cook eat drink sleep watch visit call ask start finish begin use buy sell pay wait walk run sing dance wear feel leave bring hate enjoy try understand travel always
  prepare clean wash listen look stay wake believe laugh smile cry shout complain prefer remember forget send open close stop spend save win lose arrive return become grow keep put fall turn`)
/** "My cousin support Real Madrid", "my mother sometimes watch it" */
const third: Rule = (line, at) => {
  const { words } = line
  const [mine, noun] = [words[at], words[at + 1]]
  // The whole sentence is searched for a question mark, since in “Does my mother like it?” the
  // plain form is right. The empty choice in the pattern lets the phrase open the sentence.
  if (mine.tag !== 'PRP$' || !KIN.has(noun.low) || mine.spoken || words.some(({ low }) => low === '?') || !/^(?:|because|and|but|,|so|when|if|morning|day|week|evening|weekend|night|year|now|sometimes|usually|then)$/.test(words[at - 1].low)) return
  const place = /^(?:always|often|usually|never|also|really|sometimes|still|only|just)$/.test(words[at + 2].low) ? at + 3 : at + 2
  const [verb, next] = [words[place], words[place + 1]]
  if (verb.low === 'do' && next.low === "n't") return mark(place, place + 1, `does${next.text}`, `“${noun.text}” is one: “doesn’t”.`)
  // A verb whose past looks like its plain form is left alone: “my father put it there” is right
  // if it tells of the past.
  if (!DOES.has(verb.low) || !verb.space || verb.text !== verb.low || may(verb, 'VBD')) return
  if (/^(?:and|,)$/.test(words[at - 1].low) && /^(?:let|help|make|makes|made|see|saw|hear|heard|watch|watched|and)$/.test(words[at - 2].low)) return
  // "My school work is hard": no other verb may follow in the clause.
  for (let step = place + 1; words[step].low && !/^[.,;:!?]$/.test(words[step].low) && !/^(?:and|but|because|when|if|that|who|what|how|where|while|so|or|which)$/.test(words[step].low); step++) if (/^(?:VB[DZP]|MD)$/.test(words[step].tag)) return
  if (!/^(?:DT|PRP\$?|TO|IN|RB|NNP|CD|JJ|NNS?|CC|VBG)$/.test(next.tag) && !ends(next)) return
  if (words[at - 1].low !== '' && /^(?:let|may|make|made|suggest|demand|insist|ask|wish)/.test(words.slice(Math.max(0, at - 7), at).map(({ low }) => low).join(' '))) return
  const right = line.form(verb, 'VBZ')
  // A word not tagged as a verb with nothing behind it is probably a noun, as in “my school
  // play.”, and gets no mark.
  return right === verb.low || !isVerb(verb) && ends(next) ? null : mark(place, place, right, `“${noun.text}” is one: the verb ends in “s”.`)
}

/** "One of my friend lives in Canada." */
const among: Rule = (line, at) => {
  const { words } = line
  const [one, of, the, noun, next] = [words[at], words[at + 1], words[at + 2], words[at + 3], words[at + 4]]
  if (one.low !== 'one' || isNoun(words[at - 1]) || /^(?:any|some|every|no)$/.test(words[at - 1].low) || of.low !== 'of' || /^['’]/.test(next.low) || !/^(?:my|your|his|her|our|their|these|those)$/.test(the.low) || noun.tag !== 'NN' || !(SOMEONE.has(noun.low) || COUNTABLE.has(noun.low)) || may(noun, 'NNS')) return
  // The noun phrase has to end here, or “one of my school friends” would be marked. “lives” may be
  // tagged as a noun, so a word also passes if it can be a verb in “s” and DOES knows it without
  // that letter.
  return /^(?:VB[DZP]|MD|IN|RB)$/.test(next.tag) || ends(next) || may(next, 'VBZ') && DOES.has(next.low.slice(0, -1)) ? mark(at + 3, at + 3, line.form(noun, 'NNS', 'NN'), 'One of several: the noun stands in the plural.') : null
}

/** "She eats a sandwich and drink a coffee." */
const joined: Rule = (line, at) => {
  const { words } = line
  const [and, verb, next] = [words[at], words[at + 1], words[at + 2]]
  // A word that can also be a noun needs something like an object behind it, so that two joined
  // nouns are not taken for verbs.
  if (!/^(?:and|or)$/.test(and.low) || and.spoken || !/^VBP?$/.test(verb.tag) || !DOES.has(verb.low) || verb.text !== verb.low || may(verb, 'VBD VBN') || next.low === 'not' || may(verb, 'NN') && !/^(?:DT|PRP\$?|IN|TO|NNP)$/.test(next.tag)) return
  let place = at - 1
  // The walk goes back to the last sign or joining word, or to the edge, and what lies between is
  // the clause whose verb is copied.
  while (words[place].low && !/^[.;:!?“”",]$/.test(words[place].low) && !/^(?:and|but|because|when|if|that|who|which|so|while)$/.test(words[place].low)) place--
  if (/^(?:that|who|which)$/.test(words[place].low)) return
  const clause = words.slice(place + 1, at)
  const main = clause.findIndex(({ tag }) => /^(?:VB[A-Z]?|MD|TO)$/.test(tag))
  // The first verb must have something before it, stand in the “s” form or the past, and be the
  // only one. In “he wants to eat and drink” the second verb goes with “eat” and is right, and
  // “helped” also takes plain forms behind it.
  if (main < 1 || !/^VB[ZD]$/.test(clause[main].tag) || clause.slice(main + 1).some(({ tag, low }) => /^(?:VB[A-Z]?|MD|TO|NNS)$/.test(tag) && tag !== 'NNS' || low === 'to') || /^(?:is|was|has|had|does|did|were|'s|'d|let|lets|helps|helped|makes|made)$/.test(clause[main].low)) return
  // An adverb before the verb is stepped over, as in “she often eats”. If nothing stands before
  // that adverb, who is undefined, which the tests below allow for.
  const who = clause[main - 1].tag === 'RB' ? clause[main - 2] : clause[main - 1]
  if (who && isNoun(who) && may(clause[main], 'NNS')) return
  // A present form needs a singular subject. A past form that could also be a present or a
  // participle is believed only behind a word in SUBJECTS.
  if (!who || !/^(?:he|she|it|everybody|everyone|nobody)$/.test(who.low) && !/^(?:NN|NNP)$/.test(who.tag) && clause[main].tag === 'VBZ' || clause[main].tag === 'VBD' && (may(clause[main], 'VBP VBN') && !SUBJECTS.has(who.low) || !SUBJECTS.has(who.low) && !isNoun(who))) return
  // The tag of the first verb decides: after “eats” the word “drink” becomes “drinks”, and after a
  // past form it would go into the past.
  const right = line.form(verb, clause[main].tag)
  return right === verb.low ? null : mark(at + 1, at + 1, right, `This verb stands in the same form as “${clause[main].text}”.`)
}

/** "Many student sleep too little." */
const crowd: Rule = (line, at) => {
  const { words } = line
  const [many, who, verb, next] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  // Something must follow the verb, because “some student work.” can be right with “work” as a
  // noun. A singular noun behind it speaks for a compound too.
  if (!(/^(?:many|some|most|few|all)$/.test(many.low) || many.low === 'more' && words[at - 1].low === 'and') || who.tag !== 'NN' || !ROLES.has(who.low) && !SOMEONE.has(who.low) || !DOES.has(verb.low) || isNoun(next) && next.tag !== 'NNS' || ends(next)) return
  return mark(at + 1, at + 1, line.form(who, 'NNS', 'NN'), 'More than one: the noun stands in the plural.')
}

/** "I know somebody who work there." */
const related: Rule = (line, at) => {
  const { words } = line
  const [one, who, verb, next] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  // An indefinite word such as “somebody” is enough alone, while a noun needs “a” or a possessive
  // before it to be surely one. A verb that could be in the past is left alone.
  if (who.low !== 'who' || who.spoken || !/^(?:somebody|someone|everybody|everyone|anybody|anyone|nobody)$/.test(one.low) && !(one.tag === 'NN' && SOMEONE.has(one.low) && /^(?:a|an|my|his|her|our|their)$/.test(words[at - 1].low)) || !DOES.has(verb.low) || !/^VBP?$/.test(verb.tag) || may(verb, 'VBD') || isNoun(next) && may(verb, 'NN')) return
  return mark(at + 2, at + 2, line.form(verb, 'VBZ'), `“${one.text}” is one: the verb ends in “s”.`)
}

/** "We should plant more tree." */
const more: Rule = (line, at) => {
  const { words } = line
  const [before, word, noun, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  // “more teacher than friend” compares two things and counts nothing, hence the words excluded at
  // the end. The word before “more” must be a verb or one of a few that lead to an amount.
  if (word.low !== 'more' || noun.tag !== 'NN' || !COUNTABLE.has(noun.low) || may(noun, 'NNS JJ') || !isVerb(before) && !/^(?:any|many|much|some|with|for|are)$/.test(before.low) || isNoun(next) || !ends(next) && !/^(?:IN|RB|TO|CC|MD)$/.test(next.tag) || /^(?:than|or|of)$/.test(next.low)) return
  return mark(at + 1, at + 1, line.form(noun, 'NNS', 'NN'), 'More than one: the noun stands in the plural.')
}

/** "Before the festival, everyone clean the house." */
const everyone: Rule = (line, at) => {
  const { words } = line
  const [before, who, verb, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!/^(?:everyone|everybody|nobody|somebody|someone)$/.test(who.low) || who.spoken || !DOES.has(verb.low) || !/^(?:VBP?|NN|JJ)$/.test(verb.tag) || may(verb, 'VBD') || !/^(?:DT|PRP\$?|RB|TO|IN|NNS|JJ)$/.test(next.tag) || /^(?:your|down|up)$/.test(next.low)) return
  // No verb may stand before the subject, since “let everyone clean the house” is right. The
  // search for the first real word cannot fail, because the subject itself is one.
  const led = before.low === ',' && /^(?:IN|RB)$/.test(words.find(({ low }) => low !== '')!.tag) && words.slice(0, at).every(word => !isVerb(word))
    || isNoun(before) && words.find(({ low }) => low !== '')!.tag === 'IN' && words.slice(0, at).every(word => !isVerb(word) && word.low !== ',')
  // At the very start of a sentence nothing is marked: “Everyone clean the house” may be a
  // command.
  return led || /^(?:because|when|but)$/.test(before.low) ? mark(at + 1, at + 1, line.form(verb, 'VBZ'), `“${who.text}” is one: the verb ends in “s”.`) : null
}

/** "People who says that sport is boring" */
const relatives: Rule = (line, at) => {
  const { words } = line
  const [who, verb] = [words[at + 1], words[at + 2]]
  // “is” and “has” behind “who” are left alone, and so are short forms with an apostrophe.
  if (!/^(?:people|men|women|children|students|friends|parents|tourists|those)$/.test(words[at].low) || who.low !== 'who' || who.spoken || verb.tag !== 'VBZ' || verb.low.startsWith("'") || /^(?:is|has)$/.test(verb.low)) return
  return mark(at + 2, at + 2, line.form(verb, 'VBP'), `“${words[at].text}” are many.`)
}

/** "Learning a language open many doors." */
const doing: Rule = (line, at) => {
  const { words } = line
  if (words[at].tag !== 'VBG' || words[at - 1].low !== '' || words[at].spoken) return
  let place = at + 1
  // The walk runs over everything that can belong to the activity and stops at a known verb right
  // behind a noun: in “Learning a language open many doors” at “open”, even if that is tagged as
  // an adjective. “like” tagged as a preposition is walked over.
  while (/^(?:DT|PRP\$?|JJ|NNS?|NNP|IN|RB|VBN)$/.test(words[place].tag) && !(DOES.has(words[place].low) && words[place].tag !== 'IN' && isNoun(words[place - 1]))) place++
  const [before, verb, next] = [words[place - 1], words[place], words[place + 1]]
  // The noun before the verb must be singular. In “Growing trees give shade” the trees may be the
  // subject, and then the verb is right.
  if (!/^(?:NN|NNP)$/.test(before.tag) || !DOES.has(verb.low) || !/^(?:VBP?|JJ)$/.test(verb.tag) || may(verb, 'VBD') || !/^(?:DT|PRP\$?|JJ|NNS)$/.test(next.tag)) return
  return mark(place, place, line.form(verb, 'VBZ'), 'What someone does is one thing: the verb ends in “s”.')
}

/**
 * Rules that change a verb go under agreement and those that change a noun under number, except
 * among, which has a code of its own. A new rule has no effect until it is paired with a code
 * here.
 */
export const SEVERAL: [string, Rule][] = [['ENGLISH_AGREEMENT', doing], ['ENGLISH_AGREEMENT', relatives], ['ENGLISH_NUMBER', more], ['ENGLISH_AGREEMENT', everyone], ['ENGLISH_NUMBER', crowd], ['ENGLISH_AGREEMENT', related], ['ONE_OF_THE', among], ['ENGLISH_AGREEMENT', joined], ['ENGLISH_NUMBER', plural], ['ENGLISH_AGREEMENT', people], ['ENGLISH_AGREEMENT', third]]
