import { mark, rules, type Rule } from '../reading/marks'
import { ends, is, isDeterminer, isNoun, isSmall, isVerb, may, OBJECT_OF, set, SUBJECTS, tagged, type Word } from '../reading/words'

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
  const [mine, noun, be, verb] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (mine.tag !== 'PRP$' || !is(be, 'is was') || !plain(verb) && !is(verb, 'draw dance paint collect sing ride')) return
  if (is(noun, 'hobby job passion')) {
    return mark(at + 3, at + 3, line.form(verb, 'VBG'), `Behind “${be.text}” the verb ends in “ing”.`)
  }
  return is(noun, 'dream goal plan wish aim') ? mark(at + 3, at + 3, `to ${verb.low}`, 'Here the verb stands with “to”.') : null
}

/** "He went to the shop for buying bread." */
const purpose: Rule = (line, at) => {
  const { words } = line
  const [preposition, verb] = [words[at], words[at + 1]]
  if (preposition.low !== 'for' || preposition.spoken) return
  if (!is(verb, 'buying visiting seeing meeting learning studying practising practicing getting')) return
  if (!tagged(words[at + 2], 'DT PRP PRP$ NN NNS NNP JJ')) return
  let place = at - 1
  while (words[place].low && !isVerb(words[place]) && !is(words[place], ', ; :')) place--
  return is(words[place], 'go goes went came come travel travelled traveled drove flew moved')
    ? mark(at, at + 1, `to ${line.form(verb, 'VB')}`, 'What something is done for stands with “to”.')
    : null
}

/** "Children must learning a language." */
const modal: Rule = (line, at) => {
  const { words } = line
  const [who, can, verb] = [words[at - 1], words[at], words[at + 1]]
  if (!is(can, 'can could must should will would might may') || can.tag !== 'MD') return
  if (verb.tag !== 'VBG' || !isSmall(verb)) return
  if (!tagged(words[at + 2], 'DT PRP PRP$ TO NNP RB') && !ends(words[at + 2])) return
  if (!isNoun(who) && !is(who, SUBJECTS) && who.low !== 'you') return
  return mark(at + 1, at + 1, line.form(verb, 'VB'), `Behind “${can.text}” the verb stands in its plain form.`)
}

/** "What do you think about to go out?", "instead of to work" */
const preposition: Rule = (line, at) => {
  const { words } = line
  const [before, about, to, verb] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (to.low !== 'to' || verb.tag !== 'VB') return
  if (!(about.low === 'about' && is(before, 'think thinking thought dream dreaming talk talked talking worried')
    || is(about, 'of without before after')
      && !is(before, 'what as shortly soon long speak spoke think thought made heard')
      && (about.low === 'without'
        || is(before, 'instead idea afraid tired dream think thinking opportunity possibility')))) return
  return mark(at + 1, at + 2, line.form(verb, 'VBG'), `Behind “${about.text}” the verb ends in “ing”.`)
}

const TO = set(`
  want wants wanted decide decides decided hope hopes hoped plan plans planned wish wishes wished agree agreed refuse refuses
  refused promise promised try tries tried forget forgot learn learned like likes love prefer need needs needed manage managed`)
/** What may stand in front of a verb that is a sentence’s own. */
const BEFORE_VERB = set(`
  i you we they he she it would 'd n't not always also really people will who students only just never often usually sometimes`)
/** "You need bring a coat", "we like drink tea" */
const toless: Rule = ({ words }, at) => {
  const [before, verb, next, after] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!is(verb, TO) || verb.spoken) return
  if (!isVerb(verb) && verb.tag !== 'IN') return
  if (!plain(next) && !(next.low === 'help' && /^want/.test(verb.low) && tagged(after, 'PRP PRP$ DT JJ'))) return
  if (!tagged(next, 'VB VBP NN')) return
  if (!is(before, BEFORE_VERB)) return
  if (verb.low === 'need' && (is(before, "he she it not n't") || next.low === 'do')) return
  if (may(next, 'NN')
    && !tagged(after, 'DT PRP PRP$ TO IN NNP RB NNS NN')
    && !(after.low === 'and' && words[at + 3].tag === 'VB')
    && !ends(after)) return
  if (may(next, 'NN') && (ends(after) || tagged(after, 'IN RB')) && !is(next, 'go come live learn speak see eat become')) return
  return mark(at + 1, at + 1, `to ${next.low}`, `Behind “${verb.text}” the verb stands with “to”.`)
}

/** "I got used to live here", "it is worth to try", "I look forward to meet you" */
const doing: Rule = (line, at) => {
  const { words } = line
  const [before, to, verb] = [words[at - 1], words[at], words[at + 1]]
  if (to.low !== 'to' || !may(verb, 'VB') || !isSmall(verb)) return
  const used = before.low === 'used' && is(words[at - 2], "get got gets getting gotten am 'm become became")
    || is(words[at - 2], 'looking look looks looked') && before.low === 'forward'
  if (verb.tag !== 'VB' && !is(verb, PLAIN)) return
  if (before.low === 'intention' && words[at - 2].low === 'no') {
    return mark(at, at + 1, `of ${line.form(verb, 'VBG')}`, 'Behind “intention” stands “of”.')
  }
  if (is(words[at - 2], 'prohibit prohibits prohibited prevent prevents prevented discouraged discourages')
    && before.tag === 'PRP') {
    return mark(at, at + 1, `from ${line.form(verb, 'VBG')}`, `Behind “${words[at - 2].text}” stands “from”.`)
  }
  if (used) return mark(at + 1, at + 1, line.form(verb, 'VBG'), 'Behind this the verb ends in “ing”.')
  const worth = before.low === 'worth' && is(words[at - 2], "is was 's be are were really not")
  const busy = before.low === 'busy' && is(words[at - 2], "is was 'm be are am")
  if (is(before, 'dream dreams dreamed dreamt')
    && isVerb(before)
    && (is(words[at - 2], SUBJECTS)
      || isNoun(words[at - 2]) && isDeterminer(words[at - 3]))) {
    return mark(at, at + 1, `of ${line.form(verb, 'VBG')}`, 'Behind “dream” stands “of”.')
  }
  const minded = before.low === 'mind' && words[at - 2].low === 'you'
  const recommended = is(before, 'recommend recommends recommended suggest suggests suggested')
    && before.tag !== 'VBN'
    && (is(words[at - 2], SUBJECTS) || isNoun(words[at - 2]) && words[at - 3].tag === 'PRP$' || is(words[at - 2], "would 'd"))
  return worth || busy || minded || recommended
    ? mark(at, at + 1, line.form(verb, 'VBG'), `Behind “${before.text}” the verb ends in “ing”.`)
    : null
}

const OBJECT: Record<string, string> = { ...OBJECT_OF, you: 'you' }
/** "He wants I become a doctor." */
const wanting: Rule = (line, at) => {
  const { words } = line
  const [verb, that] = [words[at], words[at + 1]]
  if (is(verb, "need needs needed would 'd")
    && is(that, 'that like')) {
    const place = verb.low.startsWith('need') && that.low === 'that'
      ? at + 2
      : that.low === 'like' && words[at + 2].low === 'that' ? at + 3 : 0
    const [who, next] = [words[place], words[place + 1]]
    if (place
      && OBJECT[who.low]
      && isVerb(next)
      && !is(next, 'was were is are')
      && (is(words[at - 1], SUBJECTS)
        || words[at - 1].low === 'you')) {
      return mark(place - 1, place + 1, `${OBJECT[who.low]} to ${line.form(next, 'VB')}`,
        `Behind “${words[place - 2].text}” stands who, and “to”.`)
    }
  }
  const [who, next] = [words[at + 1], words[at + 2]]
  if (!is(verb, 'want wants wanted') || !OBJECT[who.low] || who.low === 'you') return
  if (!tagged(next, 'VB VBP VBZ VBD')) return
  if (is(next, 'am is are was were have has had do did does') && next.low !== 'have') return
  if (is(words[at - 2], 'what all whatever that thing everything who whom')) return
  return mark(at + 1, at + 2, `${OBJECT[who.low]} to ${line.form(next, 'VB')}`, `Behind “${verb.text}” stands who, and “to”.`)
}

/** "I am live in Rome", "yoga is came from India" */
const being: Rule = (line, at) => {
  const { words } = line
  const [who, be, verb, after] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!is(be, "am is are 'm") || be.spoken || !isSmall(verb)) return
  if (is(verb, 'live work study want need go come speak learn think know love play hope')
    && (is(be, "am 'm"))
    && is(after, 'in at to with a the my for that very on from english about near and')) {
    return mark(at, at + 1, verb.low, `“${verb.text}” needs no “${be.text}”.`)
  }
  if ((isNoun(who) || who.tag === 'PRP')
    && is(verb, 'came became went began grew gave took ate wrote saw did')) {
    return mark(at, at + 1, is(verb, 'became began grew') ? [`${be.low === 'is' ? 'has' : 'have'} ${line.form(verb, 'VBN', 'VBD')}`, verb.low] : verb.low,
      `Behind “${be.text}” no past form can stand.`)
  }
  return null
}

/** "I learn English for find a job." */
const aim: Rule = ({ words }, at) => {
  const [before, preposition, verb, after] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (preposition.low !== 'for' || preposition.spoken || !plain(verb)) return
  if (!tagged(after, 'DT PRP PRP$ NN NNS NNP TO JJ IN')) return
  if (after.tag === 'IN' && may(verb, 'NN')) return
  if (is(after, 'to of') && !is(verb, 'go arrive')) return
  if (may(verb, 'NN') && !tagged(after, 'DT PRP$ PRP') && !is(verb, 'study learn practice practise buy improve')) return
  if (is(before, 'not as available') || is(verb, 'suppose be')) return
  return mark(at, at + 1, `to ${verb.low}`, 'What something is done for stands with “to”.')
}

export const LEARNERS_INFINITIVES = rules(
  ['ENGLISH_INFINITIVE', dream, purpose],
  ['ENGLISH_MODAL', modal],
  ['ENGLISH_GERUND', preposition],
  ['ENGLISH_INFINITIVE', toless],
  ['ENGLISH_SECOND_VERB', doing],
  ['ENGLISH_WANT', wanting],
  ['ENGLISH_BE', being],
  ['ENGLISH_INFINITIVE', aim],
)
