import { AUXILIARY, beforeAdverbs, phraseFrom, SUBJECTS, verbless } from './clause'
import { ends, isNoun, isVerb, learned, mark, may, opens, set, type Line, type Rule, type Word } from './line'

// The form a verb has behind another one, behind "to" and behind a preposition.

const MODAL = set("can could will would shall should may might must ca wo sha 'll cannot")
/** Skips "not" and adverbs from a place on. */
function pastAdverbs(words: Word[], at: number): number {
  let place = at
  while (words[place].low !== 'there' && /^(?:all|both|not|n't|ever|never|also|always|just|only|really|still|even|already|probably)$/.test(words[place].low) || words[place].tag === 'RB' && words[place].low !== 'there' && !may(words[place], 'JJ NN IN VB VBD VBN')) place++
  return place
}

/** A past form that is neither the plain form nor the participle: "went", "ate". */
const pastOnly = (word: Word): boolean => may(word, 'VBD') && !may(word, 'VB VBN NN JJ') && word.low !== "'d"
/** A form that cannot be the plain one. */
const bent = (word: Word): boolean => may(word, 'VBD VBZ VBN') && !may(word, 'VB')

const plainOf = (line: Line, word: Word): string => /^(?:is|was|were|are|am|been)$/.test(word.low) ? 'be' : line.form(word, 'VB', pastOnly(word) ? 'VBD' : 'VB')

/** "He can goes", "she will went", "you should done" */
const modal: Rule = (line, at) => {
  const { words } = line
  const [before, word] = [words[at - 1], words[at]]
  if (!MODAL.has(word.low) || word.tag.startsWith('NN')
    || (/^(?:PRP\$|POS)$/.test(before.tag) || /^(?:the|a|my|your|his|its|our|their|own|free|at|divine)$/.test(before.low)) && /^(?:will|might|can)$/.test(word.low)
    || word.tag !== 'MD' && !/^(?:PRP|NNP|WP|EX)$/.test(before.tag)) return
  let place = pastAdverbs(words, at + 1)
  const asked = /^(?:i|he|she|it|we|you|they)$/.test(words[place].low) && !SUBJECTS.has(before.low) && !isNoun(before)
  if (asked) place = pastAdverbs(words, place + 1)
  const verb = words[place]
  if (!bent(verb) || verb.text !== verb.low || verb.low.startsWith("'") || place === at + 1 && !verb.space && !word.low.startsWith("'")) return
  // "He must needs go", "Would I had never come", "his coerced will was"
  if (verb.low === 'needs' || asked && verb.low === 'had' || /^(?:will|might)$/.test(word.low) && /^(?:JJ|VBN)$/.test(before.tag)) return
  // "He did what he could found": what a relative clause ends on.
  if (verb.tag === 'NNS' && (!may(verb, 'VBZ') || !SUBJECTS.has(before.low) && !isNoun(before)) || /^(?:is|was|are|were|has|had|made|meant|went|came)$/.test(verb.low)
    && words.slice(at - 6, at).some(word => /^(?:what|whatever|all|as|everything|where|than|best|who)$/.test(word.low)) || may(verb, 'NNS') && asked) return
  const says = `Behind “${word.text === 'ca' || word.text === 'wo' ? `${word.text}n’t` : word.text}” the verb stands in its plain form.`
  if (may(verb, 'VBN') && !may(verb, 'VBZ') && /^(?:could|should|would|must|might|may)$/.test(word.low)) {
    return mark(place, place, may(verb, 'VBD') ? [plainOf(line, verb), `have ${verb.low}`] : [`have ${verb.low}`, plainOf(line, verb)], says)
  }
  return mark(place, place, plainOf(line, verb), says)
}

/** "He didn't went", "does she likes", "did you saw" */
const done: Rule = (line, at) => {
  const { words } = line
  const [before, word] = [words[at - 1], words[at]]
  if (!/^(?:do|does|did)$/.test(word.low)) return
  const denied = /^(?:n't|not)$/.test(words[at + 1].low)
  let place = pastAdverbs(words, at + 1)
  const asked = /^(?:i|he|she|it|we|you|they)$/.test(words[place].low)
  // "as if whoever did it had been running"
  if (asked && /^(?:who|whoever|whatever|what|that|which)$/.test(before.low) && /^(?:it|you)$/.test(words[place].low)) return
  // "The one who did not had a knife."
  if (denied && /^(?:who|that|which|what)$/.test(before.low)) return
  if (words[place].low === 'the' && words[place + 2].tag === 'NNS') return
  if (asked) {
    if (/^(?:who|that|which)$/.test(before.low) || !/^(?:|WRB|WP|CC|WDT|,|``|:)$/.test(before.tag) && !/^(?:["“‘,]|)$/.test(before.low) && !denied) return
    place = pastAdverbs(words, place + 1)
  } else if (/^(?:DT|PRP\$)$/.test(words[place].tag) && (before.low === '' || before.tag === 'WRB') && isNoun(words[place + 1]) && words.some(word => word.low === '?')) place += 2
  else if (!denied) return
  const verb = words[place]
  if (!bent(verb) || verb.text !== verb.low || verb.low.startsWith("'") || verb.tag === 'NNS' || !denied && !asked && (!/^VB/.test(verb.tag) || may(words[place + 1], 'VB'))) return
  if (verb.spoken && word.low === 'do' && denied && (verb.low === 'got' || may(verb, 'VBZ')) || verb.tag === 'NNS' && words[place + 1].tag === 'VB') return
  if (denied && /^(?:is|was|were|are|has)$/.test(verb.low) && verb.low !== 'has' || words[place - 1].low === ',') return
  return mark(place, place, plainOf(line, verb), `Behind “${word.text}” the verb stands in its plain form.`)
}

const WANTING = set(`want wants wanted try tries tried trying need needs needed decide decides decided have has had having like likes liked love loves loved going able hope hopes hoped plan plans planned
  'd wanting begin begins began start starts started ought used order refuse refused refuses agree agreed agrees happy ready learn learned time way chance how me him her us them you it where what started forgot forget promise promised`)
/** "want to went", "to goes", "to bought" */
const infinitive: Rule = (line, at) => {
  const { words } = line
  const [before, to, verb] = [words[at - 1], words[at], words[at + 1]]
  if (to.low !== 'to' || !verb.space || verb.text !== verb.low) return
  // "The man we spoke to said nothing."
  if (words.slice(at - 4, at).some((word, no) => (SUBJECTS.has(word.low) || /^(?:you|it)$/.test(word.low)) && /^(?:NNP?S?|WP|WDT)$/.test(words[at - 5 + no].tag))) return
  const says = 'Behind “to” the verb stands in its plain form.'
  const wanting = WANTING.has(before.low)
  if (may(verb, 'VBZ') && !may(verb, 'NNS VB NN') && !/^(?:is|rights)$/.test(verb.low)
    || wanting && may(verb, 'VBZ') && !may(verb, 'VB NN') && verb.tag === 'VBZ' && (verb.low !== 'is' || /^(?:want|tr[iy])/.test(before.low))) {
    return mark(at + 1, at + 1, plainOf(line, verb), says)
  }
  if (pastOnly(verb) && !/^(?:was|were|had|ground|found)$/.test(verb.low)
    && !(/^(?:did|saw)$/.test(verb.low) && /^(?:sp[eo]|talk|listen|belong|wr[io]t|sen[dt]|g[ai]v|led|refer|come|came|went|go)/.test(before.low)) && !isVerb(words[at + 2])
    || wanting && bent(verb) && may(verb, 'VBD') && /^VB[DN]$/.test(verb.tag) && !/^(?:'d|has|had|it|where|what)$/.test(before.low) && !isNoun(words[at + 2])) {
    return mark(at + 1, at + 1, plainOf(line, verb), says)
  }
  // What "to" leads to may be "finished goods", but no "finished the work".
  if (/^VB[DN]$/.test(verb.tag) && bent(verb) && !/^(?:NN|JJ|CC|CD)/.test(words[at + 2].tag) && words[at + 2].low !== 'being' && !ends(words[at + 2])
    && !/^(?:is|was|were|are|had|has|did|been|'d|given|ground)$/.test(verb.low)
    && !/^(?:according|due|thanks|relative|prior|subject|similar|compared|as)$/.test(before.low)) return mark(at + 1, at + 1, plainOf(line, verb), says)
  if (verb.tag === 'VBG' && /^(?:easy|hard|difficult|important|impossible|necessary|need|needs)$/.test(before.low)) return mark(at + 1, at + 1, plainOf(line, verb), says)
  if (verb.tag === 'VBG' && !may(verb, 'NN JJ')
    && /^(?:want|wants|wanted|try|tries|tried|need|needs|needed|decide|decides|decided|hope|hopes|hoped|plan|plans|planned|going|able|refuse|refused|agree|agreed|promise|promised|ought|ready)$/.test(before.low)) {
    return mark(at + 1, at + 1, plainOf(line, verb), says)
  }
  return null
}

/** "have went", "had ate", "has finish" */
const perfect: Rule = (line, at) => {
  const { words } = line
  const [before, have] = [words[at - 1], words[at]]
  if (!/^(?:have|has|had|having|'ve)$/.test(have.low)) return
  let place = pastAdverbs(words, at + 1)
  const asked = /^(?:i|he|she|it|we|you|they)$/.test(words[place].low) && (before.low === '' || before.tag === 'WRB')
  if (asked) place = pastAdverbs(words, place + 1)
  const verb = words[place]
  if (verb.text !== verb.low || !verb.space || /^(?:need|forgot)$/.test(verb.low) || words.slice(at + 1, place).some(({ low }) => low === 'rather')) return
  if (verb.low === 'be' && words[at + 1].low === 'rather') return
  const says = `Behind “${have.text}” the verb stands in its participle.`
  const participle = () => line.form(verb, 'VBN', pastOnly(verb) ? 'VBD' : 'VB')
  if (pastOnly(verb) && !/^(?:was|were|had|'d)$/.test(verb.low) && (verb.low !== 'did' || !/^(?:not|n't)$/.test(words[place + 1].low))) {
    // "The money she had went to him"
    const who = beforeAdverbs(words, at)
    const from = SUBJECTS.has(words[who].low) || words[who].tag === 'NNP' ? who - 1 : at - 1
    if (have.low === 'had' && isNoun(words[from]) && from < at - 1
      || /^(?:that|all|what|everything|which|who|nothing|little|much)$/.test(words[from].low) && from < at - 1) return
    const form = participle()
    return form !== verb.low ? mark(place, place, form, says) : null
  }
  if (/^(?:was|were)$/.test(verb.low) && (have.low !== 'had' || SUBJECTS.has(before.low) && !isNoun(words[at - 2])) && !ends(words[place + 1])
    && !words.slice(place - 9, place).some(({ low }) => /^(?:what|whatever|all|that|who|which|everything|nothing|thing|anything|those)$/.test(low))) {
    return mark(place, place, 'been', says)
  }
  if (/^VBP?$/.test(verb.tag) && may(verb, 'VB') && !may(verb, 'VBN VBD NN JJ RB IN') && !verb.low.startsWith("'")
    && (!asked || have.low !== 'had' && words.some(({ low }) => low === '?')) && !AUXILIARY.has(verb.low) && verb.low !== 'be') {
    const form = participle()
    return form !== verb.low && have.low !== 'having' ? mark(place, place, form, says) : null
  }
  if (/^(?:visit|study|finish|start|watch|change|answer|cook|try|plan|love|travel|learn|play|help)$/.test(verb.low) && SUBJECTS.has(before.low)
    && /^(?:DT|PRP\$?|JJ|NNP)$/.test(words[place + 1].tag)) return mark(place, place, participle(), says)
  if (verb.low === 'be' && have.low !== 'having') return mark(place, place, 'been', says)
  return null
}

const STATES = set('agree want like know need think believe understand love hate')
/** "He is go", "they are play", "I am agree" */
const being: Rule = (line, at) => {
  const { words } = line
  const [who, be] = [words[at - 1], words[at]]
  if (!/^(?:am|is|are|was|were|be|been|'m|'re)$/.test(be.low)) return
  const after = words[at + 1]
  const built = /^(?:build|send|lend|spend|break|choose|write|take|give|make|steal|eat|speak|hide|lose|find|keep|teach|catch|sell|tell)$/
  if ((isNoun(who) || who.tag === 'PRP' || who.tag === 'MD') && (built.test(after.low) || after.low === 'broke' && who.tag !== 'PRP' && words[at + 2].low !== '.')
    && /^(?:in|by|from|to|into|for|at|with|today|yesterday|with|\.)$/.test(words[at + 2].low) && !/^(?:what|all|thing|is|best|do)$/.test(who.low)
    && !words.slice(0, at).some(({ low }) => /^(?:what|all|thing|way|job|task|idea|plan|best|do|did|goal|aim|duty|choice|option)$/.test(low))) {
    return mark(at + 1, at + 1, line.form(after, 'VBN', after.low === 'broke' ? 'VBD' : 'VB'), `Behind “${be.text}” the verb stands in its participle.`)
  }
  if (isNoun(who) && /^(?:wrote|took|gave|stole|ate|tore|threw|chose|drew|drove|knew|shook|spoke|froze)$/.test(after.low)) {
    return mark(at + 1, at + 1, line.form(after, 'VBN', 'VBD'), `Behind “${be.text}” no past form can stand.`)
  }
  if (!SUBJECTS.has(who.low) || !opens(words[at - 2]) && words[at - 2].tag !== 'RB') return
  const place = pastAdverbs(words, at + 1)
  const verb = words[place]
  if (verb.text !== verb.low || !verb.space) return
  if (/^bee?n?$/.test(be.low)) return
  if (pastOnly(verb) && !/^(?:had|beset|broke)$/.test(verb.low)) {
    const form = line.form(verb, 'VBN', 'VBD')
    return mark(place, place, /^(?:went|came)$/.test(verb.low) ? [plainOf(line, verb) + 'ing'] : [form], `Behind “${be.text}” no past form can stand.`)
  }
  const busy = /^(?:play|work|walk|talk|study|dance|travel|sleep|visit|cook|swim|watch|wait)$/.test(verb.low) && /^(?:DT|PRP\$?|TO|IN|RB)$/.test(words[place + 1].tag)
    && words[place + 1].low !== 'of'
  if (!/^VBP?$/.test(verb.tag) && !busy || !may(verb, 'VB') || may(verb, 'VBN VBD JJ RB IN') || /^(?:be|do|have|beset)$/.test(verb.low)
    || may(verb, 'NN') && !/^(?:DT|PRP\$?|TO|IN|RB)$/.test(words[place + 1].tag) && !STATES.has(verb.low)) return
  if (STATES.has(verb.low)) {
    return place === at + 1 ? mark(at, place, who.low === 'i' || /^(?:are|were|'re)$/.test(be.low) ? verb.low : line.form(verb, 'VBZ'), `“${verb.text}” needs no “${be.text}”.`) : null
  }
  return mark(place, place, line.form(verb, 'VBG'), `Behind “${be.text}” the verb ends in “ing”.`)
}

/** "I going home", "they playing outside", "he very tired" */
const beless: Rule = ({ words }, at) => {
  const [before, who, next] = [words[at - 1], words[at], words[at + 1]]
  if (!/^(?:i|he|she|we|they|it)$/.test(who.low) || !/^(?:|and|but|because|so|when|if|that|think|know|said|says|hope|,)$/.test(before.low) || who.spoken) return
  const place = pastAdverbs(words, at + 1)
  const verb = words[place]
  if (verb.tag !== 'VBG' || may(verb, 'NN') && !/^(?:going|raining|snowing)$/.test(verb.low) && before.low !== ''
    || /^(?:being|having|seeing|notwithstanding)$/.test(verb.low) || verb.text !== verb.low || !next.space) return
  // "They having left, we went": what stands without a verb of its own leans on another.
  if (before.low === ',' || /^(?:and|but|so|that)$/.test(before.low) && !verbless(words, place)) return
  for (let step = place + 1; words[step].low; step++) if (words[step].low === ',' || /^(?:VBD|VBZ|VBP|MD)$/.test(words[step].tag) && !/^(?:IN|WRB|WP|WDT|PRP)$/.test(words[step - 1].tag)) return
  const be = who.low === 'i' ? ['am', 'was'] : /^(?:we|they)$/.test(who.low) ? ['are', 'were'] : ['is', 'was']
  return mark(at, at, be.map(be => `${who.text} ${be}`), 'Here a form of “be” is missing.')
}

/** Verbs with a second verb in "ing" behind them, and those with one behind "to". */
const DOING = set(`enjoy enjoys enjoyed enjoying avoid avoids avoided avoiding finish finishes finished suggest suggests suggested practise practice practiced admit admits admitted deny denied denies dislike dislikes disliked keep keeps kept imagine miss misses missed mind minded risk risked`)
const TODO = set(`want wants wanted decide decides decided hope hopes hoped plan plans planned agree agrees agreed refuse refuses refused promise promises promised expect expects expected manage manages managed offer offers offered wish wishes wished pretend pretended pretends afford learn learned`)

const second: Rule = (line, at) => {
  const { words } = line
  const [before, verb, next] = [words[at - 1], words[at], words[at + 1]]
  if (!isVerb(verb) && !DOING.has(verb.low) && !TODO.has(verb.low) && verb.tag !== 'JJ') return
  if (DOING.has(verb.low) && isVerb(verb)) {
    if (verb.tag !== 'VBN' && next.low === 'to' && words[at + 2].tag === 'VB'
      && !/^(?:keep|keeps|kept|admit|admitted|admits|practice|practise|practiced|miss|missed|misses|imagine|finish|finished|finishes|avoid|avoids|avoided|risk|risked)$/.test(verb.low)) {
      return mark(at + 1, at + 2, line.form(words[at + 2], 'VBG'), `Behind “${verb.text}” the verb ends in “ing”.`)
    }
    if (next.low === 'to' && words[at + 2].tag === 'VB' && /^(?:avoid|finish)/.test(verb.low) && verb.tag !== 'VBN') {
      return mark(at + 1, at + 2, line.form(words[at + 2], 'VBG'), `Behind “${verb.text}” the verb ends in “ing”.`)
    }
    if (/^VBP?$/.test(next.tag) && may(next, 'VB') && !may(next, 'NN JJ RB IN') && /^(?:enjoy|avoid|finish|dislike|keep|kept)/.test(verb.low)) {
      return mark(at + 1, at + 1, line.form(next, 'VBG'), `Behind “${verb.text}” the verb ends in “ing”.`)
    }
    return null
  }
  // "would like visit Japan", "is likely buy it"
  const liking = /^(?:like|love|prefer)$/.test(verb.low) && /^(?:would|'d)$/.test(before.low) || /^(?:prefer|prefers)$/.test(verb.low)
  const likely = (/^(?:likely|able|willing|unable)$/.test(verb.low) || verb.low === 'going' && /^(?:'m|'re|am|is|are|was|were)$/.test(before.low) && !/^(?:home|fishing)$/.test(next.low))
    && may(next, 'VB') && !may(next, 'JJ RB IN') && !words.slice(at - 3, at).some(({ tag }) => tag === 'MD')
  if (liking && next.tag.startsWith('VB') && may(next, 'VB') && !may(next, 'VBD VBN') || likely && /^VBP?$/.test(next.tag)
    || liking && may(next, 'VB') && next.text === next.low && /^(?:DT|PRP\$?|NNP)$/.test(words[at + 2].tag) && !may(next, 'IN DT JJ')) {
    return mark(at + 1, at + 1, `to ${next.low}`, `Behind “${verb.text}” the verb stands with “to”.`)
  }
  if (!TODO.has(verb.low) || !isVerb(verb) || next.text !== next.low) return
  if (next.tag === 'VBG' && !may(next, 'NN JJ') && !isNoun(words[at + 2]) && !words.slice(at + 2, at + 9).some(({ tag }) => /^(?:VB[DZP]|MD)$/.test(tag))
    && /^(?:afford|want|wants|wanted|decide|decides|decided|hope|hopes|hoped|agree|agrees|agreed|refuse|refuses|refused|promise|promises|promised|manage|manages|managed|expect|expects|expected|pretend|pretended)$/.test(verb.low)) {
    return mark(at + 1, at + 1, `to ${line.form(next, 'VB')}`, `Behind “${verb.text}” the verb stands with “to”.`)
  }
  if (/^VBP?$/.test(next.tag) && may(next, 'VB') && !may(next, 'NN JJ RB IN VBD') && !AUXILIARY.has(next.low) && !opens(before) && !ends(next)) {
    return mark(at + 1, at + 1, `to ${next.low}`, `Behind “${verb.text}” the verb stands with “to”.`)
  }
  return null
}

const BEFORE = set('of without by after before about for from')
/** "without say a word", "for buy food", "interested in learn" */
const gerund: Rule = (line, at) => {
  const { words } = line
  const [before, preposition, verb, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  const be = words[at - 2].low === 'not' || words[at - 2].low === "n't" ? at - 3 : at - 2
  const used = preposition.low === 'to'
    && (before.low === 'forward' && /^look/.test(words[at - 2].low) || /^(?:accustomed|addicted|devoted|objected)$/.test(before.low) || before.low === 'used' && (/^(?:am|'m|get|gets|getting|got)$/.test(words[be].low)
    || /^(?:is|are|was|were|'s|'re)$/.test(words[be].low) && SUBJECTS.has(words[be - 1].low) && /^(?:get|wake|live|work|see|hear|have|be|go|eat|sleep|do|wait|speak|drive|think)$/.test(verb.low)))
  if (!(BEFORE.has(preposition.low) || used || preposition.low === 'in' && /^(?:interested|succeed|succeeded|succeeds|difficulty|trouble|experience)$/.test(before.low) || preposition.low === 'at' && before.low === 'good')) return
  const good = before.low === 'good' && /^(?:swim|cook|draw|paint|run|dance|sing|drive|write|speak|play|ski)$/.test(verb.low)
  if (!/^VBP?$/.test(verb.tag) && !good && !/^(?:buy|get|see|go|eat|make|take|find|learn|give|know|say|meet|become|choose|speak)$/.test(verb.low) || !may(verb, 'VB')
    || may(verb, 'JJ RB IN DT VBD') || /^(?:none|ever|never)$/.test(before.low) || verb.low === 'say' && next.tag === 'CD' || verb.text !== verb.low
    || AUXILIARY.has(verb.low) && !/^(?:do|have)$/.test(verb.low) || preposition.low === 'before' && words.slice(at - 4, at).some(({ tag }) => tag === 'MD') || verb.low === 'be' && preposition.low === 'for' || verb.low === 'want' && next.low === 'of' || preposition.low === 'by' && before.low === 'and') return
  if (may(verb, 'NN') && /^(?:of|without|from)$/.test(preposition.low) && !/^PRP\$?$/.test(next.tag) || may(verb, 'NN') && !good && !/^(?:DT|PRP\$?)$/.test(next.tag)
    || /^["“‘(]$/.test(next.low) || preposition.tag === 'RP' || /^(?:how|what|kind|sort)$/.test(before.low)) return
  const doing = line.form(verb, 'VBG')
  return preposition.low === 'for' ? mark(at, at + 1, [`to ${verb.low}`, `for ${doing}`], 'Behind “for” no plain form of a verb can stand.') : mark(at + 1, at + 1, doing, `Behind “${preposition.text}” the verb ends in “ing”.`)
}

/** "let him to go", "made me to cry", "let him goes" */
const made: Rule = (line, at) => {
  const { words } = line
  const [before, verb, who] = [words[at - 1], words[at], words[at + 1]]
  if (/^(?:see|saw|watched|heard|felt|hear|watch)$/.test(verb.low) && /^(?:me|him|her|us|them)$/.test(who.low) && pastOnly(words[at + 2])
    && !/^(?:was|were|had)$/.test(words[at + 2].low)) {
    return mark(at + 2, at + 2, plainOf(line, words[at + 2]), `Behind “${verb.text}” and its object the verb stands in its plain form.`)
  }
  if (/^(?:watched|watch|watching|saw|see)$/.test(verb.low) && /^(?:DT|PRP\$)$/.test(who.tag) && words[at + 2].tag === 'NN' && pastOnly(words[at + 3])
    && !/^(?:was|were|had|did)$/.test(words[at + 3].low)) {
    return mark(at + 3, at + 3, plainOf(line, words[at + 3]), `Behind “${verb.text}” and its object the verb stands in its plain form.`)
  }
  if (/^(?:make|makes|let|lets|help|helps)$/.test(verb.low) && who.tag === 'NNS' && words[at + 2].tag === 'VBZ' && !may(words[at + 2], 'VB') && words[at + 2].low !== 'is') {
    return mark(at + 2, at + 2, plainOf(line, words[at + 2]), `Behind “${verb.text}” and its object the verb stands in its plain form.`)
  }
  if (!/^(?:let|lets|make|makes|made|making|letting)$/.test(verb.low) || !/^(?:me|him|her|us|them|you|it)$/.test(who.low)) return
  const [next, after] = [words[at + 2], words[at + 3]]
  if (next.low === 'to' && may(after, 'VB') && after.space && !(verb.low.startsWith('ma') && who.low === 'it')) {
    return mark(at + 2, at + 3, after.low, `Behind “${verb.text}” and its object the verb stands without “to”.`)
  }
  if (before.low !== 'had' && /^(?:VBZ|VBD)$/.test(next.tag) && bent(next) && !may(next, 'VBN NNS JJ') && !/^(?:was|were|is|amends)$/.test(next.low)) {
    return mark(at + 2, at + 2, plainOf(line, next), `Behind “${verb.text}” and its object the verb stands in its plain form.`)
  }
  return null
}

/** "I want you come with me" */
const asking: Rule = ({ words }, at) => {
  const [verb, who, next, after] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (!/^(?:want|wants|wanted|asked|told|allow|allowed|invited|ordered|forced|expect|expected|taught|advised|begged)$/.test(verb.low)
    || !/^(?:me|him|her|us|them|you)$/.test(who.low) || verb.spoken || /^(?:am|is|are|was|were|been|'m|'re)$/.test(words[at - 1].low)) return
  return may(next, 'VB') && !may(next, 'NN JJ RB VBD VBN IN') && next.text === next.low && next.low !== 'be'
    && !/^["“]$/.test(after.low) ? mark(at + 2, at + 2, `to ${next.low}`, `Behind “${verb.text}” and its object the verb stands with “to”.`) : null
}

/** "must to go", "can to see" */
const left: Rule = ({ words }, at) => {
  const [verb, to, next] = [words[at], words[at + 1], words[at + 2]]
  if (verb.low === 'rather' && /^(?:would|'d)$/.test(words[at - 1].low) && to.low === 'to' && next.tag === 'VB') {
    return mark(at + 1, at + 2, next.low, 'Behind “would rather” the verb stands without “to”.')
  }
  // "The will to live had left him."
  if (!MODAL.has(verb.low) || verb.tag !== 'MD' || /^(?:will|might)$/.test(verb.low) && !SUBJECTS.has(words[at - 1].low) || verb.low.startsWith("'") || to.low !== 'to' || next.tag !== 'VB'
    || words[at - 1].tag !== 'PRP' && !isNoun(words[at - 1]) || isNoun(words[at - 2])
    || words.slice(at - 6, at).some(word => /^(?:what|whatever|all|as|way|everything|best|much|things|that)$/.test(word.low))) return
  return mark(at + 1, at + 2, next.low, `Behind “${verb.text}” the verb stands without “to”.`)
}

const used: Rule = (line, at) => {
  const { words } = line
  const [before, use, to, verb] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (use.low === 'use' && to.low === 'to' && may(verb, 'VB') && SUBJECTS.has(before.low) && opens(words[at - 2])
    && !/^(?:that|what|which|how|where|who)$/.test(words[at - 2].low)) return mark(at, at, 'used', 'What was so once “used to” be.')
  return null
}

const UNITS = set('second seconds minute minutes hour hours day days night nights week weeks month months year years decade decades century centuries moment moments while')
/** Whether a time that is over stands at a place, and where it ends. */
function over(words: Word[], at: number): number {
  const [one, two] = [words[at], words[at + 1]]
  if (one.low === 'yesterday' && !/^['’]/.test(two.low)) return /^(?:morning|evening|afternoon|night)$/.test(two.low) ? at + 1 : at
  if (one.low === 'last' && /^(?:night|week|month|year|summer|winter|spring|autumn|fall|monday|tuesday|wednesday|thursday|friday|saturday|sunday|weekend)$/.test(two.low)
    && !/^(?:the|at|her|his|my|our|their|'s)$/.test(words[at - 1].low)) return at + 1
  for (let place = at; place < at + 4; place++) if (UNITS.has(words[place].low)) return words[place + 1].low === 'ago' && /^(?:CD|DT|JJ)$/.test(one.tag) ? place + 1 : 0
  return 0
}

/** "Yesterday I go", "I have seen him yesterday" */
const past: Rule = (line, at) => {
  const { words } = line
  const end = over(words, at)
  if (!end || words[at].spoken) return
  const says = `What happened ${words.slice(at, end + 1).map(word => word.low).join(' ')} stands in the past tense.`
  const told = (place: number) => {
    const [who, verb] = [words[place], words[pastAdverbs(words, place + 1)]]
    if (!SUBJECTS.has(who.low) && who.low !== 'it' || !/^VB[PZ]?$/.test(verb.tag) || !may(verb, 'VBP VBZ') || may(verb, 'VBD') || verb.low.startsWith("'")
      || verb.text !== verb.low) return null
    const where = pastAdverbs(words, place + 1)
    const form = verb.low === 'are' ? 'were' : /^(?:is|am)$/.test(verb.low) ? 'was' : line.form(verb, 'VBD')
    if (/^(?:have|has)$/.test(verb.low) && words[where + 1].tag === 'VBN' && may(words[where + 1], 'VBN')) {
      return mark(where, where + 1, words[where + 1].low === 'been' ? /^(?:we|they|you)$/.test(who.low) ? 'were' : 'was' : line.form(words[where + 1], 'VBD', 'VBN'), says)
    }
    if (/^(?:have|has)$/.test(verb.low) && /^(?:VBN|RB)$/.test(words[where + 1].tag) || form === verb.low
      || /^(?:know|think|believe|remember|hear|guess|hope|say|understand|wonder|mean|see|suppose|feel)/.test(verb.low)) return null
    return mark(where, where, form, says)
  }
  if (words[at - 1].low === '' || /^(?:and|but|,)$/.test(words[at - 1].low) && words[at - 2].low === '') return told(words[end + 1].low === ',' ? end + 2 : end + 1)
  // Behind the verb: nothing else may stand in the sentence that could hold the time.
  if (!ends(words[end + 1])) return null
  let start = at - 1
  while (words[start].low && !/^[.;:!?,“”"()]$/.test(words[start].low) && !/^(?:that|who|which|because|when|if|and|but|what|where|how|since|from|until|than|of|as)$/.test(words[start].low)) start--
  if (/^(?:who|which|what|where|how|since|from|until|than|of|as|that)$/.test(words[start].low)) return null
  for (let place = start + 1; place < at; place++) {
    if (/^(?:have|has|'ve)$/.test(words[place].low) && !AUXILIARY.has(words[place - 2].low) && (SUBJECTS.has(words[place - 1].low) || words[place - 1].low === 'it')) {
      const verb = pastAdverbs(words, place + 1)
      if (verb === place + 1 && words[verb].tag === 'VBN' && may(words[verb], 'VBN') && words.slice(verb + 1, at).every(word => !isVerb(word))) {
        return mark(place, verb, words[verb].low === 'been' ? /^(?:we|they|you)$/.test(words[place - 1].low) ? 'were' : 'was' : words[verb].low === 'had' ? 'had' : line.form(words[verb], 'VBD', 'VBN'), says)
      }
      return null
    }
  }
  if (words.slice(start + 1, at).filter((word, no) => (isVerb(word) || word.tag === 'MD') && words[start + no].low !== 'to').length !== 1) return null
  return told(start + 1)
}

/** "laying on the bed" */
const lying: Rule = ({ words }, at) => {
  const [before, verb, next] = [words[at - 1], words[at], words[at + 1]]
  if (verb.low !== 'laying' || verb.spoken || !/^(?:was|were|is|are|been|am|'m|'re|just|still|found|saw|him|her|them)$/.test(before.low)) return
  return /^(?:on|in|down|there|awake|under|beside|next|around|across|face|flat|still|motionless|here|asleep|at|behind|near)$/.test(next.low)
    && !/^(?:DT|PRP\$|NN)/.test(next.low === 'down' ? words[at + 2].tag : '') ? mark(at, at, 'lying', 'Who rests is “lying”; “laying” takes an object.') : null
}

/** A participle that is no past form: "seen", "begun". */
const doneOnly = (word: Word): boolean => may(word, 'VBN') && !may(word, 'VBD VB JJ NN') || /^(?:seen|done|gone|begun|drunk|sung|eaten|taken|written|given|known|broken|fallen|driven|been)$/.test(word.low)

/** "I seen him", "he opened it and begun to read" */
const bare: Rule = (line, at) => {
  const { words } = line
  const [before, verb] = [words[at - 1], words[at]]
  if (!doneOnly(verb) || /^(?:by|as|for|to)$/.test(words[at + 1].low) && before.low === 'and' || verb.spoken || verb.text !== verb.low) return
  const form = verb.low === 'been' ? 'was' : line.form(verb, 'VBD', 'VBN')
  if (form === verb.low) return
  const says = 'A participle needs “have” or “be” in front of it.'
  if (before.low === 'who' && words[at - 2].low === '') return mark(at, at, form, says)
  if (before.low === 'never' && SUBJECTS.has(words[at - 2].low) && opens(words[at - 3])) return mark(at, at, form, says)
  if (SUBJECTS.has(before.low)) {
    return opens(words[at - 2]) && !/^(?:than|as|had|has|have|were|was|is|are|that)$/.test(words[at - 2].low) ? mark(at, at, form, says) : null
  }
  if (/^(?:rung|swum|begun|sung|shrunk|sunk)$/.test(verb.low) && isNoun(before) && words[phraseFrom(words, at - 1) - 1].low === '' && !ends(words[at + 1])
    && verbless(words, at)) return mark(at, at, form, says)
  if (before.low !== 'and') return null
  let place = at - 2
  while (words[place].low && !/^[.;:!?“”"]$/.test(words[place].low)) place--
  const clause = words.slice(place + 1, at - 1)
  return clause.some(({ tag }) => tag === 'VBD') && !clause.some(({ low, tag }) => AUXILIARY.has(low) || /^(?:VBN|VBG|MD)$/.test(tag) || /^(?:having|been|being|,)$/.test(low)) ? mark(at, at, form, says) : null
}

/** "She looked at him and smile" */
const joined: Rule = (line, at) => {
  const { words } = line
  const [and, verb, next] = [words[at], words[at + 1], words[at + 2]]
  const told = verb.tag === 'VBZ'
    && /^(?:says|asks|looks|goes|comes|takes|smiles|nods|sits|stands|walks|runs|turns|opens|closes|laughs|gives|puts|starts|begins|leaves|tells)$/.test(verb.low)
  if (and.low !== 'and' || !told && (!/^VBP?$/.test(verb.tag) && may(verb, 'NN') || !may(verb, 'VBP')) || may(verb, 'VBD VBN JJ RB') || verb.spoken
    || verb.text !== verb.low || next.low === 'and' || next.tag === 'VBN') return
  let place = at - 1
  while (words[place].low && !/^[.;:!?“”",]$/.test(words[place].low) && words[place].low !== 'and') place--
  const clause = words.slice(place + 1, at)
  // The subject, then its verb, and no other one.
  const main = clause.findIndex(({ tag }) => tag === 'VBD')
  if (main < 1 || !/^(?:i|he|she|we|they|it|nobody|everybody|everyone)$/.test(clause[0].low)
    && !(/^(?:DT|PRP\$)$/.test(clause[0].tag) && clause.slice(1, main).every(({ tag }) => /^(?:JJ|NNS?)$/.test(tag)))) return
  if (clause.some(({ low, tag }, no) => no !== main && (/^(?:TO|MD|VB[A-Z]?)$/.test(tag) || low === 'to')) || may(clause[main], 'VBP')
    || /^(?:did|had|was|were|made|let|saw|heard|watched|felt|helped|could|would|might|should)$/.test(clause[main].low)) return
  const form = line.form(verb, 'VBD')
  return form !== verb.low && !/^(?:have|has|be)$/.test(verb.low) ? mark(at + 1, at + 1, form, 'What happened stands in the past tense, all of it.') : null
}

/** "When I opened the door, she is gone", "I want to go, but I couldn't" */
const mixed: Rule = (line, at) => {
  const { words } = line
  const [comma, who, verb] = [words[at], words[at + 1], words[at + 2]]
  if (comma.low !== ',' || comma.spoken) return
  const first = words.findIndex(({ low }) => low !== '')
  const says = 'What happened stands in the past tense, all of it.'
  const pastOf = (word: Word) => word.low === 'are' ? 'were' : /^(?:is|am)$/.test(word.low) ? 'was' : line.form(word, 'VBD')
  if (/^(?:when|after|before|while)$/.test(words[first].low) && /^(?:i|he|she|we|they|it)$/.test(words[first + 1].low) && words[first + 2].tag === 'VBD'
    && !may(words[first + 2], 'VBP')
    && words.slice(first + 3, at).every(({ tag }) => !/^(?:VB[DZP]|MD)$/.test(tag)) && /^(?:i|he|she|we|they|it)$/.test(who.low) && /^VB[ZP]$/.test(verb.tag) && !may(verb, 'VBD') && !verb.low.startsWith("'") && pastOf(verb) !== verb.low && !(/^ha/.test(verb.low) && words[at + 3].tag === 'VBN')
    && !/^(?:know|knows|think|thinks|guess|suppose|believe|remember|remembers|mean|hope|seem|seems)$/.test(verb.low)) return mark(at + 2, at + 2, pastOf(verb), says)
  if (who.low === 'but' && SUBJECTS.has(verb.low) && /^(?:could|did|was|were|had)$/.test(words[at + 3].low) && words[first].low === verb.low
    && /^(?:want|wants|try|tries|need|needs|hope|hopes|have|has|like)$/.test(words[first + 1].low) && words[first + 2].low === 'to') {
    return mark(first + 1, first + 1, pastOf(words[first + 1]), says)
  }
  return null
}

export const VERBS: [string, Rule][] = [['ENGLISH_PAST', mixed],['ENGLISH_USED_TO', used], ['ENGLISH_PAST', bare], ['ENGLISH_PAST', joined],
 
  ['DID_PAST', done], ['ENGLISH_MODAL', modal], ['ENGLISH_MODAL', left], ['ENGLISH_INFINITIVE', infinitive], ['ENGLISH_PERFECT', perfect], ['ENGLISH_BE', being], ['ENGLISH_BE', beless],
  ['ENGLISH_SECOND_VERB', second], ['ENGLISH_GERUND', gerund], ['ENGLISH_MAKE', made], ['ENGLISH_MAKE', asking], ['ENGLISH_PAST', learned(past)], ['LIE_LAY', lying],
]
