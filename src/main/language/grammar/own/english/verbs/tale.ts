import { pastOf } from '../reading/forms'
import { FIRST, type Line } from '../reading/line'
import { inForm, mark, rules, SIMPLE_PAST, type Mark, type Rule } from '../reading/marks'
import { ahead, back, ends, has, is, isDeterminer, isEdge, isFiniteVerb, isNoun, isPlainVerb, isPresent, isSmall, isVerb, may, set, skip, SUBJECTS, tagged, type Word } from '../reading/words'

// A tale told in the past that slips into the present within one sentence: "He sat down and orders a beer."

const SAYS = 'The sentence tells of the past.'
/** A verb that leaves the past, put into it; null where its past looks the same. */
const inPast = (line: Line, at: number, says = SAYS): Mark | null => inForm(line, at, pastOf(line, line.words[at]), says)
/** "He drove past the school and turn left." */
const dropped: Rule = (line, at) => {
  const { words } = line
  const and = words[at], verb = words[at + 1], next = words[at + 2]
  if (and.low !== 'and' || and.spoken) return
  const looksLikeNoun = verb.tag === 'NN' && may(verb, 'VB') && is(next, 'him her me them his my the')
  if (!isPlainVerb(verb) && !looksLikeNoun) return
  if (!isSmall(verb) || may(verb, 'VBD JJ RB') || is(verb, 'be have do are let say see')) return
  if (!tagged(next, 'PRP PRP$ DT RB RP TO IN .')) return
  // In front of it stands a subject with one verb in the past, and nothing else that could lead this one.
  const clause = words.slice(FIRST, at)
  if (at - FIRST > 13 || clause.filter(({ tag }) => tag === 'VBD').length !== 1) return
  if (!is(words[FIRST], SUBJECTS) && words[FIRST].tag !== 'NNP') return
  if (has(clause, ', ; : “ ” " — – - and or that did let made make saw heard watched helped had felt if bid bade')) return
  return clause.some(word => tagged(word, 'VB VBP VBZ VBG VBN MD TO WP WDT WRB')) ? null : inPast(line, at + 1)
}

const THINKING = set(`
  think know guess suppose hope believe mean say tell remember need want have are am do wish see imagine understand call feel
  fear assume gather`)
/** "It was raining, so we stay at home." */
const therefore: Rule = (line, at) => {
  const { words } = line
  const so = words[at], who = words[at + 1], verb = words[at + 2], next = words[at + 3]
  if (so.low !== 'so' || so.spoken || words[at - 1].low !== ',' || !is(who, 'i we they he she')) return
  if (!isPresent(verb) || !isSmall(verb) || may(verb, 'VBD') || is(verb, THINKING) || /^['’]|^(?:is|has|does)$/.test(verb.low)) return
  const clause = words.slice(FIRST, at)
  if (!clause.some(({ tag }) => tag === 'VBD') || clause.some(word => isPresent(word) || word.tag === 'MD' || ends(word) && word.low !== ',')) return
  return tagged(next, 'DT PRP PRP$ IN TO RB RP') || isEdge(next) ? inPast(line, at + 2) : null
}

/** "I asked him what he does last night." */
const lately: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], time = words[at], night = words[at + 1]
  const last = time.low === 'last'
    && is(night, 'night week month year summer winter monday tuesday wednesday thursday friday saturday sunday')
  const end = time.low === 'yesterday' ? at + 1 : last ? at + 2 : 0
  if (!end || time.spoken || !is(words[end], '. ! ?')) return
  if (tagged(before, 'IN DT POS CC TO') || is(before, 'the since until , was is')) return
  let place = at - 1
  while (at - place < 8 && !tagged(words[place], 'EDGE VBD VBZ VBP VBN MD') && !is(words[place], ', ; : — – -')) place--
  const who = words[place - 1], verb = words[place]
  if (!isPresent(verb) || !/^\p{Ll}+$/u.test(verb.text) || may(verb, 'VBD')) return
  if (!is(who, SUBJECTS) && who.low !== 'it') return
  if (/^(?:remember|know|think|mean|regret|miss|hear|guess|believe|are|am|have|do|hate|love)/.test(verb.low)) return
  return verb.low === 'does' ? mark(place, place, 'did', SIMPLE_PAST) : inPast(line, place, SIMPLE_PAST)
}

/** What may be true to this day: "She left in May and lives in Rome." */
const LASTING = set(`
  is has does lives owns works knows loves hates wants needs means remains remembers believes thinks likes belongs contains
  includes seems says makes gives shows keeps helps provides allows 's stands leads lies runs continues involves justifies
  identifies debates explains describes argues`)
/** "We were eating dinner when the lights go out." */
const suddenly: Rule = (line, at) => {
  const { words } = line
  const when = words[at], who = words[at + 1]
  if (!is(when, 'when then') || when.spoken) return
  const someone = is(who, 'someone somebody nobody')
  if (!someone && !isDeterminer(who)) return
  const place = someone ? at + 2 : at + 3
  const noun = words[place - 1], verb = words[place]
  if (!isNoun(noun) || !isPresent(verb) || is(verb, LASTING) || is(verb, 'are have do')) return
  if (may(verb, 'VBD NN NNS') && !is(verb, 'go goes come comes ring rings')) return
  const told = words.slice(0, at).filter(isFiniteVerb)
  return told.length === 1 && told[0].tag === 'VBD' ? inPast(line, place) : null
}

/** What may be so at all times, in a tale of the past too. */
const STATES = set(`
  have do am are want know think like live see say need mean feel love remember believe guess suppose hope wish find`)
/** "They were tired when they arrive", "as soon as she saw him she starts to cry" */
const within: Rule = (line, at) => {
  const { words } = line
  const outer = words[at - 2], before = words[at - 1], who = words[at], verb = words[at + 1], next = words[at + 2]
  if (!is(who, 'he she they we i it') || who.spoken || !isPresent(verb) || isVerb(next)) return
  if (!/^\p{Ll}+$/u.test(verb.text) || may(verb, 'VBD') || is(verb, LASTING) || is(verb, STATES)) return
  const clause = words.slice(FIRST, at)
  const told = clause.filter(isFiniteVerb)
  if (!told.length || told.length > 2 || told.some(({ tag }) => tag !== 'VBD')) return
  if (has(words.slice(at), 'now today still always usually often never')) return
  const later = is(before, 'when after while then')
    && outer.low !== ','
    && !/^(?:know|knew|ask|wonder|tell|told|asked|wondered|matter|like)/.test(outer.low)
  const first = words[FIRST]
  const sooner = is(first, 'as when')
    && told.length === 1
    && (before.tag === 'PRP' || isNoun(before))
    && !has(clause, first.low === 'as' ? 'that which who what ,' : 'that which who what , as')
  return later || sooner ? inPast(line, at + 1) : null
}

/** "He picks up the gun and walked to the window." */
const begun: Rule = (line, at) => {
  const { words } = line
  const who = words[at], verb = words[at + 1]
  if (!is(who, 'he she') || !isEdge(words[at - 1]) || who.spoken || verb.tag !== 'VBZ' || is(verb, LASTING)) return
  for (let place = at + 2; place < at + 12 && !isEdge(words[place]); place++) {
    const word = words[place], next = words[place + 1], after = words[place + 2]
    const told = next.tag === 'VBD' && !may(next, 'JJ NN VB') && next.low !== 'had' && !isNoun(after)
    if (word.low === 'and' && told) return mark(at + 1, at + 1, pastOf(line, verb), SAYS)
    if (tagged(word, 'VBD VBZ VBP VBN MD WP WDT WRB') || is(word, ', ; : — – - that and but because as than')) return
  }
  return null
}

/** Words that show that the present is meant. */
const NOW = set(`
  now today still nowadays currently ever always every usually often sometimes never this that who which what where how
  whatever whoever if whether there since because than as`)
/** Whether the first subject behind a place is one person or thing. */
function tellsOfOne(words: Word[], from: number): boolean {
  for (let place = from; !isEdge(words[place]); place++) {
    if (!tagged(words[place], 'VBD VBZ VBP')) continue
    const who = words[place - 1].tag.startsWith('RB') ? words[place - 2] : words[place - 1]
    return isNoun(who) ? tagged(who, 'NN NNP') : is(who, 'he she it')
  }
  return false
}

/** "She opened the window, leans out, and called his name." */
const slipped: Rule = (line, at) => {
  const { words } = line
  const outer = words[at - 2], before = words[at - 1], verb = words[at], next = words[at + 1]
  const looksLikeNoun = verb.tag === 'NNS' && may(verb, 'VBZ') && tagged(next, 'DT PRP$ PRP') && before.low === 'and'
  if (verb.tag !== 'VBZ' && !looksLikeNoun || !isSmall(verb) || verb.spoken || is(verb, LASTING)) return
  if (!is(before, ', and then but') || isVerb(next) || isNoun(next) && next.tag !== 'NNP') return
  if (next.low === ',' && before.low === ',') return
  // ", and then goes", ", and goes"
  const joined = before.low === 'then' && is(outer, 'and ,') || before.low === 'and' && outer.low === ','
  const end = joined ? at - 2 : at - 1
  let from = end
  while (!is(words[from - 1], 'EDGE ; : . ! ? “ ” " ( ) — – -')) from--
  const clause = words.slice(from, end)
  if (has(clause, NOW) || clause.some(word => tagged(word, 'VBZ VBP MD'))) return
  return clause.some(({ tag }) => tag === 'VBD') && tellsOfOne(words, from) ? inPast(line, at) : null
}

/** "When I got home, my father is sitting at the table." */
const meanwhile: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], when = words[at], who = words[at + 1]
  if (!is(when, 'when as while before after until once') || when.spoken || !is(before, 'EDGE , and but')) return
  if (!is(who, SUBJECTS) && who.low !== 'it' && !tagged(who, 'DT PRP$ NNP')) return
  if (when.low === 'as' && who.low === 'we') return
  const comma = ahead(words, at + 1, ',')
  if (isEdge(words[comma]) || comma > at + 14) return
  const told = words.slice(at + 1, comma).filter(isFiniteVerb)
  if (told.length !== 1 || told[0].tag !== 'VBD') return
  const place = skip(words, comma + 1, 'DT PRP$ JJ NN NNS NNP PRP EX POS', comma + 7)
  const verb = words[place], next = words[place + 1]
  if (place === comma + 1 || !isPresent(verb) || !may(verb, 'VBZ VBP') || may(verb, 'VBD') || !isSmall(verb)) return
  if (has(words.slice(place), 'now today still always usually often never')) return
  if (is(verb, 'is are')) return next.tag === 'VBG' || is(next, 'already not gone in on at') ? inPast(line, place) : null
  return verb.tag === 'VBZ' && !is(verb, LASTING) ? inPast(line, place) : null
}

/** The word behind a time that is over and opens a sentence: "last night", "two days ago"; 0 where none does. */
function behindTime(words: Word[]): number {
  const day = words[FIRST], night = words[FIRST + 1], ago = words[FIRST + 2]
  if (day.low === 'yesterday') return is(night, 'morning evening afternoon') ? FIRST + 2 : FIRST + 1
  if (day.low === 'last') return is(night, SEASONS) ? FIRST + 2 : 0
  if (!tagged(day, 'DT CD') || ago.low !== 'ago') return 0
  return is(night, 'minute minutes hour hours day days week weeks month months year years') ? FIRST + 3 : 0
}
const SEASONS = set(`
  night week month year summer winter spring autumn fall monday tuesday wednesday thursday friday saturday sunday`)

/** "Yesterday he comes by the office", "last night she calls me" */
const yesterday: Rule = (line, at) => {
  const { words } = line
  const over = at === FIRST && !words[at].spoken ? behindTime(words) : 0
  if (!over) return
  const from = words[over].low === ',' ? over + 1 : over
  const who = words[from]
  const place = is(who, SUBJECTS) || who.low === 'it' || who.tag === 'NNP'
    ? from + 1
    : who.tag === 'PRP$' && isNoun(words[from + 1]) ? from + 2 : 0
  const verb = words[place]
  if (!place || !isPresent(verb) || may(verb, 'VBD') || !isSmall(verb) || ends(verb)) return
  if (is(verb, 'have has had do does think know believe guess suppose mean remember wonder')) return
  return inPast(line, place, SIMPLE_PAST)
}

/** "When I opened the door, she is gone", "I want to go, but I couldn't" */
const ALL_OF_IT = 'What happened stands in the past tense, all of it.'
/** "When I opened the door, she is gone" */
const mixed: Rule = (line, at) => {
  const { words } = line
  const comma = words[at], who = words[at + 1], verb = words[at + 2], next = words[at + 3]
  if (comma.low !== ',' || comma.spoken || !is(who, 'i he she we they it')) return
  const when = words[FIRST], first = words[FIRST + 1], opened = words[FIRST + 2]
  if (!is(when, 'when after before while') || !is(first, 'i he she we they it')) return
  if (opened.tag !== 'VBD' || may(opened, 'VBP') || words.slice(FIRST + 3, at).some(isFiniteVerb)) return
  if (!isPresent(verb) || may(verb, 'VBD') || verb.low.startsWith("'")) return
  if (/^ha/.test(verb.low) && next.tag === 'VBN') return
  if (is(verb, 'know knows think thinks guess suppose believe remember remembers mean hope seem seems')) return
  return inPast(line, at + 2, ALL_OF_IT)
}

/** "I want to go, but I couldn't" */
const wanted: Rule = (line, at) => {
  const { words } = line
  const comma = words[at], but = words[at + 1], who = words[at + 2], could = words[at + 3]
  if (comma.low !== ',' || comma.spoken || but.low !== 'but' || !is(could, 'could did was were had')) return
  const first = words[FIRST], want = words[FIRST + 1], to = words[FIRST + 2]
  if (!is(who, SUBJECTS) || first.low !== who.low || to.low !== 'to') return
  if (!is(want, 'want wants try tries need needs hope hopes have has like')) return
  return mark(FIRST + 1, FIRST + 1, pastOf(line, want), ALL_OF_IT)
}

const TELLING = set(`
  says asks looks goes comes takes smiles nods sits stands walks runs turns opens closes laughs gives puts starts begins
  leaves tells`)
/** "She looked at him and smile" */
const joined: Rule = (line, at) => {
  const { words } = line
  const and = words[at], verb = words[at + 1], next = words[at + 2]
  if (and.low !== 'and' || verb.spoken || !isSmall(verb) || next.low === 'and' || next.tag === 'VBN') return
  const told = verb.tag === 'VBZ' && is(verb, TELLING)
  const plain = may(verb, 'VBP') && (isPlainVerb(verb) || !may(verb, 'NN'))
  if (!told && !plain || may(verb, 'VBD VBN JJ RB') || is(verb, 'have has be')) return
  // The subject, then its verb, and no other one.
  const clause = words.slice(back(words, at - 1, '. ; : ! ? “ ” " , and') + 1, at)
  const place = clause.findIndex(({ tag }) => tag === 'VBD')
  if (place < 1) return
  const first = clause[0], main = clause[place]
  const noun = isDeterminer(first) && clause.slice(1, place).every(word => tagged(word, 'JJ NN NNS'))
  if (!noun && !is(first, 'i he she we they it nobody everybody everyone')) return
  if (clause.some(word => word !== main && (tagged(word, 'TO MD VB*') || word.low === 'to'))) return
  if (may(main, 'VBP')) return
  if (is(main, 'did had was were made let saw heard watched felt helped could would might should')) return
  return inForm(line, at + 1, line.form(verb, 'VBD'), ALL_OF_IT)
}

export const TALE = rules(
  ['ENGLISH_PAST', dropped, therefore, lately, suddenly, within, begun, slipped, meanwhile, yesterday, mixed, wanted, joined])
