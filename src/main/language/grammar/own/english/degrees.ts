/*
 * Finds wrong comparisons, adjectives and adverbs in each other's place, and double negatives. A
 * rule gets a line and a position, reads the neighbours at fixed distances and returns a mark with
 * the first and last position to replace and the new text, or nothing. Simple patterns are written
 * as rows for `table`; those with more exceptions are functions. Several of the functions share
 * `adverb`, which turns an adjective into its adverb and gives an empty string if the dictionary
 * lacks it. Words flagged as spoken are judged more mildly in several places, as people do talk
 * that way.
 */
import { SUBJECTS } from './clause'
import type { Line } from './line'
import { mark, type Rule } from './marks'
import { table } from './rows'
import { ends, is, isDeterminer, isEdge, isNoun, isSmall, isVerb, may, set, tagged } from './words'

// Adjectives, adverbs and how they are compared; and one "no" too many.

/** The adverb of an adjective; nothing where the dictionary has none. */
function adverb(line: Line, low: string): string {
  // The one irregular form, which no ending below would produce.
  if (low === 'good') return 'well'
  // The ending decides: “terrible” drops its e for “terribly”, “automatic” becomes
  // “automatically”, “happy” with a consonant before the y becomes “happily”, and the rest take a
  // plain “ly”, like “quickly”.
  const made = low.endsWith('le')
    ? `${low.slice(0, -1)}y`
    : low.endsWith('ic') ? `${low}ally` : /[^aeiou]y$/.test(low) ? `${low.slice(0, -1)}ily` : `${low}ly`
  // The form is built by spelling alone, so the dictionary has the last word. The empty string is
  // falsy, which lets a caller give up with a simple test.
  return line.known(made) ? made : ''
}

/** Short ones, which are compared by their ending. */
const SHORT = set(`
  big small tall old young fast cheap strong short hot cold nice large long weak rich poor high low deep dark bright clean
  quick slow hard soft warm cool loud thick thin wide smart near late great kind brave sweet fat easy happy heavy funny early
  busy pretty ugly angry hungry lazy dirty noisy healthy friendly lucky good bad`)

/**
 * Four mistakes are told apart by the word at `at`: “more taller”, “more cheap than”, “tall than”
 * and “as taller as”. The first two share the branch for “more” and “most”, which ends in a
 * return, so the others never see those words.
 */
const comparing: Rule = (line, at) => {
  const { words } = line
  const [before, more, word, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (is(more, 'more most')) {
    if (tagged(word, 'JJR JJS') && /(?:er|est)$/.test(word.low)
      || is(word, 'better worse best worst less')
        && word.low !== 'less') {
      // After these words “more” may belong to what precedes it, as in “once more”, and not to the
      // comparison.
      if (is(before, 'no any once the or ,') && more.low === 'more') return
      // Before a noun “more” can count things: “more older people” means a greater number of them.
      // “Most older people” is fine for the same reason, but “the most oldest houses” is not, so
      // “most” is excused just before a plural and without “the”.
      if (isNoun(next) && (more.low === 'more' || next.tag === 'NNS' && before.low !== 'the')) return
      if (more.spoken && more.low === 'more' && word.low === 'better') return
      if (!may(word, 'JJR JJS RBR RBS')) return
      // Both words are replaced by the second: “more taller” becomes “taller”.
      return mark(at, at + 1, word.low, `“${word.text}” is compared already and needs no “${more.text}”.`)
    }
    if (!is(word, SHORT) || !tagged(word, 'JJ RB')) return
    // Three settings show that a comparison is meant: “than” follows, the phrase ends after “more
    // cheap”, or “the most cheap” stands before a noun. The middle one is the weakest clue, so it
    // has more exceptions; “more happy” at the end of a sentence is accepted, while “more happy
    // than” goes on to be marked.
    if (!(next.low === 'than'
      || (ends(next) || is(next, 'today tonight now outside here'))
        && more.low === 'more'
        && !is(before, 'the or once no not far')
        && !/y$/.test(word.low)
      || more.low === 'most' && before.low === 'the' && isNoun(next))) return
    if (is(word, 'late near kind long early hard') && next.low !== 'than') return
    // “Good” can be a noun: in “do more good than harm” nothing is compared as better. A verb like
    // “is” or one of the other listed words must stand in front.
    if (word.low === 'good' && !is(before, 'is was are were be been looks feel the much')) return
    if (more.low === 'most' && /y$/.test(word.low)) return
    // “Good” and “bad” have forms of their own; for the others the line is asked for the
    // comparative or superlative. If it gives back the word itself, there is nothing to propose.
    const form = word.low === 'good'
      ? more.low === 'more' ? 'better' : 'best'
      : word.low === 'bad' ? more.low === 'more' ? 'worse' : 'worst' : line.form(word, more.low === 'more' ? 'JJR' : 'JJS', 'JJ')
    return form !== word.low ? mark(at, at + 1, form, 'Short adjectives are compared by their ending.') : null
  }
  // “He is tall than me”. A verb or one of the listed words must stand before the adjective.
  // “More” is not among them, so “more cheap than” isn't marked a second time at “cheap”.
  if (more.tag === 'JJ'
    && word.low === 'than'
    && is(more, SHORT)
    && (is(before, "is was are were 's 're 'm am much be look looks looked far even bit")
      || isVerb(before))) {
    const form = more.low === 'good' ? 'better' : more.low === 'bad' ? 'worse' : line.form(more, 'JJR', 'JJ')
    return form !== more.low ? mark(at, at, form, 'In front of “than” stands a comparison.') : null
  }
  if (is(more, 'as so') && word.tag === 'JJR' && next.low === 'as' && word.low.endsWith('er')) {
    // The dictionary's reading as a comparative leads back to the plain word: “as taller as”
    // becomes “as tall as”. Without such a reading `plain` is undefined and no mark is made.
    const plain = word.token!.readings.find(({ tag }) => tag === 'JJR')?.lemma
    return plain && plain !== word.low ? mark(at + 1, at + 1, plain, 'Between “as” and “as” stands the plain adjective.') : null
  }
  return null
}

/** "He is tallest boy", "it was most beautiful day" */
const highest: Rule = ({ words }, at) => {
  const [be, word, next, after] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  // A possessive “'s” looks like the short “is” but already says which one: “Tom's tallest boy”
  // needs no article.
  if (!is(be, "is was are were 's 're 'm am of in") || be.tag === 'POS') return
  const says = 'The highest of all takes “the”.'
  // “He is tallest boy” becomes “the tallest”. The ending proves little, as “honest”, “modest” and
  // “interest” share it, hence the tag and the exceptions.
  if (/^[a-z]{2,}(?:est)$/.test(word.low)
    && word.tag === 'JJS'
    && next.tag === 'NN'
    && isSmall(next)
    && !isNoun(after)
    && !is(word, 'best latest honest modest interest')
    && !is(be, 'of in')) return mark(at + 1, at + 1, `the ${word.low}`, says)
  // The singular noun behind the adjective is needed, because “it was most beautiful” by itself is
  // correct and means “very”. Just “most” is replaced, so the adjective stays as it was.
  if (word.low === 'most'
    && next.tag === 'JJ'
    && !is(next, 'likely certain worth')
    && after.tag === 'NN'
    && !isNoun(words[at + 4])
    && is(be, "is was 's")) return mark(at + 1, at + 1, 'the most', says)
  return null
}

const MANNER = set(`
  quick careful beautiful bad perfect easy nervous angry happy sad polite correct serious fluent nice good terrible sudden
  rapid proper regular patient brave excellent wonderful horrible automatic comfortable successful professional efficient
  effective awful aggressive cheerful hungry clever wise anxious calm warm`)
/**
 * Forms are listed one by one, because the written word is compared and not its base form; a new
 * verb needs its past and its “s” form too.
 */
const DOING = set(`
  speak speaks spoke talk talks talked run runs ran drive drives drove driving work works worked working write writes wrote
  sing sings sang singing dance dances danced walk walks walked walking play plays played playing move moves moved eat eats
  ate read reads answer answered act acted behave behaves behaved breathe sleep sleeps slept smile smiled smiling laugh
  laughed explain explained shout shouted whisper whispered nod nodded treat treated learn learned learnt solve solved finish
  finished close closed open opened speaking talking running running dressed dress fight fought cook cooks cooked swim swims
  swam listen listened wait waited react reacted reply replied paint paints sew`)

/** "She sings beautiful", "he speaks English good" */
const manner: Rule = (line, at) => {
  const { words } = line
  const [before, word, next] = [words[at - 1], words[at], words[at + 1]]
  // “Soft”, “quiet” and “gentle” are taken up only behind “very”, “so” or “too”.
  if (!is(word, MANNER) && !(is(word, 'soft quiet gentle') && is(before, 'very so too'))) return
  if (!isSmall(word)) return
  // The word must close its phrase or be followed by something that can't be described by it. “She
  // sings beautiful songs” stops here, as the adjective belongs to the songs.
  if (!(ends(next)
    || before.low === 'as' && next.low === 'as'
    || tagged(next, 'IN TO CC WRB RB') && !is(next, 'enough and or'))) return
  // Steps over one word of degree to reach the verb. In “he runs very quick” the adjective is at
  // 3, `place` becomes 2 and the verb is found at 1.
  const place = is(before, 'very so really too quite pretty more as') ? at - 1 : at
  const verb = words[place - 1]
  const says = 'How something is done, an adverb says.'
  const right = adverb(line, word.low)
  if (!right) return
  // Here the word in front is the person looked at: “she looked at him nervous”. The verb then
  // stands two places before the pronoun, with “at” between them.
  if (is(verb, 'her him me them us')
    && words[place - 2].low === 'at'
    && is(words[place - 3], 'look looked looks stared smiled glanced shouted laughed yelled looking staring smiling')
    && ends(next)) return mark(at, at, right, says)
  // "She drives automatic", "he drove manual"
  if (word.low === 'automatic' && /^dr[io]v/.test(verb.low)) return
  // Many of the listed words are nouns as well, such as “work”, “play” and “dance”, so the word
  // must also be used as a verb here.
  if (is(verb, DOING) && isVerb(verb) && !(verb.spoken && is(word, 'good bad quick easy nice'))) return mark(at, at, right, says)
  // `verb` holds the object in this case, and the real verb stands before it, or one further back
  // if “the” comes between: “plays the piano good”. “Good” is left alone after forms of “do”,
  // since “it does them good” is correct.
  if (is(verb, 'english german french spanish it this that them guitar piano football tennis chess')
    && is(words[words[place - 2].low === 'the' ? place - 3 : place - 2], 'speak speaks spoke do does did play plays played sing sang sings write writes wrote know knows knew understand understands cook cooked speaking doing playing')
    && !(word.low === 'good' && (verb.spoken || /^d[io]/.test(words[place - 2].low)))) return mark(at, at, right, says)
  return null
}

/** "he shook his head slow", "he closed the door quiet" */
const behind: Rule = (line, at) => {
  const { words } = line
  // Five words in a row must fit, with exactly one noun after the determiner. “He shook his big
  // head slow” is not found, because “big” stands where the noun should.
  const [verb, the, noun, word, next] = words.slice(at, at + 5)
  if (!is(verb, 'shook shakes nodded closed closes opened opens shut raised lowered turned picked kissed touched answered read crossed lifted drank ate did finished solved played sang')) return
  if (!isDeterminer(the) || !isNoun(noun)) return
  if (!is(word, 'slow quick sad careful gentle quiet soft angry nervous perfect beautiful easy')) return
  if (!ends(next) || next.low === ',') return
  const right = adverb(line, word.low)
  return right ? mark(at + 3, at + 3, right, 'How something is done, an adverb says.') : null
}

/**
 * The part in brackets is replaced, and the corrections follow in the same order as the words
 * there, so both lists must grow together. “Look” is missing from the row with “well”, because
 * “she looks well” speaks of health and is right.
 */
const senses = table('What a thing is like, an adjective says.', `
  look|looks|looked|smell|smells|smelled|smelt|taste|tastes|tasted|sound|sounds|sounded|seems|seemed [tiredly|beautifully|terribly|horribly|wonderfully|awfully|deliciously|strangely] .|in|and|today|to|but > tired|beautiful|terrible|horrible|wonderful|awful|delicious|strange
  turned|grew|became [darkly|coldly|angrily|sadly|nervously] .|and > dark|cold|angry|sad|nervous
  smell|smells|smelled|smelt|taste|tastes|tasted|sound|sounds|sounded [badly|nicely|sweetly|well] .|and|in > bad|nice|sweet|good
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

/**
 * Words that can stand before a participle as they are, or whose form in “ly” means something
 * else: “was hard hit” must not turn into “hardly hit”.
 */
const UNCHANGED = set(`
  hard late right short deep high near close wide clean clear flat free full just still even only long well ill tight light
  dead sick old new young red black white dark own first last good bad dear most great big tired`)
/** "she had instinctive turned away" */
const between: Rule = (line, at) => {
  const { words } = line
  const [before, word, next, after] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (word.tag !== 'JJ' || !is(before, 'is was are were been be being has had have')) return
  // A noun or adjective after the participle suggests that all of it describes a thing: in “has
  // special trained dogs” the participle belongs to the dogs, not to “has”.
  if (next.tag !== 'VBN' || !may(next, 'VBN') || isNoun(after) || after.tag === 'JJ') return
  if (is(word, UNCHANGED) || !isSmall(word)) return
  const right = adverb(line, word.low)
  return right ? mark(at, at, right, 'How something is done, an adverb says.') : null
}

/** "he quick ran away", "Sudden, he stopped" */
const early: Rule = (line, at) => {
  const { words } = line
  const [before, word, next] = [words[at - 1], words[at], words[at + 1]]
  if (!is(word, 'quick slow careful quiet sudden sad happy angry nervous soft gentle loud easy final usual normal general immediate unfortunate lucky real complete total definite probable absolute frequent recent silent polite proud rapid')) return
  const right = adverb(line, word.low)
  if (!right) return
  const says = 'How something is done, an adverb says.'
  // The list is shorter here because an adjective may open a sentence and describe the subject:
  // “Angry, he left” is good English, “Sudden, he stopped” is not.
  if (isEdge(before)
    && next.low === ','
    && is(word, 'sudden final usual normal general immediate unfortunate lucky recent')) return mark(at, at, right, says)
  // Overlaps with `between`, but relies on the list of words instead of the tag, so it also works
  // where the adjective was tagged as something else.
  if (is(before, 'is was are were been be being has had have')
    && next.tag === 'VBN'
    && may(next, 'VBN')
    && !is(word, 'happy sad proud soft loud easy quiet real')) return mark(at, at, right, says)
  // What is left is the word between a subject and its verb, as in “he quick ran away”.
  if (!is(before, SUBJECTS) || !tagged(next, 'VBD VBZ VBP')) return
  if (word.spoken && word.low === 'real') return
  return mark(at, at, right, says)
}

/** "a beautifully day" and "it was extreme cold" */
const wrongClass: Rule = (line, at) => {
  const { words } = line
  const [before, word, next, after] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  // The following word must have no other reading that an adverb could go with, or “a beautifully
  // painted door” would be marked. The listed adverbs are exempt, as they can stand before a noun
  // phrase.
  if (/ly$/.test(word.low)
    && word.tag === 'RB'
    && !may(word, 'JJ NN')
    && is(before, 'a an the my his her your their our this very such')
    && isNoun(next)
    && next.tag !== 'NNP'
    && !may(next, 'JJ VBN VBD VBG RB CD DT')
    && !is(word, 'only early nearly roughly approximately barely hardly formerly possibly probably exactly supposedly allegedly merely simply really newly mostly virtually practically effectively slightly purely namely essentially')) {
    // Undoes the endings that `adverb` adds: “happily” gives “happy”, “automatically” gives
    // “automatic” and “beautifully” gives “beautiful”.
    const plain = word.low.endsWith('ily')
      ? `${word.low.slice(0, -3)}y`
      : word.low.endsWith('ically') ? word.low.slice(0, -4) : word.low.slice(0, -2)
    // For “terribly” the plain cut leaves “terrib”, which is no word, so the y is exchanged for an
    // e and “terrible” is tried. If that is unknown too, nothing is proposed.
    const stem = line.known(plain) ? plain : line.known(`${word.low.slice(0, -1)}e`) ? `${word.low.slice(0, -1)}e` : ''
    return stem && after.tag !== 'VBN' && next.space ? mark(at, at, stem, 'What a thing is like, an adjective says.') : null
  }
  // “It was real good” becomes “really good”. A noun may follow only after “a”, as in “a real nice
  // day”.
  if (word.low === 'real'
    && !word.spoken
    && is(next, 'good nice bad big small hot cold fast slow happy sad hard easy quick tired pretty long short funny angry mad cool busy close late early loud quiet strong smart')
    && is(before, "is was are were 's 're 'm am feel felt looks looked be been a")
    && next.tag === 'JJ'
    && may(next, 'JJ')
    && (ends(after)
      || tagged(after, 'IN TO CC')
      || before.low === 'a' && isNoun(after))) {
    return mark(at, at, 'really', 'How much so, an adverb says.')
  }
  // No noun may follow here: in “it was extreme cold weather” the first adjective can describe the
  // weather itself.
  if (is(word, 'extreme incredible unbelievable absolute complete total surprising particular terrible awful perfect thorough entire remarkable extraordinary exceptional unusual sufficient equal ridiculous')
    && is(before, "is was are were 's 're 'm am feel felt looks looked be been")
    && next.tag === 'JJ'
    && (ends(after) || tagged(after, 'IN TO CC'))) {
    return mark(at, at, adverb(line, word.low), 'How much so, an adverb says.')
  }
  return null
}

/**
 * “Near” is replaced just before a number, since elsewhere it is a good word for a place.
 */
const degree = table('How much so, an adverb says.', `
  BE|grew|growing|became|looks|looked [increasing|surprising|amazing|exceeding|seeming] JJ|VBN > increasingly|surprisingly|amazingly|exceedingly|seemingly
  BE|for|has|had|have [near] CD > nearly
`)
/**
 * Both words are in the brackets, so each correction spells out the whole phrase. What must follow
 * keeps out “enough old books”, where “enough” counts the books.
 */
const enough = table('The words go the other way round: “%”.', `
  BE|is|was [enough big|old|good|strong|tall|rich|brave|clever|smart|fast|warm|young|long] to|.|for > big enough|old enough|good enough|strong enough|tall enough|rich enough|brave enough|clever enough|smart enough|fast enough|warm enough|young enough|long enough
`)
/**
 * One correction serves for all the adjectives. The word after them matters: “too much hot water”
 * is correct and has none of the listed ones there.
 */
const tooMuch = table('In front of an adjective “too” is enough.', `
  [too much] big|small|old|young|tired|expensive|difficult|late|loud|noisy|hot|cold|dangerous|far|long|short|heavy|dark|fast|slow|high|hard|busy|lazy|sad|angry|poor|rich .|to|for|and|because > too
`)

const ANY: Record<string, string> = { nothing: 'anything', nobody: 'anybody', nowhere: 'anywhere', none: 'any', 'no': 'any' }
/** "He didn't say nothing" */
const denied: Rule = ({ words }, at) => {
  const [not, verb] = [words[at], words[at + 1]]
  if (not.low === "n't" && verb.low === 'never' && !not.spoken) return mark(at + 1, at + 1, 'ever', 'One “no” is enough.')
  if (not.low === "n't"
    && verb.low === 'no'
    && isNoun(words[at + 2])
    && !not.spoken) return mark(at + 1, at + 1, 'any', 'One “no” is enough.')
  if (not.low === "n't" && !not.spoken) {
    const place = words.slice(at + 1, at + 8).findIndex(({ low }, no) => low === 'no'
      && words[at + 2 + no].low === 'more'
      && ends(words[at + 3 + no]))
    if (place > 0) return mark(at + 1 + place, at + 2 + place, 'anymore', 'One “no” is enough.')
  }
  if (!is(not, "n't never not") || not.spoken || !isVerb(verb) || is(verb, 'be been for do')) return
  let place = at + 2
  // One small word may stand between the verb and the second negative: “didn't talk to nobody”.
  if (is(words[place], 'to at with about of in him her me them us')) place++
  const word = words[place]
  const any = ANY[word.low]
  // “No one” is two words and must be caught before the lookup, which would see just “no” and
  // offer “any”.
  if (word.low === 'no' && words[place + 1].low === 'one') return mark(place, place + 1, 'anyone', 'One “no” is enough.')
  if (!any) return
  // “No” is doubled only where it denies a noun. “No longer”, “no doubt” and “no matter” are fixed
  // phrases in which “any” would make no sense.
  if (word.low === 'no'
    && (!isNoun(words[place + 1]) && words[place + 1].low !== 'one' || is(words[place + 1], 'longer doubt matter'))) return
  if (word.low === 'nothing' && is(words[place + 1], 'but less more of')) return
  if (words[place - 1].low === ',') return
  return mark(place, place, any, 'One “no” is enough.')
}

/**
 * Several rules share a name, so a name stands for a group of mistakes and can't serve to find a
 * single rule.
 */
export const DEGREES: [string, Rule][] = [
  ['ENGLISH_DEGREE', comparing], ['ENGLISH_DEGREE', highest], ['ENGLISH_DEGREE', enough], ['ENGLISH_DEGREE', tooMuch], ['ENGLISH_DEGREE', prefer], ['ENGLISH_ADVERB', degree], ['ENGLISH_ADVERB', senses], ['ENGLISH_ADVERB', behind], ['ENGLISH_ADVERB', manner], ['ENGLISH_ADVERB', between], ['ENGLISH_ADVERB', early], ['ENGLISH_ADVERB', wrongClass], ['ENGLISH_NO_NO', denied],
]
