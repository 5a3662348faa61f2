/*
 * Finds verbs whose past tense and participle have been mixed up, and proposes the other form.
 * Fixed phrases are rows in tables, while cases that depend on the wider sentence are functions
 * that get the line and a place in it and look at the words around that place. A function ends
 * with a mark for the words to replace, or with nothing as soon as one test fails, so its tests
 * run from the word itself outwards. Tables and functions that treat the same mistake are joined
 * under one name at the end.
 */
import { mark, rules, type Rule } from '../reading/marks'
import { phraseFrom, verbless } from '../reading/phrases'
import { table } from '../reading/tables'
import { AUXILIARY, back, ends, has, is, isDeterminer, isEdge, isNoun, isSmall, may, opens, set, SUBJECTS, tagged, type Word } from '../reading/words'

// The past form, the participle and the one taken for the other: "I seen him", "it was stole", "he goed", "laying in bed".

/** "He laid on the bed and slept." */
const rested = table('Who rests lies; “lay” is for what is put down.', `
  to|MODAL|n't|not [lay] down STOP|and|for|on|beside|next|with > lie
  BE|be [laying] open|around|there|against|across|awake|face|there > lying
  BE|be laying? [laying] dead|awake|asleep|flat|still|face|unconscious|beside|next|there|motionless|in|on|under|down > lying
  SUBJECT|NNP [laid] on|in|under|beside|next|awake|there THE? NN|to? STOP|and|all|for|with|until > lay
  START THE NN [laid] on|in|under|beside THE NN STOP|and > lay
`)

/** How and where somebody lies. */
const PLACES = set(`
  on in down there awake under beside next around across face flat still motionless here asleep at behind near`)
/** "He was laying on the bed." */
const lying: Rule = ({ words }, at) => {
  const before = words[at - 1], verb = words[at], next = words[at + 1], after = words[at + 2]
  // The word behind decides first: “laying bricks” ends here, since “bricks” is no place.
  if (verb.low !== 'laying' || verb.spoken || !is(next, PLACES)) return
  // Only these words in front show that somebody rests: a form of “be”, “just” or “still” after
  // it, or a person who is found or seen, as in “saw him laying on the floor”.
  if (!is(before, "was were is are been am 'm 're just still found saw him her them")) return
  // "laying down the law"
  if (next.low === 'down' && (isDeterminer(after) || isNoun(after))) return
  return mark(at, at, 'lying', 'Who rests is “lying”; “laying” takes an object.')
}

/** "It had been stole." */
const participles = table('Here the verb stands in its participle.', `
  been [tore|stole|wrote|ate|gave|took|drove|shook|chose|froze|spoke|threw|wore|forgot|hid|broke] > torn|stolen|written|eaten|given|taken|driven|shaken|chosen|frozen|spoken|thrown|worn|forgotten|hidden|broken
  had|have|has|'ve not|never|always|already|almost|completely|n't|nearly? [forgot] > forgotten
`)

/** "Yesterday I seen him." */
const alone = table('Without “have” stands the simple past.', `
  yesterday|night|, i|he|she|we|they [seen|done] > saw|did
  !had|have|has|'ve SUBJECT [rung|sung|begun|swum|stunk] > rang|sang|began|swam|stank
`)

/** Forms that follow a rule where the verb follows none. */
const formed = table('This verb follows no rule: “%”.', `
  [teached|catched|buyed|bringed|thinked|fighted|writed|speaked|runned|goed|eated|drinked|sleeped|feeled|keeped|leaved|maked|taked|gived|knowed|growed|throwed|drawed|breaked|choosed|falled|finded] > taught|caught|bought|brought|thought|fought|wrote|spoke|ran|went|ate|drank|slept|felt|kept|left|made|took|gave|knew|grew|threw|drew|broke|chose|fell|found
  [brang|brung|comed|teached] > brought|brought|came|taught
  [creeped] into|out|up|through|along|closer|to|. > crept
  [fastly] > fast
  [been knowing] > known
  [getted|heared|hitted|hurted|putted|cutted|costed|readed|rided|selled|sended|sitted|standed|stealed|swimmed|telled|understanded|waked|weared|winned|losed|meeted|sayed|beated|builded|feeded|flied|forgetted|hided|holded|lended|rised|shaked|shutted|spended|sweared|blowed|sweeped|weeped|dealed|splitted] !from|off|to > got|heard|hit|hurt|put|cut|cost|read|rode|sold|sent|sat|stood|stole|swam|told|understood|woke|wore|won|lost|met|said|beat|built|fed|flew|forgot|hid|held|lent|rose|shook|shut|spent|swore|blew|swept|wept|dealt|split
`)

/** A participle that is no past form: "seen", "begun". */
const doneOnly = (word: Word): boolean => may(word, 'VBN') && !may(word, 'VBD VB JJ NN')
  || is(word, 'seen done gone begun drunk sung eaten taken written given known broken fallen driven been')

/** "I seen him", "he opened it and begun to read" */
const participleAlone: Rule = (line, at) => {
  const { words } = line
  const outer = words[at - 2], before = words[at - 1], verb = words[at], next = words[at + 1]
  // Asks the verb itself before its neighbours, since most words of a line fail here.
  if (!doneOnly(verb) || verb.spoken || !isSmall(verb)) return
  // “Been” gets its past by hand; for the others line.form is asked, so “seen” gives “saw”.
  const form = verb.low === 'been' ? 'was' : line.form(verb, 'VBD', 'VBN')
  // Without this a verb whose two forms look alike would be marked and replaced by itself.
  if (form === verb.low) return
  // Every branch below that accepts returns this same mark, which covers the verb alone and leaves
  // its subject as it is.
  const right = () => mark(at, at, form, 'A participle needs “have” or “be” in front of it.')
  // Only a “who” at the edge counts, as in “Who seen him?”. In “the man who seen him” the word in
  // front is “man”, so this test does not hold.
  if (before.low === 'who' && isEdge(outer)) return right()
  if (before.low === 'never' && is(outer, SUBJECTS) && opens(words[at - 3])) return right()
  if (is(before, SUBJECTS)) return opens(outer) && !is(outer, 'than as had has have were was is are that') ? right() : null
  // "The bell rung at ten."
  if (is(verb, 'rung swum begun sung shrunk sunk')
    && isNoun(before)
    && isEdge(words[phraseFrom(words, at - 1) - 1])
    && !ends(next)
    && verbless(words, at)) return right()
  // "He opened it and begun to read."
  if (before.low !== 'and' || is(next, 'by as for to')) return
  // Cuts out what lies between the last sentence mark and “and”. For “He opened it and begun to
  // read” that is “He opened it”; the end at - 1 is exclusive and so drops “and” itself.
  const clause = words.slice(back(words, at - 2, '. ; : ! ? “ ” "') + 1, at - 1)
  if (!clause.some(({ tag }) => tag === 'VBD')) return
  // A helper reaches across “and”: “He had opened it and begun to read” is right, so one helper
  // anywhere in the clause is enough to stop.
  if (has(clause, AUXILIARY) || has(clause, 'having been being ,')) return
  // Even with a past verb in the clause, another participle, an “ing” form or a modal could be
  // what the verb is joined to, so these give null.
  return clause.some(word => tagged(word, 'VBN VBG MD')) ? null : right()
}

export const PARTICIPLES = rules(
  ['LIE_LAY', rested, lying],
  ['ENGLISH_PARTICIPLE', participles, alone],
  ['ENGLISH_FORMS', formed],
  ['ENGLISH_PAST', participleAlone],
)
