import type { Finding } from '../../../../common/records'
import {
  ADVERB, ARTICLE, BARE, COORDINATE, DECLINED, FINITE, INFINITIVE, MAYBE, NAME, NOUN, NUMBER, PARTICIPLE, PARTICLE, PERSON, POSSESSIVE, PREPOSITION, PRONOUN, REQUEST, SURE, VERBAL,
  WITH_ZU, half, hasLemma, is, isMark, lemmasOf, only, opens, person, type Sentence,
} from './sentence'
import { mayGoOn } from './doubts'
import { phrase } from './phrases'
import { ASKS, HEADS, RELATIVE, mainBefore, nounly, parts, relativeFrom } from './subordinates'

// Commas that a clause needs. What tells most of them is that two finite verbs stand in one stretch without a mark: then
// one clause ends there and another begins, and the words between say where.

/** Belongs to the clause behind it: the comma stands in front of both. */
const WITH_HEAD = /^(?:auch|selbst|sogar|nur|besonders|insbesondere|ohne|statt|anstatt|außer|als|kurz|noch|lange|lang|gleich|unmittelbar|wie|je|zumal|aber|doch|denn|jedoch|bloß|allein|geschweige|bis|und|oder|sondern|vorausgesetzt|nämlich|vielleicht|umso|kaum|ausgenommen)$/
/** May stand in front of the head with or without the comma between; at the start of a sentence they need none. */
const BESIDE_HEAD = /^(?:erst|immer|gerade|schon|bereits|nicht|dann|jedesmal|mal|eben|stets|überall|dort|da|sofort|bald|etwa|na|ach|ja|nein|tja|o|oh|so|was|nun|also|weder|noch)$/
const WHOLE = /^(?:alles|nichts|etwas|vieles|manches|einiges|weniges|dasselbe|genau)$/
const SAYS = /^(?:glauben|denken|hoffen|sagen|meinen|finden|behaupten|fürchten|wünschen|schwören|wetten|wissen|vermuten|annehmen|erzählen|schreiben|rufen|antworten)$/
const SUBJECT = /^(?:ich|du|er|sie|es|wir|ihr|man|das|jemand|niemand|alle|keiner|jeder)$/
/** Verbs with "um" and what they are about: "Er bat um Erlaubnis zu gehen." */
const ABOUT = /^(?:bitten|kämpfen|kümmern|bemühen|sorgen|beneiden|betteln|ringen|wetten|streiten|ersuchen|trauern|fürchten|flehen)$/
const ABOUT_IT = /^(?:gehen|handeln|drehen|stehen|wissen|bringen)$/
/** With these an infinitive with "zu" is no clause of its own: "Er hat damit nichts zu tun." */
const HAS_ZU = /^(?:haben|sein|scheinen|brauchen|pflegen|drohen|wissen|vermögen|versuchen|beginnen|anfangen|bekommen|stehen|bleiben|gehen|geben|verstehen|versprechen|wagen|suchen|glauben|aufhören|kommen|heißen|wünschen|hoffen|gedenken|trachten|belieben|finden|denken|lassen)$/
/** An infinitive with "zu" is part of what these say. */
const ASKS_ZU = /^(?:haben|scheinen|brauchen|pflegen|drohen|wissen|vermögen|beginnen|anfangen|fangen|wagen|versprechen|belieben|gedenken|versuchen|aufhören|verstehen)$/
const LEADS_ON = /^(?:darauf|daran|davon|dafür|darum|darüber|davor|dazu|danach)$/
/** What one has to do something: an infinitive behind these is a clause. */
const PURPOSE = /^(?:Absicht|Plan|Versuch|Wunsch|Möglichkeit|Idee|Angst|Lust|Gelegenheit|Entschluss|Befehl|Gefühl|Recht|Pflicht|Mut|Kraft|Hoffnung|Chance|Fähigkeit|Grund|Versprechen|Vorschlag|Auftrag|Aufgabe|Erlaubnis|Einladung|Entscheidung|Vorsatz|Drang|Traum|Eindruck|Ziel|Bitte|Rat|Zwang|Vergnügen|Verlangen|Bedürfnis|Neigung|Gewohnheit|Anstalten|Ehre|Glück|Pech|Geduld|Stolz|Sehnsucht)$/

/** What "um" goes on from: "die Sorge um ihn", "rund um den See". */
const ROUND = /^(?:rund|rings|herum|Sorgen?|Angst|Kampf|Kämpfe|Streit|Bitten?|Trauer|Wissen|Wettlauf|Gerangel|Wirbel|Aufregung|Debatten?|Diskussion|Mauern?|Zaun|Zäune|Graben|Gräben|Ring|Bogen|Kreis|Gürtel|Schal|Tuch|Seil|Arme?|Hände|Verband|Belagerungsring|Strick|Schlinge|Kette|Band|Decke|Mantel|Spaziergang|Reise|Wand|Wände|Leben|Rennen|Ringen|Mühen?|Bemühungen)$/
/** "Er war um keinen Preis zu bewegen." */
const AT_ANY_PRICE = /^um (?:keinen preis|jeden preis|alles in|nichts in|kein geld|himmels willen|gottes willen)$/
const COMMA = 'CALVENOR_KOMMA'

export function commas(s: Sentence): Finding[] {
  const found = new Map<number, Finding>()
  const put = (at: number, message: string): void => {
    // "Sie kam wer weiß woher."
    const whoKnows = [at - 1, at - 2].some(place => s.low[place] === 'wer' && s.low[place + 1] === 'weiß')
    if (!whoKnows && !found.has(at) && !opens(s, at)) found.set(at, before(s, at, message))
  }
  clauses(s, put)
  seams(s, put)
  infinitives(s, put)
  tried(s, put)
  contrasts(s, put)
  answers(s, put)
  callings(s, put)
  return [...found.values(), ...surplus(s)]
}

type Put = (at: number, message: string) => void

/** A finding that puts a comma in front of a word; it takes the blank along. */
function before({ tokens, text }: Sentence, at: number, message: string): Finding {
  const word = tokens[at]
  const blank = /[ \u00A0]/.test(text[word.at - 1] ?? '') ? 1 : 0
  const written = text.slice(word.at, word.at + word.text.length)
  return { at: word.at - blank, length: word.text.length + blank, message, replacements: [`, ${written}`], rule: COMMA }
}

const lastFinite = (s: Sentence, from: number, to: number, least = 1): number => {
  for (let at = to - 1; at >= from; at--) if (s.finite[at] >= least) return at
  return -1
}

const SPANS = /^(?:Sekunden?|Minuten?|(?:Viertel|Halb)?[Ss]tunden?|Tage?|Nächte|Nacht|Wochen?|Monate?|(?:Viertel|Halb)?[Jj]ahre?|Jahrzehnte?|Jahrhunderte?|Augenblicke?|Momente?|Weile|Zeit)$/
const FRONT = 'Vor einem Nebensatz steht ein Komma.'

/** Where the comma in front of a clause's head belongs; -1 where none is needed. */
function placeOf(s: Sentence, at: number): number {
  let place = at
  if (s.low[at - 1] === 'auf' && /^da[sß]/.test(s.low[at])) return at - 1 > s.from[at] ? at : -1
  // "Sag mir, von wem das ist."
  if ((/^we[mn]$/.test(s.low[at]) || s.low[at - 1] === 'für' && s.low[at] === 'was') && /^(?:mit|von|zu|für|an|auf|aus|bei|durch|gegen|in|nach|über|um|unter|vor|ohne)$/.test(s.low[at - 1])) return at - 1 > s.from[at] && !COORDINATE.test(s.low[at - 2]) ? at - 1 : -1
  if (s.low[at - 1] === 'allem' && s.low[at - 2] === 'vor') return at - 2 > s.from[at] && !COORDINATE.test(s.low[at - 3]) ? at - 2 : -1
  if (s.low[at - 1] === 'so' && /^da[sß]/.test(s.low[at])) return at - 1 > s.from[at] && !COORDINATE.test(s.low[at - 2]) ? at - 1 : -1
  // "lange bevor er kam", but "Es dauerte lange, bis er kam"
  if (/^lange?$/.test(s.low[at - 1]) && !/^(?:bevor|nachdem|ehe)$/.test(s.low[at])) return at - 1 > s.from[at] ? at : -1
  // "…, einen Monat nachdem sie kam"
  if (/^(?:bevor|nachdem|ehe)$/.test(s.low[at]) && SPANS.test(s.tokens[at - 1].text) && s.tokens.slice(s.from[at], at - 1).every(({ text }, no) => (/^\p{Ll}/u.test(text) || !no) && is(s, s.from[at] + no, ARTICLE | NUMBER | DECLINED | BARE | ADVERB | PRONOUN))) return -1
  while (place > s.from[at] && (WITH_HEAD.test(s.low[place - 1]) || BESIDE_HEAD.test(s.low[place - 1]))) place--
  if (place === s.from[at] || COORDINATE.test(s.low[place - 1])) return -1
  let own = at
  while (own > place && WITH_HEAD.test(s.low[own - 1]) && !COORDINATE.test(s.low[own - 1])) own--
  return COORDINATE.test(s.low[own - 1]) ? -1 : own
}

/** In front of a clause and behind it. */
function clauses(s: Sentence, put: Put): void {
  for (const [head, verb] of s.clauses) {
    front(s, head, verb, put)
    behind(s, head, verb, put)
  }
  // "Sie rannte, so schnell sie konnte."
  for (let at = 3; at + 3 < s.tokens.length; at++) {
    if (s.low[at] === 'so' && /^(?:schnell|gut|weit|lange|oft|viel|leise|bald|fest|laut|früh|hoch|sehr)$/.test(s.low[at + 1]) && /^(?:ich|du|er|sie|es|wir|ihr|man)$/.test(s.low[at + 2]) && s.finite[s.to[at] - 1] === SURE && s.to[at] - at <= 6 && s.finite.slice(s.from[at], at).includes(SURE) && !COORDINATE.test(s.low[at - 1])) put(at, FRONT)
  }
  // "Ich gehe, bevor mich Vater oder Mutter, einer von beiden, sieht": whose verb stands behind another comma.
  for (let at = 2; at < s.tokens.length; at++) {
    if (!s.clauses.has(at) && /^(?:dass|daß|weil|obwohl|bevor|nachdem|falls|sobald|wenn)$/.test(s.low[at]) && !opens(s, at) && s.tokens[s.to[at]]?.text === ',' && s.to[at] - at > 2 && s.finite.slice(s.to[at]).includes(SURE)) front(s, at, 0, put)
  }
}

function front(s: Sentence, head: number, verb: number, put: Put): void {
  const word = s.low[head]
  if (opens(s, head) || s.tokens[head].immune) return
  const relative = relativeFrom(s, head)
  const main = mainBefore(s, head, HEADS.test(word) ? MAYBE : SURE)
  const before = (bits: number): boolean => s.bits.slice(s.from[head], head).some((_, no) => is(s, s.from[head] + no, bits) && !nounly(s, s.from[head] + no))
  if (relative) {
    if (relative === s.from[head] || COORDINATE.test(s.low[relative - 1])) return
    // "dass die Frau das wusste": the clause has begun before.
    for (const [other, end] of s.clauses) if (other < head && end === verb && s.from[other] === s.from[head]) return
    // "als unten gerufen wurde und laute Stimmen die Treppe heraufkamen": the verb is that of the clause around.
    if (phrase(s, head)?.det && mayGoOn(s, head)) return
    const goesOn = s.finite[verb + 1] === SURE || s.tokens[s.to[head]]?.text === ',' && s.finite[s.to[head] + 1] > 0
    // "…, Horden von Wölfen, die von den Dünen kamen."
    const behindComma = s.tokens[s.from[head] - 1]?.text === ',' && parts(s, head + 1) && !s.clauses.has(s.from[head]) && only(s, verb, FINITE) && verb + 1 >= s.to[head]
    if (main || behindComma || before(INFINITIVE | WITH_ZU) || goesOn && relative - s.from[head] <= 6) put(relative, FRONT)
    return
  }
  const place = placeOf(s, head)
  if (place < 0 || /^(?:wie|als|wenn)$/.test(word) && /^(?:möglich|nötig|vor|üblich|immer)$/.test(s.low[head + 1])) return
  const whole = /^was$/.test(word) && (WHOLE.test(s.low[head - 1]) || /^(?:Einzige|Beste|Schlimmste|Erste|Letzte|Wichtigste|Schönste|Dümmste|Mindeste|Meiste)$/.test(s.tokens[head - 1].text))
  if (whole || /^da[sß]/.test(word) || main || before(PARTICIPLE | INFINITIVE | WITH_ZU)) put(place, HEADS.test(word) ? `Vor dem Nebensatz mit „${s.tokens[head].text}“ steht ein Komma.` : FRONT)
}

const BEHIND = 'Hier endet der Nebensatz: Dahinter steht ein Komma.'

/** "Als er kam ging sie", "Falls du mich suchst ich bin im Garten" */
function behind(s: Sentence, head: number, verb: number, put: Put): void {
  const next = verb + 1
  if (next >= s.to[head] || s.low[next] === s.low[verb] || s.mistaken.has(verb)) return
  // "was du uns bescheret hast", "zu nichts nütze ist"
  if (/^(?:ge|be|ver|er|zer|ent).*et$/.test(s.low[verb]) && hasLemma(s.tokens[next], /^(?:haben|sein|werden)$/) || s.low[verb] === 'nütze') return
  // "Sie ging schwimmen, die Kinder gingen schlafen."
  const last = next + 1 >= s.to[head] || COORDINATE.test(s.low[next + 1])
  if (last && is(s, next, INFINITIVE) && hasLemma(s.tokens[verb], /^(?:gehen|bleiben|kommen|lernen|fahren|lassen|sehen|hören|helfen|schicken|lehren|fühlen)$/)) return
  if (last && is(s, next, PARTICIPLE) && hasLemma(s.tokens[verb], /^(?:kommen|haben|sein|werden|gehören|bleiben)$/)) return
  // "Wie erwartet führt sie": may stand without
  if (s.low[head] === 'wie' && is(s, verb, PARTICIPLE) && verb - head < 4) return
  if (s.finite[next] === SURE) put(next, BEHIND)
  // "Wenn du Zeit hast komm doch vorbei."
  else if (/^(?:wenn|falls|sobald|bevor)$/.test(s.low[head]) && opens(s, head) && s.low[head + 1] === 'du' && /^\p{Ll}/u.test(s.tokens[next].text) && only(s, next, REQUEST | PARTICLE) && is(s, next, REQUEST)) put(next, BEHIND)
  else if (s.finite[next + 1] === SURE && next + 1 < s.to[head] && (/^(?:dann|so)$/.test(s.low[next]) || /^(?:wer|wem|wen|was|wo|wie|wenn)$/.test(s.low[head]) && /^(?:der|den|dem|das|die|da)$/.test(s.low[next])
    || /^(?:ich|du|er|wir|sie|es)$/.test(s.low[next]) && !person(s.tokens[verb], s.low[next]) && person(s.tokens[next + 1], s.low[next]))) put(next, BEHIND)
}

/** Two main clauses that nothing parts. */
function seams(s: Sentence, put: Put): void {
  const subordinate = new Set(s.clauses.values())
  let one = -1
  for (let two = 1; two < s.tokens.length; two++) {
    if (isMark(s.tokens[two])) { one = -1; continue }
    if (s.finite[two] !== SURE) continue
    if (one > 0 && !subordinate.has(two) && (s.low[one] !== s.low[two] || two - one > 2)) seam(s, one, two, put)
    one = two
  }
}

function seam(s: Sentence, one: number, two: number, put: Put): void {
  const [start, end] = half(s, two)
  // "Haben wir sie besiegt, gehen wir heim."
  if ((one === 1 && /^(?:ich|du|er|wir|man|es)$/.test(s.low[2]) || one === 2 && s.low[1] === 'kaum') && two > 3 && start <= one && SUBJECT.test(s.low[two + 1] ?? '') && two + 1 < s.to[two] && s.tokens.at(-1)?.text === '.' && !SUBJECT.test(s.low[two - 1]) && !s.low.slice(3, two).some(word => /^(?:aber|doch|denn)$/.test(word))) {
    put(two, BEHIND)
    return
  }
  // "Kaum war sie eingeschlafen klingelte das Telefon."
  if (s.low[s.from[one]] === 'kaum' && s.from[one] === one - 1 && is(s, two - 1, PARTICIPLE)) put(two, BEHIND)
  for (let at = two - 1; at > one; at--) {
    const word = s.low[at]
    if (s.clauses.has(at)) return
    if (/^(?:aber|doch|denn|jedoch|desto|umso)$/.test(word)) {
      const subject = two - at === 1 || /^(?:desto|umso)$/.test(word) || SUBJECT.test(s.low[at + 1]) && two - at <= 3 || is(s, at + 1, ARTICLE | POSSESSIVE | NAME | ADVERB | PREPOSITION | PRONOUN | PERSON) || nounly(s, at + 1)
      // "Sie ist aber sehr klug und kann", "und doch ging er"
      if (word === 'denn' && at - 1 === one && s.tokens.at(-1)?.text === '?') return
      const particle = COORDINATE.test(s.low[at - 1]) || start > at || start > one && !SUBJECT.test(s.low[at + 1]) && !(at + 1 === two && word === 'aber')
      if (!particle && s.low[at - 1] !== 'sei' && two - at < 8 && subject && !(two - at === 1 && !/^(?:aber|doch)$/.test(word)) && !(word === 'jedoch' && !SUBJECT.test(s.low[at + 1]))) put(at, `Vor „${word}“ steht hier ein Komma.`)
      return
    }
  }
  if (start > one) return
  // "Ich liebe dich sagte er."
  if (start <= one && /^(?:sagte|fragte|rief|meinte|antwortete|flüsterte|murmelte|sagt|fragt)$/.test(s.low[two]) && /^(?:ich|er|sie)$/.test(s.low[two + 1] ?? '') && two + 2 === s.to[two] && two - one > 1) {
    put(two, 'Vor dem Satz, der sagt, wer spricht, steht ein Komma.')
    return
  }
  // "Beeil dich sonst verpassen wir den Zug."
  if (/^(?:sonst|also|deshalb|deswegen|daher|darum|trotzdem|dennoch)$/.test(s.low[two - 1]) && two - 1 > one && SUBJECT.test(s.low[two + 1] ?? '')) {
    put(two - 1, 'Zwischen zwei Sätzen steht ein Komma.')
    return
  }
  // "Er kam nach Hause setzte sich und weinte."
  const who = s.low[s.from[one]]
  if (/^(?:ich|er|sie|wir)$/.test(who) && one === s.from[one] + 1 && two - one > 1 && two + 1 < end && end < s.to[two] && person(s.tokens[two], who) && !SUBJECT.test(s.low[two + 1] ?? '') && !SUBJECT.test(s.low[two - 1])) {
    put(two, 'Zwischen den Teilen einer Aufzählung steht ein Komma.')
    return
  }
  // "Ich glaube er kommt."
  if (SUBJECT.test(s.low[two - 1]) && two - 1 > one && (two - 2 === one || two - 3 === one && /^(?:ich|er|sie|wir|du|nicht)$/.test(s.low[two - 2])) && hasLemma(s.tokens[one], SAYS) && person(s.tokens[two], s.low[two - 1])) {
    put(two - 1, 'Zwischen zwei Sätzen steht ein Komma.')
  }
}

/** Where an infinitive with "zu" ends, from a place on and before the next finite verb; -1 for none. */
function toDo(s: Sentence, from: number): number {
  for (let at = from; at < s.to[from]; at++) {
    if (is(s, at, WITH_ZU) && !is(s, at, NOUN)) return at
    if (s.low[at] === 'zu' && at + 1 < s.to[from] && is(s, at + 1, INFINITIVE) && !/^\p{Lu}/u.test(s.tokens[at + 1].text)) return at + 1
    if (s.finite[at] === SURE && !(s.low[at + 1] === 'zu' && /^(?:haben|sein|werden)$/.test(s.low[at + 2]))) return -1
  }
  return -1
}

function infinitives(s: Sentence, put: Put): void {
  for (let at = 1; at < s.tokens.length; at++) {
    if (!/^(?:um|ohne|statt|anstatt|außer)$/.test(s.low[at])) continue
    const end = toDo(s, at + 1)
    // "ohne Hut und ohne ein Wort zu sagen"
    if (end < 0 || s.low.slice(at + 1, end).some(word => /^(?:um|ohne|statt|anstatt)$/.test(word))) continue
    if (s.low.slice(s.from[at], at).some(word => /^(?:um|ohne|statt|anstatt)$/.test(word)) || s.low[at + 1] === 'weiteres' || AT_ANY_PRICE.test(s.low.slice(at, at + 3).join(' ')) || s.low[at] === 'außer' && nounly(s, at + 1)) continue
    if (s.low[at] === 'um' && /^(?:diese|jene|die) (?:Uhr|Tages|Jahres)?(?:[Zz]eit|Stunde)$/.test(s.tokens.slice(at + 1, at + 3).map(({ text }) => text).join(' '))) continue
    const place = placeOf(s, at)
    if (opens(s, at) || place < 0) {
      // "Um besser zu sehen stieg sie auf den Stuhl."
      if (s.finite[end + 1] === SURE && end + 2 < s.to[at] && !(hasLemma(s.tokens[end + 1], /^sein$/) && !SUBJECT.test(s.low[end + 2]) && !phrase(s, end + 2))) put(end + 1, 'Hinter der Infinitivgruppe steht ein Komma.')
      continue
    }
    const verb = lastFinite(s, s.from[at], at)
    // "Er pflegte um neun zu schlafen.", "Du brauchst ohne Geld nicht zu kommen.": "zu" is what the verb in front asks for.
    if (verb > 0 && end > at + 2 && hasLemma(s.tokens[verb], ASKS_ZU) && !s.tokens.slice(verb + 1, at).some((_, no) => nounly(s, verb + 1 + no) || is(s, verb + 1 + no, PARTICIPLE))) continue
    // "Das war ohne Hilfe nicht zu schaffen."
    if (verb > 0 && hasLemma(s.tokens[verb], /^(?:sein|haben|bleiben)$/) && (verb === at - 1 && ![...s.clauses.values()].includes(verb) || s.low[at] === 'ohne' && /^(?:nicht|kaum|nie|niemals|schwer|leicht)$/.test(s.low[end - 2]))) continue
    // "eine Mauer um die Stadt zu bauen", "rund um den See", "mit Steinen um sich zu werfen"
    if (s.low[at] === 'um' && (ROUND.test(s.tokens[at - 1].text) || /^(?:sich zu (?:werfen|schlagen|schauen|blicken|greifen|sehen|schießen|treten)|die (?:welt|erde|ecke) )/.test(`${s.low.slice(at + 1, end + 1).join(' ')} `))) continue
    // "der um neun dort zu sein hatte", "Er brauchte um Hilfe nicht zu bitten."
    if (s.finite[end + 1] && hasLemma(s.tokens[end + 1], /^(?:haben|sein|brauchen)$/) || s.low[at] === 'um' && (is(s, at + 1, NUMBER) || end > at + 2 && hasLemma(s.tokens[end], ABOUT))) continue
    if (s.low[at] === 'um') {
      const around = s.tokens.slice(s.from[at], end - 1)
      const es = s.low.slice(s.from[at], at).some(word => /^(?:es|sich|das)$/.test(word))
      if (around.some(word => hasLemma(word, ABOUT) || es && hasLemma(word, ABOUT_IT)) || es && hasLemma(s.tokens[end], /^stehen$/)) continue
    }
    if (verb < 0 && (!is(s, at - 1, VERBAL) || nounly(s, at - 1)) || s.low[at] === 'um' && verb > 0 && hasLemma(s.tokens[verb], /^scheinen$/)) continue
    put(place, `Vor einer Infinitivgruppe mit „${s.low[at]}“ steht ein Komma.`)
  }
  // "Statt, wie versprochen, zu helfen, ging er."
  for (let at = 3; at < s.tokens.length; at++) {
    if (!s.finite[at] || s.finite[at] !== SURE && !person(s.tokens[at], s.low[at + 1] ?? '') || !is(s, at - 1, INFINITIVE) || s.low[at - 2] !== 'zu' || s.low[at + 1] === 'es' || !SUBJECT.test(s.low[at + 1] ?? '') || at + 1 >= s.to[at] || s.from[at] === 1 || s.tokens[s.from[at] - 1].text !== ',') continue
    // "aber die Kunst zu denken ist das schwerste": an infinitive without anything else needs none.
    if (nounly(s, at - 3)) continue
    if (!s.finite.slice(s.from[at], at).includes(SURE)) put(at, 'Hinter der Infinitivgruppe steht ein Komma.')
  }
  for (let at = 2; at < s.tokens.length; at++) {
    const noun = PURPOSE.test(s.tokens[at].text)
    if (!noun && !LEADS_ON.test(s.low[at]) || opens(s, at) || COORDINATE.test(s.low[at - 1])) continue
    if (/^(?:und|oder|noch)$/.test(s.low[at + 1] ?? '')) continue
    const end = toDo(s, at + 1)
    // An infinitive without anything else needs no comma.
    const bare = is(s, end, WITH_ZU) ? at + 1 : at + 2
    if (end <= bare || at + 1 >= s.to[at] || is(s, at + 1, PREPOSITION) && noun && end - at < 4) continue
    const verb = lastFinite(s, s.from[at], at)
    if (verb < 0 || !noun && hasLemma(s.tokens[verb], HAS_ZU) || noun && !hasLemma(s.tokens[verb], /^(?:haben|bekommen|verspüren|spüren|fassen|geben|fühlen|erhalten|kommen|machen)$/)) continue
    // "die Gelegenheit verpasst, sie zu sehen"
    let place = at + 1
    while (/^(?:mehr|dazu)$/.test(s.low[place])) place++
    if (is(s, place, PARTICIPLE | INFINITIVE) && !is(s, place, DECLINED | PREPOSITION | ARTICLE | POSSESSIVE) && /^\p{Ll}/u.test(s.tokens[place].text) && place < end) place++
    if (end > place + 1) put(place, 'Vor dieser Infinitivgruppe steht ein Komma.')
  }
}

const TRIED = /^(?:versucht|vergessen|beschlossen|versprochen|angefangen|aufgehört|begonnen)$/

/** "Er hat versucht die Tür zu öffnen." */
function tried(s: Sentence, put: Put): void {
  for (let at = 3; at < s.tokens.length; at++) {
    if (!TRIED.test(s.low[at]) || at + 3 >= s.to[at] || !(is(s, at + 1, ARTICLE | POSSESSIVE) && nounly(s, at + 2))) continue
    const verb = lastFinite(s, s.from[at], at, SURE)
    if (verb > 0 && hasLemma(s.tokens[verb], /^haben$/) && toDo(s, at + 1) === s.to[at] - 1 && /^[.!?]$/.test(s.tokens[s.to[at]]?.text ?? '')) put(at + 1, 'Vor dieser Infinitivgruppe steht ein Komma.')
  }
}

/** "Komm sofort her Peter." */
function callings(s: Sentence, put: Put): void {
  for (let at = 1; at < s.tokens.length; at++) {
    const last = s.to[at] - 1
    if (opens(s, at) && last - at > 1 && last - at < 6 && is(s, at, REQUEST) && hasLemma(s.tokens[at], /^(?:kommen|gehen|warten|laufen|schlafen|aufstehen|hören|rennen|schweigen|springen)$/) && only(s, last, NAME)
      && /^(?:her|rein|raus|runter|rauf|vorbei|hier|mal|sofort|schnell|endlich|weg|zurück|heim|weiter|herein|gut)$/.test(s.low[last - 1])) put(last, 'Wer angeredet wird, steht hinter einem Komma.')
  }
}

/** "Ja ich will." */
function answers(s: Sentence, put: Put): void {
  if (/^(?:ja|nein)$/.test(s.low[1] ?? '') && /^(?:ich|du|er|sie|es|wir|ihr|das)$/.test(s.low[2] ?? '') && s.finite[3] === SURE) put(2, `Hinter „${s.tokens[1].text}“ steht hier ein Komma.`)
}

/** "arm aber glücklich", "nicht du sondern ich" */
function contrasts(s: Sentence, put: Put): void {
  for (let at = 2; at < s.tokens.length - 1; at++) {
    if (opens(s, at) || COORDINATE.test(s.low[at - 1])) continue
    // "…, um ihn zu schützen, denn er ist krank."
    if (/^(?:aber|doch|denn)$/.test(s.tokens[at].text) && SUBJECT.test(s.low[at + 1]) && s.finite[at + 2] === SURE && person(s.tokens[at + 2], s.low[at + 1]) && !HEADS.test(s.low[at - 1]) && !RELATIVE.test(s.low[at - 1]) && !ASKS.test(s.low[at - 1]) && s.finite[at - 1] !== SURE) put(at, `Vor „${s.low[at]}“ steht hier ein Komma.`)
    if (s.low[at] === 'sondern' && s.low[at - 1] !== 'zu') put(at, 'Vor „sondern“ steht ein Komma.')
    // "Sie haben geredet aber nichts entschieden."
    if (s.low[at] === 'aber' && is(s, at - 1, PARTICIPLE) && !s.finite[at - 1] && is(s, s.to[at] - 1, PARTICIPLE) && s.to[at] - at > 2) put(at, 'Vor „aber“ steht hier ein Komma.')
    // "Ich habe Hunger aber keinen Durst."
    if (s.low[at] === 'aber' && /^(?:kein(?:e[nr]?)?|nicht|nichts|nie)$/.test(s.low[at + 1]) && /^(?:ich|du|er|sie|wir|es)$/.test(s.low[s.from[at]]) && s.finite[s.from[at] + 1] === SURE && at - s.from[at] > 2 && nounly(s, at - 1) && (nounly(s, s.to[at] - 1) || s.low[at + 1] === 'nicht' && is(s, at + 2, ARTICLE | POSSESSIVE | PREPOSITION))) put(at, 'Vor „aber“ steht hier ein Komma.')
    const quality = (place: number) => is(s, place, BARE | DECLINED) && !is(s, place, ADVERB | PRONOUN | NUMBER | FINITE) && /^\p{Ll}/u.test(s.tokens[place].text)
    if (s.low[at] === 'aber' && quality(at - 1) && quality(/^(?:auch|nicht|sehr|dennoch|trotzdem|nie|immer)$/.test(s.low[at + 1]) ? at + 2 : at + 1)) put(at, 'Vor „aber“ steht hier ein Komma.')
  }
}

const SPEAKS = /^(?:sagen|fragen|rufen|meinen|antworten|erwidern|flüstern|murmeln|brummen|knurren|raunen|denken|glauben|erklären|schätzen|behaupten|ergänzen|erzählen|vermuten|schreiben|heißen|lügen|schwören|versprechen|zugeben|gestehen|hoffen|fürchten|wissen|finden|drohen|warnen|betonen|scherzen|spotten|seufzen|schreien|brüllen|zischen|wispern|bitten|versichern|verkünden|berichten|überlegen|hinzufügen|einwerfen|bemerken|beteuern|bestätigen|befehlen|beschließen|verlangen|fordern)$/

/** "Nach Hause, sagte sie leise.": speech without quotation marks, and who speaks. */
function spoken(s: Sentence, verb: number): boolean {
  const end = s.to[verb]
  // "Für die Leitungen, habe ich behauptet.", "Aus Angst, gab er zu."
  if (s.tokens.slice(verb + 1, end).some(word => hasLemma(word, SPEAKS)) || is(s, end - 1, PARTICLE) && end - verb < 5 && SPEAKS.test(s.low[end - 1] + lemmasOf(s.tokens[verb])[0])) return true
  if (!hasLemma(s.tokens[verb], SPEAKS)) return false
  const behind = (phrase(s, verb + 1)?.noun ?? verb + 1) + 1
  return behind >= end || COORDINATE.test(s.low[behind]) || behind + 1 === end && is(s, behind, ADVERB | BARE) && !is(s, behind, PARTICLE)
}

/** "Nach dem Essen, ging er spazieren." */
function surplus(s: Sentence): Finding[] {
  const comma = s.tokens.findIndex((word, at) => at > 0 && isMark(word))
  if (comma < 3 || s.tokens[comma].text !== ',' || !only(s, 1, PREPOSITION | NOUN | NAME | PARTICLE) || !is(s, 1, PREPOSITION)) return []
  if (!nounly(s, comma - 1) || s.finite[comma + 1] !== SURE || s.low[comma + 1] === 'sei' || spoken(s, comma + 1)) return []
  for (let at = 1; at < comma; at++) if (s.finite[at] || is(s, at, PARTICIPLE | INFINITIVE | WITH_ZU) && !nounly(s, at) || at > 1 && RELATIVE.test(s.low[at]) && at === comma - 1) return []
  const next = comma + 2
  if (!SUBJECT.test(s.low[next] ?? '') && s.low[next] !== 'sich' && !is(s, next, ARTICLE | POSSESSIVE | NAME)) return []
  // "Bei Gott, sagte er, das ist wahr."
  if (s.tokens.at(-1)?.text !== '.' || s.tokens[s.to[next]]?.text === ',' && s.to[next] - next < 4) return []
  const { at, text } = s.tokens[comma - 1]
  return [{
    at, length: text.length + 1, message: 'Hier steht kein Komma: Der Satz geht mit seinem Verb weiter.', replacements: [text], rule: 'CALVENOR_KOMMA_ZUVIEL',
  }]
}
