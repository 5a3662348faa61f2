import type { Finding } from '../../../../../common/records'
import type { Dictionary, Speaker } from '../../../types'
import { TRADES } from '../callings'
import { inTurn, mark, type Rule } from '../marks'
import { knows } from '../readings'
import { COORDINATE, NUMBER, is, opens, type Sentence } from '../sentence'
import { afterClause, behindAnd, behindClause, secondOfPronoun, secondVerb, subordinate } from './clauses'
import { inflected } from './forms'
import { areYou, doneByYou, mainClause, onceUpon, thatIs } from './nouns'
import { pronoun } from './pronouns'
import type { Claim, Claims } from './tell'

export { inflected } from './forms'

// Whether the verb stands in the person and number of its subject.

const CLAIMS: readonly Claims[] = [
  pronoun,            // "Du ist zu spät."
  doneByYou,          // "Wo bist meine Tasche?"
  onceUpon,           // "Es waren einmal eine Prinzessin."
  areYou,             // "Wo seid meine Schuhe?"
  thatIs,             // "Das sind nicht mein Problem."
  mainClause,         // "Die Farbe der Häuser sind schön."
  subordinate,        // "weil meine Eltern kommt"
  behindClause,       // "Die Nachricht, dass der Krieg vorbei war, verbreiteten sich schnell."
  secondVerb,         // "Die Männer tranken Schnaps und erzählte sich Witze."
  secondOfPronoun,    // "Sie stand auf und gingen zum Fenster."
  behindAnd,          // "Der Wind wehte und die Fenster klapperte."
  afterClause,        // "Als der Regen aufhörte, war die Straßen nass."
]

/** Whether the form is right nevertheless: spoken, old, or for a subject that takes it. */
function allowed(s: Sentence, { verb, wanted, subject }: Claim, dict: Dictionary): boolean {
  const { text } = s.tokens[verb]
  const next = s.tokens[verb + 1]?.text ?? ''
  // "hätt' er", "könnt er", "soll"
  if (/^['’‘´`]/.test(next)) return true
  if (/^(?:soll|woll|könn|müss|müß|dürf|möch|hät|wär|wüss|brauch)t?$/.test(text) && wanted.includes('SIN') && !(text === 'soll' && wanted === '2:SIN')) return true
  // "Eure Majestät belieben zu scherzen."
  if (wanted === '3:SIN' && /(?:Majestät|Exzellenz|Hoheit|Gnaden|Durchlaucht|Eminenz|Heiligkeit|[Gg]nädige (?:Herr|Frau))$/.test(subject)) return true
  // "Die Fischer hat angerufen."
  if (wanted === '3:PLU' && /^die \p{L}+$/iu.test(subject) && TRADES.test(subject.slice(4))) return true
  // "Komm, seid keine Frösche!"
  if (text.toLowerCase() === 'seid' && (opens(s, verb) || COORDINATE.test(s.low[verb - 1]))) return true
  // "sagt ich": a poet's "sagte"
  if (wanted === '1:SIN' && text.endsWith('t') && s.low[verb + 1] === 'ich' && knows(dict, `${text}e`, /:PRT/)) return true
  // "du maßt": behind such a stem both persons end alike.
  if (wanted === '2:SIN' && /[sxzß]t$/.test(text) && text !== 'ist') return true
  // "Sein Besitz waren zwei Koffer."
  return wanted === '3:SIN' && /^(?:sind|waren)$/.test(text) && is(s, verb + 1, NUMBER)
}

const RULES = CLAIMS.map((claims): Rule => (s, at, { dict, synth }) => {
  const told = claims(s, at)
  if (!told || allowed(s, told, dict)) return null
  const { text } = s.tokens[told.verb]
  const forms = inflected(s.tokens[told.verb], told.wanted, synth)
  return forms.includes(text) ? null : mark(told.verb, told.verb, forms, `Zu „${told.subject}“ gehört eine andere Form als „${text}“.`)
})

export const subjects = (s: Sentence, speaker: Speaker): Finding[] => inTurn('PERSON_VERB', RULES, s, speaker)
