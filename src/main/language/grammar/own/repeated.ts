import type { Finding } from '../../../../common/records'
import type { Laid, LaidToken } from '../../types'
import { braked } from './braked'
import { hasTag, tagFrom, untagged } from './readings'
import { shipped } from './shipped'

/** Names that are one word said twice. */
const NAMES_TWICE = new Set(['Phi', 'Li', 'Xiao', 'Duran', 'Wagga', 'Nwe', 'Pago', 'Bora', 'Walla'])

const worded = ({ text }: LaidToken): boolean =>
  !/\p{Extended_Pictographic}/u.test(text) && !/^[\p{Nd}\s]+$/u.test(text) && (text.length !== 1 || /\p{L}/u.test(text))

/** The same word twice in a row. */
export function repeated(tokens: Laid): Finding[] {
  const found: Finding[] = []
  const stopped = braked(tokens, shipped().repeat)
  let before = ''
  let ended = -1
  let asked = false
  for (let i = 1; i < tokens.length; i++) {
    const word = tokens[i]
    const pair = before !== '' && before.toLowerCase() === word.text.toLowerCase() && worded(word)
    asked ||= pair
    // A word that must be left alone forms a pair with neither neighbour.
    if (asked ? stopped(i) : word.immune) {
      before = ''
      continue
    }
    if (pair && ended !== i - 1 && !gendered(tokens, i) && !spared(tokens, i)) {
      const first = tokens[i - 1]
      found.push({
        at: first.at, length: word.at + word.text.length - first.at,
        message: 'Möglicher Tippfehler: ein Wort wird wiederholt', replacements: [first.text], rule: 'GERMAN_WORD_REPEAT_RULE',
      })
      ended = i
    }
    before = word.text
  }
  return found
}

/** Whether the first word is the tail of a form such as "Schüler/-in". */
const gendered = (tokens: Laid, i: number): boolean => tokens[i - 2]?.text === '-' && !tokens[i - 1].space

/** Pairs that German itself makes; i is the place of the second word. */
function spared(tokens: Laid, i: number): boolean {
  const ahead = tokens[i - 2]
  const first = tokens[i - 1].text
  const second = tokens[i].text
  const behind = tokens[i + 1]
  const before = ahead?.text ?? ''
  switch (`${first} ${second}`) {
    case 'sie Sie': case 'waren Waren': return true
    case 'Sie sie': case 'Waren waren': return i !== 2
    // "dass sie sie fänden", "Hörten sie sie an?", "Konnten sie sie sehen?"
    case 'sie sie':
      if (/^da(?:ss|ß)$/.test(before) || i > 2 && hasTag(ahead, 'KON:UNT')) return true
      if (i > 2 && (tagFrom(ahead, 'VER:3:') && hasTag(behind, 'ZUS') || tagFrom(ahead, 'VER:MOD:3') && hasTag(behind, 'VER:INF:NON'))) return true
      break
    // "Ist das das Buch?"
    case 'das das':
      if (hasTag(ahead, 'KON:UNT') || /^(?:ist|war|wäre|sei|kann|könnte|muss|müsste|soll|wird|hat|hätte|da(?:ss|ß))$/i.test(before)) return true
      break
    // "von der der Menschen"
    case 'der der':
      if ((tagFrom(ahead, 'PRP') || /^(?:als|wie)$/.test(before)) && tagFrom(behind, 'SUB:GEN:PLU') && !tagFrom(behind, 'SUB:DAT:SIN:FEM')) return true
      break
  }
  // "Millionen Millionen Jahre", "hm hm"
  if (/^(?:Millionen|Milliarden|Billionen|Tausende)$/.test(second) || hasTag(tokens[i], 'INJ') || /^(?:ok|okay|oje|hm+|cool)$/i.test(second)) return true
  // "Doch doch, sie kommt.", "Es geht so so.": said twice on purpose, but not amid a sentence
  if (/^(?:ja|doch|so|nun|halt|bitte|bald|gleich|mehr|wieder|noch)$/i.test(second) && (!/^\p{L}/u.test(before) || !/^\p{L}/u.test(behind?.text ?? ''))) return true
  // "Ich meinte die andere andere Seite."
  if (/^andere[nrs]?$/.test(second) && /^\p{Lu}/u.test(behind?.text ?? '')) return true
  // "a b b c"
  if ([before, second, behind?.text ?? ''].every(text => /^[A-Za-z]$/.test(text))) return true
  // "auf ihre Weise weise"
  if (i > 2 && /^\p{Lu}/u.test(first) && /^\p{Ll}/u.test(second) && before.length > 1) return true
  // "Roda Roda", "Tschilp tschilp"
  if (first === second && NAMES_TWICE.has(first) || untagged(tokens[i])) return true
  // "»Putt putt putt«"
  return /^[„“"»]$/.test(before) && (behind?.text.toLowerCase() === second.toLowerCase() || /^[“”"«.!?,…]$/.test(behind?.text ?? ''))
}
