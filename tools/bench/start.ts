// How long the program takes from its start to its first painted page, and how much longer that is than Chromium
// alone takes to paint an empty one. Both take turns, so that whatever else the machine does meets both.
import { setTimeout as pause } from 'node:timers/promises'
import { startChromium } from '../../src/main/shell/chromium'
import { figure, median } from '../../test/kit/figure'
import { clearAway, newFolder } from '../../test/kit/folders'
import { startProgram } from '../../test/kit/program'

const ROUNDS = 9

// Certificates for a network that looks into what it carries cost each start of Node 40 ms. No author's machine names any.
delete process.env.NODE_EXTRA_CA_CERTS

/** Asks often: what lies between two questions counts as the start's time. */
async function soon(ask: () => Promise<boolean>): Promise<void> {
  while (!await ask()) await pause(2)
}

async function program(): Promise<number> {
  const start = performance.now()
  const running = await startProgram(null, { flags: [] })
  await soon(async () => (await running.pages()).some(page => page.shown && page.painted))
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
  await soon(async () => (await pipe.send('Runtime.evaluate', { expression: painted, awaitPromise: true, returnByValue: true }, sessionId).catch(() => null))?.result.value === 'file:')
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
