import type { Finding } from '../../../../common/records'
import type { Speaker } from '../../types'
import { common } from './kinds'
import { lookedFor, mark, type Rule } from './marks'
import { allKinds, hasKind, inCase, phrase, subjectIn } from './phrases'
import { LIVING } from './meanings'
import { SURFACE } from './prepositions'
import {
  ARTICLE, COORDINATE, FINITE, INFINITIVE, NAME, NOMINAL, NUMBER, PARTICIPLE, PERSON, POSSESSIVE, REQUEST, SURE, UNKNOWN, WITH_ZU, ends, half, hasLemma, is, large, lemmasOf, only, opens, persons, small, someAre, type Sentence,
} from './sentence'
import { inflected } from './subjects'

// Slips of everyday writing that a few words tell for sure. Each rule looks at one place, and finds one kind of mistake.

const endsClause = (s: Sentence, at: number): boolean => at + 1 >= half(s, at)[1]

/** Whether nobody but the subject can stand in front of the verb at a place: "ich", "der Junge", "meine Mutter". */
function subjectBefore(s: Sentence, verb: number): boolean {
  const [from] = half(s, verb)
  // "Er setzte sich und schlug …"
  if (from === verb && from > s.from[verb]) {
    const first = s.finite.indexOf(SURE, s.from[verb])
    return first < verb && !s.clauses.size && subjectBefore(s, first)
  }
  if (from === verb - 1) return /^(?:ich|du|er|sie|wir|man)$/.test(s.low[from])
  const first = phrase(s, from)
  return first?.det !== null && first?.noun === verb - 1 && hasKind(first.kinds, /^NOM/) && (allKinds(first.kinds, /^NOM/) || LIVING.test(s.tokens[first.noun].text))
}

/** "Wir blieben zu Hause, weil, der Wagen nicht ansprang." */
const commaBehindHead: Rule = (s, at) => {
  if (!/^(?:weil|dass|obwohl|wenn|ob|bevor|nachdem|falls|sobald)$/.test(s.low[at]) || s.tokens[at + 1]?.text !== ',') return null
  const next = at + 2
  const end = s.to[next]
  const clause = is(s, next, ARTICLE | POSSESSIVE | PERSON) && end > next + 2 && s.finite[end - 1] === SURE && !s.finite.slice(next, end - 1).includes(SURE)
  // "weil, wie du weißt, …"
  const inserted = s.tokens[end]?.text === ','
  return clause && !inserted ? mark(at, at + 1, [s.tokens[at].text], 'Hinter dem Wort, das den Nebensatz einleitet, steht kein Komma.') : null
}

const WOMANLY: Record<string, string> = { zum: 'zur', vom: 'von der', beim: 'bei der', im: 'in der', am: 'an der' }

/** "Sie ging zum Tür." */
const articleInPreposition: Rule = (s, at, { dict }) => {
  const right = Object.hasOwn(WOMANLY, s.low[at]) ? WOMANLY[s.low[at]] : undefined
  const noun = s.tokens[at + 1]
  if (!right || !noun || at + 1 >= s.to[at] || !large(s, at + 1) || large(s, at + 2) || /^[-–/’']$/.test(s.tokens[at + 2]?.text ?? '') || is(s, at + 1, NAME | UNKNOWN | NOMINAL)) return null
  // "beim Vier zu vier"
  if (s.low[at + 2] === 'zu' && is(s, at + 3, NUMBER)) return null
  // "vom Wahrheit sagen"
  if (is(s, at + 2, INFINITIVE)) return null
  const tags = dict.lookup(noun.text).map(({ tag }) => tag ?? '')
  const feminine = tags.includes('SUB:DAT:SIN:FEM') && tags.every(tag => /^SUB:\w+:(?:SIN|PLU):FEM$/.test(tag))
  return feminine ? mark(at, at, [large(s, at) ? right.charAt(0).toUpperCase() + right.slice(1) : right], `„${noun.text}“ ist weiblich.`) : null
}

/** "Der Junge hatte kein Hunger." */
const objectOfHaving: Rule = (s, at, { synth }) => {
  if (s.finite[at] !== SURE || !hasLemma(s.tokens[at], /^haben$/) || !subjectBefore(s, at)) return null
  const object = phrase(s, at + 1)
  if (!object?.det || !/^(?:ein|kein|mein|dein|sein|unser)$/.test(object.det.text) || !allKinds(object.kinds, /^NOM\/SIN\/MAS/) || !endsClause(s, object.noun)) return null
  return mark(at + 1, object.noun, inCase(s, object, 'AKK', synth).filter(offer => /^\p{L}+en /u.test(offer)), 'Das Subjekt steht schon da: Hier gehört der Akkusativ hin.')
}

/** "mit ein paar Freunde" */
const someBehindPreposition: Rule = (s, at, { synth }) => {
  if (!/^(?:mit|von|bei|aus|nach|seit|zu)$/.test(s.low[at]) || s.low[at + 1] !== 'ein' || s.tokens[at + 2]?.text !== 'paar') return null
  const noun = s.tokens[at + 3]
  const tags = noun && at + 3 < s.to[at] && large(s, at + 3) && !is(s, at + 3, NAME | UNKNOWN | NOMINAL) ? noun.readings.filter(({ tag }) => tag?.startsWith('SUB')) : []
  if (!synth || !tags.length || !tags.every(({ tag }) => /^SUB:(?:(?:NOM|AKK|GEN):PLU|DAT:SIN:(?:MAS|NEU))/.test(tag!)) || !tags.some(({ tag }) => tag!.includes(':PLU:'))) return null
  return mark(at + 3, at + 3, [...new Set(tags.flatMap(({ lemma, tag }) => tag!.includes(':PLU:') ? synth.forms(lemma!, tag!.replace(/NOM|AKK|GEN/, 'DAT')) : []))], `Nach „${s.low[at]}“ steht der Dativ.`)
}

/** "Der Brief lag auf den Tisch." */
const whereItLies: Rule = (s, at, { synth }) => {
  if (!/^(?:auf|in|an|unter|hinter|neben|vor)$/.test(s.low[at]) || s.low[at + 1] !== 'den' || s.low[at - 1] === 'bis') return null
  const place = phrase(s, at + 1)
  if (!place?.det || !allKinds(place.kinds, /^AKK\/SIN\/MAS/) || !SURFACE.test(s.tokens[place.noun].text) || !endsClause(s, place.noun)) return null
  const [from] = half(s, at)
  const verbs = s.tokens.slice(from, at).flatMap((_, no) => s.finite[from + no] ? [from + no] : [])
  const lies = verbs.length === 1 && hasLemma(s.tokens[verbs[0]], /^(?:liegen|sitzen|stehen)$/) && lemmasOf(s.tokens[verbs[0]]).every(lemma => /^(?:liegen|sitzen|stehen)$/.test(lemma))
  return lies && !someAre(s, verbs[0] + 1, at, PARTICIPLE | INFINITIVE) ? mark(at + 1, place.noun, inCase(s, place, 'DAT', synth).slice(0, 1), 'Wo etwas ist, sagt der Dativ.') : null
}

/** "Keiner der Gäste haben es bemerkt." */
const oneOfMany: Rule = (s, at, { synth }) => {
  if (!/^(?:keiner|keine|keines|einer|eine|eines|jeder|jede|jedes)$/.test(s.low[at]) || !opens(s, at) || !/^(?:der|dieser|meiner|seiner|ihrer|unserer)$/.test(s.low[at + 1])) return null
  const all = phrase(s, at + 1)
  const verb = all ? all.noun + 1 : 0
  if (!all?.det || !hasKind(all.kinds, /^GEN\/PLU/) || verb >= s.to[at] || !s.finite[verb] || !small(s, verb) || s.tokens.slice(verb + 1, s.to[at]).some((_, no) => s.finite[verb + 1 + no] === SURE && !is(s, verb + 1 + no, PARTICIPLE))) return null
  const numbers = persons(s.tokens[verb])
  return numbers.has('3:PLU') && !numbers.has('3:SIN') ? mark(verb, verb, inflected(s.tokens[verb], '3:SIN', synth), `Zu „${s.tokens[at].text}“ gehört die Einzahl.`) : null
}

/** "Er hatte den Brief gelesen und dann wegwerfen." */
const secondParticiple: Rule = (s, at, { synth }) => {
  if (!COORDINATE.test(s.low[at]) || !synth) return null
  const [from] = half(s, at - 1)
  const end = half(s, at + 1)[1] - 1
  const helper = s.tokens.findIndex((word, place) => place >= from && place < at && s.finite[place] === SURE && /^(?:habe|hast|hat|hatte|hattest)$/.test(word.text))
  if (helper < 0 || end <= at + 1 || end + 1 !== s.to[at] || !is(s, at - 1, PARTICIPLE) || is(s, at - 1, INFINITIVE)) return null
  const infinitive = is(s, end, INFINITIVE) && !is(s, end, PARTICIPLE) && small(s, end) && s.finite[end] !== SURE
  // "gelernt, zu schweigen und nichts zu fragen", "kommen sehen"
  const governed = someAre(s, from, end, INFINITIVE | WITH_ZU) || s.low.slice(from, end).includes('zu') || /^(?:können|müssen|dürfen|sollen|wollen|mögen|lassen|sehen|hören|helfen|fühlen|brauchen|haben|sein|werden)$/.test(s.low[end])
  // "Er hat gerufen und die Kinder kommen."
  const other = s.finite.slice(at, end).some(Boolean) || subjectIn(s, at + 1, end, 'PLU')
  return infinitive && !governed && !other ? mark(end, end, [...new Set(lemmasOf(s.tokens[end]).flatMap(lemma => synth.forms(lemma, 'VER:PA2:NON')))], 'Zu „haben“ gehört auch hier das Partizip.') : null
}

/** "was er ihr noch sage sollte" */
const formBeforeModal: Rule = (s, at) => {
  const modal = at + 1
  if (!/e$/.test(s.low[at]) || !only(s, at, FINITE | REQUEST) || !is(s, at, FINITE) || !ends(s, modal) || !s.finite[modal] || !hasLemma(s.tokens[modal], /^(?:können|müssen|dürfen|sollen|wollen|mögen)$/) || !small(s, at)) return null
  const headed = /^(?:was|wie|wo|wen|wem|wer|dass|weil|ob|wenn|warum|wann|der|die|das|den|dem|obwohl|womit|wohin)$/.test(s.low[s.from[at]]) && at - s.from[at] > 1
  return headed && !COORDINATE.test(s.low[at - 1]) ? mark(at, at, [...new Set(lemmasOf(s.tokens[at]))], `Vor „${s.tokens[modal].text}“ steht der Infinitiv.`) : null
}

/** "Sie versuchte, das Fenster öffnen." */
const infinitiveWithoutZu: Rule = (s, at, { dict }) => {
  const asks = s.tokens[at].text === ',' && (s.finite[at - 1] || is(s, at - 1, PARTICIPLE)) && hasLemma(s.tokens[at - 1], /^(?:versuchen|wagen|anfangen|beginnen|weigern|vergessen)$/)
  if (!asks) return null
  const thing = phrase(s, at + 1)
  const verb = thing ? thing.noun + 1 : 0
  if (!thing?.det || !hasKind(thing.kinds, /^AKK/) || hasKind(thing.kinds, /^NOM\/PLU/) || !ends(s, verb) || !small(s, verb) || !only(s, verb, INFINITIVE | FINITE) || !is(s, verb, INFINITIVE)) return null
  const word = s.low[verb]
  // "aufmachen", "aufzumachen"
  const front = /^(?:ab|an|auf|aus|ein|mit|nach|vor|weg|zurück|zusammen|hinaus|herein|hoch|um)(?=\p{L}{4})/u.exec(word)?.[0]
  const within = front ? `${front}zu${word.slice(front.length)}` : ''
  const offers = word.startsWith('zu') && dict.lookup(word.slice(2)).some(({ tag }) => tag?.startsWith('VER:INF')) ? [`zu ${word.slice(2)}`, `zuzu${word.slice(2)}`] : [dict.lookup(within).some(({ tag }) => tag?.includes('EIZ')) ? within : `zu ${word}`]
  return mark(verb, verb, offers, 'Dem Infinitiv fehlt „zu“.')
}

/** "Er ging, ohne ein Wort sagen." */
const purposeWithoutZu: Rule = (s, at) => {
  const verb = s.to[at] - 1
  if (!/^(?:um|ohne|statt|anstatt)$/.test(s.low[at]) || s.tokens[at - 1].text !== ',' || verb < at + 2 || !small(s, verb) || !is(s, verb, INFINITIVE) || !only(s, verb, INFINITIVE | FINITE)) return null
  // "ohne dass dem anderen Federn wachsen", "der Mann, um den alle trauern"
  if (/^(?:dass|daß|ob|wen|was)$/.test(s.low[at + 1]) || s.clauses.has(at + 1) || /^(?:de[nmr]|die|das|dessen|deren|welche[nsrm]?)$/.test(s.low[at + 1]) && !hasKind(phrase(s, at + 1)?.kinds ?? new Set(), /^AKK/) || hasLemma(s.tokens[verb], /^(?:können|müssen|dürfen|sollen|wollen|mögen|werden|haben)$/)) return null
  const complete = s.low.slice(at, verb).includes('zu') || someAre(s, at, verb + 1, WITH_ZU) || s.finite.slice(at, verb).includes(SURE) || someAre(s, at + 1, at + 2, NUMBER)
  // "Sie wollte auf dem Boden schlafen, ohne Decke schlafen."
  const before = s.tokens.slice(s.from[at - 2], at - 1)
  const listed = before.some(word => hasLemma(word, /^(?:können|müssen|dürfen|sollen|wollen|mögen|werden|lassen)$/)) || !s.finite.slice(s.from[at - 2], at - 1).includes(SURE)
  return complete || listed ? null : mark(verb, verb, [`zu ${s.low[verb]}`], `Zu „${s.low[at]}“ gehört hier „zu“.`)
}

const TIMES = /(?:[Tt]ag|[Mm]onat|[Aa]bend|[Mm]orgen|[Ss]ommer|[Ww]inter|[Hh]erbst|[Mm]oment|[Aa]ugenblick|[Mm]eter|[Kk]ilometer|[Ss]chritt)$/

/** "Das ist meinen Bruder.", "Dort stand einen Mann." */
const subjectInAccusative: Rule = (s, at) => {
  const told = /^(?:das|dies|hier|dort|da)$/.test(s.low[at]) && opens(s, at) && s.finite[at + 1] === SURE
  const verbs = /^da?s|^dies$/.test(s.low[at]) ? /^sein$/ : /^(?:sein|stehen|sitzen|liegen|kommen|wohnen)$/
  const who = told && hasLemma(s.tokens[at + 1], verbs) && /^(?:k?einen|[mds]einen|unseren|ihren)$/.test(s.low[at + 2] ?? '') ? phrase(s, at + 2) : null
  if (!who || who.adjs.length || !allKinds(who.kinds, /^AKK\/SIN\/MAS/) || !ends(s, who.noun) || TIMES.test(s.tokens[who.noun].text) || !s.tokens[who.noun].readings.some(({ tag }) => tag === 'SUB:NOM:SIN:MAS')) return null
  return mark(at + 2, at + 2, [s.tokens[at + 2].text.slice(0, -2)], 'Wer oder was hier ist, steht im Nominativ.')
}

const OPENED = /^(?:Tür|Haustür|Fenster|Zeitung|Buch|Mantel|Hut|Jacke|Koffer|Schublade|Schrank|Kühlschrank|Vorhang|Brief|Radio|Fernseher)$/
/** What has its article behind a preposition wherever somebody does something there. */
const PLACES = /^(?:Küche|Schule|Stadt|Kirche|Wohnung|Bibliothek|Apotheke|Bäckerei|Hütte|Höhle|Tasche|Garage|Scheune|Tisch|Tür|Haustür|Schublade|Wand|Schrank|Stuhl|Sofa|Regal|Keller|Brücke|Fluss|Feuer|Fenster|Mauer|Herd|Koffer|Straße)$/
/** "bei Tisch", "von Wand zu Wand", "Er ging zu Tisch." */
const SAID = /^(?:(?:zu|vor|nach|unter) (?:tisch|schule|stadt)|(?:zu|mit|unter|vor|aus) (?:feuer|fluss|herd|stuhl|schrank|straße))$/
const MERGED: Record<string, string> = { 'an dem': 'am', 'in dem': 'im', 'zu dem': 'zum', 'zu der': 'zur', 'an das': 'ans', 'in das': 'ins' }

/** "Er legte den Schlüssel auf Tisch und ging." */
const articleBehindPreposition: Rule = (s, at) => {
  const noun = at + 1
  if (!/^(?:in|an|auf|aus|vor|hinter|neben|durch|zu)$/.test(s.low[at]) || !PLACES.test(s.tokens[noun]?.text ?? '') || SAID.test(`${s.low[at]} ${s.low[noun]}`) || !endsClause(s, noun)) return null
  // "in Küche und Keller", "Wand an Wand"
  if (COORDINATE.test(s.low[noun + 1] ?? '') && large(s, noun + 2) || s.low[at - 1] === s.low[noun] || s.low.slice(s.from[at], at).some(word => /^vo[nm]$/.test(word))) return null
  const [from] = half(s, at)
  const verb = s.finite.indexOf(SURE, from)
  const first = phrase(s, from)
  const told = verb > 0 && (subjectBefore(s, verb) || first?.det && first.noun === verb - 1 || /^(?:ich|er|sie|wir)$/.test(s.low[verb + 1]))
  // Whoever leaves out the subject too writes notes: "Schlüssel liegt auf Tisch."
  if (verb >= at || !told) return null
  // "Ich hab null Bock auf Schule."
  if (/^(?:bock|lust|hunger|appetit|angst)$/.test(s.low[at - 1])) return null
  // "Sein Spiel gewann an Feuer."
  if (s.low[noun] === 'feuer' && !hasLemma(s.tokens[verb], /^(?:sitzen|stehen|liegen|schlafen|hocken|kauern)$/)) return null
  const gender = s.tokens[noun].readings.find(({ tag }) => /^SUB:DAT:SIN/.test(tag ?? ''))?.tag?.slice(-3)
  const articles = gender && { MAS: ['dem', 'den'], FEM: ['der', 'die'], NEU: ['dem', 'das'] }[gender]
  if (!articles) return null
  const goes = hasLemma(s.tokens[verb], /^(?:gehen|laufen|kommen|rennen|treten|fahren|eilen|schleichen|legen|stellen|setzen|werfen|springen|klettern|stecken|hängen|packen)$/)
  const wanted = /^(?:aus|zu)$/.test(s.low[at]) ? [articles[0]] : s.low[at] === 'durch' ? [articles[1]] : goes ? [articles[1], articles[0]] : articles
  const offers = wanted.map(article => `${MERGED[`${s.low[at]} ${article}`] ?? `${s.tokens[at].text} ${article}`} ${s.tokens[noun].text}`)
  return mark(at, noun, offers, 'Hier fehlt der Artikel.')
}

/** "Er schlug Zeitung auf." */
const articleOfOpened: Rule = (s, at) => {
  const noun = s.tokens[at]
  const accusative = noun.readings.find(({ tag }) => /^SUB:AKK:SIN/.test(tag ?? ''))?.tag?.slice(-3)
  const article = accusative && { MAS: 'den', FEM: 'die', NEU: 'das' }[accusative]
  if (!article) return null
  const opened = OPENED.test(noun.text) && s.finite[at - 1] === SURE && subjectBefore(s, at - 1) && /^(?:auf|zu|an|aus)$/.test(s.low[at + 1] ?? '') && endsClause(s, at + 1)
  return opened ? mark(at, at, [`${article} ${noun.text}`], 'Hier fehlt der Artikel.') : null
}

/** Nothing is called by such a word and "ein": "eine Gute Idee". */
const PLAIN = /^(?:Alt|Jung|Gut|Schön|Neu|Arm|Reich|Hübsch|Fremd|Müd|Dick|Dünn|Klein|Groß|Lang|Kurz|Kalt|Warm|Leis|Laut|Schlecht|Stark|Schwach)e[rsn]?$/
const PARENTS = /^(?:Groß|Schwieger|Stief)?(?:mutter|vater|eltern|tochter|sohn)$|^(?:Familie|Akzent|Eltern)$/i
/** Animals that have such a name: "ein Kleiner Fuchs", "das Trojanische Pferd". */
const NAMED = /^(?:Pferd|Fuchs|Bär|Wolf|Vogel|Fisch|Frosch|Schlange|Spinne|Tiger|Affe|Hirsch|Ente|Gans|Wagen|Hund|Hexe|Prinz|König|Königin)$/

/** "eine Französische Großmutter", "eine Gute Idee", "Die Junge Frau lachte." */
const capitalAdjective: Rule = (s, at, { dict }) => {
  const { text } = s.tokens[at]
  const next = s.tokens[at + 1]?.text ?? ''
  if (s.old || !/^\p{Lu}\p{Ll}+e[nmrs]?$/u.test(text) || at + 1 >= s.to[at] || !is(s, at - 1, ARTICLE | POSSESSIVE) || !large(s, at + 1) || large(s, at + 2) || is(s, at + 1, NAME | UNKNOWN | NOMINAL) && next !== 'Junge') return null
  const from = /ische[nmrs]?$/.test(text) && !NAMED.test(next) && (LIVING.test(next) || PARENTS.test(next))
  // "Sie sah einem Alten Leid an."
  const some = PLAIN.test(text) && !NAMED.test(next) && /^k?ein(?:e[nrs]?)?$/.test(s.low[at - 1])
  const known = /^(?:Alte|Junge)$/.test(text) && /^(?:Frau|Hund|Nachbar|Nachbarin|Lehrer|Lehrerin)$/.test(next)
  if (!from && !some && !known) return null
  const readings = dict.lookup(text.toLowerCase())
  const agrees = readings.some(({ tag }) => tag?.startsWith('ADJ')) && common(s.tokens[at - 1], [{ ...s.tokens[at], readings }], s.tokens[at + 1]).size > 0
  return agrees ? mark(at, at, [text.toLowerCase()], 'Dieses Adjektiv wird kleingeschrieben.') : null
}

/** "Der Polizei Beamte" */
const officials: Rule = (s, at) => {
  const next = s.tokens[at + 1]?.text ?? ''
  const joined = /^(?:Polizei|Kriminal|Justiz|Zoll|Bank)$/.test(s.tokens[at].text) && /^(?:Beamte[nrm]?|Beamtin(?:nen)?)$/.test(next) && is(s, at - 1, ARTICLE | POSSESSIVE)
  return joined ? mark(at, at + 1, [s.tokens[at].text + next.toLowerCase()], 'Das schreibt man in einem Wort.') : null
}

/** The rules under the ids by which an author waves them away. */
const RULES: [id: string, rule: Rule][] = [
  ['CALVENOR_KOMMA_ZUVIEL', commaBehindHead],
  ['CALVENOR_FALL', articleInPreposition],
  ['CALVENOR_FALL', objectOfHaving],
  ['CALVENOR_FALL', someBehindPreposition],
  ['CALVENOR_FALL', whereItLies],
  ['PERSON_VERB', oneOfMany],
  ['CALVENOR_HILFSVERB', secondParticiple],
  ['CALVENOR_HILFSVERB', formBeforeModal],
  ['CALVENOR_HILFSVERB', infinitiveWithoutZu],
  ['CALVENOR_HILFSVERB', purposeWithoutZu],
  ['CALVENOR_FALL', subjectInAccusative],
  ['CALVENOR_ARTIKEL', articleOfOpened],
  ['CALVENOR_ARTIKEL', articleBehindPreposition],
  ['CALVENOR_KLEINSCHREIBUNG', capitalAdjective],
  ['CALVENOR_ZUSAMMEN', officials],
]

export const everyday = (s: Sentence, speaker: Speaker): Finding[] => lookedFor(RULES, s, speaker)
