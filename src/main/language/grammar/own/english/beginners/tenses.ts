import { pastOf } from '../reading/forms'
import { FIRST } from '../reading/line'
import { inForm, mark, REPORTED_PAST, rules, SIMPLE_PAST, type Rule } from '../reading/marks'
import { ahead, AUXILIARY, back, ends, has, is, isEdge, isNoun, isSmall, may, set, skip, SUBJECTS, tagged, type Word } from '../reading/words'

// The tense of what is over, lasts or happens again and again: "We arrived at ten and rent a car."

const REPORTED: Record<string, string> = {
  is: 'was', are: 'were', am: 'was', has: 'had', have: 'had', do: 'did', does: 'did',
  will: 'would', can: 'could', wo: 'would', ca: 'could',
}
const TOLD = set(`
  said told thought knew understood heard noticed realised realized saw felt believed hoped learned learnt found asked
  explained promised answered`)
/** "Everyone said you are crazy", "I understood that his wife is a teacher" */
const backward: Rule = ({ words }, at) => {
  const said = words[at]
  if (!is(said, TOLD) || said.tag !== 'VBD') return
  const whom = is(words[at + 1], 'me us him her them') ? at + 2 : at + 1
  const from = is(words[whom], 'that if') ? whom + 1 : whom
  const place = skip(words, from, 'DT PRP PRP$ NN NNS JJ NNP EX', from + 4)
  const that = words[from - 1], first = words[from], second = words[from + 1]
  const last = words[place - 1], verb = words[place], next = words[place + 1]
  if (place === from || !Object.hasOwn(REPORTED, verb.low) || !isSmall(verb)) return
  const pronoun = is(first, 'i he she we they you someone somebody nobody everybody everyone')
  if (!pronoun && !is(verb, 'will can wo ca') && first.tag !== 'PRP$' && !isNoun(first)) return
  // "I learned that life is short", "He found that is true"
  if (last.low === 'that' || that.low !== 'that' && is(last, 'life people it') || second.low === 'goal') return
  if (is(verb, 'have has') && next.low === 'to') return
  return is(verb, 'wo ca')
    ? mark(place, place + 1, `${REPORTED[verb.low]}n't`, REPORTED_PAST)
    : mark(place, place, REPORTED[verb.low], REPORTED_PAST)
}

/** "We arrived at ten and rent a car." */
const onward: Rule = (line, at) => {
  const { words } = line
  const and = words[at], verb = words[at + 1], next = words[at + 2]
  if (and.low !== 'and' || !tagged(verb, 'VB VBP VBZ') || !isSmall(verb) || is(verb, AUXILIARY)) return
  if (may(verb, 'VBD NN JJ') && !is(verb, 'rent play cook start talk look walk visit drink sleep travel watch wash')) return
  if (!tagged(next, 'DT PRP PRP$ IN RB NN NNS TO JJ RP CD "')) return
  const clause = words.slice(back(words, at - 1, '; : "') + 1, at)
  const main = clause.findLast(word => tagged(word, 'VB* MD TO'))
  if (!main || main.tag !== 'VBD' || is(main, 'did had was were made let helped saw used')) return
  return inForm(line, at + 1, line.form(verb, 'VBD'), SIMPLE_PAST)
}

/** What happens once, and so is over when it is told. */
const HAPPENED = set(`
  visited eaten seen played swum gone bought drunk slept met danced watched taken driven cooked sent found lost broken started
  decided become left forgotten won died taught rented cried climbed talked walked laughed learned learnt tried helped invited
  called opened paid worked made waited arrived stayed said told given spent asked come`)
/** "We have visited a museum and have eaten there": told in the perfect, as other languages do. */
const told: Rule = (line, at) => {
  const { words } = line
  const outer = words[at - 2], who = words[at - 1], have = words[at], verb = words[at + 1], next = words[at + 2]
  if (!is(have, 'have has') || verb.tag !== 'VBN' || !is(verb, HAPPENED)) return
  if (!tagged(next, 'DT IN PRP PRP$ RB TO NN NNS CD JJ') || is(outer, 'that which who i if')) return
  const past = ({ tag }: Word) => tag === 'VBD'
  if (!is(who, SUBJECTS) && !isNoun(who) && !(who.low === 'and' && words.slice(0, at).some(past))) return
  if (has(words.slice(at), LASTING_TIMES)) return
  if (who.low !== 'we' && !words.some(past) && !has(words, 'yesterday then evening morning afternoon')) return
  return mark(at, at + 1, line.form(verb, 'VBD', 'VBN'), SIMPLE_PAST)
}
/** Words that go with "have done". */
const LASTING_TIMES = set('ever never already yet since for always times now recently today just so still years')

const UNITS = set('hour hours minute minutes day days week weeks month months year years')
/** What goes on for a while, and the words that may stand behind it. */
const LASTING = set(`
  swim swam walk walked run ran study studied train trained play played home there talk talked cook cooked read stay stayed
  live lived him her them`)
/** "I was like them before two years" */
const ago: Rule = ({ words }, at) => {
  const before = words[at], count = words[at + 1], unit = words[at + 2], next = words[at + 3]
  if (before.low !== 'before' || count.tag !== 'CD' || !is(unit, UNITS) || !ends(next) && !is(next, 'and i we when')) return
  return mark(at, at + 2, `${count.text} ${unit.text} ago`, 'How long something is past is told with “ago”.')
}

/** "We swim one hour" */
const spans: Rule = ({ words }, at) => {
  const before = words[at - 1], count = words[at], unit = words[at + 1], next = words[at + 2]
  if (count.tag !== 'CD' || !is(unit, UNITS) || !is(before, LASTING)) return
  if (!ends(next) && !is(next, 'and because every in on with at')) return
  return mark(at, at + 1, `for ${count.text} ${unit.text}`, 'How long something lasts is told with “for”.')
}

/** "The machine doesn't work since last week." */
const sinceThen: Rule = (line, at) => {
  const { words } = line
  const does = words[at], not = words[at + 1], verb = words[at + 2]
  if (!is(does, 'do does') || !is(not, "n't not") || verb.tag !== 'VB') return
  const since = ahead(words, at + 1, 'since')
  const time = words[since + 1]
  if (isEdge(words[since]) || since > at + 7) return
  if (time.tag !== 'CD' && !is(time, 'last yesterday monday friday many several then')) return
  return mark(at, at + 2, `${does.low === 'do' ? "haven't" : "hasn't"} ${line.form(verb, 'VBN')}`,
    'What began in the past and goes on is told with “have”.')
}

const HAPPENING = set(`
  wake arrive go come take see call buy eat say tell ask give find get run feel sleep cry open leave bring sit stand drive
  walk look make meet return begin decide throw fall catch drink write send lose pay hear`)
/** "First I wake up late because my alarm was off", "when I arrive, he was there" */
const wavering: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 2], who = words[at - 1], verb = words[at], next = words[at + 1]
  if (!tagged(verb, 'VB VBP VBZ') || may(verb, 'VBD') || !is(who, SUBJECTS)) return
  if (!is(before, 'EDGE when and but so because then first , after suddenly')) return
  const plain = line.form(verb, 'VB')
  if (!HAPPENING.has(plain) || plain === 'come' && next.low === 'from') return
  if (has(words, PRESENT_TIMES) || words.some(({ tag }) => tag === 'MD')) return
  // Another clause of the sentence tells of the past.
  const past = words.some((word, no) => {
    const subject = words[no - 1]
    return word.tag === 'VBD'
      && Math.abs(no - at) > 2
      && !is(word, 'thought used')
      && (is(subject, SUBJECTS) || isNoun(subject) || subject.low === 'it')
  })
  return past ? mark(at, at, plain === 'wake' ? 'woke' : line.form(verb, 'VBD'), SIMPLE_PAST) : null
}
/** Words that go with the present, and the signs of speech. */
const PRESENT_TIMES = set(`
  always usually every often sometimes never now today if whenever since how what still " “ have has 've`)

/** "When I was a child, my parents often take me to the zoo." */
const childhood: Rule = (line, at) => {
  const { words } = line
  const first = words[at], second = words[at + 1]
  if (at !== FIRST) return
  const comma = ahead(words, at + 1, ',')
  if (isEdge(words[comma])) return
  const past = is(first, 'when while after before') && words.slice(at, comma).some(({ tag }) => tag === 'VBD')
  if (!past && !is(first, 'last yesterday') && !(first.low === 'one' && second.low === 'day')) return
  let place = comma + 1
  for (; place < comma + 5 && tagged(words[place], 'DT PRP PRP$ NN NNS NNP JJ RB'); place++) {
    // "we visit": a verb that looks like a noun
    if (isNoun(words[place]) && may(words[place], 'VB') && words[place - 1].tag === 'PRP') break
  }
  const verb = words[place], next = words[place + 1]
  if (place === comma + 1 || !tagged(verb, 'VB VBP VBZ') || may(verb, 'VBD') || !isSmall(verb)) return
  if (/^['’]/.test(verb.low) || is(verb, 'have has') && next.tag === 'VBN') return
  if (is(verb, 'think know believe remember guess hope feel understand')) return
  return inForm(line, place, pastOf(line, verb), SIMPLE_PAST)
}

/** "When he will come, we will eat." */
const willBehindWhen: Rule = (line, at) => {
  const { words } = line
  const outer = words[at - 2], when = words[at - 1], who = words[at], will = words[at + 1], verb = words[at + 2]
  if (will.low !== 'will' || verb.tag !== 'VB' || !is(who, 'he she it everyone everybody')) return
  if (!is(when, 'if when after before until') || is(outer, 'know wonder ask asked knows sure me')) return
  const right = verb.low === 'be' ? 'is' : verb.low === 'have' ? 'has' : line.form(verb, 'VBZ')
  return mark(at + 1, at + 2, right, `Behind “${when.text}” stands the present.`)
}

/** "At weekends we are playing basketball." */
const habitual: Rule = (line, at) => {
  const { words } = line
  const who = words[at - 1], be = words[at], verb = words[at + 1], to = words[at + 2], next = words[at + 3]
  if (!is(be, 'am is are') || verb.tag !== 'VBG' || verb.low === 'being' || !is(who, SUBJECTS) && !isNoun(who)) return
  if (verb.low === 'going' && to.low === 'to' && next.tag === 'VB' || has(words, 'always')) return
  // "Every day I am learning" may be so.
  const every = !verb.low.startsWith('learn') && words.some((word, no) =>
    word.low === 'every' && is(words[no + 1], 'day morning evening week weekend year summer night time'))
  if (!every && !has(words, AGAIN)) return
  return mark(at, at + 1, line.form(verb, be.low === 'is' ? 'VBZ' : 'VB'),
    'What happens again and again stands in the simple present.')
}
const AGAIN = set(`
  usually sometimes often everyday weekends mondays tuesdays wednesdays thursdays fridays saturdays sundays`)

export const BEGINNERS_TENSES = rules(
  ['ENGLISH_PAST', backward, onward, told],
  ['ENGLISH_SPANS', ago, spans],
  ['ENGLISH_LASTING', sinceThen],
  ['ENGLISH_PAST', wavering, childhood],
  ['ENGLISH_IF', willBehindWhen],
  ['ENGLISH_HABIT', habitual],
)
