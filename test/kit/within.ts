import assert from 'node:assert/strict'

/**
 * Holds something to a time, in milliseconds. A busy machine may hold up a try or two, but what takes too long by itself always
 * does. `anew` gets ready for another try.
 */
export async function within(limit: number, act: () => unknown, anew = async () => {}): Promise<void> {
  const took: number[] = []
  do {
    if (took.length) await anew()
    const begun = performance.now()
    await act()
    took.push(performance.now() - begun)
  } while (took.at(-1)! >= limit && took.length < 4)
  assert.ok(took.at(-1)! < limit, `took ${took.map(Math.round).join(', ')} ms, and may take ${limit}`)
}
