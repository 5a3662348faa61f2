import { mark, rules, type Rule } from '../reading/marks'
import { back, ends, is, isDeterminer, isFiniteVerb, isNoun, isSmall, isVerb, may, opens, set, tagged, type Word } from '../reading/words'

// Small words that are taken for each other: "to" and "too", "then" and "than", "were" and "where", "of" and "off".

/** Words that take a thing, so that no "to" can stand behind them. */
const TAKING = set(`
  have has had got ate eat eats drank drink made make spent spend were are was is with see saw want need take took know knew
  far cost costs worked work talks talked smoke smoked 's 'm 're`)
const LINKING = set(`
  is was are were be am been 's 're 'm feel feels felt look looks looked seem seems seemed sound sounds got get gets getting
  taste tastes far way much just really still drive drives drove run ran speak speaks spoke arrived came come`)
/** "to late", "to much", "me to" and "want too go" */
const too: Rule = ({ words }, at) => {
  const [before, word, next, after] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (word.low === 'to') {
    // At sea, and in "he came to good"
    if (is(next, 'windward leeward starboard larboard port good')) return
    const yes = () => mark(at, at, 'too', 'More than enough, and “also”, is “too” with two o’s.')
    if (is(next, 'much many')) {
      return is(before, TAKING) && before.tag !== 'POS'
          || next.low === 'much'
            && isVerb(before)
            && ends(after)
            && !is(before, 'come came comes amount amounted amounts lead led')
        ? yes()
        : null
    }
    // "When it came to quality"
    if (is(before, 'came come') && !is(next, 'late early soon close near fast slow often') || !isSmall(next)) return
    if (is(before, LINKING)
      && before.tag !== 'POS'
      && may(next, 'JJ RB')
      && !may(next, 'DT IN PRP')
      && !is(next, 'nothing some somewhere anywhere nowhere all what there here then')
      && (!may(next, 'VB') || is(next, 'busy slow warm dirty tired narrow'))
      && (ends(after) || is(after, 'to for and but in when because that at now on'))) return yes()
    if (!ends(next) || is(next, '" “ ‘ (')) return
    if (before.low === ',') return is(next, '. ! ?') ? yes() : null
    if (is(before, 'me you him her us')
      && (is(words[at - 2], 'EDGE love loves loved miss missed misses hate like likes'))) return yes()
    return is(before, 'did am can could would was does') && is(words[at - 2], 'i he she we they it you') && opens(words[at - 3])
      || before.low === 'come' && is(words[at - 2], "to can could 'll will") ? yes() : null
  }
  // "Those too were his", "let us too be quiet"
  if (word.low !== 'too' || is(next, 'is are was were has have had')) return
  if (is(words[at - 2], 'let make made') || before.low === ',' || next.low === ',') return
  if (ends(next) || !next.space) return
  if (is(before, 'so here there then now only i thou he she we they it theirs mine yours his hers all none far')) return
  if (next.tag === 'VBG' && is(before, LINKING)) return
  const no = () => mark(at, at, 'to', 'Too much is “too”; everything else is “to”.')
  if ((next.tag === 'VB' || is(before, 'want wants wanted need needs needed going able'))
    && may(next, 'VB')
    && !may(next, 'JJ RB')
    && (isVerb(before) || is(before, 'able ready time how way happy not chance going where what'))) return no()
  // "home too two industries": "too" goes with an adjective, or stands at the end.
  const subject = tagged(before, 'PRP NNP EX') || is(before, 'this that these those me')
  const thing = tagged(next, 'PRP$ NN NNS NNP VBG VB') || is(next, 'the a an this these those me him us them it')
  if (thing
    && !may(next, 'JJ RB')
    && !is(next, 'fun much many few little bad')
    && after.low !== '-'
    && next.low !== '-'
    && !(subject && next.tag !== 'VB')
    && !(isNoun(before) && tagged(next, 'VB VBG') === false && isFiniteVerb(after))) return no()
  if (tagged(before, 'VB VBD VBN VBP VBZ')
    && !is(before, LINKING)
    && isDeterminer(next)
    && tagged(after, 'JJ NN NNS')
    && !is(next, 'this that these those')) return no()
  if (!is(before, 'go goes went going come came listen listened talk talked talking belongs belong walked ran drove gave said back moved next happened got want returned')) return
  if (!(isDeterminer(next) || is(next, 'school bed work him her me them us you london paris town church'))) return
  return no()
}

/** "First we ate, than we went": nothing is compared there. */
const then: Rule = ({ words }, at) => {
  const [before, word, next] = [words[at - 1], words[at], words[at + 1]]
  const compares = (word: Word) => tagged(word, 'JJR RBR')
    || /^(?:more|mair|less|other|others|rather|sooner|else|otherwise|different|differently|no|hardly|scarcely|barely|another|elsewhere|prefer\w*|superior|inferior|as|\p{L}{3,}er)$/u.test(word.low)
  if (word.low === 'than') {
    return words.slice(0, at).some(compares) || ends(next) && next.low !== ','
      ? null
      : mark(at, at, 'then', 'What comes next is “then”; “than” compares.')
  }
  if (word.low !== 'then' || ends(next) || is(next, 'and when as but') || before.low === ',') return
  const than = () => mark(at, at, 'than', 'A comparison takes “than”.')
  if (tagged(before, 'JJR RBR') && /(?:er|more|less|worse)$/.test(before.low) || is(before, 'rather other more less')) {
    return tagged(next, 'VB VBD VBZ VBP IN RB TO WRB') && before.low !== 'rather' ? null : than()
  }
  // "more interested in the work then in the threat"
  const place = back(words, at - 1, ', ; : . ! ? more less rather')
  return is(words[place], 'more less rather') && is(next, 'in to with on of for by about from')
    && words.slice(place, at).every(({ low }) => low !== 'than') ? than() : null
}

/** "the hangar, were a diplomat meets you" */
const where: Rule = ({ words }, at) => {
  const [before, word, next] = [words[at - 1], words[at], words[at + 1]]
  if (word.low === 'were' && before.low !== 'there') {
    let place = at + 1
    if (!is(next, 'i he she we they you it')) {
      if (!isDeterminer(next)) return
      while (tagged(words[place + 1], 'DT PRP$ JJ NN NNS NNP')) place++
      if (!isNoun(words[place])) return
    }
    const verb = words[place + 1]
    return tagged(verb, 'VBZ VBP MD') && !may(verb, 'VBN JJ') ? mark(at, at, 'where', 'The place is “where”.') : null
  }
  // Of flights and fights: "take of with", "heads of to"
  if (word.low !== 'of' || !is(next, 'to into with toward towards')) return
  if (!/^(?:tak|took|head|set|r[au]n|go|went|dr[io]v|fly|flew|get|got|walk|show|sail|march|storm|rush|hurri|hurry|wander|sen[dt]|start|cut|br[eo]k|break|fall|fell|pull|jump)/.test(before.low)) return
  if (!isVerb(before)) return
  return mark(at, at, 'off', 'Did you mean “off”?')
}

export const CONFUSED = rules(
  ['TOO_MUCH', too],
  ['THAN_THEN', then],
  ['ENGLISH_SOUNDS', where],
)
