import { copyFileSync, existsSync, mkdirSync, readFileSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { HOME } from '../place'

/**
 * Lays the program's hyphenation dictionaries into a profile, where Chromium looks for them as one of its components.
 * Without them it breaks no word, and justified lines gape.
 */
export function layHyphens(profile: string): void {
  const from = join(HOME, 'lang/hyphens')
  const { version } = JSON.parse(readFileSync(join(from, 'manifest.json'), 'utf8'))
  const folder = join(profile, 'hyphen-data', version)
  if (existsSync(folder)) return
  mkdirSync(folder, { recursive: true })
  for (const file of readdirSync(from)) copyFileSync(join(from, file), join(folder, file))
}
