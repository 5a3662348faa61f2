// Lays the whole program into one folder: the main process, every page, the scripts that are handed into
// pages, worker scripts, texts, typefaces and pictures. `npm run build` writes `dist/program`.
import { build } from 'esbuild'
import { cpSync, existsSync, mkdirSync, readFileSync, readdirSync, rmSync, writeFileSync, copyFileSync } from 'node:fs'
import { basename, dirname, join, relative } from 'node:path'
import { fileURLToPath } from 'node:url'
import { layFonts } from './fonts.mjs'
import { layTexts, missingTexts } from './texts.mjs'

export const ROOT = dirname(dirname(fileURLToPath(import.meta.url)))

/** Every file below `folder` whose path from there passes `wanted`, as absolute paths in a steady order. */
export function filesBelow(folder, wanted) {
  if (!existsSync(folder)) return []
  return readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .map(path => path.replaceAll('\\', '/'))
    .filter(wanted)
    .sort()
    .map(path => join(folder, path))
}

export const COMMON = {
  bundle: true, sourcemap: 'linked', logLevel: 'warning', absWorkingDir: ROOT, charset: 'utf8',
  // Every target reads `\p{L}`. esbuild doubts it and would build such an expression anew each time it is used.
  supported: { 'regexp-unicode-property-escapes': true },
}

/** Lays the licences of the packages that bundles hold beside them, and Hunspell's own, which no package brings. */
function layLicences(out, inputs) {
  const packages = [...new Set(inputs.flatMap(path => /^node_modules\/((?:@[^/]+\/)?[^/]+)/.exec(path)?.[1] ?? []))].sort()
  const texts = packages.map(name => {
    const folder = join(ROOT, 'node_modules', name)
    const { license } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))
    const file = readdirSync(folder).find(file => /^licen[cs]e/i.test(file))
    return `${name}: ${license}\n\n${file ? `${readFileSync(join(folder, file), 'utf8').trim()}\n\n` : ''}`
  })
  writeFileSync(join(out, 'LICENSES.txt'), texts.join(`${'-'.repeat(80)}\n\n`))
  copyFileSync(join(ROOT, 'src/main/language/spelling/LICENSE-Hunspell.txt'), join(out, 'LICENSE-Hunspell.txt'))
}

/** Builds the program into `out`; `tests` adds the test files whose path holds one of the words. */
export async function layProgram(out, tests = null) {
  mkdirSync(out, { recursive: true })
  const { version } = JSON.parse(readFileSync(join(ROOT, 'package.json'), 'utf8'))
  writeFileSync(join(out, 'build.json'), JSON.stringify({ version, root: ROOT }))

  const src = join(ROOT, 'src')
  const named = files => Object.fromEntries(files.map(file => [basename(file).replace(/\.(script|worker)?\.?ts$/, ''), file]))
  const pages = filesBelow(join(src, 'window'), path => /^[a-z]+\/main\.ts$/.test(path))
  const jobs = [
    // The main process: its first script, and all the rest. Node's own modules and the installed packages stay outside the bundles.
    build({
      ...COMMON, entryPoints: { main: join(src, 'main/main.ts') }, outdir: out, outExtension: { '.js': '.cjs' },
      platform: 'node', format: 'cjs', target: 'node20', packages: 'external', external: ['./start.js'],
      define: { 'import.meta.url': 'ownAddress' }, banner: { js: "const ownAddress = require('node:url').pathToFileURL(__filename).href" },
    }),
    build({
      ...COMMON, entryPoints: { start: join(src, 'main/start.ts') }, outdir: out, splitting: true, chunkNames: 'start-[name]-[hash]',
      platform: 'node', format: 'esm', target: 'node20', packages: 'external',
    }),
    // Each page: its script and, out of the styles the script imports, its style sheet.
    pages.length && build({
      ...COMMON, entryPoints: Object.fromEntries(pages.map(file => [basename(dirname(file)), file])),
      outdir: join(out, 'pages'), platform: 'browser', format: 'iife', target: 'chrome120',
      external: ['/fonts/*', '/assets/*'],
    }),
    // What the pages of add-ons are dressed in.
    build({ ...COMMON, entryPoints: { addonviews: join(src, 'addon/views/views.css') }, outdir: join(out, 'pages'), target: 'chrome120', sourcemap: false }),
    // Scripts handed into pages as text, and the scripts of worker processes.
    build({
      ...COMMON, entryPoints: named(filesBelow(src, path => path.endsWith('.script.ts'))),
      outdir: join(out, 'scripts'), platform: 'browser', format: 'iife', target: 'chrome120', sourcemap: false, minify: true,
    }),
    build({
      ...COMMON, entryPoints: named(filesBelow(src, path => path.endsWith('.worker.ts'))),
      outdir: join(out, 'workers'), outExtension: { '.js': '.cjs' }, platform: 'node', format: 'cjs', target: 'node20', metafile: true,
    }).then(({ metafile }) => layLicences(join(out, 'workers'), Object.keys(metafile.inputs))),
  ]
  if (tests) {
    const files = filesBelow(join(ROOT, 'test'), path => path.endsWith('.test.ts') && (!tests.length || tests.some(word => path.includes(word))))
    jobs.push(build({
      ...COMMON, entryPoints: Object.fromEntries(files.map(file => [relative(ROOT, file).replaceAll('\\', '/').replace(/\.ts$/, ''), file])),
      outdir: out, platform: 'node', format: 'esm', target: 'node20', packages: 'external',
    }))
  }
  for (const page of pages) {
    const html = join(dirname(page), `${basename(dirname(page))}.html`)
    if (existsSync(html)) { mkdirSync(join(out, 'pages'), { recursive: true }); copyFileSync(html, join(out, 'pages', basename(html))) }
  }
  for (const folder of ['assets', 'lang']) {
    if (existsSync(join(src, folder))) cpSync(join(src, folder), join(out, folder), { recursive: true })
  }
  for (const terms of ['LIZENZ.md', 'LIZENZ.de.md']) copyFileSync(join(ROOT, terms), join(out, terms))
  await layFonts(ROOT, join(out, 'fonts'))
  layTexts(join(src, 'texts'), join(out, 'texts'))
  await Promise.all(jobs.filter(Boolean))
  return out
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const out = join(ROOT, 'dist/program')
  rmSync(out, { recursive: true, force: true })
  await layProgram(out)
  for (const line of missingTexts()) console.warn(line)
  console.log('built')
}
