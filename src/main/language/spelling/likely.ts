// How likely a word is what the author meant: how small a slip it takes to write the other in its place, and how often the
// word is written at all. The figures were found by trying them on some thousand slips whose meaning is known.

const COST = {
  apostrophe: 0.15, space: 1.2, letter: 1, capital: 0.3,
  /** A letter written once or twice: "begining". */
  double: 0.4,
  /** An "h" that is not heard, and the "e" of a past: "wich", "sighd". */
  silent: 0.4,
  vowel: 0.7,
  /** Two letters in the wrong order: "freind". */
  swapped: 0.5,
  /** "ie" and "ei", which the ear does not tell apart: "neice". */
  ie: 0.15,
  /** One consonant for another that sounds alike. */
  alike: 0.7,
  /** More, where the first letter is wrong: that one is seen. */
  first: 0.4,
}
const IE = /^(?:ie|ei)$/
const ALIKE = ['cksq', 'sz', 'gj', 'dt', 'fvw', 'mn', 'bp']
/** What ten times as rare a word weighs, and how many of the commonest are equally common. */
const RARE = 0.4
const COMMON = 30

const isVowel = (letter: string): boolean => 'aeiouyäöü'.includes(letter)

/** What it costs to write a letter that is not meant, or to leave out one that is. */
function extra(word: string, at: number): number {
  const letter = word[at]
  if (letter === "'") return COST.apostrophe
  if (letter === ' ' || letter === '-') return COST.space
  // "ck" is how a double k is written.
  if (letter === word[at - 1] || letter === word[at + 1] || letter === 'c' && word[at + 1] === 'k') return COST.double
  return letter === 'h' || letter === 'e' && at === word.length - 2 && word.endsWith('d') ? COST.silent : isVowel(letter) ? COST.vowel : COST.letter
}

function mistaken(one: string, other: string): number {
  if (one === other) return 0
  if (isVowel(one) && isVowel(other)) return COST.vowel
  return ALIKE.some(group => group.includes(one) && group.includes(other)) ? COST.alike : COST.letter
}

/** As the ear takes it: "storys" sound as they should. */
const heard = (word: string): string => word.toLowerCase().replaceAll('ß', 'ss').replace(/ie(?=[sd]$)/, 'y')

/** How far what was typed is from a word, as a hand and an ear reckon. */
function slip(typed: string, word: string): number {
  const [a, b] = [typed, word].map(heard)
  let before: number[] = []
  let above = [0]
  for (let at = 0; at < b.length; at++) above.push(above[at] + extra(b, at) + (at ? 0 : COST.first))
  for (let row = 0; row < a.length; row++) {
    const left = extra(a, row)
    const now = [above[0] + left + (row ? 0 : COST.first)]
    for (let at = 0; at < b.length; at++) {
      const wrong = mistaken(a[row], b[at])
      const swapped = row && at && a[row] === b[at - 1] && a[row - 1] === b[at] ? before[at - 1] + (IE.test(b[at - 1] + b[at]) ? COST.ie : COST.swapped) : Infinity
      now.push(Math.min(above[at + 1] + left, now[at] + extra(b, at), above[at] + wrong + (wrong && !row && !at ? COST.first : 0), swapped))
    }
    [before, above] = [above, now]
  }
  return above[b.length] + (typed[0] !== word[0] && typed[0]?.toLowerCase() === word[0]?.toLowerCase() ? COST.capital : 0)
}

/** How much speaks against a word; `place` is its place among the common ones. */
export const doubt = (typed: string, word: string, place: number): number => slip(typed, word) + RARE * Math.log10(place + COMMON)

/** The letters of a word as bits, by which most words are told to be far from each other. */
export function letters(word: string): number {
  let found = 0
  for (let at = 0; at < word.length; at++) found |= 1 << (word.charCodeAt(at) & 31)
  return found
}

/** Whether two words may be a slip or two apart, told from their lengths, their first letters and the letters they hold. */
export function mayBe(typed: string, held: number, word: string): boolean {
  if (Math.abs(word.length - typed.length) > 2 || word[0] !== typed[0] && word[1] !== typed[0] && word[0] !== typed[1]) return false
  let other = held ^ letters(word)
  for (let left = 4; other; left--) {
    if (!left) return false
    other &= other - 1
  }
  return true
}
