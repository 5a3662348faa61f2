import { bent, pastOnly, plainOf } from '../reading/forms'
import { mark, rules, type Rule } from '../reading/marks'
import { beforeAdverbs, pastAdverbs, verbless } from '../reading/phrases'
import { AUXILIARY, ends, has, is, isDeterminer, isEdge, isFiniteVerb, isNoun, isPlainVerb, isSmall, isVerb, may, opens, PERSONS, set, SUBJECTS, tagged } from '../reading/words'

// The form a verb has behind one that helps it, and behind "to": "He can goes", "she didn't went", "they have ate".

/** "I use to live here." */
const usedTo: Rule = ({ words }, at) => {
  const outer = words[at - 2], before = words[at - 1], use = words[at], to = words[at + 1], verb = words[at + 2]
  if (use.low !== 'use' || to.low !== 'to' || !may(verb, 'VB')) return
  // "the knife I use to cut bread": nothing is used to know or to be something.
  const being = is(verb, 'be do have know think love like hate live believe feel say want')
  if (being ? !is(before, SUBJECTS) && !is(before, 'there it you who always') : !is(before, SUBJECTS)) return
  if (!being && (!opens(outer) || is(outer, 'that what which how where who'))) return
  if (is(outer, "do does did n't not") || has(words, '?')) return
  return mark(at, at, 'used', 'What was so once “used to” be.')
}

/** "He didn't went", "does she likes", "did you saw" */
const behindDid: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], word = words[at]
  if (!is(word, 'do does did')) return
  const denied = is(words[at + 1], "n't not")
  let place = pastAdverbs(words, at + 1)
  const who = words[place]
  const asked = is(who, PERSONS)
  if (who.low === 'the' && words[place + 2].tag === 'NNS') return
  // "No I didn't I hung up"
  if (asked && is(before, SUBJECTS)) return
  if (asked) {
    // "as if whoever did it had been running"
    if (is(before, 'who that which') || is(before, 'whoever whatever what') && is(who, 'it you')) return
    if (!denied && !tagged(before, 'EDGE WRB WP CC WDT , `` :') && !is(before, '" “ ‘ ,')) return
    place = pastAdverbs(words, place + 1)
  } else if (isDeterminer(who) && (isEdge(before) || before.tag === 'WRB') && isNoun(words[place + 1]) && has(words, '?')) {
    place += 2
  } else if (!denied) return
  // "The one who did not had a knife."
  if (denied && is(before, 'who that which what')) return
  const verb = words[place]
  if (!bent(verb) || !isSmall(verb) || verb.low.startsWith("'") || verb.tag === 'NNS') return
  if (!denied && !asked && (!isVerb(verb) || may(words[place + 1], 'VB'))) return
  if (verb.spoken && word.low === 'do' && denied && (verb.low === 'got' || may(verb, 'VBZ'))) return
  if (denied && is(verb, 'is was were are') || words[place - 1].low === ',') return
  return mark(place, place, plainOf(line, verb), `Behind “${word.text}” the verb stands in its plain form.`)
}

const MODAL = set("can could will would shall should may might must ca wo sha 'll cannot")
/** "He can goes", "she will went", "you should done" */
const behindModal: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], word = words[at]
  if (!is(word, MODAL) || isNoun(word)) return
  // "his will", "of their own free will"
  const noun = tagged(before, 'PRP$ POS') || is(before, 'the a my your his its our their own free at divine')
  if (noun && is(word, 'will might can')) return
  if (word.tag !== 'MD' && !tagged(before, 'PRP NNP WP EX')) return
  let place = pastAdverbs(words, at + 1)
  const subject = is(before, SUBJECTS) || before.low === 'you' || isNoun(before)
  const asked = is(words[place], PERSONS) && !subject
  if (asked) place = pastAdverbs(words, place + 1)
  const verb = words[place]
  if (!bent(verb) || !isSmall(verb) || verb.low.startsWith("'")) return
  if (place === at + 1 && !verb.space && !word.low.startsWith("'")) return
  // "He must needs go", "Would I had never come", "his coerced will was"
  if (verb.low === 'needs' || asked && verb.low === 'had' || is(word, 'will might') && tagged(before, 'JJ VBN')) return
  if (verb.tag === 'NNS' && (!may(verb, 'VBZ') || !subject) || may(verb, 'NNS') && asked) return
  // "What he could was not enough": the clause ends on its modal.
  if (is(verb, 'is was were are has had made meant went came')
    && has(words.slice(at - 6, at), 'what whatever all as everything where than best who')) return
  const says = `Behind “${is(word, 'ca wo') ? `${word.text}n’t` : word.text}” the verb stands in its plain form.`
  const plain = plainOf(line, verb)
  if (!may(verb, 'VBN') || may(verb, 'VBZ') || !is(word, 'could should would must might may')) return mark(place, place, plain, says)
  // "You should done it": "have" may be missing as well.
  const perfect = `have ${verb.low}`
  return mark(place, place, may(verb, 'VBD') ? [plain, perfect] : [perfect, plain], says)
}

/** "must to go", "can to see" */
const needlessTo: Rule = ({ words }, at) => {
  const before = words[at - 1], verb = words[at], to = words[at + 1], next = words[at + 2]
  if (to.low !== 'to' || next.tag !== 'VB') return
  if (verb.low === 'rather' && is(before, "would 'd")) {
    return mark(at + 1, at + 2, next.low, 'Behind “would rather” the verb stands without “to”.')
  }
  if (!is(verb, MODAL) || verb.tag !== 'MD' || verb.low.startsWith("'")) return
  // "The will to live had left him."
  if (is(verb, 'will might') && !is(before, SUBJECTS)) return
  if (before.tag !== 'PRP' && !isNoun(before) || isNoun(words[at - 2])) return
  if (has(words.slice(at - 6, at), 'what whatever all as way everything best much things that')) return
  return mark(at + 1, at + 2, next.low, `Behind “${verb.text}” the verb stands without “to”.`)
}

/** Behind these "to" leads to a verb, and to nothing else. */
const WANTING = set(`
  want wants wanted try tries tried trying need needs needed decide decides decided have has had having like likes liked love
  loves loved going able hope hopes hoped plan plans planned 'd wanting begin begins began start starts started ought used
  order refuse refused refuses agree agreed agrees happy ready learn learned time way chance how me him her us them you it
  where what started forgot forget promise promised`)
/** Beginnings of verbs behind which "to" goes with somebody: "The man she talked to saw it." */
const TOWARDS = /^(?:sp[eo]|talk|listen|belong|wr[io]t|sen[dt]|g[ai]v|led|refer|come|came|went|go)/
/** Behind these and "to" stands a plain verb, and never one in "ing". */
const BEFORE_TO = set(`
  want wants wanted try tries tried need needs needed decide decides decided hope hopes hoped plan plans planned going able
  refuse refused agree agreed promise promised ought ready`)
/** "want to went", "to goes", "to bought" */
const behindTo: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], to = words[at], verb = words[at + 1], next = words[at + 2]
  if (to.low !== 'to' || !verb.space || !isSmall(verb)) return
  // "It like to killed her.", as the South says
  if (before.low === 'like' && is(words[at - 2], 'it he she that')) return
  // "The man we spoke to said nothing."
  if (words.slice(at - 4, at).some((word, no) =>
    (is(word, SUBJECTS) || is(word, 'you it')) && tagged(words[at - 5 + no], 'NN* WP WDT'))) return
  const plain = () => mark(at + 1, at + 1, plainOf(line, verb), 'Behind “to” the verb stands in its plain form.')
  const wanting = is(before, WANTING)
  // "to goes"
  if (may(verb, 'VBZ') && !may(verb, 'VB NN')) {
    if (!may(verb, 'NNS') && !is(verb, 'is rights')) return plain()
    if (wanting && verb.tag === 'VBZ' && (verb.low !== 'is' || /^(?:want|tr[iy])/.test(before.low))) return plain()
  }
  // "to went"
  if (pastOnly(verb)
    && !is(verb, 'was were had ground found')
    && !(is(verb, 'did saw') && TOWARDS.test(before.low))
    && !isVerb(next)) return plain()
  if (tagged(verb, 'VBD VBN') && bent(verb)) {
    if (wanting && may(verb, 'VBD') && !is(before, "'d has had it where what") && !isNoun(next)) return plain()
    // What "to" leads to may be "finished goods", but no "finished the work".
    if (!tagged(next, 'NN* JJ* CC CD')
      && next.low !== 'being'
      && !ends(next)
      && !is(verb, "is was were are had has did been 'd given ground")
      && !is(before, 'according due thanks relative prior subject similar compared as')) return plain()
  }
  // "to going"
  if (verb.tag !== 'VBG') return
  if (is(before, 'easy hard difficult important impossible necessary need needs')) return plain()
  return is(before, BEFORE_TO) && !may(verb, 'NN JJ') ? plain() : null
}

/** "have went", "had ate", "has finish" */
const behindHave: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], have = words[at]
  if (!is(have, "have has had having 've")) return
  let place = pastAdverbs(words, at + 1)
  const asked = is(words[place], PERSONS) && (isEdge(before) || before.tag === 'WRB')
  if (asked) place = pastAdverbs(words, place + 1)
  const verb = words[place], next = words[place + 1]
  if (!isSmall(verb) || !verb.space || is(verb, 'need forgot') || has(words.slice(at + 1, place), 'rather')) return
  const right = (form: string) =>
    form === verb.low ? null : mark(place, place, form, `Behind “${have.text}” the verb stands in its participle.`)
  // "have went"
  if (pastOnly(verb) && !is(verb, 'was were had') && !(verb.low === 'did' && is(next, "not n't"))) {
    // "The money she had went to him"
    const who = beforeAdverbs(words, at)
    const from = is(words[who], SUBJECTS) || words[who].tag === 'NNP' ? who - 1 : at - 1
    if (place === at + 1 && from < at - 1 && have.low === 'had' && isNoun(words[from]) && words[from - 1].low !== 'by') return
    const reported = words[from].low === 'that' && (isVerb(words[from - 1]) || is(words[from - 1], 'me him us them'))
    if (from < at - 1 && !reported && is(words[from], 'that all what everything which who nothing little much')) return
    return right(line.form(verb, 'VBN', 'VBD'))
  }
  // "have was"
  if (is(verb, 'was were')
    && (have.low !== 'had' || is(before, SUBJECTS) && !isNoun(words[at - 2]))
    && !ends(next)
    && !has(words.slice(place - 9, place), 'what whatever all that who which everything nothing thing anything those')) {
    return right('been')
  }
  if (verb.low === 'be') return have.low === 'having' ? null : right('been')
  // "has finish"
  if (!isNoun(verb) && !verb.low.endsWith('bid')
    && may(verb, 'VB')
    && !may(verb, 'VBN VBD NN JJ RB IN')
    && !verb.low.startsWith("'")
    && (!asked || have.low !== 'had' && has(words, '?'))
    && !is(verb, AUXILIARY)) return have.low === 'having' ? null : right(line.form(verb, 'VBN'))
  // "I have live in this street all my life."
  if (is(verb, 'live work walk wait stay move arrive happen look listen') && is(before, SUBJECTS) && opens(words[at - 2]) && next.tag === 'IN' && next.low !== 'of') return right(line.form(verb, 'VBN'))
  const sure = is(verb, 'visit study finish start watch change answer cook try plan love travel learn play help')
  return sure && is(before, SUBJECTS) && tagged(next, 'DT PRP PRP$ JJ NNP') ? right(line.form(verb, 'VBN')) : null
}

const STATES = set('agree want like know need think believe understand love hate')
/** "The house was build by him", "The letter was wrote in May" */
const passive: Rule = (line, at) => {
  const { words } = line
  const who = words[at - 1], be = words[at], verb = words[at + 1], next = words[at + 2]
  if (!is(be, BE)) return
  if (isNoun(who) && is(verb, 'wrote took gave stole ate tore threw chose drew drove knew shook spoke froze')) {
    return mark(at + 1, at + 1, line.form(verb, 'VBN', 'VBD'), `Behind “${be.text}” no past form can stand.`)
  }
  if (!isNoun(who) && !tagged(who, 'PRP MD')) return
  const broke = verb.low === 'broke' && who.tag !== 'PRP' && next.low !== '.'
  if (!is(verb, MADE) && !broke || !is(next, 'in by from to into for at with today yesterday .')) return
  // "All he did was build houses", "What I want is find it"
  if (is(who, 'what all thing is best do')) return
  if (has(words.slice(0, at), 'what all thing way job task idea plan best do did goal aim duty choice option')) return
  return mark(at + 1, at + 1, line.form(verb, 'VBN', broke ? 'VBD' : 'VB'),
    `Behind “${be.text}” the verb stands in its participle.`)
}
const BE = set("am is are was were be been 'm 're")
/** What is done to a thing. */
const MADE = set(`
  build send lend spend break choose write take give make steal eat speak hide lose find keep teach catch sell tell`)

/** "He is go", "they are play", "I am agree" */
const behindBe: Rule = (line, at) => {
  const { words } = line
  const who = words[at - 1], be = words[at]
  if (!is(be, BE) || is(be, 'be been')) return
  if (!is(who, SUBJECTS) || !opens(words[at - 2]) && words[at - 2].tag !== 'RB') return
  const place = pastAdverbs(words, at + 1)
  const verb = words[place], next = words[place + 1]
  if (!isSmall(verb) || !verb.space) return
  // "What she was instead was tired", "Where we were was anybody's guess"
  if (is(verb, 'was were did') && is(words[at - 2], 'what where who how all that whatever wherever whoever')) return
  if (pastOnly(verb) && !is(verb, 'had beset broke')) {
    const right = is(verb, 'went came') ? `${plainOf(line, verb)}ing` : line.form(verb, 'VBN', 'VBD')
    return mark(place, place, right, `Behind “${be.text}” no past form can stand.`)
  }
  const object = tagged(next, 'DT PRP PRP$ TO IN RB')
  const busy = is(verb, 'play work walk talk study dance travel sleep visit cook swim watch wait') && object && next.low !== 'of'
  if (!isPlainVerb(verb) && !busy) return
  if (!may(verb, 'VB') || may(verb, 'VBN VBD JJ RB IN') || is(verb, 'be do have beset')) return
  if (is(verb, STATES)) {
    if (place > at + 1) return
    const right = who.low === 'i' || is(be, "are were 're") ? verb.low : line.form(verb, 'VBZ')
    return mark(at, place, right, `“${verb.text}” needs no “${be.text}”.`)
  }
  if (may(verb, 'NN') && !object) return
  return mark(place, place, line.form(verb, 'VBG'), `Behind “${be.text}” the verb ends in “ing”.`)
}

/** "I going home", "they playing outside" */
const beless: Rule = ({ words }, at) => {
  const before = words[at - 1], who = words[at], next = words[at + 1]
  if (!is(who, 'i he she we they it') || who.spoken || !next.space) return
  if (!is(before, 'EDGE and but because so when if that think know said says hope')) return
  const place = pastAdverbs(words, at + 1)
  const verb = words[place]
  if (verb.tag !== 'VBG' || !isSmall(verb) || is(verb, 'being having seeing notwithstanding')) return
  if (may(verb, 'NN') && !is(verb, 'going raining snowing') && !isEdge(before)) return
  // "They having left, we went": what stands without a verb of its own leans on another.
  if (is(before, 'and but so that') && !verbless(words, place)) return
  for (let step = place + 1; !isEdge(words[step]); step++) {
    if (words[step].low === ',') return
    if (isFiniteVerb(words[step]) && !tagged(words[step - 1], 'IN WRB WP WDT PRP')) return
  }
  const be = who.low === 'i' ? ['am', 'was'] : is(who, 'we they') ? ['are', 'were'] : ['is', 'was']
  return mark(at, at, be.map(be => `${who.text} ${be}`), 'Here a form of “be” is missing.')
}

export const HELPERS = rules(
  ['ENGLISH_USED_TO', usedTo],
  ['DID_PAST', behindDid],
  ['ENGLISH_MODAL', behindModal, needlessTo],
  ['ENGLISH_INFINITIVE', behindTo],
  ['ENGLISH_PERFECT', behindHave],
  ['ENGLISH_BE', passive, behindBe, beless],
)
