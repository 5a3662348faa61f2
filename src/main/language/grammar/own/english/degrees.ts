import { SUBJECTS } from './clause'
import { ends, isNoun, isVerb, mark, may, set, type Line, type Rule } from './line'
import { table } from './rows'

// Adjectives, adverbs and how they are compared; and one "no" too many.

/** The adverb of an adjective; nothing where the dictionary has none. */
function adverb(line: Line, low: string): string {
  if (low === 'good') return 'well'
  const made = low.endsWith('le') ? `${low.slice(0, -1)}y` : low.endsWith('ic') ? `${low}ally` : /[^aeiou]y$/.test(low) ? `${low.slice(0, -1)}ily` : `${low}ly`
  return line.known(made) ? made : ''
}

/** Short ones, which are compared by their ending. */
const SHORT = set(`big small tall old young fast cheap strong short hot cold nice large long weak rich poor high low deep dark bright clean quick slow hard soft warm cool loud thick thin wide smart near late great kind brave sweet fat easy happy heavy funny early busy pretty ugly angry hungry lazy dirty noisy healthy friendly lucky good bad`)

const comparing: Rule = (line, at) => {
  const { words } = line
  const [before, more, word, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (more.low === 'more' || more.low === 'most') {
    if (/^JJ[RS]$/.test(word.tag) && /(?:er|est)$/.test(word.low) || /^(?:better|worse|best|worst|less)$/.test(word.low) && word.low !== 'less') {
      if (/^(?:no|any|once|the|or|,)$/.test(before.low) && more.low === 'more' || isNoun(next) && (more.low === 'more' || next.tag === 'NNS' && before.low !== 'the')
        || more.spoken && more.low === 'more' && word.low === 'better' || !may(word, 'JJR JJS RBR RBS')) return
      return mark(at, at + 1, word.low, `“${word.text}” is compared already and needs no “${more.text}”.`)
    }
    if (!SHORT.has(word.low) || !/^(?:JJ|RB)$/.test(word.tag)
      || !(next.low === 'than' || (ends(next) || /^(?:today|tonight|now|outside|here)$/.test(next.low)) && more.low === 'more' && !/^(?:the|or|once|no|not|far)$/.test(before.low) && !/y$/.test(word.low) || more.low === 'most' && before.low === 'the' && isNoun(next))
      || /^(?:late|near|kind|long|early|hard)$/.test(word.low) && next.low !== 'than') return
    if (word.low === 'good' && !/^(?:is|was|are|were|be|been|looks|feel|the|much)$/.test(before.low) || more.low === 'most' && /y$/.test(word.low)) return
    const form = word.low === 'good' ? more.low === 'more' ? 'better' : 'best' : word.low === 'bad' ? more.low === 'more' ? 'worse' : 'worst' : line.form(word, more.low === 'more' ? 'JJR' : 'JJS', 'JJ')
    return form !== word.low ? mark(at, at + 1, form, 'Short adjectives are compared by their ending.') : null
  }
  if (more.tag === 'JJ' && word.low === 'than' && SHORT.has(more.low)
    && (/^(?:is|was|are|were|'s|'re|'m|am|much|be|look|looks|looked|far|even|bit)$/.test(before.low) || isVerb(before))) {
    const form = more.low === 'good' ? 'better' : more.low === 'bad' ? 'worse' : line.form(more, 'JJR', 'JJ')
    return form !== more.low ? mark(at, at, form, 'In front of “than” stands a comparison.') : null
  }
  if (/^(?:as|so)$/.test(more.low) && word.tag === 'JJR' && next.low === 'as' && word.low.endsWith('er')) {
    const plain = word.token!.readings.find(({ tag }) => tag === 'JJR')?.lemma
    return plain && plain !== word.low ? mark(at + 1, at + 1, plain, 'Between “as” and “as” stands the plain adjective.') : null
  }
  return null
}

/** "He is tallest boy", "it was most beautiful day" */
const highest: Rule = ({ words }, at) => {
  const [be, word, next, after] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (!/^(?:is|was|are|were|'s|'re|'m|am|of|in)$/.test(be.low) || be.tag === 'POS') return
  const says = 'The highest of all takes “the”.'
  if (/^[a-z]{2,}(?:est)$/.test(word.low) && word.tag === 'JJS' && next.tag === 'NN' && next.text === next.low && !isNoun(after)
    && !/^(?:best|latest|honest|modest|interest)$/.test(word.low) && !/^(?:of|in)$/.test(be.low)) return mark(at + 1, at + 1, `the ${word.low}`, says)
  if (word.low === 'most' && next.tag === 'JJ' && !/^(?:likely|certain|worth)$/.test(next.low) && after.tag === 'NN' && !isNoun(words[at + 4])
    && /^(?:is|was|'s)$/.test(be.low)) return mark(at + 1, at + 1, 'the most', says)
  return null
}

const MANNER = set(`quick careful beautiful bad perfect easy nervous angry happy sad polite correct serious fluent nice good terrible sudden rapid proper regular patient brave excellent wonderful horrible automatic comfortable successful professional efficient effective awful aggressive cheerful hungry clever wise anxious calm warm`)
const DOING = set(`speak speaks spoke talk talks talked run runs ran drive drives drove driving work works worked working write writes wrote sing sings sang singing dance dances danced walk walks walked walking play plays played playing move moves moved eat eats ate read reads answer answered act acted behave behaves behaved breathe sleep sleeps slept
  smile smiled smiling laugh laughed explain explained shout shouted whisper whispered nod nodded treat treated learn learned learnt solve solved finish finished close closed open opened speaking talking running running dressed dress fight fought cook cooks cooked swim swims swam listen listened wait waited react reacted reply replied paint paints sew`)

/** "She sings beautiful", "he speaks English good" */
const manner: Rule = (line, at) => {
  const { words } = line
  const [before, word, next] = [words[at - 1], words[at], words[at + 1]]
  if (!MANNER.has(word.low) && !(/^(?:soft|quiet|gentle)$/.test(word.low) && /^(?:very|so|too)$/.test(before.low)) || word.text !== word.low
    || !(ends(next) || before.low === 'as' && next.low === 'as' || /^(?:IN|TO|CC|WRB|RB)$/.test(next.tag) && next.low !== 'enough' && next.low !== 'and' && next.low !== 'or')) return
  const place = /^(?:very|so|really|too|quite|pretty|more|as)$/.test(before.low) ? at - 1 : at
  const verb = words[place - 1]
  const says = 'How something is done, an adverb says.'
  const right = adverb(line, word.low)
  if (!right) return
  if (/^(?:her|him|me|them|us)$/.test(verb.low) && words[place - 2].low === 'at'
    && /^(?:look|looked|looks|stared|smiled|glanced|shouted|laughed|yelled|looking|staring|smiling)$/.test(words[place - 3].low) && ends(next)) return mark(at, at, right, says)
  // "She drives automatic", "he drove manual"
  if (word.low === 'automatic' && /^dr[io]v/.test(verb.low)) return
  if (DOING.has(verb.low) && isVerb(verb) && !(verb.spoken && /^(?:good|bad|quick|easy|nice)$/.test(word.low))) return mark(at, at, right, says)
  if (/^(?:english|german|french|spanish|it|this|that|them|guitar|piano|football|tennis|chess)$/.test(verb.low)
    && /^(?:speak|speaks|spoke|do|does|did|play|plays|played|sing|sang|sings|write|writes|wrote|know|knows|knew|understand|understands|cook|cooked|speaking|doing|playing)$/.test(words[words[place - 2].low === 'the' ? place - 3 : place - 2].low)
    && !(word.low === 'good' && (verb.spoken || /^d[io]/.test(words[place - 2].low)))) return mark(at, at, right, says)
  return null
}

/** "he shook his head slow", "he closed the door quiet" */
const behind: Rule = (line, at) => {
  const { words } = line
  const [verb, the, noun, word, next] = words.slice(at, at + 5)
  if (!/^(?:shook|shakes|nodded|closed|closes|opened|opens|shut|raised|lowered|turned|picked|kissed|touched|answered|read|crossed|lifted|drank|ate|did|finished|solved|played|sang)$/.test(verb.low)
    || !/^(?:DT|PRP\$)$/.test(the.tag) || !isNoun(noun)) return
  if (!/^(?:slow|quick|sad|careful|gentle|quiet|soft|angry|nervous|perfect|beautiful|easy)$/.test(word.low) || !ends(next) || next.low === ',') return
  const right = adverb(line, word.low)
  return right ? mark(at + 3, at + 3, right, 'How something is done, an adverb says.') : null
}

const senses = table('What a thing is like, an adjective says.', `
  look|looks|looked|smell|smells|smelled|smelt|taste|tastes|tasted|sound|sounds|sounded|seems|seemed [tiredly|beautifully|terribly|horribly|wonderfully|awfully|deliciously|strangely] .|in|and|today|to|but > tired|beautiful|terrible|horrible|wonderful|awful|delicious|strange
  turned|grew|became [darkly|coldly|angrily|sadly|nervously] .|and > dark|cold|angry|sad|nervous
  smell|smells|smelled|smelt|taste|tastes|tasted|sound|sounds|sounded [badly|nicely|sweetly|well] .|and|in > bad|nice|sweet|good
`)

/** "I prefer tea than coffee" */
const prefer: Rule = ({ words }, at) => {
  if (!/^prefer(?:s|red)?$/.test(words[at].low)) return
  const place = words.slice(at + 1, at + 6).findIndex(({ low }) => low === 'than')
  return place < 1
    || words.slice(at + 1, at + 1 + place).some(word => /^(?:rather|more|less|to|other)$/.test(word.low) || word.tag === 'JJR') ? null : mark(at + 1 + place, at + 1 + place, 'to', 'One prefers one thing “to” another.')
}

const UNCHANGED = /^(?:hard|late|right|short|deep|high|near|close|wide|clean|clear|flat|free|full|just|still|even|only|long|well|ill|tight|light|dead|sick|old|new|young|red|black|white|dark|own|first|last|good|bad|dear|most|great|big|tired)$/
/** "she had instinctive turned away" */
const between: Rule = (line, at) => {
  const { words } = line
  const [before, word, next, after] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (word.tag !== 'JJ' || !/^(?:is|was|are|were|been|be|being|has|had|have)$/.test(before.low) || next.tag !== 'VBN' || !may(next, 'VBN') || isNoun(after)
    || after.tag === 'JJ' || UNCHANGED.test(word.low) || word.text !== word.low) return
  const right = adverb(line, word.low)
  return right ? mark(at, at, right, 'How something is done, an adverb says.') : null
}

/** "he quick ran away", "Sudden, he stopped" */
const early: Rule = (line, at) => {
  const { words } = line
  const [before, word, next] = [words[at - 1], words[at], words[at + 1]]
  if (!/^(?:quick|slow|careful|quiet|sudden|sad|happy|angry|nervous|soft|gentle|loud|easy|final|usual|normal|general|immediate|unfortunate|lucky|real|complete|total|definite|probable|absolute|frequent|recent|silent|polite|proud|rapid)$/.test(word.low)) return
  const right = adverb(line, word.low)
  if (!right) return
  const says = 'How something is done, an adverb says.'
  if (before.low === '' && next.low === ',' && /^(?:sudden|final|usual|normal|general|immediate|unfortunate|lucky|recent)$/.test(word.low)) return mark(at, at, right, says)
  if (/^(?:is|was|are|were|been|be|being|has|had|have)$/.test(before.low) && next.tag === 'VBN' && may(next, 'VBN')
    && !/^(?:happy|sad|proud|soft|loud|easy|quiet|real)$/.test(word.low)) return mark(at, at, right, says)
  return SUBJECTS.has(before.low) && /^VB[DZP]$/.test(next.tag) && !(word.spoken && word.low === 'real') ? mark(at, at, right, says) : null
}

/** "a beautifully day" and "it was extreme cold" */
const wrongClass: Rule = (line, at) => {
  const { words } = line
  const [before, word, next, after] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (/ly$/.test(word.low) && word.tag === 'RB' && !may(word, 'JJ NN') && /^(?:a|an|the|my|his|her|your|their|our|this|very|such)$/.test(before.low) && isNoun(next)
    && next.tag !== 'NNP' && !may(next, 'JJ VBN VBD VBG RB CD DT')
    && !/^(?:only|early|nearly|roughly|approximately|barely|hardly|formerly|possibly|probably|exactly|supposedly|allegedly|merely|simply|really|newly|mostly|virtually|practically|effectively|slightly|purely|namely|essentially)$/.test(word.low)) {
    const plain = word.low.endsWith('ily') ? `${word.low.slice(0, -3)}y` : word.low.endsWith('ically') ? word.low.slice(0, -4) : word.low.slice(0, -2)
    const stem = line.known(plain) ? plain : line.known(`${word.low.slice(0, -1)}e`) ? `${word.low.slice(0, -1)}e` : ''
    return stem && after.tag !== 'VBN' && next.space ? mark(at, at, stem, 'What a thing is like, an adjective says.') : null
  }
  if (word.low === 'real' && !word.spoken && /^(?:good|nice|bad|big|small|hot|cold|fast|slow|happy|sad|hard|easy|quick|tired|pretty|long|short|funny|angry|mad|cool|busy|close|late|early|loud|quiet|strong|smart)$/.test(next.low) && /^(?:is|was|are|were|'s|'re|'m|am|feel|felt|looks|looked|be|been|a)$/.test(before.low) && next.tag === 'JJ'
    && may(next, 'JJ') && (ends(after) || /^(?:IN|TO|CC)$/.test(after.tag) || before.low === 'a' && isNoun(after))) {
    return mark(at, at, 'really', 'How much so, an adverb says.')
  }
  if (/^(?:extreme|incredible|unbelievable|absolute|complete|total|surprising|particular|terrible|awful|perfect|thorough|entire|remarkable|extraordinary|exceptional|unusual|sufficient|equal|ridiculous)$/.test(word.low)
    && /^(?:is|was|are|were|'s|'re|'m|am|feel|felt|looks|looked|be|been)$/.test(before.low) && next.tag === 'JJ' && (ends(after) || /^(?:IN|TO|CC)$/.test(after.tag))) {
    return mark(at, at, adverb(line, word.low), 'How much so, an adverb says.')
  }
  return null
}

const degree = table('How much so, an adverb says.', `
  BE|grew|growing|became|looks|looked [increasing|surprising|amazing|exceeding|seeming] JJ|VBN > increasingly|surprisingly|amazingly|exceedingly|seemingly
  BE|for|has|had|have [near] CD > nearly
`)
const enough = table('The words go the other way round: “%”.', `
  BE|is|was [enough big|old|good|strong|tall|rich|brave|clever|smart|fast|warm|young|long] to|.|for > big enough|old enough|good enough|strong enough|tall enough|rich enough|brave enough|clever enough|smart enough|fast enough|warm enough|young enough|long enough
`)
const tooMuch = table('In front of an adjective “too” is enough.', `
  [too much] big|small|old|young|tired|expensive|difficult|late|loud|noisy|hot|cold|dangerous|far|long|short|heavy|dark|fast|slow|high|hard|busy|lazy|sad|angry|poor|rich .|to|for|and|because > too
`)

const ANY: Record<string, string> = { nothing: 'anything', nobody: 'anybody', nowhere: 'anywhere', none: 'any', 'no': 'any' }
/** "He didn't say nothing" */
const denied: Rule = ({ words }, at) => {
  const [not, verb] = [words[at], words[at + 1]]
  if (not.low === "n't" && verb.low === 'never' && !not.spoken) return mark(at + 1, at + 1, 'ever', 'One “no” is enough.')
  if (not.low === "n't" && verb.low === 'no' && isNoun(words[at + 2]) && !not.spoken) return mark(at + 1, at + 1, 'any', 'One “no” is enough.')
  if (not.low === "n't" && !not.spoken) {
    const place = words.slice(at + 1, at + 8).findIndex(({ low }, no) => low === 'no' && words[at + 2 + no].low === 'more' && ends(words[at + 3 + no]))
    if (place > 0) return mark(at + 1 + place, at + 2 + place, 'anymore', 'One “no” is enough.')
  }
  if (!/^(?:n't|never|not)$/.test(not.low) || not.spoken || !isVerb(verb) || /^(?:be|been|for|do)$/.test(verb.low)) return
  let place = at + 2
  if (/^(?:to|at|with|about|of|in|him|her|me|them|us)$/.test(words[place].low)) place++
  const word = words[place]
  const any = ANY[word.low]
  if (word.low === 'no' && words[place + 1].low === 'one') return mark(place, place + 1, 'anyone', 'One “no” is enough.')
  if (!any || word.low === 'no' && (!isNoun(words[place + 1]) && words[place + 1].low !== 'one' || /^(?:longer|doubt|matter)$/.test(words[place + 1].low))
    || word.low === 'nothing' && /^(?:but|less|more|of)$/.test(words[place + 1].low) || words[place - 1].low === ',') return
  return mark(place, place, any, 'One “no” is enough.')
}

export const DEGREES: [string, Rule][] = [
  ['ENGLISH_DEGREE', comparing], ['ENGLISH_DEGREE', highest], ['ENGLISH_DEGREE', enough], ['ENGLISH_DEGREE', tooMuch], ['ENGLISH_DEGREE', prefer], ['ENGLISH_ADVERB', degree], ['ENGLISH_ADVERB', senses], ['ENGLISH_ADVERB', behind], ['ENGLISH_ADVERB', manner], ['ENGLISH_ADVERB', between], ['ENGLISH_ADVERB', early], ['ENGLISH_ADVERB', wrongClass], ['ENGLISH_NO_NO', denied],
]
