// The type check of every world, side by side, and a look for imports that run in circles or out of their world. Each folder's own tsconfig holds the
// wall between the worlds. Without arguments it also says which interface texts the code asks for and the catalogue lacks.
import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { ready } from './ready.mjs'
import { missingTexts } from './texts.mjs'

const ROOT = dirname(dirname(fileURLToPath(import.meta.url)))
const WORLDS = ['src/common', 'src/worker', 'src/main', 'src/window', 'src/addon', 'test'].filter(world => existsSync(join(ROOT, world, 'tsconfig.json')))

/** Runs the compiler over each world; answers whether all passed. */
async function checkTypes(worlds) {
  const codes = await Promise.all(worlds.map(world => new Promise(done => {
    const tsc = spawn(process.execPath, [join(ROOT, 'node_modules/typescript/bin/tsc'), '-p', join(ROOT, world), '--pretty', 'false'], { stdio: ['ignore', 'inherit', 'inherit'] })
    tsc.on('exit', done)
  })))
  return codes.every(code => code === 0)
}

/** Checks the code and prints its faults; answers whether there are none. */
export async function checkCode(worlds = WORLDS) {
  // Named here, since a machine that is not ready yet has no esbuild to load it with.
  const { importFaults } = await import('./imports.mjs')
  const [typed, faults] = await Promise.all([checkTypes(worlds), importFaults()])
  for (const fault of faults) console.log(fault)
  return typed && !faults.length
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  await ready()
  const all = process.argv.length === 2
  const fine = await checkCode(all ? undefined : process.argv.slice(2))
  console.log(fine ? 'types: fine' : 'types: faults')
  const missing = all ? missingTexts() : []
  if (all) console.log(missing.length ? missing.join('\n') : 'texts: fine')
  process.exitCode = fine && !missing.length ? 0 : 1
}
