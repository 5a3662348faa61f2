/**
 * Waits for what an event began. A failure is written to the log under its English label and goes no further, so
 * no click ends in a rejection that nobody hears.
 */
export async function run<T>(what: string, pending: T | Promise<T>): Promise<T | undefined> {
  try {
    return await pending
  } catch (fault) {
    console.error(`${what} failed:`, (fault as Error | null)?.stack ?? fault)
    return undefined
  }
}
