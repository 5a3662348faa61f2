import { mark, rules, type Rule } from '../reading/marks'
import { oneNoun, phraseFrom } from '../reading/phrases'
import { back, ends, has, is, isDeterminer, isFiniteVerb, isNoun, isSmall, isVerb, may, opens, PERSONS, set, skip, tagged, type Word } from '../reading/words'

// Small words that are taken for each other: "to" and "too", "then" and "than", "were" and "where", "of" and "off".

/** Words that take a thing, so that no "to" can stand behind them. */
const TAKING = set(`
  have has had got ate eat eats drank drink made make spent spend were are was is with see saw want need take took know knew
  far cost costs worked work talks talked smoke smoked 's 'm 're`)
const LINKING = set(`
  is was are were be am been 's 're 'm feel feels felt look looks looked seem seems seemed sound sounds got get gets getting
  taste tastes far way much just really still drive drives drove run ran speak speaks spoke arrived came come`)
/** Behind these somebody or something is gone to. */
const TOWARDS = set(`
  go goes went going come came listen listened talk talked talking belongs belong walked ran drove gave said back moved next
  happened got want returned`)
/** "It was to late", "I love you to." */
const to: Rule = ({ words }, at) => {
  const outer = words[at - 2], before = words[at - 1], word = words[at], next = words[at + 1], after = words[at + 2]
  // At sea, and in "he came to good"
  if (word.low !== 'to' || is(next, 'windward leeward starboard larboard port good')) return
  const too = () => mark(at, at, 'too', 'More than enough, and “also”, is “too” with two o’s.')
  if (is(next, 'much many')) {
    if (is(before, TAKING) && before.tag !== 'POS') return too()
    const alone = next.low === 'much' && isVerb(before) && ends(after)
    return alone && !is(before, 'come came comes amount amounted amounts lead led') ? too() : null
  }
  // "When it came to quality"
  if (is(before, 'came come') && !is(next, 'late early soon close near fast slow often') || !isSmall(next)) return
  if (is(before, LINKING)
    && before.tag !== 'POS'
    && may(next, 'JJ RB')
    && !may(next, 'DT IN PRP')
    && !is(next, 'nothing some somewhere anywhere nowhere all what there here then')
    && !/^(?:twen|thir|for|fif|six|seven|eigh|nine)ty/.test(next.low)
    && (!may(next, 'VB') || is(next, 'busy slow warm dirty tired narrow short dry empty clean cool thin calm wet weak quiet'))
    && (ends(after) || is(after, 'to for and but in when because that at now on'))) return too()
  // What ends on "to" means "also".
  if (!ends(next) || is(next, '" “ ‘ (')) return
  if (before.low === ',') return is(next, '. ! ?') ? too() : null
  if (is(before, 'me you him her us') && is(outer, 'EDGE love loves loved miss missed misses hate like likes')) return too()
  if (is(before, 'did am can could would was does') && is(outer, PERSONS) && opens(words[at - 3])) return too()
  return before.low === 'come' && is(outer, "to can could 'll will") ? too() : null
}

/** "I want too go", "We went too the park." */
const too: Rule = ({ words }, at) => {
  const before = words[at - 1], word = words[at], next = words[at + 1], after = words[at + 2]
  if (word.low !== 'too' || ends(next) || !next.space) return
  // "Those too were his", "let us too be quiet"
  if (is(next, 'is are was were has have had') || is(words[at - 2], 'let make made') || before.low === ',') return
  if (is(before, 'so here there then now only i thou he she we they it theirs mine yours his hers all none far')) return
  if (next.tag === 'VBG' && is(before, LINKING)) return
  const to = () => mark(at, at, 'to', 'Too much is “too”; everything else is “to”.')
  const plain = !may(next, 'JJ RB')
  if (may(next, 'VB')
    && plain
    && (next.tag === 'VB' || is(before, 'want wants wanted need needs needed going able'))
    && (isVerb(before) || is(before, 'able ready time how way happy not chance going where what'))) return to()
  // "home too two industries": "too" goes with an adjective, or stands at the end.
  const subject = tagged(before, 'PRP NNP EX') || is(before, 'this that these those me')
  const thing = tagged(next, 'PRP$ NN NNS NNP VBG VB') || is(next, 'the a an this these those me him us them it')
  if (thing
    && plain
    && !is(next, 'fun much many few little bad')
    && after.low !== '-'
    && !(subject && next.tag !== 'VB')
    && !(isNoun(before) && !tagged(next, 'VB VBG') && isFiniteVerb(after))) return to()
  if (isVerb(before)
    && before.tag !== 'VBG'
    && !is(before, LINKING)
    && isDeterminer(next)
    && tagged(after, 'JJ NN NNS')
    && !is(next, 'this that these those')) return to()
  if (!is(before, TOWARDS)) return
  return isDeterminer(next) || is(next, 'school bed work him her me them us you london paris town church') ? to() : null
}

/** "He was older then his brother", "First we ate, than we went": nothing is compared there. */
const then: Rule = ({ words }, at) => {
  const before = words[at - 1], word = words[at], next = words[at + 1]
  if (word.low === 'than') {
    if (words.slice(0, at).some(compares) || ends(next) && next.low !== ',') return
    return mark(at, at, 'then', 'What comes next is “then”; “than” compares.')
  }
  if (word.low !== 'then' || ends(next) || is(next, 'and when as but') || before.low === ',') return
  const than = () => mark(at, at, 'than', 'A comparison takes “than”.')
  const comparison = tagged(before, 'JJR RBR') && /(?:er|more|less|worse)$/.test(before.low)
  if (comparison || is(before, 'rather other more less')) {
    return before.low === 'rather' || !tagged(next, 'VB VBD VBZ VBP IN RB TO WRB') ? than() : null
  }
  // "He would rather die then tell her": nobody does that first.
  const rather = back(words, at - 1, ', ; : . ! ? rather')
  if (words[rather].low === 'rather'
    && is(words[rather + 1], 'die lose starve burn drown freeze')
    && next.tag === 'VB'
    && !has(words.slice(rather, at), 'than and weight')) return than()
  // "more interested in the work then in the threat"
  const place = back(words, at - 1, ', ; : . ! ? more less rather')
  if (!is(words[place], 'more less rather') || has(words.slice(place, at), 'than')) return
  return is(next, 'in to with on of for by about from') ? than() : null
}

/** Words behind which "than" may stand. */
const compares = (word: Word): boolean => tagged(word, 'JJR RBR') || is(word, COMPARING) || /^(?:prefer\w*|\p{L}{3,}er)$/u.test(word.low)
const COMPARING = set(`
  more mair less other others rather sooner else otherwise different differently no hardly scarcely barely another elsewhere
  superior inferior as`)

/** "the hangar, were a diplomat meets you" */
const where: Rule = ({ words }, at) => {
  const before = words[at - 1], word = words[at], next = words[at + 1]
  if (word.low !== 'were' || before.low === 'there') return
  let place = at + 1
  if (!is(next, PERSONS)) {
    if (!isDeterminer(next)) return
    place = skip(words, at + 2, 'DT PRP$ JJ NN NNS NNP') - 1
    if (!isNoun(words[place])) return
  }
  const verb = words[place + 1]
  return tagged(verb, 'VBZ VBP MD') && !may(verb, 'VBN JJ') ? mark(at, at, 'where', 'The place is “where”.') : null
}

/** Beginnings of the verbs that go "off to" somewhere. */
const LEAVING = /^(?:tak|took|head|set|r[au]n|go|went|dr[io]v|fly|flew|get|got|walk|show|sail|march|storm|rush|hurr|wander|sen[dt]|start|cut|br[eo]k|break|fall|fell|pull|jump)/
/** Past forms behind which a thing is never "of" anything. */
const PARTING = 'turned switched pulled brushed knocked kicked jumped climbed stepped shook fell slid rolled dropped hopped walked ran drove'
/** "They headed of to the station.", "She turned of the lamp." */
const off: Rule = ({ words }, at) => {
  const before = words[at - 1], of = words[at], next = words[at + 1]
  if (of.low !== 'of') return
  const leaves = is(next, 'to into with toward towards') && isVerb(before) && LEAVING.test(before.low)
  const parts = is(before, PARTING) && is(next, 'the his her its their my your our it them')
  return leaves || parts ? mark(at, at, 'off', 'Did you mean “off”?') : null
}

/** "They lead the prisoner down the stairs and locked him in." */
const led: Rule = ({ words, past }, at) => {
  const before = words[at - 1], lead = words[at], next = words[at + 1]
  if (lead.low !== 'lead' || lead.spoken || !past) return
  const right = () => mark(at, at, 'led', 'The past of “lead” is “led”.')
  // "The captain lead them up a ladder."
  const from = phraseFrom(words, at - 1)
  if (oneNoun(before) && isDeterminer(words[from]) && is(words[from - 1], 'EDGE , and when but')) return is(next, 'him her them us me') ? right() : null
  if (!is(before, 'i he she we they') || !opens(words[at - 2])) return
  if (!tagged(next, 'DT PRP PRP$ NNP') || !words.slice(at + 1).some(({ tag }) => tag === 'VBD')) return
  return right()
}

export const CONFUSED = rules(
  ['TOO_MUCH', to, too],
  ['THAN_THEN', then],
  ['ENGLISH_SOUNDS', where, off, led],
)
