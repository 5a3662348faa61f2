import type { Line } from '../reading/line'
import { mark, rules, type Rule } from '../reading/marks'
import { table } from '../reading/tables'
import { ends, is, isDeterminer, isEdge, isNoun, isSmall, isVerb, may, set, SUBJECTS, tagged } from '../reading/words'

// An adjective where an adverb belongs, and the other way round: "She sings beautiful", "a beautifully day".

const degree = table('How much so, an adverb says.', `
  BE|grew|growing|became|looks|looked [increasing|surprising|amazing|exceeding|seeming] JJ|VBN > increasingly|surprisingly|amazingly|exceedingly|seemingly
  BE|for|has|had|have [near] CD > nearly
`)

const senses = table('What a thing is like, an adjective says.', `
  look|looks|looked|smell|smells|smelled|smelt|taste|tastes|tasted|sound|sounds|sounded|seems|seemed [tiredly|beautifully|terribly|horribly|wonderfully|awfully|deliciously|strangely] .|in|and|today|to|but > tired|beautiful|terrible|horrible|wonderful|awful|delicious|strange
  turned|grew|became [darkly|coldly|angrily|sadly|nervously] .|and > dark|cold|angry|sad|nervous
  smell|smells|smelled|smelt|taste|tastes|tasted|sound|sounds|sounded [badly|nicely|sweetly|well] .|and|in > bad|nice|sweet|good
`)

/** The adverb of an adjective; nothing where the dictionary has none. */
function adverb(line: Line, low: string): string {
  if (low === 'good') return 'well'
  const made = low.endsWith('le')
    ? `${low.slice(0, -1)}y`
    : low.endsWith('ic') ? `${low}ally` : /[^aeiou]y$/.test(low) ? `${low.slice(0, -1)}ily` : `${low}ly`
  return line.known(made) ? made : ''
}

/** What is done to a thing in some manner. */
const HANDLING = set(`
  shook shakes nodded closed closes opened opens shut raised lowered turned picked kissed touched answered read crossed lifted
  drank ate did finished solved played sang`)
/** "he shook his head slow", "he closed the door quiet" */
const behindNoun: Rule = (line, at) => {
  const { words } = line
  const [verb, the, noun, word, next] = words.slice(at, at + 5)
  if (!is(verb, HANDLING)) return
  if (!isDeterminer(the) || !isNoun(noun)) return
  if (!is(word, 'slow quick sad careful gentle quiet soft angry nervous perfect beautiful easy')) return
  if (!ends(next) || next.low === ',') return
  const right = adverb(line, word.low)
  return right ? mark(at + 3, at + 3, right, 'How something is done, an adverb says.') : null
}

const MANNER = set(`
  quick careful beautiful bad perfect easy nervous angry happy sad polite correct serious fluent nice good terrible sudden
  rapid proper regular patient brave excellent wonderful horrible automatic comfortable successful professional efficient
  effective awful aggressive cheerful hungry clever wise anxious calm warm`)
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
  if (!is(word, MANNER) && !(is(word, 'soft quiet gentle') && is(before, 'very so too'))) return
  if (!isSmall(word)) return
  if (!(ends(next)
    || before.low === 'as' && next.low === 'as'
    || tagged(next, 'IN TO CC WRB RB') && !is(next, 'enough and or'))) return
  const place = is(before, 'very so really too quite pretty more as') ? at - 1 : at
  const verb = words[place - 1]
  const says = 'How something is done, an adverb says.'
  const right = adverb(line, word.low)
  if (!right) return
  if (is(verb, 'her him me them us')
    && words[place - 2].low === 'at'
    && is(words[place - 3], 'look looked looks stared smiled glanced shouted laughed yelled looking staring smiling')
    && ends(next)) {
    return mark(at, at, right, says)
  }
  // "She drives automatic", "he drove manual"
  if (word.low === 'automatic' && /^dr[io]v/.test(verb.low)) return
  if (is(verb, DOING) && isVerb(verb) && !(verb.spoken && is(word, 'good bad quick easy nice'))) return mark(at, at, right, says)
  if (is(verb, 'english german french spanish it this that them guitar piano football tennis chess')
    && is(words[words[place - 2].low === 'the' ? place - 3 : place - 2], 'speak speaks spoke do does did play plays played sing sang sings write writes wrote know knows knew understand understands cook cooked speaking doing playing')
    && !(word.low === 'good' && (verb.spoken || /^d[io]/.test(words[place - 2].low)))) {
    return mark(at, at, right, says)
  }
  return null
}

const UNCHANGED = set(`
  hard late right short deep high near close wide clean clear flat free full just still even only long well ill tight light
  dead sick old new young red black white dark own first last good bad dear most great big tired`)
/** "she had instinctive turned away" */
const amongVerbs: Rule = (line, at) => {
  const { words } = line
  const [before, word, next, after] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (word.tag !== 'JJ' || !is(before, 'is was are were been be being has had have')) return
  if (next.tag !== 'VBN' || !may(next, 'VBN') || isNoun(after) || after.tag === 'JJ') return
  if (is(word, UNCHANGED) || !isSmall(word)) return
  const right = adverb(line, word.low)
  return right ? mark(at, at, right, 'How something is done, an adverb says.') : null
}

/** Adjectives that stand for their adverb in front of the verb. */
const EARLY = set(`
  quick slow careful quiet sudden sad happy angry nervous soft gentle loud easy final usual normal general immediate
  unfortunate lucky real complete total definite probable absolute frequent recent silent polite proud rapid`)
/** "he quick ran away", "Sudden, he stopped" */
const inFront: Rule = (line, at) => {
  const { words } = line
  const [before, word, next] = [words[at - 1], words[at], words[at + 1]]
  if (!is(word, EARLY)) return
  const right = adverb(line, word.low)
  if (!right) return
  const says = 'How something is done, an adverb says.'
  if (isEdge(before) && next.low === ',' && is(word, 'sudden final usual normal general immediate unfortunate lucky recent')) {
    return mark(at, at, right, says)
  }
  if (is(before, 'is was are were been be being has had have')
    && next.tag === 'VBN'
    && may(next, 'VBN')
    && !is(word, 'happy sad proud soft loud easy quiet real')) {
    return mark(at, at, right, says)
  }
  if (!is(before, SUBJECTS) || !tagged(next, 'VBD VBZ VBP')) return
  if (word.spoken && word.low === 'real') return
  return mark(at, at, right, says)
}

/** Adverbs that may stand in front of a noun: "the only man". */
const BESIDE_NOUN = set(`
  only early nearly roughly approximately barely hardly formerly possibly probably exactly supposedly allegedly merely simply
  really newly mostly virtually practically effectively slightly purely namely essentially`)
/** What may be "really" so. */
const REALLY = set(`
  good nice bad big small hot cold fast slow happy sad hard easy quick tired pretty long short funny angry mad cool busy close
  late early loud quiet strong smart`)
const EXTREMES = set(`
  extreme incredible unbelievable absolute complete total surprising particular terrible awful perfect thorough entire
  remarkable extraordinary exceptional unusual sufficient equal ridiculous`)
/** "a beautifully day" and "it was extreme cold" */
const wrongClass: Rule = (line, at) => {
  const { words } = line
  const [before, word, next, after] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (/ly$/.test(word.low)
    && word.tag === 'RB'
    && !may(word, 'JJ NN')
    && is(before, 'a an the my his her your their our this very such')
    && isNoun(next)
    && next.tag !== 'NNP'
    && !may(next, 'JJ VBN VBD VBG RB CD DT')
    && !is(word, BESIDE_NOUN)) {
    const plain = word.low.endsWith('ily')
      ? `${word.low.slice(0, -3)}y`
      : word.low.endsWith('ically') ? word.low.slice(0, -4) : word.low.slice(0, -2)
    const stem = line.known(plain) ? plain : line.known(`${word.low.slice(0, -1)}e`) ? `${word.low.slice(0, -1)}e` : ''
    return stem && after.tag !== 'VBN' && next.space ? mark(at, at, stem, 'What a thing is like, an adjective says.') : null
  }
  if (word.low === 'real'
    && !word.spoken
    && is(next, REALLY)
    && is(before, "is was are were 's 're 'm am feel felt looks looked be been a")
    && next.tag === 'JJ'
    && may(next, 'JJ')
    && (ends(after)
      || tagged(after, 'IN TO CC')
      || before.low === 'a' && isNoun(after))) {
    return mark(at, at, 'really', 'How much so, an adverb says.')
  }
  if (is(word, EXTREMES)
    && is(before, "is was are were 's 're 'm am feel felt looks looked be been")
    && next.tag === 'JJ'
    && (ends(after) || tagged(after, 'IN TO CC'))) {
    return mark(at, at, adverb(line, word.low), 'How much so, an adverb says.')
  }
  return null
}

export const ADVERBS = rules(['ENGLISH_ADVERB', degree, senses, behindNoun, manner, amongVerbs, inFront, wrongClass])
