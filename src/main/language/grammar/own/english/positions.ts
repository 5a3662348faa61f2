/*
 * Finds word order carried over from other languages: adverbs behind the verb, adjectives behind
 * the noun, questions without "do", indirect questions in question order, and pronouns that repeat
 * what was just named. Each rule reads a few words around one position, leaves early when a
 * neighbour does not fit, and otherwise returns a mark whose text replaces the whole span. `skip`
 * finds where a noun phrase ends, and `text` joins the words that are moved. Most early exits
 * guard a correct sentence that looks alike, so loosening one brings false marks. The table at the
 * end gives each rule the name of its kind of mistake.
 */
import { SUBJECTS } from './clause'
import { FIRST } from './line'
import { mark, type Rule } from './marks'
import { SOMEONE } from './usual'
import { ends, has, is, isDeterminer, isEdge, isNoun, isPlainVerb, isVerb, may, set, skip, tagged, type Word } from './words'

// Words in an order that other languages have: "he eats always pizza", "a city very beautiful", "what time you start?"

const text = (words: Word[], from: number, to: number) => words.slice(from, to + 1).map(({ text }) => text).join(' ')

/** "We eat always pizza", "I like also reading" */
const adverb: Rule = ({ words }, at) => {
  // `at` is the verb, not the adverb, so that one mark can cover both words and swap them.
  const [who, verb, often, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (often.low === 'there'
    && is(who, SUBJECTS)
    && is(verb, 'met bought showed ate visited learned learnt')
    && /^(?:a|an|the|my|many|some)$|^\d+$/.test(next.low)) {
    return mark(at, at + 1, verb.text, '“There” stands behind what the verb is about.')
  }
  // From here on the verb and adverb change places: "eat always pizza" becomes "always eat pizza".
  if (!is(often, 'always usually often never sometimes also still already rarely suddenly immediately')) return
  if (verb.spoken || !isVerb(verb)) return
  if (!is(who, SUBJECTS) && !isNoun(who)) return
  // Auxiliaries and "be" rightly have the adverb behind them, as in "She is always late". "have"
  // and "has" pass when they mean owning, which a determiner shows, or a plural noun behind
  // "also", "always" or "still".
  if (is(verb, "am is are was were 'm 're 's have has had do does did 've 'd be been")
    && !(is(verb, 'have has') && (isDeterminer(next) || next.tag === 'NNS' && is(often, 'also always still')))) return
  if (tagged(verb, 'VBN VBG')) return
  // The adverb must stand between the verb and its object, for "He smiled always" without an
  // object is another matter. A name counts as an object only behind verbs of speaking and
  // learning, as in "We speak always English".
  if (!tagged(next, 'DT PRP$ NN NNS VBG') && !(next.tag === 'NNP' && is(verb, 'speak speaks learn learns study studies'))) return
  // A noun before the verb is weaker evidence of a subject than a pronoun, so here the object must
  // open with a determiner.
  if (isNoun(who) && !isDeterminer(next)) return
  if (next.low === 'that') return
  if (next.tag === 'VBG' && !is(verb, 'like likes love loves enjoy enjoys')) return
  return mark(at, at + 1, `${often.low} ${verb.text}`, `“${often.text}” stands in front of the verb.`)
}

/** "Gramado is a city very beautiful", "a lady very nice lent me" */
const behind: Rule = ({ words }, at) => {
  const [a, noun, very, adjective, next] = [words[at], words[at + 1], words[at + 2], words[at + 3], words[at + 4]]
  if (!is(a, 'a an') || noun.tag !== 'NN' || very.low !== 'very' || adjective.tag !== 'JJ' || a.spoken) return
  // The phrase has to be over behind the adjective. Were a noun to follow, the adjective could
  // belong to that one.
  if (!ends(next) && !tagged(next, 'VBD VBZ VBP IN CC MD')) return
  // Writes "a" even where "an" was found, because "very" now comes next: "an island very small"
  // turns into "a very small island".
  return mark(at, at + 3, `a ${very.low} ${adjective.low} ${noun.low}`, 'What something is like stands in front of the noun.')
}

/** "What time you start?", "Where you live?" */
const undone: Rule = ({ words }, at) => {
  const first = FIRST
  if (at !== first || !has(words, '?') || has(words, ',')) return
  // The subject stands one word later when the question word has a companion. In "What time you
  // start?" that is `at + 2`, in "Where you live?" it is `at + 1`.
  const place = is(words[at], 'what which how')
      && is(words[at + 1], 'time kind color colour much many often long far sport music film book language')
    ? at + 2
    : at + 1
  if (!is(words[at], 'what which how where why')) return
  const [who, verb] = [words[place], words[place + 1]]
  // "he" and "she" are not taken, as they would need "does" and not the "do" that is put in. The
  // verb must have a base form reading, and verbs that can serve as auxiliaries are left out.
  if (!is(who, 'you we they i') || !isPlainVerb(verb) || !may(verb, 'VB') || is(verb, "are 're have do 've am be")) return
  return mark(place, place, `do ${who.text}`, 'In a question “do” is missing.')
}

const LEXICAL = set(`
  arrive arrives start starts begin begins open opens close closes cost costs mean means leave leaves live lives work works
  happen finish finishes end ends`)
/** "What time arrives your plane?", "What means this word?" */
const turned: Rule = (line, at) => {
  const { words } = line
  const verb = words[at]
  if (!is(verb, LEXICAL) || !isDeterminer(words[at + 1]) || verb.spoken && verb.low === 'lives') return
  const first = FIRST
  // The question word opens the sentence and the verb follows as second or third word, so no other
  // subject fits between them.
  if (!is(words[first], 'what when where how why') || at - first > 2 || at === first) return
  if (!is(words[at - 1], 'time much what when where how why')) return
  // "what" directly before a verb is usually the subject itself, as in "What starts the engine?".
  // With "mean" it is the object, which makes "What means this word?" wrong.
  if (is(words[at - 1], 'what') && !is(verb, 'mean means')) return
  const end = skip(words, at + 2, 'JJ NN NNS')
  // At least one noun or adjective must follow the determiner and the question must end there,
  // since the mark rewrites all up to that point.
  if (end === at + 2 || words[end].low !== '?') return
  const who = text(words, at + 1, end - 1)
  // In "What time arrives your plane?" `end` is the question mark, `who` is "your plane", and the
  // span from "arrives" to "plane" becomes "does your plane arrive". A plural last noun or a verb
  // tagged VBP takes "do".
  return mark(at, end - 1, `${verb.tag === 'VBP' || words[end - 1].tag === 'NNS' ? 'do' : 'does'} ${who} ${line.form(verb, 'VB')}`, 'In a question “do” is missing.')
}

/** "My father he works in a bank." */
const twice: Rule = ({ words }, at) => {
  const [mine, noun, who, verb] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (!isEdge(words[at - 1]) || mine.tag !== 'PRP$') return
  if (!is(noun, SOMEONE) && !is(noun, 'parents friends brothers sisters family')) return
  if (!is(who, 'he she they') || mine.spoken) return
  return tagged(verb, 'VBZ VBP') ? mark(at + 1, at + 2, noun.text, `“${who.text}” says again who is meant.`) : null
}

/** "The obstacles which we have to overcome them" */
const again: Rule = ({ words }, at) => {
  const [noun, which, who] = [words[at - 1], words[at], words[at + 1]]
  if (!is(which, 'which that who') || !isNoun(noun) || !is(who, 'i you he she we they') || which.spoken) return
  // "that" can also open a plain statement, so it needs more proof than "which" or "who": an
  // article, possessive or adjective before the noun.
  if (which.low === 'that' && !tagged(words[at - 2], 'DT PRP$ JJ')) return
  let place = at + 2
  // Steps over helpers to the main verb. In "which we have to overcome them", "have" is passed
  // because "to" follows, then "to" itself, and `verb` is "overcome". A "have" with no "to" or
  // participle behind it remains the main verb.
  while (tagged(words[place], 'MD RB TO') || is(words[place], 'have has had want need') && tagged(words[place + 1], 'TO VBN')) place++
  const [verb, it, next] = [words[place], words[place + 1], words[place + 2]]
  // With other words behind it, "them" may be the receiver and not a repetition, as in "the letter
  // which he sent them last week".
  if (!isVerb(verb) || !is(it, 'it them') || !ends(next) && !is(next, 'the very every in on')) return
  return mark(place, place + 1, verb.text, `“${it.text}” says again what “${which.text}” says.`)
}

const SPLIT: Record<string, ReadonlySet<string>> = {
  up: set(`
    look pick wake give turn take make put set bring call cheer clean fill use wash looked picked woke gave turned took made
    put brought called looking picking waking giving`),
  off: set('turn take switch put turned took switched taking turning cut'),
  on: set('try switch turn tried switched turned trying'),
  out: set('take throw find try point carry took threw found tried taking throwing figure work print'),
  away: set('throw give take put threw gave took throwing'),
  back: set('give bring take send gave brought took sent giving bringing'),
  down: set('write put turn wrote writing'),
}
/** "Look up it in the dictionary." */
const split: Rule = ({ words }, at) => {
  const [verb, up, it, next] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  // `hasOwn` keeps a word such as "constructor" from reaching a member that plain objects inherit,
  // on which `has` could not be called.
  if (!Object.hasOwn(SPLIT, up.low) || !SPLIT[up.low].has(verb.low)) return
  // Only "up" is also taken with persons, for "wake up him"; behind the other particles just "it"
  // and "them" count.
  if (!is(it, 'it them') && !(up.low === 'up' && is(it, 'him me her'))) return
  if (verb.spoken) return
  // The empty choice in the pattern lets a word without a tag stand before the verb.
  if (!/^(?:to|MD|PRP|NNS?|NNP|CC|VBP|VBD|)$/.test(words[at - 1].tag === 'TO' ? 'to' : words[at - 1].tag)) return
  return ends(next) || is(next, 'in at on before after when because and with every for from again quickly immediately yesterday')
    ? mark(at + 1, at + 2, `${it.text} ${up.text}`, `“${it.text}” stands directly behind the verb.`) : null
}

/** "I would like to know how many hours should I work." */
const inside: Rule = ({ words }, at) => {
  const [before, how] = [words[at - 1], words[at]]
  // An edge before the question word would make it a direct question, where the inverted order is
  // right.
  if (!is(how, 'how what where when why which') || how.spoken || isEdge(before)) return
  if (!tagged(before, 'VB* IN PRP NN') || is(before, "is was be 's")) return
  // Passes what belongs to the question word, "many hours" in the example, to arrive at "should".
  // The limit keeps the search near.
  const place = skip(words, at + 1, 'JJ NN NNS IN RB', at + 6)
  const [can, who, verb, last] = [words[place], words[place + 1], words[place + 2], words.findLast(({ low }) => low !== '')!]
  if (!is(can, 'can could should must will would do did') || !is(who, 'i you we they he she')) return
  if (verb.tag !== 'VB' || last.low !== '.') return
  if (is(can, 'do did')) return can.low === 'do'
    ? mark(place, place + 1, who.low === 'i' ? 'I' : who.text, 'A question inside a sentence keeps the order of a statement.')
    : null
  return mark(place, place + 1, `${who.low === 'i' ? 'I' : who.text} ${can.text}`, 'A question inside a sentence keeps the order of a statement.')
}

/** "Although it was raining but we went out." */
const twofold: Rule = ({ words }, at) => {
  const [but, who] = [words[at], words[at + 1]]
  if (but.low !== 'but' || but.spoken || !is(who, SUBJECTS) || words[at - 1].low === ',') return
  const first = words[FIRST]
  if (!is(first, 'although though')) return
  // A comma, semicolon, colon or dash before "but" may have closed the "although" clause already,
  // and then "but" could join something else.
  if (!words.slice(0, at).every(word => !is(word, ', ; : — –'))) return
  return mark(at - 1, at, `${words[at - 1].text},`, `Behind “${first.text}” no “but” is needed.`)
}

const ASKED = set('tell explain know understand see imagine remember ask asked told show wonder me us him her them idea')
/** "Tell me how is the life in Canada." */
const being: Rule = ({ words }, at) => {
  const [before, how, be, the] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!is(how, 'how where why when') || !is(be, 'is are was were') || !is(before, ASKED)) return
  if (!isDeterminer(the) || how.spoken) return
  // Behind "me" or "them" a verb of telling or asking must stand; the pronoun by itself does not
  // prove an indirect question.
  if (is(before, 'me us him her them') && !is(words[at - 2], 'tell told ask asked show showed explain')) return
  const end = skip(words, at + 3, 'JJ NN NNS')
  if (end === at + 3 || !isNoun(words[end - 1]) || !ends(words[end]) && words[end].tag !== 'IN') return
  // For "how is the life in Canada" the phrase ends at "in", so "is the life" becomes "the life
  // is".
  return mark(at + 1, end - 1, `${text(words, at + 2, end - 1)} ${be.text}`, 'A question inside a sentence keeps the order of a statement.')
}

/** "I and my friends", "ten minutes walk" */
const couple: Rule = ({ words }, at) => {
  const [one, and, mine, noun] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  // The verb behind the noun shows that the pair is the subject, the place where "I" is the right
  // form.
  if (one.low === 'i'
    && and.low === 'and'
    && mine.low === 'my'
    && isNoun(noun)
    && is(words[at - 1], 'EDGE , because when yesterday and so')
    && isVerb(words[at + 4])
    && !one.spoken) return mark(at, at + 3, `my ${noun.text} and I`, 'Who speaks names himself last.')
  return null
}

const LONG = set('delay drive flight walk trip journey course break holiday ride')
/** "Our flight had five hours delay." */
const lasted: Rule = ({ words }, at) => {
  const [count, hours, delay] = [words[at], words[at + 1], words[at + 2]]
  if (count.tag !== 'CD' || !is(hours, 'minutes hours days weeks months years')) return
  // The second noun has to be singular and set off by a space, so a joined spelling is left alone.
  if (!is(delay, LONG) || delay.tag !== 'NN' || !delay.space) return
  return mark(at + 1, at + 1, `${hours.low}'`, 'How long something lasts, an apostrophe says.')
}

const TAKING = set(`
  buy bought eat ate drink drank meet met see saw visit visited find found cook cooked play played learn learned learnt read
  watch watched take took show showed write wrote`)
/** "He bought last year a big house", "we drank together tea" */
const parted: Rule = ({ words }, at) => {
  const [before, verb, one, two] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!is(verb, TAKING) || verb.spoken || !tagged(verb, 'VB VBD VBP VBZ') || !tagged(before, 'PRP MD NN NNS RB TO')) return
  // `to` is the last word of the expression that came too early: "year" in "last year", or the one
  // word "together". 0 means there is none, and the check below then throws away what `skip`
  // found.
  const to = one.low === 'last' && is(two, 'week month year summer winter weekend monday friday saturday sunday')
    ? at + 2
    : is(one, 'there yesterday together') ? at + 1 : 0
  const end = skip(words, to + 1, 'DT PRP$ CD JJ NN NNS')
  if (!to || end === to + 1 || !isNoun(words[end - 1])) return
  if (!ends(words[end]) && !tagged(words[end], 'IN CC')) return
  if (is(words[to + 1], 'that this these those')) return
  // In "bought last year a big house" `to` is `at + 2` and the object runs from `at + 3` to `at +
  // 5`. The two parts trade places: "a big house last year".
  return mark(at + 1, end - 1, `${text(words, to + 1, end - 1)} ${text(words, at + 1, to)}`, 'What the verb is about stands directly behind it.')
}

/**
 * One name can stand beside several rules, so it tells the kind of mistake and not which rule
 * found it.
 */
export const POSITIONS: [string, Rule][] = [
  ['ENGLISH_ORDER', parted],
  ['ENGLISH_ORDER', couple], ['ENGLISH_APOSTROPHE', lasted],
  ['ENGLISH_ORDER', being],
  ['ENGLISH_ORDER', split], ['ENGLISH_ORDER', inside], ['ENGLISH_TWOFOLD', twofold],
  ['ENGLISH_ORDER', adverb], ['ENGLISH_ORDER', behind], ['ENGLISH_QUESTION', undone], ['ENGLISH_QUESTION', turned], ['ENGLISH_TWICE', twice], ['ENGLISH_TWICE', again],
]
