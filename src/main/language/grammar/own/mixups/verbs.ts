import { phrase } from '../phrases'
import {
  ADVERB, ARTICLE, BARE, DECLINED, FINITE, MAYBE, NOUN, NUMBER, PARTICIPLE, PERSON, POSSESSIVE, PREPOSITION, SURE, WITH_ZU, among, ends, half, hasLemma, is, large, oneOf, opens, range, someAre, someOf, textAt, wordAt, type Sentence,
} from '../sentence'
import { lastOf, verbBeside, type Tell, type Told } from './tell'

// Verbs and what sounds like them: "war" and "wahr", "fiel" and "viel", "seid" and "seit".

const TRUE: Told = ['wahr', 'Was stimmt, ist „wahr“ mit h.']
const WAS: Told = ['war', 'Die Form von „sein“ schreibt man ohne h.']
const FELL: Told = ['fiel', 'Die Form von „fallen“ schreibt man mit f.']
const MUCH: Told = ['viel', 'Eine große Menge ist „viel“ mit v.']
const KNOWS: Told = ['weißt', 'Die Form von „wissen“ schreibt man mit ß.']

const TIME = among(`
  gestern heute vorgestern damals jeher langem kurzem neuestem wann Montag Dienstag Mittwoch Donnerstag Freitag Samstag
  Sonntag Januar Februar März April Mai Juni Juli August September Oktober November Dezember Ostern Weihnachten Tagen Wochen
  Monaten Jahren Jahrzehnten Jahrhunderten Stunden Minuten Anfang Beginn Kindheit dem der einem einer ein zwei drei vier fünf
  sechs sieben acht neun zehn elf zwölf vielen einigen mehreren seiner ihrer meiner diesem dieser Kurzem Langem letztem
  letzter voriger vorigem über fast ungefähr etwa`)

/** "Du weist nicht …", but "Du weist ihn darauf hin": whether something is shown or refused. */
const shows = (s: Sentence, at: number): boolean => someOf(s, ...half(s, at), 'darauf hin auf zurück ab zu an')

export const VERBS: Record<string, Tell> = {
  war(s, at) {
    // "Das kann nicht war sein."
    if (wordAt(s, at + 1) === 'sein' && ends(s, at + 1) && verbBeside(s, at)) return TRUE
    // "Das ist nicht war."
    let verb = at - 1
    while (verb > s.from[at] && oneOf(s, verb, 'nicht doch auch wirklich gar ja leider alles nur so aber das es etwa')) verb--
    if (!ends(s, at) || verb < s.from[at] || s.finite[verb] !== SURE || !hasLemma(s.tokens[verb], /^(?:sein|werden)$/)) return null
    // "Es war war": typed twice
    if (s.low[verb] === 'war' && !oneOf(s, at - 1, 'alles nicht wirklich leider')) return null
    return oneOf(s, s.from[at], 'wie was wer wo') ? null : TRUE
  },

  wahr(s, at) {
    const alone = !verbBeside(s, at, MAYBE)
    // "Wahr das dein Hund?"
    if (at === 1 && alone && oneOf(s, 2, 'das er es sie ich da dort')) return WAS
    // "Er wahr schon lange fort gewesen."
    if (at === s.from[at] + 1 && oneOf(s, at - 1, 'ich er sie es') && s.low[lastOf(s, at)] === 'gewesen') return WAS
    if (!alone || is(s, at - 1, ARTICLE | DECLINED) || wordAt(s, at + 1) === 'ist') return null
    // "…, dass sie müde wahr."
    if (ends(s, at)) return is(s, at - 1, PARTICIPLE | BARE) && at - 1 > s.from[at] + 1 ? WAS : null
    // "etwas wahr zu machen", "wahr und gut"
    if (someAre(s, ...half(s, at), WITH_ZU) || oneOf(s, at + 1, 'und oder genommen')) return null
    return oneOf(s, at - 1, 'ich er sie es das wer was hier da dort dann so') || is(s, at - 1, NOUN) ? WAS : null
  },

  währe(s, at) {
    if (!oneOf(s, at - 1, 'es das er sie ich') || verbBeside(s, at)) return null
    const last = lastOf(s, at)
    // "Es währe lange."
    const how = is(s, last, BARE) && !oneOf(s, last, 'lang lange ewig kurz fort')
    return how || s.low[last] === 'gewesen' ? ['wäre', WAS[1]] : null
  },

  // "Sie wahren zu spät gekommen."
  wahren(s, at) {
    const last = lastOf(s, at)
    if (last <= at || verbBeside(s, at, MAYBE) || !is(s, last, PARTICIPLE | BARE | ADVERB) || is(s, last, FINITE)) return null
    // "Sie wahren ihr Gesicht gut."
    for (let place = at + 1; place < last; place++) if (!is(s, place - 1, PREPOSITION) && phrase(s, place)) return null
    return ['waren', WAS[1]]
  },

  viel(s, at) {
    if (verbBeside(s, at, MAYBE)) return null
    const last = lastOf(s, at)
    // "Ihm viel nichts ein."
    if (last > at && at > s.from[at] && ends(s, last) && oneOf(s, last, 'ein auf um hin schwer aus runter herunter')) return FELL
    // "Plötzlich viel ein Schuss."
    if (at === 2 && is(s, 1, ADVERB | BARE) && is(s, 3, ARTICLE | POSSESSIVE) && phrase(s, 3)) return FELL
    // "Er viel vom Pferd."
    if (ends(s, at) || !/^[.!?]$/.test(s.tokens.at(-1)?.text ?? '')) return null
    const subject = phrase(s, s.from[at])
    if (!oneOf(s, at - 1, 'ich er sie es das ihm mir ihr dir') && !(is(s, at - 1, NOUN) && subject?.det && subject.noun === at - 1)) return null
    if (wordAt(s, at + 1) !== 'nicht' && !is(s, at + 1, PREPOSITION | ADVERB | PERSON | ARTICLE | BARE) || is(s, at + 1, NOUN)) return null
    // "viel zu groß", but "Er viel zu Boden."
    if (wordAt(s, at + 1) === 'zu') return large(s, at + 2) ? FELL : null
    return oneOf(s, at + 1, 'mehr weniger als und') ? null : FELL
  },

  fiel(s, at) {
    const behindVerb = s.finite[at - 1] === SURE
    // "Es regnete fiel."
    if (ends(s, at) && behindVerb && at - 2 === s.from[at] && is(s, at - 2, PERSON) && textAt(s, at + 1) !== ',') return MUCH
    // "Er isst zu fiel Kuchen.", "Sie hat fiel Geduld."
    const measured = oneOf(s, at - 1, 'so sehr zu')
    if (!behindVerb && (ends(s, at) || !measured && wordAt(s, at - 1) !== 'wie') || !measured && !verbBeside(s, at)) return null
    const amount = is(s, at + 1, NOUN | DECLINED) || oneOf(s, at + 1, 'zu mehr besser schöner größer schneller')
    return amount || s.low[at - 1] === 'zu' ? MUCH : null
  },

  seid(s, at) {
    const [from, to] = half(s, at)
    // "Ihr seid da", but "Seid ihr Hund fort ist"
    for (let place = from; place < to; place++) if (s.low[place] === 'ihr' && !phrase(s, place)) return null
    if (s.low.includes('ihr') && !phrase(s, s.low.indexOf('ihr')) && !verbBeside(s, at)) return null
    const next = textAt(s, at + 1)
    const time = TIME.test(next)
    const subject = /^(?:ich|er|sie|wir|es)$/.test(next)
    if (opens(s, at)) {
      // "Seid der Hund fort ist, schläft er schlecht."
      const clause = phrase(s, at + 1) && s.finite[s.to[at] - 1]
      if (!(time && !ends(s, at + 1)) && !subject && !clause) return null
    } else if (!verbBeside(s, at)) return null
    return time || subject || /^(?:du|man)$/.test(next) || is(s, at + 1, ARTICLE | POSSESSIVE | NUMBER) ? ['seit', 'Geht es um die Zeit? Dann schreibt man „seit“ mit t.'] : null
  },

  seit(s, at) {
    const you = range(s, at).indexOf('ihr')
    if (you < 0 || verbBeside(s, at, MAYBE)) return null
    const place = half(s, at)[0] + you
    // "Ihr Mann ist seit gestern fort", "seit ihr Vater krank ist"
    if (phrase(s, place) || Math.abs(place - at) > 4 && !ends(s, at)) return null
    return ['seid', 'Als Form von „sein“ schreibt man „seid“ mit d.']
  },

  // "Er lies den Hund hinaus."
  lies: (s, at) => oneOf(s, at - 1, 'ich er sie es man') && s.from[at] === at - 1 && !ends(s, at) ? ['ließ', 'Das kommt von „lassen“.'] : null,

  weist(s, at) {
    // "Weist du, was …", "Weist du noch?"
    if (wordAt(s, at + 1) === 'du' && (textAt(s, at + 2) === ',' || oneOf(s, at + 2, 'nicht noch schon eigentlich was wo wie das es') && !shows(s, at))) return KNOWS
    // "Du weist, dass …", "Du weist es doch."
    if (s.low[at - 1] !== 'du') return null
    return textAt(s, at + 1) === ',' || oneOf(s, at + 1, 'nicht doch genau schon ja es das') && !shows(s, at) ? KNOWS : null
  },
}
