/*
 * Looks for a verb in the present tense inside a sentence whose other evidence points to the past,
 * and offers its past form. A rule gets the line and one place in it, reads the words around that
 * place, and gives up on the first sign that the present could be right. Only when nothing objects
 * does it return a mark with the replacement, which may lie some words away from the place it was
 * asked about. Rules keep no state between calls. Their loops end on a word with an empty “low”,
 * so such a word has to stand before and behind the sentence.
 */
import { SUBJECTS } from './clause'
import { ends, isNoun, isVerb, mark, may, set, type Line, type Rule, type Word } from './line'

// A tale told in the past that slips into the present within one sentence: "He sat down and orders a beer."

const SAYS = 'The sentence tells of the past.'

/** What may be true to this day: "She left in May and lives in Rome." */
const LASTING = set("is has does lives owns works knows loves hates wants needs means remains remembers believes thinks likes belongs contains includes seems says makes gives shows keeps helps provides allows 's stands leads lies runs continues involves justifies identifies debates explains describes argues")

/**
 * “Be” and “have” are spelt out here because their past depends on the form at hand: “is” gives
 * “was”, “are” gives “were”. Callers compare the result with the verb and drop the mark when both
 * are the same.
 */
const pastOf = (line: Line, verb: Word): string => verb.low === 'is' || verb.low === 'am' ? 'was' : verb.low === 'are' ? 'were' : verb.low === 'has' || verb.low === 'have' ? 'had' : line.form(verb, 'VBD')

/** Words that show that the present is meant. */
const NOW = /^(?:now|today|still|nowadays|currently|ever|always|every|usually|often|sometimes|never|this|that|who|which|what|where|how|whatever|whoever|if|whether|there|since|because|than|as)$/

/** "She opened the window, leans out, and called his name." */
const slipped: Rule = (line, at) => {
  const { words } = line
  const [before, verb, next] = [words[at - 1], words[at], words[at + 1]]
  // A tagger may take “orders” for a plural noun, so an NNS counts as a verb too, but only between
  // “and” and a determiner or pronoun: “and orders a beer”.
  const verbal = verb.tag === 'VBZ' || verb.tag === 'NNS' && may(verb, 'VBZ') && /^(?:DT|PRP\$|PRP)$/.test(next.tag) && before.low === 'and'
  // A capital, quoted speech, a lasting verb, or a common noun or second verb right behind it
  // clears the word. So does a comma on both sides, as in an inserted word.
  if (!verbal || verb.text !== verb.low || verb.spoken || LASTING.has(verb.low) || !/^(?:,|and|then|but)$/.test(before.low) || isNoun(next) && next.tag !== 'NNP' || isVerb(next) || next.low === ',' && before.low === ',') return
  // The walk back has to start before the connective. In “sat down, and orders” the comma stands
  // two places back, so it starts three back, at “down”; in “sat down and orders” it starts two
  // back, at the same word.
  let place = before.low === 'then' && /^(?:and|,)$/.test(words[at - 2].low) ? at - 3 : before.low === 'and' && words[at - 2].low === ',' ? at - 3 : at - 2
  let told: Word | null = null
  // A comma does not stop this walk, so earlier clauses of the sentence count as evidence too;
  // stronger punctuation, brackets and dashes do stop it.
  for (; words[place].low && !/^[;:.!?“”"()—–-]$/.test(words[place].low); place--) {
    const word = words[place]
    if (NOW.test(word.low)) return
    // One present verb or modal in the stretch is enough to make the whole tale doubtful, even
    // when a past verb was already found.
    if (/^(?:VBZ|VBP|MD)$/.test(word.tag)) return
    if (!told && word.tag === 'VBD') told = word
  }
  // A verb in “s” needs a singular subject of the third person, so a stretch that begins with
  // “they sat” is left alone. The loop stopped one word before the stretch, hence the step
  // forward.
  if (!told || !/^(?:he|she|it|NNP|NN|NNP)$/.test(subjectOf(words, place + 1))) return
  const form = pastOf(line, verb)
  return form === verb.low ? null : mark(at, at, form, SAYS)
}

/** The first subject behind a place: a pronoun, or the tag of a noun. */
function subjectOf(words: Word[], from: number): string {
  // The first finite verb decides, and the subject is the word before it, or the one before that
  // when an adverb stands between: “he quickly sat” gives “he”. A noun is answered by its tag, so
  // “the man sat” gives NN.
  for (let place = from; words[place].low; place++) {
    if (/^VB[DZP]$/.test(words[place].tag)) {
      const who = words[place - 1].tag.startsWith('RB') ? words[place - 2] : words[place - 1]
      return isNoun(who) ? who.tag : who.low
    }
  }
  return ''
}

/** "When I got home, my father is sitting at the table." */
const meanwhile: Rule = (line, at) => {
  const { words } = line
  const [when, who] = [words[at], words[at + 1]]
  // The first pattern for the word before also matches an empty one, which is how a conjunction
  // that opens the sentence gets through.
  if (!/^(?:when|as|while|before|after|until|once)$/.test(when.low) || when.spoken || !/^[,]?$/.test(words[at - 1].low) && !/^(?:and|but)$/.test(words[at - 1].low) || !(SUBJECTS.has(who.low) || who.low === 'it' || /^(?:DT|PRP\$|NNP)$/.test(who.tag)) || when.low === 'as' && who.low === 'we') return
  const comma = words.findIndex(({ low }, no) => no > at && low === ',')
  if (comma < 0 || comma > at + 14) return
  const clause = words.slice(at + 1, comma)
  // The time clause must hold exactly one finite verb or modal, and that one in the past. With
  // two, it would be unclear which of them sets the time of the main clause.
  if (clause.filter(({ tag }) => /^(?:VB[DZP]|MD)$/.test(tag)).length !== 1 || !clause.some(({ tag }) => tag === 'VBD')) return
  let place = comma + 1
  const first = place
  // Steps over the subject of the main clause, at most six words: “my father is” moves two places
  // and stops at “is”. If nothing was stepped over there is no subject, and the rule gives up
  // below.
  while (/^(?:DT|PRP\$|JJ|NN|NNS|NNP|PRP|EX|POS)$/.test(words[place].tag) && place < first + 6) place++
  const verb = words[place]
  if (place === first || !/^VB[ZP]$/.test(verb.tag) || !may(verb, 'VBZ VBP') || may(verb, 'VBD') || verb.text !== verb.low || !/^(?:is|are)$/.test(verb.low) && (LASTING.has(verb.low) || verb.tag !== 'VBZ') || words.slice(place).some(({ low }) => /^(?:now|today|still|always|usually|often|never)$/.test(low))) return
  // “Is” and “are” may state something lasting, so they count only with signs of a passing scene
  // behind them: “is sitting” is marked, “is big” is not.
  if (/^(?:is|are)$/.test(verb.low) && words[place + 1].tag !== 'VBG' && !/^(?:already|not|gone|in|on|at)$/.test(words[place + 1].low)) return
  const form = pastOf(line, verb)
  return form === verb.low ? null : mark(place, place, form, SAYS)
}

/** "Yesterday he comes by the office", "last night she calls me" */
const yesterday: Rule = (line, at) => {
  const { words } = line
  const [day, night] = [words[at], words[at + 1]]
  if (words[at - 1].low !== '' || day.spoken) return
  // Holds the index just behind the time: one further for “yesterday”, two for “last night”, three
  // for “two days ago”. Zero can stand for “no time here”, since a real result is greater than the
  // place itself.
  const over = day.low === 'yesterday' ? /^(?:morning|evening|afternoon)$/.test(night.low) ? at + 2 : at + 1 : day.low === 'last' && /^(?:night|week|month|year|summer|winter|spring|autumn|fall|monday|tuesday|wednesday|thursday|friday|saturday|sunday)$/.test(night.low) ? at + 2 : /^(?:DT|CD)$/.test(day.tag) && /^(?:minutes?|hours?|days?|weeks?|months?|years?)$/.test(night.low) && words[at + 2].low === 'ago' ? at + 3 : 0
  if (!over) return
  const from = words[over].low === ',' ? over + 1 : over
  const who = words[from]
  // Finds the verb by the length of the subject: one word for a pronoun or name, two for “my
  // brother”. Any other subject gives 0, which the next check turns away before the word at index
  // 0 can matter.
  const place = SUBJECTS.has(who.low) || who.low === 'it' || who.tag === 'NNP' ? from + 1 : who.tag === 'PRP$' && isNoun(words[from + 1]) ? from + 2 : 0
  const verb = words[place]
  if (!place || !/^VB[ZP]$/.test(verb.tag) || may(verb, 'VBD') || verb.text !== verb.low || ends(verb) || /^(?:have|has|had|do|does|think|know|believe|guess|suppose|mean|remember|wonder)$/.test(verb.low)) return
  const form = pastOf(line, verb)
  return form === verb.low ? null : mark(place, place, form, 'What happened at a time that is over stands in the simple past.')
}

/** "He picks up the gun and walked to the window." */
const begun: Rule = (line, at) => {
  const { words } = line
  const [who, verb] = [words[at], words[at + 1]]
  if (!/^(?:he|she)$/.test(who.low) || words[at - 1].low !== '' || who.spoken || verb.tag !== 'VBZ' || LASTING.has(verb.low)) return
  // The proof comes after the verb it condemns: the search runs forward to “and walked”, but the
  // mark goes back to “picks”.
  for (let place = at + 2; place < at + 12 && words[place].low; place++) {
    const word = words[place]
    // This has to be tried before the stop list below, because “and” is itself on that list. The
    // second verb must be a past form and nothing else, so “and cut” proves nothing.
    if (word.low === 'and' && words[place + 1].tag === 'VBD' && !may(words[place + 1], 'JJ NN VB') && words[place + 1].low !== 'had' && !isNoun(words[place + 2])) return mark(at + 1, at + 1, pastOf(line, verb), SAYS)
    if (/^(?:VB[DZPN]|MD|WP|WDT|WRB)$/.test(word.tag) || /^[,;:—–-]$|^(?:that|and|but|because|as|than)$/.test(word.low)) return
  }
  return null
}

/** "We were eating dinner when the lights go out." */
const suddenly: Rule = (line, at) => {
  const { words } = line
  // Shifts the later indexes: “someone” is a subject of one word, so the verb stands two places
  // on; with “the lights” it stands three places on.
  const one = /^(?:someone|somebody|nobody)$/.test(words[at + 1].low) ? 0 : 1
  const [when, the, noun, verb] = [words[at], words[at + 1], words[at + 1 + one], words[at + 2 + one]]
  // Verbs that are nouns as well are turned away, apart from a few such as “go” and “ring” that
  // are common in this pattern.
  if (!/^(?:when|then)$/.test(when.low) || when.spoken || one && !/^(?:DT|PRP\$)$/.test(the.tag) || !isNoun(noun) || !/^VB[ZP]$/.test(verb.tag) || may(verb, 'VBD NN NNS') && !/^(?:go|goes|come|comes|ring|rings)$/.test(verb.low) || LASTING.has(verb.low) || /^(?:are|have|do)$/.test(verb.low)) return
  // Counts finite verbs before the conjunction. “We were eating dinner” gives one, “were”, as the
  // form in “ing” is not finite; two or none prove too little.
  const told = words.slice(0, at).filter(({ tag }) => /^(?:VB[DZP]|MD)$/.test(tag))
  const form = pastOf(line, verb)
  return told.length === 1 && told[0].tag === 'VBD' && form !== verb.low ? mark(at + 2 + one, at + 2 + one, form, SAYS) : null
}

/** "They were tired when they arrive", "as soon as she saw him she starts to cry" */
const within: Rule = (line, at) => {
  const { words } = line
  const [before, who, verb, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!/^(?:he|she|they|we|i|it)$/.test(who.low) || who.spoken || !/^VB[ZP]$/.test(verb.tag) || !/^\p{Ll}+$/u.test(verb.text) || may(verb, 'VBD') || LASTING.has(verb.low) || /^(?:have|do|am|are|want|know|think|like|live|see|say|need|mean|feel|love|remember|believe|guess|suppose|hope|wish|find)$/.test(verb.low) || isVerb(next)) return
  const first = words.findIndex(({ low }) => low !== '')
  const told = words.slice(first, at).filter(({ tag }) => /^(?:VB[DZP]|MD)$/.test(tag))
  if (!told.length || told.length > 2 || told.some(({ tag }) => tag !== 'VBD') || words.slice(at).some(({ low }) => /^(?:now|today|still|always|usually|often|never)$/.test(low))) return
  // The clause of time comes second: “they were tired when they arrive”. After “know”, “ask” or
  // “tell” the word “when” opens a question instead, so those are left out, matched by their
  // beginnings.
  const later = /^(?:when|after|while|then)$/.test(before.low) && words[at - 2].low !== ',' && !/^(?:know|knew|ask|wonder|tell|told|asked|wondered|matter|like)/.test(words[at - 2].low)
  // The clause of time comes first and has no comma to close it. In “as soon as she saw him she
  // starts” the single past verb is “saw”, and the object “him” right before “she” shows where the
  // new clause begins.
  const sooner = /^(?:as|when)$/.test(words[first].low) && told.length === 1 && (before.tag === 'PRP' || isNoun(before)) && words.slice(first, at).every(({ low }) => !/^(?:that|which|who|what|,|as)$/.test(low) || words[first].low === 'as' && low === 'as')
  if (!later && !sooner) return
  const form = pastOf(line, verb)
  return form === verb.low ? null : mark(at + 1, at + 1, form, SAYS)
}

/** "I asked him what he does last night." */
const lately: Rule = (line, at) => {
  const { words } = line
  const [before, time, night] = [words[at - 1], words[at], words[at + 1]]
  // Only a time that closes the sentence counts, so this index must hold the final mark: two
  // places on for “last night.”, one for “yesterday.”
  const end = time.low === 'yesterday' ? at + 1 : time.low === 'last' && /^(?:night|week|month|year|summer|winter|monday|tuesday|wednesday|thursday|friday|saturday|sunday)$/.test(night.low) ? at + 2 : 0
  if (!end || time.spoken || !/^[.!?]$/.test(words[end].low) || /^(?:IN|DT|POS|CC|TO)$/.test(before.tag) || /^(?:the|since|until|,|was|is)$/.test(before.low)) return
  let place = at - 1
  // Goes back to the nearest verb, fewer than eight words away. In “She calls me last night.” it
  // passes “me” and stops at “calls”, whose neighbour “she” is then checked as the subject.
  while (words[place].low && at - place < 8 && !/^(?:VB[DZPN]|MD)$/.test(words[place].tag) && !/^[,;:—–-]$/.test(words[place].low)) place--
  const [who, verb] = [words[place - 1], words[place]]
  if (!/^VB[ZP]$/.test(verb.tag) || !/^\p{Ll}+$/u.test(verb.text) || may(verb, 'VBD') || !SUBJECTS.has(who.low) && who.low !== 'it' || /^(?:remember|know|think|mean|regret|miss|hear|guess|believe|are|am|have|do|hate|love)/.test(verb.low)) return
  const form = verb.low === 'does' ? 'did' : pastOf(line, verb)
  return form === verb.low ? null : mark(place, place, form, 'What happened at a time that is over stands in the simple past.')
}

/** "He drove past the school and turn left." */
const dropped: Rule = (line, at) => {
  const { words } = line
  const [and, verb, next] = [words[at], words[at + 1], words[at + 2]]
  if (and.low !== 'and' || and.spoken || !(/^VBP?$/.test(verb.tag) || verb.tag === 'NN' && may(verb, 'VB') && /^(?:him|her|me|them|his|my|the)$/.test(next.low)) || verb.text !== verb.low || may(verb, 'VBD JJ RB') || !/^(?:PRP\$?|DT|RB|RP|TO|IN|\.)$/.test(next.tag) || /^(?:be|have|do|are|let|say|see)$/.test(verb.low)) return
  let place = at - 1
  let told: Word | null = null
  for (; words[place].low && at - place < 14; place--) {
    const word = words[place]
    // After “let”, “made”, “saw” and the like a plain verb is right: “she let him stop and turn
    // left”. Any other verb form, question word or comma also leaves room for a plain verb.
    if (/^(?:VB|VBP|VBZ|VBG|VBN|MD|TO|WP|WDT|WRB)$/.test(word.tag) || /^[,;:“”"—–-]$|^(?:and|or|that|did|let|made|make|saw|heard|watched|helped|had|felt|if|bid|bade)$/.test(word.low)) return
    if (word.tag === 'VBD') { if (told) return; told = word }
  }
  // An empty word here means the walk reached the start of the sentence and did not merely run out
  // of its 13 words. Only then is the whole stretch known to hold one past verb and one subject.
  if (!told || words[place].low || !SUBJECTS.has(words[place + 1].low) && words[place + 1].tag !== 'NNP') return
  const form = pastOf(line, verb)
  return form === verb.low ? null : mark(at + 1, at + 1, form, SAYS)
}

export const TENSES: [string, Rule][] = [['ENGLISH_PAST', dropped], ['ENGLISH_PAST', lately], ['ENGLISH_PAST', suddenly], ['ENGLISH_PAST', within], ['ENGLISH_PAST', begun], ['ENGLISH_PAST', slipped], ['ENGLISH_PAST', meanwhile], ['ENGLISH_PAST', yesterday]]
