import type { Tagger } from '../automaton'

// German makes words as it goes, and a novel makes more of them than any list holds: "Spielzeugladen", "hindurchfand",
// "schneebedeckt", "zweihundertvierzehn". They are known by their parts.

/** What can stand in front of any verb that fits it, and parts from it again. */
const PARTICLES = `abhanden aneinander auf aufeinander aus auseinander beieinander beiseite davon daneben dran drauf drein durch durcheinander ein empor entgegen entlang entzwei fort
gegenüber her herab heran herauf heraus herbei herein hernieder herüber herum herunter hervor hin hinab hinan hinauf hinaus hinein hinterher hindurch hinüber hinunter hinweg hinzu
los mit nach nieder ran rauf raus rein rüber rum runter umher voran voraus vorbei vorüber weg weiter zurecht zurück zusammen ab an um vor
dagegen dahin dahinter drin fehl fern fertig fest flach frei gut heim hier hierher hinterher hoch leid nahe offen preis richtig schief schön statt still teil tot übrig wahr wett wieder weh darunter davor dazwischen drunter drüber leer vorwärts rückwärts dabei darauf darüber`.split(/\s+/)
/** By their first two letters. */
const FRONTS = new Map(PARTICLES.map(({ 0: one, 1: two }) => [one + two, PARTICLES.filter(front => front.startsWith(one + two))]))
/** Nouns of three letters that end a compound as no slip of the hand does. */
const SHORT = new Set('Axt Bad Eis Hof Hut See Tal Tee Tor Tür Uhr Weg Zug'.split(' '))
const ONES = 'ein|zwei|zwo|drei|vier|fünf|sechs|sieben|acht|neun'
const TENS = `(?:(?:${ONES})und)?(?:zwanzig|dreißig|vierzig|fünfzig|sechzig|siebzig|achtzig|neunzig)|zehn|elf|zwölf|(?:drei|vier|fünf|sech|sieb|acht|neun)zehn|${ONES}|eins`
const HUNDREDS = `(?:(?:${ONES}|(?:elf|zwölf|(?:drei|vier|fünf|sech|sieb|acht|neun)zehn))?hundert(?:und)?)?(?:${TENS})?`
const NUMBER = new RegExp(`^(?:(?:${HUNDREDS})?tausend(?:und)?)?(?:${HUNDREDS})(?:s?te[nmrs]?|mal)?$`)

/** Letters that sound alike at the end of a syllable. */
const ALIKE: Record<string, string> = { b: 'p', p: 'b', d: 't', t: 'd', g: 'k', k: 'g', f: 'v', v: 'f' }

/** "eisblau", "hagebuttenrotes": short as they are, they end a word. */
const COLOUR = /(?:blau|braun|gelb|grau|grün|rot|schwarz|weiß)(?:e[mnrs]?)?$/
/** Slips of one word that look as if they were made of two. */
const ONE = new Set('Amateuer Bandasche Bandaschen Pressident wohlmöglich'.split(' '))
const DOTTED: Record<string, string> = { a: 'ä', o: 'ö', u: 'ü' }

const LETTERS = [...'abcdefghijklmnopqrstuvwxyzäöüß']

const capital = (word: string): string => word.charAt(0).toUpperCase() + word.slice(1)

/** Whether the language makes such a word out of those that a dictionary holds. */
export function germanMakes({ tags, holds }: Tagger): (word: string) => boolean {
  const has = (form: string, shape: RegExp): boolean => tags(form).some(tag => shape.test(tag))
  const isNoun = (word: string): boolean => has(word, /^SUB:(?!ADJ)/)
  /** "Stern", "Sternen", "Esels", with the s that only a compound has, "Zeitungs", and without the e of "Kutsche" and "Schule". */
  const isFront = (word: string): boolean => word.length > 2
    && (word === 'Mathe' || word.length > 3 && has(`${word}e`, /^SUB:NOM:SIN:FEM/) && !isNoun(word) || has(word, word.endsWith('e') ? /^SUB:\w+:PLU/ : /^SUB:(?!ADJ|.*:INF)/) || /.(?:ung|heit|keit|schaft|ion|tät|ens)s?$/.test(word) && isNoun(word.replace(/s$/, '')))

  const isOther = (form: string, word: string): boolean => form !== word && holds(form) && has(form, /^(?!SUB:(?:GEN|DAT))/)
  /** Whether some known word is only a slip away: then "Kotrolle" is no roll of anything. */
  const isSlip = (word: string): boolean => [...word].some((char, at) => {
    const [head, tail] = [word.slice(0, at), word.slice(at + 1)]
    // "Tankstele", "Ruckgrat"
    if (at === word.length - 2 && isNoun(head + char + char + tail) || at > 0 && at < 4 && DOTTED[char] && isOther(head + DOTTED[char] + tail, word)) return true
    return at > 0 && at < word.length - 2
      && [head + tail, head + (ALIKE[char] ?? '') + tail, head + tail[0] + char + tail.slice(1), ...LETTERS.map(letter => head + letter + char + tail)].some(form => isOther(form, word))
  })
  /** "Reisverschluss", "Grießgram": the first part sounds like that of a known noun. */
  const sounds = (front: string, rest: string): boolean => /[^s]s$|ß$/.test(front) && isNoun(front.slice(0, -1) + (front.endsWith('s') ? 'ß' : 's') + rest)
  /** Whether a word has a place behind which a known one begins, `large` one with a capital, and the two fit. */
  const parted = (word: string, large: boolean, least: number, fits: (front: string, rest: string) => boolean): boolean => {
    for (let at = word.startsWith('un') ? 2 : 3; at <= word.length - least; at++) if (holds(word, at, large) && fits(word.slice(0, at), word.slice(at))) return !isSlip(word)
    return false
  }

  const compound = (word: string): boolean => /^\p{Lu}\p{Ll}{5,}$/u.test(word) && !/strass[ef]/i.test(word)
    && parted(word, true, 3, (front, rest) => !sounds(front, rest) && (rest.length > 3 || SHORT.has(capital(rest))) && isNoun(capital(rest)) && (isFront(front) || compound(front) || front.endsWith('s') && compound(front.slice(0, -1))))
  const described = (word: string): boolean => word.length > (COLOUR.test(word) ? 6 : 7)
    && parted(word, false, COLOUR.test(word) ? 3 : 5, (front, rest) => has(rest, /^(?:ADJ|PA[12]|VER:PA2)/) && (front === 'un' || isFront(capital(front)) || front.length > 2 && has(front, /^ADJ:PRD:GRU/)))
  /** "zutrat", "zurollte"; but "zugehen" may be two words that grew together. */
  const towards = (word: string): boolean => word.startsWith('zu') && word.length > 5 && has(word.slice(2), /^VER:[123]:(?:SIN|PLU):PRT/) && !has(word.slice(2), /^VER:(?:INF|[123]:PLU:PRÄ)/)
  const joined = (word: string, large: boolean): boolean => towards(word) || !(word.startsWith('um') && has(`un${word.slice(2)}`, /^ADV/)) && FRONTS.get(word.slice(0, 2))?.some(front => word.length > front.length + 2 && word.startsWith(front) && isVerb(word.slice(front.length), large)) === true
  const isVerb = (rest: string, large: boolean): boolean => rest.length < 4 ? /^(?:t(?:at|un|ut)|aß|gab|hob|kam|lag|sah|zog)$/.test(rest)
    : has(rest, /^(?:VER:(?!AUX|IMP)|PA[12])/) || /^(?:ha|hä|wer|wir|wur|wür)/.test(rest) && has(rest, /^VER:AUX/)
      || rest.startsWith('zu') && has(rest.slice(2), /^VER:(?:\w+:)?INF/) || large && has(capital(rest), /^SUB:.*:INF/)
  /** "ich find", "es wär", "gehn"; but a noun written small is no verb that lost its e, and "sichr" cannot be said. */
  const shortened = (word: string): boolean => !/(?:[bcdfgkpstvwxzß]|ch)[lrmn]$/.test(word) && has(`${word}e`, /^VER:(?:\w+:)?(?:1:SIN:PRÄ|[13]:SIN:KJ2)/) && !isNoun(capital(word))
    || /(?:h|[aeä]u)n$/.test(word) && has(`${word.slice(0, -1)}en`, /^VER:INF/)
  /** "Wägelchen", "Momentchen", but not "Hundchen": where the vowel can change, it does. */
  const little = (word: string): boolean => {
    const stem = /^(\p{Lu}\p{Ll}{2,})(?:chen|lein)$/u.exec(word)?.[1]
    if (!stem || /(?:a|o|u)[^aeiouäöü]*$/.test(stem) && !/(?:äu|eu)[^aeiouäöü]*$/.test(stem)) return false
    const plain = capital(stem.toLowerCase().replace(/äu(?=[^aeiouäöü]*(?:e[lr])?$)/, 'au').replace(/[äöü](?=[^aeiouäöü]*(?:e[lr])?$)/, vowel => ({ ä: 'a', ö: 'o', ü: 'u' })[vowel]!))
    return [stem, plain].some(one => ['', 'e', 'en'].some(end => isNoun(one + end)))
  }
  /** "Gerumpel", "Gerede": what is done again and again. */
  const repeated = (word: string): boolean => {
    if (!word.startsWith('Ge')) return false
    const stem = /^Ge(\p{Ll}{3,}?)e?$/u.exec(word)?.[1]
    return stem !== undefined && (has(`${stem}en`, /^VER:INF/) || /e[lr]$/.test(stem) && has(`${stem}n`, /^VER:INF/))
  }
  const highest = (word: string): boolean => {
    const stem = /^(?:aller|zweit)?(.{3,}?)e?ste[mnrs]?$/.exec(word)?.[1]
    return stem !== undefined && stem !== 'einzig' && (has(stem, /^(?:ADJ|PA[12]):PRD:GRU/) || has(`${stem}er`, /^ADJ:PRD:KOM/))
  }

  return word => {
    const small = word.toLowerCase()
    if (ONE.has(word)) return false
    if (shortened(small) || /ste[mnrs]?$/.test(small) && highest(small) || NUMBER.test(small)) return true
    if (small.endsWith('erweise') && has(small.slice(0, -7), /^(?:ADJ|PA[12]):PRD:GRU/)) return true
    if (/(?:chen|lein)$/.test(word) && little(word) || repeated(word)) return true
    return /^\p{L}\p{Ll}+$/u.test(word) && (compound(word) || joined(small, small !== word) && !isSlip(small) || described(small))
  }
}
