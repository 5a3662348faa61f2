import { existsSync } from 'node:fs'
import { mkdir, stat, utimes } from 'node:fs/promises'
import { join } from 'node:path'
import { files, pour } from '../addons/packages/files'
import type { Fetched, Progress } from '../doors/behind'
import { isFault, readSoon } from './packagefile'
import { folderOf, forget, isTag } from './packages'

// Fetches language packages into the user's data, one after the other. One that does not arrive whole leaves what lies
// there as it is. Without a server nothing is asked of anybody.

/** What a language's package weighs, in millions of bytes, rounded up: no offer promises less than it fetches. */
const WEIGHT: Record<string, number> = { 'de-DE': 4.5, 'en-US': 1.2 }

export const weightOf = (...tags: string[]): number => Math.round(tags.reduce((sum, tag) => sum + (WEIGHT[tag] ?? 0), 0) * 10) / 10

const MOST = 32 * 1024 * 1024
/** Some disks keep a file's time no finer than this, in ms. */
const TIME_GRAIN = 2000

/** The address of a language's file under a base that may name the place of the tag itself. */
export const addressOf = (base: string, tag: string, suffix: string): string =>
  base.includes('{tag}') ? base.replaceAll('{tag}', tag) : `${base}/${tag}${suffix}`

/** Where packages are fetched from; the program knows no server of its own. */
const server = (): string => process.env.CALVENOR_LANG_URL ?? ''
export const offers = (): boolean => server() !== ''

let running = false
export const busy = (): boolean => running

/** What went wrong, with what lies beneath it: the client of the network says no more than that it failed. */
export function messageOf(error: unknown): string {
  const { message, cause } = error as Error
  return cause instanceof Error ? `${message}: ${cause.message}` : message
}

/** Fetches a list of packages, telling how far the whole list is. One list at a time. */
export async function load(data: string, tags: string | string[], tell?: (step: Progress) => void): Promise<Fetched> {
  if (running) return { error: 'busy' }
  running = true
  try {
    if (!offers()) return { error: 'no package server is named' }
    return await list(folderOf(data), [tags].flat().filter(isTag), tell)
  } catch (error) {
    console.error(`[lang] the download failed: ${messageOf(error)}`)
    return { error: messageOf(error) }
  } finally {
    running = false
  }
}

async function list(folder: string, tags: string[], tell: (step: Progress) => void = () => {}): Promise<Fetched> {
  await mkdir(folder, { recursive: true })
  if (!tags.length) return { error: 'no language named' }
  const failed: string[] = []
  let landed = 0
  for (const [at, tag] of tags.entries()) {
    const before = landed
    const all = before + weightOf(...tags.slice(at)) * 1e6
    try {
      landed += await fetchPackage(folder, tag, size => {
        tell({ phase: 'load', tag, transferred: before + size, total: Math.max(all, before + size) })
      })
    } catch (error) {
      console.error(`[lang] ${tag} did not arrive: ${messageOf(error)}`)
      failed.push(tag)
    }
  }
  if (failed.length === tags.length) return { error: `none of ${tags.join(', ')} arrived` }
  return failed.length ? { done: true, failed } : { done: true }
}

async function fetchPackage(folder: string, tag: string, tell: (size: number) => void): Promise<number> {
  const answer = await fetch(addressOf(server(), tag, '.pack'))
  const { body } = answer
  try {
    if (!answer.ok || !body) throw new Error(`HTTP ${answer.status}`)
    const claimed = Number(answer.headers.get('content-length')) || 0
    if (claimed > MOST) throw new Error(`the package claims ${claimed} bytes`)
    const size = await files(folder).put(`${tag}.pack`, async part => {
      const { size } = await pour(body, part, { most: MOST, tell })
      const made = await readSoon(part)
      if (isFault(made)) throw new Error(made.error)
      // Kept as the file's own time: the server's next package is newer than this one, not than the day it was built.
      const since = dateOf(answer)
      if (since) await utimes(part, since, since)
      return size
    })
    forget(tag)
    return size
  } finally {
    // A body nobody reads to its end would hold the connection.
    if (body && !body.locked) await body.cancel().catch(() => {})
  }
}

function dateOf(answer: Response): Date | null {
  const date = new Date(answer.headers.get('last-modified') ?? NaN)
  return Number.isNaN(date.getTime()) ? null : date
}

/** Those of the languages whose fetched package the server has a newer one of. What cannot be learnt counts as none. */
export async function stale(data: string, tags: string | string[]): Promise<string[]> {
  const found: string[] = []
  if (!offers()) return found
  for (const tag of [tags].flat().filter(isTag)) {
    try {
      if (await overtaken(join(folderOf(data), `${tag}.pack`), tag)) found.push(tag)
    } catch (error) {
      console.error(`[lang] the age of ${tag} could not be asked: ${messageOf(error)}`)
    }
  }
  return found
}

async function overtaken(file: string, tag: string): Promise<boolean> {
  if (!existsSync(file)) return false
  const made = await readSoon(file)
  if (isFault(made) || !made.head.built) return false
  const answer = await fetch(addressOf(server(), tag, '.pack'), { method: 'HEAD' })
  const newest = answer.ok ? dateOf(answer) : null
  return newest !== null && newest.toISOString().slice(0, 10) > made.head.built
    && newest.getTime() > (await stat(file)).mtimeMs + TIME_GRAIN
}
