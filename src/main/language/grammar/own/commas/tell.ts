import {
  ADVERB, ARTICLE, BARE, COORDINATE, DECLINED, NUMBER, PRONOUN, among, is, oneOf, small, type Sentence,
} from '../sentence'

// Where the comma stands that parts a clause from what is in front of it.

export const BEHIND = 'Hier endet der Nebensatz: Dahinter steht ein Komma.'
export const BETWEEN = 'Zwischen zwei Sätzen steht ein Komma.'
export const BEFORE_INFINITIVE = 'Vor dieser Infinitivgruppe steht ein Komma.'
export const BEHIND_INFINITIVE = 'Hinter der Infinitivgruppe steht ein Komma.'
export const beforeWord = (word: string): string => `Vor „${word}“ steht hier ein Komma.`

/** Words that a clause with its verb in the second place can begin with. */
export const SUBJECT = among('ich du er sie es wir ihr man das jemand niemand alle keiner jeder')

/** Belongs to the clause behind it: the comma stands in front of both. */
const WITH_HEAD = among(`
  auch selbst sogar nur besonders insbesondere ohne statt anstatt außer als kurz noch lange lang gleich unmittelbar wie je zumal aber
  doch denn jedoch bloß allein geschweige bis und oder sondern vorausgesetzt nämlich vielleicht umso kaum ausgenommen`)
/** May stand in front of the head with or without the comma between; at the start of a sentence they need none. */
const BESIDE_HEAD = among(`
  erst immer gerade schon bereits nicht dann jedesmal mal eben stets überall dort da sofort bald etwa na ach ja nein tja o oh so was
  nun also weder noch`)
const SPANS = /^(?:Sekunden?|Minuten?|(?:Viertel|Halb)?[Ss]tunden?|Tage?|Nächte|Nacht|Wochen?|Monate?|(?:Viertel|Halb)?[Jj]ahre?|Jahrzehnte?|Jahrhunderte?|Augenblicke?|Momente?|Weile|Zeit)$/

/** Where the comma in front of a clause's head belongs; -1 where none is needed. */
export function placeOf(s: Sentence, head: number): number {
  const from = s.from[head]
  const before = head - 1
  const that = /^da[sß]/.test(s.low[head])
  const after = oneOf(s, head, 'bevor nachdem ehe')
  // "Er wartet darauf, dass", "Es dauerte lange, bis er kam", but "lange bevor er kam"
  if (that && s.low[before] === 'auf' || !after && oneOf(s, before, 'lang lange')) return before > from ? head : -1
  // "Sag mir, von wem das ist.", "Ich weiß, für was er spart."
  const asked = oneOf(s, head, 'wem wen') && oneOf(s, before, 'mit von zu für an auf aus bei durch gegen in nach über um unter vor ohne')
  const first = asked || s.low[head] === 'was' && s.low[before] === 'für' || that && s.low[before] === 'so' ? before
    : s.low[before] === 'allem' && s.low[head - 2] === 'vor' ? head - 2 : 0
  if (first) return first > from && !COORDINATE.test(s.low[first - 1]) ? first : -1
  // "…, einen Monat nachdem sie kam"
  if (after && SPANS.test(s.tokens[before].text) && onlyMeasures(s, from, before)) return -1
  let start = head
  while (start > from && (WITH_HEAD.test(s.low[start - 1]) || BESIDE_HEAD.test(s.low[start - 1]))) start--
  if (start === from || COORDINATE.test(s.low[start - 1])) return -1
  let own = head
  while (own > start && WITH_HEAD.test(s.low[own - 1]) && !COORDINATE.test(s.low[own - 1])) own--
  return COORDINATE.test(s.low[own - 1]) ? -1 : own
}

function onlyMeasures(s: Sentence, from: number, to: number): boolean {
  for (let at = from; at < to; at++) {
    if (at > from && !small(s, at) || !is(s, at, ARTICLE | NUMBER | DECLINED | BARE | ADVERB | PRONOUN)) return false
  }
  return true
}
