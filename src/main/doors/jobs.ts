import type { Page } from '../shell/contract'

/** Long works of the windows, each of which the window that asked for it may give up. */
export function stoppable() {
  const jobs = new Map<AbortController, { from: Page; round?: unknown }>()
  return {
    /** `round` is the window's own number for a work, where it has several. */
    async run<T>(from: Page, work: (signal: AbortSignal) => Promise<T>, round?: unknown): Promise<T> {
      const control = new AbortController()
      jobs.set(control, { from, round })
      try {
        return await work(control.signal)
      } finally {
        jobs.delete(control)
      }
    },
    /** Gives up the work of this round, or all that the window asked for. */
    stop(from: Page, round?: unknown): void {
      for (const [control, job] of jobs) if (job.from === from && (round === undefined || job.round === round)) control.abort()
    },
  }
}
