/*
 * Checks apostrophes, capitals, the blanks around signs and the join between direct speech and its
 * speaker. A rule is asked about one position in a list of words and answers with a mark that
 * replaces a span, or with nothing. Fixed phrases go through row tables; the other rules read the
 * neighbours by hand, where `space` says that a blank stands in front of an entry, `low` is its
 * small-letter form and `text` keeps the case. No state is kept between calls, and `SIGNS` hands
 * the rules out.
 */
import { mark, type Rule } from './marks'
import { table } from './rows'
import { ends, is, isEdge, isNoun, isSmall, set } from './words'

// Apostrophes, capitals and the signs between words.

const apostrophes = table('Here an apostrophe is missing: “%”.', `
  she|he|it|who|that|mother|father|everybody|everyone|nobody|NNP|NN [dont] > doesn't
  he|she|it [aint] > isn't / ain't
  i [aint] > am not / ain't
  [dont|doesnt|didnt|isnt|arent|wasnt|werent|hasnt|havent|hadnt|wouldnt|couldnt|shouldnt|mustnt|neednt|aint] > don't|doesn't|didn't|isn't|aren't|wasn't|weren't|hasn't|haven't|hadn't|wouldn't|couldn't|shouldn't|mustn't|needn't|ain't
  !'|’|‘ [im|ive|youre|youve|youll|theyre|theyve|theyll|weve|hes|shes|thats|whats|theres|heres|wheres|whos|hows|itll|itd|oclock|maam] > I'm|I've|you're|you've|you'll|they're|they've|they'll|we've|he's|she's|that's|what's|there's|here's|where's|who's|how's|it'll|it'd|o'clock|ma'am
  [could|would|should|did|does|do|is|was|are|were|has|have|had '|’ nt] > couldn't|wouldn't|shouldn't|didn't|doesn't|don't|isn't|wasn't|aren't|weren't|hasn't|haven't|hadn't
  !his|her|my|their|its|your|our|was|were|is|as [cant|wont] VB|RB|. > can't|won't
  SUBJECT|it|you|that|NN|NNP [cant|wont] > can't|won't
  START [lets] VB|not|all|just > let's
  START|and|but|, [ill] VB > I'll
  START|and|but|so|, [id] like|love|rather|be|have|never > I'd
  START [well] be|have|need|meet|go|see|get|never > we'll
  START [were] going|not|all|late|having|leaving|almost|waiting|getting !to THE > we're
  [o clock] > o'clock
`)

const small: Rule = ({ words }, at) => {
  const [before, word, next] = [words[at - 1], words[at], words[at + 1]]
  if (word.text !== 'i' || is(next, "' ’")) return
  // “So am i.” can still be marked, since a full stop passes when the entry behind it is a closing
  // edge; “i)” or “i:” may be a list number or a variable and is left.
  if (is(next, '. ) ] : = / * -') && !(next.low === '.' && ends(words[at + 2]) && isEdge(words[at + 2]))) return
  if (is(before, '( [ = / * -')) return
  if (!word.space && /^\p{L}/u.test(before.low)) return
  return mark(at, at, 'I', '“I” is written with a capital.')
}

const capitals = table('This is written with a capital.', `
  [monday|tuesday|wednesday|thursday|friday|saturday|sunday] > Monday|Tuesday|Wednesday|Thursday|Friday|Saturday|Sunday
  [january|february|april|june|july|september|october|november|december|christmas] > January|February|April|June|July|September|October|November|December|Christmas
  [english|german|spanish|italian|japanese|russian|american|european|african|british|irish|london|paris|england|germany|france|spain|italy|europe|america|africa|asia] > English|German|Spanish|Italian|Japanese|Russian|American|European|African|British|Irish|London|Paris|England|Germany|France|Spain|Italy|Europe|America|Africa|Asia
`)
/**
 * These need a certain word in front, as “polish” is also a verb: “she speaks polish” gets its
 * capital, “polish the table” does not.
 */
const languages = table('This is written with a capital.', `
  speak|speaks|spoke|speaking|learn|learning|learned|study|in|into [french|chinese|polish|turkish|greek|dutch|latin] > French|Chinese|Polish|Turkish|Greek|Dutch|Latin
`)
/**
 * Just a word typed wholly in small letters reaches the tables, so “Monday” and “MONDAY” stay as
 * they are.
 */
const capital: Rule = (line, at) => line.words[at].token!.text === line.words[at].low
  && (capitals(line, at) || languages(line, at))

/** "He came ,but" and "home.Then" */
const spacing: Rule = ({ words }, at) => {
  const [before, sign, next] = [words[at - 1], words[at], words[at + 1]]
  if (!is(sign, ', ; . ! ?') || sign.low === '.' && sign.space || !/^\p{L}+$/u.test(before.low)) return
  if (sign.space
    && (next.space || isEdge(next) || sign.low === ',')
    && !/^[.!?]/.test(next.low)
    && (sign.low !== '.' || isEdge(next) || next.space)) {
    // A comma with no blank behind it brings its own: “came ,but” gets “, ” while “came , but”
    // gets a bare “,”.
    return mark(at, at, sign.low === ',' && !next.space ? ', ' : sign.low, 'No blank stands in front of this sign.')
  }
  if (sign.space || next.space || !/^\p{L}+$/u.test(next.text)) return
  if (sign.low === ',') return mark(at, at + 1, `${sign.low} ${next.text}`, 'Behind this sign a blank is missing.')
  // The comma is settled above. The other signs also stand inside abbreviations and names, so a
  // small-lettered word and then a capitalised one are required: “home.Then” passes, “J.Smith”
  // does not.
  if (!/^\p{Ll}{2,}$/u.test(before.text) || !/^\p{Lu}\p{Ll}*$/u.test(next.text)) return
  // A dotted name such as main.Window.open has another sign right behind the second word and is
  // left alone.
  if (!(words[at + 2].space || words[at + 2].low === ',')) return
  return mark(at, at + 1, `${sign.low} ${next.text}`, 'Behind this sign a blank is missing.')
}

const SAID = set(`
  said asked replied whispered shouted answered muttered cried added murmured yelled called exclaimed repeated says asks
  sighed snapped screamed`)
/** "I am tired." he said. */
const speech: Rule = ({ words }, at) => {
  const [stop, quote, who, verb] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  // A straight quote looks the same on both sides of speech; the blank behind it shows that it
  // closes.
  if (!is(quote, '" ”') || !who.space) return
  const speaker = is(who, 'he she i they we it')
    ? verb
    : /^(?:the|my|his|her)$/.test(who.text) && isNoun(verb) ? words[at + 4] : words[0]
  if (!is(speaker, SAID)) return
  if (stop.low === '.' && (isSmall(who) || who.text === 'I') && !is(words[at - 1], '. mr mrs dr etc')) {
    return mark(at, at, ',', 'Where the speaker follows, direct speech ends on a comma.')
  }
  if (stop.low !== ',') return
  if (!/^(?:He|She|They|We|It|The|My|His|Her)$/.test(who.text)) return
  return { ...mark(at + 2, at + 2, who.low, 'Behind direct speech the sentence goes on with a small letter.'), exact: true }
}

export const SIGNS: [string, Rule][] = [
  ['ENGLISH_APOSTROPHE', apostrophes], ['ENGLISH_CAPITAL', small], ['ENGLISH_CAPITAL', capital], ['ENGLISH_SPACING', spacing], ['ENGLISH_SPEECH', speech],
]
