interface Frame { scriptId: string }
interface Profile { nodes: { id: number; callFrame: Frame; children?: number[] }[]; samples?: number[]; timeDeltas?: number[] }

/** How long each owner's code ran in a page, or had other code run, in ms. `ownerOf` says whose a script is; the innermost counts. */
export function timeOf({ nodes, samples = [], timeDeltas = [] }: Profile, ownerOf: (frame: Frame) => string | undefined): Map<string, number> {
  const owners = new Map<number, string | undefined>()
  // Those above come first.
  const inherited = new Map<number, string | undefined>()
  for (const { id, callFrame, children = [] } of nodes) {
    const owner = ownerOf(callFrame) ?? inherited.get(id)
    owners.set(id, owner)
    for (const child of children) inherited.set(child, owner)
  }
  const times = new Map<string, number>()
  for (const [at, id] of samples.entries()) {
    const owner = owners.get(id)
    if (owner) times.set(owner, (times.get(owner) ?? 0) + timeDeltas[at]! / 1000)
  }
  return times
}
