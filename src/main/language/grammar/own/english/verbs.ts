/*
 * Checks the form of a verb against the word that governs it: a modal, “do”, “have”, “be”, “to”, a
 * preposition, or another verb. A rule takes the word at its place as the governor, steps over
 * adverbs and an inverted subject to reach the verb, and compares the verb's possible tags with
 * the form required there. Many early returns cover sentences in which the two words merely stand
 * side by side and belong to different clauses. A second group compares tenses across a clause or
 * with a stated time. Rules return a mark with one or more replacements and share only constant
 * word lists.
 */
import { AUXILIARY, beforeAdverbs, phraseFrom, SUBJECTS, verbless } from './clause'
import { FIRST, type Line } from './line'
import { learned, mark, type Rule } from './marks'
import { back, ends, has, is, isDeterminer, isEdge, isFiniteVerb, isNoun, isPlainVerb, isSmall, isVerb, may, opens, set, tagged, type Word } from './words'

// The form a verb has behind another one, behind "to" and behind a preposition.

const MODAL = set("can could will would shall should may might must ca wo sha 'll cannot")
/** Skips "not" and adverbs from a place on. */
function pastAdverbs(words: Word[], at: number): number {
  // Returns the first place, from the given one on, that holds no adverb; if there is none to
  // skip, that is the given place itself. Listed words are skipped whatever their tag, others only
  // when they can hardly be anything but an adverb. “There” is never skipped, since it can be a
  // subject.
  let place = at
  while (words[place].low !== 'there' && is(words[place], "all both not n't ever never also always just only really still even already probably") || words[place].tag === 'RB' && words[place].low !== 'there' && !may(words[place], 'JJ NN IN VB VBD VBN')) place++
  return place
}

/** A past form that is neither the plain form nor the participle: "went", "ate". */
const pastOnly = (word: Word): boolean => may(word, 'VBD') && !may(word, 'VB VBN NN JJ') && word.low !== "'d"
/** A form that cannot be the plain one. */
const bent = (word: Word): boolean => may(word, 'VBD VBZ VBN') && !may(word, 'VB')

/**
 * The last argument names the form the word has now: a pure past such as “went” is passed as VBD,
 * anything else as VB. Forms of “be” are answered directly.
 */
const plainOf = (line: Line, word: Word): string => is(word, 'is was were are am been')
  ? 'be'
  : line.form(word, 'VB', pastOnly(word) ? 'VBD' : 'VB')

/** "He can goes", "she will went", "you should done" */
const modal: Rule = (line, at) => {
  const { words } = line
  const [before, word] = [words[at - 1], words[at]]
  if (!is(word, MODAL) || isNoun(word)) return
  // “Will”, “might” and “can” are nouns as well: “his will”, “free will”, “the can”.
  if ((tagged(before, 'PRP$ POS') || is(before, 'the a my your his its our their own free at divine'))
    && is(word, 'will might can')) return
  // A word not tagged as a modal is still believed to be one right behind a pronoun, a name, “who”
  // or “there”.
  if (word.tag !== 'MD' && !tagged(before, 'PRP NNP WP EX')) return
  let place = pastAdverbs(words, at + 1)
  // In a question the subject stands behind the modal. For “Can he went home” the first stop is
  // “he”, and one more step leads to “went”. If a subject stands before the modal already, a
  // pronoun behind it is not taken for one.
  const asked = is(words[place], 'i he she it we you they') && !is(before, SUBJECTS) && !isNoun(before)
  if (asked) place = pastAdverbs(words, place + 1)
  const verb = words[place]
  if (!bent(verb) || !isSmall(verb) || verb.low.startsWith("'")) return
  if (place === at + 1 && !verb.space && !word.low.startsWith("'")) return
  // "He must needs go", "Would I had never come", "his coerced will was"
  if (verb.low === 'needs' || asked && verb.low === 'had' || is(word, 'will might') && tagged(before, 'JJ VBN')) return
  // "He did what he could found": what a relative clause ends on.
  if (verb.tag === 'NNS' && (!may(verb, 'VBZ') || !is(before, SUBJECTS) && !isNoun(before))) return
  // The modal can close a clause while the next verb belongs to the outer one: “all that he could
  // was too little”. A word such as “what” or “all” shortly before the modal hints at that.
  if (is(verb, 'is was are were has had made meant went came')
    && has(words.slice(at - 6, at), 'what whatever all as everything where than best who')) return
  if (may(verb, 'NNS') && asked) return
  const says = `Behind “${word.text === 'ca' || word.text === 'wo' ? `${word.text}n’t` : word.text}” the verb stands in its plain form.`
  // Two repairs are possible here, and the likelier one comes first. “Should done” can only be a
  // participle, so “have done” leads and “do” follows; “could walked” may be a plain past, so
  // “walk” leads and “have walked” follows.
  if (may(verb, 'VBN')
    && !may(verb, 'VBZ')
    && is(word, 'could should would must might may')) {
    return mark(place, place, may(verb, 'VBD') ? [plainOf(line, verb), `have ${verb.low}`] : [`have ${verb.low}`, plainOf(line, verb)], says)
  }
  return mark(place, place, plainOf(line, verb), says)
}

/** "He didn't went", "does she likes", "did you saw" */
const done: Rule = (line, at) => {
  const { words } = line
  const [before, word] = [words[at - 1], words[at]]
  if (!is(word, 'do does did')) return
  // A denial is strong evidence that “do” serves another verb. Without it the rule needs the word
  // order of a question.
  const denied = is(words[at + 1], "n't not")
  let place = pastAdverbs(words, at + 1)
  const asked = is(words[place], 'i he she it we you they')
  // "as if whoever did it had been running"
  if (asked && is(before, 'who whoever whatever what that which') && is(words[place], 'it you')) return
  // "The one who did not had a knife."
  if (denied && is(before, 'who that which what')) return
  if (words[place].low === 'the' && words[place + 2].tag === 'NNS') return
  if (asked) {
    if (is(before, 'who that which')) return
    // An inverted pronoun counts only where a question or clause can begin, unless a denial makes
    // the case clear: “did you saw”.
    if (!tagged(before, 'EDGE WRB WP CC WDT , `` :') && !is(before, '" “ ‘ , EDGE') && !denied) return
    // A subject made of a determiner and a noun is accepted too, but only with a question mark in
    // the sentence. In “Did the man went there?” the place moves from “the” over two words to
    // “went”.
    place = pastAdverbs(words, place + 1)
  } else if (isDeterminer(words[place]) && (isEdge(before) || before.tag === 'WRB') && isNoun(words[place + 1]) && has(words, '?')) place += 2
  else if (!denied) return
  const verb = words[place]
  if (!bent(verb) || !isSmall(verb) || verb.low.startsWith("'") || verb.tag === 'NNS') return
  // With a noun as the subject the evidence is weaker, so the word must be tagged as a verb, and
  // the next one must not be able to be the plain verb that “do” waits for.
  if (!denied && !asked && (!isVerb(verb) || may(words[place + 1], 'VB'))) return
  // In quoted speech “don't got” and “don't” before a form in “s” pass as a way of talking.
  if (verb.spoken && word.low === 'do' && denied && (verb.low === 'got' || may(verb, 'VBZ'))) return
  if (verb.tag === 'NNS' && words[place + 1].tag === 'VB') return
  // Behind a denial, “is” or “was” may begin the outer clause: “what he did not was clear”. “Has”
  // is taken out of that exception, so “did not has” is still marked.
  if (denied && is(verb, 'is was were are has') && verb.low !== 'has' || words[place - 1].low === ',') return
  return mark(place, place, plainOf(line, verb), `Behind “${word.text}” the verb stands in its plain form.`)
}

/**
 * Words behind which “to” most likely opens an infinitive and is no preposition. After them the
 * rule below is content with weaker signs in the verb itself.
 */
const WANTING = set(`
  want wants wanted try tries tried trying need needs needed decide decides decided have has had having like likes liked love
  loves loved going able hope hopes hoped plan plans planned 'd wanting begin begins began start starts started ought used
  order refuse refused refuses agree agreed agrees happy ready learn learned time way chance how me him her us them you it
  where what started forgot forget promise promised`)
/** "want to went", "to goes", "to bought" */
const infinitive: Rule = (line, at) => {
  const { words } = line
  const [before, to, verb] = [words[at - 1], words[at], words[at + 1]]
  if (to.low !== 'to' || !verb.space || !isSmall(verb)) return
  // "The man we spoke to said nothing."
  if (words.slice(at - 4, at).some((word, no) => (is(word, SUBJECTS) || is(word, 'you it')) && tagged(words[at - 5 + no], 'NN NNS NNP NNPS WP WDT'))) return
  const says = 'Behind “to” the verb stands in its plain form.'
  const wanting = is(before, WANTING)
  // A form in “s” that cannot be a noun is wrong behind “to” whatever comes before it. One that
  // might be a plural noun needs a word of wanting in front. “Is” counts only behind forms of
  // “want” and “try”.
  if (may(verb, 'VBZ') && !may(verb, 'NNS VB NN') && !is(verb, 'is rights')
    || wanting
      && may(verb, 'VBZ')
      && !may(verb, 'VB NN')
      && verb.tag === 'VBZ'
      && (verb.low !== 'is' || /^(?:want|tr[iy])/.test(before.low))) {
    return mark(at + 1, at + 1, plainOf(line, verb), says)
  }
  // A pure past form is marked after nearly any word. “Did” and “saw” are spared behind verbs that
  // take “to” as a preposition: “the man she spoke to saw her”. After a word of wanting, a form
  // that is past and participle alike will do, unless a noun follows: “to finished goods”.
  if (pastOnly(verb)
      && !is(verb, 'was were had ground found')
      && !(is(verb, 'did saw')
        && /^(?:sp[eo]|talk|listen|belong|wr[io]t|sen[dt]|g[ai]v|led|refer|come|came|went|go)/.test(before.low))
      && !isVerb(words[at + 2])
    || wanting
      && bent(verb)
      && may(verb, 'VBD')
      && tagged(verb, 'VBD VBN')
      && !is(before, "'d has had it where what")
      && !isNoun(words[at + 2])) {
    return mark(at + 1, at + 1, plainOf(line, verb), says)
  }
  // What "to" leads to may be "finished goods", but no "finished the work".
  if (tagged(verb, 'VBD VBN')
    && bent(verb)
    && !tagged(words[at + 2], 'NN* JJ* CC* CD*')
    && words[at + 2].low !== 'being'
    && !ends(words[at + 2])
    && !is(verb, "is was were are had has did been 'd given ground")
    && !is(before, 'according due thanks relative prior subject similar compared as')) return mark(at + 1, at + 1, plainOf(line, verb), says)
  // Behind “easy” or “need” even a form in “ing” that is also a noun is marked.
  if (verb.tag === 'VBG'
    && is(before, 'easy hard difficult important impossible necessary need needs')) return mark(at + 1, at + 1, plainOf(line, verb), says)
  // This list is narrower than the one for wanting. “Used” is missing from it, because “used to
  // going” can be right, and so are “way” and “time”.
  if (verb.tag === 'VBG'
    && !may(verb, 'NN JJ')
    && is(before, 'want wants wanted try tries tried need needs needed decide decides decided hope hopes hoped plan plans planned going able refuse refused agree agreed promise promised ought ready')) {
    return mark(at + 1, at + 1, plainOf(line, verb), says)
  }
  return null
}

/** "have went", "had ate", "has finish" */
const perfect: Rule = (line, at) => {
  const { words } = line
  const [before, have] = [words[at - 1], words[at]]
  if (!is(have, "have has had having 've")) return
  let place = pastAdverbs(words, at + 1)
  // An inverted pronoun is stepped over only where a question can begin: “Have you went”, “where
  // has she went”.
  const asked = is(words[place], 'i he she it we you they') && (isEdge(before) || before.tag === 'WRB')
  if (asked) place = pastAdverbs(words, place + 1)
  const verb = words[place]
  // “Had rather” takes the plain form, so “had rather go” must not become a participle.
  if (!isSmall(verb) || !verb.space || is(verb, 'need forgot') || has(words.slice(at + 1, place), 'rather')) return
  if (verb.low === 'be' && words[at + 1].low === 'rather') return
  const says = `Behind “${have.text}” the verb stands in its participle.`
  const participle = () => line.form(verb, 'VBN', pastOnly(verb) ? 'VBD' : 'VB')
  // “Did” with a denial behind it starts a verb group of its own and does not depend on this
  // “have”.
  if (pastOnly(verb) && !is(verb, "was were had 'd") && (verb.low !== 'did' || !is(words[place + 1], "not n't"))) {
    // "The money she had went to him"
    const who = beforeAdverbs(words, at)
    // Looks at the word before a pronoun or name that is the subject. In “The money she had went
    // to him” the subject is “she” and the word before it “money”, so “she had” is a relative
    // clause and “went” belongs to the money. Without such a subject the index stays right before
    // “have”, and the two checks below cannot fire.
    const from = is(words[who], SUBJECTS) || words[who].tag === 'NNP' ? who - 1 : at - 1
    if (have.low === 'had' && isNoun(words[from]) && from < at - 1) return
    if (is(words[from], 'that all what everything which who nothing little much') && from < at - 1) return
    const form = participle()
    return form !== verb.low ? mark(place, place, form, says) : null
  }
  // “Had was” needs stronger proof than “has was”: a pronoun as the subject and no noun before it,
  // because “the car he had was old” is right.
  if (is(verb, 'was were')
    && (have.low !== 'had' || is(before, SUBJECTS) && !isNoun(words[at - 2]))
    && !ends(words[place + 1])
    && !has(words.slice(place - 9, place), 'what whatever all that who which everything nothing thing anything those')) {
    return mark(place, place, 'been', says)
  }
  // A plain verb with no other reading is marked anywhere behind “have”. In inverted order the
  // sentence must also hold a question mark, and “had” is left out, as “had he” may open a
  // condition.
  if (isPlainVerb(verb)
    && may(verb, 'VB')
    && !may(verb, 'VBN VBD NN JJ RB IN')
    && !verb.low.startsWith("'")
    && (!asked || have.low !== 'had' && has(words, '?'))
    && !is(verb, AUXILIARY)
    && verb.low !== 'be') {
    const form = participle()
    // Verbs whose participle looks like the plain form, such as “come”, give the same word and so
    // no mark.
    return form !== verb.low && have.low !== 'having' ? mark(place, place, form, says) : null
  }
  // These are nouns too: “they have plans” is close to “they have plan”. They count only between a
  // pronoun and the start of an object: “she has finish the work”.
  if (is(verb, 'visit study finish start watch change answer cook try plan love travel learn play help')
    && is(before, SUBJECTS)
    && tagged(words[place + 1], 'DT PRP PRP$ JJ NNP')) return mark(place, place, participle(), says)
  if (verb.low === 'be' && have.low !== 'having') return mark(place, place, 'been', says)
  return null
}

/**
 * Verbs of state. Behind “be” they lose the “be” and do not get an “ing”.
 */
const STATES = set('agree want like know need think believe understand love hate')
/** "He is go", "they are play", "I am agree" */
const being: Rule = (line, at) => {
  const { words } = line
  const [who, be] = [words[at - 1], words[at]]
  if (!is(be, "am is are was were be been 'm 're")) return
  const after = words[at + 1]
  // Plain forms whose participle looks different, found where a passive was meant: “it was build
  // in”.
  const built = /^(?:build|send|lend|spend|break|choose|write|take|give|make|steal|eat|speak|hide|lose|find|keep|teach|catch|sell|tell)$/
  // A preposition, a day or the final stop behind the verb shows the passive. Sentences in which
  // “be” links to a bare infinitive are spared: “what he did was write to her”, “the plan is build
  // in spring”.
  if ((isNoun(who) || tagged(who, 'PRP MD'))
    && (built.test(after.low) || after.low === 'broke' && who.tag !== 'PRP' && words[at + 2].low !== '.')
    && is(words[at + 2], 'in by from to into for at with today yesterday .')
    && !is(who, 'what all thing is best do')
    && !has(words.slice(0, at), 'what all thing way job task idea plan best do did goal aim duty choice option')) {
    // “Broke” is the one past form let through here, so its present form has to be named
    // differently from that of the others.
    return mark(at + 1, at + 1, line.form(after, 'VBN', after.low === 'broke' ? 'VBD' : 'VB'), `Behind “${be.text}” the verb stands in its participle.`)
  }
  // With a noun as the subject, only these past forms are marked, none of which is also its own
  // participle: “the letter was wrote” gives “written”.
  if (isNoun(who) && is(after, 'wrote took gave stole ate tore threw chose drew drove knew shook spoke froze')) {
    return mark(at + 1, at + 1, line.form(after, 'VBN', 'VBD'), `Behind “${be.text}” no past form can stand.`)
  }
  // From here on the subject must be a pronoun near the start of a clause. In the middle of one,
  // the pronoun may belong to a relative clause that “be” closes.
  if (!is(who, SUBJECTS) || !opens(words[at - 2]) && words[at - 2].tag !== 'RB') return
  const place = pastAdverbs(words, at + 1)
  const verb = words[place]
  if (!isSmall(verb) || !verb.space || is(be, 'be ben bee been')) return
  if (pastOnly(verb) && !is(verb, 'had beset broke')) {
    const form = line.form(verb, 'VBN', 'VBD')
    return mark(place, place, is(verb, 'went came') ? [plainOf(line, verb) + 'ing'] : [form], `Behind “${be.text}” no past form can stand.`)
  }
  // Words that are nouns as well count as verbs only with something behind them that fits a verb:
  // “they are play in the garden”. “Of” is left out, as it would follow a noun.
  const busy = is(verb, 'play work walk talk study dance travel sleep visit cook swim watch wait')
    && tagged(words[place + 1], 'DT PRP PRP$ TO IN RB')
    && words[place + 1].low !== 'of'
  if (!isPlainVerb(verb) && !busy) return
  if (!may(verb, 'VB') || may(verb, 'VBN VBD JJ RB IN') || is(verb, 'be do have beset')) return
  // A verb that is also a noun needs the same support from the next word, unless it is one of the
  // verbs of state.
  if (may(verb, 'NN') && !tagged(words[place + 1], 'DT PRP PRP$ TO IN RB') && !is(verb, STATES)) return
  if (is(verb, STATES)) {
    return place === at + 1
      ? mark(at, place, who.low === 'i' || is(be, "are were 're") ? verb.low : line.form(verb, 'VBZ'), `“${verb.text}” needs no “${be.text}”.`)
      : null
  }
  return mark(place, place, line.form(verb, 'VBG'), `Behind “${be.text}” the verb ends in “ing”.`)
}

/** "I going home", "they playing outside", "he very tired" */
const beless: Rule = ({ words }, at) => {
  const [before, who, next] = [words[at - 1], words[at], words[at + 1]]
  if (!is(who, 'i he she we they it')) return
  if (!is(before, 'EDGE and but because so when if that think know said says hope ,')) return
  if (who.spoken) return
  const place = pastAdverbs(words, at + 1)
  const verb = words[place]
  if (verb.tag !== 'VBG') return
  // A form in “ing” that is also a noun counts only at the start of the sentence, apart from
  // “going” and the two words for weather.
  if (may(verb, 'NN') && !is(verb, 'going raining snowing') && !isEdge(before)) return
  if (is(verb, 'being having seeing notwithstanding') || !isSmall(verb) || !next.space) return
  // "They having left, we went": what stands without a verb of its own leans on another.
  if (before.low === ',' || is(before, 'and but so that') && !verbless(words, place)) return
  // A comma further on, or a finite verb that is not itself opened by a pronoun, preposition or
  // question word, may be the main clause that the “ing” form leans on. Then no “be” is missing.
  for (let step = place + 1; words[step].low; step++) if (words[step].low === ',' || isFiniteVerb(words[step]) && !tagged(words[step - 1], 'IN WRB WP WDT PRP')) return
  const be = who.low === 'i' ? ['am', 'was'] : is(who, 'we they') ? ['are', 'were'] : ['is', 'was']
  return mark(at, at, be.map(be => `${who.text} ${be}`), 'Here a form of “be” is missing.')
}

/** Verbs with a second verb in "ing" behind them, and those with one behind "to". */
const DOING = set(`
  enjoy enjoys enjoyed enjoying avoid avoids avoided avoiding finish finishes finished suggest suggests suggested practise
  practice practiced admit admits admitted deny denied denies dislike dislikes disliked keep keeps kept imagine miss misses
  missed mind minded risk risked`)
/**
 * Verbs that take a second verb with “to”. The rule below uses these to put in a missing “to” or
 * to replace a wrong “ing”.
 */
const TODO = set(`
  want wants wanted decide decides decided hope hopes hoped plan plans planned agree agrees agreed refuse refuses refused
  promise promises promised expect expects expected manage manages managed offer offers offered wish wishes wished pretend
  pretended pretends afford learn learned`)

/**
 * Settles whether the second of two verbs takes “ing” or “to”. “Enjoy to swim” becomes “enjoy
 * swimming”, and “would like visit Japan” becomes “would like to visit Japan”.
 */
const second: Rule = (line, at) => {
  const { words } = line
  const [before, verb, next] = [words[at - 1], words[at], words[at + 1]]
  if (!isVerb(verb) && !is(verb, DOING) && !is(verb, TODO) && verb.tag !== 'JJ') return
  // This block always returns, so a verb that takes “ing” never reaches the tests for “to” further
  // down.
  if (is(verb, DOING) && isVerb(verb)) {
    // The mark covers “to” and the verb, so that “to swim” is replaced by “swimming” as a whole.
    // The verbs named here are held back because “to” may show a purpose or follow them rightly.
    if (verb.tag !== 'VBN'
      && next.low === 'to'
      && words[at + 2].tag === 'VB'
      && !is(verb, 'keep keeps kept admit admitted admits practice practise practiced miss missed misses imagine finish finished finishes avoid avoids avoided risk risked')) {
      return mark(at + 1, at + 2, line.form(words[at + 2], 'VBG'), `Behind “${verb.text}” the verb ends in “ing”.`)
    }
    if (next.low === 'to' && words[at + 2].tag === 'VB' && /^(?:avoid|finish)/.test(verb.low) && verb.tag !== 'VBN') {
      return mark(at + 1, at + 2, line.form(words[at + 2], 'VBG'), `Behind “${verb.text}” the verb ends in “ing”.`)
    }
    if (isPlainVerb(next)
      && may(next, 'VB')
      && !may(next, 'NN JJ RB IN')
      && /^(?:enjoy|avoid|finish|dislike|keep|kept)/.test(verb.low)) {
      return mark(at + 1, at + 1, line.form(next, 'VBG'), `Behind “${verb.text}” the verb ends in “ing”.`)
    }
    return null
  }
  // "would like visit Japan", "is likely buy it"
  const liking = is(verb, 'like love prefer') && is(before, "would 'd") || is(verb, 'prefer prefers')
  // “Going” counts only behind a form of “be” and not in “going home”. A modal shortly before may
  // govern the next verb and so clears it.
  const likely = (is(verb, 'likely able willing unable')
    || verb.low === 'going' && is(before, "'m 're am is are was were") && !is(next, 'home fishing'))
    && may(next, 'VB')
    && !may(next, 'JJ RB IN')
    && !words.slice(at - 3, at).some(({ tag }) => tag === 'MD')
  // A word that may also be a noun passes only by the last way, when an object follows. In “would
  // like visit Japan” the name behind “visit” shows that it is a verb.
  if (liking && isVerb(next) && may(next, 'VB') && !may(next, 'VBD VBN')
    || likely && isPlainVerb(next)
    || liking
      && may(next, 'VB')
      && isSmall(next)
      && tagged(words[at + 2], 'DT PRP PRP$ NNP')
      && !may(next, 'IN DT JJ')) {
    return mark(at + 1, at + 1, `to ${next.low}`, `Behind “${verb.text}” the verb stands with “to”.`)
  }
  if (!is(verb, TODO) || !isVerb(verb) || !isSmall(next)) return
  // “Decided going” becomes “decided to go” only if no noun and no finite verb follows soon, as
  // the “ing” form could otherwise describe a noun or be the subject of a new clause.
  if (next.tag === 'VBG'
    && !may(next, 'NN JJ')
    && !isNoun(words[at + 2])
    && !words.slice(at + 2, at + 9).some(isFiniteVerb)
    && is(verb, 'afford want wants wanted decide decides decided hope hopes hoped agree agrees agreed refuse refuses refused promise promises promised manage manages managed expect expects expected pretend pretended')) {
    return mark(at + 1, at + 1, `to ${line.form(next, 'VB')}`, `Behind “${verb.text}” the verb stands with “to”.`)
  }
  // The plain verb must have no other reading and must not end the sentence. An auxiliary is
  // spared too, since it may start a clause: “we hope do” is no clear case.
  if (isPlainVerb(next)
    && may(next, 'VB')
    && !may(next, 'NN JJ RB IN VBD')
    && !is(next, AUXILIARY)
    && !opens(before)
    && !ends(next)) {
    return mark(at + 1, at + 1, `to ${next.low}`, `Behind “${verb.text}” the verb stands with “to”.`)
  }
  return null
}

/**
 * Prepositions that call for “ing” by themselves. “To”, “in” and “at” do so only behind certain
 * words, which the rule below checks one by one.
 */
const BEFORE = set('of without by after before about for from')
/** "without say a word", "for buy food", "interested in learn" */
const gerund: Rule = (line, at) => {
  const { words } = line
  const [before, preposition, verb, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  const be = is(words[at - 2], "not n't") ? at - 3 : at - 2
  // Here “to” is a preposition: “look forward to”, “addicted to”, “used to”. Behind “is used” it
  // may also show a purpose, as in “it is used to cut bread”, so a pronoun as the subject and a
  // verb of daily life are asked for.
  const used = preposition.low === 'to'
    && (before.low === 'forward' && /^look/.test(words[at - 2].low)
      || is(before, 'accustomed addicted devoted objected')
      || before.low === 'used'
        && (is(words[be], "am 'm get gets getting got")
          || is(words[be], "is are was were 's 're")
            && is(words[be - 1], SUBJECTS)
            && is(verb, 'get wake live work see hear have be go eat sleep do wait speak drive think')))
  if (!(is(preposition, BEFORE)
    || used
    || preposition.low === 'in' && is(before, 'interested succeed succeeded succeeds difficulty trouble experience')
    || preposition.low === 'at' && before.low === 'good')) return
  // Behind “good at” these are accepted although they are nouns too, as a skill is meant: “good at
  // swim”.
  const good = before.low === 'good' && is(verb, 'swim cook draw paint run dance sing drive write speak play ski')
  if (!isPlainVerb(verb)
    && !good
    && !is(verb, 'buy get see go eat make take find learn give know say meet become choose speak')) return
  if (!may(verb, 'VB') || may(verb, 'JJ RB IN DT VBD') || is(before, 'none ever never')) return
  // In “for say ten minutes” the word “say” is an aside and governs nothing.
  if (verb.low === 'say' && next.tag === 'CD') return
  if (!isSmall(verb)) return
  if (is(verb, AUXILIARY) && !is(verb, 'do have')) return
  if (preposition.low === 'before' && words.slice(at - 4, at).some(({ tag }) => tag === 'MD')) return
  if (verb.low === 'be' && preposition.low === 'for') return
  if (verb.low === 'want' && next.low === 'of') return
  if (preposition.low === 'by' && before.low === 'and') return
  // A word that is a noun as well is normal behind a preposition: “without help”. So “of”,
  // “without” and “from” need a pronoun behind the word as proof of a verb: “without help him”.
  // The others, by the next line, take a determiner as well.
  if (may(verb, 'NN') && is(preposition, 'of without from') && !tagged(next, 'PRP PRP$')) return
  if (may(verb, 'NN') && !good && !tagged(next, 'DT PRP PRP$')) return
  if (is(next, '" “ ‘ (') || preposition.tag === 'RP' || is(before, 'how what kind sort')) return
  const doing = line.form(verb, 'VBG')
  // “For” with a verb can mean a purpose or a use, so both repairs are offered, and the mark takes
  // in the preposition because the first one replaces it: “for buy food” gives “to buy” and “for
  // buying”.
  return preposition.low === 'for'
    ? mark(at, at + 1, [`to ${verb.low}`, `for ${doing}`], 'Behind “for” no plain form of a verb can stand.')
    : mark(at + 1, at + 1, doing, `Behind “${preposition.text}” the verb ends in “ing”.`)
}

/** "let him to go", "made me to cry", "let him goes" */
const made: Rule = (line, at) => {
  const { words } = line
  const [before, verb, who] = [words[at - 1], words[at], words[at + 1]]
  // Only pure past forms are marked behind a verb of seeing or hearing. “Saw him beaten” is right,
  // so a form that is also a participle proves nothing.
  if (is(verb, 'see saw watched heard felt hear watch')
    && is(who, 'me him her us them')
    && pastOnly(words[at + 2])
    && !is(words[at + 2], 'was were had')) {
    return mark(at + 2, at + 2, plainOf(line, words[at + 2]), `Behind “${verb.text}” and its object the verb stands in its plain form.`)
  }
  // The same with an object of two words, which moves the verb one place on: “saw the man went”.
  if (is(verb, 'watched watch watching saw see')
    && isDeterminer(who)
    && words[at + 2].tag === 'NN'
    && pastOnly(words[at + 3])
    && !is(words[at + 3], 'was were had did')) {
    return mark(at + 3, at + 3, plainOf(line, words[at + 3]), `Behind “${verb.text}” and its object the verb stands in its plain form.`)
  }
  // A plural noun cannot be the subject of a form in “s”, so in “lets children goes” the form must
  // depend on “lets”.
  if (is(verb, 'make makes let lets help helps')
    && who.tag === 'NNS'
    && words[at + 2].tag === 'VBZ'
    && !may(words[at + 2], 'VB')
    && words[at + 2].low !== 'is') {
    return mark(at + 2, at + 2, plainOf(line, words[at + 2]), `Behind “${verb.text}” and its object the verb stands in its plain form.`)
  }
  if (!is(verb, 'let lets make makes made making letting') || !is(who, 'me him her us them you it')) return
  const [next, after] = [words[at + 2], words[at + 3]]
  // “Made me to cry” loses its “to”: the mark covers both words and puts back “cry”. “Made it to”
  // is spared, since there it can mean to arrive.
  if (next.low === 'to' && may(after, 'VB') && after.space && !(verb.low.startsWith('ma') && who.low === 'it')) {
    return mark(at + 2, at + 3, after.low, `Behind “${verb.text}” and its object the verb stands without “to”.`)
  }
  // A “had” in front is left alone, and so is any form that may be a participle, noun or
  // adjective, because “made him tired” is right.
  if (before.low !== 'had'
    && tagged(next, 'VBZ VBD')
    && bent(next)
    && !may(next, 'VBN NNS JJ')
    && !is(next, 'was were is amends')) {
    return mark(at + 2, at + 2, plainOf(line, next), `Behind “${verb.text}” and its object the verb stands in its plain form.`)
  }
  return null
}

/** "I want you come with me" */
const asking: Rule = ({ words }, at) => {
  const [verb, who, next, after] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (!is(verb, 'want wants wanted asked told allow allowed invited ordered forced expect expected taught advised begged')) return
  if (!is(who, 'me him her us them you') || verb.spoken) return
  // Behind a form of “be” the first verb is passive or in progress, and the pronoun may then start
  // a clause of its own.
  if (is(words[at - 1], "am is are was were been 'm 're") || !may(next, 'VB')) return
  // The third word must be a plain verb and nothing else. In “told her friend” it is a noun, and
  // “asked him put” could hide a past form.
  if (may(next, 'NN JJ RB VBD VBN IN') || !isSmall(next) || next.low === 'be') return
  if (is(after, '" “')) return
  return mark(at + 2, at + 2, `to ${next.low}`, `Behind “${verb.text}” and its object the verb stands with “to”.`)
}

/** "must to go", "can to see" */
const left: Rule = ({ words }, at) => {
  const [verb, to, next] = [words[at], words[at + 1], words[at + 2]]
  // Tested before the modals, because here the governor is “rather”, which is none.
  if (verb.low === 'rather' && is(words[at - 1], "would 'd") && to.low === 'to' && next.tag === 'VB') {
    return mark(at + 1, at + 2, next.low, 'Behind “would rather” the verb stands without “to”.')
  }
  // "The will to live had left him."
  if (!is(verb, MODAL) || verb.tag !== 'MD') return
  // “Will” and “might” are nouns too, so they need a pronoun in front; the other modals may also
  // follow a noun.
  if (is(verb, 'will might') && !is(words[at - 1], SUBJECTS)) return
  if (verb.low.startsWith("'") || to.low !== 'to' || next.tag !== 'VB') return
  if (words[at - 1].tag !== 'PRP' && !isNoun(words[at - 1])) return
  if (isNoun(words[at - 2])) return
  // Behind “did all she could to help” the modal closes its clause and “to help” gives the
  // purpose. Words such as “all”, “what” and “best” give this away.
  if (has(words.slice(at - 6, at), 'what whatever all as way everything best much things that')) return
  return mark(at + 1, at + 2, next.low, `Behind “${verb.text}” the verb stands without “to”.`)
}

const used: Rule = (line, at) => {
  const { words } = line
  const [before, use, to, verb] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (use.low === 'use'
    && to.low === 'to'
    && may(verb, 'VB')
    && is(before, SUBJECTS)
    && opens(words[at - 2])
    && !is(words[at - 2], 'that what which how where who')) return mark(at, at, 'used', 'What was so once “used to” be.')
  return null
}

const UNITS = set(`
  second seconds minute minutes hour hours day days night nights week weeks month months year years decade decades century
  centuries moment moments while`)
/** Whether a time that is over stands at a place, and where it ends. */
function over(words: Word[], at: number): number {
  // Answers with the index of the last word of the time, or 0. “Yesterday” gives its own place,
  // “yesterday morning” and “last night” the next one, “two days ago” the one two further on.
  const [one, two] = [words[at], words[at + 1]]
  if (one.low === 'yesterday' && !/^['’]/.test(two.low)) return is(two, 'morning evening afternoon night') ? at + 1 : at
  if (one.low === 'last'
    && is(two, 'night week month year summer winter spring autumn fall monday tuesday wednesday thursday friday saturday sunday weekend')
    && !is(words[at - 1], "the at her his my our their 's")) return at + 1
  // The first unit among the four words from here decides, and the search does not go on behind
  // it. In “two or three days ago” it is found at the fourth word, and “ago” must follow at once.
  for (let place = at; place < at + 4; place++) if (is(words[place], UNITS)) return words[place + 1].low === 'ago' && tagged(one, 'CD DT JJ') ? place + 1 : 0
  return 0
}

/** "Yesterday I go", "I have seen him yesterday" */
const past: Rule = (line, at) => {
  const { words } = line
  const end = over(words, at)
  if (!end || words[at].spoken) return
  // The message quotes the time from the sentence itself: “What happened two days ago stands in
  // the past tense.”
  const says = `What happened ${words.slice(at, end + 1).map(word => word.low).join(' ')} stands in the past tense.`
  const told = (place: number) => {
    const [who, verb] = [words[place], words[pastAdverbs(words, place + 1)]]
    if (!is(who, SUBJECTS) && who.low !== 'it') return
    if (!tagged(verb, 'VB VBP VBZ') || !may(verb, 'VBP VBZ') || may(verb, 'VBD')) return
    if (verb.low.startsWith("'") || !isSmall(verb)) return
    const where = pastAdverbs(words, place + 1)
    const form = verb.low === 'are' ? 'were' : is(verb, 'is am') ? 'was' : line.form(verb, 'VBD')
    if (is(verb, 'have has')
      && words[where + 1].tag === 'VBN'
      && may(words[where + 1], 'VBN')) {
      return mark(where, where + 1, words[where + 1].low === 'been' ? is(who, 'we they you') ? 'were' : 'was' : line.form(words[where + 1], 'VBD', 'VBN'), says)
    }
    if (is(verb, 'have has') && tagged(words[where + 1], 'VBN RB')) return
    if (form === verb.low) return
    if (/^(?:know|think|believe|remember|hear|guess|hope|say|understand|wonder|mean|see|suppose|feel)/.test(verb.low)) return
    return mark(where, where, form, says)
  }
  // The time opens the sentence, perhaps behind “and” or a comma, so the subject is expected
  // directly after it, past an optional comma.
  if (isEdge(words[at - 1])
    || is(words[at - 1], 'and but ,') && isEdge(words[at - 2])) return told(words[end + 1].low === ',' ? end + 2 : end + 1)
  // Behind the verb: nothing else may stand in the sentence that could hold the time.
  if (!ends(words[end + 1])) return
  // Goes back to the word or mark that bounds the clause. If that word is “who”, “since” or the
  // like, the time belongs to a dependent clause, and nothing is claimed about the tense.
  const start = back(words, at - 1, '. ; : ! ? , “ ” " ( ) that who which because when if and but what where how since from until than of as')
  if (is(words[start], 'who which what where how since from until than of as that')) return
  for (let place = start + 1; place < at; place++) {
    if (is(words[place], "have has 've")
      && !is(words[place - 2], AUXILIARY)
      && (is(words[place - 1], SUBJECTS)
        || words[place - 1].low === 'it')) {
      const verb = pastAdverbs(words, place + 1)
      if (verb === place + 1
        && words[verb].tag === 'VBN'
        && may(words[verb], 'VBN')
        && words.slice(verb + 1, at).every(word => !isVerb(word))) {
        return mark(place, verb, words[verb].low === 'been' ? is(words[place - 1], 'we they you') ? 'were' : 'was' : words[verb].low === 'had' ? 'had' : line.form(words[verb], 'VBD', 'VBN'), says)
      }
      return null
    }
  }
  // Exactly one verb or modal may stand in the clause, not counting one behind “to”. The index is
  // shifted by one because the slice begins behind the boundary, so this reads the word just
  // before each verb.
  if (words.slice(start + 1, at).filter((word, no) => (isVerb(word) || word.tag === 'MD') && words[start + no].low !== 'to').length !== 1) return
  return told(start + 1)
}

/** "laying on the bed" */
const lying: Rule = ({ words }, at) => {
  const [before, verb, next] = [words[at - 1], words[at], words[at + 1]]
  if (verb.low !== 'laying' || verb.spoken) return
  // Needs “be”, “saw him” or a similar word in front, so that somebody is described as resting.
  if (!is(before, "was were is are been am 'm 're just still found saw him her them")) return
  if (!is(next, 'on in down there awake under beside next around across face flat still motionless here asleep at behind near')) return
  // In “laying down the book” the object comes after “down”, and “laying” is right; so the word
  // behind “down” is looked at before judging.
  if (/^(?:DT|PRP\$|NN)/.test(next.low === 'down' ? words[at + 2].tag : '')) return
  return mark(at, at, 'lying', 'Who rests is “lying”; “laying” takes an object.')
}

/** A participle that is no past form: "seen", "begun". */
const doneOnly = (word: Word): boolean => may(word, 'VBN') && !may(word, 'VBD VB JJ NN')
  || is(word, 'seen done gone begun drunk sung eaten taken written given known broken fallen driven been')

/** "I seen him", "he opened it and begun to read" */
const bare: Rule = (line, at) => {
  const { words } = line
  const [before, verb] = [words[at - 1], words[at]]
  if (!doneOnly(verb) || is(words[at + 1], 'by as for to') && before.low === 'and' || verb.spoken || !isSmall(verb)) return
  // A participle that equals the simple past gives no error to show, and the next line drops it.
  const form = verb.low === 'been' ? 'was' : line.form(verb, 'VBD', 'VBN')
  if (form === verb.low) return
  const says = 'A participle needs “have” or “be” in front of it.'
  if (before.low === 'who' && isEdge(words[at - 2])) return mark(at, at, form, says)
  if (before.low === 'never' && is(words[at - 2], SUBJECTS) && opens(words[at - 3])) return mark(at, at, form, says)
  if (is(before, SUBJECTS)) {
    if (!opens(words[at - 2])) return
    // After “than”, “as” or an auxiliary, the helping verb may stand before the pronoun or be left
    // out: “had he seen”.
    if (is(words[at - 2], 'than as had has have were was is are that')) return
    return mark(at, at, form, says)
  }
  // With a noun as the subject the participle could describe that noun. So the noun phrase must
  // open the sentence, more words must follow, and no other verb may be there: “the bell rung at
  // noon”.
  if (is(verb, 'rung swum begun sung shrunk sunk')
    && isNoun(before)
    && isEdge(words[phraseFrom(words, at - 1) - 1])
    && !ends(words[at + 1])
    && verbless(words, at)) return mark(at, at, form, says)
  // The last case is a second verb behind “and”: “He opened the box and seen the gun.” The clause
  // before must have a past verb, and no auxiliary or other participle that the form could share.
  if (before.low !== 'and') return
  const place = back(words, at - 2, '. ; : ! ? “ ” "')
  const clause = words.slice(place + 1, at - 1)
  if (!clause.some(({ tag }) => tag === 'VBD')) return
  if (clause.some(word => is(word, AUXILIARY) || tagged(word, 'VBN VBG MD') || is(word, 'having been being ,'))) return
  return mark(at, at, form, says)
}

/** "She looked at him and smile" */
const joined: Rule = (line, at) => {
  const { words } = line
  const [and, verb, next] = [words[at], words[at + 1], words[at + 2]]
  // Forms in “s” are believed only from this list, since many others may be plural nouns behind
  // “and”. Plain forms are judged by their tags instead.
  const told = verb.tag === 'VBZ'
    && is(verb, 'says asks looks goes comes takes smiles nods sits stands walks runs turns opens closes laughs gives puts starts begins leaves tells')
  if (and.low !== 'and') return
  if (!told && (!isPlainVerb(verb) && may(verb, 'NN') || !may(verb, 'VBP'))) return
  if (may(verb, 'VBD VBN JJ RB') || verb.spoken || !isSmall(verb) || next.low === 'and') return
  if (next.tag === 'VBN') return
  // The walk back also stops at a comma or an earlier “and”, so that only the nearest clause
  // serves as proof.
  const place = back(words, at - 1, '. ; : ! ? “ ” " , and')
  const clause = words.slice(place + 1, at)
  // The subject, then its verb, and no other one.
  const main = clause.findIndex(({ tag }) => tag === 'VBD')
  // Covers both a clause without a past verb, where the index is -1, and one that begins with the
  // verb and so has no subject. “She looked at him” gives 1.
  if (main < 1) return
  // The words before the verb must form a plain subject, a pronoun or a determiner with adjectives
  // and nouns. Then nothing else can claim the second verb.
  if (!is(clause[0], 'i he she we they it nobody everybody everyone')
    && !(isDeterminer(clause[0]) && clause.slice(1, main).every(word => tagged(word, 'JJ NN NNS')))) return
  if (clause.some((word, no) => no !== main && (tagged(word, 'TO MD VB*') || word.low === 'to'))) return
  // A verb such as “put” may stand in the present here, and then it would prove nothing about the
  // past.
  if (may(clause[main], 'VBP')) return
  // Behind “let”, “made”, “saw” or “did” a plain second verb can be right: “she saw him stop and
  // smile”.
  if (is(clause[main], 'did had was were made let saw heard watched felt helped could would might should')) return
  const form = line.form(verb, 'VBD')
  if (form === verb.low || is(verb, 'have has be')) return
  return mark(at + 1, at + 1, form, 'What happened stands in the past tense, all of it.')
}

/** "When I opened the door, she is gone", "I want to go, but I couldn't" */
const mixed: Rule = (line, at) => {
  const { words } = line
  const [comma, who, verb] = [words[at], words[at + 1], words[at + 2]]
  if (comma.low !== ',' || comma.spoken) return
  const first = FIRST
  const says = 'What happened stands in the past tense, all of it.'
  const pastOf = (word: Word) => word.low === 'are' ? 'were' : is(word, 'is am') ? 'was' : line.form(word, 'VBD')
  if (is(words[first], 'when after before while')
    && is(words[first + 1], 'i he she we they it')
    && words[first + 2].tag === 'VBD'
    && !may(words[first + 2], 'VBP')
    && words.slice(first + 3, at).every(word => !isFiniteVerb(word))
    && is(who, 'i he she we they it')
    && tagged(verb, 'VBZ VBP')
    && !may(verb, 'VBD')
    && !verb.low.startsWith("'")
    && pastOf(verb) !== verb.low
    && !(/^ha/.test(verb.low) && words[at + 3].tag === 'VBN')
    && !is(verb, 'know knows think thinks guess suppose believe remember remembers mean hope seem seems')) return mark(at + 2, at + 2, pastOf(verb), says)
  if (who.low === 'but'
    && is(verb, SUBJECTS)
    && is(words[at + 3], 'could did was were had')
    && words[first].low === verb.low
    && is(words[first + 1], 'want wants try tries need needs hope hopes have has like')
    && words[first + 2].low === 'to') {
    return mark(first + 1, first + 1, pastOf(words[first + 1]), says)
  }
  return null
}

/**
 * Several rules share one id, so the id names a kind of mistake and not a single rule. “Past” is
 * the one rule wrapped before it is listed.
 */
export const VERBS: [string, Rule][] = [['ENGLISH_PAST', mixed],['ENGLISH_USED_TO', used], ['ENGLISH_PAST', bare], ['ENGLISH_PAST', joined],
 
  ['DID_PAST', done], ['ENGLISH_MODAL', modal], ['ENGLISH_MODAL', left], ['ENGLISH_INFINITIVE', infinitive], ['ENGLISH_PERFECT', perfect], ['ENGLISH_BE', being], ['ENGLISH_BE', beless],
  ['ENGLISH_SECOND_VERB', second], ['ENGLISH_GERUND', gerund], ['ENGLISH_MAKE', made], ['ENGLISH_MAKE', asking], ['ENGLISH_PAST', learned(past)], ['LIE_LAY', lying],
]
