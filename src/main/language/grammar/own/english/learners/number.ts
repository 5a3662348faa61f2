import { FIRST } from '../reading/line'
import { mark, rules, type Rule } from '../reading/marks'
import { COUNTABLE, ROLES, SOMEONE } from '../reading/nouns'
import { back, ends, has, is, isEdge, isFiniteVerb, isName, isNoun, isPlainVerb, isSmall, isVerb, may, set, SUBJECTS, tagged } from '../reading/words'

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
  if (words[at].tag !== 'VBG' || !isEdge(words[at - 1]) || words[at].spoken) return
  let place = at + 1
  while (tagged(words[place], 'DT PRP PRP$ JJ NN NNS NNP IN RB VBN')
    && !(is(words[place], DOES) && words[place].tag !== 'IN' && isNoun(words[place - 1]))) place++
  const [before, verb, next] = [words[place - 1], words[place], words[place + 1]]
  if (!tagged(before, 'NN NNP') || !is(verb, DOES) || !tagged(verb, 'VB VBP JJ')) return
  if (may(verb, 'VBD') || !tagged(next, 'DT PRP PRP$ JJ NNS')) return
  return mark(place, place, line.form(verb, 'VBZ'), 'What someone does is one thing: the verb ends in “s”.')
}

/** "People who says that sport is boring" */
const relatives: Rule = (line, at) => {
  const { words } = line
  const [who, verb] = [words[at + 1], words[at + 2]]
  if (!is(words[at], 'people men women children students friends parents tourists those')) return
  if (who.low !== 'who' || who.spoken || verb.tag !== 'VBZ' || verb.low.startsWith("'")) return
  if (is(verb, 'is has')) return
  return mark(at + 2, at + 2, line.form(verb, 'VBP'), `“${words[at].text}” are many.`)
}

/** "We should plant more tree." */
const more: Rule = (line, at) => {
  const { words } = line
  const [before, word, noun, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (word.low !== 'more' || noun.tag !== 'NN' || !is(noun, COUNTABLE)) return
  if (may(noun, 'NNS JJ')) return
  if (!isVerb(before) && !is(before, 'any many much some with for are')) return
  if (isNoun(next)) return
  if (!ends(next) && !tagged(next, 'IN RB TO CC MD')) return
  if (is(next, 'than or of')) return
  return mark(at + 1, at + 1, line.form(noun, 'NNS', 'NN'), 'More than one: the noun stands in the plural.')
}

/** "Before the festival, everyone clean the house." */
const everyone: Rule = (line, at) => {
  const { words } = line
  const [before, who, verb, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!is(who, 'everyone everybody nobody somebody someone') || who.spoken) return
  if (!is(verb, DOES) || !tagged(verb, 'VB VBP NN JJ') || may(verb, 'VBD')) return
  if (!tagged(next, 'DT PRP PRP$ RB TO IN NNS JJ') || is(next, 'your down up')) return
  const led = before.low === ','
      && tagged(words[FIRST], 'IN RB')
      && words.slice(0, at).every(word => !isVerb(word))
    || isNoun(before)
      && words[FIRST].tag === 'IN'
      && words.slice(0, at).every(word => !isVerb(word) && word.low !== ',')
  return led || is(before, 'because when but')
    ? mark(at + 1, at + 1, line.form(verb, 'VBZ'), `“${who.text}” is one: the verb ends in “s”.`)
    : null
}

/** "Many student sleep too little." */
const crowd: Rule = (line, at) => {
  const { words } = line
  const [many, who, verb, next] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (!(is(many, 'many some most few all') || many.low === 'more' && words[at - 1].low === 'and')) return
  if (who.tag !== 'NN') return
  if (!is(who, ROLES) && !is(who, SOMEONE)) return
  if (!is(verb, DOES)) return
  if (isNoun(next) && next.tag !== 'NNS') return
  if (ends(next)) return
  return mark(at + 1, at + 1, line.form(who, 'NNS', 'NN'), 'More than one: the noun stands in the plural.')
}

/** "I know somebody who work there." */
const related: Rule = (line, at) => {
  const { words } = line
  const [one, who, verb, next] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (who.low !== 'who' || who.spoken) return
  if (!is(one, 'somebody someone everybody everyone anybody anyone nobody')
    && !(one.tag === 'NN' && is(one, SOMEONE) && is(words[at - 1], 'a an my his her our their'))) return
  if (!is(verb, DOES) || !isPlainVerb(verb) || may(verb, 'VBD')) return
  if (isNoun(next) && may(verb, 'NN')) return
  return mark(at + 2, at + 2, line.form(verb, 'VBZ'), `“${one.text}” is one: the verb ends in “s”.`)
}

/** "One of my friend lives in Canada." */
const among: Rule = (line, at) => {
  const { words } = line
  const [one, of, the, noun, next] = [words[at], words[at + 1], words[at + 2], words[at + 3], words[at + 4]]
  if (one.low !== 'one' || isNoun(words[at - 1]) || is(words[at - 1], 'any some every no')) return
  if (of.low !== 'of' || /^['’]/.test(next.low)) return
  if (!is(the, 'my your his her our their these those') || noun.tag !== 'NN') return
  if (!(is(noun, SOMEONE) || is(noun, COUNTABLE)) || may(noun, 'NNS')) return
  return tagged(next, 'VBD VBZ VBP MD IN RB') || ends(next) || may(next, 'VBZ') && DOES.has(next.low.slice(0, -1))
    ? mark(at + 3, at + 3, line.form(noun, 'NNS', 'NN'), 'One of several: the noun stands in the plural.')
    : null
}

/** "She eats a sandwich and drink a coffee." */
const joined: Rule = (line, at) => {
  const { words } = line
  const [and, verb, next] = [words[at], words[at + 1], words[at + 2]]
  if (!is(and, 'and or') || and.spoken || !isPlainVerb(verb) || !is(verb, DOES)) return
  if (!isSmall(verb) || may(verb, 'VBD VBN') || next.low === 'not') return
  if (may(verb, 'NN') && !tagged(next, 'DT PRP PRP$ IN TO NNP')) return
  const place = back(words, at - 1, '. ; : ! ? “ ” " , and but because when if that who which so while')
  if (is(words[place], 'that who which')) return
  const clause = words.slice(place + 1, at)
  const main = clause.findIndex(word => tagged(word, 'VB* MD TO'))
  if (main < 1 || !tagged(clause[main], 'VBZ VBD')) return
  if (clause.slice(main + 1).some(word => tagged(word, 'VB* MD TO NNS') && word.tag !== 'NNS' || word.low === 'to')) return
  if (is(clause[main], "is was has had does did were 's 'd let lets helps helped makes made")) return
  const who = clause[main - 1].tag === 'RB' ? clause[main - 2] : clause[main - 1]
  if (who && isNoun(who) && may(clause[main], 'NNS')) return
  if (!who) return
  if (!is(who, 'he she it everybody everyone nobody') && !tagged(who, 'NN NNP') && clause[main].tag === 'VBZ') return
  if (clause[main].tag === 'VBD'
    && (may(clause[main], 'VBP VBN') && !is(who, SUBJECTS) || !is(who, SUBJECTS) && !isNoun(who))) return
  const right = line.form(verb, clause[main].tag)
  return right === verb.low ? null : mark(at + 1, at + 1, right, `This verb stands in the same form as “${clause[main].text}”.`)
}

const UNITS = set(`
  word story place thing week year hour minute month bottle cup glass piece kilo kilometer kilometre euro dollar day advantage
  disadvantage reason problem job language subject question generation task type kind project result exercise answer
  difference event date habit idea experience`)
const MANY = set('many several various these those two three four five six seven eight nine ten twenty thirty different few')
/** In front of a number these say that it counts nothing: "page 3". */
const NUMBERING = set(`
  a an the one of at and or to this that by no number page chapter part room category his her my our - – : # $ . ,`)
/** "more and more student", "five woman", "three bottle of water" */
const plural: Rule = (line, at) => {
  const { words } = line
  const [noun, next] = [words[at], words[at + 1]]
  if (noun.tag !== 'NN' || !isSmall(noun)) return
  if (!(is(noun, COUNTABLE) || is(noun, SOMEONE) || is(noun, UNITS))) return
  if (may(noun, 'NNS') || !noun.space) return
  if (noun.spoken && is(noun, UNITS)) return
  if (next.low === 'of' && is(noun, 'kind type')) return
  if (noun.low === 'reason' && words[at - 1].low === 'of') return
  if (is(noun, 'sky couple subject')) return
  if (isNoun(next) || tagged(next, 'JJ VBG POS CD FW VBN')) return
  if (/^[-/'’]|^(?:and|or|old)$/.test(next.low) && !tagged(words[at + 2], 'DT CD PRP PRP$ VBD VBZ VBP')) return
  let from = at - 1
  while (words[from].tag === 'JJ' && !is(words[from], MANY) && from > at - 3) from--
  const [count, before] = [words[from], words[from - 1]]
  const more = count.low === 'more' && before.low === 'and' && words[from - 2].low === 'more'
    || count.low === 'of'
      && is(before, 'lot lots plenty couple kinds types number')
      && (before.low !== 'number' || words[from - 2].low === 'a')
      && before.low !== 'plenty'
  const digits = /^(?:[2-9]|[1-9]\d)$/.test(count.low)
  if (!more && !is(count, MANY) && !digits) return
  if (count.low === 'few' && !is(before, 'a the') || count.low === 'different' && !is(before, 'many some with in from')) return
  if ((count.tag === 'CD' || digits)
    && (is(before, NUMBERING) && !is(before, 'and ,') || before.tag === 'CD' || isName(before))) return
  const right = line.form(noun, 'NNS', 'NN')
  return right === noun.low ? null : mark(at, at, right, 'More than one: the noun stands in the plural.')
}

/** "A lot of people lives in cities." */
const people: Rule = (line, at) => {
  const { words } = line
  const [before, who] = [words[at - 1], words[at]]
  if (!is(who, 'people children women men') || who.spoken) return
  const place = is(words[at + 1], 'always often usually never also really sometimes still') ? at + 2 : at + 1
  const verb = words[place]
  if (verb.tag !== 'VBZ' || verb.low.startsWith("'")) return
  if (!is(before, 'EDGE many most some of these because that and but , when if young old other the')) return
  if (before.low === 'of' && !is(words[at - 2], 'lot lots most some many plenty')) return
  if (verb.low === 'goes') return
  if (before.low === 'the'
    && !is(words[place + 1], 'always very so not too friendly nice happy angry')
    && !is(words[at - 2], 'EDGE because and , but')) return
  const right = verb.low === 'is' ? 'are' : verb.low === 'has' ? 'have' : line.form(verb, 'VBP')
  return right === verb.low ? null : mark(place, place, right, `“${who.text}” are many.`)
}

const KIN = set(`
  mother father brother sister uncle aunt cousin grandmother grandfather husband wife son daughter friend teacher boss dad mum
  mom neighbour neighbor boyfriend girlfriend coach school class dog cat roommate colleague nephew niece grandma grandpa`)
/** Behind these a sentence or a clause begins. */
const OPENING = set('EDGE because and but , so when if morning day week evening weekend night year now sometimes usually then')
/** "My cousin support Real Madrid", "my mother sometimes watch it" */
const third: Rule = (line, at) => {
  const { words } = line
  const [mine, noun] = [words[at], words[at + 1]]
  if (mine.tag !== 'PRP$' || !is(noun, KIN) || mine.spoken || has(words, '?')) return
  if (!is(words[at - 1], OPENING)) return
  const place = is(words[at + 2], 'always often usually never also really sometimes still only just') ? at + 3 : at + 2
  const [verb, next] = [words[place], words[place + 1]]
  if (verb.low === 'do' && next.low === "n't") {
    return mark(place, place + 1, `does${next.text}`, `“${noun.text}” is one: “doesn’t”.`)
  }
  if (!is(verb, DOES) || !verb.space || !isSmall(verb) || may(verb, 'VBD')) return
  if (is(words[at - 1], 'and ,') && is(words[at - 2], 'let help make makes made see saw hear heard watch watched and')) return
  // "My school work is hard": no other verb may follow in the clause.
  for (let step = place + 1; words[step].low && !is(words[step], '. , ; : ! ? and but because when if that who what how where while so or which'); step++) if (isFiniteVerb(words[step])) return
  if (!tagged(next, 'DT PRP PRP$ TO IN RB NNP CD JJ NN NNS CC VBG') && !ends(next)) return
  if (!isEdge(words[at - 1])
    && /^(?:let|may|make|made|suggest|demand|insist|ask|wish)/.test(words.slice(Math.max(0, at - 7), at).map(({ low }) => low).join(' '))) return
  const right = line.form(verb, 'VBZ')
  return right === verb.low || !isVerb(verb) && ends(next)
    ? null
    : mark(place, place, right, `“${noun.text}” is one: the verb ends in “s”.`)
}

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
