import { mark, rules, type Rule } from '../reading/marks'
import { phraseFrom, verbless } from '../reading/phrases'
import { table } from '../reading/tables'
import { AUXILIARY, back, ends, is, isEdge, isNoun, isSmall, may, opens, SUBJECTS, tagged, type Word } from '../reading/words'

// The past form, the participle and the one taken for the other: "I seen him", "it was stole", "he goed", "laying in bed".

const rested = table('Who rests lies; “lay” is for what is put down.', `
  to|MODAL|n't|not [lay] down STOP|and|for|on|beside|next|with > lie
  BE|be [laying] open|around|there|against|across|awake|face|there > lying
  BE|be laying? [laying] dead|awake|asleep|flat|still|face|unconscious|beside|next|there|motionless|in|on|under|down > lying
  SUBJECT|NNP [laid] on|in|under|beside|next|awake|there THE? NN|to? STOP|and|all|for|with|until > lay
  START THE NN [laid] on|in|under|beside THE NN STOP|and > lay
`)

/** "laying on the bed" */
const lying: Rule = ({ words }, at) => {
  const [before, verb, next] = [words[at - 1], words[at], words[at + 1]]
  if (verb.low !== 'laying' || verb.spoken) return
  if (!is(before, "was were is are been am 'm 're just still found saw him her them")) return
  if (!is(next, 'on in down there awake under beside next around across face flat still motionless here asleep at behind near')) return
  if (/^(?:DT|PRP\$|NN)/.test(next.low === 'down' ? words[at + 2].tag : '')) return
  return mark(at, at, 'lying', 'Who rests is “lying”; “laying” takes an object.')
}

const participles = table('Here the verb stands in its participle.', `
  been [tore|stole|wrote|ate|gave|took|drove|shook|chose|froze|spoke|threw|wore|forgot|hid|broke] > torn|stolen|written|eaten|given|taken|driven|shaken|chosen|frozen|spoken|thrown|worn|forgotten|hidden|broken
  had|have|has|'ve not|never|always|already|almost|completely|n't|nearly? [forgot] > forgotten
`)

const alone = table('Without “have” stands the simple past.', `
  yesterday|night|, i|he|she|we|they [seen|done] > saw|did
  !had|have|has|'ve SUBJECT [rung|sung|begun|swum|stunk] > rang|sang|began|swam|stank
`)

/** Forms that follow a rule where the verb follows none. */
const formed = table('This verb follows no rule: “%”.', `
  [teached|catched|buyed|bringed|thinked|fighted|writed|speaked|runned|goed|eated|drinked|sleeped|feeled|keeped|leaved|maked|taked|gived|knowed|growed|throwed|drawed|breaked|choosed|falled|finded] > taught|caught|bought|brought|thought|fought|wrote|spoke|ran|went|ate|drank|slept|felt|kept|left|made|took|gave|knew|grew|threw|drew|broke|chose|fell|found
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
  const [before, verb] = [words[at - 1], words[at]]
  if (!doneOnly(verb) || is(words[at + 1], 'by as for to') && before.low === 'and' || verb.spoken || !isSmall(verb)) return
  const form = verb.low === 'been' ? 'was' : line.form(verb, 'VBD', 'VBN')
  if (form === verb.low) return
  const says = 'A participle needs “have” or “be” in front of it.'
  if (before.low === 'who' && isEdge(words[at - 2])) return mark(at, at, form, says)
  if (before.low === 'never' && is(words[at - 2], SUBJECTS) && opens(words[at - 3])) return mark(at, at, form, says)
  if (is(before, SUBJECTS)) {
    if (!opens(words[at - 2])) return
    if (is(words[at - 2], 'than as had has have were was is are that')) return
    return mark(at, at, form, says)
  }
  if (is(verb, 'rung swum begun sung shrunk sunk')
    && isNoun(before)
    && isEdge(words[phraseFrom(words, at - 1) - 1])
    && !ends(words[at + 1])
    && verbless(words, at)) return mark(at, at, form, says)
  if (before.low !== 'and') return
  const place = back(words, at - 2, '. ; : ! ? “ ” "')
  const clause = words.slice(place + 1, at - 1)
  if (!clause.some(({ tag }) => tag === 'VBD')) return
  if (clause.some(word => is(word, AUXILIARY) || tagged(word, 'VBN VBG MD') || is(word, 'having been being ,'))) return
  return mark(at, at, form, says)
}

export const PARTICIPLES = rules(
  ['LIE_LAY', rested, lying],
  ['ENGLISH_PARTICIPLE', participles, alone],
  ['ENGLISH_FORMS', formed],
  ['ENGLISH_PAST', participleAlone],
)
