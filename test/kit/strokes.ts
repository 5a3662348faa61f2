import type { Sheet } from './sheet'

const wait = (ms: number) => new Promise(done => setTimeout(done, ms))

/** A page hears of its new selection after the letter is painted, and may draw one more frame for it: within so many ms. */
const FOLLOWS = 25
/** What the page puts off for a pause comes 50 ms after the key and later. It belongs to no stroke. */
const PAUSE = 40

/**
 * Measures what a keystroke costs a page, in milliseconds of work on the page's own thread: other programs on the machine hardly
 * count. Counted is all that the page does from the key's arrival until the letter is painted and the selection told: events,
 * scripts, styles, layout, and every frame it draws, none of which is drawn for the measuring. What the questions cost is taken off.
 */
export async function strokesOf({ run, order }: Pick<Sheet, 'run' | 'order'>) {
  await order('Performance.enable', { timeDomain: 'threadTicks' })
  const worked = async (): Promise<number> => {
    const { metrics } = await order('Performance.getMetrics')
    const of = (wanted: string): number => metrics.find(({ name }: { name: string }) => name === wanted).value * 1000
    return of('TaskDuration') - of('DevToolsCommandDuration')
  }
  const spent = async (act: () => Promise<unknown>) => {
    const before = await worked()
    await act()
    await wait(FOLLOWS)
    return await worked() - before
  }
  /** Lets the page finish what was put off, and has it say by itself when the next key is painted, or at once where none comes. */
  const listen = (keyed: boolean) => run(async (keyed, pause) => {
    await new Promise(done => setTimeout(done, pause))
    // Idle time comes after a frame, and without one only half a second later.
    await new Promise(done => requestAnimationFrame(() => requestIdleCallback(done)))
    Object.assign(window, { painted: new Promise<void>(done => {
      if (keyed) addEventListener('keydown', () => requestAnimationFrame(() => setTimeout(done)), { once: true, capture: true })
      else setTimeout(done)
    }) })
  }, keyed, PAUSE)
  const painted = () => run(() => (window as any).painted)
  // A few microseconds of each question remain. A page that was just filled goes on working for a while, which is none of them.
  const asked: number[] = []
  for (let round = 0; round < 20; round++) {
    await listen(false)
    asked.push(await spent(painted))
  }
  const asking = asked.sort((one, other) => one - other)[5]
  const times: number[] = []
  return {
    times,
    /** Takes the time of one keystroke. */
    async stroke(press: () => Promise<void>) {
      await listen(true)
      times.push(await spent(async () => { await press(); await painted() }) - asking)
    },
    /** Takes the time of anything else that the page does in tasks of its own; it ends when that is painted. */
    async cost(act: () => Promise<unknown>) { times.push(await spent(act) - asking) },
  }
}
