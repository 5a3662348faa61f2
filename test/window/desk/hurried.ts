// The same page in a hurry: every wait takes a twentieth of its time.
const later = window.setTimeout
window.setTimeout = ((fn: () => void, wait = 0, ...args: unknown[]) => later(fn, wait / 20, ...args)) as typeof window.setTimeout

// What authors who do things by chance share.
Object.assign(window, {
  /** The same numbers for the same seed: `chance` answers one below a bound, `pick` one of a list. */
  chanceFrom(seed: number) {
    let state = seed
    const chance = (below: number) => {
      state = Math.imul(state ^ state >>> 15, 1 | state) + 0x6D2B79F5 | 0
      return ((state ^ state >>> 14) >>> 0) % below
    }
    return { chance, pick: <T>(list: readonly T[]): T => list[chance(list.length)] }
  },
  /** Cuts the open chapter in one of its paragraphs, and never through a word that is looked for. */
  splitSomewhere({ chance, pick }: { chance(below: number): number; pick<T>(list: readonly T[]): T }) {
    const { desk, treeRoom } = window as any
    const { openDoc } = desk.view
    if (!openDoc) return
    const block = chance(openDoc.blocks.length)
    const text = openDoc.blocks[block].runs.map((run: any) => run.t).join('')
    void treeRoom.splitHere([block, pick([0, text.indexOf(' ') + 1, text.lastIndexOf(' ') + 1])])
  },
})
