/*
 * Marks adjectives that are compared wrongly and offers the right form. A function rule receives
 * the tagged line and a position, reads the words around that position, and gives back a mark with
 * the span to replace, the new text and the explanation; undefined and null both mean that it has
 * nothing to say. Fixed word patterns are written as tables instead. The rules share no changing
 * state, and the two that build a comparison from a plain adjective go through one helper.
 * Neighbours are read without a bounds check, so the word list has to hold entries beyond both
 * ends of the sentence.
 */
import type { Line } from '../reading/line'
import { inForm, mark, rules, type Rule } from '../reading/marks'
import { table } from '../reading/tables'
import { ahead, ends, has, is, isEdge, isNoun, isSmall, isVerb, may, set, tagged, type Word } from '../reading/words'

// How adjectives are compared: "more bigger", "he is tallest boy", "as taller as".

/** Short ones, which are compared by their ending. */
const SHORT = set(`
  big small tall old young fast cheap strong short hot cold nice large long weak rich poor high low deep dark bright clean
  quick slow hard soft warm cool loud thick thin wide smart near late great kind brave sweet fat easy happy heavy funny early
  busy pretty ugly angry hungry lazy dirty noisy healthy friendly lucky good bad steep sharp tight rough light dry wet flat
  narrow shallow simple`)
/** An adjective as it is compared: "bigger", "biggest". */
function compared(line: Line, word: Word, most = false): string {
  // The two irregular adjectives are settled before the dictionary is asked for a form. A result
  // equal to the word itself is read by `longer` as "no such form".
  if (word.low === 'good') return most ? 'best' : 'better'
  if (word.low === 'bad') return most ? 'worst' : 'worse'
  return line.form(word, most ? 'JJS' : 'JJR', 'JJ')
}

/** "more bigger" */
const twice: Rule = ({ words }, at) => {
  const before = words[at - 1], more = words[at], word = words[at + 1], next = words[at + 2]
  // The dictionary lacks some of the longer ones: "funniest".
  const funniest = /[^aeiou]iest$/.test(word.low) && isNoun(next)
  if (!is(more, 'more most') || !funniest && !may(word, 'JJR JJS RBR RBS')) return
  // Stricter than the test before it: apart from the four irregular forms the word needs an
  // adjective tag and the ending -er or -est, so a word that is merely a possible comparative
  // adverb drops out here.
  if (!funniest && !is(word, 'better worse best worst') && !(tagged(word, 'JJR JJS') && /(?:er|est)$/.test(word.low))) return
  // "no more older people", "most older people"
  if (more.low === 'more' && (is(before, 'no any once the or ,') || isNoun(next))) return
  // Two separate exceptions, since && binds tighter than ||. In "most older people" the word
  // "most" counts the people, but in "the most oldest houses" the article rules that reading out
  // and the mark is made.
  if (next.tag === 'NNS' && before.low !== 'the' || more.spoken && more.low === 'more' && word.low === 'better') return
  return mark(at, at + 1, word.low, `“${word.text}” is compared already and needs no “${more.text}”.`)
}

/** "He is more tall than I", "the most big house" */
const longer: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], more = words[at], word = words[at + 1], next = words[at + 2]
  if (!is(more, 'more most') || !is(word, SHORT) || !tagged(word, 'JJ RB')) return
  const most = more.low === 'most'
  // "It was more funny than sad."
  if (next.low === 'than' && tagged(words[at + 3], 'JJ VBN')) return
  // Without "than" the evidence is weaker, so the surroundings must prove the comparison. "Most"
  // needs "the" before it and a noun behind, as in "the most big house"; "more" needs the phrase
  // to be over, as in "it is more cold today", which becomes "colder".
  if (next.low !== 'than') {
    if (/y$/.test(word.low) || is(word, 'late near kind long early hard')) return
    const over = ends(next) || is(next, 'today tonight now outside here')
    if (most ? before.low !== 'the' || !isNoun(next) : !over || is(before, 'the or once no not far')) return
  }
  // Adjectives in -y without "than" have left already. With "than", "most" leaves here, while
  // "more happy than" goes on and becomes "happier".
  if (most && /y$/.test(word.low)) return
  // "Good" can be a noun, as in "more good than harm", so it counts as an adjective just behind
  // these verbs and words.
  if (word.low === 'good' && !is(before, 'is was are were be been looks feel the much')) return
  const right = compared(line, word, most)
  return right === word.low ? null : mark(at, at + 1, right, 'Short adjectives are compared by their ending.')
}

/** "He is tall than his brother" */
const than: Rule = (line, at) => {
  const before = line.words[at - 1], word = line.words[at], than = line.words[at + 1]
  if (word.tag !== 'JJ' || than.low !== 'than' || !is(word, SHORT)) return
  // The adjective has to belong to a verb, directly or through a word of degree: "is tall than"
  // and "is much tall than" both pass.
  if (!isVerb(before) && !is(before, "is was are were 's 're 'm am much be look looks looked far even bit")) return
  return inForm(line, at, compared(line, word), 'In front of “than” stands a comparison.')
}

/** "twice as strong than" */
const asThan = table('What is “as” strong is so “as” another.', `
  as JJ|RB [than] > as
`)

/** "This is the worse coffee I have ever tasted." */
const ofAll: Rule = (line, at) => {
  const { words } = line
  const the = words[at - 1], word = words[at], noun = words[at + 1]
  if (the.low !== 'the' || !tagged(word, 'JJR') || !/(?:er|worse)$/.test(word.low) || !isNoun(noun) || !isSmall(noun)) return
  const place = words[at + 2].low === 'that' ? at + 3 : at + 2
  const have = words[place + 1], ever = words[place + 2]
  const all = tagged(words[place], 'PRP NNP') && (have.low === 'ever' || is(have, "have has had 've 'd 's") && ever.low === 'ever')
  // Counts one word between "of" and "life", as in "the better day of my life".
  const life = is(noun, 'day night week month year moment mistake decision') && words[at + 2].low === 'of' && is(words[at + 4], 'life lives')
  if (!all && !life) return
  // The -er form already has its spelling changes, so swapping the final r for st is enough:
  // "bigger" becomes "biggest" and "happier" becomes "happiest".
  const right = is(word, 'better worse') ? { better: 'best', worse: 'worst' }[word.low]! : `${word.low.slice(0, -1)}st`
  return mark(at, at, right, 'What is more so than all others stands in its highest form.')
}

/** "as taller as" */
const asAs: Rule = (line, at) => {
  const as = line.words[at], word = line.words[at + 1], next = line.words[at + 2]
  if (!is(as, 'as so') || word.tag !== 'JJR' || next.low !== 'as' || !word.low.endsWith('er')) return
  // The plain form comes from the dictionary reading, because cutting off -er would turn "bigger"
  // into "bigg". Without a comparative reading there is no mark.
  const plain = word.token!.readings.find(({ tag }) => tag === 'JJR')?.lemma
  return plain ? inForm(line, at + 1, plain, 'Between “as” and “as” stands the plain adjective.') : null
}

/** "He is tallest boy", "it was most beautiful day" */
const highest: Rule = ({ words }, at) => {
  const be = words[at], word = words[at + 1], next = words[at + 2], after = words[at + 3]
  // A possessive 's looks like a short "is", but "the school's tallest boy" needs no further
  // article.
  if (!is(be, "is was are were 's 're 'm am") || be.tag === 'POS') return
  const says = 'The highest of all takes “the”.'
  if (word.tag === 'JJS' && /^[a-z]{2,}est$/.test(word.low) && !is(word, 'best latest honest modest interest')) {
    // The noun must be a single one: if another noun follows, the phrase is left alone. The mark
    // covers just the adjective, so "the" is put in by replacing "tallest" with "the tallest".
    return next.tag === 'NN' && isSmall(next) && !isNoun(after) ? mark(at + 1, at + 1, `the ${word.low}`, says) : null
  }
  if (word.low !== 'most' || !is(be, "is was 's") || next.tag !== 'JJ' || is(next, 'likely certain worth')) return
  // The noun behind the adjective is what shows a missing article; "it was most kind" has none and
  // passes, since "most" can mean "very" there.
  return after.tag === 'NN' && !isNoun(words[at + 4]) ? mark(at + 1, at + 1, 'the most', says) : null
}

/** "It is enough big." */
const enough = table('The words go the other way round: “%”.', `
  BE|is|was [enough big|old|good|strong|tall|rich|brave|clever|smart|fast|warm|young|long] to|.|for > big enough|old enough|good enough|strong enough|tall enough|rich enough|brave enough|clever enough|smart enough|fast enough|warm enough|young enough|long enough
`)

/** "It was too much late." */
const tooMuch = table('In front of an adjective “too” is enough.', `
  [too much] big|small|old|young|tired|expensive|difficult|late|loud|noisy|hot|cold|dangerous|far|long|short|heavy|dark|fast|slow|high|hard|busy|lazy|sad|angry|poor|rich .|to|for|and|because > too
`)

/** "I prefer tea than coffee" */
const prefer: Rule = ({ words }, at) => {
  if (!is(words[at], 'prefer prefers preferred')) return
  const than = ahead(words, at + 1, 'than')
  // One to four words may stand between the verb and "than". In "prefer tea than coffee" the
  // "than" is at `at + 2` and `thing` holds just "tea".
  if (isEdge(words[than]) || than < at + 2 || than > at + 5) return
  const thing = words.slice(at + 1, than)
  // A comparison inside the preferred thing has its own claim to the "than", as in "prefer bigger
  // houses than these".
  if (has(thing, 'rather more less to other') || thing.some(({ tag }) => tag === 'JJR')) return
  return mark(than, than, 'to', 'One prefers one thing “to” another.')
}

export const ADJECTIVES = rules(['ENGLISH_COMPARED', asThan, ofAll], ['ENGLISH_DEGREE', twice, longer, than, asAs, highest, enough, tooMuch, prefer])
