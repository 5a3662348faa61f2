/*
 * Looks in a German sentence for verb parts that do not go together, and for sentences that lack a
 * verb. `verbs` hands the sentence to the rules in RULES; most start at an auxiliary, find the
 * participle or infinitive that belongs to it, and answer with a mark on the one word to change.
 * The replacements come from lemmas or from the synthesiser, so nothing is looked for without one.
 * A rule gives up with null as soon as another reading is possible, which makes the many early
 * returns exceptions of grammar rather than checks of the input. The sentence itself is only read.
 */
import type { Finding } from '../../../../common/records'
import type { Speaker } from '../../types'
import { inTurn, mark, type Mark, type Rule } from './marks'
import { allKinds, phrase } from './phrases'
import {
  ADVERB, ARTICLE, FINITE, INFINITIVE, NAME, NOUN, PARTICIPLE, PERSON, POSSESSIVE, PREPOSITION, REQUEST, SURE, UNKNOWN, WITH_ZU, among, endsSentence, half, hasLemma, is, isMark, large, lemmasOf, oneOf, only, opens, small, someAre, someOf, textAt, type Sentence,
} from './sentence'
import { capitalised } from './texts'

// The parts of a verb that do not go together: "hat gegangen", "ist gelesen", "will geht"; and sentences without any verb.

/** Build their past with "sein", whatever stands beside them. */
const MOVES = /^(?:(?:an|zurück|mit|vorbei|heim|weg|herein|heraus|hinein|hinaus|herüber|hinüber|herauf|hinauf|herunter|hinunter|raus|rein|rauf|runter|her|hin|los|fort|aus|unter|hinein|vorwärts|näher|hoch|um|ein|zusammen|davon|dazwischen|dazu|wieder|entgegen|durch|nach|auf)?(?:gehen|kommen)|bleiben|sterben|verschwinden|passieren|geschehen|aufwachen|einschlafen|aufstehen|zurückkehren|heimkehren|hinfallen|umfallen|runterfallen|herunterfallen|entstehen|verreisen|abreisen|aufwachsen|gelingen|misslingen|ertrinken|verunglücken|auswandern|einwandern|eintreffen|weglaufen|davonlaufen|einsteigen|aussteigen|umsteigen|flüchten|fliehen|begegnen|werden|sein|aufbrechen|verblühen|verwelken|erwachen|explodieren|stolpern|ausrutschen|zurückbleiben|stehenbleiben|schlüpfen|wandern|reisen|losfahren|wegfahren|davonfahren|abfahren|abfliegen|losgehen|losrennen|loslaufen|vergehen|entkommen|scheitern|umkommen|verdursten|verhungern|erfrieren)$/
/** These do so where one gets somewhere by it. */
const TRAVELS = /^(?:fahren|fliegen|laufen|reisen|rennen|reiten|schwimmen|joggen|klettern|springen|rudern|segeln|spazieren|fallen|gefallen)$/
/** With these the accusative is the way one takes: "Er war den Hang hinuntergerannt." */
const ALONG = /^(?:pilgern|wandern|marschieren|schlendern|stapfen|\p{Ll}*(?:gehen|kommen|fahren|fliegen|laufen|rennen|reiten|schwimmen|joggen|klettern|springen|rudern|segeln|spazieren|fallen|steigen|kriechen|schleichen|huschen|rutschen|kugeln|stürzen|hüpfen|hinken|humpeln|stapfen|keuchen|pilgern|wandern|schlendern|eilen|hasten|traben|galoppieren|stolpern|taumeln|torkeln|wanken|gleiten|marschieren|tappen|trotten|schreiten|stürmen|flitzen|sausen|rasen|radeln|schlurfen|watscheln|balancieren|schweben|irren|krabbeln|stiefeln|trippeln|tänzeln|schlittern|preschen|staksen|poltern|strömen)|(?:entlang|hinunter|hinab|hinauf|herunter|herab|herauf|runter|rauf|hoch)(?:treiben|ziehen|rollen|jagen|hetzen))$/u
/** Build it with "haben" and have no passive that looks the same. */
const RESTS = among(`
  schlafen arbeiten lachen weinen warten schreien lächeln träumen frühstücken telefonieren duschen gehören gähnen husten
  niesen zögern nicken winken regnen schneien blühen zittern frieren hungern jubeln atmen nachdenken zuhören aufpassen
  aufhören essen trinken spielen reden sprechen singen kaufen suchen helfen danken antworten vertrauen`)
/** An infinitive can stand beside "haben" here: "Er hat ein Auto in der Garage stehen." */
const STANDS = among(`
  stehen liegen hängen sitzen wohnen stecken laufen lassen brauchen machen lehren lernen heißen können müssen dürfen sollen
  wollen mögen haben sein werden kommen gehen lachen reden tun bleiben klingeln klimpern baumeln flattern schwimmen parken
  gehören`)
const MODAL = /^(?:können|müssen|dürfen|sollen|wollen|mögen)$/
/**
 * Auxiliaries and modals carry an extra field in their tags, so both "VER:PA2:NON" and a tag that
 * begins with "VER:AUX:PA2" count as participles.
 */
const PA2 = /^VER:(?:AUX:|MOD:)?PA2/
/**
 * Indicative and subjunctive are kept apart so that `helperAs` can ask for the indicative first
 * and offer it in front.
 */
const TOLD = /^VER:AUX:[123]:...:(?:PRÄ|PRT)/
const SUBJUNCTIVE = /^VER:AUX:[123]:...:KJ/

/** Marks one word; null where what is offered stands there already. */
function inForm(s: Sentence, at: number, forms: string[], says: string): Mark | null {
  // Several readings often lead to one form: "haben" as first and as third person plural both give
  // "sind". The set keeps the offer from standing there twice.
  const offers = [...new Set(forms)].filter(form => form !== s.tokens[at].text)
  return offers.length ? mark(at, at, offers, says) : null
}

/** The same person and time of another auxiliary. */
function helperAs(s: Sentence, at: number, lemma: string, { synth }: Speaker): string[] {
  // The tag is passed on unchanged and only the lemma is swapped: a reading tagged
  // VER:AUX:3:SIN:PRÄ asks for "sein" in the same person and time, so "hat" becomes "ist". A
  // helper without a matching tag gives an empty list, and `inForm` then marks nothing. `synth!`
  // holds because `verbs` returns early without a synthesiser.
  const forms = [TOLD, SUBJUNCTIVE].flatMap(time => s.tokens[at].readings.flatMap(({ tag }) => time.test(tag ?? '') ? synth!.forms(lemma, tag!) : []))
  return large(s, at) ? forms.map(capitalised) : forms
}

/**
 * A lemma the synthesiser cannot decline adds nothing to the list; if the whole list stays empty,
 * the calling rule is silent.
 */
const participles = (lemmas: string[], { synth }: Speaker): string[] => lemmas.flatMap(lemma => synth!.forms(lemma, 'VER:PA2:NON'))

/** A clause's auxiliary and the one other part of its verb. */
interface Pair {
  /**
   * Places of tokens. `to` is one behind the last, so `to - 1` is the final word of the stretch.
   */
  from: number
  to: number
  helper: number
  /**
   * Stands behind the helper, or directly in front of it as in "gegangen ist".
   */
  part: number
  /** What the other part is the participle of. */
  done: string[]
}
/**
 * Gets the pair ready made and answers null where the sentence may be right, which passes the pair
 * on to the next rule.
 */
type PairRule = (s: Sentence, pair: Pair, speaker: Speaker) => Mark | null

/**
 * Collects whatever could be the other part of the verb around the helper and answers only if
 * there is exactly one. In "Er hat nach Hause gegangen." the helper is 2, the part 5 and `to` 6,
 * counted with the first word at 1.
 */
function pairAt(s: Sentence, helper: number): Pair | null {
  // A word that could also be something other than a form of a verb is no reliable helper.
  if (!s.finite[helper] || !only(s, helper, FINITE | INFINITIVE | REQUEST | PARTICIPLE)) return null
  if (!hasLemma(s.tokens[helper], /^(?:haben|sein|werden|können|müssen|dürfen|sollen|wollen|mögen)$/)) return null
  const [from, to] = half(s, helper)
  const parts: number[] = []
  for (let place = from; place < to; place++) {
    // A second verb that is surely finite is counted as well: beside a participle it makes two
    // parts, and the stretch is left alone.
    const verb = place !== helper && (is(s, place, PARTICIPLE | INFINITIVE | WITH_ZU) || s.finite[place] === SURE)
    // "sein" is a possessive too and would fail the test in front of the "or". As the last word of
    // the stretch it is taken for the infinitive all the same.
    if (verb && small(s, place) && !is(s, place, ARTICLE | POSSESSIVE | PERSON) || s.low[place] === 'sein' && place === to - 1) parts.push(place)
  }
  // With two parts, as in "will gelesen werden", it is open which of them belongs to the helper.
  if (parts.length !== 1) return null
  const part = parts[0]
  // "weil er gegangen ist"
  const behind = helper === part + 1
  if (helper > part && !behind) return null
  // The part has to close the stretch, alone or with the helper directly behind it. Otherwise only
  // a preposition, an adverb or "als" may follow, since these can trail behind a complete verb.
  const ends = part === to - 1 || behind && helper === to - 1 || is(s, part + 1, PREPOSITION | ADVERB) || s.low[part + 1] === 'als'
  // `done` is empty where the part has no reading as a participle. The rules rely on this to tell
  // an infinitive from a participle.
  return ends ? { from, to, helper, part, done: [...new Set(lemmasOf(s.tokens[part], PA2))] } : null
}

/** "Er hat nach Hause gegangen." */
const movedWithHaben: PairRule = (s, { from, to, helper, part, done }, speaker) => {
  // "entkommen" is infinitive and participle in one, so such a form proves nothing about the
  // auxiliary.
  if (!hasLemma(s.tokens[helper], /^haben$/) || !done.length || s.finite[part] || is(s, part, INFINITIVE)) return null
  // "hat ihn umgangen", "hat ihn überkommen"
  if (!done.every(lemma => MOVES.test(lemma)) || /^(?:um|über|unter|hinter|durch|wieder)(?:gangen|kommen)$/.test(s.low[part])) return null
  // With an object or "sich" the verb may well take "haben", even if it is listed among those of
  // motion.
  if (doneToThing(s, from, to) || someOf(s, from, to, 'sich')) return null
  // "Der Zug hat die Grenze passiert."
  if (done[0] === 'passieren' && !someOf(s, from, to, 'das es was etwas nichts viel so')) return null
  return inForm(s, helper, helperAs(s, helper, 'sein', speaker), `„${done[0]}“ bildet die Vergangenheit mit „sein“.`)
}

/** "Er hat nach Berlin gefahren." */
const travelledWithHaben: PairRule = (s, { from, to, helper, part, done }, speaker) => {
  if (!hasLemma(s.tokens[helper], /^haben$/) || !done.length || s.finite[part]) return null
  // Each lemma must be in the list, which is why TRAVELS holds "gefallen" beside "fallen": the
  // participle "gefallen" belongs to both. These verbs also take "haben" when something is driven
  // or flown, hence the demand for a goal and no object.
  if (!done.every(lemma => TRAVELS.test(lemma)) || doneToThing(s, from, to) || !towards(s, from, to, helper, part)) return null
  return inForm(s, helper, helperAs(s, helper, 'sein', speaker), `„${done[0]}“ bildet hier die Vergangenheit mit „sein“.`)
}

/** "Ich bin geschlafen." */
const restedWithSein: PairRule = (s, { from, to, helper, part, done }, speaker) => {
  if (!hasLemma(s.tokens[helper], /^sein$/) || !done.length || s.finite[part]) return null
  if (!done.every(lemma => RESTS.test(lemma)) || !someOf(s, from, to, 'ich du er sie wir')) return null
  // "Das ist schneller als gedacht."
  if (oneOf(s, part - 1, 'als wie')) return null
  // "Sie seien gesucht"
  const passive = /^(?:gehören|essen|trinken|spielen|reden|sprechen|singen|kaufen|suchen|frieren)$/.test(done[0])
  // These verbs can also describe a state: "Er ist gesucht" is right. They are marked only behind
  // the forms listed here, so "ist" passes while "Ich bin gegessen" is offered "habe".
  if (passive && !oneOf(s, helper, 'bin bist war warst sind')) return null
  return inForm(s, helper, helperAs(s, helper, 'haben', speaker), `„${done[0]}“ bildet die Vergangenheit mit „haben“.`)
}

/** "Sie hat den Brief lesen." */
const infinitiveWithHaben: PairRule = (s, { from, to, helper, part, done }, speaker) => {
  // An empty `done` rules out words such as "vergessen", which is the participle as well and so
  // correct behind "haben".
  if (!hasLemma(s.tokens[helper], /^haben$/) || done.length || !is(s, part, INFINITIVE)) return null
  // The infinitive must end the whole clause, not just this half of it; otherwise a further part
  // of the verb could still follow.
  if (part < helper || part !== to - 1 || to !== s.to[helper] || textAt(s, to) === ',') return null
  // "Er hat viel zu lesen" is good German, and so are the verbs of STANDS: "Er hat ein Auto in der
  // Garage stehen."
  if (s.low[part - 1] === 'zu' || hasLemma(s.tokens[part], STANDS)) return null
  // The endings catch compounds that STANDS does not list, such as "bereitstehen".
  if (/(?:stehen|liegen|laufen|sitzen|hängen)$|^(?:um|durch|über|unter|hinter|wider|zurück)/.test(s.low[part])) return null
  // "Welche Farbe hat weinen?": the infinitive itself has what is asked for.
  if (part === helper + 1 && /^(?:welche[nrs]?|wie|was|wo)$/.test(s.low[from])) return null
  return inForm(s, part, participles(lemmasOf(s.tokens[part]), speaker), 'Zu „haben“ gehört hier das Partizip.')
}

/** "Ich werde morgen gekommen." */
const participleWithWerden: PairRule = (s, { from, to, helper, part, done }) => {
  // Only forms that build the future or the conditional are listed. "wurde" is missing because no
  // infinitive follows it.
  if (!oneOf(s, helper, 'werde wirst wird werden werdet würde würdest würden') || !hasLemma(s.tokens[helper], /^werden$/)) return null
  if (part !== to - 1 || to !== s.to[helper] || !done.length || is(s, part, INFINITIVE)) return null
  // Most verbs make a correct passive here, as in "Ich werde gesehen", so the rule keeps to those
  // of MOVES. The pronoun excludes the impersonal "Hier wird nicht gegangen".
  if (!done.every(lemma => MOVES.test(lemma) && !/^(?:werden|sein)$/.test(lemma)) || !someOf(s, from, to, 'ich du er sie wir')) return null
  // The lemmas are the infinitives asked for: "gekommen" has the lemma "kommen".
  return inForm(s, part, done, `Nach „${s.tokens[helper].text}“ steht der Infinitiv.`)
}

/** "Ich kann dich verstanden." */
const participleWithModal: PairRule = (s, { from, to, helper, part, done }) => {
  // "Ich will vergessen" is correct: a participle that is also an infinitive or a finite form is
  // passed over.
  if (!hasLemma(s.tokens[helper], MODAL) || !done.length || is(s, part, INFINITIVE | FINITE)) return null
  if (part < helper || part !== to - 1 || to !== s.to[helper] || !endsSentence(s, to)) return null
  // "Er kann mehr als gedacht" has a participle that belongs to the comparison and not to the
  // modal.
  if (oneOf(s, part - 1, 'als wie') || /^(?:sein|haben|werden)$/.test(done[0]) || !someOf(s, from, to, 'ich du er sie wir ihr man')) return null
  return inForm(s, part, done, `Nach „${s.tokens[helper].text}“ steht der Infinitiv.`)
}

/**
 * The first answer wins. "reisen" is in MOVES and in TRAVELS, so `movedWithHaben` takes it and no
 * goal is needed.
 */
const PAIRS: readonly PairRule[] = [movedWithHaben, travelledWithHaben, restedWithSein, infinitiveWithHaben, participleWithWerden, participleWithModal]

const pair: Rule = (s, at, speaker) => {
  const found = pairAt(s, at)
  if (!found) return null
  for (const rule of PAIRS) {
    const told = rule(s, found, speaker)
    if (told) return told
  }
  return null
}

/** "Ich bin mich verlaufen.", "Sie ist mich belogen." */
const objectWithSein: Rule = (s, at, speaker) => {
  if (s.finite[at] !== SURE || !hasLemma(s.tokens[at], /^sein$/) || !oneOf(s, at - 1, 'ich du er sie wir')) return null
  const [from, to] = half(s, at)
  // There must be room for an object between helper and participle. In "Ich bin mich verlaufen."
  // the helper is 2 and `to` is 5, which passes; in "Ich bin gekommen." `to` is 4 and the rule
  // ends.
  if (at + 2 >= to || to !== s.to[at] || !is(s, to - 1, PARTICIPLE)) return null
  // Only the masculine singular shows its accusative. "die Frau" looks the same in the nominative
  // and could be the subject's complement.
  if (!oneOf(s, at + 1, 'mich dich ihn') && !allKinds(phrase(s, at + 1)?.kinds ?? null, /^AKK\/SIN\/MAS/)) return null
  const done = lemmasOf(s.tokens[to - 1], /^VER:PA2/)
  // One lemma that can take "sein" is enough to keep silent, unlike the `every` of the pair rules.
  // ALONG covers a way in the accusative: "Er ist den Hang hinuntergelaufen."
  if (!done.length || done.some(lemma => MOVES.test(lemma) || ALONG.test(lemma) || /^(?:losgeworden|loswerden|angehen|durchgehen|leid)/.test(lemma))) return null
  // "Er ist ihn endlich los geworden."
  if (someOf(s, from, to, 'los satt leid gewohnt wert')) return null
  return inForm(s, at, helperAs(s, at, 'haben', speaker), `„${done[0]}“ bildet die Vergangenheit mit „haben“.`)
}

/** "Wir sind gestern einen Film gesehen." */
const thingWithSein: Rule = (s, at, speaker) => {
  const to = s.to[at]
  if (s.finite[at] !== SURE || !hasLemma(s.tokens[at], /^sein$/) || !oneOf(s, at - 1, 'ich du er wir')) return null
  if (!oneOf(s, to - 1, 'gesehen gelesen gekauft gegessen getrunken gekocht gebaut geschrieben besucht bekommen')) return null
  // The search starts at the helper; -1 for no "einen" is caught by `object <= at` in the next
  // line.
  const object = s.low.indexOf('einen', at)
  // The noun must stand directly in front of the participle. In "Wir sind gestern einen Film
  // gesehen." "einen" is 4, "Film" 5 and `to` 7, so 5 equals `to - 2`. Behind a preposition
  // "einen" would not be the object of the verb.
  if (object <= at || phrase(s, object)?.noun !== to - 2 || someOf(s, at, to, 'und oder als wie für durch um auf in an')) return null
  return inForm(s, at, helperAs(s, at, 'haben', speaker), 'Hier steht die Vergangenheit mit „haben“.')
}

/** "Ich habe mich entschließt." */
const presentWithHaben: Rule = (s, at, speaker) => {
  // A form that may also be a participle is left alone, and so is a sentence with subordinate
  // clauses, where the final verb may have a subject of its own.
  if (at < 3 || !/t$/.test(s.low[at]) || !only(s, at, FINITE | REQUEST) || s.clauses.size) return null
  const [from, to] = half(s, at)
  if (at !== to - 1 || to !== s.to[at] || !endsSentence(s, to)) return null
  // A pronoun directly in front is likely the verb's own subject.
  if (oneOf(s, at - 1, 'ich du er sie es wir ihr man')) return null
  const helper = s.tokens.findIndex((word, place) => place >= from && place < at && s.finite[place] === SURE && hasLemma(word, /^haben$/))
  // If another participle or infinitive is there, "haben" already has its partner. The helper is
  // left out of both ranges because "haben" is itself an infinitive too.
  if (helper < 0 || someAre(s, from, helper, PARTICIPLE | INFINITIVE) || someAre(s, helper + 1, at, PARTICIPLE | INFINITIVE)) return null
  // "studiet", "'klingt"
  if (/iet$/.test(s.low[at]) || /['’‘´`]/.test(s.text[s.tokens[at].at - 1] ?? '')) return null
  return inForm(s, at, participles(lemmasOf(s.tokens[at]), speaker), 'Zu „haben“ gehört hier das Partizip.')
}

/** "Er muss jetzt geht." */
const finiteWithModal: Rule = (s, at) => {
  // An infinitive reading would make the word correct behind a modal: "gehen" is finite in "wir
  // gehen", but "wir müssen gehen" must pass.
  if (at < 3 || !small(s, at) || !only(s, at, FINITE | REQUEST | PARTICIPLE) || s.clauses.size) return null
  const [from, to] = half(s, at)
  if (at !== to - 1 || to !== s.to[at] || !endsSentence(s, to)) return null
  const modal = from + 1
  // Only the plain order of subject and modal is read. In "Er muss jetzt geht." `from` is 1,
  // `modal` 2 and `at` 4.
  if (!oneOf(s, from, 'ich du er man sie wir ihr') || modal >= at || s.finite[modal] !== SURE || !hasLemma(s.tokens[modal], MODAL)) return null
  if (someAre(s, modal + 1, at, PARTICIPLE | INFINITIVE) || oneOf(s, at - 1, 'ich du er sie es wir ihr man als wie')) return null
  if (/führen$/.test(s.low[at])) return null
  return inForm(s, at, lemmasOf(s.tokens[at]), `Nach „${s.tokens[modal].text}“ steht der Infinitiv.`)
}

/** "geschreibt", "angeruft": built as most verbs build it */
const regularParticiple: Rule = (s, at, speaker) => {
  const { dict } = speaker
  // Cuts a word the dictionary does not know into what stands before "ge", the stem and the
  // ending: "angeruft" gives "an", "ruf" and "t", "geschreibt" gives "", "schreib" and "t". A
  // capitalised word does not match.
  const written = is(s, at, UNKNOWN) ? /^(\p{Ll}*?)ge(\p{Ll}{2,}?)(?:e?t|en)$/u.exec(s.tokens[at].text) : null
  if (!written) return null
  const word = written[0]
  const front = written[1]
  const stem = written[2]
  // The stem is tried with "en" and with "n", the latter for verbs like "wandern". "gegesst"
  // leaves "gess", which leads to no infinitive, so "essen" is added by hand.
  const verbs = [`${stem}en`, `${stem}n`, ...stem === 'gess' ? ['essen'] : []].filter(lemma => dict.lookup(lemma).some(({ tag }) => tag?.startsWith('VER:INF')))
  // The participle of the bare verb gets its front back: "an" and "gerufen" make "angerufen".
  const done = participles(verbs, speaker).map(form => front + form)
  // "die hier nicht hergehören"
  if (front && word.endsWith('en') && dict.lookup(word.slice(front.length)).some(({ tag }) => tag?.startsWith('VER:INF'))) return null
  // "geahnet": as it was written once
  if (!done.length || done.includes(word.replace(/et$/, 't'))) return null
  // "gestiert", "geweicht": only "geprobiert" has a syllable too many
  if (stem === 'weich' || /iet$/.test(word) || done.every(form => form === `${front}${stem}t`) && !/[aeiouäöü].*ier$/.test(stem)) return null
  // The verb must exist with its front as well: for "angeruft" this looks up "anrufen".
  if (front && !dict.lookup(`${front}${stem}en`).length) return null
  return inForm(s, at, done, 'Das Partizip heißt anders.')
}

/** "Er ist gestern nach Hause gehen." */
const infinitiveWithSein: Rule = (s, at, speaker) => {
  const from = s.from[at]
  if (at < 5 || at + 1 !== half(s, at)[1] || !/^(?:gehen|kommen|fahren|laufen|fliegen|fallen|bleiben|rennen|reisen)$/.test(s.tokens[at].text)) return null
  if (from + 2 > at || !oneOf(s, from, 'ich du er wir') || !oneOf(s, from + 1, 'bin bist ist sind war waren')) return null
  // A goal is required, as in "nach Hause", and a "zu" would make the infinitive legitimate.
  if (!someOf(s, from + 2, at, 'nach zum zur ins') || someOf(s, from, at, 'zu')) return null
  // Another part of a verb in between could be what the infinitive depends on.
  if (someAre(s, from + 2, at, INFINITIVE | PARTICIPLE | WITH_ZU)) return null
  return inForm(s, at, participles([s.tokens[at].text], speaker), 'Zu „sein“ gehört hier das Partizip.')
}

/** What one asks somebody to do, as it is written by mistake. */
const ASKED: Record<string, string> = { les: 'lies', ess: 'iss', nehm: 'nimm', geb: 'gib', sprech: 'sprich', helf: 'hilf', werf: 'wirf', vergess: 'vergiss', versprech: 'versprich' }
/** "Les doch vor!" */
const request: Rule = (s, at) => {
  // `hasOwn` keeps a word like "constructor", which each object inherits, from counting as an
  // entry.
  if (!Object.hasOwn(ASKED, s.low[at]) || !opens(s, at) || s.tokens[at - 1].text === ',') return null
  // The next word has to be one that commonly follows a request; the bare form alone is too weak a
  // sign.
  if (!oneOf(s, at + 1, 'doch mal bitte endlich dich dir das den die mir ihm ihr uns nicht jetzt dein deine deinen')) return null
  // "Das les ich nicht."
  if (someOf(s, at, s.to[at], 'ich')) return null
  const right = ASKED[s.low[at]]
  return inForm(s, at, [large(s, at) ? capitalised(right) : right], 'Die Aufforderung heißt anders.')
}

/**
 * `verbless` is not in this list because it judges a sentence as a whole and not a single place.
 */
const RULES: readonly Rule[] = [
  pair, objectWithSein, thingWithSein, presentWithHaben, finiteWithModal, regularParticiple, infinitiveWithSein, request,
]

export function verbs(s: Sentence, speaker: Speaker): Finding[] {
  // This guard is what the `synth!` of the helpers above depends on. It also skips `verbless`,
  // which would not need the synthesiser.
  if (!speaker.synth) return []
  return [...inTurn('CALVENOR_HILFSVERB', RULES, s, speaker), ...verbless(s)]
}

/** "Er hat den Wagen weggefahren": what somebody does to something is told with "haben". */
function doneToThing(s: Sentence, from: number, to: number): boolean {
  // Counts whatever could be subject or object. "Er hat den Wagen weggefahren" reaches 2, while
  // "Er hat nach Hause gegangen" stays at 1 because the phrase behind "nach" is skipped.
  let things = 0
  for (let place = from; place < to; place++) {
    // Jumps to the noun the preposition governs, or over one word if no phrase follows; the loop
    // then steps past it.
    if (is(s, place, PREPOSITION) && !s.finite[place]) { place = phrase(s, place + 1)?.noun ?? place + 1; continue }
    // One of these is enough by itself, although "es", "das" and "was" may be the subject: the
    // doubt counts in favour of the sentence.
    if (oneOf(s, place, 'mich dich ihn es das was uns euch')) return true
    const thing = phrase(s, place)
    if (!thing) {
      if (oneOf(s, place, 'ich du er sie wir ihr man wer die der')) things++
      continue
    }
    const time = /^(?:Tag|Nacht|Woche|Abend|Morgen|Stunde|Stunden|Jahr|Jahre|Mal|Sommer|Winter|Minuten|Montag|Sonntag)$/.test(s.tokens[thing.noun].text)
    // A phrase of unclear case counts, even with a word of time. Otherwise a time such as "den
    // ganzen Tag" and a phrase that can only be dative are no things.
    if (thing.kinds === null || !time && !allKinds(thing.kinds, /^DAT/)) things++
    place = thing.noun
  }
  return things > 1
}

/** "nach Berlin gefahren": a place to go to and nothing that is driven there. */
function towards(s: Sentence, from: number, to: number, verb: number, part: number): boolean {
  let place = false
  for (let at = from; at < to; at++) {
    if (at === verb || at === part) continue
    if (is(s, at, PREPOSITION) && !s.finite[at]) {
      // "gefallen" is also the participle of the verb for pleasing, so it needs one of its own
      // three words. For the others "in" and "auf" are missing, since they may just as well tell
      // where one drives and not where to.
      place ||= /^ge?fallen$/.test(s.low[part]) ? /^(?:vom|aus|ins)$/.test(s.low[at]) : /^(?:nach|zu|zum|zur|ins|durch|über)$/.test(s.low[at])
      at = phrase(s, at + 1)?.noun ?? at + 1
      continue
    }
    // A dative pronoun ends the search wherever it stands. The others do so unless they are in the
    // first place or directly behind the helper, where "das" or "sie" can be the subject.
    if (/^(?:mir|dir|ihm|ihr)$/.test(s.low[at]) || /^(?:mich|dich|ihn|uns|euch|es|sich|das|sie)$/.test(s.low[at]) && at !== from && at !== verb + 1) return false
    const thing = phrase(s, at)
    if (!thing) continue
    // The same for nouns: outside the two places of the subject, a phrase that is no time is taken
    // for an object. If the helper comes first, the place behind it is not excepted, so such
    // questions are not marked.
    if (at !== from && !(at === verb + 1 && from < verb) && !/^(?:Tag|Nacht|Woche|Abend|Morgen|Stunde|Stunden|Jahr|Mal)$/.test(s.tokens[thing.noun].text)) return false
    at = thing.noun
  }
  return place
}

/** "Er gestern nach Hause." */
function verbless(s: Sentence): Finding[] {
  const end = s.tokens.length - 1
  // "Er gestern nach Hause." just fits: four words from 1 to 4 and the full stop at 5.
  if (end < 5 || s.tokens[end].text !== '.') return []
  for (let at = 1; at < end; at++) {
    // One possible verb, unknown word or inner mark ends the search. Words that can also be
    // article, possessive or preposition are excepted, because "meine" is a verb form too and
    // would otherwise silence the rule.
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
  // Becomes true for a phrase without a preposition whose article fits an accusative; "der" and
  // "dem" do not count.
  let object = false
  for (let at = next; at < end;) {
    const governs = is(s, at, PREPOSITION)
    const found = phrase(s, governs ? at + 1 : at)
    // A phrase counts once however many words it has, and the loop goes on behind its noun.
    if (found) { object ||= !governs && found.det !== null && /^(?:einen|den|meinen|seinen|ihren|keinen|eine?|das)$/.test(found.det.text); at = found.noun + 1; more++; continue }
    // A noun that `phrase` could not take in leaves the structure unclear.
    if (is(s, at, NOUN | NAME)) return []
    if (is(s, at, ADVERB)) more++
    at++
  }
  // A noun as subject needs an object as well; a pronoun can do with a word of time directly
  // behind it. "Er gestern nach Hause." has `next` 2, two things and "gestern" at 2, so it is
  // marked, whereas "Der Mann gestern nach Hause." is not.
  if (more < 2 || next > 2 && !object || next === 2 && !object && !/^(?:gestern|heute|morgen|dann|früher|oft|abends|morgens)$/.test(s.low[2])) return []
  const first = s.tokens[1]
  const last = s.tokens[end - 1]
  // The mark runs from the first word to the last and leaves out the full stop. There is no
  // replacement, as the words do not tell which verb is lacking.
  return opens(s, 1) ? [{ at: first.at, length: last.at + last.text.length - first.at, message: 'Fehlt in diesem Satz das Verb?', replacements: [], rule: 'CALVENOR_OHNE_VERB' }] : []
}
