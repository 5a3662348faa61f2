import type { Finding } from '../../../../common/records'
import {
  ADVERB, ARTICLE, BARE, COORDINATE, DECLINED, FINITE, INFINITIVE, NAME, NOMINAL, NOUN, NUMBER, PARTICIPLE, PARTICLE, PERSON, POSSESSIVE, PREPOSITION, PRONOUN, REQUEST, SURE, UNKNOWN, VERBAL,
  GOVERNS, MAYBE, WITH_ZU, half, hasLemma, is, isMark, only, opens, person, type Sentence,
} from './sentence'

// Commas that a clause needs. What tells most of them is that two finite verbs stand in one stretch without a mark: then
// one clause ends there and another begins, and the words between say where.

/** Nothing else than the head of a clause. */
const HEADS = /^(?:dass|daß|weil|obwohl|obgleich|obschon|wenngleich|falls|sodass|nachdem|bevor|ehe|sobald|sofern|ob|wenn)$/
/** These are something else as often, and head a clause only where its verb follows at the end. */
const MAYBE_HEADS = /^(?:als|während|bis|seit|seitdem|da|damit|wie|indem|solange|soweit|sooft|was|wer|wen|wem|wessen|warum|weshalb|wieso|weswegen|wann|wo|woher|wohin|womit|wofür|wovon|wovor|woran|worauf|woraus|worin|worüber|worum|wozu|wodurch|wobei|wogegen|wonach|inwiefern|inwieweit|wohingegen)$/
/** Belongs to the clause behind it: the comma stands in front of both. */
const WITH_HEAD = /^(?:auch|selbst|sogar|nur|besonders|insbesondere|ohne|statt|anstatt|außer|als|kurz|noch|lange|lang|gleich|unmittelbar|wie|je|zumal|aber|doch|denn|jedoch|bloß|allein|geschweige|und|oder|sondern|vorausgesetzt|nämlich|vielleicht|umso|kaum|ausgenommen)$/
/** May stand in front of the head with or without the comma between; at the start of a sentence they need none. */
const BESIDE_HEAD = /^(?:erst|immer|gerade|schon|bereits|nicht|dann|jedesmal|mal|eben|stets|überall|dort|da|sofort|bald|etwa|na|ach|ja|nein|tja|oh|so|was|nun|also|weder|noch)$/
const RELATIVE = /^(?:der|die|das|den|dem|dessen|deren|denen|welche[rsmn]?)$/
const WHOLE = /^(?:alles|nichts|etwas|vieles|manches|einiges|weniges|dasselbe|genau)$/
/** Shows that one of those stands at the head of a clause. */
const CLAUSE_GOES_ON = /^(?:ich|du|er|sie|es|wir|ihr|man|die|das|sich|mein|dein|sein|kein|niemand|jemand)$/
const ASKS = /^(?:was|wer|wen|wem|wessen|warum|weshalb|wieso|wann|wo|woher|wohin|wie|wo[rmfvgdnbz]\w+)$/
const SAYS = /^(?:glauben|denken|hoffen|sagen|meinen|finden|behaupten|fürchten|wünschen|schwören|wetten|wissen|vermuten|annehmen|erzählen|schreiben|rufen|antworten)$/
const SUBJECT = /^(?:ich|du|er|sie|es|wir|ihr|man|das|jemand|niemand|alle|keiner|jeder)$/
/** Verbs with "um" and what they are about: "Er bat um Erlaubnis zu gehen." */
const ABOUT = /^(?:bitten|kämpfen|kümmern|bemühen|sorgen|beneiden|betteln|ringen|wetten|streiten|ersuchen|trauern|fürchten|flehen)$/
const ABOUT_IT = /^(?:gehen|handeln|drehen|stehen|wissen|bringen)$/
/** With these an infinitive with "zu" is no clause of its own: "Er hat damit nichts zu tun." */
const HAS_ZU = /^(?:haben|sein|scheinen|brauchen|pflegen|drohen|wissen|vermögen|versuchen|beginnen|anfangen|bekommen|stehen|bleiben|gehen|geben|verstehen|versprechen|wagen|suchen|glauben|aufhören|kommen|heißen|wünschen|hoffen|gedenken|trachten|belieben|finden|denken|lassen)$/
const LEADS_ON = /^(?:darauf|daran|davon|dafür|darum|darüber|davor|dazu|danach)$/
/** What one has to do something: an infinitive behind these is a clause. */
const PURPOSE = /^(?:Absicht|Plan|Versuch|Wunsch|Möglichkeit|Idee|Angst|Lust|Gelegenheit|Entschluss|Befehl|Gefühl|Recht|Pflicht|Mut|Kraft|Hoffnung|Chance|Fähigkeit|Grund|Versprechen|Vorschlag|Auftrag|Aufgabe|Erlaubnis|Einladung|Entscheidung|Vorsatz|Drang|Traum|Eindruck|Ziel|Bitte|Rat|Zwang|Vergnügen|Verlangen|Bedürfnis|Neigung|Gewohnheit|Anstalten|Ehre|Glück|Pech|Geduld|Stolz|Sehnsucht)$/

const COMMA = 'CALVENOR_KOMMA'

export function commas(s: Sentence): Finding[] {
  const found = new Map<number, Finding>()
  const put = (at: number, message: string): void => { if (!found.has(at) && !opens(s, at)) found.set(at, before(s, at, message)) }
  heads(s, put)
  relatives(s, put)
  seams(s, put)
  infinitives(s, put)
  contrasts(s, put)
  answers(s, put)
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

const finiteIn = (s: Sentence, from: number, to: number, least = 1): number => {
  for (let at = from; at < to; at++) if (s.finite[at] >= least) return at
  return -1
}
const lastFinite = (s: Sentence, from: number, to: number, least = 1): number => {
  for (let at = to - 1; at >= from; at--) if (s.finite[at] >= least) return at
  return -1
}

/** Whether a finite verb ends its clause: a mark, "und", another verb or the head of the next one follows. */
const last = (s: Sentence, at: number): boolean =>
  at + 1 >= s.to[at] || COORDINATE.test(s.low[at + 1]) || s.finite[at + 1] === SURE || HEADS.test(s.low[at + 1]) || /^(?:als|wie|aber|doch|denn|sondern|dann)$/.test(s.low[at + 1])

const FRONT = 'Vor einem Nebensatz steht ein Komma.'

/** Where the comma in front of a clause's head belongs; -1 where none is needed. */
function placeOf(s: Sentence, at: number): number {
  let place = at
  if (s.low[at - 1] === 'auf' && /^da[sß]/.test(s.low[at])) return at - 1 > s.from[at] ? at : -1
  if (s.low[at - 1] === 'allem' && s.low[at - 2] === 'vor') return at - 2 > s.from[at] && !COORDINATE.test(s.low[at - 3]) ? at - 2 : -1
  if (s.low[at - 1] === 'so' && /^da[sß]/.test(s.low[at])) return at - 1 > s.from[at] && !COORDINATE.test(s.low[at - 2]) ? at - 1 : -1
  while (place > s.from[at] && (WITH_HEAD.test(s.low[place - 1]) || BESIDE_HEAD.test(s.low[place - 1]))) place--
  if (place === s.from[at] || COORDINATE.test(s.low[place - 1])) return -1
  let own = at
  while (own > place && WITH_HEAD.test(s.low[own - 1]) && !COORDINATE.test(s.low[own - 1])) own--
  return COORDINATE.test(s.low[own - 1]) ? -1 : own
}

/** "dass", "weil" and the like without a comma. */
function heads(s: Sentence, put: Put): void {
  for (let at = 2; at < s.tokens.length; at++) {
    if (!HEADS.test(s.low[at]) || opens(s, at) || s.tokens[at].immune) continue
    if (finiteIn(s, at + 1, s.to[at]) < 0 || (s.finite[at + 1] === SURE || /^(?:möglich|nötig|überhaupt)$/.test(s.low[at + 1])) || s.low[at + 1] === 'wie') continue
    const place = placeOf(s, at)
    if (place < 0) continue
    let verb = /^da[sß]/.test(s.low[at])
    for (let one = s.from[at]; one < place && !verb; one++) verb = s.finite[one] > 0 || is(s, one, PARTICIPLE | INFINITIVE | WITH_ZU)
    if (verb) put(place, `Vor dem Nebensatz mit „${s.tokens[at].text}“ steht ein Komma.`)
  }
}

/** Pronouns that a clause can speak of: "niemanden, der das kann". */
const ANYONE = /^(?:niemand|jemand|niemanden|jemanden|niemandem|jemandem|keinen|keinem|keiner|keine|einen|einem|einer|eine|jeden|jedem|jeder|alle|allen|denen|diejenigen?|derjenige|demjenigen|denjenigen)$/

const nounly = (s: Sentence, at: number): boolean =>
  at > 0 && /^\p{Lu}/u.test(s.tokens[at].text) && (is(s, at, NOUN | NAME | NOMINAL) || is(s, at, UNKNOWN)) && !is(s, at, ARTICLE | PERSON | PREPOSITION)

/** What can't follow an article: behind it "der" is the pronoun of a clause. */
const parts = (s: Sentence, at: number): boolean =>
  !nounly(s, at) && (is(s, at, PERSON | ARTICLE | POSSESSIVE) || is(s, at, ADVERB | PREPOSITION | PRONOUN) && !is(s, at, DECLINED)) && !/^(?:einen?|beiden?|vielen?|wenigen?|selben?|so|sehr|zu|ganz|fast)$/.test(s.low[at])

/** "Der Mann der am Fenster saß" */
function relatives(s: Sentence, put: Put): void {
  for (let at = 2; at < s.tokens.length - 1; at++) {
    if (!RELATIVE.test(s.low[at]) || opens(s, at)) continue
    const front = only(s, at - 1, PREPOSITION) || /^(?:mit|von|zu|in|an|auf|für|aus|bei|nach|vor|über|unter|um|durch|gegen|ohne|hinter|neben)$/.test(s.low[at - 1]) ? at - 1 : at
    if (!nounly(s, front - 1) && !(ANYONE.test(s.low[front - 1]) && /^(?:der|die|den|dem)$/.test(s.low[at]) && (parts(s, at + 1) || s.low[at + 1] === 'so'))) continue
    const [start, end] = half(s, at)
    const verb = finiteIn(s, at + 1, end, SURE)
    if (verb < 0 || !last(s, verb)) continue
    // "das Haus am See", "der Anführer der Reiter"
    const owner = /^(?:dessen|deren)$/.test(s.low[at])
    if ((front < at || s.low[at] === 'der') && !owner && !parts(s, at + 1) && s.low[at + 1] !== 'so') continue
    const main = lastFinite(s, s.from[at], front, SURE)
    const sub = (from: number, to: number): boolean => {
      for (let place = from; place < to; place++) if (HEADS.test(s.low[place]) || ASKS.test(s.low[place]) || MAYBE_HEADS.test(s.low[place]) && (place === s.from[at] || CLAUSE_GOES_ON.test(s.low[place + 1])) || RELATIVE.test(s.low[place]) && place === s.from[at] && isMark(s.tokens[place - 1]) && s.tokens[place - 1].text === ',') return true
      return false
    }
    if (main >= start) {
      // In "dass die Frau das wusste" the clause has begun before.
      if (!sub(main + 1, front)) put(front, FRONT)
      continue
    }
    if (main >= 0 || !owner && !parts(s, at + 1) || start !== s.from[at] || sub(start, front) || front - start > 6) continue
    let phrase = true
    for (let place = start; place < front; place++) phrase &&= !is(s, place, PERSON) && !s.finite[place] && !is(s, place, PARTICIPLE) || nounly(s, place)
    const behind = verb + 1 < s.to[at] ? verb + 1 : s.tokens[s.to[at]]?.text === ',' ? s.to[at] + 1 : 0
    if (phrase && behind && s.finite[behind] === SURE) put(front, FRONT)
  }
  // "Alles was er sagte"
  for (let at = 2; at < s.tokens.length - 1; at++) {
    if (s.low[at] === 'was' && !opens(s, at) && (WHOLE.test(s.low[at - 1]) || /^(?:Einzige|Beste|Schlimmste|Erste|Letzte|Wichtigste|Schönste|Dümmste|Mindeste|Meiste)$/.test(s.tokens[at - 1].text)) && (SUBJECT.test(s.low[at + 1]) || s.finite[at + 1] === SURE || is(s, at + 1, ARTICLE | POSSESSIVE)) && finiteIn(s, at + 1, s.to[at]) > 0) put(at, FRONT)
  }
}

/** Two finite verbs that nothing parts. */
function seams(s: Sentence, put: Put): void {
  let one = -1
  for (let two = 1; two < s.tokens.length; two++) {
    if (isMark(s.tokens[two]) || COORDINATE.test(s.low[two])) { one = -1; continue }
    if (s.finite[two] !== SURE) {
      // Behind the verb that ends a clause no infinitive follows: "Wenn der Schnee schmilzt kommen die Vögel."
      if (s.finite[two] === MAYBE && only(s, two, FINITE | INFINITIVE | REQUEST) && s.finite[two - 1] === SURE && !hasLemma(s.tokens[two - 1], GOVERNS) && !hasLemma(s.tokens[two - 1], /^sein$/)) close(s, two, put)
      continue
    }
    if (one > 0) seam(s, one, two, put)
    else close(s, two, put)
    one = two
  }
}

function seam(s: Sentence, one: number, two: number, put: Put): void {
  if (close(s, two, put) || s.low[one] === s.low[two]) return
  if (s.low[s.from[one]] === 'kaum' && s.from[one] === one - 1 && is(s, two - 1, PARTICIPLE)) put(two, 'Hier endet der Nebensatz: Dahinter steht ein Komma.')
  const ends = last(s, two)
  for (let at = two - 1; at > one; at--) {
    const word = s.low[at]
    if (HEADS.test(word) || RELATIVE.test(word) && nounly(s, at - 1) && parts(s, at + 1)) return
    if (word === 'wie' && s.low[at + 1] === 'vor') return
    if (MAYBE_HEADS.test(word) && (ends || word === 'als') && at + 1 <= two) {
      if (word === 'da' && !SUBJECT.test(s.low[at + 1]) && !is(s, at + 1, ARTICLE | POSSESSIVE)) return
      // "seit Tagesanbruch", "bis Mitternacht"
      if (/^(?:seit|während|bis)$/.test(word) && !CLAUSE_GOES_ON.test(s.low[at + 1]) && !is(s, at + 1, NAME)) return
      const place = placeOf(s, at)
      if (place > one) put(place, FRONT)
      return
    }
    if (/^(?:aber|doch|denn|jedoch|desto|umso)$/.test(word)) {
      if (s.low[at - 1] === 'sei' || two - at > 5 || word === 'jedoch' && !SUBJECT.test(s.low[at + 1]) || SUBJECT.test(s.low[at + 1]) && two - at > 3) return
      const subject = two - at === 1 || /^(?:desto|umso)$/.test(word) || SUBJECT.test(s.low[at + 1]) || is(s, at + 1, ARTICLE | POSSESSIVE | NAME | ADVERB | PREPOSITION) || /^(?:niemand|keiner|keine|jemand|alle|jeder)$/.test(s.low[at + 1])
      if (subject && !(two - at === 1 && word !== 'aber')) put(at, `Vor „${word}“ steht hier ein Komma.`)
      return
    }
  }
  // "Beeil dich sonst verpassen wir den Zug."
  if (/^(?:sonst|deshalb|deswegen|daher|darum|trotzdem|dennoch)$/.test(s.low[two - 1]) && two - 1 > one && SUBJECT.test(s.low[two + 1] ?? '') && !s.low.slice(s.from[one], one).some(word => HEADS.test(word))) {
    put(two - 1, 'Zwischen zwei Sätzen steht ein Komma.')
    return
  }
  // "Er kam nach Hause setzte sich und weinte."
  const who = s.low[s.from[one]]
  if (/^(?:ich|er|sie|wir)$/.test(who) && one === s.from[one] + 1 && two - one > 1 && !ends && COORDINATE.test(s.low.slice(two, s.to[two]).find(word => COORDINATE.test(word)) ?? '') && person(s.tokens[two], who) && !SUBJECT.test(s.low[two + 1] ?? '') && !SUBJECT.test(s.low[two - 1])) {
    put(two, 'Zwischen den Teilen einer Aufzählung steht ein Komma.')
    return
  }
  // "Ich glaube er kommt."
  if (SUBJECT.test(s.low[two - 1]) && two - 1 > one && (two - 2 === one || two - 3 === one && /^(?:ich|er|sie|wir|du|nicht)$/.test(s.low[two - 2])) && hasLemma(s.tokens[one], SAYS) && person(s.tokens[two], s.low[two - 1])) {
    put(two - 1, 'Zwischen zwei Sätzen steht ein Komma.')
  }
}

/** "Als er kam ging sie": a clause that ends on its verb, and the next verb right behind it. */
function close(s: Sentence, two: number, put: Put): boolean {
  const then = /^(?:dann|so)$/.test(s.low[two - 1]) || /^(?:wer|wem|wen|was|wo|wie|wenn)$/.test(s.low[s.from[two]]) && /^(?:der|den|dem|das|die|da)$/.test(s.low[two - 1]) && s.finite[two - 2] === SURE || s.finite[two - 2] === SURE && /^(?:ich|du|er|wir|sie|es)$/.test(s.low[two - 1]) && !person(s.tokens[two - 2], s.low[two - 1]) && person(s.tokens[two], s.low[two - 1]) ? two - 1 : two
  const one = then - 1
  if (one < s.from[two] || !s.finite[one] || s.low[one] === s.low[two]) return false
  const [start] = half(s, two)
  if (s.finite[one] !== SURE) {
    // "weil er gehört hat", "die entfernt ist", "was verborgen lag"
    if (!only(s, one, FINITE | INFINITIVE | PARTICIPLE | REQUEST) || hasLemma(s.tokens[two], GOVERNS) || hasLemma(s.tokens[two], /^sein$/) && is(s, one, PARTICIPLE)) return false
    if (finiteIn(s, start, one) >= 0 || !SUBJECT.test(s.low[two + 1] ?? '') && !is(s, two + 1, ARTICLE | POSSESSIVE | NAME)) return false
  }
  for (let at = one - 1; at >= start; at--) {
    const head = HEADS.test(s.low[at]) || (MAYBE_HEADS.test(s.low[at]) || RELATIVE.test(s.low[at])) && (at === s.from[two] || at === s.from[two] + 1 && is(s, at - 1, PREPOSITION | ADVERB)) && (!RELATIVE.test(s.low[at]) || s.tokens[s.from[two] - 1].text === ',')
      || RELATIVE.test(s.low[at]) && nounly(s, at - 1) && parts(s, at + 1)
    if (!head || one === at + 1 && !/^(?:wer|was|der|die|das)$/.test(s.low[at])) continue
    put(then, 'Hier endet der Nebensatz: Dahinter steht ein Komma.')
    return true
  }
  return false
}

/** Where an infinitive with "zu" ends, from a place on and before the next finite verb; -1 for none. */
function toDo(s: Sentence, from: number): number {
  for (let at = from; at < s.to[from]; at++) {
    if (is(s, at, WITH_ZU) && !is(s, at, NOUN)) return at
    if (s.low[at] === 'zu' && at + 1 < s.to[from] && is(s, at + 1, INFINITIVE) && !/^\p{Lu}/u.test(s.tokens[at + 1].text)) return at + 1
    if (s.finite[at] === SURE) return -1
  }
  return -1
}

function infinitives(s: Sentence, put: Put): void {
  for (let at = 1; at < s.tokens.length; at++) {
    if (!/^(?:um|ohne|statt|anstatt|außer)$/.test(s.low[at])) continue
    const end = toDo(s, at + 1)
    if (end < 0) continue
    if (s.low.slice(s.from[at], at).some(word => /^(?:um|ohne|statt|anstatt)$/.test(word)) || s.low[at + 1] === 'weiteres' || s.low[at] === 'außer' && nounly(s, at + 1)) continue
    const place = placeOf(s, at)
    if (opens(s, at) || place < 0) {
      // "Um besser zu sehen stieg sie auf den Stuhl."
      if (s.finite[end + 1] === SURE && end + 1 < s.to[at]) put(end + 1, 'Hinter der Infinitivgruppe steht ein Komma.')
      continue
    }
    const verb = lastFinite(s, s.from[at], at)
    if (s.low[at] === 'um') {
      const around = s.tokens.slice(s.from[at], end - 1)
      const es = s.low.slice(s.from[at], at).some(word => /^(?:es|sich|das)$/.test(word))
      if (around.some(word => hasLemma(word, ABOUT) || es && hasLemma(word, ABOUT_IT)) || is(s, at + 1, PERSON) && s.low[at + 2] === 'zu') continue
    }
    if (verb < 0 && !is(s, at - 1, VERBAL)) continue
    put(place, `Vor einer Infinitivgruppe mit „${s.low[at]}“ steht ein Komma.`)
  }
  for (let at = 2; at < s.tokens.length; at++) {
    const noun = PURPOSE.test(s.tokens[at].text)
    if (!noun && !LEADS_ON.test(s.low[at]) || opens(s, at)) continue
    if (/^(?:und|oder|noch)$/.test(s.low[at + 1] ?? '')) continue
    const end = toDo(s, at + 1)
    // An infinitive without anything else needs no comma.
    const bare = is(s, end, WITH_ZU) ? at + 1 : at + 2
    if (end <= bare || at + 1 >= s.to[at] || is(s, at + 1, PREPOSITION) && noun && end - at < 4) continue
    const verb = lastFinite(s, s.from[at], at)
    if (verb < 0 || !noun && hasLemma(s.tokens[verb], HAS_ZU) || noun && !hasLemma(s.tokens[verb], /^(?:haben|bekommen|verspüren|spüren|fassen|geben|fühlen|erhalten|kommen|machen)$/)) continue
    put(at + 1, 'Vor dieser Infinitivgruppe steht ein Komma.')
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
    if (s.low[at] === 'sondern' && s.low[at - 1] !== 'zu') put(at, 'Vor „sondern“ steht ein Komma.')
    // "Sie haben geredet aber nichts entschieden."
    if (s.low[at] === 'aber' && is(s, at - 1, PARTICIPLE) && !s.finite[at - 1] && is(s, s.to[at] - 1, PARTICIPLE) && s.to[at] - at > 2) put(at, 'Vor „aber“ steht hier ein Komma.')
    const quality = (place: number) => is(s, place, BARE | DECLINED) && !is(s, place, ADVERB | PRONOUN | NUMBER | FINITE) && /^\p{Ll}/u.test(s.tokens[place].text)
    if (s.low[at] === 'aber' && quality(at - 1) && quality(at + 1)) put(at, 'Vor „aber“ steht hier ein Komma.')
  }
}
/** "Nach dem Essen, ging er spazieren." */
function surplus(s: Sentence): Finding[] {
  const comma = s.tokens.findIndex((word, at) => at > 0 && isMark(word))
  if (comma < 3 || s.tokens[comma].text !== ',' || !only(s, 1, PREPOSITION | NOUN | NAME | PARTICLE) || !is(s, 1, PREPOSITION)) return []
  if (!nounly(s, comma - 1) || s.finite[comma + 1] !== SURE || s.low[comma + 1] === 'sei') return []
  for (let at = 1; at < comma; at++) if (s.finite[at] || is(s, at, PARTICIPLE | INFINITIVE | WITH_ZU) && !nounly(s, at) || at > 1 && RELATIVE.test(s.low[at]) && at === comma - 1) return []
  const next = comma + 2
  if (!SUBJECT.test(s.low[next] ?? '') && !is(s, next, ARTICLE | POSSESSIVE | NAME)) return []
  if (s.tokens.at(-1)?.text !== '.') return []
  const { at, text } = s.tokens[comma - 1]
  return [{
    at, length: text.length + 1, message: 'Hier steht kein Komma: Der Satz geht mit seinem Verb weiter.', replacements: [text], rule: 'CALVENOR_KOMMA_ZUVIEL',
  }]
}
