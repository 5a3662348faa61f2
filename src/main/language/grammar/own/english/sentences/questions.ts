/*
 * Two opposite mistakes are handled here. Inside a sentence, a question that has turned its verb
 * is put back into statement order; at the start of a line, a question that has not turned it, or
 * lacks “do”, gets that. A last rule only replaces the full stop of a question. Question marks and
 * commas in the line help to tell the cases apart, and positions are measured from FIRST, the
 * place of the first real word.
 */
import { FIRST } from '../reading/line'
import { mark, rules, STATEMENT_ORDER, type Rule } from '../reading/marks'
import { back, ends, has, is, isDeterminer, isNoun, isPlainVerb, join, may, PERSONS, set, skip, tagged, textOf, written } from '../reading/words'

// Where the verb stands in a question, and in a question inside a sentence: "Where you live?", "I don't know what is it".

const ASKING = set(`
  know knows knew wonder wondered wondering remember understand tell me him her us them see idea sure explain ask asked forgot
  forget`)
/** "I don't know what is it", "she asked me where do I live" */
const reported: Rule = (line, at) => {
  const { words } = line
  const outer = words[at - 2], before = words[at - 1], wh = words[at], be = words[at + 1]
  const who = words[at + 2], next = words[at + 3], after = words[at + 4]
  if (!is(wh, 'what where why when how who') || !is(before, ASKING)) return
  if (is(before, 'me him her us them') && !is(outer, 'ask asked asks tell told show showed')) return
  if (is(be, 'is was are were')) {
    if (is(who, PERSONS)) {
      // Only the pronoun and the verb change places, so “where are you going” becomes “where you
      // are going” with the rest untouched.
      return ends(next) || tagged(next, 'VBG RB IN') ? mark(at + 1, at + 2, join(who, be), STATEMENT_ORDER) : null
    }
    const owned = is(who, 'my his her your their our') || who.low === 'the' && is(wh, 'where why when how')
    return owned && isNoun(next) && ends(after) ? mark(at + 1, at + 3, join(who, next, be), STATEMENT_ORDER) : null
  }
  if (!is(be, 'do does did') || !is(who, PERSONS) || next.tag !== 'VB') return
  // "You know how do you do it"
  if (wh.low === 'how' && before.low === 'know') return
  // Once “do” is gone, the main verb has to carry its person and tense: “where does he live” gives
  // “he lives”, “where did he live” gives “he lived”.
  const verb = be.low === 'do' ? next.low : line.form(next, be.low === 'does' ? 'VBZ' : 'VBD')
  return mark(at + 1, at + 3, join(who, verb), STATEMENT_ORDER)
}

/** "Why you didn't tell me?" */
const unturned: Rule = ({ words }, at) => {
  const wh = words[at], who = words[at + 1], verb = words[at + 2], next = words[at + 3]
  if (at !== FIRST || !is(wh, 'why where when how') || !is(who, PERSONS)) return
  // “ca” and “wo” are what is left of “can't” and “won't” when “n't” is a word of its own.
  if (!is(verb, 'do does did is are was were can could will would should have has ca wo')) return
  // A comma may part a clause from the real question, as in “When you are ready, can we go?”,
  // where the order is right.
  if (!has(words, '?') || has(words, ',')) return
  const not = next.low === "n't" ? "n't" : ''
  // With “n't” the span is one word longer, so “you didn't” becomes “didn't you” and the negation
  // stays on its verb.
  return mark(at + 1, not ? at + 3 : at + 2, `${verb.text}${not} ${written(who)}`,
    'In a question the verb stands in front of who does it.')
}

const ASKED = set('tell explain know understand see imagine remember ask asked told show wonder me us him her them idea')
/** "Tell me how is the life in Canada." */
const toldHow: Rule = ({ words }, at) => {
  const outer = words[at - 2], before = words[at - 1], how = words[at], be = words[at + 1], the = words[at + 2]
  if (!is(how, 'how where why when') || !is(be, 'is are was were') || !is(before, ASKED)) return
  if (!isDeterminer(the) || how.spoken) return
  if (is(before, 'me us him her them') && !is(outer, 'tell told ask asked show showed explain')) return
  const end = skip(words, at + 3, 'JJ NN NNS')
  // A preposition may follow as well as an end: in “how is the life in Canada” the phrase stops at
  // “life”, and “is the life” becomes “the life is”.
  if (end === at + 3 || !isNoun(words[end - 1]) || !ends(words[end]) && words[end].tag !== 'IN') return
  return mark(at + 1, end - 1, `${textOf(words, at + 2, end - 1)} ${be.text}`, STATEMENT_ORDER)
}

/** "I would like to know how many hours should I work." */
const askedWithin: Rule = ({ words }, at) => {
  const before = words[at - 1], how = words[at]
  if (!is(how, 'how what where when why which') || how.spoken) return
  if (!tagged(before, 'VB* IN PRP NN') || is(before, "is was be 's")) return
  const place = skip(words, at + 1, 'JJ NN NNS IN RB', at + 6)
  const can = words[place], who = words[place + 1], verb = words[place + 2]
  if (!is(can, 'can could should must will would do') || !is(who, 'i you we they he she') || verb.tag !== 'VB') return
  // As many edge entries stand behind the line as before it, hence the index of the last real
  // word. With a question mark there, the turned order could belong to a real question.
  if (words[words.length - FIRST - 1].low !== '.') return
  return mark(place, place + 1, can.low === 'do' ? written(who) : `${written(who)} ${can.text}`, STATEMENT_ORDER)
}

/** "What time you start?", "Where you live?" */
const undone: Rule = ({ words }, at) => {
  const wh = words[at], next = words[at + 1]
  if (at !== FIRST || !is(wh, 'what which how where why') || !has(words, '?') || has(words, ',')) return
  const time = is(wh, 'what which how')
    && is(next, 'time kind color colour much many often long far sport music film book language')
  // The subject is the third word in “What time you start?” and the second in “Where you live?”.
  const place = time ? at + 2 : at + 1
  const who = words[place], verb = words[place + 1]
  // These four subjects take “do”; “he” and “she” would need “does” and are not in the list.
  if (!is(who, 'you we they i') || !isPlainVerb(verb) || !may(verb, 'VB') || is(verb, "are 're have do 've am be")) return
  return mark(place, place, `do ${who.text}`, 'In a question “do” is missing.')
}

const LEXICAL = set(`
  arrive arrives start starts begin begins open opens close closes cost costs mean means leave leaves live lives work works
  happen finish finishes end ends`)
/** "What time arrives your plane?", "What means this word?" */
const turned: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], verb = words[at], the = words[at + 1]
  if (at !== FIRST + 1 && at !== FIRST + 2 || !is(words[FIRST], 'what when where how why')) return
  if (!is(verb, LEXICAL) || !isDeterminer(the) || verb.spoken && verb.low === 'lives') return
  // Behind a bare “what” only “mean” counts, because “What opens the door?” is right as it stands,
  // with “what” as its subject.
  if (!is(before, 'time much what when where how why') || before.low === 'what' && !is(verb, 'mean means')) return
  const end = skip(words, at + 2, 'JJ NN NNS')
  if (end === at + 2 || words[end].low !== '?') return
  const many = verb.tag === 'VBP' || words[end - 1].tag === 'NNS'
  // “arrives your plane” becomes “does your plane arrive”: the ending moves from the verb to “do”.
  // A plural verb or noun gives “do” instead.
  return mark(at, end - 1, `${many ? 'do' : 'does'} ${textOf(words, at + 1, end - 1)} ${line.form(verb, 'VB')}`,
    'In a question “do” is missing.')
}

const AUXILIARIES = set('do does did is are was were has have had can could will would should')
/** "What time does the last train leave." */
const unasked: Rule = ({ words }, at) => {
  const last = words.length - FIRST - 1
  // “How well,” she said, “did he swim.”
  const end = is(words[last], '" ” ’') ? last - 1 : last
  const stop = words[end]
  const from = back(words, end - 1, '" “ ‘ ” , ; : —') + 1
  const wh = words[from]
  // Whatever the position, the rule speaks only at the final stop, so a line gets one mark at
  // most. At least four words must stand before that stop.
  if (at !== end || stop.low !== '.' || end < from + 4 || has(words, '?')) return
  if (from > FIRST && (!is(words[from - 1], '" “ ‘') || !is(wh, 'what where when why how who which'))) return
  let place = from
  if (is(wh, 'what where when why how who which whose')) {
    place++
    // At most two words are stepped over, enough for “How many people do”. An auxiliary ends the
    // walk whatever its tag.
    while (place < from + 3 && tagged(words[place], 'JJ RB NN NNS') && !is(words[place], AUXILIARIES)) place++
  } else if (!is(wh, 'do does did are have has')) return
  const verb = words[place]
  // "What can you do.", "How should I know.", "Why don't you sit down.": whoever says so asks nothing.
  const flat = textOf(words, from, Math.min(from + 3, end)).toLowerCase()
  if (/^(?:what (?:can|could) (?:you|one|i|we) (?:do|say)|what (?:do|did|would) i (?:know|care)|how (?:should|would|could) i know|why do ?n['’]t (?:you|we))/.test(flat)) return
  // The verb has been read already, so place may move on to “n't” and the subject is still the
  // word behind it. A line that opens on “Don't” does not move and drops out below, as it may be a
  // command.
  if (words[place + 1].low === "n't" && place > from) place++
  const who = words[place + 1], next = words[place + 2]
  if (!is(verb, AUXILIARIES) || is(next, "n't not")) return
  // "What is more", "How are the mighty fallen"
  const person = is(who, PERSONS)
  // “the”, “this”, “that” and possessives count as a subject only behind a question word. A name
  // needs “do”, “does” or “did” before it, and a pronoun is enough by itself.
  if (!person && !(who.tag === 'NNP' && is(verb, 'do did does')) && (place === from || !tagged(who, 'PRP$') && !is(who, 'the this that'))) return
  return mark(end, end, '?', 'A question ends with a question mark.')
}

export const QUESTIONS = rules(
  ['ENGLISH_ORDER', reported, unturned, toldHow, askedWithin],
  ['ENGLISH_QUESTION', undone, turned],
  ['ENGLISH_ASKED', unasked],
)
