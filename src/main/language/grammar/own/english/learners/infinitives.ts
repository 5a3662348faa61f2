/*
 * Finds a second verb whose form does not suit the word in front of it, and puts the right form in
 * its place. A rule gets a line and an index, reads the tagged words around that index, and leaves
 * with nothing as soon as a condition fails. If all hold, it marks a range of words, both ends
 * included, with the new wording and a short reason. Neighbours are read without a bounds check,
 * so the list must hold words on both sides of the index. The rules share only constant word lists
 * and keep nothing between calls.
 */
import { mark, rules, type Rule } from '../reading/marks'
import { back, ends, is, isDeterminer, isNoun, isSmall, isVerb, may, OBJECT_OF, set, SUBJECTS, tagged, type Word } from '../reading/words'

// A second verb in a form that its first one does not take: "need bring", "used to live with it", "he wants I come".

const PLAIN = set(`
  go come live work study travel visit play talk drink sleep walk learn buy bring eat see meet take make get become write read
  speak watch swim cook change practice practise improve start`)
/** Surely a verb in its plain form, and nothing else. */
const plain = (word: Word): boolean => isSmall(word) && word.space && may(word, 'VB') && !may(word, 'NN JJ RB IN VBD VBN DT')
  || is(word, PLAIN)

/** "My dream is travel to Canada", "my hobby is draw" */
const dream: Rule = (line, at) => {
  const { words } = line
  const mine = words[at], noun = words[at + 1], be = words[at + 2], verb = words[at + 3]
  // The extra list lets in verbs that `plain` may turn down because they can be nouns as well.
  if (mine.tag !== 'PRP$' || !is(be, 'is was') || !plain(verb) && !is(verb, 'draw dance paint collect sing ride')) return
  // The noun decides the form: “my hobby is draw” gives “drawing”, “my dream is travel” gives “to
  // travel”.
  if (is(noun, 'hobby job passion')) {
    return mark(at + 3, at + 3, line.form(verb, 'VBG'), `Behind “${be.text}” the verb ends in “ing”.`)
  }
  if (!is(noun, 'dream goal plan wish aim')) return
  return mark(at + 3, at + 3, `to ${verb.low}`, 'Here the verb stands with “to”.')
}

/** "He went to the shop for buying bread." */
const purpose: Rule = (line, at) => {
  const { words } = line
  const preposition = words[at], verb = words[at + 1], next = words[at + 2]
  if (preposition.low !== 'for' || preposition.spoken || !tagged(next, 'DT PRP PRP$ NN NNS NNP JJ')) return
  if (!is(verb, 'buying visiting seeing meeting learning studying practising practicing getting')) return
  // Looks back no further than the last comma, semicolon or colon and takes the nearest verb. In
  // “He went to the shop for buying bread” that is “went”; if another verb stood in between, that
  // one would have to be in the list.
  const going = words.slice(back(words, at - 1, ', ; :') + 1, at).findLast(isVerb)
  if (!going || !is(going, 'go goes went came come travel travelled traveled drove flew moved')) return
  return mark(at, at + 1, `to ${line.form(verb, 'VB')}`, 'What something is done for stands with “to”.')
}

/** "Children must learning a language." */
const modal: Rule = (line, at) => {
  const { words } = line
  const who = words[at - 1], can = words[at], verb = words[at + 1], next = words[at + 2]
  // The tag is asked for besides the word, so that “can” or “might” as a noun does not count.
  if (can.tag !== 'MD' || !is(can, 'can could must should will would might may')) return
  if (verb.tag !== 'VBG' || !isSmall(verb) || !tagged(next, 'DT PRP PRP$ TO NNP RB') && !ends(next)) return
  if (!isNoun(who) && !is(who, SUBJECTS) && who.low !== 'you') return
  return mark(at + 1, at + 1, line.form(verb, 'VB'), `Behind “${can.text}” the verb stands in its plain form.`)
}

/** "What do you think about to go out?", "instead of to work" */
const preposition: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], about = words[at], to = words[at + 1], verb = words[at + 2]
  if (to.low !== 'to' || verb.tag !== 'VB') return
  // “about” and “of” need a listed word in front. “without” works the other way round: it counts
  // unless a listed word stands there, as in “what to do without”.
  const right = about.low === 'about' ? is(before, 'think thinking thought dream dreaming talk talked talking worried')
    : about.low === 'without' ? !is(before, 'what as shortly soon long speak spoke think thought made heard')
    : is(about, 'of before after') && is(before, 'instead idea afraid tired dream thinking opportunity possibility')
  // The range takes in “to”, which therefore goes: “think about to go out” becomes “think about
  // going out”.
  return right ? mark(at + 1, at + 2, line.form(verb, 'VBG'), `Behind “${about.text}” the verb ends in “ing”.`) : null
}

/**
 * First verbs that ask for “to” before the next one.
 */
const TO = set(`
  want wants wanted decide decides decided hope hopes hoped plan plans planned wish wishes wished agree agreed refuse refuses
  refused promise promised try tries tried forget forgot learn learned like likes love prefer need needs needed manage managed`)
/** What may stand in front of a verb that is a sentence’s own. */
const BEFORE_VERB = set(`
  i you we they he she it would 'd n't not always also really people will who students only just never often usually sometimes`)
/** "You need bring a coat", "we like drink tea" */
const toless: Rule = ({ words }, at) => {
  const before = words[at - 1], verb = words[at], next = words[at + 1], after = words[at + 2]
  // “like” may be tagged as a preposition, hence IN; the word in front then has to vouch that it
  // is a verb here.
  if (!is(verb, TO) || verb.spoken || !isVerb(verb) && verb.tag !== 'IN' || !is(before, BEFORE_VERB)) return
  // “help” is mostly a noun behind “want”, so it counts only with something behind it that can be
  // its object: “wants help me”.
  const help = next.low === 'help' && /^want/.test(verb.low) && tagged(after, 'PRP PRP$ DT JJ')
  if (!plain(next) && !help || !tagged(next, 'VB VBP NN')) return
  // "He need not come", "We need do nothing"
  if (verb.low === 'need' && (is(before, "he she it not n't") || next.low === 'do')) return
  if (may(next, 'NN')) {
    const joined = after.low === 'and' && words[at + 3].tag === 'VB'
    if (!tagged(after, 'DT PRP PRP$ TO IN NNP RB NNS NN') && !joined && !ends(after)) return
    if ((ends(after) || tagged(after, 'IN RB')) && !is(next, 'go come live learn speak see eat become')) return
  }
  return mark(at + 1, at + 1, `to ${next.low}`, `Behind “${verb.text}” the verb stands with “to”.`)
}

/** "I got used to live here", "it is worth to try", "I look forward to meet you" */
const doing: Rule = (line, at) => {
  const { words } = line
  const the = words[at - 3], outer = words[at - 2], before = words[at - 1], to = words[at], verb = words[at + 1]
  // A verb tagged as something else still counts if it is in PLAIN.
  if (to.low !== 'to' || !may(verb, 'VB') || !isSmall(verb) || verb.tag !== 'VB' && !is(verb, PLAIN)) return
  const ing = line.form(verb, 'VBG')
  // Replaces “to” along with the verb, for the cases where “to” has to go.
  const whole = (right: string, says: string) => mark(at, at + 1, right, says)
  if (before.low === 'intention' && outer.low === 'no') return whole(`of ${ing}`, 'Behind “intention” stands “of”.')
  if (before.tag === 'PRP' && is(outer, 'prohibit prohibits prohibited prevent prevents prevented discouraged discourages')) {
    return whole(`from ${ing}`, `Behind “${outer.text}” stands “from”.`)
  }
  // “used” needs a form of “get” or the like in front, since “he used to live here” is right. “is
  // used to” stays out too: “a knife is used to cut” is right as well.
  const used = before.low === 'used' && is(outer, "get got gets getting gotten am 'm become became")
  if (used || before.low === 'forward' && is(outer, 'looking look looks looked')) {
    // Only the verb is replaced. Here “to” is a preposition and stays: “got used to living”.
    return mark(at + 1, at + 1, ing, 'Behind this the verb ends in “ing”.')
  }
  const who = is(outer, SUBJECTS)
  // “dream” must be the verb of a subject, because “my dream to travel” is right.
  if (is(before, 'dream dreams dreamed dreamt') && isVerb(before) && (who || isNoun(outer) && isDeterminer(the))) {
    return whole(`of ${ing}`, 'Behind “dream” stands “of”.')
  }
  // The word in front of each keeps other uses out: “mind” counts only behind “you”, and a
  // participle such as “recommended” in “it is recommended to book” is turned down by its tag.
  const right = before.low === 'worth' ? is(outer, "is was 's be are were really not")
    : before.low === 'busy' ? is(outer, "is was 'm be are am")
    : before.low === 'mind' ? outer.low === 'you'
    : is(before, 'recommend recommends recommended suggest suggests suggested')
      && before.tag !== 'VBN'
      && (who || isNoun(outer) && the.tag === 'PRP$' || is(outer, "would 'd"))
  return right ? whole(ing, `Behind “${before.text}” the verb ends in “ing”.`) : null
}

/** "He wants I become a doctor." */
const wanting: Rule = (line, at) => {
  const { words } = line
  const outer = words[at - 2], verb = words[at], who = words[at + 1], next = words[at + 2]
  const right = OBJECT_OF[who.low]
  if (!is(verb, 'want wants wanted') || !right || !tagged(next, 'VB VBP VBZ VBD')) return
  if (is(next, 'am is are was were has had do did does')) return
  // "All he wants I have."
  if (is(outer, 'what all whatever that thing everything who whom')) return
  return mark(at + 1, at + 2, `${right} to ${line.form(next, 'VB')}`, `Behind “${verb.text}” stands who, and “to”.`)
}

/** "I need that you help me", "I would like that you come" */
const needing: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], verb = words[at]
  const need = is(verb, 'need needs needed')
  if (!need && !is(verb, "would 'd") || !is(before, SUBJECTS) && before.low !== 'you') return
  // The index where “that” should stand: two on behind “like”, one on behind “need”. “would”
  // without “like” gives 0, which the check below reads as no match.
  const that = words[at + 1].low === 'like' ? at + 2 : need ? at + 1 : 0
  const who = words[that + 1], next = words[that + 2]
  if (!that || words[that].low !== 'that' || !is(who, 'i he she we they you')) return
  if (!isVerb(next) || is(next, 'was were is are')) return
  // Replaces “that”, the pronoun and the verb together: “that you help” becomes “you to help”. A
  // pronoun without an entry in OBJECT_OF stays as it is.
  return mark(that, that + 2, `${OBJECT_OF[who.low] ?? who.low} to ${line.form(next, 'VB')}`,
    `Behind “${words[that - 1].text}” stands who, and “to”.`)
}

/** "I am live in Rome", "yoga is came from India" */
const being: Rule = (line, at) => {
  const { words } = line
  const who = words[at - 1], be = words[at], verb = words[at + 1], after = words[at + 2]
  if (!is(be, "am is are 'm") || be.spoken || !isSmall(verb)) return
  // Only “am” is handled here, because its subject is “I” and the bare verb then fits without an
  // “s”.
  if (is(be, "am 'm")
    && is(verb, 'live work study want need go come speak learn think know love play hope')
    && is(after, 'in at to with a the my for that very on from english about near and')) {
    return mark(at, at + 1, verb.low, `“${verb.text}” needs no “${be.text}”.`)
  }
  if (!isNoun(who) && who.tag !== 'PRP') return
  // Each of these differs from its participle (“went” and “gone”, “took” and “taken”), so none can
  // be a passive behind “is”.
  if (!is(verb, 'came became went began grew gave took ate wrote saw did')) return
  const perfect = `${be.low === 'is' ? 'has' : 'have'} ${line.form(verb, 'VBN', 'VBD')}`
  // “is became” offers both “has become” and “became”; “is came” offers just “came”.
  return mark(at, at + 1, is(verb, 'became began grew') ? [perfect, verb.low] : verb.low,
    `Behind “${be.text}” no past form can stand.`)
}

/** "I learn English for find a job." */
const aim: Rule = ({ words }, at) => {
  const before = words[at - 1], preposition = words[at], verb = words[at + 1], next = words[at + 2]
  if (preposition.low !== 'for' || preposition.spoken || !plain(verb) || is(verb, 'suppose be')) return
  if (!tagged(next, 'DT PRP PRP$ NN NNS NNP TO JJ IN') || is(before, 'not as available')) return
  // Before “to” or “of” the word is likely a noun, so only “go” and “arrive” pass.
  if (is(next, 'to of') && !is(verb, 'go arrive')) return
  // "for change in the city", "for work experience"
  if (may(verb, 'NN') && next.tag === 'IN') return
  // A possible noun needs a determiner or pronoun behind it, which keeps out “for travel
  // agencies”. The listed verbs are spared that test.
  if (may(verb, 'NN') && !tagged(next, 'DT PRP$ PRP') && !is(verb, 'study learn practice practise buy improve')) return
  return mark(at, at + 1, `to ${verb.low}`, 'What something is done for stands with “to”.')
}

/**
 * ENGLISH_INFINITIVE heads three entries, so an id does not lead to a single rule. `needing` and
 * `wanting` share no first verb and cannot both match at one index.
 */
export const LEARNERS_INFINITIVES = rules(
  ['ENGLISH_INFINITIVE', dream, purpose],
  ['ENGLISH_MODAL', modal],
  ['ENGLISH_GERUND', preposition],
  ['ENGLISH_INFINITIVE', toless],
  ['ENGLISH_SECOND_VERB', doing],
  ['ENGLISH_WANT', needing, wanting],
  ['ENGLISH_BE', being],
  ['ENGLISH_INFINITIVE', aim],
)
