// Prints what an evening's writing leaves behind: ten thousand strokes in a chapter of 100,000 words, with their saves and
// checks, and what was written last taken back and put again after each sentence. `evening-page <MB> MB` and `evening-main <MB> MB` are what page and main
// process hold more than after the first thousand, `evening-slower <factor> times` what the last thousand cost beside the first.
import { figure, median } from '../../test/kit/figure'
import { openLong, own } from './long/book'

const STROKES = Number(process.env.BENCH_STROKES ?? 10_000)
const TYPED = 'Sie sagte, es habe die ganze Nacht geschneit, und der See lag still. '

// Left to itself, Node takes up to 10 MB more for what it has yet to clear away, once and at any time of the evening. Held small, this room
// hides no leak.
const { program, page } = await openLong({ flags: ['--max-semi-space-size=4'] })
await page.run(() => { document.querySelector<HTMLElement>('.stack')!.focus() })
await page.order('Performance.enable', { timeDomain: 'threadTicks' })
const metric = async () => {
  const { metrics } = await page.order('Performance.getMetrics') as { metrics: { name: string; value: number }[] }
  return Object.fromEntries(metrics.map(({ name, value }) => [name, value])) as Record<string, number>
}
/** What stands after everything that was begun has ended and nobody needs any more has gone. */
async function rested() {
  // The main process clears its memory up three times, the last time after it has rested for 30 to 40 seconds.
  await new Promise(done => setTimeout(done, 50_000))
  for (let times = 0; times < 3; times++) await page.order('HeapProfiler.collectGarbage')
  const { JSHeapUsedSize, Nodes, JSEventListeners } = await metric()
  return { heap: JSHeapUsedSize! / 2 ** 20, nodes: Nodes!, listeners: JSEventListeners!, main: own(program.pid) }
}

const costs: number[] = []
let first: Awaited<ReturnType<typeof rested>> | null = null
for (let struck = 0; struck < STROKES;) {
  const before = (await metric()).TaskDuration!
  let count = 0
  // None waits for the one before to be painted, or the evening would last ten minutes.
  const keys = [...TYPED].flatMap(key => [{ type: 'keyDown', key, text: key }, { type: 'keyUp', key }])
  await Promise.all(keys.map(key => page.order('Input.dispatchKeyEvent', key)))
  count += TYPED.length
  for (const key of ['Ctrl+Z', 'Ctrl+Y', ...costs.length % 10 === 9 ? ['Enter'] : []]) {
    await page.press(key)
    count++
  }
  struck += count
  costs.push(((await metric()).TaskDuration! - before) * 1000 / count)
  if (!first && struck >= STROKES / 10) first = await rested()
}
const last = await rested()
const typed = await page.run(() => document.querySelector('.stack')!.textContent!.split('See lag still').length - 1)
if (typed < 5) throw new Error('nothing was written')
figure('evening-page', last.heap - first!.heap, 'MB')
figure('evening-main', last.main - first!.main, 'MB')
const tenth = Math.ceil(costs.length / 10)
figure('evening-slower', median(costs.slice(-tenth)) / median(costs.slice(0, tenth)), 'times')
if (process.env.BENCH_ALL) console.log(JSON.stringify({ first, last }), costs.map(cost => cost.toFixed(1)).join(' '))
await program.stop()
process.exit()
