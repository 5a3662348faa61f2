/*
 * Finds places where a beginner's verb has the wrong form, lacks its “to” or is left out, and
 * offers the words that mend them. A rule is handed a line and a place in it, reads the tags and
 * spellings of the words around that place, and gives up with nothing at the first test that
 * fails, so a doubtful case stays unmarked. Only a place that passes them all gets a mark with its
 * new wording and a reason. The rules keep no state and don't call one another; the table at the
 * end ties them to the names they are reported under.
 */
import { WITH_ONE } from '../reading/forms'
import { mark, rules, type Rule } from '../reading/marks'
import { SOMEONE } from '../reading/nouns'
import { ends, has, is, isDeterminer, isNoun, isPlainVerb, isSmall, isVerb, may, set, skip, SUBJECTS, tagged } from '../reading/words'

// The form of a verb, or none at all: "She wanted jump", "Live alone is expensive", "my sister help me", "they right".

const ACTIVITIES = set(`
  live look eat learn drink travel walk study read play work sleep cook speak use drive smoke swim spend buy watch write meet
  grow choose do have get go ride help listen visit teach know`)
/** "Live alone is expensive", "because look at a screen is bad" */
const gerund: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], verb = words[at], next = words[at + 1]
  if (!is(before, 'EDGE because but that think') || !is(verb, ACTIVITIES)) return
  // A word that can also be a noun, as “study” or “walk”, counts as a verb only if something like
  // an object or an adverb follows.
  if (may(verb, 'NN') && !tagged(next, 'DT PRP$ IN RB NNP NNS')) return
  // Runs over the rest of the subject to the verb that should carry the sentence: in “Live alone
  // is expensive” it passes “alone” and stops at “is”. If nothing was passed, as in “live is”, the
  // rule gives up.
  const place = skip(words, at + 1, 'DT PRP$ IN NN NNS NNP JJ RB TO CC', at + 10)
  const last = words[place - 1], be = words[place], what = words[place + 1]
  if (place === at + 1 || !is(be, 'is was makes helps can gives has')) return
  if (!tagged(what, 'JJ RB DT PRP PRP$ VB IN') || is(last, 'what who which that there it this')) return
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
  const before = words[at - 1], want = words[at], verb = words[at + 1], next = words[at + 2]
  // “like” may be tagged as a preposition here, so IN is let through too.
  if (!is(want, WANTING) || !isVerb(want) && want.tag !== 'IN') return
  if (!is(before, SUBJECTS) && !isNoun(before) && !is(before, "you would 'd n't not really also always to and who people")) return
  if (!tagged(verb, 'VB VBP NN') && verb.low !== 'live' || !may(verb, 'VB') || !isSmall(verb)) return
  if (is(verb, 'be do have') && want.low === 'need') return
  // “He wants help” is complete, but “he wants help me” has an object and so needs “to”.
  if (is(verb, THINGS) && !tagged(next, 'DT PRP$ PRP')) return
  if (may(verb, 'NN')) {
    const object = tagged(next, 'DT PRP PRP$ TO NNP')
    if (!object && !is(next, 'in at into on there here with together abroad again more for')) return
    // Behind these verbs a noun with a preposition is common, so “she likes walks” and its kin
    // need more proof: “wanted jump into” is marked, “likes jump into” is not.
    if (/^(?:like|love|need|prefer|start|began)/.test(want.low) && next.tag === 'IN') return
  }
  return mark(at + 1, at + 1, `to ${verb.low}`, `Behind “${want.text}” the verb stands with “to”.`)
}

/** "We heard a noise that come from the well." */
const relative: Rule = (line, at) => {
  const { words } = line
  const noun = words[at - 1], that = words[at], verb = words[at + 1]
  if (!is(that, 'that which who') || noun.tag !== 'NN' || is(noun, 'people family police')) return
  if (!isPlainVerb(verb) || !isSmall(verb) || may(verb, 'VBD') || verb.low === 'be') return
  // Walks back over adjectives and nouns to the word that opens the phrase, which must show that
  // the noun is one. In “a noise that come” it stops at “a”. Behind “of” or “in” the clause may
  // belong to an earlier noun, so that is left alone.
  let from = at - 1
  while (tagged(words[from], 'JJ NN RB')) from--
  if (!is(words[from], 'a an the one my this every') || is(words[from - 1], 'of in')) return
  const right = WITH_ONE[verb.low] ?? line.form(verb, 'VBZ')
  if (right === verb.low) return
  // With a past verb anywhere in the sentence, the past form is offered first and the present
  // second; otherwise only the present is.
  const told = words.some(({ tag }) => tag === 'VBD') && !is(verb, 'are have do')
  return mark(at + 1, at + 1, told ? [line.form(verb, 'VBD'), right] : right, ONE_SUBJECT)
}
const ONE_SUBJECT = 'The subject is one, and so must be the verb.'

/** Verbs that the tagger takes for nouns behind their subject. */
const DOING = set(`
  help love like work play look walk cook talk drink smile need want sleep watch start finish worry call visit travel study
  order hope care speak teach know say tell`)
/** Behind these a plain verb may stand with its subject: "let him go". */
const LETTING = set('to let lets make makes making made do does did see seeing seen saw hear heard help watch watched got')
/** "My sister always help me", "if he stop", "everyone have" */
const singular: Rule = (line, at) => {
  const { words } = line
  const verb = words[at], next = words[at + 1]
  if (!tagged(verb, 'VB VBP NN') || !isSmall(verb) || !may(verb, 'VB VBP') || is(verb, 'be am are were')) return
  if (verb.tag === 'NN' && !is(verb, DOING)) return
  // Steps over one adverb, so that in “My sister always help me” the subject is “sister” and not
  // “always”.
  const place = is(words[at - 1], 'always never often usually sometimes also still really only') ? at - 2 : at - 1
  const clause = words[place - 2], before = words[place - 1], who = words[place]
  const pronoun = is(who, 'he she it')
  const somebody = is(who, 'everyone everybody nobody someone somebody')
  const noun = who.tag === 'NN' && is(who, SOMEONE) || who.low === 'family' && !is(verb, 'do have')
  if (!pronoun && !somebody && !(noun && isDeterminer(before))) return
  // Behind “that” or “lest” a plain verb can be right, as in “that he stop”, and a form that may
  // be past needs no ending. Such subjects must pass the stricter test of the word in front of
  // them.
  const sure = who.low.startsWith('every') || pronoun && !may(verb, 'VBD') && !is(before, 'that lest than as like')
  if (!sure && !is(clause, 'EDGE if when because and but , so after before while where " then although')) return
  // Looks at up to eight words in front of the subject, since “let him go” or a modal in a
  // question rightly leaves the verb plain.
  const leading = words.slice(Math.max(0, place - 8), place)
  if (has(leading, LETTING) || leading.some(({ tag }) => tag === 'MD')) return
  const forms = [line.form(verb, 'VBZ'), line.form(verb, 'VBD')]
  if (forms[0] === verb.low) return
  // “n't” is a word of its own here, so the mark covers both: “he don't” becomes “doesn't” or
  // “didn't”.
  return next.low === "n't" ? mark(at, at + 1, forms.map(form => `${form}n't`), ONE_SUBJECT) : mark(at, at, forms, ONE_SUBJECT)
}

/** "They right", "the bus always full", "my family here" */
const beless: Rule = ({ words }, at) => {
  const outer = words[at - 2], before = words[at - 1], who = words[at], next = words[at + 1]
  const pronoun = is(who, 'he she it they we')
  const noun = isNoun(who) && isDeterminer(before)
  // A noun brings its determiner along, so the word that opens the clause stands one place further
  // back than with a pronoun.
  const clause = noun ? outer : before
  if (!pronoun && !noun) return
  if (!is(clause, 'EDGE because but maybe , when') && !(pronoun && is(clause, 'and so'))) return
  const degree = is(next, 'always never often very so not really also')
  const place = degree ? at + 2 : at + 1
  const what = words[place], after = words[place + 1]
  // An adjective that could also be a verb or noun counts only behind a word such as “always” or
  // “very”; “not” is too weak a sign.
  const likeness = what.tag === 'JJ' && (degree && next.low !== 'not' || !may(what, 'VB VBP VBD VBZ NN'))
  if (!likeness && (degree || !is(what, 'here there'))) return
  if (!ends(after) && !is(after, 'and because but in for to')) return
  // "They tired of it left": the verb comes later.
  if (!is(after, '. ,') && words.slice(place, place + 8).some(word => tagged(word, 'VBZ VBD'))) return
  const be = is(who, 'they we') || who.tag === 'NNS' ? 'are' : 'is'
  // The mark replaces the subject with itself and the verb, so “They” becomes “They are” and the
  // adverb behind it stays in place.
  return mark(at, at, `${who.text} ${be}`, `Here “${be}” is missing.`)
}

export const BEGINNERS_VERBS = rules(
  ['ENGLISH_GERUND', gerund],
  ['ENGLISH_INFINITIVE', toless],
  ['ENGLISH_AGREEMENT', relative, singular],
  ['ENGLISH_BE', beless],
)
