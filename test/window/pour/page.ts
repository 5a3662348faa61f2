import { openSheet } from '../../kit/sheet'
import { novel } from './chapters'

/** A page with a chapter of 100,000 words, for measuring what pouring it costs. */
export async function openPour() {
  const sheet = await openSheet('test/window/pour/fixture.ts')
  await sheet.order('Performance.enable', { timeDomain: 'threadTicks' })
  await sheet.run(doc => { window.t.doc = doc }, novel(1, 100_000))
  const spent = async () => {
    const { metrics } = await sheet.order('Performance.getMetrics') as { metrics: { name: string, value: number }[] }
    return 1000 * metrics.find(({ name }) => name === 'TaskDuration')!.value
  }
  return {
    /** Fresh paper, its faces loaded, nothing poured. */
    lay: () => sheet.run(async () => {
      const { t } = window
      t.laid = await t.lay(t.doc, { pageFormat: 'paperback' }, { title: 'Der Morgen' })
      return t.laid.stack.offsetHeight
    }),
    /** The milliseconds the page's thread works for it, whatever else the machine does. */
    async costs(work: () => number): Promise<number> {
      const before = await spent()
      await sheet.run(work)
      return await spent() - before
    },
    run: sheet.run,
    close: () => sheet.close(),
  }
}
