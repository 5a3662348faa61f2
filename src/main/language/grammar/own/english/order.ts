/*
 * Finds sentences whose words stand in the wrong order, or where a small word is missing or left
 * over. A rule is called with the place of one key word, such as the question word, the comma or
 * the verb, and reads its neighbours by fixed distances from there. If they fit the pattern, it
 * returns a mark over the words to replace, with the new wording; otherwise it returns nothing.
 * Two rules also ask the line for another form of a verb when the tense or person has to move onto
 * it.
 */
import { SUBJECTS } from './clause'
import { FIRST } from './line'
import { mark, type Rule } from './marks'
import { COUNTED } from './usual'
import { ends, has, is, isEdge, isFiniteVerb, isNoun, isVerb, set, skip, tagged, type Word } from './words'

// The order of words in a sentence, and words that are missing or left over in it.

const join = (...words: (Word | string)[]): string => words.map(word => typeof word === 'string'
  ? word
  : word.low === 'i' ? 'I' : word.text).join(' ')

/**
 * The pronouns are here because the verb may stand one word further back, as in “she asked me
 * where”. The rule then looks for that verb itself.
 */
const ASKING = set(`
  know knows knew wonder wondered wondering remember understand tell me him her us them see idea sure explain ask asked forgot
  forget`)
/** "I don't know what is it", "she asked me where do I live" */
const asked: Rule = (line, at) => {
  const { words } = line
  const [before, wh, be, who, next] = [words[at - 1], words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (!is(wh, 'what where why when how who') || !is(before, ASKING)) return
  if (is(before, 'me him her us them') && !is(words[at - 2], 'ask asked asks tell told show showed')) return
  const says = 'A question inside a sentence keeps the order of a statement.'
  if (is(be, 'is was are were')) {
    if (is(who, 'i he she it they we you')) return ends(next) || tagged(next, 'VBG RB IN') ? mark(at + 1, at + 2, join(who, be), says) : null
    if (!is(who, 'my his her your their our') && !(who.low === 'the' && is(wh, 'where why when how'))) return
    return isNoun(next) && ends(words[at + 4]) ? mark(at + 1, at + 3, join(who, next, be), says) : null
  }
  if (!is(be, 'do does did') || !is(who, 'i he she it they we you') || next.tag !== 'VB') return
  if (wh.low === 'how' && before.low === 'know') return
  // Without “do” its tense and person move to the verb: “where did he go” becomes “he went” and
  // “where does he live” becomes “he lives”. Behind plain “do” the verb stays as it is.
  const verb = be.low === 'do' ? next.low : line.form(next, be.low === 'does' ? 'VBZ' : 'VBD')
  return mark(at + 1, at + 3, join(who, verb), says)
}

/** "Why you didn't tell me?" */
const unturned: Rule = ({ words }, at) => {
  const [wh, who, verb, not] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (!is(wh, 'why where when how') || !isEdge(words[at - 1])) return
  if (!is(who, 'i he she it we you they')) return
  // “Ca” and “wo” are what is left of “can't” and “won't”, since “n't” is a word of its own here.
  if (!is(verb, 'do does did is are was were can could will would should have has ca wo')) return
  // Without a question mark, “why you left” may be a part of a statement. A comma hints at a
  // clause in front, as in “When you can, will you call?”.
  if (!has(words, '?') || has(words, ',')) return
  const denied = not.low === "n't"
  return mark(at + 1, denied ? at + 3 : at + 2, `${verb.text}${denied ? "n't" : ''} ${who.low === 'i' ? 'I' : who.text}`, 'In a question the verb stands in front of who does it.')
}

/** "Although he was tired, but he went", "Because it rained, so we stayed" */
const twofold: Rule = ({ words }, at) => {
  const [comma, word, next] = [words[at], words[at + 1], words[at + 2]]
  if (comma.low !== ',' || !is(word, 'but so') || !tagged(next, 'PRP DT PRP$ NNP EX')) return
  const first = words[FIRST]
  const pair = word.low === 'but' ? /^(?:although|though)$/ : /^(?:because|since)$/
  // “But” answers “although”, and “so” answers “because”; other pairs pass. An earlier comma would
  // mean that this one may not close the first clause.
  if (!pair.test(first.low) || !words.slice(0, at).every(({ low }) => low !== ',')) return
  // The mark covers the extra word and the one behind it, and puts back the latter alone: “but he”
  // becomes “he”. The comma stays.
  return mark(at + 1, at + 2, next.low === 'i' ? 'I' : next.text, `Behind “${first.text}” no “${word.text}” is needed.`)
}

/** "I want that you come", "he suggested me to go" */
const wanting: Rule = ({ words }, at) => {
  const [verb, that, who, next] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  const object: Record<string, string> = { i: 'me', he: 'him', she: 'her', we: 'us', they: 'them', you: 'you', it: 'it' }
  const subject: Record<string, string> = { me: 'I', him: 'he', her: 'she', us: 'we', them: 'they' }
  if (is(verb, 'want wants wanted')
    && that.low === 'that'
    && object[who.low]
    && isVerb(next)
    && (is(words[at - 1], SUBJECTS) || words[at - 1].low === "n't")) {
    // “To” needs the plain verb, so the lemma of the first verb reading is taken: “want that he
    // comes” gives “him to come”. If there is none, the word stays as written.
    const plain = next.token?.readings.find(({ tag }) => tag?.startsWith('VB'))?.lemma ?? next.low
    return mark(at + 1, at + 3, `${object[who.low]} to ${plain}`, `Behind “${verb.text}” stands who, and “to”.`)
  }
  if (is(verb, 'suggest suggested suggests') && subject[that.low] && who.low === 'to' && next.tag === 'VB') {
    return mark(at + 1, at + 3, `that ${subject[that.low]} ${next.low}`, `Behind “${verb.text}” stands “that”.`)
  }
  return null
}

/** "I like very much music" */
const much: Rule = ({ words }, at) => {
  const [verb, very, word] = [words[at], words[at + 1], words[at + 2]]
  if (!is(verb, 'like likes liked love loves loved enjoy enjoys enjoyed') || very.low !== 'very' || word.low !== 'much') return
  // Finds the end of what is liked. It must hold at least one word and close with a noun, so that
  // “very much music” can become “music very much”.
  const end = skip(words, at + 3, 'DT PRP$ JJ NN NNS NNP')
  if (!(end > at + 3) || !isNoun(words[end - 1])) return
  return mark(at + 1, end - 1, join(...words.slice(at + 3, end), 'very much'), 'What is liked stands directly behind the verb.')
}

/** "Is very difficult to find a job." */
const it: Rule = ({ words }, at) => {
  const [before, be, next] = [words[at - 1], words[at], words[at + 1]]
  const after = before.low === ',' && be.low === 'is' && is(next, 'better important necessary difficult easy possible good')
    && tagged(words[FIRST], 'IN RB') && words.slice(0, at).every(word => !isFiniteVerb(word))
  if (!is(be, 'is was')) return
  if (!after && !is(before, 'EDGE think because but that')) return
  // Behind “that” a verb of thinking or saying has to stand, or “that” is itself the subject, as
  // in “a book that is difficult to read”.
  if (before.low === 'that' && !is(words[at - 2], 'think believe know say')) return
  if (be.spoken || has(words, '?')) return
  const place = is(next, 'very so too really not') ? at + 2 : at + 1
  if (!tagged(words[place], 'JJ JJR') && words[place].low !== 'better') return
  // These adjectives are said of a person, so what is missing would not be “it”.
  if (is(words[place], 'able unable ready glad supposed due about')) return
  if (!is(words[place + 1], 'to that for') || before.low === 'but') return
  return mark(at, at, `it ${be.low}`, 'Here “it” is missing.')
}

/** "If I will have time, I will call you." */
const condition: Rule = (line, at) => {
  const { words } = line
  const [before, word, who, will] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (word.low === 'if' && isEdge(before) && will.low === 'were') {
    const place = words.findIndex(({ low }, no) => no > at && low === ',')
    if (place > 0
      && words[place + 1].tag === 'PRP'
      && words[place + 2].low === 'will') return mark(place + 2, place + 2, 'would', 'What is only imagined “would” be.')
  }
  if (word.low !== 'if' || !isEdge(before) || will.low !== 'will' || !is(who, 'i he she it we they')) return
  const verb = words[at + 3]
  // A second “will” or “can” further on shows that the other half tells the result. Without it
  // “if” may mean “whether”, where “will” is right.
  if (verb.tag !== 'VB' || !has(words.slice(at + 4), "will 'll can")) return
  const form = is(who, 'he she it') ? line.form(verb, 'VBZ') : verb.low
  return mark(at + 2, at + 3, verb.low === 'be' ? who.low === 'i' ? 'am' : is(who, 'we they') ? 'are' : 'is' : verb.low === 'have' && form !== 'have' ? 'has' : form, 'Behind “if” stands the present.')
}

const STATES = set('knowing wanting liking needing owning belonging believing understanding preferring seeming containing')
const LASTING = set(`
  last yesterday childhood monday tuesday wednesday thursday friday saturday sunday january february march april june july
  august september october november december then birth my his her the`)
/** "She is knowing the answer", "I am living here since 2010" */
const lasting: Rule = (line, at) => {
  const { words } = line
  const [who, be, verb, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!is(be, "am is are 'm 're 's") || !is(who, SUBJECTS) && who.low !== 'it') return
  const many = is(who, 'i we they')
  if (verb.low === 'having' && is(next, 'a an two three many')) {
    // One adjective may stand before the thing owned: in “he is having a big car” the noun is one
    // word further on.
    const noun = words[at + 3].tag === 'JJ' ? words[at + 4] : words[at + 3]
    if (COUNTED.has(noun.low.replace(/s$/, ''))
      && !is(noun, 'baby babys party partys dream dreams headache headaches accident accidents problem problems idea ideas meeting meetings child childs wedding weddings question questions')) {
      return mark(at, at + 1, many ? 'have' : 'has', 'What someone owns stands in the simple form.')
    }
  }
  if (verb.tag === 'VBG') {
    if (is(verb, STATES) && !ends(next)) return mark(at, at + 1, line.form(verb, many ? 'VBP' : 'VBZ'), `“${verb.text}” is no doing and stands in the simple form.`)
    const since = words.slice(at + 2, at + 7).findIndex(({ low }) => low === 'since')
    const after = words[at + 3 + since]
    if (since >= 0
      && !words.slice(at + 2, at + 2 + since).some(word => ends(word) || isVerb(word))
      && (after.tag === 'CD'
        || is(after, LASTING)
          && !words.slice(at + 3 + since, at + 7 + since).some(isVerb))) {
      return mark(at, at, be.low.startsWith("'") ? many ? "'ve been" : "'s been" : many ? 'have been' : 'has been', 'What began in the past and goes on is told with “have been”.')
    }
  }
  return null
}

/**
 * Pairs in a list and not a map, because one name may stand for several rules.
 */
export const ORDER: [string, Rule][] = [
  ['ENGLISH_ORDER', asked], ['ENGLISH_ORDER', unturned], ['ENGLISH_ORDER', much], ['ENGLISH_TWOFOLD', twofold], ['ENGLISH_WANT', wanting], ['ENGLISH_IT', it], ['ENGLISH_IF', condition], ['ENGLISH_LASTING', lasting],
]
