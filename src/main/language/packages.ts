import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { brotliDecompressSync } from 'node:zlib'
import { HOME } from '../place'
import { isFault, MOST, read, readSoon, type Fault } from './packagefile'
import type { Package } from './types'

// Where the language packages lie, and what was read of them. A language without one is no fault: the author writes on.

/** A tag names a file, so its form is checked before it is believed. */
export const isTag = (value: unknown): value is string => typeof value === 'string' && /^[a-z]{2}(-[A-Z]{2})?$/.test(value)

/** The one folder looked in, where it is set; an empty one gives the state of a fresh installation. */
const ALONE = process.env.CALVENOR_LANG_HOME
/** What the program ships. */
const BESIDE = join(HOME, 'lang')
/** Where downloads land. They go before what was shipped. */
let fetched: string | null = null

const opened = new Map<string, Package>()

/** The folder of the user's data that downloaded packages lie in. */
export const folderOf = (data: string): string => join(data, 'lang')

/** Names the user-data folder, so that what was downloaded there is found. */
export function setHome(data?: string): void {
  fetched = data ? folderOf(data) : null
}

/** Where a language's file lies, the one to take first. Reads nothing. */
function files(tag: unknown, suffix = '.pack'): string[] {
  if (!isTag(tag)) return []
  const folders = ALONE ? [ALONE] : [fetched, BESIDE].filter(folder => folder !== null)
  return folders.map(folder => join(folder, tag + suffix)).filter(file => existsSync(file))
}

export const where = (tag: unknown, suffix?: string): string | null => files(tag, suffix)[0] ?? null

export const here = (tag: unknown): boolean => where(tag) !== null

/** A language's package, read once a run. What did not read is looked at again by the next question. */
export function parts(tag: string): Package | Fault {
  const held = opened.get(tag)
  if (held) return held
  let fault: Fault = { error: `no package for ${tag}` }
  // A download that was damaged since does not hide the package that was shipped.
  for (const file of files(tag)) {
    const made = read(file)
    if (!isFault(made)) {
      opened.set(tag, made)
      return made
    }
    fault = made
  }
  return fault
}

async function firstThatReads(found: string[]): Promise<Package | null> {
  for (const file of found) {
    const made = await readSoon(file)
    if (!isFault(made)) return made
  }
  return null
}

const coming = new Map<string, Promise<boolean>>()

/**
 * Reads a language's package ahead without holding anything up, so that the next question finds it open. False where
 * there is none or it does not read.
 */
export async function prepare(tag: string): Promise<boolean> {
  if (opened.has(tag)) return true
  const found = files(tag)
  if (!found.length) return false
  const under = coming.get(tag) ?? firstThatReads(found).then(made => {
    // Forgotten meanwhile: what lies there now may be another package.
    if (coming.get(tag) === under) {
      coming.delete(tag)
      // A question that came in between has opened it already.
      if (made && !opened.has(tag)) opened.set(tag, made)
    }
    return made !== null
  })
  coming.set(tag, under)
  return under
}

/** What the spelling is built from: Hunspell's two files and the frequencies of words. */
export function spelling(tag: string): { aff: Uint8Array; dic: Uint8Array; often: Uint8Array } | Fault {
  const made = parts(tag)
  if (isFault(made)) return made
  const { aff, dic, often = new Uint8Array() } = made.parts
  return aff?.length && dic?.length ? { aff, dic, often } : { error: `the package for ${tag} carries no dictionary` }
}

/** The program's own words for a language, one a line; null where there are none. */
export function lexicon(tag: string): string | null {
  const file = where(tag, '.lexicon')
  if (!file) return null
  try {
    return brotliDecompressSync(readFileSync(file), { maxOutputLength: MOST }).toString('utf8')
  } catch (error) {
    console.error(`[lexicon] the list for ${tag} will not open: ${(error as Error).message}`)
    return null
  }
}

/** Lets go of what was read of a language, or of every one, and of the engines built from it. */
export function forget(tag?: string): void {
  for (const held of [opened, coming]) {
    if (tag === undefined) held.clear()
    else held.delete(tag)
  }
}
