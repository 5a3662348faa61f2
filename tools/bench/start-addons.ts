// Prints how many times as long the program takes to its first painted page with ten add-ons switched on as without any:
// `start-addons <factor> times`. Both take turns, so that whatever else the machine does meets both.
import { figure, median } from '../../test/kit/figure'
import { until } from '../../test/kit/hands'
import { startProgram } from '../../test/kit/program'
import { withAddons } from './long/book'

async function timed(data?: string): Promise<number> {
  const start = performance.now()
  const running = await startProgram(null, { data, flags: [] })
  await until('the first painted page', async () => (await running.pages()).some(page => page.shown && page.painted))
  const time = performance.now() - start
  await running.stop()
  return time
}

const factors: number[] = []
for (let round = 0; round < 9; round++) {
  const bare = await timed()
  factors.push(await timed(withAddons()) / bare)
}
figure('start-addons', median(factors), 'times')
process.exit()
