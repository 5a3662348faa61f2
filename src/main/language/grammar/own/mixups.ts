/*
 * Checks a sentence for words written in place of others that sound like them, and for singular
 * nouns behind a number. `mixups` looks each lowercased word up in a table of checks; a check
 * reads its neighbours, the finite verbs of its clause and the phrases around it, and answers with
 * the right spelling and a message, or with null. `mixups` turns the answers into findings with
 * place, length and rule name, after a first pass over apostrophes. `several` works apart from the
 * table: it goes from a number word to its noun and asks the speaker's `synth` for plural forms.
 * Both start at place 1, as the checks look at the word before.
 */
import type { Finding } from '../../../../common/records'
import type { Speaker } from '../../types'
import { standsForHim } from './doubts'
import { TAKES } from './objects'
import { hasKind, phrase, subjectIn } from './phrases'
import { LIVING } from './predicates'
import {
  ADVERB, ARTICLE, BARE, DECLINED, FINITE, INFINITIVE, NAME, NOMINAL, NOUN, NUMBER, PARTICIPLE, PARTICLE, PERSON, POSSESSIVE, PREPOSITION, PRONOUN, SURE, UNKNOWN, WITH_ZU, ends, half, hasLemma, is, large, lemmasOf, only, opens, persons, range, small, wordAt, type Sentence,
} from './sentence'

// Words that sound alike or nearly so, told by what their clause lacks or has too much of.

const RULE = 'CALVENOR_VERWECHSELT'
/** Mistakes that the rules of the package know in other shapes too, under one name with them. */
const SHARED: Record<string, string> = {
  seid: 'SEID_SEIT', seit: 'SEID_SEIT', wen: 'WENN_WEN', wenn: 'WENN_WEN', viel: 'FIEL_VIEL', fiel: 'FIEL_VIEL', wider: 'WIEDER_WIDER', weist: 'WEISS_WEIS', wie: 'KOMPARATIV_WIE', als: 'KOMPARATIV_WIE',
}
/**
 * The first entry is the word as it is spelled within a sentence; `mixups` gives it a capital
 * where it opens one. The second is the message for the reader. Null leaves the word as it stands.
 */
type Tell = (s: Sentence, at: number) => [right: string, message: string] | null

/** Whether another word of the clause is its finite verb. */
const verbBeside = (s: Sentence, at: number, least = SURE): boolean => s.finite.slice(...half(s, at)).some((sure, no) => sure >= least && half(s, at)[0] + no !== at)

/**
 * What can follow "seit". It is matched against the word as written, not lowercased, which is why
 * "kurzem" and "Kurzem" both stand here while "Gestern" does not match. Numbers and articles are
 * in it because they begin a time: "seit drei Tagen", "seit dem Sommer".
 */
const TIME = /^(?:gestern|heute|vorgestern|damals|jeher|langem|kurzem|neuestem|wann|Montag|Dienstag|Mittwoch|Donnerstag|Freitag|Samstag|Sonntag|Januar|Februar|März|April|Mai|Juni|Juli|August|September|Oktober|November|Dezember|Ostern|Weihnachten|Tagen|Wochen|Monaten|Jahren|Jahrzehnten|Jahrhunderten|Stunden|Minuten|Anfang|Beginn|Kindheit|dem|der|einem|einer|ein|zwei|drei|vier|fünf|sechs|sieben|acht|neun|zehn|elf|zwölf|vielen|einigen|mehreren|seiner|ihrer|meiner|diesem|dieser|Kurzem|Langem|letztem|letzter|voriger|vorigem|über|fast|ungefähr|etwa)$/
/**
 * What follows "im" rather than "ihm". Forms such as "Jahre", "Grunde" and "Dunkeln" are there for
 * "im Jahre", "im Grunde" and "im Dunkeln". The check for "ihm" compares the written text, so a
 * noun in small letters is not found by this list.
 */
const PLACE = /^(?:Garten|Haus|Wald|Winter|Sommer|Herbst|Frühling|Frühjahr|Januar|Februar|März|April|Mai|Juni|Juli|August|September|Oktober|November|Dezember|Zimmer|Schrank|Bett|Auto|Zug|Bus|Park|Kino|Büro|Keller|Hof|Dorf|Krankenhaus|Urlaub|Dunkeln|Radio|Fernsehen|Internet|Jahr|Jahre|Moment|Augenblick|Kopf|Flur|Bad|Hotel|Restaurant|Café|Supermarkt|Laden|Norden|Süden|Osten|Westen|Hintergrund|Vordergrund|Schatten|Traum|Schlaf|Stall|Kühlschrank|Wohnzimmer|Schlafzimmer|Badezimmer|Kinderzimmer|Treppenhaus|Theater|Zoo|Meer|Fluss|See|Himmel|Schloss|Turm|Hafen|Gefängnis|Spiegel|Kamin|Ofen|Koffer|Wagen|Zelt|Boot|Nebel|Gegenteil|Grunde)$/

/**
 * The key is the wrong word in small letters. Within a check the first return decides, so the
 * narrow cases stand before the broad ones and the early `return null` lines protect what comes
 * below them; moving a line changes what is reported.
 */
const TELLS: Record<string, Tell> = {
  keinster: (s, at) => wordAt(s, at + 1) === 'weise' ? ['keiner', 'Weniger als keine gibt es nicht: „in keiner Weise“.'] : null,
  war(s, at) {
    // "Das kann nicht war sein."
    if (wordAt(s, at + 1) === 'sein' && ends(s, at + 1) && verbBeside(s, at)) return ['wahr', 'Was stimmt, ist „wahr“ mit h.']
    // "Das ist nicht war."
    let verb = at - 1
    // Goes back over small words to the verb they belong to. In "Das ist doch nicht war" it passes
    // "nicht" and "doch" and stops at "ist". It halts at the first word of the clause, and if
    // "war" is itself that word, the place lies before the clause, which the next line catches
    // with `verb >= s.from[at]`.
    while (verb > s.from[at] && /^(?:nicht|doch|auch|wirklich|gar|ja|leider|alles|nur|so|aber|das|es|etwa)$/.test(wordAt(s, verb))) verb--
    // Behind a form of "sein" or "werden", a "war" that closes the clause is no second verb but
    // "wahr". If the verb found is itself "war", one of four words must stand directly in front,
    // as in "Das war nicht war". Clauses opened by "wie", "was", "wer" or "wo" are left, since
    // there a closing "war" is normal.
    return ends(s, at) && verb >= s.from[at] && s.finite[verb] === SURE && hasLemma(s.tokens[verb], /^(?:sein|werden)$/) && (wordAt(s, verb) !== 'war' || /^(?:alles|nicht|wirklich|leider)$/.test(wordAt(s, at - 1))) && !/^(?:wie|was|wer|wo)$/.test(wordAt(s, s.from[at])) ? ['wahr', 'Was stimmt, ist „wahr“ mit h.'] : null
  },
  ...Object.fromEntries(['norden', 'süden', 'osten', 'westen'].map((side): [string, Tell] => [side, (s, at) => small(s, at) && /^(?:im|dem|den|nach|von|gen|der)$/.test(wordAt(s, at - 1)) ? [side.charAt(0).toUpperCase() + side.slice(1), 'Himmelsrichtungen sind Nomen.'] : null])),
  // A determiner in front is asked for because the small word is right as a preposition: "zeit
  // seines Lebens".
  zeit: (s, at) => small(s, at) && /^(?:keine|die|viel|wenig|genug|etwas|lange|kurze|meine|zur)$/.test(wordAt(s, at - 1)) ? ['Zeit', 'Das Nomen wird großgeschrieben.'] : null,
  // `half` gives an end that lies one past the last word, hence the `- 1`. That last word must be
  // "gewesen" or a bare adjective; "lange", "ewig" and their like are left out, because they go
  // with the verb "währen": "Das währe ewig".
  währe: (s, at) => /^(?:es|das|er|sie|ich)$/.test(wordAt(s, at - 1)) && !verbBeside(s, at) && (wordAt(s, half(s, at)[1] - 1) === 'gewesen' || is(s, half(s, at)[1] - 1, BARE) && !/^(?:lang|lange|ewig|kurz|fort)$/.test(wordAt(s, half(s, at)[1] - 1))) ? ['wäre', 'Die Form von „sein“ schreibt man ohne h.'] : null,
  // Another finite verb has to stand in the clause, since "zulange" can be the verb itself: "damit
  // er zulange".
  zulange: (s, at) => verbBeside(s, at) && /^(?:schon|viel|nicht|viel|so|hat|habe|hatte|dauerte|dauert|wartete|blieb)$/.test(wordAt(s, at - 1)) ? ['zu lange', 'Das schreibt man getrennt: „zu lange“.'] : null,
  wahren(s, at) {
    // "Sie wahren zu spät gekommen."
    const last = half(s, at)[1] - 1
    // "wahren" takes an object, "Sie wahren den Schein", so a phrase between it and the last word
    // speaks against "waren", unless a preposition stands in front of that phrase. `no` counts
    // from `at + 1`; `at + no` is therefore the word before the one looked at. The threshold 1
    // lets even a doubtful verb elsewhere in the clause stop the finding.
    return !verbBeside(s, at, 1) && last > at && is(s, last, PARTICIPLE | BARE | ADVERB) && !is(s, last, FINITE) && !s.tokens.slice(at + 1, last).some((_, no) => { const thing = phrase(s, at + 1 + no); return thing !== null && !is(s, at + no, PREPOSITION) }) ? ['waren', 'Die Form von „sein“ schreibt man ohne h.'] : null
  },
  wahr(s, at) {
    // "Wahr er da?" at the head of a sentence. The answer is given in small letters and gets its
    // capital in `mixups`.
    if (at === 1 && /^(?:das|er|es|sie|ich|da|dort)$/.test(wordAt(s, 2)) && !verbBeside(s, at, 1)) return ['war', 'Die Form von „sein“ schreibt man ohne h.']
    // "Er wahr schon lange fort gewesen."
    if (at === s.from[at] + 1 && /^(?:ich|er|sie|es)$/.test(wordAt(s, at - 1)) && wordAt(s, half(s, at)[1] - 1) === 'gewesen') return ['war', 'Die Form von „sein“ schreibt man ohne h.']
    // A clause with a verb of its own has no need of "war": "Das ist wahr" ends here. So does
    // "wahr" behind an article or a declined word. What follows may take for granted that the
    // clause lacks a verb.
    if (verbBeside(s, at, 1) || is(s, at - 1, ARTICLE | DECLINED) || wordAt(s, at + 1) === 'ist') return null
    const verbal = s.bits.slice(...half(s, at)).some((_, no) => is(s, half(s, at)[0] + no, WITH_ZU))
    const subject = /^(?:ich|er|sie|es|das|wer|was|hier|da|dort|dann|so)$/.test(wordAt(s, at - 1)) || is(s, at - 1, NOUN)
    // Two ways lead to "war". Either a subject stands directly in front and the clause goes on,
    // "Er wahr müde", or the word closes the clause behind a participle or adjective, "weil sie
    // krank wahr". The second asks for at least two words ahead of that adjective, here "weil" and
    // "sie". "genommen" is excepted for "wahr genommen".
    return subject && !ends(s, at) && !verbal && !/^(?:und|oder|genommen)$/.test(wordAt(s, at + 1)) || is(s, at - 1, PARTICIPLE | BARE) && ends(s, at) && at - 1 > s.from[at] + 1 ? ['war', 'Die Form von „sein“ schreibt man ohne h.'] : null
  },
  viel(s, at) {
    // "Ihm viel nichts ein."
    if (!verbBeside(s, at, 1) && /^(?:ein|auf|um|hin|schwer|aus|runter|herunter)$/.test(wordAt(s, half(s, at)[1] - 1)) && half(s, at)[1] === s.to[at] && half(s, at)[1] - 1 > at && at > s.from[at]) return ['fiel', 'Die Form von „fallen“ schreibt man mit f.']
    // "Plötzlich viel ein Schuss."
    if (at === 2 && is(s, 1, ADVERB | BARE) && is(s, 3, ARTICLE | POSSESSIVE) && phrase(s, 3) && !verbBeside(s, at, 1)) return ['fiel', 'Die Form von „fallen“ schreibt man mit f.']
    // From here on the clause has no other verb, not even a doubtful one, and either the sentence
    // closes with a full stop, question or exclamation mark or the word closes its clause.
    // Headings and fragments such as "Er viel" without an end mark thus say nothing unless the
    // clause ends there.
    if (verbBeside(s, at, 1) || !s.tokens.at(-1)?.text.match(/^[.!?]$/) && !ends(s, at)) return null
    // A noun counts as the subject if it is the head of a phrase that begins the clause and has a
    // determiner: "Der Mann viel …". A bare noun in front is not enough.
    const subject = /^(?:ich|er|sie|es|das|ihm|mir|ihr|dir)$/.test(wordAt(s, at - 1)) || is(s, at - 1, NOUN) && phrase(s, s.from[at])?.noun === at - 1 && phrase(s, s.from[at])!.det !== null
    const goes = ends(s, at) ? is(s, at - 1, PREPOSITION | NOUN | ADVERB) && false : is(s, at + 1, PREPOSITION | ADVERB | PERSON | ARTICLE | BARE) || wordAt(s, at + 1) === 'nicht'
    // "viel zu spät" and "viel mehr" are sound German and stay. "zu" is let through if a
    // capitalised word follows it: "Er viel zu Boden" becomes "fiel", "Er viel zu spät" does not.
    return subject && goes && !is(s, at + 1, NOUN) && (!/^(?:zu|mehr|weniger|als|und)$/.test(wordAt(s, at + 1)) || wordAt(s, at + 1) === 'zu' && large(s, at + 2)) ? ['fiel', 'Die Form von „fallen“ schreibt man mit f.'] : null
  },
  fiel(s, at) {
    // "Es regnete fiel."
    if (ends(s, at) && s.finite[at - 1] === SURE && at - 2 === s.from[at] && is(s, at - 2, PERSON) && s.tokens[at + 1]?.text !== ',') return ['viel', 'Eine große Menge ist „viel“ mit v.']
    // Asks for a word of degree or a sure verb in front, and for something behind that can be
    // counted or compared: "Er hat fiel Geld", where "hat" is the verb and "Geld" the noun. At the
    // end of a clause without a verb directly in front "fiel" is left, as in "weil er so fiel".
    // "wie" in front needs another verb in the clause, while "so", "sehr" and "zu" do without.
    return (/^(?:so|sehr|zu|wie)$/.test(wordAt(s, at - 1)) || s.finite[at - 1] === SURE) && (verbBeside(s, at) || /^(?:so|sehr|zu)$/.test(wordAt(s, at - 1))) && !(ends(s, at) && s.finite[at - 1] !== SURE) && (is(s, at + 1, NOUN | DECLINED) || /^(?:zu|mehr|besser|schöner|größer|schneller)$/.test(wordAt(s, at + 1)) || wordAt(s, at - 1) === 'zu') ? ['viel', 'Eine große Menge ist „viel“ mit v.'] : null
  },
  tod(s, at) {
    // "Er ist Tod."
    const who = phrase(s, s.from[at])
    // In "Mein Hund ist Tod" the phrase from the clause's start has its noun at place 2, two
    // before "Tod" at 4, with the verb between them. The noun must be in LIVING, as of a thing one
    // may well say that it is death.
    if (large(s, at) && ends(s, at) && who?.det && who.noun === at - 2 && LIVING.test(s.tokens[who.noun].text) && s.finite[at - 1] === SURE && hasLemma(s.tokens[at - 1], /^sein$/)) return ['tot', 'Wer nicht mehr lebt, ist „tot“ mit t.']
    // With a capital the noun may be meant, so a pronoun has to be the subject: directly before
    // the verb, "Er ist Tod", or at the clause's start with the verb second and a noun or adverb
    // before "Tod", "Er ist seit Tagen Tod".
    if (large(s, at)) return at > 1 && ends(s, at) && s.finite[at - 1] === SURE && hasLemma(s.tokens[at - 1], /^sein$/) && /^(?:er|sie|ich|du|wir)$/.test(wordAt(s, at - 2))
      || at > 1 && ends(s, at) && is(s, at - 1, NOUN | ADVERB) && /^(?:er|sie)$/.test(wordAt(s, s.from[at])) && hasLemma(s.tokens[s.from[at] + 1], /^sein$/) && s.finite[s.from[at] + 1] === SURE ? ['tot', 'Wer nicht mehr lebt, ist „tot“ mit t.'] : null
    // Written small the word fits neither spelling, so one of the two is offered in each case: the
    // noun behind a determiner or preposition, the adjective otherwise.
    return is(s, at - 1, ARTICLE | POSSESSIVE | PREPOSITION) || /^(?:zum|vom|beim|im)$/.test(wordAt(s, at - 1)) ? ['Tod', 'Das Nomen schreibt man groß.'] : ['tot', 'Wer nicht mehr lebt, ist „tot“ mit t.']
  },
  tot(s, at) {
    if (!large(s, at) && wordAt(s, at - 1) === 'und' && wordAt(s, at - 2) === 'leben') return ['Tod', 'Das Nomen schreibt man groß und mit d.']
    // "Sein tot kam plötzlich": the verb follows at once, and no sure verb stands earlier in the
    // clause. It must not be the clause's last word, for in "ein Mann, der tot ist" the adjective
    // is right.
    if (!large(s, at) && /^(?:sein|ihr|der|mein|dein|unser|den|dem|vom|zum)$/.test(wordAt(s, at - 1)) && s.finite[at + 1] === SURE && !s.finite.slice(s.from[at], at).includes(SURE) && !ends(s, at + 1)) return ['Tod', 'Das Nomen schreibt man groß und mit d.']
    if (!large(s, at) && /^(?:dem|den|der|vom|zum|sein|ihr)$/.test(wordAt(s, at - 1)) && /^(?:seine[rs]|ihre[rs]|des|der|meine[rs]|von|eine[rs])$/.test(wordAt(s, at + 1))) return ['Tod', 'Das Nomen schreibt man groß und mit d.']
    // Written with a capital, "Tot" within a sentence behind a determiner is the noun with the
    // wrong last letter.
    return large(s, at) && at > 1 && is(s, at - 1, ARTICLE | POSSESSIVE) || large(s, at) && /^(?:zum|vom|beim|der|den|dem|des|sein|ihr)$/.test(wordAt(s, at - 1)) ? ['Tod', 'Das Nomen schreibt man mit d.'] : null
  },
  man(s, at) {
    // Some of these words may be verbs too, such as "meinen", so away from the clause's start they
    // count if they have no finite reading. "der" and "den" often open a relative clause, "die
    // Frau, der man hilft", where a comma comes before them; hence "der" needs the sentence's
    // start or a sure verb in front, and "den" a verb in front and no sure one behind.
    const article = /^(?:ein|kein|mein|dein|sein|ihr|unser|dieser|jener|jeder|alter|junger|armer|guter|alte|junge|arme|fremde|dicke|große|kleine|einen|keinen|meinen|ihren|alten|jungen|diesen|fremden)$/.test(wordAt(s, at - 1)) && (at - 1 === s.from[at] || !s.finite[at - 1]) || wordAt(s, at - 1) === 'der' && (at === 2 || s.finite[at - 2] === SURE)
      || wordAt(s, at - 1) === 'den' && s.finite[at - 2] === SURE && !s.finite.slice(at + 1, s.to[at]).includes(SURE)
    // "Ein fremder man stand vor der Tür."
    if (/^(?:ein|kein|mein|dein|sein|unser|der|dieser)$/.test(wordAt(s, at - 2)) && is(s, at - 1, DECLINED) && /(?:er|e)$/.test(wordAt(s, at - 1)) && (s.finite[at + 1] || ends(s, at)) && !s.finite[at - 1]) return ['Mann', 'Hier ist der Mann gemeint: mit großem M und zwei n.']
    // "ihr" can be a dative: "ob ihr man glaubt" has a verb behind "man" and stands past place 2,
    // so it is left. In "Ihr man glaubt" the place is 2, and "Mann" is offered.
    return article && !(s.finite[at + 1] && wordAt(s, at - 1) === 'ihr' && at > 2) ? ['Mann', 'Hier ist der Mann gemeint: mit großem M und zwei n.'] : null
  },
  mann(s, at) {
    // "Mann sagt, er sei reich."
    if (at === 1 && /^(?:sagt|sagte|muss|kann|soll|sollte|darf|könnte|müsste|weiß|braucht|konnte|musste|durfte)$/.test(wordAt(s, 2))) return ['man', 'Meinst du irgendwen? Das Wort dafür ist „man“.']
    // A determiner, preposition, number or name in front makes it the noun, except where that word
    // can also be a finite verb.
    if (!large(s, at) && s.tokens[at].text !== 'mann' || opens(s, at) || is(s, at - 1, ARTICLE | POSSESSIVE | DECLINED | PREPOSITION | NUMBER | NAME | UNKNOWN) && !is(s, at - 1, FINITE | 1 << 14)) return null
    // The word in front has to be one after which "man" is common. "Mann für Mann" and "Mann an
    // Mann" are left because of the word behind.
    if (!/^(?:kann|muss|soll|darf|sollte|könnte|müsste|wenn|weil|dass|daß|ob|wie|was|wo|hat|sieht|sagt|braucht|macht|weiß|dann|da|darf|will|konnte|musste|durfte|hört|nennt|findet|damit)$/.test(wordAt(s, at - 1)) || /^(?:und|oder|für|an|gegen)$/.test(wordAt(s, at + 1)) || ends(s, at)) return null
    if (/^(?:wenn|weil|dass|daß|ob|damit)$/.test(wordAt(s, at - 1))) return ['man', 'Meinst du irgendwen? Das Wort dafür ist „man“.']
    const [from, to] = half(s, at)
    // "man" is a subject, so it is offered where the clause has a verb but no singular subject on
    // either side. A leading "das" is skipped, as it may be the object: in "Das kann Mann nicht
    // wissen" the search begins at "kann", finds no subject, and "man" is offered.
    return verbBeside(s, at, 1) && !subjectIn(s, wordAt(s, from) === 'das' ? from + 1 : from, at, 'SIN') && !subjectIn(s, at + 1, to, 'SIN') ? ['man', 'Meinst du irgendwen? Das Wort dafür ist „man“.'] : null
  },
  im(s, at) {
    const next = at + 1
    // "im zu bauenden Haus"
    if (next >= s.to[at] || large(s, next) || !small(s, next) || wordAt(s, next) === 'zu' && is(s, next + 1, DECLINED)) return null
    // "im" contains an article and wants a noun, so another preposition directly behind it points
    // to the pronoun: "Er half im in den Mantel."
    if (/^(?:in|ins|auf|an|aus|um|bei|zu|mit|von)$/.test(wordAt(s, next)) && verbBeside(s, at, 1)) return ['ihm', 'Das Pronomen schreibt man mit h: „ihm“.']
    if (/^(?:dem|der|diesem|dieser|einem|einer|seinem|ihrem|meinem)$/.test(wordAt(s, next))) return ['in', 'In „im“ steckt schon ein Artikel.']
    // "mit im nach Hause"
    if (/^(?:mit|von|zu|bei|für|neben|hinter)$/.test(wordAt(s, at - 1)) && is(s, next, PREPOSITION | ADVERB) && !is(s, next, DECLINED) && !is(s, next + 1, DECLINED)) return ['ihm', 'Das Pronomen schreibt man mit h: „ihm“.']
    // "im noch laufenden Betrieb"
    if (is(s, next + 1, DECLINED) && !is(s, next + 1, ARTICLE | POSSESSIVE | PRONOUN)) return null
    // "Der Hund lief im hinterher."
    if (/^(?:hinterher|entgegen|gegenüber|nach|zu|zuvor)$/.test(wordAt(s, next)) && ends(s, next) && verbBeside(s, at)) return ['ihm', 'Das Pronomen schreibt man mit h: „ihm“.']
    // Words that begin an object of their own or close the phrase, so that no noun can belong to
    // "im": "Ich habe im alles erzählt."
    const object = is(s, next, ARTICLE | POSSESSIVE) || /^(?:alles|nichts|etwas|nicht|sehr|gern|gerne|einfach|immer|nie|schon|noch|sofort|auch|leid|weh|egal|heute|gestern|helfen|geholfen|gegeben|gesagt|gezeigt|gehört|gefallen|erzählt|zugehört|gedankt|verziehen|vertraut|wieder|doch|endlich|leider|klar)$/.test(wordAt(s, next))
    // A word that can be declined may be an adjective on its way to a noun, "im … Haus", and is
    // left alone even if it is in the list above.
    return object && !is(s, next, DECLINED) && !/^(?:Großen|Ganzen)/.test(s.tokens[next].text) ? ['ihm', 'Das Pronomen schreibt man mit h: „ihm“.'] : null
  },
  ihm(s, at) {
    const doing = /^(?:Sitzen|Stehen|Liegen|Gehen|Laufen|Schlafen|Fallen|Vorbeigehen|Rudern|Schwimmen|Fahren)$/.test(s.tokens[at + 1]?.text ?? '')
    // "Das Buch liegt ihm Regal."
    const lies = s.tokens.slice(...half(s, at)).some(token => hasLemma(token, /^(?:liegen|sitzen|wohnen|schlafen|hängen|arbeiten|leben|parken)$/)) && !is(s, at + 1, NAME | NOMINAL) && s.tokens[at + 1]?.readings.some(({ tag }) => /^SUB:DAT:SIN:(?:MAS|NEU)$/.test(tag ?? '')) && ends(s, at + 1)
    // Verbs that give somebody something keep "ihm" beside a bare noun: "Sie gab ihm Urlaub". A
    // preposition in front does the same, "mit ihm Urlaub machen", and so does "und" behind the
    // noun.
    return (doing || lies || PLACE.test(s.tokens[at + 1]?.text ?? '')) && wordAt(s, at + 2) !== 'und' && !is(s, at - 1, PREPOSITION) && !(s.finite[at - 1] && hasLemma(s.tokens[at - 1], /^(?:geben|schenken|leisten|bringen|zeigen|machen|spenden|wünschen|nehmen)$/)) ? ['im', '„In dem“ wird zu „im“, ohne h.'] : null
  },
  in(s, at) {
    const next = at + 1
    const verb = verbBeside(s, at)
    // Without a verb elsewhere there is nothing that "ihn" could be the object of. The listed
    // words in front belong to "in" as an adjective, "Das ist total in", or make a preposition
    // likely.
    if (!verb || is(s, at - 1, PREPOSITION) && !s.finite[at - 1] || /^(?:ist|sind|war|total|voll|sehr|gerade|wieder)$/.test(wordAt(s, at - 1))) return null
    // "Ich finde in nett."
    if (ends(s, next) && only(s, next, BARE) && s.finite[at - 1] === SURE && hasLemma(s.tokens[at - 1], /^finden$/)) return ['ihn', 'Das Pronomen heißt „ihn“.']
    // "Ich liebe in."
    if (ends(s, at) && s.finite[at - 1] === SURE && TAKES.test(lemmasOf(s.tokens[at - 1])[0] ?? '') && /^(?:ich|du|er|sie|wir)$/.test(wordAt(s, at - 2))) return ['ihn', 'Das Pronomen heißt „ihn“.']
    // "Sie sah in lange an."
    if (/^(?:lange|kurz|nur|stumm|fragend|böse|genau|ernst|schweigend|erstaunt|wütend|traurig|freundlich|erschrocken|wieder|einfach|sofort|morgen)$/.test(wordAt(s, next)) && /^(?:an|aus|ab|fort|weg|auf|zurück|hinaus|herein|hinein|ein)$/.test(wordAt(s, next + 1)) && half(s, at)[1] === next + 2 && s.finite[at - 1] === SURE) return ['ihn', 'Das Pronomen heißt „ihn“.']
    // "Ich kenne in schon lange."
    if (/^(?:schon|noch|nicht|nie|kaum|auch|immer|gut|sehr|gestern|heute|oft|lange)$/.test(wordAt(s, next)) && s.finite[at - 1] === SURE && /^(?:ich|du|er|sie|wir|man)$/.test(wordAt(s, at - 2)) && !s.tokens.slice(next, half(s, at)[1]).some((_, no) => large(s, next + no) || is(s, next + no, ARTICLE | POSSESSIVE | NUMBER))) return ['ihn', 'Das Pronomen heißt „ihn“.']
    // A preposition cannot stand directly before a participle or infinitive that is not declined:
    // "Ich habe in gesehen". One adverb may come between, "Ich habe in nie gesehen". Words that
    // can also be adjectives are shut out, for "in" may lead to their noun.
    const done = next < s.to[at] && small(s, next) && (is(s, next, PARTICIPLE | INFINITIVE) && !is(s, next, DECLINED | ADVERB | ARTICLE | POSSESSIVE | NUMBER) || /^(?:nicht|nie|sehr|gestern|heute|oft|an|zu)$/.test(wordAt(s, next)) && (next + 1 >= s.to[at] || is(s, next + 1, PARTICIPLE | INFINITIVE) && small(s, next + 1) && !is(s, next + 1, DECLINED)))
    return done && (/^(?:ich|du|er|sie|wir|ihr|man|nicht)$/.test(wordAt(s, at - 1)) || s.finite[at - 1] === SURE) && wordAt(s, next) !== 'etwa' ? ['ihn', 'Das Pronomen heißt „ihn“.'] : null
  },
  den(s, at) {
    const next = at + 1
    // In a question "denn" is a filler word. "Was hast du den gemacht?" opens with "was", has its
    // sure verb at place 2, and the participle behind "den" closes the clause, so there is no noun
    // for an article.
    if (s.tokens.at(-1)?.text === '?' && !opens(s, at) && (wordAt(s, next) === 'nichts' || wordAt(s, s.from[at]) === 'was' && is(s, next, PARTICIPLE) && ends(s, next)) && s.finite.slice(s.from[at], at).includes(SURE)) return ['denn', 'Das Fragewörtchen schreibt man mit zwei n: „denn“.']
    // "Was ist den hier los?"
    if (s.tokens.at(-1)?.text === '?' && !opens(s, at) && !phrase(s, at) && !is(s, next, DECLINED | NUMBER | NAME | NOMINAL) && !large(s, next) && !is(s, at - 1, PREPOSITION) && wordAt(s, next) !== 'auch'
      && s.tokens.slice(...half(s, at)).some((token, no) => s.finite[half(s, at)[0] + no] > 0 && hasLemma(token, /^(?:sein|heißen|gehen|kommen|werden)$/))) return ['denn', 'Das Fragewörtchen schreibt man mit zwei n: „denn“.']
    // "Sie zog die Vorhänge zu, den die Sonne blendete."
    const cause = s.tokens[at - 1]?.text === ',' && /^(?:der|die|das|mein|meine|sein|seine|ihr|ihre)$/.test(wordAt(s, next)) ? phrase(s, next) : null
    // A relative clause has its verb last; here the verb follows the subject at once, as in a main
    // clause. A capitalised word or an accusative pronoun before the comma may be what "den"
    // refers to and stops the finding. If the verb is already the last word, order proves nothing:
    // "Sie zog die Vorhänge zu, den die Sonne blendete" counts because "zu" closes the clause
    // before it.
    if (cause && s.finite[cause.noun + 1] === SURE && !large(s, at - 2) && !/^(?:einen|keinen|jemanden|niemanden|jeden|den|dem|ihn)$/.test(wordAt(s, at - 2)) && (cause.noun + 2 < s.to[at] || is(s, at - 2, PARTICLE | PARTICIPLE | BARE))) return ['denn', 'Der Grund folgt mit „denn“, mit zwei n.']
    // "Ich blieb, den ich war müde."
    if ((s.tokens[at - 1]?.text === ',' || at === 1) && /^(?:ich|er|sie|es|wir|ihr|du|das)$/.test(wordAt(s, next)) && s.finite[next + 1] === SURE && next + 2 < s.to[at] && !verbBeside(s, next + 1) && !s.finite.slice(next + 2, s.to[at]).includes(SURE) && !(standsForHim(s, at) && !(hasLemma(s.tokens[next + 1], /^sein$/) && is(s, s.to[at] - 1, BARE)))) return ['denn', 'Der Grund folgt mit „denn“, mit zwei n.']
    return null
  },
  denn(s, at) {
    // "ein Brief, denn er noch nicht kannte"
    if (s.tokens[at - 1]?.text === ',' && is(s, at - 2, NOUN) && s.tokens[at - 2].readings.some(({ tag }) => /^SUB:\w+:SIN:MAS/.test(tag ?? '')) && /^(?:ich|du|er|sie|wir|man)$/.test(wordAt(s, at + 1)) && s.finite[at + 2] !== SURE && s.finite[s.to[at] - 1] === SURE && s.to[at] - at > 3 && !s.finite.slice(at + 2, s.to[at] - 1).includes(SURE)) return ['den', 'Hier bezieht sich das Wort auf das Nomen davor: „den“ mit einem n.']
    const noun = at + 1 < s.to[at] && !opens(s, at) && s.tokens.at(-1)?.text !== '?' ? phrase(s, at + 1) : null
    // "denn" can stand for the article if the noun phrase behind it has none. A sure verb after
    // the noun makes it a clause of its own, "denn Hunde bellen", and there "denn" is right.
    if (!noun || noun.det || noun.noun !== at + 1 && !noun.adjs.length || noun.kinds === null || !verbBeside(s, at) || s.finite.slice(noun.noun + 1, half(s, at)[1]).includes(SURE) || is(s, at - 1, BARE)) return null
    // "den" must suit the noun: masculine singular by the phrase's kinds, or an adjective in "-en"
    // before a noun with an accusative reading. "Er sah denn alten Hund" passes by "alten" and
    // "Hund", and the next line by "sah" in front.
    const singular = [...noun.kinds].some(kind => /^(?:AKK|DAT)\/SIN\/MAS/.test(kind)) || noun.adjs.some(({ text }) => text.endsWith('en')) && s.tokens[noun.noun].readings.some(({ tag }) => /^SUB:AKK:SIN:MAS/.test(tag ?? ''))
    return singular && (is(s, at - 1, PREPOSITION | NOUN | ADVERB) || s.finite[at - 1] === SURE) ? ['den', 'Der Artikel hat nur ein n: „den“.'] : null
  },
  wen(s, at) {
    const next = at + 1
    // "Wen ihr Mann meinte, wusste sie nicht."
    if (s.tokens[s.to[at]]?.text === ',' && hasLemma(s.tokens[s.to[at] + 1] ?? s.tokens[0], /^(?:wissen|sagen|fragen|verraten|erfahren|gehen|bleiben|erzählen|sehen|ahnen)$/) && !/^(?:ich|du|er|wir|es|das)$/.test(wordAt(s, next))) return null
    const subject = /^(?:ich|du|er|sie|es|wir|ihr|man)$/.test(wordAt(s, next)) || is(s, next, ARTICLE | POSSESSIVE)
    if (!subject || !opens(s, at)) return null
    const comma = s.to[at]
    // A subordinate clause closes with its verb. If the word before the clause's end is not surely
    // one, nothing below can be told.
    if (s.finite[comma - 1] !== SURE) return null
    // "Wen es dunkel wird, gehen wir."
    if (at === 1 && wordAt(s, next) === 'es' && s.tokens[comma]?.text === ',' && s.finite[comma + 1] === SURE && hasLemma(s.tokens[comma - 1], /^(?:werden|regnen|schneien|klingeln|geben|gehen|klappen|sein)$/)) return ['wenn', 'Eine Bedingung leitet „wenn“ ein, mit zwei n.']
    // "Wen du willst, komme ich mit."
    if (at === 1 && s.tokens[comma]?.text === ',' && s.finite[comma + 1] === SURE && /^(?:ich|du|er|sie|es|wir|ihr|man|das|der|die)$/.test(wordAt(s, comma + 2)) && (hasLemma(s.tokens[comma - 1], /^(?:wollen|kommen|gehen|bleiben|schlafen|sein|können|fahren|lachen|weinen|aufwachen|regnen|sterben)$/) || s.low.slice(next + 1, comma - 1).some((_, no) => { const object = phrase(s, next + 1 + no); return object !== null && hasKind(object.kinds, /^AKK/) }))) return ['wenn', 'Eine Bedingung leitet „wenn“ ein, mit zwei n.']
    // `at - 2` is the word before the comma. After a verb of knowing or asking "wann" is offered,
    // otherwise "wenn". At the sentence's start that place does not exist, and token 0 stands in
    // for it.
    const [right, says] = /^(?:wissen|fragen|sagen|erfahren|verraten|ahnen)$/.test(lemmasOf(s.tokens[at - 2] ?? s.tokens[0])[0] ?? '') ? ['wann', 'Nach der Zeit fragt „wann“.'] : ['wenn', 'Eine Bedingung leitet „wenn“ ein, mit zwei n.']
    // "Niemand wusste, wen die Fähre zurückkommen würde."
    const goes = /(?:kommen|gehen|abfahren|losfahren|anfangen|beginnen|enden|aufhören|bleiben|sterben|ankommen|eintreffen|schlafen)$/.test(wordAt(s, comma - 2)) && is(s, comma - 2, INFINITIVE) && hasLemma(s.tokens[comma - 1], /^(?:werden|können|müssen|sollen|wollen|dürfen)$/)
    // Verbs of coming and going have no object for "wen" to be. "umgehen", "hintergehen",
    // "übergehen" and "durchgehen" are excepted: "wen er umgehen will".
    if (at > 1 && goes && !/(?:um|hinter|über|durch)gehen$/.test(wordAt(s, comma - 2))) return [right, says]
    // A participle before the last verb keeps "wen": "wen er getroffen hat". With "haben" and
    // "können" at least four words from the subject to the verb are needed, so "wen er hat" stays.
    return at > 1 && hasLemma(s.tokens[comma - 1], /^(?:kommen|gehen|sein|regnen|schlafen|bleiben|haben|können)$/) && !is(s, comma - 2, PARTICIPLE) && !(hasLemma(s.tokens[comma - 1], /^(?:haben|können)$/) && comma - next < 4) ? ['wenn', 'Eine Bedingung leitet „wenn“ ein, mit zwei n.'] : null
  },
  wenn(s, at) {
    // "Ich weiß nicht, wenn sie zurückkommt."
    const asked = s.tokens[at - 1]?.text === ',' && /^(?:nicht|niemand|keiner)$/.test(wordAt(s, at - 2)) && s.tokens[s.to[at]]?.text === '.' && /(?:komm|geh|fähr|fang|fäng|beginn|endet)/.test(wordAt(s, s.to[at] - 1)) && s.finite[s.to[at] - 1] === SURE
    // The verb of knowing is looked for in the clause before the comma, to which `at - 2` belongs.
    if (asked && s.tokens.slice(s.from[at - 2], at - 1).some(token => hasLemma(token, /^(?:wissen|ahnen)$/))) return ['wann', 'Nach der Zeit fragt „wann“.']
    // "Wenn hast du gesehen?"
    return at === 1 && s.finite[2] === SURE && /^(?:ich|du|er|sie|wir|ihr)$/.test(wordAt(s, 3)) && s.tokens.at(-1)?.text === '?' && s.tokens[s.to[1]]?.text === '?' && s.tokens.slice(2, s.to[1]).some(token => hasLemma(token, /^(?:sehen|treffen|lieben|meinen|fragen|anrufen|besuchen|suchen|kennen|heiraten|mögen|einladen)$/)) ? ['wen', 'Nach einer Person fragt „wen“, mit einem n.'] : null
  },
  wieder(s, at) {
    // "In der Scheibe spiegelte sich ihr Gesicht wieder."
    const verb = s.tokens.findIndex((token, place) => place >= s.from[at] && place < at && s.finite[place] === SURE && /^spiegel(?:n|t|te|ten)$/.test(token.text))
    // `findIndex` gives -1 where the verb is lacking, which `verb > 0` turns away. The distance
    // asks for something besides "sich" between verb and word: in "In der Scheibe spiegelte sich
    // ihr Gesicht wieder" the verb is at 4 and "wieder" at 8.
    return verb > 0 && ends(s, at) && wordAt(s, at - 1) !== 'und' && !s.low.slice(s.from[at], at).includes('wieder') && s.low.slice(verb, at).includes('sich') && is(s, s.from[at], PREPOSITION | NOUN | ARTICLE | POSSESSIVE) && at - verb > 2 ? ['wider', 'Was zurückgeworfen wird, spiegelt sich „wider“, mit i.'] : null
  },
  wider(s, at) {
    const next = at + 1
    // As a preposition "wider" needs a noun, "wider Willen", so it counts as wrong where the
    // clause ends or a small word that is neither article nor declined follows. Verbs that take it
    // as a prefix, such as "spiegeln" or "sprechen", silence the rule wherever they stand in this
    // part of the clause.
    return (next >= s.to[at] || is(s, next, PARTICIPLE | INFINITIVE | ADVERB | PREPOSITION | WITH_ZU | BARE) && small(s, next) && !is(s, next, ARTICLE | DECLINED) || wordAt(s, next) === 'nach') && !/^(?:und|für|oder|spiegel\w*|hall\w*|spiegelt\w*)$/.test(wordAt(s, at - 1)) && !s.tokens.slice(...half(s, at)).some(token => hasLemma(token, /spiegeln|hallen|sprechen|klingen|legen|fahren|setzen|stehen/)) ? ['wieder', 'Im Sinn von „noch einmal“ schreibt man „wieder“ mit ie.'] : null
  },
  seid(s, at) {
    // Drops an "ihr" that begins a phrase, "ihr Mann", for it is no subject of "seid". The index
    // is added to the start of `half`, so `range` and `half` have to begin at the same place.
    const near = range(s, at).filter((one, no) => one !== 'ihr' || !phrase(s, half(s, at)[0] + no))
    if (near.includes('ihr') || !phrase(s, s.low.indexOf('ihr')) && s.low.includes('ihr') && verbBeside(s, at) === false) return null
    const next = s.tokens[at + 1]?.text ?? ''
    // At the head of a clause "Seid still!" is a command. It is questioned if a time follows that
    // does not itself end the clause, a pronoun does, or a phrase whose clause closes with a verb.
    if (opens(s, at) && !(TIME.test(next) && !ends(s, at + 1)) && !/^(?:ich|er|sie|wir|es)$/.test(next) && !(phrase(s, at + 1) && s.finite[s.to[at] - 1])) return null
    return (TIME.test(next) || /^(?:ich|er|sie|wir|es|du|man)$/.test(next) || is(s, at + 1, ARTICLE | POSSESSIVE | NUMBER)) && (verbBeside(s, at) || opens(s, at)) ? ['seit', 'Geht es um die Zeit? Dann schreibt man „seit“ mit t.'] : null
  },
  seit(s, at) {
    const near = range(s, at)
    const you = near.indexOf('ihr')
    // "seid" belongs to "ihr" and is the verb of its clause. Without the one, or with another verb
    // there, "seit" stands: "Ihr seit zu spät" has "ihr" and no other verb.
    if (you < 0 || verbBeside(s, at, 1)) return null
    const place = half(s, at)[0] + you
    // "Ihr Mann ist seit gestern fort", "seit ihr Vater krank ist"
    if (phrase(s, place) || Math.abs(place - at) > 4 && !ends(s, at)) return null
    return ['seid', 'Als Form von „sein“ schreibt man „seid“ mit d.']
  },
  wie(s, at) {
    // "Sie tat, wie ob sie schliefe."
    if (wordAt(s, at + 1) === 'ob' && opens(s, at) && at > 2) return ['als', 'Was nur so scheint, leitet „als ob“ ein.']
    // "Sie konnte schneller reiten wie jeder Mann."
    if (is(s, at - 1, INFINITIVE) && s.tokens[at - 2]?.readings.some(({ tag }) => /^ADJ:PRD:KOM/.test(tag ?? '')) && !/^(?:lieber|eher|weiter|später|früher|länger|besser|lauter)$/.test(wordAt(s, at - 2)) && /^(?:jede[rs]?|alle|ich|du|er|wir)$/.test(wordAt(s, at + 1)) && !s.finite.slice(at, s.to[at]).includes(SURE)) return ['als', 'Nach einer Steigerung steht „als“.']
    // At the head of a clause "wie" introduces a comparison or question of its own. It is looked
    // at further if a comma precedes and no word behind it can be a verb: "größer, wie ich".
    if (opens(s, at) && (s.tokens[at - 1]?.text !== ',' || s.finite.slice(at + 1, s.to[at]).some(Boolean))) return null
    // "größer wie", "anders wie"
    let place = at - 1
    if (s.tokens[place].text === ',') place--
    // Comparatives that are also plain adverbs, "lauter", "später", "eher", are left out here;
    // some of them count in the next alternative, if a short comparison follows. "immer", "so" or
    // "noch" in front speaks against a comparison with somebody.
    const more = s.tokens[place].readings.some(({ tag }) => /^ADJ:PRD:KOM/.test(tag ?? '')) && !/^(?:lauter|mehr|eher|weiter|leider|später|früher|länger|öfter)$/.test(wordAt(s, place)) && !/^(?:immer|so|genauso|ebenso|nicht|noch)$/.test(wordAt(s, place - 1)) || wordAt(s, place) === 'anders' && !/^(?:nicht|so)$/.test(wordAt(s, place - 1))
      || /^(?:länger|später|früher|mehr|öfter)$/.test(wordAt(s, place)) && /^(?:ich|du|er|sie|wir|ihr|zwei|drei|zehn|hundert|sonst|gestern|gedacht|erwartet)$/.test(wordAt(s, at + 1)) && !s.finite.slice(at + 2, s.to[at]).some(Boolean)
    const noun = is(s, place, NOUN) && s.tokens[place - 1]?.readings.some(({ tag }) => /^ADJ:.*:KOM:/.test(tag ?? '')) && /^(?:ich|du|er|sie|wir|ihr|mein|dein|sein|unser)$/.test(wordAt(s, at + 1))
    // "mehr Geld wie ich"
    const amount = is(s, place, NOUN) && /^(?:mehr|weniger)$/.test(wordAt(s, place - 1)) && /^(?:ich|du|er|sie|wir|ihr|früher|sonst|gestern|alle)$/.test(wordAt(s, at + 1)) && ends(s, at + 1)
    // "lieber Äpfel wie Birnen"
    if (is(s, place, NOUN) && wordAt(s, place - 1) === 'lieber' && s.finite[place - 2] && large(s, at + 1) && ends(s, at + 1)) return ['als', 'Nach „lieber“ steht „als“.']
    // "schneller gelaufen wie ich"
    if (is(s, place, PARTICIPLE) && s.tokens[place - 1]?.readings.some(({ tag }) => /^ADJ:PRD:KOM/.test(tag ?? '')) && /^(?:ich|du|er|sie|wir|ihr)$/.test(wordAt(s, at + 1)) && ends(s, at + 1)) return ['als', 'Nach einer Steigerung steht „als“.']
    if (amount) return ['als', 'Nach einer Steigerung steht „als“.']
    if (!more && !noun) return null
    const next = wordAt(s, at + 1)
    // Inside a clause nearly whatever follows is compared, save set phrases such as "wie üblich"
    // or "wie folgt". At its head the next word must itself look like what is compared: a pronoun,
    // a time, an article or a capitalised word.
    const compared = !opens(s, at) && !/^(?:möglich|nötig|üblich|immer|folgt|gewohnt)$/.test(next) || /^(?:ich|du|er|sie|es|wir|ihr|man|früher|sonst|gestern|vorher|jeder|jemals|je|heute|damals|erwartet|gedacht|geplant|andere|alle|bei|in|im|am|auf|beim|zu|mit)$/.test(next) || is(s, at + 1, ARTICLE | POSSESSIVE | NAME) || large(s, at + 1)
    return compared && !s.old ? ['als', 'Nach einer Steigerung steht „als“.'] : null
  },
  als(s, at) {
    // "genauso alt als ich"
    let place = at - 1
    if (s.tokens[place]?.text === ',') place--
    const even = wordAt(s, place - 1)
    // "genauso" is enough by itself, while "so" needs a word like "doppelt" before it and a short
    // comparison behind: "doppelt so alt als ich" becomes "wie". Words in "-er" are left out
    // because a comparative takes "als", and a sure verb further on makes "als" the start of a
    // clause.
    return !s.old && (is(s, place, BARE | ADVERB) || /^(?:viel|wenig)$/.test(wordAt(s, place))) && !/er$/.test(wordAt(s, place)) && (even === 'genauso' || even === 'so' && /^(?:genau|doppelt|halb|dreimal|nicht|beinahe|fast)$/.test(wordAt(s, place - 2)) && (/^(?:ich|du|er|sie|wir|ihr|früher|gestern)$/.test(wordAt(s, at + 1)) || is(s, at + 1, POSSESSIVE) && LIVING.test(s.tokens[at + 2]?.text ?? '') && ends(s, at + 2))) && !s.finite.slice(at + 2, s.to[at]).includes(SURE) ? ['wie', 'Was gleich ist, wird mit „wie“ verglichen.'] : null
  },
  oder(s, at) {
    // One "noch" anywhere in the sentence is taken as the partner of "weder", and "oder" then
    // stays.
    return s.low.slice(s.from[at], at).includes('weder') && !s.low.includes('noch') ? ['noch', 'Auf „weder“ folgt „noch“.'] : null
  },
  lies(s, at) {
    // "lies" is the command of "lesen" and has no such subject in front of it: "Er lies ihn
    // gehen."
    return /^(?:ich|er|sie|es|man)$/.test(wordAt(s, at - 1)) && s.from[at] === at - 1 && !ends(s, at) ? ['ließ', 'Das kommt von „lassen“.'] : null
  },
  weist(s, at) {
    // "du weist" is right from "weisen", which shows by words such as "darauf", "hin" or "zurück"
    // in the same part of the clause. Where a comma directly follows, these are not asked for.
    return wordAt(s, at + 1) === 'du' && (s.tokens[at + 2]?.text === ',' || /^(?:nicht|noch|schon|eigentlich|was|wo|wie|das|es)$/.test(wordAt(s, at + 2)) && !range(s, at).some(one => /^(?:darauf|hin|auf|zurück|ab|zu|an)$/.test(one)))
      || wordAt(s, at - 1) === 'du' && (ends(s, at) && s.tokens[at + 1]?.text === ',' || /^(?:nicht|doch|genau|schon|ja|es|das)$/.test(wordAt(s, at + 1)) && !range(s, at).some(one => /^(?:darauf|hin|auf|zurück|ab|zu|an)$/.test(one))) ? ['weißt', 'Die Form von „wissen“ schreibt man mit ß.'] : null
  },
  mal(s, at) {
    // "jedes" and "dieses" are determiners themselves, so they are tested in place of the word
    // before them. With "das erste mal" the test falls on "das", two places back.
    return /^(?:erste|zweite|dritte|letzte|nächste|ersten|zweiten|dritten|letzten|nächsten|jedes|dieses|einziges|einzige|vorletzten)$/.test(wordAt(s, at - 1)) && /^(?:das|beim|zum|jedes|dieses|kein|ein|fürs|für)$/.test(wordAt(s, at - 1) === 'jedes' || wordAt(s, at - 1) === 'dieses' ? wordAt(s, at - 1) : wordAt(s, at - 2)) && small(s, at) && !is(s, at + 1, NOUN) ? ['Mal', 'Hier ist „Mal“ ein Nomen und wird großgeschrieben.'] : null
  },
}

/**
 * Prepositions that merge with "das" into one word: "aufs", "ins", "übers".
 */
const JOINED = /^(?:auf|für|in|an|durch|um|über|unter|vor|hinter)$/

/**
 * The apostrophes come out ahead of the words, so the findings are not in order of their place in
 * the sentence.
 */
export function mixups(s: Sentence): Finding[] {
  const found: Finding[] = []
  // "auf's Ganze": right in old books, and today one word.
  for (let at = 1; at + 2 < s.tokens.length && !s.old; at++) {
    const [first, sign, last] = s.tokens.slice(at, at + 3)
    // Preposition, sign and "s" must touch each other, and a word must follow. For "auf's Ganze"
    // the finding reaches from "auf" to the "s", five characters, and offers "aufs".
    if (!JOINED.test(s.low[at]) || !/^['’‘]$/.test(sign.text) || last.text !== 's' || sign.space || last.space || !/^\p{L}/u.test(s.tokens[at + 3]?.text ?? '')) continue
    found.push({ at: first.at, length: last.at + 1 - first.at, message: 'Verschmolzene Artikel stehen ohne Apostroph.', replacements: [`${first.text}s`], rule: 'CALVENOR_APOSTROPH' })
  }
  for (let at = 1; at < s.tokens.length; at++) {
    // Asks for an own key, since the text may hold a word such as "constructor", which a plain
    // lookup would find on the object's prototype.
    const tell = Object.hasOwn(TELLS, s.low[at]) ? TELLS[s.low[at]] : undefined
    const { text, at: place, immune } = s.tokens[at]
    // A word with an apostrophe or hyphen directly attached is part of something longer, "war's",
    // and is passed over.
    if (!tell || immune || /^['’‘-]$/.test(s.tokens[at + 1]?.text ?? '') && !s.tokens[at + 1].space) continue
    const told = tell(s, at)
    if (!told || told[0] === text) continue
    const right = at === 1 && large(s, at) ? told[0].charAt(0).toUpperCase() + told[0].slice(1) : told[0]
    // Both spellings of a pair may share a rule name, as "seid" and "seit" do; words without an
    // entry go under the common one.
    found.push({ at: place, length: text.length, message: told[1], replacements: [right], rule: SHARED[s.low[at]] ?? RULE })
  }
  return found
}

/**
 * Nouns that keep their singular form behind a number, "drei Bier", "zwei Fuß", or that may follow
 * one without being counted. They are matched whole; `several` has its own list of endings for
 * compounds such as "Quadratmeter".
 */
export const MEASURE = /^(?:Uhr|Mann|Euro|Mark|Meter|Zentimeter|Millimeter|Kilometer|Grad|Prozent|Stück|Pfund|Kilo|Kilogramm|Gramm|Liter|Glas|Bier|Kaffee|Tee|Kakao|Wein|Sekt|Korn|Schnaps|Cognac|Kognak|Whisky|Rum|Wodka|Likör|Grog|Punsch|Pils|Weizen|Helle|Espresso|Wasser|Cola|Limo|Saft|Eis|Bratwurst|Pommes|Mal|Fuß|Zoll|Dollar|Cent|Dutzend|Paar|Schritt|Schuss|Schuß|Blatt|Sack|Fass|Stock|Schluck|Satz|Tonnen?|Zentner|Karat|Franken|Gulden|Taler|Pfennig|Promille|Volt|Watt|Hektar|Morgen|Finger|Faden|Strich|Punkt|Komma|Personen?|Pack|Bund|Tropfen|Hundert|Tausend|Million|Gros|Schock|Ellen?|Spann|Klafter|Quadratmeter|Kubikmeter|Hand|Spur|Zug)$/
const SOME = /^(?:zwei|drei|vier|fünf|sechs|sieben|acht|neun|zehn|elf|zwölf|zwanzig|dreißig|hundert|tausend|viele|mehrere|zahlreiche)$/

/** "drei Kind": one where several are counted. */
export function several(s: Sentence, { synth, dict }: Speaker): Finding[] {
  // Without `synth` no plural can be formed, and a finding would have nothing to offer.
  if (!synth) return []
  const found: Finding[] = []
  for (let at = 1; at < s.tokens.length - 1; at++) {
    const every = s.low[at] === 'alle'
    // "um sieben Uhr zwölf Ortszeit"
    if (s.low[at - 1] === 'uhr') continue
    // "Sie hatte seit neun Dienst."
    if (/^(?:seit|um|ab|bis|gegen|nach|vor|von)$/.test(s.low[at - 1]) && /^(?:eins|zwei|drei|vier|fünf|sechs|sieben|acht|neun|zehn|elf|zwölf)$/.test(s.low[at]) && !/^(?:Tag|Monat|Woche|Stunde|Minute|Sekunde|Nacht|Jahrzehnt|Jahrhundert|Sommer|Winter)$/.test(s.tokens[at + 1].text)) continue
    // "die viele Arbeit" is a true singular, so "viele" behind an article is not a count.
    if (!SOME.test(s.low[at]) && !every || is(s, at - 1, ARTICLE) && s.low[at] === 'viele' || at > 1 && (s.tokens[at - 1].text === '-' || /^(?:um|gegen|Kapitel|Nummer|nach|vor|kurz|Teil|Band|Seite|Zimmer)$/.test(s.tokens[at - 1].text) && /^(?:Uhr)?$/.test(s.tokens[at + 1].text))) continue
    let noun = at + 1
    // Steps over small declined words to the noun: in "drei kleine Kind" it lands on "Kind". It
    // does not leave the clause.
    while (noun < s.to[at] && is(s, noun, DECLINED) && small(s, noun)) noun++
    const { text, readings, at: place, immune } = s.tokens[noun] ?? {}
    if (!text || noun >= s.to[at] || !large(s, noun) || immune || is(s, noun, NAME | UNKNOWN | NOMINAL) || !is(s, noun, NOUN) || MEASURE.test(text) || /(?:meter|gramm|liter|prozent|mal|mann|mark|pfund|euro|dollar|jahr|stück)$/.test(text)) continue
    const nouns = readings.filter(({ tag }) => tag?.startsWith('SUB'))
    // A reading as a plural is enough to leave the word, as in "drei Lehrer". A capitalised word
    // or hyphen behind it suggests that the noun is part of something longer.
    if (nouns.some(({ tag }) => tag!.includes(':PLU:') || tag!.endsWith('INF')) || large(s, noun + 1) || s.tokens[noun + 1]?.text === '-') continue
    // "drei Pflegetage", which the dictionary takes apart elsewhere
    let whole = false
    // Cuts off at least three letters and looks the rest, at least four, up as a noun of its own.
    // "Pflegetage" is cut at 6 into "Pflege" and "Tage"; "Tage" is a plural, so the compound
    // counts as one too.
    for (let from = 3; from <= text.length - 4 && !whole; from++) whole = dict.lookup(text.charAt(from).toUpperCase() + text.slice(from + 1)).some(({ tag }) => /^SUB:(?:ADJ:)?NOM:PLU/.test(tag ?? ''))
    if (whole) continue
    // "alle Welt", "alle Hoffnung": one of them as a whole
    if (every && !(opens(s, at) && s.finite[noun + 1] === SURE && persons(s.tokens[noun + 1]).has('3:PLU')) || /s$|^(?:Jahr|Platz|Eigelb)$/.test(text)) continue
    // After a preposition with the dative the plural takes its dative form: "mit drei Kind" offers
    // "Kindern". Elsewhere the nominative serves for the accusative as well, as German nouns have
    // the same plural in both.
    const casus = /^(?:mit|von|zu|bei|aus|nach|seit)$/.test(s.low[at - 1]) ? 'DAT' : 'NOM'
    // Turns each singular reading into a plural request, "SUB:AKK:SIN:NEU" into "SUB:NOM:PLU:NEU".
    // Several readings end in the same request, and the set removes the repeated forms.
    const forms = [...new Set(nouns.flatMap(({ lemma, tag }) => synth.forms(lemma!, tag!.replace(/(?:NOM|AKK|DAT|GEN):SIN/, `${casus}:PLU`))))]
    if (forms.length) found.push({ at: place, length: text.length, message: 'Mehrere davon: Hier steht die Mehrzahl.', replacements: forms, rule: 'CALVENOR_MEHRERE' })
  }
  return found
}
