// The text catalogues: `src/texts/<first word of the key>.json` holds one row a key, `"key": { "de": …, "en": … }`.
// The build writes one catalogue a language out of them and refuses one that breaks its own rules.
// `node tools/texts.mjs` says which texts the code asks for and no row holds.
import { existsSync, mkdirSync, readFileSync, readdirSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const LANGUAGES = ['de', 'en']

const ROOT = dirname(dirname(fileURLToPath(import.meta.url)))
const KEY = /^[a-z]+(\.[A-Za-z0-9-]+){1,5}$/
/** A row whose key ends so is its namesake's wording for a binder. */
const TWIN = '.binder'

const placeholders = text => [...new Set(text.match(/\{[A-Za-z]+\}/g))].sort().join(' ')

/** Every row of the catalogue by its key; throws naming each row that is out of place, incomplete or at odds with itself. */
export function readTexts(folder) {
  const rows = {}
  const faults = []
  for (const file of existsSync(folder) ? readdirSync(folder).filter(name => name.endsWith('.json')).sort() : []) {
    const group = file.slice(0, -'.json'.length)
    const source = readFileSync(join(folder, file), 'utf8')
    const here = JSON.parse(source)
    // The parser keeps the last of two rows with one key and says nothing.
    const written = [...source.matchAll(/^\s*"([^"]+)"\s*:\s*\{/gm)].map(([, key]) => key)
    for (const key of new Set(written.filter((key, at) => written.indexOf(key) !== at))) faults.push(`${key} stands twice`)
    for (const [key, row] of Object.entries(here)) {
      rows[key] = row
      if (!KEY.test(key)) faults.push(`${key} is no text key`)
      if (key.split('.')[0] !== group) faults.push(`${key} stands in ${file}`)
      const missing = LANGUAGES.filter(lang => typeof row[lang] !== 'string')
      if (missing.length) faults.push(`${key} has no text in ${missing.join(', ')}`)
      else if (new Set(LANGUAGES.map(lang => placeholders(row[lang]))).size > 1) faults.push(`${key} has other placeholders in one language`)
    }
  }
  for (const key of Object.keys(rows).filter(key => key.endsWith(TWIN))) {
    if (!rows[key.slice(0, -TWIN.length)]) faults.push(`${key} words a text that is not there`)
  }
  if (faults.length) throw new Error(`text catalogue:\n  ${faults.join('\n  ')}`)
  return rows
}

// Names of the same shape that are no texts: what pages hear, files, and the places an add-on's menu row can name.
const HEARD = /\.on[A-Z]\w*$/
const FILE = /\.(json|js|ts|mjs|cjs|css|html|md|txt|rtf|docx|odt|epub|pdf|png|jpe?g|webp|svg|woff2|ttf|otf|seal|key|log)$/
const PLACES = /^(tree\.(chapter|section|surface)|(library|books)\.(tile|surface))$/

const COMMENT = /^\s*(?:\/\/|\/?\*).*$/gm
// A message between two processes is named like a text.
const MESSAGE = /\b(?:ask|tell|hear|answer|send)\(\s*'[\w.]+'/g

/** What a source file asks of the catalogue: whole keys, and patterns for keys that are put together from an id. */
export function textsIn(file, groups) {
  const source = file.replace(COMMENT, '').replace(MESSAGE, '(')
  const group = key => groups.has(key.split('.')[0])
  const keys = new Set()
  const patterns = new Set()
  // Handed straight to the lookup or to the markup, a word is a key whatever it looks like.
  for (const [, , key] of source.matchAll(/\btk?\(\s*(['"`])([^'"`$\s]*[^'"`$\s.])\1/g)) keys.add(key)
  for (const [, key] of source.matchAll(/\bdata-t(?:-label|-title|-placeholder)?="([^"$]+)"/g)) keys.add(key)
  for (const [, , key] of source.matchAll(/(['"`])([a-z]+(?:\.[A-Za-z0-9-]+)+)\1/g)) {
    if (group(key) && !HEARD.test(key) && !FILE.test(key) && !PLACES.test(key)) keys.add(key)
  }
  for (const [, , start] of source.matchAll(/(['"])([a-z]+\.(?:[A-Za-z0-9-]+\.)*)\1\s*\+/g)) if (group(start)) patterns.add(`${start}*`)
  for (const [, built] of source.matchAll(/`([a-z]+\.[\w.-]*\$\{[^`]*)`/g)) {
    const pattern = built.replace(/\$\{[^{}]*\}/g, '*')
    if (group(built) && /^[\w.*-]+$/.test(pattern) && !FILE.test(pattern)) patterns.add(pattern)
  }
  return { keys, patterns }
}

/** One line for each text the program's code asks for and the catalogue does not hold. */
export function missingTexts(root = ROOT) {
  const rows = readTexts(join(root, 'src/texts'))
  const all = Object.keys(rows)
  const groups = new Set(all.map(key => key.split('.')[0]))
  const src = join(root, 'src')
  return readdirSync(src, { recursive: true, encoding: 'utf8' }).filter(path => /\.(ts|html)$/.test(path)).sort().flatMap(path => {
    const source = readFileSync(join(src, path), 'utf8')
    const { keys, patterns } = textsIn(source, groups)
    // Half a key, which the code goes on with, unless it is looked up as it is.
    const begins = key => all.some(one => one.startsWith(`${key}.`)) && !new RegExp(`\\btk?\\(\\s*['"\`]${key.replaceAll('.', '\\.')}['"\`]`).test(source)
    const held = pattern => {
      const shape = new RegExp(`^${pattern.replaceAll('.', '\\.').replaceAll('*', '.+')}$`)
      return all.some(key => shape.test(key))
    }
    return [...[...keys].filter(key => !Object.hasOwn(rows, key) && !begins(key)), ...[...patterns].filter(pattern => !held(pattern))]
      .map(key => `src/${path.replaceAll('\\', '/')}: no text for "${key}"`)
  })
}

/** Writes `de.json` and `en.json` into `out`. */
export function layTexts(folder, out) {
  const rows = readTexts(folder)
  mkdirSync(out, { recursive: true })
  for (const lang of LANGUAGES) {
    writeFileSync(join(out, `${lang}.json`), JSON.stringify(Object.fromEntries(Object.entries(rows).map(([key, row]) => [key, row[lang]])), null, 1))
  }
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const missing = missingTexts()
  console.log(missing.length ? missing.join('\n') : `texts: ${Object.keys(readTexts(join(ROOT, 'src/texts'))).length} keys, none missing`)
  process.exitCode = missing.length ? 1 : 0
}
