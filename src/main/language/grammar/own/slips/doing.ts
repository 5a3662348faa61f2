import { mayGoOn } from '../doubts'
import { mark, type Rule } from '../marks'
import { hasKind, phrase, subjectIn } from '../phrases'
import { lemmasOf, FINITE, INFINITIVE, PARTICIPLE, SURE, UNKNOWN, ends, half, hasLemma, is, oneOf, only, persons, small, someOf, textAt, type Sentence } from '../sentence'
import { inflected } from '../subjects'

// Verbs in a form that does not fit their clause.

const BEGUN = /^(?:anfangen|aufhören|versuchen|beschließen|beginnen|vergessen|versprechen|aufgeben|probieren|vorhaben)$/

/** "Sie hat aufgehört rauchen.", "Wir haben beschlossen, ein Haus kaufen." */
export const withoutZu: Rule = (s, at) => {
  if (!is(s, at, PARTICIPLE) || !hasLemma(s.tokens[at], BEGUN)) return null
  const [from] = half(s, at)
  if (!s.tokens.slice(from, at).some((word, no) => s.finite[from + no] && hasLemma(word, /^(?:haben|sein)$/))) return null
  const first = textAt(s, at + 1) === ',' ? at + 2 : at + 1
  const verb = s.to[first] - 1
  if (verb < first || verb - first > 4 || s.from[first] !== s.from[verb] || !small(s, verb) || !is(s, verb, INFINITIVE) || !only(s, verb, INFINITIVE | FINITE)) return null
  if (someOf(s, first, verb, 'zu und oder dass wie wo was wann ob ich er wir sie') || s.finite.slice(first, verb).includes(SURE) || hasLemma(s.tokens[verb], /^(?:haben|sein|werden|können|müssen|wollen|sollen|dürfen)$/)) return null
  return mark(verb, verb, [`zu ${s.low[verb]}`], 'Dem Infinitiv fehlt „zu“.')
}

/** What "er" and "sie" say with another vowel than "ihr". */
const VOWELS: Record<string, string> = Object.fromEntries(`
  fangt/fängt fahrt/fährt schlaft/schläft lauft/läuft tragt/trägt lasst/lässt fallt/fällt wascht/wäscht schlagt/schlägt wachst/wächst
  haltet/hält ratet/rät stoßt/stößt ladet/lädt gebt/gibt nehmt/nimmt esst/isst lest/liest seht/sieht helft/hilft sprecht/spricht
  vergesst/vergisst trefft/trifft werft/wirft sterbt/stirbt brecht/bricht verlasst/verlässt gefallt/gefällt`.trim().split(/\s+/).map(pair => pair.split('/')))

/** "Nächste Woche fangt die Schule an." */
export const otherVowel: Rule = (s, at) => {
  const right = Object.hasOwn(VOWELS, s.low[at]) ? VOWELS[s.low[at]] : undefined
  if (!right || !small(s, at) || at === s.from[at] || /(?<!\p{L})(?:ihr|euch|euer|eure\p{Ll}?|hab[et]?t|seid)(?!\p{L})/iu.test(s.text)) return null
  // "Und fahrt vorsichtig!", "Bitte lest das."
  if (oneOf(s, at - 1, 'und oder aber bitte dann jetzt also nun so doch kinder leute') || textAt(s, s.to[at]) === '!') return null
  return s.finite[at] && !s.finite.slice(s.from[at], s.to[at]).some((one, no) => one === SURE && s.from[at] + no !== at)
    ? mark(at, at, [right], `Zu „er“, „sie“ und „es“ gehört „${right}“.`) : null
}

/** The verb behind "zwei davon", "zwei von ihnen", "zwei der Fenster"; 0 for none. */
function behindSeveral(s: Sentence, at: number): number {
  if (s.low[at + 1] === 'davon') return at + 2
  if (s.low[at + 1] === 'von' && oneOf(s, at + 2, 'ihnen uns euch denen')) return at + 3
  const all = oneOf(s, at + 1, 'der meiner seiner ihrer dieser unserer') ? phrase(s, at + 1) : null
  return all?.det && hasKind(all.kinds, /^GEN\/PLU/) && all.kinds !== null ? all.noun + 1 : 0
}

/** "Drei davon war geknickt.", "Zwei von ihnen stand auf." */
export const severalOfThem: Rule = (s, at, { synth }) => {
  if (!oneOf(s, at, 'zwei drei vier fünf sechs sieben acht neun zehn elf zwölf beide viele einige mehrere') || at !== s.from[at] && s.low[at - 1] !== 'und') return null
  const verb = behindSeveral(s, at)
  // "Einige seiner Leute schickte er aus", "die viele ihrer Freunde überlebt haben"
  if (!verb || verb + 1 >= s.to[at] || !s.finite[verb] || !small(s, verb) || is(s, verb, PARTICIPLE) || subjectIn(s, verb + 1, s.to[at], 'SIN')) return null
  const numbers = persons(s.tokens[verb])
  return numbers.has('3:SIN') && !numbers.has('3:PLU') ? mark(verb, verb, inflected(s.tokens[verb], '3:PLU', synth), 'Es sind mehrere: Hier steht die Mehrzahl.') : null
}

/** "Die Schüler taten es weder gern und schnell." */
export const neitherNor: Rule = (s, at) => {
  const neither = s.low.indexOf('weder')
  if (s.low[at] !== 'und' || s.low.includes('noch') || s.low.indexOf('und', neither) !== at) return null
  return neither > 0 && neither < at && at - neither < 6 && neither >= s.from[at] ? mark(at, at, ['noch'], 'Auf „weder“ folgt „noch“.') : null
}

/** "Entweder du kommst mit und du bleibst hier." */
export const eitherOr: Rule = (s, at) =>
  s.low[at] === 'und' && s.low[1] === 'entweder' && !s.low.includes('oder') && s.low.indexOf('und') === at && s.finite[at - 1] !== SURE && textAt(s, s.tokens.length - 1) === '.'
    ? mark(at, at, ['oder'], 'Auf „entweder“ folgt „oder“.') : null

const STRONG: Record<string, string> = Object.fromEntries(`
  nehmte/nahm gebte/gab gehte/ging kommte/kam singte/sang trinkte/trank findete/fand laufte/lief sehte/sah schreibte/schrieb lesete/las leste/las fliegte/flog
  schlafte/schlief fahrte/fuhr tragte/trug esste/aß sprechte/sprach helfte/half werfte/warf liegte/lag sitzte/saß stehte/stand springte/sprang schwimmte/schwamm
  beginnte/begann denkte/dachte bringte/brachte rufte/rief haltete/hielt fallte/fiel fangte/fing ziehte/zog reitete/ritt schneidete/schnitt bleibte/blieb
  steigte/stieg scheinte/schien verlierte/verlor gewinnte/gewann treffte/traf sterbte/starb wissete/wusste wisste/wusste schließte/schloss bindete/band
`.trim().split(/\s+/).map(pair => pair.split('/')))

/** "Er nehmte den Hut ab." */
export const strongVerb: Rule = (s, at) => {
  const [, stem, several] = /^(\p{Ll}+te)(n?)$/u.exec(textAt(s, at)) ?? []
  const past = stem && Object.hasOwn(STRONG, stem) ? STRONG[stem] : undefined
  return past && is(s, at, UNKNOWN) ? mark(at, at, [several ? `${past}${past.endsWith('e') ? 'n' : 'en'}` : past], 'Dieses Verb hat in der Vergangenheit eine eigene Form.') : null
}

/** Whom a plural verb in front speaks of, by the forms that fit it. */
const SOME: readonly [persons: string, subject: string][] = [['1:PLU', 'wir'], ['3:PLU', 'sie']]

/** "Wir packten die Koffer und fuhr los.", "Da blieben die Leute stehen und staunte." */
export const secondOfSeveral: Rule = (s, at, { synth }) => {
  if (s.low[at - 1] !== 'und' || s.finite[at] !== SURE || !small(s, at) || is(s, at, PARTICIPLE | INFINITIVE) || mayGoOn(s, at)) return null
  const first = s.finite.indexOf(SURE, s.from[at])
  if (first < 0 || first >= at - 1 || s.finite.slice(first + 1, at).includes(SURE)) return null
  const [one, two] = [persons(s.tokens[first]), persons(s.tokens[at])]
  if ([...one].some(person => person.endsWith('SIN')) || [...two].some(person => person.endsWith('PLU')) || !two.has('3:SIN')) return null
  const we = someOf(s, s.from[at], at, 'wir')
  const wanted = SOME.find(([person, subject]) => one.has(person) && (subject === 'wir') === we)
  if (!wanted || subjectIn(s, at + 1, s.to[at], 'SIN') || ends(s, at) && lemmasOf(s.tokens[at]).length > 2) return null
  return mark(at, at, inflected(s.tokens[at], wanted[0], synth), 'Auch dieses Verb gehört zu mehreren: Hier steht die Mehrzahl.')
}

/** "Wir saßen auf dem Weg, teilte uns das letzte Brot und sahen zu." */
export const nextOfSeveral: Rule = (s, at, { synth }) => {
  const before = s.from[at - 2]
  if (at !== s.from[at] || textAt(s, at - 1) !== ',' || s.finite[at] !== SURE || !small(s, at) || is(s, at, PARTICIPLE | INFINITIVE) || s.low[before] !== 'wir' || s.finite[before + 1] !== SURE) return null
  const numbers = persons(s.tokens[at])
  // "Was wir sagen, wird nicht reichen.": only a third verb behind "und" shows that "wir" goes on.
  const and = s.low.indexOf('und', at)
  if (and < at || and >= s.to[at] || s.finite[and + 1] !== SURE) return null
  return numbers.has('3:SIN') && !numbers.has('1:PLU') && !subjectIn(s, at + 1, s.to[at], 'SIN') ? mark(at, at, inflected(s.tokens[at], '1:PLU', synth), 'Zu „wir“ gehört auch dieses Verb.') : null
}

/** "Der Arzt kam, sah die Wunde an und schüttelten den Kopf." */
export const nextOfOne: Rule = (s, at, { synth }) => {
  const first = s.from[at]
  if (s.low[at - 1] !== 'und' || first >= at - 1 || textAt(s, first - 1) !== ',' || s.finite[first] !== SURE || !small(s, first) || s.finite[at] !== SURE || is(s, at, PARTICIPLE | INFINITIVE)) return null
  const [one, two] = [persons(s.tokens[first]), persons(s.tokens[at])]
  if (!one.has('3:SIN') || [...one, ...two].some(person => one.has(person) && two.has(person)) || one.has('3:PLU') || !two.has('3:PLU')) return null
  return subjectIn(s, first + 1, at - 1, 'SIN') || subjectIn(s, at + 1, s.to[at], 'PLU') || s.finite.slice(first + 1, at).includes(SURE) ? null
    : mark(at, at, inflected(s.tokens[at], '3:SIN', synth), 'Auch dieses Verb gehört zu einem allein: Hier steht die Einzahl.')
}
