import { attr, collapsed } from './xml'

// Formulas, written on one line as one types them. Word processors and e-books keep them as a tree of two dialects, and what only
// a place tells there gets a sign here: a power is raised, a fraction has its stroke, a root its brackets.

interface Part { name: string; tag: string; text: string; parts: Part[] }

/** Hears the markup of one formula, from its outermost element on. Names come without their prefix. */
export interface Formula {
  open(name: string, tag?: string): void
  text(text: string): void
  /** Answers whether this was the end of the formula. */
  close(): boolean
  /** The formula behind these words: a fraction does not run into the number in front of it. */
  said(before?: string): string
}

/** What stands deeper is laid beside the others. */
const DEEPEST = 60

export function formula(): Formula {
  const root: Part = { name: '', tag: '', text: '', parts: [] }
  const open = [root]
  return {
    open(name, tag = '') {
      const above = open.at(-1)!
      const part = open.length < DEEPEST ? { name, tag, text: '', parts: [] } : above
      if (part !== above) above.parts.push(part)
      open.push(part)
    },
    text(text) { open.at(-1)!.text += text },
    close() {
      open.pop()
      return open.length === 1
    },
    said(before = '') {
      const line = saidOf(root).replace(/ {2,}/g, ' ').trim()
      return /\p{N}$/u.test(before) && /^\p{N}/u.test(line) ? ` ${line}` : line
    },
  }
}

const FRACTIONS: Readonly<Record<string, string>> = {
  '1/2': '½', '1/3': '⅓', '2/3': '⅔', '1/4': '¼', '3/4': '¾', '1/5': '⅕', '2/5': '⅖', '3/5': '⅗', '4/5': '⅘', '1/6': '⅙', '5/6': '⅚', '1/8': '⅛', '3/8': '⅜', '5/8': '⅝', '7/8': '⅞',
}
const tableOf = (from: string, to: string): ReadonlyMap<string, string> => new Map([...from].map((sign, at) => [sign, [...to][at]]))
const RAISED = tableOf('0123456789+-−=()ni′″°*†', '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁻⁼⁽⁾ⁿⁱ′″°*†')
const LOWERED = tableOf('0123456789+-−=()', '₀₁₂₃₄₅₆₇₈₉₊₋₋₌₍₎')
export type Shift = 'sup' | 'sub'
/** Figures that stand raised or lowered in the text: 10³ must not come in as 103. Words, as in 19th, read on as they are. */
export function shifted(text: string, shift: Shift | null | undefined): string {
  const signs = shift === 'sup' ? RAISED : LOWERED
  return shift && /\d|^n$/.test(text) && [...text].every(sign => signs.has(sign)) ? [...text].map(sign => signs.get(sign)).join('') : text
}

/** What is drawn over a letter, as the sign that joins it. */
const ACCENTS = tableOf('¯‾_^ˆ~˜→⃗·˙¨', '\u0305\u0305\u0305\u0302\u0302\u0303\u0303\u20D7\u20D7\u0307\u0307\u0308')

/** A number, a letter or a word, which needs no brackets. */
const SINGLE = /^(?:[\p{N}.,]+|\p{L}\p{M}*|\p{L}{3,}|\p{S})[′″⁰¹²³⁴-⁹₀-₉]*$/u
const ENCLOSED = /^(?:\([^()]*\)|\[[^[\]]*\]|\|[^|]*\|)$/
const SUM = /[+\-−±=<>≤≥≈/,;\s]/
const bracketed = (text: string) => ENCLOSED.test(text) ? text : `(${text})`
const held = (text: string) => SINGLE.test(text) ? text : bracketed(text)
const heldSum = (text: string) => SUM.test(text) ? bracketed(text) : text

const moved = (text: string, signs: ReadonlyMap<string, string>, sign: string) =>
  [...text].every(one => signs.has(one)) ? [...text].map(one => signs.get(one)).join('') : sign + held(text)
/** Something with what stands at its foot and at its head. */
const scripted = (base: string, foot = '', head = '') => (base && heldSum(base)) + moved(foot, LOWERED, '_') + moved(head, RAISED, '^')
const over = (above: string, below: string) => FRACTIONS[`${above}/${below}`] ?? `${heldSum(above)}/${held(below)}`
const accented = (text: string, accent: string) => text.replace(/[\p{L}\p{N}]/gu, `$&${accent}`)
const rooted = (text: string, index = '') => `${moved(index, RAISED, '^')}√${held(text)}`

/** What a property of a Word formula says: an attribute there, a text in Rich Text. */
function property({ parts }: Part, name: string): string | undefined {
  const stated = parts.find(part => part.name.endsWith('Pr'))?.parts.find(part => part.name === name)
  return stated && (attr(stated.tag, 'm:val') ?? stated.text.trim())
}

function saidOf(part: Part): string {
  const { name, parts, tag } = part
  const nth = parts.map(saidOf)
  const of = (wanted: string) => { const at = parts.findIndex(one => one.name === wanted); return at < 0 ? undefined : nth[at] }
  const [first = '', second = '', third = ''] = nth
  switch (name) {
    // The dialect of the web and of OpenDocument goes by the order.
    case 'mfrac': return attr(tag, 'linethickness')?.match(/^0/) ? `(${first} ${second})` : over(first, second)
    case 'msup': return scripted(first, '', second)
    case 'msub': return scripted(first, second)
    case 'msubsup': return scripted(first, second, third)
    case 'munder': return `${scripted(first, second)} `
    case 'munderover': return `${scripted(first, second, third)} `
    case 'mover': return ACCENTS.has(second) ? accented(first, ACCENTS.get(second)!) : `${scripted(first, '', second)} `
    case 'msqrt': return rooted(row(part, nth))
    case 'mroot': return rooted(first, second)
    case 'mfenced': return (attr(tag, 'open') ?? '(') + nth.join((attr(tag, 'separators') ?? ',').trim()[0] ?? '') + (attr(tag, 'close') ?? ')')
    case 'mmultiscripts': {
      const front = parts.findIndex(one => one.name === 'mprescripts')
      const pairs = (from: number, to: number) => { let text = ''; for (let at = from; at < to; at += 2) text += scripted('', nth[at], nth[at + 1]); return text }
      return front < 0 ? first + pairs(1, nth.length) : pairs(front + 1, nth.length) + first + pairs(1, front)
    }
    case 'mtr': case 'mr': return nth.join(' ')
    case 'mtable': return nth.join('; ')
    case 'mphantom': case 'annotation': case 'annotation-xml': return ''
    // That of Word has a name for each place.
    case 'f': return property(part, 'type') === 'noBar' ? `(${of('num')} ${of('den')})` : over(of('num') ?? '', of('den') ?? '')
    case 'sSup': case 'sSub': case 'sSubSup': return scripted(of('e') ?? '', of('sub'), of('sup'))
    case 'sPre': return scripted('', of('sub'), of('sup')) + (of('e') ?? '')
    case 'nary': return `${scripted(property(part, 'chr') ?? '∫', of('sub'), of('sup'))} ${of('e') ?? ''}`
    case 'limLow': case 'limUpp': return `${name === 'limLow' ? scripted(of('e') ?? '', of('lim')) : scripted(of('e') ?? '', '', of('lim'))} `
    case 'rad': return rooted(of('e') ?? '', of('deg'))
    case 'd': return (property(part, 'begChr') ?? '(') + nth.filter((_, at) => parts[at].name === 'e').join(property(part, 'sepChr') ?? '|') + (property(part, 'endChr') ?? ')')
    case 'func': return `${(of('fName') ?? '').trim()} ${of('e') ?? ''}`
    case 'acc': return accented(of('e') ?? '', property(part, 'chr') ?? '\u0302')
    case 'bar': return accented(of('e') ?? '', property(part, 'pos') === 'top' ? '\u0305' : '\u0332')
    case 'm': return nth.filter(Boolean).join('; ')
    case 'eqArr': return nth.filter(Boolean).join('; ').replaceAll('&', '')
    case 'phant': return /^(?:0|off|false)$/.test(property(part, 'show') ?? '') ? '' : of('e') ?? ''
    case 't': return part.text
  }
  if (name.endsWith('Pr')) return ''
  // Between the tags blanks are the markup's own, and some signs only tell a machine what belongs together.
  return collapsed(part.text).trim().replaceAll('\u2061', ' ').replace(/[\u2062-\u2064]/g, '') + row(part, nth)
}

/** Parts side by side, with a blank where two would be read as one. */
function row({ parts }: Part, nth: readonly string[]): string {
  const isWord = (at: number) => (parts[at].name === 'mi' || parts[at].name === 'mtext') && nth[at].length > 1
  return nth.map((text, at) => {
    const before = nth[at - 1]?.slice(-40) ?? ''
    const meets = /[\p{L}\p{N}]$/u.test(before) && /^[\p{L}\p{N}]/u.test(text)
    return (meets && (/[/^_][^)]*$/.test(before) || /^\p{N}+\//u.test(text) || isWord(at) || isWord(at - 1)) ? ' ' : '') + text
  }).join('')
}
