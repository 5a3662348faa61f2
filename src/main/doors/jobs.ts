import type { Page } from '../shell/contract'

/** Long works of the windows, each of which the window that asked for it may give up. */
export function stoppable() {
  const jobs = new Map<AbortController, Page>()
  return {
    async run<T>(from: Page, work: (signal: AbortSignal) => Promise<T>): Promise<T> {
      const control = new AbortController()
      jobs.set(control, from)
      try {
        return await work(control.signal)
      } finally {
        jobs.delete(control)
      }
    },
    stop(from: Page): void {
      for (const [control, page] of jobs) if (page === from) control.abort()
    },
  }
}
