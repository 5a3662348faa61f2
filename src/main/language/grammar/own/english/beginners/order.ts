import { sound } from '../nouns/articles'
import { FIRST } from '../reading/line'
import { mark, rules, type Rule } from '../reading/marks'
import { AUXILIARY, ends, has, is, isDeterminer, isEdge, isNoun, isSmall, isVerb, may, set, skip, SUBJECTS, tagged, textOf } from '../reading/words'

// Words where other languages have them: "He takes always the bus", "a house big", "I don't understand what did she say".

const OFTEN = set(`
  always never often usually sometimes also rarely still already only almost again immediately quickly suddenly really`)
/** "He takes always the bus", "I buy usually old books", "I like also to draw" */
const behindVerb: Rule = ({ words }, at) => {
  const [who, verb, often, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!is(often, OFTEN) || /^(?:['’]|s$|m$)/.test(verb.low)) return
  if (!tagged(verb, 'VB VBZ VBP VBD') || is(verb, AUXILIARY) || !isSmall(verb)) return
  if (ends(next) && often.low !== 'always') return
  if (!is(who, SUBJECTS) && !isNoun(who) && !is(who, "it you who and to ca n't can will")) return
  if (is(often, 'only almost again still already really') && !tagged(next, 'DT PRP$ CD')) return
  if (is(often, 'only almost')) return
  if (often.low === 'again' && tagged(next, 'DT IN')) return
  if (often.low !== 'always' && is(next, 'and but because when if that')) return
  if (is(often, 'sometimes also') && next.low === ',') return
  return mark(at, at + 1, `${often.low} ${verb.text}`, `“${often.text}” stands in front of the verb.`)
}

/** "He always is late", "People here rarely are ill" */
const beforeBe: Rule = ({ words }, at) => {
  const [who, often, be, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!is(often, 'always never often usually sometimes rarely also')) return
  if (!is(be, 'am is are was were can will must should') || ends(next)) return
  if (!is(who, SUBJECTS) && !isNoun(who) && who.low !== 'it') return
  return mark(at, at + 1, `${be.text} ${often.low}`, `“${often.text}” stands behind “${be.text}”.`)
}

/** "I don't understand what did she say", "you see how was our town" */
const reported: Rule = (line, at) => {
  const { words } = line
  const [before, wh] = [words[at - 1], words[at]]
  // "how much does it cost"
  const be = wh.low === 'how' && is(words[at + 1], 'much many long old often far big') ? at + 2 : at + 1
  const verb = words[be]
  if (!is(wh, 'what where when why how who which') || isEdge(before) || ends(before)) return
  if (before.low === 'and') return
  if (has(words, '?') && !is(words[FIRST], 'can could do would will')) return
  if (!is(verb, 'do does did is are was were can could will should must has have')) return
  if (!tagged(before, 'VB* PRP NN IN RB') || is(before, "is was be 's just only that")) return
  const who = words[be + 1]
  const noun = words[be + 3].tag === 'NN' && words[be + 2].tag !== 'NN' ? be + 3 : be + 2
  const to = who.tag === 'PRP'
    ? be + 1
    : isDeterminer(who) && isNoun(words[noun]) ? isNoun(words[noun + 1]) ? noun + 1 : noun : who.tag === 'NNS' ? be + 1 : 0
  if (!to) return
  const subject = textOf(words, be + 1, to)
  const says = 'A question inside a sentence keeps the order of a statement.'
  const next = words[to + 1]
  if (is(verb, 'do does did')) {
    if (!may(next, 'VB')) return next.low === 'so' ? mark(be, to, `${subject} ${verb.text}`, says) : null
    return mark(be, to + 1, `${subject} ${verb.low === 'do' ? next.low : line.form(next, verb.low === 'does' ? 'VBZ' : 'VBD')}`,
      says)
  }
  if (is(wh, 'what who which') && who.tag !== 'PRP' && (!ends(next) || wh.low !== 'what')) return
  return mark(be, to, `${subject} ${verb.text}`, says)
}

const SHAPES = set(`
  small big beautiful nice old new good bad interesting important famous expensive different tall young red white black blue
  green quiet calm clean safe long short cold hot dark easy cheap comfortable pretty modern difficult strange typical
  traditional`)
/** "I had an accident small", "we live in a house big" */
const trailing: Rule = ({ words }, at) => {
  const [a, noun, adjective, next] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (!is(a, 'a an') || noun.tag !== 'NN' || !is(adjective, SHAPES)) return
  if (!ends(next) && !tagged(next, 'IN CC VBZ VBD')) return
  if (/^(?:paint|dye|colou?r|make|made|bit|little|lot|times?|year|foot|metre)/.test(noun.low)) return
  if (/^(?:paint|dye|make|made|making|find|found|keep|kept)/.test(words[at - 1].low)) return
  return mark(at, at + 2, `${sound(adjective) ?? 'a'} ${adjective.text} ${noun.text}`,
    'What something is like stands in front of the noun.')
}

const PARTS = set(`
  accident company lesson lessons teacher teachers course courses factory shop exam match player driver ticket tickets trip
  club`)
/** "a company of insurance", "lessons of English" */
const compound: Rule = ({ words }, at) => {
  const [noun, of, what, next] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (!is(noun, PARTS) || of.low !== 'of' || !tagged(what, 'NN NNS NNP NNPS')) return
  if (isNoun(next) || next.tag === 'POS') return
  if (is(what, 'people children students life course men women friends')) return
  if (what.tag === 'NNP' && !is(what, 'english french german spanish italian russian chinese japanese portuguese')) return
  return mark(at, at + 2, `${what.tag === 'NNS' && what.low.endsWith('s') ? what.text.slice(0, -1) : what.text} ${noun.text}`,
    'What kind of thing it is stands in front of it.')
}

/** "She cooks very well the paella", "I speak fluently English" */
const between: Rule = ({ words }, at) => {
  const [verb, first] = [words[at], words[at + 1]]
  if (!isVerb(verb) || is(verb, AUXILIARY)) return
  const to = first.low === 'very' && is(words[at + 2], 'well much')
    ? at + 2
    : is(first, 'well fluently perfectly quickly slowly carefully badly') ? at + 1 : 0
  const end = skip(words, to + 1, 'DT PRP$ JJ NN NNS NNP NNPS', to + 5)
  if (!to || end === to + 1) return
  if (!isNoun(words[end - 1]) && !is(words[end - 1], 'english german french spanish italian russian')) return
  if (!ends(words[end]) && !tagged(words[end], 'IN CC')) return
  return mark(at + 1, end - 1, `${textOf(words, to + 1, end - 1)} ${textOf(words, at + 1, to)}`,
    'What the verb is about stands directly behind it.')
}

export const BEGINNERS_ORDER = rules(['ENGLISH_ORDER', behindVerb, beforeBe, reported, trailing, compound, between])
