// The text catalogues: `src/texts/<first word of the key>.json` holds one row a key, `"key": { "de": …, "en": … }`.
// The build writes one catalogue a language out of them and refuses a row that lacks one.
import { existsSync, mkdirSync, readFileSync, readdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

export const LANGUAGES = ['de', 'en']

/** Every row of the catalogue by its key; throws naming each row that is out of place or lacks a language. */
export function readTexts(folder) {
  const rows = {}
  const faults = []
  for (const file of existsSync(folder) ? readdirSync(folder).filter(name => name.endsWith('.json')).sort() : []) {
    const group = file.slice(0, -'.json'.length)
    for (const [key, row] of Object.entries(JSON.parse(readFileSync(join(folder, file), 'utf8')))) {
      if (key.split('.')[0] !== group) faults.push(`${key} stands in ${file}`)
      for (const lang of LANGUAGES) if (typeof row[lang] !== 'string') faults.push(`${key} has no text in ${lang}`)
      rows[key] = row
    }
  }
  if (faults.length) throw new Error(`text catalogue:\n  ${faults.join('\n  ')}`)
  return rows
}

/** Writes `de.json` and `en.json` into `out`. */
export function layTexts(folder, out) {
  const rows = readTexts(folder)
  mkdirSync(out, { recursive: true })
  for (const lang of LANGUAGES) {
    writeFileSync(join(out, `${lang}.json`), JSON.stringify(Object.fromEntries(Object.entries(rows).map(([key, row]) => [key, row[lang]])), null, 1))
  }
}
