import { blockText, compare, findAll, footOf, inLine, type Doc, type Hit, type Place } from '../../../../common/editor'
import type { FoundAt } from '../../../../common/records'

// A place that was found lies in the chapter as its file held it. By the time the author goes there the text may have moved,
// so the word is looked for again and taken where it still reads as it did.

/** How many characters two texts share, from their ends towards the find. */
function shared(one: string, other: string, backwards: boolean): number {
  const most = Math.min(one.length, other.length)
  let count = 0
  while (count < most && one.at(backwards ? -1 - count : count) === other.at(backwards ? -1 - count : count)) count++
  return count
}

/** No line that is remembered reaches further from its find, in characters. */
const LINE_MOST = 130

/** The find of a text that this place means now, or null where the word is nowhere in it. */
export function nearestIn(doc: Doc, needle: string, { line, into }: Pick<FoundAt, 'line' | 'into'>, [block, offset]: Place): Hit | null {
  let best: { hit: Hit; same: number; away: Place } | null = null
  const [before, behind] = [line.slice(0, into), line.slice(into)]
  for (const hit of findAll(doc, needle)) {
    const text = blockText(doc.blocks[hit.block])
    const same = shared(inLine(text.slice(Math.max(0, hit.at - LINE_MOST), hit.at)), before, true) + shared(inLine(text.slice(hit.at, hit.at + LINE_MOST)), behind, false)
    const away: Place = [Math.abs(hit.block - block), Math.abs(hit.at - offset)]
    if (!best || same > best.same || (same === best.same && compare(away, best.away) < 0)) best = { hit, same, away }
  }
  return best && best.hit
}

/** The same within a footnote's own words. */
export function nearestInFoot(doc: Doc, needle: string, spot: Extract<FoundAt, { where: 'footnote' }>): Hit | null {
  const runs = footOf(doc, spot.foot)?.runs
  return runs ? nearestIn({ ...doc, blocks: [{ runs }] }, needle, spot, [0, spot.at]) : null
}
