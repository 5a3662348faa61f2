import type { Finding } from '../../../../common/records'
import { sentences } from '../../sentences'
import { speeches } from './speeches'

// Rules that read the bare text. Each gives up on a candidate at the first sign that it may be right: a missed mistake
// costs less than a mark under good prose.

export const DISAGREES = 'Möglicherweise passen das Nomen und die Wörter, die das Nomen beschreiben, grammatisch nicht zusammen.'

/** Quotation marks that can stand in front of the first word of a sentence. */
export const OPENING = new Set('„“”"‚‘’\'»«')

/** "eins" in front of these is a number being spoken: a decimal, a time. */
const SPOKEN = new Set(['Komma', 'Uhr', 'Punkt'])
const SUBJECT = /^(?:ich|du|er|[Ss]ie|es|wir|[Ii]hr|man)(?![\p{L}\p{M}\p{N}_])/u
/** What a relative "das" can refer to although it is written small. */
const HOLDER = /(?<![\p{L}\p{M}\p{N}_])(?:was|alles|nichts|etwas|vieles|viel|wenig|genug|weniges|manches|einiges|dasselbe|dasjenige|jenes|dies|das|erste|letzte|beste|einzige|andere|anderes|nächste)(?![\p{L}\p{M}\p{N}_])/iu
const CAPITAL = /^[A-ZÄÖÜ]/

const SMALL = {
  de: 'Dieser Satz fängt nicht mit einem großgeschriebenen Wort an.',
  other: 'This sentence does not start with a capital letter.',
}

/** The word with its first letter in upper case. */
export const capitalised = (word: string): string => word.charAt(0).toUpperCase() + word.slice(1)

/** The word with a capital where another one has it. */
export const spelledLike = (other: string, word: string): string => /^\p{Lu}/u.test(other) ? capitalised(word) : word

/** "eins" as an article, and "das" where the conjunction is meant. For German text alone. */
export const own = (text: string): Finding[] => [...numerals(text), ...conjunctions(text), ...speeches(text), ...places(text), ...owners(text)]

/** "Wir gehen in Kino", but "in Garten und Haus" */
function places(text: string): Finding[] {
  return [...text.matchAll(/(?<![\p{L}-])in (Garten|Keller|Park|Supermarkt|Zoo|Büro|Kino|Krankenhaus|Restaurant|Schwimmbad|Theater)(?![\p{L}-]| (?:und|oder|\p{Lu})|, \p{Lu})/gu)].map(({ index, 0: found, 1: noun }) => ({
    at: index, length: found.length, message: 'Hier fehlt der Artikel.', replacements: [`${/^[GPSZK](?:arten|eller|ark|upermarkt|oo)$/.test(noun) ? 'in den' : 'ins'} ${noun}`, `im ${noun}`], rule: 'CALVENOR_ARTIKEL',
  }))
}

/** "Oma's Kuchen" */
const owners = (text: string): Finding[] => [...text.matchAll(/(?<!\p{L})(Oma|Opa|Mama|Papa|Mutti|Vati)['’]s(?= \p{Lu}\p{Ll})/gu)].map(({ index, 0: found, 1: owner }) => ({
  at: index, length: found.length, message: 'Vor dem s des Genitivs steht kein Apostroph.', replacements: [`${owner}s`], rule: 'CALVENOR_APOSTROPH',
}))

function numerals(text: string): Finding[] {
  return [...text.matchAll(/(?<!\p{L})(k?eins)[^\S\n\r\u2028\u2029]+([A-ZÄÖÜ]\p{L}*)/gu)]
    .filter(({ index, 2: noun }) => !SPOKEN.has(noun) && !counted(text.slice(0, index)))
    .map(({ index, 1: word }) => {
      const article = word.slice(0, -1)
      return { at: index, length: word.length, message: DISAGREES, replacements: [article, `${article}e`], rule: 'CALVENOR_EINS' }
    })
}

/** Whether a capitalised word stands in front, as in "Teil eins". */
function counted(before: string): boolean {
  const bare = before.trimEnd()
  return bare !== before && /[A-ZÄÖÜ]/.test(/\p{L}*$/u.exec(bare)![0])
}

function conjunctions(text: string): Finding[] {
  return [...text.matchAll(/,\s+das\s+/gi)]
    .filter(({ index, 0: match }) => SUBJECT.test(text.slice(index + match.length, index + match.length + 8)) && !referred(clauseBefore(text, index)))
    .map(({ index, 0: match }) => ({
      at: index + match.toLowerCase().indexOf('das'), length: 3, message: 'Meintest du „dass“ (Konjunktion)?', replacements: ['dass'], rule: 'CALVENOR_DASS',
    }))
}

/** From the last end of a sentence to `end`. A full stop behind a digit ends none: it makes an ordinal. */
function clauseBefore(text: string, end: number): string {
  let start = end
  while (start > 0 && !(/[.!?;:\n]/.test(text[start - 1]) && !(text[start - 1] === '.' && /\d/.test(text[start - 2] ?? '')))) start--
  return text.slice(start, end).trim()
}

/** Whether a relative clause behind these words has something to refer to. The first word is capitalised anyway. */
function referred(clause: string): boolean {
  // "Es war ein »So«, das ich kannte."
  if (/[«»“”"‘‹›]$|(?<!\p{L})ein \p{Ll}+es(?!\p{L})/u.test(clause)) return true
  const words = clause.split(/[\s(»«"'„“‚‘]+/).filter(Boolean)
  return HOLDER.test(clause) || /(?<!\p{L})de(?:m|ssen)$/iu.test(clause) || words.slice(1).some(word => CAPITAL.test(word))
}

/** What English shortens without ending a sentence: "per cent.", "Louis XVI.", "MSS." */
const SHORTENED = /(?:^|[\s(“‘"])(?:[IVXLCDM]+|\p{Lu}{1,5}|[Pp]er [Cc]ents?|inst|ult|viz|[^\s.aeiouy]{2,4})\.["”’]?\s+$/u

/** What German shortens in front of a small word: "stud. jur.", "40 Mk. monatl. und mehr". */
const ABBREVIATED = /(?:^|[\s(])(?:stud|cand|rer|phil|med|jur|theol|nat|habil|dent|vet|op|posth|Mk|Pf|monatl|jährl|tägl|wöchentl|geb|gest|verh|verw|ev|kath|Nr|Bd|Kap|Abs|Abb|vgl|bzw|ca|evtl|ggf|inkl|zzgl|sog|Hr|Fr|Frl|Dr|Prof|Std|Min|Str|Thlr|Pfd|Ztr|Jh)\.\s+$/u

/** Whether a small letter goes on with its sentence here, or begins a word that has lost its head: "’tis". */
const goesOn = (before: string, word: string): boolean => before.endsWith('’') || before.endsWith("'") && word === 't' || SHORTENED.test(before)

/** Messages as people type them to each other in a story: "did u read it yet. u need to". */
const TYPED = /(?<![\p{L}\d.'’-])(?:u|ur|lol|omg|idk)(?![\p{L}\d.'’-])/u

/** A line of verse, or a thought without beginning and end: it leaves off in the middle, or goes on with the line above. */
const runsOn = (text: string): boolean =>
  /[\p{L}\p{N},;:–—-]$/u.test(text.trim()) || /^(?:of|than|that|which|who|whose|nor|or|and)\s/.test(text) && text.split(' ').length < 9

/** Who writes a letter speaks to somebody, of himself, or of what is so today: a tale has none of it beside its speeches. */
const ADDRESSED = /(?<!\p{L})(?:du|dich|dir|dein\p{Ll}{0,2}|euch|eu(?:er|re[nmrs]?)|Du|Dich|Dir|Dein\p{Ll}{0,2}|Euch|Eu(?:er|re[nmrs]?)|Ihnen)(?!\p{L})|(?<=[\p{Ll},] )(?:Sie|Ihr|Ihre[nmrs]?)(?!\p{L})/u
const WRITER = /(?<!^)(?<!\p{L})(?:ich|wir|mich|mir|uns|mein\p{Ll}{0,2}|unser\p{Ll}{0,2})(?!\p{L})/u
const TODAY = /(?<!\p{L})(?:bin|ist|sind|habe|haben|hat|geht|gehen|steht|stehen|liegt|lässt|lebt|leben|kommt|kommen|komme|gibt|scheint|fehlt|will|kann|muss|muß|soll|darf|wird|werde|werden|danke|schreibe|hoffe|sitze|sende|schicke|möchte|wünsche|denke|grüße|weiß|heute|gestern|vorgestern|soeben|morgen früh|bitte|Brief|Zeilen)(?!\p{L})/u
const GREETS = /^(?:(?:herzlichen|vielen|besten|tausend|lieben|schönen) Dank|danke|hab[et]? Dank|anbei|entschuldige?|verzeih|hier (?:ist|sind|regnet|schneit|scheint|geht|gibt)|(?:liebe|viele|herzliche|schöne|beste) Grüße)(?!\p{L})/u

/** Whether a paragraph goes on with a letter's "Lieber Anton," above it, or is a sign or a closing without a full stop. */
function letter(text: string): boolean {
  const told = text.replace(/[„“”"»«][^„“”"»«]*[„“”"»«]/g, ' ')
  return [ADDRESSED, WRITER, TODAY, GREETS].some(sign => sign.test(told)) || !/[\p{P}]$/u.test(text.trim()) && text.split(' ').length < 8
}

/** Sentences whose first word is written small. */
export function opener(text: string, lang = 'de-DE'): Finding[] {
  if (!lang.startsWith('de') && TYPED.test(text)) return []
  const message = lang.startsWith('de') ? SMALL.de : SMALL.other
  return sentences(text, lang).flatMap((sentence, no) => {
    const first = sentence.find(token => !OPENING.has(token.text))
    if (!no && !lang.startsWith('de') && runsOn(text)) return []
    if (!first || !/^\p{Ll}/u.test(first.text) || /\p{Lu}/u.test(first.text) || !lang.startsWith('de') && goesOn(text.slice(0, first.at), first.text)) return []
    // "a) der Hund", "v. Korf"
    if (lang.startsWith('de') && (/^\p{Ll}(?:\)|\p{Ll}{0,5}\.(?=[,\s]*[\p{L},]))/u.test(text.slice(first.at)) && sentence.length < 5 || /^\p{Ll}[.)]/u.test(text.slice(first.at)) || ABBREVIATED.test(text.slice(0, first.at)) || /['’]$/.test(text.slice(0, first.at)) && /^(?:s|n|ne[nmrs]?|nen|m|ner|rauf|runter|raus|rein|rum|ran)$/.test(first.text) || !no && (text.slice(0, first.at).trim() ? /^(?:und|oder|aber|sondern|weil|dass|denn|damit|wenn|als)$/.test(first.text) : letter(text)))) return []
    return [{ at: first.at, length: first.text.length, message, replacements: [capitalised(first.text)], rule: 'CALVENOR_GROSS' }]
  })
}
