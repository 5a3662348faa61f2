/*
 * Finds countable nouns that stand without an article and offers the phrase with "a", "the" or,
 * for general statements, in the plural. The rules locate the noun, make sure that the phrase is
 * finished behind it, walk back to its first adjective, and let the word in front decide whether
 * an article is due and which offer comes first. Two helpers find the end and the beginning of the
 * phrase, and the sound of its first word chooses between "a" and "an". Much of the code is
 * exceptions, since many fixed phrases are right without an article; a doubtful case ends without
 * a mark.
 */
import { FIRST } from '../reading/line'
import { mark, rules, type Rule } from '../reading/marks'
import { COUNTABLE, COUNTED, KNOWN, MASS, OF_A_KIND, ROLES, WIDE } from '../reading/nouns'
import { ends, has, is, isEdge, isFiniteVerb, isNoun, isSmall, isVerb, may, set, SOMEBODY, tagged, textOf, type Word } from '../reading/words'
import { sound } from './articles'

// Something that is counted and stands alone: "She works in bank", "I am student", "we use dictionary".

const SAYS = 'Here an article is missing.'
/**
 * Superlatives that `best` completes behind a form of "be". A closed list keeps out other words
 * with the same tag.
 */
const HIGHEST = set(`
  best worst biggest largest smallest oldest tallest highest longest happiest greatest richest cheapest fastest hardest`)
/** "It was best decision of my life." */
const best: Rule = ({ words }, at) => {
  const be = words[at - 1], highest = words[at], noun = words[at + 1], next = words[at + 2]
  if (highest.tag !== 'JJS' || !is(highest, HIGHEST) || highest.spoken || !is(be, 'is was are were be been')) return
  // "Best friend" and "best thought" are left alone, as the pair can work as a single expression.
  if (noun.tag !== 'NN' || is(noun, 'friend thought')) return
  return ends(next) || is(next, 'of in that for i we') ? mark(at, at, `the ${highest.text}`, SAYS) : null
}

/** Whether the phrase is over behind its noun. */
function over(words: Word[], at: number): boolean {
  const next = words[at + 1], after = words[at + 2]
  // Must come before the next test, which takes a comma for an end. A noun behind the comma points
  // to a list, where the missing article may be intended.
  if (next.low === ',' && isNoun(after)) return false
  if (ends(next) && next.low !== '-') return true
  // "And" ends the phrase if a new clause starts behind it: "in bank and she" does, "bank and
  // office" does not.
  if (is(next, 'and but because so') && (tagged(after, 'PRP DT PRP$ VBD VBZ VBP MD') || is(after, SOMEBODY))) return true
  // "To" must lead to an infinitive, as in "use dictionary to learn". "From bank to bank" is a
  // fixed pattern and not over here.
  if (next.low === 'to') return after.tag === 'VB'
  // Words that begin something new close the phrase. "Of", "by", "after", "like" and "as" are
  // taken out because they may tie the noun into a set expression, such as "day by day".
  return tagged(next, 'IN TO WRB WDT WP RB MD VBD VBZ VBP PRP DT') && !is(next, 'of by after like as')
}

/** Where the adjectives and nouns in front of a noun begin. */
function phrase(words: Word[], at: number): number {
  let from = at
  // Steps left over four words at most. For "in very big house" it passes "big" as an adjective
  // and "very" as its degree, stops at "in", and returns the place of "very".
  for (; from > at - 4; from--) {
    const outer = words[from - 2], before = words[from - 1], first = words[from]
    if (!isSmall(before) || !first.space) break
    // A participle counts as an adjective unless "have" or "be" stands before it: in "old used
    // car" it describes the car, in "has used car" it is part of the verb.
    const done = before.tag === 'VBN' && first.tag === 'NN' && !is(outer, "have has had be been was is were are 've 'd")
    const degree = is(before, 'very really quite') && first.tag === 'JJ'
    if (!tagged(before, 'JJ NN') && !done && !degree) break
  }
  return from
}

/**
 * Adjectives after which `kind` expects an article even with nouns that often go without one: "has
 * influence" is fine, "has negative influence" is not.
 */
const LIKENESS = set(`
  bad big good nice new interesting beautiful wonderful negative positive strong huge important difficult terrible serious
  different happy unforgettable amazing perfect stressful busy long short easy quiet hard better kind friendly funny clever
  old young rich poor small strange sad lovely boring`)
/** "It has negative influence on us." */
const kind: Rule = ({ words }, at) => {
  const before = words[at - 1], noun = words[at]
  if (noun.tag !== 'NN' || !is(before, LIKENESS) || !over(words, at)) return
  // Besides the nouns listed for this pattern, ordinary countable ones are taken behind "good" and
  // "great". `bare` stops at those two adjectives because they are in `LED`.
  if (!is(noun, OF_A_KIND) && !(is(noun, COUNTABLE) && is(before, 'good great'))) return
  const from = phrase(words, at)
  // There must be an adjective and no second noun in the phrase, since a compound may follow other
  // habits.
  if (from === at || words.slice(from, at).some(({ tag }) => tag === 'NN')) return
  const verb = words[from - 1]
  // The verb must be one that brings in a new thing, so that "a" is the right article and a single
  // offer is enough.
  if (!isVerb(verb) || !is(verb, "have has had having find found make made get got spent give gives gave is was 's be")) return
  return mark(from, at, aOr(words, from, at), SAYS)
}
/** The words of a phrase behind "a" or "an". */
const aOr = (words: Word[], from: number, to: number): string => `${sound(words[from]) ?? 'a'} ${textOf(words, from, to)}`

/** "That was such good idea." */
const such: Rule = ({ words }, at) => {
  const such = words[at], first = words[at + 1]
  if (such.low !== 'such' || !tagged(first, 'JJ') && !(may(first, 'JJ') && words[at + 2].tag === 'NN') || !isSmall(first)) return
  // One further adjective may stand before the noun: in "such good idea" the noun is at `at + 2`,
  // in "such good old idea" one place later.
  const place = words[at + 2].tag === 'JJ' ? at + 3 : at + 2
  const noun = words[place]
  // A noun that may be its own plural, or that is not counted, needs no article behind "such".
  if (noun.tag !== 'NN' || !isSmall(noun) || !noun.space || may(noun, 'NNS') || is(noun, MASS) || is(noun, 'talk age work change') || !over(words, place)) return
  if (!is(noun, COUNTABLE) && !is(noun, OF_A_KIND) && !is(noun, WIDE)) return
  // Just the first adjective is replaced, which puts the article between "such" and the phrase:
  // "such good idea" becomes "such a good idea", "such old house" becomes "such an old house".
  return mark(at + 1, at + 1, `${sound(first) ?? 'a'} ${first.text}`, SAYS)
}

/**
 * Verbs and directions of movement. Directly in front of the noun they stop `bare`; in front of
 * "to" they show that a place follows and not an infinitive.
 */
const GOING = set('go goes went going gone come came walk walked drive drove ran get got back way next close')
/** Behind these no article stands, or another rule speaks. */
const LED = set(`
  other such same next last first second third own only more less most much little many enough further due mere full public
  human old former no any some few several various all both half good great dear poor fair`)
const PREPOSITIONS = set(`
  in on at to from into for with about near under behind inside outside through without beside opposite than after before like`)
/** By preposition, what stands behind it without an article. */
const FREE: Record<string, ReadonlySet<string>> = {
  in: set(`
    store degree harbour glove bed church hospital uniform town person school university college class office character goal
    pencil film concert prison front suit dress boat image`),
  on: set(`
    nose horse television tv radio holiday balance board table stage page tape film video camera tour shore campus target
    deadline site course schedule fire`),
  at: set('table church university school college sea home university present stage'),
  to: set(`
    church hospital university college school town shore market camp table stage mind boat video film kitchen page goal
    picture sea floor ship dress`),
  from: set('church hospital university college school town shore table stage page file door'),
  into: set('town church university hospital port film'),
  for: set('exhibition example church university college school hire company charity film television dinner'),
  with: set('child company'),
  about: set('town'),
  under: set('guard'),
  through: set('customs university college school town'),
  than: set('woman child'),
  after: set('church school university college town dinner film'),
}
const USING = set('use like love watch read prefer sell collect wear hate')
/** "She works in bank", "I am student" */
const bare: Rule = (line, at) => {
  const { words } = line
  const last = words[at - 1], noun = words[at], next = words[at + 1], after = words[at + 2]
  // Nouns with the same form in the plural are left out, since they may be meant as several.
  if (noun.tag !== 'NN' || !is(noun, COUNTABLE) || !isSmall(noun) || !noun.space || may(noun, 'NNS')) return
  if (is(last, 'his her my your our their its elder eldest paid') || !over(words, at)) return
  // "Sat on cushion.": notes leave out every little word.
  if (may(words[FIRST], 'VBD')) return
  const from = phrase(words, at)
  // The three words that decide everything below: in "works in big bank" `first` is "big", `edge`
  // is "in" and `before` is "works".
  const before = words[from - 2], edge = words[from - 1], first = words[from]
  const single = from === at
  // One word from `LED` anywhere in the phrase is enough to stop, the noun included.
  if (!first.space || has(words.slice(from, at + 1), LED)) return
  // "our beset boat", "in faded jacket", "from cabin to deck", "to book"
  if (tagged(before, 'PRP$ DT POS') || is(edge, 'in with') && first.tag === 'VBN') return
  if (edge.low === 'from' && next.low === 'to' || edge.tag === 'VB' && tagged(before, 'NN JJ') || is(edge, GOING)) return
  // Behind "to" a word like "book" is more likely an infinitive. It is taken for a noun if it is
  // in `KNOWN` and a verb of movement stands before "to".
  if (edge.low === 'to' && single && may(noun, 'VB') && !(is(noun, KNOWN) && is(before, GOING))) return
  const a = aOr(words, from, at)
  const the = `the ${textOf(words, from, at)}`
  // The mark covers the whole phrase, adjectives included, so each offer has to repeat them. The
  // order of the arguments is the order of the offers.
  const right = (...offers: string[]) => mark(from, at, offers, SAYS)
  // A job behind "work as" is one of many, so "the" is not offered: "works as teacher" becomes "a
  // teacher".
  if (edge.low === 'as' && is(noun, ROLES) && /^work/.test(before.low)) return right(a)
  if (edge.low === 'of' && is(before, PARTS)) return right(the, a)
  // "Hand on knee, he listened", "They talked shop", "The car was in park"
  if (single && is(edge, 'in on with at') && before.tag === 'NN' && (ends(words[from - 3]) || is(words[from - 3], ', and with'))) return
  if (noun.low === 'shop' && /^talk/.test(edge.low) || noun.low === 'park' && edge.low === 'in') return
  if (is(edge, PREPOSITIONS) && tagged(edge, 'IN TO')) {
    // `FREE` has no entry for some prepositions, such as "near" or "without", and the ?. lets
    // these go on. An adjective cancels the freedom: "in store" is accepted, "in big store" is
    // examined further.
    if (single && (FREE[edge.low]?.has(noun.low) || is(noun, 'country idea job chance difference mistake disease opportunity'))) return
    // "from door to door", "hand in hand", "took to wife"
    if (noun.low === before.low || noun.low === after.low || after.low === 'hand') return
    if (noun.low === 'wife' && edge.low === 'to') return
    // Decides which article comes first. "On" prefers "the" with any noun; "with" prefers "a",
    // even for nouns in `KNOWN`; an adjective also turns the choice to "a" except behind "on".
    const known = edge.low === 'on' || is(noun, KNOWN) && single && edge.low !== 'with'
    return known ? right(the, a) : right(a, the)
  }
  if (!isVerb(edge)) return
  // A word in -ing without one of these in front may be a noun or describe the next word, so it
  // does not prove that the noun is an object.
  if (edge.tag === 'VBG' && !is(before, "am is are was were 'm 're like enjoy start started love")) return
  // The same doubt with participles: without "have" the word may describe the noun and not act on
  // it.
  if (edge.tag === 'VBN' && !is(before, "have has had 've")) return
  if (single && is(noun, 'town house chance disease difference') || !single && noun.low === 'opportunity') return
  if (noun.low === 'expert' && edge.low === 'are') return
  // Behind "be" and "become" the noun says what somebody is, so "a" is the one offer. Without an
  // adjective it must be in `ROLES`, or nothing is marked.
  if (is(edge, "am is are was were be been become became 'm 's 're")) return is(noun, ROLES) || !single ? right(a) : null
  // "Many people use smartphone."
  const people = is(before, 'we they people students children') || before.tag === 'NNS' || !single && is(before, "to and not n't")
  // With a general or plural subject the habit concerns the whole kind, so the plural comes first:
  // "people use smartphone" offers "smartphones", "a smartphone" and "the smartphone".
  if (is(edge, USING) && people) {
    // The adjectives keep their text and just the noun changes: "good dictionary" becomes "good
    // dictionaries".
    const all = [...words.slice(from, at).map(({ text }) => text), line.form(noun, 'NNS', 'NN')].join(' ')
    return right(all, a, the)
  }
  return single ? right(a, the) : right(a)
}
/** What has a whole, which is known: "the front of the house". */
const PARTS = set('front centre center middle top member owner outside inside instead edge side dangers use')

/** Who is called by what he is, as by a name. */
const CALLED = set(`
  doctor nurse teacher coach director professor driver waiter child baby cook butler captain singer person pupil`)
/** "Smartphone is bad for us", "when foreigner asks me" */
const lead: Rule = ({ words }, at) => {
  const noun = words[at], next = words[at + 1]
  if (noun.tag !== 'NN' || !is(noun, COUNTABLE) || noun.spoken || may(noun, 'NNS') || !isSmall(noun)) return
  // At the start of the line there need be no space before the noun; elsewhere its absence means
  // that it is attached to something.
  if (!noun.space && at !== FIRST || is(noun, 'chance opportunity problem file appointment accident')) return
  // One adverb may stand between the noun and its verb, as in "smartphone really is bad".
  const verb = next.tag === 'RB' ? words[at + 2] : next
  if (!isFiniteVerb(verb)) return
  const from = phrase(words, at)
  const before = words[from - 2], edge = words[from - 1], first = words[from]
  if (!is(edge, 'EDGE because when if think so although and but') || is(first, LED)) return
  // "Dog bites man", "Doctor Smith said"
  if (isEdge(edge) && !is(verb, 'is was has have can will must should helps makes gives could')) return
  // At the start of a sentence these words can be used like names: "Doctor is here", "Baby has
  // slept".
  if (isEdge(edge) && is(noun, CALLED)) return
  if (edge.low === 'and') {
    // "My friend and colleague is dead."
    if (isNoun(before) && tagged(words[from - 3], 'PRP$ DT JJ')) return
    // "And" may join two nouns or two clauses. The verb, or an adjective, adverb, pronoun or verb
    // before "and", must point to a new clause.
    const clause = is(verb, 'is has') || tagged(before, 'JJ RB PRP VB*')
    // Looks back over nine words at most for "between", where "and" joins a pair. Math.max keeps
    // the start at zero or above, because a negative index would count from the end of the list.
    if (from < at || !clause || has(words.slice(Math.max(0, at - 9), at), 'between')) return
  }
  const the = `the ${textOf(words, from, at)}`, a = aOr(words, from, at)
  // General statements and conditions put "a" first: "when foreigner asks me" offers "a
  // foreigner". A past event concerns a certain thing, so "because car broke down" offers "the
  // car" first.
  const any = verb.tag !== 'VBD' && !is(noun, ROLES) && !is(noun, KNOWN) || is(edge, 'if when')
  return mark(from, at, any ? [a, the] : [the, a], SAYS)
}

/** What one goes to as the one of the place. */
const PLACES = set(`
  cinema station supermarket airport beach park shop restaurant museum kitchen garden library theatre theater zoo gym doctor
  dentist store market bathroom`)
/** What hardly ever stands without an article. */
const THINGS = set(`
  car house chair table window door tree kitchen garden bathroom bedroom bridge roof wall floor sofa desk box bag letter book
  newspaper hill river lake mountain village bus shop phone cupboard fridge shelf garage street road`)
/**
 * Verbs with which `having` expects "a" before a counted noun. Forms of "be" and "become" are
 * among them, but need a subject from `BEING` as well.
 */
const HAVING = set(`
  have has had buy bought need needs needed want wants wanted saw see found find wear wore wearing got built build is was am
  became become bought rent rented sold own owns lost drive drives drove`)
/** Adjectives behind which a noun may stand without an article. */
const DETERMINING = set(`
  own first last next such same other many much little high open full good bad great dear human old young`)
/** What is done to one certain thing. */
const HANDLING = set(`
  open opens opened close closes closed lock locked clean cleaned wash washed broke break write wrote read drove drive watched
  watch`)
/** In front of a noun these need no article. */
const AMOUNTS_OF = set(`
  many several few some various no any only such other same own first last next enough more less much little`)
/** Who is something. */
const BEING = set('i he she it this that father mother brother sister wife husband uncle aunt son daughter friend')
/** "She has car", "he is teacher", "we went to cinema" */
const having: Rule = ({ words }, at) => {
  // Here `at` is the verb or preposition and the noun is looked for behind it, while `bare` and
  // `lead` start from the noun.
  const before = words[at - 1], verb = words[at], next = words[at + 1]
  const place = tagged(next, 'JJ VBN') ? at + 2 : at + 1
  const noun = words[place], after = words[place + 1]
  if (noun.tag !== 'NN' || !isSmall(noun) || !noun.space || verb.spoken && is(verb, 'is was am')) return
  if (!goesOn(words, place)) return
  const single = place === at + 1
  if (verb.low === 'to') {
    // "To" is handled first and leaves in any case. In "we went to cinema" the verb of movement
    // and the place together call for "the", and no second offer is made.
    const going = is(before, 'go goes went going gone come came walk walked walking drove drive ran get got back')
    return single && going && is(noun, PLACES) ? mark(place, place, `the ${noun.low}`, SAYS) : null
  }
  // Puts the article on the first word behind the verb, adjective or noun, so "has old car"
  // becomes "has an old car". It is a function because several paths below never need it.
  const a = () => mark(at + 1, at + 1, `${sound(next) ?? 'a'} ${next.text}`, SAYS)
  // "in big house", "with small dog"
  if (next.tag === 'JJ' && verb.tag === 'IN' && is(verb, 'in on with from into near under behind inside through for at')) {
    if (is(noun, 'job room idea mouth finger arm leg nose shoulder cook film apartment street question problem')) return
    // With a preposition and an adjective the noun must be counted, and what follows must not hint
    // at a pair or list, such as "in big house and garden".
    return is(noun, COUNTED) && !is(next, DETERMINING) && !is(after, 'and or , to by') ? a() : null
  }
  // "on table", "opened door"
  const on = verb.tag === 'IN' && is(verb, 'on under near behind inside into through')
  const handled = is(verb, HANDLING) && isVerb(verb) && !is(before, 'is was are were be been')
  // A noun before the verb or preposition suggests a short note or fixed phrase, such as "hand on
  // table", where the article may be dropped. With an adjective present this branch is skipped.
  if (single && (on || handled) && is(noun, THINGS) && !isNoun(before) && !is(after, 'and or , to by after in for -')) {
    return mark(place, place, [`the ${noun.low}`, `${sound(noun) ?? 'a'} ${noun.low}`], SAYS)
  }
  if (!isVerb(verb) || !is(verb, HAVING) || !is(noun, COUNTED) || noun.low === 'room') return
  // "Has used" is a tense and no possession, so a participle behind "have" ends the search. "Own"
  // must follow a pronoun like "I"; in "his own car" it is no verb.
  if (next.tag === 'VBN' && /^ha/.test(verb.low) || verb.low === 'own' && before.tag !== 'PRP') return
  if (is(next, AMOUNTS_OF) || is(before, 'which what whose how that one there')) return
  // "Be" links many kinds of things, so the subject has to be a person or pronoun from `BEING`:
  // "he is teacher" is marked, "the reason is money" is not.
  return is(verb, 'is was am become became') && !is(before, BEING) ? null : a()
}

/** Whether a sentence goes on behind a noun that stands alone, or ends there. */
function goesOn(words: Word[], at: number): boolean {
  const next = words[at + 1], after = words[at + 2]
  if (is(next, 'yesterday today tomorrow tonight')) return true
  if (isNoun(next)) return false
  if (next.low === ',') return is(words[FIRST], 'when while if as')
  if (ends(next)) return next.low !== '-'
  // Must stand before the general test, which would accept any "in". A determiner behind it shows
  // a new phrase, as in "has car in the garage"; "in" with a bare noun may be part of an
  // expression.
  if (next.low === 'in') return after.tag === 'DT'
  return tagged(next, 'IN TO WRB WDT RB CC') && !is(next, 'of and or by to after on')
}

export const BARE = rules(['ENGLISH_MISSING', such], ['ENGLISH_ARTICLE', best, kind, bare, lead, having])
