import type { SentenceToken } from './types'

// A word, with its hyphens, is one token; so are a run of hyphens that stands free and every other sign. What an
// apostrophe joins is a question of the language: English hangs a clitic to its right ("do n't"), French the elided
// word to its left ("l' homme"), and every other language joins nothing there.

interface Clitics {
  /** Whether the character at this place belongs to the word around it. */
  joins(text: string, at: number): boolean
  splits: RegExp
  keep?: RegExp
  /** Each must take the whole run; the groups of the first that does are its pieces. */
  patterns: RegExp[]
  /** Whether a piece is cut again at its apostrophes, these forms excepted. */
  whole?: RegExp
}

const LETTER = /^\p{L}$/u
const SPACE = /\s/
const APOSTROPHE = /['’]/

/** One expression out of a row of texts, an apostrophe standing for either form. */
const wholly = (...pieces: string[]): RegExp => new RegExp(`^${pieces.join('').replaceAll("'", "['’]")}$`, 'i')
const anyOf = (words: string): string => `(${words.split(' ').join('|')})`

const NEGATABLE = anyOf('are is were was do does did have has had wo would ca could sha should must ai ought might need may am dare das dass hai used use')
const ENGLISH_CLITIC = anyOf("'m 're 'll 've 'd 's")
const ELISION = anyOf("c' ç' j' n' m' t' s' l' d' qu' jusqu' lorsqu' puisqu' quoiqu'")
const FRENCH_CLITIC = anyOf('-ce -elle -t-elle -elles -t-elles -en -il -t-il -ils -t-ils -je -la -le -les -leur -lui -moi -nous -on -t-on -toi -tu -vous -vs -y')

const CLITIC: Record<string, Clitics> = {
  en: {
    joins: (text, at) => APOSTROPHE.test(text[at]),
    splits: APOSTROPHE,
    patterns: [
      wholly(anyOf("fo'c'sle rec'd rec's OK'd cc'd cc's DJ'd pm'd dm'd rsvp'd")),
      wholly("('?)", NEGATABLE, "(n't)"),
      wholly('(.+)', ENGLISH_CLITIC, "('|-|)"),
      wholly("('t)", '(was|were|is)'),
    ],
    whole: /^(?:['’](?:m|re|ll|ve|d|s|M|RE|LL|VE|D|S)|n['’]t|N['’]T)$/,
  },
  fr: {
    joins: (text, at) => APOSTROPHE.test(text[at]) && LETTER.test(text[at - 1] ?? '') && /^[\p{L}1"‘“«]$/u.test(text[at + 1] ?? ''),
    splits: /['’-]/,
    keep: wholly(anyOf("c't c'te m'as-tu-vu c'est-à-dire add-on add-ons rendez-vous garde-à-vous chez-eux chez-moi chez-nous chez-soi chez-toi chez-vous")),
    patterns: [
      wholly(ELISION, '([^-]*)', FRENCH_CLITIC),
      wholly(ELISION, "((?!'|-).+)"),
      wholly('([^0-9-]+)', FRENCH_CLITIC, FRENCH_CLITIC),
      wholly('([^-]*)', '(-[tm])', "('en|'y)"),
      wholly('(.*)', '(-t-elle|-t-elles|-t-il|-t-ils|-t-on)'),
      wholly('(.*)', FRENCH_CLITIC),
    ],
  },
}

/** The tokens of a paragraph in text order. Each ends where its text is long: no character is added or dropped. */
export function tokens(text: string, lang?: string | null): SentenceToken[] {
  const rule = CLITIC[(lang ?? '').slice(0, 2).toLowerCase()]
  const found: SentenceToken[] = []
  for (let at = 0; at < text.length;) {
    const end = isWord(text, at) || rule?.joins(text, at) && isWord(text, at + 1) ? wordEnd(text, at, rule) : 0
    if (end) {
      const word = text.slice(at, end)
      if (rule?.splits.test(word)) found.push(...clitics({ text: word, at }, rule))
      else found.push({ text: word, at })
      at = end
    } else {
      let behind = at + 1
      while (text[at] === '-' && text[behind] === '-') behind++
      if (!SPACE.test(text[at])) found.push({ text: text.slice(at, behind), at })
      at = behind
    }
  }
  return found.map(straight)
}

/** Whether each UTF-16 unit is part of a word: 0 where nobody asked yet, 1 for no, 2 for yes. */
const WORDS = new Uint8Array(0x10000)

function isWord(text: string, at: number): boolean {
  if (at >= text.length) return false
  const unit = text.charCodeAt(at)
  WORDS[unit] ||= /^[\p{L}\p{N}]$/u.test(text[at]) ? 2 : 1
  return WORDS[unit] === 2
}

function wordEnd(text: string, from: number, rule: Clitics | undefined): number {
  let end = from + 1
  while (end < text.length && (isWord(text, end) || text[end] === '-' && isWord(text, end + 1) || rule?.joins(text, end))) end++
  return end
}

function clitics(run: SentenceToken, rule: Clitics): SentenceToken[] {
  if (rule.keep?.test(run.text)) return [run]
  for (const pattern of rule.patterns) {
    const pieces = pattern.exec(run.text)?.slice(1)
    if (pieces) return placed(pieces, run.at).flatMap(piece => apart(piece, rule))
  }
  return apart(run, rule)
}

function apart(piece: SentenceToken, { whole }: Clitics): SentenceToken[] {
  return !whole || whole.test(piece.text) ? [piece] : placed(piece.text.split(/(['’])/), piece.at)
}

/** Pieces that lie back to back, with their places; empty ones leave no token. */
function placed(pieces: string[], from: number): SentenceToken[] {
  let at = from
  return pieces.map(text => ({ text, at: (at += text.length) - text.length })).filter(piece => piece.text)
}

/** The dictionaries write the straight apostrophe. One that stands alone is a sign and stays as it is. */
const straight = (token: SentenceToken): SentenceToken =>
  token.text.length > 1 && token.text.includes('’') ? { text: token.text.replaceAll('’', "'"), at: token.at } : token
