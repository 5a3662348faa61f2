/**
 * Counts the headings that a word processor numbers by itself. Many authors leave such a heading empty: the page shows
 * "Chapter 7", and no word of it stands in the document. `form` is that text, each place of a number written `%` and its level.
 */
export function headingCounter(): (level: number, form: string) => string {
  const counts: number[] = []
  return (level, form) => {
    counts.length = Math.min(counts.length, level)
    counts[level - 1] = (counts[level - 1] ?? 0) + 1
    return form.replace(/%([1-9])/g, (_, at) => String(counts[Number(at) - 1] ?? 1)).trim()
  }
}
