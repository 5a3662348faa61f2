// A worker script whose owner tries every plain way out of the fence.
import { createRequire } from 'node:module'
import { closeFence } from '../../../src/worker/fence'

const require = createRequire(__filename)
const inside = closeFence()

inside.onMessage(async message => {
  const { source, more } = message as { source: string; more: any }
  const run = inside.compile(`return (async () => { ${source} })()`, 'calvenor-addon://acme.map/worker.js', ['require', 'more'])
  try { inside.post({ value: await run(require, more) }) }
  catch (fault) { inside.post({ fault: String((fault as Error).stack ?? fault) }) }
})
