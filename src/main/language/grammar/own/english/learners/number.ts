/*
 * Puts right a noun left in the singular where several are meant, and a verb whose ending does not
 * fit its subject. A rule starts from one index, checks the words around it by tag and by list,
 * and gives up at the first doubt; otherwise it replaces one word, or two for “don’t”. Verb rules
 * lean mostly on DOES, noun rules on lists of countable things and people. As the tagger may
 * misread a learner’s sentence, several rules accept a wrong tag and ask the neighbours instead.
 * Nothing is kept between calls, and neighbours are read without a bounds check.
 */
import { WITH_MANY } from '../reading/forms'
import { FIRST } from '../reading/line'
import { inForm, mark, rules, type Rule } from '../reading/marks'
import { COUNTABLE, ROLES, SOMEONE } from '../reading/nouns'
import { ahead, back, ends, has, is, isFiniteVerb, isName, isNoun, isPlainVerb, isSmall, isVerb, may, set, SUBJECTS, tagged, type Word } from '../reading/words'

// More than one, and the noun or the verb that stands as if it were one: "more and more student", "people is".

const DOES = set(`
  help support work live play like love want need know think say tell make take give go come get see speak talk teach study
  learn read write drive cook eat drink sleep watch visit call ask start finish begin use buy sell pay wait walk run sing
  dance wear feel leave bring hate enjoy try understand travel always prepare clean wash listen look stay wake believe laugh
  smile cry shout complain prefer remember forget send open close stop spend save win lose arrive return become grow keep put
  fall turn`)
/** "Learning a language open many doors." */
const doing: Rule = (line, at) => {
  const { words } = line
  // Only a sentence that opens with the “ing” form is looked at.
  if (at !== FIRST || words[at].tag !== 'VBG' || words[at].spoken) return
  let place = at + 1
  // Walks over the object to find the main verb. In “Learning a language open many doors” the word
  // “open” may be tagged as an adjective and would be walked over too, so a DOES verb right behind
  // a noun stops the loop. IN is left out of that stop because “like” may be a preposition.
  for (; tagged(words[place], 'DT PRP PRP$ JJ NN NNS NNP IN RB VBN'); place++) {
    if (is(words[place], DOES) && words[place].tag !== 'IN' && isNoun(words[place - 1])) break
  }
  const before = words[place - 1], verb = words[place], next = words[place + 1]
  if (!tagged(before, 'NN NNP') || !tagged(next, 'DT PRP PRP$ JJ NNS')) return
  // Verbs such as “put” and “read” look the same in the past, where no “s” belongs, so whatever
  // can be VBD is left alone.
  if (!is(verb, DOES) || !tagged(verb, 'VB VBP JJ') || may(verb, 'VBD')) return
  return mark(place, place, line.form(verb, 'VBZ'), 'What someone does is one thing: the verb ends in “s”.')
}

/** "People who says that sport is boring" */
const relatives: Rule = (line, at) => {
  const people = line.words[at], who = line.words[at + 1], verb = line.words[at + 2]
  if (!is(people, 'people men women children students friends parents tourists those') || who.low !== 'who') return
  // A verb form beginning with an apostrophe is left alone, and so are “is” and “has”.
  if (who.spoken || verb.tag !== 'VBZ' || verb.low.startsWith("'") || is(verb, 'is has')) return
  return mark(at + 2, at + 2, line.form(verb, 'VBP'), `“${people.text}” are many.`)
}

/** "We should plant more tree." */
const more: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], word = words[at], noun = words[at + 1], next = words[at + 2]
  if (word.low !== 'more' || !isVerb(before) && !is(before, 'any many much some with for are')) return
  // A noun with the same form in the plural, or one that can be an adjective, proves nothing
  // behind “more”.
  if (noun.tag !== 'NN' || !is(noun, COUNTABLE) || may(noun, 'NNS JJ')) return
  // A noun behind this one makes it the first part of a compound, as in “more tree species”, where
  // the singular is right.
  if (is(next, 'than or of') || isNoun(next) || !ends(next) && !tagged(next, 'IN RB TO CC MD')) return
  return mark(at + 1, at + 1, line.form(noun, 'NNS', 'NN'), MANY_NOUNS)
}
/**
 * Stands below `more`, which is fine because the rule reads it only when it runs.
 */
const MANY_NOUNS = 'More than one: the noun stands in the plural.'

/** "Before the festival, everyone clean the house." */
const everyone: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], who = words[at], verb = words[at + 1], next = words[at + 2]
  if (!is(who, 'everyone everybody nobody somebody someone') || who.spoken) return
  // NN and JJ are accepted because a word like “clean” may be tagged as noun or adjective here.
  if (!is(verb, DOES) || !tagged(verb, 'VB VBP NN JJ') || may(verb, 'VBD')) return
  if (!tagged(next, 'DT PRP PRP$ RB TO IN NNS JJ') || is(next, 'your down up')) return
  // "In summer, everyone", "At the party everyone"
  const opening = words.slice(FIRST, at)
  // A verb further left could ask for the plain form, as in “they let everyone clean the house”,
  // so there must be none. In “Before the festival, everyone clean the house” there is no verb, a
  // comma stands in front and the line opens with a preposition: “cleans”.
  const led = !opening.some(isVerb)
    && (before.low === ',' ? tagged(words[FIRST], 'IN RB') : isNoun(before) && words[FIRST].tag === 'IN' && !has(opening, ','))
  if (!led && !is(before, 'because when but')) return
  return mark(at + 1, at + 1, line.form(verb, 'VBZ'), `“${who.text}” is one: the verb ends in “s”.`)
}

/** "Many student sleep too little." */
const crowd: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], many = words[at], who = words[at + 1], verb = words[at + 2], next = words[at + 3]
  // “more” counts only as the end of “more and more”; `more` deals with it alone.
  if (!is(many, 'many some most few all') && !(many.low === 'more' && before.low === 'and')) return
  if (who.tag !== 'NN' || !is(who, ROLES) && !is(who, SOMEONE) || !is(verb, DOES)) return
  // With a singular noun or the end behind it, the supposed verb may itself be a noun, as in “all
  // student work.”
  if (isNoun(next) && next.tag !== 'NNS' || ends(next)) return
  return mark(at + 1, at + 1, line.form(who, 'NNS', 'NN'), MANY_NOUNS)
}

/** "I know somebody who work there." */
const related: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], one = words[at], who = words[at + 1], verb = words[at + 2], next = words[at + 3]
  if (who.low !== 'who' || who.spoken) return
  // A noun for a person needs a word in front that allows one person: “a friend who work there”.
  // Words like “somebody” need none.
  const someone = one.tag === 'NN' && is(one, SOMEONE) && is(before, 'a an my his her our their')
  if (!someone && !is(one, 'somebody someone everybody everyone anybody anyone nobody')) return
  // If the verb can be a noun and another noun follows, the two may belong together, so nothing is
  // marked.
  if (!is(verb, DOES) || !isPlainVerb(verb) || may(verb, 'VBD') || isNoun(next) && may(verb, 'NN')) return
  return mark(at + 2, at + 2, line.form(verb, 'VBZ'), `“${one.text}” is one: the verb ends in “s”.`)
}

/** "One of my friend lives in Canada." */
const among: Rule = (line, at) => {
  const before = line.words[at - 1], one = line.words[at], of = line.words[at + 1], the = line.words[at + 2]
  const noun = line.words[at + 3], next = line.words[at + 4]
  if (one.low !== 'one' || of.low !== 'of' || !is(the, 'my your his her our their these those')) return
  // Keeps out “any one of” and “number one of”, where “one” does not start the phrase.
  if (isNoun(before) || is(before, 'any some every no')) return
  if (noun.tag !== 'NN' || !is(noun, SOMEONE) && !is(noun, COUNTABLE) || may(noun, 'NNS')) return
  // “lives” may be tagged as a plural noun. Without its last letter it is “live”, which is in
  // DOES, so it still counts as the verb behind “friend”.
  const verb = may(next, 'VBZ') && DOES.has(next.low.slice(0, -1))
  // The apostrophe test holds back “one of my friend’s”, where the noun is a possessive.
  if (!verb && !tagged(next, 'VBD VBZ VBP MD IN RB') && !ends(next) || /^['’]/.test(next.low)) return
  return mark(at + 3, at + 3, line.form(noun, 'NNS', 'NN'), 'One of several: the noun stands in the plural.')
}

/** "She eats a sandwich and drink a coffee." */
const joined: Rule = (line, at) => {
  const { words } = line
  const and = words[at], verb = words[at + 1], next = words[at + 2]
  if (!is(and, 'and or') || and.spoken || next.low === 'not') return
  if (!isPlainVerb(verb) || !is(verb, DOES) || !isSmall(verb) || may(verb, 'VBD VBN')) return
  if (may(verb, 'NN') && !tagged(next, 'DT PRP PRP$ IN TO NNP')) return
  // The index of the nearest border to the left; the clause starts one word behind it.
  const from = back(words, at - 1, '. ; : ! ? “ ” " , and but because when if that who which so while')
  if (is(words[from], 'that who which')) return
  // "They get up when it gets dark and go to bed"
  if (words.slice(0, from).some(isPlainVerb)) return
  // The subject, its verb and no other one.
  const clause = words.slice(from + 1, at)
  const place = clause.findIndex(word => tagged(word, 'VB* MD TO'))
  // -1 means no verb, 0 a verb without a subject in front. A second verb, modal or “to” makes it
  // unclear which one the joined verb goes with.
  if (place < 1 || clause.slice(place + 1).some(word => tagged(word, 'VB* MD TO') || word.low === 'to')) return
  const main = clause[place]
  // Steps over one adverb: in “She often eats” the subject is “She”. If nothing stands before the
  // adverb, the next check ends the rule.
  const who = clause[place - 1].tag === 'RB' ? clause[place - 2] : clause[place - 1]
  if (!who || isNoun(who) && may(main, 'NNS')) return
  // Behind “lets”, “helps” or “makes” the plain form can be right: “she lets him eat and drink”.
  if (is(main, "is was has had does did were 's 'd let lets helps helped makes made")) return
  // VBZ needs a subject that is one. VBD takes any subject pronoun, but a noun only if the verb
  // cannot be a participle or a present form. Other main verbs give no match, since the plain form
  // suits them.
  const fits = main.tag === 'VBZ' ? is(who, 'he she it everybody everyone nobody') || tagged(who, 'NN NNP')
    : main.tag === 'VBD' && (is(who, SUBJECTS) || isNoun(who) && !may(main, 'VBP VBN'))
  return fits ? inForm(line, at + 1, line.form(verb, main.tag), `This verb stands in the same form as “${main.text}”.`) : null
}

/**
 * Things that are often counted; `plural` takes them whether or not they are in COUNTABLE.
 */
const UNITS = set(`
  word story place thing week year hour minute month bottle cup glass piece kilo kilometer kilometre euro dollar day advantage
  disadvantage reason problem job language subject question generation task type kind project result exercise answer
  difference event date habit idea experience`)
/**
 * “few” and “different” are in here too, but `numbers` settles them earlier, under narrower
 * conditions.
 */
const MANY = set('many several various these those two three four five six seven eight nine ten twenty thirty different few')
/** In front of a number these say that it counts nothing: "page 3". */
const NUMBERING = set(`
  a an the one of at or to this that by no number page chapter part room category his her my our - – : # $ .`)
/** "more and more student", "five woman", "three bottle of water" */
const plural: Rule = (line, at) => {
  const { words } = line
  const last = words[at - 1], noun = words[at], next = words[at + 1], after = words[at + 2]
  const unit = is(noun, UNITS)
  if (noun.tag !== 'NN' || !isSmall(noun) || !noun.space || may(noun, 'NNS') || noun.spoken && unit) return
  if (!unit && !is(noun, COUNTABLE) && !is(noun, SOMEONE) || is(noun, 'sky couple subject')) return
  // "these kind of people", "for that reason"
  if (next.low === 'of' && is(noun, 'kind type') || noun.low === 'reason' && last.low === 'of') return
  // A noun or adjective behind this one can make it part of a longer phrase: in “two bottle
  // openers” the singular is right.
  if (isNoun(next) || tagged(next, 'JJ VBG POS CD FW VBN')) return
  // Leaves “two year-old” and “five year old” alone, unless the word after that shows that a new
  // phrase or a verb begins.
  if (/^[-/'’]|^(?:and|or|old)$/.test(next.low) && !tagged(after, 'DT CD PRP PRP$ VBD VBZ VBP')) return
  let from = at - 1
  // Steps back over two adjectives at most: in “three big old bottle” it ends on “three”. Number
  // words from MANY may be tagged as adjectives and must stop the walk.
  while (words[from].tag === 'JJ' && !is(words[from], MANY) && from > at - 3) from--
  const outer = words[from - 2], before = words[from - 1], count = words[from]
  // "a lot of bad language"
  if (count.low === 'of' && noun.low === 'language') return
  // “more” needs “and more” in its doubled form, “of” needs a quantity in front, and anything else
  // goes to `numbers`.
  const several = count.low === 'more' ? before.low === 'and' && outer.low === 'more'
    : count.low === 'of' ? lotOf(outer, before)
    : numbers(before, count)
  if (!several) return
  return inForm(line, at, line.form(noun, 'NNS', 'NN'), MANY_NOUNS)
}

/** "a lot", "a couple", "a number" */
const lotOf = (outer: Word, lot: Word): boolean =>
  is(lot, 'lot lots couple kinds types') || lot.low === 'number' && outer.low === 'a'

/** Whether a word says that there are several of the noun behind it. */
function numbers(before: Word, count: Word): boolean {
  // Bare “few” is not enough; “a few” and “the few” are.
  if (count.low === 'few') return is(before, 'a the')
  if (count.low === 'different') return is(before, 'many some with in from')
  // Matches 2 to 99. So “1” is out, and so are years such as 1990.
  const digits = /^(?:[2-9]|[1-9]\d)$/.test(count.low)
  if (!digits && !is(count, MANY)) return false
  // A word not tagged as a number, such as “many”, passes at once. Digits and number words must
  // not follow a label, another number or a name: the 3 in “page 3” counts nothing.
  return !digits && count.tag !== 'CD' || !is(before, NUMBERING) && before.tag !== 'CD' && !isName(before)
}

/** "A lot of people lives in cities." */
const people: Rule = (line, at) => {
  const { words } = line
  const outer = words[at - 2], before = words[at - 1], who = words[at]
  if (!is(who, 'people children women men') || who.spoken) return
  if (!is(before, 'EDGE many most some of these because that and but , when if young old other the')) return
  // Behind “of” the subject may be an earlier noun: in “the life of people is hard” the verb
  // belongs to “life”. Only behind a quantity, as in “a lot of people”, is it “people”.
  if (before.low === 'of' && !is(outer, 'lot lots most some many plenty')) return
  const place = is(words[at + 1], 'always often usually never also really sometimes still') ? at + 2 : at + 1
  const verb = words[place], next = words[place + 1]
  if (verb.tag !== 'VBZ' || verb.low.startsWith("'") || verb.low === 'goes') return
  const likeness = is(next, 'always very so not too friendly nice happy angry')
  // “the people” may end a longer phrase, so it must open a clause or have one of the listed words
  // behind the verb.
  if (before.low === 'the' && !likeness && !is(outer, 'EDGE because and , but')) return
  // WITH_MANY is asked first, and a verb without an entry there gets its VBP form: “lives” becomes
  // “live”.
  return inForm(line, place, WITH_MANY[verb.low] ?? line.form(verb, 'VBP'), `“${who.text}” are many.`)
}

const KIN = set(`
  mother father brother sister uncle aunt cousin grandmother grandfather husband wife son daughter friend teacher boss dad mum
  mom neighbour neighbor boyfriend girlfriend coach school class dog cat roommate colleague nephew niece grandma grandpa`)
/** Behind these a sentence or a clause begins. */
const OPENING = set('EDGE because and but , so when if morning day week evening weekend night year now sometimes usually then')
/** "My cousin support Real Madrid", "my mother sometimes watch it" */
const third: Rule = (line, at) => {
  const { words } = line
  const outer = words[at - 2], before = words[at - 1], mine = words[at], noun = words[at + 1]
  // A question mark anywhere ends the rule, as “Does my mother like it?” rightly has the plain
  // form.
  if (mine.tag !== 'PRP$' || !is(noun, KIN) || mine.spoken || has(words, '?') || !is(before, OPENING)) return
  const place = is(words[at + 2], 'always often usually never also really sometimes still only just') ? at + 3 : at + 2
  const verb = words[place], next = words[place + 1]
  // “do” and “n’t” are separate words here, so both are replaced, and the ending keeps the
  // apostrophe as typed.
  if (verb.low === 'do' && next.low === "n't") {
    return mark(place, place + 1, `does${next.text}`, `“${noun.text}” is one: “doesn’t”.`)
  }
  if (!is(verb, DOES) || !verb.space || !isSmall(verb) || may(verb, 'VBD')) return
  // With nothing behind it, the word must be tagged as a verb, or “my school work.” would be
  // marked.
  if (!tagged(next, 'DT PRP PRP$ TO IN RB NNP CD JJ NN NNS CC VBG') && !ends(next) || !isVerb(verb) && ends(next)) return
  // "He makes his sister and his brother work"
  if (is(before, 'and ,') && is(outer, 'let help make makes made see saw hear heard watch watched and')) return
  const opening = words.slice(Math.max(0, at - 7), at).map(({ low }) => low).join(' ')
  if (/^(?:let|may|make|made|suggest|demand|insist|ask|wish)/.test(opening)) return
  // "My school work is hard": no other verb may follow in the clause.
  if (words.slice(place + 1, ahead(words, place + 1, CLAUSE_ENDS)).some(isFiniteVerb)) return
  return inForm(line, place, line.form(verb, 'VBZ'), `“${noun.text}” is one: the verb ends in “s”.`)
}
/**
 * Read only when `third` runs, so it may stand below it.
 */
const CLAUSE_ENDS = set('. , ; : ! ? and but because when if that who what how where while so or which')

/**
 * `crowd` starts from the word in front and `plural` from the noun itself, so both can mark the
 * same noun.
 */
export const LEARNERS_NUMBER = rules(
  ['ENGLISH_AGREEMENT', doing, relatives],
  ['ENGLISH_NUMBER', more],
  ['ENGLISH_AGREEMENT', everyone],
  ['ENGLISH_NUMBER', crowd],
  ['ENGLISH_AGREEMENT', related],
  ['ONE_OF_THE', among],
  ['ENGLISH_AGREEMENT', joined],
  ['ENGLISH_NUMBER', plural],
  ['ENGLISH_AGREEMENT', people, third],
)
