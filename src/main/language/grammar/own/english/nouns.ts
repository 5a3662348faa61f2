/*
 * Finds nouns whose number, countability or apostrophe does not fit the words around them, and
 * offers the form that does. Each rule looks at one place of a line and gives back a mark, or
 * nothing as soon as one of its guards finds another reading possible. Several of them walk from a
 * determiner or number to its noun with `nounBehind`, then take the plural from the line's `form`
 * or the singular from the token's lemma. They read neighbours without checking bounds, which
 * holds because a line has empty words around both ends. `NOUNS` joins the rules with the names
 * they report under.
 */
import { GATHERED, manyNouns, verbless } from './clause'
import { COUNTED as THINGS, SOMEONE } from './usual'
import { ends, isNoun, isVerb, mark, may, set, type Line, type Rule, type Word } from './line'
import { table } from './rows'

// One or many, counted or not.

/** What cannot be counted. */
export const MASS = set(`information advice furniture equipment homework luggage baggage knowledge research evidence software hardware money water bread milk rice sugar salt butter traffic weather music rain snow sand dust grass hair air blood work news progress luck fun help
  pollution food meat fish fruit coffee tea beer wine juice oil gas electricity energy power time space experience violence trouble damage education health happiness sadness courage patience love hate peace war anger fear history poetry art scenery jewelry jewellery machinery housework
  rubbish garbage trash stuff mail ice wood paper glass gold silver iron steel plastic cotton wool cloth clothing makeup laundry leisure sleep sunshine thunder lightning electricity freedom justice nature noise respect support training transport violence wealth wisdom youth cash cheese chocolate chicken beef pork
  attention behavior behaviour business confidence control confusion death life light darkness heat cold land nonsense pain proof room school shopping smoke soap speech strength success thought truth use value vocabulary crime culture soil ink grain corn wheat literature mathematics physics gossip mud sweat`)
/** Of these one thing or amount stands in the singular. */
const UNITS = set(`acquaintance brace foot pound mile dozen hundred thousand million billion percent score stone pair head horsepower kilo gross grand quid bit way o'clock am pm point star year-old hand bedroom fish sheep deer craft aircraft spacecraft series species bath man woman day hour minute week month year dollar cent euro inch mph km cm mm kg time`)

/**
 * `form` hands back the word itself where it finds no plural, so an equal result means there is
 * nothing to offer. That also covers nouns whose plural looks the same. Callers take the empty
 * string as a reason to stay silent.
 */
const manyOf = (line: Line, word: Word): string => {
  const form = line.form(word, 'NNS', 'NN')
  return form === word.low ? '' : form
}
/**
 * The singular is the lemma of the first plural reading whose lemma differs from the word. Without
 * such a reading the result is empty, and `single` drops the case.
 */
const oneOf = (word: Word): string => {
  const lemma = word.token?.readings.find(({ tag, lemma }) => tag === 'NNS' && lemma && lemma !== word.low)?.lemma
  return lemma ?? ''
}

/** The noun behind a determiner and its adjectives; 0 where something else stands there or the noun goes on. */
function nounBehind(words: Word[], at: number): number {
  // Steps over adjectives and participles in front of a noun or a further adjective, and over
  // adverbs in front of an adjective. In “three very big dog” it passes “very” and “big” and stops
  // at `at + 3`. An empty word has no tag, so the walk ends at the rim of the line.
  let place = at + 1
  while (place < at + 5 && (/^(?:JJ[RS]?|VBN|VBG)$/.test(words[place].tag) && (isNoun(words[place + 1]) || words[place + 1].tag === 'JJ') || /^RB/.test(words[place].tag) && words[place + 1].tag === 'JJ')) place++
  const [noun, next] = [words[place], words[place + 1]]
  // A capital may make the noun part of a name, and a noun with no blank in front is joined to
  // something else. Zero can mean “none” because real words begin at `FIRST`, which is 5.
  if (!isNoun(noun) || noun.text !== noun.low || !noun.space) return 0
  // In “three dog owners” the word “dog” is not the head, so its number says nothing. The same
  // goes for a noun followed by a hyphen, an “or” or a possessive.
  return isNoun(next) || /^(?:JJ|VBG|POS|CD|NNP|FW)$/.test(next.tag) || /^(?:-|'s|'|’|\/|or|old)$/.test(next.low) ? 0 : place
}

/**
 * Also asked by `single`, which gives up where one of these stands between its determiner and the
 * noun.
 */
const SEVERAL = set('these those many several few both various two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen seventeen eighteen nineteen twenty thirty forty fifty')
/**
 * Puts a singular noun behind a number or a word for several into the plural. The guards run from
 * cheap looks at the neighbours to the noun itself, and later ones rely on `place` being a real
 * noun.
 */
const several: Rule = (line, at) => {
  const { words } = line
  const [before, word] = [words[at - 1], words[at]]
  // "She has three cat and a dog"
  if (SEVERAL.has(word.low) && word.low !== 'both' && /^(?:has|have|had|saw|bought|with)$/.test(before.low) && words[at + 1].tag === 'NN'
    && (SOMEONE.has(words[at + 1].low) || THINGS.has(words[at + 1].low)) && /^(?:and|,)$/.test(words[at + 2].low) && manyOf(line, words[at + 1])) {
    // This short way skips all the guards below. It can afford to, since the verb in front, the
    // listed noun and the “and” or comma behind leave little room for another reading.
    return mark(at + 1, at + 1, manyOf(line, words[at + 1]), `Behind “${word.text}” the noun stands in the plural.`)
  }
  // Digits count from 2 to 99, or in groups with commas such as 1,200. A bare 100 or 1999 does not
  // match, so a year in digits is not taken for an amount. “Hundred” and its like need a number in
  // front, as in “two hundred”.
  const count = /^(?:[2-9]|[1-9]\d|\d{1,3}(?:,\d{3})+)$/.test(word.low) || /^(?:hundred|thousand|million|billion|dozen)$/.test(word.low) && before.tag === 'CD'
  // “Both” at the start of a line is left alone, and so are “these”, “those”, “few” and “both”
  // right behind a number.
  if (!SEVERAL.has(word.low) && !count || word.low === 'both' && before.low === '' || /^(?:these|those|few|both)$/.test(word.low) && before.tag === 'CD') return
  // “Both” often joins two things, as in “both hand and foot”, so it counts only in front of nouns
  // that come in pairs or so, and not with “and” behind them.
  if (word.low === 'both'
    && (!/^(?:hand|side|eye|parent|leg|arm|foot|team|country|brother|sister|way|end|boy|girl)$/.test(words[at + 1].low) || words[at + 2].low === 'and')) return
  if (word.low === 'thousand' && words[at - 2].low === 'in') return
  const unit = SEVERAL.has(word.low) && /^(?:year|day|hour|minute|week|month)$/.test(words[at + 1].low)
  // A number may be a label or part of a larger phrase, as in “Apollo 11 mission” or “number
  // five”. Behind “the” or a possessive it goes on only if a verb or “that”, “who” or “which”
  // stands two places on: “the three dog are” passes. Behind “of” a number in letters passes, one
  // in digits does not. The second part of “two hundred” skips this test.
  if (word.tag === 'CD' && !(count && before.tag === 'CD')
    && (/^(?:NNP?S?|PRP)$/.test(before.tag) && !unit || /^(?:-|the|one|of|a|an|at|and|or|to|#|this|that|by|:|\/|–|—|number|no|point|\.|his|her|my|its|your|their|our)$/.test(before.low) && !(/^(?:the|his|her|my|its|your|their|our)$/.test(before.low) && (/^(?:VB[DZP]|MD)$/.test(words[at + 2].tag) || /^(?:that|who|which)$/.test(words[at + 2].low)) || SEVERAL.has(word.low) && before.low === 'of') || before.low === ',' && !SEVERAL.has(word.low) || words[at + 1].low === '-')) return
  // Bare “few” is passed over; it needs a word such as “a” or “these” in front. “As many a man” is
  // right with a singular.
  if (word.low === 'few' && !/^(?:a|the|these|those|last|next|first|past)$/.test(before.low)
    || word.low === 'many' && /^(?:how|as|so)$/.test(before.low) && words[at + 1].low === 'a') return
  // "She was forty last year."
  if (/^(?:last|next|this|that|each|every|present)$/.test(words[at + 1].low) || words.slice(at - 3, at).some(({ low }) => /^[$£€]$/.test(low))) return
  const place = nounBehind(words, at)
  // If the word behind the noun can be a plural noun, as in “three dog shows”, the two may be one
  // compound, and the first part rightly stays singular.
  if (!place || words[at + 1].tag === 'VBG' || may(words[place + 1], 'NNS') && words[place + 1].tag !== 'VBD') return
  const noun = words[place]
  // Drops nouns that already can be plural, cannot be counted, name a group or serve as a unit. A
  // unit of time still goes on where the phrase clearly ends behind it: “five year ago” passes,
  // “three pound” does not.
  if (noun.tag !== 'NN' || may(noun, 'NNS') || MASS.has(noun.low) && word.low !== 'these' || GATHERED.has(noun.low) && !/^(?:kind|sort|type|species)$/.test(noun.low)
    || count && /^(?:hundred|thousand)$/.test(word.low) && UNITS.has(noun.low) || UNITS.has(noun.low)
    && !(words[place + 1].low === 'ago' || /^(?:year|day|hour|minute|week|month|time)$/.test(noun.low) && (ends(words[place + 1]) && words[place + 1].low !== '-' || /^(?:DT|PRP\$?|IN|CC|VB[DZP]|MD|TO|WRB)$/.test(words[place + 1].tag)))
    || /(?:ing|ness)$/.test(noun.low) && noun.low !== 'building') return
  // Here the supposed noun may be something else. It can be an adjective in a row, as in “two
  // orange and red flags”, or a verb behind a pronoun: in “these change the rules”, “change”
  // stands right behind “these” and no verb follows, so nothing is marked.
  if (/^(?:kind|sort|type)$/.test(noun.low) && word.spoken || MASS.has(noun.low)
    || /^(?:CC|,)$/.test(words[place + 1].tag) && /^(?:JJ|NN|VBN)/.test(words[place + 2].tag) && words[place].tag === 'NN' && may(noun, 'JJ')
    || /^(?:one|underground|subject|dice|swine|vermin|rabble|cattle|offspring|past)$/.test(noun.low) || /^(?:these|those|many|several|few)$/.test(word.low)
    && !UNITS.has(noun.low) && may(noun, 'VBP') && words[place + 1].low !== 'of'
    && (verbless(words, place) || place === at + 1 && !ends(words[place + 1]) && !/^(?:VB[DZP]|MD)$/.test(words[place + 1].tag))
    || word.tag !== 'CD' && may(noun, 'JJ RB VB') && !ends(words[place + 1]) && !/^(?:IN|CC|VB[DPZ]|MD|TO|WRB|WP|WDT)$/.test(words[place + 1].tag)) return
  const right = manyOf(line, noun)
  // "These sort of people" is how many speak.
  return right ? { ...mark(place, place, right, `Behind “${word.text}” the noun stands in the plural.`), meant: /^(?:kind|sort|type)$/.test(noun.low) } : null
}

/** Plurals behind "a" that are one thing. */
const ONE_THING = set(`telecommunications communications barracks headquarters series means species crossroads gallows works sweepstakes lens news few lot lots couple hundred dozen thousands bus gas class glass dress boss chess yes innings shambles kudos links brains hundreds thanks pants
  sports goods arms affairs thumbs heads sales savings darts guts customs mathematics physics ethics politics economics basics graphics people times`)
/**
 * The counterpart of `several`: a plural noun behind a word that asks for one thing.
 */
const single: Rule = (line, at) => {
  const { words } = line
  const [before, word] = [words[at - 1], words[at]]
  // In “they each” or “the boys each” the word belongs to what stands in front and says nothing
  // about the noun behind it.
  if (!/^(?:a|an|this|every|each|another)$/.test(word.low) || word.low === 'each' && (isNoun(before) || before.tag === 'PRP')) return
  const place = nounBehind(words, at)
  // “Every few days” is right, since the word for several governs the noun. “Priori” and the like
  // are no English nouns.
  if (!place || /^(?:priori|posteriori|la)$/.test(words[at + 1].low) || words.slice(at + 1, place).some(({ low }) => SEVERAL.has(low))) return
  // Many plurals look like verbs. In “this shows how” the word behind “this” can be a verb and
  // none follows it, so it is not read as a plural noun.
  const noun = words[place]
  // "Being an American guarantees you nothing."
  if (noun.tag !== 'NNS' || !may(noun, 'NNS') || ONE_THING.has(noun.low) || may(noun, 'VBZ') && /^(?:PRP\$?|DT)$/.test(words[place + 1].tag)
    || may(noun, 'VBZ') && (verbless(words, place) || word.low === 'this' && !isVerb(words[place + 1]) && place === at + 1)) return
  // With these in between, the determiner may belong to an amount instead of the noun, so the
  // plural can be right.
  if (words.slice(at + 1, place).some(({ low, tag }) => /^(?:few|many|good|great|hundred|dozen|thousand|million|couple|lot|single|mere|further|whole|full|other|fine|additional|extra|total|solid|record|estimated|certain|handful)$/.test(low) || tag === 'CD')) return
  const right = oneOf(noun)
  if (!right || right === noun.low) return
  const rest = words.slice(at + 1, place).map(({ text }) => text)
  // What gets changed depends on the determiner. “This dogs” keeps its noun and changes the
  // determiner, while the last case below keeps “a” and changes the noun.
  if (word.low === 'this') return mark(at, at, 'these', 'More than one is “these”.')
  if (word.low === 'another') {
    // The mark covers the whole phrase because the two offers change different ends of it:
    // “another big dogs” becomes “other big dogs” or “another big dog”.
    return mark(at, place, [['other', ...rest, noun.low].join(' '), ['another', ...rest, right].join(' ')], 'Behind “another” the noun stands in the singular.')
  }
  return mark(place, place, right, `Behind “${word.text}” the noun stands in the singular.`)
}

/**
 * These are plurals, unlike the nouns in `THINGS`, which carries this same name where it comes
 * from.
 */
const COUNTED = set('people children men women friends cars books houses things problems students countries words days years times ways animals dogs cats girls boys questions cities trees languages tourists mistakes')
/**
 * Swaps only the word for the amount and leaves the noun as it is. Both lists, `COUNTED` and
 * `MASS`, decide which of the two words fits.
 */
const much: Rule = ({ words }, at) => {
  const [before, word, next, after] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  // Behind “how much” with a verb after the noun, only the listed nouns are sure enough. Other
  // plurals pass only if they cannot be a verb, and a noun behind them stops the rule, since that
  // one would be the head.
  if (word.low === 'much' && before.low !== 'very' && !(before.low === 'how' && isVerb(after) && !COUNTED.has(next.low))
    && (COUNTED.has(next.low) || next.tag === 'NNS' && manyNouns(next) && !may(next, 'VBZ') && next.low !== 'thanks') && !isNoun(after)
    && !/^(?:is|are|was)$/.test(before.low)) return mark(at, at, 'many', 'What can be counted is “many”.')
  // Left out are nouns with other uses, such as “work” or “help”, and nouns that go on: in “many
  // water bottles” it is the bottles that are counted.
  if (word.low === 'many' && before.low !== 'the' && before.low !== 'as' && MASS.has(next.low)
    && !/^(?:control|work|support|use|help|love|hate|air|experience|damage)$/.test(next.low) && next.tag === 'NN' && !isNoun(after) && !may(next, 'NNS')
    && !/^(?:-|and|or|,|\/)$/.test(after.low)) return mark(at, at, next.low === 'time' ? 'much' : 'much', 'What cannot be counted is “much”.')
  // Speech is spared, and so are spans such as “less days”, which can be meant as one amount. In
  // “no less” and “much less” the word does not count the noun.
  if (word.low === 'less' && !word.spoken && COUNTED.has(next.low) && !/^(?:days|years|times|ways)$/.test(next.low) && !/^(?:or|no|much)$/.test(before.low)) {
    return mark(at, at, 'fewer', 'What can be counted is “fewer”.')
  }
  if (word.low === 'fewer' && MASS.has(next.low) && next.tag === 'NN' && !isNoun(after)) return mark(at, at, 'less', 'What cannot be counted is “less”.')
  return null
}

/** "one of the house" */
const oneOfThe: Rule = (line, at) => {
  const { words } = line
  const [one, of, the] = [words[at], words[at + 1], words[at + 2]]
  // A noun in front makes the number a label, as in “page one of the book”, where the singular is
  // right.
  if (!/^(?:one|both|two|three|several)$/.test(one.low) || /^(?:no|but)$/.test(words[at - 1].low) || isNoun(words[at - 1]) || of.low !== 'of'
    || !/^(?:the|my|your|his|her|our|their|these|those|its)$/.test(the.low)) return
  // The walk starts from the determiner, not from the number, so in “one of the big house” it
  // begins at “big” and ends at `at + 4`.
  const place = nounBehind(words, at + 2)
  if (!place) return
  const noun = words[place]
  // Nouns for a group or a whole may stay singular, as in “one of the party”.
  if (noun.tag !== 'NN' || may(words[place + 1], 'NNS') || may(noun, 'NNS') || MASS.has(noun.low) || GATHERED.has(noun.low)
    || /^(?:entire|whole)$/.test(words[at + 3].low)
    || /^(?:party|sex|circle|most|best|first|last|rest|household|opposition|brotherhood|sisterhood|order|club|gentry|nobility|tribe|race|village|town|ring|many|others|faithful|kind|own|world|clan)$/.test(noun.low)) return
  const right = manyOf(line, noun)
  return right ? mark(place, place, right, 'One of several: the noun stands in the plural.') : null
}

/**
 * `all` asks this list together with `THINGS` and `SOMEONE`; a singular noun in none of the three
 * is not marked.
 */
const COUNTABLE = set('advantage disadvantage reason opportunity country city product activity subject difference example thing way place person problem idea word question mistake language story')
/** "all student must", "a lot of advantage" */
const all: Rule = (line, at) => {
  const { words } = line
  const [before, word, next] = [words[at - 1], words[at], words[at + 1]]
  // For “a lot of” the rule fires at “of”, so that the noun stands at `at + 1` in both patterns.
  const lot = word.low === 'of' && /^(?:lot|lots|plenty|couple|dozens|hundreds|thousands|number)$/.test(before.low)
  if (!lot && !/^(?:all|many|some|most|few)$/.test(word.low) || next.tag !== 'NN' || !(COUNTABLE.has(next.low) || THINGS.has(next.low) || SOMEONE.has(next.low))
    || may(next, 'NNS') || /^(?:opportunity|room|city|time)$/.test(next.low)) return
  // Without “of”, a verb has to show that many are meant: “all student must” or “all student are”.
  // With “a lot of” it is enough that the noun ends its phrase, so “a lot of product design” stays
  // as it is.
  const after = words[at + 2]
  // "Some student must have taken it"
  if (!lot && !(after.tag === 'MD' && word.low !== 'some' || /^(?:are|were|have|do)$/.test(after.low)) || lot && !(ends(after) || /^(?:IN|CC|TO|WDT|WRB)$/.test(after.tag))) return
  const right = manyOf(line, next)
  return right ? mark(at + 1, at + 1, right, 'More than one: the noun stands in the plural.') : null
}

/** "an advice", "a good weather" */
const STRICT = set('information advice furniture equipment homework luggage baggage software hardware money traffic weather news housework scenery machinery bread luck jewelry jewellery electricity furniture rice butter garbage rubbish laundry clothing')
const uncounted: Rule = ({ words }, at) => {
  if (!/^an?$/.test(words[at].low)) return
  const place = nounBehind(words, at)
  // Some adjectives make the article right, as in “a little money”, where it belongs to “little”.
  // With “and” or “or” behind, the article may go with the whole pair.
  if (!place || !STRICT.has(words[place].low) || words[place + 1].tag === 'CC' || words[place].tag !== 'NN'
    || words.slice(at + 1, place).some(({ low }) => /^(?:little|certain|new|bit)$/.test(low))) return
  // The adjectives are kept in the offers. “A good advice” gives “good advice” and “a piece of
  // good advice”; “a good weather” gives only “good weather”, as nobody speaks of a piece of it.
  const rest = words.slice(at + 1, place + 1).map(({ text }) => text).join(' ')
  return mark(at, place, /^(?:information|advice|furniture|equipment|luggage|news|evidence|bread)$/.test(words[place].low) ? [rest, `a piece of ${rest}`] : [rest], `“${words[place].text}” cannot be counted and takes no “${words[at].text}”.`)
}

/**
 * The words on both sides pair up by place: “childs” with “children”, “womans” with “women”. A
 * word put in on one side needs its partner at the same place on the other.
 */
const plurals = table('This word has no such plural: “%”.', `
  [informations|advices|furnitures|equipments|homeworks|luggages|baggages|knowledges|softwares|hardwares|musics|sceneries|machineries|moneys|feedbacks|slangs|underwears|trashes|clothings] > information|advice|furniture|equipment|homework|luggage|baggage|knowledge|software|hardware|music|scenery|machinery|money|feedback|slang|underwear|trash|clothing
  [childs|childrens|womans|womens|mens|mans|foots|feets|tooths|teeths|mouses|gooses|sheeps|deers|fishs|wifes|knifes|shelfs|thiefs|wolfs|halfs|loafs|persones|aircrafts|offsprings|oxes] !NN*|'s|'|of > children|children|women|women|men|men|feet|feet|teeth|teeth|mice|geese|sheep|deer|fish|wives|knives|shelves|thieves|wolves|halves|loaves|people|aircraft|offspring|oxen
`)

/** "a five years old boy", "he is five year old" */
const aged: Rule = ({ words }, at) => {
  const [count, year, old, next] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (count.tag !== 'CD' || !/^years?$/.test(year.low) || old.low !== 'old' || !old.space || !year.space) return
  // Has to come before the next test, as here the whole measure becomes one word: “five years old
  // boy” turns into “five-year-old boy”, whether “year” or “years” was written.
  if (isNoun(next) && next.text === next.low) return mark(at, at + 2, `${count.text}-year-old`, 'In front of a noun this is one word with hyphens.')
  // Without a noun behind, only “year” is wrong, and only for more than one. A word such as “is”
  // in front and an end behind make sure that an age is meant.
  return year.low === 'year' && count.low !== 'one' && count.low !== '1' && ends(next)
    && /^(?:is|was|am|are|were|'m|'s|turned|about|only|almost|just|nearly)$/.test(words[at - 1].low) ? mark(at + 1, at + 1, 'years', 'More than one are “years”.') : null
}

const OWNERS = set(`ladys mothers fathers brothers sisters friends husbands neighbors neighbours uncles aunts grandmothers grandfathers grandmas grandpas moms dads mums sons daughters cousins teachers doctors bosses girlfriends boyfriends wifes dogs cats horses birds boys girls mans womans childs kings queens captains
  parents students ladies childrens womens mens peoples brides drivers writers authors students farmers soldiers nobodys everybodys somebodys everyones someones nieces nephews wives babys`)
/** "my fathers house", "a days work", "Toms car" */
const owner: Rule = ({ words }, at) => {
  const [before, word, next, after] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  // Nothing can be owned unless a noun in small letters follows as a word of its own. All cases
  // below rest on this.
  if (!next.space || !/^NNS?$/.test(next.tag) && !(may(next, 'NN') && !may(next, 'VB VBP JJ RB IN')) || may(next, 'VBG') || next.text !== next.low
    || /^['’]/.test(next.low)) return
  const says = 'Whose something is, an apostrophe says.'
  if (next.tag === 'NNS' && may(next, 'VBZ') && verbless(words, at + 1)) return
  if (/^(?:todays|yesterdays|tomorrows)$/.test(word.low)) return mark(at, at, `${word.low.slice(0, -1)}'s`, says)
  // The article shows that one day is meant, so “a days work” can only become “a day's work”. “Two
  // days work” does not come in here.
  if (/^(?:days|weeks|months|years|hours|minutes)$/.test(word.low) && /^(?:a|an|one)$/.test(before.low)
    && /^(?:work|notice|time|rest|sleep|drive|walk|journey|wait|worth|pay|holiday|vacation)$/.test(next.low)) return mark(at, at, `${word.low.slice(0, -1)}'s`, says)
  // The supposed noun may be the verb of the sentence: in “the boys walk home”, “walk” can be a
  // verb and “home” does not speak against it. The second test asks for a finite verb further on,
  // without which this word may be the verb itself.
  if (may(next, 'VB VBZ VBP VBD') && !(isVerb(after) || ends(after) || /^(?:IN|MD|CC)$/.test(after.tag))
    || may(next, 'VB VBP') && words.slice(at + 2).every(word => !/^(?:VB[DZP]|MD)$/.test(word.tag))) return
  if (OWNERS.has(word.low) && /^(?:my|your|his|her|our|their|the|a|an|this|that)$/.test(before.low)) {
    const stem = word.low.slice(0, -1)
    // The likelier owner comes first. “My parents house” offers “parents'” before “parent's”, “my
    // fathers house” the other way round; behind “a” the singular leads.
    return mark(at, at, /^(?:parent|student|ladie|boy|girl)$/.test(stem) && before.low !== 'a' ? [`${stem}s'`, `${stem}'s`] : [`${stem}'s`, `${stem}s'`], says)
  }
  // A name counts only if the dictionary sees it as a plural name and its lemma is the same word
  // without the “s”, as “Tom” for “Toms”. Endings as in “Americans” or “tourists” mark groups of
  // people and are left out. The token is there, since an empty word cannot match the first
  // pattern.
  if (/^\p{Lu}\p{Ll}+s$/u.test(word.text) && !may(next, 'VBZ VBP') && !/(?:an|[a-z]{4}i|ist)s$/.test(word.low) && may(word, 'NNPS') && !may(word, 'NNP NNS VBZ')
    && !/^(?:the|these|those|two|many|of)$/.test(before.low) && word.token!.readings.some(({ lemma }) => lemma === word.text.slice(0, -1))) {
    return mark(at, at, `${word.text.slice(0, -1)}'s`, says)
  }
  return null
}

/** "two dog's", "the dog's are barking" */
const plural: Rule = (line, at) => {
  const { words } = line
  const [before, word, s, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (s.low !== "'s" || word.tag !== 'NN' || word.text !== word.low) return
  const right = manyOf(line, word)
  // Either a plural verb follows, as in “the dog's are”, or a number stands in front and the
  // phrase ends, as in “two dog's”. “Two dog's tails” is left alone because a noun follows. The
  // empty choice in the list of determiners lets the noun begin the line.
  if (!right
    || !(/^(?:are|were|have)$/.test(next.low) && /^(?:the|these|those|my|his|her|our|their|your|some|all|many|)$/.test(before.low) || /^(?:many|several|two|three|four|five|six|ten|these|those|few)$/.test(before.low) && (ends(next) || /^(?:IN|CC|VB[DP]|MD|TO)$/.test(next.tag)))) return
  // The mark takes in the “'s”, which is a word of its own here, so that it goes away with the
  // change.
  return mark(at, at + 1, right, 'A plural has no apostrophe.')
}

/**
 * Names repeat, as `ENGLISH_NUMBER` does for three rules, so this has to be a list of pairs and
 * cannot be keyed by name.
 */
export const NOUNS: [string, Rule][] = [
  ['ENGLISH_APOSTROPHE', owner], ['ENGLISH_PLURAL', plurals], ['ENGLISH_PLURAL', aged], ['ENGLISH_APOSTROPHE', plural], ['ENGLISH_MUCH', much], ['ONE_OF_THE', oneOfThe], ['ENGLISH_UNCOUNTED', uncounted], ['ENGLISH_NUMBER', all],
  ['ENGLISH_NUMBER', several], ['ENGLISH_NUMBER', single],
]
