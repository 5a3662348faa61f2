import type { Finding } from '../../../../common/records'
import { entry, spelling } from '../../spelling'
import { capitalised } from './texts'

/** What the rule asks of the spelling. */
export interface Speller {
  /** Those of the words that no dictionary of the languages holds, nor the project's own. */
  wrong(dir: string | null, langs: string[], words: string[]): string[] | Promise<string[]>
  /** Whether a word stands in the language's dictionary itself and is not only built from others. */
  entry(tag: string, word: string): boolean
}

// Nouns written small behind an article where no dictionary has the small word: "das haus".

const GERMAN = 'de-DE'

const endings = (stem: string): string[] => ['', 'e', 'en', 'em', 'er', 'es'].map(ending => stem + ending)
const ARTICLE = new Set([
  'ein', 'eine', 'einen', 'einem', 'einer', 'eines', 'der', 'die', 'das', 'den', 'dem', 'des',
  'dieser', 'diese', 'dieses', 'diesem', 'diesen', 'jener', 'jene', 'jenes', 'jenem', 'jenen',
  ...['kein', 'mein', 'dein', 'sein', 'ihr', 'unser'].flatMap(endings),
  'jeder', 'jede', 'jedes', 'jedem', 'jeden', 'im', 'am', 'beim', 'vom', 'zum', 'zur',
])
const NUMERAL = new Set(['zweien', 'dreien', 'vieren', 'fünfen', 'sechsen', 'siebenen', 'neunen', 'zehnen', 'eins', 'keins', 'meins', 'deins', 'seins'])
const DECLINED = /e[rsnm]?$/

/** No phrase goes on for longer, and a text of nothing else must not be walked from each of its words. */
const LONGEST = 50

interface Word { text: string; at: number }

/**
 * Nouns written small behind a German article. It speaks where a volume carries German beside another language: there a
 * word that the other one knows in lower case keeps the spelling silent.
 */
export async function cased(text: string, lang = GERMAN, langs?: string[], dir: string | null = null, speller: Speller = { wrong: spelling.wrong, entry }): Promise<Finding[]> {
  if (lang !== GERMAN) return []
  const groups = groupsIn(text)
  if (!groups.length) return []

  const volume = langs?.length ? langs : [GERMAN]
  const words = [...new Set(groups.flat().map(word => word.text))]
  const wrong = new Set(await speller.wrong(dir, volume, words))
  const notGerman = new Set(await speller.wrong(dir, [GERMAN], words))
  const noNoun = new Set(await speller.wrong(dir, [GERMAN], words.map(capitalised)))

  const found = new Map<number, Finding>()
  for (const group of groups) {
    const place = group.findIndex(word => notGerman.has(word.text))
    if (place < 1 || !DECLINED.test(group[place - 1].text)) continue
    const { text: word, at } = group[place]
    const noun = capitalised(word)
    if (found.has(at) || wrong.has(word) || noNoun.has(noun) || NUMERAL.has(word) || !speller.entry(GERMAN, noun)) continue
    found.set(at, { at, length: word.length, message: 'Das Nomen wird großgeschrieben.', replacements: [noun], rule: 'CALVENOR_KLEIN' })
  }
  return [...found.values()]
}

/** Behind each article, the words written small that follow one another with a single blank between them. */
function groupsIn(text: string): Word[][] {
  const words = [...text.matchAll(/[\p{L}\p{M}]+/gu)].map(({ index, 0: word }) => ({ text: word, at: index }))
  const follows = (place: number): boolean => {
    const before = words[place - 1]
    const word = words[place]
    return word.at === before.at + before.text.length + 1 && text[word.at - 1] === ' ' && word.text[0] === word.text[0].toLowerCase()
  }
  return words.flatMap((word, place) => {
    if (!ARTICLE.has(word.text.toLowerCase())) return []
    let end = place + 1
    while (end < words.length && end - place <= LONGEST && follows(end)) end++
    return end > place + 1 ? [words.slice(place + 1, end)] : []
  })
}
