import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { pack } from '../../../src/main/language/packagefile'
import type { PackageHead } from '../../../src/main/language/types'
import { BUILD } from '../../../src/main/place'

export const hunspell = (language: 'de' | 'en') => Object.fromEntries(
  ['aff', 'dic'].map(kind => [kind, readFileSync(join(BUILD.root, `node_modules/dictionary-${language}/index.${kind}`))]),
)

/** A package with a language's whole spelling and nothing else. */
export const spellingPack = (tag: string, head: Partial<PackageHead> = {}): Uint8Array => pack({ tag, rules: [], ...head }, hunspell(tag.slice(0, 2) as 'de' | 'en'))

/** Lays the packages of German and English where a program finds those it downloaded. */
export function layLanguages(data: string, tags = ['de-DE', 'en-US']): void {
  mkdirSync(join(data, 'lang'), { recursive: true })
  for (const tag of tags) writeFileSync(join(data, 'lang', `${tag}.pack`), spellingPack(tag))
}
