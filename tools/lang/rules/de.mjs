// The German rules of the shipped package, written for it. Each stands for one mistake that people make and a spelling
// check cannot see. `cases.mjs` beside this file says what each must find and what it must leave alone.

const SUBJECT = 'ich|du|er|sie|es|wir|ihr|man'
/** Readings that make a word something else than a verb. */
const NO_VERB = { posRe: '(ADJ|ADV|SUB|EIG|PRP|PRO|ART|KON|ZAL|PA1|PA2|NEG|INJ|ZUS).*' }
/** What something is counted in stands in front of it: "ein Schwarm Mücken". */
const MEASURES = 'Anzahl|Ballen|Becher|Berg|Block|Bogen|Bund|Bündel|Dose|Dutzend|Eimer|Fass|Flasche|Glas|Handvoll|Haufen|Herde|Karton|Kasten|Kiste|Korb|Laib|Meer|Menge|Pack|Paar|Rudel|Sack|Satz|Schluck|Schwarm|Stapel|Strauß|Stück|Tasse|Teller|Topf|Trupp|Wald'
const NOUN_BEHIND = { scope: 'next', or: [{ posRe: '(ADJ:[NADG]|SUB|EIG|PA[12]:[NADG]|ZAL).*' }, { re: '\\p{Lu}.*', cs: true }] }

export const rules = [
  // Words that sound alike.
  {
    id: 'SEID_SEIT',
    pattern: {
      tokens: [
        { text: 'seid', ex: [{ text: 'ihr', scope: 'previous' }] },
        { re: 'gestern|heute|damals|jeher|langem|kurzem|neuestem|wann|Tagen|Wochen|Monaten|Jahren|Jahrzehnten|Jahrhunderten|Stunden|Minuten|Anfang|Beginn|Kindheit' },
      ],
      to: 1,
    },
    anti: [{ tokens: [{ text: 'seid', skip: 3 }, { text: 'ihr' }] }],
    message: 'Geht es um die Zeit? Dann schreibt man „seit“ mit t.',
    fix: [['seit']],
  },
  {
    id: 'SEID_SEIT',
    pattern: {
      tokens: [
        { text: 'ihr', ex: [{ posRe: 'VER.*|PRP.*|PRO:PER.*', scope: 'previous' }] },
        { text: 'seit' },
        { re: 'nicht|auch|so|sehr|zu|ja|doch|hier|da|alle|beide|wirklich|schuld|spät|früh|müde|verrückt|willkommen|fertig|bereit|gemein|frei|allein' },
      ],
      from: 1, to: 2,
    },
    anti: [{ tokens: [{ text: 'seit' }, { re: 'nicht|so' }, { re: 'allzu|sehr|ganz', min: 0 }, { re: 'lang.*|kurz.*|viel.*' }] }],
    message: 'Als Form von „sein“ schreibt man „seid“ mit d.',
    fix: [['seid']],
  },
  {
    id: 'SEID_SEIT',
    pattern: {
      tokens: [
        { text: 'seit' }, { text: 'ihr' }, { re: 'schon|noch|auch|wirklich|denn|jetzt|eigentlich|etwa|alle|beide|nicht', min: 0, max: 3 },
        { re: 'da|hier|fertig|bereit|müde|sicher|verrückt|wach|wahnsinnig|einverstanden|zufrieden|allein|zusammen|glücklich|gekommen' }, { text: '?' },
      ],
      to: 1,
    },
    message: 'Als Form von „sein“ schreibt man „seid“ mit d.',
    fix: [['seid']],
  },
  {
    id: 'OHNE_DASS',
    pattern: { tokens: [{ re: 'ohne|anstatt|statt' }, { text: 'das' }, { re: 'ich|du|er|sie|es|wir|man' }], from: 1, to: 2 },
    // "ohne das sie umgebende Licht"
    // "das Geräusch, ohne das er nicht einschlafen kann"
    anti: [{ tokens: [{ text: 'das' }, { re: SUBJECT, skip: 2 }, { posRe: 'PA1.*' }] }, { tokens: [{ text: 'das' }, { re: SUBJECT, skip: 8 }, { re: 'nicht|nie|niemals|kaum|nichts' }] }],
    message: 'Hier leitet „dass“ einen Nebensatz ein.',
    fix: [['dass']],
  },
  {
    id: 'DASS_ARTIKEL',
    pattern: {
      tokens: [
        { re: 'für|durch|in|gegen|über|unter|hinter|neben|an' }, { text: 'dass' },
        { posRe: 'ADJ:.*NEU.*', min: 0 }, { posRe: 'SUB:AKK:SIN:NEU.*' },
      ],
      from: 1, to: 2,
    },
    message: 'Vor einem Nomen steht der Artikel „das“ mit einem s.',
    fix: [['das']],
  },
  {
    id: 'WIEDER_WIDER',
    pattern: {
      tokens: [
        { re: 'immer|nie|niemals|schon|bald' },
        { text: 'wider', ex: [{ re: 'Willen|Erwarten|besseres|alle[ns]?|jede[ns]?|die|das|den|seinen|ihren|meinen', scope: 'next' }] },
      ],
      from: 1,
    },
    message: 'Im Sinn von „noch einmal“ schreibt man „wieder“ mit ie.',
    fix: [['wieder']],
  },
  {
    id: 'WIEDER_WIDER',
    pattern: { tokens: [{ text: 'wieder' }, { re: 'Willen|Erwarten|besseres' }, { text: 'Wissen', min: 0 }], to: 1 },
    anti: [{ tokens: [{ text: 'wieder' }, { text: 'besseres' }, { posRe: 'SUB.*', ex: [{ text: 'Wissen' }] }] }],
    message: 'Im Sinn von „gegen“ schreibt man „wider“ mit i.',
    fix: [['wider']],
  },
  {
    id: 'FUER_UND_WIDER',
    regex: '\\bFür und (Wieder)\\b', cs: true, mark: 1,
    message: 'Was für und was gegen etwas spricht, ist das Für und Wider.',
    fix: [['Wider']],
  },
  {
    id: 'WENN_WEN',
    pattern: {
      tokens: [{ re: 'immer|selbst|auch|außer|besonders|nur' }, { text: 'wen' }, { re: SUBJECT }],
      from: 1, to: 2,
    },
    message: 'Eine Bedingung oder Zeit leitet „wenn“ ein.',
    fix: [['wenn']],
  },
  {
    id: 'WENN_WEN',
    pattern: { tokens: [{ re: 'für|gegen|durch|ohne|um' }, { text: 'wenn', ex: [{ re: 'und|auch|nicht', scope: 'next' }] }], from: 1 },
    message: 'Nach einer Person fragt man mit „wen“.',
    fix: [['wen']],
  },
  {
    id: 'WEISS_WEIS',
    pattern: { tokens: [{ re: 'ich|er|sie|es|man|wer|niemand|keiner|jeder' }, { text: 'weis', cs: true }], from: 1 },
    anti: [{ tokens: [{ text: 'weis', skip: 4 }, { text: 'machen', inflected: true }] }],
    message: 'Die Form von „wissen“ schreibt man mit ß.',
    fix: [['weiß']],
  },
  {
    id: 'FIEL_VIEL',
    pattern: { tokens: [{ re: 'es|das' }, { text: 'viel' }, { re: 'mir|dir|ihm|ihr|uns|euch|ihnen' }, { re: 'schwer|leicht|auf|ein|nicht' }], from: 1, to: 2 },
    message: 'Die Form von „fallen“ schreibt man mit f.',
    fix: [['fiel']],
  },

  // Fixed expressions.
  {
    id: 'EINZIGSTE',
    pattern: { tokens: [{ re: 'einzigste[nmrs]?' }] },
    message: 'Mehr als einzig geht nicht: „einzige“ hat keine Steigerung.',
    fix: [[{ no: 1, find: 'zigste', put: 'zige' }]],
  },
  {
    id: 'KOMPARATIV_WIE',
    pattern: {
      tokens: [
        { posRe: 'ADJ:PRD:KOM.*', ex: [{ re: 'mehr|weiter|eher|lauter' }, { re: 'immer|so|genauso|ebenso|nicht', scope: 'previous' }] },
        { text: 'wie' }, { re: 'ich|du|er|sie|wir|ihr|mein|dein|sein|früher|sonst|gestern|vorher|jeder|jemals' },
      ],
      from: 1, to: 2,
    },
    message: 'Nach einer Steigerung steht „als“.',
    fix: [['als']],
  },
  {
    id: 'SOWOHL_UND',
    pattern: {
      tokens: [{ text: 'sowohl', skip: 4, ex: [{ re: 'als|wie|[,;:.]', scope: 'next' }] }, { text: 'und', ex: [{ text: 'auch', scope: 'next' }] }],
      from: 1,
    },
    anti: [{ tokens: [{ text: 'sowohl', skip: -1 }, { re: 'als|wie' }, { text: 'auch', min: 0 }] }],
    message: 'Auf „sowohl“ folgt „als auch“.',
    fix: [['als auch']],
  },
  {
    id: 'NACH_HAUSE',
    pattern: { tokens: [{ re: 'nach|zu' }, { text: 'hause', cs: true }], from: 1 },
    message: 'Hier steht das Nomen „Haus“, und Nomen schreibt man groß.',
    fix: [[{ no: 2, caseTo: 'startupper' }]],
  },
  {
    id: 'ETWAS_NEUES',
    pattern: {
      tokens: [
        { re: 'etwas|nichts|alles|allerlei|wenig' },
        { re: '\\p{Ll}+es', cs: true, posRe: 'ADJ:.*SIN:NEU.*', ex: [{ re: 'anderes|weiteres|solches|einziges|beides|eigenes' }, NOUN_BEHIND, { re: 'und|oder|,', scope: 'next' }] },
      ],
      from: 1,
    },
    say: ['Nach „\\1“ wird das Adjektiv zum Nomen und großgeschrieben.'],
    fix: [[{ no: 2, caseTo: 'startupper' }]],
  },
  {
    id: 'AM_BESTEN',
    pattern: { tokens: [{ text: 'am' }, { re: 'Besten|Meisten|Liebsten|Schönsten|Größten|Ehesten|Wenigsten|Schnellsten|Schlimmsten|Einfachsten', cs: true, ex: [NOUN_BEHIND] }], from: 1 },
    message: 'Die höchste Steigerung mit „am“ wird kleingeschrieben.',
    fix: [[{ no: 2, caseTo: 'startlower' }]],
  },
  {
    id: 'IM_ALLGEMEINEN',
    pattern: {
      tokens: [{ re: 'im|des' }, { re: 'allgemeinen|wesentlichen|folgenden|übrigen|einzelnen|weiteren|öfteren', cs: true, ex: [NOUN_BEHIND, { re: 'und|oder|,|wie', scope: 'next' }] }],
      from: 1,
    },
    message: 'In dieser festen Wendung wird das Wort großgeschrieben.',
    fix: [[{ no: 2, caseTo: 'startupper' }]],
  },
  {
    id: 'IN_BEZUG',
    pattern: { tokens: [{ text: 'im' }, { text: 'Bezug' }, { text: 'auf' }], to: 1 },
    message: 'Die feste Wendung heißt „in Bezug auf“.',
    fix: [['in']],
  },
  {
    id: 'ZUSAMMEN',
    regex: '\\b(in|nichts|dem) (wie|desto|zu) (fern|weit|trotz|weniger|folge)\\b',
    message: 'Das schreibt man in einem Wort.',
    fix: [['\\1\\2\\3']],
  },
  {
    id: 'MINDESTENS',
    pattern: { tokens: [{ re: 'zumindestens' }] },
    message: 'Hier sind „zumindest“ und „mindestens“ zusammengeraten.',
    fix: [['zumindest'], ['mindestens']],
  },

  // What a dictionary or a calendar has to judge.
  {
    id: 'IRGEND',
    filter: true, java: { class: 'RemoveUnknownCompoundsFilter', args: 'part1:1 part2:2' },
    pattern: { tokens: [{ text: 'irgend' }, { re: 'wer|wen|wem|was|wo|wann|wie|wohin|woher|jemand|etwas|ein|eine|einen|einem|einer' }] },
    message: 'Zusammensetzungen mit „irgend“ schreibt man in einem Wort.',
    fix: [['\\1\\2']],
  },
  {
    id: 'WORT_GETRENNT',
    filter: true, java: { class: 'RemoveUnknownCompoundsFilter', args: 'part1:2 part2:3' },
    pattern: {
      tokens: [
        // "Wenn das Haus Türen hat"
        { re: 'das|ein|eine|einen|einem|mein|meine|meinen|sein|seine|seinen|kein|keine|keinen', ex: [{ pos: 'KON:UNT', scope: 'previous' }] },
        { re: '\\p{Lu}\\p{Ll}+', cs: true, posRe: 'SUB:.*SIN.*', ex: [{ re: MEASURES }, { re: 'Wort|Art|Ende|Anfang|Herr|Frau|Vater|Mutter|Menü|Kapitel|Thema|Fach' }, { text: 'Nummer', scope: 'next' }] },
        { re: '\\p{Lu}\\p{Ll}+', cs: true, posRe: 'SUB:.*', ex: [{ posRe: 'EIG.*' }] },
      ],
      from: 1,
    },
    // "Hat das Haus Türen?"
    anti: [{ tokens: [{ pos: 'SENT_START' }, { re: '[»«„“"]', min: 0 }, { posRe: 'VER.*' }, { posRe: '(ART|PRO).*' }, { posRe: 'SUB.*' }, { posRe: 'SUB.*' }], from: 3 }],
    message: 'Diese beiden Wörter gehören vielleicht zusammen.',
    fix: [['\\2', { no: 3, caseTo: 'startlower' }]],
  },
  {
    id: 'NULL_STATT_O',
    filter: true, java: { class: 'GermanNumberInWordFilter', args: 'word:1' },
    pattern: { tokens: [{ re: '\\p{L}+0+\\p{L}+' }] },
    message: 'In diesem Wort steht eine Null.',
  },
  {
    id: 'WOCHENTAG',
    filter: true, java: { class: 'DateCheckFilter', args: 'weekDay:1 day:4 month:6 year:7' },
    pattern: {
      tokens: [
        { re: '(Mon|Diens|Donners|Frei|Sams|Sonn)tag|Mittwoch|Sonnabend' }, { text: ',', min: 0 }, { re: 'de[nmr]', min: 0 },
        { re: '\\d{1,2}' }, { text: '.' }, { re: 'Januar|Februar|März|April|Mai|Juni|Juli|August|September|Oktober|November|Dezember|1?\\d\\.?' },
        { re: '\\d{4}' },
      ],
    },
    say: ['Der ', { no: 4 }, '. ', { no: 6 }, ' ', { no: 7 }, ' war kein ', { no: 1 }, '.'],
  },
]

/** Articles and pronouns that show a dative of the singular. */
const TO_ONE = '(d|irgendein|ein|[mdsk]ein|ihr|unser|unsr|eur|dies|jed|jen|welch|manch)em|demselben|beim|zum|vom|im|am'

/** What the readings of a word cannot all be, in the place where it stands. The order is that of application. */
export const dis = [
  // Words that a word list takes for adjectives because nothing is ever added to them.
  { pattern: { tokens: [{ re: 'in|zu|noch|das|mehr|etwas|links|rechts' }] }, act: 'remove', tag: 'ADJ.*' },
  // Words that are nouns for once and decline like none: "das Ob und Wie", "des Nichts".
  { pattern: { tokens: [{ re: 'das|des|dem|ein|kein|sein|mein|dein|ihr' }, { re: 'Ob|Wie|Wann|Wo|Warum|Woher|Wohin|Was|Wer|Hier|Jetzt|Heute|Gestern|Morgen|Nichts|Etwas|Ich|Du|Wir|Aber|Ja|Nein', cs: true }] }, act: 'immunize' },
  // Nothing stands in the nominative behind a preposition.
  {
    pattern: { tokens: [{ re: 'in|von|bei|gegen|hinter|neben|zwischen|vor|unter|mit|auf|an|aus|zu' }, { posRe: '(ART|PRO):.*' }], from: 1 },
    act: 'remove', tag: '(ART|PRO):.*:NOM:.*',
  },
  // "zum einen Ohr", "der vielen Zeit": the word in front is the article.
  { pattern: { tokens: [{ re: 'de[mnrs]|die|das|zu[mr]|vom|beim|[ia]m|dies(e[mnrs]?)|([mds]ein|ihr|unser)(e[mnrs]?)?' }, { re: 'einen|(viel|wenig)e[nmrs]?', cs: true }], from: 1 }, act: 'immunize' },
  // "und das zu später Stunde"
  { pattern: { tokens: [{ re: 'das|jede[rs]?|alles|einer' }, { text: 'zu' }, { posRe: 'ADJ:DAT.*' }, { posRe: 'SUB:DAT.*' }], to: 1 }, act: 'immunize' },
  // "Kann hier einer Deutsch?"
  { pattern: { tokens: [{ re: 'einer|keiner|jeder' }, { re: 'Deutsch|Englisch|Französisch|Spanisch|Italienisch|Russisch|Türkisch|Latein' }], to: 1 }, act: 'immunize' },
  // "die einen wollen Frieden"
  { pattern: { tokens: [{ text: 'wollen' }] }, act: 'filter', tag: 'VER.*|SENT_END' },
  // The old e of the dative: "nach dem Erfolge", "mit einem Kinde".
  ...['MAS', 'NEU'].map(gender => ({
    pattern: { tokens: [{ re: TO_ONE }, { posRe: 'ADJ.*|PA[12].*', min: 0 }, { re: '\\p{Lu}.+e', cs: true, posRe: `SUB:NOM:PLU:${gender}.*` }], from: 2 },
    act: 'add', wd: [{ pos: `SUB:DAT:SIN:${gender}` }],
  })),
  // Nouns that end in n in every case but the first, and that a word list shows in the plural alone.
  {
    pattern: { tokens: [{ re: '.*(nachbar|bauer|erbe|vetter|riese)n|.*(held|tor|vorfahr|untertan|prinz|hirt|narr|fürst|graf|bär)en', posRe: 'SUB:(NOM|DAT):PLU:(MAS|NOG).*' }] },
    act: 'add', wd: ['AKK', 'DAT', 'GEN'].map(casus => ({ pos: `SUB:${casus}:SIN:MAS` })),
  },
  // Borrowed words make their plural with the s that a word list shows as a genitive: "die Clients", "ihre Dementis".
  {
    pattern: {
      tokens: [
        { re: 'die|de[nr]|(dies|[mdsk]ein|ihr|unser|solch|all|einig|viel|manch)e[nr]?' }, { posRe: '(ADJ|PA[12]):[NADG].*', min: 0, max: 2 },
        { re: '\\p{Lu}.*[^eßxz]s|.*(Image|Patche|Service|File)s', cs: true, posRe: 'SUB:GEN:SIN:(MAS|NEU).*', ex: [{ posRe: 'SUB:.*:PLU:.*' }, { re: '.*(er|el|en|lein|ling|sal)s' }] },
      ],
      from: 2,
    },
    act: 'add', wd: ['NOM', 'AKK', 'DAT', 'GEN'].map(casus => ({ pos: `SUB:${casus}:PLU:MAS` })),
  },
  // A determiner, an adjective and a noun keep what they share.
  {
    pattern: {
      tokens: [
        { re: 'de[mnrs]|die|das|(ein|[mdsk]ein|ihr|unser|dies|jen)(e[mnrs]?)?', posRe: '(ART|PRO:(POS|DEM|IND)):.*', uni: true, ex: [{ text: ',', scope: 'previous' }, { posRe: 'PRO:PER.*' }] },
        { posRe: '(ADJ|PA[12]):[NADG].*', uni: true, ex: [{ posRe: 'SUB.*' }] },
        { posRe: 'SUB:.*', uni: true },
      ],
      unify: ['casus', 'numerus', 'genus'],
    },
    act: 'unify',
  },
]

export const uni = {
  casus: ['NOM', 'AKK', 'DAT', 'GEN'].map(type => ({ type, tags: [`.*:${type}(:.*)?`] })),
  numerus: ['SIN', 'PLU'].map(type => ({ type, tags: [`.*:${type}(:.*)?`] })),
  // Nouns that have only a plural go with every gender.
  genus: ['MAS', 'FEM', 'NEU'].map(type => ({ type, tags: [`.*:(${type}|ALG|NOG)(:.*)?`] })),
}
