// Prints how long an add-on waits for what it reads, from its call to the answer: `addon-act <median> ms`.
import { figure, median } from '../../test/kit/figure'
import { openDesk } from '../../test/main/addons/host/add'

const { program, call } = await openDesk(null, { 'bench.reader': { 'addon.json': { needs: ['workspace', 'writing:read'] }, 'addon.js': '' } })
await call('addon', 'show', 'bench.reader', { x: 80, y: 60, width: 600, height: 400 })
const times = await program.page('bench.reader').run(async () => {
  const { addon } = globalThis as any
  const times: number[] = []
  for (let run = 0; run < 300; run++) {
    const from = performance.now()
    await addon.settings()
    times.push(performance.now() - from)
    await new Promise(done => setTimeout(done, 3))
  }
  return times
})
figure('addon-act', median(times), 'ms')
await program.stop()
process.exit()
