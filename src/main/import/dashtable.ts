// Markdown tables whose columns are told by dashes and whose cells stand in rows of blanks, as some converters write them.
// Read as prose, the lines of two cells would run into one another.

const COLUMNS = /^ {0,3}-{2,}(?: +-{2,})+ *$/
const DASHES = /^ {0,3}-{3,}[- ]*$/
const FENCE = /^ {0,3}(?:```|~~~)/
/** The longest table that is looked for, in lines. */
const LONGEST = 1000

/** The same text with each such table in pipes. */
export function withPipes(text: string): string {
  if (!/^ {0,3}-{2,} +-{2,}/m.test(text)) return text
  const lines = text.split('\n')
  const told: string[] = []
  let fenced = false
  /** Where the last table ended. */
  let taken = -1
  for (let at = 0; at < lines.length; at++) {
    if (FENCE.test(lines[at])) fenced = !fenced
    const table = !fenced && COLUMNS.test(lines[at]) ? tableAt(lines, at) : null
    if (table && table.from > taken) {
      told.length -= at - table.from
      told.push(...table.rows)
      at = taken = table.to
    } else told.push(lines[at])
  }
  return told.join('\n')
}

/** The table whose columns the dashes of a line tell: its first and last line and its rows. Null where the text around is none. */
function tableAt(lines: readonly string[], at: number): { from: number; to: number; rows: string[] } | null {
  const columns = [...lines[at].matchAll(/-+/g)].map(({ index, 0: dashes }) => [index, index + dashes.length])
  const gaps = columns.map(([start], column) => [column ? columns[column - 1][1] : 0, start])
  const fits = (line: string) => line.trimEnd().length <= columns.at(-1)![1] && gaps.every(([from, to]) => !line.slice(from, to).trim())

  let head = at
  while (head > 0 && at - head < LONGEST && lines[head - 1].trim() && !DASHES.test(lines[head - 1])) if (!fits(lines[--head])) return null
  const framed = head > 0 && head < at && DASHES.test(lines[head - 1])
  const simple = head < at && !framed

  let end = at + 1
  while (end < lines.length && end - at < LONGEST && !DASHES.test(lines[end]) && (lines[end].trim() || !simple)) if (!fits(lines[end++])) return null
  if (end === at + 1 || !simple && !DASHES.test(lines[end] ?? '')) return null

  const body = lines.slice(at + 1, end)
  // Blank lines part rows of several lines each; without one every line is a row.
  const rows = body.some(line => !line.trim()) ? grouped(body) : body.map(line => [line])
  const cell = (row: readonly string[], column: number) =>
    row.map(line => line.slice(columns[column][0], columns[column + 1]?.[0]).trim()).filter(Boolean).join(' ').replaceAll('|', '\\|')
  return {
    from: framed ? head - 1 : head, to: DASHES.test(lines[end] ?? '') ? end : end - 1,
    rows: [...head < at ? [lines.slice(head, at)] : [], ...rows].map(row => `| ${columns.map((_, column) => cell(row, column)).join(' | ')} |`),
  }
}

function grouped(lines: readonly string[]): string[][] {
  const groups: string[][] = [[]]
  for (const line of lines) {
    if (line.trim()) groups.at(-1)!.push(line)
    else groups.push([])
  }
  return groups.filter(group => group.length)
}
