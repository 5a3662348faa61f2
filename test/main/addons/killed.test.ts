import assert from 'node:assert/strict'
import { fork } from 'node:child_process'
import fs from 'node:fs'
import { syncBuiltinESMExports } from 'node:module'
import { join } from 'node:path'
import { test } from 'node:test'
import { fileURLToPath } from 'node:url'
import { inspect, install, mendInstalls, needsOf } from '../../../src/main/addons/packages'
import { archive, need, openShelf } from './room'

const FILES = { 'addon.js': 'new', 'pages/one.html': 'new' }
/** What changes the disk: the process dies right before its so-many-th call of one of these. */
const STEPS = ['openSync', 'writeFileSync', 'fsyncSync', 'renameSync', 'rmSync', 'mkdirSync', 'unlinkSync'] as const

if (process.env.DIES_AT) await die(Number(process.env.DIES_AT))
else {
  for (const update of [false, true]) {
    test(`a program killed at any step of ${update ? 'an update' : 'an install'} leaves the old version or the new one, whole`, { timeout: 240_000 }, async () => {
      const seen = new Set<string>()
      let steps = 0
      for (let over = false; !over; steps++) {
        const shelf = openShelf()
        const read = (path: string) => fs.existsSync(shelf.at('addons/maps.atlas', path)) ? fs.readFileSync(shelf.at('addons/maps.atlas', path), 'utf8') : null
        if (update) {
          const looked = await inspect(shelf.lay('old.zip', archive({ needs: [need('net')] }, { 'addon.js': 'old', 'old.html': 'old' })), null)
          assert.ok('offer' in looked)
          await install(looked.offer.ticket)
        }
        shelf.lay('new.zip', archive({ version: '2.0.0', needs: [need('net')] }, FILES))
        over = await killedAt(steps + 1, shelf.data)

        // The next start.
        openShelf({ data: shelf.data })
        mendInstalls()
        const version = read('addon.json') && JSON.parse(read('addon.json')!).version
        seen.add(String(version))
        if (version === '2.0.0') for (const [path, text] of Object.entries(FILES)) assert.equal(read(path), text, `${path} at step ${steps}`)
        else if (update) assert.deepEqual([version, read('addon.js'), read('old.html'), needsOf('maps.atlas')], ['1.0.0', 'old', 'old', ['net']], `step ${steps}`)
        else assert.deepEqual([version, needsOf('maps.atlas')], [null, null], `step ${steps}`)
      }
      assert.deepEqual([...seen].sort(), update ? ['1.0.0', '2.0.0'] : ['2.0.0', 'null'])
      assert.ok(steps > 15, `${steps} steps were tried`)
    })
  }
}

/** Whether the install came to its end before that step. */
function killedAt(step: number, data: string): Promise<boolean> {
  const { NODE_TEST_CONTEXT: _, ...env } = process.env
  const child = fork(fileURLToPath(import.meta.url), [], { env: { ...env, DIES_AT: String(step), DATA: data }, execArgv: [], stdio: 'inherit' })
  return new Promise((done, failed) => child.once('exit', code => code ? failed(new Error('the install was refused')) : done(code === 0)))
}

async function die(step: number): Promise<void> {
  openShelf({ data: process.env.DATA })
  const looked = await inspect(join(process.env.DATA!, 'new.zip'), null)
  let left = step
  for (const name of STEPS) {
    const real = fs[name] as (...args: unknown[]) => unknown
    Object.assign(fs, { [name]: (...args: unknown[]) => --left ? real(...args) : process.kill(process.pid, 'SIGKILL') })
  }
  syncBuiltinESMExports()
  const done = 'offer' in looked ? await install(looked.offer.ticket) : looked
  process.exit('addon' in done ? 0 : 2)
}
