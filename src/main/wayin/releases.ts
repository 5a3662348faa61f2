import type { Updater } from '../doors/behind'
import { BUILD } from '../place'

// Tells of newer versions where an address names the file that lists the latest one: `{ "version": "1.2.0", "page": "https://…" }`.
// Nothing here can put a new program in the place of the running one, so the author is led to that page.

const PATIENCE = 20_000
const VERSION = /^\d+(\.\d+){0,3}$/

/** The program knows no address of its own, and without one it looks nowhere. */
const feed = process.env.CALVENOR_UPDATE_URL
export const updater = feed ? () => releasesAt(feed, BUILD.version) : null

const isNewer = (one: string, other: string): boolean => one.localeCompare(other, 'en', { numeric: true }) > 0

export function releasesAt(feed: string, current: string): Updater {
  let page = ''
  let found = (_version: string) => {}
  const refuse = async () => { throw new Error('this installation cannot replace itself') }
  return {
    canInstall: false,
    get page() { return page },
    async look() {
      const answer = await fetch(feed, { signal: AbortSignal.timeout(PATIENCE) })
      if (!answer.ok) throw new Error(`HTTP ${answer.status}`)
      const latest = await answer.json() as { version?: unknown; page?: unknown } | null
      const version = String(latest?.version)
      if (!VERSION.test(version) || !/^https?:\/\//.test(String(latest?.page))) throw new Error('the answer names no version')
      page = String(latest!.page)
      const has = isNewer(version, current)
      if (has) found(version)
      return { has, version }
    },
    patchSize: refuse,
    download: refuse,
    install: refuse,
    hear(news) { found = news.found },
  }
}
