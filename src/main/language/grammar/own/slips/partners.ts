/*
 * Finds a preposition that does not suit the verb, adjective or noun it belongs to, and offers the
 * right one together with the case it asks for. Four tables and one lone entry hold what goes with
 * which word. The exported rule starts at a written preposition, has the clause searched for the
 * word that governs it, and compares that entry's mistakes with what is written. A chain of
 * exceptions then rules out places, times and clauses that already have the right preposition.
 * Only what passes all of them reaches the last step, which words the replacement.
 */
import { verbAround } from '../actions'
import { mark, type Mark, type Rule } from '../marks'
import { LIVING, SPAN } from '../meanings'
import { allKinds, hasKind, inCase, phrase, type Phrase } from '../phrases'
import { BARE, NOUN, PARTICIPLE, PREPOSITION, among, half, hasLemma, hasVerb, is, large, oneOf, small, someOf, textAt, type Sentence } from '../sentence'
import type { Speaker } from '../../../types'

// The preposition that a verb, an adjective or a noun has beside it: "sich für etwas interessieren", "stolz auf jemanden".

interface Partner {
  /** What is written by mistake. */
  wrong: RegExp
  /**
   * The plain form, never a contraction: alreadyThere builds its pattern from it, and offered
   * makes „vom“ and „zum“ out of it.
   */
  right: string
  /**
   * Needed beside the preposition because „auf“, „an“, „in“ and „über“ take either case: „warten
   * auf“ has the accusative, „bestehen auf“ the dative.
   */
  casus: 'AKK' | 'DAT'
  /** Of what else this would be right: "Er wartet für seinen Bruder", but "Ich bitte für ihn". */
  only?: RegExp
}

/**
 * Both word lists become patterns through among. The key „only“ is left out when there is no such
 * list, and a missing one means that any noun will do.
 */
const partner = (wrong: string, right: string, casus: 'AKK' | 'DAT', only?: string): Partner => ({ wrong: among(wrong), right, casus, ...only ? { only: among(only) } : {} })

/**
 * What one can ask for. „Sie bittet für Hilfe“ becomes „um Hilfe“, while „Sie bittet für ihren
 * Bruder“ stays, because „Bruder“ is not in the list.
 */
const HELP = 'Hilfe Geduld Verzeihung Entschuldigung Verständnis Rat Erlaubnis Vergebung Geld Gnade Aufmerksamkeit Ruhe Auskunft Antwort Unterstützung'
/**
 * What one can look forward to. „sich freuen für“ is right of a person, so „für“ is only replaced
 * in front of one of these.
 */
const AHEAD = `
  Wochenende Urlaub Ferien Weihnachten Ostern Sommer Winter Frühling Herbst Reise Party Wiedersehen Fest Konzert Ausflug Besuch
  Geburtstag Hochzeit Feier Essen Treffen Film Spiel`
/**
 * A piece of a pattern and not a list of words. The letters in front let compounds through, and
 * both capital and small initials are there so that „Kurs“ and „Deutschkurs“ both match.
 */
const COURSE = '\\p{L}*(?:[Kk]urs|[Ww]ettbewerb|[Tt]reffen|[Ss]itzung|[Vv]eranstaltung|[Rr]ennen|[Tt]urnier|[Uu]nterricht|[Ss]eminar|[Pp]rüfung|[Ff]eier|[Ss]tudie|[Uu]mfrage|[Ww]ahl|[Gg]espräch|[Ll]auf)'

/** What one does with oneself: "sich interessieren". */
const SELF: Record<string, Partner> = {
  interessieren: partner('an in über auf mit von um zu', 'für', 'AKK'),
  gewöhnen: partner('in mit zu für auf', 'an', 'AKK'),
  kümmern: partner('über für auf mit an von', 'um', 'AKK'),
  verlieben: partner('an auf für', 'in', 'AKK'),
  beschweren: partner('für von', 'über', 'AKK'),
  ärgern: partner('für von', 'über', 'AKK'),
  wundern: partner('für von', 'über', 'AKK'),
  erinnern: partner('über von für', 'an', 'AKK'),
  konzentrieren: partner('an für', 'auf', 'AKK'),
  verlassen: partner('an für über', 'auf', 'AKK'),
  sehnen: partner('für auf um', 'nach', 'DAT'),
  erkundigen: partner('für um', 'nach', 'DAT'),
  beschäftigen: partner('über für', 'mit', 'DAT'),
  fürchten: partner('von für', 'vor', 'DAT'),
  bedanken: partner('um über', 'für', 'AKK'),
  freuen: partner('für an', 'auf', 'AKK', AHEAD),
  entschuldigen: partner('über um', 'für', 'AKK'),
  entscheiden: partner('auf in', 'für', 'AKK'),
  unterhalten: partner('für', 'über', 'AKK'),
  sorgen: partner('für über', 'um', 'AKK'),
  beteiligen: partner('in bei auf', 'an', 'DAT', COURSE),
  anpassen: partner('zu auf', 'an', 'AKK'),
  vorbereiten: partner('an', 'auf', 'AKK'),
}

/**
 * Asked last, after nouns, adjectives and reflexive verbs. Where the written preposition can also
 * be right with the verb, a fourth argument narrows the entry to certain nouns: „bei“ after
 * „gehen“ is a mistake before „Arzt“, but not before „Regen“.
 */
const VERBS: Record<string, Partner> = {
  warten: partner('für', 'auf', 'AKK'),
  antworten: partner('an', 'auf', 'AKK', 'Frage Fragen Brief Mail Anzeige Nachricht'),
  überzeugen: partner('über', 'von', 'DAT'),
  zweifeln: partner('über von für', 'an', 'DAT'),
  leiden: partner('von', 'unter', 'DAT', 'Schmerzen Kopfschmerzen Rückenschmerzen Zahnschmerzen Migräne Asthma Schlaflosigkeit Einsamkeit'),
  gehen: partner('bei', 'zu', 'DAT', 'Arzt Zahnarzt Doktor Friseur Bäcker Metzger Ärztin Oma Opa Chef Nachbarn Polizei'),
  lachen: partner('für', 'über', 'AKK'),
  nachdenken: partner('an', 'über', 'AKK'),
  verzichten: partner('an von', 'auf', 'AKK'),
  achten: partner('für', 'auf', 'AKK'),
  reagieren: partner('an über für', 'auf', 'AKK'),
  gratulieren: partner('für', 'zu', 'DAT'),
  träumen: partner('über', 'von', 'DAT'),
  warnen: partner('von für', 'vor', 'DAT'),
  schützen: partner('von', 'vor', 'DAT'),
  glauben: partner('in', 'an', 'AKK', 'Gott Götter Wunder Geister Gespenster Liebe Schicksal Engel Zufälle Teufel Magie Zukunft Gerechtigkeit'),
  bitten: partner('für nach', 'um', 'AKK', HELP),
  fragen: partner('für über', 'nach', 'DAT', 'Weg Uhrzeit Namen Adresse Preis Telefonnummer Rechnung Grund Alter'),
  teilnehmen: partner('in bei auf', 'an', 'DAT', COURSE),
  abhängen: partner('an für', 'von', 'DAT'),
  hoffen: partner('für', 'auf', 'AKK', 'Wetter Regen Schnee Besserung Erfolg Glück Antwort Frieden'),
  bestehen: partner('an', 'auf', 'DAT', 'Recht Meinung Standpunkt Forderung'),
  zurückdenken: partner('über auf', 'an', 'AKK'),
  aufpassen: partner('über für', 'auf', 'AKK'),
}

/**
 * Kept out of VERBS because „denken über“ is often right. It is handed out only under the narrow
 * conditions in asking.
 */
const THINKS = partner('über', 'an', 'AKK')

/** How somebody is: "zufrieden mit etwas". */
const FEELS: Record<string, Partner> = {
  zufrieden: partner('von für', 'mit', 'DAT'),
  unzufrieden: partner('von für', 'mit', 'DAT'),
  stolz: partner('für von', 'auf', 'AKK'),
  allergisch: partner('für von zu', 'gegen', 'AKK'),
  wütend: partner('für', 'auf', 'AKK'),
  neidisch: partner('für über von zu', 'auf', 'AKK'),
  eifersüchtig: partner('für über von zu', 'auf', 'AKK'),
  neugierig: partner('für über', 'auf', 'AKK'),
  gespannt: partner('für über', 'auf', 'AKK'),
  einverstanden: partner('für zu über', 'mit', 'DAT'),
  verheiratet: partner('zu', 'mit', 'DAT'),
  verwandt: partner('zu', 'mit', 'DAT'),
  abhängig: partner('an für', 'von', 'DAT'),
  verantwortlich: partner('über auf', 'für', 'AKK'),
  zuständig: partner('über auf', 'für', 'AKK'),
  überzeugt: partner('für über', 'von', 'DAT'),
  enttäuscht: partner('für', 'von', 'DAT'),
  angewiesen: partner('an für', 'auf', 'AKK'),
  beeindruckt: partner('für über', 'von', 'DAT'),
  böse: partner('für', 'auf', 'AKK'),
  sauer: partner('für', 'auf', 'AKK'),
  schuld: partner('für', 'an', 'DAT'),
  aufmerksam: partner('für', 'auf', 'AKK'),
  verliebt: partner('an auf für', 'in', 'AKK'),
}

/** What somebody has: "Lust auf etwas". */
const HAS: Record<string, Partner> = {
  Angst: partner('von für', 'vor', 'DAT'),
  Lust: partner('für', 'auf', 'AKK'),
  Hunger: partner('für', 'auf', 'AKK'),
  Durst: partner('für', 'auf', 'AKK'),
  Appetit: partner('für', 'auf', 'AKK'),
  Ahnung: partner('über für', 'von', 'DAT'),
  Sehnsucht: partner('für', 'nach', 'DAT'),
}

/**
 * Object.hasOwn keeps a word such as „constructor“ from finding something inherited. The entry
 * itself is returned, not a copy, and tellsWhere relies on that when it compares entries by
 * identity.
 */
const own = (table: Record<string, Partner>, word: string | undefined): Partner | undefined => word && Object.hasOwn(table, word) ? table[word] : undefined

/**
 * Each pair is entered under both of its forms, so either one leads to both cases. „sie“ stands in
 * two pairs and the later one wins: its dative here is „ihnen“, while „ihr“ still leads back to
 * „sie“.
 */
const PRONOUNS: Record<string, Record<'AKK' | 'DAT', string>> = Object.fromEntries('mich/mir dich/dir ihn/ihm sie/ihr sie/ihnen uns/uns euch/euch'.split(' ').flatMap(pair => {
  const [AKK, DAT] = pair.split('/')
  return [[AKK, { AKK, DAT }], [DAT, { AKK, DAT }]]
}))
/** When, how long or in which way, and not what it is about. */
const WHEN = /^(?:\p{L}*(?:tag|abend|nacht|morgen|mittag|woche|monat|jahr|zeit|moment|augenblick|stunde|minute|weile|sommer|winter|herbst|frühling)|ende|anfang|mal|januar|februar|märz|april|mai|juni|juli|august|september|oktober|november|dezember|weihnachten|ostern|fall|grund|art|weise|stelle|ort|platz|seite|maßen?|hand|linie|alter|leben|verhältnisse|teil|geschmack|größe|bord|natur)(?:s|es|en?|n)?$/iu

/** Who does it, and whom: "Ich interessiere mich", but "Er verließ mich". */
const REFLEXIVE: readonly [who: string, whom: string][] = [['', 'sich'], ['ich', 'mich'], ['du', 'dich'], ['wir', 'uns'], ['ihr', 'euch']]

/** "Sie verliebten sich auf dem Fest.": where it happened, and not in whom. */
function tellsWhere(s: Sentence, at: number, behind: Phrase, asked: Partner): boolean {
  // These entries are never read as a place. Without the exception for „interessieren“, „an
  // Fußball“ would count as one, since it has no article, and the mistake would pass unmarked.
  if (!oneOf(s, at, 'an auf in über') || asked.only && asked !== SELF.freuen || asked === VERBS.abhängen || asked === SELF.interessieren || asked === SELF.beschäftigen) return false
  // True means that no mark is made. With an article, the dative or genitive points to a place:
  // „auf dem Fest“. A living being is no place, so it does not count here, except behind „über“.
  return !behind.det ? asked !== VERBS.verzichten : allKinds(behind.kinds, /^(?:DAT|GEN)/) && (s.low[at] === 'über' || !LIVING.test(textAt(s, behind.noun)))
}

/** The one of the clause's words that asks for another preposition. */
function asking(s: Sentence, at: number): Partner | undefined {
  const [from, to] = half(s, at)
  // "Er wartet mit dem Geschenk für ihn.", but "Er wartet eine Stunde für ihn."
  if (at > 1 && large(s, at - 1) && is(s, at - 1, NOUN) && !SPAN.test(textAt(s, at - 1))) {
    // A noun directly in front decides alone: if it is not in HAS, or its conditions fail, the
    // verb is not asked at all. The word before it must not be an article or possessive from the
    // list.
    const has = own(HAS, textAt(s, at - 1))
    return has && s.tokens.slice(from, to).some(word => hasLemma(word, /^(?:haben|bekommen|kriegen)$/)) && !/^(?:die|der|eine|meine|seine|ihre|deine|unsere)$/.test(s.low[at - 2]) ? has : undefined
  }
  for (let place = from; place < to; place++) {
    const feels = small(s, place) && is(s, place, BARE | PARTICIPLE) ? own(FEELS, s.low[place]) : undefined
    // A clause without a verb, directly behind a comma, needs no „sein“: „…, stolz für seinen
    // Sohn“.
    const alone = !hasVerb(s, from, to) && textAt(s, from - 1) === ','
    // The slice counts from zero, so „from“ is added back before looking into s.finite. The first
    // adjective that fits wins over every verb.
    if (feels && (alone || s.tokens.slice(from, to).some((word, no) => s.finite[from + no] && hasLemma(word, /^(?:sein|werden|bleiben)$/)))) return feels
  }
  // "mehr an sich selbst interessiert als an mir"
  const verb = hasVerb(s, from, to) ? verbAround(s, at, /./) : undefined
  // „sich“ is enough by itself; the other pronouns need their own subject in the same clause. In
  // „Er verließ mich“ there is no „ich“, so „verlassen“ is not taken as reflexive.
  const self = REFLEXIVE.some(([who, whom]) => someOf(s, from, to, whom) && (!who || someOf(s, from, to, who))) ? own(SELF, verb) : undefined
  if (self) return self
  // "Ich denke oft über dich.", but "Was denkst du über mich?"
  if (verb === 'denken' && Object.hasOwn(PRONOUNS, s.low[at + 1] ?? '') && someOf(s, from, to, 'oft immer ständig manchmal') && !someOf(s, from, to, 'nach was wie so anders schlecht gut nichts')) return THINKS
  // "für ein Glück zu achten"
  const does = verb === 'achten' && someOf(s, from, to, 'zu') ? undefined : own(VERBS, verb)
  // "Er wurde von den Nachbarn gewarnt."
  const passive = /^vo[nm]$/.test(s.low[at]) && s.tokens.slice(from, to).some((word, no) => s.finite[from + no] && hasLemma(word, /^(?:sein|werden)$/))
  // With „sein“ or „werden“, „von“ may name the one who does it. „warnen“ lists „von“ as a
  // mistake, so the passive would otherwise be marked.
  return does && !passive ? does : undefined
}

/** "Er interessiert sich an Fußball.", "Wir sind von dem Hotel sehr zufrieden." */
export const otherPreposition: Rule = (s, at, speaker) => {
  if (!oneOf(s, at, 'an auf bei für in mit nach um von vom zu zum über') || !is(s, at, PREPOSITION) || s.old) return null
  // „vom“ and „zum“ are compared as „von“ and „zu“, because the tables list only the plain forms.
  const written = s.low[at] === 'vom' ? 'von' : s.low[at] === 'zum' ? 'zu' : s.low[at]
  const asked = asking(s, at)
  if (!asked?.wrong.test(written) || alreadyThere(s, at, asked.right)) return null
  // „etwas“, „mehr“ and „viel“ are stepped over, so that the phrase starts behind them.
  const behind = phrase(s, oneOf(s, at + 1, 'etwas mehr viel') ? at + 2 : at + 1)
  const noun = behind ? textAt(s, behind.noun) : ''
  // Without a phrase, the next word must be a known pronoun. offered depends on this: it looks
  // that word up without checking again.
  if (behind ? SPAN.test(noun) || WHEN.test(noun) : !Object.hasOwn(PRONOUNS, s.low[at + 1] ?? '')) return null
  if (behind && tellsWhere(s, at, behind, asked) || oneOf(s, at - 1, 'bis als')) return null
  // A word such as „hinweg“ behind the phrase belongs together with the preposition, as in „über
  // den Zaun hinweg“, so replacing only the first half would break it.
  if (asked.only && !asked.only.test(noun) || oneOf(s, (behind?.noun ?? at + 1) + 1, 'an auf aus her hinweg hinaus')) return null
  return offered(s, at, asked, behind, speaker)
}

/** "Sie wartet für ihn auf den Bus.", "Sie hat sich im Urlaub daran gewöhnt." */
function alreadyThere(s: Sentence, at: number, right: string): boolean {
  const [from, to] = half(s, at)
  const shapes = new RegExp(`^(?:(?:dar?|wor?|hier)?${right}|${right}(?:s|m|r)|am|im)$`)
  // Finds „auf“, „darauf“, „worauf“, „hierauf“ and „aufs“ for „auf“; „am“ and „im“ are matched to
  // „an“ and „in“ separately. The bare preposition as last word does not count, since it may be
  // the split-off part of a verb: „Er passt für ihn auf.“
  return s.low.slice(from, to).some((word, no) => from + no !== at && !(from + no === to - 1 && word === right) && (/^[ai]m$/.test(word) ? right === (word === 'am' ? 'an' : 'in') : shapes.test(word)))
}

function offered(s: Sentence, at: number, { right, casus }: Partner, behind: Phrase | null, { synth }: Speaker): Mark | null {
  const says = `Hier steht „${right}“.`
  if (!behind) {
    const word = PRONOUNS[s.low[at + 1]][casus]
    // „für ihn“ with „auf“ and the accusative changes only the preposition; „an ihr“ with „für“
    // becomes „für sie“, so the mark covers both words.
    return word === s.low[at + 1] ? mark(at, at, [right], says) : mark(at, at + 1, [`${right} ${word}`], says)
  }
  // "vom Hotel": the article is part of the preposition.
  if (/m$/.test(s.low[at]) && s.low[at] !== 'um') return casus === 'DAT' ? mark(at, at, [right === 'von' || right === 'zu' ? right.replace(/(?:n|)$/, 'm') : `${right} dem`], says) : null
  // Without an article, or when the phrase can already be read in the right case, only the
  // preposition is replaced: „von dem Hotel“ needs just „mit“.
  if (!behind.det || hasKind(behind.kinds, new RegExp(`^${casus}`))) return mark(at, at, [right], says)
  const forms = inCase(s, behind, casus, synth)
  // „für seinem Bruder“ gets the whole phrase replaced, one offer per form. If inCase finds no
  // form, the preposition alone is still offered.
  return forms.length ? mark(at, behind.noun, forms.map(form => `${right} ${form}`), says) : mark(at, at, [right], says)
}
