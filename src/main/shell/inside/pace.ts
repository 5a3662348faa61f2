/** How long the page is looked at, and for how much of that it may keep the author waiting, in ms. */
const SPAN = 5000
const MOST = 1500

/** Tells where a page that goes on answering keeps the author waiting all the same, time and again. */
export function followPace(slow: () => void): void {
  let from = 0
  let waited = 0
  new PerformanceObserver(list => {
    for (const { startTime, blockingDuration } of list.getEntries() as (PerformanceEntry & { blockingDuration: number })[]) {
      if (startTime - from > SPAN) [from, waited] = [startTime, 0]
      waited += blockingDuration
      if (waited < MOST) continue
      slow()
      waited = -Infinity
    }
  }).observe({ type: 'long-animation-frame' })
}
