import { bent, pastOnly, plainOf } from '../reading/forms'
import { mark, rules, type Rule } from '../reading/marks'
import { beforeAdverbs, pastAdverbs, verbless } from '../reading/phrases'
import { AUXILIARY, ends, has, is, isDeterminer, isEdge, isFiniteVerb, isNoun, isPlainVerb, isSmall, isVerb, may, opens, set, SUBJECTS, tagged } from '../reading/words'

// The form a verb has behind one that helps it, and behind "to": "He can goes", "she didn't went", "they have ate".

const usedTo: Rule = (line, at) => {
  const { words } = line
  const [before, use, to, verb] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (use.low === 'use'
    && to.low === 'to'
    && may(verb, 'VB')
    && is(before, SUBJECTS)
    && opens(words[at - 2])
    && !is(words[at - 2], 'that what which how where who')) return mark(at, at, 'used', 'What was so once “used to” be.')
  return null
}

/** "He didn't went", "does she likes", "did you saw" */
const behindDid: Rule = (line, at) => {
  const { words } = line
  const [before, word] = [words[at - 1], words[at]]
  if (!is(word, 'do does did')) return
  const denied = is(words[at + 1], "n't not")
  let place = pastAdverbs(words, at + 1)
  const asked = is(words[place], 'i he she it we you they')
  // "as if whoever did it had been running"
  if (asked && is(before, 'who whoever whatever what that which') && is(words[place], 'it you')) return
  // "The one who did not had a knife."
  if (denied && is(before, 'who that which what')) return
  if (words[place].low === 'the' && words[place + 2].tag === 'NNS') return
  if (asked) {
    if (is(before, 'who that which')) return
    if (!tagged(before, 'EDGE WRB WP CC WDT , `` :') && !is(before, '" “ ‘ , EDGE') && !denied) return
    place = pastAdverbs(words, place + 1)
  } else if (isDeterminer(words[place]) && (isEdge(before) || before.tag === 'WRB') && isNoun(words[place + 1]) && has(words, '?')) place += 2
  else if (!denied) return
  const verb = words[place]
  if (!bent(verb) || !isSmall(verb) || verb.low.startsWith("'") || verb.tag === 'NNS') return
  if (!denied && !asked && (!isVerb(verb) || may(words[place + 1], 'VB'))) return
  if (verb.spoken && word.low === 'do' && denied && (verb.low === 'got' || may(verb, 'VBZ'))) return
  if (verb.tag === 'NNS' && words[place + 1].tag === 'VB') return
  if (denied && is(verb, 'is was were are has') && verb.low !== 'has' || words[place - 1].low === ',') return
  return mark(place, place, plainOf(line, verb), `Behind “${word.text}” the verb stands in its plain form.`)
}

const MODAL = set("can could will would shall should may might must ca wo sha 'll cannot")
/** "He can goes", "she will went", "you should done" */
const behindModal: Rule = (line, at) => {
  const { words } = line
  const [before, word] = [words[at - 1], words[at]]
  if (!is(word, MODAL) || isNoun(word)) return
  if ((tagged(before, 'PRP$ POS') || is(before, 'the a my your his its our their own free at divine'))
    && is(word, 'will might can')) return
  if (word.tag !== 'MD' && !tagged(before, 'PRP NNP WP EX')) return
  let place = pastAdverbs(words, at + 1)
  const asked = is(words[place], 'i he she it we you they') && !is(before, SUBJECTS) && !isNoun(before)
  if (asked) place = pastAdverbs(words, place + 1)
  const verb = words[place]
  if (!bent(verb) || !isSmall(verb) || verb.low.startsWith("'")) return
  if (place === at + 1 && !verb.space && !word.low.startsWith("'")) return
  // "He must needs go", "Would I had never come", "his coerced will was"
  if (verb.low === 'needs' || asked && verb.low === 'had' || is(word, 'will might') && tagged(before, 'JJ VBN')) return
  // "He did what he could found": what a relative clause ends on.
  if (verb.tag === 'NNS' && (!may(verb, 'VBZ') || !is(before, SUBJECTS) && !isNoun(before))) return
  if (is(verb, 'is was are were has had made meant went came')
    && has(words.slice(at - 6, at), 'what whatever all as everything where than best who')) return
  if (may(verb, 'NNS') && asked) return
  const says = `Behind “${word.text === 'ca' || word.text === 'wo' ? `${word.text}n’t` : word.text}” the verb stands in its plain form.`
  if (may(verb, 'VBN')
    && !may(verb, 'VBZ')
    && is(word, 'could should would must might may')) {
    return mark(place, place, may(verb, 'VBD') ? [plainOf(line, verb), `have ${verb.low}`] : [`have ${verb.low}`, plainOf(line, verb)], says)
  }
  return mark(place, place, plainOf(line, verb), says)
}

/** "must to go", "can to see" */
const needlessTo: Rule = ({ words }, at) => {
  const [verb, to, next] = [words[at], words[at + 1], words[at + 2]]
  if (verb.low === 'rather' && is(words[at - 1], "would 'd") && to.low === 'to' && next.tag === 'VB') {
    return mark(at + 1, at + 2, next.low, 'Behind “would rather” the verb stands without “to”.')
  }
  // "The will to live had left him."
  if (!is(verb, MODAL) || verb.tag !== 'MD') return
  if (is(verb, 'will might') && !is(words[at - 1], SUBJECTS)) return
  if (verb.low.startsWith("'") || to.low !== 'to' || next.tag !== 'VB') return
  if (words[at - 1].tag !== 'PRP' && !isNoun(words[at - 1])) return
  if (isNoun(words[at - 2])) return
  if (has(words.slice(at - 6, at), 'what whatever all as way everything best much things that')) return
  return mark(at + 1, at + 2, next.low, `Behind “${verb.text}” the verb stands without “to”.`)
}

const WANTING = set(`
  want wants wanted try tries tried trying need needs needed decide decides decided have has had having like likes liked love
  loves loved going able hope hopes hoped plan plans planned 'd wanting begin begins began start starts started ought used
  order refuse refused refuses agree agreed agrees happy ready learn learned time way chance how me him her us them you it
  where what started forgot forget promise promised`)
/** "want to went", "to goes", "to bought" */
const behindTo: Rule = (line, at) => {
  const { words } = line
  const [before, to, verb] = [words[at - 1], words[at], words[at + 1]]
  if (to.low !== 'to' || !verb.space || !isSmall(verb)) return
  // "The man we spoke to said nothing."
  if (words.slice(at - 4, at).some((word, no) => (is(word, SUBJECTS) || is(word, 'you it')) && tagged(words[at - 5 + no], 'NN NNS NNP NNPS WP WDT'))) return
  const says = 'Behind “to” the verb stands in its plain form.'
  const wanting = is(before, WANTING)
  if (may(verb, 'VBZ') && !may(verb, 'NNS VB NN') && !is(verb, 'is rights')
    || wanting
      && may(verb, 'VBZ')
      && !may(verb, 'VB NN')
      && verb.tag === 'VBZ'
      && (verb.low !== 'is' || /^(?:want|tr[iy])/.test(before.low))) {
    return mark(at + 1, at + 1, plainOf(line, verb), says)
  }
  if (pastOnly(verb)
      && !is(verb, 'was were had ground found')
      && !(is(verb, 'did saw')
        && /^(?:sp[eo]|talk|listen|belong|wr[io]t|sen[dt]|g[ai]v|led|refer|come|came|went|go)/.test(before.low))
      && !isVerb(words[at + 2])
    || wanting
      && bent(verb)
      && may(verb, 'VBD')
      && tagged(verb, 'VBD VBN')
      && !is(before, "'d has had it where what")
      && !isNoun(words[at + 2])) {
    return mark(at + 1, at + 1, plainOf(line, verb), says)
  }
  // What "to" leads to may be "finished goods", but no "finished the work".
  if (tagged(verb, 'VBD VBN')
    && bent(verb)
    && !tagged(words[at + 2], 'NN* JJ* CC* CD*')
    && words[at + 2].low !== 'being'
    && !ends(words[at + 2])
    && !is(verb, "is was were are had has did been 'd given ground")
    && !is(before, 'according due thanks relative prior subject similar compared as')) return mark(at + 1, at + 1, plainOf(line, verb), says)
  if (verb.tag === 'VBG'
    && is(before, 'easy hard difficult important impossible necessary need needs')) return mark(at + 1, at + 1, plainOf(line, verb), says)
  if (verb.tag === 'VBG'
    && !may(verb, 'NN JJ')
    && is(before, 'want wants wanted try tries tried need needs needed decide decides decided hope hopes hoped plan plans planned going able refuse refused agree agreed promise promised ought ready')) {
    return mark(at + 1, at + 1, plainOf(line, verb), says)
  }
  return null
}

/** "have went", "had ate", "has finish" */
const behindHave: Rule = (line, at) => {
  const { words } = line
  const [before, have] = [words[at - 1], words[at]]
  if (!is(have, "have has had having 've")) return
  let place = pastAdverbs(words, at + 1)
  const asked = is(words[place], 'i he she it we you they') && (isEdge(before) || before.tag === 'WRB')
  if (asked) place = pastAdverbs(words, place + 1)
  const verb = words[place]
  if (!isSmall(verb) || !verb.space || is(verb, 'need forgot') || has(words.slice(at + 1, place), 'rather')) return
  if (verb.low === 'be' && words[at + 1].low === 'rather') return
  const says = `Behind “${have.text}” the verb stands in its participle.`
  const participle = () => line.form(verb, 'VBN', pastOnly(verb) ? 'VBD' : 'VB')
  if (pastOnly(verb) && !is(verb, "was were had 'd") && (verb.low !== 'did' || !is(words[place + 1], "not n't"))) {
    // "The money she had went to him"
    const who = beforeAdverbs(words, at)
    const from = is(words[who], SUBJECTS) || words[who].tag === 'NNP' ? who - 1 : at - 1
    if (have.low === 'had' && isNoun(words[from]) && from < at - 1) return
    if (is(words[from], 'that all what everything which who nothing little much') && from < at - 1) return
    const form = participle()
    return form !== verb.low ? mark(place, place, form, says) : null
  }
  if (is(verb, 'was were')
    && (have.low !== 'had' || is(before, SUBJECTS) && !isNoun(words[at - 2]))
    && !ends(words[place + 1])
    && !has(words.slice(place - 9, place), 'what whatever all that who which everything nothing thing anything those')) {
    return mark(place, place, 'been', says)
  }
  if (isPlainVerb(verb)
    && may(verb, 'VB')
    && !may(verb, 'VBN VBD NN JJ RB IN')
    && !verb.low.startsWith("'")
    && (!asked || have.low !== 'had' && has(words, '?'))
    && !is(verb, AUXILIARY)
    && verb.low !== 'be') {
    const form = participle()
    return form !== verb.low && have.low !== 'having' ? mark(place, place, form, says) : null
  }
  if (is(verb, 'visit study finish start watch change answer cook try plan love travel learn play help')
    && is(before, SUBJECTS)
    && tagged(words[place + 1], 'DT PRP PRP$ JJ NNP')) return mark(place, place, participle(), says)
  if (verb.low === 'be' && have.low !== 'having') return mark(place, place, 'been', says)
  return null
}

const STATES = set('agree want like know need think believe understand love hate')
/** "He is go", "they are play", "I am agree" */
const behindBe: Rule = (line, at) => {
  const { words } = line
  const [who, be] = [words[at - 1], words[at]]
  if (!is(be, "am is are was were be been 'm 're")) return
  const after = words[at + 1]
  const built = /^(?:build|send|lend|spend|break|choose|write|take|give|make|steal|eat|speak|hide|lose|find|keep|teach|catch|sell|tell)$/
  if ((isNoun(who) || tagged(who, 'PRP MD'))
    && (built.test(after.low) || after.low === 'broke' && who.tag !== 'PRP' && words[at + 2].low !== '.')
    && is(words[at + 2], 'in by from to into for at with today yesterday .')
    && !is(who, 'what all thing is best do')
    && !has(words.slice(0, at), 'what all thing way job task idea plan best do did goal aim duty choice option')) {
    return mark(at + 1, at + 1, line.form(after, 'VBN', after.low === 'broke' ? 'VBD' : 'VB'), `Behind “${be.text}” the verb stands in its participle.`)
  }
  if (isNoun(who) && is(after, 'wrote took gave stole ate tore threw chose drew drove knew shook spoke froze')) {
    return mark(at + 1, at + 1, line.form(after, 'VBN', 'VBD'), `Behind “${be.text}” no past form can stand.`)
  }
  if (!is(who, SUBJECTS) || !opens(words[at - 2]) && words[at - 2].tag !== 'RB') return
  const place = pastAdverbs(words, at + 1)
  const verb = words[place]
  if (!isSmall(verb) || !verb.space || is(be, 'be ben bee been')) return
  if (pastOnly(verb) && !is(verb, 'had beset broke')) {
    const form = line.form(verb, 'VBN', 'VBD')
    return mark(place, place, is(verb, 'went came') ? [plainOf(line, verb) + 'ing'] : [form], `Behind “${be.text}” no past form can stand.`)
  }
  const busy = is(verb, 'play work walk talk study dance travel sleep visit cook swim watch wait')
    && tagged(words[place + 1], 'DT PRP PRP$ TO IN RB')
    && words[place + 1].low !== 'of'
  if (!isPlainVerb(verb) && !busy) return
  if (!may(verb, 'VB') || may(verb, 'VBN VBD JJ RB IN') || is(verb, 'be do have beset')) return
  if (may(verb, 'NN') && !tagged(words[place + 1], 'DT PRP PRP$ TO IN RB') && !is(verb, STATES)) return
  if (is(verb, STATES)) {
    return place === at + 1
      ? mark(at, place, who.low === 'i' || is(be, "are were 're") ? verb.low : line.form(verb, 'VBZ'), `“${verb.text}” needs no “${be.text}”.`)
      : null
  }
  return mark(place, place, line.form(verb, 'VBG'), `Behind “${be.text}” the verb ends in “ing”.`)
}

/** "I going home", "they playing outside", "he very tired" */
const beless: Rule = ({ words }, at) => {
  const [before, who, next] = [words[at - 1], words[at], words[at + 1]]
  if (!is(who, 'i he she we they it')) return
  if (!is(before, 'EDGE and but because so when if that think know said says hope ,')) return
  if (who.spoken) return
  const place = pastAdverbs(words, at + 1)
  const verb = words[place]
  if (verb.tag !== 'VBG') return
  if (may(verb, 'NN') && !is(verb, 'going raining snowing') && !isEdge(before)) return
  if (is(verb, 'being having seeing notwithstanding') || !isSmall(verb) || !next.space) return
  // "They having left, we went": what stands without a verb of its own leans on another.
  if (before.low === ',' || is(before, 'and but so that') && !verbless(words, place)) return
  for (let step = place + 1; words[step].low; step++) if (words[step].low === ',' || isFiniteVerb(words[step]) && !tagged(words[step - 1], 'IN WRB WP WDT PRP')) return
  const be = who.low === 'i' ? ['am', 'was'] : is(who, 'we they') ? ['are', 'were'] : ['is', 'was']
  return mark(at, at, be.map(be => `${who.text} ${be}`), 'Here a form of “be” is missing.')
}

export const HELPERS = rules(
  ['ENGLISH_USED_TO', usedTo],
  ['DID_PAST', behindDid],
  ['ENGLISH_MODAL', behindModal, needlessTo],
  ['ENGLISH_INFINITIVE', behindTo],
  ['ENGLISH_PERFECT', behindHave],
  ['ENGLISH_BE', behindBe, beless],
)
