import type { Finding } from '../../../../common/records'
import type { Speaker } from '../../types'
import { common } from './kinds'
import { lookedFor, mark, type Rule } from './marks'
import { LIVING, SOUTHERN } from './meanings'
import { allKinds, hasKind, inCase, phrase, subjectIn, type Phrase } from './phrases'
import { SURFACE } from './prepositions'
import { knows, tagFits } from './readings'
import {
  ARTICLE, COORDINATE, FINITE, INFINITIVE, NAME, NOMINAL, NUMBER, PARTICIPLE, PERSON, POSSESSIVE, REQUEST, SURE, UNKNOWN, WITH_ZU, among, ends, half, hasLemma, hasVerb, is, large, lemmasOf, oneOf, only, opens, persons, small, someAre, someOf, textAt, written, type Sentence,
} from './sentence'
import { inflected } from './subjects'
import { spelledLike } from './texts'

// Slips of everyday writing that a few words tell for sure. Each rule looks at one place, and finds one kind of mistake.

const endsClause = (s: Sentence, at: number): boolean => at + 1 >= half(s, at)[1]
const once = (words: string[]): string[] => [...new Set(words)]

/** Whether nobody but the subject can stand in front of the verb at a place: "ich", "der Junge", "meine Mutter". */
function subjectBefore(s: Sentence, verb: number): boolean {
  const [from] = half(s, verb)
  // "Er setzte sich und schlug …"
  if (from === verb && from > s.from[verb]) {
    const first = s.finite.indexOf(SURE, s.from[verb])
    return first < verb && !s.clauses.size && subjectBefore(s, first)
  }
  if (from === verb - 1) return oneOf(s, from, 'ich du er sie wir man')
  const first = phrase(s, from)
  if (!first?.det || first.noun !== verb - 1 || !hasKind(first.kinds, /^NOM/)) return false
  return allKinds(first.kinds, /^NOM/) || LIVING.test(s.tokens[first.noun].text)
}

/** "Wir blieben zu Hause, weil, der Wagen nicht ansprang." */
const commaBehindHead: Rule = (s, at) => {
  if (!oneOf(s, at, 'weil dass obwohl wenn ob bevor nachdem falls sobald') || textAt(s, at + 1) !== ',') return null
  const next = at + 2
  const end = s.to[next]
  const clause = is(s, next, ARTICLE | POSSESSIVE | PERSON) && end > next + 2 && s.finite[end - 1] === SURE && !hasVerb(s, next, end - 1)
  // "weil, wie du weißt, …"
  const inserted = textAt(s, end) === ','
  return clause && !inserted ? mark(at, at + 1, [s.tokens[at].text], 'Hinter dem Wort, das den Nebensatz einleitet, steht kein Komma.') : null
}

const WOMANLY: Record<string, string> = { zum: 'zur', vom: 'von der', beim: 'bei der', im: 'in der', am: 'an der' }

/** "Sie ging zum Tür." */
const articleInPreposition: Rule = (s, at, { dict }) => {
  const right = Object.hasOwn(WOMANLY, s.low[at]) ? WOMANLY[s.low[at]] : undefined
  const noun = at + 1
  const next = noun + 1
  if (!right || noun >= s.to[at] || !large(s, noun) || is(s, noun, NAME | UNKNOWN | NOMINAL)) return null
  // "zum Tür-Modell", "beim Vier zu vier", "vom Wahrheit sagen"
  if (large(s, next) || /^[-–/’']$/.test(textAt(s, next)) || s.low[next] === 'zu' && is(s, next + 1, NUMBER) || is(s, next, INFINITIVE)) return null
  const { text } = s.tokens[noun]
  if (SOUTHERN.test(text)) return null
  const tags = dict.lookup(text).map(({ tag }) => tag ?? '')
  const feminine = tags.includes('SUB:DAT:SIN:FEM') && tags.every(tag => /^SUB:\w+:(?:SIN|PLU):FEM$/.test(tag))
  return feminine ? mark(at, at, [spelledLike(textAt(s, at), right)], `„${text}“ ist weiblich.`) : null
}

/** "Der Junge hatte kein Hunger." */
const objectOfHaving: Rule = (s, at, { synth }) => {
  if (s.finite[at] !== SURE || !hasLemma(s.tokens[at], /^haben$/) || !subjectBefore(s, at)) return null
  const object = phrase(s, at + 1)
  if (!object?.det || !/^(?:ein|kein|mein|dein|sein|unser)$/.test(object.det.text)) return null
  if (!allKinds(object.kinds, /^NOM\/SIN\/MAS/) || !endsClause(s, object.noun)) return null
  const offers = inCase(s, object, 'AKK', synth).filter(offer => /^\p{L}+en /u.test(offer))
  return mark(at + 1, object.noun, offers, 'Das Subjekt steht schon da: Hier gehört der Akkusativ hin.')
}

/** "mit ein paar Freunde" */
const someBehindPreposition: Rule = (s, at, { synth }) => {
  const noun = at + 3
  if (!synth || !oneOf(s, at, 'mit von bei aus nach seit zu') || s.low[at + 1] !== 'ein' || textAt(s, at + 2) !== 'paar') return null
  if (noun >= s.to[at] || !large(s, noun) || is(s, noun, NAME | UNKNOWN | NOMINAL)) return null
  const nouns = s.tokens[noun].readings.filter(({ tag }) => tag?.startsWith('SUB'))
  if (!nouns.every(({ tag }) => /^SUB:(?:(?:NOM|AKK|GEN):PLU|DAT:SIN:(?:MAS|NEU))/.test(tag!))) return null
  const several = nouns.filter(({ tag }) => tag!.includes(':PLU:'))
  return mark(noun, noun, once(several.flatMap(({ lemma, tag }) => synth.forms(lemma!, tag!.replace(/NOM|AKK|GEN/, 'DAT')))), `Nach „${s.low[at]}“ steht der Dativ.`)
}

/** "Der Brief lag auf den Tisch." */
const whereItLies: Rule = (s, at, { synth }) => {
  if (!oneOf(s, at, 'auf in an unter hinter neben vor') || s.low[at + 1] !== 'den' || s.low[at - 1] === 'bis') return null
  const place = phrase(s, at + 1)
  if (!place?.det || !allKinds(place.kinds, /^AKK\/SIN\/MAS/) || !SURFACE.test(s.tokens[place.noun].text) || !endsClause(s, place.noun)) return null
  const [from] = half(s, at)
  const verbs = s.tokens.slice(from, at).flatMap((_, no) => s.finite[from + no] ? [from + no] : [])
  const lemmas = verbs.length === 1 ? lemmasOf(s.tokens[verbs[0]]) : []
  const lies = lemmas.length > 0 && lemmas.every(lemma => /^(?:liegen|sitzen|stehen)$/.test(lemma))
  return lies && !someAre(s, verbs[0] + 1, at, PARTICIPLE | INFINITIVE) ? mark(at + 1, place.noun, inCase(s, place, 'DAT', synth).slice(0, 1), 'Wo etwas ist, sagt der Dativ.') : null
}

/** "Keiner der Gäste haben es bemerkt." */
const oneOfMany: Rule = (s, at, { synth }) => {
  if (!oneOf(s, at, 'keiner keine keines einer eine eines jeder jede jedes') || !opens(s, at)) return null
  if (!oneOf(s, at + 1, 'der dieser meiner seiner ihrer unserer')) return null
  const all = phrase(s, at + 1)
  const verb = all ? all.noun + 1 : 0
  if (!all?.det || !hasKind(all.kinds, /^GEN\/PLU/) || verb >= s.to[at] || !s.finite[verb] || !small(s, verb)) return null
  for (let place = verb + 1; place < s.to[at]; place++) if (s.finite[place] === SURE && !is(s, place, PARTICIPLE)) return null
  const numbers = persons(s.tokens[verb])
  if (!numbers.has('3:PLU') || numbers.has('3:SIN')) return null
  return mark(verb, verb, inflected(s.tokens[verb], '3:SIN', synth), `Zu „${s.tokens[at].text}“ gehört die Einzahl.`)
}

const GOVERNS = among('können müssen dürfen sollen wollen mögen lassen sehen hören helfen fühlen brauchen haben sein werden')

/** "Er hatte den Brief gelesen und dann wegwerfen." */
const secondParticiple: Rule = (s, at, { synth }) => {
  if (!COORDINATE.test(s.low[at]) || !synth || !is(s, at - 1, PARTICIPLE) || is(s, at - 1, INFINITIVE)) return null
  const [from] = half(s, at - 1)
  const last = half(s, at + 1)[1] - 1
  if (last <= at + 1 || last + 1 !== s.to[at] || !is(s, last, INFINITIVE) || is(s, last, PARTICIPLE) || !small(s, last) || s.finite[last] === SURE) return null
  const helped = s.tokens.some((word, place) => place >= from && place < at && s.finite[place] === SURE && /^(?:habe|hast|hat|hatte|hattest)$/.test(word.text))
  // "gelernt, zu schweigen und nichts zu fragen", "kommen sehen"
  if (!helped || someAre(s, from, last, INFINITIVE | WITH_ZU) || someOf(s, from, last, 'zu') || GOVERNS.test(s.low[last])) return null
  // "Er hat gerufen und die Kinder kommen."
  if (s.finite.slice(at, last).some(Boolean) || subjectIn(s, at + 1, last, 'PLU')) return null
  return mark(last, last, once(lemmasOf(s.tokens[last]).flatMap(lemma => synth.forms(lemma, 'VER:PA2:NON'))), 'Zu „haben“ gehört auch hier das Partizip.')
}

/** "was er ihr noch sage sollte" */
const formBeforeModal: Rule = (s, at) => {
  const modal = at + 1
  if (!/e$/.test(s.low[at]) || !small(s, at) || !is(s, at, FINITE) || !only(s, at, FINITE | REQUEST) || COORDINATE.test(s.low[at - 1])) return null
  if (!ends(s, modal) || !s.finite[modal] || !hasLemma(s.tokens[modal], /^(?:können|müssen|dürfen|sollen|wollen|mögen)$/)) return null
  const headed = oneOf(s, s.from[at], 'was wie wo wen wem wer dass weil ob wenn warum wann der die das den dem obwohl womit wohin')
  return headed && at - s.from[at] > 1 ? mark(at, at, once(lemmasOf(s.tokens[at])), `Vor „${s.tokens[modal].text}“ steht der Infinitiv.`) : null
}

/** "Sie versuchte, das Fenster öffnen." */
const infinitiveWithoutZu: Rule = (s, at, { dict }) => {
  const asks = textAt(s, at) === ',' && (s.finite[at - 1] || is(s, at - 1, PARTICIPLE))
  if (!asks || !hasLemma(s.tokens[at - 1], /^(?:versuchen|wagen|anfangen|beginnen|weigern|vergessen)$/)) return null
  const thing = phrase(s, at + 1)
  const verb = thing ? thing.noun + 1 : 0
  if (!thing?.det || !hasKind(thing.kinds, /^AKK/) || hasKind(thing.kinds, /^NOM\/PLU/)) return null
  if (!ends(s, verb) || !small(s, verb) || !only(s, verb, INFINITIVE | FINITE) || !is(s, verb, INFINITIVE)) return null
  return mark(verb, verb, withZu(s.low[verb], dict), 'Dem Infinitiv fehlt „zu“.')
}

/** "zu öffnen", "aufzumachen"; of "zusehen" both "zu sehen" and "zuzusehen" */
function withZu(verb: string, dict: Speaker['dict']): string[] {
  if (verb.startsWith('zu') && knows(dict, verb.slice(2), /^VER:INF/)) return [`zu ${verb.slice(2)}`, `zuzu${verb.slice(2)}`]
  const front = /^(?:ab|an|auf|aus|ein|mit|nach|vor|weg|zurück|zusammen|hinaus|herein|hoch|um)(?=\p{L}{4})/u.exec(verb)?.[0]
  const within = front ? `${front}zu${verb.slice(front.length)}` : ''
  return [knows(dict, within, /EIZ/) ? within : `zu ${verb}`]
}

const MODAL = /^(?:können|müssen|dürfen|sollen|wollen|mögen|werden|haben)$/
const TAKES_INFINITIVE = /^(?:können|müssen|dürfen|sollen|wollen|mögen|werden|lassen)$/

/** "Er ging, ohne ein Wort sagen." */
const purposeWithoutZu: Rule = (s, at) => {
  const verb = s.to[at] - 1
  const next = at + 1
  if (!oneOf(s, at, 'um ohne statt anstatt') || textAt(s, at - 1) !== ',' || verb < at + 2) return null
  if (!small(s, verb) || !is(s, verb, INFINITIVE) || !only(s, verb, INFINITIVE | FINITE) || hasLemma(s.tokens[verb], MODAL)) return null
  // "ohne dass dem anderen Federn wachsen", "der Mann, um den alle trauern"
  if (oneOf(s, next, 'dass daß ob wen was') || s.clauses.has(next)) return null
  if (/^(?:de[nmr]|die|das|dessen|deren|welche[nsrm]?)$/.test(s.low[next]) && !hasKind(phrase(s, next)?.kinds ?? new Set(), /^AKK/)) return null
  if (someOf(s, at, verb, 'zu') || someAre(s, at, verb + 1, WITH_ZU) || hasVerb(s, at, verb) || is(s, next, NUMBER)) return null
  // "Sie wollte auf dem Boden schlafen, ohne Decke schlafen."
  const from = s.from[at - 2]
  const listed = !hasVerb(s, from, at - 1) || s.tokens.slice(from, at - 1).some(word => hasLemma(word, TAKES_INFINITIVE))
  return listed ? null : mark(verb, verb, [`zu ${s.low[verb]}`], `Zu „${s.low[at]}“ gehört hier „zu“.`)
}

const TIMES = /(?:[Tt]ag|[Mm]onat|[Aa]bend|[Mm]orgen|[Ss]ommer|[Ww]inter|[Hh]erbst|[Mm]oment|[Aa]ugenblick|[Mm]eter|[Kk]ilometer|[Ss]chritt)$/

/** "Das ist meinen Bruder.", "Dort stand einen Mann." */
const subjectInAccusative: Rule = (s, at) => {
  const verb = at + 1
  const article = at + 2
  if (!oneOf(s, at, 'das dies hier dort da') || !opens(s, at) || s.finite[verb] !== SURE) return null
  const verbs = oneOf(s, at, 'das dies') ? /^sein$/ : /^(?:sein|stehen|sitzen|liegen|kommen|wohnen)$/
  if (!hasLemma(s.tokens[verb], verbs) || !oneOf(s, article, 'einen keinen meinen deinen seinen unseren ihren')) return null
  const who = phrase(s, article)
  if (!who || who.adjs.length || !allKinds(who.kinds, /^AKK\/SIN\/MAS/) || !ends(s, who.noun)) return null
  // A time or a way is nobody.
  if (TIMES.test(s.tokens[who.noun].text) || !tagFits(s.tokens[who.noun], /^SUB:NOM:SIN:MAS$/)) return null
  return mark(article, article, [s.tokens[article].text.slice(0, -2)], 'Wer oder was hier ist, steht im Nominativ.')
}

/** What has its article behind a preposition wherever somebody does something there. */
const PLACES = among(`
  Küche Schule Stadt Kirche Wohnung Bibliothek Apotheke Bäckerei Hütte Höhle Tasche Garage Scheune Tisch Tür Haustür Schublade Wand
  Schrank Stuhl Sofa Regal Keller Brücke Fluss Feuer Fenster Mauer Herd Koffer Straße`)
/** "bei Tisch", "von Wand zu Wand", "Er ging zu Tisch." */
const SAID = /^(?:(?:zu|vor|nach|unter) (?:tisch|schule|stadt)|(?:zu|mit|unter|vor|aus) (?:feuer|fluss|herd|stuhl|schrank|straße))$/
const MERGED: Record<string, string> = { 'an dem': 'am', 'in dem': 'im', 'zu dem': 'zum', 'zu der': 'zur', 'an das': 'ans', 'in das': 'ins' }
const GOES = among('gehen laufen kommen rennen treten fahren eilen schleichen legen stellen setzen werfen springen klettern stecken hängen packen')

/** "Er legte den Schlüssel auf Tisch und ging." */
const articleBehindPreposition: Rule = (s, at) => {
  const noun = at + 1
  if (!oneOf(s, at, 'in an auf aus vor hinter neben durch zu') || !PLACES.test(textAt(s, noun)) || !endsClause(s, noun)) return null
  // "in Küche und Keller", "Wand an Wand", "von Tür zu Tür"
  if (COORDINATE.test(s.low[noun + 1] ?? '') && large(s, noun + 2) || s.low[at - 1] === s.low[noun] || someOf(s, s.from[at], at, 'von vom')) return null
  const verb = s.finite.indexOf(SURE, half(s, at)[0])
  // Whoever leaves out the subject too writes notes: "Schlüssel liegt auf Tisch."
  if (verb < 1 || verb >= at || !tellsWho(s, verb)) return null
  // "Er ging zu Tisch.", "Ich hab null Bock auf Schule."
  if (SAID.test(`${s.low[at]} ${s.low[noun]}`) || oneOf(s, at - 1, 'bock lust hunger appetit angst')) return null
  // "Sein Spiel gewann an Feuer."
  if (s.low[noun] === 'feuer' && !hasLemma(s.tokens[verb], /^(?:sitzen|stehen|liegen|schlafen|hocken|kauern)$/)) return null
  const articles = articlesOf(s, noun)
  if (!articles) return null
  const [there, thither] = articles
  const wanted = oneOf(s, at, 'aus zu') ? [there] : s.low[at] === 'durch' ? [thither] : hasLemma(s.tokens[verb], GOES) ? [thither, there] : articles
  const offers = wanted.map(article => `${MERGED[`${s.low[at]} ${article}`] ?? `${s.tokens[at].text} ${article}`} ${s.tokens[noun].text}`)
  return mark(at, noun, offers, 'Hier fehlt der Artikel.')
}

/** Whether the subject of a verb is there: "Er legte", "legte er", "Der Mann legte" */
function tellsWho(s: Sentence, verb: number): boolean {
  const first: Phrase | null = phrase(s, half(s, verb)[0])
  return subjectBefore(s, verb) || !!first?.det && first.noun === verb - 1 || oneOf(s, verb + 1, 'ich er sie wir')
}

/** The article of a noun where something is, and where it gets to. */
function articlesOf(s: Sentence, noun: number): [there: string, thither: string] | undefined {
  const gender = s.tokens[noun].readings.find(({ tag }) => /^SUB:DAT:SIN/.test(tag ?? ''))?.tag?.slice(-3)
  const articles: Record<string, [string, string]> = { MAS: ['dem', 'den'], FEM: ['der', 'die'], NEU: ['dem', 'das'] }
  return gender ? articles[gender] : undefined
}

const OPENED = 'Tür Haustür Fenster Zeitung Buch Mantel Hut Jacke Koffer Schublade Schrank Kühlschrank Vorhang Brief Radio Fernseher'

/** "Er schlug Zeitung auf." */
const articleOfOpened: Rule = (s, at) => {
  if (!written(s, at, OPENED) || s.finite[at - 1] !== SURE || !oneOf(s, at + 1, 'auf zu an aus')) return null
  const accusative = s.tokens[at].readings.find(({ tag }) => /^SUB:AKK:SIN/.test(tag ?? ''))?.tag?.slice(-3)
  const article = accusative && { MAS: 'den', FEM: 'die', NEU: 'das' }[accusative]
  return article && subjectBefore(s, at - 1) && endsClause(s, at + 1) ? mark(at, at, [`${article} ${s.tokens[at].text}`], 'Hier fehlt der Artikel.') : null
}

/** Nothing is called by such a word and "ein": "eine Gute Idee". */
const PLAIN = /^(?:Alt|Jung|Gut|Schön|Neu|Arm|Reich|Hübsch|Fremd|Müd|Dick|Dünn|Klein|Groß|Lang|Kurz|Kalt|Warm|Leis|Laut|Schlecht|Stark|Schwach)e[rsn]?$/
const PARENTS = /^(?:Groß|Schwieger|Stief)?(?:mutter|vater|eltern|tochter|sohn)$|^(?:Familie|Akzent|Eltern)$/i
/** Animals that have such a name: "ein Kleiner Fuchs", "das Trojanische Pferd". */
const NAMED = among('Pferd Fuchs Bär Wolf Vogel Fisch Frosch Schlange Spinne Tiger Affe Hirsch Ente Gans Wagen Hund Hexe Prinz König Königin')

/** "eine Französische Großmutter", "eine Gute Idee", "Die Junge Frau lachte." */
const capitalAdjective: Rule = (s, at, { dict }) => {
  const { text } = s.tokens[at]
  const noun = at + 1
  const next = textAt(s, noun)
  if (s.old || !/^\p{Lu}\p{Ll}+e[nmrs]?$/u.test(text) || !is(s, at - 1, ARTICLE | POSSESSIVE)) return null
  if (noun >= s.to[at] || !large(s, noun) || large(s, noun + 1) || is(s, noun, NAME | UNKNOWN | NOMINAL) && next !== 'Junge') return null
  const from = /ische[nmrs]?$/.test(text) && !NAMED.test(next) && (LIVING.test(next) || PARENTS.test(next))
  // "Sie sah einem Alten Leid an."
  const some = PLAIN.test(text) && !NAMED.test(next) && /^k?ein(?:e[nrs]?)?$/.test(s.low[at - 1])
  const known = /^(?:Alte|Junge)$/.test(text) && /^(?:Frau|Hund|Nachbar|Nachbarin|Lehrer|Lehrerin)$/.test(next)
  if (!from && !some && !known) return null
  const readings = dict.lookup(text.toLowerCase())
  const agrees = readings.some(({ tag }) => tag?.startsWith('ADJ')) && common(s.tokens[at - 1], [{ ...s.tokens[at], readings }], s.tokens[noun]).size > 0
  return agrees ? mark(at, at, [text.toLowerCase()], 'Dieses Adjektiv wird kleingeschrieben.') : null
}

/** "Der Polizei Beamte" */
const officials: Rule = (s, at) => {
  const next = textAt(s, at + 1)
  const joined = written(s, at, 'Polizei Kriminal Justiz Zoll Bank') && /^(?:Beamte[nrm]?|Beamtin(?:nen)?)$/.test(next) && is(s, at - 1, ARTICLE | POSSESSIVE)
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
