import type { Finding } from '../../../../common/records'
import type { Reading, Speaker } from '../../types'
import { common } from './kinds'
import { MEASURE } from './mixups'
import { allKinds } from './phrases'
import { mayGoOn } from './doubts'
import {
  ADVERB, ARTICLE, BARE, COORDINATE, DECLINED, FINITE, INFINITIVE, NAME, NOMINAL, NOUN, NUMBER, PARTICIPLE, PERSON, POSSESSIVE, PREPOSITION, PRONOUN, REQUEST, SURE, WITH_ZU, ends, half, hasLemma, is, isMark, large, lemmasOf, only, opens, range, small, wordAt, type Sentence,
} from './sentence'

// Words written in two that are one, and in one that are two.

/** What is written in two words, or three. */
const GLUED: Record<string, string> = Object.fromEntries(`garnicht gar nicht/garnichts gar nichts/garkein gar kein/garkeine gar keine/garkeinen gar keinen/garkeiner gar keiner/garkeins gar keins/aufjedenfall auf jeden Fall/aufkeinenfall auf keinen Fall/vorallem vor allem
vorallendingen vor allen Dingen/aufeinmal auf einmal/nochmehr noch mehr/nochnie noch nie/nochimmer noch immer/immernoch immer noch/schonwieder schon wieder/sogut so gut/umsomehr umso mehr/zuende zu Ende/soetwas so etwas/vielzuviel viel zu viel
ohnedas ohne das/imvoraus im Voraus/aufgrundvon aufgrund von/nachwievor nach wie vor/unteranderem unter anderem/trotzallem trotz allem/ausversehen aus Versehen/zumglück zum Glück/zumbeispiel zum Beispiel/inordnung in Ordnung/imgrunde im Grunde
aufmal auf einmal/wiegesagt wie gesagt/jenachdem je nachdem/vonwegen von wegen/zufuß zu Fuß/zufuss zu Fuß/überhauptnicht überhaupt nicht/darüberhinaus darüber hinaus/mitmir mit mir
desweiteren des Weiteren/abundzu ab und zu/kurzvor kurz vor/achso ach so/ohja oh ja/allesmögliche alles Mögliche/vielzu viel zu/wielange wie lange/solangsam so langsam/nichtmehr nicht mehr/nichtmal nicht mal/wiesehr wie sehr/garniemand gar niemand/vorkurzem vor kurzem/seitkurzem seit kurzem/seitlangem seit langem/beiweitem bei weitem/vonneuem von neuem/allesandere alles andere/sovielzu so viel zu/nochnicht noch nicht/nochnichts noch nichts/nochkein noch kein/nochkeine noch keine`
  .split(/[/\n]/).map(row => [row.slice(0, row.indexOf(' ')), row.slice(row.indexOf(' ') + 1)]))

/** The readings of a compound: its own, or those of its last part where the first can stand in front of others. */
function compounded(joined: string, tail: string, dict: Speaker['dict']): Reading[] {
  const own = dict.lookup(joined).filter(({ tag }) => tag?.startsWith('SUB'))
  return own.length || joined.length - tail.length < 4 ? own : dict.lookup(tail).filter(({ tag }) => /^SUB:(?!ADJ)/.test(tag ?? ''))
}

const clauseBehind = (s: Sentence, at: number): boolean => /^(?:ich|du|er|sie|es|wir|ihr|man)$/.test(wordAt(s, at + 2)) && s.finite[s.to[at] - 1] === SURE && s.to[at] - at > 3 && s.finite[at + 3] !== SURE
const alone = (s: Sentence, at: number): boolean => !is(s, at + 2, ARTICLE | POSSESSIVE | DECLINED | NOUN) || ends(s, at + 1)
/** "von einander fremden Leuten", "von einander ins Wort fallenden Stimmen" */
const qualifies = (s: Sentence, at: number): boolean => {
  for (let place = at; place < s.to[at]; place++) {
    if (is(s, place, ARTICLE | POSSESSIVE) || s.finite[place] === SURE || COORDINATE.test(s.low[place])) return false
    if (is(s, place, DECLINED) && small(s, place) && large(s, place + 1)) return true
  }
  return false
}
/** "um einander zu helfen": whether an infinitive with "zu" ends the stretch, so that "um" belongs to it. */
const toDo = (s: Sentence, from: number): boolean =>
  s.tokens.slice(from, s.to[from - 1]).some((_, no) => is(s, from + no, WITH_ZU) || s.low[from + no] === 'zu' && is(s, from + no + 1, INFINITIVE))
/** "der Brief, nach dem er gefragt hatte", "der Tag, seit dem sie schweigt" */
const ofHim = (s: Sentence, at: number): boolean => opens(s, at) && s.tokens[at - 1]?.text === ','
  && s.tokens.slice(s.from[at - 2], at - 1).some(({ readings }, no) => large(s, s.from[at - 2] + no) && readings.some(({ tag }) => /^SUB:.*:SIN:(?:MAS|NEU)/.test(tag ?? '')))
/** Words written in two, and what shows that one is meant. */
const SPLIT: Record<string, (s: Sentence, at: number) => boolean> = {
  'nach dem': (s, at) => clauseBehind(s, at) && !ofHim(s, at), 'seit dem': (s, at) => clauseBehind(s, at) && !ofHim(s, at), 'trotz dem': (s, at) => ends(s, at + 1) || opens(s, at) && s.finite[at + 2] === SURE, 'zu erst': () => true, 'zu letzt': () => true, 'viel leicht': (s, at) => !ends(s, at + 1) && !s.low.includes('zu'), 'über all': alone,
  'zu sammen': () => true, 'all ein': alone, 'viel mehr': () => false, 'wo hin': (s, at) => !is(s, at + 2, PERSON) || true, 'da nach': () => false, 'so gar': (s, at) => !/^(?:nicht|nichts|niemand\w*|kein\w*)$/.test(wordAt(s, at + 2)), 'ein ander': alone, 'gegen über': (s, at) => small(s, at), 'da mit': () => false, 'ob wohl': (s, at) => /^(?:ich|du|er|sie|es|wir|ihr|man)$/.test(wordAt(s, at + 2)) && opens(s, at),
  // "mit einander", but "von einander fremden Leuten"
  ...Object.fromEntries('an auf aus bei durch für gegen hinter in mit nach neben über unter von vor zu um'.split(' ').map(word => [`${word} einander`, (s: Sentence, at: number) => !s.old && !qualifies(s, at + 2) && !(word === 'um' && toDo(s, at + 2))])),
  'eben so': (s, at) => !s.old && is(s, at + 2, BARE | ADVERB | PRONOUN) && s.low.slice(at + 3, s.to[at]).includes('wie'),
  // "In dem sie schwieg, gab sie ihm recht."
  'in dem': (s, at) => at === 1 && is(s, 3, PERSON) && s.finite[s.to[1] - 1] === SURE && s.tokens[s.to[1]]?.text === ',' && s.finite[s.to[1] + 1] === SURE,
  'ein mal': (s, at) => small(s, at + 1) && !is(s, at + 2, DECLINED),
  'vor bei': () => true, 'des halb': () => true, 'des wegen': () => true, 'da bei': () => false, 'im mer': () => true, 'hin ter': () => true, 'ge nau': () => true,
}

/** "Kölner", "Bremer": where something is from. */
const townly = (text: string, dict: Speaker['dict']): boolean => text.endsWith('er') && [text.slice(0, -2), `${text.slice(0, -2)}en`, text.slice(0, -1)].some(town => dict.lookup(town).some(({ tag }) => tag?.startsWith('EIG')))
  || /en$/.test(text) && !dict.lookup(text).some(({ tag }) => tag === 'SUB:NOM:SIN:MAS') && dict.lookup(text.toLowerCase()).some(({ tag }) => /^ADJ:[NGDA]/.test(tag ?? ''))
  || /^(?:Richtung|Münchner|Zürcher|Basler|Dresdner|Schweizer)$/.test(text)

/** What parts from a verb and is written apart by mistake: "zurück gekommen", "auf zu stehen". */
const PARTS = /^(?:ab|an|auf|aus|ein|fort|herab|heran|herauf|heraus|herbei|herein|herüber|herum|herunter|hervor|hinab|hinauf|hinaus|hinein|hinüber|hinunter|hinzu|los|mit|nieder|rauf|raus|rein|rüber|rum|runter|um|vor|voran|voraus|vorbei|weg|zurück|nach|teil|statt|durch|entgegen|dar|empor|umher|zu|bei|kaputt)$/

/** "vom Fenster aus gesehen", "von klein auf gelernt", "von da an gewusst" */
const fromThere = (s: Sentence, at: number): boolean => /^(?:aus|auf|an|ab)$/.test(s.low[at]) && s.low.slice(half(s, at)[0], at).some(word => /^vo[nm]$/.test(word))

export function apart(s: Sentence, { dict }: Speaker): Finding[] {
  const found: Finding[] = []
  const known = (joined: string, shape: RegExp): boolean => dict.lookup(joined).some(({ tag }) => shape.test(tag ?? ''))
  const put = (from: number, to: number, right: string, message = 'Das schreibt man in einem Wort.'): void => {
    const [first, last] = [s.tokens[from], s.tokens[to]]
    if (!first.immune && !last.immune) found.push({ at: first.at, length: last.at + last.text.length - first.at, message, replacements: [right], rule: 'CALVENOR_ZUSAMMEN' })
  }
  for (let at = 1; at < s.tokens.length; at++) {
    const glued = Object.hasOwn(GLUED, s.low[at]) && !dict.lookup(s.low[at]).length ? GLUED[s.low[at]] : undefined
    if (glued) put(at, at, large(s, at) ? glued.charAt(0).toUpperCase() + glued.slice(1) : glued, `Das schreibt man getrennt: „${glued}“.`)
  }
  for (let at = 1; at < s.tokens.length - 1; at++) {
    const one = s.low[at]
    const next = at + 1
    if (next >= s.to[at]) continue
    if (PARTS.test(one) && small(s, at) && small(s, next) && !fromThere(s, at) && !COORDINATE.test(s.low[at - 1])) {
      // "Er fängt an zu lachen": the word belongs to the verb in front.
      const taken = s.low.slice(s.from[at], at).some(word => dict.lookup(word).flatMap(({ lemma, tag }) => tag?.startsWith('VER') ? [lemma!] : []).some(lemma => !/^(?:haben|sein|werden)$/.test(lemma) && known(one + lemma, /^VER/)))
      if (taken && s.low[next] !== 'einander') continue
      // "auf zu stehen"
      if (s.low[next] === 'zu' && next + 1 < s.to[at] && only(s, next + 1, INFINITIVE | FINITE | PARTICIPLE | REQUEST) && known(`${one}zu${s.low[next + 1]}`, /EIZ/) && !/^(?:um|nach|vor|bei|zu|mit)$/.test(one)) {
        put(at, next + 1, `${one}zu${s.low[next + 1]}`)
        continue
      }
      const done = is(s, next, PARTICIPLE) && !is(s, next, FINITE | DECLINED) || is(s, next, PARTICIPLE) && (next + 1 >= s.to[at] || s.finite[next + 1] > 0) && !s.finite[next]
      const auxiliary = s.tokens.slice(...half(s, at)).some((token, no) => s.finite[half(s, at)[0] + no] > 0 && hasLemma(token, /^(?:haben|sein|werden)$/))
      if (one === 'vor' && s.low[at - 1] === 'außen') continue
      // "kaputt gemacht" is right as well, "kaputt gegangen" is not.
      if (one === 'kaputt' && s.low[next] !== 'gegangen') continue
      if (done && auxiliary && s.low[next] !== 'gewesen' && known(one + s.low[next], /^VER:PA2/) && !is(s, at - 1, PREPOSITION) && !/^(?:da|hier|dort|nach|bis|durch|und|mehr|weit|von|ein)$/.test(s.low[at - 1]) && !(one === 'zu' || one === 'bei' || one === 'durch' && is(s, at - 1, NOUN))) put(at, next, one + s.low[next])
    }
    // "Ich würde gern mit kommen."
    if (/^(?:mit|ein|auf|an|ab|aus|weg|zurück|los|vorbei|herein|hinaus|rein|raus|vor|nach|teil|fern)$/.test(one) && s.low[at - 1] !== 'außen' && small(s, at) && small(s, next) && ends(s, next) && is(s, next, INFINITIVE) && only(s, next, INFINITIVE | FINITE) && !s.finite.slice(at, next).includes(SURE) && known(one + s.low[next], /^VER:INF/)
      && s.tokens.slice(s.from[at], at).some((token, no) => s.finite[s.from[at] + no] === SURE && hasLemma(token, /^(?:können|müssen|wollen|sollen|dürfen|mögen|werden)$/)) && !COORDINATE.test(s.low[at - 1]) && !is(s, at - 1, NOUN) && !fromThere(s, at)) put(at, next, one + s.low[next])
    if (one === 'zu' && /^(?:gehört|geschaut|gesehen|gemacht|gestimmt|genommen|gesagt)$/.test(s.low[next]) && ends(s, next) && range(s, at).some(word => /^(?:habe|hast|hat|haben|habt|hatte|hatten|hattest)$/.test(word))) put(at, next, one + s.low[next])
    if (/^(?:der|die|das|dem|den|des)$/.test(one) && /^selben?$/.test(s.low[next]) && small(s, next)) put(at, next, s.tokens[at].text + s.low[next])
    // "nach dem er gegessen hatte", "zu erst"
    const split = SPLIT[`${one} ${s.low[next]}`]
    if (split?.(s, at)) put(at, next, s.tokens[at].text + s.low[next])
    if (one === 'all' && s.low[next] === 'zu' && small(s, at) && is(s, next + 1, BARE | DECLINED)) put(at, next, 'allzu')
    // "Sie blieb solange im Wasser, bis sie fror."
    if (one === 'solange' && !opens(s, at) && !s.clauses.has(at) && s.tokens[s.to[at]]?.text === ',' && s.low[s.to[at] + 1] === 'bis') put(at, at, 'so lange', 'Das schreibt man getrennt: „so lange, bis“.')
    // "vom ihrer Kindheit"
    const plain = ({ vom: 'von', im: 'in', am: 'an', beim: 'bei', zum: 'zu', zur: 'zu' } as Record<string, string>)[one]
    if (plain && /^(?:mein|dein|sein|ihr|unser|eur)(?:em|er|en)$/.test(s.low[next]) && small(s, next) && large(s, next + 1) && is(s, next + 1, NOUN) && !is(s, next + 2, DECLINED)) put(at, at, large(s, at) ? plain.charAt(0).toUpperCase() + plain.slice(1) : plain, `In „${s.tokens[at].text}“ steckt schon ein Artikel.`)
    // "im Garten Haus"
    if (/^(?:im|am|zum|beim|vom)$/.test(one) && large(s, next) && large(s, next + 1) && next + 1 < s.to[at] && is(s, next, NOUN) && is(s, next + 1, NOUN) && !is(s, next, NAME | DECLINED) && !is(s, next + 1, NAME | NOMINAL) && s.finite[next + 2] === SURE && !MEASURE.test(s.tokens[next].text)) {
      const joined = s.tokens[next].text + s.low[next + 1]
      if (dict.lookup(joined).some(({ tag }) => /^SUB:DAT:SIN:(?:MAS|NEU)/.test(tag ?? ''))) put(next, next + 1, joined)
    }
    const whole = compound(s, at, dict)
    if (whole) put(at, next, whole)
  }
  return found
}

/** What is measured, poured or called so: "ein Stück Kuchen", "der Herr Doktor". */
const PORTION = /^(?:Stück|Tasse|Glas|Art|Sorte|Herr|Frau|Doktor|Teil|Satz|Haufen|Menge|Flasche|Schale|Korb|Sack|Kanne|Becher|Teller|Topf|Eimer)$/
/** Whose they are, as poets put it in front: "der Götter Zorn". */
const POETIC = /^(?:Götter|Menschen|Väter|Mütter|Kinder|Engel|Blumen|Sterne|Berge|Völker|Könige|Helden|Feinde|Frauen|Männer|Dinge|Zeiten|Jahre|Toten|Liebe|Bäume|Herzen|Vögel|Wellen)$/

/** Two nouns side by side that may be the halves of one. */
const halves = (s: Sentence, at: number, dict: Speaker['dict']): boolean => {
  const next = at + 1
  const first = large(s, at) && is(s, at, NOUN) && !is(s, at, NAME | DECLINED | POSSESSIVE | NUMBER) && !townly(s.tokens[at].text, dict)
  const second = large(s, next) && is(s, next, NOUN) && !is(s, next, NAME | NOMINAL)
  return first && second && !(large(s, next + 1) && next + 1 < s.to[at])
}

/** "der Küchen Tisch": the article goes with the second noun alone. Null where the two belong apart. */
function compound(s: Sentence, at: number, dict: Speaker['dict']): string | null {
  if (!halves(s, at, dict)) return null
  const next = at + 1
  let det = at - 1
  while (is(s, det, DECLINED) && small(s, det) && at - det < 4) det--
  const article = is(s, det, ARTICLE | POSSESSIVE) && !isMark(s.tokens[det]) && s.low[det] !== 'des' && s.low[det + 1] !== 'einen' && !(s.low[det] === 'ihr' && !opens(s, det))
  // "eine, die viel redete und der Schweigen Angst machte"
  const relative = opens(s, det) && s.tokens[det - 1]?.text === ',' || is(s, det - 1, PREPOSITION) && s.tokens[det - 2]?.text === ',' && /^(?:der|die|das|dem|den)$/.test(s.low[det]) || /^(?:der|die|das|dem|den)$/.test(s.low[det]) && COORDINATE.test(s.low[det - 1] ?? '') && mayGoOn(s, det)
  if (!article || relative || /^(?:zwei|drei|vier|fünf|sechs|sieben|acht|neun|zehn|zwölf)$/.test(s.low[at])) return null
  const [one, two] = [s.tokens[at], s.tokens[next]]
  // "auf der einen Seite Wald, auf der anderen Wasser", "Man kann in den Hallen Räume mieten."
  if (/^(?:einen|anderen|andern)$/.test(s.low[at - 1]) && is(s, at - 2, ARTICLE) || is(s, det - 1, PREPOSITION) && !opens(s, det) && two.readings.some(({ tag }) => /^SUB:AKK:PLU/.test(tag ?? ''))) return null
  const joined = one.text + s.low[next]
  const adjs = s.tokens.slice(det + 1, at)
  const readings = compounded(joined, two.text, dict)
  if (!readings.length || !common(s.tokens[det], adjs, { ...one, readings }).size) return null
  const front = common(s.tokens[det], adjs, one)
  const verbFollows = s.finite[next + 1] === SURE
  if (!front.size) return joined
  // "Ein Apfel Kuchen stand im Ofen."
  const subject = opens(s, det) && verbFollows && dict.lookup(joined).some(({ tag }) => tag?.startsWith('SUB'))
  if (subject && !MEASURE.test(one.text) && !PORTION.test(one.text) && two.text !== 'Gottes') return joined
  // "Sie hatte ihren Regen Schirm vergessen."
  const masculine = [one.readings, two.readings, dict.lookup(joined)].every(all => all.some(({ tag }) => tag === 'SUB:AKK:SIN:MAS'))
  const object = masculine && allKinds(front, /^AKK\/SIN\/MAS/) && s.finite.slice(s.from[at], det).includes(SURE)
  if (object && !MEASURE.test(one.text) && !/^(?:nennen|heißen|taufen|finden|schimpfen)$/.test(lemmasOf(s.tokens[det - 1])[0] ?? '')) return joined
  // "Der Küchen Tisch war gedeckt.", but "Der Götter Zorn traf ihn."
  const several = s.low[det] === 'der' && opens(s, det) && !s.old && allKinds(front, /^(?:GEN|DAT)\/PLU/)
  return several && verbFollows && !POETIC.test(one.text) ? joined : null
}
