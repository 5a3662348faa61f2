// `npm run bench` prints the program's figures, one a line as `name value unit`; `npm run bench -- start` measures
// those of the names given, and `npm run bench -- import novel.docx` one of them on a file. Each figure is a script of its own in `bench/`, built beside the program like a test, so
// it may start the real one.
import { basename, join, resolve } from 'node:path'
import { passingFolder, runNode } from './passing.mjs'
import { ready, ROOT } from './ready.mjs'

await ready()
const { build } = await import('esbuild')
const { COMMON, filesBelow, layProgram } = await import('./build.mjs')

const figures = new Map(filesBelow(join(ROOT, 'tools/bench'), path => /^[\w-]+\.ts$/.test(path)).map(file => [basename(file, '.ts'), file]))
const isFile = word => /[./\\]/.test(word)
const files = process.argv.slice(2).filter(isFile).map(file => resolve(process.env.INIT_CWD ?? '', file))
const given = process.argv.slice(2).filter(word => !isFile(word))
const names = given.length ? given : [...figures.keys()]
const unknown = names.filter(name => !figures.has(name))
if (unknown.length) { console.error(`No figure is called ${unknown.join(', ')}. There are: ${[...figures.keys()].join(', ')}.`); process.exit(1) }

const out = passingFolder('bench')
await layProgram(out)
await build({
  ...COMMON, entryPoints: Object.fromEntries(names.map(name => [name, figures.get(name)])), outdir: join(out, 'bench'),
  platform: 'node', format: 'esm', target: 'node20', packages: 'external',
})
// One after another: a figure measured beside another one is none.
for (const name of names) {
  if (await runNode(['--enable-source-maps', join(out, 'bench', `${name}.js`), ...files]) !== 0) process.exitCode = 1
}
