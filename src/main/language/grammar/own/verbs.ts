import type { Finding } from '../../../../common/records'
import type { Speaker } from '../../types'
import { allKinds, phrase } from './phrases'
import {
  ADVERB, ARTICLE, FINITE, INFINITIVE, NAME, NOUN, PARTICIPLE, PERSON, POSSESSIVE, PREPOSITION, REQUEST, SURE, UNKNOWN, WITH_ZU, half, hasLemma, is, isMark, lemmasOf, only, opens, type Sentence,
} from './sentence'

// What the parts of a verb ask of each other: "ist gegangen", "hat gelesen", "will gehen"; and sentences without any.

const RULE = 'CALVENOR_HILFSVERB'

/** Build their past with "sein", whatever stands beside them. */
const MOVES = /^(?:(?:an|zurück|mit|vorbei|heim|weg|herein|heraus|hinein|hinaus|herüber|hinüber|herauf|hinauf|herunter|hinunter|raus|rein|rauf|runter|her|hin|los|fort|aus|unter|hinein|vorwärts|näher|hoch|um|ein|zusammen|davon|dazwischen|dazu|wieder|entgegen|durch|nach|auf)?(?:gehen|kommen)|bleiben|sterben|verschwinden|passieren|geschehen|aufwachen|einschlafen|aufstehen|zurückkehren|heimkehren|hinfallen|umfallen|runterfallen|herunterfallen|entstehen|verreisen|abreisen|aufwachsen|gelingen|misslingen|ertrinken|verunglücken|auswandern|einwandern|eintreffen|weglaufen|davonlaufen|einsteigen|aussteigen|umsteigen|flüchten|fliehen|begegnen|werden|sein|aufbrechen|verblühen|verwelken|erwachen|explodieren|stolpern|ausrutschen|zurückbleiben|stehenbleiben|schlüpfen|wandern|reisen|losfahren|wegfahren|davonfahren|abfahren|abfliegen|losgehen|losrennen|loslaufen|vergehen|entkommen|scheitern|umkommen|verdursten|verhungern|erfrieren)$/
/** These do so where one gets somewhere by it. */
const TRAVELS = /^(?:fahren|fliegen|laufen|reisen|rennen|reiten|schwimmen|joggen|klettern|springen|rudern|segeln|spazieren|fallen|gefallen)$/
/** With these the accusative is the way one takes: "Er war den Hang hinuntergerannt." */
const ALONG = /^(?:pilgern|wandern|marschieren|schlendern|stapfen|\p{Ll}*(?:gehen|kommen|fahren|fliegen|laufen|rennen|reiten|schwimmen|joggen|klettern|springen|rudern|segeln|spazieren|fallen|steigen|kriechen|schleichen|huschen|rutschen|kugeln|stürzen|hüpfen|hinken|humpeln|stapfen|keuchen|pilgern|wandern|schlendern|eilen|hasten|traben|galoppieren|stolpern|taumeln|torkeln|wanken|gleiten|marschieren|tappen|trotten|schreiten|stürmen|flitzen|sausen|rasen|radeln|schlurfen|watscheln|balancieren|schweben|irren|krabbeln|stiefeln|trippeln|tänzeln|schlittern|preschen|staksen|poltern|strömen)|(?:entlang|hinunter|hinab|hinauf|herunter|herab|herauf|runter|rauf|hoch)(?:treiben|ziehen|rollen|jagen|hetzen))$/u
/** Build it with "haben" and have no passive that looks the same. */
const RESTS = /^(?:schlafen|arbeiten|lachen|weinen|warten|schreien|lächeln|träumen|frühstücken|telefonieren|duschen|gehören|gähnen|husten|niesen|zögern|nicken|winken|regnen|schneien|blühen|zittern|frieren|hungern|jubeln|atmen|nachdenken|zuhören|aufpassen|aufhören|essen|trinken|spielen|reden|sprechen|singen|kaufen|suchen|helfen|danken|antworten|vertrauen)$/
/** An infinitive can stand beside "haben" here: "Er hat ein Auto in der Garage stehen." */
const STANDS = /^(?:stehen|liegen|hängen|sitzen|wohnen|stecken|laufen|lassen|brauchen|machen|lehren|lernen|heißen|können|müssen|dürfen|sollen|wollen|mögen|haben|sein|werden|kommen|gehen|lachen|reden|tun|bleiben|klingeln|klimpern|baumeln|flattern|schwimmen|parken|gehören)$/
const MODAL = /^(?:können|müssen|dürfen|sollen|wollen|mögen)$/

/** What one asks somebody to do, as it is written by mistake. */
const ASKED: Record<string, string> = { les: 'lies', ess: 'iss', nehm: 'nimm', geb: 'gib', sprech: 'sprich', helf: 'hilf', werf: 'wirf', vergess: 'vergiss', versprech: 'versprich' }

export function verbs(s: Sentence, { dict, synth }: Speaker): Finding[] {
  if (!synth) return []
  const found: Finding[] = []
  const put = (at: number, replacements: string[], message: string): void => {
    const { at: place, text, immune } = s.tokens[at]
    const offers = [...new Set(replacements)].filter(offer => offer !== text)
    if (!immune && offers.length) found.push({ at: place, length: text.length, message, replacements: offers, rule: RULE })
  }
  /** The same person and time of another auxiliary. */
  const other = (at: number, lemma: string): string[] => ['PRÄ|PRT', 'KJ'].flatMap(time => s.tokens[at].readings
    .flatMap(({ tag }) => new RegExp(`^VER:AUX:[123]:...:(?:${time})`).test(tag ?? '') ? synth.forms(lemma, tag!) : [])).map(form => /^\p{Lu}/u.test(s.tokens[at].text) ? form.charAt(0).toUpperCase() + form.slice(1) : form)

  /** "Er hat den Wagen weggefahren": what somebody does to something is told with "haben". */
  const moved = (from: number, to: number): boolean => {
    let things = 0
    for (let place = from; place < to; place++) {
      if (is(s, place, PREPOSITION) && !s.finite[place]) { place = phrase(s, place + 1)?.noun ?? place + 1; continue }
      if (/^(?:mich|dich|ihn|es|das|was|uns|euch)$/.test(s.low[place])) return true
      const thing = phrase(s, place)
      if (/^(?:ich|du|er|sie|wir|ihr|man|wer|die|der)$/.test(s.low[place]) && !thing) { things++; continue }
      if (!thing) continue
      if (thing.kinds === null || !/^(?:Tag|Nacht|Woche|Abend|Morgen|Stunde|Stunden|Jahr|Jahre|Mal|Sommer|Winter|Minuten|Montag|Sonntag)$/.test(s.tokens[thing.noun].text) && !allKinds(thing.kinds, /^DAT/)) things++
      place = thing.noun
    }
    return things > 1
  }
  for (let at = 1; at < s.tokens.length; at++) {
    if (!s.finite[at] || !only(s, at, FINITE | INFINITIVE | REQUEST | PARTICIPLE)) continue
    const word = s.tokens[at]
    const has = hasLemma(word, /^haben$/)
    const is_ = hasLemma(word, /^sein$/)
    const modal = hasLemma(word, MODAL)
    if (!has && !is_ && !modal && !hasLemma(word, /^werden$/)) continue
    const [from, to] = half(s, at)
    const parts: number[] = []
    for (let place = from; place < to; place++) {
      if (place !== at && (is(s, place, PARTICIPLE | INFINITIVE | WITH_ZU) || s.finite[place] === SURE) && /^\p{Ll}/u.test(s.tokens[place].text) && !is(s, place, ARTICLE | POSSESSIVE | PERSON) || s.low[place] === 'sein' && place === to - 1) parts.push(place)
    }
    if (parts.length !== 1) continue
    const [part] = parts
    const ends = part === to - 1 || at === to - 1 && part === at - 1 || is(s, part + 1, PREPOSITION | ADVERB) || s.low[part + 1] === 'als'
    if (!ends || at > part && at !== part + 1) continue
    const lemmas = [...new Set(s.tokens[part].readings.flatMap(({ lemma, tag }) => /^VER:(?:AUX:|MOD:)?PA2/.test(tag ?? '') ? [lemma!] : []))]
    if (has && lemmas.length && !s.finite[part] && lemmas.every(lemma => MOVES.test(lemma)) && !/^(?:um|über|unter|hinter|durch|wieder)(?:gangen|kommen)$/.test(s.low[part]) && !moved(from, to) && !is(s, part, INFINITIVE) && !s.low.slice(from, to).includes('sich') && (lemmas[0] !== 'passieren' || s.low.slice(from, to).some(one => /^(?:das|es|was|etwas|nichts|viel|so)$/.test(one)))) {
      put(at, other(at, 'sein'), `„${lemmas[0]}“ bildet die Vergangenheit mit „sein“.`)
    } else if (has && lemmas.length && !s.finite[part] && lemmas.every(lemma => TRAVELS.test(lemma)) && !moved(from, to) && towards(s, from, to, at, part)) {
      put(at, other(at, 'sein'), `„${lemmas[0]}“ bildet hier die Vergangenheit mit „sein“.`)
    } else if (is_ && lemmas.length && !s.finite[part] && !/^(?:als|wie)$/.test(s.low[part - 1]) && lemmas.every(lemma => RESTS.test(lemma)) && s.low.slice(from, to).some(one => /^(?:ich|du|er|sie|wir)$/.test(one)) && !(/^(?:gehören|essen|trinken|spielen|reden|sprechen|singen|kaufen|suchen|frieren)$/.test(lemmas[0]) && !/^(?:bin|bist|war|warst|sind)$/.test(s.low[at]))) {
      put(at, other(at, 'haben'), `„${lemmas[0]}“ bildet die Vergangenheit mit „haben“.`)
    } else if (has && !lemmas.length && part > at && part === to - 1 && is(s, part, INFINITIVE) && s.low[part - 1] !== 'zu' && !isOwner(s, from, at, part) && !hasLemma(s.tokens[part], STANDS) && !/(?:stehen|liegen|laufen|sitzen|hängen)$|^(?:um|durch|über|unter|hinter|wider|zurück)/.test(s.low[part]) && to === s.to[at] && s.tokens[to]?.text !== ',') {
      const done = lemmasOf(s.tokens[part]).flatMap(lemma => synth.forms(lemma, 'VER:PA2:NON'))
      put(part, done, 'Zu „haben“ gehört hier das Partizip.')
    } else if (hasLemma(word, /^werden$/) && /^(?:werde|wirst|wird|werden|werdet|würde|würdest|würden)$/.test(s.low[at]) && part === to - 1 && to === s.to[at] && lemmas.length && !is(s, part, INFINITIVE) && lemmas.every(lemma => MOVES.test(lemma) && !/^(?:werden|sein)$/.test(lemma)) && s.low.slice(from, to).some(one => /^(?:ich|du|er|sie|wir)$/.test(one))) {
      put(part, lemmas, `Nach „${word.text}“ steht der Infinitiv.`)
    } else if (modal && lemmas.length && !/^(?:als|wie)$/.test(s.low[part - 1]) && part > at && part === to - 1 && to === s.to[at] && !is(s, part, INFINITIVE | FINITE) && !/^(?:sein|haben|werden)$/.test(lemmas[0]) && /^[.?!]$/.test(s.tokens[to]?.text ?? '.') && s.low.slice(from, to).some(one => /^(?:ich|du|er|sie|wir|ihr|man)$/.test(one))) {
      put(part, lemmas, `Nach „${word.text}“ steht der Infinitiv.`)
    }
  }
  // "Ich bin mich verlaufen.", "Sie ist mich belogen."
  for (let at = 2; at < s.tokens.length; at++) {
    const [from, to] = half(s, at)
    if (s.finite[at] !== SURE || !hasLemma(s.tokens[at], /^sein$/) || !/^(?:mich|dich|ihn)$/.test(s.low[at + 1] ?? '') && !allKinds(phrase(s, at + 1)?.kinds ?? null, /^AKK\/SIN\/MAS/) || at + 2 >= to || to !== s.to[at] || !is(s, to - 1, PARTICIPLE)) continue
    const done = s.tokens[to - 1].readings.flatMap(({ lemma, tag }) => /^VER:PA2/.test(tag ?? '') ? [lemma!] : [])
    if (done.length && !done.some(lemma => MOVES.test(lemma) || ALONG.test(lemma) || /^(?:losgeworden|loswerden|angehen|durchgehen|leid)/.test(lemma)) && !s.low.slice(from, to).some(word => /^(?:los|satt|leid|gewohnt|wert)$/.test(word)) && /^(?:ich|du|er|sie|wir)$/.test(s.low[at - 1])) put(at, other(at, 'haben'), `„${done[0]}“ bildet die Vergangenheit mit „haben“.`)
  }
  // "Wir sind gestern einen Film gesehen."
  for (let at = 2; at < s.tokens.length; at++) {
    const to = s.to[at]
    if (s.finite[at] !== SURE || !hasLemma(s.tokens[at], /^sein$/) || !/^(?:ich|du|er|wir)$/.test(s.low[at - 1]) || !/^(?:gesehen|gelesen|gekauft|gegessen|getrunken|gekocht|gebaut|geschrieben|besucht|bekommen)$/.test(s.low[to - 1] ?? '')) continue
    const object = s.low.indexOf('einen', at)
    if (object > at && object < to - 1 && !s.low.slice(at, to).some(word => /^(?:und|oder|als|wie|für|durch|um|auf|in|an)$/.test(word)) && phrase(s, object)?.noun === to - 2) put(at, other(at, 'haben'), 'Hier steht die Vergangenheit mit „haben“.')
  }
  // "Ich habe mich entschließt."
  for (let at = 3; at < s.tokens.length; at++) {
    const [from, to] = half(s, at)
    if (at !== to - 1 || to !== s.to[at] || !/^[.!?]$/.test(s.tokens[to]?.text ?? '.') || !only(s, at, FINITE | REQUEST) || /^(?:ich|du|er|sie|es|wir|ihr|man)$/.test(s.low[at - 1]) || !/t$/.test(s.low[at])) continue
    const aux = s.tokens.findIndex((word, place) => place >= from && place < at && s.finite[place] === SURE && hasLemma(word, /^haben$/))
    if (aux < 0 || /iet$/.test(s.low[at]) || /['’‘´`]/.test(s.text[s.tokens[at].at - 1] ?? '') || s.tokens.slice(from, at).some((_, no) => is(s, from + no, PARTICIPLE | INFINITIVE) && from + no !== aux) || s.clauses.size) continue
    put(at, lemmasOf(s.tokens[at]).flatMap(lemma => synth.forms(lemma, 'VER:PA2:NON')), 'Zu „haben“ gehört hier das Partizip.')
  }
  // "Er muss jetzt geht.", "Ich kann dich verstanden."
  for (let at = 3; at < s.tokens.length; at++) {
    const [from, to] = half(s, at)
    if (at !== to - 1 || to !== s.to[at] || !/^[.!?]$/.test(s.tokens[to]?.text ?? '.') || !only(s, at, FINITE | REQUEST | PARTICIPLE) || is(s, at, INFINITIVE) || s.clauses.size || !/^\p{Ll}/u.test(s.tokens[at].text) || !/^(?:ich|du|er|man|sie|wir|ihr)$/.test(s.low[from])) continue
    if (/führen$/.test(s.low[at]) || s.finite[from + 1] !== SURE || from + 1 >= at || !hasLemma(s.tokens[from + 1], MODAL) || s.tokens.slice(from + 2, at).some((_, no) => is(s, from + 2 + no, PARTICIPLE | INFINITIVE)) || /^(?:ich|du|er|sie|es|wir|ihr|man|als|wie)$/.test(s.low[at - 1])) continue
    put(at, lemmasOf(s.tokens[at]), `Nach „${s.tokens[from + 1].text}“ steht der Infinitiv.`)
  }
  // "geschreibt", "angeruft": built as most verbs build it
  for (let at = 1; at < s.tokens.length; at++) {
    const [, front, stem] = is(s, at, UNKNOWN) ? /^(\p{Ll}*?)ge(\p{Ll}{2,}?)(?:e?t|en)$/u.exec(s.tokens[at].text) ?? [] : []
    if (!stem) continue
    const done = [`${stem}en`, `${stem}n`, ...stem === 'gess' ? ['essen'] : []].flatMap(lemma => dict.lookup(lemma).some(({ tag }) => tag?.startsWith('VER:INF')) ? synth.forms(lemma, 'VER:PA2:NON') : []).map(form => front + form)
    // "geahnet": as it was written once
    if (done.includes(s.tokens[at].text.replace(/et$/, 't'))) continue
    // "gestiert", "geweicht": only "geprobiert" has a syllable too many
    if (stem === 'weich' || /iet$/.test(s.tokens[at].text) || done.every(form => form === `${front}${stem}t`) && !/[aeiouäöü].*ier$/.test(stem)) continue
    if (done.length && (!front || dict.lookup(`${front}${stem}en`).length)) put(at, done, 'Das Partizip heißt anders.')
  }
  // "Er ist gestern nach Hause gehen."
  for (let at = 5; at < s.tokens.length; at++) {
    if (at + 1 !== half(s, at)[1] || !/^(?:gehen|kommen|fahren|laufen|fliegen|fallen|bleiben|rennen|reisen)$/.test(s.tokens[at].text) || s.from[at] + 2 > at || !/^(?:ich|du|er|wir)$/.test(s.low[s.from[at]]) || !/^(?:bin|bist|ist|sind|war|waren)$/.test(s.low[s.from[at] + 1])) continue
    const goes = s.low.slice(s.from[at] + 2, at).some(word => /^(?:nach|zum|zur|ins)$/.test(word))
    if (goes && s.tokens.slice(s.from[at] + 2, at).every((_, no) => !is(s, s.from[at] + 2 + no, INFINITIVE | PARTICIPLE | WITH_ZU)) && !s.low.slice(s.from[at], at).includes('zu')) put(at, synth.forms(s.tokens[at].text, 'VER:PA2:NON'), 'Zu „sein“ gehört hier das Partizip.')
  }
  // "Les doch vor!"
  for (let at = 1; at < s.tokens.length; at++) {
    const right = opens(s, at) && s.tokens[at - 1].text !== ',' && Object.hasOwn(ASKED, s.low[at]) ? ASKED[s.low[at]] : undefined
    if (right && /^(?:doch|mal|bitte|endlich|dich|dir|das|den|die|mir|ihm|ihr|uns|nicht|jetzt|deine?n?)$/.test(s.low[at + 1] ?? '') && !s.low.slice(at, s.to[at]).includes('ich')) put(at, [/^\p{Lu}/u.test(s.tokens[at].text) ? right.charAt(0).toUpperCase() + right.slice(1) : right], 'Die Aufforderung heißt anders.')
  }
  return [...found, ...verbless(s)]
}

/** "Welche Farbe hat weinen?": the infinitive itself has what is asked for. */
const isOwner = (s: Sentence, from: number, verb: number, infinitive: number): boolean => infinitive === verb + 1 && /^(?:welche[nrs]?|wie|was|wo)$/.test(s.low[from])

/** "nach Berlin gefahren": a place to go to and nothing that is driven there. */
function towards(s: Sentence, from: number, to: number, verb: number, part: number): boolean {
  let place = false
  for (let at = from; at < to; at++) {
    if (at === verb || at === part) continue
    if (is(s, at, PREPOSITION) && !s.finite[at]) {
      place ||= /^ge?fallen$/.test(s.low[part]) ? /^(?:vom|aus|ins)$/.test(s.low[at]) : /^(?:nach|zu|zum|zur|ins|durch|über)$/.test(s.low[at])
      at = phrase(s, at + 1)?.noun ?? at + 1
      continue
    }
    if (/^(?:mir|dir|ihm|ihr)$/.test(s.low[at]) || /^(?:mich|dich|ihn|uns|euch|es|sich|das|sie)$/.test(s.low[at]) && at !== from && at !== verb + 1) return false
    const thing = phrase(s, at)
    if (!thing) continue
    if (at !== from && !(at === verb + 1 && from < verb) && !/^(?:Tag|Nacht|Woche|Abend|Morgen|Stunde|Stunden|Jahr|Mal)$/.test(s.tokens[thing.noun].text)) return false
    at = thing.noun
  }
  return place
}

/** "Er gestern nach Hause." */
function verbless(s: Sentence): Finding[] {
  const end = s.tokens.length - 1
  if (end < 5 || s.tokens[end].text !== '.') return []
  for (let at = 1; at < end; at++) {
    if (isMark(s.tokens[at]) || is(s, at, FINITE | INFINITIVE | PARTICIPLE | WITH_ZU | REQUEST | UNKNOWN) && !is(s, at, ARTICLE | POSSESSIVE | PREPOSITION) || /^(?:und|oder|nicht|als|wie|auch|noch|nur|je|dann|so|ja|nein)$/.test(s.low[at])) return []
  }
  let next: number
  if (/^(?:Ich|Du|Er|Sie|Wir)$/.test(s.tokens[1].text)) next = 2
  else {
    const subject = phrase(s, 1)
    if (!subject?.det || !/^(?:der|die|das|mein|meine|sein|seine|ihr|ihre)$/.test(s.low[1])) return []
    next = subject.noun + 1
  }
  // Two things more that a verb would have to hold together, the last of them an object or a place.
  let more = 0
  let object = false
  for (let at = next; at < end;) {
    const governs = is(s, at, PREPOSITION)
    const found = phrase(s, governs ? at + 1 : at)
    if (found) { object ||= !governs && found.det !== null && /^(?:einen|den|meinen|seinen|ihren|keinen|eine?|das)$/.test(found.det.text); at = found.noun + 1; more++; continue }
    if (is(s, at, NOUN | NAME)) return []
    if (is(s, at, ADVERB)) more++
    at++
  }
  if (more < 2 || next > 2 && !object || next === 2 && !object && !/^(?:gestern|heute|morgen|dann|früher|oft|abends|morgens)$/.test(s.low[2])) return []
  const [first, last] = [s.tokens[1], s.tokens[end - 1]]
  return opens(s, 1) ? [{ at: first.at, length: last.at + last.text.length - first.at, message: 'Fehlt in diesem Satz das Verb?', replacements: [], rule: 'CALVENOR_OHNE_VERB' }] : []
}
