/** Points per inch. */
const POINTS = 72
const BOX = /\/MediaBox \[(0 0 [\d.]+ ([\d.]+))\]/
/** No box takes more. */
const LONGEST = 64

/**
 * Chromium rounds the paper up, and a printer would find its white at two edges. So the box of every page is written over with the
 * wished size, in inches: from the upper left corner on, where the page's content begins, and in its own length, since nothing in
 * the file may move.
 */
export async function* sized(pdf: AsyncIterable<Uint8Array>, { width, height }: { width: number; height: number }): AsyncGenerator<Uint8Array, void> {
  let found = ''
  let exact = ''
  let rest = Buffer.alloc(0)
  for await (const piece of pdf) {
    const bytes = Buffer.concat([rest, piece])
    if (!found) {
      const [all = '', box = '', top = ''] = BOX.exec(bytes.toString('latin1')) ?? []
      found = all
      exact = all.replace(box, boxOf(box.length, width * POINTS, height * POINTS, Number(top)) ?? box)
    }
    if (found !== exact) for (let at = bytes.indexOf(found); at >= 0; at = bytes.indexOf(found, at + 1)) bytes.write(exact, at, 'latin1')
    const ends = Math.max(0, bytes.length - LONGEST)
    yield bytes.subarray(0, ends)
    rest = bytes.subarray(ends)
  }
  yield rest
}

/** The corners of a page whose content begins at `top`, as exact as so many characters can say; null where they can't. */
function boxOf(length: number, width: number, height: number, top: number): string | null {
  for (let places = 3; places; places--) {
    const say = (number: number) => String(Number(number.toFixed(places))).replace(/^0\./, '.')
    const box = `0 ${say(Number(say(top)) - height)} ${say(width)} ${say(top)}`
    if (box.length <= length) return box.padEnd(length)
  }
  return null
}
