// `npm run bench` prints the program's figures, one a line as `name value unit`; `npm run bench -- start` measures
// those of the names given. Each figure is a script of its own in `bench/`, built beside the program like a test, so
// it may start the real one.
import { spawn } from 'node:child_process'
import { rmSync } from 'node:fs'
import { basename, join } from 'node:path'
import { ready, ROOT } from './ready.mjs'

await ready()
const { build } = await import('esbuild')
const { filesBelow, layProgram } = await import('./build.mjs')

const figures = new Map(filesBelow(join(ROOT, 'tools/bench'), path => /^[\w-]+\.ts$/.test(path)).map(file => [basename(file, '.ts'), file]))
const names = process.argv.length > 2 ? process.argv.slice(2) : [...figures.keys()]
const unknown = names.filter(name => !figures.has(name))
if (unknown.length) { console.error(`No figure is called ${unknown.join(', ')}. There are: ${[...figures.keys()].join(', ')}.`); process.exit(1) }

const out = join(ROOT, 'dist', `bench-${process.pid}`)
process.on('exit', () => rmSync(out, { recursive: true, force: true }))
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => process.exit(130))
await layProgram(out)
await build({
  entryPoints: Object.fromEntries(names.map(name => [name, figures.get(name)])), outdir: join(out, 'bench'), absWorkingDir: ROOT,
  bundle: true, platform: 'node', format: 'esm', target: 'node20', packages: 'external', sourcemap: 'linked', logLevel: 'warning',
})
// One after another: a figure measured beside another one is none.
for (const name of names) {
  const run = spawn(process.execPath, ['--enable-source-maps', join(out, 'bench', `${name}.js`)], { stdio: 'inherit' })
  if (await new Promise(done => run.on('exit', done)) !== 0) process.exitCode = 1
}
