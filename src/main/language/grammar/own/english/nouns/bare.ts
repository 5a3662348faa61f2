import { FIRST } from '../reading/line'
import { mark, rules, type Rule } from '../reading/marks'
import { COUNTABLE, COUNTED, KNOWN, OF_A_KIND, ROLES } from '../reading/nouns'
import { ends, has, is, isEdge, isFiniteVerb, isNoun, isSmall, isVerb, may, set, SOMEBODY, tagged, textOf, type Word } from '../reading/words'
import { sound } from './articles'

// Something that is counted and stands alone: "She works in bank", "I am student", "we use dictionary".

const SAYS = 'Here an article is missing.'
const HIGHEST = set(`
  best worst biggest largest smallest oldest tallest highest longest happiest greatest richest cheapest fastest hardest`)
/** "It was best decision of my life." */
const best: Rule = ({ words }, at) => {
  const [be, superb, noun, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (superb.tag !== 'JJS') return
  if (!is(superb, HIGHEST)) return
  if (noun.tag !== 'NN' || superb.spoken) return
  if (!is(be, 'is was are were be been') || !(is(next, 'of in that for i we') || ends(next)) || is(noun, 'friend thought')) return
  return mark(at, at, `the ${superb.text}`, SAYS)
}

/** Whether the phrase is over behind its noun. */
const over = (words: Word[], at: number): boolean => {
  const next = words[at + 1]
  if (next.low === ',' && isNoun(words[at + 2])) return false
  return ends(next) && next.low !== '-'
    || tagged(next, 'IN TO WRB WDT WP RB MD VBD VBZ VBP PRP DT')
      && !is(next, 'of by after like as')
      && (next.low !== 'to' || words[at + 2].tag === 'VB')
    || is(next, 'and but because so') && (tagged(words[at + 2], 'PRP DT PRP$ VBD VBZ VBP MD') || is(words[at + 2], SOMEBODY))
}

/** Where the adjectives and nouns in front of a noun begin. */
function phrase(words: Word[], at: number): number {
  let from = at
  while (from > at - 4 && isSmall(words[from - 1]) && words[from].space
    && (tagged(words[from - 1], 'JJ NN') || words[from - 1].tag === 'VBN' && words[from].tag === 'NN' && !is(words[from - 2], "have has had be been was is were are 've 'd")
      || is(words[from - 1], 'very really quite') && words[from].tag === 'JJ')) from--
  return from
}

const LIKENESS = set(`
  bad big good nice new interesting beautiful wonderful negative positive strong huge important difficult terrible serious
  different happy unforgettable amazing perfect stressful busy long short easy quiet hard better kind friendly funny clever
  old young rich poor small strange sad lovely boring`)
/** "It has negative influence on us." */
const kind: Rule = ({ words }, at) => {
  const noun = words[at]
  if (noun.tag !== 'NN') return
  if (!is(noun, OF_A_KIND) && !(is(noun, COUNTABLE) && is(words[at - 1], 'good great'))) return
  if (!over(words, at)) return
  const from = phrase(words, at)
  const [edge, first] = [words[from - 1], words[from]]
  if (from === at || !is(words[at - 1], LIKENESS)) return
  if (words.slice(from, at).some(({ tag }) => tag === 'NN')) return
  if (!is(edge, "have has had having find found make made get got spent give gives gave is was 's be")) return
  if (!isVerb(edge)) return
  return mark(from, at, `${sound(first) ?? 'a'} ${textOf(words, from, at)}`, SAYS)
}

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
  const noun = words[at]
  if (noun.tag !== 'NN' || !is(noun, COUNTABLE) || !isSmall(noun) || !noun.space) return
  if (may(noun, 'NNS') || !over(words, at)) return
  const from = phrase(words, at)
  const [edge, before] = [words[from - 1], words[from - 2]]
  if (edge.low === 'to' && from === at && may(noun, 'VB') && !(is(noun, KNOWN) && is(before, GOING))) return
  if (is(words[at - 1], 'his her my your our their its elder eldest paid')) return
  const first = words[from]
  if (!first.space || has(words.slice(from, at + 1), LED)) return
  // "our beset boat", "in faded jacket", "from cabin to deck"
  if (tagged(before, 'PRP$ DT POS')) return
  if (is(edge, 'in with') && first.tag === 'VBN') return
  if (edge.low === 'from' && words[at + 1].low === 'to') return
  if (edge.tag === 'VB' && tagged(before, 'NN JJ') || is(edge, GOING)) return
  const said = textOf(words, from, at)
  const a = `${sound(first) ?? 'a'} ${said}`
  const the = `the ${said}`
  if (edge.low === 'as' && is(noun, ROLES) && /^work/.test(before.low)) return mark(from, at, a, SAYS)
  if (edge.low === 'of'
    && is(before, 'front centre center middle top member owner outside inside instead edge side dangers use')) {
    return mark(from, at, [the, a], SAYS)
  }
  if (is(edge, PREPOSITIONS) && tagged(edge, 'IN TO')) {
    if (from === at && FREE[edge.low]?.has(noun.low)) return
    if (noun.low === before.low || noun.low === words[at + 2].low) return
    if (noun.low === 'wife' && edge.low === 'to') return
    if (words[at + 2].low === 'hand') return
    if (is(noun, 'country idea job chance difference mistake disease opportunity') && from === at) return
    return mark(from, at, edge.low === 'on' || is(noun, KNOWN) && from === at && edge.low !== 'with' ? [the, a] : [a, the], SAYS)
  }
  if (!isVerb(edge)) return
  if (edge.tag === 'VBG' && !is(before, "am is are was were 'm 're like enjoy start started love")) return
  if (edge.tag === 'VBN' && !is(before, "have has had 've")) return
  if (is(noun, 'town house chance disease difference') && from === at) return
  if (noun.low === 'opportunity' && from < at) return
  if (noun.low === 'expert' && edge.low === 'are') return
  if (is(edge, "am is are was were be been become became 'm 's 're")) {
    return is(noun, ROLES) || from < at ? mark(from, at, a, SAYS) : null
  }
  // "Many people use smartphone."
  const all = [...words.slice(from, at).map(({ text }) => text), line.form(noun, 'NNS', 'NN')].join(' ')
  if (is(edge, USING)
    && (is(before, 'we they people students children')
      || before.tag === 'NNS'
      || is(before, "to and not n't") && from < at && edge.low !== 'buy')) {
    return mark(from, at, [all, a, the], SAYS)
  }
  return mark(from, at, from < at ? a : [a, the], SAYS)
}

/** Who is called by what he is, as by a name. */
const CALLED = set(`
  doctor nurse teacher coach director professor driver waiter child baby cook butler captain singer person pupil`)
/** "Smartphone is bad for us", "when foreigner asks me" */
const lead: Rule = (line, at) => {
  const { words } = line
  const [noun, next] = [words[at], words[at + 1]]
  if (noun.tag !== 'NN' || !is(noun, COUNTABLE) || noun.spoken || may(noun, 'NNS')) return
  if (!isSmall(noun)) return
  if (!noun.space && !isEdge(words[at - 1])) return
  const verb = next.tag === 'RB' ? words[at + 2] : next
  if (!isFiniteVerb(verb)) return
  const from = phrase(words, at)
  const edge = words[from - 1]
  // "Dog bites man."
  if (isEdge(edge) && !is(verb, 'is was has have can will must should helps makes gives could')) return
  if (is(words[from], LED) || !is(edge, 'EDGE because when if think so although and but')) return
  if (is(noun, 'chance opportunity problem file appointment accident')) return
  if (is(noun, CALLED) && isEdge(edge)) return
  if (edge.low === 'and'
    && (from < at
      || !is(verb, 'is has') && !tagged(words[from - 2], 'JJ RB PRP VB*')
      || has(words.slice(Math.max(0, at - 9), at), 'between'))) return
  const said = textOf(words, from, at)
  const [the, a] = [`the ${said}`, `${sound(words[from]) ?? 'a'} ${said}`]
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
/** "She has car", "he is teacher", "we went to cinema" */
const having: Rule = ({ words }, at) => {
  const [before, verb, next] = [words[at - 1], words[at], words[at + 1]]
  const place = tagged(next, 'JJ VBN') ? at + 2 : at + 1
  const [noun, after] = [words[place], words[place + 1]]
  if (noun.tag !== 'NN' || !isSmall(noun) || !noun.space) return
  if (!(is(after, 'yesterday today tomorrow tonight')
    || ends(after) && after.low !== '-'
    || tagged(after, 'IN TO WRB WDT RB CC') && !is(after, 'of and or by to after in on')
    || after.low === 'in' && words[place + 2].tag === 'DT')) return
  if (isNoun(after) && !is(after, 'yesterday today tomorrow tonight')) return
  if (after.low === ',' && !is(words[FIRST], 'when while if as')) return
  if (verb.spoken && is(verb, 'is was am')) return
  if (verb.low === 'to'
    && place === at + 1
    && is(noun, PLACES)
    && is(before, 'go goes went going gone come came walk walked walking drove drive ran get got back')) {
    return mark(place, place, `the ${noun.low}`, 'Here an article is missing.')
  }
  // "in big house", "with small dog"
  const inside = is(verb, 'in on with from into near under behind inside through for at')
    && verb.tag === 'IN'
    && next.tag === 'JJ'
    && place === at + 2
    && !is(next, DETERMINING)
  if (inside
    && is(noun, COUNTED)
    && !is(noun, 'job room idea mouth finger arm leg nose shoulder cook film apartment street question problem')
    && !is(words[place + 1], 'and or , to by')) {
    return mark(at + 1, at + 1, `${sound(next) ?? 'a'} ${next.text}`, 'Here an article is missing.')
  }
  // "on table", "opened door"
  const bare = place === at + 1
    && is(noun, THINGS)
    && !isNoun(before)
    && !is(words[place + 1], 'and or , to by after in for -')
  if (bare
    && (is(verb, 'on under near behind inside into through') && verb.tag === 'IN'
      || is(verb, HANDLING)
        && isVerb(verb)
        && !is(before, 'is was are were be been'))) {
    return mark(place, place, [`the ${noun.low}`, `${sound(noun) ?? 'a'} ${noun.low}`], 'Here an article is missing.')
  }
  if (!is(verb, HAVING)) return
  if (next.tag === 'VBN' && /^ha/.test(verb.low)) return
  if (!isVerb(verb)) return
  if (verb.low === 'own' && before.tag !== 'PRP') return
  if (noun.low === 'room' || !is(noun, COUNTED)) return
  if (is(next, AMOUNTS_OF)) return
  if (is(before, 'which what whose how that one there')) return
  if (is(verb, 'is was am become became')
    && !is(before, 'i he she it this that father mother brother sister wife husband uncle aunt son daughter friend')) return
  return mark(at + 1, at + 1, `${sound(next) ?? 'a'} ${next.text}`, 'Here an article is missing.')
}

export const BARE = rules(['ENGLISH_ARTICLE', best, kind, bare, lead, having])
