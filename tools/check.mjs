// The type check of every world, side by side. Each folder's own tsconfig holds the wall between them.
import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

const ROOT = dirname(dirname(fileURLToPath(import.meta.url)))
const WORLDS = ['src/common', 'src/main', 'src/window', 'src/addon', 'test'].filter(world => existsSync(join(ROOT, world, 'tsconfig.json')))

/** Runs the compiler over each world; answers whether all passed. */
export async function checkTypes(worlds = WORLDS) {
  const codes = await Promise.all(worlds.map(world => new Promise(done => {
    const tsc = spawn(process.execPath, [join(ROOT, 'node_modules/typescript/bin/tsc'), '-p', join(ROOT, world), '--pretty', 'false'], { stdio: ['ignore', 'inherit', 'inherit'] })
    tsc.on('exit', done)
  })))
  return codes.every(code => code === 0)
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const fine = await checkTypes(process.argv.length > 2 ? process.argv.slice(2) : undefined)
  console.log(fine ? 'types: fine' : 'types: faults')
  process.exitCode = fine ? 0 : 1
}
