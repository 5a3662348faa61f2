import { existsSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

/** The folder the program was laid into: its scripts, pages, texts, typefaces and pictures lie below it. */
export const HOME = homeOf(dirname(fileURLToPath(import.meta.url)))

/** The program's own version, and the checkout it was built from. */
export const BUILD: { version: string; root: string } = JSON.parse(readFileSync(join(HOME, 'build.json'), 'utf8'))

function homeOf(folder: string): string {
  return existsSync(join(folder, 'build.json')) || folder === dirname(folder) ? folder : homeOf(dirname(folder))
}
