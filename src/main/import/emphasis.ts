import { SOFT, type Run } from '../../common/editor'

// Which asterisks, underscores and tildes of a Markdown paragraph mark its words, and which are the author's own. One row of them may
// end a passage and begin the next, as in `**a***b*`, so they are matched once all of them are known.

/** Signs in a row, with the letter on either side of them. */
export interface Signs { signs: string; before: string; behind: string }
export type Piece = Run | Signs

/** The row that stands at a place of a text. */
export const signsAt = (text: string, at: number, signs: string): Signs =>
  ({ signs, before: [...text.slice(Math.max(0, at - 2), at)].at(-1) ?? '', behind: [...text.slice(at + signs.length, at + signs.length + 2)][0] ?? '' })

type Mark = 'b' | 'i' | 'd'
interface Row {
  sign: string
  length: number
  /** How many of them mark nothing yet. */
  left: number
  opens: boolean
  closes: boolean
  ends: Mark[]
  begins: Mark[]
}

const isBlank = (letter: string) => !letter.trim()
const isSign = (letter: string) => /[\p{P}\p{S}]/u.test(letter)

function rowOf({ signs, before, behind }: Signs): Row {
  const leads = !isBlank(behind) && (!isSign(behind) || isBlank(before) || isSign(before))
  const trails = !isBlank(before) && (!isSign(before) || isBlank(behind) || isSign(behind))
  // An underscore within a word is one.
  const within = signs[0] === '_' && leads && trails
  const strikes = signs[0] !== '~' || signs.length === 2
  return {
    sign: signs[0], length: signs.length, left: signs.length, ends: [], begins: [],
    opens: strikes && leads && (!within || isSign(before)), closes: strikes && trails && (!within || isSign(behind)),
  }
}

function loosely({ signs, before, behind }: Signs): Pick<Row, 'opens' | 'closes'> {
  const strikes = signs[0] !== '~' || signs.length === 2
  const isLetter = (letter: string) => signs[0] === '_' && /[\p{L}\p{N}]/u.test(letter)
  const isBeside = (letter: string) => letter === SOFT || !isBlank(letter)
  return { opens: strikes && isBeside(behind) && !isLetter(before), closes: strikes && isBeside(before) && !isLetter(behind) }
}

/** Where a row could both begin and end a passage, only some lengths belong together: so `*a**b*` is one passage. */
const belong = (opener: Row, row: Row) => opener.sign === row.sign
  && (!(opener.closes || row.opens) || (opener.length + row.length) % 3 !== 0 || opener.length % 3 === 0)

function match(rows: readonly Row[]): void {
  const openers: Row[] = []
  /** Below this height no opener belongs to a row of that kind: without it a row of openers would cost its square. */
  const floors = new Map<string, number>()
  for (const row of rows) {
    const kind = `${row.sign}${row.opens}${row.length % 3}`
    while (row.closes && row.left) {
      const floor = floors.get(kind) ?? 0
      let at = openers.length - 1
      while (at >= floor && !belong(openers[at], row)) at--
      if (at < floor) { floors.set(kind, openers.length); break }
      const opener = openers[at]
      const used = Math.min(2, opener.left, row.left)
      const mark = row.sign === '~' ? 'd' : used === 2 ? 'b' : 'i'
      opener.begins.push(mark)
      row.ends.push(mark)
      opener.left -= used
      row.left -= used
      openers.length = opener.left ? at + 1 : at
      for (const [key, height] of floors) if (height > openers.length) floors.set(key, openers.length)
    }
    if (row.opens && row.left) openers.push(row)
  }
}

/** The runs of a paragraph out of its words and the signs between them. */
export function emphasised(pieces: readonly Piece[]): Run[] {
  const rows = new Map(pieces.flatMap((piece): [Piece, Row][] => 't' in piece ? [] : [[piece, rowOf(piece)]]))
  match([...rows.values()])
  // Converters lay signs also where none would be read, as behind a line break or between a letter and a quotation mark. What
  // is left is taken as they mean it.
  for (const [piece, row] of rows) Object.assign(row, loosely(piece as Signs))
  match([...rows.values()].filter(({ left }) => left))
  const on = { b: 0, i: 0, d: 0 }
  return pieces.flatMap((piece): Run[] => {
    const row = rows.get(piece)
    for (const mark of row?.ends ?? []) on[mark]--
    const run = 't' in piece ? piece : { t: row!.sign.repeat(row!.left) }
    const marked = run.o ? run : { ...run, ...on.b > 0 && { b: true as const }, ...on.i > 0 && { i: true as const }, ...on.d > 0 && { d: true as const } }
    for (const mark of row?.begins ?? []) on[mark]++
    return run.t ? [marked] : []
  })
}
