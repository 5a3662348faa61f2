/*
 * Judges a word by its neighbours: their tags, the other tags they might have, and short word
 * lists decide whether a word is the wrong one, lacks a partner or has a stray apostrophe. Wider
 * patterns are written as functions that return a mark or nothing; fixed phrases are rows of two
 * tables, with the marked words in brackets and the suggestion behind the “>”. Both kinds end up
 * side by side in the exported groups. The functions rely on early returns for correct sentences
 * that look alike, so loosening one of these tests brings marks on good English.
 */
import { mark, rules, type Rule } from '../reading/marks'
import { KNOWN, MASS, ROLES, SOMEONE } from '../reading/nouns'
import { subjunctive } from '../reading/subjects'
import { table } from '../reading/tables'
import { ends, has, is, isDeterminer, isFiniteVerb, isNoun, isSmall, isVerb, may, set, skip, SUBJECTS, tagged } from '../reading/words'

// Words that are told by the kind of word beside them: "in there hands", "quiet sure", "a cup tea", "in a Friday evening".

const TIMES = set(`
  time times day days night nights week weeks month months year years moments minutes hours morning evening afternoon home`)
/** "They cut there hair", "back to there posts" */
const there: Rule = ({ words }, at) => {
  // “There” is the anchor; the word before shows whether a possessive is expected, and the words
  // behind whether there is something to own.
  const before = words[at - 1], word = words[at], next = words[at + 1]
  if (word.low !== 'there' || !isSmall(word) || !next.space) return
  // Either a preposition stands before, or a past verb that could take an object. “Was”, “went”,
  // “came” and a few others are taken out, as “went there” and “was there” are good English.
  const led = is(before, 'to with of for into onto at by like') || before.tag === 'VBD' && !is(before, 'was were went had came got did')
  // Steps over adjectives and participles to the noun they belong to. In “They cut there long
  // hair”, counted from 0, “there” is 2, the search starts at 3 and stops at “hair” in 4.
  const place = skip(words, at + 1, 'JJ JJS VBN')
  const noun = words[place]
  // The last test allows at most two describing words: with none the noun is at one place behind
  // “there”, with two at three places.
  if (!led || !isNoun(noun) || !may(noun, 'NN NNS') || !isSmall(noun) || place > at + 3) return
  // "He stopped there moments later", "the man stood there day after day"
  if (may(next, 'RB IN DT') || is(noun, TIMES)) return
  // What comes after the noun tells whether it is an object or the subject of a new clause.
  const behind = words[place + 1]
  // A finite verb among the four words behind the noun makes it a subject. In “Where he lived
  // there children often played” the adverb “often” would pass the first half, but “played” stops
  // the rule.
  if (!ends(behind) && !tagged(behind, 'IN TO CC RB RP') || words.slice(place + 1, place + 5).some(isFiniteVerb)) return
  // “There” alone is replaced, so describing words and noun stay as written: “cut there hair”
  // becomes “cut their hair”.
  return mark(at, at, 'their', 'Whose it is says “their”.')
}

/** "I am quiet well", "She was quiet sure" */
const quiet: Rule = ({ words }, at) => {
  // One word before and two behind are needed, since “quiet” can be right even where a word of the
  // list follows it.
  const before = words[at - 1], word = words[at], next = words[at + 1], after = words[at + 2]
  // A verb or a short form of one must stand before, or a denial. In “the quiet young man” the
  // word before is an article, and “quiet” describes the man.
  if (word.low !== 'quiet' || !isVerb(before) && !is(before, "not n't 'm 's 're")) return
  // A list of words that “quite” often strengthens; a following word outside it is no sign of a
  // mix-up.
  const degree = is(next, `well sure certain right good happy nice different easy possible likely often clear ready alone able
    a another wrong tired impossible useful normal common lovely funny old young busy small big large beautiful interesting`)
  // In “He met quiet young men” a noun follows the adjective, so “quiet” describes it too. Behind
  // “a” or “another” a noun is expected, as in “quite a man”, and does not count against the mark.
  if (!degree || isNoun(after) && !is(next, 'a another')) return
  // "She was quiet a moment", "quiet right up to the end"
  if (next.low === 'a' && is(after, 'moment minute second while time long little bit good') || next.low === 'right' && after.tag !== '.') return
  return mark(at, at, 'quite', 'Did you mean “quite”?')
}

/**
 * Vessels and portions that take “of” before what is in them, singular and plural, because the
 * rule compares the written form.
 */
const HOLDING = set(`
  cup cups glass glasses piece pieces slice slices bottle bottles mug mugs jug loaf pot bit bowl plate spoonful`)
/**
 * Things to eat or drink that are measured out by such a vessel or portion, and “advice”, which
 * goes with “piece”.
 */
const TAKEN = set(`
  tea coffee water wine milk beer juice bread cake cheese soup rice sugar salt meat whisky whiskey cocoa cider butter ham toast
  advice`)
/** "a cup tea", "two glasses wine" */
const filled: Rule = ({ words }, at) => {
  // The anchor is the vessel, since the missing “of” is added to it.
  const before = words[at - 1], cup = words[at], tea = words[at + 1], after = words[at + 2]
  // The word must also be used as a noun here, because several in the list, such as “bottle”,
  // “slice” and “pot”, can be verbs.
  if (!is(cup, HOLDING) || !isNoun(cup)) return
  // A determiner, number or adjective must lead in, as in “a cup tea” or “two glasses wine”. A
  // noun behind the second word changes the sense: in “a glass butter dish” the butter belongs to
  // the dish and “glass” says what it is made of.
  if (!is(tea, TAKEN) || !(isDeterminer(before) || tagged(before, 'CD JJ')) || isNoun(after) || !tea.space) return
  // Nothing can be marked where a word is missing, so the vessel is replaced by itself and “of”:
  // “cup” becomes “cup of”.
  return mark(at, at, `${cup.text} of`, 'Here a word is missing: “of”.')
}

/**
 * Lower-case names, singular only: “Fridays” is not matched.
 */
const WEEKDAYS = set('monday tuesday wednesday thursday friday saturday sunday')
/** "in a Friday evening", "at the Monday morning" */
const weekday: Rule = ({ words }, at) => {
  // The anchor is the preposition; the day is searched for behind it, as an article and an
  // adjective may come between.
  const before = words[at - 1], word = words[at], next = words[at + 1]
  // Some adjectives ask for the preposition themselves: in “interested in Friday” or “good at
  // Monday” it does not tell the time.
  if (!is(word, 'in at') || before.tag === 'JJ') return
  // Without an article the day must follow directly. With one, the search starts a word later and
  // may pass adjectives: in “in a Friday evening” it finds “Friday” two places behind “in”.
  const place = is(next, 'a the') ? skip(words, at + 2, 'JJ', at + 4) : at + 1
  // The word behind the day is needed twice, to see whether the phrase goes on to another noun and
  // whether it can end here.
  const behind = words[place + 1]
  // "in the Friday night rush"
  if (isNoun(words[place + 2]) && !ends(behind)) return
  // Behind the day may come an end, a part of the day or the subject of the next clause. A
  // following “'s” is refused apart from that, because “in Friday's paper” is about the paper and
  // needs its “in”.
  if (!is(words[place], WEEKDAYS) || !ends(behind) && !is(behind, 'morning evening afternoon night i he she we they') || behind.low === "'s") return
  // The preposition alone is swapped, so “in a Friday evening” becomes “on a Friday evening”.
  return mark(at, at, 'on', 'A day has “on” in front of it.')
}

/** Behind these "to" leads to what somebody does. */
const LEADING = set(`
  try tries tried trying want wants wanted wanting forgot forget forgotten forgets decide decided decides hope hopes hoped hoping
  manage managed manages refuse refused refuses promised promise agreed agree offered offer pretended pretend hesitated
  planned planning failed expected expects learned learnt used supposed going able unable allowed began started starting ready`)
/** What is hardly ever a noun in front of a thing. */
const DONE = set('help open close clean call answer lock watch walk touch study visit cook paint play carry shut wait')
/** "She was trying open the fridge", "I used live near the station" */
const leading: Rule = ({ words }, at) => {
  // The anchor is the leading verb; the bare verb stands behind it, and the word after that helps
  // to tell a verb from a noun.
  const before = words[at - 1], verb = words[at], next = words[at + 1], after = words[at + 2]
  // A word that could also be a past form, participle, determiner, preposition, modal or pronoun
  // is too uncertain to be called a bare verb and is given up here.
  if (!is(verb, LEADING) || !may(next, 'VB') || !isSmall(next) || !next.space || may(next, 'DT IN VBD VBN CC MD PRP')) return
  // The listed words often follow these verbs without being the next verb, as in “he tried so
  // hard”. “Used” needs a subject or noun right before it, which keeps “is used” out.
  if (is(next, 'so even not well still now back right long do') || is(verb, 'used') && !is(before, SUBJECTS) && !isNoun(before)) return
  // An article, a possessive or a pronoun behind the word shows that something is done to it, the
  // strongest sign of a verb.
  const object = tagged(after, 'PRP DT PRP$') || is(after, 'me him her us them it')
  // What can be a noun as well needs something to be done to.
  const ambiguous = may(next, 'NN NNS JJ RB')
  // A word that may be something else than a verb needs an object, and if it is tagged as a noun
  // it must also be in the list above. A clear verb passes with an object, an end, or a
  // preposition, adverb or particle behind it. In “trying open the fridge” the article gives
  // “open” its object, and “open” is in the list.
  if (ambiguous ? !object || isNoun(next) && !is(next, DONE) : !object && !ends(after) && !tagged(after, 'IN TO RB RP')) return
  // “Began work” and “wanted control” are right with a noun. “Help”, “let” and “make” take a verb
  // without “to”, so one of them found shortly before makes the bare verb no sign of a missing
  // word.
  if (is(next, 'work care control') || has(words.slice(at - 4, at), 'help let make made')) return
  // The mark falls on the bare verb and writes it back with “to” in front, so “open” becomes “to
  // open”.
  return mark(at + 1, at + 1, `to ${next.text}`, 'Here a word is missing: “to”.')
}

/** "She told me shut the window." */
const sent: Rule = ({ words }, at) => {
  // The anchor is the person, with the verb of telling before it and the bare verb behind.
  const told = words[at - 1], who = words[at], verb = words[at + 1], after = words[at + 2]
  // Verbs such as “made” or “let” are not in the list, since “she let me go” is right without
  // “to”.
  if (!is(told, 'told asked ordered begged wanted allowed forced invited warned') || !is(who, 'me him us them') || !may(verb, 'VB')) return
  // Words that could be a past form or another small word are given up. An object must follow, a
  // determiner or pronoun as in “open the door”, to show that the word is a verb.
  if (!isSmall(verb) || may(verb, 'VBD VBN DT IN CC RB PRP') || !isDeterminer(after) && !is(after, 'me him her us them it')) return
  // A word that may be a noun or adjective as well is accepted just from the list of things done
  // to an object: “told me open the door” passes because “open” is in it.
  if (may(verb, 'NN JJ') && !is(verb, DONE)) return
  // The missing word is put in front of the verb, as in the rule before.
  return mark(at + 1, at + 1, `to ${verb.text}`, 'Here a word is missing: “to”.')
}

/** "put it in the boot besides a sack" */
const besides: Rule = ({ words }, at) => {
  const before = words[at - 1], word = words[at], next = words[at + 1]
  // “Besides” must stand between a noun or particle and a determiner, so “Besides, he was late” is
  // not touched.
  if (word.low !== 'besides' || !isNoun(before) && before.tag !== 'RP' || !isDeterminer(next)) return
  // “Besides” is a good word for “in addition to”. A verb of putting, sitting or standing earlier
  // in the sentence is what speaks for a place instead.
  const laid = has(words.slice(at - 9, at), 'put set placed laid left stood sat lay lying sitting standing parked hung knelt buried dropped')
  // Without such a verb there is no mark: “Nobody came besides the boys” keeps its word.
  return laid ? mark(at, at, 'beside', 'Next to something is “beside”.') : null
}

/** "He shrugged his shoulder's", "We sell fresh egg's" */
const several: Rule = ({ words }, at) => {
  // The noun and its “'s” are two words, so the noun is the anchor and the ending is one place on.
  const noun = words[at], own = words[at + 1], next = words[at + 2]
  // Both the straight and the curly apostrophe are accepted. A noun that may also be an adjective
  // or adverb is left out.
  if (own.low !== "'s" && own.low !== '’s' || !isSmall(noun) || !may(noun, 'NN') || may(noun, 'JJ RB')) return
  // If another word follows, as in “the shoulder's edge”, the ending may show possession, so
  // punctuation, “and” or “or” is required. Persons are left out because “at my brother's.” is
  // right with nothing behind it.
  if (!is(next, '. , ! ? and or') || is(noun, SOMEONE) || is(noun, ROLES) || is(noun, KNOWN) || is(noun, MASS)) return
  // On top of the lists that exclude, the noun must be in a list of everyday things.
  if (!is(noun, THINGS)) return
  // The words before the noun are turned round, so that the search runs backwards from it. The
  // result is the number of describing words passed.
  const place = skip(words.slice(0, at).reverse(), 0, 'JJ CD DT PRP$')
  // Turns that number back into a place. In “He shrugged his shoulder's”, counted from 0, the noun
  // is 3 and one word is passed, so 3 - 1 - 1 gives 1, “shrugged”.
  const verb = words[at - 1 - place]
  // The noun must be the object of a verb other than “be”: “The key was the car's.” tells whose it
  // is. Noun and ending are replaced together, “shoulder's” by “shoulders”.
  return isVerb(verb) && !is(verb, 'is was are were be been') ? mark(at, at + 1, `${noun.text}s`, 'More than one has no apostrophe.') : null
}
/**
 * Stands below the rule that reads it. This works because the rule reads it when it runs, and the
 * rule is first handed on in the groups at the end, after this line.
 */
const THINGS = set(`
  shoulder hand arm leg eye ear finger knee egg apple orange banana tomato potato car book chair table window door key coat hat
  shirt flower tree letter picture photo ticket bag box cup bottle plate shoe boot sock glove candle lamp ball toy cake
  sandwich biscuit cookie card stamp song story word question problem idea boat ship bike horse cow sheep pig chicken duck goat`)

/** "Two sister-in-laws" */
const inlaws: Rule = ({ words }, at) => {
  // The hyphens are words of their own: “sister”, “-”, “in”, “-”, “laws”, so the last part is four
  // places behind the first.
  const who = words[at], laws = words[at + 4]
  // Asking for “laws” in the plural leaves “sister-in-law” and “sisters-in-law” alone.
  if (!is(who, 'sister brother mother father son daughter') || words[at + 2].low !== 'in' || laws.low !== 'laws') return
  // All five words are replaced at once, because the “s” moves from the last to the first:
  // “sister-in-laws” becomes “sisters-in-law”.
  return mark(at, at + 4, `${who.text}s-in-law`, 'The first word takes the plural.')
}

/** "on fifth Street" */
const street: Rule = ({ words }, at) => {
  // The anchor is the word before the street, which is the one that gets the capital.
  const before = words[at - 1], word = words[at], next = words[at + 1]
  // The pattern looks at the text as written, so the capital of “Street” is required. It is the
  // sign of a name: “on a quiet street” has none and is passed over.
  if (!is(before, 'on in at to from of near') || !/^(?:Street|Avenue|Lane|Road|Square)$/.test(next.text) || !isSmall(word)) return
  // “On the Street” stops here, as an article is no part of the name.
  if (isDeterminer(word) || !tagged(word, 'JJ NN NNP CD')) return
  // The first letter is raised and the rest kept, “fifth” to “Fifth”. The change is one of case
  // alone, and the flag is added to what the mark already holds.
  return { ...mark(at, at, word.text.charAt(0).toUpperCase() + word.text.slice(1), 'A name has a capital.'), exact: true }
}

/** "Somebody had left my brothers bike out in the rain." */
const kin: Rule = ({ words }, at) => {
  // The anchor is the plural person. The two words before show its place in the sentence, the one
  // behind is what may be owned.
  const before = words[at - 2], my = words[at - 1], who = words[at], what = words[at + 1]
  // The list holds plurals that turn into the right form when the apostrophe moves in front of the
  // “s”. What follows must be able to be a singular noun.
  if (my.tag !== 'PRP$' || !is(who, 'fathers mothers brothers sisters uncles aunts cousins husbands sons daughters friends') || !may(what, 'NN')) return
  // A verb or preposition before makes the group an object, not the subject. If the word behind
  // could be a past verb, adverb, adjective or the like, the plural may be right, as in “with my
  // brothers left behind”.
  if (!isVerb(before) && !tagged(before, 'IN TO') || !isSmall(what) || may(what, 'VBD VBN IN RB JJ DT CC MD')) return
  // "He told his sons tales."
  if (is(before, 'told tell gave give bought buy called call taught sent showed brought fed wished offered cost paid read')) return
  if (is(before, 'see saw watch watched hear heard let make made help helped have had like that if because while') || subjunctive(words, { number: 'many', from: at - 1, head: at })) return
  // A finite verb must come earlier, otherwise the word behind the person may be the verb the
  // sentence still lacks. An article or pronoun after it would be its object and speaks for a verb
  // too. Cutting the “s” and adding “'s” turns “brothers” into “brother's”.
  return words.slice(0, at - 1).some(isFiniteVerb) && !tagged(words[at + 2], 'DT PRP PRP$') ? mark(at, at, `${who.low.slice(0, -1)}'s`, 'Whose something is, an apostrophe says.') : null
}

/**
 * The “%” keeps the place of the suggestion, so that one sentence serves every row of the table
 * below.
 */
const SAYS = 'Did you mean “%”?'
/**
 * A row is a run of words: those in brackets are marked, the others must stand around them. “|”
 * parts alternatives, “!” turns a group into what must not stand there, “?” makes it optional, and
 * capitals stand for kinds of words. Several suggestions go by position: in “[me|him|us|them] >
 * mine|his|ours|theirs” the second, “him”, gives “his”. Keep both lists in the same order when
 * adding a form.
 */
const mixed = table(SAYS, `
  where|what|who|how|why the hell|heck|devil [where] you|they|we > were
  whose|, [whose] a|an|not|been|going|coming|waiting > who's
  , [whose] CD feet|foot|years > who's
  the [who] NN VB*|MD|of|in > whole
  not|n't|never|to|MODAL [loose] this|that|these|those|it|him|her|them|my|your|his|our|their|me|us|you|hope|heart|NNP > lose
  [payed] !out|away > paid
  SUBJECT|NNP [laid] down on|in|under|for the|a|his|her|my|our|their grass|bed|floor|sofa|couch|ground|sand|hay|leaves|shade|sun|rug|carpet|beach|snow|grave|back|bench|while|minute|moment|nap > lay
  MODAL|n't [except] OBJECT|you to > expect
  !JJS|first|last|only|never|n't|if|did|has|had|was [ever] morning|evening|afternoon|day|night|week|month|year|summer|winter|time|sunday|monday|saturday > every
  moved|move|moving|took|take|fell|fall|falling|came|come|tore|tear|pulled|pull|broke|break|drifted|ripped|far|wide|living|lived|grew [a part] STOP|,|and|when|in|like > apart
  a|an|another|old|good|no friend|friends|colleague|cousin|neighbour|neighbor|pupil|student|uncle|teammate of [me|him|us|them] STOP|,|and|who|from > mine|his|ours|theirs
  THE [manger] of|at|at|was|is a|the|his|her|my|our shop|store|shoe|hotel|bank|team|company|restaurant|office > manager
  the|a little bit|lot|kind|sort|piece|couple|cup|glass|bottle [off] !the|his|her|my|by|to|from|balance|course|colour|color|key|. > of
  be|keep|stay [quite] because|when|so|while|until > quiet
  on|from|near|behind his|her|my|their|its [thrown] STOP|and|with|in|of > throne
  there was|is [now] answer|doubt|need|reason > no
  SUBJECT|NNP BE|felt very|so|too? [tried] after|of > tired
  at|to|with|for|from|behind|beside [hem] STOP|and|with|for|again|when > him
  !the|oh|my|by [god] idea|morning|weather|night|luck|news|reason|friends > good
  would|'d|should i|you|he|she|we|they? [lick|lake] a|an|the|some|to|more|another > like
  saw|met|loved|invited|helped|kissed|followed|missed [he|she|they|we] at|in|on|from|with|STOP > him|her|them|us
  let|tell|if OBJECT|me|us|you [now] if|when|what|how|whether|where > know
`)

/**
 * Where the small word is wrong, it alone is in brackets: “looking forward [for]” gives “to”.
 * Where it is missing there is nothing to mark, so the verb is bracketed and comes back with it:
 * “listen” gives “listen to”. The forms of a verb and their suggestions are listed in the same
 * order.
 */
const companions = table('These words go together like this: “%”.', `
  [bump|bumped|bumping|bumps in] THE|OBJECT|me|an|NNP > bump into|bumped into|bumping into|bumps into
  the same age|size|height|colour|color|weight|length [like] THE|OBJECT|me|NNP|mine > as
  the same NN [like] me|him|her|us|them|mine|yours|my|last|before STOP|,|and|NN > as
  BE|half|so|was|all [full with] > full of
  [congratulations to|for] your > congratulations on
  [listen|listened|listening|listens] your|our|her|this|that|these|those NN* > listen to|listened to|listening to|listens to
  looking|look|looks|looked forward [for|of|on|at] THE|VBG|it|your|seeing > to
  thank you|him|her|them [of] your|his|her|their|the > for
  stared|stares|stare|laughed|shouted [on] OBJECT|me > at
  apologized|apologised|apologize|apologise [about|of] > for
  BE very|quite|so|completely|totally|not? different [as] THE|mine|yours|OBJECT|me|before > from
  [burst|bursting in] tears|laughter|flames > burst into|bursting into
`)

/**
 * Functions and tables can share a row, so a phrase may be moved from one form to the other
 * without changing the group. A group gathers mistakes of one kind: “besides” is a function and
 * the mixed phrases are a table, yet both are about words that sound alike.
 */
export const NEIGHBOURS = rules(
  ['ENGLISH_SOUNDS', there, quiet, besides, mixed],
  ['ENGLISH_MISSING', filled, leading, sent],
  ['ENGLISH_COMPANIONS', weekday, companions],
  ['ENGLISH_APOSTROPHE', several, kin],
  ['ENGLISH_PLURAL', inlaws],
  ['ENGLISH_CAPITAL', street],
)
