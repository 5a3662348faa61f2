/** A queue of work: each piece begins when the one before it has ended, however it ended. */
export interface Turns {
  <T>(work: () => Promise<T>): Promise<T>
  /** Settles, and never fails, when all that has been queued so far is over. */
  over(): Promise<unknown>
  /** Begins anew, where a turn will never end. */
  anew(): void
}

export function turns(): Turns {
  let last: Promise<unknown> = Promise.resolve()
  const inTurn = <T>(work: () => Promise<T>): Promise<T> => {
    const done = last.then(work)
    last = done.catch(() => {})
    return done
  }
  return Object.assign(inTurn, { over: () => last, anew() { last = Promise.resolve() } })
}
