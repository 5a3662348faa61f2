/** A count of what is let through: whether there is still room for one more within this second. */
export function sparing(most: number): () => boolean {
  let second = 0
  let count = 0
  return () => {
    const now = Math.floor(performance.now() / 1000)
    if (now !== second) [second, count] = [now, 0]
    return ++count <= most
  }
}
