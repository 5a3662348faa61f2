import { manyOf } from '../reading/forms'
import { mark, rules, type Rule } from '../reading/marks'
import { COUNTED, GATHERED, MASS, SOMEONE } from '../reading/nouns'
import { manyNouns, nounBehind, verbless } from '../reading/phrases'
import { table } from '../reading/tables'
import { ends, has, is, isEdge, isFiniteVerb, isNoun, isSmall, isVerb, may, set, tagged, textOf, type Word } from '../reading/words'

// One or many, counted or not: "three cat", "a cars", "much people", "an advice".

const plurals = table('This word has no such plural: “%”.', `
  [informations|advices|furnitures|equipments|homeworks|luggages|baggages|knowledges|softwares|hardwares|musics|sceneries|machineries|moneys|feedbacks|slangs|underwears|trashes|clothings] > information|advice|furniture|equipment|homework|luggage|baggage|knowledge|software|hardware|music|scenery|machinery|money|feedback|slang|underwear|trash|clothing
  [childs|childrens|womans|womens|mens|mans|foots|feets|tooths|teeths|mouses|gooses|sheeps|deers|fishs|wifes|knifes|shelfs|thiefs|wolfs|halfs|loafs|persones|aircrafts|offsprings|oxes] !NN*|'s|'|of > children|children|women|women|men|men|feet|feet|teeth|teeth|mice|geese|sheep|deer|fish|wives|knives|shelves|thieves|wolves|halves|loaves|people|aircraft|offspring|oxen
`)

/** "a five years old boy", "he is five year old" */
const aged: Rule = ({ words }, at) => {
  const [count, year, old, next] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (count.tag !== 'CD' || !is(year, 'year years') || old.low !== 'old' || !old.space || !year.space) return
  if (isNoun(next) && isSmall(next)) {
    return mark(at, at + 2, `${count.text}-year-old`, 'In front of a noun this is one word with hyphens.')
  }
  if (year.low !== 'year' || is(count, 'one 1') || !ends(next)) return
  if (!is(words[at - 1], "is was am are were 'm 's turned about only almost just nearly")) return
  return mark(at + 1, at + 1, 'years', 'More than one are “years”.')
}

const COUNTED_PLURALS = set(`
  people children men women friends cars books houses things problems students countries words days years times ways animals
  dogs cats girls boys questions cities trees languages tourists mistakes`)
const much: Rule = ({ words }, at) => {
  const [before, word, next, after] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (word.low === 'much'
    && before.low !== 'very'
    && !(before.low === 'how' && isVerb(after) && !is(next, COUNTED_PLURALS))
    && (is(next, COUNTED_PLURALS) || next.tag === 'NNS' && manyNouns(next) && !may(next, 'VBZ') && next.low !== 'thanks')
    && !isNoun(after)
    && !is(before, 'is are was')) {
    return mark(at, at, 'many', 'What can be counted is “many”.')
  }
  if (word.low === 'many'
    && !is(before, 'the as')
    && is(next, MASS)
    && !is(next, 'control work support use help love hate air experience damage')
    && next.tag === 'NN'
    && !isNoun(after)
    && !may(next, 'NNS')
    && !is(after, '- and or , /')) {
    return mark(at, at, next.low === 'time' ? 'much' : 'much', 'What cannot be counted is “much”.')
  }
  if (word.low === 'less'
    && !word.spoken
    && is(next, COUNTED_PLURALS)
    && !is(next, 'days years times ways')
    && !is(before, 'or no much')) {
    return mark(at, at, 'fewer', 'What can be counted is “fewer”.')
  }
  if (word.low === 'fewer' && is(next, MASS) && next.tag === 'NN' && !isNoun(after)) {
    return mark(at, at, 'less', 'What cannot be counted is “less”.')
  }
  return null
}

/** What is one although it is many: "one of the party". */
const OF_MANY = set(`
  party sex circle most best first last rest household opposition brotherhood sisterhood order club gentry nobility tribe race
  village town ring many others faithful kind own world clan`)
/** "one of the house" */
const oneOfThe: Rule = (line, at) => {
  const { words } = line
  const [one, of, the] = [words[at], words[at + 1], words[at + 2]]
  if (!is(one, 'one both two three several') || is(words[at - 1], 'no but')) return
  if (isNoun(words[at - 1]) || of.low !== 'of') return
  if (!is(the, 'the my your his her our their these those its')) return
  const place = nounBehind(words, at + 2)
  if (!place) return
  const noun = words[place]
  if (noun.tag !== 'NN' || may(words[place + 1], 'NNS') || may(noun, 'NNS')) return
  if (is(noun, MASS) || is(noun, GATHERED) || is(words[at + 3], 'entire whole')) return
  if (is(noun, OF_MANY)) return
  const right = manyOf(line, noun)
  return right ? mark(place, place, right, 'One of several: the noun stands in the plural.') : null
}

/** "an advice", "a good weather" */
const STRICT = set(`
  information advice furniture equipment homework luggage baggage software hardware money traffic weather news housework
  scenery machinery bread luck jewelry jewellery electricity furniture rice butter garbage rubbish laundry clothing`)
const uncounted: Rule = ({ words }, at) => {
  if (!is(words[at], 'a an')) return
  const place = nounBehind(words, at)
  if (!place || !is(words[place], STRICT) || words[place + 1].tag === 'CC') return
  if (words[place].tag !== 'NN' || has(words.slice(at + 1, place), 'little certain new bit')) return
  const rest = textOf(words, at + 1, place)
  return mark(at, place, is(words[place], 'information advice furniture equipment luggage news evidence bread') ? [rest, `a piece of ${rest}`] : [rest],
    `“${words[place].text}” cannot be counted and takes no “${words[at].text}”.`)
}

const COUNTABLE = set(`
  advantage disadvantage reason opportunity country city product activity subject difference example thing way place person
  problem idea word question mistake language story`)
/** "all student must", "a lot of advantage" */
const all: Rule = (line, at) => {
  const { words } = line
  const [before, word, next] = [words[at - 1], words[at], words[at + 1]]
  const lot = word.low === 'of' && is(before, 'lot lots plenty couple dozens hundreds thousands number')
  if (!lot && !is(word, 'all many some most few')) return
  if (next.tag !== 'NN') return
  if (!(is(next, COUNTABLE) || is(next, COUNTED) || is(next, SOMEONE))) return
  if (may(next, 'NNS') || is(next, 'opportunity room city time')) return
  const after = words[at + 2]
  // "Some student must have taken it"
  if (!lot && !(after.tag === 'MD' && word.low !== 'some' || is(after, 'are were have do'))) return
  if (lot && !(ends(after) || tagged(after, 'IN CC TO WDT WRB'))) return
  const right = manyOf(line, next)
  return right ? mark(at + 1, at + 1, right, 'More than one: the noun stands in the plural.') : null
}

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
const several: Rule = (line, at) => {
  const { words } = line
  const [before, word] = [words[at - 1], words[at]]
  // "She has three cat and a dog"
  if (is(word, SEVERAL)
    && word.low !== 'both'
    && is(before, 'has have had saw bought with')
    && words[at + 1].tag === 'NN'
    && (is(words[at + 1], SOMEONE) || is(words[at + 1], COUNTED))
    && is(words[at + 2], 'and ,')
    && manyOf(line, words[at + 1])) {
    return mark(at + 1, at + 1, manyOf(line, words[at + 1]), `Behind “${word.text}” the noun stands in the plural.`)
  }
  const count = /^(?:[2-9]|[1-9]\d|\d{1,3}(?:,\d{3})+)$/.test(word.low)
    || is(word, 'hundred thousand million billion dozen') && before.tag === 'CD'
  if (!is(word, SEVERAL) && !count) return
  if (word.low === 'both' && isEdge(before)) return
  if (is(word, 'these those few both') && before.tag === 'CD') return
  if (word.low === 'both'
    && (!is(words[at + 1], 'hand side eye parent leg arm foot team country brother sister way end boy girl')
      || words[at + 2].low === 'and')) return
  if (word.low === 'thousand' && words[at - 2].low === 'in') return
  const unit = is(word, SEVERAL) && is(words[at + 1], 'year day hour minute week month')
  if (word.tag === 'CD'
    && !(count && before.tag === 'CD')
    && (tagged(before, 'NN NNS NNP NNPS PRP') && !unit
      || is(before, NUMBERING)
        && !(is(before, 'the his her my its your their our')
            && (isFiniteVerb(words[at + 2]) || is(words[at + 2], 'that who which'))
          || is(word, SEVERAL) && before.low === 'of')
      || before.low === ',' && !is(word, SEVERAL)
      || words[at + 1].low === '-')) return
  if (word.low === 'few' && !is(before, 'a the these those last next first past')) return
  if (word.low === 'many' && is(before, 'how as so') && words[at + 1].low === 'a') return
  // "She was forty last year."
  if (is(words[at + 1], 'last next this that each every present') || has(words.slice(at - 3, at), '$ £ €')) return
  const place = nounBehind(words, at)
  if (!place || words[at + 1].tag === 'VBG' || may(words[place + 1], 'NNS') && words[place + 1].tag !== 'VBD') return
  const noun = words[place]
  if (noun.tag !== 'NN' || may(noun, 'NNS')) return
  if (is(noun, MASS) && word.low !== 'these') return
  if (is(noun, GATHERED) && !is(noun, 'kind sort type species')) return
  if (count && is(word, 'hundred thousand') && is(noun, UNITS)) return
  if (is(noun, UNITS)
    && !(words[place + 1].low === 'ago'
      || is(noun, 'year day hour minute week month time')
        && (ends(words[place + 1]) && words[place + 1].low !== '-'
          || tagged(words[place + 1], 'DT PRP PRP$ IN CC VBD VBZ VBP MD TO WRB')))) return
  if (/(?:ing|ness)$/.test(noun.low) && noun.low !== 'building') return
  if (is(noun, 'kind sort type') && word.spoken) return
  if (is(noun, MASS)) return
  if (tagged(words[place + 1], 'CC ,')
    && tagged(words[place + 2], 'JJ* NN* VBN*')
    && words[place].tag === 'NN'
    && may(noun, 'JJ')) return
  if (is(noun, 'one underground subject dice swine vermin rabble cattle offspring past')) return
  if (is(word, 'these those many several few')
    && !is(noun, UNITS)
    && may(noun, 'VBP')
    && words[place + 1].low !== 'of'
    && (verbless(words, place) || place === at + 1 && !ends(words[place + 1]) && !isFiniteVerb(words[place + 1]))) return
  if (word.tag !== 'CD'
    && may(noun, 'JJ RB VB')
    && !ends(words[place + 1])
    && !tagged(words[place + 1], 'IN CC VBD VBP VBZ MD TO WRB WP WDT')) return
  const right = manyOf(line, noun)
  // "These sort of people" is how many speak.
  return right
    ? { ...mark(place, place, right, `Behind “${word.text}” the noun stands in the plural.`), meant: is(noun, 'kind sort type') }
    : null
}

/** Plurals behind "a" that are one thing. */
const ONE_THING = set(`
  telecommunications communications barracks headquarters series means species crossroads gallows works sweepstakes lens news
  few lot lots couple hundred dozen thousands bus gas class glass dress boss chess yes innings shambles kudos links brains
  hundreds thanks pants sports goods arms affairs thumbs heads sales savings darts guts customs mathematics physics ethics
  politics economics basics graphics people times`)
const oneOf = (word: Word): string => {
  const lemma = word.token?.readings.find(({ tag, lemma }) => tag === 'NNS' && lemma && lemma !== word.low)?.lemma
  return lemma ?? ''
}

/** Between "a" and a plural these are right: "a few good men". */
const COUNTING = set(`
  few many good great hundred dozen thousand million couple lot single mere further whole full other fine additional extra
  total solid record estimated certain handful`)
const single: Rule = (line, at) => {
  const { words } = line
  const [before, word] = [words[at - 1], words[at]]
  if (!is(word, 'a an this every each another') || word.low === 'each' && (isNoun(before) || before.tag === 'PRP')) return
  const place = nounBehind(words, at)
  if (!place || is(words[at + 1], 'priori posteriori la')) return
  if (has(words.slice(at + 1, place), SEVERAL)) return
  const noun = words[place]
  // "Being an American guarantees you nothing."
  if (noun.tag !== 'NNS' || !may(noun, 'NNS') || is(noun, ONE_THING)) return
  if (may(noun, 'VBZ') && tagged(words[place + 1], 'PRP PRP$ DT')) return
  if (may(noun, 'VBZ') && (verbless(words, place) || word.low === 'this' && !isVerb(words[place + 1]) && place === at + 1)) return
  if (words.slice(at + 1, place).some(word => is(word, COUNTING) || word.tag === 'CD')) return
  const right = oneOf(noun)
  if (!right || right === noun.low) return
  const rest = words.slice(at + 1, place).map(({ text }) => text)
  if (word.low === 'this') return mark(at, at, 'these', 'More than one is “these”.')
  if (word.low === 'another') {
    return mark(at, place, [['other', ...rest, noun.low].join(' '), ['another', ...rest, right].join(' ')],
      'Behind “another” the noun stands in the singular.')
  }
  return mark(place, place, right, `Behind “${word.text}” the noun stands in the singular.`)
}

export const NUMBER = rules(
  ['ENGLISH_PLURAL', plurals, aged],
  ['ENGLISH_MUCH', much],
  ['ONE_OF_THE', oneOfThe],
  ['ENGLISH_UNCOUNTED', uncounted],
  ['ENGLISH_NUMBER', all, several, single],
)
