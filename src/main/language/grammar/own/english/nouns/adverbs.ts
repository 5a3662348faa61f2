/*
 * Marks adjectives that stand where an adverb belongs, and adverbs that stand where an adjective
 * belongs. The function rules differ in how they recognise the place: behind a verb and its
 * object, between an auxiliary and a participle, in front of a verb, or in front of another
 * adjective. Once the place is certain they hand the position to one helper, which spells the
 * adverb and drops the finding if the dictionary does not know it. The rule for the opposite
 * mistake strips the -ly and asks the same dictionary. Fixed patterns are tables, and the word
 * lists keep the rules away from words that are right in both roles.
 */
import type { Line } from '../reading/line'
import { mark, rules, type Mark, type Rule } from '../reading/marks'
import { table } from '../reading/tables'
import { ends, is, isDeterminer, isEdge, isNoun, isSmall, isVerb, may, set, SUBJECTS, tagged } from '../reading/words'

// An adjective where an adverb belongs, and the other way round: "She sings beautiful", "a beautifully day".

/** "It was surprising cold." */
const degree = table('How much so, an adverb says.', `
  BE|grew|growing|became|looks|looked [increasing|surprising|amazing|exceeding|seeming] JJ|VBN > increasingly|surprisingly|amazingly|exceedingly|seemingly
  BE|for|has|had|have [near] CD > nearly
`)

/** "It smells well." */
const senses = table('What a thing is like, an adjective says.', `
  look|looks|looked|smell|smells|smelled|smelt|taste|tastes|tasted|sound|sounds|sounded|seems|seemed [tiredly|beautifully|terribly|horribly|wonderfully|awfully|deliciously|strangely] .|in|and|today|to|but > tired|beautiful|terrible|horrible|wonderful|awful|delicious|strange
  turned|grew|became [darkly|coldly|angrily|sadly|nervously] .|and > dark|cold|angry|sad|nervous
  smell|smells|smelled|smelt|taste|tastes|tasted|sound|sounds|sounded [badly|nicely|sweetly|well] .|and|in > bad|nice|sweet|good
`)

/** The adverb of an adjective; nothing where the dictionary has none. */
function adverb(line: Line, low: string): string {
  if (low === 'good') return 'well'
  // The endings are tried from special to general: "gentle" gives "gently", "automatic" gives
  // "automatically", "happy" gives "happily", and the rest take -ly, as "quick" does.
  const made = low.endsWith('le') ? `${low.slice(0, -1)}y`
    : low.endsWith('ic') ? `${low}ally`
    : /[^aeiou]y$/.test(low) ? `${low.slice(0, -1)}ily`
    : `${low}ly`
  // The spelling is a guess by rule, so it counts only if the dictionary has it. The empty string
  // is falsy, and `asAdverb` turns it into null.
  return line.known(made) ? made : ''
}
/** An adjective at a place with its adverb; null where it has none. */
function asAdverb(line: Line, at: number, says = 'How something is done, an adverb says.'): Mark | null {
  const right = adverb(line, line.words[at].low)
  return right ? mark(at, at, right, says) : null
}

/** What is done to a thing in some manner. */
const HANDLING = set(`
  shook shakes nodded closed closes opened opens shut raised lowered turned picked kissed touched answered read crossed lifted
  drank ate did finished solved played sang`)
/** "he shook his head slow", "he closed the door quiet" */
const behindNoun: Rule = (line, at) => {
  const verb = line.words[at], the = line.words[at + 1], noun = line.words[at + 2], word = line.words[at + 3]
  const next = line.words[at + 4]
  // The adjective must be the last word of its phrase. `ends` accepts a comma too, but behind one
  // a further description may follow, so it is taken out here.
  if (!is(verb, HANDLING) || !isDeterminer(the) || !isNoun(noun) || !ends(next) || next.low === ',') return
  return is(word, 'slow quick sad careful gentle quiet soft angry nervous perfect beautiful easy') ? asAdverb(line, at + 3) : null
}

/**
 * Adjectives that `manner` corrects behind a verb. "Soft", "quiet" and "gentle" are left out
 * because it takes them just behind "very", "so" or "too".
 */
const MANNER = set(`
  quick careful beautiful bad perfect easy nervous angry happy sad polite correct serious fluent nice good terrible sudden
  rapid proper regular patient brave excellent wonderful horrible automatic comfortable successful professional efficient
  effective awful aggressive cheerful hungry clever wise anxious calm warm`)
/**
 * Verbs that name an action and so take an adverb. Verbs such as "look" or "feel" are missing
 * because an adjective is right behind them: "she looks beautiful".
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
  const before = words[at - 1], word = words[at], next = words[at + 1]
  if (!isSmall(word) || !is(word, MANNER) && !(is(word, 'soft quiet gentle') && is(before, 'very so too'))) return
  const goesOn = tagged(next, 'IN TO CC WRB RB') && !is(next, 'enough and or')
  // The adjective must close its phrase, be followed by a word that opens a new one, or stand
  // between "as" and "as". Otherwise it may belong to a noun: "she sings beautiful songs".
  if (!ends(next) && !goesOn && !(before.low === 'as' && next.low === 'as')) return
  // A word of degree is stepped over to reach what the adjective depends on. In "she sings very
  // beautiful" the step goes back two words, so `last` is "sings".
  const place = is(before, 'very so really too quite pretty more as') ? at - 2 : at - 1
  const third = words[place - 2], second = words[place - 1], last = words[place]
  // "She looked at him sad."
  if (is(last, 'her him me them us') && second.low === 'at' && is(third, LOOKING) && ends(next)) return asAdverb(line, at)
  // "She drives automatic", "he drove manual"
  if (word.low === 'automatic' && /^dr[io]v/.test(last.low)) return
  // In speech these five are accepted behind a verb, so "she sings good" stays there; in other
  // text it becomes "well".
  if (isVerb(last) && is(last, DOING)) return last.spoken && is(word, 'good bad quick easy nice') ? null : asAdverb(line, at)
  // "He speaks English good."
  if (!is(last, 'english german french spanish it this that them guitar piano football tennis chess')) return
  // `last` is the object here, so the verb is one word further back, or two if "the" comes
  // between: in "plays the piano good" `third` is "plays".
  if (!is(second.low === 'the' ? third : second, SKILLS)) return
  // "Good" is kept in speech and behind any form of "do", because "did it good" can be meant as it
  // stands. "He speaks English good" becomes "well".
  return word.low === 'good' && (last.spoken || /^d[io]/.test(second.low)) ? null : asAdverb(line, at)
}
const LOOKING = set('look looked looks stared smiled glanced shouted laughed yelled looking staring smiling')
/** What one does well or badly. */
const SKILLS = set(`
  speak speaks spoke do does did play plays played sing sang sings write writes wrote know knows knew understand understands
  cook cooked speaking doing playing`)

/**
 * Words that `amongVerbs` leaves alone. Many of them are adverbs in the same shape, as in "had
 * long gone" or "was hard pressed", so an -ly form would be wrong or mean something else.
 */
const UNCHANGED = set(`
  hard late right short deep high near close wide clean clear flat free full just still even only long well ill tight light
  dead sick old new young red black white dark own first last good bad dear most great big tired`)
/** "she had instinctive turned away" */
const amongVerbs: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], word = words[at], next = words[at + 1], after = words[at + 2]
  if (word.tag !== 'JJ' || !is(before, 'is was are were been be being has had have')) return
  // A noun or adjective behind the participle suggests that the participle describes a thing, as
  // in "it was beautiful painted wood", and then the adjective may be right.
  if (next.tag !== 'VBN' || !may(next, 'VBN') || isNoun(after) || after.tag === 'JJ') return
  return is(word, UNCHANGED) || !isSmall(word) ? null : asAdverb(line, at)
}

/** Adjectives that stand for their adverb in front of the verb. */
const EARLY = set(`
  quick slow careful quiet sudden sad happy angry nervous soft gentle loud easy final usual normal general immediate
  unfortunate lucky real complete total definite probable absolute frequent recent silent polite proud rapid`)
/** "he quick ran away", "Sudden, he stopped" */
const inFront: Rule = (line, at) => {
  const before = line.words[at - 1], word = line.words[at], next = line.words[at + 1]
  if (!is(word, EARLY)) return
  // A shorter list than `EARLY`, because many adjectives may open a sentence as a description:
  // "Happy, he went home" is correct, "Sudden, he stopped" is not.
  const opening = isEdge(before)
    && next.low === ','
    && is(word, 'sudden final usual normal general immediate unfortunate lucky recent')
  const amongVerbs = is(before, 'is was are were been be being has had have')
    && next.tag === 'VBN'
    && may(next, 'VBN')
    && !is(word, 'happy sad proud soft loud easy quiet real')
  // A pronoun or other subject directly before and a finite verb directly behind leave no noun for
  // the adjective: "he quick ran away". The spoken "real" is let through.
  const beforeVerb = is(before, SUBJECTS) && tagged(next, 'VBD VBZ VBP') && !(word.spoken && word.low === 'real')
  return opening || amongVerbs || beforeVerb ? asAdverb(line, at) : null
}

/** Adverbs that may stand in front of a noun: "the only man". */
const BESIDE_NOUN = set(`
  only early nearly roughly approximately barely hardly formerly possibly probably exactly supposedly allegedly merely simply
  really newly mostly virtually practically effectively slightly purely namely essentially`)
/** What may be "really" so. */
const REALLY = set(`
  good nice bad big small hot cold fast slow happy sad hard easy quick tired pretty long short funny angry mad cool busy close
  late early loud quiet strong smart`)
/**
 * With these the adjective that follows is free, while "real" must be followed by a word from
 * `REALLY`.
 */
const EXTREMES = set(`
  extreme incredible unbelievable absolute complete total surprising particular terrible awful perfect thorough entire
  remarkable extraordinary exceptional unusual sufficient equal ridiculous`)
/** "a beautifully day" */
const beforeNoun: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], word = words[at], next = words[at + 1], after = words[at + 2]
  // Words in -ly that can be adjectives or nouns, such as "friendly" or "family", are right in
  // front of a noun.
  if (word.tag !== 'RB' || !word.low.endsWith('ly') || may(word, 'JJ NN') || is(word, BESIDE_NOUN)) return
  if (!is(before, 'a an the my his her your their our this very such')) return
  // The next word must be a noun and nothing else. If it could be an adjective or participle, the
  // adverb may describe it, as in "a beautifully cut stone".
  if (!isNoun(next) || next.tag === 'NNP' || may(next, 'JJ VBN VBD VBG RB CD DT') || !next.space || after.tag === 'VBN') return
  // The longer endings come first: "happily" gives "happy", "automatically" gives "automatic", and
  // plain -ly is cut from "beautifully".
  const plain = word.low.endsWith('ily') ? `${word.low.slice(0, -3)}y`
    : word.low.endsWith('ically') ? word.low.slice(0, -4)
    : word.low.slice(0, -2)
  // Adverbs made from -le need the second try: "terribly" gives "terrib", which is no word, and
  // then "terrible". The first known one wins. `known` is passed without its object, so it has to
  // work without `this`.
  const right = [plain, `${word.low.slice(0, -1)}e`].find(line.known)
  return right ? mark(at, at, right, 'What a thing is like, an adjective says.') : null
}

/** "It was real good", "It was extreme cold" */
const howMuch: Rule = (line, at) => {
  const before = line.words[at - 1], word = line.words[at], next = line.words[at + 1], after = line.words[at + 2]
  const real = word.low === 'real' && !word.spoken && is(next, REALLY) && may(next, 'JJ')
  if (!real && !is(word, EXTREMES) || next.tag !== 'JJ') return
  // "Real" may also stand behind "a", with the noun following the adjective: "a real good friend".
  // The other words need a verb in front.
  const noun = real && before.low === 'a'
  if (!noun && !is(before, "is was are were 's 're 'm am feel felt looks looked be been")) return
  // In "it was extreme cold weather" the noun could own both adjectives, so there must be an end
  // or a connecting word behind the second one, except in the "a real good" pattern.
  if (!ends(after) && !tagged(after, 'IN TO CC') && !(noun && isNoun(after))) return
  return asAdverb(line, at, 'How much so, an adverb says.')
}

export const ADVERBS = rules(['ENGLISH_ADVERB', degree, senses, behindNoun, manner, amongVerbs, inFront, beforeNoun, howMuch])
