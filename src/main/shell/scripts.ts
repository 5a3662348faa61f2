import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { HOME } from '../place'

const texts = new Map<string, string>()

/** The text of one of this program's scripts that are handed into pages. */
export function scriptText(name: string): string {
  if (!texts.has(name)) texts.set(name, readFileSync(join(HOME, 'scripts', `${name}.js`), 'utf8'))
  return texts.get(name)!
}
