import { mark, rules, type Rule } from '../reading/marks'
import { SOMEONE } from '../reading/nouns'
import { ends, is, isDeterminer, isNoun, isPlainVerb, isSmall, isVerb, may, set, skip, SUBJECTS, tagged } from '../reading/words'

// The form of a verb, or none at all: "She wanted jump", "Live alone is expensive", "my sister help me", "they right".

const ACTIVITIES = set(`
  live look eat learn drink travel walk study read play work sleep cook speak use drive smoke swim spend buy watch write meet
  grow choose do have get go ride help listen visit teach know`)
/** "Live alone is expensive", "because look at a screen is bad" */
const gerund: Rule = (line, at) => {
  const { words } = line
  const [before, verb] = [words[at - 1], words[at]]
  if (!is(before, 'EDGE because but that think')) return
  if (!is(verb, ACTIVITIES)) return
  if (may(verb, 'NN') && !tagged(words[at + 1], 'DT PRP$ IN RB NNP NNS')) return
  const place = skip(words, at + 1, 'DT PRP$ IN NN NNS NNP JJ RB TO CC', at + 10)
  const be = words[place]
  if (place === at + 1 || !is(be, 'is was makes helps can gives has')) return
  if (!tagged(words[place + 1], 'JJ RB DT PRP PRP$ VB IN')) return
  if (is(words[place - 1], 'what who which that there it this')) return
  return mark(at, at, line.form(verb, 'VBG'), 'What someone does is a subject only with “ing”.')
}

const WANTING = set(`
  want wants wanted decide decided try tried hope need needs needed plan planned like likes wish prefer prefers forgot forget
  learned agreed refused started began starts love loves`)
/** Verbs that are nouns behind "want": "he wants help". */
const THINGS = set(`
  help work food fish milk time water money love music peace rest fun change sleep dance exercise school tea coffee book`)
/** "She wanted jump into the well." */
const toless: Rule = ({ words }, at) => {
  const [before, want, verb, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!is(want, WANTING)) return
  if (!isVerb(want) && want.tag !== 'IN') return
  if (!tagged(verb, 'VB VBP NN') && verb.low !== 'live') return
  if (!may(verb, 'VB') || !isSmall(verb)) return
  if (!is(before, SUBJECTS) && !isNoun(before) && !is(before, "you would 'd n't not really also always to and who people")) return
  if (may(verb, 'NN')
    && !tagged(next, 'DT PRP PRP$ TO NNP')
    && !is(next, 'in at into on there here with together abroad again more for')) return
  if (may(verb, 'NN') && /^(?:like|love|need|prefer|start|began)/.test(want.low) && next.tag === 'IN') return
  if (is(verb, 'be do have') && want.low === 'need') return
  if (is(verb, THINGS) && !tagged(next, 'DT PRP$ PRP')) return
  return mark(at + 1, at + 1, `to ${verb.low}`, `Behind “${want.text}” the verb stands with “to”.`)
}

/** "We heard a noise that come from the well." */
const relative: Rule = (line, at) => {
  const { words } = line
  const [noun, that, verb] = [words[at - 1], words[at], words[at + 1]]
  if (!is(that, 'that which who') || noun.tag !== 'NN' || !isPlainVerb(verb) || !isSmall(verb)) return
  if (may(verb, 'VBD') || is(noun, 'people family police be') || verb.low === 'be') return
  let from = at - 1
  while (tagged(words[from], 'JJ NN RB')) from--
  if (!is(words[from], 'a an the one my this every') || is(words[from - 1], 'of in')) return
  const one = verb.low === 'are' ? 'is' : verb.low === 'have' ? 'has' : verb.low === 'do' ? 'does' : line.form(verb, 'VBZ')
  return one === verb.low
    ? null
    : mark(at + 1, at + 1, words.some(({ tag }) => tag === 'VBD') && !is(verb, 'are have do') ? [line.form(verb, 'VBD'), one] : one,
      'The subject is one, and so must be the verb.')
}

/** Verbs that the tagger takes for nouns behind their subject. */
const DOING = set(`
  help love like work play look walk cook talk drink smile need want sleep watch start finish worry call visit travel study
  order hope care speak teach know say tell`)
/** Behind these a plain verb may stand with its subject: "let him go". */
const LETTING = set('to let lets make makes making made do does did see seeing seen saw hear heard help watch watched got')
/** "My sister always help me", "if he stop", "everyone have" */
const singular: Rule = (line, at) => {
  const { words } = line
  const verb = words[at]
  if (!tagged(verb, 'VB VBP NN') || !isSmall(verb) || !may(verb, 'VB VBP') || is(verb, 'be am are were')) return
  const place = is(words[at - 1], 'always never often usually sometimes also still really only') ? at - 2 : at - 1
  const [who, before] = [words[place], words[place - 1]]
  const one = is(who, 'he she it everyone everybody nobody someone somebody')
    || (is(who, SOMEONE) && who.tag === 'NN' || who.low === 'family' && !is(verb, 'do have')) && isDeterminer(before)
  const clause = words[place - 2]
  if (!one) return
  if (!(/^every/.test(who.low)
    || is(who, 'he she it') && !may(verb, 'VBD') && !is(before, 'that lest than as like')
    || is(clause, 'EDGE if when because and but , so after before while where " then although'))) return
  if (verb.tag === 'NN' && !is(verb, DOING)) return
  if (words.slice(Math.max(0, place - 8), place).some(word => word.tag === 'MD' || is(word, LETTING))) return
  const form = line.form(verb, 'VBZ')
  if (form === verb.low) return
  const not = words[at + 1].low === "n't"
  return mark(at, not ? at + 1 : at, [form, line.form(verb, 'VBD')].map(right => not ? `${right}n't` : right),
    'The subject is one, and so must be the verb.')
}

/** "They right", "the bus always full", "my family here" */
const beless: Rule = ({ words }, at) => {
  const [before, who] = [words[at - 1], words[at]]
  const pronoun = is(who, 'he she it they we')
  const noun = isNoun(who) && isDeterminer(before)
  const clause = words[noun ? at - 2 : at - 1]
  if (!pronoun && !noun || !is(clause, 'EDGE because but maybe , when') && !(pronoun && is(clause, 'and so'))) return
  const place = is(words[at + 1], 'always never often very so not really also') ? at + 2 : at + 1
  const what = words[place]
  if (!(what.tag === 'JJ' && (place > at + 1 && words[at + 1].low !== 'not' || !may(what, 'VB VBP VBD VBZ NN'))
    || place === at + 1 && is(what, 'here there'))) return
  if (!ends(words[place + 1]) && !is(words[place + 1], 'and because but in for to')) return
  if (words.slice(place).some((word, no) => no < 8 && tagged(word, 'VBZ VBD')) && !is(words[place + 1], '. ,')) return
  const be = is(who, 'they we') || who.tag === 'NNS' ? 'are' : 'is'
  return mark(at, at, `${who.text} ${be}`, `Here “${be}” is missing.`)
}

export const BEGINNERS_VERBS = rules(
  ['ENGLISH_GERUND', gerund],
  ['ENGLISH_INFINITIVE', toless],
  ['ENGLISH_AGREEMENT', relative, singular],
  ['ENGLISH_BE', beless],
)
