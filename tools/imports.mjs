// What the imports within `src` must not do: run in circles of files that each need another one to have run before them, or
// lead from one world into another. Types are gone by the time a program runs and count for neither.
import { build } from 'esbuild'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { filesBelow } from './build.mjs'

const ROOT = dirname(dirname(fileURLToPath(import.meta.url)))
/** What each world may import beside itself and its data. */
const MAY = { common: [], worker: ['common'], main: ['common', 'worker'], window: ['common'], addon: ['common', 'worker'] }

/** What each source file imports when the program runs, by paths below the project's folder. */
async function importsOf(root) {
  const files = filesBelow(join(root, 'src'), path => path.endsWith('.ts') && !path.endsWith('.d.ts'))
  const { metafile } = await build({
    stdin: { contents: files.map(file => `import ${JSON.stringify(file)}`).join('\n'), resolveDir: root },
    absWorkingDir: root, bundle: true, write: false, metafile: true, platform: 'node', format: 'esm', packages: 'external', external: ['*.css'], logLevel: 'error',
  })
  return new Map(Object.entries(metafile.inputs).map(([file, { imports }]) => [file, imports.filter(({ external }) => !external).map(({ path }) => path)]))
}

/** The shortest way from a file back to itself, as the files on it; null where there is none. */
function wayBack(imports, file) {
  const from = new Map([[file, null]])
  for (const at of from.keys()) {
    for (const next of imports.get(at) ?? []) {
      if (next === file) {
        const way = [file]
        for (let step = at; step; step = from.get(step)) way.unshift(step)
        return way
      }
      if (!from.has(next)) from.set(next, at)
    }
  }
  return null
}

/** Every circle as the files on it, the first one named again at the end. No file is named in two of them. */
function circlesIn(imports) {
  const named = new Set()
  const circles = []
  for (const file of imports.keys()) {
    const way = named.has(file) ? null : wayBack(imports, file)
    if (!way || way.some(step => named.has(step))) continue
    circles.push(way)
    for (const step of way) named.add(step)
  }
  return circles
}

const worldOf = path => path.split('/')[1]

/** Every import that leads from one world into another it may not know. */
const crossingsIn = imports => [...imports].flatMap(([file, all]) => {
  const may = MAY[worldOf(file)]
  return may ? all.filter(path => worldOf(path) in MAY && worldOf(path) !== worldOf(file) && !may.includes(worldOf(path))).map(path => [file, path]) : []
})

/** The faults of the imports in words, none where there are none. */
export async function importFaults(root = ROOT) {
  const imports = await importsOf(root)
  return [...circlesIn(imports).map(way => `circle: ${way.join(' → ')}`), ...crossingsIn(imports).map(way => `crossing: ${way.join(' → ')}`)]
}
