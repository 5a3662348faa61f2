import { fitting, WITH_MANY, WITH_ONE } from '../reading/forms'
import { FIRST, type Line } from '../reading/line'
import { mark, rules, type Rule } from '../reading/marks'
import { AMOUNTS, MASS, SOMEONE } from '../reading/nouns'
import { manyNouns, oneNoun, phraseFrom, verbless } from '../reading/phrases'
import { subject, subjunctive } from '../reading/subjects'
import { back, ends, has, is, isDeterminer, isEdge, isNoun, isPlainVerb, isPresent, isSmall, isVerb, may, opens, set, skip, SOMEBODY, SUBJECTS, tagged } from '../reading/words'

// The verb goes with its subject in person and number: "He have", "the people who lives here".

/** The verb with the "n't" that hangs on it. */
const whole = ({ words }: Line, at: number, verb: string, says: string) =>
  words[at + 1].low === "n't" ? mark(at, at + 1, verb === 'am' ? 'am not' : `${verb}n't`, says) : mark(at, at, verb, says)

const SAYS = { one: 'The subject is one, and so must be the verb.', many: 'The subject is more than one, and so must be the verb.', I: 'This form of the verb does not go with “I”.' }
/** "one of the boys were", "each of them have", "neither of the men know" */
const single: Rule = (line, at) => {
  const { words } = line
  const [one, of, the] = [words[at], words[at + 1], words[at + 2]]
  if (!is(one, 'one each either neither') || of.low !== 'of' || !opens(words[at - 1]) || is(words[at - 1], 'and or')) return
  let place = at + 3
  if (!is(the, 'them us you these those') || isNoun(words[place])) {
    while (tagged(words[place], 'JJ JJR JJS CD NN VBN') && place < at + 7) place++
    if (words[place].tag !== 'NNS') return
    place++
  }
  const verb = words[place]
  if (!isPlainVerb(verb) && !is(verb, 'were are have do')) return
  if (one.low === 'either') return
  if (one.low === 'neither' && is(verb, 'were are have')) return
  if (may(verb, 'NN') && !isPlainVerb(verb)) return
  const right = fitting(line, verb, 'one')
  return right ? whole(line, place, right, SAYS.one) : null
}

/** "My father, who is a sailor, tell wonderful stories" */
const apart: Rule = (line, at) => {
  const { words } = line
  const [comma, verb] = [words[at], words[at + 1]]
  if (comma.low !== ',' || !tagged(verb, 'VB VBP VBZ VBD') || verb.spoken) return
  const place = back(words, at - 1, ', . ; : ! ? “ ” "')
  if (words[place].low !== ',') return
  if (!is(words[place + 1], 'who which whose with along together like including mostly especially such')) return
  const noun = words[place - 1]
  if (!isEdge(words[phraseFrom(words, place - 1) - 1])) return
  const number = manyNouns(noun) ? 'many' : oneNoun(noun) || noun.tag === 'NNP' && words[place - 2].tag !== 'DT' ? 'one' : null
  const right = number && fitting(line, verb, number)
  return right ? whole(line, at + 1, right, SAYS[number]) : null
}

/** "All of the money were gone" */
const amount: Rule = (line, at) => {
  const { words } = line
  const [all, of, the, noun, verb] = words.slice(at, at + 5)
  if (!is(all, 'all some most half much part') || of.low !== 'of' || !isDeterminer(the)) return
  if (!is(noun, MASS) || noun.tag !== 'NN' || !is(verb, 'are were have')) return
  return opens(words[at - 1]) ? whole(line, at + 4, WITH_ONE[verb.low], SAYS.one) : null
}

/** "Who want to go first?" */
const who: Rule = (line, at) => {
  const { words } = line
  const [who, verb] = [words[at], words[at + 1]]
  if (who.low !== 'who' || !isEdge(words[at - 1]) || !isPlainVerb(verb)) return
  if (is(verb, 'am are do') || words[at + 2].tag === 'PRP' || !has(words, '?')) return
  const right = fitting(line, verb, 'one')
  return right ? mark(at + 1, at + 1, right, SAYS.one) : null
}

/** "If I was you": so do people speak, but no narrator. */
const imagined: Rule = ({ words }, at) => {
  const [first, who, was, you] = words.slice(at, at + 4)
  if (first.low !== 'if' || who.low !== 'i' || was.low !== 'was' || you.low !== 'you') return
  if (was.spoken) return
  return { ...mark(at + 2, at + 2, 'were', 'Did you mean “were”?'), meant: true }
}

/** "Both of his parents is", "a lot of people was", "whoever have done it" */
const quantity: Rule = (line, at) => {
  const { words } = line
  const word = words[at]
  if (word.low === 'whoever' && is(words[at + 1], 'have are were do')) {
    return whole(line, at + 1, WITH_ONE[words[at + 1].low], SAYS.one)
  }
  if (words[at + 1].low !== 'of') return
  if (!(is(word, 'both some many most all several few lot lots') || word.tag === 'CD' && word.low !== 'one')) return
  let place = at + 2
  const lot = is(word, 'lot lots')
  if (is(words[place], 'the my your his her our their these those')) place++
  else if (!lot && !is(words[place], 'them us you')) return
  while (words[place].tag === 'JJ' || words[place].tag === 'NN' && words[place + 1].tag === 'NNS') place++
  const verb = words[place + 1]
  if (!manyNouns(words[place]) && !is(words[place], 'them us people') || !is(verb, 'is was has does') || verb.spoken) return
  const from = word.low === 'lot' ? at - 2 : at - 1
  if (!opens(words[from]) || words[from].tag === 'CC' || is(words[from], 'so how')) return
  return whole(line, place + 1, WITH_MANY[verb.low], SAYS.many)
}

/** "Here is the keys", "Inside was many people" */
const placed: Rule = (line, at) => {
  const { words } = line
  const [here, verb] = [words[at], words[at + 1]]
  if (!isEdge(words[at - 1])) return
  if (!is(here, 'here inside outside nearby below above behind upstairs downstairs')) return
  if (!is(verb, 'is was') || verb.spoken) return
  const place = skip(words, at + 2, 'DT PRP$ JJ CD', at + 6)
  if (!manyNouns(words[place]) || words[place].tag !== 'NNS') return
  if (is(words[place + 1], "and , ' ’")) return
  return whole(line, at + 1, WITH_MANY[verb.low], SAYS.many)
}

/** "The only thing I remember are the smell", "What worries me are the silence" */
const thing: Rule = (line, at) => {
  const { words } = line
  const verb = words[at]
  if (!is(verb, 'are were')) return
  const first = FIRST
  const clause = words.slice(first, at)
  const named = /^(?:the|my)$/.test(clause[0]?.low ?? '') && has(clause.slice(1, 3), 'thing reason problem part')
    && clause.filter(isVerb).length === 1 && clause.some(({ tag }) => tag === 'PRP')
  const what = clause[0]?.low === 'what' && clause.length === 3 && clause[1].tag === 'VBZ' && clause[2].tag === 'PRP'
  const next = words[at + 1]
  if (!(named || what) || next.tag !== 'DT') return
  if (!oneNoun(words[at + 2].tag === 'JJ' ? words[at + 3] : words[at + 2])) return
  return whole(line, at, WITH_ONE[verb.low], SAYS.one)
}

const SEVERAL = set(`
  many several two three four five six seven eight nine ten eleven twelve twenty thirty fifty hundred few various these those`)
/** "There is two men", "there were a man" */
const existing: Rule = (line, at) => {
  const { words } = line
  const [there, verb] = [words[at], words[at + 1]]
  if (there.low !== 'there' || !is(verb, 'is was are were has have') || verb.spoken && verb.low !== 'are') return
  let place = at + 2
  const been = /^ha/.test(verb.low)
  if (been && words[place].low !== 'been') return
  if (been) place++
  while (words[place].tag === 'RB' && !may(words[place], 'JJ DT CD') || is(words[place], "n't only")) place++
  const first = words[place]
  if (is(verb, 'are were have')) {
    // "If there were a way"
    if (!is(first, 'a an one another')) return
    if (verb.low === 'were' && is(words[at - 1], 'if though wish wished that suppose unless until till')) return
    let noun = place + 1
    while (tagged(words[noun], 'JJ RB VBN VBG') && !is(words[noun], 'few many hundred dozen')) noun++
    const after = words[noun + 1]
    return oneNoun(words[noun]) && !isNoun(after) && !is(after, 'and , or of -') && after.tag !== 'JJ'
      && !has(words.slice(noun, noun + 12), 'and') ? whole(line, at + 1, WITH_ONE[verb.low], SAYS.one) : null
  }
  if (first.low === 'a' && words[place + 1].low === 'lot' && words[place + 2].low === 'of') place += 3
  else if (is(first, 'lots plenty') && words[place + 1].low === 'of') place += 2
  else if (is(first, 'a an the that one nothing something more less enough about over almost')) return
  const from = place
  while (tagged(words[place], 'JJ JJR JJS CD DT VBN VBG PRP$ RB') && place < from + 5) place++
  // "There was ten minutes' work"
  if (!manyNouns(words[place]) && !(words[place].low === 'people') || is(words[place], AMOUNTS)) return
  if (words[place].low !== 'people' && place === from && !opens(words[at - 1])) return
  return is(words[from], SEVERAL) || tagged(words[from], 'JJ NNS CD DT')
    ? whole(line, at + 1, WITH_MANY[verb.low], SAYS.many)
    : null
}

/** "Is they", "does they", "do he", "where is my keys" */
const asked: Rule = (line, at) => {
  const { words } = line
  const [before, verb, who] = [words[at - 1], words[at], words[at + 1]]
  const open = isEdge(before) || tagged(before, 'WRB WP WDT') || is(before, ', " “ ‘ ; : — – and but so')
  if (!open || verb.spoken && !is(verb, 'are has have')) return
  const next = words[at + 2]
  if (is(before, ', : ; — –') && !has(words, '?')) return
  if (is(verb, 'is was does has')
    && is(who, 'they we you')
    && (before.tag !== 'WP'
      || before.low === 'what' && verb.low === 'does')) {
    return whole(line, at, WITH_MANY[verb.low], SAYS.many)
  }
  if (is(verb, 'are do have')
    && is(who, 'he she it')
    && !(verb.low === 'have' && who.low === 'it')
    && !(verb.low === 'do' && who.low === 'it')) {
    return whole(line, at, WITH_ONE[verb.low], SAYS.one)
  }
  if (is(verb, 'is was does has')
    && is(who, 'the my your his her our their these those')
    && (isEdge(before) || before.tag === 'WRB')) {
    const place = skip(words, at + 2, 'JJ', at + 4)
    const after = words[place + 1]
    if (!manyNouns(words[place])) return
    if (!(ends(after) || tagged(after, 'VBG JJ RB VB IN')) || is(after, "of '")) return
    return whole(line, at, WITH_MANY[verb.low], SAYS.many)
  }
  if (is(verb, 'are do')
    && is(who, 'the my your his her our their this that')
    && (isEdge(before) || before.tag === 'WRB')) {
    const place = next.tag === 'JJ' ? at + 3 : at + 2
    const after = words[place + 1]
    if (verb.low === 'are' && is(before, 'what where how who') && oneNoun(words[place]) && is(after, 'of ?')) {
      return whole(line, at, 'is', SAYS.one)
    }
    return oneNoun(words[place]) && tagged(after, 'VBG JJ RB VB IN') && (verb.low === 'are' || after.tag === 'VB')
      && has(line.words, '?') ? whole(line, at, WITH_ONE[verb.low], SAYS.one) : null
  }
  return null
}

/** "the people who lives here", "a man who have" */
const relative: Rule = (line, at) => {
  const { words } = line
  const [noun, who] = [words[at], words[at + 1]]
  const place = is(words[at + 2], 'always never often sometimes usually really only still also') ? at + 3 : at + 2
  const verb = words[place]
  const kind = words[at - 1].low === 'of' && is(words[at - 2], 'kind sort type')
  // "The man scarce lives who is"
  if (!is(who, 'who that which') || !tagged(verb, 'VB VBZ VBP VBD')) return
  if (words[at - 1].tag === 'RB' && may(noun, 'VBZ')) return
  if (verb.spoken && is(verb, 'was is')) return
  if (!kind
    && (is(words[at - 1], 'of and or in with for ,') || is(words[at - 2], 'of and') || is(words[at - 3], 'of and'))) return
  // "something about his voice that make": whatever the clause speaks of, it is as many.
  const outer = words[phraseFrom(words, at) - 2]
  if (who.low === 'who'
    && (noun.low === 'those' || manyNouns(noun) && !is(outer, SOMEONE))
    && (verb.tag === 'VBZ' || verb.low === 'was')) {
    const right = fitting(line, verb, 'many')
    return right ? whole(line, place, right, SAYS.many) : null
  }
  const deep = tagged(words[phraseFrom(words, at) - 1], 'IN TO')
  if (!kind
    && (words[phraseFrom(words, at) - 1].tag === 'CC'
      || deep
        && !(oneNoun(noun) && (oneNoun(outer) || is(outer, 'something everything anything nothing'))
          || manyNouns(noun) && manyNouns(outer)))) return
  if (who.low === 'which' && is(words[at + 3], 'the why how what a')) return
  if (manyNouns(noun)) {
    const right = fitting(line, verb, 'many')
    return right && verb.tag !== 'VB' && (verb.tag === 'VBZ' || verb.low === 'was')
      && !(who.low === 'that' && may(verb, 'NNS')) ? whole(line, place, right, SAYS.many) : null
  }
  if (who.low === 'which' || tagged(words[phraseFrom(words, at) - 1], 'IN CC')) return
  const theOne = noun.low === 'one' && words[at - 1].low === 'the'
  if (!theOne && !oneNoun(noun)) return
  if (who.low === 'that' && !theOne && !deep && !is(verb, 'have are were do')) return
  if (!kind && !tagged(words[at - 1], 'DT JJ PRP$')) return
  if (is(words[at - 1], 'only those these all some any no')) return
  const right = fitting(line, verb, 'one')
  if (!right) return
  if (!(verb.low !== 'were' || (!deep || oneNoun(outer)) && is(words[phraseFrom(words, at)], 'the a an'))) return
  return whole(line, place, right, SAYS.one)
}

/** A verb that looks like a second noun: "The dogs barks at everyone". Nothing else carries the clause. */
const hidden: Rule = (line, at) => {
  const { words } = line
  const [noun, verb, next] = [words[at - 1], words[at], words[at + 1]]
  if (verb.tag !== 'NNS' || !may(verb, 'VBZ')) return
  if (may(noun, 'VBZ') && !isDeterminer(words[at - 2])) return
  if (!manyNouns({ ...noun, tag: noun.tag === 'NN' && may(noun, 'NNS') ? 'NNS' : noun.tag })) return
  if (!(tagged(next, 'DT PRP PRP$ RB TO RP IN') && next.low !== 'of' || is(next, 'very too that every home'))) return
  if (next.low === 'and') return
  const from = phraseFrom(words, at - 1)
  if (!is(words[from - 1], ', that because EDGE')) return
  if (!tagged(words[from], 'DT PDT PRP$ JJ NNS CD') || !verbless(words, at)) return
  if (words[from - 1].low === ',' && words[at - 2].tag === 'CC') return
  const right = fitting(line, { ...verb, tag: 'VBZ' }, 'many')
  return right ? mark(at, at, right, SAYS.many) : null
}

/** "The man in the black coat look at his watch": a verb that looks like a noun, and nothing else carries the clause. */
const hiddenOne: Rule = (line, at) => {
  const { words } = line
  const [noun, verb, next] = [words[at - 1], words[at], words[at + 1]]
  const name = noun.tag === 'NNP' && may(noun, 'NNP') && isEdge(words[at - 2])
  if (name && verb.tag === 'NN' && may(verb, 'VBP') && !verb.spoken && tagged(next, 'DT PRP PRP$') && verbless(words, at)) {
    return mark(at, at, [line.form(verb, 'VBZ'), line.form(verb, 'VBD')], SAYS.one)
  }
  if (verb.tag !== 'NN' || !may(verb, 'VBP') || verb.spoken || !isSmall(verb)) return
  if (!(tagged(next, 'DT PRP PRP$ RB TO RP IN JJ') && next.low !== 'of'
    || next.low === 'and' && words[at + 2].tag === 'VBD')) return
  if (!oneNoun(noun)) return
  const from = phraseFrom(words, at - 1)
  const before = words[from - 1]
  const behind = is(before, 'in with on at from') && is(words[from - 2], SOMEONE)
  const head = behind ? from - 2 : at - 1
  const first = behind ? phraseFrom(words, head) : from
  const senses = is(verb, 'taste smell sound look feel') && next.tag === 'JJ'
  if (!is(words[head], SOMEONE)
    && !senses
    && !is(next, 'me him us them you it')
    && !isDeterminer(next)
    && !(next.tag === 'RP' && isDeterminer(words[at + 2]))) return
  if (!isDeterminer(words[first]) || !is(words[first - 1], 'EDGE , every')) return
  if (!verbless(words, at)) return
  const right = fitting(line, { ...verb, tag: 'VBP' }, 'one')
  return right ? mark(at, at, line.past ? [line.form(verb, 'VBD'), right] : [right, line.form(verb, 'VBD')], SAYS.one) : null
}

/** Words that can be verbs, but hardly are behind a pronoun. */
const SELDOM = set(`
  like own own well even long still best last further further near back right please do own bar save round down up so own
  outside less`)
const agreeing: Rule = (line, at) => {
  const { words } = line
  const verb = words[at]
  if (!may(verb, 'VBP VBZ VBD') || verb.low.startsWith("'") || !isSmall(verb)) return
  const who = subject(words, at)
  // "Seldom have I": the subject stands behind the verb.
  if (!who) return
  if (is(verb, 'have has had do does did is are was were am')
    && is(words[at + 1], SUBJECTS)
    && !is(words[who.head], SUBJECTS)) return
  const pronoun = words[who.head].tag === 'PRP'
    || who.number === 'I'
    || is(words[who.head], SOMEBODY) && !words.slice(who.head + 1, at).some(isNoun)
  // What can be nothing but a verb is one, whatever it looks like here.
  const sure = !may(verb, 'NN NNS JJ RB IN VBD VBN DT CC PRP') && verbless(words, at)
  const tense = sure
    || tagged(verb, 'VB VBP VBZ VBD')
    || is(verb, 'become come run overcome')
      && verb.tag === 'VBN'
      && !is(words[who.head], SOMEBODY)
      && words[at - 1].low !== 'just'
      && verbless(words, at)
  const next = words[at + 1]
  if (verb.spoken && pronoun && is(verb, 'was were do is has have are') && !is(verb, 'have has are')) return
  if (verb.low === 'use' && next.low === 'to' || is(words[at - 1], 'gonna wanna gotta')) return
  // "No coal means no bricks", "Three knocks means run", "Calls forth winds"
  if (is(verb, 'mean means') && who.number === 'many' && !is(words[who.head], SUBJECTS)) return
  if (who.number === 'many' && isEdge(words[who.from - 1]) && may(words[who.head], 'VBZ') && may(verb, 'NNS')) return
  // "a few diagnostics reveal", "A dozen eggs is a dozen reasons"
  if ((who.number === 'one' || is(verb, 'is was')) && is(words[who.from + 1], 'few couple dozen hundred thousand number')) return
  if (pronoun
    ? !tense && (is(verb, SELDOM) || may(verb, 'JJ RB IN CC DT PRP')) || is(verb, SELDOM) && !isPresent(verb)
    : !tense) return
  const right = fitting(line, verb, who.number)
  if (!right) return
  if (verb.spoken && pronoun && who.number !== 'one' && verb.low !== 'has') return
  if (who.number === 'I' && verb.low === 'were' && !isEdge(words[who.from - 1])) return
  if (verb.spoken && !pronoun && verb.low === 'do') return
  if (is(words[who.head], SOMEBODY) && is(words[who.from - 1], 'EDGE “ " and') && (verb.spoken || has(words, '?'))) return
  // "You fools", "Somebody give him a chair!"
  if (is(words[who.head], 'you we') && may(verb, 'NNS') && !verbless(words, at)) return
  if (is(words[who.head], 'somebody someone everybody everyone anybody anyone nobody noone')
    && is(words[who.from - 1], 'EDGE , . and but')
    && !(words[who.head].low.startsWith('no') && words[who.from - 1].low === ',')
    && !is(verb, 'have are were do know want need like love hate seem think believe understand agree')) return
  if (words[who.from].tag === 'CD' && is(verb, 'is was means makes equals')) return
  if (who.number === 'one') {
    // "It were better not to ask."
    if (verb.low === 'were' && is(next, 'as better best perhaps vain idle well')) return
    // "If he were", "as it were"
    if (verb.low === 'were'
      && pronoun
      && !is(words[who.from - 1], 'if as though whether lest that would were till until unless ere whenever')
      && !verb.spoken
      && !has(words.slice(0, at), 'if though wish wished than suppose whether')) {
      return whole(line, at, right, SAYS.one)
    }
    if (verb.low === 'were'
      && (pronoun
        || is(words[who.from - 1], 'if as though wish wished than unless lest ere till until that whenever would'))) {
      if (!pronoun || !is(words[who.head], SOMEBODY)) return
      if (is(words[who.from - 1], 'if as though wish wished')) return
      return whole(line, at, right, SAYS.one)
    }
    if (verb.low !== 'are' && subjunctive(words, who) || next.low === 'not' && !is(verb, 'do have are')) return
    // A compound such as "the dog walk", or two nouns in a row.
    if (!pronoun
      && !sure
      && !is(verb, 'are were have do')
      && (!tagged(verb, 'VB VBP VBN')
        || (verb.tag === 'VB' || may(verb, 'NN')) && !verbless(words, at)
        || may(verb, 'NN JJ') && (verb.tag === 'VB' || ends(next) || isVerb(next) || isNoun(next)))) return
    if (words[who.head].low === 'it' && !opens(words[who.from - 1]) && words[who.from - 2].low !== 'how') return
  } else if (!pronoun) {
    if (verb.tag === 'VBD' && verb.low !== 'was') return
    if (may(verb, 'NNS') && (ends(next) || isVerb(next) || next.tag === 'MD' || is(next, 'of and'))) return
    if (words[who.from - 1].low === 'what') return
    if (is(words[who.from], 'every each one a an') && !is(words[who.from + 1], 'few couple dozen hundred thousand')) return
  } else if (may(verb, 'NNS') && !tense) return
  const found = whole(line, at, right, SAYS[who.number])
  // "If she get another night's rest" is how it was written once.
  if (who.number === 'one'
    && verb.tag !== 'VBZ'
    && !is(verb, 'are am do')
    && is(words[who.from - 1], 'if lest though unless till until ere whether provided before except')) found.meant = true
  // "He come in" may be "comes" or "came".
  const past = who.number === 'one' && !WITH_ONE[verb.low] ? line.form(verb, 'VBD') : ''
  return past && past !== verb.low ? { ...found, offers: line.past ? [past, right] : [right, past] } : found
}

export const AGREEMENT = rules(['ENGLISH_AGREEMENT', single, apart, amount, who, imagined, quantity, placed, thing, existing, asked, relative, hidden, hiddenOne, agreeing])
