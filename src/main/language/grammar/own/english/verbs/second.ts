import { bent, pastOnly, plainOf } from '../reading/forms'
import { mark, rules, type Rule } from '../reading/marks'
import { AUXILIARY, ends, is, isDeterminer, isFiniteVerb, isNoun, isPlainVerb, isSmall, isVerb, may, OBJECT_OF, opens, set, SUBJECT_OF, SUBJECTS, tagged } from '../reading/words'

// The form of a second verb: "I enjoy to read", "without say a word", "let him to go", "I want that you come".

/** "I want that you come", "he suggested me to go" */
const thatClause: Rule = ({ words }, at) => {
  const [verb, that, who, next] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (is(verb, 'want wants wanted')
    && that.low === 'that'
    && (OBJECT_OF[who.low] || is(who, 'you it'))
    && isVerb(next)
    && (is(words[at - 1], SUBJECTS) || words[at - 1].low === "n't")) {
    const plain = next.token?.readings.find(({ tag }) => tag?.startsWith('VB'))?.lemma ?? next.low
    return mark(at + 1, at + 3, `${OBJECT_OF[who.low] ?? who.low} to ${plain}`, `Behind “${verb.text}” stands who, and “to”.`)
  }
  if (is(verb, 'suggest suggested suggests') && SUBJECT_OF[that.low] && who.low === 'to' && next.tag === 'VB') {
    return mark(at + 1, at + 3, `that ${SUBJECT_OF[that.low]} ${next.low}`, `Behind “${verb.text}” stands “that”.`)
  }
  return null
}

/** Verbs with a second verb in "ing" behind them, and those with one behind "to". */
const WITH_ING = set(`
  enjoy enjoys enjoyed enjoying avoid avoids avoided avoiding finish finishes finished suggest suggests suggested practise
  practice practiced admit admits admitted deny denied denies dislike dislikes disliked keep keeps kept imagine miss misses
  missed mind minded risk risked`)
const WITH_TO = set(`
  want wants wanted decide decides decided hope hopes hoped plan plans planned agree agrees agreed refuse refuses refused
  promise promises promised expect expects expected manage manages managed offer offers offered wish wishes wished pretend
  pretended pretends afford learn learned`)
const secondVerb: Rule = (line, at) => {
  const { words } = line
  const [before, verb, next] = [words[at - 1], words[at], words[at + 1]]
  if (!isVerb(verb) && !is(verb, WITH_ING) && !is(verb, WITH_TO) && verb.tag !== 'JJ') return
  if (is(verb, WITH_ING) && isVerb(verb)) {
    if (verb.tag !== 'VBN'
      && next.low === 'to'
      && words[at + 2].tag === 'VB'
      && !is(verb, 'keep keeps kept admit admitted admits practice practise practiced miss missed misses imagine finish finished finishes avoid avoids avoided risk risked')) {
      return mark(at + 1, at + 2, line.form(words[at + 2], 'VBG'), `Behind “${verb.text}” the verb ends in “ing”.`)
    }
    if (next.low === 'to' && words[at + 2].tag === 'VB' && /^(?:avoid|finish)/.test(verb.low) && verb.tag !== 'VBN') {
      return mark(at + 1, at + 2, line.form(words[at + 2], 'VBG'), `Behind “${verb.text}” the verb ends in “ing”.`)
    }
    if (isPlainVerb(next)
      && may(next, 'VB')
      && !may(next, 'NN JJ RB IN')
      && /^(?:enjoy|avoid|finish|dislike|keep|kept)/.test(verb.low)) {
      return mark(at + 1, at + 1, line.form(next, 'VBG'), `Behind “${verb.text}” the verb ends in “ing”.`)
    }
    return null
  }
  // "would like visit Japan", "is likely buy it"
  const liking = is(verb, 'like love prefer') && is(before, "would 'd") || is(verb, 'prefer prefers')
  const likely = (is(verb, 'likely able willing unable')
    || verb.low === 'going' && is(before, "'m 're am is are was were") && !is(next, 'home fishing'))
    && may(next, 'VB')
    && !may(next, 'JJ RB IN')
    && !words.slice(at - 3, at).some(({ tag }) => tag === 'MD')
  if (liking && isVerb(next) && may(next, 'VB') && !may(next, 'VBD VBN')
    || likely && isPlainVerb(next)
    || liking
      && may(next, 'VB')
      && isSmall(next)
      && tagged(words[at + 2], 'DT PRP PRP$ NNP')
      && !may(next, 'IN DT JJ')) {
    return mark(at + 1, at + 1, `to ${next.low}`, `Behind “${verb.text}” the verb stands with “to”.`)
  }
  if (!is(verb, WITH_TO) || !isVerb(verb) || !isSmall(next)) return
  if (next.tag === 'VBG'
    && !may(next, 'NN JJ')
    && !isNoun(words[at + 2])
    && !words.slice(at + 2, at + 9).some(isFiniteVerb)
    && is(verb, 'afford want wants wanted decide decides decided hope hopes hoped agree agrees agreed refuse refuses refused promise promises promised manage manages managed expect expects expected pretend pretended')) {
    return mark(at + 1, at + 1, `to ${line.form(next, 'VB')}`, `Behind “${verb.text}” the verb stands with “to”.`)
  }
  if (isPlainVerb(next)
    && may(next, 'VB')
    && !may(next, 'NN JJ RB IN VBD')
    && !is(next, AUXILIARY)
    && !opens(before)
    && !ends(next)) {
    return mark(at + 1, at + 1, `to ${next.low}`, `Behind “${verb.text}” the verb stands with “to”.`)
  }
  return null
}

const PREPOSITIONS = set('of without by after before about for from')
/** "without say a word", "for buy food", "interested in learn" */
const behindPreposition: Rule = (line, at) => {
  const { words } = line
  const [before, preposition, verb, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  const be = is(words[at - 2], "not n't") ? at - 3 : at - 2
  const used = preposition.low === 'to'
    && (before.low === 'forward' && /^look/.test(words[at - 2].low)
      || is(before, 'accustomed addicted devoted objected')
      || before.low === 'used'
        && (is(words[be], "am 'm get gets getting got")
          || is(words[be], "is are was were 's 're")
            && is(words[be - 1], SUBJECTS)
            && is(verb, 'get wake live work see hear have be go eat sleep do wait speak drive think')))
  if (!(is(preposition, PREPOSITIONS)
    || used
    || preposition.low === 'in' && is(before, 'interested succeed succeeded succeeds difficulty trouble experience')
    || preposition.low === 'at' && before.low === 'good')) return
  const good = before.low === 'good' && is(verb, 'swim cook draw paint run dance sing drive write speak play ski')
  if (!isPlainVerb(verb)
    && !good
    && !is(verb, 'buy get see go eat make take find learn give know say meet become choose speak')) return
  if (!may(verb, 'VB') || may(verb, 'JJ RB IN DT VBD') || is(before, 'none ever never')) return
  if (verb.low === 'say' && next.tag === 'CD') return
  if (!isSmall(verb)) return
  if (is(verb, AUXILIARY) && !is(verb, 'do have')) return
  if (preposition.low === 'before' && words.slice(at - 4, at).some(({ tag }) => tag === 'MD')) return
  if (verb.low === 'be' && preposition.low === 'for') return
  if (verb.low === 'want' && next.low === 'of') return
  if (preposition.low === 'by' && before.low === 'and') return
  if (may(verb, 'NN') && is(preposition, 'of without from') && !tagged(next, 'PRP PRP$')) return
  if (may(verb, 'NN') && !good && !tagged(next, 'DT PRP PRP$')) return
  if (is(next, '" “ ‘ (') || preposition.tag === 'RP' || is(before, 'how what kind sort')) return
  const doing = line.form(verb, 'VBG')
  return preposition.low === 'for'
    ? mark(at, at + 1, [`to ${verb.low}`, `for ${doing}`], 'Behind “for” no plain form of a verb can stand.')
    : mark(at + 1, at + 1, doing, `Behind “${preposition.text}” the verb ends in “ing”.`)
}

/** "let him to go", "made me to cry", "let him goes" */
const madeDo: Rule = (line, at) => {
  const { words } = line
  const [before, verb, who] = [words[at - 1], words[at], words[at + 1]]
  if (is(verb, 'see saw watched heard felt hear watch')
    && is(who, 'me him her us them')
    && pastOnly(words[at + 2])
    && !is(words[at + 2], 'was were had')) {
    return mark(at + 2, at + 2, plainOf(line, words[at + 2]), `Behind “${verb.text}” and its object the verb stands in its plain form.`)
  }
  if (is(verb, 'watched watch watching saw see')
    && isDeterminer(who)
    && words[at + 2].tag === 'NN'
    && pastOnly(words[at + 3])
    && !is(words[at + 3], 'was were had did')) {
    return mark(at + 3, at + 3, plainOf(line, words[at + 3]), `Behind “${verb.text}” and its object the verb stands in its plain form.`)
  }
  if (is(verb, 'make makes let lets help helps')
    && who.tag === 'NNS'
    && words[at + 2].tag === 'VBZ'
    && !may(words[at + 2], 'VB')
    && words[at + 2].low !== 'is') {
    return mark(at + 2, at + 2, plainOf(line, words[at + 2]), `Behind “${verb.text}” and its object the verb stands in its plain form.`)
  }
  if (!is(verb, 'let lets make makes made making letting') || !is(who, 'me him her us them you it')) return
  const [next, after] = [words[at + 2], words[at + 3]]
  if (next.low === 'to' && may(after, 'VB') && after.space && !(verb.low.startsWith('ma') && who.low === 'it')) {
    return mark(at + 2, at + 3, after.low, `Behind “${verb.text}” and its object the verb stands without “to”.`)
  }
  if (before.low !== 'had'
    && tagged(next, 'VBZ VBD')
    && bent(next)
    && !may(next, 'VBN NNS JJ')
    && !is(next, 'was were is amends')) {
    return mark(at + 2, at + 2, plainOf(line, next), `Behind “${verb.text}” and its object the verb stands in its plain form.`)
  }
  return null
}

/** "I want you come with me" */
const askedTo: Rule = ({ words }, at) => {
  const [verb, who, next, after] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (!is(verb, 'want wants wanted asked told allow allowed invited ordered forced expect expected taught advised begged')) return
  if (!is(who, 'me him her us them you') || verb.spoken) return
  if (is(words[at - 1], "am is are was were been 'm 're") || !may(next, 'VB')) return
  if (may(next, 'NN JJ RB VBD VBN IN') || !isSmall(next) || next.low === 'be') return
  if (is(after, '" “')) return
  return mark(at + 2, at + 2, `to ${next.low}`, `Behind “${verb.text}” and its object the verb stands with “to”.`)
}

export const SECOND = rules(
  ['ENGLISH_WANT', thatClause],
  ['ENGLISH_SECOND_VERB', secondVerb],
  ['ENGLISH_GERUND', behindPreposition],
  ['ENGLISH_MAKE', madeDo, askedTo],
)
