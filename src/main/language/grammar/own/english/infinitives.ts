/*
 * Looks for pairs of verbs, or of a preposition and a verb, where the second one has the wrong
 * form, and proposes “to”, the “ing” form or the bare verb. A rule is asked about one place in the
 * line, reads its neighbours at fixed distances and returns a marked stretch with its replacement,
 * or nothing. The rules share the test for a plain verb, and they take inflected forms from the
 * line, which must therefore be passed on whole where a form is needed. INFINITIVES names the
 * rules together with their ids.
 */
import { SUBJECTS } from './clause'
import { ends, isNoun, isVerb, mark, may, set, type Rule, type Word } from './line'

// A second verb in a form that its first one does not take: "need bring", "used to live with it", "he wants I come".

/** Surely a verb in its plain form, and nothing else. */
const plain = (word: Word): boolean => word.text === word.low && word.space && may(word, 'VB') && !may(word, 'NN JJ RB IN VBD VBN DT') || PLAIN.has(word.low)
/**
 * These pass as plain verbs although many of them can be nouns or other forms as well, like
 * “work”, “drink” or “read”, which the first half of the test would turn down. The set is declared
 * below its user, which works because the test is first called when a rule runs.
 */
const PLAIN = set('go come live work study travel visit play talk drink sleep walk learn buy bring eat see meet take make get become write read speak watch swim cook change practice practise improve start')

/**
 * Several of these are nouns too, or prepositions like “like”. That is why the rule below asks for
 * a verb's tag as well, or for IN, which “like” may carry.
 */
const TO = set(`want wants wanted decide decides decided hope hopes hoped plan plans planned wish wishes wished agree agreed refuse refuses refused promise promised try tries tried forget forgot learn learned like likes love prefer need needs needed manage managed`)
/** "You need bring a coat", "we like drink tea" */
const toless: Rule = ({ words }, at) => {
  const [before, verb, next, after] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!TO.has(verb.low) || verb.spoken || !isVerb(verb) && verb.tag !== 'IN' || !plain(next) && !(next.low === 'help' && /^want/.test(verb.low) && /^(?:PRP\$?|DT|JJ)$/.test(after.tag)) || !/^(?:VBP?|NN)$/.test(next.tag)) return
  if (!/^(?:i|you|we|they|he|she|it|would|'d|n't|not|always|also|really|people|will|who|students|only|just|never|often|usually|sometimes)$/.test(before.low) || verb.low === 'need' && (/^(?:he|she|it|not|n't)$/.test(before.low) || next.low === 'do')
    || may(next, 'NN') && !/^(?:DT|PRP\$?|TO|IN|NNP|RB|NNS|NN)$/.test(after.tag) && !(after.low === 'and' && words[at + 3].tag === 'VB') && !ends(after) || may(next, 'NN') && (ends(after) || /^(?:IN|RB)$/.test(after.tag)) && !/^(?:go|come|live|learn|speak|see|eat|become)$/.test(next.low)) return
  return mark(at + 1, at + 1, `to ${next.low}`, `Behind “${verb.text}” the verb stands with “to”.`)
}

/** "I got used to live here", "it is worth to try", "I look forward to meet you" */
const doing: Rule = (line, at) => {
  const { words } = line
  const [before, to, verb] = [words[at - 1], words[at], words[at + 1]]
  if (to.low !== 'to' || !may(verb, 'VB') || verb.text !== verb.low) return
  // “Used to live” alone tells of a past habit and is right, so a form of “get”, “become” or “am”
  // must stand before “used”. “Is” and “was” are not in the list: “a knife is used to cut” is good
  // English.
  const used = before.low === 'used' && /^(?:get|got|gets|getting|gotten|am|'m|become|became)$/.test(words[at - 2].low)
    || /^(?:looking|look|looks|looked)$/.test(words[at - 2].low) && before.low === 'forward'
  if (verb.tag !== 'VB' && !PLAIN.has(verb.low)) return
  if (before.low === 'intention' && words[at - 2].low === 'no') return mark(at, at + 1, `of ${line.form(verb, 'VBG')}`, 'Behind “intention” stands “of”.')
  if (/^(?:prohibit|prohibits|prohibited|prevent|prevents|prevented|discouraged|discourages)$/.test(words[at - 2].low) && before.tag === 'PRP') return mark(at, at + 1, `from ${line.form(verb, 'VBG')}`, `Behind “${words[at - 2].text}” stands “from”.`)
  // Here “to” stays and the verb alone is replaced: “got used to live” becomes “got used to
  // living”. The other returns mark from “to” onwards, because another preposition or nothing
  // takes its place, as in “worth trying”.
  if (used) return mark(at + 1, at + 1, line.form(verb, 'VBG'), 'Behind this the verb ends in “ing”.')
  const worth = before.low === 'worth' && /^(?:is|was|'s|be|are|were|really|not)$/.test(words[at - 2].low)
  const busy = before.low === 'busy' && /^(?:is|was|'m|be|are|am)$/.test(words[at - 2].low)
  if (/^(?:dreams?|dreamed|dreamt)$/.test(before.low) && isVerb(before) && (SUBJECTS.has(words[at - 2].low) || isNoun(words[at - 2]) && /^(?:PRP\$|DT)$/.test(words[at - 3].tag))) return mark(at, at + 1, `of ${line.form(verb, 'VBG')}`, 'Behind “dream” stands “of”.')
  const minded = before.low === 'mind' && words[at - 2].low === 'you'
  const recommended = /^(?:recommend|recommends|recommended|suggest|suggests|suggested)$/.test(before.low) && before.tag !== 'VBN' && (SUBJECTS.has(words[at - 2].low) || isNoun(words[at - 2]) && words[at - 3].tag === 'PRP$' || /^(?:would|'d)$/.test(words[at - 2].low))
  return worth || busy || minded || recommended ? mark(at, at + 1, line.form(verb, 'VBG'), `Behind “${before.text}” the verb ends in “ing”.`) : null
}

const OBJECT: Record<string, string> = { i: 'me', he: 'him', she: 'her', we: 'us', they: 'them', you: 'you' }
/** "He wants I become a doctor." */
const wanting: Rule = (line, at) => {
  const { words } = line
  const [verb, that] = [words[at], words[at + 1]]
  if (/^(?:need|needs|needed|would|'d)$/.test(verb.low) && /^(?:that|like)$/.test(that.low)) {
    // The place of the person differs: “needs that he comes” has him at at + 2, “would like that
    // he comes” at at + 3. Zero means that neither pattern fits, and the test below then lets
    // nothing through. The mark starts one word earlier, so “that he comes” becomes “him to come”.
    const place = verb.low.startsWith('need') && that.low === 'that' ? at + 2 : that.low === 'like' && words[at + 2].low === 'that' ? at + 3 : 0
    const [who, next] = [words[place], words[place + 1]]
    if (place && OBJECT[who.low] && /^VB/.test(next.tag) && !/^(?:was|were|is|are)$/.test(next.low) && (SUBJECTS.has(words[at - 1].low) || words[at - 1].low === 'you')) {
      return mark(place - 1, place + 1, `${OBJECT[who.low]} to ${line.form(next, 'VB')}`, `Behind “${words[place - 2].text}” stands who, and “to”.`)
    }
  }
  const [who, next] = [words[at + 1], words[at + 2]]
  if (!/^(?:want|wants|wanted)$/.test(verb.low) || !OBJECT[who.low] || who.low === 'you' || !/^VB[PZD]?$/.test(next.tag) || /^(?:am|is|are|was|were|have|has|had|do|did|does)$/.test(next.low) && next.low !== 'have') return
  if (/^(?:what|all|whatever|that|thing|everything|who|whom)$/.test(words[at - 2].low)) return
  return mark(at + 1, at + 2, `${OBJECT[who.low]} to ${line.form(next, 'VB')}`, `Behind “${verb.text}” stands who, and “to”.`)
}

/** "I am live in Rome", "yoga is came from India" */
const being: Rule = (line, at) => {
  const { words } = line
  const [who, be, verb, after] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!/^(?:am|is|are|'m)$/.test(be.low) || be.spoken || verb.text !== verb.low) return
  // Only “am” and “'m” count here, since behind “is” or “are” a word like “work” or “love” can be
  // a noun.
  if (/^(?:live|work|study|want|need|go|come|speak|learn|think|know|love|play|hope)$/.test(verb.low) && (be.low === 'am' || be.low === "'m") && /^(?:in|at|to|with|a|the|my|for|that|very|on|from|english|about|near|and)$/.test(after.low)) {
    return mark(at, at + 1, verb.low, `“${verb.text}” needs no “${be.text}”.`)
  }
  if ((isNoun(who) || who.tag === 'PRP') && /^(?:came|became|went|began|grew|gave|took|ate|wrote|saw|did)$/.test(verb.low)) {
    return mark(at, at + 1, /^(?:became|began|grew)$/.test(verb.low) ? [`${be.low === 'is' ? 'has' : 'have'} ${line.form(verb, 'VBN', 'VBD')}`, verb.low] : verb.low, `Behind “${be.text}” no past form can stand.`)
  }
  return null
}

/** "I learn English for find a job." */
const aim: Rule = ({ words }, at) => {
  const [before, preposition, verb, after] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (preposition.low !== 'for' || preposition.spoken || !plain(verb) || !/^(?:DT|PRP\$?|NNS?|NNP|TO|JJ|IN)$/.test(after.tag) || after.tag === 'IN' && may(verb, 'NN') || /^(?:to|of)$/.test(after.low) && verb.low !== 'go' && verb.low !== 'arrive') return
  // A word that may be a noun is right behind “for”, as in “for work”. It counts as a verb if an
  // article, a possessive or a pronoun follows, so “for find a job” becomes “to find”; a few verbs
  // such as “study” and “buy” need no such proof.
  if (may(verb, 'NN') && !/^(?:DT|PRP\$|PRP)$/.test(after.tag) && !/^(?:study|learn|practice|practise|buy|improve)$/.test(verb.low) || /^(?:not|as|available)$/.test(before.low) || /^(?:suppose|be)$/.test(verb.low)) return
  return mark(at, at + 1, `to ${verb.low}`, 'What something is done for stands with “to”.')
}

/** "Children must learning a language." */
const modal: Rule = (line, at) => {
  const { words } = line
  const [who, can, verb] = [words[at - 1], words[at], words[at + 1]]
  if (!/^(?:can|could|must|should|will|would|might|may)$/.test(can.low) || can.tag !== 'MD' || verb.tag !== 'VBG' || verb.text !== verb.low || !/^(?:DT|PRP\$?|TO|NNP|RB)$/.test(words[at + 2].tag) && !ends(words[at + 2]) || !isNoun(who) && !SUBJECTS.has(who.low) && who.low !== 'you') return
  return mark(at + 1, at + 1, line.form(verb, 'VB'), `Behind “${can.text}” the verb stands in its plain form.`)
}

/** "What do you think about to go out?", "instead of to work" */
const preposition: Rule = (line, at) => {
  const { words } = line
  const [before, about, to, verb] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  // “About to go” is right where something is just going to happen, so “about” counts only behind
  // words of thinking, talking and worrying.
  if (to.low !== 'to' || verb.tag !== 'VB' || !(about.low === 'about' && /^(?:think|thinking|thought|dream|dreaming|talk|talked|talking|worried)$/.test(before.low)
    || /^(?:of|without|before|after)$/.test(about.low) && !/^(?:what|as|shortly|soon|long|speak|spoke|think|thought|made|heard)$/.test(before.low) && (about.low === 'without' || /^(?:instead|idea|afraid|tired|dream|think|thinking|opportunity|possibility)$/.test(before.low)))) return
  return mark(at + 1, at + 2, line.form(verb, 'VBG'), `Behind “${about.text}” the verb ends in “ing”.`)
}

/** "My dream is travel to Canada", "my hobby is draw" */
const dream: Rule = (line, at) => {
  const { words } = line
  const [mine, noun, is, verb] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (mine.tag !== 'PRP$' || !/^(?:is|was)$/.test(is.low) || !plain(verb) && !/^(?:draw|dance|paint|collect|sing|ride)$/.test(verb.low)) return
  if (/^(?:hobby|job|passion)$/.test(noun.low)) return mark(at + 3, at + 3, line.form(verb, 'VBG'), `Behind “${is.text}” the verb ends in “ing”.`)
  return /^(?:dream|goal|plan|wish|aim)$/.test(noun.low) ? mark(at + 3, at + 3, `to ${verb.low}`, 'Here the verb stands with “to”.') : null
}

/** "He went to the shop for buying bread." */
const purpose: Rule = (line, at) => {
  const { words } = line
  const [preposition, verb] = [words[at], words[at + 1]]
  if (preposition.low !== 'for' || preposition.spoken || !/^(?:buying|visiting|seeing|meeting|learning|studying|practising|practicing|getting)$/.test(verb.low) || !/^(?:DT|PRP\$?|NNS?|NNP|JJ)$/.test(words[at + 2].tag)) return
  // Goes back to the nearest verb, since “for” with “ing” is right behind many others: “she
  // thanked him for buying bread”. In “he went to the shop for buying bread” it passes “shop”,
  // “the” and “to” and stops at “went”. A comma or an empty word ends the search without a
  // finding.
  let place = at - 1
  while (words[place].low && !isVerb(words[place]) && !/^[,;:]$/.test(words[place].low)) place--
  return /^(?:go|goes|went|came|come|travel|travelled|traveled|drove|flew|moved)$/.test(words[place].low) ? mark(at, at + 1, `to ${line.form(verb, 'VB')}`, 'What something is done for stands with “to”.') : null
}

export const INFINITIVES: [string, Rule][] = [['ENGLISH_INFINITIVE', dream], ['ENGLISH_INFINITIVE', purpose], ['ENGLISH_MODAL', modal], ['ENGLISH_GERUND', preposition], ['ENGLISH_INFINITIVE', toless], ['ENGLISH_SECOND_VERB', doing], ['ENGLISH_WANT', wanting], ['ENGLISH_BE', being], ['ENGLISH_INFINITIVE', aim]]
