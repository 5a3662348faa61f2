import { attr } from './xml'

// Word writes some signs as a place in a symbol typeface: an arrow typed as `-->` is one, a Greek letter picked from a list
// another. Those that have a place of their own in Unicode come in as that.

const GREEK = [...'ΑΒΧΔΕΦΓΗΙϑΚΛΜΝΟΠΘΡΣΤΥςΩΞΨΖ', ...'αβχδεφγηιϕκλμνοπθρστυϖωξψζ']
const LETTERS = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz']
const FACES: Readonly<Record<string, Readonly<Record<number, string>>>> = {
  Symbol: Object.fromEntries(LETTERS.map((letter, at) => [letter.charCodeAt(0), GREEK[at]])),
  Wingdings: { 0x4A: '☺', 0x4B: '😐', 0x4C: '☹', 0xA7: '▪', 0xDF: '←', 0xE0: '→', 0xE7: '🡄', 0xE8: '➔', 0xF3: '⬄', 0xFB: '✗', 0xFC: '✓' },
}

/** The sign that an element of a run names. One that only its typeface knows stays visible as a gap. */
export function symbolOf(tag: string): string {
  const code = parseInt(attr(tag, 'w:char') ?? '', 16)
  if (!(code >= 0x20 && code <= 0xFFFF)) return ''
  // Places of a symbol typeface are moved out of the way of real letters.
  const place = code >= 0xF000 && code <= 0xF0FF ? code - 0xF000 : code
  const known = FACES[attr(tag, 'w:font') ?? '']?.[place]
  return known ?? (code >= 0xE000 && code <= 0xF8FF ? '\uFFFD' : String.fromCharCode(code))
}
