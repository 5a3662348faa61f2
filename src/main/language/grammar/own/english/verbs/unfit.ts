import type { Line } from '../reading/line'
import { inForm, mark, rules, type Rule } from '../reading/marks'
import { GATHERED } from '../reading/nouns'
import { beforeAdverbs, phraseFrom, verbless } from '../reading/phrases'
import { SENDING, subjunctive } from '../reading/subjects'
import { has, is, isDeterminer, isNoun, isSmall, may, opens, PERSONS, set, SOMEBODY, tagged, type Word } from '../reading/words'

// A form that its place hardly wants, as the model tells that knows which forms stand where. It doubts much that is meant, so
// each way of mistaking a form asks the words around it as well.

const TAGS: Record<string, string> = { plain: 'VB', one: 'VBZ', past: 'VBD', participle: 'VBN' }
const SAYS: Record<string, string> = {
  plain: 'Here the verb stands in its plain form.',
  one: 'The subject is one, and so must be the verb.',
  past: 'Here the verb stands in the simple past.',
  participle: 'Here the verb stands in its participle.',
}

/** What a plain verb may stand behind all the same: "companies today look", "Lord help them". */
const NOBODY = set('today tomorrow yesterday lord god heaven devil day night morning evening time way')

/** "a car that belong to him", "the whole class jump up" */
function bare(line: Line, at: number): boolean {
  const { words } = line
  const place = beforeAdverbs(words, at)
  const related = is(words[place], 'who that which') && isNoun(words[place - 1])
  let head = related ? place - 1 : place
  let from = phraseFrom(words, head)
  // "The men in the doorway make no effort"
  while (is(words[from - 1], 'in of on at from with near behind') && isNoun(words[from - 2])) {
    head = from - 2
    from = phraseFrom(words, head)
  }
  const who = words[head], first = words[from]
  const one = tagged(who, 'NN NNP') && !may(who, 'NNS') || is(who, SOMEBODY) || is(who, 'he she it')
  if (!one || is(who, NOBODY) || is(who, GATHERED)) return false
  // "Somebody call a doctor!", "He leave it to you?", "Lest he fall"
  if (is(who, SOMEBODY) && opens(words[head - 1]) && !is(line.words[at], 'know like love hate want need think believe have')) return false
  if (has(words, '?') && opens(words[from - 1]) || is(words[from - 1], 'lest dare')) return false
  // "The Dutch have a word for it", "The weak go to the wall"
  if (!related && may(who, 'JJ') && words[head - 1].low === 'the') return false
  // "Many tourist visit": there the noun is wrong. "You and Anna walk", "weapons that fire do", "the Korath seem"
  if (first.tag === 'CD' || is(first, 'many several few these those all both some most')) return false
  if (is(words[from - 1], 'and or that who which') || isDeterminer(first) && !isSmall(who)) return false
  if (may(line.words[at], 'NN') && !verbless(words, at) || has(words.slice(Math.max(0, place - 12), place), SENDING)) return false
  return !subjunctive(words, { number: 'one', from, head })
}

/** Whether a helper verb or "to" stands in front, with nothing but adverbs and whoever does it in between. */
function helped(words: Word[], at: number, helpers: string): boolean {
  let place = at - 1
  while (tagged(words[place], 'RB') && !is(words[place], helpers) || is(words[place], PERSONS) || is(words[place], "n't not even")) place--
  return is(words[place], helpers)
}

/** These stand in too many places for the model to tell. */
const MEANT = set('keen upset left broke needs had fit wed')
const DOING = 'can could will would shall should may might must ca wo do does did'
const DONE = "have has 've having is was were are been be being"

/** Whether a form is surely wrong where another `kind` of it is wanted and it is itself so likely as `written`. */
function wrong(line: Line, at: number, kind: string, written: number): boolean {
  const { words } = line
  const verb = words[at], before = words[at - 1]
  const plain = may(verb, 'VB VBP'), past = may(verb, 'VBD'), participle = may(verb, 'VBN')
  if (plain && !past && !participle && (kind === 'one' || kind === 'past')) return written < 0.1 && bare(line, at)
  if (kind === 'past') return participle && !past && !plain && written < 0.05 && (isNoun(before) || is(before, SOMEBODY) || is(before, PERSONS))
  // "Monday being wash day"
  // "What he hadn't done was eat"
  if (plain && is(before, 'was is') && has(words.slice(0, at), 'what all')) return false
  if (may(verb, 'NNS') || may(verb, 'NN') && isNoun(words[at + 1])) return false
  return kind === 'plain' ? !plain && written < 0.03 && helped(words, at, DOING) : kind === 'participle' && !participle && written < 0.05 && helped(words, at, DONE)
}

/** "a car that belong to him", "somebody begun to sing", "He could remembered" */
const unfit: Rule = (line, at) => {
  const verb = line.words[at]
  if (!isSmall(verb) || !/^\p{L}{2}/u.test(verb.low) || is(verb, MEANT) || verb.spoken && verb.low === 'do') return
  if (!verb.tag.startsWith('VB') && may(verb, 'NN NNS JJ RB IN') || !may(verb, 'VB VBP VBZ VBD VBN')) return
  const wanted = line.wanted(at)
  const tag = wanted && TAGS[wanted.kind]
  if (!tag || !wrong(line, at, wanted.kind, wanted.written)) return
  if (!may(verb, 'VB VBP') || wanted.kind === 'participle') return inForm(line, at, line.form(verb, tag), SAYS[wanted.kind])
  // "He come in" may be "comes" or "came".
  const [now, then] = [line.form(verb, 'VBZ'), line.form(verb, 'VBD')]
  return mark(at, at, line.past ? [then, now] : [now, then], SAYS.one)
}

export const UNFIT = rules(['ENGLISH_AGREEMENT', unfit])
