import type { Hole } from './contract'

/**
 * The clip path of a frame with holes in it, counted from the frame's corner; its zoom factor scales the path as well. Holes
 * that overlap would fill each other again, so they are laid as strips that never do.
 */
export function clipAround({ width, height, zoom }: { width: number; height: number; zoom: number }, holes: readonly Hole[]): string {
  if (!holes.length) return ''
  const edges = holes.flatMap(({ y, height, round }) => {
    const corner = Array.from({ length: Math.ceil(round) }, (_, at) => at)
    return [...corner.flatMap(at => [y + at, y + height - at]), y + round, y + height - round, y, y + height]
  })
  const rows = [...new Set(edges)].sort((a, b) => a - b)
  const strips: [left: number, right: number, top: number, foot: number][] = []
  for (const [at, top] of rows.slice(0, -1).entries()) {
    const foot = rows[at + 1]!
    for (const [left, right] of merged(holes.map(hole => spanOf(hole, (top + foot) / 2)).filter(span => span !== null))) strips.push([left, right, top, foot])
  }
  const box = (...sides: [left: number, right: number, top: number, foot: number]) => {
    const [left, right, top, foot] = sides.map(side => side / zoom)
    return `M${left} ${top}H${right}V${foot}H${left}Z`
  }
  return `path(evenodd, "${box(0, width, 0, height)}${strips.map(strip => box(...strip)).join('')}")`
}

type Span = [left: number, right: number]

/** How much of the line at this height lies in a hole. */
function spanOf({ x, y, width, height, round }: Hole, line: number): Span | null {
  if (line <= y || line >= y + height) return null
  const deep = Math.max(0, round - Math.min(line - y, y + height - line))
  const inset = round - Math.sqrt(round * round - deep * deep)
  return [x + inset, x + width - inset]
}

function merged(spans: Span[]): Span[] {
  const joined: Span[] = []
  for (const [left, right] of spans.sort((a, b) => a[0] - b[0])) {
    const last = joined.at(-1)
    if (last && left <= last[1]) last[1] = Math.max(last[1], right)
    else joined.push([left, right])
  }
  return joined
}
