/*
 * Checks which form a second verb takes behind a first verb, a preposition, or a verb with its
 * object, and proposes “to”, “ing”, the plain form or a clause with “that”. Each rule starts from
 * the governing word at its place, tests the words beside it by list and tag, and returns either a
 * mark or nothing. Words that can also be read as a noun or adjective are mostly passed over, so a
 * rule stays silent where the tag alone proves little. The word lists divide the verbs between the
 * two rules that share a name: what one handles as an “ing” verb, the other leaves at once.
 */
import { bent, pastOnly, plainOf } from '../reading/forms'
import { mark, rules, type Rule } from '../reading/marks'
import { AUXILIARY, ends, is, isDeterminer, isFiniteVerb, isNoun, isPlainVerb, isSmall, isVerb, may, OBJECT_OF, opens, PERSONS, set, SUBJECT_OF, SUBJECTS, tagged, type Word } from '../reading/words'

// The form of a second verb: "I enjoy to read", "without say a word", "let him to go", "I want that you come".

/** "I want that you come", "he suggested me to go" */
const thatClause: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], verb = words[at], that = words[at + 1], who = words[at + 2], next = words[at + 3]
  // The names fit the second pattern below; here `that` holds the pronoun and `who` holds “to”.
  // The lookup does two jobs: it proves that the pronoun is an object form and gives the subject
  // form for the new clause.
  if (is(verb, 'suggest suggested suggests') && SUBJECT_OF[that.low] && who.low === 'to' && next.tag === 'VB') {
    return mark(at + 1, at + 3, `that ${SUBJECT_OF[that.low]} ${next.low}`, `Behind “${verb.text}” stands “that”.`)
  }
  if (!is(verb, 'want wants wanted') || that.low !== 'that' || !is(who, PERSONS) || !isVerb(next)) return
  if (!is(before, SUBJECTS) && before.low !== "n't") return
  // Takes the lemma of the first verb reading, and the word as written if there is none. So “want
  // that he comes” finds “come” and turns “that he comes” into “him to come”.
  const plain = next.token?.readings.find(({ tag }) => tag?.startsWith('VB'))?.lemma ?? next.low
  return mark(at + 1, at + 3, `${OBJECT_OF[who.low] ?? who.low} to ${plain}`,
    `Behind “${verb.text}” stands who, and “to”.`)
}

/** Verbs behind which a second one ends in "ing". */
const WITH_ING = set(`
  enjoy enjoys enjoyed enjoying avoid avoids avoided avoiding finish finishes finished suggest suggests suggested practise
  practice practiced admit admits admitted deny denied denies dislike dislikes disliked keep keeps kept imagine miss misses
  missed mind minded risk risked`)
/** Verbs behind which a second one stands with "to". */
const WITH_TO = set(`
  want wants wanted decide decides decided hope hopes hoped plan plans planned agree agrees agreed refuse refuses refused
  promise promises promised expect expects expected manage manages managed offer offers offered wish wishes wished pretend
  pretended pretends afford learn learned`)
/** Of these, those behind which "to" can be right. */
const EITHER = set('keep keeps kept admit admitted admits practice practise practiced miss missed misses imagine risk risked')
/** Of these, those behind which none ends in "ing". */
const ONLY_TO = set(`
  afford want wants wanted decide decides decided hope hopes hoped agree agrees agreed refuse refuses refused promise promises
  promised manage manages managed expect expects expected pretend pretended`)
/** "I enjoy to read", "She avoids meet him" */
const enjoying: Rule = (line, at) => {
  const verb = line.words[at], next = line.words[at + 1], after = line.words[at + 2]
  // The list alone is not enough, since “practice” or “risk” may be nouns.
  if (!is(verb, WITH_ING) || !isVerb(verb)) return
  const says = `Behind “${verb.text}” the verb ends in “ing”.`
  if (next.low === 'to') {
    // Both “to” and the verb are replaced: “enjoy to read” becomes “enjoy reading”. Once “to”
    // follows, the test for a bare verb below is not reached.
    const right = after.tag === 'VB' && verb.tag !== 'VBN' && !is(verb, EITHER)
    return right ? mark(at + 1, at + 2, line.form(after, 'VBG'), says) : null
  }
  // A bare second verb is judged behind fewer verbs than one with “to”. These are beginnings of
  // words, so “enjoys” and “avoided” count too.
  if (!/^(?:enjoy|avoid|finish|dislike|keep|kept)/.test(verb.low)) return
  // The second reading matters: in “keep watch” the word can be a noun, and nothing is marked.
  const plain = isPlainVerb(next) && may(next, 'VB') && !may(next, 'NN JJ RB IN')
  return plain ? mark(at + 1, at + 1, line.form(next, 'VBG'), says) : null
}

/** "They agreed meet at noon", "I would like visit Japan", "He is going buy it" */
const wishing: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], verb = words[at], next = words[at + 1], after = words[at + 2]
  // Adjectives may pass because “able” and “likely” are handled below. The part behind “||” leaves
  // the “ing” verbs to `enjoying`, so that one place does not get two opposite proposals.
  if (!isVerb(verb) && !is(verb, WITH_TO) && verb.tag !== 'JJ' || is(verb, WITH_ING) && isVerb(verb)) return
  const right = (form: string) => mark(at + 1, at + 1, `to ${form}`, `Behind “${verb.text}” the verb stands with “to”.`)
  if (may(next, 'VB')) {
    // “Like” and “love” need “would” in front, since “like” alone is often no verb; “prefer”
    // counts without it.
    if (is(verb, 'like love prefer') && is(before, "would 'd") || is(verb, 'prefer prefers')) {
      if (isVerb(next) && !may(next, 'VBD VBN')) return right(next.low)
      // A verb mistaken for a noun is still caught if an object follows: in “would like visit
      // Japan” the name behind “visit” shows what it is.
      if (isSmall(next) && !may(next, 'IN DT JJ') && tagged(after, 'DT PRP PRP$ NNP')) return right(next.low)
    }
    // “Going” leads to “to” only behind a form of “be”, and “going home” and “going fishing” are
    // right as they stand.
    const going = verb.low === 'going' && is(before, "'m 're am is are was were") && !is(next, 'home fishing')
    if ((going || is(verb, 'likely able willing unable'))
      && isPlainVerb(next)
      && !may(next, 'JJ RB IN')
      && !words.slice(at - 3, at).some(({ tag }) => tag === 'MD')) return right(next.low)
  }
  if (!is(verb, WITH_TO) || !isVerb(verb) || !isSmall(next)) return
  // An “ing” word here could be the subject of a clause of its own, as in “We hope leaving early
  // helps”. So the seven words behind it may hold no finite verb.
  if (next.tag === 'VBG'
    && is(verb, ONLY_TO)
    // "He wants looking after"
    && !is(verb, 'wants want wanted')
    && !may(next, 'NN JJ')
    && !isNoun(after)
    && !words.slice(at + 2, at + 9).some(isFiniteVerb)) return right(line.form(next, 'VB'))
  if (!isPlainVerb(next) || !may(next, 'VB') || may(next, 'NN JJ RB IN VBD')) return
  return is(next, AUXILIARY) || opens(before) || ends(next) ? null : right(next.low)
}

/**
 * “At”, “in” and “to” are missing on purpose of the test below: they count only behind certain
 * words, such as “good at” or “interested in”.
 */
const PREPOSITIONS = set('of without by after before about for from')
/** "without say a word", "for buy food", "interested in learn" */
const behindPreposition: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], preposition = words[at], verb = words[at + 1], next = words[at + 2]
  const good = preposition.low === 'at' && before.low === 'good'
  if (!good
    && !is(preposition, PREPOSITIONS)
    && !(preposition.low === 'in' && is(before, 'interested succeed succeeded succeeds difficulty trouble experience'))
    && !(preposition.low === 'to' && accustomed(words, at))) return
  // Leaves set phrases such as “what for” and “kind of”, particles that belong to a verb, and
  // words that are followed by a quotation or bracket.
  if (is(before, 'none ever never how what kind sort') || preposition.tag === 'RP' || is(next, '" “ ‘ (')) return
  const able = before.low === 'good' && is(verb, 'swim cook draw paint run dance sing drive write speak play ski')
  if (!isPlainVerb(verb)
    && !able
    && !is(verb, 'buy get see go eat make take find learn give know say meet become choose speak')) return
  if (!may(verb, 'VB') || may(verb, 'JJ RB IN DT VBD') || !isSmall(verb)) return
  // “Do” and “have” are helpers but also full verbs, as in “without have a ticket”, so they alone
  // go on.
  if (is(verb, AUXILIARY) && !is(verb, 'do have')) return
  // "Before say ten", "for be it known", "for want of", "by and go"
  if (verb.low === 'say' && next.tag === 'CD' || verb.low === 'want' && next.low === 'of') return
  if (verb.low === 'leave' && !tagged(next, 'DT PRP PRP$ NNP')) return
  if (verb.low === 'be' && preposition.low === 'for' || preposition.low === 'by' && before.low === 'and') return
  if (preposition.low === 'before' && words.slice(at - 4, at).some(({ tag }) => tag === 'MD')) return
  if (may(verb, 'NN')) {
    // Where the word can be a noun, the next one must prove it a verb. Behind “of”, “without” and
    // “from” only a pronoun does: “without help” stops here, “without help him” can go on.
    if (is(preposition, 'of without from') && !tagged(next, 'PRP PRP$')) return
    if (!able && !tagged(next, 'DT PRP PRP$')) return
  }
  const doing = line.form(verb, 'VBG')
  // “For” is replaced together with the verb, because either word may be the wrong one: “for buy”
  // offers “to buy” and “for buying”. Behind the others only the verb changes.
  return preposition.low === 'for'
    ? mark(at, at + 1, [`to ${verb.low}`, `for ${doing}`], 'Behind “for” no plain form of a verb can stand.')
    : mark(at + 1, at + 1, doing, `Behind “${preposition.text}” the verb ends in “ing”.`)
}

/** Whether "to" goes with a noun here: "look forward to", "he is used to". */
function accustomed(words: Word[], at: number): boolean {
  const outer = words[at - 2], before = words[at - 1], verb = words[at + 1]
  if (before.low === 'forward') return /^look/.test(outer.low)
  if (before.low !== 'used') return is(before, 'addicted devoted objected')
  // Steps over a negation to find “be”. In “he is not used to get”, “to” is at `at`, “not” at - 2,
  // so “is” is found at - 3 and “he” at - 4.
  const place = is(outer, "not n't") ? at - 3 : at - 2
  const who = words[place - 1], be = words[place]
  if (is(be, "am 'm get gets getting got")) return true
  // “The knife was used to cut bread” is right, so these forms also need a pronoun as subject and
  // a verb that suits a habit.
  return is(be, "is are was were 's 're")
    && is(who, SUBJECTS)
    && is(verb, 'get wake live work see hear have be go eat sleep do wait speak drive think')
}

/** "let him to go", "made me to cry", "let him goes", "saw her went" */
const madeDo: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], verb = words[at], who = words[at + 1], next = words[at + 2], after = words[at + 3]
  const plain = (place: number) => mark(place, place, plainOf(line, words[place]),
    `Behind “${verb.text}” and its object the verb stands in its plain form.`)
  // The excluded verbs may belong to an earlier subject: in “the man who saw him was tall”, “was”
  // goes with “man”.
  if (is(verb, 'see saw watched heard felt hear watch')
    && is(who, 'me him her us them')
    && pastOnly(next)
    && !is(next, 'was were had')) return plain(at + 2)
  // The object takes two words here, so the verb stands one place further on, as in “saw the man
  // went”.
  if (is(verb, 'watched watch watching saw see')
    && isDeterminer(who)
    && next.tag === 'NN'
    && pastOnly(after)
    && !is(after, 'was were had did')) return plain(at + 3)
  if (is(verb, 'make makes let lets help helps')
    && who.tag === 'NNS'
    && next.tag === 'VBZ'
    && !may(next, 'VB')
    && next.low !== 'is') return plain(at + 2)
  if (!is(verb, 'let lets make makes made making letting') || !is(who, 'me him her us them you it')) return
  // “Made it to the station” is right, so “it” is left alone behind the forms of “make”. Otherwise
  // “to cry” shrinks to “cry”.
  if (next.low === 'to' && may(after, 'VB') && after.space && !(verb.low.startsWith('ma') && who.low === 'it')) {
    return mark(at + 2, at + 3, after.low, `Behind “${verb.text}” and its object the verb stands without “to”.`)
  }
  if (before.low === 'had' || !tagged(next, 'VBZ VBD') || !bent(next)) return
  // In “makes her plans” the last word can be a noun, and the pronoun then owns it, so nothing is
  // marked.
  return may(next, 'VBN NNS JJ') || is(next, 'was were is amends') ? null : plain(at + 2)
}

const ASKING = set('want wants wanted asked told allow allowed invited ordered forced expect expected taught advised begged')
/** "I want you come with me" */
const askedTo: Rule = ({ words }, at) => {
  const before = words[at - 1], verb = words[at], who = words[at + 1], next = words[at + 2], after = words[at + 3]
  if (!is(verb, ASKING) || !is(who, 'me him her us them you') || verb.spoken) return
  if (is(before, "am is are was were been 'm 're") || is(after, '" “')) return
  // “Asked her help” stays, since “help” can be a noun; “want you come” gets its “to”.
  if (!may(next, 'VB') || may(next, 'NN JJ RB VBD VBN IN') || !isSmall(next) || next.low === 'be') return
  return mark(at + 2, at + 2, `to ${next.low}`, `Behind “${verb.text}” and its object the verb stands with “to”.`)
}

export const SECOND = rules(
  ['ENGLISH_WANT', thatClause],
  ['ENGLISH_SECOND_VERB', enjoying, wishing],
  ['ENGLISH_GERUND', behindPreposition],
  ['ENGLISH_MAKE', madeDo, askedTo],
)
