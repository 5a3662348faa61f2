import type { Finding } from '../../../../common/records'
import { allKinds, hasKind, phrase, subjectIn } from './phrases'
import {
  ADVERB, ARTICLE, BARE, DECLINED, FINITE, INFINITIVE, NAME, NOMINAL, NOUN, PARTICIPLE, PERSON, POSSESSIVE, PREPOSITION, PRONOUN, SURE, UNKNOWN, half, hasLemma, is, only, opens, persons, type Sentence,
} from './sentence'

// "das" and "dass". The one stands for a thing and is part of its clause; the other only opens a clause that lacks nothing.

const RULE = 'CALVENOR_DASS'
/** Neuter nouns that a clause with "dass" explains. */
const EXPLAINED = /^(?:.*gefühl|Bewusstsein|Glück|Pech|.*problem|.*zeichen|Ziel|Versprechen|Wissen|Vertrauen|Gerücht|Argument|Risiko|Ergebnis|Prinzip|Recht|Schicksal|Verständnis|Wunder|Mal|Zugeständnis|Geständnis|Geheimnis|Urteil|Gesetz|Signal|Indiz|Interesse|Vorurteil|Verdienst|Ereignis|Erlebnis|Resultat|Wort|Märchen|Motto|Anliegen|Verlangen|Bedürfnis|Missverständnis|Eingeständnis|Bekenntnis|Erstaunen|Entsetzen|Misstrauen|Schlimmste|Beste|Schöne|Gute|Dumme|Einzige|Komische|Seltsame|Wichtigste|Merkwürdige|Ende|Leben|Beispiel|Phänomen|Dilemma|Unglück|Pochen|Einverständnis|Zeug|Ja|Kunststück|Verhältnis|Maß|Omen|Detail|Faktum|Einsehen|Ding|Opfer|Gebot|Angebot|Verbot|Gebet|Staunen|Merkmal)$/i
/** What these are done to is missing where "dass" is meant to be it. */
const DONE_TO = /^(?:kaufen|verkaufen|bauen|lesen|schreiben|schenken|tragen|suchen|finden|brauchen|bekommen|empfehlen|lieben|besitzen|mieten|malen|zeigen|erben|verlieren|öffnen|benutzen|kochen|nehmen|bestellen|wählen|kennen|sehen|haben|hören|mögen|essen|trinken|machen|bringen|stehlen|vergessen|verstehen|geben|schicken|versprechen|leihen|erzählen|sagen|tun|wollen|wünschen|retten|singen|spielen|hassen|fürchten)$/

/** "Das er lügt, weiß jeder." */
const ahead = (s: Sentence): boolean => s.low[1] === 'das' && /^(?:ich|du|er|wir|man)$/.test(s.low[2]) && s.to[1] > 3 && s.finite[s.to[1] - 1] === SURE && s.finite[3] !== SURE === (s.to[1] - 1 !== 3) && s.tokens[s.to[1]]?.text === ',' && s.finite[s.to[1] + 1] === SURE

export function dass(s: Sentence): Finding[] {
  const found: Finding[] = []
  const put = (at: number, message: string): void => {
    const { at: place, text, immune } = s.tokens[at]
    const right = s.low[at] === 'das' ? 'dass' : 'das'
    if (!immune) found.push({ at: place, length: text.length, message, replacements: [/^D/.test(text) ? right.charAt(0).toUpperCase() + right.slice(1) : right], rule: RULE })
  }
  if (ahead(s)) put(1, 'Meintest du „dass“ (Konjunktion)?')
  for (let at = 1; at < s.tokens.length - 1; at++) {
    if (s.low[at] === 'das' && conjunction(s, at)) put(at, 'Meintest du „dass“ (Konjunktion)?')
    // "Sie wusste das er log."
    else if (s.low[at] === 'das' && !opens(s, at) && unparted(s, at)) {
      const { at: place } = s.tokens[at]
      found.push({ at: place - 1, length: 4, message: 'Hier fängt mit „dass“ ein Nebensatz an, und vor ihm steht ein Komma.', replacements: [', dass'], rule: RULE })
    }
    if (/^da[sß]s?$/.test(s.low[at]) && s.low[at] !== 'das' && pronoun(s, at)) put(at, 'Meintest du „das“? „Dass“ leitet nur einen Nebensatz ein.')
  }
  return found
}

/** Whether "das" opens a clause that has all it needs. */
function conjunction(s: Sentence, at: number): boolean {
  const comma = s.tokens[at - 1]?.text === ','
  // "irgend so etwas, das keiner verstand"
  if (comma && /^(?:etwas|nichts|alles|vieles|manches|eins|eines)$/.test(s.low[at - 2] ?? '')) return false
  const article = phrase(s, at)
  if (!comma || at < 3 || article && article.kinds !== null && article.kinds.size > 0) return false
  const clause = s.clauses.get(at)
  const end = clause && clause + 1 === s.to[at] ? clause + 1 : half(s, at)[1]
  const next = at + 1
  if (s.finite[next] === SURE || next >= end) return false
  // "das Gratin mit Folie abdecken"
  const strange = is(s, next, UNKNOWN) && /^\p{Lu}/u.test(s.tokens[next].text)
  // The verb stands at the end, and is the only one.
  const verbs: number[] = []
  for (let place = next; place < end; place++) if (s.finite[place]) verbs.push(place)
  const verb = verbs.at(-1) ?? -1
  const many = /^(?:alle|viele|beide|einige|manche|die|meine|seine|ihre|unsere)$/.test(s.low[next]) && only(s, verb, FINITE | INFINITIVE)
  if (verb !== end - 1 || strange && is(s, verb, INFINITIVE) || s.finite[verb] !== SURE && !many || verbs.slice(0, -1).some(place => s.finite[place] === SURE)) return false
  // "Ext4, das alte Grenzen überwindet": "das" itself does it.
  const thing = phrase(s, next)
  const nominative = thing?.kinds ? new Set([...thing.kinds].filter(kind => kind.startsWith('NOM'))) : null
  const numbers = persons(s.tokens[verb])
  if (thing && nominative && (!nominative.size || allKinds(nominative, /PLU/) && !numbers.has('3:PLU')) && !subjectIn(s, thing.noun + 1, verb, numbers.has('3:SIN') ? 'SIN' : 'PLU')) return false
  const subject = /^(?:ich|du|er|wir|man|sie|es|ihr|das|alles|nichts|niemand|jemand|keiner|jeder|etwas|alle|viele|hier|dort|heute|morgen|gestern)$/.test(s.low[next]) || is(s, next, ARTICLE | POSSESSIVE | NAME) || is(s, next, PRONOUN) && phrase(s, next) !== null
    || phrase(s, next) !== null && hasKind(phrase(s, next)!.kinds, /^NOM/) || is(s, next, UNKNOWN) && /^\p{Lu}/u.test(s.tokens[next].text)
  const later = /^(?:mich|dich|ihn|sich|uns|euch|mir|dir|ihm|ihr|ihnen|es|nur|auch|nicht|noch|immer|hier|dort|heute|gestern|morgen|bald|jetzt|damals|dann|im|am|in|auf|bei|mit|vor)$/.test(s.low[next]) && (subjectIn(s, next + 1, verb, 'SIN') || subjectIn(s, next + 1, verb, 'PLU'))
  // "dass ihm kalt war"
  const felt = /^(?:mir|dir|ihm|ihr|uns|euch|ihnen)$/.test(s.low[next]) && /^(?:kalt|warm|heiß|schlecht|übel|schwindlig|langweilig|angst|unheimlich|unwohl)$/.test(s.low[verb - 1])
  // "das Gefühl, dass ihn jemand sieht": who does it and whom it is done to are there.
  const free = (shape: RegExp): boolean => s.low.slice(next, verb).some((word, no) => shape.test(word) && !is(s, next + no - 1, PREPOSITION))
  // "das Gefühl, dass er ihr etwas verschwieg"
  const something = EXPLAINED.test(s.tokens[at - 2]?.text ?? '') && /^(?:etwas|nichts|alles)$/.test(s.low[is(s, verb - 1, PARTICIPLE) ? verb - 2 : verb - 1])
  const complete = something && /^(?:ich|du|er|sie|wir|man)$/.test(s.low[next]) || free(/^(?:ich|du|er|wir|man|jemand|niemand|keiner|jeder)$/) && free(/^(?:mich|dich|ihn)$/)
  // "das erste Mal, dass er sie weinen sah"
  if (s.low[at - 2] === 'mal' && /^(?:erste|zweite|dritte|letzte|einzige)s?$/.test(s.low[at - 3]) && /^(?:ich|er|sie|wir|man)$/.test(s.low[next]) && /^(?:mich|dich|ihn|sie|mir|ihm|ihr|uns)$/.test(s.low[next + 1]) && next + 1 < verb) return true
  // "so laut, dass er es hörte"
  if ((complete || s.low[at - 3] === 'so' && is(s, at - 2, BARE | ADVERB)) && (subject || later || complete)) return true
  return (subject || later || felt) && (!refersBack(s, at - 2) || at - 2 === 3 && s.low[1] === 'das' && hasLemma(s.tokens[at - 2], /^sein$/))
}

const KNOWS = /^(?:wissen|glauben|sagen|denken|hoffen|finden|meinen|hören|merken|behaupten|fürchten|spüren|ahnen|erzählen|schwören|versprechen|vermuten|befürchten|bemerken|fühlen|begreifen|vergessen|erfahren)$/

/** The same without its comma: behind a verb of knowing or saying, with a subject and a verb at the end. */
function unparted(s: Sentence, at: number): boolean {
  let verb = at - 1
  while (verb > s.from[at] && /^(?:nicht|ja|doch|auch|schon|genau|mir|dir|ihm|ihr|ihnen|uns|immer|ich|er|sie|wir|du)$/.test(s.low[verb])) verb--
  // "so müde das er einschläft"
  const extent = s.low[at - 2] === 'so' && is(s, at - 1, BARE | ADVERB) || /^(?:darüber|darauf|daran|damit|dafür|davon|dazu)$/.test(s.low[at - 1])
  if (s.text[s.tokens[at].at - 1] !== ' ' || !extent && (!hasLemma(s.tokens[verb], KNOWS) || !s.finite[verb] && !is(s, verb, PARTICIPLE | INFINITIVE))) return false
  const end = half(s, at)[1]
  return /^(?:ich|du|er|wir|man|sie|es|ihr|alles|niemand|jemand)$/.test(s.low[at + 1]) && end - 1 > at + 1 && s.finite[end - 1] === SURE && s.finite[at + 2] !== SURE === (end - 1 !== at + 2) && !s.finite.slice(at + 1, end - 1).includes(SURE)
}

const HOLDER = /^(?:viel|wenig|mehr|alles|nichts|etwas|vieles|weniges|manches|einiges|dasselbe|dasjenige|jenes|dies|das|erste|letzte|beste|einzige|andere|anderes|nächste|eines|eins|keines|welches|dem|dessen|solches)$/

/** Whether something in front of the comma can be what "das" stands for. */
function refersBack(s: Sentence, from: number): boolean {
  // "Es war ein »So«, das ich kannte."
  if (/^[«»“”"‘‹›]$/.test(s.tokens[from]?.text ?? '')) return true
  for (let at = from; at > 0 && !/^[.!?;:]$/.test(s.tokens[at].text); at--) {
    // "gegen ein großes"
    if (s.low[at - 1] === 'ein' && /es$/.test(s.low[at]) && is(s, at, DECLINED)) return true
    if (s.low[at] === 'was' || HOLDER.test(s.low[at]) && !(s.low[at] === 'das' && (s.finite[at + 1] || s.finite[at - 1]) && from - at > 0 && at < 3)) return true
    if (!/^\p{Lu}/u.test(s.tokens[at].text) || opens(s, at) && !is(s, at, NOUN | NAME)) continue
    // "Aber ich …" has no "Aber" in it.
    if (at === 1 && at !== from && !only(s, at, NOUN | NOMINAL)) continue
    if (is(s, at, UNKNOWN | NAME) && at > 1) return true
    if (is(s, at, NOUN | NOMINAL) && s.tokens[at].readings.some(({ tag }) => /^SUB.*:SIN:NEU/.test(tag ?? '')) && !(at === 1 && at !== from && is(s, at, FINITE | BARE))) return true
  }
  return false
}

/** Whether "dass" stands where only the pronoun or the article can. */
function pronoun(s: Sentence, at: number): boolean {
  const { tokens } = s
  const end = s.to[at]
  // "ob dass alles stimmt"
  if (/^(?:ob|weil|wenn|obwohl)$/.test(s.low[at - 1]) && at + 1 < end) return true
  if (at + 1 >= end || s.low[at - 1] === 'auf' || s.low[at - 1] === 'so') return false
  // "dass grub startet": a name written small
  if (is(s, at + 1, UNKNOWN)) return false
  // "…, und dass Schiff legte ab."
  const [, stop] = half(s, at)
  if (/^(?:und|aber)$/.test(s.low[at - 1]) && s.finite[at + 2] === SURE && at + 3 < stop && !/^(?:als|wie)$/.test(s.low[at + 3]) && is(s, at + 1, NOUN) && ![...s.clauses.keys()].some(head => head !== at) && !s.low.slice(1, at).some(word => /^da(?:ss|ß)$/.test(word)) && allKinds(new Set((tokens[at + 1].readings).flatMap(({ tag }) => /^SUB:(\w+:\w+:\w+)$/.exec(tag ?? '')?.[1] ?? [])), /:SIN:NEU$/)) return true
  if (s.finite[at + 1] === SURE && !is(s, at + 1, INFINITIVE | PARTICIPLE)) {
    return !/^(?:als|ohne|statt|anstatt|außer)$/.test(s.low[at - 1]) && (opens(s, at) ? at === 1 || tokens[at - 1].text !== ',' || at + 2 < end : true)
  }
  if (!opens(s, at)) {
    // "Wir müssen dass Problem lösen."
    const thing = phrase(s, at + 1)
    if (thing && thing.from + thing.adjs.length === thing.noun && hasKind(thing.kinds, /^AKK\/SIN\/NEU/) && thing.kinds && s.finite[at - 1] === SURE && hasLemma(tokens[at - 1], /^(?:müssen|können|sollen|wollen|dürfen|haben|mögen)$/) && is(s, end - 1, INFINITIVE | PARTICIPLE) && !s.finite.slice(at + 1, end - 1).includes(SURE) && thing.noun < end - 1) return true
    // "Ich habe dass Buch gelesen."
    const alone = !subjectIn(s, at + 1, end, 'SIN') && !subjectIn(s, at + 1, end, 'PLU') && s.finite.slice(s.from[at], at).includes(SURE)
    for (let place = at + 1; place < tokens.length; place++) if (s.finite[place] && !is(s, place, POSSESSIVE | ARTICLE) && s.low[place] !== 'bitte' && !(alone && s.finite[place] !== SURE && only(s, place, FINITE | INFINITIVE | PARTICIPLE))) return false
    return /^[.!?]$/.test(tokens[end]?.text ?? '.') && s.finite.slice(s.from[at], at).includes(SURE) && !/^(?:als|ohne|statt|anstatt|außer|nicht|kaum|und|oder)$/.test(s.low[at - 1])
  }
  // "Das Kind, dass im Garten spielt"
  const noun = at - 2
  const whole = /^(?:etwas|nichts|alles|vieles|manches)$/.test(s.low[noun] ?? '') && /^(?:ich|du|er|wir|sie|man)$/.test(s.low[at + 1])
  if (tokens[at - 1].text === ',' && whole) return objectless(s, at)
  // "Es war das Einzige, dass sie gerettet hatte."
  if (tokens[at - 1].text === ',' && s.low[noun - 1] === 'das' && /^(?:Einzige|Beste|Schönste|Schlimmste|Erste|Letzte)$/.test(tokens[noun]?.text ?? '') && s.finite[noun - 2] === SURE) return objectless(s, at)
  if (tokens[at - 1].text !== ',' || noun < 1 || !is(s, noun, NOUN) || !/^\p{Lu}/u.test(tokens[noun].text) || EXPLAINED.test(tokens[noun].text)) return false
  if (!tokens[noun].readings.some(({ tag }) => /^SUB:(?:NOM|AKK|DAT):SIN:NEU/.test(tag ?? '')) || tokens[noun].readings.some(({ tag }) => /^SUB.*:(?:FEM|MAS)$/.test(tag ?? ''))) {
    // "das Messer": of a word with two genders the article tells.
    let from = noun - 1
    while (from > 0 && is(s, from, DECLINED)) from--
    if (!allKinds(phrase(s, from)?.kinds ?? null, /NEU/)) return false
  }
  const verb = lastVerb(s, at)
  if (verb < 0) return false
  const passive = hasLemma(tokens[verb], /^werden$/) && is(s, verb - 1, PARTICIPLE)
  const singular = subjectIn(s, at + 1, verb, 'SIN')
  if (!singular && !subjectIn(s, at + 1, verb, 'PLU')) return !passive && !/^(?:mir|dir|ihm|uns|euch|ihnen|mich|dich|ihn)$/.test(s.low[at + 1])
  return objectless(s, at)
}

/** The verb that ends the clause; -1 where none does. */
function lastVerb(s: Sentence, at: number): number {
  const verb = half(s, at)[1] - 1
  return verb > at && s.finite[verb] && only(s, verb, FINITE | INFINITIVE | PARTICIPLE | 1 << 4) ? verb : -1
}

/** "Das Haus, dass er gekauft hat": what he bought is missing from the clause. */
function objectless(s: Sentence, at: number): boolean {
  const { tokens } = s
  const verb = lastVerb(s, at)
  if (verb < 0) return false
  const done = is(s, verb - 1, PARTICIPLE) && hasLemma(tokens[verb], /^(?:haben|werden)$/) ? verb - 1 : verb
  // "Das Haus, dass mein Großvater gebaut hat"
  const owner = phrase(s, at + 1)
  const who = /^(?:ich|du|er|wir|sie|man|niemand|jemand|jeder|keiner)$/.test(s.low[at + 1]) ? at + 1 : owner?.det && hasKind(owner.kinds, /^NOM/) ? owner.noun : 0
  if (!who || !hasLemma(tokens[done], DONE_TO)) return false
  for (let place = who + 1; place < done; place++) {
    if (is(s, place, PREPOSITION)) { const governed = phrase(s, place + 1); if (governed) place = governed.noun; continue }
    if (/^(?:mich|dich|ihn|es|sich|das|dies|etwas|nichts|alles|viel|was|sie|uns|euch|keine?n?|eine?n?)$/.test(s.low[place]) || is(s, place, PERSON) && s.tokens[place].readings.some(({ tag }) => tag?.includes(':AKK'))) return false
    const other = phrase(s, place)
    if (other) { if (hasKind(other.kinds, /^AKK/)) return false; place = other.noun }
  }
  return true
}
