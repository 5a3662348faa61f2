import { pastOf } from '../reading/forms'
import { mark, rules, type Rule } from '../reading/marks'
import { AUXILIARY, ends, has, is, isEdge, isNoun, isPlainVerb, isSmall, may, set, SUBJECTS, tagged } from '../reading/words'

// The tense of what is over, lasts or happens again and again: "We arrived at ten and rent a car."

const REPORTED: Record<string, string> = { is: 'was', are: 'were', am: 'was', will: 'would', can: 'could', has: 'had', have: 'had', do: 'did', does: 'did', wo: 'would', ca: 'could' }
const TOLD = set(`
  said told thought knew understood heard noticed realised realized saw felt believed hoped learned learnt found asked
  explained promised answered`)
/** "Everyone said you are crazy", "I understood that his wife is a teacher" */
const backward: Rule = ({ words }, at) => {
  const said = words[at]
  if (!is(said, TOLD)) return
  if (said.tag !== 'VBD') return
  let place = at + 1
  if (is(words[place], 'me us him her them')) place++
  if (is(words[place], 'that if')) place++
  const first = place
  const pronoun = is(words[place], 'i he she we they you someone somebody nobody everybody everyone')
  while (place < first + 4 && tagged(words[place], 'DT PRP PRP$ NN NNS JJ NNP EX')) place++
  const verb = words[place]
  if (place === first || !Object.hasOwn(REPORTED, verb.low) || !isSmall(verb)) return
  if (is(words[place - 1], 'life people it') && words[first - 1].low !== 'that') return
  if (words[place - 1].low === 'that') return
  if (!pronoun && !is(verb, 'will can wo ca') && words[first].tag !== 'PRP$' && !isNoun(words[first])) return
  if (/^ha/.test(verb.low) && words[place + 1].low === 'to') return
  if (words[first + 1].low === 'goal') return
  if (is(verb, 'wo ca')) {
    return mark(place, place + 1, `${REPORTED[verb.low]}n't`, 'What was said in the past stands in the past as well.')
  }
  return mark(place, place, REPORTED[verb.low], 'What was said in the past stands in the past as well.')
}

/** "We arrived at ten and rent a car." */
const onward: Rule = (line, at) => {
  const { words } = line
  const [and, verb] = [words[at], words[at + 1]]
  if (and.low !== 'and' || !tagged(verb, 'VB VBP VBZ') || !isSmall(verb)) return
  if (may(verb, 'VBD NN JJ') && !is(verb, 'rent play cook start talk look walk visit drink sleep travel watch wash')) return
  if (is(verb, AUXILIARY)) return
  if (!tagged(words[at + 2], 'DT PRP PRP$ IN RB NN NNS TO JJ RP CD "')) return
  let place = at - 1
  while (words[place].low && !tagged(words[place], 'VB* MD TO') && !is(words[place], '; : "')) place--
  const past = words[place]
  if (past.tag !== 'VBD' || is(past, 'did had was were made let helped saw used')) return
  const form = line.form(verb, 'VBD')
  return form === verb.low ? null : mark(at + 1, at + 1, form, 'What happened at a time that is over stands in the simple past.')
}

/** What happens once, and so is over when it is told. */
const HAPPENED = set(`
  visited eaten seen played swum gone bought drunk slept met danced watched taken driven cooked sent found lost broken started
  decided become left forgotten won died taught rented cried climbed talked walked laughed learned learnt tried helped invited
  called opened paid worked made waited arrived stayed said told given spent asked come`)
/** "We have visited a museum and have eaten there": told in the perfect, as other languages do. */
const told: Rule = (line, at) => {
  const { words } = line
  const [who, have, verb, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!is(have, 'have has') || verb.tag !== 'VBN') return
  if (!is(who, SUBJECTS) && !isNoun(who) && !(who.low === 'and' && words.slice(0, at).some(({ tag }) => tag === 'VBD'))) return
  if (!is(verb, HAPPENED)) return
  const plain = words.slice(at).every(word => !is(word, 'ever never already yet since for always times now recently today just so still years'))
  if (!plain || is(words[at - 2], 'that which who i if')) return
  if (!tagged(next, 'DT IN PRP PRP$ RB TO NN NNS CD JJ')) return
  if (who.low !== 'we' && !words.some(word => word.tag === 'VBD' || is(word, 'yesterday then evening morning afternoon'))) return
  const form = line.form(verb, 'VBD', 'VBN')
  return form ? mark(at, at + 1, form, 'What happened at a time that is over stands in the simple past.') : null
}

const UNITS = set('hour hours minute minutes day days week weeks month months year years')
/** What goes on for a while, and the words that may stand behind it. */
const LASTING = set(`
  swim swam walk walked run ran study studied train trained play played home there talk talked cook cooked read stay stayed
  live lived him her them`)
/** "We swim one hour", "I was like them before two years" */
const spans: Rule = ({ words }, at) => {
  const [before, count, unit, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (count.low === 'before'
    && unit.tag === 'CD'
    && is(next, UNITS)
    && (ends(words[at + 3]) || is(words[at + 3], 'and i we when'))) {
    return mark(at, at + 2, `${unit.text} ${next.text} ago`, 'How long something is past is told with “ago”.')
  }
  if (count.tag !== 'CD' || !is(unit, UNITS)) return
  if (!ends(next) && !is(next, 'and because every in on with at')) return
  if (!is(before, LASTING)) return
  return mark(at, at + 1, `for ${count.text} ${unit.text}`, 'How long something lasts is told with “for”.')
}

/** "The machine doesn't work since last week." */
const sinceThen: Rule = (line, at) => {
  const { words } = line
  const [does, not, verb] = [words[at], words[at + 1], words[at + 2]]
  if (!is(does, 'do does') || !is(not, "n't not") || verb.tag !== 'VB') return
  const since = words.findIndex(({ low }, no) => no > at && low === 'since')
  if (since < 0 || since > at + 7) return
  if (!(words[since + 1].tag === 'CD' || is(words[since + 1], 'last yesterday monday friday many several then'))) return
  return mark(at, at + 2, `${does.low === 'do' ? "haven't" : "hasn't"} ${line.form(verb, 'VBN')}`,
    'What began in the past and goes on is told with “have”.')
}

const HAPPENING = set(`
  wake arrive go come take see call buy eat say tell ask give find get run feel sleep cry open leave bring sit stand drive
  walk look make meet return begin decide throw fall catch drink write send lose pay hear`)
/** "First I wake up late because my alarm was off", "when I arrive, he was there" */
const wavering: Rule = (line, at) => {
  const { words } = line
  const [before, who, verb] = [words[at - 2], words[at - 1], words[at]]
  if (!isPlainVerb(verb) && !tagged(verb, 'VBZ')) return
  if (!is(who, SUBJECTS)) return
  if (!is(before, 'EDGE when and but so because then first , after suddenly')) return
  const plain = line.form(verb, 'VB')
  if (!HAPPENING.has(plain) || may(verb, 'VBD')) return
  if (words.some(word =>
    word.tag === 'MD'
    || is(word, `always usually every often sometimes never now today if whenever since how what still " “ have has 've`))) return
  if (!words.some((word, no) => word.tag === 'VBD' && Math.abs(no - at) > 2 && !is(word, 'thought used') && (is(words[no - 1], SUBJECTS) || isNoun(words[no - 1]) || words[no - 1].low === 'it'))) return
  if (plain === 'come' && words[at + 1].low === 'from') return
  return mark(at, at, plain === 'wake' ? 'woke' : line.form(verb, 'VBD'),
    'What happened at a time that is over stands in the simple past.')
}

/** "When I was a child, my parents often take me to the zoo." */
const childhood: Rule = (line, at) => {
  const { words } = line
  if (!isEdge(words[at - 1]) || !is(words[at], 'when while after before one last yesterday')) return
  const comma = words.findIndex(({ low }, no) => no > at && low === ',')
  if (comma < 0) return
  if (!is(words[at], 'one last yesterday') && !words.slice(at, comma).some(({ tag }) => tag === 'VBD')) return
  if (words[at].low === 'one' && words[at + 1].low !== 'day') return
  let place = comma + 1
  while (place < comma + 5
    && tagged(words[place], 'DT PRP PRP$ NN NNS NNP JJ RB')
    && !(isNoun(words[place]) && may(words[place], 'VB') && words[place - 1].tag === 'PRP')) place++
  const verb = words[place]
  if (place === comma + 1 || !tagged(verb, 'VB VBP VBZ') || may(verb, 'VBD') || !isSmall(verb)) return
  if (/^['’]/.test(verb.low)) return
  if (is(verb, 'have has') && words[place + 1].tag === 'VBN') return
  if (is(verb, 'think know believe remember guess hope feel understand')) return
  const form = pastOf(line, verb)
  return form === verb.low ? null : mark(place, place, form, 'What happened at a time that is over stands in the simple past.')
}

/** "When he will come, we will eat." */
const willBehindWhen: Rule = (line, at) => {
  const { words } = line
  const [when, who, will, verb] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (will.low !== 'will' || !is(who, 'he she it everyone everybody')) return
  if (!is(when, 'if when after before until') || verb.tag !== 'VB') return
  if (is(words[at - 2], 'know wonder ask asked knows sure me')) return
  return mark(at + 1, at + 2, verb.low === 'be' ? 'is' : verb.low === 'have' ? 'has' : line.form(verb, 'VBZ'),
    `Behind “${when.text}” stands the present.`)
}

/** "At weekends we are playing basketball." */
const habitual: Rule = (line, at) => {
  const { words } = line
  const [who, be, verb] = [words[at - 1], words[at], words[at + 1]]
  if (!is(be, 'am is are') || verb.tag !== 'VBG' || verb.low === 'being') return
  if (verb.low === 'going' && words[at + 2].low === 'to' && words[at + 3].tag === 'VB') return
  if (!is(who, SUBJECTS) && !isNoun(who)) return
  if (!words.some((word, no) => is(word, 'usually sometimes often everyday') || word.low === 'every' && !/^learn/.test(verb.low) && is(words[no + 1], 'day morning evening week weekend year summer night time') || is(word, 'weekends mondays tuesdays wednesdays thursdays fridays saturdays sundays'))) return
  if (has(words, 'always')) return
  return mark(at, at + 1, line.form(verb, is(be, 'is') ? 'VBZ' : 'VB'),
    'What happens again and again stands in the simple present.')
}

export const BEGINNERS_TENSES = rules(
  ['ENGLISH_PAST', backward, onward, told],
  ['ENGLISH_SPANS', spans],
  ['ENGLISH_LASTING', sinceThen],
  ['ENGLISH_PAST', wavering, childhood],
  ['ENGLISH_IF', willBehindWhen],
  ['ENGLISH_HABIT', habitual],
)
