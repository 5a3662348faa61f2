// `npm start`: gets the machine ready, builds the program and runs it.
import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { ready, ROOT } from './ready.mjs'

await ready()
const { layProgram } = await import('./build.mjs')
const out = await layProgram(join(ROOT, 'dist/program'))

const screen = process.platform !== 'linux' || process.env.DISPLAY || process.env.WAYLAND_DISPLAY
if (!screen) console.log('There is no screen here, so the program runs without one. Ctrl+C ends it.')

const program = spawn(process.execPath, [join(out, 'main.cjs')], {
  stdio: 'inherit', env: { ...process.env, ...(screen ? {} : { CALVENOR_CHECK: 'on' }) },
})
// A key pressed in the terminal reaches the program too; it decides when it is over.
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => { if (signal === 'SIGTERM') program.kill(signal) })
program.on('exit', code => process.exit(code ?? 1))
