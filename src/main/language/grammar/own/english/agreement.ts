/*
 * Each rule takes a tagged line and a place in it, and returns a mark with the verb forms to
 * offer, or nothing where it has no objection. A rule first settles where subject and verb stand
 * and whether the subject is one, many or "I". `fitting` or the small tables then give the form
 * that agrees, and `whole` or `mark` turns it into the mark. The rules read neighbours by offset
 * without checking bounds, and take an empty `low` for the edge of the line, so a line needs empty
 * words around its real ones. `AGREEMENT` lists the special sentence shapes first and the general
 * `agreeing` last.
 */
import { AMOUNTS, manyNouns, oneNoun, phraseFrom, plain, SOMEBODY, subject, SUBJECTS, verbless, type Number } from './clause'
import { MASS } from './nouns'
import { SOMEONE } from './usual'
import { ends, isNoun, isVerb, mark, may, opens, set, type Line, type Rule, type Word } from './line'

// The verb goes with its subject in person and number.

const ONE: Record<string, string> = { are: 'is', were: 'was', have: 'has', do: 'does', am: 'is' }
/**
 * Rules that index this table or `ONE` directly have already narrowed the verb to its keys. A verb
 * added to such a rule's pattern needs an entry here too, or the mark would offer `undefined`.
 */
const MANY: Record<string, string> = { is: 'are', was: 'were', has: 'have', does: 'do', am: 'are' }
/**
 * "am", "was", "have" and "do" are left out because they already go with "I".
 */
const FIRST: Record<string, string> = { is: 'am', are: 'am', were: 'was', has: 'have', does: 'do' }

/** A verb that goes with the number, or null where this one does. */
export function fitting(line: Line, verb: Word, number: Number): string | null {
  const { low } = verb
  if (number === 'one') {
    if (ONE[low]) return ONE[low]
    // Only a form that can be nothing but the plain present is changed. "Put" may also be past,
    // and the past is the same for one and many, so it stays.
    if (low === 'be' || !may(verb, 'VBP') || may(verb, 'VBD VBZ MD')) return null
    const form = line.form(verb, 'VBZ')
    return form === low ? null : form
  }
  // "I" and a plural share the path below, as both take the bare form of ordinary verbs: "walks"
  // becomes "walk" for either. They differ only in the table of irregular forms.
  const table = number === 'I' ? FIRST : MANY
  if (table[low]) return table[low]
  // A contraction such as "'s" is left alone, since it has no bare form to put in its place.
  if (!may(verb, 'VBZ') || low.startsWith("'")) return null
  const form = line.form(verb, 'VBP')
  // A form that may itself be the plain present agrees already, even where it can also be read as
  // the third person.
  return form === low || may(verb, 'VBP') ? null : form
}

/**
 * The keys are the values of `Number`, so a rule can look up the message with the same number it
 * gave to `fitting`.
 */
const SAYS = { one: 'The subject is one, and so must be the verb.', many: 'The subject is more than one, and so must be the verb.', I: 'This form of the verb does not go with “I”.' }

/** The verb with the "n't" that hangs on it. */
const whole = ({ words }: Line, at: number, verb: string, says: string) =>
  words[at + 1].low === "n't" ? mark(at, at + 1, verb === 'am' ? 'am not' : `${verb}n't`, says) : mark(at, at, verb, says)

/** Words that can be verbs, but hardly are behind a pronoun. */
const SELDOM = set('like own own well even long still best last further further near back right please do own bar save round down up so own outside less')

/**
 * Handles the common order, subject before verb. Most of its steps are reasons to keep silent, and
 * they run before and after `fitting`; the ones behind it can count on a form that differs from
 * what was written.
 */
const agreeing: Rule = (line, at) => {
  const { words } = line
  const verb = words[at]
  // A verb with a capital is passed over, as it may be a name or part of a title.
  if (!may(verb, 'VBP VBZ VBD') || verb.low.startsWith("'") || verb.text !== verb.low) return
  const who = subject(words, at)
  // "Seldom have I": the subject stands behind the verb.
  if (!who || /^(?:have|has|had|do|does|did|is|are|was|were|am)$/.test(verb.low) && SUBJECTS.has(words[at + 1].low) && !SUBJECTS.has(words[who.head].low)) return
  // Words like "somebody" count as pronouns only while no noun stands between them and the verb.
  // With a noun there, the stricter tests for noun subjects apply.
  const pronoun = words[who.head].tag === 'PRP' || who.number === 'I' || SOMEBODY.has(words[who.head].low) && !words.slice(who.head + 1, at).some(isNoun)
  // What can be nothing but a verb is one, whatever it looks like here.
  const sure = !may(verb, 'NN NNS JJ RB IN VBD VBN DT CC PRP') && verbless(words, at)
  // Whether the word is taken for the finite verb. "Come" and its like look the same as participle
  // and as present, so in "He come in" the tag VBN is overruled, but not behind "just" or where
  // the clause has another verb.
  const tense = sure || /^(?:VB|VBP|VBZ|VBD)$/.test(verb.tag) || /^(?:become|come|run|overcome)$/.test(verb.low) && verb.tag === 'VBN' && !SOMEBODY.has(words[who.head].low) && words[at - 1].low !== 'just' && verbless(words, at)
  const next = words[at + 1]
  // In speech, "was", "were", "do" and "is" behind a pronoun pass as dialect: "they was", "he do".
  // The second pattern takes "have", "has" and "are" out again, so those go on to the later tests.
  if (verb.spoken && pronoun && /^(?:was|were|do|is|has|have|are)$/.test(verb.low) && !/^(?:have|has|are)$/.test(verb.low)) return
  if (verb.low === 'use' && next.low === 'to' || /^(?:gonna|wanna|gotta)$/.test(words[at - 1].low)) return
  // "No coal means no bricks", "Three knocks means run", "Calls forth winds"
  if (/^means?$/.test(verb.low) && who.number === 'many' && !SUBJECTS.has(words[who.head].low) || who.number === 'many' && words[who.from - 1].low === '' && may(words[who.head], 'VBZ') && may(verb, 'NNS')) return
  // "a few diagnostics reveal", "A dozen eggs is a dozen reasons"
  if ((who.number === 'one' || /^(?:is|was)$/.test(verb.low)) && /^(?:few|couple|dozen|hundred|thousand|number)$/.test(words[who.from + 1].low)) return
  // Behind a pronoun, a word not tagged as a finite verb is still accepted if it can hardly be
  // anything else; words in `SELDOM` need the tag VBP or VBZ. Behind a noun, only `tense` will do,
  // since two nouns in a row are common.
  if (pronoun ? !tense && (SELDOM.has(verb.low) || may(verb, 'JJ RB IN CC DT PRP')) || SELDOM.has(verb.low) && verb.tag !== 'VBP' && verb.tag !== 'VBZ' : !tense) return
  const right = fitting(line, verb, who.number)
  if (!right) return
  if (verb.spoken && pronoun && who.number !== 'one' && verb.low !== 'has') return
  if (who.number === 'I' && verb.low === 'were' && words[who.from - 1].low !== '') return
  if (verb.spoken && !pronoun && verb.low === 'do') return
  // At the start of a clause, in speech or a question, "somebody" may be called upon rather than
  // spoken of: "Somebody help me!" has the right form.
  if (SOMEBODY.has(words[who.head].low) && /^(?:|“|"|and)$/.test(words[who.from - 1].low) && (verb.spoken || words.some(word => word.low === '?'))) return
  // "You fools", "Somebody give him a chair!"
  if (/^(?:you|we)$/.test(words[who.head].low) && may(verb, 'NNS') && !verbless(words, at)) return
  // The same call can occur outside marked speech, so only verbs that are hardly ever commanded,
  // such as "have", "know" or "seem", are marked there. "Nobody" behind a comma is exempt from
  // this and goes on.
  if (/^(?:some|every|any|no)(?:body|one)$/.test(words[who.head].low) && /^(?:[,.]?|and|but)$/.test(words[who.from - 1].low)
    && !(words[who.head].low.startsWith('no') && words[who.from - 1].low === ',')
    && !/^(?:have|are|were|do|know|want|need|like|love|hate|seem|think|believe|understand|agree)$/.test(verb.low)) return
  // A number before such a verb may be a sum or one amount: "Two and two is four", "Ten miles is a
  // long way".
  if (words[who.from].tag === 'CD' && /^(?:is|was|means|makes|equals)$/.test(verb.low)) return
  if (who.number === 'one') {
    // "It were better not to ask."
    if (verb.low === 'were' && /^(?:as|better|best|perhaps|vain|idle|well)$/.test(next.low)) return
    // "If he were", "as it were"
    if (verb.low === 'were' && pronoun && !/^(?:if|as|though|whether|lest|that|would|were|till|until|unless|ere|whenever)$/.test(words[who.from - 1].low) && !verb.spoken
      && !words.slice(0, at).some(({ low }) => /^(?:if|though|wish|wished|than|suppose|whether)$/.test(low))) return whole(line, at, right, SAYS.one)
    // What remains of "were" with a single subject is mostly a wish or condition. Only a word like
    // "someone" without "if", "as", "though" or "wish" in front is still marked; the rest ends
    // here with null.
    if (verb.low === 'were' && (pronoun || /^(?:if|as|though|wish|wished|than|unless|lest|ere|till|until|that|whenever|would)$/.test(words[who.from - 1].low))) {
      return pronoun && SOMEBODY.has(words[who.head].low) && !/^(?:if|as|though|wish|wished)$/.test(words[who.from - 1].low) ? whole(line, at, right, SAYS.one) : null
    }
    // "He go not" is an old way of speaking, so a verb with "not" behind it passes, except "do",
    // "have" and "are".
    if (verb.low !== 'are' && plain(words, who) || next.low === 'not' && !/^(?:do|have|are)$/.test(verb.low)) return
    // A compound such as "the dog walk", or two nouns in a row.
    if (!pronoun && !sure && !/^(?:are|were|have|do)$/.test(verb.low)
      && (!/^VB[PN]?$/.test(verb.tag) || (verb.tag === 'VB' || may(verb, 'NN')) && !verbless(words, at) || may(verb, 'NN JJ') && (verb.tag === 'VB' || ends(next) || isVerb(next) || isNoun(next)))) return
    // Inside a clause "it" is often the object of the word in front: in "make it work", "work"
    // rightly has no ending.
    if (words[who.head].low === 'it' && !opens(words[who.from - 1]) && words[who.from - 2].low !== 'how') return
  } else if (!pronoun) {
    // Behind a plural noun, a word in -s may be one more noun. With an end, a verb, "of" or "and"
    // next, there is too little to show that it is the verb.
    if (verb.tag === 'VBD' && verb.low !== 'was' || may(verb, 'NNS') && (ends(next) || isVerb(next) || next.tag === 'MD' || next.low === 'of' || next.low === 'and')) return
    // A phrase that begins with "every" or "a" is one as a whole even if its noun looks plural. "A
    // few" and "a dozen" are the exceptions, and go on.
    if (words[who.from - 1].low === 'what'
      || /^(?:every|each|one|a|an)$/.test(words[who.from].low) && !/^(?:few|couple|dozen|hundred|thousand)$/.test(words[who.from + 1].low)) return
  } else if (may(verb, 'NNS') && !tense) return
  const found = whole(line, at, right, SAYS[who.number])
  // "If she get another night's rest" is how it was written once.
  if (who.number === 'one' && verb.tag !== 'VBZ' && !/^(?:are|am|do)$/.test(verb.low) && /^(?:if|lest|though|unless|till|until|ere|whether|provided|before|except)$/.test(words[who.from - 1].low)) found.meant = true
  // "He come in" may be "comes" or "came".
  const past = who.number === 'one' && !ONE[verb.low] ? line.form(verb, 'VBD') : ''
  // Verbs outside `ONE` get two offers when their past differs from what was written. "He come in"
  // gives "came", "comes" in a line told in the past, and "comes", "came" otherwise.
  return past && past !== verb.low ? { ...found, offers: line.past ? [past, right] : [right, past] } : found
}

/** "the people who lives here", "a man who have" */
const relative: Rule = (line, at) => {
  // The place is that of the noun; the pronoun follows directly, and one adverb may stand before
  // the verb. In "the people who always lives here" the verb is therefore at `at + 3`.
  const { words } = line
  const [noun, who] = [words[at], words[at + 1]]
  const place = /^(?:always|never|often|sometimes|usually|really|only|still|also)$/.test(words[at + 2].low) ? at + 3 : at + 2
  const verb = words[place]
  const kind = words[at - 1].low === 'of' && /^(?:kind|sort|type)$/.test(words[at - 2].low)
  // "The man scarce lives who is"
  if (!/^(?:who|that|which)$/.test(who.low) || !/^VB[ZPD]?$/.test(verb.tag) || words[at - 1].tag === 'RB' && may(noun, 'VBZ') || verb.spoken && /^(?:was|is)$/.test(verb.low)) return
  // With "of", "and" or the like close in front, the clause may belong to an earlier noun, as in
  // "one of the boys who". "The kind of man who" is let through, because there the clause does
  // speak of the man.
  if (!kind && (/^(?:of|and|or|in|with|for|,)$/.test(words[at - 1].low) || /^(?:of|and)$/.test(words[at - 2].low) || /^(?:of|and)$/.test(words[at - 3].low))) return
  // "something about his voice that make": whatever the clause speaks of, it is as many.
  const outer = words[phraseFrom(words, at) - 2]
  // `outer` is the noun before the preposition. In "the man with the boys who lives here" it is
  // "man", who may be the one living here, so the plural "boys" does not decide.
  if (who.low === 'who' && (noun.low === 'those' || manyNouns(noun) && !SOMEONE.has(outer.low)) && (verb.tag === 'VBZ' || verb.low === 'was')) {
    const right = fitting(line, verb, 'many')
    return right ? whole(line, place, right, SAYS.many) : null
  }
  const deep = /^(?:IN|TO)$/.test(words[phraseFrom(words, at) - 1].tag)
  // Behind a preposition the clause may refer to either noun. The rule goes on only if both are
  // one or both are many, since the verb then has the same form whichever is meant.
  if (!kind
    && (words[phraseFrom(words, at) - 1].tag === 'CC' || deep && !(oneNoun(noun) && (oneNoun(outer) || /^(?:some|every|any|no)thing$/.test(outer.low)) || manyNouns(noun) && manyNouns(outer)))) return
  if (who.low === 'which' && /^(?:the|why|how|what|a)$/.test(words[at + 3].low)) return
  if (manyNouns(noun)) {
    const right = fitting(line, verb, 'many')
    return right && verb.tag !== 'VB' && (verb.tag === 'VBZ' || verb.low === 'was')
      && !(who.low === 'that' && may(verb, 'NNS')) ? whole(line, place, right, SAYS.many) : null
  }
  if (who.low === 'which' || /^(?:IN|CC)$/.test(words[phraseFrom(words, at) - 1].tag)) return
  const theOne = noun.low === 'one' && words[at - 1].low === 'the'
  if (!theOne && !oneNoun(noun) || who.low === 'that' && !theOne && !deep && !/^(?:have|are|were|do)$/.test(verb.low)
    || !kind && !/^(?:DT|JJ|PRP\$)$/.test(words[at - 1].tag) || /^(?:only|those|these|all|some|any|no)$/.test(words[at - 1].low)) return
  const right = fitting(line, verb, 'one')
  // "Were" may be a subjunctive, so it needs more than the other verbs: the phrase must begin with
  // "the", "a" or "an", and an outer noun must be single too.
  return right
    && (verb.low !== 'were' || (!deep || oneNoun(outer)) && /^(?:the|a|an)$/.test(words[phraseFrom(words, at)].low)) ? whole(line, place, right, SAYS.one) : null
}

/**
 * Words that show the phrase to be plural whatever tag they were given.
 */
const SEVERAL = set('many several two three four five six seven eight nine ten eleven twelve twenty thirty fifty hundred few various these those')
/** "There is two men", "there were a man" */
const existing: Rule = (line, at) => {
  const { words } = line
  const [there, verb] = [words[at], words[at + 1]]
  if (there.low !== 'there' || !/^(?:is|was|are|were|has|have)$/.test(verb.low) || verb.spoken && verb.low !== 'are') return
  let place = at + 2
  const been = /^ha/.test(verb.low)
  // "There has" and "there have" count only with "been" behind them; the thing that exists then
  // starts one word later.
  if (been && words[place].low !== 'been') return
  if (been) place++
  while (words[place].tag === 'RB' && !may(words[place], 'JJ DT CD') || words[place].low === "n't" || words[place].low === 'only') place++
  const first = words[place]
  if (/^(?:are|were|have)$/.test(verb.low)) {
    // "If there were a way"
    if (!/^(?:a|an|one|another)$/.test(first.low) || verb.low === 'were' && /^(?:if|though|wish|wished|that|suppose|unless|until|till)$/.test(words[at - 1].low)) return
    // Adjectives are passed over to reach the noun, but "few", "many", "hundred" and "dozen" stop
    // the walk: "there are a few men" is plural despite its "a".
    let noun = place + 1
    while (/^(?:JJ|RB|VBN|VBG)$/.test(words[noun].tag) && !/^(?:few|many|hundred|dozen)$/.test(words[noun].low)) noun++
    const after = words[noun + 1]
    // An "and" within the twelve words from the noun on may add a second subject, as in "There are
    // a man and a woman", so the plural verb stays.
    return oneNoun(words[noun]) && !isNoun(after) && !/^(?:and|,|or|of|-)$/.test(after.low) && after.tag !== 'JJ'
      && !words.slice(noun, noun + 12).some(word => word.low === 'and') ? whole(line, at + 1, ONE[verb.low], SAYS.one) : null
  }
  // "A lot of", "lots of" and "plenty of" are stepped over so that the noun behind them decides.
  // This has to come before the test for "a", which would end the rule at "a lot".
  if (first.low === 'a' && words[place + 1].low === 'lot' && words[place + 2].low === 'of') place += 3
  else if (/^(?:lots|plenty)$/.test(first.low) && words[place + 1].low === 'of') place += 2
  else if (/^(?:a|an|the|that|one|nothing|something|more|less|enough|about|over|almost)$/.test(first.low)) return
  // From here at most five describing words are skipped. In "There is two men", `from` stays at
  // "two" and `place` moves to "men"; the plural noun and the number together give "are".
  const from = place
  while (/^(?:JJ[RS]?|CD|DT|VBN|VBG|PRP\$|RB)$/.test(words[place].tag) && place < from + 5) place++
  // "There was ten minutes' work"
  if (!manyNouns(words[place]) && !(words[place].low === 'people') || AMOUNTS.has(words[place].low)) return
  // A plural noun with nothing before it is weaker evidence, and counts only if "there" opens its
  // clause. "People" needs no such support.
  if (words[place].low !== 'people' && place === from && !opens(words[at - 1])) return
  return SEVERAL.has(words[from].low) || /^(?:JJ|NNS|CD|DT)$/.test(words[from].tag) ? whole(line, at + 1, MANY[verb.low], SAYS.many) : null
}

/** "Is they", "does they", "do he", "where is my keys" */
const asked: Rule = (line, at) => {
  const { words } = line
  const [before, verb, who] = [words[at - 1], words[at], words[at + 1]]
  // The verb must stand where a question can begin: at the start, behind a question word, a mark,
  // or "and", "but", "so". Elsewhere the word behind it need not be its subject.
  const open = before.low === '' || /^(?:WRB|WP|WDT)$/.test(before.tag) || /^[,"“‘;:—–]$/.test(before.low) || /^(?:and|but|so)$/.test(before.low)
  if (!open || verb.spoken && !/^(?:are|has|have)$/.test(verb.low)) return
  const next = words[at + 2]
  // Behind a comma, colon or dash, the order verb before pronoun occurs in statements too, so a
  // question mark must be somewhere in the line.
  if (/^[,:;—–]$/.test(before.low) && !words.some(({ low }) => low === '?')) return
  if (/^(?:is|was|does|has)$/.test(verb.low) && /^(?:they|we|you)$/.test(who.low) && (before.tag !== 'WP' || before.low === 'what' && verb.low === 'does')) {
    return whole(line, at, MANY[verb.low], SAYS.many)
  }
  // "Have it" and "do it" are left out, because there "it" is the object of a command.
  if (/^(?:are|do|have)$/.test(verb.low) && /^(?:he|she|it)$/.test(who.low) && !(verb.low === 'have' && who.low === 'it') && !(verb.low === 'do' && who.low === 'it')) {
    return whole(line, at, ONE[verb.low], SAYS.one)
  }
  if (/^(?:is|was|does|has)$/.test(verb.low) && /^(?:the|my|your|his|her|our|their|these|those)$/.test(who.low) && (before.low === '' || before.tag === 'WRB')) {
    let place = at + 2
    while (words[place].tag === 'JJ' && place < at + 4) place++
    const after = words[place + 1]
    // In "where is my keys?" the noun is "keys" and an end follows, which gives "are". "Of" or an
    // apostrophe behind the noun means that the phrase goes on and its real head may be another
    // word.
    return manyNouns(words[place]) && (ends(after) || /^(?:VBG|JJ|RB|VB|IN)$/.test(after.tag)) && after.low !== 'of'
      && after.low !== "'" ? whole(line, at, MANY[verb.low], SAYS.many) : null
  }
  if (/^(?:are|do)$/.test(verb.low) && /^(?:the|my|your|his|her|our|their|this|that)$/.test(who.low) && (before.low === '' || before.tag === 'WRB')) {
    const place = next.tag === 'JJ' ? at + 3 : at + 2
    const after = words[place + 1]
    if (verb.low === 'are' && /^(?:what|where|how|who)$/.test(before.low) && oneNoun(words[place]) && /^(?:of|\?)$/.test(after.low)) return whole(line, at, 'is', SAYS.one)
    // A singular noun may be the first half of a compound or a list, so "are" and "do" change only
    // if a fitting word follows and the line has a question mark.
    return oneNoun(words[place]) && /^(?:VBG|JJ|RB|VB|IN)$/.test(after.tag) && (verb.low === 'are' || after.tag === 'VB')
      && line.words.some(word => word.low === '?') ? whole(line, at, ONE[verb.low], SAYS.one) : null
  }
  return null
}

/** "Here is the keys", "Inside was many people" */
const placed: Rule = (line, at) => {
  const { words } = line
  const [here, verb] = [words[at], words[at + 1]]
  if (words[at - 1].low !== '' || !/^(?:here|inside|outside|nearby|below|above|behind|upstairs|downstairs)$/.test(here.low) || !/^(?:is|was)$/.test(verb.low)
    || verb.spoken) return
  // Up to four describing words are passed over: in "Here is the keys", `place` ends on "keys" and
  // the verb becomes "are". An apostrophe behind the noun rules it out, as in "Here is the boys'
  // father".
  let place = at + 2
  while (/^(?:DT|PRP\$|JJ|CD)$/.test(words[place].tag) && place < at + 6) place++
  return manyNouns(words[place]) && words[place].tag === 'NNS' && !/^(?:and|,|'|’)$/.test(words[place + 1].low) ? whole(line, at + 1, MANY[verb.low], SAYS.many) : null
}

/** "Both of his parents is", "a lot of people was", "whoever have done it" */
const quantity: Rule = (line, at) => {
  const { words } = line
  const word = words[at]
  if (word.low === 'whoever' && /^(?:have|are|were|do)$/.test(words[at + 1].low)) return whole(line, at + 1, ONE[words[at + 1].low], SAYS.one)
  if (words[at + 1].low !== 'of' || !(/^(?:both|some|many|most|all|several|few|lot|lots)$/.test(word.low) || word.tag === 'CD' && word.low !== 'one')) return
  let place = at + 2
  const lot = /^lots?$/.test(word.low)
  // "Lots of people" may do without an article or possessive; after "both", "some" or a number one
  // is required, or else "them", "us" or "you".
  if (/^(?:the|my|your|his|her|our|their|these|those)$/.test(words[place].low)) place++
  else if (!lot && !/^(?:them|us|you)$/.test(words[place].low)) return
  // A noun directly before a plural noun is part of the name of the thing, so in "some of the
  // school books" the walk ends on "books".
  while (words[place].tag === 'JJ' || words[place].tag === 'NN' && words[place + 1].tag === 'NNS') place++
  const verb = words[place + 1]
  if (!manyNouns(words[place]) && !/^(?:them|us|people)$/.test(words[place].low) || !/^(?:is|was|has|does)$/.test(verb.low) || verb.spoken) return
  // "Lot" has its "a" in front, so the word that must open the clause is two places back instead
  // of one.
  const from = word.low === 'lot' ? at - 2 : at - 1
  return opens(words[from]) && words[from].tag !== 'CC' && words[from].low !== 'so' && words[from].low !== 'how' ? whole(line, place + 1, MANY[verb.low], SAYS.many) : null
}

/** "The only thing I remember are the smell", "What worries me are the silence" */
const thing: Rule = (line, at) => {
  const { words } = line
  const verb = words[at]
  if (!/^(?:are|were)$/.test(verb.low)) return
  // The empty words at the front are skipped, so that `clause[0]` is the first real word.
  const first = words.findIndex(({ low }) => low !== '')
  const clause = words.slice(first, at)
  const named = /^(?:the|my)$/.test(clause[0]?.low ?? '') && clause.slice(1, 3).some(({ low }) => /^(?:thing|reason|problem|part)$/.test(low))
    && clause.filter(isVerb).length === 1 && clause.some(({ tag }) => tag === 'PRP')
  const what = clause[0]?.low === 'what' && clause.length === 3 && clause[1].tag === 'VBZ' && clause[2].tag === 'PRP'
  const next = words[at + 1]
  // The singular noun behind the verb must be there as well. If a plural follows, as in "What
  // worries me are the bills", the verb is left as it is.
  return (named || what) && next.tag === 'DT' && oneNoun(words[at + 2].tag === 'JJ' ? words[at + 3] : words[at + 2]) ? whole(line, at, ONE[verb.low], SAYS.one) : null
}

/** "one of the boys were", "each of them have", "neither of the men know" */
const single: Rule = (line, at) => {
  const { words } = line
  const [one, of, the] = [words[at], words[at + 1], words[at + 2]]
  if (!/^(?:one|each|either|neither)$/.test(one.low) || of.low !== 'of' || !opens(words[at - 1]) || /^(?:and|or)$/.test(words[at - 1].low)) return
  let place = at + 3
  // Behind "them", "us" or "you" the verb comes at once. "These" and "those" may have a noun of
  // their own, and then the walk goes on to the plural noun and one word past it.
  if (!/^(?:them|us|you|these|those)$/.test(the.low) || isNoun(words[place])) {
    while (/^(?:JJ[RS]?|CD|NN|VBN)$/.test(words[place].tag) && place < at + 7) place++
    if (words[place].tag !== 'NNS') return
    place++
  }
  const verb = words[place]
  // "Either" is not marked at all, and "neither" not with "were", "are" or "have", which are
  // widely used with it. "Neither of the men know" still becomes "knows".
  if (!/^(?:VBP|VB)$/.test(verb.tag) && !/^(?:were|are|have|do)$/.test(verb.low) || one.low === 'either' || one.low === 'neither' && /^(?:were|are|have)$/.test(verb.low)) return
  if (may(verb, 'NN') && !/^VBP?$/.test(verb.tag)) return
  const right = fitting(line, verb, 'one')
  return right ? whole(line, place, right, SAYS.one) : null
}

/** A verb that looks like a second noun: "The dogs barks at everyone". Nothing else carries the clause. */
const hidden: Rule = (line, at) => {
  const { words } = line
  const [noun, verb, next] = [words[at - 1], words[at], words[at + 1]]
  // The noun is tested as a copy with the tag NNS if it could be plural but was tagged singular.
  // The words of the line keep their own tags.
  if (verb.tag !== 'NNS' || !may(verb, 'VBZ') || may(noun, 'VBZ') && !/^(?:DT|PRP\$)$/.test(words[at - 2].tag)
    || !manyNouns({ ...noun, tag: noun.tag === 'NN' && may(noun, 'NNS') ? 'NNS' : noun.tag })
    || !(/^(?:DT|PRP\$?|RB|TO|RP|IN)$/.test(next.tag) && next.low !== 'of' || /^(?:very|too|that|every|home)$/.test(next.low)) || next.low === 'and') return
  const from = phraseFrom(words, at - 1)
  // The subject must start the line or follow a comma, "that" or "because", and the clause must
  // have no other verb. Otherwise a row of nouns such as "the kitchen doors" could pass for
  // subject and verb.
  if (!/^(?:,|that|because|)$/.test(words[from - 1].low) || !/^(?:DT|PDT|PRP\$|JJ|NNS|CD)$/.test(words[from].tag) || !verbless(words, at)
    || words[from - 1].low === ',' && words[at - 2].tag === 'CC') return
  const right = fitting(line, { ...verb, tag: 'VBZ' }, 'many')
  return right ? mark(at, at, right, SAYS.many) : null
}

/** "My father, who is a sailor, tell wonderful stories" */
const apart: Rule = (line, at) => {
  const { words } = line
  const [comma, verb] = [words[at], words[at + 1]]
  if (comma.low !== ',' || !/^(?:VB[PZ]?|VBD)$/.test(verb.tag) || verb.spoken) return
  let place = at - 1
  // Walks back from the closing comma to the mark before it. An empty word ends the walk too, so
  // it stops at the start of the line, and the next test then turns it down.
  while (words[place].low && !/^[,.;:!?“”"]$/.test(words[place].low)) place--
  if (words[place].low !== ',' || !/^(?:who|which|whose|with|along|together|like|including|mostly|especially|such)$/.test(words[place + 1].low)) return
  const noun = words[place - 1]
  if (words[phraseFrom(words, place - 1) - 1].low !== '') return
  // A proper name counts as one unless an article stands before it, since "the" with a name may
  // mean a family or a group.
  const number = manyNouns(noun) ? 'many' : oneNoun(noun) || noun.tag === 'NNP' && words[place - 2].tag !== 'DT' ? 'one' : null
  const right = number && fitting(line, verb, number)
  return right ? whole(line, at + 1, right, SAYS[number]) : null
}

/** "All of the money were gone" */
const amount: Rule = (line, at) => {
  const { words } = line
  // The five words must follow each other without a gap: in "All of the money were", the verb is
  // at `at + 4`. An adjective before the noun keeps the rule silent.
  const [all, of, the, noun, verb] = words.slice(at, at + 5)
  if (!/^(?:all|some|most|half|much|part)$/.test(all.low) || of.low !== 'of' || !/^(?:DT|PRP\$)$/.test(the.tag) || !MASS.has(noun.low) || noun.tag !== 'NN'
    || !/^(?:are|were|have)$/.test(verb.low)) return
  return opens(words[at - 1]) ? whole(line, at + 4, ONE[verb.low], SAYS.one) : null
}

/** "The man in the black coat look at his watch": a verb that looks like a noun, and nothing else carries the clause. */
const hiddenOne: Rule = (line, at) => {
  const { words } = line
  const [noun, verb, next] = [words[at - 1], words[at], words[at + 1]]
  const name = noun.tag === 'NNP' && may(noun, 'NNP') && words[at - 2].low === ''
  if (name && verb.tag === 'NN' && may(verb, 'VBP') && !verb.spoken && /^(?:DT|PRP\$?)$/.test(next.tag) && verbless(words, at)) {
    // For a name at the start of the line both forms are offered, the present first, whatever
    // tense the line is told in.
    return mark(at, at, [line.form(verb, 'VBZ'), line.form(verb, 'VBD')], SAYS.one)
  }
  if (verb.tag !== 'NN' || !may(verb, 'VBP') || verb.spoken || verb.text !== verb.low
    || !(/^(?:DT|PRP\$?|RB|TO|RP|IN|JJ)$/.test(next.tag) && next.low !== 'of' || next.low === 'and' && words[at + 2].tag === 'VBD') || !oneNoun(noun)) return
  const from = phraseFrom(words, at - 1)
  const before = words[from - 1]
  // In "The man in the black coat look at his watch", the phrase before the verb is "the black
  // coat" with "in" before it. As "man" stands before "in", `head` moves to "man" and `first` to
  // the "The" that begins the line.
  const behind = /^(?:in|with|on|at|from)$/.test(before.low) && SOMEONE.has(words[from - 2].low)
  const head = behind ? from - 2 : at - 1
  const first = behind ? phraseFrom(words, head) : from
  const senses = /^(?:taste|smell|sound|look|feel)$/.test(verb.low) && next.tag === 'JJ'
  // If the head is no person, more must speak for a verb: an object behind it, or a verb of sense
  // with an adjective, as in "the soup smell good". A person as head needs none of this.
  if (!SOMEONE.has(words[head].low) && !senses && !/^(?:me|him|us|them|you|it)$/.test(next.low) && !/^(?:DT|PRP\$)$/.test(next.tag)
    && !(next.tag === 'RP' && /^(?:DT|PRP\$)$/.test(words[at + 2].tag)) || !/^(?:DT|PRP\$)$/.test(words[first].tag)
    || words[first - 1].low !== '' && !/^(?:,|every)$/.test(words[first - 1].low) || !verbless(words, at)) return
  const right = fitting(line, { ...verb, tag: 'VBP' }, 'one')
  return right ? mark(at, at, line.past ? [line.form(verb, 'VBD'), right] : [right, line.form(verb, 'VBD')], SAYS.one) : null
}

/** "If I was you": so do people speak, but no narrator. */
const imagined: Rule = ({ words }, at) => {
  const [first, who, was, you] = words.slice(at, at + 4)
  return first.low === 'if' && who.low === 'i' && was.low === 'was' && you.low === 'you' && !was.spoken ? { ...mark(at + 2, at + 2, 'were', 'Did you mean “were”?'), meant: true } : null
}

/** "Who want to go first?" */
const who: Rule = (line, at) => {
  const { words } = line
  const [who, verb] = [words[at], words[at + 1]]
  // "Who are", "who do" and "who am" are right when the subject follows, as in "Who are they?", so
  // these verbs are left out, as is any verb with a pronoun behind it.
  if (who.low !== 'who' || words[at - 1].low !== '' || !/^VBP?$/.test(verb.tag) || /^(?:am|are|do)$/.test(verb.low) || words[at + 2].tag === 'PRP' || !words.some(({ low }) => low === '?')) return
  const right = fitting(line, verb, 'one')
  return right ? mark(at + 1, at + 1, right, SAYS.one) : null
}

/**
 * The entries share one name, so a finding does not tell which rule made it. `agreeing` also meets
 * verbs that the special rules look at, and stands behind them all.
 */
export const AGREEMENT: [string, Rule][] = [
  ['ENGLISH_AGREEMENT', single], ['ENGLISH_AGREEMENT', apart], ['ENGLISH_AGREEMENT', amount], ['ENGLISH_AGREEMENT', who], ['ENGLISH_AGREEMENT', imagined], ['ENGLISH_AGREEMENT', quantity], ['ENGLISH_AGREEMENT', placed], ['ENGLISH_AGREEMENT', thing], ['ENGLISH_AGREEMENT', existing], ['ENGLISH_AGREEMENT', asked], ['ENGLISH_AGREEMENT', relative], ['ENGLISH_AGREEMENT', hidden], ['ENGLISH_AGREEMENT', hiddenOne], ['ENGLISH_AGREEMENT', agreeing],
]
