// What `npm test` and `npm run bench` need only while they last: a folder for the built program and the process that
// runs it. Both go with this process, however it ends; what a killed one could not take along goes a day later.
import { spawn } from 'node:child_process'
import { existsSync, readdirSync, rmSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { ROOT } from './ready.mjs'

const DIST = join(ROOT, 'dist')
const DAY = 24 * 60 * 60 * 1000

/** The folder this process builds into. */
export function passingFolder(kind) {
  for (const name of existsSync(DIST) ? readdirSync(DIST) : []) {
    const old = join(DIST, name)
    if (/^(test|bench)-\d+$/.test(name) && Date.now() - (statSync(old, { throwIfNoEntry: false })?.mtimeMs ?? Infinity) > DAY) rmSync(old, { recursive: true, force: true })
  }
  const out = join(DIST, `${kind}-${process.pid}`)
  process.on('exit', () => rmSync(out, { recursive: true, force: true }))
  return out
}

let running = null
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => { running?.kill(); process.exit(130) })

/** Runs Node with these arguments; answers its exit code. */
export function runNode(args) {
  running = spawn(process.execPath, args, { stdio: 'inherit', cwd: ROOT })
  return new Promise(done => running.on('exit', done))
}
