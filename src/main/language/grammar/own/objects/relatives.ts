import { WITH_DATIVE, verbAround } from '../actions'
import { firstOf, mark, type Rule } from '../marks'
import { hasKind, phrase } from '../phrases'
import { tagFits } from '../readings'
import { ARTICLE, POSSESSIVE, among, large, oneOf, someAre, someOf, textAt, type Sentence } from '../sentence'
import { inDative } from './tell'

// The pronoun that heads a relative clause, in the wrong case for its verb: "die Frau, die er geholfen hatte".

/** "der Junge, den das Fahrrad gehörte" */
const belonging: Rule = (s, head) => {
  const verb = s.clauses.get(head)
  if (!verb || s.low[head] !== 'den' || textAt(s, head - 1) !== ',' || !tagFits(s.tokens[head - 2], /^SUB:\w+:SIN:MAS/)) return null
  if (!oneOf(s, verb, 'gehört gehörte gehörten gefiel gefielen gefällt schmeckte schmeckten')) return null
  const thing = phrase(s, head + 1)
  return thing?.det && thing.noun + 1 === verb && hasKind(thing.kinds, /^NOM/) ? mark(head, head, ['dem'], inDative(s.tokens[verb].text)) : null
}

const DONE_TO = among('sehen lieben treffen besuchen kennen suchen fragen heiraten küssen vermissen finden hassen retten einladen anrufen lesen kaufen')

/** "die Frau, die er geholfen hatte", "der Mann, dem ich gesehen habe" */
const doneByHim: Rule = (s, head) => {
  const verb = s.clauses.get(head)
  if (!verb || textAt(s, head - 1) !== ',' || !oneOf(s, head, 'der die das den dem') || !oneOf(s, head + 1, 'ich du er wir man')) return null
  const forms = standingFor(s, head - 2)
  if (!forms) return null
  const [dative, accusative] = forms
  const word = s.low[head]
  const helped = word === accusative ? verbAround(s, verb, WITH_DATIVE) : undefined
  if (helped) return mark(head, head, [dative], inDative(helped))
  if (word !== dative || !verbAround(s, verb, DONE_TO) || verb - head > 5 || otherObject(s, head + 2, verb)) return null
  return mark(head, head, [accusative], 'Wen oder was man sieht oder sucht, steht im Akkusativ.')
}

/** The pronouns that stand for a noun, in the dative and the accusative; null where its gender is not sure. */
function standingFor(s: Sentence, noun: number): [dative: string, accusative: string] | null {
  const kinds = s.tokens[noun]?.readings.flatMap(({ tag }) => /^SUB:\w+:(\w+:\w+)/.exec(tag ?? '')?.[1] ?? []) ?? []
  const genders = new Set(kinds.filter(kind => kind.startsWith('SIN')))
  if (kinds.length && !genders.size && kinds.every(kind => kind.startsWith('PLU'))) return ['denen', 'die']
  if (genders.size !== 1) return null
  const [gender] = genders
  return gender === 'SIN:FEM' ? ['der', 'die'] : ['dem', gender === 'SIN:NEU' ? 'das' : 'den']
}

/** "der Junge, dem er den Ball kaufte" */
function otherObject(s: Sentence, from: number, to: number): boolean {
  if (someAre(s, from, to, ARTICLE | POSSESSIVE) || someOf(s, from, to, 'es ihn sie mich dich uns was nichts etwas alles viel')) return true
  return s.tokens.slice(from, to).some((_, no) => large(s, from + no))
}

export const relative = firstOf(belonging, doneByHim)
