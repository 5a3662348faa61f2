// `npm test`: gets the machine ready, checks the code, builds the program with its tests and runs them.
// `npm test -- pour tree` runs only the test files whose path holds one of the words, without the type check.
import { join } from 'node:path'
import { passingFolder, runNode } from './passing.mjs'
import { ready } from './ready.mjs'

await ready()
const { layProgram, filesBelow } = await import('./build.mjs')
const { checkCode } = await import('./check.mjs')

const words = process.argv.slice(2)
const out = passingFolder('test')

const typesFine = words.length ? true : await checkCode()
await layProgram(out, words)
const files = filesBelow(join(out, 'test'), path => path.endsWith('.test.js'))
if (!files.length) { console.error('no test file matches'); process.exit(1) }
const code = await runNode(['--enable-source-maps', '--test', `--test-concurrency=${process.env.CALVENOR_TESTS ?? 4}`, `--test-timeout=${process.env.CALVENOR_TIMEOUT ?? 600000}`, ...files])
if (!typesFine) console.error('the type check found faults, see above')
process.exitCode = code === 0 && typesFine ? 0 : 1
