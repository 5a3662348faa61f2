import type { Sheet } from './sheet'

/**
 * Measures what a keystroke costs a page from its arrival until the next frame is painted, in milliseconds of work on the page's
 * own thread: other programs on the machine hardly count.
 */
export async function strokesOf({ run, order }: Pick<Sheet, 'run' | 'order'>): Promise<{ times: number[]; cost(act: () => Promise<void>): Promise<void> }> {
  await order('Performance.enable', { timeDomain: 'threadTicks' })
  const worked = async (): Promise<number> => {
    const { metrics } = await order('Performance.getMetrics')
    return metrics.find(({ name }: { name: string }) => name === 'TaskDuration').value * 1000
  }
  const spent = async (act: () => Promise<void>) => {
    const before = await worked()
    await act()
    await run(() => new Promise<void>(done => requestAnimationFrame(() => {
      const painted = new MessageChannel()
      painted.port1.onmessage = () => done()
      painted.port2.postMessage(null)
    })))
    return await worked() - before
  }
  // The asking itself is work too. A page that was just filled goes on working for a while, which is none of it.
  const asked: number[] = []
  for (let turn = 0; turn < 6; turn++) {
    const idle: number[] = []
    for (let round = 0; round < 15; round++) idle.push(await spent(async () => {}))
    asked.push(idle.sort((a, b) => a - b)[7])
  }
  const asking = Math.min(...asked)
  const times: number[] = []
  return { times, async cost(act) { times.push(await spent(act) - asking) } }
}
