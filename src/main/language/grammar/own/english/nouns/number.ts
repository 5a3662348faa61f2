/*
 * Finds nouns whose number does not fit the words around them and suggests the form that does. A
 * rule gets a line and a place in it, tests the neighbouring words, and returns either a mark over
 * the words to replace or nothing. Where other words may stand in between, nounBehind gives the
 * place of the noun, and 0 counts as no noun; manyOf or oneOf then gives the other form. The rule
 * for number words asks two helpers, one about the number and one about the noun, and apart from
 * one short cut both must agree. The word sets stay fixed, so nothing is remembered between calls.
 */
import { manyOf } from '../reading/forms'
import { mark, rules, type Rule } from '../reading/marks'
import { COUNTED, GATHERED, MASS, SOMEONE } from '../reading/nouns'
import { manyNouns, nounBehind, verbless } from '../reading/phrases'
import { table } from '../reading/tables'
import { ends, has, is, isEdge, isFiniteVerb, isNoun, isSmall, isVerb, may, set, tagged, textOf, type Word } from '../reading/words'

// One or many, counted or not: "three cat", "a cars", "much people", "an advice".

/** "informations", "childs" */
const plurals = table('This word has no such plural: “%”.', `
  [informations|advices|furnitures|equipments|homeworks|luggages|baggages|knowledges|softwares|hardwares|musics|sceneries|machineries|moneys|feedbacks|slangs|underwears|trashes|clothings] > information|advice|furniture|equipment|homework|luggage|baggage|knowledge|software|hardware|music|scenery|machinery|money|feedback|slang|underwear|trash|clothing
  [childs|childrens|womans|womens|mens|mans|foots|feets|tooths|teeths|mouses|gooses|sheeps|deers|fishs|wifes|knifes|shelfs|thiefs|wolfs|halfs|loafs|persones|aircrafts|offsprings|oxes] !NN*|'s|'|of > children|children|women|women|men|men|feet|feet|teeth|teeth|mice|geese|sheep|deer|fish|wives|knives|shelves|thieves|wolves|halves|loaves|people|aircraft|offspring|oxen
`)

/** "a five years old boy", "he is five year old" */
const aged: Rule = ({ words }, at) => {
  const before = words[at - 1], count = words[at], year = words[at + 1], old = words[at + 2], next = words[at + 3]
  if (count.tag !== 'CD' || !is(year, 'year years') || old.low !== 'old' || !old.space || !year.space) return
  // With a noun behind “old” all three words become one: in “a five years old boy” the mark runs
  // from “five” to “old” and puts “five-year-old”. This comes before the tests below, because here
  // “years” is as wrong as “year”.
  if (isNoun(next) && isSmall(next)) {
    return mark(at, at + 2, `${count.text}-year-old`, 'In front of a noun this is one word with hyphens.')
  }
  if (year.low !== 'year' || is(count, 'one 1') || !ends(next)) return
  // The word in front has to show that an age is told or a number is hedged, as in “is five year
  // old” or “almost five year old”; any other word leaves the line alone.
  if (!is(before, "is was am are were 'm 's turned about only almost just nearly")) return
  return mark(at + 1, at + 1, 'years', 'More than one are “years”.')
}

const COUNTED_PLURALS = set(`
  people children men women friends cars books houses things problems students countries words days years times ways animals
  dogs cats girls boys questions cities trees languages tourists mistakes`)
/** "much people", "less cars" */
const many: Rule = ({ words }, at) => {
  const before = words[at - 1], word = words[at], next = words[at + 1], after = words[at + 2]
  const counted = is(next, COUNTED_PLURALS)
  if (word.low === 'less' && counted) {
    // “More or less”, “no less” and “much less” are set phrases, and days, years, times and ways
    // are often measured as an amount, so “less” stays there.
    if (word.spoken || is(next, 'days years times ways') || is(before, 'or no much')) return
    return mark(at, at, 'fewer', 'What can be counted is “fewer”.')
  }
  // A noun behind the next word means that the next word merely describes it, so “much” may belong
  // to a later noun that is not counted.
  if (word.low !== 'much' || is(before, 'very is are was') || isNoun(after)) return
  // "How much things cost"
  if (!counted && before.low === 'how' && isVerb(after)) return
  // Plurals outside the short list need more proof: tagged as a plural, known to manyNouns, and
  // with no reading as a verb, since “much” may also end a phrase before a verb.
  const plural = next.tag === 'NNS' && manyNouns(next) && !may(next, 'VBZ') && next.low !== 'thanks'
  return counted || plural ? mark(at, at, 'many', 'What can be counted is “many”.') : null
}

/** "many money", "fewer water" */
const much: Rule = ({ words }, at) => {
  const before = words[at - 1], word = words[at], next = words[at + 1], after = words[at + 2]
  if (!is(word, 'many fewer') || !is(next, MASS) || next.tag !== 'NN' || isNoun(after)) return
  // “Fewer” is settled before the tests below, which concern “many” alone: “the many” and “as
  // many” are sound, while “the fewer water” is still marked.
  if (word.low === 'fewer') return mark(at, at, 'less', 'What cannot be counted is “less”.')
  if (is(before, 'the as') || may(next, 'NNS') || is(after, '- and or , /')) return
  // These words are verbs too, and “many” can be the people who do it: “many love it”, “many work
  // at night”.
  if (is(next, 'control work support use help love hate air experience damage')) return
  return mark(at, at, 'much', 'What cannot be counted is “much”.')
}

/** What is one although it is many: "one of the party". */
const OF_MANY = set(`
  party sex circle most best first last rest household opposition brotherhood sisterhood order club gentry nobility tribe race
  village town ring many others faithful kind own world clan`)
/** "one of the house" */
const oneOfThe: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], one = words[at], of = words[at + 1], the = words[at + 2], first = words[at + 3]
  // A noun in front, or “no” and “but”, makes “one” part of another phrase, as in “no one of the
  // party”, and then nothing is counted out of a group.
  if (!is(one, 'one both two three several') || of.low !== 'of' || is(before, 'no but') || isNoun(before)) return
  if (!is(the, 'the my your his her our their these those its') || is(first, 'entire whole')) return
  const place = nounBehind(words, at + 2)
  const noun = words[place], next = words[place + 1]
  // The noun must be plainly singular, and so must the word behind it: in “one of the house rules”
  // the plural “rules” is what is counted.
  if (!place || noun.tag !== 'NN' || may(noun, 'NNS') || may(next, 'NNS')) return
  // Mass words and words for a group may stay singular here, because “one” is then a member or a
  // part of the whole.
  if (is(noun, MASS) || is(noun, GATHERED) || is(noun, OF_MANY)) return
  const right = manyOf(line, noun)
  return right ? mark(place, place, right, 'One of several: the noun stands in the plural.') : null
}

/** What surely cannot be counted. */
const STRICT = set(`
  information advice furniture equipment homework luggage baggage software hardware money traffic weather news housework
  scenery machinery bread luck jewelry jewellery electricity furniture rice butter garbage rubbish laundry clothing`)
/** "an advice", "a good weather" */
const uncounted: Rule = ({ words }, at) => {
  if (!is(words[at], 'a an')) return
  const place = nounBehind(words, at)
  const noun = words[place], next = words[place + 1]
  // Before “and” or “or” the noun may be half of a longer name, as in “a furniture and carpet
  // shop”, where the article belongs to “shop”.
  if (!place || !is(noun, STRICT) || noun.tag !== 'NN' || next.tag === 'CC') return
  // “A little money” and “a bit” are sound, since the article goes with the word for the amount
  // and not with the noun.
  if (has(words.slice(at + 1, place), 'little certain new bit')) return
  // The text from behind the article up to the noun replaces article and noun together: “a good
  // weather” becomes “good weather”. For nouns that come in pieces a second choice is offered, so
  // “an advice” gives “advice” and “a piece of advice”.
  const rest = textOf(words, at + 1, place)
  const pieces = is(noun, 'information advice furniture equipment luggage news evidence bread')
  return mark(at, place, pieces ? [rest, `a piece of ${rest}`] : rest,
    `“${noun.text}” cannot be counted and takes no “${words[at].text}”.`)
}

const COUNTABLE = set(`
  advantage disadvantage reason opportunity country city product activity subject difference example thing way place person
  problem idea word question mistake language story`)
/** "all student must", "a lot of advantage" */
const all: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], word = words[at], noun = words[at + 1], next = words[at + 2]
  // For “a lot of advantage” the rule fires on “of”, and the word before it tells whether an
  // amount is meant. The noun is then at the same distance as behind “all” or “many”.
  const lot = word.low === 'of' && is(before, 'lot lots plenty couple dozens hundreds thousands number')
  if (!lot && !is(word, 'all many some most few')) return
  if (noun.tag !== 'NN' || may(noun, 'NNS') || is(noun, 'opportunity room city time')) return
  if (!is(noun, COUNTABLE) && !is(noun, COUNTED) && !is(noun, SOMEONE)) return
  // "Some student must have taken it"
  const many = is(next, 'are were have do') || next.tag === 'MD' && word.low !== 'some'
  const over = ends(next) || tagged(next, 'IN CC TO WDT WRB')
  // Two kinds of proof: behind “a lot of” it is enough that the noun ends its phrase, so that it
  // is no first half of a compound, while the other words need the plural verb.
  const right = (lot ? over : many) ? manyOf(line, noun) : ''
  return right ? mark(at + 1, at + 1, right, 'More than one: the noun stands in the plural.') : null
}

/**
 * “One” is left out, since its noun stays singular. Numbers in digits are tested by a pattern in
 * the rule below.
 */
const SEVERAL = set(`
  these those many several few both various two three four five six seven eight nine ten eleven twelve thirteen fourteen
  fifteen sixteen seventeen eighteen nineteen twenty thirty forty fifty`)
/** Of these one thing or amount stands in the singular. */
const UNITS = set(`
  acquaintance brace foot pound mile dozen hundred thousand million billion percent score stone pair head horsepower kilo
  gross grand quid bit way o'clock am pm point star year-old hand bedroom fish sheep deer craft aircraft spacecraft series
  species bath man woman day hour minute week month year dollar cent euro inch mph km cm mm kg time`)
/** In front of a number these say that it counts nothing: "page 3". */
const NUMBERING = set('- the one of a an at and or to # this that by : / – — number no point . his her my its your their our')
/** "three cat", "these word" */
const several: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], word = words[at], next = words[at + 1], after = words[at + 2]
  const listed = is(word, SEVERAL)
  const found = (place: number, right: string) =>
    right ? mark(place, place, right, `Behind “${word.text}” the noun stands in the plural.`) : null
  // "She has three cat and a dog"
  if (listed
    && word.low !== 'both'
    && next.tag === 'NN'
    && (is(next, SOMEONE) || is(next, COUNTED))
    && is(after, 'and ,')
    && is(before, 'has have had saw bought with')
    && manyOf(line, next)) return found(at + 1, manyOf(line, next))
  // Takes 2 to 99, or groups parted by commas: “12” and “1,500” fit. A bare “1”, “100” or “1984”
  // does not, so an unparted year is never read as an amount.
  const digits = /^(?:[2-9]|[1-9]\d|\d{1,3}(?:,\d{3})+)$/.test(word.low)
  const count = digits || is(word, 'hundred thousand million billion dozen') && before.tag === 'CD'
  if (!listed && !count || !counts(words, at, count)) return
  const place = nounBehind(words, at)
  const behind = words[place + 1]
  // A plural behind the noun shows a compound: in “three cat lovers” the lovers are counted. A
  // past verb there is no such sign, even if the word could also be a plural.
  if (!place || next.tag === 'VBG' || may(behind, 'NNS') && behind.tag !== 'VBD') return
  if (!oneThing(words, at, place)) return
  if (count && is(word, 'hundred thousand') && is(words[place], UNITS)) return
  // With no plural to offer this is null, and the spread below must not turn that into an object
  // that looks like a mark.
  const right = found(place, manyOf(line, words[place]))
  // "These sort of people" is how many speak.
  return right && { ...right, meant: is(words[place], 'kind sort type') }
}

/** Whether a number or a word like "several" says how many there are of what follows. */
function counts(words: Word[], at: number, count: boolean): boolean {
  const before = words[at - 1], word = words[at], next = words[at + 1], after = words[at + 2]
  if (is(word, 'these those few both') && before.tag === 'CD') return false
  if (word.low === 'both') {
    // At the start of a clause, or with “and” two words on, “both” joins two things and counts
    // none, as in “both cat and dog”.
    if (isEdge(before) || after.low === 'and') return false
    if (!is(next, 'hand side eye parent leg arm foot team country brother sister way end boy girl')) return false
  }
  // Without a word like “a” or “the” in front, “few” is not taken as a count.
  if (word.low === 'few' && !is(before, 'a the these those last next first past')) return false
  if (word.low === 'many' && is(before, 'how as so') && next.low === 'a') return false
  if (word.low === 'thousand' && words[at - 2].low === 'in') return false
  // "She was forty last year."
  if (is(next, 'last next this that each every present') || has(words.slice(at - 3, at), '$ £ €')) return false
  // Words not tagged as numbers, such as “several”, are done here, and so is “hundred” in “three
  // hundred”. What follows looks at the word in front to tell an amount from a label.
  if (word.tag !== 'CD' || count && before.tag === 'CD') return true
  // "Chapter three", "one of two", "number ten", "1, 2"
  const listed = is(word, SEVERAL)
  if (next.low === '-' || before.low === ',' && !listed) return false
  // A number behind a noun is mostly a label, as in “page 3”. A spelled number before a unit of
  // time is still an amount: “we waited that night three hour”.
  if (tagged(before, 'NN NNS NNP NNPS PRP') && !(listed && is(next, 'year day hour minute week month'))) return false
  if (!is(before, NUMBERING)) return true
  const clause = isFiniteVerb(after) || is(after, 'that who which')
  // Behind “the” or “my” a number may be a label, so a clause must follow the noun. In “the two
  // boy who came”, “who” gives that proof. Behind “of” a spelled number is enough.
  return is(before, 'the his her my its your their our') && clause || listed && before.low === 'of'
}

/** Whether the noun at a place is one thing that could be many. */
function oneThing(words: Word[], at: number, place: number): boolean {
  const word = words[at], noun = words[place], next = words[place + 1], after = words[place + 2]
  if (noun.tag !== 'NN' || may(noun, 'NNS') || is(noun, MASS)) return false
  const kind = is(noun, 'kind sort type')
  if (kind ? word.spoken : is(noun, GATHERED) && noun.low !== 'species') return false
  if (is(noun, 'one underground subject dice swine vermin rabble cattle offspring past')) return false
  if (/(?:ing|ness)$/.test(noun.low) && noun.low !== 'building') return false
  const unit = is(noun, UNITS)
  // “Three year ago” skips this block, as “ago” proves an amount. Otherwise units of time alone go
  // on, and the next word must close the phrase: “three year plan” fails, since “plan” is a noun,
  // and so does a hyphen.
  if (unit && next.low !== 'ago') {
    if (!is(noun, 'year day hour minute week month time')) return false
    if (ends(next) ? next.low === '-' : !tagged(next, 'DT PRP PRP$ IN CC VBD VBZ VBP MD TO WRB')) return false
  }
  // "three square and solid men", "many long for it", "these back the plan"
  if (may(noun, 'JJ') && tagged(next, 'CC ,') && tagged(after, 'JJ* NN* VBN')) return false
  // Behind these words a noun that could also be a verb may be the verb of the sentence: “many
  // long for it”. An “of” behind it speaks for the noun.
  if (is(word, 'these those many several few') && !unit && may(noun, 'VBP') && next.low !== 'of') {
    if (verbless(words, place) || place === at + 1 && !ends(next) && !isFiniteVerb(next)) return false
  }
  // A real number is proof enough. Behind “these” or “many” the noun must have no other reading as
  // adjective, adverb or verb, or the next word must show that the phrase is over.
  return word.tag === 'CD'
    || !may(noun, 'JJ RB VB')
    || ends(next)
    || tagged(next, 'IN CC VBD VBP VBZ MD TO WRB WP WDT')
}

/** Plurals behind "a" that are one thing. */
const ONE_THING = set(`
  telecommunications communications barracks headquarters series means species crossroads gallows works sweepstakes lens news
  few lot lots couple hundred dozen thousands bus gas class glass dress boss chess yes innings shambles kudos links brains
  hundreds thanks pants sports goods arms affairs thumbs heads sales savings darts guts customs mathematics physics ethics
  politics economics basics graphics people times`)
/** The singular of a noun; nothing where it has none of its own. */
const oneOf = ({ token, low }: Word): string =>
  token?.readings.find(({ tag, lemma }) => tag === 'NNS' && lemma && lemma !== low)?.lemma ?? ''

/** Between "a" and a plural these are right: "a few good men". */
const COUNTING = set(`
  few many good great hundred dozen thousand million couple lot single mere further whole full other fine additional extra
  total solid record estimated certain handful`)
/** "a cars", "every children", "this books" */
const single: Rule = ({ words }, at) => {
  const before = words[at - 1], word = words[at], first = words[at + 1]
  if (!is(word, 'a an this every each another') || is(first, 'priori posteriori la')) return
  // Behind a noun or pronoun “each” belongs to what came before, as in “the boys each”, and says
  // nothing of the next noun.
  if (word.low === 'each' && (isNoun(before) || before.tag === 'PRP')) return
  const place = nounBehind(words, at)
  const noun = words[place], next = words[place + 1]
  if (!place || noun.tag !== 'NNS' || !may(noun, 'NNS') || is(noun, ONE_THING)) return
  const between = words.slice(at + 1, place)
  // A count in between makes the plural right: in “every two weeks” the word “two” stops the rule,
  // and in “a few good men” it is “few”.
  if (has(between, SEVERAL) || has(between, COUNTING) || between.some(({ tag }) => tag === 'CD')) return
  // "Being an American guarantees you nothing."
  if (may(noun, 'VBZ')) {
    if (tagged(next, 'PRP PRP$ DT') || verbless(words, place)) return
    // “This means that” has a verb where a plural could stand. Directly behind “this” the plural
    // is believed if a verb follows, as in “this books are”.
    if (word.low === 'this' && !isVerb(next) && place === at + 1) return
  }
  const right = oneOf(noun)
  if (!right) return
  // Here the noun is kept and the word in front changes: “this books” becomes “these books”.
  // Behind the other words it is the noun that changes.
  if (word.low === 'this') return mark(at, at, 'these', 'More than one is “these”.')
  const rest = between.map(({ text }) => text)
  if (word.low === 'another') {
    // Either word may be the slip, so both ways are offered over the whole phrase: “another cars”
    // gives “other cars” and “another car”.
    return mark(at, place, [['other', ...rest, noun.low].join(' '), ['another', ...rest, right].join(' ')],
      'Behind “another” the noun stands in the singular.')
  }
  return mark(place, place, right, `Behind “${word.text}” the noun stands in the singular.`)
}

export const NUMBER = rules(
  ['ENGLISH_PLURAL', plurals, aged],
  ['ENGLISH_MUCH', many, much],
  ['ONE_OF_THE', oneOfThe],
  ['ENGLISH_UNCOUNTED', uncounted],
  ['ENGLISH_NUMBER', all, several, single],
)
