import { sound } from '../nouns/articles'
import { FIRST } from '../reading/line'
import { mark, rules, STATEMENT_ORDER, type Rule } from '../reading/marks'
import { AUXILIARY, ends, has, is, isDeterminer, isNoun, isSmall, isVerb, may, set, skip, SUBJECTS, tagged, textOf, type Word } from '../reading/words'

// Words where other languages have them: "He takes always the bus", "a house big", "I don't understand what did she say".

const OFTEN = set('always never often usually sometimes also rarely still already again immediately quickly suddenly really')
/** "He takes always the bus", "I buy usually old books", "I like also to draw" */
const behindVerb: Rule = ({ words }, at) => {
  const who = words[at - 1], verb = words[at], often = words[at + 1], next = words[at + 2]
  if (!is(often, OFTEN) || !tagged(verb, 'VB VBZ VBP VBD') || is(verb, AUXILIARY)) return
  if (!isSmall(verb) || /^(?:['’]|s$|m$)/.test(verb.low)) return
  if (!is(who, SUBJECTS) && !isNoun(who) && !is(who, "it you who and to ca n't can will")) return
  if (is(often, 'again still already really') && !tagged(next, 'DT PRP$ CD') || often.low === 'again' && next.tag === 'DT') return
  if (often.low !== 'always' && (ends(next) || is(next, 'and but because when if that'))) return
  return mark(at, at + 1, `${often.low} ${verb.text}`, `“${often.text}” stands in front of the verb.`)
}

/** "He always is late", "People here rarely are ill" */
const beforeBe: Rule = ({ words }, at) => {
  const who = words[at - 1], often = words[at], be = words[at + 1], next = words[at + 2]
  if (!is(often, 'always never often usually sometimes rarely also')) return
  if (!is(be, 'am is are was were can will must should') || ends(next)) return
  if (!is(who, SUBJECTS) && !isNoun(who) && who.low !== 'it') return
  return mark(at, at + 1, `${be.text} ${often.low}`, `“${often.text}” stands behind “${be.text}”.`)
}

/** "I don't understand what did she say", "you see how was our town" */
const reported: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], wh = words[at], next = words[at + 1]
  if (!is(wh, 'what where when why how who which') || ends(before)) return
  if (!tagged(before, 'VB* PRP NN IN RB') || is(before, "and is was be 's just only that")) return
  if (has(words, '?') && !is(words[FIRST], 'can could do would will')) return
  // "how much does it cost"
  const be = wh.low === 'how' && is(next, 'much many long old often far big') ? at + 2 : at + 1
  const verb = words[be], who = words[be + 1]
  if (!is(verb, 'do does did is are was were can could will should must has have')) return
  const to = subjectEnd(words, be + 1)
  if (!to) return
  const subject = textOf(words, be + 1, to)
  const behind = words[to + 1]
  if (!is(verb, 'do does did')) {
    // "what is the time": the noun may be what is asked for.
    if (is(wh, 'what who which') && who.tag !== 'PRP' && (wh.low !== 'what' || !ends(behind))) return
  } else if (may(behind, 'VB')) {
    const form = verb.low === 'do' ? behind.low : line.form(behind, verb.low === 'does' ? 'VBZ' : 'VBD')
    return mark(be, to + 1, `${subject} ${form}`, STATEMENT_ORDER)
  } else if (behind.low !== 'so') return
  return mark(be, to, `${subject} ${verb.text}`, STATEMENT_ORDER)
}

/** Where a subject ends that begins at a place: "she", "our town", "the old town"; 0 where none does. */
function subjectEnd(words: Word[], from: number): number {
  const who = words[from], first = words[from + 1], second = words[from + 2]
  if (who.tag === 'PRP' || who.tag === 'NNS') return from
  const noun = second.tag === 'NN' && first.tag !== 'NN' ? from + 2 : from + 1
  if (!isDeterminer(who) || !isNoun(words[noun])) return 0
  return isNoun(words[noun + 1]) ? noun + 1 : noun
}

const SHAPES = set(`
  small big beautiful nice old new good bad interesting important famous expensive different tall young red white black blue
  green quiet calm clean safe long short cold hot dark easy cheap comfortable pretty modern difficult strange typical
  traditional`)
/** "I had an accident small", "we live in a house big" */
const trailing: Rule = ({ words }, at) => {
  const before = words[at - 1], a = words[at], noun = words[at + 1], adjective = words[at + 2], next = words[at + 3]
  if (!is(a, 'a an') || noun.tag !== 'NN' || !is(adjective, SHAPES)) return
  if (!ends(next) && !tagged(next, 'IN CC VBZ VBD')) return
  // "He painted a wall white", "a bit cold", "a metre long"
  if (/^(?:paint|dye|colou?r|make|made|bit|little|lot|times?|year|foot|metre)/.test(noun.low)) return
  if (/^(?:paint|dye|make|made|making|find|found|keep|kept)/.test(before.low)) return
  return mark(at, at + 2, `${sound(adjective) ?? 'a'} ${adjective.text} ${noun.text}`,
    'What something is like stands in front of the noun.')
}

const PARTS = set(`
  accident company lesson lessons teacher teachers course courses factory shop exam match player driver ticket tickets trip
  club`)
/** "a company of insurance", "lessons of English" */
const compound: Rule = ({ words }, at) => {
  const noun = words[at], of = words[at + 1], what = words[at + 2], next = words[at + 3]
  if (!is(noun, PARTS) || of.low !== 'of' || !isNoun(what) || isNoun(next) || next.tag === 'POS') return
  if (is(what, 'people children students life course men women friends')) return
  if (what.tag === 'NNP' && !is(what, 'english french german spanish italian russian chinese japanese portuguese')) return
  const one = what.tag === 'NNS' && what.low.endsWith('s') ? what.text.slice(0, -1) : what.text
  return mark(at, at + 2, `${one} ${noun.text}`, 'What kind of thing it is stands in front of it.')
}

/** "She cooks very well the paella", "I speak fluently English" */
const between: Rule = ({ words }, at) => {
  const verb = words[at], first = words[at + 1], second = words[at + 2]
  if (!isVerb(verb) || is(verb, AUXILIARY)) return
  const very = first.low === 'very' && is(second, 'well much')
  if (!very && !is(first, 'well fluently perfectly quickly slowly carefully badly')) return
  const from = very ? at + 3 : at + 2
  const end = skip(words, from, 'DT PRP$ JJ NN NNS NNP NNPS', from + 4)
  const last = words[end - 1], next = words[end]
  if (end === from || !isNoun(last) && !is(last, 'english german french spanish italian russian')) return
  if (!ends(next) && !tagged(next, 'IN CC')) return
  return mark(at + 1, end - 1, `${textOf(words, from, end - 1)} ${textOf(words, at + 1, from - 1)}`,
    'What the verb is about stands directly behind it.')
}

export const BEGINNERS_ORDER = rules(['ENGLISH_ORDER', behindVerb, beforeBe, reported, trailing, compound, between])
