import { FIRST, pastOf } from '../reading/line'
import { mark, rules, type Rule } from '../reading/marks'
import { back, ends, has, is, isDeterminer, isEdge, isFiniteVerb, isNoun, isPlainVerb, isSmall, isVerb, may, set, SUBJECTS, tagged, type Word } from '../reading/words'

// A tale told in the past that slips into the present within one sentence: "He sat down and orders a beer."

const SAYS = 'The sentence tells of the past.'
/** "He drove past the school and turn left." */
const dropped: Rule = (line, at) => {
  const { words } = line
  const [and, verb, next] = [words[at], words[at + 1], words[at + 2]]
  if (and.low !== 'and' || and.spoken) return
  if (!(isPlainVerb(verb) || verb.tag === 'NN' && may(verb, 'VB') && is(next, 'him her me them his my the'))) return
  if (!isSmall(verb) || may(verb, 'VBD JJ RB') || !tagged(next, 'PRP PRP$ DT RB RP TO IN .')) return
  if (is(verb, 'be have do are let say see')) return
  let place = at - 1
  let told: Word | null = null
  for (; words[place].low && at - place < 14; place--) {
    const word = words[place]
    if (tagged(word, 'VB VBP VBZ VBG VBN MD TO WP WDT WRB')) return
    if (is(word, ', ; : “ ” " — – - and or that did let made make saw heard watched helped had felt if bid bade')) return
    if (word.tag === 'VBD') { if (told) return; told = word }
  }
  if (!told || words[place].low || !is(words[place + 1], SUBJECTS) && words[place + 1].tag !== 'NNP') return
  const form = pastOf(line, verb)
  return form === verb.low ? null : mark(at + 1, at + 1, form, SAYS)
}

/** "I asked him what he does last night." */
const lately: Rule = (line, at) => {
  const { words } = line
  const [before, time, night] = [words[at - 1], words[at], words[at + 1]]
  const end = time.low === 'yesterday'
    ? at + 1
    : time.low === 'last'
      && is(night, 'night week month year summer winter monday tuesday wednesday thursday friday saturday sunday')
    ? at + 2
    : 0
  if (!end || time.spoken || !is(words[end], '. ! ?') || tagged(before, 'IN DT POS CC TO')) return
  if (is(before, 'the since until , was is')) return
  let place = at - 1
  while (words[place].low && at - place < 8 && !tagged(words[place], 'VBD VBZ VBP VBN MD') && !is(words[place], ', ; : — – -')) place--
  const [who, verb] = [words[place - 1], words[place]]
  if (!tagged(verb, 'VBZ VBP') || !/^\p{Ll}+$/u.test(verb.text) || may(verb, 'VBD')) return
  if (!is(who, SUBJECTS) && who.low !== 'it') return
  if (/^(?:remember|know|think|mean|regret|miss|hear|guess|believe|are|am|have|do|hate|love)/.test(verb.low)) return
  const form = verb.low === 'does' ? 'did' : pastOf(line, verb)
  return form === verb.low ? null : mark(place, place, form, 'What happened at a time that is over stands in the simple past.')
}

/** What may be true to this day: "She left in May and lives in Rome." */
const LASTING = set(`
  is has does lives owns works knows loves hates wants needs means remains remembers believes thinks likes belongs contains
  includes seems says makes gives shows keeps helps provides allows 's stands leads lies runs continues involves justifies
  identifies debates explains describes argues`)
/** "We were eating dinner when the lights go out." */
const suddenly: Rule = (line, at) => {
  const { words } = line
  const one = is(words[at + 1], 'someone somebody nobody') ? 0 : 1
  const [when, the, noun, verb] = [words[at], words[at + 1], words[at + 1 + one], words[at + 2 + one]]
  if (!is(when, 'when then') || when.spoken) return
  if (one && !isDeterminer(the)) return
  if (!isNoun(noun) || !tagged(verb, 'VBZ VBP')) return
  if (may(verb, 'VBD NN NNS') && !is(verb, 'go goes come comes ring rings')) return
  if (is(verb, LASTING) || is(verb, 'are have do')) return
  const told = words.slice(0, at).filter(isFiniteVerb)
  const form = pastOf(line, verb)
  return told.length === 1 && told[0].tag === 'VBD' && form !== verb.low ? mark(at + 2 + one, at + 2 + one, form, SAYS) : null
}

/** "They were tired when they arrive", "as soon as she saw him she starts to cry" */
const within: Rule = (line, at) => {
  const { words } = line
  const [before, who, verb, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!is(who, 'he she they we i it') || who.spoken || !tagged(verb, 'VBZ VBP')) return
  if (!/^\p{Ll}+$/u.test(verb.text) || may(verb, 'VBD') || is(verb, LASTING)) return
  if (is(verb, 'have do am are want know think like live see say need mean feel love remember believe guess suppose hope wish find')) return
  if (isVerb(next)) return
  const first = FIRST
  const told = words.slice(first, at).filter(isFiniteVerb)
  if (!told.length || told.length > 2 || told.some(({ tag }) => tag !== 'VBD')) return
  if (has(words.slice(at), 'now today still always usually often never')) return
  const later = is(before, 'when after while then')
    && words[at - 2].low !== ','
    && !/^(?:know|knew|ask|wonder|tell|told|asked|wondered|matter|like)/.test(words[at - 2].low)
  const sooner = is(words[first], 'as when')
    && told.length === 1
    && (before.tag === 'PRP' || isNoun(before))
    && words.slice(first, at).every(word => !is(word, 'that which who what , as') || words[first].low === 'as' && word.low === 'as')
  if (!later && !sooner) return
  const form = pastOf(line, verb)
  return form === verb.low ? null : mark(at + 1, at + 1, form, SAYS)
}

/** "He picks up the gun and walked to the window." */
const begun: Rule = (line, at) => {
  const { words } = line
  const [who, verb] = [words[at], words[at + 1]]
  if (!is(who, 'he she') || !isEdge(words[at - 1]) || who.spoken || verb.tag !== 'VBZ' || is(verb, LASTING)) return
  for (let place = at + 2; place < at + 12 && words[place].low; place++) {
    const word = words[place]
    if (word.low === 'and'
      && words[place + 1].tag === 'VBD'
      && !may(words[place + 1], 'JJ NN VB')
      && words[place + 1].low !== 'had'
      && !isNoun(words[place + 2])) return mark(at + 1, at + 1, pastOf(line, verb), SAYS)
    if (tagged(word, 'VBD VBZ VBP VBN MD WP WDT WRB') || is(word, ', ; : — – - that and but because as than')) return
  }
  return null
}

/** Words that show that the present is meant. */
const NOW = set(`
  now today still nowadays currently ever always every usually often sometimes never this that who which what where how
  whatever whoever if whether there since because than as`)
/** The first subject behind a place: a pronoun, or the tag of a noun. */
function subjectOf(words: Word[], from: number): string {
  for (let place = from; words[place].low; place++) {
    if (tagged(words[place], 'VBD VBZ VBP')) {
      const who = words[place - 1].tag.startsWith('RB') ? words[place - 2] : words[place - 1]
      return isNoun(who) ? who.tag : who.low
    }
  }
  return ''
}

/** "She opened the window, leans out, and called his name." */
const slipped: Rule = (line, at) => {
  const { words } = line
  const [before, verb, next] = [words[at - 1], words[at], words[at + 1]]
  const verbal = verb.tag === 'VBZ'
    || verb.tag === 'NNS' && may(verb, 'VBZ') && tagged(next, 'DT PRP$ PRP') && before.low === 'and'
  if (!verbal || !isSmall(verb) || verb.spoken || is(verb, LASTING)) return
  if (!is(before, ', and then but')) return
  if (isNoun(next) && next.tag !== 'NNP') return
  if (isVerb(next)) return
  if (next.low === ',' && before.low === ',') return
  let place = before.low === 'then' && is(words[at - 2], 'and ,')
    ? at - 3
    : before.low === 'and' && words[at - 2].low === ',' ? at - 3 : at - 2
  let told: Word | null = null
  for (; words[place].low && !is(words[place], '; : . ! ? “ ” " ( ) — – -'); place--) {
    const word = words[place]
    if (is(word, NOW) || tagged(word, 'VBZ VBP MD')) return
    if (!told && word.tag === 'VBD') told = word
  }
  if (!told || !/^(?:he|she|it|NNP|NN|NNP)$/.test(subjectOf(words, place + 1))) return
  const form = pastOf(line, verb)
  return form === verb.low ? null : mark(at, at, form, SAYS)
}

/** "When I got home, my father is sitting at the table." */
const meanwhile: Rule = (line, at) => {
  const { words } = line
  const [when, who] = [words[at], words[at + 1]]
  if (!is(when, 'when as while before after until once') || when.spoken) return
  if (!is(words[at - 1], 'EDGE , and but')) return
  if (!(is(who, SUBJECTS) || who.low === 'it' || tagged(who, 'DT PRP$ NNP'))) return
  if (when.low === 'as' && who.low === 'we') return
  const comma = words.findIndex(({ low }, no) => no > at && low === ',')
  if (comma < 0 || comma > at + 14) return
  const clause = words.slice(at + 1, comma)
  if (clause.filter(isFiniteVerb).length !== 1 || !clause.some(({ tag }) => tag === 'VBD')) return
  let place = comma + 1
  const first = place
  while (tagged(words[place], 'DT PRP$ JJ NN NNS NNP PRP EX POS') && place < first + 6) place++
  const verb = words[place]
  if (place === first || !tagged(verb, 'VBZ VBP') || !may(verb, 'VBZ VBP') || may(verb, 'VBD')) return
  if (!isSmall(verb)) return
  if (!is(verb, 'is are') && (is(verb, LASTING) || verb.tag !== 'VBZ')) return
  if (has(words.slice(place), 'now today still always usually often never')) return
  if (is(verb, 'is are') && words[place + 1].tag !== 'VBG' && !is(words[place + 1], 'already not gone in on at')) return
  const form = pastOf(line, verb)
  return form === verb.low ? null : mark(place, place, form, SAYS)
}

/** "Yesterday he comes by the office", "last night she calls me" */
const yesterday: Rule = (line, at) => {
  const { words } = line
  const [day, night] = [words[at], words[at + 1]]
  if (!isEdge(words[at - 1]) || day.spoken) return
  const over = day.low === 'yesterday'
    ? is(night, 'morning evening afternoon') ? at + 2 : at + 1
    : day.low === 'last'
      && is(night, 'night week month year summer winter spring autumn fall monday tuesday wednesday thursday friday saturday sunday')
    ? at + 2
    : tagged(day, 'DT CD')
      && is(night, 'minute minutes hour hours day days week weeks month months year years')
      && words[at + 2].low === 'ago'
    ? at + 3
    : 0
  if (!over) return
  const from = words[over].low === ',' ? over + 1 : over
  const who = words[from]
  const place = is(who, SUBJECTS) || who.low === 'it' || who.tag === 'NNP'
    ? from + 1
    : who.tag === 'PRP$' && isNoun(words[from + 1]) ? from + 2 : 0
  const verb = words[place]
  if (!place || !tagged(verb, 'VBZ VBP') || may(verb, 'VBD') || !isSmall(verb) || ends(verb)) return
  if (is(verb, 'have has had do does think know believe guess suppose mean remember wonder')) return
  const form = pastOf(line, verb)
  return form === verb.low ? null : mark(place, place, form, 'What happened at a time that is over stands in the simple past.')
}

/** "When I opened the door, she is gone", "I want to go, but I couldn't" */
const mixed: Rule = (line, at) => {
  const { words } = line
  const [comma, who, verb] = [words[at], words[at + 1], words[at + 2]]
  if (comma.low !== ',' || comma.spoken) return
  const first = FIRST
  const says = 'What happened stands in the past tense, all of it.'
  if (is(words[first], 'when after before while')
    && is(words[first + 1], 'i he she we they it')
    && words[first + 2].tag === 'VBD'
    && !may(words[first + 2], 'VBP')
    && words.slice(first + 3, at).every(word => !isFiniteVerb(word))
    && is(who, 'i he she we they it')
    && tagged(verb, 'VBZ VBP')
    && !may(verb, 'VBD')
    && !verb.low.startsWith("'")
    && pastOf(line, verb) !== verb.low
    && !(/^ha/.test(verb.low) && words[at + 3].tag === 'VBN')
    && !is(verb, 'know knows think thinks guess suppose believe remember remembers mean hope seem seems')) return mark(at + 2, at + 2, pastOf(line, verb), says)
  if (who.low === 'but'
    && is(verb, SUBJECTS)
    && is(words[at + 3], 'could did was were had')
    && words[first].low === verb.low
    && is(words[first + 1], 'want wants try tries need needs hope hopes have has like')
    && words[first + 2].low === 'to') {
    return mark(first + 1, first + 1, pastOf(line, words[first + 1]), says)
  }
  return null
}

/** "She looked at him and smile" */
const joined: Rule = (line, at) => {
  const { words } = line
  const [and, verb, next] = [words[at], words[at + 1], words[at + 2]]
  const told = verb.tag === 'VBZ'
    && is(verb, 'says asks looks goes comes takes smiles nods sits stands walks runs turns opens closes laughs gives puts starts begins leaves tells')
  if (and.low !== 'and') return
  if (!told && (!isPlainVerb(verb) && may(verb, 'NN') || !may(verb, 'VBP'))) return
  if (may(verb, 'VBD VBN JJ RB') || verb.spoken || !isSmall(verb) || next.low === 'and') return
  if (next.tag === 'VBN') return
  const place = back(words, at - 1, '. ; : ! ? “ ” " , and')
  const clause = words.slice(place + 1, at)
  // The subject, then its verb, and no other one.
  const main = clause.findIndex(({ tag }) => tag === 'VBD')
  if (main < 1) return
  if (!is(clause[0], 'i he she we they it nobody everybody everyone')
    && !(isDeterminer(clause[0]) && clause.slice(1, main).every(word => tagged(word, 'JJ NN NNS')))) return
  if (clause.some((word, no) => no !== main && (tagged(word, 'TO MD VB*') || word.low === 'to'))) return
  if (may(clause[main], 'VBP')) return
  if (is(clause[main], 'did had was were made let saw heard watched felt helped could would might should')) return
  const form = line.form(verb, 'VBD')
  if (form === verb.low || is(verb, 'have has be')) return
  return mark(at + 1, at + 1, form, 'What happened stands in the past tense, all of it.')
}

export const TALE = rules(['ENGLISH_PAST', dropped, lately, suddenly, within, begun, slipped, meanwhile, yesterday, mixed, joined])
