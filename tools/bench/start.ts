// How long the program takes from its start to its first painted page, and how much longer that is than Chromium
// alone takes to paint an empty one. Both take turns, so that whatever else the machine does meets both.
import { startChromium } from '../../src/main/shell/chromium'
import { figure, median } from '../../test/kit/figure'
import { clearAway, newFolder } from '../../test/kit/folders'
import { until } from '../../test/kit/hands'
import { startProgram } from '../../test/kit/program'

const ROUNDS = 9

async function program(): Promise<number> {
  const start = performance.now()
  const running = await startProgram(null, { flags: [] })
  await until('the first painted page', async () => (await running.pages()).some(page => page.shown && page.painted))
  const time = performance.now() - start
  await running.stop()
  return time
}

async function chromium(): Promise<number> {
  const profile = newFolder('bench')
  const start = performance.now()
  const { pipe, end } = startChromium(profile, true, '<title>Empty</title>')
  const { targetInfos } = await pipe.send('Target.getTargets')
  const { targetId } = targetInfos.find((target: { type: string }) => target.type === 'page')
  const { sessionId } = await pipe.send('Target.attachToTarget', { targetId, flatten: true })
  const painted = 'new Promise(done => requestAnimationFrame(() => requestAnimationFrame(() => done(location.protocol))))'
  await until('the empty page', async () => (await pipe.send('Runtime.evaluate', { expression: painted, awaitPromise: true, returnByValue: true }, sessionId).catch(() => null))?.result.value === 'file:')
  const time = performance.now() - start
  await end()
  await clearAway(profile)
  return time
}

const times: { program: number[]; chromium: number[] } = { program: [], chromium: [] }
for (let round = 0; round < ROUNDS; round++) {
  times.chromium.push(await chromium())
  times.program.push(await program())
}
figure('start', median(times.program.map((time, round) => time / times.chromium[round]!)), 'times Chromium alone')
figure('start-program', median(times.program), 'ms')
figure('start-chromium', median(times.chromium), 'ms')
