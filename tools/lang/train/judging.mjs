/** How much of these sentences is told rightly, as lines. A phrase counts where it begins and ends at the right words. */
export function judge(sentences, tagger, chunker) {
  let words = 0
  let right = 0
  const kinds = new Map()
  for (const sentence of sentences) {
    const tags = tagger.of(sentence.words)
    words += tags.length
    right += tags.filter((tag, at) => tag === sentence.tags[at]).length
    const said = spans(chunker.raw(sentence.words, tags))
    const there = spans(sentence.marks)
    for (const [span, kind] of said) count(kinds, kind, 'said', there.has(span))
    for (const kind of there.values()) count(kinds, kind, 'there')
  }
  const share = ({ said, there, hit }) => `${(200 * hit / (said + there)).toFixed(1)} %`
  return `  ${(100 * right / words).toFixed(2)} % of ${words} tags\n  ${[...kinds].sort((one, other) => other[1].there - one[1].there).map(([kind, counts]) => `${kind} ${share(counts)} of ${counts.there}`).join(', ')}`
}

function count(kinds, kind, field, hit = false) {
  const row = kinds.get(kind) ?? kinds.set(kind, { said: 0, there: 0, hit: 0 }).get(kind)
  row[field]++
  if (hit) row.hit++
}

/** The phrases of a row of marks, each with its kind. */
function spans(marks) {
  const found = new Map()
  marks.forEach((mark, from) => {
    if (!mark.startsWith('B')) return
    const kind = mark.slice(2)
    let to = from
    while (marks[to + 1] === `I-${kind}`) to++
    found.set(`${kind} ${from} ${to}`, kind)
  })
  return found
}
