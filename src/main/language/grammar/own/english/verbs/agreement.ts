import { fitting, WITH_MANY, WITH_ONE } from '../reading/forms'
import { FIRST, type Line } from '../reading/line'
import { mark, rules, type Mark, type Rule } from '../reading/marks'
import { AMOUNTS, MASS, SOMEONE } from '../reading/nouns'
import { manyNouns, oneNoun, phraseFrom, verbless } from '../reading/phrases'
import { subject, subjunctive, type Number, type Subject } from '../reading/subjects'
import { back, ends, has, is, isDeterminer, isEdge, isNoun, isPlainVerb, isPresent, isSmall, isVerb, may, opens, set, skip, SOMEBODY, SUBJECTS, tagged, type Word } from '../reading/words'

// The verb goes with its subject in person and number: "He have", "the people who lives here".

/** The verb in another number, with the "n't" that hangs on it. */
function whole({ words }: Line, at: number, verb: string, says: string): Mark {
  if (words[at + 1].low !== "n't") return mark(at, at, verb, says)
  return mark(at, at + 1, verb === 'am' ? 'am not' : `${verb}n't`, says)
}
/** A verb that must go with one or with many; null where it does. */
function turned(line: Line, at: number, number: Number): Mark | null {
  const right = fitting(line, line.words[at], number)
  return right ? whole(line, at, right, SAYS[number]) : null
}

/** A plain verb that goes with one: in a tale it may stand for the past as well. */
function alone(line: Line, at: number): Mark | null {
  const verb = line.words[at]
  const right = fitting(line, verb, 'one')
  if (!right || WITH_ONE[verb.low]) return right ? whole(line, at, right, SAYS.one) : null
  const past = line.form(verb, 'VBD')
  return mark(at, at, line.past ? [past, right] : [right, past], SAYS.one)
}

const SAYS = {
  one: 'The subject is one, and so must be the verb.',
  many: 'The subject is more than one, and so must be the verb.',
  I: 'This form of the verb does not go with “I”.',
}
/** "one of the boys were", "each of them have", "neither of the men know" */
const single: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], one = words[at], of = words[at + 1], the = words[at + 2]
  const either = one.low === 'either' && !one.spoken && !is(before, 'if whether') && !has(words, '?')
  if (!either && !is(one, 'one each neither') || of.low !== 'of' || !opens(before) || is(before, 'and or')) return
  let place = at + 3
  if (!is(the, 'them us you these those') || isNoun(words[place])) {
    place = skip(words, place, 'JJ JJR JJS CD NN VBN', at + 7)
    if (words[place++].tag !== 'NNS') return
  }
  if (is(words[place], 'ever never always really')) place++
  const verb = words[place]
  if (!isPlainVerb(verb) && (!is(verb, 'were are have do') || may(verb, 'NN'))) return
  // "the stems, each of them hollow"
  if (may(verb, 'JJ')) return
  return is(one, 'neither either') && is(verb, 'were are have') ? null : alone(line, place)
}

/** "Everybody in the village know", "Nobody ever ask me" */
const everybody: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], who = words[at], of = words[at + 1]
  if (!is(who, 'everybody everyone somebody someone nobody anybody anyone') || who.spoken || !opens(before)) return
  let place = at + 1
  if (is(of, 'in on at from around')) {
    // Up to a word that can be nothing but a verb, whatever it looks like here
    for (place += 1; place < at + 6 && may(words[place], 'DT PRP$ JJ NN NNS'); place++);
    if (place < at + 3 || !isNoun(words[place - 1])) return
  } else if (is(of, 'ever else')) place++
  else return
  const verb = words[place], next = words[place + 1]
  if (!may(verb, 'VBP') || may(verb, 'VBD') || !isSmall(verb) || is(verb, 'are were have do')) return
  if (!tagged(next, 'NNP DT PRP PRP$ WP WRB IN TO RB') && !isEdge(next) && !is(next, 'what that .')) return
  if (may(verb, 'NN') && !is(verb, 'know love like hate want need speak talk ask work') || next.low === 'of') return
  return alone(line, place)
}

/** "My father, who is a sailor, tell wonderful stories" */
const apart: Rule = (line, at) => {
  const { words } = line
  const comma = words[at], verb = words[at + 1]
  if (comma.low !== ',' || !tagged(verb, 'VB VBP VBZ VBD') || verb.spoken) return
  const place = back(words, at - 1, ', . ; : ! ? “ ” "')
  const the = words[place - 2], noun = words[place - 1], opening = words[place], inside = words[place + 1]
  if (opening.low !== ',' || !isEdge(words[phraseFrom(words, place - 1) - 1])) return
  if (!is(inside, 'who which whose with along together like including mostly especially such')) return
  if (manyNouns(noun)) return turned(line, at + 1, 'many')
  return oneNoun(noun) || noun.tag === 'NNP' && the.tag !== 'DT' ? turned(line, at + 1, 'one') : null
}

/** "All of the money were gone" */
const amount: Rule = (line, at) => {
  const { words } = line
  const all = words[at], of = words[at + 1], the = words[at + 2], noun = words[at + 3], verb = words[at + 4]
  if (!is(all, 'all some most half much part') || of.low !== 'of' || !isDeterminer(the)) return
  if (!is(noun, MASS) || noun.tag !== 'NN' || !is(verb, 'are were have')) return
  return opens(words[at - 1]) ? whole(line, at + 4, WITH_ONE[verb.low], SAYS.one) : null
}

/** "Who want to go first?" */
const who: Rule = (line, at) => {
  const { words } = line
  const who = words[at], verb = words[at + 1], next = words[at + 2]
  if (who.low !== 'who' || at !== FIRST || !isPlainVerb(verb) || !has(words, '?')) return
  return is(verb, 'am are do') || next.tag === 'PRP' ? null : turned(line, at + 1, 'one')
}

/** "If I was you": so do people speak, but no narrator. */
const imagined: Rule = ({ words }, at) => {
  const first = words[at], who = words[at + 1], was = words[at + 2], you = words[at + 3]
  if (first.low !== 'if' || who.low !== 'i' || was.low !== 'was' || you.low !== 'you' || was.spoken) return
  return { ...mark(at + 2, at + 2, 'were', 'Did you mean “were”?'), meant: true }
}

/** "Whoever have done it" */
const whoever: Rule = (line, at) => {
  const who = line.words[at], verb = line.words[at + 1]
  return who.low === 'whoever' && is(verb, 'have are were do') ? whole(line, at + 1, WITH_ONE[verb.low], SAYS.one) : null
}

/** "Both of his parents is", "a lot of people was" */
const quantity: Rule = (line, at) => {
  const { words } = line
  const word = words[at], of = words[at + 1], the = words[at + 2]
  if (of.low !== 'of') return
  const lot = is(word, 'lot lots')
  const count = word.tag === 'CD' && word.low !== 'one'
  if (!lot && !count && !is(word, 'both some many most all several few')) return
  const owned = is(the, 'the my your his her our their these those')
  if (!owned && !lot && !is(the, 'them us you')) return
  let place = owned ? at + 3 : at + 2
  while (words[place].tag === 'JJ' || words[place].tag === 'NN' && words[place + 1].tag === 'NNS') place++
  const noun = words[place], verb = words[place + 1]
  if (!manyNouns(noun) && !is(noun, 'them us people') || !is(verb, 'is was has does') || verb.spoken) return
  const before = words[word.low === 'lot' ? at - 2 : at - 1]
  if (!opens(before) || before.tag === 'CC' || is(before, 'so how')) return
  return whole(line, place + 1, WITH_MANY[verb.low], SAYS.many)
}

/** "Here is the keys", "Inside was many people" */
const placed: Rule = (line, at) => {
  const { words } = line
  const here = words[at], verb = words[at + 1]
  if (at !== FIRST || !is(here, 'here inside outside nearby below above behind upstairs downstairs')) return
  if (!is(verb, 'is was') || verb.spoken) return
  const place = skip(words, at + 2, 'DT PRP$ JJ CD', at + 6)
  const noun = words[place], next = words[place + 1]
  if (!manyNouns(noun) || noun.tag !== 'NNS' || is(next, "and , ' ’")) return
  return whole(line, at + 1, WITH_MANY[verb.low], SAYS.many)
}

/** "The only thing I remember are the smell", "What worries me are the silence" */
const thing: Rule = (line, at) => {
  const { words } = line
  const verb = words[at], next = words[at + 1], after = words[at + 2]
  if (!is(verb, 'are were') || next.tag !== 'DT' || !oneNoun(after.tag === 'JJ' ? words[at + 3] : after)) return
  const clause = words.slice(FIRST, at)
  const [first, second, third] = clause
  const what = clause.length === 3 && (first.low === 'what' && second.tag === 'VBZ' && third.tag === 'PRP'
    || first.low === 'all' && second.tag === 'PRP' && isVerb(third) && is(next, 'a an'))
  const named = clause.length > 0
    && is(first, 'the my')
    && has(clause.slice(1, 3), 'thing reason problem part')
    && clause.filter(isVerb).length === 1
    && clause.some(({ tag }) => tag === 'PRP')
  return what || named ? whole(line, at, WITH_ONE[verb.low], SAYS.one) : null
}

const SEVERAL = set(`
  many several two three four five six seven eight nine ten eleven twelve twenty thirty fifty hundred few various these those`)
/** "There were a man" */
const existingOne: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], there = words[at], verb = words[at + 1]
  if (there.low !== 'there' || !is(verb, 'are were have') || verb.spoken && verb.low !== 'are') return
  // "If there were a way"
  if (verb.low === 'were' && is(before, 'if though wish wished that suppose unless until till')) return
  const from = existent(words, at + 1)
  if (!from || !is(words[from], 'a an one another')) return
  let place = from + 1
  while (tagged(words[place], 'JJ RB VBN VBG') && !is(words[place], 'few many hundred dozen')) place++
  const noun = words[place], next = words[place + 1]
  if (!oneNoun(noun) || isNoun(next) || next.tag === 'JJ' || is(next, ', or of -')) return
  return has(words.slice(place, place + 12), 'and') ? null : whole(line, at + 1, WITH_ONE[verb.low], SAYS.one)
}

/** "There is two men" */
const existing: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], there = words[at], verb = words[at + 1]
  if (there.low !== 'there' || !is(verb, 'is was has') || verb.spoken) return
  let from = existent(words, at + 1)
  if (!from) return
  const first = words[from], second = words[from + 1], third = words[from + 2]
  if (first.low === 'a' && second.low === 'lot' && third.low === 'of') from += 3
  else if (is(first, 'lots plenty') && second.low === 'of') from += 2
  else if (is(first, 'a an the that one nothing something more less enough about over almost')) return
  const place = skip(words, from, 'JJ JJR JJS CD DT VBN VBG PRP$ RB', from + 5)
  const noun = words[place]
  // "There was ten minutes' work"
  if (is(noun, AMOUNTS)) return
  if (noun.low !== 'people' && (!manyNouns(noun) || place === from && !opens(before))) return
  const several = is(words[from], SEVERAL) || tagged(words[from], 'JJ NNS CD DT')
  return several ? whole(line, at + 1, WITH_MANY[verb.low], SAYS.many) : null
}

/** Where begins what there is, behind a verb and its adverbs; 0 behind "there has" without "been". */
function existent(words: Word[], at: number): number {
  let place = at + 1
  if (is(words[at], 'has have') && words[place++].low !== 'been') return 0
  while (words[place].tag === 'RB' && !may(words[place], 'JJ DT CD') || is(words[place], "n't only")) place++
  return place
}

/** "Is they", "does they", "do he", "where is my keys" */
const asked: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], verb = words[at], who = words[at + 1]
  const question = has(words, '?')
  if (verb.spoken && !is(verb, 'are has have') || is(before, ', : ; — –') && !question) return
  const opening = isEdge(before) || before.tag === 'WRB' || before.low === 'what' && verb.low === 'do' && isEdge(words[at - 2])
  if (!opening && !tagged(before, 'WP WDT') && !is(before, ', " “ ‘ ; : — – and but so')) return
  const one = () => whole(line, at, WITH_ONE[verb.low], SAYS.one)
  const many = () => whole(line, at, WITH_MANY[verb.low], SAYS.many)
  if (is(verb, 'is was does has') && is(who, 'they we you')) {
    return before.tag !== 'WP' || before.low === 'what' && verb.low === 'does' ? many() : null
  }
  if (is(verb, 'are do have') && is(who, 'he she') || verb.low === 'are' && who.low === 'it') return one()
  if (!opening) return
  if (is(verb, 'is was does has') && is(who, 'the my your his her our their these those')) {
    const place = skip(words, at + 2, 'JJ', at + 4)
    const next = words[place + 1]
    const over = ends(next) || tagged(next, 'VBG JJ RB VB IN')
    return manyNouns(words[place]) && over && !is(next, "of '") ? many() : null
  }
  if (is(verb, 'are do') && is(who, 'the my your his her our their this that')) {
    const place = words[at + 2].tag === 'JJ' ? at + 3 : at + 2
    const next = words[place + 1]
    if (!oneNoun(words[place])) return
    if (verb.low === 'are' && is(before, 'what where how who') && is(next, 'of ?')) return one()
    return question && (next.tag === 'VB' || verb.low === 'are' && tagged(next, 'VBG JJ RB IN')) ? one() : null
  }
  return null
}

/** "the people who lives here", "a man who have" */
const relative: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], noun = words[at], who = words[at + 1]
  const place = is(words[at + 2], 'always never often sometimes usually really only still also') ? at + 3 : at + 2
  const verb = words[place]
  if (!is(who, 'who that which') || !tagged(verb, 'VB VBZ VBP VBD') || verb.spoken && is(verb, 'was is')) return
  // "The man scarce lives who is"
  if (before.tag === 'RB' && may(noun, 'VBZ')) return
  const kind = before.low === 'of' && is(words[at - 2], 'kind sort type')
  if (!kind && (is(before, 'of and or in with for ,') || is(words[at - 2], 'of and') || is(words[at - 3], 'of and'))) return
  const from = phraseFrom(words, at)
  const outer = words[from - 2], edge = words[from - 1]
  const bentToOne = verb.tag === 'VBZ' || verb.low === 'was'
  if (who.low === 'who' && bentToOne && (noun.low === 'those' || manyNouns(noun) && !is(outer, SOMEONE))) {
    return turned(line, place, 'many')
  }
  // "something about his voice that make": whatever the clause speaks of, it is as many.
  const deep = tagged(edge, 'IN TO')
  const bothOne = oneNoun(noun) && (oneNoun(outer) || is(outer, 'something everything anything nothing'))
  const bothMany = manyNouns(noun) && manyNouns(outer)
  if (!kind && (edge.tag === 'CC' || deep && !bothOne && !bothMany)) return
  if (who.low === 'which' && is(words[at + 3], 'the why how what a')) return
  if (manyNouns(noun)) return bentToOne && !(who.low === 'that' && may(verb, 'NNS')) ? turned(line, place, 'many') : null
  if (who.low === 'which' || tagged(edge, 'IN CC')) return
  const theOne = noun.low === 'one' && before.low === 'the'
  if (!theOne && !oneNoun(noun)) return
  if (who.low === 'that' && !theOne && !deep && !is(verb, 'have are were do')) return
  if (!kind && !tagged(before, 'DT JJ PRP$') || is(before, 'only those these all some any no')) return
  const wished = verb.low === 'were' && (deep && !oneNoun(outer) || !is(words[from], 'the a an'))
  return wished ? null : turned(line, place, 'one')
}

/** A verb that looks like a second noun: "The dogs barks at everyone". Nothing else carries the clause. */
const hidden: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 2], noun = words[at - 1], verb = words[at], next = words[at + 1]
  // "Water that freezes expands"
  if (is(before, 'that which who') && may(noun, 'VBZ')) return
  if (verb.tag !== 'NNS' || !may(verb, 'VBZ') || may(noun, 'VBZ') && !isDeterminer(before)) return
  if (!manyNouns(noun.tag === 'NN' && may(noun, 'NNS') ? { ...noun, tag: 'NNS' } : noun)) return
  const object = tagged(next, 'DT PRP PRP$ RB TO RP IN') && !is(next, 'of and')
  if (!object && !is(next, 'very too that every home')) return
  const from = phraseFrom(words, at - 1)
  const edge = words[from - 1]
  if (!is(edge, ', that because EDGE') || edge.low === ',' && before.tag === 'CC') return
  if (!tagged(words[from], 'DT PDT PRP$ JJ NNS CD') || !verbless(words, at)) return
  return turned(line, at, 'many')
}

/** "The man in the black coat look at his watch": a verb that looks like a noun, and nothing else carries the clause. */
const hiddenOne: Rule = (line, at) => {
  const { words } = line
  const outer = words[at - 2], noun = words[at - 1], verb = words[at], next = words[at + 1], after = words[at + 2]
  if (verb.tag !== 'NN' || !may(verb, 'VBP') || verb.spoken) return
  const name = noun.tag === 'NNP' && may(noun, 'NNP') && isEdge(outer)
  if (name && tagged(next, 'DT PRP PRP$') && verbless(words, at)) {
    return mark(at, at, [line.form(verb, 'VBZ'), line.form(verb, 'VBD')], SAYS.one)
  }
  if (!isSmall(verb) || !oneNoun(noun)) return
  const object = tagged(next, 'DT PRP PRP$ RB TO RP IN JJ') && next.low !== 'of'
  if (!object && !(next.low === 'and' && after.tag === 'VBD')) return
  let head = at - 1
  let from = phraseFrom(words, head)
  if (is(words[from - 1], 'in with on at from') && is(words[from - 2], SOMEONE)) {
    head = from - 2
    from = phraseFrom(words, head)
  }
  const senses = is(verb, 'taste smell sound look feel') && next.tag === 'JJ'
  const takes = is(next, 'me him us them you it') || isDeterminer(next) || next.tag === 'RP' && isDeterminer(after)
  if (!is(words[head], SOMEONE) && !senses && !takes) return
  if (!isDeterminer(words[from]) || !is(words[from - 1], 'EDGE , every') || !verbless(words, at)) return
  const right = fitting(line, verb, 'one')
  const past = line.form(verb, 'VBD')
  return right ? mark(at, at, line.past ? [past, right] : [right, past], SAYS.one) : null
}

/** Words that can be verbs, but hardly are behind a pronoun. */
const SELDOM = set(`
  like own own well even long still best last further further near back right please do own bar save round down up so own
  outside less`)
/** "He have no money", "The box of chocolates were empty" */
const agreeing: Rule = (line, at) => {
  const { words } = line
  const verb = words[at], next = words[at + 1]
  if (!may(verb, 'VBP VBZ VBD') || verb.low.startsWith("'") || !isSmall(verb)) return
  const who = subject(words, at)
  if (!who) return
  const before = words[who.from - 1], first = words[who.from], head = words[who.head]
  const one = who.number === 'one', somebody = is(head, SOMEBODY)
  // "Seldom have I": the subject stands behind the verb.
  if (is(next, SUBJECTS) && !is(head, SUBJECTS) && is(verb, 'have has had do does did is are was were am')) return
  const pronoun = head.tag === 'PRP' || who.number === 'I' || somebody && !words.slice(who.head + 1, at).some(isNoun)
  // What can be nothing but a verb is one, whatever it looks like here.
  const sure = !may(verb, 'NN NNS JJ RB IN VBD VBN DT CC PRP') && verbless(words, at)
  const come = verb.tag === 'VBN'
    && is(verb, 'become come run overcome')
    && !somebody
    && words[at - 1].low !== 'just'
    && verbless(words, at)
  const verbal = sure || come || tagged(verb, 'VB VBP VBZ VBD')
  if (!verbal && (!pronoun || is(verb, SELDOM) || may(verb, 'JJ RB IN CC DT PRP'))) return
  if (pronoun && is(verb, SELDOM) && !isPresent(verb)) return
  const right = fitting(line, verb, who.number)
  if (!right || spokenSo(verb, pronoun, one)) return
  if (verb.low === 'use' && next.low === 'to' || is(words[at - 1], 'gonna wanna gotta')) return
  // "No coal means no bricks", "Three knocks means run", "Calls forth winds"
  if (is(verb, 'mean means') && who.number === 'many' && !is(head, SUBJECTS)) return
  if (who.number === 'many' && isEdge(before) && may(head, 'VBZ') && may(verb, 'NNS')) return
  // "a few diagnostics reveal", "A dozen eggs is a dozen reasons"
  if ((one || is(verb, 'is was')) && is(words[who.from + 1], 'few couple dozen hundred thousand number')) return
  if (first.tag === 'CD' && is(verb, 'is was means makes equals')) return
  if (who.number === 'I' && verb.low === 'were' && !isEdge(before)) return
  // "You fools", "Somebody give him a chair!"
  if (is(head, 'you we') && may(verb, 'NNS') && !verbless(words, at)) return
  if (somebody && is(before, 'EDGE “ " and') && (verb.spoken || has(words, '?'))) return
  // "“He leave it to you?”": the helping verb is swallowed.
  if (one && pronoun && verb.spoken && is(before, 'EDGE “ " ‘') && has(words, '?') && !is(verb, 'have are were do')) return
  if (is(head, 'somebody someone everybody everyone anybody anyone nobody noone')
    && is(before, 'EDGE , . and but')
    && !(head.low.startsWith('no') && before.low === ',')
    && !is(verb, 'have are were do know want need like love hate seem think believe understand agree')) return
  if (one) {
    const imagined = verb.low === 'were' ? onlyImagined(words, at, who, pronoun) : null
    if (imagined) return
    if (imagined === false) return whole(line, at, right, SAYS.one)
    if (verb.low !== 'are' && subjunctive(words, who) || next.low === 'not' && !is(verb, 'do have are')) return
    // A compound such as "the dog walk", or two nouns in a row.
    if (!pronoun && !sure && !is(verb, 'are were have do')) {
      if (!tagged(verb, 'VB VBP VBN')) return
      if ((verb.tag === 'VB' || may(verb, 'NN')) && !verbless(words, at)) return
      if (may(verb, 'NN JJ') && next.tag !== 'PRP$' && (verb.tag === 'VB' || ends(next) || isVerb(next) || isNoun(next))) return
    }
    if (head.low === 'it' && !opens(before) && words[who.from - 2].low !== 'how') return
  } else if (pronoun) {
    if (may(verb, 'NNS') && !verbal) return
  } else {
    if (verb.tag === 'VBD' && verb.low !== 'was' || before.low === 'what') return
    if (may(verb, 'NNS') && (ends(next) || isVerb(next) || next.tag === 'MD' || is(next, 'of and'))) return
    if (is(first, 'every each one a an') && !is(words[who.from + 1], 'few couple dozen hundred thousand')) return
  }
  const found = whole(line, at, right, SAYS[who.number])
  if (!one) return found
  // "If she get another night's rest" is how it was written once.
  if (verb.tag !== 'VBZ'
    && !is(verb, 'are am do')
    && is(before, 'if lest though unless till until ere whether provided before except')) found.meant = true
  // "He come in" may be "comes" or "came".
  const past = WITH_ONE[verb.low] ? '' : line.form(verb, 'VBD')
  return past && past !== verb.low ? { ...found, offers: line.past ? [past, right] : [right, past] } : found
}

/** Whether people speak like this: "we was", "it do". */
const spokenSo = (verb: Word, pronoun: boolean, one: boolean): boolean =>
  verb.spoken && (pronoun ? is(verb, 'was were do is') || !one && verb.low !== 'has' : verb.low === 'do')

const SEEN = set('see saw seen know knew notice noticed found said thought realized realised felt heard told me him her us them')
/** Whether "were" tells of one what is only imagined: "If he were", "as it were"; null where that cannot be told. */
function onlyImagined(words: Word[], at: number, { from, head }: Subject, pronoun: boolean): boolean | null {
  const before = words[from - 1]
  // "It were better not to ask."
  if (is(words[at + 1], 'as better best perhaps vain idle well')) return true
  // "I could see that her hand were trembling"
  if (before.low === 'that' && !pronoun && is(words[from - 2], SEEN) && !has(words.slice(0, from), 'if wish wished would suppose')) return null
  if (!pronoun) return is(before, 'if as though wish wished than unless lest ere till until that whenever would') || null
  if (!is(before, 'if as though whether lest that would were till until unless ere whenever')
    && !words[at].spoken
    && !has(words.slice(0, at), 'if though wish wished than suppose whether')) return false
  return !is(words[head], SOMEBODY) || is(before, 'if as though wish wished')
}

export const AGREEMENT = rules(['ENGLISH_AGREEMENT',
  single, everybody, apart, amount, who, imagined, whoever, quantity, placed, thing, existingOne, existing, asked, relative,
  hidden, hiddenOne, agreeing,
])
