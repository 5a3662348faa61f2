import { mark, rules, type Rule } from '../reading/marks'
import { table } from '../reading/tables'
import { ends, is, isNoun, isSmall, isVerb, may, set, tagged } from '../reading/words'

// How adjectives are compared: "more bigger", "he is tallest boy", "as taller as".

/** Short ones, which are compared by their ending. */
const SHORT = set(`
  big small tall old young fast cheap strong short hot cold nice large long weak rich poor high low deep dark bright clean
  quick slow hard soft warm cool loud thick thin wide smart near late great kind brave sweet fat easy happy heavy funny early
  busy pretty ugly angry hungry lazy dirty noisy healthy friendly lucky good bad`)
const comparing: Rule = (line, at) => {
  const { words } = line
  const [before, more, word, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (is(more, 'more most')) {
    if (tagged(word, 'JJR JJS') && /(?:er|est)$/.test(word.low)
      || is(word, 'better worse best worst less')
        && word.low !== 'less') {
      if (is(before, 'no any once the or ,') && more.low === 'more') return
      if (isNoun(next) && (more.low === 'more' || next.tag === 'NNS' && before.low !== 'the')) return
      if (more.spoken && more.low === 'more' && word.low === 'better') return
      if (!may(word, 'JJR JJS RBR RBS')) return
      return mark(at, at + 1, word.low, `“${word.text}” is compared already and needs no “${more.text}”.`)
    }
    if (!is(word, SHORT) || !tagged(word, 'JJ RB')) return
    if (!(next.low === 'than'
      || (ends(next) || is(next, 'today tonight now outside here'))
        && more.low === 'more'
        && !is(before, 'the or once no not far')
        && !/y$/.test(word.low)
      || more.low === 'most' && before.low === 'the' && isNoun(next))) return
    if (is(word, 'late near kind long early hard') && next.low !== 'than') return
    if (word.low === 'good' && !is(before, 'is was are were be been looks feel the much')) return
    if (more.low === 'most' && /y$/.test(word.low)) return
    const form = word.low === 'good'
      ? more.low === 'more' ? 'better' : 'best'
      : word.low === 'bad' ? more.low === 'more' ? 'worse' : 'worst' : line.form(word, more.low === 'more' ? 'JJR' : 'JJS', 'JJ')
    return form !== word.low ? mark(at, at + 1, form, 'Short adjectives are compared by their ending.') : null
  }
  if (more.tag === 'JJ'
    && word.low === 'than'
    && is(more, SHORT)
    && (is(before, "is was are were 's 're 'm am much be look looks looked far even bit")
      || isVerb(before))) {
    const form = more.low === 'good' ? 'better' : more.low === 'bad' ? 'worse' : line.form(more, 'JJR', 'JJ')
    return form !== more.low ? mark(at, at, form, 'In front of “than” stands a comparison.') : null
  }
  if (is(more, 'as so') && word.tag === 'JJR' && next.low === 'as' && word.low.endsWith('er')) {
    const plain = word.token!.readings.find(({ tag }) => tag === 'JJR')?.lemma
    return plain && plain !== word.low ? mark(at + 1, at + 1, plain, 'Between “as” and “as” stands the plain adjective.') : null
  }
  return null
}

/** "He is tallest boy", "it was most beautiful day" */
const highest: Rule = ({ words }, at) => {
  const [be, word, next, after] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (!is(be, "is was are were 's 're 'm am of in") || be.tag === 'POS') return
  const says = 'The highest of all takes “the”.'
  if (/^[a-z]{2,}(?:est)$/.test(word.low)
    && word.tag === 'JJS'
    && next.tag === 'NN'
    && isSmall(next)
    && !isNoun(after)
    && !is(word, 'best latest honest modest interest')
    && !is(be, 'of in')) {
    return mark(at + 1, at + 1, `the ${word.low}`, says)
  }
  if (word.low === 'most'
    && next.tag === 'JJ'
    && !is(next, 'likely certain worth')
    && after.tag === 'NN'
    && !isNoun(words[at + 4])
    && is(be, "is was 's")) {
    return mark(at + 1, at + 1, 'the most', says)
  }
  return null
}

const enough = table('The words go the other way round: “%”.', `
  BE|is|was [enough big|old|good|strong|tall|rich|brave|clever|smart|fast|warm|young|long] to|.|for > big enough|old enough|good enough|strong enough|tall enough|rich enough|brave enough|clever enough|smart enough|fast enough|warm enough|young enough|long enough
`)

const tooMuch = table('In front of an adjective “too” is enough.', `
  [too much] big|small|old|young|tired|expensive|difficult|late|loud|noisy|hot|cold|dangerous|far|long|short|heavy|dark|fast|slow|high|hard|busy|lazy|sad|angry|poor|rich .|to|for|and|because > too
`)

/** "I prefer tea than coffee" */
const prefer: Rule = ({ words }, at) => {
  if (!is(words[at], 'prefer prefers preferred')) return
  const place = words.slice(at + 1, at + 6).findIndex(({ low }) => low === 'than')
  return place < 1
      || words.slice(at + 1, at + 1 + place).some(word => is(word, 'rather more less to other') || word.tag === 'JJR')
    ? null
    : mark(at + 1 + place, at + 1 + place, 'to', 'One prefers one thing “to” another.')
}

export const ADJECTIVES = rules(['ENGLISH_DEGREE', comparing, highest, enough, tooMuch, prefer])
