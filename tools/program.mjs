// Lets a tool use the program's own modules, so that a file is written by the very code that defines it.
import { join } from 'node:path'
import { build } from 'esbuild'
import { ROOT } from './ready.mjs'

/** What a module of `src` offers. */
export async function fromProgram(path) {
  const { outputFiles: [{ text }] } = await build({ entryPoints: [join(ROOT, 'src', path)], bundle: true, write: false, format: 'esm', platform: 'node', target: 'node20', packages: 'external', logLevel: 'error' })
  return import(`data:text/javascript;base64,${Buffer.from(text).toString('base64')}`)
}
